// The film viewer: its frame and tabs, and for each film a still and a caption.
#include "disc/paint/screen.h"
#include "disc/stages/stages.h"
#include "disc/units/machines.h"
#include "disc/units/roster.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_tex.h"
#include <cmath>
#include <cstring>
#include <iterator>

static const char *const kTabNames[kTabs] = {"OPENING", "CAMPAIGN", "TACTICS 1", "TACTICS 2"};

// A film, by its bit. `before` is what it shares with others, whose first piece it is.
struct Film {
    const char *name, *label; // under the still, where it isn't the stage or the unit
    const char *unit;         // which machine the still shows
    double yaw;
    int stage = 0;
    const char *before = "";
};
static const Film kFilms[kMovies] = {
    {"What this game is about", "ABOUT", "TAV", -70},
    {"Opening", "OPENING", "YW2", 30},
    {"", nullptr, "YW2", 20, 1},
    {"", nullptr, "YUB", -30, 2},
    {"", nullptr, "YUB", 160, 3},
    {"", nullptr, "BUQ", -25, 4},
    {"", nullptr, "VEQ", 35, 5},
    {"", nullptr, "VEQ", -40, 6},
    {"", nullptr, "KUX", 25, 7},
    {"The other plan", nullptr, "KUX", -60, 7},
    {"", nullptr, "FIK", 20, 8},
    {"", nullptr, "JIP", 150, 9},
    {"The end of the campaign", "ENDING", "TAV", 150},
    {"What comes after", "AFTER", "JE2", 25},
    {"Another opening", "OPENING", "TAV", 25},
    {"A new machine: QU1", nullptr, "QU1", -25},
    {"A new machine: XO1", nullptr, "XO1", -25},
    {"A new machine: HUW", nullptr, "HUW", -25},
    {"A new machine: JE2", nullptr, "JE2", -25},
    {"The highest rank of QUIR", "RANK", "ZN", 30},
    {"The highest rank of VORX", "RANK", "YW1", -30},
    {"New machines", "NEWS", "JOW", -30, 0, "QUIR reports:"},
    {"A second duel", "DUEL 2", "QU1", 60, 0, "QUIR reports:"},
    {"A first duel", "DUEL 1", "XO1", 60, 0, "QUIR reports:"},
    {"A bad day", "BAD DAY", "BUQ", 150, 0, "QUIR reports:"},
    {"A good day", "GOOD DAY", "ZN", -20, 0, "QUIR reports:"},
    {"A great day", "GREAT DAY", "JOW", 30, 0, "QUIR reports:"},
    {"Mission lost", "LOST", "TAV", 180, 0, "QUIR reports:"},
    {"New machines", "NEWS", "VEQ", 30, 0, "VORX reports:"},
    {"A good day", "GOOD DAY", "FIK", -30, 0, "VORX reports:"},
    {"A bad day", "BAD DAY", "WUF", 150, 0, "VORX reports:"},
    {"Mission lost", "LOST", "YW2", 180, 0, "VORX reports:"},
    {"A great day", "GREAT DAY", "QOV", 30, 0, "VORX reports:"},
    {"HEB", nullptr, "HEB", 20, 0, "A new machine:"},
    {"YUB", nullptr, "YUB", 25, 0, "A new machine:"},
    {"JIP", nullptr, "JIP", 25, 0, "A new machine:"},
    {"A new machine: PUX", nullptr, "PUX", 25},
    {"Praise from VORX", "PRAISE", "DWI", -30},
    {"Praise from QUIR", "PRAISE", "HUW", 40},
};

// The still: a machine, and the front, which moves east from film to film.
static void still(cairo_t *c, double x, double y, int number) {
    const Film &film = kFilms[number];
    int unit = 0;
    while (std::strcmp(kRoster[unit].name, film.unit) != 0)
        unit++;
    const bool quir = unit < kQuirUnits;

    const double at = x + 10 + 44 * (number * 5 % 13) / 12.0, wide = 64, high = down(64);
    const Points line =
        curve({{at + 6, y - 20}, {at - 3, y + 8}, {at + 5, y + 30}, {at - 4, y + 50}, {at, y + 90}});
    cairo_save(c);
    cairo_rectangle(c, x, y, wide, high);
    cairo_clip(c);
    ground(c, {{{x + 20, y + 30, 40, -1}, {x + 50, y, 30, .7}},
               kTitleColdLow,
               kTitleColdHigh,
               -1.05,
               .75,
               kColdLines});
    cairo_save(c);
    clip_east(c, line);
    ground(c, {{{x + 50, y + 40, 40, 1}, {x + 10, y, 30, -.5}}, kWarmLow, kWarmHigh, -.6, 1.3, kWarmLines});
    cairo_restore(c);
    ::line(c, line, kWhite, 2);
    // Every third from nearby.
    const double near = number % 3 == 1 ? 1.5 : 1, tall = (quir ? 62 : 50) * near;
    portrait(c, machine_within(film.unit, quir ? 19.5 : 16, 19), x + 32, y + (quir ? -2 : 6) + tall,
             3.3 * near, film.yaw, 8);
    const std::string label = film.stage   ? "STAGE " + std::to_string(film.stage)
                              : film.label ? film.label
                                           : film.unit;
    box(c, x, y + high - 13, wide, 13, kWhite);
    text(c, x + wide / 2, y + high - 3, label, kLabel, kNight, kCentre);
    cairo_restore(c);
}

