#include "disc/film/view.h"
#include "disc/field/kit.h"
#include "disc/paint/people.h"
#include "disc/scene/location.h"
#include "disc/shape/model.h"
#include "disc/units/equipment.h"
#include "disc/units/machines.h"
#include <algorithm>
#include <array>
#include <bit>
#include <span>

namespace {

// ---- props ----

Solid whole(const kit::Kind &kind) {
    Solid all;
    for (const kit::Body::Piece &piece : kind.states[0].pieces)
        all.add(piece.solid);
    for (const kit::Kind &part : kind.parts)
        all.add(whole(part).move(part.seat));
    return all;
}

// Whoever stands close to the eye has more to him than the people of a field.
Solid on_foot(const people::Person &who) {
    Solid all = lathe({{.15, .84}, {.17, 1.1}, {.21, 1.4}, {.07, 1.52}}, 8, {who.suit}, 1.1, .7);
    for (const double side : {-1, 1})
        all.add(limb({.1 * side, 0, 0}, {.09 * side, .9, 0}, .07, .1, kNight))
            .add(limb({.23 * side, 1.42, 0}, {.27 * side, 1.12, -.02}, .06, .05, who.suit))
            .add(limb({.27 * side, 1.12, -.02}, {.1 * side, 1.14, .26}, .05, .04, who.skin))
            .add(block({.045 * side - .016, 1.65, .1}, {.045 * side + .016, 1.685, .132}, kNight));
    return all.add(ball(.13, who.skin).move(0, 1.65, 0))
        .add(limb({0, 1.66, .12}, {0, 1.615, .15}, .01, .025, mix(who.skin, kNight, .1)))
        .add(ball(.15, who.hair).move(0, 1.69, -.045));
}

Solid bek() { // He is never without his notebook.
    return on_foot(people::kBekOnFoot)
        .add(block({-.13, 0, -.01}, {.13, .3, .01}, kWhite).turn('x', 50).move(0, 1.1, .25));
}

// Three cups turn on a mast, four metres up.
Solid wind_gauge() {
    constexpr double kUp = 3.8, kArm = .8;
    Solid all = lathe({{.14, 0}, {.07, kUp}, {0, kUp + .1}}, 8, {kQuirDark});
    for (const double degrees : {20, 140, 260}) {
        const Vec end = {kArm * std::cos(degrees * kDegree), kUp, kArm * std::sin(degrees * kDegree)};
        all.add(limb({0, kUp, 0}, end, .04, .04, kNight))
            .add(ball(.24, kQuirLight).move(end.x, end.y, end.z));
    }
    return all;
}

// It leans to its left as it rises, and thins out. Each puff is fainter at its rim, or they would look like
// stones.
Solid smoke() {
    constexpr int kPuffs = 34;
    kit::Dice dice(7);
    Solid all;
    for (int i = 0; i < kPuffs; i++) {
        const double way = double(i) / kPuffs, spread = .5 + 4 * way, up = 1 + 45 * way;
        const double radius = (1.6 + 5.2 * way) * dice(.8, 1.2), turned = dice(0, 90);
        const Vec at = {16 * way * way + spread * dice(-1, 1), up, spread * dice(-1, 1)};
        for (const double part : {1., .72})
            all.add(ball(part * radius, faint(mix({0x55585A}, {0xA3A8A1}, way), .62 * (1 - way)))
                        .turn('x', turned)
                        .move(at));
    }
    return all;
}

} // namespace

