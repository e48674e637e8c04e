// A mission's script and the machines that play in it, as the interpreter (flow/gmevent) reads them.
// stages/script.h is how they are written.
#pragma once
#include "prg/gm/stages/def/ai.h"
#include "prg/gm/strength.h"
#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

// ---- Machines ----

// A place on the ground.
struct POINT {
    float x, z;
};

// A machine starts on the first point.
struct ROUTE {
    POINT pos[12] = {};
    int num = 0;

    constexpr ROUTE() = default;
    constexpr ROUTE(float x, float z) : pos{{x, z}}, num(1) {}
    constexpr ROUTE(POINT at) : ROUTE(at.x, at.z) {}
    constexpr ROUTE(std::initializer_list<POINT> points) {
        for (const POINT &point : points)
            pos[num++] = point;
    }
    constexpr std::span<const POINT> points() const { return {pos, size_t(num)}; }
};

enum AI_TYPE : int8_t {
    AI_NONE,
    AI_DEFENDS,      // its starting place, within the radius ai_fl[0]
    AI_FOLLOWS,      // `leader`, ai_fl[0] to its right and ai_fl[1] ahead
    AI_FOLLOWS_SLOT, // the same for the slot ai_prm
    AI_WALKS,        // its route
};
constexpr int AI_FIRST_TARGET = 20; // in place of a slot: the first entry of the field's target list

// Pilots that the engine knows. The saved skill of the two wingmen chooses among their characters.
constexpr int kPilotZud = 1, kPilotWox = 2, kPilotPartner = 19;

constexpr int kNoMachine = -1;

// A machine's appearance in the mission; or, without a type, a place and orders that the script lends to one.
struct ENTRY {
    int type = kNoMachine; // WZ_TYPE. Entry 0 is the player, whatever it says here.
    int pilot = 0;
    float ang = 0;   // the heading, unless a route gives one
    int rootnum = 0; // the script may choose among several routes
    ROUTE root[4] = {};
    std::span<const WZCHAR> wz_char = {};
    const AI_PRESET *ai_pat = nullptr;
    AI_TYPE ai_type = AI_NONE;
    const ENTRY *leader = nullptr;
    int ai_prm = 0;
    float ai_fl[2] = {};
    STRENGTH strength = {};

    // The points that it comes by: who doesn't walk stays at the first.
    constexpr std::span<const POINT> way(const ROUTE &route) const {
        return route.points().first(size_t(ai_type == AI_WALKS ? route.num : std::min(route.num, 1)));
    }
};

// An entry needs a free slot of its type, so the slots say how many of a type can be on the field at once.
// Slot 0 is the player's, 1 to 3 are the allies', 4 to 10 the enemies'.
struct SLOT {
    int type = kNoMachine; // WZ_TYPE; slot 0 has the type that the player has chosen
    bool foot_missiles = false;
};

struct CAST {
    std::array<SLOT, 12> slot = {};
    STRENGTH enemies = {};          // Where they come in crowds, each hurts less.
    bool searched_downward = false; // an entry takes the highest free slot, not the lowest
};

// ---- Commands ----

