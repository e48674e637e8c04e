// Models of the disc in the sun, with haze behind them.
#include "console/machine.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_px3.h"
#include "prg/cmn/px3.h"
#include "prg/show/show.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

// Loads models of the disc, measures them and draws them, whole or object by object, at chosen
// places and angles. load_model moves a model's middle to the origin and gives the radius by which
// show_model sizes its view. The sheets call look_at_models for camera, light and haze, and then
// draw_model, which hangs the shared model on a stand for the length of one call, so that it can
// be added many times in a frame. They load on frame 0 and keep the models in static variables for
// later frames.
static float radians(float degrees) {
    return degrees * float(M_PI) / 180;
}

static void add_vertices(std::vector<VECTOR> &all, const uint32_t *boundary, int regions) {
    for (int i = 0; i < regions; i++) {
        // Region i ends where the next begins, so the table needs one entry more than there are
        // regions. The mark sits inside the address and has to come off both ends.
        const uint32_t from = boundary[i] & ~kPx3RegionMark, to = boundary[i + 1] & ~kPx3RegionMark;
        _paxVifSEEK seek;
        paxVifSetSeek(&seek, reinterpret_cast<void *>(uintptr_t{from}), to - from);
        while (paxVifSeek(&seek)) {
            // Bit 31 is the VIF's interrupt flag and is left out of the comparison; unpacks in
            // other formats are passed over.
            if ((*seek.pUnpack & 0x7f000000) != kVifV3_32)
                continue;
            const auto *xyz = reinterpret_cast<const float *>(seek.pDat);
            // Bits 16 to 23 hold the number of vertices: with 0x0C there, 12 are read from 36
            // floats. Their w of 1 lets a matrix move them as well as turn them.
            for (uint32_t n = *seek.pUnpack >> 16 & 0xff; n; n--, xyz += 3)
                all.push_back({xyz[0], xyz[1], xyz[2], 1});
        }
    }
}

std::vector<VECTOR> placed_vertices(const _paxPx3OBJ &object) {
    std::vector<VECTOR> all;
    add_vertices(all, object.pRefAddr, object.nRef);
    add_vertices(all, object.pRefAddrA, object.nRefA);
    MATRIX lw;
    paxCrdGetLw(object.pCrd, &lw);
    for (VECTOR &v : all)
        sceVu0ApplyMatrix(v, lw, v);
    return all;
}

const char *object_name(const _paxPx3MDL *model, int object) {
    const auto *header = reinterpret_cast<const PX3_HEADER *>(uintptr_t{model->mdl_addr});
    return reinterpret_cast<const PX3_OBJECT *>(uintptr_t{header->pObjTop})[object].name;
}

int object_number(const _paxPx3MDL *model, const char *name) {
    for (int i = 0; i < model->nObj; i++)
        if (std::strcmp(object_name(model, i), name) == 0)
            return i;
    machine::stop("the model has no %s", name);
}

// Its recipe says so with its name.
bool is_broken_piece(const _paxPx3MDL *model, int object) {
    return std::string_view(object_name(model, object)).starts_with("broken ");
}

int joint_number(const _paxPx3MDL *model, const char *name) {
    const auto *header = reinterpret_cast<const PX3_HEADER *>(uintptr_t{model->mdl_addr});
    const auto *joints = reinterpret_cast<const PX3_JOINT *>(uintptr_t{header->pJointTop});
    // The comparison stops at the size of the field, since a name that fills it has no final zero.
    for (int i = 0; i < model->nJoint; i++)
        if (std::strncmp(joints[i].name, name, sizeof joints[i].name) == 0)
            return i;
    machine::stop("the model has no joint %s", name);
}

// "knee.l 90 0 0, ...": joints by name and their degrees about x, then z, then y.
static void pose(_paxPx3MDL *model, const char *text) {
    char name[32];
    for (float x, y, z; std::sscanf(text, " %31[^ ] %f %f %f", name, &x, &y, &z) == 4;) {
        const VECTOR rotate = {radians(x), radians(y), radians(z), 1};
        paxPx3ModelSetRotate(model, joint_number(model, name), &rotate, ROT_YZX);
        // For "knee.l 90 0 0, ..." this skips 13 characters to the comma, and the next line steps
        // over it. Without a comma text stays on its final zero, where sscanf finds nothing and
        // the loop ends.
        text += std::strcspn(text, ",");
        text += *text == ',';
    }
    for (int i = 0; i < model->nJoint; i++)
        paxCrdUpdate(&model->pJointCrd[i]);
}

