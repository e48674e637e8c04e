// What a machine carries: which burners, lamp and dust each has and where, and the burner and the lamp
// themselves.
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/unit_work.h"
#include <utility>

// ---- the parts ----

namespace {

struct Xyz {
    float x, y, z;
};
constexpr COORDPARAM place(Xyz trans, Xyz rotate, Xyz scale) {
    return {
        {trans.x, trans.y, trans.z, 1}, {rotate.x, rotate.y, rotate.z, 0}, {scale.x, scale.y, scale.z, 1}};
}

struct FlameColours {
    VECTOR light, mouth;
};
constexpr FlameColours kBlue{{1.2f, 1.2f, 2, 1}, {64, 64, 186, 48}},
    kRed{{2, 1.2f, .8f, 1}, {186, 64, 64, 48}};
constexpr float kDown = kMkPi / 2; // turns a flame towards the ground

// clang-format off
constexpr struct _MK_EFF_BURNER_PRIM {
    uint32_t kind;
    MK_MODEL pxh_no;
    FlameColours colours;
    Xyz trans, rotate, scale;
} eff_bnr[] = {
    {BURNER_TAV,      MODEL_FLAME_QUIR,  kBlue, {0, 7.7f, -0.1f},         {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_YW2,      MODEL_FLAME_VORX,  kRed,  {0, 10, 0},               {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_ZN,       MODEL_FLAME_QUIR,  kBlue, {0.5f, 3.8f, 1.4f},       {1.8f, 0, 0},           {1, 1, 1}},
    {BURNER_JOW,      MODEL_FLAME_JOW,   kBlue, {0, 23, -7.3f},           {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_HUW,      MODEL_FLAME_QUIR,  kBlue, {21.6f, -11.3f, 19.5f},   {2.1f, 1.27f, -1.9f},   {1, 1, 1}},
    {BURNER_QU1,      MODEL_FLAME_QUIR,  kBlue, {0, 7.7f, -0.1f},         {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_KUX,      MODEL_FLAME_VORX,  kRed,  {0, 15.7f, 0.8f},         {1.3f, 0, 0},           {1, 1, 1}},
    {BURNER_VEQ,      MODEL_FLAME_VORX,  kRed,  {0, 4.5f, -2.1f},         {0.6f, 0, 0},           {1, 1, 1}},
    {BURNER_DWI,      MODEL_FLAME_VORX,  kRed,  {-18.6f, -24.7f, 31.8f},  {2.7f, -0.2f, -0.4f},   {1.6f, 1.6f, 0.8f}},
    {BURNER_WUF,      MODEL_FLAME_VORX,  kRed,  {0.5f, 27.8f, 6.8f},      {1.6f, 0, 0},           {1, 1, 1}},
    {BURNER_FIK,      MODEL_FLAME_VORX,  kRed,  {8.4f, 8.4f, 40.7f},      {1.76f, 0, 0},          {1, 1, 1}},
    {BURNER_BUQ,      MODEL_FLAME_BUQ,   kBlue, {16, -14.4f, 52.6f},      {2.0708f, 0, 0},        {1, 1, 1}},
    {BURNER_BUQ_2,    MODEL_FLAME_BUQ,   kBlue, {19.1f, 48.9f, -29.1f},   {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_XO1,      MODEL_FLAME_QUIR,  kBlue, {9.6f, -1.7f, 24.5f},     {1.71f, 0, 0},          {1, 0.8f, 1}},
    {BURNER_QOV,      MODEL_FLAME_VORX,  kRed,  {-0.5f, 11.4f, 0},        {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_HEB,      MODEL_FLAME_VORX,  kRed,  {-8.7f, 49, 14.4f},       {1.62f, 0, 0},          {3, 3, 1}},
    {BURNER_HEB_2,    MODEL_FLAME_VORX,  kRed,  {95.4f, 38.8f, 0.1f},     {2, 1.3f, 0.1f},        {2, 2, 1}},
    {BURNER_JE2,      MODEL_FLAME_QUIR,  kBlue, {0, -8.2f, 21.1f},        {2.7f, 0, 0},           {0.8f, 0.8f, 0.8f}},
    {BURNER_JE2_2,    MODEL_FLAME_QUIR,  kBlue, {0, -18.6f, 29.8f},       {2.46f, 0, 0},          {1, 1, 0.6f}},
    {BURNER_JE2_3,    MODEL_FLAME_QUIR,  kBlue, {0, 20, 18},              {2.47f, 0, 0},          {0.4f, 0.4f, 0.2f}},
    {BURNER_YUB,      MODEL_FLAME_VORX,  kRed,  {0, 7.9f, -1.8f},         {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_JIP,      MODEL_FLAME_VORX,  kRed,  {0.5f, 27.8f, 6.8f},      {1.6f, 0, 0},           {1, 1, 1}},
    {BURNER_PUX,      MODEL_FLAME_VORX,  kRed,  {0.1f, 6.3f, -0.6f},      {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_YW1,      MODEL_FLAME_VORX,  kRed,  {0, 4.9f, 0},             {kDown, 0, 0},          {1, 1, 1}},
    {BURNER_YAZ,      MODEL_FLAME_VORX,  kRed,  {0, 14.2f, -0.3f},        {kDown, 0, 0},          {1, 1, 0.6f}},
    {BURNER_YAZ_2,    MODEL_FLAME_VORX,  kRed,  {-26, 39.1f, 40.8f},      {2.3f, -0.4f, 0},       {1.2f, 1.2f, 0.8f}},
    {PART_FOD_BURNER, MODEL_FLAME_FOD,   kBlue, {0, 0, 0},                {0, 0, 0},              {1, 1, 1}},
    {PART_RUX_BURNER, MODEL_FLAME_RUX,   kRed,  {0, 0, 0},                {0, 0, 0},              {1, 1, 1}},
    {PART_HUV_BURNER, MODEL_FLAME_JET,   kBlue, {0, 0, 0},                {0, 0, 0},              {1, 1, 1}},
    {PART_VUX_BURNER, MODEL_FLAME_JET,   kBlue, {0, 0, 0},                {0, 0, 0},              {1, 1, 1}},
};

constexpr _MK_EFF_BURNER_SCLCTRL kFlameLife = {
    .bgn = {.4f, .4f, .05f, 0},
    .tar = {{2.5f, 2.5f, 3.1f, 0}, {1, 1, 1, 0}},
    .add_bgn = {{.4f, .4f, .1f, 0}, {0, 0, 0, 0}},
    .add_accl = {{.4f, .4f, .2f, 0}, {-.2f, -.2f, -.1f, 0}},
    .scldir = {{1, 1, 1}, {-1, -1, -1}},
    .fin = {-.4f, -.4f, -.6f, 0},
};

constexpr struct _MK_EFF_VISLENT_PRIM {
    uint32_t kind;
    float r_gt4;
    VECTOR col;
    Xyz trans;
    float pitch;
} eff_qol[] = {
    {EYE_YW2, 2,    {255, 8, 8, 255},     {0.3f, 0.5f, -8.1f},   0},
    {EYE_KUX, 2,    {255, 8, 8, 255},     {0, 0, -13.4f},        0},
    {EYE_VEQ, 2,    {255, 8, 8, 255},     {0.1f, -0.5f, -8.9f},  0},
    {EYE_DWI, 2.5f, {255, 8, 8, 255},     {0, -2.7f, 0.8f},      -1.22f},
    {EYE_WUF, 3,    {255, 16, 16, 255},   {0, 0.4f, -2.5f},      0},
    {EYE_FIK, 2.5f, {255, 8, 8, 255},     {0.2f, -1.3f, -4.5f},  0.4f},
    {EYE_QOV, 2.5f, {255, 8, 8, 255},     {0, 0, -3},            0},
    {EYE_HEB, 2.5f, {255, 255, 16, 255},  {0, 0, -3},            0.2f},
    {EYE_YUB, 2,    {255, 8, 8, 255},     {0.3f, -0.5f, -8.7f},  0},
    {EYE_JIP, 3,    {255, 8, 8, 255},     {0, 0.4f, -2.5f},      0},
    {EYE_PUX, 2,    {255, 8, 8, 255},     {0.3f, -0.5f, -8.7f},  0},
    {EYE_YW1, 2,    {255, 8, 8, 255},     {0.3f, 0.5f, -8.1f},   0},
};
// clang-format on

template <class ROW, size_t N> const ROW *find_part(const ROW (&table)[N], uint32_t kind) {
    const ROW *const row = std::ranges::find(table, kind, &ROW::kind);
    return row != std::end(table) ? row : nullptr;
}

} // namespace

int mkPartEffect(uint32_t kind) {
    return find_part(eff_bnr, kind) ? WZEFF_BURNER : find_part(eff_qol, kind) ? WZEFF_VISLENT : -1;
}

int GmkSetEffectBaseData(void *eff_data, uint32_t kind) {
    if (const auto *row = find_part(eff_bnr, kind)) {
        *static_cast<_MK_EFF_BURNER *>(eff_data) = {
            .wz = nullptr,
            .kind = int(kind),
            .prm = place(row->trans, row->rotate, row->scale),
            .skip_start = 0,
            .use_plgt = 0,
            .col_mzl = row->colours.mouth,
            .col_tail = {},
            .bd_sclctrl = kFlameLife,
            .plgt_stat = {{0, 0, 200, 1}, row->colours.light, 100, 1},
        };
    } else if (const auto *row = find_part(eff_qol, kind)) {
        *static_cast<_MK_EFF_VISLENT *>(eff_data) = {
            .wz = nullptr,
            .kind = int(kind),
            .prm = place(row->trans, {row->pitch, kMkPi, 0}, {1, 1, 1}),
            .skip_start = 0,
            .col = row->col,
            .col_add = {0, 0, 0, -32},
            .r_core = row->r_gt4,
            .r_mul = .6f,
            .len_mul = .1f,
        };
    } else {
        return -1;
    }
    return 0;
}

_MK_EFF_OBJ *GmkUserMakeWZEffect(COORDINATE *super, const COORDPARAM *prm, const void *eff_data, int id) {
    if (id == WZEFF_BURNER)
        return GmkMakeEffect(EFF_BURNER, prm, super, eff_data,
                             static_cast<const _MK_EFF_BURNER *>(eff_data)->wz);
    if (id == WZEFF_VISLENT)
        return GmkMakeEffect(EFF_VISLENT, prm, super, eff_data,
                             static_cast<const _MK_EFF_VISLENT *>(eff_data)->wz);
    return nullptr;
}

// ---- the sets ----

namespace {

// How one burner or lamp differs from its part's record.
enum : uint32_t {
    LIGHT = 0x1,
    OTHER_SIDE = 0x2, // its x is negated,
    TURNED = 0x4,     // and so are its turns about y and z
    OTHER_END = 0x8,  // its z is negated
    LOWER = 0x10,     // the second of two on JE2's legs
    MIRRORED = OTHER_SIDE | TURNED,
};
struct Fitting {
    MK_PART part = {};
    int joint = -1;
    uint32_t how = 0;
};

constexpr VECTOR kPuff{1.5f, 1.5f, 1.5f, 0};
constexpr _MK_EFF_DECORATEWZ walks(float depth, float dust, Xyz print) {
    const VECTOR ofs{0, depth, 0, 1};
    return {{ofs, {dust, dust, dust, 0}, PTCL_FOOT_DUST},
            {ofs, kPuff, PTCL_FOOT_SAND},
            {print.x, print.y, print.z, 0}};
}
constexpr _MK_EFF_DECORATEWZ glides(Xyz on_land, Xyz on_sand, float width) {
    const VECTOR scl{width, 1.5f, width, 0};
    return {{{on_land.x, on_land.y, on_land.z, 1}, scl, PTCL_HOVER_DUST},
            {{on_sand.x, on_sand.y, on_sand.z, 1}, scl, PTCL_HOVER_DUST},
            {1, 1, 1, 0}};
}

// clang-format off
constexpr struct EffectSet {
    WZ_MODEL model;
    _MK_EFF_DECORATEWZ dust;
    Fitting fittings[7];
} kSets[] = {
    {WZM_TAV, walks(0, 1.5f, {1, 1, 1}),        {{BURNER_TAV, 35}, {BURNER_TAV, 36, LIGHT}}},
    {WZM_ZN,  walks(0, 1.5f, {1, 1, 1}),        {{BURNER_ZN, 35},  {BURNER_ZN, 36, OTHER_SIDE | LIGHT}}},
    {WZM_JOW, walks(0, 2, {1, 1, 1}),           {{BURNER_JOW, 20}, {BURNER_JOW, 13, LIGHT}}},
    {WZM_QU1, walks(0, 1.5f, {1, 1, 1}),        {{BURNER_QU1, 40}, {BURNER_QU1, 41, MIRRORED | LIGHT}}},
    {WZM_HUW, walks(0, 1.5f, {1, 1, 1}),        {{BURNER_HUW, 4},  {BURNER_HUW, 4, MIRRORED | LIGHT}}},
    {WZM_XO1, walks(0, 1.5f, {.9f, 1, 1}),      {{BURNER_XO1, 4},  {BURNER_XO1, 4, OTHER_SIDE | LIGHT}}},
    {WZM_JE2, walks(0, 1.5f, {.9f, 1, .9f}),    {{BURNER_JE2, 22}, {BURNER_JE2_2, 22, LIGHT},
                                                 {BURNER_JE2_3, 16, LIGHT}, {BURNER_JE2_3, 16, LOWER | LIGHT},
                                                 {BURNER_JE2_3, 9, LIGHT},  {BURNER_JE2_3, 9, LOWER | LIGHT}}},
    {WZM_BUQ, glides({0, 45, 0}, {0, 45, 0}, 2), {{BURNER_BUQ_2, 4}, {BURNER_BUQ_2, 4, OTHER_SIDE | LIGHT},
                                                 {BURNER_BUQ_2, 4, OTHER_SIDE | OTHER_END | LIGHT},
                                                 {BURNER_BUQ_2, 4, OTHER_END | LIGHT}}},
    {WZM_YAZ, walks(-5, 1.5f, {1.2f, 1, 1}),    {{BURNER_YAZ, 68}, {BURNER_YAZ, 69, OTHER_SIDE | LIGHT},
                                                 {BURNER_YAZ_2, 4}, {BURNER_YAZ_2, 4, MIRRORED}}},
    {WZM_YW2, walks(-5, 2, {1.3f, 1, 1.2f}),    {{BURNER_YW2, 70}, {BURNER_YW2, 71, LIGHT}, {EYE_YW2, 68}}},
    {WZM_YUB, walks(-5, 2, {1.3f, 1, 1.2f}),    {{BURNER_YUB, 70}, {BURNER_YUB, 71, LIGHT}, {EYE_YUB, 68}}},
    {WZM_PUX, walks(-5, 2, {1.2f, 1, 1.2f}),    {{BURNER_PUX, 70}, {BURNER_PUX, 71, LIGHT}, {EYE_PUX, 68}}},
    {WZM_YW1, walks(-5, 2, {1.2f, 1, 1.1f}),    {{BURNER_YW1, 56}, {BURNER_YW1, 57, LIGHT}, {EYE_YW1, 54}}},
    {WZM_VEQ, walks(-5, 2, {1.25f, 1, 1.1f}),   {{BURNER_VEQ, 38}, {BURNER_VEQ, 39, LIGHT}, {EYE_VEQ, 36}}},
    {WZM_KUX, glides({10, -5, 0}, {0, -5, 0}, 2), {{BURNER_KUX, 56}, {BURNER_KUX, 57, LIGHT}, {EYE_KUX, 53}}},
    {WZM_QOV, walks(-5, 1.5f, {1.5f, 1, 1.2f}), {{BURNER_QOV, 58}, {BURNER_QOV, 59, OTHER_SIDE | LIGHT}, {EYE_QOV, 46}}},
    {WZM_FIK, walks(-5, 1.5f, {1.7f, 1, 1.3f}), {{BURNER_FIK, 4},  {BURNER_FIK, 4, OTHER_SIDE | LIGHT}, {EYE_FIK, 55}}},
    {WZM_JIP, walks(0, 1.5f, {1.45f, 1, 1.3f}), {{BURNER_JIP, 57}, {BURNER_JIP, 47, LIGHT}, {EYE_JIP, 39}}},
    {WZM_WUF, walks(0, 1.5f, {1.45f, 1.3f, 1}), {{BURNER_WUF, 57}, {BURNER_WUF, 47, LIGHT}, {EYE_WUF, 39}}},
    {WZM_DWI, walks(-5, 1.5f, {1, 1, 1}),       {{BURNER_DWI, 38}, {BURNER_DWI, 38, MIRRORED | LIGHT}, {EYE_DWI, 92}}},
    {WZM_HEB, glides({0, 100, 0}, {0, 100, 0}, 3.5f), {{BURNER_HEB_2, 3}, {BURNER_HEB_2, 3, MIRRORED | LIGHT},
                                                 {BURNER_HEB, 73}, {BURNER_HEB, 74, OTHER_SIDE},
                                                 {BURNER_HEB, 78, OTHER_SIDE | OTHER_END},
                                                 {BURNER_HEB, 77, OTHER_END}, {EYE_HEB, 66}}},
};
// clang-format on

void fit(_CTRL_WZ *wz, const Fitting &fitting) {
    COORDINATE *const joint = mkJoint(wz->px3model, fitting.joint);
    if (mkPartEffect(fitting.part) == WZEFF_VISLENT) {
        _MK_EFF_VISLENT eye;
        GmkSetEffectBaseData(&eye, fitting.part);
        eye.wz = wz;
        GmkUserMakeWZEffect(joint, &eye.prm, &eye, WZEFF_VISLENT);
        return;
    }
    _MK_EFF_BURNER burner;
    GmkSetEffectBaseData(&burner, fitting.part);
    burner.wz = wz;
    burner.use_plgt = bool(fitting.how & LIGHT);
    auto &[trans, rotate, scale] = burner.prm;
    if (fitting.how & OTHER_SIDE)
        trans.x = -trans.x;
    if (fitting.how & TURNED)
        rotate = {rotate.x, -rotate.y, -rotate.z, 0};
    if (fitting.how & OTHER_END)
        trans.z = -trans.z;
    if (fitting.how & LOWER)
        trans = {trans.x, 29, 16.4f, 1};
    GmkUserMakeWZEffect(joint, &burner.prm, &burner, WZEFF_BURNER);
}

} // namespace

int GmkCreateWZEffect(_CTRL_WZ *wz) {
    if (!wz || !mkMakeWZDamage(wz))
        return -1;
    const EffectSet &set = *std::ranges::find(kSets, GmWzInfo[wz->wztype].machine->model, &EffectSet::model);
    for (const Fitting &fitting : set.fittings)
        if (fitting.joint >= 0)
            fit(wz, fitting);
    GmkMakeDecorateWZ(wz, &set.dust);
    GmkMakeVYRE(wz);
    return 0;
}

int GmkReleaseWZEffect(_CTRL_WZ *wz) {
    mkEffDeleteObject3(wz);
    if (wz && wz->px3model)
        mkEffLetGo(wz->px3model->pJointCrd, wz->px3model->nJoint * sizeof(COORDINATE));
    return 0;
}

// ---- a burner ----

namespace {

struct _MK_EFF_BURNER_SYS {
    _MK_EFF_BURNER data;
    int pxh_no;
    enum { kOff, kIgnites, kFlaresUp, kSettles, kBurns, kDies } stat;
    VECTOR scale, bd_add_scl; // of the flame without its flicker, and what that changes by
    COORDPARAM bodyprm;
    COORDINATE bodycrd;
    int mplgt_idx = -1;
    bool lit;
};

// The player's burner has a light of its own, which no other effect can take from it.
void set_light(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b, bool on) {
    if (b.data.use_plgt != 1 || !(on || b.lit))
        return;
    _MK_PLGT_STAT light = b.data.plgt_stat;
    light.dist *= b.scale.z;
    if (b.data.wz && b.data.wz == GmCtrlWzWork[kPlayerSlot]) {
        const VECTOR col = on ? light.col : VECTOR{};
        _paxPx3PLGT *const own = gmkLight.plgt_super;
        own->pSuper[kMkOwnLight] = on ? obj->crd.super : nullptr;
        paxPx3LightPos(own, kMkOwnLight, light.pos.x, light.pos.y, light.pos.z, light.dist, light.ns);
        paxPx3LightCol(own, kMkOwnLight, col.x, col.y, col.z);
    } else if (on) {
        if (!b.lit)
            b.mplgt_idx = GmkGetMPLgtIndex();
        mkSetMPLgt(b.mplgt_idx, light, obj->crd.super);
    }
    if (!on)
        GmkReleaseMPLgtIndex(std::exchange(b.mplgt_idx, -1));
    b.lit = on;
}

bool mkEffBurner_Make(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    const auto *row = find_part(eff_bnr, b.data.kind);
    if (!row)
        return false;
    b.pxh_no = row->pxh_no;
    b.bodyprm = kMkIdentity;
    if (b.data.skip_start == 1) {
        b.stat = b.kBurns;
        b.scale = b.bodyprm.scale = b.data.bd_sclctrl.tar[1];
    }
    paxCrdInit(&obj->crd, &b.bodycrd, &b.bodyprm);
    return true;
}

// True once the flame has the phase's size along all three axes.
bool grow(_MK_EFF_BURNER_SYS &b, int phase) {
    const _MK_EFF_BURNER_SCLCTRL &life = b.data.bd_sclctrl;
    b.scale += b.bd_add_scl;
    b.bd_add_scl += life.add_accl[phase];
    int arrived = 0;
    for (int axis = 0; axis < 3; axis++) {
        const float target = life.tar[phase][axis];
        if (life.scldir[phase][axis] > 0 ? b.scale[axis] >= target : b.scale[axis] <= target) {
            b.scale[axis] = target;
            arrived++;
        }
    }
    return arrived == 3;
}

void mkEffBurner_Main(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    const _MK_EFF_BURNER_SCLCTRL &life = b.data.bd_sclctrl;
    const _CTRL_WZ *const wz = b.data.wz;
    const uint32_t thrust = wz && !(wz->status & kWzStopped) ? wz->vernier_status : 0;
    if (b.stat == b.kOff && thrust & kVernierFiring && !(wz->status & (kWzStanding | kWzMoving)))
        b.stat = b.kIgnites;
    switch (b.stat) {
    case b.kOff:
        return;
    case b.kIgnites:
        b.scale = life.bgn;
        b.bd_add_scl = life.add_bgn[0];
        b.stat = b.kFlaresUp;
        break;
    case b.kFlaresUp:
        if (grow(b, 0)) {
            b.bd_add_scl = life.add_bgn[1];
            b.stat = b.kSettles;
        }
        break;
    case b.kSettles:
        if (grow(b, 1))
            b.stat = b.kBurns;
        break;
    case b.kBurns:
        if (wz && !(thrust & (kVernierFiring | kVernierHeld)))
            b.stat = b.kDies;
        break;
    case b.kDies:
        for (int axis = 0; axis < 3; axis++)
            b.scale[axis] = std::max(b.scale[axis] + life.fin[axis], 0.f);
        if (GmLength(b.scale) == 0)
            b.stat = b.kOff;
        break;
    }
    if (b.lit || b.stat == b.kFlaresUp)
        set_light(obj, b, b.stat != b.kOff);
    for (int axis = 0; axis < 3; axis++)
        b.bodyprm.scale[axis] =
            b.scale[axis] + float(std::rand() % 100) * (b.stat == b.kDies ? .0006f : .002f);
}

void mkEffBurner_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    if (b.stat == b.kOff || (b.data.wz && b.data.wz->status & kWzStopped))
        return;
    paxCrdSetYXZ(&obj->crd);
    mkDrawModel(b.pxh_no, &b.bodycrd, {1, 1, 1, 1});
}

} // namespace

int mkEffBurner(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto remove = [](_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) { set_light(obj, b, false); };
    return mkEffDispatch<_MK_EFF_BURNER_SYS, _MK_EFF_BURNER>(obj, proc,
                                                             {.persistent = true,
                                                              .make = mkEffBurner_Make,
                                                              .main = mkEffBurner_Main,
                                                              .draw = mkEffBurner_Draw,
                                                              .remove = remove});
}

void GmkEvent_BurnerNextStatus(_MK_EFF_OBJ *obj) {
    if (auto *b = mkEffLiveWork<_MK_EFF_BURNER_SYS>(obj, EFF_BURNER))
        b->stat = b->stat == b->kOff ? b->kIgnites : b->stat == b->kBurns ? b->kDies : b->stat;
}

void GmkEvent_DeleteBurner(_MK_EFF_OBJ *obj) {
    if (mkEffLiveWork<_MK_EFF_BURNER_SYS>(obj, EFF_BURNER))
        mkEffDeleteObject2(obj);
}

// ---- the sensor lamp ----

namespace {

constexpr int kStreak = 6; // quads

struct _MK_EFF_VISLENT_SYS {
    _MK_EFF_VISLENT data;
    _paxPriGT4 *gt4;
    _paxPriG4 *g4;
    int pauseBlarFrame;
    VECTOR vpos[kStreak + 1]; // where the camera has seen it, newest first
};

VECTOR as_seen(const VECTOR &world) {
    return GmPlace(*paxWinGetWvMatrix(paxWinGetPointer(kMkMainWindow)), world);
}

bool mkEffVisLent_Make(_MK_EFF_OBJ *, _MK_EFF_VISLENT_SYS &eye) {
    eye.gt4 = _paxPriCreateGT4(1, kMkPri3D);
    eye.g4 = _paxPriCreateG4(kStreak, kMkPri3D);
    if (!eye.gt4 || !eye.g4)
        return false;
    eye.pauseBlarFrame = 1; // it has no past yet
    VECTOR col = eye.data.col;
    mkSetTexture(*eye.gt4, paxTexGetFlameTexture("EPTCL28"), kMkAdd);
    mkSetCorners(*eye.gt4, eye.data.r_core, eye.data.r_core);
    mkSetColour(*eye.gt4, col);
    for (_paxPriG4 &quad : std::span(eye.g4, kStreak)) {
        mkSetCorners(quad, 0, 0);
        quad.abr = kMkAdd;
        quad.c0 = quad.c2 = mkColour(col);
        sceVu0AddVector(col, col, eye.data.col_add);
        quad.c1 = quad.c3 = mkColour(col);
    }
    return true;
}

// The streak lies in the lamp's own space, and narrows along the way that the lamp has come over the screen.
void lay_streak(const MATRIX &lw, _MK_EFF_VISLENT_SYS &eye) {
    MATRIX to_lamp, turn;
    sceVu0InversMatrix(to_lamp, lw);
    sceVu0MulMatrix(to_lamp, to_lamp, *paxWinGetVwMatrix(paxWinGetPointer(kMkMainWindow)));
    VECTOR past[kStreak + 1];
    std::ranges::transform(eye.vpos, past, [&](const VECTOR &seen) { return GmPlace(to_lamp, seen); });
    sceVu0UnitMatrix(turn);
    sceVu0RotMatrixZ(turn, turn, mkCalcAngleXY(past[0], past[1]));

    float r = eye.data.r_core;
    VECTOR upper = GmPlace(turn, {past[0].x, r, 0, 1}), lower = GmPlace(turn, {past[0].x, -r, 0, 1});
    for (int i = 0; i < kStreak; i++) {
        const VECTOR way = i ? past[i + 1] - past[i] : VECTOR{};
        const float length = eye.data.len_mul * GmLengthXZ(i ? way : past[0]);
        r *= eye.data.r_mul;
        _paxPriG4 &quad = eye.g4[i];
        quad.v0 = upper;
        quad.v2 = lower;
        quad.v1 = upper = GmPlace(turn, {length, r, 0, 1}) + way;
        quad.v3 = lower = GmPlace(turn, {length, -r, 0, 1}) + way;
    }
}

// KEPT: whether it faces the camera decides anew in every frame if it is shown, whatever it was told.
void mkEffVisLent_Main(_MK_EFF_OBJ *obj, _MK_EFF_VISLENT_SYS &eye) {
    std::shift_right(std::begin(eye.vpos), std::end(eye.vpos), 1);
    eye.vpos[0] = as_seen(mkWorldPos(&obj->crd));
    if (eye.pauseBlarFrame > 0) {
        eye.pauseBlarFrame--;
        std::ranges::fill(eye.vpos, VECTOR{eye.vpos[0]});
    }
    lay_streak(obj->crd.workm, eye);
    const VECTOR &across = (obj->crd.super ? obj->crd.super : &obj->crd)->workm[0];
    const bool faces_camera = gmkCamDir.x * across.z - gmkCamDir.z * across.x < 0;
    obj->flg = faces_camera ? obj->flg | EFFF_VISIBLE : obj->flg & ~EFFF_VISIBLE;
    if (eye.data.wz && eye.data.wz->status & kWzStopped) // it will enter somewhere else
        eye.pauseBlarFrame = 1;
}

void mkEffVisLent_Draw(_MK_EFF_OBJ *obj, _MK_EFF_VISLENT_SYS &eye) {
    if (!mkIsOnStage(obj) || (eye.data.wz && eye.data.wz->status & kWzStopped))
        return;
    paxPriCoord(&obj->crd);
    paxPriAdd(eye.gt4, 1);
    paxPriAdd(eye.g4, kStreak);
}

void mkEffVisLent_Delete(_MK_EFF_OBJ *, _MK_EFF_VISLENT_SYS &eye) {
    paxPriRelease(eye.gt4);
    paxPriRelease(eye.g4);
}

} // namespace

int mkEffVisLent(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_VISLENT_SYS, _MK_EFF_VISLENT>(obj, proc,
                                                               {.persistent = true,
                                                                .make = mkEffVisLent_Make,
                                                                .main = mkEffVisLent_Main,
                                                                .draw = mkEffVisLent_Draw,
                                                                .remove = mkEffVisLent_Delete});
}

void GmkEvent_VisLent_PauseBlar(_MK_EFF_OBJ *obj, int frame) {
    if (auto *eye = mkEffLiveWork<_MK_EFF_VISLENT_SYS>(obj, EFF_VISLENT))
        eye->pauseBlarFrame = std::max(frame, 1);
}
