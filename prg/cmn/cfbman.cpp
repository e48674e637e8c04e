#include "prg/cmn/cfbman.h"
#include "console/graph.h"
#include "console/machine.h"
#include "console/memory.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/xts.h"
#include <bit>
#include <cstring>
#include <strings.h>

uint32_t areaTotal, curAreaNo;
AREA_INFO *areaInfo;
static bool initOk;

static constexpr uint32_t kEntered = 0x80000000;

static void *allocate(size_t size) {
    void *at = _pxMalloc(size);
    if (!at)
        machine::stop("no memory for the texture areas");
    return memset(at, 0, size);
}

static AREA_INFO *entered(uint32_t area_no) {
    return initOk && area_no < areaTotal && areaInfo[area_no].flg & kEntered ? &areaInfo[area_no] : nullptr;
}

void CmnInitFbMan(uint32_t area_total) {
    areaTotal = area_total;
    areaInfo = static_cast<AREA_INFO *>(allocate(area_total * sizeof *areaInfo));
    curAreaNo = 0;
    initOk = true;
}

void CmnCloseFbMan() {
    for (uint32_t i = 0; i < areaTotal; ++i)
        CmnCutFbArea(i);
    _pxFree(areaInfo);
    areaInfo = nullptr;
    areaTotal = 0;
    initOk = false;
}

void CmnEntryFbArea(uint32_t area_no, uint32_t tex_limit, uint32_t nml_top, uint32_t nml_bottom,
                    uint32_t hi_top, uint32_t hi_bottom) {
    if (!initOk || area_no >= areaTotal || entered(area_no))
        return;
    AREA_INFO &area = areaInfo[area_no];
    area.flg = kEntered;
    area.tex_limit = tex_limit;
    area.normal_top = (nml_top + 255) & ~255;
    area.normal_bottom = nml_bottom & ~255;
    area.high_top = (hi_top + 255) & ~255;
    area.high_bottom = hi_bottom & ~255;
    area.image_info = static_cast<IMAGE_INFO *>(allocate(tex_limit * sizeof(IMAGE_INFO)));
    area.clut_info = static_cast<CLUT_INFO *>(allocate(tex_limit * sizeof(CLUT_INFO)));
    CmnResetFbArea(area_no);
}

void CmnResetFbArea(uint32_t area_no) {
    AREA_INFO *area = entered(area_no);
    if (!area)
        return;
    area->image_cur = area->normal_top;
    area->clut_cur = area->normal_bottom;
    area->image8_cur = area->high_top;
    area->image4_high_cur = area->image4_low_cur = area->high_bottom;
    area->image_info_total = area->clut_info_total = 0;
}

void CmnCutFbArea(uint32_t area_no) {
    AREA_INFO *area = entered(area_no);
    if (!area)
        return;
    _pxFree(area->image_info);
    _pxFree(area->clut_info);
    *area = {};
}

uint32_t CmnSetCurrentFbArea(uint32_t area_no) {
    if (!entered(area_no))
        return 0;
    const uint32_t before = curAreaNo;
    curAreaNo = area_no;
    return before;
}

namespace {
// The state of one texture set while it is loaded into an area.
struct Load {
    AREA_INFO &area;
    uintptr_t xts, end; // the file
    const char *name;
    int use_pax;
};
} // namespace

[[noreturn]] static void refuse(const Load &load, const char *key, const char *why) {
    machine::stop("texture set %s: %.32s %s", load.name, key, why);
}

template <class Record>
static void transfer(const Load &load, const Record &record, uint32_t address, int psm, uint32_t width) {
    const uint64_t size = (uint64_t(record.width) * record.height * gs::pixel_bits(psm) + 7) / 8;
    if (size == 0)
        refuse(load, record.key_name, "has no pixels");
    if (record.data_addr % 16)
        refuse(load, record.key_name, "doesn't start at a quadword");
    if (load.xts + record.data_addr + size > load.end)
        refuse(load, record.key_name, "reaches past the end of the file");
    auto *data = reinterpret_cast<const void *>(load.xts + record.data_addr);
    const int tbw = (width + 63) / 64;
    if (load.use_pax) {
        paxVif1LoadImage(address / 256, psm, tbw, data, 0, 0, record.width, record.height);
    } else {
        GsImage image;
        sceGsSetDefLoadImage(&image, address / 256, tbw, psm, 0, 0, record.width, record.height);
        sceGsExecLoadImage(&image, data);
    }
}

