// The briefing, frame by frame: which films it asks for, and what its screens do with the pad, show and
// sound.
#include "console/disc.h"
#include "prg/bf/bfmanager.h"
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_pad.h"
#include "tests/frame.h"
#include "tests/picture.h"
#include <bit>
#include <gtest/gtest.h>
#include <numbers>

const BF_BUILD *BfBuild;

using Numbers = std::vector<int>;
static Numbers films, sounds;
static int film_result;

// In the film player's place.
int mooPlayMovie(MOVIE_PARAM *request) {
    films.push_back(int(request->FP - fileDesc));
    return film_result;
}

class Briefing : public testing::Test {
protected:
    static constexpr int kMusic = 84;
    static inline uint32_t pressed, repeated;
    _tag_TK_BRIEFING *brf = nullptr;

    void SetUp() override { disc_insert(DISC_FOLDER "/campaign.iso"); }

    // The program as its main() sets it up, after its first frame, and with a pad and an ear of the test's.
    void begin(int stage, uint32_t flg = GLB_STORY, const STORY_GAME_DATA &story = {}, uint32_t seed = 1) {
        TkPrimSysInit = 0;
        BfBuild = &kBfBuilds[stage - 1];
        front_start(1);
        *CmnSaveData = {};
        CmnSaveData->story = story;
        *CmnGlobalData = {};
        CmnGlobalData->flg = flg;
        CmnGlobalData->random_seed = seed;
        BfInitBriefingManager();
        BfInitDraw();
        CmnInitFbMan(1);
        CmnEntryFbArea(0, 1000, paxCrtGetFrameInfo()->user_top, 0x400000, 0, 0);
        front_first_frame();
        films = sounds = {};
        film_result = PAD_START;
        frames(1);
        brf = static_cast<_tag_TK_BRIEFING *>(CmnSearchProc(2, 0x051E0000)->wk_adr);
        CmnAddProc(
            1, 1, "pad", [] { paxPad[0].trig = pressed, paxPad[0].rep = pressed | repeated; }, 0);
        CmnAddProc(3, 2, "ear", listen, 0);
    }
    static void listen() {
        for (const IK_SEREQUE_tag *r = ikgSEQuePrologue.next; r != &ikgSEQueEpilogue; r = r->next)
            sounds.push_back(r->call_num);
    }
    void to_menu() {
        for (int i = 0; i < 60 && BfStep != BF_MENU; i++)
            frames(1);
        ASSERT_EQ(BfStep, BF_MENU);
        frames(1);
    }
    void start(int stage, uint32_t flg = GLB_STORY, const STORY_GAME_DATA &story = {}) {
        begin(stage, flg, story);
        to_menu();
    }
    // From the start, with the change of screen over.
    void open(int entry) {
        for (int i = BRF_DECISION; i > entry; i--)
            press(PAD_UP);
        press(PAD_CIRCLE, 30);
        ASSERT_EQ(brf->state, entry);
        sounds = {};
    }

    void frames(int count) {
        while (count--)
            CmnProcMan();
    }
    void press(uint32_t buttons, int frames_after = 0) {
        pressed = buttons;
        frames(1);
        pressed = 0;
        frames(frames_after);
    }

    // One button in one frame, and after it: where the cursor is, and what has sounded (-1: nothing).
    struct Step {
        uint32_t buttons;
        int entry, sound;
    };
    void expect_steps(const int &cursor, const std::vector<Step> &steps, int frames_between = 0) {
        for (const Step &step : steps) {
            sounds = {};
            press(step.buttons, frames_between);
            EXPECT_EQ(cursor, step.entry) << "step " << &step - steps.data();
            EXPECT_EQ(sounds, step.sound < 0 ? Numbers{} : Numbers{step.sound})
                << "step " << &step - steps.data();
        }
    }

    static uint32_t colour(const TK_GT4 &sprite) { return std::bit_cast<uint32_t>(sprite.grf->c0); }
    static bool shows(const TK_GT4 &sprite, const char *key, float top = 0) {
        return sprite.grf->tex && sprite.grf->tex == CmnGetXtsTex0(key, 1, 0) && sprite.grf->t0 == top;
    }
};

static STORY_GAME_DATA story(uint32_t destroyed, uint32_t flg = 0) {
    STORY_GAME_DATA data = {};
    data.wz_destroy_total_for_qh = destroyed;
    data.flg = flg;
    return data;
}

// ---- the manager ----

