// Effects, streams and the driver that plays them, with the sounds of the disc. SOUND=folder keeps what was
// heard.
#include "console/clock.h"
#include "console/disc.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/sound.h"
#include "disc/files.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/csystem.h"
#include "room/record.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <vector>

using Frames = std::vector<std::array<int16_t, 2>>;

static uint32_t clock_;

class Sound : public testing::Test {
public:
    Frames heard;
    uint64_t from;

    void SetUp() override {
        disc_insert(DISC_FOLDER "/campaign.iso");
        CmnInitCdLoad();
        CikLoadSoundModule();
        CikInitSoundModule();
        CikStageSetting(2);
        clock_ = 1000;
        CikSetTimeCounter(&clock_);
        frames(2);
        heard.clear();
        from = machine::panel().sound_written;
    }

    void TearDown() override {
        const char *folder = std::getenv("SOUND");
        if (!folder)
            return;
        SoundFile file;
        file.open(std::string(folder) + "/" + testing::UnitTest::GetInstance()->current_test_info()->name() +
                  ".wav");
        file.write(reinterpret_cast<const int16_t(*)[2]>(heard.data()), heard.size());
        file.close();
    }

    // Frames of the game, two vertical blanks each.
    void frames(int count) {
        while (count--) {
            CikSoundMain();
            for (int blank = 0; blank < 2; ++blank, ++clock_)
                sceGsSyncV(0);
            const Panel &panel = machine::panel();
            for (; from < panel.sound_written; ++from) {
                const int16_t *frame = panel.sound[from % Panel::kSoundFrames];
                heard.push_back({frame[0], frame[1]});
            }
        }
    }

    // How loud the last second was, or a part of it, on one side.
    double level(int side, double seconds = 0.2) const {
        const size_t count = std::min(heard.size(), size_t(seconds * 48000));
        double power = 0;
        for (size_t i = heard.size() - count; i < heard.size(); ++i)
            power += double(heard[i][side]) * heard[i][side];
        return std::sqrt(power / double(count));
    }

    // The sharpest corner, next to how much the sound moves there anyway.
    double click() const {
        double worst = 0;
        for (size_t i = 65; i + 64 < heard.size(); ++i) {
            double around = 30;
            for (size_t j = i - 64; j < i + 64; ++j)
                if (j + 2 < i || j > i + 2)
                    around = std::max(around, std::fabs(double(heard[j + 1][0]) - heard[j][0]));
            worst =
                std::max(worst, std::fabs(heard[i + 1][0] - 2.0 * heard[i][0] + heard[i - 1][0]) / around);
        }
        return worst;
    }

    static int sounding(int object = -1) {
        int count = 0;
        for (const IK_SEWORK_tag &work : ikgSEWork)
            count += work.flag != SE_FREE && (object < 0 || work.objAddrID == object);
        return count;
    }
    static int queued() {
        int count = 0;
        for (const IK_SEREQUE_tag &request : ikgSEQue)
            count += request.flag != SE_FREE;
        return count;
    }
    static void set_effect(int number, int loop, int volume, int clip, int priority) {
        ikgSEData[0].data[number] = {number + 1, loop, volume, clip, priority};
    }
};

// How strong a pitch is in the last 0.4 seconds. They are taken in short pieces, since a loop that begins
// again within a piece blurs it.
static double strength(const Frames &heard, double pitch) {
    constexpr size_t kPiece = 2400, kPieces = 8;
    double power = 0;
    for (size_t from = heard.size() - kPieces * kPiece; from < heard.size(); from += kPiece) {
        double a = 0, b = 0;
        for (size_t i = from; i < from + kPiece; ++i) {
            const double angle = 2 * M_PI * pitch * double(i) / 48000;
            a += (heard[i][0] + heard[i][1]) * std::cos(angle);
            b += (heard[i][0] + heard[i][1]) * std::sin(angle);
        }
        power += a * a + b * b;
    }
    return std::sqrt(power / kPieces) / kPiece;
}

