// Steers a machine through the running field at random, and checks that it never sticks, sinks in or leaves
// the play area.
#pragma once
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit_work.h"
#include <gtest/gtest.h>
#include <random>
#include <utility>

constexpr int kMinute = 60 * kFramesPerSecond;

// Frames in which it stood on an object, and in which something was in its way.
struct Roaming {
    int on_objects = 0, blocked = 0;
};

// The machine's middle stays on its side of every face that is an obstacle.
inline Roaming roam(_CTRL_WZ &wz, int minutes) {
    std::mt19937 dice(1);
    const VECTOR &pos = wz.wzparam.trans, middle = {0, -90, 0, 0};
    VECTOR move = {}, minute_ago = pos;
    float lift = 0, farthest = 0;
    int in_the_air = 0;
    Roaming seen;
    for (int frame = 0; frame < minutes * kMinute && !testing::Test::HasFailure(); frame++) {
        if (frame % 30 == 0) {
            move = GmFacing(float(dice() % 360) * kOneDegree) * (dice() % 8 ? 11.f : 45.f);
            lift = dice() % 2 ? 0.7f : 0;
            if (wz.grav.flg & kGravStands && dice() % 6 == 0)
                wz.grav.vy = -24;
        }
        const VECTOR before = pos;
        giMoveWz(&wz, move, lift);
        const auto where = [&] {
            return testing::Message()
                   << "frame " << frame << " at " << pos.x << ", " << pos.y << ", " << pos.z;
        };
        ISH_SENSOR way = {.line = {before + middle, pos + middle}};
        EXPECT_FALSE(giMapLineAtariMain(&way, kObjNoObstacle, false)) << where();
        EXPECT_LE(pos.y, giGetYGround(pos.x, pos.z) + 0.1f) << where();
        EXPECT_NE(giCheckArea(pos), kOutsideArea) << where();
        EXPECT_LT(GmLengthXZ(pos - before), GmLength(move) + 2 * kBodyRadius) << where();
        in_the_air = wz.grav.flg & kGravStands ? 0 : in_the_air + 1;
        EXPECT_LT(in_the_air, 300) << where();
        seen.on_objects += bool(wz.grav.flg & kGravOnObject);
        seen.blocked += bool(wz.grav.flg & kGravBlocked);
        farthest = std::max(farthest, GmLengthXZ(pos - minute_ago));
        if (frame % kMinute == kMinute - 1) {
            EXPECT_GT(std::exchange(farthest, 0), 500) << where();
            minute_ago = pos;
        }
    }
    return seen;
}
