// Stage select: nine tiles, and in the band what the chosen stage is about.
#include "disc/paint/screen.h"
#include "disc/stages/stages.h"
#include "prg/tl/tik_stages.h"
#include "prg/tl/tik_tex.h"

constexpr double kTileHigh = down(64);
constexpr double kEdge = 40; // the tiles stand there

static void stages(cairo_t *c) {
    const Points line = curve({{500, -30}, {484, 60}, {496, 150}, {478, 230}, {490, 320}, {486, 410}});
    menu_ground(c, line, {{90, 300, 150, .8}, {380, 40, 150, .5}, {300, 240, 100, -.6}, {-40, 40, 120, -.7}},
                {{560, 200, 90, .8}});
    front(c, line, 60, 44);
    text(c, kEdge, 47, "STAGE SELECT", kTitle, kNight);
    band(c);
    // Where a stage will be.
    for (int i = 0; i < 9; i++) {
        // Places are read from the texture table of the chosen tiles, so a faint tile lies exactly
        // where the chosen one is painted.
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kChosenTiles.first + i)];
        box(c, t.x, down(t.y), t.w, kTileHigh, faint(kWhite, .3));
        padlock(c, t.x + t.w / 2, down(t.y) + kTileHigh / 2, faint(kLockedOnLight, .5));
    }
}

// Paints the nine tiles in one of two colourings. Plain tiles, too, take their places from
// kChosenTiles, so both sets match the faint tiles of the ground.
static Painting tiles(bool chosen) {
    return screen([=](cairo_t *c) {
        for (int i = 0; i < 9; i++) {
            const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kChosenTiles.first + i)];
            const double y = down(t.y);
            const char digit[] = {char('1' + i), 0};
            box(c, t.x, y, t.w, kTileHigh, chosen ? kNight : kWhite);
            text(c, t.x + 10, y + 27, digit, kTitle, chosen ? kWhite : kNight);
            text(c, t.x + 10, y + 45, kStages[i].name, kSmall, chosen ? kWhite : kNight);
        }
    });
}

Bytes make(const std::string &name) {
    ScreenPictures pictures;
    // The ground has a file of its own; any other name gets the tiles, hints and sentences.
    if (name == "SA_SS01.XTS") {
        pictures.add(screen(stages), kStageGround, 8, "ground");
        return texture_set(pictures.set);
    }
    // One range across nine stages, from the first piece of stage 0 to the last of stage 8, so
    // their numbers must follow one another.
    pictures.add(tiles(false), stage_tile(0).first, stage_tile(8).last, 4, "tiles");
    pictures.add(tiles(true), kChosenTiles, 4, "tiles");
    pictures.add(screen([](cairo_t *c) {
                     band(c);
                     band_hints(c, {{kCircle, "Play"}, {kCross, "Back"}});
                 }),
                 kStageHints, 4, "words");
    for (int i = 0; i < 9; i++)
        pictures.add(screen([&](cairo_t *c) {
                         // The band is painted under each sentence, so that a sentence's piece
                         // brings its own background along.
                         band(c);
                         band_words(c, kStages[i].aim, kEdge);
                     }),
                     kStageSentence[i], 4, "words");
    return texture_set(pictures.set);
}
