// QU1, the other trial machine, with a gun of turning barrels on its arm.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace qu1 {

inline constexpr _MK_BUL_LOOK kGunLook{.pxh_no = MODEL_ROUND, .bDullHit = true,
                                       .gun = {MODEL_VALCAN_FLASH, kGunLight}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_QU1_RIFLE, .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = at({2.8, 63.1, -14}), .pow = 260, .pow_accm = 400, .spd = 250,
              .length = 1550}},
    vulcans(WP_QU1_VALCAN, {4.3, -7, -5.3}),
    {.id = WP_QU1_GUN, .trigger = kMachineGun, .muzzle = kMount,
     .shot = {.look = &kGunLook, .prm = at({0, 5.4, 0.5}, {kHalfCircle, 0, 0}), .pow = 45, .pow_accm = 75,
              .spd = 190, .randval = 0.02}},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(QU1A1), {{WP_QU1_RIFLE}, {WP_QU1_VALCAN}, {WP_QU1_GUN}}},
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
    .types = kTypes, .weapons = kWeapons, .flames = kFlames,
    .dust = walks(0, 1.5, {1, 1, 1}), .debris = {1, 1, 1},
    .paints = {kWzQU1A1},
    .gallery = {VIEW_QU1, {546, 620, 626, 0, 0, -100}, FILE_SA_WZR08_XTS, 428},
    .extra = {.file = FILE_TBWZ_QU1_XTS, .listed = {169, 169}, .selected = {153, 153}, .ranked = {371, 372},
              .ranked_selected = {407, 408}, .heading = {275, 276}},
    .strength = {0, 10, {10, 10, 10, 10}},
};

} // namespace qu1
