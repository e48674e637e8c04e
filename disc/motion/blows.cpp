// Close combat. These recipes are for the right arm, which strikes with a blade that goes on from it, or with
// its fist or claws; a left arm does the same on its side. In the frame `h`, in which a blow lands, arm and
// weapon point at an enemy who stands kEnemy metres ahead.
#include "disc/motion/blows.h"
#include "disc/motion/body.h"
#include "prg/ima/wzptn.h"

namespace {

constexpr double kEnemy = 11;

// It gets its name from the table below.
Motion lasting(double frames) {
    return {.name = "", .frames = frames, .aims = false};
}

struct Striker {
    const Manner &m;
    double turn; // Degrees by which the body turns left, so that the right arm has the enemy straight ahead.

    // The body is turned left by `yaw` and bent forward by `bow`. The arm points `rise` degrees above level.
    Pose swing(double yaw, double bow, double rise, double elbow, double wrist) const {
        const auto gives = [&](const char *name) { return m.stiff.contains(name) ? m.stiff.at(name).x : 1; };
        const double bowed = bow * (.4 * gives("hips") + .6 * gives("torso"));
        return {{"hips", {bow * .4, yaw * .45, 0}},
                {"torso", {bow * .6, yaw * .55, 0}},
                {"=arm.r", {-90 - rise - bowed + elbow / 2, -4, -4}},
                {"=elbow.r", {-elbow, 0, 0}},
                {"=hand.r", {wrist * m.wrist, 0, 0}}};
    }
    Pose raised(double yaw) const {
        return swing(yaw, -12, 78, 50, 10) + Pose{{"arm.l", {-36, 0, 10}},
                                                  {"elbow.l", {-24, 0, 0}},
                                                  {"claw.r", {0, -30, 0}},
                                                  {"stretch.r", {}}};
    }
    Pose landing(double out = 25) const {
        return swing(turn, 14, -12, 6, 70) + Pose{{"stretch.r", {0, -out, 0}}, {"claw.r", {0, -10, 0}}};
    }
    Pose low(double yaw, double bow) const {
        return swing(yaw, bow, -32, 10, 62) + Pose{{"arm.l", {14, 0, 16}},
                                                   {"elbow.l", {-24, 0, 0}},
                                                   {"claw.r", {0, 18, 0}},
                                                   {"stretch.r", {}}};
    }
    // A blade that goes to the right (1) or to the left (-1) turns its edge there. A saber has none.
    Pose flat(int side) const { return m.wrist ? Pose{} : Pose{{"blade", {0, 80. * side, 0}}}; }
    // One foot is ahead, and the weight is on it.
    Pose lunge(bool right, double way = 0) const {
        const std::string front = right ? "foot.r" : "foot.l", rear = right ? "foot.l" : "foot.r";
        return {{"@" + front, {0, 0, way + .18}},  {front, {}},
                {"@" + rear, {0, 0, way - .16}},   {rear, {m.toes * .7, 0, 0}},
                {"@hips", {0, -.4 * m.sink, .08}}, {"@base", {0, 0, way}}};
    }
    Pose after_first(double way = 0) const { return lunge(true, way) + low(turn + 18, 24); }
    Pose after_second(double way = 0) const { return lunge(false, way) + swept(); }
    // Before and after the weapon goes round from the left to the right, and the other way.
    Pose coiled() const { return swing(turn + 52, 12, -4, 40, 30) + kOpen + flat(1); }
    Pose swept() const { return swing(turn - 55, 16, -14, 8, 62) + kCounter + flat(1); }
    Pose drawn_back() const { return swing(-44, 8, 4, 30, 24) + kOpen; }
    Pose drawn_through() const { return low(turn + 18, 24); }

    static inline const Pose kOpen = {{"claw.r", {0, -30, 0}}, {"stretch.r", {}}};
    static inline const Pose kCounter = {
        {"arm.l", {-26, 0, 12}}, {"elbow.l", {-30, 0, 0}}, {"claw.r", {0, 18, 0}}, {"stretch.r", {}}};

