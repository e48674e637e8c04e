// Patterns: their events, and the ways from one into another.
#include "console/memory.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cik_sdcore.h"
#include "tests/cmn/motions.h"
#include <gtest/gtest.h>
#include <set>

namespace {

// A machine of two joints, of which motions turn the lower and the upper one about x.
struct Patterns : testing::Test {
    uint32_t image;
    _paxPx3MDL *model;

    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        image = load_model(px3_file({"machine",
                                     {"none"},
                                     {{"lower", -1, moved(0, 0, 0)}, {"upper", 0, moved(0, -50, 0)}},
                                     {{"hull", 0, box(9, 9, 9), {}}, {"lamp", 1, box(9, 9, 9), {}}}}));
    }

    // A motion turns from one angle to another, in degrees, and one degree in a frame.
    struct Motion {
        float lower_from, lower_to, upper_from, upper_to;
    };
    void play(const std::vector<Motion> &motions, const std::vector<Timeline> &patterns) {
        std::vector<Action> actions;
        for (const Motion &m : motions) {
            const float end = std::max(std::fabs(m.lower_to - m.lower_from), 30.f);
            const auto turn = [=](int joint, float from, float to) {
                return Action{0, end, {{joint, CR_ATTR_ROTATE, {{from, 0, 0, 0}, {to, 0, 0, end}}}}, {}};
            };
            actions.push_back(turn(0, m.lower_from, m.lower_to));
            actions.push_back(turn(1, m.upper_from, m.upper_to));
        }
        model = animated(image, to_heap(cra_file(actions)), to_heap(ptn_file(patterns)), 0);
    }
    float angle(int joint) { return cr_get_rotate(model, joint).x * kDegrees; }
    int status() { return cr_Animation_pattern_get_stat(model); }
};

TEST_F(Patterns, BlendsAndLoops) {
    play({{0, 30, 0, 30}, {90, 120, 90, 120}}, {{{0, PTN_PLAY, 0, 0},
                                                 {20, PTN_BLEND, 0, 0},
                                                 {30, PTN_PLAY, 1, 0},
                                                 {60, PTN_LOOP, 30, 3},
                                                 {61, PTN_END, 0, 0}}});
    ASSERT_EQ(cr_Animation_pattern_start(model, 0, 0), 1);
    std::vector<float> seen;
    while (status() != CR_ENDED && seen.size() < 999) {
        cr_Animation_pattern_update_frame(model, 1);
        seen.push_back(angle(0));
        ASSERT_NEAR(angle(1), angle(0), 0.001f);
    }
    ASSERT_EQ(seen.size(), 20u + 10 + 3 * 30 + 1);
    for (int i = 0; i < 20; i++)
        EXPECT_NEAR(seen[i], i, 0.001f);
    for (int i = 0; i < 10; i++)
        EXPECT_NEAR(seen[20 + i], 19 + (90 - 19) * (i + 1) * 0.1f, 0.001f) << "the way to the next motion";
    for (int i = 0; i < 90; i++)
        EXPECT_NEAR(seen[30 + i], 90 + i % 30, 0.001f) << "which moves then";
    cr_Animation_pattern_update_frame(model, 1);
    EXPECT_EQ(angle(0), seen.back()) << "the last pose stays";
}

TEST_F(Patterns, LoopsEndWhenAskedTo) {
    play({{}}, {{{0, PTN_PLAY, 0, 0},
                 {5, PTN_EXIT, 7, 0},
                 {6, PTN_JUMP, 0, 0},
                 {7, PTN_SETFLAG, 33, 0},
                 {8, PTN_END, 0, 0}}});
    cr_Animation_pattern_start(model, 0, 0);
    for (int i = 0; i < 50; i++)
        cr_Animation_pattern_update_frame(model, 2.5f);
    EXPECT_EQ(status(), CR_PLAYING);
    cr_Animation_pattern_exit_loop(model);
    for (int i = 0; i < 9; i++)
        cr_Animation_pattern_update_frame(model, 1);
    EXPECT_EQ(status(), CR_ENDED);
    uint32_t flag[4];
    cr_Animation_pattern_getflag_int4(model, flag);
    EXPECT_EQ(flag[1], 2u);
}

