// Lights of models' own, and what each object gets of them and of its window's.
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_px3.h"
#include "prg/cmn/pax_px3_vu1.h"
#include <algorithm>
#include <bit>
#include <cstring>

// Keeps a table of the lights made for models, works them out anew for a window, and then picks
// what an object gets. Creating a light enters it in info.pUserLgtBase. _paxPx3WindowLights()
// stores the window's lights in info and then fills the ref fields of the lights in the table,
// from the window's values or from their own. _paxPx3ObjectLights() reads those results for
// directional and point lights, so it has to run after the refresh for the same window.
static _paxPx3INFO &info = paxPx3Info;

namespace {

// Light i has its bit shifted left by i, so times 7 sets the bits of lights 0, 1 and 2 together.
constexpr uint32_t kAllBlack = kPx3LightBlack * 7, kAllHidden = kPx3LightHidden * 7;

// Records start with their kind. Null gives 0, which matches no kind, so callers need no null
// check of their own.
uint32_t kind(const void *record) {
    return record ? *static_cast<const uint32_t *>(record) : 0;
}

VECTOR rgb(float r, float g, float b) {
    return {r, g, b, 0};
}
// w is left out, since in a point light's colour it holds an exponent count.
bool black(const VECTOR &c) {
    return c.x + c.y + c.z == 0;
}
float distance2(const VECTOR &a, const VECTOR &b) {
    VECTOR d;
    sceVu0SubVector(d, a, b);
    return sceVu0Dot(d, d);
}
// Light reaches eight times as far as its range.
float reach2(float range) {
    // 64 is 8 squared: a range of 10 gives 6400, the square of 80.
    return 64 * range * range;
}

// An array takes a single table entry, that of its first element, so whoever walks the table must
// find the others through multiNum.
template <class T> T *create(uint32_t id, uint32_t flg, int num) {
    auto *light = static_cast<T *>(_pxMalloc(uint32_t(num * sizeof(T))));
    if (!light)
        return nullptr;
    for (int i = 0; i < num; i++) {
        light[i] = {};
        light[i].id = id;
        light[i].flg = flg;
    }
    // KEPT: with all entries taken the light exists, but gives what it gave when it was made.
    for (int i = 0; i < kPx3UserLights; i++) {
        // The first gap is filled, so entries that _paxPx3ForgetLight() emptied are used again.
        if (info.pUserLgtBase[i])
            continue;
        info.pUserLgtBase[i] = light;
        // This is the highest index in use, not a count: filling gap 2 while 5 is in use leaves it
        // at 5.
        info.userLgtLast = std::max(info.userLgtLast, i);
        break;
    }
    return light;
}

} // namespace

_paxPx3DLGT *paxPx3CreateDLgt(uint32_t flg) {
    auto *light = create<_paxPx3DLGT>(kPx3DLgt, flg, 1);
    // This gives the three directions a unit z axis instead of zeros. If the allocation failed, it
    // does nothing.
    paxPx3ClearLight(light);
    return light;
}

_paxPx3PLGT *paxPx3CreatePLgt(uint32_t flg) {
    return create<_paxPx3PLGT>(kPx3PLgt, flg, 1);
}

_paxPx3PLGT *paxPx3CreateMultiPLgt(int num) {
    auto *group = create<_paxPx3PLGT>(kPx3PLgt, kPx3LightOwn, num);
    // Each element counts itself and those after it: four lights get 4, 3, 2 and 1. The test of
    // group covers a failed allocation.
    for (int i = 0; group && i < num; i++)
        group[i].multiNum = num - i;
    return group;
}

// This only takes the light out of the table; its memory stays allocated. For a group, pass the
// first element, as no other is entered.
void _paxPx3ForgetLight(const void *light) {
    void **const end = info.pUserLgtBase + kPx3UserLights;
    void **const at = std::find(info.pUserLgtBase, end, light);
    if (at != end)
        *at = nullptr;
    // Gaps at the end are trimmed so that the refresh loop stays short. It stops at 0 even if
    // entry 0 is empty, which that loop tolerates.
    while (info.userLgtLast > 0 && !info.pUserLgtBase[info.userLgtLast])
        info.userLgtLast--;
}

