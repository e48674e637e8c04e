#include "prg/cmn/pax_pad.h"
#include "console/pad.h"
#include "prg/cmn/pax_crd.h"
#include "prg/cmn/pax_crt.h"
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>

constexpr int kPorts = 2, kSlot = 0, kRetries = 30;
constexpr int kDigitalId = 4, kAnalogueId = 7;
constexpr uint32_t kDirections = PAD_UP | PAD_RIGHT | PAD_DOWN | PAD_LEFT;
constexpr float kCentred = 6.2831855f;

_paxPAD paxPad[kPorts];
static bool _fInitilized;

// The buttons that tell their pressure, in the order of the pad's report.
static const struct {
    uint32_t button;
    float _paxPAD::*pow, _paxPAD::*adjust;
} kPressures[] = {
    {PAD_RIGHT, &_paxPAD::powLright, &_paxPAD::adjustPowLright},
    {PAD_LEFT, &_paxPAD::powLleft, &_paxPAD::adjustPowLleft},
    {PAD_UP, &_paxPAD::powLup, &_paxPAD::adjustPowLup},
    {PAD_DOWN, &_paxPAD::powLdown, &_paxPAD::adjustPowLdown},
    {PAD_TRIANGLE, &_paxPAD::powRup, &_paxPAD::adjustPowRup},
    {PAD_CIRCLE, &_paxPAD::powRright, &_paxPAD::adjustPowRright},
    {PAD_CROSS, &_paxPAD::powRdown, &_paxPAD::adjustPowRdown},
    {PAD_SQUARE, &_paxPAD::powRleft, &_paxPAD::adjustPowRleft},
    {PAD_L1, &_paxPAD::powL1, &_paxPAD::adjustPowL1},
    {PAD_R1, &_paxPAD::powR1, &_paxPAD::adjustPowR1},
    {PAD_L2, &_paxPAD::powL2, &_paxPAD::adjustPowL2},
    {PAD_R2, &_paxPAD::powR2, &_paxPAD::adjustPowR2},
};

void paxPadStart() {
    for (int port = 0; port < kPorts; port++)
        scePadPortOpen(port, kSlot);
}

void paxPadInit() {
    for (int port = 0; port < kPorts; port++) {
        paxPad[port] = {};
        paxPad[port].retryCnt = kRetries;
        paxPad[port].actAllow = 1;
        paxPadAdjStick(port, 48);
        paxPadAdjPressPow(port, 1, ~0u);
        paxPadSetRepeatButton(port, kDirections);
        paxPadSetRepeat(port, -1, 0);
        paxPadSetMode(port, PAD_DIGITAL, 0);
    }
    _fInitilized = true;
}

// ---- the pad's mode ----

static void end_change(_paxPAD &pad, int mode, int lock) {
    pad.mode = mode;
    pad.lock = lock;
    pad.reqOn = 0;
}

// Ask for the mode that was requested.
static void request_mode(int port) {
    _paxPAD &pad = paxPad[port];
    int digital = -1, analogue = -1;
    for (int i = scePadInfoMode(port, kSlot, kPadIdTable, -1); i-- > 0;) {
        const int id = scePadInfoMode(port, kSlot, kPadIdTable, i);
        if (id == kDigitalId)
            digital = i;
        if (id == kAnalogueId)
            analogue = i;
    }
    const int wanted = pad.reqMode == PAD_DIGITAL ? digital : analogue;
    if (analogue < 0)
        end_change(pad, PAD_DIGITAL, 0);
    else if (wanted < 0)
        end_change(pad, PAD_ANALOGUE, 0);
    else if (scePadSetMainMode(port, kSlot, wanted, pad.reqLock ? 3 : 1))
        pad.reqStep = 1;
}

