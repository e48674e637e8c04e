#include "console/vif_unit.h"
#include "console/gs/gs.h"
#include "console/gs/prepared.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/vif.h"
#include <algorithm>
#include <cstring>
#include <emmintrin.h>
#include <iterator>
#include <type_traits>

namespace {

constexpr uint32_t kMasked = 0x10000000, kInterrupt = 0x80000000, kDouble = 0x8000;

uint32_t count(uint32_t code) {
    const uint32_t n = code >> 16 & 0xff;
    return n ? n : 256;
}
bool is_direct(uint32_t code) {
    return (code & 0x7e000000) == kVifDIRECT;
}

[[noreturn]] void nonsense(const Vif &v, const char *what) {
    machine::stop("VIF%d: the code %08x at %p %s", v.number, v.code, static_cast<const void *>(v.at), what);
}

// This makes a quadword of one element. A single field fills all four; others that are lacking are 0.
template <class T, int fields> __m128i expanded(const T *from) {
    if constexpr (fields == 1)
        return _mm_set1_epi32(from[0]);
    else if constexpr (sizeof(T) == 4 && fields == 2)
        return _mm_loadl_epi64(reinterpret_cast<const __m128i *>(from));
    else if constexpr (std::is_same_v<T, uint8_t> && fields == 4) {
        const __m128i zero = _mm_setzero_si128(), bytes = _mm_loadu_si32(from);
        return _mm_unpacklo_epi16(_mm_unpacklo_epi8(bytes, zero), zero);
    } else
        return _mm_set_epi32(fields > 3 ? from[3] : 0, fields > 2 ? from[2] : 0, from[1], from[0]);
}

// This writes the elements of an UNPACK, with a gap after each run of them.
template <class T, int fields>
void expand(VuQuad *to, const void *words, uint32_t count, uint32_t run, uint32_t gap) {
    auto *from = static_cast<const T *>(words);
    for (uint32_t n; count; count -= n, to += gap)
        for (uint32_t i = n = std::min(run, count); i; --i, ++to, from += fields)
            _mm_store_si128(reinterpret_cast<__m128i *>(to), expanded<T, fields>(from));
}
void expand_5551(VuQuad *to, const void *words, uint32_t count, uint32_t run, uint32_t gap) {
    auto *from = static_cast<const uint16_t *>(words);
    for (uint32_t n; count; count -= n, to += gap)
        for (uint32_t i = n = std::min(run, count); i; --i, ++to, ++from) {
            const uint32_t colour = *from;
            *to = {.u = {(colour & 31) << 3, (colour >> 5 & 31) << 3, (colour >> 10 & 31) << 3,
                         colour >> 15 << 7}};
        }
}
using Expand = void(VuQuad *, const void *, uint32_t, uint32_t, uint32_t);
// The formats go by their number of fields, and then by their bits: 32, 16, 8 and 5.
constexpr Expand *kExpand[2][16] = {
    {expand<int32_t, 1>, expand<int16_t, 1>, expand<int8_t, 1>, nullptr, // These are signed.
     expand<int32_t, 2>, expand<int16_t, 2>, expand<int8_t, 2>, nullptr, //
     expand<int32_t, 3>, expand<int16_t, 3>, expand<int8_t, 3>, nullptr, //
     expand<int32_t, 4>, expand<int16_t, 4>, expand<int8_t, 4>, expand_5551},
    {expand<int32_t, 1>, expand<uint16_t, 1>, expand<uint8_t, 1>, nullptr, // These are unsigned.
     expand<int32_t, 2>, expand<uint16_t, 2>, expand<uint8_t, 2>, nullptr, //
     expand<int32_t, 3>, expand<uint16_t, 3>, expand<uint8_t, 3>, nullptr, //
     expand<int32_t, 4>, expand<uint16_t, 4>, expand<uint8_t, 4>, expand_5551}};

// So many of an UNPACK's quadwords come with data. With CL below WL, the others are filled up.
uint32_t elements(uint32_t code, uint32_t cl, uint32_t wl) {
    const uint32_t num = count(code);
    return cl < wl ? num / wl * cl + std::min(num % wl, cl) : num;
}

void unpack(Vif &v, const uint32_t *words) {
    uint32_t to = (v.code & 0x3ff) + (v.code & kDouble ? v.tops : 0);
    const uint32_t num = count(v.code), gap = v.cl > v.wl ? v.cl - v.wl : 0;
    const uint32_t end = to + num + (gap ? (num - 1) / v.wl * gap : 0);
    if (end * sizeof(VuQuad) > v.size)
        nonsense(v, "unpacks past the end of the unit's memory");
    v.memory_used = std::max(v.memory_used, end);
    Expand *const expand = kExpand[bool(v.code & kVifUnsigned)][v.code >> 24 & 15];
    const bool masked = v.code & kMasked;
    if (v.cl >= v.wl && !masked && !v.mode) {
        expand(&v.vu.memory[to], words, num, gap ? v.wl : num, gap);
        return;
    }

    VuQuad data[256], *next = data;
    const uint32_t given = elements(v.code, v.cl, v.wl);
    expand(data, words, given, given, 0);
    for (uint32_t n = 0, cycle = 0; n < num; ++n) {
        const VuQuad &in = cycle < v.cl ? *next++ : next[-1];
        VuQuad &out = v.vu.memory[to++];
        const uint32_t line = std::min(cycle, 3u);
        for (int f = 0; f < 4; ++f)
            switch (masked ? v.mask >> (8 * line + 2 * f) & 3 : 0) {
            case 0:
                out.u[f] = in.u[f] + (v.mode ? v.row.u[f] : 0);
                if (v.mode == 2)
                    v.row.u[f] = out.u[f];
                break;
            case 1:
                out.u[f] = v.row.u[f];
                break;
            case 2:
                out.u[f] = v.col.u[line];
                break;
            }
        if (++cycle == v.wl) {
            cycle = 0;
            to += gap;
        }
    }
}

void load_program(Vif &v, const uint32_t *words) {
    const uint32_t to = 8 * (v.code & 0xffff), size = 8 * count(v.code);
    if (to + size > v.size)
        nonsense(v, "loads a program past the end of micro memory");
    memcpy(v.micro + to, words, size);
    v.micro_used = std::max(v.micro_used, to + size);
}

void run(Vif &v, void (*program)(VectorUnit &)) {
    v.vu.itop = v.itops;
    v.vu.top = v.tops;
    v.second = !v.second;
    v.tops = v.base + (v.second ? v.offset : 0);
    v.vu.next = nullptr;
    if (!v.blind)
        program(v.vu);
}

VuEntry entry_at(const Vif &v, uint32_t address) {
    VuEntry entry{nullptr, VuEntry::Kind{}};
    if (8 * address + sizeof entry <= v.micro_used)
        memcpy(&entry, v.micro + 8 * address, sizeof entry);
    return entry;
}

void start(Vif &v, uint32_t address) {
    const VuEntry entry = entry_at(v, address);
    if (entry.kind != VuEntry::kOrdinary && entry.kind != VuEntry::kSelfContained)
        nonsense(v, "starts a program where micro memory holds none");
    run(v, entry.run);
}

void begin(Vif &v, const uint32_t *at) {
    v.at = at;
    v.code = *at & ~kInterrupt;
    const uint32_t immediate = v.code & 0xffff;
    switch (v.code & 0xff000000) {
    case kVifNOP:
    case kVifMARK:
    // There is nothing to wait for or to hold back: programs and packets have ended when the next code is
    // looked at, and the GIF's own channel is never open beside this one.
    case kVifMSKPATH3:
    case kVifFLUSHE:
    case kVifFLUSH:
    case kVifFLUSHA:
        return;
    case kVifSTCYCL:
        v.cl = immediate & 0xff;
        v.wl = immediate >> 8;
        if (v.cl && v.wl)
            return;
        break;
    case kVifOFFSET:
        v.offset = immediate & 0x3ff;
        v.second = false;
        v.tops = v.base;
        return;
    case kVifBASE:
        v.base = immediate & 0x3ff;
        return;
    case kVifITOP:
        v.itops = immediate & 0x3ff;
        return;
    case kVifSTMOD:
        v.mode = immediate & 3;
        return;
    case kVifMSCAL:
    case kVifMSCALF:
        start(v, immediate);
        return;
    case kVifMSCNT:
        if (!v.vu.next && !v.blind)
            break;
        run(v, v.vu.next);
        return;
    case kVifDIRECT:
    case kVifDIRECTHL:
        if (v.number == 0)
            break;
        [[fallthrough]];
    default:
        v.missing = vif_data_words(v.code, v.cl, v.wl);
        if (v.missing)
            return;
    }
    nonsense(v, "makes no sense here");
}

// The data are all there.
void finish(Vif &v, const uint32_t *words) {
    switch (v.code & 0xff000000) {
    case kVifSTMASK:
        v.mask = *words;
        break;
    case kVifSTROW:
        memcpy(&v.row, words, sizeof v.row);
        break;
    case kVifSTCOL:
        memcpy(&v.col, words, sizeof v.col);
        break;
    case kVifMPG:
        load_program(v, words);
        break;
    default:
        if (!(v.blind && v.code & kDouble)) // Those buffers hold nothing that outlasts a program.
            unpack(v, words);
    }
}

} // namespace

