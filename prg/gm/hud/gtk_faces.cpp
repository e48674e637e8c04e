// The radio's two windows. They show the speaker of whatever voice is playing, whoever has started it, with
// as much noise as there is interference.
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/gm/hud/gtk_radio.h"
#include <algorithm>
#include <cstdlib>

namespace {

// Places in tk::kFaces, counted from 1. Each face is followed by its tense twin.
enum {
    NOBODY,
    ZUD,
    WOX = 3,
    BEK = 5,
    TIQ_FLYING = 7,
    TIQ = 9,
    QIB = 11,
    YOV = 13,
    YIG = 15,
    DUI = 17,
    ZIF = 19
};
constexpr int tense(int face) {
    return face + 1;
}

// The voices from `first` to `last` show these faces, on the left and on the right.
struct _TK_COMM_PAIR {
    int first, last;
    int face_no[2];
};

// clang-format off
constexpr _TK_COMM_PAIR pair[] = {
    {129, 130, {tense(TIQ)}},         {132, 132, {tense(TIQ)}},         {147, 147, {TIQ}},
    {148, 150, {tense(TIQ)}},         {151, 151, {tense(TIQ), tense(BEK)}}, {152, 153, {tense(TIQ)}},
    {157, 160, {tense(TIQ)}},         {162, 162, {tense(BEK), tense(ZUD)}}, {168, 168, {BEK, tense(TIQ)}},
    {170, 170, {tense(BEK)}},         {184, 184, {tense(TIQ)}},         {185, 185, {tense(ZUD)}},
    {190, 191, {tense(TIQ)}},         {192, 192, {tense(QIB)}},         {199, 199, {tense(QIB)}},
    {201, 201, {tense(QIB)}},         {203, 203, {QIB}},                {204, 209, {tense(QIB)}},
    {210, 210, {tense(ZUD)}},         {212, 212, {tense(QIB)}},         {224, 234, {tense(YOV)}},
    {235, 236, {YOV}},                {237, 252, {tense(YOV)}},         {253, 253, {YOV}},
    {254, 254, {tense(YOV)}},         {255, 263, {tense(YIG)}},         {264, 264, {YIG}},
    {265, 265, {tense(YIG)}},         {266, 268, {YIG}},                {269, 272, {tense(YIG)}},
    {273, 274, {YIG}},                {275, 281, {tense(YIG)}},         {282, 282, {YIG}},
    {283, 286, {DUI}},                {287, 288, {tense(DUI)}},         {289, 289, {DUI}},
    {290, 295, {ZIF}},                {296, 297, {tense(ZIF)}},         {298, 298, {ZIF}},
    {300, 300, {tense(ZUD)}},         {301, 302, {ZUD}},                {303, 304, {tense(ZUD)}},
    {305, 305, {ZUD}},                {306, 307, {tense(ZUD)}},         {308, 308, {ZUD}},
    {309, 310, {tense(ZUD)}},         {311, 311, {ZUD}},                {312, 313, {tense(ZUD)}},
    {314, 314, {ZUD}},                {315, 322, {tense(ZUD)}},         {323, 323, {ZUD}},
    {324, 325, {tense(ZUD)}},         {326, 326, {ZUD}},                {327, 329, {tense(ZUD)}},
    {330, 332, {ZUD}},                {333, 333, {tense(WOX)}},         {334, 335, {WOX}},
    {336, 337, {tense(WOX)}},         {338, 338, {WOX}},                {339, 340, {tense(WOX)}},
    {341, 341, {WOX}},                {342, 343, {tense(WOX)}},         {344, 344, {WOX}},
    {345, 346, {tense(WOX)}},         {347, 347, {WOX}},                {348, 349, {tense(WOX)}},
    {350, 350, {WOX}},                {351, 354, {tense(WOX)}},         {355, 356, {WOX}},
    {357, 357, {tense(WOX)}},         {358, 359, {WOX}},                {360, 360, {tense(WOX)}},
    {361, 365, {WOX}},                {366, 367, {BEK}},                {368, 369, {tense(BEK)}},
    {370, 373, {tense(TIQ_FLYING)}},  {374, 374, {TIQ_FLYING}},         {375, 378, {tense(TIQ_FLYING)}},
    {379, 380, {TIQ_FLYING}},         {381, 396, {tense(TIQ)}},         {397, 397, {TIQ}},
    {398, 400, {tense(TIQ)}},         {401, 416, {tense(QIB)}},         {417, 417, {QIB}},
    {418, 420, {tense(QIB)}},
};
// clang-format on

constexpr int kVoiceChannel = 1;
constexpr float kTop = -210, kWide = 64;
constexpr int kHigh = 73, kStrips = 6, kNoiseLines = 10;

const _TK_COMM_PAIR *TkSeachFace(int voice) {
    const auto row = std::ranges::lower_bound(pair, voice, {}, &_TK_COMM_PAIR::last);
    return row != std::end(pair) && row->first <= voice ? row : nullptr;
}

void TkSetFaceGraphic(_TK_COMM_DATA *window, int face_no) {
    window->prev_face_no = face_no;
    TkSetTexGT4(&window->face, tk::kFaces[face_no - 1]);
    for (TK_GT4 &strip : window->distort)
        TkSetTexGT4(&strip, tk::kFaces[face_no - 1]);
}

// Without a row both windows close.
void TkSetCommWindow(_TK_COMMUNICATION *cm, const _TK_COMM_PAIR *row) {
    for (int i = 0; i < 2; i++) {
        _TK_COMM_DATA *const window = &cm->data[i];
        const int face_no = row ? row->face_no[i] : NOBODY;
        window->win_on = face_no != NOBODY;
        if (window->win_on && face_no != window->prev_face_no)
            TkSetFaceGraphic(window, face_no);
    }
}

void TkCommunicationObserver(_TK_COMMUNICATION *cm) {
    const int voice = CikVOICE_getplay(kVoiceChannel);
    const _TK_COMM_PAIR *const row = TkSeachFace(voice);
    TkSetCommWindow(cm, row);
    if (row && voice != cm->prev_voice_no)
        CikSE_on2(SE_RADIO, int(reinterpret_cast<uintptr_t>(cm)), nullptr, nullptr);
    cm->prev_voice_no = voice;
}

// The face is drawn twice, faintly: whole, and as strips that the interference can tear sideways.
bool TkInitCommData(_TK_COMM_DATA *window, bool left) {
    constexpr uint32_t kFaint = TkAlpha(kTkSolid, 0x30);
    const auto init = [&](TK_GT4 *sprite, float y, float h) {
        TkInitGT4(sprite, kTkDrawn, tk::kFaces[0]);
        TkPlace(sprite, {window->x, y, kWide, h});
        TkSetColor1GT4(sprite, kFaint);
    };
    window->x = left ? -214 : 152;
    init(&window->face, kTop, kHigh);
    for (int i = 0; i < kStrips; i++) {
        constexpr float kStripHigh = float(kHigh) / kStrips;
        init(&window->distort[i], kTop + kStripHigh * float(i), kStripHigh);
        TkSetSTGT4(&window->distort[i], 0, 1, float(2 + 10 * i) / 64, float(11 + 10 * i) / 64);
    }
    TkInitPiece(&window->basis, tk::kFaceBasis);
    if (const TK_RECT &r = tk::kFaceBasis.at; !left)
        TkPlace(&window->basis, {-r.x, r.y, -r.w, r.h});

    if (!TkMakeLines(&window->noise_w, 1, TkAlpha(kTkWhite, 0x30)) ||
        !TkMakeLines(&window->noise_b, kNoiseLines, kTkBlack))
        return false;
    constexpr uint64_t kBrightens = 0x49; // Adds to what is there its own colour times the line's alpha.
    window->noise_w.line->abr = kBrightens;
    return true;
}

void TkUpdateCommData(_TK_COMM_DATA *window) {
    if (!window->win_on)
        return;
    const int power = GmPaxGetQorel(InfoIndicator.pos_own.x, InfoIndicator.pos_own.z);
    const auto across = [&](TK_LINES *lines, int i, int row) {
        TkSetLine(lines, i, {window->x, kTop + float(row)}, {window->x + kWide, kTop + float(row)});
    };
    across(&window->noise_w, 0, GmModeFrameCnt % kHigh);
    for (int i = 0; i < kNoiseLines; i++) {
        const bool shown = i < power / 10;
        across(&window->noise_b, i, shown ? std::rand() % kHigh : 0);
        window->noise_b.line[i].c0.a = window->noise_b.line[i].c1.a = shown ? 0x20 : 0;
    }

    // Neighbouring strips share an edge, so the picture bends, by up to a fifth of its width.
    float shift[kStrips + 1] = {};
    if (std::rand() % 200 < power)
        for (float &edge : shift)
            edge = .001f * float(std::rand() % 400 - 200) * .01f * float(power);
    constexpr float kStripWide = 65.f / 64;
    for (int i = 0; i < kStrips; i++)
        if (_paxPriGT4 *const grf = window->distort[i].grf) {
            grf->s1 = (grf->s0 = shift[i]) + kStripWide;
            grf->s3 = (grf->s2 = shift[i + 1]) + kStripWide;
        }
}

void TkAddCommData(_TK_COMM_DATA *window) {
    if (!window->win_on)
        return;
    TkAddGT4(&window->basis);
    TkAddGT4(&window->face);
    TkAddSprites(window->distort);
    TkAddLines(&window->noise_b);
    TkAddLines(&window->noise_w);
}

} // namespace

void TkInitCommunication(_TK_COMMUNICATION *cm) {
    cm->init_flag = TkInitCommData(&cm->data[0], true) && TkInitCommData(&cm->data[1], false);
}

void TkUpdateCommunication(_TK_COMMUNICATION *cm) {
    if (!cm->init_flag)
        return;
    TkCommunicationBase();
    TkCommunicationObserver(cm);
    for (_TK_COMM_DATA &window : cm->data)
        TkUpdateCommData(&window);
}

void TkAddCommunication(_TK_COMMUNICATION *cm) {
    for (_TK_COMM_DATA &window : cm->data)
        TkAddCommData(&window);
}

void TkReleaseCommunication(_TK_COMMUNICATION *cm) {
    cm->init_flag = 0;
    for (_TK_COMM_DATA &window : cm->data) {
        window.win_on = false;
        TkReleaseLines(&window.noise_w);
        TkReleaseLines(&window.noise_b);
    }
}
