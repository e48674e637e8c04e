// The weapons that fire bullets: their records, their looks, and which of its tubes a shot leaves from.
#include "prg/gm/weapon/gmkbul.h"
#include <algorithm>

namespace {

constexpr float kPi = kMkPi;

// ---- looks ----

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

// There are four models of beam and dome: two of cold light, two of warm.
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
constexpr _MK_BUL_LOOK
    kDrumGun  {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight, true, {0, 30, {1, 1, 1, 1}, {-2, 27.2, -8.6}}}},
    kXo1Gun   {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight, true, {0, 30, {1, 1, 1, 1}, {0.8, 26.3, -13.9}}}},
    kChestGun {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight}},
    kFieldGun {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kBrightGunLight}},
    kZuvGun   {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, {{0, 0, 0, 1}, {1.5, 1.5, 1.5}, 200, 1}}},
    kQu1Gun   {.pxh_no = MODEL_ROUND, .bDullHit = true, .gun = {MODEL_VALCAN_FLASH, kGunLight}},
    kVeqGun   {.pxh_no = MODEL_TRACER, .bDullHit = true, .gun = {MODEL_VALCAN_FLASH, kBrightGunLight}},
    kYazGun   {.pxh_no = MODEL_SHELL, .scl = {0.6, 0.6, 3, 1}, .bDullHit = true,
               .gun = {MODEL_GUN_FLASH, kGunLight, true, {16, 30, {0.6, 0.6, 0.6, 1}, {-1, 11.3, -8.6}, {1.1, 1.1, 1.6}}}},

    kValcan      = valcan_look(-250, 100, 70),
    kLowValcan   = valcan_look(-150, 100, 60),
    kFieldValcan = valcan_look(0, 0, 70),

    kTavBazooka = shell_look(1,   0.5, bazooka_flash(0.5, 0.8, {0, -95, -5})),
    kYw2Bazooka = shell_look(1,   0.5, bazooka_flash(0.5, 0.8, {0, -90, -20})),
    kYubBazooka = shell_look(1.5, 0.5, bazooka_flash(0.6, 0.8, {10, -50, 0})),
    kKuxBazooka = shell_look(1,   0.3, {MODEL_CANNON_FLASH, {{1, 1, 1}, {1, 1, 2}}, false, 0.6}),
    kJowShell   = shell_look(1,   0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}, {2, 2, 2}}, false, 0.5}),
    kBuqShell   = shell_look(1,   0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}}, true, 0.5}),
    kFieldShell = shell_look(1,   0.5, bazooka_flash(0.4)),
    kVokShell   = shell_look(1,   0.5, bazooka_flash(0)),
    kYw2Cannon  = cannon_look(0.5),
    kLongCannon = cannon_look(0.6),
    kBomb       {.pxh_no = MODEL_SMALL_SHELL, .expscl = 0.15, .launcher = {.scl_top = 0.4}},
    kMortar     {.pxh_no = MODEL_SMALL_SHELL, .scl = {0.2, 0.2, 0.2, 1}, .expscl = 0.15, .launcher = {.scl_top = 0.4}},

    kMissile    {.pxh_no = MODEL_MISSILE, .smkscl = 1, .expscl = 0.15},
    kRocket     {.pxh_no = MODEL_MISSILE, .expscl = 0.15},
    kJipMissile {.pxh_no = MODEL_MISSILE, .smkscl = 1, .expscl = 0.15, .launcher = {.scl_top = 0.4, .ptcl_top = PTCL_LAUNCH_SMOKE}},

    kRifle          = beam_look(kThinCold, 64),
    kSmallRifle     = beam_look(kThinCold, 32),
    kColdMegaBeam   = beam_look(kWideCold, 48),
    kWarmBeam       = beam_look(kThinWarm, 48),
    kWufBeam        = beam_look(kThinWarm, 48, 128),
    kFikChargedBeam = beam_look(kThinWarm, 32),
    kWarmMegaBeam   = beam_look(kWideWarm, 48),
    kFieldBeam      {.pxh_no = kRifle.pxh_no, .plgt_stat = kRifle.plgt_stat, .beam = kColdMegaBeam.beam};
