// `play` without a window, in a build folder of the test's own, whose programs are stand_in.cpp.
#include "console/disclabel.h"
#include "console/png.h"
#include "tests/shell.h"
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <poll.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace fs = std::filesystem;

class Play : public testing::Test {
protected:
    // The process number keeps test programs that run side by side apart.
    fs::path folder = fs::path(testing::TempDir()) / ("play_test" + std::to_string(getpid()));
    std::string out, errors;

    void SetUp() override {
        fs::create_directories(folder / "bin");
        fs::copy_file(fs::path(BIN) / "play", folder / "bin/play");
        for (const char *name : {"RODA_482.17", "OPENER", "PLANS1"})
            fs::create_symlink(fs::path(BIN) / "stand_in", folder / "bin" / name);
        fs::create_symlink(DISC_FOLDER, folder / "disc");
    }
    void TearDown() override { fs::remove_all(folder); }

    // A file that can't be opened gives an empty string.
    static std::string contents(const fs::path &path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // Replaces the whole file. The stream closes at the end of the statement, so the text is on
    // disk before play starts.
    void write(const char *name, const std::string &text) { std::ofstream(folder / name) << text; }

    // Only the folder is quoted. That lets act bring further variables, as in "go TMPDIR=none",
    // where the later assignment wins, and lets options bring redirections that override those to
    // out and errors. An empty mode plays as with a player, on SDL's dummy drivers.
    int run(const std::string &act, const std::string &options, const std::string &mode = "--headless ") {
        const std::string command =
            "cd " + shell_word(folder) + " && TMPDIR=. ACT=" + act +
            " XDG_DATA_HOME=. SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy bin/play >out 2>errors " + mode +
            options;
        const int status = std::system(command.c_str());
        // Both strings are replaced by each run, so a test that compares runs has to keep a copy.
        out = contents(folder / "out");
        errors = contents(folder / "errors");
        return WEXITSTATUS(status);
    }
};

TEST_F(Play, RunsAsLongAsItIsTold) {
    EXPECT_EQ(run("go", "--log --until 300"), 0);
    EXPECT_EQ(errors, "");
    // The three lines have 14 + 9 + 23 = 46 characters. PLANS1 is as long as OPENER, so the same
    // length serves below.
    EXPECT_EQ(out.substr(0, 46), "0 RODA_482.17\n0 OPENER\nOPENER: 0 words differ\n");
    EXPECT_EQ(run("end", "--log --program PLANS1"), 0);
    EXPECT_EQ(out.substr(0, 46), "0 RODA_482.17\n0 PLANS1\nPLANS1: 0 words differ\n");
}

// With a player, the time is real, and a program that isn't there doesn't end the game.
TEST_F(Play, RunsInRealTime) {
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(run("go", "--until 60", ""), 0) << errors;
    // Sixty blanks take about a second. There is no upper limit, since a busy computer may take
    // longer.
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(950));
    // The missing program is reported, yet the status is 0. Run headless, the same act fails, as
    // SaysInOneLineWhatIsWrong expects.
    EXPECT_EQ(run("next", "", ""), 0);
    EXPECT_EQ(errors, "the disc has no program cdrom0:\\ELF\\NOWHERE.ELF;1\n");
    EXPECT_NE(out.find("back again"), out.npos) << out;
}

TEST_F(Play, ReadsThePadsFromAFile) {
    write("pads", "# a program, when, what\n"
                  "OPENER 20 start lx=-1\n"
                  "OPENER 15 cross=0.5 2:up 2:lx=1 # the order doesn't matter\n"
                  "\n"
                  "OPENER 25\n"
                  "PLANS1 12 l2\n");
    ASSERT_EQ(run("go", "--pad pads --until 60"), 0);
    // A pressed button is a cleared bit, and a stick runs from 0 through 128 to 255. A line sets
    // both pads anew: at 20 pad 2 is released because that line doesn't mention it, and the empty
    // line at 25 releases pad 1. The PLANS1 line has no effect while OPENER runs.
    EXPECT_EQ(out.substr(out.find("15 ")), "15 pad 1: ffbf 128\n"
                                           "15 pad 2: efff 255\n"
                                           "20 pad 1: f7ff 0\n"
                                           "20 pad 2: ffff 128\n"
                                           "25 pad 1: ffff 128\n");
    const std::string first = out;
    // On the virtual clock the same file must give the same output, blank for blank.
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(run("go", "--pad pads --until 60"), 0);
        EXPECT_EQ(out, first);
    }
}

