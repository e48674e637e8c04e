// The machines' recipes against what the game binds to them by number, for every type.
#include "disc/motion/walker.h"
#include "disc/units/machines.h"
#include "prg/cmn/pax_px3.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "tests/gm/arena.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

// A unit that stands in the arena, and the recipe's triangles for its objects.
struct Bodies : testing::TestWithParam<int> {
    const _WZ_INFO &info = GmWzInfo[GetParam()];
    const Walker recipe = machine_type(info.name);
    const Px3Model game = game_model(recipe.model, recipe.numbers);
    Arena arena;
    _CTRL_WZ &wz = arena.place(kPlayerSlot, 0, 0);

    // In the arena, or on a stage's field.
    explicit Bodies(const STAGE *stage = nullptr)
        : arena(stage ? Arena({GetParam()}, *stage) : Arena({GetParam()})) {}

    void SetUp() override {
        GmWzFootMissileDispOnOff(&wz, true);
        arena.run(10);
    }

    static VECTOR on(COORDINATE *joint, const VECTOR &place) {
        MATRIX lw;
        paxCrdGetLw(joint, &lw);
        return GmPlace(lw, {place.x, place.y, place.z, 1});
    }
    // The corners of the objects that are shown and have this in their names.
    std::vector<VECTOR> corners(const std::string &name = "") {
        std::vector<VECTOR> all;
        for (size_t i = 0; i < game.objects.size(); i++)
            if (wz.px3model->pObj[i].flg & kPx3Shown && game.objects[i].name.find(name) != std::string::npos)
                for (const Px3Triangle &triangle : game.objects[i].opaque)
                    for (const Px3Corner &c : triangle.corner)
                        all.push_back(on(wz.px3model->pObj[i].pCrd, {c.x, c.y, c.z, 1}));
        return all;
    }
    float distance(const VECTOR &point, const std::string &name = "") {
        float least = 1e9f;
        for (const VECTOR &corner : corners(name))
            least = std::min(least, GmLength(corner - point));
        return least;
    }
};

TEST_P(Bodies, ShotsLeaveBarrelsAndFlamesNozzles) {
    for (const WZ_ARMS &arms : {info.far, info.fix, info.special})
        for (int gun = 0; gun < arms.kinds; gun++) {
            const int kind = arms.kind[size_t(gun)];
            const WZ_MUZZLE muzzle = GmWzMuzzle(*info.machine, kind);
            ASSERT_NE(muzzle.joint, WZJ_NONE) << kind;
            _MK_BUL_DATA data;
            if (GmkSetBulletBaseData(&data, kind) != 0) // It is thrown.
                continue;
            VECTOR offset = data.prm.trans;
            EXPECT_LT(distance(on(&wz.px3model->pJointCrd[muzzle.joint], offset)), 13) << kind;
            offset.x = -offset.x;
            if (muzzle.twin != WZJ_NONE) {
                EXPECT_LT(distance(on(&wz.px3model->pJointCrd[muzzle.twin], offset)), 13) << kind;
            }
        }

    int flames = 0;
    for (_MK_EFF_OBJ *effect = eff_obj_array; effect; effect = effect->next) {
        if (effect->id == EFF_BURNER) {
            flames++;
            EXPECT_LT(distance(on(effect->crd.super, effect->prm.trans), "thruster"), 12) << flames;
        } else if (effect->id == EFF_VISLENT) {
            EXPECT_LT(distance(on(effect->crd.super, effect->prm.trans)), 8);
        }
    }
    EXPECT_GE(flames, 2);
}

// Shots neither pass through the trunk nor burst in the air beside the machine.
TEST_P(Bodies, HitSpheresFitTheBody) {
    const std::vector<VECTOR> chest = corners("chest");
    const auto covered = std::ranges::count_if(chest, [&](const VECTOR &corner) {
        return std::ranges::any_of(
            wz.part_sphere, [&](const VECTOR &sphere) { return GmLength(corner - sphere) < sphere.w + 8; });
    });
    EXPECT_GT(double(covered), .8 * double(chest.size()));
    for (const VECTOR &sphere : wz.part_sphere)
        EXPECT_LT(distance(sphere), sphere.w + 2) << &sphere - wz.part_sphere;
    const float top = std::ranges::min(chest, {}, &VECTOR::y).y;
    EXPECT_NEAR(wz.wzparam.trans.y - top, info.machine->height, 6);
}

