/*
 * Turns a hand into bytes 2 to 19 of a report: two of button bits, low when held, four of sticks,
 * twelve of pressures.
 */
#include "room/hand.h"
#include <algorithm>
#include <cmath>

void write_report(const Hand &hand, PadReport &report) {
    static constexpr Button pressures[] = {kRight, kLeft,   kUp, kDown, kTriangle, kCircle,
                                           kCross, kSquare, kL1, kR1,   kL2,       kR2};
    unsigned held = 0;
    for (int i = 0; i < kButtons; ++i)
        if (hand.button[i] > 0)
            held |= 1u << i;
    report.data[2] = uint8_t(~held >> 8);
    report.data[3] = uint8_t(~held);
    for (int i = 0; i < kSticks; ++i)
        report.data[4 + i] = uint8_t(std::clamp(std::lround(128 + 128 * hand.stick[i]), 0l, 255l));
    // Rounded up, so that a button held at 0.001 has pressure 1 and not 0.
    for (int i = 0; i < 12; ++i)
        report.data[8 + i] = uint8_t(std::ceil(255 * std::clamp(hand.button[pressures[i]], 0.0f, 1.0f)));
}
