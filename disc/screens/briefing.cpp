// The briefings' four screens. BRF00.XTS has what all nine share, BRF01.XTS to BRF09.XTS what tells of one
// stage. The ground is black, and the program itself lays the bands at head and foot.
#include "disc/paint/screen.h"
#include "disc/stages/stagemap.h"
#include "disc/units/equipment.h"
#include "disc/units/machines.h"
#include "prg/bf/btk_layout.h"
#include <algorithm>
#include <cmath>
#include <iterator>

static_assert(std::size(kBfBuilds) == kStoryStages);

// ---- words ----

static const struct {
    const char *forces, *weapons; // two lines and three of the main menu's window
    const char *jow_pilot = "Zud", *buq_pilot = "Wox";
} kWords[kStoryStages] = {
    {"Nobody can get there in time. You are alone.",
     "There was no time to load the rifle. You have the saber, and the Vulcan gun."},
    {"Zud and Wox walk with you, beside the carrier.",
     "Fighters are quick, and stay in the air. The rifle is best against them."},
    {"Zud and Wox stand guard. The carrier is in its hangar.",
     "The bombers stay out of the hammer's reach. Think of them when you choose."},
    {"Zud and Wox go ashore with you, one on either side.",
     "Guns, a fort and an ace: the rifle is quick enough for them all."},
    {"One machine gets in where three would be seen.",
     "For this stage the TAV is fitted with the rifle. There is no choice."},
    {"Zud and Wox are ahead of you, with the carrier.",
     "The TAV still has its fittings from the works: you take the rifle."},
    {"Zud and Wox are with you. An aircraft comes later.",
     "Three heavy machines, and hard to stop. Take what hits hardest."},
    {"Wox starts with you. Zud and an aircraft come later.",
     "They fire from afar and then come close. The rifle answers both.", "Wox", "Zud"},
    {"Zud and Wox fly a JOW each. Further in, ZNs take over.",
     "The way is long, and there is no changing on it. Take what you know best."},
};

static const struct {
    const char *name, *about;
} kWeapons[kBrfSets] = {
    {"Beam rifle", "Fast, straight and strong."},
    {"Bazooka", "Slow shells that reach far."},
    {"Chained hammer", "Throws down what is near."},
};

// Main, fixed, close and other weapon. The TAV's are in the order of BRF_ARM.
constexpr char kNone[] = "None";
static const std::vector<const char *> kArmNames[] = {
    {kWeapons[0].name, kWeapons[1].name, kWeapons[2].name, "Vulcan gun", "Beam saber", kNone}, // TAV
    {"Long beam gun", "Vulcan gun", "Fists", "Cannon"},                                        // JOW
    {"Missiles, four tubes", "Long gun", kNone},                                               // BUQ
    {"Machine guns", kNone, kNone, kNone},                                                     // carrier
    {"Missiles", "Vulcan gun", kNone, kNone},                                                  // jet
    {"Beam guns", "Vulcan gun", kNone, kNone},                                                 // wing
    {"Light beam gun", "Vulcan gun", "Beam saber", kNone},                                     // ZN
};

// ---- painting by the program's records ----

constexpr Colour kStageLine{0x8E3420};
constexpr Type kHeading{Type::kBold, 20, 0}, kSmallBold{Type::kBold, 12.5, 0};
constexpr double kLinesApart = 13.6;

