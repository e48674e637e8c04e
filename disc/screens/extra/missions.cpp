// A side's list of missions: its buttons, the sheet with the orders, and the player's rank.
#include "disc/screens/extra/screens.h"
#include <span>

namespace {
// The sheet shows name and task as its title, company beside "With you", and words as the
// paragraph below. A row's position in its list is the mission's number: it picks the button as
// well as the two pictures.
struct Orders {
    const char *name, *task, *company, *words;
};
} // namespace
// Rows from kExtraStages on are the duels, which button() and add_buttons() treat apart. Keep the
// stages first and the duels last.
static const Orders kQuirOrders[kMostMissions] = {
    {"Three masts", "Defend the valley", "nobody",
     "VORX comes for our masts and guns, in two waves. The second keeps growing: destroy it, or hold out. "
     "Lose all five, and you have lost."},
    {"The pass", "Hold your ground", "two BUQ",
     "Three machines come, two of them from the east. After them, more follow for as long as you are in good "
     "shape. Destroy them all, or hold out."},
    {"The carrier", "Stop it before the line", "three BUQ",
     "It leaves the yard after five minutes, and must not reach the line. If you fly TAV, HUW or QU1, you "
     "have to destroy its guard, too."},
    {"Against XO1", "An exercise, one on one", "nobody",
     "When it is hurt, XO1 switches VYRE on. Beat it, or survive three minutes of it. Then you may fly it."},
    {"Against QU1", "An exercise, one on one", "nobody",
     "The newest machine of QUIR, with the best pilot that we could find. Beat it, and you may fly it."},
};
// VORX has no duels, so its list ends with the stages, and the length of the list is what stops
// add_buttons() there.
static const Orders kVorxOrders[kExtraStages] = {
    {"Three masts", "Attack up the valley", "two YW2",
     "QUIR sees too much from its masts. Destroy all three, and both guns, in time. Its machines come in two "
     "waves."},
    {"The pass", "Hold your ground", "two YW2",
     "Three machines come from the west. After them, more follow for as long as you are in good shape. "
     "Destroy them all, or hold out."},
    {"The carrier", "Bring it over the line", "three YW2",
     "It leaves the yard after five minutes, and must not be lost. If you fly YAZ, you have to destroy all "
     "of QUIR's machines, too."},
};

// ---- the sheet ----

constexpr double kText = 272, kTextWide = 196, kName = 280, kStrip = down(28);

// Only the middle of the strip, 128 wide, is painted here. Its height and colour have to stay
// those of the strip in add_sheet(), so that the two join.
static void heading(cairo_t *c) {
    box(c, 304, kOrdersY, 128, kStrip, kNight);
    text(c, kOrdersX + kOrdersWide / 2, kOrdersY + 16.5, "YOUR ORDERS", {Type::kBold, 11.5, .8}, kWhite,
         kCentre);
}

// A height of 96 from 176 ends at 272, where words() begins. If one of the two moves, the other
// has to follow, or they overlap or leave a gap.
static void name(cairo_t *c, const Orders &orders) {
    box(c, kName, down(176), kOrdersX + kOrdersWide - kName, down(96), kFog);
    text(c, kName, 175, orders.name, {Type::kBold, 20, 0}, kNight);
    text(c, kName, 193, orders.task, {Type::kBold, 12.5, 0}, kVorxDark);
    double y = 212;
    // The time is fixed text and not a field of Orders: a mission with another limit would need
    // one.
    for (const auto &[what, value] : {std::pair{"With you", orders.company}, {"Time", "30 minutes"}}) {
        text(c, kName, y, what, kSmall, kLockedOnLight);
        text(c, kName + 68, y, value, kSmall, kNight);
        y += 15;
    }
}

// The ground starts at kText, 8 to the left of the writing at kName, which leaves 272 + 196 - 280
// = 188 for a line.
static void words(cairo_t *c, const Orders &orders) {
    constexpr double kTop = down(272), kEnd = kOrdersY + kOrdersHigh, kWide = kText + kTextWide - kName;
    box(c, kText, kTop, kOrdersX + kOrdersWide - kText, kEnd - kTop, kFog);
    box(c, kName, kTop + 3, kWide, down(1), kNight);
    // paragraph() gives back how far down the text came. If that is lower than 7 above the sheet's
    // end, the orders are refused rather than painted too long.
    if (paragraph(c, kName, kTop + 21, orders.words, kSmall, kNight, kWide, 14.5) > kEnd - 7)
        refuse("the orders of \"%s\" are too long", orders.name);
}

static void add_sheet(ExtraPictures &pictures, int kind, std::span<const Orders> missions) {
    // The program squeezes it, so it has no more than its two colours.
    const Painting sheet = paint(8, 256, [](cairo_t *c) {
        box(c, 0, 0, 8, kOrdersHigh, kFog);
        // Has to come second, as it covers the top of the fog.
        box(c, 0, 0, 8, kStrip, kNight);
    });
    // This one is 8 by 256 whatever its place on the screen, so it goes into the set directly and
    // not through whole().
    pictures.set.push_back({place(kMissionSheet).bmpName, 4, sheet, "plain"});
    pictures.whole(kMissionHeading, 4, "words", heading);
    for (int i = 0; const Orders &orders : missions) {
        pictures.whole(kMissionName[kind] + i, 8, "names", [&](cairo_t *c) { name(c, orders); });
        // i goes up only here, after the name has used it, so both pictures of a mission get the
        // same offset. The lambdas read orders and not i.
        pictures.whole(kMissionWords[kind] + i++, 4, "sheet", [&](cairo_t *c) { words(c, orders); });
    }
}

// ---- the list ----

