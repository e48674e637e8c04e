// The records of the extra mode: the menu of missions, the rankings, and a unit's results.
#include "disc/screens/extra/screens.h"
#include "disc/screens/results.h"
#include "prg/xb/xik_units.h"

// Missions, places and rows are counted from 0 in the code and from 1 on the screen, so 0 gives
// "1" and 2 gives "3".
static std::string digit(int from_zero) {
    return std::to_string(from_zero + 1);
}

// Between the two lines below the head stands a page's heading.
constexpr double kHeadingBase = down(88);
// The plate starts at down(66), right where heading_line ends (64 and 2 more), and reaches
// down(96), so the base line at down(88) lies inside it.
static void heading_plate(cairo_t *c, double x, double wide) {
    box(c, x, down(66), wide, down(30), kBlack);
}
static void heading_line(cairo_t *c) {
    box(c, 0, down(64), 512, down(2), kWhite);
}

// ---- the menu ----

static void menu_row(cairo_t *c, int mission, bool selected) {
    static const char *const kNames[kExtraStages] = {"Three masts", "The pass", "The carrier"};
    // Entry 0 of the table isn't used for a mission; mission 0 takes entry 1, and the names stand
    // in the same order as the missions.
    const double y = down(ikgXB_REC_MenuButton_Y[1 + mission]), high = down(30), base = y + 19.6;
    const Colour ink = selected ? kNight : kWhite;
    // Only a selected row shows the mission's name and reaches to the right edge. The dark box
    // comes first, as the white pointer, whose tip is at 167, needs a ground to its left. A plain
    // row is a plate from 192 to 320 and nothing more.
    if (selected) {
        box(c, 160, y, 352, high, kNight);
        box(c, 180, y, 332, high, kWhite);
        shape(c, {{180, y}, {167, y + high / 2}, {180, y + high}}, kWhite);
        text(c, 320, base, kNames[mission], kName, ink);
    } else {
        box(c, 192, y, 128, high, kNight);
    }
    text(c, 193, base, "MISSION", {Type::kBold, 19, .8}, ink);
    text(c, 290, base, digit(mission), {Type::kBold, 19, .8}, ink);
}

static Bytes menu() {
    ExtraPictures pictures;
    // dark_screen paints beyond these four pieces, so this has to be ground(); whole() would
    // refuse the pixels beside them.
    pictures.ground({191, 194}, 8, "ground", [](cairo_t *c) { dark_screen(c, "RECORDS"); });
    pictures.whole({195, 197}, 4, "heading", [](cairo_t *c) {
        heading_plate(c, 160, 192);
        text(c, 256, kHeadingBase - 1, "TACTICS BATTLE", kWord, kWhite, kCentre);
    });
    pictures.whole(kRecordMenuLine, 4, "words", heading_line);
    pictures.whole(kRecordMenuFoot, 4, "words", [](cairo_t *c) {
        foot_band(c, {{kCircle, "Open"}, {kCross, "Back"}});
    });
    // A loose picture is painted from the origin and not at a place on the screen. This one is as
    // high as a menu row.
    pictures.add_loose(kRecordMenuBar, 4, "words", [](cairo_t *c) { box(c, 0, 0, 512, down(30), kNight); });
    for (int mission = 0; mission < kExtraStages; mission++) {
        const auto &[left, middle, right] = kRecordMenuSelected[1 + mission];
        pictures.whole(kRecordMenuNames.first + mission, 4, "words",
                       [=](cairo_t *c) { menu_row(c, mission, false); });
        // For mission 0 the range runs from left to right, while missions 1 and 2 add the right
        // piece alone. The row is painted in full each time, and ground() drops what lies outside
        // the range.
        pictures.ground({mission ? right : left, right}, 4, "words",
                        [=](cairo_t *c) { menu_row(c, mission, true); });
    }
    return texture_set(pictures.set);
}

// ---- a mission's pages: their head, and a unit's results ----

static void head(cairo_t *c, int mission) {
    constexpr double kBase = 48;
    dark_screen(c, "");
    // The word and the "No." are the same for each mission. "No." ends at 191 and the number
    // starts at 197, so the number can change without moving anything else.
    text(c, kLeftEdge, kBase, "MISSION", kTitle, kNight);
    text(c, 191, kBase, "No.", kSetting, kNight, kRight);
    text(c, 197, kBase, digit(mission), kTitle, kNight);
}