TEST_F(Sound, FollowsAnObjectRoundTheListener) {
    float ear[4] = {0, 0, 0, 1}, look[4] = {}, rest[4] = {}, at[4] = {1000, 0, 0, 1}, moves[4] = {};
    CikSetListenPosition(ear);
    CikSetListenAngle(look);
    CikSetListenMoveVector(rest);
    EXPECT_EQ(CikSetListenPosition(nullptr), 0);
    set_effect(SE_JET, 1, 0, 3000, 50);
    ASSERT_EQ(CikSE_on2(SE_JET, 7, at, moves), 1);
    frames(10);
    const double near = level(1);
    EXPECT_GT(near, 10 * level(0)) << "on the right";

    double sides[4][2];
    for (int i = 0; i < 4 * 30 + 3; ++i) { // round once in four seconds; the sound comes a little later
        const float angle = float(i + 1) * float(M_PI / 60);
        at[0] = 1000 * std::cos(angle);
        at[2] = 1000 * std::sin(angle);
        frames(1);
        if (i > 30 && i % 30 == 2)
            for (int side = 0; side < 2; ++side)
                sides[i / 30 - 1][side] = level(side, 0.05);
    }
    EXPECT_NEAR(sides[0][0] / sides[0][1], 1, 0.5) << "ahead";
    EXPECT_GT(sides[1][0], 10 * sides[1][1]) << "on the left";
    EXPECT_NEAR(sides[2][0] / sides[2][1], 1, 0.5) << "behind";
    EXPECT_GT(sides[3][1], 10 * sides[3][0]) << "on the right again";

    at[0] = 2400;
    frames(10);
    EXPECT_LT(level(1), near / 4) << "far away";
    at[0] = 9000;
    frames(10);
    EXPECT_LT(level(1), near / 50) << "out of reach";
    EXPECT_LT(click(), 2.5);
    CikSE_off(SE_JET, 7);
    frames(30);
    EXPECT_EQ(level(1), 0);
    EXPECT_EQ(sounding(), 0);
}

TEST_F(Sound, ComesHigherAndGoesLower) {
    const float ear[4] = {}, look[4] = {};
    float at[4] = {0, 0, 2000, 1}, moves[4] = {0, 0, -40, 0}; // 432 km/h, straight at the listener
    CikSetListenPosition(ear);
    CikSetListenAngle(look);
    set_effect(SE_ALARM, 1, 0, 20000, 50);
    CikSE_on2(SE_ALARM, 7, at, moves);
    const auto ratio = [&] {
        double best = 0, found = 0;
        for (double r = 0.5; r < 2; r *= 1.002)
            if (const double s = strength(heard, 440 * r) + strength(heard, 587.33 * r); s > best) {
                best = s;
                found = r;
            }
        return found;
    };
    frames(15);
    EXPECT_NEAR(ratio(), std::exp2(3.0 * 1.08 / 12), 0.01);
    moves[2] = 40;
    frames(15);
    EXPECT_NEAR(ratio(), std::exp2(-3.0 * 1.08 / 12), 0.01);
    moves[2] = 0;
    frames(30);
    EXPECT_NEAR(ratio(), 1, 0.01);
}

// Rounding takes the cosine beyond 1 in some directions.
TEST_F(Sound, IsHigherFromWhereverItComesStraight) {
    for (int i = 1; i <= 40; ++i) {
        const float at[4] = {37.0f * float(i), -211, 1000 - 13.0f * float(i), 1};
        const float moves[4] = {at[0] / -70, at[1] / -70, at[2] / -70, 0};
        CikStageSetting(2);
        CikSE_on2(SE_JET, 7, at, moves);
        CikSoundMain();
        EXPECT_GT(ikgSEWork[0].point.pitch, kNormalPitch + 500) << i;
    }
}

