// Patterns on a model: two play heads, and the ways from one pattern to another.
#include "prg/ima/cr_core.h"
#include <algorithm>
#include <utility>

// ---- motions ----

bool translate_upper_lower(const _paxPx3MDL *model, int actid, int &upper, int &lower) {
    // Three ways lead from a pattern's motion number to a pair of motions. With modeltype 1 both
    // halves share actid itself. With a table, entry 1 + actid names the pair, so entry 0 is
    // skipped. Otherwise the motions lie in pairs, the lower one first: actid 3 gives lower 6 and
    // upper 7.
    const CR_PATTERN &p = model->cr_pattern;
    const int actions = model->cr_animation.ptr_motion_data->num_action;
    if (actid < 0 || actid >= actions)
        return false;
    if (p.modeltype == 1) {
        upper = lower = actid;
    } else if (p.ptr_mtranslate) {
        upper = p.ptr_mtranslate[1 + actid].upper_id;
        lower = p.ptr_mtranslate[1 + actid].lower_id;
    } else {
        upper = 2 * actid + 1;
        lower = 2 * actid;
    }
    // The derived pair needs a test of its own. Of 10 motions in pairs, actid 5 passes the first
    // test but gives lower 10 and upper 11, and is refused here.
    return upper >= 0 && upper < actions && lower >= 0 && lower < actions;
}

float get_endframe(_paxPx3MDL *model, int actid) {
    int upper, lower;
    return translate_upper_lower(model, actid, upper, lower)
               ? float(cr_Animation_action_get_range(model, lower))
               : 0;
}

// A is the lower half and B the upper one, here as in `pose`. What goes into kBANK_A is where the
// pushed_A and pushed_B calls of `pose` start from, so a push has to come before the first `pose`
// of a blend.
void cr_push_parameters_A(_paxPx3MDL *model, int actid) {
    int upper, lower;
    if (translate_upper_lower(model, actid, upper, lower))
        cr_Animation_action_push_params_A(kBANK_A, model, lower);
}
void cr_push_parameters_B(_paxPx3MDL *model, int actid) {
    int upper, lower;
    if (translate_upper_lower(model, actid, upper, lower))
        cr_Animation_action_push_params_B(kBANK_A, model, upper);
}
void cr_push_parameters(_paxPx3MDL *model, int actid) {
    cr_push_parameters_A(model, actid);
    cr_push_parameters_B(model, actid);
}

// ---- poses ----

float interp_curve(int type, float t) {
    // Each curve keeps 0 at 0 and 1 at 1, so a blend starts and ends in the same poses whatever
    // its type. Halfway, type 1 is at 0.75 and type 2 at 0.25. Type 3 is slow at both ends, and
    // its two pieces meet at 0.5. Other types are linear.
    switch (type) {
    case 1:
        return t * (2 - t);
    case 2:
        return t * t;
    case 3:
        return t < 0.5f ? 2 * t * t : (4 - 2 * t) * t - 1;
    }
    return t;
}

// Returns the step by which a weight grows to 1 in so many updates.
static float step(float updates) {
    // One update or less, zero and negative numbers included, gives 1: the change is done in a
    // single step. The starts below also use the step as the first weight, so a blend is not drawn
    // at weight 0.
    return updates > 1 ? 1 / updates : 1;
}

// Tells whether a blend of the timeline has been led into another pattern, whose motion is already playing.
static bool redirected(const CR_PATTERN &p) {
    return p.status == CR_BLENDING && p.regular.stat == CR_PLAYING;
}

