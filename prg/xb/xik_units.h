// The units of the extra mode, by their numbers, which are also their licences' bits: QUIR's eight first.
#pragma once
#include "disc/files.h"
#include "prg/xb/xik_tex.h"

struct EXTRA_WZ {
    uint32_t id;   // as the stages know it
    uint32_t file; // the side's common set, and the unit's data sheet behind it
    // Its name: in the list of units, in a ranking, and over its results.
    Pieces listed, selected, ranked, ranked_selected, heading;
    uint32_t paints[3] = {}; // ids of its other paints, if it has any
};

// clang-format off
constexpr EXTRA_WZ ikgXB_WZ[kExtraUnits] = {
    {0x0000F, FILE_TBWZ_ZN_XTS,  {154, 154}, {138, 138}, {356, 356}, {392, 392}, {260, 260}, {0x1000F, 0x1000F, 0x1000F}},
    {0x10002, FILE_TBWZ_BUQ_XTS, {155, 156}, {139, 140}, {357, 358}, {393, 394}, {261, 262}},
    {0x10001, FILE_TBWZ_JOW_XTS, {157, 158}, {141, 142}, {359, 360}, {395, 396}, {263, 264}},
    {0x20000, FILE_TBWZ_TAV_XTS, {159, 160}, {143, 144}, {361, 362}, {397, 398}, {265, 266}, {0x40000, 0x50000, 0x60000}},
    {0x00013, FILE_TBWZ_JE2_XTS, {161, 163}, {145, 147}, {363, 365}, {399, 401}, {267, 269}},
    {0x00011, FILE_TBWZ_HUW_XTS, {164, 165}, {148, 149}, {366, 367}, {402, 403}, {270, 271}},
    {0x00012, FILE_TBWZ_XO1_XTS, {166, 168}, {150, 152}, {368, 370}, {404, 406}, {272, 274}},
    {0x00010, FILE_TBWZ_QU1_XTS, {169, 169}, {153, 153}, {371, 372}, {407, 408}, {275, 276}},

    {0x00003, FILE_TBWZ_YW2_XTS, {114, 114}, { 90,  90}, {373, 373}, {409, 409}, {277, 278}, {0x10003, 0x20003, 0x30003}},
    {0x00007, FILE_TBWZ_VEQ_XTS, {115, 115}, { 91,  91}, {374, 374}, {410, 410}, {216, 217}, {0x20007, 0x20007, 0x20007}},
    {0x00008, FILE_TBWZ_KUX_XTS, {116, 116}, { 92,  92}, {375, 375}, {411, 411}, {218, 218}},
    {0x00009, FILE_TBWZ_FIK_XTS, {117, 117}, { 93,  93}, {376, 376}, {412, 412}, {219, 220}},
    {0x0000A, FILE_TBWZ_VYB_XTS, {118, 119}, { 94,  95}, {377, 377}, {413, 413}, {221, 222}}, // WUF
    {0x0000C, FILE_TBWZ_WEJ_XTS, {120, 121}, { 96,  97}, {378, 378}, {414, 414}, {223, 224}}, // QOV
    {0x0000E, FILE_TBWZ_YW1_XTS, {122, 123}, { 98,  99}, {379, 379}, {415, 415}, {225, 226}},
    {0x00104, FILE_TBWZ_YUB_XTS, {124, 126}, {100, 102}, {380, 381}, {416, 417}, {227, 228}},
    {0x0000B, FILE_TBWZ_JIP_XTS, {127, 129}, {103, 105}, {382, 383}, {418, 419}, {229, 230}},
    {0x00006, FILE_TBWZ_PUX_XTS, {130, 132}, {106, 108}, {384, 385}, {420, 421}, {231, 232}},
    {0x00015, FILE_TBWZ_DWI_XTS, {133, 134}, {109, 110}, {386, 387}, {422, 423}, {233, 234}},
    {0x0000D, FILE_TBWZ_HEB_XTS, {135, 135}, {111, 111}, {388, 388}, {424, 424}, {235, 236}},
    {0x00014, FILE_TBWZ_YAZ_XTS, {136, 137}, {112, 113}, {389, 390}, {425, 426}, {237, 238}},
};
// clang-format on

// The units and the texture set of each side, indexed by its kind.
struct EXTRA_FORCE {
    int first, count; // its units
    uint32_t file;    // what all of their sets begin with
};
constexpr EXTRA_FORCE kForces[2] = {{8, 13, FILE_TBWZ_Z01_XTS}, {0, 8, FILE_TBWZ_E01_XTS}};

constexpr int kind_of(int wzno) {
    return wzno < kForces[KIND_VORX].first ? KIND_QUIR : KIND_VORX;
}
constexpr int spec_picture(int wzno) {
    return kUnitSpec[kind_of(wzno)] + wzno - kForces[kind_of(wzno)].first;
}
