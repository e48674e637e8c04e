// From a field to its scenery, by way of the models that the game draws.
#include "disc/field/scenery.h"
#include "disc/field/files.h"
#include "disc/shape/model.h"

namespace kit {
namespace {

constexpr float kMetres = 1 / kUnitsPerMetre;

// Gives a piece for each of the model's objects, which has no place yet.
std::vector<Scenery::Piece> add_triangles(Scenery &scenery, const Px3Model &model, bool white_is_lamp) {
    std::vector<Scenery::Piece> pieces;
    for (const Px3Object &object : model.objects) {
        Scenery::Piece piece = {};
        piece.first = uint32_t(scenery.triangles.size()), piece.triangles = uint32_t(object.opaque.size());
        for (const Px3Triangle &from : object.opaque) {
            Scenery::Triangle to = {{}, {}, std::max(from.image - 1, 0), white_is_lamp && from.image == 1};
            for (int i = 0; const Px3Corner &c : from.corner) {
                to.corner[i++] = {c.x * kMetres, -c.y * kMetres, c.z * kMetres, c.s, c.t};
                piece.reach = std::max(piece.reach, std::hypot(c.x, c.z) * kMetres);
                for (int k = 0; k < 3; k++)
                    to.colour[k] += c.rgba[k] / (from.image ? 128.f : 255.f) / 3;
            }
            scenery.triangles.push_back(to);
        }
        pieces.push_back(piece);
    }
    return pieces;
}

void add_pieces(Scenery &scenery, const Field &field) {
    FieldWriter tables;
    const auto tiles = add_triangles(scenery, write_ground(field, tables), false);
    const auto models = add_triangles(scenery, write_objects(field, tables).model, true);
    const auto put = [&](Scenery::Piece piece, float x, float y, float z, float heading, bool stands) {
        piece.x = x * kMetres, piece.y = -y * kMetres, piece.z = z * kMetres;
        piece.heading = heading, piece.stands = stands;
        scenery.pieces.push_back(piece);
    };
    for (int i = 0; const FIELD_PLATE &plate : tables.plates) {
        const auto [z, x] = std::div(i++, field.stage.field.plates_x);
        if (!(plate.flg & (kPlateNoGround | kPlateHidden)))
            put(tiles[size_t(plate.ofs)], (float(x) + .5f) * kPlateSize, float(plate.ypos),
                (float(z) + .5f) * kPlateSize, float(-M_PI / 2 * (plate.flg & kPlateTurns)), false);
    }
    for (const FIELD_OBJECT &object : tables.objects) {
        const int shown = tables.kinds[object.id].disp[0];
        if (!(object.attr & kObjTemplate))
            put(models[size_t(shown)], object.pos[0], object.pos[1], object.pos[2], object.ang[1],
                !std::ranges::count(field.stage.field.water, shown, &ISH_WATER::disp));
    }
}

const uint32_t *pixels(const Painting &picture) {
    return reinterpret_cast<const uint32_t *>(cairo_image_surface_get_data(picture.surface.get()));
}

void add_weather(Scenery &scenery, const Field &field, int number) {
    constexpr int kFine = Scenery::kSkyWide / kSkyWide;
    const ISH_ENV &env = field.stage.field.ish_stage_env[size_t(number)];
    Scenery::Weather &weather = scenery.weathers.emplace_back();
    const Vec light = daylight(env);
    weather.daylight[0] = float(light.x), weather.daylight[1] = float(light.y);
    weather.daylight[2] = float(light.z);
    weather.fog_from = float(env.fog_nf[0]) * kMetres, weather.fog_to = float(env.fog_nf[1]) * kMetres;
    weather.fog = fog(env).rgb;
    if (!field.stage.field.has_sky) {
        for (auto &row : weather.sky)
            std::ranges::fill(row, weather.fog);
        return;
    }
    const Painting sky = sky_picture(field, number, kFine, fog(env));
    for (int up = 0; up < Scenery::kSkyHigh; up++) {
        const double elevation = std::atan(Scenery::kSkySlope * up / Scenery::kSkyHigh) * 180 / M_PI;
        std::copy_n(pixels(sky) + int(kFine * sky_row(elevation)) * sky.width, sky.width, weather.sky[up]);
    }
}

} // namespace

Bytes scenery_file(const Field &field) {
    Scenery scenery;
    const int across = field.stage.field.plates_x * kPlateCells + 1;
    scenery.grid = {{across, kCellSize * kMetres}};
    for (int n = 0; n <= field.stage.field.plates_z * kPlateCells; n++)
        for (int m = 0; m < across; m++)
            scenery.heights.push_back(float(field.corner(m, n)) * kMetres);
    add_pieces(scenery, field);
    for (int i = 0; i < kPatterns; i++)
        std::memcpy(&scenery.patterns.emplace_back(),
                    pixels(pattern_picture(Pattern(i), Scenery::kPatternSize)), sizeof(Scenery::Pattern));
    for (size_t i = 0; i < field.stage.field.ish_stage_env.size(); i++)
        add_weather(scenery, field, int(i));

    Bytes file;
    const auto write = [&](const void *from, size_t size) {
        file.insert(file.end(), static_cast<const uint8_t *>(from),
                    static_cast<const uint8_t *>(from) + size);
    };
    scenery.each_table([&](const auto &table) {
        const uint64_t entries = table.size();
        write(&entries, sizeof entries);
        write(table.data(), entries * sizeof table[0]);
    });
    return file;
}

} // namespace kit