// Draws the state as it stands and changes nothing in it. The lower half comes first, from the
// regular head's motion unless the whole body cross-fades. The switch then gives the upper half to
// one head or to a mix of both; a status without a case treats it like the lower half.
static void pose(_paxPx3MDL *model) {
    const CR_PATTERN &p = model->cr_pattern;
    if (p.status == CR_IDLE || !cr_Animation_get_num_action(model))
        return;
    int upper, lower, upper2, lower2;
    translate_upper_lower(model, p.regular.actid, upper, lower);
    translate_upper_lower(model, p.blend.actid, upper2, lower2);
    const float frame = p.regular.mframe, frame2 = p.blend.mframe;
    const float weight = interp_curve(p.bl_type, p.bl_weight);
    // The joints may be on their way from the captured pose to the first frame of a motion.
    const bool blending =
        p.status == CR_INTERPOLATE || p.status == CR_BLENDING || p.regular.stat == CR_BLENDING;
    // A motion that is blended in waits at its first frame. After a redirect it plays already, and
    // the blend has to follow its moving frame.
    const float blended_frame = redirected(p) ? frame : 0;

    if (blending)
        cr_Animation_action_set_frame_interp_pushed_A(model, kBANK_A, lower, blended_frame, weight);
    else if (p.status == CR_FADE)
        cr_Animation_action_set_frame_interp_A(model, lower, frame, lower2, frame2, weight);
    else
        cr_Animation_action_set_frame_A(model, lower, frame);

    switch (p.status) {
    case CR_SYNC:
        cr_Animation_action_set_frame_interp_B(model, upper, frame, upper2, frame2, weight);
        return;
    // The way in starts from the captured pose, and has a weight and a curve of its own. The way
    // out, below, mixes the motions of the two heads instead, with a weight that falls.
    case CR_UPPER_IN:
        cr_Animation_action_set_frame_interp_pushed_B(model, kBANK_A, upper2, frame2,
                                                      interp_curve(p.ibl_type, p.ibl_weight));
        return;
    case CR_UPPER:
        cr_Animation_action_set_frame_B(model, upper2, frame2);
        return;
    case CR_UPPER_OUT:
        cr_Animation_action_set_frame_interp_B(model, upper, frame, upper2, frame2,
                                               interp_curve(p.bl_type2, p.bl_weight));
        return;
    }
    if (p.modeltype == 1) // all of it is posed already
        return;
    if (blending)
        cr_Animation_action_set_frame_interp_pushed_B(model, kBANK_A, upper, blended_frame, weight);
    else if (p.status == CR_FADE)
        cr_Animation_action_set_frame_interp_B(model, upper, frame, upper2, frame2, weight);
    else
        cr_Animation_action_set_frame_B(model, upper, frame);
}

// ---- a frame ----

static void incr_frame(CR_PATTERN_HEAD &head, float frames) {
    // The clock is iframe plus subframe, which stays from 0 to below 1: 0.75 and a step of 0.5
    // make one more whole frame and 0.25. An ended pattern stops its clock, but its motion still
    // runs on to mendframe and is held there.
    if (head.stat != CR_ENDED) {
        head.subframe += frames;
        const float whole = std::floor(head.subframe);
        head.iframe += int(whole);
        head.subframe -= whole;
    }
    head.mframe = std::min(head.mframe + frames, head.mendframe);
}

// Reads the head's events. Returns false when they end the pattern.
static bool read(_paxPx3MDL *model, CR_PATTERN_HEAD &head) {
    // A head that is neither playing nor blending reads nothing and counts as true. So false tells
    // of an end met in this very read, not of one long past.
    const bool on = head.stat == CR_PLAYING || head.stat == CR_BLENDING;
    return !on || read_pattern_set_motion(model, head);
}

// When one of two patterns that cross-fade comes to a blend of its own, that takes the whole body, and goes
// on with the new pattern.
static void end_fade(CR_PATTERN &p, int status) {
    if (p.status == status)
        return;
    p.regular = p.blend;
    // Here p.status says that a blend has begun while the new head merely plays, so the blend came
    // from the old pattern. The new pattern is then reached by an interpolation to the first frame
    // of its motion.
    if (p.status == CR_BLENDING && p.regular.stat == CR_PLAYING) {
        p.status = CR_INTERPOLATE;
        p.regular.mframe = 0;
    }
}

// The cut-off puts exactly 1 into the weight, which the comparisons with 1 in `advance` rely on.
static void grow(float &weight, float by) {
    weight = std::min(weight + by, 1.f);
}

