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

// A screen's function returns one of these, or the index of the child to go to.
enum { SEQ_STAY = -1, SEQ_BACK = -2 };

struct IK_TitleSEQUENCE_tag {
    // This is zero when the screen is entered from its parent, and is kept while a child runs. So a screen
    // that goes to a child first stores the step at which it wants to go on.
    int localStep = 0;
    // Both are set on entry and when a child returns; after that the screen may use them as it likes.
    uint32_t localTime = 0, startTime = 0;
    int selectChildNumber = 0, selectLocalNumber = 0; // cursors

    int (*menuFunc)(IK_TitleSEQUENCE_tag *seq) = nullptr;
    IK_TitleSEQUENCE_tag *parentMenu = nullptr;
    int maxChildNumber = 0; // the last child's index
    IK_TitleSEQUENCE_tag *const *childMenuTable = nullptr;
};

// Runs the current screen for a frame. Returns the one that runs from the next frame on.
IK_TitleSEQUENCE_tag *tik_runSequence(IK_TitleSEQUENCE_tag *seq);

void tik_startSequence(IK_TitleSEQUENCE_tag *seq); // Enters the first screen.

// Returns the time of all screens, in vertical blanks.
uint32_t tik_getSystemTime();

// Makes the direction buttons of the first pad repeat while they are held.
void tik_setPadRepeat();
// Moves the cursor of a list, whose rows are `first` to `last`, by PAD_UP or PAD_DOWN. When it has moved, a
// sound is played and true returned. A new press wraps round the list's ends, a held button doesn't.
bool tik_moveCursor(uint32_t button, int *cursor, int first, int last);

// ---- sound ----

inline void tik_sound(int number) { // The numbers are those of cik_number.h.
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

// Uploads a texture set into an area, in place of what is there. `list` must have loaded its file, which
// stays in memory.
void tik_FbLoadXts_2(const LOAD_ITEM *list, uint32_t area, uint32_t load_num);

// Loads a list that only some screens need, once, and returns 1 when it is there. The disc can't serve a
// stream at the same time, so this first ends all streams and returns 0; the screen then tries again in its
// next frame.
int tik_afterTextureLoad(LOAD_ITEM *list, int *loaded);

// ---- sprites ----

// A flip-book shows pictures in turn. These are the bits of its IK_AnimationCONTROL_tag::flag.
enum { ANIME_RUNNING = 2, ANIME_ENDED = 4 };
struct IK_AnimationPARTS_tag {
    int texNumber; // -1 ends the list
    float x, y, z; // from the sprite's place
    int interval;  // vertical blanks
};
struct IK_AnimationCONTROL_tag {
    int8_t flag;
    uint32_t startTime; // when the present picture began
    int partNumber;
    int8_t partCounter; // 1, or -1 to go backwards
    const IK_AnimationPARTS_tag *parts;
};

// The bits of IK_Sprite3D_tag::status. A sprite is drawn while SPRITE_SHOWN is set.
enum { SPRITE_SHOWN = 2, SPRITE_RELEASED = 4 };
// The values of IK_Sprite3D_tag::nextStep.
enum { EFFECT_ENDED = 2, EFFECT_RUNNING = 4 };

struct IK_Sprite3D_tag {
    int8_t flag; // 1 in use
    char id[11];
    int status;
    _paxPriGT4 *prim; // packet i of the pool belongs to sprite i
    float x, y, z, w, h;
    IK_AnimationCONTROL_tag *anime;
    float tst0[4], tst1[4], tst2[4], tst3[4]; // the texture coordinates (s, t) that effects move to
    _paxCVECTOR tc0, tc1, tc2, tc3;           // the colours whose alphas effects move to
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
// Moves the alphas to those of tc0 to tc3, by iw_a a frame. Then the sprite stays as it is, with
// EFFECT_ENDED.
SPRITE_FUNC tik_func_AlphaStepGT4;
// Moves the part of the picture that is shown to tst0 to tst3, by fw_a a frame. After that it moves the
// alphas by iw_a, unless that is 0.
SPRITE_FUNC tik_func_RectGradeGT4;
// Pulses between the alphas of tc0 and tc1, by iw_b and iw_c a frame, and holds each for 10 frames.
SPRITE_FUNC tik_func_BtnSelectGT4;

// ---- the pool ----

// A program calls this once, with its picture table. tik_closeSprite3D frees the packets.
void tik_initSprite3D(const IK_TextureINFO_tag *table);
void tik_closeSprite3D();
void tik_sprite3DExecute(); // draws into window 0

// Makes a sprite that shows a picture of the table at its place. tcc, tfx and abr are as in the synthesizer's
// registers. Like the functions below, it returns null when all sprites are in use.
IK_Sprite3D_tag *tik_setTextureSprite3D(const char *id, int tex_num, int tcc = 1, int tfx = 0,
                                        uint64_t abr = 0, SPRITE_FUNC *func = tik_func_NormalDrawGT4);
void tik_show(const char *id, Pieces pieces); // each at its place
// Makes a sprite that fades from one alpha to another by `step` a frame.
IK_Sprite3D_tag *tik_setFadingSprite3D(const char *id, int tex_num, int from, int to, int step);
void tik_fadeSprite3D(IK_Sprite3D_tag *spr, int from, int to, int step);
// Makes a sprite of the picture's size in another place.
IK_Sprite3D_tag *tik_placeSprite3D(const char *id, int tex_num, float x, float y);
// Gives all corners one grey level; 0x80 leaves the picture as it is.
void tik_tintSprite3D(IK_Sprite3D_tag *spr, uint8_t level);
IK_Sprite3D_tag *tik_getSprite3D();
void tik_setInfoSprite3D(IK_Sprite3D_tag *spr, float x, float y, float z, float w, float h,
                         SPRITE_FUNC *func);
// These set a packet's corners and its texture coordinates.
void tik_setXYZGT4(_paxPriGT4 *prim, float x, float y, float z, float w, float h);
void tik_setSTGT4(_paxPriGT4 *prim, float s0, float t0, float s1, float t1, float s2, float t2, float s3,
                  float t3);

// These act on the first sprite of a name, or on all of them. A name that no sprite has is no error.
IK_Sprite3D_tag *tik_searchSprite3D(const char *id);
void tik_releaseSprite3D(const char *id);
int tik_releaseSprite3Ds(const char *id);
int tik_core_releaseSprite3D(IK_Sprite3D_tag *spr);
void tik_allReleaseSprite3D();

// ---- for sprites' functions ----

// Returns `value` moved a step towards `aim`, and not beyond it.
int tik_core_PlusMinus(int value, int plus, int aim);
float tik_core_fPlusMinus(float value, float plus, float aim);
int tik_core_Animation(IK_Sprite3D_tag *spr); // 0 when the flip-book ends
