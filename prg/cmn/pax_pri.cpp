#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pri_vu0.h"
#include <algorithm>
#include <climits>
#include <cstring>

const _paxPriSIZE siTbl[22] = {
    {0, 0},
    {sizeof(_paxPriCRD), 0},
    {sizeof(_paxPriDLGT), 0},
    {sizeof(_paxPriFOG), 0},
    {sizeof(_paxPriIROT), 0},
    {256, 0}, // PX1
    {sizeof(_paxPriFCRD), 0},
    {sizeof(_paxPriPLGT), 0},
    {0, 0},
    {0, 0},
    {sizeof(_paxPriBOX), 48},
    {sizeof(_paxPriLINE_G2), 48},
    {sizeof(_paxPriLINE_G3), 48},
    {sizeof(_paxPriLINE_G4), 48},
    {sizeof(_paxPriG3), 48},
    {sizeof(_paxPriG4), 48},
    {sizeof(_paxPriGT3), 64},
    {sizeof(_paxPriGT4), 64},
    {sizeof(_paxPriG3L), 48},
    {sizeof(_paxPriG4L), 48},
    {sizeof(_paxPriGT3L), 64},
    {sizeof(_paxPriGT4L), 64},
};

// Packets.

static int type_of(const void *packet) {
    return *static_cast<const uint32_t *>(packet) >> 16 & 0xff;
}

// All types that the game builds end alike: texture coordinates, colours, GS values, command block. What
// follows the last colour and the last texture coordinates is uploaded as VIF codes and has to be 0. In the
// lit types the vertices have room for four, and their normals come next.
static void init(void *pPrim, int num, uint32_t id, uint32_t FLG) {
    const int type = id >> 16 & 0xff;
    const auto [size, cmd] = siTbl[type];
    const int vertices = id & 15, rows = type >= kPriG3L ? 4 + vertices : vertices;
    const bool textured = id & 0x100;
    for (auto *at = static_cast<uint8_t *>(pPrim); num > 0; num--, at += size) {
        auto *word = reinterpret_cast<uint32_t *>(at);
        word[0] = id;
        word[1] = FLG;
        if (!cmd)
            continue;
        uint8_t *block = at + size - cmd;
        auto *gs = reinterpret_cast<uint64_t *>(block) - (textured ? 4 : 2);
        auto *colour = reinterpret_cast<uint32_t *>(gs) - 4;
        auto *st = reinterpret_cast<float *>(colour) - 8;
        std::fill(gs, gs + (textured ? 3 : 1), 0);
        for (int i = 0; i < 4; i++)
            colour[i] = i < vertices ? 0x80808080 : 0;

        _paxUpkPACKET upload;
        paxUpkBegin(&upload, block, 0);
        paxUpkCode(&upload, at, kUpkV4_32, 2 + rows, 0);
        if (textured) {
            for (int i = 0; i < 4; i++) {
                st[2 * i] = i < vertices ? i & 1 : 0;
                st[2 * i + 1] = i < vertices ? i >> 1 : 0;
            }
            upload.vu_addr = 10;
            paxUpkCode(&upload, st, kUpkV2_32, vertices, 0);
        }
        upload.vu_addr = 14;
        paxUpkCode(&upload, colour, kUpkV4_8, vertices, 0);
        paxUpkEnd(&upload);
    }
}

static void *create(int num, uint32_t id, uint32_t FLG) {
    void *pPrim = _pxMalloc(siTbl[id >> 16 & 0xff].size * num);
    if (pPrim)
        init(pPrim, num, id, FLG);
    return pPrim;
}

#define PACKET(T, ID)                                                                                        \
    void _paxPriInit##T(_paxPri##T *pPrim, int num, uint32_t FLG) {                                          \
        init(pPrim, num, ID, FLG);                                                                           \
    }                                                                                                        \
    _paxPri##T *_paxPriCreate##T(int num, uint32_t FLG) {                                                    \
        return static_cast<_paxPri##T *>(create(num, ID, FLG));                                              \
    }
PACKET(CRD, 0x01010000)
PACKET(DLGT, 0x03020000)
PACKET(IROT, 0x01040000)
PACKET(PLGT, 0x01070000)
PACKET(LINE_G2, 0x090b0022)
PACKET(LINE_G3, 0x0a0c0033)
PACKET(LINE_G4, 0x0b0d0044)
PACKET(G3, 0x0a0e0033)
PACKET(G4, 0x0b0f0044)
PACKET(GT3, 0x0e100133)
PACKET(GT4, 0x0f110144)
PACKET(G3L, 0x0e120033)
PACKET(G4L, 0x0f130044)
PACKET(GT3L, 0x12140133)
PACKET(GT4L, 0x13150144)
#undef PACKET

void _paxPriInitFOG(_paxPriFOG *pPrim, int num, uint32_t FLG) {
    init(pPrim, num, 0x01030000, FLG);
}

static void copy(void *pDST, const void *pSRC, int LOOP, int step) {
    if (LOOP <= 0)
        return;
    const auto [size, cmd] = siTbl[type_of(pSRC)];
    auto *to = static_cast<uint8_t *>(pDST);
    auto *from = static_cast<const uint8_t *>(pSRC);
    for (; LOOP > 0; LOOP--, to += size, from += step * size)
        memcpy(to, from, size - cmd);
}

