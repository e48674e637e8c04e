// The films that are told (tale.h). A name that ends in .png gives a strip of that film's pictures instead.
#include "disc/film/shoot.h"
#include "disc/film/tale.h"
#include "disc/paint/png.h"
#include "disc/sound/cast.h"
#include "disc/sound/speech.h"
#include <algorithm>
#include <cmath>
#include <span>
#include <variant>

namespace {

// ---- the band ----

constexpr double kWide = kUnitsWide, kFace = 54, kFaceTop = kBand + 4;
constexpr int kMouths = 3;

const people::Person *person(const Passage &passage) {
    using namespace people;
    // Who stands beside his machine wears no helmet.
    const auto is_bek = [](const Figure &f) { return std::string_view(f.what) == "BEK"; };
    if (passage.speaker == BEK && (passage.take || std::ranges::any_of(passage.view.cast, is_bek)))
        return &kBekOnFoot;
    return face_of(passage.speaker);
}

// The words, and the face of whoever says them.
void paint_band(cairo_t *c, const Passage &passage, double mouth) {
    constexpr double kRightEdge = 476, kFirstLine = 345, kApart = 18;
    constexpr Type kName{Type::kBold, 10.5, .5};
    band(c);
    const people::Person *const who = person(passage);
    const double x = kLeftEdge + (who ? kFace + 12 : 0);
    if (paragraph(c, x, kFirstLine, passage.words, kSentence, kWhite, kRightEdge - x, kApart) >
        kFirstLine + kApart)
        refuse("too long for the band: %s", passage.words);
    if (!who)
        return;
    text(c, kLeftEdge + kFace / 2, kFaceTop + kFace - 1, who->name, kName, kWhite, kCentre);
    cairo_rectangle(c, kLeftEdge, kFaceTop, kFace, kFace - 11);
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
constexpr int kViewRows = int(kFilmHeight * kBand / kUnitsHigh) + 1;
constexpr double kLeadIn = .7, kPause = .6, kLeadOut = 1.7, kWipe = .3; // seconds

struct Shown {
    const Passage &passage;
    Wave voice;
    double from, to;
    double speaks; // The voice begins at this moment.
    std::variant<Painting, Footage> pictures;
    std::vector<Painting> words; // Heading and band, once for each opening of the mouth.
};

std::vector<Shown> prepared(const Tale &tale) {
    std::vector<Shown> all;
    for (const Passage &passage : tale.passages) {
        const double from = all.empty() ? 0 : all.back().to, speaks = from + (all.empty() ? kLeadIn : kWipe);
        const Wave voice = speech(passage.speaker, passage.words).wave;
        const double spoken = speaks + double(voice.size()) / rate + kPause - kWipe;
        const bool is_last = &passage == &tale.passages.back();
        if (passage.take) {
            Footage footage(passage.take);
            const double to = from + footage.seconds() - (is_last ? 0 : kWipe);
            if (spoken > to)
                refuse("the take %s is %.1f seconds too short for its words", passage.take, spoken - to);
            all.push_back({passage, voice, from, to, speaks, std::move(footage), {}});
        } else {
            all.push_back({passage,
                           voice,
                           from,
                           spoken + (is_last ? kLeadOut : 0),
                           speaks,
                           painted(passage.view, int(kFilmWidth * kLarger), int(kViewRows * kLarger)),
                           {}});
        }
        for (int mouth = 0; mouth < kMouths; mouth++)
            all.back().words.push_back(film_picture([&](cairo_t *c) {
                paint_heading(c, passage.heading);
                paint_band(c, passage, mouth / (kMouths - 1.));
            }));
    }
    return all;
}

// The louder the voice is, the wider the mouth opens. It changes with every third picture.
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

void paint_view(cairo_t *c, const Shown &shown, const Painting &view, double now) {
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
    cairo_set_source_surface(c, view.surface.get(), (kFilmWidth / scale - view.width) * (pans ? way : .5),
                             (kViewRows / scale - view.height) / 2);
    cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_BILINEAR);
    cairo_set_operator(c, CAIRO_OPERATOR_SOURCE);
    cairo_paint(c);
    cairo_restore(c);
}

// A take is moved up, so that its middle is that of the picture over the band.
void paint_passage(cairo_t *c, Shown &shown, double now, SoundTrack &sound) {
    if (Footage *const footage = std::get_if<Footage>(&shown.pictures)) {
        cairo_save(c);
        cairo_translate(c, 0, (kBand - kUnitsHigh) / 2);
        footage->develop(c, now - shown.from, sound, shown.from);
        cairo_restore(c);
    } else {
        paint_view(c, shown, std::get<Painting>(shown.pictures), now);
    }
    lay(c, shown.words[mouth(shown, now)]);
}

// The pictures of each passage are wiped over those of the one before. Its words are there at once.
void paint_film(cairo_t *c, std::vector<Shown> &all, double now, SoundTrack &sound) {
    const auto shown = std::ranges::upper_bound(all, now, {}, &Shown::from) - 1;
    const double wiped = shown == all.begin() ? 1 : between(now, shown->from, shown->from + kWipe);
    if (wiped < 1) {
        paint_passage(c, shown[-1], now, sound);
        box(c, kWide * wiped, 0, 3, kBand, kWhite);
        cairo_rectangle(c, 0, 0, kWide * wiped, kBand);
        cairo_rectangle(c, 0, kBand, kWide, kUnitsHigh - kBand);
        cairo_clip(c);
    }
    paint_passage(c, *shown, now, sound);
    fade_ends(c, now, all.back().to);
}

// The passages side by side, in the middle of each, or at four moments of each if there is a take.
Bytes strip(std::vector<Shown> &all) {
    const auto is_shot = [](const Shown &shown) { return shown.passage.take != nullptr; };
    const int moments = std::ranges::any_of(all, is_shot) ? 4 : 1;
    SoundTrack unheard;
    return png_file(paint(kFilmWidth * int(all.size()), kFilmHeight * moments, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        for (int i = 0; i < std::ssize(all); i++)
            for (int row = 0; row < moments; row++) {
                const double now = std::lerp(all[size_t(i)].from, all[size_t(i)].to, (row + .5) / moments);
                const Painting picture = film_picture([&](cairo_t *c) { paint_film(c, all, now, unheard); });
                cairo_set_source_surface(c, picture.surface.get(), kFilmWidth * i, kFilmHeight * row);
                cairo_paint(c);
            }
    }));
}

} // namespace

Bytes make(const std::string &name) {
    constexpr double kVoiceLevel = .9, kMusicLevel = .25;
    // Where everything moves, a coarser picture isn't noticed, and the disc has little room.
    constexpr Encoding kPainted = {.group = 3 * kFilmRate}, kShot = {.group = kFilmRate, .quantiser = 3};
    const Tale *const tale =
        find_tale([&](const Tale &t) { return t.file.name == name.substr(0, name.find('.')); });
    if (!tale)
        refuse("no tale has this name");
    std::vector<Shown> all = prepared(*tale);
    if (name.ends_with(".png"))
        return strip(all);

    const double seconds = all.back().to;
    SoundTrack sound;
    for (const Shown &shown : all)
        sound.speak(shown.voice, shown.speaks, kVoiceLevel);
    sound.add(background_music(tale->mood, seconds - kLeadOut - kPause), 0, kMusicLevel);
    return film(
        seconds, [&](cairo_t *c, double now) { paint_film(c, all, now, sound); }, sound,
        tale->passages[0].take ? kShot : kPainted);
}
