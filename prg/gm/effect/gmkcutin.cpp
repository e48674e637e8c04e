// Pictures over a scene: one that steps through a list of textures, a speaker's portrait made of four of
// those, and the white overlay.
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkfiles.h"
#include "prg/gm/effect/gmkkinds.h"

// ---- a picture that changes ----

namespace {

constexpr uint32_t kPictureFlags = kMkPri2D | kPriAspect;
constexpr float kLayer = 32; // of depth: enough for pictures to be blended in the right order
constexpr VECTOR kPlain{128, 128, 128, 128};

struct _MK_EFF_TEX_ANIM {
    uint64_t tex0; // 0: nothing is drawn
    int wfrm = 1;  // how long it stays, by `frmspd`
};

struct _MK_EFF_TEX_ANIM_SYS {
    _MK_EFF_TEX_ANIM data[1 + kCutInPartPictures];
    int nptn;
    uint32_t flg;     // TEXANIM_...
    float priw, prih; // its size at scale 1
    float z;          // pictures with less lie in front
    float texpos[8] = {.01f, .01f, .99f, .01f, .01f, .99f, .99f, .99f};
    float dispx = 0, dispy = 0, sclx = 1, scly = 1; // its top left corner, and its scale
    int curptn = 0, frm = 0;
    int frmspd = 0; // 0: it changes only when told
    _paxPriGT4 *prim = nullptr;
    _paxPriLINE_G3 *line = nullptr; // two for each frame
};

void mkEffTexAnim_Next(_MK_EFF_TEX_ANIM_SYS &anim) {
    anim.frm = 0;
    anim.curptn = (anim.curptn + 1) % anim.nptn;
}

bool mkEffTexAnim_Make(_MK_EFF_OBJ *, _MK_EFF_TEX_ANIM_SYS &anim) {
    anim.prim = _paxPriCreateGT4(1, kPictureFlags);
    anim.line = _paxPriCreateLINE_G3(4, kPictureFlags);
    return anim.prim && anim.line;
}

void mkEffTexAnim_Main(_MK_EFF_OBJ *, _MK_EFF_TEX_ANIM_SYS &anim) {
    if ((anim.frm += anim.frmspd) >= anim.data[anim.curptn].wfrm)
        mkEffTexAnim_Next(anim);
}

// The corners are top left, top right, bottom left and bottom right.
void queue_frame(_paxPriLINE_G3 *line, const std::array<VECTOR, 4> &corner) {
    for (int i = 0; i < 2; i++) {
        line[i].v0 = corner[0];
        line[i].v1 = corner[1 + i];
        line[i].v2 = corner[3];
        line[i].c0 = line[i].c1 = line[i].c2 = mkColour(kPlain);
        line[i].abr = kMkMix;
    }
    paxPriAdd(line, 2);
}

// A part of the texture is shown where it lies in the whole.
void mkEffTexAnim_Draw(_MK_EFF_OBJ *, _MK_EFF_TEX_ANIM_SYS &anim) {
    const auto at = [&](float s, float t) {
        return VECTOR{anim.dispx + s * anim.priw * anim.sclx, anim.dispy + t * anim.prih * anim.scly, anim.z,
                      1};
    };
    _paxPriGT4 &quad = *anim.prim;
    std::memcpy(&quad.s0, anim.texpos, sizeof anim.texpos);
    quad.v0 = at(quad.s0, quad.t0);
    quad.v1 = at(quad.s1, quad.t1);
    quad.v2 = at(quad.s2, quad.t2);
    quad.v3 = at(quad.s3, quad.t3);
    quad.tex = anim.data[anim.curptn].tex0;
    quad.abr = kMkMix;
    mkSetColour(quad, kPlain);
    if (anim.flg & TEXANIM_OUTER_FRAME)
        queue_frame(anim.line, {at(0, 0), at(1, 0), at(0, 1), at(1, 1)});
    if (anim.flg & TEXANIM_INNER_FRAME)
        queue_frame(anim.line + 2, {quad.v0, quad.v1, quad.v2, quad.v3});
    if (quad.tex)
        paxPriAdd(&quad, 1);
}

void mkEffTexAnim_Delete(_MK_EFF_OBJ *, _MK_EFF_TEX_ANIM_SYS &anim) {
    paxPriRelease(anim.prim);
    paxPriRelease(anim.line);
}

} // namespace

