#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_px3.h"
#include <algorithm>
#include <cmath>

_paxCAM paxCam[kCameras];

namespace {

constexpr float kPi = 3.14159274f;
constexpr float kNear = 64, kFar = 16384;

void use_slot(_paxCAM &c, int slot) {
    c.pCurrentWvMtx = &c.wv_mtx[slot];
    c.pCurrentVwMtx = &c.vw_mtx[slot];
    c.pCurrentVsMtx = &c.vs_mtx[slot];
    c.pCurrentWsMtx = &c.ws_mtx[slot];
    c.pCurrentWcMtx = &c.wc_mtx[slot];
    c.pCurrentCsMtx = &c.cs_mtx[slot];
}

float wrap(float angle) {
    return angle > kPi ? angle - 2 * kPi : angle < -kPi ? angle + 2 * kPi : angle;
}

// Turns `angle` towards `goal` for one frame, and clears `flag` when it gets there.
void turn(float &angle, float goal, float step, uint64_t &flg, uint64_t flag) {
    const float diff = angle - goal;
    if (!(flg & flag) || std::fabs(diff) < step) {
        angle = goal;
        flg &= ~flag;
    } else {
        angle = wrap(angle + (wrap(diff) < 0 ? step : -step));
    }
}

void face_target(_paxCAM &c) {
    MATRIX m;
    paxCrdGetLw(c.pTarget, &m);
    VECTOR p = m[3];
    if (c.coord.super) {
        paxCrdGetLw(c.coord.super, &m);
        sceVu0InversMatrix(m, m);
        sceVu0ApplyMatrix(p, m, p);
    }
    VECTOR d;
    sceVu0SubVector(d, p, c.param.trans);
    sceVu0Normalize(d, d);

    const float step = std::min(c.huntPow + c.huntAcc * c.huntCnt, c.huntMaxPow) * (kPi / 90);
    c.huntCnt += 1;
    turn(c.param.rotate.x, -std::atan2(d.y, std::sqrt(d.x * d.x + d.z * d.z)), step, c.flg, kCamPitch);
    turn(c.param.rotate.y, std::atan2(d.x, d.z), step, c.flg, kCamYaw);
    c.param.rotate.z = c.roll;
    paxCrdUpdate(&c.coord);
}

} // namespace

void paxCamInit() {
    for (int i = 0; i < kCameras; i++) {
        _paxCAM &c = paxCam[i];
        c.tbf = 0;
        c.mode = -999;
        c.pTarget = nullptr;
        use_slot(c, 0);
        paxCamSet(i, nullptr);
        paxCamTargetSetup(i, 1.0f, 0.01f, 2.0f);
        paxCamTarget(i, nullptr, 0);
        paxCamAdjust(i, 0, 0, 0);
        paxCamReset(i);
    }
}

void paxCamSet(int cam, COORDINATE *parent) {
    _paxCAM &c = paxCam[cam];
    c.flg |= kCamOn;
    paxCrdParamInit(&c.param);
    paxCrdInit(parent, &c.coord, &c.param);
    paxCamAngle(cam, 64);
    paxCrdSetYXZ(&c.coord);
}

void paxCamReset(int cam) {
    paxCam[cam].flg = 0;
}

void paxCamPos(int cam, float x, float y, float z) {
    paxCam[cam].param.trans = {x, y, z, 1};
    paxCrdSetYXZ(&paxCam[cam].coord);
}

void paxCamRot(int cam, float x, float y, float z) {
    paxCam[cam].param.rotate = {x, y, z, 0};
    paxCrdSetYXZ(&paxCam[cam].coord);
}

float paxCamAngle(int cam, float degrees) {
    return paxCam[cam].prj = std::clamp(320 * std::tan((180 - degrees) / 2 * kPi / 180), 64.0f, 16384.0f);
}

void paxCamTarget(int cam, void *object, int mode) {
    _paxCAM &c = paxCam[cam];
    COORDINATE *target = paxPx3GetCoord(object);
    if (target == c.pTarget && mode == c.mode)
        return;
    c.pTarget = target;
    c.mode = mode;
    c.huntCnt = 0;
    if (mode)
        c.flg |= kCamPitch | kCamYaw;
    else
        c.flg &= ~(kCamPitch | kCamYaw);
}

