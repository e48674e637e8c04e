/*
 * Builds a shape from solids that hang on a tree of bones, and turns it into the game's joints and
 * triangles. Bones and parts refer to one another by name, and a bone or part that is asked for
 * but isn't there ends in `refuse`. `mirror`, `upright` and `stand` change the model in place and
 * can be chained; `posed` puts the parts together in the model's space. `game_model` comes last:
 * it numbers joints and objects, checks bodies, leaves out hidden faces, refuses flickering ones
 * and cuts the rest into triangles.
 */
#include "disc/shape/model.h"
#include "disc/paint/texture.h"
#include <algorithm>
#include <cmath>
#include <utility>

static bool on_the_left(const std::string &name) {
    return name.ends_with(".l");
}
// "arm.l" becomes "arm.r". A name without ".l" comes back as it is, so a left bone on a middle
// parent gets a twin on that same parent.
static std::string twin(std::string name) {
    if (on_the_left(name))
        name.back() = 'r';
    return name;
}

Model &Model::add(const std::string &part, const std::string &bone, const Solid &solid) {
    parts.push_back({part, bone, solid});
    return *this;
}

// Reflects in the plane x = 0: x changes its sign, and so do turns about y and z, but not about x.
// The counts are taken before the loops, so twins aren't visited, and an item is copied first
// because `push_back` can move the vector. A second call would add the twins again, which
// `in_order` refuses.
Model &Model::mirror() {
    for (size_t i = 0, n = bones.size(); i < n; i++)
        if (const Bone b = bones[i]; on_the_left(b.name))
            bones.push_back(
                {twin(b.name), twin(b.parent), {-b.at.x, b.at.y, b.at.z}, {b.pose.x, -b.pose.y, -b.pose.z}});
    for (size_t i = 0, n = parts.size(); i < n; i++)
        if (const Part p = parts[i]; on_the_left(p.name))
            parts.push_back({twin(p.name), twin(p.bone), p.solid.mirror(), p.stowed});
    return *this;
}

bool Model::has(const std::string &wanted) const {
    return std::ranges::find(bones, wanted, &Bone::name) != bones.end();
}

const Bone &Model::bone(const std::string &wanted) const {
    for (const Bone &b : bones)
        if (b.name == wanted)
            return b;
    refuse("model %s has no bone %s", name.c_str(), wanted.c_str());
}

Bone &Model::bone(const std::string &wanted) {
    return const_cast<Bone &>(std::as_const(*this).bone(wanted));
}

Solid &Model::operator[](const std::string &wanted) {
    for (Part &p : parts)
        if (p.name == wanted)
            return p.solid;
    refuse("model %s has no part %s", name.c_str(), wanted.c_str());
}

// The order x, z, y is part of what a pose means; `upright` solves for its angles in the same
// order.
static Solid turned(const Solid &solid, Vec pose) {
    return solid.turn('x', pose.x).turn('z', pose.z).turn('y', pose.y);
}

// Takes a solid from a bone's space into the model's.
static Solid placed(const Model &model, Solid solid, std::string at) {
    // Climbs from bone to parent until there is none; an empty `at` leaves the solid as it is. The
    // turn comes before the move, as a bone turns about its own origin.
    for (size_t steps = 0; !at.empty(); steps++) {
        const Bone &b = model.bone(at);
        // With three bones a sound chain is done after steps 0, 1 and 2; a step 3 means that a
        // bone has come up twice.
        if (steps == model.bones.size())
            refuse("model %s: %s is its own ancestor", model.name.c_str(), at.c_str());
        solid = turned(solid, b.pose).move(b.at);
        at = b.parent;
    }
    return solid;
}

Solid Model::posed() const {
    Solid all;
    for (const Part &part : parts)
        if (!part.broken() && !part.stowed)
            all.add(placed(*this, part.solid, part.bone));
    return all;
}