// Seven types are loaded at once.
TEST_P(Bodies, StayWithinTheirBudget) {
    const size_t triangles = corners().size() / 3;
    EXPECT_GT(triangles, 3000u);
    EXPECT_LT(triangles, 6000u);
    uintmax_t bytes = 0;
    for (const char *kind : {".PX3", ".XTS", ".CRA", ".PTN"})
        bytes += std::filesystem::file_size(std::string(DISC_FOLDER "/files/") + info.name + kind);
    EXPECT_LT(bytes, 850u * 1024);
}

// A wreck lies on the ground, and rests on points all round its middle, so that it doesn't seem to hang in
// the air: on level ground and on a slope, whether it has sunk down or has been thrown on its back.
struct Wrecks : Bodies {
    Wrecks() : Bodies(&kStage02) {}

    // Somewhere on the dunes, where the ground slopes by so much and evenly.
    static VECTOR slope(float degrees) {
        constexpr float kEven = 200, kStep = 320;
        for (float z = 8000; z < 36000; z += kStep)
            for (float x = 9000; x < 19500; x += kStep) {
                const VECTOR here = giGetGroundNormal(x, z);
                const auto is_even = [&](float aside, float ahead) {
                    return sceVu0Dot(here, giGetGroundNormal(x + aside, z + ahead)) > .9995f;
                };
                if (std::abs(std::acos(-here.y) / kOneDegree - degrees) < 1 && is_even(kEven, 0) &&
                    is_even(-kEven, 0) && is_even(0, kEven) && is_even(0, -kEven))
                    return {x, 0, z, 1};
            }
        ADD_FAILURE() << "no such slope";
        return {};
    }

    static VECTOR middle_of(const std::vector<VECTOR> &corners) {
        const auto [left, right] = std::ranges::minmax(corners, {}, &VECTOR::x);
        const auto [back, front] = std::ranges::minmax(corners, {}, &VECTOR::z);
        return VECTOR{left.x + right.x, 0, back.z + front.z, 0} * .5f;
    }

    void lies(const VECTOR &at, bool thrown) {
        constexpr float kTouches = 10, kNear = 12; // by so little it may hang over
        arena.place(kPlayerSlot, at.x, at.z);
        wz.flag |= kWzWreckStays;
        GmWzDie(&wz, thrown ? GmFacing(GmWzHeading(&wz)) * -.01f : VECTOR{});
        ASSERT_GE(arena.until(300, [&] { return GmWzPatternEnded(&wz); }), 0);
        arena.run(60);

        std::vector<VECTOR> touching = corners();
        std::erase_if(touching, [](const VECTOR &corner) {
            return giGetYGround(corner.x, corner.z) - corner.y > kTouches;
        });
        const VECTOR middle = middle_of(corners("hips"));
        for (int way = 0; way < 360; way += 15) {
            float reach = -1000;
            for (const VECTOR &corner : touching)
                reach =
                    std::max(reach, sceVu0Dot(GmLevel(corner - middle), GmFacing(float(way) * kOneDegree)));
            EXPECT_GT(reach, -kNear) << way;
        }
    }
};

TEST_P(Wrecks, LieOnTheGround) {
    for (const float degrees : {0.f, 14.f})
        for (const bool thrown : {false, true}) {
            SCOPED_TRACE(std::to_string(int(degrees)) + (thrown ? " degrees, thrown" : " degrees, sunk"));
            lies(slope(degrees), thrown);
        }
}

// The first type of each machine.
std::vector<int> machines() {
    std::vector<int> types;
    for (int type = 0; type < kWzTypes; type++)
        if (types.empty() || GmWzInfo[types.back()].machine != GmWzInfo[type].machine)
            types.push_back(type);
    return types;
}
INSTANTIATE_TEST_SUITE_P(Machines, Wrecks, testing::ValuesIn(machines()),
                         [](const auto &info) { return std::string(GmWzInfo[info.param].name); });

INSTANTIATE_TEST_SUITE_P(Types, Bodies, testing::Range(0, int(kWzTypes)),
                         [](const auto &info) { return std::string(GmWzInfo[info.param].name); });

} // namespace