TEST_F(Play, ChangesTheCardAsTheFileSays) {
    write("pads", "OPENER 20 card absent\n"
                  "OPENER 30 card unformatted\n"
                  "OPENER 40 card full\n"
                  "OPENER 50 card swapped\n"
                  "OPENER 15 start\n");
    ASSERT_EQ(run("card", "--pad pads --until 60"), 0);
    // When a card goes in, the first number is negative for one blank, -2 for an unformatted card
    // and -1 for the others, and then 0. So 40 shows -1 and 41 shows 0. The second number is 0
    // while no card is there. The pad line at 15 shows that both kinds of line can share a file.
    EXPECT_EQ(out.substr(out.find("files")), "files: 0, then 0\n"
                                             "11 card: 0 2 1 1\n"
                                             "15 pad 1: f7ff 128\n"
                                             "20 card: 0 0 0 0\n"
                                             "30 card: -2 2 0 0\n"
                                             "31 card: 0 2 0 0\n"
                                             "40 card: -1 2 0 1\n"
                                             "41 card: 0 2 0 1\n"
                                             "50 card: -1 2 1 1\n"
                                             "51 card: 0 2 1 1\n");
}

TEST_F(Play, HasANewCardUnlessOneIsNamed) {
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(run("card", "--until 20"), 0);
        EXPECT_NE(out.find("files: 0, then 0\n"), out.npos) << out;
        ASSERT_EQ(run("card", "--card cards/one --until 20"), 0);
        // The named card keeps what the first run saved, so the count goes from 0 to 1. The
        // unnamed one starts at 0 both times.
        EXPECT_NE(out.find("files: " + std::to_string(i)), out.npos) << out;
    }
    // TMPDIR is this folder, so a temporary card left behind would show up here.
    for (const fs::directory_entry &file : fs::directory_iterator(folder))
        EXPECT_EQ(file.path().filename().string().find("campaign-card"), std::string::npos);
}

TEST_F(Play, KeepsAPlayersOtherCards) {
    write("pads", "OPENER 5 card swapped\n");
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(run("card", "--pad pads --until 240", ""), 0) << errors;
        // The swapped card is kept from run to run and its count grows, while the player's own
        // card must stay empty.
        EXPECT_NE(out.find("files: " + std::to_string(i)), out.npos) << out;
    }
    EXPECT_TRUE(fs::is_empty(folder / "campaign/card"));
}

// Its log mustn't end up in the panel.
TEST_F(Play, RunsWithoutStandardOutput) {
    EXPECT_EQ(run("picture", "--log --picture 30:a.png"), 0) << errors;
    // These redirections come last and close all three standard streams. The next files opened
    // would then get descriptors 0 to 2, and log text sent to 1 could land in one of them. Equal
    // pictures show that it didn't.
    EXPECT_EQ(run("picture", "--log --picture 30:b.png <&- >&- 2>&-"), 0);
    EXPECT_EQ(contents(folder / "a.png"), contents(folder / "b.png"));
}

TEST_F(Play, SaysInOneLineWhatIsWrong) {
    // The mistake is in the second line, so the message has to count lines as well.
    write("pads", "OPENER 1 start\nOPENER 2 strat\n");
    write("programs", "OPENRE 1 start\n");
    write("blanks", "OPENER start\n");
    write("sticks", "OPENER 1 lx=-1.5\n");
    write("cards", "OPENER 1 card lost\n");
    // The link points to itself, so opening it fails however often it is followed.
    fs::create_symlink("loop", folder / "loop");
    // The message is just the beginning of what is expected. That leaves room for text that
    // varies, such as the blank at which a crash came.
    const struct {
        const char *act;
        std::string options;
        const char *message;
    } cases[] = {
        {"crash", "", "play: OPENER ended by signal 6 (Aborted) at vertical blank "},
        {"next", "", "the disc has no program cdrom0:\\ELF\\NOWHERE.ELF;1"},
        {"stop", "", "OPENER: something is wrong"},
        {"go", "--pad pads", "play: pads:2: unknown word strat"},
        {"go", "--pad programs", "play: programs:1: there is no program OPENRE"},
        {"go", "--pad blanks", "play: blanks:1: after the program comes a vertical blank, not start"},
        {"go", "--pad sticks", "play: sticks:1: unknown word lx=-1.5"},
        {"go", "--pad cards", "play: cards:1: unknown word lost"},
        {"go", "--pad none", "play: none: No such file"},
        {"go", "--program NONE", "play: there is no program NONE"},
        {"go", "--program " + std::string(300, 'N'), "play: "},
        {"go", "--card loop", "play: loop: Too many levels of symbolic links"},
        {"go TMPDIR=none", "", "play: no folder for temporary files: "},
        {"go", "--until 0", "play: 0 doesn't start with the number of a vertical blank"},
        {"go", "--until 5x", "play: --until takes a number"},
        {"go", "--picture 5", "play: --picture takes N:FILE.png"},
        {"go", "--until 5 --picture 6:a.png", "play: the picture at 6 comes after the end at 5"},
        {"end", "--picture 600:a.png", "play: the run ended before vertical blank 600"},
        {"go", "--picture 3:/none/a.png --until 5", "play: /none/a.png"},
        {"go", "--capture 5", "play: --capture takes N:FILE"},
        {"go", "--capture 5:a --until 9", "play: the run ended before a frame from vertical blank 5"},
        {"go", "--sound /none/a.wav", "play: /none/a.wav: No such file"},
        {"go", "again", "play: again is no option"},
    };
    for (const auto &wrong : cases) {
        EXPECT_NE(run(wrong.act, wrong.options), 0) << wrong.act << ' ' << wrong.options;
        EXPECT_EQ(errors.substr(0, std::string(wrong.message).size()), wrong.message);
        // The first line break has to be the last character, which makes it exactly one line.
        // Empty output would pass here but fails the check above.
        EXPECT_EQ(errors.find('\n'), errors.size() - 1) << errors;
    }
    run("crash", "");
    EXPECT_NE(errors.find(", in thread helper\n"), errors.npos) << errors;
}

