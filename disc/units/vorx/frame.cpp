#include "disc/units/vorx/frame.h"
#include <algorithm>
#include <cmath>

namespace vorx {

static Colour edge(Colour above) {
    return mix(above, kWhite, .2);
}
static Colour rim(Colour below) {
    return mix(below, kWhite, .14);
}
const Colour kDeep = mix(kB, {0x000000}, .5), kEdge = edge(kO), kRim = rim(kR);
constexpr Colour kEmber{0xE8822E};

// ---- bodies ----

Solid furnace(double radius, const std::vector<Radius> &under, const std::vector<Radius> &over, double depth,
              int sides) {
    const double groove = radius - .29;
    std::vector<Band> bands = {{kR, under},
                               {kRim, {{radius, -.12}}},
                               {kDeep, {{radius - .09, 0}, {groove, 0}, {groove, kBelt}}},
                               {kEdge, {{radius + .05, kBelt}}},
                               {kO, {{radius + .17, kBelt + .12}}}};
    for (size_t i = 0; i < over.size(); i++) {
        if (i % 2 == 0 && i + 1 < over.size()) { // A seam parts two rows of plates.
            const Vec way = unit({over[i + 1].r - over[i].r, over[i + 1].y - over[i].y, 0}) * .13;
            bands.push_back({kDeep, {over[i]}});
            bands.push_back({kO, {{over[i].r + way.x, over[i].y + way.y}}});
        } else {
            bands.push_back({kO, {over[i]}});
        }
    }
    Solid s = lathe(bands, sides);
    for (int i = 1; i < sides; i += 2) {
        Solid rib;
        Radius from = {radius, -.16};
        for (auto to = under.rbegin(); to != under.rend(); from = *to++)
            rib.add(limb({from.r + .02, from.y, 0}, {to->r + .03, to->y + .03, 0}, .12, .13, kB, .5));
        s.add(rib.turn('y', i * 360. / sides));
    }
    // The fire glows through a grille, whose bars are so close together that it doesn't look like teeth. In
    // front it is dark, so that the red lamp stands out which the game moves there.
    constexpr double kApart = .42, kBar = .11, kDark = 30; // metres; degrees to each side
    const auto strip = [](double wide, double low, double out) {
        const double x = wide / 2, high = kBelt - low;
        return Ring{{-x, low, out}, {x, low, out}, {x, high, out}, {-x, high, out}};
    };
    const double step = kApart / groove / kDegree;
    const int dark = int(kDark / step), slits = dark + int(1.5 + .75 * radius);
    for (int i = -slits; i <= slits; i++) {
        Solid part = Solid{}.add(strip(kBar, 0, groove + .14), kDeep);
        if (std::abs(i) > dark)
            part.add(strip(kApart, .06, groove + .02), kEmber, true);
        s.add(part.turn('y', i * step));
    }
    return s.scale(1, 1, depth);
}

Solid chimney(double radius, double height) {
    return lathe(
        {{kB, {{radius, 0}, {radius, height - .35}, {radius * 1.25, height - .3}, {radius * 1.25, height}}},
         {kDeep, {{radius * .9, height}, {0, height - .55}}}},
        8);
}

Solid boiler(double r, double height, double stack) {
    Solid s = lathe({{kB, {{.6 * r, -.1}}},
                     {kR, {{r, .25}}},
                     {kB, {{r, .75}, {r + .09, .8}, {r + .09, 1.05}}},
                     {kR, {{r, 1.1}}},
                     {kEdge, {{r, height - .7}}},
                     {kO, {{r - .07, height - .6}, {.7 * r, height - .15}, {.3 * r, height}}}},
                    10);
    return stack > 0 ? s.add(chimney(.34 * r, stack + .2).move(0, height - .2, 0)) : s;
}

Solid lantern(double radius, double height, int sides) {
    Solid s = lathe({{radius, 0}, {radius, height}}, sides, {mix(kO, kR, .7)}).lamp();
    for (int i = 0; i < sides; i++)
        s.add(limb({0, -.07, radius}, {0, height + .07, radius}, .2, .2, kB, .5)
                  .turn('y', 360. * (i + .5) / sides));
    return s;
}

Solid cupola(double radius, double height) {
    return lathe({{kB, {{radius * 1.1, -.6}, {radius * 1.1, .2}}},
                  {kO,
                   {{radius, .2},
                    {radius * .92, .2 + height * .4},
                    {radius * .68, .2 + height * .75},
                    {radius * .3, .2 + height}}}},
                 12);
}

Solid nozzle() {
    return lathe({{kVorxLamp, {{0, -.35}}},
                  {kDeep, {{.2, -.45}}},
                  {kB, {{.6, -.9}, {.7, -.9}, {.5, -.2}, {.45, .1}, {0, .1}}}},
                 10);
}

Solid tube(double r, double length) {
    return lathe({{kDeep, {{0, .5}}},
                  {kRim, {{.7 * r, 0}}},
                  {kR, {{r, 0}, {r, .4}}},
                  {kB, {{.85 * r, .45}, {.85 * r, length}}}},
                 8);
}

Solid bead(double radius) {
    return ball(radius, kVorxLamp).lamp();
}

// ---- limbs ----

static Solid pelvis(double stance, double girth) {
    Solid s = lathe({{kB, {{1.5, -.75}, {2.3, -.4}, {2.85, .35}, {2.5, .9}}}}, 12).scale(1.1, 1, .95);
    for (const double z : {-.7, 0., .7}) // The fire shines through a grate.
        s.add(block({-1, -.79, z - .16}, {1, -.7, z + .16}, kVorxLamp).lamp());
    return s.scale(stance / 2.5, 1, stance / 2.5)
        .add(ball(1.3 * girth, kDeep).move(stance - .05, -.2, 0).both());
}

static Solid thigh(double leg, double girth) {
    return lathe({{kB, {{1.05, -2.1}, {1.2, -1.5}, {1.2, -.6}, {1, 0}}}}, 10)
        .scale(girth, leg, girth)
        .add(ball(1.2 * girth, kDeep).move(0, -2.3 * leg, 0));
}

static Solid shin() {
    return lathe({{kB, {{2.15, -2.35}, {2.35, -2.25}}},
                  {kRim, {{2.35, -1.95}}},
                  {kR, {{2.2, -1.85}, {1.95, -1.05}}},
                  {kRim, {{1.5, -.3}}},
                  {kB, {{1.3, -.24}}}},
                 12);
}

static Solid kneecap() {
    return lathe({{kO, {{1.15, -.3}, {1.15, .2}, {.8, .58}, {.3, .72}}}}, 10).turn('x', 78).move(0, -.3, .95);
}

static Solid foot() {
    Solid s = lathe({{kB, {{2.3, -.98}, {2.52, -.9}, {2.52, -.72}, {2.3, -.5}}},
                     {kDeep, {{1.95, -.45}, {1.95, 0}, {1.7, .9}}}},
                    12);
    for (const double z : {-1.1, 0., 1.1}) // The sole has three treads.
        s.add(block({-1.5, -1.08, z - .28}, {1.5, -.9, z + .28}, kDeep));
    return s;
}

constexpr double kDrum = 2.05; // The radius of a shoulder drum of size 1.

static Solid shoulder() {
    Solid s = lathe({{kB, {{1.55, -1.1}}},
                     {kO, {{1.75, -1}, {kDrum, -.65}}},
                     {kEdge, {{kDrum, .5}}},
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

// It leaves the shoulder drum through a cuff at its rim.
static Solid upper_arm(double rim, double length, double brawn) {
    const double r = .9 * brawn;
    return lathe({{kB, {{r * .9, .3 - length}, {r, -rim - .25}}},
                  {kRim, {{r * 1.15, -rim - .2}}},
                  {kB, {{r * 1.15, .1 - rim}, {r * .7, -.4 * rim}}}},
                 8)
        .add(ball(1.05 * brawn, kDeep).move(0, -length, 0));
}

static Solid forearm() {
    return lathe({{kB, {{1.15, -3.1}, {1.5, -2.8}}},
                  {kR, {{1.62, -2.65}, {1.62, -1.2}}},
                  {kRim, {{1.3, -.2}}},
                  {kB, {{1.1, -.1}}}},
                 12);
}

static Solid gripper() {
    Solid s;
    for (const double turn : {0, 90, 180, 270})
        s.add(limb({0, .1, .8}, {0, -1.3, .45}, .48, .16, kB, .5).turn('y', turn));
    return s;
}

static Solid buckler() {
    return lathe({{kB, {{.6, -.5}, {1.45, -.1}}},
                  {kEdge, {{1.5, .1}}},
                  {kO, {{1.35, .22}, {.7, .5}}},
                  {kR, {{.45, .52}, {0, .75}}}},
                 10)
        .turn('x', -90);
}

Solid talon(double length, double thick) {
    const Vec bend = {0, -.55 * length, .16 * length};
    return limb({0, .15, 0}, bend, thick, .85 * thick, kB, .5)
        .add(limb(bend + Vec{0, .1, 0}, {0, -length, -.1 * length}, .8 * thick, .04, kEdge, .5));
}

Solid bellows(double r, double length) {
    return lathe({{kB, {{.62 * r, -.62 * length}}},
                  {kR, {{r, -.26 * length}}},
                  {kRim, {{r, .16 * length}}},
                  {kB, {{.88 * r, .3 * length}, {.6 * r, .62 * length}}}},
                 8);
}

Solid palm(double r) {
    return lathe({{kDeep, {{0, -.1}}},
                  {kVorxLamp, {{.26, -.5}}},
                  {kB, {{.4, -.5}, {.5, -.2}}},
                  {kRim, {{r, -.1}}},
                  {kR, {{r * 1.1, .3}, {r * .7, 1.2}}}},
                 10);
}

// ---- weapons ----

Solid machine_gun(double length) {
    Solid s = tube(.8, 1.4).add(lathe(
        {{kR, {{.78, 1.4}, {.92, 1.5}}}, {kRim, {{.92, 2.2}}}, {kB, {{.8, 2.3}, {.8, length + .3}}}}, 10));
    // A drum on its side is the magazine.
    return s.add(drum({{.9, -.3}, {.9, .3}}, 8, kO).turn('z', 90).move(0, length - 1.1, 1.2));
}

Solid bazooka(double length, double bore) {
    return lathe({{kDeep, {{0, 1}}},
                  {kRim, {{1.15 * bore, 0}}},
                  {kR, {{1.45 * bore, 0}, {1.45 * bore, .4}}},
                  {kB, {{.85 * bore, 1.6}}},
                  {kO, {{.85 * bore, .45 * length}, {1.3 * bore, .55 * length}}},
                  {kB, {{1.3 * bore, .85 * length}, {.9 * bore, length + .3}}}},
                 10);
}

Solid long_gun(double length) {
    Solid s = tube(.55, .62 * length).add(drum({{.6, .3 * length}, {.6, .3 * length + .5}}, 8, kR));
    return s.add(lathe({{kR, {{.5, .6 * length}, {.9, .66 * length}}},
                        {kO, {{.9, .8 * length}}},
                        {kB, {{1, .84 * length}, {.8, length + .3}}}},
                       10));
}

void hold_in_arm(Walker &w, double length, Vec offset, const Solid &gun, Vec pose) {
    hold_gun(w, "hand.r", {0, -length, 0}, offset, gun, pose);
    std::ranges::find(w.model.parts, "hand.r", &Part::name)->stowed = true;
    w.held[1].push_back("hand.r");
}

void hold_blade(Walker &w, const Solid &blade) {
    w.model.bones.push_back({"blade", "hand.r", {0, -.3, 0}, {80, 0, 0}});
    hold(w, 1, "blade", "blade", blade);
}

// Its head is the side's half-round.
void hold_axe(Walker &w, MELEE_ID tackle) {
    Ring head;
    for (int i = 0; i <= 6; i++)
        head.push_back({0, -.2 - 2.1 * std::sin(M_PI * i / 6), 4.7 + 2.1 * std::cos(M_PI * i / 6)});
    for (const double x : {-.22, .22})
        head.insert(head.end(), {{x, -.1, 3.2}, {x, -.1, 6.2}});
    hold_blade(w, hull(head, kR).add(limb({0, 0, -.4}, {0, 0, 6.6}, .32, .28, kB, .5, 6)));
    mark_ram(w.model, blow(tackle));
}

Solid bomb() {
    return lathe({{kB, {{0, -.55}, {.4, -.5}}}, {kO, {{.55, -.2}}}, {kB, {{.55, .2}, {.4, .5}, {0, .55}}}},
                 8);
}

// ---- rigs ----

static void roll_drum(Rigs &r, const std::string &side) {
    r.upper.emplace_back().HEB_shoulder = {
        CR_EXP_HEB_SHOULDER,     1, r.joint("shoulder" + side), r.joint("drum" + side), r.joint("arm" + side),
        r.joint("elbow" + side), 1};
}

void add_belt_lamp(Walker &w, double y, double ahead, Vec offset, uint8_t rig) {
    mark(w.model, "look", "chest", {0, y + kBelt / 2, 0});
    mark(w.model, "lamp", "look", {0, 0, ahead + .15}, offset);
    w.rigs.push_back([rig](Rigs &r) {
        CR_EXPRESSION &e = r.upper.emplace_back();
        if (rig == CR_EXP_KUX_EYE)
            e.AIM = {rig, r.motion.aims, kNoJoint, r.joint("look"), 0, kNZ, {}};
        else
            e.LOCKON = {rig, r.motion.aims, r.joint("look"), kNZ, {0, 0, .45f, .45f}, 0, 0, 0, 0, 0, 0, 0, 0};
    });
}

// Five pieces between the shoulder and the forearm. The rig that bends them in the game places them so.
static void add_hose(Model &m, const std::string &side) {
    constexpr double kBow =
        1.2675 * 1.95; // The rig divides this by half the distance for the depth of the bow.
    const Bone &elbow = m.bone("elbow" + side);
    const Vec from = elbow.at + Vec{0, 1.7, -1.1}, end = {0, -.7, -1.35};
    const Vec way = elbow.at + turned(elbow.pose) * end - from;
    const double half = length(way) / 2, a = half - .5;
    const double b = std::clamp(kBow / half, 1.1, std::max(1.1, std::sqrt(4 - a * a) - .1));
    const double g = std::acos(std::min(1.0, std::hypot(a, b) / 2));
    const double first = g + std::atan(b / a), second = M_PI / 2 - (g + std::atan(a / b));
    m.bones.push_back({"hose" + side, "arm" + side, from, {0, 90, std::atan2(-way.z, -way.y) / kDegree}});
    m.bones.push_back({"hose end" + side, "elbow" + side, end});
    const Vec q1 = {std::sin(first), -std::cos(first), 0}, q3 = {b, -a, 0};
    const Vec p0 = q1 * .5, p1 = (q1 + q3) * .5;
    const auto piece = [&](int i, Vec at, double turn) {
        const std::string name = "hose " + std::to_string(i) + side;
        m.bones.push_back({name, "hose" + side, at, {0, 0, turn / kDegree}});
        m.add(name, name, lathe({{kB, {{.2, -.6}, {.27, -.35}, {.27, .35}, {.2, .6}}}}, 6));
    };
    piece(0, p0, first);
    piece(1, p1, second);
    piece(2, {b, -half, 0}, 0);
    piece(3, {p1.x, -2 * half - p1.y, 0}, -second);
    piece(4, {p0.x, -2 * half - p0.y, 0}, -first);
}

// A hose starts towards its end, bends backwards, and its pieces lie between.
void add_hoses(Walker &w) {
    for (const std::string side : {".r", ".l"}) {
        add_hose(w.model, side);
        for (Pose &carry : w.carry)
            carry["hose" + side] = {0, 90, 0};
        w.rigs.push_back([side](Rigs &r) {
            const int16_t start = r.joint("hose" + side), end = r.joint("hose end" + side);
            r.upper.emplace_back().AIM = {CR_EXP_AIM, 1, r.joint("arm" + side), start, end, kY, {}};
            auto &hose = r.upper.emplace_back().YW2_pipe = {CR_EXP_YW2_PIPE, 1, start, {}, end, 1};
            for (int i = 0; i < 5; i++)
                hose.crd_no_pipe[i] = r.joint("hose " + std::to_string(i) + side);
        });
    }
}

// Three missiles, one above the other. Those of the left leg are fired.
void add_foot_missiles(Walker &w, const Build &b) {
    Solid pod = limb({1.9, -2.3, .1}, {2.1, -4.1, .1}, .55, .6, kB, .5, 6);
    for (int i = 0; i < 3; i++)
        pod.add(lathe({{kB, {{.2, -1.75}}},
                       {kR, {{.43, -1.5}}},
                       {kRim, {{.43, -.35}}},
                       {kO, {{.3, -.15}, {0, .12}}}},
                      8)
                    .turn('x', 90)
                    .move(in_metres(tube_of(WP_YW2_MISSILE, i))));
    // They stand on the feet and look a little up, so that they clear the ground however the shins lean.
    const Vec at = {2.3 * b.girth - 2.1, 3.7, -.5};
    pod = pod.turn('x', -8).move(at);
    mark(w.model, "mount", "ankle.l", at, {}, {-8, 0, 0});
    w.model.add("pod.l", "ankle.l", pod).add("pod.r", "ankle.r", pod.mirror());
    w.numbers.objects.insert({{kWzFootMissile[0], "pod.r"}, {kWzFootMissile[1], "pod.l"}});
}

void arm_palms(Walker &w, Vec gun, Vec pose, double reach, Vec blow) {
    mark(w.model, "gun.r", "hand.r", {0, -.5, 0}, gun, pose);
    mark(w.model, "gun.l", "hand.l", {0, -.5, 0}, {-gun.x, gun.y, gun.z}, pose);
    mark(w.model, "muzzle", "hand.r", {0, -.5, 0});
    for (const std::string side : {".r", ".l"})
        mark(w.model, "fist" + side, "hand" + side, {0, -reach, 0}, blow);
    w.manner.two_guns = true;
    w.carry[1] = {{"elbow.r", {-85, 0, 0}}, {"elbow.l", {-85, 0, 0}}};
}

// ---- all of it ----

static void add_legs(Model &m, const Build &b) {
    if (b.thighs)
        m.add("thigh.l", "hip.l", thigh(b.leg, b.girth));
    if (b.shins) {
        m.add("shin.l", "knee.l", shin().scale(b.girth, (2.65 * b.leg - .3) / 2.35, b.girth));
        m.add("greave.l", "knee.l", kneecap().scale(b.girth, b.girth, b.girth));
    }
    m.add("hips", "hips", pelvis(b.stance, b.girth));
    if (b.neck > 0)
        m["hips"].add(drum({{.8 * b.stance, .6}, {.8 * b.stance, 1.15 + b.neck}}, 12, kDeep));
    Solid sole = foot().scale(b.girth, 1, b.girth);
    if (b.foot > 1) // A plate spreads the weight.
        sole.add(lathe({{kB, {{2.4, -1.12}}}, {kRim, {{2.52, -.9}}}, {kR, {{2.3, -.7}, {1.4, -.3}}}}, 12)
                     .scale(b.girth * b.foot, 1, b.girth * b.foot));
    m.add("foot.l", "ankle.l", sole);
}

Walker frame(const Build &b) {
    // An arm is a spoke of its shoulder drum, which rolls with it. A bent forearm has to pass under the drum.
    const double cuff = 1.62 * b.brawn, rim = kDrum * b.drum;
    const double upper = std::max(2.6 * b.arm + .7 * b.drum, b.arms ? rim + cuff - .1 : 0);
    Walker w = {{"",
                 {
                     {"base", "", {}},
                     {"root", "base", {}},
                     {"hips", "root", {0, 6.1 * b.leg, 0}},
                     {"swivel", "hips", {0, .95 + b.neck, 0}},
                     {"aim", "swivel", {}},
                     {"chest", "aim", {}},
                     {"shoulder.l", "chest", b.shoulder},
                     {"drum.l", "shoulder.l", {}},
                     {"arm.l", "shoulder.l", {-.1, 0, 0}, {4, 0, b.out}},
                     {"elbow.l", "arm.l", {0, -upper, 0}, {-b.elbow, 0, 0}},
                     {"hand.l", "elbow.l", {0, -3.1 * b.arm, 0}},
                     {"hip.l", "hips", {b.stance, -.2, 0}, {-12, 0, 4}},
                     {"knee.l", "hip.l", {0, -2.3 * b.leg, 0}, {22, 0, 0}},
                     {"ankle.l", "knee.l", {0, -2.65 * b.leg, 0}},
                 },
                 {}},
                {.run = 1.8,
                 .lift = .08,
                 .sway = .1,
                 .spread = .02,
                 .twist = 8,
                 .roll = 5,
                 .toes = 12,
                 .sink = .2,
                 .wrist = 0,
                 .across = .2,
                 .slowness = 1.3,
                 .pitch = 35,
                 .tuck = b.leg < 1.1 ? .3 : .8,
                 .fold = 92,
                 .prone = 82,
                 .stiff = {{"hips", {.5, 1, .6}}, {"torso", {.45, 1, .4}}}}};
    Model &m = w.model;
    add_rigs(w, roll_drum);
    m.add("pauldron.l", "drum.l", shoulder().scale(b.drum, b.drum, b.drum));
    m.add("axle.l", "shoulder.l",
          limb({-1.6 - b.drum, 0, 0}, {.7 * b.drum, 0, 0}, 1.05 * b.drum, .95 * b.drum, kDeep, .5, 8));
    if (b.arms) {
        m.add("arm.l", "arm.l", upper_arm(rim, upper, b.brawn));
        m.add("forearm.l", "elbow.l", forearm().scale(b.brawn, b.arm, b.brawn));
        m.add("shield", "elbow.l",
              buckler().scale(b.brawn, b.brawn, 1).move(0, -1.9 * b.arm, -cuff - .1).turn('y', -45));
    } else {
        m.add("shield", "hand.l", buckler().scale(.9, .9, 1).move(0, .9, -1.3).turn('y', -45));
    }
    if (b.hands)
        m.add("hand.l", "hand.l", gripper().scale(b.brawn, 1, b.brawn));
    if (b.hovers) {
        w.manner.gait = WZG_HOVER;
        m.bone("hips").at.y = b.hovers;
    } else {
        add_legs(m, b);
    }
    w.carry[1] = {{"arm.r", {-12, -10, -b.out}}, {"elbow.r", {-90, 0, 0}}};
    return w;
}

void stand_up(Walker &w, const Build &b) {
    assemble(w, b.hands ? Pose{{"elbow.r", {-88, 0, 0}}} : Pose{}, 6, -6);
}

void paint(Walker &w, Colour above, Colour below) {
    repaint(w, {kO, kR, kEdge, kRim}, {above, below, edge(above), rim(below)});
}

} // namespace vorx