static void advance(_paxPx3MDL *model, float frames, float upper_frames) {
    CR_PATTERN &p = model->cr_pattern;
    const int status = p.status;
    if (status == CR_IDLE || status == CR_ENDED)
        return;
    // During an interpolation the head's clock stands still and no events are read. The pattern
    // goes on from where its start left it once the weight is 1.
    if (status == CR_INTERPOLATE) {
        grow(p.bl_weight, p.bl_dt);
        if (p.bl_weight == 1) {
            p.regular.stat = p.status = CR_PLAYING;
            p.bl_weight = 0;
        }
        return;
    }

    incr_frame(p.regular, frames);
    // bl_weight serves the regular head's own blend even while the other head has the upper body.
    // That is why CR_UPPER_IN counts in ibl_weight.
    if (p.regular.stat == CR_BLENDING || redirected(p))
        grow(p.bl_weight, p.bl_dt);
    if (redirected(p) && p.bl_weight == 1) {
        p.status = CR_PLAYING;
        p.bl_weight = 0;
    }
    // The status from before this update picks the case, though p.status may have become
    // CR_PLAYING just above. CR_PLAYING and CR_BLENDING share a case, so the events are read
    // either way.
    switch (status) {
    case CR_PLAYING:
    case CR_BLENDING:
        read(model, p.regular);
        if (p.regular.stat == CR_ENDED)
            p.status = CR_ENDED;
        break;

    case CR_SYNC:
    case CR_FADE:
        incr_frame(p.blend, frames);
        grow(p.bl_weight, p.bl_dt);
        // With the weight full, the old pattern is dropped before its events of this update are
        // read. The read can end the new pattern or bring it to a blend, so the status is taken
        // from the head after it.
        if (p.bl_weight == 1) {
            p.regular = p.blend; // with its frames: of two loops, only one may have turned meanwhile
            p.bl_weight = 0;
            read(model, p.regular);
            p.status = p.regular.stat;
        } else {
            // Both patterns still count, so the events of both are read, the old one's first. If
            // either read has changed p.status, `end_fade` settles on the new pattern.
            read(model, p.regular);
            read(model, p.blend);
            end_fade(p, status);
        }
        break;

    case CR_UPPER_IN:
        // The upper body runs at a speed of its own. Should its pattern end before ibl_weight is
        // 1, the end is acted on only after CR_UPPER has been reached.
        incr_frame(p.blend, upper_frames);
        grow(p.ibl_weight, p.ibl_dt);
        if (p.ibl_weight == 1)
            p.status = CR_UPPER;
        read(model, p.regular);
        read(model, p.blend);
        break;

    case CR_UPPER:
        read(model, p.regular);
        incr_frame(p.blend, upper_frames);
        read(model, p.blend);
        if (p.blend.stat != CR_ENDED)
            break;
        // The upper pattern is over, and the regular head gets the whole body back.
        p.regular.flag &= ~kHeadNoVisible;
        if (p.regular.stat == CR_BLENDING) {
            // The lower body is on its way into another motion: the upper one joins it.
            cr_push_parameters(model, p.regular.actid);
            p.status = p.blend.stat = CR_BLENDING;
            // For so many updates cr_Animation_pattern_blend_nosync refuses a new upper pattern: a
            // bl_dt2 of 0.125 gives 8.
            p.bl_blackout = int(1 / p.bl_dt2);
            // The joint blend starts again from 0 but should be done when the lower one would have
            // been. With weight 0.5 and step 0.1, five updates are left, so the step becomes 0.2.
            // From 0.9999 on a single step does it, which also keeps the divisor away from 0.
            p.bl_dt = p.bl_weight < 0.9999f ? p.bl_dt / (1 - p.bl_weight) : 1;
            p.bl_weight = 0;
        } else {
            p.status = CR_UPPER_OUT;
            // The first step back is taken at once. A bl_dt2 of 0.25 gives weights of 0.75, 0.5
            // and 0.25, and then the regular head has the body alone.
            p.bl_weight = 1 - p.bl_dt2;
        }
        break;

    case CR_UPPER_OUT:
        // The upper head isn't moved any more: its motion fades from the frame at which its
        // pattern ended.
        p.bl_weight -= p.bl_dt2;
        if (p.bl_weight <= 0) {
            p.status = p.regular.stat;
            p.bl_weight = 0;
        }
        // Read after the status has been handed back, so that an end in the same update wins.
        if (!read(model, p.regular))
            p.status = CR_ENDED;
        break;
    }
}

