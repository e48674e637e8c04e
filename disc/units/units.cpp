// Models, textures, motions and patterns of the units. The game knows some of their joints and objects by
// number: effects and weapons hang on them, and damaged pieces are hidden until they are needed. A unit
// without a machine of its own yet has its side's, with its own numbers.
#include "disc/motion/walker.h"
#include "disc/units/roster.h"
#include "prg/tl/tik_gallery.h"
#include <algorithm>

struct Unit {
    const char *name; // of all its models
    const Walker &machine;
    std::map<int, std::string> joints;
    std::vector<int> broken;
    std::map<int, std::string> objects = {};
};
static const Unit kNumbered[] = {
    // QUIR
    {"BUQ", kTav, {{3, "hips"}, {4, "chest"}, {31, "chest"}}, {55}},
    {"HUW", kTav, {{4, "chest"}, {15, "hand.r"}, {22, "hand.l"}}, {9, 11, 14, 16}},
    {"JE2", kTav, {{9, "knee.r"}, {16, "knee.l"}, {22, "chest"}, {33, "hand.r"}}, {17, 19, 21, 25, 26}},
    {"JOW",
     kTav,
     {{1, "root"},
      {13, "ankle.r"},
      {20, "ankle.l"},
      {22, "knee.r"},
      {24, "arm.r"},
      {34, "hand.r"},
      {37, "arm.l"},
      {47, "hand.l"}},
     {21, 24, 26}},
    {"QU1", kTav, {{15, "hand.r"}, {40, "thruster.r"}, {41, "thruster.l"}}, {11, 13, 16, 19, 20, 22}},
    {"TAV",
     kTav,
     {{15, "hand.r"}, {32, "lamp"}, {35, "thruster.r"}, {36, "thruster.l"}},
     {9, 11, 13, 15, 17},
     {{4, "rifle"}, {5, ""}}}, // both vanish while a hammer flies
    {"XO1", kTav, {{4, "chest"}, {15, "hand.r"}, {35, "lamp"}}, {7, 9, 11, 13, 16}},
    {"ZN_", kTav, {{16, "hand.r"}, {35, "thruster.r"}, {36, "thruster.l"}}, {9, 12, 13, 15, 17}},
    // VORX
    {"DWI",
     kYw2,
     {{38, "body"}, {39, "shoulder.r"}, {49, "hand.r"}, {64, "shoulder.l"}, {74, "hand.l"}, {92, "lamp"}},
     {37, 38, 40, 42, 44, 46, 48, 50, 52, 54, 65}},
    {"FIK",
     kYw2,
     {{4, "body"},
      {6, "shoulder.r"},
      {16, "hand.r"},
      {28, "shoulder.l"},
      {38, "hand.l"},
      {52, "lamp"},
      {55, "lamp"}},
     {13, 15, 17, 19, 21, 23, 25, 27, 29, 31, 33, 35}},
    {"HEB",
     kYw2,
     {{3, "body"},
      {34, "body"},
      {66, "lamp"},
      {72, "hips"},
      {73, "thruster.r"},
      {74, "thruster.l"},
      {77, "thruster.r"},
      {78, "thruster.l"}},
     {30, 32, 34, 36, 39}},
    {"JIP",
     kYw2,
     {{4, "body"},
      {12, "hand.r"},
      {28, "hand.l"},
      {38, "shoulder.r"},
      {39, "lamp"},
      {47, "thruster.l"},
      {52, "shoulder.l"},
      {57, "thruster.r"}},
     {7, 9, 12, 14, 16, 18}},
    {"KUX",
     kYw2,
     {{22, "body"},
      {24, "shoulder.r"},
      {34, "hand.r"},
      {37, "shoulder.l"},
      {51, "lamp"},
      {53, "lamp"},
      {56, "thruster.r"},
      {57, "thruster.l"},
      {62, "hips"}},
     {18, 21, 23}},
    {"PUX",
     kYw2,
     {{38, "shoulder.r"},
      {48, "hand.r"},
      {52, "shoulder.l"},
      {66, "lamp"},
      {68, "lamp"},
      {70, "thruster.r"},
      {71, "thruster.l"}},
     {24, 31, 42}},
    {"QOV",
     kYw2,
     {{4, "body"},
      {6, "shoulder.r"},
      {19, "hand.r"},
      {30, "shoulder.l"},
      {39, "hand.l"},
      {44, "lamp"},
      {46, "lamp"},
      {58, "thruster.r"},
      {59, "thruster.l"}},
     {15, 17, 19, 21}},
    {"VEQ",
     kYw2,
     {{6, "shoulder.r"},
      {15, "hand.r"},
      {18, "shoulder.l"},
      {34, "lamp"},
      {36, "lamp"},
      {38, "thruster.r"},
      {39, "thruster.l"}},
     {7, 9, 11, 14, 16}},
    {"WUF",
     kYw2,
     {{4, "body"},
      {5, "shoulder.r"},
      {12, "hand.r"},
      {21, "shoulder.l"},
      {28, "hand.l"},
      {39, "lamp"},
      {47, "thruster.l"},
      {57, "thruster.r"}},
     {7, 9, 12, 14, 16, 18}},
    {"YAZ",
     kYw2,
     {{4, "body"},
      {20, "shoulder.r"},
      {30, "hand.r"},
      {33, "shoulder.l"},
      {64, "lamp"},
      {68, "thruster.r"},
      {69, "thruster.l"}},
     {15, 17, 36, 39, 41},
     {{34, "bomb"}}},
    {"YUB",
     kYw2,
     {{38, "shoulder.r"},
      {48, "hand.r"},
      {52, "shoulder.l"},
      {66, "lamp"},
      {68, "lamp"},
      {70, "thruster.r"},
      {71, "thruster.l"}},
     {26, 32, 44},
     {{36, "bomb"}}},
    {"YW1",
     kYw2,
     {{24, "shoulder.r"},
      {34, "hand.r"},
      {38, "shoulder.l"},
      {52, "lamp"},
      {54, "lamp"},
      {56, "thruster.r"},
      {57, "thruster.l"}},
     {20, 26, 32},
     {{22, "bomb"}}},
    {"YW2",
     kYw2,
     {{38, "shoulder.r"},
      {48, "hand.r"},
      {52, "shoulder.l"},
      {66, "lamp"},
      {68, "lamp"},
      {70, "thruster.r"},
      {71, "thruster.l"}},
     {26, 32, 44},
     {{36, "bomb"}}},
};

