// Who is cut into which scene.
#pragma once
#include "disc/sound/dialogue.h"
#include "prg/gm/effect_file.h"
#include <algorithm>

// In the order of `cut_in`.
// clang-format off
inline constexpr Speaker kPortraits[] = {
    CONTROL, CONTROL,
    TIQ, TIQ, ACE, TIQ,
    TIQ, ACE, ZUD, BEK,
    BEK, TIQ, BEK,
    CONTROL, CONTROL, CONTROL, BEK,
    TIQ, ACE,
    DIVER, QIB, BEK,
    QIB, ZUD, WOX, ACE, ACE, ACE, BEK,
};
// clang-format on
static_assert(std::size(kPortraits) == std::size(cut_in));

inline Speaker speaker_in(const _MK_EFF_CUT_IN &cut) {
    return kPortraits[&cut - cut_in];
}

// Null for whoever only listens.
inline const Dialogue::Turn *turn_in(const Dialogue &said, const _MK_EFF_CUT_IN &cut) {
    const auto turn = std::ranges::find(said.turns, speaker_in(cut), &Dialogue::Turn::speaker);
    return turn == said.turns.end() ? nullptr : &*turn;
}
