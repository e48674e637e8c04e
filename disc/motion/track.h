// The way of one channel through its keys.
#pragma once
#include "disc/motion/motion.h"

double &part(Vec &v, int xyz);

// The curve leaves `a` with the slope `out`, and reaches `b` with `in` after `d` frames. `s` goes from 0
// to 1.
inline Vec bend_between(Vec a, Vec out, Vec in, Vec b, double d, double s) {
    return a * (1 + 2 * s * s * s - 3 * s * s) + b * (3 * s * s - 2 * s * s * s) +
           out * (d * s * (1 - s) * (1 - s)) + in * (d * s * s * (s - 1));
}

// A track is smooth, and never outside the range of two neighbouring keys, so that what doesn't change
// between them stands still.
class Track {
public:
    // A cycle of so many frames moves the channel on by `way`. With 0 frames there is none.
    Track(std::vector<Key> keys, double cycle, Vec way);
    Vec at(double frame) const;

private:
    struct Point {
        double frame;
        Vec value;
        Vec in, out; // The slopes with which it arrives and leaves.
        bool hard;
    };
    std::vector<Point> points;

    void set_slopes(size_t i, int xyz);
};
