#include "disc/units/kit.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <algorithm>
#include <utility>

Vec in_metres(Vec offset) {
    return Vec{offset.x, -offset.y, -offset.z} * (1 / kUnitsPerMetre);
}

void mark(Model &m, const std::string &name, const std::string &parent, Vec place, Vec offset, Vec pose) {
    m.bones.push_back({name, parent, place - turned(pose) * in_metres(offset), pose});
}

void mark_ram(Model &m, Vec offset, Vec pose) {
    mark(m, "ram", "root", {0, 8.5, 11.5}, offset, pose);
}

void add_thruster(Model &m, const std::string &parent, Vec at, Vec pose, const Solid &nozzle, double size,
                  const Burner &burner) {
    m.bones.push_back({"thruster.l", parent, at, pose});
    m.add("thruster.l", "thruster.l", nozzle.scale(size, size, size));
    mark(m, "burner.l", "thruster.l", {0, -kNozzleMouth * size, 0}, burner.offset,
         {90 - burner.pitch / kDegree, 0, 0});
}

void add_nozzle(Model &m, const std::string &name, const std::string &joint, const Solid &nozzle, double size,
                const Burner &burner) {
    const double side = burner.offset.x < 0 ? -1 : 1;
    const Vec pose = {burner.pitch / kDegree - 90, -burner.yaw * side / kDegree, 0};
    Vec mouth = in_metres(burner.offset);
    mouth.x *= side;
    m.bones.push_back({name, joint, mouth + turned(pose).y * (kNozzleMouth * size), pose});
    m.add(name, name, nozzle.scale(size, size, size));
}

void hold(Walker &w, int set, const std::string &part, const std::string &bone, const Solid &solid) {
    w.model.parts.push_back({part, bone, solid, set == 1});
    w.held[set].push_back(part);
}

void hold_gun(Walker &w, const std::string &bone, Vec mouth, Vec offset, const Solid &gun, Vec pose) {
    mark(w.model, "gun.r", bone, mouth, offset, pose);
    mark(w.model, "muzzle", bone, mouth);
    hold(w, 0, "gun", bone, gun.move(mouth));
}

void add_thrown(Walker &w, int object, const std::string &name, const std::string &parent, Vec at,
                const Solid &solid) {
    mark(w.model, name, parent, at);
    w.model.add(name, name, solid);
    w.numbers.objects[object] = name;
}

void add_vulcan(Model &m, double y, double z, Vec offset, Colour colour) {
    const Vec mouth = {in_metres(offset).x, y, z};
    mark(m, "vulcan", "chest", mouth, offset);
    Solid barrel = limb(mouth - Vec{0, 0, 1.4}, mouth - Vec{0, 0, .25}, .26, .22, colour, .5, 6);
    m.add("vulcan", "chest",
          barrel.add(limb(mouth - Vec{0, 0, .3}, mouth, .13, .13, mix(colour, {0}, .5))).both());
}

void assemble(Walker &w, const Pose &poses, double left_foot, double right_foot) {
    Model &m = w.model.mirror();
    for (const auto &[name, pose] : poses)
        m.bone(name).pose = pose;
    if (w.manner.gait == WZG_LEGS)
        m.upright("ankle.l", left_foot).upright("ankle.r", right_foot).stand("root");
}

void repaint(Walker &w, const Colours &from, const Colours &to) {
    for (Part &part : w.model.parts)
        for (Face &face : part.solid.faces) {
            const auto old = std::ranges::find(from, face.colour.rgb, &Colour::rgb);
            if (old != from.end())
                face.colour.rgb = to[size_t(old - from.begin())].rgb;
        }
}

// ---- rigs ----

void add_rigs(Walker &w, void (*rig)(Rigs &, const std::string &)) {
    for (const std::string side : {".r", ".l"})
        w.rigs.push_back([=](Rigs &r) { rig(r, side); });
}

