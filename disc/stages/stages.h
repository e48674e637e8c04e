// The stages' plans: what all pictures and films tell of them, and what their fields are built from.
#pragma once
#include <vector>

// In the game's own measure, ten to the metre: x to the east, z to the north.
struct Place {
    double x, z;
    bool operator==(const Place &) const = default;
};
using Places = std::vector<Place>;
struct Area {
    double west, south, east, north;
};

// Who or what stands on the map when the battle begins, or is known to come.
struct Force {
    enum Role {
        kPlayer,
        kWingman,
        kCarrier,
        kEnemy,
        kGoal,   // to be reached or destroyed
        kCharge, // our own, to be kept
    } role;
    const char *name; // what the briefing calls it
    const char *unit; // its name in the roster, if it is a machine
    Places way;       // where it starts, and then where it goes
    char letter = 0;  // of a goal or a charge; lesser goals have none
};

struct Land {
    struct Rise {
        Place at;
        double radius, height; // a height of 1 is a good hill
    };
    struct Water {
        Places course;
        double wide;
    };
    Places field; // the corners of where one may go
    bool underground = false;
    std::vector<Rise> rises = {};
    std::vector<Water> waters = {};
    std::vector<Area> houses = {}, woods = {};
    std::vector<Places> roads = {}; // beside those that the machines' routes make
};

struct Stage {
    const char *name;
    const char *aim = "";    // one line
    const char *orders = ""; // three lines of the briefing's sheet
    Land land;
    Places front = {}; // VORX holds what lies to its left
    std::vector<Force> forces = {};
    Area shown = {}; // maps show at least this
    enum North { kUp, kToTheRight } north = kUp;
    double between_signs = 0; // units kept free, where many stand in one spot
};

// The extra stages follow the story's. They have only land and goals here: their orders and forces differ by
// side, and are in their outlines.
constexpr int kStoryStages = 9, kPlans = 12;
extern const Stage kStages[kPlans];
