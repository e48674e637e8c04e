// Units in motion: every pattern, twelve frames side by side.
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_px3.h"
#include "prg/ima/wzptn.h"
#include "prg/show/show.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

constexpr int kSteps = 12;

static uintptr_t load(const std::string &name, uint32_t how) {
    const uint32_t file = file_number(name.c_str());
    LOAD_ITEM list[] = {{how, file, 0}, {LOAD_END, kLoadUnused, kLoadUnused}};
    CmnListLoadB(list);
    return CmnGetListLoadDataAddr(list, file);
}

static ShownModel load_unit(const std::string &name) {
    ShownModel shown = load_model((name + ".PX3").c_str());
    _paxPx3MDL *m = shown.model;
    m->baseParam.trans = {0, 0, 0, 1};
    paxCrdUpdate(&m->baseCoord);
    m->cr_animation.ptr_motion_data =
        reinterpret_cast<const CR_MOTION_HEADER *>(load(name + ".CRA", LOAD_MOTION));
    m->cr_pattern.ptr_pattern = reinterpret_cast<const int32_t *>(load(name + ".PTN", LOAD_FILE));
    cr_Animation_pattern_initialize_instance(m);
    return shown;
}

// Frames of a pattern whose loops are passed once.
static int length(const _paxPx3MDL *model, int pattern) {
    const int32_t *file = model->cr_pattern.ptr_pattern;
    auto *event =
        reinterpret_cast<const CR_PTN_EVENT *>(reinterpret_cast<const char *>(file) + file[1 + pattern]);
    while (event->type != PTN_END)
        event++;
    return event->frame;
}

// Marks on the ground, four metres apart, where the unit has come so far.
static void draw_ground(float x, float y, float yaw, float pitch, const VECTOR &way) {
    static COORDINATE stand[2 * kSteps];
    static int next;
    COORDINATE &at = stand[next++ % (2 * kSteps)];
    COORDPARAM param;
    paxCrdParamInit(&param);
    param.trans = {x, y, 0, 1};
    param.rotate = {pitch, yaw, 0, 0};
    paxCrdInit(nullptr, &at, &param);
    paxPriCoord(&at);
    constexpr float kApart = 40, kHalf = 2;
    for (int column = -1; column <= 1; column++)
        for (int row = -2; row <= 2; row++) {
            const float cx = kApart * float(column) - std::remainder(way.x, kApart);
            const float cz = kApart * float(row) - std::remainder(way.z, kApart);
            _paxPriG4 *mark = _paxPriCreateG4(1, kPriDrawn | kPri3D | kPriBothFaces);
            mark->v0 = {cx - kHalf, 0, cz - kHalf, 1};
            mark->v1 = {cx + kHalf, 0, cz - kHalf, 1};
            mark->v2 = {cx - kHalf, 0, cz + kHalf, 1};
            mark->v3 = {cx + kHalf, 0, cz + kHalf, 1};
            mark->c0 = mark->c1 = mark->c2 = mark->c3 = {0x30, 0x38, 0x38, 0x80};
            paxPriAdd(mark, 1);
            paxPriRelease(mark);
        }
    paxPriCoord(nullptr);
}

// `way` is how far the unit has come, and `step` how far it will come by the next frame.
static void advance(_paxPx3MDL *model, VECTOR &way, VECTOR &step) {
    sceVu0AddVector(way, way, step);
    cr_Animation_pattern_get_root_diff_current(step, model);
    cr_Animation_pattern_update_frame(model, 1);
}

void show_motions(int frame) {
    static ShownModel unit;
    static int pattern;
    static float yaw = 60, pitch = 8, nearer = 1;
    static int first, last = kSteps;
    if (frame == 0) {
        std::string name = shown_file;
        unit = load_unit(name.substr(0, name.find('.')));
        if (const char *turn = std::getenv("TURN"))
            std::sscanf(turn, "%d %f %f %f %d %d", &pattern, &yaw, &pitch, &nearer, &first, &last);
    }
    const _paxPAD &pad = paxPad[0];
    pattern = std::max(0, pattern + bool(pad.trig & PAD_R1) - bool(pad.trig & PAD_L1));
    const int frames = length(unit.model, pattern);
    paxPx3Plane(1);
    const int columns = last - first > 4 ? 4 : last - first, rows = (last - first + columns - 1) / columns;
    const float width = 2.1f * unit.radius / nearer;
    look_at_models(width * float(columns) / 2);
    const float height = width * float(columns) * 448 / 512 / float(rows) * (512.f / 448 * 3 / 4);
    VECTOR way = {}, step = {};
    cr_Animation_pattern_start(unit.model, pattern, 1);
    cr_Animation_pattern_exit_loop(unit.model);
    advance(unit.model, way, step);
    int at = 0;
    for (int i = 0; i < last; i++) {
        for (; at < frames * i / kSteps; at++)
            advance(unit.model, way, step);
        if (i < first)
            continue;
        const int cell = i - first;
        const float x = (float(cell % columns) - float(columns - 1) / 2) * width;
        const float y = (float(cell / columns) - float(rows - 1) / 2 + .42f) * height;
        draw_ground(x, y, yaw * float(M_PI) / 180, pitch * float(M_PI) / 180, way);
        draw_model(unit, x, y, yaw, pitch);
    }
}
