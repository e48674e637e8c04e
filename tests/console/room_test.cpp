// The clock and the speakers of the living room, beside a screen and a sound device that run a little off.
#include "room/hand.h"
#include "room/mains.h"
#include "room/speakers.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <memory>
#include <vector>

// Each picture of a screen with nearly 60 a second is to be a new one, though the blanks come up to 2 ms
// late.
TEST(Mains, FollowTheScreen) {
    for (const double rate : {59.94, 60.0, 60.3}) {
        const auto refresh = int64_t(1e9 / rate);
        Mains mains(0);
        int64_t last_refresh = 0;
        int wrong = 0;
        uint32_t random = 1;
        for (int i = 0; i < 12000; ++i) {
            random = random * 1664525 + 1013904223;
            const int64_t made = mains.next() + int64_t(random % 2'000'000);
            mains.advance(made);
            const int64_t shown = (made / refresh + 1) * refresh;
            mains.follow(shown);
            if (i > 2000)
                wrong += shown - last_refresh != refresh;
            last_refresh = shown;
        }
        EXPECT_EQ(wrong, 0) << rate;
    }
}

TEST(Mains, CatchUpAfterAMoment) {
    Mains mains(0);
    const int64_t start = mains.next();
    mains.advance(start + 3 * Mains::kField);
    EXPECT_EQ(mains.next(), start + Mains::kField) << "three fields come at once";
    const int64_t late = start + 600 * Mains::kField;
    mains.advance(late);
    EXPECT_EQ(mains.next(), late) << "ten seconds are lost";
}

// A tone stays whole while the sound device is as far off as they get, and the ring's level stays where it
// should.
TEST(Speakers, KeepUpWithAnyDevice) {
    for (const double rate : {47900.0, 48000.0, 48100.0}) {
        const auto panel = std::make_unique<Panel>();
        Speakers speakers;
        constexpr int kPart = 512;
        constexpr double kTone = 2 * M_PI * 440 / 48000;
        float last = 0, largest_step = 0;
        uint64_t next_field = 1;
        double lowest = 1e9, highest = 0;
        for (int i = 0; i < 60 * 48000 / kPart; ++i) {
            const double now = i * kPart / rate;
            for (; double(next_field) <= now * 60; ++next_field)
                for (; panel->sound_written < (next_field + 3) * 800; ++panel->sound_written) {
                    int16_t *frame = panel->sound[panel->sound_written % Panel::kSoundFrames];
                    frame[0] = frame[1] = int16_t(10000 * std::sin(kTone * double(panel->sound_written)));
                }
            const double level = double(panel->sound_written - panel->sound_read);
            if (now > 20) {
                lowest = std::min(lowest, level);
                highest = std::max(highest, level);
            }
            int16_t out[kPart][2];
            speakers.play(*panel, out, kPart);
            for (const auto &frame : out) {
                largest_step = std::max(largest_step, std::fabs(float(frame[0]) - last));
                last = frame[0];
            }
        }
        EXPECT_LT(largest_step, 10000 * kTone * 1.1) << rate; // its own steps, and those of fading in
        EXPECT_GT(lowest, 1700) << rate;
        EXPECT_LT(highest, 3100) << rate;
    }
}

// While the next program starts, the last one's sound fades out.
TEST(Speakers, PlayWhatAProgramHasLeft) {
    constexpr int kEnds = 50, kNext = 60, kAhead = 3; // fields
    constexpr int kLeft = (kEnds + kAhead) * 800, kFades = 48000;
    const auto level = [](int frame) { return 12000 * (1 - std::max(frame - kLeft, 0) / double(kFades)); };
    const auto panel = std::make_unique<Panel>();
    for (auto &frame : panel->sound)
        frame[0] = 12000;
    Speakers speakers;
    for (int field = 0; field < kEnds + 60; ++field) {
        if (field <= kEnds || field >= kNext)
            panel->sound_written = uint64_t(field + kAhead) * 800;
        if (field == kEnds) {
            for (int i = kLeft; i < kLeft + kFades; ++i)
                panel->sound[i % Panel::kSoundFrames][0] = int16_t(level(i));
            panel->sound_left = kLeft + kFades;
        }
        int16_t out[800][2];
        speakers.play(*panel, out, 800);
        if (field > 10) {
            EXPECT_NEAR(out[799][0], level((field + 1) * 800), 100) << field;
        }
    }
}

// A program that takes longer begins after a silence, and without a click.
TEST(Speakers, BridgeAChangeOfProgram) {
    const auto panel = std::make_unique<Panel>();
    Speakers speakers;
    float last = 0, largest_step = 0;
    for (int field = 0; field < 120; ++field) {
        if (field < 50 || field > 70)
            for (const uint64_t until = uint64_t(field + 3) * 800; panel->sound_written < until;
                 ++panel->sound_written)
                panel->sound[panel->sound_written % Panel::kSoundFrames][0] = 12000;
        int16_t out[800][2];
        speakers.play(*panel, out, 800);
        for (const auto &frame : out) {
            largest_step = std::max(largest_step, std::fabs(float(frame[0]) - last));
            last = frame[0];
        }
        if (field == 69) {
            EXPECT_LT(std::fabs(last), 100);
        }
    }
    EXPECT_LT(largest_step, 100);
    EXPECT_NEAR(last, 12000, 100);
}

TEST(Hand, IsReportedAsThePadDoes) {
    PadReport report;
    Hand hand;
    hand.button[kL2] = 0.001f;
    hand.button[kUp] = 1;
    hand.stick[kRightX] = -1;
    hand.stick[kRightY] = 1;
    hand.stick[kLeftX] = 1.7f;
    hand.stick[kLeftY] = 0.25f;
    write_report(hand, report);
    const int wanted[] = {0xef, 0xfe, 0, 255, 255, 160, 0, 0, 255, 0, 0, 0, 0, 0, 0, 0, 1, 0};
    for (int i = 0; i < 18; ++i)
        EXPECT_EQ(report.data[2 + i], wanted[i]) << i;
}
