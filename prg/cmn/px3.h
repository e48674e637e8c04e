// Model files: joints, and objects that hang on them, each a set of packets that vector unit 1 takes as they
// stand. disc/shape/px3file.cpp writes them.
//
// Every offset counts bytes from the start of the file; paxPx3MappingModel turns it into an address, once, in
// place. A table that isn't there has the offset 0.
//
// Coordinates are the game's: x to the right, y down, z ahead for a camera that isn't turned. A triangle's
// front is where its corners run counter-clockwise, and its normal is (b - a) x (c - a).
#pragma once
#include "console/libvu0.h"
#include <cstdint>

constexpr uint32_t kPx3Id = 0x20335850; // "PX3 "
// The bits of PX3_HEADER::flg. These three kinds of parts are never drawn, though instances have a record for
// each.
constexpr uint32_t kPx3HasEnvm = 0x40, kPx3HasLine = 0x80, kPx3HasBlur = 0x100;
constexpr uint32_t kPx3Mapped = 0x80000000;
constexpr uint32_t kPx3RegionMark = 0x80000000; // in a region's boundary; no part of its offset or address

struct PX3_HEADER {
    uint32_t id;
    uint32_t version;
    uint32_t flg;
    int32_t block_size; // of the whole file
    char name[32];
    int32_t uni_vnum; // vertices
    int32_t nObj, nImage, nJoint;
    uint32_t pObjTop, pImageTop, pJointTop;
};

// Half of an object: the opaque one, which is drawn with depth, or the translucent one, which is blended and
// sorted. `pRefList` holds nRef + 1 words, the boundaries of its regions. A half without triangles has no
// regions.
struct PX3_OBJECT {
    char name[32];
    int32_t iJoint; // what it hangs on; its vertices are in that joint's space
    int32_t iSwapTex;
    int32_t nVList; // batches of vertices
    uint32_t nRef;
    uint32_t nTex0; // texture changes
    uint32_t nSwapTex;
    uint32_t pRefList;
    int32_t nVListA; // the translucent half's
    uint32_t nRefA, nTex0A, nSwapTexA, pRefListA;
    int32_t nPrim, nPrimA; // triangles
    float radBase;         // reach from the joint's origin, which decides whether it is in view
    float radAvg;          // mean distance of the vertices from their centre
    float ax, ay, az;      // that centre
};

// A texture, by its key in a texture set. The set is loaded before the model is mapped.
struct PX3_IMAGE {
    char image[32];
};

struct PX3_JOINT {
    char name[32];
    int32_t super; // parent; -1 hangs on the model itself
    uint32_t pad[3];
    float mat[4][4]; // to the parent's space, as MATRIX
};
static_assert(sizeof(PX3_HEADER) == 76 && sizeof(PX3_OBJECT) == 108 && sizeof(PX3_IMAGE) == 32 &&
              sizeof(PX3_JOINT) == 112);

// A region is VIF codes with their data: whole quadwords, starting at one, at most 65,535 of them. It ends
// with a NOP, since mapping never looks at its last code. Most halves need only one; a longer one is cut
// between two batches.
//
// A half's first region sets the object up:
//
//     ITOP         0 for the opaque half, 1 for the translucent one
//     MSCAL 0xff
//
// Then come batches: up to 64 vertices, which the unit transforms once, and lists of triangles between them.
//
//     UNPACK V3-32 to kPx3Vertices: their positions
//     ITOP         how many
//     MSCAL 0
//     lists
//
// A list goes into one of three buffers, which take turns, beginning with the first after the set-up (a new
// batch doesn't begin anew). Its data lie at the end of the room before kPx3Commands, as one stream without
// gaps: from quadword `start` = kPx3Commands - length of the buffer on. With n triangles of one texture:
//
//     UNPACK S-32 of 1 to start           the texture's number; mapping needs the word behind it as well
//     STCYCL CL 12, WL 3
//     UNPACK S-8, unsigned, of 3 n to start + 1     corners: numbers of vertices
//     UNPACK V3-16 of 3 n to start + 4              normals, 0x7fff for 1
//     UNPACK V4-8, unsigned, of 3 n to start + 7    colours: 0x80 leaves texture and light as they are
//     UNPACK V2-32 of 3 n to start + 10             texture coordinates, 0 to 1
//     STCYCL CL 1, WL 1                             as the region found it
//     UNPACK V4-32 to kPx3Commands        `start`, then the commands, one a word; the rest 0
//     MSCNT
//
// The commands: PX3_TEX0, then for each triangle PX3_DRAW_PRIM, or PX3_DRAW_PRIM_DBL when it shows from both
// sides, and PX3_DRAW_SCIS; PX3_XGKICK ends them. A texture stays until the next is named, over lists and
// batches, but not from one half to the next: every half starts with one. Within a list it may change between
// any two triangles, as long as what is drawn (2 quadwords for a texture, 10 for a triangle) doesn't reach
// what is still to be read.
constexpr int kPx3Vertices = 192;              // quadwords of the unit's memory, as all that follow
constexpr int kPx3Buffer[3] = {580, 728, 876}; // 148 each
constexpr int kPx3Commands = 140;              // in a buffer
constexpr int kPx3BatchVertices = 64;
constexpr int kPx3ListTriangles = 11;
constexpr int kPx3ObjectInitialize = 0xff;

// In the stream a texture takes one quadword, and a triangle takes this record.
struct PX3_TRIANGLE {
    int32_t corner[3][4]; // only the first word
    int32_t normal[3][4];
    int32_t rgba[3][4];
    float st[3][4];
};
static_assert(sizeof(PX3_TRIANGLE) == 12 * 16);

enum PX3_COMMAND : uint32_t {
    PX3_XGKICK,
    PX3_TEX0,
    PX3_DRAW_PRIM,
    PX3_DRAW_PRIM_DBL,
    PX3_DRAW_SCIS, // the triangle before may be clipped rather than dropped
    // These draw nothing.
    PX3_DRAW_PRIM_NO_TEX,
    PX3_DRAW_PRIM_NO_TEX_DBL,
    PX3_DRAW_SCIS_NO_TEX,
    PX3_DRAW_LINE,
    PX3_DRAW_ENVM,
    PX3_DRAW_BLUR,
    PX3_COMMANDS
};
