#include "disc/sound/song.h"
#include "disc/sound/music.h"
#include <algorithm>
#include <cctype>
#include <cstring>

// What one instrument plays under the tune: steps over the chords, or a drum's. Without any, it holds the
// chords.
struct Figure {
    const Instrument &on;
    const char *steps;
    double velocity;
    int transpose = 0;
};
using Groove = std::vector<Figure>;

struct Singer {
    const Instrument &on;
    double velocity;
    int transpose = 0;
};

struct Style {
    Groove few, verse, answer;    // the last two when all play
    Singer alone, leads, answers; // `alone` joins in the last strain
    const char *fill;             // the tom's, before all come in; null: no tom and no cymbal
    double swing, room, brightness;
};

// ---- the styles ----

const Style kStill = {
    .few = {{kPad, "", 0.45}, {kKeys, "1---..3---..2---....4---........", 0.3}},
    .verse = {{kPad, "", 0.5}, {kBass, "0-------v-----n-", 0.5}, {kKeys, "1-3-4-5-..4-3---", 0.35}},
    .answer = {{kPad, "", 0.5}, {kCello, "1-------2-------", 0.4, -12}, {kGlass, "......5.......4.", 0.3}},
    .alone = {kGlass, 0.6},
    .leads = {kWind, 0.7},
    .answers = {kKeys, 0.7},
    .fill = nullptr,
    .swing = 0,
    .room = 3.2,
    .brightness = 4200,
};

const Style kLounge = {
    .few = {{kKeys, "c-----c---------", 0.35}, {kBass, "0-------0-----0-", 0.6}, {kBrush, "....o...", 0.6}},
    .verse = {{kKeys, "..c---....c-..c-", 0.35},
              {kBass, "0--.v--.u--.n-..", 0.65},
              {kBrush, "....x..o", 0.5},
              {kRide, "x...x..o", 0.4}},
    .answer = {{kPad, "", 0.4},
               {kKeys, "1.2.3.4.5---....", 0.3},
               {kBass, "0-----v-u---n---", 0.65},
               {kRim, "............x...", 0.4},
               {kRide, "x...x..o", 0.35}},
    .alone = {kKeys, 0.75},
    .leads = {kLead, 0.6},
    .answers = {kWind, 0.65},
    .fill = nullptr,
    .swing = 0.3,
    .room = 1.6,
    .brightness = 3800,
};

const Style kBreeze = {
    .few = {{kPluck, "1..3..2..4..3.2.", 0.45}, {kPad, "", 0.3}, {kShaker, "o.x.", 0.4}},
    .verse = {{kPluck, "1..3..2..4..3.2.", 0.5},
              {kPad, "", 0.4},
              {kBass, "0--...0-v--...n-", 0.7},
              {kKick, "x.....o.x.......", 0.55},
              {kRim, "x..x..x...x..x..", 0.35},
              {kShaker, "ooxo", 0.4}},
    .answer = {{kKeys, "c--c--c---c--c--", 0.35},
               {kBass, "0-----v-u-----n-", 0.7},
               {kKick, "x.......", 0.55},
               {kBrush, "....x...", 0.55},
               {kHat, "..x.", 0.35}},
    .alone = {kGlass, 0.7},
    .leads = {kKeys, 0.85},
    .answers = {kStrings, 0.6},
    .fill = nullptr,
    .swing = 0,
    .room = 2.0,
    .brightness = 5000,
};

const Style kHymn = {
    .few = {{kKeys, "1-2-3-4-3---2---", 0.35}, {kBass, "0---------------", 0.5}},
    .verse = {{kPad, "", 0.55},
              {kBrass, "c-------c---c---", 0.3},
              {kBass, "0-------v---n---", 0.7},
              {kLowTom, "x...........o.o.", 0.5}},
    .answer = {{kPad, "", 0.5}, {kCello, "1---2---3---2---", 0.5, -12}, {kBass, "0-------", 0.6}},
    .alone = {kCello, 0.8, -12},
    .leads = {kStrings, 0.8},
    .answers = {kBrass, 0.65},
    .fill = "........o.o.xoxx",
    .swing = 0,
    .room = 2.9,
    .brightness = 4400,
};

const Style kPlot = {
    .few = {{kPluck, "1...2.1.....3...", 0.5, -12}, {kBass, "0--.......0-....", 0.65}, {kPad, "", 0.25}},
    .verse = {{kPluck, "1.1.2.1...1.3.2.", 0.55, -12},
              {kBass, "0--....0..v-..n.", 0.7},
              {kPad, "", 0.4},
              {kLowTom, "x......o..x.....", 0.5},
              {kRim, "....x.......x..o", 0.4}},
    .answer = {{kCello, "1-..1-..2-..1-..", 0.5, -12},
               {kBass, "0-------", 0.65},
               {kPad, "", 0.45},
               {kHighTom, "......o.......oo", 0.5},
               {kShaker, "x.o.", 0.35}},
    .alone = {kCello, 0.85, -12},
    .leads = {kBrass, 0.6, -12},
    .answers = {kKeys, 0.7},
    .fill = nullptr,
    .swing = 0.08,
    .room = 2.2,
    .brightness = 3600,
};

