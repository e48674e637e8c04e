// The weapons of close combat: what each does in each action, and where it sits on its machine.
#include "prg/gm/weapon/gmkmelee.h"
#include <algorithm>

namespace {

constexpr int no = -1; // it doesn't strike
constexpr int on = -1; // it strikes on to the action's end

struct BLOW {
    WZ_BLOW action;
    int pow, pow_accm, hitstart, hitend;
};
constexpr MELEE_BLOWS only(std::initializer_list<BLOW> some) {
    MELEE_BLOWS all{};
    for (int action = 0; action < kWzBlows; action++)
        all.pow[action] = all.pow_accm[action] = all.hitstart[action] = all.hitend[action] = no;
    for (const BLOW &blow : some) {
        all.pow[blow.action] = blow.pow;
        all.pow_accm[blow.action] = blow.pow_accm;
        all.hitstart[blow.action] = blow.hitstart;
        all.hitend[blow.action] = blow.hitend;
    }
    return all;
}

// clang-format off
// The rows are damage, stagger, and the start and end of the window.
//  plain   --- chain ---    --------------------- dash --------------------    -- jump --   dash coun- anti-
//            1     2     3     V     H  stab     L    L2     R    R2     1     2     U   ter   air
constexpr MELEE_BLOWS eff_bsb_tav = {
    { 550,  440,  520,  600,  610,  640, 1100,  650,  710,  650,  710,  370, 1250, 1480,  790,  900},
    { 500,  400,  475,  550,  560,  580, 1000,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  12,   18,    8,    8,   17,   15,   15,    9,    5,    9,    7,    9,   10,    0,   13,   15},
    {  18,   24,   14,   14,   20,   20,   20,   15,   10,   15,   10,   15,   on,   on,   17,   20}};
constexpr MELEE_BLOWS eff_bsb_zn_ = {
    { 460,  370,  440,  510,  520,  550,  940,  560,  600,  560,  600,  320, 1060, 1250,  670,  760},
    { 420,  335,  400,  460,  470,  500,  850,  505,  545,  505,  545,  285,  960, 1135,  610,  690},
    {  13,   18,    8,    8,   17,   16,   15,    9,    1,    9,    7,   10,   10,    0,   15,   20},
    {  20,   24,   14,   14,   20,   20,   20,   16,   10,   15,   10,   15,   on,   on,   20,   25}};
constexpr MELEE_BLOWS eff_bsb_huw = {
    { 490,  400,  460,  530,  550,  570,  980,  580,  630,  580,  630,  340, 1120, 1300,  710,  810},
    { 450,  360,  430,  500,  500,  530,  900,  540,  585,  540,  585,  310, 1035, 1215,  650,  740},
    {  12,   18,    8,    8,   17,   15,   15,    9,    5,    9,    7,    8,   10,    0,   17,   18},
    {  16,   22,   14,   14,   20,   20,   20,   15,   10,   15,   10,   15,   on,   on,   23,   23}};
constexpr MELEE_BLOWS eff_bsb_qu1 = {
    { 560,  450,  530,  610,  630,  660, 1130,  670,  730,  670,  730,  380, 1290, 1510,  810,  920},
    { 520,  415,  500,  570,  580,  610, 1050,  625,  675,  625,  675,  355, 1200, 1400,  750,  860},
    {  15,   18,    8,    8,   15,   15,   14,    7,    1,    7,    7,    7,   10,    0,   12,   14},
    {  19,   24,   14,   14,   20,   20,   20,   13,   10,   14,   10,   15,   on,   on,   17,   19}};
constexpr MELEE_BLOWS eff_bsb_xo1 = {
    { 520,  420,  500,  580,  580,  610, 1040,  630,  680,  630,  680,  360, 1200, 1400,  750,  860},
    { 500,  400,  475,  550,  560,  580, 1000,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  13,   18,    8,    8,   17,   15,   15,    9,    5,    8,    7,    9,   10,    0,   15,   16},
    {  17,   22,   14,   12,   20,   19,   21,   15,   10,   15,   12,   16,   on,   on,   20,   21}};
constexpr MELEE_BLOWS eff_bsb_je2 = {
    { 460,  370,  400,  510,  520,  550,  940,  560,  600,  560,  600,  320, 1060, 1250,  670,  760},
    { 500,  400,  475,  550,  560,  580, 1000,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  12,   17,    9,    7,   18,   15,   16,    9,    6,    9,    7,    9,   10,    0,   21,   21},
    {  17,   21,   17,   13,   21,   19,   23,   15,   11,   16,   13,   15,   on,   on,   27,   26}};
constexpr MELEE_BLOWS eff_bsb_yaz = {
    { 640,  510,  600,  700,  710,  750,   no,  690,  750,  690,  750,  400, 1330, 1560,  440,  950},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  12,   18,    8,    7,   17,   15,   no,    8,    5,    9,    7,    8,   10,    0,   14,   14},
    {  18,   22,   15,   13,   20,   23,   no,   14,   10,   15,   11,   14,   on,   on,   18,   21}};

