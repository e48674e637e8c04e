// The continue screen. The picture darkens and a count runs from 9 to 0; if the player lets it run out, the
// game is over. Its words and digits are models that hang before the camera.
#include "disc/files.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>
#include <cstdlib>

namespace {

constexpr uint32_t kLayer = 22, kId = kProcAlsoPaused | 0x05190000;

// The models, in the order of their files: the ten digits, and these two.
enum { MODEL_CONTINUE = 10, MODEL_GAME_OVER, kModels };
static_assert(FILE_CNTNO00_PX3 + int{MODEL_GAME_OVER} == FILE_GAMEOVER_PX3);

// In frames. The last is counted on a little beyond the fade, so that it has surely ended.
constexpr int kDarkening = 63, kEachNumber = 31, kGameOverShown = 31, kFade = 60, kFading = 64;
constexpr uint32_t kDark = 0x40;
// Whoever dies fighting may still be hammering at his keys as the count begins. That is no answer, so after a
// press in the dark it takes half a second until one counts.
constexpr int kHandsOff = int(kFramesPerSecond) / 2;

struct _TK_FINAL {
    int step;
    _TK_FINAL_STATE state;
    int counter; // Frames in this state, or of this number.
    int deaf;    // Frames until a press counts.
    int continue_num;
    TK_G4 filter;
    _paxPx3OBJ *model[kModels];
} Final;

void enter(_TK_FINAL_STATE state) {
    Final.state = state;
    Final.counter = 0;
}

void TkInitFinalDecision() {
    TkInitRect(&Final.filter, kTkScreen, kTkBlack);
    for (int i = 0; i < kModels; i++) {
        const auto image = uint32_t(reinterpret_cast<uintptr_t>(GmStageFile(uint32_t(FILE_CNTNO00_PX3 + i))));
        paxPx3MappingModel(image, nullptr);
        _paxPx3OBJ *const model = Final.model[i] = paxPx3CreateObjs(image, 1, 1);
        if (!model)
            continue;
        paxPx3InitObj(model, 0, i < MODEL_CONTINUE ? kPx3Shown | kPx3Translucent : kPx3Shown);
        model->pPrm->trans = i == MODEL_CONTINUE    ? VECTOR{0, -5, 100, 1}
                             : i == MODEL_GAME_OVER ? VECTOR{0, 0, 100, 1}
                                                    : VECTOR{0, 6, 70, 1};
    }
}

// Starts a fade of the whole screen, and lets `set` choose its kind's own numbers.
template <class WORK, class F> void fade_out(int kind, F set) {
    if (_paxFadeCTRL *const ctrl = paxWinAutoFadeOut(nullptr, kind, 0, kFade, 0, 0))
        set(*reinterpret_cast<WORK *>(ctrl));
}

// Bits of the fades' `flg`.
constexpr uint32_t kTrailAndSpin = 0x6, kPiecesDontTurn = 0x2, kRowsSway = 0x1, kColumnsSway = 0x2;

void fade_out_somehow() {
    switch (std::rand() % 6) {
    case 0:
        return fade_out<_paxFadeSMALL>(kFadeSmall,
                                       [](auto &f) { f.flg = kTrailAndSpin, f.rot_z_spd = 1.5f; });
    case 1:
        return fade_out<_paxFadeBOMB>(kFadeBomb, [](auto &) {});
    case 2:
        return fade_out<_paxFadeKURU>(kFadeKuru1, [](auto &f) { f.r = f.g = f.b = 0, f.pow = .55f; });
    case 3:
        return fade_out<_paxFadeRASTER>(
            kFadeRaster, [](auto &f) { f.flg = kColumnsSway, f.cycle = 1.5f, f.pow[1] = .5f; });
    case 4:
        return fade_out<_paxFadeRASTER>(kFadeRaster, [](auto &f) { f.flg = kRowsSway, f.pow[0] = .5f; });
    default:
        fade_out<_paxFadeBOMB>(kFadeBomb, [](auto &f) { f.flg = kPiecesDontTurn; });
        return fade_out<_paxFadeSMALL>(kFadeSmall, [](auto &f) { f.flg = kTrailAndSpin; });
    }
}

void count_down() {
    const uint32_t pressed = Final.deaf ? 0 : paxPad[0].trig;
    if (pressed & (PAD_START | PAD_CIRCLE))
        Final.state = FINAL_CONTINUE;
    else if (pressed & PAD_CROSS)
        Final.counter = kEachNumber;
    if (Final.counter < kEachNumber)
        return;
    // KEPT: a press in the very frame in which the last number ends comes too late.
    Final.counter = 0;
    if (Final.continue_num > 0)
        Final.continue_num--;
    else
        enter(FINAL_RAN_OUT);
}

void TkUpdateFinalDecision() {
    const uint32_t darkness = Final.state == FINAL_DARKENING ? uint32_t(Final.counter) : kDark;
    TkSetColor1G4(&Final.filter, TkAlpha(kTkBlack, darkness));
    Final.counter++;
    Final.deaf = Final.state == FINAL_DARKENING && paxPad[0].trig ? kHandsOff : std::max(Final.deaf - 1, 0);
    switch (Final.state) {
    case FINAL_DARKENING:
        if (Final.counter == kDarkening)
            enter(FINAL_COUNTING);
        break;
    case FINAL_COUNTING:
        count_down();
        break;
    case FINAL_RAN_OUT:
        if (Final.counter == kGameOverShown) {
            fade_out_somehow();
            enter(FINAL_FADING);
        }
        break;
    case FINAL_FADING:
        if (Final.counter == kFading)
            enter(FINAL_GAME_OVER);
        break;
    case FINAL_GAME_OVER:
        paxWinAutoFadeIn(nullptr, kFadeKuru2, 0, 0);
        [[fallthrough]];
    default:
        enter(FINAL_IDLE);
    }
}

void add_model(int number, float scale = 1) {
    _paxPx3OBJ *const model = Final.model[number];
    if (!model)
        return;
    model->pPrm->scale = {scale, scale, scale, 1};
    paxPx3Bind(&paxCam[paxWinGetCamera(paxWinGetPointer(kHudWindow))].coord, model);
    paxCrdUpdate(model->pCrd);
    paxPx3Add(model, 1);
}

void TkAddFinalDecision() {
    paxPriPlane(kHudPlane);
    paxPx3Plane(kHudPlane);
    if (Final.state == FINAL_COUNTING) {
        add_model(Final.continue_num, 1 - .02f * float(Final.counter));
        add_model(MODEL_CONTINUE);
    } else if (Final.state == FINAL_RAN_OUT || Final.state == FINAL_FADING) {
        add_model(MODEL_GAME_OVER);
    }
    TkAddG4(&Final.filter);
}

void TkReleaseFinalDecision() {
    for (_paxPx3OBJ *&model : Final.model) {
        if (model)
            paxPx3Release(model);
        model = nullptr;
    }
}

void TkFinalDecisionMain() {
    if (Final.step == TK_STEP_INIT) {
        TkInitFinalDecision();
        Final.step = TK_STEP_RUN;
    } else if (Final.state != FINAL_IDLE) {
        TkUpdateFinalDecision();
        TkAddFinalDecision();
    }
}

} // namespace

void GmTkInitFinalDecision() {
    Final = {};
    Final.state = FINAL_IDLE;
    CmnAddProc(kLayer, kId, "TkFinalDecisionMain", TkFinalDecisionMain, 0);
}

void GmTkCloseFinalDecision() {
    TkReleaseFinalDecision();
    CmnDelProc(1, kLayer, kId);
}

void TkFinalOn() {
    enter(FINAL_DARKENING);
    Final.continue_num = 9;
    Final.deaf = 0;
}

int TkReturnDecision() {
    return Final.state;
}
