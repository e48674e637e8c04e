// The gallery's model viewer: a grid of the units' names, and a page for each, where the player turns it.
// selectChildNumber is the slot in the grid, selectLocalNumber the page of the text.
#include "prg/cmn/pax_pad.h"
#include "prg/ima/cr.h"
#include "prg/ima/wzptn.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_model.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"
#include "prg/tl/tik_units.h"
#include <algorithm>
#include <iterator>
#include <numbers>

// BEGIN waits for the textures, GRID draws the names once, and CHOOSE takes the buttons. A chosen
// unit goes through LOAD and LOADING to VIEW. RESET returns to VIEW when the model is back in
// place, and VIEW returns straight to CHOOSE, as it draws the grid again itself.
enum { BEGIN = 0, GRID = 11, CHOOSE = 13, LOAD = 16, LOADING = 17, VIEW = 19, RESET = 20 };

// The lines above and below the text are rows of marks.
constexpr float ikgWZOutline_X[] = {0, 16, 32, 48, 64, 80, 96, 112, 128, 144, 160, 176, 192, 208};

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
// Place in load_list of the first row whose file number is filled in at run time. The five rows 4
// to 8 take the five entries of WZ_FILES in order, so a row added above them has to move this
// number too.
constexpr int kFirstFile = 4;

// It is an index into a record's paints, 0 to 3, set when the unit is confirmed. Both the loading
// and the making of the model work out their file numbers from it, so it must not change between
// the two.
static int ikgWZSelectTextureNumber; // which of a unit's paints

// A record marks its unit by a mask with one bit set: unit 5 has 0x20. The search compares the
// whole mask, and its result is used at once, so every slot asked for must have a record.
static const WZ_RECORD &machine_at(int slot) {
    const uint64_t view = uint64_t{1} << unit_at(slot);
    return **std::ranges::find_if(kWzRecords, [=](const WZ_RECORD *m) { return m->gallery.view == view; });
}
static void files_at(int slot, WZ_FILES &files) {
    const WZ_RECORD &machine = machine_at(slot);
    // A paint of 0 means that the unit has none at that index, and its first paint is taken. With
    // paints[2] at 0, variant 2 loads the same files as variant 0.
    const int paint = machine.paints[size_t(ikgWZSelectTextureNumber)];
    const _WZ_INFO &info = GmWzInfo[size_t(paint ? paint : machine.paints[0])];
    files[0] = info.fileno[kWzFilePx3];
    files[1] = info.fileno[kWzFileXts];
    files[2] = info.fileno[kWzFileCra];
    files[3] = info.fileno[kWzFilePtn];
    files[4] = machine.gallery.words;
}
// The saved flags use the same bit numbers as the records' view masks: unit 3 is open when bit 3
// is set.
static bool is_open(int slot) {
    return CmnSaveData->system.wz_view_flg >> unit_at(slot) & 1;
}

// Slots run along the rows, three to a row: slot 7 is column 1 of row 2, both counted from 0.
static IK_Sprite3D_tag *show_button(const char *name, int texture, int slot) {
    return tik_placeSprite3D(name, texture, float(ikgWZNameBox_X[slot % 3]), float(ikgWZNameBox_Y[slot / 3]));
}

// ---- the grid ----

static int tik_T_wzViewer_selectedButton(int slot) {
    // The highlight has an id of its own, so a cursor move replaces only this sprite and leaves
    // the dimmed grid under it alone.
    tik_releaseSprite3D("btn");
    if (is_open(slot))
        show_button("btn", ikgWZ[unit_at(slot)].chooseName - kChosenButtons, slot);
    else
        tik_tintSprite3D(show_button("btn", kEmptyButton, slot), 0xFF);
    return 1;
}

static void show_grid(int chosen) {
    constexpr uint8_t kDim = 0x50;
    tik_show("v_cmns", {kModelStrip.first, kModelSides.last});
    for (int slot = 0; slot < kSlots; slot++) {
        if (slot == kEmptySlot)
            continue;
        // Every slot with a unit gets the empty button, and an open one its name on top of it, so
        // a closed unit shows as a blank.
        tik_tintSprite3D(show_button("v_cmns", kEmptyButton, slot), kDim);
        if (is_open(slot))
            tik_tintSprite3D(show_button("v_cmns", ikgWZ[unit_at(slot)].chooseName, slot), kDim);
    }
    tik_T_wzViewer_selectedButton(chosen);
}

