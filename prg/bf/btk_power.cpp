// The force comparison shows those who go into the stage in a row, and the name, arms and three meters of the
// one under the cursor.
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/csave.h"
#include "prg/cmn/pax_pad.h"
#include <cmath>
#include <iterator>

using namespace brf_power;

constexpr float kFull = 20;
static const struct {
    float power, speed, armor;
} unit_par[BRF_UNITS] = {
    {18, 18, 16}, // TAV
    {17, 15, 17}, // JOW
    {16, 8, 18},  // BUQ
    {20, 10, 20}, // carrier
    {15, 20, 15}, // jet
    {17, 20, 18}, // wing
    {13, 14, 13}, // ZN
    {17, 15, 17}, // Zud's JOW
    {17, 15, 17}, // Wox's
};

static BRF_PLACE cover(int meter, float value) {
    const BRF_PLACE &at = kMeters[meter].place;
    return brf_meter_cover({at.x, at.y, kMeterWide, kMeterHigh}, value, kFull);
}

static BRF_PICTURE mark(const _tag_TK_BRF_MP *mp, int slot) {
    const int unit = mp->wz_no[slot] == BRF_NOBODY ? BRF_TAV : mp->wz_no[slot];
    return kMark.from(kUnits[unit].mark).moved(kSlotsApart * slot, 0);
}

static float slot_x(int slot) {
    return kCursor.place.x + kSlotsApart * slot;
}

static void place_cursor(_tag_TK_BRF_MP *mp, float x) {
    const float way = x - slot_x(0);
    brf_show(&mp->cursor, kCursor.moved(way, 0));
    brf_move(&mp->lens, {kLens.x + way, kLens.y, kLens.w, kLens.h});
}

void TkInitMilitaryPower(_tag_TK_BRF_MP *mp, uint32_t flg) {
    constexpr uint32_t kCover = 0x50000000, kHalfAgain = 0x40808080;
    mp->move = 0;
    brf_init_frame(mp, flg, kFrame);
    brf_sprite(&mp->wz_waku, flg, kFrame.waku);
    brf_sprite(&mp->cursor, flg, kCursor);
    brf_quad(&mp->lens, flg, kLens, kHalfAgain);
    TkSetAlphaNoG4(&mp->lens, kTkBrighten);
    brf_sprite(&mp->arms_waku, flg, kArmsWaku);
    brf_sprite(&mp->arm_head, flg, kArmHead);
    for (int i = 0; i < std::ssize(kMeters); i++) {
        brf_sprite(&mp->data_item[i], flg, kItems[i]);
        brf_sprite(&mp->data_meter[i], flg, kMeters[i]);
        brf_quad(&mp->black_bar[i], flg, cover(i, 0), kCover);
    }
}

void TkInitMilitaryPowerForStages(_tag_TK_BRF_MP *mp, uint32_t flg) {
    mp->sel_max = BfBuild->units;
    mp->sel_num = 0;
    for (int slot = 0; slot < kBrfSlots; slot++) {
        const BRF_UNIT unit = slot < mp->sel_max ? BfBuild->roster[slot] : BRF_NOBODY;
        mp->wz_no[slot] = unit == BRF_JET && CmnGlobalData->flg & GLB_ALTERNATIVE ? BRF_WING : unit;
        brf_sprite(&mp->wz_mark[slot], flg, mark(mp, slot));
    }
    brf_sprite(&mp->name, flg, name(kUnits[BRF_TAV]));
}

void TkInitMilitaryPowerForWZ(_tag_TK_BRF_MP *mp, uint32_t flg) {
    const UNIT &unit = kUnits[BRF_TAV];
    for (int i = 0; i < kArms; i++)
        brf_sprite(&mp->arm_name[i], flg, arm(unit, unit.arm[i], i));
}

