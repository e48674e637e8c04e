// Close combat in the arena: every blow of every machine in the situation for which it is made, and what
// beats what.
#include "prg/cmn/cik_number.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "tests/gm/arena.h"
#include <gtest/gtest.h>
#include <set>

namespace {

// These tests fly two machines, or one machine and a building or tank, by writing bits into their
// request words before each frame, and then read the outcome from the hit list and the status
// words. A stage is a plain function that is called once before a frame and presses keys according
// to what both machines are doing at that moment. Fencers::face has to come first, since it sets
// the distance, draws the blades and sets the frame count on which many stages depend. Distances
// lie along z, and y grows downwards, so whatever is higher has the smaller y.
constexpr int kEnemy = kFirstEnemySlot;

// Two machines with their blades drawn and locked on each other, flown by their request words. The first
// faces +z.
struct Fencers : Arena {
    _CTRL_WZ &own, &other;
    // The loops that play the tables of situations advance this, and stages read it to time their
    // keys. Tests that go through until() leave it at 0, so a stage that looks at it won't work
    // there.
    int frame = 0; // since they were placed

    // The Arena base has to be built before the two references are bound, because it fills
    // GmCtrlWzWork. The empty places in the list put the second type into the first enemy slot.
    Fencers(int type, int against)
        : Arena({type, kNoMachine, kNoMachine, kNoMachine, against}), own(*GmCtrlWzWork[kPlayerSlot]),
          other(*GmCtrlWzWork[kEnemy]) {}

