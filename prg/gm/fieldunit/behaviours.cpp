// What each type of field unit does in a frame. The table of the types is at the end.
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <array>

namespace {

constexpr int kSearchFrames = 30;
constexpr float kFiringRange = 3000; // of fighters, tanks and their tops
constexpr CRASH kFighterCrash = {.contact = 30, .rad = 150, .dam = 20};
constexpr CRASH kBomberCrash = {.contact = 300, .rad = 1000, .dam = 50};
constexpr CRASH kMothershipCrash = {.contact = 0, .rad = 100, .dam = 20};

bool has(const THINK &think, uint32_t status) {
    return think.status & status;
}

// True once in so many frames, outside of bursts.
bool search_is_due(THINK &think, int frames = kSearchFrames) {
    giSetUnitSearchTiming(think, frames);
    if (!has(think, kThinkSearchDue) || has(think, kThinkFiring))
        return false;
    think.status &= ~kThinkSearchDue;
    return true;
}

// What doesn't fly ends where it stands, and stays as a wreck. True if it has.
bool giDestroyUnitGround(THINK &think) {
    if (!(think.unit->attr & (kObjDestroyed | kObjSpent)))
        return false;
    giStopObjectWork(think);
    return true;
}

// Fly on, or fall. True if it falls.
bool fly_or_fall(THINK &think, const CRASH &crash) {
    if (giIsBroken(think))
        giDestroyUnitAir(think, crash);
    else
        giCalcUnitAngAir(think);
    return giIsBroken(think);
}

// Civilians.

void giDefCarAction(THINK &think) {
    if (giDestroyUnitGround(think))
        return;
    giFollowRoute(think, 1000);
    giCalcUnitAngFixG(think);
}

void giDefWzAction(THINK &think) {
    constexpr int kFramesPerPicture = 4;
    giDefCarAction(think);
    think.status |= kThinkStrides;
    if (think.cur_sca > 0 && ++think.ext_cnt % kFramesPerPicture == 0 &&
        giGetDispObjectUnit(*think.unit, ++think.stride) < 0)
        think.stride = 0;
}

void giDefAirAction(THINK &think) {
    giFollowRoute(think, 1000);
    fly_or_fall(think, kFighterCrash);
}

// Hunters: the tank, its top, and the fighter.

void giSovTankAction(THINK &think) {
    constexpr float kSector = 35 * kOneDegree, kKeepsOff = 2000, kInReach = 1000, kFastestBack = -2;
    const bool was_locked = has(think, kThinkLocked);
    if (search_is_due(think)) {
        if (!was_locked) {
            if (giSearchEnemy2D(think, 4000, kSector, ish_units->hunters_seek)) {
                think.status |= kThinkHalt;
                think.ext_cnt = 150;
            }
        } else if (giSearchEnemy3D(think, ish_units->hunters_seek)) {
            // KEPT: it holds its fire until a target has once been nearer than it lets one come.
            if (has(think, kThinkParting) && think.dist < kFiringRange)
                giStartBurst(think, 20, 0, 3);
        } else if (think.ext_cnt-- <= 0) {
            giDropLock(think);
        }
    }
    if (has(think, kThinkLocked)) {
        giCheckArriveLockONXZ(think, {2, 3, 2});
        giArrangeLockMode(think, 2500, 0.01f, 0.02f);
        think.status = think.dist < kKeepsOff ? think.status & ~kThinkHalt : think.status | kThinkHalt;
        if (think.dist < kKeepsOff && think.cur_sca > kFastestBack)
            think.cur_sca -= 0.05f;
        if (think.dist < kInReach)
            think.status |= kThinkParting;
    }
    if (!has(think, kThinkLocked)) {
        if (was_locked) // However it has lost its target, it drives on.
            think.status &= ~kThinkHalt;
        giFollowRoute(think, 2500);
    }
    giCalcUnitAngFixG(think);
    giDestroyUnitGround(think);
    giSetUnitDefAttack(think, WP_UNIT_VALCAN);
}

// How a fighter or a top goes for its target.
struct HUNT {
    int inter, shots;                          // of a burst
    float reach;                               // for machines, as in LOCK_REACH
    float area;                                // within which it slows down
    float field_unit_area, field_unit_braking; // the same for those, where the stage tells them apart
};

// An aircraft that has lost sight of its target gives it up after ten more looks; sooner near the ground.
void look_out(THINK &think, const HUNT &hunt) {
    constexpr float kLow = 500;
    const VECTOR &pos = think.unit->pos;
    if (giSearchEnemy3D(think, ish_units->hunters_seek)) {
        think.ext_cnt = 10;
        if (think.dist < kFiringRange)
            giStartBurst(think, hunt.inter, 0, hunt.shots);
    } else if (has(think, kThinkLocked)) {
        const bool tired = think.ext_cnt-- <= 0;
        const bool low = !has(think, kThinkRides) && giGetYGround(pos.x, pos.z) < pos.y + kLow;
        if (tired || (low && think.ext_cnt % 2))
            giDropLock(think);
    }
}

void pursue(THINK &think, const HUNT &hunt) {
    if (!has(think, kThinkLocked))
        return giFollowRoute(think, hunt.area);
    giCheckArriveLockONXYZ(think, {hunt.reach, 3, 2});
    if (!ish_units->brake_by_target)
        giArrangeLockMode(think, hunt.area, 0.01f, 0.02f);
    else if (has(think, kThinkOnMachine))
        giArrangeLockMode(think, hunt.area, 0.01f, 0.03f);
    else if (has(think, kThinkOnFieldUnit))
        giArrangeLockMode(think, hunt.field_unit_area, 0.01f, hunt.field_unit_braking);
}

void giHuvAirAction(THINK &think) {
    constexpr HUNT kHunt = {.inter = 7,
                            .shots = 7,
                            .reach = 2.5f,
                            .area = 1500,
                            .field_unit_area = 3000,
                            .field_unit_braking = 0.05f};
    if (think.unit->attr & kObjDestroyed)
        return giBlowUp(think, kFighterCrash.rad, kFighterCrash.dam);
    if (search_is_due(think))
        look_out(think, kHunt);
    pursue(think, kHunt);
    if (fly_or_fall(think, kFighterCrash))
        return;
    giSetBurner(think, PART_HUV_BURNER);
    giSetUnitDefAttack(think, WP_HUV_VALCAN);
}

// It rides on its tank until that is lost or has its target in reach; then it leaps off and hunts by itself.
void giZuvAirAction(THINK &think) {
    constexpr HUNT kHunt = {.inter = 120,
                            .shots = 1,
                            .reach = 3,
                            .area = 1000,
                            .field_unit_area = 2500,
                            .field_unit_braking = 0.04f};
    constexpr float kLeap = 15;
    if (giIsBroken(think)) {
        think.status |= kThinkCrashing;
        return giBlowUp(think, 0, 0);
    }
    if (has(think, kThinkRides)) {
        giFollowParent(think);
        if (has(*think.parent, kThinkLost | kThinkParting)) {
            think.parent = nullptr;
            think.status = (think.status & ~kThinkRides) | kThinkParting;
            think.cur_sca = kLeap;
            think.ext_cnt = 1;
            think.unit->attr |= kObjFlying;
        }
    }
    if (has(think, kThinkParting) && giZuvSeparate(think))
        think.status &= ~kThinkParting;
    if (!has(think, kThinkRides))
        giSetBurner(think, PART_VUX_BURNER);
    if (!has(think, kThinkParting) && search_is_due(think))
        look_out(think, kHunt);
    if (!has(think, kThinkRides | kThinkParting)) {
        pursue(think, kHunt);
        giCalcUnitAngAir(think);
    }
    giSetUnitDefAttack(think, WP_ZUV_GUN);
}

// The scout never fires: it tells the guns what it has seen.
void giVuxAirAction(THINK &think) {
    constexpr CRASH kCrash = {.contact = 50, .rad = 150, .dam = 20};
    if (think.unit->attr & kObjDestroyed)
        return giBlowUp(think, 300, 30);
    if (search_is_due(think) && giSearchEnemyCircle(think, 5000, kSeekMachines)) {
        giLeakEnemyInfo(think, ish_units->scouts_aim_for, 10000);
        giDropLock(think);
    }
    giFollowRoute(think, 1000);
    fly_or_fall(think, kCrash);
}

// Ships.

void giRuxAirAction(THINK &think) {
    constexpr int kFramesBetweenRuns = 150;
    constexpr uint32_t kTurnPlayed = STG_FIRST_TURN_PLAYED | STG_SECOND_TURN_PLAYED | STG_THIRD_TURN_PLAYED;
    const bool first_phase = ish_units->bomber == kBomberTwoPhases && !(GmStageFlg & kTurnPlayed);
    if (ish_units->bomber != kBomberFree && !first_phase)
        think.status |= kThinkNoRuns;
    const auto bomb = [&] {
        think.status &= ~kThinkBeam;
        giStartBurst(think, 10, 0, 8);
    };
    if (search_is_due(think)) {
        if (!first_phase && giSearchEnemy3D(think, kSeekMachines)) {
            think.status |= kThinkBeam;
            giStartBurst(think, 60, 30, 2);
        } else if (giSearchEnemy2D(think, 2000, 45 * kOneDegree, ish_units->bombs_seek)) {
            bomb();
        } else {
            giDropLock(think);
        }
    }
    if (!has(think, kThinkLost | kThinkFiring | kThinkNoRuns) && think.ext_cnt-- <= 0) {
        think.ext_cnt = kFramesBetweenRuns;
        bomb();
    }

    _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot];
    if (has(think, kThinkChases) && GmWzIsAlive(player)) {
        giLockOn(think, player);
        giCheckArriveLockONXZ(think, {2, 3, 2});
        giArrangeLockMode(think, 3000, 0.01f, 0.02f);
    } else {
        giFollowRoute(think, 5000);
    }
    if (fly_or_fall(think, kBomberCrash))
        return;
    giSetBurner(think, PART_RUX_BURNER);
    giSetUnitDefAttack(think, has(think, kThinkBeam) ? WP_RUX_MEGA_BEAM : WP_RUX_BOMB);
}

