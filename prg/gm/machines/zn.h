// ZN, QUIR's light machine, which comes in numbers.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace zn {

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_ZN_PISTOL, .name = "Light beam gun", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kSmallRifle, .prm = at({2.5, 33.5, -10.2}, {}, {0.6, 0.6, 1}), .pow = 130,
              .pow_accm = 250, .spd = 210, .length = 450}},
    {.id = WP_ZN_PISTOL_CHARGED, .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kSmallRifle, .prm = at({0, 34, -9.2}, {}, {0.6, 0.6, 1}), .pow = 1005,
              .pow_accm = 1000, .spd = 230, .bCharged = true, .length = 850}},
    vulcans(WP_ZN_VALCAN, {4.8, -11.8, -6.3}),
};

constexpr ARMS kArms{{WP_ZN_PISTOL}, {WP_ZN_VALCAN}, {WP_ZN_PISTOL_CHARGED}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(ZN_A1), kArms},
    {MACHINE_TYPE(ZN_B1), kArms, {0.8, 0.8, 0.85}},
};

inline constexpr MELEE_BLOWS eff_bsb_zn_ = blows({
    {kBlowNormal, 460, 420, 13, 20},     {kBlowCont1, 370, 335, 18, 24},
    {kBlowCont2, 440, 400, 8, 14},       {kBlowCont3, 510, 460, 8, 14},
    {kBlowDashV, 520, 470, 17, 20},      {kBlowDashH, 550, 500, 16, 20},
    {kBlowDashStab, 940, 850, 15, 20},   {kBlowDashL, 560, 505, 9, 16},
    {kBlowDashL2, 600, 545, 1, 10},      {kBlowDashR, 560, 505, 9, 15},
    {kBlowDashR2, 600, 545, 7, 10},      {kBlowJump1, 320, 285, 10, 15},
    {kBlowJump2, 1060, 960, 10, kToEnd}, {kBlowDashU, 1250, 1135, 0, kToEnd},
    {kBlowCounter, 670, 610, 15, 20},    {kBlowAntiAir, 760, 690, 20, 25},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_ZN_SABER, eff_bsb_zn_, 16, {2.6, 3.2, -0.3}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_ZN, {0.5, 3.8, 1.4}, {1.8, 0, 0}, {1, 1, 1}, {{35}, {36, kOtherSide | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_ZN, .name = "ZN_", .gait = WZG_LEGS, .run = 9, .height = 123,
             .broken = {9, 12, 13, 15, 17, -1},
             .ball = {{-27, 1, 14}, {-12, 3, 20}, {1, 5, 14}, {4, -1, 14},
                      {-3, 0, 14}, {-4, 0, 15}, {16, 0, 18},
                      {14, 0, 16}, {11, 0, 20}, {-8, -4, 14}},
             .extra = EX_ZN, .shown = {NAME::zn_st, "zn", "name_jvq62"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {1, 1, 1}), .debris = {1, 0.6, 0.6},
    .paints = {kWzZN_A1, kWzZN_B1, kWzZN_B1, kWzZN_B1},
    .gallery = {VIEW_ZN, {539, 572, 575, 0, 0, -100}, FILE_SA_WZR01_XTS, 427},
    .extra = {.file = FILE_TBWZ_ZN_XTS, .listed = {154, 154}, .selected = {138, 138}, .ranked = {356, 356},
              .ranked_selected = {392, 392}, .heading = {260, 260}},
    .strength = {1, 15, {15, 15, 15, 20}},
};

} // namespace zn
