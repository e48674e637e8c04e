// The pictures of the top menu: for its screen, for the table, and for the recipe that paints them.
#pragma once
#include "prg/cmn/cik_texinfo.h"

constexpr Pieces kMenuGround{36, 45};

// A row's name; and as the selected one its bar, the light at the bar's point, and what the band says.
struct MENU_ROW {
    Pieces name = {}, bar = {}, point = {};
    int words = 0;
};
constexpr int kMenuRowCount = 6;
constexpr MENU_ROW kMenuRow[kMenuRowCount] = {
    {{58, 59}, {70, 71}, {82, 83}, 94},  {{46, 47}, {50, 51}, {54, 55}, 101},
    {{48, 49}, {52, 53}, {56, 57}, 100}, {{64, 65}, {76, 77}, {88, 89}, 97},
    {{66, 67}, {78, 79}, {90, 91}, 98},  {{68, 69}, {80, 81}, {92, 93}, 99},
};
// The rows that can be locked have another look then.
constexpr MENU_ROW kLockedRow[kMenuRowCount] = {
    {}, {{60, 61}, {72, 73}, {84, 85}, 95}, {{62, 63}, {74, 75}, {86, 87}, 96}};

// Two rows open a choice: the bar runs on to the screen's other edge, the chosen word has a plate, and the
// band speaks of it.
constexpr Pieces kStoryBar{105, 106}, kStoryChoice[] = {{113, 114}, {115, 116}};
constexpr Pieces kGalleryBar{107, 108}, kGalleryChoice[] = {{109, 109}, {110, 111}, {112, 112}};
constexpr int kStoryWords = 117, kGalleryWords = 102;
