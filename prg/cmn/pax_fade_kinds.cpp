// The fades that redraw a window's picture in another shape: shrink, shatter, swirl, page turn and raster.
// Each makes its packets in the first frame that has a picture, and again when the caller changes their
// number.
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr float kPi = 3.14159274f;
constexpr uint32_t kSolid = kPriDrawn | kPriUnsorted | kPriBothFaces | kPri3D;
constexpr uint32_t kBlended = kSolid | kPriBlend;

float wrap(float angle) {
    return std::remainder(angle, 2 * kPi);
}

void draw(void *packets, int num) {
    paxWinEffectReadyToDraw(nullptr);
    paxWinEffectDraw(packets, num, nullptr);
}

void set_alpha(_paxPriGT4 &q, int a) {
    q.c0.a = q.c1.a = q.c2.a = q.c3.a = uint8_t(a);
}

// Release packets and whatever belongs to them.
template <class T> void drop(_paxPriGT4 *&packets, T *&rest) {
    paxPriRelease(packets);
    if (rest)
        _pxFree(rest);
    packets = nullptr;
    rest = nullptr;
}

// a * (1 - k) + b * k
void mix(VECTOR &to, const VECTOR &a, const VECTOR &b, float k) {
    to.x = a.x * (1 - k) + b.x * k;
    to.y = a.y * (1 - k) + b.y * k;
    to.z = a.z * (1 - k) + b.z * k;
}

// Draws the quad pulled towards its centre by k. With flag 0x2 it is drawn nPrim times, each copy
// `step` further in, which makes a trail. Up to e 0.5 the first copy stays put while the trail
// grows out of it; after that it follows, and at rate 1 all copies meet in the centre.
void shrink(_paxFadeSMALL *f, const _paxPriGT4 &quad) {
    f->nPrim = std::max(f->nPrim, 1);
    if (f->nPrim != f->nOldPrim) {
        drop(f->pPrimTop, f->pCrdTop);
        f->nOldPrim = 0;
        f->pPrimTop = _paxPriCreateGT4(f->nPrim, quad.flg | kSolid);
        f->pCrdTop = static_cast<_paxFadeSMALLCRD *>(_pxMalloc(f->nPrim * sizeof(_paxFadeSMALLCRD)));
        if (!f->pPrimTop || !f->pCrdTop) {
            f->ctrl.error = 1;
            return;
        }
        for (int i = 0; i < f->nPrim; i++) {
            paxCrdParamInit(&f->pCrdTop[i].param);
            paxCrdInit(nullptr, &f->pCrdTop[i].crd, &f->pCrdTop[i].param);
        }
        f->nOldPrim = f->nPrim;
    }

    const float e = f->ctrl.rate * f->ctrl.rate;
    int n = 1;
    float k = e, step = 0;
    // With 16 copies, rate 0.5 gives e 0.25 and k from 0 in steps of 0.031; rate 0.9 gives e 0.81
    // and k from 0.62 in steps of 0.024. At e 0.5 both formulas give k 0 and step 1 / n, so the
    // motion doesn't jump.
    if (f->flg & 0x2) {
        n = f->nPrim;
        k = e < 0.5f ? 0 : 2 * e - 1;
        step = e < 0.5f ? 2 * e / n : (1 - k) / n;
    }
    // Taken before the loop moves k, so all copies share one turn about y, while the turn about z
    // follows each copy's own k and twists the trail.
    const float turn_y = wrap(k * f->rot_y_spd);
    VECTOR centre;
    sceVu0AddVector(centre, quad.v0, quad.v1);
    sceVu0AddVector(centre, centre, quad.v2);
    sceVu0AddVector(centre, centre, quad.v3);
    sceVu0ScaleVector(centre, centre, 0.25f);
    const float s = (quad.s0 + quad.s1 + quad.s2 + quad.s3) / 4,
                t = (quad.t0 + quad.t1 + quad.t2 + quad.t3) / 4;

    paxWinEffectReadyToDraw(nullptr);
    for (int i = 0; i < n; i++, k += step) {
        _paxPriGT4 &q = f->pPrimTop[i];
        paxPriCopy(&q, &quad, 1);
        // With flag 0x1 the texture coordinates close in as fast as the corners. At k 0.5 the
        // half-size quad shows the middle half of the picture, so it is cropped and not scaled
        // down.
        const float zoom = f->flg & 0x1 ? k : 0;
        q.s0 = quad.s0 * (1 - zoom) + s * zoom, q.t0 = quad.t0 * (1 - zoom) + t * zoom;
        q.s1 = quad.s1 * (1 - zoom) + s * zoom, q.t1 = quad.t1 * (1 - zoom) + t * zoom;
        q.s2 = quad.s2 * (1 - zoom) + s * zoom, q.t2 = quad.t2 * (1 - zoom) + t * zoom;
        q.s3 = quad.s3 * (1 - zoom) + s * zoom, q.t3 = quad.t3 * (1 - zoom) + t * zoom;
        // The first two copies have full strength, and the rest fall off: with 16 copies the last
        // gets 128 - 14 * 112 / 16 = 30.
        set_alpha(q, i ? 0x80 - (i - 1) * 112 / n : 0x80);
        q.tex = quad.tex | uint64_t{i > 0} << 34; // the trail shows only what isn't black
        q.flg = quad.flg | kBlended;
        mix(q.v0, quad.v0, centre, k);
        mix(q.v1, quad.v1, centre, k);
        mix(q.v2, quad.v2, centre, k);
        mix(q.v3, quad.v3, centre, k);
        _paxFadeSMALLCRD &crd = f->pCrdTop[i];
        if (f->flg & 0x4) {
            crd.param.rotate.y = turn_y;
            crd.param.rotate.z = wrap(k * f->rot_z_spd);
        }
        paxWinEffectDraw(&q, 1, &crd.crd);
    }
}