// A tag opens a block: first its conditions, then its actions. In every frame the blocks are tried from the
// first, until one of them runs to its end; that one is done, and never runs again.
//
// Beside each code stand its parameters. `entry` and `fl` are places in the script's tables, `serial` is a
// field unit, `relation` an EVE_RELATION, and `off` is 0 for a bit that is set and 1 for one that is clear.
//
// The interpreter (flow/gmevent.cpp) has a case for each, or the compiler warns.
enum EVE_CHECK : uint8_t {              // what a block waits for
    EVE_CHK_TIME = 0x00,                // minutes, seconds, 1 reached or 0 not yet
    EVE_CHK_LCTIME = 0x01,              // the same since the last end code
    EVE_CHK_WKTIME = 0x02,              // the same of the work timers: four codes
    EVE_CHK_WZ_NUM = 0x06,              // count, relation, side
    EVE_CHK_WZ_LIFE = 0x07,             // entry, per cent, relation
    EVE_CHK_WZ_ENTRY2 = 0x08,           // entry, side: the side is under its limit, and a slot is free
    EVE_CHK_WZ_DOA = 0x09,              // entry, 1 on the field or 0 destroyed
    EVE_CHK_WZ_TYPE_NUM = 0x0A,         // type, count, relation
    EVE_CHK_WZ_TYPE = 0x0B,             // entry, type, 1 differs
    EVE_CHK_WZ_LOCK_WZ = 0x0C,          // entry, the entry that it has locked
    EVE_CHK_WZ_LOCK_UNIT = 0x0D,        // entry, the serial that it has locked
    EVE_CHK_WZ_LOCK_UNITTYPE = 0x0E,    // entry, locks this type of field unit, 1 another
    EVE_CHK_WZ_RIDE_WZ = 0x0F,          // entry, the entry that it stands on
    EVE_CHK_WZ_STATUS = 0x10,           // entry, bit, off
    EVE_CHK_UNIT_LIFE = 0x11,           // serial, per cent, relation
    EVE_CHK_UNIT_DOA = 0x12,            // serial, 1 whole or 0 destroyed
    EVE_CHK_UNIT_HUVKILL = 0x13,        // fighters that the player has shot down
    EVE_CHK_UNIT_LIVE_NUM = 0x14,       // first serial, serials, exactly so many alive
    EVE_CHK_UNIT_LIVE_NUM_OVER = 0x15,  // at least
    EVE_CHK_UNIT_LIVE_NUM_UNDER = 0x16, // at most
    EVE_CHK_WZ_HIT = 0x17,              // entry, EVE_HIT
    EVE_CHK_WZ_HIT_WZ = 0x18,           // entry, EVE_HIT, by this entry
    EVE_CHK_WZ_HIT_UNIT = 0x19,         // entry, EVE_HIT, by this serial
    EVE_CHK_WZ_ATC_WZTYPE = 0x1A,       // entry, hit by this type or EVE_PLAYERS_TYPE, 1 by another
    EVE_CHK_WZ_ATC_UNITTYPE = 0x1B,     // entry, hit by this type of field unit, 1 by another
    EVE_CHK_WZ_ATC_BULTYPE = 0x1C,      // entry, shot by this weapon id (two bytes)
    EVE_CHK_RNG_WZ_WZ = 0x1D,           // entry, entry, fl: at most so far apart
    EVE_CHK_RNG_WZ_UNIT = 0x1E,         // entry, serial, fl
    EVE_CHK_RNG_UNIT_UNIT = 0x1F,       // serial, serial, fl
    EVE_CHK_RNG_WZ_BUIL = 0x20,         // entry, building, fl
    EVE_CHK_WZ_AREA = 0x21,             // entry, fl (x, y, z, radius), 0 inside or 1 outside
    EVE_CHK_UNIT_AREA = 0x22,           // serial, fl, the same
    EVE_CHK_WZ_LINE = 0x23,             // entry, fl, axis + 10 * relation
    EVE_CHK_UNIT_LINE = 0x24,           // serial, fl, the same
    EVE_CHK_STG02_00 = 0x25,    // first serial, serials: one of them fires at the player, who flies high
    EVE_CHK_BUIL_DOA = 0x26,    // building, 1 stands or 0 destroyed
    EVE_CHK_BUIL_BREAK = 0x27,  // building, damage state
    EVE_CHK_BUIL_HP = 0x28,     // building, per cent, relation
    EVE_CHK_TARGET_LEFT = 0x29, // count, 1 of QUIR's buildings or 0 of VORX's
    EVE_CHK_FLAG = 0x2A,        // bit, off, EVE_FLAGS
    EVE_CHK_STEP = 0x2B,        // step
    EVE_CHK_RANK = 0x2C,        // rank of the player's machine, relation
    EVE_CHK_VOICE = 0x2D,       // 1 silence or 0 a voice; the blast of the player's machine is one, too
};

