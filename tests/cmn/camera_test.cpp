#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include <gtest/gtest.h>

namespace {

constexpr float kPi = 3.14159274f;

struct Camera : testing::Test {
    Camera() {
        paxCrtSys.w = 512;
        paxCrtSys.h = 448;
        paxCamInit();
        paxCamSet(1, nullptr);
    }
    _paxCAM &cam = paxCam[1];

    VECTOR through(const MATRIX &m, VECTOR p) {
        p.w = 1;
        sceVu0ApplyMatrix(p, m, p);
        return {p.x / p.w, p.y / p.w, p.z / p.w, p.w};
    }
};

TEST_F(Camera, ProjectsToTheScreen) {
    // The virtual screen is 640 x 480 at the distance `prj`, around (2048, 2048).
    struct {
        VECTOR point;
        float x, y, z;
    } const cases[] = {
        {{0, 0, 64, 0}, 2048, 2048, 65535},
        {{0, 0, 16384, 0}, 2048, 2048, 1},
        {{320, 240, cam.prj, 0}, 2048 + 256, 2048 + 224, -1},
        {{-320, -240, cam.prj, 0}, 2048 - 256, 2048 - 224, -1},
    };
    // Seen from (100, 50, -30), looking towards +x.
    paxCamPos(1, 100, 50, -30);
    paxCamRot(1, 0, kPi / 2, 0);
    paxCamCalc();
    for (const auto &c : cases) {
        const VECTOR world = {100 + c.point.z, 50 + c.point.y, -30 - c.point.x, 1};
        const VECTOR s = through(*cam.pCurrentWsMtx, world);
        EXPECT_NEAR(s.x, c.x, 0.02f);
        EXPECT_NEAR(s.y, c.y, 0.02f);
        if (c.z >= 0) {
            EXPECT_NEAR(s.z, c.z, 0.1f);
        }

        // The same by way of the clip volume, whose sides are the screen's.
        VECTOR clip;
        sceVu0ApplyMatrix(clip, *cam.pCurrentWcMtx, world);
        EXPECT_NEAR(clip.x / clip.w, (c.x - 2048) / 256, 0.0001f);
        EXPECT_NEAR(clip.y / clip.w, (c.y - 2048) / 224, 0.0001f);
        sceVu0ApplyMatrix(clip, *cam.pCurrentCsMtx, clip);
        EXPECT_NEAR(clip.x / clip.w, s.x, 0.02f);
        EXPECT_NEAR(clip.z / clip.w, s.z, 1);
    }
}

TEST_F(Camera, FieldOfView) {
    EXPECT_NEAR(paxCamAngle(1, 64), 512.107f, 0.001f);
    EXPECT_EQ(paxCamAngle(1, 179), 64);
    EXPECT_EQ(paxCamAngle(1, 0.01f), 16384);
}

TEST_F(Camera, TurnsToItsTarget) {
    COORDPARAM param;
    COORDINATE target;
    paxCrdParamInit(&param);
    param.trans = {-100, 0, 1, 1}; // a little less than 90 degrees to the left
    paxCrdInit(nullptr, &target, &param);
    paxCamTarget(1, &target, 1);
    const float degree = kPi / 180;
    float speed = 2, turned = 0;
    int frames = 0;
    for (; cam.flg & kCamYaw; frames++) {
        ASSERT_LT(frames, 60);
        paxCamCalc();
        if (cam.flg & kCamYaw) {
            turned -= speed;
            ASSERT_NEAR(cam.param.rotate.y / degree, turned, 0.001f);
        }
        speed = std::min(speed + 0.02f, 4.0f);
    }
    EXPECT_NEAR(cam.param.rotate.y, -std::atan2(100.0f, 1.0f), 1e-6f);

    // Once there it holds on, wherever the target goes, until another mode.
    param.trans = {0, -100, 0, 1};
    paxCrdUpdate(&target);
    paxCamTarget(1, &target, 1);
    paxCamCalc();
    EXPECT_NEAR(cam.param.rotate.x, kPi / 2, 1e-6f);
    paxCamTarget(1, &target, 2);
    EXPECT_EQ(cam.flg, kCamOn | kCamPitch | kCamYaw);
    EXPECT_EQ(cam.huntCnt, 0);
}

TEST_F(Camera, FollowsAsAPassenger) {
    // The camera rides on a carrier that looks along +x; the target stands straight ahead of it in the world.
    COORDPARAM carrier_param, param;
    COORDINATE carrier, target, joint;
    paxCrdParamInit(&carrier_param);
    carrier_param.trans = {1000, 0, 0, 1};
    carrier_param.rotate.y = kPi / 2;
    paxCrdInit(nullptr, &carrier, &carrier_param);
    paxCrdParamInit(&param);
    param.trans = {1500, 0, 0, 1};
    paxCrdInit(nullptr, &target, &param);
    paxCrdInit(&target, &joint, nullptr);
    paxCamSet(1, &carrier);
    paxCamTarget(1, &joint, 0);
    paxCamCalc();
    EXPECT_NEAR(cam.param.rotate.y, 0, 1e-5f);
    const VECTOR s = through(*cam.pCurrentWsMtx, {1500, 0, 0, 1});
    EXPECT_NEAR(s.x, 2048, 0.05f);
    EXPECT_NEAR(s.w, 500, 0.01f);

    EXPECT_EQ(paxCamIsTargetCoord(1, &joint), 1);
    EXPECT_EQ(paxCamIsTargetCoord(1, &target), -1);
    EXPECT_EQ(paxCamIsTargetCoord(1, &carrier), 0);
    EXPECT_EQ(paxCamIsTargetCoord(1, nullptr), 0);
}

// The chain that is being drawn keeps the matrices that it was built with for two more frames.
TEST_F(Camera, LeavesOldMatricesAlone) {
    paxCamPos(1, 1, 0, 0);
    paxCamCalc();
    const MATRIX *first = cam.pCurrentVwMtx;
    for (int frame = 2; frame <= 3; frame++) {
        paxCamPos(1, frame, 0, 0);
        paxCamCalc();
        EXPECT_EQ(cam.pCurrentVwMtx->row[3].x, frame);
        EXPECT_EQ(first->row[3].x, 1);
    }
    paxCamReset(1);
    const MATRIX *last = cam.pCurrentVwMtx;
    paxCamCalc();
    EXPECT_EQ(cam.pCurrentVwMtx, last);
}

} // namespace
