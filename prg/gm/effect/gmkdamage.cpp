// What damage does to a machine's looks: sparks and smoke at low life, shocks, parts that break off, and the
// explosion that is its end.
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/pax_weff.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"
#include "prg/gm/machines/machine.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon_work.h"
#include <utility>

namespace {

// The frames of an explosion. Until the blast, fire breaks out all over the body.
constexpr int kBlastFrame = 80, kHurtFrame = 82, kEndFrame = 100;

constexpr int kSilent = -1;

struct _MK_EFF_WZDMG_EXP_ARRAY {
    int frm;
    MK_PARTICLES eff_no;
    float width, depth; // its scale
    float ofs[3];
    int se_no = kSilent;
    int obj_no = 0; // the part of the body
};
using Fires = std::span<const _MK_EFF_WZDMG_EXP_ARRAY>;

// clang-format off
constexpr _MK_EFF_WZDMG_EXP_ARRAY eff_wzdmg_exp_array[] = {
    {1,  PTCL_BLAST_SPARKS, .3f, 1,   {20, 10, 0}, SE_BLAST_BODY, 0},
    {3,  PTCL_FIREBALL,     .4f, 1,   {-10, 0, 0}, SE_BLAST,      2},
    {34, PTCL_FIREBALL,     .6f, 1,   {0, -4, 0},  SE_BLAST_BODY, 2},
    {37, PTCL_BLAST_FIRE,   .7f, 1,   {-7, -4, 0}, SE_BLAST_BODY, 1},
    {43, PTCL_FIREBALL,     .4f, .8f, {0, 2, 0},   SE_BLAST,      0},
    {47, PTCL_FIREBALL,     .6f, 1,   {-5, 0, 0},  SE_BLAST_BODY, 6},
    {49, PTCL_FIREBALL,     .3f, 1,   {0, 0, 0},   SE_BLAST_BODY, 12},
    {56, PTCL_FIREBALL,     .7f, 1,   {0, 0, 0},   SE_BLAST,      1},
    {60, PTCL_BLAST_FIRE,   .5f, 1,   {5, 0, 0},   SE_BLAST_BODY, 3},
};
constexpr _MK_EFF_WZDMG_EXP_ARRAY eff_wzdmg_exp_array_HEB[] = {
    {1,  PTCL_FIREBALL,     3.3f, 2.5f, {20, 10, 0}, SE_BLAST_BODY, 1},
    {3,  PTCL_BLAST_FIRE,   2.8f, 2.5f, {-10, 0, 0}, SE_BLAST,      2},
    {34, PTCL_FIREBALL,     2.6f, 2.5f, {0, -4, 0},  SE_BLAST_BODY, 2},
    {37, PTCL_FIREBALL,     2.7f, 2.5f, {-7, -4, 0}, SE_BLAST_BODY, 1},
    {43, PTCL_FIREBALL,     3.4f, 2.5f, {0, 2, 0},   SE_BLAST,      2},
    {47, PTCL_FIREBALL,     2.6f, 2.5f, {-5, 0, 0},  SE_BLAST_BODY, 6},
    {49, PTCL_BLAST_SPARKS, 3.3f, 2.5f, {0, 0, 0},   SE_BLAST_BODY, 12},
    {56, PTCL_FIREBALL,     2.7f, 2.5f, {0, 0, 0},   SE_BLAST,      1},
    {60, PTCL_FIREBALL,     2.8f, 2.5f, {5, 0, 0},   SE_BLAST_BODY, 3},
};
constexpr _MK_EFF_WZDMG_EXP_ARRAY eff_wzdmg_lastexp_normal[] = {
    {80, PTCL_BLAST,        19, 9,  {0, 0, -5}},
    {81, PTCL_BLAST_FIRE,   10, 9,  {-20, -5, -10}},
    {83, PTCL_BLAST_SPARKS, 10, 9,  {20, -2, -13}, SE_BLAST_LAST},
    {85, PTCL_FIREBALL,     10, 9,  {0, -25, -15}},
    {86, PTCL_BILLOW,       24, 10, {-5, -35, -20}},
    {87, PTCL_FIREBALL,     12, 9,  {5, -120, -13}},
};
constexpr _MK_EFF_WZDMG_EXP_ARRAY eff_wzdmg_lastexp_water[] = {
    {80, PTCL_WATER_BLAST,  12, 8, {0, 0, -5}, SE_BLAST_LAST},
    {81, PTCL_WATER_COLUMN, 10, 7, {0, 30, -15}},
    {84, PTCL_SPLASH,       7,  7, {0, 30, -8}},
};
constexpr _MK_EFF_WZDMG_EXP_ARRAY eff_wzdmg_lastexp_HEB[] = {
    {80, PTCL_BLAST,        18, 8,  {0, 0, -1}},
    {80, PTCL_BLAST_FIRE,   8,  8,  {0, -10, -8}},
    {81, PTCL_BLAST_SPARKS, 8,  8,  {0, -15, -13}, SE_BLAST_LAST},
    {83, PTCL_BILLOW,       14, 14, {-30, -10, -10}},
    {84, PTCL_BILLOW,       16, 14, {-5, -5, -25}},
    {85, PTCL_BILLOW,       15, 15, {30, -5, -10}},
    {87, PTCL_BILLOW,       14, 14, {10, -5, -40}},
    {88, PTCL_BILLOW,       13, 13, {-60, -3, -5}},
    {89, PTCL_BILLOW,       12, 9,  {-2, -2, -60}},
    {91, PTCL_BILLOW,       13, 12, {60, -3, -5}},
    {93, PTCL_FIREBALL,     7,  7,  {10, -3, -100}},
};
// clang-format on

struct _MK_EFF_WZDMG_SYS {
    _CTRL_WZ *wz;
    enum { kWhole, kRunning, kEnded } exp_step = kWhole;
    int exp_frm = 0;
    bool explarge = false;
    VECTOR wpos = {}; // where it bursts
    COORDPARAM ringprm = {};
    COORDINATE ringcrd = {};
    VECTOR ringcol = {};
    _MK_PLGT_STAT plgt_stat = {};
    int mplgt_idx = -1;
    int kibcnt = 0; // frames until the electric field shows again
    _paxWEffBLUR *pBlur[2] = {};
    float blurPow = 0;
};

// The point of a part that is nearest to the camera: what burns in its middle would be hidden. And the one
// that is farthest, where smoke hides nothing.
constexpr float kOutside = 1.2f;
VECTOR surface_of(const _CTRL_WZ *wz, int part) {
    const VECTOR &ball = wz->part_sphere[part];
    return ball + GmUnit(Cmn_Cam_Pos - ball) * (ball.w * kOutside);
}
VECTOR back_of(const _CTRL_WZ *wz, int part) {
    const VECTOR &ball = wz->part_sphere[part];
    return ball - GmUnit(Cmn_Cam_Pos - ball) * (ball.w * kOutside);
}

// ---- debris ----

VECTOR colour_of(int wztype) {
    const WZ_RECORD &machine = GmWzRecord(wztype);
    const VECTOR &own = std::ranges::find(machine.types, wztype, &TYPE::type)->debris;
    VECTOR colour = own.x > 0 ? own : machine.debris;
    colour.w = 1;
    return colour;
}

// An explosion throws it with a force of 1 either way.
_MK_EFF_PIECE_SYS thrown_piece(const _CTRL_WZ *wz, float sideways, float upwards) {
    constexpr int kLife = 150;
    constexpr float kGravity = .8f;
    const auto level = [=] { return sideways * float(std::rand() % 256 / 2 - 64); };
    return {kLife,
            colour_of(wz->wztype),
            {0, kGravity, 0, 0},
            {level(), -upwards * float(std::rand() % 32), level(), 0}};
}

bool make_piece(const _MK_EFF_PIECE_SYS &piece, const VECTOR &pos, float size) {
    size *= float(1 + std::rand() % 4);
    const COORDPARAM prm = mkPlace(pos, {size, size, size, 1});
    return GmkMakeEffect(EFF_PIECE, &prm, nullptr, &piece, nullptr);
}

// ---- sparks and shocks ----

void make_lightning(_CTRL_WZ *wz, int part, float size, const VECTOR &col) {
    const _MK_EFF_LIGHTNING bolt{std::rand() % kLightningPatterns, 30, size, size, col, kSilent, {}};
    GmkMakeEffect(EFF_LIGHTNING, &kMkIdentity, GmGetWzCoordinate(wz, part), &bolt, wz);
}

constexpr int kLowPercent = 30; // Above that no machine shows how much life it has left.

// The less life a machine has left, the thicker it smokes and the more it sparks, so that one sees it from
// afar, and by night. The player looks over his own machine's shoulder, and through its smoke.
void show_wounds(const _CTRL_WZ *wz) {
    constexpr float kLeast = .8f;
    const float thickest = wz->paxpad ? .12f : .3f, grows = wz->paxpad ? 0 : .8f;
    constexpr float kFar = 1500, kMost = 2.5f; // It is larger from farther away.
    const float wound = 1 - 100 * float(wz->life) / float(kLowPercent * wz->life_max);
    if (wound <= 0 || float(std::rand() % 1000) >= 1000 * thickest * wound)
        return;
    const float away = std::clamp(mkGetDistanceXZ(wz->worldpos, Cmn_Cam_Pos) / kFar, 1.f, kMost);
    const float size = (kLeast + grows * wound) * away;
    const int part = std::rand() % kPartFirstArm;
    const bool smokes = std::rand() % 3;
    const COORDPARAM prm = mkPlace(smokes ? back_of(wz, part) : surface_of(wz, part), {size, size, size, 0});
    mkMakeParticle(nullptr, &prm, {}, smokes ? PTCL_DAMAGE_SMOKE : PTCL_SPARKS, PTCLF_BURST);
}

void show_low_life(_CTRL_WZ *wz) {
    const auto now_and_then = [] { return std::rand() % 16 == 0; };
    if (100 * wz->life >= kLowPercent * wz->life_max)
        return;
    for (int n = now_and_then() ? std::rand() % 16 : 0; n; n--)
        make_lightning(wz, std::rand() % kWzParts, 4, {70, 64, 128, 160});
    for (int n = now_and_then() ? std::rand() % 4 : 0; n; n--) {
        const float size = .5f + .1f * float(std::rand() % 10);
        const COORDPARAM prm = mkPlace(surface_of(wz, std::rand() % kWzParts), {size, size, size, 0});
        mkMakeParticle(nullptr, &prm, {}, std::rand() % 2 ? PTCL_DAMAGE_SMOKE : PTCL_SPARKS, PTCLF_BURST);
    }
}

void shock(_CTRL_WZ *wz, uint32_t cause) {
    for (int part = 0; part < kWzParts; part++)
        make_lightning(wz, part, 6, {160, 128, 64, 96});
    wz->effect_flag &= ~cause;
}

void show_shocks(_MK_EFF_OBJ *obj, _MK_EFF_WZDMG_SYS &w) {
    constexpr int kShockBeat = 5, kSoundBeat = 16; // frames
    _CTRL_WZ *const wz = w.wz;
    w.kibcnt = std::max(w.kibcnt - 1, 0);
    if (wz->effect_flag & kWzEffShocked && !w.kibcnt) {
        shock(wz, kWzEffShocked);
        w.kibcnt = kShockBeat;
        if (obj->frm % kSoundBeat == 0)
            mkPlaySound(SE_SHOCK, obj, wz->wzparam.trans);
    }
    if (wz->effect_flag & kWzEffWhipped)
        shock(wz, kWzEffWhipped);
}

// ---- the blur of a blast that is near ----

template <class ACT> void for_live_blurs(_MK_EFF_WZDMG_SYS &w, ACT act) {
    for (_paxWEffBLUR *blur : w.pBlur)
        if (blur && paxWinEffectFind(blur))
            act(*blur);
}

void end_blur(_MK_EFF_WZDMG_SYS &w) {
    for_live_blurs(w, [](_paxWEffBLUR &blur) { paxWinAutoEffectEnd(&blur, 0); });
    std::ranges::fill(w.pBlur, nullptr);
}

void start_blur(_MK_EFF_WZDMG_SYS &w) {
    constexpr float kStrongest = 7, kReach = 5000;
    const float distance = mkGetDistanceXZ(Cmn_Cam_Pos, w.wpos);
    if (distance >= kReach)
        return;
    w.blurPow = std::max(kStrongest * (1 - distance / kReach), kStrongest / 2);
    for (_paxWEffBLUR *&blur : w.pBlur)
        blur = reinterpret_cast<_paxWEffBLUR *>(
            paxWinAutoEffectStart(paxWinGetPointer(kMkNearWindow), kWEffBlur, nullptr, 0));
}

// The blur streams from a point above the blast.
void update_blur(_MK_EFF_WZDMG_SYS &w) {
    if (!w.pBlur[0] && !w.pBlur[1])
        return;
    w.blurPow -= w.blurPow > 2 ? .2f : .4f;
    if (w.blurPow <= 0)
        return end_blur(w);
    const VECTOR way = w.wpos - VECTOR{0, 400, 0, 0} - Cmn_Cam_Pos;
    VECTOR ang;
    mkCalcVec2Ang(ang, way);
    // One blurs what the other has shown. At half the length, its copies fall between the other's.
    for_live_blurs(w, [&](_paxWEffBLUR &blur) {
        blur.nBlur = 8;
        blur.pow = &blur == w.pBlur[0] ? w.blurPow : w.blurPow / 2;
        blur.rotX = mkWrapAngle(ang.x - Cmn_Cam_Ang.x) * (sceVu0Dot(gmkCamDir, way) < 0 ? -1 : 1);
        blur.rotY = mkWrapAngle(ang.y - Cmn_Cam_Ang.y);
    });
}

// ---- the explosion ----

void ripple_now_and_then(const _CTRL_WZ *wz) {
    VECTOR surface;
    if (!giIsWaterGround(wz->grd_info) || std::rand() % 10 ||
        !mkFindWater(surface, wz->wzparam.trans - VECTOR{0, 300, 0, 0},
                     wz->foot_worldpos[1] + VECTOR{0, 100, 0, 0}))
        return;
    const float heading = float(std::rand() % 360) * kMkRadians, size = .01f * float(std::rand() % 100);
    mkMakeRing(mkPlace(surface, {}, {0, heading, 0, 0}), {MODEL_RIPPLE,
                                                          {size, size, size, 0},
                                                          {.02f, .02f, .02f, 0},
                                                          {.5f, .5f, .5f, .5f},
                                                          {-.015f, -.015f, -.015f, 0}});
}

void start_explosion(_MK_EFF_WZDMG_SYS &w) {
    w.exp_step = w.kRunning;
    w.exp_frm = 0;
    w.explarge = std::rand() % 4 == 0;
}

// It bursts where it has come to lie.
void place_blast(_MK_EFF_WZDMG_SYS &w) {
    w.wpos = w.wz->worldpos;
    w.ringprm = mkPlace(w.wpos - VECTOR{0, 30, 0, 0});
    paxCrdInit(nullptr, &w.ringcrd, &w.ringprm);
    w.ringcol = {1, .6f, .4f, 1.6f};
    w.plgt_stat = {w.wpos - VECTOR{0, 500, 0, 0}, {4, 3.9f, 3.7f, 0}, 3000, 1};
    w.mplgt_idx = GmkGetMPLgtIndex();
}

void light_fires(_MK_EFF_OBJ *obj, const _MK_EFF_WZDMG_SYS &w, Fires fires, bool on_body) {
    for (const auto &fire : fires) {
        if (fire.frm != w.exp_frm)
            continue;
        const VECTOR pos = on_body ? surface_of(w.wz, fire.obj_no) : w.wz->worldpos;
        const COORDPARAM prm = mkPlace(pos, {fire.width, fire.width, fire.depth, 0});
        mkMakeParticle(nullptr, &prm, {fire.ofs[0], fire.ofs[1], fire.ofs[2], 0}, fire.eff_no,
                       PTCLF_BURST | PTCLF_ALWAYS | PTCLF_IMPORTANT);
        if (fire.se_no != kSilent) // The next machine may take its slot while the last blast still sounds.
            mkPlaySound(fire.se_no, obj, on_body ? w.wz->worldpos : w.wpos);
    }
}

// The blast hurts the other side's machines, and nobody is to blame for that. Other blows of the frame are
// waiting in the same table.
void hurt_neighbours(_CTRL_WZ *wz) {
    constexpr float kRadius = 400;
    constexpr int kDamage = 400, kStagger = 100;
    const int others = bul_hit_array_tmp.num;
    const ISH_BLAST blast{wz->wzparam.trans, kRadius, 0, 0, WP_UNIT_EXPLOSION, 0, wz, nullptr};
    giBombWzMapSphereAtari(&blast);
    for (_MK_BUL_HIT_STATUS &hit : std::span(bul_hit_array_tmp.begin() + others, bul_hit_array_tmp.end())) {
        hit.pow = kDamage;
        hit.pow_accm = kStagger;
        hit.bul_kind = WP_NO_ATTACKER;
        hit.user_wz = nullptr;
        hit.user_unit = nullptr;
    }
}

void kick_camera(const VECTOR &from) {
    constexpr float kHardest = 16, kReach = 1500;
    const VECTOR way = Cmn_Cam_Pos - from;
    GmKickCamera(GmUnit(way) * (kHardest * std::max(1 - GmLength(way) / kReach, 0.f)));
}

void blast(_MK_EFF_WZDMG_SYS &w) {
    constexpr int kPieces = 32;
    if (w.exp_frm == kBlastFrame) {
        start_blur(w);
        GmkMakePressureWave(w.wpos, 600); // It runs ahead of the fire.
        kick_camera(w.wpos);
        for (int i = 0; i < kPieces; i++)
            make_piece(thrown_piece(w.wz, 1, 1), w.wz->worldpos - VECTOR{0, 100, 0, 0}, 1);
    }
    if (w.exp_frm == kHurtFrame)
        hurt_neighbours(w.wz);
    w.ringprm.scale += VECTOR{8, 0, 8, 0};
    w.ringcol.w = std::max(w.ringcol.w - .1f, 0.f);
    mkSetMPLgt(w.mplgt_idx, w.plgt_stat, nullptr);
    for (int c = 0; c < 3; c++)
        w.plgt_stat.col[c] = std::max(w.plgt_stat.col[c] - .2f, 0.f);
}

// A wreck burns more and more fiercely until it bursts, which warns whoever is near.
void burn(const _CTRL_WZ *wz, int frame) {
    constexpr int kBeat = 5; // frames between two flames
    constexpr float kLeast = .8f, kGrows = 1.4f;
    if (frame % kBeat)
        return;
    const float size = kLeast + kGrows * float(frame) / kBlastFrame;
    const COORDPARAM prm = mkPlace(surface_of(wz, std::rand() % kWzParts), {size, size, 1, 0});
    mkMakeParticle(nullptr, &prm, {}, PTCL_BLAST_FIRE, PTCLF_BURST);
}

void run_explosion(_MK_EFF_OBJ *obj, _MK_EFF_WZDMG_SYS &w) {
    _CTRL_WZ *const wz = w.wz;
    const bool giant = wz->wztype == kWzHEBA1;
    w.exp_frm++;
    if (w.exp_frm == kBlastFrame)
        place_blast(w);
    light_fires(obj, w, giant ? Fires(eff_wzdmg_exp_array_HEB) : eff_wzdmg_exp_array, true);
    light_fires(obj, w,
                giIsWaterGround(wz->grd_info) ? Fires(eff_wzdmg_lastexp_water)
                : giant || w.explarge         ? Fires(eff_wzdmg_lastexp_HEB)
                                              : eff_wzdmg_lastexp_normal,
                false);
    if (w.exp_frm >= kBlastFrame) {
        blast(w);
    } else {
        burn(wz, w.exp_frm);
        show_wounds(wz);
    }
    if (w.exp_frm < kEndFrame && GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER))
        return ripple_now_and_then(wz);
    GmkReleaseMPLgtIndex(std::exchange(w.mplgt_idx, -1));
    w.exp_step = w.kEnded;
    wz->effect_flag |= kWzEffExploded;
    if (GmStageFlg & STG_GAME_OVER)
        wz->status |= kWzStopped;
}

