// BUQ, a wingman's half tank. It rolls on tracks, under a gun as long as itself.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace buq {

inline constexpr _MK_BUL_LOOK kRocketLook{.pxh_no = MODEL_MISSILE, .expscl = 0.15};
inline constexpr _MK_BUL_LOOK kShellLook =
    shell_look(1, 0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}}, true, 0.5});
// It reaches as far as the gun, so that both can be aimed at the same target.
constexpr TRIGGER kTubesTrigger{BUL_MISSILE, 24, 20, 4, 4, 24, 90, SE_MISSILE, 5000};
constexpr TUBES kTubes{.place = {{0, 56.2, -5.3}, {6.6, 56.2, 0}, {0, 56.2, 5.3}, {-6.3, 56.2, 0}},
                       .count = 4, .way = {0, 100, 0}, .on_parent = true};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_BUQ_SHELL, .name = "Long gun", .trigger = kCannon, .muzzle = kMount,
     .shot = {.look = &kShellLook, .prm = at({0, -1.4, -92.1}, {-kQuarterCircle, 0, 0}), .pow = 190,
              .pow_accm = 200, .spd = 220, .inflen = 120, .inflen_hit = 120, .sclhit = 10, .timer = 100,
              .noinf = 3}},
    {.id = WP_BUQ_MISSILE, .name = "Missiles, four tubes", .trigger = kTubesTrigger, .muzzle = kRightGun,
     .shot = {.look = &kRocketLook, .prm = at({0, 56.2, 0}), .pow = 20, .pow_accm = 20, .spd = 70,
              .inflen = 110, .inflen_hit = 110, .timer = 100, .noinf = 3, .hmgX = 0.001, .hmgY = 0.001,
              .maxspd = 150, .accel = 5, .offhmg = 10, .onhmg = 100},
     .tubes = kTubes},
};

constexpr ARMS kArms{{WP_BUQ_MISSILE}, {WP_BUQ_SHELL}, {WP_BUQ_SHELL}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(BUQB1), kArms},
    {MACHINE_TYPE(BUQC1), kArms},
};

inline constexpr MELEE_BLOWS eff_tcl_buq_front = blows({
    {kBlowDashV, 300, 530, 12, 40},    {kBlowDashH, 350, 550, 16, 46},
    {kBlowDashStab, 440, 950, 24, 64},
});
inline constexpr MELEE_BLOWS eff_tcl_buq_press = blows({
    {kBlowJump2, 720, 1280, 1, kToEnd}, {kBlowDashU, 720, 1280, 1, kToEnd},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    tackle(ML_BUQ_RAM, eff_tcl_buq_front, 31, 31, {0, -40, -100}),
    tackle(ML_BUQ_PRESS, eff_tcl_buq_press, 3, 31, {0, 20, -60}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_BUQ, {16, -14.4, 52.6}, {2.0708, 0, 0}, {1, 1, 1}, {}, MODEL_FLAME_BUQ},
    {BURNER_BUQ_2, {19.1, 48.9, -29.1}, {kDown, 0, 0}, {1, 1, 1},
     {{4}, {4, kOtherSide | kLit}, {4, kOtherSide | kOtherEnd | kLit}, {4, kOtherEnd | kLit}}, MODEL_FLAME_BUQ},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_BUQ, .name = "BUQ", .gait = WZG_TRACKS, .run = 7.5, .height = 116,
             .broken = {55, -1, -1, -1, -1, -1},
             .ball = {{-33, 2, 14}, {-16, 2, 29}, {0, 4, 26}, {6, -12, 45},
                      {-3, 0, 15}, {-4, 0, 15}, {17, 0, 19},
                      {6, 28, 24}, {-6, -32, 22}, {-16, 0, 22}},
             .extra = EX_BUQ, .shown = {NAME::buq_st, "buq", "name_qv31"}},
    .side = kSideQuir, .melee = kMeleeBody, .armour = kHeavy,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = glides(2), .debris = {0.7, 0.7, 1},
    .paints = {kWzBUQB1},
    .gallery = {VIEW_BUQ, {540, 577, 581, 50, 0, -75}, FILE_SA_WZR02_XTS, 426},
    .extra = {.file = FILE_TBWZ_BUQ_XTS, .listed = {155, 156}, .selected = {139, 140}, .ranked = {357, 358},
              .ranked_selected = {393, 394}, .heading = {261, 262}},
    .strength = {1, 10, {10, 15, 10, 10}},
};

} // namespace buq
