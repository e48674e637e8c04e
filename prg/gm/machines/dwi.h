// DWI, with arms like ropes and a beam gun in each hand.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace dwi {

constexpr COORDPARAM kBeamMouth = at({-1.5, 52.7, -1.9});
constexpr TUBES kTubes{.place = {{27, -33.1, -16.3}, {23.3, -33, -24.2}}, .count = 2, .way = {0, -100, -100},
                       .mirrored = true};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_DWI_BEAM, .name = "Beam gun in each hand", .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kWarmBeam, .prm = kBeamMouth, .pow = 160, .pow_accm = 200, .spd = 240,
              .length = 1400}},
    {.id = WP_DWI_BEAM_CHARGED, .trigger = kBeamGun, .muzzle = kBothGuns,
     .shot = {.look = &kWarmBeam, .prm = kBeamMouth, .pow = 365, .pow_accm = 350, .spd = 240,
              .bCharged = true, .length = 1400}},
    {.id = WP_DWI_MISSILE, .name = "Missiles, two tubes", .trigger = kLauncher.with_burst(4), .muzzle = kBothMounts,
     .shot = {.look = &kMissile, .prm = at({27, -33.1, -16.3}, {kQuarterCircle, 0, kHalfCircle}), .pow = 38,
              .pow_accm = 50, .spd = 40, .inflen = 130, .inflen_hit = 130, .timer = 100, .noinf = 5,
              .hmgX = 0.017, .hmgY = 0.017, .minspd = 40, .maxspd = 85, .accel = 1, .offhmg = 15,
              .onhmg = 30},
     .tubes = kTubes},
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(DWIA1), {in_both_hands(WP_DWI_BEAM), {WP_DWI_MISSILE}, in_both_hands(WP_DWI_BEAM_CHARGED)}},
};

inline constexpr MELEE_BLOWS eff_arm_dwi_r = blows({
    {kBlowNormal, 400, 500, 16, 24},     {kBlowCont1, 400, 400, 16, 24},
    {kBlowCont3, 200, 550, 18, 23},      {kBlowDashL, 430, 600, 7, 30},
    {kBlowDashR2, 510, 650, 4, 12},      {kBlowJump1, 190, 390, 16, 21},
    {kBlowJump2, 490, 1150, 20, kToEnd}, {kBlowDashU, 490, 1350, 20, kToEnd},
    {kBlowCounter, 400, 725, 10, 24},
});
inline constexpr MELEE_BLOWS eff_arm_dwi_l = blows({
    {kBlowNormal, 400, 500, 10, 20},     {kBlowCont2, 400, 475, 10, 17},
    {kBlowCont3, 200, 550, 19, 24},      {kBlowDashL2, 510, 650, 4, 17},
    {kBlowDashR, 430, 600, 4, 32},       {kBlowJump1, 190, 390, 36, 50},
    {kBlowJump2, 490, 1150, 20, kToEnd}, {kBlowDashU, 490, 1350, 20, kToEnd},
    {kBlowCounter, 400, 725, 37, 33},
});
inline constexpr MELEE_BLOWS eff_tcl_dwi = blows({
    {kBlowDashV, 440, 450, 6, 20},     {kBlowDashH, 460, 470, 11, 30},
    {kBlowDashStab, 520, 530, 15, 32}, {kBlowAntiAir, 510, 520, 2, 26},
});

constexpr SIDE kOwnLeading{kGoingAnywhere & ~kGoingLeft, kGoingAnywhere};
constexpr SIDE kOwnTrailing{kGoingLeft | kGoingRight, kGoingRight};
inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    limb(ML_DWI_RIGHT, eff_arm_dwi_r, kLimbRight, 49, 39, {0, 32, 0}, {0, 82.6, 0}, kClaw, kOwnLeading),
    limb(ML_DWI_LEFT, eff_arm_dwi_l, kLimbLeft, 74, 64, {0, 0, 0}, {0, 82.6, 0}, kClaw, kOwnTrailing),
    tackle(ML_DWI_TACKLE, eff_tcl_dwi, 38, 38, {0, -100, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_DWI, {-18.6, -24.7, 31.8}, {2.7, -0.2, -0.4}, {1.6, 1.6, 0.8}, {{38}, {38, kMirrored | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_DWI, .name = "DWI", .gait = WZG_LEGS, .run = 7.5, .height = 161,
             .broken = {37, 38, 40, 42, 44, 46},
             .ball = {{-62, -5, 19}, {-34, -1, 36}, {-8, 0, 33}, {0, 0, 21},
                      {0, 0, 14}, {-6, 0, 20}, {46, 0, 22},
                      {16, 0, 18}, {14, 0, 16}, {-10, 0, 14}},
             .extra = EX_DWI, .shown = {NAME::dwi_st, "dxk40c", "name_dxk40c"}},
    .side = kSideVorx, .melee = kMeleeArm, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_DWI, 92, {0, -2.7, 0.8}, 2.5, -1.22}, .lamp_event = {6, 92},
    .dust = walks(-5, 1.5, {1, 1, 1}), .debris = {0.7, 0.8, 1},
    .paints = {kWzDWIA1},
    .gallery = {VIEW_DWI, {557, 689, 693, 0, 0, -40}, FILE_SA_WZZ11_XTS, 444},
    .extra = {.file = FILE_TBWZ_DWI_XTS, .listed = {133, 134}, .selected = {109, 110}, .ranked = {386, 387},
              .ranked_selected = {422, 423}, .heading = {233, 234}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace dwi
