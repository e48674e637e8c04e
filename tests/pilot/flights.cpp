// `pilot` flies missions side by side, each on a console of its own, from power-on through the menus.
#include "prg/gm/tb_prm.h"
#include "prg/mf/defaults.h"
#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <getopt.h>
#include <iostream>
#include <mutex>
#include <sstream>
#include <thread>
#include <unistd.h>
#include <vector>

namespace fs = std::filesystem;
using std::string;

namespace {

constexpr char kHelp[] =
    R"(tools/pilot [MISSION...]: the test pilot plays with the pad, and prints a line for each flight.

  MISSION          1 to 9, 7b, 8b, 10q, 10v, 11q, 11v, 12q, 12v, xo1, qu1; without one, all of these.
                   `story` is all nine stages and the ending, from an empty card.
  --seed N         the pilot's own, which changes its choices; in the extra stages also the weather
  --seeds N        so many flights of each mission, with one seed after another
  --tries N        after a loss, try again with the next seed, so many times in all; fail if none is won
  --manner NAME    good, reckless (only attacks), idle, or random (presses anything, pauses, skips and resets)
  --seconds N      fly each mission with one seed after another, until there has been so much battle
  --drawn          draw every frame
  --machine NAME   in the extra stages; in the story rifle, bazooka or hammer
  --watch          skip no scene
  --keep FOLDER    leave each mission's pad.txt, card and log there; pad.txt says how to play it again
  --pictures N     with --keep: play it again without the pilot, and save so many pictures of it
)";

const std::vector<string> kMissions = {"1",  "2",   "3",   "4",   "5",   "6",   "7",   "8",   "9",  "7b",
                                       "8b", "10q", "10v", "11q", "11v", "12q", "12v", "xo1", "qu1"};
const std::vector<string> kManners = {"good", "reckless", "idle", "random"},
                          kWeaponSets = {"rifle", "bazooka", "hammer"};
const std::vector<string> kMachines = {"ZN",  "BUQ", "JOW", "TAV", "JE2", "HUW", "XO1",
                                       "QU1", "YW2", "VEQ", "KUX", "FIK", "WUF", "QOV",
                                       "YW1", "YUB", "JIP", "PUX", "DWI", "HEB", "YAZ"};

struct {
    unsigned seed = 1, seeds = 1, tries = 0, pictures = 0, seconds = 0;
    bool drawn = false;
    int manner = 0;
    string machine;
    fs::path keep;
} options;

[[noreturn]] void fail(const string &what) {
    std::cerr << "pilot: " << what << '\n';
    std::exit(2);
}

int place_in(const std::vector<string> &names, const string &name, int otherwise = -1) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? otherwise : int(found - names.begin());
}

string shell_word(const fs::path &path) {
    string text = "'";
    for (const char c : path.string())
        text += c == '\'' ? string("'\\''") : string(1, c);
    return text + "'";
}

// The way through the menus, as lines of a pad file.
struct Menus {
    string lines, program;
    int now = 0;

    void enter(const string &name) {
        program = name;
        now = 0;
    }
    // Buttons one after the other; a number waits for so many vertical blanks, and + holds several at once.
    void press(const string &buttons) {
        std::istringstream words(buttons);
        for (string word; words >> word;) {
            if (std::isdigit(word[0])) {
                now += std::stoi(word);
                continue;
            }
            std::ranges::replace(word, '+', ' ');
            lines += program + " " + std::to_string(now) + " " + word + "\n";
            lines += program + " " + std::to_string(now + 4) + "\n";
            now += 24;
        }
    }
    void title() {
        enter("OPENER/1");
        for (now = 150; now < 1200;)
            press("start 16");
        press("100");
    }
    void briefing(int stage) {
        enter("PLANS" + std::to_string(stage));
        for (int i = 0; i < 5; i++)
            press("start 16");
        if (const int set = place_in(kWeaponSets, options.machine);
            set > 0 && stage != 1 && stage != 5 && stage != 6)
            press(set == 1 ? "up circle 40 right circle circle 40 down"
                           : "up circle 40 left left circle circle 40 down");
        press("circle 40 circle");
    }
};

void prepare_story(const string &mission, CMN_SAVE_DATA &save, Menus &menus) {
    const int stage = std::stoi(mission);
    save.story.current_stage = uint16_t(stage - 1);
    save.story.clear_stage = int16_t(stage - 2);
    save.story.wz_destroy_total_for_qh = mission.ends_with('b') ? kManyDestroyed : 0;
    menus.press(stage == 1 ? "circle circle" : "circle right circle");
    menus.briefing(stage);
}

