/*
 * Answers the game's pad calls from the reports in the panel, and writes the motors' strengths
 * back there. Apart from opening a port, the calls go through look(), which first brings the Pad
 * record up to date, so plugging and the analogue switch are noticed only when the program asks. A
 * request changes the record at once, but marks it with the current blank, and until
 * machine::tick() moves on, the pad counts as busy and refuses further requests.
 */
#include "console/pad.h"
#include "console/machine.h"
#include "console/panel.h"
#include <cstring>

namespace {

constexpr int kDigital = 4, kAnalogue = 7;
constexpr int kKinds[] = {kDigital, kAnalogue};

// The small motor and the large one each tell their function, sub-function, size and current.
constexpr int kActuators[2][4] = {{1, 2, 0, 10}, {1, 1, 1, 20}};

struct Pad {
    bool open;
    uint8_t connected, analogue_button; // So they were last seen in the report.
    int kind = kDigital;
    bool pressure, locked;
    uint32_t busy_since; // In this blank it was plugged in or had its last request.
    uint8_t actuators[6] = {0xff, 0xff, 0xff, 0xff, 0xff, 0xff};
};
Pad pads[2];

// This gives the pad after what its player has done to it, or null when there is none.
Pad *look(int port) {
    Pad &pad = pads[port];
    const PadReport &report = machine::panel().pad[port];
    // Each atomic is read once, so the value compared is also the value stored, even if `play`
    // writes in between.
    const uint8_t connected = report.connected, analogue_button = report.analogue_button;
    if (pad.connected != connected) {
        const bool open = pad.open;
        // A newly plugged pad loses its mode, lock and motor assignment; only the port stays open.
        // Taking over the switch's count keeps earlier presses from flipping the new pad.
        pad = {};
        pad.open = open;
        pad.connected = connected;
        pad.analogue_button = analogue_button;
        pad.busy_since = machine::tick();
    }
    if (pad.analogue_button != analogue_button) {
        // The count is noted even when the switch is locked, so such a press has no effect after
        // unlocking either.
        pad.analogue_button = analogue_button;
        if (!pad.locked) {
            pad.kind = pad.kind == kDigital ? kAnalogue : kDigital;
            pad.pressure = false;
        }
    }
    return pad.open && pad.connected ? &pad : nullptr;
}

bool busy(const Pad *pad) {
    return pad->busy_since == machine::tick();
}

// This gives the pad only when it can take a request.
Pad *request(int port) {
    Pad *pad = look(port);
    if (!pad || busy(pad))
        return nullptr;
    pad->busy_since = machine::tick();
    return pad;
}

} // namespace

void scePadPortOpen(int port, int) {
    pads[port].open = true;
    machine::panel().motors[port] = 0;
}

int scePadGetState(int port, int) {
    const Pad *pad = look(port);
    return !pad ? kPadDisconnected : busy(pad) ? kPadExecuting : kPadStable;
}

int scePadGetReqState(int port, int) {
    const Pad *pad = look(port);
    return !pad ? kPadFailed : busy(pad) ? kPadBusy : kPadDone;
}

int scePadInfoMode(int port, int, PadInfo what, int index) {
    const Pad *pad = look(port);
    if (!pad || what == kPadExtendedId)
        return 0;
    if (what == kPadId)
        return pad->kind;
    constexpr int kCount = sizeof kKinds / sizeof *kKinds;
    // Index -1 gives 2, index 0 gives 4, index 1 gives 7, and anything beyond gives 0.
    return index < 0 ? kCount : index < kCount ? kKinds[index] : 0;
}

int scePadSetMainMode(int port, int, int index, int lock) {
    Pad *pad = request(port);
    if (!pad)
        return 0;
    pad->kind = kKinds[index == 1];
    pad->pressure = false;
    pad->locked = lock == 3;
    return 1;
}

int scePadInfoPressMode(int port, int) {
    const Pad *pad = look(port);
    return pad && pad->kind == kAnalogue;
}

int scePadEnterPressMode(int port, int slot) {
    // The kind is checked first, so that a digital pad is refused without becoming busy.
    Pad *pad = scePadInfoPressMode(port, slot) ? request(port) : nullptr;
    if (pad)
        pad->pressure = true;
    return pad != nullptr;
}

int scePadInfoAct(int port, int, int actuator, int what) {
    if (!look(port) || actuator > 1 || what > kPadCurrent)
        return 0;
    return actuator < 0 ? 2 : kActuators[actuator][what - kPadFunction];
}

int scePadInfoComb(int port, int, int list, int index) {
    if (!look(port) || list > 0)
        return 0;
    // The only list holds actuators 0 and 1, so each entry equals its index.
    return list < 0 ? 1 : index < 0 ? 2 : index;
}

int scePadSetActAlign(int port, int, const uint8_t *actuators) {
    Pad *pad = request(port);
    if (pad)
        std::memcpy(pad->actuators, actuators, sizeof pad->actuators);
    return pad != nullptr;
}

int scePadSetActDirect(int port, int, const uint8_t *values) {
    // This uses look() and not request(), so the motors can be set while the pad is busy, and
    // setting them doesn't make it busy.
    const Pad *pad = look(port);
    if (!pad)
        return 0;
    uint32_t motors = 0;
    // With actuators 0 and 1 assigned to the first two bytes, the values 1 and 0x80 give 0xff |
    // 0x8000 = 0x80ff. Bytes assigned to 0xff are ignored.
    for (int i = 0; i < 6; ++i)
        if (pad->actuators[i] == 0)
            motors |= values[i] & 1 ? 0xff : 0;
        else if (pad->actuators[i] == 1)
            motors |= uint32_t{values[i]} << 8;
    machine::panel().motors[port] = motors;
    return 1;
}

int scePadRead(int port, int, uint8_t *to) {
    const Pad *pad = look(port);
    if (!pad)
        return 0;
    const int length = pad->kind == kDigital ? 4 : pad->pressure ? 20 : 8;
    // All 32 bytes are cleared whatever the length, so `to` must have room for them.
    std::memset(to, 0, kPadReport);
    for (int i = 2; i < length; ++i)
        to[i] = machine::panel().pad[port].data[i];
    // The upper half is the kind, the lower the number of byte pairs that follow: 0x41 for
    // digital, 0x73 for analogue, 0x79 with pressures.
    to[1] = uint8_t(pad->kind << 4 | (length - 2) / 2);
    return length;
}
