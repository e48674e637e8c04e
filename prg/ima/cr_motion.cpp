// Motion files: made ready in place, and checked before anything is read from them.
#include "console/machine.h"
#include "prg/cmn/cdwhere.h"
#include "prg/ima/cr_core.h"
#include <cstdarg>
#include <cstdio>

// Turns the offsets inside a motion file into addresses, in place, and stops the machine with a
// message when the file doesn't hold together. cr_Animation_initialize goes from the header
// through actions, attributes and curves to expressions, and locate tests each offset before it
// adds the file's address. A cleared MAGIC in the header or in a curve marks it as done, so that
// no address is added twice. cr_check_motion comes after that and compares the joints and objects
// that the file names with those of a model.
void cr_refuse(const void *file, const char *format, ...) {
    char what[160];
    va_list values;
    va_start(values, format);
    std::vsnprintf(what, sizeof what, format, values);
    va_end(values);
    const CDFILE *const from = CmnGetCdFileAt(reinterpret_cast<uintptr_t>(file));
    machine::stop("%.16s: %s", from ? from->name : "an animation", what);
}

namespace {

struct File {
    uint32_t addr, size;
};

// Turn the offset of a table into its address.
template <class T> T *locate(const File &file, uint32_t &offset, uint32_t size, const char *what) {
    // Tested in 64 bits so that the sum can't wrap. In a file of 0x100 bytes, a table of 0x20
    // bytes at 0xF0 would end at 0x110 and is refused.
    if (offset % alignof(T) || uint64_t{offset} + size > file.size)
        cr_refuse(cr_table<void>(file.addr), "%s at %#x, but it has %#x bytes", what, offset, file.size);
    offset += file.addr;
    return reinterpret_cast<T *>(uintptr_t{offset});
}

template <class KEY> void map_keys(const File &file, CR_FCURVE &curve) {
    const KEY *key = locate<KEY>(file, curve.ptr_offset_data, curve.key_num * sizeof(KEY), "keys");
    // Frames have to rise strictly, as the search and the division between two keys need it. They
    // are compared as stored, since the scale doesn't change their order.
    for (int i = 1; i < curve.key_num; i++)
        if (!(key[i - 1].frame < key[i].frame))
            cr_refuse(cr_table<void>(file.addr), "the frames of a curve's keys %d and %d", i - 1, i);
}

// Several attributes may share a curve, so one can be met here more than once.
void map_curve(const File &file, CR_FCURVE &curve) {
    // This curve is done if its field holds an address inside the file. With a file of 0x200 bytes
    // at 0x1000, 0x1080 gives 0x80 and returns, while a raw offset of 0x80 wraps to a huge number
    // and is refused below.
    if (!curve.MAGIC && curve.ptr_offset_data - file.addr < file.size)
        return;
    if (!curve.MAGIC || !curve.key_num)
        cr_refuse(cr_table<void>(file.addr), "a curve without keys");
    curve.MAGIC = 0;
    switch (curve.inter) {
    case CR_LINEAR32:
        return map_keys<DATA_LINEAR32_3>(file, curve);
    case CR_BEZIER32:
        return map_keys<DATA_BEZIER32_3>(file, curve);
    case CR_LINEAR16:
        return map_keys<DATA_LINEAR16_3>(file, curve);
    case CR_BEZIER16:
        return map_keys<DATA_BEZIER16_3>(file, curve);
    }
    cr_refuse(cr_table<void>(file.addr), "a curve of type %d", curve.inter);
}

} // namespace

void cr_Animation_initialize(uint32_t addr) {
    auto *const header = reinterpret_cast<CR_MOTION_HEADER *>(uintptr_t{addr});
    if (!header->MAGIC)
        return;
    header->MAGIC = 0;
    const CDFILE *const from = CmnGetCdFileAt(addr);
    // ~addr is the distance from addr to 0xFFFFFFFF, so an address made from an accepted offset
    // still fits in 32 bits.
    const File file{addr, from ? from->size : ~addr}; // one that isn't from the disc may be of any size
    auto *const action =
        locate<CR_ACTION>(file, header->ptr_offset_action, header->num_action * sizeof(CR_ACTION), "actions");
    for (int a = 0; a < header->num_action; a++) {
        CR_ACTION &act = action[a];
        // The comparison is negated so that a frame that isn't a number is refused too.
        if (!(act.frame_start <= act.frame_end) || act.num_attr_a > header->max_num_attr_a)
            cr_refuse(header, "action %d has frames %g to %g and %d attributes", a, act.frame_start,
                      act.frame_end, act.num_attr_a);
        auto *const attr =
            locate<CR_ATTR>(file, act.ptr_offset_attr_a, act.num_attr_a * sizeof(CR_ATTR), "attributes");
        for (int i = 0; i < act.num_attr_a; i++) {
            // The order later picks an entry of rorder_pax, so it has to lie within that table.
            if (attr[i].bind.rOrder > kLAST_RORDER)
                cr_refuse(header, "action %d: attribute %d turns in the order %d", a, i, attr[i].bind.rOrder);
            map_curve(file,
                      *locate<CR_FCURVE>(file, attr[i].ptr_offset_fcurve, sizeof(CR_FCURVE), "a curve"));
        }
        locate<CR_EXPRESSION>(file, act.ptr_offset_exp, uint32_t{act.num_exp} * act.data_size_exp,
                              "expressions");
        for (int i = 0; i < act.num_exp; i++) {
            const auto &e = cr_expression(act, i);
            // All records of an action share one size, which has to hold the largest of their
            // types. A multiple of 4 keeps them aligned.
            if (act.data_size_exp % 4 || cr_expression_size(e.type) > act.data_size_exp)
                cr_refuse(header, "action %d: expression %d has type %d in %d bytes", a, i, e.type,
                          act.data_size_exp);
        }
    }
}

void cr_check_motion(const _paxPx3MDL *model) {
    const CR_MOTION_HEADER &file = *model->cr_animation.ptr_motion_data;
    if (file.num_action && (file.MAGIC || file.ptr_offset_action < reinterpret_cast<uintptr_t>(&file)))
        cr_refuse(&file, "it hasn't been made ready"); // or came from the disc marked as ready
    const auto *action = cr_table<CR_ACTION>(file.ptr_offset_action);
    for (int a = 0; a < file.num_action; a++) {
        const auto *attr = cr_table<CR_ATTR>(action[a].ptr_offset_attr_a);
        // As an unsigned number a negative joint is huge, so one comparison covers both ends.
        for (int i = 0; i < action[a].num_attr_a; i++)
            if (uint32_t(attr[i].bind.crd_no) >= uint32_t(model->nJoint))
                cr_refuse(&file, "action %d moves joint %d of %d", a, attr[i].bind.crd_no, model->nJoint);
        for (int i = 0; i < action[a].num_exp; i++)
            if (!cr_expression_fits(model, cr_expression(action[a], i)))
                cr_refuse(&file, "action %d: expression %d names what the model hasn't got", a, i);
    }
}
