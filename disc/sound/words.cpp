// Who speaks a stream, by number, and what.
#include "disc/make/recipe.h"
#include "disc/sound/lines.h"
#include <algorithm>

Bytes make(const std::string &name) {
    const int number = std::atoi(name.c_str() + 1);
    const Line *const end = kLines + kLineCount, *const line = std::find_if(kLines, end, [=](const Line &l) {
                                                     return l.stream == number;
                                                 });
    if (line == end)
        refuse("nobody speaks it in prg/gm/voices.inc or disc/sound/lines.cpp");
    const std::string words = std::to_string(line->speaker) + " " + line->text;
    return {words.begin(), words.end()};
}
