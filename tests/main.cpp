// The main() of every unit test; the console calls it on the machine's own stack.
#include <gtest/gtest.h>

int main(int count, char **arguments) {
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
