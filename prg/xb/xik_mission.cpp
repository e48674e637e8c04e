// A side's missions: the list, and the outline of the one that is confirmed, which also settles the weather.
// selectChildNumber is the mission; in an outline localTime counts its entries.
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"
#include "prg/xb/xbmanager.h"
#include "prg/xb/xik_main.h"
#include "prg/xb/xik_missions.h"
#include "prg/xb/xik_sprite.h"
#include <cstdlib>

// STEP_ENTRY puts the cursor on the first mission and leads to OPEN. QUIR's side then waits in
// DUELS for the fade, VORX's goes straight to CHOOSE. OUTLINE tells the mission; FADE and FORWARD
// lead to the units.
enum { OPEN = 7, DUELS = 9, CHOOSE = 12, OUTLINE = 15, FADE = 19, FORWARD = 20 };

// This is the number of rows, so the last cursor place is one less. For VORX the flags count as 0,
// which leaves just the stages. Both duels are tested first, and give two more rows whatever the
// other flag says.
static int select_max(int kind) {
    const uint32_t flg = kind == KIND_QUIR ? CmnSaveData->extra.flg : 0;
    return kExtraStages + (flg & BOTH_DUELS_OPEN ? 2 : flg & FIRST_DUEL_OPEN ? 1 : 0);
}

// ---- the list ----

static void show_force_rank(int kind) {
    const uint32_t rank = CmnSaveData->extra.force_skill[saved_side(kind)].rank;
    // The array is indexed by kind, so VORX has to be 0 and QUIR 1. A rank beyond a side's table
    // shows no picture.
    const std::span<const int> pictures[] = {kVorxForceRank, kQuirForceRank};
    if (rank < pictures[kind].size())
        tik_setTextureSprite3D("cmns", pictures[kind][rank]);
    if (is_numbered_rank(kind, rank))
        tik_setTextureSprite3D("cmns", kForceRankWord);
}

static void xik_missionFirstSetting(int kind) {
    tik_releaseSprite3Ds("cmns");
    tik_show("cmns", kMissionHead);
    tik_show("cmns", kMissionLineAndFoot);
    tik_setTextureSprite3D("cmns", kMissionSheet);
    tik_show("cmns", kForceFrame);
    tik_setTextureSprite3D("cmns", kMissionEmblem[kind]);
    tik_setTextureSprite3D("cmns", kMissionMachine[kind]);
    show_force_rank(kind);
}

static IK_Sprite3D_tag *show_bar(const char *id, int picture, int mission) {
    return xik_showBar(id, picture, 0, ikgXB_ButtonPos_Y[mission], ikgXB_ButtonSizeX[mission]);
}

static void xik_missionSelected(int kind, int select) {
    // The highlight and the mission's text have ids of their own, so moving the cursor leaves the
    // "cmns" sprites of the list standing.
    tik_releaseSprite3Ds("slcts");
    tik_releaseSprite3Ds("mssns");
    tik_show("slcts", kButtonNumbers);
    show_bar("slcts", kSelectedBar, select);
    for (const int picture : ikgXB_SelectedButton[select])
        xik_showAt("slcts", picture, ikgXB_ButtonPos_Y[select]);
    // The pictures of a side's missions have consecutive numbers: mission 2 uses the first name's
    // number plus 2, and likewise for the words.
    for (const int picture : {kMissionHeading, kMissionName[kind] + select, kMissionWords[kind] + select})
        tik_setTextureSprite3D("mssns", picture);
}

static void open(int kind, int select) {
    xik_FbLoadXts(1, kind == KIND_QUIR ? FILE_SA_QUIR_XTS : FILE_SA_VORX_XTS);
    tik_fadeIn(kind == KIND_QUIR ? 10 : 20);
    xik_missionFirstSetting(kind);
    // Only the stages get their buttons here. Open duels are added by show_duels once the screen
    // has faded in.
    for (int mission = 0; mission < kExtraStages; mission++) {
        xik_showAt("cmns", kButtonWord, ikgXB_ButtonPos_Y[mission]);
        show_bar("cmns", kButtonBar, mission);
    }
    xik_missionSelected(kind, select);
    CikVOICE_start(kSideMusic[kind], 1);
}

static void show_duels() {
    constexpr int kStep = 8;
    // Runs from the last open duel down to the first. With none open, the start is already below
    // kExtraStages and nothing is drawn.
    for (int mission = select_max(KIND_QUIR) - 1; mission >= kExtraStages; mission--) {
        for (const int picture : kDuelButton[mission - kExtraStages].all())
            xik_fadeIn(tik_setTextureSprite3D("cmns", picture), kStep);
        xik_fadeIn(show_bar("cmns", kButtonBar, mission), kStep);
    }
}

static void xik_missionWeatherSelect() {
    // What counts is the buttons held while circle is pressed, not new presses. With neither held
    // the weather is drawn by lot: a random number of 7 leaves 1, which is hazy.
    switch (paxPad[0].data & (PAD_L1 | PAD_R1)) {
    case PAD_L1:
        ikgXB_Weather = WEATHER_CLEAR;
        break;
    case PAD_R1:
        ikgXB_Weather = WEATHER_HAZY;
        break;
    case PAD_L1 | PAD_R1:
        ikgXB_Weather = WEATHER_EVENING;
        break;
    default:
        ikgXB_Weather = std::rand() % kWeathers;
    }
}

