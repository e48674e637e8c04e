// The link to the sound driver, the banks of a stage, and what sound does in every frame.
#include "console/disc.h"
#include "console/sound.h"
#include "disc/files.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cik_sdcore.h"
#include <algorithm>
#include <cstring>

namespace {
// A bank, as the driver is told of it.
struct IK_SD_INFO_tag {
    uint32_t hdIopAddr; // where the driver has its header; 0: not loaded
    uint32_t bdSpuAddr; // where its samples go in the sound memory
    uint32_t bdDataSize;
    uint32_t bdFileID;
    char bdFilename[48];
};
} // namespace
static_assert(sizeof(IK_SD_INFO_tag) == 64);

enum { BANK_OTHER, BANK_SE, BANKS };

namespace {
struct IK_SDFILE_GROUP_tag {
    uint8_t hd[BANKS], bd[BANKS]; // by the driver's own numbers
    uint16_t se;                  // the table of the effects
};
} // namespace

IK_SDENV_tag ikgSDEnv;
IK_SDLISTEN_tag ikgSDListeningPoint = {ikgFvectorDummy, ikgFvectorDummy, ikgFvectorDummy};
const float ikgFvectorDummy[4] = {};

static IK_SD_INFO_tag ikgSDInfo[BANKS];
static uint32_t ikgStrBuffSize; // the sound memory that streams take
static uint32_t ikgSendMesAddr;
static MSInBuffer eeMidiStreamBuff[2];

// The sounds of the title, the briefings and each stage. The briefings use those of the first stage.
static const IK_SDFILE_GROUP_tag ikgSDFileGroup[14] = {
    {{13, 15}, {12, 14}, FILE_STGSE010_IK}, {{13, 15}, {12, 14}, FILE_STGSE010_IK},
    {{13, 15}, {12, 14}, FILE_STGSE010_IK}, {{19, 21}, {18, 20}, FILE_STGSE020_IK},
    {{25, 27}, {24, 26}, FILE_STGSE030_IK}, {{31, 33}, {30, 32}, FILE_STGSE040_IK},
    {{37, 39}, {36, 38}, FILE_STGSE050_IK}, {{43, 45}, {42, 44}, FILE_STGSE060_IK},
    {{49, 51}, {48, 50}, FILE_STGSE070_IK}, {{55, 57}, {54, 56}, FILE_STGSE080_IK},
    {{61, 63}, {60, 62}, FILE_STGSE090_IK}, {{67, 69}, {66, 68}, FILE_STGSE100_IK},
    {{71, 73}, {70, 72}, FILE_STGSE110_IK}, {{75, 77}, {74, 76}, FILE_STGSE120_IK},
};

// ---- the driver ----

const uint8_t *_ik_iopOnCommand2(uint32_t command, const void *block, int size) {
    static uint8_t answer[64];
    sound::call(command, block, size, answer);
    return answer;
}

uint32_t _ik_iopOnCommand(uint32_t command, uint32_t value) {
    const uint32_t block[4] = {value};
    uint32_t answer;
    std::memcpy(&answer, _ik_iopOnCommand2(command, block, sizeof block), sizeof answer);
    return answer;
}

// The driver's area has two halves for each buffer, which take turns.
void _ik_sendMessages(int port) {
    MSInBuffer &buffer = eeMidiStreamBuff[port];
    int8_t &side = ikgSDEnv.midiBufferSide_SE[port];
    if (!buffer.written)
        return;
    sound::transfer(ikgSendMesAddr + uint32_t(port) * 0x400 + uint32_t(side) * 0x200, &buffer, sizeof buffer);
    buffer.written = 0;
    side ^= 1;
}

void _ik_putMessage(int port, int b0, int b1, int b2, int b3, int b4, int b5, int b6) {
    const uint8_t message[7] = {uint8_t(b0), uint8_t(b1), uint8_t(b2), uint8_t(b3),
                                uint8_t(b4), uint8_t(b5), uint8_t(b6)};
    if (sceMSIn_PutHsMsg(&eeMidiStreamBuff[port], message))
        return;
    // The buffer is full. Nothing may be dropped: a lost key-off would leave its sound on for ever.
    _ik_sendMessages(port);
    sceMSIn_PutHsMsg(&eeMidiStreamBuff[port], message);
}

int CikLoadSoundModule() {
    sound::start();
    return 1;
}

int CikInitSoundModule() {
    uint32_t table[16] = {CmnGetCdlFile(FILE_VCSCTR00_IK)->lsn, CmnGetCdFileSize(FILE_VCSCTR00_IK) / kSector};
    _ik_iopOnCommand2(0x8580, table, sizeof table);
    _ik_iopOnCommand(0x8510, 0x101);
    ikgStrBuffSize = _ik_iopOnCommand(0x8540, 0);
    _ik_initManageStream();

    _ik_iopOnCommand(0x8010, 258);
    std::memset(ikgSDInfo, 0, sizeof ikgSDInfo);
    ikgSDEnv = {};
    return 1;
}

// ---- a stage's sounds ----

void _ik_readSoundFile(uint32_t file, void *to, uint32_t size) {
    const uint32_t there = std::min(size, CmnGetCdFileSize(file));
    std::memset(to, 0, size);
    if (!there)
        return;
    while (!sceCdRead(CmnGetCdlFile(file)->lsn, there / kSector, to))
        sceCdSync(0);
    sceCdSync(0);
}

