// Sound from the panel's ring to the sound device. The game's clock and the device's never run quite alike;
// the ring is read a little faster or slower, so that it neither runs dry nor fills up.
#pragma once
#include "console/panel.h"

class Speakers {
public:
    // Fills in the next frames for the device, or silence while the ring is empty.
    void play(Panel &panel, int16_t (*out)[2], int count);

private:
    // What the ring should hold, in the middle: the three fields that the driver is ahead. With two, a device
    // that takes 1,024 frames at once runs dry whenever the driver is 10 ms late.
    static constexpr int kWanted = 2400;

    double at = 0;    // the place in the ring, in frames since power-on
    double speed = 1; // frames of the ring for one of the device
    double level = kWanted;
    bool playing = false;
    float last[2] = {}, step[2] = {};
};
