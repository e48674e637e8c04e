#include "tests/pilot/stopwatch.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstate.h"
#include <ctime>
#include <fstream>
#include <sstream>

namespace {

void (*timed_pilot)(uint32_t tick);
uint32_t from, to, every;
std::ofstream laps;
Lap lap;
double started, processor_started;

double seconds_on(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void start() {
    started = seconds_on(CLOCK_MONOTONIC);
    processor_started = seconds_on(CLOCK_PROCESS_CPUTIME_ID);
}

void stop() {
    lap.seconds += float(seconds_on(CLOCK_MONOTONIC) - started);
    lap.processor += float(seconds_on(CLOCK_PROCESS_CPUTIME_ID) - processor_started);
}

uint32_t peak_kilobytes() {
    std::ifstream status("/proc/self/status");
    uint32_t peak = 0;
    for (std::string word; status >> word && word != "VmHWM:";)
        ;
    status >> peak;
    return peak;
}

bool is_timed(uint32_t frame) {
    return frame == 0 || (frame >= from && frame < to && frame % every == 0);
}

// A lap goes from one step of the battle's clock to the next. A scene in the middle of the battle is left
// out.
void at_blank(uint32_t tick) {
    static bool interrupted;
    stop();
    interrupted |= lap.frame && GmStep != GM_GAME;
    if (lap.frame != GmBattleTimeCnt) {
        if (is_timed(lap.frame) && !interrupted) {
            lap.peak_kilobytes = peak_kilobytes();
            laps.write(reinterpret_cast<const char *>(&lap), sizeof lap).flush();
        }
        lap = {GmBattleTimeCnt, 0, 0, 0};
        interrupted = false;
    }
    machine::panel().blind = lap.frame ? !is_timed(lap.frame) || interrupted : GmStep != GM_BEGINNING;
    timed_pilot(tick);
    start();
}

} // namespace

void start_stopwatch(void (*pilot)(uint32_t tick)) {
    std::istringstream task(std::getenv(kStopwatchVariable));
    std::string file;
    if (!std::getline(task >> from >> to >> every >> std::ws, file) || !every)
        machine::stop("the stopwatch has no task");
    laps.open(file, std::ios::binary);
    timed_pilot = pilot;
    machine::at_tick(at_blank);
    start();
}
