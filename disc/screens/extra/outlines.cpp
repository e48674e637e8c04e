// The outlines of the extra missions: a map, and signs that are laid over it while the voice tells of them
// (prg/xb/xik_missions.h says when). Places are the stages' own, x and z in tenths of a metre; north is up.
#include "disc/paint/map.h"
#include "disc/screens/extra/screens.h"
#include "disc/stages/stages.h"
#include "prg/xb/xik_missions.h"
#include <algorithm>

namespace {
// Where a stage lies on the sheet.
struct View {
    // One and the same spot, first in the field and then on the sheet. The view is laid out from
    // it.
    Point world, sheet;
    // Sheet units for a tenth of a metre.
    double scale;

    // The y is subtracted because z grows to the north and the sheet's y grows downwards. With
    // kValley, (41000, 19000) becomes x = 378 + 23400 * .00465 = 486.8 and y = 316 - 9740 * .00465
    // = 270.7.
    Point operator()(Point p) const {
        return {sheet.x + (p.x - world.x) * scale, sheet.y - (p.y - world.y) * scale};
    }
    // The list is taken by value, so the caller's own points stay in the field's measure.
    Points operator()(Points points) const {
        for (Point &p : points)
            p = (*this)(p);
        return points;
    }
};
} // namespace

// ---- what is drawn ----

static Points points(const Places &places) {
    // The field's z becomes y here, which is what View expects. The points are still in the
    // field's measure.
    Points all;
    for (const Place p : places)
        all.push_back({p.x, p.z});
    return all;
}

// The white goes over the dark line and leaves an edge of (3.4 - 2) / 2 = .7 on both sides.
static void road(cairo_t *c, const Points &way) {
    line(c, way, kQuirDark, 3.4);
    line(c, way, kWhite, 2);
}

// Hills, water and roads, as the stage's field has them.
static void land(cairo_t *c, const View &view, const Land &land) {
    std::vector<Hill> hills;
    for (const Land::Rise &rise : land.rises) {
        const Point at = view(Point{rise.at.x, rise.at.z});
        // The radius shrinks with the map, but the height is passed on in the stage's own measure.
        hills.push_back({at.x, at.y, rise.radius * view.scale, rise.height});
    }
    map_ground(c, hills);
    // Ground, water, roads: this order keeps a road visible where it crosses water. Water is as
    // wide as the scale makes it, while roads have a fixed width, or they would be too thin to
    // see.
    for (const Land::Water &water : land.waters)
        map_water(c, curve(view(points(water.course))), water.wide * view.scale);
    for (const Places &way : land.roads)
        road(c, view(points(way)));
}

// VORX holds what lies between the front and these corners.
static void held(cairo_t *c, const Points &through, const Points &corners) {
    // Only the front is smoothed. The corners are added afterwards and stay sharp. They are points
    // of the sheet, not of the field, and have to go on from the end of the front: in valley() it
    // runs from east to west, so the lower left corner comes first. The other way round, the
    // outline would cross itself.
    const Points front = curve(through);
    Points all = front;
    all.insert(all.end(), corners.begin(), corners.end());
    map_held(c, all);
    // Drawn after the area, so that the line lies on top of its edge.
    map_front(c, front, 20);
}

static void scale_bar(cairo_t *c, const View &view) {
    // The field counts in tenths of a metre, so 5000 are 500 m. With kPlain the bar is 5000 * .008
    // = 40 wide.
    constexpr double kX = kOrdersX + 10, kY = kOrdersY + kOrdersHigh - 12, kHalfKilometre = 5000;
    const double wide = kHalfKilometre * view.scale;
    box(c, kX, kY, wide, 2, kNight);
    text(c, kX + wide + 4, kY + 4.5, "500 m", kLabel, kNight);
}

// A word on a plate, whose middle is at the height y.
static void tag(cairo_t *c, double x, double y, const char *word, Align align = kLeft) {
    const double wide = width(c, word, kHint) + 10;
    // x is the plate's left edge, its middle or its right edge, depending on align. The plate is
    // 10 wider than the word, 5 on either side.
    x -= align == kRight ? wide : align == kCentre ? wide / 2 : 0;
    box(c, x, y - 8, wide, 16, kNight);
    text(c, x + 5, y + 4.3, word, kHint, kWhite);
}

