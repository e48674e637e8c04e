// Units in motion: a pattern as it plays, or twelve frames of it side by side; and what their feet do.
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_px3.h"
#include "prg/ima/cr_core.h"
#include "prg/ima/wzptn.h"
#include "prg/show/show.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

namespace {

// Plays a unit's patterns, either live or as stills of kSteps moments, and plots what a foot does
// in the walk. Unit pairs a model with the way it has come; the animation leaves the model in
// place, and draw_ground shifts its marks by that way instead. load_unit must come first, then
// start for a pattern, then advance once for each further frame. draw_steps runs the pattern from
// its start on every call, whereas show_motions carries it on from frame to frame.
constexpr int kSteps = 12;

struct Unit {
    ShownModel shown;
    VECTOR way, step; // It has come so far, and will make this step before the next frame.

    void start(int pattern) {
        way = step = {};
        cr_Animation_pattern_start(shown.model, pattern, 1);
        advance();
    }
    void advance() { // It aims at an enemy straight ahead.
        cr_Animation_set_shoot_target_position(shown.model, {0, -100, -5000, 1});
        // The step read in the last call is added before a new one is read. With steps of 5, 6 and
        // 7, way is 0, 5 and 11 after three calls.
        sceVu0AddVector(way, way, step);
        cr_Animation_pattern_get_root_diff_current(step, shown.model);
        cr_Animation_pattern_update_frame(shown.model, 1);
    }
};

Unit load_unit(const std::string &name) {
    Unit unit = {load_model((name + ".PX3").c_str()), {}, {}};
    _paxPx3MDL *m = unit.shown.model;
    // The unit has to stand on its own origin, not its middle, since way and the ground are
    // measured from there.
    m->baseParam.trans = {0, 0, 0, 1};
    paxCrdUpdate(&m->baseCoord);
    m->cr_animation.ptr_motion_data = reinterpret_cast<const CR_MOTION_HEADER *>(
        load_file(file_number((name + ".CRA").c_str()), LOAD_MOTION));
    m->cr_pattern.ptr_pattern =
        reinterpret_cast<const int32_t *>(load_file(file_number((name + ".PTN").c_str())));
    cr_Animation_pattern_initialize_instance(m);
    return unit;
}

// Frames of a pattern whose loops are passed once.
int length(const _paxPx3MDL *model, int pattern) {
    const CR_PTN_EVENT *event = cr_get_pat_ptr(model->cr_pattern, pattern);
    // Nothing else ends this walk along the events, so a pattern needs its PTN_END, whose frame is
    // the length.
    while (event->type != PTN_END)
        event++;
    return event->frame;
}

// Marks on the ground, four metres apart: feet that stand keep their distance from them.
void draw_ground(float x, float y, float yaw, float pitch, const VECTOR &way) {
    // They are static, so they outlive the call that hands their address to paxPriCoord, and
    // twelve, so that the steps of one frame don't share any.
    static COORDINATE stand[kSteps];
    static int next;
    COORDINATE &at = stand[next++ % kSteps];
    COORDPARAM param;
    paxCrdParamInit(&param);
    param.trans = {x, y, 0, 1};
    param.rotate = {pitch * float(M_PI) / 180, yaw * float(M_PI) / 180, 0, 0};
    paxCrdInit(nullptr, &at, &param);
    paxPriCoord(&at);
    constexpr float kApart = 40, kHalf = 2;
    for (int i = 0; i < 15; i++) {
        // The remainder lies between -20 and 20, so the marks slide back under the unit and jump
        // by one whole spacing unseen: at way.x 50 they are moved by -10.
        const float mx = kApart * float(i % 3 - 1) - std::remainder(way.x, kApart);
        const float mz = kApart * float(i / 3 - 2) - std::remainder(way.z, kApart);
        _paxPriG4 *mark = _paxPriCreateG4(1, kPriDrawn | kPri3D | kPriBothFaces);
        mark->v0 = {mx - kHalf, 0, mz - kHalf, 1};
        mark->v1 = {mx + kHalf, 0, mz - kHalf, 1};
        mark->v2 = {mx - kHalf, 0, mz + kHalf, 1};
        mark->v3 = {mx + kHalf, 0, mz + kHalf, 1};
        mark->c0 = mark->c1 = mark->c2 = mark->c3 = {0x30, 0x38, 0x38, 0x80};
        paxPriAdd(mark, 1);
        paxPriRelease(mark);
    }
    paxPriCoord(nullptr);
}

struct View {
    float yaw = 60, pitch = 8, nearer = 1.08f;
    // The range stops before last, and it must hold at least one step, because draw_steps divides
    // by the columns.
    int first = 0, last = kSteps; // These of the twelve steps are shown.
};

void draw_steps(Unit &unit, int pattern, const View &view) {
    // Up to four columns, and as many rows as it takes: 12 cells make 4 by 3, and 5 make 4 by 2.
    const int cells = view.last - view.first, columns = std::min(cells, 4),
              rows = (cells + columns - 1) / columns;
    // The height follows from the width so that the whole grid is 4 wide to 3 high.
    const float width = 2.1f * unit.shown.radius / view.nearer,
                height = width * float(columns * 3) / float(rows * 4);
    paxPx3Plane(1);
    look_at_models(width * float(columns) / 2);
    const int frames = length(unit.shown.model, pattern);
    unit.start(pattern);
    // A pattern that loops would not reach its end otherwise, and length counts its loops once.
    cr_Animation_pattern_exit_loop(unit.shown.model);
    int frame = 0;
    for (int i = 0; i < view.last; i++) {
        // The moments are spread evenly and rounded down: of 30 frames, step 5 shows the unit 12
        // advances after start. Steps before view.first are still played, as the later ones build
        // on them.
        for (; frame < frames * i / kSteps; frame++)
            unit.advance();
        if (i < view.first)
            continue;
        const int cell = i - view.first;
        const float x = (float(cell % columns) - float(columns - 1) / 2) * width;
        const float y = (float(cell / columns) - float(rows - 1) / 2 + .38f) * height;
        draw_ground(x, y, view.yaw, view.pitch, unit.way);
        draw_model(unit.shown, x, y, view.yaw, view.pitch);
    }
}

void line(float x0, float y0, float x1, float y1, _paxCVECTOR colour) {
    _paxPriLINE_G2 *l = _paxPriCreateLINE_G2(1, kPriDrawn | kPriBothFaces);
    l->v0 = {x0, y0, 0, 1};
    l->v1 = {x1, y1, 0, 1};
    l->c0 = l->c1 = colour;
    paxPriAdd(l, 1);
    paxPriRelease(l);
}

} // namespace

