// The sound of a cut-scene. The game's own effects are mute in most scenes, so the stream has them too,
// beside the spoken line and the music.
#include "disc/scene/staging.h"
#include <algorithm>

namespace {

// Noises give way to the voice, and the music lies under both.
constexpr double kVoiceLevel = .85, kNoiseLevel = .8, kMusicLevel = .3;

class Recording {
public:
    explicit Recording(const Staging &staging)
        : track(staging.stage.number), staging(staging), views(film(staging)) {}

    void add_machine(const Acting &acting);
    void add_engine(const Group &group);
    void add(int effect, int frame, Vec at, double full_within = 500);

    SoundTrack track;

private:
    double nearness(int frame, Vec at, double full_within) const {
        return std::min(1., full_within / length(at - views[size_t(frame)].eye));
    }

    const Staging &staging;
    const std::vector<Viewpoint> views;
};

void Recording::add(int effect, int frame, Vec at, double full_within) {
    constexpr double kFaintest = .08;
    if (frame >= staging.frames || nearness(frame, at, full_within) < kFaintest)
        return;
    const auto &[eye, aim] = views[size_t(frame)];
    const double right = std::sin((heading_of(at - eye) - heading_of(aim - eye)) * kDegree);
    track.add_effect(effect, double(frame) / kSceneRate, kNoiseLevel * nearness(frame, at, full_within),
                     right);
}

void Recording::add_machine(const Acting &acting) {
    for (int frame = 1; frame < staging.frames; frame++) {
        const Vec at = acting.way[size_t(frame)].at;
        const Move *const move = acting.doing[size_t(frame)].move;
        if (acting.raises(WZF_LAND, frame))
            add(SE_LAND, frame, at);
        else if (acting.steps(frame))
            add(staging.location.water(at) ? SE_WADE : SE_STEP, frame, at);
        if (acting.raises(WZF_THRUST, frame))
            add(SE_BOOST, frame, at);
        if (move != acting.doing[size_t(frame - 1)].move && move->pattern != WZ_STAND)
            add(SE_SERVO, frame, at, 300);
    }
}

void Recording::add_engine(const Group &group) {
    constexpr double kFullWithin = 1200;
    std::vector<Curve::Point> level;
    for (int frame = 0; frame <= staging.frames; frame += 3)
        level.push_back({double(frame) / kSceneRate,
                         kNoiseLevel * nearness(frame, staging.member(group, 0, frame).at, kFullWithin)});
    track.add_loop(*group.engine, double(staging.frames) / kSceneRate, level);
}

// Smoke, dust and fire are silent.
std::optional<int> noise_of(const Burst &burst) {
    switch (burst.list) {
    case PTCL_EXPLOSION:
        return burst.size >= 2 ? SE_BLAST_LAST : SE_BLAST;
    case PTCL_SMALL_EXPLOSION:
    case PTCL_BLAST_FIRE:
    case PTCL_BLAST_SPARKS:
        return SE_BLAST_BODY;
    case PTCL_BLAST:
    case PTCL_SPARKS:
        return SE_ROUND_HIT;
    case PTCL_WATER_COLUMN:
        return SE_BIG_SPLASH;
    case PTCL_SPLASH:
        return SE_SPLASH;
    case PTCL_ELECTRIC_BURST:
        return SE_SHOCK;
    default:
        return {};
    }
}

} // namespace

Bytes sound_stream(const Staging &staging) {
    constexpr double kLastChord = 1.6, kLoud = 1500;
    constexpr int kBitsInSecond = 64000;
    const Screenplay &play = staging.play;
    const double seconds = double(staging.frames) / kSceneRate;
    const Wave voice = dialogue(staging.lines).wave;
    if (const double needs = play.line + double(voice.size()) / rate; needs > seconds)
        refuse("the line of %s needs %.1f seconds, and has %.1f", play.name, needs, seconds);

    Recording recording(staging);
    recording.track.speak(voice, play.line, kVoiceLevel);
    recording.track.add(background_music(play.mood, seconds - kLastChord), 0, kMusicLevel);
    for (const auto &[slot, acting] : staging.actings)
        recording.add_machine(acting);
    for (const Group &group : play.groups)
        if (group.engine)
            recording.add_engine(group);
    for (const Round &round : staging.rounds)
        recording.add(round.noise, round.leaves, round.from, kLoud);
    for (const Burst &burst : staging.bursts)
        if (const auto noise = noise_of(burst))
            recording.add(*noise, burst.frame, burst.at, kLoud);
    if (play.saber)
        for (const auto &[second, noise] :
             {std::pair{play.saber->from, SE_BLADE_ON}, {play.saber->until, SE_BLADE_OFF}})
            if (second > 0 && second < seconds)
                recording.track.add_effect(noise, second, kNoiseLevel, 0);
    return opus(recording.track.frames(seconds), 2, kBitsInSecond);
}