// The word's alignment is that of its plate: kLeft puts it to the right of the sign, starting 11
// away, and kRight puts it to the left, ending 11 away.
static void you(cairo_t *c, Point at, Align word = kLeft) {
    map_player(c, at.x, at.y);
    tag(c, at.x + (word == kLeft ? 11 : -11), at.y, "You", word);
}
static void wingmen(cairo_t *c, const Points &places) {
    for (const Point &p : places)
        map_wingman(c, p.x, p.y);
}
// Takes points of the sheet, as wingmen() does; attack() takes the field's points and a view.
static void enemies(cairo_t *c, const Points &places, Side side) {
    for (const Point &p : places)
        map_enemy(c, p.x, p.y, side);
}
// Paints attackers, each at the start of its way.
static void attack(cairo_t *c, const View &view, const std::vector<Points> &ways, Side side) {
    for (const Points &way : ways) {
        map_way(c, curve(view(way)));
        // The sign stands on the first point given, so the order of a way's points decides where
        // the attacker starts.
        enemies(c, {view(way.front())}, side);
    }
}

static void time_limit(cairo_t *c, double y) {
    tag(c, kOrdersX + kOrdersWide - 6, y, "30 minutes", kRight);
}

namespace {
struct Outline : ExtraPictures {
    // The clip lets the painters run past the sheet, as held() does with its corners at 0 and 512.
    // The number has to be one that the missions' outlines use, or check() will miss a picture.
    void layer(int number, const Draw &draw) {
        whole(number, 8, place(number).bmpName, [&](cairo_t *c) {
            cairo_rectangle(c, kOrdersX, kOrdersY, kOrdersWide, kOrdersHigh);
            cairo_clip(c);
            draw(c);
        });
    }
};
} // namespace

// ---- the first stage: three masts in a valley ----

constexpr View kValley = {{17600, 9260}, {378, 316}, .00465};
// The extra stages follow the story's in kStages: the masts first, then the pass, then the
// carrier's plain.
static const Stage &kMastsPlan = kStages[kStoryStages];

// A force stands at the first point of its way, so the way must not be empty.
static Point sign(const Force &force) {
    return kValley(points(force.way))[0];
}

static void valley(cairo_t *c, Goal whose) {
    land(c, kValley, kMastsPlan.land);
    held(c, kValley({{41000, 19000}, {30000, 15500}, {18000, 14500}, {6000, 12500}, {-10000, 13000}}),
         {{0, 384}, {512, 384}});
    // Each force gets the lesser sign on the ground layer. masts() later lays the full sign over
    // those with a letter, at the same points; the others keep the lesser one.
    for (const Force &goal : kMastsPlan.forces)
        map_lesser_goal(c, sign(goal).x, sign(goal).y, whose);
    scale_bar(c, kValley);
}

static void masts(cairo_t *c, Goal whose) {
    // A force without a letter is passed over here.
    for (const Force &goal : kMastsPlan.forces)
        if (goal.letter)
            map_goal(c, sign(goal).x, sign(goal).y, goal.letter, whose);
}

static void quir_valley(Outline &o) {
    o.layer(448, [](cairo_t *c) { valley(c, kOurs); });
    o.layer(449, [](cairo_t *c) {
        // The first wave stands still here and gets its way in a later layer. Its westernmost sign
        // comes to x = 378 - 7300 * .00465 = 344, so the plate, which ends at 333, stays 11 clear
        // of it. Move the machines and the plate has to be moved by hand.
        enemies(c, kValley({{10300, 17500}, {13600, 18300}, {16900, 17500}}), kVorx);
        tag(c, 333, 276, "First wave", kRight);
    });
    o.layer(450, [](cairo_t *c) {
        masts(c, kOurs);
        tag(c, 330, 194, "Masts", kRight);
    });
    o.layer(451, [](cairo_t *c) {
        // The way of the first wave, without signs, since layer 449 has them. It starts a little
        // to the north of them.
        map_way(c, curve(kValley({{12800, 20500}, {11400, 26100}, {12200, 31500}})));
        attack(c, kValley,
               {{{28700, 19400}, {25500, 28500}, {22500, 32000}},
                {{21000, 19900}, {16400, 23000}, {16300, 31000}},
                {{34000, 37600}, {29000, 36800}, {24500, 36000}}},
               kVorx);
        you(c, kValley(Point{15559, 42212}), kRight);
    });
    o.layer(452, [](cairo_t *c) { time_limit(c, 145); });
}

