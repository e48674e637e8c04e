// The sound effects. Screens sound like soft mallets in the key of the menu's music; machines are heavy: a
// low blow, metal that rings, and what the ground has to say.
#include "disc/sound/effects.h"
#include "prg/cmn/cik_number.h"

// ---- parts that many are made of ----

static Wave mallet(double pitch, double decay) {
    return body(decay * 5, pitch, {1, 3.01, 5.4}, decay) +
           0.15 * shaped(band(noise(0.012), pitch * 3), {{0, 1}, {0.012, 0}});
}

// Metal that is struck: its partials lie as they do in a plate.
static Wave clang(double pitch, double decay) {
    return body(decay * 4, pitch, {1, 1.58, 2.24, 2.92, 3.76, 4.63, 5.87}, decay);
}

static Wave thump(double from, double to, double seconds) {
    return shaped(sine(seconds, {{0, from}, {seconds * 0.5, to}}),
                  {{0, 1}, {seconds * 0.3, 0.5}, {seconds, 0}});
}

static Wave hiss(double seconds, double from, double to, uint32_t seed = 1) {
    return shaped(low(noise(seconds, seed), {{0, from}, {seconds, to}}), {{0, 1}, {seconds, 0.002}});
}

static Wave motor(double seconds, const Curve &pitch) {
    return low(0.5 * saw(seconds, pitch) + fm(seconds, pitch, 2.99, 1.5), 2600) +
           0.12 * band(noise(seconds, 9), 3100, 3);
}

// Whatever strikes has three layers. This is the first: a few milliseconds of everything above the body, by
// which a blow is heard as one, on a small speaker too.
static Wave crack(double seconds, double from, uint32_t seed) {
    return shaped(driven(3 * high(noise(seconds, seed), {{0, from}, {seconds, from * 0.5}}), 2),
                  {{0, 1}, {0.004, 1}, {seconds, 0.001}});
}
// The body: noise that falls in pitch.
static Wave burst(double seconds, double from, double to, uint32_t seed) {
    return shaped(driven(2.5 * band(noise(seconds, seed), {{0, from}, {seconds, to}}, 0.8), 2),
                  {{0, 1}, {seconds * 0.1, 0.8}, {seconds, 0.002}});
}
// The tail: what comes down afterwards.
static Wave rubble(double seconds, double pitch, uint32_t seed) {
    return shaped(
        band(grains(seconds, {{0, 1200}, {seconds, 60}}, seed), {{0, pitch}, {seconds, pitch * 0.35}}, 0.7),
        {{0, 0}, {seconds * 0.1, 1}, {seconds, 0}});
}

// Takes of a sound differ in their noise, and a little in pitch and size.
static uint32_t seed(const Set &set, uint32_t first) {
    return first + 1000 * uint32_t(set.take);
}
static double about(const Set &set, double value) {
    constexpr double kOther[] = {1, 1.09, 0.93};
    return value * kOther[set.take];
}

static Wave blast(const Set &set, double size, uint32_t first) {
    const double seconds = about(set, 0.7 * size + 0.5);
    return echoing(1.1 * crack(0.05, 1200, seed(set, first + 7)) +
                       0.6 * driven(1.3 * thump(about(set, 150 / size), 38, seconds * 0.7), 2) +
                       0.9 * burst(seconds, about(set, 900), 190, seed(set, first)) +
                       3 * rubble(seconds, 2600, seed(set, first)),
                   1.1 * size * set.echo, 0.45, 2600);
}

static Wave splash(double seconds, double depth, uint32_t seed) {
    const Wave water = shaped(band(noise(seconds, seed), {{0, 900 / depth}, {seconds, 2600}}, 0.8),
                              {{0, 0.3}, {0.03, 1}, {seconds, 0.01}});
    const Wave drops =
        shaped(band(grains(seconds, {{0, 50}, {seconds * 0.5, 400}, {seconds, 30}}, seed), 2300, 7),
               {{0, 0}, {seconds * 0.3, 1}, {seconds, 0}});
    return water + 2 * drops + 0.25 * thump(160 / depth, 60, 0.2 * depth);
}

// ---- screens ----

