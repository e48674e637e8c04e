#include "prg/cmn/pax_nn.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

struct Corner {
    VECTOR v;
    float s, t;
};

// Neighbouring cells ask for the same (u, v) and so get the same corner to the last bit: no gaps.
Corner corner(const _paxPriGT4 &q, float u, float v) {
    const auto mix = [=](float a, float b, float c, float d) {
        return (a * (1 - u) + b * u) * (1 - v) + (c * (1 - u) + d * u) * v;
    };
    return {{mix(q.v0.x, q.v1.x, q.v2.x, q.v3.x), mix(q.v0.y, q.v1.y, q.v2.y, q.v3.y),
             mix(q.v0.z, q.v1.z, q.v2.z, q.v3.z), q.v0.w},
            mix(q.s0, q.s1, q.s2, q.s3),
            mix(q.t0, q.t1, q.t2, q.t3)};
}

} // namespace

_paxNNCTRL *_createCtrlNN(const _paxPriGT4 *quad, int X_DIV, int Y_DIV, _paxPriGT4 **cells, uint32_t FLG,
                          int CTRL) {
    const int columns = X_DIV + 1, rows = Y_DIV + 1;
    _paxPriGT4 *cell = *cells = _paxPriCreateGT4(columns * rows, FLG);
    if (!cell)
        return nullptr;
    _paxNNCTRL *ctrl = nullptr;
    if (CTRL && !(ctrl = static_cast<_paxNNCTRL *>(_pxMalloc(X_DIV * Y_DIV * sizeof(_paxNNCTRL))))) {
        paxPriRelease(cell);
        *cells = nullptr;
        return nullptr;
    }
    paxPriCopy1toN(cell, quad, columns * rows);

    const float cx = (quad->v0.x + quad->v3.x) / 2, cy = (quad->v0.y + quad->v3.y) / 2;
    const float du = 1.0f / columns, dv = 1.0f / rows;
    _paxNNCTRL *point = ctrl;
    float far = 0, v = 0;
    for (int j = 0; j < rows; j++, v += dv) {
        float u = 0;
        for (int i = 0; i < columns; i++, u += du, cell++) {
            const Corner c0 = corner(*quad, u, v), c1 = corner(*quad, u + du, v);
            const Corner c2 = corner(*quad, u, v + dv), c3 = corner(*quad, u + du, v + dv);
            cell->v0 = c0.v, cell->s0 = c0.s, cell->t0 = c0.t;
            cell->v1 = c1.v, cell->s1 = c1.s, cell->t1 = c1.t;
            cell->v2 = c2.v, cell->s2 = c2.s, cell->t2 = c2.t;
            cell->v3 = c3.v, cell->s3 = c3.s, cell->t3 = c3.t;
            cell->flg = FLG;
            if (!ctrl || i == X_DIV || j == Y_DIV)
                continue;
            const float dx = c3.v.x - cx, dy = c3.v.y - cy, dist = dx * dx + dy * dy;
            if (point == ctrl)
                far = 0.75f * dist;
            *point = {};
            point->st = {c3.s, c3.t, 0, 1};
            point->vec = c3.v;
            point->avgDist = std::min(vu0Div(dist, far), 1.0f);
            point++;
        }
    }
    return ctrl;
}

void _calcNN(_paxNNCTRL *ctrl, int columns, int rows, _paxPriGT4 *cells) {
    for (int j = 0; j < rows - 1; j++)
        for (int i = 0; i < columns - 1; i++, ctrl++) {
            sceVu0AddVector(ctrl->resVec, ctrl->vec, ctrl->ofsVec);
            sceVu0AddVector(ctrl->resSt, ctrl->st, ctrl->ofsSt);
            const VECTOR &p = ctrl->resVec;
            const float s = ctrl->resSt.x, t = ctrl->resSt.y;
            _paxPriGT4 *cell = cells + j * columns + i;
            sceVu0CopyVectorXYZ(cell->v3, p);
            cell->s3 = s, cell->t3 = t;
            sceVu0CopyVectorXYZ(cell[1].v2, p);
            cell[1].s2 = s, cell[1].t2 = t;
            sceVu0CopyVectorXYZ(cell[columns].v1, p);
            cell[columns].s1 = s, cell[columns].t1 = t;
            sceVu0CopyVectorXYZ(cell[columns + 1].v0, p);
            cell[columns + 1].s0 = s, cell[columns + 1].t0 = t;
        }
}

_paxNNDIV *_createDivNN(_paxPriGT4 *cells, int columns, int rows) {
    const int count = columns * rows;
    auto *pieces = static_cast<_paxNNDIV *>(_pxMalloc(count * sizeof(_paxNNDIV)));
    if (!pieces)
        return nullptr;
    for (int i = 0; i < count; i++) {
        _paxPriGT4 &cell = cells[i];
        _paxNNDIV &piece = pieces[i];
        VECTOR &cen = piece.cen;
        sceVu0AddVector(cen, cell.v0, cell.v1);
        sceVu0AddVector(cen, cen, cell.v2);
        sceVu0AddVector(cen, cen, cell.v3);
        sceVu0ScaleVector(cen, cen, 0.25f);
        sceVu0SubVector(piece.v0, cell.v0, cen);
        sceVu0SubVector(piece.v1, cell.v1, cen);
        sceVu0SubVector(piece.v2, cell.v2, cen);
        sceVu0SubVector(piece.v3, cell.v3, cen);
        cen.w = 0;
        piece.c0 = cell.c0;
        piece.c1 = cell.c1;
        piece.c2 = cell.c2;
        piece.c3 = cell.c3;
        piece.dist = paxCrtSys.w / 2.8f - std::sqrt(sceVu0Dot(cen, cen));
        cell.rmat_idx = std::rand() % 5;
    }
    return pieces;
}
