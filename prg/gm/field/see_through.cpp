// What hides the player's machine from the camera is drawn faint: houses, and thin masts too. So is what
// hides his target on this side of the machine, and trees all the way; anything else beyond also stops his
// shots.
#include "prg/gm/field/field_core.h"
#include "prg/gm/unit_work.h"

namespace {

// What comes so near to his line of sight hides him. Right before the camera that is more, or what he runs
// past would flash up there before it turns faint.
constexpr float kNearPlayer = 60, kNearCamera = 110;

void make_faint(ISH_SIGHT &sight, ISH_OBJECT &part) {
    part.attr |= kObjSeeThrough;
    sight.faint.try_emplace(&part);
}

const ISH_OBJECT *first_between(const VECTOR &a, const VECTOR &b) {
    ISH_SENSOR sen = {.line = {a, b}};
    return giMapLineAtariMain(&sen, kObjHidden, true) ? sen.object : nullptr;
}

// The part of a field unit on which a machine stands, or the ship over which it leaps. Else null.
const ISH_OBJECT *deck_under(const _CTRL_WZ &wz) {
    if (wz.grav.floor)
        return wz.grav.floor->think ? wz.grav.floor : nullptr;
    // No deeper than the ground, in which half of a wreck lies.
    const VECTOR from = GmWzCentre(&wz);
    ISH_SENSOR below = {.line = {from, {from.x, giGetYGround(from.x, from.z), from.z, 1}}};
    const bool over_ship = giMapLineAtariMain(&below, kObjHidden, true) && below.psm && giIsShip(*below.psm);
    return over_ship ? below.psm->unit : nullptr;
}

// The hall in which he stands before a wall. It has its roof above him, too.
const ISH_OBJECT *hall_around(const ISH_SIGHT &sight) {
    constexpr float kHall = 1500;
    const VECTOR up = {0, -kHall, 0, 0}, ahead = GmUnit(GmLevel(sight.way)) * kHall;
    const ISH_OBJECT *const roof = first_between(sight.at, sight.at + up);
    const bool around =
        roof && !roof->think && roof != sight.first && first_between(sight.at, sight.at + ahead) == roof;
    return around ? roof : nullptr;
}

bool is_of_target(const ISH_SIGHT &sight, const ISH_OBJECT *part) {
    while (sight.target && part && part != sight.target->unit)
        part = part->parent;
    return sight.target && part;
}

// The ship under his feet stays solid as long as he is seen past it. Its turrets and guns don't.
void see_past_turrets(ISH_SIGHT &sight) {
    giEachPart(*sight.deck->think->unit, [&](ISH_OBJECT &part, const MATRIX &world) {
        const float along = std::clamp(
            sceVu0Dot(world[3] - sight.from, sight.way) / (sight.distance * sight.distance), 0.f, 1.f);
        if (&part != sight.deck && GmLength(world[3] - sight.from - sight.way * along) <
                                       ish_map.drawn_size[size_t(giGetPicture(part))])
            make_faint(sight, part);
    });
}

// What he is locked on stays solid like the ship: however large it is, it doesn't hide its own middle.
void see_past_walls(ISH_SIGHT &sight) {
    const auto stays_solid = [&](const ISH_OBJECT &part) {
        return &part != sight.first && (&part == sight.deck || is_of_target(sight, &part));
    };
    // What he has run against stays in view.
    const auto is_beyond = [&](const VECTOR &point) {
        return sceVu0Dot(point - sight.from, sight.way) > sight.distance * (sight.distance - kBodyRadius);
    };
    for (float along = 0; along < sight.distance - kNearPlayer; along += kNearPlayer) {
        const float near = std::lerp(kNearCamera, kNearPlayer, along / sight.distance);
        const VECTOR centre = sight.from + sight.way * (along / sight.distance);
        giEachMeshNear(centre, near, [&](ISH_OBJECT &part, const FIELD_MESH &mesh, const MATRIX &world) {
            if (part.attr & kObjSeeThrough || stays_solid(part))
                return;
            const VECTOR nearest = giGetNearestOnMesh(mesh, world, centre);
            if (GmLength(nearest - centre) < near && !is_beyond(nearest))
                make_faint(sight, part);
        });
    }
}

void see_to_target(ISH_SIGHT &sight) {
    constexpr int kMostObjects = 12;
    const bool on_it = sight.deck && sight.target && sight.target->think == sight.deck->think;
    if (!(sight.player->bns.flag & kLockedOn) || on_it)
        return;
    ISH_SENSOR sen = {.line = {sight.from, sight.player->bns.pos}};
    for (int i = 0;
         i < kMostObjects && giMapLineAtariMain(&sen, kObjSeeThrough | kObjWater | kObjHidden, true) &&
         !is_of_target(sight, sen.object) && (sen.dis < sight.distance || sen.object->attr & kObjTopples);
         i++)
        make_faint(sight, *sen.object);
}

float goal_of(const ISH_SIGHT &sight, const ISH_OBJECT &part) {
    constexpr float kWall = 0.1f;  // Mostly there are two or three.
    constexpr float kFloor = 0.2f; // He is to see what he stands on,
    constexpr float kHall = 0.4f;  // and the wall before him.
    if (!(part.attr & kObjSeeThrough))
        return 1;
    const ISH_OBJECT *const floor = sight.deck ? sight.deck : sight.player->grav.floor;
    return &part == sight.hall ? kHall : &part == floor ? kFloor : kWall;
}

// What hides him vanishes at once and comes back by degrees, so that no wall flashes up while he runs along
// it. Until it is solid again it stays marked, since the scars on it are faint, too. Its far walls don't come
// back with it: they would turn it inside out.
void fade(ISH_SIGHT &sight) {
    constexpr float kBack = 0.05f; // in a frame
    for (auto &[part, faint] : sight.faint) {
        const float goal = goal_of(sight, *part);
        faint.left = std::min(goal, faint.left + kBack);
        faint.hollow = goal < 1 && faint.left == goal;
        part->attr |= kObjSeeThrough;
    }
}

// What falls has no mesh by which it could be found between camera and player. A mast that falls away from
// them still stands there with its foot.
bool falls_between(const ISH_SIGHT &sight, const ISH_OBJECT &part, const MATRIX &world, float radius) {
    const VECTOR middle = GmPlace(world, {0, -radius / 2, 0, 1});
    return part.effect & kObjEffFalling && (GmLength(middle - sight.from) < sight.distance + kNearPlayer ||
                                            GmLength(world[3] - sight.from) < sight.distance);
}

} // namespace