// The same field from the other side: the masts are now the enemy's goals, and QUIR's machines are
// the attackers.
static void vorx_valley(Outline &o) {
    o.layer(442, [](cairo_t *c) { valley(c, kTheirs); });
    o.layer(443, [](cairo_t *c) { you(c, kValley(Point{26873, 9260})); });
    o.layer(445, [](cairo_t *c) {
        // Starts 2540 north of the player, about 12 on the sheet, so the line doesn't run through
        // the sign.
        map_way(c, curve(kValley({{27200, 11800}, {27300, 16100}, {25500, 23000}, {22300, 30000}})));
    });
    o.layer(444, [](cairo_t *c) { masts(c, kTheirs); });
    o.layer(446, [](cairo_t *c) {
        // These three have no way, as opposed to those in attack() below, which come in from the
        // north-west and the north-east.
        enemies(c, kValley({{17600, 31000}, {7000, 32500}, {13000, 31500}}), kQuir);
        attack(c, kValley,
               {{{-4000, 41000}, {1000, 40000}, {5500, 38500}},
                {{35000, 40100}, {30000, 39500}, {25000, 38500}}},
               kQuir);
        wingmen(c, kValley({{23800, 8000}, {21000, 6800}}));
    });
    o.layer(447, [](cairo_t *c) { time_limit(c, 145); });
}

// ---- the second: a pass, seen from the place of either side's player ----

constexpr View kQuirPass = {{20168, 12476}, {350, 230}, .0085},
               kVorxPass = {{20154, 20148}, {380, 228}, .0078};

// front is about where the front crosses the x axis of the field; the offsets only make the line
// uneven. VORX holds the east, so the corners are those on the right. QUIR's view has the front at
// 27600, east of its player, and VORX's has it at 15500, west of its player.
static void pass(cairo_t *c, const View &view, double front) {
    land(c, view, kStages[kStoryStages + 1].land);
    held(c,
         view({{front + 1200, 36000},
               {front + 300, 24000},
               {front - 600, 16000},
               {front + 600, 7000},
               {front + 800, -3000}}),
         {{512, 384}, {512, 0}});
    scale_bar(c, view);
}

static void timer(cairo_t *c) {
    // kY is the middle of the plate, 160 + 16, and kX - 16 centres its width of 32. The place is
    // on the sheet and not in the field, so both views of the pass can use this as layer 461.
    constexpr double kX = 447, kY = down(176);
    box(c, kX - 16, down(160), 32, down(32), kNight);
    text(c, kX, kY + 1, "30", {Type::kBold, 14, 0}, kWhite, kCentre);
    text(c, kX, kY + 11, "min", kLabel, kWhite, kCentre);
}

static void quir_pass(Outline &o) {
    constexpr View view = kQuirPass;
    o.layer(457, [&](cairo_t *c) {
        pass(c, view, 27600);
        wingmen(c, view({{24000, 14800}, {20158, 20158}}));
    });
    // The player stands at the view's own fixed spot, so this gives view.sheet, (350, 230),
    // whatever the scale.
    o.layer(458, [&](cairo_t *c) { you(c, view(view.world)); });
    o.layer(460, [&](cairo_t *c) {
        // The first three come from the east: x falls from 33500 to 29500.
        attack(c, view,
               {{{33500, 18800}, {31500, 18800}, {29500, 18800}},
                {{33500, 14000}, {31500, 14000}, {29500, 14000}},
                {{33500, 9500}, {31500, 10000}, {29500, 11000}}},
               kVorx);
    });
    o.layer(459, [&](cairo_t *c) {
        // Two come from the south and one from the north. The plate belongs to the southern pair,
        // whose signs are at about y = 289 and 294, and hangs below them at 306.
        attack(c, view,
               {{{24030, 5500}, {24030, 8000}, {23500, 10300}},
                {{18000, 5000}, {18300, 8000}, {19000, 10300}},
                {{16800, 23800}, {17300, 21000}, {17600, 18000}}},
               kVorx);
        tag(c, 372, 306, "Second wave", kCentre);
    });
    o.layer(461, timer);
}