constexpr MELEE_BLOWS eff_htw_yw2 = {
    { 330,  260,  310,  360,  380,  380,   no,  390,  420,  390,  420,  220,  810,  810,  480,   no},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,   no},
    {  12,   20,    9,    9,   19,   17,   no,   11,    4,   10,    6,    8,   10,   10,   24,   no},
    {  16,   24,   15,   14,   25,   22,   no,   17,   10,   17,   10,   14,   on,   on,   30,   no}};
constexpr MELEE_BLOWS eff_htw_yub = {
    { 330,  260,  310,  360,  410,  410,   no,  390,  420,  390,  420,  220,  970,  970,  480,   no},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,   no},
    {  11,   19,    9,    9,   19,   18,   no,   11,    4,   10,    6,    8,   10,   10,   24,   no},
    {  16,   25,   15,   16,   25,   23,   no,   17,    9,   17,   10,   14,   on,   on,   30,   no}};
constexpr MELEE_BLOWS eff_htw_yw1 = {
    { 330,  260,  310,  360,  360,  360,   no,  380,  420,  380,  420,  220,  810,  810,  480,   no},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,   no},
    {  11,   19,    9,    9,   19,   18,   no,   11,    4,   10,    6,    8,   10,   10,   24,   no},
    {  16,   25,   15,   16,   25,   23,   no,   17,    9,   17,   10,   14,   on,   on,   29,   no}};
constexpr MELEE_BLOWS eff_htw_pux = {
    { 330,  260,  310,  360,  390,  390,   no,  390,  420,  390,  420,  220,  870,  870,  480,   no},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,   no},
    {  11,   19,    9,    9,   19,   18,   no,   11,    4,   10,    6,    8,   10,   10,   24,   no},
    {  16,   25,   15,   16,   25,   23,   no,   17,    9,   17,   10,   14,   on,   on,   29,   no}};
constexpr MELEE_BLOWS eff_htw_veq = {
    { 520,  400,  520,  710,  680,  630,   no,  680,  680,  680,  680,  400, 1380, 1450,  780,  860},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  12,   17,    9,    8,   18,   17,   no,   10,    5,    9,    7,    8,   10,   10,   15,   no},
    {  18,   22,   15,   13,   25,   22,   no,   16,    9,   15,   11,   14,   on,   on,   19,   on}};
constexpr MELEE_BLOWS eff_htw_kux = {
    { 520,  440,  570,  680,  630,  630,   no,  570,  630,  570,  630,  360, 1350, 1410,  750,  780},
    { 500,  400,  475,  550,  560,  580,   no,  600,  650,  600,  650,  390, 1150, 1350,  725,  825},
    {  16,   18,   11,    7,   20,   20,   no,    5,   10,    6,   16,    8,   17,   10,    9,   29},
    {  21,   23,   20,   16,   24,   25,   no,   31,   16,   26,   21,   15,   on,   on,   32,   33}};

