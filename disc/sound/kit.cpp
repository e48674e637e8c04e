/*
 * Makes sounds by calculation, as rows of samples, and packs them as Opus files. A sound starts at
 * a source, such as an oscillator, noise or struck body, passes through filters, drive or echo,
 * may be mixed with others by + and *, and is then trimmed or looped, brought to a loudness and
 * encoded. Most steps take a wave by value and return the changed one, so that calls nest. What
 * moves over time, such as pitch, cutoff or level, comes as a Curve, which is turned into one
 * value a sample before use. Times become sample counts through the shared rate, and noise comes
 * from seeds, so the same call gives the same sound.
 */
#include "disc/sound/kit.h"
#include "console/soundfiles.h"
#include "disc/make/recipe.h"
#include <algorithm>
#include <cmath>
#include <opusenc.h>
#include <string>

// Samples a second, read by sources, filters and rooms alike. A wave doesn't remember the rate it
// was made at, so this must not change between making a sound and working on it. opus() tells its
// encoder 48000 whatever stands here.
double rate = 48000;

constexpr double kTurn = 2 * M_PI;

// The sine of so many turns, to a millionth; most of the time goes here.
static double sine_of(double turns) {
    // Folds the angle to within a quarter turn of zero, where the short series below holds. First
    // whole turns go, then what is past a quarter is mirrored: 0.7 becomes -0.3, then -0.2, which
    // has the same sine.
    const double x = turns - std::floor(turns + 0.5), y = std::fabs(x) > 0.25 ? std::copysign(0.5, x) - x : x;
    const double a = y * kTurn, b = a * a;
    return a * (1 - b * (1 / 6.0 - b * (1 / 120.0 - b * (1 / 5040.0 - b / 362880))));
}

static size_t samples(double seconds) {
    // Negative times become 0 before the cast, as a negative double has no defined value as a
    // size_t. Fractions of a sample are cut off.
    return size_t(std::max(0.0, seconds * rate));
}

// Gives count values, each standing for so many samples as every says. The points must be in order
// of time and there must be at least one, as the last one's value is held to the end. What lies
// before a first point later than 0 stays 0.
Wave Curve::over(size_t count, int every) const {
    Wave wave(count);
    size_t i = 0;
    for (size_t p = 0; p + 1 < points.size(); ++p) {
        const Point &a = points[p], &b = points[p + 1];
        // With every at 16 and 48000 samples a second, a point at 1 second lands on index 3000.
        const size_t start = samples(a.at / every), end = samples(b.at / every);
        // Two points at the same time make a jump: no value is written between them, and the 1
        // keeps the divisions below from dividing by zero.
        const double length = double(std::max<size_t>(end - start, 1));
        // Between positive values the curve moves by equal ratios, as the ear hears pitch and
        // level: from 100 to 400 it is at 200 halfway. A ratio can't reach or cross zero, so
        // otherwise it goes in a straight line.
        const bool ratios = a.value > 0 && b.value > 0;
        const double ratio = ratios ? std::pow(b.value / a.value, 1 / length) : 1;
        const double step = ratios ? 0 : (b.value - a.value) / length;
        double value = a.value;
        // One formula serves both cases, since either step is 0 or ratio is 1.
        for (i = std::min(start, count); i < std::min(end, count); ++i, value = value * ratio + step)
            wave[i] = float(value);
    }
    std::fill(wave.begin() + std::ptrdiff_t(std::min(i, count)), wave.end(), float(points.back().value));
    return wave;
}

// ---- sources ----

// Softens the corner that a jump at phase 0 leaves, so that nothing folds back below the highest pitch.
static double corner(double phase, double step) {
    // Just after the jump the correction rises from -1 to 0. For a saw at phase 0 that turns -1
    // into 0, the middle of its jump. With a step of 0 neither branch is taken, so nothing is
    // divided by it.
    if (phase < step) {
        phase /= step;
        return phase + phase - phase * phase - 1;
    }
    // The sample just before the jump: here the correction rises from 0 towards 1.
    if (phase > 1 - step) {
        phase = (phase - 1) / step;
        return phase * phase + phase + phase + 1;
    }
    return 0;
}