// Takes one step of a mode change. Returns false while the pad still works on the last step.
static bool change_mode(int port) {
    _paxPAD &pad = paxPad[port];
    if (pad.reqStep == 0) {
        request_mode(port);
        return true;
    }
    const int request = scePadGetReqState(port, kSlot);
    if (request != kPadDone) {
        if (request == kPadFailed)
            pad.reqStep = 0;
        return false;
    }
    if (pad.reqStep == 2 || pad.reqMode != PAD_PRESSURE)
        end_change(pad, pad.reqMode, pad.reqLock);
    else if (!scePadInfoPressMode(port, kSlot))
        end_change(pad, PAD_ANALOGUE, pad.reqLock);
    else if (scePadEnterPressMode(port, kSlot))
        pad.reqStep = 2;
    return true;
}

// The player can switch the pad between digital and analogue. Returns false when that leaves this frame
// without input.
static bool follow_switch(int port, int id) {
    _paxPAD &pad = paxPad[port];
    if (id == kAnalogueId) {
        if (pad.mode == PAD_ANALOGUE || pad.mode == PAD_PRESSURE)
            return true;
        pad.actInit = 2;
        pad.mode = scePadInfoPressMode(port, kSlot) && scePadEnterPressMode(port, kSlot) ? PAD_PRESSURE
                                                                                         : PAD_ANALOGUE;
        return false;
    }
    if (id == kDigitalId) {
        if (pad.mode != PAD_DIGITAL)
            pad.actInit = 2;
        pad.mode = PAD_DIGITAL;
        return true;
    }
    pad.mode = PAD_NONE;
    return false;
}

// ---- vibration ----

static void align_actuators(int port) {
    _paxPAD &pad = paxPad[port];
    pad.actNum = std::clamp(scePadInfoAct(port, kSlot, -1, 0), 0, 6);
    for (int i = 0; i < pad.actNum; i++) {
        pad.actFunc[i] = scePadInfoAct(port, kSlot, i, kPadFunction);
        pad.actSub[i] = scePadInfoAct(port, kSlot, i, kPadSubFunction);
        pad.actSize[i] = scePadInfoAct(port, kSlot, i, kPadSize);
        pad.actCurr[i] = scePadInfoAct(port, kSlot, i, kPadCurrent);
    }
    std::memset(pad.actComb, 0xFF, sizeof pad.actComb);
    pad.actNComb = 0;
    const int lists = scePadInfoComb(port, kSlot, -1, 0);
    for (int list = 0; list < lists; list++) {
        const int length = std::min(scePadInfoComb(port, kSlot, list, -1), 6);
        pad.actNComb = std::max(pad.actNComb, length);
        for (int i = 0; i < length; i++)
            pad.actComb[i] = static_cast<uint8_t>(scePadInfoComb(port, kSlot, list, i));
    }
    if (pad.actNComb == 0)
        pad.actInit = 0;
    else if (scePadSetActAlign(port, kSlot, pad.actComb))
        pad.actInit = 1;
}

static bool actuators_ready(int port) {
    _paxPAD &pad = paxPad[port];
    if (pad.actInit == 2) {
        align_actuators(port);
        return false;
    }
    if (pad.actInit == 1) {
        const int request = scePadGetReqState(port, kSlot);
        if (request != kPadBusy)
            pad.actInit = request == kPadFailed ? 2 : 0;
        return false;
    }
    return true;
}

static void vibrate(int port) {
    _paxPAD &pad = paxPad[port];
    const bool stop = pad.actAllow == -1;
    if (!stop && (pad.actTime == 0 || pad.actAllow == 0))
        return;
    if (stop)
        pad.actAllow = 0;
    else if (pad.actTime > 0)
        pad.actTime--;
    if (stop || pad.actTime == 0)
        std::memset(pad.actDirect, 0, sizeof pad.actDirect);
    if (pad.actNum > 0)
        scePadSetActDirect(port, kSlot, pad.actDirect);
}

// ---- a frame's input ----

