// The units of a side that the player may fly, for the mission at the parent's cursor. To confirm one ends
// the program. selectChildNumber is the row.
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_weff.h"
#include "prg/xb/xbmanager.h"
#include "prg/xb/xik_main.h"
#include "prg/xb/xik_missions.h"
#include "prg/xb/xik_sprite.h"
#include "prg/xb/xik_units.h"

enum { OPEN = 7, CHOOSE = 15, FADE = 19, LAUNCH = 20 };

// The side's common set, then a set for each of its units, then the end mark. So there are count +
// 2 items: 10 for QUIR and 15 for VORX.
template <int kKind> static std::array<LOAD_ITEM, size_t(kForces[kKind].count) + 2> load_list() {
    const EXTRA_FORCE &force = kForces[kKind];
    std::array<LOAD_ITEM, size_t(force.count) + 2> list;
    list.front() = {LOAD_FILE, force.file, 0};
    for (int i = 0; i < force.count; i++)
        list[size_t(i) + 1] = {LOAD_FILE, ikgXB_WZ[size_t(force.first + i)].file, 0};
    list.back() = {LOAD_END, kLoadUnused, kLoadUnused};
    return list;
}
static auto ikxbLoadList_wzQuir = load_list<KIND_QUIR>();
static auto ikxbLoadList_wzVorx = load_list<KIND_VORX>();
// The load lists are indexed by the side's kind.
static LOAD_ITEM *const kLoadList[] = {ikxbLoadList_wzVorx.data(), ikxbLoadList_wzQuir.data()};
static int *const kLoaded[] = {&ikgXB_wzVorxTEX_LoadOK, &ikgXB_wzQuirTEX_LoadOK};

// The first row's place for each number of rows: long lists begin higher up.
static const int ikgXB_WZMenuFieldTop[] = {2, 2, 2, 2, 2, 2, 2, 2, 2, 1, 1, 0, 0, 0};

// Which of the side's units stands in each row.
static int ikgXB_QUIRWZMenuField[kForces[KIND_QUIR].count], ikgXB_VORXWZMenuField[kForces[KIND_VORX].count];
static int *const kMenuField[] = {ikgXB_VORXWZMenuField, ikgXB_QUIRWZMenuField};

static int topKeep, numKeep; // where the first row stands; the last row, -1 without any
static int wzTex;            // the paint, 0 for the unit's own
static _paxWEffBLUR *blurs[3];

// ---- the list ----

static int unit_in(int kind, int row) {
    // From a row to the unit's number by way of the side's own count: if row 1 of VORX holds 4,
    // the unit is 8 + 4 = 12. Only rows 0 to numKeep are filled for the present list.
    return kForces[kind].first + kMenuField[kind][row];
}

// Here `select` is the unit's place within its side, not a row. Bit 0 of the licences is QUIR's
// first unit, and bit 8 VORX's first.
static bool xik_wzSelect_useCheck(int kind, int select) {
    return CmnSaveData->system.wz_license_flg >> (kForces[kind].first + select) & 1;
}

static void xik_wzSelect_commonPicture(int kind) {
    tik_show("cmns", kUnitHead);
    tik_show("cmns", kUnitLineAndFoot);
    tik_setTextureSprite3D("cmns", kUnitEmblem[kind]);
}

// Seven tiles of 32 reach to 224, and the eighth is cut to 8, which makes the width 232.
static void show_tiles(const char *id, int tile, float y) {
    constexpr float kTile = 32, kWide = 232;
    for (float x = 0; x < kWide; x += kTile)
        xik_showBar(id, tile, x, y, std::min(kTile, kWide - x));
}

// The frame is there for each unit. A cleared one has the mark twice, at half strength and as a
// blinking copy over it.
static void show_clear_mark(bool cleared, float y) {
    xik_showAt("backs", kClearFrame, y);
    if (!cleared)
        return;
    tik_fadeSprite3D(xik_showAt("backs", kClearMark, y), kSolid / 2, kSolid / 2, 0);
    xik_blink(xik_showAt("backs", kClearMark, y), xik_func_BlinkDrawGT4, -12);
}

// Packs the licensed units to the front of the field, so that the list has no gaps: with units 0,
// 2 and 5 licensed, rows 0 to 2 hold 0, 2, 5 and *num_keep is 2. Without a licence it is -1 and no
// row is drawn. A simulation has no clear marks.
static void xik_wzSelect_choose(int kind, int mission, int *top_keep, int *num_keep, bool simulation) {
    int rows = 0;
    for (int i = 0; i < kForces[kind].count; i++)
        if (xik_wzSelect_useCheck(kind, i))
            kMenuField[kind][rows++] = i;
    *top_keep = ikgXB_WZMenuFieldTop[rows];
    *num_keep = rows - 1;

    for (int row = 0; row < rows; row++) {
        const int wzno = unit_in(kind, row);
        const float y = ikgXB_WZMenuField_Y[*top_keep + row];
        show_tiles("backs", kUnitTile, y);
        xik_showAt("backs", ikgXB_WZ[wzno].listed, y);
        if (!simulation)
            show_clear_mark(CmnSaveData->extra.stage_clear_total[wzno][mission] != 0, y);
    }
}

