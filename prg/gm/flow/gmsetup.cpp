#include "prg/gm/flow/gmsetup.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmevent.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/flow/gmscene.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/unit/unit.h"
#include "prg/gm/weapon/gmkweapon.h"

void initUser() {
    // Effects and weapons.
    GmkLinkWeapons();
    GmInitMuku();

    // The field and its units.
    GmIshInit(GmStage->field, GmFieldFiles());
    giLoadUnit(GmStage->field_units);

    // The machines and the camera.
    GmInitWz();
    GmInitCamera();

    // The mission, which creates the machines.
    GmInitGameEvent();

    // The display and its screens.
    GmTkInitIndicator();
    GmTkInitPause();
    GmTkInitFinalDecision();
    GmPaxInitProcess();
    ish_hooks.area_changed = TkRenewalLine;

    // Cut-scenes.
    GmInitEventManager();

    // Automatic sounds.
    GmIkInitAutoSE();
}

void closeUser() {
    // Automatic sounds.
    GmIkCloseAutoSE();

    // Cut-scenes.
    GmCloseEventManager();

    // The display and its screens.
    GmTkCloseFinalDecision();
    GmTkClosePause();
    GmTkCloseIndicator();
    GmPaxCloseProcess();

    // The mission.
    GmCloseGameEvent();

    // The machines and the camera.
    GmCloseCamera();
    GmCloseWz();

    // The field and its units.
    giDelObjectAll();
    GmIshClose();

    // Effects and weapons.
    GmCloseMuku();
}

void resetSection() {
    // Effects and weapons.
    GmkResetEffect();
    GmkResetBullet();
    GmkResetCutIn();

    // The display.
    GmPaxResetQorel();
}

void enterScene() {
    // The field.
    giInitBeforeEvent();

    // Effects.
    GmkEffBeforeEvent();

    // Automatic sounds. The mission has silenced them, and only those that are forgotten begin again.
    GikAutoSE_allkill();
}

void leaveScene() {
    // The field.
    giInitAfterEvent();

    // Effects.
    GmkEffAfterEvent();
}