void cr_Animation_pattern_update_halves(_paxPx3MDL *model, float frame_diff, float upper_diff) {
    CR_PATTERN &p = model->cr_pattern;
    if (cr_game_events.update && p.buf_effect)
        cr_game_events.update(model);
    if (p.bl_blackout > 0)
        p.bl_blackout--;
    // Posing comes first, so a pattern that has just been started shows its first frame, and a
    // blend its first step, before either moves on.
    pose(model);
    advance(model, frame_diff, upper_diff);
}

void cr_Animation_pattern_update_frame(_paxPx3MDL *model, float frame_diff) {
    cr_Animation_pattern_update_halves(model, frame_diff, frame_diff);
}

// ---- starts ----

static void initialize(_paxPx3MDL *model, int modeltype) {
    cr_Animation_initialize_instance(model);
    CR_PATTERN p = {};
    p.modeltype = modeltype;
    // These two tables are carried over from the old state; the rest starts afresh. They must be
    // read before the assignment at the end.
    p.ptr_pattern = model->cr_pattern.ptr_pattern;
    p.ptr_mtranslate = model->cr_pattern.ptr_mtranslate;
    p.buf_effect = cr_game_events.alloc ? cr_game_events.alloc() : nullptr;
    model->cr_pattern = p;
}
void cr_Animation_pattern_initialize_instance(_paxPx3MDL *model) {
    initialize(model, 0);
}
void cr_Animation_pattern_initialize_instance2(_paxPx3MDL *model) {
    initialize(model, 1);
}

// Returns null when there is no such pattern.
static const CR_PTN_EVENT *find(_paxPx3MDL *model, int patid) {
    cr_check_patterns(model);
    const CR_PATTERN &p = model->cr_pattern;
    return patid >= 0 && patid < cr_get_pat_total(p) ? cr_get_pat_ptr(p, patid) : nullptr;
}

// Returns the end event of a pattern that has nothing to play, and null for any other.
static const CR_PTN_EVENT *end_of_dummy(const CR_PTN_EVENT *event) {
    // Stops at the first event past frame 0, or at the end event. If the frame there is still 0 or
    // less, it can only be the end: the pattern takes no time.
    while (event->frame <= 0 && event->type != PTN_END)
        event++;
    return event->frame <= 0 ? event : nullptr;
}

static CR_PATTERN_HEAD beginning(const CR_PTN_EVENT *pattern, int patid, uint32_t flag = 0) {
    CR_PATTERN_HEAD head = {};
    head.ppat = pattern;
    head.patid = patid;
    head.stat = CR_PLAYING;
    head.flag = flag;
    return head;
}

// Starts a pattern on the regular head. Until the pattern names a motion, the old one goes on. Returns false,
// and changes nothing, when there is nothing to play.
static bool start(_paxPx3MDL *model, const CR_PTN_EVENT *pattern, int patid, uint32_t flag) {
    CR_PATTERN &p = model->cr_pattern;
    // All of CR_PATTERN is kept, not just the head, because the read is given the model and may
    // change more than the head. The blends below undo a failed read in the same way.
    const CR_PATTERN before = p;
    p.regular = beginning(pattern, patid, flag);
    p.regular.actid = before.regular.actid;
    p.regular.mendframe = before.regular.mendframe;
    if (read(model, p.regular))
        return true;
    p = before;
    return false;
}