_paxPx3MDL *load_unit_model(const char *unit) {
    return load_unit(unit).shown.model;
}

void show_motions(int frame) {
    static Unit unit;
    static View view;
    static int pattern, played;
    static bool steps = std::getenv("SHEETS");
    if (frame == 0) {
        const std::string name = shown_file;
        unit = load_unit(name.substr(0, name.find('.')));
        // Values that TURN leaves out keep their defaults: "3 90" is pattern 3 at yaw 90.
        if (const char *turn = std::getenv("TURN"))
            std::sscanf(turn, "%d %f %f %f %d %d", &pattern, &view.yaw, &view.pitch, &view.nearer,
                        &view.first, &view.last);
    }
    const _paxPAD &pad = paxPad[0];
    const int next = bool(pad.trig & PAD_R1) - bool(pad.trig & PAD_L1);
    pattern = std::clamp(pattern + next, 0, cr_Animation_pattern_total(unit.shown.model) - 1);
    view.yaw += 3 * (float(bool(pad.data & PAD_RIGHT) - bool(pad.data & PAD_LEFT)) + pad.dxL);
    view.pitch += 3 * (float(bool(pad.data & PAD_DOWN) - bool(pad.data & PAD_UP)) + pad.dyL);
    if (pad.trig & PAD_SELECT)
        steps = !steps;
    if (steps) {
        draw_steps(unit, pattern, view);
        return;
    }

    const bool ended = cr_Animation_pattern_get_stat(unit.shown.model) != CR_PLAYING;
    // An ended pattern rests before it starts again: at length 40, until played is 71.
    if (next || played == 0 || (ended && played > length(unit.shown.model, pattern) + 30)) {
        unit.start(pattern);
        played = 0;
    } else {
        unit.advance();
    }
    played++;
    // A pattern that loops can end after this, and the test above then starts it again.
    if (pad.trig & PAD_CIRCLE)
        cr_Animation_pattern_exit_loop(unit.shown.model);
    paxPx3Plane(1);
    look_at_models(1.5f * unit.shown.radius / view.nearer);
    draw_ground(0, .8f * unit.shown.radius, view.yaw, view.pitch, unit.way);
    draw_model(unit.shown, 0, .8f * unit.shown.radius, view.yaw, view.pitch);
}

