// YW2, the furnace of VORX: domes, drums and bells of 8 to 16 sides, and boilers on its back.
#include "disc/machines.h"
#include <algorithm>
#include <cmath>

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;
static const Colour kDeep = mix(kB, {0x000000}, .5), kEdge = mix(kO, kWhite, .2), kRim = mix(kR, kWhite, .14);
static const Colour kFire = faint(kVorxLamp, .35);
constexpr double kDepth = .86; // the body is wider than deep

// Turned like a lathe's work, from the bottom up; each colour begins at its point.
struct Course {
    double r, y;
    Colour colour;
};
// Splits the table into the two lists that lathe() takes, so that each point can be written next
// to its colour.
static Solid turned(const std::vector<Course> &courses, int sides) {
    std::vector<Radius> profile;
    Colours colours;
    for (const Course &c : courses) {
        profile.push_back({c.r, c.y});
        colours.push_back(c.colour);
    }
    return lathe(profile, sides, colours);
}
// A joint is a ball in the space between two drums, and so never shows a gap.
static Solid ball(double radius) {
    std::vector<Radius> profile;
    // Five rings from -1.1 to 1.1 radians, so the ball stops short of its poles: with radius 1 it
    // reaches .89 up and down and ends in rings of .45.
    for (int i = -2; i <= 2; i++)
        profile.push_back({radius * std::cos(i * .55), radius * std::sin(i * .55)});
    return lathe(profile, 8, {kDeep});
}

static Solid body() {
    // Points that share a height make flat steps, and between 1.42 and 2.04 they leave a groove
    // with its wall at 4.06, where the louvres go. The bone is .95 above the hips, so the lower
    // rim at -.6 meets the hips' widest ring at .35.
    Solid s = turned({{2.9, -.6, kR},
                      {4.05, .5, kR},
                      {4.35, 1.3, kRim},
                      {4.26, 1.42, kDeep},
                      {4.06, 1.42, kDeep},
                      {4.06, 2.04, kDeep},
                      {4.4, 2.04, kEdge},
                      {4.52, 2.16, kO},
                      {4.46, 2.95, kDeep},
                      {4.38, 3.05, kO},
                      {3.98, 4.05, kO},
                      {3.45, 4.75, kDeep},
                      {3.34, 4.85, kO},
                      {2.2, 5.6, kO},
                      {1.2, 5.95, kB},
                      {1.15, 6.08, kB},
                      {.9, 6.16, kB},
                      {0, 6.16, kB}},
                     16)
                  .scale(1, 1, kDepth);
    for (int i = 0; i < 16; i++) { // ribs down to the hips
        const Vec low = {2.95, -.5, 0}, middle = {4.07, .52, 0}, high = {4.35, 1.25, 0}, out = {.13, -.08, 0},
                  wide = {0, 0, .1};
        // Two hulls that share their cross-section at `middle`, since a hull is convex and the rib
        // bends there.
        const Solid rib = hull({low - wide, low + wide, middle - wide, middle + wide,
                                middle + out + wide * .6, middle + out - wide * .6, low + out},
                               kB)
                              .add(hull({high - wide, high + wide, middle - wide, middle + wide,
                                         middle + out + wide * .6, middle + out - wide * .6, high + out * .3},
                                        kB));
        // Odd numbers alone: eight ribs, 45 degrees apart, from 22.5 on. Each is turned first and
        // flattened afterwards, as the body is, so that it follows the surface in front as well as
        // at the sides.
        if (i % 2)
            s.add(rib.turn('y', i * 22.5).scale(1, 1, kDepth));
    }
    for (int i = -3; i <= 3; i++) { // louvres before the fire
        // In radians, about 11 degrees apart, so the seven cover some 33 degrees to either side.
        const double a = i * .19;
        const auto place = [&](const Solid &what) {
            // Turned to face outwards, then moved to the wall of the groove. The depth is
            // flattened like the body's: in the middle z is 3.47, with the wall at 4.06 * .86 =
            // 3.49.
            return what.turn('y', a * 180 / M_PI).move(4.02 * std::sin(a), 1.73, kDepth * 4.04 * std::cos(a));
        };
        s.add(place(block({-.19, -.2, 0}, {.19, .2, .06}, kVorxLamp).lamp()));
        // Begins at .06, where the first box ends. In the middle it reaches z 3.67 and so stays
        // behind the edge above it, at 4.4 * .86 = 3.78.
        s.add(place(block({-.23, -.25, .06}, {.23, .25, .2}, kFire).lamp()));
    }
    return s;
}