ShownModel load_model(const char *name) {
    const std::string textures = std::string(name, std::strcspn(name, ".")) + ".XTS";
    // TAVA1.PX3 gets TAVA1.XTS. The table is searched here, not with file_number, because a model
    // without such a file mustn't stop the program.
    for (uint32_t no = 0; no < kDiscFiles; no++)
        if (textures == fileDesc[no].name)
            load_textures(no);
    const auto image = uint32_t(load_file(file_number(name)));
    paxPx3MappingModel(image, nullptr);
    _paxPx3MDL *model = paxPx3CreateModel(image, kPx3Shown | kPx3DLight | kPx3Fog | kPx3Clip);
    if (!model || !model->nObj)
        machine::stop("there is nothing to see in %s", name);
    // The pose goes before the measuring, so that the box fits the model as it will be seen.
    if (const char *text = std::getenv("POSE"))
        pose(model, text);

    VECTOR low = {INFINITY, INFINITY, INFINITY, 0}, high = {-INFINITY, -INFINITY, -INFINITY, 0}, size;
    for (int i = 0; i < model->nObj; i++)
        for (const VECTOR &v : placed_vertices(model->pObj[i])) {
            vu0Store(low, _mm_min_ps(vu0Load(low), vu0Load(v)));
            vu0Store(high, _mm_max_ps(vu0Load(high), vu0Load(v)));
        }
    sceVu0SubVector(size, high, low);
    // Its middle comes to the origin.
    sceVu0InterVectorXYZ(model->baseParam.trans, low, high, .5f);
    sceVu0ScaleVector(model->baseParam.trans, model->baseParam.trans, -1);
    paxCrdUpdate(&model->baseCoord);
    // Half the diagonal of the box: 6 by 8 by 24 gives 26 and so 13. However the model is turned,
    // no measured vertex is farther than this from the origin.
    return {model, std::sqrt(sceVu0Dot(size, size)) / 2};
}

void look_at_models(float half_width) {
    // The sun from the left and above; a little light from in front and below.
    _paxCrtWIN *win = paxWinGetPointer(0);
    paxLgtSetDirDLGT(pWinDLGT, 0, .5f, .73f, .46f);
    paxLgtSetColDLGT(pWinDLGT, 0, .70f, .67f, .60f);
    paxLgtSetDirDLGT(pWinDLGT, 1, -.2f, -.4f, .9f);
    paxLgtSetColDLGT(pWinDLGT, 1, .20f, .20f, .20f);
    paxLgtSetColAMBI(pWinAMBI, 0, .40f, .42f, .48f);
    // The sheets call this in every frame, so the lights of the last one must go before they are
    // added again.
    paxWinClearDLight(win);
    paxWinAddDLight(win, 0);
    paxWinAddDLight(win, 1);
    paxWinBackColor(win, 0xB9, 0xC3, 0xC4);
    paxWinFogColor(win, 0xB9, 0xC3, 0xC4);

    // Far enough away that all stand as in a drawing.
    const float distance = std::clamp(8 * half_width, 200.0f, 10000.0f);
    // The haze starts at the depth of the origin. For a half width of 175 the distance is 1400,
    // and the haze is full at 3150.
    paxWinFogDist(win, distance, distance + 10 * half_width);
    paxCamPos(0, 0, 0, -distance);
    // The angle makes half_width reach from the middle to the side at the origin's depth; from 8
    // times as far away, that is about 14 degrees across.
    paxCamAngle(0, 2 * std::atan(half_width / distance) * 180 / float(M_PI));
}

void draw_model(const ShownModel &shown, float x, float y, float yaw, float pitch, int object, float z) {
    COORDPARAM param;
    COORDINATE stand;
    paxCrdParamInit(&param);
    param.trans = {x, y, z, 1};
    param.rotate = {radians(pitch), radians(yaw), 0, 0};
    paxCrdInit(nullptr, &stand, &param);
    paxPx3Bind(&stand, shown.model);
    for (int i = 0; i < shown.model->nObj; i++) {
        MATRIX lw;
        // A number shows that object alone, even a broken piece; with -1 the broken pieces are
        // left out.
        if (object >= 0 ? i != object : is_broken_piece(shown.model, i))
            continue;
        paxCrdGetLw(shown.model->pObj[i].pCrd, &lw);
        paxPx3AddLw(&shown.model->pObj[i], &lw);
    }
    // stand is a local variable, so the model must be taken off it before the function returns.
    paxPx3Bind(nullptr, shown.model);
    paxCrdUpdate(&shown.model->baseCoord); // It is back at the origin.
}

