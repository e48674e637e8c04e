// VEQ, made for the sand, with a heated whip.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace veq {

inline constexpr _MK_BUL_LOOK kGunLook{.pxh_no = MODEL_TRACER, .bDullHit = true,
                                       .gun = {MODEL_VALCAN_FLASH, kBrightGunLight}};

// Both report their hits as the plain one.
constexpr _MK_EFF_CHAIN_PRIM whip(int pow, int pow_accm, float dist, int wait) {
    return {.kind = WP_VEQ_WHIP, .pow = pow, .pow_accm = pow_accm, .dist = dist, .spd = 120, .accl = -3,
            .wait = wait, .root = {0, 16.92, -6}, .bow = {2e-5, 1e-5}, .empty = {1.2, {1e-5, 6e-5}},
            .after_hit = {1, {4e-5, 1e-5}}};
}
inline constexpr _MK_EFF_CHAIN_PRIM eff_elh_veq = whip(360, 200, 1750, 8),
                                    eff_elh_veq2 = whip(620, 1000, 2000, 12);

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_VEQ_GUN, .name = "Arm gun", .trigger = kMachineGun.with_burst(14), .muzzle = kRightGun,
     .shot = {.look = &kGunLook, .prm = at({-3.7, 16, -8}, {kHalfCircle, 0, 0}), .pow = 20, .pow_accm = 80,
              .spd = 190, .randval = 0.02},
     .tubes = {.place = {{-3.7, 16, -8}, {3.8, 22.1, -7.3}, {3.8, 21.7, -2.7}, {3.7, 21.6, 1.9}}, .count = 4,
               .flash_only = true}},
    {.id = WP_VEQ_WHIP, .name = "Heated whip", .trigger = kWhip, .muzzle = kLeftGun, .thrown = THROWN::lash, .chain = &eff_elh_veq},
    {.id = WP_VEQ_WHIP_CHARGED, .trigger = kWhip, .muzzle = kLeftGun, .thrown = THROWN::lash,
     .chain = &eff_elh_veq2},
};

constexpr ARMS kArms{{WP_VEQ_GUN}, {WP_VEQ_WHIP}, {WP_VEQ_WHIP_CHARGED}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(VEQA1), kArms, {}, FILE_VEQA1_XTS},
    {MACHINE_TYPE(VEQB1), kArms},
    {MACHINE_TYPE(VEQC1), kArms},
};

inline constexpr MELEE_BLOWS eff_htw_veq = blows({
    {kBlowNormal, 520, 500, 12, 18},      {kBlowCont1, 400, 400, 17, 22},
    {kBlowCont2, 520, 475, 9, 15},        {kBlowCont3, 710, 550, 8, 13},
    {kBlowDashV, 680, 560, 18, 25},       {kBlowDashH, 630, 580, 17, 22},
    {kBlowDashL, 680, 600, 10, 16},       {kBlowDashL2, 680, 650, 5, 9},
    {kBlowDashR, 680, 600, 9, 15},        {kBlowDashR2, 680, 650, 7, 11},
    {kBlowJump1, 400, 390, 8, 14},        {kBlowJump2, 1380, 1150, 10, kToEnd},
    {kBlowDashU, 1450, 1350, 10, kToEnd}, {kBlowCounter, 780, 725, 15, 19},
    {kBlowAntiAir, 860, 825, 0, kToEnd},
});
inline constexpr MELEE_BLOWS eff_tcl_veq = blows({
    {kBlowDashStab, 430, 425, 5, 22},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    sword(ML_VEQ_HEAT, eff_htw_veq, 15, MODEL_HEAT_SWORD, {2.6, -10, -144}, {2.6, 18.1, -17.9}),
    tackle(ML_VEQ_TACKLE, eff_tcl_veq, 18, 6, {-60.1, -26.3, -61.8}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_VEQ, {0, 4.5, -2.1}, {0.6, 0, 0}, {1, 1, 1}, {{38}, {39, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_VEQ, .name = "VEQ", .gait = WZG_LEGS, .run = 9, .height = 119,
             .broken = {7, 9, 11, 14, 16, -1},
             .ball = {{-34, 0, 24}, {-18, 0, 53}, {-3, 0, 45}, {0, 0, 32},
                      {0, 0, 16}, {-4, 0, 15}, {27, -8, 19},
                      {14, 0, 16}, {11, 0, 14}, {-10, 0, 25}},
             .extra = EX_VEQ, .shown = {NAME::veq_st, "dx14", "name_dx14b", true}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_VEQ, 36, {0.1, -0.5, -8.9}}, .lamp_event = {3, 34},
    .dust = walks(-5, 2, {1.25, 1, 1.1}), .debris = {0.6, 0.6, 1},
    .paints = {kWzVEQA1, kWzVEQC1, kWzVEQC1, kWzVEQC1},
    .gallery = {VIEW_VEQ, {548, 633, 636, 0, 0, -90}, FILE_SA_WZZ02_XTS, 435},
    .extra = {.file = FILE_TBWZ_VEQ_XTS, .listed = {115, 115}, .selected = {91, 91}, .ranked = {374, 374},
              .ranked_selected = {410, 410}, .heading = {216, 217}},
    .strength = {1, 15, {15, 15, 15, 30}},
};

} // namespace veq
