// The two processes of bullets and effects, and the phases of a stage in which they step and draw.
#include "console/machine.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"

namespace {

constexpr uint32_t kMainLayer = 16, kMainId = 0x040F0000;
constexpr uint32_t kDispLayer = 38, kDispId = kProcAlsoPaused | 0x04100000;

void call(void (*hook)()) {
    if (hook)
        hook();
}

// Bullets go first, so that the effects which they make have their first step in the same frame.
void mkMainProc() {
    mkStageEffectMain();
    mkEtcMain();
    if (GmStageFlg & (STG_SCENE_TO_BATTLE | STG_BATTLE_TO_MIDDLE | STG_RESULT))
        return call(gmkHooks.hold_bullets);
    call(gmkHooks.step_bullets);
    GmkEffectMain();
}

void mkDispProc() {
    const bool paused = CmnSysFlg & kSysPaused;
    if (paused || !mkInPlay())
        paxPx3LightCol(gmkLight.dlgt, kMkOwnLight, 0, 0, 0);
    if (paused) {
        GmkEffectPause();
        mkEffPause();
    } else if (!(GmStageFlg & STG_RESULT)) {
        mkDrawEffect();
        call(gmkHooks.draw_bullets);
    }
}

// The field relies on the next state to come. An object may break again while the sequence that brought in
// its present state still plays, and outside the battle it breaks without one.
void object_broke(ISH_OBJECT *object, ISH_OBJECT *) {
    if (object->effect & kObjEffSwitched)
        GmkBreakFieldObject_ToNext(object);
    if (GmkBreakFieldObject(object) < 0 && !(object->effect & kObjEffBreaking))
        giNextStatus(object);
}

} // namespace

void GmInitMuku() {
    if (!CmnAddProc(kMainLayer, kMainId, "mkMainProc", mkMainProc, 0) ||
        !CmnAddProc(kDispLayer, kDispId, "mkDispProc", mkDispProc, 0))
        machine::stop("no memory for the effects' processes");
    GmkInitEffect();
    call(gmkHooks.init_bullets);
    mkInitStageEffect();
    ish_hooks.object_broke = object_broke;
    ish_hooks.lights[0] = gmkLight.dlgt;
    ish_hooks.lights[1] = gmkLight.plgt_super;
}

void GmCloseMuku() {
    ish_hooks.object_broke = nullptr;
    std::ranges::fill(ish_hooks.lights, nullptr);
    mkCloseStageEffect();
    GmkReleaseEffect();
    call(gmkHooks.release_bullets);
    CmnDelProc(1, kMainLayer, kMainId);
    CmnDelProc(1, kDispLayer, kDispId);
}

void GmkEffBeforeEvent() {
    mkEffBeforeEvent();
}

void GmkEffAfterEvent() {
    GmkResetEffect();
    mkEffAfterEvent();
}
