// The takes of the told films that are shot, each for a passage, on a set from a stage's field. What
// is said over them stands in disc/film/story.cpp and tactics.cpp.
#include "prg/show/studio.h"
#include <algorithm>

namespace {

constexpr int at(float seconds) {
    return int(seconds * kPicturesInSecond);
}
constexpr Metres kSun = {.58f, .68f, -.45f}, kLowSun = {.72f, .42f, -.55f};
constexpr Army kQuir = Army::kQuir, kVorx = Army::kVorx;

// clang-format off

// ---- the second demonstration: five kinds of mission ----

// He runs beside the carrier, and shoots down a fighter that comes for it.
Take escort() {
    static Actor bek("TAVA1", kQuir, {0, 0, -70}, 0);
    static Prop carrier{"carrier", {-75, 62, 90}, {0, 0, 9}}, first{"fighter", {30, 75, 330}, {-8, -11, -70}},
                second{"fighter", {-5, 85, 390}, {-3, -10, -70}};
    return {.frames = at(5), .set = "SETDUNE", .sun = kSun, .cast = {&bek}, .props = {&carrier, &first, &second},
            .script = {{-20, [] { bek.play(WZ_RUN); }}, {at(2.3), [] { bek.aim(first); bek.lay_over(WZ_FIRE); }},
                       {at(3.2), [] { bek.let_go(); }}},
            .shots = {{0, &bek, kFollows, {{26, 3, -14}, {-6, 12, 8}, 62}, {{22, 3, -22}, {-6, 13, 8}, 62}},
                      {at(2), &bek, kFollows, {{9, 6, -30}, {-2, 19, 20}, 64}, {{8, 5, -28}, {-2, 21, 20}, 64}}}};
}

// He takes the commander's blow before the hangar, and gives two back.
Take defend() {
    static Actor bek("TAVA1", kQuir, {9, 0, 0}, -90), foe("YUBA2", kVorx, {-19, 0, 0}, 90);
    return {.frames = at(4.6), .set = "SETBASE", .sun = kSun, .cast = {&bek, &foe},
            .script = {{-20, [] { bek.play(kBlade + WZ_GUARD); foe.play(kBlade + WZ_WALK); }},
                       {at(.4), [] { foe.play(kBlade + WZ_STRIKE_1); }}, {at(1), [] { bek.take_a_blow(foe); }},
                       {at(1.3), [] { bek.aim(foe, 2); bek.let_go(); }}, {at(1.7), [] { bek.play(kBlade + WZ_STRIKE_1); }},
                       {at(2.15), [] { foe.take_a_blow(bek); }}, {at(2.6), [] { bek.play(kBlade + WZ_STRIKE_3); }},
                       {at(3), [] { foe.take_a_blow(bek); }}},
            .shots = {{0, nullptr, kStands, {{4, 4, -44}, {0, 11, 0}, 60}, {{0, 4, -38}, {0, 10, 0}, 60}},
                      {at(1.7), nullptr, kStands, {{20, 2, -28}, {-5, 10, 0}, 62}, {{12, 3, -38}, {-8, 11, 0}, 62}}}};
}

// He runs up the beach between the shells, and the wingman after him.
Take land() {
    static Actor bek("TAVA1", kQuir, {0, 0, -62}, 0), zud("JOWB1", kQuir, {28, 0, -62}, 0);
    static Actor foe("YW2A1", kVorx, {-8, 0, 84}, 178);
    return {.frames = at(4.8), .set = "SETSHORE", .sun = kSun, .cast = {&bek, &zud, &foe},
            .script = {{-30, [] { bek.play(WZ_WALK); zud.play(WZ_WALK); }}, {0, [] { foe.aim(zud); foe.play(WZ_FIRE); }},
                       {at(.9), [] { foe.let_go(); }}, {at(1.5), [] { bek.play(WZ_RUN); zud.play(WZ_RUN); }},
                       {at(2.5), [] { bek.aim(foe, 2); bek.lay_over(WZ_FIRE); }},
                       {at(3.5), [] { bek.let_go(); }}, {at(3.5), [] { bek.play(WZ_WALK); zud.play(WZ_WALK); }}},
            .shots = {{0, &bek, kFollows, {{-32, 9, -18}, {6, 9, 8}, 62}, {{-26, 9, -26}, {4, 9, 10}, 62}},
                      {at(2.3), &bek, kFollows, {{-14, 13, -30}, {-2, 8, 25}, 56}, {{-15, 12, -27}, {-2, 8, 25}, 50}}}};
}

// The great aircraft rises from its dock, and he leaps at it.
Take attack() {
    static Actor bek("TAVA1", kQuir, {6, 0, -25}, 0);
    static Prop great{"great aircraft", {0, 42, 200}, {0, 8, -5}, 180, 36};
    return {.frames = at(5), .set = "SETDOCK", .sun = kLowSun, .cast = {&bek}, .props = {&great},
            .script = {{at(1.3), [] { bek.leap({4, 0, 42}, 100, 34); }}, {at(2.3), [] { bek.aim(great); bek.lay_over(WZ_FIRE); }},
                       {at(4), [] { bek.let_go(); }}},
            .shots = {{0, &bek, kStands, {{-12, 3, -32}, {-2, 16, 20}, 62}, {{-12, 2, -28}, {-2, 20, 20}, 62}},
                      {at(2), &bek, kFollows, {{13, 6, -30}, {0, 13, 20}, 62}, {{15, 8, -28}, {0, 20, 20}, 62}}}};
}

// He walks down the corridor, away from the camera.
Take descend() {
    static Actor bek("TAVA1", kQuir, {0, 0, -20}, 0);
    return {.frames = at(5.6), .set = "SETPATH", .sun = kSun, .cast = {&bek},
            .script = {{-30, [] { bek.play(WZ_WALK); }}},
            .shots = {{0, &bek, kStands, {{-10, 3, -16}, {0, 13, 40}, 62}, {{0, 9, -6}, {0, 20, 90}, 56}, true}}};
}

// ---- the introduction ----

// One falls to his rifle. The boosters take him to the other and his saber, and the two friends follow.
Take friends() {
    static Actor bek("TAVA1", kQuir, {0, 0, -75}, 0), zud("JOWB1", kQuir, {22, 0, -94}, 0), wox("BUQB1", kQuir, {-21, 0, -98}, 0);
    static Actor first("YW2A1", kVorx, {-24, 0, 52}, 180), second("YW2A1", kVorx, {6, 0, 46}, 180);
    return {.frames = at(7), .set = "SETDUNE", .sun = kSun, .cast = {&bek, &zud, &wox, &first, &second},
            .script = {{-20, [] { for (Actor *each : {&bek, &zud, &wox}) each->play(WZ_RUN); }},
                       {-10, [] { first.play(WZ_WALK); second.play(WZ_WALK); }},
                       {at(.5), [] { bek.aim(first, 2); bek.lay_over(WZ_FIRE); }}, {at(1.6), [] { bek.let_go(); }},
                       {at(2), [] { second.play(WZ_STAND); zud.play(WZ_WALK); wox.play(WZ_WALK); bek.aim(second, 2); bek.leap(second.at + Metres{-2, 0, -17}, 62, 20); }},
                       {at(4.2), [] { bek.play(kBlade + WZ_STRIKE_1); }},
                       {at(2.9), [] { zud.play(WZ_STAND); }}, {at(4.6), [] { second.take_a_blow(bek); }}, {at(4.9), [] { bek.play(kBlade + WZ_STRIKE_3); }},
                       {at(5.3), [] { second.take_a_blow(bek); }}, {at(5.5), [] { wox.play(WZ_STAND); }}},
            .shots = {{0, &bek, kFollows, {{0, 19, -76}, {0, 9, 30}, 60}, {{1, 17, -62}, {-1, 8, 30}, 56}},
                      {at(2), &bek, kFollows, {{-24, 4, 12}, {4, 12, 0}, 64}, {{-26, 4, 4}, {6, 9, 4}, 64}},
                      {at(4), &second, kStands, {{-42, 5, -24}, {2, 10, -18}, 62}, {{-52, 9, -50}, {6, 10, -28}, 62}, true}}};
}

// ---- the extra mode's opening ----

// Two jets lead the eye to one of the valley's masts, and its guards.
Take front_line() {
    static Prop first{"jet", {-4, 36, -75}, {1, 3, 44}}, second{"jet", {-26, 33, -100}, {1, 3, 44}};
    static Actor sentry("ZN_A1", kQuir, {-2, 0, 30}, 0), relief("ZN_A1", kQuir, {16, 0, 6}, -5);
    return {.frames = at(6.8), .set = "SETMASTS", .sun = kSun, .cast = {&sentry, &relief}, .props = {&first, &second},
            .script = {{-30, [] { relief.play(WZ_WALK); }}},
            .shots = {{0, nullptr, kStands, {{-12, 34, -95}, {-10, 30, 120}, 62}, {{6, 10, -18}, {-12, 30, 160}, 62}, true}}};
}

// Three ZN: one comes down between the other two.
Take quir_calls() {
    static Actor first("ZN_A1", kQuir, {0, 0, 62}, 180), second("ZN_A1", kQuir, {19, 0, 66}, 184), third("ZN_A1", kQuir, {-20, 0, 72}, 176);
    return {.frames = at(7.8), .set = "SETMASTS", .sun = kSun, .cast = {&first, &second, &third},
            .script = {{-30, [] { second.play(WZ_WALK); }}, {-20, [] { third.play(WZ_WALK); }},
                       {at(1), [] { first.leap({0, 0, 0}, 76, 16); }}, {at(4.4), [] { second.play(WZ_STAND); }},
                       {at(4.8), [] { third.play(WZ_STAND); }}, {at(5.6), [] { first.play(kBlade + WZ_GUARD); }}},
            .shots = {{0, nullptr, kStands, {{16, 3, -22}, {0, 16, 50}, 54}, {{14, 3, -34}, {0, 13, 10}, 60}},
                      {at(4.2), &first, kStands, {{-13, 3, -27}, {0, 8, 4}, 60}, {{-5, 3, -33}, {0, 8, 4}, 62}}}};
}

// VORX marches out under its heavy carrier.
Take vorx_calls() {
    static Actor leader("YUBA2", kVorx, {0, 0, 40}, 180), second("YW2A1", kVorx, {21, 0, 50}, 180),
                 third("YW2A1", kVorx, {-22, 0, 54}, 180), fourth("KUXA1", kVorx, {42, 0, 72}, 180), fifth("VEQA1", kVorx, {-6, 0, 84}, 180);
    static Prop ship{"heavy carrier", {30, 120, 480}, {0, 0, -14}, 170};
    return {.frames = at(6.8), .set = "SETYARD", .sun = kSun, .cast = {&leader, &second, &third, &fourth, &fifth}, .props = {&ship},
            .script = {{-30, [] { leader.play(WZ_WALK); fourth.play(WZ_WALK); }},
                       {-18, [] { second.play(WZ_WALK); third.play(WZ_WALK); fifth.play(WZ_WALK); }}},
            .shots = {{0, &leader, kFollows, {{-24, 3, -26}, {4, 9, 4}, 58}, {{-14, 2, -30}, {3, 10, 4}, 58}},
                      {at(3.2), &leader, kFollows, {{8, 2, -46}, {2, 14, 0}, 62}, {{14, 3, -58}, {2, 16, 0}, 62}}}};
}

// The two sides meet in the pass.
Take choose() {
    static Actor cold("ZN_A1", kQuir, {40, 0, 0}, -90), warm("YW2A1", kVorx, {-30, 0, 0}, 90);
    return {.frames = at(5.2), .set = "SETPASS", .sun = kLowSun, .cast = {&cold, &warm},
            .script = {{-1, [] { cold.play(kBlade + WZ_RUN); warm.play(kBlade + WZ_RUN); }},
                       {at(1.1), [] { cold.play(kBlade + WZ_STRIKE_1); warm.play(kBlade + WZ_GUARD); }},
                       {at(1.55), [] { warm.take_a_blow(cold); }}, {at(1.9), [] { warm.let_go(); cold.play(kBlade + WZ_GUARD); }},
                       {at(2.3), [] { warm.play(kBlade + WZ_STRIKE_1); }}, {at(2.9), [] { cold.take_a_blow(warm); }},
                       {at(3.6), [] { warm.play(kBlade + WZ_GUARD); }}},
            .shots = {{0, nullptr, kStands, {{0, 5, -58}, {0, 11, 0}, 64}, {{2, 3, -40}, {2, 12, 0}, 60}, true}}};
}

// ---- the ending ----

// What is left of the station's keeper smokes. It switches off one half of the air, then the other, and then its
// lamp.
Take station_closes() {
    static Prop hull{"keeper's hull", {-9, 0, 5}, {}, 120}, lamp{"keeper's lamp", hull.at, {}, hull.heading};
    const auto sinks = [](int now) {
        constexpr float kTakes = at(1);
        float dark = 0;
        for (const int moment : {at(4.2), at(5.8), at(7.6)})
            dark += .12f * std::clamp(float(now - moment) / kTakes, 0.f, 1.f);
        thicken_haze(dark);
    };
    Take take = {.frames = at(9.8), .set = "SETHALL", .sun = kSun, .props = {&hull, &lamp},
            .script = {{at(8.2), [] { lamp.at.y = -100; }}},
            .shots = {{0, nullptr, kStands, {{0, 20, -64}, {-8, 9, 0}, 58}, {{17, 7, -30}, {-7, 11, 5}, 54}, true}},
            .draw_more = sinks};
    for (int now = -at(3); now < take.frames; now++)
        take.script.push_back({now, [] { smoulder(hull.at + Metres{0, 9, 0}); }});
    return take;
}

// The evening over the valley, where nothing moves.
Take front_stands() {
    static Actor cold("ZN_A1", kQuir, {14, 0, 0}, -20), warm("YW2A1", kVorx, {-13, 0, 3}, 10);
    return {.frames = at(7.6), .set = "SETDUSK", .sun = kLowSun, .cast = {&cold, &warm},
            .script = {{-20, [] { cold.play(WZ_GUARD); warm.play(WZ_GUARD); }}, {at(1.6), [] { cold.let_go(); }}, {at(2.4), [] { warm.let_go(); }}},
            .shots = {{0, nullptr, kStands, {{0, 5, -40}, {0, 9, 10}, 60}, {{-10, 40, -100}, {0, 14, 150}, 60}, true}}};
}

// The ace stops under the clouds, and kneels.
Take clouds() {
    static Actor ace("YUBA2", kVorx, {6, 0, 38}, 195), soldier("YW2A1", kVorx, {36, 0, 62}, 190);
    return {.frames = at(6.6), .set = "SETRAIN", .sun = kSun, .cast = {&ace, &soldier},
            .script = {{-30, [] { ace.play(WZ_WALK); soldier.play(WZ_WALK); }}, {at(2), [] { ace.play(WZ_STAND); }},
                       {at(2.6), [] { soldier.play(WZ_STAND); }}, {at(3.4), [] { ace.play(WZ_CROUCH); }}},
            .shots = {{0, nullptr, kStands, {{-18, 3, -26}, {6, 11, 20}, 56}, {{-16, 2, -28}, {5, 15, 10}, 62}, true}}};
}

// The carrier goes home, and the three under it.
Take homeward() {
    static Actor bek("TAVA1", kQuir, {-26, 0, -30}, 0), zud("JOWB1", kQuir, {-46, 0, -24}, 0), wox("BUQB1", kQuir, {-4, 0, 22}, 0);
    static Prop carrier{"carrier", {10, 72, 40}, {0, 2, 32}};
    return {.frames = at(8.3), .set = "SETDUSK", .sun = kLowSun, .cast = {&bek, &zud, &wox}, .props = {&carrier},
            .script = {{-30, [] { bek.play(WZ_WALK); wox.play(WZ_WALK); }}, {-20, [] { zud.play(WZ_WALK); }}},
            .shots = {{0, &bek, kFollows, {{-6, 4, -36}, {4, 13, 10}, 64}, {{-16, 7, -62}, {4, 19, 10}, 62}, true}}};
}

// The machine kneels in the market place, and the two stand at its feet.
Take tomorrow() {
    static Actor bek("TAVA1", kQuir, {-5, 0, 12}, 205);
    static Prop tiq{"TIQ", {3, 0, -4}, {}, -80}, pilot{"BEK", {1.4f, 0, -3.7f}, {}, 100};
    return {.frames = at(5), .set = "SETTOWN", .sun = kSun, .cast = {&bek}, .props = {&tiq, &pilot},
            .script = {{-60, [] { bek.play(WZ_CROUCH); }}},
            .shots = {{0, nullptr, kStands, {{8, 2.5f, -26}, {-1, 4.6f, 6}, 56}, {{5, 1.6f, -15}, {-.5f, 3.8f, 6}, 56}}}};
}

// The camera leaves them, and rises over the town.
Take no_idea() {
    Take take = tomorrow();
    static Prop carrier{"carrier", {150, 120, 380}, {-16, 1, 6}, -70};
    take.frames = at(7.5);
    take.props.push_back(&carrier);
    take.shots = {{0, nullptr, kStands, {{5, 1.6f, -15}, {-.5f, 3.8f, 6}, 56}, {{10, 78, -70}, {0, 84, 200}, 62}, true}};
    return take;
}
// clang-format on

} // namespace

std::span<const NamedTake> passages_takes() {
    static constexpr NamedTake kAll[] = {
        {"escort", escort},
        {"defend", defend},
        {"land", land},
        {"attack", attack},
        {"descend", descend},
        {"friends", friends},
        {"front-line", front_line},
        {"quir-calls", quir_calls},
        {"vorx-calls", vorx_calls},
        {"choose", choose},
        {"station-closes", station_closes},
        {"front-stands", front_stands},
        {"clouds", clouds},
        {"homeward", homeward},
        {"tomorrow", tomorrow},
        {"no-idea", no_idea},
    };
    return kAll;
}
