// YUB, flown by commanders: a YW2 with a bazooka or a machine gun of its own.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace yub {

constexpr COORDPARAM kBazookaMouth = at({1.8, 101.5, -10.7});
constexpr COORDPARAM kGunMouth = at({-0.1, 73.1, -8.9});
inline constexpr _MK_BUL_LOOK kBazookaLook = shell_look(1.5, 0.5, bazooka_flash(0.6, 0.8, {10, -50, 0}));

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_YUB_BAZOOKA, .name = "Bazooka", .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 150, .pow_accm = 380, .spd = 100,
              .inflen = 135, .inflen_hit = 135, .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_YUB_BAZOOKA_CHARGED, .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 660, .pow_accm = 600, .spd = 100,
              .bCharged = true, .inflen = 135, .inflen_hit = 135, .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_YUB_GUN, .name = "Machine gun", .trigger = kMachineGun.with_burst(14), .muzzle = kRightGun,
     .shot = {.look = &kDrumGun, .prm = kGunMouth, .pow = 20, .pow_accm = 50, .spd = 200,
              .randval = 0.015}},
    {.id = WP_YUB_GUN_CHARGED, .trigger = kMachineGun.with_burst(14), .muzzle = kRightGun,
     .shot = {.look = &kDrumGun, .prm = kGunMouth, .pow = 50, .pow_accm = 100, .spd = 200,
              .randval = 0.015}},
    bomb(WP_YUB_CRACKER, THROWN::cracker, eff_cra_yw2, 36),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(YUBA1), {{WP_YUB_GUN}, {WP_YUB_CRACKER}, {WP_YUB_GUN_CHARGED}}},
    {MACHINE_TYPE(YUBA2), {{WP_YUB_BAZOOKA}, {WP_YUB_CRACKER}, {WP_YUB_BAZOOKA_CHARGED}}},
};

inline constexpr MELEE_BLOWS eff_htw_yub = blows({
    {kBlowNormal, 330, 500, 11, 16},     {kBlowCont1, 260, 400, 19, 25},
    {kBlowCont2, 310, 475, 9, 15},       {kBlowCont3, 360, 550, 9, 16},
    {kBlowDashV, 410, 560, 19, 25},      {kBlowDashH, 410, 580, 18, 23},
    {kBlowDashL, 390, 600, 11, 17},      {kBlowDashL2, 420, 650, 4, 9},
    {kBlowDashR, 390, 600, 10, 17},      {kBlowDashR2, 420, 650, 6, 10},
    {kBlowJump1, 220, 390, 8, 14},       {kBlowJump2, 970, 1150, 10, kToEnd},
    {kBlowDashU, 970, 1350, 10, kToEnd}, {kBlowCounter, 480, 725, 24, 30},
});
inline constexpr MELEE_BLOWS eff_tcl_yub = blows({
    {kBlowDashStab, 490, 645, 8, 26}, {kBlowAntiAir, 440, 530, 10, 36},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    axe(ML_YUB_HEAT, eff_htw_yub, 48, kRed),
    tackle(ML_YUB_TACKLE, eff_tcl_yub, 52, 38, {60, -48, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_YUB, {0, 7.9, -1.8}, {kDown, 0, 0}, {1, 1, 1}, {{70}, {71, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_YUB, .name = "YUB", .gait = WZG_LEGS, .run = 9, .height = 161,
             .broken = {44, 26, 32, -1, -1, -1},
             .ball = {{-71, 0, 14}, {-39, 0, 38}, {-10, 0, 35}, {2, 0, 29},
                      {0, 0, 28}, {-4, 0, 15}, {29, 0, 20},
                      {14, 0, 16}, {10, 0, 20}, {-10, 0, 21}},
             .extra = EX_YUB, .shown = {NAME::yub_st, "dx13s", "name_dx13s"}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_YUB, 68, {0.3, -0.5, -8.7}}, .lamp_event = {1, 66},
    .dust = walks(-5, 2, {1.3, 1, 1.2}), .debris = {1, 0.6, 0.6},
    .paints = {kWzYUBA2},
    .gallery = {VIEW_YUB, {554, 665, 671, 0, 0, -100}, FILE_SA_WZZ08_XTS, 433},
    .extra = {.file = FILE_TBWZ_YUB_XTS, .listed = {124, 126}, .selected = {100, 102}, .ranked = {380, 381},
              .ranked_selected = {416, 417}, .heading = {227, 228}},
    .strength = {1, 20, {20, 20, 20, 30}},
};

} // namespace yub
