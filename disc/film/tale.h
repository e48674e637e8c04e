// The films that are told. Somebody speaks over each passage, which is a painted view that moves slowly, or a
// take that SHOW shoots. story.cpp and tactics.cpp have what they show and say, and
// told.cpp makes their files.
#pragma once
#include "disc/files.h"
#include "disc/film/view.h"
#include "disc/sound/lines.h"
#include "disc/sound/soundtrack.h"
#include <optional>

struct Passage {
    Speaker speaker;
    const char *words;
    enum Move { kCloser, kAway, kToTheLeft, kToTheRight } move;
    View view;
    const char *heading = nullptr; // It stands on a plate in the picture's corner, unless it is kWordMark.
    const char *take = nullptr;    // Its name in prg/show/passages.cpp. It stands in place of the view.
};
inline Passage shot(Speaker speaker, const char *words, const char *take, const char *heading = nullptr) {
    return {speaker, words, {}, {}, heading, take};
}
inline constexpr char kWordMark[] = "CAMPAIGN";

struct FilmFile {
    uint32_t number;
    const char *name; // The file's ending is left out.
};
#define FILM(name)                                                                                           \
    FilmFile {                                                                                               \
        FILE_##name##_PSS, #name                                                                             \
    }

struct Tale {
    FilmFile file;
    Mood mood;
    std::vector<Passage> passages;
    size_t still = 0;                // The gallery shows this passage,
    std::optional<View> poster = {}; // or this view of a film that is shot.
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