constexpr MELEE_BLOWS eff_arm_jow_r = {
    { 350,  280,   no,  380,  390,  410,   no,  350,   no,   no,   no,   no,  690,  690,   no,   no},
    { 500,  400,   no,  550,  560,  580,   no,  600,   no,   no,   no,   no, 1150, 1350,   no,   no},
    {   9,   10,   no,    9,   15,   15,   no,   15,   no,   no,   no,   no,   17,   17,   no,   no},
    {  16,   24,   no,   15,   25,   22,   no,   30,   no,   no,   no,   no,   on,   on,   no,   no}};
constexpr MELEE_BLOWS eff_arm_jow_l = {
    { 350,   no,  330,   no,   no,   no,   no,   no,   no,  350,   no,   no,   no,   no,   no,   no},
    { 500,   no,  285,   no,   no,   no,   no,   no,   no,  600,   no,   no,   no,   no,   no,   no},
    {   9,   no,   10,   no,   no,   no,   no,   no,   no,   15,   no,   no,   no,   no,   no,   no},
    {  16,   no,   15,   no,   no,   no,   no,   no,   no,   26,   no,   no,   no,   no,   no,   no}};
constexpr MELEE_BLOWS eff_arm_jow_rfoot = {
    {  no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   no,  230,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   no,  390,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   11,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   no,   17,   no,   no,   no,   no}};
constexpr MELEE_BLOWS eff_arm_jow_knee = {
    {  no,   no,   no,   no,   no,   no,   no,   no,  410,   no,  410,   no,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,  330,   no,  410,   no,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,    5,   no,    5,   no,   no,   no,   no,   no},
    {  no,   no,   no,   no,   no,   no,   no,   no,   16,   no,   16,   no,   no,   no,   no,   no}};
constexpr MELEE_BLOWS eff_arm_fik_r = {
    { 440,  530,   no,  660,   no,  610,  710,  530,   no,   no,  610,  370,  660,  660,  180,   no},
    { 500,  400,   no,  550,   no,  580, 1000,  600,   no,   no,  650,  390, 1150, 1350,  725,   no},
    {  16,   15,   no,    8,   no,   30,   33,   15,   no,   no,   14,   12,   11,   11,   13,   no},
    {  22,   25,   no,   18,   no,   38,   41,   27,   no,   no,   27,   20,   on,   on,   20,   no}};
constexpr MELEE_BLOWS eff_arm_fik_l = {
    {  no,   no,  570,   no,   no,   no,   no,   no,  610,  530,   no,  370,  660,  660,  180,   no},
    {  no,   no,  475,   no,   no,   no,   no,   no,  650,  600,   no,  390, 1150, 1350,  725,   no},
    {  no,   no,    6,   no,   no,   no,   no,   no,   23,   14,   no,   25,   11,   11,   13,   no},
    {  no,   no,   15,   no,   no,   no,   no,   no,   33,   27,   no,   41,   on,   on,   20,   no}};
constexpr MELEE_BLOWS eff_arm_wuf_r = {
    { 410,  330,   no,  450,   no,   no,  970,  450,   no,   no,  490,  280,  930,   no,   no,  670},
    { 500,  400,   no,  550,   no,   no, 1000,  600,   no,   no,  650,  390, 1150,   no,   no,  825},
    {  10,   14,   no,    8,   no,   no,   16,   13,   no,   no,   17,   10,   21,   no,   no,   14},
    {  15,   30,   no,   13,   no,   no,   23,   22,   no,   no,   24,   21,   on,   no,   no,   34}};
constexpr MELEE_BLOWS eff_arm_wuf_l = {
    {  no,   no,  380,   no,   no,   no,   no,   no,  490,  450,   no,   no,   no,  930,   no,   no},
    {  no,   no,  475,   no,   no,   no,   no,   no,  650,  600,   no,   no,   no, 1350,   no,   no},
    {  no,   no,   10,   no,   no,   no,   no,   no,   16,    6,   no,   no,   no,   21,   no,   no},
    {  no,   no,   18,   no,   no,   no,   no,   no,   20,   20,   no,   no,   no,   on,   no,   no}};
