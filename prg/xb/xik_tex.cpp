/*
 * Works out two tables at compile time: the extra mode's units, gathered from the machines'
 * records, and the place, depth and size of each picture, found by its number. build() passes one
 * Table through the add_ functions, each of which fills in the pictures of one screen or group.
 * The units come first, because the picture table takes many of its numbers from their rows. Where
 * a picture is used in several rows, the table holds one position and the screen supplies another
 * y.
 */
#include "prg/xb/xik_tex.h"
#include "prg/gm/machines/records.h"
#include "prg/xb/xik_units.h"

// Each machine goes to the row named by its body.extra, whatever its order in kRecords. Two
// machines with the same number would overwrite each other.
constexpr std::array<EXTRA_WZ, kExtraUnits> ikgXB_WZ = [] {
    std::array<EXTRA_WZ, kExtraUnits> rows = {};
    for (const WZ_RECORD *machine : kRecords) {
        // Finds the machine's type with this number and makes an id of it. The result of the
        // search is not checked, so each paint listed must be among the machine's types.
        const auto id = [=](int type) {
            return GmWzIdOf(*machine, *std::ranges::find(machine->types, type, &TYPE::type));
        };
        // Copies the whole row first; the id and paints are filled in afterwards, or this would
        // overwrite them.
        EXTRA_WZ &row = rows[machine->body.extra] = machine->extra;
        row.id = id(machine->paints[0]);
        // The first paint became the unit's own id, so paints 1 to 3 go to places 0 to 2. A zero
        // leaves the place as the copied row had it.
        for (int i = 0; i < 3; i++)
            if (machine->paints[size_t(i) + 1])
                row.paints[i] = id(machine->paints[size_t(i) + 1]);
    }
    return rows;
}();