void giFodAirAction(THINK &think) {
    if (search_is_due(think, 45) && giSearchEnemy2D(think, 2000, 70 * kOneDegree, kSeekFieldUnits))
        giStartBurst(think, 3, 0, 24);
    if (!has(think, kThinkFiring))
        giDropLock(think);
    giFollowRoute(think, 1000);
    if (fly_or_fall(think, kMothershipCrash))
        return;
    if (ish_units->mothership_burns)
        giSetBurner(think, PART_FOD_BURNER);
    giSetUnitDefAttack(think, WP_FOD_GUN);
}

// All others that fight do it in one way: look round, turn the guns to the target, fire, and rest.

struct GUN {
    WEAPON_ID weapon;
    int shots = 3, rest = 90; // frames after the burst
};
constexpr GUN heavy(WEAPON_ID weapon) {
    return {weapon, 1, 240};
}

// `ext_cnt` is what is left of the rest. True in the frame in which a burst begins.
bool serve_gun(THINK &think, const GUN &gun) {
    constexpr uint32_t kAnything = kSeekMachines | kSeekFieldUnits | kSeekObjects;
    constexpr float kAllRound = 4000, kLeash = 10000; // the latter for a target that a scout has named
    constexpr int kFramesBetweenShots = 20;
    const UNIT_TYPE &type = giGetUnitType(think.num);
    giFollowLock(think);
    const bool due = search_is_due(think);
    // The sights of jets and tanks are so narrow that they would pass a fight by, so they also look round.
    const bool battery = type.unit_class == kClassBattery, has_sight = type.sight.d > 0;
    const bool looks_round = !has_sight || type.build == kBuildPlane || type.unit_class == kClassTank;
    const auto finds = [&] {
        return (has_sight && giSearchEnemy3D(think, kAnything)) ||
               (looks_round && giSearchEnemyCircle(think, kAllRound, kAnything));
    };
    if (due && !finds() && think.dist > (battery ? kLeash : kAllRound))
        giDropLock(think);
    const bool bears = giTrainGuns(think);
    if (!has(think, kThinkFiring) && think.ext_cnt > 0)
        think.ext_cnt--;
    const bool opens = due && bears && think.ext_cnt == 0 && giCanReach(think, gun.weapon);
    if (opens) {
        giStartBurst(think, kFramesBetweenShots - 1, 0, gun.shots);
        think.ext_cnt = gun.rest;
    }
    giSetUnitDefAttack(think, gun.weapon);
    return opens;
}

