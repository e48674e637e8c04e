// What the films and the radio rely on when something is said.
#include "disc/make/recipe.h"
#include "disc/sound/soundtrack.h"
#include "disc/sound/speech.h"
#include <cmath>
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

// In films, briefings and scenes all else is 12 decibels lower while somebody speaks, and the voice isn't.
TEST(Speech, EverythingElseGivesWayToIt) {
    constexpr double kSeconds = 6, kSpeaks = 2, kStops = 3;
    SoundTrack track;
    track.add(sine(kSeconds, 440), 0, 0.3);
    track.speak(0.5 * sine(kStops - kSpeaks, 1000), kSpeaks, 1);
    const std::vector<float> frames = track.frames(kSeconds);
    const auto strength = [&](double pitch, double from) { // over half a second
        double a = 0, b = 0;
        const size_t first = size_t(from * rate), count = size_t(rate / 2);
        for (size_t i = first; i < first + count; i++) {
            const double angle = 2 * M_PI * pitch * double(i) / rate;
            a += frames[2 * i] * std::cos(angle);
            b += frames[2 * i] * std::sin(angle);
        }
        return 2 * std::hypot(a, b) / double(count);
    };
    EXPECT_NEAR(strength(440, 1), 0.3, 0.01);
    EXPECT_NEAR(strength(440, 2.2), 0.3 * std::pow(10, -12 / 20.), 0.002);
    EXPECT_NEAR(strength(1000, 2.2), 0.5, 0.01);
    EXPECT_NEAR(strength(440, 3.5), 0.3, 0.01);
}
