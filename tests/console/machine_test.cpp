/*
 * Checks the console's memory, clock, threads and device interrupts against the calls that
 * programs make. Time is counted in vertical blanks: a test notes machine::tick(), waits with
 * sceGsSyncV or hands machine::wait a condition, and compares how far the count has moved. The
 * machine's threads take turns, so plain statics can carry results between them, the handlers and
 * the test. Where a real std::thread plays a device, its signal to the test is atomic.
 */
#include "console/clock.h"
#include "console/machine.h"
#include "console/memory.h"
#include "console/panel.h"
#include "console/thread.h"
#include <atomic>
#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <vector>

TEST(Memory, LiesAtTheMachinesAddresses) {
    // The end is exclusive, so the last word starts four bytes before it. The scratchpad is
    // likewise tried at its last word.
    auto *last = reinterpret_cast<uint32_t *>(kMainMemoryEnd - 4);
    auto *scratchpad = reinterpret_cast<uint32_t *>(kScratchpad);
    *last = 1;
    scratchpad[kScratchpadSize / 4 - 1] = 2;
    EXPECT_EQ(*last + scratchpad[kScratchpadSize / 4 - 1], 3u);

    struct Record {
        ptr32<uint32_t> at;
    } record = {last};
    EXPECT_EQ(sizeof record, 4u);
    EXPECT_EQ(*record.at, 1u);
    // Programs also point at their locals, so a stack address must survive being kept in four
    // bytes.
    uint32_t on_the_stack = 5;
    record.at = &on_the_stack;
    EXPECT_EQ(*record.at, 5u);
}

TEST(MemoryDeathTest, APointerThatDoesntFitEndsTheProgram) {
    // 2^32 is the first address that needs a 33rd bit. The exit happens in a child process, so the
    // other tests go on.
    EXPECT_EXIT(address32(reinterpret_cast<void *>(0x100000000)), testing::ExitedWithCode(1), "doesn't fit");
}

static int vsyncs;
static int count_vsync() {
    ++vsyncs;
    return 0;
}

TEST(Clock, CallsTheHandlerOnceForEveryBlank) {
    sceGsSyncVCallback(count_vsync);
    vsyncs = 0;
    const uint32_t start = machine::tick();
    const int field = sceGsSyncV(0);
    EXPECT_EQ(vsyncs, 1);
    EXPECT_EQ(sceGsSyncV(0), !field);
    // Two blanks have passed since start, so this wait covers eight more and the handler's count
    // reaches ten.
    machine::wait([=] { return machine::tick() >= start + 10; });
    EXPECT_EQ(vsyncs, 10);
    // Setting a new handler hands back the former one. Null stops the calls, which also keeps
    // later tests from counting.
    EXPECT_EQ(sceGsSyncVCallback(nullptr), count_vsync);
    sceGsSyncV(0);
    EXPECT_EQ(vsyncs, 10);
}

// A frame lasts as many fields as its rate says: a wait for the line, then one for the next blank.
TEST(Clock, PacesFrames) {
    const struct { uint32_t lines, fields; } rates[] = {{250, 1}, {500, 2}, {750, 3}, {1000, 4}};
    for (const auto &rate : rates) {
        // Starting just after a blank gives the line count and the tick count the same origin.
        // With 500 lines, one blank passes during the wait and sceGsSyncV brings the second.
        sceGsSyncV(0);
        restart_hsync();
        const uint32_t start = machine::tick();
        wait_hsync(rate.lines);
        sceGsSyncV(0);
        EXPECT_EQ(machine::tick() - start, rate.fields) << rate.lines;
    }
    // Work that lasts into the third field is shown at its end, not a field later.
    restart_hsync();
    const uint32_t start = machine::tick();
    machine::wait([=] { return machine::tick() == start + 2; });
    wait_hsync(500);
    sceGsSyncV(0);
    EXPECT_EQ(machine::tick() - start, 3u);
}

static std::string story;

