// JE2, a ZN with six thrusters and a heavy beam gun.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace je2 {

constexpr COORDPARAM kRifleMouth = at({1.7, 148.4, 0});

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_JE2_RIFLE, .name = "Heavy beam gun", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = kRifleMouth, .pow = 210, .pow_accm = 280, .spd = 260,
              .length = 1400}},
    {.id = WP_JE2_RIFLE_CHARGED, .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = kRifleMouth, .pow = 1550, .pow_accm = 1500, .spd = 260,
              .bCharged = true, .length = 1750}},
    vulcans(WP_JE2_VALCAN, {-10.3, -3.4, -4.7}),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(JE2A1), {{WP_JE2_RIFLE}, {WP_JE2_VALCAN}, {WP_JE2_RIFLE_CHARGED}}},
};

inline constexpr MELEE_BLOWS eff_bsb_je2 = blows({
    {kBlowNormal, 460, 500, 12, 17},      {kBlowCont1, 370, 400, 17, 21},
    {kBlowCont2, 400, 475, 9, 17},        {kBlowCont3, 510, 550, 7, 13},
    {kBlowDashV, 520, 560, 18, 21},       {kBlowDashH, 550, 580, 15, 19},
    {kBlowDashStab, 940, 1000, 16, 23},   {kBlowDashL, 560, 600, 9, 15},
    {kBlowDashL2, 600, 650, 6, 11},       {kBlowDashR, 560, 600, 9, 16},
    {kBlowDashR2, 600, 650, 7, 13},       {kBlowJump1, 320, 390, 9, 15},
    {kBlowJump2, 1060, 1150, 10, kToEnd}, {kBlowDashU, 1250, 1350, 0, kToEnd},
    {kBlowCounter, 670, 725, 21, 27},     {kBlowAntiAir, 760, 825, 21, 26},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_JE2_SABER, eff_bsb_je2, 33, {1.3, 2.7, 2.1}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_JE2, {0, -8.2, 21.1}, {2.7, 0, 0}, {0.8, 0.8, 0.8}, {{22}}},
    {BURNER_JE2_2, {0, -18.6, 29.8}, {2.46, 0, 0}, {1, 1, 0.6}, {{22, kLit}}},
    {BURNER_JE2_3, {0, 20, 18}, {2.47, 0, 0}, {0.4, 0.4, 0.2}, {{16, kLit}, {9, kLit}}},
    {BURNER_JE2_3, {0, 29, 16.4}, {2.47, 0, 0}, {0.4, 0.4, 0.2}, {{16, kLit}, {9, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_JE2, .name = "JE2", .gait = WZG_LEGS, .run = 11, .height = 139,
             .broken = {17, 19, 21, 25, 26, -1},
             .ball = {{-30, 5, 14}, {-14, -8, 28}, {1, -2, 23}, {4, -1, 14},
                      {-3, 0, 15}, {-4, 0, 15}, {18, 0, 20},
                      {18, 0, 19}, {14, 0, 26}, {-8, -5, 14}},
             .extra = EX_JE2, .shown = {NAME::je2_st, "znsp", "name_jvq62sp"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {0.9, 1, 0.9}), .debris = {1, 1, 1},
    .paints = {kWzJE2A1},
    .gallery = {VIEW_JE2, {543, 595, 602, 0, 0, -100}, FILE_SA_WZR05_XTS, 431},
    .extra = {.file = FILE_TBWZ_JE2_XTS, .listed = {161, 163}, .selected = {145, 147}, .ranked = {363, 365},
              .ranked_selected = {399, 401}, .heading = {267, 269}},
    .strength = {1, 15, {15, 15, 15, 20}},
};

} // namespace je2