static void load_bank(IK_SD_INFO_tag &info, uint32_t hd, uint32_t bd) {
    info.hdIopAddr = _ik_iopOnCommand(0x8020, hd);
    info.bdFileID = bd;
    std::memcpy(&info.bdDataSize, _ik_iopOnCommand2(0x8030, &info, sizeof info), sizeof info.bdDataSize);
}

static void set_port(uint32_t port, const IK_SD_INFO_tag &info, uint32_t priority, uint32_t notes) {
    _ik_iopOnCommand2(0x50 + port, &info, sizeof info);
    _ik_iopOnCommand(0x60 + port, priority + notes * 256);
}

int CikStageSetting(int pattern) {
    const IK_SDFILE_GROUP_tag &group = ikgSDFileGroup[pattern];
    IK_SD_INFO_tag &se = ikgSDInfo[BANK_SE], &other = ikgSDInfo[BANK_OTHER];
    _ik_iopOnCommand(0x0210, 0);
    _ik_readSoundFile(FILE_VCINFO00_IK, &ikgEeStreamFile, 13 * kSector);

    for (MSInBuffer &buffer : eeMidiStreamBuff)
        buffer = {sizeof buffer, 0, {}};
    ikgSendMesAddr = _ik_iopOnCommand(0x80D0, 0);
    for (IK_SD_INFO_tag &info : ikgSDInfo)
        if (info.hdIopAddr && _ik_iopOnCommand(0x8040, info.hdIopAddr) == 0)
            info.hdIopAddr = 0;

    // Below this address the sound memory is the driver's.
    se.bdSpuAddr = ikgStrBuffSize + 0x5010;
    load_bank(se, group.hd[BANK_SE], group.bd[BANK_SE]);
    set_port(1, se, 16, 16);
    set_port(2, se, 17, 16);
    _ik_initManageSE(16);
    _ik_readSoundFile(group.se, &ikgSEData[0], 2 * kSector);

    other.bdSpuAddr = se.bdSpuAddr + se.bdDataSize;
    load_bank(other, group.hd[BANK_OTHER], group.bd[BANK_OTHER]);
    set_port(0, other, 18, 10);

    _ik_initAutomaticSE();
    ikgSDEnv.initFlag = 1;
    _ik_iopOnCommand(0x0210, 1);
    return 1;
}

// ---- every frame ----

void CikSoundMain() {
    if (!ikgSDEnv.initFlag)
        return;
    for (int port = 0; port < ikgSEWorkMax / 16; ++port)
        _ik_sendMessages(port);
    _ik_seServer();
    _ik_automaticSEServer();
    _ik_eeStreamServer();
}

void CikSetTimeCounter(const uint32_t *counter) {
    if (counter)
        ikgSDEnv.timeCounter = counter;
}

uint32_t _ik_getSDTime() {
    return ikgSDEnv.timeCounter ? *ikgSDEnv.timeCounter : 0;
}

static int set_listener(const float *&place, const float *to) {
    if (to)
        place = to;
    return to != nullptr;
}

int CikSetListenPosition(const float *position) {
    return set_listener(ikgSDListeningPoint.position, position);
}
int CikSetListenAngle(const float *angle) {
    return set_listener(ikgSDListeningPoint.angle, angle);
}
int CikSetListenMoveVector(const float *vector) {
    return set_listener(ikgSDListeningPoint.moveVector, vector);
}

int CikSetPanMode(int mode) {
    return int(_ik_iopOnCommand(0x80E0, uint32_t(mode)));
}

void CikSoundPause() {
    _ik_req_pauseStream(1);
    CikMUSIC_volume(0.0f);
    ikgSDEnv.pause = 1;
}

void CikReleaseSoundPause() {
    _ik_req_pauseStream(0);
    CikMUSIC_volume(0.5f);
    ikgSDEnv.pause = 0;
}

void CikAllSoundStop() {
    CikAutoSE_allRelease();
    CikMUSIC_stop(0, 0);
    CikNatureBGM_stop();
    CikSE_alloff();
    CikSDStream_allend(0);
}

// ---- port 0: the stage's background (13), the sound of its title (12) ----

static int _ik_otherPlay(uint32_t number) {
    return int(_ik_iopOnCommand(0x8110, number));
}
static int _ik_otherStop(uint32_t number) {
    return int(_ik_iopOnCommand(0x8120, number));
}

int CikNatureBGM_play() {
    return _ik_otherPlay(13);
}
int CikNatureBGM_stop() {
    return _ik_otherStop(13);
}
int CikSUBTITLE_call() {
    return _ik_otherPlay(12);
}
int CikSUBTITLE_stop() {
    return _ik_otherStop(12);
}

int CikMUSIC_volume(float volume) {
    _ik_iopOnCommand(0xA0, uint32_t(int(volume * 256)));
    return 1;
}

// There is no music sequence: the flag stays 0, and there is nothing to stop.
int CikMUSIC_stop(int, int) {
    return 0;
}
void CikMusicFlagOff() {
    ikgSDEnv.musicOn = 0;
}
int CikGetMusicFlag() {
    return ikgSDEnv.musicOn;
}