TEST_F(Briefing, each_build_has_its_films_forces_and_all_its_pictures) {
    const struct {
        int stage;
        uint32_t destroyed;
        Numbers films, roster;
    } kCases[] = {
        {1, 18, {1626, 1605}, {0}},
        {2, 0, {1627, 1606}, {0, 1, 2, 3}},
        {3, 0, {1628, 1607}, {0, 1, 2, 3}},
        {4, 0, {1629, 1608}, {0, 1, 2}},
        {5, 0, {1630, 1609}, {0}},
        {6, 0, {1631, 1610}, {0, 1, 2, 3}},
        {7, 17, {1632, 1611}, {0, 1, 2, 4, 3}},
        {7, 18, {1633, 1611}, {0, 1, 2, 5, 3}},
        {8, 17, {1634, 1612}, {0, 1, 2, 4}},
        {8, 18, {1634, 1612}, {0, 1, 2, 5}},
        {9, 0, {1635, 1613}, {0, 7, 8, 6}},
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(c.stage);
        start(c.stage, GLB_STORY, story(c.destroyed));
        EXPECT_EQ(films, c.films);
        EXPECT_EQ(Numbers(brf->mp.wz_no, brf->mp.wz_no + brf->mp.sel_max), c.roster);

        for (int i = 0; i < TkPrim.gt4_num; i++)
            EXPECT_TRUE(TkPrim.gt4_pool[i].tex) << "sprite " << i;
        std::vector<const char *> later = {"bri_m_17", "bri_m_18"};
        for (const brf_power::UNIT &unit : brf_power::kUnits)
            later.insert(later.end(), {unit.names, unit.arms});
        for (const char *key : later)
            EXPECT_TRUE(CmnGetXtsTex0(key, 1, 0)) << key;
    }
}

TEST_F(Briefing, a_single_stage_is_the_other_mission_by_chance_once_that_has_been_cleared) {
    for (const uint32_t cleared : {0u, uint32_t{STORY_ALTERNATIVE_CLEARED}}) {
        for (uint32_t seed = 1; seed <= 4; seed++) {
            std::srand(seed);
            const bool other = cleared && std::rand() % 2;
            begin(8, GLB_SINGLE_STAGE | GLB_ALTERNATIVE, story(18, cleared), seed);
            EXPECT_EQ(CmnGlobalData->flg, GLB_SINGLE_STAGE | (other ? 0x10000u : 0)) << seed;
        }
    }
}

TEST_F(Briefing, a_second_lies_between_the_films_unless_the_first_was_skipped) {
    const auto blanks = [&](int result) {
        begin(1);
        film_result = result;
        const uint32_t before = CmnVSyncCnt;
        to_menu();
        return int(CmnVSyncCnt - before);
    };
    const int skipped = blanks(PAD_START);
    EXPECT_NEAR(blanks(0), skipped + 60, 1);
    EXPECT_NEAR(blanks(-1), skipped + 60, 1) << "a film that isn't there";
}

TEST_F(Briefing, orders_play_the_second_film_again_and_leave_the_choices) {
    start(2);
    open(BRF_WEAPONS);
    press(PAD_RIGHT);
    press(PAD_CIRCLE);
    press(PAD_CIRCLE, 30);
    press(PAD_UP);
    press(PAD_UP);
    EXPECT_EQ(CikSDStream_check(kMusic), 2);

    press(PAD_CIRCLE, 15);
    EXPECT_EQ(CikSDStream_check(kMusic), 0);
    EXPECT_EQ(BfStep, BF_MENU);
    frames(1);
    EXPECT_EQ(BfStep, BF_DEMO);
    to_menu();
    EXPECT_EQ(films, (Numbers{1627, 1606, 1606}));
    EXPECT_NE(CikSDStream_check(kMusic), 0);
    EXPECT_EQ(brf->sel_weapon, BRF_BAZOOKA);
    expect_steps(brf->mm.sel_num, {{0, BRF_ORDERS, -1}, {PAD_DOWN, BRF_POWER, SE_CURSOR}});
}

// ---- the main menu ----

TEST_F(Briefing, a_press_goes_round_the_menu_and_a_held_button_stops_at_its_end) {
    start(1);
    expect_steps(brf->mm.sel_num, {{PAD_DOWN, 0, SE_CURSOR},
                                   {PAD_UP, 3, SE_CURSOR},
                                   {PAD_UP | PAD_DOWN, 2, SE_CURSOR},
                                   {PAD_CIRCLE, 2, SE_BACK}}); // no weapon set-up in this stage
    EXPECT_FALSE(brf->shutter_move);
    repeated = PAD_UP;
    expect_steps(brf->mm.sel_num, {{0, 1, SE_CURSOR}, {0, 0, SE_CURSOR}, {0, 0, -1}});
    repeated = 0;
}

