// The sets on which SHOW shoots the passages of told films (prg/show/passages.cpp). Each is cut out of a
// stage's scenery, round a floor that is made level and cleared for the actors, and has that stage's sky and
// air. Its parts are named as those of the location are (location.cpp).
#include "disc/field/kit.h"
#include "disc/film/film.h"
#include "disc/film/view.h"
#include "disc/paint/texture.h"
#include "disc/scene/location.h"
#include "disc/shape/model.h"
#include "disc/units/remains.h"
#include <algorithm>
#include <span>

namespace {

// clang-format off
const struct FilmSet {
    const char *name;
    int stage;
    Place middle;
    double heading; // Of the set's z, in degrees from north to east. Only what lies that way is taken along.
    Weather weather;
    double floor; // Its radius in metres.
    std::vector<const char *> props = {};
} kFilmSets[] = {
    {"SETDUNE",  2,  {15600, 27000}, 0,    kFine,     70, {"carrier", "fighter"}},
    {"SETBASE",  3,  {19521, 22600}, 180,  kFine,     50},
    {"SETSHORE", 4,  {22400, 18900}, 0,    kFine,     45},
    {"SETDOCK",  5,  {18890, 16100}, 183,  kFine,     45, {"great aircraft"}},
    {"SETPATH",  9,  {42240, 45000}, 0,    kFine,     0},
    {"SETHALL",  9,  {42240, 33000}, 0,    kFine,     60, {"keeper's hull", "keeper's lamp"}},
    {"SETTOWN",  1,  {15600, 19600}, 5,    kFine,     40, {"carrier", "BEK", "TIQ"}},
    {"SETMASTS", 10, {16500, 34000}, 0,    kFine,     60, {"jet"}},
    {"SETDUSK",  10, {20800, 17500}, -30,  kEvening,  60, {"carrier"}},
    {"SETPASS",  11, {15000, 15680}, 90,   kEvening,  40},
    {"SETYARD",  12, {17300, 14900}, 40,   kFine,     70, {"heavy carrier"}},
    {"SETRAIN",  12, {14700, 11900}, 30,   kOvercast, 50},
};
// clang-format on

constexpr double kFarthest = 750; // A set reaches so many metres ahead.

constexpr char kSkyKey[] = "SETSKY";
constexpr int kFirstPattern = 2; // Among the model's textures, after none and the sky.

std::string pattern_key(size_t number) {
    return "SETWALL" + std::to_string(number);
}

// ---- the model ----

// From the set's metres, which are those of all recipes, to the game's units.
Px3Corner corner(Vec at, Vec normal, Vec colour, double full) {
    const Vec v = at * kUnitsPerMetre;
    Px3Corner c = {float(v.x), float(-v.y), float(-v.z), float(normal.x), float(-normal.y), float(-normal.z)};
    for (int i = 0; i < 3; i++)
        c.rgba[i] = uint8_t(std::min(255., part(colour, i) * full));
    return c;
}

// The sky lights walls too, so their normals lean towards it. A lamp's is long enough to keep it bright.
Vec lit_normal(Vec normal, bool stands, bool is_lamp) {
    constexpr double kOwn = .45, kSky = .65;
    if (is_lamp)
        return {0, 2, 0};
    return stands ? normal * kOwn + Vec{0, kSky, 0} : normal * (normal.y < 0 ? -1 : 1);
}

class Builder {
public:
    explicit Builder(const FilmSet &set);

    Px3Model model;

private:
    Px3Object &add_object(const std::string &name, Vec at);
    void add_sky();
    void add_air();
    void add_piece(const Scenery::Piece &piece);
    void add_prop(const char *name);
    bool takes_along(const Scenery::Piece &piece, Vec at) const;
    Vec turned_in(Vec way) const;
    double ground(Vec on_field) const;
    Vec in_set(Vec on_field) const;