void paxPriCopy(void *pDST, const void *pSRC, int LOOP) {
    copy(pDST, pSRC, LOOP, 1);
}

void paxPriCopy1toN(void *pDST, const void *pSRC, int LOOP) {
    copy(pDST, pSRC, LOOP, 0);
}

// The queue.

_paxPriINFO paxPriInfo;
static _paxPriINFO &info = paxPriInfo;

constexpr int kItems = 3000, kEntries = 1000, kReleases = 3000;

static void reset() {
    info.pQueCurrent = info.pQueOld = info.pQueBase;
    info.pEntryCurrent = info.pEntryBase;
    *info.pEntryCurrent = {1, 0};
    info.nTotalAdd = 0;
}

void paxPriInit() {
    info.pQueBase = static_cast<_paxPriQUE *>(_pxMalloc(kItems * sizeof(_paxPriQUE)));
    info.pEntryBase = static_cast<_paxPriENTRY *>(_pxMalloc(kEntries * sizeof(_paxPriENTRY)));
    info.pFreeBase = info.pFreeCurrent = static_cast<void **>(_pxMalloc(kReleases * sizeof(void *)));
    reset();
}

void paxPriDestruct() {
    for (void *array : {static_cast<void *>(info.pQueBase), static_cast<void *>(info.pEntryBase),
                        static_cast<void *>(info.pFreeBase)})
        if (array)
            _pxFree(array);
    info = {};
}

static bool no_entry() {
    return info.pEntryCurrent == info.pEntryBase + kEntries;
}

// A frame that has used all entries draws nothing more.
static void close_entry() {
    if (info.pQueCurrent == info.pQueOld)
        return;
    info.pEntryCurrent->num = info.pQueCurrent - info.pQueOld;
    info.pQueOld = info.pQueCurrent;
    info.pEntryCurrent++;
    if (!no_entry())
        info.pEntryCurrent->num = 0;
}

void paxPriPlane(uint32_t plane) {
    close_entry();
    if (!no_entry())
        info.pEntryCurrent->plane = plane;
}

void paxPriAdd(void *pPrim, int prim_num) {
    if (prim_num <= 0)
        return;
    info.nTotalAdd = std::min<int64_t>(int64_t{info.nTotalAdd} + prim_num, INT_MAX);
    if (info.nTotalAdd > kPriMaxFrame || info.pQueCurrent == info.pQueBase + kItems || no_entry())
        return;
    *info.pQueCurrent++ = {pPrim, prim_num};
}

void paxPriCoord(COORDINATE *pCOORD) {
    _paxPriCRD *crd = _paxPriCreateCRD(1, 0);
    if (!crd)
        return;
    crd->pCrd = pCOORD;
    paxPriAdd(crd, 1);
    paxPriRelease(crd);
}

void paxPriRelease(void *pPrim) {
    if (!pPrim)
        return;
    if (info.pFreeCurrent == info.pFreeBase + kReleases)
        _pxFreeDelay(pPrim, 1); // the next frame begin is late enough, too
    else
        *info.pFreeCurrent++ = pPrim;
}

static void free_if(void *array) {
    if (array)
        _pxFree(array);
}

static void free_released() {
    for (void **at = info.pFreeBase; at != info.pFreeCurrent; at++) {
        switch (*static_cast<uint32_t *>(*at)) {
        case 0x08160044: {
            auto *p = static_cast<_paxPriPSET *>(*at);
            free_if(p->pVec);
            free_if(p->pCol);
            free_if(p->pDisp);
            break;
        }
        case 0x08170022:
        case 0x08180033: {
            auto *p = static_cast<_paxPriGN *>(*at); // LINE_GN is the same
            free_if(p->pVec);
            free_if(p->pCol);
            break;
        }
        case 0x0a190133: {
            auto *p = static_cast<_paxPriGTN *>(*at);
            free_if(p->pVec);
            free_if(p->pSt);
            free_if(p->pCol);
            break;
        }
        }
        _pxFree(*at);
    }
    info.pFreeCurrent = info.pFreeBase;
}

// KEPT: the state that one window's packets leave in the vector unit still holds for the next window.
void _paxPriAdd2Draw(void *spad) {
    close_entry();
    _paxPriVu0SetConst();
    paxVu0LoadMpg(paxVu0_CALC_PRIM, paxVu0_CALC_PRIM_end, 0);
    _paxPriSpad(spad);
    info.ztestMode = 0x5000f; // alpha test: not 0; depth test: greater or equal

    uint32_t visible = 0;
    for (int i = 0; i <= kSystemWindow; i++)
        if (paxCrtWin[i].flg & kWinOn)
            visible |= 1u << i;

    _paxPriQUE *first = info.pQueBase;
    for (_paxPriENTRY *entry = info.pEntryBase; entry != info.pEntryCurrent; first += entry->num, entry++)
        for (int i = 0; i <= kSystemWindow; i++)
            if (entry->plane & visible & 1u << i) {
                paxVif1DrawPlane(i);
                for (_paxPriQUE *item = first; item != first + entry->num; item++)
                    _paxPriDraw(item->pPrim, item->num);
            }
    free_released();
    reset();
}
