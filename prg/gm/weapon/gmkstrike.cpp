// What all weapons share.
#include "prg/gm/weapon/gmkstrike.h"

// Turns directions, angles and frames into one another, finds the nearest thing on a line, and
// carries out what a hit does and how it looks. A weapon asks mkFindContact what lies on its path,
// then hands the contact to mkDamageMap or mkHitRecord together with an MK_POWER that says how
// hard the hit is and whose. mkBlast needs no contact, only a place and a radius. Nothing is kept
// here between calls, but the drawing helpers write to the shared model and light tables.
VECTOR mkDirection(const VECTOR &from, const VECTOR &to) {
    return GmUnit(to - from);
}

VECTOR mkAnglesOf(const VECTOR &dir) {
    VECTOR ang{};
    mkCalcVec2Ang(ang, dir);
    return ang;
}

VECTOR mkHeadingOf(const VECTOR &ang) {
    VECTOR dir{};
    mkCalcAng2VecYXZ(dir, ang);
    return dir;
}

MATRIX mkFrame(const VECTOR &origin, const VECTOR &ang) {
    MATRIX frame;
    sceVu0UnitMatrix(frame);
    // Each call turns what the earlier ones have made, so a model is rolled first, then pitched,
    // then turned about the upright axis. Another order gives another attitude.
    sceVu0RotMatrixZ(frame, frame, ang.z);
    sceVu0RotMatrixX(frame, frame, ang.x);
    sceVu0RotMatrixY(frame, frame, ang.y);
    // Written last, or the turns would swing the origin too. Only x, y and z are copied, so the
    // frame keeps its w of 1 even for an origin whose w is 0.
    sceVu0CopyVectorXYZ(frame[3], origin);
    return frame;
}

MATRIX mkFrameTowards(const VECTOR &origin, const VECTOR &point) {
    return mkFrame(origin, mkAnglesOf(point - origin));
}

VECTOR mkPointIn(COORDINATE *crd, const VECTOR &local) {
    if (!crd)
        return {local.x, local.y, local.z, 1};
    // Brings crd->workm up to date, which the next line reads.
    paxCrdGetLw(crd, nullptr);
    return GmPlace(crd->workm, local);
}

COORDINATE *mkWzJoint(const _CTRL_WZ *wz, int joint) {
    return mkJoint(wz->px3model, joint);
}

MK_CONTACT mkFindContact(const VECTOR &from, const VECTOR &to, const MK_ATTACKER &by, uint32_t attr) {
    MK_CONTACT nearest;
    // Every query gets a fresh contact, so that one which finds nothing can't spoil the nearest so
    // far. At equal distance the earlier find stays.
    const auto look = [&](MK_STRUCK what, bool (*query)(ISH_SENSOR *)) {
        MK_CONTACT contact{{.line = {from, to}, .id = by.sensor_id()}, what};
        if (query(&contact) && (nearest.what == kStruckNothing || contact.dis < nearest.dis))
            nearest = contact;
    };
    if (!(attr & kBulNoUnits))
        look(kStruckUnit, giWzLineAtari);
    if (!(attr & kBulNoMap))
        look(kStruckMap, giMapLineAtari);
    // A unit at 50 wins over ground at 30, which isn't even asked for. If a map object at 40 hides
    // that unit, the ground is asked and wins.
    if (!(attr & kBulNoGround) && nearest.what != kStruckUnit)
        look(kStruckGround, giGroundLineAtari);
    nearest.cp.w = 1;
    return nearest;
}

