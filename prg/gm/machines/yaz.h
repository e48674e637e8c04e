// YAZ, armed like its enemies: a gun whose last round is a load of pellets, and a chain of mines.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace yaz {

inline constexpr _MK_BUL_LOOK kGunLook{
    .pxh_no = MODEL_SHELL, .scl = {0.6, 0.6, 3, 1}, .bDullHit = true,
    .gun = {MODEL_GUN_FLASH, kGunLight, true,
            {16, 30, {0.6, 0.6, 0.6, 1}, {-1, 11.3, -8.6}, {1.1, 1.1, 1.6}}}};

inline constexpr _MK_EFF_THROWN_PRIM eff_chm_yaz{
    .pow = 55, .pow_accm = 100, .dist = 2000, .spd = 80, .lmtfrm = 30, .inflen = 200, .slanty1 = 0.0001,
    .slanty2 = -0.00008, .start = {40, -40, -100}};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_YAZ_GUN, .name = "Machine gun", .trigger = kMachineGun, .muzzle = kRightGun,
     .shot = {.look = &kGunLook, .prm = at({3, 70.7, -9.8}), .pow = 32, .pow_accm = 60, .spd = 200,
              .randval = 0.02}},
    bomb(WP_YAZ_MINES, THROWN::mines, eff_chm_yaz, 34, "Chain mine"),
    vulcans(WP_YAZ_VALCAN, {6.2, -8.5, -2.7}),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(YAZA1), {{WP_YAZ_GUN}, {WP_YAZ_VALCAN}, {WP_YAZ_MINES}}},
};

inline constexpr MELEE_BLOWS eff_bsb_yaz = blows({
    {kBlowNormal, 640, 500, 12, 18},     {kBlowCont1, 510, 400, 18, 22},
    {kBlowCont2, 600, 475, 8, 15},       {kBlowCont3, 700, 550, 7, 13},
    {kBlowDashV, 710, 560, 17, 20},      {kBlowDashH, 750, 580, 15, 23},
    {kBlowDashL, 690, 600, 8, 14},       {kBlowDashL2, 750, 650, 5, 10},
    {kBlowDashR, 690, 600, 9, 15},       {kBlowDashR2, 750, 650, 7, 11},
    {kBlowJump1, 400, 390, 8, 14},       {kBlowJump2, 1330, 1150, 10, kToEnd},
    {kBlowDashU, 1560, 1350, 0, kToEnd}, {kBlowCounter, 440, 725, 14, 18},
    {kBlowAntiAir, 950, 825, 14, 21},
});
inline constexpr MELEE_BLOWS eff_tcl_yaz = blows({
    {kBlowDashStab, 490, 470, 4, 16}, {kBlowCounter, 520, 580, 4, 16},
});

constexpr MELEE_BLADE kOwnSaber{MODEL_SABER, light({0, 0, -100}, {2, 2, 1.6}), {0.6, 1, 0.2, 1}};
inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_YAZ_SABER, eff_bsb_yaz, 30, {2.6, 6.4, -1}, kOwnSaber, {100, 80, 0, 120}),
    tackle(ML_YAZ_TACKLE, eff_tcl_yaz, 33, 20, {60, -30, 0}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_YAZ, {0, 14.2, -0.3}, {kDown, 0, 0}, {1, 1, 0.6}, {{68}, {69, kOtherSide | kLit}}},
    {BURNER_YAZ_2, {-26, 39.1, 40.8}, {2.3, -0.4, 0}, {1.2, 1.2, 0.8}, {{4}, {4, kMirrored}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_YAZ, .name = "YAZ", .gait = WZG_LEGS, .run = 9, .height = 158,
             .broken = {15, 17, 36, 39, 41, -1},
             .ball = {{-61, 0, 21}, {-34, 0, 35}, {-8, 0, 21}, {1, 0, 25},
                      {0, 0, 19}, {-4, 0, 15}, {30, 0, 21},
                      {16, 0, 18}, {13, 0, 17}, {-10, 0, 18}},
             .extra = EX_YAZ, .shown = {NAME::yaz_st, "dx25e", "name_dx25e"}},
    .side = kSideVorx, .melee = kMeleeSaber, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .lamp_event = {15, 64},
    .dust = walks(-5, 1.5, {1.2, 1, 1}), .debris = {0.6, 0.6, 1},
    .paints = {kWzYAZA1},
    .gallery = {VIEW_YAZ, {559, 700, 704, 0, 0, -90}, FILE_SA_WZZ13_XTS, 443},
    .extra = {.file = FILE_TBWZ_YAZ_XTS, .listed = {136, 137}, .selected = {112, 113}, .ranked = {389, 390},
              .ranked_selected = {425, 426}, .heading = {237, 238}},
    .strength = {0, 15, {15, 30, 15, 15}},
};

} // namespace yaz
