// The extra mode's records: a menu of the missions, for each a ranking of either side, and a page with the
// latest and the best result of each unit in it. selectChildNumber is the menu's row, selectLocalNumber the
// place.
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"
#include "prg/xb/xik_main.h"
#include "prg/xb/xik_sprite.h"
#include "prg/xb/xik_units.h"

// MENU, RANKING, SIDE and RESULTS each build sprites in one call and then pass on to their AT_
// step, which reads the pad until it sets another building step. They share localStep with
// STEP_ENTRY and STEP_BACK, so no value may equal either of those.
enum { MENU = 7, AT_MENU = 8, RANKING = 9, SIDE = 10, AT_RANKING = 11, RESULTS = 12, AT_RESULTS = 13 };

static LOAD_ITEM ikxbLoadList_record[] = {
    {LOAD_FILE, FILE_TBR_MENU_XTS, 0},
    {LOAD_FILE, FILE_TBR_MISN_XTS, 0},
    {LOAD_FILE, FILE_TBR_RANK_XTS, 0},
    {LOAD_END, kLoadUnused, kLoadUnused},
};

// Which missions count destroyed units, battleships and other targets.
static const int ikgXB_REC_quirEnemyNumbers[kExtraStages][3] = {{1, 0, 0}, {1, 0, 0}, {1, 1, 1}};
// Indexed by mission; show_results hands one row to ik_recordColumn. VORX's mission 2, for
// instance, gives {1, 0, 1}: units and other targets, but no battleships.
static const int ikgXB_REC_vorxEnemyNumbers[kExtraStages][3] = {{1, 0, 1}, {1, 0, 0}, {1, 0, 1}};

namespace {
// The side, mission and place whose records are shown.
struct IK_XB_RECORD_LOOK_tag {
    // The mission counts from 0 while the menu's rows count from 1, so row 3 is mission 2.
    int kind, mission;
    int rank; // the place whose results are shown
};
} // namespace
// Kept between calls, because a page is built in one call and read in later ones. The entry step
// and each choice in the menu set it anew.
static IK_XB_RECORD_LOOK_tag ikgXB_recordLook;

// Stands in rankin_wzno for a place that no unit holds. It has to be ruled out before the number
// is used as an index into ikgXB_WZ or the records.
constexpr int kNobody = -1;

// Takes the side as the save data numbers it, not a KIND_ value; unit_at converts it. None of the
// indices is checked.
static int xik_record_get_wzno(int quir_vorx, int mission, int rank) {
    return CmnSaveData->extra.rankin_wzno[quir_vorx][mission][rank];
}
static int unit_at(const IK_XB_RECORD_LOOK_tag *look, int rank) {
    return xik_record_get_wzno(saved_side(look->kind), look->mission, rank);
}

// Shows the line twice: once where the table puts it, and again at the same x on kSecondLine_Y.
static void show_lines(int picture) {
    tik_setTextureSprite3D("mnus", picture);
    xik_showAt("mnus", picture, kSecondLine_Y);
}

static void xik_record_allMissionName(const IK_XB_RECORD_LOOK_tag *look) {
    tik_show("mnus", kRecordHead);
    // The table has marks for missions 1 and 2 only. Mission 0 goes without one, as the
    // subtraction would lead to the picture before the first mark.
    if (look->mission > 0)
        tik_setTextureSprite3D("mnus", kRecordMissionMark + look->mission - 1);
}

// ---- the menu ----

static void xik_record_menuSelected(int select) {
    // Only the selection has this name, so the cursor can move without the rest of the menu being
    // built again.
    tik_releaseSprite3Ds("mslcts");
    for (const int picture : kRecordMenuSelected[select])
        xik_showAt("mslcts", picture, ikgXB_REC_MenuButton_Y[select]);
}

static void show_menu(int select) {
    tik_allReleaseSprite3D();
    tik_FbLoadXts_2(ikxbLoadList_record, 0, FILE_TBR_MENU_XTS);
    tik_show("mnus", kRecordMenuHead);
    show_lines(kRecordMenuLine);
    tik_show("mnus", kRecordMenuFoot);
    // Row 0 gets no bar, since the cursor runs from 1 to kExtraStages.
    for (int row = 1; row <= kExtraStages; row++)
        xik_showAt("mnus", kRecordMenuBar, ikgXB_REC_MenuButton_Y[row]);
    tik_show("mnus", kRecordMenuNames);
    xik_record_menuSelected(select);
}

