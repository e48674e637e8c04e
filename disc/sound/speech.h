// Words spoken by flite, most of them over the radio. A machine's name, such as TAV or YW2, is spoken letter
// by letter.
#pragma once
#include "disc/sound/kit.h"
#include "disc/sound/lines.h"

struct Speech {
    struct Word {
        size_t letter; // its first one, in the text
        double at;     // seconds
    };
    Wave wave; // as loud as all voices
    std::vector<Word> words;
};
Speech speech(Speaker speaker, const char *text);
