// The title: both sides' machines, and the front between them.
#include "disc/machines.h"
#include "disc/texture.h"
#include "prg/tl/tik_tex.h"

static const Points kFront = curve({{392, -30}, {352, 40}, {281, 118}, {270, 190}, {240, 290}, {206, 410}});

static void masses(cairo_t *c) {
    ground(c, {{{96, 190, 120, -1.1}, {250, -40, 120, .7}, {-20, 420, 120, .5}, {300, 330, 90, .6}},
               kTitleColdLow,
               kTitleColdHigh,
               -1.05,
               .75,
               faint(kWhite, .55)});
    cairo_save(c);
    clip_east(c, kFront);
    ground(c, {{{420, 215, 120, 1.25}, {540, -30, 120, -.6}, {300, 20, 110, .1}, {250, 330, 70, -.5}},
               kWarmLow,
               kWarmHigh,
               -.6,
               1.3,
               {0xFFF3DC, .55}});
    cairo_restore(c);
}

static void mark(cairo_t *c) {
    word_mark(c, 256, 100, 56, kNight, kCentre);
}

static void notice(cairo_t *c) {
    text(c, 256, 364, "Keep the memory card in slot 1 while the game saves.", {Type::kRegular, 10.5, 0},
         kSecondText, kCentre);
}

static void screen(cairo_t *c) {
    masses(c);
    front(c, kFront, 48, 42, {1, 2, 3}); // no sign behind the word mark
    portrait(c, tav().posed(), 112, 428, 20, -28, 6);
    portrait(c, yw2().posed(), 404, 428, 20.5, 30, 6);
    mark(c);
    band(c);
    notice(c);
}

Bytes make(const std::string &) {
    const Painting ground = paint(512, 448, screen);
    const Painting prompt = paint(512, 448, [&](cairo_t *c) {
        band(c);
        text(c, 256, 345, "PRESS START", {Type::kBold, 17, 3}, kWhite, kCentre);
    });
    // The word mark stands on black first, and brings a strip of the ground along.
    const Painting alone = paint(512, 448, [&](cairo_t *c) {
        cairo_rectangle(c, 0, 34, 512, 76);
        cairo_clip(c);
        masses(c);
        mark(c);
    });
    std::vector<Texture> set;
    const auto add = [&](const Painting &from, int first, int last, int bits, const char *table) {
        for (int i = first; i <= last; i++) {
            const IK_TextureINFO_tag &t = ikstTexInfo[i];
            set.push_back({t.bmpName, bits, cut(from, int(t.x), int(t.y), int(t.w), int(t.h)), table});
        }
    };
    add(ground, 0, 3, 8, "ground");
    add(ground, 6, 6, 8, "ground");
    add(ground, 25, 28, 8, "ground");
    add(ground, 11, 12, 8, "ground");
    add(prompt, 15, 16, 4, "prompt");
    add(paint(512, 448, notice), 29, 32, 4, "notice");
    add(alone, 33, 33, 8, "alone");
    return texture_set(set);
}