    // The rear foot comes up beside the other one, which stands `way` ahead, and the machine stands again.
    Motion &close(Motion &s, const std::string &rear, double from, double way) const {
        s.at(from + 2, {{"@" + rear, {0, m.lift * .35, way - .34}}}); // It goes up before it goes ahead.
        s.at(from + 6, {{"@" + rear, {0, m.lift * .7, way - .14}}});
        s.hit(from + 12, {{"@" + rear, {0, 0, way}}, {rear, {}}, {"@base", {0, 0, way}}});
        return s.stand(s.frames);
    }

    // ---- on the ground ----

    // The first blow comes from above the right shoulder, and goes down to the left.
    Motion first(double h) const {
        Motion s = lasting(h + 26);
        const double way = .16;
        s.at(h - 6, raised(-40) + Pose{{"@hips", {-.03, -.03, -.05}},
                                       {"@base", {}},
                                       {"@foot.r", {}},
                                       {"@foot.l", {}},
                                       {"foot.l", {}}});
        s.at(h - 3, {{"@foot.r", {0, m.lift * .7, .20}}});
        s.hit(h, lunge(true, way)).at(h, landing());
        s.at(h + 4, after_first(way)).at(h + 9, after_first(way) + Pose{{"torso", {2, 2, 0}}});
        return close(s, "foot.l", h + 9, way + .18).mark(WZF_FREE, h + 6, s.frames);
    }

    // The second one sweeps back, level with the ground.
    Motion second(double h) const {
        Motion s = lasting(h + 28);
        const double way = .34;
        s.at(0, after_first());
        s.at(h - 6, coiled());
        s.at(h - 8, lunge(true)).at(h - 4, {{"@foot.l", {0, m.lift * .7, .18}}, {"@hips", {0, -.04, .04}}});
        s.hit(h, lunge(false, way)).at(h, landing() + flat(1));
        s.at(h + 5, after_second(way)).at(h + 11, after_second(way) + Pose{{"torso", {0, -4, 0}}});
        return close(s, "foot.r", h + 11, way + .18).mark(WZF_FREE, h + 7, s.frames);
    }

    // The third one goes back to the left.
    Motion third(double h) const {
        Motion s = lasting(h + 28);
        const double way = .34;
        s.at(0, after_second()).at(2, {{"@foot.r", {0, m.lift * .4, -.16}}});
        s.at(h - 5, drawn_back() + Pose{{"@foot.r", {0, m.lift, .16}}});
        s.hit(h, lunge(true, way)).at(h, landing() + flat(-1));
        s.at(h + 4, after_first(way)).at(h + 9, after_first(way) + Pose{{"torso", {2, 2, 0}}});
        return close(s, "foot.l", h + 9, way + .18).mark(WZF_FREE, h + 7, s.frames);
    }

    // The last one comes from above, with all the weight of the machine.
    Motion last(double h) const {
        Motion s = lasting(h + 34);
        const double way = .34;
        const Pose down = lunge(false, way) + low(turn, 36) + Pose{{"@hips", {0, -.2 * m.sink, 0}}};
        s.at(0, after_first()).at(2, {{"@foot.l", {0, m.lift * .4, -.16}}});
        s.at(h - 5, raised(-10) + Pose{{"@hips", {0, -.02, 0}}, {"@foot.l", {0, m.lift, .16}}});
        s.hit(h, lunge(false, way)).at(h, landing());
        s.at(h + 4, down).at(h + 15, down + Pose{{"torso", {3, 0, 0}}});
        return close(s, "foot.r", h + 15, way + .18).mark(WZF_FREE, h + 18, s.frames);
    }

