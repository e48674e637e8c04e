// Pattern files: checked, and read event by event.
#include "console/memory.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/ima/cr_core.h"
#include "prg/ima/ptn_game.h"
#include <algorithm>

// Moves a head through a pattern, a list of events in order of frame that ends with PTN_END, and
// lets the events that are due act on the model. read_pattern_set_motion deals with plays, blends,
// jumps and loops itself and hands other types to happen, which looks in kHandlers and then in the
// game's ranges. A jump only sets the frame and clears ppatframe; the reader's next turn finds the
// event through seek. cr_check_patterns has to come first, since the reader relies on the order,
// the end mark and the ids that it checks.
constexpr int kMostEvents = 1001; // the most that one read may pass over or let happen

CR_GAME_EVENTS cr_game_events;

// ---- events ----

static void cr_Animation_pattern_visible_on(_paxPx3MDL *model, int object) {
    cr_show_shape(model, object);
}
static void cr_Animation_pattern_visible_off(_paxPx3MDL *model, int object) {
    cr_hide_shape(model, object);
}

// All sounds of a model belong to its first object, and follow it.
static int sound_owner(const _paxPx3MDL *model) {
    return int(address32(model->pObj));
}
static void cr_Animation_pattern_se_on(_paxPx3MDL *model, int number) {
    COORDINATE *at = model->nObj ? model->pObj->pCrd : &model->baseCoord;
    // The matrix in workm has to be brought up to date before its last row, the world position,
    // goes to the sound.
    paxCrdGetLw(at, nullptr);
    CikSE_on2(number, sound_owner(model), &at->workm[3].x, nullptr);
}
static void cr_Animation_pattern_se_off(_paxPx3MDL *model, int number) {
    CikSE_off(number, sound_owner(model));
}
static void cr_Animation_pattern_se_alloff(_paxPx3MDL *, int) {
    CikSE_alloff();
}
static void cr_Animation_pattern_se_breakoff(_paxPx3MDL *model, int) {
    CikSE_breakoff(sound_owner(model));
}

static void cr_Animation_pattern_resetflag_all(_paxPx3MDL *model, int) {
    std::ranges::fill(model->cr_pattern.flag, 0);
}
static void cr_Animation_pattern_resetflag_bit(_paxPx3MDL *model, int flag) {
    // Flag 37 is bit 5 of word 1, as 37 / 32 is 1 and 37 % 32 is 5. The number has to be 0 to 127,
    // which fault checks for the events of a pattern.
    model->cr_pattern.flag[flag / 32] &= ~(1u << flag % 32);
}
static void cr_Animation_pattern_setflag_bit(_paxPx3MDL *model, int flag) {
    model->cr_pattern.flag[flag / 32] |= 1u << flag % 32;
}
void cr_Animation_pattern_getflag_int4(_paxPx3MDL *model, uint32_t buf[4]) {
    std::ranges::copy(model->cr_pattern.flag, buf);
}

static constexpr struct {
    int type;
    void (*run)(_paxPx3MDL *model, int id);
} kHandlers[] = {
    {PTN_SHOW, cr_Animation_pattern_visible_on},
    {PTN_HIDE, cr_Animation_pattern_visible_off},
    {PTN_SE_ON, cr_Animation_pattern_se_on},
    {PTN_SE_OFF, cr_Animation_pattern_se_off},
    {PTN_SE_ALLOFF, cr_Animation_pattern_se_alloff},
    {PTN_SE_BREAKOFF, cr_Animation_pattern_se_breakoff},
    {PTN_RESETFLAG_ALL, cr_Animation_pattern_resetflag_all},
    {PTN_RESETFLAG, cr_Animation_pattern_resetflag_bit},
    {PTN_SETFLAG, cr_Animation_pattern_setflag_bit},
};

// Lets an event happen. Returns false when its type is unknown.
static bool happen(_paxPx3MDL *model, const CR_PATTERN_HEAD &head, const CR_PTN_EVENT &event) {
    // A head that may not change visibility passes these events by as done. With false, the reader
    // would end the head.
    if ((event.type == PTN_SHOW || event.type == PTN_HIDE) && head.flag & kHeadNoVisible)
        return true;
    for (const auto &[type, run] : kHandlers)
        if (type == event.type) {
            run(model, event.id);
            return true;
        }
    if (std::ranges::none_of(kGameEvents,
                             [&](auto run) { return run.first <= event.type && event.type <= run.last; }))
        return false;
    if (cr_game_events.happen && model->cr_pattern.buf_effect)
        cr_game_events.happen(model, event);
    return true;
}