// Makes pieces fly outwards, grow, tumble and fade. Each frame is worked out from the resting
// state in pPrimOfs and not from the frame before, so no error builds up.
void shatter(_paxFadeBOMB *f, const _paxPriGT4 &quad) {
    f->nPrim = f->divX * f->divY;
    if (f->nPrim != f->nOldPrim) {
        drop(f->pPrimTop, f->pPrimOfs);
        f->nOldPrim = 0;
        // The counts are of the points between cells: 34 by 34 for 35 by 35 pieces. The result
        // isn't kept, as loose pieces share no points that could be moved.
        _createCtrlNN(&quad, f->divX - 1, f->divY - 1, &f->pPrimTop,
                      quad.flg | kBlended | kPriOffset | kPriRotate, 0);
        if (f->pPrimTop)
            f->pPrimOfs = _createDivNN(f->pPrimTop, f->divX, f->divY);
        if (!f->pPrimOfs) {
            f->ctrl.error = 1;
            return;
        }
        f->nOldPrim = f->nPrim;
    }

    const float left = 1 - f->ctrl.rate, e = 1 - left * left;
    static MATRIX turns[5];
    // Five slightly different turns serve all the pieces. At e 1 the fifth is 2 pi / 5 further
    // about x and pi / 5 further about z than the first. Flag 0x2 leaves unit matrices, so nothing
    // tumbles.
    for (int m = 0; m < 5; m++) {
        const float a = m * (kPi / 20) * e;
        sceVu0UnitMatrix(turns[m]);
        if (!(f->flg & 0x2))
            sceVu0RotMatrix(turns[m], turns[m],
                            {wrap(2 * kPi * e * e + 2 * a), 0, wrap(-3 * kPi * e * e + a), 0});
    }
    _paxPriIROT irot;
    _paxPriInitIROT(&irot, 1, 0);
    irot.num = 5;
    irot.pMat = turns;
    draw(&irot, 1);

    // At rate 0.5, e is 0.75: the centres are 2.69 times as far out, the pieces 2.5 times as
    // large, and an alpha of 128 drops to 74. Flag 0x1 leaves alpha alone.
    const float out = 1 + 3 * e * e, size = 1 + 2 * e, alpha = f->flg & 0x1 ? 1 : 1 - e * e * e;
    for (int i = 0; i < f->nPrim; i++) {
        _paxPriGT4 &q = f->pPrimTop[i];
        const _paxNNDIV &piece = f->pPrimOfs[i];
        q.tex = quad.tex;
        q.pos = {piece.cen.x * out, piece.cen.y * out, piece.cen.z - f->zrate * e * e * piece.dist, 0};
        sceVu0ScaleVector(q.v0, piece.v0, size);
        sceVu0ScaleVector(q.v1, piece.v1, size);
        sceVu0ScaleVector(q.v2, piece.v2, size);
        sceVu0ScaleVector(q.v3, piece.v3, size);
        q.c0.a = uint8_t(piece.c0.a * alpha);
        q.c1.a = uint8_t(piece.c1.a * alpha);
        q.c2.a = uint8_t(piece.c2.a * alpha);
        q.c3.a = uint8_t(piece.c3.a * alpha);
    }
    paxWinEffectDraw(f->pPrimTop, f->nPrim, nullptr);
}