// Takes one action a call: back comes before deciding, and deciding before a cursor move.
static void choose_mission(IK_TitleSEQUENCE_tag *seq, IK_XB_RECORD_LOOK_tag *look) {
    if (paxPad[0].trig & PAD_CROSS) {
        xik_goBack(seq, 5);
    } else if (paxPad[0].trig & PAD_CIRCLE) {
        tik_sound(SE_DECIDE);
        *look = {KIND_QUIR, seq->selectChildNumber - 1, 0};
        // Reset here and not in the RANKING step, so that coming back from a results page finds
        // the cursor on the place that was looked at.
        seq->selectLocalNumber = 0;
        seq->localStep = RANKING;
    } else if (xik_moveCursor(&seq->selectChildNumber, 1, kExtraStages)) {
        xik_record_menuSelected(seq->selectChildNumber);
    }
}

// ---- the ranking ----

static void show_ranking(const IK_XB_RECORD_LOOK_tag *look) {
    // Builds only what both sides have in common, under "mnus"; xik_record falls through to
    // show_side for the rest.
    tik_allReleaseSprite3D();
    tik_FbLoadXts_2(ikxbLoadList_record, 0, FILE_TBR_MISN_XTS);
    tik_FbLoadXts_2(ikxbLoadList_record, 1, FILE_TBR_RANK_XTS);
    xik_record_allMissionName(look);
    show_lines(kRecordLine);
    tik_setTextureSprite3D("mnus", kRankingFootLeft);
    tik_setTextureSprite3D("mnus", kRankingFootRight);
    for (const float y : ikgXB_REC_RankButton_Y)
        xik_showAt("mnus", kRankingBar, y);
    tik_show("mnus", kRankingHeads);
    tik_show("mnus", kRankingPlaces);
}

// Uses "mnus2", the name that show_side releases when the side changes, while the bars and the
// mission's name stay.
static void xik_record_rankKindName(const IK_XB_RECORD_LOOK_tag *look) {
    tik_show("mnus2", kRankingHeading[look->kind]);
    tik_show("mnus2", kRankingFoot[look->kind]);
}

static void xik_record_rankWZName(int mission, int wzno, int rank) {
    const float y = ikgXB_REC_RankButton_Y[rank];
    xik_showAt("mnus2", wzno == kNobody ? kRankingNobody : ikgXB_WZ[wzno].ranked, y);
    // One grade for each of the two results kept. An empty place gets a placeholder in both
    // columns, because kNobody must not index the records.
    for (int i = 0; i < 2; i++)
        if (wzno == kNobody)
            tik_placeSprite3D("mnus2", kRankingNoGrade, kRankingGrade_X[i], y);
        else
            ik_recordRank(kExtraResults, "mnus2", kRankingGrade_X[i], y,
                          CmnSaveData->extra.record[wzno][mission][i].veltrix_sense_rank, 1);
}

static void select_place(const IK_XB_RECORD_LOOK_tag *look, int rank) {
    const int wzno = unit_at(look, rank);
    const float y = ikgXB_REC_RankButton_Y[rank];
    tik_releaseSprite3Ds("mslcts");
    tik_setTextureSprite3D("mslcts", kRankingSelectedPlace + rank);
    // Tiles fill the row from the left edge up to the point. With the table's values, 32 wide and
    // the point at 288, that makes nine, the last at 256.
    for (float x = 0; x < ikxbTexInfo[kRankingPoint].x; x += ikxbTexInfo[kRankingTile].w)
        tik_placeSprite3D("mslcts", kRankingTile, x, y);
    xik_showAt("mslcts", kRankingPoint, y);
    xik_showAt("mslcts", wzno == kNobody ? kRankingSelectedNobody : ikgXB_WZ[wzno].ranked_selected, y);
}

// The selection covers a row at the same depth, so its sprites have to come last in the pool.
static void show_side(const IK_XB_RECORD_LOOK_tag *look, int select) {
    tik_releaseSprite3Ds("mnus2");
    tik_releaseSprite3Ds("mslcts");
    xik_record_rankKindName(look);
    for (int rank = 0; rank < kPlaces; rank++)
        xik_record_rankWZName(look->mission, unit_at(look, rank), rank);
    select_place(look, select);
}

// Leaving and opening a place return at once. A refused place does not, so the cursor and the side
// are still read in the same call.
static void choose_place(IK_TitleSEQUENCE_tag *seq, IK_XB_RECORD_LOOK_tag *look) {
    const _paxPAD &pad = paxPad[0];
    int &place = seq->selectLocalNumber;
    if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->localStep = MENU;
        return;
    }
    if (pad.trig & PAD_CIRCLE) {
        if (unit_at(look, place) != kNobody) {
            tik_sound(SE_DECIDE);
            // The results page reads look->rank, not the cursor, so the place has to be copied
            // before the step changes.
            look->rank = place;
            seq->localStep = RESULTS;
            return;
        }
        tik_sound(SE_REFUSED);
    }
    if (xik_moveCursor(&place, 0, kPlaces - 1))
        select_place(look, place);
    // The sides lie next to each other, QUIR on the left: right leads from QUIR to VORX, left
    // leads back, and the other direction does nothing.
    if (pad.rep & (look->kind == KIND_QUIR ? PAD_RIGHT : PAD_LEFT)) {
        tik_sound(SE_PAGE);
        look->kind = look->kind == KIND_QUIR ? KIND_VORX : KIND_QUIR;
        // SIDE and not RANKING, so the common sprites stay and no texture set is loaded again. The
        // cursor keeps its place.
        seq->localStep = SIDE;
    }
}

