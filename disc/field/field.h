// A stage's field, as its recipe builds it from the stage's plan (disc/stages) and the kit. A recipe shapes
// the ground, paints it, puts up what the mission needs, and only then the scenery, which goes where room is
// left. The mission's routes are kept clear from the start.
//
// In the game's units, ten to the metre, but heights count upwards. Headings are degrees from north (z) to
// east (x).
#pragma once
#include "disc/field/kit.h"
#include "disc/make/recipe.h"
#include "disc/stages/stages.h"
#include "prg/gm/field/field_file.h"
#include "prg/gm/gmstage.h"
#include <algorithm>
#include <cmath>
#include <optional>

namespace kit {

// How far a place lies outside a region; inside, less than 0.
using Region = std::function<double(Place)>;
Region within(Area area);
Region within(const Places &corners);
Region around(Place middle, double radius);
Region along(const Places &line, double wide);
Region any(const std::vector<Region> &regions);
Region any(const std::vector<Area> &areas);
inline double everywhere(Place) {
    return -1e9;
}
double distance(Place a, Place b);
double heading(Place from, Place to);
Place towards(Place from, double heading, double far);
Places circle(Place middle, double radius, int corners, double first = 0);
Places closed(Places corners);        // back to the first
Places smooth(const Places &through); // the curve that maps draw
// 0 up to `from`, 1 from `to` on, and smooth in between.
double ease(double from, double to, double value);
// Between -1 and 1, with crests about twice `size` apart.
double swell(Place place, double size);

// What the ground is made of. Its cells take tints between the two colours.
struct Surface {
    Colour dark, light;
    enum Kind { kFirm = 0, kSoil = 1, kSand = 2, kSoftSand = 3, kBed = 5, kPaved = 8 } kind;
    double glare = 1; // snow and lamplight are brighter than the day makes anything else
    Pattern pattern = kind == kPaved  ? kGroundMended
                      : kind == kFirm ? kGroundSlabs
                      : kind == kSoil ? kGroundTufts
                                      : kGroundDrifts;
};

// The same ground under a lamp. It has to be painted around the middle of a plate.
constexpr double kLampReaches = 300;
constexpr Surface lamplit(const Surface &ground) {
    return {ground.dark, ground.light, ground.kind, 2, kGroundLamplit};
}

struct Sky {
    Colour zenith, horizon, cloud;
    int clouds;
    enum Ridges { kHills, kTables, kPeaks } ridges;
    double ridge_height; // degrees
    Colour ridge;  // of the nearer ones; what is tall and lost in the fog stands before them in its colour
    int fires = 0; // behind the ridges, in each picture; it comes round several times
    bool stars = false;
};

struct Unit {
    int serial;
    const char *tag;
    Places way;
    double speed = 0;
    bool loops = false;                 // after its last point it goes on with the second
    std::vector<double> heights = {};   // of its points; the last goes on. None: it is on the ground
    std::optional<double> heading = {}; // at first; else towards its second point
    int parent = -1;
    uint32_t status = 0;
};

class Field {
public:
    Field(const STAGE &stage, const Surface &ground);

    const STAGE &stage;
    const Land &land;
    const std::vector<Places> routes; // of the machines of all its missions; a start is a route of one point
    Dice dice;
    std::vector<Sky> skies; // one for each weather

    // The ground's shape. Plates that come out alike share their tile, so heights are rounded at the plates'
    // corners. Carving is exact, and costs a tile for every plate that it touches.
    double rises(Place place) const;  // the plan's
    double beyond(Place place) const; // how far outside the play area
    double rim(Place place) const;    // from 0 at the area's edge to 1 far outside
    double off_route(Place place) const;
    Region waters() const;                       // the plan's
    Places goals(const std::string &name) const; // where its forces of this name stand
    void shape(const std::function<double(Place)> &height);
    void carve(const std::function<double(Place, double height)> &height);
    void cut_away(const Region &region); // the plates that lie wholly within it
    double height(Place place) const;

