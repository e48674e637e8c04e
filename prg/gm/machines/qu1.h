// QU1, the other trial machine, with a gun of turning barrels on its arm.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace qu1 {

inline constexpr _MK_BUL_LOOK kGunLook{.pxh_no = MODEL_ROUND, .bDullHit = true,
                                       .gun = {MODEL_VALCAN_FLASH, kGunLight}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_QU1_RIFLE, .name = "Beam rifle", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = at({2.8, 63.1, -14}), .pow = 260, .pow_accm = 400, .spd = 250,
              .length = 1550}},
    {.id = WP_QU1_GUN, .name = "Gatling gun", .trigger = kMachineGun, .muzzle = kMount,
     .shot = {.look = &kGunLook, .prm = at({0, 5.4, 0.5}, {kHalfCircle, 0, 0}), .pow = 45, .pow_accm = 75,
              .spd = 190, .randval = 0.02}},
    vulcans(WP_QU1_VALCAN, {4.3, -7, -5.3}),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(QU1A1), {{WP_QU1_RIFLE}, {WP_QU1_VALCAN}, {WP_QU1_GUN}}},
};

inline constexpr MELEE_BLOWS eff_bsb_qu1 = blows({
    {kBlowNormal, 560, 520, 15, 19},      {kBlowCont1, 450, 415, 18, 24},
    {kBlowCont2, 530, 500, 8, 14},        {kBlowCont3, 610, 570, 8, 14},
    {kBlowDashV, 630, 580, 15, 20},       {kBlowDashH, 660, 610, 15, 20},
    {kBlowDashStab, 1130, 1050, 14, 20},  {kBlowDashL, 670, 625, 7, 13},
    {kBlowDashL2, 730, 675, 1, 10},       {kBlowDashR, 670, 625, 7, 14},
    {kBlowDashR2, 730, 675, 7, 10},       {kBlowJump1, 380, 355, 7, 15},
    {kBlowJump2, 1290, 1200, 10, kToEnd}, {kBlowDashU, 1510, 1400, 0, kToEnd},
    {kBlowCounter, 810, 750, 12, 17},     {kBlowAntiAir, 920, 860, 14, 19},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_QU1_SABER, eff_bsb_qu1, 15, {3.9, 4.3, 1.4}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_QU1, {0, 7.7, -0.1}, {kDown, 0, 0}, {1, 1, 1}, {{40}, {41, kMirrored | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_QU1, .name = "QU1", .gait = WZG_LEGS, .run = 11, .height = 148,
             .broken = {11, 13, 16, 19, 20, 22},
             .ball = {{-33, 3, 14}, {-16, 2, 24}, {0, 4, 21}, {4, -1, 14},
                      {-4, 0, 19}, {-4, 0, 15}, {18, 0, 20},
                      {18, 0, 20}, {14, 0, 26}, {-8, -5, 14}},
             .extra = EX_QU1, .shown = {NAME::qu1_st, "qu1", "name_qv34qu1"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kHeavy,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {1, 1, 1}), .debris = {1, 1, 1},
    .paints = {kWzQU1A1},
    .gallery = {VIEW_QU1, {546, 620, 626, 0, 0, -100}, FILE_SA_WZR08_XTS, 428},
    .extra = {.file = FILE_TBWZ_QU1_XTS, .listed = {169, 169}, .selected = {153, 153}, .ranked = {371, 372},
              .ranked_selected = {407, 408}, .heading = {275, 276}},
    .strength = {0, 10, {10, 10, 10, 10}},
};

} // namespace qu1