template <class F> static Wave oscillate(double seconds, const Curve &pitch, F shape) {
    // The wave first holds the pitch in hertz; the loop reads each value and puts the sample in
    // its place.
    Wave wave = pitch.over(samples(seconds));
    double phase = 0;
    for (float &s : wave) {
        // Half a turn a sample is the highest pitch there can be. The limit also keeps the two
        // branches of corner() apart, and lets a single subtraction bring the phase back below 1.
        const double step = std::min(s / rate, 0.5);
        s = float(shape(phase, step));
        phase += step;
        if (phase >= 1)
            phase -= 1;
    }
    return wave;
}

Wave sine(double seconds, const Curve &pitch) {
    return oscillate(seconds, pitch, [](double phase, double) { return sine_of(phase); });
}

Wave saw(double seconds, const Curve &pitch) {
    return oscillate(seconds, pitch,
                     [](double phase, double step) { return 2 * phase - 1 - corner(phase, step); });
}

Wave square(double seconds, const Curve &pitch, double width) {
    return oscillate(seconds, pitch, [=](double phase, double step) {
        // The phase as counted from the falling edge: with a width of 0.25, phase 0.25 gives 0 and
        // phase 0.1 gives 0.85. So corner() can soften that edge as well.
        const double falling = phase + 1 - width - std::floor(phase + 1 - width);
        // The rising edge adds its correction and the falling one takes it away, as they jump in
        // opposite directions. Exactly on either edge the result is 0.
        return (phase < width ? 1 : -1) + corner(phase, step) - corner(falling, step);
    });
}

static uint32_t next(uint32_t &seed) {
    // A xorshift generator, which changes the caller's seed. From 0 it would give nothing but 0,
    // hence the "| 1" where seeds are prepared.
    seed ^= seed << 13;
    seed ^= seed >> 17;
    return seed ^= seed << 5;
}

Wave noise(double seconds, uint32_t seed) {
    Wave wave(samples(seconds));
    // The multiplication drives neighbouring seeds far apart, so that 1 and 2 don't begin alike.
    seed = seed * 2654435761u | 1;
    for (float &s : wave)
        s = float(next(seed)) * 0x1p-31f - 1;
    return wave;
}

Wave fm(double seconds, const Curve &pitch, double ratio, const Curve &depth) {
    Wave wave = pitch.over(samples(seconds));
    const Wave shake = depth.over(wave.size());
    double phase = 0;
    for (size_t i = 0; i < wave.size(); ++i) {
        // The phase isn't brought back below 1 here: with a ratio that isn't whole, the inner sine
        // would jump at each turn.
        phase += wave[i] / rate;
        // The inner sine runs at ratio times the pitch and pushes the phase to and fro. The depth
        // is in radians, so it is divided by a full turn to match sine_of().
        wave[i] = float(sine_of(phase + shake[i] / kTurn * sine_of(phase * ratio)));
    }
    return wave;
}

Wave grains(double seconds, const Curve &density, uint32_t seed) {
    Wave wave = density.over(samples(seconds));
    seed = seed * 2654435761u | 1;
    for (float &s : wave) {
        // The density is in clicks a second, so it becomes a chance for each sample: 2000 a second
        // at a rate of 48000 is 1 in 24.
        const bool click = next(seed) * 0x1p-32 < s / rate;
        // Drawn even where there is no click, so each sample uses up two numbers and a changed
        // density doesn't shift the ones that follow.
        const float size = float(next(seed)) * 0x1p-31f - 1;
        s = click ? size : 0;
    }
    return wave;
}

Wave body(double seconds, double pitch, std::initializer_list<double> partials, double decay) {
    Wave wave(samples(seconds));
    double size = 1;
    for (double partial : partials) {
        // The decay is the time in which a partial of 1 falls to 1/e. Higher ones die sooner, by
        // the root of their ratio: a partial of 4 takes half as long.
        const double hz = pitch * partial, fall = std::exp(-1 / (rate * decay / std::sqrt(partial)));
        // The factors for getting each sample of a dying sine from the two before it, without
        // calling sin() every time.
        const double turn = 2 * fall * std::cos(kTurn * hz / rate), shrink = fall * fall;
        double now = 0,
               next = size * fall * std::sin(kTurn * hz / rate); // a damped sine by its last two values
        // Partials above 0.45 of the rate are left out, as they would near or pass the highest
        // pitch that samples can hold. They still count for the size, which falls to 0.8 with each
        // one in the list, so the order of the list matters.
        for (size_t i = 0; i < wave.size() && hz < rate * 0.45; ++i) {
            wave[i] += float(now);
            const double after = turn * next - shrink * now;
            now = next;
            next = after;
        }
        size *= 0.8;
    }
    return wave;
}

