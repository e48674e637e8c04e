// What is thrown: the cracker, the grenade and the chain of mines. Each flies a fixed arc in a frame that is
// aimed once, and is drawn with an object of its thrower's model.
#include "prg/gm/weapon/gmkhit.h"
#include "prg/gm/weapon/gmkkinds.h"

namespace {

// How large their explosions look.
constexpr float kSplashSize = 4, kCrackerSize = 8, kMineSize = 10, kAirBurstSize = 16, kGrenadeSize = 18;
constexpr int kCrackerBlasts = 4;
constexpr int kBlastBeat = 3; // frames from one blast of a cracker or a chain to the next

constexpr int kNoObject = -1;

struct FLIGHT {
    const _MK_EFF_THROWN_PRIM *prim;
    _CTRL_WZ *wz;
    int kind;
    int objno;
    MATRIX frame; // at its start, with z towards the aim point
    VECTOR top;   // where it is in that
    VECTOR lastpos;
    int lmtfrm;

    VECTOR pos() const { return GmPlace(frame, top); }
    MK_POWER power() const { return {kind, prim->pow, prim->pow_accm, {wz}}; }

    void move() {
        lastpos = pos();
        top.z += prim->spd;
        top.y = prim->slanty1 * top.z * top.z + prim->slanty2 * prim->dist * top.z;
    }
    // Where it is, turned by these angles.
    MATRIX turned(const VECTOR &ang) const {
        MATRIX lw;
        sceVu0MulMatrix(lw, frame, mkFrame(top, ang));
        return lw;
    }
    void draw(const MATRIX &lw) const {
        if (objno != kNoObject)
            mkDrawWzObject(wz, objno, lw);
    }
};

// As the thrower's own weapon of that sort. A machine without one throws `other`, and nothing is seen of it.
FLIGHT flight_of(_CTRL_WZ *wz, THROWN what, int other) {
    const _WZ_INFO &info = GmWzInfo[wz->wztype];
    for (const WZ_ARMS *arms : {&info.fix, &info.special})
        for (const int id : *arms)
            if (const WEAPON *row = GmkWeapon(id); row->thrown == what)
                return {row->flight, wz, id, row->object};
    return {GmkWeapon(other)->flight, wz, other, kNoObject};
}

template <class WORK> int launch(MK_KIND effect, FLIGHT flight, COORDINATE *hand, const VECTOR &target) {
    flight.frame = mkFrameTowards(mkPointIn(hand, flight.prim->start), target);
    flight.lmtfrm = flight.prim->lmtfrm;
    const WORK work{flight};
    return GmkMakeEffect(effect, &kMkIdentity, nullptr, &work, flight.wz) ? 0 : -1;
}

void explode(const VECTOR &pos, MK_HIT_KIND kind, float size) {
    if (kind != kHitNone)
        GmkMakeMslBazHit(pos, 0.2, kind, size);
}

// ---- bombs ----

struct _MK_EFF_BOMB_SYS : FLIGHT {
    bool splashed;
    bool exploded;
    VECTOR bombpos;
    int bombcnt; // blasts that a cracker has still to make
};

// One step of its flight. A water surface gets a splash and is passed; anything else sets it off.
MK_CONTACT fly(_MK_EFF_BOMB_SYS &bomb, bool heard_on_water) {
    bomb.move();
    const MK_CONTACT contact = mkFindContact(bomb.lastpos, bomb.pos(), {bomb.wz});
    if (contact.what != kStruckNothing && !contact.on_water()) {
        bomb.exploded = true;
        bomb.bombpos = contact.cp;
        mkDamageMap(contact, bomb.power());
        GmkMakeHitBulletStatus(mkHitRecord(contact, bomb.power(), bomb.pos() - bomb.lastpos));
        return contact;
    }
    if (contact.on_water() && !bomb.splashed) {
        bomb.splashed = true;
        explode(contact.cp, kHitWater, kSplashSize);
        if (heard_on_water)
            mkPlaySound(SE_BIG_SPLASH, nullptr, contact.cp);
    }
    if (--bomb.lmtfrm <= 0) {
        bomb.exploded = true;
        bomb.bombpos = bomb.lastpos;
    }
    return {};
}

// A cracker bursts into four blasts above where it has come down. Water drowns them.
void mkEffCracker_Main(_MK_EFF_OBJ *obj, _MK_EFF_BOMB_SYS &bomb) {
    if (!bomb.exploded) {
        const MK_CONTACT contact = fly(bomb, false);
        if (!bomb.exploded)
            return;
        bomb.bombcnt = kCrackerBlasts;
        if (contact.what == kStruckGround && !bomb.splashed && mkGroundHitKind(contact.cp) == kHitWater) {
            bomb.splashed = true;
            explode(contact.cp, kHitWater, kSplashSize);
            mkPlaySound(SE_BIG_SPLASH, nullptr, contact.cp);
        }
        if (!bomb.splashed || contact.what == kStruckNothing)
            explode(bomb.bombpos, kHitSolid, kCrackerSize);
    }
    if (obj->frm % kBlastBeat != 0)
        return;
    if (!bomb.splashed) {
        const VECTOR pos =
            bomb.bombpos + VECTOR{rand() % 200 - 100.f, rand() % 200 - 300.f, rand() % 200 - 100.f};
        mkPlaySound(SE_BLAST, nullptr, pos);
        mkBlast(pos, bomb.prim->inflen, bomb.power(), kBreaksMap);
        explode(pos, kHitSolid, kCrackerSize);
    }
    if (--bomb.bombcnt == 0)
        obj->flg |= EFFF_FINISHED;
}

// KEPT: a grenade that bursts in the air does no harm.
void mkEffGrenade_Main(_MK_EFF_OBJ *obj, _MK_EFF_BOMB_SYS &bomb) {
    const MK_CONTACT contact = fly(bomb, true);
    if (!bomb.exploded)
        return;
    obj->flg |= EFFF_FINISHED;
    if (contact.what == kStruckNothing)
        return explode(bomb.bombpos, kHitSolid, kAirBurstSize);
    mkBlast(bomb.bombpos, bomb.prim->inflen, bomb.power(), kBreaksMap);

    MK_HIT_KIND kind = kHitSolid;
    if (contact.what == kStruckGround)
        kind = bomb.splashed ? kHitNone : mkGroundHitKind(contact.cp);
    explode(contact.cp, kind, kGrenadeSize);
    if (kind != kHitNone)
        mkPlaySound(kind == kHitWater ? SE_BIG_SPLASH : SE_BLAST, nullptr, contact.cp);
}

void draw_bomb(_MK_EFF_OBJ *obj, _MK_EFF_BOMB_SYS &bomb) {
    const float spin = obj->id == EFF_GRENADE ? 0.8f * obj->frm : 0;
    if (!bomb.exploded)
        bomb.draw(bomb.turned({0, spin, spin}));
}

// ---- the chain of mines ----

constexpr int kMines = 18; // the first is only the chain's end

struct _MK_EFF_CHAINMINE_SYS : FLIGHT {
    bool grounded;
    bool going_off; // the chain stands still from its first mine's explosion on
    int hitcnt;     // frames since that
    VECTOR wpos[kMines];
    bool bBomb[kMines];