void mkEffWZDmg_Main(_MK_EFF_OBJ *obj, _MK_EFF_WZDMG_SYS &w) {
    _CTRL_WZ *const wz = w.wz;
    if (w.exp_step == w.kRunning) {
        run_explosion(obj, w);
    } else if (w.exp_step == w.kEnded) { // the machine has had a frame to take the signal back
        w.exp_step = w.kWhole;
    } else if (wz->effect_flag & kWzEffExplode && !(wz->status & kWzStopped) &&
               GmStageFlg & (STG_BATTLE | STG_GAME_OVER)) {
        start_explosion(w);
    } else if (!(wz->status & kWzStopped)) {
        show_wounds(wz);
        show_low_life(wz);
        if (wz->life > 0)
            show_shocks(obj, w);
    }
    update_blur(w);
    if (wz->status & kWzDead && !(wz->status & kWzExploding) && wz != GmCtrlWzWork[kPlayerSlot])
        ripple_now_and_then(wz);
}

void mkEffWZDmg_Draw(_MK_EFF_OBJ *, _MK_EFF_WZDMG_SYS &w) {
    if (w.exp_step == w.kRunning && w.exp_frm >= kBlastFrame)
        mkDrawModel(MODEL_SHOCK_RING, &w.ringcrd, w.ringcol);
}