template <GUN gun> void giBatAction(THINK &think) {
    if (!giDestroyUnitGround(think))
        serve_gun(think, gun);
}

// It stands while it has a target within reach of its gun.
template <GUN gun> void giGunCarAction(THINK &think) {
    if (giDestroyUnitGround(think))
        return;
    serve_gun(think, gun);
    const bool has_looked = think.search_cnt == kSearchFrames && !has(think, kThinkFiring);
    if (has_looked && has(think, kThinkLocked) && !giCanReach(think, gun.weapon))
        giDropLock(think);
    if (has(think, kThinkLocked)) {
        constexpr float kBraking = 0.3f;
        think.cur_sca = std::max(think.cur_sca - kBraking, 0.0f);
        giCheckArriveLockONXZ(think, {});
    } else {
        giFollowRoute(think, 1000);
    }
    giCalcUnitAngFixG(think);
}

// It leaves its route for one attack at a time.
template <GUN gun> void giGunAirAction(THINK &think) {
    if (giIsBroken(think))
        return giDestroyUnitAir(think, kFighterCrash);
    serve_gun(think, gun);
    const bool plane = giGetUnitType(think.num).build == kBuildPlane;
    if (has(think, kThinkLocked) && (has(think, kThinkFiring) || think.ext_cnt == 0)) {
        if (plane)
            giCheckArriveLockONXYZ(think, {2.5f, 3, 2});
        else
            giCheckArriveLockONXZ(think, {2.5f, 3, 2});
        giArrangeLockMode(think, 1500, 0.05f, 0.05f);
    } else {
        giDropLock(think);
        giFollowRoute(think, 1500);
    }
    giCalcUnitAngAir(think);
    if (plane)
        giSetBurner(think, PART_HUV_BURNER);
}