    // Puts both back at their marks, so that one pair can play many situations in turn. The count
    // starts only after the 40 frames in which the blades are drawn and the lock is found, so a
    // stage's frame 0 is the first one in which it may act.
    void face(float apart) {
        GmkResetBullet();
        place(kPlayerSlot, 0, 0);
        place(kEnemy, 0, apart, kHalfTurn);
        own.paxpad = nullptr;
        own.belong = kSideQuir, other.belong = kSideVorx;
        own.want_wz = kEnemy, other.want_wz = kPlayerSlot;
        own.req |= kReqChange, other.req |= kReqChange;
        run(40);
        frame = 0;
    }
    // A key that is pressed anew in this frame.
    static void press(_CTRL_WZ &wz, uint64_t key) {
        // While the key still counts as held the bit is left out for a frame, which releases it,
        // and the next call can press it anew. Stages may therefore call this before every frame.
        // Setting the bit directly, as is done for the guard, keeps the key down instead.
        if (!(wz.act.held & key))
            wz.req |= key;
    }
    // It hangs in the air, so high.
    void lift(_CTRL_WZ &wz, float height) const {
        wz.wzparam.trans.y = at(0, 0).y - height;
        // Without this the speed of the fall would add up from frame to frame, although the height
        // is set again each time.
        wz.grav.vy = 0;
    }
};

bool flies(const _CTRL_WZ &wz) {
    // The jumping bit alone isn't enough, as it can be set while the machine still crouches on the
    // ground.
    return wz.status & kWzJumping && !wz.act.crouches;
}

// The situations. Each is called before every frame.
void presses_on(Fencers &f) {
    f.press(f.own, kReqAttack);
}
void sweeps_at_a_runner(Fencers &f) {
    f.other.move = {0.7f, 0, 0, 0};
    f.own.move = {1, 0, 0, 0};
    // Frames 0 to 10 only get both of them running, and the first blow is asked for in frame 11.
    if (f.frame > 10)
        f.press(f.own, kReqAttack);
}
void stabs_at_a_guard(Fencers &f) {
    f.other.req |= kReqGuard;
    // The key is held down and not tapped: it stays pressed from frame 0 up to and including
    // kWzChargeFrames + 2, and letting it go after that releases the charged stab.
    if (f.frame <= kWzChargeFrames + 2)
        f.own.req |= kReqAttack;
}
// The side is -1 for left and 1 for right. A jump asked for together with a sideways move becomes
// a step, and the attack key is then pressed through the step and through the first cut, so that
// the second cut follows.
template <int side> void cuts_out_of_a_step(Fencers &f) {
    f.own.move = {float(side), 0, 0, 0};
    if (f.frame == 0)
        f.press(f.own, kReqJump);
    else if (f.own.status & (kWzStepping | kWzStriking))
        f.press(f.own, kReqAttack);
}
void cuts_in_the_air(Fencers &f) {
    f.press(f.other, kReqJump);
    f.press(f.own, kReqJump);
    if (flies(f.own))
        f.press(f.own, kReqAttack);
}
void plunges_on_a_guard(Fencers &f) {
    f.other.req |= kReqGuard;
    if (f.frame == 0)
        f.press(f.own, kReqJump);
    // A climb has a negative vy, so the attack waits until the machine rises more slowly than 8:
    // at -12 nothing is pressed, at -7 it is.
    if (flies(f.own) && f.own.grav.vy > -8)
        f.press(f.own, kReqAttack);
}
void flies_at_a_flyer(Fencers &f) {
    if (GmWzInfo[f.own.wztype].melee != kMeleeBody) // These come down on their enemy.
        f.lift(f.other, 350);
    // The jump key is held and not tapped, as it is the held thrusters that turn the attack into a
    // flight.
    f.own.req |= kReqJump;
    if (f.own.vernier_status & kVernierHeld)
        f.press(f.own, kReqAttack);
}
// It has let go of its thrusters, and would come down far short of him.
void flies_from_afar(Fencers &f) {
    // The jump key is down in frames 0 to 19, and from frame 20 on only the attack key is pressed.
    constexpr int kRises = 20;
    if (f.frame < kRises)
        f.own.req |= kReqJump;
    else
        f.press(f.own, kReqAttack);
}
void answers_a_blow(Fencers &f) {
    f.press(f.other, kReqAttack);
    // The guard stays up until act.caught tells that a blow has landed on it, and only then is the
    // attack pressed that becomes the counter.
    if (f.own.act.caught)
        f.press(f.own, kReqAttack);
    else if (!(f.own.status & kWzStriking)) // A guard would take the answer back.
        f.own.req |= kReqGuard;
}
void strikes_up(Fencers &f) {
    // He is put back to this height before every frame, so he neither falls nor gets away.
    f.lift(f.other, 300);
    f.press(f.own, kReqAttack);
}

constexpr struct {
    const char *what;
    // All of these have to land within one run of the situation. The first one also tells the test
    // whether this is the counter, whose enemy is treated differently.
    std::initializer_list<int> blows;
    float apart;
    // A plain function pointer, so a stage can be a function or a lambda without captures, and
    // whatever it has to remember must be in the Fencers.
    void (*stage)(Fencers &);
} kSituations[] = {
    {"a chain at whoever stands there", {kBlowNormal, kBlowCont1, kBlowCont2, kBlowCont3}, 160, presses_on},
    {"a dash from afar", {kBlowDashV}, 2000, presses_on},
    {"a sweep at one who runs aside", {kBlowDashH}, 600, sweeps_at_a_runner},
    {"a stab at a guard", {kBlowDashStab}, 700, stabs_at_a_guard},
    {"cuts out of a step to the left", {kBlowDashL, kBlowDashL2}, 400, cuts_out_of_a_step<-1>},
    {"cuts out of a step to the right", {kBlowDashR, kBlowDashR2}, 400, cuts_out_of_a_step<1>},
    {"a cut in the air at one who jumps too", {kBlowJump1}, 300, cuts_in_the_air},
    {"a plunge on one below", {kBlowJump2}, 400, plunges_on_a_guard},
    {"a flight at one who flies", {kBlowDashU}, 1100, flies_at_a_flyer},
    {"a flight from afar", {kBlowDashU}, 2000, flies_from_afar},
    {"a counter to a blow on the guard", {kBlowCounter}, 160, answers_a_blow},
    {"an uppercut at one above", {kBlowAntiAir}, 500, strikes_up},
};

// Compares each type with all that were kept so far, so types that share a machine needn't be
// neighbours in GmWzInfo. The first type of a machine is the one that is kept.
std::vector<int> one_type_of_each_machine() {
    std::vector<int> types;
    for (int type = 0; type < kWzTypes; type++)
        if (std::ranges::none_of(
                types, [&](int other) { return GmWzInfo[other].machine == GmWzInfo[type].machine; }))
            types.push_back(type);
    return types;
}

} // namespace