namespace {
class Pictures {
public:
    // `draw` paints in units from the picture's top left corner. Pictures of one texture have its depth.
    void put(const BRF_PICTURE &picture, const Draw &draw, int bits = 4) {
        const BRF_PLACE &place = picture.place;
        const Painting part = paint(int(place.w), int(place.h), draw);
        const auto side = [](double pixels) { return 1 << std::lround(std::log2(pixels)); };
        const Painting &whole = texture(picture.key, bits, side(place.w / (picture.s1 - picture.s0)),
                                        side(place.h / (picture.t1 - picture.t0)));
        const double left = std::round(picture.s0 * whole.width),
                     right = std::round(picture.s1 * whole.width);
        const double top = std::round(picture.t0 * whole.height),
                     bottom = std::round(picture.t1 * whole.height);

        // Some are a texel smaller than their place, and then their first row is shown twice. The window is a
        // texel wider, so one of its columns isn't shown: that one is there twice. The synthesizer rounds to
        // sixteenths.
        constexpr double kRounding = 1. / 32;
        cairo_t *c = cairo_create(whole.surface.get());
        cairo_set_source_surface(c, part.surface.get(), 0, 0);
        cairo_matrix_t from_texels;
        cairo_matrix_init_scale(&from_texels, part.width / (right - left), 1);
        cairo_matrix_translate(&from_texels, -left - kRounding, -std::min(top, bottom - part.height));
        cairo_pattern_set_matrix(cairo_get_source(c), &from_texels);
        cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_NEAREST);
        cairo_rectangle(c, left, top, right - left, bottom - top);
        cairo_set_operator(c, CAIRO_OPERATOR_SOURCE);
        cairo_fill(c);
        cairo_destroy(c);
        cairo_surface_flush(whole.surface.get());
    }
    // The look has no ornament for this place.
    void leave_empty(const BRF_PICTURE &picture) { texture(picture.key, 4, 8, 8); }

    Bytes file() const { return texture_set(set); }

private:
    const Painting &texture(const std::string &key, int bits, int width, int height) {
        const auto old = std::ranges::find(set, key, &Texture::key);
        if (old != set.end())
            return old->picture;
        return set.emplace_back(key, bits, paint(width, height, [](cairo_t *) {})).picture;
    }
    std::vector<Texture> set;
};
} // namespace

// A rectangle in whole pixels.
static void plate(cairo_t *c, double x, double y, double w, double h, Colour colour) {
    box(c, x, down(y), w, down(h), colour);
}

// From here on, measures count from the middle of the screen.
static void on_screen(cairo_t *c, const BRF_PICTURE &picture) {
    cairo_translate(c, -picture.place.x, -down(picture.place.y));
}

static void lines(cairo_t *c, const char *words, int most, double wide) {
    constexpr double kBase = down(13);
    box(c, 0, 0, wide, most * kLinesApart + 2, kFog);
    if (paragraph(c, 0, kBase, words, kSmall, kNight, wide, kLinesApart) > kBase + (most - .5) * kLinesApart)
        refuse("more than %d lines: %s", most, words);
}

// ---- machines, craft and weapons ----

namespace {
// A solid, and the angles from which it is easiest to recognise.
struct Pose {
    Solid solid;
    double yaw, pitch;
};
} // namespace

static Pose machine(const char *name) {
    return {machine_standing(name), 32, 6};
}

static Pose unit(int which) {
    switch (which) {
    case BRF_TAV:
        return machine("TAV");
    case BRF_BUQ:
        return machine("BUQ");
    case BRF_ZN:
        return machine("ZN_");
    case BRF_CARRIER:
        return {carrier(), 68, 6};
    case BRF_JET:
        return {trim_jet(), 42, 42};
    case BRF_WING:
        return {q_wing(), 35, 42};
    default:
        return machine("JOW");
    }
}

static Pose weapon(BRF_ARM which) {
    const Solid solid = which == BRF_RIFLE     ? machine_weapon("TAV").turn('x', -90)
                        : which == BRF_BAZOOKA ? machine_weapon("TAVC2").turn('x', -90)
                        : which == BRF_HAMMER  ? chained_hammer()
                                               : beam_saber();
    return {solid, 72, 10};
}

static bool is_machine(int which) {
    return which != BRF_CARRIER && which != BRF_JET && which != BRF_WING;
}

constexpr Light kFlat = {{}, {}, {1, 1, 1}}; // with a tint, only the outline is left

// Paints a model as large as fits, in the middle of a rectangle of units.
static void show(cairo_t *c, const Pose &model, double x, double y, double w, double h,
                 const Light &light = kStudio, const Colour *tint = nullptr) {
    Point low = {HUGE_VAL, HUGE_VAL}, high = {-HUGE_VAL, -HUGE_VAL};
    for (const Face &face : model.solid.turn('y', model.yaw).turn('x', model.pitch).faces)
        for (const Vec &v : face.corners) {
            low = {std::min(low.x, v.x), std::min(low.y, v.y)};
            high = {std::max(high.x, v.x), std::max(high.y, v.y)};
        }
    const double scale = std::min(w / (high.x - low.x), h / (high.y - low.y));
    portrait(c, model.solid, x + (w - scale * (low.x + high.x)) / 2, y + (h + scale * (low.y + high.y)) / 2,
             scale, model.yaw, model.pitch, light, tint);
}

