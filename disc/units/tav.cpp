// TAV, the lance bearer of QUIR: wedges and kites of four corners, and the long needle across its back.
#include "disc/motion/walker.h"

constexpr Colour kL = kQuirLight, kD = kQuirDark, kJ = kQuirJoint;
static const Colour kM = mix(kL, kD, .35), kDeep = mix(kJ, {0x000000}, .45); // armour from within; holes
static const Colour kGlow = faint(kQuirLamp, .4);

static Solid rod(Vec from, Vec to, double from_radius, double to_radius) {
    return limb(from, to, from_radius, to_radius, kJ, .5, 6);
}

static Solid chest() {
    Solid s = spindle({2.1, 2.2, 1.05}, {{-.7, .26, -.05}, {2.1, .97, -.2}, {2.8, .52, -.4}}, kJ);
    const Solid shell = spindle({2.3, 2.45, 1.2}, {{-.8, .28, -.05}, {2.1, 1, -.2}, {2.95, .56, -.45}}, kL)
                            .cut({.05, 0, 0}, {-1, 0, 0}, kM);
    s.add(shell.cut({0, 1.3, 0}, {0, 1, 0}, kM).bevel(.09).both());
    s.add(shell.cut({0, 1.45, 0}, {0, -1, 0}, kM).bevel(.09).both());
    const Ring left = {{0, -.8, .64}, {.64, -.8, -.05}, {2.3, 2.1, -.2}, {0, 2.1, 2.25}};
    const Ring right = {{-.64, -.8, -.05}, {0, -.8, .64}, {0, 2.1, 2.25}, {-2.3, 2.1, -.2}};
    s.add(vent(part_of(left, .4, .24, .8, .42), 3, kM, kDeep))
        .add(vent(part_of(right, .2, .24, .6, .42), 3, kM, kDeep));
    // one upright lamp, on one side of the ridge only
    const Ring slot = part_of(right, .75, .14, .88, .66), lamp = part_of(slot, .25, .05, .75, .95);
    s.add(lifted(slot, .04), kDeep).add(lifted(lamp, .08), kQuirLamp, true);
    s.add(hull({lifted(slot, .05), lifted(part_of(slot, .3, .1, .7, .9), .2)}, kGlow).lamp());
    // a low wedge in place of a head
    s.add(spindle({1, 1.3, .95}, {{2.75, 1, -.4}, {3.8, .12, -1.05}}, kJ).bevel(.07));
    // the pack, which carries thrusters and needle
    s.add(block({-.8, .5, -1.7}, {.8, 2.1, -.6}, kJ));
    return s.add(hull({kite(-.1, 0, -1.5, .75, -1.25, -1.8), kite(1.1, 0, -1.5, 1.35, -1.15, -2.2),
                       kite(2.5, 0, -1.45, .7, -1.25, -1.85)},
                      kD)
                     .bevel(.08));
}

static Solid thruster() {
    return lathe({{0, -.3}, {.3, -.77}, {.38, -.77}, {.3, -.1}, {.16, .15}}, 8, {kDeep, kM, kJ});
}

static Solid waist() {
    const Shape shape = {.85, .9, .75};
    Solid s = spindle(shape, {{-.75, .62}, {-.25, .95}, {-.02, .85}}, kJ).bevel(.06);
    s.add(spindle(shape, {{.02, .75}, {.3, .95}, {.6, .8}}, kJ).bevel(.06));
    return s.add(piston({.6, -.9, -.4}, {.8, .95, -.5}, .12, kJ, kM).both());
}

static Solid hips() {
    Solid s = spindle({1.15, 1, .85}, {{-1.35, .16, .1}, {0, 1}, {.5, .62}}, kD).bevel(.08);
    return s.add(hinge(.5, 1.3, kJ));
}

static Solid skirt() { // hangs before the thigh, and gives way to it
    return spindle({.55, .24, .14}, {{-2.1, .08, .3}, {-.6, 1, .2}, {.15, .55, 0}}, kD).bevel(.05);
}

static Solid thigh() {
    Solid s = hinge(.6, .46, kJ);
    s.add(rod({0, 0, 0}, {0, -3.3, 0}, .42, .36));
    const Solid shell = spindle({.72, .8, .55}, {{-2.75, .55, .1}, {-.7, 1, .05}, {-.1, .6, 0}}, kD);
    s.add(shell.cut({0, -1.9, 0}, {0, -1, 0}, kJ).bevel(.06));
    s.add(shell.cut({0, -2.02, 0}, {0, 1, 0}, kJ).bevel(.06));
    return s.add(piston({0, -.8, -.62}, {0, -3.1, -.48}, .13, kJ, kM));
}