constexpr MELEE_BLOWS eff_arm_jip_r = {
    { 410,  330,   no,  450,   no,   no, 1010,  490,   no,   no,  530,  280,  970,   no,   no,  670},
    { 500,  400,   no,  550,   no,   no, 1000,  600,   no,   no,  650,  390, 1150,   no,   no,  825},
    {  10,   14,   no,    8,   no,   no,   16,   13,   no,   no,   17,   10,   21,   no,   no,   14},
    {  15,   30,   no,   13,   no,   no,   23,   22,   no,   no,   24,   21,   on,   no,   no,   34}};
constexpr MELEE_BLOWS eff_arm_jip_l = {
    {  no,   no,  380,   no,   no,   no,   no,   no,  530,  490,   no,   no,   no,  970,   no,   no},
    {  no,   no,  475,   no,   no,   no,   no,   no,  650,  600,   no,   no,   no, 1350,   no,   no},
    {  no,   no,   10,   no,   no,   no,   no,   no,   16,    6,   no,   no,   no,   21,   no,   no},
    {  no,   no,   18,   no,   no,   no,   no,   no,   20,   20,   no,   no,   no,   on,   no,   no}};
constexpr MELEE_BLOWS eff_arm_dwi_r = {
    { 400,  400,   no,  200,   no,   no,   no,  430,   no,   no,  510,  190,  490,  490,  400,   no},
    { 500,  400,   no,  550,   no,   no,   no,  600,   no,   no,  650,  390, 1150, 1350,  725,   no},
    {  16,   16,   no,   18,   no,   no,   no,    7,   no,   no,    4,   16,   20,   20,   10,   no},
    {  24,   24,   no,   23,   no,   no,   no,   30,   no,   no,   12,   21,   on,   on,   24,   no}};
constexpr MELEE_BLOWS eff_arm_dwi_l = {
    { 400,   no,  400,  200,   no,   no,   no,   no,  510,  430,   no,  190,  490,  490,  400,   no},
    { 500,   no,  475,  550,   no,   no,   no,   no,  650,  600,   no,  390, 1150, 1350,  725,   no},
    {  10,   no,   10,   19,   no,   no,   no,   no,    4,    4,   no,   36,   20,   20,   37,   no},
    {  20,   no,   17,   24,   no,   no,   no,   no,   17,   32,   no,   50,   on,   on,   33,   no}};
constexpr MELEE_BLOWS eff_arm_qov_r = {
    { 460,  460,   no,  690,   no, 1020, 1250,  580,   no,   no,  600,  530, 1060, 1060, 1150,  810},
    { 500,  400,   no,  550,   no,  580, 1000,  600,   no,   no,  650,  390, 1150, 1350,  725,  825},
    {  11,   17,   no,    9,   no,   17,   22,    7,   no,   no,   18,   10,   22,   22,   27,   14},
    {  20,   30,   no,   13,   no,   23,   36,   20,   no,   no,   24,   26,   on,   on,   34,   34}};
constexpr MELEE_BLOWS eff_arm_qov_l = {
    {  no,   no,  460,   no,   no,   no,   no,   no,  570,  530,   no,   no,   no,   no,   no,   no},
    {  no,   no,  475,   no,   no,   no,   no,   no,  540,  600,   no,   no,   no,   no,   no,   no},
    {  no,   no,   10,   no,   no,   no,   no,   no,   14,    5,   no,   no,   no,   no,   no,   no},
    {  no,   no,   20,   no,   no,   no,   no,   no,   19,   20,   no,   no,   no,   no,   no,   no}};

