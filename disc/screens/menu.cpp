// The top menu: its rows, what they say, and the choices of story mode and gallery.
#include "disc/paint/screen.h"
#include "disc/units/machines.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_topmenu.h"

namespace {
struct Row {
    const char *name, *sentence, *locked_sentence;
};
} // namespace
static const Row kRows[kMenuRowCount] = {
    {"STORY MODE", "Nine stages along the front.\nStart anew, or carry on.", nullptr},
    {"STAGE SELECT", "Replay any stage\nthat you have cleared.",
     "Opens with the first stage\nthat you clear."},
    {"TACTICS BATTLE", "Missions of either side,\nwith a machine of your choice.",
     "Opens when the\ncampaign is won."},
    {"RECORDS", "Times, hits and ranks\nof every stage.", nullptr},
    {"GALLERY", "Machines, films and music\nof the war.", nullptr},
    {"OPTIONS", "Controls, sound,\nand the memory card.", nullptr},
};
constexpr int kStory = 0, kGallery = 4;

static double top(int row) {
    return down(kMenuTop + kMenuRows * row);
}

static void menu(cairo_t *c) {
    const Points line = curve({{410, -30}, {388, 60}, {352, 150}, {366, 240}, {340, 330}, {330, 410}});
    menu_ground(c, line, {{120, 60, 150, .8}, {330, 330, 130, -.7}, {-30, 330, 120, -.5}, {330, 60, 80, -.3}},
                {{560, 120, 150, 1}, {400, -40, 90, -.5}, {470, 420, 130, -.7}});
    cairo_save(c);
    clip_east(c, line);
    constexpr Colour kTint{0xD18B29};
    portrait(c, machine_standing("YW2"), 462, 400, 20, -20, 4, kShade, &kTint);
    cairo_restore(c);
    front(c, line, 40, 44);
    word_mark(c, kLeftEdge, 52, 20, kNight);
    band(c);
    band_hints(c, {{kCircle, "Select"}, {kCross, "Back"}});
}

static Painting with_row(int number, bool locked) {
    return screen([&](cairo_t *c) {
        menu(c);
        row(c, top(number), kRows[number].name, locked);
    });
}
static Painting selected(int number, bool locked) {
    return screen([&](cairo_t *c) { selected_row(c, top(number), 296, kRows[number].name, locked); });
}
static Painting sentence(const char *words) {
    return screen([&](cairo_t *c) {
        band(c);
        band_words(c, words, kLeftEdge, 250);
    });
}

namespace {
// The bar runs on, and the choices stand in it.
struct Choice {
    const char *word, *sentence;
    double x;
};
} // namespace
static const Choice kStoryChoices[] = {
    {"NEW GAME", "Begin with the first stage.\nIt replaces any story so far.", 208},
    {"CONTINUE", "Go on after the last stage\nthat you have cleared.", 336}};
static const Choice kGalleryChoices[] = {{"MODELS", "Machines of both sides,\nfrom all around.", 208},
                                         {"MOVIES", "Films that you have seen.", 304},
                                         {"MUSIC", "The music of the campaign.", 400}};

template <int N> static Painting choices(const Choice (&choices)[N], int row, int chosen) {
    constexpr Type kWords{Type::kBold, 16, .5};
    return screen([&](cairo_t *c) {
        const double y = top(row);
        box(c, 0, y, 512, kBarHeight, kNight);
        for (int i = 0; i < N; i++) {
            const Choice &a = choices[i];
            if (i == chosen)
                box(c, a.x - 9, y + 5, width(c, a.word, kWords) + 18, 22, kWhite);
            text(c, a.x, y + 22, a.word, kWords, i == chosen ? kNight : kLockedOnNight);
        }
    });
}

static Bytes ground_and_rows() {
    ScreenPictures pictures;
    pictures.add(screen(menu), kMenuGround, 8, "ground");
    for (int i = 0; i < kMenuRowCount; i++) {
        pictures.add(with_row(i, false), kMenuRow[i].name, 8, "ground");
        if (kRows[i].locked_sentence)
            pictures.add(with_row(i, true), kLockedRow[i].name, 8, "ground");
    }
    return texture_set(pictures.set);
}

static Bytes selection() {
    ScreenPictures pictures;
    for (int i = 0; i < kMenuRowCount; i++) {
        pictures.add(selected(i, false), kMenuRow[i].bar, 4, "bar");
        pictures.add(sentence(kRows[i].sentence), kMenuRow[i].words, 4, "words");
        if (kRows[i].locked_sentence) {
            pictures.add(selected(i, true), kLockedRow[i].bar, 4, "locked bar");
            pictures.add(sentence(kRows[i].locked_sentence), kLockedRow[i].words, 4, "words");
        }
    }
    // The light at the selected row's point.
    pictures.add(screen([](cairo_t *c) {
                     const double y = top(0);
                     shape(c, {{296, y + 6}, {309, y + 16}, {296, y + 26}}, kWhite);
                 }),
                 kMenuRow[0].point, 4, "point");

    pictures.add(choices(kStoryChoices, kStory, -1), kStoryBar, 4, "words");
    pictures.add(choices(kGalleryChoices, kGallery, -1), kGalleryBar, 4, "words");
    for (int i = 0; i < 2; i++) {
        pictures.add(choices(kStoryChoices, kStory, i), kStoryChoice[i], 4, "words");
        pictures.add(sentence(kStoryChoices[i].sentence), kStoryWords + i, 4, "words");
    }
    for (int i = 0; i < 3; i++) {
        pictures.add(choices(kGalleryChoices, kGallery, i), kGalleryChoice[i], 4, "words");
        pictures.add(sentence(kGalleryChoices[i].sentence), kGalleryWords + i, 4, "words");
    }
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    return name == "SA_TOP01.XTS" ? ground_and_rows() : selection();
}
