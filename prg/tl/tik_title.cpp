// The title: at the first start it loads the player's game from the card; then the maker's film, a film of
// the game, and the title builds up to its music. Films go on in turn while nobody presses START, and
// whenever the top menu is left backwards.
#include "prg/tl/tik_title.h"
#include "disc/files.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tree.h"
#include <initializer_list>
#include <string>

enum {
    BEGIN = 0,
    CARD = 2, // the first start's automatic load
    CARD_RUNS = 3,
    CARD_CLOSES = 4,
    MAKER_WAITS = 5, // for the disc
    MAKER = 6,
    FILM_WAITS = 8,
    FILM = 9,
    LOAD = 10,
    MARK_COMES = 11, // on black
    MARK = 12,
    FLASH_ENDS = 13,
    NOTICE = 14,
    GROUND = 15,
    PROMPT = 16,
    ALL_AT_ONCE = 17,
    WAIT = 19,
    TO_MENU = 23,
    TO_FILM = 31,
};

// The films in turn. Once the campaign has been cleared, the other opening takes its place in the third.
static uint32_t films[] = {FILE_OP_PSS, FILE_DEMO01_PSS, FILE_OP_PSS, FILE_DEMO02_PSS};
static int film;

static void play_film() {
    if (CmnSaveData->story.flg & STORY_COMPLETED)
        films[2] = FILE_IF_OP_PSS;
    tik_moviePlay(films[film]);
    film = (film + 1) % 4;
}

// ---- sprites ----

namespace {
// The pieces after the first have a letter behind the id: "logo", "logoB".
struct Picture {
    const char *id;
    Pieces pieces;
};
} // namespace
constexpr Picture kNotice{"copy", kTitleNotice}, kPrompt{"press", kTitlePrompt};
constexpr Picture kTitle[] = {
    {"logo", kTitleMark}, {"back00", kTitleTop}, {"back01", kTitleMiddle}, {"bcopy", kTitleFoot}};

// Makes a sprite of each piece.
static void each(const Picture &picture, auto make) {
    for (const int texture : picture.pieces.all()) {
        const int part = texture - picture.pieces.first;
        const char letter[] = {char(part ? 'A' + part : 0), 0};
        make((std::string(picture.id) + letter).c_str(), texture);
    }
}
static void show(const Picture &picture) {
    each(picture, [](const char *id, int texture) {
        if (IK_Sprite3D_tag *spr = tik_setTextureSprite3D(id, texture))
            spr->nextStep = EFFECT_ENDED;
    });
}
static void fade_in(const Picture &picture, int step) {
    each(picture, [=](const char *id, int texture) { tik_setFadingSprite3D(id, texture, 0, 0x80, step); });
}

static bool has_ended(const char *id) {
    const IK_Sprite3D_tag *spr = tik_searchSprite3D(id);
    return spr && spr->nextStep == EFFECT_ENDED;
}

namespace {
// A window that moves over a picture.
struct Window {
    float s0, t0, s1, t1;
};
} // namespace
static IK_Sprite3D_tag *wipe(const char *id, int texture, const Window &from, const Window &to, float step) {
    IK_Sprite3D_tag *spr = tik_setTextureSprite3D(id, texture, 1, 0, 0, tik_func_RectGradeGT4);
    if (!spr)
        return nullptr;
    tik_setSTGT4(spr->prim, from.s0, from.t0, from.s1, from.t0, from.s0, from.t1, from.s1, from.t1);
    const float corners[4][2] = {{to.s0, to.t0}, {to.s1, to.t0}, {to.s0, to.t1}, {to.s1, to.t1}};
    float *const targets[] = {spr->tst0, spr->tst1, spr->tst2, spr->tst3};
    for (int i = 0; i < 4; i++)
        for (int k = 0; k < 2; k++)
            targets[i][k] = corners[i][k];
    spr->fw_a = step;
    return spr;
}

