// WUF, which walks along the bottom of the river. Six tubes on its back fire in turn.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace wuf {

constexpr COORDPARAM kBeamMouth = at({-1.5, 34, -3.3});
inline constexpr _MK_BUL_LOOK kBeamLook = beam_look(kThinWarm, 48, 128);

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_WUF_BEAM, .name = "Beam gun in each hand", .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kBeamLook, .prm = kBeamMouth, .pow = 120, .pow_accm = 200, .spd = 230,
              .length = 600}},
    {.id = WP_WUF_BEAM_CHARGED, .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kBeamLook, .prm = kBeamMouth, .pow = 250, .pow_accm = 500, .spd = 230,
              .bCharged = true, .length = 1100}},
    {.id = WP_WUF_MISSILE, .name = "Missiles, six tubes", .trigger = kLauncher.with_burst(6), .muzzle = kMount,
     .shot = {.look = &kMissile, .prm = at({1.6, -53.4, -11}, {1.9, 0, kHalfCircle}), .pow = 22,
              .pow_accm = 20, .spd = 80, .inflen = 100, .inflen_hit = 100, .timer = 100, .noinf = 30,
              .hmgX = 0.06, .hmgY = 0.12, .minspd = 40, .maxspd = 80, .accel = -5, .onhmg = 15},
     .tubes = kBackTubes},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(WUFA1), {in_both_hands(WP_WUF_BEAM), {WP_WUF_MISSILE}, in_both_hands(WP_WUF_BEAM_CHARGED)}},
};

inline constexpr MELEE_BLOWS eff_arm_wuf_r = blows({
    {kBlowNormal, 410, 500, 10, 15},  {kBlowCont1, 330, 400, 14, 30},
    {kBlowCont3, 450, 550, 8, 13},    {kBlowDashStab, 970, 1000, 16, 23},
    {kBlowDashL, 450, 600, 13, 22},   {kBlowDashR2, 490, 650, 17, 24},
    {kBlowJump1, 280, 390, 10, 21},   {kBlowJump2, 930, 1150, 21, kToEnd},
    {kBlowAntiAir, 670, 825, 14, 34},
});
inline constexpr MELEE_BLOWS eff_arm_wuf_l = blows({
    {kBlowCont2, 380, 475, 10, 18}, {kBlowDashL2, 490, 650, 16, 20},
    {kBlowDashR, 450, 600, 6, 20},  {kBlowDashU, 930, 1350, 21, kToEnd},
});
inline constexpr MELEE_BLOWS eff_tcl_wuf = blows({
    {kBlowDashV, 450, 425, 4, 20}, {kBlowDashH, 480, 445, 3, 21},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_WUF_RIGHT, eff_arm_wuf_r, kLimbRight, 12, 5, {0, 59.6, 0}, {0, 59.6, 0}, kClaw, kLeading),
    limb(ML_WUF_LEFT, eff_arm_wuf_l, kLimbLeft, 28, 21, {0, 59.6, 0}, {0, 59.6, 0}, kClaw, kTrailing),
    tackle(ML_WUF_TACKLE, eff_tcl_wuf, 4, 4, {0, -100, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_WUF, {0.5, 27.8, 6.8}, {1.6, 0, 0}, {1, 1, 1}, {{57}, {47, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_WUF, .name = "WUF", .gait = WZG_LEGS, .run = 7.5, .height = 155,
             .broken = {7, 9, 12, 14, 16, 18},
             .ball = {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {2, 0, 29},
                      {0, 0, 18}, {-4, 0, 15}, {23, 0, 16},
                      {11, 0, 16}, {10, 0, 19}, {-10, 0, 21}},
             .extra = EX_WUF, .shown = {NAME::wuf_st, "dxk44", "name_dxk44"}},
    .side = kSideVorx, .melee = kMeleeArm, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_WUF, 39, {0, 0.4, -2.5}, 3, 0, {255, 16, 16, 255}}, .lamp_event = {7, 39},
    .dust = walks(0, 1.5, {1.45, 1.3, 1}), .debris = {0.7, 0.75, 1},
    .paints = {kWzWUFA1},
    .gallery = {VIEW_WUF, {551, 648, 651, 0, 0, -85}, FILE_SA_WZZ05_XTS, 438},
    .extra = {.file = FILE_TBWZ_VYB_XTS, .listed = {118, 119}, .selected = {94, 95}, .ranked = {377, 377},
              .ranked_selected = {413, 413}, .heading = {221, 222}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace wuf
