// The gallery's model viewer: a grid of the units' names, and a page for each, where the player turns it.
// selectChildNumber is the slot in the grid, selectLocalNumber the page of the text.
#include "prg/cmn/pax_pad.h"
#include "prg/ima/cr.h"
#include "prg/ima/wzptn.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_model.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"
#include <algorithm>
#include <iterator>
#include <numbers>

enum { BEGIN = 0, GRID = 11, CHOOSE = 13, LOAD = 16, LOADING = 17, VIEW = 19, RESET = 20 };

constexpr int kEmptyButton = 560, kMark = 562, kPageButtons = 568;
// The lines above and below the text are rows of marks.
constexpr float ikgWZOutline_X[] = {0, 16, 32, 48, 64, 80, 96, 112, 128, 144, 160, 176, 192, 208};

// A unit's files, and those of its other models, which the shoulder buttons choose once the campaign is won.
#define FILES(model, name)                                                                                   \
    { FILE_##model##_PX3, FILE_##model##_XTS, FILE_##model##_CRA, FILE_##model##_PTN, FILE_##name##_XTS }
static constexpr WZ_FILES ikgWZCDFList_TAVALL[] = {FILES(TAVC1, SA_WZR04), FILES(TAVE1, SA_WZR04),
                                                   FILES(TAVF1, SA_WZR04), FILES(TAVG1, SA_WZR04)};
static constexpr WZ_FILES ikgWZCDFList_ZNALL[] = {FILES(ZN_A1, SA_WZR01), FILES(ZN_B1, SA_WZR01),
                                                  FILES(ZN_B1, SA_WZR01), FILES(ZN_B1, SA_WZR01)};
static constexpr WZ_FILES ikgWZCDFList_YW2ALL[] = {FILES(YW2A1, SA_WZZ01), FILES(YW2B1, SA_WZZ01),
                                                   FILES(YW2C1, SA_WZZ01), FILES(YW2D1, SA_WZZ01)};
static constexpr WZ_FILES ikgWZCDFList_VEQALL[] = {FILES(VEQA1, SA_WZZ02), FILES(VEQC1, SA_WZZ02),
                                                   FILES(VEQC1, SA_WZZ02), FILES(VEQC1, SA_WZZ02)};

namespace {
struct Unit {
    WZ_FILES files;
    const WZ_FILES *variants; // four, or null
    int viewVoice;
    int8_t brokenPartsNumber[13]; // its damaged pieces, which are hidden; -1 ends the list
};
} // namespace
static constexpr Unit kUnit[] = {
    {FILES(TAVC1, SA_WZR04), ikgWZCDFList_TAVALL, 424, {9, 17, 15, 11, 13, -1}},
    {FILES(BUQB1, SA_WZR02), nullptr, 426, {55, -1}},
    {FILES(JOWB1, SA_WZR03), nullptr, 425, {21, 26, 24, -1}},
    {FILES(ZN_A1, SA_WZR01), ikgWZCDFList_ZNALL, 427, {9, 17, 15, 13, 12, -1}},
    {FILES(JE2A1, SA_WZR05), nullptr, 431, {19, 26, 25, 21, 17, -1}},
    {FILES(HUWA1, SA_WZR06), nullptr, 429, {9, 16, 14, 11, -1}},
    {FILES(XO1A1, SA_WZR07), nullptr, 430, {9, 16, 13, 11, 7, -1}},
    {FILES(QU1A1, SA_WZR08), nullptr, 428, {13, 22, 19, 20, 16, 11, -1}},
    {FILES(YW1A1, SA_WZZ07), nullptr, 442, {20, 26, 32, -1}},
    {FILES(YW2A1, SA_WZZ01), ikgWZCDFList_YW2ALL, 432, {26, 32, 44, -1}},
    {FILES(YUBA2, SA_WZZ08), nullptr, 433, {26, 32, 44, -1}},
    {FILES(PUXA1, SA_WZZ10), nullptr, 434, {24, 31, 42, -1}},
    {FILES(VEQA1, SA_WZZ02), ikgWZCDFList_VEQALL, 435, {9, 16, 14, 11, 7, -1}},
    {FILES(KUXA1, SA_WZZ03), nullptr, 436, {18, 23, 21, -1}},
    {FILES(FIKA1, SA_WZZ04), nullptr, 437, {13, 15, 31, 29, 35, 33, 27, 17, 25, 23, 21, 19, -1}},
    {FILES(WUFA1, SA_WZZ05), nullptr, 438, {18, 16, 14, 7, 9, 12, -1}},
    {FILES(JIPA1, SA_WZZ09), nullptr, 439, {18, 16, 14, 7, 9, 12, -1}},
    {FILES(QOVA1, SA_WZZ06), nullptr, 440, {17, 21, 19, 15, -1}},
    {FILES(HEBA1, SA_WZZ12), nullptr, 441, {39, 30, 32, 34, 36, -1}},
    {FILES(DWIA1, SA_WZZ11), nullptr, 444, {38, 50, 52, 54, 65, 48, 40, 44, 42, 46, 37, -1}},
    {FILES(YAZA1, SA_WZZ13), nullptr, 443, {17, 41, 39, 36, 15, -1}},
};
#undef FILES
static_assert(std::size(kUnit) == kUnits);

// The unit's files come into load area 1 and texture area 1, which hold nothing else.
static LOAD_ITEM load_list[] = {
    {LOAD_FREE_AREA, kLoadUnused, 1},
    {LOAD_SET_AREA, kLoadUnused, 1},
    {LOAD_RESET_FB, kLoadUnused, 1},
    {LOAD_SET_FB, kLoadUnused, 1},
    {LOAD_FILE, 0, 0}, // from here on as in WZ_FILES
    {LOAD_TEXTURES, 0, 0},
    {LOAD_MOTION, 0, 0},
    {LOAD_FILE, 0, 0},
    {LOAD_TEXTURES, 0, 0},
    {LOAD_SET_FB, kLoadUnused, 0},
    {LOAD_SET_AREA, kLoadUnused, 0},
    {LOAD_END, kLoadUnused, kLoadUnused},
};
constexpr int kFirstFile = 4;

static int ikgWZSelectTextureNumber; // which of a unit's models

static const WZ_FILES &files_of(const Unit &unit) {
    return unit.variants ? unit.variants[ikgWZSelectTextureNumber] : unit.files;
}
static bool is_open(int slot) {
    return CmnSaveData->system.wz_view_flg >> unit_at(slot) & 1;
}

static IK_Sprite3D_tag *show_button(const char *name, int texture, int slot) {
    return tik_placeSprite3D(name, texture, float(ikgWZNameBox_X[slot % 3]), float(ikgWZNameBox_Y[slot / 3]));
}

// ---- the grid ----

static int tik_T_wzViewer_selectedButton(int slot) {
    tik_releaseSprite3D("btn");
    if (is_open(slot))
        show_button("btn", ikgWZ[unit_at(slot)].chooseName - kChosenButtons, slot);
    else
        tik_tintSprite3D(show_button("btn", kEmptyButton, slot), 0xFF);
    return 1;
}

static void show_grid(int chosen) {
    constexpr uint8_t kDim = 0x50;
    for (int i = 505; i <= 517; i++)
        tik_setTextureSprite3D("v_cmns", i);
    for (int slot = 0; slot < kSlots; slot++) {
        if (slot == kEmptySlot)
            continue;
        tik_tintSprite3D(show_button("v_cmns", kEmptyButton, slot), kDim);
        if (is_open(slot))
            tik_tintSprite3D(show_button("v_cmns", ikgWZ[unit_at(slot)].chooseName, slot), kDim);
    }
    tik_T_wzViewer_selectedButton(chosen);
}

// A variant is chosen by holding two of the shoulder buttons, and neither of the others.
static int variant(uint32_t held) {
    switch (held & (PAD_L1 | PAD_L2 | PAD_R1 | PAD_R2)) {
    case PAD_R1 | PAD_R2:
        return 1;
    case PAD_L1 | PAD_L2:
        return 2;
    case PAD_L2 | PAD_R2:
        return 3;
    default:
        return 0;
    }
}

static void choose(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    int &slot = seq->selectChildNumber;
    if (pad.trig & PAD_CIRCLE) {
        if (is_open(slot))
            ikgWZSelectTextureNumber = variant(pad.data);
        const bool is_won = CmnSaveData->story.flg & STORY_COMPLETED;
        if (!is_open(slot) || (!is_won && ikgWZSelectTextureNumber && kUnit[unit_at(slot)].variants)) {
            tik_sound(SE_REFUSED);
        } else {
            tik_sound(SE_DECIDE);
            seq->localStep = LOAD;
        }
        return;
    }
    if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->localStep = kFadeStep;
        return;
    }

    const auto move = [&](uint32_t button, bool possible, int to) {
        if (!(pad.rep & button) || !possible)
            return;
        slot = to;
        tik_sound(SE_CURSOR);
        tik_T_wzViewer_selectedButton(slot);
    };
    move(PAD_LEFT, slot % 3 != 0, slot - 1);
    move(PAD_RIGHT, slot % 3 != 2 && slot + 1 != kEmptySlot && slot + 1 < kSlots, slot + 1);
    move(PAD_UP, slot >= 3, slot - 3 == kEmptySlot ? kEmptySlot - 3 : slot - 3);
    move(PAD_DOWN, slot + 3 < kSlots, slot + 3 == kEmptySlot ? kEmptySlot + 3 : slot + 3);
}

