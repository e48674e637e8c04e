// Close combat. The right arm strikes, with a blade that goes on from it, or with its fist or claws. In the
// frame in which a blow lands, arm and weapon point at an enemy who stands kEnemy metres ahead.
#include "disc/motion/blows.h"
#include "disc/motion/body.h"
#include "prg/ima/wzptn.h"

namespace {

constexpr double kEnemy = 11;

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
    // One foot is ahead, and the weight is on it.
    Pose lunge(bool right, double way = 0) const {
        const std::string front = right ? "foot.r" : "foot.l", rear = right ? "foot.l" : "foot.r";
        return {{"@" + front, {0, 0, way + .18}},  {front, {}},
                {"@" + rear, {0, 0, way - .16}},   {rear, {m.toes * .7, 0, 0}},
                {"@hips", {0, -.4 * m.sink, .08}}, {"@base", {0, 0, way}}};
    }
    Pose after_first(double way = 0) const { return lunge(true, way) + low(turn + 18, 24); }
    Pose after_second(double way = 0) const {
        return lunge(false, way) + swing(turn - 55, 16, -14, 8, 62) + kCounter;
    }

    static inline const Pose kCounter = {
        {"arm.l", {-26, 0, 12}}, {"elbow.l", {-30, 0, 0}}, {"claw.r", {0, 18, 0}}, {"stretch.r", {}}};

    // The rear foot comes up beside the other one, which stands `way` ahead, and the machine stands again.
    Motion &close(Motion &s, const std::string &rear, double from, double way) const {
        s.at(from + 2, {{"@" + rear, {0, m.lift * .35, way - .34}}}); // It goes up before it goes ahead.
        s.at(from + 6, {{"@" + rear, {0, m.lift * .7, way - .14}}});
        s.hit(from + 12, {{"@" + rear, {0, 0, way}}, {rear, {}}, {"@base", {0, 0, way}}});
        return s.stand(s.frames);
    }

    // The first blow comes from above the right shoulder, and goes down to the left. Each lands in frame `h`.
    Motion first(double h) const {
        Motion s = {.name = "strike 1", .frames = h + 26, .aims = false};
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
        Motion s = {.name = "strike 2", .frames = h + 28, .aims = false};
        const double way = .34;
        s.at(0, after_first());
        s.at(h - 6, swing(turn + 52, 12, -4, 40, 30) + Pose{{"claw.r", {0, -30, 0}}, {"stretch.r", {}}});
        s.at(h - 8, lunge(true)).at(h - 4, {{"@foot.l", {0, m.lift * .7, .18}}, {"@hips", {0, -.04, .04}}});
        s.hit(h, lunge(false, way)).at(h, landing());
        s.at(h + 5, after_second(way)).at(h + 11, after_second(way) + Pose{{"torso", {0, -4, 0}}});
        return close(s, "foot.r", h + 11, way + .18).mark(WZF_FREE, h + 7, s.frames);
    }

    // The third one comes from above, with all the weight of the machine.
    Motion third(double h) const {
        Motion s = {.name = "strike 3", .frames = h + 34, .aims = false};
        const double way = .34;
        const Pose down = lunge(true, way) + low(turn, 36) + Pose{{"@hips", {0, -.35 * m.sink, 0}}};
        s.at(0, after_second()).at(2, {{"@foot.r", {0, m.lift * .4, -.16}}});
        s.at(h - 5, raised(-10) + Pose{{"@hips", {0, -.02, 0}}, {"@foot.r", {0, m.lift, .16}}});
        s.hit(h, lunge(true, way)).at(h, landing());
        s.at(h + 4, down).at(h + 15, down + Pose{{"torso", {3, 0, 0}}});
        return close(s, "foot.l", h + 15, way + .18).mark(WZF_FREE, h + 18, s.frames);
    }

    // A machine without hands draws back, and throws itself at the enemy.
    Motion slam(const char *name, double h, double yaw) const {
        Motion s = {.name = name, .frames = h + 26, .aims = false};
        s.at(h - 6, {{"@hips", {0, .16, -.3}}, {"hips", {-24, -yaw, 0}}, {"torso", {-8, -yaw, 0}}});
        s.at(h, {{"@hips", {0, .04, .9}}, {"hips", {36, yaw, 0}}, {"torso", {12, yaw, 0}}});
        s.at(h + 7, {{"@hips", {0, 0, .7}}, {"hips", {20, yaw, 0}}});
        return s.stand(s.frames).mark(WZF_FREE, h + 9, s.frames);
    }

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

