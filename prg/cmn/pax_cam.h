// Nine cameras. Each is a coordinate with a field of view and can turn towards a target. Once per frame their
// matrices go into one of three slots, so that the chain still being drawn keeps its own. Camera 8 is the 2D
// windows'.
#pragma once
#include "prg/cmn/pax_crd.h"
#include <cstdint>

constexpr int kCameras = 9;
constexpr int kSystemCamera = 8;

struct _paxCAM {
    MATRIX wv_mtx[3]; // world to view
    MATRIX vw_mtx[3]; // view to world
    MATRIX vs_mtx[3]; // view to screen
    MATRIX ws_mtx[3]; // world to screen
    MATRIX wc_mtx[3]; // world to clip
    MATRIX cs_mtx[3]; // clip to screen
    uint64_t flg;     // kCam...
    int tbf;          // slot of the next computation
    int mode;
    float prj; // distance of a screen 640 pixels wide
    COORDINATE *pTarget;
    float huntPow, huntAcc, huntCnt, huntMaxPow; // turning speed: start, growth, frames so far, most
    float roll;
    float lr, ud; // extra turns about the camera's own Y and X axes
    MATRIX *pCurrentWvMtx, *pCurrentVwMtx, *pCurrentVsMtx, *pCurrentWsMtx, *pCurrentWcMtx, *pCurrentCsMtx;
    COORDINATE coord;
    COORDPARAM param; // rotate: pitch, yaw, roll
};
extern _paxCAM paxCam[kCameras];

// The last two are set while the camera still turns.
enum : uint64_t { kCamOn = 1, kCamPitch = 2, kCamYaw = 4 };

void paxCamInit();
void paxCamSet(int cam, COORDINATE *parent);
void paxCamReset(int cam);
void paxCamPos(int cam, float x, float y, float z);
void paxCamRot(int cam, float x, float y, float z);
float paxCamAngle(int cam, float degrees); // field of view; returns `prj`
void paxCamTarget(int cam, void *object, int mode);
void paxCamTargetSetup(int cam, float pow, float acc, float max_pow);
int paxCamIsTargetCoord(int cam, void *object); // 1 the target itself, -1 an ancestor of it, else 0
void paxCamAdjust(int cam, float lr, float ud, float roll);
void paxCamRecalc(int add_frame);
void paxCamCalc(); // This process computes all cameras' matrices.

void SetViewScreenClipMatrix(MATRIX &vs, MATRIX &vc, MATRIX &cs, float scrz, float ax, float ay, float cx,
                             float cy, float zmin, float zmax, float nearz, float farz);
