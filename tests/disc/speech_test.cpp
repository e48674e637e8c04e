// What the films and the radio rely on when something is said.
#include "disc/make/recipe.h"
#include "disc/sound/speech.h"
#include <gtest/gtest.h>

Bytes make(const std::string &) {
    return {};
}

// A word is found by its place in the text, also behind a name that is spelt, whatever stands around that.
TEST(Speech, TellsWhenEachWordBegins) {
    const std::string text = "The TAV waits, a YW2's gun and two ZN.";
    const Speech said = speech(TELLER, text.c_str());
    double before = -1;
    std::string found;
    for (const Speech::Word &word : said.words) {
        EXPECT_GE(word.at, before);
        before = word.at;
        found += text[word.letter];
    }
    EXPECT_EQ(found, "TTwaYYgatZ"); // the number of a name is a word of its own
    EXPECT_LT(before, double(said.wave.size()) / rate);
}

// Letters take longer than a word would.
TEST(Speech, SpellsTheNamesOfMachines) {
    const auto seconds = [](const char *text) { return double(speech(TELLER, text).wave.size()) / rate; };
    EXPECT_GT(seconds("TAV"), 1.3 * seconds("Tav"));
    EXPECT_NEAR(seconds("QUIR"), seconds("Quir"), 0.01);
}
