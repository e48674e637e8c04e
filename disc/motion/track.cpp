#include "disc/motion/track.h"
#include <algorithm>
#include <cmath>

double &part(Vec &v, int xyz) {
    return xyz == 0 ? v.x : xyz == 1 ? v.y : v.z;
}

Track::Track(std::vector<Key> keys, double cycle, Vec way) {
    std::sort(keys.begin(), keys.end(), [](const Key &a, const Key &b) { return a.frame < b.frame; });
    if (cycle > 0) { // A cycle gets the keys of the turns before and after it too.
        while (keys.size() > 1 && keys.back().frame >= keys.front().frame + cycle)
            keys.pop_back();
        const std::vector<Key> one = keys;
        keys.clear();
        for (int turn = -2; turn <= 2; turn++)
            for (Key key : one) {
                key.frame += turn * cycle;
                key.value = key.value + way * turn;
                keys.push_back(key);
            }
    }
    for (const Key &key : keys)
        points.push_back({key.frame, key.value, {}, {}, key.hard});
    for (size_t i = 1; i < points.size(); i++)
        for (int xyz = 0; xyz < 3; xyz++)
            set_slopes(i, xyz);
}

Vec Track::at(double frame) const {
    size_t i = 0;
    while (i < points.size() && points[i].frame <= frame)
        i++;
    if (i == 0)
        return points.front().value;
    if (i == points.size())
        return points.back().value;
    const Point &a = points[i - 1], &b = points[i];
    const double d = b.frame - a.frame;
    return bend_between(a.value, a.out, b.in, b.value, d, (frame - a.frame) / d);
}

void Track::set_slopes(size_t i, int xyz) {
    const auto steep = [&](size_t to) { // It is the slope of the straight line to a point.
        return (part(points[to].value, xyz) - part(points[to - 1].value, xyz)) /
               (points[to].frame - points[to - 1].frame);
    };
    const double before = steep(i);
    if (points[i].hard && xyz == 1) {
        points[i].in.y = 2 * before; // It arrives as a stone falls.
        return;
    }
    const double after = i + 1 < points.size() ? steep(i + 1) : 0;
    if (before * after <= 0)
        return;
    const double h = points[i].frame - points[i - 1].frame, next = points[i + 1].frame - points[i].frame;
    part(points[i].in, xyz) = part(points[i].out, xyz) =
        3 * (h + next) / ((2 * next + h) / before + (next + 2 * h) / after);
}
