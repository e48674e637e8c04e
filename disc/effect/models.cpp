// EFFOBJ.PX3: the models that all effects share.
#include "disc/effect/kit.h"
#include <cmath>

namespace {

// A thin core in a wider, fainter sheath, from the nozzle along -z. QUIR's are four-edged needles.
Solid needle_flame(double radius, double length) {
    return sleeve(4, {{radius * .7, 0}, {radius, -length * .12}, {0, -length}}, faint(kQuirLamp, .26))
        .add(sleeve(4, {{radius * .4, 0}, {0, -length * .5}}, faint(kWhite, .4)));
}

// VORX's are a row of beads in one long plume.
Solid bead_flame(double radius, double length) {
    Solid flame = sleeve(8, {{radius * .6, 0}, {radius * .9, -length * .12}, {0, -length}}, faint(kFire, .35))
                      .add(sleeve(8, {{radius * .45, 0}, {0, -length * .5}}, faint(kFlash, .4)));
    double z = 0;
    for (const double part : {.34, .26, .18}) {
        const double r = radius * part * 1.9, next = z - length * part;
        flame.add(sleeve(8, {{r * .6, z}, {r, std::lerp(z, next, .35)}, {r * .5, next}}, faint(kFire, .3)));
        z = next;
    }
    return flame;
}

Solid flat(const Solid &upright) {
    return upright.turn('x', 90);
}

// It lies a little above the ground, which would hide it otherwise.
Solid print(const std::vector<Points> &pads) {
    Solid sole;
    for (const Points &pad : pads) {
        Ring corners;
        for (const Point &p : pad)
            corners.push_back({p.x, -1.5, p.y});
        sole.add(corners, {0x242424});
    }
    return sole;
}

// Stars in three planes, so that it is one from every side.
Solid glint(double radius, Colour colour) {
    const Solid one = star(4, radius / 5, radius, colour);
    return flat(one).add(one).add(one.turn('y', 90));
}

// Light without an edge: all of it comes from the middle.
Px3Object fading(const Solid &solid) {
    Px3Object object = light(solid);
    for (Px3Triangle &triangle : object.translucent)
        for (Px3Corner &c : triangle.corner)
            if (std::hypot(c.x, c.y, c.z) > .1)
                c.rgba[3] = 0;
    return object;
}

Solid shard(Colour colour) {
    return hull({{-4, 0, -2}, {3.5, .4, -3}, {2, -.2, 4}, {-2, .3, 2}, {0, -1.6, 0}, {.5, 1.2, -.5}}, colour);
}

Models effect_models() {
    Models m{};
    m[MODEL_FLAME_QUIR] = light(needle_flame(4, 38));
    m[MODEL_FLAME_JOW] = light(needle_flame(4, 32));
    m[MODEL_FLAME_BUQ] = light(needle_flame(5, 30));
    m[MODEL_FLAME_HAMMER] = light(needle_flame(3, 22));
    m[MODEL_FLAME_FOD] = light(needle_flame(34, 300));
    m[MODEL_FLAME_JET] = light(needle_flame(6, 70));
    m[MODEL_FLAME_VORX] = light(bead_flame(9, 46));
    m[MODEL_FLAME_RUX] = light(bead_flame(60, 420));

    m[MODEL_EYE_FLASH] = light(glint(14, faint(kQuirLamp, .45)));
    m[MODEL_VYRE] = light(glint(30, faint(kWhite, .7)));
    m[MODEL_FOOTPRINT] = light(
        print({{{0, -26}, {11, -8}, {9, 2}, {-9, 2}, {-11, -8}}, {{-9, 5}, {9, 5}, {6, 18}, {-6, 18}}}));
    m[MODEL_CLAW_PRINT] = light(print({{{0, -30}, {5, -6}, {-5, -6}},
                                       {{22, -16}, {10, 3}, {6, -5}},
                                       {{-22, -16}, {-6, -5}, {-10, 3}},
                                       {{-7, -3}, {7, -3}, {0, 20}}}));

    m[MODEL_GLOW] = fading(star(4, 5, 25, kWhite).add(annulus(16, 0, 16, kWhite)));
    m[MODEL_RING] = light(annulus(12, 5.3, 6, faint(kWhite, .3)));
    m[MODEL_SHOCK_RING] =
        light(flat(annulus(16, 3.6, 4, faint(kWhite, .55)).add(annulus(16, 3.1, 3.3, faint(kWhite, .25)))));
    m[MODEL_RIPPLE] = light(flat(annulus(12, 37, 40, faint(kFoam, .3))));

    m[MODEL_SUN] = light(annulus(16, 0, 15, faint(kFlash, .9)).add(annulus(16, 17, 19, faint(kFlash, .25))));
    m[MODEL_LENS_SPOT] = light(annulus(12, 38, 40, faint(kFlash, .1)));
    m[MODEL_LENS_SPOT + 1] = light(annulus(4, 0, 12, faint(kWhite, .16)));
    m[MODEL_LENS_SPOT + 2] = light(annulus(8, 0, 12, faint(kVorxLamp, .1)));
    m[MODEL_LENS_SPOT + 3] = light(annulus(12, 0, 14, faint(kQuirLamp, .05)));
    m[MODEL_LENS_SPOT + 4] = light(annulus(4, 0, 2.5, faint(kWhite, .06)));

    m[MODEL_DEBRIS] = body(shard(mix(kSoot, kVorxJoint, .5)).scale(1.5, 1.5, 1.5));
    m[MODEL_SHARD] = body(shard(kSmoke).scale(3, 3, 3));
    m[MODEL_FIREBALL] = light(sleeve(8, {{0, -10}, {7, -7}, {10, 0}, {7, 7}, {0, 10}}, faint(kFire, .4)));

    add_weapon_models(m);
    return m;
}

} // namespace

Bytes make(const std::string &) {
    const Models models = effect_models();
    MATRIX origin;
    sceVu0UnitMatrix(origin);
    return px3_file({"EFFOBJ", {kPlainTexture}, {{"origin", -1, origin}}, {models.begin(), models.end()}});
}
