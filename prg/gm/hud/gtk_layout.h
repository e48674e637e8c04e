// Where the display's pictures lie: on the screen, and on the sheets that they are cut from. The program
// draws by these tables, and the disc's recipes paint by them.
//
// Places on the screen are pixels from its middle. Pieces that move with a sight or a marker have theirs from
// that point, and pieces that are used more than once have the place of the first.
#pragma once
#include "prg/gm/stages/def/hud.h"
#include "prg/gm/unit_types.h"

struct TK_RECT {
    float x, y, w, h;
};

struct TK_SHEET {
    const char *key;
    int w, h;
};

struct TK_PIECE {
    const TK_SHEET *sheet;
    TK_RECT at;
    TK_RECT cut; // In texels.
    // A piece can lie on its side on the sheet: turned so that its top is at the right or at the left, or
    // mirrored in its diagonal.
    enum { UPRIGHT, TOP_RIGHT, TOP_LEFT, MIRRORED } turn = UPRIGHT;

    constexpr TK_PIECE shifted(float dx, float dy) const {
        return {sheet, {at.x + dx, at.y + dy, at.w, at.h}, cut, turn};
    }
    // The piece that lies so many texels further on its sheet.
    constexpr TK_PIECE cell(float ds, float dt) const {
        return {sheet, at, {cut.x + ds, cut.y + dt, cut.w, cut.h}, turn};
    }
    constexpr TK_PIECE on(const TK_SHEET &other) const { return {&other, at, cut, turn}; }
};

namespace tk {

// clang-format off
inline constexpr TK_SHEET
    kPanel      = {"ind_panel_01",  256, 256},
    kRadarRim   = {"ind_panel_02a", 128, 128},
    kLock       = {"ind_lock_01",    64,  64},
    kRing       = {"ind_wa_01",      64,  64},
    kRingMarks  = {"ind_wa_02",      32,  32},
    kMessages   = {"ind_msg",       128, 128},
    kNames      = {"WZID_ALL",      256, 256},
    kComrades   = {"ico_wz_01_c",   128,  64},
    kMapWords   = {"pause",         128,  64},
    kMapPlates  = {"pause2",        128,  64},
    kResult     = {"result_st",     256, 256},
    kExtraResult = {"result_ex",    256, 256},
    kNextStage  = {"next_st",       256,  32},
    kToTitle    = {"ret_tl",        256,  32};

inline constexpr TK_PIECE
    //                                on the screen            on the sheet
    kLifeFrame     = {&kPanel,     { -92,  193, 179,  24}, {  0, 109, 179,  24}},
    kBoostFrame    = {&kPanel,     {-238,  -99,  23, 199}, {  0, 152, 199,  23}, TK_PIECE::TOP_RIGHT},
    kColon         = {&kPanel,     { 180,  192,   8,  11}, { 80, 231,   8,  11}},
    kCompassFrame  = {&kPanel,     {-114, -204, 229,  19}, {  0, 133, 229,  18}},
    kCompassTape   = {&kPanel,     { -10, -199,  90,  10}, {  1, 190,  91,   9}},
    kComradeFrame  = {&kPanel,     {  57,   95, 181, 109}, {  0,   0, 181, 108}},
    kComradeName   = {&kComrades,  { 153,  144,  64,  14}, {  0,   0,  64,  13}},
    kCarrierName   = {&kComrades,  { 156,  174,  64,  14}, { 64,   0,  64,  13}},

    kRadarFrame    = {&kRadarRim,  {-244,   81, 128, 128}, {  0,   0, 128, 128}},
    kRadarBack     = {&kPanel,     {-220,  101,  75,  88}, {181,  18,  75,  88}},
    kJammingFrame  = {&kPanel,     {-239,  189, 110,  15}, {  0, 175, 110,  14}},
    kJammingBack   = {&kPanel,     {-177,  185,  50,  30}, {206, 199,  50,  30}},

