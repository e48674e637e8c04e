// All twelve stage programs once more, with the pilot's hand on the pad. It is started under the name of the
// one that it stands for. The game doesn't know of the pilot, who acts at the vertical blank as a player's
// thumbs do.
//
// The environment tells what to do: PILOT has the mission's name, the manner, the seed, and the seconds
// of battle after which it leaves by a soft reset, or 0. PILOT_PAD names a file that gets the pad's lines.
// With PILOT_WATCHES it skips no scene.
#include "console/machine.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "room/padfile.h"
#include "tests/gm/stage_program.h"
#include "tests/pilot/pilot.h"
#include "tests/pilot/stopwatch.h"
#include "tests/pilot/tension.h"
#include <cstring>
#include <fstream>
#include <sstream>
#include <unistd.h>
#include <utility>

namespace {

constexpr uint32_t kStuckAfter = 35 * 60 * kFramesPerSecond; // unless it is told when to leave

std::string mission;
int manner;
unsigned seed, seconds;
bool whole_story;
Moment now;
std::ofstream recording;

std::string clock_text(uint32_t frames) {
    char text[16];
    std::snprintf(text, sizeof text, "%02u:%02u", frames / kFramesPerSecond / 60,
                  frames / kFramesPerSecond % 60);
    return text;
}

// Per cent, in the battle's last frame.
int life, guarded;

void report(const char *end) {
    print_tension(std::string_view(end) == "won");
    const uint32_t par = GmMission->scoring.par;
    std::printf("pilot: %s %s %s par %s life %d%% rank %u", mission.c_str(), end,
                clock_text(GmBattleTimeCnt).c_str(), par ? clock_text(par).c_str() : "none", life,
                GmResultData.record.veltrix_sense_rank);
    if (GmStage->radio.carrier.kind != CARRIER::NONE)
        std::printf(" guarded %d%%", guarded);
    std::puts("");
}

[[noreturn]] void get_up(uint32_t tick) {
    std::printf("pilot gets up at %u\n", tick);
    std::fflush(nullptr);
    recording.close();
    _exit(0);
}

// Outside the battle it skips what can be skipped, and answers every question with yes.
Hand wait_through() {
    Hand hand;
    const uint32_t beat = now.blank % 60;
    const bool asked = GmStep == GM_GAME_OVER || GmStep == GM_RESULT;
    const bool watches = std::getenv("PILOT_WATCHES") && GmStep != GM_BEGINNING;
    if (beat < 4 && asked)
        hand.button[kCircle] = 1;
    else if (beat >= 50 && beat < 54 && GmStep == GM_RESULT)
        hand.button[kLeft] = 1; // Some questions offer no at first.
    else if (beat >= 30 && beat < 34 && !watches && GmStep != GM_GAME_OVER && !(GmStageFlg & STG_PASSAGE))
        hand.button[kStart] = 1;
    return hand;
}

void repair_all_machines() {
    for (_CTRL_WZ *wz : GmCtrlWzWork)
        if (GmWzIsAlive(wz))
            wz->life = wz->life_max;
}

void at_blank(uint32_t tick) {
    static Hand held, flying;
    static Orders orders;
    static uint32_t flown;
    static bool won, lost;
    Panel &panel = machine::panel();
    now.blank = tick - panel.started;
    Hand hand = flying;
    if (GmStep != GM_GAME) {
        hand = wait_through();
    } else if (CmnSysFlg & kSysPaused) { // START came a moment too late for the scene.
        hand = {};
        hand.button[kStart] = now.blank % 8 < 4;
    } else if (flown != GmBattleTimeCnt) {
        orders = orders_for(mission);
        if (flown == 0)
            begin_battle(manner == kRandom || manner == kEndless ? kGood : Manner(manner), seed, orders);
        flown = GmBattleTimeCnt;
        watch_frame();
        feel_tension(orders.ward);
        if (manner == kEndless)
            repair_all_machines();
        hand = flying = fly_frame();
        const _CTRL_WZ &wz = *GmCtrlWzWork[kPlayerSlot];
        life = int(std::max<int64_t>(wz.life, 0) * 100 / wz.life_max);
        guarded = int(100 * TkCarrierHull());
    }
    if (manner == kRandom)
        hand = random_hand(flying);
    if (seconds && GmStep == GM_GAME && GmBattleTimeCnt >= seconds * kFramesPerSecond)
        hand = soft_reset_hand();
    if (hand != held) {
        write_report(held = hand, panel.pad[0]);
        recording << pad_line(now, hand) << std::endl;
    }

    won |= GmStep == GM_RESULT;
    lost |= GmStep == GM_GAME_OVER;
    if (GmBattleTimeCnt >= std::max(kStuckAfter, (seconds + 60) * kFramesPerSecond)) {
        report("stuck");
        get_up(tick);
    }
    static bool reported;
    if (GmStep == GM_CLOSE && GmModeFrameCnt > 0 &&
        !std::exchange(reported, true)) { // It has been cleared away.
        report(won ? "won" : lost ? "lost" : "left");
        if (!whole_story)
            get_up(tick);
    }
}

// The recording has lines for each earlier start of this program.
uint32_t count_start(const char *file) {
    uint32_t start = 1;
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(now.program + "/" + std::to_string(start) + " "))
            start++;
    return start;
}

} // namespace

int main(int, char **arguments) {
    const char *const task = std::getenv("PILOT"), *const file = std::getenv("PILOT_PAD");
    if (!task || !file || !(std::istringstream(task) >> mission >> manner >> seed >> seconds))
        machine::stop("the pilot has no task");
    now.program = arguments[0];
    now.start = count_start(file);
    recording.open(file, std::ios::app);
    const STAGE &stage = stage_of_program(now.program);
    whole_story = mission == "story";
    if (whole_story) {
        constexpr uint32_t kMostTries = 8;
        mission = std::to_string(stage.number);
        seed += now.start - 1;
        if (now.start > kMostTries)
            get_up(machine::tick());
    }
    seed_random_hand(seed * 100 + unsigned(stage.number));
    if (std::getenv(kStopwatchVariable))
        start_stopwatch(at_blank);
    else
        machine::at_tick(at_blank);
    GmPlayStage(stage);
}