void giLookForPlayer(ISH_SIGHT &sight, const VECTOR &camera, const _CTRL_WZ *player) {
    for (const auto &[part, faint] : sight.faint)
        part->attr &= ~kObjSeeThrough;
    std::erase_if(sight.faint, [&](const auto &one) { return !player || one.second.left >= 1; });
    sight.player = player;
    sight.from = camera;
    sight.distance = 0;
    if (!player)
        return;
    // Once he has burst, the camera stays with what he stood on, and that may drive on.
    constexpr uint64_t kBurst = kWzDead | kWzStopped;
    sight.at = (player->status & kBurst) == kBurst ? GmCtrlCameraWork->pivot : GmWzCentre(player);
    sight.way = sight.at - camera;
    sight.distance = GmLength(sight.way);
    sight.first = first_between(camera, sight.at);
    sight.hall = hall_around(sight);
    sight.deck = deck_under(*player);
    sight.target = player->bns.flag & kLockedOn ? player->bns.target : nullptr;
    if (sight.deck)
        see_past_turrets(sight);
    see_past_walls(sight);
    see_to_target(sight);
    fade(sight);
}

ISH_FAINT giGetSeenThrough(const ISH_SIGHT &sight, ISH_OBJECT &part, const MATRIX &world, float radius) {
    constexpr float kFalling = 0.4f; // He is to see what he has run down.
    if (falls_between(sight, part, world, radius))
        return {kFalling, true};
    // What has no mesh, as the gun under a ship's belly, follows what it is fixed to.
    ISH_OBJECT *shown = &part;
    while (shown->parent && !(shown->attr & kObjSeeThrough) && !giGetColTblfromAdd(*shown))
        shown = shown->parent;
    const auto faint = sight.faint.find(shown);
    return faint == sight.faint.end() ? ISH_FAINT{} : faint->second;
}
