// The numbers by which machines are known, and what the display calls them and all others.
#pragma once
#include <cstdint>

// The low byte of a unit type's `wzid`. There is no model 5.
// clang-format off
enum WZ_MODEL {
    WZM_TAV, WZM_JOW, WZM_BUQ, WZM_YW2, WZM_YUB, WZM_PUX = 6, WZM_VEQ, WZM_KUX, WZM_FIK, WZM_WUF, WZM_JIP,
    WZM_QOV, WZM_HEB, WZM_YW1, WZM_ZN, WZM_QU1, WZM_HUW, WZM_XO1, WZM_JE2, WZM_YAZ, WZM_DWI, kWzModels
};
constexpr int kMachines = kWzModels - 1;

// In the extra mode, QUIR's eight first. These are also the bits of the licences.
enum EXTRA_UNIT {
    EX_ZN, EX_BUQ, EX_JOW, EX_TAV, EX_JE2, EX_HUW, EX_XO1, EX_QU1,
    EX_YW2, EX_VEQ, EX_KUX, EX_FIK, EX_WUF, EX_QOV, EX_YW1, EX_YUB, EX_JIP, EX_PUX, EX_DWI, EX_HEB, EX_YAZ,
    kExtraUnits
};

// In the gallery, as bits of the save's wz_view_flg.
enum : uint64_t {
    VIEW_TAV = 1 << 0,  VIEW_BUQ = 1 << 1,  VIEW_JOW = 1 << 2,  VIEW_ZN = 1 << 3,   VIEW_JE2 = 1 << 4,
    VIEW_HUW = 1 << 5,  VIEW_XO1 = 1 << 6,  VIEW_QU1 = 1 << 7,  VIEW_YW1 = 1 << 8,  VIEW_YW2 = 1 << 9,
    VIEW_YUB = 1 << 10, VIEW_PUX = 1 << 11, VIEW_VEQ = 1 << 12, VIEW_KUX = 1 << 13, VIEW_FIK = 1 << 14,
    VIEW_WUF = 1 << 15, VIEW_JIP = 1 << 16, VIEW_QOV = 1 << 17, VIEW_HEB = 1 << 18, VIEW_DWI = 1 << 19,
    VIEW_YAZ = 1 << 20,
};
// clang-format on

// The cells of the sheet of names, four to a row, and after them the names that depend on the player's side.
// clang-format off
enum class NAME {
    unknown, friendry, tav_st,  jow_st,
    buq_st,  vk_st,    zn_st,   vix_st,
    yix_st,  kwo_st,   yw1_st,  yw2_st,
    yub_st,  pux_st,   toz_st,  kux_st,
    fik_st,  qov_st,   wuf_st,  jip_st,
    heb_st,  kib_st,   vok_st,  huv_st,
    sov_st,  vux_st,   spare,   yoz_st,
    je2_st,  huw_st,   qu1_st,  xo1_st,
    veq_st,  dwi_st,   yaz_st,  rux_st,
    target,  c108_st,  c109_st, enemy,
    defend,

    vure, vorx,         // A unit of QUIR or of VORX: friendly or an enemy.
    vure_def, vorx_def, // An object of theirs: to be defended, or a target.
    pelvoro,            // VORX's tank, which only its enemies call by its name.
};
// clang-format on