// Flags stay as they are, so a hidden light remains hidden. Of a group, only the element passed is
// cleared.
void paxPx3ClearLight(void *light) {
    if (kind(light) == kPx3DLgt) {
        auto *l = static_cast<_paxPx3DLGT *>(light);
        for (int i = 0; i < 3; i++) {
            paxPx3LightDir(l, i, 0, 0);
            l->col[i] = {};
        }
    } else if (kind(light) == kPx3PLgt) {
        auto *l = static_cast<_paxPx3PLGT *>(light);
        l->pMultiLgt = nullptr;
        std::fill_n(l->pos, 3, VECTOR{});
        std::fill_n(l->col, 3, VECTOR{});
    } else if (kind(light) == kPx3Ambi) {
        static_cast<_paxPx3AMBI *>(light)->col = {};
    }
}

void paxPx3LightDir(_paxPx3DLGT *light, int idx, float rot_x, float rot_y) {
    MATRIX m;
    sceVu0UnitMatrix(m);
    sceVu0RotMatrixX(m, m, rot_x);
    sceVu0RotMatrixY(m, m, rot_y);
    light->rot[idx] = {rot_x, rot_y, 0, 0};
    // Row 2 is where the rotations take the z axis; angles of 0 give (0, 0, 1).
    light->vec[idx] = m[2];
}

void paxPx3LightPos(_paxPx3PLGT *light, int idx, float x, float y, float z, float dist, int ns) {
    light->pos[idx] = {x, y, z, dist};
    // The integer's bits travel unconverted in w, and the vector unit's program casts them back.
    // It squares the light's term ns times, so 2 gives the fourth power.
    light->col[idx].w = std::bit_cast<float>(ns);
}

void paxPx3LightCol(void *light, int idx, float r, float g, float b) {
    if (kind(light) == kPx3DLgt)
        static_cast<_paxPx3DLGT *>(light)->col[idx] = rgb(r, g, b);
    else if (kind(light) == kPx3PLgt)
        sceVu0CopyVectorXYZ(static_cast<_paxPx3PLGT *>(light)->col[idx], rgb(r, g, b));
    else if (kind(light) == kPx3Ambi)
        static_cast<_paxPx3AMBI *>(light)->col = rgb(r, g, b);
}

void paxPx3LightDisp(void *light, int idx, int disp) {
    if (kind(light) != kPx3DLgt && kind(light) != kPx3PLgt)
        return;
    // In both kinds the flags are the second word, right after the kind.
    uint32_t &flg = static_cast<uint32_t *>(light)[1];
    // A negative idx means all three lights. Hiding leaves the own and window bits alone, so
    // showing a light again brings back its former source.
    const uint32_t hidden = idx < 0 ? kAllHidden : kPx3LightHidden << idx;
    flg = disp ? flg & ~hidden : flg | hidden;
}

void paxPx3AsignLight(void *instance, void *light) {
    const auto assign = [=](auto *to) {
        switch (kind(light)) {
        // A null light takes away all three kinds at once, while a real one replaces only its own
        // kind.
        case 0:
            to->pDlgt = nullptr;
            to->pPlgt = nullptr;
            to->pAmbi = nullptr;
            break;
        case kPx3DLgt:
            to->pDlgt = static_cast<_paxPx3DLGT *>(light);
            break;
        case kPx3PLgt:
            to->pPlgt = static_cast<_paxPx3PLGT *>(light);
            break;
        case kPx3Ambi:
            to->pAmbi = static_cast<_paxPx3AMBI *>(light);
            break;
        }
    };
    if (kind(instance) == kPx3Mdl)
        assign(static_cast<_paxPx3MDL *>(instance));
    else if (kind(instance) == kPx3Obj)
        assign(static_cast<_paxPx3OBJ *>(instance));
}

void paxPx3PlgtUse(int on) {
    info.plgtOn = on;
}

// Every window sees the lights in its own way.

