// Mapping of model files: offsets become addresses, names of textures their places, and commands the
// addresses of their routines.
#include "prg/cmn/px3.h"
#include "console/machine.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_px3.h"
#include "prg/cmn/pax_px3_vu1.h"
#include "prg/cmn/pax_tex.h"
#include <cstdio>

namespace {

// The size bounds every offset in the file, while the name serves for messages only.
struct Image {
    uint32_t addr, size;
    const char *name;
    PX3_HEADER *header;
};

// This doesn't return, so the checks below need no way out of their own. A long message is cut to
// 127 characters.
template <class... T> [[noreturn]] void refuse(const Image &image, const char *format, T... values) {
    char what[128];
    std::snprintf(what, sizeof what, format, values...);
    machine::stop("model %.32s: %s", image.name, what);
}

// Turns the offset of something that is a whole number of words long into its address.
uint32_t locate(const Image &image, uint32_t offset, uint64_t size, const char *what) {
    // The sum is made in 64 bits and so can't wrap: 0xfffffffc + 8 stays above any file's size. A
    // size of 0 allows an offset right at the file's end.
    if (offset % 4 || offset + size > image.size)
        refuse(image, "%s at %#x: the file has %#x bytes", what, offset, image.size);
    return image.addr + offset;
}

// An offset of 0 means there is no table, which is allowed only for a count of 0 and yields null.
// Otherwise the address replaces the offset in the file itself, so this must not run twice on one
// field.
template <class T> T *table(const Image &image, uint32_t &offset, int32_t count, const char *what) {
    if (count < 0)
        refuse(image, "%d %s", count, what);
    if (offset)
        offset = locate(image, offset, uint64_t(count) * sizeof(T), what);
    else if (count)
        refuse(image, "no place for %d %s", count, what);
    return reinterpret_cast<T *>(uintptr_t{offset});
}

void check_joints(const Image &image, const PX3_JOINT *joints) {
    const int count = image.header->nJoint;
    for (int i = 0; i < count; i++) {
        int steps = 0;
        for (int k = i; k != -1; k = joints[k].super, steps++) {
            if (joints[k].super < -1 || joints[k].super >= count)
                refuse(image, "joint %d has the parent %d", k, joints[k].super);
            // A way up without a loop passes at most as many joints as there are. If two joints
            // are each other's parent, the walk goes 0, 1, 0 and stops at step 2.
            if (steps == count)
                refuse(image, "joint %d is its own ancestor", i);
        }
    }
}

// The VIF's count has eight bits, in which 0 stands for 256.
uint32_t count_of(uint32_t code) {
    return code >> 16 & 0xff ? code >> 16 & 0xff : 256;
}

// Maps a list of triangles, whose commands are replaced by their routines' addresses. What the list draws is
// written from the buffer's start on, and must not reach what is still to be read.
void map_commands(const Image &image, uint32_t *word, uint32_t count) {
    uint64_t in = *word, out = 0;
    bool ended = false;
    // The first word is no command but the place where reading starts, so one word fewer is
    // mapped.
    while (--count) {
        const uint32_t command = *++word;
        if (command >= PX3_COMMANDS)
            refuse(image, "a list has the command %u", command);
        if (!ended && command == PX3_TEX0)
            in += 1, out += 2;
        // A triangle reads 12 quadwords and writes 10. From a start of 4, a texture and a triangle
        // bring the reading to 17 and the writing to 12.
        if (!ended && (command == PX3_DRAW_PRIM || command == PX3_DRAW_PRIM_DBL))
            in += 12, out += 10;
        if (in > kPx3Commands || out > in)
            refuse(image, "a list is too long for its buffer");
        // Words after the kick still have to be valid commands and are replaced too, but no longer
        // count towards the buffer.
        ended = ended || command == PX3_XGKICK;
        *word = _mpg_addr_tbl[command];
    }
    if (!ended)
        refuse(image, "a list has no end");
}

void map_region(const Image &image, uint32_t *start, uint32_t size) {
    // This is already an address, because the table of textures is mapped before any region.
    const auto *images = reinterpret_cast<const PX3_IMAGE *>(uintptr_t{image.header->pImageTop});
    _paxVifSEEK seek;
    paxVifSetSeek(&seek, start, size);
    while (seek.curAddr != seek.endAddr && paxVifSeek(&seek)) {
        const uint32_t command = *seek.pUnpack & 0x7f000000, count = count_of(*seek.pUnpack);
        // An unpack of a single word holds a texture's number. It is turned into one of two words,
        // which carry the texture's TEX0 value, and only the bits of the command change.
        if (command == kVifUNPACK && count == 1) {
            const uint32_t number = *seek.pDat;
            if (number >= uint32_t(image.header->nImage))
                refuse(image, "there is no texture %u", number);
            const uint64_t tex0 = paxTexGetFlameTexture(images[number].image);
            *seek.pUnpack ^= kVifUNPACK ^ kVifV2_32;
            seek.pDat[0] = uint32_t(tex0);
            seek.pDat[1] = uint32_t(tex0 >> 32);
            seek.curAddr++; // the second word isn't a code
        } else if (command == kVifV4_32) {
            map_commands(image, seek.pDat, 4 * count);
        } else if (command == kVifMSCAL && (*seek.pVCode & 0xffff) == kPx3ObjectInitialize) {
            *seek.pVCode ^= kPx3ObjectInitialize ^ kObjectInitialize;
        }
    }
}

// Maps the regions of an object's half from the list of their boundaries, whose highest bits are ignored.
void map_regions(const Image &image, uint32_t &offset, uint32_t regions) {
    if (offset)
        offset = locate(image, offset, regions ? 4 * (uint64_t{regions} + 1) : 0, "a list of regions");
    else if (regions)
        refuse(image, "no place for %u regions", regions);
    auto *const list = reinterpret_cast<uint32_t *>(uintptr_t{offset});
    // A number of regions has one boundary more. With none, the list may be null, so not even the
    // first entry may be read.
    for (uint32_t i = 0; regions && i <= regions; i++) {
        const uint32_t at = list[i] & ~kPx3RegionMark;
        if (at % 16)
            refuse(image, "a region at %#x doesn't start at a quadword", at);
        // Only the file's address is added, so the mark in the highest bits survives: at 0x100000,
        // an offset of 0x40 becomes 0x100040.
        list[i] += locate(image, at, 0, "a region") - at;
    }
    // A region ends where the next one starts, so all boundaries must be addresses before the
    // first region is mapped.
    for (uint32_t i = 0; i < regions; i++) {
        const uint32_t from = list[i] & ~kPx3RegionMark, to = list[i + 1] & ~kPx3RegionMark;
        // The boundaries must rise, so no region is empty, and its length in quadwords must fit in
        // 16 bits.
        if (from >= to || to - from > 0xffff * 16)
            refuse(image, "a region from %#x to %#x", from - image.addr, to - image.addr);
        map_region(image, reinterpret_cast<uint32_t *>(uintptr_t{from}), to - from);
    }
}

} // namespace

