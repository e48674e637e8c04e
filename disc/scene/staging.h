// A screenplay worked out on its stage's field: where everything is in each frame, and what is fired and
// bursts. Camera, files and sound are made from that.
#pragma once
#include "disc/scene/acting.h"
#include "disc/sound/dialogue.h"
#include "prg/cmn/cik_number.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/unit_types.h"
#include "prg/gm/unit_work.h"

constexpr int kFadeOut = 12; // All goes on for so many frames after the dummy's pattern has ended.

// One shot of a weapon.
struct Round {
    int frame, leaves; // One that gathers at its muzzle leaves it later.
    WEAPON_ID weapon;
    SE_NUMBER noise;
    Vec from, to;
    int slot; // Of the machine that fires it, or -1.
};

// A blast, or the end of a round, at its place in the world.
struct Burst {
    int frame;
    Vec at;
    MK_PARTICLES list;
    double size;
};

class Staging {
public:
    // `variant` is the set of weapons of the player's machine, which the last letter of a type's name counts.
    Staging(const STAGE &stage, const SCENE &scene, const Screenplay &play, int variant = 0);

    const _WZ_INFO &type_of(int slot) const;
    Spot spot(const Subject &subject, int frame) const;
    // The prop of a group that is so many behind the first, and how it is turned, in degrees about x, y and
    // z.
    Spot member(const Group &group, int rank, int frame) const;
    Vec attitude(const Group &group, int frame) const;
    const Group &group(int object) const;

    const STAGE &stage;
    const SCENE &scene;
    const Screenplay &play;
    const Location &location;
    const std::span<const Line> lines;
    const int variant;
    const int frames; // Without those of the fade.

    std::map<int, Acting> actings; // By slot.
    std::vector<Round> rounds;
    std::vector<Burst> bursts;

private:
    Vec on_way(const Group &group, double second) const;
    void add_round(int frame, WEAPON_ID weapon, Vec from, const Subject &target, int slot);
};

// camera.cpp: what the camera sees in each frame, and in those of the fade.
struct Viewpoint {
    Vec eye, aim;
};
std::vector<Viewpoint> film(const Staging &staging);

// shadow.cpp: the way of the sunlight, and what a machine keeps from level ground, round its place.
Vec sunlight(const Staging &staging);
std::vector<Ring> shadow_of(const Staging &staging, int slot);

// stream.cpp: the scene's whole sound, as the camera hears it.
Bytes sound_stream(const Staging &staging);
