// Motion files: curves, poses, and the controllers that run after them.
#include "console/memory.h"
#include "prg/cmn/cdwhere.h"
#include "tests/cmn/motions.h"
#include <gtest/gtest.h>

namespace {

// Radians in one degree, so 190 * kDegree is about 3.316.
constexpr float kDegree = kPi / 180;

// Each test gets a fixture with a fresh heap. The tests free nothing that they put there: files,
// images and models stay until the next SetUp starts the heap again, so no address may be kept
// from one test to another.
struct Motions : testing::Test {
    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        // Static, so that its address stays good after SetUp returns. It spans the whole heap and
        // so covers the place of a file that an earlier test noted there.
        static const CDFILE heap = {0, kHeapSize, "the heap", {}}; // no file of another test lies in it
        CmnNoteCdFile(&heap, kHeap);
    }
};

// Joints at these places, each on the one before, or where `parent` says.
uint32_t skeleton(const std::vector<VECTOR> &place, const std::vector<int> &parent = {}) {
    // Joints only, with no objects to draw. A place is relative to its joint's parent, and -1
    // stands for no parent. By default joint 0 is the root and each later joint hangs on the one
    // before it. A `parent` list that isn't empty needs an entry for each place, since it is read
    // without a check.
    Px3Model m = {"skeleton", {}, {}, {}};
    for (size_t i = 0; i < place.size(); i++)
        m.joints.push_back(
            {"joint", parent.empty() ? int(i) - 1 : parent[i], moved(place[i].x, place[i].y, place[i].z)});
    return load_model(px3_file(m));
}

// Posed once by an action of this kind.
_paxPx3MDL *posed(uint32_t image, const Action &action, float frame = 0) {
    // The action goes into a file of its own as number 0, and the pattern file is empty. Building
    // the model poses nothing; the call after it does, and it runs the action's expressions too. A
    // test that needs several frames calls it again on the returned model.
    _paxPx3MDL *model = animated(image, to_heap(cra_file({action})), to_heap(ptn_file({})));
    cr_Animation_action_set_frame_A(model, 0, frame);
    return model;
}

// Compares x, y and z and leaves w out, so places (w 1) and directions (w 0) can both be given,
// and rows of a matrix as well.
void expect_near(const VECTOR &a, const VECTOR &b, float by = 0.001f) {
    EXPECT_NEAR(a.x, b.x, by);
    EXPECT_NEAR(a.y, b.y, by);
    EXPECT_NEAR(a.z, b.z, by);
}

// The same motion is stored in four formats and read back at the same frames. The keys lie at
// frames 0, 2 and 4. The curves are built in memory with real addresses for their keys, so they
// don't pass through cr_Animation_initialize.
TEST_F(Motions, Curves) {
    // x rises to 10 and falls; y is the cube of the frame, which only the curved ones follow; z is odd.
    static const DATA_LINEAR32_3 linear32[] = {{0, 0, -3, 0}, {10, 8, -3, 2}, {0, 64, -3, 4}};
    // The 16 bit formats hold tenths, in the frame as well as in the values: {100, 80, -30, 20} is
    // 10, 8, -3 at frame 2.
    static const DATA_LINEAR16_3 linear16[] = {{0, 0, -30, 0}, {100, 80, -30, 20}, {0, 640, -30, 40}};
    // After the value and frame come the slope on the way into the key and the slope on the way
    // out, both per frame. For y they are those of the cube, 3 * frame * frame: 0, 12 and 48. For
    // x they are 5 going up and -5 going down, which keeps x straight between its keys.
    static const DATA_BEZIER32_3 bezier32[] = {{0, 0, -3, 0, 0, 0, 0, 0, 5, 0, 0, 0},
                                               {10, 8, -3, 2, 5, 12, 0, 0, -5, 12, 0, 0},
                                               {0, 64, -3, 4, -5, 48, 0, 0, 0, 0, 0, 0}};
    // In tenths again, but the slopes have three numbers each with no fourth after them: 50, 120,
    // 0 is the way into the middle key and -50, 120, 0 the way out.
    static const DATA_BEZIER16_3 bezier16[] = {{0, 0, -30, 0, 0, 0, 0, 50, 0, 0},
                                               {100, 80, -30, 20, 50, 120, 0, -50, 120, 0},
                                               {0, 640, -30, 40, -50, 480, 0, 0, 0, 0}};
    const CR_FCURVE curves[] = {{0, CR_LINEAR32, 3, address32(linear32)},
                                {0, CR_BEZIER32, 3, address32(bezier32)},
                                {0, CR_LINEAR16, 3, address32(linear16)},
                                {0, CR_BEZIER16, 3, address32(bezier16)}};
    for (const CR_FCURVE &curve : curves) {
        const bool curved = curve.inter == CR_BEZIER32 || curve.inter == CR_BEZIER16;
        // Halfway between keys the formats differ: at frame 3 the straight line gives y = (8 + 64)
        // / 2 = 36 and the curved one 27. Frames -9 and 99 lie outside the keys and must give the
        // first and the last key, not a curve carried on.
        const struct {
            float frame, x, linear, cube;
        } cases[] = {{-9, 0, 0, 0},  {0, 0, 0, 0},   {1, 5, 4, 1},   {2, 10, 8, 8},
                     {3, 5, 36, 27}, {4, 0, 64, 64}, {99, 0, 64, 64}};
        for (const auto &c : cases) {
            SCOPED_TRACE(testing::Message() << "type " << int(curve.inter) << ", frame " << c.frame);
            VECTOR value;
            cr_Animation_fcurves_get_values(value, c.frame, curve);
            expect_near(value, {c.x, curved ? c.cube : c.linear, -3, 1}, 0.0001f);
            EXPECT_EQ(value.w, 1);
        }
    }
}