int mkEffTexAnim(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto finish = [](_MK_EFF_OBJ *obj, _MK_EFF_TEX_ANIM_SYS &) { obj->flg |= EFFF_FINISHED; };
    return mkEffDispatch<_MK_EFF_TEX_ANIM_SYS>(obj, proc,
                                               {.make = mkEffTexAnim_Make,
                                                .main = mkEffTexAnim_Main,
                                                .draw = mkEffTexAnim_Draw,
                                                .remove = mkEffTexAnim_Delete,
                                                .finish = finish});
}

// ---- a cut-in ----

namespace {

struct _MK_EFF_CUT_IN_SYS {
    _MK_CUT_IN_FILE data;
    VECTOR pos, scl; // of the face's top left corner
    struct Part {
        int obj_ref_idx;
        int tblidx, tblcnt;   // its next command, and the frames until then
        int loopidx, loopcnt; // where its loop begins, and the passes that are left
        bool ended;
    } part[CUT_PARTS];
};

_MK_EFF_TEX_ANIM_SYS *picture_of(const _MK_EFF_CUT_IN_SYS::Part &part) {
    _MK_EFF_OBJ *const obj = mkEffFindObject2(part.obj_ref_idx);
    return obj ? &mkEffWork<_MK_EFF_TEX_ANIM_SYS>(obj) : nullptr;
}

void lay_out(_MK_EFF_CUT_IN_SYS &cut) {
    for (int i = 0; i < CUT_PARTS; i++)
        if (_MK_EFF_TEX_ANIM_SYS *picture = picture_of(cut.part[i])) {
            picture->sclx = cut.scl.x;
            picture->scly = cut.scl.y;
            picture->dispx = cut.pos.x + kCutInPartOffsets[i][0] * cut.scl.x;
            picture->dispy = cut.pos.y + kCutInPartOffsets[i][1] * cut.scl.y;
        }
}

// The parts on the face begin with no picture, so that the face's own eyes and mouth show.
bool mkEffCutIn_Make(_MK_EFF_OBJ *, _MK_EFF_CUT_IN_SYS &cut) {
    const _MK_EFF_CUT_IN_BIN_HEADER &header = *cut.data.header;
    for (int i = 0; i < CUT_PARTS; i++) {
        const bool face = i == CUT_FACE;
        const float size = face ? kCutInSize : kCutInPartSize;
        _MK_EFF_TEX_ANIM_SYS picture{
            {}, face ? 1 : 1 + kCutInPartPictures, header.tex_anim_flg, size, size, face ? kLayer : 0};
        for (int k = !face; k < picture.nptn; k++)
            picture.data[k].tex0 = paxTexGetFlameTexture(mkCutInKey(*cut.data.cut, i, k + face).data());
        if (face)
            std::ranges::copy(header.texpos, picture.texpos);
        cut.part[i].obj_ref_idx =
            mkEffHandle(GmkMakeEffect(EFF_TEX_ANIM, &kMkIdentity, nullptr, &picture, nullptr));
        if (cut.part[i].obj_ref_idx == -1)
            return false;
    }
    cut.pos = {header.dispx, header.dispy, 0, 0};
    cut.scl = header.scale;
    lay_out(cut);
    return true;
}

// One command a frame, but a picture that stays for no time leads straight to the next.
void run_commands(_MK_EFF_CUT_IN_SYS::Part &part, _MK_EFF_TEX_ANIM_SYS &picture,
                  const _MK_EFF_CUT_IN_BUN *table) {
    if (--part.tblcnt > 0)
        return;
    while (table[part.tblidx].id == CUT_NEXT) {
        mkEffTexAnim_Next(picture);
        if ((part.tblcnt = int(table[part.tblidx++].data[0])))
            return;
    }
    const _MK_EFF_CUT_IN_BUN &command = table[part.tblidx];
    if (command.id == CUT_END) {
        part.ended = true;
    } else if (command.id == CUT_LOOP) {
        part.loopidx = ++part.tblidx;
    } else if (const uint32_t passes = command.data[0]; passes && uint32_t(++part.loopcnt) >= passes) {
        part.loopcnt = 0;
        part.tblidx++;
    } else {
        part.tblidx = part.loopidx;
    }
}

void mkEffCutIn_DemandFinish(_MK_EFF_OBJ *, _MK_EFF_CUT_IN_SYS &cut) {
    for (const auto &part : cut.part)
        mkEffDemandFinish(part.obj_ref_idx);
}

void mkEffCutIn_Main(_MK_EFF_OBJ *obj, _MK_EFF_CUT_IN_SYS &cut) {
    if (std::ranges::none_of(cut.part, picture_of)) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    for (int i = 0; i < CUT_PARTS; i++)
        if (_MK_EFF_TEX_ANIM_SYS *picture = picture_of(cut.part[i]); picture && !cut.part[i].ended)
            run_commands(cut.part[i], *picture, cut.data.bintbl[i]);
    if (std::ranges::all_of(cut.part, &_MK_EFF_CUT_IN_SYS::Part::ended))
        mkEffCutIn_DemandFinish(obj, cut);
}

void mkEffCutIn_Delete(_MK_EFF_OBJ *, _MK_EFF_CUT_IN_SYS &cut) {
    for (const auto &part : cut.part)
        mkEffDeleteObject2(mkEffFindObject2(part.obj_ref_idx));
}

void mkEffCutIn_Show(_MK_EFF_OBJ *, _MK_EFF_CUT_IN_SYS &cut, bool on) {
    for (const auto &part : cut.part)
        mkEffShow(part.obj_ref_idx, on);
}

template <class CHANGE> int change_cut_in(_MK_EFF_OBJ *obj, CHANGE change) {
    if (auto *cut = mkEffLiveWork<_MK_EFF_CUT_IN_SYS>(obj, EFF_CUT_IN)) {
        change(*cut);
        lay_out(*cut);
    }
    return 0;
}

} // namespace

