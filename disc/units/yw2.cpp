// YW2, the furnace of VORX: domes, drums and bells of 8 to 16 sides, and boilers on its back.
#include "disc/motion/walker.h"
#include <algorithm>
#include <cmath>

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;
static const Colour kDeep = mix(kB, {0x000000}, .5), kEdge = mix(kO, kWhite, .2), kRim = mix(kR, kWhite, .14);
static const Colour kFire = faint(kVorxLamp, .35);
constexpr double kDepth = .86; // the body is wider than deep

static Solid body() {
    Solid s = lathe({{kR, {{2.9, -.6}, {4.05, .5}}},
                     {kRim, {{4.35, 1.3}}},
                     {kDeep, {{4.26, 1.42}, {4.06, 1.42}, {4.06, 2.04}}},
                     {kEdge, {{4.4, 2.04}}},
                     {kO, {{4.52, 2.16}}},
                     {kDeep, {{4.46, 2.95}}},
                     {kO, {{4.38, 3.05}, {3.98, 4.05}}},
                     {kDeep, {{3.45, 4.75}}},
                     {kO, {{3.34, 4.85}, {2.2, 5.6}}},
                     {kB, {{1.2, 5.95}, {1.15, 6.08}, {.9, 6.16}, {0, 6.16}}}},
                    16)
                  .scale(1, 1, kDepth);
    for (int i = 1; i < 16; i += 2) { // ribs down to the hips
        const Solid rib = limb({4.36, 1.26, 0}, {4.08, .5, 0}, .1, .13, kB, .5)
                              .add(limb({4.08, .52, 0}, {2.94, -.55, 0}, .13, .13, kB, .5));
        s.add(rib.turn('y', i * 22.5).scale(1, 1, kDepth));
    }
    for (int i = -3; i <= 3; i++) { // louvres before the fire
        const double a = i * .19;
        const auto place = [&](const Solid &what) {
            return what.turn('y', a * 180 / M_PI).move(4.02 * std::sin(a), 1.73, kDepth * 4.04 * std::cos(a));
        };
        s.add(place(block({-.19, -.2, 0}, {.19, .2, .06}, kVorxLamp).lamp()));
        s.add(place(block({-.23, -.25, .06}, {.23, .25, .2}, kFire).lamp()));
    }
    return s;
}

static Solid boiler() { // with a thruster at its foot
    return lathe({{kB, {{.62, -.1}}},
                  {kR, {{1.05, .25}}},
                  {kB, {{1.05, .75}, {1.14, .8}, {1.14, 1.05}}},
                  {kR, {{1.05, 1.1}}},
                  {kEdge, {{1.05, 2.9}}},
                  {kO, {{.98, 3}, {.75, 3.45}}},
                  {kB, {{.36, 3.6}, {.36, 4.4}, {.44, 4.45}, {.44, 4.75}}},
                  {kDeep, {{.32, 4.75}, {0, 4.2}}}},
                 10);
}
static Solid shell() { // what is left of one
    return lathe({{kB, {{.62, -.1}}}, {kR, {{1.05, .25}, {1.05, 2.9}}}}, 10);
}
static Solid thruster() {
    return lathe({{kVorxLamp, {{0, -.4}}},
                  {kDeep, {{.2, -.5}}},
                  {kB, {{.62, -1}, {.72, -1}, {.5, -.2}, {.45, .1}, {0, .1}}}},
                 10);
}

static Solid hips() {
    Solid s = lathe({{kB, {{1.5, -.75}, {2.3, -.4}, {2.85, .35}, {2.5, .9}}}}, 12).scale(1.1, 1, .95);
    for (const double z : {-.7, 0., .7}) // the grate
        s.add(block({-1, -.79, z - .16}, {1, -.7, z + .16}, kVorxLamp).lamp());
    return s.add(ball(1.3, kDeep).move(2.45, -.2, 0).both());
}

static Solid thigh() {
    return lathe({{kB, {{1.05, -2.1}, {1.2, -1.5}, {1.2, -.6}, {1, 0}}}}, 10)
        .add(ball(1.2, kDeep).move(0, -2.3, 0));
}

static Solid shin() {
    Solid s = lathe({{kB, {{2.15, -2.35}, {2.35, -2.25}}},
                     {kRim, {{2.35, -1.95}}},
                     {kR, {{2.2, -1.85}, {1.95, -1.05}}},
                     {kRim, {{1.5, -.3}}},
                     {kB, {{1.3, -.24}}}},
                    12);
    return s.add(
        lathe({{kO, {{1.15, -.3}, {1.15, .2}, {.8, .58}, {.3, .72}}}}, 10).turn('x', 78).move(0, -.3, .95));
}

