// Directional lights and ambient colours in two fixed pools, and what each window takes from them: up to
// three directional lights, an ambient colour, and three point lights of its own.
#pragma once
#include "prg/cmn/pax_crt.h"
#include <cstdint>

struct _paxDLIGHT {
    int ns, reserved[3];
    VECTOR dir, color;
};

struct _paxLgtINFO {
    uint32_t init, dlgt_num, ambi_num;
    uint64_t bit_dlgt[4], bit_ambi[4];
};

// A handle owns some slots of a pool, and addresses them by their index in `tbl`.
struct _paxLgtDLGT {
    uint32_t id, num, reserved, pad;
    uint8_t tbl[16];
};
using _paxLgtAMBI = _paxLgtDLGT;

constexpr int kDLights = 128, kAmbients = 16;
extern _paxDLIGHT paxDLight[kDLights];
extern VECTOR paxAmbient[kAmbients];
extern _paxLgtINFO paxLgtInfo;
extern _paxLgtDLGT *pWinDLGT; // the windows' 16 directional lights
extern _paxLgtAMBI *pWinAMBI; // the windows' ambient colours

void paxLgtInit();
_paxLgtDLGT *paxLgtCreateDLGT(int num);
_paxLgtAMBI *paxLgtCreateAMBI(int num);
void paxLgtSetDirDLGT(_paxLgtDLGT *handle, int index, float dx, float dy, float dz);
void paxLgtSetDir2DLGT(_paxLgtDLGT *handle, int index, float rx, float ry);
void paxLgtSetColDLGT(_paxLgtDLGT *handle, int index, float r, float g, float b);
void paxLgtSetColAMBI(_paxLgtAMBI *handle, int index, float r, float g, float b);
int paxLgtGetAbsDLGT(const _paxLgtDLGT *handle, int index);
int paxLgtGetAbsAMBI(const _paxLgtAMBI *handle, int index);

// Fill matrices for the pool lights of a list ended by 0xFF, three to a matrix; return their count.
int paxLgtGetNLM(MATRIX *matrix, const uint8_t *list);
int paxLgtGetLCM(MATRIX *matrix, const uint8_t *list, int ambient);

void paxWinClearDLight(_paxCrtWIN *win);
int paxWinAddDLight(_paxCrtWIN *win, int index); // of pWinDLGT; returns how many the window has
int paxWinGetDLight(const _paxCrtWIN *win, int i, _paxDLIGHT *light, int *index); // 0: no such light
int paxWinSetDLight(_paxCrtWIN *win, int i, const _paxDLIGHT *light);
void paxWinGetAmbient(const _paxCrtWIN *win, VECTOR *color);
void paxWinSetAmbient(_paxCrtWIN *win, const VECTOR *color);
void paxWinDLightAmbient(_paxCrtWIN *win, int ambient); // a pool index
int paxWinGetDLightNum(const _paxCrtWIN *win);
int paxWinGetDLightMatrixNum(const _paxCrtWIN *win);
MATRIX *paxWinGetDLightNLM(const _paxCrtWIN *win);
MATRIX *paxWinGetDLightLCM(const _paxCrtWIN *win);

void paxWinPLightPos(_paxCrtWIN *win, int slot, void *object, float x, float y, float z); // moves with object
void paxWinPLightCol(_paxCrtWIN *win, int slot, float r, float g, float b);
void paxWinPLightDist(_paxCrtWIN *win, int slot, float distance, int ns);
void paxWinPLightColOfs(_paxCrtWIN *win, int slot, float dr, float dg, float db);
void paxWinGetPLightCol(const _paxCrtWIN *win, int slot, float *r, float *g, float *b);
void paxWinUseAwePLight(_paxCrtWIN *win, int slot, _paxCrtWIN *other);
void paxWinClearPLight(_paxCrtWIN *win, int slot);
VECTOR *paxWinGetCalcedPlgtPos(const _paxCrtWIN *win);
VECTOR *paxWinGetCalcedPlgtCol(const _paxCrtWIN *win);

void _paxCrtLightCalc();
