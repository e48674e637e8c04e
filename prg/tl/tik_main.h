// The title program's screens as a whole: the process that runs them (tik_tree.h), what they load, and what
// they have in common. The manager starts it all, and asks when the player has chosen a game.
//
// A screen's steps, as far as it has them: 0 to 12 its pictures come, 19 the player is at it, 28 and 29 it
// fades out and returns.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_screen.h"
#include "prg/cmn/csave.h"

void tikTitleInit(); // loads the texture sets, waiting
void tikTitleStart();
void tikTitleMain(); // process function
int tikTitleCheck(); // 0 once a game has been chosen
void tikTitleClose();
void tik_titleWorkInit();

extern IK_TitleSEQUENCE_tag *ikpSEQNow;
extern int ikgGalleryTEX_LoadOK; // the gallery's own sets are there
constexpr int kTopMenuEnd = 35;  // the top menu's step once a game has been chosen

// Upload one of the sets that are loaded at the start into texture area 0 (409,600 bytes) or 1 (512,000).
void tik_FbLoadXts(uint32_t area, uint32_t load_num);

// The gallery's three screens load their sets when the first of them opens. Returns 1 when they are there,
// and 0 when the screen has to try again in the next frame.
int tik_T_galleryTextureLoad();
void tik_FbLoadGalleryXts(uint32_t area, uint32_t load_num);

// Play a film of the disc. The frames stand still meanwhile; START ends it.
int tik_moviePlay(uint32_t movie_file_id);

// Screens end with these two steps. The function returns SEQ_BACK when the screen is dark and its sprites and
// model are released.
constexpr int kFadeStep = 28, kLeaveStep = 29;
int tik_fadeAndLeave(IK_TitleSEQUENCE_tag *seq);

// Menus call it in every frame: their music begins when nothing else plays.
void tik_menuMusic();
