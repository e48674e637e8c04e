// The film player, with films made for it: pictures that carry their number, and a tone at some of them.
#include "console/clock.h"
#include "console/filmfile.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/sound.h"
#include "disc/film/reel.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/ima/moo_tgs/moo.h"
#include "tests/cmn/film.h"
#include <cmath>
#include <cstring>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <map>

constexpr int kPictures = 45, kBeep = 20, kBits = 6;

static Painting picture(int number) {
    return paint(kFilmWidth, kFilmHeight, [=](cairo_t *c) {
        box(c, 0, 0, 640, 480, kColdLow);
        for (int i = 0; i < 60; i++)
            disc(c, (i * 97 + number * (i % 7)) % 640, (i * 61) % 400, 8 + i % 30,
                 mix(i % 2 ? kQuirDark : kVorxDark, kWhite, i % 5 * .2));
        for (int bit = 0; bit < kBits; bit++)
            box(c, 40 + 90 * bit, 60, 80, 80, number >> bit & 1 ? kWhite : kNight);
    });
}

static std::vector<float> tone() {
    std::vector<float> frames(kPictures * 1600 * 2);
    for (size_t i = kBeep * 1600; i < kPictures * 1600; i++) // the left alone
        frames[2 * i] = .5f * std::sin(float(i) * .1f);
    return frames;
}

class Film : public testing::Test {
protected:
    static inline std::map<uint32_t, std::vector<uint32_t>> shown; // whole pictures, by vertical blanks
    static inline std::vector<std::array<int16_t, 2>> heard;
    static inline std::function<void(uint32_t)> then; // what a player does
    static inline uint32_t start;
    static inline std::vector<EncodedPicture> pictures;

    static void look(uint32_t tick) {
        static gs::Picture picture;
        const Panel &panel = machine::panel();
        tick -= start;
        if (gs::show(panel.gs_memory, panel.display, picture, (panel.tick - 1) & 1))
            shown[tick] = {picture.pixel, picture.pixel + picture.width * picture.height};
        for (uint64_t i = panel.sound_written - 800; i < panel.sound_written; i++) {
            const int16_t *frame = panel.sound[i % Panel::kSoundFrames];
            heard.push_back({frame[0], frame[1]});
        }
        if (tick > 1000)
            machine::stop("the film doesn't end");
        if (then)
            then(tick);
    }

    static void SetUpTestSuite() {
        pxMemInit(kHeap, kHeapSize);
        sound::start();
        machine::at_tick(look);
        machine::panel().pad[0].connected = 1;
        Reel reel;
        for (int i = 0; i < kPictures; i++)
            reel.add(picture(i));
        pictures = reel.finish();
    }

    void SetUp() override { hold(0); }

    static void hold(uint32_t buttons) {
        PadReport &pad = machine::panel().pad[0];
        pad.data[2] = uint8_t(~buttons >> 8);
        pad.data[3] = uint8_t(~buttons);
    }

    // From a file of the host.
    int play(const Bytes &file, std::function<void(uint32_t)> what = {}, uint32_t again = 0,
             uint32_t pause = 0) {
        const char name[] = "film_test.pss";
        std::ofstream(name, std::ios::binary)
            .write(reinterpret_cast<const char *>(file.data()), std::streamsize(file.size()));
        MOVIE_PARAM request = {};
        std::strcpy(request.File, name);
        request.AbortButton = PAD_START;
        request.ReplayButton = again;
        request.PauseButton = pause;
        shown.clear();
        heard.clear();
        start = machine::tick();
        then = what;
        const int result = mooPlayMovie(&request);
        then = nullptr;
        std::remove(name);
        return result;
    }

    static int number(const std::vector<uint32_t> &pixel) {
        int n = 0;
        for (int bit = 0; bit < kBits; bit++)
            n |= ((pixel[size_t(90 * 640 + 80 + 90 * bit)] & 255) > 128) << bit;
        return n;
    }
    static std::vector<int> numbers() { // without repetitions
        std::vector<int> all;
        for (const auto &[tick, pixel] : shown)
            if (pixel.size() == 640 * 448 && pixel[0] & 255 && (all.empty() || all.back() != number(pixel)))
                all.push_back(number(pixel));
        return all;
    }
};