static void add_claw(Walker &w, const std::string &side, uint8_t rig, int fingers, double radius,
                     const Solid &finger) {
    Model &m = w.model;
    const auto name = [side](int i) { return "finger " + std::to_string(i) + side; };
    mark(m, "claw" + side, "hand" + side, {});
    for (int i = 0; i < fingers; i++) {
        const Vec pose = {0, 360. * i / fingers, 0};
        m.bones.push_back({"knuckle of " + name(i), "hand" + side, turned(pose).z * radius, pose});
        mark(m, name(i), "knuckle of " + name(i), {});
        m.add(name(i), name(i), finger);
    }
    w.rigs.push_back([=](Rigs &r) {
        const auto fill = [&](auto claw) {
            claw = {rig, 1, {}, r.joint("claw" + side)};
            for (int i = 0; i < fingers; i++)
                claw.crd_no_model[i] = r.joint(name(i));
            return claw;
        };
        CR_EXPRESSION &e = r.upper.emplace_back();
        if (rig == CR_EXP_WUF_CLAW)
            e.WUF_claw = fill(e.WUF_claw);
        else if (rig == CR_EXP_FIK_CLAW)
            e.FIK_claw = fill(e.FIK_claw);
        else if (rig == CR_EXP_QOV_CLAW)
            e.QOV_claw = fill(e.QOV_claw);
        else
            e.DWI_claw = fill(e.DWI_claw);
    });
}

void add_claws(Walker &w, uint8_t rig, int fingers, double radius, const Solid &finger) {
    for (const std::string side : {".r", ".l"})
        add_claw(w, side, rig, fingers, radius, finger);
}

void add_track_lamp(Walker &w, uint8_t rig, Vec middle, Vec centre, Vec ahead, const Solid &lamp) {
    Model &m = w.model;
    mark(m, "lamp track", "chest", middle, centre);
    mark(m, "gaze", "chest", {});
    mark(m, "lamp", "lamp track", in_metres(ahead));
    m.add("lamp", "lamp", lamp);
    w.rigs.push_back([rig](Rigs &r) {
        r.upper.emplace_back().WUF_eye = {rig, 1, r.joint("lamp"), r.joint("gaze")};
    });
}

Bone along(const std::string &name, const std::string &parent, Vec pull, Vec end, double t) {
    const Vec slope = pull * (2 - 4 * t) + end * (2 * t);
    return {name,
            parent,
            pull * (2 * t * (1 - t)) + end * (t * t),
            {std::atan2(-slope.z, -slope.y) / kDegree, 0, 0}};
}

void add_rope_arms(Walker &w, uint8_t rig, const std::vector<Link> &links) {
    Model &m = w.model;
    for (const std::string side : {".r", ".l"}) {
        const auto name = [side](size_t i) { return "link " + std::to_string(i) + side; };
        const Bone elbow = m.bone("elbow" + side);
        const Vec end = elbow.at + turned(elbow.pose) * m.bone("hand" + side).at;
        for (size_t i = 0; i < links.size(); i++) {
            m.bones.push_back(along(name(i), "arm" + side, elbow.at, end, links[i].at));
            m.add(name(i), name(i), links[i].solid);
        }
        w.rigs.push_back([=](Rigs &r) {
            const auto fill = [&](auto arm) {
                arm = {rig, 1, {}, {r.joint("arm" + side), r.joint("elbow" + side), r.joint("hand" + side)}};
                for (size_t i = 0; i < std::size(arm.crd_no_model); i++)
                    arm.crd_no_model[i] = r.joint(name(i));
                return arm;
            };
            CR_EXPRESSION &e = r.upper.emplace_back();
            if (rig == CR_EXP_FIK_ARM)
                e.FIK_arm = fill(e.FIK_arm);
            else
                e.DWI_arm = fill(e.DWI_arm);
        });
    }
}

// ---- last ----

// What is left of a piece of armour: its lower half as a scorched shell, each face broken off at another
// height, and black within.
static Solid shattered(const Solid &whole, bool left) {
    const Vec up = unit({left ? .4 : -.4, 1, .4});
    double low = 1e9, high = -1e9;
    Vec middle = {};
    for (const Face &face : whole.faces)
        for (const Vec v : face.corners) {
            low = std::min(low, dot(v, up)), high = std::max(high, dot(v, up));
            middle = middle + v * (1. / double(whole.faces.size() * face.corners.size()));
        }
    Solid rest;
    int number = 0;
    for (const Face &face : whole.faces) {
        const double least = low + (high - low) * .4, edge = least + (high - low) * .035 * (number++ * 5 % 7);
        // A face that begins above the lowest break would hang in the air.
        if (std::ranges::all_of(face.corners, [&](Vec v) { return dot(v, up) > least; }))
            continue;
        const Vec size = cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]);
        // Bevels, slats and thin struts are gone, and so is what faces inwards.
        if (face.lamp || length(size) < .25 || dot(face.normal(), face.corners[0] - middle) < .02)
            continue;
        const Colour burnt = mix(face.colour, {0x181414}, .35);
        for (Face piece : Solid().add(face.corners, burnt).cut(up * edge, up, burnt).faces) {
            rest.add(piece.corners, burnt);
            std::ranges::reverse(piece.corners);
            rest.add(piece.corners, {0x181414});
        }
    }
    return rest;
}

