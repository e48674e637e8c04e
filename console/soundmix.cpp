#include "console/soundmix.h"
#include "console/disc.h"
#include "console/machine.h"
#include "console/panel.h"
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <opusfile.h>

namespace sound {

// ---- voices ----

static uint64_t step_of(float pitch) {
    return uint64_t(double(pitch) * SoundBank::kRate / kRate * 4294967296.0);
}

// This is a cubic through the four samples around the position. Their weights are found side by side.
static float sample_at(const int16_t *samples, uint64_t position) {
    using Four [[gnu::vector_size(16)]] = float;
    using Words [[gnu::vector_size(16)]] = int32_t;
    using Samples [[gnu::vector_size(8)]] = int16_t;
    constexpr Four kTwist = {-0.5f, 1.5f, -1.5f, 0.5f}, kBend = {1, -2.5f, 2, -0.5f},
                   kSlope = {-0.5f, 0, 0.5f, 0}, kStart = {0, 1, 0, 0};
    Samples around;
    std::memcpy(&around, samples + (position >> 32) - 1, sizeof around);
    const float t = float(uint32_t(position) >> 8) * 0x1p-24f;
    const Four parts = (((kTwist * t + kBend) * t + kSlope) * t + kStart) *
                       __builtin_convertvector(__builtin_convertvector(around, Words), Four);
    const Four pairs = parts + __builtin_shufflevector(parts, parts, 2, 3, 2, 3);
    return pairs[0] + pairs[1];
}

// How much of each sample gets through the air at once. The volume tells how far away a sound is: in the
// first third of its way it has all its highs, and at the end hardly any above 1,500 Hz.
static float openness(float volume) {
    constexpr float kNear = 16000, kFar = 1500;
    const float part = 1.5f * std::sqrt(std::max(volume, 0.0f)); // volume_of() has squared it
    return part >= 1 ? 1 : 1 - std::exp(-2 * float(M_PI) * kFar * std::pow(kNear / kFar, part) / kRate);
}

void mix(Voice &voice, float volume, Frame *out) {
    const float fade = voice.released ? std::max(0.0f, voice.fade - voice.fade_step) : voice.fade;
    const float angle = (voice.pan + 1) * float(M_PI / 4), level = voice.volume * volume * fade;
    const float left = level * std::cos(angle), right = level * std::sin(angle);
    const uint64_t step = step_of(voice.pitch * voice.tune);
    if (!voice.begun) {
        if (!voice.position) { // A sound that begins in its middle would click, so it swells there.
            voice.left = left;
            voice.right = right;
        }
        voice.step = step;
        voice.begun = true;
    }
    const float open = openness(voice.volume);
    const float left_step = (left - voice.left) / kFrames, right_step = (right - voice.right) / kFrames;
    const int64_t step_step = int64_t(step - voice.step) / kFrames;
    const uint64_t end = uint64_t{voice.length} << 32, back = uint64_t{voice.length - voice.loop} << 32;
    Voice now = voice; // A copy can stay in registers while `out` is written.
    for (int i = 0; i < kFrames; ++i) {
        now.heard += open * (sample_at(now.samples, now.position) - now.heard);
        out[i][0] += now.heard * now.left;
        out[i][1] += now.heard * now.right;
        now.left += left_step;
        now.right += right_step;
        now.step += step_step;
        now.position += now.step;
        if (now.position >= end) {
            if (!back) {
                voice.samples = nullptr;
                return;
            }
            while (now.position >= end)
                now.position -= back;
        }
    }
    voice.position = now.position;
    voice.heard = now.heard;
    voice.left = left;
    voice.right = right;
    voice.step = step;
    voice.fade = fade;
    if (fade <= 0)
        voice.samples = nullptr;
}

// ---- streams ----

static int read_stream(void *which, unsigned char *to, int size) {
    Stream &stream = *static_cast<Stream *>(which);
    uint8_t sector[2048];
    const uint32_t from = stream.at % sizeof sector;
    const uint32_t some = std::min({uint32_t(size), uint32_t(sizeof sector) - from, stream.size - stream.at});
    if (some) {
        disc_read(stream.sector + stream.at / sizeof sector, 1, sector);
        std::memcpy(to, sector + from, some);
        stream.at += some;
    }
    return int(some);
}

// Begin to read the stream that `sector`, `at` and `size` name.
static void rewind(Stream &stream) {
    static const OpusFileCallbacks callbacks = {read_stream, nullptr, nullptr, nullptr};
    if (stream.file)
        op_free(stream.file);
    stream.at = stream.played = 0;
    stream.next = stream.count = 0;
    stream.again = false;
    stream.file = stream.size ? op_open_callbacks(&stream, &callbacks, nullptr, 0, nullptr) : nullptr;
}

void open_stream(Stream &stream, uint32_t sector, uint32_t size) {
    stream.sector = sector;
    stream.size = size;
    rewind(stream);
    stream.status = stream.file ? Stream::PREPARING : Stream::ENDED;
    stream.gain = 1;
    stream.gain_step = 0;
    stream.stopped = false;
    std::memset(stream.bend, 0, sizeof stream.bend);
    std::memset(stream.last, 0, sizeof stream.last);
    stream.speech = stream.file && op_channel_count(stream.file, 0) == 1;
    const char *turn = stream.file ? opus_tags_query(op_tags(stream.file, 0), kTurnTag, 0) : nullptr;
    stream.turn = turn ? uint32_t(std::strtoul(turn, nullptr, 10)) : 0;
}

bool go_round(Stream &stream, uint32_t sector) {
    if (!stream.file || stream.sector != sector || stream.stopped || stream.status != Stream::ENDED ||
        stream.played >= stream.turn)
        return false;
    stream.again = true;
    stream.status = Stream::SOUNDING;
    return true;
}

void mix(Stream &stream, Frame *out) {
    constexpr uint32_t kNotice = 8 * kFrames; // The game needs up to four blanks to ask again.
    constexpr float kStraightens = 0.99f;     // with each frame
    // Music stands behind blows and blasts, and a voice before both.
    constexpr float kSpeech = 28000, kMusic = 23000; // the loudest sample; that of an effect is 32,768
    if (stream.status == Stream::PREPARING)
        stream.status = Stream::SOUNDING;
    if (stream.status == Stream::PAUSED && stream.gain <= 0)
        return;
    const float gain = std::clamp(stream.gain + stream.gain_step, 0.0f, 1.0f);
    const float step = (gain - stream.gain) / kFrames;
    for (int i = 0; i < kFrames; ++i) {
        if (stream.again && stream.played == stream.turn)
            rewind(stream);
        const bool begins = !stream.played;
        while (stream.next == stream.count) {
            const int read = op_read_float_stereo(stream.file, stream.frames[0], 2 * 5760);
            if (read == OP_HOLE)
                continue;
            stream.next = 0;
            stream.count = std::max(read, 0);
            if (read <= 0) {
                op_free(stream.file);
                stream.file = nullptr;
                stream.status = Stream::ENDED;
                return;
            }
        }
        const Frame &frame = stream.frames[stream.next++];
        for (int side = 0; side < 2; ++side) {
            float &bend = stream.bend[side], &last = stream.last[side];
            bend = begins ? last - frame[side] : bend * kStraightens;
            last = frame[side] + bend;
            out[i][side] += last * (stream.speech ? kSpeech : kMusic) * stream.gain;
        }
        stream.gain += step;
        ++stream.played;
    }
    stream.gain = gain;
    if (stream.turn && !stream.again && stream.status == Stream::SOUNDING &&
        stream.played + kNotice >= stream.turn)
        stream.status = Stream::ENDED;
    if (stream.stopped && gain <= 0) {
        op_free(stream.file);
        stream.file = nullptr;
    }
}

// ---- room for speech ----

void duck(Duck &state, Frame *frames, bool speaking) {
    constexpr float kLowest = 150, kHighest = 7000; // Hz, between which speech lies, with what hisses in it
    constexpr float kUnderSpeech = 400;             // the level that is left there, as a root mean square
    constexpr float kDeepest = 0.08f;               // A blast is still heard as one.
    constexpr float kDown = 0.7f, kUp = 1.03f;      // in a vertical blank, while somebody speaks
    constexpr float kBack = 1.08f;                  // and after that: 40 dB come back in a second
    static const float kBelow = 1 - std::exp(-2 * float(M_PI) * kLowest / kRate),
                       kWithin = 1 - std::exp(-2 * float(M_PI) * kHighest / kRate);
    Frame speech[kFrames];
    float power = 1;
    for (int side = 0; side < 2; ++side) {
        float below = state.below[side], within = state.within[side];
        for (int i = 0; i < kFrames; ++i) {
            within += kWithin * (frames[i][side] - within);
            below += kBelow * (within - below);
            speech[i][side] = within - below;
            power += speech[i][side] * speech[i][side];
        }
        state.below[side] = below;
        state.within[side] = within;
    }
    const float wanted =
        speaking ? std::clamp(kUnderSpeech / std::sqrt(power / (2 * kFrames)), kDeepest, 1.0f) : 1;
    const float gain = std::clamp(wanted, state.gain * kDown, state.gain * (speaking ? kUp : kBack));
    const float step = (gain - state.gain) / kFrames;
    for (int i = 0; i < kFrames; ++i) {
        const float now = state.gain + step * float(i), rest = std::sqrt(now);
        for (int side = 0; side < 2; ++side)
            frames[i][side] = rest * frames[i][side] + (now - rest) * speech[i][side];
    }
    state.gain = gain;
}

// ---- the way out ----

// Loud moments are turned down and come back slowly. The gain moves in steps of 80 frames, which leave that
// much later than they come in, so that it is down before the peak.
constexpr int kPart = 80;
constexpr float kPeak = 32000, kRecovery = 0.005f;

static Frame held[kPart];

static void add_left(Frame *frames, int count, uint64_t at) {
    const Panel &panel = machine::panel();
    for (int i = 0; i < count && at < panel.sound_left; ++i, ++at)
        for (int side = 0; side < 2; ++side)
            frames[i][side] += panel.sound[at % Panel::kSoundFrames][side];
}

void begin_at(uint64_t at) {
    std::memset(held, 0, sizeof held);
    add_left(held, kPart, at);
}

void deliver(Frame *frames, uint64_t at) {
    static float held_gain = 1, gain = 1;
    add_left(frames, kFrames, at + kPart);
    for (const Frame *part = frames; part != frames + kFrames; part += kPart) {
        float peak = kPeak;
        for (int i = 0; i < kPart; ++i)
            peak = std::max({peak, std::fabs(part[i][0]), std::fabs(part[i][1])});
        const float part_gain = kPeak / peak;
        const float next = std::min({held_gain, part_gain, gain + kRecovery});
        for (int i = 0; i < kPart; ++i, ++at) {
            const float now = gain + (next - gain) * float(i) / kPart;
            for (int side = 0; side < 2; ++side)
                machine::panel().sound[at % Panel::kSoundFrames][side] =
                    int16_t(std::lrint(held[i][side] * now));
        }
        std::memcpy(held, part, sizeof held);
        held_gain = part_gain;
        gain = next;
    }
}

} // namespace sound
