// What the source files of the memory-card dialogs share. Their callers need only cik_mcard.h.
#pragma once
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/cik_mctex.h"
#include "prg/cmn/pax_pri.h"
#include "prg/ima/mmr/mmr.h"

// The values of IK_MCEnv_tag::process.
enum { MC_NONE, MC_SAVE, MC_LOAD, MC_AUTOSAVE, MC_AUTOLOAD };

struct IK_MCEnv_tag {
    _paxPriGT4 *pGT4Top; // a packet for every sprite
    uint32_t drawPlaneNumber;
    int process, procStep;
    int keySelect; // 0 yes, 1 no
    uint32_t timeCount;
    int8_t endStatus;
    char id[8];
};
extern IK_MCEnv_tag ikstMCEnv;

struct IK_MCSprite3D_tag {
    int8_t flag; // 1 in use
    char id[8];
    _paxPriGT4 *prim;
};
constexpr int kMCSprites = 32;
extern IK_MCSprite3D_tag ikstMCSprite3D[kMCSprites];
extern MMR_SAVE_INFO ikstIconSys;

int _ik_mcSave(IK_MCEnv_tag *env);
int _ik_mcLoad(IK_MCEnv_tag *env);
int _ik_mcAutoSave(IK_MCEnv_tag *env);
int _ik_mcAutoLoad(IK_MCEnv_tag *env);

int _ik_mcAllReleaseSprite3D();
IK_MCSprite3D_tag *_ik_mcGetSprite3D();
// Makes a sprite with the picture and place of this entry of the message table. Returns null when all sprites
// are in use.
IK_MCSprite3D_tag *_ik_mcSetTextureSprite3D(const char *name, int index);
void _ik_mcSetXYZGT4(_paxPriGT4 *prim, float x, float y, float z, float w, float h);
IK_MCSprite3D_tag *_ik_mcSearchSprite3D(const char *name);
int _ik_mcReleaseSprite3D(const char *name); // 0 when there is none
void _ik_core_mcReleaseSprite3D(IK_MCSprite3D_tag *sprite);
void _ik_mcSprite3DDraw();

// Shows a message as one sprite for each of its pieces. They are called `name`, and the same with B and C
// added.
void _ik_mcShow(const char *name, MC_MESSAGE message);
int _ik_mcReleaseWindow(); // Removes the words, and leaves the sheet behind them.
int _ik_mcNoTouchMessage();
int _ik_mcCardCheckMessage();
int _ik_mcNoCardMessage();

// Each returns 1 when the player has pressed what the dialog waits for. YesNo also moves the cursor; its
// arguments are the pictures of YES when chosen and when not, and the same for NO.
int _ik_mcKeyYesNo(IK_MCEnv_tag *env, int yes, int yesB, int no, int noB);
int _ik_mcKeyWait();
int _ik_mcSkipKeyWait();