static Wave cursor(const Set &) {
    return mallet(1318.5, 0.035);
}
static Wave decide(const Set &) {
    return echoing(mallet(880, 0.08) + later(mallet(1318.5, 0.13), 0.06), 0.4, 0.25);
}
static Wave back(const Set &) {
    return mallet(1174.7, 0.06) + later(mallet(784, 0.1), 0.06);
}
static Wave page(const Set &) {
    return 0.7 * shaped(band(noise(0.16), {{0, 700}, {0.16, 4200}}, 1.2), {{0, 0}, {0.05, 1}, {0.16, 0}}) +
           later(mallet(987.8, 0.04), 0.07);
}
static Wave refused(const Set &) {
    const Wave knock = low(body(0.2, 196, {1, 2.1, 3.4}, 0.04), 900);
    return knock + later(0.8 * knock, 0.1);
}
static Wave open(const Set &) {
    return echoing(mallet(659.3, 0.09) + later(mallet(880, 0.09), 0.055) + later(mallet(1318.5, 0.16), 0.11),
                   0.5, 0.3);
}
static Wave close(const Set &) {
    return echoing(mallet(1318.5, 0.07) + later(mallet(880, 0.08), 0.055) + later(mallet(659.3, 0.12), 0.11),
                   0.5, 0.2);
}
static Wave radio(const Set &) {
    const Wave squelch = shaped(band(noise(0.09, 4), 1700, 0.9), {{0, 1}, {0.07, 0.5}, {0.09, 0}});
    return squelch + later(0.5 * shaped(sine(0.07, 1480), {{0, 0}, {0.005, 1}, {0.06, 1}, {0.07, 0}}), 0.08);
}
static Wave no_support(const Set &) {
    const Wave pip = shaped(low(square(0.08, 370), 1600), {{0, 0}, {0.004, 1}, {0.07, 1}, {0.08, 0}});
    return pip + later(pip, 0.12) + 0.25 * shaped(band(noise(0.24, 5), 1500, 0.8), {{0, 0.5}, {0.24, 0.05}});
}
static Wave lock(const Set &) {
    const Wave pip = shaped(sine(0.05, 1760), {{0, 0}, {0.004, 1}, {0.05, 0.05}});
    return pip + later(0.9 * pip, 0.07);
}
static Wave no_weapon(const Set &) {
    const Wave click = body(0.08, 610, {1, 1.9, 3.3, 5.2}, 0.012) + 0.4 * hiss(0.02, 9000, 3000);
    return click + later(0.7 * click, 0.085);
}
static Wave machine(const Set &) {
    return echoing(
        shaped(motor(0.7, {{0, 70}, {0.5, 160}, {0.7, 120}}), {{0, 0}, {0.1, 1}, {0.6, 0.7}, {0.7, 0}}) +
            later(thump(120, 42, 0.4) + 0.35 * clang(240, 0.18), 0.62),
        0.9, 0.35, 2500);
}

// ---- weapons ----

