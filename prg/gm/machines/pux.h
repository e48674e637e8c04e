// PUX, an ace's machine, with a gun that few armours withstand.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace pux {

constexpr COORDPARAM kCannonMouth = at({1.6, 163.8, -9.3});
constexpr TUBES kBarrels{.place = {{6.8, -11.3, -6}, {6.8, -8, -4.5}}, .count = 2,
                         .flash_only = true, .mirrored = true};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_PUX_CANNON, .name = "Long gun", .trigger = kCannon, .muzzle = kRightGun,
     .shot = {.look = &kLongCannon, .prm = kCannonMouth, .pow = 170, .pow_accm = 1500, .spd = 340,
              .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_PUX_CANNON_CHARGED, .trigger = kCannon, .muzzle = kRightGun,
     .shot = {.look = &kLongCannon, .prm = kCannonMouth, .pow = 765, .pow_accm = 3000, .spd = 340,
              .bCharged = true, .sclhit = 12, .timer = 100, .noinf = 4}},
    vulcans(WP_PUX_VALCAN, {6.8, -11.3, -6}, kLowValcan, kBarrels),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(PUXA1), {{WP_PUX_CANNON}, {WP_PUX_VALCAN}, {WP_PUX_CANNON_CHARGED}}},
};

inline constexpr MELEE_BLOWS eff_htw_pux = blows({
    {kBlowNormal, 330, 500, 11, 16},     {kBlowCont1, 260, 400, 19, 25},
    {kBlowCont2, 310, 475, 9, 15},       {kBlowCont3, 360, 550, 9, 16},
    {kBlowDashV, 390, 560, 19, 25},      {kBlowDashH, 390, 580, 18, 23},
    {kBlowDashL, 390, 600, 11, 17},      {kBlowDashL2, 420, 650, 4, 9},
    {kBlowDashR, 390, 600, 10, 17},      {kBlowDashR2, 420, 650, 6, 10},
    {kBlowJump1, 220, 390, 8, 14},       {kBlowJump2, 870, 1150, 10, kToEnd},
    {kBlowDashU, 870, 1350, 10, kToEnd}, {kBlowCounter, 480, 725, 24, 29},
});
inline constexpr MELEE_BLOWS eff_tcl_pux = blows({
    {kBlowDashStab, 400, 630, 8, 26}, {kBlowAntiAir, 450, 530, 10, 36},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    axe(ML_PUX_HEAT, eff_htw_pux, 48, kOrange),
    tackle(ML_PUX_TACKLE, eff_tcl_pux, 52, 38, {60, -48, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_PUX, {0.1, 6.3, -0.6}, {kDown, 0, 0}, {1, 1, 1}, {{70}, {71, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_PUX, .name = "PUX", .gait = WZG_LEGS, .run = 9, .height = 144,
             .broken = {42, 24, 31, -1, -1, -1},
             .ball = {{-44, -3, 16}, {-24, -3, 32}, {-4, -3, 30}, {0, 0, 22},
                      {0, 0, 17}, {-4, 0, 15}, {28, 0, 20},
                      {17, 0, 19}, {15, 0, 17}, {-10, 0, 15}},
             .extra = EX_PUX, .shown = {NAME::pux_st, "dx13fs", "name_dx13fs", true}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_PUX, 68, {0.3, -0.5, -8.7}}, .lamp_event = {12, 66},
    .dust = walks(-5, 2, {1.2, 1, 1.2}), .debris = {1, 0.8, 0.7},
    .paints = {kWzPUXA1},
    .gallery = {VIEW_PUX, {556, 681, 687, 0, 0, -55}, FILE_SA_WZZ10_XTS, 434},
    .extra = {.file = FILE_TBWZ_PUX_XTS, .listed = {130, 132}, .selected = {106, 108}, .ranked = {384, 385},
              .ranked_selected = {420, 421}, .heading = {231, 232}},
    .strength = {1, 20, {20, 20, 20, 30}},
};

} // namespace pux