    const FilmSet &set;
    const Location &location;
    const Scenery::Weather &weather;
    const Vec middle;
    Vec floor = {};            // The colour of the ground in the middle,
    double nearest = INFINITY; // taken from a triangle that is so far from there.
    const Vec light;           // Dusk and night are lighter than in the game, as in the painted views.
};

Builder::Builder(const FilmSet &set)
    : model{set.name, {"NO TEXTURE", kSkyKey}, {}, {}}, set(set), location(Location::of(set.stage)),
      weather(location.scenery.weathers.at(set.weather)),
      middle(location.over_ground({set.middle.x, 0, set.middle.z}) * (1 / kUnitsPerMetre)),
      light(Vec{weather.daylight[0], weather.daylight[1], weather.daylight[2]} * .65 + Vec{.35, .35, .35}) {
    for (size_t i = 0; i < location.scenery.patterns.size(); i++)
        model.images.push_back(pattern_key(i));
    add_sky();
    for (const Scenery::Piece &piece : location.scenery.pieces)
        add_piece(piece);
    add_air();
    for (const char *prop : set.props)
        add_prop(prop);
}

// With a joint of its own, so that it is left out when it isn't in view.
Px3Object &Builder::add_object(const std::string &name, Vec at) {
    const Px3Corner c = corner(at, {}, {}, 0);
    model.joints.push_back({name, -1, {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {c.x, c.y, c.z, 1}}}});
    return model.objects.emplace_back(name, int(model.joints.size()) - 1);
}

// A drum round the camera, on which the sky's picture comes round four times. It goes on below the horizon in
// the colour of the haze, and above the picture in that of its last row.
void Builder::add_sky() {
    constexpr double kFar = 900, kStep = 10, kEdge = .004;
    constexpr double kSlopes[] = {-1.5, 0, Scenery::kSkySlope / 2, Scenery::kSkySlope, 2};
    Px3Object &sky = add_object("far sky", {});
    const Vec haze = channels(weather.fog);
    for (double a = 0; a < 360; a += kStep)
        for (size_t ring = 1; ring < std::size(kSlopes); ring++) {
            const double low = kSlopes[ring - 1], high = kSlopes[ring];
            const bool painted = low >= 0;
            const auto at = [&](double azimuth, double slope) {
                const Vec way = unit(headed({0, slope, 1}, -azimuth));
                Px3Corner c =
                    painted ? corner(way * kFar, {}, {1, 1, 1}, 128) : corner(way * kFar, {}, haze, 255);
                c.s = float((azimuth + set.heading + 360) / 90);
                c.t = float(std::clamp(slope / Scenery::kSkySlope, kEdge, 1 - kEdge));
                return c;
            };
            sky.opaque.push_back({{at(a, low), at(a + kStep, low), at(a + kStep, high)}, painted, true});
            sky.opaque.push_back({{at(a, low), at(a + kStep, high), at(a, high)}, painted, true});
        }
}

// SHOW reads these joints' places as numbers. Shadows are a part of the haze's colour, and darker than the
// floor.
void Builder::add_air() {
    constexpr double kShade = .58;
    const Vec haze = channels(weather.fog), all = {1, 1, 1};
    const auto mark = [&](const char *name, Vec v) {
        model.joints.push_back(
            {name,
             -1,
             {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {float(v.x), float(v.y), float(v.z), 1}}}});
    };
    mark("haze", haze);
    mark("light", light);
    mark("sight", {.4 * weather.fog_from + 40, std::min<double>(1.3 * weather.fog_to, kFarthest),
                   std::min(kShade * dot(floor, all) / dot(haze, all), .9)});
}

double Builder::ground(Vec on_field) const {
    return location.ground(on_field.x * kUnitsPerMetre, on_field.z * kUnitsPerMetre) / kUnitsPerMetre;
}

// A way on the field, where x leads east, as it lies in the set, where x leads to the left.
Vec Builder::turned_in(Vec way) const {
    const Vec v = headed(way, -set.heading);
    return {-v.x, v.y, v.z};
}

// Beyond the floor the ground comes back to its own shape.
Vec Builder::in_set(Vec on_field) const {
    constexpr double kBank = 110;
    const Vec off = turned_in(on_field - middle);
    const double out = std::clamp((std::hypot(off.x, off.z) - 1.5 * set.floor) / kBank, 0., 1.);
    const double levelled = set.floor ? (1 - out * out * (3 - 2 * out)) * (ground(on_field) - middle.y) : 0;
    return {off.x, off.y - levelled, off.z};
}

// Small things are left out far away, and all but landmarks on the floor.
bool Builder::takes_along(const Scenery::Piece &piece, Vec at) const {
    constexpr double kAllRound = 170, kBehind = .15, kSmallest = 1. / 55;
    const double far = std::hypot(at.x, at.z);
    if (far > kFarthest + piece.reach || (far > kAllRound + piece.reach && at.z < kBehind * std::abs(at.x)))
        return false;
    const bool is_in_the_way = piece.reach < kLandmark && far < set.floor + piece.reach;
    return !piece.stands || (piece.reach >= kSmallest * far && !is_in_the_way);
}

