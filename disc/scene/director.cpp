// From a screenplay to a scene's files. The dummy's joint 0 stays at the world's origin, and the actors and
// most effects hang on it. After the props' joints come the eye, what it looks at, a shadow for each actor,
// and a muzzle for each round that no machine fires.
#include "disc/scene/portraits.h"
#include "disc/scene/staging.h"
#include "disc/shape/model.h"
#include "disc/units/remains.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/machines/records.h"
#include "prg/ima/ptn_game.h"
#include <algorithm>
#include <numbers>
#include <utility>

namespace {

// The one pattern of a file. Its events may be added in any order, but those of one frame keep theirs.
class Pattern {
public:
    explicit Pattern(Timeline events = {}) : events(std::move(events)) {}

    void add(int frame, int type, int id = 0, int end = 0) { events.push_back({frame, type, id, end}); }
    void add(int frame, int type, CR_PTN_EXTRA values) {
        add(frame, type, int(extras.size()));
        extras.push_back(values);
    }
    void add(int frame, int type, Vec v, double w = 0) {
        add(frame, type, CR_PTN_EXTRA{.f = {float(v.x), float(v.y), float(v.z), float(w)}});
    }
    void add_place(int frame, int type, Vec at) { add(frame, type, Vec{at.x, -at.y, at.z}); }

    // At a place under a joint. Those that the game has as explosions stand upright, like its own.
    void add_particles(int frame, MK_PARTICLES list, double size, int joint, Vec at = {}) {
        const int *const explosion = std::ranges::find(make_explosion_table, list);
        const bool is_one = explosion != std::end(make_explosion_table);
        add(frame, is_one ? PTN_EXPLOSION_OPEN : PTN_PARTICLE_OPEN);
        add(frame, is_one ? PTN_EXPLOSION_ID : PTN_PARTICLE_ID,
            is_one ? int(explosion - make_explosion_table) : list);
        add(frame, PTN_EFF_SUPER, joint);
        add_place(frame, PTN_EFF_ADJUST_TRANSLATE, at);
        add(frame, PTN_EFF_ADJUST_SCALE, Vec{1, 1, 1} * (size - 1));
        add(frame, is_one ? PTN_EXPLOSION_CLOSE : PTN_PARTICLE_CLOSE);
    }

    // Every weapon knows its own sort of bullet, so one event fires them all.
    void add_round(const Round &round, int joint) {
        add_place(round.frame, PTN_EFF_TARGET_POS, round.to);
        add(round.frame, PTN_BEAMRIFLE_FIRE, round.weapon, joint);
    }

