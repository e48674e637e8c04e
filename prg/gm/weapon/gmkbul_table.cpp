// The field units' weapons, which of its tubes a machine's shot leaves from, and how one finds a weapon.
#include "prg/gm/machines/looks.h"
#include "prg/gm/weapon/gmkbul.h"
#include <algorithm>

namespace {

// ---- field units' weapons ----

// clang-format off
constexpr _MK_BUL_LOOK
    kFieldGun     {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, kBrightGunLight}},
    kZuvGun       {.pxh_no = MODEL_ROUND, .gun = {MODEL_GUN_FLASH, {{0, 0, 0, 1}, {1.5, 1.5, 1.5}, 200, 1}}},
    kFieldValcan  = valcan_look(0, 0, 70),
    kFieldShell   = shell_look(1, 0.5, bazooka_flash(0.4)),
    kVokShell     = shell_look(1, 0.5, bazooka_flash(0)),
    kBomb         {.pxh_no = MODEL_SMALL_SHELL, .expscl = 0.15, .launcher = {.scl_top = 0.4}},
    kMortar       {.pxh_no = MODEL_SMALL_SHELL, .scl = {0.2, 0.2, 0.2, 1}, .expscl = 0.15, .launcher = {.scl_top = 0.4}},
    kColdMegaBeam = beam_look(kWideCold, 48),
    kWarmMegaBeam = beam_look(kWideWarm, 48),
    kFieldBeam    {.pxh_no = kRifle.pxh_no, .plgt_stat = kRifle.plgt_stat, .beam = kColdMegaBeam.beam};

constexpr _MK_BUL_DATA kUnitMissile{
    .look = &kMissile, .prm = kMkIdentity, .pow = 1, .pow_accm = 1, .inflen = 10, .inflen_hit = 50, .timer = 90,
    .noinf = 60, .hmgX = 0.06, .hmgY = 0.06, .maxspd = 30, .accel = 0.5, .offhmg = 30, .onhmg = 60};
constexpr _MK_BUL_DATA mega_beam(const _MK_BUL_LOOK &look, float length) {
    return {.look = &look, .prm = kMkIdentity, .pow = 200, .pow_accm = 100, .spd = 500, .length = length, .bMega = true};
}

