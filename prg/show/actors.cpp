// Props and units that act in a take. Units move by their own motions, and a script only chooses the
// patterns.
#include "prg/cmn/cik_number.h"
#include "prg/ima/wzptn.h"
#include "prg/show/show.h"
#include "prg/show/studio.h"
#include <algorithm>
#include <cstring>
#include <string>

// One pattern goes over into the next in so many pictures, and with this easing.
constexpr float kBlend = 5;
constexpr int kSoftly = 3;

void Prop::act() {
    constexpr float kPicture = 1.f / kPicturesInSecond, kFall = .9f;
    at = at + speed * kPicture;
    if (!burns)
        return;
    speed.y -= kFall;
    smoulder(at);
}

void Prop::take_a_hit() {
    constexpr float kLeastBlast = 11;
    blast(at + Metres{0, 0, -radius} + scatter(radius / 3), std::max(kLeastBlast, radius / 2));
    make_noise(SE_BLAST, at);
    burns = radius == 0;
}

void Actor::enter() {
    model = load_unit_model(unit);
    for (int i = 0; i < model->nObj; i++)
        if (is_broken_piece(model, i))
            model->pObj[i].flg &= ~kPx3Shown;
    cr_Animation_pattern_start(model, playing, 1);
}

// ---- what it is told ----

int Actor::weapon_set() const {
    return playing / kWeaponSetPatterns * kWeaponSetPatterns;
}

void Actor::play(int pattern) {
    const bool had_blade = has_blade();
    playing = pattern;
    if (has_blade() && !had_blade)
        make_noise(SE_BLADE_ON, at);
    if (!cr_Animation_pattern_blend_nosync_all(model, pattern, kBlend, kSoftly))
        cr_Animation_pattern_interpolate(model, pattern, 2, kSoftly);
    switch (pattern - weapon_set()) {
    case WZ_STEP_L:
    case WZ_STEP_R:
        return make_noise(SE_BOOST, at);
    case WZ_STRIKE_1:
    case WZ_STRIKE_2:
    case WZ_STRIKE_3:
        return make_noise(army == Army::kQuir ? SE_BLADE_SWING : SE_ARM_SWING, at);
    }
}

void Actor::lay_over(int pattern) {
    cr_Animation_pattern_blend_nosync(model, pattern, 3, kSoftly, kBlend, kSoftly);
}

void Actor::let_go() {
    cr_Animation_pattern_exit_loop(model);
}

void Actor::aim(Actor &at_whom, int hits) {
    target = &at_whom;
    target->hits_left = hits;
}

void Actor::leap(Metres to, int frames, float height) {
    flight = {at, to, 0, frames, height};
    play(WZ_JUMP);
}

void Actor::take_a_blow(const Actor &from) {
    const Metres way = at - from.at, away = way * (1 / way.length());
    pushed = away * .6f;
    blast(chest() - away * 4, 3.5f);
    if (flags >> WZF_GUARD & 1)
        make_noise(SE_GUARD, at);
    else
        take_a_hit();
}

void Actor::take_a_hit() {
    if (hits_left && --hits_left == 0)
        return break_down();
    make_noise(SE_BLOW, at);
    if (!broken)
        play(weapon_set() + WZ_HIT_FRONT);
}

void Actor::break_down() {
    broken = true;
    target = nullptr;
    faced = nullptr;
    play(weapon_set() + WZ_DIE);
    pushed = pushed * 2.5f;
    blast(chest(), 13);
    make_noise(SE_BLAST_LAST, at);
    for (int i = 0; i < model->nObj; i++)
        for (int whole = 0; whole < model->nObj; whole++)
            if (object_name(model, i) == std::string("broken ") + object_name(model, whole)) {
                model->pObj[i].flg |= kPx3Shown;
                model->pObj[whole].flg &= ~kPx3Shown;
            }
}

// ---- what it does ----

const MATRIX &Actor::joint(const char *name) const {
    return *paxPx3ModelGetLw(model, joint_number(model, name));
}

Metres Actor::on(const char *name, Metres offset) const {
    VECTOR place;
    sceVu0ApplyMatrix(place, joint(name), in_game(offset));
    return in_metres(place);
}

Metres Actor::chest() const {
    return on("aim", {0, 2, 0});
}

void Actor::fly() {
    constexpr int kCrouch = 11,
                  kFeetOut = 2; // So many pictures come before it lifts off, and before it lands.
    const int now = ++flight.now;
    if (now == kCrouch) {
        flight.from = at;
        make_noise(SE_JUMP, at);
        raise_dust(at, 7);
    }
    if (now > kCrouch) {
        const float t = float(now - kCrouch) / float(flight.frames - kCrouch);
        at = flight.from + (flight.to - flight.from) * t;
        at.y = flight.height * 4 * t * (1 - t);
    }
    if (now == flight.frames - kFeetOut)
        play(WZ_LAND);
}

