// The chained hammer and the heated whip. Both fly from the hand towards a point, rest at full reach, and are
// pulled back; the line from the hand to their tip is what strikes.
#include "prg/gm/weapon/gmkkinds.h"
#include "prg/gm/weapon/gmkstrike.h"
#include <algorithm>

namespace {

// What it tells its unit, in `effect_flag`.
struct SIGNALS {
    uint32_t out, hit, returns, back;
};

constexpr SIGNALS kHammerSignals{kWzEffHammerOut, kWzEffHammerHit, kWzEffHammerReturns, kWzEffHammerBack};
constexpr SIGNALS kWhipSignals{kWzEffWhipOut, kWzEffWhipHit, kWzEffWhipReturns, kWzEffWhipBack};

// clang-format off
// The hammer's four nozzles, from its head.
constexpr VECTOR tavhmr_ofsbnr_f[] = {{9, -0.3, -21.6}, {-5.4, -0.3, -21.6}, {9, 15.4, -17.6}, {-5.4, 15.4, -17.6}};
constexpr VECTOR tavhmr_ofsbnr_b[] = {{9, 4, -41}, {-5.4, 4, -41}, {9, 18.5, -37}, {-5.4, 18.5, -37}};
// clang-format on

// Objects of the thrower's model, which it doesn't show while the hammer is out.
constexpr int kHammerHead = 4, kHammerChain = 5;

constexpr int kLinks = 92; // at full reach
constexpr int kBends = 3;
constexpr int kWhipFlashes = 6; // frames

enum STEP { kOut, kReturning, kBack };

struct _MK_EFF_CHAIN_SYS {
    const _MK_EFF_CHAIN_PRIM *prim;
    SIGNALS signals;
    _CTRL_WZ *wz;
    VECTOR target;
    VECTOR basepos[kBends]; // how far the chain lies off the line, at even distances

    STEP step;
    MATRIX flight; // at the hand, with z towards the target; it follows the hand only on the way back
    VECTOR top;    // the tip in that
    float spdwrk, distwrk;
    int waitwrk;
    int pow;
    bool struck;
    bool wet;      // the hammer has passed a water surface
    float water_y; // of that surface
    int flsh;      // the whip flashes for a moment after its first hit
    _MK_SPLINE spl{kBends + 2, 2 * kLinks, nullptr, nullptr, 0}; // from the hand to the tip

