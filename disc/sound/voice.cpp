// The voices: a stream for each line.
#include "disc/recipe.h"
#include "disc/sound/speech.h"
#include <algorithm>

Bytes make(const std::string &name) {
    const int number = std::atoi(name.c_str() + 1);
    const Line *line =
        std::find_if(kLines, kLines + kLineCount, [=](const Line &l) { return l.stream == number; });
    if (line == kLines + kLineCount)
        refuse("disc/sound/lines.cpp has no line for it");
    return opus(later(speech(line->speaker, line->text).wave, 0.02), 1, 28000);
}
