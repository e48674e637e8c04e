// The loading screens of the stages: each one's title, and the notice that all share. They stand on night.
#include "disc/paint/texture.h"
#include "disc/stages/stages.h"

namespace {

struct Title {
    std::string above, name;
};

// The last letter of a file's name tells whose title it holds.
Title title_of(char letter) {
    static const Title kExtra[] = {
        {"MISSION 1", "Three masts"}, {"MISSION 2", "The pass"}, {"MISSION 3", "The carrier"},
        {"DUEL 1", "Against XO1"},    {"DUEL 2", "Against QU1"},
    };
    if (letter >= 'A')
        return kExtra[letter - 'A'];
    return {std::string("STAGE ") + letter, kStages[letter - '1'].name};
}

Painting on_night(int width, int height, const Draw &draw) {
    return paint(width, height, [&](cairo_t *c) {
        box(c, 0, 0, width, height, kNight);
        draw(c);
    });
}

Bytes notice() {
    constexpr int kSteps = 4;
    std::vector<Texture> set;
    for (int step = 0; step <= kSteps; step++)
        set.push_back({"nl_" + std::to_string(step), 4, on_night(256, 32, [&](cairo_t *c) {
                           if (step == kSteps)
                               return hints(c, 238, 18, {{kCircle, "Begin", "START"}}, kFog, kRight);
                           text(c, 214, 18, "LOADING", {Type::kBold, 11.5, .8}, kSecondText, kRight);
                           needle(c, 230, 14, step * 360.0 / kSteps);
                       })});
    return texture_set(set);
}

} // namespace

Bytes make(const std::string &name) {
    if (name == "NL.XTS")
        return notice();
    const char letter = name[name.find('.') - 1];
    const Title title = title_of(letter);
    const bool both_sides = letter >= 'A' && letter <= 'C';
    return texture_set({{"subtitle", 8, on_night(512, 256, [&](cairo_t *c) {
                             emblem(c, kQuir, both_sides ? 226 : 256, 66, 30, false);
                             if (both_sides)
                                 emblem(c, kVorx, 280, 66, 20, false);
                             text(c, 256, 130, title.above, {Type::kBold, 14, 1}, kSecondText, kCentre);
                             text(c, 256, 164, title.name, kTitle, kWhite, kCentre);
                         })}});
}
