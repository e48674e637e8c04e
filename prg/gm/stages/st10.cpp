// Stage 10: the three masts.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kQuirCast = {};
constexpr SCRIPT kQuirScript = {};
constexpr CAST kVorxCast = {};
constexpr SCRIPT kVorxScript = {};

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
constexpr SCORING kQuirScoring = {};
constexpr SCORING kVorxScoring = {};

// Scenes and game flow
// --------------------

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring},
};

} // namespace

constexpr STAGE kStage10 = {10, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
