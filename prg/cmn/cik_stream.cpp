// Voices and music from the disc: a queue of requests by priority for two players, one of mono streams and
// one of stereo streams. The driver reads and plays.
#include "prg/cmn/cik_sdcore.h"
#include <algorithm>

IK_STREAM_EEFILE_tag ikgEeStreamFile;
IK_STREAM_REQUE_tag ikgEeStreamQue[16], ikgEeStreamQuePrologue, ikgEeStreamQueEpilogue;
IK_STREAM_EE_tag ikgEeStStream, ikgEeMnStream;

enum { CHANNEL_MONO = 1, CHANNEL_STEREO = 2 };
enum { STOP_STREAM = 0x8530, PAUSE_STREAM = 0x8560, RESUME_STREAM = 0x8570 };

namespace {
struct IK_STREAM_EE2IOP_INFO_tag {
    int32_t fileID; // the stream's number
    int32_t flag, startSeconds;
    char fileName[52];
};
} // namespace
static_assert(sizeof(IK_STREAM_EE2IOP_INFO_tag) == 64);

static const IK_STREAM_DATA_tag *stream_data(int number) {
    const int count = std::min(ikgEeStreamFile.streamNum, 1024);
    return number >= 0 && number < count ? &ikgEeStreamFile.streamData[number] : nullptr;
}

static void stop(const IK_STREAM_EE_tag &player, int flag) {
    _ik_iopOnCommand(uint32_t(STOP_STREAM + (flag & 15)), uint32_t(player.streamID));
}

// ---- the queue, the most important request first ----

static IK_STREAM_REQUE_tag *first() {
    return ikgEeStreamQuePrologue.next;
}
static bool more(const IK_STREAM_REQUE_tag *request) {
    return request != &ikgEeStreamQueEpilogue;
}

static IK_STREAM_REQUE_tag *remove(IK_STREAM_REQUE_tag *request) {
    request->prev->next = request->next;
    request->next->prev = request->prev;
    request->flag = STREAM_IDLE;
    return request->next;
}

static void clear_queue() {
    ikgEeStreamQuePrologue.next = &ikgEeStreamQueEpilogue;
    ikgEeStreamQueEpilogue.prev = &ikgEeStreamQuePrologue;
    for (IK_STREAM_REQUE_tag &request : ikgEeStreamQue)
        request.flag = STREAM_IDLE;
}

static IK_STREAM_REQUE_tag *find_slot(int priority) {
    for (IK_STREAM_REQUE_tag &request : ikgEeStreamQue)
        if (request.flag == STREAM_IDLE)
            return &request;
    IK_STREAM_REQUE_tag *least = first();
    for (IK_STREAM_REQUE_tag *request = first(); more(request); request = request->next)
        if (request->streamData->priority > least->streamData->priority)
            least = request;
    if (least->streamData->priority < priority)
        return nullptr;
    remove(least);
    return least;
}

// Tells whether a new stream may wait for this player. A more important one cuts off what plays there.
static bool reserve(const IK_STREAM_EE_tag &player, const IK_STREAM_DATA_tag &stream) {
    if (player.flag != STREAM_BUSY)
        return true;
    if (stream.priority < player.streamData->priority) {
        stop(player, 0); // KEPT: if it loops, it is requested again at its end
        return true;
    }
    return stream.waitTime > 0;
}

int CikSDStream_start(int number, int loop) {
    const IK_STREAM_DATA_tag *stream = stream_data(number);
    if (!stream || stream->channel <= 0)
        return 0;
    if (!reserve(stream->channel >= CHANNEL_STEREO ? ikgEeStStream : ikgEeMnStream, *stream))
        return 0;
    IK_STREAM_REQUE_tag *request = find_slot(stream->priority);
    if (!request)
        return 0;
    IK_STREAM_REQUE_tag *after = first();
    while (more(after) && after->streamData->priority <= stream->priority)
        after = after->next;
    *request = {STREAM_BUSY, number, stream, _ik_getSDTime(), loop, {96, 64, kNormalPitch},
                after->prev, after};
    request->prev->next = request->next->prev = request;
    return 1;
}

int CikVOICE_start(int number, int loop) {
    return CikSDStream_start(number, loop);
}

int CikSDStream_end(int number, int stopFlag) {
    for (IK_STREAM_EE_tag *player : {&ikgEeStStream, &ikgEeMnStream})
        if (player->flag == STREAM_BUSY && player->requestNumber == number) {
            player->loopFlag = 0;
            stop(*player, stopFlag);
            return 1;
        }
    for (IK_STREAM_REQUE_tag *request = first(); more(request); request = request->next)
        if (request->requestNumber == number) {
            remove(request);
            return 1;
        }
    return 0;
}

