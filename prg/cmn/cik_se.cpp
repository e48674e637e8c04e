// Sound effects: requests wait in a queue; each frame starts up to two of them on the works, which are the
// driver's voices, and keeps the sounding ones where their objects are.
#include "prg/cmn/cik_sdcore.h"
#include <algorithm>
#include <cmath>

IK_SEDATAFORMAT_tag ikgSEData[2]; // the second is never used
IK_SEREQUE_tag ikgSEQue[64], ikgSEQuePrologue, ikgSEQueEpilogue;
IK_SEWORK_tag ikgSEWork[32];
int ikgSEWorkMax;

constexpr int kNumbers = 88;
constexpr uint32_t kBusyTimeout = 33; // ticks that the driver has to confirm a key-on

const IK_SEDATAINFO_tag *_ik_getSEInfo(int number) {
    const int count = std::min(ikgSEData[0].data_num, kNumbers);
    return number >= 0 && number < count ? &ikgSEData[0].data[number] : nullptr;
}

int CikSE_getclip(int number) {
    const IK_SEDATAINFO_tag *info = _ik_getSEInfo(number);
    return info ? info->clip : -1;
}

// ---- where a sound is heard ----

namespace {
struct Vector {
    float x, y, z;
};
} // namespace

static Vector between(const float *to, const float *from) {
    return {to[0] - from[0], to[1] - from[1], to[2] - from[2]};
}
static float length(Vector v) {
    return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
}

static void _ik_getSoundPoint(const float *position, IK_SDPOINT_tag *point, int baseVol, int clip) {
    point->pan = 64;
    if (!position) {
        point->vol = uint8_t(std::clamp(baseVol + 64, 0, 96));
        return;
    }
    const Vector away = between(position, ikgSDListeningPoint.position);
    const float distance = length(away);
    int vol = 0;
    if (distance <= float(clip))
        vol = 96 - (clip ? int(distance * (96.0f / float(clip))) : 0) + baseVol;
    point->vol = uint8_t(std::clamp(vol, 0, 96));

    const float turn = -ikgSDListeningPoint.angle[1];
    const float x = away.x * std::cos(turn) + away.z * std::sin(turn);
    const float z = -away.x * std::sin(turn) + away.z * std::cos(turn);
    const float level = std::sqrt(x * x + z * z);
    if (distance <= 100 || level == 0)
        return;
    const float side = std::acos(std::clamp(x / level, -1.0f, 1.0f));
    point->pan = uint8_t(96 - int(0.5f + 96 * side / 3.141592f));
}

// A source that comes nearer is heard higher.
static void _ik_getDopplerEffect(const float *position, IK_SDPOINT_tag *point, const float *vector) {
    const Vector moves = between(ikgSDListeningPoint.moveVector, vector);
    const Vector away = between(ikgSDListeningPoint.position, position);
    const float speed = length(moves), distance = length(away);
    const float shift = (30 * speed * 3600 / 10000) * 2048 / 400;
    float cosine = 0;
    if (speed > 0 && distance > 0)
        cosine = (moves.x * away.x + moves.y * away.y + moves.z * away.z) / (speed * distance);
    const float angle = std::acos(std::clamp(cosine, -1.0f, 1.0f)) * 180 / float(M_PI);

    point->pitch = kNormalPitch;
    if (angle <= 88)
        point->pitch = int(std::max(float(kNormalPitch) - shift, 0.0f));
    else if (angle >= 92)
        point->pitch = int(std::min(float(kNormalPitch) + shift, float(0x7F80)));
    if (point->pitch >= 0x7F80)
        point->pitch = 0x7F7F;
}

// ---- messages for a work ----

enum { KEY_VOLUME = 0x00, KEY_PAN = 0x01, KEY_PITCH = 0x02, KEY_ON_OFF = 0x10 };

static void send_key(const IK_SEWORK_tag &work, int what, int key, int value) {
    _ik_putMessage(work.port, 0xFD, what, work.ch, key, work.id, value, value >> 8);
}

static void send_channel(const IK_SEWORK_tag &work, int what, int value) {
    _ik_putMessage(work.port, 0xF9, what, work.ch, value, value >> 8);
}