    void spend(int mine) { going_off = bBomb[mine] = true; }
};

// The string curls in its first second, rolls from upright to level, and spins.
void place_mines(_MK_EFF_CHAINMINE_SYS &chain, int frm) {
    constexpr float kSpacing = 30;
    const MATRIX string = chain.turned({0, 0.2f * frm, kMkPi - 0.06f * std::min(frm, 27)});
    for (int i = 0; i < kMines; i++) {
        const float along = kSpacing * (i - kMines / 2),
                    curl = 0.6f - 0.12f * i + 0.006f * i * std::min(frm + 1, 30);
        chain.wpos[i] = GmPlace(string, {0, along * std::cos(curl), along * std::sin(curl)});
    }
}

void show_mine(const VECTOR &pos) {
    explode(pos + VECTOR{rand() % 50 - 25.f, rand() % 50 - 25.f, rand() % 50 - 25.f}, kHitSolid, kMineSize);
}

// The middle mine goes first when the chain strikes the ground, or its time is up.
void mkEffChainMine_HitCheck(_MK_EFF_CHAINMINE_SYS &chain) {
    const MK_CONTACT contact = mkFindContact(chain.lastpos, chain.pos(), {chain.wz}, kBulNoUnits | kBulNoMap);
    chain.grounded = contact.what == kStruckGround;
    if (chain.grounded) {
        explode(contact.cp, mkGroundHitKind(contact.cp), kCrackerSize);
        GmkMakeHitBulletStatus(mkHitRecord(contact, chain.power(), chain.pos() - chain.lastpos));
    }
    if (chain.grounded || --chain.lmtfrm <= 0)
        chain.spend(kMines / 2);
}

// The first mine that comes near anything goes off, far harder than those that follow it.
void mkEffChainMine_HitCheck2(_MK_EFF_CHAINMINE_SYS &chain) {
    constexpr float kTouch = 100;
    constexpr int kDamage = 500, kStagger = 200;
    for (int i = 1; i < kMines - 1; i++) {
        if (!chain.bBomb[i] &&
            mkBlast(chain.wpos[i], kTouch, {chain.kind, kDamage, kStagger, {chain.wz}}, kBreaksMap)) {
            show_mine(chain.wpos[i]);
            return chain.spend(i);
        }
    }
}

// Sets off one more mine towards each end.
void mkEffChainMine_ChainBomb(_MK_EFF_CHAINMINE_SYS &chain) {
    const auto set_off_first = [&](int from, int to, int way) {
        for (int i = from; i != to + way; i += way) {
            if (!chain.bBomb[i] && chain.bBomb[i + way]) {
                mkBlast(chain.wpos[i], chain.prim->inflen, chain.power(), kBreaksMap);
                show_mine(chain.wpos[i]);
                mkPlaySound(SE_BLAST, nullptr, chain.wpos[i]);
                chain.spend(i);
                return;
            }
        }
    };
    set_off_first(1, kMines - 3, 1);
    set_off_first(kMines - 1, 2, -1);
}

// In its first two frames the chain is still too near its thrower to go off.
void mkEffChainMine_Main(_MK_EFF_OBJ *obj, _MK_EFF_CHAINMINE_SYS &chain) {
    constexpr int kLingers = 1000; // frames after the first mine has gone off
    if (chain.hitcnt >= kLingers) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    if (chain.going_off)
        chain.hitcnt++;
    else
        chain.move();
    if (!chain.grounded)
        place_mines(chain, obj->frm);
    if (obj->frm >= 2 && chain.hitcnt == 0) {
        mkEffChainMine_HitCheck(chain);
        mkEffChainMine_HitCheck2(chain);
    } else if (chain.hitcnt > 0 && chain.hitcnt % kBlastBeat == 0) {
        mkEffChainMine_ChainBomb(chain);
    }
}

void mkEffChainMine_Draw(_MK_EFF_OBJ *obj, _MK_EFF_CHAINMINE_SYS &chain) {
    if (chain.grounded || obj->frm == 0)
        return;
    for (int i = 1; i < kMines; i++) {
        const VECTOR ang = mkAnglesOf(chain.wpos[i - 1] - chain.wpos[i]);
        if (!chain.bBomb[i])
            chain.draw(mkFrame(chain.wpos[i], {ang.x + kMkPi / 2, ang.y}));
    }
}

} // namespace

int GmkMakeCracker(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos) {
    const FLIGHT flight = flight_of(wz, THROWN::cracker, WP_CRACKER);
    return launch<_MK_EFF_BOMB_SYS>(EFF_CRACKER, flight, super, world_target_pos);
}

int GmkMakeGrenade(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos) {
    const FLIGHT flight = flight_of(wz, THROWN::grenade, WP_GRENADE);
    return launch<_MK_EFF_BOMB_SYS>(EFF_GRENADE, flight, super, world_target_pos);
}

int GmkMakeChainMine(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos) {
    const FLIGHT flight = flight_of(wz, THROWN::mines, WP_MINES);
    return launch<_MK_EFF_CHAINMINE_SYS>(EFF_CHAIN_MINE, flight, super, world_target_pos);
}

int mkEffCracker(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BOMB_SYS>(obj, proc, {.main = mkEffCracker_Main, .draw = draw_bomb});
}

int mkEffGrenade(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BOMB_SYS>(obj, proc, {.main = mkEffGrenade_Main, .draw = draw_bomb});
}

int mkEffChainMine(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_CHAINMINE_SYS>(obj, proc,
                                                {.main = mkEffChainMine_Main, .draw = mkEffChainMine_Draw});
}