static Solid shin(bool broken = false) {
    Solid s = hinge(.52, .54, kJ);
    s.add(rod({0, 0, 0}, {0, -4.5, 0}, .4, .26));
    const Solid shell = spindle({.86, .95, .95}, {{-4.3, .36, .05}, {-1.4, 1, -.05}, {-.45, .72, .05}}, kD);
    Solid armour = shell.cut({0, -2.55, 0}, {0, -1, 0}, kJ).bevel(.07);
    const Ring calf = {{0, -4.3, -.29}, {-.31, -4.3, .05}, {-.86, -1.4, -.05}, {0, -1.4, -1}};
    armour.add(vent(part_of(calf, .2, .66, .7, .92), 3, kJ, kDeep).both());
    // the blade's point above the knee
    armour.add(spindle({.62, .5, .35}, {{-1.25, .6, .62}, {-.3, 1, .55}, {1.5, .05, .75}}, kL).bevel(.05));
    if (broken)
        armour = armour.torn({0, -1.7, .1}, {.3, .6, 1}, .5, kDeep);
    return s.add(armour).add(shell.cut({0, -2.68, 0}, {0, 1, 0}, kJ).bevel(.07));
}

static Solid foot() {
    Solid s = hinge(.4, .44, kJ);
    const Solid shell = spindle({.78, 2.6, 1.5}, {{-.95, 1}, {-.8, .99}, {-.1, .36, .05}}, kD);
    const Solid toe = shell.cut({0, 0, .45}, {0, 0, -1}, kJ).cut({.05, 0, 0}, {-1, 0, 0}, kJ);
    s.add(toe.bevel(.05).both());
    s.add(shell.cut({0, 0, .36}, {0, 0, 1}, kJ).bevel(.05));
    s.add(spindle({.7, 2.4, 1.35}, {{-1.05, .94}, {-.9, 1}}, kJ));
    return s.add(
        vent({{.3, -1.05, .9}, {-.3, -1.05, .9}, {-.3, -1.05, -.5}, {.3, -1.05, -.5}}, 4, kD, kDeep));
}

static Solid upper_arm() {
    Solid s = hinge(.34, .26, kJ);
    s.add(rod({0, 0, 0}, {0, -2.7, 0}, .34, .32));
    s.add(spindle({.5, .5, .45}, {{-2.3, .7}, {-.9, 1}, {-.4, .6}}, kD).bevel(.05));
    return s.add(piston({0, -.9, -.5}, {0, -2.5, -.4}, .1, kJ, kM));
}

static Solid forearm() {
    Solid s = hinge(.42, .4, kJ);
    s.add(rod({0, 0, 0}, {0, -2.7, 0}, .3, .24));
    return s.add(spindle({.62, .62, .62}, {{-2.5, .5}, {-.8, 1, -.05}, {1, .06, -.35}}, kL).bevel(.06));
}

static Solid hand() { // a fist around a bar along z
    Solid s = rod({0, .2, 0}, {0, -.2, 0}, .2, .2);
    s.add(block({-.2, -.74, -.38}, {.08, -.1, .38}, kD).bevel(.06));
    for (const double z : {-.25, 0., .25}) {
        s.add(block({-.14, -.88, z - .11}, {.5, -.64, z + .11}, kJ).bevel(.05, 60));
        s.add(block({.34, -.82, z - .1}, {.54, -.34, z + .1}, kJ).bevel(.05, 60));
    }
    return s.add(limb({0, -.28, .4}, {.42, -.36, .46}, .13, .1, kJ, .5)); // thumb
}

static Solid pauldron(bool sign) {
    const Solid shell =
        spindle({1.1, 1.2, 1.25}, {{-1.7, .1, 0, -.1}, {1, 1, 0, .25}, {1.75, .3, 0, -.05}}, kL);
    Solid s = shell.cut({0, .64, 0}, {0, -1, 0}, kM).bevel(.08);
    s.add(shell.cut({0, .54, 0}, {0, 1, 0}, kM).bevel(.08));
    s.add(shell.scale(.9, .9, .9).cut({0, .5, 0}, {0, -1, 0}, kJ).cut({0, .7, 0}, {0, 1, 0}, kJ));
    if (sign) { // the side's, on the left shoulder
        const Ring side = {{.01, -1.7, 0}, {1.35, 1, 0}, {.25, 1, 1.2}};
        const Vec middle = side[0] * .4 + side[1] * .3 + side[2] * .3;
        Ring triangle;
        for (const Vec v : side)
            triangle.push_back(middle + (v - middle) * .5);
        s.add(lifted(triangle, .06), kD);
    }
    return s;
}

static Solid needle() {
    const Shape blade = {1.3, .36, .36};
    Solid s = spindle(blade, {{-7.3, 0}, {0, 1}, {8.5, 0}}, kJ).scale(.8, .8, .7);
    const auto half = [&](const Solid &whole) { return whole.cut({.06, 0, 0}, {-1, 0, 0}, kJ).both(); };
    s.add(half(spindle(blade, {{-7.3, 0}, {-.4, .95}}, kD)));
    s.add(half(spindle(blade, {{.4, .95}, {8.5, 0}}, kL)));
    return s.add(drum({{.6, .1}, {.6, .75}}, 8, kJ, .12).turn('x', 90)); // what it turns on
}

