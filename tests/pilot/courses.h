// What the pilot can be asked to fly: the 19 missions, and other ways through them, which end in the ends
// that are left. orders.cpp says what it goes for in each.
#pragma once
#include "prg/cmn/csave.h"
#include <string_view>

// What a mission is tuned for: a good pilot's flights, on average. `pilot --seeds 10` holds them against it.
struct Aim {
    float minutes;
    int life; // that he has left, in per cent
};

struct Course {
    std::string_view name; // The mission's; after a dash, how it is to go.
    Aim aim = {};
    // The start scene and the end codes that it has to lead through. Without them, any win will do.
    std::string_view leads_through = {};
    uint32_t story_flg = 0; // of the save that it begins with

    constexpr std::string_view mission() const { return name.substr(0, name.find('-')); }
    // It is to be lost with what the player guards, while the player's own machine still stands.
    constexpr bool is_a_loss() const { return leads_through.ends_with(" 6"); }
};

inline constexpr Course kCourses[] = {
    {"1", {2, 75}},
    {"2", {5, 65}, "E21 1 3 4"},
    {"3", {5.5f, 60}, "E31 1 4"},
    {"4", {5.5f, 55}, "E41 1 4"},
    {"5", {5.5f, 50}, "E51 1 4"},
    {"6", {4, 60}},
    {"7", {4.5f, 60}, "E71 1 4"},
    {"8", {4.5f, 60}, "E81 1 4"},
    {"9", {10.5f, 45}, "E91 1 2 3 4"},
    {"7b", {4.5f, 60}, "E72 1 4"},
    {"8b", {4.5f, 60}, "E82 1 5"},
    {"10q", {8, 60}},
    {"10v", {7, 55}},
    {"11q", {6.5f, 50}},
    {"11v", {6.5f, 50}},
    {"12q", {7.5f, 55}},
    {"12v", {9, 50}},
    {"xo1", {2, 50}},
    {"qu1", {2, 50}},

    {"2-ace", {}, "E21 2 3 4", STORY_COMPLETED},
    {"6-ship", {}, "E61 1 5"},
    {"6-ace", {}, "E61 2 4"},
    {"2-carrier", {}, "E21 1 6"},
    {"3-hangar", {}, "E31 1 6"},
    {"4-boats", {}, "E41 6"},
    {"6-carrier", {}, "E61 6"},
    {"7-carrier", {}, "E71 6"},
    {"8-lock", {}, "E81 1 6"},
    {"5-endless"},
};
