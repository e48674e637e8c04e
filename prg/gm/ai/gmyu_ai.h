// The pilots of all machines but the player's. They fly as the player does, through the unit's request word,
// stick and turn, and are bound by heat, reloads and unfinished actions in the same way.
//
//     ai.cpp      the process, the records, the mission's orders
//     search.cpp  who is known, who is the target, how hard it is fought
//     steer.cpp   posts, routes, formations, and the way round what is in between
//     fight.cpp   moving in a fight, attacking, defending
//     team.cpp    support, assault, the attack of three, pilots that watch one another
#pragma once
#include "prg/gm/ai_work.h"
#include "prg/gm/stages/def/mission.h"
#include <span>

// The process (layer 14) works only while the battle runs.
void GmAI_Init();
void GmAI_Close();
void GmAI_Control();

// ---- A pilot's orders, given in this order ----

// Clear the slot's record. A pilot without a character does nothing.
void GmAI_SetPattern(int slot);
void GmAI_SetTypeParam(int slot, const WZCHAR *character);

// The base behaviour: to defend the place where it stands; to walk a route, which must outlive the order; to
// keep a place beside a leader. A `parent` of AI_FIRST_TARGET is the first entry of the field's target list,
// and the offset doesn't turn with that one.
void GmAI_SetDeffenceBattle(int slot, float radius);
void GmAI_SetRouteMove(int slot, std::span<const POINT> points);
void GmAI_SetFormation(int slot, int parent, POINT offset);

void GmAI_SetStageWZPattern(int slot, const AI_PRESET *preset);

// ---- Orders in the battle ----

// Run in and use the blade, until one blow has landed.
void GmAI_Assult(int slot, int target);

// Name three pilots, first to last in their file; and send them at a target.
void GmAI_SetupTVY(int first, int second, int third);
void GmAI_TriVolleyAttack(int target);

// The wingman of slot 1 or 2 attacks what the player has locked, if it can. It answers in
// GmAI_IndicatorStatus.
void GmAI_RequestSupportAttack(int wingman);
