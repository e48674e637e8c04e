#include "prg/cmn/xmf.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/memory.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/pax_tex.h"
#include <initializer_list>

namespace {
// One quadword of a packet, or half a texture's name.
struct Register {
    uint64_t data;
    uint32_t reg, unused;
};
} // namespace

static void name_textures(Register *item, uint32_t loops) {
    for (uint32_t k = 0; k + 1 < loops; k++) {
        auto *const name = reinterpret_cast<uint8_t *>(&item[k]);
        if (name[31] != 0xff)
            continue;
        name[31] = 0;
        const uint64_t tex0 = paxTexGetFlameTexture(reinterpret_cast<const char *>(name));
        for (Register *half : {&item[k], &item[k + 1]}) {
            half->data = tex0;
            half->reg = gs::TEX0_1;
        }
        k++;
    }
}

namespace {
struct Image {
    uint32_t addr;
    uint64_t end;
    const char *name;
};
} // namespace

template <class T> static T *locate(const Image &image, uint32_t &offset, uint64_t count) {
    if (image.addr + uint64_t{offset} + count * sizeof(T) > image.end)
        machine::stop("model %s: what lies at %#x reaches past the end of the file", image.name, offset);
    offset += image.addr;
    return reinterpret_cast<T *>(uintptr_t{offset});
}

int XsMapXmf(uint32_t addr) {
    auto *const header = reinterpret_cast<XMF_HEADER *>(uintptr_t{addr});
    if (header->id != kXmfId)
        return -1;
    if (header->flg & 1)
        return 0;
    const CDFILE *const file = CmnGetCdFileAt(addr);
    const Image image = {addr, file ? addr + file->size : kMainMemoryEnd,
                         file ? file->name : "without a file"};
    locate<char>(image, header->crd_tbl_top, 0);
    auto *object = locate<XMF_OBJECT_TABLE>(image, header->obj_tbl_top, header->obj_total);
    for (uint32_t i = 0; i < header->obj_total; i++, object++) {
        auto *command = locate<XMF_COMMAND_TABLE>(image, object->cmd_tbl_top, object->cmd_total);
        for (uint32_t k = 0; k < object->cmd_total; k++, command++) {
            if (command->id != 4) {
                locate<char>(image, command->data_addr, 0);
                continue;
            }
            uint32_t offset = command->data_addr;
            const uint32_t loops = locate<Register>(image, command->data_addr, 1)->data & 0x7fff;
            name_textures(locate<Register>(image, offset, loops + 1) + 1, loops);
        }
    }
    header->flg |= 1;
    return 0;
}
