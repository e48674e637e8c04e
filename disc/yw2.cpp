// YW2, the furnace of VORX: domes, drums and bells of 8 to 16 sides, and boilers on its back.
#include "disc/machines.h"
#include <cmath>

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;
static const Colour kDeep = mix(kB, {0x000000}, .5), kBrass = mix(kO, kB, .45);
static const Colour kGlass = faint(kVorxLamp, .4);
constexpr double kDeepness = .86; // the body is wider than deep

static Solid ball(double radius, int sides, Colour colour, double from = -.9) {
    std::vector<Radius> profile;
    for (int i = 0; i <= 6; i++) {
        const double a = std::lerp(std::asin(from), M_PI / 2, i / 6.0);
        profile.push_back({i < 6 ? radius * std::cos(a) : 0, radius * std::sin(a)});
    }
    return lathe(profile, sides, {colour});
}

static Solid body() {
    const auto ring = [](const Solid &s) { return s.scale(1, 1, kDeepness); };
    Solid s = ring(drum({{2.9, -.6}, {4.05, .5}, {4.35, 1.35}, {4.2, 1.5}}, 16, kR));
    s.add(ring(drum({{4.1, 1.4}, {4.1, 2.1}}, 16, kDeep)));
    // the dome, in three courses
    s.add(ring(drum({{4.35, 1.95}, {4.52, 2.1}, {4.48, 2.8}, {4.3, 3.3}}, 16, kO)));
    s.add(ring(drum({{4.1, 3.3}, {4.2, 3.4}, {3.85, 4.2}, {3.2, 4.95}}, 16, kO)));
    s.add(ring(drum({{3, 4.95}, {3.05, 5.05}, {2.2, 5.6}, {1.3, 5.9}}, 16, kO)));
    s.add(ring(drum({{1.15, 5.8}, {1.15, 6}, {.9, 6.12}}, 12, kB)));
    for (int i = -3; i <= 3; i++) { // furnace louvres
        const double a = i * .19;
        const Solid slot = block({-.27, 1.52, 0}, {.27, 1.98, .1}, kB),
                    fire = block({-.2, 1.58, .05}, {.2, 1.92, .14}, kVorxLamp);
        const auto place = [&](const Solid &what) {
            return what.turn('y', a * 180 / M_PI).move(4.08 * std::sin(a), 0, kDeepness * 4.1 * std::cos(a));
        };
        s.add(place(slot)).add(place(fire.lamp()));
    }
    return s;
}

static Solid boiler() {
    Solid s = drum({{.6, -.3}, {1.05, 0}, {1.05, 2.9}, {.95, 3}}, 10, kR);
    s.add(drum({{.9, 3}, {1, 3.1}, {.8, 3.5}, {.45, 3.7}}, 10, kO));
    s.add(drum({{1.14, .5}, {1.14, .8}}, 10, kB, .04)).add(drum({{1.14, 2.1}, {1.14, 2.4}}, 10, kB, .04));
    s.add(lathe({{.36, 3.5}, {.36, 4.4}, {.42, 4.5}, {.42, 4.75}, {.3, 4.75}, {0, 4.3}}, 8,
                {kB, kB, kB, kB, kDeep}));
    return s;
}

static Solid hips() {
    Solid s = drum({{1.5, -.75}, {2.3, -.4}, {2.85, .35}, {2.5, .9}}, 12, kB).scale(1.1, 1, .95);
    return s.add(ball(1.25, 10, kDeep).move(2.45, -.2, 0).both());
}

static Solid thigh() {
    return drum({{1.05, -2.1}, {1.2, -1.5}, {1.2, -.6}, {1, 0}}, 10, kB)
        .add(ball(1.15, 10, kDeep).move(0, -2.3, 0));
}

static Solid shin() {
    Solid s = drum({{2.2, -2.35}, {2.25, -2.1}, {1.95, -1.1}, {1.55, -.35}, {1.3, -.25}}, 12, kR);
    s.add(drum({{2.3, -2.3}, {2.36, -2.15}, {2.3, -1.9}}, 12, kB, .04));
    return s.add(
        drum({{1.2, -.1}, {1.2, .25}, {.85, .6}, {.3, .75}}, 10, kO).turn('x', 80).move(0, -.35, .95));
}

static Solid foot() {
    Solid s = drum({{2.45, -.95}, {2.5, -.75}, {2.3, -.5}}, 12, kB);
    return s.add(ball(1.95, 12, kDeep, -.3));
}

static Solid shoulder() {
    Solid s = drum({{1.7, -1.05}, {2, -.75}, {2.05, .5}, {1.7, 1.15}}, 12, kO).turn('z', -90);
    Ring half;
    for (int i = 8; i >= 0; i--)
        half.push_back({1.2, -.35 + 1.35 * std::sin(M_PI * i / 8), 1.35 * std::cos(M_PI * i / 8)});
    return s.add(half, kR);
}

static Solid arm() {
    return drum({{.85, -2.5}, {.95, 0}}, 8, kB).add(ball(1, 10, kDeep).move(0, -2.8, 0));
}

static Solid forearm() {
    return drum({{1.2, -3.4}, {1.7, -2.9}, {1.7, -1.2}, {1.15, -.1}}, 12, kR);
}

static Solid gun() {
    return lathe({{0, -6.9}, {.55, -7.2}, {.9, -7.2}, {.95, -6.6}, {.75, -6.5}, {.75, -3}}, 12,
                 {kDeep, kR, kR, kB, kB})
        .move(.19, 0, .89);
}

Model yw2() {
    Model m = {"YW2",
               {
                   {"base", "", {0, 0, 0}},
                   {"root", "base", {0, 0, 0}},
                   {"hips", "root", {0, 6.1, 0}},
                   {"body", "hips", {0, .95, 0}},
                   {"shoulder.l", "body", {5.55, 2.65, -.1}},
                   {"arm.l", "shoulder.l", {.3, -1, .1}},
                   {"elbow.l", "arm.l", {0, -2.8, 0}, {-15, 0, -3}},
                   {"hand.l", "elbow.l", {0, .6, 0}},
                   {"hip.l", "hips", {2.5, -.2, 0}, {-10, 0, 4}},
                   {"knee.l", "hip.l", {0, -2.3, 0}, {16, 0, 0}},
                   {"ankle.l", "knee.l", {0, -2.65, 0}},
                   {"boiler.l", "body", {1.5, 1.3, -4.3}},
               },
               {}};
    m.add("body", "body", body());
    m.add("boiler.l", "boiler.l", boiler());
    m.add("hips", "hips", hips());
    m.add("thigh.l", "hip.l", thigh());
    m.add("shin.l", "knee.l", shin());
    m.add("foot.l", "ankle.l", foot());
    m.add("shoulder.l", "shoulder.l", shoulder());
    m.add("arm.l", "arm.l", arm());
    m.add("forearm.l", "elbow.l", forearm());
    m.mirror();
    m.bone("elbow.r").pose = {-62, 0, 3};
    m.add("gun", "hand.r", gun());
    return m.upright("ankle.l", 6).upright("ankle.r", -6).stand("root");
}
