// The process manager: one call of CmnProcMan runs every process once, by layer, and is one frame.
#pragma once
#include <cstdint>

constexpr uint32_t kLayers = 40;

// Bits of a process's id that the manager looks at; the rest is the owner's.
constexpr uint32_t kProcAlsoPaused = 0x10000000, kProcOnlyPaused = 0x20000000;

struct _PROC_HEADER {
    char name[32]; // for people; nothing looks a process up by it
    int time;
    uint32_t id;
    void (*func)();
    uint32_t flg; // 0x80000000 runs, 0x20000000 is deleted when the manager next comes by
    uint32_t layer;
    _PROC_HEADER *next, *before;
    void *wk_adr; // the work area, owned by the record; null for a size of 0
};

extern _PROC_HEADER *procList[kLayers];
extern _PROC_HEADER *CmnCurProc; // the process being run: how a body finds its work area

// The stage program's manager sets this system flag while the game is paused.
constexpr uint32_t kSysPaused = 0x200;
extern uint32_t CmnSysFlg;

int CmnInitProcMan();

// Appends a process to its layer, with a zeroed work area. Returns null when the layer is 40 or more, or
// memory is short.
_PROC_HEADER *CmnAddProc(uint32_t layer, uint32_t id, const char *name, void (*func)(), uint32_t wk_size);

// Deletes the layer's first process with this id: at once, or, with flg not 0, when the manager next comes
// by. Returns -1 when there is none.
int CmnDelProc(int flg, uint32_t layer, uint32_t id);
int CmnDelCurProc(int flg);
_PROC_HEADER *CmnSearchProc(uint32_t layer, uint32_t id);

// Runs one frame. Returns the number of processes that exist, whether they ran or not; 0 ends a program's
// loop.
uint32_t CmnProcMan();
