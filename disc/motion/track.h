// The way of one channel through its keys.
#pragma once
#include "disc/motion/motion.h"

double &part(Vec &v, int xyz);

// Between slopes `out` and `in`, `d` frames apart; `s` goes from 0 to 1.
inline Vec bend_between(Vec a, Vec out, Vec in, Vec b, double d, double s) {
    return a * (1 + 2 * s * s * s - 3 * s * s) + b * (3 * s * s - 2 * s * s * s) +
           out * (d * s * (1 - s) * (1 - s)) + in * (d * s * s * (s - 1));
}

// Smooth, and never outside the range of two neighbouring keys, so that what doesn't change between them
// stands still.
class Track {
public:
    // With a cycle of so many frames, which moves the channel on by `way`; or without one.
    Track(std::vector<Key> keys, double cycle, Vec way);
    Vec at(double frame) const;

private:
    struct Point {
        double frame;
        Vec value, in, out; // slopes
        bool hard;
    };
    std::vector<Point> points;

    void set_slopes(size_t i, int xyz);
};