Solid solid_of(const Figure &figure) {
    using namespace kit;
    // clang-format off
    static const std::map<std::string, Solid (*)()> kProps = {
        {"carrier",        [] { return whole(quir_carrier()); }},
        {"jet",            [] { return whole(jet()); }},
        {"wing",           [] { return whole(wing()); }},
        {"boat",           [] { return whole(missile_boat()); }},
        {"car",            [] { return whole(rack_car()); }},
        {"BEK",            bek},
        {"TIQ",            [] { return on_foot(people::kTiq); }},
        {"wind gauge",     wind_gauge},
        {"fighter",        [] { return whole(fighter()); }},
        {"heavy carrier",  [] { return whole(vorx_carrier()); }},
        {"landship",       [] { return whole(landship()); }},
        {"great aircraft", [] { return whole(great_aircraft()).add(whole(small_aircraft())); }},
        {"smoke",          smoke},
    };
    // clang-format on
    if (const auto prop = kProps.find(figure.what); prop != kProps.end())
        return prop->second();
    static std::map<std::string, Walker> machines;
    if (!machines.contains(figure.what))
        machines.emplace(figure.what, machine_type(figure.what));
    Walker walker = machines.at(figure.what);
    if (figure.act.holds == Act::kBlade &&
        std::ranges::count(walker.held[1], "hilt")) // In the game a saber's blade is an effect.
        walker.model.add("lit saber", "hand.r", limb({0, -.7, 1}, {0, -.7, 12}, .45, .1, kQuirBeam).lamp());
    return posed(walker, figure.act.motion, figure.act.part, figure.act.holds != Act::kGun);
}

Vec channels(uint32_t rgb) {
    return Vec{double(rgb >> 16 & 255), double(rgb >> 8 & 255), double(rgb & 255)} * (1. / 255);
}

namespace {

// ---- what is in view ----

// All that follows is in the eye's space: x to the right, y up, z ahead.
struct Facet {
    std::array<Vec, 3> corner;
    Vec normal, colour;
    enum Kind { kGround, kBuilding, kFigure, kLamp } kind;
    int pattern = 0;
    Vec to_s = {}, to_t = {}; // Its place in the pattern changes so fast, from the first corner's.
    double s = 0, t = 0;
    double solid = 1; // So much of it hides what is behind it.
};

constexpr double kNear = 1, kFarther = 1.7; // The fog is thinner than in the game, which has to hurry.

// About the upright axis, from ahead to the right.
Axes heading_by(double radians) {
    return turned({0, radians / kDegree, 0});
}

class Set {
public:
    Set(const View &of, double half_wide) : view(of), scenery(Location::of(of.stage).scenery) {
        const Axes to_field = heading_by(view.heading * kDegree);
        Vec eye = Vec{view.from.x, 0, view.from.z} * (1 / kUnitsPerMetre);
        const auto ground_at = [&](Vec at) {
            return Location::of(view.stage).ground(at.x * kUnitsPerMetre, at.z * kUnitsPerMetre) /
                   kUnitsPerMetre;
        };
        const auto ground_of = [&](const Figure &f) {
            return ground_at(eye + to_field * Vec{f.right, 0, f.ahead});
        };
        eye.y = ground_at(eye) + 2;
        eye.y = std::max(eye.y, (view.cast.empty() ? eye.y : ground_of(view.cast[0])) + view.eye.height);
        for (const Figure &figure : view.cast)
            add(figure, ground_of(figure) - eye.y);

        const Axes to_eye = to_field.back();
        for (const Scenery::Piece &piece : scenery.pieces) {
            const Vec at = to_eye * (Vec{piece.x, piece.y, piece.z} - eye);
            const double margin = 2 * piece.reach + (piece.stands ? 40 : 0); // Its shadow may be in view.
            if (at.z > -margin && at.z < kFarther * weather().fog_to + margin &&
                std::abs(at.x) < half_wide * at.z + 2 * margin && !is_in_the_way(piece, at))
                add(piece, {to_eye * heading_by(piece.heading), at});
        }
    }

    const Scenery::Weather &weather() const { return scenery.weathers.at(view.weather); }

    const View &view;
    const Scenery &scenery;
    std::vector<Facet> facets;

private:
    bool is_in_the_way(const Scenery::Piece &piece, Vec at) const {
        constexpr double kRoom = 9;
        const auto near = [&](Vec to) {
            const Vec flat = {at.x, 0, at.z};
            const double part = std::clamp(dot(flat, to) / dot(to, to), 0., 1.);
            return length(flat - to * part) < piece.reach + kRoom;
        };
        return piece.stands && piece.reach < kLandmark &&
               (near({0, 0, kNear}) || std::ranges::any_of(view.cast, [&](const Figure &f) {
                    return f.up < 30 && near({f.right, 0, f.ahead});
                }));
    }

