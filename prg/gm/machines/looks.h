// What the machines' records are written with: places, looks and weapons that several share.
#pragma once
#include "prg/gm/machines/machine.h"
#include <numbers>

constexpr float kHalfCircle = std::numbers::pi_v<float>, kQuarterCircle = kHalfCircle / 2;

constexpr COORDPARAM at(const VECTOR &pos, const VECTOR &rotate = {}, const VECTOR &scale = {1, 1, 1}) {
    return {{pos.x, pos.y, pos.z, 1}, rotate, scale};
}

constexpr _MK_PLGT_STAT kGunLight{{0, 100, -100, 1}, {1, 1, 1}, 150, 1};
constexpr _MK_PLGT_STAT kBrightGunLight{{0, 100, -100, 1}, {1.5, 1.5, 1.5}, 200, 1};

constexpr _MK_BUL_LOOK valcan_look(float light_y, float light_range, int streak) {
    const _MK_PLGT_STAT light{{0, light_y, -200, 1}, {1.5, 1.5, 1.5}, light_range, 1};
    return {.pxh_no = MODEL_TRACER, .nm_maxlen = streak, .gun = {MODEL_VALCAN_FLASH, light}};
}

constexpr _MK_BUL_LOOK shell_look(float smoke, float explosion, const _MK_EFF_MSLBAZ_MZL_PRIM &flash) {
    return {.pxh_no = MODEL_SHELL, .smkscl = smoke, .expscl = explosion, .launcher = flash};
}
constexpr _MK_EFF_MSLBAZ_MZL_PRIM bazooka_flash(float smoke, float backblast = 0, const VECTOR &breech = {}) {
    return {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}}, false, smoke, PTCL_MUZZLE_SMOKE, backblast, breech};
}
constexpr _MK_BUL_LOOK cannon_look(float smoke) {
    return {.pxh_no = MODEL_SHELL,
            .bCannon = true,
            .expscl = 0.5,
            .launcher = {MODEL_CANNON_FLASH, {{4, 4, 5}, {3, 3, 4}, {2, 2, 3}, {1, 1, 2}}, true, smoke}};
}

// There are four models of beam and dome: two for the cold side, QUIR, whose beams are rose, and two for the
// warm one, VORX, whose beams are yellow and green.
constexpr int kThinCold = 0, kWideCold = 1, kThinWarm = 2, kWideWarm = 3;
constexpr _MK_BUL_LOOK beam_look(int model, int sparks, float alpha = 184) {
    const bool warm = model >= kThinWarm;
    return {.pxh_no = MODEL_BEAM + model,
            .plgt_stat = {{0, 0, 0, 1}, warm ? VECTOR{1.4, 1.8, 1.8} : VECTOR{1.8, 1.4, 1.4}, 400, 1},
            .beam = {MODEL_BEAM_DOME + model, sparks,
                     warm ? VECTOR{250, 250, 160, alpha} : VECTOR{128, 64, 96, 128},
                     warm ? VECTOR{128, 160, 64} : VECTOR{128, 64, 96}}};
}

// clang-format off
inline constexpr _MK_BUL_LOOK
    kDrumGun    {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight, true, {0, 30, {1, 1, 1, 1}, {-2, 27.2, -8.6}}}},
    kValcan     = valcan_look(-250, 100, 70),
    kLowValcan  = valcan_look(-150, 100, 60),
    kLongCannon = cannon_look(0.6),
    kMissile    {.pxh_no = MODEL_MISSILE, .smkscl = 1, .expscl = 0.15},
    kRifle      = beam_look(kThinCold, 64),
    kSmallRifle = beam_look(kThinCold, 32),
    kWarmBeam   = beam_look(kThinWarm, 48);

// Six tubes in a ring, which take turns.
constexpr TUBES kBackTubes{.place = {{0, -46.9, -17.6}, {-10.5, -49.6, -11.4}, {-10.5, -52.1, 2.7},
                                     {0, -53.2, 11.2}, {11.2, -52, 4.6}, {11.2, -49.1, -9.7}},
                           .count = 6, .way = {0, -40, 0}};

inline constexpr _MK_EFF_THROWN_PRIM eff_cra_yw2{
    .pow = 180, .pow_accm = 320, .dist = 2000, .spd = 40, .lmtfrm = 45, .inflen = 240, .slanty1 = 0.00025,
    .slanty2 = -0.00015};
// clang-format on

// The pair of small guns in a machine's head, which are the same on all of them.
constexpr WEAPON vulcans(int id, const VECTOR &mouth, const _MK_BUL_LOOK &look = kValcan,
                         const TUBES &barrels = {}) {
    return {.id = id,
            .name = "Vulcan gun",
            .trigger = kVulcanGun,
            .muzzle = kHeadGuns,
            .shot = {.look = &look,
                     .prm = at(mouth),
                     .pow = 5,
                     .pow_accm = 5,
                     .spd = 170,
                     .randval = 0.03,
                     .lmtlen = 2500},
            .tubes = barrels};
}

constexpr WEAPON bomb(int id, THROWN what, const _MK_EFF_THROWN_PRIM &flight, int object,
                      const char *name = "Bombs") {
    return {.id = id,
            .name = name,
            .trigger = kBombs,
            .muzzle = kLeftGun,
            .thrown = what,
            .object = object,
            .flight = &flight};
}

constexpr WEAPON blinding_lamp(int id) {
    return {.id = id,
            .name = "Blinding lamp",
            .trigger = kBombs,
            .muzzle = kMount,
            .shot = {.prm = at({14.5, -12.4, -21}, {0, kHalfCircle, 0})},
            .thrown = THROWN::lamp};
}

// ---- types ----

