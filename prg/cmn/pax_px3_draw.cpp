// The frame's models: the queue, and the packets that draw it, window by window. Matrices and lights are
// copied into the packets; the images' regions are sent from where they lie.
#include "console/gs/registers.h"
#include "console/machine.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_px3.h"
#include "prg/cmn/pax_px3_vu1.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <iterator>

// Queues models and objects for each visible window and turns the queues into packets. paxPx3Init
// comes first; then, in each frame, paxPx3FrameInit lays out empty queues, paxPx3Plane chooses
// windows, and paxPx3Add and paxPx3AddLw fill them. _paxPx3Add2Draw then goes through the windows,
// sets up each one's constants in VuMem and walks its queue three times, opaque parts first.
// Released instances are freed only after that, because the queues hold pointers to them.
_paxPx3INFO paxPx3Info;
static _paxPx3INFO &info = paxPx3Info;

namespace {

_paxPx3VUMEM VuMem; // A window sends the first part of this.
float x_rm, y_rm;   // A ball of radius 1 reaches so far in the window's clip space.

constexpr int kBuckets = 64, kSingle = int(0x80000000);
// Both values of TEST_1 pass pixels whose alpha isn't 0: at any depth, or where nothing nearer is.
constexpr uint64_t kAnyDepth = 0x3000f, kUsualTest = 0x5000f;

// The room is taken inside the current list, with a jump that leads the DMA over it, so it lasts
// no longer than the frame's packets. Sizes are rounded up to quadwords: 72 bytes take (72 + 15) /
// 16 = 5.
template <class T> T *reserve(int count) {
    paxVif1DmaBeginJmp(paxVif1Info.pCurrentList);
    void *const at = paxVif1ReserveBuffer((count * sizeof(T) + 15) / 16);
    paxVif1DmaEndJmp(paxVif1Info.pCurrentList);
    return static_cast<T *>(at);
}

} // namespace

void paxPx3Init() {
    static int heap; // The last start-up took its memory from this one.
    // Blocks of an earlier start are given back only if the heap is still the one they came from;
    // otherwise their addresses are simply forgotten. The release queue is emptied before its own
    // block is freed.
    if (info.pFreeBase && heap == MI.version) {
        paxPx3Release(info.pMPlgt);
        _paxPx3FreeReleased();
        _pxFree(info.pFreeBase);
        _pxFree(info.pUserLgtBase);
    }
    heap = MI.version;
    info = {};
    info.pFreeBase = static_cast<void **>(_pxMalloc(kPx3Releases * sizeof(void *)));
    info.pUserLgtBase = static_cast<void **>(_pxMalloc(kPx3UserLights * sizeof(void *)));
    if (!info.pFreeBase || !info.pUserLgtBase)
        machine::stop("no memory for the models' queues");
    info.pFreeCurrent = info.pFreeBase;
    std::fill_n(info.pUserLgtBase, kPx3UserLights, nullptr);
    _paxPx3Vu1Init(VuMem);
    info.pMPlgt = paxPx3CreateMultiPLgt(kPx3SystemLights);
    paxPx3PlgtUse(1);
}

// The frame's queue has 64 buckets for each window, which are drawn one after the other; what is queued last
// comes first in its bucket.

void paxPx3FrameInit() {
    info.usePlane = 0;
    for (int i = 0; i < 8; i++)
        if (paxCrtWin[i].flg & kWinOn)
            info.usePlane |= 1u << i;
    info.nUsePlane = std::popcount(info.usePlane);
    if (info.nUsePlane) {
        auto *table = reserve<_paxPx3OT>(info.nUsePlane * (kBuckets + 1));
        for (int i = 0; i < 8; i++) {
            if (!(info.usePlane & 1u << i))
                continue;
            info.pOtAddr[i] = table;
            // Each header leads to the next, so an empty bucket is just walked through, and the
            // blank record after the 64th ends the chain. Two visible windows take 2 * 65 = 130
            // records.
            for (int k = 0; k < kBuckets; k++, table++)
                *table = {table + 1, nullptr, k, 0, nullptr, nullptr};
            *table++ = {};
        }
    }
    info.nEntryObj = 0;
    info.curPlane = 0;
    info.nBindOt = 0;
    // Each paxPx3AddLw uses up at least one queue entry, so has_room refuses before these two
    // arrays can run out.
    info.pCurAddLw = reserve<MATRIX>(kPx3Entries);
    info.pCurAddLwObj = reserve<_paxPx3OBJ>(kPx3Entries);
}