TEST(Blows, EachHitsWhatItIsMadeFor) {
    for (const int type : one_type_of_each_machine())
        for (const int against : {kWzYW2A1, kWzZN_A1, kWzHUWA1, kWzHEBA1}) { // common, low, slim, broad
            Fencers fencers(type, against);
            SCOPED_TRACE(std::string(GmWzInfo[type].name) + " against " + GmWzInfo[against].name);
            for (const auto &[what, blows, apart, stage] : kSituations) {
                // Holds the blows that still have to land. A negative pow marks a blow that this
                // machine doesn't have, and such a blow isn't asked for.
                std::set<int> missing;
                for (const int blow : blows)
                    if (GmkGetMeleeWindow(*GmWzInfo[type].machine, blow).pow >= 0)
                        missing.insert(blow);
                // A machine that has none of the situation's blows skips it altogether.
                if (missing.empty())
                    continue;
                fencers.face(apart);
                // Every blow that was seen in weapon_status, so that a failure can tell a blow
                // that went wide from one that never began.
                std::set<int> done;
                int doing = kBlowNone;
                // True as soon as a wanted blow has ended without landing. If kBlowCont1 was going
                // on before the frame, weapon_status is kBlowCont2 after it and kBlowCont1 is
                // still in the set, the loop stops, and the failure is reported without waiting
                // for frame 240.
                const auto has_missed = [&] {
                    return missing.contains(doing) && fencers.own.weapon_status != doing;
                };
                // The counter is a reference to the one in the Fencers, so the stage sees the same
                // number as the loop.
                for (int &frame = fencers.frame; frame < 240 && !missing.empty() && !has_missed(); frame++) {
                    // Has to be read before the frame is run, as has_missed compares it with the
                    // status afterwards.
                    doing = fencers.own.weapon_status;
                    stage(fencers);
                    if (blows.begin()[0] != kBlowCounter) // which needs a blow that is taken
                        fencers.other.damage_wait = 2;
                    fencers.run();
                    done.insert(fencers.own.weapon_status);
                    // Counts only hits of this machine's blade on this enemy, so the enemy's own
                    // blows and any shots can't take a blow off the set.
                    for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array)
                        if (hit.wz == &fencers.other && hit.user_wz == &fencers.own && hit.bUseSaber)
                            missing.erase(hit.act_kind);
                }
                for (const int blow : missing)
                    ADD_FAILURE() << what << ": " << blow
                                  << (done.contains(blow) ? " misses" : " isn't done");
            }
        }
}

