// The sound effects by number: their places in the tables of the stages' effects. Numbers that aren't here
// are free.
#pragma once

enum SE_NUMBER {
    // Screens
    SE_CURSOR = 0,
    SE_DECIDE = 1,
    SE_BACK = 2,
    SE_RADIO = 5,      // somebody begins to speak
    SE_PAGE = 6,       // the next page, the next picture
    SE_NO_SUPPORT = 7, // nobody answers the call
    SE_LOCK = 8,       // the sight holds a target
    SE_NO_WEAPON = 9,  // there is no other weapon to change to
    SE_MACHINE = 36,   // a machine is shown
    SE_REFUSED = 39,
    SE_OPEN = 42, // a submenu or a dialog opens
    SE_CLOSE = 43,

    // Weapons, as they are fired
    SE_GUN = 10,
    SE_CANNON = 11,
    SE_BEAM = 12,
    SE_MISSILE = 14,
    SE_BAZOOKA = 15,
    SE_MEGA_BEAM = 16, // a heavy beam, after it has charged
    SE_VULCAN = 17,
    SE_THROW = 22,
    SE_RELOAD = 23,
    SE_BLADE_ON = 25,
    SE_BLADE_SWING = 26,
    SE_BLADE_OFF = 27,
    SE_ARM_SWING = 28,
    SE_WHIP = 51,

    // What they hit
    SE_ROUND_HIT = 18,
    SE_BLAST = 19,      // on the ground, in the air
    SE_BLAST_BODY = 20, // on a machine
    SE_BLAST_LAST = 21, // a machine blows up
    SE_SLAM = 24,       // a heavy piece strikes, without a blast
    SE_GUARD = 29,
    SE_CLASH = 59, // a blade is caught by a shield
    SE_BLOW = 30,  // blade, arm or foot
    SE_SHOCK = 44,
    SE_SHELL = 48, // flies by
    SE_SPLASH = 49,
    SE_BIG_SPLASH = 50,
    SE_FIELD = 85, // the field of lightning under an aircraft; loops

    // Machines
    SE_BOOST = 31,
    SE_THRUST = 32, // loops
    SE_JUMP = 33,
    SE_LAND = 34,
    SE_SERVO = 35,
    SE_STEP = 37,
    SE_BIG_SERVO = 38,
    SE_CHANGE = 40, // the weapon in hand is changed
    SE_FALL = 41,
    SE_TOPPLE = 58, // a tree, a pole or a fence falls
    SE_TRACKS = 45, // loops
    SE_HOVER = 53,  // loops
    SE_WADE = 56,
    SE_PADDLE = 57,
    SE_SAND_STEP = 86,

    // The field, all of them loops
    SE_ROTOR = 46,
    SE_JET = 47,
    SE_SHIP = 54,
    SE_ENGINE = 62,
    SE_ALARM = 64,
};

// The streams that the menus play.
enum { MUSIC_TITLE = 81, MUSIC_MENU = 84 };
