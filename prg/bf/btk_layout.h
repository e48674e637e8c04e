// The briefing's pictures: which part of which texture stands where. The screens make their sprites from
// these records, and the disc's recipe paints by them.
#pragma once
#include "prg/bf/bfbuild.h"

// Pixels from the middle of the screen.
struct BRF_PLACE {
    float x, y, w, h;
};

struct BRF_PICTURE {
    const char *key;
    BRF_PLACE place;
    float s0 = 0, s1 = 1, t0 = 0, t1 = 1;

    // Returns one row of a texture that holds `count` pictures, one below the other.
    constexpr BRF_PICTURE row(int number, int count) const {
        return {key, place, s0, s1, float(number) / count, float(number + 1) / count};
    }
    constexpr BRF_PICTURE moved(float dx, float dy) const {
        return {key, {place.x + dx, place.y + dy, place.w, place.h}, s0, s1, t0, t1};
    }
    constexpr BRF_PICTURE from(const char *texture) const { return {texture, place, s0, s1, t0, t1}; }
};

// ---- the main menu ----

namespace brf_menu {

// Row 0 of an entry is its highlighted form, row 1 the plain one.
constexpr BRF_PICTURE kEntries[] = {
    {"bri_m_02", {-220, -86, 256, 32}},
    {"bri_m_03", {-220, -12, 256, 32}},
    {"bri_m_04", {-220, 62, 256, 32}},
};
constexpr BRF_PICTURE kLaunch = {"bri_m_00", {-220, 125, 256, 64}}, kLaunchLight = kLaunch.from("bri_m_01");

// These are placed by their middles.
constexpr BRF_PICTURE kScrews[] = {
    {"bri_m_09", {-207.5, -69.5, 16, 16}}, {"bri_m_09", {11, -69.5, 16, 16}},
    {"bri_m_09", {-207.5, 4.5, 16, 16}},   {"bri_m_09", {11, 4.5, 16, 16}},
    {"bri_m_09", {-207.5, 78.5, 16, 16}},  {"bri_m_09", {11, 78.5, 16, 16}},
    {"bri_m_09", {-207.5, 152.5, 16, 16}},
};
constexpr BRF_PICTURE kArrowDown = {"bri_m_13", {-215, -31, 16, 16}};
constexpr BRF_PICTURE kArrowUp = {"bri_m_14", {-215, 27, 16, 16}};

constexpr BRF_PICTURE kCaption = {"bri_m_06", {-104, -205, 80, 38}, 0.0625, 0.375, 0, 0.0722656};
constexpr BRF_PICTURE kSymbol = {"bri_06", {-192, -224, 128, 128}};
constexpr BRF_PICTURE kOrnaments[] = {
    {"bri_m_08", {-256, -170, 32, 8}},
    {"bri_m_11", {-128, 160, 256, 64}},
    {"bri_m_12", {0, -224, 256, 64}},
};

// The window beside the first three entries. The orders and the map in it differ by program (bfbuild.h).
constexpr BRF_PICTURE kWindow = {"bri_m_06", {32, -136, 207, 280}, 0.125, 0.9375, 0.171875, 0.716797};
constexpr BRF_PICTURE kHeadings[] = {
    {"bri_m_05", {0, -117, 256, 29}, 0, 1, 0.25, 0.46875},
    {"bri_m_05", {0, -117, 256, 29}, 0, 1, 0.5, 0.71875},
    {"bri_m_05", {0, -117, 256, 29}, 0, 1, 0, 0.21875},
};
constexpr BRF_PICTURE kMessages[] = {
    {"bri_m_06", {48, -66, 173, 36}, 0, 0.675781, 0.808594, 0.876953},
    {"bri_m_06", {48, -66, 188, 36}, 0, 0.734375, 0.726562, 0.794922},
    {"bri_m_06", {48, -66, 168, 57}, 0, 0.65625, 0.888672, 0.998047},
};
constexpr BRF_PICTURE kMapCaption = {"bri_m_06", {39, -4, 10, 107}, 0, 0.0390625, 0, 0.207031};
constexpr BRF_PICTURE orders(const BF_BUILD &build) {
    return {build.orders_key, {48, -66, 256, 116}, 0, 1, 0.542969, 1};
}
constexpr BRF_PICTURE window_picture(const BF_BUILD &build, int entry) {
    const char *const keys[] = {build.map_key, "bri_m_17", "bri_m_18"};
    return {keys[entry], {48, -4, 256, 140}, 0, 1, 0, 0.542969};
}

// Beside the last entry there is no window, and this sheet shows from under it, with the map of the orders.
constexpr BRF_PICTURE kPlan = {"bri_m_15", {32, -112, 207, 256}, 0, 207 / 256.f};

} // namespace brf_menu

// ---- what the force comparison and the weapon set-up share ----

namespace brf_frame {

constexpr BRF_PICTURE kTitles = {"bri_00", {-256, -195, 256, 32}};
constexpr BRF_PICTURE kOrnament = {"bri_01", {-256, -163, 512, 128}};
constexpr BRF_PICTURE kGuideLines[] = {{"bri_03", {-256, 94, 512, 64}}, {"bri_02", {-256, -99, 512, 64}}};
constexpr BRF_PICTURE kExitSign = {"bri_05", {160, -137, 64, 32}};
constexpr BRF_PICTURE kCaption = {"bri_04", {192, 135, 64, 32}};
constexpr BRF_PICTURE kSymbol = {"bri_06", {109, 88, 128, 128}};

struct OWN { // what each of the two has of its own
    BRF_PICTURE title, waku, foot;
};

} // namespace brf_frame

