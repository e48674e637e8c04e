/*
 * Builds, at compile time, the table that gives each picture of the title screens its key, place,
 * depth and size. build() passes one table through a function per group of screens, and each adds
 * rows under the numbers that the screens' headers define, so screens and table agree through
 * those constants. A lower z lies in front: grounds have 50 or 0, plain pieces mostly -50, and
 * what is selected -100 or less. Where keys are counted up in a loop, the order of the loops
 * decides which picture a number gets. Pieces that several entries share are added once, which is
 * told by whether their row already has a name.
 */
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_option.h"
#include "prg/tl/tik_record.h"
#include "prg/tl/tik_stages.h"
#include "prg/tl/tik_title.h"
#include "prg/tl/tik_topmenu.h"
#include "prg/tl/tik_units.h"
#include <bit>

namespace {

using Key = PictureKey;
using Table = PictureTable<kTitleTextures>;

// The whole screen in ten pieces.
constexpr void add_ground(Table &t, int number, const char *name) {
    // One piece of 512 by 256, a strip of 64 below it, then two rows of four small ones. For i = 5
    // the place is x 128, y 384, with key 8, so a ground takes keys 1 to 10.
    t.add(number, Key(name, 1), 0, 0, 0, 512, 256);
    t.add(number + 1, Key(name, 2), 0, 256, 0, 512, 64);
    for (int i = 0; i < 8; i++)
        t.add(number + 2 + i, Key(name, 3 + i), 128 * (i % 4), 320 + 64 * (i / 4), 0, 128, 64);
}

constexpr void add_title(Table &t) {
    t.add(kTitleTop, "sa_title", 29, 0, 0, 0, 128, 64);
    t.add(kTitleMiddle, "sa_title", 30, 0, 64, 0, 512, 256);
    t.add(kTitleFoot, "sa_title", 40, 0, 320, 0, 128, 128);
    t.add(kTitleMark, "sa_title", 32, 0, 32, -50, 256, 128);
    t.add(kTitlePrompt, "sa_title", 34, 128, 384, -50, 128, 32);
    // The light has the place of the prompt and lies 50 in front of it.
    t.add(kTitleLight, "sa_title", 35, 128, 384, -100, 128, 32);
    t.add(kTitleNotice, "sa_title", 42, 0, 416, 0, 128, 32);
    t.add(kMarkOnBlack, "sa_title44", 0, 32, 50, 512, 256);
    t.add(kMarkFlash, "sa_title", 45, 0, 32, 0, 256, 128);
}

// A row's name in two halves, and the bar with its light. The keys of a row follow the last one's.
constexpr void add_menu_row(Table &t, const MENU_ROW &look, int row, int name, int bar) {
    // The bar starts at the row's top and the name 2 below it. The bar's z of -100 puts it in
    // front of the plain name, so the name need not be taken away when the row is selected.
    const int y = kMenuTop + kMenuRows * row;
    t.add(look.name.first, Key("sa_menu_m", name), 0, y + 2, -50, 128, 32);
    t.add(look.name.last, Key("sa_menu_m", name + 1), 128, y + 2, -50, 128, 32);
    t.add(look.bar.first, Key("sa_menu_m", bar), 0, y, -100, 256, 64);
    t.add(look.bar.last, Key("sa_menu_m", bar + 1), 256, y, -100, 64, 64);
    // The two halves of the point are 16 high and start 3 and 19 below the row's top, so they
    // meet. Their two keys serve every row, though each row has numbers of its own for them.
    t.add(look.point.first, "sa_menu_m11", 296, y + 3, -150, 16, 16);
    t.add(look.point.last, "sa_menu_m12", 296, y + 19, -150, 16, 16);
}

constexpr void add_top_menu(Table &t) {
    add_ground(t, kMenuGround.first, "sa_menu_m");
    // Keys 1 to 10 are the ground and 11 and 12 the point, so the names begin at 13. A row without
    // a locked look has 0 as its words there and uses up no key.
    for (int row = 0, key = 13; row < kMenuRowCount; row++)
        for (const MENU_ROW *look : {&kMenuRow[row], &kLockedRow[row]})
            if (look->words) {
                // Names and bars are numbered in two runs, 16 apart: the first look has 13 and 14
                // for its name and 29 and 30 for its bar, the second 15, 16, 31 and 32. That
                // leaves room for eight looks; a ninth would run into the keys of the bars.
                add_menu_row(t, *look, row, key, key + 16);
                key += 2;
            }
    // What the band says: of rows and locked rows, of the gallery's three, of new game and continue.
    for (int i = 0; i < 11; i++)
        t.add(kMenuRow[0].words + i, Key("sa_menu_m", 45 + i), 32, 376, -50, 256, 64);
    t.add(kStoryWords, "sa_menu_m56", 32, 376, -50, 256, 64);
    t.add(kStoryWords + 1, "sa_menu_m57", 32, 376, -50, 256, 64);
    // The choices of story and gallery open on their own rows, 0 and 4. Their bars at -150 lie in
    // front of the row's bar, and the choices at -200 in front of those.
    const int story = kMenuTop, gallery = kMenuTop + 4 * kMenuRows;
    t.add(kStoryBar.first, "sa_menu_m58", 192, story, -150, 256, 64);
    t.add(kStoryBar.last, "sa_menu_m59", 448, story, -150, 64, 64);
    for (int i = 0; i < 4; i++)
        t.add(kStoryChoice[0].first + i, Key("sa_menu_m", 60 + i), 192 + 64 * i, story + 3, -200, 64, 32);
    t.add(kGalleryBar.first, "sa_menu_m64", 192, gallery, -150, 256, 64);
    t.add(kGalleryBar.last, "sa_menu_m65", 448, gallery, -150, 64, 64);
    t.add(kGalleryChoice[0].first, "sa_menu_m66", 192, gallery + 3, -200, 128, 32);
    t.add(kGalleryChoice[1].first, "sa_menu_m67", 256, gallery + 3, -200, 64, 32);
    t.add(kGalleryChoice[1].last, "sa_menu_m68", 320, gallery + 3, -200, 64, 32);
    t.add(kGalleryChoice[2].first, "sa_menu_m69", 384, gallery + 3, -200, 128, 32);
}

// A picture of an options row, in its middle.
constexpr void add_option(Table &t, int row, int number, int key, int x, int w, int z = -50) {
    // The default depth is that of a plain row, which the bar at -100 covers. A piece that should
    // be seen on the bar has to pass a z below -100.
    t.add(number, Key("sa_op_", key), x, kOptionTop + kOptionRows * row + 3, z, w, 32);
}
// A part of its bar.
constexpr void add_option_bar(Table &t, int row, int number, int key, int x, int w) {
    t.add(number, Key("sa_op_", key), x, kOptionTop + kOptionRows * row, -100, w, 64);
}

// One counter hands out the keys after the ground's ten, through all the loops below. Adding,
// dropping or moving a row or a loop shifts the key of everything after it, so the pictures must
// be renumbered with it.
constexpr void add_options(Table &t) {
    add_ground(t, kOptionGround.first, "sa_op_");
    t.add(kSaveQuestion.first, "sa_omc_01", 96, 96, -400, 256, 128);
    t.add(kSaveQuestion.first + 1, "sa_omc_01b", 352, 96, -400, 128, 64);
    t.add(kSaveQuestion.last, "sa_omc_01c", 352, 160, -400, 128, 64);
    t.add(kSaveAnswers[0], "sa_omc_", 2, 96, 160, -500, 128, 64);
    t.add(kSaveAnswers[1], "sa_omc_", 3, 96, 160, -500, 128, 64);

    // A number that has not been added yet still has an empty name in its row of the table.
    const auto is_new = [&](int number) { return !t.rows[unsigned(number)].bmpName[0]; };
    int key = 11;
    // A name has one or two pieces: the first is 64 wide at 32, the second 128 wide at 96, where
    // the first ends. MUSIC has just the first. The seven names use keys 11 to 23.
    for (int row = 0; row < kOptions; row++)
        for (const int number : kOption[row].name.all())
            add_option(t, row, number, key++, number == kOption[row].name.first ? 32 : 96,
                       number == kOption[row].name.first ? 64 : 128);
    // Bar and sentence take their keys in turn, row by row: KEYS has 24 and 25, VIBRATION 26 and
    // 27.
    for (int row = 0; row < kOptions; row++) {
        add_option_bar(t, row, kOption[row].bar, key++, 0, 256);
        t.add(kOption[row].words, Key("sa_op_", key++), 0, 404, -50, 512, 32);
    }

    constexpr int kFirst = 224, kSecond = 320, kSlider = 204;
    // The place of a piece among a row's choices. That of SPEAKERS' first is in two.
    const auto add_choice = [&](int row, int number, int piece, int z) {
        // Each call uses one key. EFFECTS has pieces 128 wide at 204 and 332. The first choice of
        // SPEAKERS is 64 wide at 224 and goes on for 32 at 288; its second starts at 320 and is
        // 128 wide on the bar, where z is -150, but 64 otherwise. The other rows have 64 at 224
        // and at 320.
        if (row == EFFECTS)
            add_option(t, row, number, key++, kSlider + 128 * piece, 128, z);
        else if (row == SPEAKERS && piece == 1)
            add_option(t, row, number, key++, kFirst + 64, 32, z);
        else
            add_option(t, row, number, key++, piece ? kSecond : kFirst,
                       row == SPEAKERS && piece && z == -150 ? 128 : 64, z);
    };
    // KEYS is left out because its choices are the key sets, which are added further down from
    // tables of their own.
    for (int row = VIBRATION; row < kOptions; row++)
        for (const int number : kOption[row].choices.all())
            add_choice(row, number, number - kOption[row].choices.first, -50);
    for (int row = VIBRATION; row < kOptions; row++) {
        const Pieces &chosen = kOption[row].chosen;
        if (row == EFFECTS) {
            // At -200 this is in front of the plain blocks, of the bar and of the pieces on it, so
            // it can be seen whether or not the row is selected.
            add_option(t, row, chosen.first, key++, kSlider, 256, -200);
        } else if (chosen.first) {
            // A first of 0 means that the row has no such pictures, as with CARD; it then takes no
            // key. The z of -60 covers the plain choice at -50 but stays behind the bar.
            add_option(t, row, chosen.first, key++, kFirst, row == SPEAKERS ? 128 : 64, -60);
            add_option(t, row, chosen.last, key++, kSecond, 64, -60);
        }
    }
    // Sets 0 and 1 share word 230, so it is added for set 0 and skipped for set 1. Words 233, 236
    // and 238 get rows of their own but the same key, since key does not move inside the loop. The
    // digits take the six keys after it.
    for (int type = 0; type < kKeySets; type++) {
        if (is_new(kKeyValue[type].word))
            add_option(t, KEYS, kKeyValue[type].word, key, 216, 64, -60);
        add_option(t, KEYS, kKeyValue[type].number, key + 1 + type, 280, 32, -60);
    }
    // Steps over one word and six digits, from 60 to 67, however many rows the word was added to.
    key += 1 + kKeySets;

    // MUSIC and AUTO_SAVE name the numbers of VIBRATION. Going through them again would use up
    // keys and shift all that follow.
    constexpr OPTION kOwnBar[] = {VIBRATION, SPEAKERS, EFFECTS, CARD};
    for (const OPTION row : kOwnBar) {
        add_option_bar(t, row, kOption[row].on_bar.first, key++, 192, 128);
        add_option_bar(t, row, kOption[row].on_bar.last, key++, kSecond, 128);
    }
    for (const OPTION row : kOwnBar) {
        // The count runs on over both choices of a row. For SPEAKERS, 214 and 215 are pieces 0 and
        // 1 and 216 is piece 2, which is what add_choice expects.
        int piece = 0;
        // EFFECTS fills in only the first of its two entries. The other is left as zeros, and
        // number 0 is passed over without taking a key.
        for (const Pieces &choice : kOption[row].on_plate)
            for (const int number : choice.all())
                if (number)
                    add_choice(row, number, piece++, -150);
    }
    // The same scheme as for the plain values, now on the selected row: the word is part of the
    // bar itself, 256 wide at -100, and the digit lies on it at -150.
    for (int type = 0; type < kKeySets; type++) {
        if (is_new(kKeyBar[type].word))
            add_option_bar(t, KEYS, kKeyBar[type].word, key, 192, 256);
        add_option(t, KEYS, kKeyBar[type].number, key + 1 + type, 280, 32, -150);
    }
}

constexpr void add_stage_select(Table &t) {
    // The ground is numbered from top to bottom: 706 to 709 the upper strip, 710 and 711 the
    // middle, 712 to 715 the lower strip. A key is its number less 705.
    for (int i = 0; i < 4; i++) {
        t.add(706 + i, Key("sa_ss_", 1 + i), 128 * i, 0, -50, 128, 64);
        t.add(712 + i, Key("sa_ss_", 7 + i), 128 * i, 384, 0, 128, 64);
    }
    t.add(710, "sa_ss_05", 0, 64, 0, 512, 256);
    t.add(711, "sa_ss_06", 0, 320, 0, 512, 64);
    // The band: what the buttons do, and a sentence for each stage, in two or three pieces.
    t.add(kStageHints, "sa_ss_12", 256, 404, -50, 256, 32);
    for (const Pieces &sentence : kStageSentence) {
        // Either way the sentence fills the width of 512: two pieces are 256 each, three are 256,
        // 128 and 128. The third therefore starts at 384 and not at 512.
        const bool three = sentence.last - sentence.first == 2;
        for (const int number : sentence.all()) {
            const int piece = number - sentence.first;
            t.add(number, Key("sa_ss_", number - 705), piece == 2 ? 384 : 256 * piece, 372, -50,
                  piece && three ? 128 : 256, 32);
        }
    }
    // The tiles, in four pieces, and as the chosen one.
    for (int stage = 0; stage < kStageTiles; stage++) {
        // Stage 4 is in column 1 of row 1, so its tile is at x 184, y 176. Its first piece is 765,
        // with key 52.
        const int x = 40 + 144 * (stage % 3), y = 96 + 80 * (stage / 3), tile = stage_tile(stage).first;
        for (int i = 0; i < 4; i++)
            t.add(tile + i, Key("sa_ss_", tile - 713 + i), x + 64 * (i % 2), y + 32 * (i / 2), -50, 64, 32);
        // The pieces of the plain tiles end at key 71, so these follow from 72. Each is a whole
        // tile of 128 by 64, in front of the four pieces.
        t.add(kChosenTiles.first + stage, Key("sa_ss_", 72 + stage), x, y, -100, 128, 64);
    }
}

constexpr void add_key_sets(Table &t) {
    t.add(kKeySheet, "sa_key_01", 0, 0, 0, 512, 512); // It reaches beyond the screen.
    // This and the six pieces below are laid over the sheet, which has depth 0, and replace the
    // parts of it that differ in another set.
    t.add(kAttackBelow, "sa_key_02", 344, 180, -50, 128, 64);
    t.add(kTurnBehind[0], "sa_key_03", 32, 96, -50, 128, 64);
    t.add(kTurnBehind[1], "sa_key_04", 344, 96, -50, 128, 64);
    t.add(kTwoSticks[0], "sa_key_05", 32, 96, -50, 128, 64);
    t.add(kTwoSticks[1], "sa_key_06", 344, 96, -50, 128, 64);
    t.add(kTwoSticks[2], "sa_key_07", 344, 264, -50, 128, 32);
    // The six numbers run from 907 to 912. 913 belongs to kTwoSticks, so a seventh set would need
    // numbers elsewhere.
    for (int set = 0; set < kKeySets; set++)
        t.add(kKeyNumber + set, Key("sa_key_", 8 + set), 192, 28, -100, 256, 64);
}

// Records and the gallery have a strip of the ground on top, and what the buttons do at their foot.
constexpr void add_strip(Table &t, int number, const char *name, int key, int y, int part = 0) {
    // The part lets two strips come from one key: the list's foot has parts 0 to 3 of key 4 and
    // the page's foot 4 to 7.
    for (int i = 0; i < 4; i++)
        t.add(number + i, Key(name, key, part + i), 128 * i, y, 0, 128, 64);
}
constexpr int kFoot = 400;

constexpr void add_records(Table &t) {
    add_strip(t, kRecordStrip.first, "sa_rec_", 1, 0);
    t.add(kRecordGround, "sa_rec_02", 0, 64, 50, 64, 384);
    add_strip(t, kListFoot.first, "sa_rec_", 4, kFoot);
    add_strip(t, kPageFoot.first, "sa_rec_", 4, kFoot, 4);

    // Must agree with row_y in tik_record.cpp. That gives y for pieces repeated in several rows,
    // which stand here in row 0; pieces with a fixed row rely on the place given here.
    const auto row = [](int i) { return kRecordTop + kRecordRows * i; };
    t.add(kListMachine.first, "sa_rec_03", 0, 64, -10, 256, 256);
    t.add(kListMachine.last, "sa_rec_03b", 0, 320, -10, 256, 128);
    t.add(kRecordCell, "sa_rec_05", 0, row(0), 0, 64, 32);
    t.add(kListWord.first, "sa_rec_05b", 192, row(0), -50, 32, 32);
    t.add(kListWord.last, "sa_rec_05c", 224, row(0), -50, 64, 32);
    t.add(kListTotal.first, "sa_rec_14", 192, row(9), -50, 64, 32);
    t.add(kListTotal.last, "sa_rec_14b", 256, row(9), -50, 128, 32);
    t.add(kChosenPoint, "sa_rec_15", 176, row(0), -100, 16, 32);
    t.add(kChosenWord.first, "sa_rec_15b", 192, row(0), -100, 32, 32);
    t.add(kChosenWord.last, "sa_rec_15c", 224, row(0), -100, 64, 32);
    t.add(kChosenEnd, "sa_rec_15e", 416, row(0), -100, 128, 32);
    for (int i = 0; i < 9; i++) {
        // The first name has a key with a letter, and the rest follow by number: stage 1 has 6 and
        // stage 8 has 13. The chosen names do the same with 15d and then 16 to 23.
        t.add(kListName + i, i ? Key("sa_rec_", 5 + i) : Key("sa_rec_05d"), 288, row(i), -50, 128, 32);
        t.add(chosen_name(i), i ? Key("sa_rec_", 15 + i) : Key("sa_rec_15d"), 288, row(i), -100, 128, 32);
    }
    t.add(kChosenTotal.first, "sa_rec_24", 192, row(9), -100, 64, 32);
    t.add(kChosenTotal.first + 1, "sa_rec_24b", 256, row(9), -100, 64, 32);
    t.add(kChosenTotal.last, "sa_rec_24c", 320, row(9), -100, 128, 32);

    t.add(kPageWord, "sa_sta_01", 208, 71, -50, 64, 32);
    for (int i = 0; i < 9; i++)
        t.add(kPageStage + i, i ? Key("sa_sta_", 1 + i) : Key("sa_sta_01b"), 272, 71, -50, 128, 32);
    for (int i = 0; i < kRecordLabels; i++)
        t.add(kPageLabel + i, Key("sa_sta_", 10, i), 57, row(i), -50, 128, 32);
    // Digits, signs and ranks have no place of their own, so they stand at 0, 0. They are drawn
    // many times over, at places given by the caller.
    for (int i = 0; i < 10; i++)
        t.add(kTitleResults.digits + i, Key("sa_sta_", 170 + i), 0, 0, -100, 16, 32);
    t.add(kTitleResults.dash, "sa_sta_17a", 0, 0, -100, 16, 16);
    t.add(kTitleResults.percent, "sa_sta_17b", 0, 0, -100, 16, 32);
    t.add(kTitleResults.minutes, "sa_sta_18", 0, 0, -150, 8, 8);
    t.add(kTitleResults.seconds, "sa_sta_19", 0, 0, -150, 8, 8);

    t.add(kTotalTitle.first, "sa_tot_01", 208, 71, -50, 64, 32);
    t.add(kTotalTitle.last, "sa_tot_01b", 272, 71, -50, 64, 32);
    t.add(kTotalWord.first, "sa_tot_02", 67, row(0), -50, 32, 32);
    t.add(kTotalWord.last, "sa_tot_02b", 99, row(0), -50, 64, 32);
    for (int i = 0; i < 9; i++)
        t.add(kTotalStage + i, i ? Key("sa_tot_", 2 + i) : Key("sa_tot_02c"), 163, row(i), -50, 128, 32);
    t.add(kNoRank, "sa_tot_11e", 0, 0, -100, 32, 32);
    t.add(kNoRankInList, "sa_tot_13h", 0, 0, -100, 32, 32);
    for (int i = 0; i < 8; i++) {
        // The order has to match that of grade in kTitleResults, as both go by the same index: for
        // the small ones, grade[0] is 350 and gets 12g, and grade[7] is 351 and gets 12s.
        constexpr const char *kSmall[] = {"sa_tot_12g", "sa_tot_12f", "sa_tot_12e", "sa_tot_12d",
                                          "sa_tot_12c", "sa_tot_12b", "sa_tot_12a", "sa_tot_12s"};
        constexpr const char *kLarge[] = {"sa_tot_13g", "sa_tot_13f", "sa_tot_13e", "sa_tot_13d",
                                          "sa_tot_13c", "sa_tot_13b", "sa_tot_13a", "sa_tot_13s"};
        t.add(kTitleResults.rank[1].grade[i], kSmall[i], 0, 0, -100, 32, 32);
        t.add(kTitleResults.rank[0].grade[i], kLarge[i], 0, 0, -100, 32, 32);
    }
    t.add(kTitleResults.rank[1].plus, "sa_tot_14", 0, 0, -150, 16, 16);
    t.add(kTitleResults.rank[1].minus, "sa_tot_14b", 0, 0, -150, 16, 16);
    t.add(kTitleResults.rank[0].plus, "sa_tot_14c", 0, 0, -150, 16, 16);
    t.add(kTitleResults.rank[0].minus, "sa_tot_14d", 0, 0, -150, 16, 16);
    // These are the places of a stage's page. The page of all stages passes its own x for both.
    t.add(kLast, "sa_tot_15", 281, 102, -100, 64, 32);
    t.add(kBest, "sa_tot_16", 417, 102, -100, 64, 32);
    t.add(kTotalRankWord.first, "sa_tot_17", 49, 365, -100, 32, 32);
    t.add(kTotalRankWord.last, "sa_tot_17b", 81, 365, -100, 32, 32);
    t.add(kPageRankWord.first, "sa_tot_17a", 49, 365, -100, 64, 32);
    // It starts at 89, while the word before it reaches to 113 on either page. The z of -90 keeps
    // it behind the word where they overlap.
    t.add(kRankRest.first, "sa_tot_17c", 89, 365, -90, 64, 32);
    t.add(kRankRest.last, "sa_tot_17d", 153, 365, -100, 64, 32);
}

// The pieces of a caption, from x on.
template <int N>
constexpr void add_caption(Table &t, const int (&name)[N], const char *key, int number, int x, int y) {
    // A caption ends at the first 0 or at the end of its array. It needs at least one piece,
    // because the width below is divided by the count.
    unsigned count = 0;
    while (count < N && name[count])
        count++;
    // The largest power of two that fits count times into 256: one piece is 256 wide, two are 128
    // each, and three are 64 each, because 85 is rounded down.
    const int wide = int(std::bit_floor(256 / count));
    // x and the part move on even when a shared piece is skipped, so the pieces after it keep
    // their place and key.
    for (unsigned i = 0; i < count; i++, x += wide)
        if (!t.rows[unsigned(name[i])].bmpName[0]) // some share their first
            t.add(name[i], Key(key, number, int(i)), x, y, -50, wide, 32);
}
constexpr int kCaption = 368;

// The foot of a screen with captions reaches up behind them: there it speaks for what is locked.
constexpr void add_caption_foot(Table &t, int number, const char *name, int key) {
    for (int i = 0; i < 4; i++)
        t.add(number + i, Key(name, key, i), 128 * i, kCaption, 0, 128, 128);
}

constexpr void add_movies(Table &t) {
    add_strip(t, kMovieStrip.first, "sa_mv_", 1, 0);
    t.add(kMovieGround, "sa_mv_02", 0, 64, 50, 512, 384);
    t.add(kMovieBox, "sa_mv_03", 0, 0, 0, 64, 64);
    t.add(kMovieFrame, "sa_mv_04", 0, 0, -60, 128, 128);
    t.add(kTabBand, "sa_mv_05", 0, 84, 0, 512, 32);
    add_caption_foot(t, kMovieFoot.first, "sa_mv_", 6);
    for (int tab = 0; tab < kTabs; tab++) {
        t.add(kTabButtons + tab, Key("sa_mv_", 7 + tab), 64 + 96 * tab, 84, -50, 128, 32);
        t.add(ikgMvTabChr[tab], Key("sa_mv_", 11 + tab), 64 + 96 * tab, 84, -100, 128, 32);
        // The place counts within a tab and decides where the thumbnail goes. Number, key and
        // caption go by the movie's flag instead: flag 5 has thumbnail key 6 and caption key 20,
        // whichever tab it is in.
        for (int place = 0; place < ikgMovieNum[tab]; place++) {
            const GALLERY_MOVIE &movie = movies_of(tab)[size_t(place)];
            t.add(kThumbnails + movie.flag, Key("sa_mv_s_", 1 + movie.flag),
                  ikgMovieBox_X[place % kBoxesInRow], ikgMovieBox_Y[place / kBoxesInRow], -50, 64, 64);
            add_caption(t, movie.name, "sa_mv_", 15 + movie.flag, 64, kCaption);
        }
    }
}

constexpr void add_models(Table &t) {
    add_strip(t, kModelStrip.first, "sa_wzv_", 1, 0);
    t.add(kModelGround, "sa_wzv_02", 0, 64, 50, 512, 384);
    add_strip(t, kModelFoot.first, "sa_wzv_", 3, kFoot);
    t.add(kModelSides.first, "sa_wzv_04", 14, 86, -50, 64, 64);
    t.add(kModelSides.first + 1, "sa_wzv_04b", 14, 150, -50, 64, 32);
    t.add(kModelSides.first + 2, "sa_wzv_05", 14, 216, -50, 64, 64);
    t.add(kModelSides.last, "sa_wzv_05b", 14, 280, -50, 64, 32);
    for (int slot = 0; slot < kSlots; slot++) {
        if (slot == kEmptySlot)
            continue;
        // The button's number comes from the unit in the slot, so units can change slots without
        // new pictures. The slot alone gives the place: slot 4 is column 1 of row 1.
        const int button = ikgWZ[unit_at(slot)].chooseName, x = ikgWZNameBox_X[slot % 3],
                  y = ikgWZNameBox_Y[slot / 3];
        t.add(button, Key("sa_wzv_", button - 512), x, y, -60, 128, 32);
        // The chosen look is kChosenButtons below the plain one, in its number and in its key, and
        // lies in front of it.
        t.add(button - kChosenButtons, Key("sa_wzv_", button - 512 - kChosenButtons), x, y, -100, 128, 32);
    }
    t.add(kEmptyButton, "sa_wzv_48", 0, 0, -50, 128, 32);

    t.add(kPageGround, "sa_wzv_50", 0, 0, 50, 512, 448);
    t.add(kPageLine, "sa_wzv_51", 0, 0, 0, 16, 16);
    t.add(kPageView.first, "sa_wzv_52", 232, 64, 0, 256, 256);
    t.add(kPageView.first + 1, "sa_wzv_53", 232, 320, 0, 256, 128);
    t.add(kPageView.last, "sa_wzv_53b", 488, 64, 0, 32, 512);
    t.add(kPageHints, "sa_wzv_54", 0, 320, 10, 256, 128);
    t.add(kPageNames, "sa_wzv_55", 48, 283, -50, 256, 32);
    t.add(kPageChosen[0].first, "sa_wzv_56", 48, 283, -100, 64, 32);
    t.add(kPageChosen[0].last, "sa_wzv_56b", 112, 283, -100, 16, 32);
    t.add(kPageChosen[1].first, "sa_wzv_57", 136, 283, -100, 64, 32);
    t.add(kPageChosen[1].last, "sa_wzv_57b", 200, 283, -100, 16, 32);
    for (int unit = 0; unit < kUnits; unit++) {
        const GALLERY_WZ &wz = ikgWZ[unit];
        // The name's pieces are the numbers from viewName up to viewExplain, so the explanation
        // has to follow the name directly. A name of three numbers has its pieces at 48, 112 and
        // 176.
        for (int i = wz.viewName; i < wz.viewExplain; i++)
            t.add(i, Key("sa_wzv_", 60 + unit, i - wz.viewName), 48 + 64 * (i - wz.viewName), 32, -50, 64,
                  32);
        // The explanation is two pictures at one place and depth: part 1 of the key, 128 high, and
        // the key without a part, 256 high.
        t.add(wz.viewExplain, Key("sa_wzv_", 90 + unit, 1), 48, 80, -50, 256, 128);
        t.add(wz.viewExplain + 1, Key("sa_wzv_", 90 + unit), 48, 80, -50, 256, 256);
    }
}

constexpr void add_music(Table &t) {
    add_strip(t, kMusicStrip.first, "sa_bgm_", 1, 0);
    t.add(kMusicGround, "sa_bgm_02", 0, 64, 50, 512, 384);
    t.add(kMusicLine, "sa_bgm_02b", 70, 360, -10, 380, 1);
    add_caption_foot(t, kMusicFoot.first, "sa_bgm_", 3);
    for (int i = 0; i < kTracks; i++) {
        // The buttons are 64 wide and 64 apart, so they touch. The chosen one has the same place
        // and lies 50 in front.
        const int x = 70 + 64 * (i % kTracksInRow), y = 94 + 64 * (i / kTracksInRow);
        t.add(kTrackButtons + i, Key("sa_bgm_04", 1 + i), x, y, -100, 64, 64);
        t.add(kChosenTracks + i, Key("sa_bgm_05", 1 + i), x, y, -150, 64, 64);
        add_caption(t, ikgBGMPlay[i].name, "sa_bgm_", 6 + i, 70, kCaption);
    }
}

// Hands on just the rows; the table with its add function is needed only while building.
constexpr auto build() {
    Table t;
    add_title(t);
    add_top_menu(t);
    add_options(t);
    add_stage_select(t);
    add_key_sets(t);
    add_records(t);
    add_movies(t);
    add_models(t);
    add_music(t);
    return t.rows;
}

} // namespace

// constinit makes the compiler work out the whole table, so it is complete before any code runs,
// and a mistake such as a caption without pieces stops the build.
constinit const std::array<IK_TextureINFO_tag, kTitleTextures> ikstTexInfo = build();