static void load_clut(const Load &load, const XTS_CLUTINFO &clut) {
    AREA_INFO &area = load.area;
    if (clut.bit_mode != 16 && clut.bit_mode != 32)
        refuse(load, clut.key_name, "has colours of an unknown kind");
    const int psm = clut.bit_mode == 16 ? gs::PSMCT16 : gs::PSMCT32;
    const uint32_t size = gs_footprint(psm, clut.width, clut.height);
    if (area.clut_info_total == area.tex_limit || size > area.clut_cur - area.image_cur)
        refuse(load, clut.key_name, "doesn't fit the texture area");
    area.clut_cur -= size;
    transfer(load, clut, area.clut_cur, psm, clut.width);

    CLUT_INFO &info = area.clut_info[area.clut_info_total++];
    memcpy(info.key_name, clut.key_name, sizeof info.key_name);
    info.fb_addr = area.clut_cur;
    info.pmode = psm;
    info.width = clut.width;
    info.height = clut.height;
}

// Finds room for an image in the top bytes of the high range. Returns false when there is none.
static bool place_high(AREA_INFO &area, const XTS_IMAGEINFO &image, IMAGE_INFO &info) {
    if (image.bit_mode == 8) {
        const uint32_t end = area.image8_cur + gs_footprint(gs::PSMT8H, image.width, image.height);
        if (end >= area.image4_high_cur || end >= area.image4_low_cur)
            return false;
        info.pmode = gs::PSMT8H;
        info.fb_addr = area.image8_cur;
        area.image8_cur = end;
        return true;
    }
    if (image.bit_mode == 4) {
        const bool low = area.image4_high_cur < area.image4_low_cur;
        uint32_t &cursor = low ? area.image4_low_cur : area.image4_high_cur;
        info.pmode = low ? gs::PSMT4HL : gs::PSMT4HH;
        const uint32_t size = gs_footprint(info.pmode, image.width, image.height);
        if (size > cursor - area.image8_cur)
            return false;
        info.fb_addr = cursor -= size;
        return true;
    }
    return false;
}

static void load_image(const Load &load, const XTS_IMAGEINFO &image) {
    AREA_INFO &area = load.area;
    if (area.image_info_total == area.tex_limit)
        refuse(load, image.key_name, "doesn't fit the texture area");
    IMAGE_INFO &info = area.image_info[area.image_info_total++];
    memcpy(info.key_name, image.key_name, sizeof info.key_name);
    memcpy(info.use_clut_name, image.use_clut_name, sizeof info.use_clut_name);
    info.width = info.tbw_width = image.width;
    info.height = image.height;
    if (!place_high(area, image, info)) {
        switch (image.bit_mode) {
        case 4:
            info.pmode = gs::PSMT4;
            break;
        case 8:
            info.pmode = gs::PSMT8;
            break;
        case 16:
            info.pmode = gs::PSMCT16;
            break;
        case 24:
            info.pmode = gs::PSMCT24;
            break;
        case 32:
            info.pmode = gs::PSMCT32;
            break;
        default:
            refuse(load, image.key_name, "has pixels of an unknown kind");
        }
        // Pages are 128 pixels wide in these modes, so buffers of more than a row of them are too.
        if ((info.pmode == gs::PSMT8 && image.height > 64) || (info.pmode == gs::PSMT4 && image.height > 128))
            info.tbw_width = (image.width + 127) & ~127;
        const uint32_t size = gs_footprint(info.pmode, info.tbw_width, image.height);
        if (size > area.clut_cur - area.image_cur)
            refuse(load, image.key_name, "doesn't fit the texture area");
        info.fb_addr = area.image_cur;
        area.image_cur += size;
    }
    transfer(load, image, info.fb_addr, info.pmode, info.tbw_width);
}

