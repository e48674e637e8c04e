// OPENER as it is played: the pad's presses lead through its screens to the next program, which says what it
// has been left (next_program.cpp). Each run keeps pictures of its screens, in the folder `opener` beside the
// test or in $SHEETS.
#include "prg/mf/defaults.h"
#include "tests/picture.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <sstream>
#include <string>
#include <unistd.h>

namespace fs = std::filesystem;

class Opener : public testing::Test {
protected:
    static constexpr char kSave[] = "BISLPS-48217/BISLPS-48217";
    const fs::path folder = fs::path(testing::TempDir()) / ("opener_test" + std::to_string(getpid()));
    const fs::path pictures =
        fs::path(std::getenv("SHEETS") ? std::getenv("SHEETS") : fs::current_path()) / "opener";
    std::string pad, takes, out, errors;
    int now;

    void SetUp() override {
        fs::create_directories(folder / "bin");
        fs::create_directories(pictures);
        fs::copy_file(fs::path(BIN) / "play", folder / "bin/play");
        for (const char *name : {"RODA_482.17", "OPENER"})
            fs::create_symlink(fs::path(BIN) / name, folder / "bin" / name);
        for (const char *name : {"PLANS1", "PLANS4", "PLANS5", "BN_PLN"})
            fs::create_symlink(fs::path(BIN) / "next_program", folder / "bin" / name);
        fs::create_symlink(DISC_FOLDER, folder / "disc");
        begin();
    }
    void TearDown() override { fs::remove_all(folder); }

    // A new player's save, with what `change` does to it.
    template <class F> void have_save(F change) {
        CMN_SAVE_DATA save;
        setDefaultSaveData(&save);
        change(save);
        fs::create_directories((folder / "card" / kSave).parent_path());
        std::ofstream(folder / "card" / kSave, std::ios::binary)
            .write(reinterpret_cast<const char *>(&save), sizeof save);
    }

    // START ends films and dialogs, and leads from the title to the top menu, where it does nothing.
    void begin() {
        pad = takes = "";
        for (now = 150; now < 900; now += 40)
            press_now("start");
    }
    void press_now(const char *button) {
        pad += "OPENER " + std::to_string(now) + " " + button + "\nOPENER " + std::to_string(now + 4) + "\n";
    }
    // Buttons one after the other; a number waits for so many vertical blanks.
    void press(const std::string &buttons) {
        std::istringstream words(buttons);
        for (std::string word; words >> word;) {
            if (std::isdigit(word[0])) {
                now += std::stoi(word);
                continue;
            }
            press_now(word.c_str());
            now += 24;
        }
    }
    void picture(const std::string &name) {
        takes += " --picture " + std::to_string(now) + ":" + (pictures / (name + ".png")).string();
    }

    // Until the next program has been started, or for these presses.
    void run(const std::string &options = "") {
        std::ofstream(folder / "pad") << pad;
        const std::string command = "cd " + folder.string() +
                                    " && bin/play --headless --card card --pad pad " + options + takes +
                                    " >out 2>errors";
        EXPECT_EQ(std::system(command.c_str()), 0);
        const auto contents = [&](const char *name) {
            std::ifstream file(folder / name);
            return std::string(std::istreambuf_iterator<char>(file), {});
        };
        EXPECT_EQ(contents("errors"), "");
        out = contents("out");
    }
    void run_presses() { run("--until " + std::to_string(now)); }

    void expect_kept(const std::string &name) {
        int width = 0, height = 0;
        std::vector<uint32_t> pixels;
        ASSERT_TRUE(read_png(pictures / (name + ".png"), width, height, pixels));
        expect_picture("opener_" + name, width, height, pixels.data());
    }
};

constexpr char kNewOptions[] = "keys 0, volume 5, music 1, mono 0, vibration 0, auto-save 0\n";

TEST_F(Opener, the_title_builds_up) {
    pad = "";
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
    EXPECT_EQ(out, std::string("PLANS1: mode 10, stage 0, ") + kNewOptions);
}

TEST_F(Opener, a_story_goes_on_after_the_last_stage) {
    have_save([](CMN_SAVE_DATA &save) { save.story.current_stage = 4; });
    press("100 circle right circle");
    run();
    EXPECT_EQ(out, std::string("PLANS5: mode 10, stage 4, ") + kNewOptions);
}

TEST_F(Opener, stages_that_have_been_cleared_can_be_chosen) {
    have_save([](CMN_SAVE_DATA &save) { save.story.clear_stage = 4; });
    press("100 down circle 60 cross 60 circle 60");   // back, and again
    press("right right down down left left up down"); // there is no sixth, nor a seventh
    picture("stages");
    press("circle");
    run();
    expect_kept("stages");
    EXPECT_EQ(out, std::string("PLANS4: mode 20, stage 0, ") + kNewOptions);
}

TEST_F(Opener, the_extra_mode_opens_with_the_end_of_the_campaign) {
    press("100 down circle down circle"); // neither opens
    picture("menu_locked");
    press("up up circle circle");
    run();
    EXPECT_EQ(out, std::string("PLANS1: mode 10, stage 0, ") + kNewOptions);

    begin();
    have_save([](CMN_SAVE_DATA &save) { save.story.flg = 1; });
    press("100 down down circle");
    run();
    EXPECT_EQ(out, std::string("BN_PLN: mode 40, stage 0, ") + kNewOptions);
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
    const char changed[] =
        "PLANS1: mode 10, stage 0, keys 5, volume 7, music 0, mono 1, vibration 1, auto-save 0\n";
    EXPECT_EQ(out, changed);

    // Another player looks at them, changes one, and doesn't save.
    begin();
    press("100 up circle 60 down right cross 30 right circle 60 up up up up up circle circle");
    run();
    EXPECT_NE(out.find("vibration 0"), out.npos) << out;
    begin();
    press("100 circle circle");
    run();
    EXPECT_EQ(out, changed);
}

TEST_F(Opener, cards_are_loaded_and_saved_from_the_options) {
    have_save([](CMN_SAVE_DATA &save) {
        save.system.mono = 1;
        save.system.se_volume = 3;
    });
    pad += "OPENER 1 card absent\n";
    press("100 up circle 60 down left up up up"); // vibration, then the card
    press("circle circle 120");
    picture("options_no_card");
    press("circle 30 start 60"); // nothing was saved, so the question comes
    press("cross 60");
    picture("options_question_again");
    press("right circle 60");

    pad += "OPENER " + std::to_string(now) + " card swapped\n";
    press("circle 60 up up right circle 30 circle 120");
    picture("options_loaded");
    press("circle 60 cross 60 up up up up up circle circle"); // no question
    run();
    EXPECT_EQ(out, "PLANS1: mode 10, stage 0, keys 0, volume 3, music 1, mono 1, vibration 0, auto-save 0\n");
}
