/*
 * Turns a list of roles into one frame-by-frame performance. For each move, a pattern from the
 * machine's files names the motions to play, and their root's travel is laid end to end along a
 * way, with a short blend between moves. Once a role's moves are all laid out, its stretch of the
 * way is shifted and turned to its place on the field and written back into the actions as the
 * root's keys. Everything gathers in a single Acting, so roles have to be played in order. Its way
 * stays one spot longer than its doing, and its actions come in pairs, lower before upper.
 */
#include "disc/scene/acting.h"
#include "disc/motion/track.h"
#include "prg/gm/machines.h"
#include <algorithm>
#include <climits>
#include <cmath>

namespace {

constexpr int kBlendFrames = 5;

// Views the bytes in place and copies nothing, so the span is good only as long as the file is.
// Offsets count from the file's start.
template <class T> std::span<const T> table(const Bytes &file, uint32_t offset, size_t count = 1) {
    return {reinterpret_cast<const T *>(file.data() + offset), count};
}

// These controllers take their orders from the battle.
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
        // The empty braces are the linear keys. A curve read from the file has smooth keys alone,
        // until put_on_field() swaps the root's for linear ones.
        action.curves.push_back(
            {bind.crd_no, bind.attr, {}, bind.rOrder, bind.valid, {keys.begin(), keys.end()}});
    }
    for (const CR_EXPRESSION &e : table<CR_EXPRESSION>(file, a.ptr_offset_exp, a.num_exp))
        if (!needs_pilot(e))
            action.expressions.push_back(e);
    return action;
}

// Offsets stand in a table after the file's first four bytes: pattern 2 has its own at byte 12.
// The events are read from there up to PTN_END, which is kept as the last and is the only way out
// of the loop.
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
    // The first key later than the frame. Before the first key and from the last one on there is
    // no pair to bend between, and the nearest key's value holds.
    const auto b = std::ranges::find_if(keys, [&](const auto &key) { return key.frame > frame; });
    const auto value = [](const DATA_BEZIER32_3 &key) { return Vec{key.value0, key.value1, key.value2}; };
    if (b == keys.begin() || b == keys.end())
        return value(b == keys.end() ? keys.back() : keys.front()) * -1;
    const DATA_BEZIER32_3 &a = b[-1];
    // With keys at 10 and 14, frame 11 lies .25 of the way between them.
    const double apart = b->frame - a.frame;
    return bend_between(value(a), {a.outtan0, a.outtan1, a.outtan2}, {b->intan0, b->intan1, b->intan2},
                        value(*b), apart, (frame - a.frame) / apart) *
           -1;
}

// Replays the events up to and including the given frame. It stops at the first later one, so they
// have to be in order of time. Flag 3, set in frame 4 and reset in frame 9, gives 8 for frames 4
// to 8.
uint32_t flags_at(const Timeline &pattern, int frame) {
    uint32_t flags = 0;
    for (const CR_PTN_EVENT &e : pattern) {
        if (e.frame > frame)
            break;
        if (e.type == PTN_RESETFLAG_ALL)
            flags = 0;
        else if (e.type == PTN_SETFLAG)
            flags |= 1u << e.id;
        else if (e.type == PTN_RESETFLAG)
            flags &= ~(1u << e.id);
    }
    return flags;
}

// A blend begins with the pose's angles brought within half a turn, and then blends them as numbers. So the
// root's have to lie within it, and clear of its ends, or the machine would spin round.
double root_turn(double heading) {
    constexpr double kMost = 179.9;
    // Heading 90 becomes 270 and comes back as -90. Headings of 0.05 and -0.05 land beyond
    // opposite ends, and both are held at 179.9, so a tiny waver about north doesn't flip the
    // sign.
    const double turn = std::remainder(heading + 180, 360);
    return std::abs(turn) > kMost ? kMost : turn;
}

