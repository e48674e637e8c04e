// The pictures of BN_PLN's screens: their numbers, and where lists have their rows. The program and the
// disc's recipes share all of it, so a picture is painted for its place.
#pragma once
#include "prg/cmn/cik_record.h"
#include "prg/cmn/cik_texinfo.h"
#include "prg/gm/tb_prm.h"

constexpr int kExtraTextures = 512;
extern const std::array<IK_TextureINFO_tag, kExtraTextures> ikxbTexInfo;

// The sides, as the screens count them. The save image has QUIR first.
enum { KIND_VORX, KIND_QUIR };
constexpr int saved_side(int kind) {
    return kind == KIND_QUIR ? 0 : 1;
}

// ---- the top menu: QUIR's missions, VORX's, records ----

constexpr int kTopItems = 3;
constexpr Pieces kTopGround = {0, 8}, kTopNames = {23, 27};
constexpr int kTopBar = 12;
constexpr float ikgXB_TMSelectedBar_Y[kTopItems] = {96, 144, 192};
constexpr Pieces ikgXB_TMSelectedName[kTopItems] = {{13, 14}, {15, 16}, {17, 17}};
constexpr Pieces ikgXB_TMSelectedEffect[kTopItems] = {{18, 19}, {20, 21}, {22, 22}};
constexpr int ikgXB_TMSelectedMessage[kTopItems] = {11, 10, 9};

// ---- missions; pairs are by kind ----

// Both sides have a mission in each stage, and QUIR two duels after them.
constexpr int kExtraStages = 3, kMostMissions = 5;

constexpr Pieces kMissionHead = {28, 30}, kMissionLineAndFoot = {33, 37};
constexpr int kMissionEmblem[2] = {31, 32}, kMissionMachine[2] = {38, 39};
constexpr int kMissionSheet = 67, kMissionHeading = 66;
constexpr int kMissionName[2] = {63, 58}, kMissionWords[2] = {73, 68}; // of the first mission

constexpr float ikgXB_ButtonPos_Y[kMostMissions] = {96, 144, 192, 256, 304};
constexpr float ikgXB_ButtonSizeX[kMostMissions] = {240, 240, 240, 224, 224};
constexpr int kButtonBar = 48, kButtonWord = 40, kSelectedBar = 57;
constexpr Pieces kButtonNumbers = {41, 43}, kDuelButton[] = {{44, 45}, {46, 47}};
constexpr int ikgXB_SelectedButton[kMostMissions][2] = {{49, 50}, {49, 51}, {49, 52}, {53, 54}, {55, 56}};

// By a side's rank. QUIR has three where VORX has one: a number, and kForceRankWord behind it.
constexpr Pieces kForceFrame = {480, 481};
constexpr int kVorxForceRank[] = {482, 483, 484, 489, 490, 491, 492, 493, 494, 495};
constexpr int kQuirForceRank[] = {482, 483, 484, 485, 487, 488, 490, 491, 492, 493, 494, 495};
constexpr int kForceRankWord = 486;
constexpr bool is_numbered_rank(int kind, uint32_t rank) {
    return kind == KIND_QUIR && rank >= 3 && rank <= 5;
}

// ---- units; their names are in xik_units.h ----

constexpr Pieces kUnitHead = {76, 78}, kUnitLineAndFoot = {81, 85};
constexpr int kUnitEmblem[2] = {79, 80};
constexpr int kUnitSelectedTile = 86, kUnitTile = 87, kClearFrame = 88, kClearMark = 89;
constexpr int kUnitSpec[2] = {178, 170}; // of the side's first unit
constexpr float ikgXB_WZMenuField_Y[] = {76, 101, 126, 151, 176, 201, 226, 251, 276, 301, 326, 351, 376};

// ---- records ----

constexpr float kSecondLine_Y = 96; // under a page's heading

// The menu. Its row 0 is never chosen.
constexpr Pieces kRecordMenuHead = {191, 197}, kRecordMenuFoot = {199, 202}, kRecordMenuNames = {213, 215};
constexpr int kRecordMenuLine = 198, kRecordMenuBar = 203;
constexpr float ikgXB_REC_MenuButton_Y[1 + kExtraStages] = {128, 176, 208, 240};
constexpr int kRecordMenuSelected[1 + kExtraStages][3] = {
    {204, 205, 206}, {207, 208, 209}, {207, 208, 210}, {207, 208, 211}};

// What both pages of a mission have. The head says "1"; the marks of the other two cover that.
constexpr Pieces kRecordHead = {242, 245};
constexpr int kRecordMissionMark = 246, kRecordLine = 248;

// The ranking.
constexpr int kPlaces = 5;
constexpr float ikgXB_REC_RankButton_Y[kPlaces] = {120, 152, 184, 216, 248};
constexpr float kRankingGrade_X[2] = {353, 426}; // the latest result, and the best
constexpr int kRankingFootLeft = 331, kRankingFootRight = 334, kRankingBar = 337;
constexpr Pieces kRankingFoot[2] = {{332, 333}, {335, 336}}, kRankingHeading[2] = {{440, 441}, {437, 439}};
constexpr Pieces kRankingHeads = {340, 341}, kRankingPlaces = {342, 346};
constexpr int kRankingTile = 338, kRankingPoint = 339, kRankingSelectedPlace = 347, kRankingNoGrade = 391;
constexpr Pieces kRankingNobody = {352, 353}, kRankingSelectedNobody = {354, 355};

// A unit's results.
constexpr float ikgXB_REC_MissionTopLine_Y[kRecordLabels] = {121, 147, 173, 199, 225, 251, 277, 303, 329};
static_assert(ikgXB_REC_MissionTopLine_Y[1] == kRecordTop + kRecordRows, "as ik_recordColumn has its values");
constexpr float kResultColumn_X[2] = {248, 364};
constexpr Pieces kResultHeads = {239, 240}, kResultFoot = {249, 252}, kResultLabels = {279, 295};
constexpr int kResultLine = 241, kResultPlace = 253, kResultPlaceEnd = 259;
constexpr int ikgXB_REC_MissionRankNumber[kPlaces] = {254, 255, 256, 257, 258};
constexpr int kResultRankLabel[] = {327, 329, 330};
constexpr IK_RECORD_PICTURES kExtraResults = {
    .digits = 296,
    .dash = 306,
    .minutes = 308,
    .seconds = 309,
    .percent = 307,
    .rank = {{{321, 320, 319, 318, 317, 316, 315, 323}, 325, 324},
             {{433, 432, 431, 430, 429, 428, 427, 434}, 436, 435}},
};
