// The sets on which SHOW shoots the passages of told films (prg/show/passages.cpp). Each is cut out of a
// stage's scenery, round a floor that is made level and cleared for the actors, and has that stage's sky and
// air. Its parts are named as those of the location are (location.cpp).
#include "disc/film/view.h"
#include "disc/paint/texture.h"
#include "disc/scene/location.h"
#include "disc/shape/model.h"
#include <algorithm>
#include <cstring>
#include <span>

namespace {

// clang-format off
const struct Set {
    const char *name;
    int stage;
    Place middle;
    double heading; // Of the set's z, in degrees from north to east. Only what lies that way is taken along.
    Weather weather;
    double floor; // Its radius in metres.
    std::vector<const char *> props = {};
} kSets[] = {
    {"SETDUNE",  2,  {15600, 27000}, 0,    kFine,     70, {"carrier", "fighter"}},
    {"SETBASE",  3,  {19521, 22600}, 180,  kFine,     50},
    {"SETSHORE", 4,  {22400, 18900}, 0,    kFine,     45},
    {"SETDOCK",  5,  {18890, 16100}, 183,  kFine,     45, {"great aircraft"}},
    {"SETPATH",  9,  {42240, 45000}, 0,    kFine,     0},
    {"SETHALL",  9,  {42240, 33000}, 0,    kFine,     60},
    {"SETTOWN",  1,  {15600, 19600}, 5,    kFine,     40, {"carrier", "person"}},
    {"SETMASTS", 10, {16500, 34000}, 0,    kFine,     60, {"jet"}},
    {"SETDUSK",  10, {20800, 17500}, -30,  kEvening,  60, {"carrier"}},
    {"SETPASS",  11, {15000, 15680}, 90,   kEvening,  40},
    {"SETYARD",  12, {17300, 14900}, 40,   kFine,     70, {"heavy carrier"}},
    {"SETRAIN",  12, {14700, 11900}, 30,   kOvercast, 50},
};
// clang-format on

constexpr char kSkyKey[] = "SETSKY";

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

class Builder {
public:
    explicit Builder(const Set &set);

    Px3Model model;

private:
    Px3Object &add_object(const std::string &name, Vec at);
    void add_sky();
    void add_air();
    void add_piece(const Scenery::Piece &piece);
    void add_prop(const char *name);
    double ground(Vec on_field) const;
    Vec in_set(Vec on_field) const;

    const Set &set;
    const Location &location;
    const Scenery::Weather &weather;
    const Vec middle;
    Vec floor = {};            // The colour of the ground in the middle,
    double nearest = INFINITY; // taken from a triangle that is so far from there.
    const Vec light;           // Dusk and night are lighter than in the game, as in the painted views.
};

Builder::Builder(const Set &set)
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
    mark("sight", {.4 * weather.fog_from + 40, std::min<double>(1.3 * weather.fog_to, 750),
                   std::min(kShade * dot(floor, all) / dot(haze, all), .9)});
}

double Builder::ground(Vec on_field) const {
    return location.ground(on_field.x * kUnitsPerMetre, on_field.z * kUnitsPerMetre) / kUnitsPerMetre;
}

// Beyond the floor the ground comes back to its own shape.
Vec Builder::in_set(Vec on_field) const {
    constexpr double kBank = 110;
    const Vec off = headed(on_field - middle, -set.heading);
    const double out = std::clamp((std::hypot(off.x, off.z) - 1.5 * set.floor) / kBank, 0., 1.);
    const double levelled = set.floor ? (1 - out * out * (3 - 2 * out)) * (ground(on_field) - middle.y) : 0;
    return {-off.x, off.y - levelled, off.z};
}