// Cairo has red and blue the other way round.
static std::vector<uint32_t> on_screen(const Painting &picture) {
    std::vector<uint32_t> screen =
        on_screen(reinterpret_cast<const uint32_t *>(cairo_image_surface_get_data(picture.surface.get())));
    for (uint32_t &pixel : screen)
        pixel = __builtin_bswap32(pixel) >> 8;
    return screen;
}

TEST_F(Film, PicturesAndSoundAreThoseOfTheFile) {
    EXPECT_EQ(play(film_file(pictures, film_sound(tone(), kPictures))), 0);
    std::map<int, uint32_t> first; // the blank after which a picture was there
    for (const auto &[tick, pixel] : shown)
        if (pixel.size() == 640 * 448 && pixel[0] & 255)
            first.emplace(number(pixel), tick);
    ASSERT_EQ(first.size(), size_t{kPictures});
    for (const int i : {0, 17, kPictures - 1}) {
        EXPECT_EQ(first[i], first[0] + 2 * uint32_t(i));
        EXPECT_GT(decibels(shown[first[i]], on_screen(picture(i))), 35) << i;
    }
    const auto loud = std::find_if(heard.begin(), heard.end(), [](auto frame) { return frame[0] > 1000; });
    EXPECT_NEAR(double(loud - heard.begin()) / 800, first[kBeep] - 2., 2);
    for (const auto &frame : heard)
        ASSERT_EQ(frame[1], 0);
}

TEST_F(Film, Buttons) {
    const Bytes file = film_file(pictures, film_sound(tone(), kPictures));
    const auto press = [](uint32_t at, uint32_t until, uint32_t buttons) {
        return [=](uint32_t tick) { hold(tick >= at && tick < until ? buttons : 0); };
    };
    const int last = kPictures - 1;
    // Picture n is seen from vertical blank 2n + 8 on; the eleventh is decoded some blanks before.
    EXPECT_EQ(play(file, press(2, 30, PAD_START)), 0) << "too early";
    EXPECT_EQ(numbers().back(), last);
    EXPECT_EQ(play(file, press(50, 51, PAD_START)), PAD_START) << "and let go at once";
    EXPECT_NEAR(numbers().back(), (50 - 8) / 2, 4);
    EXPECT_EQ(play(file, press(10, 1000, PAD_START)), PAD_START) << "held until the end";
    EXPECT_EQ(numbers().back(), last);
    EXPECT_EQ(play(file, press(50, 51, PAD_CROSS)), 0);
    EXPECT_EQ(numbers().back(), last);

    EXPECT_EQ(play(file, press(50, 51, PAD_CROSS), PAD_CROSS), 0) << "once more";
    EXPECT_GT(numbers().size(), size_t{kPictures + 15});
    EXPECT_EQ(numbers().back(), last);

    // A pause stops picture and sound, which go on together.
    heard.clear();
    EXPECT_EQ(
        play(
            file,
            [](uint32_t tick) { hold((tick == 40 || tick == 100) * PAD_SELECT + (tick == 60) * PAD_START); },
            0, PAD_SELECT),
        0);
    EXPECT_EQ(numbers().size(), size_t{kPictures});
    EXPECT_EQ(shown[50], shown[98]);
    const auto loud = std::find_if(heard.begin() + 1600, heard.end(), // what has faded out is the last film's
                                   [](auto frame) { return frame[0] > 1000; });
    const auto seen = std::find_if(shown.begin(), shown.end(), [](auto &s) {
        return s.second.size() == 640 * 448 && s.second[0] & 255 && number(s.second) == kBeep;
    });
    EXPECT_NEAR(double(loud - heard.begin()) / 800, seen->first - 2., 2);
}

TEST_F(Film, FadesOutWhenItIsSkipped) {
    constexpr size_t kLastBlanks = 3 * 800;
    play(film_file(pictures, film_sound(tone(), kPictures)),
         [](uint32_t tick) { hold((tick == 70) * PAD_START); });
    for (int blank = 0; blank < 2; blank++)
        sceGsSyncV(0);
    int jump = 0;
    for (size_t i = heard.size() - kLastBlanks; i < heard.size(); i++)
        jump = std::max(jump, std::abs(heard[i][0] - heard[i - 1][0]));
    EXPECT_GT(jump, 1000) << "the tone sounds until then";
    EXPECT_LT(jump, 2000) << "and doesn't jump";
    EXPECT_EQ(heard.back()[0], 0);
}

