// A field as the films' painter sees it (disc/film/view.h): a file in the build's folder, which isn't on the
// disc. It has nothing of the game's records, so films are made again only when a field looks different.
//
// In metres: x to the east, y up, z to the north.
#pragma once
#include <cstdint>
#include <vector>

struct Scenery {
    struct Corner {
        float x, y, z;
        float s, t; // in its pattern
    };
    struct Triangle {
        Corner corner[3];
        float colour[3]; // from 0 to 1
        int32_t pattern; // 0: none
        int32_t lamp;
    };
    // A plate of the ground, a sheet of water or a map object.
    struct Piece {
        uint32_t first, triangles;
        float x, y, z, heading; // radians, from north to east
        float reach;            // from its place, seen from above
        int32_t stands;         // It is no ground and no water.
    };
    static constexpr int kPatternSize = 64;
    struct Pattern {
        uint32_t pixel[kPatternSize][kPatternSize];
    };
    // The sky's picture comes round four times. Its rows go up from the horizon in even steps of the slope.
    static constexpr int kSkyWide = 1536, kSkyHigh = 512;
    static constexpr float kSkySlope = .8f; // of the last row
    struct Weather {
        float daylight[3];      // on level ground
        float fog_from, fog_to; //
        uint32_t fog;           // 0xRRGGBB, as all pixels
        uint32_t sky[kSkyHigh][kSkyWide];
    };
    struct Grid {
        int32_t across; // corners in a row
        float apart;
    };

    std::vector<Grid> grid;     // one
    std::vector<float> heights; // of its corners, row by row from the south
    std::vector<Triangle> triangles;
    std::vector<Piece> pieces;
    std::vector<Pattern> patterns;
    std::vector<Weather> weathers;

    // The file has these in turn, each behind its number of entries as 64 bits.
    void each_table(auto visit) {
        visit(grid), visit(heights), visit(triangles), visit(pieces), visit(patterns), visit(weathers);
    }
};