TEST_F(Motions, AnglesWrap) {
    // The result lies above -pi and goes up to pi itself, so -pi comes back as pi. 1000 pi is 500
    // whole turns, which leaves 1. Floats near 3142 are about 0.00024 apart, hence the tolerance.
    const float cases[][2] = {{kPi, kPi}, {-kPi, kPi}, {190 * kDegree, -170 * kDegree}, {1000 * kPi + 1, 1}};
    for (const auto &[from, to] : cases)
        EXPECT_NEAR(normalize_angle(from), to, 0.0002f);
}

// Making a file ready turns its offsets into addresses in place. If a second call did that again,
// each address would be moved once more and point outside the file, so the bytes after both calls
// are compared.
TEST_F(Motions, FilesAreMadeReadyOnce) {
    const KeyCurve walk = {0, CR_ATTR_TRANSLATE, {{0, 0, 0, 0}, {0, 0, 9, 30}}};
    const Bytes file = cra_file({{0, 30, {walk}, {}}, {0, 30, {walk, walk}, {}}});
    const uint32_t at = to_heap(file);
    cr_Animation_initialize(at);
    // A copy of the bytes, since the second call works on the same memory and a pointer would only
    // compare the file with itself.
    const Bytes ready(cr_table<uint8_t>(at), cr_table<uint8_t>(at) + file.size());
    cr_Animation_initialize(at);
    EXPECT_EQ(Bytes(cr_table<uint8_t>(at), cr_table<uint8_t>(at) + file.size()), ready);
    const auto *action = cr_table<CR_ACTION>(cr_table<CR_MOTION_HEADER>(at)->ptr_offset_action);
    // Attribute i of action i: the only one of the first action, then the second of the second, so
    // offsets beyond the first entry of a table are tested too. The key moves z by 9 in 30 frames,
    // which makes 3 at frame 10.
    for (int i = 0; i < 2; i++) {
        VECTOR value;
        cr_Animation_attr_get_value3(value, action[i], i, 10);
        expect_near(value, {0, 0, 3, 1});
    }
}