static Solid foot() {
    Solid s = lathe({{kB, {{2.3, -.98}, {2.52, -.9}, {2.52, -.72}, {2.3, -.5}}},
                     {kDeep, {{1.95, -.45}, {1.95, 0}, {1.7, .9}}}},
                    12);
    for (const double z : {-1.1, 0., 1.1}) // treads
        s.add(block({-1.5, -1.08, z - .28}, {1.5, -.9, z + .28}, kDeep));
    return s;
}

static Solid shoulder() {
    Solid s = lathe({{kB, {{1.55, -1.1}}},
                     {kO, {{1.75, -1}, {2.05, -.65}}},
                     {kEdge, {{2.05, .5}}},
                     {kO, {{1.95, .68}, {1.65, 1.15}}}},
                    12)
                  .turn('z', -90);
    // The side's sign is a thick plate: from 150 m on the depth buffer can't tell paint from what it lies on.
    Ring half;
    for (int i = 0; i <= 8; i++)
        for (const double x : {1.1, 1.42})
            half.push_back({x, -.3 + 1.3 * std::sin(M_PI * i / 8), 1.3 * std::cos(M_PI * i / 8)});
    return s.add(hull(half, kR));
}

static Solid arm() {
    return lathe({{kB, {{.85, -2.5}, {.95, 0}}}}, 8).add(ball(1.05, kDeep).move(0, -2.8, 0));
}

static Solid forearm() {
    return lathe({{kB, {{1.2, -3.4}, {1.6, -3.05}}},
                  {kR, {{1.72, -2.9}, {1.72, -1.2}}},
                  {kRim, {{1.3, -.2}}},
                  {kB, {{1.1, -.1}}}},
                 12);
}

static Solid claw() {
    Solid s;
    for (const double turn : {0, 90, 180, 270})
        s.add(limb({0, -3.3, .85}, {0, -4.7, .45}, .5, .16, kB, .5).turn('y', turn));
    return s;
}

static Solid gun() { // the muzzle is where the game lets its shots begin
    Solid s =
        lathe({{kR, {{.78, -5.7}, {.9, -5.6}}}, {kRim, {{.9, -4.9}}}, {kB, {{.78, -4.8}, {.78, -2.6}}}}, 10);
    s.add(lathe({{kDeep, {{0, -6.6}}},
                 {kR, {{.5, -7.2}}},
                 {kRim, {{.8, -7.2}}},
                 {kR, {{.88, -7.1}, {.88, -6.5}}},
                 {kB, {{.62, -6.3}, {.62, -5.6}}}},
                10));
    return s.move(.19, 0, .89);
}

static Solid hook() { // a blade that is heated, folded along the gun
    return hull({kite(.1, 0, 0, .14, .1, -.1), kite(-.9, 0, 0, .16, .5, -.3), kite(-5.5, 0, 0, .03, .1, -.1)},
                kB)
        .add(hinge(.35, .3, kB));
}

static Solid pod() { // three missiles, one above the other
    Solid s = block({1.65, -4.25, -.6}, {2.72, -2.05, .8}, kR).bevel(.12);
    for (const Vec at : {Vec{2.11, -2.45, .83}, {2.21, -3.14, .89}, {2.38, -3.86, .95}})
        s.add(lathe({{kB, {{.26, -.4}}}, {kO, {{.26, 0}, {0, .12}}}}, 8).turn('x', 90).move(at));
    return s;
}

static Solid bomb() { // to be thrown
    return lathe({{kB, {{0, -.55}, {.4, -.5}}}, {kO, {{.55, -.2}}}, {kB, {{.55, .2}, {.4, .5}, {0, .55}}}}, 8)
        .move(0, .35, -3);
}

// Five pieces between the shoulder and the forearm. The rig that bends them in the game places them so.
static void add_hose(Model &m, const std::string &side) {
    const Bone &elbow = m.bone("elbow" + side);
    const double bend = elbow.pose.x * M_PI / 180;
    const Vec from = {0, -.35, -1.1}, end = {0, -.7, -1.35};
    const Vec to = Vec{0, std::cos(bend) * end.y - std::sin(bend) * end.z,
                       std::sin(bend) * end.y + std::cos(bend) * end.z} +
                   elbow.at;
    const Vec way = to - from;
    const double half = std::sqrt(dot(way, way)) / 2, a = half - .5;
    const double b = std::clamp(12.675 * 19.5 / half / 100, 1.1, std::max(1.1, std::sqrt(4 - a * a) - .1));
    const double g = std::acos(std::min(1.0, std::hypot(a, b) / 2));
    const double first = g + std::atan(b / a), second = M_PI / 2 - (g + std::atan(a / b));
    m.bones.push_back({"hose" + side, "arm" + side, from, {0, 90, std::atan2(-way.z, -way.y) * 180 / M_PI}});
    m.bones.push_back({"hose end" + side, "elbow" + side, end});
    const Vec q1 = {std::sin(first), -std::cos(first), 0}, q3 = {b, -a, 0};
    const Vec p0 = q1 * .5, p1 = (q1 + q3) * .5;
    const auto piece = [&](int i, Vec at, double turn) {
        const std::string name = "hose " + std::to_string(i) + side;
        m.bones.push_back({name, "hose" + side, at, {0, 0, turn * 180 / M_PI}});
        m.add(name, name, lathe({{kB, {{.2, -.6}, {.27, -.35}, {.27, .35}, {.2, .6}}}}, 6));
    };
    piece(0, p0, first);
    piece(1, p1, second);
    piece(2, {b, -half, 0}, 0);
    piece(3, {p1.x, -2 * half - p1.y, 0}, -second);
    piece(4, {p0.x, -2 * half - p0.y, 0}, -first);
}