constexpr MELEE_BLOWS eff_tcl_yw2 = only({{kBlowDashStab, 440, 585, 8, 26}, {kBlowAntiAir, 410, 450, 10, 36}});
constexpr MELEE_BLOWS eff_tcl_yub = only({{kBlowDashStab, 490, 645, 8, 26}, {kBlowAntiAir, 440, 530, 10, 36}});
constexpr MELEE_BLOWS eff_tcl_pux = only({{kBlowDashStab, 400, 630, 8, 26}, {kBlowAntiAir, 450, 530, 10, 36}});
constexpr MELEE_BLOWS eff_tcl_yw1 = only({{kBlowDashStab, 410, 600, 8, 26}, {kBlowAntiAir, 370, 450, 10, 36}});
constexpr MELEE_BLOWS eff_tcl_kux = only({{kBlowDashStab, 450, 410, 8, 34}});
constexpr MELEE_BLOWS eff_tcl_veq = only({{kBlowDashStab, 430, 425, 5, 22}});
constexpr MELEE_BLOWS eff_tcl_jow = only({{kBlowDashStab, 460, 550, 6, 20}});
constexpr MELEE_BLOWS eff_tcl_dwi = only({{kBlowDashV, 440, 450, 6, 20}, {kBlowDashH, 460, 470, 11, 30},
                                          {kBlowDashStab, 520, 530, 15, 32}, {kBlowAntiAir, 510, 520, 2, 26}});
constexpr MELEE_BLOWS eff_tcl_wuf = only({{kBlowDashV, 450, 425, 4, 20}, {kBlowDashH, 480, 445, 3, 21}});
constexpr MELEE_BLOWS eff_tcl_jip = only({{kBlowDashV, 450, 450, 4, 20}, {kBlowDashH, 480, 470, 3, 21}});
constexpr MELEE_BLOWS eff_tcl_fik = only({{kBlowDashV, 490, 615, 4, 30}, {kBlowCounter, 140, 280, 10, 30},
                                          {kBlowAntiAir, 530, 660, 10, 30}});
constexpr MELEE_BLOWS eff_tcl_buq_front = only({{kBlowDashV, 300, 530, 12, 40}, {kBlowDashH, 350, 550, 16, 46},
                                                {kBlowDashStab, 440, 950, 24, 64}});
constexpr MELEE_BLOWS eff_tcl_buq_press = only({{kBlowJump2, 720, 1280, 1, on}, {kBlowDashU, 720, 1280, 1, on}});
constexpr MELEE_BLOWS eff_tcl_qov = only({{kBlowDashV, 520, 500, 4, 20}});
constexpr MELEE_BLOWS eff_tcl_heb_front = only({{kBlowCont1, 350, 360, 14, 26}, {kBlowCont2, 420, 430, 6, 16},
                                                {kBlowCont3, 490, 500, 6, 16}, {kBlowDashV, 530, 505, 6, 42},
                                                {kBlowDashH, 580, 585, 6, 42}, {kBlowDashStab, 660, 910, 9, 54}});
constexpr MELEE_BLOWS eff_tcl_heb_press = only({{kBlowJump2, 1380, 1450, 1, on}, {kBlowDashU, 1380, 1450, 1, on}});
constexpr MELEE_BLOWS eff_tcl_yaz = only({{kBlowDashStab, 490, 470, 4, 16}, {kBlowCounter, 520, 580, 4, 16}});
// clang-format on

// ---- blades, along -z of the hand ----

constexpr _MK_EFF_MELEE_PRIM blade(MK_KIND effect, int kind, WZ_MODEL model, const MELEE_BLOWS &blows,
                                   int hand, const VECTOR &hilt, float reach, const MELEE_TRAIL &trail,
                                   const MELEE_BLADE &look) {
    return {effect,     kind,  model, &blows, hand, hilt, -1, {hilt.x, hilt.y, hilt.z - reach},
            kLimbRight, false, trail, look};
}

constexpr _MK_PLGT_STAT light(const VECTOR &pos, const VECTOR &col = {2, 1.6, 1.6}) {
    return {pos, col, 50, 1};
}

// KEPT: only the lower 60 % of a saber strikes.
constexpr float kSaberLength = 144, kSaberReach = 86.4, kHeatReach = 144;
constexpr MELEE_BLADE kSaber{MODEL_SABER, light({0, 0, -100})};
constexpr MELEE_BLADE kTavSaber{
    .pxh = MODEL_SABER, .plgt_stat = kSaber.plgt_stat, .retract = {-0.1, -0.1, -0.2}};