TEST_F(Sound, TakesUpAndLeavesItsObject) {
    float at[4] = {1000, 0, 0, 1};
    const float nearer[4] = {-40, 0, 0, 0};
    const IK_SDPOINT_tag &sent = ikgSEWork[0].point;
    CikSE_on2(SE_JET, 7, at, nullptr);
    frames(3);
    EXPECT_EQ(sent.pitch, kNormalPitch);
    EXPECT_EQ(CikSE_doppleron(7, nearer), 1);
    frames(1);
    EXPECT_GT(sent.pitch, kNormalPitch);

    EXPECT_EQ(CikSE_breakoff(7), 1);
    at[0] = -1000;
    EXPECT_EQ(CikSE_off(SE_JET, 7), 0);
    frames(15);
    EXPECT_GT(level(1), 10 * level(0) + 100) << "it sounds on where it was";
    CikSetPanMode(PAN_MONO);
    frames(15);
    EXPECT_EQ(level(0), level(1));
}

TEST_F(Sound, GrowsAsItsObjectComesNear) {
    const float ear[4] = {}, look[4] = {};
    float at[4] = {90000, 0, 0, 1};
    CikSetListenPosition(ear);
    CikSetListenAngle(look);
    EXPECT_EQ(CikSE_on2(SE_SHELL, 7, at, nullptr), 1);
    frames(4);
    EXPECT_EQ(level(1, 0.1), 0);
    at[0] = 500;
    frames(15);
    EXPECT_GT(level(1), 100);
}

// On the right it begins in the middle of its round.
TEST_F(Sound, TheBackgroundSwellsOnBothSides) {
    constexpr int kMillisecond = 48;
    CikNatureBGM_play();
    frames(30);
    for (const int side : {0, 1}) {
        const auto first = std::ranges::find_if(heard, [=](const auto &frame) { return frame[side] != 0; });
        int loudest = 0;
        for (auto frame = first; frame != heard.end() && frame - first < kMillisecond; ++frame)
            loudest = std::max(loudest, std::abs((*frame)[side]));
        EXPECT_LT(loudest, level(side) / 4) << side;
    }
}

TEST_F(Sound, EveryStageHasItsOwnStepsAndBackground) {
    constexpr int kFirstStage = 2, kStages = 12;
    for (int (*play)() : {+[] { return CikSE_on2(SE_STEP, 0, nullptr, nullptr); }, CikNatureBGM_play}) {
        std::set<Frames> different;
        for (int stage = 0; stage < kStages; ++stage) {
            CikInitSoundModule();
            CikStageSetting(kFirstStage + stage);
            frames(1);
            heard.clear();
            play();
            frames(30);
            EXPECT_GT(level(0, 1), 20) << stage;
            different.insert(heard);
        }
        EXPECT_EQ(different.size(), size_t{kStages});
    }
}

TEST_F(Sound, PansAsThePositionTells) {
    const float ear[4] = {}, left[4] = {0, float(M_PI / 2), 0, 0}, ahead[4] = {};
    const struct {
        const char *what;
        float x, y, z;
        const float *look;
        int vol, pan;
    } cases[] = {
        {"near", 100, 0, 0, ahead, 93, 64},           {"right", 1000, 0, 0, ahead, 64, 96},
        {"left", -1000, 0, 0, ahead, 64, 0},          {"ahead", 0, 0, 1000, ahead, 64, 48},
        {"behind", 0, 0, -1000, ahead, 64, 48},       {"above", 0, -1000, 0, ahead, 64, 64},
        {"right, turned", 0, 0, -1000, left, 64, 96}, {"at the limit", 0, 0, 3000, ahead, 0, 48},
        {"too far", 0, 0, 3001, ahead, 0, 48},
    };
    CikSetListenPosition(ear);
    set_effect(SE_JET, 1, 0, 3000, 50);
    for (const auto &c : cases) {
        const float at[4] = {c.x, c.y, c.z, 1};
        CikSetListenAngle(c.look);
        ASSERT_EQ(CikSE_on2(SE_JET, 7, at, nullptr), 1);
        const IK_SDPOINT_tag &point = ikgSEQuePrologue.next->point;
        EXPECT_EQ(point.vol, c.vol) << c.what;
        EXPECT_EQ(point.pan, c.pan) << c.what;
        CikSE_off(SE_JET, 7);
    }
}