    Facet &add(const std::array<Vec, 3> &corners, Vec colour, Facet::Kind kind) {
        const Vec normal = unit(cross(corners[1] - corners[0], corners[2] - corners[0]));
        return facets.emplace_back(corners, dot(normal, corners[0]) > 0 ? normal * -1 : normal, colour, kind);
    }

    void add(const Figure &figure, double ground) {
        const Placement place = {heading_by((180 - figure.turn) * kDegree),
                                 {figure.right, ground + figure.up, figure.ahead}};
        const auto at = [&](Vec v) { return place * Vec{-v.x, v.y, v.z}; };
        for (const Face &face : solid_of(figure).faces)
            for (size_t i = 2; i < face.corners.size(); i++)
                add({at(face.corners[0]), at(face.corners[i - 1]), at(face.corners[i])},
                    channels(face.colour.rgb), face.lamp ? Facet::kLamp : Facet::kFigure)
                    .solid = face.colour.alpha;
    }

    void add(const Scenery::Piece &piece, const Placement &place) {
        for (const Scenery::Triangle &from : std::span(&scenery.triangles[piece.first], piece.triangles)) {
            const auto &[a, b, c] = from.corner;
            Facet &f =
                add({place * Vec{a.x, a.y, a.z}, place * Vec{b.x, b.y, b.z}, place * Vec{c.x, c.y, c.z}},
                    {from.colour[0], from.colour[1], from.colour[2]},
                    from.lamp      ? Facet::kLamp
                    : piece.stands ? Facet::kBuilding
                                   : Facet::kGround);
            if (!(f.pattern = from.pattern))
                continue;
            const Vec ab = f.corner[1] - f.corner[0], ac = f.corner[2] - f.corner[0], n = cross(ab, ac);
            const Vec to_b = cross(ac, n) * (1 / dot(n, n)), to_c = cross(n, ab) * (1 / dot(n, n));
            f.to_s = to_b * (b.s - a.s) + to_c * (c.s - a.s), f.s = a.s;
            f.to_t = to_b * (b.t - a.t) + to_c * (c.t - a.t), f.t = a.t;
        }
    }
};

// ---- painting ----

// Which facet is in front at each sample.
struct Canvas {
    struct Sample {
        float nearness = 0; // 0: nothing is there
        int32_t facet = 0;
    };
    int wide, high;
    std::vector<Sample> samples = std::vector<Sample>(size_t(wide * high));

