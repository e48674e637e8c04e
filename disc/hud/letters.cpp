// The continue screen's models: words and digits as solid letters. They hang before the camera and aren't
// lit, so their faces carry their shades.
#include "disc/hud/sheet.h"
#include "disc/shape/px3file.h"
#include <algorithm>
#include <cmath>
#include <set>

namespace {

// Outlines are made at this many times their size, where Cairo's rounding doesn't show.
constexpr double kFine = 32;

struct Edge {
    Point from, to;
    double x_at(double y) const { return from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y); }
};

// The outline of words with their middle at (x, y) and capitals `high` world units high.
std::vector<Edge> outline(const char *words, double x, double y, double high) {
    std::vector<Edge> edges;
    constexpr int kWide = 4096; // Cairo leaves out letters that lie far off the surface.
    paint(kWide, 1, [&](cairo_t *c) {
        constexpr double kCapitals = .76;
        const Type type{Type::kBold, kFine * high / kCapitals, 0};
        cairo_identity_matrix(c);
        const Point at = {x - width(c, words, type) / 2 / kFine, y + high / 2};
        cairo_move_to(c, 0, 0);
        cairo_text_path(c, words);
        cairo_set_tolerance(c, 1);
        cairo_path_t *path = cairo_copy_path_flat(c);
        Point first = {}, last = {};
        for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
            const cairo_path_data_type_t kind = path->data[i].header.type;
            const Point p = kind == CAIRO_PATH_CLOSE_PATH ? first
                                                          : Point{at.x + path->data[i + 1].point.x / kFine,
                                                                  at.y + path->data[i + 1].point.y / kFine};
            if (kind == CAIRO_PATH_MOVE_TO)
                first = p;
            else
                edges.push_back({last, p});
            last = p;
        }
        cairo_path_destroy(path);
    });
    return edges;
}

struct Spot {
    double x, y, z;
};

void quad(Px3Object &object, const Spot (&spots)[4], Colour colour) {
    Px3Corner corner[4];
    for (int i = 0; i < 4; i++) {
        corner[i] = {float(spots[i].x), float(spots[i].y), float(spots[i].z), 0, 0, -1};
        for (int k = 0; k < 3; k++)
            corner[i].rgba[k] = uint8_t(((colour.rgb >> (16 - 8 * k) & 255) + 1) / 2);
        corner[i].s = corner[i].t = .5f;
    }
    object.opaque.push_back({{corner[0], corner[1], corner[2]}, 0, true});
    object.opaque.push_back({{corner[0], corner[2], corner[3]}, 0, true});
}

// The front, as level strips between the heights at which the outline has corners.
void front(Px3Object &object, const std::vector<Edge> &edges, Colour colour) {
    std::set<double> heights;
    for (const Edge &edge : edges)
        heights.insert(edge.from.y);
    for (auto next = heights.begin(); next != heights.end();) {
        const double top = *next;
        if (++next == heights.end())
            break;
        const double bottom = *next, middle = (top + bottom) / 2;
        std::vector<Edge> crossing;
        std::ranges::copy_if(edges, std::back_inserter(crossing),
                             [&](const Edge &e) { return (e.from.y < middle) != (e.to.y < middle); });
        std::ranges::sort(crossing, {}, [&](const Edge &e) { return e.x_at(middle); });
        int winding = 0;
        for (size_t i = 0; i + 1 < crossing.size(); i++) {
            const Edge &left = crossing[i], &right = crossing[i + 1];
            winding += left.to.y > left.from.y ? 1 : -1;
            if (winding)
                quad(object,
                     {{left.x_at(top), top, 0},
                      {left.x_at(bottom), bottom, 0},
                      {right.x_at(bottom), bottom, 0},
                      {right.x_at(top), top, 0}},
                     colour);
        }
    }
}

// The sides lead back and a little down, so that every letter shows its thickness.
void solid(Px3Object &object, const std::vector<Edge> &edges, double depth, Colour colour) {
    front(object, edges, colour);
    for (const auto &[a, b] : edges) {
        const bool upright = std::abs(b.y - a.y) > std::abs(b.x - a.x);
        const double drop = depth * .45;
        quad(object, {{a.x, a.y, .1}, {b.x, b.y, .1}, {b.x, b.y + drop, depth}, {a.x, a.y + drop, depth}},
             upright ? kQuirDark : kQuirJoint);
    }
}

// A button's sign, and what it does.
void hint(Px3Object &object, Button button, const char *words, double x, double y) {
    constexpr double kRadius = 1.5, kHalfLine = .3;
    const auto stroke = [&](Point a, Point b) {
        const double length = std::hypot(b.x - a.x, b.y - a.y);
        const double dx = (b.y - a.y) / length * kHalfLine, dy = (a.x - b.x) / length * kHalfLine;
        quad(object,
             {{x + a.x + dx, y + a.y + dy, 0},
              {x + b.x + dx, y + b.y + dy, 0},
              {x + b.x - dx, y + b.y - dy, 0},
              {x + a.x - dx, y + a.y - dy, 0}},
             kWhite);
    };
    const auto round = [&](double turn) {
        return Point{kRadius * std::cos(2 * M_PI * turn), kRadius * std::sin(2 * M_PI * turn)};
    };
    if (button == kCircle)
        for (int i = 0; i < 16; i++)
            stroke(round((i - .2) / 16), round((i + 1.2) / 16));
    else
        for (const double turn : {.125, .375})
            stroke(round(turn), round(turn + .5));

    std::vector<Edge> edges = outline(words, 0, y, 2.7);
    const double left = std::ranges::min(edges, {}, [](const Edge &e) { return e.from.x; }).from.x;
    for (Edge &edge : edges)
        for (Point *p : {&edge.from, &edge.to})
            p->x += x + 2 * kRadius - left;
    front(object, edges, kWhite);
}

} // namespace

Bytes make(const std::string &name) {
    Px3Object object = {"letters", 0, {}, {}};
    if (name == "CONTINUE.PX3") {
        solid(object, outline("CONTINUE?", 0, -8, 8), 2, kWhite);
        hint(object, kCircle, "Try again", -28, 37);
        hint(object, kCross, "Count down", 3, 37);
    } else if (name == "GAMEOVER.PX3") {
        solid(object, outline("GAME OVER", 0, 0, 9), 2, kWhite);
    } else {
        const char digit[] = {name[6], 0}; // CNTNO07.PX3
        solid(object, outline(digit, 0, 0, 16), 3, kWarning);
    }
    Px3Joint joint = {"letters", -1, {}};
    sceVu0UnitMatrix(joint.place);
    return px3_file({name.substr(0, name.find('.')), {tk::kPlain.key}, {joint}, {object}});
}