constexpr int kSwirl = 20, kRaster = 30; // cells across and down

// Makes the grid if it doesn't exist yet. Returns false when that fails.
template <class T> bool grid(T *f, const _paxPriGT4 &quad, int cells) {
    // The cell count is fixed, so the grid is never rebuilt once `init` is set. After a failure
    // `init` stays clear and another call tries again.
    if (f->init)
        return true;
    f->pCtrlTop = _createCtrlNN(&quad, cells - 1, cells - 1, &f->pPrimTop, quad.flg | kBlended, 1);
    f->init = f->pCtrlTop != nullptr;
    f->ctrl.error = !f->init;
    return f->init;
}

void swirl(_paxFadeKURU *f, const _paxPriGT4 &quad, bool tint) {
    // Has to be read before grid sets `init`.
    const bool first = !f->init;
    if (!grid(f, quad, kSwirl))
        return;
    constexpr int points = (kSwirl - 1) * (kSwirl - 1);
    // This changes the grid itself, so it may run only once. A distance of 0.5 becomes 0.875,
    // which leaves that point an eighth of the full pull and turn.
    if (first)
        for (int i = 0; i < points; i++) {
            float &d = f->pCtrlTop[i].avgDist;
            d = 1 - (1 - d) * (1 - d) * (1 - d);
        }

    const float e = f->ctrl.rate * f->ctrl.rate;
    const _paxCVECTOR c = quad.c0;
    const _paxCVECTOR color = {uint8_t(f->r * e + c.r * (1 - e)), uint8_t(f->g * e + c.g * (1 - e)),
                               uint8_t(f->b * e + c.b * (1 - e)), uint8_t(128 * (1 - e))};
    for (int i = 0; i < kSwirl * kSwirl; i++) {
        _paxPriGT4 &q = f->pPrimTop[i];
        q.tex = quad.tex;
        if (tint)
            q.c0 = q.c1 = q.c2 = q.c3 = color;
    }
    const float cx = (quad.v0.x + quad.v3.x) / 2, cy = (quad.v0.y + quad.v3.y) / 2;
    for (int i = 0; i < points; i++) {
        _paxNNCTRL &p = f->pCtrlTop[i];
        // Points with a small avgDist move the most. At k 1 and pow 1 the turn is 20 pi / 7, about
        // 1.43 rounds; the tinted kind's 0.45 makes it about 0.64.
        const float k = e * (1 - p.avgDist), angle = -k * (20 * kPi / 7) * f->pow;
        const float x = p.vec.x * (1 - k) + cx * k, y = p.vec.y * (1 - k) + cy * k;
        p.ofsVec.x = x * std::cos(angle) - y * std::sin(angle) - p.vec.x;
        p.ofsVec.y = x * std::sin(angle) + y * std::cos(angle) - p.vec.y;
    }
    _calcNN(f->pCtrlTop, kSwirl, kSwirl, f->pPrimTop);
    draw(f->pPrimTop, kSwirl * kSwirl);
    if (tint)
        return;
    // Without `tint` a quad of the fade's colour covers the swirl, its alpha rising to 128 at rate
    // 1. It must come after the cells.
    f->g4.v0 = quad.v0;
    f->g4.v1 = quad.v1;
    f->g4.v2 = quad.v2;
    f->g4.v3 = quad.v3;
    f->g4.c0 = f->g4.c1 = f->g4.c2 =
        f->g4.c3 = {uint8_t(f->r), uint8_t(f->g), uint8_t(f->b), uint8_t(128 * e)};
    paxWinEffectDraw(&f->g4, 1, nullptr);
}