static Solid rifle() {
    constexpr double x = .16, z = 1.02; // the barrel's
    Solid s =
        hull({kite(1.7, x, z, .16, 1.2, .8), kite(-.9, x, z, .4, 1.62, .68), kite(-3.2, x, z, .3, 1.35, .74)},
             kD)
            .bevel(.06);
    s.add(block({x - .07, -.75, .2}, {x + .21, -.1, .8}, kJ).bevel(.05));
    for (const double side : {-1, 1}) // rails, with light between them
        s.add(hull({kite(-2.8, x, z + side * .26, .14, z + side * .26 + .14, z + side * .26 - .14),
                    kite(-6.9, x, z + side * .13, .07, z + side * .13 + .07, z + side * .13 - .07)},
                   kJ));
    s.add(limb({x, -2.8, z}, {x, -6.8, z}, .2, .1, kGlow, .5).lamp());
    return s.add(rod({x, -6.6, z}, {x, -7.54, z}, .17, .13));
}

Model tav() {
    Model m = {"TAV",
               {
                   {"base", "", {0, 0, 0}},
                   {"root", "base", {0, 0, 0}},
                   {"hips", "root", {0, 9, 0}},
                   {"aim", "hips", {0, .9, 0}},
                   {"waist", "aim", {}},
                   {"chest", "waist", {0, 1.2, 0}},
                   {"pauldron.l", "chest", {2.9, 1.2, 0}},
                   {"arm.l", "chest", {2.95, .95, -.1}, {4, 0, 10}},
                   {"elbow.l", "arm.l", {0, -2.75, 0}, {-25, 0, -5}},
                   {"hand.l", "elbow.l", {0, -2.75, 0}},
                   {"skirt hinge.l", "hips", {.62, .1, .8}, {0, 18, 6}},
                   {"skirt.l", "skirt hinge.l", {}},
                   {"hip.l", "hips", {.95, 0, -.1}, {-24, 0, 7}},
                   {"knee.l", "hip.l", {0, -3.4, 0}, {38, 0, 0}},
                   {"ankle.l", "knee.l", {0, -4.6, 0}},
                   {"thruster.l", "chest", {.6, .25, -1.6}, {28, 0, 6}},
                   {"lamp", "chest", {-.5, .3, 1.3}},
                   {"needle", "chest", {.5, .9, -2.75}, {0, 8, -27}},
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
    m.add("broken pauldron.l", "pauldron.l", pauldron(false).torn({0, .3, 0}, {.5, -1, .3}, .6, kDeep));
    m.add("broken shin.l", "knee.l", shin(true));
    m.mirror();
    m.add("broken needle", "needle", needle().torn({0, 3.5, 0}, {.4, 1, 0}, .45, kDeep));
    m["pauldron.r"] = pauldron(false).mirror();
    m.bone("arm.r").pose = {14, 0, -8};
    m.bone("elbow.r").pose = {-84, 0, 8};
    m.bone("hand.r").pose = {-14, 0, 4};
    m.bone("hip.r").pose = {-16, 0, -8};
    m.bone("knee.r").pose = {36.2, 0, 0};
    m.bones.push_back({"muzzle", "hand.r", {.16, -7.54, 1.02}});
    m.add("rifle", "hand.r", rifle());
    return m.upright("ankle.l", 9).upright("ankle.r", -12).stand("root");
}

// Skirts lift before the knees.
static Rigs rigs(const JointNumber &joint) {
    Rigs rigs;
    for (const std::string side : {".r", ".l"})
        rigs.lower.emplace_back().WZ_ARM01 = {CR_EXP_WZ_ARM01,     1,
                                              joint("hips"),       joint("skirt" + side),
                                              joint("hip" + side), joint("knee" + side)};
    return rigs;
}

const Walker kTav = {
    .model = tav,
    .manner = {.cycle = 36,
               .step = .75,
               .run = 1.3,
               .lift = .12,
               .sway = .05,
               .spread = .02,
               .twist = 7,
               .roll = -3,
               .toes = 30,
               .sink = .3,
               .kneel = .55,
               .wrist = 1,
               .across = 1,
               .slowness = 1},
    .carry = {{}, {{"arm.r", {10, 0, -12}}, {"elbow.r", {-30, 0, 0}}, {"hand.r", {24, 0, 0}}}},
    .guns = {"rifle"},
    .followers = {{"pauldron.r", "arm.r", {.35, .3, .5}}, {"pauldron.l", "arm.l", {.35, .3, .5}}},
    .rigs = rigs};