static void vorx_pass(Outline &o) {
    constexpr View view = kVorxPass;
    o.layer(453, [&](cairo_t *c) {
        pass(c, view, 15500);
        wingmen(c, view({{17591, 17500}, {20152, 12466}}));
    });
    o.layer(454, [&](cairo_t *c) { you(c, view(view.world), kRight); });
    o.layer(455, [&](cairo_t *c) {
        // Mirrored for VORX: the first three come from the west, with x rising from 6500 to 11000.
        attack(c, view,
               {{{6500, 23900}, {8800, 23200}, {11000, 21800}},
                {{6500, 15700}, {8800, 15700}, {11000, 15700}},
                {{6500, 9500}, {8800, 10400}, {11000, 10600}}},
               kQuir);
    });
    o.layer(456, [&](cairo_t *c) {
        // Here two come from the north and one from the south, so the plate stands above the
        // northern pair, at 152 over signs at about 171.
        attack(c, view,
               {{{20177, 27500}, {20177, 25000}, {20177, 23000}},
                {{24012, 27500}, {24012, 25000}, {23600, 22300}},
                {{21800, 7600}, {21600, 9000}, {21400, 10500}}},
               kQuir);
        tag(c, 380, 152, "Second wave", kCentre);
    });
    o.layer(461, timer);
}

// ---- the third: a carrier's road, and the duels on the same plain ----

constexpr View kPlain = {{25000, 25000}, {442, 141}, .008};
// The z of the line that the carrier is heading for. On the sheet it comes to 141 + 20000 * .008 =
// 301.
constexpr double kGoalLine = 5000;
static const Land &kSteppe = kStages[kStoryStages + 2].land;

// The duels use this as it is; the carrier's mission adds the front to it.
static void plain(cairo_t *c) {
    land(c, kPlain, kSteppe);
    scale_bar(c, kPlain);
}

static void plain_with_front(cairo_t *c) {
    plain(c);
    held(c, kPlain({{12000, 28500}, {15000, 21500}, {22000, 16500}, {31000, 15000}}), {{512, 0}});
}

static void carrier(cairo_t *c, Goal whose) {
    // kPlain is laid out from the carrier's place, so the sheet's point needs no conversion.
    // Anything that moves the view's spot moves this sign, the "In 5 min" plate and the start of
    // the way as well.
    map_goal(c, kPlain.sheet.x, kPlain.sheet.y, 'C', whose);
}
static void start_time(cairo_t *c) {
    tag(c, kPlain.sheet.x - 14, kPlain.sheet.y + 2, "In 5 min", kRight);
}
static void carrier_way(cairo_t *c) {
    const double y = kPlain(Point{0, kGoalLine}).y;
    box(c, kOrdersX, y - 3, kOrdersWide, 6, kWhite);
    // The narrower band covers the middle of the white one and leaves 1.5 of white above and
    // below.
    box(c, kOrdersX, y - 1.5, kOrdersWide, 3, kDamage);
    tag(c, kOrdersX + kOrdersWide - 6, y + 14, "The line", kRight);
    // Takes the stage's first road for the carrier's, so the order of roads in the stage matters.
    Points way = curve(kPlain(points(kSteppe.roads[0])));
    // Cuts the way short at both ends, so that it touches neither the sign nor the line: what
    // stays is between y = 141 + 12 = 153 and 301 - 11 = 290. This is done after curve(), so the
    // rest keeps the road's bends.
    std::erase_if(way, [=](Point p) { return p.y < kPlain.sheet.y + 12 || p.y > y - 11; });
    map_way(c, way);
}

static void quir_plain(Outline &o) {
    o.layer(468, plain_with_front);
    o.layer(469, [](cairo_t *c) { carrier(c, kTheirs); });
    o.layer(471, [](cairo_t *c) {
        you(c, kPlain(Point{17932, 6510}));
        wingmen(c, kPlain({{14899, 8728}, {22955, 12579}, {8113, 14974}}));
    });
    o.layer(472, [](cairo_t *c) {
        // The guard comes down from near the carrier towards the south-west, where the player and
        // the wingmen stand.
        attack(c, kPlain,
               {{{20500, 21800}, {18500, 17500}, {16000, 12000}},
                {{24000, 20500}, {21000, 15100}, {19000, 10000}},
                {{27300, 21500}, {25500, 18000}, {24000, 15000}}},
               kVorx);
    });
    o.layer(473, start_time);
    o.layer(470, carrier_way);
}

