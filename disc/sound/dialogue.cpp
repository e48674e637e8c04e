#include "disc/sound/dialogue.h"
#include "disc/sound/speech.h"

Dialogue dialogue(std::span<const Line> lines) {
    Dialogue all;
    for (const Line &line : lines) {
        const double from = all.turns.empty() ? 0 : all.turns.back().to + kBetweenTurns;
        const Wave wave = speech(line.speaker, line.text).wave;
        all.wave = all.wave + later(wave, from);
        all.turns.push_back({line.speaker, from, from + double(wave.size()) / rate});
    }
    return all;
}