int mkEffCutIn(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_CUT_IN_SYS, _MK_CUT_IN_FILE>(obj, proc,
                                                              {.make = mkEffCutIn_Make,
                                                               .main = mkEffCutIn_Main,
                                                               .remove = mkEffCutIn_Delete,
                                                               .finish = mkEffCutIn_DemandFinish,
                                                               .show = mkEffCutIn_Show});
}

_MK_EFF_OBJ *GmkMakeCutIn(int stage, int scene, int cutnum) {
    for (const _MK_CUT_IN_FILE &file : gmk_cut_ins)
        if (file.cut->stage == stage && file.cut->scene == scene && file.cut->cutnum == cutnum)
            return GmkMakeEffect(EFF_CUT_IN, &kMkIdentity, nullptr, &file, nullptr);
    return nullptr;
}

int GmkEvent_SetCutInScale(_MK_EFF_OBJ *obj, const VECTOR &scl) {
    return change_cut_in(obj, [&](_MK_EFF_CUT_IN_SYS &cut) { cut.scl = scl; });
}

int GmkEvent_SetCutInPos(_MK_EFF_OBJ *obj, const VECTOR &pos) {
    return change_cut_in(obj, [&](_MK_EFF_CUT_IN_SYS &cut) { cut.pos = pos; });
}

int GmkEvent_SetCutInOffset(_MK_EFF_OBJ *obj, const VECTOR &ofs) {
    return change_cut_in(obj, [&](_MK_EFF_CUT_IN_SYS &cut) { cut.pos += ofs; });
}

// ---- the white overlay ----

