// Models: instances of the images in memory (px3.h), their lights, and the frame's queue of them.
//
// An image is shared and never changes. What the game places, lights and draws are instances: a model, with a
// node for each joint and an object for each of the image's, or an array of objects without a skeleton. Every
// record starts with a word for its kind, so that calls with a `void *` take any of them.
#pragma once
#include "prg/cmn/pax_crd.h"
#include "prg/ima/cr.h"
#include <cstdint>

// These are the kinds; a COORDINATE has kCrdId.
constexpr uint32_t kPx3Obj = 0x445244, kPx3Mdl = 0x445245;
constexpr uint32_t kPx3DLgt = 0x445246, kPx3PLgt = 0x445247, kPx3Ambi = 0x445248;

// A model or an object can have lights of its own in place of its window's.
//
// A light is hidden, has its own direction or position, which follows a parent, or copies the window's light
// of the same number; the first of these that is set counts, and a light with none is hidden. The bits below
// are light 0's, and those of the others follow each of them.
constexpr uint32_t kPx3LightOwn = 0x1, kPx3LightWindow = 0x8, kPx3LightHidden = 0x40;
constexpr uint32_t kPx3LightBlack = 0x800000; // The drawing sets this.

struct _paxPx3DLGT { // It holds three directional lights.
    uint32_t id, flg, pad[2];
    COORDINATE *pSuper[4];
    VECTOR rot[3]; // These are angles about x and y.
    VECTOR vec[3]; // They point towards the light.
    VECTOR col[3];
    // The window that is being drawn sees them so.
    MATRIX refLLM; // It turns a normal into its products with the three directions.
    VECTOR refCol[3];
};

struct _paxPx3PLGT { // It holds three point lights, or one of a group, whose records follow one another.
    uint32_t id, flg;
    int multiNum;           // A group has so many records from this one on. Outside a group it is 0.
    _paxPx3PLGT *pMultiLgt; // This group fills the places left free.
    COORDINATE *pSuper[3];
    float mdist2;  // This is the square of the farthest reach.
    VECTOR pos[3]; // w is the range.
    VECTOR col[3]; // w holds the integer NS, the number of squarings.
    VECTOR refPos[3], refCol[3];
};

struct _paxPx3AMBI {
    uint32_t id, flg, pad[2];
    VECTOR col;
};

// Each object has these flags. Models are created with flags for all their objects.
enum : uint32_t {
    kPx3DLight = 0x1,
    kPx3PLight = 0x2,
    kPx3Fog = 0x4,
    kPx3Adjust = 0x10,       // pAdjm applies first, and the object is never culled.
    kPx3Clip = 0x20,         // Triangles that reach too far out are clipped, not dropped.
    kPx3Translucent = 0x400, // All of it is translucent.
    kPx3KeepHue = 0x800,     // Too much light neither bleaches nor tints it, as the plain clamp would.
    kPx3Fades = 0x1000,      // It is blended, but like what is solid it hides what lies behind.
    kPx3NoCull = 0x200000,   //
    kPx3Front = 0x400000,    // Translucent parts lie in front of everything.
    // The drawing sets this, the next two bits for lights 1 and 2, and the three below.
    kPx3NoPLight0 = 0x800000,
    kPx3OwnDLight = 0x4000000, //
    kPx3OwnPLight = 0x8000000, //
    kPx3OwnAmbient = 0x10000000,
    kPx3Shown = 0x20000000,
    kPx3Override = 0x40000000 // Lights, colour, blend and flags are the model's.
};

struct _paxPx3PART { // Environment maps, lines and blurs are kept for their owners, but never drawn.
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
    int crd_malloc; // Nodes and parameters were allocated with the array.
    int nPoly;
    int mdlIndex;       // It is -1 until paxPx3InitObj.
    VECTOR avgRad;      // This is the centre, with the mean radius in w.
    float s_ofs, t_ofs; // These move the textures.
    int dlgt_ns;        // Directional lights are sharpened by so many squarings.
    int _pjIdx;         // Bit i says that point light i reaches the object.
    VECTOR color;       // The vertices' colours are multiplied by it.
    uint64_t abr;       // This is a value of ALPHA_1, or 0 for the usual blend.
    float baseRad, baseRad2;
};