// Nothing moves in a pause, and that is no sign of damage.
TEST_F(Film, ALongPauseInASilentFilm) {
    std::vector<EncodedPicture> longer; // than the decoder's input holds
    for (size_t bytes = 0; bytes < 1 << 20;)
        for (const EncodedPicture &picture : pictures)
            bytes += longer.emplace_back(picture).data.size();
    testing::internal::CaptureStderr();
    play(
        film_file(longer, {}), [](uint32_t tick) { hold((tick == 40 || tick == 141) * PAD_SELECT); }, 0,
        PAD_SELECT);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_GE(numbers().size(), longer.size() / pictures.size() * kPictures);
}

// What is damaged costs pictures and a line on the log, and every film ends.
TEST_F(Film, Broken) {
    const Bytes sound = film_sound(tone(), kPictures), whole = film_file(pictures, sound);
    const auto random = [](Bytes file, size_t from, size_t count) {
        for (size_t i = from; i < from + count; i++)
            file[i] = uint8_t(i * 2654435761u >> 13);
        return file;
    };
    const auto changed = [&](std::function<void(Bytes &)> change) {
        Bytes file = whole;
        change(file);
        return file;
    };
    // The packets of one stream before all else.
    const auto sorted = [&](uint8_t first) {
        Bytes early, late;
        for (auto at = whole.begin(); at != whole.end();) {
            const int size = at[3] == kFilmEnd ? 4 : at[3] == kFilmPack ? 14 : 6 + (at[4] << 8 | at[5]);
            Bytes &to = at[3] == first ? early : late;
            to.insert(to.end(), at, at + size);
            at += size;
        }
        early.insert(early.end(), late.begin(), late.end());
        return early;
    };
    // A sector that is full of a picture, as the next one goes on with it.
    size_t middle = whole.size() / 2 / 2048 * 2048;
    while (whole[middle + 17] != kFilmVideo || whole[middle + 2048 + 17] != kFilmVideo ||
           whole[middle + 2048 + 21] != 0)
        middle += 2048;
    const struct {
        const char *what;
        Bytes file;
        int least; // pictures that are seen
        bool reported = false;
    } cases[] = {
        {"an empty file", {}, 0},
        {"a sector of zeros", Bytes(2048), 0},
        {"no sound", film_file(pictures, {}), kPictures},
        {"the buffer's sound but for a byte",
         film_file(pictures, {sound.begin(), sound.begin() + 40 + 24575}), kPictures},
        {"only sound", film_file({}, sound), 0},
        {"one picture", film_file({pictures[0]}, sound), 0},
        {"cut in the middle", {whole.begin(), whole.begin() + middle + 100}, 10, true},
        {"without its beginning", {whole.begin() + middle + 100, whole.end()}, 10, true},
        {"random bytes in a packet", random(whole, middle + 100, 1900), kPictures - 15, true},
        {"random packets", random(whole, middle, 5 * 2048), kPictures - 15, true},
        {"nothing but random bytes", random(Bytes(200000), 0, 200000), 0, true},
        {"random bytes at the end", changed([&](Bytes &file) {
             file.resize(file.size() + 5000);
             file = random(file, whole.size(), 5000);
         }),
         kPictures, true},
        {"pictures before all sound", sorted(kFilmVideo), kPictures},
        {"all sound before pictures", sorted(kFilmSound), kPictures},
        {"a packet that no ring has room for", changed([&](Bytes &file) {
             uint8_t *packet = &file[middle + 14];
             packet[3] = kFilmSound, packet[4] = packet[5] = 0xFF;
         }),
         kPictures - 15, true},
    };
    for (const auto &[what, file, least, reported] : cases) {
        SCOPED_TRACE(what);
        testing::internal::CaptureStderr();
        EXPECT_EQ(play(file), 0);
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(!log.empty(), reported) << log;
        EXPECT_GE(int(numbers().size()), least);
    }
}