class Rehearsal {
public:
    Rehearsal(const std::string &type, bool with_blade, const Location &location, int frames)
        : motions(made_file("files/" + type + ".CRA")), patterns(made_file("files/" + type + ".PTN")),
          weapon_set(with_blade * kWeaponSetPatterns), location(location), frames(frames) {}

    void play(const Role &role, bool is_last);

    // The way begins with one spot, so that now() is 0 before anything is played and there is a
    // last spot to go on from.
    Acting acting = {{{}}, {}, {}, {}};

private:
    int now() const { return int(acting.way.size()) - 1; }
    void make(const Move &move, bool begins_role);
    void blend();
    void play_motion(const Move &move, const Timeline &pattern, const CR_PTN_EVENT &step, int until);
    void put_on_field(const Role &role, int first_frame, int marked_frame, size_t first_action);

    const Bytes motions, patterns;
    // Added to each move's pattern number: kWeaponSetPatterns with the blade, 0 without.
    const int weapon_set;
    const Location &location;
    const int frames;
    std::vector<int> starts; // The frame in which each pair of actions begins.
};

// One motion of a pattern, which is cut off in frame `until`.
void Rehearsal::play_motion(const Move &move, const Timeline &pattern, const CR_PTN_EVENT &step, int until) {
    const Action lower = read_action(motions, 2 * step.id);
    Action upper = read_action(motions, 2 * step.id + 1);
    upper.curves.push_back({WZJ_AIM, CR_ATTR_ROTATE, {turn_key({-move.pitch, 0, 0}, 0)}});
    // A motion of 20 frames that begins in frame 95 with `until` at 100 is cut to 5; INT_MAX lets
    // it run its full length.
    const int length = std::min(int(lower.end), until - now());
    // The event names the pair by its index, so it has to be made before `starts` grows.
    acting.events.push_back({now(), PTN_PLAY, int(starts.size()), 0});
    starts.push_back(now());
    for (int frame = step.frame; frame < step.frame + length; frame++)
        acting.doing.push_back({&move, flags_at(pattern, frame)});
    const Spot start = acting.way.back();
    // Frame 0 is the spot already there. Travel is measured from the motion's own first frame, so
    // it goes on from where the last one stopped.
    for (int frame = 1; frame <= length; frame++)
        acting.way.push_back(
            {start.at + headed(root_at(lower, frame) - root_at(lower, 0), start.heading), start.heading});
    acting.actions.insert(acting.actions.end(), {lower, upper});
}

// While the pose goes over into the next move's, the machine loses its speed.
void Rehearsal::blend() {
    acting.events.push_back({now(), PTN_BLEND, kSoftly, 0});
    // Needs two spots on the way, so something must have been played before. The steps shrink to
    // .8, .6, .4, .2 and 0 of this speed, and its height is dropped.
    const Vec speed = acting.way.back().at - acting.way.end()[-2].at;
    for (int left = kBlendFrames - 1; left >= 0; left--) {
        const Spot last = acting.way.back();
        // These frames still count as the last move's, with its last flags, so no flag is raised
        // anew during a blend.
        acting.doing.push_back(Acting::Doing(acting.doing.back()));
        acting.way.push_back(
            {last.at + Vec{speed.x, 0, speed.z} * (double(left) / kBlendFrames), last.heading});
    }
}

