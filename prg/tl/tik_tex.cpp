#include "prg/tl/tik_tex.h"

namespace {

struct Key {
    char text[sizeof IK_TextureINFO_tag::bmpName] = {};

    constexpr Key(const char *name) {
        for (int i = 0; name[i]; i++)
            text[i] = name[i]; // the compiler refuses what is too long
    }
    constexpr Key(const char *name, int number) : Key(name) { // from 1 to 99
        int end = 0;
        while (text[end])
            end++;
        text[end] = char('0' + number / 10);
        text[end + 1] = char('0' + number % 10);
        text[end + 2] = 0;
    }
};

struct Table {
    std::array<IK_TextureINFO_tag, kTitleTextures> rows = {};

    constexpr void add(int number, Key key, int x, int y, int z, int w, int h) {
        IK_TextureINFO_tag &row = rows[unsigned(number)];
        if (row.bmpName[0])
            throw "this number has a picture";
        for (int i = 0; key.text[i]; i++)
            row.bmpName[i] = key.text[i];
        row.x = float(x), row.y = float(y), row.z = float(z), row.w = float(w), row.h = float(h);
    }
};

// The whole screen in ten pieces.
constexpr void add_ground(Table &t, int number, const char *name) {
    t.add(number, Key(name, 1), 0, 0, 0, 512, 256);
    t.add(number + 1, Key(name, 2), 0, 256, 0, 512, 64);
    for (int i = 0; i < 8; i++)
        t.add(number + 2 + i, Key(name, 3 + i), 128 * (i % 4), 320 + 64 * (i / 4), 0, 128, 64);
}

constexpr void add_title(Table &t) {
    // The ground, from the top down.
    t.add(0, "sa_title29", 0, 0, 0, 128, 64);
    t.add(1, "sa_title29b", 128, 0, 0, 128, 64);
    t.add(2, "sa_title29c", 256, 0, 0, 128, 64);
    t.add(3, "sa_title29d", 384, 0, 0, 128, 64);
    t.add(6, "sa_title30", 0, 64, 0, 512, 256);
    t.add(25, "sa_title40", 0, 320, 0, 128, 128);
    t.add(26, "sa_title40b", 128, 320, 0, 128, 128);
    t.add(27, "sa_title40c", 256, 320, 0, 128, 128);
    t.add(28, "sa_title40d", 384, 320, 0, 128, 128);
    // The word mark.
    t.add(11, "sa_title32", 0, 32, -50, 256, 128);
    t.add(12, "sa_title32b", 256, 32, -50, 256, 128);
    // The prompt, and the light that passes through it.
    t.add(15, "sa_title34", 128, 384, -50, 128, 32);
    t.add(16, "sa_title34b", 256, 384, -50, 128, 32);
    t.add(17, "sa_title35", 128, 384, -100, 128, 32);
    t.add(18, "sa_title35b", 256, 384, -100, 128, 32);
    // On black: the notice line, the word mark, and its flash.
    t.add(29, "sa_title42", 0, 416, 0, 128, 32);
    t.add(30, "sa_title42b", 128, 416, 0, 128, 32);
    t.add(31, "sa_title42c", 256, 416, 0, 128, 32);
    t.add(32, "sa_title42d", 384, 416, 0, 128, 32);
    t.add(33, "sa_title44", 0, 32, 50, 512, 256);
    t.add(34, "sa_title45", 0, 32, 0, 256, 128);
    t.add(35, "sa_title45b", 256, 32, 0, 256, 128);
}

// A row's words in two halves; the selected row's bar, which pulses at its point.
constexpr void add_menu_row(Table &t, int row, int number, int key) {
    const int y = kMenuTop + kMenuRows * row + 2;
    t.add(number, Key("sa_menu_m", key), 0, y, -50, 128, 32);
    t.add(number + 1, Key("sa_menu_m", key + 1), 128, y, -50, 128, 32);
}
constexpr void add_menu_bar(Table &t, int row, int number, int key, int point) {
    const int y = kMenuTop + kMenuRows * row;
    t.add(number, Key("sa_menu_m", key), 0, y, -100, 256, 64);
    t.add(number + 1, Key("sa_menu_m", key + 1), 256, y, -100, 64, 64);
    t.add(point, "sa_menu_m11", 296, y + 3, -150, 16, 16);
    t.add(point + 1, "sa_menu_m12", 296, y + 19, -150, 16, 16);
}

constexpr void add_top_menu(Table &t) {
    add_ground(t, 36, "sa_menu_m");
    add_menu_row(t, 0, 58, 13);
    add_menu_row(t, 1, 46, 15);
    add_menu_row(t, 1, 60, 17); // locked
    add_menu_row(t, 2, 48, 19);
    add_menu_row(t, 2, 62, 21); // locked
    add_menu_row(t, 3, 64, 23);
    add_menu_row(t, 4, 66, 25);
    add_menu_row(t, 5, 68, 27);
    add_menu_bar(t, 0, 70, 29, 82);
    add_menu_bar(t, 1, 50, 31, 54);
    add_menu_bar(t, 1, 72, 33, 84); // locked
    add_menu_bar(t, 2, 52, 35, 56);
    add_menu_bar(t, 2, 74, 37, 86); // locked
    add_menu_bar(t, 3, 76, 39, 88);
    add_menu_bar(t, 4, 78, 41, 90);
    add_menu_bar(t, 5, 80, 43, 92);
    // What the band says: of rows and locked rows, of the gallery's three, of new game and continue.
    for (int i = 0; i < 11; i++)
        t.add(94 + i, Key("sa_menu_m", 45 + i), 32, 376, -50, 256, 64);
    t.add(117, "sa_menu_m56", 32, 376, -50, 256, 64);
    t.add(118, "sa_menu_m57", 32, 376, -50, 256, 64);
    // Choices within a row: the bar runs on to the screen's other edge, and the chosen one has a plate.
    const int story = kMenuTop, gallery = kMenuTop + 4 * kMenuRows;
    t.add(105, "sa_menu_m58", 192, story, -150, 256, 64);
    t.add(106, "sa_menu_m59", 448, story, -150, 64, 64);
    t.add(113, "sa_menu_m60", 192, story + 3, -200, 64, 32);
    t.add(114, "sa_menu_m61", 256, story + 3, -200, 64, 32);
    t.add(115, "sa_menu_m62", 320, story + 3, -200, 64, 32);
    t.add(116, "sa_menu_m63", 384, story + 3, -200, 64, 32);
    t.add(107, "sa_menu_m64", 192, gallery, -150, 256, 64);
    t.add(108, "sa_menu_m65", 448, gallery, -150, 64, 64);
    t.add(109, "sa_menu_m66", 192, gallery + 3, -200, 128, 32);
    t.add(110, "sa_menu_m67", 256, gallery + 3, -200, 64, 32);
    t.add(111, "sa_menu_m68", 320, gallery + 3, -200, 64, 32);
    t.add(112, "sa_menu_m69", 384, gallery + 3, -200, 128, 32);
}

// A picture of an options row, in its middle.
constexpr void add_option(Table &t, int row, int number, int key, int x, int w, int z = -50) {
    t.add(number, Key("sa_op_", key), x, kOptionTop + kOptionRows * row + 3, z, w, 32);
}
// A part of its bar.
constexpr void add_option_bar(Table &t, int row, int number, int key, int x, int w) {
    t.add(number, Key("sa_op_", key), x, kOptionTop + kOptionRows * row, -100, w, 64);
}

constexpr void add_options(Table &t) {
    add_ground(t, 119, "sa_op_");
    // The question whether to save: its sheet, and yes and no, each alone and chosen.
    t.add(129, "sa_omc_01", 96, 96, -400, 256, 128);
    t.add(130, "sa_omc_01b", 352, 96, -400, 128, 64);
    t.add(131, "sa_omc_01c", 352, 160, -400, 128, 64);
    t.add(132, "sa_omc_02", 96, 160, -500, 128, 64);
    t.add(133, "sa_omc_02b", 224, 160, -500, 128, 64);
    t.add(134, "sa_omc_03", 96, 160, -500, 128, 64);
    t.add(135, "sa_omc_03b", 224, 160, -500, 128, 64);

    // What the rows are called. Music is one piece, the others two.
    for (int row = 0, number = 136; row < 7; row++) {
        add_option(t, row, number, number - 125, 32, 64);
        number++;
        if (row != 3) {
            add_option(t, row, number, number - 125, 96, 128);
            number++;
        }
    }
    // The selected row's name, and what the band says about it.
    for (int row = 0; row < 7; row++) {
        add_option_bar(t, row, 149 + 2 * row, 24 + 2 * row, 0, 256);
        t.add(150 + 2 * row, Key("sa_op_", 25 + 2 * row), 0, 404, -50, 512, 32);
    }

    // What can be chosen.
    constexpr int kFirst = 224, kSecond = 320, kSlider = 204;
    add_option(t, 1, 177, 38, kFirst, 64);
    add_option(t, 1, 178, 39, kSecond, 64);
    add_option(t, 2, 179, 40, kFirst, 64);
    add_option(t, 2, 180, 41, kFirst + 64, 32);
    add_option(t, 2, 181, 42, kSecond, 64);
    add_option(t, 3, 182, 43, kFirst, 64);
    add_option(t, 3, 183, 44, kSecond, 64);
    add_option(t, 4, 184, 45, kSlider, 128);
    add_option(t, 4, 185, 46, kSlider + 128, 128);
    add_option(t, 5, 187, 47, kFirst, 64);
    add_option(t, 5, 188, 48, kSecond, 64);
    add_option(t, 6, 189, 49, kFirst, 64);
    add_option(t, 6, 190, 50, kSecond, 64);

    // What is chosen.
    add_option(t, 1, 191, 51, kFirst, 64, -60);
    add_option(t, 1, 192, 52, kSecond, 64, -60);
    add_option(t, 2, 193, 53, kFirst, 128, -60);
    add_option(t, 2, 194, 54, kSecond, 64, -60);
    add_option(t, 3, 195, 55, kFirst, 64, -60);
    add_option(t, 3, 196, 56, kSecond, 64, -60);
    add_option(t, 4, 197, 57, kSlider, 256, -200);
    add_option(t, 6, 200, 58, kFirst, 64, -60);
    add_option(t, 6, 201, 59, kSecond, 64, -60);
    for (int type = 0; type < 6; type++) { // "type" and its number; some types share the first
        constexpr int kWord[] = {230, 0, 233, 0, 236, 238}, kNumber[] = {231, 232, 234, 235, 237, 239};
        if (kWord[type])
            add_option(t, 0, kWord[type], 60, 216, 64, -60);
        add_option(t, 0, kNumber[type], 61 + type, 280, 32, -60);
    }

    // The same on the selected row's bar: first all, then the chosen one on its plate. Rows 3 and 6 borrow
    // from row 1.
    add_option_bar(t, 1, 204, 67, 192, 128);
    add_option_bar(t, 1, 205, 68, kSecond, 128);
    add_option_bar(t, 2, 206, 69, 192, 128);
    add_option_bar(t, 2, 207, 70, kSecond, 128);
    add_option_bar(t, 4, 209, 71, 192, 128);
    add_option_bar(t, 4, 210, 72, kSecond, 128);
    add_option_bar(t, 5, 211, 73, 192, 128);
    add_option_bar(t, 5, 212, 74, kSecond, 128);
    add_option(t, 1, 208, 75, kFirst, 64, -150);
    add_option(t, 1, 213, 76, kSecond, 64, -150);
    add_option(t, 2, 214, 77, kFirst, 64, -150);
    add_option(t, 2, 215, 78, kFirst + 64, 32, -150);
    add_option(t, 2, 216, 79, kSecond, 128, -150);
    add_option(t, 4, 217, 80, kSlider, 128, -150);
    add_option(t, 4, 218, 81, kSlider + 128, 128, -150);
    add_option(t, 5, 219, 82, kFirst, 64, -150);
    add_option(t, 5, 220, 83, kSecond, 64, -150);
    for (int type = 0; type < 6; type++) {
        if (type % 2 == 0)
            add_option_bar(t, 0, 221 + 3 * (type / 2), 84, 192, 256);
        add_option(t, 0, 222 + 3 * (type / 2) + type % 2, 85 + type, 280, 32, -150);
    }
}

constexpr void add_stage_select(Table &t) {
    for (int i = 0; i < 4; i++) {
        t.add(706 + i, Key("sa_ss_", 1 + i), 128 * i, 0, -50, 128, 64);
        t.add(712 + i, Key("sa_ss_", 7 + i), 128 * i, 384, 0, 128, 64);
    }
    t.add(710, "sa_ss_05", 0, 64, 0, 512, 256);
    t.add(711, "sa_ss_06", 0, 320, 0, 512, 64);
    // The band: what the buttons do, and a sentence for each stage, in two or three pieces.
    t.add(717, "sa_ss_12", 256, 404, -50, 256, 32);
    for (int stage = 0, number = 718; stage < 9; stage++) {
        const bool three = stage == 0 || stage == 3 || stage == 5 || stage == 7 || stage == 8;
        t.add(number, Key("sa_ss_", number - 705), 0, 372, -50, 256, 32);
        number++;
        t.add(number, Key("sa_ss_", number - 705), 256, 372, -50, three ? 128 : 256, 32);
        number++;
        if (three) {
            t.add(number, Key("sa_ss_", number - 705), 384, 372, -50, 128, 32);
            number++;
        }
    }
    // The tiles, in four pieces, and as the chosen one.
    for (int stage = 0; stage < 9; stage++) {
        const int x = 40 + 144 * (stage % 3), y = 96 + 80 * (stage / 3);
        for (int i = 0; i < 4; i++)
            t.add(749 + 4 * stage + i, Key("sa_ss_", 36 + 4 * stage + i), x + 64 * (i % 2), y + 32 * (i / 2),
                  -50, 64, 32);
        t.add(785 + stage, Key("sa_ss_", 72 + stage), x, y, -100, 128, 64);
    }
}

// Key sets: the whole picture, which reaches beyond the screen; the rows in which some of them differ; and
// which of the six it is.
constexpr void add_key_sets(Table &t) {
    t.add(901, "sa_key_01", 0, 0, 0, 512, 512);
    t.add(902, "sa_key_02", 344, 180, -50, 128, 64);
    t.add(903, "sa_key_03", 32, 96, -50, 128, 64);
    t.add(904, "sa_key_04", 344, 96, -50, 128, 64);
    t.add(905, "sa_key_05", 32, 96, -50, 128, 64);
    t.add(906, "sa_key_06", 344, 96, -50, 128, 64);
    t.add(913, "sa_key_07", 344, 264, -50, 128, 32);
    for (int set = 0; set < 6; set++)
        t.add(907 + set, Key("sa_key_", 8 + set), 192, 28, -100, 256, 64);
}

constexpr auto build() {
    Table t;
    add_title(t);
    add_top_menu(t);
    add_options(t);
    add_stage_select(t);
    add_key_sets(t);
    return t.rows;
}

} // namespace

constinit const std::array<IK_TextureINFO_tag, kTitleTextures> ikstTexInfo = build();