void mkEffWZDmg_Pause(_MK_EFF_OBJ *, _MK_EFF_WZDMG_SYS &w) {
    for_live_blurs(w, [](_paxWEffBLUR &blur) { blur.pow = 0; });
}

void mkEffWZDmg_Delete(_MK_EFF_OBJ *obj, _MK_EFF_WZDMG_SYS &w) {
    GmkReleaseMPLgtIndex(w.mplgt_idx);
    end_blur(w);
    CikSE_breakoff(mkSoundKey(obj));
}

} // namespace

int mkEffWZDmg(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_WZDMG_SYS>(obj, proc,
                                            {.persistent = true,
                                             .main = mkEffWZDmg_Main,
                                             .draw = mkEffWZDmg_Draw,
                                             .remove = mkEffWZDmg_Delete,
                                             .pause = mkEffWZDmg_Pause});
}

void GmkMakePressureWave(const VECTOR &pos, float radius) {
    constexpr float kRadiusAtSizeOne = 31.5f, kUpwards = kMkPi / 2;
    const float size = radius / kRadiusAtSizeOne;
    const VECTOR foot = {pos.x, giGetYGround(pos.x, pos.z), pos.z, 1};
    if (foot.y - pos.y > radius / 2) // It runs along the ground, and doesn't get there.
        return;
    const COORDPARAM prm = mkPlace(foot, {size, size, size, 0}, {kUpwards, 0, 0, 0});
    const _MK_EFF_BULLET_HIT wave{true};
    GmkMakeEffect(EFF_BULLET_HIT, &prm, nullptr, &wave, nullptr);
}

