// TAV, the lance bearer of QUIR: wedges and kites of four corners, and the long needle across its back.
#include "disc/machines.h"

constexpr Colour kL = kQuirLight, kD = kQuirDark, kJ = kQuirJoint;
static const Colour kM = mix(kL, kD, .35), kDeep = mix(kJ, {0x000000}, .45);
static const Colour kGlass = faint(kQuirLamp, .45);

// A spindle with four edges. Its sections are alike, so that its sides are flat.
struct Shape {
    double half_width, front, back;
};
struct Section {
    double y, size, z = 0, x = 0;
};
static Solid spindle(Shape shape, const std::vector<Section> &sections, const Colours &colours) {
    std::vector<Ring> rings;
    for (const Section &s : sections)
        rings.push_back(kite(s.y, s.x, s.z, shape.half_width * s.size, s.z + shape.front * s.size,
                             s.z - shape.back * s.size));
    return loft(rings, colours);
}

// A hinge along x.
static Solid hinge(double radius, double half_width, Colour colour = kJ) {
    return lathe({{radius * .75, -half_width},
                  {radius, -half_width * .8},
                  {radius, half_width * .8},
                  {radius * .75, half_width}},
                 8, {colour})
        .turn('z', 90);
}
static Solid piston(Vec from, Vec to, double radius) {
    const Vec middle = from + (to - from) * .55;
    return limb(from, middle, radius, radius, kJ, .5, 6)
        .add(limb(middle, to, radius * .55, radius * .55, kM, .5, 6));
}
// Slats across the part of a side that lies between (u0, v0) and (u1, v1).
static Solid vent(const Ring &side, double u0, double v0, double u1, double v1, int slats) {
    const Ring q = part_of(side, u0, v0, u1, v1);
    const Vec out = Face{q, {}}.normal();
    Solid s;
    s.add({q[0] + out * .05, q[1] + out * .05, q[2] + out * .05, q[3] + out * .05}, kDeep);
    for (int i = 0; i < slats; i++) {
        const Ring slat = part_of(q, 0, (i + .15) / slats, 1, (i + .7) / slats);
        s.add(hull({slat[0], slat[1], slat[2], slat[3], slat[3] + out * .14, slat[2] + out * .14}, kM));
    }
    return s;
}

static Solid chest() {
    Solid s = spindle({2.1, 2.2, 1.05}, {{-.7, .26, -.05}, {2.1, .97, -.2}, {2.8, .52, -.4}}, {kJ});
    const Solid shell = spindle({2.3, 2.45, 1.2}, {{-.8, .28, -.05}, {2.1, 1, -.2}, {2.95, .56, -.45}}, {kL})
                            .cut({.05, 0, 0}, {-1, 0, 0}, kM);
    s.add(shell.cut({0, 1.3, 0}, {0, 1, 0}, kM).bevel(.09).both());
    s.add(shell.cut({0, 1.45, 0}, {0, -1, 0}, kM).bevel(.09).both());
    const Ring front = {{0, -.8, .64}, {.64, -.8, -.05}, {2.3, 2.1, -.2}, {0, 2.1, 2.25}};
    const Ring right = {{-.64, -.8, -.05}, {0, -.8, .64}, {0, 2.1, 2.25}, {-2.3, 2.1, -.2}};
    s.add(vent(front, .35, .24, .8, .42, 4)).add(vent(right, .2, .24, .65, .42, 4));
    // one upright lamp, on one side of the ridge only
    const Ring slot = part_of(right, .76, .14, .88, .66), lamp = part_of(slot, .25, .04, .75, .96);
    const Vec out = Face{slot, {}}.normal();
    const auto lifted = [&](Ring ring, double by) {
        for (Vec &v : ring)
            v = v + out * by;
        return ring;
    };
    s.add(lifted(slot, .05), kDeep).add(lifted(lamp, .1), kQuirLamp, true);
    // seat: a low wedge in place of a head
    s.add(
        spindle({.95, 1.1, .95}, {{2.8, 1, -.35}, {3.35, .75, -.5}, {3.8, .25, -.85}}, {kD, kD}).bevel(.06));
    // the pack, which carries thrusters and needle
    s.add(hull({kite(.1, 0, -1.4, .7, -1, -1.7), kite(1.2, 0, -1.5, 1.25, -1, -2),
                kite(2.3, 0, -1.4, .8, -1, -1.9)},
               kD)
              .bevel(.08));
    return s;
}

static Solid thruster() {
    return lathe({{0, -.3}, {.3, -.77}, {.38, -.77}, {.3, -.1}, {.16, .15}}, 8, {kDeep, kM, kJ, kJ});
}

