// Packets that are made ready on any thread, and given to the synthesizer later. The triangles of models are
// taken apart here, so that the one thread that takes packets has little left to do with them.
#pragma once
#include "console/gs/draw.h"
#include <vector>

namespace gs {

// They have to be given before the next gs::finish().
class Prepared {
public:
    void clear();
    void add(const void *data, size_t quadwords);        // This takes anything, as gif() does.
    void add_packet(const void *data, size_t quadwords); // This takes one tag with all of its data.

private:
    friend void gif(const Prepared &);

    // The words up to `words_end` come first, and then triangles of fans with this PRIM.
    struct Step {
        uint32_t words_end, prim;
        Run triangles;
        Bounds bounds;
        Vertex first, last; // These are corners of the last fan.
    };
    std::vector<uint64_t> words;
    std::vector<Step> steps;
    Shelf *shelf = nullptr;
    int used = 0; // So many of its places are taken.

    bool add_fan(const uint64_t *packet);
    void add_triangle(uint32_t prim, const Vertex &a, const Vertex &b, const Vertex &c);
};

void gif(const Prepared &packets);

// These are the synthesizer's own. While packets are kept, nothing is taken apart; once all is drawn, the
// shelves are free.
extern std::vector<uint64_t> *kept_packets;
void clear_shelves();

} // namespace gs