constexpr MELEE_BLADE kYazSaber{MODEL_SABER, light({0, 0, -100}, {2, 2, 1.6}), {0.6, 1, 0.2, 1}};

constexpr _MK_EFF_MELEE_PRIM saber(int kind, WZ_MODEL model, const MELEE_BLOWS &blows, int hand,
                                   const VECTOR &hilt, const MELEE_BLADE &look = kSaber,
                                   const VECTOR &trail = {100, 0, 100, 120}) {
    return blade(EFF_BEAM_SABER, kind, model, blows, hand, hilt, kSaberReach,
                 {48, {0, 0, -kSaberLength}, {}, trail}, look);
}

constexpr VECTOR kOrange{128, 77, 26, 128}, kRed{154, 51, 26, 128};

constexpr _MK_EFF_MELEE_PRIM axe(int kind, WZ_MODEL model, const MELEE_BLOWS &blows, int hand,
                                 const VECTOR &trail) {
    return blade(EFF_HEAT_WEAPON, kind, model, blows, hand, {}, kHeatReach,
                 {48, {0, 24, -68}, {0, 10, -12}, trail}, {MODEL_HEAT_AXE, light({0, 20, -60})});
}
constexpr _MK_EFF_MELEE_PRIM sword(int kind, WZ_MODEL model, const MELEE_BLOWS &blows, int hand, int glow,
                                   const VECTOR &tip, const VECTOR &foot) {
    return blade(EFF_HEAT_WEAPON, kind, model, blows, hand, {}, kHeatReach, {48, tip, foot, kRed},
                 {glow, light({0, 0, -100})});
}

// ---- limbs and bodies ----

constexpr MELEE_TRAIL kFist{}; // without a trail, its hit is a punch
constexpr MELEE_TRAIL kClaw{48, {}, {0, -36, 0}, {128, 102, 64, 128}};
constexpr MELEE_TRAIL kTalons{18, {}, {0, -36, 0}, {128, 102, 64, 51}, 4};

struct SIDE {
    uint8_t walk, run;
};
constexpr SIDE kLeading{kGoingAnywhere, kGoingAnywhere & ~kGoingRight}, kTrailing{0, kGoingRight}, kNever{};
constexpr SIDE kFikLeading{kGoingAnywhere & ~kGoingBack, kLeading.run};
constexpr SIDE kDwiLeading{kGoingAnywhere & ~kGoingLeft, kGoingAnywhere};
constexpr SIDE kDwiTrailing{kGoingLeft | kGoingRight, kGoingRight};

constexpr _MK_EFF_MELEE_PRIM limb(int kind, WZ_MODEL model, const MELEE_BLOWS &blows, WZ_LIMB limb, int joint,
                                  int root, const VECTOR &hitofs, const VECTOR &place,
                                  const MELEE_TRAIL &trail, SIDE side) {
    return {EFF_ARM_ATTACK, kind, model,       &blows, joint, place,     root,
            hitofs,         limb, !trail.ndiv, trail,  {},    side.walk, side.run};
}

constexpr _MK_EFF_MELEE_PRIM tackle(int kind, WZ_MODEL model, const MELEE_BLOWS &blows, int top, int root,
                                    const VECTOR &hitofs) {
    return {EFF_TACKLE, kind, model, &blows, top, {}, root, hitofs, kLimbBody, true};
}

