// The cut-scene player. A scene is a dummy model whose pattern moves the camera, carries props and fires
// effects, and machines of the battle that play motions made for it. It changes nothing of the battle's
// state.
#pragma once
#include "prg/gm/stages/def/scene.h"

// Its processes, which do nothing between scenes.
void GmInitEventManager();
void GmCloseEventManager();

// Loading: a start while something else is still shown, during which CmnFrameListLoad or CmnBlankListLoad
// goes on with the scene's files. Its textures take the place of those shown, so they wait for the check,
// which is called in every frame until it gives 0.
void GmStartEventDataLoad(const SCENE &scene);
bool GmNearlyLoaded(); // The running list has only files left that come in while the screen fades.
int GmEndChkEventDataLoad();

// The loaded scene's sound. The check gives -1 until it is heard, or has turned out not to play.
void GmStartEventStream();
int GmRunChkEventStream();
void GmStopEventStream();

void GmStartEvent();
int CmnEvDmyCheckPatternEnd();
void GmStopEvent();

// For the dummy's pattern: camera 0 sits on one of its joints, or looks at one. -1 when there is no such
// joint.
int CmnEvDmySetCameraSuper(uint32_t no);
int CmnEvDmySetCameraTarget(uint32_t no);
int CmnEvDmyReleaseCameraTarget();