TEST_F(Briefing, each_entry_has_its_own_words_whichever_came_before) {
    start(4);
    for (const auto &[button, top] : {std::pair{PAD_DOWN, 0.808594f},
                                      {PAD_DOWN, 0.726562f},
                                      {PAD_DOWN, 0.888672f},
                                      {PAD_UP, 0.726562f},
                                      {PAD_UP, 0.808594f}}) {
        press(button);
        EXPECT_TRUE(shows(brf->mm.win_message, "bri_m_06", top)) << brf->mm.sel_num;
    }
    EXPECT_TRUE(shows(brf->mm.win_graf, "bri_m_16_st4"));
}

TEST_F(Briefing, the_main_menu_looks_as_it_did) {
    start(1);
    frames(5);
    press(PAD_UP, 8);
    sceGsSyncPath(0, 0);
    static gs::Picture picture;
    gs::show(machine::panel().gs_memory, machine::panel().display, picture);
    expect_picture("plans_menu", picture.width, picture.height, picture.pixel, kDrawnWithDisc);
}

TEST_F(Briefing, a_change_of_screen_takes_no_input_for_thirty_frames_and_hides_the_menu) {
    const uint32_t &menu_window = paxWinGetPointer(kBrfNearWindow)->flg;
    start(2);
    press(PAD_CIRCLE);
    expect_steps(brf->fd.final_sel, std::vector<Step>(30, {PAD_CIRCLE | PAD_LEFT, BRF_YES, -1}));
    EXPECT_EQ(colour(brf->fd.graf), 0x80808080);
    expect_steps(brf->fd.final_sel, {{PAD_LEFT, BRF_NO, SE_CURSOR},
                                     {PAD_CROSS, BRF_NO, -1},
                                     {PAD_LEFT, BRF_YES, SE_CURSOR},
                                     {PAD_CROSS, BRF_NO, SE_BACK}});
    EXPECT_EQ(brf->fd.no_sel.x, -76);
    EXPECT_TRUE(menu_window & kWinHidden);

    press(PAD_CIRCLE);
    expect_steps(brf->mm.sel_num, std::vector<Step>(30, {PAD_UP, BRF_DECISION, -1}));
    EXPECT_FALSE(menu_window & kWinHidden);
    EXPECT_EQ(BfStep, BF_MENU);
    press(PAD_CIRCLE);
    EXPECT_EQ(brf->fd.final_sel, BRF_YES);
}

// ---- the force comparison ----

TEST_F(Briefing, the_forces_lie_in_a_ring_with_the_exit) {
    start(4);
    open(BRF_POWER);
    expect_steps(brf->mp.sel_num,
                 {{PAD_CIRCLE, 0, -1},
                  {PAD_LEFT, 3, SE_CURSOR},
                  {PAD_CROSS, 3, -1},
                  {PAD_LEFT, 2, SE_CURSOR},
                  {PAD_RIGHT, 3, SE_CURSOR},
                  {PAD_RIGHT, 0, SE_CURSOR},
                  {PAD_RIGHT, 1, SE_CURSOR},
                  {PAD_CROSS | PAD_CIRCLE, 1, -1},
                  {PAD_CROSS, 3, SE_BACK},
                  {PAD_CIRCLE, 3, SE_DECIDE}},
                 5);
    EXPECT_EQ(brf->state, BRF_MAIN_MENU);

    start(5);
    open(BRF_POWER);
    expect_steps(brf->mp.sel_num, {{PAD_RIGHT, 1, SE_CURSOR},
                                   {PAD_RIGHT, 0, SE_CURSOR},
                                   {PAD_LEFT, 1, SE_CURSOR},
                                   {PAD_LEFT, 0, SE_CURSOR}});
}

TEST_F(Briefing, the_cursor_slides_to_the_next_unit_and_shows_it) {
    start(4);
    open(BRF_POWER);
    const _tag_TK_BRF_MP &mp = brf->mp;
    press(PAD_RIGHT, 5);
    press(PAD_RIGHT);
    for (const float x : {-76, -60, -44, -28}) {
        press(PAD_LEFT); // isn't heard meanwhile
        EXPECT_EQ(mp.cursor.x, x);
        EXPECT_EQ(mp.lens.x, x + 3);
    }
    frames(2);
    EXPECT_EQ(mp.wz_mark[2].x, -27);
    EXPECT_EQ(mp.wz_mark[1].x, -95);
    EXPECT_TRUE(shows(mp.name, "bri_s_03"));
    EXPECT_TRUE(shows(mp.arm_name[3], "bri_s_tnk", 0.5));
    EXPECT_EQ(mp.black_bar[1].x, 209);
    EXPECT_FLOAT_EQ(mp.black_bar[1].w, -3.2f * 12);
}