// clang-format on

// ---- records ----

constexpr COORDPARAM at(const VECTOR &pos, const VECTOR &rotate = {}, const VECTOR &scale = {1, 1, 1}) {
    return mkPlace(pos, scale, rotate);
}

constexpr _MK_BUL_DATA gun(int kind, int pow, int accm, float spd, float spread, const _MK_BUL_LOOK &look,
                           const COORDPARAM &muzzle) {
    return {kind, BUL_MACHINE_GUN, &look, muzzle, pow, accm, spd, spread};
}

constexpr _MK_BUL_DATA valcan(int kind, int pow, int accm, float spd, float range, float spread,
                              const _MK_BUL_LOOK &look, const COORDPARAM &muzzle) {
    return {kind, BUL_VALCAN, &look, muzzle, pow, accm, spd, spread, range};
}

constexpr _MK_BUL_DATA shell(int kind, int pow, int accm, float spd, float near, float hit, float size,
                             int timer, int arming, const _MK_BUL_LOOK &look, const COORDPARAM &muzzle,
                             float grav = 0, float grav_accl = 0, uint32_t attr = 0) {
    _MK_BUL_DATA data{kind, BUL_BAZOOKA, &look, muzzle, pow, accm, spd};
    data.attr = attr;
    data.grav = grav, data.grav_accl = grav_accl;
    data.inflen = near, data.inflen_hit = hit, data.sclhit = size;
    data.timer = timer, data.noinf = arming;
    return data;
}

constexpr _MK_BUL_DATA missile(int kind, int pow, int accm, float spd, float min, float max, float accel,
                               float pitch, float yaw, int off, int on, float near, float hit, int timer,
                               int arming, const _MK_BUL_LOOK &look, const COORDPARAM &muzzle) {
    _MK_BUL_DATA data = shell(kind, pow, accm, spd, near, hit, 0, timer, arming, look, muzzle);
    data.type = BUL_MISSILE;
    data.minspd = min, data.maxspd = max, data.accel = accel;
    data.hmgX = pitch, data.hmgY = yaw;
    data.offhmg = off, data.onhmg = on;
    return data;
}

constexpr _MK_BUL_DATA beam(int kind, int pow, int accm, float spd, float length, const _MK_BUL_LOOK &look,
                            const COORDPARAM &muzzle) {
    _MK_BUL_DATA data{kind, BUL_BEAMRIFLE, &look, muzzle, pow, accm, spd};
    data.length = length;
    data.bMega = look.pxh_no == MODEL_BEAM + kWideCold || look.pxh_no == MODEL_BEAM + kWideWarm;
    return data;
}