void paxCamTargetSetup(int cam, float pow, float acc, float max_pow) {
    _paxCAM &c = paxCam[cam];
    c.huntPow = pow;
    c.huntAcc = acc;
    c.huntMaxPow = max_pow;
    c.huntCnt = 0;
}

int paxCamIsTargetCoord(int cam, void *object) {
    const COORDINATE *crd = paxPx3GetCoord(object), *target = paxCam[cam].pTarget;
    if (!crd || !target)
        return 0;
    if (crd == target)
        return 1;
    while ((target = target->super))
        if (target == crd)
            return -1;
    return 0;
}

void paxCamAdjust(int cam, float lr, float ud, float roll) {
    paxCam[cam].lr = lr;
    paxCam[cam].ud = ud;
    paxCam[cam].roll = roll;
}

void paxCamRecalc(int add_frame) {
    const float ax = paxCrtSys.w / 640.0f, ay = paxCrtSys.h / 480.0f;
    for (_paxCAM &c : paxCam) {
        if (!(c.flg & kCamOn))
            continue;
        use_slot(c, c.tbf);
        if (add_frame)
            c.tbf = (c.tbf + 1) % 3;
        if (c.pTarget)
            face_target(c);
        // KEPT: without a target nothing rebuilds the matrix here, and these turns add up until something
        // does.
        MATRIX &m = c.coord.coord;
        if (c.lr != 0) {
            paxCrdAxisRot(m[2], m[1], m[2], c.lr);
            paxCrdAxisRot(m[0], m[1], m[0], c.lr);
        }
        if (c.ud != 0) {
            paxCrdAxisRot(m[2], m[0], m[2], c.ud);
            paxCrdAxisRot(m[1], m[0], m[1], c.ud);
        }
        paxCrdGetLw(&c.coord, c.pCurrentVwMtx);
        sceVu0InversMatrix(*c.pCurrentWvMtx, *c.pCurrentVwMtx);
        SetViewScreenClipMatrix(*c.pCurrentVsMtx, *c.pCurrentWcMtx, *c.pCurrentCsMtx, c.prj, ax, ay, 2048,
                                2048, 1, 65535, kNear, kFar);
        sceVu0MulMatrix(*c.pCurrentWsMtx, *c.pCurrentVsMtx, *c.pCurrentWvMtx);
        sceVu0MulMatrix(*c.pCurrentWcMtx, *c.pCurrentWcMtx, *c.pCurrentWvMtx);
    }
}

void paxCamCalc() {
    paxCamRecalc(1);
}

// The clip volume is the virtual screen of 640 x 480 at any resolution; on the screen nearer depths are
// larger.
void SetViewScreenClipMatrix(MATRIX &vs, MATRIX &vc, MATRIX &cs, float scrz, float ax, float ay, float cx,
                             float cy, float zmin, float zmax, float nearz, float farz) {
    const float depth = farz - nearz;
    const float az = nearz * farz * (zmax - zmin) / depth, cz = (zmin * farz - zmax * nearz) / depth;
    vs = {{{ax * scrz, 0, 0, 0}, {0, ay * scrz, 0, 0}, {cx, cy, cz, 1}, {0, 0, az, 0}}};

    const float gsx = paxCrtSys.w / ax * nearz / (2 * scrz), gsy = paxCrtSys.h / ay * nearz / (2 * scrz);
    vc = {{{nearz / gsx, 0, 0, 0},
           {0, nearz / gsy, 0, 0},
           {0, 0, (farz + nearz) / depth, 1},
           {0, 0, -2 * nearz * farz / depth, 0}}};
    cs = {{{gsx * scrz * ax / nearz, 0, 0, 0},
           {0, gsy * scrz * ay / nearz, 0, 0},
           {0, 0, (zmin - zmax) / 2, 0},
           {cx, cy, (zmax + zmin) / 2, 1}}};
}