void Actor::move() {
    constexpr float kSteadiness = .25f, kSlide = .8f;  // parts, in a picture
    const float turn = army == Army::kQuir ? 8 : 1.6f; // degrees
    if (faced) {
        const Metres way = faced->at - at;
        const float off = std::remainder(std::atan2(way.x, way.z) / kRadiansInDegree - heading, 360.f);
        heading += std::clamp(off / 4, -turn, turn);
    }
    VECTOR step;
    cr_Animation_pattern_get_root_diff_current(step, model);
    step.w = 0;
    sceVu0ApplyMatrix(step, model->baseCoord.coord, step);
    // A whole step aside would lead out of the street.
    const float part = playing == WZ_STEP_L || playing == WZ_STEP_R ? .33f : 1;
    at = at + in_metres(step) * (pace * part) + pushed;
    pushed = pushed * kSlide;
    at.y = 0;
    if (flight.now < flight.frames)
        fly();
    steady = steady + (at - steady) * kSteadiness;
    model->baseParam.trans = in_game(at);
    model->baseParam.rotate = {0, -heading * kRadiansInDegree, 0, 0};
    paxCrdUpdate(&model->baseCoord);
}

void Actor::shoot() {
    const Metres muzzle = on("muzzle");
    make_noise(army == Army::kQuir ? SE_BEAM : SE_CANNON, muzzle);
    if (mark)
        return send_round(army, muzzle, mark->at, [what = mark] { what->take_a_hit(); });
    if (target->hits_left || target->broken) {
        const Metres way = target->chest() - muzzle, armour = target->chest() - way * (4 / way.length());
        send_round(army, muzzle, armour, [armour, whom = target] {
            blast(armour, 5);
            whom->take_a_hit();
        });
        return;
    }
    // A miss lands beside where the other was, and not behind where it will be.
    constexpr float kBeside = 11, kShort = 14;
    side = -side;
    Metres ground = target->steady + Metres{side * kBeside, 0, kShort} + scatter(2);
    ground.y = 2;
    send_round(army, muzzle, ground, [ground] {
        blast(ground, 8);
        make_noise(SE_BLAST, ground);
    });
}

void Actor::follow_flags() {
    uint32_t all[4];
    cr_Animation_pattern_getflag_int4(model, all);
    const uint32_t raised = all[0] & ~flags;
    flags = all[0];
    const bool walks = playing == WZ_WALK || playing == WZ_RUN;
    for (const auto &[flag, ankle] : {std::pair{WZF_FOOT_R, "ankle.r"}, {WZF_FOOT_L, "ankle.l"}})
        if (walks && raised >> flag & 1) {
            make_noise(SE_STEP, at);
            raise_dust(on(ankle), 2.4f);
            shake_camera(at, army == Army::kVorx ? 3 : 1);
        }
    if (raised >> WZF_LAND & 1) {
        make_noise(SE_LAND, at);
        raise_dust(at, 9);
        shake_camera(at, 14);
    }
    if (raised >> WZF_DOWN & 1 && playing != WZ_RISE)
        make_noise(SE_FALL, at);
    if (raised >> WZF_SHOT & 1 && (target || mark))
        shoot();
}

void Actor::act() {
    point_before = along_blade(1);
    if (cr_Animation_pattern_get_stat(model) == CR_ENDED && !broken && playing != WZ_FALL)
        play(playing == WZ_JUMP ? WZ_FLIGHT : weapon_set() + WZ_STAND);
    move();
    const float radians = heading * kRadiansInDegree;
    const Metres ahead = at + Metres{500 * std::sin(radians), 10, 500 * std::cos(radians)};
    const VECTOR enemy = in_game(mark ? mark->at : target ? target->chest() : ahead);
    cr_Animation_set_shoot_target_position(model, enemy);
    cr_Animation_set_headOn_target_position(model, enemy);
    cr_Animation_pattern_update_frame(model, pace);
    follow_flags();
    if (broken)
        smoulder(chest());
}

// ---- how it looks ----

bool Actor::has_blade() const {
    return army == Army::kQuir && weapon_set();
}

Metres Actor::along_blade(float part) const {
    constexpr float kLength = 10;
    return on("hand.r", {0, -.7f, part * kLength});
}

void Actor::draw_blade() const {
    constexpr float kSwing = 3; // From so many metres in a picture on, its point leaves a trace.
    const Metres fist = along_blade(0), point = along_blade(1);
    const float above_ground = point.y < 0 ? fist.y / (fist.y - point.y) : 1;
    draw_prop("flame", fist, (point - fist) * above_ground, .8f, kQuirBeam);
    if ((point - point_before).length() > kSwing && above_ground == 1)
        draw_prop("streak", point_before, point - point_before, .6f, kWhiteHot);
}

void Actor::burn() const {
    for (const char *nozzle : {"thruster.l", "thruster.r"}) {
        const Metres from = on(nozzle, {0, -1, 0}), way = on(nozzle, {0, -2, 0}) - from;
        const float flicker = flight.now % 2 ? 8 : 6.5f;
        draw_prop("flame", from, way * flicker, 1.3f, army == Army::kQuir ? kQuirGlow : kVorxGlow);
    }
}

void Actor::draw() const {
    for (int i = 0; i < model->nObj; i++) {
        MATRIX lw;
        paxCrdGetLw(model->pObj[i].pCrd, &lw);
        draw_with_shadow(model->pObj[i], lw);
    }
    if (flags >> WZF_THRUST & 1)
        burn();
    if (has_blade())
        draw_blade();
}