TEST_F(Patterns, TheClockGoesOnWhenABlendIsLedElsewhere) {
    for (const bool switched : {true, false}) {
        play({{}, {60, 60, 60, 60}},
             {{{0, PTN_PLAY, 0, 0}, {4, PTN_BLEND, 0, 0}, {20, PTN_PLAY, 0, 0}, {90, PTN_END, 0, 0}},
              {{0, PTN_PLAY, 1, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}}});
        cr_Animation_pattern_start(model, 0, 0);
        const auto update = [&](int frames) {
            while (frames--)
                cr_Animation_pattern_update_frame(model, 1);
        };
        update(6);
        ASSERT_EQ(switched ? cr_Animation_pattern_switch_sync(model, 1)
                           : cr_Animation_pattern_blend_sync(model, 1, 5, 0),
                  1);
        update(10);
        EXPECT_EQ(status(), CR_BLENDING);
        EXPECT_EQ(model->cr_pattern.regular.iframe, 16);
        update(10);
        EXPECT_EQ(status(), CR_PLAYING);
        EXPECT_NEAR(angle(0), 60, 0.001f);
    }
}

// Every way from one pattern into another: without a jump of the pose, and to the right one.
TEST_F(Patterns, WaysFromOneIntoAnother) {
    enum { REST, RAISED, ARM, SHOT, CHANGE, DOWN, QUICK };
    const std::vector<Timeline> patterns = {
        {{0, PTN_PLAY, 0, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}},
        {{0, PTN_PLAY, 1, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}},
        {{0, PTN_PLAY, 2, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}}, // the upper body
        {{0, PTN_PLAY, 2, 0}, {20, PTN_END, 0, 0}},
        {{0, PTN_PLAY, 0, 0}, {8, PTN_BLEND, 3, 0}, {20, PTN_PLAY, 3, 0}, {90, PTN_END, 0, 0}},
        {{0, PTN_PLAY, 2, 0}, {12, PTN_BLEND, 0, 0}, {22, PTN_PLAY, 0, 0}, {40, PTN_END, 0, 0}},
        {{0, PTN_PLAY, 2, 0}, {13, PTN_END, 0, 0}},
    };
    using Model = _paxPx3MDL *;
    const auto interpolate = [](Model m) { return cr_Animation_pattern_interpolate(m, RAISED, 10, 0); };
    const auto sync = [](Model m) { return cr_Animation_pattern_blend_sync(m, ARM, 10, 0); };
    const auto fade = [](Model m) { return cr_Animation_pattern_blend_nosync_all(m, RAISED, 10, 0); };
    const auto slow = [](Model m) { return cr_Animation_pattern_blend_nosync_all(m, RAISED, 20, 0); };
    const auto shot = [](Model m) { return cr_Animation_pattern_blend_nosync(m, SHOT, 10, 0, 10, 0); };
    const auto quick = [](Model m) { return cr_Animation_pattern_blend_nosync(m, QUICK, 5, 0, 5, 0); };
    const auto down = [](Model m) { return cr_Animation_pattern_blend_nosync(m, DOWN, 10, 0, 10, 0); };
    const auto other = [](Model m) { return cr_Animation_pattern_switch_sync(m, RAISED); };
    const struct {
        const char *name;
        int first, at; // a pattern, and the frame in which it is left
        int (*way)(Model);
        float lower, upper;           // in the end
        float most;                   // degrees in a frame
        int (*then)(Model) = nullptr; // five frames later
    } cases[] = {
        {"into the first pose, then on", REST, 3, interpolate, 60, 60, 5},
        {"cross-fade of the upper body", REST, 3, sync, 0, 60, 6},
        {"cross-fade of all", REST, 3, fade, 60, 60, 6},
        {"the upper body, and back", REST, 3, shot, 0, 0, 6},
        {"the upper body, with a blend of its own", REST, 3, down, 0, 0, 6.1f},
        {"a blend", CHANGE, 999, nullptr, 30, 30, 5},
        {"a cross-fade that a blend interrupts", CHANGE, 3, slow, 60, 60, 10},
        {"a blend that is led elsewhere", CHANGE, 12, other, 60, 60, 15},
        {"the upper body while the lower one blends", CHANGE, 5, shot, 30, 30, 6},
        {"the lower body blends when the upper one ends", CHANGE, 0, quick, 30, 30, 12},
        {"a cross-fade of the upper body, then one of all", REST, 3, sync, 60, 60, 6, interpolate},
        {"a cross-fade of all, then the upper body", REST, 3, slow, 0, 0, 15, shot},
        {"the upper body, and once more on its way", REST, 3, shot, 0, 0, 6, down},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        play({{}, {60, 60, 60, 60}, {0, 0, 60, 60}, {30, 30, 30, 30}}, patterns);
        ASSERT_EQ(cr_Animation_pattern_start(model, c.first, 0), 1);
        cr_Animation_pattern_update_frame(model, 1);
        for (int frame = 0; frame < 70; frame++) {
            if (frame == c.at) {
                ASSERT_EQ(c.way(model), 1);
            }
            if (c.then && frame == c.at + 5) {
                ASSERT_EQ(c.then(model), 1);
            }
            const float lower = angle(0), upper = angle(1);
            cr_Animation_pattern_update_frame(model, 1);
            EXPECT_NEAR(angle(0), lower, c.most + 0.01f) << "lower body in frame " << frame;
            EXPECT_NEAR(angle(1), upper, c.most + 0.01f) << "upper body in frame " << frame;
        }
        EXPECT_NEAR(angle(0), c.lower, 0.001f);
        EXPECT_NEAR(angle(1), c.upper, 0.001f);
        EXPECT_EQ(status(), CR_PLAYING);
    }
}

