// HEB, a fortress that hovers: beams on all sides, and a salvo of all of them.
#pragma once
#include "prg/gm/machines/machine.h"

namespace heb {

constexpr _MK_BUL_DATA beam(float pitch) {
    return {.type = BUL_BEAMRIFLE,
            .look = &kWarmBeam,
            .prm = at({0, -20.9, -56.5}, {pitch, 0, 0}),
            .pow = 100,
            .pow_accm = 280,
            .spd = 250,
            .length = 1750};
}
constexpr _MK_BUL_DATA kFrontBeam = beam(-kQuarterCircle), kRearBeam = beam(kQuarterCircle);
constexpr _MK_BUL_DATA kTopBeam{.type = BUL_BEAMRIFLE,
                                .look = &kWarmBeam,
                                .prm = at({2.5, -130.3, 1.4}, {-kHalfCircle, 0, 0}, {1, 1, 0.2}),
                                .pow = 280,
                                .pow_accm = 240,
                                .spd = 250,
                                .length = 1450};

constexpr WZ_MUZZLE kBoth{WZJ_GUN_R, WZJ_GUN_L}, kTop{WZJ_MOUNT};
constexpr VECTOR kUpper{0, -20.9, -56.5}, kLower{0, 19, -56.5}, kRearUpper{0, -20.9, 56.5},
    kRearLower{0, 19, 56.5};
constexpr TUBES flash_at(const VECTOR &place) {
    return {.place = {place}, .count = 1, .flash_only = true};
}

inline constexpr WEAPON kWeapons[] = {
    {WP_HEB_BEAM, kBeamGun, kBoth, kFrontBeam, {.place = {kUpper, kLower}, .count = 2}},
    {WP_HEB_TOP_BEAM, kBeamGun, kTop, kTopBeam},
    // All at once. Where the rear and the top beams go is in weapon/gmkbul_table.cpp.
    {WP_HEB_SALVO, kBeamGun, kBoth, kFrontBeam},
    {WP_HEB_SALVO_TOP, kBeamGun, kTop, kTopBeam},
    {WP_HEB_SALVO_UPPER, kBeamGun, kBoth, kFrontBeam, flash_at(kUpper)},
    {WP_HEB_SALVO_LOWER, kBeamGun, kBoth, kFrontBeam, flash_at(kLower)},
    {WP_HEB_SALVO_REAR_UPPER, kBeamGun, kBoth, kRearBeam, flash_at(kRearUpper)},
    {WP_HEB_SALVO_REAR_LOWER, kBeamGun, kBoth, kRearBeam, flash_at(kRearLower)},
};

inline constexpr TYPE kTypes[] = {
    {kWzHEBA1,
     "HEBA1",
     FILE_HEBA1_CRA,
     {WP_HEB_BEAM},
     {WP_HEB_TOP_BEAM},
     {WP_HEB_SALVO, WP_HEB_SALVO_TOP, WP_HEB_SALVO_UPPER, WP_HEB_SALVO_LOWER, WP_HEB_SALVO_REAR_UPPER,
      WP_HEB_SALVO_REAR_LOWER}},
};

inline constexpr MACHINE kMachine{
    .body = {.model = WZM_HEB,
             .name = "HEB",
             .gait = WZG_HOVER,
             .run = 6,
             .height = 205,
             .broken = {30, 32, 34, 36, 39, -1},
             .ball = {{-126, 0, 16},
                      {-72, 0, 70},
                      {-22, 0, 70},
                      {12, 0, 83},
                      {-1, 0, 48},
                      {0, -36, 26},
                      {0, 36, 26},
                      {4, 0, 30},
                      {4, 0, 30},
                      {-22, 0, 26}},
             .extra = EX_HEB,
             .shown = {NAME::heb_st, "dxk47", "name_dxk47", true}},
    .side = kSideVorx,
    .melee = kMeleeBody,
    .armour = kMedium,
    .types = kTypes,
    .weapons = kWeapons,
};

} // namespace heb