// Starts from one good file and spoils one field at a time. The loader must then end the program
// with code 1 and a message that has the file's name and, after it, words that tell what is wrong.
TEST_F(Motions, BadFilesAreRefusedByName) {
    const KeyCurve turn = {1, CR_ATTR_ROTATE, {{0, 0, 0, 0}, {0, 0, 90, 30}}};
    CR_EXPRESSION lock = {};
    lock.LOCK = {CR_EXP_LOCK_ROTATE, 1, 1, 0, 0, 0, 0};
    const Bytes good = cra_file({{0, 30, {turn}, {lock}}});
    // The first action lies right behind the header. The const_cast is there only because `in`
    // takes a file that can be changed; `good` is just read here, as each case starts from a copy
    // of it.
    const auto &action = in<CR_ACTION>(const_cast<Bytes &>(good), sizeof(CR_MOTION_HEADER));
    // Read while the file is raw, so these are offsets from its start and fit each copy of `good`.
    // The chain goes from action to attribute, from attribute to curve, and from curve to keys.
    const uint32_t attr = action.ptr_offset_attr_a, expression = action.ptr_offset_exp;
    const uint32_t curve = in<CR_ATTR>(const_cast<Bytes &>(good), attr).ptr_offset_fcurve;
    const uint32_t keys = in<CR_FCURVE>(const_cast<Bytes &>(good), curve).ptr_offset_data;
    // Two joints, numbers 0 and 1. Joint 2 is thus the first that is too high, and -1 lies below
    // the range.
    const uint32_t image = skeleton({{}, {}});

    // The functions capture nothing, so they fit a plain function pointer; what they need comes in
    // as `at`. Where the place is fixed, in the header or the first action, `at` is 0 and isn't
    // used. `message` goes into a regular expression.
    const struct {
        void (*spoil)(Bytes &file, uint32_t at);
        uint32_t at;
        const char *message;
    } cases[] = {
        {[](Bytes &f, uint32_t) { in<CR_MOTION_HEADER>(f, 0).num_action = 99; }, 0, "actions"},
        {[](Bytes &f, uint32_t) { in<CR_MOTION_HEADER>(f, 0).MAGIC = 0; }, 0, "made ready"},
        {[](Bytes &f, uint32_t at) { in<CR_ATTR>(f, at).ptr_offset_fcurve = 0x7ffffff0; }, attr, "curve"},
        {[](Bytes &f, uint32_t at) { in<CR_FCURVE>(f, at).key_num = 0; }, curve, "keys"},
        {[](Bytes &f, uint32_t at) { in<CR_FCURVE>(f, at).key_num = 999; }, curve, "keys"},
        {[](Bytes &f, uint32_t at) { in<CR_FCURVE>(f, at).inter = 4; }, curve, "type 4"},
        {[](Bytes &f, uint32_t at) { in<CR_FCURVE>(f, at).MAGIC = 0; }, curve, "keys"},
        {[](Bytes &f, uint32_t at) { in<DATA_LINEAR32_3>(f, at, 1).frame = 0; }, keys, "keys 0 and 1"},
        {[](Bytes &f, uint32_t) { in<CR_ACTION>(f, sizeof(CR_MOTION_HEADER)).frame_end = -1; }, 0, "frames"},
        {[](Bytes &f, uint32_t) { in<CR_ACTION>(f, sizeof(CR_MOTION_HEADER)).data_size_exp = 16; }, 0,
         "type 1"},
        {[](Bytes &f, uint32_t at) { in<CR_ATTR>(f, at).bind.crd_no = 2; }, attr, "joint 2 of 2"},
        {[](Bytes &f, uint32_t at) { in<CR_EXPRESSION>(f, at).LOCK.crd_no_model = -1; }, expression,
         "hasn't"},
    };
    for (const auto &c : cases) {
        Bytes bad = good;
        c.spoil(bad, c.at);
        // Noted under the address that the copy gets on the heap, which is how the message can
        // name a file when the loader is given just an address. The note has to come before the
        // model is made.
        static CDFILE from = {0, 0, "TAVC1.CRA", {}};
        from.size = uint32_t(bad.size());
        const uint32_t at = to_heap(bad);
        CmnNoteCdFile(&from, at);
        // The whole expression runs in a child process, so the exit ends only that one and the
        // loop goes on. The pattern file is put on the child's heap for the same reason, while the
        // spoiled file above is already in the parent's.
        EXPECT_EXIT(animated(image, at, to_heap(ptn_file({}))), testing::ExitedWithCode(1),
                    std::string("TAVC1.CRA: .*") + c.message);
    }
}

// Each order of rotation turns about the axis first that it names first.
TEST_F(Motions, OrdersOfRotation) {
    // The place in this list is the number that the file stores for the order, so the names can't
    // be sorted otherwise.
    const char *const names[] = {"XYZ", "YZX", "ZXY", "XZY", "YXZ", "ZYX"};
    const VECTOR degrees = {20, 50, 110, 0};
    const uint32_t image = skeleton({{}});
    // The expected matrix is built from single turns about fixed axes, one after another in the
    // order of the name. The three angles differ and none is a multiple of 90, so that a wrong
    // order can't give the same matrix by chance.
    for (uint8_t order = 0; order < 6; order++) {
        MATRIX turned;
        sceVu0UnitMatrix(turned);
        for (const char *axis = names[order]; *axis; axis++) {
            // The letter picks the angle too: 'X' takes element 0 of `degrees`, 'Y' element 1 and
            // 'Z' element 2.
            const float angle = degrees[*axis - 'X'] * kDegree;
            (*axis == 'X'   ? sceVu0RotMatrixX
             : *axis == 'Y' ? sceVu0RotMatrixY
                            : sceVu0RotMatrixZ)(turned, turned, angle);
        }
        // A curve with one key holds its value at any frame. The file takes degrees, while the
        // matrix functions above take radians.
        const KeyCurve turn = {0, CR_ATTR_ROTATE, {{20, 50, 110, 0}}, order};
        // Joint 0 has no parent and stands at the origin, so rows 0 to 2 of its world matrix are
        // its own turn alone. Row 3, its place, isn't compared.
        const MATRIX &joint = cr_get_matrix_LW(posed(image, {0, 0, {turn}, {}}), 0);
        for (int row = 0; row < 3; row++)
            expect_near(joint[row], turned[row]);
    }
}

