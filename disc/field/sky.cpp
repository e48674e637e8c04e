// Skies. The game hangs four flat panels before the camera and slides their picture as it turns; these are
// bent so that they come to be a ball around it, which has no edge wherever one looks. From the horizon down
// it has the colour of the farthest ground, so that the end of the view isn't seen.
#include "disc/field/files.h"
#include "disc/paint/texture.h"

namespace kit {

constexpr int kWide = kSkyWide, kHigh = 128;
constexpr double kPainted = 40; // degrees up from the horizon; above it the sky is plain
constexpr char kKey[] = "FSKY";

// The picture's rows lie closer towards the horizon, where the ridges are.
double sky_row(double elevation) {
    constexpr double kBend = 9;
    return kHigh - 2 - (kHigh - 4) * std::log1p(elevation / kBend) / std::log1p(kPainted / kBend);
}

Colour fog(const ISH_ENV &env) {
    return {uint32_t(env.fog_col[0] << 16 | env.fog_col[1] << 8 | env.fog_col[2])};
}

// The ground that most of the play area has, as it is drawn where the view ends.
static Colour farthest_ground(const Field &field, int weather) {
    const ISH_ENV &env = field.stage.field.ish_stage_env[size_t(weather)];
    const ISH_AREA &area = field.stage.field.ish_area_work_tbl[0][0];
    std::vector<int> plates(field.surfaces.size());
    for (double z = area.z_min; z < area.z_max; z += kPlateSize)
        for (double x = area.x_min; x < area.x_max; x += kPlateSize)
            plates[size_t(field.surface({x, z}))]++;
    const Surface &usual = field.surfaces[size_t(std::ranges::max_element(plates) - plates.begin())];
    const uint32_t own = mix(usual.dark, usual.light, .5).rgb;
    const Vec light = daylight(env) * usual.glare;
    const auto lit = [&](int shift, double by) {
        return uint32_t(std::min((own >> shift & 255) * by, 255.)) << shift;
    };
    const double end = env.depth * std::cos(env.pers * M_PI / 360) + kPlateSize / 2;
    return mix({lit(16, light.x) | lit(8, light.y) | lit(0, light.z)}, fog(env),
               std::clamp((end - env.fog_nf[0]) / (env.fog_nf[1] - env.fog_nf[0]), 0., 1.));
}

static Colour air(const Sky &sky, double elevation) {
    return mix(sky.horizon, sky.zenith, (1 - std::exp(-elevation / 16)) / (1 - std::exp(-kPainted / 16)));
}

static void paint_clouds(cairo_t *c, const Sky &sky, Dice &dice) {
    for (int i = 0; i < sky.clouds; i++) {
        const double up = 5 + 27 * std::pow(dice(), 1.5), half = dice(35, 120),
                     thick = .2 + up * dice(.015, .06);
        const double middle = std::fmod(i * kWide * .382, kWide), lean = dice(-.4, .4);
        for (const double x : {middle - kWide, middle, middle + kWide}) {
            Points lens;
            for (int k = 0; k < 24; k++) {
                const double t = std::cos(k * M_PI / 12), bulge = (1 - t * t) * (1 + lean * t);
                lens.push_back({x + half * t, sky_row(up + thick * bulge * (k < 12 ? 1 : -.45))});
            }
            shape(c, lens, faint(sky.cloud, .36));
        }
    }
}

// Behind the hills something burns: a column of smoke that leans with the wind, in the facets of all smoke.
// At night its foot glows.
static void paint_fire(cairo_t *c, const Sky &sky, double x, double degree, Dice &dice) {
    constexpr int kPuffs = 11;
    const double tall = dice(6, 17), stout = dice(.7, 1.5), lean = dice(3, 13);
    const Colour soot = mix({0x2E3236}, sky.horizon, sky.stars ? .35 : .42);
    for (int i = 6; sky.stars && i > 0; i--) {
        const double half = 1.3 * i * degree, high = .8 * i;
        shape(c,
              {{x - half, sky_row(0)},
               {x - half * .6, sky_row(high * .7)},
               {x, sky_row(high)},
               {x + half * .6, sky_row(high * .7)},
               {x + half, sky_row(0)}},
              faint({0xFF9A3C}, .11));
    }
    for (int i = 0; i < kPuffs; i++) {
        const double t = double(i) / (kPuffs - 1), up = .4 + t * tall,
                     size = stout * (.5 + t * dice(1.5, 2.7));
        Points puff;
        for (int k = 0; k < 7; k++) {
            const double a = 2 * M_PI * (k + dice(0, .5)) / 7;
            puff.push_back({x + (lean * t * t + size * std::cos(a)) * degree,
                            sky_row(std::max(0., up + size * .8 * std::sin(a)))});
        }
        const double thick = .8 - .5 * t;
        shape(c, puff, faint(soot, thick));
        puff.resize(4); // the side that the sky lights
        shape(c, puff, faint(mix(soot, sky.horizon, .35), thick * .6));
    }
}

static void paint_ridge(cairo_t *c, const Sky &sky, double high, Colour top, Colour foot, Dice &dice) {
    const double phase = dice(0, 7);
    const auto height = [&](double x) { // its long waves come round with the picture
        const double a = 2 * M_PI * x / kWide,
                     range = .62 + .16 * std::sin(a + phase) + .1 * std::sin(3 * a - 2 * phase);
        if (sky.ridges == Sky::kTables)
            return dice() < .45 ? dice(.6, 1) : dice(.12, .25);
        return range + (sky.ridges == Sky::kPeaks ? .2 : .1) * dice(-1, 1);
    };
    Points outline = {{0, kHigh}, {0, sky_row(high * height(0))}};
    const double first = outline.back().y;
    for (double x = 0; (x += dice(14, sky.ridges == Sky::kPeaks ? 26 : 50)) < kWide - 12;) {
        if (sky.ridges == Sky::kTables)
            outline.push_back({x - dice(4, 10), outline.back().y});
        outline.push_back({x, sky_row(high * height(x))});
    }
    outline.insert(outline.end(), {{kWide, first}, {kWide, kHigh}});
    for (int y = 0; y < kHigh; y++) {
        cairo_save(c);
        cairo_rectangle(c, 0, y, kWide, 1);
        cairo_clip(c);
        shape(c, outline, mix(foot, top, ease(sky_row(0), sky_row(high * .6), y)));
        cairo_restore(c);
    }
}

Painting sky_picture(const Field &field, int weather, int fine, Colour far) {
    const Sky &sky = field.skies.at(size_t(weather));
    Dice dice(uint32_t(field.stage.number));
    return paint(fine * kWide, fine * kHigh, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_scale(c, fine, fine);
        box(c, 0, 0, kWide, kHigh, sky.zenith);
        for (double up = kPainted; up > 0; up -= .1)
            box(c, 0, std::floor(fine * sky_row(up)) / fine, kWide, kHigh, air(sky, up));
        const double high = sky.ridge_height;
        paint_clouds(c, sky, dice);
        for (int i = 0; sky.stars && i < 50;
             i++) { // higher up, the rows are so high that they would be streaks
            const Point at = {std::floor(dice(0, kWide)), std::floor(sky_row(dice(2, 15)))};
            box(c, at.x, at.y, 1. / fine, 1. / fine, faint(kWhite, dice(.15, .6)));
        }
        const double degree = kWide * field.stage.field.ish_stage_env[size_t(weather)].sky.loop / 360.;
        Dice chance(uint32_t(70 + 10 * weather + field.stage.number)); // the clouds have theirs
        for (int i = 0; i < sky.fires; i++)
            paint_fire(c, sky, kWide * (i + chance(.2, .8)) / sky.fires, degree, chance);
        paint_ridge(c, sky, high, mix(sky.ridge, sky.horizon, .4), far, dice);
        paint_ridge(c, sky, high * .55, sky.ridge, far, dice);
    });
}

