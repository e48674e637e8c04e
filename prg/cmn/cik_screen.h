// Screens made of sprites, as the title program and the briefing of the extra mode have them: a tree of
// screens, of which one runs, and a pool of textured quads, each with a function that draws it in every
// frame.
//
// A program keeps the current screen in a pointer and lets tik_runSequence move it on once a frame; then
// tik_sprite3DExecute draws. Sprites carry names, several can share one, and screens release them by name.
#pragma once
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cik_texinfo.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_pri.h"
#include <cstdint>

// ---- screens ----

// What a screen's function returns: one of these, or the index of the child to go to.
enum { SEQ_STAY = -1, SEQ_BACK = -2 };

struct IK_TitleSEQUENCE_tag {
    // Zero when the screen is entered from its parent, and kept while a child runs: a screen that goes to a
    // child first stores the step at which it wants to go on.
    int localStep = 0;
    uint32_t localTime = 0, startTime = 0; // of the entry, or a child's return; then the screen's own
    int selectChildNumber = 0, selectLocalNumber = 0; // cursors

    int (*menuFunc)(IK_TitleSEQUENCE_tag *seq) = nullptr;
    IK_TitleSEQUENCE_tag *parentMenu = nullptr;
    int maxChildNumber = 0; // the last child's index
    IK_TitleSEQUENCE_tag *const *childMenuTable = nullptr;
};

// Run the current screen for a frame. Gives the one that runs from the next frame on.
IK_TitleSEQUENCE_tag *tik_runSequence(IK_TitleSEQUENCE_tag *seq);

void tik_startSequence(IK_TitleSEQUENCE_tag *seq); // the first screen, as if it had been entered

// The clock of all screens: vertical blanks.
uint32_t tik_getSystemTime();

// On the first pad, directions repeat.
void tik_setPadRepeat();
// PAD_UP or PAD_DOWN in a list whose rows are `first` to `last`: true when the cursor has moved, which is
// heard. A new press leads round the list's ends, a held button doesn't.
bool tik_moveCursor(uint32_t button, int *cursor, int first, int last);

// ---- sound ----

inline void tik_sound(int number) { // of cik_number.h
    CikSE_on2(number, 0, nullptr, nullptr);
}
inline int CikVOICE_allend(int flag, int /* time */) {
    return CikSDStream_allend(flag);
}
inline int CikVOICE_check(int number) {
    return CikSDStream_check(number);
}

// ---- fades of the whole screen ----

inline void tik_fadeIn(int frames) {
    paxWinAutoFadeIn(nullptr, kFadeColor, 0, frames);
}
inline void tik_fadeOut(int frames) {
    paxWinAutoFadeOut(nullptr, kFadeColor, 0, frames, 0, 0);
}
inline bool tik_isFadingIn() {
    return paxWinGetAutoFadeInStatus(nullptr) != 0;
}
inline bool tik_isFadingOut() {
    return paxWinGetAutoFadeOutStatus(nullptr) != 0;
}

// ---- textures ----

// Upload a set into a texture area, in place of what is there. `list` has loaded its file, which stays.
void tik_FbLoadXts_2(const LOAD_ITEM *list, uint32_t area, uint32_t load_num);

// Load a list that only some screens need, once: 1 when it is there. The disc can't serve a stream at the
// same time, so this first ends all of them and gives 0: the screen tries again in its next frame.
int tik_afterTextureLoad(LOAD_ITEM *list, int *loaded);

// ---- sprites ----

// Flip-books. IK_AnimationCONTROL_tag::flag.
enum { ANIME_RUNNING = 2, ANIME_ENDED = 4 };
struct IK_AnimationPARTS_tag {
    int texNumber; // -1 ends the list
    float x, y, z; // from the sprite's place
    int interval;  // vertical blanks
};
struct IK_AnimationCONTROL_tag {
    int8_t flag;
    uint32_t startTime; // of the part
    int partNumber;
    int8_t partCounter; // 1, or -1 to go backwards
    const IK_AnimationPARTS_tag *parts;
};

