// The files of a stage's field. disc/field writes them, and prg/gm/field reads them.
//
// Ten units are a metre, y points down, and a heading h looks along (sin h, 0, cos h).
//
// STGnn_0.UNT holds the tables below: where the field units start, the ground, and the map objects. The rest
// are models (px3.h), whose joints are ignored:
//
// GMAPnn.PX3  Object n draws tile n. Its origin is the middle of the plate: lattice point (m, n) lies at
//             x = 160 m - 320, z = 160 n - 320, y = the tile's height there. Cells are split as FIELD_TILE
//             says.
// BMAPnn.PX3  Object n is display number n, in the frame of the map object that shows it. The game moves the
//             texture of water, which has to repeat.
// SKYnn.PX3   Neither lit nor fogged, and drawn behind everything. A band is objects 0 to 3: panels with x
//             from 0 to 4096, whose texture repeats along x. Their edge z = 0 is hung at the sky's height and
//             depth, and their z axis slopes down and away from there; z = 2048 comes to lie just below the
//             horizon. A ceiling is 36 squares of 4000 about their origins, seen from below.
#pragma once
#include <cstdint>

constexpr uint32_t kFieldVersion = 2;
constexpr int kPlateSize = 640, kCellSize = 160, kPlateCells = kPlateSize / kCellSize;
constexpr int kDamageStates = 4;
constexpr int kMeshVertices = 256; // of one mesh, at most
constexpr int kSerials = 256;      // field units have the serials 0 to 255
constexpr int kTargets = 256;      // field units that take sides and objects that are targets, together
constexpr int kSkyObjects = 36, kSkyPanels = 4, kSkyPanelWidth = 4096, kSkyTileSize = 4000;

struct FIELD_TABLE {
    uint32_t offset; // bytes from the start of the file, a multiple of 4
    uint32_t count;
};

struct FIELD_HEADER {
    uint32_t version;
    FIELD_TABLE placements; // FIELD_PLACEMENT
    FIELD_TABLE points;     // FIELD_POINT: all routes
    FIELD_TABLE tiles;      // FIELD_TILE
    FIELD_TABLE plates;     // FIELD_PLATE: as many as the stage's record says, row by row along z
    FIELD_TABLE kinds;      // FIELD_KIND
    FIELD_TABLE objects;    // FIELD_OBJECT, in any order; the game sorts them into its area cells
    FIELD_TABLE meshes;     // FIELD_MESH
    FIELD_TABLE vertices;   // FIELD_POINT: all meshes'
    FIELD_TABLE faces;      // FIELD_FACE: all meshes'
};

struct FIELD_POINT {
    float x, y, z;
};

// The ground.

// Ground kinds 0, 4, 6 and 8 are firm, 1 to 3 soft, and 5 and 7 lie under water.
constexpr int kGroundKinds = 9, kNoGround = -1;
constexpr int kGroundPrints = 3; // sand that keeps footprints
constexpr bool giIsSoftGround(int kind) {
    return kind >= 1 && kind <= 3;
}
constexpr bool giIsWaterGround(int kind) {
    return kind == 5 || kind == 7;
}

// A cell (m, n) is split along the diagonal from lattice point (m, n + 1) to (m + 1, n).
struct FIELD_TILE {
    int32_t vert[25];    // y of lattice point (m, n) at n * 5 + m, from the plate's `ypos`; m runs along x
    int32_t top, bottom; // the smallest and the largest of them
    int32_t pal[16];     // the ground kind of cell (m, n) at n * 4 + m
    uint32_t dust[16];   // the colour of what is thrown up from there, as 0xRRGGBB, where 0x80 is full
};

// FIELD_PLATE::flg. One quarter turn shows the tile's point (z, 640 - x) at the plate's (x, z); two show
// (640 - x, 640 - z), three (640 - z, x).
enum : uint32_t { kPlateTurns = 0x3, kPlateNoGround = 0x4, kPlateHidden = 0x8 };

struct FIELD_PLATE {
    uint32_t flg;
    int32_t ypos;
    int32_t ofs; // its tile
    // Where a lamp lights the ground: the map object, and the tile that is drawn once it is broken.
    int32_t lamp = -1, unlit = 0;
};

// Map objects: houses, trees, water, and the templates from which field units are copied.

// Triangles count from both sides, however they wind. A mesh needn't be closed, but a blast that lies wholly
// within one doesn't touch it. Machines stand on faces of up to 45 degrees, step over what is lower than 40,
// and keep 50 away from the rest.
struct FIELD_MESH {
    uint32_t vert, face;           // how many; at least one face
    uint32_t vert_list, face_list; // its first entries of `vertices` and `faces`
    float r;                       // a ball around all of it; for a field unit its centre is the aim point
    FIELD_POINT c;
};

struct FIELD_FACE {
    uint8_t corner[3]; // of its mesh's vertices
};

constexpr int kKindPlaces = 4;

// How a turret, or the barrel in it, turns on its parent: about y by up to `traverse` to either side of
// `rest`, and about x by up to `elevation`. Such a part has kObjGhost, and vanishes when its unit breaks.
struct FIELD_MOUNT {
    float rest, traverse, elevation;

    bool turns() const { return traverse > 0 || elevation > 0; }
};