// A blade meets the wall or the mast that it is locked on, however far away the building's middle is.
TEST(Blows, ReachWhatStandsOnTheField) {
    for (const STAGE *stage : {&kStage01, &kStage04, &kStage05}) {
        Arena arena({kWzTAVC1}, *stage);
        // The ids of the buildings that were locked on. A building that was hidden behind another
        // stays out of it and may be tried again under a later target with the same id.
        std::set<int> locked;
        for (auto *target = giGetTargetInf(nullptr); target; target = giGetTargetInf(target)) {
            if (target->kind != kVorxObject || locked.contains(target->id))
                continue;
            const ISH_OBJECT &building = *target->unit;
            const VECTOR middle = giGetObjectCenterPos(&building);
            // It stands to the south of the building, 300 beyond its radius, and so looks at it
            // along +z.
            _CTRL_WZ &wz = arena.place(kPlayerSlot, middle.x, middle.z - giGetObjectRadius(&building) - 300);
            wz.paxpad = nullptr;
            wz.want_target = target;
            // One machine goes from building to building, so the change is asked for only while
            // the blade isn't out yet.
            if (wz.weapon_type != kBladeInHand)
                wz.req |= kReqChange;
            arena.run(40);
            if (!(wz.bns.flag & kLockedOn)) // Others stand before it.
                continue;
            locked.insert(target->id);
            const int points = building.arm[0];
            // Either the points of the building have changed or its state bits show it as broken.
            // Both are read through the reference, so each call sees the present values.
            const auto is_struck = [&] { return building.arm[0] != points || building.attr & kObjState; };
            const auto strikes = [&] {
                // Walks towards the point that is locked on and not towards the building's middle.
                // The height is taken out of the direction first, so a high point doesn't shorten
                // the step.
                wz.move = GmUnit(GmLevel(wz.bns.pos - wz.wzparam.trans));
                Fencers::press(wz, kReqAttack);
            };
            EXPECT_GE(arena.until(200, is_struck, strikes), 0)
                << "stage " << stage->number << ", building " << target->id;
        }
        // Buildings that can't be locked on are passed over above, so without this the test would
        // succeed even if it never struck at one.
        EXPECT_GE(locked.size(), 2u);
    }
}

// A tank is lower than any of them swings.
TEST(Blows, ReachATankOnTheGround) {
    for (const int type : one_type_of_each_machine()) {
        SCOPED_TRACE(GmWzInfo[type].name);
        Arena arena({type}, kStage10);
        // The stage has to hold a unit of this type, as the result of the search is used at once.
        // It is stopped so that it stays where the machine is placed before it.
        _ISH_THINKOBJ &tank = *std::ranges::find(giGetFieldUnits(), kTypeQiv, &_ISH_THINKOBJ::num);
        giStopFlgOn(&tank);
        arena.run();
        _CTRL_WZ &wz = arena.place(kPlayerSlot, tank.unit->pos.x, tank.unit->pos.z - 300);
        wz.paxpad = nullptr;
        wz.belong = kSideVorx;
        wz.req |= kReqChange;
        for (auto *target = giGetTargetInf(nullptr); target; target = giGetTargetInf(target))
            if (target->think == &tank)
                wz.want_target = target;
        arena.run(40);

        std::set<int> missing;
        for (const int blow : {kBlowDashV, kBlowNormal, kBlowCont1, kBlowCont2, kBlowCont3})
            if (GmkGetMeleeWindow(*GmWzInfo[type].machine, blow).pow >= 0)
                missing.insert(blow);
        tank.unit->arm[0] = INT16_MAX; // It outlasts them all.
        arena.until(
            200, [&] { return missing.empty(); },
            [&] {
                // The hits are those of the last frame that was run, so they are gathered before
                // the key is pressed for the next one. A tank is no machine, and is found by
                // hit.unit instead of hit.wz.
                for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array)
                    if (hit.unit == &tank)
                        missing.erase(hit.act_kind);
                Fencers::press(wz, kReqAttack);
            });
        EXPECT_TRUE(missing.empty()) << testing::PrintToString(missing) << " miss";
    }
}

// Whoever strikes one who is taller comes down beside him all the same, and goes on from there.
TEST(Blows, InTheAirEndOnTheGround) {
    Fencers fencers(kWzVEQA1, kWzHUWA1);
    fencers.face(200);
    fencers.lift(fencers.own, 100);
    fencers.run(2);
    ASSERT_TRUE(flies(fencers.own));
    const auto stands = [&] { return fencers.own.grav.flg & kGravStands; };
    EXPECT_GE(fencers.until(30, stands, [&] { presses_on(fencers); }), 0);
    // until() stops in the first frame on the ground, and act.blow still names the cut that
    // brought the machine down.
    EXPECT_EQ(fencers.own.act.blow, kBlowJump1);
}

