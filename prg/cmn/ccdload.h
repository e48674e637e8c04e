// Loads files from the disc by number, one at a time. A load takes at most one step per vertical blank, so
// that frames can go on being drawn. Files usually go into the load area, a range of main memory that is
// filled from both ends.
#pragma once
#include "prg/cmn/cdfile.h"
#include <cstdint>

// The load area of every program: it ends where the shared block begins.
constexpr uintptr_t kLoadArea = 0x1300000, kLoadAreaEnd = 0x1FFC000;

extern CDFILE fileDesc[];

// These bits say what uses the disc. It is free when no bit of kCdBusy is set.
constexpr uint32_t kCdLoading = 0x1, kCdStream = 0x2, kCdBusy = 0x17;
extern uint32_t CmnCdFlg;

CDFILE *CmnGetCdlFile(uint32_t no);
uint32_t CmnGetCdFileRealSize(uint32_t no);
// Returns the room that loading the file needs: its size, rounded up to whole sectors.
uint32_t CmnGetCdFileSize(uint32_t no);

void CmnInitCdLoad();
// Returns 0 when the load has started, and -1 while the disc is busy.
int CmnStartCdLoad(uint32_t file_no, void *dst_addr);
// Takes one step of the load. Returns 0 once the file is in memory, else -1.
int CmnEndChkCdLoad();
// Loads a file and waits for it. Returns -1 when the disc is busy.
int CmnCdLoadB(uint32_t file_no, void *dst_addr);
// A blocking load waits for the next vertical blank with this. Sound goes on meanwhile, and a stream that
// ends frees the disc.
void load_wait();

void CmnInitMmAutoAllocLoad(uintptr_t top, uintptr_t bottom);
// Chooses the end that the following loads use: 0 fills from the top upward, 1 from the bottom downward.
void CmnSetAreaMmAutoAllocLoad(uint32_t area);
// Starts a load into the load area. Returns where the file will lie, or null while the disc is busy.
void *CmnStartMmAutoAllocLoad(uint32_t file_no);
int CmnEndChkMmAutoAllocLoad();
// Forget all that was loaded at one end, or at both.
void CmnFreeMmAutoAllocLoad(uint32_t area);
void CmnAllFreeMmAutoAllocLoad();
