// The six key sets, and the way from the pad to a unit's requests.
#include "prg/cmn/pax_pad.h"
#include "prg/gm/ai_work.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/unit/unit_core.h"
#include <bit>
#include <utility>

// ---- key sets: disc/screens/keys.cpp paints what they do ----

static constexpr _WZPAD_KEY kFirstSet = {
    .bnslock = PAD_L2,
    .attack = PAD_CIRCLE,
    .shield = PAD_SQUARE,
    .jump = PAD_CROSS,
    .lturn = PAD_L1,
    .rturn = PAD_R1,
    .lstep = 0,
    .rstep = 0,
    .turn = PAD_R3,
    .walkchange = PAD_L3,
    .command = PAD_R2,
    .chgweapon = PAD_TRIANGLE,
    .mapchange_trig = PAD_SELECT,
    .support1 = PAD_LEFT,
    .support2 = PAD_RIGHT,
    .stick_turns = false,
};

static constexpr _WZPAD_KEY attack_below(_WZPAD_KEY set) {
    std::swap(set.attack, set.jump);
    return set;
}
static constexpr _WZPAD_KEY turn_behind(_WZPAD_KEY set) {
    std::swap(set.lturn, set.bnslock);
    std::swap(set.rturn, set.command);
    return set;
}
static constexpr _WZPAD_KEY two_sticks(_WZPAD_KEY set) {
    std::swap(set.lturn, set.lstep);
    std::swap(set.rturn, set.rstep);
    set.stick_turns = true;
    return set;
}

const _WZPAD_KEY *GmGetKeySet(uint32_t key_config_type) {
    static constexpr _WZPAD_KEY kSets[] = {
        kFirstSet,
        attack_below(kFirstSet),
        turn_behind(kFirstSet),
        attack_below(turn_behind(kFirstSet)),
        two_sticks(kFirstSet),
        attack_below(two_sticks(kFirstSet)),
    };
    return &kSets[key_config_type];
}

// ---- the pad ----

static void call_wingman(_CTRL_WZ *wz, int slot) {
    const _CTRL_WZ *wingman = GmCtrlWzWork[slot];
    if (!GmStage->is_extra() && wingman && !(wingman->status & kWzStopped))
        GmAI_SupportCall |= 1u << slot;
    else
        GmWzSound(wz, SE_NO_SUPPORT);
}

// The right stick swings the view and pitches the guns. A unit that moves without a target turns after the
// view.
static void look_round(_CTRL_WZ *wz, const _paxPAD &pad, _CTRL_CAMERA &cam) {
    constexpr float kSwing = 4 * kOneDegree, kPitch = 2 * kOneDegree, kMostPitch = 45 * kOneDegree;
    constexpr float kKept = 0.75f; // of the swing in each frame, once the stick is let go
    constexpr float kFaces = 2 * kOneDegree;
    const bool locked = wz->bns.flag & kLockedOn;
    const bool swings = pad.dxR != 0 && !(wz->assignment->stick_turns && !locked);
    cam.cammove = swings;
    if (swings)
        cam.swing = GmWrap(cam.swing + pad.dxR * kSwing);
    else if (!locked)
        wz->turn += pad.dxR;

    // While the view stays with what has fallen, the unit faces that as it did before. So nothing turns away
    // under a stick that is still held, until he turns himself.
    if (cam.farewell > 0 && !locked) {
        const float left = GmTurnTo(GmWzHeading(wz), cam.heading);
        if (wz->turn != 0 || swings)
            cam.farewell = 0;
        else if (std::fabs(left) > kFaces)
            wz->turn = std::clamp(left / kWzTurnRate, -1.f, 1.f);
    }

    if (!locked && wz->status & (kWzMoving | kWzJumping) && GmLength(wz->move) > 0) {
        const float after = std::clamp(cam.swing / kWzTurnRate, -1 - wz->turn, 1 - wz->turn);
        wz->turn += after;
        cam.swing -= after * kWzTurnRate;
    } else if (!swings) {
        cam.swing *= kKept;
    }

    if (pad.dyR != 0 && !locked)
        wz->aim_pitch = std::clamp(wz->aim_pitch + pad.dyR * kPitch, -kMostPitch, kMostPitch);
    else if (pad.dxR == 0 && !wz->act.linger && !(wz->status & kWzFiring))
        wz->aim_pitch *= 0.92f;
}

