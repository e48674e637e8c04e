/*
 * Hands out slots of two fixed light pools and turns each window's choice of them into matrices
 * for drawing. A window keeps a list of pool slots ended by 0xFF, taken from the shared handles
 * pWinDLGT and pWinAMBI, which must be set before a window clears or adds its lights. A change to
 * a pool light therefore shows in every window that uses it. _paxCrtLightCalc works out the
 * matrices and the placed point lights in the buffers chosen by paxCrtSys.tbf, and the getters
 * return pointers to those results.
 */
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_px3.h"
#include <algorithm>
#include <bit>

_paxDLIGHT paxDLight[kDLights];
VECTOR paxAmbient[kAmbients];
_paxLgtINFO paxLgtInfo;
_paxLgtDLGT *pWinDLGT;
_paxLgtAMBI *pWinAMBI;

namespace {

// The windows' light matrices, indexed by paxCrtSys.tbf, so that a chain still being drawn keeps its own.
MATRIX paxWinNLM[3][kWindows], paxWinLCM[3][kWindows];
VECTOR paxWinPlgtPos[3][kWindows][3], paxWinPlgtCol[3][kWindows][3];

// Takes the first free slots in order. A handle holds at most 16, and fewer than `num` when the
// pool runs short, so callers must go by its own `num`. A null result means that there was no room
// for the handle, and no slot is taken then.
_paxLgtDLGT *create(uint32_t id, int num, uint64_t *bits, int slots, uint32_t &taken) {
    auto *handle = static_cast<_paxLgtDLGT *>(_pxMalloc(sizeof(_paxLgtDLGT)));
    if (!handle)
        return nullptr;
    *handle = {};
    handle->id = id;
    for (int slot = 0; slot < slots && int(handle->num) < std::min<int>(num, sizeof(handle->tbl)); slot++) {
        uint64_t &word = bits[slot / 64];
        const uint64_t bit = uint64_t{1} << slot % 64;
        if (word & bit)
            continue;
        word |= bit;
        handle->tbl[handle->num++] = uint8_t(slot);
    }
    taken += handle->num;
    return handle;
}

} // namespace

void paxLgtInit() {
    paxLgtInfo = {};
    paxLgtInfo.init = 1;
    for (_paxDLIGHT &light : paxDLight) {
        light = {};
        light.dir = {0, 0, 1, 1};
    }
    for (VECTOR &color : paxAmbient)
        color = {};
}

_paxLgtDLGT *paxLgtCreateDLGT(int num) {
    return create(0, num, paxLgtInfo.bit_dlgt, kDLights, paxLgtInfo.dlgt_num);
}

_paxLgtAMBI *paxLgtCreateAMBI(int num) {
    return create(1, num, paxLgtInfo.bit_ambi, kAmbients, paxLgtInfo.ambi_num);
}

void paxLgtSetDirDLGT(_paxLgtDLGT *handle, int index, float dx, float dy, float dz) {
    paxDLight[handle->tbl[index]].dir = {dx, dy, dz, 1};
}

void paxLgtSetDir2DLGT(_paxLgtDLGT *handle, int index, float rx, float ry) {
    MATRIX m;
    sceVu0UnitMatrix(m);
    sceVu0RotMatrixX(m, m, rx);
    sceVu0RotMatrixY(m, m, ry);
    // The third row of the matrix is the z axis after both turns; angles of 0 give 0, 0, 1.
    paxLgtSetDirDLGT(handle, index, m[2].x, m[2].y, m[2].z);
}

void paxLgtSetColDLGT(_paxLgtDLGT *handle, int index, float r, float g, float b) {
    _paxDLIGHT &light = paxDLight[handle->tbl[index]];
    light.color = {r, g, b, 0};
    light.ns = 0;
}

void paxLgtSetColAMBI(_paxLgtAMBI *handle, int index, float r, float g, float b) {
    paxAmbient[handle->tbl[index]] = {r, g, b, 0};
}

