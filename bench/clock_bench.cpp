// What a vertical blank without real time, a change of turns and a start cost when there is nothing else to
// do.
#include "console/clock.h"
#include "console/machine.h"
#include "console/thread.h"
#include "tests/shell.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>

// Times waits on the emulated console's clock and threads inside this process, and starts of the
// play program in processes of their own. Each job runs five times and the shortest wall time
// counts, which drops runs disturbed by other load. A job must therefore leave its state fit to be
// repeated.
template <class F> static double milliseconds(F work) {
    double best = 1e9;
    for (int i = 0; i < 5; ++i) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        best = std::min(best, time.count());
    }
    return best;
}

// A failed command ends the benchmark, since a quick failure would otherwise pass as the best
// time.
static double run_play(int blanks) {
    const std::string command = "ACT=go " + shell_word(BIN "/play") +
                                " --headless --program stand_in --until " + std::to_string(blanks);
    return milliseconds([&] {
        if (std::system((command + " >/dev/null").c_str()) != 0)
            std::exit(1);
    });
}

int main() {
    constexpr int kBlanks = 100'000, kTurns = 20'000, kFields = 20'000;
    const double blanks = milliseconds([] {
        for (int i = 0; i < kBlanks; ++i)
            sceGsSyncV(0);
    });
    std::printf("%-28s %8.2f us\n", "vertical blank", 1000 * blanks / kBlanks);

    // Static because the thread's function captures nothing.
    static int turn = 0; // The other thread takes the odd ones.
    StartThread(
        "other",
        [](void *) {
            for (;; ++turn)
                machine::wait([] { return turn % 2 == 1; });
        },
        nullptr);
    const double turns = milliseconds([] {
        // One pass is two turns: this thread makes the number odd, the other makes it even again,
        // ready for the next pass.
        for (int i = 0; i < kTurns; i += 2) {
            ++turn;
            machine::wait([] { return turn % 2 == 0; });
        }
    });
    std::printf("%-28s %8.2f us\n", "turn of a thread", 1000 * turns / kTurns);

    const double start = run_play(1);
    // Subtracting a run of one blank removes the cost of starting up.
    std::printf("%-28s %8.2f us\n", "vertical blank with play", 1000 * (run_play(kFields) - start) / kFields);
    std::printf("%-28s %8.2f ms\n", "start of play, two programs", start);
}