// IK_Sprite3D_tag::status: drawn while bit 0x2 is set.
enum { SPRITE_SHOWN = 2, SPRITE_RELEASED = 4 };
// IK_Sprite3D_tag::nextStep.
enum { EFFECT_ENDED = 2, EFFECT_RUNNING = 4 };

struct IK_Sprite3D_tag {
    int8_t flag; // 1 in use
    char id[11];
    int status;
    _paxPriGT4 *prim; // packet i of the pool belongs to sprite i
    float x, y, z, w, h;
    IK_AnimationCONTROL_tag *anime;
    float tst0[4], tst1[4], tst2[4], tst3[4]; // what effects move to: texture coordinates (s, t),
    _paxCVECTOR tc0, tc1, tc2, tc3;           // and colours, of which they use alpha
    int iw_a, iw_b, iw_c;
    float fw_a, fw_b;
    int8_t nextStep;
    void (*func)(IK_Sprite3D_tag *spr);
};
using SPRITE_FUNC = void(IK_Sprite3D_tag *spr);

constexpr int kSprites = 512;
extern IK_Sprite3D_tag ikstSprite3D[kSprites];
extern _paxPriGT4 *ikpGT4Top;

// ---- what a sprite's function can be ----

SPRITE_FUNC tik_func_NormalDrawGT4;
// Alphas go to those of tc0 to tc3, by iw_a a frame; then the sprite stays, with EFFECT_ENDED.
SPRITE_FUNC tik_func_AlphaStepGT4;
// A window moves over the picture, to tst0 to tst3, by fw_a a frame; then alphas go on by iw_a, unless it is
// 0.
SPRITE_FUNC tik_func_RectGradeGT4;
// A pulse between the alphas of tc0 and tc1, by iw_b and iw_c a frame, that holds 10 frames at each.
SPRITE_FUNC tik_func_BtnSelectGT4;

// ---- the pool ----

// Once in a program, with its picture table; the packets go with tik_closeSprite3D.
void tik_initSprite3D(const IK_TextureINFO_tag *table);
void tik_closeSprite3D();
void tik_sprite3DExecute(); // draws into window 0

// A sprite of a picture of the table, at its place. tcc, tfx and abr as in the synthesizer's registers. Null
// when all are in use, as from the functions below.
IK_Sprite3D_tag *tik_setTextureSprite3D(const char *id, int tex_num, int tcc = 1, int tfx = 0,
                                        uint64_t abr = 0, SPRITE_FUNC *func = tik_func_NormalDrawGT4);
// The same, on its way from one alpha to another by `step` a frame.
IK_Sprite3D_tag *tik_setFadingSprite3D(const char *id, int tex_num, int from, int to, int step);
void tik_fadeSprite3D(IK_Sprite3D_tag *spr, int from, int to, int step);
// Of the picture's size, in another place.
IK_Sprite3D_tag *tik_placeSprite3D(const char *id, int tex_num, float x, float y);
// One colour at all corners; 0x80 leaves the picture as it is.
void tik_tintSprite3D(IK_Sprite3D_tag *spr, uint8_t level);
IK_Sprite3D_tag *tik_getSprite3D();
void tik_setInfoSprite3D(IK_Sprite3D_tag *spr, float x, float y, float z, float w, float h,
                         SPRITE_FUNC *func);
// Of a packet: its corners, and its texture coordinates.
void tik_setXYZGT4(_paxPriGT4 *prim, float x, float y, float z, float w, float h);
void tik_setSTGT4(_paxPriGT4 *prim, float s0, float t0, float s1, float t1, float s2, float t2, float s3,
                  float t3);

// By name: the first, or all. Names that no sprite has are fine.
IK_Sprite3D_tag *tik_searchSprite3D(const char *id);
void tik_releaseSprite3D(const char *id);
int tik_releaseSprite3Ds(const char *id);
int tik_core_releaseSprite3D(IK_Sprite3D_tag *spr);
void tik_allReleaseSprite3D();

// ---- for sprites' functions ----

// A step towards `aim`, and not beyond it.
int tik_core_PlusMinus(int value, int plus, int aim);
float tik_core_fPlusMinus(float value, float plus, float aim);
int tik_core_Animation(IK_Sprite3D_tag *spr); // 0 when the flip-book ends