// Only the wanted machine is licensed, so the list offers no other.
void prepare_extra(const string &mission, unsigned seed, CMN_SAVE_DATA &save, Menus &menus) {
    const bool vorx = mission.ends_with('v');
    const int unit = place_in(kMachines, options.machine, vorx ? EX_YW2 : EX_TAV);
    if ((unit >= EX_YW2) != vorx)
        fail(options.machine + " isn't of the side of mission " + mission);
    save.story.flg = STORY_COMPLETED;
    save.system.movie_view_flg = (uint64_t{1} << 39) - 1; // No film is new.
    save.system.wz_license_flg = 1u << unit;
    save.extra.flg = FIRST_DUEL_OPEN | BOTH_DUELS_OPEN;
    menus.press("down down circle");
    menus.enter("BN_PLN/1");
    menus.press(vorx ? "170 down circle 40" : "170 circle 40");
    for (int row = mission == "xo1" ? 3 : mission == "qu1" ? 4 : std::stoi(mission) - 10; row > 0; row--)
        menus.press("down");
    const char *const kWeathers[] = {"l1+r1+circle", "l1+circle", "r1+circle"};
    menus.press(kWeathers[seed % 3]);
    menus.press("circle 130 down circle");
}

// A console whose stage programs have the pilot in them. `play` looks for the programs beside itself.
fs::path build_console(const fs::path &folder) {
    const fs::path built = BIN, bin = folder / "bin";
    fs::create_directories(bin);
    fs::create_symlink(DISC_FOLDER, folder / "disc");
    fs::copy_file(built / "play", bin / "play");
    fs::create_symlink(built / "RODA_482.17", bin / "RODA_482.17");
    for (const auto &file : fs::directory_iterator(fs::path(DISC_FOLDER) / "files"))
        if (const string name = file.path().stem(); file.path().extension() == ".ELF")
            fs::create_symlink(
                built / (name.starts_with("CAMPN") || name.starts_with("BONUS") ? "piloted" : name),
                bin / name);
    return bin / "play";
}

string contents(const fs::path &file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// The same flight without the pilot. It has to log what the pilot's own run has logged.
bool play_again(const fs::path &folder, const string &log, unsigned from, unsigned until) {
    const fs::path card = folder / "card-again";
    fs::copy(folder / "card", card, fs::copy_options::recursive);
    string command = shell_word(fs::path(BIN) / "play") + " --blind --log --card " + shell_word(card) +
                     " --pad " + shell_word(folder / "pad.txt") + " --until " + std::to_string(until);
    for (unsigned i = 0; i < options.pictures; i++) {
        const string name = (i < 9 ? "0" : "") + std::to_string(i + 1) + ".png";
        command += " --picture " +
                   std::to_string(from + uint64_t{until - from} * (2 * i + 1) / (2 * options.pictures)) +
                   ":" + shell_word(folder / name);
    }
    const bool ran = std::system((command + " >" + shell_word(folder / "log-again")).c_str()) == 0;
    fs::remove_all(card);
    return ran && contents(folder / "log-again") == log;
}

// Gives the lines that report the flight. `seconds` limits its battle, unless it is 0.
string fly(const fs::path &play, const string &mission, unsigned seed, const fs::path &folder,
           unsigned seconds = 0) {
    constexpr unsigned kBlanksInMinute = 3600;
    const bool story = mission == "story";
    fs::remove_all(folder);
    fs::create_directories(folder / "card");
    CMN_SAVE_DATA save;
    setDefaultSaveData(&save);
    save.system.autosave_on = 1;
    Menus menus;
    menus.title();
    if (story) {
        menus.press("circle circle");
        for (int stage = 1; stage <= 9; stage++)
            menus.briefing(stage);
    } else {
        if (place_in(kMissions, mission) < place_in(kMissions, "10q"))
            prepare_story(mission, save, menus);
        else
            prepare_extra(mission, seed, save, menus);
        fs::create_directories(folder / "card/BISLPS-48217");
        std::ofstream(folder / "card/BISLPS-48217/BISLPS-48217", std::ios::binary)
            .write(reinterpret_cast<const char *>(&save), sizeof save);
    }
    fs::copy(folder / "card", folder / "card-after", fs::copy_options::recursive);
    std::ofstream(folder / "menus") << menus.lines;

    const string command =
        "PILOT='" + mission + " " + std::to_string(options.manner) + " " + std::to_string(seed) + " " +
        std::to_string(seconds) + "' PILOT_PAD=" + shell_word(folder / "battle") + " " + shell_word(play) +
        (options.drawn ? " --headless" : " --blind") + " --log --card " + shell_word(folder / "card-after") +
        " --pad " + shell_word(folder / "menus") + " --until " +
        std::to_string((story ? 600 : 60) * kBlanksInMinute) + (story ? " --until OPENER/2+300" : "") + " >" +
        shell_word(folder / "log") + " 2>&1";
    const bool ran = std::system(command.c_str()) == 0;

    string report, log, last;
    unsigned from = 0, until = 0;
    std::ifstream lines(folder / "log");
    for (string line; std::getline(lines, line); last = line) {
        if (line.starts_with("pilot: "))
            report += line.substr(7) + "\n";
        else if (line.starts_with("pilot "))
            std::sscanf(line.c_str(), "pilot gets up at %u", &until);
        else
            log += line + "\n";
        if (!from && (line.find(" CAMPN") != string::npos || line.find(" BONUS") != string::npos))
            from = unsigned(std::atoi(line.c_str()));
    }
    if (story && ran && last.ends_with(" OPENER"))
        until = unsigned(std::atoi(last.c_str())) + 300, report += "story won\n";
    if (!ran || !until)
        return report + mission + " failed: with seed " + std::to_string(seed) + " it logs\n" + log;

    std::ofstream(folder / "pad.txt") << "# ./play --log --card COPY_OF_CARD --pad "
                                      << (folder / "pad.txt").string() << " --until " << until << "\n"
                                      << menus.lines << contents(folder / "battle");
    fs::remove(folder / "menus");
    fs::remove(folder / "battle");
    if (options.pictures && !play_again(folder, log, from, until))
        return report + mission + " failed: without the pilot, the same pad plays another battle\n";
    return report;
}

// One flight after another, until their battles have lasted for `options.seconds`. A failure ends them.
string fly_on(const fs::path &play, const string &mission, unsigned seed, const fs::path &folder) {
    constexpr unsigned kLongest = 30 * 60; // After that the pilot would soon count as stuck.
    string reports;
    for (unsigned flown = 0; flown < options.seconds; seed++) {
        const string report = fly(play, mission, seed, folder, std::min(options.seconds - flown, kLongest));
        reports += report;
        unsigned minutes, seconds;
        if (report.find(" failed: ") != string::npos ||
            std::sscanf(report.c_str(), "%*s %*s %u:%u", &minutes, &seconds) != 2)
            break;
        flown += minutes * 60 + seconds;
    }
    return reports;
}

std::vector<string> read_options(int count, char **arguments) {
    static const option known[] = {
        {"seed", 1, nullptr, 's'},    {"seeds", 1, nullptr, 'n'}, {"tries", 1, nullptr, 't'},
        {"manner", 1, nullptr, 'm'},  {"keep", 1, nullptr, 'k'},  {"pictures", 1, nullptr, 'p'},
        {"machine", 1, nullptr, 'u'}, {"watch", 0, nullptr, 'w'}, {"help", 0, nullptr, 'h'},
        {"seconds", 1, nullptr, 'l'}, {"drawn", 0, nullptr, 'd'}, {},
    };
    const auto number = [] {
        const int value = std::atoi(optarg);
        return value > 0 ? unsigned(value) : (fail(string(optarg) + " is no number from 1 on"), 0);
    };
    for (int found; (found = getopt_long(count, arguments, "", known, nullptr)) != -1;)
        switch (found) {
        case 's':
            options.seed = number();
            break;
        case 'n':
            options.seeds = number();
            break;
        case 't':
            options.tries = number();
            break;
        case 'l':
            options.seconds = number();
            break;
        case 'd':
            options.drawn = true;
            break;
        case 'p':
            options.pictures = number();
            break;
        case 'm':
            if ((options.manner = place_in(kManners, optarg)) < 0)
                fail(string("there is no manner ") + optarg);
            break;
        case 'u':
            if (place_in(kMachines, options.machine = optarg) < 0 && place_in(kWeaponSets, optarg) < 0)
                fail(string("there is no machine ") + optarg);
            break;
        case 'k':
            options.keep = fs::absolute(optarg);
            break;
        case 'w':
            setenv("PILOT_WATCHES", "1", 1);
            break;
        default:
            std::cout << kHelp;
            std::exit(found != 'h');
        }
    const std::vector<string> missions(arguments + optind, arguments + count);
    for (const string &mission : missions)
        if (mission != "story" && place_in(kMissions, mission) < 0)
            fail("there is no mission " + mission);
    return missions.empty() ? kMissions : missions;
}

} // namespace