// clang-format off
constexpr _MK_BUL_DATA kWeapons[] = {
    //  id                  pow  accm  spd  spread  look       muzzle
    gun(WP_YW2_GUN,         20,  50,   200, 0.015,  kDrumGun,  at({1.9, 72, -8.9})),
    gun(WP_QU1_GUN,         45,  75,   190, 0.02,   kQu1Gun,   at({0, 5.4, 0.5}, {kPi, 0, 0})),
    gun(WP_VEQ_GUN,         20,  80,   190, 0.02,   kVeqGun,   at({-3.7, 16, -8}, {kPi, 0, 0})),
    gun(WP_XO1_GUN,         42,  50,   200, 0.015,  kXo1Gun,   at({3, 78.6, -12.1})),
    gun(WP_XO1_CHEST_GUN,   10,  50,   200, 0.02,   kChestGun, at({13.2, -29.4, -18.5}, {-kPi / 2, 0, 0})),
    gun(WP_YUB_GUN,         20,  50,   200, 0.015,  kDrumGun,  at({-0.1, 73.1, -8.9})),
    gun(WP_YUB_GUN_CHARGED, 50,  100,  200, 0.015,  kDrumGun,  at({-0.1, 73.1, -8.9})),
    gun(WP_YW1_GUN,         20,  50,   200, 0.015,  kDrumGun,  at({1.9, 72, -8.9})),
    gun(WP_YAZ_GUN,         32,  60,   200, 0.02,   kYazGun,   at({3, 70.7, -9.8})),
    gun(WP_FOD_GUN,         15,  7,    300, 0.03,   kFieldGun, kMkIdentity),
    gun(WP_ZUV_GUN,         10,  7,    300, 0.03,   kZuvGun,   kMkIdentity),
    gun(WP_UNIT_GUN,        8,   8,    200, 0.025,  kFieldGun, kMkIdentity),

    //     id                   pow  accm  spd  range  spread  look          muzzle
    valcan(WP_TAV_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({5.22, -13.75, -6.59})),
    valcan(WP_ZN_VALCAN,        5,   5,    170, 2500,  0.03,   kValcan,      at({4.8, -11.8, -6.3})),
    valcan(WP_JOW_VALCAN,       5,   5,    170, 2500,  0.03,   kLowValcan,   at({4.8, -11.38, -3.5})),
    valcan(WP_HUW_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({4.3, -7, -5.3})),
    valcan(WP_HUW_CHEST_VALCAN, 10,  50,   170, 2500,  0.03,   kValcan,      at({14, -22, -22.1})),
    valcan(WP_QU1_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({4.3, -7, -5.3})),
    valcan(WP_XO1_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({7.2, -7, -5.5})),
    valcan(WP_QOV_VALCAN,       5,   5,    170, 2500,  0.03,   kLowValcan,   at({8.5, -31.6, -18.9})),
    valcan(WP_JE2_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({-10.3, -3.4, -4.7})),
    valcan(WP_PUX_VALCAN,       5,   5,    170, 2500,  0.03,   kLowValcan,   at({6.8, -11.3, -6})),
    valcan(WP_YAZ_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({6.2, -8.5, -2.7})),
    valcan(WP_HUV_VALCAN,       2,   1,    180, 5000,  0.03,   kFieldValcan, kMkIdentity),
    valcan(WP_UNIT_VALCAN,      2,   1,    100, 2000,  0.06,   kFieldValcan, kMkIdentity),

    //    id                      pow  accm  spd  near  hit  size  timer  arm  look         muzzle, fall, attr
    shell(WP_TAV_BAZOOKA,         150, 550,  100, 250,  250, 10,   100,   4,   kTavBazooka, at({2.2, 72.5, -9.3})),
    shell(WP_TAV_BAZOOKA_CHARGED, 690, 850,  100, 250,  250, 10,   100,   4,   kTavBazooka, at({2.2, 72.5, -9.3})),
    shell(WP_YW2_BAZOOKA,         150, 380,  100, 135,  135, 12,   100,   4,   kYw2Bazooka, at({2.2, 100.2, -11.1})),
    shell(WP_YW2_CANNON,          170, 1500, 340, 0,    0,   12,   100,   4,   kYw2Cannon,  at({2.4, 163.3, -10.5})),
    shell(WP_JOW_SHELL,           175, 200,  200, 140,  140, 10,   100,   3,   kJowShell,   at({0, 0, 0}, {-kPi / 2, 0, 0})),
    shell(WP_HUW_CANNON,          180, 1500, 345, 0,    0,   12,   100,   3,   kLongCannon, at({3.1, 156.9, -11.7})),
    shell(WP_KUX_BAZOOKA,         160, 600,  110, 150,  150, 12,   100,   4,   kKuxBazooka, at({-0.8, 106.3, -20})),
    shell(WP_KUX_BAZOOKA_CHARGED, 725, 1400, 110, 150,  150, 12,   100,   4,   kKuxBazooka, at({-0.8, 106.3, -20})),
    shell(WP_BUQ_SHELL,           190, 200,  220, 120,  120, 10,   100,   3,   kBuqShell,   at({0, -1.4, -92.1}, {-kPi / 2, 0, 0})),
    shell(WP_YUB_BAZOOKA,         150, 380,  100, 135,  135, 12,   100,   4,   kYubBazooka, at({1.8, 101.5, -10.7})),
    shell(WP_YUB_BAZOOKA_CHARGED, 660, 600,  100, 135,  135, 12,   100,   4,   kYubBazooka, at({1.8, 101.5, -10.7})),
    shell(WP_PUX_CANNON,          170, 1500, 340, 0,    0,   12,   100,   4,   kLongCannon, at({1.6, 163.8, -9.3})),
    shell(WP_PUX_CANNON_CHARGED,  765, 3000, 340, 0,    0,   12,   100,   4,   kLongCannon, at({1.6, 163.8, -9.3})),
    shell(WP_FOD_SHELL,           60,  30,   200, 10,   10,  10,   120,   60,  kFieldShell, kMkIdentity),
    shell(WP_RUX_BOMB,            60,  30,   0,   0,    300, 80,   90,    60,  kBomb,       kMkIdentity, 0, 1),
    shell(WP_YOZ_MORTAR,          60,  30,   23,  200,  0,   8,    3000,  60,  kMortar,     kMkIdentity, -10, 1, kBulNoMap | kBulNoGround),
    shell(WP_VOK_SHELL,           220, 130,  180, 12,   12,  12,   1200,  60,  kVokShell,   kMkIdentity),
    shell(WP_UNIT_SHELL,          20,  10,   180, 12,   12,  12,   120,   60,  kFieldShell, kMkIdentity),

    //      id                    pow  accm  spd  min  max  accel  pitch  yaw    off  on   near  hit  timer  arm  look         muzzle
    missile(WP_YW2_MISSILE,       230, 200,  80,  60,  80,  -1,    0.05,  0.05,  0,   5,   130,  130, 100,   4,   kMissile,    at({21.1, 24.5, -8.3}, {-kPi / 2, 0, 0})),
    missile(WP_DWI_MISSILE,       38,  50,   40,  40,  85,  1,     0.017, 0.017, 15,  30,  130,  130, 100,   5,   kMissile,    at({27, -33.1, -16.3}, {kPi / 2, 0, kPi})),
    missile(WP_WUF_MISSILE,       22,  20,   80,  40,  80,  -5,    0.06,  0.12,  0,   15,  100,  100, 100,   30,  kMissile,    at({1.6, -53.4, -11}, {1.9, 0, kPi})),
    missile(WP_FIK_MISSILE,       45,  80,   60,  60,  90,  2,     0.04,  0.04,  0,   45,  140,  140, 100,   90,  kMissile,    at({19.9, 0, -17.6}, {-kPi / 2, 0, 0})),
    missile(WP_BUQ_MISSILE,       20,  20,   70,  0,   150, 5,     0.001, 0.001, 10,  100, 110,  110, 100,   3,   kRocket,     at({0, 56.2, 0})),
    missile(WP_XO1_MISSILE,       120, 260,  80,  80,  150, 5,     0.06,  0.06,  10,  0,   160,  160, 100,   10,  kMissile,    at({14.5, -16.2, -19.1}, {-kPi / 2, 0, 0})),
    missile(WP_QOV_MISSILE,       38,  50,   40,  40,  85,  1,     0.017, 0.017, 15,  30,  130,  130, 100,   5,   kMissile,    at({6.8, 45.4, -4})),
    missile(WP_JIP_MISSILE,       22,  20,   80,  40,  80,  -5,    0.06,  0.12,  0,   15,  100,  100, 100,   30,  kJipMissile, at({1.6, -53.4, -11}, {1.9, 0, kPi})),
    missile(WP_YW1_MISSILE,       230, 200,  80,  40,  80,  -1,    0.05,  0.05,  0,   1,   130,  130, 100,   4,   kMissile,    at({1.6, 75.6, -10.9})),
    missile(WP_UNIT_WIRE_MISSILE, 1,   1,    0,   0,   30,  0.5,   0.06,  0.06,  30,  60,  10,   50,  90,    60,  kMissile,    kMkIdentity),
    missile(WP_UNIT_MISSILE,      1,   1,    0,   0,   30,  0.5,   0.06,  0.06,  30,  60,  10,   50,  90,    60,  kMissile,    kMkIdentity),

    //   id                       pow   accm  spd  length  look             muzzle
    beam(WP_TAV_RIFLE,            260,  400,  250, 1500,   kRifle,          at({1.6, 75.4, -10.2})),
    beam(WP_TAV_RIFLE_CHARGED,    1200, 1200, 240, 1500,   kRifle,          at({1.6, 75.4, -10.2})),
    beam(WP_ZN_PISTOL,            130,  250,  210, 450,    kSmallRifle,     at({2.5, 33.5, -10.2}, {}, {0.6, 0.6, 1})),
    beam(WP_ZN_PISTOL_CHARGED,    1005, 1000, 230, 850,    kSmallRifle,     at({0, 34, -9.2}, {}, {0.6, 0.6, 1})),
    beam(WP_JOW_RIFLE,            260,  400,  240, 1300,   kSmallRifle,     at({1.6, 96, -9.2})),
    beam(WP_QU1_RIFLE,            260,  400,  250, 1550,   kRifle,          at({2.8, 63.1, -14})),
    beam(WP_DWI_BEAM,             160,  200,  240, 1400,   kWarmBeam,       at({-1.5, 52.7, -1.9})),
    beam(WP_DWI_BEAM_CHARGED,     365,  350,  240, 1400,   kWarmBeam,       at({-1.5, 52.7, -1.9})),
    beam(WP_WUF_BEAM,             120,  200,  230, 600,    kWufBeam,        at({-1.5, 34, -3.3})),
    beam(WP_WUF_BEAM_CHARGED,     250,  500,  230, 1100,   kWufBeam,        at({-1.5, 34, -3.3})),
    beam(WP_FIK_BEAM,             130,  240,  240, 1750,   kWarmBeam,       at({-8.3, 1.3, -32}, {-kPi / 2, 0, 0})),
    beam(WP_FIK_BEAM_CHARGED,     380,  480,  240, 1750,   kFikChargedBeam, at({-8.3, 1.3, -32}, {-kPi / 2, 0, 0})),
    beam(WP_QOV_BEAM,             230,  200,  220, 1300,   kWarmBeam,       at({0.8, 49.8, 1.2})),
    beam(WP_HEB_BEAM,             100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_HEB_TOP_BEAM,         280,  240,  250, 1450,   kWarmBeam,       at({2.5, -130.3, 1.4}, {-kPi, 0, 0}, {1, 1, 0.2})),
    beam(WP_HEB_SALVO,            100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_HEB_SALVO_TOP,        280,  240,  250, 1450,   kWarmBeam,       at({2.5, -130.3, 1.4}, {-kPi, 0, 0}, {1, 1, 0.2})),
    beam(WP_HEB_SALVO_UPPER,      100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_HEB_SALVO_LOWER,      100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_HEB_SALVO_REAR_UPPER, 100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_HEB_SALVO_REAR_LOWER, 100,  280,  250, 1750,   kWarmBeam,       at({0, -20.9, -56.5}, {-kPi / 2, 0, 0})),
    beam(WP_JE2_RIFLE,            210,  280,  260, 1400,   kRifle,          at({1.7, 148.4, 0})),
    beam(WP_JE2_RIFLE_CHARGED,    1550, 1500, 260, 1750,   kRifle,          at({1.7, 148.4, 0})),
    beam(WP_JIP_BEAM,             120,  200,  230, 600,    kWarmBeam,       at({-1.5, 34, -3.3})),
    beam(WP_JIP_BEAM_CHARGED,     250,  500,  230, 1100,   kWarmBeam,       at({-1.5, 34, -3.3})),
    beam(WP_FOD_MEGA_BEAM,        200,  100,  500, 6000,   kColdMegaBeam,   kMkIdentity),
    beam(WP_RUX_MEGA_BEAM,        200,  100,  500, 1500,   kWarmMegaBeam,   kMkIdentity),
    beam(WP_UNIT_WARM_MEGA_BEAM,  200,  100,  500, 1500,   kWarmMegaBeam,   kMkIdentity),
    beam(WP_UNIT_COLD_MEGA_BEAM,  200,  100,  500, 1500,   kColdMegaBeam,   kMkIdentity),
    beam(WP_UNIT_BEAM,            200,  100,  500, 1500,   kFieldBeam,      at({0, 0, 0}, {}, {0.5, 0.5, 0.5})),
};
// clang-format on
static_assert(std::size(kWeapons) == 84);

