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

// The clock of every sound timer: a counter that advances with the vertical blank. Programs that never hand
// one over have a clock that stands at 0: their requests don't expire.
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
int CikSE_breakoff(int objAddrID); // its sounds play on, and no longer follow it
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

// ---- files ----

struct IK_SEDATAINFO_tag {
    int32_t key;      // note in the bank; 0: the effect doesn't exist
    int32_t loopFlag; // 1: sounds until it is stopped
    int32_t baseVol;  // added to the volume that the distance gives
    int32_t clip;     // heard up to this distance
    int32_t priority;
};

struct IK_SEDATAFORMAT_tag {
    int32_t data_num;
    IK_SEDATAINFO_tag data[128];
    uint8_t pad[2048]; // whole sectors are read
};

struct IK_STREAM_DATA_tag {
    int32_t priority; // smaller is more important
    int32_t waitTime; // how long a request may wait, in tenths of a second; 0: not behind a busy player
    int32_t channel;  // 1 mono, 2 stereo, 0 not playable
    char id[12];
};

struct IK_STREAM_EEFILE_tag {
    int32_t streamNum;
    IK_STREAM_DATA_tag streamData[1024];
    uint8_t pad[2048];
};

// ---- work areas ----

struct IK_SDENV_tag {
    int8_t pause;
    int8_t initFlag; // 0 until a stage's banks are set
    int8_t channel;
    int8_t musicOn; // stays 0: there is no music sequence, music comes as streams
    const uint32_t *timeCounter;
    int8_t midiBufferSide_SE[2]; // which half of the driver's message area the next transfer goes to
};

struct IK_SDLISTEN_tag {
    const float *moveVector, *position, *angle;
};

struct IK_SDPOINT_tag {
    uint8_t vol; // 0 to 96
    uint8_t pan; // 0 left, 96 right; 48 straight ahead, 64 near or not placed
    int32_t pitch;
};
constexpr int kNormalPitch = 0x4000;

// States of a request and of a work, which share one word.
enum { SE_FREE = 8, SE_KEYON = 2, SE_SOUNDING = 4 };
enum { SE_QUEUED = 2 };
enum { SE_OFF_LATER = 16, SE_OFF_NONE = 8 };
enum { DOPPLER_ON = 2, DOPPLER_OFF = 8 };

struct IK_SEREQUE_tag {
    int16_t flag;
    int32_t call_num;
    int32_t objAddrID;
    const float *objPos;
    const float *vector;
    IK_SDPOINT_tag point;
    int16_t secondFlag; // a key-off that comes `offTime` after `offreqTime`
    uint32_t offreqTime, offTime;
    IK_SEREQUE_tag *prev, *next;
};

struct IK_SEWORK_tag {
    int16_t flag;
    int32_t objAddrID;
    const float *objPos;
    int32_t call_num;
    IK_SDPOINT_tag point; // as last sent to the driver
    int16_t doppler;
    const float *moveVec;
    uint32_t startTime;
    int16_t secondFlag;
    uint32_t offreqTime, offTime;
    uint8_t port, id, ch;
};

struct IK_SEAUTOMATIC_tag {
    int16_t flag;               // 4 in use, 8 free
    int16_t status, old_status; // 2 the listener is within the radius, 8 outside
    int32_t call_num;
    int32_t objAddrID;
    const float *objPos;
    float radius;
    const float *moveVec;
};

enum { STREAM_IDLE = 0, STREAM_BUSY = 0x100 };

struct IK_STREAM_REQUE_tag {
    int32_t flag;
    int32_t requestNumber;
    const IK_STREAM_DATA_tag *streamData;
    uint32_t startTime;
    int32_t loopFlag;
    IK_SDPOINT_tag point;
    IK_STREAM_REQUE_tag *prev, *next;
};

struct IK_STREAM_EE_tag {
    int32_t flag;
    int32_t requestNumber; // kept after its end; -1: none yet
    int32_t streamID;      // the driver's
    int32_t streamStatus;  // 0: not asked yet
    const IK_STREAM_DATA_tag *streamData;
    int32_t loopFlag;
    IK_SDPOINT_tag point;
};

extern IK_SDENV_tag ikgSDEnv;
extern IK_SDLISTEN_tag ikgSDListeningPoint;
extern const float ikgFvectorDummy[4];

extern IK_SEDATAFORMAT_tag ikgSEData[2];
extern IK_SEREQUE_tag ikgSEQue[64], ikgSEQuePrologue, ikgSEQueEpilogue;
extern IK_SEWORK_tag ikgSEWork[32];
extern int ikgSEWorkMax;
extern IK_SEAUTOMATIC_tag ikgSEAutomatic[128];

extern IK_STREAM_EEFILE_tag ikgEeStreamFile;
extern IK_STREAM_REQUE_tag ikgEeStreamQue[16], ikgEeStreamQuePrologue, ikgEeStreamQueEpilogue;
extern IK_STREAM_EE_tag ikgEeStStream, ikgEeMnStream; // the stereo and the mono player

// ---- between the files of the sound layer ----

uint32_t _ik_getSDTime();

// Calls of the driver. The first sends a value and gives the first word of the answer; the second sends a
// block and gives the whole answer, which stands until the next call.
uint32_t _ik_iopOnCommand(uint32_t command, uint32_t value);
const uint8_t *_ik_iopOnCommand2(uint32_t command, const void *block, int size);

// Append a message to the buffer that goes to the driver with the next frame; or send the buffer now.
void _ik_putMessage(int port, int b0, int b1, int b2, int b3, int b4 = 0, int b5 = 0, int b6 = 0);
void _ik_sendMessages(int port);

// Read the beginning of one of the sound files (FILE_...) into `to`.
void _ik_readSoundFile(uint32_t file, void *to, uint32_t size);

void _ik_initManageSE(int works);
void _ik_seServer();
const IK_SEDATAINFO_tag *_ik_getSEInfo(int number);

void _ik_initAutomaticSE();
void _ik_automaticSEServer();

void _ik_initManageStream();
int _ik_req_pauseStream(int pause);
void _ik_eeStreamServer();
