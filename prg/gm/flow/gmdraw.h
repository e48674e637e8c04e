// The display of a stage program: its four windows, and the loading screen.
#pragma once
#include "prg/gm/gmstate.h"
#include "prg/gm/stages/def/scene.h"

void GmInitDraw();
// Display mode and windows again, after a film and around a cut-scene. Lights and fog stay as they are.
void GmResetDrawEnv();

// The whole screen goes black in so many frames, and stays so until it is uncovered.
void GmCoverScreen(int frames);
void GmUncoverScreen(int frames);
// Only the HUD's window is drawn from now on, until the windows are reset.
void GmHideWorld();

// Loads the stage behind its title, and begins to load the scene that comes next, if there is one. It draws
// frames of its own, and leaves the screen covered. Returns false when no scene is to follow: there is none,
// or the player knows it and has pressed START.
bool initDataLoad(const SCENE *next, bool next_is_known);

// Whether START has just been pressed, with no other button held. That skips whatever is being shown.
bool GmSkipPressed();
