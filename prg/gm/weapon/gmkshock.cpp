// Weapons of light and current: a bolt of lightning, the electric field under an aircraft, and the blind.
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/machines/machine.h"
#include "prg/gm/weapon/gmkkinds.h"
#include "prg/gm/weapon/gmkstrike.h"
#include <algorithm>

namespace {

// ---- lightning ----

enum WAY { kUp, kDown, kLeft, kRight };

// One tile of a bolt.
struct _MK_EFF_LIGHTNING_ARRAY {
    // Indexes lightning_tex0, so it has to stay within 0 to 3.
    int nPtn;         // its texture
    // A tile shows while start <= frm < start + frame: {2, 1, 2, ...} is seen in frames 1 and 2.
    int start, frame; // when it is first shown, and for how long
    int turns;        // quarters by which the texture is turned
    // The last tile's value has no effect, as no tile follows it.
    WAY next;         // where the next tile lies
    bool mirrored;
};

// clang-format off
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_00[] = {
    {1, 1, 3, 0, kLeft}, {2, 1, 2, 2, kUp}, {3, 2, 3, 0, kLeft}, {1, 3, 3, 2, kUp},
    {3, 3, 2, 3, kRight}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_01[] = {
    {1, 0, 3, 2, kUp}, {3, 0, 3, 0, kLeft}, {2, 0, 3, 3, kDown}, {0, 1, 3, 0, kDown},
    {1, 1, 3, 1, kLeft}, {2, 1, 3, 2, kUp}, {3, 2, 3, 0, kLeft}, {2, 2, 3, 2, kUp}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_02[] = {
    {0, 0, 3, 1, kRight}, {1, 0, 3, 0, kDown}, {3, 1, 3, 2, kRight}, {2, 1, 3, 0, kDown},
    {0, 2, 3, 0, kDown}, {3, 2, 3, 1, kLeft}, {2, 3, 3, 3, kDown}, {1, 3, 3, 2, kRight},
    {2, 4, 3, 0, kDown}, {3, 4, 3, 2, kRight}, {2, 5, 3, 1, kUp}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_03[] = {
    {2, 0, 4, 0, kRight, true}, {1, 0, 4, 0, kDown}, {3, 1, 4, 2, kRight}, {1, 1, 4, 1, kUp},
    {2, 2, 4, 3, kRight}, {3, 2, 4, 1, kUp}, {1, 3, 4, 1, kLeft}, {3, 3, 4, 3, kDown}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_04[] = {
    {0, 0, 3, 0, kUp}, {2, 1, 3, 0, kLeft}, {1, 2, 3, 2, kUp}, {2, 3, 3, 3, kRight},
    {3, 4, 3, 1, kUp}, {3, 5, 3, 0, kRight, true}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_05[] = {
    {3, 0, 3, 0, kDown, true}, {0, 0, 3, 0, kDown}, {2, 1, 3, 2, kRight}, {1, 1, 3, 0, kDown},
    {3, 2, 3, 2, kLeft, true}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_06[] = {
    {2, 0, 3, 0, kDown}, {1, 0, 3, 2, kRight}, {0, 0, 2, 1, kRight}, {3, 1, 3, 1, kUp},
    {0, 1, 2, 0, kUp}, {1, 1, 3, 0, kLeft}, {2, 2, 2, 2, kUp}, {3, 2, 3, 0, kLeft},
    {1, 2, 3, 2, kUp}, {3, 3, 2, 3, kRight}};
constexpr _MK_EFF_LIGHTNING_ARRAY eff_lightning_07[] = {
    {3, 0, 3, 0, kLeft}, {1, 0, 3, 2, kUp}, {0, 1, 3, 0, kUp}, {2, 1, 3, 0, kLeft},
    {3, 2, 3, 3, kDown}, {1, 2, 3, 1, kLeft}, {0, 3, 3, 1, kLeft}, {2, 3, 3, 3, kUp}};
// clang-format on
constexpr std::span<const _MK_EFF_LIGHTNING_ARRAY> lightning_array[kLightningPatterns] = {
    eff_lightning_00, eff_lightning_01, eff_lightning_02, eff_lightning_03,
    eff_lightning_04, eff_lightning_05, eff_lightning_06, eff_lightning_07};

constexpr const char *lightning_xts_strid[] = {"ESPARK00", "ESPARK01", "ESPARK02", "ESPARK03"};
// Filled by mkEffLightning_ProcInit and read by every bolt in mkEffLightning_Make, so the init has
// to run before the first bolt is made.
uint64_t lightning_tex0[std::size(lightning_xts_strid)];

// One bolt at work. Make lays its quads out once, in a flat space of their own. After that Main
// only switches them on and off and moves dispprm, and Draw places the whole set through dispcrd.
struct _MK_EFF_LIGHTNING_SYS {
    _MK_EFF_LIGHTNING data;
    std::span<const _MK_EFF_LIGHTNING_ARRAY> tiles;
    _paxPriGT4 *gt4;
    COORDPARAM dispprm = kMkIdentity; // the plane that it is drawn in, which faces the camera
    // Tied to dispprm in Make, so that what Main writes there reaches Draw.
    COORDINATE dispcrd;
    VECTOR world;
};

void mkEffLightning_ProcInit() {
    for (size_t i = 0; i < std::size(lightning_tex0); i++)
        lightning_tex0[i] = CmnGetXtsTex0(lightning_xts_strid[i], 1, 0);
}

// Turns the picture and not the quad, by handing the texture coordinates on from corner to corner.
// With one turn corner 0 takes those of corner 2, 2 those of 3, 3 those of 1, and 1 those of 0. It
// needs coordinates that are already set.
void turn_texture(_paxPriGT4 &quad, const _MK_EFF_LIGHTNING_ARRAY &tile) {
    std::array s{quad.s0, quad.s2, quad.s3, quad.s1}, t{quad.t0, quad.t2, quad.t3, quad.t1}; // round the quad
    // Reversing s alone swaps s0 with s1 and s2 with s3, which flips the picture sideways. This
    // comes before the turn, so the flip is along the texture's own axis.
    if (tile.mirrored)
        std::ranges::reverse(s);
    std::ranges::rotate(s, s.begin() + tile.turns);
    std::ranges::rotate(t, t.begin() + tile.turns);
    quad.s0 = s[0], quad.s2 = s[1], quad.s3 = s[2], quad.s1 = s[3];
    quad.t0 = t[0], quad.t2 = t[1], quad.t3 = t[2], quad.t1 = t[3];
}

bool mkEffLightning_Make(_MK_EFF_OBJ *obj, _MK_EFF_LIGHTNING_SYS &work) {
    const _MK_EFF_LIGHTNING &data = work.data;
    // The remainder is taken unsigned, so that a negative or too large number still picks one of
    // the patterns.
    work.tiles = lightning_array[unsigned(data.array) % kLightningPatterns];
    // The quads start hidden. Main shows each one when its time comes.
    _paxPriGT4 *quad = work.gt4 = _paxPriCreateGT4(int(work.tiles.size()), kMkPri3D & ~kPriDrawn);
    if (!quad)
        return false;
    // The steps stand in the order of WAY, which indexes them. Their w is 0, so a corner that
    // begins with w = 1 stays a point however many are added.
    const VECTOR across{data.width, 0}, down{0, data.height}, ways[] = {down * -1, down, across * -1, across};
    VECTOR corner{0, 0, 0, 1};
    // Each tile starts where the one before it pointed. In eff_lightning_00, counted in tiles, the
    // corners are (0, 0), (-1, 0), (-1, -1), (-2, -1) and (-2, -2).
    for (const _MK_EFF_LIGHTNING_ARRAY &tile : work.tiles) {
        quad->v0 = corner;
        quad->v1 = corner + across;
        quad->v2 = corner + down;
        quad->v3 = corner + across + down;
        mkSetTexture(*quad, lightning_tex0[tile.nPtn], kMkAdd);
        turn_texture(*quad, tile);
        mkSetColour(*quad++, data.col);
        corner += ways[tile.next];
    }
    paxCrdInit(nullptr, &work.dispcrd, &work.dispprm);
    // A random roll of -3.14 to 3.13, nearly a whole turn, so that one pattern doesn't look the
    // same each time. Main keeps it.
    work.dispprm.rotate.z = 0.01f * (rand() % 628) - 3.14f;
    work.world = mkWorldPos(&obj->crd);
    // A negative number means a silent bolt, and Delete tests for the same.
    if (data.se_no >= 0)
        mkPlaySound(data.se_no, obj, work.world);
    return true;
}

void mkEffLightning_Main(_MK_EFF_OBJ *obj, _MK_EFF_LIGHTNING_SYS &work) {
    bool over = true;
    _paxPriGT4 *quad = work.gt4;
    // All tiles are looked at before the bolt may end, since the last to start need not be the
    // last to go. In eff_lightning_00 the tile {1, 3, 3, ...} lasts until frame 6, but the final
    // one only until 5.
    for (const _MK_EFF_LIGHTNING_ARRAY &tile : work.tiles) {
        const bool gone = obj->frm >= tile.start + tile.frame;
        quad++->flg = obj->frm >= tile.start && !gone ? kMkPri3D : kMkPri3D & ~kPriDrawn;
        over &= gone;
    }
    if (over)
        obj->flg |= EFFF_FINISHED;
    // The speed is in the space of the parent, so the bolt drifts along with whatever carries it.
    obj->prm.trans += work.data.spd;
    work.world = mkPointIn(obj->crd.super, obj->prm.trans);
    // Pulled towards the camera by data.dist from its true place, then given the camera's pitch
    // and yaw, so that the flat tiles face the viewer.
    work.dispprm.trans = work.world + mkDirection(work.world, Cmn_Cam_Pos) * work.data.dist;
    work.dispprm.rotate = {Cmn_Cam_Ang.x, Cmn_Cam_Ang.y, work.dispprm.rotate.z};
}

void mkEffLightning_Draw(_MK_EFF_OBJ *, _MK_EFF_LIGHTNING_SYS &work) {
    paxCrdSetYXZ(&work.dispcrd);
    paxPriCoord(&work.dispcrd);
    paxPriAdd(work.gt4, int(work.tiles.size()));
}

void mkEffLightning_Delete(_MK_EFF_OBJ *obj, _MK_EFF_LIGHTNING_SYS &work) {
    if (work.data.se_no >= 0)
        CikSE_breakoff(mkSoundKey(obj));
    paxPriRelease(work.gt4);
}

// ---- the electric field ----

constexpr int kFieldUp = 30, kFieldFades = 130, kFieldOver = 149; // frames
constexpr int kCrackles = 10;                                     // every so many

struct _MK_EFF_BORVUSPARK_SYS {
    _ISH_THINKOBJ *unit;
    VECTOR pos;
    float light;
    // -1 stands for no light, which mkColourLight passes over.
    int mplgt_idx = -1;
};

bool mkEffBorvuSpark_Make(_MK_EFF_OBJ *obj, _MK_EFF_BORVUSPARK_SYS &work) {
    work.pos = mkWorldPos(&obj->crd);
    work.mplgt_idx = GmkGetMPLgtIndex();
    mkSetMPLgt(work.mplgt_idx, {{0, 0, 200, 1}, {}, 200, 1}, &obj->crd);
    return true;
}

// The blast only finds the units in the ball under the aircraft. Its records are then made into shocks, so
// that field units are spared.
void shock(const _MK_EFF_BORVUSPARK_SYS &work) {
    constexpr float kRadius = 250;
    constexpr int kDamage = 6, kStagger = 8; // in every frame
    // The blast adds its records behind those already in the table. Remembering the count keeps
    // the hits of other weapons from being rewritten below.
    const int before = bul_hit_array_tmp.num;
    // The centre lies one radius along +y from the aircraft, so the ball only touches it. Power
    // and stagger are 0 here, because the real values are written into the records afterwards.
    mkBlast(work.pos + VECTOR{0, kRadius, 0}, kRadius, {WP_ELECTRIC_FIELD, 0, 0, {nullptr, work.unit}},
            kSparesMap);
    for (_MK_BUL_HIT_STATUS &hit : std::span(bul_hit_array_tmp.begin() + before, bul_hit_array_tmp.end())) {
        // At one record a frame, a unit that stays inside from frame 30 to 148 takes 119 of them,
        // or 714 damage in all.
        hit.bul_kind = WP_NO_ATTACKER;
        hit.pow = kDamage;
        hit.pow_accm = kStagger;
        if (hit.wz)
            hit.wz->effect_flag |= kWzEffShocked;
    }
}

void mkEffBorvuSpark_Main(_MK_EFF_OBJ *obj, _MK_EFF_BORVUSPARK_SYS &work) {
    const int frm = obj->frm;
    // The field dies with its aircraft. The unit may be null, and then only the time ends it.
    if (frm >= kFieldOver || (work.unit && (work.unit->status & kThinkDestroyed))) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    work.pos = mkWorldPos(&obj->crd);
    // Reaches 2.8 after 7 frames at 0.4 each. From frame 130 it loses 0.2 a frame and is dark
    // after 14, before the effect ends.
    work.light = std::clamp(work.light + (frm < kFieldFades ? 0.4f : -0.2f), 0.f, 2.8f);
    // Once the field is up, every even frame is 3.5 times as bright: 9.8 against 2.8 at full
    // light, which makes it flicker.
    mkColourLight(work.mplgt_idx, mkUniform(work.light * (frm >= kFieldUp && frm % 2 == 0 ? 3.5f : 1)));
    if (frm == 1)
        mkBurst(PTCL_ELECTRIC_BURST, work.pos, mkUniform(6));
    // Sounds in frames 1, 11 and 21.
    if (frm < kFieldUp && frm % kCrackles == 1) // It can be heard before it strikes.
        mkPlaySound(SE_SHOCK, obj, work.pos);
    if (frm == kFieldUp)
        mkPlaySound(SE_FIELD, obj, work.pos);
    if (frm >= kFieldUp)
        shock(work);
}

// A glow that bursts when the field is up, and a crown of sparks that hangs from it.
void mkEffBorvuSpark_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BORVUSPARK_SYS &work) {
    constexpr int kDirections = 16, kSparksEach = 3;
    const int up = obj->frm - kFieldUp;
    const float faded = 0.1f * std::max(obj->frm - kFieldFades, 0);
    MATRIX glow = mkFrame(work.pos, Cmn_Cam_Ang);
    // The size is 1 until the field is up, leaps to 7.6 in frame 31, and shrinks by 0.4 a frame
    // until it is 1 again at frame 48.
    paxVu0ScaleMatrix(glow, glow, mkUniform(up > 0 ? std::max(8 - 0.4f * up, 1.f) : 1));
    // The strength climbs to 2 in ten frames. As it starts to fade from 2 and the sparks from 1,
    // the glow is still seen after they have gone at frame 140.
    mkDrawModel(MODEL_GLOW, glow, {1, 1, 1, std::min(0.2f * obj->frm, 2 - faded)});
    if (up <= 0 || faded >= 1)
        return;
    const auto width = [] { return 1.45f + 0.01f * (rand() % 10); };
    for (int i = 0; i < kDirections * kSparksEach; i++) {
        // The division by kSparksEach is in whole numbers, so three sparks in a row share a
        // direction: i = 7 gives 2, which is 45 degrees.
        MATRIX spark = mkFrame({}, {0, i / kSparksEach * 2 * kMkPi / kDirections, 0});
        // The sparks grow to full height in five frames. Width and model are drawn by lot at each
        // call, so the crown never stands still.
        paxVu0ScaleMatrix(spark, spark, {width(), std::min(0.3f * up, 1.5f), width()});
        // Takes the spark from the aircraft's space into the world, so the crown tilts with it,
        // while the glow always faces the camera.
        sceVu0MulMatrix(spark, obj->crd.workm, spark);
        mkDrawModel(MODEL_ELECTRIC_FIELD + rand() % 3, spark, {1, 1, 1, 1 - faded});
    }
}

void mkEffBorvuSpark_Delete(_MK_EFF_OBJ *obj, _MK_EFF_BORVUSPARK_SYS &work) {
    CikSE_off(SE_FIELD, mkSoundKey(obj));
    CikSE_breakoff(mkSoundKey(obj));
    GmkReleaseMPLgtIndex(work.mplgt_idx);
}

// ---- the blind: it does no harm, but washes the player's picture white, and the AI's eyes see nothing ----

struct _MK_EFF_BLIND_SYS {
    const _CTRL_WZ *wz;
    // x, y and z are the whiteness, w the density. Only w fades, and the flash is over when it is
    // used up.
    VECTOR col;
    _paxPriG4 *scrprim;
};

// Whoever of the other side faces the flash, and isn't behind anything, loses what it is locked on.
void dazzle(const _CTRL_WZ &by) {
    constexpr float kReach = 4000, kFacing = 0.5f; // 60 degrees to each side
    constexpr int kFrames = 120;
    for (_CTRL_WZ *wz : GmCtrlWzWork) {
        // The side is compared first, which also leaves out the one who fires.
        if (!GmWzIsAlive(wz) || wz->belong == by.belong)
            continue;
        const VECTOR to_flash = GmWzCentre(&by) - GmWzCentre(wz);
        // The line test comes last, so it is made only for units that are near enough and face the
        // flash.
        if (GmLength(to_flash) <= kReach &&
            sceVu0Dot(GmUnit(to_flash), GmFacing(wz->wzparam.rotate.y)) >= kFacing &&
            giIsLineFree(GmWzCentre(wz), GmWzCentre(&by), kObjNoObstacle))
            wz->dazzled = kFrames;
    }
}

// The nearer its unit is, and the more squarely that faces the camera, the stronger is the flash. From behind
// it hardly shines, so that whoever fires it sees what he has dazzled.
bool mkEffBlind_Make(_MK_EFF_OBJ *obj, _MK_EFF_BLIND_SYS &work) {
    constexpr float kAbsNear = 1500, kNearest = 250;
    const COORDPARAM &unit = work.wz->wzparam;
    // Negative when the unit looks towards the camera, since the two directions are then opposed.
    const float away = sceVu0Dot(mkHeadingOf(unit.rotate), gmkCamDir);
    const float shines = away < 0 ? -away : 0.1f * away;
    // Squarely from the front the strength is 1 at a distance of 1500, 0.5 at 3000, and at most 6
    // from 250 inwards.
    const float strength = shines * kAbsNear / std::max(mkGetDistanceXZ(unit.trans, Cmn_Cam_Pos), kNearest);
    // The result isn't limited here, only when drawn. At strength 6 the density is 918, and with 8
    // lost a frame it stays above the drawn limit of 232 for some 85 frames of fading. A near
    // flash is therefore longer, not just whiter.
    sceVu0ScaleVector(work.col, {128, 128, 128, 153}, strength);

    work.scrprim = mkCreateScreenQuad(kMkAdd);
    // Ring and dazzling come after this, so a flash that can't be shown dazzles nobody.
    if (!work.scrprim)
        return false;
    mkMakeRing(mkPlace({}, mkUniform(1), {0, kMkPi, 0}),
               {MODEL_GLOW, mkUniform(1), mkUniform(shines), {1, 1, 1, 2}, {-0.04, -0.04, -0.04, 0}, 2},
               &obj->crd, obj);
    dazzle(*work.wz);
    return true;
}

void mkEffBlind_Main(_MK_EFF_OBJ *obj, _MK_EFF_BLIND_SYS &work) {
    constexpr int kHolds = 30;
    constexpr float kFade = 8;
    if (work.col.w <= 0)
        obj->flg |= EFFF_FINISHED;
    else if (obj->frm >= kHolds)
        work.col.w -= kFade;
}

void mkEffBlind_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BLIND_SYS &work) {
    // The camera has to be tested before its mode is read. In that mode the player isn't blinded
    // by his own flash.
    if (obj->frm < 3 || !GmCtrlCameraWork ||
        (GmCtrlCameraWork->objective_view_mode && work.wz->workno == kPlayerSlot))
        return;
    constexpr float kWhitest = 128, kDensest = 232;
    const float white = std::min(work.col.x, kWhitest);
    mkSetColour(*work.scrprim, {white, white, white, std::min(work.col.w, kDensest)});
    paxPriAdd(work.scrprim, 1);
}

void mkEffBlind_Delete(_MK_EFF_OBJ *obj, _MK_EFF_BLIND_SYS &work) {
    mkEffDeleteObject3(obj);
    paxPriRelease(work.scrprim);
}

} // namespace

// Hangs the field on the given coordinate, which it follows as that moves. Returns 0, or -1 if no
// effect could be made.
int GmkMakeBorvuSpark(COORDINATE *super, _ISH_THINKOBJ *unit) {
    const _MK_EFF_BORVUSPARK_SYS field{unit};
    return GmkMakeEffect(EFF_BORVU_SPARK, &kMkIdentity, super, &field, unit) ? 0 : -1;
}

// Takes the first weapon of the unit's type that is a lamp, and places the flash by that weapon's
// own shot data. A unit without a lamp gets -1, the same as when the effect can't be made.
int GmkMakeBlind(_CTRL_WZ *wz) {
    constexpr int kLampJoint = 22;
    for (const WEAPON &weapon : GmWzRecord(wz->wztype).weapons)
        if (weapon.thrown == THROWN::lamp) {
            const _MK_EFF_BLIND_SYS blind{wz};
            return GmkMakeEffect(EFF_BLIND, &weapon.shot.prm, mkWzJoint(wz, kLampJoint), &blind, wz) ? 0 : -1;
        }
    return -1;
}

// Lightning alone has an init step, because its textures are shared by all bolts instead of
// belonging to one.
int mkEffLightning(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_LIGHTNING_SYS, _MK_EFF_LIGHTNING>(obj, proc,
                                                                   {.persistent = true,
                                                                    .init = mkEffLightning_ProcInit,
                                                                    .make = mkEffLightning_Make,
                                                                    .main = mkEffLightning_Main,
                                                                    .draw = mkEffLightning_Draw,
                                                                    .remove = mkEffLightning_Delete});
}

int mkEffBorvuSpark(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BORVUSPARK_SYS>(obj, proc,
                                                 {.make = mkEffBorvuSpark_Make,
                                                  .main = mkEffBorvuSpark_Main,
                                                  .draw = mkEffBorvuSpark_Draw,
                                                  .remove = mkEffBorvuSpark_Delete});
}

int mkEffBlind(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BLIND_SYS>(obj, proc,
                                            {.make = mkEffBlind_Make,
                                             .main = mkEffBlind_Main,
                                             .draw = mkEffBlind_Draw,
                                             .remove = mkEffBlind_Delete});
}
