// The mains clock: 60 vertical blanks a second.
#pragma once
#include <cstdint>

class Mains {
public:
    static constexpr int64_t kField = 1'000'000'000 / 60;

    static int64_t now();

    explicit Mains(int64_t now) : due(now + kField) {}

    // When the next vertical blank is due, and the one after that; in nanoseconds, as everything here.
    int64_t next() const { return due; }
    void advance(int64_t now);

    // The screen began to show a picture at this time. A screen of nearly 60 pictures a second would now and
    // then show one twice, or not at all. So the blanks follow it, half a picture apart, which leaves both
    // sides some room.
    void follow(int64_t shown);

private:
    int64_t due;
};