namespace {

struct _MK_EFF_SORENNA_SYS {
    _MK_EFF_SORENNA data;
    enum { kWhiteComes, kPictureComes, kPictureGoes, kWhiteGoes } step;
    float scr_alpha, base_alpha;
    int waitfrm;
    COORDPARAM prm; // of the picture
    _paxPriG4 *g4_scr;
    _paxPriGT4 *gt4; // the picture, and its hat
};

constexpr float kOpaque = 128;

bool mkEffSorenna_Make(_MK_EFF_OBJ *, _MK_EFF_SORENNA_SYS &w) {
    w.prm = kMkIdentity;
    w.waitfrm = w.data.base_wait_frm;
    w.g4_scr = mkCreateScreenQuad(kMkMix);
    w.gt4 = _paxPriCreateGT4(2, kMkPri2D | kPriOffset);
    if (!w.g4_scr || !w.gt4)
        return false;
    w.g4_scr->v0.z = 2 * kLayer; // behind both
    mkSetTexture(w.gt4[0], paxTexGetFlameTexture(kOverlayPicture), kMkMix);
    mkSetTexture(w.gt4[1], paxTexGetFlameTexture(kOverlayHat), kMkMix);
    return true;
}

void mkEffSorenna_Main(_MK_EFF_OBJ *obj, _MK_EFF_SORENNA_SYS &w) {
    const _MK_EFF_SORENNA &data = w.data;
    switch (w.step) {
    case w.kWhiteComes:
        if ((w.scr_alpha += data.scr_wout_spd) >= kOpaque)
            w.step = w.kPictureComes;
        return;
    case w.kPictureComes:
        w.base_alpha = std::min(w.base_alpha + data.base_fadein_spd, kOpaque);
        if (w.base_alpha == kOpaque && --w.waitfrm <= 0)
            w.step = w.kPictureGoes;
        break;
    case w.kPictureGoes:
        if ((w.base_alpha -= data.base_wout_spd) <= 0)
            w.step = w.kWhiteGoes;
        break;
    case w.kWhiteGoes:
        if ((w.scr_alpha -= data.scr_fadein_spd) <= 0)
            obj->flg |= EFFF_FINISHED;
        return;
    }
    w.prm.trans += data.base_mov_prm.trans;
    w.prm.scale += data.base_mov_prm.scale;
    w.prm.rotate.z = mkWrapAngle(w.prm.rotate.z + data.base_mov_prm.rotate.z);
}

void mkEffSorenna_Draw(_MK_EFF_OBJ *, _MK_EFF_SORENNA_SYS &w) {
    mkSetColour(*w.g4_scr, {255, 255, 255, std::min(w.scr_alpha, kOpaque)});
    paxPriAdd(w.g4_scr, 1);
    if (w.step != w.kPictureComes && w.step != w.kPictureGoes)
        return;
    MATRIX turn;
    sceVu0UnitMatrix(turn);
    sceVu0RotMatrixZ(turn, turn, w.prm.rotate.z);
    const VECTOR &scale = w.prm.scale;
    const auto place = [&](_paxPriGT4 &quad, const VECTOR &pos, float half_size) {
        quad.pos = pos;
        mkSetColour(quad, {128, 128, 128, w.base_alpha});
        mkSetCorners(quad, half_size * scale.x, half_size * scale.y);
        for (VECTOR *corner : {&quad.v0, &quad.v1, &quad.v2, &quad.v3})
            *corner = GmPlace(turn, *corner);
        if (quad.tex)
            paxPriAdd(&quad, 1);
    };
    const VECTOR hat = GmPlace(turn, w.prm.trans + w.data.ofs_hat);
    place(w.gt4[0], {w.prm.trans.x, w.prm.trans.y, kLayer, 1}, 128);
    place(w.gt4[1], {hat.x * scale.x, hat.y * scale.y, 0, 1}, 32 * w.data.scl_hat);
}

void mkEffSorenna_Delete(_MK_EFF_OBJ *, _MK_EFF_SORENNA_SYS &w) {
    paxPriRelease(w.g4_scr);
    paxPriRelease(w.gt4);
}

} // namespace

int mkEffSorenna(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_SORENNA_SYS, _MK_EFF_SORENNA>(obj, proc,
                                                               {.make = mkEffSorenna_Make,
                                                                .main = mkEffSorenna_Main,
                                                                .draw = mkEffSorenna_Draw,
                                                                .remove = mkEffSorenna_Delete});
}

_MK_EFF_OBJ *GmkEvent_MakeSorennaProc(const _MK_EFF_SORENNA *data) {
    return GmkMakeEffect(EFF_SORENNA, &kMkIdentity, nullptr, data, nullptr);
}
