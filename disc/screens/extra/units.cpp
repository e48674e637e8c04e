// The choice of a unit: a side's common set with the list, and for each unit the same set again with its
// data sheet at the end. The program exchanges them under sprites that stay (disc/make/areas.cpp checks that
// it can).
#include "disc/screens/extra/screens.h"
#include "prg/xb/xik_units.h"

// ---- the list ----

constexpr double kRowTop = down(ikgXB_WZMenuField_Y[0]), kRowHigh = down(23);

static void row_name(cairo_t *c, const char *name, Colour plate, Colour ink) {
    box(c, 32, kRowTop, 64, kRowHigh, plate);
    text(c, kLeftEdge, kRowTop + 15.6, name, {Type::kBold, 16, .5}, ink);
}

// The box for a mission that the unit has cleared, and its tick: the same on plain and selected rows.
constexpr double kBoxX = 210, kBoxY = kRowTop + down(3), kBoxWide = 15, kBoxHigh = down(17);
static void clear_frame(cairo_t *c) {
    box(c, kBoxX, kBoxY, kBoxWide, kBoxHigh, kLockedOnLight);
    cairo_set_operator(c, CAIRO_OPERATOR_CLEAR);
    box(c, kBoxX + 1, kBoxY + down(1), kBoxWide - 2, kBoxHigh - down(2), kNight);
}
static void clear_mark(cairo_t *c) {
    box(c, kBoxX, kBoxY, kBoxWide, kBoxHigh, kWhite);
    line(c, {{kBoxX + 3.2, kBoxY + 7.2}, {kBoxX + 6.2, kBoxY + 10.6}, {kBoxX + 12, kBoxY + 3.6}}, kNight,
         2.4);
}

static void add_common(ExtraPictures &pictures, int kind) {
    pictures.frame(kind, kUnitHead, kUnitEmblem[kind], kUnitLineAndFoot, "YOUR MACHINE", [](cairo_t *c) {
        text(c, kLeftEdge, kFootBase, "In missions 1 to 3, a tick means cleared.", kSmall, kWhite);
    });
    pictures.ground({kUnitTile, kUnitTile}, 4, "words",
                    [](cairo_t *c) { box(c, 0, kRowTop, 32, kRowHigh, kNight); });
    pictures.ground({kUnitSelectedTile, kUnitSelectedTile}, 4, "selected",
                    [](cairo_t *c) { box(c, 0, kRowTop, 32, kRowHigh, kFog); });
    pictures.whole(kClearFrame, 4, "box", clear_frame);
    pictures.whole(kClearMark, 4, "tick", clear_mark);
    for (int i = 0; i < kForces[kind].count; i++) {
        const int wzno = kForces[kind].first + i;
        const char *const name = kExtraUnit[wzno].name;
        pictures.whole(ikgXB_WZ[wzno].listed, 4, "words",
                       [=](cairo_t *c) { row_name(c, name, kNight, kWhite); });
        pictures.whole(ikgXB_WZ[wzno].selected, 4, "selected",
                       [=](cairo_t *c) { row_name(c, name, kFog, kNight); });
    }
}

// ---- a data sheet: the machine in its side's air, and its arms below ----

constexpr double kX = 256, kTop = down(112), kSheet = 258, kEnd = down(368), kText = kX + 12;

static void air(cairo_t *c, int kind) {
    const std::vector<Hill> hills = {{410, 180, 95, kind == KIND_QUIR ? -1.1 : 1.1}, {270, 260, 70, .3}};
    if (kind == KIND_QUIR)
        ground(c, {hills, kTitleColdLow, kTitleColdHigh, -1.05, .3, kColdLines});
    else
        ground(c, {hills, kWarmLow, kWarmHigh, -.45, 1.2, kWarmLines});
}

// Tells how the unit's other paints are chosen.
static void paints(cairo_t *c, const EXTRA_WZ &wz) {
    if (!wz.paints[0])
        return;
    const bool several = wz.paints[0] != wz.paints[1];
    text(c, kText, 198, "PAINT: HOLD", kLabel, kNight);
    static const char *const kKeys[] = {"R1 R2", "L1 L2", "L2 R2"};
    for (int i = 0; i < (several ? 3 : 1); i++)
        key_sign(c, kText, 214 + 16 * i, kKeys[i], kNight);
}

// Lists the unit's arms one after the other, and never breaks one at a line's end.
static void arms(cairo_t *c, const RosterUnit &unit) {
    constexpr double kApart = 14;
    box(c, kX, kSheet, 512 - kX, kEnd - kSheet, kFog);
    double x = kText, y = kSheet + 18;
    for (const char *arm : arms_of(unit, true)) {
        if (x + width(c, arm, kSmall) > 476)
            x = kText, y += 14.5;
        if (x > kText)
            disc(c, x - kApart / 2, y - 4, 1.5, kLockedOnLight);
        x += text(c, x, y, arm, kSmall, kNight) + kApart;
    }
    if (y > kEnd - 7)
        refuse("%s has more arms than its sheet has lines", unit.name);
}

static void data_sheet(cairo_t *c, int wzno) {
    const ExtraUnit &unit = kExtraUnit[wzno];
    const int kind = kind_of(wzno);
    cairo_rectangle(c, kX, kTop, 512 - kX, kEnd - kTop);
    cairo_clip(c);
    air(c, kind);
    portrait(c, machine_within(unit.name, kind == KIND_QUIR ? 19.5 : 17, 18), kind == KIND_QUIR ? 422 : 430,
             kSheet - 9, kind == KIND_QUIR ? 7.3 : 8.2, -28, 6);
    text(c, kText, 125, unit.name, kTitle, kNight);
    text(c, kText, 141, unit.kind, kSmall, kNight);
    if (tb_prm[size_t(wzno)].rank == 0)
        text(c, kText, 154, "strong enemies", kSmall, kNight);
    text(c, kText, 170, "DURABILITY", kLabel, kNight);
    text(c, kText, 184, std::to_string(GetPlayerWzLifeMaxTB(wzno)), {Type::kMono, 14, 0}, kNight);
    paints(c, ikgXB_WZ[wzno]);

    arms(c, roster(unit.name));
}

Bytes make(const std::string &name) {
    ExtraPictures pictures;
    for (int wzno = 0; wzno < kExtraUnits; wzno++)
        if (name == std::string("TBWZ_") + kExtraUnit[wzno].set + ".XTS") {
            add_common(pictures, kind_of(wzno));
            pictures.whole(spec_picture(wzno), 8, "data sheet", [=](cairo_t *c) { data_sheet(c, wzno); });
            return texture_set(pictures.set);
        }
    add_common(pictures, name == "TBWZ_E01.XTS" ? KIND_QUIR : KIND_VORX);
    return texture_set(pictures.set);
}
