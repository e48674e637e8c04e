// The films that are told: painted views, each of which moves slowly for as long as somebody speaks over it.
// story.cpp and tactics.cpp have what they show and say, and told.cpp makes their files.
#pragma once
#include "disc/files.h"
#include "disc/film/view.h"
#include "disc/sound/lines.h"

struct Passage {
    Speaker speaker;
    const char *words;
    enum Move { kCloser, kAway, kToTheLeft, kToTheRight } move;
    View view;
    const char *heading = nullptr; // on a plate in the picture's corner, or kWordMark
};
inline constexpr char kWordMark[] = "CAMPAIGN";

enum Mood { kCalm, kUneasy, kResolute, kGlad, kSad, kWarm };

struct FilmFile {
    uint32_t number;
    const char *name; // without its ending
};
#define FILM(name)                                                                                           \
    FilmFile {                                                                                               \
        FILE_##name##_PSS, #name                                                                             \
    }

struct Tale {
    FilmFile file;
    Mood mood;
    std::vector<Passage> passages;
    size_t still = 0; // the passage that the gallery shows
};
extern const std::vector<Tale> kStoryTales, kTacticsTales;

// Null if it is none of them.
inline const Tale *find_tale(auto is_wanted) {
    for (const auto *tales : {&kStoryTales, &kTacticsTales})
        for (const Tale &tale : *tales)
            if (is_wanted(tale))
                return &tale;
    return nullptr;
}