struct _paxPx3MDL {
    uint32_t id, flg;
    uint32_t mdl_addr;
    int nObj, nJoint;
    _paxPx3OBJ *pObj; // Behind the nObj objects lies the record that overrides them.
    COORDINATE *pJointCrd;
    COORDPARAM *pJointPrm;
    COORDINATE baseCoord; // It is the parent of the joints without one.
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

// Make an image ready, in place, after its texture sets are loaded. A second call does nothing. An image that
// makes no sense ends the program. The list is for textures that swap; there are none, and it is null.
void paxPx3MappingModel(uint32_t addr, uint32_t *list);

// These create instances, or give null when there is no memory.
_paxPx3MDL *paxPx3CreateModel(uint32_t addr, uint32_t flg);
_paxPx3OBJ *paxPx3CreateObjs(uint32_t addr, int num, int AUTO_CRD);    // With AUTO_CRD each has its own node.
_paxPx3OBJ *paxPx3CreateObjsADJ(uint32_t addr, int num, int AUTO_CRD); // Each has an adjust matrix as well.
void paxPx3InitObj(_paxPx3OBJ *pOBJ, int OBJ_IDX, uint32_t FLG);       // It shows this object of the image.

// Any record may be released. An instance stays as it is until the frame's models and primitives are drawn.
void paxPx3Release(void *record);
// This gives a node itself, a model's base, or an object's node. For null or any other kind it is null.
COORDINATE *paxPx3GetCoord(void *record);
// Let a node, an instance or a light follow another, or nothing if the parent is null. A group of point
// lights as the child of a point light record becomes its pMultiLgt.
void paxPx3Bind(void *parent, void *child);

// Joints.
MATRIX *paxPx3ModelGetLp(_paxPx3MDL *model, int joint); // It leads to the parent's space, and is up to date.
MATRIX *paxPx3ModelGetLw(_paxPx3MDL *model, int joint); // It leads to the world's.
VECTOR *paxPx3ModelGetRotate(_paxPx3MDL *model, int joint);
VECTOR *paxPx3ModelGetTranslate(_paxPx3MDL *model, int joint);
void paxPx3ModelSetRotate(_paxPx3MDL *model, int joint, const VECTOR *rotate, int rotType);
void paxPx3ModelSetTranslate(_paxPx3MDL *model, int joint, const VECTOR *trans);
void paxPx3ModelInitMotion(_paxPx3MDL *model); // It goes back to the image's pose.

// Lights.
_paxPx3DLGT *paxPx3CreateDLgt(uint32_t flg);
_paxPx3PLGT *paxPx3CreatePLgt(uint32_t flg);
_paxPx3PLGT *paxPx3CreateMultiPLgt(int num);
void paxPx3ClearLight(void *light);
void paxPx3LightDir(_paxPx3DLGT *light, int idx, float rot_x, float rot_y);
void paxPx3LightPos(_paxPx3PLGT *light, int idx, float x, float y, float z, float dist, int ns);
void paxPx3LightCol(void *light, int idx, float r, float g, float b);
void paxPx3LightDisp(void *light, int idx, int disp); // The index -1 means all three.
void paxPx3AsignLight(void *instance, void *light);   // With null it has the window's lights again.
void paxPx3PlgtUse(int on);                           // This switches the point lights of all objects.

// These fill the frame's queue. Before the first paxPx3Plane of a frame nothing is queued, and nothing once
// it is full.
void paxPx3Plane(uint32_t plane);        // With bit i, 0 to 7, what follows is drawn in window i.
void paxPx3Add(void *record, int count); // It takes a model, or an array of objects.
// It queues the object as it is now, in another place.
void paxPx3AddLw(const _paxPx3OBJ *pOBJ, const MATRIX *lw);

// The rest is the graphics library's own.
struct _paxPx3OT {
    _paxPx3OT *pNext;
    _paxPx3OBJ *pObj; // It is null in a bucket's header.
    int nObj;         // 0x80000000 means one object, which is drawn with `imm`.
    int fTranslucent; // Some of it is to be drawn after what is opaque.
    const MATRIX *imm;
    _paxPx3OBJ *pOver; // This record overrides those with kPx3Override.
};

constexpr int kPx3Entries = 3000, kPx3Releases = 3000, kPx3UserLights = 160, kPx3SystemLights = 24;

struct _paxPx3INFO {
    int nEntryObj;
    _paxPx3OT entryObj[kPx3Entries];
    int nUsePlane;
    uint32_t usePlane;     // Each visible window has a bit.
    _paxPx3OT *pOtAddr[8]; // Their ordering tables lie in the frame's packets.
    uint32_t curPlane;
    int nBindOt; // So many windows are queued into.
    _paxPx3OT *pBindOt[8];
    MATRIX *pCurAddLw; // paxPx3AddLw makes its next copies here.
    _paxPx3OBJ *pCurAddLwObj;
    void **pFreeBase, **pFreeCurrent;

    void **pUserLgtBase; // This lists the lights of models and objects.
    int userLgtLast;     // This is the highest one in use.
    int plgtOn;
    _paxPx3PLGT *pMPlgt; // Everybody may use this group, and the effects do.
    // These are the lights of the window being drawn.
    int nWinDlgt, nWinPlgt;
    VECTOR winDlgtVec[3], winDlgtCol[3];
    VECTOR winPlgtPos[3], winPlgtCol[3];
    float winPlgtDist2[3]; // These are the squares of their reach.
    uint32_t fPlgtOff;     // Bit i says that light i is black.
};
extern _paxPx3INFO paxPx3Info;

void paxPx3Init();
void paxPx3FrameInit();
void _paxPx3Add2Draw();
void _paxPx3FreeReleased();

struct _paxCrtWIN;
void _paxPx3ForgetLight(const void *light);
void _paxPx3WindowLights(const _paxCrtWIN *win); // This window is drawn from now on.
// Choose an object's lights and write them for the vector unit; `param` is the object or what overrides it,
// and gets the flags that say what was chosen. The result is false when all of them are the window's.
struct Px3ObjectMemory;
bool _paxPx3ObjectLights(_paxPx3OBJ &param, const VECTOR &at, float rad2, Px3ObjectMemory &memory);
