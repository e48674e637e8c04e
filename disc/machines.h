// The machines that the disc has models of.
#pragma once
#include "disc/model.h"

Model tav();
Model yw2();
