/*
 * Records one frame as the synthesizer's state before it plus the packets sent during it, and
 * plays such a record back. The calls run capture_begins(), capture_start(), capture_end(),
 * capture_shown(); `drawn` hands `frame` from the sending side to the displaying one, which saves
 * and frees it. A file holds the mark, the raw state and then the packets up to its end.
 */
#include "console/capture.h"
#include "console/machine.h"
#include "console/panel.h"
#include <atomic>
#include <cstdio>
#include <cstring>
#include <memory>

static constexpr char kMark[8] = {'f', 'r', 'a', 'm', 'e', ' ', '1', '\n'};

static Capture *frame;
static std::atomic<bool> drawn;

bool load_capture(Capture &capture, const std::string &file) {
    std::unique_ptr<FILE, int (*)(FILE *)> in(std::fopen(file.c_str(), "rb"), std::fclose);
    char mark[sizeof kMark];
    if (!in || std::fread(mark, sizeof mark, 1, in.get()) != 1 ||
        std::memcmp(mark, kMark, sizeof mark) != 0 ||
        std::fread(&capture.state, sizeof capture.state, 1, in.get()) != 1)
        return false;
    capture.packets.clear();
    // Packets come in quadwords of 16 bytes, and an incomplete one at the end is dropped.
    for (uint64_t quadword[2]; std::fread(quadword, sizeof quadword, 1, in.get()) == 1;)
        capture.packets.insert(capture.packets.end(), quadword, quadword + 2);
    return true;
}

void rewind_capture(const Capture &capture, uint8_t *memory) {
    gs::close();
    std::memcpy(memory, capture.state.memory, sizeof capture.state.memory);
    gs::open(memory);
    gs::set_registers(capture.state.registers);
}

void draw_capture(const Capture &capture) {
    gs::gif(capture.packets.data(), capture.packets.size() / 2);
    gs::finish();
}

static void save() {
    const char *const file = machine::panel().capture;
    FILE *out = std::fopen(file, "wb");
    const size_t words = frame->packets.size();
    // fclose() is part of the check because buffered bytes may fail to reach the disk only there.
    if (!out || std::fwrite(kMark, sizeof kMark, 1, out) != 1 ||
        std::fwrite(&frame->state, sizeof frame->state, 1, out) != 1 ||
        std::fwrite(frame->packets.data(), 8, words, out) != words || std::fclose(out) != 0)
        machine::stop("%s: the frame can't be written", file);
    machine::panel().captured = Panel::kCaptured;
}

bool capture_begins() {
    Panel &panel = machine::panel();
    if (!panel.capture_at || panel.captured || machine::tick() < panel.capture_at)
        return false;
    // Setting this makes the answer true only once in a run.
    panel.captured = 1;
    return true;
}

void capture_start() {
    frame = new Capture;
    // Earlier packets have to be drawn before the copy, or their pixels would be lacking in it.
    gs::finish();
    gs::get_registers(frame->state.registers);
    std::memcpy(frame->state.memory, machine::panel().gs_memory, sizeof frame->state.memory);
    gs::keep_packets(&frame->packets);
}

void capture_end() {
    gs::keep_packets(nullptr);
    drawn = true;
}

void capture_shown(const gs::Display &display) {
    if (!drawn)
        return;
    frame->state.display = display;
    save();
    delete frame;
    drawn = false;
}
