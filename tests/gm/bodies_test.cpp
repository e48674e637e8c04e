// The machines' recipes against what the game binds to them by number, for every type.
#include "disc/motion/walker.h"
#include "disc/units/machines.h"
#include "prg/cmn/pax_px3.h"
#include "prg/gm/effect_work.h"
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
    Arena arena{{GetParam()}};
    _CTRL_WZ &wz = arena.place(kPlayerSlot, 0, 0);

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

INSTANTIATE_TEST_SUITE_P(Types, Bodies, testing::Range(0, int(kWzTypes)),
                         [](const auto &info) { return std::string(GmWzInfo[info.param].name); });

} // namespace