const Style kMarch = {
    .few = {{kBass, "0-..0-..", 0.75}, {kPad, "", 0.35}, {kSnare, "x..ox.o.x..oxooo", 0.45}},
    .verse = {{kPulse, "0-..0-..v-..u-.n", 0.75},
              {kCello, "..c-", 0.4, -12},
              {kPad, "", 0.4},
              {kKick, "x...", 0.75},
              {kSnare, "x..ox.o.x..oxooo", 0.6}},
    .answer = {{kBass, "0-----v-u---n---", 0.8},
               {kBrass, "c--.....c-.cc--.", 0.4},
               {kPad, "", 0.45},
               {kKick, "x.......", 0.75},
               {kSnare, "....x..o", 0.55},
               {kRide, "x...", 0.4}},
    .alone = {kWind, 0.7},
    .leads = {kBrass, 0.9, -12},
    .answers = {kStrings, 0.8},
    .fill = "x...x...x.x.xxxx",
    .swing = 0,
    .room = 2.3,
    .brightness = 4600,
};

const Style kChase = {
    .few = {{kPluck, "1314", 0.4}, {kPulse, "0-..", 0.6}, {kHat, "..x.", 0.45}},
    .verse = {{kPluck, "13141324", 0.4},
              {kPulse, "0.000.0u0.000.vn", 0.7},
              {kPad, "", 0.35},
              {kKick, "x...", 0.85},
              {kSnare, "....x...", 0.6},
              {kHat, "ooxo", 0.45}},
    .answer = {{kGlass, "1..2..3..4..3.2.", 0.35, 12},
               {kPulse, "..0-..0-..u-..n-", 0.8},
               {kPad, "", 0.5},
               {kKick, "x...", 0.85},
               {kSnare, "....x.......x..o", 0.6},
               {kOpenHat, "..x.", 0.45}},
    .alone = {kGlass, 0.75},
    .leads = {kLead, 0.72},
    .answers = {kStrings, 0.8},
    .fill = "........x.xx.xxx",
    .swing = 0,
    .room = 1.9,
    .brightness = 5200,
};

const Style kLift = {
    .few = {{kKeys, "c--c--c-..c-c---", 0.4}, {kBass, "0--0--0-....0-0-", 0.75}, {kShaker, "xoox", 0.45}},
    .verse = {{kKeys, "c--c--c-..c-c---", 0.4},
              {kPulse, "0-.0-.v-..u.0-n.", 0.75},
              {kKick, "x..x..x...x.....", 0.8},
              {kSnare, "....x..o.o..x...", 0.65},
              {kHat, "x.x.", 0.45},
              {kOpenHat, "..............x.", 0.45}},
    .answer = {{kPad, "", 0.5},
               {kPluck, "123234345432", 0.35},
               {kBass, "0-----v---u-v-n-", 0.8},
               {kKick, "x.....x...x.....", 0.8},
               {kSnare, "....x...", 0.6},
               {kRide, "x.o.", 0.4}},
    .alone = {kLead, 0.7},
    .leads = {kBrass, 0.85},
    .answers = {kStrings, 0.8},
    .fill = "..........x..x.x",
    .swing = 0.1,
    .room = 1.7,
    .brightness = 4800,
};

const Style kStalk = {
    .few = {{kPulse, "0--.....0.0.....", 0.65}, {kPad, "", 0.4}, {kLowTom, "x.....o.....o...", 0.6}},
    .verse = {{kPulse, "0--..0..u.0-..n.", 0.8},
              {kPad, "", 0.45},
              {kPluck, "..4...3...4..2..", 0.4, 12},
              {kKick, "x....x....x.....", 0.85},
              {kSnare, "........x.......", 0.8},
              {kHat, "x.o.o.x.o.o.x.oo", 0.45}},
    .answer = {{kBass, "0-------v-----n-", 0.8},
               {kCello, "1.11.1.2", 0.55, -12},
               {kPad, "", 0.5},
               {kLowTom, "x..x..x.x..x....", 0.65},
               {kHighTom, "............x.xo", 0.55},
               {kSnare, "........x.......", 0.7}},
    .alone = {kWind, 0.7},
    .leads = {kStrings, 0.8},
    .answers = {kBrass, 0.75},
    .fill = "x..x..x.x.x.xxxx",
    .swing = 0,
    .room = 3.0,
    .brightness = 4000,
};

