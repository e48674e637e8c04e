// Where the parts of the engine are started, reset and closed, in their order.
#pragma once

// Once the stage's files are loaded; and when the stage ends.
void initUser();
void closeUser();

// Before and after every cut-scene: bullets, effects and interference are cleared away.
void resetSection();
// The field and the machines make way for a cut-scene, and come back after it.
void enterScene();
void leaveScene();