// Each case begins in silence and asks for something; then come some frames.
TEST_F(Sound, EffectsWaitStartAndGiveWay) {
    static const float ear[4] = {}, far[4] = {90000, 0, 0, 1}, near[4] = {500, 0, 0, 1};
    const struct {
        const char *what;
        int (*ask)(Sound &sound);
        int answer, frames, queued, sounding;
    } cases[] = {
        {"unheard and nobody's", [](Sound &) { return CikSE_on2(SE_BLAST, 0, far, nullptr); }, 0, 0, 0, 0},
        {"unheard, but somebody's", [](Sound &) { return CikSE_on2(SE_BLAST, 7, far, nullptr); }, 1, 0, 1, 0},
        {"no such effect",
         [](Sound &) {
             return CikSE_on2(87, 7, near, nullptr) + CikSE_on2(88, 7, near, nullptr) +
                    CikSE_on2(-1, 7, near, nullptr);
         },
         0, 0, 0, 0},
        {"a loop starts once for each object",
         [](Sound &) {
             for (int object : {7, 7, 8, 7})
                 CikSE_on2(SE_JET, object, near, nullptr);
             return 0;
         },
         0, 4, 0, 2},
        {"two start in a frame",
         [](Sound &) {
             for (int i = 0; i < 3; ++i)
                 CikSE_on2(SE_BLAST_LAST, 0, near, nullptr);
             return 0;
         },
         0, 1, 1, 2},
        {"and the third in the next",
         [](Sound &) {
             for (int i = 0; i < 3; ++i)
                 CikSE_on2(SE_BLAST_LAST, 0, near, nullptr);
             return 0;
         },
         0, 2, 0, 3},
        {"what nobody hears yet holds nothing up",
         [](Sound &sound) {
             for (const float *at : {far, far, far, near, near})
                 CikSE_on2(SE_STEP, at == near ? 8 : 7, at, nullptr);
             sound.frames(1);
             return sounding(8);
         },
         2, 1, 1, 4},
        {"and takes the place of nothing that is heard",
         [](Sound &sound) {
             static const float faint[4] = {15000, 0, 0, 1};
             for (int i = 0; i < 16; ++i)
                 CikSE_on2(SE_BLAST_LAST, i + 1, faint, nullptr);
             sound.frames(9);
             CikSE_on2(SE_BLAST, 99, far, nullptr);
             sound.frames(1);
             return sounding(99);
         },
         0, 0, 0, 16},
        {"let go before it started",
         [](Sound &) {
             CikSE_on2(SE_JET, 7, near, nullptr);
             return CikSE_off(SE_JET, 7);
         },
         1, 0, 0, 0},
        {"let go later, before it started",
         [](Sound &) {
             for (int object : {1, 2, 3})
                 CikSE_on2(SE_JET, object, near, nullptr);
             const int found = CikSE_timelagoff(SE_JET, 3, 30);
             clock_ += 30;
             return found;
         },
         1, 1, 0, 2},
        {"let go later, while it sounds",
         [](Sound &sound) {
             CikSE_on2(SE_JET, 7, near, nullptr);
             CikSE_timelagoff(SE_JET, 7, 30);
             sound.frames(14);
             return sounding(7);
         },
         1, 16, 0, 0},
        {"all works are loud: a one-shot has no chance",
         [](Sound &sound) {
             for (int i = 0; i < 16; ++i)
                 CikSE_on2(SE_BLAST_LAST, i + 1, near, nullptr);
             sound.frames(9);
             CikSE_on2(SE_BLAST, 99, near, nullptr);
             sound.frames(1);
             return sounding(99);
         },
         0, 0, 0, 16},
        {"but a loop takes the place of one",
         [](Sound &sound) {
             for (int i = 0; i < 16; ++i)
                 CikSE_on2(SE_BLAST_LAST, i + 1, near, nullptr);
             sound.frames(9);
             CikSE_on2(SE_JET, 99, near, nullptr);
             sound.frames(1);
             return sounding(99);
         },
         1, 0, 0, 16},
        {"the quietest one-shot gives way to a louder one",
         [](Sound &sound) {
             static const float faint[4] = {15000, 0, 0, 1}, fainter[4] = {17000, 0, 0, 1};
             for (int i = 1; i <= 16; ++i)
                 CikSE_on2(SE_BLAST_LAST, i, i == 5 ? fainter : faint, nullptr);
             sound.frames(9);
             CikSE_on2(SE_BLAST, 99, near, nullptr);
             sound.frames(1);
             return sounding(99) - sounding(5);
         },
         1, 0, 0, 16},
        {"steps close by give way to a guard",
         [](Sound &sound) {
             for (int i = 0; i < 16; ++i)
                 CikSE_on2(SE_STEP, i + 1, near, nullptr);
             sound.frames(9);
             CikSE_on2(SE_GUARD, 99, near, nullptr);
             sound.frames(1);
             return sounding(99);
         },
         1, 0, 0, 16},
        {"a full queue refuses what matters less",
         [](Sound &) {
             for (int i = 0; i < 64; ++i)
                 CikSE_on2(SE_CANNON, 7, near, nullptr); // 70
             const int less = CikSE_on2(SE_STEP, 7, near, nullptr);
             return less + 2 * CikSE_on2(SE_BLAST_LAST, 7, near, nullptr);
         },
         2, 0, 64, 0},
        {"a sound that the bank lacks is over, even without a clock",
         [](Sound &) {
             ikgSDEnv.timeCounter = nullptr;
             set_effect(3, 0, 0, 1000, 50);
             return CikSE_on2(3, 7, nullptr, nullptr);
         },
         1, 4, 0, 0},
    };
    CikSetListenPosition(ear);
    for (const auto &c : cases) {
        CikSetTimeCounter(&clock_);
        CikSE_alloff();
        frames(15);
        ASSERT_EQ(sounding(), 0) << "before: " << c.what;
        EXPECT_EQ(c.ask(*this), c.answer) << c.what;
        frames(c.frames);
        EXPECT_EQ(queued(), c.queued) << c.what;
        EXPECT_EQ(sounding(), c.sounding) << c.what;
    }
}

