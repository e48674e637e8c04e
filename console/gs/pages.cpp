#include "console/gs/pages.h"
#include "console/gs/lanes.h"
#include <algorithm>
#include <bitset>
#include <cstring>
#include <vector>

namespace gs {

namespace {

constexpr int kPages = kMemorySize / kPage;

// Call f(page) for all pages of an area; a buffer that starts inside a page touches two for each of its own.
template <class F> void pages(const Area &a, F f) {
    const Storage &s = *a.storage;
    for (int y = a.top >> s.page_h; y <= (a.bottom - 1) >> s.page_h; y++)
        for (int x = a.left >> s.page_w; x <= (a.right - 1) >> s.page_w; x++) {
            const uint32_t block = a.base + (y * (a.width >> (s.page_w - 6)) + x) * 32;
            f(block / 32 % kPages);
            if (block % 32)
                f((block / 32 + 1) % kPages);
        }
}

// These buffers may still be drawn into.
struct Target {
    const Storage *storage;
    uint32_t base, width;
    std::bitset<kPages> pages;
};
std::vector<Target> targets;
std::bitset<kPages> drawn; // These are all their pages.

void look() {
    static uint32_t seen;
    if (seen != settled)
        seen = settled, targets.clear(), drawn.reset();
}

} // namespace

void draw_into(const Area &a) {
    std::bitset<kPages> mine;
    pages(a, [&](uint32_t page) { mine.set(page); });
    look();
    auto same = [&](const Target &t) {
        return t.storage == a.storage && t.base == a.base && t.width == a.width;
    };
    for (const Target &t : targets)
        if (!same(t) && (t.pages & mine).any()) {
            settle();
            look();
            break;
        }
    drawn |= mine;
    for (Target &t : targets)
        if (same(t)) {
            t.pages |= mine;
            return;
        }
    targets.push_back({a.storage, a.base, a.width, mine});
}

void when_drawn(const Area &a) {
    look();
    bool wait = false;
    if (drawn.any())
        pages(a, [&](uint32_t page) { wait |= drawn[page]; });
    if (wait)
        settle();
}

// Of each page the low three bytes of its words and the top one are separate, since textures lie in the top
// bytes of the frame buffers.
constexpr int kLow = 1, kTop = 2;
static uint8_t watched[kPages];
static uint32_t written[2][kPages]; // Each part was last written at this time.
uint32_t now = 1, watches;

static int parts(const Area &a) {
    if (a.storage->bits < 32)
        return kLow | kTop;
    return (a.bits & 0xffffff ? kLow : 0) | (a.bits >> 24 ? kTop : 0);
}

void forget_pages() {
    std::memset(watched, 0, sizeof watched);
}

void watch(const Area &a) {
    const int those = parts(a);
    pages(a, [&](uint32_t page) { watched[page] |= those; });
    watches++;
}

bool is_watched(const Area &a) {
    const int those = parts(a);
    bool any = false;
    pages(a, [&](uint32_t page) { any |= watched[page] & those; });
    return any;
}

void wrote(const Area &a) {
    const int those = parts(a);
    bool news = false;
    pages(a, [&](uint32_t page) {
        const int hit = watched[page] & those;
        if (!hit)
            return;
        if (!news)
            now++, news = true;
        if (hit & kLow)
            written[0][page] = now;
        if (hit & kTop)
            written[1][page] = now;
        watched[page] &= ~hit;
    });
}

bool changed(const Area &a, uint32_t since) {
    const int those = parts(a);
    bool any = false;
    pages(a, [&](uint32_t page) {
        any |= (those & kLow && written[0][page] > since) || (those & kTop && written[1][page] > since);
    });
    return any;
}

} // namespace gs