static float deflection(const _paxPAD &pad, uint8_t raw) {
    const int d = raw - 128;
    return std::abs(d) < pad.adjustStick ? 0 : d / 128.0f;
}

static void direction(float dx, float dy, float &rot, float &pow) {
    rot = kCentred;
    pow = 0;
    if (dx == 0 && dy == 0)
        return;
    rot = paxVu0Atan(dy, dx);
    if (rot > kCentred / 2)
        rot -= kCentred;
    pow = paxVu0Sqrt(dx * dx + dy * dy);
}

static uint32_t stick_buttons(float dx, float dy, uint32_t left, uint32_t right, uint32_t up, uint32_t down) {
    return (dx < -0.5f ? left : dx > 0.5f ? right : 0) | (dy < -0.5f ? up : dy > 0.5f ? down : 0);
}

static void count_repeat(_paxPAD &pad) {
    if (!(pad.data & pad.fRepButton)) {
        pad.repCnt = pad.nowWait = 0;
        return;
    }
    pad.repCnt += paxCrtSys.lastVCnt;
    if (pad.nowWait == 0) {
        if (pad.repCnt >= pad.firstWait) {
            pad.repCnt = 0;
            pad.nowWait = pad.contWait;
        }
        return;
    }
    if (pad.repCnt >= pad.nowWait)
        pad.repCnt = 0;
    pad.nowWait = std::max(pad.nowWait - pad.contAcc, pad.contMinWait);
}

static void read_values(int port) {
    _paxPAD &pad = paxPad[port];
    uint8_t raw[kPadReport];
    const bool there = scePadRead(port, kSlot, raw) > 0;
    uint32_t now = there ? (raw[2] << 8 | raw[3]) ^ 0xFFFF : 0;

    pad.dxL = pad.dyL = pad.dxR = pad.dyR = pad.rotL = pad.rotR = pad.powL = pad.powR = 0;
    if (pad.mode == PAD_ANALOGUE || pad.mode == PAD_PRESSURE) {
        if (there) {
            pad.dxR = deflection(pad, raw[4]);
            pad.dyR = deflection(pad, raw[5]);
            pad.dxL = deflection(pad, raw[6]);
            pad.dyL = deflection(pad, raw[7]);
        }
        direction(pad.dxL, pad.dyL, pad.rotL, pad.powL);
        direction(pad.dxR, pad.dyR, pad.rotR, pad.powR);
    }

    for (const auto &p : kPressures) {
        const uint8_t pressure = there ? raw[8 + (&p - kPressures)] : 0;
        pad.*p.pow = pad.mode == PAD_PRESSURE ? std::min(pressure * (pad.*p.adjust) / 255, 1.0f)
                     : now & p.button         ? 0.5f
                                              : 0;
    }

    if (pad.compLStick)
        now |= stick_buttons(pad.dxL, pad.dyL, PAD_LEFT, PAD_RIGHT, PAD_UP, PAD_DOWN);
    if (pad.compRStick)
        now |= stick_buttons(pad.dxR, pad.dyR, PAD_SQUARE, PAD_CIRCLE, PAD_TRIANGLE, PAD_CROSS);

    const uint32_t changed = pad.data ^ now;
    pad.data = now;
    pad.trig = now & changed;
    pad.unpu = ~now & changed;
    pad.rep = (pad.trig & ~pad.fRepButton) | (pad.repCnt == 0 ? now & pad.fRepButton : 0);
    count_repeat(pad);
}

// Tells whether the pad gives input in this frame. Its mode and its motors are settled first.
static bool ready(int port) {
    _paxPAD &pad = paxPad[port];
    const int state = scePadGetState(port, kSlot);
    if (state == kPadDisconnected) {
        end_change(pad, PAD_NONE, 0);
        pad.actInit = 2;
        pad.retryCnt = kRetries;
        std::memset(pad.actDirect, 0, sizeof pad.actDirect);
    }
    if (state != kPadFound && state != kPadStable)
        return false;
    const int extended = scePadInfoMode(port, kSlot, kPadExtendedId, 0);
    const int id = extended > 0 ? extended : scePadInfoMode(port, kSlot, kPadId, 0);
    if (id == 0 || (pad.reqOn && change_mode(port)))
        return false;
    return (pad.lock || follow_switch(port, id)) && actuators_ready(port);
}

