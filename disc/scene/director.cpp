// From a screenplay to a scene's files. The dummy's joints are: 0, which stays at the world's origin for the
// actors; those of the props; then the eye, what it looks at, and one for each blast.
#include "disc/scene/acting.h"
#include "disc/shape/model.h"
#include "disc/sound/speech.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/unit_types.h"
#include "prg/ima/ptn_game.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <optional>

namespace {

constexpr double kLineBegins = .8, kLettersInSecond = 13.5, kAngleOfView = 45;
constexpr int kFadeOut = 12; // frames for which all goes on after the dummy's pattern has ended

int frame_of(double seconds) {
    return int(std::lround(seconds * kSceneRate));
}

class Production {
public:
    Production(const STAGE &stage, const SCENE &scene, const Screenplay &play)
        : stage(stage), scene(scene), play(play),
          line(*std::ranges::find(kLines, kLines + kLineCount, scene.stream, &Line::stream)) {
        double seconds = 0;
        for (const Shot &shot : play.shots)
            seconds += shot.seconds;
        frames =
            frame_of(std::max(seconds, 2 * kLineBegins + double(std::strlen(line.text)) / kLettersInSecond));
        for (const SCENE_PROP &prop : scene.props)
            eye = std::max(eye, prop.joint + 1);
    }

    Bytes model() const;
    Bytes motions();
    Bytes patterns() const;
    Bytes stream();
    const Acting &acting(int slot, int variant = 0);

private:
    const Location &location() { return field ? *field : field.emplace(stage.number); }
    Spot member(int object, int rank, int frame);
    Spot spot(const Subject &subject, int frame);
    void film(const Shot &shot, int first, int last, KeyCurve &eyes, KeyCurve &aims);
    int blast_joint(size_t blast) const { return eye + 2 + int(blast); }

