// Stage 8: the river lock.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kCast = {};
constexpr SCRIPT kScript = {};
constexpr CAST kAlternativeCast = {};
constexpr SCRIPT kAlternativeScript = {};

// The pilots
// ----------

constexpr AI kAi = {};

// The field
// ---------

constexpr FIELD kField = {};

// Field units
// -----------

constexpr FIELD_UNITS kFieldUnits = {};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {};

// Radio, map and score
// --------------------

constexpr RADIO kRadio = {};
constexpr PAUSE_MAP kMap = {};
constexpr SCORING kScoring = {};
constexpr SCORING kAlternativeScoring = {};

// Scenes and game flow
// --------------------

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring},
    {GLB_ALTERNATIVE, kAlternativeScript, kAlternativeCast, kAlternativeScoring},
};

} // namespace

constexpr STAGE kStage08 = {8, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
