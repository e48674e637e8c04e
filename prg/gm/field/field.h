// The field: ground, map objects, sky and light, and answers for everything that walks or flies through it.
// Its records are in field_work.h, its files in field_file.h.
//
// Ten units are a metre, and y points down. Angles are about x, y and z; z turns first, then x, then y.
#pragma once
#include "prg/gm/field_work.h"
#include <span>

// Set-up.

struct ISH_FILES {
    const char *name;                // of the tables' file, for complaints
    std::span<const uint8_t> tables; // STGnn_0.UNT, which has to stay where it is
    uint32_t gmap, bmap, sky;        // the models, with their texture sets loaded; no sky: 0
};

// A stage's field, and the process that draws it. A file that makes no sense ends the program.
void GmIshInit(const FIELD &field, const ISH_FILES &files);
void GmIshClose();
// The part of GmIshInit that needs no graphics, only the heap: after it all queries answer.
void giInitField(const FIELD &field, const char *name, std::span<const uint8_t> tables);

void giInitBeforeEvent(); // a cut-scene
void giInitAfterEvent();
uint32_t giGetBmapPx3Addr();

// Light, sky and view. The field is drawn as window 0's camera sees it, and its sky in window 3.

const ISH_ENV *giGetEnvironment(); // of the stage and its weather
// KEPT: the ground is seen to here, and the fog may end later. The skies are painted to hide the edge.
float giGetViewEnd();
void giSetEnvironment(); // gives windows, cameras and lights its values again
// What a lit model's `color` has to be for its brightest faces to keep their hue in this light: 1 or less.
float giGetLightScale();
float giGetExposure();              // giGetLightScale(), or less while a flare would wash the ground out
void giChangeSkyHeight(int height); // 0: the stage's own
void giSetCamera(int cam, const VECTOR &pos, const VECTOR &ang); // places camera 0 to 7 in the world
// Whether it is in view, give or take `cent`, and that near. Without a field nothing is.
bool giClipEffectCalc(const VECTOR &pos, float cent, float depth);
// The level that the player's camera has to stay kCameraMargin above: the ground, or water where the stage
// says so.
constexpr float kCameraMargin = 15;
float giGetCameraBase(const VECTOR &pos, bool *on_water);

// The ground.

float giGetYGround(float x, float z);                                  // 0 where there is none
int giGetGroundInfoXZ(float x, float z);                               // its kind, or kNoGround
VECTOR giGetGroundDust(float x, float z);                              // the colour of its dust
VECTOR giGetGroundNormal(float x, float z);                            // upwards
void giGetFootAngle(VECTOR &ang, float x, float z, float heading = 0); // lays a thing on the slope
bool giIsOnMap(const VECTOR &pos); // over the plates, edges included, with ground or without

// The play area.

void giSetAreaPoint(int area); // one of the stage's sets of boxes; any other number changes nothing
enum { kOutsideArea, kWithinArea, kNearAreaEdge };
int giCheckArea(const VECTOR &pos);

// Segments. Each query sets `dis` and, when it returns true, the sensor's other results.

bool giGroundLineAtari(ISH_SENSOR *sen); // one that starts under the ground meets it at once
// Map objects, water among them, and field units. A field unit strikes neither itself nor its own side.
bool giMapLineAtari(ISH_SENSOR *sen);
// The same without objects that have any of the attributes `skip`, and without field units if so wished.
bool giMapLineAtariMain(ISH_SENSOR *sen, uint32_t skip, bool field_units);
bool giMapLineAtariWater(ISH_SENSOR *sen);
bool giWzLineAtari(ISH_SENSOR *sen); // the machines' parts, but for those of slot `id`
bool giObjectLineAtari(const ISH_OBJECT &object, ISH_SENSOR *sen); // this object alone, without its parts
// Whether neither the ground nor a map object lies between two points; water and `skip` don't count.
bool giIsLineFree(const VECTOR &from, const VECTOR &to, uint32_t skip = 0);
constexpr uint32_t kObjNoObstacle = kObjPassable | kObjTopples | kObjWater; // to a machine, or its camera

// Damage. It is dealt only while the battle runs, and never to what belongs to the attacker's own side.

