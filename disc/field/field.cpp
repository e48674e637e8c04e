#include "disc/field/field.h"
#include "disc/field/checks.h"
#include <algorithm>
#include <cmath>

namespace kit {

constexpr double kHill = 900;      // the height of a rise of 1
constexpr double kHeightStep = 40; // at the plates' corners
constexpr double kSpot = 40;       // room is given away in squares of this
constexpr double kRouteWide = 2 * 150 + 2 * kSpot;
constexpr double kRouteStep = 100;
constexpr double kPlateReach = kPlateSize * .71; // from its middle to its corners

static std::vector<Places> mission_routes(const STAGE &stage) {
    std::vector<Places> routes;
    for (const MISSION &mission : stage.missions)
        for (const ENTRY *entry : mission.entries())
            for (const ROUTE &route : entry->root) {
                Places places;
                for (const POINT &point : entry->way(route))
                    places.push_back({point.x, point.z});
                if (!places.empty() && !std::ranges::count(routes, places))
                    routes.push_back(places);
            }
    return routes;
}

Field::Field(const STAGE &of, const Surface &ground)
    : stage(of), land(kStages[of.number - 1].land), routes(mission_routes(of)),
      dice(uint32_t(of.number)), surfaces{ground}, plate_flags(size_t(of.field.plates_x * of.field.plates_z)),
      cells_x(of.field.plates_x * kPlateCells), cells_z(of.field.plates_z * kPlateCells),
      heights(size_t((cells_x + 1) * (cells_z + 1))), coats_near(plate_flags.size()),
      spots(size_t(cells_x * cells_z * (kCellSize / kSpot) * (kCellSize / kSpot)) + 1) {
    spots.back() = kTaken; // stands for all that is off the map
    for (const Places &route : routes) {
        claim(route, kRouteWide, kRoute);
        keep_clear({route.front()}, 2 * kRouteWide); // the camera needs room behind a start
    }
}

// ---- the ground ----

double Field::rises(Place place) const {
    double sum = 0;
    for (const Land::Rise &rise : land.rises)
        sum += rise.height * std::exp(-std::pow(distance(place, rise.at) / rise.radius, 2));
    return sum * kHill;
}

double Field::beyond(Place place) const {
    double nearest = 1e9;
    for (const ISH_AREA_SET set : stage.field.ish_area_work_tbl)
        for (const ISH_AREA &box : set)
            nearest = std::min(nearest, within(Area{box.x_min, box.z_min, box.x_max, box.z_max})(place));
    return nearest;
}

double Field::rim(Place place) const {
    return ease(500, 6500, beyond(place));
}

Region Field::waters() const {
    std::vector<Region> all;
    for (const Land::Water &water : land.waters)
        all.push_back(along(smooth(water.course), water.wide));
    return any(all);
}

Places Field::goals(const std::string &name) const {
    Places places;
    for (const Force &force : kStages[stage.number - 1].forces)
        if (force.name == name)
            places.push_back(force.way.front());
    if (places.empty())
        refuse("the plan has no %s", name.c_str());
    return places;
}

double Field::off_route(Place place) const {
    double nearest = 1e9;
    for (const Places &route : routes)
        nearest = std::min(nearest, along(route, 0)(place));
    return nearest;
}

int Field::corner(int m, int n) const {
    return heights[size_t(n * (cells_x + 1) + m)];
}

void Field::shape(const std::function<double(Place)> &wanted) {
    const int across = stage.field.plates_x + 2;
    std::vector<double> coarse;
    for (int z = 0; z < stage.field.plates_z + 2; z++)
        for (int x = 0; x < across; x++)
            coarse.push_back(std::round(wanted({1. * x * kPlateSize, 1. * z * kPlateSize}) / kHeightStep));
    carve([&](Place p, double) {
        const double x = p.x / kPlateSize, z = p.z / kPlateSize, u = x - int(x), v = z - int(z);
        const double *c = &coarse[size_t(int(z) * across + int(x))];
        return kHeightStep * std::lerp(std::lerp(c[0], c[1], u), std::lerp(c[across], c[across + 1], u), v);
    });
}

void Field::carve(const std::function<double(Place, double)> &wanted) {
    int *height = heights.data();
    for (int n = 0; n <= cells_z; n++)
        for (int m = 0; m <= cells_x; m++, height++) // rounded alike at every level, or tiles would differ
            *height = int(std::floor(wanted({1. * m * kCellSize, 1. * n * kCellSize}, *height) + .51));
}

static Place middle_of_plate(const STAGE &stage, size_t plate) {
    const auto [z, x] = std::div(int(plate), stage.field.plates_x);
    return {(x + .5) * kPlateSize, (z + .5) * kPlateSize};
}

void Field::cut_away(const Region &region) {
    for (size_t i = 0; i < plate_flags.size(); i++)
        if (region(middle_of_plate(stage, i)) < -kPlateReach)
            plate_flags[i] = kPlateNoGround;
}

double Field::height(Place place) const {
    const double x = std::clamp(place.x / kCellSize, 0., cells_x - 1e-6);
    const double z = std::clamp(place.z / kCellSize, 0., cells_z - 1e-6);
    const int m = int(x), n = int(z);
    const double u = x - m, v = z - n;
    return std::lerp(std::lerp(corner(m, n), corner(m + 1, n), u),
                     std::lerp(corner(m, n + 1), corner(m + 1, n + 1), u), v);
}

size_t Field::plate(Place place) const {
    const int x = std::clamp(int(place.x / kPlateSize), 0, stage.field.plates_x - 1);
    return size_t(std::clamp(int(place.z / kPlateSize), 0, stage.field.plates_z - 1) * stage.field.plates_x +
                  x);
}

int Field::surface_number(const Surface &wanted) {
    const auto known = std::ranges::find_if(surfaces, [&](const Surface &s) {
        return s.dark.rgb == wanted.dark.rgb && s.light.rgb == wanted.light.rgb && s.kind == wanted.kind &&
               s.pattern == wanted.pattern;
    });
    if (known != surfaces.end())
        return int(known - surfaces.begin());
    surfaces.push_back(wanted);
    return int(surfaces.size()) - 1;
}

void Field::paint(const Surface &with, Region region) {
    for (size_t i = 0; i < coats_near.size(); i++)
        if (region(middle_of_plate(stage, i)) < kPlateReach)
            coats_near[i].push_back(int(coats.size()));
    coats.push_back({surface_number(with), std::move(region)});
}

int Field::surface(Place place, bool lamps) const {
    const std::vector<int> &near = coats_near[plate(place)];
    for (auto coat = near.rbegin(); coat != near.rend(); ++coat)
        if (const int found = coats[size_t(*coat)].surface;
            (lamps || !is_lamplit(found)) && coats[size_t(*coat)].region(place) < 0)
            return found;
    return 0;
}

void Field::road(const Surface &with, const Places &line, double wide) {
    paint(with, along(line, wide));
    keep_clear(line, wide);
}

void Field::cliffs(const Surface &with, double degrees) {
    cliff = surface_number(with);
    cliff_degrees = degrees;
}

void Field::flood(double level, Colour water, const Surface &bed, const Region &region) {
    constexpr int kSquare = 2 * kPlateSize, kPieces = 4; // fog is worked out at the corners
    constexpr double kShore = 12, kPiece = kSquare / 10. / kPieces;
    const Region wet = [this, level, region](Place p) {
        return std::max(height(p) - level - kShore, region(p));
    };
    paint(bed, wet);
    for (double z = kSpot / 2; z < cells_z * kCellSize; z += kSpot)
        for (double x = kSpot / 2; x < cells_x * kCellSize; x += kSpot)
            if (height({x, z}) < level + kShore && surface({x, z}) == coats.back().surface)
                spots[spot({x, z})] |= kWet;

    Solid sheet;
    for (int i = 0; i < kPieces * kPieces; i++) {
        const double x = (i % kPieces - kPieces / 2) * kPiece, z = (i / kPieces - kPieces / 2) * kPiece;
        sheet.add({{x, 0, z}, {x, 0, z + kPiece}, {x + kPiece, 0, z + kPiece}, {x + kPiece, 0, z}}, water);
    }
    const int square =
        kind(Kind{kWater, {Body().add(sheet, kRipples)}}.known_as("", stage.field.water[0].disp));
    const auto corners = [&](int m0, int n0, int cells, auto holds) {
        int count = 0;
        for (int n = n0; n <= std::min(n0 + cells, cells_z); n++)
            for (int m = m0; m <= std::min(m0 + cells, cells_x); m++)
                count += holds(corner(m, n)) && region({1. * m * kCellSize, 1. * n * kCellSize}) < 0;
        return count;
    };
    for (int n = 0; n < cells_z; n += kSquare / kCellSize)
        for (int m = 0; m < cells_x; m += kSquare / kCellSize)
            if (corners(m, n, kSquare / kCellSize, [&](int h) { return h < level; }))
                objects.push_back(
                    {square, {m * kCellSize + kSquare / 2., n * kCellSize + kSquare / 2.}, level, 0});
    // Water hides its bed, which needn't be drawn then.
    for (int n = 0; n < cells_z; n += kPlateCells)
        for (int m = 0; m < cells_x; m += kPlateCells)
            if (corners(m, n, kPlateCells, [&](int h) { return h < level - kShore; }) == 25)
                plate_flags[plate({1. * m * kCellSize, 1. * n * kCellSize})] |= kPlateHidden;
}

// ---- map objects ----

int Field::kind(const Kind &kind) {
    all_kinds.push_back(kind);
    boxes.push_back(kind.states[0].box());
    return int(all_kinds.size()) - 1;
}

Field::Kinds Field::kinds(int count, const std::function<Kind()> &make) {
    Kinds all;
    for (int i = 0; i < count; i++)
        all.push_back(kind(make()));
    return all;
}

size_t Field::spot(Place p) const {
    const double wide = cells_x * kCellSize;
    if (p.x < 0 || p.z < 0 || p.x >= wide || p.z >= cells_z * kCellSize)
        return spots.size() - 1;
    return size_t(p.z / kSpot) * size_t(wide / kSpot) + size_t(p.x / kSpot);
}

void Field::claim(const Places &line, double wide, Spot as) {
    const auto mark = [&](Place p) { spots[spot(p)] |= as; };
    for (Place from = line.front(); const Place to : line) {
        const double way = heading(from, to), length = distance(from, to);
        for (double far = 0; far < length; far += kSpot * .7)
            for (double aside = -wide / 2; aside <= wide / 2; aside += kSpot * .7)
                mark(towards(towards(from, way, far), way + 90, aside));
        for (double z = -wide / 2; z <= wide / 2; z += kSpot * .7)
            for (double x = -wide / 2; x <= wide / 2; x += kSpot * .7)
                if (distance({x, z}, {}) <= wide / 2)
                    mark({to.x + x, to.z + z});
        from = to;
    }
}

// Places all over the rectangle that a kind stands on, until `visit` says no. A `gap` below 0 shortens it
// at its sides.
void Field::each_spot(int kind, Place at, double heading, double gap, auto visit) const {
    const auto [low, high] = boxes[size_t(kind)];
    const double s = std::sin(heading * M_PI / 180), c = std::cos(heading * M_PI / 180);
    const double wide = 10 * (high.x - low.x) + 2 * gap, deep = 10 * (high.z - low.z) + 2 * std::max(gap, 0.);
    const int across = int(wide / (kSpot * .7)) + 1, ahead = int(deep / (kSpot * .7)) + 1;
    for (int k = 0; k <= ahead; k++)
        for (int i = 0; i <= across; i++) {
            const double x = -10 * high.x - gap + wide * i / across,
                         z = 5 * (low.z + high.z) + deep * (1. * k / ahead - .5);
            if (!visit(Place{at.x + x * c + z * s, at.z + z * c - x * s}))
                return;
        }
}

void Field::put(int kind, Place at, double heading, std::optional<double> fixed) {
    double lowest = 1e9;
    each_spot(kind, at, heading, 0, [&](Place p) {
        lowest = std::min(lowest, height(p));
        spots[spot(p)] = kTaken;
        return true;
    });
    objects.push_back({kind, at, fixed.value_or(lowest), heading});
}

// Whether something as high as `top` would stand in the way of an aircraft.
bool Field::in_the_air(Place at, double reach, double top) const {
    constexpr double kOver = 220;
    return std::ranges::any_of(flights,
                               [&](const Flight &f) { return top + kOver > f.keel && f.swept(at) < reach; });
}

bool Field::fit(int kind, Place at, double heading, double gap) {
    const bool on_routes = grows_on_routes && all_kinds[size_t(kind)].nature == kFalls;
    const bool is_house = all_kinds[size_t(kind)].nature == kCollapses;
    return fit_on(on_routes ? kRoute : 0, kind, at, heading, is_house ? std::max(gap, alleys) : gap);
}

bool Field::fit_on(uint8_t allowed, int kind, Place at, double heading, double gap) {
    // It stands at the lowest of its ground, and the highest mustn't swallow it.
    const double deepest =
        std::max(20., 10 * boxes[size_t(kind)].high.y * (all_kinds[size_t(kind)].nature == kLasts ? .5 : .2));
    double lowest = 1e9, highest = -1e9;
    bool free = true;
    each_spot(kind, at, heading, gap, [&](Place p) {
        lowest = std::min(lowest, height(p)), highest = std::max(highest, height(p));
        return free = !(spots[spot(p)] & ~allowed) && !(plate_flags[plate(p)] & kPlateNoGround) &&
                      highest - lowest <= deepest;
    });
    free =
        free && !in_the_air(at, 10 * boxes[size_t(kind)].reach(), lowest + 10 * boxes[size_t(kind)].high.y);
    if (free)
        put(kind, at, heading);
    return free;
}

void Field::row(const Kinds &kinds, const Places &line, double aside, double gap, const Region &where) {
    double far = 0;
    for (size_t i = 1; i < line.size(); i++) {
        const double way = heading(line[i - 1], line[i]), length = distance(line[i - 1], line[i]);
        const double out = way + (aside < 0 ? -90 : 90);
        while (far < length) {
            const int kind = kinds[size_t(dice.below(kinds.size()))];
            const auto [low, high] = boxes[size_t(kind)];
            const double wide = 10 * (high.x - low.x);
            const Place at = towards(towards(line[i - 1], way, far + wide / 2), out,
                                     aside ? std::abs(aside) + 10 * high.z : 0);
            // What is to join its neighbour needs less room than it takes.
            const bool crowds =
                gap > 400 && std::ranges::any_of(objects, [&](const Object &other) { // where lines cross
                    return distance(other.at, at) < .6 * gap && std::ranges::count(kinds, other.kind);
                });
            const bool stands =
                (!where || where(at) < 0) && !crowds && fit(kind, at, out + 180, gap > 0 ? 0 : -1.2 * kSpot);
            far += stands || gap == 0 ? wide + gap * dice(.7, 1.3) : 2 * kSpot;
        }
        far -= length;
    }
}

void Field::scatter(const Kinds &kinds, double apart, const Region &where, Turned turned) {
    for (double z = 0; z < cells_z * kCellSize; z += apart)
        for (double x = 0; x < cells_x * kCellSize; x += apart) {
            const double loose = turned == kSquare ? .15 : 1;
            const Place at = {x + apart * dice(0, loose), z + apart * dice(0, loose)};
            if (where(at) >= 0)
                continue;
            const int kind = kinds[size_t(dice.below(kinds.size()))];
            fit(kind, at, turned == kSquare ? 90 * dice.below(4) : dice(0, 360), turned == kSquare ? 50 : 0);
        }
}

void Field::masts(const Surface &ground, const Region &where) {
    constexpr double kOffRoutes = 520, kClear = 480;
    const int mast = kind(lamp_post(34, 4.4));
    for (int row = 0; row < stage.field.plates_z; row += 2)
        for (int column = (row / 2 + 1) % 2 * 2; column < stage.field.plates_x; column += 4) {
            const Place at = {(column + .5) * kPlateSize, (row + .5) * kPlateSize};
            if (where(at) >= 0 || off_route(at) < kOffRoutes || !fit(mast, at, 0, 250))
                continue;
            paint(lamplit(ground), around(at, kLampReaches));
            keep_clear({at}, kClear);
        }
}

// Places on the routes, as far as they lie within the area.
void Field::along_routes(auto visit) const {
    for (const Places &route : routes)
        for (Place from = route.front(); const Place to : route) {
            for (double far = 0; far <= distance(from, to); far += kRouteStep)
                if (const Place p = towards(from, heading(from, to), far); beyond(p) <= 0)
                    visit(p);
            from = to;
        }
}

void Field::squares(const Region &where, const Places &own) {
    constexpr double kRadius = kDuelRadius + 2 * kSpot, kReach = kNearRoute - 2 * kRouteStep;
    Places wanting;
    along_routes([&](Place p) {
        if (where(p) < 0 &&
            std::ranges::none_of(own, [&](Place square) { return distance(p, square) < kNearRoute; }))
            wanting.push_back(p);
    });
    const auto is_free = [&](Place p) {
        return beyond(p) < -kRadius && std::ranges::none_of(objects, [&](const Object &object) {
                   return all_kinds[size_t(object.kind)].nature != kWater &&
                          distance(object.at, p) < kRadius + 10 * boxes[size_t(object.kind)].reach();
               });
    };
    Places sites;
    std::ranges::copy_if(wanting, std::back_inserter(sites), is_free);
    // The site that serves most comes first, so squares lie where routes cross.
    while (!sites.empty()) {
        const auto serves = [&](Place site) {
            return std::ranges::count_if(wanting, [&](Place p) { return distance(p, site) < kReach; });
        };
        const Place best = std::ranges::max(sites, {}, serves);
        if (!std::erase_if(wanting, [&](Place p) { return distance(p, best) < kReach; }))
            break;
        std::erase_if(sites, [&](Place p) { return distance(p, best) < 2 * kRadius; });
        keep_clear({best}, 2 * kRadius);
    }
}

void Field::cover(const Kinds &kinds, std::optional<int> slender) {
    constexpr double kNearest = 500, kFarthest = 1350;
    const auto is_covered = [&](Place p) {
        return std::ranges::any_of(objects, [&](const Object &object) {
            if (distance(object.at, p) > kNearRoute - kRouteStep)
                return false;
            const Body::Box &box = boxes[size_t(object.kind)];
            return all_kinds[size_t(object.kind)].nature != kFalls && 10 * box.high.y >= kCoverHigh &&
                   10 * std::max(box.high.x - box.low.x, box.high.z - box.low.z) >= kCoverWide;
        });
    };
    const auto put_near = [&](Place p) {
        constexpr int kTries = 200;
        Places tried;
        for (int i = 0; i < kTries; i++) {
            const double way = dice(0, 360);
            const Place at = towards(p, way, dice(kNearest, kFarthest));
            if (beyond(at) >= 0)
                continue;
            const int kind = kinds[size_t(dice.below(kinds.size()))];
            const bool wades = all_kinds[size_t(kind)].nature == kLasts;
            if (fit_on(wades ? kWet : 0, kind, at, 90 * std::round(way / 90), 0))
                return;
            tried.push_back(at);
        }
        std::ranges::sort(tried, std::greater(), [&](Place at) { return off_route(at); });
        for (const Place at : tried)
            if (!slender || fit_on(kRoute, *slender, at, 0, 0))
                return;
    };
    along_routes([&](Place p) {
        if (!is_covered(p))
            put_near(p);
    });
}

// ---- field units ----

void Field::unit(const Unit &unit) {
    const auto body = std::ranges::find(all_kinds, unit.tag, &Kind::tag);
    if (body == all_kinds.end())
        refuse("field unit %d is a %s, which has no body", unit.serial, unit.tag);
    units.push_back(unit);
    Places way = unit.way;
    if (unit.loops)
        way.push_back(way[1]);
    const Body::Box box = boxes[size_t(body - all_kinds.begin())];
    if (unit.heights.empty())
        keep_clear(way, 10 * (box.high.x - box.low.x) + 3 * kSpot);
    else if (unit.speed > 0)
        flights.push_back({along(way, 10 * box.reach()), unit.heights.back() + 10 * box.low.y});
}

void Field::patrol(int first, int count, const std::vector<const char *> &tags, const Places &way,
                   double speed, std::vector<double> at_heights) {
    const auto leg = [&](size_t i) { return distance(way[i], way[(i + 1) % way.size()]); };
    double round = 0;
    for (size_t i = 0; i < way.size(); i++)
        round += leg(i);
    for (int n = 0; n < count; n++) {
        double far = round * (n + .3) / count;
        size_t i = 0;
        for (; far > leg(i); i++)
            far -= leg(i);
        Places its = {towards(way[i], heading(way[i], way[(i + 1) % way.size()]), far)};
        for (size_t k = 1; k <= way.size(); k++)
            its.push_back(way[(i + k) % way.size()]);
        unit({first + n, tags[size_t(n) % tags.size()], its, speed, true, at_heights});
    }
}

void Field::group(const Unit &lead, int count, double apart, int first_top) {
    const double way = lead.heading ? *lead.heading : heading(lead.way[0], lead.way[1]);
    for (int n = 0; n < count; n++) {
        const int rank = (n + 1) / 2;
        Unit one = lead;
        one.serial += n;
        for (Place &p : one.way)
            p = towards(towards(p, way + 180, rank * apart * .8), way + (n % 2 ? 90 : -90), rank * apart);
        for (double &h : one.heights)
            h += n % 3 * apart / 4;
        unit(one);
        if (first_top >= 0) {
            // Once it has left its tank, it circles over where that was bound.
            Unit top = {first_top + n, "XAE", circle(one.way.back(), 2500, 5, 72 * n), 18, true};
            top.way.insert(top.way.begin(), one.way.front());
            top.heights = {height(one.way.front()), height(one.way.back()) + 1300};
            top.heading = way, top.parent = one.serial, top.status = kThinkRides;
            unit(top);
        }
    }
}

} // namespace kit