void giKibAirAction(THINK &think) {
    giFollowRoute(think, 1000);
    if (fly_or_fall(think, kBomberCrash))
        return;
    giSetBurner(think, PART_RUX_BURNER, kHalfTurn / 2);
    serve_gun(think, heavy(WP_UNIT_COLD_MEGA_BEAM));
}

// The turret of the great aircraft. It lets an electric field down on whoever comes too near.
void giJomAirAction(THINK &think) {
    constexpr float kTooNear = 600;
    if (giIsBroken(think) || (think.parent && has(*think.parent, kThinkDestroyed)))
        return giBlowUp(think, kFighterCrash.rad, kFighterCrash.dam);
    if (has(think, kThinkRides)) {
        giFollowParent(think);
    } else {
        giFollowRoute(think, 1000);
        giCalcUnitAngAir(think);
    }
    if (serve_gun(think, heavy(WP_UNIT_BEAM)) && think.dist < kTooNear)
        GmkMakeBorvuSpark(&think.crd, &think);
}

void giVokCarAction(THINK &think) {
    if (giDestroyUnitGround(think))
        return;
    if (!has(think, kThinkTimed))
        GmkMakeTermekEffect(&think);
    giFollowRoute(think, 1000);
    giCalcUnitAngFixG(think);
    serve_gun(think, heavy(WP_VOK_SHELL));
}

constexpr auto kTypes = [] {
    std::array<UNIT_TYPE, kFieldUnitTypes> t;
    // clang-format off
    t[kTypeCar]     = {kClassCar,     kBuildGround, giDefCarAction};
    t[kTypeBalloon] = {kClassAir,     kBuildRotor,  giDefAirAction};
    t[kTypeRux]     = {kClassAir,     kBuildShip,   giRuxAirAction,                                {4000, 4000, 10000}};
    t[kTypeHuv]     = {kClassAir,     kBuildPlane,  giHuvAirAction,                                {2000, 2000, 10000}};
    t[kTypeFod]     = {kClassAir,     kBuildShip,   giFodAirAction};
    t[kTypeYoz]     = {kClassAir,     kBuildRotor,  giGunAirAction<heavy(WP_YOZ_MORTAR)>,          {2000, 2000, 3000}};
    t[kTypeVux]     = {kClassAir,     kBuildPlane,  giVuxAirAction,                                {800, 800, 3000}};
    t[kTypeZuv]     = {kClassAir,     kBuildPlane,  giZuvAirAction,                                {1800, 1800, 8000}};
    t[kTypeSov]     = {kClassTank,    kBuildGround, giSovTankAction,                               {880, 880, 4000}};
    t[kTypeKib]     = {kClassAir,     kBuildShip,   giKibAirAction};
    t[kTypeJom]     = {kClassAir,     kBuildRotor,  giJomAirAction};
    t[kTypeVok]     = {kClassCar,     kBuildShip,   giVokCarAction};
    t[kTypeWmc]     = {kClassCar,     kBuildGround, giGunCarAction<GUN{WP_UNIT_MISSILE}>};
    t[kTypeWib]     = {kClassCar,     kBuildGround, giGunCarAction<GUN{WP_UNIT_GUN}>};
    t[kTypePerson]  = {kClassWalker,  kBuildGround, giDefWzAction};
    t[kTypeFba]     = {kClassBattery, kBuildGround, giBatAction<GUN{WP_UNIT_SHELL}>,               {10000, 10000, 5000}};
    t[kTypeHix]     = {kClassBattery, kBuildGround, giBatAction<heavy(WP_UNIT_WARM_MEGA_BEAM)>,    {5000, 5000, 5000}};
    t[kTypeFbb]     = {kClassBattery, kBuildGround, giBatAction<GUN{WP_UNIT_WIRE_MISSILE}>};
    t[kTypeYud]     = {kClassAir,     kBuildPlane,  giGunAirAction<GUN{WP_UNIT_GUN}>,              {2000, 2000, 8000}};
    t[kTypeNuz]     = {kClassAir,     kBuildPlane,  giGunAirAction<GUN{WP_UNIT_GUN}>,              {2000, 2000, 8000}};
    t[kTypeQiv]     = {kClassTank,    kBuildGround, giGunCarAction<GUN{WP_UNIT_SHELL}>,            {800, 800, 4000}};
    t[kTypeFbc]     = {kClassBattery, kBuildGround, giBatAction<GUN{WP_UNIT_SHELL}>,               {5000, 5000, 5000}};
    // clang-format on
    return t;
}();

} // namespace

const UNIT_TYPE &giGetUnitType(int num) {
    if (size_t(num) >= kTypes.size() || !kTypes[num].action)
        machine::stop("there is no field unit of type %d", num);
    return kTypes[num];
}