    // The corners' x and y are in samples, and their z is their nearness.
    void fill(std::array<Vec, 3> corner, int32_t facet) {
        std::ranges::sort(corner, {}, &Vec::y);
        const auto [a, b, c] = corner;
        const Vec plane = cross(b - a, c - a);
        if (plane.z == 0)
            return;
        const auto first = [](double from, int most) {
            return int(std::ceil(std::clamp(from - .5, 0., 1. * most)));
        };
        const double across = -plane.x / plane.z, down = -plane.y / plane.z;
        for (int row = first(a.y, high), end = first(c.y, high); row < end; row++) {
            const double y = row + .5;
            const auto edge = [&](Vec p, Vec q) { return p.x + (q.x - p.x) * (y - p.y) / (q.y - p.y); };
            const double one = edge(a, c), other = y < b.y ? edge(a, b) : edge(b, c);
            const double left = a.z + down * (y - a.y) + across * (.5 - a.x);
            Sample *const line = &samples[size_t(row * wide)];
            for (int x = first(std::min(one, other), wide), to = first(std::max(one, other), wide); x < to;
                 x++)
                if (const auto nearness = float(left + across * x); nearness > line[x].nearness)
                    line[x] = {nearness, facet};
        }
    }
};

struct Lens {
    double x, y, focus; // in samples
    Vec seen(Vec v) const { return {x + focus * v.x / v.z, y - focus * v.y / v.z, 1 / v.z}; }
};

// What can be seen through comes into the veil. Of several such facets only the nearest counts, so that smoke
// is even.
void paint_facets(Canvas &canvas, Canvas &veil, const Lens &lens, const std::vector<Facet> &facets) {
    for (int32_t number = 0; const Facet &facet : facets) {
        Vec seen[4]; // This is left of it before the eye.
        int count = 0;
        for (size_t i = 0; i < 3; i++) {
            const Vec a = facet.corner[i], b = facet.corner[(i + 1) % 3];
            if (a.z >= kNear)
                seen[count++] = lens.seen(a);
            if ((a.z >= kNear) != (b.z >= kNear)) {
                const auto [from, to] =
                    std::ranges::minmax(a, b, {}, &Vec::z); // Its neighbour cuts it so too.
                seen[count++] = lens.seen(from + (to - from) * ((kNear - from.z) / (to.z - from.z)));
            }
        }
        for (int i = 2; i < count; i++)
            (facet.solid < 1 ? veil : canvas).fill({seen[0], seen[i - 1], seen[i]}, number);
        number++;
    }
}

// The sun stands at the eye's left, wherever that looks. It sees a square of the ground before the eye.
class Sun {
public:
    const Vec towards = unit({-.6, .64, -.48});

    Sun(const Set &set, int picture_wide)
        : samples(int(std::bit_ceil(unsigned(picture_wide)))),
          size(220 + 6 * set.view.eye.height), middle{0, -set.view.eye.height, .48 * size} {
        for (const Facet &f : set.facets)
            if ((f.kind == Facet::kBuilding || f.kind == Facet::kFigure) && f.solid == 1)
                map.fill({seen(f.corner[0]), seen(f.corner[1]), seen(f.corner[2])}, 0);
    }

    bool reaches(Vec at, Vec normal) const {
        const double sample = size / samples;
        const Vec v = seen(at + normal * (1.5 * sample));
        return v.x < 0 || v.y < 0 || v.x >= samples || v.y >= samples ||
               map.samples[size_t(int(v.y) * samples + int(v.x))].nearness < v.z + sample;
    }

private:
    static constexpr double kFarthest = 4000;
    Vec seen(Vec v) const {
        v = to_sun * (v - middle);
        return {samples * (v.x / size + .5), samples * (v.y / size + .5), kFarthest + v.z};
    }

    const int samples; // along the square's edge
    const double size;
    const Vec middle, side = unit(cross({0, 0, 1}, towards));
    const Axes to_sun = Axes{side, cross(towards, side), towards}.back();
    Canvas map = {samples, samples};
};

// A facet's colour in the shade, and what the sun adds. By day, level ground is as bright as in the game.
struct Tones {
    Vec shade, sun;
};
Tones tones(const Facet &f, const Scenery::Weather &weather, Vec sun) {
    constexpr Vec kSkylight = {.58, .61, .69}, kSunlight = {.64, .59, .47};
    // Dusk and night are painted lighter than they are, and figures lighter still, so that white stays white.
    constexpr double kLifted = .16, kFiguresLifted = .62, kFiguresLight = 1.2;
    if (f.kind == Facet::kLamp)
        return {f.colour, {}};
    const bool figure = f.kind == Facet::kFigure;
    const Vec day = {weather.daylight[0], weather.daylight[1], weather.daylight[2]};
    const Vec lit = times(f.colour, day + (Vec{1, 1, 1} - day) * (figure ? kFiguresLifted : kLifted));
    return {times(lit, kSkylight) * (.86 + .14 * f.normal.y + .08 * f.normal.x) *
                (figure ? kFiguresLight : 1),
            times(lit, kSunlight) * std::max(0., dot(f.normal, sun))};
}

Vec pattern_at(const Scenery &scenery, const Facet &f, Vec at) {
    const auto texel = [&](Vec way, double first) {
        return int((first + dot(at - f.corner[0], way)) * Scenery::kPatternSize) &
               (Scenery::kPatternSize - 1);
    };
    return channels(scenery.patterns[size_t(f.pattern)].pixel[texel(f.to_t, f.t)][texel(f.to_s, f.s)]);
}

} // namespace