// clang-format off
constexpr _MK_EFF_MELEE_PRIM kRows[] = {
    //    id            machine  blows        hand hilt
    saber(ML_TAV_SABER, WZM_TAV, eff_bsb_tav, 15, {2.3, 3.4, -0.3}, kTavSaber),
    saber(ML_ZN_SABER,  WZM_ZN,  eff_bsb_zn_, 16, {2.6, 3.2, -0.3}),
    saber(ML_HUW_SABER, WZM_HUW, eff_bsb_huw, 15, {3.3, 3.9, -0.3}),
    saber(ML_QU1_SABER, WZM_QU1, eff_bsb_qu1, 15, {3.9, 4.3, 1.4}),
    saber(ML_XO1_SABER, WZM_XO1, eff_bsb_xo1, 15, {1.9, 4.3, 0.1}),
    saber(ML_JE2_SABER, WZM_JE2, eff_bsb_je2, 33, {1.3, 2.7, 2.1}),
    saber(ML_YAZ_SABER, WZM_YAZ, eff_bsb_yaz, 30, {2.6, 6.4, -1}, kYazSaber, {100, 80, 0, 120}),

    axe(  ML_YW2_HEAT,  WZM_YW2, eff_htw_yw2, 48, kOrange),
    axe(  ML_YUB_HEAT,  WZM_YUB, eff_htw_yub, 48, kRed),
    axe(  ML_YW1_HEAT,  WZM_YW1, eff_htw_yw1, 34, kOrange),
    axe(  ML_PUX_HEAT,  WZM_PUX, eff_htw_pux, 48, kOrange),
    sword(ML_VEQ_HEAT,  WZM_VEQ, eff_htw_veq, 15, MODEL_HEAT_SWORD, {2.6, -10, -144}, {2.6, 18.1, -17.9}),
    sword(ML_KUX_HEAT,  WZM_KUX, eff_htw_kux, 34, MODEL_HEAT_ROD,   {3, 5.1, -154},   {3, 5.1, -12.9}),

    //   id            machine  blows              limb        joint root strikes with   trail's head
    limb(ML_JOW_RIGHT, WZM_JOW, eff_arm_jow_r,     kLimbRight, 34, 24, {0, 48, 16},   {},                 kFist,   kLeading),
    limb(ML_JOW_LEFT,  WZM_JOW, eff_arm_jow_l,     kLimbLeft,  47, 37, {0, 48, 16},   {},                 kFist,   kTrailing),
    limb(ML_JOW_FOOT,  WZM_JOW, eff_arm_jow_rfoot, kLimbFoot,  13, 1,  {0, -5, -36},  {},                 kFist,   kNever),
    limb(ML_JOW_KNEE,  WZM_JOW, eff_arm_jow_knee,  kLimbFoot,  22, 1,  {0, -16, -96}, {},                 kFist,   kNever),
    limb(ML_FIK_RIGHT, WZM_FIK, eff_arm_fik_r,     kLimbRight, 16, 6,  {0, 24, 0},    {10.5, 57.9, -9.6}, kTalons, kFikLeading),
    limb(ML_FIK_LEFT,  WZM_FIK, eff_arm_fik_l,     kLimbLeft,  38, 28, {0, 24, 0},    {-16, 55.5, -4.9},  kTalons, kTrailing),
    limb(ML_WUF_RIGHT, WZM_WUF, eff_arm_wuf_r,     kLimbRight, 12, 5,  {0, 59.6, 0},  {0, 59.6, 0},       kClaw,   kLeading),
    limb(ML_WUF_LEFT,  WZM_WUF, eff_arm_wuf_l,     kLimbLeft,  28, 21, {0, 59.6, 0},  {0, 59.6, 0},       kClaw,   kTrailing),
    limb(ML_JIP_RIGHT, WZM_JIP, eff_arm_jip_r,     kLimbRight, 12, 38, {0, 59.6, 0},  {0, 59.6, 0},       kClaw,   kLeading),
    limb(ML_JIP_LEFT,  WZM_JIP, eff_arm_jip_l,     kLimbLeft,  28, 52, {0, 59.6, 0},  {0, 59.6, 0},       kClaw,   kTrailing),
    limb(ML_DWI_RIGHT, WZM_DWI, eff_arm_dwi_r,     kLimbRight, 49, 39, {0, 32, 0},    {0, 82.6, 0},       kClaw,   kDwiLeading),
    limb(ML_DWI_LEFT,  WZM_DWI, eff_arm_dwi_l,     kLimbLeft,  74, 64, {0, 0, 0},     {0, 82.6, 0},       kClaw,   kDwiTrailing),
    limb(ML_QOV_RIGHT, WZM_QOV, eff_arm_qov_r,     kLimbRight, 19, 6,  {0, 32, 0},    {0, 65.9, 0},       kClaw,   kLeading),
    limb(ML_QOV_LEFT,  WZM_QOV, eff_arm_qov_l,     kLimbLeft,  39, 30, {0, 32, 0},    {0, 48, 0},         kFist,   kTrailing),

    //     id             machine  blows              top root strikes with
    tackle(ML_YW2_TACKLE, WZM_YW2, eff_tcl_yw2,       52, 38, {60, -48, 0}),
    tackle(ML_YUB_TACKLE, WZM_YUB, eff_tcl_yub,       52, 38, {60, -48, 0}),
    tackle(ML_PUX_TACKLE, WZM_PUX, eff_tcl_pux,       52, 38, {60, -48, 0}),
    tackle(ML_YW1_TACKLE, WZM_YW1, eff_tcl_yw1,       38, 24, {60, -48, 0}),
    tackle(ML_KUX_TACKLE, WZM_KUX, eff_tcl_kux,       37, 24, {32.9, -7.2, -29.1}),
    tackle(ML_VEQ_TACKLE, WZM_VEQ, eff_tcl_veq,       18, 6,  {-60.1, -26.3, -61.8}),
    tackle(ML_JOW_TACKLE, WZM_JOW, eff_tcl_jow,       24, 37, {-100, 0, 0}),
    tackle(ML_DWI_TACKLE, WZM_DWI, eff_tcl_dwi,       38, 38, {0, -100, 0}),
    tackle(ML_WUF_TACKLE, WZM_WUF, eff_tcl_wuf,       4,  4,  {0, -100, 0}),
    tackle(ML_JIP_TACKLE, WZM_JIP, eff_tcl_jip,       4,  4,  {0, -100, 0}),
    tackle(ML_FIK_TACKLE, WZM_FIK, eff_tcl_fik,       4,  4,  {0, -64.2, -30.6}),
    tackle(ML_QOV_TACKLE, WZM_QOV, eff_tcl_qov,       4,  4,  {0, -120, -10}),
    tackle(ML_YAZ_TACKLE, WZM_YAZ, eff_tcl_yaz,       33, 20, {60, -30, 0}),
    tackle(ML_BUQ_RAM,    WZM_BUQ, eff_tcl_buq_front, 31, 31, {0, -40, -100}),
    tackle(ML_BUQ_PRESS,  WZM_BUQ, eff_tcl_buq_press, 3,  31, {0, 20, -60}),
    tackle(ML_HEB_RAM,    WZM_HEB, eff_tcl_heb_front, 34, 34, {0, 0, -175}),
    tackle(ML_HEB_PRESS,  WZM_HEB, eff_tcl_heb_press, 72, 34, {0, 60, -40}),
};
// clang-format on

} // namespace

const std::span<const _MK_EFF_MELEE_PRIM> kMeleeWeapons = kRows;

// An arm lands soon after its window has opened, but leaves itself time to wind up. A machine that throws
// itself at the enemy flies for as long as that may take.
static int landing(const MELEE_WINDOW &window) {
    constexpr int kWindUp = 10, kCharge = 16, kWithoutEnd = 14;
    const int start = std::max(window.start, 0), length = window.end - start;
    if (window.end < 0)
        return kWithoutEnd;
    if (window.limb == kLimbBody)
        return std::min(window.end - 2, start + kCharge);
    return std::max(start + std::clamp(length / 3, 1, 3), std::min(kWindUp, window.end - 1));
}

MELEE_WINDOW GmkGetMeleeWindow(const WZ_MACHINE &machine, int action) {
    MELEE_WINDOW best;
    for (const auto &prim : kMeleeWeapons)
        if (const MELEE_BLOWS &blows = *prim.blows;
            prim.model == machine.model && blows.pow[action] > best.pow &&
            (prim.limb != kLimbBody || best.pow < 0 || best.limb == kLimbBody))
            best = {blows.pow[action], blows.hitstart[action], blows.hitend[action], 0, prim.limb};
    best.lands = landing(best);
    return best;
}