int cr_Animation_pattern_start(_paxPx3MDL *model, int patid, int mode) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    // Mode 0 refuses while something plays; any other mode breaks in. A pattern with nothing to
    // play still gives 1, and the old state goes on.
    if (!pattern || (mode == 0 && p.status != CR_IDLE && p.status != CR_ENDED))
        return 0;
    if (start(model, pattern, patid, 0))
        p.status = p.regular.stat;
    return 1;
}

int cr_Animation_pattern_start_blend_nosync(_paxPx3MDL *model, int id_regular) {
    const CR_PTN_EVENT *pattern = find(model, id_regular);
    // Asks the regular head and not p.status, since the upper body may be busy while the lower one
    // has ended. p.status is left alone for the same reason. Unlike cr_Animation_pattern_start,
    // this gives 0 for a pattern with nothing to play.
    const int stat = model->cr_pattern.regular.stat;
    if (!pattern || (stat != CR_IDLE && stat != CR_ENDED))
        return 0;
    return start(model, pattern, id_regular, kHeadNoVisible);
}

static bool has_upper(const CR_PATTERN &p) {
    return p.status == CR_UPPER_IN || p.status == CR_UPPER;
}

int cr_Animation_pattern_start_lower(_paxPx3MDL *model, int patid) {
    if (!has_upper(model->cr_pattern))
        return cr_Animation_pattern_start(model, patid, 1);
    const CR_PTN_EVENT *pattern = find(model, patid);
    // The flag is given again because `start` replaces all flags of the head. p.status stays with
    // the upper body.
    return pattern && start(model, pattern, patid, kHeadNoVisible);
}

void cr_Animation_pattern_end_upper(_paxPx3MDL *model) {
    CR_PATTERN &p = model->cr_pattern;
    if (!has_upper(p))
        return;
    // Cuts the upper pattern off at once, without the way back through CR_UPPER_OUT. p.status
    // becomes whatever the regular head has come to meanwhile.
    p.regular.flag &= ~kHeadNoVisible;
    p.status = p.regular.stat;
}

int cr_Animation_pattern_start_end(_paxPx3MDL *model, int patid) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *event = find(model, patid);
    if (!event)
        return 0;
    p.status = CR_ENDED;
    p.regular.stat = CR_ENDED;
    p.regular.ppat = event;
    p.regular.patid = patid;
    p.regular.subframe = 0;
    p.regular.flag = 0;
    // The events on the way are not carried out, just searched for the last motion that the
    // pattern plays.
    for (; event->type != PTN_END; event++)
        if (event->type == PTN_PLAY) {
            p.regular.actid = event->id;
            p.regular.m0iframe = float(event->frame);
        }
    p.regular.ppatframe = event;
    p.regular.iframe = event->frame;
    p.regular.mendframe = get_endframe(model, p.regular.actid);
    // A motion played from frame 10 of a pattern that ends at 50 stands at frame 40, or at its
    // last frame if it is shorter.
    p.regular.mframe = std::min(float(event->frame) - p.regular.m0iframe, p.regular.mendframe);
    return 1;
}

int cr_Animation_pattern_interpolate(_paxPx3MDL *model, int patid, float t_total, int interp_type) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    if (!pattern)
        return 0;
    const CR_PATTERN before = p;
    // Needs the old actid, so it has to come before `beginning` clears the head.
    cr_push_parameters(model, p.regular.actid);
    p.status = CR_INTERPOLATE;
    p.regular = beginning(pattern, patid);
    p.bl_type = interp_type;
    // A t_total of 2 gives steps of 0.25: poses at weights 0.25, 0.5 and 0.75, and then the motion
    // itself.
    p.bl_dt = p.bl_weight = step(t_total + 2);
    if (!read(model, p.regular))
        p = before;
    return 1;
}

// ---- other patterns in place of the one that plays ----

// Moves a head to the same frame of another pattern.
static void change(CR_PATTERN_HEAD &head, const CR_PTN_EVENT *pattern, int patid) {
    head.ppat = pattern;
    // The event it points to belongs to the old pattern. The clock, the motion and the flags stay
    // as they are.
    head.ppatframe = nullptr;
    head.patid = patid;
    head.stat = CR_PLAYING;
}

