// `pilot` flies missions side by side, each on a console of its own, from power-on through the menus.
#include "prg/gm/hud/gtk_score.h"
#include "prg/gm/tb_prm.h"
#include "prg/mf/defaults.h"
#include "tests/pilot/courses.h"
#include "tests/pilot/pilot.h"
#include "tests/shell.h"
#include <algorithm>
#include <atomic>
#include <bit>
#include <filesystem>
#include <fstream>
#include <getopt.h>
#include <iostream>
#include <mutex>
#include <sstream>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

namespace fs = std::filesystem;
using std::string;

namespace {

const std::vector<string> kWeaponSets = {"rifle", "bazooka", "hammer"};
const std::vector<string> kMachines = {"ZN",  "BUQ", "JOW", "TAV", "JE2", "HUW", "XO1",
                                       "QU1", "YW2", "VEQ", "KUX", "FIK", "WUF", "QOV",
                                       "YW1", "YUB", "JIP", "PUX", "DWI", "HEB", "YAZ"};

constexpr char kSave[] = "BISLPS-48217/BISLPS-48217"; // on a card

struct {
    unsigned seed = 1, seeds = 1, tries = 0, pictures = 0, seconds = 0;
    bool drawn = false, strip = false;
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

constexpr unsigned kLongestDesertion =
    18 * 60; // seconds; others may have saved what the pilot has left alone
constexpr Course kStory = {"story"};

const Course &course_named(const string &name) {
    const auto found = std::ranges::find(kCourses, name, &Course::name);
    if (found == std::end(kCourses) && name != kStory.name)
        fail("there is no mission " + name);
    return found == std::end(kCourses) ? kStory : *found;
}

bool is_duel(const string &mission) {
    return !std::isdigit(mission[0]);
}

bool is_extra(const string &mission) {
    return is_duel(mission) || std::stoi(mission) > int(std::size(STORY_GAME_DATA{}.record));
}

int extra_machine(const string &mission) {
    return place_in(kMachines, options.machine, mission.ends_with('v') ? EX_YW2 : EX_TAV);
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

// All machines are licensed, since the enemy's aces only come for who has some of them; but for the one that
// a duel is won for.
void prepare_extra(const string &mission, unsigned seed, CMN_SAVE_DATA &save, Menus &menus) {
    const bool vorx = mission.ends_with('v');
    const int unit = extra_machine(mission);
    if ((unit >= EX_YW2) != vorx)
        fail(options.machine + " isn't of the side of mission " + mission);
    save.story.flg = STORY_COMPLETED;
    save.system.movie_view_flg = (uint64_t{1} << 39) - 1; // No film is new.
    const uint32_t all = (1u << kMachines.size()) - 1;
    const uint32_t prize = mission == "xo1" ? 1u << EX_XO1 : mission == "qu1" ? 1u << EX_QU1 : 0;
    save.system.wz_license_flg = (all & ~prize) | 1u << unit;
    save.extra.flg = FIRST_DUEL_OPEN | BOTH_DUELS_OPEN;
    menus.press("down down circle");
    menus.enter("BN_PLN/1");
    menus.press(vorx ? "170 down circle 40" : "170 circle 40");
    for (int row = mission == "xo1" ? 3 : mission == "qu1" ? 4 : std::stoi(mission) - 10; row > 0; row--)
        menus.press("down");
    const char *const kWeathers[] = {"l1+r1+circle", "l1+circle", "r1+circle"};
    menus.press(kWeathers[seed % 3]);
    menus.press("circle 130");
    const uint32_t listed_before = save.system.wz_license_flg & ((1u << unit) - (vorx ? 1u << EX_YW2 : 1u));
    for (int row = std::popcount(listed_before); row > 0; row--)
        menus.press("down");
    menus.press("circle");
}

// A console whose stage programs have the pilot in them. `play` looks for the programs beside itself.
fs::path build_console(const fs::path &folder) {
    const fs::path built = BIN, bin = folder / "bin";
    fs::remove_all(folder); // It may be left from a pilot that was killed.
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

// What the card has to hold once the mission has been won with this rank.
bool card_has_win(const CMN_SAVE_DATA &save, const string &mission, uint32_t rank) {
    if (is_duel(mission))
        return save.system.wz_license_flg >> (mission == "xo1" ? EX_XO1 : EX_QU1) & 1;
    const int stage = std::stoi(mission);
    const RECORD_DATA &last = is_extra(mission) ? save.extra.record[extra_machine(mission)][stage - 10][0]
                                                : save.story.record[stage - 1][0];
    return last.veltrix_sense_rank == rank && last.stage_clear_time != UINT32_MAX;
}

struct Flight {
    string report;         // a line for each battle, and one for a failure
    bool failed = false;   // The game is at fault, or the pilot has got stuck.
    bool as_meant = false; // It has ended as its course says.
    unsigned seconds = 0;  // of battle
    unsigned life = 0, rank = 0;

    Flight &fails(const string &why) {
        report += why;
        failed = true;
        return *this;
    }
};

// What a flight has printed.
struct Log {
    static constexpr std::string_view kStripLine = "pilot's ";
    struct Battle {
        string line, mission, end, led_through, strip;
        unsigned seconds = 0, life = 0, rank = 0;
    };
    std::vector<Battle> battles;
    string of_the_game, last_line;
    unsigned from = 0, until = 0; // the vertical blanks in which the first stage began and the pilot got up

    explicit Log(const fs::path &file) {
        std::ifstream lines(file);
        string led_through, strip;
        for (string line; std::getline(lines, line); last_line = line) {
            if (line.starts_with("pilot: ")) {
                add_battle(line.substr(7), std::exchange(led_through, ""));
                battles.back().strip = std::exchange(strip, "");
            } else if (line.starts_with(kStripLine))
                strip += "  " + line.substr(kStripLine.size()) + "\n";
            else if (line.starts_with("pilot "))
                std::sscanf(line.c_str(), "pilot gets up at %u", &until);
            else
                of_the_game += line + "\n";
            if (line.starts_with("scene ") && led_through.empty())
                led_through = line.substr(6);
            if (line.starts_with("end code "))
                led_through += (led_through.empty() ? "" : " ") + line.substr(9, 1);
            if (!from && (line.find(" CAMPN") != string::npos || line.find(" BONUS") != string::npos))
                from = unsigned(std::atoi(line.c_str()));
        }
    }

    void add_battle(const string &line, const string &led_through) {
        Battle battle = {line + " (" + led_through + ")", "", "", led_through, ""};
        std::istringstream(line) >> battle.mission >> battle.end;
        unsigned minutes = 0;
        std::sscanf(line.c_str(), "%*s %*s %u:%u par %*s life %u%% rank %u", &minutes, &battle.seconds,
                    &battle.life, &battle.rank);
        battle.seconds += 60 * minutes;
        battle.mission = Course{battle.mission}.mission();
        battles.push_back(battle);
    }
};

// Puts the card that the course begins with into the folder, and gives the way through the menus.
Menus prepare(const Course &course, unsigned seed, const fs::path &folder) {
    fs::create_directories(folder / "card");
    Menus menus;
    menus.title();
    if (&course == &kStory) {
        menus.press("circle circle");
        for (int stage = 1; stage <= 9; stage++)
            menus.briefing(stage);
        return menus;
    }
    const string mission(course.mission());
    CMN_SAVE_DATA save;
    setDefaultSaveData(&save);
    save.system.autosave_on = 1;
    save.story.flg = course.story_flg;
    if (is_extra(mission))
        prepare_extra(mission, seed, save, menus);
    else
        prepare_story(mission, save, menus);
    fs::create_directories((folder / "card" / kSave).parent_path());
    std::ofstream(folder / "card" / kSave, std::ios::binary)
        .write(reinterpret_cast<const char *>(&save), sizeof save);
    return menus;
}

// `seconds` limits its battle, unless it is 0.
Flight fly(const fs::path &play, const Course &course, unsigned seed, const fs::path &folder,
           unsigned seconds) {
    constexpr unsigned kBlanksInMinute = 3600, kAtTheTitle = 300;
    const bool story = &course == &kStory;
    const string name(course.name);
    fs::remove_all(folder);
    const Menus menus = prepare(course, seed, folder);
    fs::copy(folder / "card", folder / "card-after", fs::copy_options::recursive);
    std::ofstream(folder / "menus") << menus.lines;

    // A pilot that is killed takes its console with it.
    const string command = "exec setpriv --pdeathsig TERM env PILOT='" + name + " " +
                           std::to_string(options.manner) + " " + std::to_string(seed) + " " +
                           std::to_string(seconds) + "' PILOT_PAD=" + shell_word(folder / "battle") + " " +
                           shell_word(play) + (options.drawn ? " --headless" : " --blind") +
                           " --log --card " + shell_word(folder / "card-after") + " --pad " +
                           shell_word(folder / "menus") + " --until " +
                           std::to_string(((story ? 600 : 60) + seconds / 60) * kBlanksInMinute) +
                           (story ? " --until OPENER/2+" + std::to_string(kAtTheTitle) : "") + " >" +
                           shell_word(folder / "log") + " 2>&1";
    const bool ran = std::system(command.c_str()) == 0;

    Log log(folder / "log");
    CMN_SAVE_DATA save = {};
    contents(folder / "card-after" / kSave).copy(reinterpret_cast<char *>(&save), sizeof save);
    Flight flight;
    for (const Log::Battle &battle : log.battles) {
        flight.report += (options.strip ? battle.strip : "") + battle.line + "\n";
        flight.seconds += battle.seconds;
        flight.life = battle.life, flight.rank = battle.rank;
        flight.failed |= battle.end == "stuck";
        flight.as_meant = !story && (course.is_a_loss() ? battle.life > 0 : battle.end == "won") &&
                          (course.leads_through.empty() || course.leads_through == battle.led_through);
        // A random hand may decline to save.
        if (battle.end == "won" && options.manner != kRandom &&
            !card_has_win(save, battle.mission, battle.rank))
            flight.fails(name + " failed: the card doesn't have this win\n");
    }
    if (story && ran && log.last_line.ends_with(" OPENER") && save.story.flg & STORY_COMPLETED) {
        log.until = unsigned(std::atoi(log.last_line.c_str())) + kAtTheTitle;
        flight.report += "story won\n";
        flight.as_meant = true;
    }
    if (!ran || !log.until)
        return flight.fails(name + " failed: with seed " + std::to_string(seed) + " it logs\n" +
                            log.of_the_game);

    std::ofstream(folder / "pad.txt") << "# ./play --log --card COPY_OF_CARD --pad "
                                      << (folder / "pad.txt").string() << " --until " << log.until << "\n"
                                      << menus.lines << contents(folder / "battle");
    fs::remove(folder / "menus");
    fs::remove(folder / "battle");
    if (options.pictures && !play_again(folder, log.of_the_game, log.from, log.until))
        flight.fails(name + " failed: without the pilot, the same pad plays another battle\n");
    return flight;
}

// One flight after another, until their battles have lasted for `options.seconds`. A failure ends them.
Flight fly_on(const fs::path &play, const Course &course, unsigned seed, const fs::path &folder) {
    Flight all;
    for (; all.seconds < options.seconds && !all.failed; seed++) {
        const Flight flight = fly(play, course, seed, folder, options.seconds - all.seconds);
        all.report += flight.report;
        all.failed = flight.failed;
        all.seconds += flight.seconds;
    }
    return all;
}

std::vector<const Course *> read_options(int count, char **arguments) {
    static const option known[] = {
        {"seed", 1, nullptr, 's'},
        {"seeds", 1, nullptr, 'n'},
        {"tries", 1, nullptr, 't'},
        {"manner", 1, nullptr, 'm'},
        {"keep", 1, nullptr, 'k'},
        {"pictures", 1, nullptr, 'p'},
        {"machine", 1, nullptr, 'u'},
        {"watch", 0, nullptr, 'w'},
        {"help", 0, nullptr, 'h'},
        {"seconds", 1, nullptr, 'l'},
        {"drawn", 0, nullptr, 'd'},
        {"strip", 0, nullptr, 'r'},
        {},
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
            options.manner = int(std::ranges::find(kMannerNames, optarg) - kMannerNames);
            if (options.manner == kManners)
                fail(string("there is no manner ") + optarg);
            break;
        case 'u':
            if (place_in(kMachines, options.machine = optarg) < 0 && place_in(kWeaponSets, optarg) < 0)
                fail(string("there is no machine ") + optarg);
            break;
        case 'k':
            options.keep = fs::absolute(optarg);
            break;
        case 'r':
            options.strip = true;
            break;
        case 'w':
            setenv("PILOT_WATCHES", "1", 1);
            break;
        default:
            std::cout << std::ifstream(HELP).rdbuf();
            std::exit(found != 'h');
        }
    std::vector<const Course *> courses;
    for (int i = optind; i < count; i++)
        courses.push_back(&course_named(arguments[i]));
    for (const Course &course : kCourses)
        if (optind == count && course.name == course.mission())
            courses.push_back(&course);
    return courses;
}

// What several flights of a course have come to, beside what it is tuned for.
struct Record {
    unsigned flights = 0, won = 0, seconds = 0, life = 0, best_ranks = 0;

    void add(const Flight &flight) {
        flights++;
        if (!flight.as_meant)
            return;
        won++, seconds += flight.seconds, life += flight.life, best_ranks += flight.rank == kBestRank;
    }
    void print(const Course &course) const {
        if (won > 0)
            std::printf("%s: %u of %u, %.1f min (aim %.1f), life %u%% (aim %d%%), best rank %u times\n",
                        string(course.name).c_str(), won, flights, seconds / 60. / won,
                        double(course.aim.minutes), life / won, course.aim.life, best_ranks);
        else
            std::printf("%s: 0 of %u\n", string(course.name).c_str(), flights);
    }
};

} // namespace

int main(int count, char **arguments) {
    const std::vector<const Course *> courses = read_options(count, arguments);
    const fs::path scratch = fs::temp_directory_path() / ("campaign-pilot-" + std::to_string(getpid()));
    const fs::path play = build_console(scratch), folders = options.keep.empty() ? scratch : options.keep;

    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    std::vector<Record> records(courses.size());
    std::mutex printing;
    const auto work = [&] {
        for (size_t flight; (flight = next++) < courses.size() * options.seeds;) {
            const Course &course = *courses[flight / options.seeds];
            const unsigned seed = options.seed + unsigned(flight % options.seeds);
            const fs::path folder =
                folders / (string(course.name) + (options.seeds == 1 ? "" : "-" + std::to_string(seed)));
            Flight flown;
            for (unsigned attempt = 0; attempt < std::max(options.tries, 1u) && !flown.as_meant; attempt++) {
                flown = options.seconds ? fly_on(play, course, seed + attempt, folder)
                                        : fly(play, course, seed + attempt, folder,
                                              course.is_a_loss() ? kLongestDesertion : 0);
                if (flown.failed)
                    failed = true;
                if (options.seeds > 1)
                    flown.report.insert(flown.report.size() - 1, " seed " + std::to_string(seed));
                const std::lock_guard held(printing);
                std::cout << flown.report << std::flush;
            }
            if (options.tries && !flown.as_meant)
                failed = true;
            const std::lock_guard held(printing);
            records[flight / options.seeds].add(flown);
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
    for (size_t i = 0; i < courses.size() && options.seeds > 1; i++)
        records[i].print(*courses[i]);
    return failed;
}
