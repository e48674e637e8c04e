// A player who every now and then doesn't know what the buttons are for. In between he flies well.
#include "prg/cmn/cprocman.h"
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstate.h"
#include "tests/pilot/pilot.h"
#include <random>

namespace {

constexpr int kSecond = 60; // vertical blanks

std::mt19937 chance;
Hand hand;
bool own_spell;

// True once in so many vertical blanks, on average.
bool once_in(int blanks) {
    return chance() % unsigned(blanks) == 0;
}

// Some spells are a drumming on the pad, and some hold a button long enough to fly or to charge a weapon.
void fidget() {
    static int patience = 8;
    if (once_in(3 * kSecond))
        patience = 2 << chance() % 6;
    for (int button = 0; button < kButtons; button++)
        if (float &pressed = hand.button[button];
            button != kStart && once_in(pressed ? patience : 5 * patience))
            pressed = 1 - pressed;
    for (float &stick : hand.stick)
        if (once_in(4 * patience))
            stick = float(int(chance() % 9) - 4) / 4;
}

} // namespace

void seed_random_hand(unsigned seed) {
    chance.seed(seed);
}

Hand soft_reset_hand() {
    Hand all;
    for (const Button button : {kL1, kL2, kR1, kR2, kSelect, kStart})
        all.button[button] = 1;
    return all;
}

Hand random_hand(const Hand &sensible) {
    static int resetting;
    const bool paused = CmnSysFlg & kSysPaused, fights = GmStep == GM_GAME && !paused;
    fidget();
    if (once_in(own_spell ? 8 * kSecond : 12 * kSecond))
        own_spell = !own_spell;
    if (once_in(20 * 60 * kSecond))
        resetting = kSecond;
    if (resetting > 0 && resetting--)
        return soft_reset_hand();

    // START pauses and skips. Passages are short, and a press in one is the likeliest to do harm.
    const int until_start = fights                     ? 20 * kSecond
                            : GmStageFlg & STG_PASSAGE ? 10
                            : paused                   ? kSecond
                                                       : 5 * kSecond;
    if (once_in(hand.button[kStart] ? 3 : until_start))
        hand.button[kStart] = 1 - hand.button[kStart];
    Hand result = fights && !own_spell ? sensible : hand;
    result.button[kStart] = hand.button[kStart];
    return result;
}
