// The list of primitives between the thread that takes packets and the threads that draw.
//
// The rows of a picture are dealt out in bands of 8 to 64 lanes. A lane goes through the list on its own, in
// order, and draws what lies in its bands; any thread that has nothing to do takes the next lane that does.
// So nothing waits between primitives, and the picture doesn't depend on the number of threads.
#pragma once
#include "console/gs/draw.h"

namespace gs {

struct alignas(64) Primitive {
    const Style *style;
    Shape shape;
    int16_t top, bottom; // It touches no other rows.
    int size;            // This is roughly the work in one band, counted in pixels.
    union {
        Vertex v[3];
        Run run;
    };
};

void start_lanes(int threads, bool plain);
void stop_lanes();

// This makes a copy of a style that stays for as long as a primitive needs it.
const Style *keep(const Style &style);

// A primitive is written in place at the end of the list, and then submitted with the rows that it touches.
// The bottom one is excluded.
Primitive &next_primitive();
void submit(int top, int bottom);

// Have all threads do a job in parts, when everything before it is drawn. It is done when this returns.
using Job = void (*)(int part, int parts, void *data);
void share(Job job, void *data);

// Everything in the list is drawn when this returns. `settled` counts the times that there was something.
void settle();
extern uint32_t settled;

} // namespace gs