void GmCheckKeyData(_CTRL_WZ *wz, const _paxPAD *paxpad) {
    if (wz->req & kReqLocked)
        return;
    const _paxPAD &pad = *paxpad;
    const _WZPAD_KEY &key = *wz->assignment;
    const std::pair<uint16_t, uint64_t> requests[] = {
        {key.jump, kReqJump},
        {key.attack, kReqAttack},
        {key.command, kReqFixed},
        {key.bnslock, kReqLock},
        {key.walkchange, kReqWalk},
        {key.turn, kReqAbout},
        {key.mapchange_trig, kReqRadar},
        {key.lstep, kReqStepL},
        {key.rstep, kReqStepR},
        {key.shield, kReqGuard},
    };
    for (const auto &[buttons, request] : requests)
        if (pad.data & buttons)
            wz->req |= request;

    if (pad.trig & key.chgweapon && !(pad.data & key.command)) {
        if (GmStage->ai.saber_only)
            GmWzSound(wz, SE_NO_WEAPON);
        else
            wz->req |= kReqChange;
    }
    if (pad.trig & key.support1) {
        call_wingman(wz, kFirstWingmanSlot);
        wz->req &= ~kReqChange;
    }
    if (pad.trig & key.support2) {
        call_wingman(wz, kFirstWingmanSlot + 1);
        wz->req &= ~kReqGuard;
    }

    _CTRL_CAMERA *const cam = GmCtrlCameraWork;
    const float course = cam ? cam->course : GmWzHeading(wz);
    wz->move = GmFacing(course) * -pad.dyL + GmFacing(course + kHalfTurn / 2) * pad.dxL;
    wz->turn = float(!!(pad.data & key.rturn) - !!(pad.data & key.lturn));
    if (cam)
        look_round(wz, pad, *cam);
}

// ---- requests ----

// For so many frames a press waits until it can be done: longer while a blow, a special attack or the rise
// after a fall has to end first. A shot that is asked for in the rifle's pause follows it, so that no press
// is lost to whoever fires in a rhythm of his own. The hand for the other weapon is only free once a step, a
// landing or a fall is over, and whoever has asked for his blade then fights as if he had it.
constexpr int kPressWaits = 8, kWaitsForShot = 32, kWaitsForEnd = 30, kWaitsForChange = 90;

static int waits(const _CTRL_WZ *wz, uint64_t request) {
    // Who taps the key as he touches the ground means it. With boosters that are too hot, he would leap long
    // after the landing, when he no longer thinks of it. The AI presses it again.
    const bool lands = wz->paxpad && wz->status & kWzLanding && GmWzCanBoost(wz) &&
                       request & (kReqJump | kReqStepL | kReqStepR);
    return request == kReqChange                                          ? kWaitsForChange
           : lands || wz->status & (kWzStriking | kWzSpecial | kWzRising) ? kWaitsForEnd
           : request & (kReqAttack | kReqCharged)                         ? kWaitsForShot
                                                                          : kPressWaits;
}

static int8_t &press(_CTRL_WZ *wz, uint64_t request) {
    return wz->act.press[std::countr_zero(request)];
}

bool GmWzPressed(const _CTRL_WZ *wz, uint64_t request) {
    return wz->act.press[std::countr_zero(request)] > 0;
}

bool GmWzTakePress(_CTRL_WZ *wz, uint64_t request) {
    return std::exchange(press(wz, request), 0) > 0;
}

void GmWzPressAgain(_CTRL_WZ *wz, uint64_t request) {
    press(wz, request) = int8_t(waits(wz, request));
}

void GmWzReadRequests(_CTRL_WZ *wz) {
    WZ_ACTION &act = wz->act;
    if (wz->req & kReqLocked) {
        wz->req = kReqLocked;
        wz->move = {};
        wz->turn = 0;
        act.charge = 0;
    }
    wz->move = GmApproach({}, GmLevel(wz->move), 1);
    wz->turn = std::clamp(wz->turn, -1.f, 1.f);

    if (wz->req & kReqAttack) {
        act.charge++;
    } else if (std::exchange(act.charge, 0) >= kWzChargeFrames) {
        wz->req |= kReqCharged;
    }
    // What is asked for during a blow waits for that to end, and the last word counts. A guard always takes
    // back what was asked for before it.
    constexpr uint64_t kActions = kReqAttack | kReqCharged | kReqJump | kReqAbout | kReqStepL | kReqStepR;
    if (wz->req & ~act.held & (wz->status & kWzStriking ? kActions | kReqGuard : uint64_t{kReqGuard}))
        for (size_t bit = 0; bit < std::size(act.press); bit++)
            if (kActions >> bit & 1)
                act.press[bit] = 0;
    if (wz->req & ~act.held & kActions)
        press(wz, kReqGuard) = 0;
    // An attack is meant for the weapon that has been asked for before it, and none for the next one.
    if (wz->req & ~act.held & kReqChange)
        press(wz, kReqAttack) = press(wz, kReqCharged) = 0;
    // Who still holds the key for a step or a jump when the unit has landed, or risen, means it.
    const bool changes = act.change > 0 || GmWzPressed(wz, kReqChange);
    const uint64_t kept = (wz->status & kWzJumping ? 0 : wz->req & (kReqJump | kReqStepL | kReqStepR)) |
                          (changes ? kReqAttack | kReqCharged : 0);
    if (wz->req & ~act.held & kReqJump)
        act.asked = wz->move;
    for (size_t bit = 0; bit < std::size(act.press); bit++) {
        const uint64_t request = uint64_t{1} << bit;
        if (wz->req & ~act.held & request)
            act.press[bit] = int8_t(waits(wz, request));
        else if (act.press[bit] > 0 && !(kept & request))
            act.press[bit]--;
    }
    act.held = wz->req;
    wz->req &= kReqLocked;
}