TEST_F(Sound, StreamsWaitStartAndGiveWay) {
    enum { MISSION = 108, CHAT = 135, TALK = 116, TALK_TOO = 119, END = 126, MUSIC = 79, NOWHERE = 900 };
    const struct {
        const char *what;
        int (*ask)(Sound &sound);
        int answer, frames, waiting, mono, stereo;
    } cases[] = {
        {"a voice and music", [](Sound &) { return CikVOICE_start(TALK, 0) + CikSDStream_start(MUSIC, 0); },
         2, 2, 0, TALK, MUSIC},
        {"asked for, and not started", [](Sound &) { return CikVOICE_start(TALK, 0); }, 1, 0, 1, -1, -1},
        {"not in the table", [](Sound &) { return CikVOICE_start(1024, 0) + CikVOICE_start(-5, 0); }, 0, 0, 0,
         -1, -1},
        {"not on the disc: over at once",
         [](Sound &) {
             ikgEeStreamFile.streamData[NOWHERE] = {10, 30, 1, {}};
             return CikVOICE_start(NOWHERE, 0);
         },
         1, 3, 0, -1, -1},
        {"may not wait",
         [](Sound &sound) {
             ikgEeStreamFile.streamData[CHAT].waitTime = 0;
             CikVOICE_start(MISSION, 0);
             sound.frames(2);
             return CikVOICE_start(CHAT, 0);
         },
         0, 2, 0, MISSION, -1},
        {"more important: cuts off what plays",
         [](Sound &sound) {
             CikVOICE_start(TALK, 0);
             sound.frames(3);
             return CikVOICE_start(END, 0);
         },
         1, 3, 0, END, -1},
        {"equally important: one after the other",
         [](Sound &sound) {
             CikVOICE_start(TALK, 0);
             CikVOICE_start(TALK_TOO, 0);
             sound.frames(2);
             return CikVOICE_getplay(1);
         },
         TALK, 0, 1, TALK, -1},
        {"waits for three seconds",
         [](Sound &sound) {
             CikVOICE_start(MISSION, 0);
             sound.frames(2);
             CikVOICE_start(TALK, 0);
             clock_ += 185;
             return 0;
         },
         0, 1, 1, MISSION, -1},
        {"and no longer",
         [](Sound &sound) {
             CikVOICE_start(MISSION, 0);
             sound.frames(2);
             CikVOICE_start(TALK, 0);
             clock_ += 186;
             return 0;
         },
         0, 1, 0, MISSION, -1},
        {"clears what matters as little, and no music",
         [](Sound &sound) {
             CikVOICE_start(MISSION, 0);
             CikSDStream_start(MUSIC, 0);
             sound.frames(2);
             for (int stream : {int(TALK), 118, int(CHAT), int(MUSIC)}) // 30, 20, 40, and music
                 CikSDStream_start(stream, 0);
             return CikSDStream_reqclear(TALK);
         },
         1, 0, 2, MISSION, MUSIC},
        {"a full queue refuses what matters less",
         [](Sound &sound) {
             CikVOICE_start(MISSION, 0);
             sound.frames(2);
             for (int i = 0; i < 16; ++i)
                 CikVOICE_start(TALK, 0);
             const int less = CikVOICE_start(CHAT, 0);
             return less + 2 * CikVOICE_start(118, 0);
         },
         2, 0, 16, MISSION, -1},
        {"stopped by number",
         [](Sound &sound) {
             CikVOICE_start(TALK, 1);
             sound.frames(2);
             return CikSDStream_end(TALK, 0) + CikSDStream_end(CHAT, 0);
         },
         1, 2, 0, -1, -1},
        {"many, each stopped at once",
         [](Sound &sound) {
             for (int i = 0; i < 20; ++i) {
                 CikSDStream_start(MUSIC, 0);
                 sound.frames(2);
                 CikSDStream_end(MUSIC, 15); // fades out for five seconds
                 sound.frames(1);
             }
             return CikSDStream_check(MUSIC);
         },
         0, 2, 0, -1, -1},
        {"begins again at its end",
         [](Sound &sound) {
             CikVOICE_start(138, 1); // a second and a bit
             sound.frames(75);
             return CikSDStream_check(138);
         },
         2, 0, 0, 138, -1},
    };
    for (const auto &c : cases) {
        CikSDStream_allend(0);
        frames(2);
        ASSERT_EQ(CikSDStream_check(-1), 0) << "before: " << c.what;
        EXPECT_EQ(c.ask(*this), c.answer) << c.what;
        frames(c.frames);
        EXPECT_EQ(CikSDStream_waitnumber(), c.waiting) << c.what;
        EXPECT_EQ(CikVOICE_getplay(1), c.mono) << c.what;
        EXPECT_EQ(CikVOICE_getplay(2), c.stereo) << c.what;
    }
}

