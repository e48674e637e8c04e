// A model's recipe: bones with names, and solids hung on them. A robot, a ship or a house is a function that
// returns one; game_model() checks it and turns it into what the game draws.
//
// In metres: x to the machine's left, y up, z forward.
#pragma once
#include "disc/shape/px3file.h"
#include "disc/shape/solid.h"
#include <map>

constexpr double kUnitsPerMetre = 10; // the game's

// Names that end in .l get a twin that ends in .r on the other side, once mirror() is called.
struct Bone {
    std::string name, parent; // no parent: the model itself
    Vec at;                   // in the parent's space
    Vec pose = {};            // degrees about x, then z, then y: how it stands when no motion moves it
};
// A part is shown and hidden as a whole. One whose name begins with "broken " takes the place of another that
// is damaged.
struct Part {
    std::string name, bone;
    Solid solid;         // in the bone's space
    bool stowed = false; // It isn't seen while the model just stands, so pictures leave it out.
    bool broken() const { return name.starts_with("broken "); }
};
struct Model {
    std::string name;
    std::vector<Bone> bones;
    std::vector<Part> parts;

    Model &add(const std::string &part, const std::string &bone, const Solid &solid);
    Model &mirror();
    bool has(const std::string &bone) const;
    Bone &bone(const std::string &name);
    const Bone &bone(const std::string &name) const;
    Solid &operator[](const std::string &part);
    // Turn a bone so that it stands upright and looks ahead, but for `heading` degrees.
    Model &upright(const std::string &bone, double heading = 0);
    Model &stand(const std::string &bone); // move it so that the model's lowest corner is on the ground
    Solid posed() const;                   // as it stands, for pictures
};

// The numbers by which the game knows some of a model's bones and parts. A bone with a second number gets an
// empty one at its place. The others take the numbers that are free, in their order.
struct Numbers {
    std::map<int, std::string> joints, objects;
    std::vector<int> broken; // objects that the game hides at first: for the broken parts, in their order
};
Px3Model game_model(const Model &model, const Numbers &numbers = {});
// Makes a model's texture set, which is one plain picture under the model's name.
Bytes model_textures(const std::string &name);