TEST(Threads, TakeStrictTurns) {
    story.clear();
    static int turn;
    turn = 0;
    // The lambda captures nothing, so what it shares with the test has to be static.
    static const auto run = [](void *name) {
        for (int i = 0; i < 3; ++i) {
            // The letters a, b and c become 0, 1 and 2. At turn 4, for example, 4 % 3 is 1 and b
            // may go on.
            const int mine = *static_cast<const char *>(name) - 'a';
            machine::wait([=] { return turn % 3 == mine; });
            story += *static_cast<const char *>(name);
            ++turn;
        }
    };
    machine::Thread *b = machine::start("b", run, const_cast<char *>("b"));
    machine::Thread *c = machine::start("c", run, const_cast<char *>("c"));
    const uint32_t start = machine::tick();
    // A started thread doesn't run until its starter waits.
    EXPECT_EQ(story, "");
    run(const_cast<char *>("a"));
    // The test itself plays a and returns after the seventh letter, so b and c still have one each
    // to add.
    machine::wait([] { return story.size() == 9; });
    EXPECT_EQ(story, "abcabcabc");
    EXPECT_EQ(machine::tick(), start) << "no blank comes while a thread can go on";
    machine::end(b);
    machine::end(c);
}

TEST(Threads, CanBeEndedWhereverTheyWait) {
    static int cleaned;
    struct Cleaner {
        ~Cleaner() { ++cleaned; }
    };
    static const auto run = [](void *) {
        Cleaner cleaner;
        machine::wait([] { return false; });
    };
    machine::Thread *waits = machine::start("waits", run, nullptr);
    // This lets the first thread reach its wait, with a Cleaner on its stack. The second is ended
    // before it has run, so one destructor call is expected in all.
    sceGsSyncV(0);
    machine::Thread *never_ran = machine::start("never ran", run, nullptr);
    machine::end(waits);
    machine::end(never_ran);
    EXPECT_EQ(cleaned, 1);
    sceGsSyncV(0);
}

// Two threads that only poll must not keep the vertical blank from coming.
TEST(Threads, PollWithoutStoppingTime) {
    static bool over;
    over = false;
    Thread *other = StartThread(
        "other",
        [](void *) {
            while (!over)
                RotateThreadReadyQueue(1);
        },
        nullptr);
    const uint32_t start = machine::tick();
    while (machine::tick() < start + 3)
        RotateThreadReadyQueue(1);
    // The blank after this gives the other thread a turn in which to leave its loop before it is
    // terminated.
    over = true;
    sceGsSyncV(0);
    TerminateThread(other);
}

// What a device does in the background is over before the next blank of a virtual clock, handlers included.
TEST(Devices, FinishBeforeTheBlank) {
    for (int i = 0; i < 50; ++i) {
        static std::atomic<int> done;
        static int handled;
        done = handled = 0;
        const uint32_t start = machine::tick();
        // The device is announced before its thread exists and signed off after its interrupt is
        // raised. Announced from inside the thread, it could come too late to hold the blank back.
        machine::busy();
        std::thread device([] {
            std::this_thread::yield();
            done = 1;
            machine::interrupt([](void *value) { handled = *static_cast<int *>(value); }, &vsyncs);
            machine::idle();
        });
        // The interrupt carries a pointer, and the handler can't run before the test waits, so it
        // finds 7 even if it was raised earlier.
        vsyncs = 7;
        machine::wait([] { return done == 1; });
        EXPECT_EQ(handled, 0) << "a handler runs once no thread can go on";
        machine::wait([] { return handled == 7; });
        EXPECT_EQ(machine::tick(), start);
        device.join();
    }
}

// In real time, what is raised while a handler runs doesn't wait for the next blank. None comes here.
TEST(Devices, AreHeardWhileAHandlerRuns) {
    static int left;
    // Being static, the handler can name itself without a capture. From 5 it runs five times, and
    // the first four runs raise the next.
    static void (*const handler)(void *) = [](void *) {
        if (--left > 0)
            machine::interrupt(handler, nullptr);
    };
    left = 5;
    machine::panel().real_time = 1;
    machine::interrupt(handler, nullptr);
    machine::wait([] { return left == 0; });
    machine::panel().real_time = 0;
}

TEST(MachineDeathTest, TellsWhenNothingCanHappen) {
    EXPECT_EXIT(machine::wait([] { return false; }), testing::ExitedWithCode(1),
                "nothing can happen any more: main");
    // The second sceGsSyncV gives the handler its chance to run. The handler's own wait then ends
    // the program.
    EXPECT_EXIT(
        {
            machine::interrupt([](void *) { sceGsSyncV(0); }, nullptr);
            sceGsSyncV(0);
        },
        testing::ExitedWithCode(1), "a wait outside");
}
