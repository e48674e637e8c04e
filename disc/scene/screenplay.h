// What happens in a cut-scene, as scenes.cpp writes it down. Cast, props, cut-ins and stream are those of the
// stage's record.
//
// Places are in the game's units, ten to the metre: x to the east, y upwards from the ground, z to the north.
// Headings are degrees from north to east, and times are seconds from the scene's beginning.
#pragma once
#include "disc/make/recipe.h"
#include "disc/shape/solid.h"
#include "disc/sound/lines.h"
#include "disc/sound/soundtrack.h"
#include "prg/gm/effect_file.h"
#include "prg/gm/weapon_id.h"
#include "prg/ima/wzptn.h"
#include <optional>
#include <span>

// lines.cpp: what is said in a scene's stream. Several lines are a dialogue.
std::span<const Line> lines_of(int stream);

constexpr double kToTheEnd = 1000; // This moment lies after the end of every scene.

// Something to look at or to shoot at: a machine, the first prop of a group, or a place.
struct Subject {
    enum { kMachine, kGroup, kPlace } kind;
    int number;  // The machine's slot, or the object that the group shows.
    Vec at = {}; // From its feet or its middle: to its right, upwards and ahead.

    Subject operator+(Vec off) const { return {kind, number, at + off}; }
};

// One of the machine's own patterns. It goes as far as its motions take it, so that feet don't slide.
struct Move {
    WZ_PATTERN pattern;
    double until = 0; // A loop goes on up to this moment, and other patterns take their own time.
    double turn = 0;  // Degrees to the right.
    Vec way = {};     // To the right, upwards and ahead, on top of what the motions do.
    std::optional<Subject> target = {}; // Its shots burst there.
    double pitch = 0;                   // Degrees by which it leans back to aim.
};

// After its moves a machine stands, unless they leave it in the air. A second role for the same slot begins
// where the first one ends in time, and at a place of its own.
struct Role {
    int slot;
    enum { kFrom, kTo } when; // It is at its place when it begins, or when its moves are done.
    Vec at;
    double heading;
    std::vector<Move> moves = {};
};

struct Interval {
    double from = 0, until = kToTheEnd;
};

// All the props that show one object. The first goes smoothly along the way, and the others keep formation.
struct Group {
    struct Waypoint {
        double second;
        Vec at;          // A group whose way begins on the ground keeps to it.
        double roll = 0; // Degrees by which it leans to its right.
    };
    int object;
    std::vector<Waypoint> way;
    std::optional<double> heading = {}; // Without one it faces the way that it goes.
    double apart = 300;
    enum { kWedge, kColumn } formation = kWedge;
    std::optional<int> engine = {}; // The sound effect that is heard while it is near.
    double tail = 0;                // A jet's flame burns so far behind its middle.
    Interval seen = {};
};

// Where the camera is, as seen from its subject. When something is in the way there, the director moves it
// round the subject.
struct Stand {
    double bearing; // 0 is in front of the subject, and 90 on its right. A place faces north.
    double far, high;
};
struct Shot {
    double until; // The last shot also waits for the end of the spoken line.
    Subject subject;
    Stand from, to;
    double aim = 110; // The middle of the picture is so far above the subject's feet.
    // The camera travels with its subject, or it stays where that is halfway through the shot, and turns.
    enum { kTravels, kPans } camera = kTravels;
    // With a second subject, bearing 0 is towards that one, and the picture is shared between the two.
    std::optional<Subject> other = {};
    double lens = 50;                    // Degrees from the left edge to the right.
    std::optional<double> zooms_to = {}; // Slowly, all through the shot.
};

// Particles, and the noise that they make.
struct Blast {
    double second;
    Subject where;
    MK_PARTICLES list = PTCL_EXPLOSION;
    double size = 1;
};

// Shots that come from a prop or a place.
struct Volley {
    double second;
    WEAPON_ID weapon;
    Subject from, target;
    int rounds = 1;
};

// The field's second light is dark in a scene that has glows, until one makes it go over into this colour in
// so many seconds.
struct Glow {
    double second, takes;
    Vec colour;
};

// The lamp in a machine's head, or the TAV's sensor, lights up for a moment.
struct Glint {
    double second;
    int slot;
};

// What is left of the last enemy. Its lamp flickers.
struct Wreck {
    Vec at;
    double heading;
};

// A cut-in, by its number in the scene, which counts from 1. Whoever speaks appears with his turn.
struct Portrait {
    int number;
    double second = 0; // for whoever only listens
};

// Several lists of blasts in one, so that a screenplay can mix single blasts and series.
struct Blasts : std::vector<Blast> {
    Blasts() = default;
    Blasts(Blast one) : std::vector<Blast>{one} {}
    Blasts(std::initializer_list<Blasts> lists) {
        for (const Blasts &list : lists)
            insert(end(), list.begin(), list.end());
    }
};

struct Screenplay {
    const char *name;
    Mood mood;
    double line = .8; // The spoken line begins.
    std::vector<Portrait> portraits = {};
    std::optional<double> overlay = {}; // The picture on the white overlay comes.
    // The player's machine holds its saber in place of its gun all through, and has it lit for this time.
    std::optional<Interval> saber = {};
    std::vector<Role> roles = {};
    std::vector<Group> groups = {};
    std::vector<Shot> shots;
    std::vector<Volley> volleys = {};
    Blasts blasts = {};
    std::vector<Glow> glows = {};
    std::vector<Glint> glints = {};
    std::optional<Wreck> wreck = {};
};

// The file `name` of whichever scene has it: one of a dummy's, an actor's motions or patterns, or a stream.
Bytes direct(std::span<const Screenplay> screenplays, const std::string &name);
