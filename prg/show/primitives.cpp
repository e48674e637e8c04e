// Every type of primitive packet that the game builds, and the counters.
#include "disc/files.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/ctk_prim.h"
#include "prg/cmn/pax_crt.h"
#include "prg/show/show.h"

namespace {

constexpr _paxCVECTOR kColours[4] = {
    {58, 71, 92, 128}, {159, 212, 242, 128}, {217, 152, 46, 128}, {165, 69, 44, 128}};
constexpr float kHalf = 28, kStep = 70, kLeft = -3 * kStep; // cells

void queue(void *packets, int num) {
    paxPriAdd(packets, num);
    paxPriRelease(packets);
}

// The first corners of a square around (x, y), each in a colour of its own.
template <class P> P *in_colours(P *p, float x, float y, uint8_t alpha, int corners) {
    VECTOR *v = &p->v0;
    _paxCVECTOR *c = &p->c0;
    for (int i = 0; i < corners; i++) {
        v[i] = {x + (i & 1 ? kHalf : -kHalf), y + (i & 2 ? kHalf : -kHalf), 0, 1};
        c[i] = kColours[i];
        c[i].a = alpha;
    }
    return p;
}

// The same with a picture on it: the left machine's head.
template <class P> P *with_picture(P *p, float x, float y, uint8_t alpha, int corners) {
    in_colours(p, x, y, alpha, corners);
    _paxCVECTOR *c = &p->c0;
    float *st = &p->s0;
    for (int i = 0; i < corners; i++) {
        c[i] = {128, 128, 128, alpha};
        st[2 * i] = i & 1 ? 0.33f : 0.11f;
        st[2 * i + 1] = i & 2 ? 0.8f : 0.36f;
    }
    p->tex = CmnGetXtsTex0("sa_title30", 1, 0);
    return p;
}

// Lines of two, three and four points, triangle and quad, textured triangle and quad.
void queue_types(uint32_t flg, float y, uint8_t alpha = 128) {
    flg |= kPriDrawn | kPriBothFaces;
    queue(in_colours(_paxPriCreateLINE_G2(1, flg), kLeft, y, alpha, 2), 1);
    queue(in_colours(_paxPriCreateLINE_G3(1, flg), kLeft + kStep, y, alpha, 3), 1);
    queue(in_colours(_paxPriCreateLINE_G4(1, flg), kLeft + 2 * kStep, y, alpha, 4), 1);
    queue(in_colours(_paxPriCreateG3(1, flg), kLeft + 3 * kStep, y, alpha, 3), 1);
    queue(in_colours(_paxPriCreateG4(1, flg), kLeft + 4 * kStep, y, alpha, 4), 1);
    queue(with_picture(_paxPriCreateGT3(1, flg), kLeft + 5 * kStep, y, alpha, 3), 1);
    queue(with_picture(_paxPriCreateGT4(1, flg), kLeft + 6 * kStep, y, alpha, 4), 1);
}

// Textured quads: nearest texel and filtered; repeated and held at the edge; added to the ground; half of it
// behind a mask; turned by a matrix.
void queue_ways(float y) {
    _paxPriGT4 *quad[7];
    for (int i = 0; i < 7; i++)
        quad[i] = with_picture(_paxPriCreateGT4(1, kPriDrawn | kPriBothFaces), kLeft + i * kStep, y, 128, 4);
    for (int i = 0; i < 2; i++) {
        quad[i]->s0 = quad[i]->s2 = 0.11f;
        quad[i]->s1 = quad[i]->s3 = 0.16f;
        quad[i]->t0 = quad[i]->t1 = 0.56f;
        quad[i]->t2 = quad[i]->t3 = 0.66f;
    }
    quad[0]->flg |= kPriNearest;
    quad[2]->s1 = quad[2]->s3 = 1.3f;
    quad[3]->s1 = quad[3]->s3 = 1.3f;
    quad[3]->flg |= kPriClamp;
    quad[3]->clamp = 5;
    quad[4]->flg |= kPriBlend;
    quad[4]->abr = 0x48;

    _paxPriG4 *mask =
        in_colours(_paxPriCreateG4(1, kPriDrawn | kPriDepthOnly), kLeft + 5 * kStep + kHalf, y, 128, 4);
    queue(mask, 1);
    quad[5]->v0.z = 100;

    static MATRIX turn;
    sceVu0UnitMatrix(turn);
    sceVu0RotMatrixZ(turn, turn, 0.4f);
    _paxPriIROT *irot = _paxPriCreateIROT(1, 0);
    irot->num = 1;
    irot->pMat = &turn;
    queue(irot, 1);
    quad[6]->flg |= kPri3D | kPriRotate | kPriOffset;
    quad[6]->rmat_idx = 0;
    quad[6]->pos = {50, 10, 0, 0}; // space is 640 x 480
    for (_paxPriGT4 *q : quad)
        queue(q, 1);
}

} // namespace

// From the top: on the screen; in space, turned to the side; the same in fog; half clear; ways to draw a
// quad.
void show_primitives(int frame) {
    static COORDPARAM param;
    static COORDINATE turned;
    if (frame == 0) {
        load_textures(FILE_SALOGO15_XTS);
        paxCrdParamInit(&param);
        param.rotate.y = 0.7f;
        paxCrdInit(nullptr, &turned, &param);
    }
    queue_types(0, -180);
    paxPriCoord(&turned);
    queue_types(kPri3D, -80);
    static _paxPriFOG fog;
    _paxPriInitFOG(&fog, 1, 0x80000000);
    fog.near = 350;
    fog.far = 700;
    paxPriAdd(&fog, 1);
    queue_types(kPri3D | kPriFog, 5);
    queue_types(kPriBlend, 90, 64);
    paxPriCoord(nullptr);
    queue_ways(170);
}

// Each font as large as on its screen, with leading zeros and without; and all its digits twice as large.
void show_counters(int frame) {
    static TK_G4 ground;
    static TK_COUNTER counter[4][3];
    constexpr uint32_t kHud = kPriDrawn | kPriBlend | kPriUnsorted | kPriNearest;
    constexpr float kCell[4][2] = {{8, 11}, {12, 13}, {14, 21}, {14, 21}};
    if (frame == 0) {
        load_textures(FILE_IND_ST_XTS);
        TkInitG4(&ground, kPriDrawn);
        TkSetPosSizeG4(&ground, -256, -224, 512, 448);
        TkSetColor1G4(&ground, 0x80401818);
        for (int font = 0; font < 4; font++) {
            const auto &[w, h] = kCell[font];
            const float y = -180 + 100.0f * font;
            for (int i = 0; i < 3; i++) {
                TK_COUNTER &c = counter[font][i];
                const int scale = i < 2 ? 1 : 2;
                TkInitCounter(&c, 0, i < 2 ? 999999 : 1234567890, font, kHud);
                TkSetColorCounter(&c, 0x80808080);
                TkSetPosSizeCounter(&c, (i < 2 ? -220 : -80) - w * scale, y + (i == 1 ? 35 : 0), w * scale,
                                    h * scale);
                c.mode = i == 1;
            }
        }
    }
    for (auto &font : counter)
        for (int i = 0; i < 2; i++)
            TkSetCounter(&font[i], 4260);
    TkAddG4(&ground);
    for (auto &font : counter)
        for (TK_COUNTER &c : font)
            TkAddCounter(&c);
}
