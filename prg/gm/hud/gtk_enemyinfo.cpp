// The sights, the frame that closes on a locked target, the box with its name and distance, and the banners
// that tell what has happened to the player's machine.
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>

namespace {

enum { OUTER, INNER, MOVING };
constexpr int kSlideSteps = 6;
constexpr int kArrowFrames = 30, kStruckFrames = 45, kMessageFrames = 151;

constexpr uint32_t kLocked = TkRgba(64, 255, 64), kSearching = TkRgba(1, 106, 136);
constexpr uint32_t kRed = TkRgba(128, 0, 0, 96), kOrange = TkRgba(128, 64, 0, 96),
                   kGreen = TkRgba(0, 128, 0, 96);

bool is_locked() {
    return InfoIndicator.lockon_wz >= 0 || InfoIndicator.lockon_unit >= 0;
}

// The pieces are shown texel for texel, so they move by whole pixels.
TK_POINT project(const VECTOR &world) {
    const TK_POINT p = TkProject(Indi.cam_no, world);
    return {std::round(p.x), std::round(p.y)};
}

// A piece and its mirror images about `origin`: bit 0 of a sprite's number mirrors it from left to right, and
// bit 1 from top to bottom. `first_bit` 2 makes a pair of which one lies above the other.
void place_mirrored(std::span<TK_GT4> sprites, TK_RECT r, TK_POINT origin, size_t first_bit = 1) {
    for (size_t i = 0; i < sprites.size(); i++) {
        const float sx = i * first_bit & 1 ? -1 : 1, sy = i * first_bit & 2 ? -1 : 1;
        TkPlace(&sprites[i], {sx * r.x, sy * r.y, sx * r.w, sy * r.h}, origin);
    }
}

void init_all(std::span<TK_GT4> sprites, const TK_PIECE &piece, uint32_t colour = kTkHalf) {
    for (TK_GT4 &sprite : sprites)
        TkInitPiece(&sprite, piece, colour);
}

void tint_all(std::span<TK_GT4> sprites, uint32_t colour) {
    for (TK_GT4 &sprite : sprites)
        TkSetColor1GT4(&sprite, colour);
}

// The lock
// --------

void TkSetEnemyInfoName(_TK_ENEMYINFO *ei) {
    const int slot = InfoIndicator.lockon_wz;
    if (slot < 0)
        TkSetUnitNameST(&ei->name, InfoIndicator.lockon_unit);
    else if (slot >= kFirstEnemySlot && slot < kFirstEnemySlot + kEnemySlots)
        TkSetNameST(&ei->name, InfoIndicator.enemy[slot - kFirstEnemySlot], slot);
    else if (slot >= kFirstWingmanSlot && slot < kFirstEnemySlot)
        TkSetNameST(&ei->name, InfoIndicator.support[slot - kFirstWingmanSlot], slot);
}

// The distance in metres, the line to the target, and two marks that part as it gets farther. All three are
// red while it is near, and green at the end of the lock's range.
void update_distance(_TK_ENEMYINFO *ei, TK_POINT lock) {
    ei->dist = GmLength(InfoIndicator.bns_pos - InfoIndicator.pos_own);
    const float reach = InfoIndicator.bns_range ? ei->dist / InfoIndicator.bns_range : 0;
    const uint32_t colour = TkWarningColour(1 - reach);
    TkSetCounter(&ei->distance, int(ei->dist / 10));
    TkSetColorCounter(&ei->distance, TkAlpha(TkTint(colour), 0x70));

    ei->guide->v0 = TkVertex({lock.x + 16, lock.y + 3});
    ei->guide->c0 = ei->guide->c1 = ei->guide->c2 = TkVector(TkAlpha(colour, 0x40));
    for (int i = 0; i < 2; i++) {
        const float side = i ? 1 : -1, outer = side * (4 + 23 * reach), inner = side * (1 + 23 * reach);
        TkSetCorners(&ei->dist_sign[i], {{{outer, -25}, {inner, -23}, {outer, -15}, {inner, -17}}}, lock);
        TkSetColor1G4F(&ei->dist_sign[i], TkAlpha(colour, 0x60));
    }
}

// Three chevrons, through which a light runs outwards.
void update_arrows(_TK_ENEMYINFO *ei) {
    constexpr float kTip = 215, kApart = 52;
    for (int k = 0; k < 3; k++) {
        const auto x = [&](float back) { return ei->outer_pos * (kTip - kApart * (float(k) + back)); };
        TkSetCorners(&ei->g_arrow[k], {{{x(1), 5}, {x(0), 26}, {x(.5f), 26}, {x(1), 47}}});
        TkSetColor1G4F(&ei->g_arrow[k], TkAlpha(kTkGreen, ei->g_arrow_counter % 4 == k ? 0x60 : 0x20));
    }
    ei->g_arrow_counter--;
}

bool in_picture(TK_POINT p) {
    return std::abs(p.x) <= kTkScreen.w / 2 && std::abs(p.y) <= kTkScreen.h / 2;
}

// It stands outside the ring in the middle of the view, and fades.
void update_struck(_TK_ENEMYINFO *ei) {
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    if (player && player->status & kWzHit && player->hit_pow > 0 &&
        (player->attack_wz || player->attack_unit)) {
        const VECTOR from = player->attack_wz ? player->attack_wz->worldpos : player->attack_unit->unit->pos;
        if (!in_picture(TkProject(Indi.cam_no, from))) {
            ei->struck_from = from;
            ei->struck_counter = kStruckFrames;
        }
    }
    if (GmModeFrameCnt <= 1) // A scene has been between.
        ei->struck_counter = 0;
    if (ei->struck_counter == 0 || --ei->struck_counter == 0)
        return;
    constexpr float kAcross = 170, kAlong = 140;
    const TK_POINT to = TkProject(Indi.cam_no, ei->struck_from);
    const float far = std::hypot(to.x, to.y), x = to.x / far, y = to.y / far;
    const auto corner = [&](float ahead, float aside) {
        return TK_POINT{ahead * x - aside * y, ahead * y + aside * x};
    };
    TkSetCorners(&ei->struck, {corner(-8, -15), corner(12, 0), corner(0, 0), corner(-8, 15)},
                 {kAcross * x, kAlong * y});
    TkSetColor1G4F(&ei->struck, TkAlpha(kTkFoe, in_picture(to) ? 0 : uint32_t(3 * ei->struck_counter)));
}

void TkSetEnemyInfoColor(_TK_ENEMYINFO *ei, bool lockon) {
    const uint32_t hue = lockon ? kLocked : kSearching;
    TkSetColor1GT4(&ei->lock_center, TkAlpha(hue, 0x3C));
    tint_all(ei->rail, TkAlpha(hue, lockon ? 0x3C : 0x10));
    for (const int i : {OUTER, INNER, MOVING}) {
        const uint32_t colour = TkAlpha(hue, i == MOVING ? 0x28 : 0x14);
        tint_all(ei->frame[i].slide_frame, colour);
        tint_all(ei->frame[i].h_arrow, colour);
        tint_all(ei->frame[i].w_arrow, colour);
    }
}

void place_lock_frame(_TK_ENEMYINFO *ei, TK_POINT lock) {
    TkPlace(&ei->lock_center, tk::kLockCentre.at, lock);
    place_mirrored(ei->rail, tk::kLockRail.at, lock);
    for (const int i : {OUTER, INNER, MOVING}) {
        const float in = i == MOVING ? float(ei->slide) / kSlideSteps : i == INNER;
        place_mirrored(ei->frame[i].slide_frame, tk::kLockCorner.shifted(45 * in, 42 * in).at, lock);
        place_mirrored(ei->frame[i].w_arrow, tk::kLockSide.shifted(55 * in, 0).at, lock);
        place_mirrored(ei->frame[i].h_arrow, tk::kLockTop.shifted(0, 39 * in).at, lock, 2);
    }
}

void place_ring(_TK_ENEMYINFO *ei, TK_POINT middle) {
    place_mirrored(ei->h_circle, tk::kRingSide.at, middle);
    place_mirrored(ei->w_circle, tk::kRingTop.at, middle);
    place_mirrored(ei->ac_arrow, tk::kRingSlant.at, middle);
    place_mirrored(ei->hc_arrow, tk::kRingTopMark.at, middle, 2);
    place_mirrored(ei->wc_arrow, tk::kRingSideMark.at, middle);
}

// Gives where the lock's frame is: on the target, or without one in the middle of the view.
TK_POINT TkUpdateCamSightAndLockSight(_TK_ENEMYINFO *ei) {
    const bool locked = is_locked();
    const TK_POINT middle = project(InfoIndicator.camtarget_worldpos);
    const TK_POINT lock = locked ? project(InfoIndicator.bns_pos) : middle;
    if (locked) {
        TkSetEnemyInfoName(ei);
        update_distance(ei, lock);
        if (!ei->prev_lock_state && std::abs(lock.x) > kTkScreen.w / 2) {
            ei->g_arrow_counter = kArrowFrames;
            ei->outer_pos = lock.x < 0 ? -1 : 1;
        }
    } else {
        ei->g_arrow_counter = 0;
    }
    ei->prev_lock_state = locked;
    ei->slide = std::clamp(ei->slide + (locked ? 1 : -1), 0, kSlideSteps);
    if (ei->g_arrow_counter)
        update_arrows(ei);
    TkSetEnemyInfoColor(ei, locked);
    place_lock_frame(ei, lock);
    place_ring(ei, middle);
    return lock;
}

// The main weapon aims at what is locked.
void TkUpdateMainSight(_TK_ENEMYINFO *ei, TK_POINT lock) {
    TkPlace(&ei->main_center, tk::kMainSight.at,
            is_locked() ? lock : project(InfoIndicator.mainsight_worldpos));
}

void TkUpdateSubSight(_TK_ENEMYINFO *ei) {
    TkPlace(&ei->sub_center, tk::kSubSight.at, project(InfoIndicator.subsight_worldpos));
}

// The banners
// -----------

void end_message(_TK_ENEMYINFO *ei, tk::MESSAGE number) {
    if (ei->message_no == number)
        ei->message_on = false;
}

// The most urgent news of this frame, or kMessageCount. It ends the two banners that tell a state.
tk::MESSAGE news(_TK_ENEMYINFO *ei) {
    const uint32_t flag = InfoIndicator.flag, risen = flag & ~ei->message_flag;
    if (risen & kInfoSensorBroken)
        return tk::NO_SENSOR;
    if (risen & kInfoLegsBroken)
        return tk::NO_LEGS;
    if (risen & kInfoShieldBroken)
        return tk::NO_SHIELD;
    // KEPT: once the shield is gone, the arms break unannounced.
    if (risen & kInfoArmsBroken && !(flag & kInfoShieldBroken))
        return tk::NO_ARMS;

    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    const bool was_out = ei->area_out;
    ei->area_out = player && player->grav.flg & kGravWarned && !GetGmEventWait();
    if (!ei->area_out)
        end_message(ei, tk::OUT_OF_AREA);
    else if (!was_out)
        return tk::OUT_OF_AREA;

    if ((flag ^ ei->message_flag) & kInfoWalkChosen)
        return flag & kInfoWalkChosen ? tk::WALKING : tk::RUNNING;
    if (!(flag & kInfoGuarding))
        end_message(ei, tk::GUARDING);
    return risen & kInfoGuarding ? tk::GUARDING : tk::kMessageCount;
}

void TkSetMessageInfo(_TK_ENEMYINFO *ei) {
    const tk::MESSAGE number = news(ei);
    ei->message_flag = InfoIndicator.flag;
    if (number == tk::kMessageCount) {
        if (ei->message_on && ++ei->message_counter == kMessageFrames)
            ei->message_on = false;
        return;
    }
    ei->message_on = true;
    ei->message_no = number;
    ei->message_counter = 0;
    TkSetPieceST(&ei->message, tk::message(number));
    TkSetColor1GT4(&ei->message, number == tk::RUNNING    ? kGreen
                                 : number == tk::WALKING  ? TkAlpha(kSearching, 96)
                                 : number == tk::GUARDING ? kOrange
                                                          : kRed);
}

} // namespace

