// OPENER as it is played: the pad's presses lead through its screens to the next program, which says what it
// has been left.
#include "tests/player.h"

class Opener : public Player {
protected:
    Opener() : Player("opener", {"OPENER"}) { begin(); }
    void begin() {
        switch_on("OPENER");
        to_top_menu();
    }
};

constexpr char kNewOptions[] = "keys 0, volume 5, music 1, mono 0, vibration 0, auto-save 0";

TEST_F(Opener, the_title_builds_up) {
    switch_on("OPENER");
    for (const auto &[blank, name] :
         {std::pair{205, "title_1"}, {250, "title_2"}, {380, "title_3"}, {620, "title"}}) {
        now = blank;
        picture(name);
    }
    run_presses();
}

TEST_F(Opener, a_new_game_begins_with_the_first_stage) {
    have_save([](CMN_SAVE_DATA &save) { save.story.clear_stage = 4; });
    press("100");
    picture("menu");
    press("circle 20");
    picture("menu_story");
    press("right circle"); // nothing to continue
    run();
    expect_next("PLANS1", "flg 10, stage 0", kNewOptions);
}

TEST_F(Opener, a_story_goes_on_after_the_last_stage) {
    have_save([](CMN_SAVE_DATA &save) { save.story.current_stage = 4; });
    press("100 circle right circle");
    run();
    expect_next("PLANS5", "flg 10, stage 4", kNewOptions);
}

TEST_F(Opener, stages_that_have_been_cleared_can_be_chosen) {
    have_save([](CMN_SAVE_DATA &save) { save.story.clear_stage = 4; });
    press("100 down circle 60 cross 60 circle 60");   // back, and again
    press("right right down down left left up down"); // there is no sixth, nor a seventh
    picture("stages");
    press("circle");
    run();
    expect_kept("stages");
    expect_next("PLANS4", "flg 20, stage 0", kNewOptions);
}

TEST_F(Opener, the_extra_mode_opens_with_the_end_of_the_campaign) {
    press("100 down circle down circle"); // neither opens
    picture("menu_locked");
    press("up up circle circle");
    run();
    expect_next("PLANS1", "flg 10, stage 0", kNewOptions);

    begin();
    have_save([](CMN_SAVE_DATA &save) { save.story.flg = 1; });
    press("100 down down circle");
    run();
    expect_next("BN_PLN", "flg 40, stage 0", kNewOptions);
}

TEST_F(Opener, options_are_still_there_after_a_restart) {
    press("100 up circle 60");
    press("circle 60 right right right right right");
    picture("keys");
    press("circle 30");
    press("down left down right down right down right right down right down"); // all but auto-save
    picture("options");
    press("cross 30");
    picture("options_question");
    press("circle 120");
    picture("options_saved");
    press("circle 60 up up up up up circle circle");
    run();
    expect_kept("keys");
    expect_kept("options");
    const char changed[] = "keys 5, volume 7, music 0, mono 1, vibration 1, auto-save 0";
    expect_next("PLANS1", changed);

    // Another player looks at them, changes one, and doesn't save.
    begin();
    press("100 up circle 60 down right cross 30 right circle 60 up up up up up circle circle");
    run();
    expect_next("PLANS1", "vibration 0");
    begin();
    press("100 circle circle");
    run();
    expect_next("PLANS1", changed);
}

TEST_F(Opener, cards_are_loaded_and_saved_from_the_options) {
    have_save([](CMN_SAVE_DATA &save) {
        save.system.mono = 1;
        save.system.se_volume = 3;
    });
    card("absent", 1);
    press("100 up circle 60 down left up up up"); // vibration, then the card
    press("circle circle 120");
    picture("options_no_card");
    press("circle 30 start 60"); // nothing was saved, so the question comes
    press("cross 60");
    picture("options_question_again");
    press("right circle 60");

    card("swapped", now);
    press("circle 60 up up right circle 30 circle 120");
    picture("options_loaded");
    press("circle 60 cross 60 up up up up up circle circle"); // no question
    run();
    expect_next("PLANS1", "keys 0, volume 3, music 1, mono 1, vibration 0, auto-save 0");
}

TEST_F(Opener, after_a_stage_the_game_in_memory_goes_on_and_not_the_one_on_the_card) {
    have_save([](CMN_SAVE_DATA &save) { save.story.current_stage = 1; });
    arrive_in("OPENER", [](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
        save.story.current_stage = 3;
        global.flg = GLB_SINGLE_STAGE | GLB_VORX;
    });
    to_top_menu();
    press("circle right circle");
    run();
    expect_next("PLANS4", "flg 210, stage 3");
}
