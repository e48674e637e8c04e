// OPENER's screens from within, frame by frame and with the disc's own files: where their cursors go, what is
// heard, which pictures, films and models they show. opener_test plays the whole program.
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/csystem.h"
#include "prg/ima/cr_core.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_model.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"
#include "prg/tl/tik_units.h"
#include "prg/tl/tlmanager.h"
#include "tests/front/screens.h"
#include "tests/heap.h"
#include <algorithm>
#include <map>

// Filled by front_play_film and emptied before each test.
static Numbers films;

// In place of the film player.
void front_play_film(uint32_t file_no, uint32_t) {
    // Returns at once, so for the screens a film is over in the frame in which it starts.
    films.push_back(int(file_no));
}

class Menus : public Screens {
protected:
    static void SetUpTestSuite() { switch_on(300, tikTitleInit); }
    void SetUp() override {
        // The list is cleared after the base's own preparation, so that nothing from there is
        // counted.
        Screens::SetUp();
        films.clear();
    }

    // Goes straight to a screen without the way through the menus. The music is stopped and the
    // work area set up afresh first, so that nothing of the screen before carries over; the thirty
    // frames let the new one appear.
    static void open(IK_TitleSEQUENCE_tag &screen) {
        CikSDStream_allend(1);
        tik_titleWorkInit();
        tik_startSequence(ikpSEQNow = &screen);
        frames(30);
    }

    // A sprite knows its picture just by the texture register it draws with, so this is compared
    // with the register for the picture's name. The flag comes first, so that prim is read only
    // for a sprite in use.
    static bool shows(const IK_Sprite3D_tag &spr, int picture) {
        return spr.flag && spr.prim->tex == CmnGetXtsTex0(ikstTexInfo[size_t(picture)].bmpName, 1, 0);
    }
    static bool is_shown(int picture) {
        return std::ranges::any_of(ikstSprite3D, [=](const auto &spr) { return shows(spr, picture); });
    }

    // The values in a row of the records, from left to right.
    static std::string row_at(float y) {
        // Consecutive pictures and the signs they show: 312 is 0, 322 the dash and 323 the per
        // cent sign. The second run has some signs more than once, as separate pictures, and they
        // read the same here.
        static const std::pair<int, std::string> kSigns[] = {{312, "0123456789-%"},
                                                             {343, "-ABCDEFGSABCDEFG-S+-+-"}};
        // Keyed by x, so the signs come out from left to right in whatever order the sprites were
        // made.
        std::map<float, char> found;
        for (const IK_Sprite3D_tag &spr : ikstSprite3D)
            for (const auto &[first, signs] : kSigns)
                for (size_t i = 0; i < signs.size(); i++)
                    if (spr.y >= y && spr.y <= y + 2 && shows(spr, first + int(i)))
                        found[spr.x] = signs[i];
        std::string row;
        float before = 0;
        for (const auto &[x, sign] : found) {
            // Signs more than 22 apart belong to different values: at x 100, 118 and 160 the signs
            // 1, 2 and 3 read "12 3".
            row += before && x > before + 22 ? std::string{' ', sign} : std::string{sign};
            before = x;
        }
        return row;
    }

    // Puts the cursor on the slot directly and waits until the model is there, 200 frames at most.
    // The reference is to the one model that the viewer has, so the next call changes what it
    // shows.
    static IK_WZModel_tag &show_unit(int slot, uint32_t shoulders = 0) {
        ikgSEQ_T_wzViewer.selectChildNumber = slot;
        press(PAD_CIRCLE | shoulders);
        frames_until([] { return ikstWZModel.flag; }, 200);
        return ikstWZModel;
    }
};

constexpr int kMinute = 1800; // frames

// ---- title and top menu ----

TEST_F(Menus, films_take_turns_when_the_top_menu_is_left) {
    // From the title to the top menu and back. An ASSERT in a lambda leaves just the lambda, so
    // the test itself goes on after a failure here.
    const auto leave_menu = [] {
        press(PAD_START); // the whole title at once
        press(PAD_START);
        frames(30);
        ASSERT_EQ(ikpSEQNow, &ikgSEQ_topMenu);
        press(PAD_CROSS);
        frames(30);
    };
    CmnGlobalData->flg = 0; // not the first start
    open(ikgSEQ_titleScreen);
    for (int i = 0; i < 3; i++)
        leave_menu();
    // Set before the fourth return, whose film is then FILE_IF_OP_PSS.
    CmnSaveData->story.flg = 1;
    leave_menu();
    // Six films for four returns: the logo and the opening come before the first menu, and each
    // return adds one.
    EXPECT_EQ(films, (Numbers{FILE_LOGO_PSS, FILE_OP_PSS, FILE_DEMO02_PSS, FILE_OP_PSS, FILE_DEMO01_PSS,
                              FILE_IF_OP_PSS}));
}

