// HUW, a long gun with a machine around it.
#pragma once
#include "prg/gm/machines/looks.h"

// clang-format off
namespace huw {

// No other gun reaches as far.
constexpr TRIGGER kLongestGun{BUL_BAZOOKA, 8, 30, 1, 0, 36, 90, SE_CANNON, 6000};

inline constexpr WEAPON kWeapons[] = {
    {.id = WP_HUW_CANNON, .name = "Long gun", .trigger = kLongestGun, .muzzle = kRightGun,
     .shot = {.look = &kLongCannon, .prm = at({3.1, 156.9, -11.7}), .pow = 180, .pow_accm = 1500, .spd = 345,
              .sclhit = 12, .timer = 100, .noinf = 3}},
    {.id = WP_HUW_CHEST_VALCAN, .name = "Shoulder gun", .trigger = kVulcanGun, .muzzle = kMount,
     .shot = {.look = &kValcan, .prm = at({14, -22, -22.1}), .pow = 10, .pow_accm = 50, .spd = 170,
              .randval = 0.03, .lmtlen = 2500}},
    vulcans(WP_HUW_VALCAN, {4.3, -7, -5.3}),
    blinding_lamp(WP_HUW_BLIND),
};

inline constexpr TYPE kTypes[] = {
    {MACHINE_TYPE(HUWA1), {{WP_HUW_CANNON}, {WP_HUW_VALCAN, WP_HUW_CHEST_VALCAN}, {WP_HUW_BLIND}}},
};

inline constexpr MELEE_BLOWS eff_bsb_huw = blows({
    {kBlowNormal, 490, 450, 12, 16},      {kBlowCont1, 400, 360, 18, 22},
    {kBlowCont2, 460, 430, 8, 14},        {kBlowCont3, 530, 500, 8, 14},
    {kBlowDashV, 550, 500, 17, 20},       {kBlowDashH, 570, 530, 15, 20},
    {kBlowDashStab, 980, 900, 15, 20},    {kBlowDashL, 580, 540, 9, 15},
    {kBlowDashL2, 630, 585, 5, 10},       {kBlowDashR, 580, 540, 9, 15},
    {kBlowDashR2, 630, 585, 7, 10},       {kBlowJump1, 340, 310, 8, 15},
    {kBlowJump2, 1120, 1035, 10, kToEnd}, {kBlowDashU, 1300, 1215, 0, kToEnd},
    {kBlowCounter, 710, 650, 17, 23},     {kBlowAntiAir, 810, 740, 18, 23},
});

inline constexpr _MK_EFF_MELEE_PRIM kBlades[] = {
    saber(ML_HUW_SABER, eff_bsb_huw, 15, {3.3, 3.9, -0.3}),
};

inline constexpr FLAME kFlames[] = {
    {BURNER_HUW, {21.6, -11.3, 19.5}, {2.1, 1.27, -1.9}, {1, 1, 1}, {{4}, {4, kMirrored | kLit}}},
};

inline constexpr WZ_RECORD kMachine{
    .body = {.model = WZM_HUW, .name = "HUW", .gait = WZG_LEGS, .run = 9, .height = 156,
             .broken = {9, 11, 14, -1, -1, 16},
             .ball = {{-34, 2, 14}, {-16, 4, 23}, {0, 5, 14}, {4, -1, 14},
                      {-3, 0, 14}, {-4, 0, 15}, {20, 0, 22},
                      {19, 0, 21}, {16, 0, 28}, {-8, -5, 14}},
             .extra = EX_HUW, .shown = {NAME::huw_st, "qv35g", "name_qv35g"}},
    .side = kSideQuir, .melee = kMeleeSaber, .armour = kMedium,
    .types = kTypes, .weapons = kWeapons, .blades = kBlades, .flames = kFlames,
    .dust = walks(0, 1.5, {1, 1, 1}), .debris = {1, 1, 1},
    .paints = {kWzHUWA1},
    .gallery = {VIEW_HUW, {544, 604, 609, 0, 0, -75}, FILE_SA_WZR06_XTS, 429},
    .extra = {.file = FILE_TBWZ_HUW_XTS, .listed = {164, 165}, .selected = {148, 149}, .ranked = {366, 367},
              .ranked_selected = {402, 403}, .heading = {270, 271}},
    .strength = {0, 15, {15, 15, 15, 20}},
};

} // namespace huw