// Paints cold air as the backdrop of models, in a rectangle of pixels to which all that follows is clipped.
static void backdrop(cairo_t *c, double x, double y, double w, double h) {
    cairo_rectangle(c, x, down(y), w, down(h));
    cairo_clip(c);
    ground(
        c,
        {{{x + w * .45, down(y + h * .5), 80, -1, 1.3}, {x + w, down(y), 60, .6}, {x, down(y + h), 50, .4}},
         {0x93A2B4},
         kTitleColdHigh,
         -1.05,
         .75,
         faint(kColdLines, .7)});
}

// ---- the main menu ----

constexpr double kEntryText = 42;                      // from an entry's left edge
constexpr double kBarLeft = 14, kBarWide = 233;        // of a plain one: it begins at the upright line
constexpr double kWindowWide = 175, kWindowHigh = 134; // the window's picture, in pixels
constexpr double kWordsWide = 180;                     // above it
constexpr double kFootBase = down(209), kFootLeft = -124, kFootRight = 124;

// `note` stands in the highlighted form, after the word.
static void entry(Pictures &pictures, int number, const char *word, const char *note = "",
                  bool locked = false) {
    const auto words = [&](cairo_t *c, Colour colour) {
        const double end = kEntryText + text(c, kEntryText, down(24), word, {Type::kBold, 18, 1}, colour);
        if (locked)
            padlock(c, end + 14, 13.5, colour);
    };
    pictures.put(brf_menu::kEntries[number].row(0, 2), [&](cairo_t *c) {
        plate(c, 0, 0, 256, 32, kFog); // joins the window like a tab
        words(c, locked ? kLockedOnLight : kNight);
        text(c, 216, down(23), note, kHint, kLockedOnLight, kRight);
    });
    pictures.put(brf_menu::kEntries[number].row(1, 2), [&](cairo_t *c) {
        plate(c, kBarLeft, 0, kBarWide, 32, kNight);
        words(c, locked ? kLockedOnNight : kFog);
    });
}

// The light pulses over the plate, so the word has to be readable in every mixture of the two.
static void launch(Pictures &pictures) {
    constexpr double kTop = 4, kHigh = 46;
    const auto word = [](cairo_t *c, Colour colour) {
        text(c, kEntryText, down(kTop + 34), "LAUNCH", {Type::kBold, 26, 1.5}, colour);
    };
    pictures.put(brf_menu::kLaunch, [&](cairo_t *c) {
        plate(c, kBarLeft, kTop, kBarWide, kHigh, kNight);
        word(c, kFog);
    });
    pictures.put(brf_menu::kLaunchLight, [&](cairo_t *c) {
        plate(c, 0, kTop, kBarLeft + kBarWide, kHigh, kWhite);
        plate(c, 26, kTop + 3, kBarLeft + kBarWide - 29, kHigh - 6, kNight);
        word(c, kWhite);
        const double x = 214, y = down(kTop + kHigh / 2);
        shape(c, {{x, y - 10}, {x + 13, y}, {x, y + 10}}, kWhite);
    });
}

// The fog at the foot climbs from the left band to the right one.
static void foot(Pictures &pictures, const BRF_PICTURE &picture, const char *sentence,
                 const std::vector<Hint> &what) {
    pictures.put(picture, [&](cairo_t *c) {
        on_screen(c, picture);
        const double low = down(184), high = down(167), bottom = down(224);
        cairo_move_to(c, -128, low);
        cairo_line_to(c, 20, low);
        cairo_curve_to(c, 75, low, 73, high, 128, high);
        cairo_line_to(c, 128, bottom);
        cairo_line_to(c, -128, bottom);
        ink(c, kFog);
        cairo_fill(c);
        text(c, kFootLeft, kFootBase, sentence, kSmall, kNight);
        hints(c, kFootRight, kFootBase, what, kNight, kRight);
    });
}