// ---- the force comparison ----

namespace brf_power {

constexpr brf_frame::OWN kFrame = {
    brf_frame::kTitles.row(0, 2), {"bri_s_00", {-255, -163, 512, 128}}, {"bri_s_01", {-128, 160, 256, 64}}};

// The places below are those of the first slot; each further slot lies this much to the right.
constexpr float kSlotsApart = 64;
constexpr BRF_PICTURE kMark = {"bri_s_13", {-159, -147, 64, 64}};
constexpr BRF_PICTURE kCursor = {"bri_s_04", {-156, -144, 128, 128}};
constexpr BRF_PLACE kLens = {-153, -140, 58, 61};

constexpr BRF_PICTURE kArmsWaku = {"bri_s_05", {-208, 31, 256, 128}};
constexpr BRF_PICTURE kArmHead = {"bri_s_12", {-208, 31, 128, 128}};
constexpr int kArms = 4;

constexpr BRF_PICTURE kItems[] = {
    {"bri_s_06", {78, -17, 64, 32}}, {"bri_s_07", {78, 5, 64, 32}}, {"bri_s_08", {78, 29, 64, 32}}};
constexpr BRF_PICTURE kMeters[] = {
    {"bri_s_09", {145, 0, 64, 32}}, {"bri_s_09", {145, 22, 64, 32}}, {"bri_s_09", {145, 45, 64, 32}}};
constexpr float kMeterWide = 64, kMeterHigh = 17;

struct UNIT {
    const char *mark, *names;
    int name_row;
    const char *arms;
    int arm_rows;   // in that texture
    int arm[kArms]; // which of them; the TAV's first depends on the weapon set-up
};
constexpr UNIT kUnits[BRF_UNITS] = {
    {"bri_s_13", "bri_s_02", 0, "bri_s_tav", 8, {BRF_RIFLE, BRF_VULCAN, BRF_SABER, BRF_NO_ARM}}, // TAV
    {"bri_s_14", "bri_s_02", 1, "bri_s_can", 4, {0, 1, 2, 3}},                                   // JOW
    {"bri_s_15", "bri_s_03", 0, "bri_s_tnk", 4, {0, 1, 2, 2}},                                   // BUQ
    {"bri_s_16", "bri_s_03", 1, "bri_s_vk", 4, {0, 1, 2, 3}},                                    // carrier
    {"bri_s_24", "bri_s_20", 0, "bri_s_yk", 4, {0, 1, 2, 3}},                                    // jet
    {"bri_s_18", "bri_s_19", 0, "bri_s_q", 4, {0, 1, 2, 3}},                                     // wing
    {"bri_s_17", "bri_s_19", 1, "bri_s_zn", 4, {0, 1, 2, 3}},                                    // ZN
    {"bri_s_14", "bri_s_21", 0, "bri_s_can", 4, {0, 1, 2, 3}},                                   // Zud's JOW
    {"bri_s_14", "bri_s_21", 1, "bri_s_can", 4, {0, 1, 2, 3}},                                   // Wox's
};
constexpr BRF_PICTURE name(const UNIT &unit) {
    return BRF_PICTURE{unit.names, {-209, -50, 256, 32}}.row(unit.name_row, 2);
}
// A row of the unit's texture, in a line of the table of arms.
constexpr BRF_PICTURE arm(const UNIT &unit, int row, int line) {
    return BRF_PICTURE{unit.arms, {-113, 54.f + 19 * line, 128, 16}}.row(row, unit.arm_rows);
}

} // namespace brf_power

// ---- the weapon set-up ----

namespace brf_weapons {

constexpr brf_frame::OWN kFrame = {
    brf_frame::kTitles.row(1, 2), {"bri_b_00", {-255, -163, 512, 128}}, {"bri_b_01", {-128, 160, 256, 64}}};

constexpr BRF_PICTURE kCursor = {"bri_b_04", {-115, -79, 16, 32}};
struct SET {
    BRF_PICTURE icon, name, picture;
    float cursor_x;
};
constexpr SET kSets[kBrfSets] = {
    {{"bri_b_12", {-158, -147, 128, 64}},
     {"bri_b_02", {-209, -50, 256, 32}, 0, 1, 0, 0.5},
     {"bri_b_09", {-256, -11, 256, 128}},
     -115},
    {{"bri_b_14", {-53, -147, 128, 64}},
     {"bri_b_03", {-209, -50, 256, 32}, 0, 1, 0, 0.5},
     {"bri_b_11", {-256, -11, 512, 128}},
     -9},
    {{"bri_b_13", {52, -147, 128, 64}},
     {"bri_b_02", {-209, -50, 256, 32}, 0, 1, 0.5, 1},
     {"bri_b_10", {-256, -11, 256, 128}},
     95},
};

constexpr int kMeters = 6;
constexpr float kMetersApart = 17, kMeterWide = 70, kMeterHigh = 13;
constexpr BRF_PICTURE item(int k) {
    const char *const keys[] = {"bri_b_05", "bri_b_06", "bri_b_07"};
    return BRF_PICTURE{keys[k / 2], {44, -11 + kMetersApart * k, 128, 16}}.row(k % 2, 2);
}
constexpr BRF_PICTURE meter(int k) {
    return {"bri_b_08", {142, -11 + kMetersApart * k, 128, 32}};
}

} // namespace brf_weapons

// ---- the final decision ----

namespace brf_decision {

constexpr BRF_PICTURE kDialog = {"bri_1a", {-128, -128, 256, 256}};
constexpr BRF_PLACE kYes = {-76, -14, 63, 29}, kNo = {13, -14, 63, 29};

} // namespace brf_decision