const _MK_BUL_DATA *find_weapon(int kind) {
    const auto row = std::ranges::find(kWeapons, kind, &_MK_BUL_DATA::kind);
    return row == std::end(kWeapons) ? nullptr : row;
}

// ---- tubes and barrels, in the weapon's joint ----

// clang-format off
constexpr VECTOR kYw2Tubes[] = {{21.1, 24.5, -8.3}, {22.1, 31.4, -8.9}, {23.8, 38.6, -9.5}};
constexpr VECTOR kDwiTubes[] = {{27, -33.1, -16.3}, {23.3, -33, -24.2}};
constexpr VECTOR kWufTubes[] = {{0, -46.9, -17.6}, {-10.5, -49.6, -11.4}, {-10.5, -52.1, 2.7},
                                {0, -53.2, 11.2},  {11.2, -52, 4.6},      {11.2, -49.1, -9.7}};
constexpr VECTOR kBuqTubes[] = {{0, 56.2, -5.3}, {6.6, 56.2, 0}, {0, 56.2, 5.3}, {-6.3, 56.2, 0}};
constexpr VECTOR kQovTubes[] = {{6.8, 45.4, -4}, {0, 45.4, -7.8}, {-6.8, 45.4, -4},
                                {-6.8, 45.4, 4}, {0, 45.4, 7.8},  {6.8, 45.4, 4}};
