// Writes motion and pattern files. prg/ima/cra.h and ptn.h describe them.
#pragma once
#include "disc/make/recipe.h"
#include "prg/ima/cra.h"
#include "prg/ima/ptn.h"

struct KeyCurve {
    int joint;
    uint8_t attr;
    std::vector<DATA_LINEAR32_3> keys; // Curves that are alike are written once.
    uint8_t order = kXYZ;
    uint8_t valid = 1;
    std::vector<DATA_BEZIER32_3> smooth = {}; // If there are any, they take the place of `keys`.
};
struct Action {
    float start, end;
    std::vector<KeyCurve> curves;
    std::vector<CR_EXPRESSION> expressions;
};
Bytes cra_file(const std::vector<Action> &actions);

using Timeline = std::vector<CR_PTN_EVENT>;
Bytes ptn_file(const std::vector<Timeline> &patterns);