int paxLgtGetAbsDLGT(const _paxLgtDLGT *handle, int index) {
    return handle->tbl[index];
}
int paxLgtGetAbsAMBI(const _paxLgtAMBI *handle, int index) {
    return handle->tbl[index];
}

// A normal times the matrix gives the three lights' dot products.
int paxLgtGetNLM(MATRIX *matrix, const uint8_t *list) {
    int count = 0;
    // The body runs once even for an empty list, so a window without lights still gets a valid
    // matrix of zeros. Five lights fill two matrices, the second with one light blank.
    do {
        MATRIX &m = matrix[count++];
        m = {};
        for (int i = 0; i < 3 && *list != 0xFF; i++) {
            // `dir` is the way the light travels, so it is turned round to give a positive product
            // for a surface facing the light.
            sceVu0ScaleVector(m[i], paxDLight[*list++].dir, -1);
            sceVu0Normalize(m[i], m[i]);
        }
        sceVu0TransposeMatrix(m, m);
    } while (*list != 0xFF);
    return count;
}

// Walks the list as paxLgtGetNLM does, so row i holds the colour of the light whose product comes
// out in place i. The ambient goes into the first matrix alone, or it would be added once for
// every three lights.
int paxLgtGetLCM(MATRIX *matrix, const uint8_t *list, int ambient) {
    int count = 0;
    do {
        MATRIX &m = matrix[count++];
        m = {};
        for (int i = 0; i < 3 && *list != 0xFF; i++)
            m[i] = paxDLight[*list++].color;
    } while (*list != 0xFF);
    matrix[0][3] = paxAmbient[ambient];
    return count;
}

void paxWinClearDLight(_paxCrtWIN *win) {
    win->use_dlight[0] = 0xFF;
    win->dlight_num = 0;
    win->ambient_idx = pWinAMBI->tbl[0];
}

// A full window keeps its list and the result stays 3. The end mark moves along with each light,
// so `use_dlight` needs room for four entries.
int paxWinAddDLight(_paxCrtWIN *win, int index) {
    if (win->dlight_num < 3) {
        win->use_dlight[win->dlight_num] = pWinDLGT->tbl[index];
        win->use_dindex[win->dlight_num] = uint8_t(index);
        win->use_dlight[++win->dlight_num] = 0xFF;
    }
    return win->dlight_num;
}

int paxWinGetDLight(const _paxCrtWIN *win, int i, _paxDLIGHT *light, int *index) {
    if (i >= win->dlight_num)
        return 0;
    if (light)
        *light = paxDLight[win->use_dlight[i]];
    if (index)
        *index = win->use_dindex[i];
    return 1;
}

int paxWinSetDLight(_paxCrtWIN *win, int i, const _paxDLIGHT *light) {
    if (i >= win->dlight_num)
        return 0;
    if (light)
        paxDLight[win->use_dlight[i]] = *light;
    return 1;
}

void paxWinGetAmbient(const _paxCrtWIN *win, VECTOR *color) {
    if (color)
        *color = paxAmbient[win->ambient_idx];
}

void paxWinSetAmbient(_paxCrtWIN *win, const VECTOR *color) {
    if (color)
        paxAmbient[win->ambient_idx] = *color;
}

void paxWinDLightAmbient(_paxCrtWIN *win, int ambient) {
    win->ambient_idx = ambient;
}
int paxWinGetDLightNum(const _paxCrtWIN *win) {
    return win->dlight_num;
}
int paxWinGetDLightMatrixNum(const _paxCrtWIN *win) {
    // Matches the count from paxLgtGetNLM: 0 to 3 lights need one matrix, 4 would need two.
    return std::max(1, (win->dlight_num + 2) / 3);
}
MATRIX *paxWinGetDLightNLM(const _paxCrtWIN *win) {
    return win->pCurrentNLM;
}
MATRIX *paxWinGetDLightLCM(const _paxCrtWIN *win) {
    return win->pCurrentLCM;
}

