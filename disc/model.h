// A model's recipe: bones with names, and solids hung on them. A robot, a ship or a house is a function that
// returns one; game_model() turns it into what the game draws, and checks it.
//
// In metres: x to the machine's left, y up, z forward.
#pragma once
#include "disc/px3file.h"
#include "disc/solid.h"
#include <map>

constexpr double kUnitsPerMetre = 10; // the game's

// Names that end in .l have a twin in .r on the other side, once mirror() has been called.
struct Bone {
    std::string name, parent; // no parent: the model itself
    Vec at;                   // in the parent's space
    Vec pose = {};            // degrees about x, then z, then y: how it stands when no motion moves it
};
struct Part { // shown and hidden as one
    std::string name, bone;
    Solid solid; // in the bone's space
};
struct Model {
    std::string name;
    std::vector<Bone> bones;
    std::vector<Part> parts;

    Model &add(const std::string &part, const std::string &bone, const Solid &solid);
    Model &mirror(); // every bone and part on the left gets its twin
    Bone &bone(const std::string &name);
    const Bone &bone(const std::string &name) const;
    Solid &operator[](const std::string &part);
    // Turn a bone so that its y axis stands upright and it looks ahead, but for `heading` degrees.
    Model &upright(const std::string &bone, double heading = 0);
    Model &stand(const std::string &bone); // move it so that the model's lowest corner is on the ground
    Solid posed() const;                   // as it stands, for pictures
};

// The numbers by which the game knows some of a model's bones and parts. The others take what is free, in
// their order; numbers that nothing takes get bones without parts and empty parts.
struct Numbers {
    std::map<std::string, int> joints, objects;
};
Px3Model game_model(const Model &model, const Numbers &numbers = {});
// The textures of any model: one plain picture, under the model's name.
Bytes model_textures(const std::string &name);