// A blend of the timeline is under way. The new pattern is as far as the old one: what is left of the blend
// leads into its motion. If it is past its own blend, or has none, that motion plays meanwhile.
static void redirect(_paxPx3MDL *model, const CR_PTN_EVENT *pattern, int patid) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PATTERN before = p;
    change(p.regular, pattern, patid);
    if (!read(model, p.regular)) {
        p = before;
        return;
    }
    // With weight 0.6 and step 0.1, four steps were left; 0.1 / 0.4 makes the new step 0.25, and
    // the first one is taken at once.
    p.bl_dt = p.bl_weight = before.bl_weight < 1 ? std::min(before.bl_dt / (1 - before.bl_weight), 1.f) : 1;
    // Stands after the read, which may have given the head another actid.
    cr_push_parameters(model, p.regular.actid);
    p.regular.mframe = before.regular.mframe;
}

int cr_Animation_pattern_blend_sync(_paxPx3MDL *model, int patid, float t_total, int interp_type) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    if (!pattern || (p.status != CR_PLAYING && p.status != CR_BLENDING))
        return 0;
    // A blend of the timeline already uses bl_weight, so no cross-fade can be laid over it.
    if (p.status == CR_BLENDING) {
        redirect(model, pattern, patid);
        return 1;
    }
    const CR_PATTERN before = p;
    p.status = CR_SYNC;
    // The copy hands the old clock to the new head, so both are at the same frame of their
    // patterns. With mframe made equal below, nothing jumps in time when the new head takes over
    // the legs as well.
    p.blend = p.regular;
    change(p.blend, pattern, patid);
    p.bl_type = interp_type;
    p.bl_dt = p.bl_weight = step(t_total);
    if (read(model, p.blend)) {
        p.blend.mframe = p.regular.mframe;
        end_fade(p, CR_SYNC);
    } else {
        p = before;
    }
    return 1;
}

int cr_Animation_pattern_blend_sync_back(_paxPx3MDL *model) {
    CR_PATTERN &p = model->cr_pattern;
    if (p.status != CR_SYNC)
        return 0;
    std::swap(p.regular, p.blend);
    // The heads change places, so a weight of 0.3 towards one is 0.7 towards the other, and the
    // growth in `advance` leads back.
    p.bl_weight = 1 - p.bl_weight;
    return 1;
}

int cr_Animation_pattern_switch_sync(_paxPx3MDL *model, int patid) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    if (!pattern)
        return 0;
    if (const CR_PTN_EVENT *end = end_of_dummy(pattern)) {
        p.regular.ppat = pattern;
        p.regular.ppatframe = end; // where the next read ends it
    } else if (p.status == CR_BLENDING) {
        redirect(model, pattern, patid);
    } else if (p.status == CR_ENDED) {
        // An ended pattern has no place in time to keep, so the new one plays from its beginning.
        return cr_Animation_pattern_start(model, patid, 0);
    } else {
        // No blend here: the new motion takes over at once, at the frame the old one had reached.
        const float mframe = p.regular.mframe;
        change(p.regular, pattern, patid);
        if (read(model, p.regular))
            p.regular.mframe = mframe;
    }
    return 1;
}

int cr_Animation_pattern_blend_nosync(_paxPx3MDL *model, int patid, float t1, int type1, float t2,
                                      int type2) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    if (!pattern || p.bl_blackout > 0)
        return 0;
    // An empty pattern calls the upper one off: the next read of that head meets the end, and
    // CR_UPPER then lets go of the upper body.
    if (const CR_PTN_EVENT *end = end_of_dummy(pattern)) {
        p.blend.ppat = pattern;
        p.blend.ppatframe = end;
        return 1;
    }
    cr_push_parameters_B(model, p.regular.actid);
    const CR_PATTERN before = p;
    p.status = CR_UPPER_IN;
    p.blend = beginning(pattern, patid);
    // The ibl values serve the way in. bl_type2 and bl_dt2 are stored now for the way back, once
    // the upper pattern has ended.
    p.ibl_type = type1;
    p.ibl_dt = p.ibl_weight = step(t1);
    p.bl_type2 = type2;
    p.bl_dt2 = step(t2);
    p.regular.flag |= kHeadNoVisible;
    if (!read(model, p.blend))
        p = before;
    return 1;
}

