// The machines that the disc has models of.
#pragma once
#include "disc/shape/model.h"

Model tav();
Model yw2();

// By the model's name, which begins with its unit's.
Model &set_apart(Model &model);