// Whoever comes down on the head of one who strikes upwards isn't carried off into the sky.
TEST(Blows, DontClimbAfterWhoeverStandsOnTheirOwnHead) {
    Fencers fencers(kWzYW2A1, kWzQU1A1);
    _CTRL_WZ &own = fencers.own, &other = fencers.other;
    fencers.face(160);
    GmSetWzTrans(&other, own.wzparam.trans - VECTOR{0, 300, 0, 0});
    other.paxpad = &paxPad[0];
    // The greatest height above the ground. As y grows downwards, a machine at -40 over ground at
    // 0 is 40 high.
    float highest = 0;
    bool rides = false;
    for (int i = 0; i < 300; i++) {
        presses_on(fencers);
        fencers.run();
        highest = std::max(highest, fencers.at(0, 0).y - own.wzparam.trans.y);
        rides |= other.grav.flg & kGravOnMachine;
    }
    // Proves that the enemy did stand on the machine at some time. If he had slid off at once, the
    // limit on the height would say nothing.
    EXPECT_TRUE(rides);
    // 300 is the height at which the enemy was set down above the machine, so a climb that goes on
    // with him would pass it.
    EXPECT_LT(highest, 300);
}

// The player sees and hears that it does no harm.
TEST(Blows, GlanceOffWhoeverLies) {
    Fencers fencers(kWzTAVC1, kWzYW2A1);
    const _CTRL_WZ &other = fencers.other;
    fencers.face(160);
    ASSERT_GE(fencers.until(
                  200, [&] { return other.status & kWzDown; }, [&] { presses_on(fencers); }),
              0);
    // Read only once he lies, so that the harm done by the blow that felled him doesn't count.
    const int64_t life = other.life;
    const auto is_struck = [&] {
        return std::ranges::any_of(bul_hit_array, [&](const auto &hit) { return hit.wz == &other; });
    };
    fencers.run(2);
    EXPECT_GE(fencers.until(60, is_struck, [&] { presses_on(fencers); }), 0);
    EXPECT_TRUE(other.status & kWzDown);
    EXPECT_EQ(other.life, life);
}

TEST(Blows, ADashGoesOverACrate) {
    Arena arena({kWzTAVC1, kNoMachine, kNoMachine, kNoMachine, kWzYW2A1}, {{0, 400, 60, 60, 60}});
    _CTRL_WZ &own = arena.place(kPlayerSlot, 0, 0), &other = arena.place(kEnemy, 0, 800, kHalfTurn);
    own.paxpad = nullptr;
    own.want_wz = kEnemy;
    own.req |= kReqChange;
    arena.run(40);
    // Asked for once and not again, so this single dash has to get past the crate and reach the
    // enemy, who stands 800 away.
    own.req |= kReqAttack;
    EXPECT_GE(arena.until(60, [&] { return other.status & kWzHitByBlow; }), 0);
}

