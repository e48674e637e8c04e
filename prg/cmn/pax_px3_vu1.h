// Vector unit 1's part in drawing models: what lies where in its memory, and its program.
#pragma once
#include "console/vu.h"
#include "prg/cmn/px3.h"
#include <cstddef>
#include <cstdint>

using Px3GifTag = uint64_t[2];

// What an object sends, as far as it has it.
struct Px3ObjectMemory {
    int32_t mFLG[4]; // two 16-bit halves
    VECTOR mBASE_POS;
    MATRIX mLW_MTX;
    struct {
        float s_ofs, t_ofs;
        int32_t dlgt_ns, _pjIdx;
    } mSPEC;
    VECTOR mCOLOR;
    MATRIX mUSER_MTX; // with kPx3Adjust
    VECTOR mLLM[3], mLCM[3], mAMBI;
    VECTOR mPLGT_POS[3], mPLGT_COL[3];
};

// From address 0 of the unit's memory on.
struct _paxPx3VUMEM {
    // For each window.
    VECTOR mGS_MIN, mGS_MAX;   // bounds of X, Y and w; z: fog = mGS_MAX.z + mGS_MIN.z * w
    uint32_t mPLGT_JMP[8][4];  // the last word: address of the routine for these point lights, one bit each
    Px3GifTag mGIF_TEX0;       //
    Px3GifTag mGIF_GT3_FON[2]; // triangles with fog, solid and blended
    Px3GifTag mGIF_GT3_FOFF[2];
    Px3GifTag mGIF_G3_FON[2]; // without texture
    Px3GifTag mGIF_G3_FOFF[2];
    Px3GifTag mXG_DUMMY; // nothing: ends a packet
    MATRIX mWS_MTX, mWC_MTX, mCS_MTX;
    VECTOR mWIN_LLM[3]; // a normal's image: its products with the directions to the three lights
    VECTOR mWIN_LCM[3], mWIN_AMBI;
    VECTOR mWIN_PLGT_POS[3], mWIN_PLGT_COL[3];

    Px3ObjectMemory object;

    // The program's own.
    VECTOR unused[5];
    MATRIX mLS_MTX, mWL_MTX, mLC_MTX; // from the object to the screen and to clip space; from the world to it
    struct {
        uint32_t buffer;  // 0 to 2
        uint16_t in, out; // next quadwords: of the stream, and for the synthesizer
        uint16_t clip;    // the triangle that waits to be clipped; 0: none
        uint8_t bothSides;
        uint8_t fog, blend; // of the object's tags
        uint8_t unused[3];
    } mMPRIM;
    Px3GifTag mGIF_GT3;
    VECTOR unused2[39];

    VECTOR screen[kPx3BatchVertices];     // x, y, z, 1/w
    VuQuad vertex[kPx3BatchVertices];     // as the batch brings them; the last word becomes fog and marks
    VuQuad xyzf[kPx3BatchVertices];       // what the synthesizer takes
    VECTOR toLight[3][kPx3BatchVertices]; // unit vectors, shorter where the light has grown weak
    VuQuad scissored[68];                 // a clipped triangle's packet
    VuQuad buffer[3][148];
};
static_assert(offsetof(_paxPx3VUMEM, object) == 45 * 16 && offsetof(_paxPx3VUMEM, mLS_MTX) == 75 * 16 &&
              offsetof(_paxPx3VUMEM, screen) == 128 * 16 &&
              offsetof(_paxPx3VUMEM, vertex) == kPx3Vertices * 16 &&
              offsetof(_paxPx3VUMEM, buffer) == kPx3Buffer[0] * 16 &&
              sizeof(_paxPx3VUMEM) == sizeof VectorUnit::memory);

extern const VuEntry paxVu1Px3[];
extern const VuEntry *const paxVu1Px3_end;

// Where its routines lie once it is loaded to address 0: the object's set-up, and the commands of a model's
// lists. The vertices' is the first.
constexpr uint32_t kObjectInitialize = 2;
extern uint32_t _mpg_addr_tbl[PX3_COMMANDS];

// Fills the addresses, and what never changes of a window's constants.
void _paxPx3Vu1Init(_paxPx3VUMEM &constants);
