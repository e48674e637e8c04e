// Ten machines explode at once in the town, among 1,000 live particles: what a frame takes from the blast on,
// in steps and queues, and with its drawing.
#include "prg/gm/effect/gmkparticle.h"
#include "tests/gm/arena.h"
#include <chrono>
#include <cstdio>

// Each round places ten machines near the player, marks them to explode and runs three stretches
// of 40 frames: one untimed, one timed as the quiet before the blast, and one timed from the blast
// on. The last stretch is split by arena.busy into steps and queues, and the rest, reported as
// drawing. Sums over all rounds are divided by 200 frames at the end.
constexpr int kRounds = 5, kUntilBlast = 80, kBlastsBegun = 4, kFrames = 40;

static double seconds(const std::function<void()> &work) {
    const auto began = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

int main() {
    std::vector<int> cast(1 + 10, kWzYW2A1);
    cast[kPlayerSlot] = kWzTAVC1;
    Arena arena(cast, kStage01);
    const VECTOR middle = arena.place(kPlayerSlot, 13850, 19000).wzparam.trans;
    double quiet = 0, stepping = 0, whole = 0, particles = 0;
    for (int round = 0; round < kRounds; round++) {
        arena.watch(false);
        GmkResetEffect();
        for (int slot = 1; slot < int(cast.size()); slot++) {
            // Two staggered rows: odd slots stand 150 to one side and even ones 150 to the other,
            // from 750 ahead at slot 1 to 2100 at slot 10.
            _CTRL_WZ &wz =
                arena.place(slot, middle.x + float(slot % 2 * 300 - 150), middle.z + 600 + 150 * float(slot));
            wz.effect_flag |= kWzEffExplode;
        }
        arena.run(kUntilBlast - kFrames);
        arena.watch();
        quiet += seconds([&] { arena.run(kFrames); });

        // busy keeps adding up across stretches, so its value here is taken off afterwards.
        const double busy = arena.busy;
        int frame = 0;
        const auto fill_budget = [&] {
            // Once the blasts have theirs, what is left of the budget goes to columns of smoke.
            while (frame >= kBlastsBegun && gmk_mkEffParticle01_nPtcl < 1000) {
                const COORDPARAM prm = mkPlace(middle + VECTOR{float(std::rand() % 1600 - 800), 0, 1200, 0});
                mkMakeParticle(nullptr, &prm, {}, PTCL_SMOKE_COLUMN, PTCLF_BURST | PTCLF_ALWAYS);
            }
            frame++;
            particles += double(gmk_mkEffParticle01_nPtcl);
        };
        whole += seconds([&] { arena.run(kFrames, fill_budget); });
        stepping += arena.busy - busy;
    }
    // Five rounds of 40 frames; the quiet stretches have the same number, so both rates share this
    // divisor.
    constexpr double kAll = kRounds * kFrames;
    std::printf("%-28s %8.0f particles\n", "ten explosions among", particles / kAll);
    std::printf("%-28s %8.2f ms\n", "their steps and queues", stepping * 1000 / kAll);
    std::printf("%-28s %8.2f ms\n", "their drawing", (whole - stepping) * 1000 / kAll);
    std::printf("%-28s %8.0f frames a second\n", "both", kAll / whole);
    std::printf("%-28s %8.0f frames a second\n", "the same before the blast", kAll / quiet);
    return 0;
}