// The bones by which legs stand on a slope (animate.cpp moves them). "root" tilts with the ground, and on it
// are the places of the feet, "goal", each with a point below it, "plumb". The body stands on "lean", which
// points at "pole", and "leg" turns each leg from there to its foot. "aside" tilts as "root" does, but looks
// to the side.
static void stand_on_slopes(Model &m) {
    const Vec root = m.bone("root").at;
    m.bones.push_back({"upright", "base", root, {0, 90, 0}});
    m.bones.push_back({"aside", "upright", {}});
    m.bones.push_back({"pole", "aside", {0, 1, 0}});
    m.bones.push_back({"lean", "base", root});
    m.bone("hips").parent = "lean";
    for (const std::string side : {".r", ".l"}) {
        Placement ankle;
        for (std::string bone = "ankle" + side; bone != "base"; bone = m.bone(bone).parent)
            ankle = Placement{turned(m.bone(bone).pose), m.bone(bone).at} * ankle;
        m.bones.push_back({"goal" + side, "root", ankle.at - root, degrees(ankle.axes)});
        m.bones.push_back({"plumb" + side, "goal" + side, {0, -1, 0}});
        Bone &hip = m.bone("hip" + side);
        const Vec at = std::exchange(hip.at, Vec{});
        hip.parent = "leg" + side;
        m.bones.push_back({"leg" + side, "hips", at});
    }
}

void finish(Walker &w, const WZ_MACHINE &machine) {
    // clang-format off
    static const std::map<int, std::string> kJoints = {
        {WZJ_BASE, "base"},   {WZJ_HIPS, "hips"},       {WZJ_AIM, "aim"},       {WZJ_CHEST, "chest"},
        {WZJ_ARM_R, "arm.r"}, {WZJ_ELBOW_R, "elbow.r"}, {WZJ_HAND_R, "hand.r"},
        {WZJ_ARM_L, "arm.l"}, {WZJ_ELBOW_L, "elbow.l"}, {WZJ_HAND_L, "hand.l"},
        {WZJ_HIP_R, "hip.r"}, {WZJ_KNEE_R, "knee.r"},   {WZJ_FOOT_R, "sole.r"},
        {WZJ_HIP_L, "hip.l"}, {WZJ_KNEE_L, "knee.l"},   {WZJ_FOOT_L, "sole.l"},
        {WZJ_GUN_R, "gun.r"}, {WZJ_GUN_L, "gun.l"},     {WZJ_VULCAN, "vulcan"},
        {WZJ_MOUNT, "mount"}, {WZJ_MOUNT_2, "mount 2"},
    };
    // clang-format on
    Model &m = w.model;
    w.manner.speed = machine.run / kUnitsPerMetre;
    for (int blow = 0; blow < kWzBlows; blow++)
        if (const MELEE_WINDOW window = GmkGetMeleeWindow(machine, blow); window.pow >= 0)
            w.manner.blows[size_t(blow)] = {double(window.lands), window.limb};
    if (w.manner.gait != machine.gait)
        refuse("%s has another gait than the game's table says", m.name.c_str());
    if (machine.gait == WZG_LEGS)
        stand_on_slopes(m);
    for (const std::string side : {".r", ".l"}) {
        double sole = 0;
        for (const Part &part : m.parts)
            for (const Face &face : part.solid.faces)
                for (const Vec v : face.corners)
                    if (part.bone == "ankle" + side)
                        sole = std::min(sole, v.y);
        mark(m, "sole" + side, "ankle" + side, {0, sole, 0});
    }
    if (!m.has("gun.l")) // What it throws leaves the hand.
        mark(m, "gun.l", "hand.l", {});
    for (const auto &[number, name] : kJoints)
        w.numbers.joints[number] = m.has(name) ? name : "chest";

    for (int i = 0; i < kWzPieces; i++) {
        const std::string name = kWzPiece[i].name;
        const auto whole = std::ranges::find(m.parts, name, &Part::name);
        if (whole == m.parts.end())
            refuse("%s has no %s that could break", m.name.c_str(), name.c_str());
        w.numbers.objects[kWzPiece[i].object] = name;
        if (machine.broken[i] < 0)
            continue;
        w.numbers.broken.push_back(machine.broken[i]);
        m.add("broken " + name, std::string(whole->bone), shattered(whole->solid, name.ends_with(".l")));
    }
}
