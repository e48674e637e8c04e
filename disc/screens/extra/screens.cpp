/*
 * Turns painted screens into the texture pieces of the extra mode, and keeps the parts and unit
 * data that its screens share. ground() and whole() both paint a full screen and hand it to add(),
 * but whole() first counts the pixels that no piece would take. frame() paints one screen and
 * shares it out among several tables, with foot_band() for its lower edge. The units' words are
 * found by number, their roster entries by name.
 */
#include "disc/screens/extra/screens.h"
#include <cstring>

// Counts the pixels that aren't empty.
static int painted(const Painting &picture) {
    // Rows are stepped by the surface's stride in bytes, which may be more than width times 4. A
    // pixel counts as soon as any of its bits is set.
    const uint8_t *row = cairo_image_surface_get_data(picture.surface.get());
    int count = 0;
    for (int y = 0; y < picture.height; y++, row += cairo_image_surface_get_stride(picture.surface.get()))
        for (int x = 0; x < picture.width; x++)
            count += reinterpret_cast<const uint32_t *>(row)[x] != 0;
    return count;
}

void ExtraPictures::ground(Pieces pieces, int bits, const char *table, const Draw &draw) {
    add(screen(draw), pieces.first, pieces.last, bits, table);
}

void ExtraPictures::whole(Pieces pieces, int bits, const char *table, const Draw &draw) {
    const Painting all = screen(draw);
    // Starts with all painted pixels and takes off those inside each piece. With 1000 painted and
    // pieces that hold 600 and 380, 20 are left and the picture is refused. The pieces mustn't
    // overlap, or shared pixels would be taken off twice.
    int beside = painted(all);
    for (const int number : pieces.all()) {
        const IK_TextureINFO_tag &t = place(number);
        beside -= painted(cut(all, int(t.x), int(t.y), int(t.w), int(t.h)));
    }
    if (beside > 0)
        refuse("%d pixels are painted beside %s", beside, place(pieces.first).bmpName);
    add(all, pieces.first, pieces.last, bits, table);
}

void ExtraPictures::frame(int kind, Pieces head, int emblem_picture, Pieces line_and_foot, const char *title,
                          const Draw &advice) {
    constexpr double kLine = down(64);
    const Painting frame = screen([&](cairo_t *c) {
        box(c, 0, 0, 512, kLine, kNight);
        text(c, kLeftEdge, 45, title, kTitle, kWhite);
        box(c, 0, kLine, 512, down(2), kWhite);
        box(c, 0, kLine + down(4), 512, down(1), kWhite);
        box(c, 416, kLine + down(5), 72, down(35), kBlack); // the emblem's edges need a ground
        box(c, 416, kLine + down(2), 72, down(2), kBlack);
        emblem(c, side_of(kind), 452, kLine + down(2), 28, false);
        foot_band(c, {{kCircle, "Select"}, {kCross, "Back"}});
        advice(c);
    });
    add(frame, head.first, head.last, 4, "words");
    add(frame, line_and_foot.first + 1, line_and_foot.last, 4, "words");
    // The first piece of the line goes with the emblem at 8 bits, which is why the 4-bit range
    // above starts one later.
    add(frame, line_and_foot.first, 8, "emblem");
    add(frame, emblem_picture, 8, "emblem");
}

void foot_band(cairo_t *c, const std::vector<Hint> &what) {
    box(c, 0, kFoot, 512, 384 - kFoot, kNight);
    hints(c, 476, kFootBase, what, kSecondText, kRight);
}

const ExtraUnit kExtraUnit[kExtraUnits] = {
    {"ZN", "standard", "ZN"},    //
    {"BUQ", "long gun", "BUQ"},  //
    {"JOW", "artillery", "JOW"}, //
    {"TAV", "all-round", "TAV"}, //
    {"JE2", "flyer", "JE2"},     //
    {"HUW", "marksman", "HUW"},  //
    {"XO1", "prototype", "XO1"}, //
    {"QU1", "prototype", "QU1"}, //
    {"YW2", "standard", "YW2"},  //
    {"VEQ", "fencer", "VEQ"},    //
    {"KUX", "heavy", "KUX"},     //
    {"FIK", "swimmer", "FIK"},   //
    {"WUF", "wader", "VYB"},     //
    {"QOV", "diver", "WEJ"},     //
    {"YW1", "veteran", "YW1"},   //
    {"YUB", "leader", "YUB"},    //
    {"JIP", "ace's own", "JIP"}, //
    {"PUX", "ace's own", "PUX"}, //
    {"DWI", "long arms", "DWI"}, //
    {"HEB", "fortress", "HEB"},  //
    {"YAZ", "newest", "YAZ"},    //
};

const RosterUnit &roster(const char *name) {
    for (const RosterUnit &unit : kRoster)
        if (std::strcmp(unit.name, name) == 0)
            return unit;
    // refuse() must not return, as there is no unit to give back after it.
    refuse("disc/units/roster.h has no unit %s", name);
}