    kTargetBack    = {&kPanel,     { 170, -109,  87,  42}, {110, 175,  87,  41}},
    kOutOfRange    = {&kPanel,     { 173,  -84,  61,  11}, { 94, 231,  61,  10}},
    kTargetName    = {&kNames,     { 173, -101,  64,  11}, {  0,   0,  64,  20}},
    kLockCentre    = {&kLock,      { -18,  -18,  37,  37}, {  2,   7,  38,  36}},
    kMainSight     = {&kLock,      { -10,  -11,  21,  23}, {  0,  47,  18,  17}},
    kSubSight      = {&kLock,      { -10,  -11,  21,  23}, { 42,  41,  22,  23}},
    kLockCorner    = {&kLock,      { -82,  -69,  24,  15}, { 40,  13,  24,  15}},
    kLockTop       = {&kLock,      {  -5,  -71,  10,  13}, { 54,  28,  10,  12}},
    kLockSide      = {&kLock,      { -99,   -5,  16,  11}, { 48,   2,  16,  10}},
    kLockRail      = {&kLock,      { -27,  -25,  27,   6}, {  0,   0,  27,   5}},
    kRingTop       = {&kRing,      {   4, -108,  58,  29}, {  0,   0,  58,  28}},
    kRingSide      = {&kRing,      {  73,  -62,  20,  59}, {  0,  44,  57,  20}, TK_PIECE::TOP_LEFT},
    kRingSlant     = {&kRingMarks, {  61,  -81,  15,  20}, {  0,   0,  16,  19}},
    kRingTopMark   = {&kRingMarks, {  -5, -112,  11,  12}, { 21,   1,  11,  11}},
    kRingSideMark  = {&kRingMarks, { -97,   -5,  12,  11}, { 21,   1,  11,  11}, TK_PIECE::MIRRORED},
    kMessage       = {&kMessages,  { -55,  -56, 128,  11}, {  0,   0, 128,  10}},

