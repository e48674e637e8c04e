/*
 * Takes GIF packets apart into triangles ahead of drawing where it can, and keeps the rest as they
 * came. A packet that add_fan turns down is copied whole into `words`, while a fan's corners go to
 * a shelf from a pool that all threads share. `steps` ties the two together: each records how many
 * words precede its run of triangles, so the original order survives.
 */
#include "console/gs/prepared.h"
#include <algorithm>
#include <atomic>
#include <emmintrin.h>

namespace gs {
namespace {

// There is room for 131,072 triangles that face the eye. Any more stay packets.
constexpr size_t kShelves = 1024;
Shelf shelves[kShelves];
std::atomic<size_t> shelves_taken;

// This makes a corner of its three quadwords for ST, RGBAQ and XYZF2.
Vertex vertex(const uint64_t *q) {
    const auto *const quadwords = reinterpret_cast<const __m128i *>(q);
    // Bits above the low eight would saturate in the packing: 0x180 would become 255 instead of
    // 0x80.
    __m128i colour = _mm_and_si128(_mm_loadu_si128(quadwords + 1), _mm_set1_epi32(255));
    colour = _mm_packs_epi32(colour, colour);
    const uint64_t rgba = uint32_t(_mm_cvtsi128_si32(_mm_packus_epi16(colour, colour)));
    const uint64_t z = q[5] >> 4 & 0xffffff, x = q[4] & 0xffff, y = q[4] >> 32 & 0xffff;
    return make_vertex(q[0], uint32_t(q[1]) | rgba << 32, z | x << 32 | y << 48, q[5] >> 36 & 255);
}

} // namespace

// Shelves are handed out from the start again, so a Prepared that still holds one would share it
// with its next taker.
void clear_shelves() {
    shelves_taken = 0;
}

// `used` may stay as it is, since a null shelf makes add_fan take a new one and start at 0.
void Prepared::clear() {
    words.clear();
    steps.clear();
    shelf = nullptr;
}

void Prepared::add(const void *data, size_t quadwords) {
    const auto *const q = static_cast<const uint64_t *>(data);
    words.insert(words.end(), q, q + 2 * quadwords);
}

void Prepared::add_packet(const void *data, size_t quadwords) {
    if (quadwords > 1 && !add_fan(static_cast<const uint64_t *>(data))) // A tag alone does nothing.
        add(data, quadwords);
}

inline void Prepared::add_triangle(uint32_t prim, const Vertex &a, const Vertex &b, const Vertex &c) {
    const Bounds bounds = bounds_of(a, b, c);
    // A run goes on only if no words came in between and PRIM and shelf are the same.
    if (steps.empty() || steps.back().words_end != words.size() || steps.back().prim != prim ||
        steps.back().triangles.shelf != shelf || steps.back().triangles.count == kLongestRun)
        steps.push_back({uint32_t(words.size()), prim, {shelf, uint8_t(used), 0}, bounds, {}, {}});
    Step &step = steps.back();
    step.triangles.count++;
    step.first = a, step.last = c;
    step.bounds = {std::min(step.bounds.left, bounds.left), std::min(step.bounds.top, bounds.top),
                   std::max(step.bounds.right, bounds.right), std::max(step.bounds.bottom, bounds.bottom)};
    shelf->left[used] = bounds.left, shelf->top[used] = bounds.top;
    shelf->right[used] = bounds.right, shelf->bottom[used] = bounds.bottom;
    Vertex *const v = shelf->corners[used++];
    v[0] = a, v[1] = b, v[2] = c;
}

// This is false for any packet but a shaded fan with ST, RGBAQ and XYZF2 for each corner.
bool Prepared::add_fan(const uint64_t *packet) {
    constexpr uint64_t kAnyPrim = uint64_t{kPrimTextured | kPrimFogged | kPrimBlended} << 47;
    constexpr uint64_t kLooked = ~((tag_prim(0) - 1) | kAnyPrim); // Count and end of packet don't matter.
    constexpr uint64_t kFanTag = gif_tag(0, false, kPacked, 3) | tag_prim(kPrimFan | kPrimShaded);
    const int corners = packet[0] & 0x7fff;
    if ((packet[0] & kLooked) != kFanTag || (packet[1] & 0xfff) != kModelRegisters || corners < 3 ||
        corners - 2 > kShelfPlaces || kept_packets)
        return false;
    const uint64_t *const q = packet + 2;
    // A corner without a kick would leave out a triangle, so such a fan stays a packet.
    for (int i = 0; i < corners; i++)
        if (q[6 * i + 5] & kNoKick)
            return false;
    // A fan of 6 corners needs 4 places on one shelf; if only 3 are left, they stay empty.
    if (!shelf || used + corners - 2 > kShelfPlaces) {
        // The atomic count gives each shelf to one taker, so filling it needs no lock.
        const size_t next = shelves_taken++;
        if (next >= kShelves)
            return false;
        shelf = &shelves[next], used = 0;
    }
    const Vertex first = vertex(q);
    for (int i = 2; i < corners; i++)
        add_triangle(packet[0] >> 47 & 0x7ff, first, vertex(q + 6 * (i - 1)), vertex(q + 6 * i));
    return true;
}

} // namespace gs