    // Its paint; later coats cover earlier ones. Nothing narrower than kNarrowest keeps its edges.
    static constexpr double kNarrowest = 230;
    void paint(const Surface &surface, Region region);
    void road(const Surface &surface, const Places &line, double wide = kNarrowest); // and keeps it clear
    void cliffs(const Surface &surface, double degrees);                             // steeper than this
    void flood(double level, Colour water, const Surface &bed, const Region &region);

    // Map objects. A kind is entered once, and is a number from then on.
    using Kinds = std::vector<int>;
    int kind(const Kind &kind);
    Kinds kinds(int count, const std::function<Kind()> &make);
    void keep_clear(const Places &line, double wide) { claim(line, wide, kTaken); }
    bool grows_on_routes = false; // what falls may stand there: for a field that is all routes
    double alleys = 0; // between houses and whatever else stands: a narrow one would catch a machine
    void put(int kind, Place at, double heading = 0, std::optional<double> height = {}); // whatever is there
    bool fit(int kind, Place at, double heading, double gap = 30);                       // if there is room
    // Side by side along a line, `aside` to its right with their fronts, which face it.
    void row(const Kinds &kinds, const Places &line, double aside, double gap, const Region &where = {});
    enum Turned { kAnyhow, kSquare };
    void scatter(const Kinds &kinds, double apart, const Region &where, Turned turned = kAnyhow);
    // High masts all over a place of this ground, as far as there is room. Each stands in the middle of a
    // plate in a pool of light, so that all pools are one tile.
    void masts(const Surface &ground, const Region &where);
    // Before close scenery: keeps room for a duel (checks.h) clear along the routes, but for where one of the
    // recipe's own squares is near.
    void squares(const Region &where, const Places &own = {});
    // Beside the routes, wherever they still lack cover (checks.h); in water too. Where routes leave no room,
    // something so slender that machines slide round it goes between them.
    void cover(const Kinds &kinds, std::optional<int> slender = {});

    // Field units. The kind with the unit's tag is its template.
    void unit(const Unit &unit);
    // From `first` on, spread over a closed way and going round it; the tags take turns.
    void patrol(int first, int count, const std::vector<const char *> &tags, const Places &way, double speed,
                std::vector<double> heights = {});
    // Like `lead`, in a wedge behind it. A top rides on each, if they have a first serial.
    void group(const Unit &lead, int count, double apart, int first_top = -1);

    // One of the stage's files by its name, its scenery, or a picture from above for any name that ends in
    // .png. A field that breaks a rule (checks.h) is refused.
    Bytes file(const std::string &name) const;

    // What has been built, for those who write it down.
    struct Object {
        int kind;
        Place at;
        double height, heading;
    };
    std::vector<Kind> all_kinds;
    std::vector<Object> objects;
    std::vector<Unit> units;
    std::vector<Surface> surfaces;
    int cliff = -1;
    double cliff_degrees = 90;
    std::vector<uint32_t> plate_flags;
    int corner(int m, int n) const; // the height at a corner of the cells
    int surface(Place place, bool lamps = true) const;
    bool is_lamplit(int surface) const { return surfaces[size_t(surface)].pattern == kGroundLamplit; }

private:
    enum Spot : uint8_t { kRoute = 1, kWet = 2, kTaken = 4 };

    size_t plate(Place place) const;
    int surface_number(const Surface &surface);
    void claim(const Places &line, double wide, Spot as);
    void each_spot(int kind, Place at, double heading, double gap, auto visit) const;
    size_t spot(Place place) const;
    bool fit_on(uint8_t allowed, int kind, Place at, double heading, double gap);
    void along_routes(auto visit) const;
    bool in_the_air(Place at, double reach, double top) const;

    const int cells_x, cells_z;
    std::vector<int> heights;
    struct Coat {
        int surface;
        Region region;
    };
    std::vector<Coat> coats;
    std::vector<std::vector<int>> coats_near; // of each plate
    std::vector<Body::Box> boxes;             // of the kinds, whole

    std::vector<uint8_t> spots; // squares of kSpot, with the bits of Spot
    struct Flight {
        Region swept;
        double keel;
    };
    std::vector<Flight> flights;
};

inline Field::Kinds operator+(Field::Kinds some, const Field::Kinds &more) {
    some.insert(some.end(), more.begin(), more.end());
    return some;
}

} // namespace kit