    Bytes file(int frames) {
        std::erase_if(events, [=](const CR_PTN_EVENT &e) { return e.frame >= frames; });
        std::ranges::stable_sort(events, {}, &CR_PTN_EVENT::frame);
        add(frames, PTN_END);
        Bytes bytes = ptn_file({events}); // It ends with the head of the extra block.
        const auto *const more = reinterpret_cast<const uint8_t *>(extras.data());
        bytes.insert(bytes.end(), more, more + extras.size() * sizeof(CR_PTN_EXTRA));
        return bytes;
    }

private:
    Timeline events;
    std::vector<CR_PTN_EXTRA> extras;
};

// ---- an actor ----

// A machine's first pair of burners, where the game has them in a battle.
struct Thrusters {
    WZ_MODEL model;
    MK_PART part;
    int joints[2];
    Vec at;       // The second one is mirrored.
    double pitch; // degrees
};
constexpr std::array<Thrusters, kMachines> kThrusters = [] {
    constexpr double kDegrees = 180 / std::numbers::pi;
    std::array<Thrusters, kMachines> rows = {};
    for (size_t i = 0; i < kMachines; i++) {
        const auto flame =
            std::ranges::find_if(kRecords[i]->flames, [](const FLAME &f) { return f.on[0].joint >= 0; });
        const int right = flame->on[0].joint, left = flame->on[1].joint;
        rows[i] = {kRecords[i]->body.model,
                   flame->part,
                   {right, left < 0 ? right : left},
                   {flame->trans.x, flame->trans.y, flame->trans.z},
                   flame->rotate.x * kDegrees};
    }
    return rows;
}();

// Each flame is a burner of its own, because one that is still flaring up can't be put out.
void add_flames(Pattern &pattern, const Acting &acting, const WZ_MACHINE &machine, int frames) {
    constexpr int kFlaring = 20; // frames
    const auto own = std::ranges::find(kThrusters, machine.model, &Thrusters::model);
    for (int frame = 0, number = 0; frame < frames; frame++) {
        if (!acting.raises(WZF_THRUST, frame))
            continue;
        int out = frame + kFlaring;
        while (out < frames && acting.has(WZF_THRUST, out))
            out++;
        pattern.add(frame, PTN_BURNER_ROTATE, Vec{own->pitch, 0, 0});
        for (const int side : {0, 1}) {
            pattern.add(frame, PTN_BURNER_TRANSLATE,
                        Vec{side ? -own->at.x : own->at.x, own->at.y, own->at.z});
            pattern.add(frame, PTN_BURNER_SINGLE_START,
                        CR_PTN_EXTRA{.i = {number, own->joints[side], own->part}});
            pattern.add(frame, PTN_BURNER_SINGLE_SHOW, number);
            pattern.add(out, PTN_BURNER_SINGLE_HIDE, number++);
        }
        frame = out;
    }
}

// VORX's machines look through a lamp that slides in its slit. It hangs where it does in a battle, which
// isn't always the joint of the event.
void add_lamp(Pattern &pattern, const WZ_RECORD &record) {
    if (record.lamp.joint < 0)
        return;
    pattern.add(0, PTN_VISLENT_MACHINE_OPEN + record.lamp_event.event);
    pattern.add(0, PTN_EFF_SUPER, record.lamp.joint);
    pattern.add(0, PTN_VISLENT_CLOSE);
}

void add_glint(Pattern &pattern, const WZ_RECORD &record, int frame) {
    constexpr double kRises = .3, kBrightest = 2, kFalls = .12, kScale = 1.5, kBefore = 6;
    pattern.add(frame, PTN_TAVEYES_OPEN);
    if (const LAMP &lamp = record.lamp; lamp.joint >= 0) {
        pattern.add(frame, PTN_EFF_SUPER, lamp.joint);
        pattern.add(frame, PTN_EFF_ADJUST_TRANSLATE, Vec{lamp.trans.x, lamp.trans.y, lamp.trans.z - kBefore});
    }
    pattern.add(frame, PTN_EFF_ADJUST_SCALE, Vec{1, 1, 1} * (kScale - 1));
    pattern.add(frame, PTN_TAVEYES_ADD, Vec{kRises, 0, 0});
    pattern.add(frame, PTN_TAVEYES_MAX, Vec{kBrightest, 0, 0});
    pattern.add(frame, PTN_TAVEYES_SUB, Vec{kFalls, 0, 0});
    pattern.add(frame, PTN_TAVEYES_MIN, Vec{});
    pattern.add(frame, PTN_TAVEYES_MINFRM, 0);
    pattern.add(frame, PTN_TAVEYES_CLOSE);
}

Bytes actors_patterns(const Staging &staging, int slot) {
    const Acting &acting = staging.actings.at(slot);
    const WZ_MACHINE &machine = *staging.type_of(slot).machine;
    const WZ_RECORD &record = **std::ranges::find(kRecords, machine.model,
                                                  [](const WZ_RECORD *known) { return known->body.model; });
    Pattern pattern(acting.events);
    add_flames(pattern, acting, machine, staging.frames);
    add_lamp(pattern, record);
    for (const Glint &glint : staging.play.glints)
        if (glint.slot == slot)
            add_glint(pattern, record, frame_of(glint.second));
    for (const Round &round : staging.rounds)
        if (round.slot == slot)
            pattern.add_round(round, GmWzMuzzle(machine, round.weapon).joint);
    if (const auto &lit = staging.play.saber; lit && slot == kPlayerSlot) {
        pattern.add(frame_of(lit->from), PTN_BEAMSABER_SHOW);
        pattern.add(frame_of(lit->until), PTN_BEAMSABER_HIDE);
    }
    return pattern.file(staging.frames + kFadeOut);
}

// ---- the dummy ----

struct Joints {
    int eye = 1, aim, first_shadow, first_muzzle, wreck, count;

