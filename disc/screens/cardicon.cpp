// What a save brings to the memory card for people to see: three icons, as the player's desktop shows them,
// and their description.
#include "disc/make/recipe.h"
#include "disc/paint/look.h"
#include "disc/paint/png.h"
#include "prg/ima/mmr/mmr.h"
#include <cstring>

constexpr int kSide = 64;

static Bytes description() {
    MMR_ICON_SYS icons = {};
    std::strcpy(icons.Title, "CAMPAIGN");
    std::strcpy(icons.FnameView, "tyvo_def.ico");
    std::strcpy(icons.FnameCopy, "tyvo_cpy.ico");
    std::strcpy(icons.FnameDel, "tyvo_del.ico");
    const auto *bytes = reinterpret_cast<const uint8_t *>(&icons);
    return Bytes(bytes, bytes + sizeof icons);
}

// An ICO file with one picture in it, a PNG.
static Bytes icon(const Painting &picture) {
    struct {
        uint16_t zero = 0, icon = 1, pictures = 1;
        uint8_t wide = kSide, high = kSide, colours = 0, none = 0;
        uint16_t planes = 1, bits = 32;
        uint32_t size = 0, at = 22;
    } __attribute__((packed)) head;
    static_assert(sizeof head == 22);
    Bytes file = png_file(picture);
    head.size = uint32_t(file.size());
    file.insert(file.begin(), sizeof head, 0);
    std::memcpy(file.data(), &head, sizeof head);
    return file;
}

Bytes make(const std::string &name) {
    if (name == "ICON15.SYS")
        return description();
    return icon(paint(kSide, kSide, [&](cairo_t *c) {
        cairo_identity_matrix(c); // pixels are square on the desktop
        box(c, 0, 0, kSide, kSide, kNight);
        emblem(c, kQuir, 16, 27, 22, false);
        emblem(c, kVorx, 42, 27, 20, false);
        if (name == "TYVO_CPY.ICO")
            arrow(c, 52, 53, 90, kWhite);
        if (name == "TYVO_DLI.ICO")
            button(c, kCross, 52, 53, kWhite);
    }));
}
