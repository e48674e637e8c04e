// Files from the disc by number: one at a time, at most a step per vertical blank, while frames go on being
// drawn; and the load area, a range of main memory that is filled from both ends.
#pragma once
#include "prg/cmn/cdfile.h"
#include <cstdint>

// The load area of every program: it ends where the shared block begins.
constexpr uintptr_t kLoadArea = 0x1300000, kLoadAreaEnd = 0x1FFC000;

extern CDFILE fileDesc[];

// What uses the disc: a load (bit 0x1), a sound stream (bit 0x2). Free when no bit of the mask is set.
constexpr uint32_t kCdLoading = 0x1, kCdStream = 0x2, kCdBusy = 0x17;
extern uint32_t CmnCdFlg;

CDFILE *CmnGetCdlFile(uint32_t no);
uint32_t CmnGetCdFileRealSize(uint32_t no);
// Whole sectors: the room that a load needs.
uint32_t CmnGetCdFileSize(uint32_t no);

void CmnInitCdLoad();
// 0 when started, -1 while the disc is busy.
int CmnStartCdLoad(uint32_t file_no, void *dst_addr);
// One step; 0 once the file is in memory, else -1.
int CmnEndChkCdLoad();
// Load and wait. -1 when the disc is busy.
int CmnCdLoadB(uint32_t file_no, void *dst_addr);
// How a blocking load waits for the next vertical blank: sound goes on, and a stream that ends frees the
// disc.
void load_wait();

void CmnInitMmAutoAllocLoad(uintptr_t top, uintptr_t bottom);
// The end that the following loads use: 0 from the top upward, 1 from the bottom downward.
void CmnSetAreaMmAutoAllocLoad(uint32_t area);
// Where the file will lie; null while the disc is busy.
void *CmnStartMmAutoAllocLoad(uint32_t file_no);
int CmnEndChkMmAutoAllocLoad();
// Forget all that was loaded at one end, or at both.
void CmnFreeMmAutoAllocLoad(uint32_t area);
void CmnAllFreeMmAutoAllocLoad();