TEST_F(Play, TakesItsProgramWithIt) {
    // The shell prints its own number, and exec then puts play into that same process, so the
    // number is play's.
    const std::string command =
        "cd " + shell_word(folder) + " && echo $$ && TMPDIR=. ACT=go exec bin/play --headless";
    std::FILE *pipe = popen(command.c_str(), "r");
    char process[100], text[100];
    // Waiting for a line after the number makes sure that output has begun before the kill.
    ASSERT_TRUE(std::fgets(process, sizeof process, pipe) && std::fgets(text, sizeof text, pipe));
    // SIGKILL can't be caught, so play gets no chance to end its program or tidy up itself.
    kill(std::atoi(process), SIGKILL);
    // The pipe ends with the last process that could write to it.
    pollfd end = {fileno(pipe), 0, 0};
    // With no events asked for, poll wakes for the hang-up but not for unread text. It gives up
    // after 20 seconds.
    EXPECT_EQ(poll(&end, 1, 20'000), 1) << "the program lives on";
    pclose(pipe);
    // Its cards go a moment later.
    const auto has_cards = [&] {
        return std::ranges::any_of(fs::directory_iterator(folder), [](const fs::directory_entry &file) {
            return file.path().filename().string().starts_with("campaign-card");
        });
    };
    // Looks again every 20 ms, 1000 times at most, which is about 20 seconds.
    for (int i = 0; i < 1000 && has_cards(); ++i)
        usleep(20'000);
    EXPECT_FALSE(has_cards());
}

TEST_F(Play, NoticesADamagedDisc) {
    // This removes the link, not the disc folder behind it. A folder of the test's own takes its
    // place below, so the false image is written there.
    fs::remove(folder / "disc");
    EXPECT_NE(run("go", "--until 5"), 0);
    EXPECT_NE(errors.find("campaign.iso: it can't be read. Once it is deleted, ./play makes"), errors.npos)
        << errors;

    fs::create_directory(folder / "disc");
    std::string image(4096, 'x');
    // The label gets the true size, 4096, and the right id, so that the checksum is what play
    // finds wrong.
    DiscLabel label = {{}, image.size(), 0, 0, 0, 0};
    std::memcpy(label.id, DiscLabel::kId, sizeof label.id);
    std::memcpy(image.data(), &label, sizeof label);
    write("disc/campaign.iso", image);
    EXPECT_NE(run("go", "--until 5"), 0);
    EXPECT_NE(errors.find("campaign.iso: it is damaged: its checksum is wrong. "), errors.npos) << errors;
}

TEST_F(Play, SavesPictures) {
    ASSERT_EQ(run("picture", "--picture 30:a.png --picture 20:b.png"), 0); // and ends with the last
    int width, height;
    std::vector<uint32_t> pixels;
    ASSERT_TRUE(read_png(folder / "a.png", width, height, pixels));
    ASSERT_EQ(width, 512);
    ASSERT_EQ(height, 448);
    // The pixel is at column 50 of row 100. Its lowest byte is 25, the next 50 and the third 0;
    // the mask drops the top byte.
    EXPECT_EQ(pixels[100 * 512 + 50] & 0xffffff, 25u | 50 << 8);
    // The picture stands still, so blanks 20 and 30 must give the same file, byte for byte.
    EXPECT_EQ(contents(folder / "a.png"), contents(folder / "b.png"));
}

TEST_F(Play, SavesTheSound) {
    ASSERT_EQ(run("go", "--sound a.wav --until 60"), 0);
    const std::string file = contents(folder / "a.wav");
    // A header of 44 bytes, then 800 samples of four bytes for each of the 60 blanks: 192,044
    // bytes in all.
    ASSERT_EQ(file.size(), 44 + 60 * 800 * 4u);
    // Joins the fixed marks at 0, 8 and 36 and skips the sizes and format numbers between them.
    EXPECT_EQ(file.substr(0, 4) + file.substr(8, 8) + file.substr(36, 4), "RIFFWAVEfmt data");
}