constexpr double kTabBase = down(84) + 15;

static void tab(cairo_t *c, int which, bool chosen) {
    const IK_TextureINFO_tag &t = ikstTexInfo[size_t(384 + which)];
    const double y = down(t.y);
    box(c, t.x, y, 96, down(30), kNight);
    const double wide = text(c, t.x, kTabBase, kTabNames[which], kHint, chosen ? kWhite : kLockedOnNight);
    if (chosen)
        box(c, t.x, down(111), wide, down(3), kWhite);
}

static void caption(cairo_t *c, int number) {
    const Film &film = kFilms[number];
    const GALLERY_MOVIE *movie = ikgMovie;
    while (movie->flag != number)
        movie++;
    const IK_TextureINFO_tag &first = ikstTexInfo[size_t(movie->name[0])];
    const double base = down(first.y) + 19;
    double x = first.x;
    box(c, 0, down(first.y), 512, down(32), kNight);
    if (*film.before) {
        text(c, x, base, film.before, kSentence, kSecondText);
        x += first.w;
    }
    if (film.stage) {
        const std::string stage = "Stage " + std::to_string(film.stage);
        x += text(c, x, base, stage, kSentence, kSecondText) + 10;
    }
    const char *const name = *film.name ? film.name : kStages[film.stage - 1].name;
    const double end = x + text(c, x, base, name, kSentence, kWhite);
    double room = first.x;
    for (const int piece : movie->name)
        room += piece ? ikstTexInfo[size_t(piece)].w : 0;
    if (end > room)
        refuse("film %d: its caption's pieces are too few for \"%s\"", number, name);
}

static Bytes frame_and_stills() {
    ScreenPictures pictures;
    const auto words = [&](int first, int last, const Draw &draw) {
        pictures.add(screen(draw), first, last, 4, "words");
    };
    pictures.add(screen([](cairo_t *c) { dark_screen(c, "MOVIES"); }), 372, 375, 8, "ground");
    pictures.add_plain(376, kNight);
    words(379, 379, [](cairo_t *c) {
        box(c, 0, 0, 512, 384, kNight);
        box(c, 64, down(114), 384, down(1), kLockedOnNight);
        key_sign(c, kLeftEdge, kTabBase, "L1", kLockedOnNight);
        key_sign(c, 456, kTabBase, "R1", kLockedOnNight);
    });
    words(377, 377, [](cairo_t *c) { // the program shows it at half its brightness
        box(c, 0, 0, 64, down(64), {0x5C6086});
        padlock(c, 32, 27, {0xA0A4D0});
    });
    words(378, 378, [](cairo_t *c) {
        constexpr double kLine = 3, kSide = 72;
        box(c, 0, 0, kSide, down(kLine), kWhite);
        box(c, 0, down(kSide - kLine), kSide, down(kLine), kWhite);
        box(c, 0, 0, kLine, down(kSide), kWhite);
        box(c, kSide - kLine, 0, kLine, down(kSide), kWhite);
    });
    words(380, 383, [](cairo_t *c) {
        foot(c, {{kCircle, "Play"}, {{}, "End the film", "START"}, {kCross, "Back"}});
        locked_caption(c, 64, "You haven't seen it yet.");
    });
    for (int i = 0; i < kTabs; i++) {
        words(384 + i, 384 + i, [=](cairo_t *c) { tab(c, i, false); });
        words(ikgMvTabChr[i], ikgMvTabChr[i], [=](cairo_t *c) { tab(c, i, true); });
    }
    for (int i = 0; i < kMovies; i++) {
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kThumbnails + i)];
        pictures.add(screen([&](cairo_t *c) { still(c, t.x, down(t.y), i); }), kThumbnails + i, 8, "stills");
    }
    return texture_set(pictures.set);
}

static Bytes captions() {
    ScreenPictures pictures;
    for (const GALLERY_MOVIE &movie : ikgMovie)
        for (const int piece : movie.name)
            if (piece)
                pictures.add(screen([&](cairo_t *c) { caption(c, movie.flag); }), piece, 4, "words");
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    return name == "SA_MV115.XTS" ? frame_and_stills() : captions();
}
