// BUQ, half a machine and half a tank: a wedge on two tracks, under a gun as long as itself. Make C has two
// short needles in place of the long one.
#include "disc/units/quir/frame.h"
#include <algorithm>
#include <cmath>

namespace quir {

constexpr double kHips = 3.4;  // Above the ground.
constexpr double kTrack = 3.9; // From the middle of the hull to that of a track.
constexpr double kWide = 1.05; // Half the width of a track.
constexpr int kLinks = 14, kPhases = 5;

// A track's way round its wheels, from the rear end of its underside forward.
static const Ring kLoop = {{0, .2, -3.4},   {0, .2, 3.4},    {0, 1.1, 5.5},  {0, 2.3, 5.8}, {0, 3.05, 5},
                           {0, 4.45, -1.2}, {0, 3.05, -5.1}, {0, 2.2, -5.8}, {0, 1.1, -5.5}};
// The rig turns the first three, and the smaller ones a fifth faster.
static const Vec kWheels[7] = {{0, 1.9, 4.6}, {0, 1.9, -4.6}, {0, 3.2, -1.2}, {0, 1.2, 2.75},
                               {0, 1.2, .92}, {0, 1.2, -.92}, {0, 1.2, -2.75}};

static Vec piece(size_t i) {
    return kLoop[(i + 1) % kLoop.size()] - kLoop[i];
}

static Vec outwards(Vec way) {
    return unit(cross({1, 0, 0}, way));
}

static Solid belt() {
    Solid s;
    for (size_t i = 0; i < kLoop.size(); i++) {
        const Vec a = kLoop[i], b = a + piece(i), in = outwards(piece(i)) * -.2;
        Ring corners;
        for (const Vec v : {a, b, a + in, b + in})
            for (const double x : {-kWide, kWide})
                corners.push_back(v + Vec{x, 0, 0});
        s.add(hull(corners, kDeep));
    }
    Ring plate;
    for (const Vec v : kLoop)
        for (const double x : {-.5, .3})
            plate.push_back({x, .4 + v.y * .8, v.z * .9});
    return s.add(hull(plate, kDeep));
}

static double link_distance() {
    double round = 0;
    for (size_t i = 0; i < kLoop.size(); i++)
        round += length(piece(i));
    return round / kLinks;
}

// The ridges of the links, moved back by this part of their distance.
static Solid links(double phase) {
    Solid s;
    for (int link = 0; link < kLinks; link++) {
        double way = (link + 1 - phase) * link_distance() - .01;
        size_t i = 0;
        for (; way > length(piece(i)); i++)
            way -= length(piece(i));
        const Vec along = unit(piece(i)) * .3, at = kLoop[i] + unit(piece(i)) * way;
        const Vec ridge = at + outwards(along) * .2, x = {kWide + .02, 0, 0};
        s.add({at - along - x, ridge - x, ridge + x, at - along + x}, kD);
        s.add({ridge - x, at + along - x, at + along + x, ridge + x}, kD);
    }
    for (Face &face : s.faces)
        std::ranges::reverse(face.corners);
    return s;
}

// A bar across it shows how it turns.
static Solid wheel(double radius) {
    const Solid disc = lathe({{radius, -.7}, {radius, .7}, {radius * .7, .85}}, 8, {kJ, kD}).turn('z', -90);
    return Solid(disc).add(wedge({.86, -radius * .7, 0}, {.86, radius * .7, 0}, .14, .2, kM, .5));
}

static Solid hull_of_the_tank() {
    Solid s = hull({{0, 1.9, 7.2},
                    {2.7, 1.1, 3.4},
                    {-2.7, 1.1, 3.4},
                    {2.7, 1.1, -4.4},
                    {-2.7, 1.1, -4.4},
                    {2.7, 3.7, 2},
                    {-2.7, 3.7, 2},
                    {2.7, 3.9, -5},
                    {-2.7, 3.9, -5},
                    {0, 4.5, 1.8},
                    {0, 4.5, -3}},
                   kD)
                  .bevel(.1);
    const Ring stern = {{2.2, 1.6, -4.52}, {-2.2, 1.6, -4.52}, {-2.2, 3.5, -4.93}, {2.2, 3.5, -4.93}};
    return s.add(vent(stern, 4, kJ, kDeep)).add(wedge({0, 3.6, 1.6}, {0, 2.1, 7.6}, 1.3, .55, kL));
}

// Four tubes lie round the forearm's axis, with their mouths at the origin.
static Solid launcher() {
    Solid s = spindle({1.45, 1.3, 1.3}, {{.2, .9}, {2.6, 1}, {4.4, .4}}, kL).bevel(.08);
    for (int i = 0; i < 4; i++)
        s.add(lathe({{0, .15}, {.24, 0}, {.34, 0}, {.34, .4}}, 6, {kDeep, kJ})
                  .move(in_metres(tube_of(WP_BUQ_MISSILE, i) - muzzle(WP_BUQ_MISSILE))));
    return s;
}

Walker buq(Variant type) {
    const Build build = {.stance = 1.7,
                         .arm = .8,
                         .brawn = 1.3,
                         .fist = 1.4,
                         .chest = {2.7, 2.6, 1.6},
                         .waist = .5,
                         .shoulder = 3.5,
                         .pauldron = {1.1, .7, 1.4},
                         .shield = 1.1,
                         .legs = false};
    Walker w = frame(build);
    Model &m = w.model;
    const Vec down = {0, -kHips, 0};
    m.bone("hips").at.y = kHips;
    m.bone("swivel").at = {0, 2.1, -.6};
    m.bone("waist").at.y = 1.25;
    m.bone("elbow.l").pose = {-92, 0, 0};
    m.bone("hip.l") = {"hip.l", "hips", {kTrack, 0, 0}};
    m.bone("knee.l") = {"knee.l", "hip.l", {0, -1.5, 0}};
    m.bone("ankle.l") = {"ankle.l", "knee.l", {0, 1.5 - kHips, 0}};
    m.add("hips", "hips", hull_of_the_tank().move(down));
    m["swivel"] = drum({{2.1, -1.3}, {2.1, -.5}, {1.2, .75}}, 8, kJ, .12);
    m.add("belt.l", "hip.l", belt().move(down));
    m.add("greave.l", "hip.l",
          wedge({0, 3.55, 6}, {0, 4.75, -5.6}, 1.3, .5, kD, .62).move(0, .15, 0).move(down));
    for (int i = 0; i < 7; i++) {
        const std::string name = "wheel " + std::to_string(i) + ".l";
        mark(m, name, "hip.l", kWheels[i] + down);
        m.add(name, name, wheel(i < 3 ? 1 : 1 / 1.2));
    }
    mark(m, "pack", "hips", {0, 5.5 - kHips, 0});
    // The game mirrors the front pair to the rear.
    const Burner front = burner(BURNER_BUQ_2);
    Burner rear = front;
    rear.offset.z = -front.offset.z;
    add_nozzle(m, "thruster.l", "pack", nozzle(), 1.2, rear);
    add_nozzle(m, "front thruster.l", "pack", nozzle(), 1.2, front);
    w.manner.gait = WZG_TRACKS;
    stand_up(w, build);
    m.bone("arm.r").pose.x = -4; // The launcher has to clear the track.
    m.bone("elbow.r").pose.x = -92;

    // One of these shows at a time. Each has its links a little further on than the one before.
    for (int i = 0; i < kPhases; i++) {
        const Solid both = links(double(i) / kPhases).move(kTrack, -kHips, 0).both();
        m.parts.push_back({"links " + std::to_string(i), "hips", both, i > 0});
    }
    mark(m, "wheels", "base", {});
    mark(m, "tracks", "base", {0, 7, 0}); // The row of the rig's table in which the links stand still.
    w.rigs.push_back([](Rigs &r) {
        for (const std::string side : {".r", ".l"}) {
            auto &tire = r.lower.emplace_back().BUQ_tire = {CR_EXP_BUQ_TIRE, 1, {}, r.joint("wheels")};
            for (int i = 0; i < 7; i++)
                tire.crd_no_model[i] = r.joint("wheel " + std::to_string(i) + side);
        }
        auto &track = r.lower.emplace_back().BUQ_caterpillar = {
            CR_EXP_BUQ_CATERPILLAR, 1, kPhases, {}, r.joint("tracks"), r.joint("wheels"), 0};
        // The rig shows its list in turn, so each motion lists the phases as far apart as it goes in a frame.
        const double way = r.motion.cycle ? r.motion.way().z * kHips / r.motion.frames : 0;
        const int stride = way ? kPhases + int(std::lround(way / link_distance() * kPhases)) : 1;
        for (int i = 0; i < kPhases; i++)
            track.obj_no[i] = r.object("links " + std::to_string(i * stride % kPhases));
    });

    const Vec mouth = {0, 4.5, 10};
    m.add("cannon", "chest",
          cannon(14, .52).turn('x', -90).move(mouth).add(rod({0, 2.6, -1}, {0, 4.2, -1}, .8, .7)));
    mark(m, "mount", "chest", mouth, muzzle(WP_BUQ_SHELL));
    m.bones.push_back({"needle", "chest", {0, 1.5, -3.1}, {0, 0, type.letter == 'B' ? -90. : 0.}});
    m.add("sensor", "needle",
          type.letter == 'B' ? needle(6.5, 6.5, 1) : needle(5, 2, .9).turn('z', -35).move(1.2, 0, 0).both());
    // In battle the game fires the missiles from the parent of the joint that it is given.
    const Vec tubes = {0, -4.2, 0};
    mark(m, "launcher", "elbow.r", tubes, muzzle(WP_BUQ_MISSILE));
    mark(m, "gun.r", "launcher", {});
    mark(m, "muzzle", "elbow.r", tubes);
    m["hand.r"] = {};
    m["forearm.r"].add(launcher().move(tubes));

    mark_ram(m, blow(ML_BUQ_RAM));
    mark(m, "press", "root", {0, -6.5, 0}, blow(ML_BUQ_PRESS));
    w.numbers.joints = {{3, "press"}, {4, "pack"}, {31, "ram"}};
    w.carry[1] = {};
    Manner &manner = w.manner;
    manner.slowness = 1.2, manner.wrist = 0, manner.across = .5, manner.pitch = 25, manner.square = true;
    manner.stiff = {{"hips", {.16, 0, .3}}, {"@hips", {}}, {"torso", {.35, 1, .4}}};
    return w;
}

} // namespace quir