TEST_F(Menus, left_alone_title_and_menu_wait_for_the_end_of_their_music) {
    open(ikgSEQ_titleScreen);
    EXPECT_EQ(music(), 81);
    // Opening the title has already played films; from here just those of the idle title count.
    films.clear();
    for (size_t played = 0; played < 4; played++) {
        // As long as the music plays, waiting brings no film, however often it has come round
        // before. Each end of the music brings exactly one.
        frames(400);
        EXPECT_EQ(films.size(), played);
        CikSDStream_allend(1); // as at its end
        frames(60);
        EXPECT_EQ(films.size(), played + 1);
    }
    // Over four rounds the second demonstration must come up once, so the title doesn't stay with
    // a single film.
    EXPECT_EQ(std::ranges::count(films, FILE_DEMO02_PSS), 1);

    open(ikgSEQ_topMenu);
    // The menu needs both a long wait and the end of its music. At 3400 the wait is still too
    // short when the music ends, so the music starts again, as the next round checks; at 3600 the
    // menu stays while it plays and gives way to the title once it ends.
    for (const int idle : {3400, 3600}) { // vertical blanks
        EXPECT_EQ(music(), 84);
        // Setting the start back stands in for the wait. The subtraction is unsigned, and the
        // difference comes out right even if the counter is still below idle.
        ikgSEQ_topMenu.startTime = CmnVSyncCnt - uint32_t(idle);
        frames(10);
        ASSERT_EQ(ikpSEQNow, &ikgSEQ_topMenu);
        CikSDStream_allend(1);
        frames(20);
    }
    EXPECT_EQ(ikpSEQNow, &ikgSEQ_titleScreen);
}

TEST_F(Menus, a_held_button_repeats_and_stops_at_the_last_row) {
    open(ikgSEQ_topMenu);
    // Six frames are too short for a repeat and move one row. Sixty go from row 1 to row 5, with
    // one sound for each of the four steps, and stop there; a new press then wraps to row 0.
    expect_way(ikgSEQ_topMenu.selectChildNumber, {{PAD_DOWN, 1, {SE_CURSOR}, 6},
                                                  {PAD_CIRCLE, 1, {SE_REFUSED}},
                                                  {PAD_DOWN, 5, Numbers(4, SE_CURSOR), 60},
                                                  {PAD_DOWN, 0, {SE_CURSOR}},
                                                  {PAD_CIRCLE, 0, {SE_OPEN}},
                                                  {PAD_RIGHT, 0, {SE_REFUSED}}, // nothing to continue
                                                  {PAD_CROSS, 0, {SE_BACK}},
                                                  {PAD_UP, 5, {SE_CURSOR}}});
}

// ---- records ----

TEST_F(Menus, a_page_of_the_records_has_the_latest_result_and_the_best) {
    STORY_GAME_DATA &story = CmnSaveData->story;
    // Stage 1 is cleared and stage 2 isn't. Stage 2 has a record all the same, which its page must
    // not show.
    story.clear_stage = 1;
    // Index 0 is the latest result and index 1 the best. The time is in frames: 7 * 1800 + 42 * 30
    // = 13860, shown as 074200.
    story.record[1][0] = {7 * kMinute + 42 * 30, 0, 5, 123, 19, 7, 1, 0};
    // A time of 0 means none and shows as dashes.
    story.record[1][1] = story.record[2][1] = {0, 99, 5, 100, 1000, 100, 24, 0};
    open(ikgSEQ_T_record);
    press(PAD_DOWN);
    press(PAD_CIRCLE);
    // The counts 123 and 100 are both cut to 99. The 19 is in tenths of a per cent, rounded down
    // to 1%, so 1000 is 100%; the next field, 7, is in whole per cent. Rank 1 is G- and rank 24 is
    // S+.
    const struct {
        float y;
        const char *cleared, *not_yet;
    } kRows[] = {
        {121, "074200 ------", "------ ------"},
        {173, "0 99", "-- --"},
        {199, "-- --", "-- --"}, // there are no ships in this stage
        {225, "99 99", "-- --"},
        {277, "1% 100%", "-- --"},
        {303, "7% 100%", "-- --"},
        {365, "G- S+", "- -"},
    };
    for (const auto &row : kRows)
        EXPECT_EQ(row_at(row.y), row.cleared);
    // Turns from stage 1 to stage 2.
    press(PAD_RIGHT);
    for (const auto &row : kRows)
        EXPECT_EQ(row_at(row.y), row.not_yet);
}

