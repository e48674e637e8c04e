// Models, textures, motions and patterns of the units.
#include "disc/motion/walker.h"
#include "disc/units/machines.h"
#include "disc/units/roster.h"
#include "prg/tl/tik_units.h"
#include <algorithm>

// How far a machine has to come down to be in the middle of the model viewer's field, in metres.
static double to_the_middle(const Model &model) {
    constexpr double kBelowOrigin = 2.2;
    double height = 0;
    for (const Face &face : model.posed().faces)
        for (const Vec &corner : face.corners)
            height = std::max(height, corner.y);
    for (int i = 0; i < kUnits; i++)
        if (model.name.starts_with(kRoster[i].name))
            return height / 2 + kBelowOrigin - ikgWZ[i].initPosition_Y / kUnitsPerMetre;
    return 0; // The viewer doesn't show it.
}

Bytes make(const std::string &file) {
    const std::string name = file.substr(0, file.find('.'));
    if (file.ends_with(".XTS"))
        return model_textures(name);
    const Walker walker = machine_type(name);
    const Px3Model game = game_model(walker.model, walker.numbers);
    if (file.ends_with(".PX3"))
        return px3_file(game);
    const Animation animation = animate(walker, game, to_the_middle(walker.model));
    return file.ends_with(".CRA") ? animation.motions : animation.patterns;
}