uint32_t vif_data_words(uint32_t code, uint32_t cl, uint32_t wl) {
    switch (code & 0x7f000000) {
    case kVifSTMASK:
        return 1;
    case kVifSTROW:
    case kVifSTCOL:
        return 4;
    case kVifMPG:
        return 2 * count(code);
    case kVifDIRECT:
    case kVifDIRECTHL:
        return 4 * (code & 0xffff ? code & 0xffff : 0x10000);
    }
    const uint32_t fields = (code >> 26 & 3) + 1, bits = 32 >> (code >> 24 & 3);
    if ((code & 0x60000000) != 0x60000000 || (bits == 4 && fields != 4))
        return 0;
    return (elements(code, cl, wl) * fields * bits + 31) / 32;
}

void Vif::take(const uint32_t *at, size_t count) {
    Vif &v = *this;
    const uint32_t *const end = at + count;
    while (at != end) {
        if (!v.missing) {
            if (*at != kVifNOP) // Half of all codes are.
                begin(v, at);
            ++at;
            continue;
        }
        const uint32_t here = std::min<size_t>(v.missing, end - at);
        if (is_direct(v.code)) {
            if (reinterpret_cast<uintptr_t>(at) & 15)
                nonsense(v, "isn't followed by whole quadwords");
            if (v.vu.prepared)
                v.vu.prepared->add(at, here / 4);
            else if (!v.mute)
                gs::gif(at, here / 4);
        } else if (here == v.missing && !v.held) {
            finish(v, at);
        } else {
            memcpy(v.hold + v.held, at, 4 * here);
            v.held += here;
            if (here == v.missing) {
                finish(v, v.hold);
                v.held = 0;
            }
        }
        at += here;
        v.missing -= here;
    }
}

