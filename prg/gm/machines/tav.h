// TAV, which the player flies through the campaign. It holds a rifle, a bazooka or a chained hammer.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace tav {

constexpr COORDPARAM kRifleMouth = at({1.6, 75.4, -10.2}), kBazookaMouth = at({2.2, 72.5, -9.3});
inline constexpr _MK_BUL_LOOK kBazookaLook = shell_look(1, 0.5, bazooka_flash(0.5, 0.8, {0, -95, -5}));

inline constexpr _MK_EFF_CHAIN_PRIM eff_hmr_tav{
    .kind = WP_TAV_HAMMER, .pow = 330, .pow_accm = 500, .dist = 1500, .spd = 140, .accl = -4, .wait = 8,
    .bow = {2e-5, 0}, .empty = {0.8, {2e-5, 0}}, .after_hit = {0.4, {2e-5, 0}}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_TAV_RIFLE, .name = "Beam rifle", .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = kRifleMouth, .pow = 260, .pow_accm = 400, .spd = 250,
              .length = 1500}},
    {.id = WP_TAV_RIFLE_CHARGED, .trigger = kBeamGun, .muzzle = kRightGun,
     .shot = {.look = &kRifle, .prm = kRifleMouth, .pow = 1200, .pow_accm = 1200, .spd = 240,
              .bCharged = true, .length = 1500}},
    {.id = WP_TAV_BAZOOKA, .name = "Bazooka", .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 150, .pow_accm = 550, .spd = 100,
              .inflen = 250, .inflen_hit = 250, .sclhit = 10, .timer = 100, .noinf = 4}},
    {.id = WP_TAV_BAZOOKA_CHARGED, .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 690, .pow_accm = 850, .spd = 100,
              .bCharged = true, .inflen = 250, .inflen_hit = 250, .sclhit = 10, .timer = 100, .noinf = 4}},
    {.id = WP_TAV_HAMMER, .name = "Chained hammer", .trigger = kTether, .muzzle = kRightGun, .thrown = THROWN::hammer,
     .chain = &eff_hmr_tav},
    vulcans(WP_TAV_VALCAN, {5.22, -13.75, -6.59}),
};

constexpr ARMS kRifleArms{{WP_TAV_RIFLE}, {WP_TAV_VALCAN}, {WP_TAV_RIFLE_CHARGED}},
    kBazookaArms{{WP_TAV_BAZOOKA}, {WP_TAV_VALCAN}, {WP_TAV_BAZOOKA_CHARGED}},
    kHammerArms{{WP_TAV_HAMMER}, {WP_TAV_VALCAN}, {WP_TAV_HAMMER}};
inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(TAVA1), kRifleArms},
    {MACHINE_TYPE(TAVA2), kBazookaArms},
    {MACHINE_TYPE(TAVA3), kHammerArms},
    {MACHINE_TYPE(TAVC1), kRifleArms},
    {MACHINE_TYPE(TAVC2), kBazookaArms},
    {MACHINE_TYPE(TAVC3), kHammerArms},
    {MACHINE_TYPE(TAVD1), kRifleArms},
    {MACHINE_TYPE(TAVE1), kRifleArms},
    {MACHINE_TYPE(TAVF1), kRifleArms},
    {MACHINE_TYPE(TAVG1), kRifleArms},
};

inline constexpr MELEE_BLOWS eff_bsb_tav = blows({
    {kBlowNormal, 550, 500, 12, 18},      {kBlowCont1, 440, 400, 18, 24},
    {kBlowCont2, 520, 475, 8, 14},        {kBlowCont3, 600, 550, 8, 14},
    {kBlowDashV, 610, 560, 17, 20},       {kBlowDashH, 640, 580, 15, 20},
    {kBlowDashStab, 1100, 1000, 15, 20},  {kBlowDashL, 650, 600, 9, 15},
    {kBlowDashL2, 710, 650, 5, 10},       {kBlowDashR, 650, 600, 9, 15},
    {kBlowDashR2, 710, 650, 7, 10},       {kBlowJump1, 370, 390, 9, 15},
    {kBlowJump2, 1250, 1150, 10, kToEnd}, {kBlowDashU, 1480, 1350, 0, kToEnd},
    {kBlowCounter, 790, 725, 13, 17},     {kBlowAntiAir, 900, 825, 15, 20},
});

constexpr MELEE_BLADE kOwnSaber{.pxh = MODEL_SABER, .plgt_stat = kSaber.plgt_stat,
                                .retract = {-0.1, -0.1, -0.2}};
inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_TAV_SABER, eff_bsb_tav, 15, {2.3, 3.4, -0.3}, kOwnSaber),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_TAV, {0, 7.7, -0.1}, {kDown, 0, 0}, {1, 1, 1}, {{35}, {36, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_TAV, .name = "TAV", .gait = WZG_LEGS, .run = 11, .height = 145,
             .broken = {9, 11, 13, 15, 17, -1},
             .ball = {{-33, 2, 14}, {-16, 0, 24}, {0, 3, 21}, {4, -1, 14},
                      {-3, 0, 19}, {-4, 0, 15}, {18, 0, 20},
                      {17, 0, 19}, {14, 0, 25}, {-8, -5, 14}},
             .extra = EX_TAV, .shown = {NAME::tav_st, "tav", "name_qv34"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kHeavy,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {1, 1, 1}), .debris = {1, 1, 1},
    .paints = {kWzTAVC1, kWzTAVE1, kWzTAVF1, kWzTAVG1},
    .gallery = {VIEW_TAV, {542, 589, 593, 0, 0, -100}, FILE_SA_WZR04_XTS, 424},
    .extra = {.file = FILE_TBWZ_TAV_XTS, .listed = {159, 160}, .selected = {143, 144}, .ranked = {361, 362},
              .ranked_selected = {397, 398}, .heading = {265, 266}},
    .strength = {0, 10, {10, 10, 10, 10}},
};

} // namespace tav
