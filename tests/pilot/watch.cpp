// What has to hold in every frame of every flight.
#include "console/machine.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/ctk_prim.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "tests/heap.h"
#include "tests/pilot/pilot.h"
#include <algorithm>
#include <cmath>
#include <utility>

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

template <class Node> size_t length_of(const Node *list) {
    size_t length = 0;
    for (; list; list = list->next)
        length++;
    return length;
}

size_t count_busy(const auto &records, int free_flag) {
    return size_t(
        std::ranges::count_if(records, [=](const auto &record) { return record.flag != free_flag; }));
}

// Something that a fight takes and gives back, so it is the least use in each minute that mustn't grow.
struct Store {
    const char *what;
    size_t (*in_use)();
    size_t room; // over the first minute's: for wrecks that burn, and a field that is busier than at first
    size_t first = SIZE_MAX, least = SIZE_MAX;
};

Store stores[] = {
    {"KB of the heap", [] { return heap_in_use().bytes >> 10; }, 256},
    {"effects", [] { return length_of(eff_obj_array); }, 200},
    {"lights", [] { return size_t(kMkLights - std::ranges::count(gmkLight.mp_stat, 0)); }, kMkLights / 2},
    {"sounds", [] { return count_busy(ikgSEWork, SE_FREE); }, std::size(ikgSEWork) / 2},
    {"sounds of the field", [] { return count_busy(ikgSEAutomatic, SE_FREE); },
     std::size(ikgSEAutomatic) / 2},
    {"waiting voices", [] { return size_t(CikSDStream_waitnumber()); }, 0},
    {"sprites", [] { return size_t(TkPrim.gt4_num + TkPrim.g4_num); }, 0},
};

void watch_stores() {
    constexpr uint32_t kMinute = 60 * kFramesPerSecond, kLookEvery = 10;
    if (GmBattleTimeCnt % kLookEvery == 0)
        for (Store &store : stores)
            store.least = std::min(store.least, store.in_use());
    if (GmBattleTimeCnt % kMinute != 0)
        return;
    std::printf("pilot finds in use:");
    for (Store &store : stores) {
        const size_t least = std::exchange(store.least, SIZE_MAX);
        if (store.first == SIZE_MAX)
            store.first = least;
        std::printf(" %zu %s%c", least, store.what, &store == std::end(stores) - 1 ? '\n' : ',');
        if (least > store.first + store.room)
            machine::stop("%s in use have grown from %zu to %zu", store.what, store.first, least);
    }
}

} // namespace

void watch_frame() {
    watch_places();
    watch_stores();
}