TEST_F(Menus, the_total_of_the_records_comes_with_the_end_of_the_campaign) {
    STORY_GAME_DATA &story = CmnSaveData->story;
    // Ranks go up in threes from G- at 1: 5 is F, 10 D-, 21 A+ and 23 S.
    story.record[8][0].veltrix_sense_rank = 5;
    story.record[8][1].veltrix_sense_rank = 21;
    story.total_veltrix_sense[0] = 10, story.total_veltrix_sense[1] = 23;
    // The same save before and after the end of the campaign; before it, the total's rows must
    // stay dashes although the numbers are there.
    for (const bool won : {false, true}) {
        story.flg = won;
        open(ikgSEQ_T_record);
        expect_way(ikgSEQ_T_record.selectLocalNumber, {{PAD_CIRCLE, 0, {SE_DECIDE}},
                                                       {PAD_LEFT, 0, {}},
                                                       {PAD_CROSS, 0, {SE_BACK}},
                                                       {PAD_UP, 9, {SE_CURSOR}},
                                                       {PAD_CIRCLE, 9, {SE_DECIDE}},
                                                       {PAD_LEFT, 8, {SE_DECIDE}},
                                                       {PAD_RIGHT, 8, {SE_DECIDE}}});
        // On the page of the total each stage has a row, 26 apart from 121 on, so stage 8 is at
        // 121 + 8 * 26 = 329. The total itself is at 365.
        EXPECT_EQ(row_at(329), won ? "F A+" : "- -");
        EXPECT_EQ(row_at(365), won ? "D- S" : "- -");
        EXPECT_EQ(row_at(121), won ? "" : "- -") << "no rank leaves its place empty";
        expect_way(ikgSEQ_T_record.selectLocalNumber, {{PAD_CROSS, 9, {SE_BACK}}});
        // Back in the list no sign of the page may be left on the screen.
        EXPECT_EQ(row_at(329) + row_at(365), "");
    }
}

// ---- the gallery ----

TEST_F(Menus, films_that_have_been_seen_can_be_played) {
    // The flags are 64 bits wide, and bit 38 would be lost in a plain int; hence 1ull. It opens
    // the film in place 10 of the last tab.
    CmnSaveData->system.movie_view_flg |= 1ull << 38;
    open(ikgSEQ_T_movieViewer);
    // A reference, so that expect_way sees the cursor as it is after each press.
    const int &place = ikgSEQ_T_movieViewer.selectLocalNumber;
    expect_way(place, {{PAD_L1, 0, {}},
                       {PAD_DOWN, 0, {}},
                       {PAD_RIGHT, 2, {SE_CURSOR, SE_CURSOR}, 30},
                       {PAD_CIRCLE, 2, {SE_REFUSED}},
                       {PAD_L1 | PAD_R1, 0, {SE_PAGE}},
                       {PAD_RIGHT, 1, {SE_CURSOR}},
                       {PAD_CIRCLE, 1, {SE_DECIDE}, 30},
                       {PAD_R1, 0, {SE_PAGE}},
                       {PAD_R1, 0, {SE_PAGE}},
                       {PAD_R1, 0, {SE_PAGE}},
                       {PAD_DOWN, 10, {SE_CURSOR, SE_CURSOR}, 30},
                       {PAD_R1, 10, {}},
                       {PAD_CIRCLE, 10, {SE_DECIDE}, 30}});
    EXPECT_EQ(films, (Numbers{FILE_OP_PSS, FILE_AEX18_PSS}));
    EXPECT_TRUE(is_shown(504) && is_shown(465)) << "its still and its caption";
    EXPECT_FALSE(is_shown(503));
}

