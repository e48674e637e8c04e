// The pads. Each of the two ports takes one pad with two sticks, pressure in twelve buttons, and two motors:
// a small one that runs or doesn't, and a large one with 256 strengths. The slot is always 0.
//
// A pad starts out digital. Requests to it are done by the next vertical blank.
#pragma once
#include <cstdint>

void scePadPortOpen(int port, int slot);

enum PadState { kPadDisconnected, kPadSearching, kPadFound, kPadExecuting = 5, kPadStable, kPadError };
int scePadGetState(int port, int slot);

enum PadRequest { kPadDone, kPadFailed, kPadBusy };
int scePadGetReqState(int port, int slot);

// A pad can be of the kind 4, which is digital, or 7, which is analogue.
enum PadInfo {
    kPadId,         // This asks what it is now, and gives 0 for no pad.
    kPadExtendedId, // This asks the same of pads with an extended table; others give 0.
    kPadIdTable,    // This asks what it can be, by index; the index -1 gives how many kinds there are.
};
int scePadInfoMode(int port, int slot, PadInfo what, int index);

// The requests return 1 when taken, 0 when there is no pad or it is busy.
// Be what the table has at this index. Lock 3 takes the player's switch for it out of use, 1 doesn't.
int scePadSetMainMode(int port, int slot, int index, int lock);
int scePadInfoPressMode(int port, int slot); // This is 1 if it can tell pressures.
int scePadEnterPressMode(int port, int slot);

// A motor tells what it does, how, its size in bytes (0 for one bit) and its current in mA. The actuator -1
// gives how many motors there are.
enum PadActuator { kPadFunction = 1, kPadSubFunction, kPadSize, kPadCurrent };
int scePadInfoAct(int port, int slot, int actuator, int what);
// Lists of actuator numbers tell which may run together. The list -1 gives how many lists there are, and the
// index -1 how long a list is.
int scePadInfoComb(int port, int slot, int list, int index);
// Six bytes say which actuator each byte of scePadSetActDirect is for, with 0xff for none.
int scePadSetActAlign(int port, int slot, const uint8_t *actuators);
int scePadSetActDirect(int port, int slot, const uint8_t *values);

// This copies the last report and returns its length, or 0 for none. Byte 2 and 3 are the buttons, with
// pressed as 0, 4 to 7 the sticks (right x and y, left x and y; 128 is the middle), 8 to 19 the pressures:
// right, left, up, down, triangle, circle, cross, square, L1, R1, L2, R2.
constexpr int kPadReport = 32;
int scePadRead(int port, int slot, uint8_t *report);