const CR_PTN_EXTRA &cr_get_pat_ptr_extra(const _paxPx3MDL *model, const CR_PTN_EVENT &event) {
    const int32_t *const file = model->cr_pattern.ptr_pattern;
    const CDFILE *const from = CmnGetCdFileAt(reinterpret_cast<uintptr_t>(file));
    // The last word of the offset table leads to the extra block, and record 0 lies one record's
    // size into it. In 64 bits a negative id gives a huge offset that fails the test below instead
    // of wrapping round.
    const uint64_t offset =
        uint32_t(file[1 + file[0]]) + (1 + uint64_t(uint32_t(event.id))) * sizeof(CR_PTN_EXTRA);
    if (offset + sizeof(CR_PTN_EXTRA) > (from ? from->size : UINT32_MAX))
        cr_refuse(file, "frame %d, event %#x: there is no extra record %d", event.frame, event.type,
                  event.id);
    return *reinterpret_cast<const CR_PTN_EXTRA *>(reinterpret_cast<const char *>(file) + offset);
}

// ---- reading ----

static void play(_paxPx3MDL *model, CR_PATTERN_HEAD &head, const CR_PTN_EVENT &event) {
    // A blend ends here, and the motion that it led to starts to move.
    if (head.stat == CR_BLENDING && model->cr_pattern.status == CR_BLENDING)
        model->cr_pattern.status = CR_PLAYING;
    // Set only after the test above, which asks whether this very head was blending. The motion
    // starts from frame 0 even if the same action was already playing.
    head.stat = CR_PLAYING;
    head.actid = event.id;
    head.mframe = 0;
    head.mendframe = get_endframe(model, event.id);
}

// Looks from the event itself straight on through the list, without following jumps, and returns
// null if the end mark comes before a play event.
static const CR_PTN_EVENT *search_pattern_next_motion(const CR_PTN_EVENT *event) {
    while (event->type != PTN_PLAY && event->type != PTN_END)
        event++;
    return event->type == PTN_PLAY ? event : nullptr;
}

// Begins a blend from the present pose into the first frame of the next motion, timed to end when that
// starts.
static void blend(_paxPx3MDL *model, CR_PATTERN_HEAD &head, const CR_PTN_EVENT &event) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *next = search_pattern_next_motion(&event);
    if (!next || p.status == CR_IDLE)
        return;
    if (&head == &p.blend && (p.status == CR_UPPER_IN || p.status == CR_UPPER)) {
        // The upper body comes in anew, from its own pose.
        cr_push_parameters_B(model, head.actid);
        p.status = CR_UPPER_IN;
        head.actid = next->id;
        head.mframe = head.mendframe = 0;
        p.ibl_type = event.id;
        // A blend at frame 20 with the next motion at 30 gets a step of 1 / 10 and starts one step
        // in, not at 0. cr_check_patterns makes sure that the next motion is later, so the divisor
        // isn't 0.
        p.ibl_dt = p.ibl_weight = 1 / float(next->frame - event.frame);
        return;
    }
    if (p.status == CR_UPPER_IN || p.status == CR_UPPER) {
        cr_push_parameters_A(model, head.actid);
    } else {
        // This has to be worked out before bl_weight is overwritten below. A weight of 0.5 with a
        // bl_dt2 of 0.25 gives 2.
        if (p.status == CR_UPPER_OUT)
            p.bl_blackout = int(p.bl_weight / p.bl_dt2);
        cr_push_parameters(model, head.actid);
        p.status = CR_BLENDING;
    }
    // play looks for this mark to end the blend when the next motion starts.
    head.stat = CR_BLENDING;
    head.actid = next->id;
    head.mframe = head.mendframe = 0;
    p.bl_type = event.id;
    p.bl_dt = p.bl_weight = 1 / float(next->frame - event.frame);
}

static void jump(CR_PATTERN_HEAD &head, int frame) {
    head.iframe = frame;
    head.subframe = 0;
    head.ppatframe = nullptr;
}

// Finds the event to go on with after a jump: the last one up to the head's frame, or else the first of all.
// Motions passed on the way count. Returns false when too many events lie between.
static bool seek(_paxPx3MDL *model, CR_PATTERN_HEAD &head) {
    head.ppatframe = head.ppat;
    for (int passed = 0;; passed++, head.ppatframe++) {
        const CR_PTN_EVENT &event = *head.ppatframe;
        // Other events passed over don't happen, but the motion has to be known: its action, the
        // frame it began on and its end.
        if (event.type == PTN_PLAY) {
            head.actid = event.id;
            head.m0iframe = float(event.frame);
            head.mendframe = get_endframe(model, event.id);
        }
        // The end mark is tested first, so the event after this one exists when its frame is read.
        // With events at 10, 10 and 30, frame 10 stops at the first and frame 20 at the second.
        if (event.type == PTN_END || event.frame == head.iframe || head.iframe < (&event)[1].frame)
            return true;
        if (passed == kMostEvents)
            return false;
    }
}

