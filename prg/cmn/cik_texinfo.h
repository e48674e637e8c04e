// A row of a program's picture table. Programs and the disc's recipes share these tables, so that a picture
// is painted for its place.
#pragma once
#include <array>
#include <ranges>

struct IK_TextureINFO_tag {
    char bmpName[12];    // how the texture sets call it; rows can share a picture
    float x, y, z, w, h; // pixels from the screen's top left corner; smaller z is nearer
};

// Pictures that follow one another in the table, and are shown together.
struct Pieces {
    int first, last;
    constexpr auto all() const { return std::views::iota(first, last + 1); }
};

// ---- for building a table while it is compiled ----

struct PictureKey {
    char text[sizeof IK_TextureINFO_tag::bmpName] = {};

    constexpr PictureKey(const char *name) {
        for (int i = 0; name[i]; i++)
            text[i] = name[i]; // the compiler refuses what is too long
    }
    // Makes names like "name07", "name07b" and "name07c". The number must be below 1000.
    constexpr PictureKey(const char *name, int number, int part = 0) : PictureKey(name) {
        int end = 0;
        while (text[end])
            end++;
        if (number >= 100)
            text[end++] = char('0' + number / 100);
        text[end++] = char('0' + number / 10 % 10);
        text[end++] = char('0' + number % 10);
        if (part)
            text[end++] = char('a' + part);
    }
};

template <unsigned N> struct PictureTable {
    std::array<IK_TextureINFO_tag, N> rows = {};

    constexpr void add(int number, PictureKey key, int x, int y, int z, int w, int h) {
        IK_TextureINFO_tag &row = rows[unsigned(number)];
        if (row.bmpName[0])
            throw "this number has a picture";
        for (int i = 0; key.text[i]; i++)
            row.bmpName[i] = key.text[i];
        row.x = float(x), row.y = float(y), row.z = float(z), row.w = float(w), row.h = float(h);
    }
    // Pieces of one size, side by side from x on. Their keys differ in a letter.
    constexpr void add(Pieces pieces, const char *name, int key, int x, int y, int z, int w, int h) {
        for (const int number : pieces.all()) {
            const int part = number - pieces.first;
            add(number, PictureKey(name, key, part), x + w * part, y, z, w, h);
        }
    }
};
