// The voices: a stream for each line, spoken as words.cpp has written it down.
#include "disc/make/recipe.h"
#include "disc/sound/speech.h"
#include "prg/xb/xik_missions.h"
#include <algorithm>
#include <fstream>

static const EXTRA_MISSION *outline_with(int voice) {
    for (const auto &side : kMissions)
        for (const EXTRA_MISSION &mission : side)
            if (mission.voice == voice)
                return &mission;
    return nullptr;
}

// Seconds from the voice's start to an entry. The one behind the last is where the screen cuts the voice off.
static double seconds_to(const EXTRA_MISSION &mission, int entry) {
    constexpr double kFramesInSecond = 30;
    int frame = mission.outline[0].time;
    for (int i = 1; i <= entry; i++)
        frame = std::max(frame + 1, i < kOutlineEntries ? mission.outline[i].time : 0);
    return (frame - mission.outline[0].time) / kFramesInSecond;
}

// Each piece of the text begins with the entry that its mark names.
static Wave told(Speaker speaker, std::string_view rest, const EXTRA_MISSION &mission) {
    constexpr double kLate = 0.2; // a stream begins a few frames after it was asked for
    const auto entry_of = [](std::string_view piece) {
        return piece.empty() ? kOutlineEntries : piece[1] - '0';
    };
    Wave all;
    while (!rest.empty()) {
        const std::string piece(rest.substr(0, rest.find('[', 1)));
        rest.remove_prefix(piece.size());
        if (piece.size() <= 3 || piece[0] != '[' || !std::isdigit(piece[1]) || piece[2] != ']')
            refuse("no mark before \"%s\"", piece.c_str());
        const double start = seconds_to(mission, entry_of(piece));
        const double room = seconds_to(mission, entry_of(rest)) - start - (rest.empty() ? kLate : 0);
        const Wave wave = speech(speaker, piece.c_str() + 3).wave;
        if (double(wave.size()) / rate > room)
            refuse("%.1f seconds, where the outline has %.1f: %s", double(wave.size()) / rate, room,
                   piece.c_str());
        all = all + later(wave, start);
    }
    return all;
}

Bytes make(const std::string &name) {
    std::ifstream file("words/" + name); // in the build's folder disc, where recipes run
    int speaker;
    std::string text;
    if (!(file >> speaker) || !std::getline(file >> std::ws, text))
        refuse("there is no words/%s here", name.c_str());
    const EXTRA_MISSION *const mission = outline_with(std::atoi(name.c_str() + 1));
    const Wave wave =
        mission ? told(Speaker(speaker), text, *mission) : speech(Speaker(speaker), text.c_str()).wave;
    return opus(later(wave, 0.02), 1, 28000);
}