// The last state with a display number is the wreck, which has no hit points; a kind with a single state
// vanishes if it is part of a field unit, and else can't be broken. An aircraft with three states falls in
// its second and is blown up in its third.
//
// A walking person has no meshes: `disp` and `coll` together are up to eight pictures of its stride, ended by
// -1, and its template has kObjGhost.
struct FIELD_KIND {
    char name[4];                // three letters
    int32_t disp[kDamageStates]; // display number by damage state; -1: there is no such state
    int32_t coll[kDamageStates]; // mesh by damage state; -1: nothing is struck or stopped
    // For parts of field units, which look along +z.
    uint32_t muzzles = 0, nozzles = 0; // how many of the following count
    FIELD_POINT muzzle[kKindPlaces]{}; // a unit's shots take turns among all its parts' muzzles
    FIELD_POINT nozzle[kKindPlaces]{}; // where burners sit
    FIELD_MOUNT mount = {};
    // A unit's display number shows all of it, as cut-scenes need it. One with turrets is drawn as this
    // while it is whole, which lacks them.
    int32_t carriage = -1;
};

// The attributes of a map object. Those marked * are set by the game.
enum : uint32_t {
    kObjState = 0x3,           // * its damage state
    kObjUnbreakable = 0x4,     //
    kObjHidden = 0x8,          // never drawn
    kObjAlwaysDrawn = 0x10,    // whatever its `depth`
    kObjNoHit = 0x20,          // * left out of all hit tests
    kObjPassable = 0x40,       // machines walk through it; shots don't
    kObjBearsLanding = 0x80,   // without it, a machine that steps on it takes a hit point
    kObjBearsContact = 0x100,  // without it, a machine that runs into it takes a hit point
    kObjBroken = 0x200,        // * it has left state 0
    kObjSeeThrough = 0x400,    // * it hides the player's machine, or did a moment ago, and is drawn faint
    kObjWater = 0x1000,        // * by the stage's list of display numbers; its mesh is the surface
    kObjTopples = 0x2000,      // breaks when a machine walks into it, and lets it through
    kObjTemplate = 0x4000,     // absent from the map; every part of a field unit's template has it
    kObjNotInScenes = 0x8000,  // cut-scenes bring their own
    kObjFlying = 0x40000,      // * of an aircraft
    kObjVorxTarget = 0x80000,  // in the target list with kind 4: it is VORX's, and QUIR attacks it
    kObjQuirTarget = 0x100000, // with kind 3
    kObjDestroyed = 0x4000000, // * it has reached its last state
    kObjGhost = 0x10000000,    // neither struck nor counted; drawn only as a field unit
    kObjSurvives = 0x20000000, // * keeps its last hit point
    kObjNotOnMap = 0x40000000, // left off the pause map
    kObjSpent = 0x80000000,    // * it has no hit points left in any state
};

// Its effect bits.
enum : uint32_t {
    kObjEffBreaking = 0x1,          // * a break effect runs on it
    kObjEffSwitched = 0x2,          // * that effect has brought in the next state
    kObjEffStays = 0x4,             // it stays where that effect has moved it
    kObjEffFalling = 0x8,           // * that effect tips it over; it lets everything through
    kObjEffCounted = 0x100,         // * as shot down
    kObjEffTakesParts = 0x40000000, // when it breaks, what hangs on it vanishes
    kObjEffCrashing = 0x80000000,   // *
};

// Objects form trees. When one breaks, so does everything below it that has a mesh. The template of a kind of
// field unit is the first object whose kind has the tag's name; it is a root, and may stand anywhere.
struct FIELD_OBJECT {
    uint32_t attr, effect;
    int16_t depth; // it fades out over the 1000 before this distance; 0: no limit
    uint16_t id;   // its kind
    int32_t parent = -1, child = -1, sibling = -1;
    int16_t arm[kDamageStates]; // hit points by damage state
    float ang[3];               // about x, y and z; z turns first, then x, then y
    float pos[3];               // both in the world, for children too
};

// Field units.

// The bits of a field unit's status that its placement may set.
constexpr uint32_t kThinkChases = 0x1; // a bomber that follows the player instead of its route
constexpr uint32_t kThinkHalt = 0x8;   // it comes to a stop
// On its parent, where its first point lies from the parent's. It wakes with it.
constexpr uint32_t kThinkRides = 0x2000;
// It can be seen while it sleeps, and stands in the way, but nobody aims at it and nothing hurts it. It wakes
// as high as its second point, since a scene has shown how it rises.
constexpr uint32_t kThinkOnShow = 0x4000;

// All start asleep, at the first point of their route; the mission wakes them. Vehicles and people are set on
// the ground, and go straight from point to point through whatever stands there. Aircraft and batteries keep
// to the points' heights. An aircraft that isn't told where to go on circles its last point; a ship halts.
struct FIELD_PLACEMENT {
    uint8_t id;          // its serial
    uint8_t kind;        // in the stage's `mapunit_list`
    int16_t parent = -1; // the serial of the unit that it rides on, or else starts from and escorts
    uint32_t status;
    float speed; // a frame
    float ang[3];
    uint32_t route;    // its first entry of `points`
    uint16_t points;   // at least 1
    int16_t loop = -1; // the point that follows the last; -1: none
};

static_assert(sizeof(FIELD_TILE) == 236 && sizeof(FIELD_OBJECT) == 56 && sizeof(FIELD_FACE) == 3 &&
              sizeof(FIELD_PLACEMENT) == 32);
