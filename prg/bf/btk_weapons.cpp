// The weapon set-up shows three sets of weapons in a row, and the name, picture and six meters of the one
// under the cursor.
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"

using namespace brf_weapons;

constexpr float kFull = 18;
static const float wep_par[kBrfSets][kMeters] = {
    {18, 13, 16, 18, 11, 13}, // rifle
    {12, 10, 18, 13, 14, 16}, // bazooka
    {16, 5, 0, 8, 0, 18},     // hammer
};

static BRF_PLACE cover(int k, float value) {
    const BRF_PLACE at = meter(k).place;
    return brf_meter_cover({at.x, at.y, kMeterWide, kMeterHigh}, value, kFull);
}

void TkInitSetupWeapons(_tag_TK_BRF_SW *sw, uint32_t flg) {
    constexpr uint32_t kCover = 0x40000000;
    sw->sel_num = 0;
    sw->sel_flash_counter = 0;
    brf_init_frame(sw, flg, kFrame);
    brf_sprite(&sw->wp_waku, flg, kFrame.waku);
    brf_sprite(&sw->cursor, flg, kCursor);
    for (int i = 0; i < kBrfSets; i++) {
        brf_sprite(&sw->wp_icon[i], flg, kSets[i].icon);
        brf_sprite(&sw->name[i], flg, kSets[i].name);
        brf_sprite(&sw->wp_graf[i], flg, kSets[i].picture);
    }
    for (int k = 0; k < kMeters; k++) {
        brf_sprite(&sw->data_item[k], flg, item(k));
        brf_sprite(&sw->data_meter[k], flg, meter(k));
        brf_quad(&sw->black_bar[k], flg, cover(k, 0), kCover);
    }
}

// The set under the cursor is shown, or the chosen one while the cursor is on the exit.
static int shown_set(const _tag_TK_BRF_SW *sw) {
    return sw->sel_num == kBrfWeaponsExit ? brf_work()->sel_weapon : sw->sel_num;
}

// Returns the entry that the pad asks for and the sound of that move, or the present entry if it asks for
// nothing.
static int wanted_entry(const _tag_TK_BRF_SW *sw, int *sound) {
    constexpr int kEntries = kBrfWeaponsExit + 1;
    *sound = brf_pressed(PAD_LEFT | PAD_RIGHT) ? SE_CURSOR : SE_BACK;
    if (brf_pressed(PAD_CIRCLE))
        return sw->sel_num;
    if (brf_pressed(PAD_LEFT))
        return (sw->sel_num + kEntries - 1) % kEntries;
    if (brf_pressed(PAD_RIGHT))
        return (sw->sel_num + 1) % kEntries;
    return brf_pressed(PAD_CROSS) ? kBrfWeaponsExit : sw->sel_num;
}

// The chosen set's icon is orange. Icons are dark, but for one that is `lit`.
static void colour_icons(_tag_TK_BRF_SW *sw, int lit) {
    constexpr uint32_t kGrey = 0x80404040, kOrange = 0x80004080, kDarkOrange = 0x80002040;
    for (int i = 0; i < kBrfSets; i++)
        if (i == brf_work()->sel_weapon)
            TkSetColor1GT4(&sw->wp_icon[i], i == lit ? kOrange : kDarkOrange);
        else
            TkSetColor1GT4(&sw->wp_icon[i], i == lit ? kBrfAsPainted : kGrey);
}

static void on_exit(_tag_TK_BRF_SW *sw) {
    TkSetColor1GT4(&sw->exit_sign, brf_pulse(&sw->flash_counter));
    colour_icons(sw, sw->sel_flash_counter % 3 ? brf_work()->sel_weapon : kBrfWeaponsExit);
    if (sw->sel_flash_counter)
        sw->sel_flash_counter--;
    TkSetPosSizeGT4(&sw->cursor, kCursor.place.x, kCursor.place.y, 0, 0);
}

static void on_set(_tag_TK_BRF_SW *sw) {
    constexpr int kFlashFrames = 15;
    sw->sel_flash_counter = 0;
    if (brf_pressed(PAD_CIRCLE)) {
        brf_work()->sel_weapon = sw->sel_num;
        sw->sel_flash_counter = kFlashFrames;
    }
    colour_icons(sw, sw->sel_num);
    TkSetPosSizeGT4(&sw->cursor, kSets[sw->sel_num].cursor_x, kCursor.place.y, kCursor.place.w,
                    kCursor.place.h);
}

void TkUpdateSetupWeapons(_tag_TK_BRF_SW *sw) {
    int sound;
    if (const int entry = wanted_entry(sw, &sound); entry != sw->sel_num) {
        if (brf_work()->shutter_move)
            return;
        brf_sound(sound);
        sw->sel_num = entry;
    }
    if (sw->sel_num == kBrfWeaponsExit)
        on_exit(sw);
    else
        on_set(sw);
    for (int k = 0; k < kMeters; k++)
        brf_move(&sw->black_bar[k], cover(k, wep_par[shown_set(sw)][k]));
}

void TkAddSetupWeaponsForMain(_tag_TK_BRF_SW *sw) {
    const int set = shown_set(sw);
    brf_add(sw->wp_icon, sw->title, sw->sel_num == kBrfWeaponsExit ? sw->exit_sign : sw->cursor);
    brf_add(sw->ornament[0], sw->wp_waku, sw->guide_line[1]);
    brf_add(sw->name[set], sw->wp_graf[set], sw->black_bar, sw->data_meter, sw->data_item);
    brf_add(sw->back[0], sw->symbol, sw->guide_line[0], sw->ornament[1], sw->caption, sw->white, sw->back[1]);
    brf_add_frame_lines(sw);
}
