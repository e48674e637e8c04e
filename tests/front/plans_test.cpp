// The nine briefings as they are played, from the program before to the stage's. The frames of their menu are
// briefing_test.cpp's matter.
#include "tests/player.h"

class Plans : public Player {
protected:
    Plans()
        : Player("plans", {"OPENER", "PLANS1", "PLANS2", "PLANS3", "PLANS4", "PLANS5", "PLANS6", "PLANS7",
                           "PLANS8", "PLANS9"}) {}

    // START ends both films, and does nothing in the menu.
    void skip_films() {
        for (int i = 0; i < 5; i++)
            press("start 16");
    }
    void to_menu(int stage, uint32_t flg = GLB_STORY, uint32_t destroyed = 0) {
        arrive_in("PLANS" + std::to_string(stage), [=](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
            save.story.wz_destroy_total_for_qh = destroyed;
            global.flg = flg;
            global.player_wzid = 0xBAD;
        });
        skip_films();
    }
};

TEST_F(Plans, each_starts_its_stage_with_the_chosen_unit) {
    // From LAUNCH, and back to it.
    const char kRifle[] = "", kRefused[] = "up circle right down";
    const char kBazooka[] = "up circle 40 right circle circle 40 down";
    const char kHammer[] = "up circle 40 left left circle circle 40 down";
    const char kOnlyLooked[] = "up circle 40 right cross circle 40 down";
    const struct {
        int stage;
        uint32_t flg, destroyed;
        const char *choice, *flg_left, *unit;
    } kCases[] = {
        {1, GLB_STORY, 0, kRefused, "10", "20000"},
        {2, GLB_STORY, 0, kBazooka, "10", "20100"},
        {3, GLB_SINGLE_STAGE, 0, kHammer, "20", "20200"},
        {4, GLB_STORY, 0, kOnlyLooked, "10", "20000"},
        {5, GLB_SINGLE_STAGE, 0, kRefused, "20", "30000"},
        {6, GLB_STORY, 18, kRefused, "10", "30000"},
        {7, GLB_STORY | GLB_ALTERNATIVE, 17, kRifle, "10", "20000"},
        {7, GLB_STORY, 18, kHammer, "10010", "20200"},
        {8, GLB_STORY, 18, kBazooka, "10010", "20100"},
        {9, GLB_STORY | GLB_ALTERNATIVE, 18, kHammer, "10", "200"},
    };
    for (const auto &[stage, flg, destroyed, choice, flg_left, unit] : kCases) {
        to_menu(stage, flg, destroyed);
        press(choice);
        press("circle 40 circle");
        run();
        expect_next("CAMPN" + std::to_string(stage), std::string("flg ") + flg_left,
                    std::string("unit ") + unit);
    }
}

TEST_F(Plans, a_new_game_leads_from_the_title_to_the_first_stage) {
    play("PLANS1");
    run("--log --pad " + shell_word(TEST_DATA "/../new-game.txt"));
    size_t at = 0;
    for (const char *program : {"RODA_482.17", "OPENER", "PLANS1", "CAMPN1"})
        EXPECT_NE(at = out.find(program, at), out.npos) << program << " in " << out;
    expect_next("CAMPN1", "flg 10, stage 0, unit 20000");
}

// For tools/sheets: briefings that between them show every unit. A few of the pictures are kept.
TEST_F(Plans, every_screen) {
    for (const auto &[stage, units] : {std::pair{1, 1}, {4, 3}, {7, 5}, {9, 4}}) {
        const std::string build = std::to_string(stage) + "_";
        to_menu(stage, GLB_STORY, 18); // the seventh with its other mission
        picture(build + "menu");
        press("down");
        picture(build + "menu_orders");
        press("down");
        picture(build + "menu_forces");
        press("circle 50");
        for (int i = 1; i <= units; i++) {
            picture(build + "forces_" + std::to_string(i));
            press("right");
        }
        picture(build + "forces_exit");
        press("circle 50 down");
        picture(build + "menu_weapons");
        if (stage != 1) {
            press("circle 50");
            for (int i = 1; i <= 3; i++) {
                picture(build + "weapons_" + std::to_string(i));
                press(i < 3 ? "right" : "circle 30");
            }
            picture(build + "weapons_exit");
            press("circle 50");
        }
        press("down circle 50");
        picture(build + "decision");
        press("right");
        picture(build + "decision_no");
        run_presses();
    }
    expect_kept("1_decision_no");
    expect_kept("9_weapons_2");
}