static void TkUpdateMilitaryPowerForWZ(_tag_TK_BRF_MP *mp, int wz_no) {
    const UNIT &unit = kUnits[wz_no];
    brf_show(&mp->name, name(unit));
    const int main_arm = BfBuild->weapon_setup ? brf_work()->sel_weapon : BfBuild->fixed_arm;
    for (int i = 0; i < kArms; i++)
        brf_show(&mp->arm_name[i], arm(unit, wz_no == BRF_TAV && i == 0 ? main_arm : unit.arm[i], i));
    brf_move(&mp->black_bar[0], cover(0, unit_par[wz_no].power));
    brf_move(&mp->black_bar[1], cover(1, unit_par[wz_no].speed));
    brf_move(&mp->black_bar[2], cover(2, unit_par[wz_no].armor));
}

static bool on_exit(const _tag_TK_BRF_MP *mp) {
    return mp->sel_num == mp->sel_max;
}

// The cursor slides from one unit to the next, and jumps to and from the exit.
static void go_to(_tag_TK_BRF_MP *mp, int entry, int sound) {
    if (brf_work()->shutter_move)
        return;
    brf_sound(sound);
    const bool from_exit = on_exit(mp);
    const int entries = mp->sel_max + 1;
    mp->sel_num = (entry + entries) % entries;
    mp->move = !from_exit && !on_exit(mp);
    mp->destination = slot_x(on_exit(mp) ? 0 : mp->sel_num);
    if (!mp->move)
        place_cursor(mp, mp->destination);
}

static void slide(_tag_TK_BRF_MP *mp) {
    constexpr float kStep = 16;
    const float way = mp->destination - mp->cursor.x;
    if (way == 0)
        mp->move = 0;
    else
        place_cursor(mp, mp->cursor.x + std::copysign(kStep, way));
}

static void rest(_tag_TK_BRF_MP *mp) {
    if (on_exit(mp)) {
        TkSetColor1GT4(&mp->exit_sign, brf_pulse(&mp->flash_counter));
        return;
    }
    // KEPT: from the third slot on, the mark goes a pixel further than the cursor.
    constexpr float kAside[kBrfSlots] = {3, 3, 4, 4, 4}, kDown = 3;
    const int slot = mp->sel_num;
    TkSetColor1GT4(&mp->exit_sign, kBrfUnseen);
    place_cursor(mp, slot_x(slot));
    brf_show(&mp->wz_mark[slot], mark(mp, slot).moved(kAside[slot], kDown));
}

void TkUpdateMilitaryPower(_tag_TK_BRF_MP *mp) {
    for (int slot = 0; slot < kBrfSlots; slot++)
        brf_show(&mp->wz_mark[slot], mark(mp, slot));
    if (mp->move)
        slide(mp);
    else if (brf_pressed(PAD_LEFT))
        go_to(mp, mp->sel_num - 1, SE_CURSOR);
    else if (brf_pressed(PAD_RIGHT))
        go_to(mp, mp->sel_num + 1, SE_CURSOR);
    else if (brf_pressed(PAD_CROSS) && !brf_pressed(PAD_CIRCLE) && !on_exit(mp))
        go_to(mp, mp->sel_max, SE_BACK);
    else
        rest(mp);
    if (!on_exit(mp))
        TkUpdateMilitaryPowerForWZ(mp, mp->wz_no[mp->sel_num]);
}

void TkAddMilitaryPowerForMain(_tag_TK_BRF_MP *mp) {
    brf_add(mp->title);
    if (on_exit(mp))
        brf_add(mp->exit_sign);
    else
        brf_add(mp->cursor, mp->lens);
    for (int slot = 0; slot < mp->sel_max; slot++)
        brf_add(mp->wz_mark[slot]);
    brf_add(mp->ornament[0], mp->wz_waku, mp->guide_line[1]);
    if (!mp->move && !on_exit(mp))
        brf_add(mp->name, mp->arm_name, mp->black_bar, mp->data_meter);
    brf_add(mp->arms_waku, mp->data_item, mp->arm_head);
    brf_add(mp->back[0], mp->symbol, mp->caption, mp->guide_line[0], mp->white, mp->ornament[1], mp->back[1]);
    brf_add_frame_lines(mp);
}
