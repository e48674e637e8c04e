// Whole stage programs, played with the pad: the ways out of them, the pause, the save after a result, and
// that a battle depends on nothing but the pad. An umpire (umpire.cpp) shortens the battles; that they can be
// won without one is the test pilot's business.
#include "prg/gm/tb_prm.h"
#include "prg/gm/unit_work.h"
#include "tests/extreme_save.h"
#include "tests/player.h"
#include <cstring>
#include <sched.h>
#include <set>

namespace {

namespace fs = std::filesystem;
using std::string;

// The tests write a script of presses along now, a count of vertical blanks, then run the programs
// with it and read what they leave: the log in out, pictures, and the save on the card. enter()
// gives a stage its umpire, a made save and the global data; the presses follow, and run_blind()
// plays them. The environment carries verdict and mishap to the umpire, so both have to be set
// before the run.
constexpr int kLoaded = 800; // vertical blanks after which the battle of an extra stage has begun

// With AT_LENGTH in the environment the tests of saves try all their cases, which takes many minutes.
const bool kAtLength = std::getenv("AT_LENGTH");

class Stage : public Player {
protected:
    Stage(std::initializer_list<const char *> real = {}) : Player("stage", real) {}

    // This stage runs too. Without a verdict the mission decides.
    void have_umpire(const string &name, const char *verdict) {
        // The variable stays set in this process, so a missing verdict has to remove the one that
        // an earlier call has left.
        verdict ? setenv("VERDICT", verdict, 1) : unsetenv("VERDICT");
        fs::remove(folder / "bin" / name);
        fs::create_symlink(path(BIN) / "umpired", folder / "bin" / name);
    }

    // A new script.
    template <class F> void enter(const string &name, uint32_t flg, const char *verdict, F change) {
        have_umpire(name, verdict);
        // change comes last and can overwrite what is set here, the switch for automatic saving
        // included. The machine goes by the side: with GLB_VORX it is kWzYW2A1, otherwise
        // kWzTAVC1.
        arrive_in(name, [&](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
            save.system.autosave_on = 1;
            global.flg = flg;
            global.player_wzid = GmWzInfo[flg & GLB_VORX ? kWzYW2A1 : kWzTAVC1].wzid;
            global.extra_player_wzno = flg & GLB_VORX ? EX_YW2 : EX_TAV;
            change(save);
        });
    }
    void enter(const string &name, uint32_t flg, const char *verdict = nullptr) {
        enter(name, flg, verdict, [](CMN_SAVE_DATA &) {});
    }

    void keep_pressing(const string &buttons, int until = 4000) {
        while (now < until)
            press(buttons);
    }

    // This skips scenes, films and pages, declines what the card's dialogs offer, and takes the next stage.
    void press_on() { keep_pressing("start right circle"); }

    void run_blind() { run_presses("--blind --log"); }

    void fight() {
        for (const char *words :
             {"ly=-1 cross", "ly=-1 l2", "ly=-1 circle", "lx=1 cross r2", "circle r1", "ly=-1"})
            hold(words, 50);
    }

    std::vector<string> lines_with(const string &beginning) const {
        std::vector<string> found;
        std::istringstream lines(out);
        for (string line; std::getline(lines, line);)
            if (line.starts_with(beginning))
                found.push_back(line.substr(beginning.size()));
        return found;
    }

    string save_on_card() const { return contents(path("card") / kSave); }

