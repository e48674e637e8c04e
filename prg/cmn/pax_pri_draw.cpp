// The drawers. A drawable packet goes through the vector unit, and what comes out becomes a GS packet in the
// current window's list. A state packet changes the unit's memory for the packets after it.
#include "console/machine.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_pri_vu0.h"
#include <algorithm>
#include <emmintrin.h>
#include <span>

namespace {

// The GS's PRIM for each type, without fog and blending.
constexpr uint8_t kPrim[kPriTypes] = {
    0,    0,    0, 0, 0, 0, 0, 0, 0, 0,
    0x06,       // BOX: sprite
    0x09,       // LINE_G2: line
    0x0a, 0x0a, // LINE_G3, LINE_G4: line strip
    0x0c, 0x0c, // G3, G4: triangle strip
    0x1c, 0x1c, // GT3, GT4: the same with a texture
    0x0c, 0x0c, // G3L, G4L
    0x1c, 0x1c, // GT3L, GT4L
    0x00,       // PSET: points
    0x09,       // LINE_GN
    0x0c,       // GN
    0x1c,       // GTN
};

// How a packet is drawn.
struct Look {
    uint32_t flg;
    int type;
    bool textured;
    const uint64_t *gs; // ALPHA, and for textured types TEX0 and CLAMP
};

bool is_sorted(uint32_t flg) {
    return (flg & (kPriBlend | kPriUnsorted)) == kPriBlend;
}

uint64_t *put_register(uint64_t *at, uint64_t reg, uint64_t value) {
    *at++ = gs::gif_tag(1, true, gs::kPacked, 1);
    *at++ = gs::AD;
    *at++ = value;
    *at++ = reg;
    return at;
}

uint64_t rgbaq(int vertex, bool textured) {
    __m128i c = _mm_load_si128(reinterpret_cast<const __m128i *>(paxPriVuReg().res.rgba[vertex].i));
    c = _mm_packs_epi32(c, c);
    c = _mm_packus_epi16(c, c);
    const uint64_t q = textured ? paxPriVuReg().res.stq[vertex].u[3] : 0;
    return uint32_t(_mm_cvtsi128_si32(c)) | q << 32;
}

uint64_t xyzf(int vertex) {
    const VuQuad &v = paxPriVuReg().res.vert[vertex];
    return (v.u[0] & 0xffff) | (v.u[1] & 0xffff) << 16 | uint64_t(v.u[2] >> 4 & 0xffffff) << 32 |
           uint64_t{v.u[3]} << 56;
}

// Writes the registers that a packet sets before its vertices.
uint64_t *put_look(uint64_t *at, const Look &look) {
    if (look.gs[0])
        at = put_register(at, gs::ALPHA_1, look.gs[0]);
    if (look.flg & kPriNearest)
        at = put_register(at, gs::TEX1_1, 0);
    if (look.flg & kPriDepthOnly)
        at = put_register(at, gs::TEST_1, 0x32001);

    uint64_t *const tag = at;
    uint64_t registers = 0;
    int count = 0;
    at += 2;
    const auto put = [&](uint64_t reg, uint64_t value) {
        registers |= reg << 4 * count++;
        *at++ = value;
    };
    put(gs::PRIM, kPrim[look.type] | (look.flg & kPriFog ? 0x20 : 0) | (look.flg & kPriBlend ? 0x40 : 0));
    if (look.type == kPriBOX)
        put(gs::RGBAQ, rgbaq(0, false));
    if (look.textured && look.gs[1])
        put(gs::TEX0_1, look.gs[1]);
    if (look.textured && look.flg & kPriClamp)
        put(gs::CLAMP_1, look.gs[2]);
    tag[0] = gs::gif_tag(1, true, gs::kReglist, count);
    tag[1] = registers;
    if (count & 1)
        *at++ = 0;
    return at;
}

// Writes the tag that stands before `loops` vertices.
uint64_t *put_vertex_tag(uint64_t *at, const Look &look, int loops) {
    if (look.type == kPriBOX) { // one colour for both corners
        *at++ = gs::gif_tag(1, true, gs::kReglist, 2);
        *at++ = gs::XYZF2 | gs::XYZF2 << 4;
    } else if (look.textured) {
        *at++ = gs::gif_tag(loops, true, gs::kReglist, 3);
        *at++ = gs::ST | gs::RGBAQ << 4 | gs::XYZF2 << 8;
    } else {
        *at++ = gs::gif_tag(loops, true, gs::kReglist, 2);
        *at++ = gs::RGBAQ | gs::XYZF2 << 4;
    }
    return at;
}

uint64_t *put_vertices(uint64_t *at, const Look &look, int count) {
    for (int i = 0; i < count; i++) {
        if (look.textured)
            *at++ = paxPriVuReg().res.stq[i].d[0];
        if (look.type != kPriBOX)
            *at++ = rgbaq(i, look.textured);
        *at++ = xyzf(i);
    }
    return at;
}

// Pads the packet to whole quadwords, and sets the registers back to the window's values. KEPT: the filter
// comes back as bilinear, whatever the window had.
uint64_t *put_back(uint64_t *at, const Look &look) {
    if (reinterpret_cast<uintptr_t>(at) & 8)
        *at++ = 0;
    if (look.textured && look.flg & kPriClamp) {
        *at++ = gs::gif_tag(1, true, gs::kReglist, 1);
        *at++ = gs::CLAMP_1;
        *at++ = 0;
        *at++ = 0;
    }
    if (look.gs[0])
        at = put_register(at, gs::ALPHA_1, kUsualBlend);
    if (look.flg & kPriNearest)
        at = put_register(at, gs::TEX1_1, 0x60);
    if (look.flg & kPriDepthOnly)
        at = put_register(at, gs::TEST_1, paxPriInfo.ztestMode);
    return at;
}

uint64_t *open_packet(bool sorted, int depth) {
    if (sorted)
        paxVif1DmaBeginAddOT(depth);
    else
        paxVif1Dma(kDmaCNT, nullptr);
    *paxVif1Info.pCurrent++ = kVifNOP;
    paxVif1VifBeginDirectHL();
    return reinterpret_cast<uint64_t *>(paxVif1Info.pCurrent);
}

void close_packet(bool sorted, uint64_t *end) {
    paxVif1Info.pCurrent = reinterpret_cast<uint32_t *>(end);
    paxVif1VifEndDirectHL();
    if (sorted)
        paxVif1DmaEndAddOT();
}

void put_packet(const Look &look, int vertices, int depth) {
    const bool sorted = is_sorted(look.flg);
    uint64_t *at = put_look(open_packet(sorted, depth), look);
    at = put_vertices(put_vertex_tag(at, look, vertices), look, vertices);
    close_packet(sorted, put_back(at, look));
}

// Run the unit's program after these uploads. Returns the packet's depth, -1 when it isn't to be drawn.
int run(const void *uploads) {
    paxVu0RunMpg(0, uploads);
    return paxPriVuReg().depth;
}

// Drawable packets.

void draw_packets(void *pPrim, int num) {
    const uint32_t id = static_cast<_paxPriHEAD *>(pPrim)->id;
    const int type = id >> 16 & 0xff, vertices = id & 15;
    const bool textured = kPrim[type] & 0x10;
    const auto [size, cmd] = siTbl[type];
    for (auto *at = static_cast<uint8_t *>(pPrim); num > 0; num--, at += size) {
        const uint32_t flg = reinterpret_cast<_paxPriHEAD *>(at)->flg;
        if (!(flg & kPriDrawn) || !paxVif1HasRoom(kRoomAfterPrimitives))
            continue;
        const uint8_t *uploads = at + size - cmd;
        const int depth = run(uploads);
        if (depth >= 0)
            put_packet(
                {flg, type, textured, reinterpret_cast<const uint64_t *>(uploads) - (textured ? 4 : 2)},
                vertices, depth);
    }
}

// Points out of bounds, hidden, or behind the last one go where nothing is drawn.
void hide_points(const _paxPriPSET &set, int first, int num) {
    _paxPriVUREG &r = paxPriVuReg();
    for (int i = 0; i < 4; i++)
        if (r.clip[i] != kClipInside || first + i >= num || !set.pDisp[first + i])
            r.res.vert[i].d[0] = 0;
}

// Draws one packet that points to arrays of `num` vertices. The vector unit gets four vertices at a time, of
// which a step draws a line, a triangle or four points, so the arrays have to reach to the end of the last
// four. KEPT: every other triangle of a strip shows its back, so strips are drawn with kPriBothFaces.
void draw_strip(void *pPrim, int num) {
    auto *head = static_cast<_paxPriHEAD *>(pPrim);
    const int type = head->id >> 16 & 0xff;
    const bool textured = type == kPriGTN, points = type == kPriPSET;
    if (!(head->flg & kPriDrawn))
        return;
    const Look look{head->flg, type, textured, reinterpret_cast<uint64_t *>(head + 1)};
    const int vertices = points ? 4 : type == kPriLINE_GN ? 2 : 3;
    const int steps = points ? (num + 3) / 4 : num - vertices + 1;
    const int arrays = textured ? 3 : 2, by = points ? 4 : 1;
    auto *tag = reinterpret_cast<uint32_t(*)[4]>(static_cast<uint8_t *>(pPrim) + (textured ? 80 : 64));
    constexpr size_t kLongestStep = 16; // quadwords, as a sorted packet of its own
    if (steps <= 0 || !paxVif1HasRoom(kRoomAfterPrimitives + kLongestStep * size_t(steps)))
        return;

    // Unsorted vertices share one packet.
    const bool sorted = is_sorted(look.flg);
    uint64_t *at = nullptr, *vertex_tag = nullptr;
    if (!sorted) {
        paxVif1CloseDma();
        paxVif1Room(steps * vertices * 3 / 2 + kPacketRoom);
        vertex_tag = put_look(open_packet(false, 0), look);
        at = put_vertex_tag(vertex_tag, look, 0);
    }
    paxPriVuMem().pset_f = points;
    for (int k = 0; k < steps; k++) {
        const int depth = run(tag[k ? 1 : 0]); // the head stays in the unit
        for (int a = 1; a <= arrays; a++)
            tag[a][1] += 16 * by;
        if (depth < 0)
            continue;
        if (points)
            hide_points(*static_cast<_paxPriPSET *>(pPrim), 4 * k, num);
        if (sorted) {
            put_packet(look, vertices, depth);
        } else {
            at = put_vertices(at, look, vertices);
            *vertex_tag += vertices;
        }
    }
    paxPriVuMem().pset_f = 0;
    for (int a = 1; a <= arrays; a++)
        tag[a][1] -= 16 * by * steps;
    if (!sorted)
        close_packet(false, put_back(at, look));
}

// State packets.

void draw_crd(void *pPrim, int num) {
    for (const _paxPriCRD &crd : std::span(static_cast<_paxPriCRD *>(pPrim), num)) {
        int cam = paxVif1Info.pWin->cam;
        MATRIX &lw = *paxPriInfo.pLw;
        if (crd.pCrd) {
            paxCrdGetLw(crd.pCrd, &lw);
            if (crd.flg & 0x80000000)
                cam = crd.cam;
        } else {
            sceVu0UnitMatrix(lw);
        }
        _paxPriVUMEM &m = paxPriVuMem();
        m.lw_mat = lw;
        m.vw_mat = *paxCam[cam].pCurrentVwMtx;
        sceVu0MulMatrix(m.lv_mat, *paxCam[cam].pCurrentWvMtx, lw);
        paxPriVuReg().screen = *paxCam[cam].pCurrentVsMtx;
    }
}

void draw_dlgt(void *pPrim, int num) {
    for (const _paxPriDLGT &lights : std::span(static_cast<_paxPriDLGT *>(pPrim), num)) {
        const _paxCrtWIN &win = *paxVif1Info.pWin;
        uint8_t list[sizeof win.use_dlight + sizeof lights.tbl + 1], *end = list;
        if (!(lights.flg & 0x20000000))
            end = std::copy_n(win.use_dlight, win.dlight_num, end);
        if (lights.flg & 0x60000000)
            end = std::copy_n(lights.tbl, std::min<int>(lights.lnum, sizeof lights.tbl), end);
        *end = 0xff;

        MATRIX normal[sizeof list / 3], colour[sizeof list / 3];
        const int count =
            paxLgtGetLCM(colour, list, lights.flg & 0x80000000 ? lights.ambient : win.ambient_idx);
        paxLgtGetNLM(normal, list);
        _paxPriVUMEM &m = paxPriVuMem();
        m.dlight_mat_num = std::min(count, 3);
        std::copy_n(normal, m.dlight_mat_num, m.light_mat);
        std::copy_n(colour, m.dlight_mat_num, m.color_mat);
        m.d_ns = lights.ns;
    }
}

void draw_plgt(void *pPrim, int num) {
    for (const _paxPriPLGT &lights : std::span(static_cast<_paxPriPLGT *>(pPrim), num)) {
        _paxPriVUMEM &m = paxPriVuMem();
        m.plight_num = std::clamp(lights.num, 0, kPriPLights);
        for (int i = 0; i < m.plight_num; i++) {
            m.plight[i] = lights.pLgt[i].pos;
            m.pcolor[i] = lights.pLgt[i].col;
        }
    }
}

void draw_fog(void *pPrim, int num) {
    for (const _paxPriFOG &fog : std::span(static_cast<_paxPriFOG *>(pPrim), num)) {
        float near = fog.near, far = fog.far;
        if (!(fog.flg & 0x80000000))
            paxWinGetFogDist(paxVif1Info.pWin, &near, &far);
        paxPriVuMem().fog_fa = -1 / ((far - near) / 255);
        paxPriVuMem().fog_fb = 255 + 255 * near / (far - near);
    }
}

void draw_irot(void *pPrim, int num) {
    for (const _paxPriIROT &rot : std::span(static_cast<_paxPriIROT *>(pPrim), num))
        std::copy_n(static_cast<const MATRIX *>(rot.pMat), std::min(rot.num, 5), paxPriVuMem().rotate_mat);
}

void draw_px1(void *, int) {}

void draw_fcrd(void *pPrim, int num) {
    for (const _paxPriFCRD &face : std::span(static_cast<_paxPriFCRD *>(pPrim), num)) {
        _paxPriVUMEM &m = paxPriVuMem();
        if (face.flg) {
            m.fmat1 = face.mat1;
            m.fmat2 = face.flg & 2 ? face.mat2 : face.mat1;
        } else {
            sceVu0UnitMatrix(m.fmat1);
            sceVu0UnitMatrix(m.fmat2);
        }
    }
}

using Drawer = void(void *pPrim, int num);
Drawer *const pPriFncTbl[kPriTypes] = {
    nullptr,      draw_crd, draw_dlgt, draw_fog, draw_irot, draw_px1, draw_fcrd, draw_plgt, nullptr, nullptr,
    draw_packets, // BOX
    draw_packets, // LINE_G2
    draw_packets, // LINE_G3
    draw_packets, // LINE_G4
    draw_packets, // G3
    draw_packets, // G4
    draw_packets, // GT3
    draw_packets, // GT4
    draw_packets, // G3L
    draw_packets, // G4L
    draw_packets, // GT3L
    draw_packets, // GT4L
    draw_strip,   // PSET
    draw_strip,   // LINE_GN
    draw_strip,   // GN
    draw_strip,   // GTN
};

} // namespace

