// The camera of a cut-scene: it follows the screenplay's shots, gets out of the way of what stands on the
// field, and is shaken by blasts.
#include "disc/scene/staging.h"
#include <algorithm>

namespace {

class Camera {
public:
    Camera(const Staging &staging, const Shot &shot, int first, int last)
        : staging(staging), shot(shot), first(first), last(last), halfway((first + last) / 2),
          change(least_change()) {}

    Viewpoint at(int frame) const { return at(frame, change); }

private:
    Vec steady(const Subject &subject, int frame) const;
    Viewpoint at(int frame, const Stand &change) const;
    bool sees(const Stand &change) const;
    Stand least_change() const;

    const Staging &staging;
    const Shot &shot;
    const int first, last, halfway;
    const Stand change; // Its bearing and height are added to the shot's, and `far` multiplies.
};

// The camera takes no part in the jolts of a subject that starts and stops.
Vec Camera::steady(const Subject &subject, int frame) const {
    constexpr int kSmoothed = 10;
    const int reach = std::min({kSmoothed, frame - first, last - frame});
    Vec sum = {};
    for (int i = -reach; i <= reach; i++)
        sum = sum + staging.spot(subject, frame + i).at;
    return sum * (1. / (2 * reach + 1));
}

Viewpoint Camera::at(int frame, const Stand &change) const {
    constexpr double kLeastHeight = 30;
    const Spot middle = staging.spot(shot.subject, halfway);
    const double front =
        shot.other ? heading_of(staging.spot(*shot.other, halfway).at - middle.at) : middle.heading;
    const double part = double(frame - first) / (last - first);
    const Vec off = {0, std::lerp(shot.from.high, shot.to.high, part) + change.high,
                     std::lerp(shot.from.far, shot.to.far, part) * change.far};
    const double bearing = front + std::lerp(shot.from.bearing, shot.to.bearing, part) + change.bearing;
    const Vec subject = steady(shot.subject, frame), up = {0, shot.aim, 0};
    Vec eye = (shot.camera == Shot::kPans ? middle.at : subject) + headed(off, bearing);
    eye.y = std::max(eye.y, staging.location.ground(eye.x, eye.z) + kLeastHeight);
    if (!shot.other)
        return {eye, subject + up};
    const Vec between = unit(subject + up - eye) + unit(steady(*shot.other, frame) + up - eye);
    return {eye, eye + unit(between) * length(subject - eye)};
}

bool Camera::sees(const Stand &change) const {
    constexpr int kChecks = 8;
    constexpr double kElbowRoom = 25, kAfar = 1400, kHalfAMachine = 3; // in elbow rooms
    const Location &location = staging.location;
    for (int i = 0; i <= kChecks; i++) {
        const int frame = first + (last - first) * i / kChecks;
        const Vec eye = at(frame, change).eye, aim = steady(shot.subject, frame) + Vec{0, shot.aim, 0};
        if (!location.is_free(eye,
                              eye - Vec{0, kElbowRoom, 0})) // The near plane would cut into water or a roof.
            return false;
        // What is filmed from afar is a building or a ship, and may itself stand on the field.
        const bool is_great = shot.subject.kind == Subject::kPlace || length(aim - eye) > kAfar;
        const Vec end = is_great ? eye + (aim - eye) * .45 : aim;
        for (const double side : {-kElbowRoom, kElbowRoom}) {
            const Vec aside = eye + headed({side, 0, 0}, heading_of(aim - eye));
            const Vec edge = is_great ? end : end + (aside - eye) * kHalfAMachine;
            if (!location.is_free(aside, edge) || !location.is_free(eye, aside))
                return false;
        }
    }
    return true;
}

Stand Camera::least_change() const {
    for (const double most : {30, 180})
        for (const auto &[far, high] : {std::pair{1., 0.}, {.75, 0.}, {1., 150.}, {.6, 250.}, {.8, 600.}})
            for (double round = 0; round <= most; round += 5)
                for (const double side : {round, -round})
                    if (sees({side, far, high}))
                        return {side, far, high};
    refuse("%s: the camera finds no view in frame %d", staging.scene.name, first);
}

// Great blasts tilt the camera up and down by so many radians, less in every frame.
double jolt(const Staging &staging, Vec eye, int frame) {
    constexpr double kStrength = 9, kNearest = 700, kDecay = -.78;
    double sum = 0;
    for (const Burst &burst : staging.bursts)
        if (burst.list == PTCL_EXPLOSION && frame >= burst.frame)
            sum += kStrength * burst.size / std::max(length(burst.at - eye), kNearest * burst.size) *
                   std::pow(kDecay, frame - burst.frame);
    return sum;
}

} // namespace

std::vector<Viewpoint> film(const Staging &staging) {
    std::vector<Viewpoint> views;
    for (const Shot &shot : staging.play.shots) {
        const int first = int(views.size());
        const int last =
            &shot == &staging.play.shots.back() ? staging.frames + kFadeOut : frame_of(shot.until) - 1;
        const Camera camera(staging, shot, first, last);
        for (int frame = first; frame <= last; frame++) {
            Viewpoint &view = views.emplace_back(camera.at(frame));
            view.aim.y += jolt(staging, view.eye, frame) * length(view.aim - view.eye);
        }
    }
    return views;
}