// Ground that is no higher than the floor lies, and takes shadows. All else rises, and what is near casts
// them.
void Builder::add_piece(const Scenery::Piece &piece) {
    constexpr double kAllRound = 170, kFarthest = 750, kShadowed = 150, kLandmark = 42, kSmallest = 1. / 55;
    constexpr double kFlat = .4, kOwn = .45, kSky = .65;
    const Vec place = {piece.x, piece.y, piece.z}, at = in_set(place);
    const double far = std::hypot(at.x, at.z);
    if (far > kFarthest + piece.reach || (far > kAllRound + piece.reach && at.z < .15 * std::abs(at.x)))
        return;
    if (piece.stands &&
        (piece.reach < kSmallest * far || (piece.reach < kLandmark && far < set.floor + piece.reach)))
        return;
    const auto on_field = [&](const Scenery::Corner &c) {
        return place + headed({c.x, c.y, c.z}, piece.heading / kDegree);
    };
    std::vector<Px3Triangle> lying, rising;
    for (const Scenery::Triangle &from :
         std::span(location.scenery.triangles).subspan(piece.first, piece.triangles)) {
        Vec v[3], centre = {};
        for (int i = 0; i < 3; i++) {
            const Vec own = on_field(from.corner[i]);
            v[i] = piece.stands ? at + Vec{-1, 0, 0} * headed(own - place, -set.heading).x +
                                      Vec{0, own.y - place.y, headed(own - place, -set.heading).z}
                                : in_set(own);
            centre = centre + own * (1. / 3);
        }
        const bool is_water = !piece.stands && from.pattern;
        if (is_water && centre.y < ground(centre))
            continue;
        const bool lies = !piece.stands && std::max({v[0].y, v[1].y, v[2].y}) < kFlat;
        const Vec own = {from.colour[0], from.colour[1], from.colour[2]};
        const Vec colour = lies ? Vec{own.x * light.x, own.y * light.y, own.z * light.z} : own;
        if (lies && length(v[0]) < nearest)
            floor = colour, nearest = length(v[0]);
        // The sky lights walls too, so normals lean towards it.
        const Vec normal = unit(cross(v[1] - v[0], v[2] - v[0]));
        const Vec lit =
            from.lamp ? Vec{0, 2, 0}
                      : (piece.stands ? normal * kOwn + Vec{0, kSky, 0} : normal * (normal.y < 0 ? -1 : 1));
        Px3Triangle to = {{}, from.pattern ? 2 + from.pattern : 0, !piece.stands};
        for (int i = 0; i < 3; i++) {
            to.corner[i] = corner(v[i] - at, lit, colour, from.pattern ? 128 : 255);
            to.corner[i].s = from.corner[i].s, to.corner[i].t = from.corner[i].t;
        }
        (lies ? lying : rising).push_back(to);
    }
    if (!lying.empty())
        add_object("lying ground", at).opaque = lying;
    if (!rising.empty())
        add_object(piece.stands && far < kShadowed && piece.reach < kLandmark ? "standing piece"
                                                                              : "rising piece",
                   at)
            .opaque = rising;
}

void Builder::add_prop(const char *name) {
    Px3Object &object = add_object(name, {});
    for (const Face &face : solid_of({name, 0, 0}).faces)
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
        std::vector<uint32_t> copy(pixels, pixels + wide * high);
        cairo_surface_t *const from =
            cairo_image_surface_create_for_data(reinterpret_cast<uint8_t *>(copy.data()), CAIRO_FORMAT_RGB24,
                                                wide, high, wide * int(sizeof *pixels));
        cairo_identity_matrix(c);
        cairo_scale(c, double(to_wide) / wide, double(to_high) / high);
        cairo_set_source_surface(c, from, 0, 0);
        cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_PAD);
        cairo_paint(c);
        cairo_surface_finish(from);
        cairo_surface_destroy(from);
    });
}

Bytes textures(const Set &set) {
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
    const auto set = std::ranges::find(kSets, name.substr(0, name.find('.')), &Set::name);
    if (set == std::end(kSets))
        refuse("there is no such set");
    return name.ends_with(".XTS") ? textures(*set) : px3_file(Builder(*set).model);
}