Bytes sky_textures(const Field &field, int weather) {
    return texture_set({{kKey, 8, sky_picture(field, weather, 1, farthest_ground(field, weather))}});
}

Px3Model sky_model(const Field &field, int weather) {
    constexpr double kRadius = 10500; // from the highest ceiling, all of it is nearer than the far plane
    constexpr double kElevations[] = {-90, -45, -15, 0, 2, 5, 9, 14, 21, 30, kPainted, 60, 90};
    constexpr int kSlices = 10;
    const ISH_ENV &env = field.stage.field.ish_stage_env[size_t(weather)];
    const ISH_AREA &area = field.stage.field.ish_area_work_tbl[0][0];
    const double eye = field.height({(area.x_min + area.x_max) / 2, (area.z_min + area.z_max) / 2}) + 100;
    const double dx = M_PI * env.sky.depth / (kSkyPanelWidth * env.sky.loop), tilt = env.sky.deg * M_PI / 180;
    const Colour far = farthest_ground(field, weather);

    Px3Model model = flat_model("SKY", {kKey});
    model.objects.resize(kSkyObjects);
    for (int panel = 0; panel < kSkyPanels; panel++)
        for (int slice = 0; slice < kSlices; slice++)
            for (size_t ring = 1; ring < std::size(kElevations); ring++) {
                const double low = kElevations[ring - 1], high = kElevations[ring];
                const bool painted = low >= 0 && high <= kPainted;
                const Colour colour = painted   ? Colour{0xFFFFFF}
                                      : low < 0 ? far
                                                : field.skies.at(size_t(weather)).zenith;
                const auto at = [&](int side, double elevation) {
                    const double a = (panel - 2 + double(slice + side) / kSlices) * M_PI / 2,
                                 e = elevation * M_PI / 180;
                    const Vec on_ball =
                        Vec{std::sin(a) * std::cos(e), -std::sin(e), std::cos(a) * std::cos(e)} * kRadius;
                    const Vec v =
                        on_ball - Vec{kSkyPanelWidth * dx * (panel - 2), env.sky.height + eye, env.sky.depth};
                    const Vec in_panel = {v.x / dx, v.y * std::cos(tilt) + v.z * std::sin(tilt),
                                          (v.z * std::cos(tilt) - v.y * std::sin(tilt)) / env.sky.dy};
                    Px3Corner c = corner(in_panel, {}, colour, painted ? 128 : 255);
                    if (painted)
                        c.s = float(a * env.sky.loop / M_PI + 4), c.t = float(sky_row(elevation) / kHigh);
                    return c;
                };
                std::vector<Px3Triangle> &triangles = model.objects[size_t(panel)].opaque;
                triangles.push_back({{at(0, low), at(1, low), at(1, high)}, painted, true});
                triangles.push_back({{at(0, low), at(1, high), at(0, high)}, painted, true});
            }
    return model;
}

} // namespace kit