// Each half of the word mark grows out of a strip that sweeps across, and a soft strip runs in from each
// edge.
static void show_mark_coming() {
    static const struct {
        const char *id;
        float from0, from1, to0, to1;
        int direction;
        bool right; // whether the transparent edge is the right one
    } kStrips[] = {
        {"tlogoR1", 0.0625f, 0.125f, 0.5f, 1, 1, true},
        {"tlogoR2", 0, 0.0625f, 0.4375f, 0.5f, 1, false},
        {"tlogoL1", 0.875f, 0.9375f, 0, 0.5f, -1, false},
        {"tlogoL2", 0.9375f, 1, 0.5f, 0.5625f, -1, true},
    };
    for (const auto &s : kStrips) {
        IK_Sprite3D_tag *spr =
            wipe(s.id, kMarkOnBlack, {s.from0, 0, s.from1, 1}, {s.to0, 0, s.to1, 1}, float(s.direction) / 32);
        if (!spr)
            continue;
        spr->prim->flg &= ~kPriNearest;
        (s.right ? spr->prim->c1 : spr->prim->c0).a = 0;
        (s.right ? spr->prim->c3 : spr->prim->c2).a = 0;
    }
}

// Light passes through the prompt: one bright line runs down, another one up. Each is the edge where two soft
// bands meet.
static const struct {
    const char *id[2]; // on the left half and on the right one
    float from, to;    // the band's top
    bool bright_top;
} kLights[] = {
    {{"prsU1A", "prsU1B"}, 0.125f, 0.875f, true},
    {{"prsU2A", "prsU2B"}, 0, 0.75f, false},
    {{"prsD1A", "prsD1B"}, 0.75f, 0, false},
    {{"prsD2A", "prsD2B"}, 0.875f, 0.125f, true},
};

static void tik_titleScreen_tip01() {
    constexpr float kBand = 0.125f;
    for (const auto &light : kLights)
        for (int half = 0; half < 2; half++) {
            IK_Sprite3D_tag *spr =
                wipe(light.id[half], kTitleLight.first + half, {0, light.from, 1, light.from + kBand},
                     {0, light.to, 1, light.to + kBand}, (light.to > light.from ? 1 : -1) / 64.0f);
            if (!spr)
                continue;
            spr->prim->c0.a = spr->prim->c1.a = light.bright_top ? 0xFF : 0;
            spr->prim->c2.a = spr->prim->c3.a = light.bright_top ? 0 : 0xFF;
            spr->tc0.a = spr->tc1.a = spr->tc2.a = spr->tc3.a = 0;
            spr->iw_a = -20;
        }
}

// ---- steps ----

static void wait_for_start(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    if (!tik_searchSprite3D("prsU1A")) {
        tik_titleScreen_tip01();
    } else if (has_ended("prsU1A") && now - seq->localTime >= 120) {
        for (const auto &light : kLights)
            for (const char *id : light.id)
                tik_releaseSprite3D(id);
        seq->localTime = now;
    }
    if (paxPad[0].trig & PAD_START) {
        tik_sound(SE_DECIDE);
        tik_fadeOut(10);
        seq->localStep = TO_MENU;
    }
    if (!CikSDStream_check(-1) && now - seq->startTime >= 150) {
        tik_fadeOut(20);
        seq->localStep = TO_FILM;
    }
}