static void main_menu(Pictures &pictures) {
    using namespace brf_menu;
    entry(pictures, 0, "ORDERS", "see the film");
    entry(pictures, 1, "FORCES");
    launch(pictures);
    pictures.put(
        kScrews[0],
        [](cairo_t *c) {
            cairo_identity_matrix(c); // the program stretches it
            needle(c, 8, 8, 0);
        },
        8);
    pictures.put(kArrowDown, [](cairo_t *c) { arrow(c, 8, 7, 180, kFog); });
    pictures.put(kArrowUp, [](cairo_t *c) { arrow(c, 8, 7, 0, kFog); });
    pictures.put(kSymbol, [](cairo_t *c) { emblem(c, kQuir, 64, down(64), 48, false); });
    pictures.leave_empty(kOrnaments[0]);
    foot(pictures, kOrnaments[1], "You fly the TAV.", {{kCircle, "Select"}});
    pictures.put(kOrnaments[2], [](cairo_t *c) { word_mark(c, 223, down(49), 22, kFog, kRight); });

    static const char *const kTitles[] = {"Your orders", "Your forces", "Your weapons"};
    for (size_t i = 0; i < std::size(kTitles); i++)
        pictures.put(kHeadings[i], [&](cairo_t *c) { text(c, 48, down(20), kTitles[i], kHeading, kNight); });
}

// ---- its window ----

static std::string stage_line(int n) {
    return "Stage " + std::to_string(n + 1) + ": " + kStages[n].name;
}

static void orders_window(Pictures &pictures, int n) {
    using namespace brf_menu;
    // The words begin in the entry's message, and what doesn't fit there goes on in the larger picture.
    const auto words = [&](cairo_t *c) { lines(c, kStages[n].orders, 3, kWordsWide); };
    pictures.put(kMessages[0], words);
    pictures.put(orders(kBfBuilds[n]), [&](cairo_t *c) {
        words(c);
        cairo_set_operator(c, CAIRO_OPERATOR_CLEAR);
        plate(c, 0, 0, kMessages[0].place.w, kMessages[0].place.h, kNight);
    });
    pictures.put(
        window_picture(kBfBuilds[n], 0),
        [&](cairo_t *c) { stage_map(c, kStages[n], 0, 0, kWindowWide, down(kWindowHigh)); }, 8);
}

// The machines in a row, and the carrier above them. Which aircraft comes isn't known beforehand.
static void line_up(cairo_t *c, const BF_BUILD &build) {
    std::vector<int> machines;
    bool with_carrier = false;
    for (int slot = 0; slot < build.units; slot++)
        if (build.roster[slot] == BRF_CARRIER)
            with_carrier = true;
        else if (is_machine(build.roster[slot]))
            machines.push_back(build.roster[slot]);

    backdrop(c, 0, 0, kWindowWide, kWindowHigh);
    constexpr Colour kInTheHaze{0x7C8DA2};
    if (with_carrier)
        show(c, unit(BRF_CARRIER), 104, 2, 68, 40, kShade, &kInTheHaze);
    // The others stand behind the player's, to the left and the right in turn.
    static const double kBehind[] = {34, 140, 62};
    const double floor = down(kWindowHigh);
    for (size_t i = machines.size() - 1; i > 0; i--) {
        const Pose other = unit(machines[i]);
        portrait(c, other.solid, kBehind[i - 1], floor - (i < 3 ? 10 : 22), i < 3 ? 3.9 : 3.2, other.yaw,
                 other.pitch);
    }
    const Pose own = unit(BRF_TAV);
    portrait(c, own.solid, machines.size() > 3 ? 98 : 84, floor - 5, machines.size() > 1 ? 4.7 : 5.3, own.yaw,
             own.pitch);
}

static void weapon_rack(cairo_t *c, const BF_BUILD &build) {
    backdrop(c, 0, 0, kWindowWide, kWindowHigh);
    const double high = down(kWindowHigh);
    if (!build.weapon_setup) {
        Pose only = weapon(build.fixed_arm == BRF_NO_ARM ? BRF_SABER : build.fixed_arm);
        only.solid = only.solid.turn('x', -25);
        show(c, only, 12, 10, kWindowWide - 24, high - 20);
        return;
    }
    static const double kShelves[] = {5, 33, 66, 110};
    for (int i = 0; i < kBrfSets; i++)
        show(c, weapon(BRF_ARM(i)), 22, kShelves[i], kWindowWide - 44, kShelves[i + 1] - kShelves[i] - 2);
}

