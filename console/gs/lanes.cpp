#include "console/gs/lanes.h"
#include <algorithm>
#include <atomic>
#include <bit>
#include <climits>
#include <emmintrin.h>
#include <thread>
#include <vector>

namespace gs {

constexpr int kLanes = 64, kBand = 8;
constexpr uint64_t kList = 8192, kStyles = 1024;
constexpr int kEnough = 40000; // pixels, or as much other work, before a lane is laid down again

// The list is a ring. Each lane has a bit for every primitive that touches it.
static Primitive list[kList];
static std::atomic<uint64_t> touched[kLanes][kList / 64];
static Style styles[kStyles];
static uint64_t style_end[kStyles]; // the first primitive that doesn't use it any more

// Only the thread that takes packets uses these.
static uint64_t written, free_until;
static uint64_t style_count;

// What the threads keep looking at. It shares no cache line with anything else, or the thread that takes
// packets would wait for them at every step.
static struct {
    alignas(64) std::atomic<uint64_t> offered;      // primitives that may be drawn
    alignas(64) std::atomic<uint64_t> taken;        // lanes that some thread is on
    alignas(64) std::atomic<uint64_t> done[kLanes]; // how far each lane is
    alignas(64) std::atomic<uint32_t> asleep, bell;
    std::atomic<bool> closing;
} shared;

// A job is a primitive that touches all lanes.
static Job job;
static void *job_data;

// Never destroyed: a program may end while they sleep.
static std::vector<std::thread> &threads = *new std::vector<std::thread>;

using Draw = void (*)(const Primitive &, int, int);
static Draw draw_common = draw_plain;

// The next primitive from `at` on that touches the lane; `end` if there is none before it.
static uint64_t next_touched(int lane, uint64_t at, uint64_t end) {
    while (at < end) {
        const uint64_t bits = touched[lane][at % kList / 64].load(std::memory_order_relaxed) >> at % 64;
        if (bits)
            return std::min(end, at + std::countr_zero(bits));
        at = (at | 63) + 1;
    }
    return end;
}

// Take a lane on for a while. Of the lanes that have something to do, those of this thread come first, then
// the one that is furthest behind. False: there is none.
static bool work(int thread, int count) {
    const uint64_t end = shared.offered.load();
    for (;;) {
        const uint64_t busy = shared.taken.load(std::memory_order_relaxed);
        int lane = -1;
        uint64_t least = UINT64_MAX;
        for (int i = 0; i < kLanes; i++) {
            const uint64_t at = shared.done[i].load(std::memory_order_relaxed);
            const uint64_t rank = at + (i % count == thread ? 0 : kList);
            if (at < end && !(busy >> i & 1) && rank < least)
                least = rank, lane = i;
        }
        if (lane < 0)
            return false;
        const uint64_t bit = 1ull << lane;
        if (shared.taken.fetch_or(bit, std::memory_order_acquire) & bit)
            continue;
        uint64_t at = shared.done[lane].load(std::memory_order_relaxed);
        for (int spent = 0; at < end && spent < kEnough; at++) { // another thread may have gone further
            at = next_touched(lane, at, end);
            if (at == end)
                break;
            const Primitive &p = list[at % kList];
            const char *const next =
                reinterpret_cast<const char *>(&list[next_touched(lane, at + 1, end) % kList]);
            __builtin_prefetch(next), __builtin_prefetch(next + 64);
            if (p.shape == Shape::job) {
                job(lane, kLanes, job_data);
                continue;
            }
            for (int top = p.top + ((lane * kBand - p.top) & (kLanes * kBand - 1)); top < p.bottom;
                 top += kLanes * kBand) {
                (p.style->common && p.shape >= Shape::triangle ? draw_common : draw_plain)(p, top,
                                                                                           top + kBand);
                spent += p.size;
            }
        }
        shared.done[lane].store(at, std::memory_order_release);
        shared.taken.fetch_and(~bit, std::memory_order_release);
        return true;
    }
}

static void wake() {
    if (shared.asleep.load()) {
        shared.bell.fetch_add(1);
        shared.bell.notify_one();
    }
}

static void draw_thread(int thread, int count) {
    while (!shared.closing.load(std::memory_order_relaxed)) {
        int idle = 0;
        while (idle < 2000) {
            if (work(thread, count))
                idle = 0;
            else
                idle++, _mm_pause();
        }
        shared.asleep.fetch_add(1);
        const uint32_t rung = shared.bell.load();
        if (!work(thread, count) && !shared.closing.load())
            shared.bell.wait(rung);
        shared.asleep.fetch_sub(1);
        if (work(thread, count))
            wake(); // there may be enough for one more
    }
}

static void offer() {
    shared.offered.store(written);
    wake();
}

// How far the last lane is.
static uint64_t all_done() {
    uint64_t least = UINT64_MAX;
    for (const auto &lane : shared.done)
        least = std::min(least, lane.load(std::memory_order_acquire));
    return least;
}

static void wait_for(uint64_t primitive) {
    if (all_done() >= primitive)
        return;
    offer();
    const int count = int(threads.size()) + 1;
    for (int idle = 0; all_done() < primitive;)
        if (work(count - 1, count))
            idle = 0;
        else if (++idle < 1000)
            _mm_pause();
        else
            std::this_thread::yield();
}

uint32_t settled;
void settle() {
    static uint64_t last;
    if (last == written)
        return;
    wait_for(written);
    last = written;
    settled++;
}

const Style *keep(const Style &style) {
    style_end[style_count % kStyles] = written;
    const uint64_t next = ++style_count % kStyles;
    wait_for(style_end[next]);
    styles[next] = style;
    return &styles[next];
}

Primitive &next_primitive() {
    if (written == free_until) {
        wait_for(written < kList ? 0 : written - kList * 3 / 4);
        free_until = (all_done() & ~63ull) + kList; // the lanes' bits are cleared 64 at a time
    }
    return list[written % kList];
}

void submit(int top, int bottom) {
    Primitive &p = list[written % kList];
    p.top = int16_t(top & ~(kBand - 1)), p.bottom = int16_t(bottom);
    const uint64_t at = written % kList / 64, bit = 1ull << written % 64;
    if (bit == 1)
        for (auto &lane : touched)
            lane[at].store(0, std::memory_order_relaxed);
    const int first = top / kBand, last = std::min((bottom - 1) / kBand, first + kLanes - 1);
    for (int band = first; band <= last; band++) {
        std::atomic<uint64_t> &bits = touched[band % kLanes][at];
        bits.store(bits.load(std::memory_order_relaxed) | bit, std::memory_order_relaxed);
    }
    if (!(++written % 32))
        offer();
}

void share(Job what, void *data) {
    settle();
    job = what, job_data = data;
    next_primitive().shape = Shape::job;
    submit(0, kLanes * kBand);
    settle();
}

void start_lanes(int count, bool plain) {
    draw_common = __builtin_cpu_supports("avx2") && !plain ? draw_avx2 : draw_plain;
    shared.closing = false;
    for (int i = 0; i < count - 1; i++)
        threads.emplace_back(draw_thread, i, count);
}

void stop_lanes() {
    settle();
    shared.closing = true;
    shared.bell.fetch_add(1);
    shared.bell.notify_all();
    for (std::thread &t : threads)
        t.join();
    threads.clear();
}

} // namespace gs
