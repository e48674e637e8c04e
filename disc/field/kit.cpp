// Bodies, and what is left of them when they break.
#include "disc/field/kit.h"
#include <algorithm>
#include <cmath>

namespace kit {

double Dice::operator()(double from, double to) {
    uint32_t h = state += 0x9E3779B9;
    h = (h ^ h >> 16) * 0x21F0AAAD;
    h = (h ^ h >> 15) * 0x735A2D97;
    return from + (to - from) * (h ^ h >> 15) / 0x1p32;
}

Body &Body::add(const Solid &solid, Pattern pattern) {
    pieces.push_back({solid, pattern, true});
    return *this;
}

Body &Body::trim(const Solid &solid, Pattern pattern) {
    pieces.push_back({solid, pattern, false});
    return *this;
}

Body &Body::add(const Body &other) {
    pieces.insert(pieces.end(), other.pieces.begin(), other.pieces.end());
    return *this;
}

static Body each_piece(Body body, auto change) {
    for (Body::Piece &piece : body.pieces)
        change(piece);
    return body;
}

Body Body::move(double x, double y, double z) const {
    return each_piece(*this, [&](Piece &p) { p.solid = p.solid.move(x, y, z); });
}

Body Body::turn(char axis, double degrees) const {
    return each_piece(*this, [&](Piece &p) { p.solid = p.solid.turn(axis, degrees); });
}

Body Body::scale(double x, double y, double z) const {
    return each_piece(*this, [&](Piece &p) { p.solid = p.solid.scale(x, y, z); });
}

Body Body::both() const {
    return Body(*this).add(scale(-1, 1, 1));
}

Body Body::passable() const {
    return each_piece(*this, [](Piece &p) { p.main = false; });
}

Body::Box Body::box() const {
    const bool any_main = std::ranges::any_of(pieces, &Piece::main);
    Box box = {{1e9, 1e9, 1e9}, {-1e9, -1e9, -1e9}};
    for (const Piece &piece : pieces)
        if (piece.main || !any_main)
            for (const Face &face : piece.solid.faces)
                for (const Vec v : face.corners) {
                    box.low = {std::min(box.low.x, v.x), std::min(box.low.y, v.y), std::min(box.low.z, v.z)};
                    box.high = {std::max(box.high.x, v.x), std::max(box.high.y, v.y),
                                std::max(box.high.z, v.z)};
                }
    return box;
}

double Body::Box::reach() const {
    return std::hypot(std::max(-low.x, high.x), std::max(-low.z, high.z));
}

Kind Kind::known_as(const char *its_tag, int its_number, Target its_target) const {
    Kind known = *this;
    known.tag = its_tag, known.number = its_number, known.target = its_target;
    return known;
}

Kind Kind::lasting(std::vector<int> points) const {
    Kind other = *this;
    other.hit_points = std::move(points);
    return other;
}

Kind Kind::seen(int to) const {
    Kind other = *this;
    other.seen_to = to;
    return other;
}

Kind Kind::lit() const {
    Kind other = *this;
    for (Body::Piece &piece : other.states[0].pieces)
        if (piece.pattern == kWindows || piece.pattern == kRibbons)
            piece.pattern = kLitWindows;
    return other;
}

Kind Kind::scaled(double by) const {
    Kind other = *this;
    for (Body &body : other.states)
        body = body.scale(by);
    return other;
}

constexpr Colour kSoot{0x2E2D2B};

Body rubble(const Body &building) {
    const auto [low, high] = building.box();
    const Vec middle = {(low.x + high.x) / 2, 0, (low.z + high.z) / 2};
    const double x = (high.x - low.x) / 2, z = (high.z - low.z) / 2;
    const double top = std::min({3.2, .3 * x, .3 * z, .3 * high.y});
    const Colour stone = mix(building.pieces[0].solid.faces[0].colour, kSoot, .22);
    Dice dice(uint32_t(x * 97 + z * 13 + high.y));

    std::vector<Ring> rings(2);
    for (const Vec corner :
         Ring{{-1, 0, 1}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {1, 0, -1}, {0, 0, -1}, {-1, 0, -1}, {-1, 0, 0}}) {
        const Vec out = {corner.x * x, 0, corner.z * z};
        rings[0].push_back(out * dice(.9, 1));
        rings[1].push_back(out * dice(.35, .55) + Vec{0, top * dice(.5, .9), 0});
    }
    rings.push_back(Ring(8, {0, top, 0}));
    Body heap;
    heap.add(loft(rings, {stone, mix(stone, kSoot, .25)}));

    // Corners still stand, and slabs stick out.
    const double stump = std::min(7., .45 * high.y), reach = std::min({x, z, 9.});
    for (const double side : {-1, 1}) {
        const Vec at = {side * .85 * x, 0, side * (dice() < .5 ? -.85 : .85) * z};
        heap.trim(hull({at, at + Vec{-side * reach, 0, 0}, at + Vec{0, 0, at.z > 0 ? -reach : reach},
                        at + Vec{0, stump * dice(.6, 1), 0}},
                       mix(stone, kWhite, .08)));
    }
    for (int i = 0; i < 3; i++) {
        const Solid slab = block({-.3 * reach, 0, -.4 * reach}, {.3 * reach, .5, .4 * reach}, kDark);
        const Solid tilted = slab.turn('x', dice(15, 40));
        const Solid turned = tilted.turn('y', dice(0, 360));
        heap.trim(turned.move(Vec{dice(-.5, .5) * x, .8 * top, dice(-.5, .5) * z}));
    }
    return heap.move(middle.x, 0, middle.z);
}

Body burnt(const Body &machine) {
    Dice dice(1);
    return each_piece(machine, [&](Body::Piece &piece) {
        for (Face &face : piece.solid.faces) {
            face.colour = mix(face.colour, kSoot, face.lamp ? 1 : dice(.68, .92));
            face.lamp = false;
        }
    });
}

Body wreck(const Body &machine) {
    return burnt(machine).scale(1.04, .6, 1).turn('z', 7).turn('x', 3);
}

Kind building(const Body &whole, int hit_points) {
    return {kCollapses, {whole, rubble(whole)}, {hit_points}};
}

Kind falling(const Body &whole, int seen_to) {
    const Body::Box box = whole.box();
    const double thick = std::min(box.high.z - box.low.z, 2.);
    return {
        kFalls, {whole, whole.passable().scale(1, 1, .6).turn('x', 86).move(0, thick / 4, 0)}, {1}, seen_to};
}

Kind fixture(const Body &whole, int seen_to) {
    return {kLasts, {whole}, {}, seen_to};
}

Solid furnace_glow(double radius, int sides, double from, double to) {
    constexpr Colour kEmber{0xE8822E};
    const double x = .95 * radius * std::sin(M_PI / sides), out = radius * (std::cos(M_PI / sides) + .02);
    Solid all;
    for (int i = 0; i < sides; i++)
        all.add(Solid{}
                    .add({{-x, from, out}, {x, from, out}, {x, to, out}, {-x, to, out}}, kEmber, true)
                    .turn('y', 360. * i / sides));
    return all;
}

} // namespace kit
