#include "console/gs/lanes.h"
#include "console/gs/gs.h"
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
// Work is counted in pixels. A thread lays a lane down when it has done enough there, and the threads are
// called only when it is worthwhile.
constexpr int kEnough = 40000, kWorthwhile = 300000;
// A thread looks for work so many times before it sleeps. Waking it takes about as long.
constexpr int kPatience = 200;

// The list is a ring. Primitive n has a bit for each lane that it touches.
static Primitive list[kList];
alignas(64) static uint64_t touched[kList];
static Style styles[kStyles];
static uint64_t style_end[kStyles]; // From this primitive on, the style isn't used any more.

// Only the thread that takes packets uses these.
static uint64_t written, free_until;
static int kept_back; // So much work isn't offered yet.
static uint64_t style_count;

// The threads keep looking at this. It shares no cache line with anything else, or the thread that takes
// packets would wait for them at every step.
static struct {
    alignas(64) std::atomic<uint64_t> offered;        // So many primitives may be drawn.
    alignas(64) std::atomic<uint64_t> taken;          // Some thread is on each of these lanes.
    alignas(64) std::atomic<uint64_t> done[kLanes];   // Each lane has come so far.
    alignas(64) std::atomic<int> last_thread[kLanes]; // Its processor still has the lane's pixels at hand.
    alignas(64) std::atomic<uint32_t> asleep, bell;
    alignas(64) std::atomic<bool> closing;
    decltype(&draw_plain) draw_common; // It is the fastest rasterizer that may be used.
    std::atomic<bool (*)()> errand;
} shared;

// A job is a primitive that touches all lanes.
static Job job;
static void *job_data;

// They are never destroyed, since a program may end while they sleep.
static std::vector<std::thread> &threads = *new std::vector<std::thread>;

// This has a bit for each triangle of a run that may cover the centre of a pixel in these rows.
static uint32_t visible(const Style &s, const Run &run, int top, int bottom) {
    const auto all = [](int v) { return _mm_set1_epi16(int16_t(v)); };
    const auto overlaps = [&](const uint16_t *least, const uint16_t *greatest, int offset, int margin,
                              int from, int to) {
        const auto first_pixel = [&](const uint16_t *at, int more) {
            const __m128i v = _mm_loadu_si128(reinterpret_cast<const __m128i *>(at));
            return _mm_srli_epi16(_mm_adds_epu16(_mm_subs_epu16(v, all(offset)), all(7 + more)), 4);
        };
        return _mm_cmpgt_epi16(_mm_min_epi16(first_pixel(greatest, margin), all(to)),
                               _mm_max_epi16(first_pixel(least, 0), all(from)));
    };
    const Shelf &shelf = *run.shelf;
    uint64_t those = 0;
    for (int i = 0, at = run.first; i < run.count; i += 8, at += 8) {
        // A side that ends on a pixel's centre may be rounded to lie right of it; rows are exact.
        const __m128i both =
            _mm_and_si128(overlaps(shelf.left + at, shelf.right + at, s.offset_x, 1, s.left, s.right),
                          overlaps(shelf.top + at, shelf.bottom + at, s.offset_y, 0, std::max(top, s.top),
                                   std::min(bottom, s.bottom)));
        those |= uint64_t(_mm_movemask_epi8(_mm_packs_epi16(both, _mm_setzero_si128()))) << i;
    }
    return uint32_t(those & ((1ull << run.count) - 1));
}

static void draw_band(const Primitive &p, int top) {
    const Style &s = *p.style;
    const auto draw = s.common && p.shape >= Shape::triangle ? shared.draw_common : draw_plain;
    if (p.shape != Shape::run)
        return draw(s, p.shape, p.v, top, top + kBand);
    const auto *const corners = p.run.shelf->corners + p.run.first;
    const uint32_t those = visible(s, p.run, top, top + kBand);
    for (uint32_t left = those; left; left &= left - 1) { // Another processor has made them.
        const Vertex *const v = corners[std::countr_zero(left)];
        __builtin_prefetch(v), __builtin_prefetch(v + 2);
    }
    for (uint32_t left = those; left; left &= left - 1)
        draw(s, Shape::triangle, corners[std::countr_zero(left)], top, top + kBand);
}

// This finds the next primitive from `at` on that touches the lane with this bit, or else `end`.
static uint64_t next_touched(uint64_t bit, uint64_t at, uint64_t end) {
    const __m128i bits = _mm_set1_epi64x(int64_t(bit));
    while (at < end) {
        const uint64_t *const t = &touched[at % kList];
        if (at % 8 == 0 && at + 8 <= end) { // Most of them don't.
            auto two = [&](int i) { return _mm_load_si128(reinterpret_cast<const __m128i *>(t + i)); };
            const __m128i any = _mm_or_si128(_mm_or_si128(two(0), two(2)), _mm_or_si128(two(4), two(6)));
            if (_mm_movemask_epi8(_mm_cmpeq_epi32(_mm_and_si128(any, bits), _mm_setzero_si128())) == 0xffff) {
                at += 8;
                continue;
            }
        }
        if (*t & bit)
            return at;
        at++;
    }
    return end;
}

