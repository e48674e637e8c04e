// GIF packets and registers: what arrives becomes corners, and corners become primitives.
#include "console/gs/gs.h"
#include "console/gs/draw.h"
#include "console/gs/lanes.h"
#include "console/gs/pages.h"
#include "console/gs/prepared.h"
#include "console/gs/texture.h"
#include "console/gs/transfer.h"
#include "console/machine.h"
#include <algorithm>
#include <bit>
#include <climits>
#include <cstring>
#include <sched.h>

namespace gs {

// open() sets this and close() sets it back to null, which is how open() knows that it must close
// first. Styles copy the pointer, so it has to stay the same while primitives wait to be drawn.
uint8_t *memory;
std::vector<uint64_t> *kept_packets;

// emit() adds eight times the width to this. A triangle 32 pixels wide counts 100 + 256 = 356, and
// a run counts another 100 for each triangle in it.
constexpr int kSetUp = 100; // A primitive takes as long to set up as so many pixels take to draw.

static uint64_t registers[kRegisters];

// This packet is being taken.
static struct {
    // This state outlives a call of gif(), so a packet may be cut at any quadword and go on in the
    // next call. With `loops` at 0 the next quadword is read as a tag.
    uint64_t tag, list; // These are the tag's halves.
    uint32_t loops;     // So many are still to come.
    uint32_t item;      // This one is next in the list of registers.
    float q;            // It came with the last ST.
} packet;

// The next primitive may need these corners, which have come since PRIM was written.
static struct {
    // The oldest corner comes first. For a fan v[0] stays the hub, while strips move their corners
    // down.
    Vertex v[3];
    int count;
} corners;

static const Style *style;
static uint32_t style_epoch; // Its texture was looked up in this epoch.
static bool stale;           // Registers have changed since the style was made.
// While this is set emit() drops primitives, but registers, corners and transfers go on as usual,
// so the state is right when drawing resumes.
static bool blind;

// These buffers are drawn into. They are calm while no texture comes from there.
static Area frame_area, depth_area;
static uint32_t claimed; // `settled` had this value when they were claimed.
static bool calm;
// `calm` was worked out when `watches` had this value. As long as the two agree, emit() needn't
// ask again whether its buffers are watched.
static uint32_t calm_since;

// The callers count on this not returning: style_buffers(), for one, goes on to use the storage
// whose absence it has just reported.
[[noreturn]] static void no_such(const char *what, uint64_t value) {
    machine::stop("gs: %s %016llx: there is no such thing here", what, (unsigned long long)value);
}

static uint64_t field(Register r, int from, int bits) {
    return registers[r] >> from & ((1ull << bits) - 1);
}

// This turns one way's half of CLAMP into limits and a mask for coordinates in 1/16 texels.
static void wrap(int mode, int low, int high, int exponent, bool filter, int *limits) {
    // With the filter the low four bits are the weights between neighbours, so they must survive.
    // Without it they are filled in the upper limit and cut from the mask.
    const int part = filter ? 0 : 15; // Without the filter, all of a texel is the texel.
    // Modes other than 1 and 2 keep these open limits, and draw_avx2.cpp skips the clamping if
    // both lower limits are INT_MIN. For a width of 256 the exponent is 8 and the mask 4095.
    limits[0] = INT_MIN, limits[1] = INT_MAX, limits[2] = (16 << exponent) - 1;
    if (mode == 1)
        limits[0] = 0, limits[1] = (limits[2] & ~15) | part;
    // The limits come in whole texels. A high of 100 becomes 1600 with the filter, and 1615
    // without it, which is the last sixteenth of texel 100.
    if (mode == 2)
        limits[0] = low * 16, limits[1] = high * 16 | part;
    limits[2] &= ~part;
}

// The style's buffers belong to the lanes until everything is drawn.
static void claim() {
    const Style &s = *style;
    const Area frame = {s.frame, s.frame_base, s.width, s.left, s.top, s.right, s.bottom, s.frame_mask};
    Area depth = {s.depth, s.depth_base, s.width, s.left, s.top, s.right, s.bottom, s.depth_bits};
    // An unused depth buffer becomes an empty area, so that a change of ZBUF alone doesn't look
    // like a new claim.
    if (!s.uses_depth)
        depth = {};
    // An empty scissor draws nothing and so claims nothing. Otherwise a claim holds until
    // `settled` moves on or one of the areas changes.
    if (s.left >= s.right || s.top >= s.bottom ||
        (claimed == settled && frame == frame_area && depth == depth_area))
        return;
    // If the second call has to wait, the claim on the frame is gone too. The loop therefore
    // repeats until both were made under one value of `settled`.
    do { // A wait for either gives up both.
        claimed = settled;
        draw_into(frame);
        if (s.uses_depth)
            draw_into(depth);
    } while (claimed != settled);
    frame_area = frame, depth_area = depth;
    // This is sure to differ from `watches`, so the next primitive asks anew about the areas just
    // claimed.
    calm_since = watches - 1;
}

static void style_buffers(Style &s) {
    const uint64_t frame = registers[FRAME_1], zbuf = registers[ZBUF_1];
    const int psm = frame >> 24 & 63, zpsm = 0x30 | (zbuf >> 24 & 15);
    s.memory = memory;
    s.frame = storage(psm), s.depth = storage(zpsm);
    if (!s.frame || s.frame->bits < 16 || s.frame->shift)
        no_such("FRAME_1", frame);
    if (!s.depth)
        no_such("ZBUF_1", zbuf);
    // The registers give the bases in pages of 32 blocks, while the style counts blocks.
    s.frame_base = (frame & 511) * 32, s.depth_base = (zbuf & 511) * 32, s.width = frame >> 16 & 63;
    s.frame24 = pixel_bits(psm) == 24;
    // The register's upper half marks the bits to protect, hence the inversion: 0xff000000 there
    // leaves 0x00ffffff to be written.
    s.frame_mask = ~uint32_t(frame >> 32) & (s.frame24 ? 0xffffff : 0xffffffff);
    // The shift is done in 64 bits, since a depth of 32 bits would overflow a shift in 32.
    s.depth_bits = uint32_t((1ull << pixel_bits(zpsm)) - 1);

    s.offset_x = field(XYOFFSET_1, 0, 16), s.offset_y = field(XYOFFSET_1, 32, 16);
    s.left = field(SCISSOR_1, 0, 11),
    s.right = int(std::min<uint64_t>(field(SCISSOR_1, 16, 11) + 1, s.width * 64));
    s.top = field(SCISSOR_1, 32, 11), s.bottom = field(SCISSOR_1, 48, 11) + 1;
}

static void style_texture(Style &s) {
    const uint64_t tex0 = registers[TEX0_1], clamp = registers[CLAMP_1];
    s.texture = texture(tex0, clamp, registers[TEXA]);
    s.uv = field(PRIM, 8, 1);
    // Both filters are always set alike; the one for larger pictures decides.
    const bool filter = field(TEX1_1, 5, 1);
    // This is half a texel in sixteenths, so that the filter's weights are measured from the
    // texels' centres.
    s.shift = filter ? -8 : 0;
    // ST runs from 0 to 1 across the texture, whereas UV is in texels already. With a width of
    // 256, s = 0.5 gives 0.5 * 4096 = 2048, which is texel 128.
    s.scale_s = s.uv ? 16 : float(16 << (tex0 >> 26 & 15));
    s.scale_t = s.uv ? 16 : float(16 << (tex0 >> 30 & 15));
    int limits[3];
    wrap(clamp & 3, clamp >> 4 & 1023, clamp >> 14 & 1023, s.texture.w, filter, limits);
    s.low_u = limits[0], s.high_u = limits[1], s.mask_u = limits[2];
    wrap(clamp >> 2 & 3, clamp >> 24 & 1023, clamp >> 34 & 1023, s.texture.h, filter, limits);
    s.low_v = limits[0], s.high_v = limits[1], s.mask_v = limits[2];
    const int function = tex0 >> 35 & 3;
    if (function > 1)
        no_such("TEX0_1", tex0);
    // With the texture's alpha in use the corners' colours become 0x80808080. Without it the
    // corners' alpha passes through and the other three become 0x80. For function 0 the values set
    // by restyle() stay, and change nothing.
    if (function == 1) {
        const uint32_t texture_alpha = tex0 >> 34 & 1 ? 0xff000000 : 0;
        s.colour_and = ~(0xffffff | texture_alpha), s.colour_or = 0x808080 | (texture_alpha & 0x80000000);
    }
}

// This needs style_buffers() to have run, since it reads `frame24` and narrows the frame mask.
static void style_tests(Style &s) {
    const uint64_t test = registers[TEST_1];
    const bool deep = test >> 16 & 1; // Without the test, depth isn't written either.
    // Here 1 is the test that lets everything pass, as it is for the alpha test below.
    s.depth_test = deep ? test >> 17 & 3 : 1;
    s.depth_write = deep && !field(ZBUF_1, 32, 1);
    s.alpha_test = test & 1 ? test >> 1 & 7 : 1;
    s.alpha_reference = test >> 4 & 255, s.alpha_fail = test >> 12 & 3;
    // The failure becomes a pass with fewer writes: 1 leaves the frame, 2 the depth, 3 the colour
    // without alpha, and 0 nothing.
    if (s.alpha_test == 0) { // Nothing passes, so what AFAIL leaves is all there is.
        s.alpha_test = 1;
        s.frame_mask &= s.alpha_fail == 1 ? ~0u : s.alpha_fail == 3 ? 0xffffff : 0;
        s.depth_write &= s.alpha_fail == 2;
    }
    s.destination_test = test >> 14 & 1 && !s.frame24 ? test >> 15 & 1 : -1;
    // This comes last, as the case above may have taken away the writing of depth.
    s.uses_depth = s.depth_write || s.depth_test != 1;
}

static void style_colours(Style &s) {
    const uint64_t alpha = registers[ALPHA_1];
    s.fogged = field(PRIM, 5, 1);
    s.fog_colour = registers[FOGCOL] & 0xffffff;
    s.blended = field(PRIM, 6, 1);
    s.a = alpha & 3, s.b = alpha >> 2 & 3, s.c = alpha >> 4 & 3, s.d = alpha >> 6 & 3;
    s.fixed_alpha = alpha >> 32 & 255;
    s.force_alpha = registers[FBA_1] & 1 ? 0x80 : 0;
    s.clamped = registers[COLCLAMP] & 1;
    s.dithered = registers[DTHE] & 1 && s.frame->bits == 16;
    // The upper bit of the four is shifted out and the next one becomes the sign: 3 gives 96 >> 5
    // = 3, and 7 gives -32 >> 5 = -1.
    for (int i = 0; i < 16; i++) // Each four bits hold three with a sign.
        s.dither[i] = int8_t(registers[DIMX] >> 4 * i << 5) >> 5;
}

static void restyle() {
    Style s = {};
    style_buffers(s);
    style_tests(s);
    style_colours(s);
    s.textured = field(PRIM, 4, 1);
    s.colour_and = ~0u;
    if (s.textured)
        style_texture(s);

    // The fast rasterizer selects whole bytes, so a byte must be written fully or not at all.
    // 0x00ffffff comes back unchanged from this, but 0x00ffff80 becomes 0x00ffff00 and is refused.
    const bool whole_bytes = s.frame_mask == (s.frame_mask & 0x01010101) * 255;
    const bool simple_test = s.alpha_test == 1 || (s.alpha_test == 7 && !s.alpha_reference && !s.alpha_fail);
    // Each condition stands for something draw_avx2() doesn't look at. Its colours saturate, so
    // they must be clamped, and it would treat a depth test of 0, which nothing passes, like 2.
    s.common = s.frame == &kStorageCT32 && whole_bytes && !s.force_alpha && s.clamped && simple_test &&
               s.destination_test < 0 && (s.depth == &kStorageZ16S || !s.uses_depth) && s.depth_test;
    style = keep(s);
    stale = false, style_epoch = texture_epoch;
    claim();
}

// Add a primitive to the list, unless it lies outside the scissor. `fill` gives it its corners.
template <class F> static void emit(Shape shape, const Bounds &bounds, F fill) {
    if (blind)
        return;
    // restyle() makes the claim itself. With an unchanged style, a claim is still due if
    // everything has been settled since the last one.
    if (stale || style_epoch != texture_epoch)
        restyle();
    else if (claimed != settled)
        claim();
    const Style &s = *style;
    // The shift rounds down, also below zero, and one is added on the far side to exclude it.
    // Corners at 40 and 100 sixteenths past the offset cover pixels 2 to 6, so x0 is 2 and x1 is
    // 7.
    const int x0 = std::max((bounds.left - s.offset_x) >> 4, s.left),
              x1 = std::min(((bounds.right - s.offset_x) >> 4) + 1, s.right),
              y0 = std::max((bounds.top - s.offset_y) >> 4, s.top),
              y1 = std::min(((bounds.bottom - s.offset_y) >> 4) + 1, s.bottom);
    // This must come before next_primitive(), so that no place is taken for a primitive that isn't
    // submitted.
    if (x0 >= x1 || y0 >= y1)
        return;

    Primitive &p = next_primitive();
    // The size is set before `fill` runs, because a run's `fill` adds to it.
    p.style = style, p.shape = shape, p.size = kSetUp + (x1 - x0) * 8;
    fill(p);
    submit(y0, y1);

    if (calm_since != watches)
        calm_since = watches, calm = !is_watched(frame_area) && !(s.depth_write && is_watched(depth_area));
    // Something watches one of these buffers, so each primitive has to report the rectangle that
    // it may change.
    if (!calm) {
        wrote({s.frame, s.frame_base, s.width, x0, y0, x1, y1, s.frame_mask});
        if (s.depth_write)
            wrote({s.depth, s.depth_base, s.width, x0, y0, x1, y1, s.depth_bits});
    }
}

static void emit(Shape shape, const Vertex *v) {
    // A line or a sprite ends at v[1] and a point at v[0]. The bounds then take v[0] twice or
    // three times, so that leftover corners don't widen them.
    const int last = shape == Shape::triangle ? 2 : shape == Shape::point ? 0 : 1;
    emit(shape, bounds_of(v[0], v[last / 2], v[last]), [&](Primitive &p) {
        std::copy_n(v, 3, p.v);
        if (!(registers[PRIM] & kPrimShaded)) // All corners have the last one's colour.
            p.v[0].colour = p.v[1].colour = v[last].colour;
    });
}

// A corner has come; with `kick` it may complete a primitive.
static void corner(uint32_t x, uint32_t y, uint32_t z, uint32_t fog, bool kick) {
    // PRIM's type says how many corners the next primitive needs, and how many stay for the one after it.
    static constexpr uint8_t needs[8] = {1, 2, 2, 3, 3, 3, 2, 0}, keeps[8] = {0, 0, 1, 0, 2, 2, 0, 0};
    const unsigned type = registers[PRIM] & 7;
    if (!needs[type])
        no_such("PRIM", registers[PRIM]);
    Vertex *v = corners.v;
    // The rotation puts q below the colour, as Vertex has them.
    uint64_t st = registers[ST], colour_q = std::rotl(registers[RGBAQ], 32);
    if (registers[PRIM] >> 8 & 1) {
        const float u = float(registers[UV] & 0x3fff) / 16, v = float(registers[UV] >> 16 & 0x3fff) / 16;
        st = std::bit_cast<uint32_t>(u) | uint64_t{std::bit_cast<uint32_t>(v)} << 32;
        colour_q = std::bit_cast<uint32_t>(1.f) | (colour_q & ~0xffffffffull);
    }
    v[corners.count++] = make_vertex(st, colour_q, z | uint64_t{x} << 32 | uint64_t{y} << 48, fog);
    if (corners.count < needs[type])
        return;
    // A corner without a kick still counts and moves a strip or fan on; just the primitive is left
    // out.
    if (kick) {
        static constexpr Shape shapes[] = {Shape::point,    Shape::line,     Shape::line,  Shape::triangle,
                                           Shape::triangle, Shape::triangle, Shape::sprite};
        emit(shapes[type], v);
    }
    corners.count = keeps[type];
    if (type == 2)
        v[0] = v[1];
    if (type == 4)
        v[0] = v[1], v[1] = v[2];
    if (type == 5)
        v[1] = v[2];
}

void write(unsigned reg, uint64_t value) {
    switch (reg) {
    case PRIM:
        corners.count = 0;
        if (value >> 7 & 1 || value >> 9 & 1)
            no_such("PRIM", value);
        // Flat or smooth shading doesn't matter either, since emit() settles it in the corners'
        // colours.
        stale |= (registers[PRIM] ^ value) >> 4 != 0; // Another shape needs no other style.
        registers[PRIM] = value;
        return;
    case XYZF2:
    case XYZF3:
        return corner(value & 0xffff, value >> 16 & 0xffff, value >> 32 & 0xffffff, value >> 56,
                      reg == XYZF2);
    case XYZ2:
    case XYZ3:
        return corner(value & 0xffff, value >> 16 & 0xffff, value >> 32, registers[FOG] >> 56, reg == XYZ2);
    // These go into the corners that follow and not into the style, so nothing becomes stale.
    case RGBAQ:
    case ST:
    case UV:
    case FOG:
        registers[reg] = value;
        return;
    case TEXFLUSH:
        texture_epoch++;
        return;
    case NOP:
        return;
    // The transfer starts at once with the other three registers as they are, so they have to be
    // written first.
    case TRXDIR:
        registers[reg] = value;
        return start_transfer(registers[BITBLTBUF], registers[TRXPOS], registers[TRXREG], value & 3);
    case BITBLTBUF:
    case TRXPOS:
    case TRXREG:
        registers[reg] = value;
        return;
    case MIPTBP1_1:
    case MIPTBP2_1:
        return;
    case PRMODECONT:
        if (!(value & 1))
            no_such("PRMODECONT", value);
        return;
    case PABE:
    case SCANMSK:
        if (value)
            no_such(reg == PABE ? "PABE" : "SCANMSK", value);
        return;
    case FRAME_1:
    case ZBUF_1:
        // A change of buffer acts like TEXFLUSH as well; writing the same value again does not.
        texture_epoch += registers[reg] != value;
        break;
    case TEX0_1:
    case CLAMP_1:
    case TEX1_1:
    case XYOFFSET_1:
    case TEXA:
    case FOGCOL:
    case SCISSOR_1:
    case ALPHA_1:
    case DIMX:
    case DTHE:
    case COLCLAMP:
    case TEST_1:
    case FBA_1:
        break;
    default:
        machine::stop("gs: no register %02x (value %016llx)", reg, (unsigned long long)value);
    }
    stale |= registers[reg] != value;
    registers[reg] = value;
}

// Take one quadword of a PACKED packet, for a register of the tag's list.
[[gnu::always_inline]] static inline void packed(unsigned reg, const uint64_t *q) {
    switch (reg) {
    case RGBAQ:
        // Red and green lie at bits 0 and 32 of the first half, blue and alpha likewise in the
        // second. The q is that of the last ST, so ST has to precede RGBAQ to have an effect on
        // it.
        registers[RGBAQ] = (q[0] & 255) | (q[0] >> 24 & 0xff00) | (q[1] & 255) << 16 |
                           (q[1] >> 8 & 0xff000000) | uint64_t{std::bit_cast<uint32_t>(packet.q)} << 32;
        break;
    case ST:
        registers[ST] = q[0];
        packet.q = std::bit_cast<float>(uint32_t(q[1]));
        break;
    case UV:
        registers[UV] = (q[0] & 0x3fff) | (q[0] >> 32 & 0x3fff) << 16;
        break;
    case XYZF2:
    case XYZF3:
        corner(q[0] & 0xffff, q[0] >> 32 & 0xffff, q[1] >> 4 & 0xffffff, q[1] >> 36 & 255,
               reg == XYZF2 && !(q[1] & kNoKick));
        break;
    case XYZ2:
    case XYZ3:
        corner(q[0] & 0xffff, q[0] >> 32 & 0xffff, uint32_t(q[1]), registers[FOG] >> 56,
               reg == XYZ2 && !(q[1] & kNoKick));
        break;
    case FOG:
        registers[FOG] = (q[1] >> 36 & 255) << 56;
        break;
    case AD:
        write(q[1] & 255, q[0]);
        break;
    default:
        write(reg, q[0]);
    }
}

bool inside_packet() {
    return packet.loops;
}

void set_blind(bool on) {
    blind = on;
}

void keep_packets(std::vector<uint64_t> *to) {
    kept_packets = to;
}

void gif(const void *data, size_t quadwords) {
    auto q = static_cast<const uint64_t *>(data);
    const uint64_t *const end = q + quadwords * 2;
    if (kept_packets)
        kept_packets->insert(kept_packets->end(), q, end);
    while (q < end) {
        if (!packet.loops) {
            packet.tag = q[0], packet.list = q[1];
            packet.loops = q[0] & 0x7fff, packet.item = 0;
            packet.q = 1;
            // PRIM comes with the tag for PACKED data alone, and a tag without loops leaves it
            // untouched.
            if (packet.loops && q[0] >> 46 & 1 && !(q[0] >> 58 & 3))
                write(PRIM, q[0] >> 47 & 0x7ff);
            q += 2;
            continue;
        }
        // A count of 0 means 16: (0 - 1) & 15 is 15, plus 1. A count of 3 stays 3.
        const uint32_t format = packet.tag >> 58 & 3, count = (((packet.tag >> 60) - 1) & 15) + 1;
        if (format >= kImage) {
            // For images the loops count quadwords. What hasn't arrived yet is left in `loops` for
            // the next call.
            const size_t n = std::min<size_t>(packet.loops, (end - q) / 2);
            write_image(q, n);
            packet.loops -= n, q += 2 * n;
            continue;
        }
        if (format == kPacked) {
            // This is a short cut for a whole corner at once. If its three quadwords aren't all
            // here, they go one by one below with the same result.
            if (count == 3 && packet.item == 0 && (packet.list & 0xfff) == kModelRegisters && end - q >= 6) {
                packed(ST, q), packed(RGBAQ, q + 2), packed(XYZF2, q + 4);
                packet.loops--, q += 6;
                continue;
            }
            packed(packet.list >> 4 * packet.item & 15, q);
            q += 2;
            if (++packet.item == count)
                packet.item = 0, packet.loops--;
            continue;
        }
        // Each quadword holds two registers; the last half may be left over.
        for (int half = 0; half < 2 && packet.loops; half++) {
            const unsigned reg = packet.list >> 4 * packet.item & 15;
            if (reg == AD)
                no_such("A+D in a list of 64-bit values", packet.tag);
            // Values here have the registers' own layout, so RGBAQ brings its own q and `packet.q`
            // plays no part.
            write(reg, q[half]);
            if (++packet.item == count)
                packet.item = 0, packet.loops--;
        }
        q += 2;
    }
}

void gif(const Prepared &packets) {
    size_t taken = 0;
    const auto take_words = [&](size_t end) {
        gif(packets.words.data() + taken, (end - taken) / 2);
        taken = end;
    };
    for (const Prepared::Step &step : packets.steps) {
        take_words(step.words_end);
        // The step writes PRIM and replaces the corners, which would spoil a packet that is still
        // under way.
        if (inside_packet())
            machine::stop("gs: a vector unit's packet comes in the middle of another");
        write(PRIM, step.prim);
        emit(Shape::run, step.bounds, [&](Primitive &p) {
            p.run = step.triangles;
            p.size += kSetUp * p.run.count;
        });
        // What follows finds the registers and the fan as its last corner has left them.
        corners.v[0] = step.first, corners.v[1] = step.last, corners.count = 2;
        // These are set directly, so a following corner that brings no ST or colour of its own
        // takes those of the run's last one.
        registers[ST] = st(step.last.s, step.last.t), registers[RGBAQ] = rgbaq(step.last.colour, step.last.q);
    }
    take_words(packets.words.size());
}

void get_registers(uint64_t *to) {
    // A packet under way and the corners collected so far are not part of this.
    std::memcpy(to, registers, sizeof registers);
}

void set_registers(const uint64_t *from) {
    std::memcpy(registers, from, sizeof registers);
    stale = true;
}

void reset() {
    // What is waiting gets drawn before the registers and the packet's state are cleared.
    finish();
    std::memset(registers, 0, sizeof registers);
    packet = {};
    corners = {};
    stale = true;
    start_transfer(0, 0, 0, 3);
}

void open(uint8_t *to, int threads, bool plain) {
    if (memory)
        close();
    // The rasterizer reads and writes whole vectors with aligned access, and fetches blocks by
    // lines of 64 bytes.
    if (uintptr_t(to) % 64)
        machine::stop("gs: memory at %p", static_cast<void *>(to));
    memory = to;
    cpu_set_t processors; // A program may be allowed fewer than there are.
    if (!threads)
        threads = sched_getaffinity(0, sizeof processors, &processors) == 0 ? CPU_COUNT(&processors) : 1;
    // The lanes must run before reset(), which begins by settling them.
    start_lanes(threads, plain);
    reset();
}

void close() {
    forget_textures();
    stop_lanes();
    memory = nullptr;
}

void finish() {
    // Runs point into the shelves, so these can't be cleared until everything is drawn.
    settle();
    clear_shelves();
    prepare_texture_memory();
}

} // namespace gs
