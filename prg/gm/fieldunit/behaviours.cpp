// What each type of field unit does in a frame. The table of these is at the end.
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/effect/gmkparticle.h"
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <array>
#include <cmath>

namespace {

constexpr int kSearchFrames = 30;
constexpr float kFiringRange = 3000;                   // of fighters, tanks and their tops
constexpr float kEscortArea = 1000;                    // within which most keep to a parent that they escort
constexpr float kSpeedsUp = 0.01f, kSlowsDown = 0.02f; // in a frame, near a target
constexpr LOCK_REACH kUsualReach = {.machine = 2, .field_unit = 3, .object = 2};
constexpr CRASH kFighterCrash = {.contact = 30, .on_contact = {150, 20}, .on_ground = {100, 20}};
constexpr CRASH kScoutCrash = {.contact = 50, .on_contact = {150, 20}, .on_ground = {300, 30}};
constexpr CRASH kBomberCrash = {.contact = 300, .on_contact = {1000, 50}};
constexpr CRASH kMothershipCrash = {.on_ground = {100, 20}};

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

// Civilians. They go round the machines.

void giDefCarAction(THINK &think) {
    constexpr float kLooksAhead = 600;
    if (giDestroyUnitGround(think))
        return;
    giFollowRoute(think, kEscortArea);
    giSearchEnemyCircle(think, kLooksAhead, kAvoidMachines);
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
    giFollowRoute(think, kEscortArea);
    fly_or_fall(think, kFighterCrash);
}

// Hunters: the tank, its top, and the fighter.

void giSovTankAction(THINK &think) {
    constexpr float kSector = 35 * kOneDegree, kKeepsOff = 2000, kInReach = 1000, kFastestBack = -2;
    constexpr float kSectorRadius = 4000, kArea = 2500, kBacking = 0.05f;
    constexpr int kPatience = 150; // looks in vain
    const bool was_locked = has(think, kThinkLocked);
    if (search_is_due(think)) {
        if (!was_locked) {
            if (giSearchEnemy2D(think, kSectorRadius, kSector, ish_units->hunters_seek)) {
                think.status |= kThinkHalt;
                think.ext_cnt = kPatience;
            }
        } else if (giSearchEnemy3D(think, ish_units->hunters_seek)) {
            // KEPT: it holds its fire until a target has once been nearer than it lets one come.
            if (has(think, kThinkParting) && think.dist < kFiringRange)
                giStartBurst(think, {.inter = 20, .shots = 3});
        } else if (think.ext_cnt-- <= 0) {
            giDropLock(think);
        }
    }
    if (has(think, kThinkLocked)) {
        giCheckArriveLockONXZ(think, kUsualReach);
        giArrangeLockMode(think, kArea, kSpeedsUp, kSlowsDown);
        think.status = think.dist < kKeepsOff ? think.status & ~kThinkHalt : think.status | kThinkHalt;
        if (think.dist < kKeepsOff && think.cur_sca > kFastestBack)
            think.cur_sca -= kBacking;
        if (think.dist < kInReach)
            think.status |= kThinkParting;
    }
    if (!has(think, kThinkLocked)) {
        if (was_locked) // However it has lost its target, it drives on.
            think.status &= ~kThinkHalt;
        giFollowRoute(think, kArea);
    }
    giCalcUnitAngFixG(think);
    giDestroyUnitGround(think);
    giSetUnitDefAttack(think, WP_UNIT_VALCAN);
}

// How a fighter or a top goes for its target.
struct HUNT {
    BURST burst;
    float reach;                               // for machines, as in LOCK_REACH
    float area;                                // within which it slows down
    float field_unit_area, field_unit_braking; // the same for those, where the stage tells them apart
};

// An aircraft that has lost sight of its target gives it up after some more looks. Near the ground it does so
// sooner: it does nothing else in this frame, for which the answer is true, and looks again in the next.
bool look_out(THINK &think, const HUNT &hunt) {
    constexpr float kLow = 500;
    constexpr int kPatience = 10;
    const VECTOR &pos = think.unit->pos;
    if (giSearchEnemy3D(think, ish_units->hunters_seek)) {
        think.ext_cnt = kPatience;
        if (think.dist < kFiringRange)
            giStartBurst(think, hunt.burst);
    } else if (has(think, kThinkLocked)) {
        const bool tired = think.ext_cnt-- <= 0;
        const bool low = !has(think, kThinkRides) && giGetYGround(pos.x, pos.z) < pos.y + kLow;
        const bool pulls_out = low && think.ext_cnt % 2;
        if (tired || pulls_out)
            giDropLock(think);
        if (pulls_out)
            think.status |= kThinkSearchDue;
        return pulls_out;
    }
    return false;
}

void pursue(THINK &think, const HUNT &hunt) {
    constexpr float kBrakesForMachine = 0.03f;
    if (!has(think, kThinkLocked))
        return giFollowRoute(think, hunt.area);
    giCheckArriveLockONXYZ(think, {hunt.reach, kUsualReach.field_unit, kUsualReach.object});
    if (!ish_units->brake_by_target)
        giArrangeLockMode(think, hunt.area, kSpeedsUp, kSlowsDown);
    else if (has(think, kThinkOnMachine))
        giArrangeLockMode(think, hunt.area, kSpeedsUp, kBrakesForMachine);
    else if (has(think, kThinkOnFieldUnit))
        giArrangeLockMode(think, hunt.field_unit_area, kSpeedsUp, hunt.field_unit_braking);
}

void giHuvAirAction(THINK &think) {
    constexpr HUNT kHunt = {.burst = {.inter = 7, .shots = 7},
                            .reach = 2.5f,
                            .area = 1500,
                            .field_unit_area = 3000,
                            .field_unit_braking = 0.05f};
    if (think.unit->attr & kObjDestroyed)
        return giBlowUp(think, kFighterCrash.on_contact);
    if (search_is_due(think) && look_out(think, kHunt))
        return;
    pursue(think, kHunt);
    if (fly_or_fall(think, kFighterCrash))
        return;
    giSetBurner(think, PART_HUV_BURNER);
    giSetUnitDefAttack(think, WP_HUV_VALCAN);
}

// It rides on its tank until that is lost or has its target in reach; then it leaps off and hunts by itself.
void giZuvAirAction(THINK &think) {
    constexpr HUNT kHunt = {.burst = {.inter = 120, .shots = 1},
                            .reach = 3,
                            .area = 1000,
                            .field_unit_area = 2500,
                            .field_unit_braking = 0.04f};
    constexpr float kLeap = 15;
    if (giIsBroken(think)) {
        think.status |= kThinkCrashing;
        return giBlowUp(think, {});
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
    if (!has(think, kThinkParting) && search_is_due(think) && look_out(think, kHunt))
        return;
    if (!has(think, kThinkRides | kThinkParting)) {
        pursue(think, kHunt);
        giCalcUnitAngAir(think);
    }
    giSetUnitDefAttack(think, WP_ZUV_GUN);
}

// The scout never fires: it tells the guns what it has seen.
void giVuxAirAction(THINK &think) {
    constexpr float kSees = 5000, kTells = 10000;
    if (think.unit->attr & kObjDestroyed)
        return giBlowUp(think, kScoutCrash.on_ground);
    if (search_is_due(think) && giSearchEnemyCircle(think, kSees, kSeekMachines)) {
        giLeakEnemyInfo(think, ish_units->scouts_aim_for, kTells);
        giDropLock(think);
    }
    giFollowRoute(think, kEscortArea);
    fly_or_fall(think, kScoutCrash);
}

// Ships.

void giRuxAirAction(THINK &think) {
    constexpr int kFramesBetweenRuns = 150;
    constexpr float kBombRadius = 2000, kBombSector = 45 * kOneDegree, kChaseArea = 3000, kRouteArea = 5000;
    constexpr uint32_t kTurnPlayed = STG_FIRST_TURN_PLAYED | STG_SECOND_TURN_PLAYED | STG_THIRD_TURN_PLAYED;
    const bool first_phase = ish_units->bomber == kBomberTwoPhases && !(GmStageFlg & kTurnPlayed);
    if (ish_units->bomber != kBomberFree && !first_phase)
        think.status |= kThinkNoRuns;
    const auto bomb = [&] {
        think.status &= ~kThinkBeam;
        giStartBurst(think, {.inter = 10, .shots = 8});
    };
    if (search_is_due(think)) {
        if (!first_phase && giSearchEnemy3D(think, kSeekMachines)) {
            think.status |= kThinkBeam;
            giStartBurst(think, {.inter = 60, .shots = 2, .first = 30});
        } else if (giSearchEnemy2D(think, kBombRadius, kBombSector, ish_units->bombs_seek)) {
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
        giCheckArriveLockONXZ(think, kUsualReach);
        giArrangeLockMode(think, kChaseArea, kSpeedsUp, kSlowsDown);
    } else {
        giFollowRoute(think, kRouteArea);
    }
    // KEPT: one that chases doesn't fall. The mission counts it as destroyed all the same.
    if (has(think, kThinkChases) && giIsBroken(think))
        giFlyOnBroken(think, kBomberCrash);
    else if (fly_or_fall(think, kBomberCrash))
        return;
    giSetBurner(think, PART_RUX_BURNER);
    giSetUnitDefAttack(think, has(think, kThinkBeam) ? WP_RUX_MEGA_BEAM : WP_RUX_BOMB);
}

void giFodAirAction(THINK &think) {
    constexpr int kFramesBetweenLooks = 45;
    constexpr float kRadius = 2000, kSector = 70 * kOneDegree;
    if (search_is_due(think, kFramesBetweenLooks) &&
        giSearchEnemy2D(think, kRadius, kSector, kSeekFieldUnits))
        giStartBurst(think, {.inter = 3, .shots = 24});
    if (!has(think, kThinkFiring))
        giDropLock(think);
    giFollowRoute(think, kEscortArea);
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
    float all_round = 4000;   // within which it needs no sight to find an enemy
};
constexpr GUN heavy(WEAPON_ID weapon) {
    return {weapon, 1, 240};
}

// `ext_cnt` is what is left of the rest. True in the frame in which a burst begins.
bool serve_gun(THINK &think, const GUN &gun) {
    constexpr uint32_t kAnything = kSeekMachines | kSeekFieldUnits | kSeekObjects;
    constexpr float kLeash = 10000; // for a target that a scout has named
    constexpr int kFramesBetweenShots = 20;
    constexpr int kGroup = 4;
    const UNIT_TYPE &type = kUnitTypes[think.num];
    giFollowLock(think);
    if (!has(think, kThinkTimed)) // None is loaded when it wakes, and those of a group take turns.
        think.ext_cnt = gun.rest * (think.id % kGroup + 1) / kGroup;
    const bool due = search_is_due(think);
    // The sights of jets and tanks are so narrow that they would pass a fight by, so they also look round.
    const bool battery = type.unit_class == kClassBattery, has_sight = type.sight.d > 0;
    const bool looks_round = !has_sight || type.build == kBuildPlane || type.unit_class == kClassTank;
    const auto finds = [&] {
        return (has_sight && giSearchEnemy3D(think, kAnything)) ||
               (looks_round && giSearchNearestEnemy(think, gun.all_round, kAnything));
    };
    if (due && !finds() && think.dist > (battery ? kLeash : gun.all_round))
        giDropLock(think);
    const bool bears = giTrainGuns(think);
    if (!has(think, kThinkFiring) && think.ext_cnt > 0)
        think.ext_cnt--;
    const bool opens = due && bears && think.ext_cnt == 0 && giCanReach(think, gun.weapon);
    if (opens) {
        giStartBurst(think, {.inter = kFramesBetweenShots - 1, .shots = gun.shots});
        think.ext_cnt = gun.rest;
    }
    giSetUnitDefAttack(think, gun.weapon);
    return opens;
}

void giBatAction(THINK &think, const GUN &gun) {
    if (!giDestroyUnitGround(think))
        serve_gun(think, gun);
}

// It stands while it has a target within reach of its gun.
void gun_car(THINK &think, const GUN &gun) {
    if (giDestroyUnitGround(think))
        return;
    serve_gun(think, gun);
    const bool has_looked = think.search_cnt == kSearchFrames && !has(think, kThinkFiring);
    if (has_looked && has(think, kThinkLocked) && !giCanReach(think, gun.weapon))
        giDropLock(think);
    giFollowRoute(think, kEscortArea);
    if (has(think, kThinkLocked)) {
        constexpr float kBraking = 0.45f; // against the route's own pull
        think.cur_sca = std::max(think.cur_sca - kBraking, 0.0f);
    }
    giCalcUnitAngFixG(think);
}

// It leaves its route for one attack at a time.
void gun_aircraft(THINK &think, const GUN &gun) {
    constexpr LOCK_REACH kReach = {.machine = 2.5f, .field_unit = 3, .object = 2};
    constexpr float kArea = 1500, kEases = 0.05f;
    if (giIsBroken(think))
        return giDestroyUnitAir(think, kFighterCrash);
    serve_gun(think, gun);
    const bool plane = kUnitTypes[think.num].build == kBuildPlane;
    if (has(think, kThinkLocked) && (has(think, kThinkFiring) || think.ext_cnt == 0)) {
        if (plane)
            giCheckArriveLockONXYZ(think, kReach);
        else
            giCheckArriveLockONXZ(think, kReach);
        giArrangeLockMode(think, kArea, kEases, kEases);
    } else {
        giDropLock(think);
        giFollowRoute(think, kArea);
    }
    giCalcUnitAngAir(think);
    if (plane)
        giSetBurner(think, PART_HUV_BURNER);
}

// clang-format off
void giFbaBatAction(THINK &think)  { giBatAction(think, {WP_UNIT_SHELL}); }
void giHixBatAction(THINK &think)  { giBatAction(think, heavy(WP_UNIT_WARM_MEGA_BEAM)); }
void giFbbBatAction(THINK &think)  { giBatAction(think, {WP_UNIT_WIRE_MISSILE}); }
void giFbcBatAction(THINK &think)  { giBatAction(think, {WP_UNIT_SHELL}); }
void giWmcCarAction(THINK &think)  { gun_car(think, {WP_UNIT_MISSILE}); }
void giWibCarAction(THINK &think)  { gun_car(think, {WP_UNIT_GUN}); }
void giQivTankAction(THINK &think) { gun_car(think, {WP_UNIT_SHELL}); }
void giYozAirAction(THINK &think)  { gun_aircraft(think, heavy(WP_YOZ_MORTAR)); }
void giYudAirAction(THINK &think)  { gun_aircraft(think, {WP_UNIT_GUN}); }
void giNuzAirAction(THINK &think)  { gun_aircraft(think, {WP_UNIT_GUN}); }
// clang-format on

// The worse it is hurt, the sooner it fires again.
void giKibAirAction(THINK &think) {
    constexpr float kLeastRest = 110; // frames
    giFollowRoute(think, kEscortArea);
    if (fly_or_fall(think, kBomberCrash))
        return;
    giSetBurner(think, PART_RUX_BURNER, kHalfTurn / 2);
    GUN gun = heavy(WP_UNIT_WARM_MEGA_BEAM);
    if (int left = 0; think.vitality_max > 0 && giGetUnitVitality(&think, &left))
        gun.rest = int(std::lerp(kLeastRest, float(gun.rest), float(left) / float(think.vitality_max)));
    serve_gun(think, gun);
}

// A small aircraft that the great one carries. When a machine comes within its reach, it takes off and makes
// for the place above that one's head. There it lets an electric field down, and hangs still while that
// burns, so that one can run out from under it.
void giJomAirAction(THINK &think) {
    constexpr GUN kBeam = {WP_UNIT_BEAM, 1, 800};
    constexpr int kFieldBurns = 150, kFieldRests = 600; // frames, on top of the beam's rest
    constexpr float kTakesOff = 4000, kArea = 1500, kEases = 0.1f, kCloses = 0.03f;
    constexpr float kAside = 90, kBelow = 450; // who runs is never so near
    constexpr LOCK_REACH kStaysOver = {.machine = 0, .field_unit = 3, .object = 2};
    constexpr int kGroup = 4; // hover side by side
    constexpr float kRoom = 130;
    const VECTOR beside = GmFacing(kHalfTurn / 2 * float(think.id % kGroup)) * kRoom;
    if (giIsBroken(think) || (think.parent && has(*think.parent, kThinkDestroyed)))
        return giBlowUp(think, kFighterCrash.on_contact);

    if (has(think, kThinkRides)) {
        giFollowParent(think);
        if (has(think, kThinkLocked) && think.dist < kTakesOff) {
            think.status &= ~kThinkRides;
            think.unit->attr |= kObjFlying;
        }
    } else if (think.ext_cnt <= kBeam.rest + kFieldRests) {
        if (has(think, kThinkLocked)) {
            giCheckArriveLockONXYZ(think, kStaysOver);
            think.target_pos += beside;
            giArrangeLockMode(think, kArea, kEases, kEases);
            think.cur_sca = std::min(think.cur_sca, kCloses * GmLength(think.target_pos - think.unit->pos));
        } else {
            giFollowRoute(think, kEscortArea);
        }
        giCalcUnitAngAir(think);
    }

    const VECTOR way = think.aim_pos + beside - think.unit->pos;
    const bool over_target = has(think, kThinkOnMachine) && GmLengthXZ(way) < kAside && way.y < kBelow;
    if (over_target && think.ext_cnt <= kBeam.rest && !has(think, kThinkFiring)) {
        GmkMakeBorvuSpark(&think.crd, &think);
        think.ext_cnt = kBeam.rest + kFieldRests + kFieldBurns;
    } else {
        serve_gun(think, kBeam);
    }
}

// The charge lies there smoking, and a ring shows how far it will reach. A second one fills that while the
// fuse burns.
void show_charge(THINK &think, float reach) {
    constexpr int kBright = 2;
    constexpr float kRippleRadius = 40;
    const COORDPARAM at = mkPlace(think.charge);
    const auto show = [&](int model, float from, float to) {
        const float frames = float(think.fuse), grows = (to - from) / frames;
        // It turns from white to yellow, and ends when no blue is left.
        const _MK_EFF_RING_SYS ring = {.pxh = model,
                                       .sclinit = {from, from, from, 0},
                                       .sclspd = {grows, grows, grows, 0},
                                       .col = {1, 0.8f, 1, 1},
                                       .subcol = {0, 0, -1 / frames, 0},
                                       .dloop = kBright,
                                       .slctcol = 2};
        mkMakeRing(at, ring, &think.crd, &think);
    };
    show(MODEL_SMALL_SHELL, 1, 1);
    show(MODEL_RIPPLE, reach / kRippleRadius, reach / kRippleRadius);
    show(MODEL_RIPPLE, 0, reach / kRippleRadius);
    mkMakeParticle(&think.crd, &at, {}, PTCL_DAMAGE_SMOKE, PTCLF_BURST, 0, &think);
}

// No gun bears on its own deck, so the crew throws charges at whoever has boarded it, one after the other. He
// has a moment to get away from each.
void clear_deck(THINK &think) {
    constexpr int kTakesAim = 50, kFuse = 60; // frames
    constexpr int kDamage = 160, kStagger = 80;
    // The blast meets a machine in all its height, and so hurts one whose feet are further away.
    constexpr float kRadius = 120, kReach = 180, kThickness = 12;
    const MATRIX deck = giGetWorldMatrix(think.unit);
    if (think.fuse > 0) {
        if (--think.fuse > 0)
            return;
        const VECTOR at = GmPlace(deck, think.charge);
        const ISH_BLAST charge = {at, kRadius, kDamage, kStagger, WP_VOK_SHELL, 0, nullptr, &think};
        giWzSphereAtari(&charge);
        GmkMakeFireball(at, kReach);
        return mkPlaySound(SE_BLAST, nullptr, at);
    }
    const auto boarder = std::ranges::find_if(GmCtrlWzWork, [&](const _CTRL_WZ *wz) {
        return GmWzIsAlive(wz) && giGetSideOf(*wz) != think.side && wz->grav.flg & kGravOnObject &&
               wz->grav.floor && giGetTopObject(wz->grav.floor) == think.unit;
    });
    think.boarded = boarder == std::end(GmCtrlWzWork) ? 0 : think.boarded + 1;
    if (think.boarded < kTakesAim)
        return;
    const VECTOR at = (*boarder)->wzparam.trans - VECTOR{0, kThickness, 0, 0};
    MATRIX to_deck;
    sceVu0InversMatrix(to_deck, deck);
    think.charge = GmPlace(to_deck, at);
    think.boarded = 0;
    think.fuse = kFuse;
    ish_global_event |= kChargeThrown;
    mkPlaySound(SE_SLAM, nullptr, at);
    show_charge(think, kReach);
}

// Tops that ride on it leap off when a machine comes near.
void giVokCarAction(THINK &think) {
    constexpr float kNear = 4200, kSeesMachines = 5500;
    if (giDestroyUnitGround(think))
        return;
    if (!has(think, kThinkTimed))
        GmkMakeTermekEffect(&think);
    clear_deck(think);
    giFollowRoute(think, kEscortArea);
    giCalcUnitAngFixG(think);
    // It fires at machines more often than at ships.
    const int rest = has(think, kThinkOnMachine) ? 240 : 360;
    serve_gun(think, {.weapon = WP_VOK_SHELL, .shots = 3, .rest = rest, .all_round = kSeesMachines});
    if (has(think, kThinkOnMachine) && think.dist < kNear)
        think.status |= kThinkParting;
}

constexpr auto kActions = [] {
    std::array<void (*)(THINK &), kFieldUnitTypes> t = {};
    // clang-format off
    t[kTypeCar]     = giDefCarAction;
    t[kTypeBalloon] = giDefAirAction;
    t[kTypeRux]     = giRuxAirAction;
    t[kTypeHuv]     = giHuvAirAction;
    t[kTypeFod]     = giFodAirAction;
    t[kTypeYoz]     = giYozAirAction;
    t[kTypeVux]     = giVuxAirAction;
    t[kTypeZuv]     = giZuvAirAction;
    t[kTypeSov]     = giSovTankAction;
    t[kTypeKib]     = giKibAirAction;
    t[kTypeJom]     = giJomAirAction;
    t[kTypeVok]     = giVokCarAction;
    t[kTypeWmc]     = giWmcCarAction;
    t[kTypeWib]     = giWibCarAction;
    t[kTypePerson]  = giDefWzAction;
    t[kTypeFba]     = giFbaBatAction;
    t[kTypeHix]     = giHixBatAction;
    t[kTypeFbb]     = giFbbBatAction;
    t[kTypeYud]     = giYudAirAction;
    t[kTypeNuz]     = giNuzAirAction;
    t[kTypeQiv]     = giQivTankAction;
    t[kTypeFbc]     = giFbcBatAction;
    // clang-format on
    return t;
}();

} // namespace

void giActType(THINK &think) {
    if (!kActions[think.num])
        machine::stop("there is no field unit of type %d", think.num);
    kActions[think.num](think);
}