    const STAGE &stage;
    const SCENE &scene;
    const Screenplay &play;
    const Line &line;
    int frames, eye = 1;
    std::optional<Location> field;
    std::map<int, Acting> actings;
};

// `variant` is the set of weapons, which the last letter of a type's name counts.
const Acting &Production::acting(int slot, int variant) {
    if (!actings.contains(slot)) {
        const auto role = std::ranges::find(play.roles, slot, &Role::slot);
        if (role == play.roles.end())
            refuse("%s has no role for slot %d", scene.name, slot);
        std::string type = GmWzInfo[stage.missions[0].cast.slot[size_t(slot)].type].name;
        type.back() = char(type.back() + variant);
        actings[slot] = act(*role, type, location(), frames + kFadeOut);
    }
    return actings[slot];
}

// What flies keeps a straight line, and the rest follows the ground.
Spot Production::member(int object, int rank, int frame) {
    const auto group = std::ranges::find(play.groups, object, &Group::object);
    if (group == play.groups.end() || !std::ranges::count(scene.props, object, &SCENE_PROP::object))
        refuse("%s: record and screenplay differ about object %d", scene.name, object);
    const Vec way = group->to - group->from;
    const double heading = std::atan2(way.x, way.z) / kDegree, part = double(frame) / frames;
    const double row = (rank + 1) / 2 * group->apart;
    const Vec off = headed({rank % 2 ? -row * .7 : row * .7, 0, -row}, heading);
    if (group->from.y == 0)
        return {location().over_ground(group->from + way * part + off), heading};
    const Vec from = location().over_ground(group->from), to = location().over_ground(group->to);
    return {from + (to - from) * part + off, heading};
}

Spot Production::spot(const Subject &subject, int frame) {
    if (subject.kind == Subject::kMachine)
        return acting(subject.number).way[size_t(frame)];
    if (subject.kind == Subject::kGroup)
        return member(subject.number, 0, frame);
    return {location().over_ground(subject.at), 0};
}

void Production::film(const Shot &shot, int first, int last, KeyCurve &eyes, KeyCurve &aims) {
    constexpr int kSmoothed = 10, kChecks = 8;
    constexpr double kLeastHeight = 45, kElbowRoom = 35;
    const double heading = spot(shot.subject, (first + last) / 2).heading;
    // The camera doesn't take part in the jolts of a gait.
    const auto middle = [&](int frame) {
        Vec sum = {};
        for (int i = -kSmoothed; i <= kSmoothed; i++)
            sum = sum + spot(shot.subject, std::clamp(frame + i, 0, frames + kFadeOut)).at;
        return sum * (1. / (2 * kSmoothed + 1));
    };
    const auto aim_at = [&](int frame) { return middle(frame) + Vec{0, shot.aim, 0}; };
    const auto eye_at = [&](int frame, const Stand &change) {
        const double part = double(frame - first) / (last - first);
        const Vec off = {0, std::lerp(shot.from.high, shot.to.high, part) + change.high,
                         std::lerp(shot.from.far, shot.to.far, part) * change.far};
        Vec at = middle(frame) +
                 headed(off, heading + std::lerp(shot.from.bearing, shot.to.bearing, part) + change.bearing);
        at.y = std::max(at.y, location().over_ground({at.x, kLeastHeight, at.z}).y);
        return at;
    };
    const auto sees = [&](const Stand &change) {
        for (int i = 0; i <= kChecks; i++) {
            const int frame = first + (last - first) * i / kChecks;
            const Vec at = eye_at(frame, change), aim = aim_at(frame);
            if (!location().is_free(at, at - Vec{0, kElbowRoom, 0})) // or water is cut off by the near plane
                return false;
            // A place is mostly a building, which may well be seen.
            const Vec end = shot.subject.kind == Subject::kPlace ? at + (aim - at) * .4 : aim;
            for (const double side : {-kElbowRoom, kElbowRoom}) {
                const Vec aside = headed({side, 0, 0}, std::atan2(aim.x - at.x, aim.z - at.z) / kDegree);
                if (!location().is_free(at + aside, end) || !location().is_free(at, at + aside))
                    return false;
            }
        }
        return true;
    };
    const auto least_change = [&]() -> Stand {
        for (const double most : {40, 180})
            for (const auto &[far, high] : {std::pair{1., 0.}, {.75, 0.}, {1., 150.}, {.6, 250.}, {.8, 600.}})
                for (double round = 0; round <= most; round += 10)
                    for (const double side : {round, -round})
                        if (sees({side, far, high}))
                            return {side, far, high};
        refuse("%s: the camera finds no view in frame %d", scene.name, first);
    };
    const Stand change = least_change();
    for (int frame = first; frame <= last; frame++) {
        eyes.keys.push_back(place_key(eye_at(frame, change), frame));
        aims.keys.push_back(place_key(aim_at(frame), frame));
    }
}

Bytes Production::model() const {
    Px3Model dummy = {scene.name, {}, {}, {}};
    const MATRIX origin = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    for (int joint = 0; joint < blast_joint(play.blasts.size()); joint++)
        dummy.joints.push_back({"joint " + std::to_string(joint), -1, origin});
    return px3_file(dummy);
}

Bytes Production::motions() {
    const int end = frames + kFadeOut;
    Action action = {0, float(end), {{0, CR_ATTR_TRANSLATE, {{}}}, {0, CR_ATTR_ROTATE, {{}}}}, {}};
    std::map<int, int> ranks;
    for (const SCENE_PROP &prop : scene.props) {
        const int rank = ranks[prop.object]++;
        KeyCurve place = {prop.joint, CR_ATTR_TRANSLATE, {}};
        for (int frame = 0; frame < end + kFadeOut; frame += kFadeOut)
            place.keys.push_back(place_key(member(prop.object, rank, frame).at, frame));
        action.curves.push_back(place);
        action.curves.push_back(
            {prop.joint, CR_ATTR_ROTATE, {heading_key(member(prop.object, rank, 0).heading, 0)}});
    }
    KeyCurve eyes = {eye, CR_ATTR_TRANSLATE, {}}, aims = {eye + 1, CR_ATTR_TRANSLATE, {}};
    int first = 0;
    for (const Shot &shot : play.shots) {
        const int last = &shot == &play.shots.back() ? end : first + frame_of(shot.seconds) - 1;
        film(shot, first, last, eyes, aims);
        first = last + 1;
    }
    action.curves.push_back(eyes);
    action.curves.push_back(aims);
    for (size_t i = 0; i < play.blasts.size(); i++) {
        const Blast &blast = play.blasts[i];
        const Spot on = spot(blast.subject, frame_of(blast.second));
        action.curves.push_back(
            {blast_joint(i), CR_ATTR_TRANSLATE, {place_key(on.at + headed(blast.off, on.heading), 0)}});
    }
    return cra_file({action, {0, float(end), {}, {}}});
}

Bytes Production::patterns() const {
    constexpr int kListOf[] = {PTCL_EXPLOSION, PTCL_WATER_BLAST, PTCL_DUST_CLOUD}; // by Blast::kind
    constexpr int kBetweenCutIns = 45;
    constexpr float kGreatBlast = 3; // times as large, on a ship
    std::vector<CR_PTN_EXTRA> extras = {{.f = {float(kAngleOfView)}}};
    Timeline events = {{0, PTN_PLAY, 0, 0},
                       {0, PTN_CAMERA_SET, 0, 0},
                       {0, PTN_CAMERA_ANGLE, 0, 0},
                       {0, PTN_CAMERA_DMY_SUPER, eye, 0},
                       {0, PTN_CAMERA_DMY_TARGET, eye + 1, 0}};
    for (const _MK_EFF_CUT_IN &cut : cut_in) {
        const auto &[of_stage, of_scene, number, file] = cut;
        const uint32_t rank = uint32_t(file) - scene.first_cut_in;
        if (rank >= scene.cut_ins)
            continue;
        events.push_back(
            {frame_of(kLineBegins) + int(rank) * kBetweenCutIns, PTN_CUTIN_START, int(extras.size()), 0});
        extras.push_back({.i = {of_stage, of_scene, number}});
    }
    // A scene that has pictures and no cut-ins shows them on the white overlay.
    if (scene.portraits && !scene.cut_ins)
        for (const int type : {PTN_SORENNA_OPEN, PTN_SORENNA_CLOSE})
            events.push_back({frame_of(play.shots[0].seconds), type, 0, 0});
    for (size_t i = 0; i < play.blasts.size(); i++) {
        const auto *const list = std::ranges::find(make_explosion_table, kListOf[play.blasts[i].kind]);
        const int frame = frame_of(play.blasts[i].second);
        events.insert(events.end(), {{frame, PTN_EXPLOSION_OPEN, 0, 0},
                                     {frame, PTN_EXPLOSION_ID, int(list - make_explosion_table), 0},
                                     {frame, PTN_EFF_SUPER, blast_joint(i), 0},
                                     {frame, PTN_EFF_ADJUST_SCALE, int(extras.size()), 0},
                                     {frame, PTN_EXPLOSION_CLOSE, 0, 0}});
        const float more = play.blasts[i].subject.kind == Subject::kGroup ? kGreatBlast - 1 : 0;
        extras.push_back({.f = {more, more, more}});
    }
    std::ranges::stable_sort(events, {}, &CR_PTN_EVENT::frame);
    events.push_back({frames, PTN_END, 0, 0});
    Bytes file = ptn_file({events}); // which ends with the head of the extra block
    const auto *const bytes = reinterpret_cast<const uint8_t *>(extras.data());
    file.insert(file.end(), bytes, bytes + extras.size() * sizeof(CR_PTN_EXTRA));
    return file;
}

// Sound effects are mute in most scenes, so the stream has the noises too.
Bytes Production::stream() {
    constexpr double kChords[][4] = {{0, 7, 14, 19}, {0, 6, 12, 15}, {0, 7, 16, 23}}; // by Mood, in semitones
    constexpr double kRoot = 73.4;
    const double seconds = double(frames) / kSceneRate;
    const Wave voice = later(speech(line.speaker, line.text).wave, kLineBegins);
    if (double(voice.size()) / rate > seconds)
        refuse("the line of %s needs %.1f seconds, and has %.1f", scene.name, double(voice.size()) / rate,
               seconds);
    const Curve swell = {{0, 0}, {1.5, 1}, {seconds - 1.5, 1}, {seconds, 0}};
    Wave chord;
    for (const double step : kChords[play.mood])
        chord = chord + saw(seconds, kRoot * std::exp2(step / 12));
    Wave all = voice + levelled(shaped(low(chord, 520), swell), -29);
    if (!play.groups.empty())
        all = all + levelled(shaped(low(noise(seconds), 300), swell), -29);
    const Wave thud =
        levelled(shaped(sine(.3, {{0, 90}, {.3, 40}}) + low(noise(.3), 500), {{0, 1}, {.3, .01}}), -28);
    for (const Role &role : play.roles)
        for (const int frame : acting(role.slot).footfalls)
            if (frame < frames)
                all = all + later(thud, double(frame) / kSceneRate);
    const Wave boom = levelled(shaped(low(noise(1.6), {{0, 1800}, {1.6, 90}}), {{0, 1}, {1.6, .01}}), -19);
    for (const Blast &blast : play.blasts)
        all = all + later(boom, blast.second);
    return opus(finished(levelled(all, loudness(voice))), 1, 40000);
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
            Production production(*stage, scene, *play);
            if (stream == scene.stream)
                return production.stream();
            switch (file - scene.dummy) {
            case kDummyCra:
                return production.motions();
            case kDummyPtn:
                return production.patterns();
            case kDummyPx3:
                return production.model();
            case kDummyXts:
                return model_textures(scene.name);
            }
            for (const SCENE_ACTOR &actor : scene.actors)
                for (int variant = 0; variant < int(std::size(actor.motions)); variant++) {
                    const uint32_t motions = actor.motions[variant];
                    if (!motions || (file != motions && file != motions + 1))
                        continue;
                    const Acting &acting = production.acting(actor.slot, variant);
                    return file == motions ? cra_file(acting.actions) : ptn_file({acting.events});
                }
        }
    refuse("no scene has this file");
}
