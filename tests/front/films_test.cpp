// The disc's films, played where a player finds them: in the gallery, and at the title when nobody touches
// the pad. To play all of them to their ends takes minutes, so that is left to tools/sheets.
#include "console/filmfile.h"
#include "prg/tl/tik_gallery.h"
#include "tests/player.h"
#include <algorithm>
#include <cstring>

namespace {

class Films : public Player {
protected:
    static constexpr int kUntilItBegins = 40; // Vertical blanks from the press, at most.

    Films() : Player("films", {"OPENER"}) {
        have_save([](CMN_SAVE_DATA &save) { save.system.movie_view_flg = (1ull << kMovies) - 1; });
    }

    // In vertical blanks, by the size that its sound is said to have.
    static int length_of(uint32_t file) {
        constexpr uint32_t kBytesInBlank = 48000 / 60 * 4;
        std::ifstream contents(DISC_FOLDER "/contents.txt");
        std::string row, start(4096, 0);
        for (uint32_t i = 0; i <= file; i++)
            std::getline(contents, row);
        std::ifstream(row.substr(row.find('=') + 1), std::ios::binary).read(start.data(), std::ssize(start));
        FilmSoundBody body;
        std::memcpy(&body, &start.at(start.find("SSbd")), sizeof body);
        return int(body.size / kBytesInBlank);
    }

    // Plays every film of the gallery for which `in_full` says so to its end, and skips the others after a
    // second.
    void play_gallery(bool (*in_full)(uint32_t file)) {
        switch_on("OPENER");
        to_top_menu();
        press("up up circle right circle 120");
        size_t skipped = 0;
        for (int tab = 0; tab < kTabs; tab++, press("r1"))
            for (const GALLERY_MOVIE &movie : movies_of(tab)) {
                const std::string name = std::to_string(movie.flag);
                const bool whole = in_full(movie.file);
                picture(name + "-before");
                hold("circle", 4);
                now += whole ? length_of(movie.file) - 20 : kUntilItBegins + 40;
                picture(name + "-playing");
                skipped += !whole;
                press(whole ? "140" : "start 80");
                picture(name + "-after");
                press("right");
            }
        run_presses("--log");
        EXPECT_EQ(aborted(), skipped + kSkippedOnTheWay);
        for (const GALLERY_MOVIE &movie : ikgMovie) {
            const std::string name = std::to_string(movie.flag);
            const std::vector<uint32_t> viewer = pixels(name + "-before"), film = pixels(name + "-playing");
            EXPECT_FALSE(film == viewer) << "film " << name << " has ended too early";
            EXPECT_NE(std::ranges::count(film, film[0]), std::ssize(film))
                << "film " << name << " shows nothing";
            EXPECT_TRUE(pixels(name + "-after") == viewer) << "film " << name << " hasn't led back";
        }
    }

    size_t aborted() const {
        size_t count = 0;
        for (size_t at = 0; (at = out.find("aborted", at)) != out.npos; at++)
            count++;
        return count;
    }
    static constexpr size_t kSkippedOnTheWay = 2; // The logo and the opening come before the top menu.
};

TEST_F(Films, each_of_the_gallery_begins_and_leads_back_and_a_painted_and_a_shot_one_play_to_their_ends) {
    play_gallery([](uint32_t file) { return file == FILE_AEX05_PSS || file == FILE_IF_OP_PSS; });
}

TEST_F(Films, DISABLED_each_of_the_gallery_plays_to_its_end) {
    play_gallery([](uint32_t) { return true; });
}

// It is the fourth film that the title plays, and the only one of them with a band for words at its foot.
TEST_F(Films, DISABLED_the_second_demonstration_comes_to_a_title_that_is_left_alone) {
    constexpr int kFrom = 15'000, kUntil = 40'000, kApart = 120;
    constexpr int kBandRow = 440, kRowAbove = 384;
    switch_on("OPENER");
    for (now = kFrom; now < kUntil; now += kApart)
        picture("idle-" + std::to_string(now));
    run_presses("--log");
    int seen = 0;
    for (int blank = kFrom; blank < kUntil; blank += kApart) {
        const std::string name = "idle-" + std::to_string(blank);
        const std::vector<uint32_t> all = pixels(name);
        const auto is_night = [&](int row) {
            const uint32_t pixel = all[size_t(row) * (all.size() / 448) + 4];
            return std::abs(int(pixel >> 8 & 255) - 0x18) < 4 && std::abs(int(pixel >> 16 & 255) - 0x40) < 6;
        };
        const bool is_it = all.size() == 640 * 448 && is_night(kBandRow) && is_night(kRowAbove);
        seen += is_it;
        if (!is_it)
            std::filesystem::remove(pictures / (name + ".png"));
    }
    EXPECT_EQ(aborted(), 0u);
    EXPECT_NEAR(seen * kApart, length_of(FILE_DEMO02_PSS), kApart + 40);
}

} // namespace
