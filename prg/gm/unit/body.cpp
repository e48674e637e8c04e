// A unit's body: where its parts are, and which of its pieces are shown.
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/unit/unit_core.h"

static const MATRIX &joint_matrix(_CTRL_WZ *wz, int joint) {
    COORDINATE &crd = wz->px3model->pJointCrd[joint];
    paxCrdGetLw(&crd, nullptr);
    return crd.workm;
}

void GmWzPlaceParts(_CTRL_WZ *wz) {
    for (int part = 0; part < kWzParts; part++) {
        const WZ_SPHERE sphere = GmWzSphere(GmWzBody(wz), part);
        wz->part_sphere[part] = GmPlace(joint_matrix(wz, sphere.joint), {0, sphere.y, sphere.z, 1});
        wz->part_sphere[part].w = sphere.radius;
    }
    for (size_t foot = 0; foot < 2; foot++)
        wz->foot_worldpos[foot] = joint_matrix(wz, GmWzInfo[wz->wztype].crd_foot[foot])[3];
}

static void show(_CTRL_WZ *wz, int object, bool shown) {
    if (object < 0)
        return;
    uint32_t &flg = wz->px3model->pObj[object].flg;
    flg = shown ? flg | kPx3Shown : flg & ~kPx3Shown;
}

void GmWzShowPieces(_CTRL_WZ *wz, bool whole) {
    for (int i = 0; i < kWzPieces; i++) {
        const bool broken = !whole && wz->status & kWzSensorBroken << kWzPiece[i].of;
        show(wz, kWzPiece[i].object, !broken);
        show(wz, GmWzBody(wz).broken[i], broken);
    }
    if (GmWzHasFootMissiles(wz->wztype))
        for (const int pod : kWzFootMissile)
            show(wz, pod, wz->foot_missiles);
}

void GmWzBreakPiece(_CTRL_WZ *wz, WZ_BREAKABLE what) {
    wz->status |= kWzSensorBroken << what;
    for (const WZ_PIECE &piece : kWzPiece)
        if (piece.of == what)
            GmkMakeWzBrokenParts(wz, piece.object);
    GmWzShowPieces(wz);
}
