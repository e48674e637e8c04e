/*
 * Turns a screenplay into positions and events by frame. The constructor first settles the scene's
 * length, then has the roles of each actor acted out, and only after that works out rounds and
 * bursts, since a shot may be aimed at any machine and spot() reads the finished actings. spot()
 * is the common way from a subject to a point in the world. For groups it goes through member(),
 * attitude() and on_way(), which compute the place afresh from the waypoints at each call.
 */
#include "disc/scene/staging.h"
#include "prg/gm/machines/records.h"
#include <algorithm>
#include <cstring>

namespace {

// What the director has to know of the weapons that are fired in scenes. Their rounds strike nothing there,
// so each burst has to be timed by the speed, in units a frame.
struct Gun {
    WEAPON_ID weapon;
    MK_PARTICLES burst; // where it strikes
    double size;
    SE_NUMBER noise;
    double speed;
    // Counted from the trigger to the round's departure: with 83 here, a shot at frame 100 sets
    // out at frame 183.
    int gathers = 0; // frames
};
// A machine's gun sounds and shoots as in its record.
constexpr Gun gun(WEAPON_ID weapon, MK_PARTICLES burst, double size) {
    // The first record that lists the weapon gives its sound and speed. The table below is
    // constexpr, so a weapon that no record has stops the build at the throw.
    for (const WZ_RECORD *machine : kRecords)
        for (const WEAPON &row : machine->weapons)
            if (row.id == weapon)
                return {weapon, burst, size, row.trigger.sound, row.shot.spd};
    throw "no machine has this weapon";
}
// clang-format off
constexpr Gun kGuns[] = {
    gun(WP_TAV_RIFLE, PTCL_BLAST_SPARKS, 4),
    gun(WP_TAV_BAZOOKA, PTCL_SMALL_EXPLOSION, 1.4),
    gun(WP_TAV_VALCAN, PTCL_SPARKS, 2),
    gun(WP_JOW_RIFLE, PTCL_BLAST_SPARKS, 4),
    gun(WP_BUQ_SHELL, PTCL_SMALL_EXPLOSION, 1.2),
    gun(WP_ZN_PISTOL, PTCL_BLAST_SPARKS, 2),
    gun(WP_YW2_GUN, PTCL_BLAST, 3.5),
    gun(WP_YW2_CANNON, PTCL_EXPLOSION, 1),
    gun(WP_YUB_GUN, PTCL_BLAST, 3.5),
    gun(WP_YUB_BAZOOKA, PTCL_EXPLOSION, 1),
    gun(WP_PUX_CANNON, PTCL_EXPLOSION, 1),
    gun(WP_VEQ_GUN, PTCL_BLAST, 3.5),
    gun(WP_KUX_BAZOOKA, PTCL_EXPLOSION, .8),
    gun(WP_FIK_BEAM, PTCL_BLAST_SPARKS, 4),
    gun(WP_WUF_BEAM, PTCL_BLAST_SPARKS, 4),
    gun(WP_JIP_BEAM, PTCL_BLAST_SPARKS, 4),
    gun(WP_HEB_BEAM, PTCL_EXPLOSION, .8),
    {WP_HUV_VALCAN, PTCL_BLAST, 3.5, SE_VULCAN, 180},
    {WP_UNIT_SHELL, PTCL_BLAST_FIRE, 2, SE_CANNON, 180},
    {WP_UNIT_BEAM, PTCL_EXPLOSION, 1, SE_BEAM, 500},
    {WP_VOK_SHELL, PTCL_EXPLOSION, 1.5, SE_CANNON, 180},
    {WP_FOD_MEGA_BEAM, PTCL_EXPLOSION, 4, SE_MEGA_BEAM, 500, 83},
};
// clang-format on

// A hammer can't be swung in a scene, and the BUQ's rockets don't fly straight, so other weapons speak for
// them.
WEAPON_ID gun_of(const _WZ_INFO &type) {
    // Only the first far weapon counts, whatever pattern the machine shoots with.
    const int first = type.far.kind[0];
    return first == WP_TAV_HAMMER ? WP_TAV_VALCAN : first == WP_BUQ_MISSILE ? WP_BUQ_SHELL : WEAPON_ID(first);
}

int length_of(const Screenplay &play, std::span<const Line> lines) {
    constexpr double kLettersInSecond = 13.5, kAfterwards = .8;
    // One pause is taken off beforehand because the loop adds one after every line, the last
    // included. A single line of 27 letters that begins at .8 takes 2 seconds and ends the scene
    // at .8 + 2 + .8 = 3.6, unless the last shot lasts longer.
    double spoken = play.line + kAfterwards - kBetweenTurns;
    for (const Line &line : lines)
        spoken += double(std::strlen(line.text)) / kLettersInSecond + kBetweenTurns;
    return frame_of(std::max(play.shots.back().until, spoken));
}

} // namespace

