#include "disc/units/machines.h"
#include "disc/units/kit.h"
#include "disc/units/recipes.h"
#include <algorithm>
#include <cmath>

static const struct {
    WZ_MODEL model;
    Walker (*recipe)(Variant);
    Variant shown = {'A', '1'};
} kRecipes[] = {
    {WZM_TAV, quir::tav, {'C', '1'}},
    {WZM_JOW, quir::jow, {'B', '1'}},
    {WZM_BUQ, quir::buq, {'B', '1'}},
    {WZM_ZN, quir::zn},
    {WZM_JE2, quir::je2},
    {WZM_HUW, quir::huw},
    {WZM_XO1, quir::xo1},
    {WZM_QU1, quir::qu1},
    {WZM_YW1, vorx::yw1},
    {WZM_YW2, vorx::yw2},
    {WZM_YUB, vorx::yub, {'A', '2'}},
    {WZM_PUX, vorx::pux},
    {WZM_VEQ, vorx::veq},
    {WZM_KUX, vorx::kux},
    {WZM_FIK, vorx::fik},
    {WZM_WUF, vorx::wuf},
    {WZM_JIP, vorx::jip},
    {WZM_QOV, vorx::qov},
    {WZM_HEB, vorx::heb},
    {WZM_DWI, vorx::dwi},
    {WZM_YAZ, vorx::yaz},
};
static_assert(std::size(kRecipes) == std::size(kWzMachines));

Walker machine_type(const std::string &name) {
    for (const auto &[model, recipe, shown] : kRecipes) {
        const WZ_MACHINE &machine = GmWzMachine(model);
        if (!(name + "_").starts_with(machine.name))
            continue;
        Walker w = recipe(name.size() == 5 ? Variant{name[3], name[4]} : shown);
        w.model.name = name;
        finish(w, machine);
        return w;
    }
    refuse("there is no machine %s", name.c_str());
}

Solid machine_standing(const std::string &name) {
    return machine_type(name).model.posed();
}

Solid machine_within(const std::string &name, double height, double width) {
    const Solid solid = machine_standing(name);
    double k = 1;
    for (const Face &face : solid.faces)
        for (const Vec v : face.corners)
            k = std::max({k, v.y / height, 2 * std::abs(v.x) / width});
    return solid.scale(1 / k, 1 / k, 1 / k);
}

Solid machine_weapon(const std::string &name) {
    return machine_type(name).model["gun"];
}
