// KUX, heavy and slow, which hovers. Three brothers fly one each.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace kux {

constexpr COORDPARAM kBazookaMouth = at({-0.8, 106.3, -20});
inline constexpr _MK_BUL_LOOK kBazookaLook =
    shell_look(1, 0.3, {MODEL_CANNON_FLASH, {{1, 1, 1}, {1, 1, 2}}, false, 0.6});

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_KUX_BAZOOKA, .name = "Heavy bazooka", .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 160, .pow_accm = 600, .spd = 110,
              .inflen = 150, .inflen_hit = 150, .sclhit = 12, .timer = 100, .noinf = 4}},
    {.id = WP_KUX_BAZOOKA_CHARGED, .trigger = kBazooka, .muzzle = kRightGun,
     .shot = {.look = &kBazookaLook, .prm = kBazookaMouth, .pow = 725, .pow_accm = 1400, .spd = 110,
              .bCharged = true, .inflen = 150, .inflen_hit = 150, .sclhit = 12, .timer = 100, .noinf = 4}},
    blinding_lamp(WP_KUX_BLIND),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(KUXA1), {{WP_KUX_BAZOOKA}, {WP_KUX_BLIND}, {WP_KUX_BAZOOKA_CHARGED}}},
};

inline constexpr MELEE_BLOWS eff_htw_kux = blows({
    {kBlowNormal, 520, 500, 16, 21},      {kBlowCont1, 440, 400, 18, 23},
    {kBlowCont2, 570, 475, 11, 20},       {kBlowCont3, 680, 550, 7, 16},
    {kBlowDashV, 630, 560, 20, 24},       {kBlowDashH, 630, 580, 20, 25},
    {kBlowDashL, 570, 600, 5, 31},        {kBlowDashL2, 630, 650, 10, 16},
    {kBlowDashR, 570, 600, 6, 26},        {kBlowDashR2, 630, 650, 16, 21},
    {kBlowJump1, 360, 390, 8, 15},        {kBlowJump2, 1350, 1150, 17, kToEnd},
    {kBlowDashU, 1410, 1350, 10, kToEnd}, {kBlowCounter, 750, 725, 9, 32},
    {kBlowAntiAir, 780, 825, 29, 33},
});
inline constexpr MELEE_BLOWS eff_tcl_kux = blows({
    {kBlowDashStab, 450, 410, 8, 34},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    sword(ML_KUX_HEAT, eff_htw_kux, 34, MODEL_HEAT_ROD, {3, 5.1, -154}, {3, 5.1, -12.9}),
    tackle(ML_KUX_TACKLE, eff_tcl_kux, 37, 24, {32.9, -7.2, -29.1}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_KUX, {0, 15.7, 0.8}, {1.3, 0, 0}, {1, 1, 1}, {{56}, {57, kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_KUX, .name = "KUX", .gait = WZG_HOVER, .run = 7.5, .height = 122,
             .broken = {18, 21, 23, -1, -1, -1},
             .ball = {{-45, -2, 20}, {-25, 0, 40}, {-5, 0, 36}, {23, 0, 56},
                      {0, 0, 32}, {-4, 0, 15}, {26, 0, 19},
                      {10, 0, 24}, {6, 0, 30}, {-12, 0, 32}},
             .extra = EX_KUX, .shown = {NAME::kux_st, "dx16", "name_dx16", true}},
    .side = kSideVorx, .melee = kMeleeHeat, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp = {EYE_KUX, 53, {0, 0, -13.4}}, .lamp_event = {2, 51},
    .dust = glides(2), .debris = {1, 0.6, 0.9},
    .paints = {kWzKUXA1},
    .gallery = {VIEW_KUX, {549, 638, 641, 0, 0, -70}, FILE_SA_WZZ03_XTS, 436},
    .extra = {.file = FILE_TBWZ_KUX_XTS, .listed = {116, 116}, .selected = {92, 92}, .ranked = {375, 375},
              .ranked_selected = {411, 411}, .heading = {218, 218}},
    .strength = {1, 15, {15, 30, 15, 15}},
};

} // namespace kux
