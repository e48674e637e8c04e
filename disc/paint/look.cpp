#include "disc/paint/look.h"
#include <algorithm>
#include <cmath>

constexpr double kTurn = 2 * M_PI;

Painting paint(int width, int height, const Draw &draw) {
    Painting painting = {
        width,
        height,
        {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy}};
    cairo_t *c = cairo_create(painting.surface.get());
    // Letters have to come out the same whatever the desktop's settings are.
    cairo_font_options_t *options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_set_font_options(c, options);
    cairo_font_options_destroy(options);
    cairo_scale(c, 1, kPixelsPerUnit);
    draw(c);
    cairo_destroy(c);
    cairo_surface_flush(painting.surface.get());
    return painting;
}

Painting cut(const Painting &whole, int x, int y, int width, int height) {
    return paint(width, height, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_set_source_surface(c, whole.surface.get(), -x, -y);
        cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_NEAREST);
        cairo_paint(c);
    });
}

Pixels clipped_pixels(cairo_t *c) {
    double x0, y0, x1, y1;
    cairo_clip_extents(c, &x0, &y0, &x1, &y1);
    cairo_user_to_device(c, &x0, &y0);
    cairo_user_to_device(c, &x1, &y1);
    const int left = int(std::floor(x0)), top = int(std::floor(y0));
    return {left, top, int(std::ceil(x1)) - left, int(std::ceil(y1)) - top};
}

void paint_pixels(cairo_t *c, const Pixels &pixels,
                  const std::function<uint32_t(int column, int row)> &argb) {
    cairo_surface_t *surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixels.wide, pixels.high);
    cairo_surface_flush(surface);
    for (int row = 0; row < pixels.high; row++) {
        auto *line = reinterpret_cast<uint32_t *>(cairo_image_surface_get_data(surface) +
                                                  row * cairo_image_surface_get_stride(surface));
        for (int column = 0; column < pixels.wide; column++)
            line[column] = argb(column, row);
    }
    cairo_surface_mark_dirty(surface);
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_set_source_surface(c, surface, pixels.left, pixels.top);
    cairo_paint(c);
    cairo_restore(c);
    cairo_surface_destroy(surface);
}

// Colours and shapes.

static double part(Colour colour, int shift) {
    return (colour.rgb >> shift & 255) / 255.0;
}

Colour mix(Colour from, Colour to, double t) {
    uint32_t rgb = 0;
    for (int shift = 0; shift < 24; shift += 8)
        rgb |= uint32_t(std::lround(255 * std::lerp(part(from, shift), part(to, shift), t))) << shift;
    return {rgb, std::lerp(from.alpha, to.alpha, t)};
}

Colour faint(Colour colour, double alpha) {
    return {colour.rgb, colour.alpha * alpha};
}

void ink(cairo_t *c, Colour colour) {
    cairo_set_source_rgba(c, part(colour, 16), part(colour, 8), part(colour, 0), colour.alpha);
}

static void path(cairo_t *c, const Points &points) {
    cairo_new_path(c);
    for (const Point &p : points)
        cairo_line_to(c, p.x, p.y);
}

// Moves x to the nearest border between pixels, so that straight edges are sharp.
static double sharp_x(cairo_t *c, double x) {
    double y = 0;
    cairo_user_to_device(c, &x, &y);
    x = std::round(x), y = 0;
    cairo_device_to_user(c, &x, &y);
    return x;
}
static double sharp_y(cairo_t *c, double y) {
    double x = 0;
    cairo_user_to_device(c, &x, &y);
    y = std::round(y), x = 0;
    cairo_device_to_user(c, &x, &y);
    return y;
}

void box(cairo_t *c, double x, double y, double w, double h, Colour colour) {
    const double left = sharp_x(c, x), top = sharp_y(c, y);
    ink(c, colour);
    cairo_new_path(c);
    cairo_rectangle(c, left, top, sharp_x(c, x + w) - left, sharp_y(c, y + h) - top);
    cairo_fill(c);
}

void shape(cairo_t *c, const Points &corners, Colour colour) {
    ink(c, colour);
    path(c, corners);
    cairo_fill(c);
}

void edge(cairo_t *c, const Points &corners, Colour colour, double width) {
    ink(c, colour);
    path(c, corners);
    cairo_close_path(c);
    cairo_set_line_width(c, 2 * width);
    cairo_set_line_join(c, CAIRO_LINE_JOIN_MITER);
    cairo_stroke(c);
}

