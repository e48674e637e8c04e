// The matrices of a battle: twelve units of 72 joints, every joint turned, down chains of eight.
#include "prg/cmn/pax_crd.h"
#include <chrono>
#include <cstdio>

// Sets up static joints in chains, then for each frame turns every joint, updates it and fetches
// its world matrix. The printed time is for one frame of 12 x 72 = 864 joints.
constexpr int kUnits = 12, kJoints = 72, kChain = 8, kFrames = 2000;

static COORDPARAM param[kUnits][kJoints];
static COORDINATE joint[kUnits][kJoints];

int main() {
    for (int u = 0; u < kUnits; u++)
        for (int j = 0; j < kJoints; j++) {
            paxCrdParamInit(&param[u][j]);
            // A null parent starts a new chain at joints 0, 8, 16 and so on, nine to a unit.
            paxCrdInit(j % kChain ? &joint[u][j - 1] : nullptr, &joint[u][j], &param[u][j]);
        }
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 0; frame < kFrames; frame++)
        for (int u = 0; u < kUnits; u++)
            for (int j = 0; j < kJoints; j++) {
                // Joints go in rising order, so a parent has its new rotation before its child's
                // world matrix is asked for.
                const float angle = 0.001f * static_cast<float>(frame + j);
                param[u][j].rotate = {angle, -angle, 2 * angle, 0};
                paxCrdUpdate(&joint[u][j]);
                MATRIX world;
                paxCrdGetLw(&joint[u][j], &world);
            }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("%-28s %8.2f ms\n", "matrices of 864 joints", time.count() / kFrames);
    return 0;
}
