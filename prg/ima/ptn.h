// Pattern files (.PTN): what a machine can do, as timelines of events that play its motions, blend them, and
// tell the rest of the game about it. disc/ writes them; they are used as they are.
//
//     int32_t  n                  patterns; a pattern's number is its place in the next table
//     int32_t  offset[n + 1]      of each timeline, and of the extra block
//     CR_PTN_EVENT[]              for each pattern, anywhere
//     extra block                 16 bytes that nothing reads, then CR_PTN_EXTRA[]
//
// All of it is words of 32 bits, and offsets count bytes from the start of the file.
//
// A timeline's events ascend by `frame`, those of one frame happen in the order of the file, and the last is
// PTN_END. One that ends in frame 0 is empty: there is nothing to play.
//
// A pattern that shows its own motion from the start has PTN_PLAY in frame 0. A change of motion within a
// pattern is a jump of the pose, unless PTN_BLEND comes some frames before PTN_PLAY: then the pose goes over
// into the new motion's first frame in that time.
//
//     0 PTN_PLAY 3    20 PTN_BLEND    30 PTN_PLAY 4    60 PTN_LOOP to 30, 3 passes    61 PTN_END
//
// After a jump the last event up to the frame that it leads to happens again. If that is a PTN_PLAY, the
// motion starts anew; otherwise it goes on.
#pragma once
#include <cstdint>

struct CR_PTN_EVENT {
    int32_t frame; // since the pattern's start
    int32_t type;
    int32_t id;
    int32_t endframe;
};

// The values of CR_PTN_EVENT::type. Each comment says what the event's `id` is. ptn_game.h has the types from
// 0x101 to 0x39b, and 0x500.
enum : int32_t {
    PTN_PLAY = 0x001,        // a motion
    PTN_SHOW = 0x004,        // an object of the model
    PTN_HIDE = 0x005,        //
    PTN_BLEND = 0x006,       // easing: 0 even, 1 ends softly, 2 starts softly, 3 both
    PTN_SE_ON = 0x007,       // a sound effect, which follows the model
    PTN_SE_OFF = 0x008,      //
    PTN_SE_ALLOFF = 0x009,   // every sound effect there is
    PTN_SE_BREAKOFF = 0x00b, // the model's sound effects no longer follow it
    PTN_RESETFLAG_ALL = 0x400,
    PTN_RESETFLAG = 0x401, // 0 to 127
    PTN_SETFLAG = 0x402,   //
    PTN_JUMP = 0x802,      // to a frame
    PTN_EXIT = 0x803,      // to a frame, once the game wants the pattern to leave its loop
    PTN_LOOP = 0x804,      // to a frame; what lies between is played `endframe` times
    PTN_END = 0x80f
};

union CR_PTN_EXTRA { // more values for an event, whose `id` is the record's place
    int32_t i[4];
    float f[4];
};

// Optional, and outside the file: which two actions a motion is, in place of 2 n and 2 n + 1. Entry 0 of the
// table isn't read; that of motion n is n + 1.
struct CR_PTN_MTRANSLATE {
    int32_t act_id;
    int32_t lower_id, upper_id;
    int32_t dummy;
};
static_assert(sizeof(CR_PTN_EVENT) == 16 && sizeof(CR_PTN_EXTRA) == 16 && sizeof(CR_PTN_MTRANSLATE) == 16);