Model yw2() {
    Model m = {"YW2",
               {
                   {"base", "", {0, 0, 0}},
                   {"root", "base", {0, 0, 0}},
                   {"hips", "root", {0, 6.1, 0}},
                   {"aim", "hips", {0, .95, 0}},
                   {"body", "aim", {}},
                   {"shoulder.l", "body", {5.65, 2.65, -.1}},
                   {"arm.l", "shoulder.l", {.1, -1, .1}, {0, 0, 5}},
                   {"elbow.l", "arm.l", {0, -2.8, 0}, {-18, 0, -3}},
                   {"hand.l", "elbow.l", {0, .6, 0}},
                   {"hip.l", "hips", {2.5, -.2, 0}, {-10, 0, 4}},
                   {"knee.l", "hip.l", {0, -2.3, 0}, {16, 0, 0}},
                   {"ankle.l", "knee.l", {0, -2.65, 0}},
                   {"pod.l", "knee.l", {-.15, 1.9, -.2}},
                   {"lamp", "body", {0, 1.78, 2.95}},
                   {"thruster.l", "body", {1.5, 1, -4.3}},
               },
               {}};
    m.add("body", "body", body());
    m.add("boilers", "body", boiler().move(1.5, 1.3, -4.3).both());
    m.add("thruster.l", "thruster.l", thruster());
    m.add("hips", "hips", hips());
    m.add("thigh.l", "hip.l", thigh());
    m.add("shin.l", "knee.l", shin());
    m.add("foot.l", "ankle.l", foot());
    m.add("shoulder.l", "shoulder.l", shoulder());
    m.add("arm.l", "arm.l", arm());
    m.add("forearm.l", "elbow.l", forearm());
    m.add("pod.l", "pod.l", pod());
    m.add("broken shoulder.l", "shoulder.l", shoulder().torn({0, .5, .2}, {.2, 1, .7}, .7, kDeep));
    m.mirror();
    m.add("broken boilers", "body",
          shell().torn({0, 1.6, 0}, {.2, 1, -.4}, .5, kDeep).move(1.5, 1.3, -4.3).both());
    m.add("claw", "elbow.l", claw());
    m.add("bomb", "hips", bomb());
    m.bone("elbow.r").pose = {-62, 0, 3};
    m.bones.push_back({"hook", "hand.r", {.15, -1, 1.95}});
    m.bones.push_back({"muzzle", "hand.r", {.19, -7.2, .89}});
    m.add("gun", "hand.r", gun());
    m.add("hook", "hook", hook());
    add_hose(m, ".l");
    add_hose(m, ".r");
    return m.upright("ankle.l", 6).upright("ankle.r", -6).stand("root");
}

// A hose starts towards its end, and its pieces lie between.
static Rigs rigs(const JointNumber &joint) {
    Rigs rigs;
    for (const std::string side : {".r", ".l"}) {
        const int16_t start = joint("hose" + side), end = joint("hose end" + side);
        rigs.upper.emplace_back().AIM = {CR_EXP_AIM, 1, joint("arm" + side), start, end, kY, {}};
        CR_EXPRESSION &hose = rigs.upper.emplace_back();
        hose.YW2_pipe = {CR_EXP_YW2_PIPE, 1, start, {}, end, 1};
        for (int i = 0; i < 5; i++)
            hose.YW2_pipe.crd_no_pipe[i] = joint("hose " + std::to_string(i) + side);
    }
    return rigs;
}

// Hoses bend backwards, and the free arm stays clear of the wide shin.
static const Pose kCarry = {{"hose.l", {0, 90, 0}}, {"hose.r", {0, 90, 0}}, {"arm.l", {0, 0, 16}}};

const Walker kYw2 = {
    .model = yw2,
    .manner = {.cycle = 46,
               .step = .5,
               .run = .8,
               .lift = .08,
               .sway = .12,
               .spread = .02,
               .twist = 8,
               .roll = 6,
               .toes = 12,
               .sink = .2,
               .kneel = .27,
               .wrist = 0,
               .across = .2,
               .slowness = 1.4},
    .carry = {kCarry,
              kCarry + Pose{{"arm.r", {10, 0, -16}}, {"elbow.r", {-40, 0, 0}}, {"hook", {-75, 0, 0}}}},
    .guns = {},
    .followers = {},
    .rigs = rigs};
