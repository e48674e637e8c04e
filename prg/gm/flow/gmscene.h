// The cut-scene player. A scene is a dummy model whose pattern moves the camera, carries props and fires
// effects, and machines of the battle that play motions made for it. It changes nothing of the battle's
// state.
#pragma once
#include "prg/gm/stages/def/scene.h"

// Its processes, which do nothing between scenes.
void GmInitEventManager();
void GmCloseEventManager();

// Loading: a start, and then a step in every frame until that gives 0. The disc has to be idle.
void GmStartEventDataLoad(const SCENE &scene);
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