TEST_F(Sound, PausesAndGoesOn) {
    const float ear[4] = {}, near[4] = {300, 0, 0, 1};
    CikSetListenPosition(ear);
    CikSDStream_start(79, 0);
    CikSE_on2(SE_JET, 7, near, nullptr);    // placed: comes back
    CikSE_on2(SE_JET, 8, nullptr, nullptr); // not placed: stays silent
    frames(60);
    const double before = level(0);
    EXPECT_GT(before, 100);

    CikSoundPause();
    frames(30);
    EXPECT_EQ(level(0), 0);
    EXPECT_EQ(CikSDStream_check(79), 2) << "it still plays";
    CikVOICE_start(130, 0);
    frames(30);
    EXPECT_GT(level(0), 50) << "voices go on";
    CikSDStream_end(130, 0);
    frames(10);

    CikReleaseSoundPause();
    frames(30);
    EXPECT_NEAR(level(0) / before, 1, 0.5);
    EXPECT_EQ(ikgSEWork[1].point.vol, 0);
    EXPECT_LT(click(), 2.5);
}

TEST_F(Sound, PlaysToItsEndWhileALoadWaitsForTheDisc) {
    CmnSetVSyncCntCallback();
    CmnInitMmAutoAllocLoad(0x1300000, 0x1400000);
    CmnInitListLoad();
    CikVOICE_start(138, 0); // a second and a bit
    frames(2);
    CmnCheckSoundStream();
    const uint32_t before = machine::tick();
    LOAD_ITEM list[] = {{LOAD_FILE, FILE_ICON15_SYS, 0}, {LOAD_END, kLoadUnused, kLoadUnused}};
    EXPECT_EQ(CmnListLoadB(list), 0);
    EXPECT_GT(machine::tick() - before, 50u);
    EXPECT_EQ(CikSDStream_check(-1), 0);
}

