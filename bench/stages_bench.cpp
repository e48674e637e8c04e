// The heaviest minute of each stage with every frame drawn, on all processors and on two. The test pilot
// flies each stage three times, and the same way each time: first it draws a frame now and then, to find the
// minute that takes the most processor time. The arguments choose stages by their numbers; without any, all
// fly.
#include "tests/pilot/stopwatch.h"
#include "tests/shell.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <sched.h>
#include <string>
#include <sys/resource.h>
#include <unistd.h>
#include <vector>

namespace {

constexpr int kStages = 12, kLastOfStory = 9;
constexpr uint32_t kMinute = 60 * 30, kSurveyEvery = 15; // These count frames.

// The calling thread, and what it starts, may use so many of the program's processors, from the `first` on.
void use_processors(int first, int count) {
    static const cpu_set_t all = [] {
        cpu_set_t set;
        sched_getaffinity(0, sizeof set, &set);
        return set;
    }();
    cpu_set_t some = {};
    for (int processor = 0, place = 0; processor < CPU_SETSIZE; processor++)
        if (CPU_ISSET(processor, &all) &&
            (place++ - first % CPU_COUNT(&all) + CPU_COUNT(&all)) % CPU_COUNT(&all) < count)
            CPU_SET(processor, &some);
    sched_setaffinity(0, sizeof some, &some);
}

struct Flight {
    Lap loading;
    std::vector<Lap> frames;
};

Flight fly(int stage, uint32_t from, uint32_t to, uint32_t every) {
    const std::string number = std::to_string(stage);
    const std::string file =
        std::filesystem::temp_directory_path() / ("campaign-laps-" + std::to_string(getpid()) + "-" + number);
    const std::string command = std::string(kStopwatchVariable) + "='" + std::to_string(from) + " " +
                                std::to_string(to) + " " + std::to_string(every) + " " + file + "' " +
                                shell_word(BIN "/pilot") + " " + number + (stage > kLastOfStory ? "q" : "") +
                                " >/dev/null";
    const bool flown = std::system(command.c_str()) == 0;
    std::vector<Lap> laps;
    std::ifstream in(file, std::ios::binary);
    for (Lap lap; in.read(reinterpret_cast<char *>(&lap), sizeof lap);)
        laps.push_back(lap);
    std::filesystem::remove(file);
    if (!flown || laps.size() < 2) {
        std::fprintf(stderr, "the pilot couldn't fly stage %d\n", stage);
        std::exit(1);
    }
    return {laps.front(), {laps.begin() + 1, laps.end()}};
}

// On one processor no thread waits for another, so processor time is work, however busy the machine is.
Flight survey(int stage) {
    use_processors(stage, 1);
    return fly(stage, 0, UINT32_MAX, kSurveyEvery);
}

// The frame with which it begins. A battle of less than a minute counts whole.
uint32_t heaviest_minute(const std::vector<Lap> &frames) {
    uint32_t heaviest = 0;
    double sum = 0, most = 0;
    auto first = frames.begin();
    for (const Lap &last : frames) {
        for (sum += last.processor; first->frame + kMinute <= last.frame; ++first)
            sum -= first->processor;
        if (sum > most)
            most = sum, heaviest = last.frame < kMinute ? 0 : last.frame - kMinute + 1;
    }
    return heaviest;
}

struct Figures {
    double rate, slowest_ms;
    uint32_t megabytes;
    double loading; // This is all processor time from the program's start to the battle's.
};

Figures play_minute(int stage, uint32_t from, int processors) {
    use_processors(0, processors);
    const auto [loading, frames] = fly(stage, from, from + kMinute, 1);
    double all = 0, slowest = 0;
    for (const Lap &lap : frames)
        all += lap.seconds, slowest = std::max<double>(slowest, lap.seconds);
    return {double(frames.size()) / all, slowest * 1000, frames.back().peak_kilobytes / 1024,
            loading.processor};
}

} // namespace

int main(int count, char **arguments) {
    std::vector<int> stages;
    for (int i = 1; i < count; i++)
        stages.push_back(std::clamp(std::atoi(arguments[i]), 1, kStages));
    for (int stage = 1; count == 1 && stage <= kStages; stage++)
        stages.push_back(stage);

    std::vector<std::future<Flight>> surveys;
    for (const int stage : stages)
        surveys.push_back(std::async(std::launch::async, survey, stage));
    for (const auto &flight : surveys)
        flight.wait();

    for (size_t i = 0; i < stages.size(); i++) {
        const uint32_t from = heaviest_minute(surveys[i].get().frames);
        const Figures all = play_minute(stages[i], from, CPU_SETSIZE), two = play_minute(stages[i], from, 2);
        std::printf("stage %-2d %4.0f frames/s  slowest %4.1f ms  %3u MB    "
                    "on two cores %4.0f frames/s  slowest %4.1f ms    loaded in %.2f s\n",
                    stages[i], all.rate, all.slowest_ms, all.megabytes, two.rate, two.slowest_ms,
                    all.loading);
        std::fflush(stdout);
    }
    rusage children;
    getrusage(RUSAGE_CHILDREN, &children);
    std::printf("the largest process, menus and briefings included: %ld MB\n", children.ru_maxrss / 1024);
}