    VECTOR tip() const { return GmPlace(flight, top); }
    MK_POWER power() const { return {prim->kind, pow, prim->pow_accm, {wz}}; }
};
using CHAIN = _MK_EFF_CHAIN_SYS;

void signal(const CHAIN &work, uint32_t flags) {
    const SIGNALS &all = work.signals;
    work.wz->effect_flag = (work.wz->effect_flag & ~(all.out | all.hit | all.returns | all.back)) | flags;
}

void aim(_MK_EFF_OBJ *obj, CHAIN &work) {
    work.flight = mkFrameTowards(mkWorldPos(&obj->crd), work.target);
}

bool make(_MK_EFF_OBJ *obj, CHAIN &work) {
    if (mkCreateSpline(&work.spl) < 0)
        return false;
    work.spdwrk = work.prim->spd;
    work.distwrk = work.prim->dist;
    work.waitwrk = work.prim->wait;
    work.pow = work.prim->pow;
    aim(obj, work);
    signal(work, work.signals.out);
    return true;
}

void remove(_MK_EFF_OBJ *, CHAIN &work) {
    mkReleaseSpline(&work.spl);
    signal(work, work.signals.back);
}

// ---- the flight ----

void place_tip(CHAIN &work, float z, BOW bow) {
    const float arc = z * (work.distwrk - z);
    work.top = {bow.aside * arc, -bow.up * arc, z, 1};
}

void shiver(CHAIN &work) {
    for (VECTOR &bend : work.basepos)
        bend = {rand() % 100 * 0.06f - 0.04f, rand() % 100 * 0.06f - 0.04f};
}

void start_return(_MK_EFF_OBJ *obj, CHAIN &work, const VECTOR &from) {
    work.target = from;
    aim(obj, work);
    work.distwrk = mkGetDistance(work.flight[3], from);
    work.top = {0, 0, work.distwrk, 1};
    work.step = kReturning;
    signal(work, work.signals.returns | (work.struck ? work.signals.hit : 0));
}

void fly_out(_MK_EFF_OBJ *obj, CHAIN &work) {
    constexpr float kStraightens = 0.86, kSlowest = 0.2;
    for (VECTOR &bend : work.basepos)
        bend = bend * kStraightens;
    place_tip(work, std::min(work.top.z + work.spdwrk, work.distwrk), work.prim->bow);
    work.spdwrk = std::max(work.spdwrk + work.prim->accl, kSlowest * work.prim->spd);
    if (work.top.z < work.distwrk)
        return;
    if (--work.waitwrk > 0)
        shiver(work);
    else
        start_return(obj, work, work.tip());
}

void pull_back(_MK_EFF_OBJ *obj, CHAIN &work) {
    const RETURN &how = work.struck ? work.prim->after_hit : work.prim->empty;
    shiver(work);
    place_tip(work, std::max(work.top.z - how.spd * work.prim->spd, 0.f), how.bow);
    aim(obj, work);
    if (work.top.z == 0)
        work.step = kBack;
    signal(work, work.step == kBack ? work.signals.back : work.signals.returns);
}

// False once it is back.
bool fly(_MK_EFF_OBJ *obj, CHAIN &work) {
    if (work.step == kBack) {
        obj->flg |= EFFF_FINISHED;
        return false;
    }
    (work.step == kOut ? fly_out : pull_back)(obj, work);
    return true;
}

void draw_links(_MK_EFF_OBJ *obj, CHAIN &work, int link) {
    _MK_SPLINE &spl = work.spl;
    const VECTOR hand = mkWorldPos(&obj->crd), tip = work.tip();
    const MATRIX line = mkFrameTowards(hand, tip);
    const float length = mkGetDistance(hand, tip);
    spl.pos_base[0] = hand;
    for (int i = 1; i <= kBends; i++)
        spl.pos_base[i] =
            GmPlace(line, {work.basepos[i - 1].x, work.basepos[i - 1].y, i * length / (kBends + 1)});
    spl.pos_base[kBends + 1] = tip;

    const float links =
        std::clamp(kLinks * length / std::max(work.distwrk, 1.f), 4.f * spl.nbase, float(spl.ndiv));
    spl.ntotal = mkCalcSpline(spl.pos_base, spl.pos_buf, spl.nbase, int(links));
    for (int i = 1; i < spl.ntotal; i++)
        mkDrawModel(link, mkFrame(spl.pos_buf[i], mkAnglesOf(spl.pos_buf[i] - spl.pos_buf[i - 1])));
}

// ---- the hammer ----

void mkEffTavHmr_WaterHit(const VECTOR &pos) {
    mkBurst(PTCL_SPLASH, pos, {0.6, 1, 1.5});
    mkBurst(PTCL_SPLASH, pos, {0.4, 0.8, 1.2});
    mkPlaySound(SE_BIG_SPLASH, nullptr, pos);
}

void mkEffTavHmr_GroundHit(const VECTOR &pos) {
    mkBurst(PTCL_GROUND_HIT, pos, {1.2, 1, 1.8});
    mkBurst(PTCL_GROUND_HIT, pos, {2.2, 1.6, 2});
    mkPlaySound(giGetGroundInfoXZ(pos.x, pos.z) == kGroundPrints ? SE_SAND_STEP : SE_SLAM, nullptr, pos);
}

void mkEffTavHmr_ObjHit(const MK_CONTACT &contact) {
    const COORDPARAM prm = mkPlace(contact.cp, mkUniform(1), mkAnglesOf(contact.vh));
    mkMakeRing(prm, mkHitRing(MODEL_GLOW, {1, 1, 0.1}, 0.2, 1));
    mkMakeRing(prm, mkHitRing(MODEL_RING, mkUniform(4), 0.5, 1));
    mkPlaySound(SE_SLAM, nullptr, contact.cp);
}

// Under a water surface, a hit on the ground is neither seen nor heard.
void show_hammer_hit(const CHAIN &work, const MK_CONTACT &contact) {
    if (contact.wz())
        return mkEffTavHmr_ObjHit(contact);
    if (work.wet && contact.cp.y > work.water_y)
        return;
    if (mkGroundHitKind(contact.cp) == kHitWater)
        mkEffTavHmr_WaterHit(contact.cp);
    else
        mkEffTavHmr_GroundHit(contact.cp);
}

// The hammer breaks through map objects, and loses a little of its power in each frame of that. A unit stops
// it. KEPT: so does the ground anywhere on its line, even behind a unit, which is then spared.
void mkEffTavHmr_Main(_MK_EFF_OBJ *obj, CHAIN &work) {
    constexpr float kDivPow = 0.98;
    if (!fly(obj, work) || work.step != kOut)
        return;
    const VECTOR origin = work.flight[3], head = work.tip();
    MK_CONTACT contact = mkFindContact(origin, head, {work.wz}, kBulNoUnits | kBulNoMap);
    if (contact.what == kStruckNothing)
        contact = mkFindContact(origin, head, {work.wz}, kBulNoGround | (work.wet ? uint32_t{kBulNoMap} : 0));
    if (contact.what == kStruckNothing)
        return;

    if (contact.on_water()) {
        work.wet = true;
        work.water_y = contact.cp.y;
        mkEffTavHmr_WaterHit(contact.cp);
        return;
    }
    if (contact.what == kStruckMap) {
        mkDamageMap(contact, work.power());
        work.pow = int(work.pow * kDivPow);
    } else {
        work.struck = true;
        start_return(obj, work, contact.cp);
        show_hammer_hit(work, contact);
    }
    GmkMakeHitBulletStatus(mkHitRecord(contact, work.power(), head - origin));
}

bool has_head(const _CTRL_WZ *wz) {
    return GmWzInfo[wz->wztype].far.has(WP_TAV_HAMMER);
}

void show_in_hand(_CTRL_WZ *wz, bool shown) {
    for (const int objno : {kHammerHead, kHammerChain}) {
        uint32_t &flg = wz->px3model->pObj[objno].flg;
        flg = shown ? flg | kPx3Shown : flg & ~kPx3Shown;
    }
}

bool mkEffTavHmr_Make(_MK_EFF_OBJ *obj, CHAIN &work) {
    if (has_head(work.wz))
        show_in_hand(work.wz, false);
    return make(obj, work);
}

void mkEffTavHmr_Delete(_MK_EFF_OBJ *obj, CHAIN &work) {
    if (has_head(work.wz))
        show_in_hand(work.wz, true);
    remove(obj, work);
}

void mkEffTavHmr_Draw(_MK_EFF_OBJ *obj, CHAIN &work) {
    draw_links(obj, work, MODEL_CHAIN_LINK);
    if (!has_head(work.wz))
        return;
    const VECTOR ang = mkAnglesOf(work.flight[2]);
    const MATRIX head = mkFrame(work.tip(), {ang.x + kMkPi, ang.y});
    mkDrawWzObject(work.wz, kHammerHead, head);

    // Its rockets push it out, and then back.
    const bool out = work.step == kOut;
    for (const VECTOR &nozzle : out ? tavhmr_ofsbnr_f : tavhmr_ofsbnr_b) {
        MATRIX flame = mkFrame(nozzle, out ? VECTOR{kMkPi, 0, kMkPi} : VECTOR{kMkPi, kMkPi, 0});
        const auto flicker = [](float least) { return least + 0.002f * (rand() % 100); };
        paxVu0ScaleMatrix(flame, flame, {flicker(0.6), flicker(0.6), flicker(0.4)});
        sceVu0MulMatrix(flame, head, flame);
        for (int i = 0; i < 2; i++)
            mkDrawModel(MODEL_FLAME_HAMMER, flame);
    }
}

// ---- the whip ----

// The whip strikes in every frame, on the way back too, and from its first hit on it writes a record in each.
void mkEffEmberLash_Main(_MK_EFF_OBJ *obj, CHAIN &work) {
    if (!fly(obj, work))
        return;
    const VECTOR origin = work.flight[3], tip = work.tip();
    const MK_CONTACT contact = mkFindContact(origin, tip, {work.wz});
    mkDamageMap(contact, work.power());
    if (contact.wz())
        contact.wz()->effect_flag |= kWzEffWhipped;
    if (contact.what != kStruckNothing && !work.struck) {
        work.struck = true;
        work.flsh = kWhipFlashes;
        if (work.step == kOut)
            start_return(obj, work, tip);
        mkMakeRing(mkPlace(contact.cp, mkUniform(1), mkAnglesOf(tip - origin)),
                   mkHitRing(MODEL_GLOW, mkUniform(0.4), 0));
        mkPlaySound(SE_SHOCK, nullptr, contact.cp);
    }
    if (work.struck)
        GmkMakeHitBulletStatus(mkHitRecord(contact, work.power(), tip - origin));
    work.flsh -= work.flsh > 0;
}

void mkEffEmberLash_Draw(_MK_EFF_OBJ *obj, CHAIN &work) {
    draw_links(obj, work, work.flsh % 2 ? MODEL_HOT_WHIP_LINK : MODEL_WHIP_LINK);
}

int fling(MK_KIND kind, COORDINATE *hand, const CHAIN &chain) {
    const COORDPARAM prm = mkPlace(chain.prim->root);
    return GmkMakeEffect(kind, &prm, hand, &chain, chain.wz) ? 0 : -1;
}

} // namespace