int main(int count, char **arguments) {
    const std::vector<string> missions = read_options(count, arguments);
    const fs::path scratch = fs::temp_directory_path() / ("campaign-pilot-" + std::to_string(getpid()));
    const fs::path play = build_console(scratch), folders = options.keep.empty() ? scratch : options.keep;

    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    std::mutex printing;
    const auto work = [&] {
        for (size_t flight; (flight = next++) < missions.size() * options.seeds;) {
            const string &mission = missions[flight / options.seeds];
            const unsigned seed = options.seed + unsigned(flight % options.seeds);
            const fs::path folder =
                folders / (options.seeds == 1 ? mission : mission + "-" + std::to_string(seed));
            bool won = false;
            for (unsigned attempt = 0; attempt < std::max(options.tries, 1u) && !won; attempt++) {
                string report = options.seconds ? fly_on(play, mission, seed + attempt, folder)
                                                : fly(play, mission, seed + attempt, folder);
                won = report.find(mission + " won") != string::npos;
                if (report.find(" failed: ") != string::npos || report.find(" stuck ") != string::npos)
                    failed = true;
                if (options.seeds > 1)
                    report.insert(report.size() - 1, " seed " + std::to_string(seed));
                const std::lock_guard held(printing);
                std::cout << report << std::flush;
            }
            if (options.tries && !won)
                failed = true;
        }
    };
    {
        cpu_set_t processors;
        sched_getaffinity(0, sizeof processors, &processors);
        std::vector<std::jthread> threads;
        for (int i = 0; i < CPU_COUNT(&processors); i++)
            threads.emplace_back(work);
    }
    fs::remove_all(scratch);
    return failed;
}
