// The voices and the music that missions and the radio ask for.
#pragma once
#include "prg/gm/stages/def/voice.h"

namespace voices {

struct Music {
    int stream;
};

constexpr Music kColdFront{79}, kStalking{82}, kWarmFront{85}, kSettingOut{88}, kLastEnemy{90},
    kUnderTheMountain{98}, kFastDuel{102}, kQuirHoldsTheLine{104}, kStormyDuel{106}, kCloudComesDown{107};
constexpr Music kAfterTheStorm{92}, kNightWatch{93}; // for the result, and for the question after a defeat

// Who speaks: the dispatcher of stages 1 and 5, the operator of stages 2 to 6 and, in her own machine, of
// stages 7 and 8, and that of stages 7 to 9; the player and the wingmen; from the carrier and the boats;
// VORX's aces and other pilots; a machine's own voice; the extra mode's operators, for QUIR and for VORX, and
// its duellists.
#define LINE(stream, speaker, name, face, priority, wait, words)                                             \
    namespace speaker {                                                                                      \
    constexpr Voice name{stream};                                                                            \
    }
#include "prg/gm/voices.inc"
#undef LINE

} // namespace voices