TEST_F(Sound, ComesAndGoesWithTheDistance) {
    static float ear[4] = {}, at[4] = {0, 0, 2000, 1};
    CikSetListenPosition(ear);
    ASSERT_EQ(CikAutoSE_regist(SE_JET, 7, at, 1500, nullptr), 1);
    frames(5);
    EXPECT_EQ(sounding(), 0);
    ear[2] = 600;
    frames(5);
    EXPECT_EQ(sounding(7), 1);
    ear[2] = 0;
    frames(30);
    EXPECT_EQ(sounding(), 0);
    ear[2] = 600;
    frames(5);
    EXPECT_EQ(CikAutoSE_release(-1, 7), 1);
    frames(30);
    EXPECT_EQ(sounding(), 0);
    for (int i = 0; i < 128; ++i)
        EXPECT_EQ(CikAutoSE_regist(SE_JET, 7, at, 1500, nullptr), 1);
    EXPECT_EQ(CikAutoSE_regist(SE_JET, 7, at, 1500, nullptr), 0);
    EXPECT_EQ(CikAutoSE_allRelease(), 128);
}

// How much of the last second is highs: its slope, next to its level.
static double brightness(const Frames &heard) {
    double slope = 0, power = 1;
    for (size_t i = heard.size() - 48000; i < heard.size(); ++i) {
        slope += std::pow(double(heard[i][0]) - heard[i - 1][0], 2);
        power += std::pow(double(heard[i][0]), 2);
    }
    return std::sqrt(slope / power);
}

TEST_F(Sound, TheAirTakesTheHighsOfWhatIsFarAway) {
    static const float ear[4] = {}, near[4] = {0, 0, 200, 1}, far[4] = {0, 0, 7000, 1};
    CikSetListenPosition(ear);
    const auto gun = [&](const float *at) {
        for (int shots = 0; shots < 4; ++shots) {
            CikSE_on2(SE_GUN, 0, at, nullptr);
            frames(12);
        }
        return brightness(heard);
    };
    EXPECT_LT(gun(far), 0.6 * gun(near));
}

// Everything at once, as loud as it goes.
TEST_F(Sound, NeverLeavesTheRange) {
    static const float ear[4] = {};
    CikSetListenPosition(ear);
    CikSE_volume(2);
    CikSDStream_start(79, 0);
    CikVOICE_start(138, 0);
    CikNatureBGM_play();
    for (int i = 0; i < 60; ++i) {
        for (int effect : {SE_BLAST_LAST, SE_MEGA_BEAM, SE_BLOW})
            CikSE_on2(effect, 0, ear, nullptr);
        frames(2);
    }
    int peak = 0;
    for (const auto &frame : heard)
        peak = std::max({peak, std::abs(int(frame[0])), std::abs(int(frame[1]))});
    EXPECT_GT(peak, 31000);
    EXPECT_LE(peak, 32000);
}

