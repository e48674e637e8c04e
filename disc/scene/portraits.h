// Who is cut into which scene.
#pragma once
#include "disc/sound/dialogue.h"
#include "prg/gm/effect_file.h"
#include <algorithm>

struct Cameo {
    Speaker speaker;
    bool tense = false;
};

// In the order of `cut_in`.
// clang-format off
inline constexpr Cameo kCameos[] = {
    {CONTROL}, {CONTROL, true},
    {TIQ, true}, {TIQ, true}, {ACE}, {TIQ},
    {TIQ, true}, {ACE}, {ZUD, true}, {BEK, true},
    {BEK}, {TIQ}, {BEK},
    {CONTROL}, {CONTROL, true}, {CONTROL}, {BEK},
    {TIQ, true}, {ACE},
    {DIVER}, {QIB}, {BEK},
    {QIB}, {ZUD}, {WOX}, {ACE}, {ACE}, {ACE}, {BEK},
};
// clang-format on
static_assert(std::size(kCameos) == std::size(cut_in));

inline const Cameo &cameo_in(const _MK_EFF_CUT_IN &cut) {
    return kCameos[&cut - cut_in];
}

// Null for whoever only listens.
inline const Dialogue::Turn *turn_in(const Dialogue &said, const _MK_EFF_CUT_IN &cut) {
    const auto turn = std::ranges::find(said.turns, cameo_in(cut).speaker, &Dialogue::Turn::speaker);
    return turn == said.turns.end() ? nullptr : &*turn;
}
