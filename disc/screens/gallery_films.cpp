// The film viewer: its frame and tabs, and for each film a still and a caption.
#include "disc/film/tale.h"
#include "disc/paint/screen.h"
#include "disc/stages/stages.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_tex.h"
#include <algorithm>

// In the order of the tabs' numbers, which also pick the button and its chosen picture.
static const char *const kTabNames[kTabs] = {"OPENING", "CAMPAIGN", "TACTICS 1", "TACTICS 2"};

namespace {
// A film, by its bit. `before` is what it shares with others, whose first piece it is.
struct Film {
    // A film with a stage may leave the label null, as the still then shows the stage. A film
    // without a stage needs both a label and a name, because there is no stage to borrow them
    // from.
    const char *name, *label; // under the still, where it isn't the stage
    int stage = 0;
    const char *before = "";
};
} // namespace
// clang-format off
static const Film kFilms[kMovies] = {
    {"What this game is about", "ABOUT"},
    {"Opening", "OPENING"},
    {"", nullptr, 1},
    {"", nullptr, 2},
    {"", nullptr, 3},
    {"", nullptr, 4},
    {"", nullptr, 5},
    {"", nullptr, 6},
    {"", nullptr, 7},
    {"The other plan", nullptr, 7},
    {"", nullptr, 8},
    {"", nullptr, 9},
    {"The end of the campaign", "ENDING"},
    {"What comes after", "AFTER"},
    {"Choose your side", "OPENING"},
    {"A new machine: QU1", "QU1"},
    {"A new machine: XO1", "XO1"},
    {"A new machine: HUW", "HUW"},
    {"A new machine: JE2", "JE2"},
    {"The highest rank of QUIR", "RANK"},
    {"The highest rank of VORX", "RANK"},
    {"A new licence", "LICENCE", 0, "QUIR reports:"},
    {"A second duel", "DUEL 2", 0, "QUIR reports:"},
    {"A first duel", "DUEL 1", 0, "QUIR reports:"},
    {"A bad day", "BAD DAY", 0, "QUIR reports:"},
    {"A good day", "GOOD DAY", 0, "QUIR reports:"},
    {"A great day", "GREAT DAY", 0, "QUIR reports:"},
    {"Mission lost", "LOST", 0, "QUIR reports:"},
    {"A new licence", "LICENCE", 0, "VORX reports:"},
    {"A good day", "GOOD DAY", 0, "VORX reports:"},
    {"A bad day", "BAD DAY", 0, "VORX reports:"},
    {"Mission lost", "LOST", 0, "VORX reports:"},
    {"A great day", "GREAT DAY", 0, "VORX reports:"},
    {"HEB", "HEB", 0, "A new machine:"},
    {"YUB", "YUB", 0, "A new machine:"},
    {"JIP", "JIP", 0, "A new machine:"},
    {"A new machine: PUX", "PUX"},
    {"Honours from VORX", "HONOURS"},
    {"Honours from QUIR", "HONOURS"},
};
// clang-format on

static const GALLERY_MOVIE &movie_of(int number) {
    // The number must occur as a flag in ikgMovie: the result is read without a test for the end.
    return *std::ranges::find(ikgMovie, number, &GALLERY_MOVIE::flag);
}

// One of the film's own views, with the first figure in the middle. The opening is shot, and has none.
static View view_of(int number) {
    const Tale *const tale = find_tale([&](const Tale &t) { return t.file.number == movie_of(number).file; });
    // A tale gives its poster if it has one, or else the view of its `still` passage. That passage
    // must exist even beside a poster, since the argument of value_or is worked out in both cases.
    // Films without a tale get the fixed view.
    View view = tale ? tale->poster.value_or(tale->passages[tale->still].view)
                     : View{1, {14700, 10600}, 0, kLow, {{"TAV", 0, 46, 50, kStrikes}, {"YW2", 12, 54, -60}}};
    // Kept as a value, because the loop changes the first figure too. Figures at 5 and 17 end up
    // at 0 and 12, so their distance stays. The view needs at least one figure, or at() throws.
    const double aside = view.cast.at(0).right;
    for (Figure &figure : view.cast)
        figure.right -= aside;
    return view;
}

static void still(cairo_t *c, double x, double y, int number) {
    constexpr int kFine = 3, kWide = 64, kLabelHigh = 13;
    constexpr double kLens = 34;
    const Film &film = kFilms[number];
    const double high = down(64);
    // Painted three times as fine, 192 pixels for 64 units, and shrunk below. It is one unit
    // higher than the space above the label, so the label covers its lower edge and no gap shows.
    const Painting picture =
        painted(view_of(number), kFine * kWide, kFine * int(high - kLabelHigh + 1), kLens);
    cairo_save(c);
    cairo_translate(c, x, y);
    cairo_scale(c, 1. / kFine, 1. / kFine);
    cairo_set_source_surface(c, picture.surface.get(), 0, 0);
    // Repeats the edge pixels outwards; otherwise the shrinking would mix the border with
    // transparency. The paint then also runs past the still, which doesn't matter as only the
    // thumbnail's piece is cut out.
    cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_PAD);
    cairo_paint(c);
    cairo_restore(c);
    box(c, x, y + high - kLabelHigh, kWide, kLabelHigh, kWhite);
    // Stage 3 gives "STAGE 3". The label is read only where the stage is 0, so the null ones are
    // never touched.
    text(c, x + kWide / 2, y + high - 3, film.stage ? "STAGE " + std::to_string(film.stage) : film.label,
         kLabel, kNight, kCentre);
}