// How loud the last second of the left side was between 300 and 3,400 Hz, where speech lies.
static double speech_level(const Frames &heard) {
    constexpr size_t kSecond = 48000;
    constexpr double kLow = 0.0385, kHigh = 0.3592; // how fast the filters follow
    double low = 0, high = 0, power = 0;
    for (size_t i = heard.size() - kSecond; i < heard.size(); ++i) {
        high += kHigh * (heard[i][0] - high);
        low += kLow * (high - low);
        power += (high - low) * (high - low);
    }
    return std::sqrt(power / kSecond);
}

// The radio alone is taken from the radio in a battle, which leaves what the battle was turned down to.
TEST_F(Sound, TheRadioStandsAboveMusicAndGuns) {
    const auto battle = [&](int rounds) {
        while (rounds--) {
            for (int effect : {SE_GUN, rounds % 3 ? SE_STEP : SE_BLAST})
                CikSE_on2(effect, 0, nullptr, nullptr);
            frames(3);
        }
    };
    CikVOICE_start(130, 0);
    frames(48); // Voices start only in every second frame, so all these counts are even.
    const Frames voice = heard;
    const double radio = speech_level(heard);
    CikSDStream_end(130, 0);

    CikSDStream_start(79, 0);
    battle(60);
    const double loud = speech_level(heard);
    constexpr double kAbove = 4; // 12 dB
    ASSERT_LT(radio / loud, kAbove) << "there is nothing to turn down";

    heard.clear();
    CikVOICE_start(130, 0);
    battle(16);
    ASSERT_EQ(heard.size(), voice.size());
    for (size_t i = 0; i < heard.size(); ++i)
        heard[i][0] -= voice[i][0];
    EXPECT_GT(radio / speech_level(heard), kAbove);

    CikSDStream_end(130, 0);
    battle(30);
    EXPECT_GT(speech_level(heard) / loud, 0.7) << "and comes back";
}

// Nothing is missing where a piece begins anew, and one that isn't asked for again comes to an end of its
// own.
TEST_F(Sound, MusicGoesRoundWithoutAGap) {
    constexpr int kPiece = 96, kNearlyOver = 2240; // frames, a second before its turn
    constexpr size_t kMoment = 960;                // 20 ms
    CikSDStream_start(kPiece, 1);
    frames(10);
    EXPECT_LT(click(), 2.5) << "It begins in the reverb of its own end.";
    frames(kNearlyOver - 10);
    heard.clear();
    frames(60);
    double quietest = 32768;
    for (size_t i = 0; i + kMoment <= heard.size(); i += kMoment) {
        double power = 0;
        for (size_t j = i; j < i + kMoment; ++j)
            power += double(heard[j][0]) * heard[j][0];
        quietest = std::min(quietest, std::sqrt(power / kMoment));
    }
    EXPECT_GT(quietest, 100);
    EXPECT_EQ(CikSDStream_check(kPiece), 2);
    EXPECT_LT(click(), 2.5);

    CikSDStream_allend(0);
    frames(40);
    CikSDStream_start(kPiece, 0);
    frames(kNearlyOver + 60);
    EXPECT_EQ(CikSDStream_check(kPiece), 0);
    EXPECT_GT(level(0), 100) << "its last chord";
    frames(300);
    EXPECT_EQ(level(0), 0);

    CikSDStream_start(kPiece, 0);
    frames(kNearlyOver + 60);
    CikSDStream_allend(0);
    frames(40);
    EXPECT_EQ(level(0), 0) << "Whoever stops everything stops its last chord, too.";
}

// The next program has no sound of its own yet.
TEST_F(Sound, FadesOutOverTheNextProgram) {
    const auto next_program = [this] {
        sound::leave();
        CikLoadSoundModule();
        CikInitSoundModule();
        CikStageSetting(2);
        frames(1);
    };
    CikSDStream_start(79, 0);
    frames(60);
    const double before = level(0);
    ASSERT_GT(before, 100);
    next_program();
    EXPECT_GT(level(0, 0.03), before / 3);
    frames(10);
    EXPECT_GT(level(0), before / 5) << "and half of a second later";
    next_program();
    frames(30);
    EXPECT_EQ(level(0), 0);
    EXPECT_LT(click(), 2.5);
}