// ---- shaping ----

Wave shaped(Wave wave, const Curve &level) {
    const Wave by = level.over(wave.size());
    for (size_t i = 0; i < wave.size(); ++i)
        wave[i] *= by[i];
    return wave;
}

// A state-variable filter that stays in tune while its cutoff moves.
enum Pass { LOW, BAND, HIGH };
static Wave filtered(Wave wave, const Curve &cutoff, double resonance, Pass pass) {
    constexpr int kHold = 16; // samples for which the cutoff stays
    // One value for each group of 16 samples, and one more for a last group that isn't full: 20
    // samples need 2.
    const Wave hz = cutoff.over(wave.size() / kHold + 1, kHold);
    const double k = 1 / resonance;
    double a = 0, b = 0, g = 0, scale = 0;
    for (size_t i = 0; i < wave.size(); ++i) {
        if (i % kHold == 0) {
            // The tangent runs off to infinity at half the rate, so the cutoff stops short of it.
            g = std::tan(M_PI * std::clamp(double(hz[i / kHold]), 5.0, rate * 0.45) / rate);
            scale = 1 / (1 + g * (g + k));
        }
        // Solves the two integrators together, with no sample of delay between them; v is the
        // band, l the low and h the high output.
        const double v = scale * (a + g * (wave[i] - b)), l = b + g * v, h = wave[i] - k * v - l;
        // a and b carry the integrators' state to the next sample, so samples must go through in
        // order.
        a = 2 * v - a;
        b = 2 * l - b;
        // The band is multiplied by k so that its centre passes at its own level, however sharp
        // the resonance.
        wave[i] = float(pass == LOW ? l : pass == BAND ? k * v : h);
    }
    return wave;
}
Wave low(Wave wave, const Curve &cutoff, double resonance) {
    return filtered(std::move(wave), cutoff, resonance, LOW);
}
Wave high(Wave wave, const Curve &cutoff, double resonance) {
    return filtered(std::move(wave), cutoff, resonance, HIGH);
}
Wave band(Wave wave, const Curve &centre, double resonance) {
    return filtered(std::move(wave), centre, resonance, BAND);
}

Wave driven(Wave wave, double gain) {
    // Dividing by this keeps 1 at 1 while quieter samples are lifted: at a gain of 2, 0.5 becomes
    // about 0.79. The gain must not be 0, or this divides by zero.
    const double full = std::tanh(gain);
    for (float &s : wave)
        s = float(std::tanh(s * gain) / full);
    return wave;
}

Wave slower(const Wave &wave, double ratio) {
    // A ratio of 2 doubles the length and lowers the pitch by an octave, like a tape at half
    // speed.
    Wave out(size_t(double(wave.size()) * ratio));
    for (size_t i = 0; i < out.size(); ++i) {
        const double at = double(i) / ratio;
        const size_t n = size_t(at);
        // Past the last sample the wave counts as silent, so the final stretch runs towards 0.
        const float b = n + 1 < wave.size() ? wave[n + 1] : 0;
        out[i] = wave[n] + (b - wave[n]) * float(at - double(n));
    }
    return out;
}

Wave later(Wave wave, double seconds) {
    wave.insert(wave.begin(), samples(seconds), 0);
    return wave;
}

Wave backwards(Wave wave) {
    std::reverse(wave.begin(), wave.end());
    return wave;
}

Wave echoing(Wave wave, double seconds, double wet, double brightness) {
    Room room(seconds, brightness);
    // Silence is put after the sound so that the echo has time to die away in it.
    wave.resize(wave.size() + samples(seconds));
    for (float &s : wave) {
        float left = 0, right = 0;
        // The room gets the sample before the echo is added to it; left and right start at 0
        // because add() only adds to them.
        room.add(s, left, right);
        s += float(wet) * (left + right) / 2;
    }
    return wave;
}

