// Eleven units fight in the town, all under the AI: what a frame takes, but for turning its queues into a
// picture.
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/stages/pilots.h"
#include "tests/gm/arena.h"
#include <cstdio>
#include <utility>

constexpr int kFrames = 3000;

int main() {
    const std::vector<int> cast = {kWzTAVC1, kWzJOWB1, kWzBUQB1, kWzZN_A1, kWzYW2A1, kWzYW2A1,
                                   kWzYW2A1, kWzYW2D2, kWzYW2D2, kWzYUBA1, kWzVEQB1};
    Arena arena(cast, kStage01);
    GmAI_Init();
    // Both sides come down the main street, and nobody dies.
    for (int slot = 0; slot < int(cast.size()); slot++) {
        const bool enemy = slot >= kFirstEnemySlot;
        _CTRL_WZ &wz =
            arena.place(slot, 13850, (enemy ? 17000.f : 21500.f) + 250 * float(slot), enemy ? 0 : kHalfTurn);
        wz.paxpad = nullptr;
        wz.flag = kWzUndying;
        GmAI_SetPattern(slot);
        GmAI_SetTypeParam(slot, &pilots::kSoldier);
        GmAI_SetDeffenceBattle(slot, 5000);
        GmAI_SetStageWZPattern(slot, &pilots::kTakesAnyFoe);
    }
    double worst = 0, before = 0;
    int hits = 0;
    arena.run(kFrames, [&] {
        worst = std::max(worst, arena.busy - std::exchange(before, arena.busy));
        for (size_t slot = 0; slot < cast.size(); slot++)
            hits += (GmCtrlWzWork[slot]->status & kWzHit) != 0;
    });
    std::printf("%-28s %8.2f ms\n", "frame of eleven units", arena.busy * 1000 / kFrames);
    std::printf("%-28s %8.2f ms\n", "the longest of them", worst * 1000);
    std::printf("%-28s %8.2f a second\n", "hits among them", hits * 30. / kFrames);
    GmAI_Close();
    return 0;
}
