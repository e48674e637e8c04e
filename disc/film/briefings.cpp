// The nine briefings: a voice tells the mission, and whatever it names appears on the stage's map.
#include "disc/film/film.h"
#include "disc/sound/speech.h"
#include "disc/stages/stagemap.h"
#include "disc/units/machines.h"
#include <algorithm>
#include <cmath>
#include <regex>
#include <utility>

namespace {

// The front comes with the first sentence, and our own ways with the last. Every force of the stage has to be
// named, by its name in the stages' table.
struct Briefing {
    int key; // The music is moved by so many semitones.
    std::vector<const char *> sentences;
};
const Briefing kBriefings[kStoryStages] = {
    {0,
     {"VORX has pushed the front to the edge of our town.",
      "Two YW2 are walking in, from the south and from the west.",
      "They have put up two jammers. Cut those down first.", "You are alone there, and without a rifle.",
      "Use the saber. Destroy both machines within twenty minutes."}},
    {2,
     {"VORX has closed the desert road.", "The carrier has to get through, to the pass in the north.",
      "You go with it, and so do Zud and Wox.", "Expect fighters, tanks, YW2, and at the end a YUB.",
      "Stay close to the carrier. If it falls, all is lost."}},
    {-2,
     {"The front is coming in the dark.", "The carrier is in its hangar, and cannot fly.",
      "You stand guard, with Zud and Wox.", "YW2 and a YUB come from the north, bombers from the south.",
      "Keep the bombers off the hangar, and drive off the YUB."}},
    {3,
     {"VORX holds the coast where we have to land.", "Five guns cover the beach, and YW2 guard them.",
      "An ace waits in the fort, with a VEQ.", "You wade ashore, between Zud and Wox.",
      "Cover the boats, silence the guns, destroy the fort."}},
    {-1,
     {"Behind this front, VORX is building something.", "Heavy guns stand around the works.",
      "Scout planes spot for them, and three YW2 keep watch.", "You go in alone, from the east.",
      "Destroy it all, and be ready for what comes out."}},
    {1,
     {"The front has closed around the carrier.", "Zud and Wox hold out beside it, against YW2.",
      "An ace comes in a VEQ, and a landship from the north.", "You come up behind it. Hurry.",
      "Beat the ship and the ace, and keep the carrier alive."}},
    {-3,
     {"Tonight the front runs through the forest.", "The carrier has stopped there, hurt, until morning.",
      "Three KUX have found it. Their lamps will blind you.", "You stand in their way, with Zud and Wox.",
      "Destroy all three, and whoever follows them."}},
    {2,
     {"VORX is coming up the river, under water.", "The carrier lies in the lock, behind the town.",
      "Three FIK are climbing out, and more will follow.", "You meet them with Wox. Zud comes later.",
      "Destroy them all, before they break the gate."}},
    {-4,
     {"We are inside the mountain, and VORX is right behind.", "YW2 and QOV are dropping in at the gate.",
      "You hold the tunnel, with Zud and Wox.", "Further in, a ZN waits to help.",
      "Then clear the great hall, and search the corridor."}},
};

// ---- what happens when ----

constexpr double kLeadIn = .8, kPause = .5, kLeadOut = 1.7; // seconds
constexpr double kShortest = 15, kLongest = 30;

struct Sentence {
    const char *words;
    double from, to; // It stays until the next one begins.
};
struct Cue {
    double at = 0; // It is 0 while the force hasn't been named.
    size_t sentence = 0;
    bool first = false; // It is the first of the forces that have its name.
};
struct Plan {
    std::vector<Sentence> sentences;
    std::vector<Cue> cues; // There is one for each force.
    SoundTrack sound;
    double seconds;
};

// The moment at which a name is said, or less than 0 if it isn't among the words.
double moment(const std::string &name, const std::string &words, const Speech &said) {
    std::smatch found;
    if (!std::regex_search(words, found, std::regex("\\b" + name + "\\b", std::regex::icase)))
        return -1;
    double at = 0;
    for (const Speech::Word &word : said.words)
        if (word.letter <= size_t(found.position()))
            at = word.at;
    return at;
}

Score music(int key, double seconds) {
    constexpr double kTempo = 84;
    static const char *const kChords[] = {"Dm9", "Bbmaj7", "Dm9", "C6", "Gm9", "Dm7", "Bbmaj7", "A7sus4"};
    Score s(kTempo);
    s.key = key;
    const int bars = int(seconds * kTempo / 60 / 4 - .5);
    for (int bar = 0; bar < bars; bar++) {
        const char *const chord = kChords[size_t(bar) % std::size(kChords)];
        s.chords(kPad, bar, chord, .45);
        s.steps(kBass, bar, chord, "0-----..0---....", .5);
        s.steps(kPluck, bar, chord, "..1...2...3...2.", .3);
    }
    s.drum(kShaker, 1, bars - 1, "o...o.o.o...o.o.", .3);
    s.melody(kGlass, 0, "d5:.5 a5:3.5", .5);
    s.chords(kPad, bars, "Dm9:8", .45);
    s.steps(kBass, bars, "Dm9", "0---------------", .5);
    s.melody(kGlass, bars, "-:1 d5:1 a5:2", .5);
    return s;
}

Plan plan(const Stage &stage, const Briefing &briefing) {
    constexpr double kInTurn = .2, kVoiceLevel = .8, kMusicLevel = .3, kTickLevel = .07;
    const Wave tick = finished(body(.2, 1760, {1, 2.01}, .05));
    Plan plan;
    plan.cues.resize(stage.forces.size());
    double now = kLeadIn;
    for (const char *words : briefing.sentences) {
        const Speech said = speech(TELLER, words);
        plan.sound.speak(said.wave, now, kVoiceLevel);
        for (size_t i = 0; i < stage.forces.size(); i++) {
            const std::string name = stage.forces[i].name;
            const double at = moment(name, words, said);
            if (at < 0 || plan.cues[i].at > 0)
                continue;
            const auto before = std::count_if(stage.forces.begin(), stage.forces.begin() + long(i),
                                              [&](const Force &other) { return other.name == name; });
            plan.cues[i] = {now + at + kInTurn * double(before), plan.sentences.size(), before == 0};
            plan.sound.add(tick, plan.cues[i].at, kTickLevel);
        }
        const double next = now + double(said.wave.size()) / rate + kPause;
        plan.sentences.push_back({words, now, next});
        now = next;
    }
    plan.seconds = plan.sentences.back().to += kLeadOut - kPause;
    plan.sound.add(music(briefing.key, plan.seconds), 0, kMusicLevel);

    for (size_t i = 0; i < stage.forces.size(); i++)
        if (plan.cues[i].at == 0)
            refuse("the voice never names \"%s\"", stage.forces[i].name);
    if (plan.seconds < kShortest || plan.seconds > kLongest)
        refuse("a briefing of %.1f seconds", plan.seconds);
    return plan;
}

// ---- the map ----

// It is painted larger than on the briefing's sheet, and what matters stays clear of title and portraits.
constexpr double kZoom = 1.4;
constexpr double kMapX = 30, kMapY = 58, kMapWide = 352, kMapHigh = 246;
constexpr double kCardX = 392, kCardTop = 20, kCardWide = 92, kCardHigh = 88, kCardsApart = 92;
constexpr double kRightEdge = 476;

void zoomed(cairo_t *c, const Draw &draw) {
    cairo_save(c);
    cairo_scale(c, kZoom, kZoom);
    draw(c);
    cairo_restore(c);
}

void paint_forces(cairo_t *c, const Stage &stage, const StageMap &map, const Plan &plan, double now) {
    constexpr double kAppears = .25, kRing = .7, kGrows = 1.6; // seconds
    for (size_t i = 0; i < stage.forces.size(); i++) {
        const bool theirs = stage.forces[i].role == Force::kEnemy;
        const double from = theirs ? plan.cues[i].at + kAppears : plan.sentences.back().from;
        map.way(c, i, eased(now, from, from + kGrows));
    }
    for (size_t i = 0; i < stage.forces.size(); i++) {
        const double since = now - plan.cues[i].at, ring = between(since, 0, kRing);
        if (since <= 0)
            continue;
        disc(c, map.place(i).x, map.place(i).y, 8 + 12 * ring, faint(kWhite, .8 * (1 - ring)));
        map.sign(c, i, .2 + .8 * eased(since, 0, kAppears));
    }
}

// ---- the names beside the signs ----

constexpr double kNameHigh = 14, kNamePadding = 3;

struct Name {
    const char *words;
    Point middle;
    double wide, from;
};

// Points of all that a name shouldn't cover: signs, and less so the ways.
struct Obstacle {
    Point at;
    double radius, weight;
};
std::vector<Obstacle> obstacles(const Stage &stage, const StageMap &map) {
    constexpr double kEvery = 3;
    std::vector<Obstacle> all;
    const auto add = [&](Point p, double radius, double weight) {
        all.push_back({{p.x * kZoom, p.y * kZoom}, radius * kZoom, weight});
    };
    for (size_t i = 0; i < stage.forces.size(); i++) {
        add(map.place(i), map.radius(i), 20);
        const Points way = map.way(i);
        for (double at = kEvery; at < length(way); at += kEvery)
            add(beginning(way, at).back(), 3, 1);
    }
    return all;
}

double covered(const Name &name, const std::vector<Obstacle> &obstacles) {
    double sum = 0;
    for (const Obstacle &o : obstacles) {
        const double away = std::hypot(std::max(0.0, std::abs(o.at.x - name.middle.x) - name.wide / 2),
                                       std::max(0.0, std::abs(o.at.y - name.middle.y) - kNameHigh / 2));
        sum += o.weight * std::max(0.0, o.radius - away);
    }
    return sum;
}

// Each name stands on that side of its sign where it covers least.
std::vector<Name> names(cairo_t *c, const Stage &stage, const StageMap &map, const Plan &plan) {
    constexpr Point kSides[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
    std::vector<Obstacle> taken = obstacles(stage, map);
    std::vector<Name> names;
    for (size_t i = 0; i < stage.forces.size(); i++) {
        if (!plan.cues[i].first)
            continue;
        const char *const words = stage.forces[i].name;
        const double wide = width(c, words, kHint) + 2 * kNamePadding, gap = (map.radius(i) + 1) * kZoom;
        std::vector<Name> choices;
        for (const Point side : kSides) {
            const double x = map.place(i).x * kZoom + side.x * (gap + wide / 2);
            const double y = map.place(i).y * kZoom + side.y * (gap + kNameHigh / 2);
            const Point middle = {std::clamp(x, kMapX + wide / 2, kCardX - wide / 2), y};
            choices.push_back({words, middle, wide, plan.cues[i].at});
        }
        const Name best = std::ranges::min(choices, {}, [&](const Name &n) { return covered(n, taken); });
        for (const double x : {kNameHigh - wide, 0.0, wide - kNameHigh})
            taken.push_back({{best.middle.x + x / 2, best.middle.y}, kNameHigh / 2 + 2, 20});
        names.push_back(best);
    }
    return names;
}

void paint_name(cairo_t *c, const Name &name) {
    box(c, name.middle.x - name.wide / 2, name.middle.y - kNameHigh / 2, name.wide, kNameHigh, kWhite);
    text(c, name.middle.x, name.middle.y + 3.8, name.words, kHint, kNight, kCentre);
}

// ---- the machines' portraits ----

constexpr int kMostCards = 3;

struct Card {
    Painting picture;
    double top, from, to;
};

void paint_card(cairo_t *c, const Force &force, double top) {
    const bool ours = force.role == Force::kPlayer || force.role == Force::kWingman;
    cairo_rectangle(c, kCardX, top, kCardWide, kCardHigh);
    cairo_clip(c);
    box(c, kCardX, top, kCardWide, kCardHigh, kNight);
    portrait(c, machine_within(force.unit, ours ? 20 : 16, 20), kCardX + kCardWide / 2, top + 70,
             ours ? 3.3 : 4.1, -25, 8);
    const std::string name =
        force.name == std::string(force.unit) ? "" : " (" + std::string(force.name) + ")";
    text(c, kCardX + kCardWide / 2, top + kCardHigh - 5, force.unit + name, kHint, kWhite, kCentre);
}

// Each stands from when its machine is named until the next sentence that names any.
std::vector<Card> cards(const Stage &stage, const Plan &plan) {
    std::vector<size_t> named;
    for (size_t i = 0; i < stage.forces.size(); i++)
        if (stage.forces[i].unit && plan.cues[i].first)
            named.push_back(i);
    std::ranges::sort(named, {}, [&](size_t i) { return plan.cues[i].at; });

    std::vector<Card> cards;
    size_t sentence = 0;
    int row = 0;
    for (const size_t i : named) {
        const Cue &cue = plan.cues[i];
        if (cue.sentence != std::exchange(sentence, cue.sentence))
            for (; row > 0; row--)
                cards[cards.size() - size_t(row)].to = cue.at;
        if (row == kMostCards)
            refuse("too many machines in \"%s\"", plan.sentences[sentence].words);
        const double top = kCardTop + kCardsApart * row++;
        cards.push_back({film_picture([&](cairo_t *c) { paint_card(c, stage.forces[i], top); }), top, cue.at,
                         plan.seconds});
    }
    return cards;
}

void wipe_in(cairo_t *c, const Card &card, double now) {
    constexpr double kWipe = .2; // seconds
    if (now <= card.from || now >= card.to)
        return;
    const double high = kCardHigh * between(now, card.from, card.from + kWipe);
    cairo_save(c);
    cairo_rectangle(c, kCardX, card.top, kCardWide, high);
    cairo_clip(c);
    lay(c, card.picture);
    cairo_restore(c);
    if (high < kCardHigh)
        box(c, kCardX, card.top + high, kCardWide, 1.5, kWhite);
}

// ---- the film ----

void title(cairo_t *c, int number, const Stage &stage) {
    constexpr double kTop = 20, kHigh = 28, kBase = 40, kGap = 10;
    std::string name = stage.name;
    std::ranges::transform(name, name.begin(), [](char letter) { return char(std::toupper(letter)); });
    const std::string which = "STAGE " + std::to_string(number);
    const double x = kLeftEdge + width(c, which, kSetting) + kGap;
    box(c, 0, kTop, x + width(c, name, kSetting) + kGap, kHigh, kNight);
    text(c, kLeftEdge, kBase, which, kSetting, kSecondText);
    text(c, x, kBase, name, kSetting, kWhite);
}

} // namespace

Bytes make(const std::string &name) {
    constexpr double kFrontComes = 36; // units
    constexpr Encoding kStill = {.group = 15 * kFilmRate};
    const int number = std::atoi(name.c_str() + 3);
    if (number < 1 || number > kStoryStages)
        refuse("there is no such stage");
    const Stage &stage = kStages[number - 1];
    const Plan told = plan(stage, kBriefings[number - 1]);
    const StageMap map(stage, kMapX / kZoom, kMapY / kZoom, kMapWide / kZoom, kMapHigh / kZoom);
    std::vector<Name> labels;
    const Painting land = film_picture([&](cairo_t *c) {
        zoomed(c, [&](cairo_t *) { map.land(c); });
        labels = names(c, stage, map, told);
    });
    const std::vector<Card> portraits = cards(stage, told);

    const auto draw = [&](cairo_t *c, double now) {
        lay(c, land);
        zoomed(c, [&](cairo_t *) {
            map.front(c, kFrontComes * (1 - eased(now, 0, told.sentences.front().to)));
            paint_forces(c, stage, map, told, now);
            map.legend(c, (kCardX + kCardWide) / kZoom, kBand / kZoom);
        });
        for (const Name &label : labels)
            if (now > label.from)
                paint_name(c, label);
        title(c, number, stage);
        for (const Card &card : portraits)
            wipe_in(c, card, now);
        band(c);
        for (const Sentence &sentence : told.sentences)
            if (now >= sentence.from && now < sentence.to &&
                kLeftEdge + text(c, kLeftEdge, 343, sentence.words, kSentence, kWhite) > kRightEdge)
                refuse("too long for the band: %s", sentence.words);
        hints(c, kLeftEdge, 364, {{{}, "Skip", "START"}}, kSecondText);
        fade_ends(c, now, told.seconds);
    };
    return film(told.seconds, draw, told.sound, kStill);
}