static Wave gun(const Set &set) {
    return echoing(0.8 * low(crack(0.03, 1000, seed(set, 11)), 6500) +
                       0.55 * driven(thump(about(set, 240), 85, 0.13), 2) +
                       0.75 * burst(0.17, about(set, 850), 260, seed(set, 12)) +
                       later(0.25 * clang(about(set, 820), 0.04), 0.012),
                   0.45 * set.echo, 0.25, 2800);
}
static Wave vulcan(const Set &) {
    const Wave shot = driven(hiss(0.08, 10000, 1500, 12) + 0.7 * thump(330, 130, 0.06), 3);
    return shot + later(0.9 * shot, 0.05) + later(0.95 * shot, 0.1);
}
static Wave cannon(const Set &set) {
    return echoing(low(crack(0.05, 700, 13), 6500) + 0.5 * driven(1.5 * thump(190, 48, 0.4), 2) +
                       burst(0.5, 750, 170, 14) + later(0.3 * clang(330, 0.1), 0.18),
                   set.echo, 0.45, 2600);
}
static Wave beam(const Set &) {
    const Wave tone = driven(fm(0.55, {{0, 2300}, {0.08, 900}, {0.55, 190}}, 1.5, {{0, 4}, {0.55, 0.6}}), 2);
    return echoing(shaped(tone, {{0, 1}, {0.12, 0.7}, {0.55, 0.004}}) + 0.8 * hiss(0.3, 11000, 900, 14), 0.6,
                   0.3);
}
static Wave mega_beam(const Set &) {
    const Wave tone = driven(fm(1.5, {{0, 900}, {0.1, 330}, {1.5, 62}}, 1.007, {{0, 5}, {1.5, 1}}) +
                                 saw(1.5, {{0, 450}, {0.1, 165}, {1.5, 31}}),
                             3);
    return echoing(shaped(tone, {{0, 1}, {0.6, 0.8}, {1.5, 0.003}}) + hiss(0.9, 10000, 500, 15) +
                       1.4 * thump(160, 34, 0.8),
                   1.3, 0.4, 2600);
}
static Wave rocket(double seconds, double size, uint32_t seed) {
    const Wave burn = band(noise(seconds, seed), {{0, 500}, {0.08, 2400 / size}, {seconds, 500}}, 0.7);
    return shaped(driven(2 * burn, 2), {{0, 0.2}, {0.05, 1}, {seconds * 0.4, 0.5}, {seconds, 0.003}}) +
           0.7 * thump(170 / size, 50, 0.25);
}
static Wave missile(const Set &) {
    return echoing(rocket(1.1, 1, 16), 0.7, 0.3, 3000);
}
static Wave bazooka(const Set &) {
    return echoing(rocket(0.8, 1.8, 17) + hiss(0.15, 7000, 800, 18) + 0.8 * thump(210, 45, 0.35), 0.8, 0.35,
                   2400);
}
static Wave throwing(const Set &) {
    return shaped(band(noise(0.3, 19), {{0, 300}, {0.15, 1100}, {0.3, 400}}, 1.5),
                  {{0, 0}, {0.13, 1}, {0.3, 0}}) +
           0.4 * clang(520, 0.03);
}
static Wave reload(const Set &) {
    const Wave click = clang(410, 0.035) + 0.6 * hiss(0.03, 7000, 2000);
    const Wave feed = shaped(motor(0.18, {{0, 180}, {0.18, 260}}), {{0, 0}, {0.02, 1}, {0.15, 1}, {0.18, 0}});
    return 0.7 * click + later(0.5 * feed, 0.08) + later(click + 0.6 * thump(150, 80, 0.1), 0.3);
}
static Wave blade_on(const Set &) {
    return shaped(fm(0.6, {{0, 90}, {0.25, 240}, {0.6, 150}}, 2.01, {{0, 7}, {0.2, 3}, {0.6, 1.5}}),
                  {{0, 0}, {0.06, 1}, {0.25, 0.6}, {0.6, 0.004}}) +
           0.5 * hiss(0.25, 9000, 1500, 20);
}
static Wave blade_off(const Set &) {
    return shaped(fm(0.35, {{0, 200}, {0.35, 60}}, 2.01, {{0, 2}, {0.35, 6}}), {{0, 1}, {0.35, 0.004}});
}
static Wave blade_swing(const Set &set) {
    return shaped(
        fm(0.4, {{0, about(set, 130)}, {0.17, about(set, 330)}, {0.4, 120}}, 1.01,
           {{0, 2}, {0.17, 4}, {0.4, 1}}) +
            1.5 * band(noise(0.4, seed(set, 21)), {{0, 400}, {0.17, about(set, 2400)}, {0.4, 500}}, 1.2),
        {{0, 0}, {0.15, 1}, {0.4, 0}});
}
static Wave arm_swing(const Set &) {
    return shaped(2 * band(noise(0.45, 22), {{0, 120}, {0.22, 650}, {0.45, 160}}, 1.3) +
                      0.25 * motor(0.45, {{0, 60}, {0.22, 130}, {0.45, 70}}),
                  {{0, 0}, {0.2, 1}, {0.45, 0}});
}
static Wave whip(const Set &) {
    return shaped(band(noise(0.25, 23), {{0, 500}, {0.25, 5000}}, 2), {{0, 0}, {0.22, 0.6}, {0.25, 0}}) +
           later(hiss(0.12, 12000, 1500, 24) +
                     shaped(fm(0.2, {{0, 900}, {0.2, 200}}, 1.7, {{0, 5}, {0.2, 0.5}}), {{0, 0.5}, {0.2, 0}}),
                 0.24);
}

// ---- hits ----

