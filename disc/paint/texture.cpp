/*
 * Packs paintings into one texture file: a header, the records of the colour tables, the records
 * of the pictures, and then the data that these point to. texture_set checks the pictures, has
 * read turn them into plain pixels, and groups those of 4 and 8 bits by table. Only when all are
 * read does choose_colours settle each table, since it needs the pixels of every user. encode
 * comes last, as it looks up the entries found there.
 */
#include "disc/paint/texture.h"
#include "prg/cmn/xts.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <libimagequant.h>
#include <map>
#include <omp.h>
#include <strings.h>

constexpr int kSolid = 0x80; // full opacity, as the synthesizer counts it

namespace {
struct Pixel {
    uint8_t r, g, b, a;
    // The order makes pixels usable as keys of a map, and has colours come in the same sequence on
    // each run.
    auto operator<=>(const Pixel &) const = default;
};

// Pictures of one table, and the colours that it comes to have.
struct Table {
    int bits;
    // Users are positions in the list of pictures. The index holds every colour that occurs in
    // them, so encode finds each pixel's entry.
    std::vector<size_t> users;
    std::vector<Pixel> colours;
    std::map<Pixel, uint8_t> index;
};
} // namespace

// Returns a picture's colours, not premultiplied. Invisible pixels get the mean colour of the half visible
// ones, or letters would have dark rims where the bilinear filter mixes them in.
static std::vector<Pixel> read(const Painting &picture) {
    const auto *row = cairo_image_surface_get_data(picture.surface.get());
    // Cairo may pad its rows, so the way from one row to the next is the stride and not 4 times
    // the width.
    const int stride = cairo_image_surface_get_stride(picture.surface.get());
    std::vector<Pixel> pixels;
    uint64_t sum[3] = {}, weight = 0;
    for (int y = 0; y < picture.height; y++, row += stride) {
        for (int x = 0; x < picture.width; x++) {
            uint32_t argb;
            std::memcpy(&argb, row + 4 * x, 4);
            const uint32_t a = argb >> 24;
            const auto straight = [&](int shift) {
                // Undoes the premultiplying, rounded: 64 at alpha 128 becomes (64 * 255 + 64) /
                // 128 = 128. Alpha 0 has no colour to win back and would divide by zero.
                return uint8_t(a ? std::min(255u, ((argb >> shift & 255) * 255 + a / 2) / a) : 0);
            };
            // The rounding gives 0 only for alpha 0 and 128 only for 255: alpha 1 stays 1, and 254
            // becomes 127. So "invisible" and "solid" mean the same before and after.
            const Pixel p = {straight(16), straight(8), straight(0), uint8_t((a * kSolid + 127) / 255)};
            pixels.push_back(p);
            if (p.a != 0 && p.a != kSolid) {
                sum[0] += uint64_t{p.r} * p.a, sum[1] += uint64_t{p.g} * p.a, sum[2] += uint64_t{p.b} * p.a;
                weight += p.a;
            }
        }
    }
    // This needs a second pass, because the mean is known only after the last pixel. Without half
    // visible pixels the weight is 0, and the invisible ones stay black.
    for (Pixel &p : pixels)
        if (p.a == 0 && weight)
            p = {uint8_t(sum[0] / weight), uint8_t(sum[1] / weight), uint8_t(sum[2] / weight), 0};
    return pixels;
}

// Colours count by how much of them is seen, so two invisible pixels are equal whatever their
// colour. A difference in opacity counts double. The result is squared, which is enough for
// comparing.
static int distance(Pixel a, Pixel b) {
    const auto seen = [](int colour, int alpha) { return colour * alpha / kSolid; };
    const int r = seen(a.r, a.a) - seen(b.r, b.a), g = seen(a.g, a.a) - seen(b.g, b.a),
              blue = seen(a.b, a.a) - seen(b.b, b.a), alpha = 2 * (a.a - b.a);
    return r * r + g * g + blue * blue + alpha * alpha;
}

