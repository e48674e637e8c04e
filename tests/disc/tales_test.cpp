// The films that are told, and the painter of their views.
#include "disc/film/tale.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>

namespace {

constexpr int kWide = 160, kHigh = 100;

// They are painted from what the disc's recipes have made, and in the same folder.
struct Views : testing::Test {
    Views() { std::filesystem::current_path(DISC_FOLDER); }
};
using Tales = Views;

// Where a figure shows, or its shadow: the pixels that change when it sinks into the ground.
std::vector<Point> seen_of(const View &view, size_t figure) {
    View without = view;
    without.cast[figure].up = -300;
    const Painting one = painted(view, kWide, kHigh), other = painted(without, kWide, kHigh);
    const uint8_t *a = cairo_image_surface_get_data(one.surface.get()),
                  *b = cairo_image_surface_get_data(other.surface.get());
    std::vector<Point> seen;
    for (int i = 0; i < kWide * kHigh; i++)
        if (std::memcmp(a + 4 * i, b + 4 * i, 4))
            seen.push_back({double(i % kWide), double(i / kWide)});
    return seen;
}

// Views are composed for the fields as they were. One that has changed may bury a figure, or hide it.
TEST_F(Tales, EveryViewShowsItsFirstFigure) {
    for (const auto *tales : {&kStoryTales, &kTacticsTales})
        for (const Tale &tale : *tales)
            for (const Passage &passage : tale.passages)
                if (!passage.view.cast.empty()) {
                    EXPECT_GE(seen_of(passage.view, 0).size(), 20u)
                        << tale.file.name << ": " << passage.words;
                }
}

TEST_F(Views, AFigureInTheThickOfTheCityIsSeenWhereItStandsFromEverySide) {
    for (const double heading : {0, 100, 200, 300}) {
        // Its feet are 160 / 2 / tan 27 * (-20, 4) / 100 pixels from the middle of the horizon.
        const View view = {11, {15500, 17500}, heading, {4, .6}, {{"YW2", -20, 100}}};
        const std::vector<Point> seen = seen_of(view, 0);
        const auto in_place = std::ranges::count_if(
            seen, [](Point p) { return std::abs(p.x - 49) < 14 && p.y > 36 && p.y < 68; });
        EXPECT_GT(in_place, 250) << heading;
        EXPECT_GT(in_place, .8 * double(seen.size())) << heading;
    }
}

TEST_F(Views, WhatStandsBehindSmokeIsSeenThroughIt) {
    const View clear = {11, {15500, 17500}, 0, {4, .6}, {{"YW2", 0, 100}}};
    View veiled = clear;
    veiled.cast.push_back({"smoke", 0, 40});
    EXPECT_GT(double(seen_of(veiled, 0).size()), .8 * double(seen_of(clear, 0).size()));
}

} // namespace
