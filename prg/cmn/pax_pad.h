// Pad input: once per frame both ports are read into `paxPad`, which is all that game code looks at. The
// reader settles the pad's mode on its own, one request per frame.
#pragma once
#include <cstdint>

enum : uint32_t {
    PAD_L2 = 0x0001,
    PAD_R2 = 0x0002,
    PAD_L1 = 0x0004,
    PAD_R1 = 0x0008,
    PAD_TRIANGLE = 0x0010,
    PAD_CIRCLE = 0x0020,
    PAD_CROSS = 0x0040,
    PAD_SQUARE = 0x0080,
    PAD_SELECT = 0x0100,
    PAD_L3 = 0x0200, // the sticks' own buttons
    PAD_R3 = 0x0400,
    PAD_START = 0x0800,
    PAD_UP = 0x1000,
    PAD_RIGHT = 0x2000,
    PAD_DOWN = 0x4000,
    PAD_LEFT = 0x8000,
};

// The values of _paxPAD::mode.
enum { PAD_DIGITAL, PAD_ANALOGUE, PAD_PRESSURE, PAD_NONE, PAD_CHANGING };

struct _paxPAD {
    // The frame's input; all zero while no pad can be read.
    uint32_t data; // held
    uint32_t trig; // pressed in this frame
    uint32_t unpu; // released in this frame
    uint32_t rep;  // pressed, and the timed pulses of the repeat set's buttons
    // How hard a button is pressed, from 0 to 1. The L fields are the direction buttons; the R fields are
    // triangle (up), cross, square and circle.
    float powLup, powLdown, powLleft, powLright, powRup, powRdown, powRleft, powRright;
    float powL1, powR1, powL2, powR2;
    float dxL, dyL, dxR, dyR; // -1 to just under 1; y is down
    float rotL, rotR;         // -pi to pi from x towards y; 2 pi for a centred stick
    float powL, powR;         // how far, whatever the direction

    // Each pressure is multiplied by its factor.
    float adjustPowLup, adjustPowLdown, adjustPowLleft, adjustPowLright;
    float adjustPowRup, adjustPowRdown, adjustPowRleft, adjustPowRright;
    float adjustPowL1, adjustPowR1, adjustPowL2, adjustPowR2;

    int compLStick, compRStick; // the stick also presses direction (left) or symbol (right) buttons

    // Buttons repeat by one timer for the whole set. Times are vertical blanks.
    float repCnt, firstWait, contWait, contMinWait;
    float nowWait; // 0 until the first delay is over
    float contAcc; // what the interval loses per frame
    uint32_t fRepButton;

    int mode, lock;
    int adjustStick; // dead zone, of 128
    int reqMode, reqLock, reqStep, reqOn;
    int retryCnt; // how often a digital pad will still be asked to go analogue

    int actAllow; // vibration: 1 allowed, 0 off, -1 to be stopped
    int actInit;  // 2 ask for the actuators, 1 wait for their alignment, 0 ready
    int actTime;  // frames left; -1 without end
    int actNum;
    int actFunc[6], actSub[6], actSize[6], actCurr[6];
    int actNComb;
    uint8_t actComb[8];
    uint8_t actDirect[8]; // what the motors are sent
};
extern _paxPAD paxPad[2];

void paxPadStart();
void paxPadInit();
void paxPadRead(); // process function

// MODE is 0 to 2 and LOCK is 0 or 1. For either, -1 keeps the present value.
void paxPadSetMode(int PAD_IDX, int MODE, int LOCK);
void paxPadGetMode(int PAD_IDX, int *pMODE, int *pLOCK);

void paxPadActOn(int PAD_IDX, int SW);
// Switches the small motor on or off (A0) and sets the large one's strength (A1) for TIME frames. A TIME of 0
// stops them, and -1 holds until the next call.
void paxPadActDualShock(int PAD_IDX, int A0, int A1, int TIME);

void paxPadAdjStick(int PAD_IDX, int GAP);
void paxPadAdjPressPow(int PAD_IDX, float POW, uint32_t FLG);
void paxPadSetRepeatButton(int PAD_IDX, uint32_t F_REP_BTN);
// Sets the first delay and the interval of repeats, in vertical blanks. An F_WAIT below 0 chooses the usual
// ones, which grow faster.
void paxPadSetRepeat(int PAD_IDX, float F_WAIT, float C_WAIT);
void paxPadCompStick(int PAD_IDX, int L_SW, int R_SW);