// Choose the colours of a table for all that its pictures hold.
static void choose_colours(Table &table, const std::vector<std::vector<Pixel>> &pictures) {
    std::map<Pixel, uint32_t> count;
    size_t all = 0;
    for (const size_t user : table.users)
        for (const Pixel &p : pictures[user])
            count[p]++, all++;

    const size_t most = size_t{1} << table.bits;
    // If all colours fit, they are taken as they are, and the table may stay partly empty.
    if (count.size() <= most) {
        for (const auto &[p, n] : count)
            table.colours.push_back(p);
    } else {
        omp_set_num_threads(1); // the same colours on every machine
        liq_attr *attributes = liq_attr_create();
        liq_set_max_colors(attributes, int(most));
        liq_set_speed(attributes, 1);
        liq_histogram *histogram = liq_histogram_create(attributes);
        std::vector<liq_histogram_entry> entries;
        const auto colour = [](Pixel p) {
            return liq_color{p.r, p.g, p.b, uint8_t(std::min(255, p.a * 255 / kSolid))};
        };
        // Flat areas keep their very colour: pictures with tables of their own lie side by side on the
        // screen.
        std::vector<std::pair<uint32_t, Pixel>> flat;
        for (const auto &[p, n] : count) {
            entries.push_back({colour(p), n});
            // Flat means more than a two-hundredth of all pixels of the table: in a single picture
            // of 256 x 256, at least 328 of them.
            if (n > all / 200)
                flat.push_back({n, p});
        }
        // Sorting backwards puts the most frequent first. At most half the entries are fixed, 8 of
        // 16 or 128 of 256, and the rest are left for shades and soft edges.
        std::sort(flat.rbegin(), flat.rend());
        flat.resize(std::min(flat.size(), most / 2));
        liq_histogram_add_colors(histogram, attributes, entries.data(), int(entries.size()), 0);
        for (const auto &[n, p] : flat)
            liq_histogram_add_fixed_color(histogram, colour(p), 0);
        liq_result *result = nullptr;
        if (liq_histogram_quantize(histogram, attributes, &result) != LIQ_OK)
            refuse("no colours found for a table of %d bits", table.bits);
        // The palette belongs to the result, so its colours are copied before that is destroyed.
        const liq_palette *palette = liq_get_palette(result);
        for (unsigned i = 0; i < palette->count; i++) {
            const liq_color c = palette->entries[i];
            table.colours.push_back({c.r, c.g, c.b, uint8_t((c.a * kSolid + 127) / 255)});
        }
        liq_result_destroy(result);
        liq_histogram_destroy(histogram);
        liq_attr_destroy(attributes);
        // Invisible entries get back the colour that read gave them, which the filter mixes into
        // the edges. If the pictures have several such colours, the last in the map's order stays.
        for (const auto &[p, n] : count) // the colour behind what is invisible is ours
            if (p.a == 0)
                for (Pixel &c : table.colours)
                    if (c.a == 0)
                        c = p;
    }
    // Each different colour is matched once, not each pixel. Entry numbers fit a byte, as a table
    // has at most 256.
    for (const auto &[p, n] : count) {
        const auto nearest =
            std::min_element(table.colours.begin(), table.colours.end(),
                             [&](Pixel a, Pixel b) { return distance(a, p) < distance(b, p); });
        table.index[p] = uint8_t(nearest - table.colours.begin());
    }
}

// Where entry `i` lies in the table: 8-bit ones are 16 x 16, with 8 to 15 and 16 to 23 of each 32 exchanged.
static size_t place(int bits, size_t i) {
    // Entry 8 goes to 16 and entry 16 to 8, while 0 to 7 and 24 to 31 stay. Tables of 4 bits keep
    // their order.
    const size_t swap = i >> 3 & 3;
    return bits == 8 && (swap == 1 || swap == 2) ? i ^ 0x18 : i;
}

// The synthesizer takes black as transparent in pictures of 16 and 24 bits, so black is made a little
// lighter.
static Pixel not_black(Pixel p, uint8_t least) {
    return p.r < least && p.g < least && p.b < least ? Pixel{0, 0, least, p.a} : p;
}

static Bytes encode(const std::vector<Pixel> &pixels, int bits, const Table *table) {
    Bytes data;
    for (size_t i = 0; i < pixels.size(); i++) {
        const Pixel p = pixels[i];
        if (bits == 8) {
            data.push_back(table->index.at(p));
        } else if (bits == 4) {
            // Two pixels share a byte, the first in the lower half: entries 3 and 10 give 0xA3.
            if (i % 2 == 0)
                data.push_back(table->index.at(p));
            else
                data.back() = uint8_t(data.back() | table->index.at(p) << 4);
        } else if (bits == 32) {
            data.insert(data.end(), {p.r, p.g, p.b, p.a});
        } else {
            // These depths store no alpha, so pixels under half opacity become black, which is
            // transparent, and must not go through not_black. The least blue is 8 for 16 bits,
            // because the three lowest bits are cut off and 7 would end as black again.
            const Pixel q = p.a < kSolid / 2 ? Pixel{} : not_black(p, bits == 24 ? 1 : 8);
            // Five bits a colour, red lowest and the top bit 0: pure red becomes 31, pure blue 31
            // << 10.
            const int word = q.r >> 3 | q.g >> 3 << 5 | q.b >> 3 << 10;
            if (bits == 24)
                data.insert(data.end(), {q.r, q.g, q.b});
            else
                data.insert(data.end(), {uint8_t(word), uint8_t(word >> 8)});
        }
    }
    return data;
}

