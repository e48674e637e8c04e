// JIP, an ace's own, built on a WUF.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace jip {

constexpr COORDPARAM kBeamMouth = at({-1.5, 34, -3.3});
inline constexpr _MK_BUL_LOOK kMissileLook{.pxh_no = MODEL_MISSILE, .smkscl = 1, .expscl = 0.15,
                                             .launcher = {.scl_top = 0.4, .ptcl_top = PTCL_LAUNCH_SMOKE}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_JIP_BEAM, .name = "Beam gun in each hand", .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kWarmBeam, .prm = kBeamMouth, .pow = 120, .pow_accm = 200, .spd = 230,
              .length = 600}},
    {.id = WP_JIP_BEAM_CHARGED, .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kWarmBeam, .prm = kBeamMouth, .pow = 250, .pow_accm = 500, .spd = 230,
              .bCharged = true, .length = 1100}},
    {.id = WP_JIP_MISSILE, .name = "Missiles, six tubes", .trigger = kLauncher.with_burst(6), .muzzle = kMount,
     .shot = {.look = &kMissileLook, .prm = at({1.6, -53.4, -11}, {1.9, 0, kHalfCircle}), .pow = 22,
              .pow_accm = 20, .spd = 80, .inflen = 100, .inflen_hit = 100, .timer = 100, .noinf = 30,
              .hmgX = 0.06, .hmgY = 0.12, .minspd = 40, .maxspd = 80, .accel = -5, .onhmg = 15},
     .tubes = kBackTubes},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(JIPA1), {in_both_hands(WP_JIP_BEAM), {WP_JIP_MISSILE}, in_both_hands(WP_JIP_BEAM_CHARGED)}},
};

inline constexpr MELEE_BLOWS eff_arm_jip_r = blows({
    {kBlowNormal, 410, 500, 10, 15},  {kBlowCont1, 330, 400, 14, 30},
    {kBlowCont3, 450, 550, 8, 13},    {kBlowDashStab, 1010, 1000, 16, 23},
    {kBlowDashL, 490, 600, 13, 22},   {kBlowDashR2, 530, 650, 17, 24},
    {kBlowJump1, 280, 390, 10, 21},   {kBlowJump2, 970, 1150, 21, kToEnd},
    {kBlowAntiAir, 670, 825, 14, 34},
});
inline constexpr MELEE_BLOWS eff_arm_jip_l = blows({
    {kBlowCont2, 380, 475, 10, 18}, {kBlowDashL2, 530, 650, 16, 20},
    {kBlowDashR, 490, 600, 6, 20},  {kBlowDashU, 970, 1350, 21, kToEnd},
});
inline constexpr MELEE_BLOWS eff_tcl_jip = blows({
    {kBlowDashV, 450, 450, 4, 20}, {kBlowDashH, 480, 470, 3, 21},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_JIP_RIGHT, eff_arm_jip_r, kLimbRight, 12, 38, {0, 59.6, 0}, {0, 59.6, 0}, kClaw, kLeading),
    limb(ML_JIP_LEFT, eff_arm_jip_l, kLimbLeft, 28, 52, {0, 59.6, 0}, {0, 59.6, 0}, kClaw, kTrailing),
    tackle(ML_JIP_TACKLE, eff_tcl_jip, 4, 4, {0, -100, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_JIP, {0.5, 27.8, 6.8}, {1.6, 0, 0}, {1, 1, 1}, {{57}, {47, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_JIP, .name = "JIP", .gait = WZG_LEGS, .run = 9, .height = 169,
             .broken = {7, 9, 12, 14, 16, 18},
             .ball = {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {1, 0, 28},
                      {0, 0, 18}, {-4, 0, 15}, {24, 0, 17},
                      {14, 0, 16}, {13, 0, 19}, {-10, 0, 18}},
             .extra = EX_JIP, .shown = {NAME::jip_st, "dxk44", "name_dxk44s"}},
    .side = kSideVorx, .melee = kMeleeArm, .armour = kLight,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_JIP, 39, {0, 0.4, -2.5}, 3}, .lamp_event = {11, 39},
    .dust = walks(0, 1.5, {1.45, 1, 1.3}), .debris = {1, 0.6, 0.6},
    .paints = {kWzJIPA1},
    .gallery = {VIEW_JIP, {555, 673, 679, 0, 0, -85}, FILE_SA_WZZ09_XTS, 439},
    .extra = {.file = FILE_TBWZ_JIP_XTS, .listed = {127, 129}, .selected = {103, 105}, .ranked = {382, 383},
              .ranked_selected = {418, 419}, .heading = {229, 230}},
    .strength = {1, 20, {20, 30, 20, 20}},
};

} // namespace jip
