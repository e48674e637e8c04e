// The radio's two windows. They show the speaker of whatever voice is playing, whoever has started it, with
// as much noise as there is interference.
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/gm/hud/gtk_radio.h"
#include "prg/gm/stages/voices.h"
#include <algorithm>
#include <array>
#include <random>

namespace {

// The picture's own dice: a voice also speaks during a pause, and the battle's dice mustn't notice.
std::minstd_rand noise;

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

// What voices.inc says of a line: who speaks, and how.
namespace face_of {
constexpr int control = NOBODY, crew = NOBODY, ace = NOBODY, enemy = NOBODY, diver = NOBODY,
              on_board = NOBODY, zud_says = ZUD, wox_says = WOX, bek = BEK, tiq_flying = TIQ_FLYING,
              tiq = TIQ, qib = QIB, yov = YOV, yig = YIG, dui = DUI, zif = ZIF;
}
enum { UNSEEN = 0, CALM = 0, TENSE = 1 };

// What a voice shows, on the left and on the right, and what it says.
struct _TK_COMM_PAIR {
    int voice;
    int face_no[2];
    const char *speaker, *words;
};
constexpr auto pair = [] {
    auto rows = std::to_array<_TK_COMM_PAIR>({
#define LINE(stream, speaker, name, mood, priority, wait, words)                                             \
    {stream, {face_of::speaker + mood, NOBODY}, #speaker, words},
#include "prg/gm/voices.inc"
#undef LINE
    });
    const auto listens = [&](voices::Voice voice, int face) {
        std::ranges::find(rows, voice.stream, &_TK_COMM_PAIR::voice)->face_no[1] = face;
    };
    listens(voices::tiq::kBomberOverFence, tense(BEK));
    listens(voices::bek::kOnlyWater, tense(ZUD));
    listens(voices::bek::kLastGun, tense(TIQ));
    return rows;
}();

constexpr int kVoiceChannel = 1;
constexpr float kTop = -210, kWide = 64;
constexpr int kHigh = 73, kStrips = 6, kNoiseLines = 10;

const _TK_COMM_PAIR *TkSeachFace(int voice) {
    const auto row = std::ranges::find(pair, voice, &_TK_COMM_PAIR::voice);
    return row != pair.end() && row->face_no[0] != NOBODY ? &*row : nullptr;
}

// With --log, a battle can be read like a play.
void write_down(int voice) {
    const auto row = std::ranges::find(pair, voice, &_TK_COMM_PAIR::voice);
    const uint32_t seconds = GmBattleTimeCnt / kFramesPerSecond;
    if (row != pair.end())
        GmLog("%02u:%02u %s: %s", seconds / 60, seconds % 60, row->speaker, row->words);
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
    if (voice != cm->prev_voice_no)
        write_down(voice);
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
        across(&window->noise_b, i, shown ? int(noise()) % kHigh : 0);
        window->noise_b.line[i].c0.a = window->noise_b.line[i].c1.a = shown ? 0x20 : 0;
    }

    // Neighbouring strips share an edge, so the picture bends, by up to a fifth of its width.
    float shift[kStrips + 1] = {};
    if (int(noise()) % 200 < power)
        for (float &edge : shift)
            edge = .001f * float(int(noise()) % 400 - 200) * .01f * float(power);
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
