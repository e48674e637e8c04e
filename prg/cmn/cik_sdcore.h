// The work areas of the sound layer, and the calls between its files. Its callers need only cik_sdee.h.
#pragma once
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cik_sdfile.h"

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

// The states of a request, and of the work (a voice of the driver) that plays it.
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

// These call the driver. The first sends a value and returns the first word of the answer. The second sends a
// block and returns the whole answer, which is valid until the next call.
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
