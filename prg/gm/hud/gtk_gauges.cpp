// The gauges of life and boost, the battle's clock, and the compass tape.
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>

// Life and boost
// --------------

// The stretch of the life bar between two shares of it. The bar is wider below than above.
constexpr float kLifeTop = 163, kLifeBottom = 172;
static TK_CORNERS life_bar(float from, float to) {
    return {{{-82 + kLifeTop * from, 195},
             {-82 + kLifeTop * to, 195},
             {-86 + kLifeBottom * from, 202},
             {-86 + kLifeBottom * to, 202}}};
}

void TkInitLife(_TK_LIFE *lf) {
    TkInitPiece(&lf->waku, tk::kLifeFrame);
    TkInitPiece(&lf->bur_waku, tk::kBoostFrame);
    TkInitQuad(&lf->lost, TkAlpha(kTkBlack, 0x58));
    TkInitQuad(&lf->zanzou, TkRgba(0, 0, 0x80, 0x40));
    for (TK_G4F *bar : {&lf->meter, &lf->burner, &lf->over})
        TkInitG4F(bar, kTkDrawn);
    constexpr uint32_t top = TkAlpha(kTkRed, 0x60), bottom = TkAlpha(kTkRed, 0x20);
    TkSetColor4G4F(&lf->over, std::array{top, top, bottom, bottom}.data());
}

// The bar is full while the boosters are cold, and sinks as they heat up.
static void update_boost(_TK_LIFE *lf) {
    const _INFO_INDICATOR &info = InfoIndicator;
    constexpr float kLeft = 172, kRight = 168;
    const float cold = TkFilled(info.vernier_max - info.vernier, info.vernier_max);
    TkSetCorners(&lf->burner,
                 {{{-234, 86 - kLeft * cold}, {-228, 84 - kRight * cold}, {-234, 86}, {-228, 84}}});

    const float beyond =
        TkFilled(info.vernier - info.vernier_overheat, info.vernier_max - info.vernier_overheat);
    const uint32_t top = info.vernier < info.vernier_overheat
                             ? TkAlpha(kTkYellow, 0x60)
                             : TkRgba(0, 0xFF - uint32_t(255 * beyond), 0xFF, 0x60);
    constexpr uint32_t bottom = TkRgba(0, 0, 0xFF, 0x60);
    TkSetColor4G4F(&lf->burner, std::array{top, top, bottom, bottom}.data());

    const float zone = TkFilled(info.vernier_overheat, info.vernier_max);
    TkSetCorners(&lf->over,
                 {{{-234, -87}, {-228, -84}, {-234, -87 + kLeft * zone}, {-228, -84 + kRight * zone}}});
}

void TkUpdateLife(_TK_LIFE *lf) {
    if (InfoIndicator.lifemax == 0)
        return;
    const float life = TkFilled(InfoIndicator.life, InfoIndicator.lifemax);
    TkSetCorners(&lf->meter, life_bar(0, life));
    const auto green = uint32_t(250 * life);
    const uint32_t left = TkAlpha(kTkRed, 0x40), right = TkRgba(0xFF - green, green, 0, 0x40);
    TkSetColor4G4F(&lf->meter, std::array{left, right, left, right}.data());

    // The afterimage shrinks by half a pixel a frame.
    lf->ichi = std::max(lf->ichi - .5f / kLifeTop, life);
    TkSetCorners(&lf->zanzou, life_bar(life, lf->ichi));
    TkSetCorners(&lf->lost, life_bar(life, 1));
    update_boost(lf);
}

void TkAddLife(_TK_LIFE *lf) {
    for (TK_G4F *bar : {&lf->lost, &lf->meter, &lf->zanzou, &lf->over, &lf->burner})
        TkAddG4F(bar);
    TkAddGT4(&lf->bur_waku);
    TkAddGT4(&lf->waku);
}

// The clock
// ---------

void TkInitTimer(_TK_TIMER *timer) {
    TkInitNumber(&timer->minute, 99, kFontSmall, {159, 192, 8, 11});
    TkInitNumber(&timer->second, 59, kFontSmall, {180, 192, 8, 11});
    TkInitNumber(&timer->milli_sec, 99, kFontSmall, {201, 192, 8, 11});
    TkInitPiece(&timer->colon1, tk::kColon);
    TkInitPiece(&timer->colon2, tk::kColon.shifted(21, 0));
}

void TkUpdateTimer(_TK_TIMER *timer) {
    int m, s, ml;
    TkFrameToTime(GmBattleTimeCnt, &m, &s, &ml);
    TkSetCounter(&timer->minute, m);
    TkSetCounter(&timer->second, s);
    TkSetCounter(&timer->milli_sec, ml);
}

void TkAddTimer(_TK_TIMER *timer) {
    for (TK_COUNTER *counter : {&timer->minute, &timer->second, &timer->milli_sec})
        TkAddCounter(counter);
    TkAddGT4(&timer->colon1);
    TkAddGT4(&timer->colon2);
}

// The compass
// -----------

// The first mask covers the tape, the second opens its window, and the last uncovers everything again.
void TkInitDirection(_TK_DIRECTION *di) {
    for (int i = 0; i < 4; i++)
        TkInitPiece(&di->d[i], tk::compass_tape(i), kTkStrong);
    TkInitPiece(&di->back, tk::kCompassFrame);

    constexpr TK_CORNERS kBand = TkRectangle({kTkScreen.x, -205, kTkScreen.w, 22});
    for (int i = 0; i < 3; i++)
        TkInitMask(&di->hide[i], i == 0 ? kMaskNear : kMaskFar);
    TkSetCorners(&di->hide[0], kBand);
    TkSetCorners(&di->hide[1], {{{-113, -203}, {113, -203}, {-104, -184}, {104, -184}}});
    TkSetCorners(&di->hide[2], kBand);
}

// The tape moves by a pixel for each degree. A quarter that leaves at one end comes back at the other.
void TkUpdateDirection(_TK_DIRECTION *di) {
    constexpr int kLeftEnd = -190;
    // Missions begin at whole degrees, where the tape would tremble with the camera's slightest sway.
    constexpr float kSway = .01f;
    const float degrees = std::fmod(InfoIndicator.camang.y / kOneDegree, 360.f);
    const int yaw = int(degrees + std::copysign(kSway, degrees));
    for (int i = 0; i < 4; i++) {
        const int x = (90 * i - yaw - kLeftEnd + 360) % 360 + kLeftEnd;
        TkPlace(&di->d[i], tk::kCompassTape.at, {float(x), 0});
    }
}

void TkAddDirection(_TK_DIRECTION *di) {
    TkAddG4F(&di->hide[0]);
    TkAddG4F(&di->hide[1]);
    TkAddGT4(&di->back);
    TkAddSprites(di->d);
    TkAddG4F(&di->hide[2]);
}
