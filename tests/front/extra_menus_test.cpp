// BN_PLN's screens from within: which music, voices and sounds they play, and what they make of any save that
// a card may hold. extra_test plays the whole program.
#include "disc/files.h"
#include "prg/xb/xik_main.h"
#include "prg/xb/xik_tex.h"
#include "tests/front/screens.h"

static Numbers films;

// In place of the film player.
void front_play_film(uint32_t file_no, uint32_t) {
    films.push_back(int(file_no));
}

class ExtraMenus : public Screens {
protected:
    static constexpr int kSilence = -1, kSecond = 30;

    static void SetUpTestSuite() { switch_on(200, xikExtraInit); }

    static void open_top_menu() {
        CikSDStream_allend(0);
        xik_extraWorkInit();
        xikExtraStart();
        frames(kSecond);
    }
    static void open_missions(int kind) {
        open_top_menu();
        if (kind == KIND_VORX)
            press(PAD_DOWN);
        press(PAD_CIRCLE);
        frames(kSecond);
    }

    // What isn't only asked for, but played by the driver.
    static int sounding(const IK_STREAM_EE_tag &player) {
        constexpr int kPlaying = 0x200;
        const bool plays = player.flag == STREAM_BUSY && (player.streamStatus & 0xFF00) == kPlaying;
        return plays ? player.requestNumber : kSilence;
    }

    // One press after the other: the sounds that answer, and what plays two seconds later.
    struct Heard {
        uint32_t buttons;
        Numbers sounds;
        int music, voice = kSilence;
    };
    static void expect_heard(const std::vector<Heard> &way) {
        for (size_t i = 0; i < way.size(); i++) {
            EXPECT_EQ(press(way[i].buttons), way[i].sounds) << "press " << i;
            frames(2 * kSecond);
            EXPECT_EQ(sounding(ikgEeStStream), way[i].music) << "press " << i;
            EXPECT_EQ(sounding(ikgEeMnStream), way[i].voice) << "press " << i;
        }
    }
};

TEST_F(ExtraMenus, each_screen_has_its_music_and_sounds) {
    films.clear();
    open_top_menu();
    expect_heard({
        {0, {}, 88},
        {PAD_CIRCLE, {1}, 84},             // QUIR's missions
        {PAD_DOWN, {0}, 84},               //
        {PAD_CIRCLE, {42}, kSilence, 109}, // an outline
        {PAD_CROSS, {43}, 84},             //
        {PAD_CIRCLE, {42}, kSilence, 109}, //
        {PAD_CIRCLE, {43}, 84},            // the units
        {PAD_DOWN, {0}, 84},               //
        {PAD_CROSS, {2}, 84},              //
        {PAD_CROSS, {2}, 88},              // the top menu
        {PAD_DOWN, {0}, 88},               //
        {PAD_CIRCLE, {1}, 87},             // VORX's missions
        {PAD_CIRCLE, {42}, kSilence, 113}, //
        {PAD_CIRCLE, {43}, 87},            // its only unit
        {PAD_DOWN, {}, 87},                //
        {PAD_CROSS, {2}, 87},              //
        {PAD_CROSS, {2}, 88},              // the top menu
        {PAD_DOWN, {0}, 88},               //
        {PAD_CIRCLE, {1}, kSilence},       // the records
        {PAD_CIRCLE, {1}, kSilence},       // a ranking, with nobody in it
        {PAD_CIRCLE, {39}, kSilence},      //
        {PAD_LEFT, {}, kSilence},          //
        {PAD_RIGHT, {6}, kSilence},        //
        {PAD_CROSS, {2}, kSilence},        //
        {PAD_CROSS, {2}, 88},              // the top menu
        {PAD_CROSS, {2}, kSilence},
    });
    EXPECT_EQ(xikExtraCheck(), 0);
    EXPECT_EQ(films, Numbers{FILE_IF_OP_PSS});
}