// A variant is chosen by holding two of the shoulder buttons, and neither of the others.
static int variant(uint32_t held) {
    // The comparison is with exactly two buttons: L1 with R1, or three held at once, falls to the
    // default and gives variant 0.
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
        // Until the story is completed, a variant is refused for a unit that has a second paint. A
        // unit without one is let through.
        const bool is_won = CmnSaveData->story.flg & STORY_COMPLETED;
        if (!is_open(slot) || (!is_won && ikgWZSelectTextureNumber && machine_at(slot).paints[1])) {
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

    // slot refers to selectChildNumber itself, and each call below works out its target from the
    // slot as it is by then. Left and up in one frame can therefore both act, as in 4 to 3 to 0.
    const auto move = [&](uint32_t button, bool possible, int to) {
        if (!(pad.rep & button) || !possible)
            return;
        slot = to;
        tik_sound(SE_CURSOR);
        tik_T_wzViewer_selectedButton(slot);
    };
    // There is no test for the empty slot here, so this relies on no unit standing to the right of
    // it in its row.
    move(PAD_LEFT, slot % 3 != 0, slot - 1);
    move(PAD_RIGHT, slot % 3 != 2 && slot + 1 != kEmptySlot && slot + 1 < kSlots, slot + 1);
    // Up and down jump over the empty slot, by two rows instead of one. That needs a row on each
    // side of it.
    move(PAD_UP, slot >= 3, slot - 3 == kEmptySlot ? kEmptySlot - 3 : slot - 3);
    move(PAD_DOWN, slot + 3 < kSlots, slot + 3 == kEmptySlot ? kEmptySlot + 3 : slot + 3);
}

static int tik_T_wzViewer_wzLoadStart(int slot) {
    WZ_FILES files;
    files_at(slot, files);
    // The list is static because loading goes on over later frames, while files is gone when this
    // function returns.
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
    // The two text pictures are stored in reverse: page 0 is viewExplain + 1, and page 1 is
    // viewExplain.
    tik_setTextureSprite3D("plain", ikgWZ[unit_at(slot)].viewExplain + 1 - page);
    tik_setTextureSprite3D("s_btn", kPageChosen[page].first);
    tik_setTextureSprite3D("s_btnB", kPageChosen[page].last);
    return 1;
}

static int tik_T_wzViewer_wzName(const char *id, int slot) {
    const GALLERY_WZ &pictures = ikgWZ[unit_at(slot)];
    // The name's pictures are the numbers from viewName up to, but not including, viewExplain.
    for (int i = pictures.viewName; i < pictures.viewExplain; i++)
        tik_setTextureSprite3D(id, i);
    return 1;
}

// Makes the model from the files just loaded. It returns 0 when there is none, and the page then
// still works with its text and voice, since the later steps check for the model.
static int tik_T_wzViewer_wzRegist(const char *id, int slot) {
    WZ_FILES files;
    files_at(slot, files);
    IK_WZModel_tag *const wz = tikInitWZModel(id, load_list, files, tik_func_NormalDrawPX3);
    if (!wz)
        return 0;
    const GALLERY_WZ &place = ikgWZ[unit_at(slot)];
    wz->wzparam.trans = {0, place.initPosition_Y, place.initPosition_Z, 1};
    tik_hideObjects(wz->px3model, machine_at(slot).body.broken);
    // The order matters: the pattern brings the unit to its place, and this very frame draws it.
    cr_Animation_pattern_start(wz->px3model, WZ_SHOW, 1);
    cr_Animation_pattern_update_frame(wz->px3model, 1);
    return 1;
}

static void show_page(IK_TitleSEQUENCE_tag *seq) {
    const int slot = seq->selectChildNumber;
    tik_fadeIn(0);
    tik_allReleaseSprite3D();
    tik_setTextureSprite3D("v_cmns", kPageGround);
    for (const float x : ikgWZOutline_X)
        for (const float y : {64, 275})
            tik_placeSprite3D("v_cmns", kPageLine, x, y);
    tik_show("v_cmns", {kPageView.first, kPageNames});
    tik_T_wzViewer_wzName("v_cmns", slot);
    seq->selectLocalNumber = 0;
    tik_T_wzViewer_explain(slot, 0);
    tik_T_wzViewer_wzRegist("model", slot);
    tik_sound(SE_MACHINE);
    // The wait for the voice counts from here, after loading, so a slow load does not shorten it.
    seq->startTime = tik_getSystemTime();
    seq->localTime = 0; // 1 once the voice has spoken
}

constexpr float kDegree = std::numbers::pi_v<float> / 180;

// Turn and move it as long as buttons are held.
static void move_model(COORDPARAM &at, const GALLERY_WZ &unit, uint32_t held) {
    constexpr float kPi = std::numbers::pi_v<float>, kTurn = 5 * kDegree, kMost = 70 * kDegree, kWay = 5;
    float &pitch = at.rotate.x, &yaw = at.rotate.y, &z = at.trans.z;
    // Yaw is kept within half a turn either way: from -180 degrees, a step of 5 gives -185, which
    // becomes 175. The way back to 0 is then never more than half a turn.
    if (held & PAD_RIGHT && (yaw -= kTurn) < -kPi)
        yaw += 2 * kPi;
    if (held & PAD_LEFT && (yaw += kTurn) > kPi)
        yaw -= 2 * kPi;
    // The limit is tested before the step, so the pitch can pass 70 degrees by up to one step of
    // 5.
    if (held & PAD_UP && pitch >= -kMost)
        pitch -= kTurn;
    if (held & PAD_DOWN && pitch <= kMost)
        pitch += kTurn;
    // Triangle lowers z towards the unit's limit, square raises it towards the starting place.
    // With both held, triangle wins.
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
    const int voice = machine_at(slot).gallery.voice;
    const uint32_t pressed = paxPad[0].trig;
    if (wz)
        cr_Animation_pattern_update_frame(wz->px3model, 1);
    // localTime is the latch that lets the voice start by itself only once, 120 units of system
    // time after the page came up.
    if (tik_getSystemTime() - seq->startTime >= 120 && !seq->localTime) {
        seq->localTime = 1;
        CikVOICE_start(voice, 0);
    }

    if (pressed & PAD_START) {
        // Start silences a voice that is speaking, and otherwise repeats it. Before the first time
        // it has spoken, the button does nothing.
        if (CikVOICE_check(-1)) {
            CikVOICE_allend(0, 0);
        } else if (seq->localTime) {
            CikSDStream_allend(0);
            CikVOICE_start(voice, 0);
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
        // The step's sign is opposite to the angle's, so that each angle turns towards 0: at 50
        // degrees the step is -20.
        wz->rotate[0] = (wz->wzparam.rotate.x < 0 ? 20 : -20) * kDegree;
        wz->rotate[1] = (wz->wzparam.rotate.y < 0 ? 20 : -20) * kDegree;
        seq->localStep = RESET;
    } else if (pressed & (PAD_L1 | PAD_R1)) {
        const int page = pressed & PAD_L1 ? 0 : 1;
        // The sound is only for a real change of page. With L1 and R1 pressed together, L1
        // decides.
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
    // The minimum lands z exactly on the starting value, which the equality test in the next line
    // needs.
    z = std::min(z + 20, unit.initPosition_Z);
    bool there = z == unit.initPosition_Z;
    for (int i = 0; i < 2; i++) {
        float &angle = *angles[i];
        angle += wz.rotate[i];
        // A step that reaches or passes 0 is cut to exactly 0: 50 degrees goes to 30, 10 and then
        // 0. An angle already there stays at 0 while the others catch up, whichever sign its step
        // has.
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
        // Fade and load are started once, and the polling begins in the same frame.
        tik_fadeOut(30);
        tik_T_wzViewer_wzLoadStart(seq->selectChildNumber);
        seq->localStep = LOADING;
        [[fallthrough]];
    case LOADING:
        // The page may replace the grid only when the files are in and the screen is dark.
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
        // Without a model there is nothing to move back, and the step ends at once.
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
