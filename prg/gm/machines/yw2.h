// YW2, VORX's standard machine. Its types differ in what they hold.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace yw2 {

inline constexpr _MK_BUL_LOOK kBazookaLook = shell_look(1, 0.5, bazooka_flash(0.5, 0.8, {0, -90, -20})),
                              kCannonLook = cannon_look(0.5);

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_YW2_GUN, .name = "Machine gun", .trigger = kMachineGun, .muzzle = kRightGun,
     .shot = {.look = &kDrumGun, .prm = at({1.9, 72, -8.9}), .pow = 20, .pow_accm = 50, .spd = 200,
              .randval = 0.015}},
    {.id = WP_YW2_BAZOOKA, .name = "Bazooka", .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = at({2.2, 100.2, -11.1}), .pow = 150, .pow_accm = 380, .spd = 100,
              .inflen = 135, .inflen_hit = 135, .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_YW2_CANNON, .name = "Long gun", .trigger = kCannon, .muzzle = kRightGun,
     .shot = {.look = &kCannonLook, .prm = at({2.4, 163.3, -10.5}), .pow = 170, .pow_accm = 1500, .spd = 340,
              .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_YW2_MISSILE, .name = "Missiles on its feet", .trigger = kLauncher, .muzzle = kMount,
     .shot = {.look = &kMissile, .prm = at({21.1, 24.5, -8.3}, {-kQuarterCircle, 0, 0}), .pow = 230,
              .pow_accm = 200, .spd = 80, .inflen = 130, .inflen_hit = 130, .timer = 100, .noinf = 4,
              .hmgX = 0.05, .hmgY = 0.05, .minspd = 60, .maxspd = 80, .accel = -1, .onhmg = 5},
     .tubes = {.place = {{21.1, 24.5, -8.3}, {22.1, 31.4, -8.9}, {23.8, 38.6, -9.5}}, .count = 3,
               .way = {0, 0, -100}}},
    bomb(WP_YW2_CRACKER, THROWN::cracker, eff_cra_yw2, 36),
};

constexpr ARMS kGunArms{{WP_YW2_GUN}, {WP_YW2_CRACKER}, {WP_YW2_MISSILE}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(YW2A1), kGunArms},
    {MACHINE_TYPE(YW2B1), kGunArms, {0.8, 1, 0.7}},
    {MACHINE_TYPE(YW2C1), kGunArms, {0.7, 1, 0.7}},
    {MACHINE_TYPE(YW2C3), {{WP_YW2_CANNON}, {WP_YW2_CRACKER}, {WP_YW2_MISSILE}}, {0.7, 1, 0.7}},
    {MACHINE_TYPE(YW2D1), kGunArms, {0.8, 1, 0.6}},
    {MACHINE_TYPE(YW2D2), {{WP_YW2_BAZOOKA}, {WP_YW2_CRACKER}, {WP_YW2_MISSILE}}, {0.8, 1, 0.6}},
};

inline constexpr MELEE_BLOWS eff_htw_yw2 = blows({
    {kBlowNormal, 330, 500, 12, 16},     {kBlowCont1, 260, 400, 20, 24},
    {kBlowCont2, 310, 475, 9, 15},       {kBlowCont3, 360, 550, 9, 14},
    {kBlowDashV, 380, 560, 19, 25},      {kBlowDashH, 380, 580, 17, 22},
    {kBlowDashL, 390, 600, 11, 17},      {kBlowDashL2, 420, 650, 4, 10},
    {kBlowDashR, 390, 600, 10, 17},      {kBlowDashR2, 420, 650, 6, 10},
    {kBlowJump1, 220, 390, 8, 14},       {kBlowJump2, 810, 1150, 10, kToEnd},
    {kBlowDashU, 810, 1350, 10, kToEnd}, {kBlowCounter, 480, 725, 24, 30},
});
inline constexpr MELEE_BLOWS eff_tcl_yw2 = blows({
    {kBlowDashStab, 440, 585, 8, 26}, {kBlowAntiAir, 410, 450, 10, 36},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    axe(ML_YW2_HEAT, eff_htw_yw2, 48, kOrange),
    tackle(ML_YW2_TACKLE, eff_tcl_yw2, 52, 38, {60, -48, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_YW2, {0, 10, 0}, {kDown, 0, 0}, {1, 1, 1}, {{70}, {71, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_YW2, .name = "YW2", .gait = WZG_LEGS, .run = 7.5, .height = 134,
             .broken = {44, 26, 32, -1, -1, -1},
             .ball = {{-55, 0, 18}, {-29, 0, 41}, {-6, 0, 38}, {2, 0, 31},
                      {0, 0, 23}, {-4, 0, 15}, {27, 0, 19},
                      {12, 0, 16}, {7, 0, 22}, {-10, 0, 23}},
             .extra = EX_YW2, .shown = {NAME::yw2_st, "dx13", "name_dx13j"}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kLight,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_YW2, 68, {0.3, 0.5, -8.1}}, .lamp_event = {0, 66},
    .dust = walks(-5, 2, {1.3, 1, 1.2}), .debris = {0.6, 1, 0.6},
    .paints = {kWzYW2A1, kWzYW2B1, kWzYW2C1, kWzYW2D1},
    .gallery = {VIEW_YW2, {547, 628, 631, 0, 0, -100}, FILE_SA_WZZ01_XTS, 432},
    .extra = {.file = FILE_TBWZ_YW2_XTS, .listed = {114, 114}, .selected = {90, 90}, .ranked = {373, 373},
              .ranked_selected = {409, 409}, .heading = {277, 278}},
    .strength = {1, 20, {20, 20, 20, 30}},
};

} // namespace yw2