// A request waits only so long for the music before it to fade out.
TEST_F(ExtraMenus, music_comes_back_for_a_player_in_a_hurry) {
    open_missions(KIND_QUIR);
    press(PAD_CIRCLE);
    expect_heard({{PAD_CROSS, {43}, 84}});
    press(PAD_CIRCLE);
    expect_heard({{PAD_CIRCLE, {43}, 84}, {PAD_CIRCLE, {1}, kSilence}});
    EXPECT_EQ(xikExtraCheck(), 0);
}

TEST_F(ExtraMenus, each_outline_has_its_voice) {
    CmnSaveData->extra.flg = 0x2;
    for (const auto &[kind, voices] :
         {std::pair<int, Numbers>{KIND_QUIR, {108, 109, 110, 112, 111}}, {KIND_VORX, {113, 114, 115}}}) {
        open_missions(kind);
        for (const int number : voices) {
            press(PAD_CIRCLE);
            EXPECT_NEAR(frames_until([=] { return sounding(ikgEeMnStream) == number; }, 2 * kSecond), kSecond,
                        6);
            press(PAD_CROSS);
            press(PAD_DOWN);
        }
    }
}

TEST_F(ExtraMenus, an_outline_cuts_off_what_is_spoken_at_its_end) {
    constexpr int kLastEntry = 365, kLongVoice = 114;
    CmnSaveData->extra.flg = 0x1;
    open_missions(KIND_QUIR);
    press(PAD_UP);
    press(PAD_CIRCLE);
    frames(2 * kSecond);
    CikSDStream_allend(0); // the duel's own voice is short enough, or there would be no disc
    CikVOICE_start(kLongVoice, 0);
    frames(kLastEntry - 3 * kSecond);
    EXPECT_EQ(sounding(ikgEeMnStream), kLongVoice);
    EXPECT_NEAR(frames_until([] { return sounds == Numbers{42, 43}; }, 2 * kSecond), kSecond, 6);
    frames(4); // before the next screen would do it
    EXPECT_EQ(voice(), kSilence);
}

// Every frame looks whether its sprites have pictures.
TEST_F(ExtraMenus, every_rank_and_unit_of_a_save_can_be_shown) {
    EXTRA_GAME_DATA &extra = CmnSaveData->extra;
    extra.flg = CmnSaveData->system.wz_license_flg = 0xFFFFFFFF;
    for (const int kind : {KIND_QUIR, KIND_VORX}) {
        open_missions(kind);
        for (uint32_t rank = 0; rank < (kind == KIND_QUIR ? 12 : 10); rank++) {
            extra.force_skill[saved_side(kind)].rank = rank;
            tik_startSequence(ikpXB_SEQNow);
            frames(2);
        }
        for (const uint32_t button : {PAD_CIRCLE, PAD_CIRCLE}) { // to the units
            frames(kSecond);
            press(button);
        }
        frames(kSecond);
        press(PAD_DOWN, 2 * kSecond);
        EXPECT_EQ(ikpXB_SEQNow->selectChildNumber, kind == KIND_QUIR ? 7 : 12);
    }

    open_top_menu();
    press(PAD_UP);
    press(PAD_CIRCLE);
    frames(kSecond);
    for (int wzno = 0; wzno < kExtraUnits; wzno++) { // also on the wrong side, and in several places
        std::ranges::fill(extra.rankin_wzno[0][0], wzno);
        extra.record[wzno][0][0] = {~0u, ~0u, ~0u, ~0u, ~0u, ~0u, uint32_t(wzno), 0};
        extra.record[wzno][0][1] = {1, 0, 0, 0, 0, 0, uint32_t(24 - wzno), 0};
        ASSERT_TRUE(CmnCheckSaveData(CmnSaveData));
        expect_way(ikpXB_SEQNow->selectLocalNumber, {{PAD_CIRCLE, 0, {1}},
                                                     {PAD_CIRCLE, 0, {1}},
                                                     {PAD_UP, 0, {}},
                                                     {PAD_DOWN, 1, {1}},
                                                     {PAD_CROSS, 1, {2}},
                                                     {PAD_CROSS, 1, {2}}});
    }
}
