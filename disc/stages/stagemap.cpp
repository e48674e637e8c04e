#include "disc/stages/stagemap.h"
#include "disc/paint/map.h"
#include <algorithm>
#include <cmath>
#include <random>

constexpr double kFar = 1000; // units: beyond every picture

static Point operator+(Point a, Point b) {
    return {a.x + b.x, a.y + b.y};
}
static Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y};
}
static Point operator*(double k, Point a) {
    return {k * a.x, k * a.y};
}
static double distance(Point a, Point b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}
static Point direction(Point from, Point to) {
    return 1 / distance(from, to) * (to - from);
}

double StageMap::radius(size_t number) const {
    const Force &force = stage.forces[number];
    return force.letter ? 9.5 : force.role == Force::kGoal ? 5.5 : 7;
}

StageMap::StageMap(const Stage &of, double x, double y, double w, double h)
    : stage(of), middle{x + w / 2, y + h / 2} {
    const double across = stage.shown.east - stage.shown.west, along = stage.shown.north - stage.shown.south;
    scale = stage.north == Stage::kUp ? std::min(w / across, h / along) : std::min(w / along, h / across);
    for (const Force &force : stage.forces)
        signs.push_back(at(force.way.front()));
    spread_signs();
}

Point StageMap::at(Place place) const {
    const double east = place.x - (stage.shown.west + stage.shown.east) / 2;
    const double north = place.z - (stage.shown.south + stage.shown.north) / 2;
    return middle + scale * (stage.north == Stage::kUp ? Point{east, -north} : Point{north, east});
}

Points StageMap::at(const Places &places) const {
    Points points;
    for (const Place place : places)
        points.push_back(at(place));
    return points;
}

// A sign is far bigger than what it stands for, so those that would cover one another move apart.
void StageMap::spread_signs() {
    constexpr int kRounds = 40;
    for (int round = 0; round < kRounds; round++)
        for (size_t i = 0; i < signs.size(); i++)
            for (size_t k = 0; k < i; k++) {
                const double room = radius(i) + radius(k) + stage.between_signs;
                const double lacking = std::max(0.0, room - distance(signs[i], signs[k]));
                const Point step = lacking / 4 * direction(signs[k], signs[i]);
                signs[i] = signs[i] + step;
                signs[k] = signs[k] - step;
            }
}

// ---- the land ----

// Calls `plot` for most corners of a grid, with numbers that are the same every time.
template <class F> static void scatter(Area area, double apart, F plot) {
    std::minstd_rand numbers;
    const auto chance = [&] { return double(numbers() % 1000) / 1000; };
    for (double z = area.south; z + apart <= area.north; z += apart)
        for (double x = area.west; x + apart <= area.east; x += apart)
            if (chance() < .8)
                plot(Place{x, z}, Place{chance(), chance()});
}

void StageMap::houses(cairo_t *c, Area area) const {
    const double apart = 6 / scale;
    scatter(area, apart, [&](Place p, Place chance) {
        const double east = p.x + apart * (.45 + .3 * chance.x), north = p.z + apart * (.45 + .3 * chance.z);
        shape(c, at({p, {east, p.z}, {east, north}, {p.x, north}}), faint(kQuirDark, .3));
    });
}

void StageMap::wood(cairo_t *c, Area area) const {
    constexpr Colour kTree{0x76846F, .45};
    const double apart = 6 / scale;
    scatter(area, apart, [&](Place p, Place chance) {
        const Point tree = at(Place{p.x + apart * .6 * chance.x, p.z + apart * .6 * chance.z});
        disc(c, tree.x, tree.y, 1.7, kTree);
    });
}

void StageMap::land(cairo_t *c) const {
    const Land &land = stage.land;
    std::vector<Hill> hills;
    for (const Land::Rise &rise : land.rises)
        hills.push_back({at(rise.at).x, at(rise.at).y, rise.radius * scale, rise.height});
    map_ground(c, hills);
    if (land.underground) {
        box(c, middle.x - kFar, middle.y - kFar, 2 * kFar, 2 * kFar, faint(kQuirDark, .6));
        shape(c, at(land.field), kColdHigh);
    }
    edge(c, at(land.field), faint(kQuirJoint, land.underground ? 1 : .35), .4);
    for (const Area &area : land.houses)
        houses(c, area);
    for (const Area &area : land.woods)
        wood(c, area);
}