void paxWinPLightPos(_paxCrtWIN *win, int slot, void *object, float x, float y, float z) {
    // w holds the light's distance, set by paxWinPLightDist, so it is carried over.
    win->plgtPos[slot] = {x, y, z, win->plgtPos[slot].w};
    win->pPlgtSuper[slot] = paxPx3GetCoord(object);
}

void paxWinPLightCol(_paxCrtWIN *win, int slot, float r, float g, float b) {
    VECTOR &color = win->plgtCol[slot];
    color.x = r;
    color.y = g;
    color.z = b;
}

void paxWinPLightDist(_paxCrtWIN *win, int slot, float distance, int ns) {
    win->plgtPos[slot].w = distance;
    // The integer's bits are stored unchanged in a float, so w must not be calculated with, and
    // paxWinPLightCol leaves it alone.
    win->plgtCol[slot].w = std::bit_cast<float>(ns);
}

void paxWinPLightColOfs(_paxCrtWIN *win, int slot, float dr, float dg, float db) {
    const VECTOR &color = win->plgtCol[slot];
    paxWinPLightCol(win, slot, std::max(0.0f, color.x + dr), std::max(0.0f, color.y + dg),
                    std::max(0.0f, color.z + db));
}

void paxWinGetPLightCol(const _paxCrtWIN *win, int slot, float *r, float *g, float *b) {
    const VECTOR &color = win->plgtCol[slot];
    if (r)
        *r = color.x;
    if (g)
        *g = color.y;
    if (b)
        *b = color.z;
}

void paxWinUseAwePLight(_paxCrtWIN *win, int slot, _paxCrtWIN *other) {
    win->pPlgtAwe[slot] = other;
}

void paxWinClearPLight(_paxCrtWIN *win, int slot) {
    // A link made by paxWinUseAwePLight stays in place.
    win->plgtPos[slot] = win->plgtCol[slot] = {};
    win->pPlgtSuper[slot] = nullptr;
}

VECTOR *paxWinGetCalcedPlgtPos(const _paxCrtWIN *win) {
    return win->pCurrentPlgtPos;
}
VECTOR *paxWinGetCalcedPlgtCol(const _paxCrtWIN *win) {
    return win->pCurrentPlgtCol;
}

// The drawn copies take these results with the next frame begin. The two 2D windows have no lights.
void _paxCrtLightCalc() {
    const int t = paxCrtSys.tbf;
    for (int i = 0; i < kSystemWindow; i++) {
        _paxCrtWIN &win = paxWinCtrl[i];
        win.pCurrentNLM = &paxWinNLM[t][i];
        win.pCurrentLCM = &paxWinLCM[t][i];
        win.pCurrentPlgtPos = paxWinPlgtPos[t][i];
        win.pCurrentPlgtCol = paxWinPlgtCol[t][i];
        // Each window has room for one matrix of each kind, which is enough because
        // paxWinAddDLight stops at three lights.
        paxLgtGetNLM(win.pCurrentNLM, win.use_dlight);
        paxLgtGetLCM(win.pCurrentLCM, win.use_dlight, win.ambient_idx);
        for (int j = 0; j < 3; j++) {
            const _paxCrtWIN *from = &win;
            // Windows may borrow from one another in a ring.
            for (int link = 0; link < 9 && from->pPlgtAwe[j]; link++)
                from = from->pPlgtAwe[j];
            // A borrowed light brings the lender's position, colour and object, not this window's.
            VECTOR pos = from->plgtPos[j];
            if (from->pPlgtSuper[j]) {
                MATRIX lw;
                paxCrdGetLw(from->pPlgtSuper[j], &lw);
                // The 1 makes the object's position count. The product overwrites w, so the
                // distance is put back after it.
                sceVu0ApplyMatrix(pos, lw, {pos.x, pos.y, pos.z, 1});
                pos.w = from->plgtPos[j].w;
            }
            win.pCurrentPlgtPos[j] = pos;
            win.pCurrentPlgtCol[j] = from->plgtCol[j];
        }
    }
}