TEST_F(Patterns, CrossFadesTurnBack) {
    const Timeline rest = {{0, PTN_PLAY, 0, 0}, {90, PTN_END, 0, 0}},
                   arm = {{0, PTN_PLAY, 1, 0}, {90, PTN_END, 0, 0}};
    play({{}, {0, 0, 60, 60}}, {rest, arm});
    cr_Animation_pattern_start(model, 0, 0);
    cr_Animation_pattern_blend_sync(model, 1, 10, 0);
    std::vector<float> seen;
    for (int i = 0; i < 12; i++) {
        if (i == 4) {
            EXPECT_EQ(cr_Animation_pattern_blend_sync_back(model), 1);
        }
        cr_Animation_pattern_update_frame(model, 1);
        seen.push_back(std::round(angle(1)));
    }
    EXPECT_EQ(seen, (std::vector<float>{6, 12, 18, 24, 30, 24, 18, 12, 6, 0, 0, 0}));
    EXPECT_EQ(cr_Animation_pattern_blend_sync_back(model), 0);
}

TEST_F(Patterns, Refusals) {
    play({{}, {60, 60, 60, 60}},
         {{{0, PTN_PLAY, 1, 0}, {9, PTN_END, 0, 0}}, {{0, PTN_SETFLAG, 1, 0}, {0, PTN_END, 0, 0}}});
    const auto unchanged = [&](int result, int expected) {
        EXPECT_EQ(result, expected);
        EXPECT_EQ(model->cr_pattern.regular.patid, 0);
        EXPECT_EQ(model->cr_pattern.flag[0], 0u);
    };
    unchanged(cr_Animation_pattern_start(model, 2, 1), 0);
    unchanged(cr_Animation_pattern_start(model, -1, 1), 0);
    unchanged(cr_Animation_pattern_start(model, 1, 1), 1);
    EXPECT_EQ(status(), CR_IDLE);
    EXPECT_EQ(cr_Animation_pattern_blend_sync(model, 0, 5, 0), 0);
    EXPECT_EQ(cr_Animation_pattern_start(model, 0, 0), 1);
    unchanged(cr_Animation_pattern_start(model, 0, 0), 0);
    unchanged(cr_Animation_pattern_start(model, 1, 1), 1);
    EXPECT_EQ(status(), CR_PLAYING);
    cr_Animation_pattern_start_end(model, 0);
    cr_Animation_pattern_update_frame(model, 1);
    EXPECT_EQ(status(), CR_ENDED);
    EXPECT_NEAR(angle(0), 60, 0.001f);
}

// 237 types are known. Any other ends the pattern, and so does a jump to itself.
TEST_F(Patterns, TypesOfEvents) {
    std::vector<Timeline> patterns;
    for (int type = 0; type < 0x1000; type++)
        patterns.push_back({{0, type, 0, 0}, {1, PTN_END, 0, 0}});
    play({{}}, patterns);
    _ik_initManageSE(1);
    std::set<int> known;
    for (int type = 0; type < 0x1000; type++) {
        cr_Animation_pattern_start(model, type, 1);
        if (status() == CR_PLAYING)
            known.insert(type);
        model->cr_pattern.status = CR_IDLE;
    }
    EXPECT_EQ(known.size(), 237u - 2) << "but for the end, and the jump";
    for (const int type : {0x000, 0x002, 0x003, 0x00a, 0x106, 0x143, 0x153, 0x232, 0x35e, 0x802, 0x80f})
        EXPECT_EQ(known.count(type), 0u) << type;
}

