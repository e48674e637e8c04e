// The briefing's main menu: four entries, and a window that tells about the highlighted one. What an entry
// does is btk_briefing.cpp's matter.
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"
#include <algorithm>
#include <iterator>
#include <numbers>

using namespace brf_menu;

constexpr int kPlate = 3, kLight = 4; // of `menu`
constexpr float kPi = std::numbers::pi_v<float>;

constexpr BRF_PLACE kLines[] = {
    {-256, -163, 512, 0}, {-256, -162, 512, 0}, {-256, -159, 512, 0},
    {-256, -158, 512, 0}, {-208, -155, 0, 338}, {-207, -155, 0, 338},
};

void TkInitBrfMainMenu(_tag_TK_BRF_MM *mm, uint32_t flg, int belong) {
    mm->sel_max = BRF_ENTRIES;
    mm->sel_num = BRF_DECISION;
    mm->flash_counter = 0;
    mm->slide_counter = 0;

    for (size_t i = 0; i < std::size(kEntries); i++)
        brf_sprite(&mm->menu[i], flg, kEntries[i].row(1, 2));
    brf_sprite(&mm->menu[kPlate], flg, kLaunch);
    brf_sprite(&mm->menu[kLight], flg, kLaunchLight);
    for (size_t i = 0; i < std::size(kScrews); i++) {
        mm->screw_ang[i] = kPi / 4;
        brf_sprite(&mm->screw[i], flg & ~kPriNearest, kScrews[i]);
    }
    brf_sprite(&mm->ya[0], flg, kArrowDown);
    brf_sprite(&mm->ya[1], flg, kArrowUp);

    brf_sprite(&mm->brf_caption, flg, kMapCaption);
    brf_sprite(&mm->win_message, flg, kMessages[BRF_ORDERS]);
    brf_sprite(&mm->win_message_mb, flg, orders(*BfBuild));
    brf_sprite(&mm->win_caption, flg, kHeadings[BRF_WEAPONS]);
    brf_sprite(&mm->win_graf, flg, window_picture(*BfBuild, BRF_ORDERS));
    brf_sprite(&mm->win_waku, flg, kWindow);
    brf_sprite(&mm->plan, flg, kPlan);
    brf_sprite(&mm->plan_map, flg, window_picture(*BfBuild, BRF_ORDERS));

    brf_sprite(&mm->caption, flg, kCaption);
    for (size_t i = 0; i < std::size(kOrnaments); i++)
        brf_sprite(&mm->ornament[i], flg, kOrnaments[i]);
    TkInitGT4(&mm->symbol, flg, kSymbol.key);
    TkSetColor1GT4(&mm->symbol, kBrfAsPainted);
    if (belong == 0)
        brf_show(&mm->symbol, kSymbol);
    brf_init_bands(mm->white, &mm->back[0], flg);
    brf_quad(&mm->back[1], flg, {-256, -157, 48, 341}, kBrfNight);
    mm->line = brf_lines(flg, kLines, std::size(kLines));
}

// A press goes round the column's ends, a held button stops there.
static void move_cursor(_tag_TK_BRF_MM *mm) {
    const auto way = [](uint32_t buttons) { return buttons & PAD_UP ? -1 : buttons & PAD_DOWN ? 1 : 0; };
    const int to = way(paxPad[0].trig) ? (mm->sel_num + way(paxPad[0].trig) + mm->sel_max) % mm->sel_max
                                       : std::clamp(mm->sel_num + way(paxPad[0].rep), 0, mm->sel_max - 1);
    if (to != mm->sel_num)
        brf_sound(SE_CURSOR);
    mm->sel_num = to;
}

static void bounce_arrows(_tag_TK_BRF_MM *mm) {
    constexpr float kWay = 10, kNone = 0;
    static const struct {
        float down, up; // the y from which they start
    } kArrows[BRF_ENTRIES] = {{-47, kNone}, {27, -31}, {101, 43}, {kNone, 113}};

    mm->slide_counter = mm->slide_counter < kWay ? mm->slide_counter + 1 : 0;
    const auto place = [](TK_GT4 *arrow, const BRF_PLACE &at, float y, float slide) {
        const float shown = y != kNone;
        TkSetPosSizeGT4(arrow, at.x, y + slide, at.w * shown, at.h * shown);
    };
    place(&mm->ya[0], kArrowDown.place, kArrows[mm->sel_num].down, mm->slide_counter);
    place(&mm->ya[1], kArrowUp.place, kArrows[mm->sel_num].up, -mm->slide_counter);
}

// Two screws stand beside each entry, and one beside the last.
static void turn_screws(_tag_TK_BRF_MM *mm) {
    constexpr float kStep = kPi / 15;
    for (int i = 0; i < std::ssize(kScrews); i++)
        if (float &ang = mm->screw_ang[i]; i / 2 == mm->sel_num)
            ang = ang + kStep < 2 * kPi ? ang + kStep : kStep;
}

void TkUpdateBrfMainMenu(_tag_TK_BRF_MM *mm) {
    if (!brf_work()->shutter_move)
        move_cursor(mm);
    const int entry = mm->sel_num;
    for (int i = 0; i < std::ssize(kEntries); i++)
        brf_show(&mm->menu[i], kEntries[i].row(i == entry ? 0 : 1, 2));
    bounce_arrows(mm);
    turn_screws(mm);

    if (entry == BRF_DECISION) {
        TkSetColor1GT4(&mm->menu[kLight], brf_pulse(&mm->flash_counter));
        return;
    }
    constexpr int kRising = 16; // where the pulse will set in
    TkSetColor1GT4(&mm->menu[kLight], kBrfUnseen);
    mm->flash_counter = kRising;
    brf_show(&mm->win_caption, kHeadings[entry]);
    brf_show(&mm->win_message, kMessages[entry]);
    brf_show(&mm->win_graf, window_picture(*BfBuild, entry));
}

void TkAddBrfMainMenuForNear(_tag_TK_BRF_MM *mm) {
    for (size_t i = 0; i < std::size(kScrews); i++)
        TkRollAddGT4(&mm->screw[i], mm->screw_ang[i]);
    brf_add(mm->menu[0], mm->menu[1], mm->menu[2], mm->menu[kLight], mm->menu[kPlate], mm->ya, mm->caption);
    if (mm->sel_num == BRF_ORDERS)
        brf_add(mm->brf_caption, mm->win_message_mb);
    if (mm->sel_num != BRF_DECISION)
        brf_add(mm->win_message, mm->win_caption, mm->win_graf, mm->win_waku);
    brf_add(mm->plan_map, mm->plan, mm->symbol);
    paxPriAdd(mm->line, std::size(kLines));
    brf_add(mm->ornament[0], mm->ornament[2], mm->back, mm->white, mm->ornament[1]);
}