static void key_off(const IK_SEWORK_tag &work) {
    if (const IK_SEDATAINFO_tag *info = _ik_getSEInfo(work.call_num))
        send_key(work, KEY_ON_OFF, info->key, 0);
}

// ---- the queue ----

static void remove(IK_SEREQUE_tag *request) {
    request->prev->next = request->next;
    request->next->prev = request->prev;
    request->flag = SE_FREE;
}

static void clear_queue() {
    ikgSEQuePrologue.next = &ikgSEQueEpilogue;
    ikgSEQueEpilogue.prev = &ikgSEQuePrologue;
    for (IK_SEREQUE_tag &request : ikgSEQue)
        request.flag = SE_FREE;
}

// Returns a free slot. In a full queue it returns that of the least important request, unless the new one
// matters even less.
static IK_SEREQUE_tag *find_slot(int priority) {
    IK_SEREQUE_tag *least = nullptr;
    int lowest = 999;
    for (IK_SEREQUE_tag &request : ikgSEQue) {
        if (request.flag == SE_FREE)
            return &request;
        const IK_SEDATAINFO_tag *info = _ik_getSEInfo(request.call_num);
        if (!info)
            return nullptr;
        if (info->priority < lowest) {
            lowest = info->priority;
            least = &request;
        }
    }
    if (!least || priority < lowest)
        return nullptr;
    remove(least);
    return least;
}

static int CikSE_onC(int number, int objAddrID, const float *objPos, const float *vector) {
    const IK_SEDATAINFO_tag *info = _ik_getSEInfo(number);
    if (!info || !info->key)
        return 0;
    IK_SDPOINT_tag point;
    _ik_getSoundPoint(objPos, &point, info->baseVol, info->clip);
    point.pitch = kNormalPitch;
    if (ikgSDEnv.pause && info->loopFlag)
        point.vol = 0;
    if (!point.vol && !objAddrID)
        return 0;
    IK_SEREQUE_tag *request = find_slot(info->priority);
    if (!request)
        return 0;
    *request = {
        SE_QUEUED,        number, objAddrID, objPos, vector, point, SE_OFF_NONE, 0, 0, ikgSEQueEpilogue.prev,
        &ikgSEQueEpilogue};
    request->prev->next = request->next->prev = request;
    return 1;
}

int CikSE_on2(int number, int objAddrID, const float *objPos, const float *vector) {
    return CikSE_onC(number, objAddrID, objPos, vector);
}

static int CikSE_offC(int number, int objAddrID, int delay) {
    if (!_ik_getSEInfo(number))
        return 0;
    const uint32_t now = _ik_getSDTime();
    int found = 0;
    for (IK_SEREQUE_tag &request : ikgSEQue) {
        if (request.flag != SE_QUEUED || request.call_num != number || request.objAddrID != objAddrID)
            continue;
        found = 1;
        if (delay <= 0) {
            remove(&request);
            continue;
        }
        request.secondFlag = SE_OFF_LATER;
        request.offreqTime = now;
        request.offTime = uint32_t(delay);
    }
    for (IK_SEWORK_tag &work : ikgSEWork) {
        if (work.flag == SE_FREE || work.call_num != number || work.objAddrID != objAddrID)
            continue;
        found = 1;
        if (delay <= 0) {
            key_off(work);
            continue;
        }
        work.secondFlag = SE_OFF_LATER;
        work.offreqTime = now;
        work.offTime = uint32_t(delay);
    }
    return found;
}

int CikSE_off(int number, int objAddrID, const void *) {
    return CikSE_offC(number, objAddrID, 0);
}
int CikSE_timelagoff(int number, int objAddrID, int delay) {
    return CikSE_offC(number, objAddrID, delay);
}

int CikSE_alloff() {
    clear_queue();
    for (int group = 1; group <= ikgSEWorkMax / 16; ++group) {
        _ik_sendMessages(group - 1); // Otherwise a key-on that is still waiting would sound after all.
        _ik_iopOnCommand(uint32_t(0x80C0 + group), 0);
    }
    return 1;
}

// The object may be gone after this, so nothing keeps a pointer into it.
int CikSE_breakoff(int objAddrID) {
    int found = 0;
    for (IK_SEREQUE_tag &request : ikgSEQue)
        if (request.flag == SE_QUEUED && request.objAddrID == objAddrID) {
            request.objAddrID = 0;
            request.objPos = request.vector = nullptr;
            found = 1;
        }
    for (IK_SEWORK_tag &work : ikgSEWork)
        if (work.flag != SE_FREE && work.objAddrID == objAddrID) {
            work.objAddrID = 0;
            work.objPos = work.moveVec = nullptr;
            found = 1;
        }
    return found;
}

