// The machines' own bodies and motions, as the game plays them.
#include "tests/disc/parade.h"
#include <utility>

namespace {

struct Machines : Parade {
    bool walks() const { return machine.gait == WZG_LEGS; }
    // The lowest corners of a foot, with the way that the machine has come.
    std::vector<Vec> corners(int foot) {
        const std::string name = foot == WZF_FOOT_R ? "ankle.r" : "ankle.l";
        const double sole = recipe.bone(foot == WZF_FOOT_R ? "sole.r" : "sole.l").at.y;
        const int ankle = joint(name);
        std::vector<Vec> all;
        for (const Part &part : recipe.parts)
            if (part.bone == name)
                for (const Face &face : part.solid.faces)
                    for (const Vec v : face.corners)
                        if (v.y < sole + .01)
                            all.push_back(on(ankle, v) + Vec{way.x, 0, -way.z} * .1);
        return all;
    }
};

// Whatever a machine does, what touches the ground stays where it is and doesn't sink into it.
TEST_P(Machines, FeetStand) {
    std::vector<Vec> was[2];
    int stood[2] = {};
    play_all([&](int pattern, int frame) {
        for (int foot = 0; foot < 2; foot++) {
            const std::vector<Vec> is = corners(foot);
            bool stands = false;
            for (size_t i = 0; i < is.size() && frame > 0 && !flag(WZF_DOWN); i++) {
                const Vec a = was[foot][i], b = is[i];
                ASSERT_GT(b.y, -.02) << "pattern " << pattern << ", frame " << frame << ", foot " << foot;
                if (a.y > .03 || b.y > .03)
                    continue;
                stands = true;
                ASSERT_LT(std::hypot(b.x - a.x, b.z - a.z), .02)
                    << "pattern " << pattern << ", frame " << frame << ", foot " << foot;
            }
            stood[foot] += stands && pattern == WZ_WALK;
            was[foot] = is;
            ASSERT_TRUE(walks() || !flag(foot)) << pattern;
        }
    });
    for (int foot = 0; foot < 2 && walks(); foot++)
        EXPECT_GT(stood[foot], length(WZ_WALK) / 4);
}

// Nor does anything else sink into the ground, lying or standing.
TEST_P(Machines, NothingSinks) {
    play_all([&](int pattern, int frame) {
        for (size_t i = 0; i < game.objects.size(); i++) {
            if (!(model->pObj[i].flg & kPx3Shown))
                continue;
            const MATRIX &joint = cr_get_matrix_LW(model, game.objects[i].joint);
            float lowest = -1e9f;
            for (const Px3Triangle &t : game.objects[i].opaque)
                for (const Px3Corner &c : t.corner)
                    lowest =
                        std::max(lowest, c.x * joint[0].y + c.y * joint[1].y + c.z * joint[2].y + joint[3].y);
            ASSERT_LT(lowest, 4) << "pattern " << pattern << ", frame " << frame << ": "
                                 << game.objects[i].name;
        }
    });
}

// The game plays gaits and steps at their own rate, and trusts the table for how far they lead.
TEST_P(Machines, GaitsHaveTheTablesSpeeds) {
    const struct {
        int pattern, frames;
        float x, z;
    } cases[] = {{WZ_RUN, 100, 0, -100 * machine.run},
                 {WZ_WALK, 100, 0, -100 * machine.run * kWzWalkPart},
                 {WZ_BACK, 100, 0, 100 * machine.run * kWzBackPart},
                 {WZ_STEP_L, 60, kStepLength, 0},
                 {WZ_STEP_R, 60, -kStepLength, 0},
                 {WZ_STEP_B, 60, 0, kStepLength}};
    for (const auto &c : cases) {
        start(c.pattern);
        for (int frame = 0; frame < c.frames; frame++)
            advance();
        EXPECT_NEAR(way.x, c.x, 2) << c.pattern;
        EXPECT_NEAR(way.z, c.z, 2) << c.pattern;
    }
}

// Whatever a machine does, and wherever it aims as it runs, no part passes through another.
TEST_P(Machines, PartsStayApart) {
    constexpr double kDeepest = .4; // Metres. Less than this looks like two parts that touch.
    Overlaps overlaps(recipe);
    const auto measure = [&](const std::string &when) { overlaps.measure(places(), when); };
    start(WZ_STAND);
    measure("standing");
    overlaps.allow(); // What a recipe has set into another part may stay as deep in it.
    play_all([&](int pattern, int frame) {
        if (frame % 2 == 0)
            measure("pattern " + std::to_string(pattern) + ", frame " + std::to_string(frame));
    });
    for (const float x : {-9000.f, 9000.f})
        for (const auto &[gait, layer] :
             {std::pair{WZ_RUN, WZ_STAND}, {WZ_RUN, WZ_FIRE}, {WZ_WALK, WZ_GUARD}}) {
            enemy = {x, -100, 0, 1};
            start(gait);
            if (layer != WZ_STAND)
                cr_Animation_pattern_blend_nosync(model, layer, 4, 3, 4, 3);
            for (int frame = 0; frame < length(gait); frame++, advance())
                measure("sideways under pattern " + std::to_string(layer) + ", frame " +
                        std::to_string(frame));
        }
    for (const Overlaps::Pair &pair : overlaps.pairs)
        EXPECT_LT(pair.deepest - pair.allowed, kDeepest)
            << pair.a->name << " and " << pair.b->name << ": " << pair.when;
}

// No part starts or stops turning with more of a jerk than a blow has. Only the gatling's barrels whirl.
TEST_P(Machines, NothingSnaps) {
    constexpr double kHardest = 40; // Degrees by which a part may miss where its last turn would lead it.
    Places last, before;
    play_all([&](int pattern, int frame) {
        const Places now = places();
        for (const auto &[part, place] : now) {
            if (frame < 2 || part->name == "barrels" || !last.contains(part) || !before.contains(part))
                continue;
            const Axes was = last[part].axes, off = place.axes.back() * was * before[part].axes.back() * was;
            ASSERT_GT((off.x.x + off.y.y + off.z.z - 1) / 2, std::cos(kHardest * kDegree))
                << "pattern " << pattern << ", frame " << frame << ": " << part->name;
        }
        before = std::exchange(last, now);
    });
}

// The end of a loop is its beginning: no joint moves more from one turn to the next than within one.
TEST_P(Machines, LoopsHaveNoSeams) {
    for (const int pattern : {WZ_STAND, WZ_WALK, WZ_RUN, WZ_BACK, WZ_FLIGHT, WZ_SHOW}) {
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
    const VECTOR foot = cr_get_matrix_LW(model, WZJ_FOOT_R)[3];
    const float frame = cr_Animation_pattern_get_mframe(model);
    EXPECT_EQ(cr_Animation_pattern_get_stat(model), CR_PLAYING);
    start(WZ_RUN);
    while (cr_Animation_pattern_get_mframe(model) != frame)
        advance();
    VECTOR apart;
    sceVu0SubVector(apart, cr_get_matrix_LW(model, WZJ_FOOT_R)[3], foot);
    EXPECT_LT(norm3(apart), 0.01f);
    EXPECT_EQ(int(frame), (3 * turn - 5) % turn);
}

// The weapon points at the enemy while it fires, as far as the body can turn.
TEST_P(Machines, ShotsGoToTheEnemy) {
    for (const VECTOR way : {VECTOR{0, -100, -9000, 1},
                             {6000, -100, -6000, 1},
                             {-4000, -1500, -8000, 1},
                             {-9000, -100, 1500, 1}}) {
        enemy = way;
        start(WZ_FIRE);
        while (!flag(WZF_SHOT))
            advance();
        MATRIX hand = cr_get_matrix_LW(model, WZJ_ELBOW_R);
        VECTOR to;
        sceVu0SubVector(to, enemy, hand[3]);
        sceVu0Normalize(to, to);
        if (machine.model == WZM_HEB) // Its barrels lie across its arms.
            sceVu0ScaleVector(hand[1], hand[2], -1);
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

// On a slope its soles lie flat and its body is upright, and a body that has fallen lies on the ground.
TEST_P(Machines, StandsOnSlopes) {
    VECTOR slope = {0.2f, -1, 0.1f, 0};
    sceVu0Normalize(slope, slope);
    for (int i = 0; i < 300; i++)
        cr_Animation_set_ground_direction(model, slope);
    start(WZ_STAND);
    for (int foot = 0; foot < 2; foot++)
        for (const Vec corner : corners(foot))
            EXPECT_NEAR(dot(corner, {slope.x, -slope.y, -slope.z}), 0, .03);
    if (walks()) {
        EXPECT_GT(placement(WZJ_HIPS).axes.y.y, std::cos(5 * kDegree));
    }
    start(WZ_FALL);
    for (int frame = 2; frame < length(WZ_FALL); frame++)
        advance();
    double lowest = 1e9;
    for (const Part &part : shown())
        for (const Face &face : part.solid.faces)
            for (const Vec corner : face.corners)
                lowest = std::min(lowest, dot(corner, {slope.x, -slope.y, -slope.z}));
    EXPECT_NEAR(lowest, 0, .4);
}

FOR_ALL_MACHINES(Machines);

// The links under a track lie still on the ground, whichever way the machine goes.
using Tracked = Machines;
TEST_P(Tracked, LinksHoldTheGround) {
    const auto ridges = [&] { // Where they touch the ground.
        std::vector<double> all;
        for (const Part &part : shown())
            for (const Face &face : part.solid.faces)
                for (const Vec v : face.corners)
                    if (part.name.starts_with("links") && v.y < .1 && std::abs(v.z) < 3)
                        all.push_back(v.z - way.z / 10);
        return all;
    };
    for (const int pattern : {WZ_RUN, WZ_WALK, WZ_BACK, WZ_STAND}) {
        start(pattern);
        for (int frame = 0; frame < 12; frame++) {
            const std::vector<double> was = ridges();
            advance();
            const std::vector<double> is = ridges();
            ASSERT_FALSE(is.empty());
            const double middle =
                std::ranges::min(is, {}, [&](double z) { return std::abs(z + way.z / 10); });
            EXPECT_TRUE(std::ranges::any_of(was, [&](double z) { return std::abs(z - middle) < .1; }))
                << pattern << ", frame " << frame;
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Disc, Tracked, testing::Values("BUQB1"));

} // namespace
