// `play` switches the console on. It makes the front panel, starts the boot program, and lets the time go on:
// with a window 60 vertical blanks a second, without one as soon as the program has nothing left to do.
#include "console/disclabel.h"
#include "console/panel.h"
#include "room/mains.h"
#include "room/options.h"
#include "room/padfile.h"
#include "room/program.h"
#include "room/record.h"
#include "room/window.h"
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/wait.h>
#include <thread>
#include <time.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

static constexpr char kBootProgram[] = "RODA_482.17";

static Options options;
static Panel *panel;
static PadFile pad_file;
static SoundFile sound_file;

// ---- one field ----

// Reads the shown buffer, as gs::show does. A program that is late may swap its buffers meanwhile and begin
// to draw over it; then the one that is shown now is read.
static bool read_screen(gs::Picture &picture, int field) {
    for (;;) {
        const uint32_t turn = panel->display_turn;
        const bool whole = gs::show(panel->gs_memory, gs::Display(panel->display), picture, field);
        if ((turn % 2 == 0 && turn == panel->display_turn) || panel->wanted == Panel::kGone)
            return whole;
    }
}

// How often the running program has been started.
static uint32_t running_start() {
    static std::map<std::string, uint32_t> starts;
    static uint32_t counted;
    return starts[panel->running] += std::exchange(counted, panel->starts) != panel->starts;
}

// Turns the times that count from the running program's start into vertical blanks of the run.
static void settle_blanks(const std::string &program, uint32_t tick) {
    while (auto node = options.later.extract(program)) {
        const uint32_t at = std::max(panel->started + node.mapped().blank, tick);
        if (!node.mapped().picture.empty())
            options.pictures.emplace(at, node.mapped().picture);
        else if (!options.until || at < options.until)
            options.until = at;
    }
}

// This is called when the program has done its work for a vertical blank. Returns false when the run ends
// here.
static bool end_field(uint32_t tick) {
    settle_blanks(panel->running, tick);
    settle_blanks(panel->running + ("/" + std::to_string(running_start())), tick);
    // A film's picture comes in two fields and stays for a third, so the two before count too.
    const auto next = options.pictures.begin();
    const bool wanted = next != options.pictures.end() && next->first <= tick + 2;
    if (wanted || !options.headless) {
        static gs::Picture picture, last_whole;
        const bool whole = read_screen(picture, tick & 1);
        if (whole && !options.headless)
            show_picture(picture);
        if (whole && wanted)
            last_whole = picture;
        for (; !options.pictures.empty() && options.pictures.begin()->first == tick;
             options.pictures.erase(options.pictures.begin()))
            save_picture(last_whole, options.pictures.begin()->second);
    }
    if (!options.sound.empty()) {
        static uint64_t saved;
        for (const uint64_t written = panel->sound_written; saved < written;) {
            const uint64_t at = saved % Panel::kSoundFrames,
                           count = std::min(written - saved, Panel::kSoundFrames - at);
            sound_file.write(panel->sound + at, count);
            saved += count;
        }
    }
    return !options.until || tick < options.until;
}

// The reports are written only when the file has something new to say, so that whoever else has a hand on the
// pad can play the programs that the file leaves out.
static void follow_pad_file(uint32_t tick) {
    static uint32_t all_starts;
    static Hand held[2];
    const bool new_program = std::exchange(all_starts, panel->starts) != panel->starts;
    const Moment now = {panel->running, running_start(), tick - panel->started};
    Hand hands[2];
    hands_at(pad_file, now, hands);
    for (int port = 0; port < 2; ++port)
        if (std::exchange(held[port], hands[port]) != hands[port] || new_program)
            write_report(hands[port], panel->pad[port]);
    change_card(pad_file, now, *panel);
}

// A frame is shown a few blanks after it is sent, and some effects take in the frames before.
static bool picture_is_near(uint32_t tick) {
    constexpr uint32_t kAhead = 12;
    const auto soon = [](const auto &later) { return later.second.blank <= kAhead; };
    return (!options.pictures.empty() && options.pictures.begin()->first <= tick + kAhead) ||
           std::ranges::any_of(options.later, soon) || options.capture_at;
}

static void begin_field(uint32_t tick) {
    if (!options.pad.empty())
        follow_pad_file(tick);
    panel->blind = options.blind && !picture_is_near(tick);
    panel->tick = tick;
    wake_word(panel->tick);
}

// ---- time ----

static bool something_to_take() {
    return !options.pictures.empty() || !options.later.empty() ||
           (options.capture_at && panel->captured != Panel::kCaptured);
}

static void run_headless() {
    const bool has_end = options.until || std::ranges::any_of(options.later, [](const auto &moment) {
                             return moment.second.picture.empty();
                         });
    const bool only_for_pictures = something_to_take() && !has_end && options.pad.empty();
    for (uint32_t tick = 0;; begin_field(++tick)) {
        for (uint32_t wanted; (wanted = panel->wanted) != tick + 1; wait_word(panel->wanted, wanted))
            if (wanted == Panel::kGone)
                return;
        if (!end_field(tick) || (only_for_pictures && !something_to_take()))
            return;
    }
}

static void run_in_real_time(std::stop_token closed) {
    Mains mains(Mains::now());
    for (uint32_t tick = 0; panel->wanted != Panel::kGone && !closed.stop_requested(); begin_field(++tick)) {
        const timespec due = {mains.next() / 1'000'000'000, mains.next() % 1'000'000'000};
        clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &due, nullptr);
        mains.advance(Mains::now());
        if (const int64_t shown = take_shown_time())
            mains.follow(shown);
        if (!end_field(tick))
            break;
    }
    leave_room();
}

