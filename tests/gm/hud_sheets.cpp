// Pictures of the display and of every screen of a stage. They go to $SHEETS, or to the working folder
// (tools/sheets).
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmdraw.h"
#include "tests/gm/display.h"
#include "tests/sheets.h"
#include <gtest/gtest.h>

namespace {

void keep(Display &display, const std::string &name) {
    display.watch();
    display.run(3);
    display.picture(sheet_path("hud-" + name + ".png"));
    display.watch(false);
}

void gather(Display &display, float x, float z) {
    display.place(1, x - 330, z + 500);
    display.place(2, x + 900, z - 1500);
    display.place(4, x + 250, z + 1100, kHalfTurn);
    display.place(5, x + 2200, z + 3000, kHalfTurn);
    for (_ISH_THINKOBJ &unit : giGetFieldUnits())
        unit.step = kThinkActive;
    display.run(30);
}

// By day, on sand, at night, on snow and under the mountain.
TEST(HudSheets, Battle) {
    const struct {
        const STAGE &stage;
        float x, z;
    } places[] = {{kStage01, 13828, 16500},
                  {kStage02, 15000, 9000},
                  {kStage03, 19500, 21000},
                  {kStage05, 18000, 8200},
                  {kStage09, 11900, 13000}};
    for (const auto &[stage, x, z] : places) {
        const std::string number = std::to_string(stage.number);
        Display display(stage, x, z);
        GmEventWait = true; // Only the line that is started here is heard.
        gather(display, x, z);
        keep(display, number + "-calm");

        _CTRL_WZ &player = display.player;
        display.tap(PAD_L2);
        GmPaxResetQorel();
        CikSDStream_start(stage.number % 2 ? 312 : 151, 0);
        player.life = 330;
        player.status |= kWzLegsBroken;
        player.far.bullet = 0;
        player.far.charge = player.far.charge_max;
        GmCtrlWzWork[1]->life = 300;
        display.run(24, [&] { player.vernier = 1000; });
        GmModeFrameCnt = 56; // The radar's markers are there.
        keep(display, number + "-trouble");

        display.pause(true);
        display.run(12);
        keep(display, number + "-pause");
    }
}

TEST(HudSheets, Locks) {
    Display display(kStage02, 15000, 9000);
    display.place(kFirstEnemySlot, 17000, 8000);
    display.run(10);
    display.tap(PAD_L2);
    keep(display, "arrows");
    display.place(kFirstEnemySlot, 15000, 14000);
    display.run(40);
    display.tap(PAD_L2);
    display.run(40);
    keep(display, "too-far");
}

TEST(HudSheets, Continue) {
    for (int fade = 0; fade < 6; fade++) {
        Display display(kStage01, 13828, 16500);
        GmStageFlg = STG_GAME_OVER;
        TkFinalOn();
        display.run(126);
        if (fade == 0)
            keep(display, "continue");
        display.until(400, [] { return TkReturnDecision() == FINAL_RAN_OUT; });
        if (fade == 0)
            keep(display, "game-over");

        // The fade is chosen at random, and works on the frames before it.
        unsigned seed = 0;
        while (std::srand(seed), std::rand() % 6 != fade)
            seed++;
        display.watch();
        display.until(
            99, [] { return TkReturnDecision() == FINAL_FADING; }, [=] { std::srand(seed); });
        for (const char *moment : {"a", "b", "c", "d"}) {
            display.watch();
            display.run(13);
            keep(display, "game-over-fade-" + std::to_string(fade) + moment);
        }
    }
}

void win(Display &display) {
    GmBattleTimeCnt = 8226;
    GmBrokenWzCount[kWzYW2A1] = 4;
    InfoIndicator.life = 640;
    GmStageFlg = STG_RESULT;
    GmHideWorld();
    TkResultOn();
    display.run(63);
}

TEST(HudSheets, Result) {
    {
        Display display(kStage03, 19500, 21000);
        CmnSaveData->story.record[2][1] = {14868, 9, 3, 26, 510, 90, 18, 0};
        win(display);
        keep(display, "result");
        display.tap(PAD_START);
        TkSaveOn();
        display.run(40);
        keep(display, "result-save");
        ASSERT_TRUE(display.decline_to_save());
        TkHereafterOn();
        keep(display, "result-next");
    }
    {
        Display display(kStage09, 11900, 13000);
        for (uint32_t i = 0; i < 8; i++) {
            CmnSaveData->story.record[i][0].veltrix_sense_rank = 2 + 3 * i - i % 3;
            CmnSaveData->story.record[i][1].veltrix_sense_rank = 3 + 3 * i;
        }
        win(display);
        keep(display, "result-first");
        display.tap(PAD_CIRCLE);
        display.until(200, [] { return TkResultState() == LAST_RES_ON; });
        keep(display, "result-campaign");
    }
    Display display(kStage12, 15000, 15000, {kWzHUWA1}, GLB_EXTRA | GLB_QUIR);
    win(display);
    keep(display, "result-extra");
}

} // namespace
