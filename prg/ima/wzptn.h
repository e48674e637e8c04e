// What a unit's patterns are: their numbers in every unit's pattern file, and the flags by which they tell
// the units' code what happens in them. The recipes in disc/motion say what they look like.
#pragma once

// A unit has these patterns twice: with its first weapon at hand, and, this much further on, with the one for
// close combat. A pattern that makes no sense with a weapon is empty there.
constexpr int kWeaponSetPatterns = 116;

// Patterns lead from standing to standing and end there, but for loops, and where it says otherwise. Machines
// on tracks and those that hover have all of them, too.
enum WZ_PATTERN {
    WZ_STAND,    // a loop
    WZ_WALK,     // a loop. Walk, run and back are as long as each other, and in step: blend_sync leads over
    WZ_RUN,      // a loop
    WZ_STEP_L,   // a leap aside, on the thrusters: its root moves by kStepLength
    WZ_STEP_R,   //
    WZ_JUMP,     // ends in the air
    WZ_FLIGHT,   // a loop
    WZ_LAND,     // begins in the air
    WZ_CROUCH,   // goes on until exit_loop, as the two that follow
    WZ_GUARD,    // this one and the next can also be laid over others: blend_nosync
    WZ_FIRE,     // a shot in every turn of its loop; the weapon is up after kAimFrames
    WZ_STRIKE_1, // a chain: each blow begins where the one before can be left, and its root makes a step
    WZ_STRIKE_2, //
    WZ_STRIKE_3, // the last is WZ_STRIKE_4, below
    WZ_FALL,     // ends on the ground
    WZ_RISE,     // begins there
    WZ_DIE,      // ends as a wreck
    WZ_SHOW,     // a loop, for the model viewer
    WZ_HIT_FRONT,
    WZ_HIT_BACK,
    WZ_HIT_LEFT,
    WZ_HIT_RIGHT,
    WZ_BACK,   // a loop: it walks backwards
    WZ_TURN,   // a loop: it marks time while the game turns it
    WZ_STEP_B, // as the steps aside
    WZ_THROW,  // a layer, with either weapon: lets go in kThrowFrame, and holds the arm out until exit_loop
    WZ_YIELD,  // sinks to the ground, and stays there beaten until exit_loop
    // The blows, from the chain's first on, are in the order of the game's WZ_BLOW. A machine has those that
    // its weapons are made for. Where one begins or ends in the air, the game moves the machine while
    // WZF_THRUST is up.
    WZ_STRIKE_4,
    WZ_DASH,     // a blow at the end of a flight over the ground; WZ_STRIKE_2 can follow
    WZ_SWEEP,    // the same from the side
    WZ_RAM,      // a thrust of the blade or of the whole machine
    WZ_CUT_L,    // out of a step to the left,
    WZ_CUT_L2,   // and once more
    WZ_CUT_R,    //
    WZ_CUT_R2,   //
    WZ_AIR_CUT,  // begins and ends in the air
    WZ_PLUNGE,   // begins in the air, and holds the blade ahead and below until another pattern takes over
    WZ_AIR_DASH, // begins and ends in the air, the blade ahead
    WZ_COUNTER,  // begins behind the guard
    WZ_UPPERCUT, // begins on the ground and ends in the air, with the blade up
    WZ_PATTERNS
};
static_assert(WZ_SHOW == 17 && WZ_PATTERNS <= kWeaponSetPatterns);

// The pattern of a WZ_BLOW.
constexpr int WzBlowPattern(int blow) {
    constexpr int kFirstThree = WZ_FALL - WZ_STRIKE_1;
    return blow < kFirstThree ? WZ_STRIKE_1 + blow : WZ_STRIKE_4 + blow - kFirstThree;
}

constexpr int kAimFrames = 6, kThrowFrame = 8;
constexpr float kStepLength = 450;

// Numbers of pattern flags. Each is up for as long as it says. Layers change only WZF_GUARD and WZF_SHOT: the
// others go on telling what the legs do.
enum WZ_FLAG {
    WZF_FOOT_R, // the foot is on the ground; never for a machine without legs
    WZF_FOOT_L, //
    WZF_LAND,   // both feet have come down from a jump
    WZF_THRUST, // thrusters burn
    WZF_SHOT,   // a shot leaves the weapon
    WZF_GUARD,  // the guard holds
    WZF_FREE,   // another action can take over, as in all loops that don't wait for exit_loop
    WZF_DOWN,   // lies on the ground
    WZ_FLAGS
};
