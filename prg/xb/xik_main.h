// The screens of the extra mode's briefing as a whole: their tree, the process that runs them, and what they
// load. The manager starts it all, and asks when the player has chosen.
//
//     xik_topmenu.cpp     the top menu
//       xik_mission.cpp     a side's missions, their outlines and the weather
//         xik_wzselect.cpp    that side's units
//       xik_record.cpp      records and rankings
#pragma once
#include "prg/cmn/cik_screen.h"

void xikExtraInit(); // loads the texture sets, waiting
void xikExtraStart();
void xikExtraMain(); // process function
int xikExtraCheck(); // 0 once a screen has finished the program
void xikExtraClose();
void xik_extraWorkInit();

// Steps that all screens have; the others are their own.
enum {
    STEP_ENTRY = 0,
    STEP_BACK = 27,    // it fades out, and returns to its parent
    STEP_FINISHED = 30 // it has set XbRtc
};
void xik_goBack(IK_TitleSEQUENCE_tag *seq, int frames); // to STEP_BACK
int xik_goingBack();                                    // what a screen returns in that step
bool xik_hasFadedOut();                                 // When it has, its sprites are gone too.

// Moves the cursor of a list up or down. Returns true when it has moved.
bool xik_moveCursor(int *cursor, int first, int last);

using SEQ_FUNC = int(IK_TitleSEQUENCE_tag *seq);
SEQ_FUNC xik_topMenu, xik_quirMission, xik_vorxMission, xik_quirWZSelect, xik_vorxWZSelect, xik_record;

extern IK_TitleSEQUENCE_tag *ikpXB_SEQNow;
extern int ikgXB_Weather; // of the mission that was confirmed last

// Each is 1 once the texture sets of that screen are loaded.
extern int ikgXB_wzQuirTEX_LoadOK, ikgXB_wzVorxTEX_LoadOK, ikgXB_recordTEX_LoadOK;
// These screens call this in every frame until it returns true. It ends all streams, and loads their sets
// once.
bool xik_hasLoaded(LOAD_ITEM *list, int *loaded);

// Upload one of the sets that are loaded at the start into texture area 0 or 1.
void xik_FbLoadXts(uint32_t area, uint32_t load_num);
