// OPENER as a whole: how long its first picture takes, and how much faster than real time its screens run
// without a window.
#include "console/png.h"
#include "tests/shell.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <unistd.h>

static const std::filesystem::path folder =
    std::filesystem::temp_directory_path() / ("campaign_menus_bench" + std::to_string(getpid()));

static bool play(int blanks, const std::string &options) {
    const std::string command = "cd " + shell_word(folder) + " && " + shell_word(BIN "/play") +
                                " --headless --until " + std::to_string(blanks) + " " + options;
    return std::system(command.c_str()) == 0;
}

static double seconds(int blanks, const std::string &options) {
    double best = 1e9;
    for (int i = 0; i < 3; i++) {
        const auto start = std::chrono::steady_clock::now();
        if (!play(blanks, options))
            std::exit(1);
        best =
            std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

static bool is_seen(int blank) {
    int width, height;
    std::vector<uint32_t> pixels;
    return play(blank,
                "--picture " + std::to_string(blank) + ":first.png 2>/dev/null") && // fails while it is dark
           read_png(folder / "first.png", width, height, pixels) &&
           std::ranges::any_of(pixels, [](uint32_t pixel) { return pixel & 0xFFFFFF; });
}

// With a window every vertical blank takes its time, and at worst all work comes on top of that.
static void first_picture() {
    int blank = 2;
    while (blank < 600 && !is_seen(blank))
        blank += 2;
    std::printf("%-28s %8d\n", "blanks to the first picture", blank);
    std::printf("%-28s %8.2f s\n", "first picture, at most", blank / 60.0 + seconds(blank, ""));
}

// `way` are the buttons from the top menu to the screen.
static void screen(const char *name, const std::string &way) {
    constexpr int kApart = 40, kAtMenu = 1200, kThere = 2000, kBlanks = 2400;
    std::ofstream pad(folder / "pad");
    int now = 150;
    const auto press = [&](const std::string &button) {
        pad << "OPENER " << now << " " << button << "\nOPENER " << now + 4 << "\n";
        now += kApart;
    };
    while (now < kAtMenu)
        press("start");
    std::istringstream buttons(way);
    for (std::string button; buttons >> button; now += kApart)
        press(button);
    pad.close();
    const double time = seconds(kThere + kBlanks, "--pad pad") - seconds(kThere, "--pad pad");
    std::printf("%-28s %8.1f x real time\n", name, kBlanks / 60.0 / time);
}

int main() {
    std::filesystem::create_directories(folder);
    first_picture();
    screen("top menu", "");
    screen("options", "up circle");
    screen("records", "up up up circle");
    screen("model viewer", "up up circle circle circle");
    std::filesystem::remove_all(folder);
}