static Solid boiler() { // with a thruster at its foot
    // The last point drops back to 4.2 on the axis, which hollows the chimney. With 1.14 at its
    // widest and its place at x 1.5, a pair has .72 between them.
    Solid s = turned({{.62, -.1, kB},
                      {1.05, .25, kR},
                      {1.05, .75, kB},
                      {1.14, .8, kB},
                      {1.14, 1.05, kB},
                      {1.05, 1.1, kR},
                      {1.05, 2.9, kEdge},
                      {.98, 3, kO},
                      {.75, 3.45, kO},
                      {.36, 3.6, kB},
                      {.36, 4.4, kB},
                      {.44, 4.45, kB},
                      {.44, 4.75, kB},
                      {.32, 4.75, kDeep},
                      {0, 4.2, kDeep}},
                     10);
    return s;
}
static Solid shell() { // what is left of one
    // The foot and the wall of boiler() without its dome and chimney, so that it fits where the
    // whole one stood.
    return turned({{.62, -.1, kB}, {1.05, .25, kR}, {1.05, 2.9, kR}}, 10);
}
static Solid thruster() {
    // Begins inside on the axis, goes down to the mouth at -1 and comes back up the outside, so
    // the lamp sits .6 deep in the bell.
    return turned({{0, -.4, kVorxLamp},
                   {.2, -.5, kDeep},
                   {.62, -1, kB},
                   {.72, -1, kB},
                   {.5, -.2, kB},
                   {.45, .1, kB},
                   {0, .1, kB}},
                  10);
}

static Solid hips() {
    Solid s =
        turned({{1.5, -.75, kB}, {2.3, -.4, kB}, {2.85, .35, kB}, {2.5, .9, kB}}, 12).scale(1.1, 1, .95);
    for (const double z : {-.7, 0., .7}) // the grate
        s.add(block({-1, -.79, z - .16}, {1, -.7, z + .16}, kVorxLamp).lamp());
    return s.add(ball(1.3).move(2.45, -.2, 0).both());
}

static Solid thigh() {
    // The ball is at -2.3, where the knee bone turns, so it stays centred however far the knee
    // bends. arm() does the same for the elbow at -2.8.
    return turned({{1.05, -2.1, kB}, {1.2, -1.5, kB}, {1.2, -.6, kB}, {1, 0, kB}}, 10)
        .add(ball(1.2).move(0, -2.3, 0));
}

static Solid shin() {
    // A skirt over the ankle. That bone is at -2.65 and the foot's collar rises .9 above it, to
    // -1.75, so it ends inside the rim at -2.35 and no gap opens.
    Solid s = turned({{2.15, -2.35, kB},
                      {2.35, -2.25, kB},
                      {2.35, -1.95, kRim},
                      {2.2, -1.85, kR},
                      {1.95, -1.05, kR},
                      {1.5, -.3, kRim},
                      {1.3, -.24, kB}},
                     12);
    // The kneecap, a dome turned by 78 degrees and not 90, so that it isn't quite level.
    return s.add(turned({{1.15, -.3, kO}, {1.15, .2, kO}, {.8, .58, kO}, {.3, .72, kO}}, 10)
                     .turn('x', 78)
                     .move(0, -.3, .95));
}

static Solid foot() {
    Solid s = turned({{2.3, -.98, kB},
                      {2.52, -.9, kB},
                      {2.52, -.72, kB},
                      {2.3, -.5, kB},
                      {1.95, -.45, kDeep},
                      {1.95, 0, kDeep},
                      {1.7, .9, kDeep}},
                     12);
    for (const double z : {-1.1, 0., 1.1}) // treads
        s.add(block({-1.5, -1.08, z - .28}, {1.5, -.9, z + .28}, kDeep));
    return s;
}