int cr_Animation_pattern_blend_nosync_all(_paxPx3MDL *model, int patid, float t1, int type1) {
    CR_PATTERN &p = model->cr_pattern;
    const CR_PTN_EVENT *pattern = find(model, patid);
    if (!pattern || (p.status != CR_ENDED && p.status != CR_PLAYING))
        return 0;
    const CR_PATTERN before = p;
    p.status = CR_FADE;
    // Unlike cr_Animation_pattern_blend_sync, this starts the new pattern at frame 0, and `pose`
    // mixes both halves of the body. An ended pattern can be left this way too, from the frame it
    // is held at.
    p.blend = beginning(pattern, patid);
    p.bl_type = type1;
    p.bl_dt = p.bl_weight = step(t1);
    if (read(model, p.blend))
        end_fade(p, CR_FADE);
    else
        p = before;
    return 1;
}

void cr_Animation_pattern_exit_loop(_paxPx3MDL *model) {
    // Both heads are told, whichever has the loop. `change` keeps the flag, while a pattern begun
    // afterwards starts without it.
    model->cr_pattern.regular.flag |= kHeadExit;
    model->cr_pattern.blend.flag |= kHeadExit;
}

// ---- questions ----

int cr_Animation_pattern_get_stat(_paxPx3MDL *model) {
    return model->cr_pattern.status;
}
int cr_Animation_pattern_get_stat_regular(_paxPx3MDL *model) {
    return model->cr_pattern.regular.stat;
}
int cr_Animation_pattern_get_stat_blend(_paxPx3MDL *model) {
    return model->cr_pattern.blend.stat;
}
int cr_Animation_pattern_total(_paxPx3MDL *model) {
    cr_check_patterns(model);
    return cr_get_pat_total(model->cr_pattern);
}
float cr_Animation_pattern_get_mframe(_paxPx3MDL *model) {
    return model->cr_pattern.regular.mframe;
}

void cr_Animation_pattern_get_headOn_limit(_paxPx3MDL *model, CR_LIMIT &limit) {
    int upper, lower;
    // The limits stay zero when the motion has no valid pair. They come from the regular head's
    // upper motion, even while the other head has the upper body.
    limit = {};
    if (translate_upper_lower(model, model->cr_pattern.regular.actid, upper, lower))
        cr_Animation_action_get_headOn_limit(limit, model, upper);
}
void cr_Animation_pattern_get_shoot_limit(_paxPx3MDL *model, CR_LIMIT &limit) {
    int upper, lower;
    limit = {};
    if (translate_upper_lower(model, model->cr_pattern.regular.actid, upper, lower))
        cr_Animation_action_get_shoot_limit(limit, model, upper);
}

void cr_Animation_pattern_get_root_diff_current(VECTOR &diff, _paxPx3MDL *model) {
    const CR_PATTERN_HEAD &head = model->cr_pattern.regular;
    int upper, lower;
    // No movement, unless the motion has a valid pair. The way is measured over one whole frame
    // from the present one, in the lower motion, whatever step the updates use.
    diff = {0, 0, 0, 1};
    if (translate_upper_lower(model, head.actid, upper, lower))
        cr_Animation_get_root_prg_translate_difference(diff, model, lower, head.mframe, head.mframe + 1);
}
void cr_Animation_pattern_get_root_rotate_diff_current(VECTOR &diff, _paxPx3MDL *model) {
    const CR_PATTERN_HEAD &head = model->cr_pattern.regular;
    int upper, lower;
    diff = {0, 0, 0, 1};
    if (translate_upper_lower(model, head.actid, upper, lower))
        cr_Animation_get_root_prg_rotate_difference(diff, model, lower, head.mframe, head.mframe + 1);
}