static void window(Pictures &pictures, int n) {
    using namespace brf_menu;
    const BF_BUILD &build = kBfBuilds[n];
    pictures.put(kWindow, [&](cairo_t *c) {
        plate(c, 0, 0, kWindow.place.w, kWindow.place.h, kFog);
        text(c, 16, down(64), stage_line(n), kSmallBold, kStageLine);
    });
    // It lies in the window's texture, as the messages do, and the map's caption, which stays empty. Painted
    // with their ground, all these words do with few colours.
    pictures.put(kCaption, [](cairo_t *c) {
        plate(c, 0, 0, kCaption.place.w, kCaption.place.h, kNight);
        text(c, 2, down(30), "BRIEFING", {Type::kBold, 15, .5}, kFog);
    });

    orders_window(pictures, n);
    pictures.put(kMessages[1], [&](cairo_t *c) { lines(c, kWords[n].forces, 2, kWordsWide); });
    pictures.put(
        window_picture(build, 1), [&](cairo_t *c) { line_up(c, build); }, 8);
    pictures.put(kMessages[2], [&](cairo_t *c) { lines(c, kWords[n].weapons, 3, kMessages[2].place.w); });
    pictures.put(
        window_picture(build, 2), [&](cairo_t *c) { weapon_rack(c, build); }, 8);
}

// The stage at a glance, for whoever launches at once. The program lays the map on it.
static void plan(Pictures &pictures, int n) {
    using brf_menu::kPlan;
    constexpr double kMargin = 16;
    pictures.put(kPlan, [&](cairo_t *c) {
        plate(c, 0, 0, kPlan.place.w, kPlan.place.h, kFog);
        text(c, kMargin, down(32), kStages[n].name, kHeading, kNight);
        text(c, kMargin, down(52), "Stage " + std::to_string(n + 1), kSmallBold, kStageLine);
        cairo_translate(c, kMargin, down(56));
        lines(c, kStages[n].aim, 3, kPlan.place.w - 2 * kMargin);
    });
}

// ---- the frame of the force comparison and the weapon set-up ----

constexpr double kRowTop = -157, kRowHigh = 84; // the band that their tiles lie on

static void exit_sign(cairo_t *c, Colour ground, Colour word) {
    plate(c, 8, 6, 52, 26, ground);
    text(c, 34, down(24), "BACK", {Type::kBold, 13, .5}, word, kCentre);
}

static void frame(Pictures &pictures) {
    using namespace brf_frame;
    pictures.put(kOrnament, [](cairo_t *c) { // the double line, as the main menu has it
        for (const double y : {0, 4})
            plate(c, 0, y, 512, 2, kFog);
        plate(c, 0, kRowTop - kOrnament.place.y, 1, kRowHigh,
              kNight); // the band's picture begins beside this
    });
    for (const BRF_PICTURE &guide : kGuideLines)
        pictures.leave_empty(guide);
    pictures.put(kExitSign, [](cairo_t *c) { exit_sign(c, kWhite, kNight); });
    pictures.put(kCaption, [](cairo_t *c) { text(c, 5, down(10), "QUIR", kLabel, kFog); });
}

// The row's band; `under` paints what lies on it below the tiles, in the screen's measures.
static void own_frame(Pictures &pictures, const brf_frame::OWN &own, const char *title, const Draw &under) {
    pictures.put(own.title, [&](cairo_t *c) { text(c, 47, down(24), title, kTitle, kWhite); });
    pictures.put(own.waku, [&](cairo_t *c) {
        on_screen(c, own.waku);
        plate(c, -256, kRowTop, 512, kRowHigh, kNight);
        under(c);
        cairo_translate(c, brf_frame::kExitSign.place.x, down(brf_frame::kExitSign.place.y));
        exit_sign(c, kLockedOnLight, kNight);
    });
    foot(pictures, own.foot, "", {{kSides, "Look"}, {kCircle, "Select"}, {kCross, "To BACK"}});
}

// A meter is painted full; the program darkens the part that is empty.
static void meter(cairo_t *c, double wide, double high, int blocks) {
    for (int i = 0; i < blocks; i++)
        plate(c, i * wide / blocks, 0, wide / blocks - 2, high, kWhite);
}

