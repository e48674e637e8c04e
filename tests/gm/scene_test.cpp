// Every cut-scene, played to its end by its stage's program (scene_player.cpp). With SHEETS in the
// environment, each leaves a strip of pictures there.
#include "prg/gm/gmstage.h"
#include "prg/gm/unit_types.h"
#include "tests/player.h"

namespace {

namespace fs = std::filesystem;

// Each stage's scenes are played one after another by the program linked under that stage's name,
// and its log is read back from out. The scene's name reaches the program through SCENE, so setenv
// has to come before the run. The program tells how machines and field stand before and after the
// scene, and the tests compare those lines.
class Scenes : public Player, public testing::WithParamInterface<int> {
protected:
    static constexpr int kOver = 2300; // By this vertical blank every scene has ended.

    // stage_of_program() picks the stage by the last character of the program's name, so one
    // binary serves through several links. A link left in place would make create_symlink fail.
    Scenes() : Player("scenes", {}) {
        for (int stage = 1; stage <= kLastStoryStage; stage++) {
            const path program = folder / "bin" / ("CAMPN" + std::to_string(stage));
            fs::remove(program);
            fs::create_symlink(path(BIN) / "scene_player", program);
        }
    }

    std::string lines_with(const std::string &beginning) const {
        std::string found;
        std::istringstream lines(out);
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with(beginning))
                found += line.substr(beginning.size()) + "\n";
        return found;
    }

    // Of the scene that has just been played.
    void take_strip(const std::string &stage, const std::string &scene) {
        constexpr int kPictures = 12;
        int first = 0, last = 0;
        std::istringstream(lines_with("blank ")) >> first >> last;
        switch_on(stage);
        for (int i = 0; i < kPictures; i++) {
            // The pictures lie in the middles of twelve equal parts: a scene from 1000 to 2200 is
            // taken at 1050, 1150 and so on to 2150.
            now = first + (last - first) * (2 * i + 1) / (2 * kPictures);
            picture(scene + "-" + std::to_string(i));
        }
        now = last;
        run_presses("--blind");
    }
};

TEST_P(Scenes, end_by_themselves_and_leave_machines_and_field_as_they_were) {
    const std::string name = "CAMPN" + std::to_string(GetParam());
    for (const SCENE &scene : GmStages[GetParam() - 1]->scenes) {
        SCOPED_TRACE(scene.name);
        setenv("SCENE", scene.name, 1);
        switch_on(name);
        now = kOver;
        run_presses("--blind --log");
        EXPECT_NE(out.find(std::string("scene ") + scene.name), out.npos) << out;
        // Two empty texts would be equal too, so this makes sure that the state was told at all
        // before the comparison.
        EXPECT_NE(lines_with("before: "), "") << out;
        EXPECT_EQ(lines_with("after: "), lines_with("before: "));
        EXPECT_EQ(lines_with("twice: "), "");
        if (std::getenv("SHEETS"))
            take_strip(name, scene.name);
    }
}

// In this scene the player fires.
TEST_F(Scenes, are_played_with_the_weapon_that_the_player_has_chosen) {
    constexpr int kAims = 1026; // vertical blanks
    setenv("SCENE", "E25", 1);
    for (const int type : {kWzTAVC1, kWzTAVC2, kWzTAVC3}) {
        arrive_in("CAMPN2", [=](CMN_SAVE_DATA &, CMN_GLOBAL_DATA &global) {
            global.player_wzid = GmWzInfo[type].wzid;
        });
        now = kAims;
        picture(GmWzInfo[type].name);
        now = kOver;
        run_presses("--blind --log");
        EXPECT_NE(lines_with("after: "), "") << out;
    }
    // The pictures show the same moment with different machines; equal ones would mean that the
    // choice had no effect.
    EXPECT_FALSE(pixels("TAVC1") == pixels("TAVC2") || pixels("TAVC1") == pixels("TAVC3"));
}

INSTANTIATE_TEST_SUITE_P(Stage, Scenes, testing::Range(1, kLastStoryStage + 1));

} // namespace
