// The vector unit's part in drawing packets: what lies where in its memory, and its program.
#pragma once
#include "console/vu.h"
#include "prg/cmn/pax_pri.h"
#include <cstdint>

// From address 0 of VU0's memory on; a row is one quadword.
struct _paxPriVUMEM {
    // The packet, as its command block uploads it.
    uint32_t id, flg, rmat_idx, pad0;
    VECTOR pofs;
    VECTOR vert[4], norm[4], stq[4];
    int32_t rgba[4][4];

    float n_fmul, n_flip; // -1 while GN and GTN are drawn; the program doesn't read them
    float zavg;
    int32_t pset_f;      // 1 while PSET is drawn
    int32_t work[18][4]; // the program's own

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

// Unit 0 as the program finds it. CRD packets leave the camera's view-to-screen matrix in vf27 to vf30.
//
// It leaves in vf01.z the depth that the packet is sorted by, -1 when nothing is to be drawn; and for each
// vertex in vf07.. X, Y, Z (12.4 fixed point) and fog, in vf11.. s/w, t/w, -, 1/w, in vf15.. the colour as
// integers, in vf02 the clip code (for points).
extern const VuEntry paxVu0_CALC_PRIM[1];
extern const VuEntry *const paxVu0_CALC_PRIM_end;

constexpr int kClipInside = 208;

void _paxPriVu0SetConst(); // what the program reads besides packets and state, once per frame

inline _paxPriVUMEM &paxPriVuMem() {
    return *reinterpret_cast<_paxPriVUMEM *>(vu0.memory);
}
