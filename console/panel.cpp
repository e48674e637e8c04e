/*
 * Makes the shared panel in a memory file, maps it again from its descriptor, keeps the memory
 * card's state in single atomic words, and lets processes sleep on such words through futexes.
 */
#include "console/panel.h"
#include <linux/futex.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

// Without MFD_CLOEXEC the descriptor survives exec, so the programs can still open it. The new
// file reads as zeros, so only the version needs to be set.
Panel *make_panel(int *descriptor) {
    *descriptor = memfd_create("panel", 0);
    if (*descriptor < 0 || ftruncate(*descriptor, sizeof(Panel)) != 0)
        return nullptr;
    void *at = mmap(nullptr, sizeof(Panel), PROT_READ | PROT_WRITE, MAP_SHARED, *descriptor, 0);
    if (at == MAP_FAILED)
        return nullptr;
    auto *panel = static_cast<Panel *>(at);
    panel->version = Panel::kVersion;
    return panel;
}

Panel *open_panel(int descriptor) {
    struct stat file;
    // The size is checked before the version is read, since touching a mapping beyond the file's
    // end would crash.
    if (fstat(descriptor, &file) != 0 || file.st_size != sizeof(Panel))
        return nullptr;
    void *at = mmap(nullptr, sizeof(Panel), PROT_READ | PROT_WRITE, MAP_SHARED, descriptor, 0);
    if (at == MAP_FAILED)
        return nullptr;
    auto *panel = static_cast<Panel *>(at);
    return panel->version == Panel::kVersion ? panel : nullptr;
}

// These are the parts of Panel::card_in_slot.
constexpr uint32_t kKindBits = 0x3, kOtherCard = 0x4, kFormatted = 0x8, kNextCard = 0x10;

static std::string other_card(const Panel &panel, uint32_t kind) {
    static const char *const kNames[] = {"none", "another", "unformatted", "full"}; // as in CardKind
    return panel.other_cards + ("/" + std::string(kNames[kind]));
}

void put_in_card(Panel &panel, CardKind kind, bool other) {
    const bool formatted =
        kind == kUnformattedCard && other && access(other_card(panel, kind).c_str(), F_OK) == 0;
    // The bits above the flags number the cards, so that the same card put in again makes a new
    // word: from 17, another usual good card gives (1 + 1) * 16 + 1 = 33.
    panel.card_in_slot = (panel.card_in_slot / kNextCard + 1) * kNextCard | (formatted ? kFormatted : 0) |
                         (other ? kOtherCard : 0) | kind;
}

CardKind card_kind(const Panel &panel) {
    const uint32_t card = panel.card_in_slot;
    const auto kind = CardKind(card & kKindBits);
    // The whole word is compared, number included, so a note about an earlier card doesn't count
    // for this one.
    const bool formatted = card & kFormatted || panel.card_formatted == card;
    return kind == kUnformattedCard && formatted ? kGoodCard : kind;
}

bool is_other_card(const Panel &panel) {
    return panel.card_in_slot & kOtherCard;
}

std::string card_folder(const Panel &panel) {
    return is_other_card(panel) ? other_card(panel, panel.card_in_slot & kKindBits) : panel.card;
}

static long futex(const std::atomic<uint32_t> &word, int operation, uint32_t value) {
    // The kernel works on a plain 32-bit word, so the atomic must be exactly that.
    static_assert(sizeof word == 4 && std::atomic<uint32_t>::is_always_lock_free);
    return syscall(SYS_futex, &word, operation, value, nullptr, nullptr, 0);
}

void wait_word(const std::atomic<uint32_t> &word, uint32_t value) {
    // The kernel sleeps only if the word still holds `value`, so a change just before the call
    // isn't missed. The operation isn't the private one, because the sleeper and the waker may be
    // different processes.
    futex(word, FUTEX_WAIT, value);
}
void wake_word(const std::atomic<uint32_t> &word) {
    futex(word, FUTEX_WAKE, INT32_MAX);
}
