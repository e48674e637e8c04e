// The films that are told (tale.h). A name that ends in .png gives a strip of that film's pictures instead.
#include "disc/film/film.h"
#include "disc/film/tale.h"
#include "disc/paint/people.h"
#include "disc/paint/png.h"
#include "disc/sound/speech.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace {

// ---- the music ----

// Four bars that go round, and a chord to end on.
struct Theme {
    double tempo;
    const Instrument &lead;
    std::array<const char *, 4> chords, tune;
    const char *last_chord, *last_note;
    const char *bass, *plucks, *drum;
};

// By mood. Most begin with the title's rising fifth.
// clang-format off
const Theme kThemes[] = {
    {76,  kGlass,   {"Dm9", "Bbmaj7", "Fmaj7", "C6"},  {"d5:1 a5:3", "g5:1 f5 d5:2", "c5:1 a5:3", "g5:2 e5"},
     "Dm9", "d5:4",    "0---------------", "..1...2...3...2.", nullptr},
    {72,  kCello,   {"Dm7", "Bbmaj7", "Gm9", "A7sus4"}, {"d3:3 a3:1", "bb3:3 a3:1", "g3:2 bb3", "a3:4"},
     "Dm9", "d3:4",    "0--.....0-......", "......3.......2.", "o.......o.o....."},
    {100, kStrings, {"Dm9", "Bbmaj7", "Fmaj7", "A7"},  {"d5:1 a5:3", "g5:1 f5 d5:2", "c5:1 a5:2 g5:1", "e5:2 c#5"},
     "Dm9", "d5:4",    "0.0.0-..0.0.0-..", "1.2.3.2.4.3.2.3.", "x...o...x.o.o..."},
    {88,  kStrings, {"Dadd9", "Gmaj7", "Bm7", "Asus4"}, {"d5:1 a5:3", "b5:1 a5 f#5:2", "f#5:1 b5:2 a5:1", "e5:2 a5"},
     "Dadd9", "d6:4",  "0-----..0---....", "1.2.3.4.3.2.3.2.", nullptr},
    {62,  kKeys,    {"Gm9", "Dm7", "Bbmaj7", "A7sus4"}, {"bb4:2 a4:1 g4", "f4:3 d4:1", "d4:2 f4", "e4:4"},
     "Dm9", "d4:4",    "0---------------", "........2.......", nullptr},
    {92,  kBrass,   {"Bbmaj7", "F", "Gm7", "C"},       {"f3:2 bb3:1.5 c4:.5", "a3:3 f3:1", "g3:2 d4", "c4:4"},
     "F", "f3:4",      "0--.0-..0--.0-..", "....1.......2...", "X.....x.x...o..."},
};
// clang-format on

// It is played a little faster or slower, so that the last chord comes as the last words end.
Score music(const Theme &theme, double seconds) {
    const int bars = std::max(1, int(std::lround(seconds * theme.tempo / 60 / 4)));
    Score s(bars * 4 * 60 / seconds);
    for (int bar = 0; bar < bars; bar++) {
        const char *const chord = theme.chords[size_t(bar % 4)];
        s.chords(kPad, bar, chord, .45);
        s.steps(kBass, bar, chord, theme.bass, .5);
        s.steps(kPluck, bar, chord, theme.plucks, .3);
        s.melody(theme.lead, bar, theme.tune[size_t(bar % 4)], .5);
    }
    if (theme.drum)
        s.drum(kLowTom, 0, bars, theme.drum, .45);
    s.chords(kPad, bars, theme.last_chord, .5);
    s.steps(kBass, bars, theme.last_chord, "0---------------", .5);
    s.melody(theme.lead, bars, theme.last_note, .5);
    return s;
}

// ---- the band ----

constexpr double kWide = 512, kFace = 54, kFaceTop = kBand + 6;
constexpr int kMouths = 3;

const people::Person *person(Speaker speaker) {
    using namespace people;
    constexpr std::pair<Speaker, const Person *> kFaces[] = {
        {CONTROL, &kControl}, {BEK, &kBek}, {ZUD, &kZud}, {WOX, &kWox}, {TIQ, &kTiq}, {QIB, &kQib},
        {YOV, &kYov},         {YIG, &kYig}, {DUI, &kDui}, {ZIF, &kZif}, {ACE, &kAce}, {ENEMY, &kRaider}};
    const auto *found = std::ranges::find(kFaces, speaker, &std::pair<Speaker, const Person *>::first);
    return found == std::end(kFaces) ? nullptr : found->second;
}

// The words, and the face of whoever says them.
void paint_band(cairo_t *c, const Passage &passage, double mouth) {
    constexpr double kRightEdge = 476, kFirstLine = 345, kApart = 18;
    band(c);
    const people::Person *const who = person(passage.speaker);
    const double x = kLeftEdge + (who ? kFace + 12 : 0);
    if (paragraph(c, x, kFirstLine, passage.words, kSentence, kWhite, kRightEdge - x, kApart) >
        kFirstLine + kApart)
        refuse("too long for the band: %s", passage.words);
    if (!who)
        return;
    cairo_rectangle(c, kLeftEdge, kFaceTop, kFace, kFace);
    cairo_clip(c);
    cairo_translate(c, kLeftEdge, kFaceTop);
    cairo_scale(c, kFace / 64, kFace / 64);
    people::ground(c, *who);
    people::bust(c, *who, false);
    if (mouth > 0)
        people::open_mouth(c, mouth);
}

