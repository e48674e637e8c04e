// One way to bring each of the effects' own kinds about, for the test that none leaves anything behind and
// for the sheets. The machines stand side by side, and the camera looks along +z.
#pragma once
#include "prg/gm/effect/gmkfiles.h"
#include "prg/gm/effect/gmkgroups.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"
#include "tests/gm/arena.h"

inline const std::vector<int> kEffectCast = {kWzTAVC1, kNoMachine, kNoMachine, kNoMachine,
                                             kWzYW2A1, kWzKUXA1,   kWzXO1A1};

struct EffectCase {
    const char *name;
    MK_KIND kind;
    int frames;                             // until all is over, or there is nothing new to see
    std::function<void(_CTRL_WZ &wz)> make; // on or beside this machine
    int slot = kFirstEnemySlot;
    float view = 450; // from how far it is seen best
};

inline COORDPARAM beside(const _CTRL_WZ &wz, float up = 60) {
    return mkPlace(wz.worldpos + VECTOR{130, -up, 0, 0});
}

// The first object of the field that breaks by this sequence.
inline ISH_OBJECT *object_that(MK_SEQUENCE breaks) {
    for (ISH_OBJECT &object : giGetObjects()) {
        const size_t display = size_t(giGetDispObject(&object));
        if (!(object.attr & (kObjTemplate | kObjUnbreakable | kObjBroken)) && !object.parent &&
            display < bfo.size() && bfo[display] == breaks)
            return &object;
    }
    return nullptr;
}

// clang-format off
inline const EffectCase kEffectCases[] = {
    {"explosion", EFF_PIECE, 260, [](_CTRL_WZ &wz) { wz.life = 0; GmCallWzDeadMotion(&wz); }, kFirstEnemySlot, 1500},
    {"broken part", EFF_PIECE, 160, [](_CTRL_WZ &wz) { GmkMakeWzBrokenParts(&wz, 1); }},
    {"low life", EFF_PARTICLE01, 120, [](_CTRL_WZ &wz) { wz.life = 1; }},
    {"shock", EFF_LIGHTNING, 16, [](_CTRL_WZ &wz) { wz.effect_flag |= kWzEffShocked; }},
    {"jump", EFF_BURNER, 24, [](_CTRL_WZ &wz) { wz.req |= kReqJump; }, kFirstEnemySlot + 2, 600},
    {"hover", EFF_PARTICLE01_ARRAY, 32, [](_CTRL_WZ &) {}, kFirstEnemySlot + 1},
    {"VYRE", EFF_VYRE, 32, [](_CTRL_WZ &wz) { wz.status |= kWzVyre; }, kFirstEnemySlot + 2, 250},
    {"plain particles", EFF_PARTICLE, 64, [](_CTRL_WZ &wz) {
        const _MK_EFF_PTCLGRP01_ARRAY_SYS list{PTCL_SMALL_EXPLOSION, PLAINF_FACING, {}, 0};
        const COORDPARAM prm = beside(wz);
        GmkMakeEffect(EFF_PTCL_ARRAY, &prm, nullptr, &list, nullptr); }},
    {"ring", EFF_RING, 16, [](_CTRL_WZ &wz) {
        mkMakeRing(beside(wz), {MODEL_SHOCK_RING, {4, 4, 4, 0}, {1, 1, 1, 0}, {1, 1, 1, 1}, {-.08f, -.08f, -.08f, 0}, 2, 0, 0, 1}); }},
    {"glint", EFF_TAV_EYE, 16, [](_CTRL_WZ &wz) {
        const _MK_EFF_TAVEYE glint{.25f, 1, 2, .5f, 0, 1};
        const COORDPARAM prm = beside(wz);
        GmkEvent_MakeHalvekEye(nullptr, &prm, &glint); }, kFirstEnemySlot, 250},
    {"sun", EFF_LENS_FLARE, 8, [](_CTRL_WZ &) { GmkEvent_MakeLensFlare({-700, -600, 3000, 1}, {1, 1, 1, 0}, 160, 2); }},
    {"flare bomb", EFF_FLARE_BOMB, 280, [](_CTRL_WZ &wz) {
        _MK_EFF_FLARE_BOMB bomb = STAGE_FLARE_BOMBS{}.bomb;
        bomb.world_pos = wz.worldpos + VECTOR{-900, -800, 3600, 0};
        bomb.target = &wz.worldpos;
        GmkMakeEffect(EFF_FLARE_BOMB, &kMkIdentity, nullptr, &bomb, nullptr); }},
    {"sand", EFF_SAND_SMOKE, 120, [](_CTRL_WZ &wz) {
        const _MK_EFF_SANDSMOKE_SYS sand{{-100, wz.worldpos.y, 0, 1}, {.5f, .5f, .5f, 0}, 90, 0, PTCL_SAND_DRIFT};
        GmkMakeEffect(EFF_SAND_SMOKE, &kMkIdentity, nullptr, &sand, nullptr); }},
    {"plume", EFF_TERMEK, 48, [](_CTRL_WZ &wz) {
        static ISH_OBJECT hull;
        static _ISH_THINKOBJ ship;
        hull.pos = wz.worldpos + VECTOR{200, -150, -300, 0};
        ship.unit = &hull;
        GmkMakeTermekEffect(&ship); }, kFirstEnemySlot, 900},
    {"cut-in", EFF_TEX_ANIM, 400, [](_CTRL_WZ &) { GmkMakeCutIn(1, 1, 1); }},
    {"overlay", EFF_SORENNA, 200, [](_CTRL_WZ &) {
        const _MK_EFF_SORENNA overlay{4, 4, 4, 2, 30, {}, {-130, -130, 0, 0}, .8f};
        GmkEvent_MakeSorennaProc(&overlay); }},
    {"house", EFF_EVENT, 100, [](_CTRL_WZ &) { giDeclineStatus(object_that(BREAK_HOUSE), -1); }},
};
// clang-format on
