#include "room/mains.h"
#include <algorithm>
#include <time.h>

int64_t Mains::now() {
    timespec time;
    clock_gettime(CLOCK_MONOTONIC, &time);
    return time.tv_sec * int64_t{1'000'000'000} + time.tv_nsec;
}

void Mains::advance(int64_t now) {
    constexpr int kLate = 6; // So many late blanks are caught up; after a longer stop the time is lost.
    due += kField;
    if (now - due > kLate * kField)
        due = now;
}

void Mains::follow(int64_t shown) {
    const int64_t wanted = shown + kField / 2;
    int64_t off = (wanted - due) % kField;
    if (off > kField / 2)
        off -= kField;
    if (off < -kField / 2)
        off += kField;
    due += std::clamp(off / 16, -kField / 200, kField / 200);
}
