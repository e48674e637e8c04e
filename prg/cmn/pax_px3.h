// Models: instances of the images in memory (px3.h), their lights, and the frame's queue of them.
//
// An image is shared and never changes. What the game places, lights and draws are instances: a model, with a
// node for each joint and an object for each of the image's, or an array of objects without a skeleton. Every
// record starts with a word for its kind, so that calls with a `void *` take any of them.
#pragma once
#include "prg/cmn/pax_crd.h"
#include "prg/ima/cr.h"
#include <cstdint>

// Kinds; a COORDINATE has kCrdId.
constexpr uint32_t kPx3Obj = 0x445244, kPx3Mdl = 0x445245;
constexpr uint32_t kPx3DLgt = 0x445246, kPx3PLgt = 0x445247, kPx3Ambi = 0x445248;

// Lights of its own that a model or an object can have in place of its window's.
//
// A light is hidden, has its own direction or position, which follows a parent, or copies the window's light
// of the same number; the first of these that is set counts, and a light with none is hidden. Bits for light
// 0; those of the others follow.
constexpr uint32_t kPx3LightOwn = 0x1, kPx3LightWindow = 0x8, kPx3LightHidden = 0x40;
constexpr uint32_t kPx3LightBlack = 0x800000; // set by the drawing

struct _paxPx3DLGT { // three directional lights
    uint32_t id, flg, pad[2];
    COORDINATE *pSuper[4];
    VECTOR rot[3]; // angles about x and y
    VECTOR vec[3]; // towards the light
    VECTOR col[3];
    // As the window being drawn has them:
    MATRIX refLLM; // a normal's image: its products with the three directions
    VECTOR refCol[3];
};

struct _paxPx3PLGT { // three point lights, or one of a group, whose records follow one another
    uint32_t id, flg;
    int multiNum;           // in a group: how many records there are from this one on; otherwise 0
    _paxPx3PLGT *pMultiLgt; // a group that fills the places left free
    COORDINATE *pSuper[3];
    float mdist2;  // square of the farthest reach
    VECTOR pos[3]; // w: range
    VECTOR col[3]; // w: the integer NS
    VECTOR refPos[3], refCol[3];
};

struct _paxPx3AMBI {
    uint32_t id, flg, pad[2];
    VECTOR col;
};

// Flags of objects. Models are created with flags for all their objects.
enum : uint32_t {
    kPx3DLight = 0x1,
    kPx3PLight = 0x2,
    kPx3Fog = 0x4,
    kPx3Adjust = 0x10,         // pAdjm applies first; never culled
    kPx3Clip = 0x20,           // triangles that reach too far out are clipped, not dropped
    kPx3Translucent = 0x400,   // all of it
    kPx3NoCull = 0x200000,     //
    kPx3Front = 0x400000,      // translucent parts lie in front of everything
    kPx3NoPLight0 = 0x800000,  // set by the drawing, as the four that follow; lights 1 and 2 are next to it
    kPx3OwnDLight = 0x4000000, //
    kPx3OwnPLight = 0x8000000, //
    kPx3OwnAmbient = 0x10000000,
    kPx3Shown = 0x20000000,
    kPx3Override = 0x40000000 // lights, colour, blend and flags are the model's
};

struct _paxPx3PART { // environment map, lines, blur: kept for their owners, never drawn
    uint32_t id, flg;
};

struct _paxPx3OBJ {
    uint32_t id, flg;
    int addIndex;
    uint32_t mdl_addr;
    int nRef;
    const uint32_t *pRefAddr;
    int nRefA;
    const uint32_t *pRefAddrA;
    COORDINATE *pCrd;
    COORDPARAM *pPrm;
    _paxPx3PART *pEnvm, *pLine, *pBlur;
    MATRIX *pAdjm;
    _paxPx3DLGT *pDlgt;
    _paxPx3PLGT *pPlgt;
    _paxPx3AMBI *pAmbi;
    int crd_malloc; // nodes and parameters were allocated with the array
    int nPoly;
    int mdlIndex;       // -1 until paxPx3InitObj
    VECTOR avgRad;      // centre, and mean radius
    float s_ofs, t_ofs; // moves the textures
    int dlgt_ns;        // how sharp directional lights are: the number of squarings
    int _pjIdx;         // bit i: point light i reaches the object
    VECTOR color;       // times the vertices'
    uint64_t abr;       // ALPHA_1; 0: the usual blend
    float baseRad, baseRad2;
};

struct _paxPx3MDL {
    uint32_t id, flg;
    uint32_t mdl_addr;
    int nObj, nJoint;
    _paxPx3OBJ *pObj; // one more than nObj: the record that overrides the others
    COORDINATE *pJointCrd;
    COORDPARAM *pJointPrm;
    COORDINATE baseCoord; // parent of the joints without one
    COORDPARAM baseParam;
    _paxPx3DLGT *pDlgt;
    _paxPx3PLGT *pPlgt;
    _paxPx3AMBI *pAmbi;
    int dlgt_ns;
    uint64_t abr;
    VECTOR color;
    CR_ANIMATION cr_animation;
    CR_PATTERN cr_pattern;
};

// Make an image ready, in place, after its texture sets are loaded. Again does nothing. An image that makes
// no sense ends the program. The list is for textures that swap; there are none, and it is null.
void paxPx3MappingModel(uint32_t addr, uint32_t *list);