// The two ends of a line across the quad, parallel to the diagonal from its bottom left to its top right. `k`
// runs from 0, the top left corner, over 1, the diagonal, to 2, the bottom right corner.
struct Edge {
    float x0, y0, x1, y1;
};
// Expects two opposite corners of an upright rectangle. From 0, 0 to 100, 100, k 0.5 gives the
// line from 0, 50 to 50, 0, and k 1.5 the one from 50, 100 to 100, 50.
Edge cut(float left, float top, float right, float bottom, float k) {
    if (k <= 1)
        return {left, top * (1 - k) + bottom * k, left * (1 - k) + right * k, top};
    k -= 1;
    return {left * (1 - k) + right * k, bottom, right, top * (1 - k) + bottom * k};
}

// The page's profile from its top left corner to its bottom right one is a curve of four control points,
// which move along curves of their own while the page turns.
constexpr float kPage[4][4][2] = {{{0, 0}, {1 / 3.f, 0}, {2 / 3.f, 0}, {1, 0}},
                                  {{0, 0}, {1 / 3.f, 0}, {2 / 3.f, 0}, {-1 / 6.f, 0}},
                                  {{0, 0}, {1 / 3.f, 0}, {5 / 12.f, 1 / 6.f}, {-1, 1 / 3.f}},
                                  {{0, 0}, {-1 / 3.f, 1 / 6.f}, {-2 / 3.f, 1 / 3.f}, {-4 / 3.f, 1 / 2.f}}};

float curve(float p0, float p1, float p2, float p3, float t) {
    const float r = 1 - t;
    return p0 * r * r * r + p1 * 3 * t * r * r + p2 * 3 * t * t * r + p3 * t * t * t;
}