int CikSDStream_allend(int stopFlag) {
    for (IK_STREAM_EE_tag *player : {&ikgEeStStream, &ikgEeMnStream}) {
        player->loopFlag = 0;
        if (player->streamID >= 0) // Music that has ended may still play its last bars.
            stop(*player, stopFlag);
    }
    clear_queue();
    return 1;
}

int CikSDStream_reqclear(int number) {
    if (number == -1) {
        clear_queue();
        return 1;
    }
    const IK_STREAM_DATA_tag *stream = stream_data(number);
    if (!stream)
        return 0;
    for (IK_STREAM_REQUE_tag *request = first(); more(request);) {
        const bool gone =
            request->streamData->channel == CHANNEL_MONO && request->streamData->priority >= stream->priority;
        request = gone ? remove(request) : request->next;
    }
    return 1;
}

// ---- what plays ----

static int state_of(int32_t status) {
    switch (status & 0xFF00) {
    case 0x100:
        return 0;
    case 0x200:
    case 0x500:
        return 2;
    case 0x000: // not asked yet
    case 0x300:
    case 0x400:
        return 1;
    }
    return -1;
}

int CikSDStream_check(int number) {
    if (number < 0) {
        if (ikgEeStStream.flag == STREAM_BUSY || ikgEeMnStream.flag == STREAM_BUSY)
            return 2;
        return more(first()) ? 1 : 0;
    }
    for (IK_STREAM_REQUE_tag *request = first(); more(request); request = request->next)
        if (request->requestNumber == number)
            return 1;
    for (const IK_STREAM_EE_tag *player : {&ikgEeStStream, &ikgEeMnStream})
        if (player->requestNumber == number)
            return state_of(player->streamStatus);
    return 0;
}

int CikVOICE_getplay(int channel) {
    const IK_STREAM_EE_tag &player = channel >= CHANNEL_STEREO ? ikgEeStStream : ikgEeMnStream;
    return player.flag == STREAM_BUSY ? player.requestNumber : -1;
}

int CikSDStream_getplay(int channel, int *number) {
    *number = CikVOICE_getplay(channel);
    return 1;
}

int CikSDStream_waitnumber() {
    int count = 0;
    for (const IK_STREAM_REQUE_tag *request = first(); more(request); request = request->next)
        ++count;
    return count;
}

// Voices aren't paused.
int _ik_req_pauseStream(int pause) {
    if (ikgEeStStream.flag == STREAM_BUSY)
        _ik_iopOnCommand(pause ? PAUSE_STREAM : RESUME_STREAM, uint32_t(ikgEeStStream.streamID));
    return 1;
}

// ---- every frame ----

static void start_next(IK_STREAM_EE_tag &player, int channel) {
    if (player.flag != STREAM_IDLE)
        return;
    for (IK_STREAM_REQUE_tag *request = first(); more(request); request = request->next) {
        if (std::min(request->streamData->channel, +CHANNEL_STEREO) != channel)
            continue;
        const IK_STREAM_EE2IOP_INFO_tag info = {request->requestNumber, 0, 0, {}};
        const uint8_t *id = _ik_iopOnCommand2(0x8520, &info, sizeof info);
        player = {STREAM_BUSY,         request->requestNumber, id[0],         0,
                  request->streamData, request->loopFlag,      request->point};
        remove(request);
        return;
    }
}

void _ik_eeStreamServer() {
    const uint32_t now = _ik_getSDTime();
    for (IK_STREAM_REQUE_tag *request = first(); more(request);) {
        const bool late = int((now - request->startTime) / 6) > request->streamData->waitTime;
        request = late ? remove(request) : request->next;
    }

    const uint32_t none[4] = {};
    int32_t status[16];
    std::copy_n(reinterpret_cast<const int32_t *>(_ik_iopOnCommand2(0x8550, none, sizeof none)), 16, status);
    for (IK_STREAM_EE_tag *player : {&ikgEeStStream, &ikgEeMnStream}) {
        if (player->flag != STREAM_BUSY)
            continue;
        player->streamStatus = status[player->streamID & 15];
        if ((player->streamStatus & 0xFF00) != 0x100)
            continue;
        player->flag = STREAM_IDLE;
        if (player->loopFlag)
            CikSDStream_start(player->requestNumber, 1);
    }

    static bool stereo_turn;
    stereo_turn = !stereo_turn;
    if (stereo_turn)
        start_next(ikgEeStStream, CHANNEL_STEREO);
    else
        start_next(ikgEeMnStream, CHANNEL_MONO);
}

void _ik_initManageStream() {
    clear_queue();
    for (IK_STREAM_EE_tag *player : {&ikgEeStStream, &ikgEeMnStream}) {
        *player = {};
        player->requestNumber = player->streamID = -1;
    }
}
