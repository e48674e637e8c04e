// Power-on, the clock and the turn of the game's threads.
#include "console/machine.h"
#include "console/disc.h"
#include "console/gs/gs.h"
#include "console/memory.h"
#include "console/panel.h"
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <condition_variable>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <pthread.h>
#include <sys/mman.h>
#include <sys/personality.h>
#include <sys/prctl.h>
#include <thread>
#include <unistd.h>
#include <vector>

extern "C" int __real_main(int count, char **arguments);

namespace machine {

struct Thread {
    char name[16];
    void (*entry)(void *argument);
    void *argument;

    bool (*ready)(void *what); // It waits until this is true.
    void *what;

    std::condition_variable woken;
    bool has_turn = false, over = false;

    pthread_t thread;
    char *stack;
};

namespace {

// From below, a game thread has room for handling signals, a page that catches an overflow, and its stack.
constexpr size_t kSignalStack = 64 << 10, kPage = 4096, kStack = 8 << 20;
// With the virtual clock, when no thread could go on for so many blanks, none ever will.
constexpr uint32_t kNothingHappens = 10 * 60 * 60;

struct Handler {
    void (*run)(void *argument);
    void *argument;
};

Panel *the_panel;
bool with_play;

std::mutex lock; // It guards what follows, down to the empty line.
// The one thread that looks for something to go on with waits for this. It is never taken apart: a device may
// signal to the very end.
std::condition_variable &changed = *new std::condition_variable;
std::atomic<uint64_t> changes;
int devices_at_work;
uint32_t arrived; // The devices have had so many vertical blanks.
std::vector<Handler> handlers;
std::vector<void (*)(uint32_t)> tick_devices;

// Whoever has the turn reads and writes these.
std::atomic<uint32_t> seen_tick;
std::vector<Thread *> waiting; // The one that has waited longest comes first.
std::vector<Handler> running_handlers;
bool in_handler;

thread_local Thread *self;

void change() {
    ++changes;
    changed.notify_one();
}

void arrive(uint32_t tick) {
    for (uint32_t t = arrived + 1; t != tick + 1; ++t)
        for (size_t i = 0;; ++i) {
            std::unique_lock held(lock);
            if (i == tick_devices.size())
                break;
            auto device = tick_devices[i];
            held.unlock();
            device(t);
        }
    std::lock_guard held(lock);
    arrived = tick;
    change();
}

// In real time, devices get their tick on time, whatever the game does.
void run_clock() {
    pthread_setname_np(pthread_self(), "clock");
    for (;;) {
        wait_word(the_panel->tick, arrived);
        if (const uint32_t tick = the_panel->tick; tick != arrived)
            arrive(tick);
    }
}

// With the virtual clock, the thread that found nothing to do asks for the next tick.
void next_tick() {
    if (!with_play) {
        ++the_panel->tick;
    } else {
        the_panel->wanted = arrived + 1;
        wake_word(the_panel->wanted);
        while (the_panel->tick == arrived)
            wait_word(the_panel->tick, arrived);
    }
    arrive(the_panel->tick);
}

void finish_devices() {
    std::unique_lock held(lock);
    changed.wait(held, [] { return devices_at_work == 0; });
}

bool run_handlers() {
    running_handlers.clear();
    {
        std::lock_guard held(lock);
        running_handlers.swap(handlers);
        seen_tick = arrived;
    }
    in_handler = true;
    for (const Handler &handler : running_handlers)
        handler.run(handler.argument);
    in_handler = false;
    return !running_handlers.empty();
}

// With the turn held, take a thread that can go on off the list. Until there is one, time passes here and
// handlers run.
Thread *next_thread() {
    for (const uint32_t first_tick = seen_tick;;) {
        const uint64_t before = changes;
        for (size_t i = 0; i < waiting.size(); ++i)
            if (Thread *thread = waiting[i]; thread->ready(thread->what)) {
                waiting.erase(waiting.begin() + i);
                return thread;
            }
        if (the_panel->real_time) {
            std::unique_lock held(lock);
            // What came while the last handlers ran is older than `before`, and has yet to be seen.
            changed.wait(held,
                         [&] { return changes != before || !handlers.empty() || arrived != seen_tick; });
            held.unlock();
            run_handlers();
            continue;
        }
        if (!run_handlers()) {
            next_tick();
            finish_devices();
            run_handlers();
        }
        finish_devices();
        if (seen_tick - first_tick > kNothingHappens)
            stop("nothing can happen any more: %s waits since vertical blank %u", waiting[0]->name,
                 first_tick);
    }
}

void give_turn(Thread *thread) {
    std::lock_guard held(lock);
    thread->has_turn = true;
    thread->woken.notify_one();
}

void take_turn() {
    std::unique_lock held(lock);
    self->woken.wait(held, [] { return self->has_turn; });
    self->has_turn = false;
    if (self->over) {
        held.unlock();
        pthread_exit(nullptr);
    }
}

void begin(Thread *thread) {
    self = thread;
    pthread_setname_np(pthread_self(), thread->name);
    const stack_t place = {.ss_sp = thread->stack, .ss_flags = 0, .ss_size = kSignalStack};
    sigaltstack(&place, nullptr);
}

void queue_up() {
    waiting.push_back(self);
    if (Thread *next = next_thread(); next != self) {
        give_turn(next);
        take_turn();
    }
}

bool always(void *) {
    return true;
}

void *run_thread(void *thread) {
    begin(static_cast<Thread *>(thread));
    take_turn();
    self->entry(self->argument);
    self->over = true;
    give_turn(next_thread());
    return nullptr;
}

void create(Thread *thread, void *(*run)(void *)) {
    thread->stack = static_cast<char *>(map_low(kSignalStack + kPage + kStack));
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    if (!thread->stack || mprotect(thread->stack + kSignalStack, kPage, PROT_NONE) != 0 ||
        pthread_attr_setstack(&attributes, thread->stack + kSignalStack + kPage, kStack) != 0 ||
        pthread_create(&thread->thread, &attributes, run, thread) != 0)
        stop("no thread for %s", thread->name);
    pthread_attr_destroy(&attributes);
}

} // namespace

Panel &panel() {
    return *the_panel;
}
uint32_t tick() {
    return seen_tick;
}

void wait(bool (*ready)(void *), void *what) {
    if (!self || in_handler)
        stop("a wait outside the game's threads");
    if (the_panel->real_time)
        run_handlers();
    if (ready(what))
        return;
    if (!the_panel->real_time) {
        // What this thread waits for may have been done by now or not: the others must not see a difference.
        finish_devices();
        if (ready(what))
            return;
    }
    self->ready = ready;
    self->what = what;
    queue_up();
}

void yield() {
    self->ready = always;
    queue_up();
}

void signal() {
    std::lock_guard held(lock);
    change();
}

void interrupt(void (*handler)(void *), void *argument) {
    std::lock_guard held(lock);
    handlers.push_back({handler, argument});
    change();
}

void busy() {
    std::lock_guard held(lock);
    ++devices_at_work;
}

void idle() {
    std::lock_guard held(lock);
    --devices_at_work;
    change();
}

void at_tick(void (*device)(uint32_t)) {
    std::lock_guard held(lock);
    tick_devices.push_back(device);
}

Thread *start(const char *name, void (*entry)(void *), void *argument) {
    auto *thread = new Thread{};
    std::snprintf(thread->name, sizeof thread->name, "%s", name);
    thread->entry = entry;
    thread->argument = argument;
    thread->ready = always;
    create(thread, run_thread);
    waiting.push_back(thread);
    return thread;
}

void end(Thread *thread) {
    if (thread == self)
        stop("thread %s can't end itself: it returns", thread->name);
    if (!thread->over) {
        waiting.erase(std::find(waiting.begin(), waiting.end(), thread));
        thread->over = true;
        give_turn(thread);
    }
    pthread_join(thread->thread, nullptr);
    munmap(thread->stack, kSignalStack + kPage + kStack);
    delete thread;
}

void trace(const char *line) {
    if (!the_panel->log)
        return;
    std::puts(line);
    std::fflush(stdout);
}

void stop(const char *format, ...) {
    static std::atomic_flag stopping;
    while (stopping.test_and_set()) // One line is enough.
        pause();
    char text[1024];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    std::fflush(stdout);
    std::fprintf(stderr, "%s: %s\n", program_invocation_short_name, text);
    _exit(1);
}

} // namespace machine