// The last argument of a blend is the share of the second pose. Angles are mixed as plain numbers:
// halfway between 170 and -170 is 0, not 180. At a quarter it is 170 * 0.75 - 170 * 0.25 = 85,
// with height 8 * 0.25 = 2.
TEST_F(Motions, BlendsAndCapturedPoses) {
    const auto pose = [](float angle, float height) {
        return Action{10,
                      20,
                      {{0, CR_ATTR_ROTATE, {{0, 0, angle, 0}}}, {0, CR_ATTR_TRANSLATE, {{0, height, 0, 0}}}},
                      {}};
    };
    _paxPx3MDL *model =
        animated(skeleton({{}}), to_heap(cra_file({pose(170, 0), pose(-170, 8)})), to_heap(ptn_file({})));
    const auto expect = [&](float degrees, float height) {
        EXPECT_NEAR(cr_get_rotate(model, 0).z, degrees * kDegree, 0.0001f);
        EXPECT_NEAR(cr_get_matrix_LW(model, 0)[3].y, height, 0.0001f);
    };
    cr_Animation_action_set_frame_interp_A(model, 0, 0, 1, 0, 0.5f);
    expect(0, 4); // through 0, not the short way
    cr_Animation_action_set_frame_interp_A(model, 0, 0, 1, 0, 0.25f);
    expect(85, 2);
    // Captures the blended pose (85, 2). The model is then posed by action 1, and that pose is
    // captured through the other function into the same bank. With a share of 0 the first capture
    // must come back whole, so the two captures in one bank don't overwrite each other.
    cr_Animation_action_push_params_B(kBANK_A, model, 0);
    cr_Animation_action_set_frame_A(model, 1, 0);
    cr_Animation_action_push_params_A(kBANK_A, model, 0);
    cr_Animation_action_set_frame_interp_pushed_B(model, kBANK_A, 0, 0, 0);
    expect(85, 2);
    // From the captured action 1 (-170, 8) a quarter of the way to action 0 (170, 0): -170 * 0.75
    // + 170 * 0.25 = -85, and 8 * 0.75 = 6.
    cr_Animation_action_set_frame_interp_pushed_A(model, kBANK_A, 0, 0, 0.25f);
    expect(-85, 6);
}

// Whatever end of a joint is to point at another joint, does.
TEST_F(Motions, Aims) {
    const VECTOR target = {30, -50, 20, 1};
    // Joint 1, which aims, hangs on joint 0, and joint 2 is the target with no parent, so `target`
    // is its place in the world too. Joint 0 gets a turn below, so an aim worked out without the
    // parent's turn would miss.
    const uint32_t image = skeleton({{5, 5, 5, 1}, {1, 2, 3, 1}, target}, {-1, 0, -1});
    for (uint8_t axis = 0; axis < kLAST_AXIS; axis++) {
        CR_EXPRESSION aim = {};
        aim.AIM = {CR_EXP_AIM, 1, 0, 1, 2, axis, {}};
        const KeyCurve turned = {0, CR_ATTR_ROTATE, {{10, 40, -70, 0}}};
        const MATRIX &joint = cr_get_matrix_LW(posed(image, {0, 0, {turned}, {aim}}), 1);
        VECTOR way, end;
        sceVu0SubVector(way, target, joint[3]);
        sceVu0Normalize(way, way);
        // Numbers 0 to 2 are the plus ends of x, y and z, and from 3 on come the minus ends in the
        // same order: 4 is row 1 of the matrix turned round.
        sceVu0ScaleVector(end, joint[axis % 3], axis < 3 ? 1 : -1);
        expect_near(end, way);
    }
}

TEST_F(Motions, AimsKeepTheirLimits) {
    // The target is a quarter turn, about 1.57, away from either axis tried here, so the turn has
    // to stop at the limit of 0.5. All four limits are alike, so this doesn't tell which of them
    // belongs to which direction.
    const uint32_t image = skeleton({{}, {0, -10, 0, 1}}, {-1, -1}); // straight above
    for (const auto &[axis, part, angle] : {std::tuple{kZ, 0, 0.5f}, {kX, 2, -0.5f}}) {
        CR_EXPRESSION aim = {};
        aim.AIM_limited = {CR_EXP_AIM_LIMITED, 1, kNoJoint, 0, 1, axis, {.5f, .5f, .5f, .5f}};
        EXPECT_NEAR(cr_get_rotate(posed(image, {0, 0, {}, {aim}}), 0)[part], angle, 0.0001f);
    }
}

// A leg whose hip is aimed at a joint reaches it with its foot, wherever that is, and bends to its side.
TEST_F(Motions, LegsReach) {
    // Both kinds of record are filled in through the same member, QOV_arm, so its fields have to
    // lie where the other kind reads them as well.
    for (const uint8_t type : {CR_EXP_SKELETON, CR_EXP_QOV_ARM})
        for (const VECTOR goal : {VECTOR{3, 14, 5, 1}, {-12, 2, -9, 1}, {0, 17, 0, 1}})
            for (const float side : {1.f, -1.f}) {
                // Hip, knee and foot are joints 1, 2 and 3, all without an offset: the lengths 8
                // and 10 come from the record. From the hip at (1, 1, 1) the goals are about 13.7,
                // 16.4 and 16.1 away, more than 10 - 8 and less than 10 + 8. A goal outside that
                // range couldn't be reached, and the check of the foot would fail.
                const uint32_t image = skeleton({{1, 1, 1, 1}, {}, {}, {}, goal, {}}, {-1, 0, 1, 2, -1, -1});
                CR_EXPRESSION aim = {}, leg = {};
                // Points the hip's y axis at the goal, joint 4. It stands before the leg in the
                // action, as the leg bends from a hip that is already aimed.
                aim.AIM = {CR_EXP_AIM, 1, kNoJoint, 0, 4, kY, {}};
                leg.QOV_arm = {type, 1, 0, 1, 2, 3, 4, 8, 10, side, 5, {5, 5, 5, 5, 5}};
                _paxPx3MDL *model = posed(image, {0, 0, {}, {aim, leg}});
                expect_near(cr_get_matrix_LW(model, 3)[3], goal);
                // The knee seen from joint 0. Its z must have the sign of `side` and be more than
                // 1, so a straight leg doesn't pass either.
                EXPECT_GT(cr_joint_in(model, 2, 0).z * side, 1);
            }
}