TEST(Blows, EachIsBeatenBySomething) {
    const auto chain_at_a_guard = [](Fencers &f) {
        f.other.req |= kReqGuard;
        presses_on(f);
    };
    const auto dash_at_a_late_step = [](Fencers &f) {
        // The sideways move counts only in the frame in which the step is asked for. In all others
        // the last branch clears it again, so he stands still until the dash has reached its
        // eighth frame of swing.
        f.other.move = {1, 0, 0, 0};
        if (f.frame == 0)
            f.press(f.own, kReqAttack);
        if (f.own.act.swing == 8)
            f.press(f.other, kReqJump);
        else
            f.other.move = {};
    };
    const auto sweep_at_a_step = [](Fencers &f) {
        f.own.move = {1, 0, 0, 0};
        if (f.frame == 0)
            f.press(f.own, kReqAttack);
        if (f.own.act.swing == 2) {
            f.other.move = {1, 0, 0, 0};
            f.press(f.other, kReqJump);
        }
    };
    const auto uppercut_at_a_plunge = [](Fencers &f) {
        if (f.frame == 0)
            f.press(f.other, kReqJump);
        if (flies(f.other) && f.other.grav.vy > -8)
            f.press(f.other, kReqAttack);
        // Waits until the enemy is more than 155 higher: with the machine at 0, he must be above
        // -155, say at -160. An uppercut at one who is still on the ground would come too early.
        if (f.other.wzparam.trans.y < f.own.wzparam.trans.y - 155)
            f.press(f.own, kReqAttack);
    };
    const auto chain_at_one_who_comes_near = [](Fencers &f) {
        // The chain begins while he is 1800 away, where it can't reach him. Then he is set down at
        // 380, so that the attack that goes on has somebody to find.
        if (f.frame == 5)
            GmSetWzTrans(&f.other, f.at(0, 380));
        presses_on(f);
    };
    const struct {
        const char *what;
        float apart;
        void (*stage)(Fencers &);
        bool hurts;
    } kCases[] = {
        {"a counter beats a chain", 160, answers_a_blow, true},
        {"a sweep beats a step", 500, sweep_at_a_step, true},
        {"an uppercut beats a plunge", 400, uppercut_at_a_plunge, true},
        {"a guard beats a chain", 160, chain_at_a_guard, false},
        {"a stab beats a guard", 700, stabs_at_a_guard, true},
        {"a plunge beats a guard", 400, plunges_on_a_guard, true},
        {"a late step beats a dash", 800, dash_at_a_late_step, false},
        {"a chain that has missed goes on with a dash", 1800, chain_at_one_who_comes_near, true},
    };
    Fencers fencers(kWzTAVC1, kWzYW2A1);
    for (const auto &c : kCases) {
        fencers.face(c.apart);
        // Both gather over all 60 frames. A case in which nothing should get through must still
        // show that the machine struck, or it would pass by doing nothing.
        bool open = false, struck = false;
        for (fencers.frame = 0; fencers.frame < 60; fencers.frame++) {
            c.stage(fencers);
            fencers.run();
            struck |= fencers.own.status & kWzStriking;
            // Counts a hit only if the guard bit isn't set with it: with both bits the masked
            // value differs from kWzHit, and so it does with none.
            open |= (fencers.other.status & (kWzHit | kWzHitOnGuard)) == kWzHit;
        }
        EXPECT_TRUE(struck) << c.what;
        EXPECT_EQ(open, c.hurts) << c.what;
    }
}

// With hot thrusters there is no dash, so the chain itself has to get there.
TEST(Blows, AChainReachesOneWhoGivesGround) {
    Fencers fencers(kWzTAVC1, kWzQOVA1);
    fencers.face(300);
    // until() gets no stage here, so the condition plays it as well: it sets the heat, the enemy's
    // retreat and the attack key again each time it is asked.
    const auto is_hit = [&] {
        fencers.own.vernier = fencers.own.vernier_max;
        fencers.other.move = {0, 0, 1, 0};
        presses_on(fencers);
        return fencers.other.status & kWzHitByBlow;
    };
    EXPECT_GE(fencers.until(40, is_hit), 0);
    EXPECT_EQ(fencers.own.act.blow, kBlowNormal);
}

TEST(Blows, StopTheStrokeOfAllButAColossus) {
    for (const auto &[type, goes_on] : {std::pair{kWzYW2A1, false}, {kWzHEBA1, true}}) {
        Fencers fencers(kWzTAVC1, type);
        fencers.face(160);
        bool strikes = false;
        // Looks for a blow that lands on one who was already striking when last asked. It returns
        // before it changes anything, so the status that is checked afterwards is the one right
        // after the hit.
        const auto is_struck_striking = [&] {
            if (strikes && fencers.other.status & kWzHitByBlow)
                return true;
            strikes = fencers.other.status & kWzStriking;
            // Renewed each time, so that the enemy's blows don't break off the machine's own
            // chain.
            fencers.own.damage_wait = 2;
            fencers.press(fencers.other, kReqAttack);
            presses_on(fencers);
            return false;
        };
        EXPECT_GE(fencers.until(240, is_struck_striking), 0) << GmWzInfo[type].name;
        EXPECT_EQ(bool(fencers.other.status & kWzStriking), goes_on) << GmWzInfo[type].name;
    }
}