using namespace machine;

// `play` tells of a crash; it can't see in which thread it was.
static void crashed(int number) {
    prctl(PR_GET_NAME, the_panel->crashed);
    raise(number);
}

static void watch_for_crashes() {
    for (int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction old, action = {};
        action.sa_handler = crashed;
        action.sa_flags = SA_RESETHAND | SA_ONSTACK; // Raised again, the signal ends the program.
        if (sigaction(number, nullptr, &old) == 0 && old.sa_handler == SIG_DFL) // A sanitizer knows better.
            sigaction(number, &action, nullptr);
    }
}

static void open_the_panel() {
    if (const char *descriptor = std::getenv(kPanelVariable)) {
        the_panel = open_panel(std::atoi(descriptor));
        if (!the_panel)
            stop("was not built together with `play`");
        with_play = true;
    } else {
        the_panel = new Panel{};
    }
    seen_tick = arrived = the_panel->tick;
    std::snprintf(the_panel->running, sizeof the_panel->running, "%s", program_invocation_short_name);
    the_panel->started = arrived;
    ++the_panel->starts;
    if (the_panel->log) {
        std::printf("%u %s\n", arrived, the_panel->running);
        std::fflush(stdout);
    }
}

static struct {
    int count;
    char **arguments;
    int status;
} program;

static void *run_main(void *thread) {
    begin(static_cast<Thread *>(thread));
    if (with_play) // The program ends with `play`. The thread that starts the next one passes this on.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
    program.status = __real_main(program.count, program.arguments);
    return nullptr;
}

extern "C" int __wrap_main(int count, char **arguments) {
    if (!map_memory()) {
        // Address randomisation can put something there; without it, nothing is.
        const int old = personality(0xffffffff);
        if (!(old & ADDR_NO_RANDOMIZE) && personality(old | ADDR_NO_RANDOMIZE) != -1)
            execv("/proc/self/exe", arguments);
        stop("something lies where the machine's memory belongs");
    }
    open_the_panel();
    gs::open(the_panel->gs_memory);
    if (with_play) {
        watch_for_crashes();
        disc_insert(the_panel->disc);
    }
    if (the_panel->real_time)
        std::thread(run_clock).detach();

    program = {count, arguments, 0};
    static Thread main = {};
    std::strcpy(main.name, "main");
    create(&main, run_main);
    pthread_join(main.thread, nullptr);
    if (with_play) { // Other threads may still be at work, so nothing is taken apart.
        std::fflush(nullptr);
        _exit(program.status);
    }
    finish_devices(); // A chain still on its way would lose what it draws with.
    return program.status;
}
