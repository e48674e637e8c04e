// Stage 3: the base at night.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The mission
// -----------

constexpr CAST kCast = {};
constexpr SCRIPT kScript = {};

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

// Scenes and game flow
// --------------------

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring},
};

} // namespace

constexpr STAGE kStage03 = {3, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