TEST_F(Menus, tracks_open_with_the_campaign_and_with_units) {
    // In the order in which the player lists them, since the loop below goes through the tracks in
    // that order.
    const Numbers always = {78, 80, 81, 83, 84, 86, 93, 87, 89, 91, 92};
    const struct {
        uint32_t won, units;
        Numbers more;
    } kSaves[] = {{0, 0x207, {}}, {1, 0x20, {98, 99, 100, 101, 97, 107}}, {0, 0xD0, {96, 103, 105, 106}}};
    // The first save has units but opens no further track, so not every unit brings one.
    for (const auto &save : kSaves) {
        CmnSaveData->story.flg = save.won;
        CmnSaveData->system.wz_view_flg = save.units;
        open(ikgSEQ_T_bgmPlayer);
        Numbers played, should = always;
        should.insert(should.end(), save.more.begin(), save.more.end());
        for (int track = 0; track < kTracks; track++) {
            // The refusal is how a closed track is told from an open one; after it, music() would
            // say nothing about this track.
            if (press(PAD_CIRCLE, 4) != Numbers{SE_REFUSED})
                played.push_back(music());
            // A playing track ignores circle on another one, so it has to be stopped before the
            // next is tried.
            press(PAD_SQUARE);
            press(PAD_RIGHT);
        }
        EXPECT_EQ(played, should);
    }
}

// While a track plays the cursor moves without a sound, and circle doesn't change the track: the
// cursor is on 5, but 93 from place 6 goes on.
TEST_F(Menus, nothing_disturbs_a_track_but_its_end) {
    open(ikgSEQ_T_bgmPlayer);
    const int &track = ikgSEQ_T_bgmPlayer.selectChildNumber;
    expect_way(track, {{PAD_DOWN, 6, {SE_CURSOR}},
                       {PAD_CIRCLE | PAD_SELECT, 6, {}},
                       {PAD_LEFT, 5, {}},
                       {PAD_CIRCLE, 5, {}}});
    EXPECT_EQ(music(), 93);
    // Select held with circle makes the track loop; circle alone, below, doesn't.
    EXPECT_TRUE(ikgEeStStream.loopFlag);
    // The first cross stops the track and doesn't leave the screen.
    expect_way(track, {{PAD_CROSS, 5, {}, 30}, {PAD_CIRCLE, 5, {}}});
    EXPECT_EQ(music(), 86);
    EXPECT_FALSE(ikgEeStStream.loopFlag);
    // Triangle stops a track as well, so the cross after it finds silence and goes back to the top
    // menu.
    expect_way(track, {{PAD_TRIANGLE, 5, {}}, {PAD_CROSS, 5, {SE_BACK}, 8}});
    EXPECT_EQ(ikpSEQNow, &ikgSEQ_topMenu);
}

TEST_F(Menus, the_grid_of_units_has_a_gap_and_other_models_wait_for_the_campaign) {
    open(ikgSEQ_T_wzViewer);
    // Three slots to a row, with nothing in slot 8. Down from 5 therefore jumps to 11 and up from
    // there comes back to 5, while right from 7 stays where it is. From 7 a held down passes 10,
    // 13 and 16 and stops at 19.
    expect_way(ikgSEQ_T_wzViewer.selectChildNumber, {{PAD_CIRCLE | PAD_L2 | PAD_R2, 0, {SE_REFUSED}},
                                                     {PAD_RIGHT, 2, {SE_CURSOR, SE_CURSOR}, 30},
                                                     {PAD_DOWN, 5, {SE_CURSOR}},
                                                     {PAD_CIRCLE, 5, {SE_REFUSED}},
                                                     {PAD_DOWN, 11, {SE_CURSOR}},
                                                     {PAD_UP, 5, {SE_CURSOR}},
                                                     {PAD_LEFT, 4, {SE_CURSOR}},
                                                     {PAD_DOWN, 7, {SE_CURSOR}},
                                                     {PAD_RIGHT, 7, {}},
                                                     {PAD_DOWN, 19, Numbers(4, SE_CURSOR), 30}});
}