TEST_F(Patterns, ShowsHidesAndSounds) {
    play({{}}, {{{0, PTN_HIDE, 1, 0}, {2, PTN_SE_ON, 5, 0}, {9, PTN_END, 0, 0}},
                {{0, PTN_SHOW, 1, 0}, {4, PTN_HIDE, 0, 0}, {9, PTN_END, 0, 0}}});
    _ik_initManageSE(1);
    ikgSEData[0].data_num = 6;
    ikgSEData[0].data[5] = {60, 0, 0, 1000, 1};
    cr_Animation_pattern_start(model, 1, 1);
    EXPECT_EQ(model->pObj[1].flg & kPx3Shown, kPx3Shown);
    // The upper body's pattern decides, while it has one.
    cr_Animation_pattern_blend_nosync(model, 0, 2, 0, 2, 0);
    for (int i = 0; i < 5; i++)
        cr_Animation_pattern_update_frame(model, 1);
    EXPECT_EQ(model->pObj[0].flg & kPx3Shown, kPx3Shown);
    EXPECT_EQ(model->pObj[1].flg & kPx3Shown, 0u);
    const IK_SEREQUE_tag *sound = ikgSEQuePrologue.next;
    ASSERT_NE(sound, &ikgSEQueEpilogue);
    EXPECT_EQ(sound->call_num, 5);
    EXPECT_EQ(sound->objAddrID, int(address32(model->pObj)));
    EXPECT_EQ(sound->objPos, &model->pJointCrd[0].workm[3].x);
}

// What the root does in a frame is the game's to do with the whole machine.
TEST_F(Patterns, RootMotion) {
    CR_EXPRESSION root = {};
    root.type = CR_EXP_ROOT;
    root.valid = 1;
    const Action walk = {0,
                         30,
                         {{0, CR_ATTR_TRANSLATE, {{0, 0, 0, 0}, {0, 0, -60, 30}}},
                          {0, CR_ATTR_ROTATE, {{0, 0, 0, 0}, {0, 90, 0, 30}}}},
                         {root}};
    model =
        animated(image, to_heap(cra_file({walk, {0, 30, {}, {}}})),
                 to_heap(ptn_file({{{0, PTN_PLAY, 0, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}}})), 0);
    cr_Animation_pattern_start(model, 0, 0);
    VECTOR way = {}, turn = {};
    for (int i = 0; i < 90; i++) {
        VECTOR step;
        cr_Animation_pattern_get_root_diff_current(step, model);
        sceVu0AddVector(way, way, step);
        cr_Animation_pattern_get_root_rotate_diff_current(step, model);
        sceVu0AddVector(turn, turn, step);
        cr_Animation_pattern_update_frame(model, 1);
        EXPECT_EQ(cr_get_matrix_LW(model, 0)[3].z, 0);
    }
    EXPECT_NEAR(way.z, -180, 0.01f);
    EXPECT_NEAR(turn.y * kDegrees, 270, 0.01f);
}

TEST_F(Patterns, BadFilesAreRefusedByName) {
    const CR_PTN_EVENT end = {9, PTN_END, 0, 0};
    const struct {
        Timeline pattern;
        const char *message;
        int32_t offset = 0; // of the pattern, unless it is 0
    } cases[] = {
        // each file ends with its timeline
        {{end}, "extra block"},
        {{{0, PTN_PLAY, 0, 0}}, "pattern 0 has no end"},
        {{end}, "pattern 0 has no end", INT32_MIN},
        {{{5, PTN_PLAY, 0, 0}, {4, PTN_SETFLAG, 0, 0}, end}, "back from frame 5 to 4"},
        {{{0, PTN_PLAY, 1, 0}, end}, "no such motion"},
        {{{0, PTN_HIDE, 2, 0}, end}, "no such object"},
        {{{0, PTN_SETFLAG, 128, 0}, end}, "no such flag"},
        {{{3, PTN_BLEND, 0, 0}, {3, PTN_PLAY, 0, 0}, end}, "no time"},
    };
    for (const auto &c : cases) {
        play({{}}, {c.pattern});
        static CDFILE from = {0, 0, "TAVC1.PTN", {}};
        from.size = uint32_t(12 + c.pattern.size() * sizeof(CR_PTN_EVENT));
        CmnNoteCdFile(&from, reinterpret_cast<uintptr_t>(model->cr_pattern.ptr_pattern));
        if (c.offset)
            const_cast<int32_t *>(model->cr_pattern.ptr_pattern)[1] = c.offset;
        EXPECT_EXIT(cr_Animation_pattern_start(model, 0, 0), testing::ExitedWithCode(1),
                    std::string("TAVC1.PTN: .*") + c.message);
    }
}

} // namespace
