// The coordinate hierarchy: every placed thing has a node with a matrix built from translation, rotation and
// scale, and a parent. Beside it, the graphics library's small numeric routines.
#pragma once
#include "console/libvu0.h"
#include <cstdint>

struct COORDPARAM {
    VECTOR trans, rotate, scale;
};

// The bits of COORDINATE::flg. Other bits belong to the node's user.
constexpr uint32_t kCrdWorldValid = 0x1;
constexpr uint32_t kCrdOwnRotation = 0x100, kCrdOwnTranslation = 0x200, kCrdNoScale = 0x400;

// The values of COORDINATE::rotType. The axis named last turns first.
enum {
    ROT_X,
    ROT_XY,
    ROT_XYZ,
    ROT_XZ,
    ROT_XZY,
    ROT_Y,
    ROT_YX,
    ROT_YXZ,
    ROT_YZ,
    ROT_YZX,
    ROT_Z,
    ROT_ZX,
    ROT_ZXY,
    ROT_ZY,
    ROT_ZYX,
};

constexpr uint32_t kCrdId = 0x445243;

struct COORDINATE {
    uint32_t id; // kCrdId
    uint32_t flg;
    COORDINATE *super; // parent, null for a root
    COORDINATE *sub;   // the user's; nothing here reads it
    MATRIX coord;      // to the parent's space
    MATRIX workm;      // to the world's, as of the last paxCrdGetLw
    COORDPARAM *param;
    int rotType;
};

struct _paxCVECTOR {
    uint8_t r, g, b, a;
};

void paxCrdParamInit(COORDPARAM *param);

// A null `param` gives a unit matrix that never changes.
void paxCrdInit(COORDINATE *super, COORDINATE *crd, COORDPARAM *param);
void paxCrdInit2(COORDINATE *super, COORDINATE *crd, COORDPARAM *param, int F_ROT, int F_TRN, int F_SCL);

// Chooses which of rotation, translation and scale come from `param`. The caller writes the others into
// `coord`, which is set to the unit matrix first.
void paxCrdSetUser(COORDINATE *crd, int F_ROT, int F_TRN, int F_SCL);

// Build `coord` from `param`. KEPT: with the caller's own rotation the scale acts on the rows as they stand,
// so every update multiplies by it again.
void paxCrdUpdate(COORDINATE *crd);

// Choose the order of rotation (XYZ for paxCrdSet), and update.
void paxCrdSet(COORDINATE *crd);
void paxCrdSetXZY(COORDINATE *crd);
void paxCrdSetYXZ(COORDINATE *crd);
void paxCrdSetZXY(COORDINATE *crd);

// Bring `workm` of the node and of all above it up to date, and copy it to `lw` unless that is null. A write
// to `coord` of a root is seen only after paxCrdUpdate; below a root it is always seen.
void paxCrdGetLw(COORDINATE *crd, MATRIX *lw);

// Turn `pos` by `rz` about the axis through the origin.
void paxCrdAxisRot(VECTOR &out, const VECTOR &axis, const VECTOR &pos, float rz);

// Multiplies rows 0 to 2 by x, y and z of `scale`. Row 3 of `to` is left as it is.
void paxVu0ScaleMatrix(MATRIX &to, const MATRIX &m, const VECTOR &scale);

// Returns the angle of (x, y) from the x axis towards y, from 0 to just under 2 pi.
float paxVu0Atan(float y, float x);
inline float paxVu0Sqrt(float a) {
    return vu0Sqrt(a);
}

// These convert a colour's bytes to floats of the same value, and back. Going back keeps the integer's low 8
// bits.
void paxVu0ItoF_CVECTOR(VECTOR &to, const _paxCVECTOR *c);
void paxVu0FtoI_CVECTOR(_paxCVECTOR *to, const VECTOR &c);

// Returns the smallest n with 2^n >= num.
int paxGet2N(int num);

// Frame pacing counts horizontal blanks. Reading with mode -1 returns the count and starts it again at 0.
// Mode 0 returns the count and keeps it as a sample. Mode 1 returns how many have come since the sample, and
// takes a new one.
void paxHSyncInit();
int paxHSync(int mode);
