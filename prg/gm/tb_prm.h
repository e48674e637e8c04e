// How strong the player's unit is in extra mode, by its number there.
#pragma once
#include <cstdint>

constexpr int kExtraUnits = 21;

// These numbers are also the bits of the licences.
// clang-format off
enum EXTRA_UNIT {
    EX_ZN, EX_BUQ, EX_JOW, EX_TAV, EX_JE2, EX_HUW, EX_XO1, EX_QU1,
    EX_YW2, EX_VEQ, EX_KUX, EX_FIK, EX_WUF, EX_QOV, EX_YW1, EX_YUB, EX_JIP, EX_PUX, EX_DWI, EX_HEB, EX_YAZ,
};
// clang-format on

struct TB_PRM {
    int16_t rank;      // 0 for the best machines, of which the missions ask more
    int16_t liferate;  // tenths of its type's life
    int16_t hprate[4]; // and of the durability of its parts
};

inline constexpr TB_PRM tb_prm[kExtraUnits] = {
    {1, 15, {15, 15, 15, 20}}, // ZN
    {1, 10, {10, 15, 10, 10}}, // BUQ
    {1, 10, {10, 15, 10, 10}}, // JOW
    {0, 10, {10, 10, 10, 10}}, // TAV
    {1, 15, {15, 15, 15, 20}}, // JE2
    {0, 15, {15, 15, 15, 20}}, // HUW
    {1, 15, {15, 15, 15, 20}}, // XO1
    {0, 10, {10, 10, 10, 10}}, // QU1
    {1, 20, {20, 20, 20, 30}}, // YW2
    {1, 15, {15, 15, 15, 30}}, // VEQ
    {1, 15, {15, 30, 15, 15}}, // KUX
    {1, 15, {15, 30, 15, 15}}, // FIK
    {1, 15, {15, 30, 15, 15}}, // WUF
    {1, 15, {15, 30, 15, 15}}, // QOV
    {1, 20, {20, 20, 20, 30}}, // YW1
    {1, 20, {20, 20, 20, 30}}, // YUB
    {1, 20, {20, 30, 20, 20}}, // JIP
    {1, 20, {20, 20, 20, 30}}, // PUX
    {1, 15, {15, 30, 15, 15}}, // DWI
    {1, 15, {15, 30, 15, 15}}, // HEB
    {0, 15, {15, 30, 15, 15}}, // YAZ
};

constexpr long GetPlayerWzLifeMaxTB(int exwz) {
    return tb_prm[exwz].liferate * 100L;
}