void StageMap::front(cairo_t *c, double back) const {
    Points line = at(stage.front);
    const Point ahead = direction(line.front(), line.back()), left = {ahead.y, -ahead.x};
    for (Point &p : line)
        p = p + back * left;
    line = curve(line);
    line.insert(line.begin(), line.front() - kFar * ahead);
    line.push_back(line.back() + kFar * ahead);
    Points held = line;
    held.insert(held.end(), {line.back() + kFar * left, line.front() + kFar * left});
    map_held(c, held);
    for (const Land::Water &water : stage.land.waters) // under ochre, a river looks like a road
        map_water(c, curve(at(water.course)), water.wide * scale);
    map_front(c, line, 0);
}

// ---- the forces ----

Points StageMap::way(size_t force) const {
    Points way = at(stage.forces[force].way);
    way.front() = signs[force];
    return way;
}

void StageMap::way(cairo_t *c, size_t force, double grown) const {
    constexpr double kPoint = 7; // its length
    const Points whole = way(force);
    // It ends before the sign that it leads to.
    double short_by = kPoint;
    for (size_t i = 0; i < signs.size(); i++)
        if (i != force && distance(whole.back(), signs[i]) < radius(i))
            short_by += radius(i) + 1;
    const double wanted = (length(whole) - short_by) * grown;
    if (wanted > radius(force))
        map_way(c, beginning(whole, wanted));
}

void StageMap::sign(cairo_t *c, size_t number, double size) const {
    const Force &force = stage.forces[number];
    cairo_save(c);
    cairo_translate(c, signs[number].x, signs[number].y);
    cairo_scale(c, size, size);
    switch (force.role) {
    case Force::kPlayer:
        map_player(c, 0, 0);
        break;
    case Force::kWingman:
        map_wingman(c, 0, 0);
        break;
    case Force::kCarrier:
        map_carrier(c, 0, 0);
        break;
    case Force::kEnemy:
        map_enemy(c, 0, 0, kVorx);
        break;
    case Force::kGoal:
        force.letter ? map_goal(c, 0, 0, force.letter, kTheirs) : map_lesser_goal(c, 0, 0, kTheirs);
        break;
    case Force::kCharge:
        map_goal(c, 0, 0, force.letter, kOurs);
        break;
    }
    cairo_restore(c);
}

// On a plate, so that no sign of the front stands behind its letters.
void StageMap::legend(cairo_t *c, double right, double bottom) const {
    constexpr double kHigh = 12, kLetters = 58, kBar = 5000; // 500 metres
    const double bar = kBar * scale, base = bottom - 2;
    box(c, right - kLetters - bar - 7, bottom - kHigh, kLetters + bar + 7, kHigh, kFog);
    box(c, right - kLetters - bar - 3, base - 4, bar, 1.7, kNight);
    text(c, right - kLetters, base, "500 m", kLabel, kNight);
    text(c, right - 11, base, "N", kLabel, kNight, kRight);
    cairo_save(c);
    cairo_translate(c, right - 5.5, base - 3.6);
    cairo_rotate(c, stage.north == Stage::kUp ? 0 : M_PI / 2);
    shape(c, {{0, -4}, {3, 3.6}, {0, 1.8}, {-3, 3.6}}, kNight);
    cairo_restore(c);
}

void stage_map(cairo_t *c, const Stage &stage, double x, double y, double w, double h) {
    const StageMap map(stage, x, y, w, h);
    cairo_save(c);
    cairo_rectangle(c, x, y, w, h);
    cairo_clip(c);
    map.land(c);
    map.front(c);
    for (size_t i = 0; i < stage.forces.size(); i++)
        map.way(c, i);
    for (size_t i = 0; i < stage.forces.size(); i++)
        map.sign(c, i);
    map.legend(c, x + w, y + h);
    cairo_restore(c);
}