    kFaceBasis     = {&kMapPlates, {-256, -154, 117, 21.671875f}, {0, 31, 117, 19}},
    kMapPlate      = {&kMapPlates, {   0,  -22, 128,  29}, {  0,   0, 128,  29}},
    kMapName       = {&kNames,     {  33,  -21,  64,  14}, {  0,   0,  64,  20}},
    kPauseWord     = {&kMapWords,  { 180,  204,  64,  12}, {  0,  24,  64,  11}},
    kPauseFlash    = {&kMapWords,  { 174,  200,  76,  19}, {  0,  37,  76,  18}},
    kAreaWord      = {&kMapWords,  {  -1,  -14,  75,  12}, {  0,  12,  75,  11}},
    kMapWord       = {&kMapWords,  {-232, -212,  72,  12}, {  0,   0,  72,  11}};

// The part of kMapPlate that the name stands on.
inline constexpr TK_RECT kMapLabel = {30, -22, 70, 16};

inline constexpr TK_PIECE kMapDirections[4] = {
    {&kMapWords, {  -6, -212, 12, 12}, { 80, 0, 11, 11}},
    {&kMapWords, { 232,   -6, 12, 12}, { 92, 0, 11, 11}},
    {&kMapWords, {  -6,  200, 12, 12}, {104, 0, 11, 11}},
    {&kMapWords, {-244,   -6, 12, 12}, {116, 0, 11, 11}},
};

// The weapon panel: the main, the fixed and the special weapon.
struct WEAPON_SLOT {
    TK_PIECE waku, circle, caption;
    TK_RECT icon, bullet, pack; // Of a counter, the empty cell before its first digit.
    float bar_x, bar_y;
};
inline constexpr WEAPON_SLOT kWeaponSlots[3] = {
    {{&kPanel, {136, 101, 66, 18}, {190,   0, 66, 17}},
     {&kPanel, { 87, 114, 31, 18}, {225, 153, 31, 17}},
     {&kPanel, { 93, 118, 19, 11}, {199, 245, 19, 10}},
     {105, 103, 32, 16}, {125, 102, 12, 14}, {164, 106, 8, 11}, 138, 98},
    {{&kPanel, { 94, 178, 41, 14}, {215, 106, 41, 13}},
     {&kPanel, { 74, 141, 31, 18}, {225, 153, 31, 17}},
     {&kPanel, { 80, 145, 19, 11}, {218, 245, 19, 10}},
     { 61, 160, 32, 16}, { 85, 161,  8, 11}, { 98, 179, 8, 11}, 79, 174},
    {{&kPanel, {187, 118, 41, 14}, {215, 106, 41, 13}},
     {&kPanel, {110, 132, 31, 18}, {225, 153, 31, 17}},
     {&kPanel, {116, 136, 19, 11}, {237, 245, 18, 10}},
     {132, 120, 32, 16}, {152, 120, 12, 14}, {191, 120, 8, 11}, 179, 136},
};
// clang-format on

constexpr float kRadarX = -182, kRadarY = 145;

// A quarter of the compass tape, from north on.
constexpr TK_PIECE compass_tape(int quarter) {
    return kCompassTape.cell(0, 10 * float(quarter));
}

// The banners above the lock sight, in the order of their sheet.
enum MESSAGE {
    RUNNING,
    WALKING,
    GUARDING,
    NO_SENSOR,
    NO_ARMS,
    NO_SHIELD,
    NO_LEGS,
    OUT_OF_AREA,
    kMessageCount
};
constexpr TK_PIECE message(int number) {
    return kMessage.cell(0, 11 * float(number));
}

// A wingman's name, by the rows JOW, BUQ and ZN.
constexpr TK_PIECE comrade_name(int row) {
    return kComradeName.cell(0, 14 * float(row));
}

constexpr TK_PIECE name_cell(NAME name) {
    return kMapName.cell(float(int(name) % 4 * 64), float(int(name) / 4 * 22));
}

// The speakers' faces, by their number less 1: each is calm (_g), and tense (_b).
inline constexpr const char *kFaces[] = {
    "zud_s_g", "zud_s_b", "wox_s_g", "wox_s_b", "bek_s_g", "bek_s_b", "tiq_s_g",
    "tiq_s_b", "tiq_m_g", "tiq_m_b", "qib_m_g", "qib_m_b", "yov_m_g", "yov_m_b",
    "yig_m_g", "yig_m_b", "dui_s_g", "dui_s_b", "zif_m_g", "zif_m_b",
};

// A number that is no type gives the first one's.
inline const WZ_SHOWN &machine(int type) {
    return GmWzInfo[type >= 0 && type < kWzTypes ? size_t(type) : 0].machine->shown;
}

// The result pages. The extra mode's sheet has the same pieces in the same places, but for the title.
constexpr float kBestColumn = 140; // It lies so far to the right of the present one.
constexpr float kResultRows[] = {-94, -57, -20, 17, 54, 91};
enum { ROW_TIME, ROW_MACHINES, ROW_SHIPS, ROW_OTHERS, ROW_LIFE, ROW_RATE };
constexpr float kCampaignRowsApart = 30;

// clang-format off
inline constexpr TK_PIECE
    kResultTitle   = {&kResult,      {-110, -193, 219, 27}, {  0, 142, 219, 26}},
    kStageNumber   = {&kResult,      {  -8, -193,  17, 27}, {  0, 223,  17, 26}},
    kExtraTitle    = {&kExtraResult, {-123, -193, 247, 27}, {  0, 142, 247, 26}},
    kExtraNumber   = {&kExtraResult, {   3, -193,  22, 27}, {  0, 169,  22, 26}},
    kPresent       = {&kResult,      {  15, -120,  71, 16}, {  0, 126,  71, 16}},
    kBest          = {&kResult,      { 178, -120,  47, 16}, { 72, 126,  47, 16}},
    kNextHint      = {&kResult,      { 176,  183,  50, 16}, {120, 126,  50, 16}},
    kRecordHint    = {&kResult,      {-228,  183, 156, 16}, {100, 196, 156, 16}},
    kPercent       = {&kResult,      {  70,   54,  16, 22}, {141,   1,  16, 22}},
    kMinutesSign   = {&kResult,      {   4,  -94,  13, 22}, {158,   1,  13, 22}},
    kSecondsSign   = {&kResult,      {  45,  -94,  13, 22}, {172,   1,  13, 22}},
    kHyphen        = {&kResult,      {  72,  -20,  14, 22}, {186,   1,  14, 22}},
    kGrade         = {&kResult,      {  49,  138,  21, 27}, {  0,  23,  21, 26}},
    kNoGrade       = {&kResult,      {  49,  138,  21, 27}, {210,  23,  21, 26}},
    kPlus          = {&kResult,      {  70,  138,  11, 11}, {169,  23,  11, 10}},
    kMinus         = {&kResult,      {  70,  138,  11, 11}, {190,  23,  11, 10}},
    kCampaignStage = {&kResult,      {-228, -121,  65, 19}, {191,  88,  65, 18}},
    kCampaignDigit = {&kResult,      {-153, -124,  14, 23}, { 14,   1,  14, 21}},
    kCampaignRank  = {&kResult,      {-228,  160, 236, 19}, {  0, 107, 236, 18}};

inline constexpr TK_PIECE kResultHeadings[5] = {
    {&kResult, {-228, -90,  50, 19}, {110, 69,  50, 19}},
    {&kResult, {-228, -53, 108, 19}, {  0, 50, 108, 19}},
    {&kResult, {-228,  58, 108, 19}, {  0, 69, 108, 19}},
    {&kResult, {-228,  95, 118, 19}, {110, 50, 118, 19}},
    {&kResult, {-228, 146,  54, 19}, {162, 69,  54, 19}},
};
inline constexpr TK_PIECE kResultKinds[3] = {
    {&kResult, {-106, -51, 76, 16}, {  0, 89, 76, 16}},
    {&kResult, { -76, -14, 46, 16}, { 78, 89, 46, 16}},
    {&kResult, { -90,  23, 60, 16}, {126, 89, 60, 16}},
};
inline constexpr TK_PIECE kCampaignTitle[2] = {
    {&kResult, {-159, -193, 214, 27}, {0, 169, 214, 26}},
    {&kResult, {  62, -193,  99, 27}, {0, 196,  99, 26}},
};
inline constexpr TK_PIECE kChoices[2] = {
    {&kNextStage, {-128, -64, 256, 32}, {0, 0, 256, 32}},
    {&kToTitle,   {-128,  32, 256, 32}, {0, 0, 256, 32}},
};
// clang-format on

// The letter of a rank from 1 to 24. Three ranks share one, and the best comes first on the sheet.
constexpr TK_PIECE grade(int rank) {
    return rank < 1 || rank > 24 ? kNoGrade : kGrade.cell(float(21 * (7 - (rank - 1) / 3)), 0);
}

// The number in a page's title, counted from 0 in the story and again in the extra mode.
constexpr TK_PIECE title_number(const TK_PIECE &first, int index) {
    return first.cell(first.cut.w * float(index), 0);
}

// One of the three plates that name the player's machine in the extra mode. Each machine has a sheet of its
// own, under the key in its row.
inline constexpr TK_SHEET kNamePlates = {"name_qv34", 128, 64};
constexpr TK_PIECE name_plate(int i) {
    return {&kNamePlates, {-135 + 120 * float(i), -151, 120, 16}, {0, 16 * float(i), 120, 15}};
}

// The continue screen's models have their colours in their corners, and this plain picture.
inline constexpr TK_SHEET kPlain = {"cnt_plain", 8, 8};

} // namespace tk