    CMN_SAVE_DATA loaded_from_card() const {
        CMN_SAVE_DATA saved = {};
        // If the file is shorter than the structure, fewer bytes are copied and this fails; the
        // rest of saved then stays zero.
        EXPECT_EQ(save_on_card().copy(reinterpret_cast<char *>(&saved), sizeof saved), sizeof saved);
        return saved;
    }
};

TEST_F(Stage, a_lost_battle_is_fought_again_with_the_same_side_weather_and_machine) {
    enter("BONUS2", GLB_EXTRA | GLB_VORX | GLB_FIRST_WEATHER << 1, "lost");
    keep_pressing("circle", 3 * kLoaded);
    run_blind();
    const std::vector<string> battles = lines_with("umpire: ");
    ASSERT_GE(battles.size(), 2u) << out;
    // The umpire prints the flags in hexadecimal: 0x2240 is the three bits 0x2000, 0x200 and 0x40,
    // one for each flag given to enter().
    EXPECT_TRUE(battles[0].starts_with("flg 2240,")) << battles[0];
    EXPECT_EQ(battles[1], battles[0]);
}

TEST_F(Stage, a_second_try_skips_the_scene_that_the_player_knows) {
    enter("CAMPN1", GLB_STORY, "lost");
    keep_pressing("start circle", 3 * kLoaded);
    run_blind();
    // The umpire's line comes at the first count of a battle, so two of them prove a second try.
    ASSERT_GE(lines_with("umpire: ").size(), 2u) << out;
    EXPECT_EQ(lines_with("scene E11").size(), 1u) << out;
}

TEST_F(Stage, whoever_is_hurt_goes_on_after_a_middle_scene_with_the_life_that_is_left) {
    enter("CAMPN3", GLB_STORY, "turn");
    keep_pressing("start", 3 * kLoaded);
    run_blind();
    // The umpire cuts the life to a fifth before the scene and tells it when the battle goes on.
    // Of 1000 points 200 are left, and 100 * 200 / 1000 is 20; a machine healed in between would
    // show more.
    EXPECT_EQ(lines_with("after the turn: "), std::vector<string>{"20 % life"}) << out;
}

TEST_F(Stage, a_loss_that_is_accepted_and_a_soft_reset_lead_to_the_menus_and_save_nothing) {
    const struct {
        const char *stage;
        uint32_t flg;
        const char *verdict, *next;
    } cases[] = {
        {"CAMPN1", GLB_STORY, "lost", "OPENER"},
        {"BONUS1", GLB_EXTRA | GLB_QUIR, "lost", "BN_PLN"},
        {"CAMPN1", GLB_STORY, nullptr, "OPENER"},
        {"BONUS1", GLB_EXTRA | GLB_QUIR, nullptr, "BN_PLN"},
    };
    // With a verdict the battle is lost and the offer declined; without one, six buttons held
    // together reset the program. Automatic saving is on in both, so the empty card at the end
    // shows that neither way saves.
    for (const auto &[stage, flg, verdict, next] : cases) {
        SCOPED_TRACE(string(stage) + (verdict ? " lost" : " reset"));
        enter(stage, flg, verdict);
        // START, which would skip the scene and the film, would also accept the offer to continue.
        while (now < 30000)
            hold(verdict ? "cross" : "l1 l2 r1 r2 select start", 4), now += 20;
        run_blind();
        EXPECT_EQ(lines_with(verdict ? "end code 6" : "end code 7").size(), 1u) << out;
        expect_next(next, "stage 0");
        EXPECT_EQ(save_on_card(), "");
    }
}

TEST_F(Stage, a_pause_takes_nothing_from_the_battle) {
    const auto battle = [&](bool pauses) {
        enter("BONUS1", GLB_EXTRA | GLB_QUIR);
        now = kLoaded;
        for (int round = 0; round < 3; round++) {
            fight();
            hold("circle", 6); // Its shot is on the way.
            now += 4;
            // The presses of this second fight fall into the pause and must not reach the battle,
            // which would then differ from the unbroken one.
            if (pauses) {
                hold("start", 4);
                fight();
                now += 4;
                hold("start", 4);
            } else {
                now += 4;
            }
            now += 6;
        }
        now += 240;
        run_blind();
        return lines_with("second ");
    };
    const std::vector<string> unbroken = battle(false);
    // Each round takes 300 + 6 + 4 + 4 + 6 = 320 blanks and 240 follow, 1200 in all. The bound
    // keeps two empty logs from passing as equal.
    EXPECT_GE(unbroken.size(), 20u);
    EXPECT_EQ(battle(true), unbroken);
}

TEST_F(Stage, a_battle_is_the_same_on_one_core_without_pictures_as_on_all_with_them) {
    const auto battle = [&](const string &name, const string &how) {
        enter("BONUS3", GLB_EXTRA | GLB_VORX);
        now = kLoaded;
        fight();
        picture(name);
        run_presses(how + " --log --sound sound.wav");
        return std::pair(out, contents("sound.wav"));
    };
    const auto [log, sound] = battle("all_cores", "");
    EXPECT_GE(lines_with("second ").size(), 5u);

    cpu_set_t all, one = {};
    sched_getaffinity(0, sizeof all, &all);
    // The core that this runs on is sure to be a permitted one. Child processes inherit the mask,
    // so the next battle's programs share that core; the old mask is put back afterwards for the
    // tests that follow.
    CPU_SET(sched_getcpu(), &one);
    sched_setaffinity(0, sizeof one, &one);
    const auto [log_on_one, sound_on_one] = battle("one_core", "--blind");
    sched_setaffinity(0, sizeof all, &all);
    EXPECT_EQ(log_on_one, log);
    EXPECT_TRUE(sound_on_one == sound);
    EXPECT_TRUE(pixels("one_core") == pixels("all_cores"));
}

TEST_F(Stage, saves_at_the_ends_of_their_ranges_come_through_a_result_and_can_be_loaded_again) {
    struct Case {
        string stage;
        uint32_t flg;
        uint8_t bits;
        bool highest;
        string next;
    };
    std::vector<Case> cases = {
        {"CAMPN9", GLB_STORY, 0xFF, true, "OPENER"},
        {"CAMPN6", GLB_STORY, 0x80, false, "PLANS7"},
        {"CAMPN2", GLB_SINGLE_STAGE, 0x7F, true, "OPENER"},
        {"BONUS1", GLB_EXTRA | GLB_VORX, 0xFF, true, "BN_PLN"},
        {"BONUS2", GLB_EXTRA | GLB_QUIR, 0x80, false, "BN_PLN"},
        {"BONUS3", GLB_EXTRA | GLB_QUIR, 0x00, true, "BN_PLN"},
    };
    // This adds 4 * 2 * (9 + 6) = 120 cases to the six above. A won story stage leads to the next
    // one's PLANS program, CAMPN6 to PLANS7, and the ninth to OPENER.
    if (kAtLength)
        for (const uint8_t bits : {0x00, 0x7F, 0x80, 0xFF})
            for (const bool highest : {false, true}) {
                for (int stage = 1; stage <= 9; stage++)
                    cases.push_back({"CAMPN" + std::to_string(stage), GLB_STORY, bits, highest,
                                     stage < 9 ? "PLANS" + std::to_string(stage + 1) : "OPENER"});
                for (const char *stage : {"BONUS1", "BONUS2", "BONUS3"})
                    for (const uint32_t side : {GLB_QUIR, GLB_VORX})
                        cases.push_back({stage, GLB_EXTRA | side, bits, highest, "BN_PLN"});
            }
    for (const Case &c : cases) {
        // The plus turns the byte into an int, which is printed as a number and not as a
        // character.
        SCOPED_TRACE(testing::Message() << c.stage << std::hex << " with " << c.flg << ", bytes of "
                                        << +c.bits << (c.highest ? ", high" : ", low"));
        fs::remove_all(folder / "card");
        enter(c.stage, c.flg, "won", [&](CMN_SAVE_DATA &save) {
            // The whole save is handed over to be filled, the switch for automatic saving
            // included, so that is turned on again afterwards.
            fill_to_ends(save, c.bits, c.highest);
            save.system.autosave_on = 1;
        });
        press_on();
        run_blind();
        expect_next(c.next);
        const CMN_SAVE_DATA saved = loaded_from_card();
        EXPECT_TRUE(CmnCheckSaveData(&saved));
    }
}

// A first win without mishap yields the two saves that are allowed, byte for byte, and the number
// of the card's answers. Then the same win is repeated from the same card with one mishap at a
// time.
class SaveAfterResult : public Stage {
protected:
    // The mishap is the umpire's to bring about.
    void win_first_stage(const string &mishap = "") {
        enter("CAMPN1", GLB_STORY, "won");
        press_on();
        setenv("MISHAP", mishap.c_str(), 1);
        run_blind();
        unsetenv("MISHAP");
    }