// Each comes with its own pages, without its damaged pieces, in the middle of its field from the first frame
// on; and leaves nothing behind.
TEST_F(Menus, every_unit_can_be_shown) {
    CmnSaveData->story.flg = 1;
    CmnSaveData->system.wz_view_flg = (1 << kUnits) - 1;
    std::vector<std::pair<int, uint32_t>> all;
    for (int slot = 0; slot < kSlots; slot++)
        if (slot != kEmptySlot)
            all.push_back({slot, 0});
    // These four slots have a second model, which L2 and R2 held with circle bring up.
    for (const int slot : {0, 3, 10, 13})
        all.push_back({slot, PAD_L2 | PAD_R2});

    open(ikgSEQ_T_wzViewer);
    // Measured with the screen open and no model loaded, the state to which each cross below has
    // to return.
    const size_t heap = heap_in_use().bytes;
    for (const auto &[slot, shoulders] : all) {
        SCOPED_TRACE(slot);
        const IK_WZModel_tag &wz = show_unit(slot, shoulders);
        _paxPx3MDL *const model = wz.px3model;
        float top = 0, bottom = 0;
        for (int joint = 0; joint < model->nJoint; joint++) {
            const float y = cr_get_matrix_LW(model, joint)[3].y;
            // y grows downwards, so the smallest value is the highest joint and the largest is the
            // feet.
            top = std::min(top, y), bottom = std::max(bottom, y);
        }
        EXPECT_GT(top, -110);
        EXPECT_GT(bottom, 30) << "its feet";
        if (slot == 0) {
            // For both models of slot 0 the odd objects from 9 to 17 are hidden, and the others
            // between 6 and 19 are shown.
            for (int object = 6; object < 20; object++)
                EXPECT_EQ(bool(model->pObj[object].flg & kPx3Shown),
                          object < 9 || object > 17 || object % 2 == 0)
                    << object;
        }
        // The viewer opens on the second of the two explaining pages, and R1 turns to the first.
        EXPECT_TRUE(is_shown(ikgWZ[unit_at(slot)].viewExplain + 1));
        EXPECT_EQ(press(PAD_R1).back(), SE_PAGE);
        EXPECT_TRUE(is_shown(ikgWZ[unit_at(slot)].viewExplain));
        press(PAD_CROSS);
        // An ASSERT, because memory left behind by one unit would make the check fail for the
        // others too.
        ASSERT_EQ(heap_in_use().bytes, heap);
    }
}

TEST_F(Menus, a_piece_that_a_model_does_not_have_is_not_hidden) {
    open(ikgSEQ_T_wzViewer);
    // A copy of the struct that shares its objects with the real model. Object 2 exists there but
    // lies beyond the copy's count, so a wrong write would be seen without harming other memory.
    _paxPx3MDL shorter = *show_unit(0).px3model;
    shorter.nObj = 2;
    // The list ends at -1. The piece that is missing comes first, so the test also shows that it
    // is passed over and doesn't end the list.
    const int8_t objects[] = {2, 1, -1};
    tik_hideObjects(&shorter, objects);
    EXPECT_FALSE(shorter.pObj[1].flg & kPx3Shown);
    EXPECT_TRUE(shorter.pObj[2].flg & kPx3Shown);
}

TEST_F(Menus, a_unit_speaks_once_and_comes_back_to_its_place) {
    // Unit 18 sits in slot 19, as the empty slot 8 moves the later ones on by one.
    CmnSaveData->system.wz_view_flg = 1 << 18;
    open(ikgSEQ_T_wzViewer);
    // Refers to the viewer's own values, so the checks below read them as they are by then.
    const COORDPARAM &at = show_unit(19).wzparam;
    // The voice comes sixty frames after the model, and not together with it.
    EXPECT_EQ(frames_until([] { return CikVOICE_check(-1); }, 100), 60);
    frames(5);
    EXPECT_EQ(voice(), 441);
    // START cuts the voice off, and holding it for thirty frames doesn't begin it again; that
    // takes a new press.
    press(PAD_START, 30);
    EXPECT_FALSE(CikVOICE_check(-1));
    press(PAD_START);
    EXPECT_EQ(voice(), 441);

    press(PAD_TRIANGLE | PAD_UP | PAD_LEFT, 40);
    EXPECT_EQ(at.trans.z, 0);
    EXPECT_NEAR(at.rotate.x * 180 / M_PI, -72.5, 2.6);
    // Forty frames at five degrees make 200, kept as -160 so that the angle stays within half a
    // turn.
    EXPECT_NEAR(at.rotate.y * 180 / M_PI, 200 - 360, .1);
    // Select puts distance and angles back to where they were when the unit appeared.
    press(PAD_SELECT, 10);
    EXPECT_EQ(at.trans.z, 100);
    EXPECT_EQ(at.rotate.x, 0);
    EXPECT_EQ(at.rotate.y, 0);
}