// ---- the force comparison ----

// Under the cursor, which brightens it, this grey becomes the colour of fog.
constexpr Colour kTile{0x909090};

static void mark(Pictures &pictures, int which) {
    pictures.put(brf_power::kMark.from(brf_power::kUnits[which].mark), [&](cairo_t *c) {
        plate(c, 3, 4, 57, 60, kTile);
        const Pose pose = unit(which);
        if (is_machine(which)) // to one scale, and from the front: their needles tell them apart
            portrait(c, pose.solid, 31.5, down(61), 2.4, 8, 0, kFlat, &kNight);
        else
            show(c, pose, 5, down(6), 53, down(56), kFlat, &kNight);
    });
}

static void arms(Pictures &pictures, int which) {
    const std::vector<const char *> &names = kArmNames[which];
    for (int row = 0; row < std::ssize(names); row++)
        pictures.put(brf_power::arm(brf_power::kUnits[which], row, 0), [&](cairo_t *c) {
            text(c, 0, down(12), names[row], kSmall, names[row] == kNone ? kLockedOnLight : kNight);
        });
}

static void force_comparison(Pictures &pictures) {
    using namespace brf_power;
    own_frame(pictures, kFrame, "FORCES", [](cairo_t *c) {
        for (int slot = 0; slot < kBrfSlots; slot++) // where a unit may be
            plate(c, kMark.place.x + kSlotsApart * slot + 6, kMark.place.y + 7, 54, 57,
                  mix(kNight, kWhite, .06));
    });
    for (int which = 0; which < std::ssize(kArmNames); which++) {
        mark(pictures, which);
        arms(pictures, which);
    }
    pictures.put(kCursor, [](cairo_t *c) {
        plate(c, 1, 2, 62, 65, kWhite);
        shape(c, {{22, down(67)}, {42, down(67)}, {32, down(80)}}, kWhite);
        cairo_set_operator(c, CAIRO_OPERATOR_CLEAR);
        plate(c, 4, 5, 56, 59, kWhite);
    });

    // The table of arms. The sheet lies in front of the heads, so it leaves them a window.
    const auto table = [](cairo_t *c) {
        static const char *const kHeads[kArms] = {"MAIN", "FIXED", "CLOSE", "OTHER"};
        plate(c, 0, 0, 256, 107, kFog);
        text(c, 16, down(17), "Arms", kSmallBold, kStageLine);
        for (int i = 0; i < kArms; i++) {
            const double top = arm(kUnits[0], 0, i).place.y - kArmsWaku.place.y;
            plate(c, 16, top - 2, 224, 1, kWhite);
            text(c, 16, down(top + 12), kHeads[i], kHint, kNight);
        }
    };
    pictures.put(kArmHead, table);
    pictures.put(kArmsWaku, [&](cairo_t *c) {
        cairo_rectangle(c, kArmHead.place.w, 0, 256, 128);
        cairo_clip(c);
        table(c);
    });

    static const char *const kLabels[] = {"POWER", "SPEED", "ARMOUR"};
    for (size_t i = 0; i < std::size(kLabels); i++)
        pictures.put(kItems[i], [&](cairo_t *c) {
            text(c, 59, down(kMeters[i].place.y - kItems[i].place.y + 13), kLabels[i], kHint, kFog, kRight);
        });
    pictures.put(kMeters[0], [](cairo_t *c) { meter(c, kMeterWide, kMeterHigh, 8); });
}

static void unit_names(Pictures &pictures, int n) {
    const auto flown = [](const char *pilot) { return std::string("flown by ") + pilot; };
    const struct {
        const char *name;
        std::string role;
    } names[BRF_UNITS] = {
        {"TAV", "flown by you"},
        {"JOW", flown(kWords[n].jow_pilot)},
        {"BUQ", flown(kWords[n].buq_pilot)},
        {"STRATUS", "the carrier"},
        {"SLEET", "flies in to help"},
        {"HAIL", "flies in to help"},
        {"ZN", "one of many"},
        {"JOW", flown("Zud")},
        {"JOW", flown("Wox")},
    };
    for (int which = 0; which < BRF_UNITS; which++)
        pictures.put(brf_power::name(brf_power::kUnits[which]), [&](cairo_t *c) {
            const double wide = text(c, 0, down(26), names[which].name, kTitle, kWhite);
            text(c, wide + 12, down(26), names[which].role, kSentence, kSecondText);
        });
}

