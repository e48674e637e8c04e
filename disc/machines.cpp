// TAV and YW2 as pictures show them: a lance bearer of wedges and kites, and a furnace of domes and drums.
#include "disc/solid.h"
#include <cmath>

constexpr Colour kL = kQuirLight, kD = kQuirDark, kJ = kQuirJoint;

// The compass needle that every QUIR machine carries across its back: white above, slate below.
static Solid long_needle() {
    constexpr double kHalf = 8.5, kWide = 1.3, kThick = .36;
    const Vec left = {-kWide, 0, 0}, right = {kWide, 0, 0}, front = {0, 0, kThick}, back = {0, 0, -kThick};
    const Vec top = {0, kHalf, 0}, foot = {0, -kHalf * .86, 0};
    Solid s;
    for (const Ring &side :
         {Ring{left, front, top}, {front, right, top}, {right, back, top}, {back, left, top}})
        s.add(side, kL).add({side[1], side[0], foot}, kD);
    return s;
}

static Solid tav_leg(double s, double ahead) {
    const Vec hip = {s * .95, 8.6, -.1}, knee = {s * 1.5, 5.5, 1 + ahead},
              ankle = {s * 1.75, 1.1, -.7 + ahead};
    Solid leg = limb(hip, knee, .62, .46, kJ, .5);
    // The shin is one long blade with its point above the knee.
    leg.add(loft({kite(ankle.y - .1, ankle.x, ankle.z, .34, ankle.z + .42, ankle.z - .5),
                  kite(knee.y - 1.5, knee.x + s * .05, knee.z - .2, .86, knee.z + .8, knee.z - 1),
                  kite(knee.y + .1, knee.x, knee.z, .62, knee.z + .75, knee.z - .6),
                  kite(knee.y + 1.6, knee.x, knee.z + .5, .05, knee.z + .6, knee.z + .4)},
                 {kD, kD, kL}));
    leg.add(loft({kite(0, ankle.x, ankle.z - .1, .74, ankle.z + 2.6, ankle.z - 1.5),
                  kite(.25, ankle.x, ankle.z - .1, .74, ankle.z + 2.5, ankle.z - 1.5),
                  kite(1.2, ankle.x, ankle.z, .32, ankle.z + .4, ankle.z - .5)},
                 {kJ, kD}));
    return leg;
}

static Solid tav_arm(double s, Vec elbow, Vec hand) {
    const auto at = [&](double t) {
        return Vec{std::lerp(elbow.x, hand.x, t), std::lerp(elbow.y, hand.y, t),
                   std::lerp(elbow.z, hand.z, t)};
    };
    Solid arm = limb({s * 3, 11.7, 0}, elbow, .42, .36, kJ, .5);
    arm.add(limb(at(-.45), at(.2), .05, .62, kL)).add(limb(at(.2), hand, .62, .3, kL));
    return arm.add(limb(hand, at(1.16), .28, .32, kJ, .5));
}

static Solid tav_shoulder() {
    return loft({{{2.9, 10.2, .2}, {3.05, 10.2, 0}, {2.9, 10.2, -.2}, {2.75, 10.2, 0}},
                 {{2.9, 12.9, 1.05}, {4.35, 13.3, 0}, {2.9, 12.9, -1.25}, {2.1, 12.8, 0}},
                 {{2.9, 13.6, .1}, {3.3, 13.7, 0}, {2.9, 13.6, -.3}, {2.6, 13.5, 0}}},
                {kL});
}

Solid tav() {
    Solid s = tav_leg(1, .35);
    s.add(tav_leg(-1, -.35));
    s.add(
        loft({kite(7.3, 0, 0, .25, .45, -.3), kite(8.7, 0, 0, 1.15, .95, -.8), kite(9.2, 0, 0, .7, .65, -.6)},
             {kD, kJ}));
    s.add(loft({kite(9, 0, -.1, .6, .6, -.55), kite(10.3, 0, -.1, .95, 1.1, -.85)}, {kJ}));
    // The trunk is a plumb bob, widest at the top; on it a low wedge in place of a head.
    s.add(loft({kite(10, 0, -.1, .55, .75, -.6), kite(12.9, 0, -.2, 2.35, 2.3, -1.35),
                kite(13.7, 0, -.35, 1.5, .9, -1.3)},
               {kL}));
    s.add(loft({kite(13.5, 0, -.3, .95, .95, -1.15), kite(14.5, 0, -.75, .25, -.4, -1.05)}, {kJ}));
    s.add({{-.69, 10.9, .99}, {-.39, 10.9, 1.24}, {-.58, 12.6, 1.89}, {-.88, 12.6, 1.64}}, kQuirLamp, true);
    s.add(tav_shoulder()).add(tav_shoulder().mirror());
    // The side's sign, on the left shoulder only.
    s.add({{3.20, 11.23, .36}, {3.92, 12.78, .26}, {3.20, 12.58, .79}}, kD);
    s.add(tav_arm(-1, {-3.5, 8.9, -.4}, {-3, 7.7, 2.2})).add(tav_arm(1, {3.5, 8.7, -.5}, {3.6, 5.9, .8}));
    Solid rifle =
        loft({kite(-2.2, 0, 0, .3, .42, -.5), kite(1.2, 0, 0, .42, .5, -.75), kite(2.2, 0, 0, .3, .36, -.4)},
             {kD});
    rifle.add(loft({kite(2.2, 0, 0, .17, .2, -.2), kite(7.8, 0, 0, .12, .14, -.14)}, {kJ}));
    s.add(rifle.turn('x', 82).move(-3, 7.5, 2.9));
    s.add(long_needle().turn('z', -27).turn('y', 8).move(.5, 11.6, -2.15));
    return s.add(block({-.7, 11.2, -2.1}, {.7, 12.6, -1}, kJ));
}

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;