static void set_name(char (&field)[32], const std::string &name) {
    // A name may have 31 characters at most, so that a zero is left at its end. The records are
    // zeroed beforehand, so the rest of the field needs no filling.
    if (name.size() >= sizeof field)
        refuse("the name %s is too long", name.c_str());
    std::memcpy(field, name.data(), name.size());
}

Bytes texture_set(const std::vector<Texture> &textures) {
    std::vector<std::vector<Pixel>> pictures;
    std::vector<std::string> names; // of the tables, in their order in the file
    std::map<std::string, Table> tables;
    for (size_t i = 0; i < textures.size(); i++) {
        const Texture &t = textures[i];
        if (!std::has_single_bit(unsigned(t.picture.width)) ||
            !std::has_single_bit(unsigned(t.picture.height)) || t.picture.width > 1024 ||
            t.picture.height > 1024)
            refuse("%s is %d x %d: sides are powers of two up to 1024", t.key.c_str(), t.picture.width,
                   t.picture.height);
        // Names that differ only in upper and lower case count as the same.
        for (size_t k = 0; k < i; k++)
            if (strcasecmp(textures[k].key.c_str(), t.key.c_str()) == 0)
                refuse("there are two pictures called %s", t.key.c_str());
        pictures.push_back(read(t.picture));
        if (t.bits == 4 || t.bits == 8) {
            // A picture that names no table gets one under its own key. `names` keeps the order of
            // first use, which the sorted map would lose.
            const std::string name = t.table.empty() ? t.key : t.table;
            const auto [table, is_new] = tables.try_emplace(name, Table{t.bits, {}, {}, {}});
            if (is_new)
                names.push_back(name);
            if (table->second.bits != t.bits)
                refuse("%s shares a table with pictures of another depth", t.key.c_str());
            table->second.users.push_back(i);
        } else if (t.bits != 16 && t.bits != 24 && t.bits != 32) {
            refuse("%s has %d bits", t.key.c_str(), t.bits);
        }
    }

    XTS_HEADER header = {};
    std::memcpy(&header.id, "XTS", 4);
    header.ver = 1;
    header.clut_total = uint16_t(names.size());
    header.img_total = uint16_t(textures.size());
    const size_t records =
        sizeof header + names.size() * sizeof(XTS_CLUTINFO) + textures.size() * sizeof(XTS_IMAGEINFO);
    // The space for all records is laid out first, so their number and order below must match this
    // sum, or they would run into the data.
    Bytes file(records);
    const auto append = [&](const Bytes &data) {
        const size_t at = file.size();
        file.insert(file.end(), data.begin(), data.end());
        // Fills up to a multiple of 16 so that the next data starts on one: a file that has grown
        // to 180 bytes goes on to 192.
        file.resize((file.size() + 15) / 16 * 16);
        return uint32_t(at);
    };
    size_t at = 0;
    const auto record = [&](const auto &what) {
        // The place is looked up anew each time, since append may have moved the file in memory.
        std::memcpy(&file[at], &what, sizeof what);
        at += sizeof what;
    };
    record(header);
    for (const std::string &name : names) {
        Table &table = tables.at(name);
        choose_colours(table, pictures);
        // The first user decides for the whole table. The doubling waits until the colours are
        // matched, because the index goes by the true opacity; 128 would give 256 and is held at
        // 255.
        if (textures[table.users[0]].strengthened)
            for (Pixel &c : table.colours)
                c.a = uint8_t(std::min(2 * c.a, 255));
        // Four bytes an entry make 64 or 1024 in all, and entries without a colour stay zero.
        Bytes colours(size_t{4} << table.bits);
        for (size_t i = 0; i < table.colours.size(); i++)
            std::memcpy(&colours[4 * place(table.bits, i)], &table.colours[i], 4);
        XTS_CLUTINFO info = {};
        set_name(info.key_name, name);
        info.data_addr = append(colours);
        info.data_size = uint32_t(colours.size());
        info.width = table.bits == 8 ? 16 : 8;
        info.height = table.bits == 8 ? 16 : 2;
        info.bit_mode = 32;
        record(info);
    }
    for (size_t i = 0; i < textures.size(); i++) {
        const Texture &t = textures[i];
        // Pictures of more than 8 bits have no table, and encode doesn't touch the pointer for
        // them.
        const std::string name = t.bits > 8 ? "" : t.table.empty() ? t.key : t.table;
        const Bytes data = encode(pictures[i], t.bits, name.empty() ? nullptr : &tables.at(name));
        XTS_IMAGEINFO info = {};
        set_name(info.key_name, t.key);
        set_name(info.use_clut_name, name);
        info.data_addr = append(data);
        info.data_size = uint32_t(data.size());
        info.width = uint16_t(t.picture.width);
        info.height = uint16_t(t.picture.height);
        info.bit_mode = uint8_t(t.bits);
        record(info);
    }
    return file;
}