    Motion dash(double h) const {
        Motion s = {.name = "dash", .frames = h + 26, .aims = false};
        const Pose ready = raised(-30) + Pose{{"hips", {22, 0, 0}}, {"torso", {10, 0, 0}}};
        s.at(0, ready).at(h - 5, ready + Pose{{"torso", {-4, -8, 0}}}).at(h, landing());
        s.at(h + 4, low(turn + 18, 24)).at(h + 9, low(turn + 20, 26));
        return brake(s, h);
    }

    // The weapon is drawn back beside the body, and then driven straight ahead.
    Motion thrust(double h) const {
        Motion s = {.name = "ram", .frames = h + 26, .aims = false};
        const Pose ready =
            swing(-40, 22, -62, 100, 70) +
            Pose{{"arm.l", {-50, 0, 6}}, {"elbow.l", {-30, 0, 0}}, {"claw.r", {0, 20, 0}}, {"stretch.r", {}}};
        const Pose out = landing(75) + Pose{{"arm.l", {24, 0, 20}}, {"elbow.l", {-24, 0, 0}}};
        s.at(0, ready).at(h - 6, ready + Pose{{"torso", {0, -8, 0}}}).at(h - 1, out).at(h + 9, out);
        return brake(s, h);
    }

    // It flies with the shield ahead; or, with a gun in each hand and no shoulder to spare, top first.
    Motion tackle(const char *name, double h) const {
        Motion s = {.name = name, .frames = h + 26, .aims = false};
        const Pose shield = {{"hips", {16, -18, 0}},    {"torso", {12, -30, -6}}, {"=arm.l", {-70, 14, 8}},
                             {"=elbow.l", {-96, 0, 0}}, {"arm.r", {16, 0, -14}},  {"elbow.r", {-24, 0, 0}}};
        const Pose top = {{"hips", {30, 0, 0}},    {"torso", {14, 0, 0}},   {"arm.l", {10, 0, 22}},
                          {"arm.r", {10, 0, -22}}, {"claw.l", {0, -30, 0}}, {"claw.r", {0, -30, 0}}};
        const Pose &pose = m.two_guns || m.gait == WZG_TRACKS ? top : shield;
        s.limp = m.two_guns && m.gait == WZG_LEGS; // Its top has to come down far enough to strike.
        s.at(0, pose).at(h, pose + Pose{{"torso", {3, 0, 0}}}).at(h + 7, pose + Pose{{"torso", {8, 0, 0}}});
        return brake(s, h, m.two_guns ? .45 : .1);
    }

    // The weapon comes down ahead, and no lower than the feet: whatever it touches first has the blow.
    Motion plunge() const {
        Motion s = {.name = "plunge", .frames = 14, .aims = false};
        Pose legs;
        for (const char *name : {"=@foot.l", "foot.l", "=@foot.r", "foot.r"})
            legs[name] = airborne(m).at(name);
        s.at(0, airborne(m)).at(5, legs + raised(-20)).at(10, landing(40) + Pose{{"arm.l", {20, 0, 24}}});
        s.at(14, legs + landing(40) + Pose{{"torso", {8, 0, 0}}, {"arm.l", {24, 0, 28}}});
        return s.mark(WZF_THRUST, 0, s.frames);
    }

    // It crouches, leaps at an enemy above it, and the weapon comes up from beside its feet.
    Motion uppercut(double h) const {
        Motion s = {.name = "uppercut", .frames = h + 16, .aims = false};
        Pose legs;
        for (const char *name : {"=@foot.l", "foot.l", "=@foot.r", "foot.r"})
            legs[name] = airborne(m).at(name);
        s.at(4, low(turn + 40, 20) + Pose{{"@hips", {0, -.6 * m.sink, 0}}});
        s.at(8, legs + low(turn + 40, 8)).at(h - 3, legs + low(turn + 34, 0)).at(h, legs + landing(40));
        s.at(h + 5, legs + raised(-10) + Pose{{"hips", {-8, 0, 0}}}).at(s.frames, legs + raised(-16));
        return s.mark(WZF_THRUST, 4, s.frames).mark(WZF_FREE, h + 10, s.frames);
    }
};

} // namespace

std::vector<Motion> blows(const Manner &m, Size size) {
    const Striker s = {m, std::asin(std::min(size.shoulder / kEnemy, .7)) / kDegree};
    const auto &[chain, dash, ram] = m.blows;
    return {chain[0].rams ? s.slam("strike 1", chain[0].frame, 12) : s.first(chain[0].frame),
            chain[1].rams ? s.slam("strike 2", chain[1].frame, -12) : s.second(chain[1].frame),
            chain[2].rams ? s.slam("strike 3", chain[2].frame, 0) : s.third(chain[2].frame),
            dash.rams ? s.tackle("dash", dash.frame) : s.dash(dash.frame),
            ram.rams ? s.tackle("ram", ram.frame) : s.thrust(ram.frame),
            s.plunge(),
            s.uppercut(dash.frame)};
}
