#include "room/speakers.h"
#include <algorithm>
#include <cmath>

// A cubic from the second of four samples to the third.
static float between(const float (&s)[4], float t) {
    const float slope = 0.5f * (s[2] - s[0]), bend = s[0] - 2.5f * s[1] + 2 * s[2] - 0.5f * s[3],
                twist = 0.5f * (s[3] - s[0]) + 1.5f * (s[1] - s[2]);
    return ((twist * t + bend) * t + slope) * t + s[1];
}

void Speakers::play(Panel &panel, int16_t (*out)[2], int count) {
    const double written = double(panel.sound_written), needed = count * speed + 3;
    const bool was_playing = playing;
    const double held = written - at;
    // A program has ended, and the next one doesn't write yet.
    const bool bridged = was_playing && held < needed && double(panel.sound_left) - at >= needed;
    playing = bridged || held >= (was_playing ? needed : kWanted);
    // After a long change of program, what was due meanwhile comes all at once.
    bool jump = playing != was_playing || held > 3 * kWanted || (held < 0 && !bridged);
    if (jump) {
        at = written - (playing ? kWanted : 0);
        level = kWanted;
    }
    // Half a percent is less than an ear notices, and many times what two clocks differ by.
    if (!bridged)
        level += (written - at - level) * 0.02;
    speed = 1 + std::clamp((level - kWanted) * 1e-5, -0.005, 0.005);
    for (int i = 0; i < count; ++i) {
        const auto frame = uint64_t(at);
        for (int side = 0; side < 2; ++side) {
            float now = 0;
            if (playing) {
                float samples[4];
                for (uint64_t j = 0; j < 4; ++j)
                    samples[j] = panel.sound[(frame + j) % Panel::kSoundFrames][side];
                now = between(samples, float(at - double(frame)));
            }
            if (jump) // a step would click
                step[side] = last[side] - now;
            step[side] *= 0.995f;
            last[side] = now + step[side];
            out[i][side] = int16_t(std::clamp(last[side], -32768.0f, 32767.0f));
        }
        jump = false;
        at += playing ? speed : 0;
    }
    panel.sound_read = uint64_t(at);
}
