// A window's picture as a grid of small quads (cells), whose inner corners can be moved, or which can be cut
// into pieces that fly on their own. The owner frees cells with paxPriRelease, the rest with _pxFree.
#pragma once
#include "prg/cmn/pax_pri.h"
#include <cstdint>

// An inner corner of the grid. The user sets the offsets, _calcNN the results.
struct _paxNNCTRL {
    VECTOR st, vec;
    VECTOR ofsSt, ofsVec;
    VECTOR resSt, resVec;
    float avgDist; // from the picture's centre, squared; 1 near the corners
};

struct _paxNNDIV {
    VECTOR cen;
    VECTOR v0, v1, v2, v3; // from `cen`
    _paxCVECTOR c0, c1, c2, c3;
    float dist;
};

// Cut the quad X_DIV times across and Y_DIV times down. Returns the X_DIV x Y_DIV control points, or null
// without CTRL; the cells in `cells`, null when memory is short.
_paxNNCTRL *_createCtrlNN(const _paxPriGT4 *quad, int X_DIV, int Y_DIV, _paxPriGT4 **cells, uint32_t FLG,
                          int CTRL);
void _calcNN(_paxNNCTRL *ctrl, int columns, int rows, _paxPriGT4 *cells); // counted in cells
_paxNNDIV *_createDivNN(_paxPriGT4 *cells, int columns, int rows);
