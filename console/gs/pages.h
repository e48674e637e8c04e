// Which pages of local memory hold what: what threads are drawing into, and what textures were made from.
#pragma once
#include "console/gs/storage.h"

namespace gs {

// An area is a rectangle of a buffer. `bits` are those of each word that it is about.
struct Area {
    const Storage *storage;
    uint32_t base, width;
    int left, top, right, bottom; // Right and bottom are outside.
    uint32_t bits = ~0u;
    bool operator==(const Area &) const = default;
};

// Primitives will be drawn into this area. Rows of a buffer belong to lanes, so one that lies over others in
// another arrangement waits until those are drawn.
void draw_into(const Area &area);

// Wait if primitives may still be drawn into this area. It is needed before anybody else reads or writes it.
void when_drawn(const Area &area);

// Textures watch the pages that they were made from. `wrote` reports a change; a page that nobody watches any
// more is no news. Times are values of `now`.
extern uint32_t now, watches; // `watches` counts how often a page has become watched.
void watch(const Area &area);
bool is_watched(const Area &area);
void wrote(const Area &area);
bool changed(const Area &area, uint32_t since);
void forget_pages();

} // namespace gs
