#include "disc/film/film.h"
#include <algorithm>
#include <cmath>
#include <regex>

constexpr double kUnitsWide = 512, kUnitsHigh = 384;

Painting film_picture(const Draw &draw) {
    return paint(kFilmWidth, kFilmHeight, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_scale(c, kFilmWidth / kUnitsWide, kFilmHeight / kUnitsHigh);
        draw(c);
    });
}

void lay(cairo_t *c, const Painting &picture) {
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_set_source_surface(c, picture.surface.get(), 0, 0);
    cairo_paint(c);
    cairo_restore(c);
}

double between(double now, double from, double to) {
    return std::clamp((now - from) / (to - from), 0., 1.);
}

double eased(double now, double from, double to) {
    const double t = between(now, from, to);
    return t * t * (3 - 2 * t);
}

void fade_ends(cairo_t *c, double now, double seconds) {
    constexpr double kFade = 10. / kFilmRate, kLast = 1. / kFilmRate;
    const double light = between(now, 0, kFade) - between(now, seconds - kLast - kFade, seconds - kLast);
    if (light < 1)
        box(c, 0, 0, kUnitsWide, kUnitsHigh, {0x000000, 1 - light});
}

std::string spelt(const std::string &words) {
    static const std::regex three(R"(\b([A-Z])([A-Z])([A-Z0-9])\b)"), two(R"(\b([A-Z])([A-Z])\b)");
    return std::regex_replace(std::regex_replace(words, three, "$1-$2-$3"), two, "$1-$2");
}

float *SoundTrack::from(double at, size_t frames) {
    const auto first = size_t(at * rate);
    mixed.resize(std::max(mixed.size(), 2 * (first + frames)));
    return &mixed[2 * first];
}

void SoundTrack::add(const Wave &wave, double at, double level, double pan) {
    const double angle = (pan + 1) * M_PI / 4;
    const auto left = float(level * M_SQRT2 * std::cos(angle)),
               right = float(level * M_SQRT2 * std::sin(angle));
    float *to = from(at, wave.size());
    for (const float sample : wave) {
        *to++ += sample * left;
        *to++ += sample * right;
    }
}

void SoundTrack::add(const Score &music, double at, double level) {
    std::vector<float> played = music.played();
    played.erase(played.begin(), played.begin() + 2 * std::lround(Score::kSilenceBefore * rate));
    float *to = from(at, played.size() / 2);
    for (const float sample : played)
        *to++ += sample * float(level);
}

std::vector<float> SoundTrack::frames(double seconds) const {
    constexpr double kFade = 0.6;
    std::vector<float> frames = mixed;
    frames.resize(2 * size_t(seconds * rate));
    for (size_t i = 0; i < frames.size(); i++)
        frames[i] *= float(1 - eased(double(i / 2) / rate, seconds - kFade, seconds));
    return frames;
}

Bytes film(double seconds, const std::function<void(cairo_t *, double)> &draw, const SoundTrack &sound,
           int group) {
    const auto pictures = size_t(std::lround(seconds * kFilmRate));
    Reel reel(kFilmWidth, kFilmHeight, group);
    for (size_t i = 0; i < pictures; i++)
        reel.add(film_picture([&](cairo_t *c) { draw(c, double(i) / kFilmRate); }));
    return film_file(reel.finish(), film_sound(sound.frames(seconds), pictures));
}
