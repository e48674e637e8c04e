#include "disc/effect/kit.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

namespace {

// As the game counts a channel: 128 leaves a white texture as it is.
double channel(Colour colour, int c) {
    return c < 3 ? (colour.rgb >> (16 - 8 * c) & 255) * 128 / 255. : colour.alpha * 128;
}

void add_face(std::vector<Px3Triangle> &to, const Face &face, double shade) {
    const Vec n = face.normal();
    const auto corner = [&](Vec v) {
        Px3Corner c{float(v.x), float(v.y), float(v.z), float(n.x), float(n.y), float(n.z)};
        for (int i = 0; i < 4; i++)
            c.rgba[i] = uint8_t(std::lround(channel(face.colour, i) * (i < 3 ? shade : 1)));
        c.s = c.t = .5f;
        return c;
    };
    for (size_t i = 2; i < face.corners.size(); i++) {
        const Vec a = face.corners[0], b = face.corners[i - 1], c = face.corners[i],
                  area = cross(b - a, c - a);
        if (dot(area, area) > 1e-12)
            to.push_back({{corner(a), corner(b), corner(c)}, 0, true});
    }
}

Vec around(double turns, double radius, double z = 0) {
    return {radius * std::sin(2 * std::numbers::pi * turns), -radius * std::cos(2 * std::numbers::pi * turns),
            z};
}

void set(_MKRANDFVECTOR &range, std::initializer_list<Spread> components) {
    constexpr uint16_t kSteps = 255;
    for (int c = 0; const Spread &spread : components) {
        range.min[c] = float(spread.mid);
        range.rdmul[c] = float(spread.half / (kSteps / 2 + 1));
        range.rdlv[c++] = spread.half ? kSteps : 0;
    }
}

Spread operator*(Spread spread, double by) {
    return {spread.mid * by, spread.half * by};
}

// Births begin by a change, so that the first frame has no more of them than the others.
void append_pack(Bytes &file, const Pack &pack) {
    const double peak = channel(pack.colour, 3), first = pack.first_alpha * 128, loss = peak / pack.fall;
    if (pack.rise < 1 || pack.fall < 1 || first >= peak)
        refuse("a pack of particles would never begin to fade");
    const auto lost = [&](int c) {
        return (channel(pack.colour, c) - channel(pack.last_colour, c)) / (pack.rise + pack.fall);
    };
    const double gain = (peak - first) / pack.rise;
    _MKPTCLGRP01_PACK made;
    std::memset(static_cast<void *>(&made), 0,
                sizeof made); // its gaps too, so that the file is the same each time
    _MKPTCLGRP01 &grp = made.grp;
    grp.nptcl = pack.count;
    grp.init_func = pack.endless || pack.until ? PTCL_BORN_AGAIN : PTCL_BORN_ONCE;
    set(grp.ptcl_col, {channel(pack.colour, 0), channel(pack.colour, 1), channel(pack.colour, 2)});
    set(grp.ptcl_subcol, {lost(0), lost(1), lost(2)});
    set(grp.ptcl_spd, {pack.speed.x, pack.speed.y, pack.speed.z});
    set(grp.ptcl_pos, {pack.place.x, pack.place.y, pack.place.z});
    set(grp.ptcl_scl, {pack.size, pack.size * pack.tall});
    set(grp.ptcl_sclspd, {pack.grow * (1. / 3), pack.grow * (pack.tall / 3)});
    // They don't all go in the same frame.
    set(grp.ptcl_alph, {first, peak - gain / 2, gain, Spread{loss * 1.2, loss * .2}});
    set(grp.ptcl_addgrv, {0, pack.gravity});
    made.xt = pack.pictures;
    made.abr = uint32_t(pack.blend);
    made.tcnt = pack.of_ground;
    grp.count = ~0u; // no change is due when the group is made

    std::vector<_MKCHDAT> changes;
    const auto set_at = [&](int frame, int member, int value) {
        changes.push_back({frame, 1, member, 0, value, 0, {CH_EQU, CH_S32}, {}});
    };
    const int births = pack.per_frame ? pack.per_frame : pack.count;
    set_at(pack.delay, CH_PTCL_OFS, births);
    // All live equally long, so once they have been born apart they stay apart.
    for (int i = 1; pack.every > 1 && i < pack.count; i++) {
        set_at(pack.delay + (i - 1) * pack.every + 1, CH_PTCL_OFS, 0);
        set_at(pack.delay + i * pack.every, CH_PTCL_OFS, births);
    }
    if (pack.until)
        set_at(pack.until, CH_INIT_FUNC, PTCL_BORN_ONCE);
    changes.push_back(kNoMoreChanges);
    append(file, _MK_BLOCK_HEADER{uint32_t(sizeof made + changes.size() * sizeof(_MKCHDAT)), {}});
    append(file, made);
    for (const _MKCHDAT &change : changes)
        append(file, change);
}

} // namespace

Pack of_ground(Pack pack, double shade) {
    pack.colour.rgb = pack.last_colour.rgb = mix({0x000000}, {0xFFFFFF}, shade).rgb;
    pack.of_ground = true;
    return pack;
}

Px3Object light(const Solid &solid) {
    Px3Object object{"", 0, {}, {}};
    for (const Face &face : solid.faces)
        add_face(object.translucent, face, 1);
    return object;
}

Px3Object body(const Solid &solid) {
    Px3Object object{"", 0, {}, {}};
    for (const Face &face : solid.faces)
        add_face(object.opaque, face, face.lamp ? 1 : .72 + .28 * dot(face.normal(), unit({-.5, -.8, -.3})));
    return object;
}

Solid star(int points, double inner, double outer, Colour colour) {
    Solid made;
    for (int i = 0; i < points; i++)
        made.add({{},
                  around((i - .5) / points, inner),
                  around(double(i) / points, outer),
                  around((i + .5) / points, inner)},
                 colour);
    return made;
}

Solid annulus(int sides, double inner, double outer, Colour colour) {
    return sleeve(sides, {{inner, 0}, {outer, 0}}, colour);
}

Solid sleeve(int sides, const std::vector<Radius> &profile, Colour colour) {
    Solid made;
    for (size_t k = 1; k < profile.size(); k++)
        for (int i = 0; i < sides; i++) {
            const auto at = [&](int side, Radius ring) {
                return around(double(side) / sides, ring.r, ring.y);
            };
            made.add(
                {at(i, profile[k - 1]), at(i, profile[k]), at(i + 1, profile[k]), at(i + 1, profile[k - 1])},
                colour);
        }
    return made;
}

Texture sprite(const std::string &key, int pixels, const Draw &draw) {
    return {key, 4, paint(pixels, pixels, [&](cairo_t *c) {
                cairo_identity_matrix(c);
                cairo_translate(c, pixels / 2., pixels / 2.);
                cairo_scale(c, pixels / 2. - 2,
                            pixels / 2. - 2); // the rim stays empty, for the filter's sake
                draw(c);
            })};
}

Bytes particle_file(const ParticleLists &lists) {
    Bytes file;
    append(file, _MK_FILE_HEADER{0, uint32_t(lists.size()), {}});
    for (const auto &packs : lists) {
        append(file, _MK_BLOCK_HEADER{uint32_t(packs.size()), {}});
        for (const Pack &pack : packs)
            append_pack(file, pack);
    }
    return file;
}
