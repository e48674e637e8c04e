// HEB, a fortress that hovers: beams on all sides, and a salvo of all of them.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace heb {

constexpr _MK_BUL_DATA beam(float pitch) {
    return {.look = &kWarmBeam, .prm = at({0, -20.9, -56.5}, {pitch, 0, 0}), .pow = 100, .pow_accm = 280,
            .spd = 250, .length = 1750};
}
constexpr _MK_BUL_DATA kFrontBeam = beam(-kQuarterCircle), kRearBeam = beam(kQuarterCircle),
    kTopBeam{.look = &kWarmBeam, .prm = at({2.5, -130.3, 1.4}, {-kHalfCircle, 0, 0}, {1, 1, 0.2}), .pow = 280,
             .pow_accm = 240, .spd = 250, .length = 1450};

constexpr VECTOR kUpper{0, -20.9, -56.5}, kLower{0, 19, -56.5},
    kRearUpper{0, -20.9, 56.5}, kRearLower{0, 19, 56.5};
constexpr TUBES at_tube(const VECTOR &place) { return {.place = {place}, .count = 1}; }

inline constexpr WEAPON kWeapons[] = {
    {WP_HEB_BEAM, "Beam guns on all sides", kBeamGun, kBothGuns, kFrontBeam, {.place = {kUpper, kLower}, .count = 2}},
    {WP_HEB_TOP_BEAM, nullptr, kBeamGun, kMount, kTopBeam},
    // All at once, and the first from its other side. Where the rear and the top beams go is in
    // weapon/gmkbul_table.cpp.
    {WP_HEB_SALVO, nullptr, kBeamGun, {WZJ_GUN_L, WZJ_GUN_R}, kFrontBeam},
    {WP_HEB_SALVO_TOP, nullptr, kBeamGun, kMount, kTopBeam},
    {WP_HEB_SALVO_UPPER, nullptr, kBeamGun, kBothGuns, kFrontBeam, at_tube(kUpper)},
    {WP_HEB_SALVO_LOWER, nullptr, kBeamGun, kBothGuns, kFrontBeam, at_tube(kLower)},
    {WP_HEB_SALVO_REAR_UPPER, nullptr, kBeamGun, kBothGuns, kRearBeam, at_tube(kRearUpper)},
    {WP_HEB_SALVO_REAR_LOWER, nullptr, kBeamGun, kBothGuns, kRearBeam, at_tube(kRearLower)},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(HEBA1), {{WP_HEB_BEAM}, {WP_HEB_TOP_BEAM},
                           {WP_HEB_SALVO, WP_HEB_SALVO_TOP, WP_HEB_SALVO_UPPER, WP_HEB_SALVO_LOWER,
                            WP_HEB_SALVO_REAR_UPPER, WP_HEB_SALVO_REAR_LOWER}}},
};

inline constexpr MELEE_BLOWS eff_tcl_heb_front = blows({
    {kBlowCont1, 350, 360, 14, 26}, {kBlowCont2, 420, 430, 6, 16},
    {kBlowCont3, 490, 500, 6, 16},  {kBlowDashV, 530, 505, 6, 42},
    {kBlowDashH, 580, 585, 6, 42},  {kBlowDashStab, 660, 910, 9, 54},
});
inline constexpr MELEE_BLOWS eff_tcl_heb_press = blows({
    {kBlowJump2, 1380, 1450, 1, kToEnd}, {kBlowDashU, 1380, 1450, 1, kToEnd},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    tackle(ML_HEB_RAM, eff_tcl_heb_front, 34, 34, {0, 0, -175}),
    tackle(ML_HEB_PRESS, eff_tcl_heb_press, 72, 34, {0, 60, -40}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_HEB_2, {95.4, 38.8, 0.1}, {2, 1.3, 0.1}, {2, 2, 1}, {{3}, {3, kMirrored | kLit}}},
    {BURNER_HEB, {-8.7, 49, 14.4}, {1.62, 0, 0}, {3, 3, 1},
     {{73}, {74, kOtherSide}, {78, kOtherSide | kOtherEnd}, {77, kOtherEnd}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_HEB, .name = "HEB", .gait = WZG_HOVER, .run = 6, .height = 205,
             .broken = {30, 32, 34, 36, 39, -1},
             .ball = {{-126, 0, 16}, {-72, 0, 70}, {-22, 0, 70}, {12, 0, 83},
                      {-1, 0, 48}, {0, -36, 26}, {0, 36, 26},
                      {4, 0, 30}, {4, 0, 30}, {-22, 0, 26}},
             .extra = EX_HEB, .shown = {NAME::heb_st, "dxk47", "name_dxk47", true},
             .radius = 95},
    .side = kSideVorx, .melee = kMeleeBody, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_HEB, 66, {0, 0, -3}, 2.5, 0.2, {255, 255, 16, 255}}, .lamp_event = {10, 66},
    .dust = glides(3.5), .debris = {0.7, 1, 0.75},
    .paints = {kWzHEBA1},
    .gallery = {VIEW_HEB, {558, 695, 698, 25, 100, 0}, FILE_SA_WZZ12_XTS, 441},
    .extra = {.file = FILE_TBWZ_HEB_XTS, .listed = {135, 135}, .selected = {111, 111}, .ranked = {388, 388},
              .ranked_selected = {424, 424}, .heading = {235, 236}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace heb