void CmnFbLoadXts(uintptr_t xts_addr, int use_pax) {
    CmnFbAreaLoadXts(curAreaNo, xts_addr, use_pax);
}

void CmnFbAreaLoadXts(uint32_t area_no, uintptr_t xts_addr, int use_pax) {
    AREA_INFO *const area = entered(area_no);
    if (!area)
        return;
    const CDFILE *const file = CmnGetCdFileAt(xts_addr);
    const uintptr_t end = file ? xts_addr + file->size : kMainMemoryEnd;
    const Load load{*area, xts_addr, end, file ? file->name : "without a file", use_pax};
    auto *const xts = reinterpret_cast<const XTS_HEADER *>(xts_addr);
    if (xts_addr < kMainMemory || xts_addr + sizeof *xts > end ||
        reinterpret_cast<uintptr_t>(xts_images(xts) + xts->img_total) > end)
        machine::stop("texture set %s at %#zx: no room for its records", load.name, xts_addr);

    _paxVif1List *const list = paxVif1Info.pCurrentList;
    if (use_pax)
        paxVif1CurrentList(&paxVif1Super);
    for (uint32_t i = 0; i < xts->clut_total; ++i)
        load_clut(load, xts_cluts(xts)[i]);
    for (uint32_t i = 0; i < xts->img_total; ++i)
        load_image(load, xts_images(xts)[i]);
    if (use_pax)
        paxVif1CurrentList(list);
}

// Finds the first record of that name, without regard to case.
template <class Record> static const Record *find(const Record *records, uint32_t total, const char *key) {
    for (uint32_t i = 0; i < total; ++i)
        if (strncasecmp(records[i].key_name, key, sizeof records[i].key_name) == 0)
            return &records[i];
    return nullptr;
}

static uint64_t log2_floor(uint32_t n) {
    return std::bit_width(n) - 1;
}

uint64_t CmnGetXtsTex0(const char *key_name, uint32_t tcc, uint32_t tfx) {
    for (uint32_t i = 0; i < areaTotal; ++i) {
        const AREA_INFO *area = entered(i);
        const IMAGE_INFO *image = area ? find(area->image_info, area->image_info_total, key_name) : nullptr;
        if (!image)
            continue;
        uint64_t tex0 = image->fb_addr / 256 | (image->tbw_width + 63) / 64 << 14 | image->pmode << 20 |
                        log2_floor(image->width) << 26 | log2_floor(image->height) << 30 |
                        uint64_t{tcc} << 34 | uint64_t{tfx} << 35 | uint64_t{1} << 61;
        const CLUT_INFO *clut = find(area->clut_info, area->clut_info_total, image->use_clut_name);
        if (clut && *image->use_clut_name)
            tex0 |= uint64_t{clut->fb_addr / 256} << 37 | uint64_t{clut->pmode} << 51;
        return tex0;
    }
    return 0;
}

static const XTS_IMAGEINFO *image_at(uintptr_t xts_addr, uint32_t ofs) {
    auto *const xts = reinterpret_cast<const XTS_HEADER *>(xts_addr);
    return ofs < xts->img_total ? &xts_images(xts)[ofs] : nullptr;
}

uint32_t CmnGetXtsImageTotal(uintptr_t xts_addr) {
    return reinterpret_cast<const XTS_HEADER *>(xts_addr)->img_total;
}

const char *CmnGetXtsImageKeyName(uintptr_t xts_addr, uint32_t ofs) {
    const XTS_IMAGEINFO *image = image_at(xts_addr, ofs);
    return image ? image->key_name : nullptr;
}

uint32_t CmnGetXtsImageWidth(uintptr_t xts_addr, uint32_t ofs) {
    const XTS_IMAGEINFO *image = image_at(xts_addr, ofs);
    return image ? image->width : 0;
}

uint32_t CmnGetXtsImageHeight(uintptr_t xts_addr, uint32_t ofs) {
    const XTS_IMAGEINFO *image = image_at(xts_addr, ofs);
    return image ? image->height : 0;
}
