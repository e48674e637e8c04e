// The effect runtime: one list of live objects, each of a kind that answers commands; the lights that they
// cast, the models that they share, and the memory that they live in.
//
// A frame steps every object (newest first), deletes those that have finished, and draws the rest. An object
// never deletes itself: it sets EFFF_FINISHED. It may make and delete any other at any time.
#pragma once
#include "prg/gm/effect_work.h"
#include <cstring>
#include <new>
#include <type_traits>

// ---- memory ----

// From the game's heap, and not cleared; null when it is full. Freeing null does nothing.
void *mkMalloc(size_t size);
void mkFree(void *buf);
void mkFreeDelay(void *buf, int frame); // after so many frames, when no list of packets reads it any more

// `y` rows of `x` members of `size` bytes, and a table of them. Rows are freed up to the first that is null.
void **mkMalloc2D(int y, int x, int size);
void mkFree2D(void **mem, int y);

// ---- objects ----

inline constexpr COORDPARAM kMkIdentity{{0, 0, 0, 1}, {0, 0, 0, 0}, {1, 1, 1, 1}};
constexpr COORDPARAM mkPlace(const VECTOR &pos, const VECTOR &scale = {1, 1, 1, 1},
                             const VECTOR &rotate = {}) {
    return {{pos.x, pos.y, pos.z, 1}, rotate, scale};
}

// An object at `param` under `parent` (null: the world), made from the kind's record at `data`; `addr` is its
// owner. Null when the kind refuses, memory is short, or the runtime isn't set up.
_MK_EFF_OBJ *GmkMakeEffect(uint32_t id, const COORDPARAM *param, COORDINATE *parent, const void *data,
                           const void *addr);

// A pointer is good until the object is deleted; across frames, keep its handle. -1 is the handle of nothing.
inline int mkEffHandle(const _MK_EFF_OBJ *obj) {
    return obj ? obj->index : -1;
}
_MK_EFF_OBJ *mkEffFindObject2(int index);
int mkEffFindObject(const _MK_EFF_OBJ *obj);

// Ask an object to end in its own way. Nothing happens when it has ended already.
void mkEffDemandFinish(int index);
// 1 shows it, anything else hides it. -1 when it doesn't live.
int GmkEffSetDispState(_MK_EFF_OBJ *obj, int flg);

int mkEffDeleteObject2(_MK_EFF_OBJ *obj); // at once, if it lives
int mkEffDeleteObject3(const void *addr); // all of an owner; -1 for null
int GmkResetEffect();                     // all but the persistent ones of the battle
int GmkResetCutIn();
int GmkEffectAllDelete();

// These bytes are about to be freed: effects and lights that hang on a coordinate in them stay where they are
// in the world. The runtime does it for objects and their work.
void mkEffLetGo(const void *record, size_t size);

// ---- kinds ----

enum MK_COMMAND : uint32_t {
    EFFP_PROC_INIT, // these three are for the kind as a whole, and come without an object
    EFFP_PROC_RELEASE,
    EFFP_PROC_MAIN,
    EFFP_MAKE, // -1 refuses, and EFFP_DELETE follows
    EFFP_MAIN,
    EFFP_DRAW,
    EFFP_DELETE,
    EFFP_DEMAND_FINISH,
    EFFP_DISP_ON,
    EFFP_DISP_OFF,
    EFFP_PAUSE,
};
using MK_DISPATCHER = int(_MK_EFF_OBJ *obj, uint32_t proc);
extern MK_DISPATCHER *gmk_eff_func_tbl[EFF_KINDS];

// What a kind does, as a table of handlers, any of which may be left out. Its dispatcher is one line:
//
//     int mkEffRing(_MK_EFF_OBJ *obj, uint32_t proc) {
//         return mkEffDispatch<_MK_EFF_RING_SYS>(obj, proc, {.make = ..., .main = ..., .draw = ...});
//     }
//
// The work is allocated before `make` and freed after `remove`. It starts as a copy of the maker's record: a
// whole WORK, or a REQUEST, which becomes the member `data` of a WORK that is otherwise as WORK{} is.
template <class WORK> struct _MK_EFF_KIND {
    using Step = void(_MK_EFF_OBJ *obj, WORK &work);
    bool persistent = false;
    void (*init)() = nullptr;
    void (*release)() = nullptr;
    void (*proc_main)() = nullptr;
    bool (*make)(_MK_EFF_OBJ *obj, WORK &work) = nullptr; // false refuses; `remove` follows all the same
    Step *main = nullptr, *draw = nullptr, *remove = nullptr, *finish = nullptr, *pause = nullptr;
    void (*show)(_MK_EFF_OBJ *obj, WORK &work, bool on) = nullptr; // in place of setting EFFF_VISIBLE
};