static Solid shoulder() {
    Solid s = turned({{1.55, -1.1, kB},
                      {1.75, -1, kO},
                      {2.05, -.65, kO},
                      {2.05, .5, kEdge},
                      {1.95, .68, kO},
                      {1.65, 1.15, kO}},
                     12)
                  .turn('z', -90);
    Ring half;
    // Half a disc of nine points, anticlockwise seen from outside. At x 1.2 it is .05 beyond the
    // shoulder's last ring, which the turn has brought to 1.15, so the two don't share a plane.
    for (int i = 8; i >= 0; i--)
        half.push_back({1.2, -.3 + 1.3 * std::sin(M_PI * i / 8), 1.3 * std::cos(M_PI * i / 8)});
    return s.add(half, kR);
}

static Solid arm() {
    return turned({{.85, -2.5, kB}, {.95, 0, kB}}, 8).add(ball(1.05).move(0, -2.8, 0));
}

static Solid forearm() {
    return turned({{1.2, -3.4, kB},
                   {1.6, -3.05, kB},
                   {1.72, -2.9, kR},
                   {1.72, -1.2, kR},
                   {1.3, -.2, kRim},
                   {1.1, -.1, kB}},
                  12);
}

static Solid claw() {
    Solid s;
    for (const double turn : {0, 90, 180, 270}) {
        // Begins .1 inside the end of the forearm at -3.4, bulges out to 1.3 and closes in to .4
        // at the tip.
        const Solid finger = hull({{-.3, -3.3, .6},
                                   {.3, -3.3, .6},
                                   {-.36, -3.3, 1.15},
                                   {.36, -3.3, 1.15},
                                   {-.26, -4.1, 1},
                                   {.26, -4.1, 1},
                                   {-.26, -4.1, 1.3},
                                   {.26, -4.1, 1.3},
                                   {-.12, -4.8, .4},
                                   {.12, -4.8, .4}},
                                  kB);
        s.add(finger.turn('y', turn));
    }
    return s;
}

static Solid gun() { // the muzzle is where the game lets its shots begin
    Solid s = turned({{.78, -2.6, kB}, {.78, -3, kB}}, 4);
    s = turned({{.78, -5.7, kR}, {.9, -5.6, kR}, {.9, -4.9, kRim}, {.78, -4.8, kB}, {.78, -2.6, kB}}, 10);
    // The bore begins on the axis .6 behind the mouth at -7.2, runs round the lip and comes back
    // over the outside, to end .1 inside the barrel.
    s.add(lathe({{0, -6.6}, {.5, -7.2}, {.8, -7.2}, {.88, -7.1}, {.88, -6.5}, {.62, -6.3}, {.62, -5.6}}, 10,
                {kDeep, kR, kRim, kR, kR, kB}));
    return s.move(.19, 0, .89);
}

static Solid hook() { // a blade that is heated, folded along the gun
    // The origin is the pivot: the small drum lies across it and the blade starts there, so that
    // turning the bone swings the blade.
    return hull({{-.14, .1, 0},
                 {.14, .1, 0},
                 {0, -1.2, .55},
                 {-.16, -.6, -.3},
                 {.16, -.6, -.3},
                 {0, -5.6, .1},
                 {0, -5.2, -.12}},
                kB)
        .add(turned({{.35, -.3, kB}, {.35, .3, kB}}, 8).turn('z', 90));
}

static Solid pod() { // three missiles, one above the other
    Solid s = hull({{1.6, -2.05, .8},
                    {2.6, -2.05, .8},
                    {1.6, -2.05, -.6},
                    {2.5, -2.05, -.6},
                    {1.8, -4.25, .8},
                    {2.75, -4.25, .8},
                    {1.8, -4.25, -.6},
                    {2.65, -4.25, -.6}},
                   kR)
                  .bevel(.12);
    for (const Vec at : {Vec{2.11, -2.45, .83}, {2.21, -3.14, .89}, {2.38, -3.86, .95}})
        s.add(turned({{.26, -.4, kB}, {.26, 0, kO}, {0, .12, kO}}, 8).turn('x', 90).move(at));
    return s;
}

static Solid bomb() { // to be thrown
    return turned({{0, -.55, kB}, {.4, -.5, kB}, {.55, -.2, kO}, {.55, .2, kB}, {.4, .5, kB}, {0, .55, kB}},
                  8)
        .move(0, .35, -3);
}

