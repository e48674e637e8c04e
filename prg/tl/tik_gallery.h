// What the gallery shows, and the numbers of its pictures in ikstTexInfo: for its screens, for that table,
// and for the recipes that paint them.
#pragma once
#include "disc/files.h"
#include "prg/cmn/cik_texinfo.h"
#include "prg/gm/names.h"
#include <cstdint>
#include <span>

// A caption is made of pieces that stand side by side; 0 means no piece.

// ---- films, by tab and place ----

struct GALLERY_MOVIE {
    uint32_t file;
    int flag; // its bit of movie_view_flg, and its thumbnail from kThumbnails on
    int name[7];
};
constexpr int kTabs = 4, kMovies = 39, kThumbnails = 466;
constexpr int ikgMovieNum[kTabs] = {3, 11, 14, 11}, ikgMvTabChr[kTabs] = {388, 389, 390, 391};
constexpr GALLERY_MOVIE ikgMovie[kMovies] = {
    {FILE_INFO_PSS, 0, {392, 393, 394, 395, 396, 397, 398}},
    {FILE_OP_PSS, 1, {399, 400, 401}},
    {FILE_PREVIEW_PSS, 13, {427}},

    {FILE_MOVIE01_PSS, 2, {402, 403, 404}},
    {FILE_MOVIE02_PSS, 3, {405, 406}},
    {FILE_MOVIE03_PSS, 4, {407, 408}},
    {FILE_MOVIE04_PSS, 5, {409, 410}},
    {FILE_MOVIE05_PSS, 6, {411, 412}},
    {FILE_MOVIE06_PSS, 7, {413, 414}},
    {FILE_MOVIE07A_PSS, 8, {415, 416, 417}},
    {FILE_MOVIE07B_PSS, 9, {418, 419, 420}},
    {FILE_MOVIE08_PSS, 10, {421}},
    {FILE_MOVIE09_PSS, 11, {422, 423, 424}},
    {FILE_MOVIE10_PSS, 12, {425, 426}},

    {FILE_IF_OP_PSS, 14, {428, 429}},
    {FILE_IFMOV01_PSS, 15, {430, 431}},
    {FILE_IFMOV02_PSS, 16, {432, 433}},
    {FILE_IFMOV03_PSS, 17, {434, 435}},
    {FILE_IFMOV04_PSS, 18, {436, 437}},
    {FILE_IFMOV05_PSS, 19, {438, 439}},
    {FILE_IFMOV06_PSS, 20, {440, 441}},
    {FILE_AEX01_PSS, 21, {442, 443}},
    {FILE_AEX02_PSS, 22, {442, 444}},
    {FILE_AEX03_PSS, 23, {442, 445}},
    {FILE_AEX04_PSS, 24, {442, 446}},
    {FILE_AEX05_PSS, 25, {442, 447}},
    {FILE_AEX06_PSS, 26, {442, 448}},
    {FILE_AEX07_PSS, 27, {442, 449}},

    {FILE_AEX08_PSS, 28, {450, 451}},
    {FILE_AEX09_PSS, 29, {450, 452}},
    {FILE_AEX10_PSS, 30, {450, 453}},
    {FILE_AEX11_PSS, 31, {450, 454}},
    {FILE_AEX12_PSS, 32, {450, 455}},
    {FILE_AEX13_PSS, 33, {456, 457}},
    {FILE_AEX14_PSS, 34, {456, 458}},
    {FILE_AEX15_PSS, 35, {456, 459}},
    {FILE_AEX16_PSS, 36, {460, 461}},
    {FILE_AEX17_PSS, 37, {462, 463}},
    {FILE_AEX18_PSS, 38, {464, 465}},
};
constexpr std::span<const GALLERY_MOVIE> movies_of(int tab) {
    const GALLERY_MOVIE *first = ikgMovie;
    for (int before = 0; before < tab; before++)
        first += ikgMovieNum[before];
    return {first, first + ikgMovieNum[tab]};
}
constexpr Pieces kMovieStrip{372, 375}, kMovieFoot{380, 383};
// A film's box, the frame round the chosen one, what lies behind the tabs, and the tabs.
constexpr int kMovieGround = 376, kMovieBox = 377, kMovieFrame = 378, kTabBand = 379, kTabButtons = 384;
constexpr int kBoxesInRow = 5;
constexpr int ikgMovieBox_X[kBoxesInRow] = {64, 144, 224, 304, 384}, ikgMovieBox_Y[3] = {132, 212, 292};

// ---- units ----

// Unit i is bit i of wz_view_flg. The units are in tik_units.h.
struct GALLERY_WZ {
    int chooseName;  // its button in the grid; as the chosen one kChosenButtons before it
    int viewName;    // the first piece of its name on its page; the others follow up to viewExplain
    int viewExplain; // the second page of its text; the first page follows
    float initPosition_Y, initPosition_Z, positionLimit_Z; // where it stands, and how near it comes
};
constexpr int kUnits = kMachines, kChosenButtons = 21;
constexpr Pieces kModelStrip{505, 508}, kModelFoot{510, 513}, kModelSides{514, 517};
constexpr int kModelGround = 509, kEmptyButton = 560;
// A unit's page: lines above and below the text, which are rows of one picture; a view of the field; what the
// buttons do; and the text's two pages, then each as the chosen one.
constexpr int kPageGround = 561, kPageLine = 562, kPageHints = 566, kPageNames = 567;
constexpr Pieces kPageView{563, 565}, kPageChosen[] = {{568, 569}, {570, 571}};
// The grid's third row is one short: its last place is empty.
constexpr int kSlots = 22, kEmptySlot = 8;
constexpr int ikgWZNameBox_X[3] = {86, 225, 364}, ikgWZNameBox_Y[8] = {86, 121, 156, 216, 251, 286, 320, 355};
constexpr int unit_at(int slot) {
    return slot < kEmptySlot ? slot : slot - 1;
}

// ---- music ----

struct GALLERY_TRACK {
    int stream;
    int opens; // a bit of wz_view_flg, or one of these
    int name[4];
};
enum { ALWAYS = -1, WON = -2 };
constexpr int kTracks = 21, kTracksInRow = 6, kTrackButtons = 804, kChosenTracks = 826;
constexpr Pieces kMusicStrip{794, 797}, kMusicFoot{800, 803};
constexpr int kMusicGround = 798, kMusicLine = 799;
constexpr GALLERY_TRACK ikgBGMPlay[kTracks] = {
    {78, ALWAYS, {848, 849, 850}},
    {80, ALWAYS, {851, 852}},
    {81, ALWAYS, {853, 854, 855}},
    {83, ALWAYS, {856, 857}},
    {84, ALWAYS, {858, 859}},
    {86, ALWAYS, {860, 861, 862}},
    {93, ALWAYS, {863, 864, 865}},
    {87, ALWAYS, {866}},
    {89, ALWAYS, {867, 868}},
    {91, ALWAYS, {869, 870}},
    {92, ALWAYS, {871, 872}},
    {98, WON, {881}},
    {99, WON, {882, 883}},
    {100, WON, {884, 885}},
    {101, WON, {886, 887}},
    {96, 7, {876, 877, 878}},
    {97, 5, {879, 880}},
    {103, 6, {888, 889}},
    {105, 4, {890, 891, 892, 893}},
    {106, 7, {894, 895, 896, 897}},
    {107, WON, {898, 899, 900}},
};
