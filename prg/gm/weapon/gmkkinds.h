// The weapons' kinds of effect, by file. GmkLinkWeapons hands them to the effect runtime.
#pragma once
#include "prg/gm/effect/gmkeff.h"

MK_DISPATCHER mkEffBeamRifle, mkEffValcan, mkEffMissile, mkEffBazooka, mkEffMachineGun; // gmktrail.cpp
MK_DISPATCHER mkEffValcanMzl, mkEffMachineGunMzl, mkEffMslBazMzl, mkEffBeamRifleMzl,
    mkEffCartridge;                                                                        // gmkmuzzle.cpp
MK_DISPATCHER GmkBulletHit;                                                                // gmkflash.cpp
MK_DISPATCHER mkEffBmrHit, mkEffMachineGunHit, mkEffMslBazHit, mkEffValcanHit, mkEffSpark; // gmkhit.cpp
MK_DISPATCHER mkEffBeamSaber, mkEffHeatWeapon, mkEffArmAttack, mkEffTackle, mkEffSaberHit; // gmkmelee.cpp
MK_DISPATCHER mkEffTavHmr, mkEffEmberLash;                                                 // gmkchain.cpp
MK_DISPATCHER mkEffCracker, mkEffGrenade, mkEffChainMine;                                  // gmkthrown.cpp
MK_DISPATCHER mkEffLightning, mkEffBorvuSpark, mkEffBlind;                                 // gmkshock.cpp