#define MACHINE_TYPE(name) kWz##name, #name, FILE_##name##_CRA

constexpr WZ_ARMS in_both_hands(int16_t gun) {
    return WZ_ARMS({gun}, WZ_ARMS::kBothHands);
}
constexpr WZ_ARMS in_turn(int16_t first, int16_t then) {
    return WZ_ARMS({first, then}, WZ_ARMS::kInTurn);
}

// ---- the rest ----

constexpr float kHeavy = 1.f / 3, kMedium = kWzMediumArmour, kLight = 0.53f; // armour
constexpr float kDown = kQuarterCircle; // turns a flame towards the ground

constexpr _MK_EFF_DECORATEWZ walks(float depth, float dust, const VECTOR &print) {
    const VECTOR ofs{0, depth, 0, 1};
    return {{ofs, {dust, dust, dust}, PTCL_FOOT_DUST}, {ofs, {1.5, 1.5, 1.5}, PTCL_FOOT_SAND}, print};
}
constexpr _MK_EFF_DECORATEWZ glides(float width) {
    const _MK_EFF_DECORATEWZ_FOOT cloud{{0, 0, 0, 1}, {width, 1.5, width}, PTCL_HOVER_DUST};
    return {cloud, cloud, {1, 1, 1}};
}

// ---- close combat ----

constexpr int kToEnd = -1; // of the action, as the end of a blow's window

// Damage and stagger, and the frames in which it strikes.
struct BLOW {
    WZ_BLOW action;
    int pow, pow_accm, hitstart, hitend;
};
constexpr MELEE_BLOWS blows(std::initializer_list<BLOW> some) {
    MELEE_BLOWS all{};
    for (int action = 0; action < kWzBlows; action++)
        all.pow[action] = all.pow_accm[action] = all.hitstart[action] = all.hitend[action] = -1;
    for (const BLOW &blow : some) {
        all.pow[blow.action] = blow.pow;
        all.pow_accm[blow.action] = blow.pow_accm;
        all.hitstart[blow.action] = blow.hitstart;
        all.hitend[blow.action] = blow.hitend;
    }
    return all;
}

// ---- blades, along -z of the hand ----

constexpr _MK_EFF_MELEE_PRIM blade(MK_KIND effect, int kind, const MELEE_BLOWS &blows, int hand,
                                   const VECTOR &hilt, float reach, const MELEE_TRAIL &trail,
                                   const MELEE_BLADE &look) {
    return {effect,     kind,  {},    &blows, hand, hilt, -1, {hilt.x, hilt.y, hilt.z - reach},
            kLimbRight, false, false, trail,  look};
}

constexpr _MK_PLGT_STAT light(const VECTOR &pos, const VECTOR &col = {2, 1.6, 1.6}) {
    return {pos, col, 50, 1};
}

// KEPT: only the lower 60 % of a saber strikes.
constexpr float kSaberLength = 144, kSaberReach = 86.4, kHeatReach = 144;
constexpr MELEE_BLADE kSaber{MODEL_SABER, light({0, 0, -100})};

constexpr _MK_EFF_MELEE_PRIM saber(int kind, const MELEE_BLOWS &blows, int hand, const VECTOR &hilt,
                                   const MELEE_BLADE &look = kSaber,
                                   const VECTOR &trail = {100, 0, 100, 120}) {
    return blade(EFF_BEAM_SABER, kind, blows, hand, hilt, kSaberReach, {48, {0, 0, -kSaberLength}, {}, trail},
                 look);
}

constexpr VECTOR kOrange{128, 77, 26, 128}, kRed{154, 51, 26, 128};

constexpr _MK_EFF_MELEE_PRIM axe(int kind, const MELEE_BLOWS &blows, int hand, const VECTOR &trail) {
    return blade(EFF_HEAT_WEAPON, kind, blows, hand, {}, kHeatReach, {48, {0, 24, -68}, {0, 10, -12}, trail},
                 {MODEL_HEAT_AXE, light({0, 20, -60})});
}
constexpr _MK_EFF_MELEE_PRIM sword(int kind, const MELEE_BLOWS &blows, int hand, int glow, const VECTOR &tip,
                                   const VECTOR &foot) {
    return blade(EFF_HEAT_WEAPON, kind, blows, hand, {}, kHeatReach, {48, tip, foot, kRed},
                 {glow, light({0, 0, -100})});
}

// ---- limbs and bodies ----

constexpr MELEE_TRAIL kFist{}; // without a trail, its hit is a punch
constexpr MELEE_TRAIL kClaw{48, {}, {0, -36, 0}, {128, 102, 64, 128}};
constexpr MELEE_TRAIL kTalons{18, {}, {0, -36, 0}, {128, 102, 64, 51}, 4};

struct SIDE {
    uint8_t walk, run;
};
constexpr SIDE kLeading{kGoingAnywhere, kGoingAnywhere & ~kGoingRight}, kTrailing{0, kGoingRight}, kNever{};

constexpr _MK_EFF_MELEE_PRIM limb(int kind, const MELEE_BLOWS &blows, WZ_LIMB limb, int joint, int root,
                                  const VECTOR &hitofs, const VECTOR &place, const MELEE_TRAIL &trail,
                                  SIDE side) {
    return {EFF_ARM_ATTACK, kind,        {},    &blows, joint, place,     root,    hitofs,
            limb,           !trail.ndiv, false, trail,  {},    side.walk, side.run};
}

constexpr _MK_EFF_MELEE_PRIM tackle(int kind, const MELEE_BLOWS &blows, int top, int root,
                                    const VECTOR &hitofs) {
    return {EFF_TACKLE, kind, {}, &blows, top, {}, root, hitofs, kLimbBody, true};
}