template <class WORK> WORK &mkEffWork(_MK_EFF_OBJ *obj) {
    return *static_cast<WORK *>(obj->dat);
}

template <class WORK, class REQUEST = WORK>
int mkEffDispatch(_MK_EFF_OBJ *obj, uint32_t proc, const _MK_EFF_KIND<WORK> &kind) {
    static_assert(std::is_trivially_destructible_v<WORK>);
    const auto whole = [](void (*run)()) { return run ? run() : void(); };
    const auto step = [obj](auto *run) { return run && obj->dat ? run(obj, mkEffWork<WORK>(obj)) : void(); };
    switch (proc) {
    case EFFP_PROC_INIT:
        whole(kind.init);
        break;
    case EFFP_PROC_RELEASE:
        whole(kind.release);
        break;
    case EFFP_PROC_MAIN:
        whole(kind.proc_main);
        break;
    case EFFP_MAKE: {
        const auto *request = static_cast<const REQUEST *>(obj->dat);
        obj->dat = mkMalloc(sizeof(WORK));
        if (!obj->dat)
            return -1;
        if constexpr (std::is_same_v<WORK, REQUEST>)
            new (obj->dat) WORK(*request);
        else
            (new (obj->dat) WORK{})->data = *request;
        if (kind.make && !kind.make(obj, mkEffWork<WORK>(obj)))
            return -1;
        if (kind.persistent)
            obj->flg |= EFFF_PERSISTENT;
        break;
    }
    case EFFP_MAIN:
        step(kind.main);
        break;
    case EFFP_DRAW:
        step(kind.draw);
        break;
    case EFFP_DELETE:
        step(kind.remove);
        if (obj->dat)
            mkEffLetGo(obj->dat, sizeof(WORK));
        mkFree(obj->dat);
        break;
    case EFFP_DEMAND_FINISH:
        step(kind.finish);
        break;
    case EFFP_DISP_ON:
    case EFFP_DISP_OFF:
        if (kind.show)
            kind.show(obj, mkEffWork<WORK>(obj), proc == EFFP_DISP_ON);
        else
            obj->flg = proc == EFFP_DISP_ON ? obj->flg | EFFF_VISIBLE : obj->flg & ~EFFF_VISIBLE;
        break;
    case EFFP_PAUSE:
        step(kind.pause);
        break;
    }
    return 0;
}

// ---- what kinds draw and sound with ----

// A joint of a model. One that it doesn't have ends the program.
COORDINATE *mkJoint(_paxPx3MDL *model, int joint);

// Where a coordinate's origin is in the world now.
VECTOR mkWorldPos(COORDINATE *crd);

// Build the coordinate from its parameters (YXZ), and queue a shared model there. A model that is drawn
// without a colour has the one that it was given last.
void mkDrawModel(int model, COORDINATE *crd, int times = 1);
void mkDrawModel(int model, COORDINATE *crd, const VECTOR &colour, int times = 1);

// One of the point lights: the lowest free one, or -1. All three calls take -1 and do nothing then.
int GmkGetMPLgtIndex();
void GmkReleaseMPLgtIndex(int idx);
// Place and colour the light, bind it to `super` (null: the world), and switch it on.
void mkSetMPLgt(int idx, const _MK_PLGT_STAT &stat, COORDINATE *super);

// An object, or any other record, as the owner of sounds.
inline int mkSoundKey(const void *owner) {
    return int(address32(owner));
}
// Start a sound, but only while the battle runs. With an owner, `pos` is read for as long as the sound plays
// or until CikSE_breakoff; without, only now.
void mkPlaySound(int number, const void *owner, const VECTOR &pos);

// A model that grows and fades.
_MK_EFF_OBJ *mkMakeRing(const COORDPARAM &prm, const _MK_EFF_RING_SYS &ring, COORDINATE *super = nullptr,
                        const void *addr = nullptr);