static Wave round_hit(const Set &set) {
    return hiss(0.05, 12000, 3000, seed(set, 25)) + 0.6 * clang(about(set, 1150), 0.04) +
           0.5 * thump(300, 120, 0.06);
}
static Wave blast_ground(const Set &set) {
    return blast(set, 1.0, 26);
}
static Wave blast_body(const Set &set) {
    return blast(set, 0.75, 27) + 0.35 * clang(190, 0.22) + later(0.2 * clang(310, 0.15), 0.11);
}
static Wave blast_last(const Set &set) {
    return blast(set, 1.7, 28) + later(0.35 * blast(set, 1.0, 29), 0.23) + later(0.3 * clang(120, 0.5), 0.3);
}
static Wave slam(const Set &set) {
    return echoing(0.7 * crack(0.04, 700, seed(set, 30)) +
                       0.6 * driven(1.5 * thump(about(set, 150), 45, 0.3), 2) +
                       0.8 * burst(0.3, about(set, 600), 190, seed(set, 63)) +
                       later(0.5 * clang(about(set, 170), 0.2) + 0.2 * clang(about(set, 390), 0.1), 0.01),
                   0.7 * set.echo, 0.3, 2200);
}
static Wave guard(const Set &set) {
    return 0.8 * clang(about(set, 620), 0.16) + hiss(0.03, 11000, 3000, seed(set, 31)) +
           0.6 * thump(180, 90, 0.12);
}
// A blow goes into the body: deep, and with a crunch of what breaks. One that the shield catches has none of
// that, but rings on, high and clean. So whoever strikes hears which of the two it was.
static Wave blow(const Set &set) {
    return echoing(crack(0.04, 900, seed(set, 32)) + 0.8 * driven(thump(about(set, 190), 48, 0.3), 2) +
                       burst(0.26, about(set, 700), 190, seed(set, 64)) +
                       later(0.5 * clang(about(set, 210), 0.1), 0.008) +
                       2.5 * rubble(0.45, about(set, 2600), seed(set, 33)),
                   0.6, 0.25, 2600);
}
static Wave clash(const Set &set) {
    const Wave scrape = shaped(band(noise(0.3, seed(set, 68)), {{0, 3200}, {0.3, about(set, 5200)}}, 4),
                               {{0, 1}, {0.05, 0.4}, {0.3, 0.002}});
    return echoing(0.5 * crack(0.012, 2500, seed(set, 69)) + clang(about(set, 1080), 0.5) +
                       0.7 * clang(about(set, 1430), 0.35) + 0.6 * scrape,
                   0.9 * set.echo, 0.3, 6000);
}
static Wave shock(const Set &) {
    const Wave arcs = band(grains(0.45, {{0, 1200}, {0.1, 250}, {0.25, 900}, {0.45, 100}}, 34), 3400, 0.6);
    return 5 * driven(shaped(arcs, {{0, 1}, {0.45, 0.02}}), 2) +
           0.5 * shaped(low(square(0.45, 100, 0.2), 2500), {{0, 1}, {0.3, 0.5}, {0.45, 0}});
}
static Wave shell(const Set &) {
    return shaped(band(noise(1.3, 35), {{0, 1900}, {0.6, 1400}, {1.3, 600}}, 3) +
                      0.25 * sine(1.3, {{0, 760}, {0.6, 640}, {1.3, 330}}),
                  {{0, 0}, {0.12, 0.8}, {0.6, 1}, {1.3, 0}});
}
static Wave small_splash(const Set &) {
    return splash(0.35, 0.7, 36);
}
static Wave big_splash(const Set &) {
    return splash(1.3, 1.8, 37);
}
static Wave field(const Set &) {
    return looped(low(square(1.6, 100, 0.15), 1800) + 9 * band(grains(1.6, 700, 38), 3000, 0.7) +
                      0.8 * fm(1.6, 50, 3, 4),
                  0.2);
}

// ---- machines ----

static Wave boost(const Set &) {
    return shaped(driven(2 * low(noise(0.9, 39), {{0, 600}, {0.1, 5200}, {0.9, 500}}), 2) +
                      0.5 * sine(0.9, 55),
                  {{0, 0}, {0.04, 1}, {0.35, 0.6}, {0.9, 0.003}});
}
static Wave thrust(const Set &) {
    return looped(driven(2 * low(noise(1.8, 40), 2300), 1.5) + 0.4 * saw(1.8, 48), 0.4);
}
static Wave jump(const Set &set) {
    return shaped(motor(0.35, {{0, 90}, {0.3, 280}}), {{0, 0.3}, {0.25, 1}, {0.35, 0}}) +
           later(0.9 * boost(set) + 0.7 * thump(110, 45, 0.3), 0.2);
}
static Wave land(const Set &set) {
    return echoing(0.6 * thump(about(set, 105), 36, 0.5) + 0.7 * crack(0.04, 600, seed(set, 41)) +
                       0.8 * burst(0.3, about(set, 420), 180, seed(set, 61)) +
                       later(0.4 * clang(about(set, 150), 0.18) + 0.2 * clang(about(set, 340), 0.1), 0.02) +
                       2 * rubble(0.7, 2400, seed(set, 42)),
                   0.6 * set.echo, 0.3, 2200);
}
static Wave servo(const Set &) {
    return shaped(motor(0.3, {{0, 150}, {0.12, 330}, {0.3, 210}}),
                  {{0, 0}, {0.04, 1}, {0.24, 0.8}, {0.3, 0}});
}
static Wave big_servo(const Set &) {
    return shaped(motor(0.75, {{0, 60}, {0.3, 140}, {0.75, 85}}),
                  {{0, 0}, {0.08, 1}, {0.6, 0.8}, {0.75, 0}}) +
           later(0.3 * clang(210, 0.06) + 0.6 * thump(100, 50, 0.15), 0.68);
}
static Wave change(const Set &set) {
    return 0.6 * servo(set) + later(clang(350, 0.05) + 0.6 * thump(160, 80, 0.12), 0.26);
}
static Wave fall(const Set &set) {
    return echoing(0.8 * crack(0.05, 600, 43) + 0.7 * thump(95, 36, 0.6) + 0.8 * burst(0.45, 450, 170, 65) +
                       0.5 * clang(110, 0.3) + later(0.6 * clang(170, 0.25), 0.17) +
                       later(0.5 * clang(240, 0.2) + 0.3 * burst(0.2, 600, 250, 66), 0.33) +
                       2.5 * rubble(1.2, 2200, 43),
                   0.9 * set.echo, 0.3, 2200);
}