// Take a lane on for a while. Those that this thread had last come first, and of equals the one that is
// furthest behind. This is false if no lane has anything to do.
static bool work(int thread) {
    const uint64_t end = shared.offered.load();
    for (;;) {
        const uint64_t busy = shared.taken.load(std::memory_order_relaxed);
        int lane = -1;
        uint64_t least = UINT64_MAX;
        for (int i = 0; i < kLanes; i++) {
            const uint64_t at = shared.done[i].load(std::memory_order_relaxed);
            const uint64_t rank =
                at + (shared.last_thread[i].load(std::memory_order_relaxed) == thread ? 0 : kList);
            if (at < end && !(busy >> i & 1) && rank < least)
                least = rank, lane = i;
        }
        if (lane < 0)
            return false;
        const uint64_t bit = 1ull << lane;
        if (shared.taken.fetch_or(bit, std::memory_order_acquire) & bit)
            continue;
        if (shared.last_thread[lane].load(std::memory_order_relaxed) != thread)
            shared.last_thread[lane].store(thread, std::memory_order_relaxed);
        uint64_t at = shared.done[lane].load(std::memory_order_relaxed);
        for (int spent = 0; at < end && spent < kEnough; at++) { // Another thread may have gone further.
            at = next_touched(bit, at, end);
            if (at == end)
                break;
            const Primitive &p = list[at % kList];
            const char *const next =
                reinterpret_cast<const char *>(&list[next_touched(bit, at + 1, end) % kList]);
            __builtin_prefetch(next), __builtin_prefetch(next + 64);
            if (p.shape == Shape::job) {
                job(lane, kLanes, job_data);
                continue;
            }
            for (int top = p.top + ((lane * kBand - p.top) & (kLanes * kBand - 1)); top < p.bottom;
                 top += kLanes * kBand) {
                draw_band(p, top);
                spent += p.size;
            }
        }
        shared.done[lane].store(at, std::memory_order_release);
        shared.taken.fetch_and(~bit, std::memory_order_release);
        return true;
    }
}

// This tells how far the last lane is.
static uint64_t all_done() {
    uint64_t least = UINT64_MAX;
    for (const auto &lane : shared.done)
        least = std::min(least, lane.load(std::memory_order_acquire));
    return least;
}

static void wake() {
    if (shared.asleep.load()) {
        shared.bell.fetch_add(1);
        shared.bell.notify_one();
    }
}

static void rest() {
    for (int i = 0; i < 20; i++)
        _mm_pause();
}

static bool run_errand() {
    const auto errand = shared.errand.load(std::memory_order_relaxed);
    return errand && errand();
}

static void draw_thread(int thread) {
    pthread_setname_np(pthread_self(), "drawing");
    while (!shared.closing.load(std::memory_order_relaxed)) {
        for (int idle = 0; idle < kPatience; idle++, rest())
            if (run_errand() || work(thread))
                idle = 0;
        shared.asleep.fetch_add(1);
        const uint32_t rung = shared.bell.load();
        if (!work(thread) && !shared.closing.load())
            shared.bell.wait(rung);
        shared.asleep.fetch_sub(1);
        if (all_done() < shared.offered.load())
            wake(); // There is something for one more.
    }
}

static void offer() {
    kept_back = 0;
    shared.offered.store(written);
    wake();
}

void call_threads(bool (*errand)()) {
    if (shared.errand.load(std::memory_order_relaxed) != errand)
        shared.errand = errand;
    if (shared.asleep.load()) {
        shared.bell.fetch_add(1);
        shared.bell.notify_all();
    }
}

void draw_meanwhile() {
    static int idle;
    if (kept_back)
        offer();
    if (work(0))
        idle = 0;
    else if (idle++ < 50)
        rest();
    else
        std::this_thread::yield();
}

static void wait_for(uint64_t primitive) {
    if (all_done() >= primitive)
        return;
    offer();
    while (all_done() < primitive)
        draw_meanwhile();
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
        free_until = all_done() + kList;
    }
    return list[written % kList];
}

void submit(int top, int bottom) {
    Primitive &p = list[written % kList];
    p.top = int16_t(top & ~(kBand - 1)), p.bottom = int16_t(bottom);
    const int first = top / kBand, bands = (bottom - 1) / kBand - first;
    touched[written % kList] = bands >= kLanes - 1 ? ~0ull : std::rotl((2ull << bands) - 1, first % kLanes);
    written++;
    const char *const later = reinterpret_cast<const char *>(&list[(written + 12) % kList]);
    __builtin_prefetch(later, 1), __builtin_prefetch(later + 64, 1); // Other processors have it.
    kept_back += p.size * (bands + 1);
    if (kept_back >= kWorthwhile)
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
    shared.draw_common = __builtin_cpu_supports("avx2") && !plain ? draw_avx2 : draw_plain;
    shared.closing = false;
    for (int thread = 1; thread < count; thread++) // Thread 0 is the one that takes packets.
        threads.emplace_back(draw_thread, thread);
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