static void vorx_plain(Outline &o) {
    o.layer(462, plain_with_front);
    o.layer(463, [](cairo_t *c) { carrier(c, kOurs); });
    o.layer(464, carrier_way);
    o.layer(465, [](cairo_t *c) {
        you(c, kPlain(Point{21740, 21790}), kRight);
        wingmen(c, kPlain({{25000, 21000}, {18700, 19400}, {16900, 19000}}));
    });
    o.layer(466, [](cairo_t *c) {
        // QUIR's machines come from the west, with x rising and z falling.
        attack(c, kPlain,
               {{{6800, 21800}, {10000, 20500}, {13500, 19000}},
                {{5800, 18500}, {9500, 17500}, {13000, 16000}},
                {{5000, 15300}, {8600, 14300}, {12000, 12500}}},
               kQuir);
    });
    o.layer(467, start_time);
}

// A card with the other machine, whose corner is at (x, y).
static void opponent(cairo_t *c, double x, double y, const char *unit) {
    constexpr double kWide = 92, kHigh = 132;
    // A cairo clip can only get narrower, so it is saved and restored around the card. Otherwise
    // whatever a caller paints next would be cut to the card.
    cairo_save(c);
    cairo_rectangle(c, x, y, kWide, kHigh);
    cairo_clip(c);
    box(c, x, y, kWide, kHigh, kNight);
    // The portrait is set 22 below the card's lower edge, and the clip cuts off what hangs over.
    portrait(c, machine_standing(unit), x + kWide / 2, y + kHigh + 22, 7.4, -28, 4);
    text(c, x + 8, y + 18, unit, {Type::kBold, 14, .5}, kWhite);
    cairo_restore(c);
}

// One set serves both duels. They share the plain and the time limit; 478 and 479 belong to XO1,
// 475 and 477 to QU1. In both, the opponent's way leads towards the player's sign.
static void duels(Outline &o) {
    o.layer(474, plain);
    o.layer(476, [](cairo_t *c) { time_limit(c, 137); });
    o.layer(478, [](cairo_t *c) {
        you(c, kPlain(Point{22306, 20221}));
        opponent(c, 264, 156, "XO1");
    });
    o.layer(479, [](cairo_t *c) {
        attack(c, kPlain, {{{19364, 8419}, {19876, 11060}, {20389, 13702}}}, kQuir);
    });
    o.layer(475, [](cairo_t *c) {
        you(c, kPlain(Point{8078, 14614}));
        opponent(c, 380, 196, "QU1");
    });
    o.layer(477, [](cairo_t *c) {
        attack(c, kPlain, {{{13841, 23274}, {12834, 20650}, {11827, 18027}}}, kQuir);
    });
}

// The set has every picture that the outlines of its missions ask for.
static void check(const Outline &outline, uint32_t file) {
    // Goes through the missions of both sides, as a file may serve more than one of them. An entry
    // of -1 names no picture and is passed over. Pictures that are in the set but not asked for go
    // unnoticed.
    for (const auto &side : kMissions)
        for (const EXTRA_MISSION &mission : side)
            for (const OUTLINE_ENTRY &entry : mission.outline)
                if (mission.file == file && entry.picture != -1 &&
                    !std::ranges::count(outline.set, place(entry.picture).bmpName, &Texture::key))
                    refuse("it lacks %s", place(entry.picture).bmpName);
}

Bytes make(const std::string &name) {
    // Ties the file's name on the disc to the number by which kMissions knows it and to its
    // painter. With a wrong number, check() would compare the set with another mission's outline.
    static const struct {
        const char *name;
        uint32_t file;
        void (*paint)(Outline &);
    } kSets[] = {
        {"SS_QUIR0.XTS", FILE_SS_QUIR0_XTS, quir_valley},
        {"SS_QUIR1.XTS", FILE_SS_QUIR1_XTS, quir_pass},
        {"SS_QUIR2.XTS", FILE_SS_QUIR2_XTS, quir_plain},
        {"SS_VORX0.XTS", FILE_SS_VORX0_XTS, vorx_valley},
        {"SS_VORX1.XTS", FILE_SS_VORX1_XTS, vorx_pass},
        {"SS_VORX2.XTS", FILE_SS_VORX2_XTS, vorx_plain},
        {"SS_WZ.XTS", FILE_SS_WZ_XTS, duels},
    };
    for (const auto &set : kSets)
        if (name == set.name) {
            Outline outline;
            set.paint(outline);
            // Has to come after the painter, which fills the set, and before the set is handed on.
            check(outline, set.file);
            return texture_set(outline.set);
        }
    // Nothing is returned after this, so make() relies on refuse() not coming back.
    refuse("there is no outline of this name");
}