static Solid yw2_leg(double s, double ahead) {
    Solid leg = lathe({{1.15, 3}, {1.3, 5}, {1.1, 6.4}}, 8, {kB}).move(s * 2.55, 0, ahead / 2);
    leg.add(lathe({{2.35, .55}, {2.3, 1.2}, {1.75, 3.2}, {1.35, 4.1}}, 12, {kR}).move(s * 3, 0, ahead));
    leg.add(lathe({{2.5, 0}, {2.5, .55}}, 12, {kB}).move(s * 3, 0, ahead));
    return leg.add(dome(1.15, .75, 10, 2, kO).turn('x', 78).move(s * 3, 3.5, ahead + 1.15));
}

static Solid yw2_arm(double s, double raised) {
    Solid arm = lathe({{1.9, -1}, {2.05, -.6}, {2.05, .6}, {1.6, 1.15}}, 12, {kO})
                    .turn('z', -90 * s)
                    .move(s * 5.6, 9.7, -.1);
    Solid sign;
    Ring half;
    for (int i = 8; i >= 0; i--)
        half.push_back({6.8, 9.35 + 1.45 * std::sin(M_PI * i / 8), 1.45 * std::cos(M_PI * i / 8) - .1});
    sign.add(half, kR);
    arm.add(s > 0 ? sign : sign.mirror());
    arm.add(lathe({{.85, -2.4}, {.95, 0}}, 8, {kB}).move(s * 5.9, 8.6, 0));
    Solid fore = lathe({{1.25, -3.4}, {1.75, -2.9}, {1.7, -1.2}, {1.15, 0}}, 12, {kB, kR, kR});
    return arm.add(fore.turn('x', -raised).move(s * 6.05, 6.9, .2));
}

Solid yw2() {
    constexpr double kDeep = .86;
    Solid s = yw2_leg(1, .5);
    s.add(yw2_leg(-1, -.4));
    s.add(lathe({{2.3, 5.4}, {2.9, 6.4}, {2.6, 7}}, 12, {kB}, 1.1, .95));
    // The body is a broad bell: rust below, a dark belt, an ochre dome.
    s.add(lathe({{2.9, 6.6}, {4.1, 7.7}, {4.35, 8.6}}, 16, {kR}, 1, kDeep));
    s.add(lathe({{4.2, 8.6}, {4.2, 9.15}}, 16, {kB}, 1, kDeep));
    s.add(lathe({{4.5, 9.1}, {4.45, 9.9}, {4, 11.2}, {3.1, 12.2}, {1.8, 12.85}, {.5, 13.05}}, 16, {kO}, 1,
                kDeep));
    for (int i = -2; i <= 2; i++) { // furnace louvres
        const auto at = [&](double side, double y) {
            const double a = i * .2 + side * .06;
            return Vec{4.28 * std::sin(a), y, kDeep * 4.28 * std::cos(a) + .03};
        };
        s.add({at(-1, 8.68), at(1, 8.68), at(1, 9.05), at(-1, 9.05)}, kVorxLamp, true);
    }
    s.add(yw2_arm(-1, 62)).add(yw2_arm(1, 14));
    // The right forearm is a gun.
    Solid gun = lathe({{.95, -5.3}, {1, -4.7}, {.8, -4.6}, {.8, -3.2}}, 12, {kR, kB, kB});
    gun.add(lathe({{.6, -5.34}, {.6, -5.3}}, 10, {{0x1E1218}}));
    s.add(gun.turn('x', -62).move(-6.05, 6.9, .2));
    for (const double side : {1, -1}) { // boilers on the back
        s.add(lathe({{.7, 0}, {1.15, .3}, {1.15, 3.2}, {.7, 3.6}}, 10, {kR, kR, kO})
                  .move(side * 1.55, 8.3, -4.2));
        s.add(lathe({{.42, 0}, {.42, 1.2}}, 8, {kB}).move(side * 1.55, 11.8, -4.2));
    }
    return s;
}