// The sprites that stay keep their textures, since the unit's set begins like the one that it replaces.
static void xik_wzSelect_specPicture(int kind, int select, int top_keep) {
    const int wzno = unit_in(kind, select);
    const float y = ikgXB_WZMenuField_Y[top_keep + select];
    tik_releaseSprite3Ds("slcts");
    tik_FbLoadXts_2(kLoadList[kind], 0, ikgXB_WZ[wzno].file);
    tik_setTextureSprite3D("slcts", spec_picture(wzno));
    show_tiles("slcts", kUnitSelectedTile, y);
    xik_showAt("slcts", ikgXB_WZ[wzno].selected, y);
}

// The common set has to be loaded before the pictures of it are set. xik_wzSelect_choose fills
// topKeep and numKeep, which the highlight and later the cursor go by.
static void open(int kind, int mission) {
    tik_FbLoadXts_2(kLoadList[kind], 0, kForces[kind].file);
    CikSDStream_allend(0);
    CikVOICE_start(kSideMusic[kind], 1);
    tik_fadeIn(10);
    xik_wzSelect_commonPicture(kind);
    // Clear counts are looked up by stage, 0 to 2. The duels, missions 3 and 4, count as
    // simulation and show no marks; for them the limit just keeps the index in range.
    xik_wzSelect_choose(kind, std::min(mission, kExtraStages - 1), &topKeep, &numKeep,
                        mission >= kExtraStages);
    // Without a licensed unit, row 0 holds no choice to highlight.
    if (numKeep >= 0)
        xik_wzSelect_specPicture(kind, 0, topKeep);
}

// Only exactly these two buttons of the four count: R1 and R2 give 1, but R1, R2 and L1 together
// give 0.
static int held_paint() {
    switch (paxPad[0].data & (PAD_L1 | PAD_L2 | PAD_R1 | PAD_R2)) {
    case PAD_R1 | PAD_R2:
        return 1;
    case PAD_L1 | PAD_L2:
        return 2;
    case PAD_L2 | PAD_R2:
        return 3;
    }
    return 0;
}

static void choose(IK_TitleSEQUENCE_tag *seq, int kind) {
    if (paxPad[0].trig & PAD_CROSS) {
        xik_goBack(seq, 5);
    } else if (paxPad[0].trig & PAD_CIRCLE) {
        // An empty list refuses the choice and stays in CHOOSE, as LAUNCH would look up a row that
        // was not filled.
        if (numKeep < 0) {
            tik_sound(SE_REFUSED);
            return;
        }
        // Read at the press itself, since the buttons may be let go during the fade-out.
        wzTex = held_paint();
        tik_sound(SE_DECIDE);
        CikSDStream_allend(0);
        seq->localStep = FADE;
    } else if (numKeep > 0 && xik_moveCursor(&seq->selectChildNumber, 0, numKeep)) {
        xik_wzSelect_specPicture(kind, seq->selectChildNumber, topKeep);
    }
}

// ---- the launch ----

constexpr int kLaunchFrames = 20;

static void start_launch() {
    tik_fadeOut(kLaunchFrames);
    // Each blur starts with no strength, and LAUNCH raises it. An effect that did not start leaves
    // null here, so LAUNCH tests for it too.
    for (_paxWEffBLUR *&blur : blurs) {
        blur = reinterpret_cast<_paxWEffBLUR *>(paxWinAutoEffectStart(nullptr, kWEffBlur, nullptr, 0));
        if (blur)
            blur->pow = 0;
    }
}

// Leaves the mission and the unit in the globals. The weather is only added to XbFlg; the top
// menu's entry step cleared GLB_WEATHER before. A paint that the unit lacks, 0 in its table, falls
// back to the unit's own id: wzTex 2 looks at paints[1].
static void leave_choice(int kind, int mission, int wzno) {
    const EXTRA_WZ &wz = ikgXB_WZ[wzno];
    XbRtc = kMissions[kind][size_t(mission)].rtc;
    XbExWzNo = uint32_t(wzno);
    XbFlg |= weather_flag(ikgXB_Weather);
    XbPlayerWzId = wzTex && wz.paints[wzTex - 1] ? wz.paints[wzTex - 1] : wz.id;
}

// The mission is the parent's row. Entry repeats until the side's list has loaded, and CHOOSE
// until a unit is confirmed or the player goes back.
static int xik_wzSelect_core(IK_TitleSEQUENCE_tag *seq, int kind) {
    const int mission = seq->parentMenu->selectChildNumber;
    switch (seq->localStep) {
    case STEP_ENTRY:
        if (xik_hasLoaded(kLoadList[kind], kLoaded[kind]))
            seq->localStep = OPEN;
        break;
    case OPEN:
        open(kind, mission);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq, kind);
        break;
    case FADE:
        start_launch();
        seq->localStep = LAUNCH;
        [[fallthrough]];
    case LAUNCH:
        // FADE falls through to here, so the first rise comes in the same call as the start of the
        // fade. Each call adds 0.05, and 20 calls bring a blur to 1.
        for (_paxWEffBLUR *blur : blurs)
            if (blur)
                blur->pow += 1.0f / kLaunchFrames;
        if (!xik_hasFadedOut())
            break;
        // The globals are written once, after the screen has gone dark.
        leave_choice(kind, mission, unit_in(kind, seq->selectChildNumber));
        seq->localStep = STEP_FINISHED;
        break;
    case STEP_BACK:
        return xik_goingBack();
    }
    return SEQ_STAY;
}

int xik_quirWZSelect(IK_TitleSEQUENCE_tag *seq) {
    return xik_wzSelect_core(seq, KIND_QUIR);
}

int xik_vorxWZSelect(IK_TitleSEQUENCE_tag *seq) {
    return xik_wzSelect_core(seq, KIND_VORX);
}
