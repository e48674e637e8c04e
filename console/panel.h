// The front panel: one block of shared memory between `play` and the running program. It outlives the
// programs, which replace one another by exec. It holds atomics and no locks, since a program may vanish at
// any instruction; each field has one side that writes it.
#pragma once
#include "console/gs/gs.h"
#include <atomic>
#include <cstdint>
#include <string>

// A pad as the machine reads it. Every byte stands for itself, so it doesn't matter when each is written.
struct PadReport {
    std::atomic<uint8_t> connected; // It is 0 without a pad, and another number for each one plugged in.
    std::atomic<uint8_t> analogue_button; // This counts the presses of the pad's own switch.
    // Bytes 2 and 3 are the buttons, with pressed as 0; 4 to 7 are the sticks, and 8 to 19 the pressures.
    std::atomic<uint8_t> data[20];
};

// The memory card in slot 1 is of one of these kinds.
enum CardKind : uint32_t { kNoCard, kGoodCard, kUnformattedCard, kFullCard };

struct Panel {
    static constexpr uint32_t kVersion = 5;
    // The ring holds so many stereo pairs, of 48,000 a second.
    static constexpr uint32_t kSoundFrames = 65536;
    static constexpr uint32_t kGone = 0xffffffff; // `wanted` is this once the program has ended.
    static constexpr uint32_t kCaptured = 2;
    uint32_t version;

    // `play` writes these before power-on.
    char disc[1024];        // This names the disc's image.
    char programs[1024];    // The programs' binaries lie in this folder.
    char card[1024];        // This folder is the memory card.
    char other_cards[1024]; // All other cards lie under this folder.
    char first[32];         // Unless it is empty, the boot program starts this in place of OPENER.
    uint32_t real_time;     // With 0, a tick comes as soon as nothing else can happen.
    uint32_t log;           // Each program that is started prints a line.
    uint32_t capture_at;    // Unless it is 0, the first frame from this vertical blank on is captured.
    char capture[1024];     // It goes into this file.

    // `play` writes the clock, and the program the tick that it wants next, once nothing else can happen
    // before it. Both are waited for with wait_word().
    std::atomic<uint32_t> tick;
    std::atomic<uint32_t> wanted;

    // `play` sets this while nobody will look at the frames that are sent, so that they needn't be drawn.
    std::atomic<uint32_t> blind;

    // The programs write what runs, since when, and as which program since power-on; the disc path of
    // the one that the boot program starts; the thread that crashed.
    char running[32];
    std::atomic<uint32_t> started;
    uint32_t starts;
    uint32_t captured; // It is 1 while the frame asked for is being captured, and then kCaptured.
    char home[64];
    char crashed[16];

    // `play` writes the pads' reports, and the program their motors.
    PadReport pad[2];
    std::atomic<uint32_t> motors[2]; // Byte 0 is the small one, and byte 1 the large one.

    // Of the memory card that it has put in, `play` writes its kind, whether it is another than the usual
    // one, and a number of its own. A program notes here the last card that it has formatted, and why its
    // last request to a card has failed, as `errno` has it, or 0.
    std::atomic<uint32_t> card_in_slot, card_formatted, card_fault;

    // The program writes the display circuits between two steps of `display_turn`.
    std::atomic<uint32_t> display_turn;
    gs::Display display;

    // The program writes the sound. The counts run on and never wrap back to 0. A program that ends leaves in
    // the ring how its sound fades out, from `sound_written` up to `sound_left`, and the next one adds its
    // own.
    std::atomic<uint64_t> sound_written, sound_read, sound_left;
    int16_t sound[kSoundFrames][2];

    alignas(4096) uint8_t gs_memory[gs::kMemorySize];
};

// `play` makes the panel; its programs find it by the descriptor that this variable of the environment names.
constexpr char kPanelVariable[] = "CAMPAIGN_PANEL";
Panel *make_panel(int *descriptor);
// This is null when there is no such panel, or `play` was built from other sources.
Panel *open_panel(int descriptor);

// Put a card in, or take it out. Each kind of `other` card has a folder of its own, so nothing that is done
// to it touches the usual card. The unformatted one gets its folder when it is formatted, and is an ordinary
// card from then on.
void put_in_card(Panel &panel, CardKind kind, bool other = false);
CardKind card_kind(const Panel &panel);
bool is_other_card(const Panel &panel);
std::string card_folder(const Panel &panel);

// Sleep while a word of the panel holds `value`, and wake whoever sleeps on it, in any process. It may return
// early.
void wait_word(const std::atomic<uint32_t> &word, uint32_t value);
void wake_word(const std::atomic<uint32_t> &word);
