#include "tests/pilot/foresight.h"

namespace {

// The speed in each frame of the fastest machines' step, until they are free again. Others take longer.
constexpr float kStep[] = {5, 5, 31, 51, 65, 47, 48, 47, 44, 39, 32, 24, 13, 2, 0, 0};
constexpr float kFastestRun = 11;
constexpr int kForesight = 45; // frames

using Path = std::vector<Body>; // by frame, from now

const Body &at(const Path &path, float frame) {
    return path[size_t(std::clamp(frame, 0.f, float(kForesight)))];
}

// From 1 for a sure hit to 0 for a shot that passes well clear.
float chance_to_hit(const Threat &shot, const VECTOR &way, const Body &body) {
    constexpr float kHalfWidth = 75, kDoubt = 50;
    const VECTOR to = body.middle - shot.from;
    const float miss = GmLength(to - way * sceVu0Dot(to, way));
    return std::clamp((kHalfWidth + shot.blast + kDoubt - miss) / (kDoubt * 1.5f), 0.f, 1.f);
}

// Nobody leads a step.
float chance_to_be_hit(const Threat &round, const Body &aimed_at, const Body &body, float flight) {
    const VECTOR line = aimed_at.middle - round.from;
    const VECTOR lead = aimed_at.stepping ? VECTOR{} : aimed_at.speed * flight;
    return round.led * chance_to_hit(round, GmUnit(line + lead), body) +
           (1 - round.led) * chance_to_hit(round, GmUnit(line), body);
}

// The shield's wear counts too.
float through_guard(const Threat &threat, const Body &body, const Sight &sight) {
    const bool holds =
        body.guarded >= kWzGuardFrames &&
        std::fabs(GmTurnTo(body.heading, GmHeading(threat.from - body.middle))) < 60 * kOneDegree;
    return !holds ? 1 : sight.self.status & kWzShieldBroken ? 0.5f : 0.22f;
}

float harm_from(const Threat &threat, const Path &path, const Sight &sight) {
    constexpr float kBlowLasts = 8, kShakesOffWithin = 12;
    const float starts = float(threat.wait - kReaction);
    const VECTOR to_me = path[0].middle - threat.from;
    const float flight = threat.kind == Threat::kBlow    ? 0
                         : threat.kind == Threat::kFlies ? sceVu0Dot(to_me, threat.way) / threat.speed
                                                         : GmLength(to_me) / threat.speed;
    const float arrives = starts + flight;
    if (arrives < (threat.kind == Threat::kBlow ? -kBlowLasts : 0) || arrives > kForesight)
        return 0;
    const Body &body = at(path, threat.kind == Threat::kBlow ? std::max(arrives, 3.f) : arrives);
    float chance = 1;
    if (threat.kind == Threat::kFlies) {
        chance = chance_to_hit(threat, threat.way, body);
    } else if (threat.kind == Threat::kToBeFired) {
        Body aimed_at = at(path, starts);
        aimed_at.middle += aimed_at.speed * std::min(starts, 0.f);
        chance = chance_to_be_hit(threat, aimed_at, body, flight);
    } else if (threat.kind == Threat::kHomes) { // Only a late step shakes a missile off.
        if (arrives > kShakesOffWithin || sceVu0Dot(GmUnit(to_me), threat.way) < 0.9f)
            return 0;
        const VECTOR course = at(path, arrives - kShakesOffWithin / 2).middle - threat.from;
        chance = chance_to_hit(threat, GmUnit(course), body);
    }
    return float(threat.pow) * chance * through_guard(threat, body, sight);
}

} // namespace

Body::Body(const Sight &sight) {
    constexpr int kShaken = 12;
    const _CTRL_WZ &wz = sight.self;
    middle = GmWzCentre(&wz);
    speed = GmLevel(wz.diff_vct);
    step_way = wz.act.way;
    if (sight.locked)
        faces = wz.bns.pos;
    heading = wz.wzparam.rotate.y;
    run = GmWzInfo[wz.wztype].machine->run;
    heat = int(wz.vernier), too_hot = int(wz.vernier_overheat), step_heat = wz.vernier_use_step;
    step_rate = std::sqrt(run / kFastestRun);
    stepping =
        wz.status & kWzStepping && float(wz.act.frames) * step_rate < std::size(kStep) ? wz.act.frames : 0;
    guarded = wz.act.guard;
    busy = wz.status & (kWzDown | kWzSpecial | kWzStriking) ? kShaken
           : wz.status & (kWzFlinching | kWzLanding)        ? std::max(kShaken - wz.act.frames, 0)
                                                            : 0;
    in_air = wz.status & kWzJumping;
}

void Body::advance(const Move &move) {
    constexpr float kLockedTurn = 5 * kOneDegree, kRunsUpTo = 100 * kOneDegree;
    constexpr int kCooling = 6;
    if (move.gait == Move::kSteps && can_step()) {
        step_way = move.way;
        heat += step_heat;
        stepping = 1;
    } else if (stepping) {
        stepping = float(stepping) * step_rate < std::size(kStep) ? stepping + 1 : 0;
    }
    const bool walks = !stepping && !busy && !in_air;
    guarded = walks && move.gait == Move::kGuards ? guarded + 1 : 0;
    if (stepping) {
        speed = step_way * (kStep[size_t(float(stepping - 1) * step_rate)] * step_rate);
    } else if (busy) {
        busy--;
        speed = speed * 0.8f;
    } else if (in_air) {
        speed = GmApproach(speed, move.way * run * (move.gait == Move::kFlies ? 2 : 1.4f), run / 16);
    } else {
        const bool back = std::fabs(GmTurnTo(heading, GmHeading(move.way))) > kRunsUpTo;
        const VECTOR wanted = move.way * run * (guarded ? kWzWalkPart : back ? kWzBackPart : 1);
        speed = GmApproach(speed, wanted, run / (sceVu0Dot(wanted - speed, speed) < 0 ? 6 : 10));
        heat = std::max(heat - kCooling, 0);
    }
    middle += speed;
    if (!busy)
        heading +=
            faces ? GmTurnTo(heading, GmHeading(*faces - middle), kLockedTurn) : move.turn * kWzTurnRate;
}

float harm_of(const Move &move, const Body &now, const Sight &sight) {
    if (sight.threats.empty())
        return 0;
    Path path(kForesight + 1, now);
    for (size_t frame = 1; frame < path.size(); frame++) {
        path[frame] = path[frame - 1];
        path[frame].advance(move.gait == Move::kSteps && frame > 1 ? Move{move.way} : move);
    }
    float harm = 0;
    for (const Threat &threat : sight.threats)
        harm += harm_from(threat, path, sight);
    return harm;
}
