// The models, textures and particle lists that only weapons use.
#include "disc/effect/kit.h"

void add_weapon_models(Models &) {}
void add_weapon_textures(std::vector<Texture> &) {}
void add_weapon_particles(ParticleLists &) {}