Staging::Staging(const STAGE &stage, const SCENE &scene, const Screenplay &play, int variant)
    : stage(stage), scene(scene), play(play), location(Location::of(stage.number)),
      lines(lines_of(int(scene.stream))), variant(variant), frames(length_of(play, lines)) {
    constexpr int kBetweenRounds = 6; // frames
    for (const SCENE_ACTOR &actor : scene.actors) {
        std::vector<const Role *> roles;
        for (const Role &role : play.roles)
            if (role.slot == actor.slot)
                roles.push_back(&role);
        if (roles.empty())
            refuse("%s has no role for slot %d", scene.name, actor.slot);
        const bool is_player = actor.slot == kPlayerSlot;
        if (is_player && stage.ai.saber_only && !play.saber)
            refuse("%s: the player has only the saber in this stage", scene.name);
        // The acting runs on through the fade-out, so that machines still have a pose after the
        // last frame of the scene proper.
        actings[actor.slot] =
            act(roles, type_of(actor.slot).name, is_player && play.saber, location, frames + kFadeOut);
    }
    // The muzzle is taken to be ten metres above the machine's feet. A pattern without a target
    // adds no round here, even when its motion shoots.
    for (const auto &[slot, acting] : actings)
        for (int frame = 0; frame < frames; frame++)
            if (const auto &target = acting.doing[size_t(frame)].move->target;
                target && acting.raises(WZF_SHOT, frame))
                add_round(frame, gun_of(type_of(slot)), acting.way[size_t(frame)].at + Vec{0, 100, 0},
                          *target, slot);
    // The origin is looked up anew for each round, so a moving prop fires from where it has got
    // to. Three rounds from frame 60 go off at 60, 66 and 72. The -1 stands for no machine's slot.
    for (const Volley &volley : play.volleys)
        for (int i = 0, frame = frame_of(volley.second); i < volley.rounds; i++, frame += kBetweenRounds)
            add_round(frame, volley.weapon, spot(volley.from, frame).at, volley.target, -1);
    for (const Blast &blast : play.blasts) {
        const int frame = frame_of(blast.second);
        bursts.push_back({frame, spot(blast.where, frame).at, blast.list, blast.size});
    }
}

// Rounds that are meant for the ground scatter, and those that are meant for a body burst before its armour.
void Staging::add_round(int frame, WEAPON_ID weapon, Vec from, const Subject &target, int slot) {
    constexpr double kGoldenAngle = 137.5, kScatter = 70, kArmour = 35;
    const Gun *const gun = std::ranges::find(kGuns, weapon, &Gun::weapon);
    if (gun == std::end(kGuns))
        refuse("%s: the director doesn't know weapon %d", scene.name, weapon);
    const int leaves = frame + gun->gathers;
    // The flight is reckoned to where the target is at departure, and the burst is then put where
    // it is on arrival. The added frame keeps even a point-blank hit later than its shot: 900
    // units at 180 a frame take 6 frames.
    const int arrives = leaves + int(length(spot(target, leaves).at - from) / gun->speed) + 1;
    Vec to = spot(target, arrives).at;
    // Height 0 means the ground, also at a machine's feet. A group is always a body, because its
    // height is counted from its middle.
    const bool misses = target.at.y == 0 && target.kind != Subject::kGroup;
    // The angle comes from the frame, so the scatter is the same at every run, yet rounds 6 frames
    // apart land 105 degrees round from each other.
    if (misses)
        to = to + headed({0, 0, kScatter}, kGoldenAngle * frame);
    else
        to = to - unit(to - from) * kArmour;
    rounds.push_back({frame, leaves, weapon, gun->noise, from, to, slot});
    if (weapon ==
        WP_VOK_SHELL) // The flash that the game gives it is too small for a near shot of such a gun.
        bursts.push_back({frame, from + unit(to - from) * kArmour, PTCL_BLAST_FIRE, 2.5});
    // Water is looked for after the scatter, which can carry a round across the shore. The column
    // then replaces the gun's own burst.
    if (const auto surface = misses ? location.water(to) : std::nullopt)
        bursts.push_back({arrives, {to.x, *surface, to.z}, PTCL_WATER_COLUMN, 3});
    else
        bursts.push_back({arrives, to, gun->burst, gun->size});
}

