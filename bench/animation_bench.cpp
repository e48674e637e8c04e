// The motions of a battle: twelve units of 72 joints, each turned by a curve, with the controllers of a
// piloted machine, and half of them on their way from one pattern to another.
#include "tests/cmn/motions.h"
#include <chrono>
#include <cstdio>

// Builds one synthetic unit and times how long its motions take to step. curve() makes the keys,
// half() gathers the curves and controllers for 36 of the 72 joints, and main() packs the halves
// into a motion file beside a pattern file with two loops. Twelve units share those images. In
// each timed frame the odd units are first given a new blend, then every unit is advanced by one.
constexpr int kUnits = 12, kJoints = 72, kHalf = kJoints / 2, kChain = 8, kFrames = 2000;

// With keys of the kind that the disc's motions have.
static KeyCurve curve(int joint, uint8_t attr, float size) {
    // Eleven keys whose fourth value runs 0, 3, ... 30, as far as the 30 that half() gives its
    // action. For size 7, joint 0 and i = 7 the first values are 14, -7, 7 and 21.
    KeyCurve c = {joint, attr, {}};
    for (int i = 0; i <= 10; i++)
        c.smooth.push_back({size * float(i % 5), -size * float((i + joint) % 3), size, 3 * float(i), 1, 1, 1,
                            0, 1, 1, 1, 0});
    return c;
}

static Action half(int first) {
    const bool lower = first == 0;
    Action a = {0, 30, {}, {}};
    if (lower)
        a.curves.push_back(curve(0, CR_ATTR_TRANSLATE, 1));
    // The lower half covers joints 0 to 35 and the upper 36 to 71, so a pair of halves turns every
    // joint once.
    for (int j = first; j < first + kHalf; j++)
        a.curves.push_back(curve(j, CR_ATTR_ROTATE, 7));
    const auto add = [&](CR_EXPRESSION e) { a.expressions.push_back(e); };
    for (int16_t side = 0; side < 2; side++) {
        const int16_t at = int16_t(first + 8 * side + 1);
        add({.AIM = {CR_EXP_AIM, 1, 0, at, int16_t(at + 6), kY, {}}});
        if (lower) {
            const auto j = [=](int i) { return int16_t(at + i); };
            add({.SIK = {CR_EXP_SKELETON, 1, 0, j(1), j(2), j(3), j(6), 9, 9, 1, 0}});
            add({.WZ_ARM01 = {CR_EXP_WZ_ARM01, 1, 0, int16_t(30 + side), j(1), j(2)}});
        } else {
            add({.WZ_SHOULDER = {CR_EXP_WZ_SHOULDER, 1, int16_t(first), int16_t(68 + side), at,
                                 int16_t(at + 1), 1}});
        }
    }
    CR_EXPRESSION e = {};
    e.type = CR_EXP_ROOT;
    e.valid = 1;
    if (lower) {
        add(e);
        // add() stores a copy, so e can be refilled; each new value brings its own type and valid
        // mark.
        e.WZ_STEP = {CR_EXP_WZ_STEP, 1, 32, 33, 34, 0, .5f, 0, 0, 0, 0, .5f, 0, 0, 0, 0, .5f, 0, 0, 0, 0};
        add(e);
    } else {
        for (const auto &[type, joint] :
             {std::pair{CR_EXP_WZ_HEADON, 62}, {CR_EXP_WZ_SHOOT, 63}, {CR_EXP_WZ_WAIST, 64}}) {
            e.LOCKON = {type, 1, int16_t(joint), kNZ, {1, 1, 1, 1}, 0, 0, 0, 0, 0, 0, 0, 0};
            add(e);
        }
    }
    return a;
}

int main() {
    pxMemInit(kHeap, kHeapSize);
    Px3Model m = {"unit", {}, {}, {}};
    // Joint 0 is the root and each multiple of 8 hangs on it; the others hang on the joint before,
    // so 17 follows 16.
    for (int j = 0; j < kJoints; j++)
        m.joints.push_back({"joint", j == 0 ? -1 : j % kChain ? j - 1 : 0, moved(0, 9, 0)});
    const uint32_t image = load_model(px3_file(m));
    const uint32_t cra = to_heap(cra_file({half(0), half(kHalf), half(0), half(kHalf)}));
    const auto loop = [](int motion) {
        return Timeline{{0, PTN_PLAY, motion, 0}, {30, PTN_JUMP, 0, 0}, {31, PTN_END, 0, 0}};
    };
    const uint32_t ptn = to_heap(ptn_file({loop(0), loop(1)}));
    _paxPx3MDL *unit[kUnits];
    for (_paxPx3MDL *&u : unit) {
        u = animated(image, cra, ptn, 0);
        cr_Animation_pattern_start(u, 0, 0);
    }
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 0; frame < kFrames; frame++)
        for (int u = 0; u < kUnits; u++) {
            // The target flips between patterns 0 and 1 with each frame, so odd units get a fresh
            // blend before every update.
            if (u % 2)
                cr_Animation_pattern_blend_nosync_all(unit[u], frame % 2, 10, 3);
            cr_Animation_pattern_update_frame(unit[u], 1);
        }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("%-28s %8.2f ms\n", "motions of 12 units", time.count() / kFrames);
    return 0;
}