// ---- the weapon set-up ----

static void weapon_set(Pictures &pictures, BRF_ARM which) {
    const brf_weapons::SET &set = brf_weapons::kSets[which];
    // The icon is white, because the program colours it.
    pictures.put(set.icon, [&](cairo_t *c) {
        plate(c, 1, 4, 100, 60, kWhite);
        show(c, weapon(which), 6, down(9), 90, down(50), kFlat, &kNight);
    });
    pictures.put(set.name, [&](cairo_t *c) {
        text(c, 0, down(25), kWeapons[which].name, {Type::kBold, 25, 0}, kWhite);
    });
    pictures.put(
        set.picture,
        [&](cairo_t *c) {
            constexpr double kLeft = 48, kWide = 208, kPictureHigh = 102;
            plate(c, kLeft, 0, kWide, 128, kFog);
            text(c, kLeft + 10, down(kPictureHigh + 18), kWeapons[which].about, kSmall, kNight);
            backdrop(c, kLeft, 0, kWide, kPictureHigh);
            show(c, weapon(which), kLeft + 10, 6, kWide - 20, down(kPictureHigh) - 12);
        },
        8);
}

static void weapon_setup(Pictures &pictures) {
    using namespace brf_weapons;
    own_frame(pictures, kFrame, "WEAPONS", [](cairo_t *) {});
    for (int i = 0; i < kBrfSets; i++)
        weapon_set(pictures, BRF_ARM(i));
    pictures.put(kCursor, [](cairo_t *c) { arrow(c, 8, 6, 0, kWhite); });
    static const char *const kLabels[kMeters] = {"DAMAGE", "RATE OF FIRE", "RANGE",
                                                 "SPEED",  "HOMING",       "FORCE"};
    for (int k = 0; k < kMeters; k++)
        pictures.put(item(k), [&](cairo_t *c) { text(c, 90, down(11), kLabels[k], kHint, kFog, kRight); });
    pictures.put(brf_weapons::meter(0), [](cairo_t *c) { ::meter(c, kMeterWide, kMeterHigh, 10); });
}

// ---- the final decision ----

static void decision(Pictures &pictures, int n) {
    using namespace brf_decision;
    pictures.put(kDialog, [&](cairo_t *c) {
        constexpr double kSheetTop = 34, kLeftText = -112;
        on_screen(c, kDialog);
        plate(c, -128, -128, 256, 128 + kSheetTop, kNight);
        emblem(c, kQuir, 0, down(-89), 24, false);
        text(c, 0, down(-30), "Launch now?", kHeading, kWhite, kCentre);
        // The program darkens the other answer.
        for (const auto &[place, word] : {std::pair{kYes, "YES"}, {kNo, "NO"}}) {
            plate(c, place.x, place.y, place.w, place.h, kWhite);
            text(c, place.x + place.w / 2, down(place.y + 21), word, {Type::kBold, 16, .5}, kNight, kCentre);
        }
        plate(c, -128, kSheetTop, 256, 128 - kSheetTop, kFog);
        text(c, kLeftText, down(kSheetTop + 23), stage_line(n), kSmallBold, kStageLine);
        hints(c, 112, down(117), {{kSides, "Choose"}, {kCircle, "Decide"}}, kNight, kRight);
        cairo_translate(c, kLeftText, down(kSheetTop + 28));
        lines(c, kStages[n].aim, 2, 224);
    });
}

Bytes make(const std::string &name) {
    Pictures pictures;
    if (const int n = std::stoi(name.substr(3, 2)) - 1; n < 0) {
        main_menu(pictures);
        frame(pictures);
        force_comparison(pictures);
        weapon_setup(pictures);
    } else {
        entry(pictures, 2, "WEAPONS", "", !kBfBuilds[n].weapon_setup);
        window(pictures, n);
        plan(pictures, n);
        unit_names(pictures, n);
        decision(pictures, n);
    }
    return pictures.file();
}