static void button(cairo_t *c, int mission, bool selected) {
    constexpr Type kWords{Type::kBold, 16, .5};
    const bool duel = mission >= kExtraStages;
    // Duels stand 48 further to the right. The height comes from the table ikgXB_ButtonPos_Y, so a
    // change there moves the painted button too.
    const double x = duel ? 128 : 80, y = down(ikgXB_ButtonPos_Y[mission]);
    // The count starts again at the duels: mission 0 reads "MISSION 1", and mission kExtraStages
    // reads "DUEL 1".
    const std::string words = duel ? "DUEL " + std::to_string(mission - kExtraStages + 1)
                                   : "MISSION " + std::to_string(mission + 1);
    // The grounds match the plain bars in add_buttons(): kNight for kButtonBar, kFog for
    // kSelectedBar.
    box(c, x, y, 96, down(32), selected ? kFog : kNight);
    text(c, x, y + 19.5, words, kWords, selected ? kNight : kWhite);
}

static void add_buttons(ExtraPictures &pictures, int missions) {
    pictures.add_plain(kButtonBar, kNight);
    pictures.add_plain(kSelectedBar, kFog);
    for (int i = 0; i < missions; i++) {
        // The first piece of the first button serves the next two as well.
        const int number = kButtonNumbers.first + i, last = ikgXB_SelectedButton[i][1];
        // For button 0, !shares is 1, which gives the pieces number - 1 and number; for button 1
        // it is 0, which gives number alone. Sharing works only while these buttons have the same
        // x and the same word up to their digit.
        const bool shares = i > 0 && i < kExtraStages;
        const Pieces plain =
            i >= kExtraStages ? kDuelButton[i - kExtraStages] : Pieces{number - !shares, number};
        pictures.ground(plain, 4, "words", [=](cairo_t *c) { button(c, i, false); });
        pictures.ground({last - !shares, last}, 4, "sheet", [=](cairo_t *c) { button(c, i, true); });
    }
}

// Paints which buttons choose the weather, when they are held while a mission is confirmed.
static void weather(cairo_t *c) {
    const double wide = text(c, kLeftEdge, kFootBase, "Weather: hold", kSmall, kWhite);
    hints(c, kLeftEdge + wide + 8, kFootBase,
          {{{}, "Clear", "L1"}, {{}, "Hazy", "R1"}, {{}, "Evening", "L1 R1"}}, kWhite);
}

// Paints the side's machine, which stands below the list and behind QUIR's duels.
static void side_machine(cairo_t *c, int kind) {
    // The clip keeps ground and portrait in the left half, between 224 and the foot, so the box
    // below may simply fill the whole screen.
    cairo_rectangle(c, 0, down(224), 256, kFoot - down(224));
    cairo_clip(c);
    box(c, 0, 0, 512, 384, kBlack);
    if (kind == KIND_QUIR)
        portrait(c, machine_standing("TAV"), 100, 480, 15, 28, 4, kStudio, &kQuirJoint);
    else
        portrait(c, machine_standing("YW2"), 128, 400, 14, 24, 4, kStudio, &kVorxJoint);
}

// ---- the rank: winds, by their strength ----

static void add_ranks(ExtraPictures &pictures, int kind) {
    static const char *const kWinds[] = {"CALM",   "BREATH", "BREEZE", "WIND",    "GUST",
                                         "SQUALL", "GALE",   "STORM",  "TEMPEST", "CYCLONE"};
    // Word i goes to kVorxForceRank[i], so lists of different lengths must not build.
    static_assert(std::size(kWinds) == std::size(kVorxForceRank));
    constexpr Type kWords{Type::kBold, 12.5, .4};
    constexpr double kTop = down(104), kHigh = down(32), kBase = kTop + 18.5;
    const auto add = [&](int number, const char *word, double x, Align align) {
        pictures.whole(number, 4, "words", [&](cairo_t *c) {
            box(c, place(number).x, kTop, place(number).w, kHigh, kNight);
            text(c, x, kBase, word, kWords, kWhite, align);
        });
    };
    pictures.whole(kForceFrame, 4, "words", [&](cairo_t *c) {
        box(c, kOrdersX, kTop, kOrdersWide, kHigh, kNight);
        text(c, kName, kBase, "Your rank", kSmall, kSecondText);
    });
    // This stands outside the test for the side: the files of both sides carry the winds.
    for (size_t i = 0; i < std::size(kWinds); i++)
        add(kVorxForceRank[i], kWinds[i], 420, kCentre);
    if (kind == KIND_QUIR) {
        // Entries 3, 4 and 5 get "3RD", "2ND" and "1ST". These end at 403 and "WIND" starts at
        // 408, so the pieces read "3RD WIND" with 5 between them.
        for (int rank = 3; const char *number : {"3RD", "2ND", "1ST"})
            add(kQuirForceRank[rank++], number, 403, kRight);
        add(kForceRankWord, "WIND", 408, kLeft);
    }
}

Bytes make(const std::string &file) {
    // Any name but SA_QUIR.XTS gives the list of VORX.
    const int kind = file == "SA_QUIR.XTS" ? KIND_QUIR : KIND_VORX;
    // Indexed by kind, so the order here has to be that of the values of KIND_VORX and KIND_QUIR.
    const std::span<const Orders> orders[] = {kVorxOrders, kQuirOrders};
    ExtraPictures pictures;
    pictures.frame(kind, kMissionHead, kMissionEmblem[kind], kMissionLineAndFoot,
                   (std::string(name_of(kind)) + " MISSIONS").c_str(), weather);
    pictures.whole(kMissionMachine[kind], 8, "machine", [=](cairo_t *c) { side_machine(c, kind); });
    add_buttons(pictures, int(orders[kind].size()));
    add_sheet(pictures, kind, orders[kind]);
    add_ranks(pictures, kind);
    return texture_set(pictures.set);
}