static Solid waist() {
    Solid s = spindle({.85, .9, .75}, {{-.75, .62}, {-.2, .95}, {0, .85}}, {kJ}).bevel(.06);
    s.add(spindle({.85, .9, .75}, {{0, .7}, {.3, .95}, {.6, .8}}, {kJ}).bevel(.06));
    return s.add(piston({.62, -.9, -.35}, {.8, .9, -.5}, .12).both());
}

static Solid hips() {
    Solid s = spindle({1.15, 1, .85}, {{-1.35, .16, .1}, {0, 1}, {.5, .62}}, {kD}).bevel(.08);
    s.add(hinge(.5, 1.35));
    return s;
}

static Solid skirt() { // hangs before the thigh and gives way to the knee
    return spindle({.5, .22, .12}, {{-1.9, .1, .25}, {-.5, 1, .2}, {.15, .5, 0}}, {kL}).bevel(.05);
}

static Solid thigh() {
    Solid s = hinge(.6, .48);
    s.add(limb({0, 0, 0}, {0, -3.3, 0}, .42, .36, kJ, .5, 6));
    const Solid shell = spindle({.72, .8, .55}, {{-2.75, .55, .1}, {-.7, 1, .05}, {-.1, .6, 0}}, {kD});
    s.add(shell.cut({0, -1.9, 0}, {0, -1, 0}, kJ).bevel(.06))
        .add(shell.cut({0, -2, 0}, {0, 1, 0}, kJ).bevel(.06));
    return s.add(piston({0, -.8, -.62}, {0, -3.1, -.45}, .14));
}

static Solid shin() {
    Solid s = hinge(.52, .56);
    s.add(limb({0, 0, 0}, {0, -4.5, 0}, .4, .26, kJ, .5, 6));
    const Solid shell = spindle({.86, .95, .95}, {{-4.3, .36, .05}, {-1.4, 1, -.05}, {-.45, .72, .05}}, {kD});
    s.add(shell.cut({0, -2.55, 0}, {0, -1, 0}, kJ).bevel(.07))
        .add(shell.cut({0, -2.65, 0}, {0, 1, 0}, kJ).bevel(.07));
    s.add(spindle({.62, .5, .35}, {{-1.2, .6, .62}, {-.3, 1, .55}, {1.5, .05, .75}}, {kL}).bevel(.05));
    const Ring calf = {{-.31, -4.3, .05}, {0, -4.3, -.29}, {0, -1.4, -1}, {-.86, -1.4, -.05}};
    s.add(vent(calf, .3, .62, .8, .9, 3).both());
    return s;
}

static Solid foot() {
    Solid s = hinge(.4, .45);
    const Solid shell = spindle({.78, 2.6, 1.5}, {{-.95, 1}, {-.8, .99}, {-.1, .36, .05}}, {kD});
    s.add(shell.cut({0, 0, .45}, {0, 0, -1}, kJ).cut({.06, 0, 0}, {-1, 0, 0}, kJ).bevel(.05).both()); // two
                                                                                                      // toes
    s.add(shell.cut({0, 0, .38}, {0, 0, 1}, kJ).bevel(.05));
    s.add(spindle({.7, 2.4, 1.35}, {{-1.05, .94}, {-.9, 1}}, {kJ}));
    return s;
}

static Solid upper_arm() {
    Solid s = hinge(.5, .5);
    s.add(limb({0, 0, 0}, {0, -2.7, 0}, .36, .32, kJ, .5, 6));
    s.add(spindle({.5, .5, .5}, {{-2.2, .7}, {-.5, 1}}, {kD}).bevel(.05));
    return s.add(piston({0, -.7, -.5}, {0, -2.5, -.38}, .1));
}

static Solid forearm() {
    Solid s = hinge(.42, .42);
    s.add(limb({0, 0, 0}, {0, -2.7, 0}, .3, .26, kJ, .5, 6));
    s.add(spindle({.62, .62, .62}, {{-2.5, .5}, {-.8, 1, -.05}, {1, .06, -.35}}, {kL}).bevel(.06));
    return s;
}

static Solid hand() { // a fist around a bar along z
    Solid s = limb({0, .2, 0}, {0, -.2, 0}, .26, .26, kJ, .5, 6);
    s.add(block({-.2, -.72, -.34}, {.08, -.1, .34}, kD).bevel(.05));
    for (const double z : {-.23, 0., .23}) {
        s.add(block({-.16, -.86, z - .1}, {.46, -.62, z + .1}, kJ).bevel(.03, 60));
        s.add(block({.34, -.86, z - .1}, {.52, -.36, z + .1}, kM));
    }
    return s.add(hull(
        {{.0, -.12, .32}, {.0, -.36, .32}, {.4, -.2, .5}, {.42, -.4, .46}, {0, -.2, .52}, {.38, -.2, .34}},
        kJ));
}