// Five pieces between the shoulder and the forearm. The rig that bends them in the game places them so.
static void add_hose(Model &m, const std::string &side) {
    const Bone &elbow = m.bone("elbow" + side);
    const double bend = elbow.pose.x * M_PI / 180;
    const Vec from = {0, -.35, -1.1}, end = {0, -.7, -1.35};
    // Takes the far end, which is fixed to the forearm, into the arm's space by the elbow's turn
    // about x.
    const Vec to = Vec{0, std::cos(bend) * end.y - std::sin(bend) * end.z,
                       std::sin(bend) * end.y + std::cos(bend) * end.z} +
                   elbow.at;
    const Vec way = to - from;
    // Each piece counts as 1 long: two lead out, one runs straight, two lead back. `a` is what the
    // first two cover along the way, half of it less half the middle piece.
    const double half = std::sqrt(dot(way, way)) / 2, a = half - .5;
    // How far the hose bows out: more as its ends come closer together. The upper bound keeps
    // hypot(a, b) below the 2 that two pieces can span, as long as that leaves room for 1.1.
    const double b = std::clamp(12.675 * 19.5 / half / 100, 1.1, std::max(1.1, std::sqrt(4 - a * a) - .1));
    // Two pieces and the line across them make a triangle with two equal sides, and `g` is the
    // angle at its base. `first` and `second` are the angles of the pieces from straight down.
    // With the left elbow at -18 degrees, a is 1.27, b is 1.40 and they are about 67 and 29
    // degrees.
    const double g = std::acos(std::min(1.0, std::hypot(a, b) / 2));
    const double first = g + std::atan(b / a), second = M_PI / 2 - (g + std::atan(a / b));
    // Its -y points at the far end and, through the 90 about y, its x points backwards, so the
    // hose bows out behind the arm.
    m.bones.push_back({"hose" + side, "arm" + side, from, {0, 90, std::atan2(-way.z, -way.y) * 180 / M_PI}});
    m.bones.push_back({"hose end" + side, "elbow" + side, end});
    const Vec q1 = {std::sin(first), -std::cos(first), 0}, q3 = {b, -a, 0};
    // The middles of the first two pieces. The last two mirror them about half the way, with the
    // opposite turns.
    const Vec p0 = q1 * .5, p1 = (q1 + q3) * .5;
    const auto piece = [&](int i, Vec at, double turn) {
        const std::string name = "hose " + std::to_string(i) + side;
        m.bones.push_back({name, "hose" + side, at, {0, 0, turn * 180 / M_PI}});
        // Drawn 1.2 long for a length of 1, so that each reaches .1 into its neighbours.
        m.add(name, name, turned({{.2, -.6, kB}, {.27, -.35, kB}, {.27, .35, kB}, {.2, .6, kB}}, 6));
    };
    piece(0, p0, first);
    piece(1, p1, second);
    piece(2, {b, -half, 0}, 0);
    piece(3, {p1.x, -2 * half - p1.y, 0}, -second);
    piece(4, {p0.x, -2 * half - p0.y, 0}, -first);
}

Model yw2() {
    // Offsets count from the parent bone. The table has the middle and the left side, and mirror()
    // makes the right.
    Model m = {"YW2",
               {
                   {"base", "", {0, 0, 0}},
                   {"root", "base", {0, 0, 0}},
                   {"hips", "root", {0, 6.1, 0}},
                   {"body", "hips", {0, .95, 0}},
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
    // Parts of the left arm and leg have to be added before this to get a twin. The claw and the
    // gun come after it, as each belongs to one arm.
    m.mirror();
    m.add("broken boilers", "body",
          shell().torn({0, 1.6, 0}, {.2, 1, -.4}, .5, kDeep).move(1.5, 1.3, -4.3).both());
    m.add("claw", "elbow.l", claw());
    m.add("bomb", "hips", bomb());
    // After mirror(), which makes this bone, and before add_hose(), which reads the bend from its
    // pose.
    m.bone("elbow.r").pose = {-62, 0, 3};
    m.bones.push_back({"hook", "hand.r", {.15, -1, 1.95}});
    m.add("gun", "hand.r", gun());
    m.add("hook", "hook", hook());
    add_hose(m, ".l");
    add_hose(m, ".r");
    return m.upright("ankle.l", 6).upright("ankle.r", -6).stand("root");
}
