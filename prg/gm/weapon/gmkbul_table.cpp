// The weapons that fire bullets: their records, their looks, and which of its tubes a shot leaves from.
#include "prg/gm/machines/records.h"
#include "prg/gm/weapon/gmkbul.h"
#include <algorithm>

namespace {

// ---- looks ----

// clang-format off
constexpr _MK_BUL_LOOK
    kXo1Gun   {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight, true, {0, 30, {1, 1, 1, 1}, {0.8, 26.3, -13.9}}}},
    kChestGun {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kGunLight}},
    kFieldGun {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kBrightGunLight}},
    kZuvGun   {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, {{0, 0, 0, 1}, {1.5, 1.5, 1.5}, 200, 1}}},
    kQu1Gun   {.pxh_no = MODEL_ROUND, .bDullHit = true, .gun = {MODEL_VALCAN_FLASH, kGunLight}},
    kVeqGun   {.pxh_no = MODEL_TRACER, .bDullHit = true, .gun = {MODEL_VALCAN_FLASH, kBrightGunLight}},

    kFieldValcan = valcan_look(0, 0, 70),

    kTavBazooka = shell_look(1,   0.5, bazooka_flash(0.5, 0.8, {0, -95, -5})),
    kYubBazooka = shell_look(1.5, 0.5, bazooka_flash(0.6, 0.8, {10, -50, 0})),
    kKuxBazooka = shell_look(1,   0.3, {MODEL_CANNON_FLASH, {{1, 1, 1}, {1, 1, 2}}, false, 0.6}),
    kJowShell   = shell_look(1,   0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}, {2, 2, 2}}, false, 0.5}),
    kBuqShell   = shell_look(1,   0.5, {MODEL_CANNON_FLASH, {{1, 1, 1}, {2, 2, 2}}, true, 0.5}),
    kFieldShell = shell_look(1,   0.5, bazooka_flash(0.4)),
    kVokShell   = shell_look(1,   0.5, bazooka_flash(0)),
    kLongCannon = cannon_look(0.6),
    kBomb       {.pxh_no = MODEL_SMALL_SHELL, .expscl = 0.15, .launcher = {.scl_top = 0.4}},
    kMortar     {.pxh_no = MODEL_SMALL_SHELL, .scl = {0.2, 0.2, 0.2, 1}, .expscl = 0.15, .launcher = {.scl_top = 0.4}},

    kRocket     {.pxh_no = MODEL_MISSILE, .expscl = 0.15},
    kJipMissile {.pxh_no = MODEL_MISSILE, .smkscl = 1, .expscl = 0.15, .launcher = {.scl_top = 0.4, .ptcl_top = PTCL_LAUNCH_SMOKE}},

    kRifle          = beam_look(kThinCold, 64),
    kSmallRifle     = beam_look(kThinCold, 32),
    kColdMegaBeam   = beam_look(kWideCold, 48),
    kWufBeam        = beam_look(kThinWarm, 48, 128),
    kFikChargedBeam = beam_look(kThinWarm, 32),
    kWarmMegaBeam   = beam_look(kWideWarm, 48),
    kFieldBeam      {.pxh_no = kRifle.pxh_no, .plgt_stat = kRifle.plgt_stat, .beam = kColdMegaBeam.beam};
// clang-format on

// ---- rows ----

constexpr WEAPON gun(int id, int pow, int accm, float spd, float spread, const _MK_BUL_LOOK &look,
                     const COORDPARAM &muzzle) {
    return {id, kMachineGun, {}, {0, BUL_MACHINE_GUN, &look, muzzle, pow, accm, spd, spread}};
}

constexpr WEAPON valcan(int id, int pow, int accm, float spd, float range, float spread,
                        const _MK_BUL_LOOK &look, const COORDPARAM &muzzle, const TUBES &barrels = {}) {
    return {id, kVulcanGun, {}, {0, BUL_VALCAN, &look, muzzle, pow, accm, spd, spread, range}, barrels};
}

