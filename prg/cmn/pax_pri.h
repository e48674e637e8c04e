// Primitive packets, and the queue that collects them during a frame.
//
// A packet is a small piece of geometry (quad, triangle, line, points) or a state change for the packets
// queued after it. Callers keep packets in arrays, change their fields whenever they like and queue them
// every frame; a packet is drawn with the contents it has when the frame is built, and must stay allocated
// until then.
//
// A drawable packet carries at its end the VIF0 command block that uploads it to the vector unit, so its
// layout is fixed, and it can be copied only with paxPriCopy, which leaves the destination's block alone.
#pragma once
#include "console/memory.h"
#include "prg/cmn/pax_crd.h"
#include <cstdint>

// Type numbers: bits 16 to 23 of a packet's id.
enum {
    kPriCRD = 1,
    kPriDLGT,
    kPriFOG,
    kPriIROT,
    kPriPX1,
    kPriFCRD,
    kPriPLGT,
    kPriBOX = 10,
    kPriLINE_G2,
    kPriLINE_G3,
    kPriLINE_G4,
    kPriG3,
    kPriG4,
    kPriGT3,
    kPriGT4,
    kPriG3L,
    kPriG4L,
    kPriGT3L,
    kPriGT4L,
    kPriPSET,
    kPriLINE_GN,
    kPriGN,
    kPriGTN,
    kPriTypes
};

// The usual value of `abr`: (source - destination) * source alpha + destination.
constexpr uint64_t kUsualBlend = 0x44;

// Flags of the drawable packets.
enum : uint32_t {
    kPri3D = 0x1,      // vertices in the current coordinate system, through the camera; else screen pixels
    kPriOffset = 0x2,  // add `pos` to every vertex
    kPriAspect = 0x4,  // 2D: x and y are given for a screen of 640 x 480
    kPriDLight = 0x8,  // directional lights (lit types)
    kPriPLight = 0x10, // point lights (lit types)
    kPriFog = 0x20,
    kPriRotate = 0x40,        // turn the vertices about their centre by rotation matrix `rmat_idx`
    kPriFace = 0x80,          // turn the packet to the viewer
    kPriBothFaces = 0x100,    // needed by 3D packets of fewer than three vertices, which have no face
    kPriDrawn = 0x10000,      // without it the packet is skipped
    kPriClamp = 0x20000,      // `clamp` holds for this packet
    kPriBlend = 0x80000,      // alpha blending; such packets are sorted by depth
    kPriUnsorted = 0x100000,  // with kPriBlend: in queue order
    kPriNearest = 0x800000,   // no texture filter
    kPriDepthOnly = 0x1000000 // write depth, no colour
};

// 2D vertices are pixels from the middle of the screen (y down), with z from 0 (front) to below 16320.
// Colours: 0x80 is full intensity, alpha 0x80 opaque. Texture coordinates run from 0 to 1. `abr`, `tex` and
// `clamp` are GS ALPHA, TEX0 and CLAMP values; `abr` 0 is the usual blend, `tex` 0 the texture drawn last.
struct alignas(16) _paxPriHEAD {
    uint32_t id, flg;
    uint32_t rmat_idx; // 0 to 4
    uint32_t pad0;
    VECTOR pos;
};