int CikSE_doppleron(int objAddrID, const float *vector) {
    if (!vector)
        vector = ikgFvectorDummy;
    int found = 0;
    for (IK_SEREQUE_tag &request : ikgSEQue)
        if (request.flag == SE_QUEUED && request.objAddrID == objAddrID) {
            request.vector = vector;
            found = 1;
        }
    if (found) // KEPT: when a waiting request was found, what already sounds is left as it is.
        return 1;
    for (IK_SEWORK_tag &work : ikgSEWork)
        if (work.flag != SE_FREE && work.objAddrID == objAddrID) {
            work.doppler = DOPPLER_ON;
            work.moveVec = vector;
            found = 1;
        }
    return found;
}

int CikSE_volume(float volume) {
    for (uint32_t port = 1; port <= 2; ++port)
        _ik_iopOnCommand(0xA0 + port, uint32_t(int(volume * 256)));
    return 1;
}

// ---- every frame ----

// KEPT: small changes aren't sent, so a sound that was muted by a pause comes back only from volume 9 up.
static void _ik_realtimeEffect(IK_SEWORK_tag &work, const IK_SEDATAINFO_tag &info) {
    IK_SDPOINT_tag point;
    _ik_getSoundPoint(work.objPos, &point, info.baseVol, info.clip);
    if (ikgSDEnv.pause)
        point.vol = 0;
    const int louder = std::abs(point.vol - work.point.vol);
    if (louder >= 9 || (ikgSDEnv.pause && louder)) {
        work.point.vol = point.vol;
        send_key(work, KEY_VOLUME, info.key, point.vol);
    }
    if (std::abs(point.pan - work.point.pan) >= 9) {
        work.point.pan = point.pan;
        send_key(work, KEY_PAN, info.key, point.pan);
    }
    if (work.doppler != DOPPLER_ON || !work.moveVec)
        return;
    _ik_getDopplerEffect(work.objPos, &point, work.moveVec);
    if (std::abs(point.pitch - work.point.pitch) >= 128) {
        work.point.pitch = point.pitch;
        send_key(work, KEY_PITCH, info.key, point.pitch);
    }
}

// KEPT: a sound without a place stays silent when the pause is over.
static void _ik_pauseLoopSEOnly(IK_SEWORK_tag &work, const IK_SEDATAINFO_tag &info) {
    if (!ikgSDEnv.pause || !work.point.vol)
        return;
    work.point.vol = 0;
    send_key(work, KEY_VOLUME, info.key, 0);
}

// Returns a free work, or else that of the quietest one-shot. Returns null when the new sound is too faint to
// replace it.
static IK_SEWORK_tag *find_work(bool loops, int vol) {
    IK_SEWORK_tag *victim = nullptr;
    int quietest = 96;
    for (int i = 0; i < ikgSEWorkMax; ++i)
        if (ikgSEWork[i].flag == SE_FREE)
            return &ikgSEWork[i];
    for (int i = 0; i < ikgSEWorkMax; ++i) {
        IK_SEWORK_tag &work = ikgSEWork[i];
        const IK_SEDATAINFO_tag *info = _ik_getSEInfo(work.call_num);
        if (!info)
            return nullptr;
        if (work.flag == SE_SOUNDING && !info->loopFlag && work.point.vol < quietest) {
            quietest = work.point.vol;
            victim = &work;
        }
    }
    if (!victim)
        victim = &ikgSEWork[0];
    if (!loops && (vol < victim->point.vol || victim->point.vol >= 64))
        return nullptr;
    key_off(*victim);
    return victim;
}

