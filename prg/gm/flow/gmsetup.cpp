#include "prg/gm/flow/gmsetup.h"
#include "prg/gm/flow/gmevent.h"
#include "prg/gm/flow/gmscene.h"
#include "prg/gm/unit/unit.h"
#include "prg/gm/weapon/gmkweapon.h"

void initUser() {
    // Effects and weapons.
    GmkLinkWeapons();

    // The field and its units.

    // The machines and the camera.
    GmInitWz();
    GmInitCamera();

    // The mission, which creates the machines.
    GmInitGameEvent();

    // The display and its screens.

    // Cut-scenes.
    GmInitEventManager();

    // Automatic sounds.
}

void closeUser() {
    // Automatic sounds.

    // Cut-scenes.
    GmCloseEventManager();

    // The display and its screens.

    // The mission.
    GmCloseGameEvent();

    // The machines and the camera.
    GmCloseCamera();
    GmCloseWz();

    // The field and its units.

    // Effects and weapons.
}

void resetSection() {
    // Effects and weapons.
    GmkResetBullet();

    // The display.
}

void enterScene() {
    // The field.

    // The machines and the camera.
}

void leaveScene() {
    // The field.

    // The machines and the camera.
}
