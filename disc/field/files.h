// From a field to its files (prg/gm/field/field_file.h).
#pragma once
#include "disc/field/field.h"
#include "disc/shape/px3file.h"
#include "prg/gm/field/field_writer.h"

namespace kit {

// Enters tiles and plates, and returns the model of the tiles.
Px3Model write_ground(const Field &field, FieldWriter &tables);

// Enters kinds, meshes, objects and field units.
struct Buildings {
    Px3Model model;
    std::vector<int32_t> breaks; // the sequence of each of its objects
};
Buildings write_objects(const Field &field, FieldWriter &tables);
Bytes pattern_textures();

Px3Model sky_model(const Field &field, int weather);
Bytes sky_textures(const Field &field, int weather);

Bytes picture_from_above(const Field &field); // a PNG file
Bytes scenery_file(const Field &field);       // scenery.h

// What the writers share.

// A white texture. What has it can be twice as bright as a plain face.
constexpr char kWhiteTexture[] = "FWHITE";

// All patterns' textures; pattern n is a model's image 1 + n.
std::vector<std::string> pattern_keys();
Painting pattern_picture(Pattern pattern, int size = 0); // of its own size, unless one is given
// The picture of lit windows has so many of them each way. Its wall is dimmed, and its faces are brighter by
// as much.
constexpr int kLitAcross = 4;
constexpr double kLitWall = .55;

// The sky's texture is kSkyWide pixels wide; its picture has `fine` pixels for each of those.
constexpr int kSkyWide = 512;
Painting sky_picture(const Field &field, int weather, int fine, Colour far); // `far` lies at the horizon
double sky_row(double elevation); // of the texture, for so many degrees
Colour fog(const ISH_ENV &env);

// How bright level ground is in an environment: red, green, blue.
Vec daylight(const ISH_ENV &env);
// Corners without a texture have their full colour at 255, those with one at 128.
Px3Corner corner(Vec at, Vec normal, Colour colour, double full);
// A model whose objects hang on one joint. Its texture 0 is in no set, so what has it is drawn plain.
Px3Model flat_model(const std::string &name, const std::vector<std::string> &textures);

} // namespace kit
