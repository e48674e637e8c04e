// Sound, the game's side: effects that follow their objects, voices and music by priority, and the link to
// the sound driver, which does the playing.
//
//     cik_sdee.cpp    the link, the banks of a stage, the process of a frame, pause, sounds of port 0
//     cik_se.cpp      sound effects
//     cik_stream.cpp  voices and music from the disc
//     cik_autose.cpp  effects that come and go with the listener's distance
//
// Numbers: an effect's is its place in the stage's table (0 to 87), a stream's its place in the stream table.
// An object's identity is its address; 0 is nobody. Positions and movements are read through their pointers
// in every frame while the sound lasts. Functions answer 1 for done and 0 for refused or nothing found.
#pragma once
#include <cstdint>

// ---- system, once in every program ----

int CikLoadSoundModule();
int CikInitSoundModule();
int CikStageSetting(int pattern); // 0 title, 1 briefings, stage + 1 in a stage program
void CikSoundMain();              // process function, layer 38

// Hands over the clock of every sound timer, a counter that advances with the vertical blank. In a program
// that never does, the clock stands at 0 and requests don't expire.
void CikSetTimeCounter(const uint32_t *counter);
int CikSetListenPosition(const float *position);
int CikSetListenAngle(const float *angle);
int CikSetListenMoveVector(const float *vector);

enum { PAN_MONO = 1, PAN_STEREO = 2 };
int CikSetPanMode(int mode);
void CikSoundPause();
void CikReleaseSoundPause();
void CikAllSoundStop();

// ---- sound effects ----

int CikSE_on2(int number, int objAddrID, const float *objPos, const float *vector);
int CikSE_off(int number, int objAddrID, const void *unused = nullptr);
int CikSE_timelagoff(int number, int objAddrID, int delay);
int CikSE_alloff();
int CikSE_breakoff(int objAddrID); // The object's sounds play on, and no longer follow it.
int CikSE_doppleron(int objAddrID, const float *vector);
int CikSE_volume(float volume);
int CikSE_getclip(int number); // how far it is heard; -1: no such effect

int CikAutoSE_regist(int number, int objAddrID, const float *objPos, float radius, const float *vector);
int CikAutoSE_release(int number, int objAddrID); // number -1: any
int CikAutoSE_allRelease();

// ---- streams: voices (mono) and music (stereo) ----

int CikSDStream_start(int number, int loop);
int CikVOICE_start(int number, int loop);
int CikSDStream_end(int number, int stopFlag);
int CikSDStream_allend(int stopFlag);
int CikSDStream_reqclear(int number); // -1: every request
int CikSDStream_check(int number); // 2 sounding, 1 waiting, 0 over or unknown; a negative number: any stream
int CikSDStream_getplay(int channel, int *number);
int CikVOICE_getplay(int channel); // 1 mono, 2 stereo: the number playing there, or -1
int CikSDStream_waitnumber();

// ---- sounds of port 0 ----

int CikNatureBGM_play();
int CikNatureBGM_stop();
int CikSUBTITLE_call();
int CikSUBTITLE_stop();
int CikMUSIC_volume(float volume);
int CikMUSIC_stop(int number, int flag);
void CikMusicFlagOff();
int CikGetMusicFlag();