Wave operator+(Wave a, const Wave &b) {
    a.resize(std::max(a.size(), b.size()));
    for (size_t i = 0; i < b.size(); ++i)
        a[i] += b[i];
    return a;
}

Wave operator*(double level, Wave wave) {
    for (float &s : wave)
        s *= float(level);
    return wave;
}

// ---- finishing ----

Wave finished(Wave wave) {
    float peak = 0;
    for (float s : wave)
        peak = std::max(peak, std::fabs(s));
    // Cuts the end that is 60 decibels or more below the peak. A wave that is silent throughout
    // keeps its length, as 0 isn't below 0.
    while (!wave.empty() && std::fabs(wave.back()) < peak * 0.001f)
        wave.pop_back();
    // Both ends must meet silence or they would click: 30 milliseconds at the end, but no more
    // than a quarter of the sound, and 1 at the start, which keeps the attack sharp.
    const size_t fade = std::min(samples(0.03), wave.size() / 4),
                 start = std::min(samples(0.001), wave.size());
    for (size_t i = 0; i < fade; ++i)
        wave[wave.size() - 1 - i] *= float(i) / float(fade);
    for (size_t i = 0; i < start; ++i)
        wave[i] *= float(i) / float(start);
    return wave;
}

Wave looped(Wave wave, double fade) {
    // The loop comes out shorter by the fade: 10 seconds with a fade of 2 give 8. The wave must be
    // longer than the fade, or this subtraction wraps round.
    const size_t over = samples(fade), length = wave.size() - over;
    for (size_t i = 0; i < over; ++i) { // at equal power, as its two parts have nothing to do with each other
        const double angle = double(i) / double(over) * M_PI / 2;
        // At the first sample only the part from beyond the cut is heard, which is what came right
        // after the loop's last sample. So the jump back has no seam.
        wave[i] = float(wave[i] * std::sin(angle) + wave[length + i] * std::cos(angle));
    }
    wave.resize(length);
    return wave;
}

double loudness(const Wave &wave) {
    // The ear hears little of the deep and more of the bright.
    const Wave heard = high(wave, 120) + 0.6 * high(wave, 1800);
    // The loudest third of a second counts, looked for in steps of 50 milliseconds, so silence
    // around a sound doesn't lower the result.
    const size_t window = samples(0.33), step = samples(0.05);
    // Keeps the logarithm finite: silence comes out as -120 decibels.
    double loudest = 1e-12;
    for (size_t start = 0; start < heard.size(); start += step) {
        double power = 0;
        for (size_t i = start; i < std::min(start + window, heard.size()); ++i)
            power += heard[i] * heard[i];
        // Divides by the whole window even where the sound is shorter, so a brief one counts as
        // quieter: one that fills a tenth of it loses 10 decibels.
        loudest = std::max(loudest, power / double(window));
    }
    return 10 * std::log10(loudest);
}

Wave levelled(Wave wave, double decibels) {
    // A sound measured at -26 decibels and wanted at -20 gets 10^(6/20), about twice its size.
    double gain = std::pow(10, (decibels - loudness(wave)) / 20);
    float peak = 0;
    for (float s : wave)
        peak = std::max(peak, std::fabs(s));
    // Where a short peak stands in the way, it is rounded rather than the whole turned down.
    if (peak * gain > 0.95)
        for (float &s : wave) {
            // Up to 0.6 nothing changes; above, the curve bends smoothly towards 0.95 and never
            // passes it. A peak of 1.3 has a rest of 0.7 and ends at about 0.94. The gain isn't
            // worked out again, so much rounding leaves the sound somewhat below its target.
            const double x = s * gain, rest = std::fabs(x) - 0.6;
            s = float(rest <= 0 ? x : std::copysign(0.6 + 0.35 * std::tanh(rest / 0.35), x));
        }
    else
        for (float &s : wave)
            s = float(s * gain);
    return wave;
}

// ---- room ----

