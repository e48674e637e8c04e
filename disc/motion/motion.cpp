#include "disc/motion/motion.h"
#include <algorithm>
#include <cmath>

Pose operator+(Pose a, const Pose &b) {
    for (const auto &[name, value] : b)
        a[name] = a[name] + value;
    return a;
}

static std::string twin(std::string name) {
    if (name.ends_with(".l"))
        name.back() = 'r';
    else if (name.ends_with(".r"))
        name.back() = 'l';
    return name;
}
// A claw that closes does so on either side.
static Vec mirrored(const std::string &name, Vec v) {
    if (name.starts_with("claw") || name.starts_with("stretch"))
        return v;
    return name[0] == '@' ? Vec{-v.x, v.y, v.z} : Vec{v.x, -v.y, -v.z};
}

bool is_joint(const std::string &name) {
    return name[0] != '@' && name.find("foot.") == std::string::npos && name != "torso" && name != "hips" &&
           name != "base";
}

bool moves_on(const std::string &name) {
    return name.starts_with("@foot") || name == "@base";
}

Vec Motion::way() const {
    const auto base = keys.find("@base");
    return base == keys.end() ? Vec{} : base->second.back().value;
}

Motion &Motion::at(double frame, const Pose &pose, bool hard) {
    frame = std::round(frame);
    for (const auto &[name, value] : pose) {
        const bool fixed = name[0] == '=';
        std::vector<Key> &track = keys[name.substr(fixed)];
        std::erase_if(track, [&](const Key &k) { return k.frame == frame; });
        track.push_back({frame, value, fixed, hard});
        std::sort(track.begin(), track.end(), [](const Key &a, const Key &b) { return a.frame < b.frame; });
    }
    return *this;
}

Motion &Motion::stand(double frame) {
    const Vec far = rides ? Vec{} : way();
    Pose pose;
    for (const auto &[name, track] : keys)
        if (!name.ends_with("base"))
            pose[name] = name.starts_with("@foot") ? far : Vec{};
    return at(frame, pose);
}

Motion &Motion::mark(int flag, double from, double to) {
    marks.push_back({flag, std::round(from), std::round(to)});
    return *this;
}

Motion &Motion::mirror() {
    const double half = frames / 2;
    const Vec far = way();
    const auto first = keys;
    for (const auto &[name, track] : first)
        for (const Key &key : track) {
            const Vec value = ::mirrored(name, key.value) + (moves_on(name) ? far : Vec{});
            at(key.frame + half, {{(key.fixed ? "=" : "") + twin(name), value}}, key.hard);
        }
    const std::vector<Mark> other = marks;
    for (const Mark &m : other)
        marks.push_back({m.flag, m.from + half, m.to + half});
    return *this;
}

Motion Motion::mirrored(const std::string &other_name) const {
    Motion other = {other_name, frames, cycle, lies, aims, rides, limp, {}, marks};
    for (const auto &[name, track] : keys)
        for (const Key &key : track)
            other.at(key.frame, {{(key.fixed ? "=" : "") + twin(name), ::mirrored(name, key.value)}},
                     key.hard);
    return other;
}

Motion &Motion::late(double by, const std::vector<std::string> &names) {
    for (const std::string &name : names)
        for (Key &key : keys.at(name))
            if (cycle || key.frame > 0)
                key.frame += std::round(by);
    return *this;
}
