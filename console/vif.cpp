// The two interfaces as the DMA controller sees them, and how unit 1's work is spread over threads.
//
// From its first self-contained program (vu.h) on, a chain is cut into stretches, each of which begins with
// such a program. The unit itself only scouts: it passes over these programs and takes the other codes, so it
// knows the state in which each stretch begins. Any thread may then execute a stretch on a unit of its own,
// and prepares its packets. They reach the synthesizer in the chain's order, so the picture is the same.
#include "console/vif.h"
#include "console/gs/gs.h"
#include "console/gs/prepared.h"
#include "console/vif_unit.h"
#include <algorithm>
#include <atomic>
#include <span>
#include <vector>

VectorUnit vu0, vu1;

namespace {

constinit Vif vifs[2] = {{0, vu0}, {1, vu1}};
Vif &scout = vifs[1];
bool blind;

struct alignas(64) Stretch {
    VifRegisters registers;
    std::vector<uint8_t> micro;
    std::vector<VuQuad> memory;
    std::vector<std::span<const uint32_t>> pieces;
    size_t words;
    gs::Prepared packets;
    std::atomic<bool> executed;
};

// A stretch ends when it has about 500 triangles of models. The last one that there is room for just grows.
constexpr size_t kEnoughWords = 6000, kStretches = 512;
Stretch *const stretches = new Stretch[kStretches]; // A program may end at any time, so they stay.
size_t begun;                                       // This chain has so many.

// So many stretches are complete, and so many of those have been taken by a thread.
struct alignas(8) Counts {
    uint32_t offered, claimed;
};
alignas(64) std::atomic<Counts> counts;

void execute(Stretch &stretch) {
    static thread_local VectorUnit vu;
    static thread_local Vif vif(1, vu);
    static_cast<VifRegisters &>(vif) = stretch.registers;
    std::ranges::copy(stretch.micro, vif.micro);
    std::ranges::copy(stretch.memory, vu.memory);
    stretch.packets.clear();
    vu.prepared = &stretch.packets;
    for (size_t i = 0; i < stretch.pieces.size(); i++) {
        if (i + 2 < stretch.pieces.size())
            __builtin_prefetch(stretch.pieces[i + 2].data());
        vif.take(stretch.pieces[i].data(), stretch.pieces[i].size());
    }
    vif.end();
    stretch.executed.store(true, std::memory_order_release);
}

// Any thread may call this. It is false when no stretch is waiting.
bool execute_next() {
    for (Counts now = counts; now.claimed < now.offered;)
        if (counts.compare_exchange_weak(now, {now.offered, now.claimed + 1})) {
            execute(stretches[now.claimed]);
            return true;
        }
    return false;
}

void offer_stretches() {
    for (Counts now = counts; !counts.compare_exchange_weak(now, {uint32_t(begun), now.claimed});)
        ;
    gs::call_threads(execute_next);
}

void begin_stretch() {
    offer_stretches();
    Stretch &stretch = stretches[begun++];
    stretch.registers = scout;
    stretch.micro.assign(scout.micro, scout.micro + scout.micro_used);
    stretch.memory.assign(vu1.memory, vu1.memory + scout.memory_used);
    stretch.pieces.clear();
    stretch.words = 0;
    stretch.executed.store(false, std::memory_order_relaxed);
    scout.blind = scout.mute = true;
}

void add_to_stretch(const uint32_t *words, size_t count) {
    Stretch &stretch = stretches[begun - 1];
    stretch.words += count;
    if (!stretch.pieces.empty() && std::to_address(stretch.pieces.back().end()) == words)
        stretch.pieces.back() = {stretch.pieces.back().data(), words + count};
    else
        stretch.pieces.emplace_back(words, count);
}

void hand_stretches_on() {
    offer_stretches();
    for (const Stretch &stretch : std::span(stretches, begun)) {
        while (!stretch.executed.load(std::memory_order_acquire))
            if (!execute_next())
                gs::draw_meanwhile();
        gs::gif(stretch.packets);
    }
    begun = 0;
    counts = Counts{};
    scout.blind = blind, scout.mute = false;
}

} // namespace

void vif_take(int unit, const void *data, size_t count) {
    const auto *const words = static_cast<const uint32_t *>(data);
    if (unit == 0)
        return vifs[0].take(words, count);
    if (count == 0 || (count == 2 && !scout.missing && words[0] == kVifNOP && words[1] == kVifNOP))
        return; // So it is with most tags.
    if (!scout.starts_self_contained(words, count)) {
        if (begun)
            add_to_stretch(words, count);
        scout.take(words, count);
    } else if (!blind) {
        if (!begun || (stretches[begun - 1].words >= kEnoughWords && begun < kStretches))
            begin_stretch();
        add_to_stretch(words, count);
    }
}

void vif_end(int unit) {
    vifs[unit].end();
    if (unit == 1 && begun)
        hand_stretches_on();
}

void vif_blind(bool on) {
    scout.blind = blind = on;
    gs::set_blind(on);
}