    // A machine without hands draws back, and throws itself at the enemy.
    Motion slam(double h) const {
        constexpr double yaw = 12;
        Motion s = lasting(h + 26);
        s.at(h - 6, {{"@hips", {0, .16, -.3}}, {"hips", {-24, -yaw, 0}}, {"torso", {-8, -yaw, 0}}});
        s.at(h, {{"@hips", {0, .04, .9}}, {"hips", {36, yaw, 0}}, {"torso", {12, yaw, 0}}});
        s.at(h + 7, {{"@hips", {0, 0, .7}}, {"hips", {20, yaw, 0}}});
        return s.stand(s.frames).mark(WZF_FREE, h + 9, s.frames);
    }

    // ---- in flight over the ground ----

    // It flies just above the ground, and its legs trail.
    Pose flying() const {
        return {{"@hips", {0, -.3 * m.sink * m.tuck, .12}},
                {"=@foot.r", {-.02, .10 * m.tuck, .16}},
                {"foot.r", {20 * m.tuck, 0, 0}},
                {"=@foot.l", {.02, .18 * m.tuck, -.38}},
                {"foot.l", {50 * m.tuck, 0, 0}}};
    }
    // The flight, `ahead` of where the game has the machine, ends in frame `h`. The feet come down, and the
    // machine stands up.
    Motion &brake(Motion &s, double h, double ahead = 0) const {
        const Vec way = {0, 0, ahead};
        const Pose air = flying() + Pose{{"@hips", way}, {"=@foot.r", way}, {"=@foot.l", way}};
        s.at(0, air).at(h, air).hit(h + 4, lunge(true)).at(h + 9, lunge(true));
        return close(s, "foot.l", h + 9, .18).mark(WZF_THRUST, 0, h).mark(WZF_FREE, h + 9, s.frames);
    }

    Motion flown(double h, const Pose &wound, const Pose &after) const {
        Motion s = lasting(h + 26);
        const Pose bent = {{"hips", {10, 0, 0}}};
        s.at(0, wound + bent).at(h - 5, wound + bent + Pose{{"torso", {-4, 0, 0}}}).at(h, landing());
        s.at(h + 4, after).at(h + 9, after + Pose{{"torso", {2, 0, 0}}});
        return brake(s, h);
    }
    Motion dash(double h) const {
        return flown(h, raised(-30) + Pose{{"torso", {10, 0, 0}}}, low(turn + 18, 24));
    }
    Motion to_the_right(double h) const { return flown(h, coiled(), swept()); }
    Motion to_the_left(double h) const { return flown(h, drawn_back() + flat(-1), drawn_through()); }

    // What is driven ahead doesn't sweep over the enemy's sides as a cut does, so it has to meet his middle.
    Pose driven() const {
        return landing(75) + Pose{{"=arm.r", {0, 8, 0}}, {"arm.l", {24, 0, 20}}, {"elbow.l", {-24, 0, 0}}};
    }

    // The weapon is drawn back beside the body, and then driven straight ahead.
    Motion thrust(double h) const {
        Motion s = lasting(h + 26);
        const Pose ready =
            swing(-40, 22, -62, 100, 70) +
            Pose{{"arm.l", {-50, 0, 6}}, {"elbow.l", {-30, 0, 0}}, {"claw.r", {0, 20, 0}}, {"stretch.r", {}}};
        s.at(0, ready).at(h - 6, ready + Pose{{"torso", {0, -8, 0}}}).at(h - 1, driven()).at(h + 9, driven());
        return brake(s, h);
    }

    // The shield is ahead; or, with a gun in each hand and no shoulder to spare, the top.
    const Pose &body_ahead() const {
        static const Pose kShield = {{"hips", {16, -18, 0}},   {"torso", {12, -30, -6}},
                                     {"=arm.l", {-70, 14, 8}}, {"=elbow.l", {-96, 0, 0}},
                                     {"arm.r", {16, 0, -14}},  {"elbow.r", {-24, 0, 0}}};
        static const Pose kTop = {{"hips", {30, 0, 0}},    {"torso", {14, 0, 0}},   {"arm.l", {10, 0, 22}},
                                  {"arm.r", {10, 0, -22}}, {"claw.l", {0, -30, 0}}, {"claw.r", {0, -30, 0}}};
        return m.two_guns || m.gait == WZG_TRACKS ? kTop : kShield;
    }
    Motion tackle(double h) const {
        Motion s = lasting(h + 26);
        const Pose &pose = body_ahead();
        s.limp = m.two_guns && m.gait == WZG_LEGS; // Its top has to come down far enough to strike.
        s.at(0, pose).at(h, pose + Pose{{"torso", {3, 0, 0}}}).at(h + 7, pose + Pose{{"torso", {8, 0, 0}}});
        return brake(s, h, m.two_guns ? .45 : .1);
    }

