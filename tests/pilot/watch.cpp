// What has to hold in every frame of every flight.
#include "console/machine.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "tests/heap.h"
#include "tests/pilot/pilot.h"
#include <algorithm>
#include <cmath>

namespace {

void expect_numbers(const char *what, int which, std::initializer_list<VECTOR> vectors) {
    for (const VECTOR &v : vectors)
        if (!std::isfinite(v.x + v.y + v.z))
            machine::stop("%s %d has (%g, %g, %g) in frame %u", what, which, v.x, v.y, v.z, GmBattleTimeCnt);
}

void watch_places() {
    for (const _CTRL_WZ *wz : GmCtrlWzWork)
        if (wz && !(wz->status & kWzStopped))
            expect_numbers(
                "machine", wz->workno,
                {wz->worldpos, wz->wzparam.rotate, wz->part_sphere[kPartHead], wz->mainsight_worldpos});
    for (const _ISH_THINKOBJ &think : giGetFieldUnits())
        if (giIsResident(think))
            expect_numbers("field unit", think.id, {think.unit->pos, think.unit->ang});
    for (const _MK_EFF_OBJ *effect = eff_obj_array; effect; effect = effect->next)
        expect_numbers("an effect of kind", int(effect->id), {effect->prm.trans, effect->prm.rotate});
    expect_numbers("camera", 0, {Cmn_Cam_Pos, Cmn_Cam_Ang});
}

// A fight takes memory and gives it back, so it is the least use in each minute that mustn't grow. Wrecks
// that burn, and a field that is busier than at first, have some room.
void watch_heap() {
    constexpr uint32_t kMinute = 60 * kFramesPerSecond;
    constexpr size_t kRoom = 128 << 10;
    static size_t first, least = SIZE_MAX;
    if (GmBattleTimeCnt % 10 == 0)
        least = std::min(least, heap_in_use().bytes);
    if (GmBattleTimeCnt % kMinute != 0)
        return;
    if (!first)
        first = least;
    std::printf("pilot finds %zu KB of the heap in use\n", least >> 10);
    if (least > first + kRoom)
        machine::stop("the heap in use has grown from %zu to %zu KB", first >> 10, least >> 10);
    least = SIZE_MAX;
}

} // namespace

void watch_frame() {
    watch_places();
    watch_heap();
}
