// A player for tests: sits down at a console of its own, presses buttons, takes pictures, and sees which
// program is started next and what that has been left. Its pictures stay among the sheets.
#pragma once
#include "prg/mf/defaults.h"
#include "tests/picture.h"
#include "tests/sheets.h"
#include "tests/shell.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <sstream>
#include <string>
#include <unistd.h>

class Player : public testing::Test {
protected:
    using path = std::filesystem::path;
    static constexpr char kSave[] = "BISLPS-48217/BISLPS-48217";

    const std::string sheet;
    const path folder = path(testing::TempDir()) / (sheet + "_test" + std::to_string(getpid()));
    const path pictures = sheet_path(sheet);
    int now = 0;     // vertical blanks since the start of the program that is played
    std::string out; // what the last run has printed

    // `name`: of the pictures' folder. The `real` programs run; next_program.cpp stands in for all others.
    Player(const std::string &name, std::initializer_list<const char *> real) : sheet(name) {
        namespace fs = std::filesystem;
        const path built = BIN, bin = folder / "bin";
        fs::remove_all(folder); // of a test that was killed, and had the same number
        fs::create_directories(bin);
        fs::create_directories(pictures);
        fs::create_symlink(DISC_FOLDER, folder / "disc");
        fs::copy_file(built / "play", bin / "play"); // which looks for the programs beside itself
        for (const char *program : {"RODA_482.17", "last_program"})
            fs::create_symlink(built / program, bin / program);
        for (const char *program : real)
            fs::create_symlink(built / program, bin / program);
        for (const auto &file : fs::directory_iterator(path(DISC_FOLDER) / "files"))
            if (file.path().extension() == ".ELF" && !fs::exists(bin / file.path().stem()))
                fs::create_symlink(built / "next_program", bin / file.path().stem());
    }
    ~Player() override { std::filesystem::remove_all(folder); }

    // ---- before a run ----

    // On the card: a new player's save, with what `change(save)` does to it.
    template <class F> void have_save(F change) {
        CMN_SAVE_DATA save;
        setDefaultSaveData(&save);
        change(save);
        std::filesystem::create_directories((folder / "card" / kSave).parent_path());
        std::ofstream(folder / "card" / kSave, std::ios::binary)
            .write(reinterpret_cast<const char *>(&save), sizeof save);
    }

    // A new script: the boot program starts this one, with its defaults. The card stays as it is.
    void switch_on(const std::string &name) {
        pad = "";
        options = " --program " + name;
        play(name);
    }

    // A new script: this program is started by another one, which has left it a new player's save and empty
    // global data, with what `change(save, global)` does to them.
    template <class F> void arrive_in(const std::string &name, F change) {
        CMN_SAVE_DATA save;
        CMN_GLOBAL_DATA global = {};
        setDefaultSaveData(&save);
        change(save, global);
        std::ofstream left(folder / "left", std::ios::binary);
        left.write(reinterpret_cast<const char *>(&save), sizeof save);
        left.write(reinterpret_cast<const char *>(&global), sizeof global);
        left << "cdrom0:\\ELF\\" << name << ".ELF;1";
        switch_on("last_program");
        play(name);
    }

    // ---- the script ----

    // What follows is for this program, from its start on.
    void play(const std::string &name) {
        program = name;
        now = 0;
    }

    // Words of a pad file, such as "l1 lx=-1", held from now on for so many vertical blanks.
    void hold(const std::string &words, int blanks) {
        line(now, words);
        line(now += blanks, "");
    }

    // Buttons one after the other, each in 24 vertical blanks; a number waits for so many.
    void press(const std::string &buttons) {
        std::istringstream words(buttons);
        for (std::string word; words >> word;) {
            if (std::isdigit(word[0])) {
                now += std::stoi(word);
                continue;
            }
            hold(word, 4);
            now += 20;
        }
    }

    // From OPENER's start. START ends films and dialogs, however long they are, and leads from the title to
    // the top menu, where it does nothing.
    void to_top_menu() {
        for (now = 150; now < 1200;)
            press("start 16");
    }

    // "absent", "swapped", "unformatted", "full" or "usual", from this vertical blank on.
    void card(const std::string &kind, int blank) { line(blank, "card " + kind); }

    void picture(const std::string &name) {
        options += " --picture " + moment() + ":" + shell_word(pictures / (name + ".png"));
    }

    // ---- the run ----

    // Until a program is started that isn't real, which has to be within a minute of the script's end. `more`
    // are options of `play`; files that they name lie in `folder`.
    void run(const std::string &more = "") {
        now += 3600;
        run_presses(more);
    }

    // Until the script's end.
    void run_presses(const std::string &more = "") {
        std::ofstream(folder / "pad") << pad;
        const std::string command = "cd " + shell_word(folder) +
                                    " && bin/play --headless --card card --pad pad --until " + moment() +
                                    options + " " + more + " >out 2>errors";
        EXPECT_EQ(std::system(command.c_str()), 0);
        EXPECT_EQ(contents("errors"), "");
        out = contents("out");
    }

    std::string contents(const path &file) const {
        std::ifstream stream(folder / file, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(stream), {});
    }

    // This program was started, and each of `said` is a run of whole items in its line, such as "flg 10,
    // stage 4".
    template <class... Texts> void expect_next(const std::string &name, const Texts &...said) {
        const size_t start = out.rfind(name + ": flg");
        ASSERT_NE(start, out.npos) << name << " wasn't started: " << out;
        const std::string items = out.substr(start, out.find('\n', start) - start) + ",";
        for (const std::string &text : std::initializer_list<std::string>{said...})
            EXPECT_NE(items.find(" " + text + ","), items.npos) << "no \"" << text << "\" in " << items;
    }

    std::vector<uint32_t> pixels(const std::string &name) const {
        int width = 0, height = 0;
        std::vector<uint32_t> all;
        EXPECT_TRUE(read_png(pictures / (name + ".png"), width, height, all)) << name;
        return all;
    }

    // The picture is as it is stored in tests/pictures.
    void expect_kept(const std::string &name) {
        int width = 0, height = 0;
        std::vector<uint32_t> all;
        ASSERT_TRUE(read_png(pictures / (name + ".png"), width, height, all));
        expect_picture(sheet + "_" + name, width, height, all.data(), kDrawnWithDisc);
    }

private:
    std::string program, pad, options;

    std::string moment() const { return program + "+" + std::to_string(now); }
    void line(int blank, const std::string &words) {
        pad += program + " " + std::to_string(blank) + " " + words + "\n";
    }
};
