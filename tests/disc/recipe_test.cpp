// From a recipe to a model that the game takes; and what the builder refuses, since it would only show as
// missing pieces.
#include "disc/motion/walker.h"
#include "disc/units/machines.h"
#include "tests/cmn/models.h"
#include "tests/frame.h"
#include <cmath>
#include <functional>
#include <gtest/gtest.h>

namespace {

// Turns recipes into game models with game_model and into the bytes of a file with px3_file, and
// checks what comes out as well as what is turned away. Good models are counted triangle by
// triangle, posed by the game's own code, or compared joint by joint. A refusal ends the process,
// so it is judged from outside by exit code and message. Each test that needs lamp_post builds a
// fresh one, so what one case spoils can't reach the next.
constexpr Colour kGrey{0x808080}, kRed{0xFF0000};

Solid cube(Vec at = {}) {
    return block({-1, -1, -1}, {1, 1, 1}, kGrey).move(at);
}

Model lamp_post() {
    Model m = {"post", {{"foot", "", {}}, {"head.l", "foot", {1, 4, 0}, {0, 0, 30}}}, {}};
    m.add("post", "foot", cube()).add("head.l", "head.l", cube()).add("broken post", "foot", cube());
    return m.mirror();
}

TEST(Recipe, MachinesAreTakenByTheGame) {
    start_frames();
    size_t all_translucent = 0;
    for (const Model &machine : {machine_type("TAV").model, machine_type("YW2").model}) {
        const Px3Model game = game_model(machine);
        size_t opaque = 0, translucent = 0;
        for (const Px3Object &object : game.objects) {
            opaque += object.opaque.size();
            translucent += object.translucent.size();
        }
        _paxPx3MDL *model = paxPx3CreateModel(load_model(px3_file(game)), kPx3Shown);
        ASSERT_TRUE(model) << machine.name;
        int drawn = 0;
        for (int i = 0; i < model->nObj; i++)
            drawn += model->pObj[i].nPoly;
        EXPECT_EQ(size_t(drawn), opaque + translucent) << machine.name;
        all_translucent += translucent;

        // The game poses joints in its own space: there, too, both soles are flat on the ground.
        for (int i = 0; i < model->nJoint; i++) {
            if (!game.joints[size_t(i)].name.starts_with("ankle"))
                continue;
            // Row 1 is the joint's y axis and row 3 its origin. Only because that axis is upright
            // may c.y simply be added to the origin's height below.
            const MATRIX &lw = *paxPx3ModelGetLw(model, i);
            EXPECT_NEAR(lw[1].y, 1, 1e-5) << machine.name;
            // Here y grows downwards, so the lowest corner has the largest y. At ten units to the
            // metre, .3 allows three centimetres.
            float lowest = -1e9f;
            for (const Px3Object &object : game.objects)
                for (const Px3Triangle &t : object.opaque)
                    for (const Px3Corner &c : t.corner)
                        if (object.joint == i)
                            lowest = std::max(lowest, lw[3].y + c.y);
            EXPECT_NEAR(lowest, 0, .3) << machine.name;
        }
        paxPx3Release(model);
    }
    // Had neither machine a translucent triangle, the counts above would prove nothing about them.
    EXPECT_GT(all_translucent, 0u);
}

TEST(Recipe, Numbers) {
    // Joints 3 and 4 are both to be head.l, and the second hangs on the first. Bones without a
    // number take what is free, head.r joint 1; nothing is left for joint 2, which stays nameless
    // and without a parent.
    const Px3Model game = game_model(lamp_post(), {{{3, "head.l"}, {4, "head.l"}}, {{1, "head.r"}}, {2}});
    std::vector<std::string> joints, objects;
    std::vector<int> parents;
    for (const Px3Joint &joint : game.joints) {
        joints.push_back(joint.name);
        parents.push_back(joint.parent);
    }
    for (const Px3Object &object : game.objects)
        objects.push_back(object.name);
    EXPECT_EQ(joints, (std::vector<std::string>{"foot", "head.r", "", "head.l", "head.l"}));
    EXPECT_EQ(parents, (std::vector{-1, 0, -1, 0, 3}));
    EXPECT_EQ(objects, (std::vector<std::string>{"post", "head.r", "broken post", "head.l"}));
    // One metre is ten units and y is turned over, so (1, 4) becomes (10, -40).
    const VECTOR &left = game.joints[3].place[3], &right = game.joints[1].place[3];
    EXPECT_EQ(left.x, 10);
    EXPECT_EQ(left.y, -40);
    EXPECT_EQ(right.x, -10);
    // Both heads lean outwards.
    EXPECT_NEAR(game.joints[3].place[0].y, -.5, 1e-6);
    // The sine of 30 degrees is .5, with its sign turned over like y; the mirrored head has the
    // opposite one.
    EXPECT_NEAR(game.joints[1].place[0].y, .5, 1e-6);
}

// Whatever is cut off a closed body, it stays closed; and what lies inside one isn't drawn.
TEST(Recipe, Solids) {
    const Solid odd = hull({kite(0, 0, 0, 1, 2, .5), kite(3, .3, .4, .4, 1, 0), {{0, 4, .5}}}, kGrey);
    const Solid inside = block({.05, .12, .15}, {.07, .14, .17}, kRed);
    Model m = {"solids", {{"foot", "", {}}}, {}};
    const auto triangles = [&](const Solid &solid) {
        m.parts.clear();
        return game_model(m.add("solid", "foot", solid)).objects[0].opaque.size();
    };
    // Each shape is taken as a copy because add changes it.
    for (Solid s : {odd, odd.bevel(.1), drum({{1, 0}, {1.5, 1}, {1, 2}}, 12, kGrey), dome(1, .5, 8, 3, kGrey),
                    limb({0, 0, 0}, {1, 2, 3}, 1, .5, kGrey)}) {
        const size_t whole = triangles(s);
        EXPECT_GT(whole, 0u);
        EXPECT_GT(triangles(s.torn({0, .3, 0}, {.2, 1, .3}, .3, kRed)), 0u);
        EXPECT_EQ(triangles(s.add(inside)), whole);
        // Nine metres away the block is outside: six faces of two triangles make 12. The block
        // added before is still there and still counts for nothing.
        EXPECT_EQ(triangles(s.add(inside.move(9, 0, 0))), whole + 12);
    }
}

TEST(Recipe, Refused) {
    const struct {
        std::function<void(Model &)> spoil;
        const char *message;
    } cases[] = {
        {[](Model &m) { m["post"].faces.pop_back(); }, "model post: a body of post has a hole"},
        {[](Model &m) {
             std::ranges::for_each(m["post"].faces, [](Face &f) { std::ranges::reverse(f.corners); });
         },
         "model post: a body of post is inside out"},
        {[](Model &m) {
             // The tops of both blocks are at y = 1 and overlap where x and z run from 0 to 1.
             m["post"].add(block({0, 0, 0}, {2, 1, 2}, kRed));
         },
         "model post: two faces of post lie in one plane"},
        {[](Model &m) { m["post"].faces[0].corners[0].x = std::nan(""); }, "model post: .*post"},
        {[](Model &m) { m.parts[0].bone = "hand"; }, "model post: post hangs on hand, which isn't there"},
        {[](Model &m) { m.bone("head.l").parent = "hand"; }, "model post: head.l hangs on hand"},
        {[](Model &m) { m.bone("foot").parent = "head.l"; }, "model post: .* is its own ancestor"},
        {[](Model &m) { m.parts.push_back(m.parts[0]); }, "model post: there are two parts post"},
    };
    for (const auto &c : cases) {
        Model m = lamp_post();
        c.spoil(m);
        // The statement runs in a child process. A recipe that is wrongly accepted gets as far as
        // _Exit(0), which isn't the code expected. The message is a regular expression.
        EXPECT_EXIT((px3_file(game_model(m)), std::_Exit(0)), testing::ExitedWithCode(1), c.message)
            << c.message;
    }
    Px3Model game = game_model(lamp_post());
    game.objects[0].opaque[0].image = 1;
    EXPECT_EXIT(px3_file(game), testing::ExitedWithCode(1), "model post: a triangle of post has texture 1");
    EXPECT_EXIT(game_model(lamp_post(), {{{1, "hand"}}, {}, {}}), testing::ExitedWithCode(1),
                "joint 1 is to be hand");
}

} // namespace
