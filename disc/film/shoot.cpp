#include "disc/film/shoot.h"
#include "disc/sound/effects.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

static const std::filesystem::path kProofs = DISC_FOLDER "/proofs";

// As it sounds in the first stage, but leaving room for the music.
static const Wave &effect(int number) {
    constexpr double kQuieter = 10; // decibels
    static std::map<int, Wave> made;
    Wave &wave = made[number];
    if (wave.empty()) {
        const Effect *e = std::ranges::find(kEffects, kEffects + kEffectCount, number, &Effect::number);
        if (e == kEffects + kEffectCount)
            refuse("there is no effect %d", number);
        wave = finished(levelled(e->make(kSet[0]), e->decibels - kQuieter));
    }
    return wave;
}

// The game's screen has fewer lines than a film.
static void develop(cairo_t *c, Exposure &exposure) {
    cairo_surface_t *const picture = cairo_image_surface_create_for_data(
        reinterpret_cast<uint8_t *>(exposure.pixel), CAIRO_FORMAT_RGB24, exposure.kWidth, exposure.kHeight,
        exposure.kWidth * sizeof exposure.pixel[0]);
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_scale(c, double(kFilmWidth) / exposure.kWidth, double(kFilmHeight) / exposure.kHeight);
    cairo_set_source_surface(c, picture, 0, 0);
    cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_PAD);
    cairo_paint(c);
    cairo_restore(c);
    cairo_surface_destroy(picture);
}

Bytes shoot(const std::string &take, int pictures, const std::function<void(cairo_t *, double)> &titles,
            SoundTrack sound) {
    constexpr int kProofEvery = 100;
    constexpr double kStereoWidth = .7;
    const std::string command =
        "env -i SHOW=" + take + " '" SHOW_PROGRAM "' '" DISC_FOLDER "/studio/studio.iso'";
    std::FILE *const footage = popen(command.c_str(), "r");
    std::filesystem::create_directories(kProofs);
    const auto draw = [&](cairo_t *c, double now) {
        static Exposure exposure;
        const auto number = int(std::lround(now * kFilmRate));
        if (!footage || std::fread(&exposure, sizeof exposure, 1, footage) != 1)
            refuse("the take %s ends before picture %d", take.c_str(), number);
        for (uint32_t i = 0; i < exposure.noises; i++) {
            const Exposure::Noise &noise = exposure.noise[i];
            sound.add(effect(noise.effect), now, noise.level, kStereoWidth * noise.pan);
        }
        develop(c, exposure);
        titles(c, now);
        if (number % kProofEvery == 0)
            cairo_surface_write_to_png(cairo_get_target(c),
                                       (kProofs / (take + "-" + std::to_string(number) + ".png")).c_str());
    };
    const double seconds = double(pictures) / kFilmRate;
    Bytes file = film(seconds, draw, sound);
    if (pclose(footage) != 0)
        refuse("the take %s doesn't end with picture %d", take.c_str(), pictures);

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
    constexpr double kTop = 28, kHigh = 108, kWide = 512, kWipe = 0.5;
    wipe(c, between(now, from, from + kWipe), kTop, kHigh, kWide, [&](cairo_t *c) {
        box(c, 0, kTop, kWide, kHigh, kNight);
        word_mark(c, kWide / 2, kTop + 70, 56, kFog, kCentre);
        text(c, kWide / 2, kTop + 95, sentence, kSentence, kWhite, kCentre);
    });
}