constexpr double kTabBase = down(84) + 15;

static void tab(cairo_t *c, int which, bool chosen) {
    // The place is that of the plain button even for a chosen tab, so the chosen picture's piece
    // must lie at the same spot.
    const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kTabButtons + which)];
    const double y = down(t.y);
    box(c, t.x, y, 96, down(30), kNight);
    const double wide = text(c, t.x, kTabBase, kTabNames[which], kHint, chosen ? kWhite : kLockedOnNight);
    if (chosen)
        box(c, t.x, down(111), wide, down(3), kWhite);
}

static void caption(cairo_t *c, int number) {
    const Film &film = kFilms[number];
    const GALLERY_MOVIE *const movie = &movie_of(number);
    // The caption starts at the film's first piece, so entry 0 of its name must be a real piece.
    const IK_TextureINFO_tag &first = ikstTexInfo[size_t(movie->name[0])];
    const double base = down(first.y) + 19;
    double x = first.x;
    box(c, 0, down(first.y), 512, down(32), kNight);
    if (*film.before) {
        text(c, x, base, film.before, kSentence, kSecondText);
        // Moves on by the piece's width and not the text's. The first piece is shared between
        // films, so what follows must start exactly at its end.
        x += first.w;
    }
    if (film.stage) {
        const std::string stage = "Stage " + std::to_string(film.stage);
        x += text(c, x, base, stage, kSentence, kSecondText) + 10;
    }
    // A film without its own name takes that of its stage. Stages count from 1 and the table from
    // 0, so stage 1 reads entry 0.
    const char *const name = *film.name ? film.name : kStages[film.stage - 1].name;
    const double end = x + text(c, x, base, name, kSentence, kWhite);
    // Adds up where the pieces end, skipping the entries that are 0. From x 64, pieces of 128 and
    // 64 reach 256, so a name that ends at 260 is refused rather than cut off.
    double room = first.x;
    for (const int piece : movie->name)
        room += piece ? ikstTexInfo[size_t(piece)].w : 0;
    if (end > room)
        refuse("film %d: its caption's pieces are too few for \"%s\"", number, name);
}

static Bytes frame_and_stills() {
    ScreenPictures pictures;
    const auto words = [&](Pieces pieces, const Draw &draw) {
        pictures.add(screen(draw), pieces, 4, "words");
    };
    const auto word = [&](int number, const Draw &draw) { words({number, number}, draw); };
    pictures.add(screen([](cairo_t *c) { dark_screen(c, "MOVIES"); }), kMovieStrip, 8, "ground");
    pictures.add_plain(kMovieGround, kNight);
    word(kTabBand, [](cairo_t *c) {
        box(c, 0, 0, 512, 384, kNight);
        box(c, 64, down(114), 384, down(1), kLockedOnNight);
        key_sign(c, kLeftEdge, kTabBase, "L1", kLockedOnNight);
        key_sign(c, 456, kTabBase, "R1", kLockedOnNight);
    });
    word(kMovieBox, [](cairo_t *c) { // the program shows it at half its brightness
        box(c, 0, 0, 64, down(64), {0x5C6086});
        padlock(c, 32, 27, {0xA0A4D0});
    });
    word(kMovieFrame, [](cairo_t *c) {
        // The inside is 66 wide, which leaves a still of 64 one unit of room on either side.
        constexpr double kLine = 3, kSide = 72;
        box(c, 0, 0, kSide, down(kLine), kWhite);
        box(c, 0, down(kSide - kLine), kSide, down(kLine), kWhite);
        box(c, 0, 0, kLine, down(kSide), kWhite);
        box(c, kSide - kLine, 0, kLine, down(kSide), kWhite);
    });
    words(kMovieFoot, [](cairo_t *c) {
        foot(c, {{kCircle, "Play"}, {{}, "End the film", "START"}, {kCross, "Back"}});
        locked_caption(c, 64, "You haven't seen it yet.");
    });
    for (int i = 0; i < kTabs; i++) {
        word(kTabButtons + i, [=](cairo_t *c) { tab(c, i, false); });
        word(ikgMvTabChr[i], [=](cairo_t *c) { tab(c, i, true); });
    }
    // A film's number is also its place among the thumbnails and in kFilms, so the three must keep
    // the same order. Each still gets a screen of its own.
    for (int i = 0; i < kMovies; i++) {
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(kThumbnails + i)];
        pictures.add(screen([&](cairo_t *c) { still(c, t.x, down(t.y), i); }), kThumbnails + i, 8, "stills");
    }
    return texture_set(pictures.set);
}

static Bytes captions() {
    ScreenPictures pictures;
    // The whole caption is painted again for each of its pieces, and one piece is cut from it;
    // entries of 0 are unused. A shared piece comes up once for each film that uses it, so its
    // words must be the same in all of them.
    for (const GALLERY_MOVIE &movie : ikgMovie)
        for (const int piece : movie.name)
            if (piece)
                pictures.add(screen([&](cairo_t *c) { caption(c, movie.flag); }), piece, 4, "words");
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    // Any other name gives the captions.
    return name == "SA_MV115.XTS" ? frame_and_stills() : captions();
}
