// The title's picture, and the pictures of any texture set.
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/xts.h"
#include "prg/show/show.h"
#include "prg/tl/tik_tex.h"
#include <algorithm>
#include <vector>

namespace {

// Draws pictures by name from a texture set that is loaded at frame 0, so that frame has to come
// before the others. The title takes its places from a fixed table; the viewer lays out a whole
// set once, in rows and pages, and then turns the pages with the pad. The layout points into the
// loaded file, which must stay in memory.
struct Placed {
    const XTS_IMAGEINFO *image;
    int page, x, y;
};

// The pieces of its ground, notice, word mark and prompt, by their numbers in ikstTexInfo.
constexpr int kTitle[] = {0, 1, 2, 3, 6, 25, 26, 27, 28, 11, 12, 15, 16};

} // namespace

void show_title(int frame) {
    if (frame == 0)
        load_textures(FILE_SALOGO15_XTS);
    for (const int i : kTitle) {
        const IK_TextureINFO_tag &t = ikstTexInfo[i];
        draw_picture(t.bmpName, t.x, t.y, t.w, t.h);
    }
}

void show_textures(int frame) {
    constexpr int kWide = 512, kHigh = 448;
    static std::vector<Placed> images;
    static int page;
    if (frame == 0) {
        const uint32_t file = file_number(shown_file);
        load_textures(file);
        const auto *set = reinterpret_cast<const XTS_HEADER *>(load_file(file));
        int at_page = 0, x = 0, y = 0, row = 0;
        for (int i = 0; i < set->img_total; i++) {
            const XTS_IMAGEINFO &image = xts_images(set)[i];
            // A picture wider than the page still gets a row, as x is 0 there. After widths of 256
            // and 256, one of 128 would reach 640, so it starts a new row.
            if (x && x + image.width > kWide)
                x = 0, y += row, row = 0;
            // Checked after the row has changed, as that moves y. At y 256 a height of 256 would
            // reach 512, past 448, so the picture opens the next page.
            if (y && y + image.height > kHigh)
                at_page++, x = y = row = 0;
            images.push_back({&image, at_page, x, y});
            x += image.width;
            row = std::max<int>(row, image.height);
        }
    }
    const int last = images.empty() ? 0 : images.back().page;
    if (paxPad[0].trig & PAD_RIGHT)
        page = std::min(page + 1, last);
    if (paxPad[0].trig & PAD_LEFT)
        page = std::max(page - 1, 0);
    for (const Placed &p : images)
        if (p.page == page)
            draw_picture(p.image->key_name, float(p.x), float(p.y), p.image->width, p.image->height,
                         kPriBlend | kPriUnsorted);
}
