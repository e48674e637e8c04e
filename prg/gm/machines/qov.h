// QOV, which drops from the roof of flooded tunnels. It has claws on arms that slide out.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace qov {

constexpr VECTOR kUpperBarrel{8.5, -31.6, -18.9}, kLowerBarrel{8.5, -24.1, -21.9};
constexpr TUBES kBarrels{.place = {kUpperBarrel, kUpperBarrel, kLowerBarrel, kLowerBarrel}, .count = 4,
                         .flash_only = true, .mirrored = true};
constexpr TUBES kTubes{.place = {{6.8, 45.4, -4}, {0, 45.4, -7.8}, {-6.8, 45.4, -4},
                                 {-6.8, 45.4, 4}, {0, 45.4, 7.8}, {6.8, 45.4, 4}},
                       .count = 6, .way = {0, 100, 0}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_QOV_BEAM, .name = "Beam gun", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kWarmBeam, .prm = at({0.8, 49.8, 1.2}), .pow = 230, .pow_accm = 200, .spd = 220,
              .length = 1300}},
    {.id = WP_QOV_MISSILE, .name = "Missiles, six tubes", .trigger = kLauncher.with_burst(6), .muzzle = kLeftGun,
     .shot = {.look = &kMissile, .prm = at({6.8, 45.4, -4}), .pow = 38, .pow_accm = 50, .spd = 40,
              .inflen = 130, .inflen_hit = 130, .timer = 100, .noinf = 5, .hmgX = 0.017, .hmgY = 0.017,
              .minspd = 40, .maxspd = 85, .accel = 1, .offhmg = 15, .onhmg = 30},
     .tubes = kTubes},
    vulcans(WP_QOV_VALCAN, kUpperBarrel, kLowValcan, kBarrels),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(QOVA1), {{WP_QOV_BEAM}, {WP_QOV_VALCAN}, {WP_QOV_MISSILE}}},
};

inline constexpr MELEE_BLOWS eff_arm_qov_r = blows({
    {kBlowNormal, 460, 500, 11, 20},      {kBlowCont1, 460, 400, 17, 30},
    {kBlowCont3, 690, 550, 9, 13},        {kBlowDashH, 1020, 580, 17, 23},
    {kBlowDashStab, 1250, 1000, 22, 36},  {kBlowDashL, 580, 600, 7, 20},
    {kBlowDashR2, 600, 650, 18, 24},      {kBlowJump1, 530, 390, 10, 26},
    {kBlowJump2, 1060, 1150, 22, kToEnd}, {kBlowDashU, 1060, 1350, 22, kToEnd},
    {kBlowCounter, 1150, 725, 27, 34},    {kBlowAntiAir, 810, 825, 14, 34},
});
inline constexpr MELEE_BLOWS eff_arm_qov_l = blows({
    {kBlowCont2, 460, 475, 10, 20}, {kBlowDashL2, 570, 540, 14, 19},
    {kBlowDashR, 530, 600, 5, 20},
});
inline constexpr MELEE_BLOWS eff_tcl_qov = blows({
    {kBlowDashV, 520, 500, 4, 20},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_QOV_RIGHT, eff_arm_qov_r, kLimbRight, 19, 6, {0, 32, 0}, {0, 65.9, 0}, kClaw, kLeading),
    limb(ML_QOV_LEFT, eff_arm_qov_l, kLimbLeft, 39, 30, {0, 32, 0}, {0, 48, 0}, kFist, kTrailing),
    tackle(ML_QOV_TACKLE, eff_tcl_qov, 4, 4, {0, -120, -10}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_QOV, {-0.5, 11.4, 0}, {kDown, 0, 0}, {1, 1, 1}, {{58}, {59, kOtherSide | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_QOV, .name = "QOV", .gait = WZG_LEGS, .run = 7.5, .height = 144,
             .broken = {15, 17, 19, -1, -1, 21},
             .ball = {{-53, 1, 18}, {-29, 0, 35}, {-6, 0, 30}, {0, 0, 23},
                      {0, 0, 21}, {-6, 0, 20}, {34, 0, 22},
                      {15, 0, 16}, {12, 0, 15}, {-10, 0, 15}},
             .extra = EX_QOV, .shown = {NAME::qov_st, "dxk41", "name_dxk41"}},
    .side = kSideVorx, .melee = kMeleeArm, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_QOV, 46, {0, 0, -3}, 2.5}, .lamp_event = {9, 44},
    .dust = walks(-5, 1.5, {1.5, 1, 1.2}), .debris = {0.9, 0.85, 0.7},
    .paints = {kWzQOVA1},
    .gallery = {VIEW_QOV, {552, 653, 657, 25, 0, -100}, FILE_SA_WZZ06_XTS, 440},
    .extra = {.file = FILE_TBWZ_WEJ_XTS, .listed = {120, 121}, .selected = {96, 97}, .ranked = {378, 378},
              .ranked_selected = {414, 414}, .heading = {223, 224}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace qov
