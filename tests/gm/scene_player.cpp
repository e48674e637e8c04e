// The stage programs once more, to see a cut-scene without playing up to it. They have only the one that
// SCENE=E12 in the environment names; if that is no start scene, it comes after a second of battle. Before
// and after it they say the time, how the machines and the field stand, and which of its objects would be
// seen beside a prop that stands for it.
#include "console/machine.h"
#include "console/panel.h"
#include "prg/gm/field/field.h"
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "tests/gm/stage_program.h"
#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <string_view>
#include <utility>

static SCENE scene;
static uint32_t blank; // since the program's start

static void tell_machines(const char *when) {
    GmLog("blank %u", blank);
    for (const _CTRL_WZ *wz : GmCtrlWzWork)
        if (wz)
            GmLog("%s: %d %s at %.0f %.0f, life %d, rounds %d", when, int(wz->workno),
                  GmWzIsAlive(wz) ? "alive" : "away", wz->worldpos.x, wz->worldpos.z, int(wz->life),
                  int(wz->far.bullet));
    int64_t hit_points = 0;
    for (ISH_OBJECT &object : giGetObjects()) {
        hit_points += std::accumulate(std::begin(object.arm), std::end(object.arm), 0);
        if (!(object.attr & kObjNotInScenes) &&
            std::ranges::count(scene.props, giGetDisp0Object(&object), &SCENE_PROP::object))
            GmLog("twice: object %d", giGetDisp0Object(&object));
    }
    GmLog("%s: the field has %ld hit points", when, hit_points);
}

// The linker leads the game manager's calls of GmStartEvent() and GmStopEvent() here.
void start_scene() asm("__real__Z12GmStartEventv");
void stop_scene() asm("__real__Z11GmStopEventv");
void watched_start() asm("__wrap__Z12GmStartEventv");
void watched_stop() asm("__wrap__Z11GmStopEventv");
void watched_start() {
    tell_machines("before");
    start_scene();
}
void watched_stop() {
    stop_scene();
    tell_machines("after");
}

// And those of GetGmEventStatus().
int end_code() asm("__wrap__Z16GetGmEventStatusv");
int mission_status() asm("__real__Z16GetGmEventStatusv");
int end_code() {
    static bool played;
    if (scene.row == ROW_START || GmBattleTimeCnt < kFramesPerSecond || std::exchange(played, true))
        return mission_status();
    return scene.row - 1;
}

int main(int, char **arguments) {
    static STAGE stage = stage_of_program(arguments[0]);
    const char *const name = std::getenv("SCENE");
    const auto wanted = std::ranges::find(stage.scenes, std::string_view(name ? name : ""), &SCENE::name);
    if (wanted == stage.scenes.end())
        machine::stop("SCENE names no scene of this stage");
    scene = *wanted;
    if (scene.row == ROW_OTHER_START)
        scene.row = ROW_START;
    stage.scenes = {&scene, 1};
    machine::at_tick([](uint32_t tick) { blank = tick - machine::panel().started; });
    GmPlayStage(stage);
}