    // The mishaps take turns, spread over the card's answers. At length each is tried after each answer.
    void try_mishaps(bool on_empty_card) {
        const auto put_card_in = [&] {
            fs::remove_all(folder / "card");
            if (!on_empty_card)
                have_save([](CMN_SAVE_DATA &) {});
        };
        put_card_in();
        const string old_save = save_on_card();
        win_first_stage();
        const string new_save = save_on_card();
        ASSERT_NE(new_save, old_save);
        const size_t answers = lines_with("card answers ").size();

        const std::vector<string> mishaps = {"pulled", "full", "swapped", "unformatted", "killed"};
        const size_t trials = (kAtLength ? answers : 2) * mishaps.size();
        std::set<string> outcomes;
        for (size_t trial = 0; trial < trials; trial++) {
            // This rounds (trial + 1) * answers / trials up, so the last trial strikes after the
            // last answer. With 23 answers and 10 trials the mishaps come after answers 3, 5, 7,
            // 10 and on to 23. At length there are five trials to an answer: the first five all
            // give 1, each with another mishap.
            const size_t answer = ((trial + 1) * answers - 1) / trials + 1;
            const string mishap = std::to_string(answer) + " " + mishaps[trial % mishaps.size()];
            SCOPED_TRACE(mishap);
            put_card_in();
            win_first_stage(mishap);
            outcomes.insert(save_on_card());
            EXPECT_TRUE(save_on_card() == old_save || save_on_card() == new_save);
            if (mishap.ends_with("killed")) { // What has been left on the card isn't in the next save's way.
                // The card isn't put in afresh here, so this win has to cope with the remains of
                // the killed one.
                win_first_stage();
                EXPECT_TRUE(save_on_card() == new_save);
            }
            expect_next("PLANS2", "stage 1");
        }
        // Both saves must have turned up, or the mishaps have all struck on the same side of the
        // moment when the new one takes over.
        EXPECT_EQ(outcomes.size(), 2u);
        RecordProperty("trials", int(trials));
    }
};

TEST_F(SaveAfterResult, whatever_befalls_it_the_card_has_the_old_save_or_the_new_one) {
    try_mishaps(false);
}

TEST_F(SaveAfterResult, whatever_befalls_the_first_one_the_card_has_all_of_it_or_none) {
    if (!kAtLength)
        GTEST_SKIP();
    try_mishaps(true);
}

class NewGame : public Stage {
protected:
    NewGame() : Stage({"OPENER", "PLANS1"}) {
        // The old game's numbers differ from those of a game just begun, so the tests can tell
        // which of the two is on the card.
        have_save([](CMN_SAVE_DATA &save) {
            save.system.autosave_on = 1;
            save.story.current_stage = 5;
            save.story.clear_stage = 4;
            save.story.wz_destroy_total_for_qh = 17;
        });
    }

