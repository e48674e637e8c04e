#include "disc/film/shoot.h"
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <span>

static const std::filesystem::path kProofs = "proofs";

Footage::Footage(const std::string &take) : take(take), pipe(nullptr, pclose) {
    const std::string command = "env -i SHOW=" + take + " ../bin/SHOW studio/studio.iso";
    pipe.reset(popen(command.c_str(), "re"));
    if (!pipe || std::fread(&pictures, sizeof pictures, 1, pipe.get()) != 1)
        refuse("the take %s doesn't begin", take.c_str());
}

void Footage::develop(cairo_t *c, double moment, SoundTrack &sound, double begins) {
    for (const int wanted = std::min(int(std::lround(moment * kFilmRate)), pictures - 1); read <= wanted;
         read++) {
        if (std::fread(exposure.get(), sizeof *exposure, 1, pipe.get()) != 1)
            refuse("the take %s ends before picture %d", take.c_str(), read);
        for (const Exposure::Noise &noise : std::span(exposure->noise, exposure->noises))
            sound.add_effect(noise.effect, begins + double(read) / kFilmRate, noise.level, noise.pan);
    }
    lay_pixels(c, exposure->pixel, Exposure::kWidth, Exposure::kHeight, kUnitsWide, kUnitsHigh);
}

Bytes shoot(const std::string &take, const std::function<void(cairo_t *, double)> &titles, SoundTrack sound) {
    constexpr int kProofEvery = 100;
    Footage footage(take);
    const double seconds = footage.seconds();
    std::filesystem::create_directories(kProofs);
    const auto draw = [&](cairo_t *c, double now) {
        const auto number = int(std::lround(now * kFilmRate));
        footage.develop(c, now, sound);
        titles(c, now);
        fade_ends(c, now, seconds);
        if (number % kProofEvery == 0)
            cairo_surface_write_to_png(cairo_get_target(c),
                                       (kProofs / (take + "-" + std::to_string(number) + ".png")).c_str());
    };
    Bytes file = film(seconds, draw, sound);
    const std::vector<float> frames = sound.frames(seconds);
    std::ofstream(kProofs / (take + ".f32"), std::ios::binary)
        .write(reinterpret_cast<const char *>(frames.data()), std::streamsize(frames.size() * sizeof(float)));
    return file;
}

// ---- titles ----

// `draw` paints a strip of the picture, of which more and more is seen behind a white line.
static void wipe(cairo_t *c, double part, double top, double high, double wide, const Draw &draw) {
    cairo_save(c);
    cairo_rectangle(c, 0, top, part * wide, high);
    cairo_clip(c);
    draw(c);
    cairo_restore(c);
    if (part > 0 && part < 1)
        box(c, part * wide, top, 3, high, kWhite);
}

void caption(cairo_t *c, double now, double from, double to, const std::function<double(cairo_t *)> &words) {
    constexpr double kTop = kCaptionBase - 26, kHigh = 38, kMargin = 18, kWipe = 0.25;
    if (now < from || now >= to)
        return;
    double wide = 0;
    paint(1, 1, [&](cairo_t *nowhere) { wide = words(nowhere) + kMargin; });
    wipe(c, between(now, from, from + kWipe), kTop, kHigh, wide, [&](cairo_t *c) {
        box(c, 0, kTop, wide, kHigh, kNight);
        words(c);
    });
}

double caption_words(cairo_t *c, double x, const char *word, const char *sentence) {
    x += text(c, x, kCaptionBase, word, kRow, kWhite) + 14;
    return x + text(c, x, kCaptionBase - 1, sentence, kSentence, kFog);
}

void closing_title(cairo_t *c, double now, double from, const char *sentence) {
    constexpr double kTop = 28, kHigh = 108, kWide = kUnitsWide, kWipe = 0.5;
    wipe(c, between(now, from, from + kWipe), kTop, kHigh, kWide, [&](cairo_t *c) {
        box(c, 0, kTop, kWide, kHigh, kNight);
        word_mark(c, kWide / 2, kTop + 70, 56, kFog, kCentre);
        text(c, kWide / 2, kTop + 95, sentence, kSentence, kWhite, kCentre);
    });
}
