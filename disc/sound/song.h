// Songs: two strains of eight bars, which the band arranges in one of its styles. Notes and chords are
// written as in music.h.
#pragma once
#include "disc/make/recipe.h"
#include <span>

struct Style;
extern const Style kStill, kLounge, kBreeze, kHymn, kPlot; // to read and to think by
extern const Style kMarch, kChase, kLift, kStalk, kStorm;  // to fight by

struct Strain {
    const char *chords, *tune;
};

struct Song {
    int stream;
    const Style &style;
    double tempo; // beats a minute
    // A letter for each strain that is played: a is the verse with few players, A with all of them; b and B
    // the same for the answer, c and C for the third; - the verse's chords without its tune. > and < take
    // what follows a tone up and down.
    const char *form;
    Strain verse, answer;
    Strain ending; // one chord, and two bars over it; not played when the piece goes round
    Strain third = {};
};

// The file of the song whose stream the name tells, as in S0078.OPUS.
Bytes arranged(std::span<const Song> songs, const std::string &name);