// Instances. Null when there is no memory.
_paxPx3MDL *paxPx3CreateModel(uint32_t addr, uint32_t flg);
_paxPx3OBJ *paxPx3CreateObjs(uint32_t addr, int num, int AUTO_CRD);    // AUTO_CRD: each has its own node
_paxPx3OBJ *paxPx3CreateObjsADJ(uint32_t addr, int num, int AUTO_CRD); // each has an adjust matrix as well
void paxPx3InitObj(_paxPx3OBJ *pOBJ, int OBJ_IDX, uint32_t FLG);       // shows this object of the image

// Of any record. The instance stays as it is until the frame's models and primitives are drawn.
void paxPx3Release(void *record);
// The node: a node itself, a model's base, an object's. Null for null or any other kind.
COORDINATE *paxPx3GetCoord(void *record);
// Let a node, an instance or a light follow another; null: nothing. A group of point lights as the child of a
// point light record becomes its pMultiLgt.
void paxPx3Bind(void *parent, void *child);

// Joints.
MATRIX *paxPx3ModelGetLp(_paxPx3MDL *model, int joint); // to the parent's space, brought up to date
MATRIX *paxPx3ModelGetLw(_paxPx3MDL *model, int joint); // to the world's
VECTOR *paxPx3ModelGetRotate(_paxPx3MDL *model, int joint);
VECTOR *paxPx3ModelGetTranslate(_paxPx3MDL *model, int joint);
void paxPx3ModelSetRotate(_paxPx3MDL *model, int joint, const VECTOR *rotate, int rotType);
void paxPx3ModelSetTranslate(_paxPx3MDL *model, int joint, const VECTOR *trans);
void paxPx3ModelInitMotion(_paxPx3MDL *model); // back to the image's pose

// Lights.
_paxPx3DLGT *paxPx3CreateDLgt(uint32_t flg);
_paxPx3PLGT *paxPx3CreatePLgt(uint32_t flg);
_paxPx3PLGT *paxPx3CreateMultiPLgt(int num);
void paxPx3ClearLight(void *light);
void paxPx3LightDir(_paxPx3DLGT *light, int idx, float rot_x, float rot_y);
void paxPx3LightPos(_paxPx3PLGT *light, int idx, float x, float y, float z, float dist, int ns);
void paxPx3LightCol(void *light, int idx, float r, float g, float b);
void paxPx3LightDisp(void *light, int idx, int disp); // idx -1: all three
void paxPx3AsignLight(void *instance, void *light);   // null: the window's lights again
void paxPx3PlgtUse(int on);                           // point lights of all objects

// The frame's queue. Before the first paxPx3Plane of a frame nothing is queued, and nothing once it is full.
void paxPx3Plane(uint32_t plane);        // bit i: what follows is drawn in window i, 0 to 7
void paxPx3Add(void *record, int count); // a model, or an array of objects
void paxPx3AddLw(const _paxPx3OBJ *pOBJ, const MATRIX *lw); // the object as it is now, in another place

// The graphics library's own.
struct _paxPx3OT {
    _paxPx3OT *pNext;
    _paxPx3OBJ *pObj; // null: a bucket's header
    int nObj;         // or 0x80000000: one object, drawn with `imm`
    int fTranslucent; // some of it is to be drawn after what is opaque
    const MATRIX *imm;
    _paxPx3OBJ *pOver; // the record that overrides those with kPx3Override
};

constexpr int kPx3Entries = 3000, kPx3Releases = 3000, kPx3UserLights = 160, kPx3SystemLights = 24;

struct _paxPx3INFO {
    int nEntryObj;
    _paxPx3OT entryObj[kPx3Entries];
    int nUsePlane;
    uint32_t usePlane;     // visible windows
    _paxPx3OT *pOtAddr[8]; // their ordering tables, in the frame's packets
    uint32_t curPlane;
    int nBindOt; // of the windows that are queued into
    _paxPx3OT *pBindOt[8];
    MATRIX *pCurAddLw; // next free copies for paxPx3AddLw
    _paxPx3OBJ *pCurAddLwObj;
    void **pFreeBase, **pFreeCurrent;

    void **pUserLgtBase; // lights of models and objects
    int userLgtLast;     // highest in use
    int plgtOn;
    _paxPx3PLGT *pMPlgt; // a group for everybody's use: effects
    // Lights of the window being drawn.
    int nWinDlgt, nWinPlgt;
    VECTOR winDlgtVec[3], winDlgtCol[3];
    VECTOR winPlgtPos[3], winPlgtCol[3];
    float winPlgtDist2[3]; // squares of their reach
    uint32_t fPlgtOff;     // bit i: black
};
extern _paxPx3INFO paxPx3Info;

void paxPx3Init();
void paxPx3FrameInit();
void _paxPx3Add2Draw();
void _paxPx3FreeReleased();

struct _paxCrtWIN;
void _paxPx3ForgetLight(const void *light);
void _paxPx3WindowLights(const _paxCrtWIN *win); // of the window that is drawn from now on
// Choose an object's lights and write them for the vector unit; `param` is the object or what overrides it,
// and gets the flags that say what was chosen. False when all of them are the window's.
struct Px3ObjectMemory;
bool _paxPx3ObjectLights(_paxPx3OBJ &param, const VECTOR &at, float rad2, Px3ObjectMemory &memory);
