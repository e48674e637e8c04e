// The film's sound: its bytes wait in a ring and go on to the sound processor, which plays a buffer over and
// over. They are only moved, never looked at.
#include "console/soundinput.h"
#include "prg/ima/moo_tgs/moo_work.h"
#include <algorithm>

_AudioDec audioDec;

constexpr uint32_t kHeader = sizeof(FilmSound) + sizeof(FilmSoundBody);
static_assert(offsetof(_AudioDec, ssbd) == offsetof(_AudioDec, sshd) + sizeof(FilmSound));

static void set_master(uint32_t volume) {
    for (uint32_t core = 0; core < 2; core++) {
        sceSdRemote(kSdSetParam, kSdMasterLeft + core, volume);
        sceSdRemote(kSdSetParam, kSdMasterRight + core, volume);
    }
}

static void set_input(uint32_t volume) {
    sceSdRemote(kSdSetParam, kSdInputLeft, volume);
    sceSdRemote(kSdSetParam, kSdInputRight, volume);
}

void audioDecCreate(_AudioDec *ad, uint8_t *data) {
    *ad = {};
    ad->data = data;
}

void audioDecReset(_AudioDec *ad) {
    set_master(0);
    sceSdRemote(kSdBlockTrans, kSdStop);
    set_input(0);
    audioDecCreate(ad, ad->data);
}

void audioDecRestore() {
    set_master(kSdMaster);
    sceSdRemote(kSdBlockTrans, kSdStop);
    set_input(0);
}

// ---- from the stream into the ring ----

_Area audioDecBeginPut(_AudioDec *ad) {
    if (ad->hdrCount < kHeader)
        return {{reinterpret_cast<uint8_t *>(&ad->sshd) + ad->hdrCount, ad->data},
                {kHeader - ad->hdrCount, ad->size}};
    return ringArea(ad->data, ad->size, ad->put, ad->size - ad->count);
}

void audioDecEndPut(_AudioDec *ad, uint32_t n) {
    const uint32_t header = std::min(n, kHeader - ad->hdrCount), rest = n - header;
    ad->hdrCount += header;
    if (ad->hdrCount == kHeader && ad->state == _AudioDec::HEADER)
        ad->state = _AudioDec::PRESET;
    ad->put = (ad->put + rest) % ad->size;
    ad->count += rest;
    ad->totalBytes += rest;
}

// ---- from the ring to the sound processor ----

bool audioDecIsPreset(const _AudioDec *ad) {
    return ad->totalBytesSent >= kSdBufferSize;
}

void audioDecStart(_AudioDec *ad) {
    set_master(kSdMaster);
    sceSdRemote(kSdBlockTrans, kSdLoop, kSdBuffer + ad->iopPausePos);
    set_input(kSdInput);
    ad->state = _AudioDec::PLAYING;
}

void audioDecPause(_AudioDec *ad) {
    ad->state = _AudioDec::PAUSED;
    set_master(0);
    ad->iopPausePos = sceSdRemote(kSdBlockTrans, kSdStop) - kSdBuffer;
}

// Sends whole blocks: at first until the buffer is full, and later up to the block that is being played.
uint32_t audioDecSendToIOP(_AudioDec *ad) {
    if (ad->state != _AudioDec::PRESET && ad->state != _AudioDec::PLAYING)
        return 0;
    // What an earlier film has left there would be heard when this one has less sound. It may still be fading
    // out when this one is made, and has done so before the first block comes.
    static const uint8_t silence[kSdBufferSize] = {};
    if (!ad->totalBytesSent)
        sd_write(kSdBuffer, silence, sizeof silence);
    uint32_t room = kSdBufferSize - std::min(ad->totalBytesSent, kSdBufferSize);
    if (ad->state == _AudioDec::PLAYING)
        room = (sceSdRemote(kSdBlockTransStatus) - kSdBuffer + kSdBufferSize - ad->iopLastPos - kSdBlock) %
               kSdBufferSize;
    const uint32_t n = std::min(room, ad->count) / kSdBlock * kSdBlock;
    for (uint32_t left = n, some; left; left -= some) {
        const uint32_t from = (ad->put - ad->count + ad->size) % ad->size;
        some = std::min({left, ad->size - from, kSdBufferSize - ad->iopLastPos});
        sd_write(kSdBuffer + ad->iopLastPos, ad->data + from, some);
        ad->count -= some;
        ad->totalBytesSent += some;
        ad->iopLastPos = (ad->iopLastPos + some) % kSdBufferSize;
    }
    mooMoves += n > 0;
    return n;
}