constexpr WEAPON shell(const TRIGGER &trigger, int id, int pow, int accm, float spd, float near, float hit,
                       float size, int timer, int arming, const _MK_BUL_LOOK &look, const COORDPARAM &muzzle,
                       float grav = 0, float grav_accl = 0, uint32_t attr = 0) {
    _MK_BUL_DATA data{0, BUL_BAZOOKA, &look, muzzle, pow, accm, spd};
    data.attr = attr;
    data.grav = grav, data.grav_accl = grav_accl;
    data.inflen = near, data.inflen_hit = hit, data.sclhit = size;
    data.timer = timer, data.noinf = arming;
    return {id, trigger, {}, data};
}

constexpr WEAPON missile(int id, int pow, int accm, float spd, float min, float max, float accel, float pitch,
                         float yaw, int off, int on, float near, float hit, int timer, int arming,
                         const _MK_BUL_LOOK &look, const COORDPARAM &muzzle, int burst = 1,
                         const TUBES &tubes = {}) {
    WEAPON weapon =
        shell(kLauncher.with_burst(burst), id, pow, accm, spd, near, hit, 0, timer, arming, look, muzzle);
    weapon.tubes = tubes;
    _MK_BUL_DATA &data = weapon.shot;
    data.type = BUL_MISSILE;
    data.minspd = min, data.maxspd = max, data.accel = accel;
    data.hmgX = pitch, data.hmgY = yaw;
    data.offhmg = off, data.onhmg = on;
    return weapon;
}

constexpr WEAPON beam(int id, int pow, int accm, float spd, float length, const _MK_BUL_LOOK &look,
                      const COORDPARAM &muzzle) {
    _MK_BUL_DATA data{0, BUL_BEAMRIFLE, &look, muzzle, pow, accm, spd};
    data.length = length;
    data.bMega = look.pxh_no == MODEL_BEAM + kWideCold || look.pxh_no == MODEL_BEAM + kWideWarm;
    return {id, kBeamGun, {}, data};
}

constexpr WEAPON thrown(int id, const TRIGGER &trigger, THROWN what, int object = -1) {
    return {.id = id, .trigger = trigger, .thrown = what, .object = object};
}

// clang-format off
constexpr TUBES
    kDwiTubes {{{27, -33.1, -16.3}, {23.3, -33, -24.2}}, 2, {0, -100, -100}, false, true},
    kWufTubes {{{0, -46.9, -17.6}, {-10.5, -49.6, -11.4}, {-10.5, -52.1, 2.7}, {0, -53.2, 11.2}, {11.2, -52, 4.6}, {11.2, -49.1, -9.7}}, 6, {0, -40, 0}},
    kBuqTubes {{{0, 56.2, -5.3}, {6.6, 56.2, 0}, {0, 56.2, 5.3}, {-6.3, 56.2, 0}}, 4, {0, 100, 0}, false, false, true},
    kQovTubes {{{6.8, 45.4, -4}, {0, 45.4, -7.8}, {-6.8, 45.4, -4}, {-6.8, 45.4, 4}, {0, 45.4, 7.8}, {6.8, 45.4, 4}}, 6, {0, 100, 0}},
    kAhead    {.way = {0, 0, -100}},
    // Only the flash goes from barrel to barrel.
    kQovBarrels {{{8.5, -31.6, -18.9}, {8.5, -31.6, -18.9}, {8.5, -24.1, -21.9}, {8.5, -24.1, -21.9}}, 4, {}, true, true},
    kPuxBarrels {{{6.8, -11.3, -6}, {6.8, -8, -4.5}}, 2, {}, true, true};