// Sets the bone's pose so that it stands upright in the model however its parents are turned,
// facing `heading` degrees about y. The parents' poses must be final before the call. For a bone
// without a parent and a heading of 90, x is (0, 0, -1) and y is (0, 1, 0), which gives a pose of
// (0, 90, 0).
Model &Model::upright(const std::string &name, double heading) {
    Bone &b = bone(name);
    // The parent's axes, seen from the model, are the rows that lead back.
    const Ring p =
        placed(*this, Solid{{{{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, {}}}}, b.parent).faces[0].corners;
    const double h = heading * M_PI / 180;
    const auto back = [&](Vec v) {
        return Vec{dot(p[1] - p[0], v), dot(p[2] - p[0], v), dot(p[3] - p[0], v)};
    };
    const Vec x = back({std::cos(h), 0, -std::sin(h)}), y = back({0, 1, 0}),
              z = back({std::sin(h), 0, std::cos(h)});
    b.pose = Vec{std::atan2(-z.y, y.y), std::atan2(-x.z, x.x), std::asin(x.y)} * (180 / M_PI);
    return *this;
}

// Moves the bone by the height of the lowest corner in the posed model: with that at -.4, the bone
// goes up by .4. `at` is in the parent's space, so this fits a bone at the root. Poses must be set
// first.
Model &Model::stand(const std::string &name) {
    double lowest = 1e9;
    for (const Face &face : posed().faces)
        for (const Vec v : face.corners)
            lowest = std::min(lowest, v.y);
    bone(name).at.y -= lowest;
    return *this;
}

namespace {

// Takes a point from a recipe's space into the game's.
Vec game(Vec v) {
    // A half turn about x, not a reflection, so faces keep their winding.
    return {v.x, -v.y, -v.z};
}

template <class T> const T *find(const std::vector<T> &all, const std::string &name) {
    const auto found = std::find_if(all.begin(), all.end(), [&](const T &item) { return item.name == name; });
    return found == all.end() ? nullptr : &*found;
}

// Lists all items by their numbers. A number that stays free has none.
template <class T>
std::vector<const T *> in_order(const Model &model, const char *kind, const std::vector<T> &all,
                                const std::map<int, std::string> &fixed) {
    // Fixed numbers are given first, then the other items fill the gaps in their own order. With
    // {0: a, 2: ""} fixed and the items a, b, c, the result is a, b, nothing, c: an empty name
    // keeps number 2 free.
    std::vector<const T *> order(fixed.empty() ? 0 : size_t(fixed.rbegin()->first) + 1);
    for (const auto &[number, name] : fixed)
        if (!name.empty() && !(order[size_t(number)] = find(all, name)))
            refuse("model %s: %s %d is to be %s, which isn't there", model.name.c_str(), kind, number,
                   name.c_str());
    size_t next = 0;
    for (const T &item : all) {
        if (find(all, item.name) != &item)
            refuse("model %s: there are two %ss %s", model.name.c_str(), kind, item.name.c_str());
        if (std::find(order.begin(), order.end(), &item) != order.end())
            continue;
        while (next < order.size() && (order[next] || fixed.contains(int(next))))
            next++;
        order.resize(std::max(order.size(), next + 1));
        order[next] = &item;
    }
    return order;
}

struct Plane {
    Vec on, normal;
    double height(Vec v) const { return dot(v - on, normal); }
};
// A convex, opaque body is known by its planes. Any other body has none.
using Body = std::vector<Plane>;

// Returns a part's bodies by their numbers.
std::vector<Body> check_bodies(const Model &model, const Part &part) {
    if (const char *fault = fault_of_bodies(part.solid))
        refuse("model %s: a body of %s %s", model.name.c_str(), part.name.c_str(), fault);
    std::map<int, std::vector<const Face *>> faces;
    for (const Face &face : part.solid.faces)
        if (face.body)
            faces[face.body].push_back(&face);
    std::vector<Body> bodies(1);
    for (const auto &[number, body] : faces) {
        Body planes;
        for (const Face *face : body)
            planes.push_back({face->corners[0], face->normal()});
        // Convex if no corner lies a thousandth or more above the plane of one of the body's
        // faces. A body that fails stays empty in the list, and so hides nothing in `is_hidden`.
        const bool convex = std::all_of(body.begin(), body.end(), [&](const Face *face) {
            return face->colour.alpha == 1 &&
                   std::all_of(face->corners.begin(), face->corners.end(), [&](Vec v) {
                       return std::all_of(planes.begin(), planes.end(),
                                          [&](const Plane &p) { return p.height(v) < 1e-3; });
                   });
        });
        bodies.resize(size_t(number) + 1);
        if (convex)
            bodies[size_t(number)] = planes;
    }
    return bodies;
}

// Tells whether a face lies wholly inside another body.
bool is_hidden(const Face &face, const std::vector<Body> &bodies) {
    // Corners inside a convex body mean that the whole face is inside. The margin keeps faces that
    // merely touch the body's surface.
    for (size_t i = 0; i < bodies.size(); i++)
        if (int(i) != face.body && !bodies[i].empty() &&
            std::all_of(face.corners.begin(), face.corners.end(), [&](Vec v) {
                return std::all_of(bodies[i].begin(), bodies[i].end(),
                                   [&](const Plane &p) { return p.height(v) < -1e-3; });
            }))
            return true;
    return false;
}

// Faces in one plane that lie over one another in different colours flicker as the model moves.
bool flicker(const Face &a, const Face &b) {
    constexpr double kNear = .01, kOver = .02;
    const Plane plane = {a.corners[0], a.normal()};
    if (a.colour.rgb == b.colour.rgb || dot(plane.normal, b.normal()) < .999 || a.colour.alpha < 1 ||
        b.colour.alpha < 1 || !std::all_of(b.corners.begin(), b.corners.end(), [&](Vec v) {
            return std::abs(plane.height(v)) < kNear;
        }))
        return false;
    const auto beside = [&](const Face &one,
                            const Face &other) { // an edge of one has the other on its outer side
        for (size_t i = 0; i < one.corners.size(); i++) {
            const Vec from = one.corners[i], way = one.corners[(i + 1) % one.corners.size()] - from;
            // This normal points away from the face, so a positive height is outside. An overlap
            // of less than .02 still counts as beside.
            const Plane edge = {from, unit(cross(way, plane.normal))};
            if (std::all_of(other.corners.begin(), other.corners.end(),
                            [&](Vec v) { return edge.height(v) > -kOver; }))
                return true;
        }
        return false;
    };
    return !beside(a, b) && !beside(b, a);
}

void add_triangles(const Model &model, const Part &part, const Face &face, Px3Object &object) {
    const Vec n = game(face.normal());
    const auto corner = [&](Vec v) {
        const Vec at = game(v) * kUnitsPerMetre;
        Px3Corner c = {float(at.x), float(at.y), float(at.z), float(n.x), float(n.y), float(n.z)};
        // A lamp is twice as bright, and lit alike wherever it faces: by ambient light, and a little from
        // above.
        if (face.lamp)
            c.nx = c.nz = 0, c.ny = -.3f;
        const int full = face.lamp ? 224 : 128;
        for (int i = 0; i < 3; i++)
            c.rgba[i] = uint8_t(std::lround((face.colour.rgb >> (16 - 8 * i) & 255) * full / 255.0));
        c.rgba[3] = uint8_t(std::lround(face.colour.alpha * 128));
        c.s = c.t = .5f;
        return c;
    };
    // Cuts the face into a fan about corner 0: four corners give (0, 1, 2) and (0, 2, 3). This
    // needs a convex face.
    for (size_t i = 2; i < face.corners.size(); i++) {
        const Vec a = face.corners[0], b = face.corners[i - 1], c = face.corners[i];
        const Vec way = cross(b - a, c - a);
        // Has to come before the next test: a comparison with NaN is false, so such a corner would
        // pass as a triangle.
        if (!std::isfinite(dot(way, way)))
            refuse("model %s: a corner of %s is nowhere", model.name.c_str(), part.name.c_str());
        if (dot(way, way) < 1e-12)
            continue;
        auto &triangles = face.colour.alpha < 1 ? object.translucent : object.opaque;
        triangles.push_back({{corner(a), corner(b), corner(c)}, 0});
    }
}

MATRIX place(const Bone &bone) {
    MATRIX m;
    // These are the game's axes as seen in the recipe's space. With no pose they come back from
    // `game` as plain x, y and z, and the matrix doesn't turn anything.
    const Solid axes = turned(Solid{{{{{1, 0, 0}, {0, -1, 0}, {0, 0, -1}}, {}}}}, bone.pose);
    for (size_t i = 0; i < 3; i++) {
        const Vec v = game(axes.faces[0].corners[i]);
        m.row[i] = {float(v.x), float(v.y), float(v.z), 0};
    }
    const Vec at = game(bone.at) * kUnitsPerMetre;
    m.row[3] = {float(at.x), float(at.y), float(at.z), 1};
    return m;
}

} // namespace

Px3Model game_model(const Model &model, const Numbers &numbers) {
    Px3Model game = {model.name, {model.name}, {}, {}};
    const auto bones = in_order(model, "joint", model.bones, numbers.joints);
    const auto number = [&](const std::string &bone, const std::string &user) {
        for (size_t i = 0; i < bones.size(); i++)
            if (bones[i] && bones[i]->name == bone)
                return int(i);
        refuse("model %s: %s hangs on %s, which isn't there", model.name.c_str(), user.c_str(), bone.c_str());
    };
    // A free number gets a nameless joint without a parent. A bone listed under two fixed numbers
    // is a full joint at the first, and at the second a child of that one with a default place.
    for (size_t i = 0; i < bones.size(); i++) {
        const Bone *const bone = bones[i];
        if (!bone)
            game.joints.push_back({"", -1, place({})});
        else if (const int first = number(bone->name, ""); first != int(i))
            game.joints.push_back({bone->name, first, place({})});
        else
            game.joints.push_back(
                {bone->name, bone->parent.empty() ? -1 : number(bone->parent, bone->name), place(*bone)});
    }
    for (const Bone &bone : model.bones)
        placed(model, {}, bone.name); // refuses bones in a ring

    // Broken parts take the numbers in `numbers.broken` in turn; those beyond the list get free
    // numbers like other parts.
    std::map<int, std::string> objects = numbers.objects;
    size_t next = 0;
    for (const Part &part : model.parts)
        if (part.broken() && next < numbers.broken.size())
            objects[numbers.broken[next++]] = part.name;
    for (const Part *part : in_order(model, "part", model.parts, objects)) {
        Px3Object &object = game.objects.emplace_back();
        if (!part)
            continue;
        object.name = part->name;
        object.joint = number(part->bone, part->name);
        const std::vector<Body> bodies = check_bodies(model, *part);
        std::vector<const Face *> seen;
        for (const Face &face : part->solid.faces) {
            // Hidden faces are dropped before the comparison below, so they can't cause a refusal.
            if (is_hidden(face, bodies))
                continue;
            for (const Face *other : seen)
                if (flicker(face, *other))
                    refuse("model %s: two faces of %s lie in one plane near (%.2f %.2f %.2f)",
                           model.name.c_str(), part->name.c_str(), face.corners[0].x, face.corners[0].y,
                           face.corners[0].z);
            seen.push_back(&face);
            add_triangles(model, *part, face, object);
        }
    }
    return game;
}

// One white picture for the whole model: corners point at its middle, so the colours come from the
// corners alone.
Bytes model_textures(const std::string &name) {
    return texture_set({{name, 4, paint(8, 8, [](cairo_t *c) { box(c, 0, 0, 8, 8, {0xFFFFFF}); })}});
}