void paxPx3Plane(uint32_t plane) {
    plane &= info.usePlane;
    if (plane == info.curPlane)
        return;
    info.curPlane = plane;
    info.nBindOt = 0;
    for (int i = 0; i < 8; i++)
        if (plane & 1u << i)
            info.pBindOt[info.nBindOt++] = info.pOtAddr[i];
}

static bool has_room() {
    return info.nBindOt && info.nEntryObj + info.nBindOt < kPx3Entries;
}

// The whole array goes into the bucket of its first object, whose addIndex must lie between 0 and
// 63. If A and then B enter bucket 5, the chain runs header 5, B, A, header 6.
static void queue(const _paxPx3OT &entry) {
    for (int i = 0; i < info.nBindOt; i++) {
        _paxPx3OT &bucket = info.pBindOt[i][entry.pObj->addIndex], &e = info.entryObj[info.nEntryObj++];
        e = entry;
        e.pNext = bucket.pNext;
        bucket.pNext = &e;
    }
}

void paxPx3Add(void *record, int count) {
    auto *pObj = static_cast<_paxPx3OBJ *>(record);
    _paxPx3OBJ *over = nullptr;
    if (pObj->id == kPx3Mdl) {
        const _paxPx3MDL &model = *static_cast<_paxPx3MDL *>(record);
        if (!(model.flg & kPx3Shown))
            return;
        pObj = model.pObj;
        count = model.nObj;
        if (model.flg & kPx3Override) {
            // The queue holds a pointer to this record, not a copy, so a model added twice in a
            // frame is drawn both times with what the last call wrote.
            over = &pObj[count];
            over->flg = model.flg;
            over->pDlgt = model.pDlgt;
            over->pPlgt = model.pPlgt;
            over->pAmbi = model.pAmbi;
            over->dlgt_ns = model.dlgt_ns;
            over->abr = model.abr;
            over->color = model.color;
        }
    }
    if (count > 0 && has_room())
        queue({nullptr, pObj, count, 0, nullptr, over});
}

void paxPx3AddLw(const _paxPx3OBJ *pOBJ, const MATRIX *lw) {
    if (!has_room())
        return;
    *info.pCurAddLw = *lw;
    *info.pCurAddLwObj = *pOBJ;
    queue({nullptr, info.pCurAddLwObj++, kSingle, 0, info.pCurAddLw++, nullptr});
}

// Drawing.