void paxPx3MappingModel(uint32_t addr, uint32_t *) {
    auto *const header = reinterpret_cast<PX3_HEADER *>(uintptr_t{addr});
    // If no loaded file is known at this address, the model's own header supplies size and name.
    const CDFILE *const file = CmnGetCdFileAt(addr);
    const Image image{addr, file ? file->size : uint32_t(header->block_size),
                      file ? file->name : header->name, header};
    // A model can be handed over again. A second pass would add the address to what are addresses
    // already.
    if (header->flg & kPx3Mapped) {
        // A joint table below the model's own address is still an offset, so the mark came with
        // the file and not from here.
        if (header->nJoint && header->pJointTop < addr)
            refuse(image, "it is marked as mapped, but has its joints at %#x", header->pJointTop);
        return;
    }
    auto *const objects = table<PX3_OBJECT>(image, header->pObjTop, header->nObj, "objects");
    table<PX3_IMAGE>(image, header->pImageTop, header->nImage, "textures");
    // The joints come before the objects, whose joint numbers are checked against the same count.
    check_joints(image, table<PX3_JOINT>(image, header->pJointTop, header->nJoint, "joints"));
    for (PX3_OBJECT *object = objects; object != objects + header->nObj; object++) {
        if (object->iJoint < 0 || object->iJoint >= header->nJoint)
            refuse(image, "%.32s hangs on joint %d", object->name, object->iJoint);
        object->iSwapTex = 1;
        map_regions(image, object->pRefList, object->nRef);
        map_regions(image, object->pRefListA, object->nRefA);
    }
    // The mark is set last, when each offset has been replaced.
    header->flg |= kPx3Mapped;
}