void TkInitEnemyinfo(_TK_ENEMYINFO *ei) {
    ei->guide = _paxPriCreateLINE_G3(1, kTkDrawn);
    if (!ei->guide)
        return;
    ei->guide->v1 = TkVertex({173, -88});
    ei->guide->v2 = TkVertex({183, -88});
    TkInitPiece(&ei->back, tk::kTargetBack, kTkStrong); // the distance is a dark red when it matters
    TkInitPiece(&ei->name, tk::kTargetName, kTkStrong);
    TkInitPiece(&ei->over, tk::kOutOfRange, kTkStrong);
    TkInitNumber(&ei->distance, 999, kFontSmall, {163, -84, 9, 12});
    for (TK_G4F &quad : ei->dist_sign)
        TkInitG4F(&quad, kTkDrawn);
    for (TK_G4F &quad : ei->g_arrow)
        TkInitG4F(&quad, kTkDrawn);
    TkInitG4F(&ei->struck, kTkDrawn);

    TkInitPiece(&ei->lock_center, tk::kLockCentre);
    TkInitPiece(&ei->main_center, tk::kMainSight, kRed);
    TkInitPiece(&ei->sub_center, tk::kSubSight, kOrange);
    init_all(ei->rail, tk::kLockRail);
    for (auto &frame : ei->frame) {
        init_all(frame.slide_frame, tk::kLockCorner);
        init_all(frame.h_arrow, tk::kLockTop);
        init_all(frame.w_arrow, tk::kLockSide);
    }
    init_all(ei->h_circle, tk::kRingSide, kGreen);
    init_all(ei->w_circle, tk::kRingTop, kGreen);
    init_all(ei->ac_arrow, tk::kRingSlant, kGreen);
    init_all(ei->hc_arrow, tk::kRingTopMark, kGreen);
    init_all(ei->wc_arrow, tk::kRingSideMark, kGreen);
    TkInitPiece(&ei->message, tk::kMessage);
    ei->init_flag = 1;
}