TEST_F(Briefing, the_forces_show_the_weapon_that_the_player_has) {
    for (const auto &[stage, top] : {std::pair{1, 0.625f}, {5, 0.f}, {2, 0.25f}}) {
        start(stage);
        if (BfBuild->weapon_setup)
            brf->sel_weapon = BRF_HAMMER;
        open(BRF_POWER);
        EXPECT_TRUE(shows(brf->mp.arm_name[0], "bri_s_tav", top)) << stage;
    }
}

// ---- the weapon set-up ----

TEST_F(Briefing, a_set_is_chosen_only_with_circle_and_then_flashes) {
    constexpr uint32_t kOrange = 0x80004080, kDarkOrange = 0x80002040, kGrey = 0x80404040;
    start(2);
    open(BRF_WEAPONS);
    const _tag_TK_BRF_SW &sw = brf->sw;
    expect_steps(sw.sel_num, {{PAD_LEFT, 3, SE_CURSOR},
                              {PAD_CROSS, 3, -1},
                              {PAD_RIGHT, 0, SE_CURSOR},
                              {PAD_RIGHT, 1, SE_CURSOR},
                              {PAD_CROSS, 3, SE_BACK}});
    EXPECT_EQ(sw.black_bar[0].w, 0) << "the rifle's meters again";
    press(PAD_LEFT);
    EXPECT_EQ(brf->sel_weapon, BRF_RIFLE);
    EXPECT_FLOAT_EQ(sw.black_bar[2].w, -70);
    EXPECT_EQ(colour(sw.wp_icon[0]), kDarkOrange);
    EXPECT_EQ(colour(sw.wp_icon[2]), kBrfAsPainted);

    expect_steps(sw.sel_num, {{PAD_CIRCLE | PAD_LEFT, 3, SE_DECIDE}});
    EXPECT_EQ(brf->sel_weapon, BRF_HAMMER);
    std::string flashes;
    for (int i = 0; i < 18; i++) {
        frames(1);
        flashes += colour(sw.wp_icon[2]) == kOrange ? '#' : colour(sw.wp_icon[2]) == kDarkOrange ? '.' : '?';
    }
    EXPECT_EQ(flashes, ".##.##.##.##.##...");
    EXPECT_EQ(colour(sw.wp_icon[0]), kGrey);

    press(PAD_CIRCLE, 30);
    press(PAD_CIRCLE);
    expect_steps(sw.sel_num,
                 {{PAD_LEFT, BRF_HAMMER, -1}}); // it opens on the chosen set, and has yet to change
}

// ---- sprites ----

TEST_F(Briefing, blend_presets) {
    for (const auto &[preset, alpha] : {std::pair{-1, 0},
                                        {0, 0x08},
                                        {1, 0x48},
                                        {7, 0x49},
                                        {25, 0x44},
                                        {53, 0x96},
                                        {55, 2},
                                        {57, 1},
                                        {58, 0}})
        EXPECT_EQ(TkReturnAlpha(preset), uint64_t(alpha)) << preset;
    start(1);
    EXPECT_EQ(brf->mp.lens.grf->abr, 0x49u);
}

TEST_F(Briefing, a_sprite_turns_about_its_middle_and_keeps_its_shape) {
    start(1);
    TK_GT4 sprite;
    brf_sprite(&sprite, 0, {"bri_m_09", {10, 20, 24, 12}});
    const auto expect_corners = [&](float ang, const std::vector<float> &should) {
        TkRollAddGT4(&sprite, ang);
        const _paxPriGT4 &p = *sprite.grf;
        const float is[] = {p.v0.x, p.v0.y, p.v1.x, p.v1.y, p.v2.x, p.v2.y, p.v3.x, p.v3.y};
        for (size_t i = 0; i < should.size(); i++)
            EXPECT_NEAR(is[i], should[i], 1e-4) << ang << ", " << i;
    };
    expect_corners(0, {-2, 13, 22, 13, -2, 27, 22, 27});
    expect_corners(std::numbers::pi / 2, {16, 6, 16, 34, 4, 6, 4, 34});
}