// It cracks at its foot, comes down with all that hangs on it, and strikes.
static Wave topple(const Set &) {
    constexpr double kFalls = 0.75;
    return 3 * shaped(band(grains(0.4, {{0, 900}, {0.4, 60}}, 110), 1300, 1.2), {{0, 1}, {0.4, 0}}) +
           0.3 * shaped(high(noise(1, 112), 2600), {{0, 0}, {kFalls, 1}, {1, 0.01}}) +
           later(0.8 * thump(140, 60, 0.25) + 0.5 * body(0.2, 190, {1, 2.3, 3.7}, 0.05), kFalls);
}

// A step of many tons: the sole strikes, the load comes down on it, the plates of the leg ring, and the joint
// sighs after them. The ground gives its answer.
static Wave step(const Set &set) {
    const Wave weight =
        0.5 * thump(about(set, 110), 42, 0.3) + 0.5 * crack(0.025, 700, seed(set, 58)) +
        0.75 * burst(0.16, about(set, 460), 210, seed(set, 59)) +
        later(0.35 * clang(about(set, 165), 0.1) + 0.14 * clang(about(set, 430), 0.05), 0.012);
    const Wave joint =
        0.35 * shaped(band(noise(0.3, seed(set, 60)), {{0, 1500}, {0.3, 2600}}, 1.5),
                      {{0, 0}, {0.05, 1}, {0.3, 0}}) +
        0.2 * shaped(motor(0.3, {{0, about(set, 190)}, {0.3, 110}}), {{0, 0}, {0.1, 1}, {0.3, 0}});
    Wave ground;
    switch (set.ground) {
    case GRASS:
        ground = 0.8 * hiss(0.2, 1400, 150, 44);
        break;
    case SAND:
        ground = shaped(band(noise(0.35, 44), 1700, 0.7), {{0, 0.2}, {0.05, 0.7}, {0.35, 0}});
        break;
    case ASPHALT:
    case CONCRETE:
        ground = hiss(0.07, 5200, 900, 44) +
                 0.7 * shaped(grains(0.35, {{0, 700}, {0.35, 30}}, 45), {{0, 1}, {0.35, 0}});
        break;
    case SHALLOWS:
        ground = 0.5 * splash(0.4, 1, 44);
        break;
    case ROCK:
        ground =
            hiss(0.09, 3800, 500, 44) + shaped(grains(0.5, {{0, 900}, {0.5, 20}}, 45), {{0, 1}, {0.5, 0}});
        break;
    }
    return echoing(weight + later(joint, 0.12) + 0.7 * ground, 0.5 * set.echo, 0.25, 2200);
}
static Wave sand_step(const Set &set) {
    return 0.5 * thump(about(set, 100), 42, 0.3) + 0.6 * burst(0.2, about(set, 380), 180, seed(set, 67)) +
           0.8 * shaped(band(noise(0.5, seed(set, 46)), {{0, 1100}, {0.5, 2600}}, 0.7),
                        {{0, 0.3}, {0.06, 0.8}, {0.5, 0}});
}
static Wave wade(const Set &) {
    return splash(0.7, 1.5, 47) + 0.3 * thump(80, 32, 0.4);
}
static Wave paddle(const Set &) {
    return splash(0.45, 0.9, 48) + 0.2 * thump(90, 40, 0.3);
}