// Returns whether a work has been started. A one-shot that nobody hears yet grows as its object comes near,
// and until then gives way to all others.
static bool _ik_executeRequeCore(const IK_SEREQUE_tag &request) {
    const IK_SEDATAINFO_tag *info = _ik_getSEInfo(request.call_num);
    if (!info)
        return false;
    if (info->loopFlag)
        for (int i = 0; i < ikgSEWorkMax; ++i)
            if (ikgSEWork[i].flag != SE_FREE && ikgSEWork[i].call_num == request.call_num &&
                ikgSEWork[i].objAddrID == request.objAddrID)
                return false;
    IK_SEWORK_tag *work = find_work(info->loopFlag, request.point.vol);
    if (!work)
        return false;
    work->flag = SE_KEYON;
    work->objAddrID = request.objAddrID;
    work->objPos = request.objPos;
    work->call_num = request.call_num;
    work->point = request.point;
    work->moveVec = request.vector;
    work->doppler = request.vector ? DOPPLER_ON : DOPPLER_OFF;
    if (request.vector && request.objPos)
        _ik_getDopplerEffect(request.objPos, &work->point, request.vector);
    work->startTime = _ik_getSDTime();
    work->secondFlag = request.secondFlag;
    work->offreqTime = request.offreqTime;
    work->offTime = request.offTime;
    send_channel(*work, 2, work->point.pitch);
    send_channel(*work, 0, work->point.vol);
    send_channel(*work, 1, work->point.pan);
    send_key(*work, KEY_ON_OFF, info->key, 0x50);
    return true;
}

// Returns the first request that is heard, or else the first of all: steps far away hold up no blow.
static IK_SEREQUE_tag *next_request() {
    IK_SEREQUE_tag *const first = ikgSEQuePrologue.next;
    for (IK_SEREQUE_tag *request = first; request != &ikgSEQueEpilogue; request = request->next)
        if (request->point.vol)
            return request;
    return first;
}

void _ik_seServer() {
    const uint32_t now = _ik_getSDTime();
    for (IK_SEWORK_tag &work : ikgSEWork) {
        const IK_SEDATAINFO_tag *info = _ik_getSEInfo(work.call_num);
        if (work.flag != SE_SOUNDING || !info)
            continue;
        if (work.objAddrID && work.objPos)
            _ik_realtimeEffect(work, *info);
        else
            _ik_pauseLoopSEOnly(work, *info);
        if (work.secondFlag == SE_OFF_LATER && now - work.offreqTime >= work.offTime)
            key_off(work);
    }

    for (IK_SEREQUE_tag &request : ikgSEQue)
        if (request.flag == SE_QUEUED && request.secondFlag == SE_OFF_LATER &&
            now - request.offreqTime >= request.offTime)
            remove(&request);

    for (int group = 1; group <= ikgSEWorkMax / 16; ++group) {
        const uint32_t none[4] = {};
        const uint8_t *sounds = _ik_iopOnCommand2(uint32_t(0x80B0 + group), none, sizeof none);
        for (int i = 0; i < 16; ++i) {
            IK_SEWORK_tag &work = ikgSEWork[(group - 1) * 16 + i];
            const bool over = work.flag == SE_SOUNDING && !sounds[i];
            const bool lost = work.flag == SE_KEYON && !sounds[i] && now - work.startTime >= kBusyTimeout;
            if (over || lost) {
                work.flag = SE_FREE;
                work.secondFlag = SE_OFF_NONE;
            } else if (work.flag == SE_KEYON && sounds[i]) {
                work.flag = SE_SOUNDING;
            }
        }
    }

    for (int started = 0; started < 2 && ikgSEQuePrologue.next != &ikgSEQueEpilogue;) {
        IK_SEREQUE_tag *request = next_request();
        remove(request);
        started += _ik_executeRequeCore(*request);
    }
}

void _ik_initManageSE(int works) {
    ikgSEWorkMax = works;
    clear_queue();
    for (int i = 0; i < 32; ++i) {
        ikgSEWork[i] = {};
        ikgSEWork[i].flag = SE_FREE;
        ikgSEWork[i].objAddrID = -1;
        ikgSEWork[i].point = {64, 64, kNormalPitch};
        ikgSEWork[i].doppler = DOPPLER_OFF;
        ikgSEWork[i].secondFlag = SE_OFF_NONE;
        ikgSEWork[i].port = uint8_t(i / 16);
        ikgSEWork[i].id = uint8_t(i);
        ikgSEWork[i].ch = uint8_t(i % 16);
    }
    ikgSDListeningPoint = {ikgFvectorDummy, ikgFvectorDummy, ikgFvectorDummy};
}
