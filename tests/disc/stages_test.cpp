// The stages' table and their maps: what a slip in a number would spoil.
#include "disc/stages/stagemap.h"
#include <cmath>
#include <gtest/gtest.h>
#include <span>

namespace {

// Checks where StageMap puts the signs of a stage's forces, first on a made-up stage whose places
// can be worked out by hand, then on the story's own stages. The second test also paints the front
// and reads the colour under each sign. Places and radii are asked for by a force's index in
// stage.forces.
constexpr double kWide = 175, kHigh = 115; // of the map on the briefing's sheet

// Across, a unit is one pixel; down, it is kPixelsPerUnit of them, as in the painting made below.
// Nothing is checked here, so the point must lie on the picture.
uint32_t pixel(const Painting &picture, Point p) {
    const uint8_t *row = cairo_image_surface_get_data(picture.surface.get()) +
                         int(p.y * kPixelsPerUnit) * cairo_image_surface_get_stride(picture.surface.get());
    return reinterpret_cast<const uint32_t *>(row)[int(p.x)];
}

// As on the pause map: seen from above, east lies to the right of north.
TEST(Stages, MapsAreTurnedButNotMirrored) {
    Stage stage = {};
    stage.forces = {{Force::kGoal, "north", nullptr, {{1500, 2400}}},
                    {Force::kGoal, "east", nullptr, {{1900, 2000}}}};
    stage.shown = {1000, 1500, 2000, 2500};
    for (const auto north : {Stage::kUp, Stage::kToTheRight}) {
        stage.north = north;
        const StageMap map(stage, 10, 20, 200, 100);
        const Point up = {110, 30}, right = {150, 70}, down = {110, 110};
        // The middle, (1500, 2000), falls on (110, 70), and 1000 metres fill the height of 100, so
        // 400 become 40. With north to the right, east must point down; a mirrored map would have
        // it up.
        const Point expected[] = {north == Stage::kUp ? up : right, north == Stage::kUp ? right : down};
        for (size_t i = 0; i < 2; i++) {
            EXPECT_NEAR(map.place(i).x, expected[i].x, .01);
            EXPECT_NEAR(map.place(i).y, expected[i].y, .01);
        }
    }
}

TEST(Stages, EverySignIsSeenWholeAndOursAreOnOurSide) {
    for (const Stage &stage : std::span(kStages, kStoryStages)) {
        const StageMap map(stage, 0, 0, kWide, kHigh);
        const Painting held =
            paint(int(kWide), int(kHigh * kPixelsPerUnit), [&](cairo_t *c) { map.front(c); });
        for (size_t i = 0; i < stage.forces.size(); i++) {
            const Force &force = stage.forces[i];
            SCOPED_TRACE(std::string(stage.name) + ": " + force.name);
            const Point p = map.place(i);
            // One unit of slack, at the edge and between neighbours.
            const double r = map.radius(i) - 1;
            ASSERT_TRUE(p.x >= r && p.x <= kWide - r && p.y >= r && p.y <= kHigh - r) << p.x << ", " << p.y;
            for (size_t k = 0; k < i; k++)
                EXPECT_GT(std::hypot(p.x - map.place(k).x, p.y - map.place(k).y), r + map.radius(k));
            if (force.role != Force::kEnemy && force.role != Force::kGoal) {
                const uint32_t under = pixel(held, p);
                // Blue is the low byte and red the third. Ochre has more red than blue.
                EXPECT_GE(under & 0xFF, under >> 16 & 0xFF) << "ochre";
            }
        }
    }
}

} // namespace