void line(cairo_t *c, const Points &points, Colour colour, double width) {
    ink(c, colour);
    path(c, points);
    cairo_set_line_width(c, width);
    cairo_set_line_cap(c, CAIRO_LINE_CAP_BUTT);
    cairo_set_line_join(c, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(c);
}

void disc(cairo_t *c, double x, double y, double radius, Colour colour) {
    ink(c, colour);
    cairo_new_path(c);
    cairo_arc(c, x, y, radius, 0, kTurn);
    cairo_fill(c);
}

Points curve(const Points &through) {
    constexpr int kSteps = 24;
    const auto at = [&](int i) { // the ends go on as they came
        const int last = int(through.size()) - 1, j = std::clamp(i, 0, last);
        if (i == j)
            return through[size_t(i)];
        const Point &end = through[size_t(j)], &next = through[size_t(j == 0 ? 1 : last - 1)];
        return Point{2 * end.x - next.x, 2 * end.y - next.y};
    };
    const auto blend = [](double a, double b, double c, double d, double t) {
        return .5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t +
                     (3 * b - a - 3 * c + d) * t * t * t);
    };
    Points points;
    for (int i = 0; i + 1 < int(through.size()); i++) {
        const Point a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int k = 0; k < kSteps; k++) {
            const double t = double(k) / kSteps;
            points.push_back({blend(a.x, b.x, c.x, d.x, t), blend(a.y, b.y, c.y, d.y, t)});
        }
    }
    points.push_back(through.back());
    return points;
}

// Type.

