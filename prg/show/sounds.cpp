// The disc's sounds, with their numbers on the screen.
#include "disc/files.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/ctk_prim.h"
#include "prg/cmn/pax_pad.h"
#include "prg/show/show.h"
#include <cmath>
#include <cstdio>
#include <unistd.h>

static void show_number(int frame, int number) {
    static TK_COUNTER counter;
    if (frame == 0) {
        load_textures(FILE_IND_ST_XTS);
        TkInitCounter(&counter, 0, 9999, 3, kPriDrawn | kPriBlend | kPriUnsorted | kPriNearest);
        TkSetColorCounter(&counter, 0x80808080);
        TkSetPosSizeCounter(&counter, -84, -21, 28, 42);
    }
    TkSetCounter(&counter, uint32_t(number));
    TkAddCounter(&counter);
}

static void begin(int pattern) {
    CikStageSetting(pattern);
    CikSetTimeCounter(&CmnVSyncCnt);
}

void show_stream(int frame) {
    static int stream;
    if (frame == 0) {
        begin(0);
        std::sscanf(shown_file, "S%d", &stream);
        CikSDStream_start(stream, 1);
    }
    CikSoundMain();
    show_number(frame, stream);
}

void show_effects(int frame) {
    static int number, last;
    static bool chosen;
    if (frame == 0) {
        int stage = 0;
        std::sscanf(shown_file, "STGSE%d", &stage);
        begin(stage / 10 + 1);
        last = ikgSEData[0].data_num - 1;
        number = -1;
    }
    CikSoundMain();
    int step = 0;
    if (paxPad[0].rep & (PAD_LEFT | PAD_RIGHT)) {
        chosen = true;
        step = paxPad[0].rep & PAD_LEFT ? -1 : 1;
    } else if (!chosen && frame % 60 == 0) {
        step = number < last;
    }
    if (step) {
        CikSE_alloff();
        do
            number = (number + step + last + 1) % (last + 1);
        while (!ikgSEData[0].data[number].key);
    }
    if (step || paxPad[0].trig & PAD_CIRCLE)
        CikSE_on2(number, 1, nullptr, nullptr);
    show_number(frame, number);
}

// The jet goes round once in four seconds, near on the right and far on the left.
static void fly(int frame, float (&at)[4], float (&moves)[4]) {
    constexpr float kTurn = float(2 * M_PI / 120), kRadius = 1600, kAside = -900;
    const float angle = float(frame) * kTurn;
    at[0] = kAside + kRadius * std::cos(angle);
    at[2] = kRadius * std::sin(angle);
    moves[0] = -kRadius * kTurn * std::sin(angle);
    moves[2] = kRadius * kTurn * std::cos(angle);
}

void show_sound_scene(int frame) {
    enum { JET = 1, TALK = 116, URGENT = 125, MUSIC = 79 };
    static float at[4], moves[4];
    static const struct {
        int second;
        void (*happens)();
    } kScript[] = {
        {0, [] { CikSE_on2(SE_JET, JET, at, moves); }},
        {8, [] { CikSE_off(SE_JET, JET); }},
        {9, [] { CikVOICE_start(TALK, 0); }},
        {10, [] { CikVOICE_start(URGENT, 0); }}, // It cuts the other off.
        {11, [] { CikVOICE_start(TALK, 0); }},   // It waits for its turn.
        {18, [] { CikSDStream_start(MUSIC, 0); }},
        {19, [] { CikSE_on2(SE_JET, JET, at, moves); }},
        {22, CikSoundPause},
        {24, CikReleaseSoundPause},
        {27, CikAllSoundStop},
        {28, [] { _exit(0); }},
    };
    if (frame == 0)
        begin(2);
    fly(frame, at, moves);
    for (const auto &step : kScript)
        if (frame == 30 * step.second)
            step.happens();
    CikSoundMain();
    show_number(frame, frame / 30);
}