constexpr WEAPON kFieldUnits[] = {
    {.id = WP_FOD_GUN, .trigger = kMachineGun,
     .shot = {.look = &kFieldGun, .prm = kMkIdentity, .pow = 15, .pow_accm = 7, .spd = 300, .randval = 0.03}},
    {.id = WP_ZUV_GUN, .trigger = kMachineGun,
     .shot = {.look = &kZuvGun, .prm = kMkIdentity, .pow = 10, .pow_accm = 7, .spd = 300, .randval = 0.03}},
    {.id = WP_UNIT_GUN, .trigger = kMachineGun,
     .shot = {.look = &kFieldGun, .prm = kMkIdentity, .pow = 8, .pow_accm = 8, .spd = 200, .randval = 0.025}},

    {.id = WP_HUV_VALCAN, .trigger = kVulcanGun,
     .shot = {.look = &kFieldValcan, .prm = kMkIdentity, .pow = 2, .pow_accm = 1, .spd = 180, .randval = 0.03,
              .lmtlen = 5000}},
    {.id = WP_UNIT_VALCAN, .trigger = kVulcanGun,
     .shot = {.look = &kFieldValcan, .prm = kMkIdentity, .pow = 2, .pow_accm = 1, .spd = 100, .randval = 0.06,
              .lmtlen = 2000}},

    {.id = WP_FOD_SHELL, .trigger = kCannon,
     .shot = {.look = &kFieldShell, .prm = kMkIdentity, .pow = 60, .pow_accm = 30, .spd = 200,
              .inflen = 10, .inflen_hit = 10, .sclhit = 10, .timer = 120, .noinf = 60}},
    {.id = WP_RUX_BOMB, .trigger = kBazooka,
     .shot = {.look = &kBomb, .prm = kMkIdentity, .pow = 60, .pow_accm = 30, .grav_accl = 1,
              .inflen_hit = 300, .sclhit = 80, .timer = 90, .noinf = 60}},
    {.id = WP_YOZ_MORTAR, .trigger = kBazooka,
     .shot = {.look = &kMortar, .prm = kMkIdentity, .pow = 60, .pow_accm = 30, .spd = 23,
              .attr = kBulNoMap | kBulNoGround, .grav = -10, .grav_accl = 1,
              .inflen = 200, .sclhit = 8, .timer = 3000, .noinf = 60, .bLobbed = true}},
    {.id = WP_VOK_SHELL, .trigger = kCannon,
     .shot = {.look = &kVokShell, .prm = kMkIdentity, .pow = 220, .pow_accm = 130, .spd = 180,
              .inflen = 12, .inflen_hit = 12, .sclhit = 12, .timer = 1200, .noinf = 60}},
    {.id = WP_UNIT_SHELL, .trigger = kCannon,
     .shot = {.look = &kFieldShell, .prm = kMkIdentity, .pow = 20, .pow_accm = 10, .spd = 180,
              .inflen = 12, .inflen_hit = 12, .sclhit = 12, .timer = 120, .noinf = 60}},

    {.id = WP_UNIT_WIRE_MISSILE, .trigger = kLauncher, .shot = kUnitMissile},
    {.id = WP_UNIT_MISSILE, .trigger = kLauncher, .shot = kUnitMissile},

    {.id = WP_FOD_MEGA_BEAM, .trigger = kBeamGun, .shot = mega_beam(kColdMegaBeam, 6000)},
    {.id = WP_RUX_MEGA_BEAM, .trigger = kBeamGun, .shot = mega_beam(kWarmMegaBeam, 1500)},
    {.id = WP_UNIT_WARM_MEGA_BEAM, .trigger = kBeamGun, .shot = mega_beam(kWarmMegaBeam, 1500)},
    {.id = WP_UNIT_COLD_MEGA_BEAM, .trigger = kBeamGun, .shot = mega_beam(kColdMegaBeam, 1500)},
    {.id = WP_UNIT_BEAM, .trigger = kBeamGun,
     .shot = {.look = &kFieldBeam, .prm = at({0, 0, 0}, {}, {0.5, 0.5, 0.5}), .pow = 200, .pow_accm = 100,
              .spd = 500, .length = 1500}},
};
// clang-format on

// ---- tubes and barrels, in the weapon's joint ----

VECTOR place_of(const _MK_BUL_SHOT &shot, const TUBES &tubes) {
    const _CTRL_WZ *const wz = shot.user.wz;
    VECTOR place = tubes.place[wz ? mkSlotOf(*wz, shot.buldat.kind).bullet % tubes.count : 0];
    // KEPT: nobody's shot leaves from the other side.
    if (tubes.mirrored && (shot.buldat.prm.trans.x < 0 || !wz))
        place.x = -place.x;
    place.w = 1;
    return place;
}

// In HEB's salvo the rear beams go straight back, and the top beam goes anywhere above the horizon.
void GmkUserMakeBullet_BeamRifle_HEB(_MK_BUL_SHOT &shot) {
    const int kind = shot.buldat.kind;
    if (kind == WP_HEB_SALVO_REAR_UPPER || kind == WP_HEB_SALVO_REAR_LOWER) {
        shot.target = mkPointIn(shot.mzlcrd, shot.mzlpos + VECTOR{0, 0, 1000});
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

const _WEAPON &mkSlotOf(const _CTRL_WZ &wz, int kind) {
    const _WZ_INFO &info = GmWzInfo[wz.wztype];
    return info.fix.has(kind) ? wz.fix : info.special.has(kind) ? wz.special : wz.far;
}

const WEAPON *GmkWeapon(int id) {
    const auto in = [id](std::span<const WEAPON> rows) {
        const auto row = std::ranges::find(rows, id, &WEAPON::id);
        return row == rows.end() ? nullptr : &*row;
    };
    for (const WZ_RECORD *machine : kWzRecords)
        if (const WEAPON *row = in(machine->weapons))
            return row;
    return in(kFieldUnits);
}

int GmkSetBulletBaseData(_MK_BUL_DATA *bul_data, int kind) {
    const WEAPON *const row = GmkWeapon(kind);
    if (!row || row->trigger.type == kThrown)
        return -1;
    *bul_data = row->shot;
    bul_data->kind = kind;
    bul_data->type = BULLET_TYPE(row->trigger.type);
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
