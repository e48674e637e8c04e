// The main() of every unit test; the console calls it on the machine's own stack.
#include <gtest/gtest.h>

int main() {
    int count = 1;
    char name[] = "test", *arguments[] = {name, nullptr};
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