constexpr VECTOR kQovBarrels[] = {{8.5, -31.6, -18.9}, {8.5, -31.6, -18.9}, {8.5, -24.1, -21.9}, {8.5, -24.1, -21.9}};
constexpr VECTOR kPuxBarrels[] = {{6.8, -11.3, -6}, {6.8, -8, -4.5}};
constexpr VECTOR kHebFront[] = {{0, -20.9, -56.5}, {0, 19, -56.5}}, kHebRear[] = {{0, -20.9, 56.5}, {0, 19, 56.5}};
// clang-format on

// Tubes and barrels take turns by the rounds that are left in the shooter's slot.
VECTOR in_turn(std::span<const VECTOR> places, const _MK_BUL_SHOT &shot, _WEAPON _CTRL_WZ::*slot) {
    const VECTOR &place = places[shot.user.wz ? uint64_t((shot.user.wz->*slot).bullet) % places.size() : 0];
    return {place.x, place.y, place.z, 1};
}

// Puts a place on the side to which the shooter has mirrored its record.
// KEPT: nobody's shot leaves from the other side.
VECTOR on_its_side(VECTOR place, const _MK_BUL_SHOT &shot) {
    if (shot.buldat.prm.trans.x < 0 || !shot.user)
        place.x = -place.x;
    return place;
}