int tik_titleScreen(IK_TitleSEQUENCE_tag *seq) {
    const uint32_t now = tik_getSystemTime();
    const auto after = [&](uint32_t time) { return now - seq->localTime >= time; };
    int &step = seq->localStep;

    switch (step) {
    case BEGIN: {
        CikSetTimeCounter(&CmnVSyncCnt);
        const bool first = CmnGlobalData->flg & GLB_FIRST_START;
        CmnGlobalData->flg &= ~GLB_FIRST_START;
        film = first ? 0 : 2;
        step = first ? CARD : MAKER_WAITS;
        break;
    }
    case CARD:
        tik_FbLoadXts(0, FILE_SA_MC15_XTS);
        CikMCARD_open("normal", 1);
        CikMCARD_autoload();
        step = CARD_RUNS;
        break;
    case CARD_RUNS:
        CikMCARD_main();
        if (CikMCARD_check())
            step = CARD_CLOSES;
        break;
    case CARD_CLOSES:
        CikMCARD_close();
        step = MAKER_WAITS;
        break;
    case MAKER_WAITS:
        CikSDStream_allend(1);
        if (!CikSDStream_check(-1))
            step = MAKER;
        break;
    case MAKER:
        tik_moviePlay(FILE_LOGO_PSS);
        step = FILM_WAITS;
        break;
    case FILM_WAITS: // the options may have come from the card
        front_sound(CmnSaveData->system);
        CikSDStream_allend(1);
        if (!CikSDStream_check(-1))
            step = FILM;
        break;
    case FILM:
        play_film();
        tik_fadeIn(0);
        step = LOAD;
        break;
    case LOAD:
        tik_FbLoadXts(1, FILE_SALOGO15_XTS);
        CikSDStream_allend(0);
        paxWinAlpha(paxWinGetPointer(0), 0, kUsualBlend);
        step = MARK_COMES;
        break;
    case MARK_COMES:
        if (CikSDStream_check(-1))
            break;
        CikSDStream_start(MUSIC_TITLE, 0);
        show_mark_coming();
        seq->localTime = now;
        step = MARK;
        break;
    case MARK:
        if (!after(50))
            break;
        for (const char *id : {"tlogoR1", "tlogoR2", "tlogoL1", "tlogoL2"})
            tik_releaseSprite3D(id);
        tik_setTextureSprite3D("tlogo1", kMarkOnBlack);
        tik_setFadingSprite3D("tlogo2", kMarkFlash.first, 0, 0xFF, 50);
        tik_setFadingSprite3D("tlogo2B", kMarkFlash.last, 0, 0xFF, 50);
        step = FLASH_ENDS;
        break;
    case FLASH_ENDS:
        if (!has_ended("tlogo2"))
            break;
        for (const char *id : {"tlogo2", "tlogo2B"})
            if (IK_Sprite3D_tag *spr = tik_searchSprite3D(id))
                tik_fadeSprite3D(spr, 0xFF, 0, -5);
        seq->localTime = now;
        step = NOTICE;
        break;
    case NOTICE:
        if (!after(60))
            break;
        fade_in(kNotice, 5);
        seq->localTime = now;
        step = GROUND;
        break;
    case GROUND:
        if (!after(30))
            break;
        for (const Picture &picture : kTitle)
            fade_in(picture, 2);
        step = PROMPT;
        break;
    case PROMPT:
        if (!has_ended("logo"))
            break;
        fade_in(kPrompt, 4);
        tik_titleScreen_tip01();
        seq->localTime = seq->startTime = now;
        step = WAIT;
        break;
    case ALL_AT_ONCE:
        tik_allReleaseSprite3D();
        show(kPrompt);
        for (const Picture &picture : kTitle)
            show(picture);
        seq->localTime = seq->startTime = now;
        step = WAIT;
        break;
    case WAIT:
        wait_for_start(seq, now);
        break;
    case TO_MENU:
        if (tik_isFadingOut())
            break;
        tik_allReleaseSprite3D();
        step = FILM_WAITS;
        return 0;
    case TO_FILM:
        if (tik_isFadingOut())
            break;
        tik_allReleaseSprite3D();
        seq->startTime = seq->localTime = now;
        step = FILM_WAITS;
        break;
    }

    if (step >= MARK && step != WAIT && step != TO_MENU && step != TO_FILM && paxPad[0].trig & PAD_START) {
        step = ALL_AT_ONCE;
        if (!CikSDStream_check(-1))
            CikSDStream_start(MUSIC_TITLE, 0);
    }
    return SEQ_STAY;
}