    void begin(const char *verdict) {
        have_umpire("CAMPN1", verdict);
        switch_on("OPENER");
        play("OPENER/1");
        to_top_menu();
        press("100 circle circle");
        play("PLANS1");
        press("start start start start start circle 40 circle");
        play("CAMPN1");
    }
};

TEST_F(NewGame, leaves_the_old_one_alone_if_it_is_left) {
    const STORY_GAME_DATA old = loaded_from_card().story;
    begin(nullptr);
    while (now < 4000)
        hold("l1 l2 r1 r2 select start", 4), now += 20;
    play("OPENER/2");
    to_top_menu();
    press("100 up circle 60 down left cross 30 circle 120"); // an option is changed, and saved
    press("circle 60 up up up up up circle right circle");
    run("--log");
    const CMN_SAVE_DATA saved = loaded_from_card();
    // This shows that the card was written after the new game was left; otherwise an untouched
    // save would pass the comparison below.
    EXPECT_EQ(saved.system.vibration_on, 1);
    EXPECT_EQ(std::memcmp(&saved.story, &old, sizeof old), 0);
    expect_next("PLANS6", "stage 5");
}

TEST_F(NewGame, takes_the_old_ones_place_once_its_first_stage_is_won) {
    begin("won");
    press_on();
    run_blind();
    expect_next("PLANS2", "stage 1");
    const STORY_GAME_DATA story = loaded_from_card().story;
    EXPECT_EQ(story.current_stage, 1);
    // The total equals the count of the one stage won, so the old 17 has not been carried over.
    EXPECT_EQ(story.wz_destroy_total_for_qh, story.record[0][0].wz_destroy_cnt);
}

class StageAndBriefing : public Stage {
protected:
    StageAndBriefing() : Stage({"BN_PLN"}) {}

    // Of the first place in VORX's ranking of the second stage.
    void look_at_record(const string &name) {
        play("BN_PLN");
        press("170 up circle 60 down circle right circle 40");
        picture(name);
        run_blind();
    }
};

TEST_F(StageAndBriefing, a_new_record_stands_on_its_page_as_it_does_on_the_card) {
    const auto has_seen_all_films = [](CMN_SAVE_DATA &save) { save.system.movie_view_flg = ~uint64_t{0}; };
    enter("BONUS2", GLB_EXTRA | GLB_VORX, "won", has_seen_all_films);
    press_on();
    look_at_record("record");
    CMN_SAVE_DATA saved = loaded_from_card();
    EXPECT_EQ(saved.extra.rankin_wzno[1][1][0], EX_YW2);

    for (const bool as_saved : {true, false}) {
        // The first turn shows the record as saved and must give the same picture. The second adds
        // 100 to the life left and must give another, which proves that the page shows this number
        // and that the comparison can fail.
        saved.extra.record[EX_YW2][1][0].life_remain += as_saved ? 0 : 100;
        arrive_in("BN_PLN", [&](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
            save = saved;
            global.flg = GLB_EXTRA;
        });
        look_at_record("record_again");
        EXPECT_EQ(pixels("record_again") == pixels("record"), as_saved);
    }
}

} // namespace
