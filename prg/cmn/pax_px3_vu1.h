// Vector unit 1's part in drawing models: what lies where in its memory, and its program.
#pragma once
#include "console/vu.h"
#include "prg/cmn/px3.h"
#include <cstddef>
#include <cstdint>

using Px3GifTag = uint64_t[2];

// An object sends as much of this as it has.
struct Px3ObjectMemory {
    int32_t mFLG[4]; // The flags come in two 16-bit halves.
    VECTOR mBASE_POS;
    MATRIX mLW_MTX;
    struct {
        float s_ofs, t_ofs;
        int32_t dlgt_ns, _pjIdx;
    } mSPEC;
    VECTOR mCOLOR;
    MATRIX mUSER_MTX; // It is sent only with kPx3Adjust.
    VECTOR mLLM[3], mLCM[3], mAMBI;
    VECTOR mPLGT_POS[3], mPLGT_COL[3];
};

// This is the unit's memory, from address 0 on.
struct _paxPx3VUMEM {
    // These are sent for each window.
    VECTOR mGS_MIN, mGS_MAX;   // These bound x, y and w. The fog is mGS_MAX.z + mGS_MIN.z * w.
    uint32_t mPLGT_JMP[8][4];  // The last word is the address of the routine for each set of point lights.
    Px3GifTag mGIF_TEX0;       //
    Px3GifTag mGIF_GT3_FON[2]; // Each kind of triangle has a tag for solid and one for blended.
    Px3GifTag mGIF_GT3_FOFF[2];
    Px3GifTag mGIF_G3_FON[2]; // These have no texture.
    Px3GifTag mGIF_G3_FOFF[2];
    Px3GifTag mXG_DUMMY; // This empty tag ends a packet.
    MATRIX mWS_MTX, mWC_MTX, mCS_MTX;
    VECTOR mWIN_LLM[3]; // It turns a normal into its products with the directions to the three lights.
    VECTOR mWIN_LCM[3], mWIN_AMBI;
    VECTOR mWIN_PLGT_POS[3], mWIN_PLGT_COL[3];

    Px3ObjectMemory object;

    // The rest is the program's own.
    VECTOR unused[5];
    // They lead from object to screen, from world to object, and from object to clip space.
    MATRIX mLS_MTX, mWL_MTX, mLC_MTX;
    struct {
        uint32_t buffer;  // It counts 0 to 2.
        uint16_t in, out; // These quadwords are read next, and written next for the synthesizer.
        uint16_t clip;    // Unless it is 0, the triangle at this quadword waits to be clipped.
        uint8_t bothSides;
        uint8_t fog, blend, textured; // These choose among the tags.
        uint8_t unused[2];
    } mMPRIM;
    Px3GifTag mGIF_GT3;
    VECTOR unused2[39];

    VECTOR screen[kPx3BatchVertices]; // Each holds x, y, z and 1/w.
    VuQuad vertex[kPx3BatchVertices]; // The batch brings these. The last word becomes fog and marks.
    VuQuad xyzf[kPx3BatchVertices];   // The synthesizer takes these.
    // These are unit vectors, but shorter where the light has grown weak.
    VECTOR toLight[3][kPx3BatchVertices];
    VuQuad scissored[68]; // A clipped triangle's packet is made here.
    VuQuad buffer[3][148];
};
static_assert(offsetof(_paxPx3VUMEM, object) == 45 * 16 && offsetof(_paxPx3VUMEM, mLS_MTX) == 75 * 16 &&
              offsetof(_paxPx3VUMEM, screen) == 128 * 16 &&
              offsetof(_paxPx3VUMEM, vertex) == kPx3Vertices * 16 &&
              offsetof(_paxPx3VUMEM, buffer) == kPx3Buffer[0] * 16 &&
              sizeof(_paxPx3VUMEM) == sizeof VectorUnit::memory);

extern const VuEntry paxVu1Px3[];
extern const VuEntry *const paxVu1Px3_end;

// Once the program is loaded to address 0, the vertices' routine lies there, and the object's set-up and the
// commands of a model's lists at these addresses.
constexpr uint32_t kObjectInitialize = 2;
extern uint32_t _mpg_addr_tbl[PX3_COMMANDS];

// This fills the addresses, and what never changes of a window's constants.
void _paxPx3Vu1Init(_paxPx3VUMEM &constants);
