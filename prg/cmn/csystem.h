// Start-up of a program, the vertical-blank counter, and the change to the next program.
#pragma once
#include "prg/cmn/csave.h"
#include <cstdint>

// code 1: leave the shared block as it is in memory, for the boot program, which writes it. Otherwise it is
// taken over from the program before.
void CmnInit(int code);

// Vertical blanks since the start, 60 a second. Never 0 again: it stays at its highest value.
extern uint32_t CmnVSyncCnt;
// Also to be called after a film, whose player takes the vertical blank for itself.
void CmnSetVSyncCntCallback();
int cbVSyncCnt();

void CmnInitSaveData();
void CmnInitGlobalData();

// The shared block to its parking place at the top of GS memory, and back.
void CmnSaveAndGlobalDataToFb();
void CmnSaveAndGlobalDataFromFb();

// Start the program with the disc path `fn`, such as "cdrom0:\\ELF\\OPENER.ELF;1".
[[noreturn]] void CmnExecElf(const char *fn);

// Process function: marks the disc as busy while a sound stream is queued or plays.
void CmnCheckSoundStream();

// Memory for the film player: the graphics library's packet memory, which nothing else uses meanwhile.
uint8_t *CmnGetMovieBufAddr();
