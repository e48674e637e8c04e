// Start-up of a program, the vertical-blank counter, and the change to the next program.
#pragma once
#include "prg/cmn/csave.h"
#include <cstdint>

// Starts a program, which takes the shared block over from the program before. The boot program passes code
// 1: it writes the block itself.
void CmnInit(int code);

// The number of vertical blanks since the start, 60 a second. It never wraps round, but stays at its highest
// value.
extern uint32_t CmnVSyncCnt;
// Starts the counter. It has to be called again after a film, whose player takes the vertical blank for
// itself.
void CmnSetVSyncCntCallback();
int cbVSyncCnt();

void CmnInitSaveData();
void CmnInitGlobalData();
void CmnInitCardData();

// These copy the shared block to its parking place at the top of GS memory, and back.
void CmnSaveAndGlobalDataToFb();
void CmnSaveAndGlobalDataFromFb();

// Start the program with the disc path `fn`, such as "cdrom0:\\ELF\\OPENER.ELF;1".
[[noreturn]] void CmnExecElf(const char *fn);

// Process function: marks the disc as busy while a sound stream is queued or plays.
void CmnCheckSoundStream();

// Returns memory for the film player. It is the graphics library's packet memory, which nothing else uses
// meanwhile.
uint8_t *CmnGetMovieBufAddr();
