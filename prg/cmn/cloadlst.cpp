#include "prg/cmn/cloadlst.h"
#include "console/clock.h"
#include "console/machine.h"
#include "console/memory.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/xmf.h"
#include "prg/ima/cr.h"

static struct {
    LOAD_ITEM *item; // null while no list runs
    int sub;         // the progress within the item
} run;

static bool has_file(const LOAD_ITEM &item) {
    return item.cmd == LOAD_FILE || item.cmd == LOAD_TEXTURES || item.cmd == LOAD_XMF ||
           item.cmd == LOAD_MOTION;
}

// Takes one step of loading a file into the load area. Returns true when it is there.
static bool load_file(LOAD_ITEM &item) {
    if (run.sub == 0) {
        if (void *const at = CmnStartMmAutoAllocLoad(item.file_no)) {
            item.arg1 = address32(at);
            run.sub = 1;
        }
        return false;
    }
    return CmnEndChkMmAutoAllocLoad() == 0;
}

// Loads a model or a motion, which takes one more step to make it ready.
static bool load_prepared(LOAD_ITEM &item) {
    if (run.sub < 2) {
        if (load_file(item))
            run.sub = 2;
        return false;
    }
    if (item.cmd == LOAD_XMF)
        XsMapXmf(item.arg1); // a file of another kind stays as it is
    else
        cr_Animation_initialize(item.arg1);
    return true;
}

// A texture set is loaded into the heap, and from there into a texture area.
static bool load_textures(LOAD_ITEM &item) {
    void *const buffer = reinterpret_cast<void *>(uintptr_t{item.arg1});
    switch (run.sub) {
    case 0:
        if (void *const block = _pxMalloc(CmnGetCdFileSize(item.file_no)))
            item.arg1 = address32(block);
        else
            machine::stop("no memory to load %.16s", CmnGetCdlFile(item.file_no)->name);
        run.sub = 1;
        return false;
    case 1:
        if (CmnStartCdLoad(item.file_no, buffer) == 0)
            run.sub = 2;
        return false;
    case 2:
        if (CmnEndChkCdLoad() == 0)
            run.sub = 3;
        return false;
    default:
        CmnFbLoadXts(item.arg1, 0);
        _pxFree(buffer);
        return true;
    }
}

static int step() {
    LOAD_ITEM &item = *run.item;
    bool done = true;
    switch (item.cmd) {
    case LOAD_FILE:
        done = load_file(item);
        break;
    case LOAD_TEXTURES:
        done = load_textures(item);
        break;
    case LOAD_XMF:
    case LOAD_MOTION:
        done = load_prepared(item);
        break;
    case LOAD_SET_AREA:
        CmnSetAreaMmAutoAllocLoad(item.arg1);
        break;
    case LOAD_FREE_AREA:
        CmnFreeMmAutoAllocLoad(item.arg1);
        break;
    case LOAD_FREE_ALL:
        CmnAllFreeMmAutoAllocLoad();
        break;
    case LOAD_SET_FB:
        CmnSetCurrentFbArea(item.arg1);
        break;
    case LOAD_RESET_FB:
        CmnResetFbArea(item.arg1);
        break;
    case LOAD_END:
        run.item = nullptr;
        return 0;
    default:
        machine::stop("a load list has the command %u", item.cmd);
    }
    if (done) {
        run.item++;
        run.sub = 0;
    }
    return -1;
}

void CmnInitListLoad() {
    run = {};
}

int CmnStartListLoad(LOAD_ITEM *list) {
    if (run.item)
        return -1;
    run.item = list;
    step();
    return 0;
}

int CmnEndChkListLoad() {
    return run.item ? step() : 0;
}

int CmnBlankListLoad() {
    while (run.item) {
        const auto before = run;
        if (step() != 0 && run.item == before.item && run.sub == before.sub)
            return -1; // It waits for the disc.
    }
    return 0;
}

int CmnFrameListLoad() {
    if (CmnBlankListLoad() == 0)
        return 0;
    sceGsSyncV(0);
    return CmnBlankListLoad();
}

int CmnListLoadLeft() {
    int files = 0;
    for (const LOAD_ITEM *item = run.item; item && item->cmd != LOAD_END; item++)
        files += has_file(*item);
    return files;
}

int CmnListLoadB(LOAD_ITEM *list) {
    if (CmnStartListLoad(list) != 0)
        return -1;
    while (run.item) {
        load_wait();
        step();
    }
    return 0;
}

int CmnQuickListLoadB(LOAD_ITEM *list) {
    if (CmnStartListLoad(list) != 0)
        return -1;
    while (CmnBlankListLoad() != 0)
        load_wait();
    return 0;
}

uintptr_t CmnGetListLoadDataAddr(const LOAD_ITEM *list_top, uint32_t file_no) {
    const LOAD_ITEM *item = list_top;
    while (item->cmd != LOAD_END && item->file_no != file_no)
        item++;
    return has_file(*item) ? item->arg1 : kNotLoaded;
}

void CmnChangeLoadListFileNo(LOAD_ITEM *list_top, uint32_t befor_fno, uint32_t after_fno) {
    for (LOAD_ITEM *item = list_top; item->cmd != LOAD_END; item++)
        if (has_file(*item) && item->file_no == befor_fno)
            item->file_no = after_fno;
}
