// A stage is data: one record, which says all that the engine does differently there. The engine never asks
// which stage it is in.
#pragma once
#include "prg/gm/stages/def/ai.h"
#include "prg/gm/stages/def/effects.h"
#include "prg/gm/stages/def/field.h"
#include "prg/gm/stages/def/fieldunit.h"
#include "prg/gm/stages/def/flow.h"
#include "prg/gm/stages/def/hud.h"
#include "prg/gm/stages/def/mission.h"
#include "prg/gm/stages/def/scene.h"
#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

// Stages 7 and 8 have a second mission; the extra stages have one for each side, and stage 12 the two duels.
struct MISSION {
    uint32_t chosen_by = 0; // GLB_ bits. The last mission whose bits are all set is played.
    const SCRIPT &script;
    const CAST &cast;
    const SCORING &scoring;
    MISSION_FLOW flow = {};
    // The script's, copied, since the disc isn't made again for anything else in it.
    std::array<const ENTRY *, std::extent_v<decltype(SCRIPT::wzentry)>> wzentry =
        std::to_array(script.wzentry);
    constexpr std::span<const ENTRY *const> entries() const {
        return {wzentry.begin(), std::ranges::find(wzentry, nullptr)};
    }
};

struct STAGE {
    int number; // 1 to 12. It gives the files, the sound pattern, the next program and the row of the
                // records.
    const FLOW &flow;
    std::span<const MISSION> missions;
    std::span<const SCENE> scenes;
    const FIELD &field;
    const FIELD_UNITS &field_units;
    const EFFECTS &effects;
    const AI &ai;
    const RADIO &radio;
    const PAUSE_MAP &map;

    constexpr bool is_extra() const { return number > kLastStoryStage; }
};

extern const STAGE kStage01, kStage02, kStage03, kStage04, kStage05, kStage06, kStage07, kStage08, kStage09,
    kStage10, kStage11, kStage12;
extern const STAGE *const GmStages[kStageCount]; // by number - 1

// What is being played. A stage program sets both before anything else; a test sets them as it likes.
extern const STAGE *GmStage;
extern const MISSION *GmMission;
