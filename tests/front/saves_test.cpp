// Whatever save the dialogs let in, the screens that read it work.
#include "tests/extreme_save.h"
#include "tests/player.h"

class Saves : public Player, public testing::WithParamInterface<std::pair<int, bool>> {
protected:
    Saves() : Player("saves", {"OPENER", "BN_PLN"}) {}
};

TEST_P(Saves, work_in_the_title_program) {
    const auto [bits, highest] = GetParam();
    have_save([&](CMN_SAVE_DATA &save) { fill_to_ends(save, uint8_t(bits), highest); });
    switch_on("OPENER");
    to_top_menu();
    press("60 up circle 60");
    picture("options_" + std::to_string(bits));
    press("circle 60 cross 60 cross 60 up up circle 60 circle");
    picture("record_" + std::to_string(bits));
    press("right right right right right right right right right");
    picture("ranks_" + std::to_string(bits));
    press("cross cross 60 up up up circle right circle");
    run();
    expect_next(highest ? "PLANS9" : "PLANS1", highest ? "keys 5, volume 10" : "keys 0, volume 0");
}

TEST_P(Saves, work_in_the_extra_mode) {
    const auto [bits, highest] = GetParam();
    arrive_in("BN_PLN", [&](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
        fill_to_ends(save, uint8_t(bits), highest);
        save.system.movie_view_flg |= 0x4000; // its opening has been seen
        global.flg = GLB_EXTRA;
    });
    const auto visit_side = [&](const std::string &side) {
        press("circle 70");
        picture(side + std::to_string(bits));
        press("circle circle 130 down up cross 40 cross 90 down");
    };
    press("170");
    visit_side("quir_");
    visit_side("vorx_");
    press("circle 60 circle circle 30");
    picture("results_" + std::to_string(bits));
    press(highest ? "down cross" : ""); // an empty place has no results
    press("right 30 cross 30 cross 90 cross 120");
    run_presses("--log");
    EXPECT_NE(out.find(" OPENER\n"), out.npos) << out;
}

INSTANTIATE_TEST_SUITE_P(, Saves,
                         testing::Values(std::pair{0xFF, true}, std::pair{0x80, false},
                                         std::pair{0x00, true}));
