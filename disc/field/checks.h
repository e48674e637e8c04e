// What a field has to be, for a mission to be played on it. The checks read only what goes onto the disc, not
// the recipe's own notes of what is free.
#pragma once
#include "disc/field/files.h"

namespace kit {

constexpr size_t kMostTiles = 1200, kMostObjects = 12000;
constexpr size_t kMostTriangles = 55000;                           // in both models: about 5 MB
constexpr size_t kMostInView = 1500, kMostTrianglesInView = 45000; // map objects; theirs and the ground's

// Cover is what doesn't fall, or a cliff, and is this high and wide; room for a duel is a circle of this
// radius, on ground that can be walked, in which nothing stands that doesn't fall.
constexpr double kCoverHigh = 120, kCoverWide = 120, kDuelRadius = 450;
constexpr double kNearRoute = 1500;

// Refuses the field, with the place and the reason, unless
// - neighbouring plates share their edges;
// - the machines' routes lie on ground of under 30 degrees, and 150 clear of all that neither falls nor is a
// barrier;
// - within the area, every place on a route has cover and room for a duel within kNearRoute;
// - aircraft pass 200 over everything, once they have taken off;
// - nothing floats, and what can be walked on within the area leaves 500 under the ceiling;
// - the stage finds its templates and watched buildings, and every target can be reached;
// - it keeps within the numbers above.
void check_field(const STAGE &stage, const std::vector<Places> &routes, const FieldWriter &tables,
                 const Px3Model &ground, const Px3Model &buildings);

} // namespace kit
