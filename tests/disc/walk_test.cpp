// The machines' own motions, as the game plays them.
#include "console/memory.h"
#include "disc/motion/walker.h"
#include "prg/ima/wzptn.h"
#include "tests/cmn/motions.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {

struct Machine {
    const char *name;
    const Walker &walker;
};

struct Machines : testing::TestWithParam<Machine> {
    Px3Model game;
    _paxPx3MDL *model;
    VECTOR enemy = {0, -100, -9000, 1};
    VECTOR way, step; // how far it has come, and will come until the next frame
    int ankle[2];
    std::vector<VECTOR> sole[2]; // corners, on the ankles

    struct Files {
        Model recipe;
        Px3Model game;
        Animation animation;
    };
    static const Files &made(const Walker &walker) {
        static std::map<const Walker *, Files> all;
        Files &files = all[&walker];
        if (files.game.joints.empty()) {
            files.recipe = walker.model();
            files.game = game_model(files.recipe);
            files.animation = animate(walker, files.recipe, files.game);
        }
        return files;
    }

    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        const auto &[recipe, built, files] = made(GetParam().walker);
        game = built;
        model = animated(load_model(px3_file(game)), to_heap(files.motions), to_heap(files.patterns), 0);
        for (int foot = 0; foot < 2; foot++) {
            const std::string name = foot == WZF_FOOT_R ? "ankle.r" : "ankle.l";
            ankle[foot] = joint(name);
            double lowest = 0;
            for (const int pass : {0, 1})
                for (const Part &part : recipe.parts)
                    for (const Face &face : part.solid.faces)
                        for (const Vec v : face.corners)
                            if (part.bone == name && pass == 0)
                                lowest = std::min(lowest, v.y);
                            else if (part.bone == name && v.y < lowest + .01)
                                sole[foot].push_back(
                                    {float(10 * v.x), float(-10 * v.y), float(-10 * v.z), 1});
        }
    }

    int joint(const std::string &name) const {
        return int(std::find_if(game.joints.begin(), game.joints.end(),
                                [&](const Px3Joint &j) { return j.name == name; }) -
                   game.joints.begin());
    }

    void start(int pattern) {
        way = step = {};
        ASSERT_EQ(cr_Animation_pattern_start(model, pattern, 1), 1);
        advance();
    }
    // The game moves a machine by what its root does until the next frame.
    void advance() {
        sceVu0AddVector(way, way, step);
        cr_Animation_set_shoot_target_position(model, enemy);
        cr_Animation_pattern_get_root_diff_current(step, model);
        cr_Animation_pattern_update_frame(model, 1);
    }
    std::vector<VECTOR> corners(int foot) {
        std::vector<VECTOR> all;
        for (const VECTOR &corner : sole[foot]) {
            VECTOR &at = all.emplace_back();
            sceVu0ApplyMatrix(at, cr_get_matrix_LW(model, ankle[foot]), corner);
            sceVu0AddVector(at, at, way);
        }
        return all;
    }
    bool flag(int number) {
        uint32_t flags[4];
        cr_Animation_pattern_getflag_int4(model, flags);
        return flags[number / 32] >> number % 32 & 1;
    }
};

// Whatever a machine does, what touches the ground stays where it is and doesn't sink into it.
TEST_P(Machines, FeetStand) {
    for (int pattern = 0; pattern < cr_Animation_pattern_total(model); pattern++) {
        SCOPED_TRACE(pattern);
        start(pattern);
        std::vector<VECTOR> was[2] = {corners(0), corners(1)};
        int stood[2] = {};
        for (int frame = 1; frame < 150 && cr_Animation_pattern_get_stat(model) == CR_PLAYING; frame++) {
            advance();
            for (int foot = 0; foot < 2; foot++) {
                const std::vector<VECTOR> is = corners(foot);
                bool stands = false;
                for (size_t i = 0; i < is.size() && !flag(WZF_DOWN); i++) {
                    const VECTOR &a = was[foot][i], &b = is[i];
                    ASSERT_LT(b.y, 0.2f) << "frame " << frame << ", foot " << foot;
                    if (a.y < -0.3f || b.y < -0.3f)
                        continue;
                    stands = true;
                    ASSERT_LT(std::hypot(b.x - a.x, b.z - a.z), 0.2f)
                        << "frame " << frame << ", foot " << foot;
                }
                stood[foot] += stands;
                was[foot] = is;
            }
        }
        if (pattern % kWeaponSetPatterns == WZ_WALK) {
            EXPECT_GT(stood[0], 50);
            EXPECT_GT(stood[1], 50);
        }
    }
}

// Nor does anything else sink into the ground, lying or standing.
TEST_P(Machines, NothingSinks) {
    for (int pattern = 0; pattern < cr_Animation_pattern_total(model); pattern++) {
        start(pattern);
        cr_Animation_pattern_exit_loop(model);
        for (int frame = 0; frame < 150 && cr_Animation_pattern_get_stat(model) == CR_PLAYING; frame++) {
            for (size_t i = 0; i < game.objects.size(); i++) {
                if (!(model->pObj[i].flg & kPx3Shown) || game.objects[i].name.starts_with("broken"))
                    continue;
                const MATRIX &joint = cr_get_matrix_LW(model, game.objects[i].joint);
                float lowest = -1e9f;
                for (const Px3Triangle &t : game.objects[i].opaque)
                    for (const Px3Corner &c : t.corner)
                        lowest = std::max(lowest, c.x * joint[0].y + c.y * joint[1].y + c.z * joint[2].y +
                                                      joint[3].y);
                ASSERT_LT(lowest, 4) << "pattern " << pattern << ", frame " << frame << ": "
                                     << game.objects[i].name;
            }
            advance();
        }
    }
}