namespace {

enum Source { kHidden, kOwn, kWindow };
// Hidden beats own, and own beats window; a light with none of these bits counts as hidden.
Source source(uint32_t flg, int i) {
    return flg & kPx3LightHidden << i   ? kHidden
           : flg & kPx3LightOwn << i    ? kOwn
           : flg & kPx3LightWindow << i ? kWindow
                                        : kHidden;
}

void refresh_directional(_paxPx3DLGT &l) {
    VECTOR way[3];
    for (int i = 0; i < 3; i++) {
        way[i] = l.refCol[i] = {0, 0, 0, 1};
        const Source from = source(l.flg, i);
        if (from == kWindow) {
            way[i] = info.winDlgtVec[i];
            l.refCol[i] = info.winDlgtCol[i];
        } else if (from == kOwn) {
            // With w at 0 the matrix turns the direction but does not move it.
            way[i] = {l.vec[i].x, l.vec[i].y, l.vec[i].z, 0};
            if (l.pSuper[i]) {
                MATRIX lw;
                paxCrdGetLw(l.pSuper[i], &lw);
                sceVu0ApplyMatrix(way[i], lw, way[i]);
            }
            l.refCol[i] = l.col[i];
        }
    }
    l.refLLM = {{way[0], way[1], way[2], {0, 0, 0, 1}}};
    // Transposed, row 0 holds the x of all three directions. Summing rows times a normal's x, y
    // and z then gives one dot product per light.
    sceVu0TransposeMatrix(l.refLLM, l.refLLM);
}

// This works out light i of the record, and returns its range, or 0 when it gives no light.
float refresh_point(_paxPx3PLGT &l, int i) {
    const Source from = source(l.flg, i);
    // A hidden light stays black and keeps an old refPos, so test the colour before using the
    // position.
    l.refCol[i] = {};
    if (from == kWindow) {
        l.refPos[i] = info.winPlgtPos[i];
        l.refCol[i] = info.winPlgtCol[i];
    } else if (from == kOwn) {
        l.refPos[i] = l.pos[i];
        if (l.pSuper[i]) {
            MATRIX lw;
            paxCrdGetLw(l.pSuper[i], &lw);
            sceVu0ApplyMatrix(l.refPos[i], lw, {l.pos[i].x, l.pos[i].y, l.pos[i].z, 1});
            // The transform has overwritten w, where the range belongs.
            l.refPos[i].w = l.pos[i].w;
        }
        l.refCol[i] = l.col[i];
    }
    return black(l.refCol[i]) ? 0 : l.refPos[i].w;
}

void refresh_points(_paxPx3PLGT &l) {
    float range = 0;
    l.flg &= ~kAllBlack;
    for (int i = 0; i < 3; i++) {
        range = std::max(range, refresh_point(l, i));
        if (black(l.refCol[i]))
            l.flg |= kPx3LightBlack << i;
    }
    // The three lights share one reach, that of the longest range: ranges 10 and 20 give 25600 for
    // both. Black ones count as 0.
    l.mdist2 = reach2(range);
}

void refresh_group(_paxPx3PLGT *group) {
    float range = 0;
    for (int i = 0; i < group->multiNum; i++) {
        range = std::max(range, refresh_point(group[i], 0));
        group[i].flg = black(group[i].refCol[0]) ? group[i].flg | kAllBlack : group[i].flg & ~kAllBlack;
    }
    // Elements use only their light 0, and the reach of the whole group is kept in its first
    // element.
    group->mdist2 = reach2(range);
}

} // namespace

void _paxPx3WindowLights(const _paxCrtWIN *win) {
    const MATRIX &nlm = *paxWinGetDLightNLM(win), &lcm = *paxWinGetDLightLCM(win);
    info.nWinDlgt = std::min(paxWinGetDLightNum(win), 3);
    info.nWinPlgt = 3;
    info.fPlgtOff = 0;
    for (int i = 0; i < 3; i++) {
        info.winDlgtVec[i] = info.winDlgtCol[i] = {0, 0, 0, 1};
        if (i < info.nWinDlgt) {
            // The directions stand in the matrix's columns, so light i is gathered across the
            // rows.
            info.winDlgtVec[i] = {nlm[0][i], nlm[1][i], nlm[2][i], 0};
            info.winDlgtCol[i] = lcm[i];
        }
        info.winPlgtPos[i] = paxWinGetCalcedPlgtPos(win)[i];
        info.winPlgtCol[i] = paxWinGetCalcedPlgtCol(win)[i];
        info.winPlgtDist2[i] = reach2(info.winPlgtPos[i].w);
        if (black(info.winPlgtCol[i]))
            info.fPlgtOff |= 1u << i;
    }
    // The window's values above must be complete by now, since the refresh copies from them. The
    // bound is inclusive, and empty entries have kind 0 and are skipped.
    for (int i = 0; i <= info.userLgtLast; i++) {
        void *const light = info.pUserLgtBase[i];
        if (kind(light) == kPx3DLgt) {
            refresh_directional(*static_cast<_paxPx3DLGT *>(light));
        } else if (kind(light) == kPx3PLgt) {
            auto *points = static_cast<_paxPx3PLGT *>(light);
            if (points->multiNum)
                refresh_group(points);
            else
                refresh_points(*points);
        }
    }
}