constexpr WEAPON kOthers[] = {
    //  id                  pow  accm  spd  spread  look       muzzle
    gun(WP_QU1_GUN,         45,  75,   190, 0.02,   kQu1Gun,   at({0, 5.4, 0.5}, {kHalfCircle, 0, 0})),
    gun(WP_VEQ_GUN,         20,  80,   190, 0.02,   kVeqGun,   at({-3.7, 16, -8}, {kHalfCircle, 0, 0})),
    gun(WP_XO1_GUN,         42,  50,   200, 0.015,  kXo1Gun,   at({3, 78.6, -12.1})),
    gun(WP_XO1_CHEST_GUN,   10,  50,   200, 0.02,   kChestGun, at({13.2, -29.4, -18.5}, {-kQuarterCircle, 0, 0})),
    gun(WP_YUB_GUN,         20,  50,   200, 0.015,  kDrumGun,  at({-0.1, 73.1, -8.9})),
    gun(WP_YUB_GUN_CHARGED, 50,  100,  200, 0.015,  kDrumGun,  at({-0.1, 73.1, -8.9})),
    gun(WP_YW1_GUN,         20,  50,   200, 0.015,  kDrumGun,  at({1.9, 72, -8.9})),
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
    valcan(WP_QOV_VALCAN,       5,   5,    170, 2500,  0.03,   kLowValcan,   at({8.5, -31.6, -18.9}), kQovBarrels),
    valcan(WP_JE2_VALCAN,       5,   5,    170, 2500,  0.03,   kValcan,      at({-10.3, -3.4, -4.7})),
    valcan(WP_PUX_VALCAN,       5,   5,    170, 2500,  0.03,   kLowValcan,   at({6.8, -11.3, -6}), kPuxBarrels),
    valcan(WP_HUV_VALCAN,       2,   1,    180, 5000,  0.03,   kFieldValcan, kMkIdentity),
    valcan(WP_UNIT_VALCAN,      2,   1,    100, 2000,  0.06,   kFieldValcan, kMkIdentity),

    //    trigger   id                      pow  accm  spd  near  hit  size  timer  arm  look         muzzle, fall, attr
    shell(kBazooka, WP_TAV_BAZOOKA,         150, 550,  100, 250,  250, 10,   100,   4,   kTavBazooka, at({2.2, 72.5, -9.3})),
    shell(kBazooka, WP_TAV_BAZOOKA_CHARGED, 690, 850,  100, 250,  250, 10,   100,   4,   kTavBazooka, at({2.2, 72.5, -9.3})),
    shell(kCannon,  WP_JOW_SHELL,           175, 200,  200, 140,  140, 10,   100,   3,   kJowShell,   at({0, 0, 0}, {-kQuarterCircle, 0, 0})),
    shell(kCannon,  WP_HUW_CANNON,          180, 1500, 345, 0,    0,   12,   100,   3,   kLongCannon, at({3.1, 156.9, -11.7})),
    shell(kBazooka, WP_KUX_BAZOOKA,         160, 600,  110, 150,  150, 12,   100,   4,   kKuxBazooka, at({-0.8, 106.3, -20})),
    shell(kBazooka, WP_KUX_BAZOOKA_CHARGED, 725, 1400, 110, 150,  150, 12,   100,   4,   kKuxBazooka, at({-0.8, 106.3, -20})),
    shell(kCannon,  WP_BUQ_SHELL,           190, 200,  220, 120,  120, 10,   100,   3,   kBuqShell,   at({0, -1.4, -92.1}, {-kQuarterCircle, 0, 0})),
    shell(kBazooka, WP_YUB_BAZOOKA,         150, 380,  100, 135,  135, 12,   100,   4,   kYubBazooka, at({1.8, 101.5, -10.7})),
    shell(kBazooka, WP_YUB_BAZOOKA_CHARGED, 660, 600,  100, 135,  135, 12,   100,   4,   kYubBazooka, at({1.8, 101.5, -10.7})),
    shell(kCannon,  WP_PUX_CANNON,          170, 1500, 340, 0,    0,   12,   100,   4,   kLongCannon, at({1.6, 163.8, -9.3})),
    shell(kCannon,  WP_PUX_CANNON_CHARGED,  765, 3000, 340, 0,    0,   12,   100,   4,   kLongCannon, at({1.6, 163.8, -9.3})),
    shell(kCannon,  WP_FOD_SHELL,           60,  30,   200, 10,   10,  10,   120,   60,  kFieldShell, kMkIdentity),
    shell(kBazooka, WP_RUX_BOMB,            60,  30,   0,   0,    300, 80,   90,    60,  kBomb,       kMkIdentity, 0, 1),
    shell(kBazooka, WP_YOZ_MORTAR,          60,  30,   23,  200,  0,   8,    3000,  60,  kMortar,     kMkIdentity, -10, 1, kBulNoMap | kBulNoGround),
    shell(kCannon,  WP_VOK_SHELL,           220, 130,  180, 12,   12,  12,   1200,  60,  kVokShell,   kMkIdentity),
    shell(kCannon,  WP_UNIT_SHELL,          20,  10,   180, 12,   12,  12,   120,   60,  kFieldShell, kMkIdentity),

    //      id                    pow  accm  spd  min  max  accel  pitch  yaw    off  on   near  hit  timer  arm  look         muzzle
    missile(WP_DWI_MISSILE,       38,  50,   40,  40,  85,  1,     0.017, 0.017, 15,  30,  130,  130, 100,   5,   kMissile,    at({27, -33.1, -16.3}, {kQuarterCircle, 0, kHalfCircle}), 4, kDwiTubes),
    missile(WP_WUF_MISSILE,       22,  20,   80,  40,  80,  -5,    0.06,  0.12,  0,   15,  100,  100, 100,   30,  kMissile,    at({1.6, -53.4, -11}, {1.9, 0, kHalfCircle}), 6, kWufTubes),
    missile(WP_FIK_MISSILE,       45,  80,   60,  60,  90,  2,     0.04,  0.04,  0,   45,  140,  140, 100,   90,  kMissile,    at({19.9, 0, -17.6}, {-kQuarterCircle, 0, 0}), 2, kAhead),
    missile(WP_BUQ_MISSILE,       20,  20,   70,  0,   150, 5,     0.001, 0.001, 10,  100, 110,  110, 100,   3,   kRocket,     at({0, 56.2, 0}), 4, kBuqTubes),
    missile(WP_XO1_MISSILE,       120, 260,  80,  80,  150, 5,     0.06,  0.06,  10,  0,   160,  160, 100,   10,  kMissile,    at({14.5, -16.2, -19.1}, {-kQuarterCircle, 0, 0}), 1, kAhead),
    missile(WP_QOV_MISSILE,       38,  50,   40,  40,  85,  1,     0.017, 0.017, 15,  30,  130,  130, 100,   5,   kMissile,    at({6.8, 45.4, -4}), 6, kQovTubes),
    missile(WP_JIP_MISSILE,       22,  20,   80,  40,  80,  -5,    0.06,  0.12,  0,   15,  100,  100, 100,   30,  kJipMissile, at({1.6, -53.4, -11}, {1.9, 0, kHalfCircle}), 6, kWufTubes),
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
    beam(WP_FIK_BEAM,             130,  240,  240, 1750,   kWarmBeam,       at({-8.3, 1.3, -32}, {-kQuarterCircle, 0, 0})),
    beam(WP_FIK_BEAM_CHARGED,     380,  480,  240, 1750,   kFikChargedBeam, at({-8.3, 1.3, -32}, {-kQuarterCircle, 0, 0})),
    beam(WP_QOV_BEAM,             230,  200,  220, 1300,   kWarmBeam,       at({0.8, 49.8, 1.2})),
    beam(WP_JE2_RIFLE,            210,  280,  260, 1400,   kRifle,          at({1.7, 148.4, 0})),
    beam(WP_JE2_RIFLE_CHARGED,    1550, 1500, 260, 1750,   kRifle,          at({1.7, 148.4, 0})),
    beam(WP_JIP_BEAM,             120,  200,  230, 600,    kWarmBeam,       at({-1.5, 34, -3.3})),
    beam(WP_JIP_BEAM_CHARGED,     250,  500,  230, 1100,   kWarmBeam,       at({-1.5, 34, -3.3})),
    beam(WP_FOD_MEGA_BEAM,        200,  100,  500, 6000,   kColdMegaBeam,   kMkIdentity),
    beam(WP_RUX_MEGA_BEAM,        200,  100,  500, 1500,   kWarmMegaBeam,   kMkIdentity),
    beam(WP_UNIT_WARM_MEGA_BEAM,  200,  100,  500, 1500,   kWarmMegaBeam,   kMkIdentity),
    beam(WP_UNIT_COLD_MEGA_BEAM,  200,  100,  500, 1500,   kColdMegaBeam,   kMkIdentity),
    beam(WP_UNIT_BEAM,            200,  100,  500, 1500,   kFieldBeam,      at({0, 0, 0}, {}, {0.5, 0.5, 0.5})),

    thrown(WP_TAV_HAMMER,       kTether, THROWN::hammer),
    thrown(WP_HUW_BLIND,        kBombs,  THROWN::lamp),
    thrown(WP_KUX_BLIND,        kBombs,  THROWN::lamp),
    thrown(WP_VEQ_WHIP,         kWhip,   THROWN::lash),
    thrown(WP_VEQ_WHIP_CHARGED, kWhip,   THROWN::lash),
    thrown(WP_YUB_CRACKER,      kBombs,  THROWN::cracker, 36),
    thrown(WP_YW1_CRACKER,      kBombs,  THROWN::cracker, 22),
    thrown(WP_YW1_GRENADE,      kBombs,  THROWN::grenade, 23),
};
// clang-format on