// The end of a loop is its beginning: no joint moves more from one turn to the next than within one.
TEST_P(Machines, LoopsHaveNoSeams) {
    for (const int pattern : {WZ_STAND, WZ_WALK, WZ_RUN, WZ_FLIGHT, WZ_SHOW}) {
        start(pattern);
        float most = 0, seam = 0;
        const auto moved = [&] {
            std::vector<VECTOR> was;
            for (int i = 0; i < model->nJoint; i++)
                was.push_back(cr_get_matrix_LW(model, i)[3]);
            advance();
            float far = 0;
            for (int i = 0; i < model->nJoint; i++) {
                VECTOR by;
                sceVu0SubVector(by, cr_get_matrix_LW(model, i)[3], was[size_t(i)]);
                far = std::max(far, norm3(by));
            }
            return far;
        };
        for (int frame = 0; frame < 600; frame++) {
            const bool wraps = cr_Animation_pattern_get_mframe(model) == 0;
            float &m = wraps ? seam : most;
            m = std::max(m, moved());
        }
        EXPECT_GT(seam, 0) << pattern;
        EXPECT_LT(seam, 1.01f * most) << pattern;
    }
}

// From a walk into a run without a break in the step.
TEST_P(Machines, WalkLeadsIntoRun) {
    start(WZ_WALK);
    const auto turn = int(model->cr_pattern.regular.mendframe);
    for (int frame = 1; frame < turn - 5; frame++)
        advance();
    ASSERT_EQ(cr_Animation_pattern_blend_sync(model, WZ_RUN, 10, 3), 1);
    for (int frame = 0; frame < 3 * turn; frame++)
        advance();
    const VECTOR foot = cr_get_matrix_LW(model, ankle[0])[3];
    const float frame = cr_Animation_pattern_get_mframe(model);
    EXPECT_EQ(cr_Animation_pattern_get_stat(model), CR_PLAYING);
    start(WZ_RUN);
    while (cr_Animation_pattern_get_mframe(model) != frame)
        advance();
    VECTOR apart;
    sceVu0SubVector(apart, cr_get_matrix_LW(model, ankle[0])[3], foot);
    EXPECT_LT(norm3(apart), 0.01f);
    EXPECT_EQ(int(frame), (3 * turn - 5) % turn);
}

// The weapon points at the enemy while it fires, as far as the body can turn.
TEST_P(Machines, ShotsGoToTheEnemy) {
    for (const VECTOR way : {VECTOR{0, -100, -9000, 1}, {6000, -100, -6000, 1}, {-4000, -2000, -8000, 1}}) {
        enemy = way;
        start(WZ_FIRE);
        while (!flag(WZF_SHOT))
            advance();
        const MATRIX &hand = cr_get_matrix_LW(model, joint("hand.r"));
        VECTOR to;
        sceVu0SubVector(to, enemy, hand[3]);
        sceVu0Normalize(to, to);
        EXPECT_GT(sceVu0Dot(hand[1], to), std::cos(5 * kRadians))
            << way.x << ", " << hand[1].x << " " << hand[1].y << " " << hand[1].z;
    }
}

// Guard and fire over another pattern: neither takes the other's flags down, in any turn of their loops.
TEST_P(Machines, LayersKeepTheFlags) {
    for (const int layer : {WZ_GUARD, WZ_FIRE}) {
        start(WZ_FLIGHT);
        ASSERT_EQ(cr_Animation_pattern_blend_nosync(model, layer, 4, 3, 4, 3), 1);
        int shots = 0;
        for (int frame = 0; frame < 200; frame++) {
            advance();
            shots += flag(WZF_SHOT);
            ASSERT_TRUE(flag(WZF_THRUST) && flag(WZF_FREE)) << frame;
            ASSERT_TRUE(frame < 15 || flag(WZF_GUARD) == (layer == WZ_GUARD)) << frame;
        }
        EXPECT_EQ(shots > 9, layer == WZ_FIRE);
        cr_Animation_pattern_exit_loop(model);
        for (int frame = 0; frame < 99; frame++)
            advance();
        EXPECT_EQ(cr_Animation_pattern_get_stat(model), CR_PLAYING);
        EXPECT_FALSE(flag(WZF_GUARD) || flag(WZF_SHOT));
    }
}

// On a slope it stands as on the level.
TEST_P(Machines, StandsOnSlopes) {
    VECTOR slope = {0.2f, -1, 0.1f, 0};
    sceVu0Normalize(slope, slope);
    for (int i = 0; i < 300; i++)
        cr_Animation_set_ground_direction(model, slope);
    start(WZ_STAND);
    for (int foot = 0; foot < 2; foot++)
        for (const VECTOR &corner : corners(foot))
            EXPECT_NEAR(sceVu0Dot(corner, slope), 0, 0.3f);
}

INSTANTIATE_TEST_SUITE_P(Disc, Machines, testing::Values(Machine{"TAV", kTav}, Machine{"YW2", kYw2}),
                         [](const auto &info) { return std::string(info.param.name); });

} // namespace
