// Machines of one side differ in outline: QUIR's by where the needle sits, VORX's by their domes. So units
// that have no machine of their own yet can be told apart.
#include "disc/units/machines.h"

struct Sibling {
    const char *unit;
    Vec at, pose; // of the needle, on the chest
    double length = 1;
    struct Dome {
        Vec at; // on the body
        double radius, height;
    };
    std::vector<Dome> domes = {};
};
static const Sibling kSiblings[] = {
    // QUIR
    {"BUQ", {0, 1.6, -2.75}, {0, 0, -90}, .8}, // level
    {"HUW", {0, 1.4, -2.75}, {0, 0, 0}},       // upright
    {"JE2", {-2.2, 3.3, -1}, {-82, 0, 0}, .8}, // like a lance, over the shoulder
    {"JOW", {-.5, .9, -2.75}, {0, -8, 27}},    // the other way round
    {"QU1", {0, 3.1, -2.6}, {-50, 0, 0}, .9},  // like a sail
    {"XO1", {0, -.4, -3}, {55, 0, 0}, .8},     // like a tail
    {"ZN_", {0, 1.9, -2.75}, {0, 0, 180}, .7}, // point down
    // VORX
    {"DWI", {}, {}, 1, {{{0, 5.7, 0}, 1.8, 3.4}}},
    {"FIK", {}, {}, 1, {{{0, 5, -1}, 2.7, 3.2}}},
    {"HEB", {}, {}, 1, {{{0, 5.1, 0}, 2.9, 1.9}, {{0, 6.9, 0}, 1.6, 1.6}}},
    {"JIP", {}, {}, 1, {{{2.1, 4.9, 0}, 1.5, 2.6}}},
    {"KUX", {}, {}, 1, {{{1.7, 5, 1.3}, 1.2, 1}, {{-1.7, 5, -1.3}, 1.5, 2.2}}},
    {"PUX", {}, {}, 1, {{{0, 5.3, 1.2}, 1.7, 1.3}, {{0, 5.6, -1.6}, 1.5, 2.6}}},
    {"QOV", {}, {}, 1, {{{5.7, 4.5, -.1}, 1.6, 1.8}, {{-5.7, 4.5, -.1}, 1.6, 1.8}}},
    {"VEQ", {}, {}, 1, {{{0, 5.8, 0}, 1.3, 2.4}, {{2.7, 4.7, 0}, 1, 1.4}, {{-2.7, 4.7, 0}, 1, 1.4}}},
    {"WUF", {}, {}, 1, {{{-2.1, 4.9, 0}, 1.5, 2.6}}},
    {"YAZ", {}, {}, 1, {{{5.7, 4.5, -.1}, 1.5, 3.4}}},
    {"YUB", {}, {}, 1, {{{0, 5.6, 0}, 2.3, .9}}},
    {"YW1", {}, {}, 1, {{{-5.7, 4.5, -.1}, 1.5, 1.2}}},
};

Model &set_apart(Model &m) {
    for (const Sibling &s : kSiblings) {
        if (!m.name.starts_with(s.unit))
            continue;
        for (const Sibling::Dome &d : s.domes)
            m["body"]
                .add(drum({{d.radius * 1.12, -.6}, {d.radius * 1.12, .2}}, 12, kVorxJoint).move(d.at))
                .add(dome(d.radius, d.height, 12, 4, kVorxLight).move(d.at + Vec{0, .15, 0}));
        if (!s.domes.empty())
            break;
        m.bone("needle").at = s.at;
        m.bone("needle").pose = s.pose;
        for (const char *part : {"needle", "broken needle"})
            m[part] = m[part].scale(s.length, s.length, 1);
    }
    return m;
}