// ---- a unit's results ----

static uint32_t xik_record_percentDurability(const IK_XB_RECORD_LOOK_tag *look, uint32_t now_durability) {
    // Rounds down: 2999 left of 3000 gives 99. The place in look->rank must be taken, as its unit
    // supplies the divisor.
    return uint32_t(now_durability * 100L / GetPlayerWzLifeMaxTB(unit_at(look, look->rank)));
}

// Loads no texture set of its own; the page is reached only by way of the ranking, which has
// loaded its two.
static void show_results(const IK_XB_RECORD_LOOK_tag *look) {
    tik_allReleaseSprite3D();
    tik_show("mnus", kResultHeads);
    for (const float y : ikgXB_REC_MissionTopLine_Y)
        xik_showAt("mnus", kResultLine, y);
    xik_record_allMissionName(look);
    show_lines(kRecordLine);
    tik_show("mnus", kResultFoot);
    tik_show("mnus", kResultLabels);
    for (const int picture : kResultRankLabel)
        tik_setTextureSprite3D("mnus", picture);

    // Never kNobody here: choose_place and turn_page both check the place before they set RESULTS.
    const int wzno = unit_at(look, look->rank);
    const auto &counted = look->kind == KIND_QUIR ? ikgXB_REC_quirEnemyNumbers : ikgXB_REC_vorxEnemyNumbers;
    for (int i = 0; i < 2; i++) {
        const RECORD_DATA &record = CmnSaveData->extra.record[wzno][look->mission][i];
        ik_recordColumn(kExtraResults, "mnus", "mnus", kResultColumn_X[i], record, counted[look->mission],
                        xik_record_percentDurability(look, record.life_remain));
    }
    for (const int picture : {kResultPlace, ikgXB_REC_MissionRankNumber[look->rank], kResultPlaceEnd})
        tik_setTextureSprite3D("mnus", picture);
    tik_show("mnus", ikgXB_WZ[wzno].heading);
}

// Turns to the results of the place above or below.
static void turn_page(IK_TitleSEQUENCE_tag *seq, IK_XB_RECORD_LOOK_tag *look, uint32_t button, int by) {
    const int place = seq->selectLocalNumber + by;
    // The range is checked before unit_at uses the place as an index. The pages do not wrap around
    // at either end.
    if (!(paxPad[0].rep & button) || place < 0 || place >= kPlaces)
        return;
    if (unit_at(look, place) != kNobody) {
        tik_sound(SE_DECIDE);
        // The cursor moves along with the page, so the ranking later opens on the place last
        // shown.
        look->rank = seq->selectLocalNumber = place;
        seq->localStep = RESULTS;
    } else if (paxPad[0].trig & button) {
        // Sounds only on trig; a rep without it passes in silence at an empty place.
        tik_sound(SE_REFUSED);
    }
}

static void turn_pages(IK_TitleSEQUENCE_tag *seq, IK_XB_RECORD_LOOK_tag *look) {
    if (paxPad[0].trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->localStep = RANKING;
        return;
    }
    turn_page(seq, look, PAD_UP, -1);
    turn_page(seq, look, PAD_DOWN, 1);
}

int xik_record(IK_TitleSEQUENCE_tag *seq) {
    IK_XB_RECORD_LOOK_tag *const look = &ikgXB_recordLook;
    switch (seq->localStep) {
    case STEP_ENTRY:
        // Stays in this step, with nothing shown, until the whole list is loaded.
        if (!xik_hasLoaded(ikxbLoadList_record, &ikgXB_recordTEX_LoadOK))
            break;
        seq->selectChildNumber = 1;
        *look = {KIND_QUIR, 0, 0};
        tik_fadeIn(10);
        seq->localStep = MENU;
        break;
    case MENU:
        show_menu(seq->selectChildNumber);
        seq->localStep = AT_MENU;
        break;
    case AT_MENU:
        choose_mission(seq, look);
        break;
    case RANKING:
        // Has to run before show_side, since it releases every sprite, the side's included.
        show_ranking(look);
        [[fallthrough]];
    case SIDE:
        show_side(look, seq->selectLocalNumber);
        seq->localStep = AT_RANKING;
        break;
    case AT_RANKING:
        choose_place(seq, look);
        break;
    case RESULTS:
        show_results(look);
        seq->localStep = AT_RESULTS;
        break;
    case AT_RESULTS:
        turn_pages(seq, look);
        break;
    case STEP_BACK:
        return xik_goingBack();
    }
    return SEQ_STAY;
}