void TkUpdateEnemyinfo(_TK_ENEMYINFO *ei) {
    if (!ei->init_flag)
        return;
    const TK_POINT lock = TkUpdateCamSightAndLockSight(ei);
    TkUpdateMainSight(ei, lock);
    TkUpdateSubSight(ei);
    update_struck(ei);
    TkSetMessageInfo(ei);
    TkPlace(&ei->message, tk::kMessage.at, lock);
}

void TkAddEnemyinfo(_TK_ENEMYINFO *ei) {
    if (!ei->init_flag)
        return;
    // While the camera looks at the machine from outside, sights would point nowhere.
    const bool sights = !(GmCtrlCameraWork && GmCtrlCameraWork->objective_view);
    if (is_locked()) {
        const bool in_range = ei->dist <= InfoIndicator.bns_range;
        TkAddGT4(&ei->back);
        if (sights)
            paxPriAdd(ei->guide, 1);
        if (in_range || !sights)
            TkAddCounter(&ei->distance);
        else
            TkAddGT4(&ei->over);
        if (in_range && sights)
            for (TK_G4F &sign : ei->dist_sign)
                TkAddG4F(&sign);
        TkAddGT4(&ei->name);
    }
    if (!sights)
        return;

    if (InfoIndicator.weapon_type == kGunInHand)
        TkAddGT4(&ei->main_center);
    TkAddGT4(&ei->lock_center);
    TkAddGT4(&ei->sub_center);
    for (auto &frame : ei->frame) {
        TkAddSprites(frame.slide_frame);
        TkAddSprites(frame.h_arrow);
        TkAddSprites(frame.w_arrow);
    }
    TkAddSprites(ei->rail);
    if (!InfoIndicator.cammove)
        for (const std::span<TK_GT4> sprites : {std::span<TK_GT4>(ei->h_circle),
                                                {ei->w_circle},
                                                {ei->ac_arrow},
                                                {ei->hc_arrow},
                                                {ei->wc_arrow}})
            TkAddSprites(sprites);
    if (ei->g_arrow_counter)
        for (TK_G4F &arrow : ei->g_arrow)
            TkAddG4F(&arrow);
    if (ei->struck_counter)
        TkAddG4F(&ei->struck);
    if (ei->message_on)
        TkAddGT4(&ei->message);
}

void TkReleaseEnemyinfo(_TK_ENEMYINFO *ei) {
    ei->init_flag = 0;
    TkReleasePackets(ei->guide);
}