static int tik_T_wzViewer_wzLoadStart(int slot) {
    const WZ_FILES &files = files_of(kUnit[unit_at(slot)]);
    for (size_t i = 0; i < std::size(files); i++)
        load_list[kFirstFile + i].file_no = files[i];
    CmnStartListLoad(load_list);
    return 1;
}

// ---- a unit's page ----

static int tik_T_wzViewer_explain(int slot, int page) {
    tik_releaseSprite3D("s_btn");
    tik_releaseSprite3D("s_btnB");
    tik_releaseSprite3D("plain");
    tik_setTextureSprite3D("plain", ikgWZ[unit_at(slot)].viewExplain + 1 - page);
    tik_setTextureSprite3D("s_btn", kPageButtons + 2 * page);
    tik_setTextureSprite3D("s_btnB", kPageButtons + 2 * page + 1);
    return 1;
}

static int tik_T_wzViewer_wzName(const char *id, int slot) {
    const GALLERY_WZ &pictures = ikgWZ[unit_at(slot)];
    for (int i = pictures.viewName; i < pictures.viewExplain; i++)
        tik_setTextureSprite3D(id, i);
    return 1;
}

static int tik_T_wzViewer_wzRegist(const char *id, int slot) {
    const Unit &unit = kUnit[unit_at(slot)];
    IK_WZModel_tag *const wz = tikInitWZModel(id, load_list, files_of(unit), tik_func_NormalDrawPX3);
    if (!wz)
        return 0;
    const GALLERY_WZ &place = ikgWZ[unit_at(slot)];
    wz->wzparam.trans = {0, place.initPosition_Y, place.initPosition_Z, 1};
    tik_hideObjects(wz->px3model, unit.brokenPartsNumber);
    // The order matters: the pattern brings the unit to its place, and this very frame draws it.
    cr_Animation_pattern_start(wz->px3model, WZ_SHOW, 1);
    cr_Animation_pattern_update_frame(wz->px3model, 1);
    return 1;
}