// Ground that is no higher than the floor lies, and takes shadows. It is drawn without light, so its colours
// bring theirs. All else rises, and what is near casts shadows.
void Builder::add_piece(const Scenery::Piece &piece) {
    constexpr double kShadowed = 150, kFlat = .4;
    const Vec place = {piece.x, piece.y, piece.z}, at = in_set(place);
    if (!takes_along(piece, at))
        return;
    std::vector<Px3Triangle> lying, rising;
    for (const Scenery::Triangle &from :
         std::span(location.scenery.triangles).subspan(piece.first, piece.triangles)) {
        Vec v[3], centre = {};
        for (int i = 0; const Scenery::Corner &c : from.corner) {
            const Vec off = headed({c.x, c.y, c.z}, piece.heading / kDegree);
            v[i++] = piece.stands ? at + turned_in(off) : in_set(place + off);
            centre = centre + (place + off) * (1. / 3);
        }
        const bool is_water = from.pattern == kit::kRipples;
        if (is_water && centre.y < ground(centre))
            continue;
        const bool lies = !piece.stands && std::max({v[0].y, v[1].y, v[2].y}) < kFlat;
        const Vec own = {from.colour[0], from.colour[1], from.colour[2]};
        const Vec colour = lies ? times(own, light) : own;
        if (lies && length(v[0]) < nearest)
            floor = colour, nearest = length(v[0]);
        const Vec normal = lit_normal(unit(cross(v[1] - v[0], v[2] - v[0])), piece.stands, from.lamp);
        Px3Triangle to = {{}, from.pattern ? kFirstPattern + from.pattern : 0, !piece.stands};
        for (int i = 0; i < 3; i++) {
            to.corner[i] = corner(v[i] - at, normal, colour, from.pattern ? 128 : 255);
            to.corner[i].s = from.corner[i].s, to.corner[i].t = from.corner[i].t;
        }
        (lies ? lying : rising).push_back(to);
    }
    const bool casts = piece.stands && std::hypot(at.x, at.z) < kShadowed && piece.reach < kLandmark;
    if (!lying.empty())
        add_object("lying ground", at).opaque = lying;
    if (!rising.empty())
        add_object(casts ? "standing piece" : "rising piece", at).opaque = rising;
}

void Builder::add_prop(const char *name) {
    const std::string_view prop = name;
    const Solid solid = prop == "keeper's hull"   ? remains_of_heb().hull
                        : prop == "keeper's lamp" ? remains_of_heb().lamp
                                                  : solid_of({name, 0, 0});
    Px3Object &object = add_object(name, {});
    for (const Face &face : solid.faces)
        for (size_t i = 2; i < face.corners.size(); i++) {
            const auto at = [&](size_t n) {
                return corner(face.corners[n], face.normal(), channels(face.colour.rgb), 255);
            };
            object.opaque.push_back({{at(0), at(i - 1), at(i)}, 0, true});
        }
}

// ---- the textures ----

Painting picture_of(const uint32_t *pixels, int wide, int high, int to_wide, int to_high) {
    return paint(to_wide, to_high, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        lay_pixels(c, pixels, wide, high, to_wide, to_high);
    });
}

Bytes textures(const FilmSet &set) {
    constexpr int kSkyWide = 1024, kSkyHigh = 256, kSize = Scenery::kPatternSize;
    const Scenery &scenery = Location::of(set.stage).scenery;
    std::vector<Texture> all = {{kSkyKey, 8,
                                 picture_of(scenery.weathers.at(set.weather).sky[0], Scenery::kSkyWide,
                                            Scenery::kSkyHigh, kSkyWide, kSkyHigh)}};
    for (size_t i = 0; i < scenery.patterns.size(); i++)
        all.push_back(
            {pattern_key(i), 8, picture_of(scenery.patterns[i].pixel[0], kSize, kSize, kSize, kSize)});
    return texture_set(all);
}

} // namespace

Bytes make(const std::string &name) {
    const auto set = std::ranges::find(kFilmSets, name.substr(0, name.find('.')), &FilmSet::name);
    if (set == std::end(kFilmSets))
        refuse("there is no such set");
    return name.ends_with(".XTS") ? textures(*set) : px3_file(Builder(*set).model);
}