static void choose(cairo_t *c, Type type) {
    cairo_select_font_face(c, type.face == Type::kMono ? "B612 Mono" : "B612", CAIRO_FONT_SLANT_NORMAL,
                           type.face == Type::kRegular ? CAIRO_FONT_WEIGHT_NORMAL : CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(c, type.size);
}

// Calls `letter(x, string)` for each letter, from x on; returns the width.
template <class F> static double letters(cairo_t *c, std::string_view words, Type type, F letter) {
    double x = 0;
    for (size_t i = 0, next; i < words.size(); i = next) {
        for (next = i + 1; next < words.size() && (words[next] & 0xC0) == 0x80;) // the rest of a UTF-8 letter
            next++;
        const std::string one(words.substr(i, next - i));
        letter(x, one.c_str());
        cairo_text_extents_t extents;
        cairo_text_extents(c, one.c_str(), &extents);
        x += extents.x_advance + (next < words.size() ? type.space : 0);
    }
    return x;
}

double width(cairo_t *c, std::string_view words, Type type) {
    choose(c, type);
    return letters(c, words, type, [](double, const char *) {});
}

double text(cairo_t *c, double x, double y, std::string_view words, Type type, Colour colour, Align align) {
    const double wide = width(c, words, type);
    x -= align == kRight ? wide : align == kCentre ? wide / 2 : 0;
    ink(c, colour);
    letters(c, words, type, [&](double at, const char *letter) {
        cairo_move_to(c, x + at, y);
        double left, base;
        cairo_get_current_point(c, &left, &base);
        // Versions of cairo differ in where a letter between two pixels goes.
        cairo_move_to(c, sharp_x(c, left), sharp_y(c, base));
        cairo_show_text(c, letter);
    });
    return wide;
}

double paragraph(cairo_t *c, double x, double y, std::string_view words, Type type, Colour colour,
                 double wide, double apart) {
    std::string line;
    while (!words.empty()) {
        const size_t end = std::min(words.find_first_of(" \n"), words.size());
        const std::string longer = line + (line.empty() ? "" : " ") + std::string(words.substr(0, end));
        const bool fits = line.empty() || width(c, longer, type) <= wide;
        if (fits) {
            line = longer;
            words.remove_prefix(std::min(end + 1, words.size()));
        }
        if (!fits || (!words.empty() && words.data()[-1] == '\n')) {
            text(c, x, y, line, type, colour);
            line.clear();
            y += apart;
        }
    }
    text(c, x, y, line, type, colour);
    return y;
}

void figures(cairo_t *c, double x, double y, double w, double h, std::string_view words, Colour colour) {
    // Capitals are 0.76 of the size; the height is counted in pixels.
    const Type type{Type::kMono, (h - 2) / kPixelsPerUnit / .76, 0};
    for (size_t i = 0; i < words.size(); i++)
        text(c, x + (double(i) + .5) * w, (y + h - 1) / kPixelsPerUnit, words.substr(i, 1), type, colour,
             kCentre);
}

// The ground.

void ground(cairo_t *c, const Ground &g) {
    constexpr double kStep = .15, kLine = 1;

    const Pixels pixels = clipped_pixels(c);
    cairo_matrix_t matrix; // It leads from pixels back to units.
    cairo_get_matrix(c, &matrix);
    cairo_matrix_invert(&matrix);

    const int steps = int(std::lround((g.to - g.from) / kStep));
    const auto tint = [&](int step) {
        return mix(g.low, g.high, std::clamp(double(step) / steps, 0.0, 1.0));
    };

    paint_pixels(c, pixels, [&](int column, int row) {
        double x = pixels.left + column + .5, y = pixels.top + row + .5;
        cairo_matrix_transform_point(&matrix, &x, &y);
        double height = 0, slope_x = 0, slope_y = 0;
        for (const Hill &hill : g.hills) {
            const double rx = hill.radius * hill.stretch, ry = hill.radius;
            const double dx = (x - hill.x) / rx, dy = (y - hill.y) / ry;
            const double h = hill.height * std::exp(-(dx * dx + dy * dy));
            height += h;
            slope_x -= 2 * h * dx / rx;
            slope_y -= 2 * h * dy / ry;
        }
        // The nearest border between two tints, and how many units away it is: within half a pixel the
        // tints mix.
        const double level = (height - g.from) / kStep, border = std::round(level);
        const double away = (level - border) * kStep / (std::hypot(slope_x, slope_y) + 1e-9);
        Colour colour = mix(tint(int(border)), tint(int(border) + 1), std::clamp(away + .5, 0.0, 1.0));
        if (int(border) % 2 == 0 && border >= 0 && border <= steps)
            colour = mix(colour, {g.lines.rgb},
                         g.lines.alpha * std::clamp((kLine + 1) / 2 - std::abs(away), 0.0, 1.0));
        return 0xFF000000 | colour.rgb;
    });
}

// Finds the place at the distance `at` along a line, and the line's direction there.
static void along(const Points &points, double at, Point *place, Point *way) {
    for (size_t i = 0; i + 1 < points.size(); i++) {
        const Point a = points[i], b = points[i + 1];
        const double length = std::hypot(b.x - a.x, b.y - a.y);
        *way = {(b.x - a.x) / length, (b.y - a.y) / length};
        if (at <= length || i + 2 == points.size()) {
            *place = {a.x + way->x * at, a.y + way->y * at};
            return;
        }
        at -= length;
    }
}

double length(const Points &points) {
    double sum = 0;
    for (size_t i = 0; i + 1 < points.size(); i++)
        sum += std::hypot(points[i + 1].x - points[i].x, points[i + 1].y - points[i].y);
    return sum;
}

Points beginning(const Points &points, double wanted) {
    Points part = {points.front()};
    for (size_t i = 1; i < points.size() && wanted > 0; i++) {
        const Point a = points[i - 1], b = points[i];
        const double step = std::hypot(b.x - a.x, b.y - a.y), t = std::min(1.0, wanted / step);
        part.push_back({std::lerp(a.x, b.x, t), std::lerp(a.y, b.y, t)});
        wanted -= step;
    }
    return part;
}

static void front_signs(cairo_t *c, const Points &points, double start, double apart,
                        const std::vector<int> &skip, double radius, Colour cold) {
    const double end = length(points) - radius;
    int number = 0;
    for (double at = start; at < end; at += apart, number++) {
        if (std::count(skip.begin(), skip.end(), number))
            continue;
        Point p = {}, u = {};
        along(points, at, &p, &u);
        const Point east = {u.y, -u.x}; // of a line that runs downwards
        const auto place = [&](double forward, double aside) {
            return Point{p.x + u.x * forward + east.x * aside, p.y + u.y * forward + east.y * aside};
        };
        if (number % 2 == 0) {
            shape(c, {place(-radius, 0), place(radius, 0), place(0, 1.7 * radius)}, cold);
        } else {
            Points half;
            for (int i = 0; i <= 24; i++)
                half.push_back(place(radius * std::cos(M_PI * i / 24), -radius * std::sin(M_PI * i / 24)));
            shape(c, half, kVorxDark);
        }
    }
}

void front(cairo_t *c, const Points &points, double start, double apart, const std::vector<int> &skip) {
    front_signs(c, points, start, apart, skip, 10, kWhite);
    line(c, points, kWhite, 3);
}

void map_front(cairo_t *c, const Points &points, double start, double apart) {
    front_signs(c, points, start, apart, {}, 5.5, kNight);
    line(c, points, kNight, 2.2);
}

void clip_east(cairo_t *c, const Points &front) {
    constexpr double kFarEast = 1500;
    path(c, front);
    cairo_line_to(c, kFarEast, front.back().y);
    cairo_line_to(c, kFarEast, front.front().y);
    cairo_clip(c);
}

// Signs.

double word_mark(cairo_t *c, double x, double base, double height, Colour colour, Align align) {
    // The letters are drawn 56 high, with strokes of 11.
    constexpr double kHigh = 56, kStroke = 11, kWide = 403, kOpen = 47 * M_PI / 180;
    const double top = sharp_y(c, base - height), scale = (sharp_y(c, base) - top) / kHigh;
    x -= align == kRight ? kWide * scale : align == kCentre ? kWide * scale / 2 : 0;
    cairo_save(c);
    cairo_translate(c, x, top);
    cairo_scale(c, scale, scale);
    const auto step = [&](double forward) { cairo_translate(c, forward, 0); };
    const auto ring = [&](double from) {
        ink(c, colour);
        cairo_new_path(c);
        cairo_arc(c, 28, 28, 28 - kStroke / 2, from, kTurn - kOpen);
        cairo_set_line_width(c, kStroke);
        cairo_set_line_cap(c, CAIRO_LINE_CAP_BUTT);
        cairo_stroke(c);
    };
    const auto a = [&] { shape(c, {{0, 56}, {29, 0}, {58, 56}}, colour); };
    const auto stem = [&] { box(c, 0, 0, kStroke, kHigh, colour); };
    ring(kOpen); // C
    step(47 + 2);
    a();
    step(58 + 4);
    shape(c,
          {{0, 56},
           {0, 0},
           {11.5, 0},
           {29, 30},
           {46.5, 0},
           {58, 0},
           {58, 56},
           {47, 56},
           {47, 20.5},
           {29, 51},
           {11, 20.5},
           {11, 56}},
          colour); // M
    step(58 + 11);
    stem(); // P
    cairo_arc(c, kStroke + 2.5, 18.5, 18.5, -M_PI / 2, M_PI / 2);
    cairo_fill(c);
    step(33 - 1);
    a();
    step(58 + 4);
    stem(); // I
    step(11 + 9);
    ring(0); // G
    box(c, 30, 25, 26, kStroke, colour);
    step(52 + 10);
    shape(c,
          {{0, 56}, {0, 0}, {11.5, 0}, {36, 36}, {36, 0}, {47, 0}, {47, 56}, {35.5, 56}, {11, 20}, {11, 56}},
          colour); // N
    cairo_restore(c);
    return kWide * scale;
}

void emblem(cairo_t *c, Side side, double x, double y, double half_height, bool on_light) {
    Points upper, lower;
    const double wide = half_height * .44, round = half_height * .82;
    if (side == kQuir) {
        upper = {{x - wide, y}, {x, y - half_height}, {x + wide, y}};
        lower = {{x + wide, y}, {x, y + half_height}, {x - wide, y}};
    } else {
        for (int i = 0; i <= 32; i++) {
            const double a = M_PI * i / 32;
            upper.push_back({x - round * std::cos(a), y - round * std::sin(a)});
            lower.push_back({x + round * std::cos(a), y + round * std::sin(a)});
        }
    }
    if (on_light) {
        Points whole = upper;
        whole.insert(whole.end(), lower.begin() + 1, lower.end() - 1);
        edge(c, whole, kNight, 1.5);
    }
    shape(c, upper, side == kQuir ? kWhite : kVorxLight);
    shape(c, lower, side == kQuir ? kQuirDark : kVorxDark);
}

constexpr double kButtonRadius = 4.6;

void button(cairo_t *c, Button which, double x, double y, Colour colour) {
    const double r = kButtonRadius;
    ink(c, colour);
    cairo_set_line_width(c, 1.7);
    cairo_set_line_join(c, CAIRO_LINE_JOIN_MITER);
    cairo_set_line_cap(c, CAIRO_LINE_CAP_BUTT);
    cairo_new_path(c);
    switch (which) {
    case kCircle:
        cairo_arc(c, x, y, r, 0, kTurn);
        break;
    case kCross:
        for (const int side : {1, -1}) {
            cairo_move_to(c, x - side * r * .82, y - r * .82);
            cairo_line_to(c, x + side * r * .82, y + r * .82);
        }
        break;
    case kTriangle:
        cairo_move_to(c, x, y - r * 1.05);
        cairo_line_to(c, x + r * 1.05, y + r * .78);
        cairo_line_to(c, x - r * 1.05, y + r * .78);
        cairo_close_path(c);
        break;
    case kSquare:
        cairo_rectangle(c, x - r * .86, y - r * .86, 2 * r * .86, 2 * r * .86);
        break;
    case kSides:
        for (const int side : {1, -1})
            shape(c, {{x + side * 6.2, y}, {x + side * 1.6, y - 4.4}, {x + side * 1.6, y + 4.4}}, colour);
        return;
    case kUpDown:
        for (const int side : {1, -1})
            shape(c, {{x, y + side * 6.2}, {x - 4.4, y + side * 1.6}, {x + 4.4, y + side * 1.6}}, colour);
        return;
    }
    cairo_stroke(c);
}

constexpr double kKeyMargin = 3.5;

double key_sign(cairo_t *c, double x, double base, const char *name, Colour colour) {
    const double wide = width(c, name, kLabel) + 2 * kKeyMargin, top = base - 10.5, high = 13.5;
    for (const double y : {top, top + high - 1 / kPixelsPerUnit})
        box(c, x, y, wide, 1 / kPixelsPerUnit, colour);
    for (const double side : {x, x + wide - 1})
        box(c, side, top, 1, high, colour);
    text(c, x + kKeyMargin, base - .3, name, kLabel, colour);
    return wide;
}

void hints(cairo_t *c, double x, double base, const std::vector<Hint> &hints, Colour colour, Align align) {
    constexpr double kGap = 4, kApart = 16;
    const auto sign = [&](const Hint &hint) {
        return (hint.key ? width(c, hint.key, kLabel) + 2 * kKeyMargin : 10) + kGap;
    };
    double wide = -kApart;
    for (const Hint &hint : hints)
        wide += sign(hint) + width(c, hint.word, kHint) + kApart;
    x -= align == kRight ? wide : align == kCentre ? wide / 2 : 0;
    for (const Hint &hint : hints) {
        if (hint.key)
            key_sign(c, x, base, hint.key, colour);
        else
            button(c, hint.button, x + 5, base - kHint.size * .36, colour);
        x += sign(hint);
        x += text(c, x, base, hint.word, kHint, colour) + kApart;
    }
}

void padlock(cairo_t *c, double x, double y, Colour colour) {
    box(c, x - 4.6, y - 1, 9.2, 7, colour);
    cairo_set_line_width(c, 1.7);
    cairo_set_line_cap(c, CAIRO_LINE_CAP_BUTT);
    cairo_new_path(c);
    cairo_move_to(c, x - 2.9, y - .5);
    cairo_arc(c, x, y - 1.6, 2.9, M_PI, kTurn);
    cairo_line_to(c, x + 2.9, y - .5);
    cairo_stroke(c);
}

void needle(cairo_t *c, double x, double y, double degrees) {
    constexpr double kRadius = 7;
    disc(c, x, y, kRadius, kNight);
    cairo_save(c);
    cairo_translate(c, x, y);
    cairo_rotate(c, degrees * M_PI / 180);
    shape(c, {{0, -kRadius * .92}, {kRadius * .32, 0}, {-kRadius * .32, 0}}, kWhite);
    shape(c, {{0, kRadius * .92}, {kRadius * .32, 0}, {-kRadius * .32, 0}}, {0x8FA0B5});
    cairo_restore(c);
}

void arrow(cairo_t *c, double x, double y, double degrees, Colour colour) {
    cairo_save(c);
    cairo_translate(c, x, y);
    cairo_rotate(c, degrees * M_PI / 180);
    shape(c, {{0, -5}, {8, 5}, {-8, 5}}, colour);
    cairo_restore(c);
}

// Rows.

static double row_base(double y, Type type) {
    return y + kBarHeight / 2 + type.size * .35;
}

void row(cairo_t *c, double y, const char *words, bool locked, Type type) {
    const Colour colour = locked ? kLockedOnLight : kNight;
    text(c, kLeftEdge, row_base(y, type), words, type, colour);
    if (locked)
        padlock(c, 23, y + 15, colour);
}

void selected_row(cairo_t *c, double y, double wide, const char *words, bool locked, Type type) {
    const Colour colour = locked ? kLockedOnLight : kNight;
    box(c, 0, y, wide, kBarHeight, colour);
    shape(c, {{wide, y + 6}, {wide + 13, y + 16}, {wide, y + 26}}, colour);
    text(c, kLeftEdge, row_base(y, type), words, type, kWhite);
    if (locked)
        padlock(c, 23, y + 15, kWhite);
}

void band(cairo_t *c) {
    box(c, 0, kBand, 512, 384 - kBand, kNight);
}

void band(cairo_t *c, const char *sentence, const std::vector<Hint> &what) {
    band(c);
    text(c, kLeftEdge, 343, sentence, kSentence, kWhite);
    hints(c, kLeftEdge, 364, what, kSecondText);
}