static Wave tracks(const Set &) {
    Wave links;
    for (int i = 0; i < 18; ++i)
        links =
            links +
            later((i % 4 ? 0.6 : 0.8) * clang(230 + 17 * (i % 3), 0.03) + 0.8 * thump(90, 55, 0.08), i * 0.1);
    return looped(0.5 * links + motor(1.75, 62) + 0.4 * low(noise(1.75, 49), 400), 0.15);
}
static Wave hover(const Set &) {
    return looped(
        0.7 * fm(2.4, 92, 1.003, 1.2) + 0.7 * band(noise(2.4, 50), 520, 1.2) + 0.25 * sine(2.4, 368.6), 0.5);
}
static Wave rotor(const Set &) {
    Wave blades;
    for (int i = 0; i < 22; ++i)
        blades = blades +
                 later(driven(0.5 * thump(120, 50, 0.09) + hiss(0.07, 2600, 400, uint32_t(51 + i % 2)), 2),
                       i * 0.0909);
    blades.resize(size_t(2.0 * rate));
    return 0.8 * blades + 0.18 * looped(saw(2.4, 215), 0.4);
}
static Wave jet(const Set &) {
    return looped(driven(1.6 * low(noise(2.6, 53), 1500), 1.5) + 0.14 * sine(2.6, 2140) +
                      0.1 * sine(2.6, 3220) + 0.5 * band(noise(2.6, 54), 130, 1.5),
                  0.6);
}
static Wave ship(const Set &) {
    return looped(low(saw(3.2, 38) + saw(3.2, 57.3), 260) + 0.8 * band(noise(3.2, 55), 95, 2) +
                      0.6 * band(noise(3.2, 56), 1300, 0.8),
                  0.7);
}
static Wave engine(const Set &) {
    return looped(low(square(1.6, 44, 0.3) + 0.6 * saw(1.6, 88.4), 700) + 0.4 * band(noise(1.6, 57), 800, 1),
                  0.3);
}
static Wave alarm(const Set &) {
    return echoing(
        shaped(low(square(0.5, 587.3) + square(0.5, 440), 2200), {{0, 0}, {0.02, 1}, {0.46, 1}, {0.5, 0}}),
        0.5, 0.25);
}

// ---- backgrounds, and the stage's title ----

static Wave wind(double seconds, double pitch, uint32_t seed) {
    const Wave slow =
        shaped(band(noise(seconds, seed),
                    {{0, pitch},
                     {seconds * 0.3, pitch * 1.6},
                     {seconds * 0.55, pitch * 0.8},
                     {seconds * 0.8, pitch * 1.4},
                     {seconds, pitch}},
                    1.6),
               {{0, 0.6}, {seconds * 0.3, 1}, {seconds * 0.55, 0.5}, {seconds * 0.8, 0.9}, {seconds, 0.6}});
    return slow + 0.5 * low(noise(seconds, seed + 1), 240);
}

static Wave plain() {
    Wave birds;
    for (int i = 0; i < 7; ++i)
        birds = birds + later(0.05 * shaped(sine(0.09, {{0, 3100 + 170.0 * i}, {0.09, 3900 - 140.0 * i}}),
                                            {{0, 0}, {0.04, 1}, {0.09, 0}}),
                              0.6 + 1.17 * i + (i % 3) * 0.13);
    return looped(wind(10, 420, 60) + birds, 2);
}
static Wave desert() {
    return looped(wind(10, 620, 62) + 0.1 * band(noise(10, 64), 4500, 1), 2);
}
static Wave night() {
    const Wave chirp =
        shaped(sine(0.6, 4100), {{0, 0}, {0.04, 1}, {0.08, 0}, {0.12, 1}, {0.16, 0}, {0.2, 1}, {0.24, 0}});
    Wave crickets;
    for (int i = 0; i < 12; ++i)
        crickets = crickets + later((0.02 + 0.008 * (i % 4)) * chirp, 0.72 * i + 0.05 * (i % 3));
    return looped(0.7 * wind(10, 260, 66) + crickets, 2);
}
static Wave coast() {
    Wave waves;
    for (int i = 0; i < 3; ++i)
        waves = waves + later(shaped(low(noise(4.5, uint32_t(70 + i)), {{0, 300}, {1.6, 2600}, {4.5, 500}}),
                                     {{0, 0}, {1.6, 1}, {4.5, 0}}),
                              3.3 * i);
    waves.resize(size_t(12 * rate));
    return looped(0.8 * waves + 0.5 * wind(12, 350, 74), 2.1);
}
static Wave works() {
    return looped(0.6 * wind(10, 300, 76) + 0.12 * low(saw(10, 50) + saw(10, 100.2), 300) +
                      0.1 * band(noise(10, 78), 1200, 3),
                  2);
}
static Wave cave() {
    Wave drops;
    for (int i = 0; i < 5; ++i)
        drops = drops + later(0.12 * body(0.3, 1300 + 260 * (i * 2 % 5), {1, 1.5}, 0.03),
                              1.1 + 1.6 * i + 0.2 * (i % 2));
    return looped(echoing(drops + 0.5 * low(noise(10, 80), 120) + 0.08 * band(noise(10, 81), 210, 9), 3, 0.7),
                  2.5);
}
static Wave rain() {
    return looped(0.4 * band(noise(9, 82), 3000, 0.6) + 1.5 * band(grains(9, 1500, 83), 2600, 0.8) +
                      0.6 * wind(9, 300, 84),
                  1.5);
}
static Wave gale() {
    return looped(wind(11, 330, 92) + 0.7 * wind(11, 900, 94) +
                      0.8 * band(noise(11, 96), {{0, 700}, {4, 1050}, {7, 640}, {11, 720}}, 25),
                  2);
}
static Wave marsh() {
    const Wave croak = shaped(band(saw(0.22, {{0, 34}, {0.22, 26}}), 620, 5), {{0, 0}, {0.05, 1}, {0.22, 0}});
    Wave frogs;
    for (int i = 0; i < 9; ++i)
        frogs = frogs + later((0.25 + 0.1 * (i % 3)) * croak, 0.5 + 0.93 * i + 0.21 * (i % 4));
    return looped(0.6 * wind(10, 340, 98) + frogs, 2);
}
static Wave river() {
    return looped(4 * band(grains(9, 260, 100), 900, 6) + 3 * band(grains(9, 400, 101), 1700, 6) +
                      0.5 * band(noise(9, 102), 600, 0.6),
                  1.5);
}
static Wave far_guns() {
    Wave guns;
    for (const double at : {2.2, 2.9, 5.6, 8.1})
        guns = guns +
               later(shaped(low(noise(1.6, uint32_t(10 * at)), 170), {{0, 0}, {0.04, 4}, {1.6, 0.01}}), at);
    return looped(0.6 * wind(12, 480, 104) + guns, 2);
}
static Wave heights() {
    return looped(wind(12, 760, 106) + 0.6 * band(noise(12, 108), {{0, 440}, {6, 494}, {12, 440}}, 40), 2.5);
}