constexpr std::span<const WEAPON> kRows[] = {heb::kWeapons, yaz::kWeapons, yw2::kWeapons, kOthers};

// ---- tubes and barrels, in the weapon's joint ----

// The slot in which the shooter carries it.
const _WEAPON &slot_of(const _CTRL_WZ &wz, int id) {
    const _WZ_INFO &info = GmWzInfo[wz.wztype];
    return info.fix.has(id) ? wz.fix : info.special.has(id) ? wz.special : wz.far;
}

VECTOR place_of(const _MK_BUL_SHOT &shot, const TUBES &tubes) {
    const _CTRL_WZ *const wz = shot.user.wz;
    VECTOR place = tubes.place[wz ? slot_of(*wz, shot.buldat.kind).bullet % tubes.count : 0];
    // KEPT: nobody's shot leaves from the other side.
    if (tubes.mirrored && (shot.buldat.prm.trans.x < 0 || !wz))
        place.x = -place.x;
    place.w = 1;
    return place;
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

void choose_muzzle(_MK_BUL_SHOT &shot) {
    const TUBES &tubes = GmkWeapon(shot.buldat.kind)->tubes;
    VECTOR &flash = shot.buldat.prm.trans;
    if (tubes.on_parent && GmStageFlg & STG_IN_PLAY)
        shot.mzlcrd = shot.mzlcrd->super;
    if (tubes.count) {
        const VECTOR place = place_of(shot, tubes);
        if (!tubes.flash_only)
            shot.mzlpos = place;
        if (shot.buldat.type != BUL_MISSILE)
            flash = place;
    }
    if (tubes.way.y != 0 || tubes.way.z != 0)
        shot.buldat.shtdir = shot.mzlpos + tubes.way;
    GmkUserMakeBullet_BeamRifle_HEB(shot);
}

} // namespace

const WEAPON *GmkWeapon(int id) {
    for (const std::span<const WEAPON> rows : kRows)
        if (const auto row = std::ranges::find(rows, id, &WEAPON::id); row != rows.end())
            return &*row;
    return nullptr;
}

int GmkSetBulletBaseData(_MK_BUL_DATA *bul_data, int kind) {
    const WEAPON *const row = GmkWeapon(kind);
    if (!row || !row->shot.look)
        return -1;
    *bul_data = row->shot;
    bul_data->kind = kind;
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