    explicit Joints(const Staging &staging) {
        for (const SCENE_PROP &prop : staging.scene.props)
            eye = std::max(eye, prop.joint + 1);
        aim = eye + 1;
        first_shadow = aim + 1;
        first_muzzle = first_shadow + int(staging.actings.size());
        wreck = first_muzzle + int(std::ranges::count(staging.rounds, -1, &Round::slot));
        count = wreck + (staging.play.wreck ? 2 : 0); // the second one is its lamp's
    }
};

// As dark as what stands on the field casts them, which the stage's record says for the patches of a
// machine's parts.
Px3Object shadow(int joint, const Staging &staging, int slot) {
    constexpr double kOverlaps = 2.5; // so many patches lie over one another where they add up
    const ISH_SHADOW &shade = staging.stage.field.db_shadow;
    const auto darkness = uint8_t(shade.blend[2] == 1 ? shade.a : shade.a * kOverlaps);
    const auto at = [&](Vec v) {
        return Px3Corner{float(v.x), 0, float(v.z), 0, -1, 0, {0, 0, 0, darkness}};
    };
    Px3Object object = {"shadow " + std::to_string(joint), joint, {}, {}};
    for (const Ring &strip : shadow_of(staging, slot))
        for (const size_t i : {2, 3})
            object.translucent.push_back({{at(strip[0]), at(strip[i - 1]), at(strip[i])}, 0, true});
    return object;
}

std::vector<Px3Object> wreck(int joint) {
    const Remains remains = remains_of_heb();
    Model model = {"wreck", {{"hull", "", {}}, {"lamp", "", {}}}, {}};
    model.add("hull", "hull", remains.hull).add("lamp", "lamp", remains.lamp);
    std::vector<Px3Object> objects = game_model(model).objects;
    for (Px3Object &object : objects)
        object.joint += joint;
    return objects;
}

Bytes dummys_model(const Staging &staging) {
    Px3Model dummy = {staging.scene.name, {staging.scene.name}, {}, {}};
    const MATRIX origin = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    for (int joint = 0; joint < Joints(staging).count; joint++)
        dummy.joints.push_back({"joint " + std::to_string(joint), -1, origin});
    for (int joint = Joints(staging).first_shadow; const auto &[slot, acting] : staging.actings)
        dummy.objects.push_back(shadow(joint++, staging, slot));
    if (staging.play.wreck)
        std::ranges::move(wreck(Joints(staging).wreck), std::back_inserter(dummy.objects));
    return px3_file(dummy);
}

// What isn't to be seen waits deep under the ground.
constexpr Vec kAway = {0, -100000, 0};

// It lies a little above the ground, and slopes with it. A machine that flies casts it further away.
void add_shadow(Action &action, const Staging &staging, const Acting &acting, int joint) {
    constexpr double kAbove = 5, kSpan = 80;
    const Location &location = staging.location;
    const Vec light = sunlight(staging);
    KeyCurve place = {joint, CR_ATTR_TRANSLATE, {}}, turn = {joint, CR_ATTR_ROTATE, {}};
    for (int frame = 0; frame <= int(action.end); frame++) {
        const Vec machine = acting.way[size_t(frame)].at;
        const double high = std::max(machine.y - location.ground(machine.x, machine.z), 0.);
        const Vec at = machine - light * (high / light.y), below = location.over_ground({at.x, kAbove, at.z});
        const auto slope = [&](double x, double z) {
            return std::atan2(location.ground(at.x + x, at.z + z) - location.ground(at.x - x, at.z - z),
                              2 * kSpan) /
                   kDegree;
        };
        place.keys.push_back(
            place_key(machine.y < below.y - kSpan || location.water(machine) ? kAway : below, frame));
        turn.keys.push_back(turn_key({slope(0, kSpan), 0, -slope(kSpan, 0)}, frame));
    }
    action.curves.insert(action.curves.end(), {place, turn});
}

void add_prop(Action &action, const Staging &staging, const SCENE_PROP &prop, int rank) {
    const Group &group = staging.group(prop.object);
    KeyCurve place = {prop.joint, CR_ATTR_TRANSLATE, {}}, turn = {prop.joint, CR_ATTR_ROTATE, {}, kZXY};
    for (int frame = 0; frame <= int(action.end); frame++) {
        const bool seen = frame >= frame_of(group.seen.from) && frame < frame_of(group.seen.until);
        place.keys.push_back(place_key(seen ? staging.member(group, rank, frame).at : kAway, frame));
        turn.keys.push_back(turn_key(staging.attitude(group, frame), frame));
    }
    action.curves.insert(action.curves.end(), {place, turn});
}

// Its lamp is on in most of these beats, and sinks into the ground for the others.
void add_wreck(Action &action, const Staging &staging, int joint) {
    constexpr int kBeat = 3; // frames
    constexpr std::string_view kShines = "111111111101111111011011111111110100111111111";
    const Wreck &wreck = *staging.play.wreck;
    const Vec at = staging.location.over_ground(wreck.at);
    KeyCurve lamp = {joint + 1, CR_ATTR_TRANSLATE, {}};
    for (int frame = 0; frame <= int(action.end); frame++)
        lamp.keys.push_back(
            place_key(kShines[size_t(frame / kBeat) % kShines.size()] == '1' ? at : kAway, frame));
    action.curves.push_back({joint, CR_ATTR_TRANSLATE, {place_key(at, 0)}});
    action.curves.push_back(lamp);
    for (const int each : {joint, joint + 1})
        action.curves.push_back({each, CR_ATTR_ROTATE, {turn_key({0, wreck.heading, 0}, 0)}});
}

Bytes dummys_motions(const Staging &staging) {
    const Joints joints(staging);
    const auto end = float(staging.frames + kFadeOut);
    Action action = {0, end, {{0, CR_ATTR_TRANSLATE, {{}}}, {0, CR_ATTR_ROTATE, {{}}}}, {}};
    std::map<int, int> ranks;
    for (const SCENE_PROP &prop : staging.scene.props)
        add_prop(action, staging, prop, ranks[prop.object]++);
    for (int joint = joints.first_shadow; const auto &[slot, acting] : staging.actings)
        add_shadow(action, staging, acting, joint++);
    KeyCurve eyes = {joints.eye, CR_ATTR_TRANSLATE, {}}, aims = {joints.aim, CR_ATTR_TRANSLATE, {}};
    for (int frame = 0; const Viewpoint &view : film(staging)) {
        eyes.keys.push_back(place_key(view.eye, frame));
        aims.keys.push_back(place_key(view.aim, frame++));
    }
    action.curves.insert(action.curves.end(), {eyes, aims});
    for (int muzzle = joints.first_muzzle; const Round &round : staging.rounds)
        if (round.slot < 0)
            action.curves.push_back({muzzle++, CR_ATTR_TRANSLATE, {place_key(round.from, 0)}});
    if (staging.play.wreck)
        add_wreck(action, staging, joints.wreck);
    return cra_file({action, {0, end, {}, {}}});
}

// An event takes place a picture before its frame's pose is seen. A new lens has to wait for the cut that it
// belongs to, and so has a portrait.
void add_camera(Pattern &pattern, const Staging &staging, const Joints &joints) {
    pattern.add(0, PTN_CAMERA_SET);
    pattern.add(0, PTN_CAMERA_DMY_SUPER, joints.eye);
    pattern.add(0, PTN_CAMERA_DMY_TARGET, joints.aim);
    for (double from = 0; const Shot &shot : staging.play.shots) {
        const int frame = frame_of(std::exchange(from, shot.until));
        const int end = &shot == &staging.play.shots.back() ? staging.frames : frame_of(shot.until);
        const int cut = frame ? frame + 1 : 0;
        pattern.add(cut, PTN_CAMERA_ANGLE, Vec{shot.lens, 0, 0});
        if (shot.zooms_to)
            pattern.add(cut, PTN_CAMERA_ZOOM, Vec{*shot.zooms_to, double(end - frame), kSoftly});
    }
}

void add_portraits(Pattern &pattern, const Staging &staging) {
    const Dialogue said = dialogue(staging.lines);
    for (const auto &[number, second] : staging.play.portraits) {
        if (uint32_t(number) > staging.scene.cut_ins)
            refuse("%s has no cut-in %d", staging.scene.name, number);
        const _MK_EFF_CUT_IN &cut = *std::ranges::find(
            cut_in, staging.scene.first_cut_in + uint32_t(number - 1), &_MK_EFF_CUT_IN::load_item);
        const Dialogue::Turn *const turn = turn_in(said, cut);
        const int frame = frame_of(turn ? staging.play.line + turn->from : second);
        pattern.add(frame + 1, PTN_CUTIN_START, CR_PTN_EXTRA{.i = {cut.stage, cut.scene, cut.cutnum}});
    }
}

// White and picture come and go quickly, so that the whole takes three seconds.
void add_overlay(Pattern &pattern, int frame) {
    constexpr Vec kSpeed = {11, 0, 0}; // of 128, in a frame
    constexpr int kStays = 42;         // frames
    pattern.add(frame, PTN_SORENNA_OPEN);
    for (const int fade :
         {PTN_SORENNA_SCR_WOUT, PTN_SORENNA_BASE_FI, PTN_SORENNA_BASE_WOUT, PTN_SORENNA_SCR_FI})
        pattern.add(frame, fade, kSpeed);
    pattern.add(frame, PTN_SORENNA_WAIT, kStays);
    pattern.add(frame, PTN_SORENNA_CLOSE);
}

// The field's second light in a scene that has glows. In every shot it comes from above, behind the camera's
// left shoulder. Choosing a light darkens it, so this is said again whenever another one has been chosen.
// Lights are seen two pictures after their event, when the next frame's pose is.
void set_second_light(Pattern &pattern, const Staging &staging, const std::vector<Viewpoint> &views,
                      int frame) {
    constexpr int kSecondLight = 1;
    constexpr Vec kShines = {.45, -.65, .6};
    const Viewpoint &view = views[std::min(size_t(frame) + 1, views.size() - 1)];
    Vec colour = {};
    for (const Glow &glow : staging.play.glows) {
        const double part = (frame - frame_of(glow.second)) / std::max(glow.takes * kSceneRate, 1.);
        colour = colour + (glow.colour - colour) * std::clamp(part, 0., 1.);
    }
    pattern.add(frame, PTN_LIGHT_DIRECTIONAL, kSecondLight);
    pattern.add_place(frame, PTN_LIGHT_DIR, headed(unit(kShines), heading_of(view.aim - view.eye)));
    pattern.add(frame, PTN_LIGHT_COL, colour);
}

// Fire lights the ground and whoever stands near. So large is what burns in each list, at size 1.
constexpr struct {
    MK_PARTICLES list;
    double radius;
} kFires[] = {
    {PTCL_EXPLOSION, 100}, {PTCL_SMALL_EXPLOSION, 42}, {PTCL_FIREBALL, 20},
    {PTCL_BLAST, 20},      {PTCL_BLAST_FIRE, 19},      {PTCL_BLAST_SPARKS, 18},
};

// The lights hang on the dummy, and go out with it.
void add_lights(Pattern &pattern, const Staging &staging) {
    constexpr int kFades = 14;                       // frames
    constexpr double kShinesFull = 1.5, kAbove = .6; // by the fire's radius
    constexpr Vec kFire = {2.1, 1.5, .9};
    const std::vector<Viewpoint> views = film(staging);
    const bool glows = !staging.play.glows.empty();
    for (int frame = 0; const Shot &shot : staging.play.shots) {
        if (glows)
            set_second_light(pattern, staging, views, std::max(frame - 1, 0));
        frame = frame_of(shot.until);
    }
    for (const Glow &glow : staging.play.glows)
        pattern.add(frame_of(glow.second), PTN_LIGHT_COL_ANIM, glow.colour, frame_of(glow.takes));

    std::vector<Burst> bursts = staging.bursts;
    std::ranges::stable_sort(bursts, {}, &Burst::frame);
    int free_from[3] = {}; // the window's point lights
    for (const Burst &burst : bursts) {
        const auto fire =
            std::ranges::find(kFires, burst.list, &std::remove_cvref_t<decltype(*kFires)>::list);
        int *const light = std::ranges::min_element(free_from);
        if (fire == std::end(kFires) || burst.frame < *light || burst.frame >= staging.frames)
            continue;
        *light = burst.frame + kFades;
        const double radius = fire->radius * burst.size;
        pattern.add(burst.frame, PTN_LIGHT_POINT, int(light - free_from), 0);
        pattern.add_place(burst.frame, PTN_LIGHT_POS, burst.at + Vec{0, kAbove * radius, 0});
        pattern.add(burst.frame, PTN_LIGHT_DIST, Vec{kShinesFull * radius, 1, 0});
        pattern.add(burst.frame, PTN_LIGHT_COL, kFire);
        pattern.add(burst.frame, PTN_LIGHT_COL_ANIM, Vec{}, kFades);
        if (glows)
            set_second_light(pattern, staging, views, burst.frame);
    }
}

// The blast that ends a ship blurs the picture, as a near one does in a battle.
void add_blur(Pattern &pattern, const Staging &staging) {
    constexpr double kLeastSize = 4, kStrongest = 5;
    constexpr int kSlot = 0, kCopies = 8, kLasts = 24, kStep = 2; // frames
    const auto last = std::ranges::max_element(staging.bursts, {}, &Burst::size);
    if (last == staging.bursts.end() || last->list != PTCL_EXPLOSION || last->size < kLeastSize)
        return;
    pattern.add(last->frame, PTN_WIN_SET, kOverlayWindow);
    pattern.add(last->frame, PTN_BLUR_OPEN, kSlot);
    pattern.add(last->frame, PTN_WIN_SET, kWorldWindow);
    pattern.add(last->frame, PTN_BLUR_NBLUR, kCopies);
    for (int frame = 0; frame < kLasts; frame += kStep)
        pattern.add(last->frame + frame, PTN_BLUR_POWER,
                    Vec{kStrongest * (1 - double(frame) / kLasts), 0, 0});
    pattern.add(last->frame + kLasts, PTN_BLUR_STOP, kSlot, 0);
}

// The game's own shimmer ends when a scene begins.
void add_shimmer(Pattern &pattern, const Staging &staging) {
    constexpr int kSlot = 1;
    if (!staging.stage.effects.desert)
        return;
    pattern.add(0, PTN_WIN_SET, kOverlayWindow);
    pattern.add(0, PTN_HEATWAVE_OPEN, kSlot);
    pattern.add(0, PTN_WIN_SET, kWorldWindow);
}

void add_jets_flames(Pattern &pattern, const Staging &staging) {
    pattern.add(0, PTN_BURNER_SKIP_START, 1);
    for (int number = 0; const SCENE_PROP &prop : staging.scene.props)
        if (const double tail = staging.group(prop.object).tail) {
            pattern.add(0, PTN_BURNER_TRANSLATE, Vec{0, 0, -tail});
            pattern.add(0, PTN_BURNER_SINGLE_START,
                        CR_PTN_EXTRA{.i = {number++, prop.joint, PART_HUV_BURNER}});
        }
}

// What the machines' feet raise: dust, or water. One that hovers raises it for as long as it moves.
void add_footfalls(Pattern &pattern, const Staging &staging) {
    constexpr int kBetweenPuffs = 5; // frames
    for (const auto &[slot, acting] : staging.actings) {
        const bool hovers = staging.type_of(slot).machine->gait == WZG_HOVER;
        for (int frame = 1; frame < staging.frames; frame++) {
            const Vec at = acting.way[size_t(frame)].at;
            const bool lands = acting.raises(WZF_LAND, frame);
            const bool glides =
                hovers && frame % kBetweenPuffs == 0 && length(at - acting.way[size_t(frame - 1)].at) > 1;
            if (!lands && !glides && !acting.steps(frame))
                continue;
            if (const auto surface = staging.location.water(at))
                pattern.add_particles(frame, PTCL_SPLASH, lands ? 2 : .8, 0, {at.x, *surface, at.z});
            else
                pattern.add_particles(frame, lands ? PTCL_DUST_RING : PTCL_FOOT_DUST, lands ? 1.2 : 1.8, 0,
                                      at);
        }
    }
}

// Round whoever stands in water, moving or not, there is foam, and rings widen and fade.
void add_ripples(Pattern &pattern, const Staging &staging) {
    constexpr int kApart = 6;     // frames
    constexpr double kModel = 40; // the radius of the ring's model
    constexpr double kLegs = 30, kHull = 66;
    constexpr double kFoam = .17, kGoesRound = 7; // its size, and its degrees by a frame
    for (const auto &[slot, acting] : staging.actings) {
        const double radius = staging.type_of(slot).machine->gait == WZG_LEGS ? kLegs : kHull;
        for (int frame = 0; frame < staging.frames; frame += kApart) {
            const Vec at = acting.way[size_t(frame)].at;
            const std::optional<double> surface = staging.location.water(at);
            if (!surface || at.y > *surface)
                continue;
            const Vec middle = {at.x, *surface + 1, at.z};
            for (const double turn : {0, 120, 240})
                pattern.add_particles(frame, PTCL_SPLASH, kFoam, 0,
                                      middle + headed({0, 0, radius}, turn + kGoesRound * frame));
            if (frame % (2 * kApart))
                continue;
            const double size = radius / kModel;
            pattern.add(frame, PTN_EVENTOBJ_OPEN);
            pattern.add(frame, PTN_EVENTOBJ_ID, MODEL_RIPPLE);
            pattern.add(frame, PTN_EFF_SUPER, 0);
            pattern.add_place(frame, PTN_EFF_ADJUST_TRANSLATE, middle);
            pattern.add(frame, PTN_EVENTOBJ_SCLINIT, Vec{size, size, size});
            pattern.add(frame, PTN_EVENTOBJ_SCLSPD, Vec{.05, .05, .05});
            pattern.add(frame, PTN_EVENTOBJ_COL, Vec{1, 1, 1}, 1);
            pattern.add(frame, PTN_EVENTOBJ_SUBCOL, Vec{-.02, -.02, -.02}, -.02);
            pattern.add(frame, PTN_EVENTOBJ_CLOSE);
        }
    }
}

Bytes dummys_patterns(const Staging &staging) {
    const Joints joints(staging);
    Pattern pattern({{0, PTN_PLAY, 0, 0}});
    add_camera(pattern, staging, joints);
    add_portraits(pattern, staging);
    if (staging.play.overlay)
        add_overlay(pattern, frame_of(*staging.play.overlay));
    add_shimmer(pattern, staging);
    add_lights(pattern, staging);
    add_blur(pattern, staging);
    add_jets_flames(pattern, staging);
    add_footfalls(pattern, staging);
    add_ripples(pattern, staging);
    for (int muzzle = joints.first_muzzle; const Round &round : staging.rounds)
        if (round.slot < 0)
            pattern.add_round(round, muzzle++);
    for (const Burst &burst : staging.bursts)
        pattern.add_particles(burst.frame, burst.list, burst.size, 0, burst.at);
    return pattern.file(staging.frames);
}

// The number of a file, from the list of the disc's contents.
uint32_t file_number(const std::string &name) {
    const Bytes bytes = made_file("contents.txt");
    const std::string list(bytes.begin(), bytes.end());
    return uint32_t(std::ranges::count(list.substr(0, list.find("/" + name + "=")), '\n'));
}

} // namespace

