// The music player: a cover for each track, and its name.
#include "disc/paint/screen.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_tex.h"
#include <cmath>

// What the music is like, and so its cover.
enum Air { kCold, kWarm, kBoth, kMist };
static const struct {
    const char *name;
    Air air;
} kNames[kTracks] = {
    {"Before the wind", kBoth},
    {"Warm front", kWarm},
    {"Campaign", kBoth},
    {"Clear air", kBoth},
    {"Maps on the table", kMist},
    {"Morning report", kMist},
    {"Night watch", kMist},
    {"VORX makes its plans", kMist},
    {"Thermals", kWarm},
    {"Cold front", kCold},
    {"After the storm", kBoth},
    {"Under the mountain", kCold},
    {"The wind turns", kBoth},
    {"Pressure rises", kWarm},
    {"High clouds", kMist},
    {"The gun unfolds", kCold},
    {"Long range", kWarm},
    {"The second engine", kCold},
    {"Six thrusters", kWarm},
    {"You or me", kWarm},
    {"The cloud comes down", kWarm},
};

constexpr double kSide = 60, kHigh = down(kSide);

static void cover(cairo_t *c, double x, double y, int track, bool chosen) {
    const Air air = kNames[track].air;
    const double a = track * 2.4, cx = x + 30 + 16 * std::cos(a), cy = y + 26 + 14 * std::sin(a);
    const Points line = curve({{x + 44, y - 20}, {x + 34, y + 10}, {x + 40, y + 30}, {x + 26, y + 70}});
    cairo_save(c);
    cairo_rectangle(c, x, y, kSide, kHigh);
    cairo_clip(c);
    const std::vector<Hill> hills = {{cx, cy, 26, 1.2}, {2 * x + 60 - cx, 2 * y + 52 - cy, 24, -.8}};
    const auto cold = [&] { ground(c, {hills, kTitleColdLow, kTitleColdHigh, -1.05, 1.05, kColdLines}); };
    const auto warm = [&] { ground(c, {hills, kWarmLow, kWarmHigh, -.8, 1.2, kWarmLines}); };
    switch (air) {
    case kCold:
        cold();
        break;
    case kWarm:
        warm();
        break;
    case kMist:
        ground(c, {hills, {0x6C7A92}, {0x93A0B4}, -1.05, 1.05, kColdLines});
        break;
    case kBoth:
        cold();
        cairo_save(c);
        clip_east(c, line);
        warm();
        cairo_restore(c);
        ::line(c, line, kWhite, 2);
        break;
    }
    const std::string number = std::to_string(track + 1);
    if (chosen) {
        box(c, x, y, kSide, kHigh, kWhite);
        text(c, x + 7, y + 24, number, {Type::kBold, 22, 0}, kNight);
        shape(c, {{x + 8, y + 33}, {x + 18, y + 39}, {x + 8, y + 45}}, kNight);
    } else {
        text(c, x + 7, y + 24, number, {Type::kBold, 22, 0}, kNight);
    }
    cairo_restore(c);
}

static void caption(cairo_t *c, int track) {
    const auto &pieces = ikgBGMPlay[track].name;
    const IK_TextureINFO_tag &first = ikstTexInfo[size_t(pieces[0])];
    box(c, 0, down(first.y), 512, down(32), kNight);
    double room = 0;
    for (const int piece : pieces)
        room += piece ? ikstTexInfo[size_t(piece)].w : 0;
    if (text(c, first.x, down(first.y) + 19, kNames[track].name, kSentence, kWhite) > room)
        refuse("track %d: its name's pieces are too few", track);
}

Bytes make(const std::string &) {
    ScreenPictures pictures;
    pictures.add(screen([](cairo_t *c) { dark_screen(c, "MUSIC"); }), kMusicStrip, 8, "ground");
    pictures.add_plain(kMusicGround, kNight);
    pictures.add_plain(kMusicLine, kLockedOnNight);
    pictures.add(screen([](cairo_t *c) {
                     foot(c, {{kCircle, "Play"},
                              {{}, "Hold it to repeat", "SELECT"},
                              {kTriangle, "Stop"},
                              {kCross, "Back"}});
                     locked_caption(c, 70, "Opens as you play on.");
                 }),
                 kMusicFoot, 4, "words");
    for (int i = 0; i < kTracks; i++) {
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kTrackButtons + i)];
        for (const bool chosen : {false, true})
            pictures.add(screen([&](cairo_t *c) { cover(c, t.x, down(t.y), i, chosen); }),
                         (chosen ? kChosenTracks : kTrackButtons) + i, 8, "covers");
        for (const int piece : ikgBGMPlay[i].name)
            if (piece)
                pictures.add(screen([&](cairo_t *c) { caption(c, i); }), piece, 4, "words");
    }
    return texture_set(pictures.set);
}