// Parts that follow a dial, or other joints: one of them, for a dial that a motion has turned and moved.
TEST_F(Motions, Rigs) {
    // Numbers of the joints, in the same order as the places below; a new one has to go into both.
    // None has a parent, so no part carries another and its own place and angles are also those in
    // the world. The parts from P on start at the origin.
    enum { BASE, DIAL, ASIDE, FAR, FARTHER, FORE, ELBOW, P, P1, P2, P3, P4, P5, P6, P7 };
    const uint32_t image = skeleton({{},
                                     {},
                                     {0, 10, 10, 1},
                                     {0, 20, 0, 1},
                                     {0, 39, 0, 1},
                                     {0, 10, -20, 1},
                                     {5, 10, 0, 1},
                                     {},
                                     {},
                                     {},
                                     {},
                                     {},
                                     {},
                                     {},
                                     {}},
                                    std::vector<int>(15, -1));
    // Angles in a record are radians, those expected are degrees. The curve for the arms goes from
    // BASE (0, 0) to FAR (20, 0) in y and z, drawn towards ASIDE (10, 10): y = 20t, z = 20t(1 -
    // t). P2 of FIK_arm fits t = 0.7, giving 14 and 4.2, with an angle of atan(-8 / 20) = -21.8. P
    // of DWI_arm fits t = 0.12, giving 2.4 and 2.112. The shoulders follow from a place alone:
    // ELBOW (5, 10) gives atan(5 / 10) = 26.6.
    const struct {
        CR_EXPRESSION record;
        VECTOR turned, moved; // the dial, in degrees
        int part;
        VECTOR place, angles;
    } cases[] = {
        {{.LOCK = {CR_EXP_LOCK_ROTATE, 1, P, 0, 0, kPi / 2, 0}}, {}, {}, P, {}, {0, 90, 0, 0}},
        {{.LOCK = {CR_EXP_LOCK_TRANSLATE, 1, P, 0, 1, 2, 3}}, {}, {}, P, {1, 2, 3, 0}, {}},
        {{.CNS = {CR_EXP_CNS_ROTATE, 1, P, DIAL, 0}}, {5, 6, 7, 0}, {}, P, {}, {5, 6, 7, 0}},
        {{.CNS = {CR_EXP_CNS_TRANSLATE, 1, P, DIAL, 1}}, {}, {5, 6, 7, 0}, P, {5, 6, 7, 0}, {}},
        {{.AIM = {CR_EXP_AIM, 1, kNoJoint, P, P1, kNZ, {}}}, {}, {}, P, {}, {}}, // at its own place
        {{.SIK = {CR_EXP_SKELETON_VARIABLE, 1, 0, P, P1, P2, FAR, 9, 9, 1, DIAL}},
         {},
         {0, -2, 0, 0},
         P2,
         {0, 18, 0, 0},
         {}},
        {{.SIK = {CR_EXP_SKELETON_SIMILAR, 1, 0, P, P1, P2, FAR, 9, 9, 1, DIAL}},
         {0, -9, 0, 0},
         {},
         P2,
         {0, 18, 0, 0},
         {}},
        {{.WUF_claw = {CR_EXP_WUF_CLAW, 1, {P, P1, P2}, DIAL}}, {0, 20, 0, 0}, {}, P2, {}, {-20, 0, 0, 0}},
        {{.FIK_claw = {CR_EXP_FIK_CLAW, 1, {P, P1, P2, P3, P4}, DIAL}},
         {0, 20, 0, 0},
         {},
         P4,
         {},
         {-20, 0, 0, 0}},
        {{.QOV_claw = {CR_EXP_QOV_CLAW, 1, {P, P1, P2, P3, P4, P5}, DIAL}},
         {0, 20, 0, 0},
         {},
         P5,
         {},
         {-20, 0, 0, 0}},
        {{.DWI_claw = {CR_EXP_DWI_CLAW, 1, {P, P1, P2, P3}, DIAL}},
         {0, 20, 0, 0},
         {},
         P3,
         {},
         {-20, 0, 0, 0}},
        {{.QOV_eye = {CR_EXP_QOV_EYE, 1, P, DIAL}},
         {0, -100, 0, 0},
         {},
         P,
         {27.7681f, -14.8593f, 7.65522f, 0},
         {0, -90, 0, 0}},
        {{.HEB_eye = {CR_EXP_HEB_EYE, 1, P, DIAL}},
         {0, 45, 0, 0},
         {},
         P,
         {-27.6138f, -89.7893f, -59.553f, 0},
         {-28, 37.5f, 0, 0}},
        {{.FIK_eye = {CR_EXP_FIK_EYE, 1, P, DIAL}},
         {10, 90, 0, 0},
         {},
         P,
         {-8.3f, -5.6f, -11.5f, 0},
         {10, 45, 0, 0}},
        {{.DWI_eye = {CR_EXP_DWI_EYE, 1, P, DIAL}},
         {0, -45, 0, 0},
         {},
         P,
         {4.81644f, -37.3736f, -30.688f, 0},
         {0, -33, 0, 0}},
        {{.WUF_eye = {CR_EXP_WUF_EYE, 1, P, DIAL}}, {0, 0, 50, 0}, {}, P, {0, -36.5f, -27, 0}, {0, 0, 46, 0}},
        {{.QU1_gat = {CR_EXP_QU1_GAT, 1, {P, P1, P2, P3}, DIAL}}, {0, -15, 0, 0}, {}, P, {}, {0, -90, 0, 0}},
        {{.QU1_gat = {CR_EXP_QU1_GAT, 1, {P, P1, P2, P3}, DIAL}},
         {0, -60, 0, 0},
         {},
         P1,
         {0, 0, 19.5f, 0},
         {}},
        {{.WUF_arm = {CR_EXP_WUF_ARM, 1, {P, P1, P2}, {BASE, DIAL, BASE}}},
         {-90, 0, 0, 0},
         {},
         P2,
         {},
         {25, 0, 0, 0}},
        // Two lengths of 10, and then the one that stands upright.
        {{.YW2_pipe = {CR_EXP_YW2_PIPE, 1, BASE, {P, P1, P2, P3, P4}, FARTHER, 1}},
         {},
         {},
         P,
         {4.184f, 2.738f, 0, 0},
         {0, 0, -56.8f, 0}},
        {{.YW2_pipe = {CR_EXP_YW2_PIPE, 1, BASE, {P, P1, P2, P3, P4}, FARTHER, -1}},
         {},
         {},
         P2,
         {-12.675f, 19.5f, 0, 0},
         {}},
        // Along curves from BASE to FAR.
        {{.FIK_arm = {CR_EXP_FIK_ARM, 1, {P, P1, P2, P3}, {BASE, ASIDE, FAR}}},
         {},
         {},
         P2,
         {0, 14, 4.2f, 0},
         {-21.8f, 0, 0, 0}},
        {{.DWI_arm = {CR_EXP_DWI_ARM, 1, {P, P1, P2, P3, P4, P5, P6, P7}, {BASE, ASIDE, FAR}}},
         {},
         {},
         P,
         {0, 2.4f, 2.112f, 0},
         {37.2f, 0, 0, 0}},
        {{.WUF_leg = {CR_EXP_WUF_LEG, 1, {P, P1, P2, P3}, {BASE, DIAL}}},
         {18, 0, 0, 0},
         {0, 20, 0, 0},
         P1,
         {0, 4.486f, -1.181f, 0},
         {-12.1f, 0, 0, 0}},
        {{.DWI_leg = {CR_EXP_DWI_LEG, 1, BASE, {P, P1, P2, P3}, {BASE, DIAL, BASE}, 1}},
         {18, 0, 0, 0},
         {0, 20, 0, 0},
         P,
         {-0.392f, 0.518f, -0.157f, 0},
         {-13.4f, 0, 36.7f, 0}},
        {{.DWI_leg = {CR_EXP_DWI_LEG, 1, BASE, {P, P1, P2, P3}, {BASE, DIAL, BASE}, 1}},
         {18, 0, 0, 0},
         {0, 20, 0, 0},
         P3,
         {},
         {10, 0, 0, 0}},
        {{.WZ_ARM01 = {CR_EXP_WZ_ARM01, 1, BASE, P, P1, FORE}}, {}, {}, P, {}, {-43.4f, 0, 0, 0}},
        {{.WZ_SHOULDER = {CR_EXP_WZ_SHOULDER, 1, BASE, P, P1, ELBOW, 1}}, {}, {}, P, {}, {0, 0, 26.6f, 0}},
        {{.HEB_shoulder = {CR_EXP_HEB_SHOULDER, 0, BASE, P, P1, FORE, 1}}, {}, {}, P, {}, {-63.4f, 0, 0, 0}},
        {{.BUQ_tire = {CR_EXP_BUQ_TIRE, 1, {P, P1, P2, P3, P4, P5, P6}, DIAL}},
         {10, 0, 0, 0},
         {},
         P6,
         {},
         {12, 0, 0, 0}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(testing::Message() << "type " << int(c.record.type) << ", part " << c.part);
        const VECTOR &t = c.turned, &m = c.moved;
        // A new model for each case, so nothing is left over from the case before. The motion sets
        // the dial first, and the record then reads it within the same call.
        _paxPx3MDL *model = posed(image, {0,
                                          0,
                                          {{DIAL, CR_ATTR_ROTATE, {{t.x, t.y, t.z, 0}}},
                                           {DIAL, CR_ATTR_TRANSLATE, {{m.x, m.y, m.z, 0}}}},
                                          {c.record}});
        expect_near(cr_get_translate(model, c.part), c.place);
        VECTOR angles;
        sceVu0ScaleVector(angles, cr_get_rotate(model, c.part), kDegrees);
        // Wider than for places, because most of the angles above are rounded to a tenth of a
        // degree, which alone can be 0.05 off.
        expect_near(angles, c.angles, 0.06f);
    }
}

// An eye that looks aside comes back to the middle before it looks up.
TEST_F(Motions, EyesOnACross) {
    CR_EXPRESSION eye = {};
    eye.AIM = {CR_EXP_KUX_EYE, 1, 0, 1, 0, kNZ, {}};
    _paxPx3MDL *model = posed(skeleton({{}, {}}), {0, 0, {}, {eye}});
    // Sets where to look and then runs some frames, each of which may turn the eye by 10 degrees
    // at most; the 0.1 above that is for rounding. The model keeps its angles between calls, so
    // each look starts where the last one ended.
    const auto look = [&](VECTOR at, int frames) {
        for (int i = 0; i < 20; i++)
            cr_Animation_set_headOn_target_position(model, at);
        for (int i = 0; i < frames; i++) {
            // A copy, as the next call changes the angles in the model.
            const VECTOR was = cr_get_rotate(model, 1);
            cr_Animation_action_set_frame_A(model, 0, 0);
            VECTOR step;
            sceVu0SubVector(step, cr_get_rotate(model, 1), was);
            EXPECT_LT(norm3(step), 10.1f * kRadians);
        }
        return cr_get_rotate(model, 1);
    };
    // The target is 45 degrees aside, which takes five of the nine frames; the others show that
    // the eye stays there.
    EXPECT_NEAR(look({-100, 0, -100, 1}, 9).y, kPi / 4, 0.001f);
    // Three frames bring the eye from 45 back to 15 degrees. Until y is 0, x must not move at all,
    // hence the exact comparison. The nine frames of the last look are enough for two more back to
    // the middle and five up.
    const VECTOR back = look({0, -100, -100, 1}, 3);
    EXPECT_EQ(back.x, 0);
    EXPECT_NEAR(back.y, 15 * kRadians, 0.001f);
    EXPECT_NEAR(std::fabs(look({0, -100, -100, 1}, 9).x), kPi / 4, 0.001f);
}

// One track of five shows at a time, for one frame or two.
TEST_F(Motions, Caterpillars) {
    // Five objects, one for each picture of the track, and two joints: number 0 is the dial whose
    // y sets the speed, number 1 the tire.
    Px3Model m = {"tracks", {"none"}, {{"dial", -1, moved(0, 0, 0)}, {"tire", -1, moved(0, 0, 0)}}, {}};
    for (int i = 0; i < 5; i++)
        m.objects.push_back({"track", 0, box(1, 1, 1), {}});
    const uint32_t image = load_model(px3_file(m));
    const CR_EXPRESSION track = {.BUQ_caterpillar = {CR_EXP_BUQ_CATERPILLAR, 1, 5, {0, 1, 2, 3, 4}, 0, 1, 2}};
    for (const auto &[place, expected] : {std::pair{-80.f, "012340123"},
                                          {-180.f, "001122334"},
                                          {25.f, "333333333"},
                                          {0.f, "333333333"},
                                          {-10.f, "323232323"}}) {
        // Made anew for each speed, because the picture to show next depends on what the frames
        // before have done: the loop below sets the same action and frame each time and still gets
        // another picture.
        _paxPx3MDL *model =
            animated(image,
                     to_heap(cra_file(
                         {{0,
                           0,
                           {{0, CR_ATTR_TRANSLATE, {{0, place, 0, 0}}}, {1, CR_ATTR_ROTATE, {{45, 0, 0, 0}}}},
                           {track}}})),
                     to_heap(ptn_file({})));
        // One digit for each object shown. Nine frames must give nine digits, so a frame that
        // shows none or two of them spoils the string.
        std::string shown;
        for (int frame = 0; frame < 9; frame++) {
            cr_Animation_action_set_frame_A(model, 0, 0);
            for (int i = 0; i < 5; i++)
                if (model->pObj[i].flg & kPx3Shown) {
                    shown += char('0' + i);
                    // The tire is turned by 45 degrees, or pi / 4; twice that less 1 is the value
                    // here, about 0.571.
                    EXPECT_NEAR(model->pObj[i].s_ofs, kPi / 2 - 1, 0.001f);
                }
        }
        EXPECT_EQ(shown, expected);
    }
}

// Feet stand flat on a slope, wherever the machine is and however it is turned.
TEST_F(Motions, FeetTiltWithTheGround) {
    CR_EXPRESSION step = {};
    step.WZ_STEP.type = CR_EXP_WZ_STEP;
    step.WZ_STEP.valid = 1;
    // Joint 1 stands in for all three feet.
    step.WZ_STEP.crd_no_feet_prg = step.WZ_STEP.crd_no_feet_prg_l = step.WZ_STEP.crd_no_feet_prg_r = 1;
    // The slope leans about 0.22 from upright, well within these limits, so the foot can follow it
    // fully.
    step.WZ_STEP.front_limit0 = step.WZ_STEP.rear_limit0 = step.WZ_STEP.side_limit0 = 0.5f;
    _paxPx3MDL *model = posed(skeleton({{}, {}}), {0, 0, {}, {step}});
    // Changed after the model was posed, so the base matrix has to be brought up to date before
    // the slope is given. The slope is a direction in the world: the turn of 2 must be taken out
    // of it for the foot, and the far place must have no effect.
    model->baseParam.trans = {9000, -20, 4000, 1};
    model->baseParam.rotate = {0, 2, 0, 0};
    paxCrdUpdate(&model->baseCoord);
    VECTOR slope = {0.2f, -1, 0.1f, 0};
    sceVu0Normalize(slope, slope);
    // Given many times, so the check doesn't depend on a single call taking the new slope over in
    // full.
    for (int i = 0; i < 300; i++)
        cr_Animation_set_ground_direction(model, slope);
    cr_Animation_action_set_frame_A(model, 0, 0);
    VECTOR up;
    // y points down, so up is row 1 of the matrix turned round.
    sceVu0ScaleVector(up, cr_get_matrix_LW(model, 1)[1], -1);
    expect_near(up, slope);
}

// The head looks where the enemy is, as far as it can turn, and back to the front when it may no longer.
TEST_F(Motions, HeadsLookAtTheEnemy) {
    CR_EXPRESSION head = {};
    head.LOCKON.type = CR_EXP_WZ_HEADON;
    head.LOCKON.valid = 1;
    head.LOCKON.crd_no_model = 1;
    head.LOCKON.aim_axis = kNZ;
    // The checks below show the first as the limit upwards and the second as the one downwards.
    // The other two are for the sides and alike.
    head.LOCKON.limit = {0.6f, 0.1f, 0.8f, 0.8f};
    // The same record, switched off. It becomes action 1, so the tests can blend from a head that
    // follows the enemy to one that doesn't.
    CR_EXPRESSION off = head;
    off.LOCKON.valid = 0;
    _paxPx3MDL *model =
        animated(skeleton({{}, {0, -50, 0, 1}}), to_heap(cra_file({{0, 0, {}, {head}}, {0, 0, {}, {off}}})),
                 to_heap(ptn_file({})));
    // The way the head faces after its target has been given often enough to settle. The face is
    // the minus end of z, as in aim_axis.
    const auto look = [&](VECTOR at) {
        for (int i = 0; i < 30; i++)
            cr_Animation_set_headOn_target_position(model, at);
        cr_Animation_action_set_frame_A(model, 0, 0);
        VECTOR ahead;
        sceVu0ScaleVector(ahead, cr_get_matrix_LW(model, 1)[2], -1);
        return ahead;
    };
    // Target less head: (30, -90, -100) - (0, -50, 0). It is about 0.37 up and 0.29 aside, inside
    // the limits, so the head must point at it exactly.
    VECTOR way = {30, -40, -100, 0};
    sceVu0Normalize(way, way);
    expect_near(look({30, -90, -100, 1}), way);
    // The asin of the height of a unit vector is its angle from level, with a minus for up as y
    // points down. Both targets are more than 1.4 away from level, so the limit decides.
    EXPECT_NEAR(std::asin(-look({0, -900, -100, 1}).y), 0.6f, 0.001f) << "up";
    EXPECT_NEAR(std::asin(look({0, 900, -100, 1}).y), 0.1f, 0.001f) << "down";

    // Switched on in one of two actions, it has that action's part.
    look({50, -50, -100, 1});
    // The target was level with the head and about 0.46 aside, inside the limit, so y holds the
    // whole turn.
    const float aside = cr_get_rotate(model, 1).y;
    cr_Animation_action_set_frame_interp_A(model, 0, 0, 1, 0, 0.25f);
    EXPECT_NEAR(cr_get_rotate(model, 1).y, 0.75f * aside, 0.0001f);
    // With the record off, the head doesn't jump to the front: one frame takes an eighth off the
    // angle that the blend left. In size, 0.464 becomes 0.348 in the blend and 0.304 here.
    cr_Animation_action_set_frame_A(model, 1, 0);
    EXPECT_NEAR(cr_get_rotate(model, 1).y, 0.75f * aside * 0.875f, 0.0001f);
}

} // namespace