// Cuts the quad into n diagonal strips and bends them along the page's profile. The block holds
// the drawn strips and behind them n flat ones, to which each frame's shifts are added.
void turn_page(_paxFadePAGE *f, const _paxPriGT4 &quad) {
    // With an odd count such as 3, the middle strip would run from k 0.67 to 1.33 and cut off the
    // two corners on the diagonal.
    f->nPrim &= ~1; // half of the strips on each side of the diagonal
    const int n = f->nPrim;
    if (n != f->nOldPrim) {
        paxPriRelease(f->pPrimTop);
        f->nOldPrim = 0;
        f->pPrimTop = _paxPriCreateGT4(2 * n, quad.flg | kSolid);
        if (!f->pPrimTop) {
            f->ctrl.error = 1;
            return;
        }
        f->pPrimForm = f->pPrimTop + n;
        for (int m = 0; m < n; m++) {
            const float k0 = 2.0f * m / n, k1 = 2.0f * (m + 1) / n;
            const Edge a = cut(quad.v0.x, quad.v0.y, quad.v3.x, quad.v3.y, k0);
            const Edge b = cut(quad.v0.x, quad.v0.y, quad.v3.x, quad.v3.y, k1);
            _paxPriGT4 &form = f->pPrimForm[m], &q = f->pPrimTop[m];
            q.v0 = form.v0 = {a.x0, a.y0, 0, 0};
            q.v1 = form.v1 = {a.x1, a.y1, 0, 0};
            q.v2 = form.v2 = {b.x0, b.y0, 0, 0};
            q.v3 = form.v3 = {b.x1, b.y1, 0, 0};
            const Edge sa = cut(quad.s0, quad.t0, quad.s3, quad.t3, k0),
                       sb = cut(quad.s0, quad.t0, quad.s3, quad.t3, k1);
            q.s0 = sa.x0, q.t0 = sa.y0, q.s1 = sa.x1, q.t1 = sa.y1;
            q.s2 = sb.x0, q.t2 = sb.y0, q.s3 = sb.x1, q.t3 = sb.y1;
            q.clamp = quad.clamp;
        }
        f->nOldPrim = n;
    }

    // KEPT: the page never quite turns over.
    const float rate = f->ctrl.rate, t = 0.77f * rate * rate * rate * rate;
    // Each control point travels on its own curve by t. At rate 1, t is 0.77 and the last point's
    // x has gone from 1 to about -1.03, so the bottom right corner ends just over a diagonal
    // beyond the top left one.
    float p[4][2];
    for (int j = 0; j < 4; j++)
        for (int c = 0; c < 2; c++)
            p[j][c] = curve(kPage[0][j][c], kPage[1][j][c], kPage[2][j][c], kPage[3][j][c], t);
    const float w = quad.v3.x - quad.v0.x, h = quad.v3.y - quad.v0.y;
    for (int m = 0; m < n; m++)
        f->pPrimTop[m].tex = quad.tex;
    for (int m = 1; m <= n; m++) {
        // At rate 0 the control points are evenly spaced, so the curve returns u, the shift is
        // zero and the page lies flat.
        const float u = float(m) / n;
        const float along = curve(p[0][0], p[1][0], p[2][0], p[3][0], u) - u;
        const float up = curve(p[0][1], p[1][1], p[2][1], p[3][1], u);
        const VECTOR shift = {along * w, along * h, -up * w, 0};
        const _paxPriGT4 &form = f->pPrimForm[m - 1];
        _paxPriGT4 &q = f->pPrimTop[m - 1];
        sceVu0AddVector(q.v2, form.v2, shift);
        sceVu0AddVector(q.v3, form.v3, shift);
        // The next strip begins where this one ends, so no gap opens. The first edge never moves,
        // because the first control point is 0, 0 in each row of kPage.
        if (m < n) {
            f->pPrimTop[m].v0 = q.v2;
            f->pPrimTop[m].v1 = q.v3;
        }
    }
    draw(f->pPrimTop, n);
}

void raster(_paxFadeRASTER *f, const _paxPriGT4 &quad) {
    if (!grid(f, quad, kRaster))
        return;
    const float rate = f->ctrl.rate, e = rate * rate;
    for (int i = 0; i < kRaster * kRaster; i++) {
        f->pPrimTop[i].tex = quad.tex;
        set_alpha(f->pPrimTop[i], int(128 * (1 - e)));
    }
    // Each row and column is a little further along the wave.
    const float phase = 2 * kPi * rate * f->cycle, step = 20 / 3.0f * 0.1f * e;
    float wave[kRaster - 1];
    for (int i = 0; i < kRaster - 1; i++)
        wave[i] = std::sin(phase + (i + 1) * step);
    // A point that left the picture would fold its cells over one another.
    const auto sway = [](float from, float by, float least, float most) {
        // std::clamp requires least <= most, so v0 must have the smaller coordinates and v3 the
        // larger.
        return std::clamp(from + by, least, most) - from;
    };
    _paxNNCTRL *p = f->pCtrlTop;
    for (const float row : wave)
        for (const float column : wave) {
            p->ofsVec.x = f->flg & 0x1 ? sway(p->vec.x, 100 * f->pow[0] * row, quad.v0.x, quad.v3.x) : 0;
            p->ofsVec.y = f->flg & 0x2 ? sway(p->vec.y, 75 * f->pow[1] * column, quad.v0.y, quad.v3.y) : 0;
            p->ofsVec.z = f->flg & 0x4 ? 100 * f->pow[2] * (row - column) : 0;
            p++;
        }
    _calcNN(f->pCtrlTop, kRaster, kRaster, f->pPrimTop);
    draw(f->pPrimTop, kRaster * kRaster);
}

