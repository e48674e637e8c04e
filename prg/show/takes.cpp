// The takes of the three films that are one take each. QUIR comes along the road from the west, VORX out of
// the town.
#include "prg/show/studio.h"
#include <algorithm>

namespace {

// Describes three takes as data, which the studio plays picture by picture. Each making function
// returns a Take that ties together a length, a sun, actors, timed directions and camera shots.
// Directions name the same long-lived actors that the cast and the shots point to, so what a
// direction changes is what gets drawn and followed. Times are counted in bars and beats from 0,
// with the beat's part cut to a whole picture, so at(2, 3) is three beats into the third bar.
// Shots have to be sorted by time and begin at 0, because the camera takes the one before the
// first that is still to come.
constexpr int at(int bar, float beat = 0) {
    return bar * kBar + int(beat * kBeat);
}
constexpr Metres kSunInTheEast = {-.64f, .73f, .24f}, kSunInTheWest = {-.52f, .73f, -.44f};

// ---- the logo: a wind gauge, which becomes the maker's mark when it is seen from above ----

namespace logo {

// The second shot begins at kRises and the third at kAbove. The cups stop at kStill, when the
// camera is already at rest above them.
constexpr int kRises = at(1), kAbove = at(2, 2), kStill = at(3);
// These shots have no subject, so their places count from the origin and the gauge's own place is
// added here. The .01 in the overhead view keeps the camera from looking exactly straight down:
// its heading comes from the x and z of its direction, and would have nothing to go by if both
// were 0. As it is, the camera faces along x.
constexpr Shot::View kBelow = {kGauge + Metres{-42, -20, -26}, kGauge + Metres{0, -7, 0}, 56},
                     kBeside = {kGauge + Metres{-30, -3, -10}, kGauge + Metres{0, -2, 0}, 52},
                     kOverhead = {kGauge + Metres{-.01f, 62, 0}, kGauge, 42};

// Works from the picture's number alone and keeps no state, so the two passes of a saved picture
// show the same gauge and haze.
void draw(int now) {
    // The share of a span that has gone by, held at 0 before it and at 1 after it. The two ends
    // must differ, or it divides by 0.
    const auto part = [=](int from, int to) {
        return std::clamp(float(now - from) / float(to - from), 0.f, 1.f);
    };
    constexpr float kDegrees = 4 * 360; // The cups turn so far until the wind has died down.
    // The angle runs down to 0 with the square of the time left, so the cups slow evenly and stop
    // without a jerk. Halfway to kStill, left is .5 and 1440 * .25 = 360 degrees remain.
    const float left = 1 - part(0, kStill);
    draw_gauge(kDegrees * left * left);
    // The haze begins to close while the cups still turn, and is complete one bar after they stop.
    thicken_haze(part(at(1, 2), kStill + kBar));
}

} // namespace logo

// Each shot starts from the view in which the one before it ends, so no cut is seen. The last has
// the same view twice, which holds the camera still.
Take take_of_logo() {
    return {
        .frames = 300,
        .sun = kSunInTheWest,
        .shots = {{0, nullptr, kStands, logo::kBelow, logo::kBeside, true},
                  {logo::kRises, nullptr, kStands, logo::kBeside, logo::kOverhead, true},
                  {logo::kAbove, nullptr, kStands, logo::kOverhead, logo::kOverhead}},
        .draw_more = logo::draw,
    };
}

// ---- the opening: three against four ----

namespace opening {

constexpr float kTramp = 28.f / 36; // At this pace VORX takes a step on every beat.
// The two sides face each other along z, 293 m apart at their heads. These places hold at the
// start of the rehearsal, not at picture 0: VORX is already walking by then.
Actor bek("TAVA1", Army::kQuir, {-2, 0, -152}, 0);
Actor zud("JOWB1", Army::kQuir, {25, 0, -168}, 0);
Actor wingman("ZN_A1", Army::kQuir, {2, 0, -186}, 0);
Actor leader("YUBA2", Army::kVorx, {0, 0, 141}, 180, kTramp);
Actor gunner("YW2A1", Army::kVorx, {20, 0, 149}, 180, kTramp);
Actor third("KUXA1", Army::kVorx, {-15, 0, 163}, 180, kTramp);
Actor fourth("VEQA1", Army::kVorx, {5, 0, 196}, 180, kTramp);

// clang-format off
const std::vector<Take::Direction> kScript = {
    {-48,          [] { leader.play(WZ_WALK); fourth.play(WZ_WALK); }},
    {-24,          [] { gunner.play(WZ_WALK); third.play(WZ_WALK); }},
    {at(2) - 9,    [] { zud.play(WZ_RUN); }},
    {at(2),        [] { bek.play(WZ_RUN); wingman.play(WZ_RUN); }},
    {at(2, 3),     [] { third.play(WZ_STAND); fourth.play(WZ_STAND); }},
    {at(3) - 4,    [] { leader.aim(bek); leader.play(WZ_FIRE); }},
    {at(3, .25),   [] { gunner.aim(zud); gunner.play(WZ_FIRE); }},
    {at(3, 3),     [] { leader.let_go(); gunner.let_go(); }},
    {at(4) - 11,   [] { bek.leap(leader.at + Metres{0, 0, -16}, 83, 30); }},
    {at(4, 1),     [] { bek.aim(gunner, 2); bek.lay_over(WZ_FIRE); }},
    {at(4, 2),     [] { zud.play(WZ_STAND); wingman.play(WZ_STAND); }},
    {at(4, 2.5),   [] { bek.let_go(); }},
    {at(5),        [] { bek.aim(leader, 3); }},
    {at(5, 1) + 3, [] { bek.play(kBlade + WZ_STRIKE_1); }},
    {at(5, 2),     [] { leader.take_a_blow(bek); }},
    {at(5, 3) - 1, [] { bek.play(kBlade + WZ_STRIKE_2); }},
    {at(6),        [] { leader.take_a_blow(bek); }},
    {at(6, 1) + 8, [] { bek.play(kBlade + WZ_STRIKE_3); }},
    {at(6, 2),     [] { leader.take_a_blow(bek); zud.play(WZ_WALK); wingman.play(WZ_WALK); }},
};

// Views are offsets from the subject, and a standing camera takes the subject's place at the cut.
// Changing a pace or the time of a direction therefore moves the later pictures too. At bar 4 the
// eye stays put while the look follows bek into his leap and the angle narrows from 64 to 50
// degrees.
const std::vector<Shot> kShots = {
    //                                 eye             look          angle
    {at(0),        &bek,    kStands,  {{-21, 2, 24},   {4, 9, -4},    56}, {{-13, 3, 27},  {4, 9, -4},     54}},
    {at(1),        &leader, kStands,  {{-13, 2, -44},  {2, 9, 0},     46}, {{-9, 2, -42},  {2, 8.5f, 0},   46}},
    {at(2),        &bek,    kFollows, {{-33, 6, 13},   {0, 10, -3},   58}, {{-30, 3, -7},  {0, 10.5f, 2},  58}},
    {at(3),        &leader, kStands,  {{-21, 6, -21},  {3, 8, -5},    60}, {{-18, 6, -23}, {3, 8, -5},     58}},
    {at(3, 2),     &bek,    kFollows, {{-13, 4, 33},   {3, 9.5f, 0},  60}, {{-15, 3, 27},  {3, 10, 0},     60}},
    {at(4),        &bek,    kPans,    {{-22, 3, 24},   {0, 12, 0},    64}, {{-22, 3, 24},  {0, 12, 3},     50}},
    {at(4, 1.25),  &bek,    kFollows, {{11, 22, -19},  {10, -8, 30},  66}, {{13, 19, -20}, {8, 0, 24},     66}},
    {at(5) - 6,    &leader, kStands,  {{-33, 3, -19},  {0, 11, -9},   64}, {{-30, 4, -8},  {0, 9, -6},     60}},
    {at(5, 3),     &bek,    kStands,  {{-21, 15, -9},  {0, 9, 9},     64}, {{-23, 12, -3}, {0, 9, 11},     64}},
    {at(6, 1),     &leader, kStands,  {{-29, 2, -3},   {0, 10, -6},   64}, {{-34, 2, -9},  {0, 10, -4},    64}},
    {at(7),        &bek,    kStands,  {{-27, 3, -12},  {0, 11, 7},    62}, {{-44, 7, -38}, {0, 19, 7},     62}, true},
};
// clang-format on

} // namespace opening

Take take_of_opening() {
    return {
        .frames = 600,
        .sun = kSunInTheEast,
        .cast = {&opening::bek, &opening::zud, &opening::wingman, &opening::leader, &opening::gunner,
                 &opening::third, &opening::fourth},
        .script = opening::kScript,
        .shots = opening::kShots,
    };
}

// ---- the demonstration: what a machine can do, a bar for each, mostly as its player sees it ----

namespace demo {

// The sentry stands 183 m ahead of bek, almost in line with him. The brawler waits 48 m to the
// side and looks towards -x, so that walking brings it across bek's way.
Actor bek("TAVA1", Army::kQuir, {0, 0, 25}, 0);
Actor sentry("YW2A1", Army::kVorx, {5, 0, 208}, 180);
Actor brawler("KUXA1", Army::kVorx, {48, 0, 136}, -90);

// clang-format off
const std::vector<Take::Direction> kScript = {
    {-kBeat * 2,   [] { bek.play(WZ_WALK); }},
    {at(0, 2),     [] { bek.play(WZ_RUN); }},
    {at(1) - 16,   [] { sentry.aim(bek); sentry.play(WZ_FIRE); }},
    {at(1),        [] { bek.play(WZ_STEP_L); }},
    {at(1, 2),     [] { bek.play(WZ_STEP_R); sentry.let_go(); }},
    {at(1, 3),     [] { brawler.play(WZ_WALK); }},
    {at(2),        [] { bek.play(WZ_WALK); }},
    {at(2, .5),    [] { bek.aim(sentry, 3); bek.lay_over(WZ_FIRE); }},
    {at(2, 2.5),   [] { bek.let_go(); }},
    {at(2, 3),     [] { brawler.face(bek); }},
    {at(3) - 4,    [] { bek.face(brawler); bek.aim(brawler, 2); bek.play(WZ_STAND); }},
    {at(3, .75),   [] { bek.play(WZ_GUARD); }},
    {at(3, 1),     [] { brawler.play(kBlade + WZ_STRIKE_1); }},
    {at(3, 2),     [] { bek.take_a_blow(brawler); }},
    {at(3, 2.5),   [] { bek.let_go(); }},
    {at(3, 3) - 2, [] { brawler.play(kBlade + WZ_STRIKE_2); }},
    {at(4),        [] { bek.take_a_blow(brawler); bek.play(WZ_FALL); }},
    {at(4, 2.5),   [] { bek.play(WZ_RISE); }},
    {at(5, 1.5),   [] { brawler.play(kBlade + WZ_STRIKE_1); }},
    {at(5, 2) - 6, [] { bek.leap(brawler.at + Metres{17, 0, -3}, 60, 20); }},
    {at(6, 2) + 3, [] { bek.play(kBlade + WZ_STRIKE_1); }},
    {at(6, 3),     [] { brawler.take_a_blow(bek); }},
    {at(6, 3) + 8, [] { bek.play(kBlade + WZ_STRIKE_3); }},
    {at(7),        [] { brawler.take_a_blow(bek); }},
};

// The first three shots join without a visible cut, since each begins with the view that ends the
// one before. They are separate so that the camera can ease into its place behind bek, hold it for
// a bar and ease out again.
const std::vector<Shot> kShots = {
    //                                  eye              look         angle
    {at(0),        &bek,     kFollows, {{-35, 8, 8},    {0, 8, 2},    64}, {{-9, 15, -35}, {0, 4, 14},  64}, true},
    {at(1),        &bek,     kFollows, {{-9, 15, -35},  {0, 4, 14},   64}, {{-9, 15, -35}, {0, 4, 14},  64}},
    {at(2),        &bek,     kFollows, {{-9, 15, -35},  {0, 4, 14},   64}, {{-13, 14, -30}, {-2, 6, 24}, 54}, true},
    {at(3),        &bek,     kStands,  {{-9, 11, -31},  {8, 7, 3},    64}, {{0, 7, -32},   {5, 8, 3},   64}},
    {at(4) + 6,    &bek,     kStands,  {{-10, 26, -24}, {2, 3, 0},    64}, {{-4, 6, -33},  {4, 7, 0},   64}},
    {at(5, 2),     &bek,     kPans,    {{16, 3, -38},   {4, 8, 0},    66}, {{20, 4, -36},  {-8, 8, 0},  64}},
    {at(6, 2),     &brawler, kStands,  {{5, 5, -35},    {6, 8, 0},    64}, {{-2, 10, -46}, {3, 14, 0},  64}},
};
// clang-format on

} // namespace demo

// This sun is behind bek, who sets out along z, so the camera at his back sees his lit side.
Take take_of_demo() {
    return {
        .frames = 600,
        .sun = kSunInTheWest,
        .cast = {&demo::bek, &demo::sentry, &demo::brawler},
        .script = demo::kScript,
        .shots = demo::kShots,
    };
}

} // namespace

std::span<const NamedTake> films_takes() {
    // Static, because the caller keeps a span and a pointer into this table after the call. These
    // names are searched before those of the passages, so a name in both would mean the one here.
    static constexpr NamedTake kAll[] = {
        {"logo", take_of_logo}, {"opening", take_of_opening}, {"demo", take_of_demo}};
    return kAll;
}
