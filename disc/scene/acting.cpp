#include "disc/scene/acting.h"
#include "disc/motion/track.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int kBlendFrames = 5, kSoftly = 3;

template <class T> std::span<const T> table(const Bytes &file, uint32_t offset, size_t count = 1) {
    return {reinterpret_cast<const T *>(file.data() + offset), count};
}

// These take their orders from the battle.
bool needs_pilot(const CR_EXPRESSION &e) {
    return e.type == CR_EXP_ROOT || e.type == CR_EXP_WZ_HEADON || e.type == CR_EXP_WZ_SHOOT ||
           e.type == CR_EXP_WZ_WAIST || e.type == CR_EXP_WZ_STEP || e.type == CR_EXP_BUQ_STEP ||
           e.type == CR_EXP_KUX_EYE;
}

// The machines' curves are all smooth ones.
Action read_action(const Bytes &file, int number) {
    const CR_MOTION_HEADER &header = table<CR_MOTION_HEADER>(file, 0)[0];
    const CR_ACTION &a = table<CR_ACTION>(file, header.ptr_offset_action, header.num_action)[size_t(number)];
    Action action = {a.frame_start, a.frame_end, {}, {}};
    for (const CR_ATTR &attr : table<CR_ATTR>(file, a.ptr_offset_attr_a, a.num_attr_a)) {
        const CR_FCURVE &curve = table<CR_FCURVE>(file, attr.ptr_offset_fcurve)[0];
        const auto keys = table<DATA_BEZIER32_3>(file, curve.ptr_offset_data, curve.key_num);
        const CR_BIND &bind = attr.bind;
        action.curves.push_back(
            {bind.crd_no, bind.attr, {}, bind.rOrder, bind.valid, {keys.begin(), keys.end()}});
    }
    for (const CR_EXPRESSION &e : table<CR_EXPRESSION>(file, a.ptr_offset_exp, a.num_exp))
        if (!needs_pilot(e))
            action.expressions.push_back(e);
    return action;
}

Timeline read_pattern(const Bytes &file, int number) {
    Timeline events;
    for (uint32_t at = table<uint32_t>(file, uint32_t(4 + 4 * number))[0];; at += sizeof(CR_PTN_EVENT)) {
        events.push_back(table<CR_PTN_EVENT>(file, at)[0]);
        if (events.back().type == PTN_END)
            return events;
    }
}

// How far the root has come, for a machine that faces north. Models look along -z.
Vec root_at(const Action &lower, double frame) {
    const std::vector<DATA_BEZIER32_3> &keys = lower.curves[0].smooth;
    const auto b = std::ranges::find_if(keys, [&](const auto &key) { return key.frame > frame; });
    const auto value = [](const DATA_BEZIER32_3 &key) { return Vec{key.value0, key.value1, key.value2}; };
    if (b == keys.begin() || b == keys.end())
        return value(b == keys.end() ? keys.back() : keys.front()) * -1;
    const DATA_BEZIER32_3 &a = b[-1];
    const double apart = b->frame - a.frame;
    return bend_between(value(a), {a.outtan0, a.outtan1, a.outtan2}, {b->intan0, b->intan1, b->intan2},
                        value(*b), apart, (frame - a.frame) / apart) *
           -1;
}

struct Rehearsal {
    const Bytes motions, patterns;
    Acting acting = {{{}}, {}, {}, {}};
    std::vector<int> starts = {}; // of each pair of actions

    int now() const { return int(acting.way.size()) - 1; }

    // One motion of a pattern, which begins there in frame `from`.
    void play(const Timeline &pattern, int motion, int from) {
        const Action lower = read_action(motions, 2 * motion);
        const int frames = int(lower.end);
        acting.events.push_back({now(), PTN_PLAY, int(starts.size()), 0});
        starts.push_back(now());
        for (const CR_PTN_EVENT &e : pattern)
            if (e.type == PTN_SETFLAG && e.id <= WZF_LAND && e.frame > from && e.frame <= from + frames)
                acting.footfalls.push_back(now() + e.frame - from);
        const Spot start = acting.way.back();
        for (int frame = 1; frame <= frames; frame++)
            acting.way.push_back(
                {start.at + headed(root_at(lower, frame) - root_at(lower, 0), start.heading), start.heading});
        acting.actions.push_back(lower);
        acting.actions.push_back(read_action(motions, 2 * motion + 1));
    }

    void make(const Move &move) {
        const Timeline pattern = read_pattern(patterns, move.pattern);
        const int begun = now();
        if (begun == 0) {
            std::ranges::copy_if(pattern, std::back_inserter(acting.events), [](const CR_PTN_EVENT &e) {
                return e.type == PTN_SHOW || e.type == PTN_HIDE;
            });
        } else {
            acting.events.push_back({begun, PTN_BLEND, kSoftly, 0});
            acting.way.resize(acting.way.size() + kBlendFrames, Spot(acting.way.back()));
        }
        for (const CR_PTN_EVENT &step : pattern) {
            if (step.type != PTN_PLAY)
                continue;
            const bool loops = std::ranges::any_of(
                pattern, [&](const CR_PTN_EVENT &e) { return e.type == PTN_JUMP && e.id == step.frame; });
            do
                play(pattern, step.id, step.frame);
            while (loops && now() - begun < move.seconds * kSceneRate);
        }
        for (int frame = begun + 1; frame <= now(); frame++) {
            const double part = double(frame - begun) / (now() - begun);
            Spot &spot = acting.way[size_t(frame)];
            spot.at = spot.at + headed({0, move.rise, move.ahead}, spot.heading) * part;
            spot.heading += move.turn * part;
        }
    }
};

} // namespace

Acting act(const Role &role, const std::string &type, const Location &location, int frames) {
    Rehearsal r{made_file("files/" + type + ".CRA"), made_file("files/" + type + ".PTN")};
    for (const Move &move : role.moves)
        r.make(move);
    std::vector<Spot> &way = r.acting.way;
    const Spot mark = role.when == Role::kFrom ? way.front() : way.back();
    const WZ_PATTERN last = role.moves.empty() ? WZ_STAND : role.moves.back().pattern;
    if (r.now() < frames && last != WZ_DIE && last != WZ_FALL)
        r.make({last == WZ_FLIGHT ? WZ_FLIGHT : WZ_STAND, double(frames - r.now()) / kSceneRate});
    way.resize(std::max(way.size(), size_t(frames) + 1), Spot(way.back()));

    const double turn = role.heading - mark.heading;
    for (Spot &spot : way)
        spot = {location.over_ground(role.at + headed(spot.at - mark.at, turn)), spot.heading + turn};
    for (size_t i = 0; i < r.starts.size(); i++) {
        Action &lower = r.acting.actions[2 * i];
        KeyCurve &place = lower.curves[0], &heading = lower.curves[1];
        place.smooth.clear();
        heading.smooth.clear();
        for (int frame = 0; frame <= int(lower.end); frame++) {
            const Spot &spot = way[size_t(r.starts[i] + frame)];
            place.keys.push_back(place_key(spot.at, frame));
            heading.keys.push_back(heading_key(spot.heading + 180, frame));
        }
    }
    r.acting.events.push_back({r.now(), PTN_END, 0, 0});
    return r.acting;
}
