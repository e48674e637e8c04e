// Between the files of the AI, in the order of a pilot's frame.
#pragma once
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit/unit.h"

using AI_DATA = _tagGMYU_AIDATA;

// ---- ai.cpp ----

// The pilots have dice of their own, since the HUD seeds the C library's anew in every frame.
int GmAI_Roll(int sides);
inline bool GmAI_Chance(int percent) {
    return GmAI_Roll(100) < percent;
}
// The place of one of the weights, drawn by them; 0 when all are 0.
int GmAI_Draw(std::span<const uint8_t> weights);

// A key counts as pressed only after a frame in which it was up. False: it has to wait for that frame.
inline bool GmAI_Press(_CTRL_WZ *wz, uint64_t key) {
    if (wz->act.held & key)
        return false;
    wz->req |= key;
    return true;
}

// Level, from the machine to a point.
inline VECTOR GmAI_WayTo(const _CTRL_WZ *wz, const VECTOR &point) {
    return GmLevel(point - wz->wzparam.trans);
}
// The turn that would make it face a way.
inline float GmAI_Bearing(const _CTRL_WZ *wz, const VECTOR &way) {
    return GmTurnTo(wz->wzparam.rotate.y, GmHeading(way));
}

// ---- search.cpp ----

extern float GmAI_StageDepth; // how far pilots see

void GmAI_Search(AI_DATA &ai);
void GmAI_SearchTarget(AI_DATA &ai);
void GmAI_BaseActInBattle(AI_DATA &ai); // sets the battle type
bool GmAI_KnowsEnemy(const AI_DATA &ai);

bool GmAI_IsThere(const AI_TARGET &target);
// These three need a target that is there.
VECTOR GmAI_TargetPos(const AI_TARGET &target); // its middle
float GmAI_Distance(const _CTRL_WZ *wz, const AI_TARGET &target);
bool GmAI_Sees(const _CTRL_WZ *wz, const AI_TARGET &target);

// ---- steer.cpp ----

void GmAI_ResetTrails();
void GmAI_LayTrails();

// Whether the machine can go `length` along a level way of length 1.
bool GmAI_IsClear(const _CTRL_WZ *wz, const VECTOR &way, float length);
// Turn towards a way. A machine that is locked on faces its target whatever this says.
void GmAI_Face(_CTRL_WZ *wz, const VECTOR &way);
// One frame of the way to a goal, round or over what lies between. `pace` is the part of its running speed.
void GmAI_Travel(AI_DATA &ai, const VECTOR &goal, float pace = 1);
// The same to its target, on that one's trail while it is out of sight.
void GmAI_Pursue(AI_DATA &ai);
// Fly level along `move` for as long as the thrusters stay under this heat.
void GmAI_Hurry(_CTRL_WZ *wz, int64_t heat);
// A friend of the player steps out from between him and what he has locked on.
void GmAI_LeaveLineFree(_CTRL_WZ *wz);
void GmAI_BaseAct(AI_DATA &ai);

// ---- fight.cpp ----

const AI_MOVE &GmAI_MoveBand(const AI_DATA &ai);
// The unit is locked on the pilot's target, and sees it.
bool GmAI_HasSight(const AI_DATA &ai);

void GmAI_BattleMove(AI_DATA &ai);
void GmAI_ChooseAttack(AI_DATA &ai);
void GmAI_BeginAttack(AI_DATA &ai, AI_ATTACK attack);
// These two come last, and may overrule the movement.
void GmAI_BattleAttack(AI_DATA &ai);
void GmAI_BattleDeffence(AI_DATA &ai);

// ---- team.cpp ----

void GmAI_ResetTeams();
void GmAI_WatchOthers(AI_DATA &ai);
// Ends an order that is done with. True: one still runs, and has set the movement and the attack.
bool GmAI_FollowOrders(AI_DATA &ai);