int GmkMakeHalvekHammer(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos) {
    const auto bend = [](int wide, int high) {
        return VECTOR{float(rand() % wide - wide / 2), float(rand() % high - high / 2)};
    };
    return fling(EFF_TAV_HMR, super,
                 {GmkWeapon(WP_TAV_HAMMER)->chain,
                  kHammerSignals,
                  wz,
                  world_target_pos,
                  {bend(120, 100), bend(120, 80), bend(140, 160)}});
}

int GmkMakeEmberLash(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos, int kind) {
    const WEAPON *whip = GmkWeapon(kind);
    if (!whip || whip->thrown != THROWN::lash)
        return -1;
    return fling(EFF_EMBER_LASH, super,
                 {whip->chain, kWhipSignals, wz, world_target_pos, {{60, -50}, {-10, 20}, {20, -10}}});
}

int mkEffTavHmr(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<CHAIN>(obj, proc,
                                {.make = mkEffTavHmr_Make,
                                 .main = mkEffTavHmr_Main,
                                 .draw = mkEffTavHmr_Draw,
                                 .remove = mkEffTavHmr_Delete});
}

int mkEffEmberLash(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<CHAIN>(
        obj, proc,
        {.make = make, .main = mkEffEmberLash_Main, .draw = mkEffEmberLash_Draw, .remove = remove});
}
