// FIK, a boat on legs, with a beam gun in each hand.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace fik {

constexpr COORDPARAM kBeamMouth = at({-8.3, 1.3, -32}, {-kQuarterCircle, 0, 0});
inline constexpr _MK_BUL_LOOK kChargedLook = beam_look(kThinWarm, 32);

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_FIK_BEAM, .name = "Beam gun in each hand", .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kWarmBeam, .prm = kBeamMouth, .pow = 130,
              .pow_accm = 240, .spd = 240, .length = 1750}},
    {.id = WP_FIK_BEAM_CHARGED, .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kChargedLook, .prm = kBeamMouth, .pow = 380,
              .pow_accm = 480, .spd = 240, .bCharged = true, .length = 1750}},
    {.id = WP_FIK_MISSILE, .name = "Missiles, two tubes", .trigger = kLauncher.with_burst(2), .muzzle = kBothMounts,
     .shot = {.look = &kMissile, .prm = at({19.9, 0, -17.6}, {-kQuarterCircle, 0, 0}), .pow = 45,
              .pow_accm = 80, .spd = 60, .inflen = 140, .inflen_hit = 140, .timer = 100, .noinf = 90,
              .hmgX = 0.04, .hmgY = 0.04, .minspd = 60, .maxspd = 90, .accel = 2, .onhmg = 45},
     .tubes = {.way = {0, 0, -100}}},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(FIKA1), {in_both_hands(WP_FIK_BEAM), {WP_FIK_MISSILE}, in_both_hands(WP_FIK_BEAM_CHARGED)}},
};

inline constexpr MELEE_BLOWS eff_arm_fik_r = blows({
    {kBlowNormal, 440, 500, 16, 22},     {kBlowCont1, 530, 400, 15, 25},
    {kBlowCont3, 660, 550, 8, 18},       {kBlowDashH, 610, 580, 30, 38},
    {kBlowDashStab, 710, 1000, 33, 41},  {kBlowDashL, 530, 600, 15, 27},
    {kBlowDashR2, 610, 650, 14, 27},     {kBlowJump1, 370, 390, 12, 20},
    {kBlowJump2, 660, 1150, 11, kToEnd}, {kBlowDashU, 660, 1350, 11, kToEnd},
    {kBlowCounter, 180, 725, 13, 20},
});
inline constexpr MELEE_BLOWS eff_arm_fik_l = blows({
    {kBlowCont2, 570, 475, 6, 15},       {kBlowDashL2, 610, 650, 23, 33},
    {kBlowDashR, 530, 600, 14, 27},      {kBlowJump1, 370, 390, 25, 41},
    {kBlowJump2, 660, 1150, 11, kToEnd}, {kBlowDashU, 660, 1350, 11, kToEnd},
    {kBlowCounter, 180, 725, 13, 20},
});
inline constexpr MELEE_BLOWS eff_tcl_fik = blows({
    {kBlowDashV, 490, 615, 4, 30},    {kBlowCounter, 140, 280, 10, 30},
    {kBlowAntiAir, 530, 660, 10, 30},
});

constexpr SIDE kOwnLeading{kGoingAnywhere & ~kGoingBack, kLeading.run};
inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_FIK_RIGHT, eff_arm_fik_r, kLimbRight, 16, 6, {0, 24, 0}, {10.5, 57.9, -9.6}, kTalons, kOwnLeading),
    limb(ML_FIK_LEFT, eff_arm_fik_l, kLimbLeft, 38, 28, {0, 24, 0}, {-16, 55.5, -4.9}, kTalons, kTrailing),
    tackle(ML_FIK_TACKLE, eff_tcl_fik, 4, 4, {0, -64.2, -30.6}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_FIK, {8.4, 8.4, 40.7}, {1.76, 0, 0}, {1, 1, 1}, {{4}, {4, kOtherSide | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_FIK, .name = "FIK", .gait = WZG_LEGS, .run = 7.5, .height = 145,
             .broken = {13, 15, 17, 19, 21, 23},
             .ball = {{-68, -22, 14}, {-38, -4, 46}, {-10, -4, 44}, {1, 0, 28},
                      {0, 0, 18}, {-6, 0, 20}, {38, 0, 22},
                      {11, 0, 16}, {7, 0, 16}, {-10, 0, 22}},
             .extra = EX_FIK, .shown = {NAME::fik_st, "dxk40", "name_dxk40"}},
    .side = kSideVorx, .melee = kMeleeArm, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_FIK, 55, {0.2, -1.3, -4.5}, 2.5, 0.4}, .lamp_event = {8, 52},
    .dust = walks(-5, 1.5, {1.7, 1, 1.3}), .debris = {0.9, 0.85, 0.7},
    .paints = {kWzFIKA1},
    .gallery = {VIEW_FIK, {550, 643, 646, -25, 0, -75}, FILE_SA_WZZ04_XTS, 437},
    .extra = {.file = FILE_TBWZ_FIK_XTS, .listed = {117, 117}, .selected = {93, 93}, .ranked = {376, 376},
              .ranked_selected = {412, 412}, .heading = {219, 220}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace fik