Painting painted(const View &view, int width, int height, double degrees) {
    constexpr int kSub = 2; // samples along a pixel's edge
    const double half_wide = std::tan(degrees / 2 * kDegree);
    const Set set(view, half_wide);
    const Scenery::Weather &weather = set.weather();
    const Sun sun(set, kSub * width);
    Canvas canvas = {kSub * width, kSub * height}, veil = canvas;
    const Lens lens = {canvas.wide / 2., canvas.high * view.eye.horizon, canvas.wide / 2. / half_wide};
    paint_facets(canvas, veil, lens, set.facets);

    std::vector<Tones> all_tones;
    for (const Facet &facet : set.facets)
        all_tones.push_back(tones(facet, weather, sun.towards));
    const Vec fog = channels(weather.fog);
    const auto lit = [&](const Canvas::Sample &sample, int x, int y, Vec sky) {
        const auto [nearness, number] = sample;
        const Facet &facet = set.facets[size_t(number)];
        const Vec at = Vec{x + .5 - lens.x, lens.y - y - .5, lens.focus} * (1 / (nearness * lens.focus));
        const auto &[shade, sunny] = all_tones[size_t(number)];
        Vec own = sunny.x > 0 && sun.reaches(at, facet.normal) ? shade + sunny : shade;
        if (facet.pattern)
            own = times(own, pattern_at(set.scenery, facet, at));
        // What is lost in the fog takes the colour of the sky behind it.
        const double from = .4 * weather.fog_from + 40;
        const double haze = std::clamp((at.z - from) / (kFarther * weather.fog_to - from), 0., 1.);
        return own * (1 - haze) + (fog + (sky - fog) * (haze * haze)) * haze;
    };
    const auto colour = [&](int x, int y, Vec sky) {
        const auto place = size_t(y * canvas.wide + x);
        const Canvas::Sample &sample = canvas.samples[place], &thin = veil.samples[place];
        const Vec behind = sample.nearness > 0 ? lit(sample, x, y, sky) : sky;
        if (thin.nearness <= sample.nearness)
            return behind;
        return behind + (lit(thin, x, y, sky) - behind) * set.facets[size_t(thin.facet)].solid;
    };

    Painting picture = paint(width, height, [](cairo_t *) {});
    auto *const pixels = reinterpret_cast<uint32_t *>(cairo_image_surface_get_data(picture.surface.get()));
    struct Column {
        int in_sky;
        double rows; // of the sky, for each sample over the horizon
    };
    std::vector<Column> columns;
    for (int x = 0; x < width; x++) {
        const double aside = kSub * (x + .5) - lens.x;
        const double quarters = (view.heading + std::atan2(aside, lens.focus) / kDegree) / 90;
        columns.push_back({int((quarters - std::floor(quarters)) * Scenery::kSkyWide),
                           Scenery::kSkyHigh / Scenery::kSkySlope / std::hypot(aside, lens.focus)});
    }
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            const auto [in_sky, rows] = columns[size_t(x)];
            const int up = std::min(int((lens.y - kSub * y) * rows), Scenery::kSkyHigh - 1);
            const Vec sky = up < 0 ? fog : channels(weather.sky[up][in_sky]);
            Vec sum = {};
            for (int i = 0; i < kSub * kSub; i++)
                sum = sum + colour(kSub * x + i % kSub, kSub * y + i / kSub, sky);
            const auto byte = [](double v) { return uint32_t(std::min(v * 255 / (kSub * kSub) + .5, 255.)); };
            pixels[y * width + x] = 0xFF000000 | byte(sum.x) << 16 | byte(sum.y) << 8 | byte(sum.z);
        }
    cairo_surface_mark_dirty(picture.surface.get());
    return picture;
}
