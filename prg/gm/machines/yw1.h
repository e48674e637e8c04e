// YW1, the first model of VORX's standard machine. It throws crackers and grenades in turn.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace yw1 {

inline constexpr _MK_EFF_THROWN_PRIM eff_grn_yw1{
    .pow = 215, .pow_accm = 350, .dist = 2200, .spd = 100, .lmtfrm = 20, .inflen = 220, .slanty1 = 0.0001,
    .slanty2 = -0.00008, .start = {0, -40, 0}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_YW1_GUN, .name = "Machine gun", .trigger = kMachineGun, .muzzle = kRightGun,
     .shot = {.look = &kDrumGun, .prm = at({1.9, 72, -8.9}), .pow = 20, .pow_accm = 50, .spd = 200,
              .randval = 0.015}},
    {.id = WP_YW1_MISSILE, .name = "Missile launcher", .trigger = kLauncher, .muzzle = kRightGun,
     .shot = {.look = &kMissile, .prm = at({1.6, 75.6, -10.9}), .pow = 230, .pow_accm = 200, .spd = 80,
              .inflen = 130, .inflen_hit = 130, .timer = 100, .noinf = 4, .hmgX = 0.05, .hmgY = 0.05,
              .minspd = 40, .maxspd = 80, .accel = -1, .onhmg = 1}},
    bomb(WP_YW1_CRACKER, THROWN::cracker, eff_cra_yw2, 22),
    bomb(WP_YW1_GRENADE, THROWN::grenade, eff_grn_yw1, 23),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(YW1A1), {{WP_YW1_GUN}, in_turn(WP_YW1_CRACKER, WP_YW1_GRENADE), {WP_YW1_MISSILE}}},
};

inline constexpr MELEE_BLOWS eff_htw_yw1 = blows({
    {kBlowNormal, 330, 500, 11, 16},     {kBlowCont1, 260, 400, 19, 25},
    {kBlowCont2, 310, 475, 9, 15},       {kBlowCont3, 360, 550, 9, 16},
    {kBlowDashV, 360, 560, 19, 25},      {kBlowDashH, 360, 580, 18, 23},
    {kBlowDashL, 380, 600, 11, 17},      {kBlowDashL2, 420, 650, 4, 9},
    {kBlowDashR, 380, 600, 10, 17},      {kBlowDashR2, 420, 650, 6, 10},
    {kBlowJump1, 220, 390, 8, 14},       {kBlowJump2, 810, 1150, 10, kToEnd},
    {kBlowDashU, 810, 1350, 10, kToEnd}, {kBlowCounter, 480, 725, 24, 29},
});
inline constexpr MELEE_BLOWS eff_tcl_yw1 = blows({
    {kBlowDashStab, 410, 600, 8, 26}, {kBlowAntiAir, 370, 450, 10, 36},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    axe(ML_YW1_HEAT, eff_htw_yw1, 34, kOrange),
    tackle(ML_YW1_TACKLE, eff_tcl_yw1, 38, 24, {60, -48, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_YW1, {0, 4.9, 0}, {kDown, 0, 0}, {1, 1, 1}, {{56}, {57, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_YW1, .name = "YW1", .gait = WZG_LEGS, .run = 7.5, .height = 141,
             .broken = {20, 26, 32, -1, -1, -1},
             .ball = {{-62, 0, 17}, {-34, -1, 31}, {-8, 0, 28}, {0, 0, 23},
                      {0, 0, 15}, {-4, 0, 15}, {28, 0, 20},
                      {12, 0, 16}, {9, 0, 15}, {-10, 0, 16}},
             .extra = EX_YW1, .shown = {NAME::yw1_st, "dx12", "name_dx12"}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kLight,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_YW1, 54, {0.3, 0.5, -8.1}}, .lamp_event = {13, 52},
    .dust = walks(-5, 2, {1.2, 1, 1.1}), .debris = {0.6, 1, 0.6},
    .paints = {kWzYW1A1},
    .gallery = {VIEW_YW1, {553, 659, 663, 0, 0, -100}, FILE_SA_WZZ07_XTS, 442},
    .extra = {.file = FILE_TBWZ_YW1_XTS, .listed = {122, 123}, .selected = {98, 99}, .ranked = {379, 379},
              .ranked_selected = {415, 415}, .heading = {225, 226}},
    .strength = {1, 20, {20, 20, 20, 30}},
};

} // namespace yw1