static void add_result_heading(ExtraPictures &pictures) {
    // Paints one heading word on a plate that takes its left edge, top and width from the piece's
    // own entry. That entry counts in the picture's pixels, hence the division for y. The captures
    // by reference hold because whole() paints before it returns.
    const auto word = [&](int number, const std::string &words, double x) {
        pictures.whole(number, 4, "words", [&](cairo_t *c) {
            box(c, place(number).x, place(number).y / kPixelsPerUnit, place(number).w, down(24), kBlack);
            text(c, x, kHeadingBase, words, kSetting, kWhite);
        });
    };
    word(kResultPlace, "PLACE", 57);
    // The places' numbers all stand at x 122, each on a screen of its own, so they don't paint
    // over one another.
    for (int i = 0; i < kPlaces; i++)
        word(ikgXB_REC_MissionRankNumber[i], digit(i), 122);
    pictures.whole(kResultPlaceEnd, 4, "lines",
                   [](cairo_t *c) { box(c, 162, down(72), 1, down(18), kLine); });
    for (int wzno = 0; wzno < kExtraUnits; wzno++)
        pictures.whole(ikgXB_WZ[wzno].heading, 4, "words", [=](cairo_t *c) {
            heading_plate(c, 192, 128);
            // text() returns the width it took, so the kind follows 10 units after the name,
            // however long that is.
            const double wide = text(c, 194, kHeadingBase, kExtraUnit[wzno].name, kSetting, kWhite);
            text(c, 194 + wide + 10, kHeadingBase, kExtraUnit[wzno].kind, kSmall, kSecondText);
        });
}

static Bytes mission_pages() {
    ExtraPictures pictures;
    pictures.ground(kRecordHead, 8, "ground", [](cairo_t *c) { head(c, 0); });
    for (int mission = 1; mission < kExtraStages; mission++) {
        // The full head is cut once, for mission 0. The others replace just the piece with the
        // number: mission 1 takes kRecordMissionMark itself and mission 2 the one after it.
        const int mark = kRecordMissionMark + mission - 1;
        pictures.ground({mark, mark}, 8, "ground", [=](cairo_t *c) { head(c, mission); });
    }
    pictures.whole(kRecordLine, 4, "lines", heading_line);

    add_result_heading(pictures);
    pictures.ground(kResultHeads, 4, "words", [](cairo_t *c) { result_heads(c, kBlack); });
    pictures.whole(kResultLine, 4, "lines", [](cairo_t *c) {
        for (int i = 0; i < 2; i++)
            box(c, kLeftEdge, row_top(i), 440, down(1), kLine);
    });
    for (int row = 0; row < kRecordLabels; row++) {
        // Row 0 has one piece and each later row two. Counted from the first label, row 0 is piece
        // 0, row 1 is pieces 1 and 2, and row 2 is pieces 3 and 4.
        const int last = kResultLabels.first + 2 * row;
        pictures.ground({row ? last - 1 : last, last}, 4, "words",
                        [=](cairo_t *c) { result_label(c, row, kBlack); });
    }
    // The same band is painted for each number in the list, and each cuts its own part out of it.
    for (const int number : kResultRankLabel)
        pictures.ground({number, number}, 4, "words", [](cairo_t *c) {
            box(c, 0, down(365), 512, down(32), kBlack);
            text(c, 57, kRankBase, "RANK", kWord, kWhite);
            text(c, 138, kRankBase, "from G to S", kHead, kSecondText);
        });
    pictures.whole(kResultFoot, 4, "foot", [](cairo_t *c) {
        foot_band(c, {{kUpDown, "Other places"}, {kCross, "Back"}});
    });
    add_result_values(pictures, kExtraResults, kBlack);
    return texture_set(pictures.set);
}

// ---- the ranking ----

static void side_heading(cairo_t *c, int kind) {
    const bool quir = kind == KIND_QUIR;
    heading_plate(c, 144, 256);
    emblem(c, side_of(kind), 186, down(81), 10, false);
    text(c, 204, kHeadingBase, std::string(name_of(kind)) + "'S BEST", kSetting, kWhite);
    // The arrow stands on the right for QUIR and on the left for VORX, and is turned the opposite
    // way.
    arrow(c, quir ? 356 : 156, down(81), quir ? 90 : -90, kWhite);
}

// Paints three of a side's machines below the places.
static void side_machines(cairo_t *c, int kind) {
    // The kind is used as an index here, so the two kinds must be 0 and 1, and the rows must
    // follow that order.
    static const char *const kUnits[2][3] = {{"KUX", "VEQ", "YW2"}, {"JOW", "TAV", "ZN"}};
    constexpr double kTop = down(280);
    const bool quir = kind == KIND_QUIR;
    // The machines reach below the foot's upper edge and may be wider than the heading's pieces.
    // The clip cuts them off there; without it, whole() would refuse the stray pixels. It also
    // limits the black box below to this field.
    cairo_rectangle(c, 144, kTop, 256, kFoot - kTop);
    cairo_clip(c);
    box(c, 0, 0, 512, 384, kBlack);
    for (int i = 0; i < 3; i++)
        portrait(c, machine_standing(kUnits[kind][i]), quir ? 188 + 84 * i : 201 + 78 * i, kFoot + 1,
                 quir ? 4.9 : 4.5, -28, 0, kStudio, quir ? &kQuirJoint : &kVorxJoint);
}

