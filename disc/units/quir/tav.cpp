// TAV, the lance bearer of QUIR, with the long needle across its back. Its makes differ in the needle,
// and three of them in their paint.
#include "disc/units/quir/frame.h"

namespace quir {

static Solid needles(char make) {
    Solid s = needle(8.5, 7.3);
    switch (make) {
    case 'A': // This make is rebuilt for the mountain, and has a second, shorter needle.
        return s.add(needle(5.5, 4, .9).turn('z', -24).move(0, 0, -.9));
    case 'D':
        return needle(7.4, 6.4, 1.7);
    case 'E':
        return s.turn('z', 54).move(-.8, 0, 0);
    case 'F':
        return s.add(needle(8.5, 7.3).turn('z', 54).move(-.8, -.4, -.9));
    case 'G':
        return needle(10.5, 5, 1.1).turn('z', 27).move(-.45, 0, 0);
    default:
        return s;
    }
}

static Solid bazooka() {
    Solid s = cannon(9.4, .46).add(rod({0, 6.75, -1.2}, {0, 6.75, -.4}, .2, .2));
    s.add(wedge({0, 8.4, .5}, {0, 5.6, 1.7}, .4, .6, kD, .55)); // It has its shells in this magazine.
    return s.add(wedge({0, 5.2, .75}, {0, 3.7, .7}, .18, .18, kQuirLamp).lamp());
}

// Two double wedges through one another, on a short chain. The game draws the head by itself while it flies.
static void hold_hammer(Walker &w) {
    constexpr int kHead = 4, kHeadsShade = 5;
    const Vec head = {.2, -3.6, 0};
    Solid weight = wedge({0, -1.9, 0}, {0, 1.9, 0}, 1.25, 1.25, kD, .5);
    weight.add(wedge({0, 0, -2}, {0, 0, 2}, 1, 1, kL, .5)).add(wedge({-2, 0, 0}, {2, 0, 0}, .9, .9, kL, .5));
    hold_gun(w, "hand.r", {.2, -1.5, 0}, {},
             rod({0, 1.2, 0}, {}, .26, .34).add(wedge({}, {0, -.6, 0}, .2, .2, kM, .5)));
    add_thrown(w, kHead, "hammer", "hand.r", head, weight);
    w.held[0].push_back("hammer");
    w.numbers.objects[kHeadsShade] = "";
    w.manner.throws_right = true;
}

Walker tav(Variant type) {
    const Build build = {.shield = type.letter == 'D' ? 1.5 : 1};
    Walker w = frame(build);
    Model &m = w.model;
    add_thruster(m, "chest", {.6, .25, -1.6}, {28, 0, 6}, nozzle(), .86, burner(BURNER_TAV));
    stand_up(w, build);
    m.bones.push_back({"needle", "chest", {.5, .9, -2.75}, {0, 8, -27}});
    m.add("sensor", "needle", needles(type.letter));
    add_vulcan(m, -.75, 1.35, muzzle(WP_TAV_VALCAN), kJ);
    if (type.digit == '1')
        hold_in_fist(w, muzzle(WP_TAV_RIFLE), rifle(length_of(WP_TAV_RIFLE)));
    else if (type.digit == '2')
        hold_in_fist(w, muzzle(WP_TAV_BAZOOKA), bazooka());
    else
        hold_hammer(w);
    hold_saber(w, "hand.r", kGrip, hilt(ML_TAV_SABER));
    w.numbers.joints = {{15, "blade"}, {32, "lamp"}, {35, "burner.r"}, {36, "burner.l"}};
    if (type.letter == 'E')
        paint(w, kL, {0x2E5D9E});
    if (type.letter == 'F')
        paint(w, {0x55637A}, {0x2B3548});
    if (type.letter == 'G')
        paint(w, {0xC4E0E0}, {0x2F6E78});
    return w;
}

} // namespace quir