static Solid pauldron(bool sign) {
    const Solid shell =
        spindle({1.1, 1.2, 1.25}, {{-1.7, .1, 0, -.1}, {1, 1, 0, .25}, {1.75, .3, 0, -.05}}, {kL});
    Solid s = shell.cut({0, .62, 0}, {0, -1, 0}, kM)
                  .bevel(.08)
                  .add(shell.cut({0, .54, 0}, {0, 1, 0}, kM).bevel(.08));
    if (sign) { // the side's, on the left shoulder
        const Vec low = {0, -1.7, 0}, far = {1.35, 1, 0}, front = {.25, 1, 1.2};
        const Vec middle = (low + far * 1.3 + front * 1.3) * (1 / 3.6),
                  out = unit(cross(far - low, front - low));
        Ring sign = {low, far, front};
        for (Vec &v : sign)
            v = middle + (v - middle) * .5 + out * .06;
        s.add(sign, kD);
    }
    return s;
}

static Solid needle() {
    const Shape blade = {1.3, .36, .36};
    Solid s = spindle(blade, {{-7.3, 0}, {-.35, .95}}, {kD});
    s.add(spindle(blade, {{.35, .96}, {8.5, 0}}, {kL}));
    s.add(spindle(blade, {{-.35, .8}, {.35, .8}}, {kJ}));
    s.add(lathe({{.45, .1}, {.62, .25}, {.62, .6}, {.4, .85}}, 8, {kJ}).turn('x', 90)); // what it turns on
    return s;
}

static Solid rifle() {
    Solid s = hull({kite(1.5, .16, 1.1, .2, 1.35, .75), kite(-1.2, .16, 1.1, .34, 1.6, .72),
                    kite(-4.2, .16, 1.05, .2, 1.3, .85)},
                   kD)
                  .bevel(.05);
    s.add(limb({.16, -3.5, 1.02}, {.16, -7.5, 1.02}, .13, .11, kJ, .5, 6));
    for (const double side : {-1, 1}) // rails
        s.add(hull({{.16 + side * .2, -3.6, 1.3},
                    {.16 + side * .3, -3.6, .95},
                    {.16 + side * .2, -3.6, .8},
                    {.16 + side * .16, -7.2, 1.08},
                    {.16 + side * .24, -7.0, 1.0},
                    {.16 + side * .16, -7.2, .94}},
                   kM));
    return s.add(block({.08, -.75, .2}, {.36, -.1, .8}, kJ).bevel(.04));
}

Model tav() {
    Model m = {"TAV",
               {
                   {"base", "", {0, 0, 0}},
                   {"root", "base", {0, 0, 0}},
                   {"hips", "root", {0, 9, 0}},
                   {"waist", "hips", {0, .9, 0}},
                   {"chest", "waist", {0, 1.2, 0}},
                   {"pauldron.l", "chest", {2.9, 1.2, 0}},
                   {"arm.l", "chest", {2.95, .95, -.1}, {4, 0, 10}},
                   {"elbow.l", "arm.l", {0, -2.75, 0}, {-25, 0, -5}},
                   {"hand.l", "elbow.l", {0, -2.75, 0}},
                   {"skirt.l", "hips", {.62, .1, .75}, {0, 18, 6}},
                   {"hip.l", "hips", {.95, 0, -.1}, {-24, 0, 7}},
                   {"knee.l", "hip.l", {0, -3.4, 0}, {38, 0, 0}},
                   {"ankle.l", "knee.l", {0, -4.6, 0}},
                   {"thruster.l", "chest", {.6, .35, -1.55}, {28, 0, 6}},
                   {"needle", "chest", {.5, .8, -2.75}, {0, 8, -27}},
               },
               {}};
    m.add("chest", "chest", chest());
    m.add("waist", "waist", waist());
    m.add("hips", "hips", hips());
    m.add("skirt.l", "skirt.l", skirt());
    m.add("thigh.l", "hip.l", thigh());
    m.add("shin.l", "knee.l", shin());
    m.add("foot.l", "ankle.l", foot());
    m.add("pauldron.l", "pauldron.l", pauldron(true));
    m.add("arm.l", "arm.l", upper_arm());
    m.add("forearm.l", "elbow.l", forearm());
    m.add("hand.l", "hand.l", hand());
    m.add("thruster.l", "thruster.l", thruster());
    m.add("needle", "needle", needle());
    m.mirror();
    m["pauldron.r"] = pauldron(false).mirror();
    m.bone("arm.r").pose = {14, 0, -8};
    m.bone("elbow.r").pose = {-80, 0, 8};
    m.bone("hip.r").pose = {-16, 0, -8};
    m.bone("knee.r").pose = {34, 0, 0};
    m.add("rifle", "hand.r", rifle());
    return m.upright("ankle.l", 9).upright("ankle.r", -12).stand("root");
}