const _WZ_INFO &Staging::type_of(int slot) const {
    // The variant is added to the index, so the player's variants have to follow his type in the
    // table.
    return GmWzInfo[stage.missions[0].cast.slot[size_t(slot)].type + (slot == kPlayerSlot ? variant : 0)];
}

const Group &Staging::group(int object) const {
    const auto found = std::ranges::find(play.groups, object, &Group::object);
    if (found == play.groups.end() || !std::ranges::count(scene.props, object, &SCENE_PROP::object))
        refuse("%s: record and screenplay differ about object %d", scene.name, object);
    return *found;
}

// A smooth curve through the waypoints. It rests between two that are the same, and goes on straight beyond
// its ends.
Vec Staging::on_way(const Group &group, double second) const {
    const auto &way = group.way;
    const auto point = [&](size_t i) { return location.over_ground(way[i].at); };
    if (way.size() == 1)
        return point(0);
    const size_t last = way.size() - 1;
    const auto leg = [&](size_t i) {
        return (point(i + 1) - point(i)) * (1 / (way[i + 1].second - way[i].second));
    };
    // The speed at a waypoint is the mean of the legs on both sides: 100 and 200 units a second
    // give 150 along a straight line. At either end the one leg counts twice. If a leg stands
    // still the speed is zero, which keeps the curve from swinging out during a rest.
    const auto speed = [&](size_t i) {
        const Vec before = leg(i ? i - 1 : 0), after = leg(std::min(i, last - 1));
        return length(before) * length(after) == 0 ? Vec{} : (before + after) * .5;
    };
    // The first waypoint later than this moment. The search and the divisions need waypoints whose
    // times strictly increase.
    const size_t next =
        size_t(std::ranges::upper_bound(way, second, {}, &Group::Waypoint::second) - way.begin());
    if (next == 0 || next > last) {
        const size_t end = next ? last : 0;
        return point(end) + speed(end) * (second - way[end].second);
    }
    const double takes = way[next].second - way[next - 1].second;
    return bend_between(point(next - 1), speed(next - 1), speed(next), point(next), takes,
                        (second - way[next - 1].second) / takes);
}

Vec Staging::attitude(const Group &group, int frame) const {
    constexpr double kGlance = .2; // seconds
    const double second = double(frame) / kSceneRate;
    const auto next = std::ranges::upper_bound(group.way, second, {}, &Group::Waypoint::second);
    // Before the first waypoint and after the last, both are the same one, and its roll holds.
    const Group::Waypoint &a = next == group.way.begin() ? *next : next[-1],
                          &b = next == group.way.end() ? a : *next;
    const double roll =
        &a == &b ? a.roll : std::lerp(a.roll, b.roll, (second - a.second) / (b.second - a.second));
    if (group.heading)
        return {0, *group.heading, roll};
    // Looking both ways also works at the ends, where on_way() goes on straight. A group at rest
    // yields no direction here, so it needs a heading of its own.
    const Vec way = on_way(group, second + kGlance) - on_way(group, second - kGlance);
    return {std::atan2(way.y, std::hypot(way.x, way.z)) / kDegree, heading_of(way), roll};
}

Spot Staging::member(const Group &group, int rank, int frame) const {
    constexpr double kHalfColumn = 45, kSweep = .7;
    const double heading = attitude(group, frame).y, side = rank % 2 ? -1 : 1;
    // Rank 0 leads, odd ranks are on the left and even ones on the right. In a wedge 300 apart,
    // rank 1 is 210 to the left and 300 behind, and rank 3 twice that. A column goes in pairs, so
    // its leader too is 45 beside the way.
    const Vec off = group.formation == Group::kColumn
                        ? Vec{side * kHalfColumn, 0, -(rank / 2) * group.apart}
                        : Vec{side * kSweep, 0, -1} * ((rank + 1) / 2 * group.apart);
    Vec at = on_way(group, double(frame) / kSceneRate) + headed(off, heading);
    // Each member takes the ground under itself, as the leader's height would sink or lift it on a
    // slope.
    if (group.way[0].at.y == 0)
        at.y = location.ground(at.x, at.z);
    return {at, heading};
}

Spot Staging::spot(const Subject &subject, int frame) const {
    if (subject.kind == Subject::kPlace)
        return {location.over_ground(subject.at), 0};
    // A round may arrive after the acting is over, and then the machine's last pose serves.
    const Spot own = subject.kind == Subject::kGroup
                         ? member(group(subject.number), 0, frame)
                         : actings.at(subject.number).way[size_t(std::min(frame, frames + kFadeOut))];
    return {own.at + headed(subject.at, own.heading), own.heading};
}
