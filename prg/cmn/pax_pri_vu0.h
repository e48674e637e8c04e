// The vector unit's part in drawing packets: what lies where in its memory, and its program.
#pragma once
#include "console/vu.h"
#include "prg/cmn/pax_pri.h"
#include <cstdint>

// The layout of VU0's memory from address 0 on. A row is one quadword.
struct _paxPriVUMEM {
    // The packet, as its command block uploads it.
    uint32_t id, flg, rmat_idx, pad0;
    VECTOR pofs;
    VECTOR vert[4], norm[4], stq[4];
    int32_t rgba[4][4];

    float n_fmul, n_flip, zavg; // These only hold their places: the depth is left in a register.
    int32_t pset_f;             // 1 while PSET is drawn
    int32_t work[18][4];        // the program's own

    float fog_fb, fog_pad[2], fog_fa; // fog = fog_fb + fog_fa * w
    float cz, az, nz, fz;             // 2D depth: Z = cz + az / (z + nz); a packet lies between nz and fz
    VECTOR aspect;                    // screen pixels to a pixel of 640 x 480
    VECTOR min, max;                  // bounds of X, Y and w
    int32_t dlight_mat_num, plight_num, d_ns, light_pad;
    MATRIX fmat1, fmat2; // facing, for vertices and for normals
    MATRIX vw_mat, lv_mat, lw_mat;
    MATRIX light_mat[3]; // field k of rows 0 to 2: where light k comes from
    MATRIX color_mat[3]; // row k: the colour of light k; row 3 of the first: the ambient colour
    VECTOR plight[8], pcolor[8];
    MATRIX rotate_mat[5];
};
static_assert(sizeof(_paxPriVUMEM) == 123 * 16);

// What the program leaves, for each vertex.
struct _paxPriRES {
    VuQuad vert[4]; // X, Y and Z in 1/16, fog
    VuQuad stq[4];  // s/w, t/w, -, 1/w
    VuQuad rgba[4]; // integers
};

// The unit's registers, vf00 to vf31.
struct _paxPriVUREG {
    VuQuad vf00;
    int32_t vf01[2], depth, vf01_w; // the depth to sort by, -1 when nothing is to be drawn
    int32_t clip[4];                // kClipInside for each point within all bounds
    VuQuad vf03[4];
    _paxPriRES res;
    VuQuad vf19[8];
    MATRIX screen; // from CRD packets: the camera's view to screen
    VuQuad vf31;
};
static_assert(sizeof(_paxPriVUREG) == sizeof vu0.vf);
constexpr int kClipInside = 208;

inline _paxPriVUMEM &paxPriVuMem() {
    return *reinterpret_cast<_paxPriVUMEM *>(vu0.memory);
}
inline _paxPriVUREG &paxPriVuReg() {
    return *reinterpret_cast<_paxPriVUREG *>(vu0.vf);
}

void _paxPriVu0SetConst(); // Uploads, once per frame, the constants that the program reads.

extern const VuEntry paxVu0_CALC_PRIM[1];
extern const VuEntry *const paxVu0_CALC_PRIM_end;