// The front comes nearer: low air, then two notes of the title's theme over it.
Wave title_sound() {
    const Wave air = shaped(low(noise(5, 90), {{0, 90}, {1.6, 900}, {5, 120}}), {{0, 0}, {1.5, 1}, {5, 0}}) +
                     0.8 * shaped(sine(5, 73.4) + 0.5 * sine(5, 110), {{0, 0}, {1.4, 1}, {5, 0}});
    const Wave notes = body(3.2, 587.3, {1, 2, 3.01, 4.1}, 0.8) +
                       later(body(3, 880, {1, 2, 3.01}, 0.8), 0.5) +
                       later(0.8 * body(3, 1174.7, {1, 2, 3.01}, 0.9), 1.0);
    return echoing(0.5 * air + later(0.25 * notes, 1.3), 2.5, 0.5);
}

// ---- tables ----

const Set kSet[kSets] = {
    {ASPHALT, 1.2, plain},    // 1, and the screens
    {SAND, 0.7, desert},      // 2
    {CONCRETE, 1.4, night},   // 3
    {GRASS, 0.9, coast},      // 4
    {CONCRETE, 1.8, works},   // 5
    {SAND, 1.0, gale},        // 6
    {GRASS, 1.1, marsh},      // 7
    {SHALLOWS, 1.0, river},   // 8
    {ROCK, 2.6, cave},        // 9
    {GRASS, 0.8, rain},       // the extra stages
    {ASPHALT, 1.6, far_guns}, //
    {GRASS, 1.3, heights},    //
};