    // The knee comes up at the end of the flight.
    Motion knee(double h) const {
        Motion s = lasting(h + 26);
        brake(s, h);
        s.at(h - 5, {{"=@foot.r", {-.02, .3, .1}}})
            .at(h, {{"=@foot.r", {-.02, .44, .26}}, {"hips", {-4, 0, 0}}});
        return s;
    }

    // ---- in the air ----

    // Its legs hang, whatever the rest does.
    Pose hanging() const {
        Pose legs;
        for (const char *name : {"=@foot.l", "foot.l", "=@foot.r", "foot.r"})
            legs[name] = airborne(m).at(name);
        return legs;
    }

    Motion air_cut(double h) const {
        Motion s = lasting(h + 14);
        s.at(0, hanging() + drawn_back() + flat(-1)).at(h - 5, drawn_back()).at(h, hanging() + landing());
        s.at(h + 4, drawn_through()).at(s.frames, hanging() + drawn_through());
        return s.mark(WZF_THRUST, 0, h).mark(WZF_FREE, h + 8, s.frames);
    }
    // The hips go with the foot.
    Motion kick(double h) const {
        Motion s = lasting(h + 14);
        const Pose out = {{"@hips", {0, 0, .65}},
                          {"hips", {-14, 0, 0}},
                          {"=@foot.r", {.1, .38, 1.15}},
                          {"=@foot.l", {.02, .1, .25}},
                          {"foot.r", {-20, 0, 0}}};
        s.at(0, airborne(m))
            .at(h - 6, {{"=@foot.r", {-.02, .42, .1}}, {"@hips", {0, 0, -.1}}, {"hips", {8, 0, 0}}});
        s.at(h, out).at(h + 4, out).at(s.frames, airborne(m));
        return s.mark(WZF_THRUST, 0, h).mark(WZF_FREE, h + 8, s.frames);
    }

    // The weapon comes down ahead, and no lower than the feet: whatever it touches first has the blow.
    Motion plunge(double) const {
        Motion s = lasting(14);
        s.at(0, airborne(m)).at(5, hanging() + raised(-20));
        s.at(10, landing(40) + Pose{{"arm.l", {20, 0, 24}}});
        s.at(14, hanging() + landing(40) + Pose{{"torso", {8, 0, 0}}, {"arm.l", {24, 0, 28}}});
        return s.mark(WZF_THRUST, 0, s.frames);
    }

    // It lies in the air behind its weapon, and is upright again at the end.
    Motion air_dash(double h) const {
        Motion s = lasting(h + 14);
        s.at(0, flying() + drawn_back()).at(6, flying() + driven()).at(h, flying() + driven());
        s.at(s.frames, hanging() + drawn_through());
        return s.mark(WZF_THRUST, 0, h).mark(WZF_FREE, h + 8, s.frames);
    }