void paxPadRead() {
    for (int port = 0; port < kPorts; port++) {
        _paxPAD &pad = paxPad[port];
        if (_fInitilized && ready(port)) {
            vibrate(port);
            read_values(port);
        } else {
            std::memset(&pad, 0, offsetof(_paxPAD, adjustPowLup));
        }
    }
    for (int port = 0; port < kPorts; port++)
        if (paxPad[port].mode == PAD_DIGITAL && paxPad[port].retryCnt > 0) {
            paxPadSetMode(port, PAD_PRESSURE, 0);
            paxPad[port].retryCnt--;
        }
}

// ---- settings ----

void paxPadSetMode(int PAD_IDX, int MODE, int LOCK) {
    _paxPAD &pad = paxPad[PAD_IDX];
    if (MODE != -1)
        pad.reqMode = MODE;
    else if (pad.mode != PAD_CHANGING)
        pad.reqMode = pad.mode == PAD_NONE ? PAD_DIGITAL : pad.mode;
    pad.reqLock = LOCK != -1 ? LOCK : pad.lock;
    pad.reqStep = 0;
    pad.mode = PAD_CHANGING;
    pad.actInit = 2;
    pad.reqOn = 1;
}

void paxPadGetMode(int PAD_IDX, int *pMODE, int *pLOCK) {
    if (pMODE)
        *pMODE = paxPad[PAD_IDX].mode;
    if (pLOCK)
        *pLOCK = paxPad[PAD_IDX].lock;
}

void paxPadActOn(int PAD_IDX, int SW) {
    paxPad[PAD_IDX].actAllow = SW ? 1 : -1;
    if (!SW)
        paxPadSetMode(PAD_IDX, -1, -1);
}

void paxPadActDualShock(int PAD_IDX, int A0, int A1, int TIME) {
    _paxPAD &pad = paxPad[PAD_IDX];
    const bool off = TIME == 0 || TIME < -1;
    pad.actDirect[0] = off ? 0 : static_cast<uint8_t>(A0);
    pad.actDirect[1] = off ? 0 : static_cast<uint8_t>(A1);
    pad.actTime = off ? 1 : TIME == -1 ? -1 : TIME + 1;
}

void paxPadAdjStick(int PAD_IDX, int GAP) {
    paxPad[PAD_IDX].adjustStick = GAP;
}

void paxPadAdjPressPow(int PAD_IDX, float POW, uint32_t FLG) {
    for (const auto &p : kPressures)
        if (FLG & p.button)
            paxPad[PAD_IDX].*p.adjust = POW;
}

void paxPadSetRepeatButton(int PAD_IDX, uint32_t F_REP_BTN) {
    paxPad[PAD_IDX].fRepButton = F_REP_BTN;
}

void paxPadSetRepeat(int PAD_IDX, float F_WAIT, float C_WAIT) {
    _paxPAD &pad = paxPad[PAD_IDX];
    if (F_WAIT < 0) {
        pad.firstWait = 24;
        pad.contWait = 10;
        pad.contMinWait = 4;
        pad.contAcc = 0.2f;
        pad.nowWait = 0;
    } else {
        pad.firstWait = F_WAIT;
        pad.contWait = pad.contMinWait = C_WAIT;
        pad.contAcc = 0;
    }
}

void paxPadCompStick(int PAD_IDX, int L_SW, int R_SW) {
    paxPad[PAD_IDX].compLStick = L_SW;
    paxPad[PAD_IDX].compRStick = R_SW;
}