// The init step doesn't set the packet pointers or the `init` flag, so the work has to arrive
// zeroed. Any step but init and frame ends the fade.
void _paxFade_kuru(_paxPriGT4 *quad, _paxFadeKURU *f, int step, bool tint) {
    if (step == kEffInit) {
        _paxFadeInit(&f->ctrl);
        _paxPriInitG4(&f->g4, 1, kBlended);
        f->pow = tint ? 0.45f : 1.0f;
    } else if (step == kEffFrame) {
        if (_paxFadeStep(&f->ctrl, quad))
            swirl(f, *quad, tint);
    } else {
        _paxFadeEnd(&f->ctrl);
        drop(f->pPrimTop, f->pCtrlTop);
    }
}

} // namespace

void _paxFade_small(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxFadeSMALL *>(work);
    if (step == kEffInit) {
        _paxFadeInit(&f->ctrl);
        // A trail with turning, without the crop of 0x1. The two speeds are the angles in radians
        // reached at k 1.
        f->flg = 0x6;
        f->nPrim = 16;
        f->rot_z_spd = 0.8f;
        f->rot_y_spd = -0.6f;
    } else if (step == kEffFrame) {
        if (_paxFadeStep(&f->ctrl, quad))
            shrink(f, *quad);
    } else {
        _paxFadeEnd(&f->ctrl);
        drop(f->pPrimTop, f->pCrdTop);
    }
}

void _paxFade_bomb(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxFadeBOMB *>(work);
    if (step == kEffInit) {
        _paxFadeInit(&f->ctrl);
        f->divX = f->divY = 35;
        f->zrate = 1;
    } else if (step == kEffFrame) {
        if (_paxFadeStep(&f->ctrl, quad))
            shatter(f, *quad);
    } else {
        _paxFadeEnd(&f->ctrl);
        drop(f->pPrimTop, f->pPrimOfs);
    }
}

void _paxFade_kuru1(_paxPriGT4 *quad, void *work, int step, void *) {
    _paxFade_kuru(quad, static_cast<_paxFadeKURU *>(work), step, false);
}

void _paxFade_kuru2(_paxPriGT4 *quad, void *work, int step, void *) {
    _paxFade_kuru(quad, static_cast<_paxFadeKURU *>(work), step, true);
}

void _paxFade_page(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxFadePAGE *>(work);
    if (step == kEffInit) {
        _paxFadeInit(&f->ctrl);
        f->nPrim = 64;
    } else if (step == kEffFrame) {
        if (_paxFadeStep(&f->ctrl, quad))
            turn_page(f, *quad);
    } else {
        _paxFadeEnd(&f->ctrl);
        // One release is enough, as pPrimForm points into the same block.
        paxPriRelease(f->pPrimTop);
    }
}

void _paxFade_raster(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxFadeRASTER *>(work);
    if (step == kEffInit) {
        _paxFadeInit(&f->ctrl);
        // All three strengths are set, but 0x1 lets only the sideways sway through until the
        // caller adds 0x2 or 0x4.
        f->pow[0] = f->pow[1] = f->pow[2] = 1;
        f->flg = 0x1;
        f->cycle = 1;
    } else if (step == kEffFrame) {
        if (_paxFadeStep(&f->ctrl, quad))
            raster(f, *quad);
    } else {
        _paxFadeEnd(&f->ctrl);
        drop(f->pPrimTop, f->pCtrlTop);
    }
}
