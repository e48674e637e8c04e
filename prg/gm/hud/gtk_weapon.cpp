// The weapon panel: for each of the three weapons an icon, its rounds and magazines, and a bar whose length
// is the reloading and whose colour is the heat of rapid fire.
#include "prg/gm/gmstage.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <string>

namespace {

enum { MAIN, FIXED, SPECIAL, kPanelSlots };
const _WEAPON *const kWeapons[kPanelSlots] = {&InfoIndicator.far, &InfoIndicator.fix, &InfoIndicator.special};

constexpr int kFlashFrames = 60;

// A weapon that needs no rounds shows neither numbers nor a bar.
bool has_rounds(int i) {
    return !(kWeapons[i]->flag & kWeaponNoRounds);
}

bool is_dimmed(int i) {
    return i == SPECIAL && GmStage->ai.saber_only;
}

// The weapons by which types of one machine differ have icons of their own.
std::string icon_key(int type, char letter) {
    const std::string key = std::string("ico_") + tk::machine(type).icons + '_' + letter;
    if (letter == 'a' && (type == kWzTAVA2 || type == kWzTAVC2))
        return key + "02";
    if (letter == 'a' && (type == kWzTAVA3 || type == kWzTAVC3))
        return key + "03";
    if (letter == 'd' && tk::machine(type).name == NAME::buq_st)
        return key + "01_a";
    return key + "01";
}

// Goes on with the bar's state, and gives how full it is.
float advance_bar(TK_WEAPON_SLOT &slot, const _WEAPON &w) {
    const float reloaded = TkFilled(w.charge_max - w.charge, w.charge_max);
    switch (slot.bar_condition) {
    case BAR_RELOADING:
        if (w.charge == 0) {
            slot.bar_condition = BAR_RELOADED;
            slot.flash_counter = kFlashFrames;
        }
        return reloaded;
    case BAR_EMPTY:
        if (w.pack != 0)
            slot.bar_condition = BAR_READY;
        return reloaded;
    case BAR_RELOADED:
        // KEPT: a magazine that is emptied during the flash shows its reloading only afterwards.
        if (--slot.flash_counter == 0)
            slot.bar_condition = BAR_READY;
        return 1;
    case BAR_READY:
        if (w.bullet == 0)
            slot.bar_condition = w.pack ? BAR_RELOADING : BAR_EMPTY;
    }
    return 1;
}

uint32_t bar_colour(const TK_WEAPON_SLOT &slot, const _WEAPON &w) {
    if (slot.bar_condition == BAR_RELOADED && slot.flash_counter % 2)
        return kTkWhite;
    const int heat = w.overheat ? w.overheat : w.contcnt, most = w.overheat ? w.overheat_max : w.contcnt_max;
    return TkWarningColour(w.contwait_max ? TkFilled(heat, most) : 0);
}

uint32_t number_colour(int i, const _WEAPON &w) {
    if (i == MAIN && InfoIndicator.weapon_type != kGunInHand)
        return kTkDimmed;
    if (w.contwait_max)
        return w.overheat ? kTkDimmed : kTkSolid;
    return is_dimmed(i) ? kTkDimmed : i == MAIN ? kTkSolid : kTkStrong;
}

} // namespace

void TkInitWeapon(_TK_WEAPON *wp) {
    for (int i = 0; i < kPanelSlots; i++) {
        TK_WEAPON_SLOT &slot = wp->slot[i];
        const tk::WEAPON_SLOT &layout = tk::kWeaponSlots[i];
        TkInitPiece(&slot.waku, layout.waku);
        TkInitPiece(&slot.circle, layout.circle, kTkStrong);
        TkInitPiece(&slot.caption, layout.caption, is_dimmed(i) ? kTkDimmed : kTkStrong);
        TkInitNumber(&slot.bullet, i == FIXED ? 9999 : 99, i == FIXED ? kFontSmall : kFontLarge,
                     layout.bullet);
        TkInitNumber(&slot.pack, 999, kFontSmall, layout.pack);
        slot.bullet.mode = slot.pack.mode = kNoLeadingZeros;
        TkInitG4F(&slot.chargemeter, kTkDrawn);
    }
}

void TkInitWeaponForWZ(_TK_WEAPON *wp) {
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    if (!player)
        return;
    const auto init = [&](TK_GT4 *icon, char letter, int i) {
        TkInitGT4(icon, kTkDrawn, icon_key(player->wztype, letter).c_str());
        TkPlace(icon, tk::kWeaponSlots[i].icon);
        TkSetColor1GT4(icon, is_dimmed(i) ? TkAlpha(kTkSolid, 0x20) : kTkStrong);
    };
    init(&wp->slot[MAIN].icon, 'a', MAIN);
    init(&wp->blade, 'b', MAIN);
    init(&wp->slot[FIXED].icon, 'c', FIXED);
    init(&wp->slot[SPECIAL].icon, 'd', SPECIAL);
}

void TkUpdateWeapon(_TK_WEAPON *wp) {
    for (int i = 0; i < kPanelSlots; i++) {
        if (!has_rounds(i))
            continue;
        TK_WEAPON_SLOT &slot = wp->slot[i];
        const _WEAPON &w = *kWeapons[i];
        TkSetCounter(&slot.bullet, int(w.bullet));
        TkSetCounter(&slot.pack, int(w.pack));
        TkSetColorCounter(&slot.bullet, number_colour(i, w));
        TkSetColorCounter(&slot.pack, number_colour(i, w));

        const float filled = advance_bar(slot, w);
        const tk::WEAPON_SLOT &layout = tk::kWeaponSlots[i];
        TkSetCorners(&slot.chargemeter, TkBar(is_dimmed(i) ? 0 : filled), {layout.bar_x, layout.bar_y});
        TkSetColor1G4F(&slot.chargemeter, TkAlpha(bar_colour(slot, w), 0x40));
    }
}

void TkAddWeapon(_TK_WEAPON *wp) {
    for (int i = 0; i < kPanelSlots; i++) {
        TK_WEAPON_SLOT &slot = wp->slot[i];
        for (TK_GT4 *sprite : {&slot.waku, &slot.circle, &slot.caption})
            TkAddGT4(sprite);
        if (has_rounds(i)) {
            TkAddG4F(&slot.chargemeter);
            TkAddCounter(&slot.bullet);
            TkAddCounter(&slot.pack);
        }
    }
    TkAddGT4(InfoIndicator.weapon_type == kGunInHand ? &wp->slot[MAIN].icon : &wp->blade);
    TkAddGT4(&wp->slot[FIXED].icon);
    TkAddGT4(&wp->slot[SPECIAL].icon);
}
