// The sheets of the battle's display, the pause map and the result pages (IND_ST), and the two choices after
// the result (AFTER_RS). The program shows frames at half strength: they are painted solid, with a gauge's
// window left open.
#include "disc/hud/sheet.h"
#include <algorithm>
#include <cmath>

namespace {

using namespace tk;

constexpr Type kSign{Type::kBold, 9.5, .3};

void ring(cairo_t *c, Point middle, double radius, Colour colour, double width) {
    ink(c, colour);
    cairo_new_path(c);
    cairo_arc(c, middle.x, middle.y, radius, 0, 2 * M_PI);
    cairo_set_line_width(c, width);
    cairo_stroke(c);
}

// Takes away what `draw` covers.
void erase(cairo_t *c, const Draw &draw) {
    cairo_save(c);
    cairo_set_operator(c, CAIRO_OPERATOR_DEST_OUT);
    draw(c);
    cairo_restore(c);
}

// A plate with a window in a white line.
void gauge(cairo_t *c, const Points &outline, const Points &window) {
    shape(c, outline, kNight);
    erase(c, [&](cairo_t *c) { shape(c, window, faint(kNight, .35)); });
    Points closed = window;
    closed.insert(closed.end(), window.begin(), window.begin() + 2);
    line(c, closed, kWhite, 1.5);
}

// Gauges
// ------

void life(cairo_t *c) {
    const Points window = {at(-83, 194), at(82, 194), at(86.5, 203), at(-87, 203)};
    gauge(c, {at(-92, 193), at(87, 193), at(87, 204), at(81, 217), at(-92, 217)}, window);
    erase(c, [](cairo_t *c) { shape(c, {at(-82, 195), at(81, 195), at(85, 202), at(-86, 202)}, kNight); });
    for (int i = 1; i < 4; i++)
        line(c, {at(-86 + 43 * i + .5, 204), at(-86 + 43 * i + .5, 208)}, kWhite, 1.3);
    label(c, {-86, 204, 40, 13}, 2, "LIFE", kLabel, kPure);
}

// Its scale is the altimeter's too.
void boost(cairo_t *c) {
    gauge(c, {at(-238, -95), at(-215, -87), at(-215, 87), at(-238, 95)},
          {at(-235, -89), at(-227, -86), at(-227, 86), at(-235, 89)});
    erase(c, [](cairo_t *c) {
        shape(c, {at(-234, -87), at(-228, -84), at(-228, 84), at(-234, 86)}, kNight);
    });
    for (int i = 0; i <= 8; i++)
        line(c, {at(-226, 60 - 15 * i - .5), at(i % 4 ? -222 : -217, 60 - 15 * i - .5)}, kWhite, 1.3);
}

void compass(cairo_t *c) {
    shape(c, {at(-114, -204), at(115, -204), at(105, -185), at(-104, -185)}, kNight);
    line(c, {at(-114, -203), at(115, -203)}, kWhite, 1.5);
    shape(c, {at(0, -189), at(4, -185), at(-4, -185)}, kPure);
}

// A quarter of the tape, one pixel to the degree. Its own direction is at 0.
void tape(cairo_t *c, const char *direction, const char *next) {
    label(c, {-10, -199, 20, 10}, 1, direction, kSign, kPure, kCentre);
    label(c, {35, -199, 20, 10}, 1, next, kSign, kPure, kCentre);
    for (const float x : {15.f, 30.f, 60.f, 75.f})
        plate(c, {x - .5f, -197, 1.2f, 6}, kPure);
}

// The weapon panel
// ----------------

// One plate for the main and the special weapon, one for the fixed gun, and one for the wingmen and the
// clock.
void plates(cairo_t *c) {
    shape(c, {at(84, 95), at(238, 95), at(238, 141), at(114, 141)}, kNight);
    shape(c, {at(57, 157), at(132, 157), at(143, 174), at(143, 194), at(57, 194)}, kNight);
    shape(c, {at(146, 143), at(238, 143), at(238, 204), at(153, 204), at(146, 193)}, kNight);
}

// The spare magazines stand on a plate of their own. No weapon has a hundred.
void magazines(cairo_t *c, const WEAPON_SLOT &slot) {
    const TK_RECT &cell = slot.pack;
    plate(c, {cell.x + 2 * cell.w - 2, cell.y, 2 * cell.w + 4, cell.h + 1}, kNight);
}

void weapon_panel(cairo_t *c) {
    piece(c, kComradeFrame, plates);
    for (int i = 0; i < 2; i++)
        piece(c, kWeaponSlots[i].waku, [=](cairo_t *c) { magazines(c, kWeaponSlots[i]); });
    piece(c, kWeaponSlots[0].circle, [](cairo_t *c) {
        const TK_RECT &r = kWeaponSlots[0].circle.at;
        const Point middle = at(r.x + r.w / 2, r.y + r.h / 2);
        disc(c, middle.x, middle.y, 7.5, kNight);
        disc(c, middle.x, middle.y, 6.2, kWhite);
    });
    for (int i = 0; i < 3; i++)
        piece(c, kWeaponSlots[i].caption, [=](cairo_t *c) {
            label(c, kWeaponSlots[i].caption.at, 1.6, std::to_string(i + 1), kSign, kNight, kCentre);
        });
}

// The radar
// ---------

constexpr Point kRadar = at(kRadarX, kRadarY);

void radar_back(cairo_t *c) {
    disc(c, kRadar.x, kRadar.y, 36, kNight);
    for (const double radius : {11.5, 23.0})
        ring(c, kRadar, radius, faint(kWhite, .45), 1);
}

void radar_rim(cairo_t *c) {
    disc(c, kRadar.x, kRadar.y, 36, faint(kNight, .35));
    ring(c, kRadar, 41.5, faint(kNight, .75), 11);
    ring(c, kRadar, 35.6, faint(kWhite, .3), 1);
    ring(c, kRadar, 46, kWhite, 1.5);
    for (int degrees = 0; degrees < 360; degrees += 30) {
        const double x = std::sin(degrees * M_PI / 180), y = std::cos(degrees * M_PI / 180);
        const double from = degrees % 90 ? 41 : 38;
        line(c, {{kRadar.x + from * x, kRadar.y + from * y}, {kRadar.x + 44 * x, kRadar.y + 44 * y}}, kWhite,
             degrees % 90 ? .9 : 1.4);
    }
    erase(c, [](cairo_t *c) { plate(c, {-244, 189, 128, 20}, kNight); });
    erase(c, [](cairo_t *c) {
        shape(c, {at(-174, 185), at(-143, 185), at(-141, 189), at(-176, 189)}, kNight);
    });
}

void jamming(cairo_t *c) {
    shape(c, {at(-239, 189), at(-135, 189), at(-141, 204), at(-239, 204)}, faint(kNight, .8));
    label(c, {-233, 189, 56, 15}, 3.3, "JAMMING", kLabel, kPure);
}

void jamming_tab(cairo_t *c) {
    shape(c, {at(-174, 185), at(-143, 185), at(-141, 189), at(-141, 204), at(-176, 204), at(-176, 189)},
          kNight);
}

// The lock
// --------

void target_plate(cairo_t *c) {
    plate(c, {170, -105, 87, 36}, kNight);
    label(c, {201, -84, 12, 12}, 1, "m", kLabel, kPure);
}

// It covers the distance's unit.
void out_of_range(cairo_t *c) {
    plate(c, kOutOfRange.at, kWarning);
    label(c, kOutOfRange.at, 1.2, "TOO FAR", kLabel, kNight, kCentre);
}

// A digit in a cell of pixels, stretched to fill it better than the type does.
Painting digit(int value, int wide, int high, double stretch) {
    return paint(wide, high, [=](cairo_t *c) {
        cairo_translate(c, wide / 2., 0);
        cairo_scale(c, stretch, 1);
        figures(c, -wide / 2., 0, wide, high, std::to_string(value), kPure);
    });
}

void put(cairo_t *c, const Painting &picture, int x, int y) {
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_set_source_surface(c, picture.surface.get(), x, y);
    cairo_paint(c);
    cairo_restore(c);
}

// The toolkit's two small fonts. It cuts the first nine texels wide and mostly shows it in eight pixels,
// which drops the middle column. So that column only repeats its neighbour, and the ninth, which is the next
// digit's first, is empty.
void fonts(cairo_t *c) {
    for (int i = 0; i < 10; i++) {
        const Painting small = digit(i, 8, 10, 1.25);
        put(c, cut(small, 1, 0, 3, 10), 8 * i + 1, 231);
        put(c, cut(small, 3, 0, 4, 10), 8 * i + 4, 231);
        put(c, digit(i, 12, 13, 1.35), 12 * i, 242);
    }
}

void panel(cairo_t *c) {
    piece(c, kLifeFrame, life);
    piece(c, kBoostFrame, boost);
    piece(c, kCompassFrame, compass);
    const char *const directions[] = {"N", "NE", "E", "SE", "S", "SW", "W", "NW"};
    for (int i = 0; i < 4; i++)
        piece(c, compass_tape(i), [&](cairo_t *c) { tape(c, directions[2 * i], directions[2 * i + 1]); });
    weapon_panel(c);
    piece(c, kRadarBack, radar_back);
    piece(c, kJammingFrame, jamming);
    piece(c, kJammingBack, jamming_tab);
    piece(c, kTargetBack, target_plate);
    piece(c, kOutOfRange, out_of_range);

    fonts(c);
    piece(c, kColon, [](cairo_t *c) {
        for (const float y : {195.f, 200.f})
            plate(c, {184.5f, y, 2, 2}, kPure);
    });
}

// A dark edge sets it off against the sky.
void edged(cairo_t *c, const Points &corners, Colour colour) {
    Points closed = corners;
    closed.insert(closed.end(), corners.begin(), corners.begin() + 2);
    line(c, closed, faint(kNight, .6), 1.8);
    shape(c, corners, colour);
}

// The program tints all of these, and shows the lock's frame so faintly that the sheet is strengthened. The
// frame's tints would bleach on white. The two sights, which it shows well enough, are painted the fainter.
void lock(cairo_t *c) {
    constexpr Colour kFrame{0xA0A0A0};
    constexpr double kSights = .6;
    piece(c, kLockCentre, [](cairo_t *c) {
        for (const double x : {-1, 1})
            for (const double y : {-1, 1})
                line(c,
                     {at(.5 + 17 * x, .5 + 10 * y), at(.5 + 17 * x, .5 + 17 * y),
                      at(.5 + 11 * x, .5 + 17 * y)},
                     faint(kFrame, .6), 2.4);
    });
    piece(c, kMainSight, [](cairo_t *c) {
        shape(c, {at(.5, -1.5), at(2, .5), at(.5, 2.5), at(-1, .5)}, kPure); // it mustn't hide the target
    });
    piece(c, kSubSight, [](cairo_t *c) {
        constexpr double kRadius = 9, kOpen = M_PI / 3; // four arcs, between which the target shows
        ink(c, faint(kPure, kSights));
        cairo_set_line_width(c, 1.4);
        for (int side = 0; side < 4; side++) {
            const double from = (side - .5) * M_PI / 2 + kOpen / 2;
            cairo_new_sub_path(c);
            cairo_arc(c, .5, .5, kRadius, from, from + M_PI / 2 - kOpen);
        }
        cairo_stroke(c);
    });
    piece(c, kLockCorner, [](cairo_t *c) {
        edged(c, {at(-81, -68), at(-65, -68), at(-67, -65), at(-78, -65), at(-78, -58), at(-81, -56)},
              kFrame);
    });
    piece(c, kLockTop, [](cairo_t *c) { edged(c, {at(-3, -70), at(3, -70), at(0, -64)}, kFrame); });
    piece(c, kLockSide, [](cairo_t *c) { edged(c, {at(-98, -3), at(-92, .5), at(-98, 4)}, kFrame); });
    piece(c, kLockRail, [](cairo_t *c) { plate(c, {-27, -21.4f, 24, 1.2f}, kFrame); });
}

// The ring round the middle of the view is thin, since it is there all the time.
void view_ring(cairo_t *c) {
    for (const TK_PIECE &arc : {kRingTop, kRingSide})
        piece(c, arc, [](cairo_t *c) { ring(c, {0, 0}, 91, faint(kPure, .45), 1.1); });
}

void view_marks(cairo_t *c) {
    piece(c, kRingSlant, [](cairo_t *c) { line(c, {at(65, -73), at(69, -77.5)}, faint(kPure, .6), 1.4); });
    piece(c, kRingTopMark, [](cairo_t *c) { plate(c, {-.5f, -110, 2, 8}, faint(kPure, .8)); });
}

// They stand over the target and tell of the player, so each says "you". On a plate of its own it can be read
// in any colour and before any ground.
void messages(cairo_t *c) {
    static const char *const kWords[kMessageCount] = {"YOU RUN",
                                                      "YOU WALK",
                                                      "YOU GUARD",
                                                      "YOUR SENSOR IS BROKEN",
                                                      "YOUR ARMS ARE BROKEN",
                                                      "YOUR SHIELD IS BROKEN",
                                                      "YOUR LEGS ARE BROKEN",
                                                      "TURN BACK"};
    constexpr Type kBanner{Type::kBold, 9.5, 0};
    constexpr float kWidest = 55, kMargin = 3; // to either side of the target
    for (int i = 0; i < kMessageCount; i++)
        piece(c, message(i), [=](cairo_t *c) {
            const float half =
                std::min(kWidest, std::round(float(width(c, kWords[i], kBanner)) / 2) + kMargin);
            plate(c, {-half, -56, 2 * half, 11}, kNight);
            label(c, {kMargin - half, -56, 2 * (half - kMargin), 11}, 1.1, kWords[i], kBanner, kPure,
                  kCentre);
        });
}

// Names
// -----

// A cell is 20 texels high, and is shown 11 and 14 pixels high without a filter. So each of its rows is
// painted as the mean of what a pixel of the screen covers there.
void names(cairo_t *c) {
    constexpr double kShifts[] = {-.35, 0, .35};
    cairo_set_operator(c, CAIRO_OPERATOR_ADD);
    for (int i = 0; i <= int(NAME::defend); i++)
        if (NAME(i) != NAME::spare)
            piece(c, name_cell(NAME(i)), [=](cairo_t *c) {
                for (const double shift : kShifts)
                    label(c, {34, -21, 62, 14}, 1.4 + shift, name_of(NAME(i)), {Type::kBold, 12.5, .3},
                          faint(kPure, 1. / std::size(kShifts)));
            });
}

void comrades(cairo_t *c) {
    const NAME wingmen[] = {NAME::jow_st, NAME::buq_st, NAME::zn_st};
    for (int i = 0; i < 3; i++)
        words(c, comrade_name(i), 4.3, name_of(wingmen[i]), kSign);
    words(c, kCarrierName, 4.3, name_of(NAME::vk_st), kSign);
}

// The pause map and the radio
// ---------------------------

void map_words(cairo_t *c) {
    constexpr Type kWord{Type::kBold, 11.5, .6};
    words(c, kPauseWord, 1.1, "PAUSE", kWord, kCentre);
    words(c, kMapWord, 1.1, "FIELD MAP", kWord);
    words(c, kAreaWord, 1.1, "AREA LIMIT", kLabel);
    piece(c, kPauseFlash, [](cairo_t *c) { plate(c, kPauseFlash.at, faint(kPure, .8)); });
    for (int i = 0; i < 4; i++)
        words(c, kMapDirections[i], 1.1, std::string(1, "NESW"[i]), kWord, kCentre);
}

void map_plates(cairo_t *c) {
    piece(c, kMapPlate, [](cairo_t *c) {
        plate(c, kMapLabel, kNight);
        line(c, {at(4, 1), at(30, -5.5), at(100, -5.5)}, kWhite, 1);
    });
    // It is mirrored for the right window, so it carries a sign and no word.
    piece(c, kFaceBasis, [](cairo_t *c) {
        shape(c, {at(-256, -154), at(-146, -154), at(-139, -132), at(-256, -132)}, kNight);
        for (int i = 0; i < 4; i++)
            plate(c, {-238 + 5.f * float(i), -141 - 3.f * float(i), 3, 4 + 3.f * float(i)}, kPure);
    });
}

// The result pages
// ----------------

constexpr Type kPageTitle{Type::kBold, 25, 1}, kColumn{Type::kBold, 12.5, .5};

// A title with a gap for the stage's number.
void title(cairo_t *c, const TK_PIECE &whole, const TK_PIECE &number, const char *kind, int numbers) {
    piece(c, whole, [&](cairo_t *c) {
        const float left = whole.at.x, right = left + whole.at.w, gap = 8;
        const float after = number.at.x + number.at.w + gap;
        label(c, {left, whole.at.y, number.at.x - gap - left, 27}, 2, kind, kPageTitle, kPure, kRight);
        label(c, {after, whole.at.y, right - after, 27}, 2, "RESULT", kPageTitle, kPure);
    });
    for (int i = 0; i < numbers; i++)
        words(c, title_number(number, i), 2, std::to_string(i + 1), kPageTitle, kCentre);
}

void page(cairo_t *c) {
    figures(c, 0, 1, 14, 21, "0123456789", kPure);
    words(c, kPercent, 1, "%", {Type::kBold, 13, 0}, kRight);
    words(c, kMinutesSign, 2, "'", kRow, kCentre);
    words(c, kSecondsSign, 2, "\"", kRow, kCentre);
    piece(c, kHyphen, [](cairo_t *c) { plate(c, {75, -9, 8, 3}, kPure); });

    const char *const headings[] = {"TIME", "DESTROYED", "DURABILITY", "SECURED", "RANK"};
    for (int i = 0; i < 5; i++)
        words(c, kResultHeadings[i], 2, headings[i], kSetting);
    const char *const kinds[] = {"MACHINES", "SHIPS", "OTHERS"};
    for (int i = 0; i < 3; i++)
        words(c, kResultKinds[i], 1, kinds[i], {Type::kBold, 13, .5}, kRight);
    words(c, kPresent, 3, "LATEST", kColumn, kRight);
    words(c, kBest, 3, "BEST", kColumn, kRight);
    words(c, kRecordHint, 4, "Yellow: better than your best.", {Type::kRegular, 11.5, 0});
    piece(c, kNextHint, [](cairo_t *c) { hints(c, 225, at(0, 195).y, {{kCircle, "Next"}}, kPure, kRight); });

    for (int i = 0; i < 8; i++)
        words(c, grade(3 * i + 1), 1.5, std::string(1, "GFEDCBAS"[i]), {Type::kBold, 27, 0}, kCentre);
    piece(c, kNoGrade, [](cairo_t *c) { plate(c, {53, 151, 13, 3}, kPure); });
    for (const TK_PIECE &sign : {kPlus, kMinus})
        piece(c, sign, [](cairo_t *c) { plate(c, {71, 142.4f, 9, 2.2f}, kPure); });
    piece(c, kPlus, [](cairo_t *c) { plate(c, {74.5f, 138.5f, 2, 10}, kPure); });
}

void story_result(cairo_t *c) {
    page(c);
    title(c, kResultTitle, kStageNumber, "STAGE", 9);
    words(c, kCampaignTitle[0], 2, "THE CAMPAIGN'S", kPageTitle, kRight);
    words(c, kCampaignTitle[1], 2, "RESULT", kPageTitle, kRight);
    words(c, kCampaignStage, 2, "STAGE", kSetting);
    words(c, kCampaignRank, 2, "CAMPAIGN RANK", kSetting);
}

void extra_result(cairo_t *c) {
    page(c);
    title(c, kExtraTitle, kExtraNumber, "MISSION", 3);
}

Texture strengthened(Texture texture) {
    texture.strengthened = true;
    return texture;
}

// The program shades the one that isn't chosen.
Texture choice(const TK_PIECE &where, const char *what) {
    return sheet(*where.sheet, 4, [&](cairo_t *c) {
        piece(c, where, [&](cairo_t *c) {
            plate(c, where.at, kWhite);
            label(c, where.at, 8, what, kSetting, kNight, kCentre);
        });
    });
}

} // namespace

Bytes make(const std::string &name) {
    if (name == "AFTER_RS.XTS")
        return texture_set(
            {choice(kChoices[0], "ON TO THE NEXT STAGE"), choice(kChoices[1], "BACK TO THE TITLE")});

    std::vector<Texture> set = {
        sheet(kPanel, 8, panel),
        sheet(kRadarRim, 8, [](cairo_t *c) { piece(c, kRadarFrame, radar_rim); }),
        strengthened(sheet(kLock, 8, lock)),
        sheet(kRing, 4, view_ring),
        sheet(kRingMarks, 4, view_marks),
        sheet(kMessages, 4, messages),
        sheet(kNames, 4, names),
        sheet(kComrades, 4, comrades),
        sheet(kMapWords, 4, map_words),
        sheet(kMapPlates, 8, map_plates),
        sheet(kResult, 4, story_result),
        sheet(kExtraResult, 4, extra_result),
        sheet(kPlain, 4, [](cairo_t *c) { box(c, 0, 0, 8, 8, kPure); }),
    };
    for (Texture &icon : weapon_icons())
        set.push_back(std::move(icon));
    return texture_set(set);
}