// An object has three places for point lights. Bits of its flags say which are free.

static void take(_paxPx3OBJ &p, int place, const _paxPx3PLGT &from, int i, Px3ObjectMemory &memory) {
    memory.mPLGT_POS[place] = from.refPos[i];
    memory.mPLGT_COL[place] = from.refCol[i];
    // Clearing the bit marks the place as filled, which keeps take_nearest() off it.
    p.flg &= ~(kPx3NoPLight0 << place);
}

static void take_own(_paxPx3OBJ &p, const VECTOR &at, float rad2, Px3ObjectMemory &memory) {
    const _paxPx3PLGT &l = *p.pPlgt;
    for (int i = 0; i < 3; i++)
        if (!(l.flg & kPx3LightBlack << i) && distance2(at, l.refPos[i]) <= l.mdist2 + rad2)
            take(p, i, l, i, memory);
}

// Put the nearest of a group into the places left; of equals, the first is taken.
static void take_nearest(_paxPx3OBJ &p, const _paxPx3PLGT *group, const VECTOR &at, float rad2,
                         Px3ObjectMemory &memory) {
    // Squares are added, not lengths: 6400 and 3600 give 10000, a distance of 100.
    const float reach = group->mdist2 + rad2;
    const _paxPx3PLGT *taken[3];
    int count = 0;
    for (int place = 0; place < 3; place++) {
        // Places that take_own() has filled are kept.
        if (!(p.flg & kPx3NoPLight0 << place))
            continue;
        const _paxPx3PLGT *nearest = nullptr;
        float least = reach;
        for (const _paxPx3PLGT *l = group; l != group + group->multiNum; l++) {
            const float distance = distance2(at, l->refPos[0]);
            if (distance < least && !(l->flg & kPx3LightBlack) &&
                std::find(taken, taken + count, l) == taken + count) {
                nearest = l;
                least = distance;
            }
        }
        // If nothing is left for this place, nothing is left for later ones either.
        if (!nearest)
            return;
        take(p, place, *nearest, 0, memory);
        taken[count++] = nearest;
    }
}

bool _paxPx3ObjectLights(_paxPx3OBJ &p, const VECTOR &at, float rad2, Px3ObjectMemory &memory) {
    // These bits outlast a call, so they are cleared before being decided again.
    p.flg &= ~(kPx3OwnDLight | kPx3OwnPLight | kPx3OwnAmbient);
    if (p.pDlgt) {
        std::copy_n(p.pDlgt->refLLM.row, 3, memory.mLLM);
        std::copy_n(p.pDlgt->refCol, 3, memory.mLCM);
        p.flg |= kPx3OwnDLight;
    }
    p._pjIdx = 0;
    if (p.flg & kPx3PLight && info.plgtOn) {
        p.flg |= kPx3NoPLight0 * 7;
        if (!p.pPlgt) {
            // Only the bits are set here; the vector unit's program copies the window's lights
            // itself, under the same indices.
            for (int i = 0; i < info.nWinPlgt; i++)
                if (!(info.fPlgtOff & 1u << i) &&
                    distance2(at, info.winPlgtPos[i]) <= info.winPlgtDist2[i] + rad2)
                    p.flg &= ~(kPx3NoPLight0 << i);
        } else {
            // This is set even if no light is in reach, so an object with its own point lights
            // never gets the window's.
            p.flg |= kPx3OwnPLight;
            if (p.pPlgt->multiNum) {
                take_nearest(p, p.pPlgt, at, rad2, memory);
            } else {
                take_own(p, at, rad2, memory);
                if (p.pPlgt->pMultiLgt)
                    take_nearest(p, p.pPlgt->pMultiLgt, at, rad2, memory);
            }
        }
        // This turns free places into a mask of filled ones: if only place 1 is free, the bits are
        // 010 and the result is 101, or 5.
        p._pjIdx = ~(p.flg / kPx3NoPLight0) & 7;
    }
    if (p.pAmbi) {
        memory.mAMBI = p.pAmbi->col;
        p.flg |= kPx3OwnAmbient;
    }
    // False means that nothing was written to memory and the window's lights serve alone.
    return p.flg & (kPx3OwnDLight | kPx3OwnPLight | kPx3OwnAmbient);
}
