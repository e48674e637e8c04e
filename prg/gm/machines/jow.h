// JOW, a wingman's artillery: a long beam gun and a cannon. It strikes with its fists.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace jow {

inline constexpr _MK_BUL_LOOK kShellLook =
    shell_look(1, 0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}, {2, 2, 2}}, false, 0.5});

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_JOW_RIFLE, .name = "Long beam gun", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kSmallRifle, .prm = at({1.6, 96, -9.2}), .pow = 260, .pow_accm = 400, .spd = 240,
              .length = 1300}},
    {.id = WP_JOW_SHELL, .name = "Cannon", .trigger = kCannon, .muzzle = kMount,
     .shot = {.look = &kShellLook, .prm = at({0, 0, 0}, {-kQuarterCircle, 0, 0}), .pow = 175,
              .pow_accm = 200, .spd = 200, .inflen = 140, .inflen_hit = 140, .sclhit = 10, .timer = 100,
              .noinf = 3}},
    vulcans(WP_JOW_VALCAN, {4.8, -11.38, -3.5}, kLowValcan),
};

constexpr ARMS kArms{{WP_JOW_RIFLE}, {WP_JOW_VALCAN}, {WP_JOW_SHELL}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(JOWB1), kArms},
    {MACHINE_TYPE(JOWC1), kArms},
};

inline constexpr MELEE_BLOWS eff_arm_jow_r = blows({
    {kBlowNormal, 350, 500, 9, 16},      {kBlowCont1, 280, 400, 10, 24},
    {kBlowCont3, 380, 550, 9, 15},       {kBlowDashV, 390, 560, 15, 25},
    {kBlowDashH, 410, 580, 15, 22},      {kBlowDashL, 350, 600, 15, 30},
    {kBlowJump2, 690, 1150, 17, kToEnd}, {kBlowDashU, 690, 1350, 17, kToEnd},
});
inline constexpr MELEE_BLOWS eff_arm_jow_l = blows({
    {kBlowNormal, 350, 500, 9, 16}, {kBlowCont2, 330, 285, 10, 15},
    {kBlowDashR, 350, 600, 15, 26},
});
inline constexpr MELEE_BLOWS eff_arm_jow_rfoot = blows({
    {kBlowJump1, 230, 390, 11, 17},
});
inline constexpr MELEE_BLOWS eff_arm_jow_knee = blows({
    {kBlowDashL2, 410, 330, 5, 16}, {kBlowDashR2, 410, 410, 5, 16},
});
inline constexpr MELEE_BLOWS eff_tcl_jow = blows({
    {kBlowDashStab, 460, 550, 6, 20},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_JOW_RIGHT, eff_arm_jow_r, kLimbRight, 34, 24, {0, 48, 16}, {}, kFist, kLeading),
    limb(ML_JOW_LEFT, eff_arm_jow_l, kLimbLeft, 47, 37, {0, 48, 16}, {}, kFist, kTrailing),
    limb(ML_JOW_FOOT, eff_arm_jow_rfoot, kLimbFoot, 13, 1, {0, -5, -36}, {}, kFist, kNever),
    limb(ML_JOW_KNEE, eff_arm_jow_knee, kLimbFoot, 22, 1, {0, -16, -96}, {}, kFist, kNever),
    tackle(ML_JOW_TACKLE, eff_tcl_jow, 24, 37, {-100, 0, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_JOW, {0, 23, -7.3}, {kDown, 0, 0}, {1, 1, 1}, {{20}, {13, kLit}}, MODEL_FLAME_JOW},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_JOW, .name = "JOW", .gait = WZG_LEGS, .run = 9, .height = 136,
             .broken = {21, 24, 26, -1, -1, -1},
             .ball = {{-37, 2, 14}, {-18, 2, 34}, {-1, 5, 31}, {4, -1, 18},
                      {-3, 0, 18}, {-4, 0, 15}, {26, -1, 27},
                      {14, 0, 16}, {11, -1, 21}, {-8, -6, 18}},
             .extra = EX_JOW, .shown = {NAME::jow_st, "jow", "name_qv33"}},
    .side = kSideQuir, .melee = kMeleeArm, .armour = kHeavy,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 2, {1, 1, 1}), .debris = {1, 0.6, 0.6},
    .paints = {kWzJOWB1},
    .gallery = {VIEW_JOW, {541, 583, 587, 0, 0, -100}, FILE_SA_WZR03_XTS, 425},
    .extra = {.file = FILE_TBWZ_JOW_XTS, .listed = {157, 158}, .selected = {141, 142}, .ranked = {359, 360},
              .ranked_selected = {395, 396}, .heading = {263, 264}},
    .strength = {1, 10, {10, 15, 10, 10}},
};

} // namespace jow