void show_pattern(int pattern, int frame) {
    static Unit unit;
    // The pictures are of frames 3 and 7, so the first shows TAVC1 and the second YW2A1.
    if (frame == 0 || frame == 4)
        unit = load_unit(frame == 0 ? "TAVC1" : "YW2A1");
    draw_steps(unit, pattern, {});
}

// TAV's above, YW2's below: how high the sole's lowest corner is (dark), and how fast it moves over the
// ground (red), through a turn of the walk and half of the next. Grey: the pattern says that the foot stands.
void show_feet(int frame) {
    static Unit units[2];
    if (frame == 0)
        for (int i = 0; i < 2; i++)
            units[i] = load_unit(i == 0 ? "TAVC1" : "YW2A1");
    for (int i = 0; i < 2; i++) {
        Unit &unit = units[i];
        const _paxPx3OBJ &foot = unit.shown.model->pObj[object_number(unit.shown.model, "foot.r")];
        // One turn and a half: with a length of 41 that is 60 frames, each about 7.7 wide.
        const int frames = (length(unit.shown.model, WZ_WALK) - 1) * 3 / 2;
        const float ground = i == 0 ? -20 : 190, wide = 460.f / float(frames);
        std::vector<VECTOR> was;
        float height = 0, speed = 0;
        unit.start(WZ_WALK);
        for (int f = 0; f <= frames; f++) {
            std::vector<VECTOR> is = placed_vertices(foot);
            // The model walks on the spot, so way must be added before the speed over the ground
            // can be measured.
            for (VECTOR &v : is)
                sceVu0AddVector(v, v, unit.way);
            // y points down, so the largest is the lowest corner.
            const auto low = size_t(std::ranges::max_element(is, {}, &VECTOR::y) - is.begin());
            const float x = -230 + wide * float(f), h = -is[low].y;
            // The index picks the same corner in both frames, even if another one was the lowest
            // before. With nothing to compare yet, the speed is 0.
            const float s = was.empty() ? 0 : std::hypot(is[low].x - was[low].x, is[low].z - was[low].z);
            uint32_t flags[4];
            cr_Animation_pattern_getflag_int4(unit.shown.model, flags);
            if (flags[0] >> WZF_FOOT_R & 1)
                for (int k = 0; k < int(wide); k++)
                    line(x + float(k), ground, x + float(k), ground + 12, {0x88, 0x90, 0x90, 0x80});
            // The first real speed is that of frame 1, so the curves begin with the line from 1 to
            // 2.
            if (f > 1) {
                line(x - wide, ground - 12 * height, x, ground - 12 * h, {0x10, 0x10, 0x28, 0x80});
                line(x - wide, ground - 8 * speed, x, ground - 8 * s, {0xD8, 0x1E, 0x40, 0x80});
            }
            height = h;
            speed = s;
            was = is;
            unit.advance();
        }
        line(-230, ground, 230, ground, {0x80, 0x80, 0x80, 0x80});
    }
}