    Pose crouched() const {
        return {{"@hips", {0, -.6 * m.sink, 0}},
                {"@foot.l", {}},
                {"foot.l", {}},
                {"@foot.r", {}},
                {"foot.r", {}}};
    }
    static Pose rising() { return {{"@foot.l", {0, .02, 0}}, {"@foot.r", {0, .03, 0}}}; }
    // It crouches, leaps at an enemy above it, and the weapon comes up from beside its feet.
    Motion uppercut(double h) const {
        Motion s = lasting(h + 16);
        s.at(4, crouched() + low(turn + 40, 20));
        s.at(6, rising())
            .at(9, hanging() + low(turn + 40, 8))
            .at(h - 3, low(turn + 34, 0))
            .at(h, hanging() + landing(40));
        s.at(h + 5, raised(-10) + Pose{{"hips", {-8, 0, 0}}}).at(s.frames, hanging() + raised(-16));
        return s.mark(WZF_THRUST, 4, s.frames).mark(WZF_FREE, h + 10, s.frames);
    }
    // Its shield or its top comes up under the enemy.
    Motion leap(double h) const {
        Motion s = lasting(h + 16);
        s.limp = m.two_guns && m.gait == WZG_LEGS;
        Pose up = hanging() + body_ahead();
        up["=@foot.r"] = {-.02, .12 * m.tuck, -.04};
        s.at(4, crouched()).at(6, rising()).at(10, up).at(h, up).at(s.frames, airborne(m));
        return s.mark(WZF_THRUST, 4, s.frames).mark(WZF_FREE, h + 10, s.frames);
    }
};

// By what strikes. Null: no machine does that.
using Recipe = Motion (Striker::*)(double) const;
struct Recipes {
    const char *name;
    Recipe right, left = nullptr, body = nullptr, foot = nullptr;
    Recipe by(WZ_LIMB limb) const {
        return limb == kLimbRight ? right : limb == kLimbLeft ? left : limb == kLimbBody ? body : foot;
    }
};
constexpr Recipes kRecipes[] = {
    // In the order of WZ_BLOW.
    {"strike 1", &Striker::first},
    {"strike 2", &Striker::second, nullptr, &Striker::slam},
    {"strike 3", &Striker::third, &Striker::second, &Striker::slam},
    {"strike 4", &Striker::last, nullptr, &Striker::slam},
    {"dash", &Striker::dash, nullptr, &Striker::tackle},
    {"sweep", &Striker::to_the_right, nullptr, &Striker::tackle},
    {"ram", &Striker::thrust, nullptr, &Striker::tackle},
    {"cut, left", &Striker::to_the_left},
    {"cut again, left", &Striker::to_the_right, &Striker::to_the_left, nullptr, &Striker::knee},
    {"cut, right", &Striker::to_the_right, &Striker::to_the_left},
    {"cut again, right", &Striker::to_the_left, nullptr, nullptr, &Striker::knee},
    {"cut in the air", &Striker::air_cut, nullptr, nullptr, &Striker::kick},
    {"plunge", &Striker::plunge, nullptr, &Striker::plunge},
    {"dash in the air", &Striker::air_dash, &Striker::air_dash, &Striker::plunge},
    {"counter", &Striker::first, nullptr, &Striker::slam},
    {"uppercut", &Striker::uppercut, nullptr, &Striker::leap},
};
static_assert(std::size(kRecipes) == kWzBlows);

} // namespace

std::vector<Motion> blows(const Manner &m, Size size) {
    const Striker striker = {m, std::asin(std::min(size.shoulder / kEnemy, .7)) / kDegree};
    std::vector<Motion> all;
    for (size_t i = 0; i < m.blows.size(); i++) {
        const Blow &blow = m.blows[i];
        if (!blow)
            continue;
        const Recipe recipe = kRecipes[i].by(blow.limb);
        if (!recipe)
            refuse("no recipe for \"%s\" with limb %d", kRecipes[i].name, blow.limb);
        const Motion motion = (striker.*recipe)(blow.frame);
        all.push_back(blow.limb == kLimbLeft ? motion.mirrored(kRecipes[i].name) : motion);
        all.back().name = kRecipes[i].name;
    }
    return all;
}

std::vector<Pattern> blow_patterns(const Manner &m) {
    constexpr int kWithBlade = 2;
    std::vector<Pattern> all;
    for (int blow = 0; blow < kWzBlows; blow++)
        if (m.blows[size_t(blow)])
            all.push_back({WzBlowPattern(blow), {{kRecipes[blow].name}}, kWithBlade});
    return all;
}