namespace {

void set_up_window(const _paxCrtWIN *win) {
    if (paxVu1Chk(paxVu1Px3))
        paxVif1LoadMpg(paxVu1Px3, paxVu1Px3_end, 0);
    float near, far;
    paxWinGetFogDist(win, &near, &far);
    // Taken as slope and offset over the distance, these two give 255 at near and 0 at far. With
    // near 100 and far 600 they are -0.51 and 306: 306 - 51 = 255, and 306 - 306 = 0. Near and far
    // must differ, as both lines divide by their difference.
    VuMem.mGS_MIN.z = -1 / ((far - near) / 255);
    VuMem.mGS_MAX.z = 255 + 255 * near / (far - near);
    VuMem.mWS_MTX = *paxWinGetWsMatrix(win);
    VuMem.mWC_MTX = *paxWinGetWcMatrix(win);
    VuMem.mCS_MTX = *paxWinGetCsMatrix(win);
    const MATRIX &nlm = *paxWinGetDLightNLM(win), &lcm = *paxWinGetDLightLCM(win);
    std::copy_n(nlm.row, 3, VuMem.mWIN_LLM);
    std::copy_n(lcm.row, 3, VuMem.mWIN_LCM);
    VuMem.mWIN_AMBI = lcm[3];
    std::copy_n(paxWinGetCalcedPlgtPos(win), 3, VuMem.mWIN_PLGT_POS);
    std::copy_n(paxWinGetCalcedPlgtCol(win), 3, VuMem.mWIN_PLGT_COL);
    paxVif1CpyUnpackV4_32(0, &VuMem, offsetof(_paxPx3VUMEM, object) / 16);

    const float prj = paxCam[paxWinGetCamera(win)].prj;
    // The sides of the view slant, so a ball crosses them sooner than its bare radius suggests.
    // With prj at 320 the factors are hypot(320, 320) / 320 = 1.414 across and hypot(240, 320) /
    // 240 = 1.667 upwards.
    x_rm = std::hypot(320.0f, prj) / 320;
    y_rm = std::hypot(240.0f, prj) / 240;
}

bool in_view(const _paxPx3OBJ &obj, const VECTOR &at) {
    if (obj.flg & (kPx3Adjust | kPx3NoCull))
        return true;
    VECTOR c;
    sceVu0ApplyMatrix(c, VuMem.mWC_MTX, at);
    // A point behind the camera still counts while it is no further back than twice the radius,
    // since part of the object may reach into view. In front, with w 100, radius 10 and x_rm
    // 1.414, x may go up to 114.14.
    if (c.w < 0)
        return -c.w <= 2 * obj.baseRad;
    return std::fabs(c.x) - obj.baseRad * x_rm <= c.w && std::fabs(c.y) - obj.baseRad * y_rm <= c.w;
}

void write_register(gs::Register reg, uint64_t value) {
    uint64_t *at = paxVif1OpenUserGifAD();
    *at++ = value;
    *at++ = reg;
    paxVif1CloseUserGifAD(at);
}

// Region i ends where region i + 1 begins, so the list must hold count + 1 addresses. From 0x1000
// to 0x1140 there are 0x140 / 16 = 20 quadwords. The DMA reads the image itself, which must stay
// unchanged until the frame is drawn.
void send_regions(const uint32_t *list, int count) {
    for (int i = 0; i < count; i++) {
        const uint32_t from = list[i] & ~kPx3RegionMark, to = list[i + 1] & ~kPx3RegionMark;
        paxVif1DmaN(kDmaREF, reinterpret_cast<const void *>(uintptr_t{from}), (to - from) / 16);
        paxVif1Codes(kVifNOP, kVifNOP);
    }
}

// Send one object into the current list: what belongs to it, then its opaque or its translucent regions.
void send_object(_paxPx3OBJ &obj, _paxPx3OBJ &param, const MATRIX &lw, bool translucent) {
    Px3ObjectMemory memory = {};
    const bool own_lights = _paxPx3ObjectLights(param, lw[3], obj.baseRad2, memory);
    // These flags decide how an object is sent, so its own count even where the model overrides it.
    const uint32_t own = kPx3Adjust | kPx3Translucent;
    const uint32_t flg = (param.flg & ~kPx3Adjust) | (obj.flg & own);
    memory.mFLG[0] = flg & 0xffff;
    memory.mFLG[1] = flg >> 16;
    memory.mLW_MTX = lw;
    memory.mSPEC = {obj.s_ofs, obj.t_ofs, param.dlgt_ns, param._pjIdx};
    memory.mCOLOR = param.color;
    size_t size = offsetof(Px3ObjectMemory, mUSER_MTX);
    // An object with this flag must have been created with an adjust matrix, because pAdjm is read
    // here without a check.
    if (flg & kPx3Adjust) {
        memory.mUSER_MTX = *obj.pAdjm;
        size += sizeof memory.mUSER_MTX;
    }
    if (own_lights)
        size = sizeof memory;
    paxVif1CpyUnpackV4_32(offsetof(_paxPx3VUMEM, object) / 16, &memory, int(size / 16));

    if (param.abr)
        write_register(gs::ALPHA_1, param.abr);
    if (translucent)
        send_regions(obj.pRefAddrA, obj.nRefA);
    else
        send_regions(obj.pRefAddr, obj.nRef);
    if (param.abr)
        write_register(gs::ALPHA_1, kUsualBlend);
}

enum Pass { kOpaque, kTranslucentObjects, kTranslucentParts };

// An object that is translucent as a whole and also has translucent regions is drawn in both later
// passes, with a different list of regions in each.
bool wanted(const _paxPx3OBJ &obj, Pass pass) {
    if (!(obj.flg & kPx3Shown))
        return false;
    if (pass == kTranslucentParts)
        return obj.nRefA;
    return obj.nRef && bool(obj.flg & kPx3Translucent) == (pass == kTranslucentObjects);
}

void draw_object(_paxPx3OBJ &obj, const _paxPx3OT &entry, Pass pass, const MATRIX &wv) {
    MATRIX own;
    if (!entry.imm)
        paxCrdGetLw(obj.pCrd, &own);
    const MATRIX &lw = entry.imm ? *entry.imm : own;
    if (!in_view(obj, lw[3]) || !paxVif1HasRoom(kRoomAfterModels + size_t(obj.nRef + obj.nRefA)))
        return;
    // The model's record applies only if both the model and this object have kPx3Override, so
    // single objects can keep their own settings.
    _paxPx3OBJ &param = entry.pOver && obj.flg & kPx3Override ? *entry.pOver : obj;
    if (pass == kOpaque) {
        send_object(obj, param, lw, false);
        return;
    }
    const bool front = param.flg & kPx3Front;
    if (front) {
        paxVif1DmaBeginAddOT2forFront();
        write_register(gs::TEST_1, kAnyDepth);
    } else {
        VECTOR at;
        sceVu0ApplyMatrix(at, wv, lw[3]);
        paxVif1DmaBeginAddOT2(int(at.z));
    }
    send_object(obj, param, lw, pass == kTranslucentParts);
    // These packets are sorted among others, so the usual test has to be restored within the same
    // entry and not by whatever is sent next.
    if (front)
        write_register(gs::TEST_1, kUsualTest);
    paxVif1DmaEndAddOT2();
}

void draw_pass(int window, Pass pass) {
    const MATRIX &wv = *paxWinGetWvMatrix(&paxCrtWin[window]);
    for (_paxPx3OT *entry = info.pOtAddr[window]; entry->pNext; entry = entry->pNext) {
        if (!entry->pObj || (pass != kOpaque && !entry->fTranslucent))
            continue;
        const int count = entry->nObj == kSingle ? 1 : entry->nObj;
        for (_paxPx3OBJ *obj = entry->pObj; obj != entry->pObj + count; obj++) {
            if (wanted(*obj, pass))
                draw_object(*obj, *entry, pass, wv);
            // The opaque pass visits every entry and leaves this mark, by which the later passes
            // skip entries with nothing translucent. It must therefore run first for each window.
            if (obj->flg & kPx3Translucent || obj->nRefA)
                entry->fTranslucent = 1;
        }
    }
}

} // namespace

void _paxPx3Add2Draw() {
    for (int i = 0; i < 8; i++) {
        if (!(info.usePlane & 1u << i))
            continue;
        paxVif1DrawPlane(i);
        set_up_window(&paxCrtWin[i]);
        _paxPx3WindowLights(&paxCrtWin[i]);
        for (const Pass pass : {kOpaque, kTranslucentObjects, kTranslucentParts})
            draw_pass(i, pass);
    }
    _paxPx3FreeReleased();
}