// ---- power-on ----

static void copy(char *to, size_t size, const std::string &from) {
    if (from.size() >= size)
        fail("%s is too long a name", from.c_str());
    std::memcpy(to, from.c_str(), from.size() + 1);
}

// The player's cards lie in this folder.
static fs::path own_cards() {
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    return fs::path(data && *data ? data : std::string(home ? home : ".") + "/.local/share") / "campaign";
}

// A folder for cards that last for this run only. A process of its own removes it once `play` has ended,
// by a signal too.
static fs::path new_scratch() {
    std::error_code error;
    std::string folder = fs::temp_directory_path(error) / "campaign-cards-XXXXXX";
    if (error)
        fail("no folder for temporary files: %s", error.message().c_str());
    int made[2];
    if (!mkdtemp(folder.data()) || pipe2(made, O_CLOEXEC) != 0)
        fail("the memory card %s: %s", folder.c_str(), std::strerror(errno));
    static pid_t cleaner;
    static int alive; // It is closed when `play` ends.
    alive = made[1];
    cleaner = fork();
    if (cleaner == 0) {
        setsid(); // Ctrl-C isn't for this process.
        for (const int inherited : {0, 1, 2, alive})
            close(inherited);
        char nothing;
        while (read(made[0], &nothing, 1) < 0 && errno == EINTR)
            ;
        fs::remove_all(folder, error);
        _exit(0);
    }
    close(made[0]);
    std::at_quick_exit([] {
        close(alive);
        waitpid(cleaner, nullptr, 0);
    });
    return folder;
}

static void set_panel() {
    // The build folder has the programs beside `play`, and the disc in a folder of its own.
    const fs::path programs = fs::read_symlink("/proc/self/exe").parent_path();
    const fs::path disc = programs.parent_path() / "disc" / "campaign.iso";
    if (const char *fault = disc_fault(disc.c_str()))
        fail("the disc %s: %s. Once it is deleted, ./play makes it again", disc.c_str(), fault);
    const auto must_exist = [&](const std::string &program) {
        if (!fs::is_regular_file(programs / program))
            fail("there is no program %s", program.c_str());
    };
    if (!options.program.empty())
        must_exist(options.program);
    for (const auto &[start, what] : options.later)
        must_exist(start.substr(0, start.find('/')));
    if (!options.pad.empty())
        if (const std::string wrong = read_pad_file(options.pad, programs, &pad_file); !wrong.empty())
            fail("%s", wrong.c_str());

    // Without a player there, the card is new unless one was asked for: a run can't depend on older ones, nor
    // change what a player has saved.
    const fs::path cards = options.headless ? new_scratch() : own_cards();
    const fs::path card = options.card.empty() ? cards / "card" : fs::path(options.card);
    std::error_code error;
    if (!fs::is_directory(card) && !fs::create_directories(card, error))
        fail("the memory card %s: %s", card.c_str(), error.message().c_str());

    copy(panel->disc, sizeof panel->disc, disc);
    copy(panel->programs, sizeof panel->programs, programs);
    copy(panel->card, sizeof panel->card, fs::absolute(card));
    copy(panel->other_cards, sizeof panel->other_cards, fs::absolute(cards / "other-cards"));
    put_in_card(*panel, kGoodCard);
    copy(panel->first, sizeof panel->first, options.program);
    panel->real_time = !options.headless;
    panel->log = options.log;
    panel->capture_at = options.capture_at;
    copy(panel->capture, sizeof panel->capture, options.capture.empty() ? "" : fs::absolute(options.capture));
    panel->pad[0].connected = 1;
    panel->pad[1].connected = pad_file.second_pad;
    for (PadReport &pad : panel->pad)
        write_report({}, pad);
}

// A program may be started without standard input or output. The next files to be opened would take their
// places, and what is printed would end up in them.
static void fill_standard_files() {
    int descriptor;
    while ((descriptor = open("/dev/null", O_RDWR)) >= 0 && descriptor <= STDERR_FILENO)
        ;
    close(descriptor);
}

int main(int count, char **arguments) {
    fill_standard_files();
    options = read_options(count, arguments);
    int descriptor;
    panel = make_panel(&descriptor);
    if (!panel)
        fail("no memory for the front panel: %s", std::strerror(errno));
    try {
        set_panel();
    } catch (const fs::filesystem_error &error) {
        fail("%s: %s", error.path1().c_str(), error.code().message().c_str());
    }
    if (!options.sound.empty())
        sound_file.open(options.sound);

    if (options.headless) {
        start_program(panel, descriptor, kBootProgram);
        run_headless();
    } else {
        open_window(panel, !options.pad.empty());
        if (options.pad.empty())
            print_keys();
        start_program(panel, descriptor, kBootProgram);
        const std::jthread clock(run_in_real_time);
        live_in_window();
    }

    const bool gone = panel->wanted == Panel::kGone;
    const int status = gone ? program_status(*panel) : 0;
    kill_program();
    sound_file.close();
    if (status == 0 && !options.pictures.empty())
        fail("the run ended before vertical blank %u, whose picture was wanted",
             options.pictures.begin()->first);
    if (status == 0 && !options.later.empty())
        fail("the run ended before %s was started", options.later.begin()->first.c_str());
    if (status == 0 && options.capture_at && panel->captured != Panel::kCaptured)
        fail("the run ended before a frame from vertical blank %u on was shown", options.capture_at);
    std::fflush(nullptr);
    std::quick_exit(status); // other threads are still at work
}