// Returns 1 while the pattern goes on and 0 once the head has ended. An event that seek found
// happens at once, without the frame test: after a jump to frame 20 among events at 10 and 30, the
// one at 10 happens.
int read_pattern_set_motion(_paxPx3MDL *model, CR_PATTERN_HEAD &head) {
    CR_PATTERN &p = model->cr_pattern;
    for (int events = 0;; events++) {
        if (head.ppatframe) {
            if (head.iframe < head.ppatframe->frame)
                return 1;
        } else if (!seek(model, head)) {
            break;
        }
        if (events == kMostEvents) // a jump that leads to itself
            break;
        const CR_PTN_EVENT &event = *head.ppatframe;
        if (event.type == PTN_END)
            break;
        // Step on before the event runs, because a jump clears this pointer and stepping
        // afterwards would spoil that.
        head.ppatframe++;
        switch (event.type) {
        case PTN_PLAY:
            play(model, head, event);
            break;
        case PTN_BLEND:
            blend(model, head, event);
            break;
        case PTN_JUMP:
            jump(head, event.id);
            break;
        case PTN_EXIT:
            if (head.flag & kHeadExit)
                jump(head, event.id);
            break;
        // KEPT: both heads share one counter, and a loop that is left early leaves its count behind.
        case PTN_LOOP:
            // endframe holds the number of rounds here. With 3, the counts 1 and 2 jump back, and
            // 3 resets the counter and goes on. A 0 or 1 never jumps.
            if (++p.nloop < event.endframe)
                jump(head, event.id);
            else
                p.nloop = 0;
            break;
        default:
            if (!happen(model, head, event)) {
                head.stat = CR_ENDED;
                return 0;
            }
        }
    }
    head.stat = CR_ENDED;
    return 0;
}

// ---- checking ----

static const char *fault(const _paxPx3MDL *model, const CR_PTN_EVENT &event) {
    const auto no = [](bool there, const char *what) { return there ? nullptr : what; };
    int upper, lower;
    switch (event.type) {
    case PTN_PLAY:
        return no(translate_upper_lower(model, event.id, upper, lower), "no such motion");
    case PTN_BLEND: {
        const CR_PTN_EVENT *next = search_pattern_next_motion(&event);
        return no(!next || next->frame > event.frame, "no time before the next motion");
    }
    case PTN_SHOW:
    case PTN_HIDE:
        return no(event.id >= 0 && event.id < model->nObj, "no such object");
    case PTN_SETFLAG:
    case PTN_RESETFLAG:
        return no(event.id >= 0 && event.id < 128, "no such flag");
    }
    return nullptr;
}

void cr_check_patterns(_paxPx3MDL *model) {
    CR_PATTERN &p = model->cr_pattern;
    const int32_t *const file = p.ptr_pattern;
    if (p.checked == file)
        return;
    const CDFILE *const from = CmnGetCdFileAt(reinterpret_cast<uintptr_t>(file));
    const uint64_t size = from ? from->size : UINT32_MAX;
    const int count = file[0];
    // The table holds the count, an offset for each pattern and the offset of the extra block, so
    // 3 patterns need (3 + 2) * 4 = 20 bytes.
    if (count < 0 || (uint64_t(count) + 2) * 4 > size)
        cr_refuse(file, "it can't have %d patterns", count);
    for (int i = 0; i < count; i++) {
        const uint32_t offset = uint32_t(file[1 + i]);
        const CR_PTN_EVENT *const first = cr_get_pat_ptr(p, i), *event = first;
        for (uint64_t end = offset;; event++) {
            end += sizeof *event;
            // `end` lies just past the event, so this has to be tested before its fields are read.
            if (offset % 4 || end > size)
                cr_refuse(file, "pattern %d has no end", i);
            if (event != first && event->frame < event[-1].frame)
                cr_refuse(file, "pattern %d goes back from frame %d to %d", i, event[-1].frame, event->frame);
            if (event->type == PTN_END)
                break;
        }
        // This is a second pass because fault may look ahead for a play event, which needs the end
        // mark to have been found.
        for (event = first; event->type != PTN_END; event++)
            if (const char *what = fault(model, *event))
                cr_refuse(file, "pattern %d, frame %d, event %#x of %d: %s", i, event->frame, event->type,
                          event->id, what);
    }
    const uint32_t extra = uint32_t(file[1 + count]);
    if (extra % 4 || uint64_t{extra} + sizeof(CR_PTN_EXTRA) > size)
        cr_refuse(file, "its extra block is at %#x", extra);
    // Set last, so that a file counts as checked only after all the tests. The next call for it
    // returns at once.
    p.checked = file;
}