_MK_EFF_OBJ *mkMakeWZDamage(_CTRL_WZ *wz) {
    const _MK_EFF_WZDMG_SYS work{wz};
    wz->effect_flag = 0;
    return GmkMakeEffect(EFF_WZ_DMG, &kMkIdentity, nullptr, &work, wz);
}

int GmkMakeWzBrokenParts(_CTRL_WZ *wz, int objno) {
    if (!wz)
        return -1;
    const VECTOR pos = mkWorldPos(mkObject(wz->px3model, objno)->pCrd);
    const COORDPARAM prm = mkPlace(pos, {4, 4, 4, 0});
    bool made = mkMakeParticle(nullptr, &prm, {}, PTCL_SPARKS, PTCLF_BURST | PTCLF_ALWAYS);
    for (const float drag : {-.1f, .1f}) {
        _MK_EFF_PIECE_SYS piece = thrown_piece(wz, .3f, .5f);
        piece.spdaccl.x = piece.spdaccl.z = drag;
        piece.bSmoke = drag < 0;
        piece.ptcl_idx = PTCL_SMOKE_TRAIL;
        piece.ptcl_scl = {.5f, .5f, .5f, 0};
        made |= make_piece(piece, pos, .6f);
    }
    if (made)
        CikSE_on2(SE_BLAST_BODY, 0, &pos.x, nullptr);
    return made ? 0 : -1;
}
