// The look that all screens share: its colours, type and measures, and the parts that screens are made of.
//
// Everything is painted with Cairo, in units: 512 x 384 square ones lie on the 512 x 448 pixels of the
// screen, which are wider than high.
#pragma once
#include <cairo/cairo.h>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

constexpr double kPixelsPerUnit = 448.0 / 384; // downwards

// A painting is a picture in memory. Its copies share their pixels.
struct Painting {
    int width, height;
    std::shared_ptr<cairo_surface_t> surface; // premultiplied ARGB
};
using Draw = std::function<void(cairo_t *)>;
// Makes a painting of `width` x `height` pixels. It is empty but for what `draw` paints, in units from the
// top left corner.
Painting paint(int width, int height, const Draw &draw);
// Copies the part of a painting from pixel (x, y) on. What lies outside the painting is empty.
Painting cut(const Painting &whole, int x, int y, int width, int height);

// For what is computed pixel by pixel: the whole pixels that the clip touches, and a way to paint them.
// `argb` gives the premultiplied colour of a column and row, counted from the corner of `pixels`.
struct Pixels {
    int left, top, wide, high;
};
Pixels clipped_pixels(cairo_t *c);
void paint_pixels(cairo_t *c, const Pixels &pixels, const std::function<uint32_t(int column, int row)> &argb);

struct Colour {
    uint32_t rgb;
    double alpha = 1;
};
constexpr Colour kNight{0x181840}, kFog{0xD8D8D8}, kWhite{0xF6F6F2}; // bands; sheets; text on night
constexpr Colour kQuirLight{0xEDEFEE}, kQuirDark{0x66788E}, kQuirJoint{0x3A475C}, kQuirLamp{0x9FD4F2};
constexpr Colour kVorxLight{0xD9982E}, kVorxDark{0xA5452C}, kVorxJoint{0x4A2B2B}, kVorxLamp{0xFFD27A};
constexpr Colour kLockedOnLight{0x646A80}, kLockedOnNight{0x9A9EC0}, kSecondText{0xB4B6D0};
constexpr Colour kWarning{0xFFE04A}, kDamage{0xD81E40}; // damage always edged in white

Colour mix(Colour from, Colour to, double t);
Colour faint(Colour colour, double alpha);
void ink(cairo_t *c, Colour colour);

// Shapes.
struct Point {
    double x, y;
};
using Points = std::vector<Point>;
void box(cairo_t *c, double x, double y, double w, double h, Colour colour);
void shape(cairo_t *c, const Points &corners, Colour colour);
void edge(cairo_t *c, const Points &corners, Colour colour, double width); // round a shape, under it
void line(cairo_t *c, const Points &points, Colour colour, double width);
void disc(cairo_t *c, double x, double y, double radius, Colour colour);
Points curve(const Points &through);
double length(const Points &line);
Points beginning(const Points &line, double length);

// Type.
struct Type {
    enum Face { kRegular, kBold, kMono } face;
    double size;
    double space; // between letters
};
constexpr Type kTitle{Type::kBold, 25, 1}, kRow{Type::kBold, 20, .8}, kSetting{Type::kBold, 17, .5};
constexpr Type kHint{Type::kBold, 11.5, 0}, kSentence{Type::kRegular, 14, 0}, kSmall{Type::kRegular, 12.5, 0};
constexpr Type kLabel{Type::kBold, 9.5, .4}; // the smallest

enum Align { kLeft, kCentre, kRight };
double width(cairo_t *c, std::string_view words, Type type);
// Writes words on the base line `y`, and returns their width.
double text(cairo_t *c, double x, double y, std::string_view words, Type type, Colour colour,
            Align align = kLeft);
// Writes lines that are `apart` from one another, and breaks them at `wide` or at a \n. Returns the last base
// line.
double paragraph(cairo_t *c, double x, double y, std::string_view words, Type type, Colour colour,
                 double wide, double apart);
// Writes a counter's figures, each in a cell of w x h pixels (not units), the first at pixel (x, y).
void figures(cairo_t *c, double x, double y, double w, double h, std::string_view words, Colour colour);

// The ground: soft hills in flat tints, and white lines on every second step.
struct Hill {
    double x, y, radius, height;
    double stretch = 1; // along x
};
struct Ground {
    std::vector<Hill> hills;
    Colour low, high; // tints
    double from, to;  // heights that they stand for
    Colour lines;
};
void ground(cairo_t *c, const Ground &ground); // into the clip
constexpr Colour kTitleColdLow{0x9FADBD}, kTitleColdHigh{0xD3D8DB};
constexpr Colour kColdLow{0xC4CAD0}, kColdHigh{0xE2E4E4}, kWarmLow{0xCC8420}, kWarmHigh{0xF3C779};
constexpr Colour kColdLines{0xF6F6F2, .4}, kWarmLines{0xFFF3DC, .4}; // on titles .55

// Paints the weather front between cold air in the west and warm air in the east. Its first sign stands
// `start` from the line's beginning. Signs whose numbers are in `skip` are left out, so that none stands
// behind letters.
void front(cairo_t *c, const Points &line, double start, double apart = 42,
           const std::vector<int> &skip = {});
// Paints the front as maps have it: in the colour of night, with small signs.
void map_front(cairo_t *c, const Points &line, double start, double apart = 27);
void clip_east(cairo_t *c, const Points &front); // draws only in the warm air

// Signs.
double word_mark(cairo_t *c, double x, double base, double height, Colour colour, Align align = kLeft);
enum Side { kQuir, kVorx };
void emblem(cairo_t *c, Side side, double x, double y, double half_height, bool on_light);
enum Button { kCircle, kCross, kTriangle, kSquare, kSides, kUpDown };
struct Hint {
    Button button;
    const char *word;
    const char *key = nullptr; // the name of a button that has no sign: "L1", "SELECT"
};
double key_sign(cairo_t *c, double x, double base, const char *name, Colour colour); // gives its width
void button(cairo_t *c, Button which, double x, double y, Colour colour);
void hints(cairo_t *c, double x, double base, const std::vector<Hint> &hints, Colour colour,
           Align align = kLeft);
void padlock(cairo_t *c, double x, double y, Colour colour);
void needle(cairo_t *c, double x, double y, double degrees);               // the cursor mark
void arrow(cairo_t *c, double x, double y, double degrees, Colour colour); // 0 points up

// Rows of menus, 36 apart (settings 33); `y` is the top of the row's bar.
constexpr double kLeftEdge = 36, kBarHeight = 32;
void row(cairo_t *c, double y, const char *words, bool locked = false, Type type = kRow);
void selected_row(cairo_t *c, double y, double wide, const char *words, bool locked = false,
                  Type type = kRow);
// The band at the foot of the screen, with a sentence and what the buttons do.
constexpr double kBand = 318;
void band(cairo_t *c);
void band(cairo_t *c, const char *sentence, const std::vector<Hint> &hints);
