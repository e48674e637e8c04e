// VEQ, made for the sand, with a heated whip.
#pragma once
#include "prg/gm/machines/machine.h"

// clang-format off
namespace veq {

inline constexpr _MK_BUL_LOOK kGunLook{.pxh_no = MODEL_TRACER, .bDullHit = true,
                                         .gun = {MODEL_VALCAN_FLASH, kBrightGunLight}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_VEQ_GUN, .trigger = kMachineGun, .muzzle = kRightGun,
     .shot = {.look = &kGunLook, .prm = at({-3.7, 16, -8}, {kHalfCircle, 0, 0}), .pow = 20, .pow_accm = 80,
              .spd = 190, .randval = 0.02}},
    {.id = WP_VEQ_WHIP, .trigger = kWhip, .muzzle = kLeftGun, .thrown = THROWN::lash},
    {.id = WP_VEQ_WHIP_CHARGED, .trigger = kWhip, .muzzle = kLeftGun, .thrown = THROWN::lash},
};

constexpr ARMS kArms{{WP_VEQ_GUN}, {WP_VEQ_WHIP}, {WP_VEQ_WHIP_CHARGED}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(VEQA1), kArms, FILE_VEQA1_XTS},
    {MACHINE_TYPE(VEQB1), kArms},
    {MACHINE_TYPE(VEQC1), kArms},
};

inline constexpr MACHINE kMachine{
    .body = {.model = WZM_VEQ, .name = "VEQ", .gait = WZG_LEGS, .run = 9, .height = 119,
             .broken = {7, 9, 11, 14, 16, -1},
             .ball = {{-34, 0, 24}, {-18, 0, 53}, {-3, 0, 45}, {0, 0, 32},
                      {0, 0, 16}, {-4, 0, 15}, {27, -8, 19},
                      {14, 0, 16}, {11, 0, 14}, {-10, 0, 25}},
             .extra = EX_VEQ, .shown = {NAME::veq_st, "dx14", "name_dx14b", true}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons,
};

} // namespace veq
