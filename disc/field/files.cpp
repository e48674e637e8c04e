/*
 * Turns a built field into the bytes of whichever stage file is asked for by name. Each request
 * builds its model or tables anew from the const Field, so nothing is kept between calls. The
 * helpers above it supply light, vertices and an empty model to build on.
 */
#include "disc/field/files.h"
#include "disc/field/checks.h"
#include <cstring>

namespace kit {

// Light on level ground: the lamp counts by the sine of its pitch, so -90 degrees gives all of it.
Vec daylight(const ISH_ENV &env) {
    constexpr double kBrightest = 1.1; // the game dims what would be brighter
    double light[3], most = kBrightest;
    for (int i = 0; i < 3; i++) {
        light[i] = env.light_amb[i] + env.light_col[0][i] * std::sin(-env.light_dir[0][0] * M_PI / 180);
        most = std::max<double>(most, env.light_amb[i] + env.light_col[0][i]);
    }
    // One factor for all three keeps the hue. A full sum of 2.2 halves them; below kBrightest
    // nothing changes.
    return Vec{light[0], light[1], light[2]} * (kBrightest / most);
}

Px3Corner corner(Vec at, Vec normal, Colour colour, double full) {
    Px3Corner c = {float(at.x), float(at.y), float(at.z), float(normal.x), float(normal.y), float(normal.z)};
    // A channel of 255 becomes `full`, and more than 255 is cut off.
    for (int i = 0; i < 3; i++)
        c.rgba[i] = uint8_t(std::min(255l, std::lround((colour.rgb >> (16 - 8 * i) & 255) * full / 255)));
    c.rgba[3] = uint8_t(std::lround(colour.alpha * 128));
    return c;
}

Px3Model flat_model(const std::string &name, const std::vector<std::string> &textures) {
    Px3Model model = {
        name, {"NO TEXTURE"}, {{"", -1, {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}}}}, {}};
    // Image 0 is taken, so the first of `textures` is number 1.
    model.images.insert(model.images.end(), textures.begin(), textures.end());
    return model;
}

static Bytes break_table(const std::vector<int32_t> &breaks) {
    std::vector<int32_t> words = {int32_t(breaks.size()), 0};
    words.insert(words.end(), breaks.begin(), breaks.end());
    const auto *first = reinterpret_cast<const uint8_t *>(words.data());
    return {first, first + 4 * words.size()};
}

Bytes Field::file(const std::string &name) const {
    if (name.ends_with(".png"))
        return picture_from_above(*this);
    if (name.starts_with("SCENERY"))
        return scenery_file(*this);
    // Has to come before the general test for .XTS, which would catch the sky's textures too.
    if (name.starts_with("SKY")) {
        const int weather = name[5] == '_' ? name[6] - '0' : 0;
        return name.ends_with(".XTS") ? sky_textures(*this, weather) : px3_file(sky_model(*this, weather));
    }
    if (name.ends_with(".XTS"))
        return pattern_textures();

    // For a model alone, what is written here is dropped.
    FieldWriter tables;
    if (name.starts_with("GMAP"))
        return px3_file(write_ground(*this, tables));
    const Buildings buildings = write_objects(*this, tables);
    if (name.starts_with("BMAP"))
        return px3_file(buildings.model);
    if (name.starts_with("EVP"))
        return break_table(buildings.breaks);
    const Px3Model ground = write_ground(*this, tables);
    check_field(stage, routes, tables, ground, buildings.model);
    return tables.file();
}

} // namespace kit