struct _paxPriBOX : _paxPriHEAD {
    VECTOR v0, v1; // opposite corners
    _paxCVECTOR c0;
    uint32_t vnop[3];
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriLINE_G2 : _paxPriHEAD {
    VECTOR v0, v1;
    _paxCVECTOR c0, c1;
    uint32_t vnop[2];
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriLINE_G3 : _paxPriHEAD {
    VECTOR v0, v1, v2;
    _paxCVECTOR c0, c1, c2;
    uint32_t vnop;
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriLINE_G4 : _paxPriHEAD {
    VECTOR v0, v1, v2, v3;
    _paxCVECTOR c0, c1, c2, c3;
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriG3 : _paxPriHEAD {
    VECTOR v0, v1, v2;
    _paxCVECTOR c0, c1, c2;
    uint32_t vnop;
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

// Quads are strips: triangles v0 v1 v2 and v1 v2 v3.
struct _paxPriG4 : _paxPriHEAD {
    VECTOR v0, v1, v2, v3;
    _paxCVECTOR c0, c1, c2, c3;
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriGT3 : _paxPriHEAD {
    VECTOR v0, v1, v2;
    float s0, t0, s1, t1, s2, t2;
    uint64_t vnop0;
    _paxCVECTOR c0, c1, c2;
    uint32_t vnop1;
    uint64_t abr, tex, clamp, pad1;
    uint32_t dma_cmd[4][4];
};

struct _paxPriGT4 : _paxPriHEAD {
    VECTOR v0, v1, v2, v3;
    float s0, t0, s1, t1, s2, t2, s3, t3;
    _paxCVECTOR c0, c1, c2, c3;
    uint64_t abr, tex, clamp, pad1;
    uint32_t dma_cmd[4][4];
};

// The lit types add a normal for every vertex.
struct _paxPriG3L : _paxPriHEAD {
    VECTOR v0, v1, v2, pad1;
    VECTOR n0, n1, n2;
    _paxCVECTOR c0, c1, c2;
    uint32_t vnop;
    uint64_t abr, pad2;
    uint32_t dma_cmd[3][4];
};

struct _paxPriG4L : _paxPriHEAD {
    VECTOR v0, v1, v2, v3;
    VECTOR n0, n1, n2, n3;
    _paxCVECTOR c0, c1, c2, c3;
    uint64_t abr, pad1;
    uint32_t dma_cmd[3][4];
};

struct _paxPriGT3L : _paxPriHEAD {
    VECTOR v0, v1, v2, pad1;
    VECTOR n0, n1, n2;
    float s0, t0, s1, t1, s2, t2;
    uint64_t vnop0;
    _paxCVECTOR c0, c1, c2;
    uint32_t vnop1;
    uint64_t abr, tex, clamp, pad2;
    uint32_t dma_cmd[4][4];
};

struct _paxPriGT4L : _paxPriHEAD {
    VECTOR v0, v1, v2, v3;
    VECTOR n0, n1, n2, n3;
    float s0, t0, s1, t1, s2, t2, s3, t3;
    _paxCVECTOR c0, c1, c2, c3;
    uint64_t abr, tex, clamp, pad1;
    uint32_t dma_cmd[4][4];
};

// These packets point to arrays of vertices, whose length is the count that they are queued with. Colours are
// one integer of 0 to 255 per channel.
struct _paxPriPSET : _paxPriHEAD {
    uint64_t abr, pad1;
    ptr32<VECTOR> pVec;
    ptr32<int32_t[4]> pCol;
    ptr32<uint8_t> pDisp; // 0 hides the point
    uint32_t pad2;
    uint32_t dma_cmd[4][4];
};

struct _paxPriLINE_GN : _paxPriHEAD {
    uint64_t abr, pad1;
    ptr32<VECTOR> pVec;
    ptr32<int32_t[4]> pCol;
    uint64_t pad2;
    uint32_t dma_cmd[4][4];
};

struct _paxPriGN : _paxPriHEAD {
    uint64_t abr, pad1;
    ptr32<VECTOR> pVec;
    ptr32<int32_t[4]> pCol;
    uint64_t pad2;
    uint32_t dma_cmd[4][4];
};

struct _paxPriGTN : _paxPriHEAD {
    uint64_t abr, tex, clamp, pad1;
    ptr32<VECTOR> pVec, pSt;
    ptr32<int32_t[4]> pCol;
    uint32_t pad2;
    uint32_t dma_cmd[5][4];
};

// A state packet holds for the packets queued after it under the same window mask. Windows are built one
// after the other, and state isn't reset between them.
struct alignas(16) _paxPriCRD {
    uint32_t id, flg;       // 0x80000000: `cam`, else the window's camera
    ptr32<COORDINATE> pCrd; // null: world space
    int32_t cam;
};

struct alignas(16) _paxPriFOG {
    uint32_t id, flg; // 0x80000000: `near` and `far`, else the window's distances
    float near, far;
};

struct alignas(16) _paxPriIROT {
    uint32_t id, flg;
    int32_t num; // at most 5
    ptr32<MATRIX> pMat;
};

struct alignas(16) _paxPriDLGT {
    uint32_t id;
    uint32_t flg; // 0: the window's lights; 0x20000000 `tbl` alone, 0x40000000 after the window's;
                  // 0x80000000 `ambient`, else the window's
    int32_t ambient, lnum;
    int32_t ns; // the light falls off with the power 2^ns
    int32_t pad[3];
    uint8_t tbl[16];
};

// A point light for lit packets. Up to its range all of it arrives, and from there on less by the square.
struct _paxPLIGHT {
    VECTOR pos; // in the world; w: the range
    VECTOR col; // w, an integer: as `ns` above
};
constexpr int kPriPLights = 8;

struct alignas(16) _paxPriPLGT {
    uint32_t id, flg;
    int32_t num; // at most kPriPLights
    ptr32<_paxPLIGHT> pLgt;
};

struct alignas(16) _paxPriFCRD {
    uint32_t id;
    uint32_t flg; // 0: unit matrices; else mat1 for vertices, and for normals mat2 (0x2) or mat1
    uint32_t pad[2];
    MATRIX mat1, mat2;
};

// These return arrays of `num` initialised packets from the heap, or null when it is full. The caller sets
// the vertices, `pos` and `rmat_idx`.
_paxPriCRD *_paxPriCreateCRD(int num, uint32_t FLG);
_paxPriDLGT *_paxPriCreateDLGT(int num, uint32_t FLG);
_paxPriIROT *_paxPriCreateIROT(int num, uint32_t FLG);
_paxPriPLGT *_paxPriCreatePLGT(int num, uint32_t FLG);
_paxPriLINE_G2 *_paxPriCreateLINE_G2(int num, uint32_t FLG);
_paxPriLINE_G3 *_paxPriCreateLINE_G3(int num, uint32_t FLG);
_paxPriLINE_G4 *_paxPriCreateLINE_G4(int num, uint32_t FLG);
_paxPriG3 *_paxPriCreateG3(int num, uint32_t FLG);
_paxPriG4 *_paxPriCreateG4(int num, uint32_t FLG);
_paxPriGT3 *_paxPriCreateGT3(int num, uint32_t FLG);
_paxPriGT4 *_paxPriCreateGT4(int num, uint32_t FLG);
_paxPriG3L *_paxPriCreateG3L(int num, uint32_t FLG);
_paxPriG4L *_paxPriCreateG4L(int num, uint32_t FLG);
_paxPriGT3L *_paxPriCreateGT3L(int num, uint32_t FLG);
_paxPriGT4L *_paxPriCreateGT4L(int num, uint32_t FLG);

// These initialise packets that the caller has allocated.
void _paxPriInitCRD(_paxPriCRD *pPrim, int num, uint32_t FLG);
void _paxPriInitFOG(_paxPriFOG *pPrim, int num, uint32_t FLG);
void _paxPriInitDLGT(_paxPriDLGT *pPrim, int num, uint32_t FLG);
void _paxPriInitIROT(_paxPriIROT *pPrim, int num, uint32_t FLG);
void _paxPriInitPLGT(_paxPriPLGT *pPrim, int num, uint32_t FLG);
void _paxPriInitLINE_G2(_paxPriLINE_G2 *pPrim, int num, uint32_t FLG);
void _paxPriInitLINE_G3(_paxPriLINE_G3 *pPrim, int num, uint32_t FLG);
void _paxPriInitLINE_G4(_paxPriLINE_G4 *pPrim, int num, uint32_t FLG);
void _paxPriInitG3(_paxPriG3 *pPrim, int num, uint32_t FLG);
void _paxPriInitG4(_paxPriG4 *pPrim, int num, uint32_t FLG);
void _paxPriInitGT3(_paxPriGT3 *pPrim, int num, uint32_t FLG);
void _paxPriInitGT4(_paxPriGT4 *pPrim, int num, uint32_t FLG);
void _paxPriInitG3L(_paxPriG3L *pPrim, int num, uint32_t FLG);
void _paxPriInitG4L(_paxPriG4L *pPrim, int num, uint32_t FLG);
void _paxPriInitGT3L(_paxPriGT3L *pPrim, int num, uint32_t FLG);
void _paxPriInitGT4L(_paxPriGT4L *pPrim, int num, uint32_t FLG);

// Bytes of a record, and of the command block at its end, for the types 0 to 21.
struct _paxPriSIZE {
    int size, cmd;
};
extern const _paxPriSIZE siTbl[22];

// These copy drawable packets: LOOP packets onto as many others, or one packet onto LOOP others.
void paxPriCopy(void *pDST, const void *pSRC, int LOOP);
void paxPriCopy1toN(void *pDST, const void *pSRC, int LOOP);

// The queue of a frame.
struct _paxPriQUE {
    void *pPrim; // the first of `num` packets, or one packet over arrays of `num` vertices
    int num;
};

struct _paxPriENTRY {
    uint32_t plane; // bit i: window i
    int num;        // queue items drawn into these windows
};

struct _paxPriINFO {
    _paxPriQUE *pQueBase, *pQueCurrent, *pQueOld; // all, the next free one, the open entry's first
    _paxPriENTRY *pEntryBase, *pEntryCurrent;     // all, the open one
    void **pFreeBase, **pFreeCurrent;             // what to free when the frame has been built
    MATRIX *pLw;                                  // the current coordinate system, local to world
    uint64_t ztestMode;                           // TEST_1 outside of packets that write only depth
    int nTotalAdd;                                // primitives queued this frame
};
extern _paxPriINFO paxPriInfo;

constexpr int kPriMaxFrame = 4000; // primitives; what is queued beyond them is dropped

void paxPriInit();
void paxPriDestruct();

// What is queued from now on goes into every visible window of the mask.
void paxPriPlane(uint32_t plane);
// Queues `prim_num` packets of one type, or one packet that points to arrays of `prim_num` vertices.
void paxPriAdd(void *pPrim, int prim_num);
// Packets queued from now on are placed in this coordinate system, seen by the window's camera.
void paxPriCoord(COORDINATE *pCOORD);
// Free an array of packets after this frame has been built.
void paxPriRelease(void *pPrim);

// Build everything queued into the windows' lists; `spad` is scratchpad memory to work in.
void _paxPriAdd2Draw(void *spad);

// Draw packets of one type into the current list at once; _paxPriSpad says where to work.
void _paxPriSpad(void *spad);
void _paxPriDraw(void *pPrim, int num);
