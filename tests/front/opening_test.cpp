// The opening as OPENER plays it from the disc, beside what went into the film (disc/film/shoot.h).
#include "tests/cmn/film.h"
#include "tests/player.h"
#include <cstring>
#include <map>

class Opening : public Player {
protected:
    static constexpr size_t kBlank = 2 * 800, kPicture = 2 * kBlank; // samples of both sides
    const path proofs = path(DISC_FOLDER) / "proofs";

    Opening() : Player("opening", {"OPENER"}) {}

    template <class T> std::vector<T> samples(const path &file, size_t header = 0) const {
        const std::string bytes = contents(file).substr(header);
        std::vector<T> all(bytes.size() / sizeof(T));
        std::memcpy(all.data(), bytes.data(), all.size() * sizeof(T));
        return all;
    }

    static std::vector<uint32_t> pixels(const path &file) {
        int width, height;
        std::vector<uint32_t> all;
        EXPECT_TRUE(read_png(file, width, height, all)) << file;
        all.resize(640 * 480);
        return all;
    }
    std::vector<uint32_t> saved(int blank) const {
        return pixels(pictures / (std::to_string(blank) + ".png"));
    }
};

TEST_F(Opening, is_seen_and_heard_as_it_was_made) {
    constexpr int kProofs[] = {100, 300, 500}, kAround = 3;
    constexpr int kTitle = 2200; // the vertical blank by which logo and opening are over
    constexpr size_t kWavHeader = 44;
    switch_on("OPENER");
    now = kTitle;
    run_presses("--sound heard.wav");

    // All of its sound is there, in one piece. That says when each picture is due.
    const auto heard = samples<int16_t>("heard.wav", kWavHeader);
    const auto source = samples<float>(proofs / "opening.f32");
    ASSERT_GT(source.size(), kProofs[2] * kPicture);
    const auto start =
        std::search(heard.begin(), heard.end(), source.begin(), source.end(),
                    [](int16_t is, float should) { return std::abs(is - should * 32767) < 2; });
    ASSERT_NE(start, heard.end());
    const auto due = [&](int picture) { return double(start - heard.begin()) / kBlank + 2 * picture; };

    switch_on("OPENER");
    for (const int n : kProofs)
        for (now = int(due(n)) - kAround; now <= int(due(n)) + kAround; now++)
            picture(std::to_string(now));
    run_presses();
    for (const int n : kProofs) {
        const auto should = on_screen(pixels(proofs / ("opening-" + std::to_string(n) + ".png")).data());
        std::multimap<double, int> blanks; // by how like it they are; of equals the first
        for (int blank = int(due(n)) + kAround; blank >= int(due(n)) - kAround; blank--)
            blanks.emplace(decibels(saved(blank), should), blank);
        const auto [likeness, blank] = *blanks.rbegin();
        std::printf("picture %d: %.1f dB, %+.1f vertical blanks from its sound\n", n, likeness,
                    blank - due(n));
        EXPECT_GT(likeness, 35);
        EXPECT_NEAR(blank, due(n), 2);
        EXPECT_TRUE(saved(blank + 1) == saved(blank)) << "it stays until both fields of the next are there";
    }
}
