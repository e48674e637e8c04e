#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_mem.h"
#include <cstring>

constexpr uint32_t kRun = 0x80000000, kDelete = 0x20000000;

_PROC_HEADER *procList[kLayers];
_PROC_HEADER *CmnCurProc;
uint32_t CmnSysFlg;

// In the layer being walked, this is the last record that the pass came by and that still exists, or null
// before the first. Walking on from it lets a process add and delete any record, its own included.
static _PROC_HEADER *passed;

int CmnInitProcMan() {
    std::memset(procList, 0, sizeof procList);
    return 0;
}

_PROC_HEADER *CmnAddProc(uint32_t layer, uint32_t id, const char *name, void (*func)(), uint32_t wk_size) {
    if (layer >= kLayers)
        return nullptr;
    auto *const proc = static_cast<_PROC_HEADER *>(_pxMalloc(sizeof(_PROC_HEADER)));
    if (!proc)
        return nullptr;
    *proc = {};
    if (wk_size) {
        proc->wk_adr = _pxMalloc(wk_size);
        if (!proc->wk_adr) {
            _pxFree(proc);
            return nullptr;
        }
        std::memset(proc->wk_adr, 0, wk_size);
    }
    std::strncpy(proc->name, name, sizeof proc->name - 1);
    proc->id = id;
    proc->func = func;
    proc->flg = kRun;
    proc->layer = layer;

    _PROC_HEADER **link = &procList[layer];
    while (*link) {
        proc->before = *link;
        link = &(*link)->next;
    }
    *link = proc;
    return proc;
}

static void remove(_PROC_HEADER *proc) {
    (proc->before ? proc->before->next : procList[proc->layer]) = proc->next;
    if (proc->next)
        proc->next->before = proc->before;
    if (proc == passed)
        passed = proc->before;
    if (proc == CmnCurProc)
        CmnCurProc = nullptr;
    if (proc->wk_adr)
        _pxFree(proc->wk_adr);
    _pxFree(proc);
}

int CmnDelProc(int flg, uint32_t layer, uint32_t id) {
    _PROC_HEADER *const proc = CmnSearchProc(layer, id);
    if (!proc)
        return -1;
    if (flg)
        proc->flg = kDelete;
    else
        remove(proc);
    return 0;
}

int CmnDelCurProc(int flg) {
    return CmnDelProc(flg, CmnCurProc->layer, CmnCurProc->id);
}

_PROC_HEADER *CmnSearchProc(uint32_t layer, uint32_t id) {
    _PROC_HEADER *proc = procList[layer];
    while (proc && proc->id != id)
        proc = proc->next;
    return proc;
}

uint32_t CmnProcMan() {
    uint32_t count = 0;
    for (_PROC_HEADER *&head : procList) {
        passed = nullptr;
        while (_PROC_HEADER *const proc = passed ? passed->next : head) {
            count++;
            passed = CmnCurProc = proc;
            if (proc->flg & kDelete) {
                remove(proc);
            } else if (proc->flg & kRun) {
                const bool run = CmnSysFlg & kSysPaused ? proc->id & (kProcAlsoPaused | kProcOnlyPaused)
                                                        : !(proc->id & kProcOnlyPaused);
                if (run)
                    proc->func();
            }
        }
    }
    passed = CmnCurProc = nullptr;
    return count;
}