void GmkUserMakeBullet_Missile_Offset(_MK_BUL_SHOT &shot) {
    const auto launch = [&](const VECTOR &tube, const VECTOR &way) {
        shot.mzlpos = tube;
        shot.buldat.shtdir = {tube.x + way.x, tube.y + way.y, tube.z + way.z, 1};
    };
    switch (shot.buldat.kind) {
    case WP_YW2_MISSILE:
        return launch(in_turn(kYw2Tubes, shot, &_CTRL_WZ::special), {0, 0, -100});
    case WP_DWI_MISSILE:
        return launch(on_its_side(in_turn(kDwiTubes, shot, &_CTRL_WZ::fix), shot), {0, -100, -100});
    case WP_WUF_MISSILE:
    case WP_JIP_MISSILE:
        return launch(in_turn(kWufTubes, shot, &_CTRL_WZ::fix), {0, -40, 0});
    case WP_QOV_MISSILE:
        return launch(in_turn(kQovTubes, shot, &_CTRL_WZ::special), {0, 100, 0});
    case WP_FIK_MISSILE:
    case WP_XO1_MISSILE:
        return launch(shot.buldat.prm.trans, {0, 0, -100});
    case WP_BUQ_MISSILE:
        if (GmStageFlg & STG_IN_PLAY)
            shot.mzlcrd = shot.mzlcrd->super;
        return launch(in_turn(kBuqTubes, shot, &_CTRL_WZ::far), {0, 100, 0});
    }
}