static void side_foot(cairo_t *c, int kind) {
    foot_band(c, {{kCircle, "Open"}, {kCross, "Back"}});
    // Names the other side, the one that the player can change to. It ends at 344, to the left of
    // the band's own hints.
    hints(c, 344, kFootBase, {{kSides, name_of(kind == KIND_QUIR ? KIND_VORX : KIND_QUIR)}}, kSecondText,
          kRight);
}

// Paints one place's row from x on: its plate, a word and a smaller one.
static void ranked(cairo_t *c, int place, double x, double wide, bool selected, const std::string &word,
                   const char *lesser = "") {
    const double y = down(ikgXB_REC_RankButton_Y[place]);
    box(c, x, y, wide, kRowHigh, selected ? kWhite : kNight);
    text(c, x + 4, y + kRowBase + .8, word, kSetting, selected ? kNight : kWhite);
    // Without a word before it, the smaller text moves up to the row's start, as in "nobody yet".
    text(c, x + (word.empty() ? 4 : 56), y + kRowBase + .8, lesser, kSmall,
         selected ? kLockedOnLight : kSecondText);
}

static void add_places(ExtraPictures &pictures, bool selected) {
    for (int i = 0; i < kPlaces; i++)
        pictures.whole((selected ? kRankingSelectedPlace : kRankingPlaces.first) + i, 4, "rows",
                       [=](cairo_t *c) { ranked(c, i, 32, 32, selected, digit(i)); });
    // This picture and the units' below are painted in the row of place 0 whichever place they are
    // shown at, so their entries in the table must lie in that row.
    pictures.whole(selected ? kRankingSelectedNobody : kRankingNobody, 4, "rows",
                   [=](cairo_t *c) { ranked(c, 0, 64, 128, selected, "", "nobody yet"); });
    for (int wzno = 0; wzno < kExtraUnits; wzno++)
        pictures.whole(selected ? ikgXB_WZ[wzno].ranked_selected : ikgXB_WZ[wzno].ranked, 4, "rows",
                       [=](cairo_t *c) {
                           ranked(c, 0, 64, 128, selected, kExtraUnit[wzno].name, kExtraUnit[wzno].kind);
                       });
}

static Bytes ranking() {
    ExtraPictures pictures;
    for (const int kind : {KIND_VORX, KIND_QUIR}) {
        // The heading must be painted first: side_machines leaves its clip set, and anything
        // painted after it would be lost outside that field.
        pictures.whole(kRankingHeading[kind], 4, name_of(kind), [=](cairo_t *c) {
            side_heading(c, kind);
            side_machines(c, kind);
        });
        pictures.ground(kRankingFoot[kind], 4, "rows", [=](cairo_t *c) { side_foot(c, kind); });
    }
    // The two feet differ only in the hint that names the other side, so the pieces at the ends
    // are cut once, from QUIR's.
    for (const int end : {kRankingFootLeft, kRankingFootRight})
        pictures.ground({end, end}, 4, "rows", [](cairo_t *c) { side_foot(c, KIND_QUIR); });
    pictures.ground(kRankingHeads, 4, "heads", [](cairo_t *c) {
        box(c, 0, down(102), 512, down(16), kBlack);
        text(c, kRankingGrade_X[0] + 10, down(115), "LATEST", kHead, kSecondText, kCentre);
        text(c, kRankingGrade_X[1], down(115), "BEST", kHead, kSecondText);
    });

    pictures.add_loose(kRankingBar, 4, "rows", [](cairo_t *c) { box(c, 0, 0, 512, kRowHigh, kNight); });
    pictures.add_loose(kRankingTile, 4, "rows", [](cairo_t *c) { box(c, 0, 0, 32, kRowHigh, kWhite); });
    // The tile brings its dark ground along, and the pointer's tip reaches 13 units in at half the
    // row's height.
    pictures.add_loose(kRankingPoint, 4, "rows", [](cairo_t *c) {
        box(c, 0, 0, 32, kRowHigh, kNight);
        shape(c, {{0, 0}, {13, kRowHigh / 2}, {0, kRowHigh}}, kWhite);
    });
    pictures.add_loose(kRankingNoGrade, 4, "rows", [](cairo_t *c) { no_rank(c, false); });
    add_places(pictures, false);
    add_places(pictures, true);
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    // Any name but these two gives the ranking; nothing is refused here.
    return name == "TBR_MENU.XTS" ? menu() : name == "TBR_MISN.XTS" ? mission_pages() : ranking();
}