namespace {

using Key = PictureKey;
using Table = PictureTable<kExtraTextures>;

constexpr int kFoot = 400;

// Across the screen, in four pieces.
constexpr void add_band(Table &t, int first, const char *name, int number, int y, int z = 0) {
    // Four pieces of 128 make up the 512 of the screen's width, and they take four picture numbers
    // in a row.
    t.add(Pieces{first, first + 3}, name, number, 0, y, z, 128, 64);
}

constexpr void add_top_menu(Table &t) {
    t.add(0, "sa_tbm_01", 0, 0, 0, 512, 512);
    add_band(t, 1, "sa_tbm_", 2, 16, -50);
    add_band(t, 5, "sa_tbm_", 3, kFoot, -50);
    t.add(kTopBar, "sa_tbm_07", 0, int(ikgXB_TMSelectedBar_Y[0]), -100, 352, 32);
    for (int item = 0; item < kTopItems; item++) {
        // The distance between a selected name's numbers and the plain one's. It is measured on
        // item 0 and holds for the others only as long as both groups run in the same order.
        const int y = int(ikgXB_TMSelectedBar_Y[item]),
                  plain = kTopNames.first - ikgXB_TMSelectedName[0].first;
        const Pieces name = ikgXB_TMSelectedName[item];
        // The keys of the messages run backwards: item 0 has 6, item 1 has 5. The blocks of names
        // start at 8, 11 and 14, which leaves room for three items in each.
        t.add(ikgXB_TMSelectedMessage[item], Key("sa_tbm_", 6 - item), 304, 288, -100, 256, 128);
        t.add(name, "sa_tbm_", 8 + item, 64, y, -150, 128, 64);
        t.add(ikgXB_TMSelectedEffect[item], "sa_tbm_", 11 + item, 64, y, -200, 128, 64);
        t.add(Pieces{name.first + plain, name.last + plain}, "sa_tbm_", 14 + item, 64, y, -50, 128, 64);
    }
}

// The list's words: plain, and as selected.
constexpr void add_buttons(Table &t, int first, int key, int z) {
    // Fills eight pictures from `first` on: the word, the three missions' numbers, then two pieces
    // for each duel. It is called once for the plain list and once for the selected one, so both
    // have the same layout.
    const auto y = [](int mission) { return int(ikgXB_ButtonPos_Y[mission]); };
    t.add(first, Key("sa_tbm_", key), 80, y(0), z, 64, 32);
    // The first mission's number is the second piece of the word's own key; the next two have keys
    // of their own. With key 27 that gives 27 for the word and its number, then 28 and 29.
    for (int i = 0; i < kExtraStages; i++)
        t.add(first + 1 + i, Key("sa_tbm_", key + i, i == 0), 144, y(i), z, 32, 32);
    for (int duel = 0; duel < 2; duel++) {
        // The duels take the rows after the missions, and their keys too: from 27 on, they are 30
        // and 31, just below the bar's 32.
        const int at = first + 4 + 2 * duel, mission = kExtraStages + duel;
        t.add(at, Key("sa_tbm_", key + mission), 128, y(mission), z, 64, 32);
        t.add(at + 1, Key("sa_tbm_", key + mission, 1), 192, y(mission), z, 32, 32);
    }
}

constexpr void add_missions(Table &t) {
    t.add(kMissionHead, "sa_tbm_", 20, 0, 0, 0, 128, 64);
    t.add(33, "sa_tbm_23", 0, 64, 0, 512, 16);
    add_band(t, 34, "sa_tbm_", 24, kFoot);
    for (const int kind : {KIND_VORX, KIND_QUIR}) {
        t.add(kMissionEmblem[kind], Key("sa_tbm_", 21 + kind), 384, 0, -50, 128, 128);
        t.add(kMissionMachine[kind], Key("sa_tbm_", 25 + kind), 0, 224, 0, 256, 256);
    }
    add_buttons(t, kButtonWord, 27, -50);
    t.add(kButtonBar, "sa_tbm_32", 0, 0, 0, 240, 32);
    // Only the first number is given, so the selected buttons must be numbered in the same order
    // as the plain ones.
    add_buttons(t, ikgXB_SelectedButton[0][0], 33, -150);
    t.add(kSelectedBar, "sa_tbm_38", 0, 0, -100, 240, 32);

    t.add(kMissionHeading, "sa_tbm_47", 304, 144, -100, 128, 64);
    t.add(kMissionSheet, "sa_tbm_48", 256, 144, 0, 224, 256);
    // Eight in all, with QUIR's five first: the names have keys 39 to 43 for QUIR and 44 to 46 for
    // VORX, and the texts are split in the same way from 49.
    for (int i = 0; i < kMostMissions + kExtraStages; i++) { // VORX's follow QUIR's
        t.add(kMissionName[KIND_QUIR] + i, Key("sa_tbm_", 39 + i), 280, 176, -100, 256, 128);
        t.add(kMissionWords[KIND_QUIR] + i, Key("sa_tbm_", 49 + i), 272, 272, -100, 256, 128);
    }
}

constexpr void add_force_ranks(Table &t) {
    t.add(kForceFrame, "sa_tbr_", 55, 255, 99, -100, 128, 64);
    // VORX's keys leave a gap for QUIR's: ranks 0 to 2 have 57 to 59, and rank 3 goes on at 63.
    // The loop below fills in 60 to 62 with QUIR's ranks 3 to 5.
    for (int rank = 0; rank < int(std::size(kVorxForceRank)); rank++)
        t.add(kVorxForceRank[rank], Key("sa_tbr_", (rank < 3 ? 57 : 60) + rank), 388, 104, -150, 64, 32);
    for (int rank = 3; rank <= 5; rank++)
        t.add(kQuirForceRank[rank], Key("sa_tbr_", 57 + rank), 372, 104, -150, 32, 32);
    // Starts at 404, where the 32 wide picture of QUIR's rank at 372 ends.
    t.add(kForceRankWord, "sa_tbr_60b", 404, 104, -150, 64, 32);
}

// The depth of these pictures is set by the outline that shows them.
constexpr void add_outlines(Table &t) {
    // An entry that gives only its key gets the defaults, a 256 by 256 picture at 256, 144; the
    // smaller ones are details with a place of their own.
    constexpr struct {
        const char *key;
        int x = 256, y = 144, w = 256, h = 256;
    } kPictures[] = {
        {"pao_st10z_a"},                    // 442: VORX's first mission
        {"pao_st10z_b", 401, 352, 64, 32},  //
        {"pao_st10z_c", 301, 210, 128, 32}, //
        {"pao_st10z_d", 390, 244, 64, 128}, //
        {"pao_st10z_e"},                    //
        {"pao_st10z_f", 352, 158, 128, 32}, //
        {"pao_st10_a"},                     // 448: QUIR's first
        {"pao_st10_b", 256, 272, 256, 64},  //
        {"pao_st10_c", 256, 144, 256, 128}, //
        {"pao_st10_d"},                     //
        {"pao_st10_e", 352, 158, 128, 32},  //
        {"pao_st11z_a"},                    // 453: VORX's second
        {"pao_st11z_b", 327, 250, 64, 32},  //
        {"pao_st11z_c", 256, 144, 64, 256}, //
        {"pao_st11z_d"},                    //
        {"pao_st11_a"},                     // 457: QUIR's second
        {"pao_st11_b", 338, 252, 64, 32},   //
        {"pao_st11_c"},                     //
        {"pao_st11_d", 416, 144, 64, 256},  //
        {"pao_st11_e", 431, 160, 32, 32},   // of both
        {"pao_st12z_a"},                    // 462: VORX's third
        {"pao_st12z_b", 426, 149, 32, 32},  //
        {"pao_st12z_c"},                    //
        {"pao_st12z_d"},                    //
        {"pao_st12z_e"},                    //
        {"pao_st12z_f", 352, 156, 128, 32}, //
        {"pao_st12_a"},                     // 468: QUIR's third
        {"pao_st12_b", 426, 149, 32, 32},   //
        {"pao_st12_c"},                     //
        {"pao_st12_d"},                     //
        {"pao_st12_e"},                     //
        {"pao_st12_f", 352, 156, 128, 32},  //
        {"pao_wz_a"},                       // 474: the duels
        {"pao_wz_b"},                       //
        {"pao_wz_c", 352, 148, 128, 32},    //
        {"pao_wz_d"},                       //
        {"pao_wz_e"},                       //
        {"pao_wz_f"},                       //
    };
    // The numbers come from the order of the entries alone, up to 479 for the last. The missions'
    // outlines refer to them by number, so an entry put in between would shift every later
    // picture.
    int number = 442;
    for (const auto &p : kPictures)
        t.add(number++, p.key, p.x, p.y, -200, p.w, p.h);
}

constexpr void add_units(Table &t) {
    // The first row stands for all of them here; a list gives the y of its own row when it shows
    // the picture.
    const int y = int(ikgXB_WZMenuField_Y[0]);
    t.add(kUnitHead, "sa_tbwz_", 1, 0, 0, 0, 128, 64);
    t.add(kUnitEmblem[KIND_VORX], "sa_tbwz_02", 384, 0, 0, 128, 128);
    t.add(kUnitEmblem[KIND_QUIR], "sa_tbwz_03", 384, 0, -50, 128, 128);
    t.add(81, "sa_tbwz_04", 0, 64, 0, 512, 16);
    add_band(t, 82, "sa_tbwz_", 5, kFoot);
    t.add(kUnitSelectedTile, "sa_tbwz_06", 0, y, -100, 32, 32);
    t.add(kUnitTile, "sa_tbwz_07", 0, y, -50, 32, 32);
    t.add(kClearFrame, "sa_tbwz_08", 208, y, -150, 32, 32);
    t.add(kClearMark, "sa_tbwz_09", 208, y, -150, 32, 32);
    // Runs on through both loops: for each force first all selected names, then all plain ones.
    // The pictures further down begin at 52, so 10 to 51 has room for two names each of 21 units.
    int key = 10;
    for (const EXTRA_FORCE &force : kForces)
        for (const auto look : {&EXTRA_WZ::selected, &EXTRA_WZ::listed})
            for (int i = 0; i < force.count; i++)
                t.add(ikgXB_WZ[force.first + i].*look, "sa_tbwz_", key++, 32, y, -150, 64, 32);
    for (int wzno = 0; wzno < kExtraUnits; wzno++)
        t.add(spec_picture(wzno), Key("sa_tbwz_", 52 + wzno), 256, 112, -100, 256, 256);
}

constexpr void add_record_menu(Table &t) {
    const auto y = [](int row) { return int(ikgXB_REC_MenuButton_Y[row]); };
    add_band(t, 191, "sa_tbr_", 1, 0);
    t.add(Pieces{195, 197}, "sa_tbr_", 2, 160, 64, -50, 64, 32);
    t.add(kRecordMenuLine, "sa_tbr_03", 0, 64, 0, 512, 16);
    add_band(t, kRecordMenuFoot.first, "sa_tbr_", 4, kFoot);
    t.add(kRecordMenuBar, "sa_tbr_05", 0, y(1), -50, 512, 32);
    for (int row = 0; row <= kExtraStages; row++) {
        const auto &[left, middle, right] = kRecordMenuSelected[row];
        // The three pieces touch: 96 and 128 make 224, and 64 more make 288. Rows 2 and 3 use the
        // left and middle pieces entered for row 1, and the menu moves them to the row it selects.
        if (row <= 1) { // the rows below differ only in their last piece
            t.add(left, Key("sa_tbr_", 6 + row), 96, y(row), -150, 128, 32);
            t.add(middle, Key("sa_tbr_", 6 + row, 1), 224, y(row), -150, 64, 32);
        }
        // In the first two rows this is the third piece of the row's key, in the others the only
        // one.
        t.add(right, Key("sa_tbr_", 6 + row, row <= 1 ? 2 : 0), 288, y(row), -150, 256, 32);
        if (row > 0)
            t.add(kRecordMenuNames.first + row - 1, Key("sa_tbr_", 10 + row), 192, y(row), -100, 128, 64);
    }
}

constexpr void add_ranking(Table &t) {
    const int y = int(ikgXB_REC_RankButton_Y[0]);
    add_band(t, kRecordHead.first, "sa_tbr_", 80, 0);
    for (int i = 0; i < 2; i++)
        t.add(kRecordMissionMark + i, Key("sa_tbr_", 81 + i), 192, 32, -50, 32, 32);
    t.add(kRecordLine, "sa_tbr_83", 0, 64, 0, 512, 16);
    t.add(kRankingHeading[KIND_QUIR], "sa_tbr_", 52, 96, 64, -100, 128, 512); // down to the foot
    t.add(kRankingHeading[KIND_VORX], "sa_tbr_", 53, 144, 64, -100, 128, 512);
    // The record screen shows the two ends of this band for either side and picks the middle by
    // side. The two pictures after it lie at 128 and 256, just where the band's own middle pieces
    // are.
    add_band(t, kRankingFootLeft, "sa_tb2_", 1, kFoot);
    t.add(335, "sa_tb2_01e", 128, kFoot, 0, 128, 64);
    t.add(336, "sa_tb2_01f", 256, kFoot, 0, 128, 64);

    t.add(kRankingBar, "sa_tb2_02", 0, y, 0, 512, 32);
    t.add(kRankingTile, "sa_tb2_03", 0, y, -50, 32, 32);
    t.add(kRankingPoint, "sa_tb2_04", 288, y, -50, 32, 32);
    t.add(340, "sa_tb2_05", 329, 102, -50, 64, 16);
    t.add(341, "sa_tb2_06", 426, 102, -50, 64, 16);
    for (int place = 0; place < kPlaces; place++) {
        const int top = int(ikgXB_REC_RankButton_Y[place]);
        t.add(kRankingPlaces.first + place, Key("sa_tb2_", 7 + place), 32, top, -100, 32, 32);
        t.add(kRankingSelectedPlace + place, Key("sa_tb2_", 12 + place), 32, top, -100, 32, 32);
    }
    // Two pairs over the same spot: pieces 0 and 2 lie at 64, pieces 1 and 3 at 192.
    for (int i = 0; i < 4; i++)
        t.add(kRankingNobody.first + i, Key("sa_tb2_", 17, i), 64 + 128 * (i % 2), y, -100, 128, 32);
    // A unit's plain and selected names have the same number under different prefixes. As 39 is
    // taken below, there is room for 21 units from 18 on.
    for (int wzno = 0; wzno < kExtraUnits; wzno++) {
        t.add(ikgXB_WZ[wzno].ranked, "sa_tb2_", 18 + wzno, 64, y, -100, 128, 32);
        t.add(ikgXB_WZ[wzno].ranked_selected, "sa_tb3_", 18 + wzno, 64, y, -100, 128, 32);
    }
    // Its position is left at 0, because the ranking gives both x and y for each grade.
    t.add(kRankingNoGrade, "sa_tb2_39", 0, 0, -100, 32, 32);
}

constexpr void add_results(Table &t) {
    t.add(kResultPlace, "sa_tbr_85", 56, 72, -50, 64, 32);
    // The first place's number is the second piece of the key used just above for kResultPlace;
    // the others have whole keys, 86 for the second place and so on.
    for (int place = 0; place < kPlaces; place++)
        t.add(ikgXB_REC_MissionRankNumber[place], Key("sa_tbr_", 85 + place, place == 0), 120, 72, -50, 32,
              32);
    t.add(kResultPlaceEnd, "sa_tbr_90", 160, 72, -50, 32, 32);
    for (int wzno = 0; wzno < kExtraUnits; wzno++)
        t.add(ikgXB_WZ[wzno].heading, "sa_tbr_", 91 + wzno, 192, 64, -50, 128, 32);
    t.add(239, "sa_tbr_112", 281, 102, -100, 64, 32);
    t.add(240, "sa_tbr_113", 417, 102, -100, 64, 32);
    t.add(kResultLine, "sa_tbr_114", 0, kRecordTop, -50, 512, 32);
    add_band(t, kResultFoot.first, "sa_tbr_", 84, kFoot);

    // The first row's label is one piece, the others are two.
    constexpr const char *kLabels[] = {
        "sa_tsta_10",  "sa_tsta_11", "sa_tsta_11b", "sa_tsta_12",  "sa_tsta_12b", "sa_tsta_13",
        "sa_tsta_13b", "sa_tsta_14", "sa_tsta_14b", "sa_tsta_15",  "sa_tsta_15b", "sa_tsta_15c",
        "sa_tsta_15d", "sa_tsta_16", "sa_tsta_16b", "sa_tsta_16c", "sa_tsta_16d"};
    // Odd entries start a row at 57, and even ones after the first continue it at 121, 64 further
    // on. Entry 4, for example, lands at 121 in row (4 + 1) / 2 = 2, and the last, 16, in row 8.
    for (int i = 0; i < int(std::size(kLabels)); i++)
        t.add(kResultLabels.first + i, kLabels[i], i && i % 2 == 0 ? 121 : 57,
              kRecordTop + kRecordRows * ((i + 1) / 2), -100, 64, 32);
    // Three pieces side by side, 32, 64 and 64 wide, so each x is the one before plus its width.
    t.add(kResultRankLabel[0], "sa_ttot_17a", 57, 365, -100, 32, 32);
    t.add(kResultRankLabel[1], "sa_ttot_17c", 89, 365, -100, 64, 32);
    t.add(kResultRankLabel[2], "sa_ttot_17d", 153, 365, -100, 64, 32);
}

// The program puts these where they are needed.
constexpr void add_values(Table &t) {
    // The numbers come from the same kExtraResults that the record screen hands to ik_recordColumn
    // and ik_recordRank, so both sides agree on them. Digit d is the picture digits + d.
    const IK_RECORD_PICTURES &p = kExtraResults;
    for (int i = 0; i < 10; i++)
        t.add(p.digits + i, Key("sa_tsta_", 170 + i), 0, 0, -100, 32, 32);
    t.add(p.dash, "sa_tsta_17a", 0, 0, -100, 16, 16);
    t.add(p.percent, "sa_tsta_17b", 0, 0, -100, 32, 32);
    t.add(p.minutes, "sa_tsta_18", 0, 0, -150, 8, 8);
    t.add(p.seconds, "sa_tsta_19", 0, 0, -150, 8, 8);

    const auto &[large, small] = p.rank;
    constexpr const char *kLarge[] = {"sa_ttot_13g", "sa_ttot_13f", "sa_ttot_13e", "sa_ttot_13d",
                                      "sa_ttot_13c", "sa_ttot_13b", "sa_ttot_13a", "sa_ttot_13s"};
    constexpr const char *kSmall[] = {"sa_ttot_12g", "sa_ttot_12f", "sa_ttot_12e", "sa_ttot_12d",
                                      "sa_ttot_12c", "sa_ttot_12b", "sa_ttot_12a", "sa_ttot_12s"};
    // Both lists run from g at 0 to s at 7. The loop is sized by the large one, so the small one
    // must be as long.
    for (size_t i = 0; i < std::size(kLarge); i++) {
        t.add(large.grade[i], kLarge[i], 0, 0, -100, 32, 32);
        t.add(small.grade[i], kSmall[i], 0, 0, -100, 32, 32);
    }
    t.add(large.plus, "sa_ttot_14c", 0, 0, -150, 16, 16);
    t.add(large.minus, "sa_ttot_14d", 0, 0, -150, 16, 16);
    t.add(small.plus, "sa_ttot_14", 0, 0, -150, 16, 16);
    t.add(small.minus, "sa_ttot_14b", 0, 0, -150, 16, 16);
}

// The order of the calls matters only if two of them enter the same number. A number that none of
// them enters keeps the table's default row.
constexpr auto build() {
    Table t;
    add_top_menu(t);
    add_missions(t);
    add_force_ranks(t);
    add_outlines(t);
    add_units(t);
    add_record_menu(t);
    add_ranking(t);
    add_results(t);
    add_values(t);
    return t.rows;
}

} // namespace

// constinit makes the compiler reject the table if it can't be worked out at compile time, so it
// is ready before any code runs.
constinit const std::array<IK_TextureINFO_tag, kExtraTextures> ikxbTexInfo = build();