// Loud things carry far. What has no place sounds at two thirds of the volume, so the screens' sounds get the
// rest here. `vary` keeps what comes often from sounding like a machine. A battle has a dozen of
// them at once, so each stays well below the voices (speech.cpp).
const Effect kEffects[] = {
    //              dB   loop vol  clip  prio  rel vary  make, takes
    {SE_CURSOR, -26, 0, 32, 3000, 60, 20, 0, cursor},
    {SE_DECIDE, -23, 0, 32, 3000, 90, 20, 0, decide},
    {SE_BACK, -24, 0, 32, 3000, 90, 20, 0, back},
    {SE_RADIO, -25, 0, 32, 3000, 80, 20, 0, radio},
    {SE_PAGE, -25, 0, 32, 3000, 80, 20, 0, page},
    {SE_NO_SUPPORT, -24, 0, 32, 3000, 80, 20, 0, no_support},
    {SE_LOCK, -26, 0, 32, 3000, 80, 20, 0, lock},
    {SE_NO_WEAPON, -24, 0, 32, 3000, 60, 20, 0, no_weapon},
    {SE_GUN, -25, 0, 0, 9000, 50, 30, 40, gun, 3},
    {SE_CANNON, -21, 0, 10, 14000, 70, 50, 30, cannon},
    {SE_BEAM, -23, 0, 0, 11000, 65, 50, 25, beam},
    {SE_MISSILE, -24, 0, 0, 9000, 60, 80, 40, missile},
    {SE_BAZOOKA, -22, 0, 5, 12000, 65, 80, 30, bazooka},
    {SE_MEGA_BEAM, -19, 0, 15, 18000, 90, 100, 0, mega_beam},
    {SE_VULCAN, -26, 0, 0, 7000, 45, 30, 40, vulcan},
    {SE_ROUND_HIT, -28, 0, -5, 3500, 30, 30, 150, round_hit, 3},
    {SE_BLAST, -21, 0, 10, 15000, 70, 100, 120, blast_ground, 3},
    {SE_BLAST_BODY, -21, 0, 10, 15000, 75, 100, 120, blast_body, 3},
    {SE_BLAST_LAST, -18, 0, 20, 20000, 95, 200, 40, blast_last},
    {SE_THROW, -26, 0, 0, 4000, 40, 30, 40, throwing},
    {SE_RELOAD, -27, 0, 0, 3000, 40, 30, 20, reload},
    {SE_SLAM, -22, 0, 5, 10000, 65, 60, 60, slam, 3},
    {SE_BLADE_ON, -27, 0, 0, 5000, 50, 50, 10, blade_on},
    {SE_BLADE_SWING, -26, 0, 0, 5000, 50, 50, 60, blade_swing, 3},
    {SE_BLADE_OFF, -26, 0, 0, 4000, 40, 50, 10, blade_off},
    {SE_ARM_SWING, -27, 0, 0, 5000, 45, 50, 60, arm_swing},
    {SE_GUARD, -25, 0, 0, 7000, 60, 50, 80, guard, 3},
    {SE_CLASH, -18, 0, 5, 9000, 75, 60, 40, clash, 3},
    {SE_BLOW, -21, 0, 5, 9000, 80, 60, 60, blow, 3},
    {SE_BOOST, -25, 0, 0, 7000, 50, 100, 30, boost},
    {SE_THRUST, -26, 1, 0, 6000, 50, 200, 0, thrust},
    {SE_JUMP, -25, 0, 0, 7000, 50, 100, 30, jump},
    {SE_LAND, -24, 0, 5, 9000, 60, 60, 40, land, 3},
    {SE_SERVO, -30, 0, 0, 2500, 20, 40, 60, servo},
    {SE_MACHINE, -20, 0, 32, 3000, 80, 60, 0, machine},
    {SE_STEP, -27, 0, 0, 4500, 40, 60, 70, step, 3},
    {SE_BIG_SERVO, -27, 0, 0, 3500, 25, 40, 40, big_servo},
    {SE_REFUSED, -23, 0, 32, 3000, 80, 20, 0, refused},
    {SE_CHANGE, -26, 0, 0, 3500, 40, 40, 20, change},
    {SE_FALL, -22, 0, 5, 10000, 70, 80, 40, fall},
    {SE_OPEN, -23, 0, 32, 3000, 90, 20, 0, open},
    {SE_CLOSE, -24, 0, 32, 3000, 90, 20, 0, close},
    {SE_SHOCK, -26, 0, 0, 6000, 45, 50, 60, shock},
    {SE_TRACKS, -27, 1, 0, 6000, 50, 150, 0, tracks},
    {SE_ROTOR, -25, 1, 0, 9000, 55, 200, 0, rotor},
    {SE_JET, -24, 1, -16, 7000, 55, 300, 0, jet},
    {SE_SHELL, -27, 0, 0, 5000, 45, 80, 60, shell},
    {SE_SPLASH, -26, 0, 0, 5000, 30, 40, 120, small_splash},
    {SE_BIG_SPLASH, -23, 0, 5, 10000, 60, 60, 60, big_splash},
    {SE_WHIP, -26, 0, 0, 6000, 50, 50, 40, whip},
    {SE_HOVER, -28, 1, 0, 6000, 50, 250, 0, hover},
    {SE_SHIP, -25, 1, 0, 12000, 60, 400, 0, ship},
    {SE_WADE, -27, 0, 0, 4500, 40, 60, 70, wade},
    {SE_PADDLE, -27, 0, 0, 5000, 35, 60, 90, paddle},
    {SE_ENGINE, -27, 1, 0, 7000, 50, 200, 0, engine},
    {SE_ALARM, -26, 1, 0, 9000, 85, 80, 0, alarm},
    {SE_FIELD, -25, 1, 0, 8000, 70, 120, 0, field},
    {SE_SAND_STEP, -27, 0, 0, 4500, 40, 60, 70, sand_step, 3},
    {SE_TOPPLE, -27, 0, 0, 5000, 25, 60, 120, topple},
};
const int kEffectCount = int(sizeof kEffects / sizeof kEffects[0]);
