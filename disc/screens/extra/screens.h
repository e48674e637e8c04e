// What the recipes of BN_PLN's screens share. But for the top menu, these screens stand on black.
#pragma once
#include "disc/paint/screen.h"
#include "disc/units/machines.h"
#include "disc/units/roster.h"
#include "prg/xb/xik_tex.h"

constexpr Colour kBlack{0x000000};

struct ExtraPictures : ScreenPictures {
    ExtraPictures() : ScreenPictures{ikxbTexInfo.data()} {}

    // Both cut pieces out of a screen. If `draw` paints beside the pieces, the first leaves that out and the
    // second refuses it.
    void ground(Pieces pieces, int bits, const char *table, const Draw &draw);
    void whole(Pieces pieces, int bits, const char *table, const Draw &draw);
    void whole(int number, int bits, const char *table, const Draw &draw) {
        whole({number, number}, bits, table, draw);
    }

    // Round the screens of a side: head with title and emblem, a line below it, and a foot with some advice.
    void frame(int kind, Pieces head, int emblem, Pieces line_and_foot, const char *title,
               const Draw &advice);
};

inline const IK_TextureINFO_tag &place(int number) {
    return ikxbTexInfo[size_t(number)];
}

constexpr Side side_of(int kind) {
    return kind == KIND_QUIR ? kQuir : kVorx;
}
constexpr const char *name_of(int kind) {
    return kind == KIND_QUIR ? "QUIR" : "VORX";
}

// The band at the foot of all screens, and the base line of its words.
constexpr double kFoot = down(400), kFootBase = 364;
void foot_band(cairo_t *c, const std::vector<Hint> &what);

// The sheet of missions and outlines.
constexpr double kOrdersX = 256, kOrdersY = down(144), kOrdersWide = 224, kOrdersHigh = down(248);

// The words for each unit, in the order of their numbers.
struct ExtraUnit {
    const char *name, *kind;
    const char *set; // its texture set is called TBWZ_ and this
};
extern const ExtraUnit kExtraUnit[kExtraUnits];
const RosterUnit &roster(const char *name);
