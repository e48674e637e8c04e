// Models and textures of the units.
#include "disc/machines.h"

Bytes make(const std::string &file) {
    const std::string name = file.substr(0, file.find('.'));
    if (file.ends_with(".XTS"))
        return model_textures(name);
    Model m = name.starts_with("TAV") ? tav() : yw2();
    m.name = name;
    return px3_file(game_model(m));
}
