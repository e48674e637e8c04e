// A film whose pictures are full of moving edges, played as fast as it goes.
#include "console/machine.h"
#include "console/sound.h"
#include "disc/film/reel.h"
#include "prg/cmn/pax_mem.h"
#include "prg/ima/moo_tgs/moo.h"
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fstream>

// Paints 300 pictures of moving discs, writes them with a sound track as a film file, plays that
// through the game's own player and removes it. The processor time spent is set against the
// console time that passed, which gives the share of a core.
int main() {
    constexpr int kPictures = 300;
    const char name[] = "film_bench.pss";
    Reel reel;
    for (int i = 0; i < kPictures; i++)
        reel.add(paint(kFilmWidth, kFilmHeight, [=](cairo_t *c) {
            for (int k = 0; k < 200; k++)
                disc(c, (i * 7 + k * 37) % 640, (k * 91 + i * (k % 5)) % 420, 5 + k % 50,
                     mix(kNight, kVorxLight, k % 10 * .1));
        }));
    const Bytes file = film_file(reel.finish(), film_sound({}, kPictures));
    // The temporary stream closes at the end of this statement, so the file is complete before it
    // is played.
    std::ofstream(name, std::ios::binary)
        .write(reinterpret_cast<const char *>(file.data()), std::streamsize(file.size()));

    pxMemInit(kHeap, kHeapSize);
    sound::start();
    MOVIE_PARAM request = {};
    std::strcpy(request.File, name);
    const uint32_t tick = machine::tick();
    const std::clock_t start = std::clock();
    mooPlayMovie(&request);
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
    // Sixty ticks make a second: 0.5 s of processor time over 300 ticks is 10 %.
    std::printf("film, 640 x 480, %3.1f MB/s    %8.1f %% of a core\n",
                double(file.size()) / 1e6 * kFilmRate / kPictures,
                seconds / (machine::tick() - tick) * 60 * 100);
    std::remove(name);
}
