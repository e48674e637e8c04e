#include "disc/units/quir/frame.h"
#include <cmath>

namespace quir {

static Colour from_within(Colour above, Colour below) {
    return mix(above, below, .35);
}
const Colour kM = from_within(kL, kD), kDeep = mix(kJ, {0x000000}, .45);
static const Colour kGlow = faint(kQuirLamp, .4);

Solid rod(Vec from, Vec to, double from_radius, double to_radius) {
    return limb(from, to, from_radius, to_radius, kJ, .5, 6);
}

Solid wedge(Vec from, Vec to, double wide, double deep, Colour colour, double belly) {
    const Vec along = unit(to - from), middle = from + (to - from) * belly;
    const Vec aside = std::abs(along.x) > .99 ? Vec{0, 1, 0} : unit(Vec{1, 0, 0} - along * along.x);
    const Vec ahead = cross(aside, along);
    return hull({from, to, middle + aside * wide, middle - aside * wide, middle + ahead * deep,
                 middle - ahead * deep},
                colour)
        .bevel(.06);
}

// ---- the body ----

static Solid chest(const Build &b) {
    const Shape shape = b.chest;
    const double wide = b.breast, top = b.top, split = wide * .66;
    const Section low = {-.8, b.waist, -.05}, middle = {wide, 1, -.2}, high = {top, b.collar, -.45};
    Solid s = spindle(shape, {low, middle, high}, kJ).scale(.9, .94, .9);
    const Solid shell = spindle(shape, {low, middle, high}, kL).cut({.05, 0, 0}, {-1, 0, 0}, kM);
    s.add(shell.cut({0, split - .08, 0}, {0, 1, 0}, kM).bevel(.09).both());
    s.add(shell.cut({0, split + .07, 0}, {0, -1, 0}, kM).bevel(.09).both());
    const auto front = [&](Section at) { return Vec{0, at.y, at.z + shape.front * at.size}; };
    const auto side = [&](Section at, double x) { return Vec{x * shape.half_width * at.size, at.y, at.z}; };
    const Ring left = {front(low), side(low, 1), side(middle, 1), front(middle)};
    const Ring right = {side(low, -1), front(low), front(middle), side(middle, -1)};
    s.add(vent(part_of(left, .4, .24, .8, .42), 3, kM, kDeep))
        .add(vent(part_of(right, .2, .24, .6, .42), 3, kM, kDeep));
    // It has one upright lamp, on one side of the ridge only.
    const Ring slot = part_of(right, .75, .14, .88, .66), lamp = part_of(slot, .25, .05, .75, .95);
    s.add(lifted(slot, .04), kDeep).add(lifted(lamp, .08), kQuirLamp, true);
    s.add(hull({lifted(slot, .05), lifted(part_of(slot, .3, .1, .7, .9), .2)}, kGlow).lamp());
    // A low wedge stands in place of a head.
    if (b.collar < .8)
        s.add(spindle({1, 1.3, .95}, {{top - .2, 1, -.4}, {top + .85, .12, -1.05}}, kJ).bevel(.07));
    // The pack carries thrusters and needle.
    Solid pack = block({-.8, .5, -1.7}, {.8, 2.1, -.6}, kJ);
    pack.add(hull({kite(-.1, 0, -1.5, .75, -1.25, -1.8), kite(1.1, 0, -1.5, 1.35, -1.15, -2.2),
                   kite(2.5, 0, -1.45, .7, -1.25, -1.85)},
                  kD)
                 .bevel(.08));
    return s.add(pack.move(0, 0, 1.2 - shape.back));
}

Solid nozzle() {
    return lathe({{0, -.35}, {.35, -.9}, {.44, -.9}, {.35, -.12}, {.19, .18}}, 8, {kDeep, kM, kJ});
}

// The waist has two vertebrae. The lower one turns half as far as the upper one.
constexpr Shape kVertebra = {.85, .9, .75};

static Solid swivel() {
    return spindle(kVertebra, {{-.75, .62}, {-.25, .95}, {-.02, .85}}, kJ).bevel(.06);
}

static Solid waist() {
    Solid s = spindle(kVertebra, {{.02, .75}, {.3, .95}, {.6, .8}}, kJ).bevel(.06);
    return s.add(piston({.6, -.6, -.4}, {.8, .95, -.5}, .12, kJ, kM).both());
}

static Solid pelvis() {
    Solid s = spindle({1.15, 1, .85}, {{-1.35, .16, .1}, {0, 1}, {.5, .62}}, kD).bevel(.08);
    return s.add(hinge(.5, 1.3, kJ));
}

// It hangs before the thigh, and gives way to it.
static Solid skirt() {
    return spindle({.55, .24, .14}, {{-1.6, .08, .3}, {-.5, 1, .2}, {.15, .55, 0}}, kD)
        .bevel(.05)
        .turn('x', -15);
}

static Solid thigh() {
    Solid s = hinge(.6, .46, kJ);
    s.add(rod({0, 0, 0}, {0, -3.3, 0}, .42, .36));
    const Solid shell = spindle({.72, .8, .55}, {{-2.75, .55, .1}, {-.7, 1, .05}, {-.1, .6, 0}}, kD);
    s.add(shell.cut({0, -1.9, 0}, {0, -1, 0}, kJ).bevel(.06));
    s.add(shell.cut({0, -2.02, 0}, {0, 1, 0}, kJ).bevel(.06));
    return s.add(piston({0, -.8, -.62}, {0, -3.1, -.48}, .13, kJ, kM));
}

static Solid calf() {
    return spindle({.86, .95, .95}, {{-4.3, .36, .05}, {-1.4, 1, -.05}, {-.45, .72, .05}}, kD);
}

static Solid shin() {
    Solid s = hinge(.52, .54, kJ);
    s.add(rod({0, 0, 0}, {0, -4.5, 0}, .4, .26));
    return s.add(calf().cut({0, -2.68, 0}, {0, 1, 0}, kJ).bevel(.07));
}

static Solid greave(double point) {
    Solid s = calf().cut({0, -2.55, 0}, {0, -1, 0}, kJ).bevel(.07);
    const Ring back = {{0, -4.3, -.29}, {-.31, -4.3, .05}, {-.86, -1.4, -.05}, {0, -1.4, -1}};
    s.add(vent(part_of(back, .2, .66, .7, .92), 3, kJ, kDeep).both());
    // The plate on the knee ends in a point.
    return s.add(
        spindle({.62, .5, .35}, {{-1.25, .6, .62}, {-.3, 1, .55}, {point, .05, .75}}, kL).bevel(.05));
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

// It is a fist round a bar along z.
static Solid hand() {
    Solid s = rod({0, .2, 0}, {0, -.2, 0}, .2, .2);
    s.add(block({-.2, -.74, -.38}, {.08, -.1, .38}, kD).bevel(.06));
    for (const double z : {-.25, 0., .25}) {
        s.add(block({-.14, -.88, z - .11}, {.5, -.64, z + .11}, kJ).bevel(.05, 60));
        s.add(block({.34, -.82, z - .1}, {.54, -.34, z + .1}, kJ).bevel(.05, 60));
    }
    return s.add(limb({0, -.28, .4}, {.42, -.36, .46}, .13, .1, kJ, .5)); // This is the thumb.
}

static Solid pauldron(const Build &b, bool sign) {
    const Solid shell =
        spindle({1.1, 1.2, 1.25}, {{-1.7, .1, 0, -.1}, {1, 1, 0, .25}, {1.75, .3, 0, -.05}}, kL);
    Solid s = shell.cut({0, .64, 0}, {0, -1, 0}, kM).bevel(.08);
    s.add(shell.cut({0, .54, 0}, {0, 1, 0}, kM).bevel(.08));
    s.add(shell.scale(.9, .9, .9).cut({0, .5, 0}, {0, -1, 0}, kJ).cut({0, .7, 0}, {0, 1, 0}, kJ));
    if (sign) { // The side's triangle stands on the left shoulder.
        const Ring side = {{.01, -1.7, 0}, {1.35, 1, 0}, {.25, 1, 1.2}};
        const Vec middle = side[0] * .4 + side[1] * .3 + side[2] * .3;
        Ring triangle;
        for (const Vec v : side)
            triangle.push_back(middle + (v - middle) * .5);
        s.add(lifted(triangle, .06), kD);
    }
    return s.scale(b.pauldron.x, b.pauldron.y, b.pauldron.z).turn('z', -kArmOut);
}

Solid needle(double up, double down, double wide) {
    const Shape blade = {wide, .36, .36};
    Solid s = spindle(blade, {{-down, 0}, {0, 1}, {up, 0}}, kJ).scale(.8, .8, .7);
    const auto half = [&](const Solid &whole) { return whole.cut({.06, 0, 0}, {-1, 0, 0}, kJ).both(); };
    s.add(half(spindle(blade, {{-down, 0}, {-.4, .95}}, kD)));
    s.add(half(spindle(blade, {{.4, .95}, {up, 0}}, kL)));
    // It turns on a hub, in which a lamp looks backwards.
    s.add(drum({{.6, -.45}, {.6, .75}}, 8, kJ, .12).turn('x', 90));
    return s.add(spindle({.22, .1, .16}, {{-.42, 0}, {0, 1}, {.42, 0}}, kQuirLamp).move(0, 0, -.46).lamp());
}

// A kite behind the left forearm, which looks ahead when the arm guards.
static Solid shield(double size) {
    const Solid plate = spindle({.85, .1, .3}, {{-2.1, .05}, {.5, 1}, {1.5, .1}}, kL);
    Solid s = plate.cut({0, -.05, 0}, {0, -1, 0}, kM).bevel(.05);
    s.add(plate.cut({0, -.13, 0}, {0, 1, 0}, kM).bevel(.05));
    s.add(spindle({.7, .06, .2}, {{-1.9, .05}, {.5, 1}, {1.3, .1}}, kJ));
    return s.scale(size, size, 1.2).add(rod({}, {0, 0, .7}, .22, .22));
}

// ---- guns ----

Solid rifle(double length, double bulk) {
    const double stock = 1.7, breech = -.42 * length;
    Solid s = hull({kite(stock, 0, 0, .16, .18, -.22), kite(-.9, 0, 0, .4 * bulk, .6 * bulk, -.34),
                    kite(breech, 0, 0, .3 * bulk, .33 * bulk, -.28)},
                   kD)
                  .bevel(.06);
    s.add(block({-.07, -.75, -.82}, {.21, -.1, -.22}, kJ).bevel(.05));
    for (const double side : {-bulk, bulk}) // Light shines between two rails.
        s.add(hull(
            {kite(breech + .4, 0, side * .26, .14 * bulk, side * .26 + .14 * bulk, side * .26 - .14 * bulk),
             kite(.64 - length, 0, side * .13, .07 * bulk, side * .13 + .07 * bulk, side * .13 - .07 * bulk)},
            kJ));
    s.add(limb({0, breech + .4, 0}, {0, .74 - length, 0}, .2 * bulk, .1 * bulk, kGlow, .5).lamp());
    return s.add(rod({0, .94 - length, 0}, {0, -length, 0}, .17 * bulk, .13 * bulk)).move(0, length, 0);
}

Solid cannon(double length, double bore) {
    const Shape shape = {2.1 * bore, 2.1 * bore, 2.1 * bore};
    const Solid jacket = spindle(shape, {{.42 * length, .55}, {.8 * length, 1}, {length, .6}}, kL);
    Solid s = lathe({{kDeep, {{0, .6}}}, {kJ, {{.7 * bore, 0}, {bore, 0}, {bore, 1.05 * length}}}}, 8);
    s.add(jacket.cut({0, 0, .04}, {0, 0, -1}, kJ).bevel(.07));
    s.add(spindle(shape, {{.42 * length, .55}, {.8 * length, 1}, {length, .6}}, kD)
              .cut({0, 0, -.04}, {0, 0, 1}, kJ)
              .bevel(.07));
    return s.add(spindle(shape, {{.15, .72}, {.7, .9}, {1.5, .62}}, kD).bevel(.06));
}

double length_of(WEAPON_ID gun) {
    return -in_metres(muzzle(gun)).y;
}

void hold_in_fist(Walker &w, Vec offset, const Solid &gun) {
    hold_gun(w, "hand.r", in_metres(offset), offset, gun);
}

void hold_saber(Walker &w, const std::string &hand, Vec grip, Vec offset) {
    mark(w.model, "blade", hand, grip, offset);
    Solid hilt = rod({0, 0, -.9}, {0, 0, .7}, .16, .2);
    hold(w, 1, "hilt", hand, hilt.add(wedge({0, -.7, .75}, {0, .7, .75}, .24, .24, kL, .5)).move(grip));
}

// ---- rigs ----

// The rig turns the plate against the angle that it measures, so it has to look at the arm from behind.
static void lift_pauldron(Rigs &r, const std::string &side) {
    r.upper.emplace_back().WZ_SHOULDER = {CR_EXP_WZ_SHOULDER,
                                          1,
                                          r.joint("shoulder from behind" + side),
                                          r.joint("pauldron" + side),
                                          r.joint("arm" + side),
                                          r.joint("elbow" + side),
                                          side == ".l" ? -1.f : 1.f};
}

static void lift_skirt(Rigs &r, const std::string &side) {
    r.lower.emplace_back().WZ_ARM01 = {CR_EXP_WZ_ARM01,       1,
                                       r.joint("hips"),       r.joint("skirt" + side),
                                       r.joint("leg" + side), r.joint("knee" + side)};
}

// ---- all of it ----

Walker frame(const Build &b) {
    const double hips = .95 * b.stance, shoulder = b.breast - .9;
    const Vec hip = b.bird ? Vec{32, 0, 7} : Vec{-24, 0, 7}, knee = {b.bird ? -56. : 38., 0, 0};
    Walker w = {{"",
                 {
                     {"base", "", {}},
                     {"root", "base", {}},
                     {"hips", "root", {0, 9 * b.leg, 0}},
                     {"swivel", "hips", {0, .9, 0}},
                     {"aim", "swivel", {}},
                     {"waist", "aim", {}},
                     {"chest", "waist", {0, 1.2, 0}},
                     {"shoulder.l", "chest", {b.shoulder - .05, shoulder, 0}},
                     {"shoulder from behind.l", "shoulder.l", {}, {0, 180, 0}},
                     {"pauldron.l", "shoulder.l", {}, {0, 0, kArmOut}},
                     {"arm.l", "chest", {b.shoulder, shoulder - .25, -.1}, {4, 0, kArmOut}},
                     {"elbow.l", "arm.l", {0, -2.75 * b.arm, 0}, {-25, 0, -5}},
                     {"hand.l", "elbow.l", {0, -2.75 * b.arm, 0}},
                     {"hip.l", "hips", {hips, 0, -.1}, hip},
                     {"knee.l", "hip.l", {0, -3.4 * b.leg, 0}, knee},
                     {"ankle.l", "knee.l", {0, -4.6 * b.leg, 0}},
                     {"lamp", "chest", {-.5, .3, b.chest.front * .53}},
                 },
                 {}},
                {.run = 1.9,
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
                 .slowness = 1,
                 .pitch = 45,
                 .knees = b.bird ? -1. : 1.}};
    Model &m = w.model;
    const auto arm = [&](const Solid &s) { return s.scale(b.brawn, b.arm, b.brawn); };
    m.add("chest", "chest", chest(b));
    m.add("swivel", "swivel", swivel().scale(b.stance, 1, b.stance));
    m.add("waist", "waist", waist().scale(b.stance, 1, b.stance));
    m.add("pauldron.l", "pauldron.l", pauldron(b, false));
    m.add("arm.l", "arm.l", arm(upper_arm()));
    m["chest"].add(rod({0, shoulder - .25, -.1}, {b.shoulder - .2, shoulder - .25, -.1}, .34, .24).both());
    m.add("forearm.l", "elbow.l", arm(forearm()));
    m.add("hand.l", "hand.l", hand().scale(b.fist, b.fist, b.fist));
    m.add("shield", "elbow.l", shield(b.shield).move(0, -1.3 * b.arm, -.5 - .45 * b.brawn).turn('y', -50));
    w.carry[1] = {{"arm.r", {10, 0, -12}}, {"elbow.r", {-30, 0, 0}}, {"hand.r", {24, 0, 0}}};
    // The shoulder plates go a part of the way with an arm that swings, and lift before one that goes out.
    w.followers = {{"shoulder.r", "arm.r", {.35, .3, 0}}, {"shoulder.l", "arm.l", {.35, .3, 0}}};
    add_rigs(w, lift_pauldron);
    if (!b.legs)
        return w;

    const auto leg = [&](const Solid &s) {
        return s.scale(b.calf, b.leg, b.calf).turn('y', b.bird ? 180 : 0);
    };
    m.bones.push_back({"skirt hinge.l", "hips", {hips * .65, .1 + .4 * b.calf, .8 * b.calf}, {0, 18, 6}});
    m.bones.push_back({"skirt.l", "skirt hinge.l", {}});
    m.add("hips", "hips", pelvis().scale(b.stance, 1, b.calf));
    m.add("skirt.l", "skirt.l", skirt().scale(b.calf, b.leg, 1));
    m.add("thigh.l", "hip.l", leg(thigh()));
    m.add("shin.l", "knee.l", leg(shin()));
    m.add("greave.l", "knee.l", leg(greave(b.bird ? .5 : 1.5)));
    m.add("foot.l", "ankle.l", foot().scale(b.calf, 1, (1 + b.calf) / 2));
    add_rigs(w, lift_skirt);
    return w;
}

void stand_up(Walker &w, const Build &b) {
    Pose poses = {{"arm.r", {14, 0, -8}}, {"elbow.r", {-84, 0, 8}}, {"hand.r", {-14, 0, 4}}};
    if (b.legs && !b.bird)
        poses.insert({{"hip.r", {-16, 0, -8}}, {"knee.r", {36.2, 0, 0}}});
    assemble(w, poses, 9, -12);
    w.model["pauldron.l"] = pauldron(b, true);
}

void paint(Walker &w, Colour above, Colour below) {
    const Colour inner = from_within(above, below);
    repaint(w, {kL, kD, kM, lighter(kL), lighter(kD), lighter(kM)},
            {above, below, inner, lighter(above), lighter(below), lighter(inner)});
}

} // namespace quir