// A role that begins with a loop is in the middle of it.
void Rehearsal::make(const Move &move, bool begins_role) {
    const Timeline pattern = read_pattern(patterns, weapon_set + move.pattern);
    const auto loop = std::ranges::find(pattern, PTN_JUMP, &CR_PTN_EVENT::type);
    // The jump's id is the frame that the loop goes back to. With -1, each motion of the pattern
    // plays once.
    const int loops_from = loop == pattern.end() ? -1 : loop->id;
    if (now() == 0)
        std::ranges::copy_if(pattern, std::back_inserter(acting.events),
                             [](const CR_PTN_EVENT &e) { return e.type == PTN_SHOW || e.type == PTN_HIDE; });
    if (!begins_role)
        blend();
    // Taken after the blend, so that the move's own way and turn are spread over its motions only.
    const int begun = now();
    for (const CR_PTN_EVENT &step : pattern) {
        if (step.type != PTN_PLAY || (begins_role && step.frame < loops_from))
            continue;
        if (step.frame != loops_from) {
            play_motion(move, pattern, step, INT_MAX);
            continue;
        }
        // At least one frame is played, even when the move's time is already up. With 70 frames to
        // fill, a motion of 30 plays for 30, 30 and 10.
        const int until = std::max(std::min(frame_of(move.until), frames), now() + 1);
        while (now() < until)
            play_motion(move, pattern, step, until);
    }
    // A flight that climbs gathers height, and one that comes down is caught by the thrusters.
    for (int frame = begun + 1; frame <= now(); frame++) {
        const double part = double(frame - begun) / (now() - begun);
        // Halfway through, a climb has made .75 of its height and a descent .5.
        const double risen = move.way.y > 0 ? part * (2 - part) : part * part * (3 - 2 * part);
        Spot &spot = acting.way[size_t(frame)];
        // The place comes first, since the move's way is measured along the heading it began with,
        // before its turn is added.
        spot.at = spot.at + headed({move.way.x * part, move.way.y * risen, move.way.z * part}, spot.heading);
        spot.heading += move.turn * part;
    }
}

// Moves the way to the role's place, and makes it the root's curves.
void Rehearsal::put_on_field(const Role &role, int first_frame, int marked_frame, size_t first_action) {
    // A copy, because the loop overwrites the spot it comes from. The role's first spot is also
    // the previous role's last, whose keys are already written and keep the old place.
    const Spot mark = acting.way[size_t(marked_frame)];
    const double turn = role.heading - mark.heading;
    for (Spot &spot : std::span(acting.way).subspan(size_t(first_frame)))
        spot = {location.over_ground(role.at + headed(spot.at - mark.at, turn)), spot.heading + turn};
    for (size_t i = first_action; i < starts.size(); i++) {
        Action &lower = acting.actions[2 * i];
        KeyCurve &place = lower.curves[0], &heading = lower.curves[1];
        place.smooth.clear();
        heading.smooth.clear();
        for (int frame = 0; frame <= int(lower.end); frame++) {
            // A motion that was cut short still gets keys to its full length. They follow the way
            // into whatever comes next, and hold the last spot once it ends.
            const Spot &spot = acting.way[size_t(std::min(starts[i] + frame, now()))];
            place.keys.push_back(place_key(spot.at, frame));
            heading.keys.push_back(turn_key({0, root_turn(spot.heading), 0}, frame));
        }
    }
}

void Rehearsal::play(const Role &role, bool is_last) {
    // Static, because `doing` keeps pointers to the moves after this returns. The roles' own moves
    // have to outlive the acting for the same reason.
    static constexpr Move kStands = {WZ_STAND, kToTheEnd}, kHovers = {WZ_FLIGHT, kToTheEnd};
    const int first_frame = now();
    const size_t first_action = starts.size();
    for (const Move &move : role.moves)
        make(move, &move == &role.moves.front());
    // Fixed before the filler below is added, so a role that is placed by its end is placed by the
    // end of its own moves.
    const int marked_frame = role.when == Role::kFrom ? first_frame : now();
    if (is_last && now() < frames)
        make(!role.moves.empty() && role.moves.back().pattern == WZ_FLIGHT ? kHovers : kStands,
             role.moves.empty());
    put_on_field(role, first_frame, marked_frame, first_action);
}

} // namespace

// The last role is known by its address, so the list must not hold that pointer twice.
Acting act(const std::vector<const Role *> &roles, const std::string &type, bool with_blade,
           const Location &location, int frames) {
    Rehearsal rehearsal(type, with_blade, location, frames);
    for (const Role *role : roles)
        rehearsal.play(*role, role == roles.back());
    return rehearsal.acting;
}