Room::Room(double seconds, double brightness) {
    static const double lengths[kLines] = {0.0297, 0.0371, 0.0411, 0.0437, 0.0533, 0.0611, 0.0677, 0.0793};
    // A longer echo also gets longer lines, like a larger room, within limits: 1.5 seconds gives
    // the lengths as they stand.
    const double size = std::clamp(seconds / 1.5, 0.35, 1.3);
    for (int i = 0; i < kLines; ++i) {
        // An odd length is at least 1, so add() finds a sample in every line, however low the
        // rate.
        line[i].assign(samples(lengths[i] * size) | 1, 0);
        // Sets the loss for each pass so that every line falls by 60 decibels in the given
        // seconds, whatever its length. At 1.5 seconds the first line keeps 10^(-3 * 0.0297 /
        // 1.5), about 0.87. The seconds must be above 0.
        gain[i] = float(std::pow(10, -3 * lengths[i] * size / seconds));
    }
    // The share of the way that a one-pole low-pass moves at each sample; the brighter the room,
    // the nearer to 1 and the longer the highs last.
    damping = float(1 - std::exp(-kTurn * brightness / rate));
}

void Room::add(float in, float &left, float &right) {
    float out[kLines], sum = 0;
    for (int i = 0; i < kLines; ++i) {
        // All lines are read before any is written, since what goes into each depends on the sum
        // of all.
        out[i] = line[i][at[i]];
        damped[i] += damping * (out[i] - damped[i]);
        sum += damped[i];
    }
    for (int i = 0; i < kLines; ++i) { // each line goes back into all of them
        // Taking away a quarter of the sum mirrors the eight values without changing their total
        // energy, so only gain and damping make the echo die. The tiny constant keeps a fading
        // tail out of the denormal numbers, which are slow to work with.
        line[i][at[i]] = in * 0.35f + gain[i] * (damped[i] - sum * (2.0f / kLines)) + 1e-18f;
        if (++at[i] == line[i].size())
            at[i] = 0;
    }
    // Even lines feed the left and odd ones the right, so the sides differ. It is added to what
    // the caller has there, so several rooms or a dry sound can share the same outputs.
    left += out[0] - out[2] + out[4] - out[6];
    right += out[1] - out[3] + out[5] - out[7];
}

// ---- files ----

std::vector<uint8_t> opus(const std::vector<float> &frames, int channels, int bits_a_second, size_t turn) {
    std::vector<uint8_t> file;
    // The encoder hands over finished pieces through the first callback, which appends them to the
    // vector given as its user data; 0 means success. The vector must therefore outlive the
    // encoder.
    const OpusEncCallbacks callbacks = {
        [](void *to, const unsigned char *data, opus_int32 size) {
            auto *file = static_cast<std::vector<uint8_t> *>(to);
            file->insert(file->end(), data, data + size);
            return 0;
        },
        [](void *) { return 0; },
    };
    OggOpusComments *comments = ope_comments_create();
    // A turn of 0 means that the file gets no such tag.
    if (turn)
        ope_comments_add(comments, kTurnTag, std::to_string(turn).c_str());
    int error = 0;
    OggOpusEnc *encoder =
        ope_encoder_create_callbacks(&callbacks, &file, comments, 48000, channels, 0, &error);
    if (!encoder)
        refuse("no encoder: %s", ope_strerror(error));
    ope_encoder_ctl(encoder, OPUS_SET_BITRATE(bits_a_second));
    ope_encoder_ctl(encoder, OPUS_SET_COMPLEXITY(6));
    ope_encoder_ctl(encoder, OPE_SET_SERIALNO(1)); // or no two files would be the same
    // Samples for each channel, as the channels are interleaved: 96000 floats in stereo are 48000.
    const int count = int(frames.size()) / channels;
    for (int done = 0; done < count; done += 4096) {
        // done counts samples of one channel, so the offset into the floats is multiplied by the
        // number of channels.
        error = ope_encoder_write_float(encoder, frames.data() + size_t(done) * size_t(channels),
                                        std::min(4096, count - done));
        if (error)
            refuse("can't encode: %s", ope_strerror(error));
    }
    // Pushes out what the encoder still holds; without it the end of the sound would be missing
    // from the file.
    if ((error = ope_encoder_drain(encoder)) != 0)
        refuse("can't encode: %s", ope_strerror(error));
    ope_encoder_destroy(encoder);
    // Creating the encoder doesn't hand over the comments, so they are freed separately.
    ope_comments_destroy(comments);
    return file;
}