static void show_page(IK_TitleSEQUENCE_tag *seq) {
    const int slot = seq->selectChildNumber;
    tik_fadeIn(0);
    tik_allReleaseSprite3D();
    tik_setTextureSprite3D("v_cmns", 561);
    for (const float x : ikgWZOutline_X)
        for (const float y : {64, 275})
            tik_placeSprite3D("v_cmns", kMark, x, y);
    for (int i = 563; i <= 567; i++)
        tik_setTextureSprite3D("v_cmns", i);
    tik_T_wzViewer_wzName("v_cmns", slot);
    seq->selectLocalNumber = 0;
    tik_T_wzViewer_explain(slot, 0);
    tik_T_wzViewer_wzRegist("model", slot);
    tik_sound(SE_MACHINE);
    seq->startTime = tik_getSystemTime();
    seq->localTime = 0; // 1 once the voice has spoken
}

constexpr float kDegree = std::numbers::pi_v<float> / 180;

// Turn and move it as long as buttons are held.
static void move_model(COORDPARAM &at, const GALLERY_WZ &unit, uint32_t held) {
    constexpr float kPi = std::numbers::pi_v<float>, kTurn = 5 * kDegree, kMost = 70 * kDegree, kWay = 5;
    float &pitch = at.rotate.x, &yaw = at.rotate.y, &z = at.trans.z;
    if (held & PAD_RIGHT && (yaw -= kTurn) < -kPi)
        yaw += 2 * kPi;
    if (held & PAD_LEFT && (yaw += kTurn) > kPi)
        yaw -= 2 * kPi;
    if (held & PAD_UP && pitch >= -kMost)
        pitch -= kTurn;
    if (held & PAD_DOWN && pitch <= kMost)
        pitch += kTurn;
    if (held & PAD_TRIANGLE) {
        if (z > unit.positionLimit_Z)
            z -= kWay;
    } else if (held & PAD_SQUARE && z < unit.initPosition_Z) {
        z += kWay;
    }
}

