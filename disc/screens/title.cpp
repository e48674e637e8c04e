// The title: both sides' machines, and the front between them.
#include "disc/paint/screen.h"
#include "disc/units/machines.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_title.h"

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

static void mark(cairo_t *c, Colour colour) {
    word_mark(c, 256, 100, 56, colour, kCentre);
}

constexpr Colour kLight{0xFFFFFF}; // that passes through the prompt
static void prompt(cairo_t *c, Colour colour) {
    text(c, 256, 345, "PRESS START", {Type::kBold, 17, 3}, colour, kCentre);
}

static void notice(cairo_t *c) {
    text(c, 256, 364, "Keep the memory card in slot 1 while the game saves.", {Type::kRegular, 10.5, 0},
         kSecondText, kCentre);
}

static void title(cairo_t *c) {
    masses(c);
    front(c, kFront, 48, 42, {1, 2, 3}); // no sign behind the word mark
    portrait(c, machine_standing("TAV"), 112, 428, 20, -28, 6);
    portrait(c, machine_standing("YW2"), 404, 428, 20.5, 30, 6);
    mark(c, kNight);
    band(c);
    notice(c);
}

Bytes make(const std::string &) {
    ScreenPictures pictures;
    const Painting ground = screen(title);
    // Pieces that fade in must not overlap, so the ground leaves the word mark's rows to its own two.
    pictures.add(screen([](cairo_t *c) {
                     title(c);
                     const IK_TextureINFO_tag &left = ikstTexInfo[kTitleMark.first];
                     cairo_set_operator(c, CAIRO_OPERATOR_CLEAR);
                     box(c, 0, down(left.y), 512, down(left.h), kNight);
                 }),
                 kTitleTop.first, kTitleMiddle.last, 8, "ground");
    pictures.add(ground, kTitleMark, 8, "ground");
    pictures.add(ground, kTitleFoot, 8, "ground");
    pictures.add(screen([](cairo_t *c) {
                     band(c);
                     prompt(c, kSecondText);
                 }),
                 kTitlePrompt, 4, "prompt");
    pictures.add(screen([](cairo_t *c) { prompt(c, kLight); }), kTitleLight, 4, "light");
    pictures.add(screen(notice), kTitleNotice, 4, "notice");
    // The word mark stands on black first, and brings a strip of the ground along; a flash passes over it.
    pictures.add(screen([](cairo_t *c) {
                     cairo_rectangle(c, 0, 34, 512, 76);
                     cairo_clip(c);
                     masses(c);
                     mark(c, kNight);
                 }),
                 kMarkOnBlack, 8, "alone");
    pictures.add(screen([](cairo_t *c) { mark(c, kWhite); }), kMarkFlash, 4, "flash");
    return texture_set(pictures.set);
}
