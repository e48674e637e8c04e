#include "console/gs/transfer.h"
#include "console/gs/draw.h"
#include "console/gs/pages.h"
#include "console/gs/texture.h"
#include "console/machine.h"
#include <algorithm>
#include <cstring>

namespace gs {

namespace {

struct Place {
    const Storage *storage;
    uint32_t base, width, x, y, pixel_bits;
};

// A transfer between host and memory knows which pixel comes next, and keeps the bytes of one that was cut by
// the end of a quadword.
struct {
    Place place;
    uint32_t w, h, x, y; // x and y count from the image's corner. It is over when y is h.
    bool out;
    uint8_t rest[4];
    uint32_t rests;
} transfer;

Place place(uint64_t buffer, uint64_t position) {
    const int psm = buffer >> 24 & 63;
    const Place p = {storage(psm),
                     uint32_t(buffer & 0x3fff),
                     uint32_t(buffer >> 16 & 63),
                     uint32_t(position & 2047),
                     uint32_t(position >> 16 & 2047),
                     uint32_t(pixel_bits(psm))};
    if (!p.storage)
        machine::stop("gs: BITBLTBUF %016llx: no such storage mode", (unsigned long long)buffer);
    return p;
}

// These `n` pixels follow one another in one row of one block.
struct Pixels {
    uint8_t *at;     // This is the first pixel's word.
    uint32_t nibble; // A word of 4 bits starts at this bit of the byte.
    uint32_t n;
};
Pixels pixels_at(const Place &p, uint32_t x, uint32_t y, uint32_t most) {
    const Storage &s = *p.storage;
    x = (p.x + x) & 2047, y = (p.y + y) & 2047;
    const uint32_t offset = block_offset(s, x, y);
    return {memory + block_address(s, p.base, p.width, x, y) + offset / 8, offset & 4,
            std::min(most, (1u << s.block_w) - (x & ((1u << s.block_w) - 1)))};
}

uint32_t get(const Place &p, const Pixels &r, uint32_t i) {
    switch (p.storage->bits) {
    case 32:
        return reinterpret_cast<const uint32_t *>(r.at)[i] >> p.storage->shift &
               uint32_t((1ull << p.pixel_bits) - 1);
    case 16:
        return reinterpret_cast<const uint16_t *>(r.at)[i];
    case 8:
        return r.at[i];
    default:
        return r.at[(r.nibble + i * 4) / 8] >> (r.nibble + i * 4) % 8 & 15;
    }
}

void put(const Place &p, const Pixels &r, uint32_t i, uint32_t value) {
    switch (p.storage->bits) {
    case 32: {
        uint32_t &word = reinterpret_cast<uint32_t *>(r.at)[i];
        const uint32_t mask = uint32_t((1ull << p.pixel_bits) - 1) << p.storage->shift;
        word = (word & ~mask) | (value << p.storage->shift & mask);
        break;
    }
    case 16:
        reinterpret_cast<uint16_t *>(r.at)[i] = uint16_t(value);
        break;
    case 8:
        r.at[i] = uint8_t(value);
        break;
    default: {
        uint8_t &byte = r.at[(r.nibble + i * 4) / 8];
        const int shift = (r.nibble + i * 4) % 8;
        byte = uint8_t((byte & ~(15 << shift)) | value << shift);
    }
    }
}

void copy(const Place &from, const Place &to, uint32_t w, uint32_t h, int order) {
    if (from.pixel_bits != to.pixel_bits)
        machine::stop("gs: a copy from %u-bit to %u-bit pixels", from.pixel_bits, to.pixel_bits);
    for (uint32_t j = 0; j < h; j++)
        for (uint32_t i = 0; i < w; i++) {
            const uint32_t x = order & 2 ? w - 1 - i : i, y = order & 1 ? h - 1 - j : j;
            put(to, pixels_at(to, x, y, 1), 0, get(from, pixels_at(from, x, y, 1), 0));
        }
}

Area area(const Place &p, uint32_t w, uint32_t h) {
    if (p.x + w > 2048 || p.y + h > 2048)
        machine::stop("gs: an image of %u x %u at %u, %u", w, h, p.x, p.y);
    return {p.storage, p.base,       p.width,      int(p.x),
            int(p.y),  int(p.x + w), int(p.y + h), uint32_t((1ull << p.pixel_bits) - 1) << p.storage->shift};
}

} // namespace

void start_transfer(uint64_t bitbltbuf, uint64_t trxpos, uint64_t trxreg, int direction) {
    transfer = {};
    const uint32_t w = trxreg & 4095, h = trxreg >> 32 & 4095;
    if (direction == 3 || !w || !h)
        return;
    if (direction != 0)
        when_drawn(area(place(bitbltbuf, trxpos), w, h));
    if (direction != 1) {
        const Area to = area(place(bitbltbuf >> 32, trxpos >> 32), w, h);
        when_drawn(to);
        wrote(to);
        texture_epoch++;
    }
    if (direction == 2)
        return copy(place(bitbltbuf, trxpos), place(bitbltbuf >> 32, trxpos >> 32), w, h, trxpos >> 59 & 3);
    transfer.out = direction == 1;
    transfer.place = transfer.out ? place(bitbltbuf, trxpos) : place(bitbltbuf >> 32, trxpos >> 32);
    transfer.w = w, transfer.h = h;
}

// Take up to `most` pixels of the transfer's current row, and step behind them.
static Pixels next(uint32_t most) {
    const Pixels r =
        pixels_at(transfer.place, transfer.x, transfer.y, std::min(most, transfer.w - transfer.x));
    transfer.x += r.n;
    if (transfer.x == transfer.w)
        transfer.x = 0, transfer.y++;
    return r;
}

// A 24-bit pixel can lie across the end of a quadword, and of a packet.
void write_image(const void *data, size_t quadwords) {
    auto from = static_cast<const uint8_t *>(data);
    const size_t end = quadwords * 128;
    const uint32_t bits = transfer.place.pixel_bits;
    for (size_t at = 0; at < end;) { // It counts bits.
        if (transfer.out || transfer.y == transfer.h)
            machine::stop("gs: %zu bytes of an image that nothing asked for", (end - at) / 8);
        if (transfer.rests || end - at < bits) {
            transfer.rest[transfer.rests++] = from[at / 8];
            at += 8;
            if (transfer.rests == 3) {
                put(transfer.place, next(1), 0,
                    transfer.rest[0] | transfer.rest[1] << 8 | transfer.rest[2] << 16);
                transfer.rests = 0;
            }
        } else {
            const Pixels r = next(uint32_t(std::min<size_t>((end - at) / bits, 2048)));
            const bool whole = bits == 32 && r.n == 8; // A film's pictures come in whole rows of blocks.
            if (whole) {
                std::memcpy(r.at, from + at / 8, 8 * 4);
                at += 8 * 32;
            }
            for (uint32_t i = 0; !whole && i < r.n; i++, at += bits) {
                uint32_t value = 0;
                std::memcpy(&value, from + at / 8, (bits + 7) / 8);
                put(transfer.place, r, i, bits == 4 ? value >> at % 8 & 15 : value);
            }
        }
        if (transfer.y == transfer.h && end - at < 128)
            break; // The last quadword is filled up.
    }
}

void read_image(void *to, size_t quadwords) {
    auto out = static_cast<uint8_t *>(to), end = out + quadwords * 16;
    std::memset(out, 0, quadwords * 16);
    const uint32_t bits = transfer.place.pixel_bits;
    while (out < end) {
        if (transfer.rests) { // Some of a pixel is left.
            *out++ = transfer.rest[--transfer.rests];
            continue;
        }
        if (!transfer.out || transfer.y == transfer.h) {
            if (!transfer.out || end - out >= 16)
                machine::stop("gs: %zu bytes are read that no image has", size_t(end - out));
            break;
        }
        if (bits == 32) { // Whole frames go this way when films are shot.
            const Pixels r = next(uint32_t(std::min<ptrdiff_t>((end - out) / 4, 2048)));
            out = std::copy_n(r.at, r.n * 4, out);
            continue;
        }
        uint32_t value = get(transfer.place, next(1), 0);
        if (bits == 4 && transfer.y < transfer.h)
            value |= get(transfer.place, next(1), 0) << 4;
        *out++ = uint8_t(value);
        for (uint32_t i = (bits + 7) / 8; i > 1; i--) // The other bytes wait, with the last one first.
            transfer.rest[transfer.rests++] = uint8_t(value >> 8 * (i - 1));
    }
}

} // namespace gs
