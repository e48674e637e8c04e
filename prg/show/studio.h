// The studio in which the disc's films are shot. A take has a cast of the game's units, a script that tells
// them what to do, and a list of shots for the camera.
//
//     takes.cpp     the logo, the opening and the demonstration
//     passages.cpp  the passages of the told films that are shot
//     actors.cpp    units that do as they are told
//     sparks.cpp    rounds, blasts, dust and flames
//     studio.cpp    location and sets, camera, light and shadows, and the footage
//
// Places are in metres, as in the disc's recipes: y is up, and the location's road leads along z. Time is in
// pictures.
#pragma once
#include "prg/cmn/pax_px3.h"
#include "prg/ima/wzptn.h"
#include "prg/show/footage.h"
#include <functional>
#include <optional>
#include <span>
#include <vector>

struct Metres {
    float x, y, z;
    constexpr Metres operator+(Metres b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Metres operator-(Metres b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Metres operator*(float k) const { return {x * k, y * k, z * k}; }
    float length() const { return std::sqrt(x * x + y * y + z * z); }
};
constexpr float kUnitsInMetre = 10, kRadiansInDegree = float(M_PI) / 180;
inline VECTOR in_game(Metres m, float w = 1) {
    return {m.x * kUnitsInMetre, -m.y * kUnitsInMetre, -m.z * kUnitsInMetre, w};
}
inline Metres in_metres(const VECTOR &v) {
    return Metres{v.x, -v.y, -v.z} * (1 / kUnitsInMetre);
}

constexpr int kPicturesInSecond = 30;

enum class Army { kQuir, kVorx };

// A vehicle or a person among the objects of a set. It goes straight on.
struct Prop {
    const char *name;
    Metres at, speed;                  // The speed is in a second.
    std::optional<float> heading = {}; // Without one it faces the way that it goes.
    float radius = 0; // Rounds burst so far before its middle. Without one they bring it down.
    bool burns = false;

    void act();
    void take_a_hit();
};

class Actor {
public:
    // `heading` in degrees: 0 looks along z, 90 along x.
    Actor(const char *unit, Army army, Metres at, float heading, float pace = 1)
        : at(at), steady(at), unit(unit), army(army), heading(heading), pace(pace) {}

    // What a script can tell it. After a pattern that ends, it stands.
    void play(int pattern);
    void lay_over(int pattern); // Only the upper body plays it.
    void let_go();              // Ends a guard, a crouch or a burst of fire.
    void face(const Actor &other) { faced = &other; }
    void aim(Actor &at_whom, int hits = 0); // So many hits break the other. With 0 all rounds miss.
    void aim(Prop &at_what) { mark = &at_what; }
    void leap(Metres to, int frames, float height); // The frames count from the crouch to the landing.
    void take_a_blow(const Actor &from);

    void enter();
    void act(); // Steps on by one picture.
    void draw() const;
    Metres chest() const;

    Metres at;
    Metres steady; // It follows `at` without the jerks, for the camera.

private:
    void take_a_hit();
    void break_down();
    void move();
    void fly();
    void follow_flags();
    void shoot();
    bool has_blade() const;
    Metres along_blade(float part) const;
    void draw_blade() const;
    void burn() const;
    int weapon_set() const;
    const MATRIX &joint(const char *name) const;
    Metres on(const char *joint, Metres offset = {}) const;

    const char *unit;
    Army army;
    float heading, pace;
    _paxPx3MDL *model = nullptr;
    int playing = 0;
    uint32_t flags = 0;
    int hits_left = 0; // With 0 nothing breaks it.
    bool broken = false;
    Metres pushed = {};       // It slides so far in the next picture.
    Metres point_before = {}; // Where the blade's point was in the last picture.
    const Actor *faced = nullptr;
    Actor *target = nullptr;
    Prop *mark = nullptr; // It is shot at in place of a target.
    float side = -1;      // Its last round has missed on this side.
    struct {
        Metres from, to;
        int now, frames;
        float height;
    } flight = {};
};

struct Shot {
    int from;                                 // It lasts until the next one begins.
    const Actor *subject;                     // Places are measured from it, or from the origin.
    enum { kFollows, kPans, kStands } camera; // The last two stay where the subject was at the cut.
    struct View {
        Metres eye, look;
        float angle; // Degrees from the left edge to the right.
    } first, last;
    bool eases = false; // It starts and stops softly.
};

constexpr auto kFollows = Shot::kFollows, kPans = Shot::kPans, kStands = Shot::kStands;
constexpr int kBlade = kWeaponSetPatterns; // Added to a pattern, it is played with the blade in hand.

struct Take {
    int frames;
    const char *set =
        nullptr; // The name of its files (disc/film/sets.cpp). Without one it plays on the location.
    Metres sun;  // The way towards it.
    std::vector<Actor *> cast = {};
    std::vector<Prop *> props = {};
    struct Direction {
        int when; // Below 0 it is given before the camera runs.
        std::function<void()> what;
    };
    std::vector<Direction> script = {};
    std::vector<Shot> shots;
    void (*draw_more)(int now) = nullptr;
};

struct NamedTake {
    const char *name;
    Take (*make)();
};
std::span<const NamedTake> films_takes(), passages_takes();

// ---- the studio ----

void make_noise(int effect, Metres at);
void shake_camera(Metres from, float strength);
// An object of the location's model, with its z axis along `way`, which is as long as the object is to be.
// It shines by itself, and `solid` says how much of what is behind it it hides.
void draw_prop(const char *name, Metres at, Metres way, float width, uint32_t rgb, float solid = 1);
void draw_with_shadow(const _paxPx3OBJ &object, const MATRIX &lw);
// The wind gauge, which stands in a field.
constexpr Metres kGauge = {-170, 26, -110};
void draw_gauge(float degrees);
uint32_t lit(uint32_t rgb);    // As it looks in the set's light.
uint32_t dust_colour();        // Dust hangs in the haze, and is a little darker.
void thicken_haze(float part); // At 1 nothing is left of ground and shading.

// ---- sparks ----

constexpr uint32_t kQuirGlow = 0x9FD4F2, kQuirBeam = 0xFF8AC4, kVorxGlow = 0xFFD27A, kWhiteHot = 0xFFF3DC;
void send_round(Army army, Metres from, Metres to, std::function<void()> on_arrival);
void blast(Metres at, float radius);
void raise_dust(Metres at, float radius);
void smoulder(Metres at);
Metres scatter(float reach); // It is the same in every run.
void move_sparks();
void draw_sparks();