// The outline's set goes into area 0, so the side's own set in area 1 stays there for the list.
static void xik_missionTextureLoad(int kind, int select) {
    xik_FbLoadXts(0, kMissions[kind][size_t(select)].file);
}

static void choose(IK_TitleSEQUENCE_tag *seq, int kind) {
    if (paxPad[0].trig & PAD_CROSS) {
        CikSDStream_allend(1);
        xik_goBack(seq, 10);
    } else if (paxPad[0].trig & PAD_CIRCLE) {
        xik_missionWeatherSelect();
        CikSDStream_allend(1);
        xik_missionTextureLoad(kind, seq->selectChildNumber);
        tik_sound(SE_OPEN);
        // The outline starts again at its first entry, and all its times count from this moment.
        seq->localTime = 0;
        seq->startTime = tik_getSystemTime();
        seq->localStep = OUTLINE;
    } else if (xik_moveCursor(&seq->selectChildNumber, 0, select_max(kind) - 1)) {
        xik_missionSelected(kind, seq->selectChildNumber);
    }
}

// ---- the outline ----

static void xik_missionOutline(int kind, int select, uint32_t local) {
    constexpr int kStep = 16;
    constexpr float kFarthest = -200, kApart = -50;
    const OUTLINE_ENTRY &entry = kMissions[kind][size_t(select)].outline[local];
    // An entry without a picture still takes its turn and its time, so it can serve as a pause.
    if (entry.picture == -1)
        return;
    IK_Sprite3D_tag *const spr = tik_setTextureSprite3D("m_outs", entry.picture);
    // A z of 0 stands for the default, which falls by 50 with each entry: entry 3 gets -200 - 150
    // = -350.
    const float z = entry.z != 0 ? entry.z : kFarthest + kApart * float(local);
    tik_setXYZGT4(spr->prim, spr->x, spr->y, z, spr->w, spr->h);
    if (entry.blinks)
        xik_blink(spr, xik_func_BlinkDraw2GT4, kStep);
    else
        xik_fadeIn(spr, kStep);
}

static void tell(IK_TitleSEQUENCE_tag *seq, int kind) {
    constexpr int kBlanksInFrame = 2;
    const int select = seq->selectChildNumber;
    const EXTRA_MISSION &mission = kMissions[kind][size_t(select)];
    uint32_t &entry = seq->localTime;
    if (paxPad[0].trig & PAD_CIRCLE) { // the voice goes on until the next screen stops it
        tik_sound(SE_CLOSE);
        seq->localStep = FADE;
    } else if (paxPad[0].trig & PAD_CROSS) {
        tik_sound(SE_CLOSE);
        CikSDStream_allend(0);
        CikVOICE_start(kSideMusic[kind], 1);
        // The list's own sprites were never released, so taking the outline away and setting the
        // selection again is enough to return to it.
        tik_releaseSprite3Ds("m_outs");
        xik_missionSelected(kind, select);
        // The step after all entries have been shown ends the outline by itself. This test has to
        // come before the next one, which would otherwise read past the table.
        seq->localStep = CHOOSE;
    } else if (entry == kOutlineEntries) {
        tik_sound(SE_CLOSE);
        CikSDStream_allend(0);
        // Times are counted from the start of the outline and not from the entry before: a time of
        // 30 is due after 60 blanks. One entry at most is shown in a frame, so two with equal
        // times come in successive frames.
        seq->localStep = FADE;
    } else if (int(tik_getSystemTime() - seq->startTime) >= kBlanksInFrame * mission.outline[entry].time) {
        // The voice starts with the first entry, even if that has no picture.
        if (entry == 0)
            CikVOICE_start(mission.voice, 0);
        xik_missionOutline(kind, select, entry++);
    }
}

static int missions(IK_TitleSEQUENCE_tag *seq, int kind) {
    switch (seq->localStep) {
    case STEP_ENTRY:
        seq->selectChildNumber = 0;
        seq->localStep = OPEN;
        break;
    case OPEN:
        open(kind, seq->selectChildNumber);
        if (kind == KIND_VORX) { // has no duels to wait for, and takes buttons while it fades in
            seq->localStep = CHOOSE;
            break;
        }
        seq->localStep = DUELS;
        [[fallthrough]];
    case DUELS:
        if (tik_isFadingIn())
            break;
        show_duels();
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq, kind);
        break;
    case OUTLINE:
        tell(seq, kind);
        break;
    case FADE:
        tik_fadeOut(5);
        seq->localStep = FORWARD;
        [[fallthrough]];
    case FORWARD:
        if (!xik_hasFadedOut())
            break;
        // Set before leaving, so that coming back from the units draws the list anew. As
        // STEP_ENTRY is passed over, the cursor stays on the mission.
        seq->localStep = OPEN;
        return 0; // the units
    case STEP_BACK:
        return xik_goingBack();
    }
    return SEQ_STAY;
}

int xik_quirMission(IK_TitleSEQUENCE_tag *seq) {
    return missions(seq, KIND_QUIR);
}

int xik_vorxMission(IK_TitleSEQUENCE_tag *seq) {
    return missions(seq, KIND_VORX);
}