enum EVE_ACTION : uint8_t {     // what it does then
    EVE_SET_PROC = 0x2E,        // END_CODE
    EVE_SET_WZSET = 0x2F,       // entry, EVE_ROUTE, fl: it enters
    EVE_SET_WZDEL = 0x30,       // entry
    EVE_SET_WZDEL_ALL = 0x31,   // side
    EVE_SET_WZENTRY = 0x32,     // limit, side
    EVE_SET_WZPOS = 0x33,       // entry, to the place of this entry
    EVE_SET_WZAI = 0x34,        // entry, gets the orders of this entry
    EVE_SET_WZFLAG = 0x35,      // entry, bit, off
    EVE_SET_WZSTFLAG = 0x36,    // entry, bit of its status, off
    EVE_SET_WZBEL = 0x37,       // entry, side
    EVE_SET_VYRE = 0x38,        // entry, 1 on
    EVE_SET_WZDEAD = 0x39,      // entry
    EVE_SET_UNITSET = 0x3A,     // first serial, serials, 0 active or 1 stopped
    EVE_SET_UNITDEL = 0x3B,     // first serial, serials
    EVE_SET_UNIT_STATUS = 0x3C, // serial, bit, off
    EVE_SET_UNIT_ATTR = 0x3D,   // serial, bit, off
    EVE_SET_UNIT_BREAK = 0x3E,  // serial
    EVE_SET_BGMNEXT = 0x3F,     // stream (two bytes)
    EVE_SET_BGMSET = 0x40,      // stream (two bytes), 1 only once
    EVE_SET_BGMSTOP = 0x41,     //
    EVE_SET_VOICESET = 0x42,    // stream (two bytes)
    EVE_SET_FLAGSET = 0x43,     // bit, off, EVE_FLAGS
    EVE_SET_STEP = 0x44,        // step
    EVE_SET_MASK = 0x45,        // a mask of the lowest eight bits, off, EVE_FLAGS
    EVE_CLEAR_WKTIMER = 0x46,   // timer
    EVE_SET_BUIL = 0x47,        // building, display number, 1 its body alone
    EVE_SE_SET = 0x48,          // channel, effect, fl (x, y, z) or EVE_NOWHERE
    EVE_SE_CUT = 0x49,          // channel
    EVE_SET_AREA = 0x4A,        // set of area boxes
    EVE_SET_TVY = 0x4B,         // three entries
    EVE_SET_TVY_TRG = 0x4C,     // the entry that they attack
    EVE_SET_ASSULT = 0x4D,      // entry, its target
    EVE_CMD_DUMMY = 0x4E,       // nothing
};

enum EVE_MARK : uint8_t {
    EVE_CMD_JMP_DONE = 0x4F, // label, distance from its block's tag (two bytes); its block is done
    EVE_CMD_JMP = 0x50,      // the same; its block stays open
    EVE_CMD_TAG = 0x51,      // label, the block's number, its length
    EVE_CMD_END = 0x52,
};

enum EVE_RELATION { EVE_AT_LEAST, EVE_AT_MOST, EVE_EQUAL };

// A hit of this frame: one of the first three, plus one of the others.
enum EVE_HIT { EVE_ANY_HIT = 0, EVE_SHOT = 10, EVE_BLOW = 20, EVE_ON_BODY = 1, EVE_ON_SHIELD = 2 };

// Which of an entry's routes is taken, by where the player is.
enum EVE_ROUTE {
    EVE_FIRST_ROUTE = 0,
    EVE_DROPS_IN = 2,   // the first, from the air
    EVE_BY_QUARTER = 9, // 1 for an x over the first float, and 2 more for a z under the second
    EVE_BY_X = 10,      // the second for an x of at most the float
    EVE_BY_Z = 11,      // the same of z
};

enum EVE_FLAGS {
    EVE_WORK_FLAGS,
    EVE_STATE_FLAGS,
    EVE_STORY_FLAGS, // tested in the save, and set in the result
    EVE_RESULT_FLAGS,
    EVE_LICENCE_FLAGS, // only tested, as is the next
    EVE_FIELD_FLAGS,
};
// Bits of the state flags; and the work flag that is set from the start in a stage's other mission.
constexpr int EVE_WAITS_FOR_VOICES = 0, EVE_HOLDS_RADIO = 1, EVE_ALTERNATIVE = 0;
constexpr int EVE_PLAYERS_TYPE = 255, EVE_NOWHERE = 255;
constexpr int kEveBlocks = 128, kEveTimers = 4, kEveBuildings = 4, kEveChannels = 4;

struct EVE_CMD {
    uint8_t cmd; // EVE_CHECK, EVE_ACTION or EVE_MARK
    uint8_t prm[3];
};

struct SCRIPT {
    EVE_CMD tbl[384] = {};
    float fltbl[16] = {};
    const ENTRY *wzentry[32] = {};
    int wzentry_num = 0;

    constexpr std::span<const ENTRY *const> entries() const { return {wzentry, size_t(wzentry_num)}; }
};