Bytes direct(std::span<const Screenplay> screenplays, const std::string &name) {
    const uint32_t file = file_number(name);
    const int stream = name.ends_with(".OPUS") ? std::atoi(name.c_str() + 1) : -1;
    for (const STAGE *stage : GmStages)
        for (const SCENE &scene : stage->scenes) {
            const auto play = std::ranges::find(screenplays, std::string_view(scene.name), &Screenplay::name);
            if (play == screenplays.end())
                refuse("%s has no screenplay", scene.name);
            const auto staged = [&](int variant = 0) { return Staging(*stage, scene, *play, variant); };
            if (stream == scene.stream)
                return sound_stream(staged());
            switch (file - scene.dummy) {
            case kDummyCra:
                return dummys_motions(staged());
            case kDummyPtn:
                return dummys_patterns(staged());
            case kDummyPx3:
                return dummys_model(staged());
            case kDummyXts:
                return model_textures(scene.name);
            }
            for (const SCENE_ACTOR &actor : scene.actors)
                for (int variant = 0; variant < int(std::size(actor.motions)); variant++) {
                    const uint32_t motions = actor.motions[variant];
                    if (motions && file == motions)
                        return cra_file(staged(variant).actings.at(actor.slot).actions);
                    if (motions && file == motions + 1)
                        return actors_patterns(staged(variant), actor.slot);
                }
        }
    refuse("no scene has this file");
}