// How far a machine has to come down to be in the middle of the model viewer's field, in metres.
static double to_the_middle(const Model &model) {
    constexpr double kBelowOrigin = 2.2;
    double height = 0;
    for (const Face &face : model.posed().faces)
        for (const Vec &corner : face.corners)
            height = std::max(height, corner.y);
    for (int i = 0; i < kUnits; i++)
        if (model.name.starts_with(kRoster[i].name))
            return height / 2 + kBelowOrigin - ikgWZ[i].initPosition_Y / kUnitsPerMetre;
    return 0; // the viewer doesn't show it
}

Bytes make(const std::string &file) {
    const std::string name = file.substr(0, file.find('.'));
    if (file.ends_with(".XTS"))
        return model_textures(name);
    for (const Unit &unit : kNumbered) {
        if (!name.starts_with(unit.name))
            continue;
        Model model = unit.machine.model();
        model.name = name;
        set_apart(model);
        const Px3Model game = game_model(model, {unit.joints, unit.objects, unit.broken});
        if (file.ends_with(".PX3"))
            return px3_file(game);
        const Animation animation = animate(unit.machine, model, game, to_the_middle(model));
        return file.ends_with(".CRA") ? animation.motions : animation.patterns;
    }
    refuse("there is no unit of this name");
}