// The contact is taken by value, because the attacker and the power are written into it for the
// call that breaks the object.
void mkDamageMap(MK_CONTACT contact, const MK_POWER &power) {
    if (contact.what != kStruckMap)
        return;
    contact.own = int(power.by.sensor_id());
    contact.wk1 = power.pow;
    // Looked up before the hit, so that both readings of the vitality are of the same whole
    // object.
    ISH_OBJECT *const whole = giGetTopObject(contact.object);
    int before = 0, left = 0;
    giGetObjectVitality(whole, &before);
    giUnitBreakRec(&contact);
    giGetObjectVitality(whole, &left);
    // What takes many hits bursts into fire at each good one. The fire is as large as one can see it from
    // where one is, so that whoever shoots from afar knows that he hurts it.
    constexpr int kHard = 500, kGoodHit = 100;
    constexpr float kFire = 0.003f;
    // From 600 down to 480 bursts into fire; from 450 down to 0 doesn't, as the object wasn't
    // hard. At a distance of 1000 the fire has size 3.
    if (before >= kHard && before - left >= kGoodHit)
        mkBurst(PTCL_BLAST_FIRE, contact.cp, mkUniform(kFire * GmLength(contact.cp - Cmn_Cam_Pos)));
}

// Fills wz for a unit, and unit for a map object that belongs to a field unit. For the ground both
// stay null.
_MK_BUL_HIT_STATUS mkHitRecord(const MK_CONTACT &contact, const MK_POWER &power, const VECTOR &dir) {
    return {.wz = contact.wz(),
            .wz_obj_no = contact.what == kStruckUnit ? int(contact.user) : 0,
            .pow = power.pow,
            .pow_accm = power.pow_accm,
            .dir = dir,
            .bul_kind = power.kind,
            .user_wz = power.by.wz,
            .user_unit = power.by.unit,
            .unit = contact.what == kStruckMap ? contact.psm : nullptr};
}

bool mkBlast(const VECTOR &pos, float radius, const MK_POWER &power, MK_BLAST_REACH reach) {
    // Filled by position: here the kind follows the two powers, while in MK_POWER it comes first.
    const ISH_BLAST blast{pos,        radius, power.pow,   power.pow_accm,
                          power.kind, reach,  power.by.wz, power.by.unit};
    return giBombWzMapSphereAtari(&blast);
}

MK_HIT_KIND mkGroundHitKind(const VECTOR &pos) {
    const int kind = giGetGroundInfoXZ(pos.x, pos.z);
    if (kind == kNoGround)
        return kHitNone;
    return giIsWaterGround(kind) ? kHitWater : giIsSoftGround(kind) ? kHitGround : kHitSolid;
}

void mkBurst(int list, const VECTOR &pos, const VECTOR &scale, uint32_t flg, const VECTOR &ofs) {
    const COORDPARAM prm = mkPlace(pos, scale);
    mkMakeParticle(nullptr, &prm, ofs, list, PTCLF_BURST | flg);
}

void mkDrawModel(int model, const MATRIX &lw, const VECTOR &colour) {
    // The colour is set in the shared entry of the model, not in a copy, so it is still there
    // after the call.
    gmkPx3Obj[model].color = colour;
    paxPx3AddLw(&gmkPx3Obj[model], &lw);
}

void mkDrawWzObject(const _CTRL_WZ *wz, int objno, const MATRIX &lw) {
    const _paxPx3MDL &model = *wz->px3model;
    if (objno >= model.nObj)
        return;
    // A copy, so that the unit's own object keeps its flags and colour.
    _paxPx3OBJ object = model.pObj[objno];
    object.flg = (model.flg | kPx3Shown) & ~kPx3Override;
    object.color = model.color;
    object.pDlgt = model.pDlgt;
    object.pPlgt = model.pPlgt;
    object.pAmbi = model.pAmbi;
    object.dlgt_ns = model.dlgt_ns;
    object.abr = model.abr;
    paxPx3AddLw(&object, &lw);
}

void mkColourLight(int mplgt_idx, const VECTOR &colour) {
    // Lets an effect that got no light call this without asking first.
    if (mplgt_idx >= 0)
        paxPx3LightCol(&gmkLight.mplgt[mplgt_idx], 0, colour.x, colour.y, colour.z);
}