const Style kStorm = {
    .few = {{kCello, "1-11", 0.6, -12}, {kBass, "0-------", 0.7}, {kLowTom, "x.oo", 0.45}},
    .verse = {{kPulse, "0.000.000.0u0.vn", 0.75},
              {kBrass, "c-....c-....c-..", 0.45},
              {kPad, "", 0.4},
              {kKick, "x.x.....x.x...x.", 0.85},
              {kSnare, "....x...", 0.7},
              {kRide, "x.o.", 0.4}},
    .answer = {{kPulse, "0-0-u-0-0-v-0-n-", 0.75},
               {kCello, "1.2.3.2.", 0.55},
               {kPad, "", 0.5},
               {kKick, "x.....x.x.......", 0.85},
               {kSnare, "....x.......x.oo", 0.65},
               {kHat, "x.o.", 0.5}},
    .alone = {kBrass, 0.75, -12},
    .leads = {kStrings, 0.9},
    .answers = {kLead, 0.85},
    .fill = "x.xxx.xxx.xxxxxx",
    .swing = 0,
    .room = 2.3,
    .brightness = 5000,
};

// ---- arranging ----

constexpr int kStrainBars = 8, kOpeningBars = 2;

static void accompany(Score &score, const Groove &groove, int bar, int bars, const std::string &chords) {
    for (const Figure &f : groove)
        if (!*f.steps)
            score.chords(f.on, bar, chords, f.velocity);
        else if (std::strpbrk(f.steps, "Xxo"))
            score.drum(f.on, bar, bars, f.steps, f.velocity);
        else
            score.steps(f.on, bar, chords, f.steps, f.velocity, f.transpose);
}

static void sing(Score &score, const Singer &singer, int bar, const Strain &strain) {
    if (score.melody(singer.on, bar, strain.tune, singer.velocity, singer.transpose) != bar + kStrainBars)
        refuse("music: \"%.60s\" hasn't %d bars", strain.tune, kStrainBars);
}

static void lead_in(Score &score, const Style &style, int bar) {
    if (!style.fill)
        return;
    score.drum(kLowTom, bar - 1, 1, style.fill, 0.65);
    score.drum(kCymbal, bar, 1, "x...............", 0.65);
}

static const Strain &strain_of(const Song &song, char letter) {
    const Strain &strain = std::tolower(letter) == 'b'   ? song.answer
                           : std::tolower(letter) == 'c' ? song.third
                                                         : song.verse;
    if (!strain.tune)
        refuse("music: the song for %d has no strain %c", song.stream, letter);
    return strain;
}

static void play(Score &score, const Song &song, char letter, int bar) {
    const Style &style = song.style;
    const Strain &strain = strain_of(song, letter);
    if (!std::isupper(letter)) {
        accompany(score, style.few, bar, kStrainBars, strain.chords);
        if (letter != '-')
            sing(score, style.alone, bar, strain);
        return;
    }
    lead_in(score, style, bar);
    accompany(score, letter == 'A' ? style.verse : style.answer, bar, kStrainBars, strain.chords);
    sing(score, letter == 'B' ? style.answers : style.leads, bar, strain);
}

static void end(Score &score, const Song &song, int bar) {
    const std::string chord = song.ending.chords;
    const Singer &singer = song.style.leads;
    lead_in(score, song.style, bar);
    score.chords(kPad, bar, chord + ":8", 0.5);
    score.chords(kKeys, bar, chord + ":8", 0.45);
    score.steps(kBass, bar, chord, "0---------------", 0.7);
    score.melody(singer.on, bar, song.ending.tune, 0.7 * singer.velocity, singer.transpose);
}

Bytes arranged(std::span<const Song> songs, const std::string &name) {
    constexpr int kTone = 2;
    const auto song = std::ranges::find(songs, std::stoi(name.substr(1)), &Song::stream);
    if (song == songs.end())
        refuse("its recipe has no song for it");
    const Style &style = song->style;
    Score score(song->tempo, style.swing);

    const std::string first(song->verse.chords, std::strcspn(song->verse.chords, ": "));
    accompany(score, style.few, 0, kOpeningBars, first + ":8");
    int bar = kOpeningBars;
    std::string heard;
    for (const char *letter = song->form; *letter; ++letter) {
        if (*letter == '>' || *letter == '<') {
            score.key += *letter == '>' ? kTone : -kTone;
            continue;
        }
        score.free = heard.find(*letter) != std::string::npos;
        heard += *letter;
        play(score, *song, *letter, bar);
        if (*letter == 'A' && !letter[1])
            sing(score, {style.alone.on, 0.6 * style.alone.velocity, style.alone.transpose}, bar,
                 song->verse);
        bar += kStrainBars;
    }
    end(score, *song, bar);
    return score.stream(style.room, style.brightness, bar);
}