void Vif::end() const {
    if (missing)
        nonsense(*this, "has more data than the chain");
}

bool Vif::starts_self_contained(const uint32_t *words, size_t count) const {
    return !missing && count >= 4 && (words[0] & 0xff000000) == kVifITOP &&
           (words[1] & 0xff000000) == kVifMSCAL &&
           entry_at(*this, words[1] & 0xffff).kind == VuEntry::kSelfContained;
}

void vu1_xgkick(VectorUnit &vu, uint32_t address) {
    uint64_t at = address;
    for (bool last = false; !last;) {
        const uint64_t tag = at < std::size(vu.memory) ? vu.memory[at].d[0] : 0;
        const uint64_t loops = tag & 0x7fff, format = tag >> 58 & 3, registers = tag >> 60 ? tag >> 60 : 16;
        const uint64_t quadwords = 1 + (format == gs::kPacked    ? loops * registers
                                        : format == gs::kReglist ? (loops * registers + 1) / 2
                                                                 : loops);
        if (at + quadwords > std::size(vu.memory))
            machine::stop("VU1: the GIF packet at %x runs past the end of the unit's memory", address);
        if (vu.prepared)
            vu.prepared->add_packet(&vu.memory[at], quadwords);
        else
            gs::gif(&vu.memory[at], quadwords);
        at += quadwords;
        last = tag >> 15 & 1;
    }
}