void _paxPriVu0SetConst() {
    _paxPriVUMEM &m = paxPriVuMem();
    m.pset_f = 0;
    m.cz = -255.99608f;
    m.az = 4210623.5f;
    m.nz = 64;
    m.fz = 16384;
    m.aspect = {paxCrtSys.w / 640.0f, paxCrtSys.h / 480.0f, 0, 0};
    m.min = {0, 0, 0, 64};
    m.max = {4095, 4095, 0, 16384};
    m.d_ns = m.plight_num = 0;
    sceVu0UnitMatrix(m.fmat1);
    sceVu0UnitMatrix(m.fmat2);
}

void _paxPriSpad(void *spad) {
    paxPriInfo.pLw = reinterpret_cast<MATRIX *>((reinterpret_cast<uintptr_t>(spad) + 15) & ~uintptr_t{15});
}

void _paxPriDraw(void *pPrim, int num) {
    if (num <= 0) // an empty array has no first packet to tell its type
        return;
    const uint32_t id = *static_cast<uint32_t *>(pPrim), type = id >> 16 & 0xff;
    if (type >= kPriTypes || !pPriFncTbl[type])
        machine::stop("the packet at %p has no known type (%08x)", pPrim, id);
    pPriFncTbl[type](pPrim, num);
    paxVif1CloseDma();
}
