// What the pilot can be asked to fly: the 19 missions, and other ways through them, which end in the ends
// that are left. orders.cpp says what it goes for in each.
#pragma once
#include "prg/cmn/csave.h"
#include <string_view>

struct Course {
    std::string_view name; // The mission's; after a dash, how it is to go.
    // The start scene and the end codes that it has to lead through. Without them, any win will do.
    std::string_view leads_through = {};
    uint32_t story_flg = 0; // of the save that it begins with

    constexpr std::string_view mission() const { return name.substr(0, name.find('-')); }
    // It is to be lost with what the player guards, while the player's own machine still stands.
    constexpr bool is_a_loss() const { return leads_through.ends_with(" 6"); }
};

inline constexpr Course kCourses[] = {
    {"1"},
    {"2", "E21 1 3 4"},
    {"3", "E31 1 4"},
    {"4", "E41 1 4"},
    {"5", "E51 1 4"},
    {"6"},
    {"7", "E71 1 4"},
    {"8", "E81 1 4"},
    {"9", "E91 1 2 3 4"},
    {"7b", "E72 1 4"},
    {"8b", "E82 1 5"},
    {"10q"},
    {"10v"},
    {"11q"},
    {"11v"},
    {"12q"},
    {"12v"},
    {"xo1"},
    {"qu1"},

    {"2-ace", "E21 2 3 4", STORY_COMPLETED},
    {"6-ship", "E61 1 5"},
    {"6-ace", "E61 2 4"},
    {"2-carrier", "E21 1 6"},
    {"3-hangar", "E31 1 6"},
    {"4-boats", "E41 6"},
    {"6-carrier", "E61 6"},
    {"7-carrier", "E71 6"},
    {"8-lock", "E81 1 6"},
    {"5-endless"},
};
