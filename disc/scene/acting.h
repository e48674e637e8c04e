// A machine's roles as it plays them: the motions of its battles, with a root that carries it over the field.
#pragma once
#include "disc/motion/crafile.h"
#include "disc/scene/location.h"
#include "disc/scene/screenplay.h"

constexpr int kSceneRate = 30; // Frames a second.
constexpr int kSoftly = 3;     // The easing of a blend or a zoom that begins and ends slowly.

inline int frame_of(double seconds) {
    return int(std::lround(seconds * kSceneRate));
}

struct Spot {
    Vec at;
    double heading;
};

struct Acting {
    std::vector<Spot> way; // One for each frame.
    std::vector<Action> actions;
    Timeline events; // They play the actions, and show the weapon in hand.

    struct Doing {
        const Move *move;
        uint32_t flags; // Those that the move's own pattern has up: a bit for each WZ_FLAG.
    };
    std::vector<Doing> doing; // One for each frame but the last.

    bool has(WZ_FLAG flag, int frame) const { return frame >= 0 && doing[size_t(frame)].flags >> flag & 1; }
    bool raises(WZ_FLAG flag, int frame) const { return has(flag, frame) && !has(flag, frame - 1); }
    bool steps(int frame) const {
        const WZ_PATTERN pattern = doing[size_t(frame)].move->pattern;
        return (pattern == WZ_WALK || pattern == WZ_RUN || pattern == WZ_BACK || pattern == WZ_TURN) &&
               (raises(WZF_FOOT_R, frame) || raises(WZF_FOOT_L, frame));
    }
};

// `type` is the name of the machine's files. The acting lasts for at least so many frames.
Acting act(const std::vector<const Role *> &roles, const std::string &type, bool with_blade,
           const Location &location, int frames);

// A key in the game's space, where y points down.
inline DATA_LINEAR32_3 place_key(Vec at, int frame) {
    return {float(at.x), float(-at.y), float(at.z), float(frame)};
}
inline DATA_LINEAR32_3 turn_key(Vec degrees, int frame) {
    return {float(degrees.x), float(degrees.y), float(degrees.z), float(frame)};
}