void show_model(int frame) {
    static ShownModel shown;
    static float yaw, pitch = 10, nearer = 1, up;
    static int object = -1;
    static bool all_round = true;
    if (frame == 0) {
        shown = load_model(shown_file);
        // One number is enough to leave the view from all round, and missing ones keep their
        // defaults: "30 0" shows the whole model at yaw 30 and pitch 0.
        if (const char *turn = std::getenv("TURN"))
            all_round = std::sscanf(turn, "%f %f %d %f %f", &yaw, &pitch, &object, &nearer, &up) < 1;
    }
    const _paxPAD &pad = paxPad[0];
    const float right = float(bool(pad.data & PAD_RIGHT) - bool(pad.data & PAD_LEFT)) + pad.dxL;
    const float down = float(bool(pad.data & PAD_DOWN) - bool(pad.data & PAD_UP)) + pad.dyL;
    const int next = bool(pad.trig & PAD_R1) - bool(pad.trig & PAD_L1);
    yaw += 3 * right;
    pitch += 3 * down;
    object = std::clamp(object + next, -1, shown.model->nObj - 1);
    if (right || down || next)
        all_round = false;
    if (pad.trig & PAD_SELECT)
        all_round = true;

    paxPx3Plane(1);
    look_at_models(shown.radius * (all_round ? 3.1f : 1.4f / nearer));
    if (!all_round)
        draw_model(shown, 0, up * shown.radius, yaw, pitch, object);
    // Two rows of four, 45 degrees apart, the upper at pitch 10 and the lower at -10. Number 5
    // stands .75 radii left of the middle at yaw 225.
    for (int i = 0; all_round && i < 8; i++)
        draw_model(shown, (float(i % 4) - 1.5f) * 1.5f * shown.radius, (i < 4 ? -1 : 1) * 1.1f * shown.radius,
                   float(45 * i), i < 4 ? 10 : -10, object);
}

// Both sides' machines, standing on y = 0.
static const ShownModel *machines(int frame) {
    static ShownModel shown[2];
    if (frame == 0)
        for (int i = 0; i < 2; i++) {
            shown[i] = load_model(i ? "YW2A1.PX3" : "TAVA1.PX3");
            // This takes back the centring of load_model, which would put the origin inside the
            // machine instead of under it.
            shown[i].model->baseParam.trans = {0, 0, 0, 1};
            paxCrdUpdate(&shown[i].model->baseCoord);
        }
    return shown;
}

void show_machines(int frame) {
    const ShownModel *const shown = machines(frame);
    // Frames 3 to 10, whose pictures are kept, turn from 45 to 360 degrees.
    const float yaw = float(45 * (frame - 2));
    paxPx3Plane(1);
    look_at_models(175);
    for (const float row : {2, 1, 0}) // The rows lead into the haze.
        for (int i = 0; i < 2; i++)
            draw_model(shown[i], (i ? 75 : -75) - 25 * row, 100 - 40 * row, yaw, 5, -1, 600 * row);
    // A clear needle in front of them.
    const int needle = object_number(shown[0].model, "sensor");
    _paxPx3OBJ &object = shown[0].model->pObj[needle];
    // The needle belongs to the model that the rows use too, so it is put back after the draw;
    // otherwise they would have a clear one in the next frame.
    const _paxPx3OBJ solid = object;
    object.flg |= kPx3Translucent;
    object.color.w = .35f;
    draw_model(shown[0], 0, 140, 180 + yaw, 0, needle, -100);
    object = solid;
}

void show_outlines(int frame) {
    const ShownModel *const shown = machines(frame);
    paxPx3Plane(1);
    look_at_models(1150); // The higher one is 40 pixels high then.
    for (int i = 0; i < 2; i++) {
        for (int k = 0; k < shown[i].model->nObj; k++)
            shown[i].model->pObj[k].color = {0, 0, 0, 1};
        // The eight stand from -945 to 945, within the half width of 1150.
        for (int k = 0; k < 8; k++)
            draw_model(shown[i], 270 * (float(k) - 3.5f), i ? 300 : -100, float(45 * k), 5);
    }
}
