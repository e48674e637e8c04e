// Players of one habit each. They are quicker than anybody, and still the enemies should have an answer.
#include "prg/gm/unit/unit.h"
#include "tests/pilot/pilot.h"

// It charges its special weapon whenever that is loaded, and fires its gun otherwise.
static bool pulls_trigger(const _CTRL_WZ &wz, int frame) {
    const bool charges = GmWzWeaponReady(wz.special) && !(wz.status & kWzSpecial);
    return charges ? wz.act.charge < kWzChargeFrames : frame % 2;
}

Hand habitual_hand(Manner manner, int frame) {
    const _CTRL_WZ &wz = *GmCtrlWzWork[kPlayerSlot];
    const bool locked = wz.bns.flag & kLockedOn;
    Hand hand;
    hand.button[kL2] = !locked && frame % 10 == 0;
    if (manner == kFencing) {
        const bool drawn = wz.weapon_type == kBladeInHand;
        hand.button[drawn ? kCircle : kTriangle] = drawn ? frame % 2 : frame % 40 == 0;
        hand.stick[kLeftY] = -1;
    } else {
        hand.button[kCircle] = locked && (manner == kStill ? pulls_trigger(wz, frame) : frame % 2);
        hand.stick[kLeftX] = manner == kCircling;
    }
    return hand;
}
