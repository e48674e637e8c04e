// XO1, one of the two trial machines that have to be beaten before they can be flown.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace xo1 {

inline constexpr _MK_BUL_LOOK kGunLook{
    .pxh_no = MODEL_ROUND,
    .gun = {MODEL_GUN_FLASH, kGunLight, true, {0, 30, {1, 1, 1, 1}, {0.8, 26.3, -13.9}}}};
inline constexpr _MK_BUL_LOOK kChestGunLook{.pxh_no = MODEL_ROUND,
    .gun = {MODEL_GUN_FLASH, kGunLight}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_XO1_GUN, .name = "Machine gun", .trigger = kMachineGun, .muzzle = kRightGun,
     .shot = {.look = &kGunLook, .prm = at({3, 78.6, -12.1}), .pow = 42, .pow_accm = 50, .spd = 200,
              .randval = 0.015}},
    {.id = WP_XO1_CHEST_GUN, .name = "Shoulder gun", .trigger = kMachineGun, .muzzle = kMount,
     .shot = {.look = &kChestGunLook, .prm = at({13.2, -29.4, -18.5}, {-kQuarterCircle, 0, 0}), .pow = 10,
              .pow_accm = 50, .spd = 200, .randval = 0.02}},
    {.id = WP_XO1_MISSILE, .name = "Missiles, two tubes", .trigger = kLauncher, .muzzle = kBothMounts,
     .shot = {.look = &kMissile, .prm = at({14.5, -16.2, -19.1}, {-kQuarterCircle, 0, 0}), .pow = 120,
              .pow_accm = 260, .spd = 80, .inflen = 160, .inflen_hit = 160, .timer = 100, .noinf = 10,
              .hmgX = 0.06, .hmgY = 0.06, .minspd = 80, .maxspd = 150, .accel = 5, .offhmg = 10},
     .tubes = {.way = {0, 0, -100}}},
    vulcans(WP_XO1_VALCAN, {7.2, -7, -5.5}),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(XO1A1), {{WP_XO1_GUN}, {WP_XO1_VALCAN}, {WP_XO1_CHEST_GUN, WP_XO1_MISSILE}}},
};

inline constexpr MELEE_BLOWS eff_bsb_xo1 = blows({
    {kBlowNormal, 520, 500, 13, 17},      {kBlowCont1, 420, 400, 18, 22},
    {kBlowCont2, 500, 475, 8, 14},        {kBlowCont3, 580, 550, 8, 12},
    {kBlowDashV, 580, 560, 17, 20},       {kBlowDashH, 610, 580, 15, 19},
    {kBlowDashStab, 1040, 1000, 15, 21},  {kBlowDashL, 630, 600, 9, 15},
    {kBlowDashL2, 680, 650, 5, 10},       {kBlowDashR, 630, 600, 8, 15},
    {kBlowDashR2, 680, 650, 7, 12},       {kBlowJump1, 360, 390, 9, 16},
    {kBlowJump2, 1200, 1150, 10, kToEnd}, {kBlowDashU, 1400, 1350, 0, kToEnd},
    {kBlowCounter, 750, 725, 15, 20},     {kBlowAntiAir, 860, 825, 16, 21},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_XO1_SABER, eff_bsb_xo1, 15, {1.9, 4.3, 0.1}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_XO1, {9.6, -1.7, 24.5}, {1.71, 0, 0}, {1, 0.8, 1}, {{4}, {4, kOtherSide | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_XO1, .name = "XO1", .gait = WZG_LEGS, .run = 11, .height = 142,
             .broken = {7, 9, 11, 13, 16, -1},
             .ball = {{-32, 3, 14}, {-15, 1, 28}, {0, 4, 24}, {4, -1, 14},
                      {-3, 0, 14}, {-4, 0, 15}, {19, 1, 21},
                      {17, 0, 18}, {13, 0, 24}, {-8, -5, 15}},
             .extra = EX_XO1, .shown = {NAME::xo1_st, "xo1", "name_qv35xo1"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {0.9, 1, 1}), .debris = {0.6, 0.6, 1},
    .paints = {kWzXO1A1},
    .gallery = {VIEW_XO1, {545, 611, 618, 0, 0, -95}, FILE_SA_WZR07_XTS, 430},
    .extra = {.file = FILE_TBWZ_XO1_XTS, .listed = {166, 168}, .selected = {150, 152}, .ranked = {368, 370},
              .ranked_selected = {404, 406}, .heading = {272, 274}},
    .strength = {1, 15, {15, 15, 15, 20}},
};

} // namespace xo1