static void view(IK_TitleSEQUENCE_tag *seq) {
    IK_WZModel_tag *const wz = tik_searchWZModel("model");
    const int slot = seq->selectChildNumber;
    const Unit &unit = kUnit[unit_at(slot)];
    const uint32_t pressed = paxPad[0].trig;
    if (wz)
        cr_Animation_pattern_update_frame(wz->px3model, 1);
    if (tik_getSystemTime() - seq->startTime >= 120 && !seq->localTime) {
        seq->localTime = 1;
        CikVOICE_start(unit.viewVoice, 0);
    }

    if (pressed & PAD_START) {
        if (CikVOICE_check(-1)) {
            CikVOICE_allend(0, 0);
        } else if (seq->localTime) {
            CikSDStream_allend(0);
            CikVOICE_start(unit.viewVoice, 0);
        }
    } else if (pressed & PAD_CROSS) {
        CikVOICE_allend(0, 0);
        tik_allReleaseSprite3D();
        tik_allReleaseWZModel();
        show_grid(slot);
        seq->localStep = CHOOSE;
    } else if (pressed & PAD_SELECT) {
        if (!wz)
            return;
        wz->rotate[0] = (wz->wzparam.rotate.x < 0 ? 20 : -20) * kDegree;
        wz->rotate[1] = (wz->wzparam.rotate.y < 0 ? 20 : -20) * kDegree;
        seq->localStep = RESET;
    } else if (pressed & (PAD_L1 | PAD_R1)) {
        const int page = pressed & PAD_L1 ? 0 : 1;
        if (seq->selectLocalNumber != page)
            tik_sound(SE_PAGE);
        seq->selectLocalNumber = page;
        tik_T_wzViewer_explain(slot, page);
    } else if (wz) {
        move_model(wz->wzparam, ikgWZ[unit_at(slot)], paxPad[0].data);
    }
}

// Moves the model back towards where it first stood. Returns true when it is there.
static bool reset(IK_WZModel_tag &wz, const GALLERY_WZ &unit) {
    cr_Animation_pattern_update_frame(wz.px3model, 1);
    float &z = wz.wzparam.trans.z, *const angles[] = {&wz.wzparam.rotate.x, &wz.wzparam.rotate.y};
    z = std::min(z + 20, unit.initPosition_Z);
    bool there = z == unit.initPosition_Z;
    for (int i = 0; i < 2; i++) {
        float &angle = *angles[i];
        angle += wz.rotate[i];
        if (wz.rotate[i] > 0 ? angle >= 0 : angle <= 0)
            angle = 0;
        there = there && angle == 0;
    }
    return there;
}

int tik_T_wzViewer(IK_TitleSEQUENCE_tag *seq) {
    switch (seq->localStep) {
    case BEGIN:
        CikSDStream_allend(0);
        if (!tik_T_galleryTextureLoad())
            break;
        tik_FbLoadGalleryXts(0, FILE_SA_WZV_XTS);
        tik_fadeIn(10);
        seq->selectChildNumber = seq->selectLocalNumber = 0;
        seq->localStep = GRID;
        break;
    case GRID:
        show_grid(seq->selectChildNumber);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq);
        break;
    case LOAD:
        tik_fadeOut(30);
        tik_T_wzViewer_wzLoadStart(seq->selectChildNumber);
        seq->localStep = LOADING;
        [[fallthrough]];
    case LOADING:
        if (CmnEndChkListLoad() || tik_isFadingOut())
            break;
        show_page(seq);
        seq->localStep = VIEW;
        break;
    case VIEW:
        view(seq);
        break;
    case RESET: {
        IK_WZModel_tag *const wz = tik_searchWZModel("model");
        if (!wz || reset(*wz, ikgWZ[unit_at(seq->selectChildNumber)]))
            seq->localStep = VIEW;
        break;
    }
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return SEQ_STAY;
}
