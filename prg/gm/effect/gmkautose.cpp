// Gives each field unit of the target list the sound that the stage has for its kind, for as long as it
// lives.
#include "console/machine.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"

namespace {

constexpr uint32_t kLayer = 25, kId = 0x07150000;

struct IK_AUTOSE_tag {
    const _ISH_TARGET_INF *ish_inf; // null: the slot is free
    int seNumber;
};
struct IK_AUTOSE_PROC_tag {
    IK_AUTOSE_tag work[128];
};

std::span<IK_AUTOSE_tag> slots() {
    const _PROC_HEADER *const proc = CmnSearchProc(kLayer, kId);
    return proc ? static_cast<IK_AUTOSE_PROC_tag *>(proc->wk_adr)->work : std::span<IK_AUTOSE_tag>();
}

void release(IK_AUTOSE_tag &slot) {
    CikAutoSE_release(slot.seNumber, mkSoundKey(slot.ish_inf->unit));
    slot = {};
}

void _ik_coreAutoSEUnit(std::span<IK_AUTOSE_tag> work) {
    const auto sounds = GmStage->effects.unit_sounds;
    for (const _ISH_TARGET_INF *target = nullptr; (target = giGetTargetInfAll(target));) {
        const auto sound = std::ranges::find(sounds, target->id, &STAGE_UNIT_SOUND::id);
        if (!target->think || sound == sounds.end())
            continue;
        const bool heard = giIsResident(*target->think) && !(target->status & kTargetGone);
        auto slot = std::ranges::find(work, target, &IK_AUTOSE_tag::ish_inf);
        if (slot != work.end()) {
            if (!heard)
                release(*slot);
            continue;
        }
        const int clip = heard ? CikSE_getclip(sound->se) : -1;
        slot = std::ranges::find(work, nullptr, &IK_AUTOSE_tag::ish_inf);
        if (clip < 0 || slot == work.end())
            continue;
        *slot = {target, sound->se};
        CikAutoSE_regist(sound->se, mkSoundKey(target->unit), &target->pos.x, float(clip) * sound->radius,
                         &target->think->vec.x);
    }
}

void GikAutoSEMain() {
    if (GmStageFlg & STG_BATTLE && !GmStage->effects.unit_sounds.empty())
        _ik_coreAutoSEUnit(slots());
}

} // namespace

void GmIkInitAutoSE() {
    if (!CmnAddProc(kLayer, kId, "GikAutoSEMain", GikAutoSEMain, sizeof(IK_AUTOSE_PROC_tag)))
        machine::stop("GmIkInitAutoSE(): 制御関数登録失敗(GikAutoSEMain)");
}

void GmIkCloseAutoSE() {
    GikAutoSE_allkill();
    CmnDelProc(1, kLayer, kId);
}

void GikAutoSE_kill(const void *unit) {
    for (IK_AUTOSE_tag &slot : slots())
        if (slot.ish_inf && slot.ish_inf->unit == unit)
            release(slot);
}

void GikAutoSE_allkill() {
    CikAutoSE_allRelease();
    std::ranges::fill(slots(), IK_AUTOSE_tag{});
}