void paint_heading(cairo_t *c, const char *heading) {
    constexpr double kTop = 20;
    if (heading == kWordMark) {
        box(c, 0, kTop, kWide, 64, kNight);
        word_mark(c, kWide / 2, kTop + 52, 40, kFog, kCentre);
    } else if (heading) {
        box(c, 0, kTop, kLeftEdge + width(c, heading, kSetting) + 12, 28, kNight);
        text(c, kLeftEdge, kTop + 20, heading, kSetting, kWhite);
    }
}

// ---- the film ----

// Views are painted larger than the picture over the band, which moves about in them.
constexpr double kLarger = 1.14;
constexpr int kViewRows = int(kFilmHeight * kBand / 384) + 1;
constexpr double kLeadIn = .7, kPause = .6, kLeadOut = 1.7, kWipe = .3; // seconds

struct Shown {
    const Passage &passage;
    Wave voice;
    double from, to;
    double speaks; // from this moment on
    Painting view;
    std::vector<Painting> words; // with heading and band, for each opening of the mouth
};

std::vector<Shown> prepared(const Tale &tale) {
    std::vector<Shown> all;
    for (const Passage &passage : tale.passages) {
        const double from = all.empty() ? 0 : all.back().to, speaks = from + (all.empty() ? kLeadIn : kWipe);
        const Wave voice = speech(passage.speaker, spelt(passage.words).c_str()).wave;
        all.push_back({passage,
                       voice,
                       from,
                       speaks + double(voice.size()) / rate + kPause - kWipe,
                       speaks,
                       painted(passage.view, int(kFilmWidth * kLarger), int(kViewRows * kLarger)),
                       {}});
        for (int mouth = 0; mouth < kMouths; mouth++)
            all.back().words.push_back(film_picture([&](cairo_t *c) {
                paint_heading(c, passage.heading);
                paint_band(c, passage, mouth / (kMouths - 1.));
            }));
    }
    all.back().to += kLeadOut;
    return all;
}

// The louder the voice, the wider; it changes with every third picture.
size_t mouth(const Shown &shown, double now) {
    constexpr double kHeld = 3. / kFilmRate, kWideOpen = .13;
    const double from = std::floor((now - shown.speaks) / kHeld) * kHeld * rate, samples = kHeld * rate;
    if (from < 0 || from + samples > double(shown.voice.size()))
        return 0;
    double sum = 0;
    for (const float sample : std::span(shown.voice).subspan(size_t(from), size_t(samples)))
        sum += sample * sample;
    return size_t(std::min(std::sqrt(sum / samples) / kWideOpen, 1.) * (kMouths - 1));
}

void paint_passage(cairo_t *c, const Shown &shown, double now) {
    constexpr double kSlowest = 5; // A shorter passage doesn't get to the end of its move.
    const Passage::Move move = shown.passage.move;
    const double done = (now - shown.from) / std::max(shown.to + kWipe - shown.from, kSlowest);
    const double way = move == Passage::kAway || move == Passage::kToTheLeft ? 1 - done : done;
    const bool pans = move == Passage::kToTheLeft || move == Passage::kToTheRight;
    const double scale = pans ? 1 : std::lerp(1.002 / kLarger, 1, way);

    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_rectangle(c, 0, 0, kFilmWidth, kViewRows);
    cairo_clip(c);
    cairo_scale(c, scale, scale);
    cairo_set_source_surface(c, shown.view.surface.get(),
                             (kFilmWidth / scale - shown.view.width) * (pans ? way : .5),
                             (kViewRows / scale - shown.view.height) / 2);
    cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_BILINEAR);
    cairo_set_operator(c, CAIRO_OPERATOR_SOURCE);
    cairo_paint(c);
    cairo_restore(c);
    lay(c, shown.words[mouth(shown, now)]);
}

// Each passage is wiped over the one before.
void paint_film(cairo_t *c, const std::vector<Shown> &all, double now) {
    const auto shown = std::ranges::upper_bound(all, now, {}, &Shown::from) - 1;
    const double wiped = shown == all.begin() ? 1 : between(now, shown->from, shown->from + kWipe);
    if (wiped < 1) {
        paint_passage(c, shown[-1], now);
        box(c, kWide * wiped, 0, 3, kBand, kWhite);
        cairo_rectangle(c, 0, 0, kWide * wiped, 384);
        cairo_clip(c);
    }
    paint_passage(c, *shown, now);
    fade_ends(c, now, all.back().to);
}

// The middle of each passage, side by side.
Bytes strip(const std::vector<Shown> &all) {
    return png_file(paint(kFilmWidth * int(all.size()), kFilmHeight, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        for (int i = 0; const Shown &shown : all) {
            const Painting picture =
                film_picture([&](cairo_t *c) { paint_film(c, all, (shown.from + shown.to) / 2); });
            cairo_set_source_surface(c, picture.surface.get(), kFilmWidth * i++, 0);
            cairo_paint(c);
        }
    }));
}

} // namespace

Bytes make(const std::string &name) {
    constexpr double kVoiceLevel = .8, kMusicLevel = .33;
    constexpr int kGroup = 3 * kFilmRate;
    const Tale *const tale =
        find_tale([&](const Tale &t) { return t.file.name == name.substr(0, name.find('.')); });
    if (!tale)
        refuse("no tale has this name");
    const std::vector<Shown> all = prepared(*tale);
    if (name.ends_with(".png"))
        return strip(all);

    const double seconds = all.back().to;
    SoundTrack sound;
    for (const Shown &shown : all)
        sound.add(shown.voice, shown.speaks, kVoiceLevel);
    sound.add(music(kThemes[tale->mood], seconds - kLeadOut - kPause), 0, kMusicLevel);
    return film(
        seconds, [&](cairo_t *c, double now) { paint_film(c, all, now); }, sound, kGroup);
}
