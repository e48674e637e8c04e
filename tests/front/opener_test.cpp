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

    // Of the run's sound.wav, in the half second before a vertical blank.
    struct Levels {
        int left = 0, difference = 0; // between left and right
    };
    Levels loudest(int blank) const {
        constexpr size_t kHeader = 44, kFramesInBlank = 800;
        const std::string file = contents("sound.wav").substr(kHeader);
        Levels most;
        for (size_t i = size_t(blank - 32) * kFramesInBlank; i < size_t(blank - 2) * kFramesInBlank; i++) {
            int16_t frame[2] = {};
            file.copy(reinterpret_cast<char *>(frame), sizeof frame, i * sizeof frame);
            most.left = std::max(most.left, std::abs(frame[0]));
            most.difference = std::max(most.difference, std::abs(frame[0] - frame[1]));
        }
        return most;
    }
};

constexpr char kNewOptions[] = "keys 0, volume 5, music 1, mono 0, vibration 0, auto-save 0";

TEST_F(Opener, the_first_start_leads_through_two_films_and_the_title_to_the_menu) {
    have_save([](CMN_SAVE_DATA &) {});
    switch_on("OPENER");
    for (const auto &[wait, name] : {std::pair{"100", "start_card"},
                                     {"160", "start_logo"},
                                     {"start 120", "start_opening"},
                                     {"start 20", "title_1"},
                                     {"50", "title_2"},
                                     {"160", "title_3"},
                                     {"240", "title"},
                                     {"start 60", "menu_new"}}) {
        press(wait);
        picture(name);
    }
    press("circle circle");
    run("--log");
    const std::string ended = "decode thread: aborted\n";
    EXPECT_TRUE(out.starts_with("0 RODA_482.17\n0 OPENER\n" + ended + ended)) << out;
    expect_next("PLANS1", "flg 10");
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

    card("usual", now);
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

TEST_F(Opener, a_card_that_is_loaded_brings_its_stereo_back) {
    have_save([](CMN_SAVE_DATA &) {});
    press("up circle 60 down down right 120");
    const int mono = now;
    press("down down down right circle 30 circle 120 circle 300");
    run_presses("--sound sound.wav");

    EXPECT_GT(loudest(mono).left, 1000);
    EXPECT_EQ(loudest(mono).difference, 0);
    EXPECT_GT(loudest(now).difference, 100);
}

// Three stages into the story.
static void some_way(CMN_SAVE_DATA &save) {
    save.story.clear_stage = 2;
    save.story.record[0][0] = save.story.record[0][1] = {5731, 2, 0, 0, 820, 100, 18, 0};
    save.story.record[1][0] = {14420, 9, 0, 31, 215, 60, 7, 0};
    save.story.record[1][1] = {12007, 11, 0, 44, 560, 85, 14, 0};
    save.story.record[2][0] = {13865, 12, 1, 8, 640, 78, 13, 0};
    save.story.record[2][1] = {11218, 14, 2, 120, 1000, 100, 24, 0};
    save.system.movie_view_flg |= 0x1C;
    save.system.wz_view_flg |= 1 << 10;
}

TEST_F(Opener, records_are_those_of_the_save) {
    have_save(some_way);
    press("down down down circle 60 down down");
    picture("records");
    press("circle");
    picture("records_stage");
    press("right");
    picture("records_empty");
    press("cross up up up up circle");
    picture("records_total");
    press("cross cross 60 up up up circle circle");
    run();
    expect_kept("records_stage");
    expect_next("PLANS1", "flg 10");
}

TEST_F(Opener, the_gallery_has_models) {
    have_save(some_way);
    press("up up circle");
    picture("menu_gallery");
    press("circle 120 down");
    picture("models");
    press("up circle 200");
    picture("models_tav");
    press("cross down down down right circle 200 r1");
    hold("left triangle", 16);
    press("10");
    picture("models_yw2");
    press("cross cross 60 up up up up circle circle");
    run();
    expect_next("PLANS1", "flg 10");
}

TEST_F(Opener, the_film_viewer_is_as_it_was_after_a_film) {
    have_save(some_way);
    press("up up circle right circle 120 r1 down");
    picture("movies_locked");
    press("up right");
    picture("movies");
    press("circle 90");
    picture("movies_film");
    press("start 120");
    picture("movies_again");
    run_presses();
    EXPECT_FALSE(pixels("movies_film") == pixels("movies"));
    EXPECT_TRUE(pixels("movies_again") == pixels("movies"));
}

TEST_F(Opener, the_gallery_has_music) {
    press("up up circle right right circle 120 down down");
    picture("music_locked");
    press("up up right 60");
    const int silent = now;
    press("circle 180");
    picture("music");
    run_presses("--sound sound.wav");
    expect_kept("music");
    EXPECT_EQ(loudest(silent).left, 0);
    EXPECT_GT(loudest(now).left, 1000);
}
