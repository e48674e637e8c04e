// The AI's process, a pilot's frame, and the orders that a mission gives at an entry.
#include "console/machine.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/ai/ai_core.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include <numeric>
#include <random>
#include <utility>

constexpr uint32_t kAiLayer = 14, kAiProc = 0x07010000;
constexpr float kUnseenBeforeDepth = 1000; // the last of the view is lost in the fog

static std::minstd_rand dice;

int GmAI_Roll(int sides) {
    return int(dice() / 8 % unsigned(sides));
}

int GmAI_Draw(std::span<const uint8_t> weights) {
    int left = GmAI_Roll(std::max(std::accumulate(weights.begin(), weights.end(), 0), 1));
    for (size_t i = 0; i < weights.size(); ++i)
        if ((left -= weights[i]) < 0)
            return int(i);
    return 0;
}

// ---- A frame ----

// Beyond the area's edge no blade can follow a pilot. So whoever comes from there stays on his route until he
// is in.
static bool comes_in(const AI_DATA &ai) {
    return ai.combo.base == AI_WALKS && !ai.wz->grav.cur_area;
}

static void fly(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    ++ai.frames;
    GmAI_Search(ai);
    GmAI_WatchOthers(ai);

    bool fights = GmAI_FollowOrders(ai);
    if (!fights) {
        GmAI_SearchTarget(ai);
        GmAI_BaseActInBattle(ai);
        fights = ai.combo.conduct != AI_AT_EASE;
        if (ai.combo.conduct >= AI_SALLIES && !comes_in(ai))
            GmAI_BattleMove(ai);
        else
            GmAI_BaseAct(ai);
        if (fights)
            GmAI_ChooseAttack(ai);
    }
    // To fire at an obstacle, it has to face that.
    fights = fights && !ai.steer.breach;
    ai.steer.breach -= ai.steer.breach > 0;
    wz->want_wz = fights ? ai.combo.target.slot : -1;
    wz->want_target = fights ? ai.combo.target.field : nullptr;
    if (fights)
        GmAI_BattleAttack(ai);
    else
        ai.battle.attack = AI_NO_ATTACK;
    GmAI_LeaveLineFree(wz);
    GmAI_BattleDeffence(ai);
    ai.battle.oldlife = wz->life;
}

void GmAI_Control() {
    for (AI_INDICATOR_STATUS &status : GmAI_IndicatorStatus)
        status.spt = SPT_NONE;
    const uint32_t calls = std::exchange(GmAI_SupportCall, 0);
    if (!(GmStageFlg & STG_BATTLE))
        return;
    GmAI_StageDepth = float(giGetEnvironment()->depth) - kUnseenBeforeDepth;
    GmAI_LayTrails();

    for (int slot = kFirstWingmanSlot; slot < kFirstWingmanSlot + kWingmanSlots; ++slot) {
        const AI_DATA &ai = gm_WzAIData[slot];
        GmAI_IndicatorStatus[slot - kFirstWingmanSlot].searched = GmWzIsAlive(ai.wz) && GmAI_KnowsEnemy(ai);
        if (calls >> slot & 1)
            GmAI_RequestSupportAttack(slot);
    }
    // One that is only stopped keeps its orders: after a cut-scene all still are when this first runs again.
    for (AI_DATA &ai : gm_WzAIData)
        if (GmWzIsAlive(ai.wz) && !ai.wz->paxpad)
            fly(ai);
        else if (ai.wz && ai.wz->status & (kWzDead | kWzDestroyed))
            ai.flag = 0;
}

void GmAI_Init() {
    if (!CmnAddProc(kAiLayer, kAiProc, "GmAI_Control", GmAI_Control, 0))
        machine::stop("no memory for the process GmAI_Control");
    dice.seed(unsigned(std::rand()));
    std::ranges::fill(gm_WzAIData, AI_DATA{});
    std::ranges::fill(GmAI_IndicatorStatus, AI_INDICATOR_STATUS{});
    GmAI_SupportCall = 0;
    GmAI_ResetTrails();
    GmAI_ResetTeams();
}

void GmAI_Close() {
    std::ranges::fill(gm_WzAIData, AI_DATA{});
    CmnDelProc(0, kAiLayer, kAiProc);
}

// ---- Orders ----

void GmAI_SetPattern(int slot) {
    gm_WzAIData[slot] = {};
    // Whoever knew the last machine in this slot doesn't know the new one.
    for (AI_DATA &other : gm_WzAIData)
        other.search.defID[slot] = 0;
}

void GmAI_SetTypeParam(int slot, const WZCHAR *character) {
    AI_DATA &ai = gm_WzAIData[slot];
    ai.wz = GmCtrlWzWork[slot];
    ai.type = *character;
    ai.frames = slot * 7;
    ai.battle.oldlife = ai.wz->life;
}

void GmAI_SetDeffenceBattle(int slot, float radius) {
    AI_COMBO_WORK &combo = gm_WzAIData[slot].combo;
    combo.base = AI_DEFENDS;
    combo.deffence_point = GmCtrlWzWork[slot]->wzparam.trans;
    combo.deffence_range = radius;
}

void GmAI_SetRouteMove(int slot, std::span<const POINT> points) {
    GmAI_SetDeffenceBattle(slot, 0);
    if (points.empty())
        return;
    AI_COMBO_WORK &combo = gm_WzAIData[slot].combo;
    combo.base = AI_WALKS;
    combo.route = points;
    combo.point = 0;
    combo.mode |= AI_MODE_LOOP;
}

void GmAI_SetFormation(int slot, int parent, POINT offset) {
    AI_COMBO_WORK &combo = gm_WzAIData[slot].combo;
    combo.base = AI_FOLLOWS;
    combo.parent = parent;
    combo.offset = offset;
}

void GmAI_SetStageWZPattern(int slot, const AI_PRESET *preset) {
    AI_DATA &ai = gm_WzAIData[slot];
    if (!ai.wz)
        return;
    AI_COMBO_WORK &combo = ai.combo;
    ai.type.target = preset->target;
    combo.priotgt = preset->priotgt;
    combo.attacktrig = preset->attacktrig;
    combo.mode |= preset->mode;
    if (preset->last_post > 0) {
        combo.mode &= ~AI_MODE_LOOP;
        combo.deffence_range = preset->last_post;
    }
    combo.trig_range = combo.deffence_range;
}
