// Stage 12: the carrier.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kQuirCast = {};
constexpr SCRIPT kQuirScript = {};
constexpr CAST kVorxCast = {};
constexpr SCRIPT kVorxScript = {};
constexpr CAST kXo1Cast = {};
constexpr SCRIPT kXo1Script = {};
constexpr CAST kQu1Cast = {};
constexpr SCRIPT kQu1Script = {};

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
constexpr SCORING kXo1Scoring = {};
constexpr SCORING kQu1Scoring = {};

// Scenes and game flow
// --------------------

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring},
    {GLB_SHAM_XO1, kXo1Script, kXo1Cast, kXo1Scoring},
    {GLB_SHAM_QU1, kQu1Script, kQu1Cast, kQu1Scoring},
};

} // namespace

constexpr STAGE kStage12 = {12, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