void giUnitBreakRec(const ISH_SENSOR *sen);          // `wk1`, from `own`, to what giMapLineAtari has found
bool giMapSphereAtari(const ISH_BLAST *blast);       // to map objects and field units; true if it reached any
bool giWzSphereAtari(const ISH_BLAST *blast);        // to the machines of the other side
bool giBombWzMapSphereAtari(const ISH_BLAST *blast); // both

// Map objects, and the parts of field units.

std::span<ISH_OBJECT> giGetObjects(); // the map's, templates included
ISH_OBJECT *giGetTopObject(ISH_OBJECT *object);
// The part that follows `object` in the tree under `top`, or null: children first, then siblings.
ISH_OBJECT *giTraceChildUnit(const ISH_OBJECT *object, const ISH_OBJECT *top);
MATRIX giGetWorldMatrix(const ISH_OBJECT *object);
void giGetWorldPos(VECTOR &pos, VECTOR &ang, const ISH_OBJECT *object);
VECTOR giGetObjectCenterPos(const ISH_OBJECT *object); // the middle of its mesh: the point to aim at
float giGetObjectRadius(const ISH_OBJECT *object);     // of that mesh; 0 without one
int giGetDispObject(const ISH_OBJECT *object);         // display number, as it is now
int giGetDisp0Object(const ISH_OBJECT *object);        // in state 0
int giNextStatus(ISH_OBJECT *object);                  // its new damage state; -1 if there is none
// Take hit points from its present state, all of them for a negative number. What is left, or -1 if it can't
// be damaged. When nothing is left it breaks, and what hangs on it with it.
int giDeclineStatus(ISH_OBJECT *object, int damage);
// Hit points, of the whole tree or of its root; false for null.
bool giGetObjectVitality(const ISH_OBJECT *object, int *vital);
bool giGetObjectVitalityBody(const ISH_OBJECT *object, int *vital);
// How many of the map's objects show this display number in state 0, and how many of them are broken.
void giSearchUnitBreak(int id, int *all_cnt, int *unit_break);

// Field units, as far as they are things in the field. fieldunit/fieldunit.h makes and moves them.

std::span<_ISH_THINKOBJ> giGetFieldUnits();            // in the order of their placement, sleeping ones too
_ISH_THINKOBJ *giGetSerialUnitAdd(int serial);         // or null
inline bool giIsResident(const _ISH_THINKOBJ &think) { // it can be seen and struck
    return think.step == kThinkActive || think.step == kThinkStopped;
}
inline bool giIsThere(const _ISH_THINKOBJ &think) { // it can be seen, and stands in the way
    return giIsResident(think) || (think.step == kThinkAsleep && think.status & kThinkOnShow);
}
bool giGetUnitVitality(const _ISH_THINKOBJ *think, int *vital);
bool giGetUnitVitalityBody(const _ISH_THINKOBJ *think, int *vital);
// The point to aim at on a part, counted as giTraceChildUnit comes by; the root for any other number.
void giGetThinkCenterPos(VECTOR &out, const _ISH_THINKOBJ *think, int part);

// Lists: null gives the first entry, and the last gives null. Targets come with `status` and `pos` renewed.

_ISH_TARGET_INF *giGetTargetInf(const _ISH_TARGET_INF *prev);    // without sleeping field units
_ISH_TARGET_INF *giGetTargetInfAll(const _ISH_TARGET_INF *prev); // with them
_ISH_UNIT_LIST *giGetBuildInf(const _ISH_UNIT_LIST *prev);

// Machines.

constexpr float kBodyRadius = 50;
constexpr float kStepHeight = 40;        // it walks up or down what is no higher
constexpr float kWalkableSlope = 0.766f; // ground is too steep where its normal rises less: 40 degrees

// A machine's step, once a frame: `move` is the level way that it wants to go, and `lift` its thrust against
// a gravity of 1. It falls, slides along walls, follows the floor, pushes other machines and stays in the
// area. Writes `wzparam.trans`, `grav`, `grd_info` and `coll_wz`.
void giMoveWz(_CTRL_WZ *wz, const VECTOR &move, float lift);
// After a machine has been put somewhere: it is at rest, and stands if it is at or under the floor there.
void giPlaceWz(_CTRL_WZ *wz);
int giGetSideOf(const _CTRL_WZ &wz); // as a field unit has it
// What a machine at `pos` would come to stand on: the y of the highest floor below its step height.
float giGetYFloor(const VECTOR &pos);