// Only the flash goes from barrel to barrel.
void GmkUserMakeBullet_Valcan_Offset(_MK_BUL_SHOT &shot) {
    VECTOR &flash = shot.buldat.prm.trans;
    if (shot.buldat.kind == WP_QOV_VALCAN)
        flash = on_its_side(in_turn(kQovBarrels, shot, &_CTRL_WZ::fix), shot);
    else if (shot.buldat.kind == WP_PUX_VALCAN)
        flash = on_its_side(in_turn(kPuxBarrels, shot, &_CTRL_WZ::fix), shot);
}

// In HEB's salvo the rear beams start at the front and go through the joint, and the top beam goes anywhere
// above the horizon.
void GmkUserMakeBullet_BeamRifle_HEB(_MK_BUL_SHOT &shot) {
    const int kind = shot.buldat.kind;
    if (kind == WP_HEB_SALVO_REAR_UPPER || kind == WP_HEB_SALVO_REAR_LOWER) {
        shot.target = mkPointIn(shot.mzlcrd, {});
    } else if (kind == WP_HEB_SALVO_TOP) {
        const VECTOR way{float((rand() & 511) - 255), float(-(rand() & 127)), float((rand() & 511) - 255)};
        shot.target = mkPointIn(shot.mzlcrd, {}) + mkDirection({}, way) * 1000;
    }
}

void GmkUserMakeBullet_BeamRifle_Offset(_MK_BUL_SHOT &shot) {
    COORDPARAM &flash = shot.buldat.prm;
    switch (const int kind = shot.buldat.kind) {
    case WP_HEB_BEAM:
        shot.mzlpos = flash.trans = in_turn(kHebFront, shot, &_CTRL_WZ::far);
        break;
    case WP_HEB_SALVO_UPPER:
    case WP_HEB_SALVO_LOWER:
        sceVu0CopyVectorXYZ(flash.trans, kHebFront[kind - WP_HEB_SALVO_UPPER]);
        break;
    case WP_HEB_SALVO_REAR_UPPER:
    case WP_HEB_SALVO_REAR_LOWER:
        sceVu0CopyVectorXYZ(flash.trans, kHebRear[kind - WP_HEB_SALVO_REAR_UPPER]);
        flash.rotate.x = mkWrapAngle(flash.rotate.x + kPi);
        break;
    }
}

void choose_muzzle(_MK_BUL_SHOT &shot) {
    if (shot.buldat.type == BUL_MISSILE) {
        GmkUserMakeBullet_Missile_Offset(shot);
    } else if (shot.buldat.type == BUL_VALCAN) {
        GmkUserMakeBullet_Valcan_Offset(shot);
    } else if (shot.buldat.type == BUL_BEAMRIFLE) {
        GmkUserMakeBullet_BeamRifle_HEB(shot);
        GmkUserMakeBullet_BeamRifle_Offset(shot);
    }
}

} // namespace

int GmkSetBulletBaseData(_MK_BUL_DATA *bul_data, int kind) {
    const _MK_BUL_DATA *row = find_weapon(kind);
    if (!row)
        return -1;
    *bul_data = *row;
    return 0;
}

_MK_BUL_OBJ *GmkUserMakeBullet(COORDINATE *super, const COORDPARAM *prm, const VECTOR &world_target_pos,
                               const _MK_BUL_DATA &bul_data, void *user) {
    if (!bul_data.look)
        return nullptr;
    _MK_BUL_SHOT shot{bul_data, {}, super, prm->trans, world_target_pos};
    if (bul_data.kind < WP_FIELD_UNITS)
        shot.user.wz = static_cast<_CTRL_WZ *>(user);
    else
        shot.user.unit = static_cast<_ISH_THINKOBJ *>(user);
    if (super)
        choose_muzzle(shot);
    return GmkMakeBullet(shot);
}
