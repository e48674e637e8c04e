// What pilots do on another's account: support, assault, the attack of three, and two who watch somebody.
#include "prg/gm/ai/ai_core.h"

namespace {

constexpr int kSupportFrames = 150, kSupportEvery = 300;
constexpr int kSupportWay = 700;     // for so long he is on his way
constexpr float kSupportWalk = 5000; // how far he goes to have the target in his reach
constexpr float kDrawsBladeAt = 2000;
constexpr float kFileApart = 300, kBlindsAt = 1400;
constexpr int kLongestFile = 750;

// Frames until a wingman answers a call again.
int support_wait[kWzSlots];

// The attack of three. Each leaves the file when it has played its part, and the next is then at the head.
struct {
    std::array<int, 3> slot;
    size_t head;
    bool struck; // the head's attack has begun
} file;

void give_order(AI_DATA &ai, uint32_t order, const AI_TARGET &target) {
    ai.flag = order;
    ai.combo.target = target;
    ai.combo.order_frames = 0;
    ai.combo.reached = false;
    ai.battle.attack = AI_NO_ATTACK;
}

bool is_attacking(const AI_DATA &ai) {
    return ai.battle.attack != AI_NO_ATTACK;
}

// ---- Support ----

// Whoever calls without a lock means the enemy that his wingman has found.
AI_TARGET called_on(const AI_DATA &ai) {
    const WZ_LOCK &bns = GmCtrlWzWork[kPlayerSlot]->bns;
    const AI_TARGET players{bns.lockno_wz, bns.target};
    return players ? players : ai.combo.target;
}

bool is_loaded(const _WEAPON &weapon) {
    return !(weapon.flag & kWeaponEmpty) && !weapon.charge;
}

AI_SUPPORT_ANSWER answer(const AI_DATA &ai) {
    const _CTRL_WZ *wz = ai.wz;
    if (!GmWzIsAlive(wz))
        return SPT_DEAD;
    if (wz->status & (kWzDown | kWzRising | kWzStriking) || support_wait[wz->workno] > 0)
        return SPT_BUSY;
    const AI_TARGET target = called_on(ai);
    const bool reaches = GmAI_IsThere(target) && GmAI_Distance(wz, target) < wz->bns_range + kSupportWalk;
    if (!reaches)
        return GmAI_IsThere(target) || GmAI_KnowsEnemy(ai) ? SPT_NO_TARGET : SPT_NO_ENEMY;
    return is_loaded(wz->special) || is_loaded(wz->far) ? SPT_ATTACKS : SPT_RELOADING;
}

// He fires all the way to where he sees the target and has it in his reach. Only there his time begins, with
// the special weapon.
bool support(AI_DATA &ai) {
    const _CTRL_WZ *wz = ai.wz;
    const float apart = GmAI_Distance(wz, ai.combo.target);
    const bool arrives = !ai.combo.reached && apart <= wz->bns_range && GmAI_Sees(wz, ai.combo.target);
    if (arrives) {
        ai.combo.reached = true;
        ai.combo.order_frames = 1;
    }
    if (!GmAI_HasSight(ai) || apart > wz->bns_range * 0.9f)
        GmAI_Pursue(ai);
    if (arrives || !is_attacking(ai)) {
        GmAI_BeginAttack(ai, arrives && is_loaded(wz->special) ? AI_CHARGED_SHOT : AI_SHOT);
        ai.battle.leads = true;
    }
    return ai.combo.order_frames <= (ai.combo.reached ? kSupportFrames : kSupportWay);
}

// ---- Assault ----

bool assault(AI_DATA &ai) {
    const _CTRL_WZ *target = GmCtrlWzWork[ai.combo.target.slot];
    if (target->status & kWzHitByBlow && target->attack_wz == ai.wz)
        return false;
    if (!is_attacking(ai)) {
        GmAI_Pursue(ai);
        if (GmAI_Distance(ai.wz, ai.combo.target) < kDrawsBladeAt && --ai.battle.attack_wait <= 0)
            GmAI_BeginAttack(ai, AI_DASH_V);
    }
    return true;
}

// ---- The attack of three ----

// Whoever is knocked down behind the head follows as soon as he is on his feet again.
bool file_stands() {
    return std::ranges::all_of(file.slot, [](int slot) { return GmWzIsAlive(gm_WzAIData[slot].wz); }) &&
           !(gm_WzAIData[file.slot[file.head]].wz->status & kWzDown);
}

// The first blinds and steps aside, the second fires and does the same, the third dashes.
bool attack_in_file(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    if (!file_stands() || ai.combo.order_frames > kLongestFile)
        return false;
    const size_t place = size_t(std::ranges::find(file.slot, wz->workno) - file.slot.begin());
    const VECTOR target = GmAI_TargetPos(ai.combo.target);
    const float apart = GmAI_Distance(wz, ai.combo.target);
    const bool last = place == file.slot.size() - 1;
    if (last && wz->weapon_type != kBladeInHand && !wz->act.change)
        GmAI_Press(wz, kReqChange);

    if (place > file.head) {
        const _CTRL_WZ *before = GmCtrlWzWork[file.slot[place - 1]];
        const VECTOR behind = before->wzparam.trans - GmUnit(GmAI_WayTo(before, target)) * kFileApart;
        const bool keeps_up = GmLength(GmAI_WayTo(wz, behind)) < kFileApart;
        const float gap = apart - GmAI_Distance(before, ai.combo.target);
        GmAI_Travel(ai, keeps_up ? target : behind, keeps_up ? std::clamp(gap / kFileApart, 0.f, 1.f) : 1);
    } else if (!file.struck || (last && !is_attacking(ai))) {
        // The last waits until the target is on its feet again.
        GmAI_Pursue(ai);
        if (apart < kBlindsAt && GmAI_HasSight(ai)) {
            GmAI_BeginAttack(ai, place == 0 ? AI_FIXED_GUN : last ? AI_DASH_V : AI_SHOT);
            file.struck = true;
        }
    } else if (last ? wz->status & kWzStriking : !is_attacking(ai)) {
        if (!last)
            GmAI_Press(wz, place == 0 ? kReqStepL : kReqStepR);
        ++file.head;
        file.struck = false;
        return false;
    }
    if (apart > kBlindsAt + kFileApart * float(place + 2) && !ai.steer.vault)
        GmAI_Hurry(wz, wz->vernier_overheat * 2 / 3);
    return true;
}

// ---- Two who watch ----

// It holds back for as long as its partner lives.
void GmAI_ComboBremoChangeAI(AI_DATA &ai) {
    for (const _CTRL_WZ *other : std::span(GmCtrlWzWork).subspan(kFirstEnemySlot))
        if (GmWzIsAlive(other) && other->pilot == kPilotPartner)
            return;
    ai.combo.attacktrig = AI_PRESET{}.attacktrig;
    ai.combo.mode &= ~AI_MODE_HOLDS_BACK;
}

// It leaves the ace to the player, unless the ace comes for it.
void GmAI_ComboSt6JowChangeAI(AI_DATA &ai) {
    const AI_DATA &ace = gm_WzAIData[kFirstEnemySlot];
    // The wingman is on the field before the ace is.
    if (!ace.wz)
        return;
    if (ace.wz->status & kWzStopped)
        ai.combo.mode &= ~AI_MODE_LEAVES_ACE;
    else if (ace.combo.target.slot == kPlayerSlot)
        ai.type.target = AI_TARGET_OTHER_SLOTS | AI_TARGET_SLOT(kFirstEnemySlot) | AI_TARGET_OPPOSING;
    else if (ace.combo.target.slot == kFirstWingmanSlot)
        ai.type.target = AI_TARGET_ANY_FOE;
}

} // namespace

void GmAI_ResetTeams() {
    std::ranges::fill(support_wait, 0);
    file = {};
}

void GmAI_WatchOthers(AI_DATA &ai) {
    if (ai.combo.mode & AI_MODE_HOLDS_BACK)
        GmAI_ComboBremoChangeAI(ai);
    if (ai.combo.mode & AI_MODE_LEAVES_ACE)
        GmAI_ComboSt6JowChangeAI(ai);
}

bool GmAI_FollowOrders(AI_DATA &ai) {
    int &wait = support_wait[ai.wz->workno];
    wait -= wait > 0;
    if (!(ai.flag & AI_UNDER_ORDERS))
        return false;
    ++ai.combo.order_frames;
    const AI_TARGET &target = ai.combo.target;
    if (GmAI_IsThere(target)) {
        if (!target.field) {
            ai.search.defID[target.slot] |= AI_DETECTED;
            ai.search.unseen[target.slot] = 0;
        }
        if (ai.flag & AI_SUPPORTING ? support(ai) : ai.flag & AI_ASSAULTS ? assault(ai) : attack_in_file(ai))
            return true;
    }
    ai.flag &= ~AI_UNDER_ORDERS;
    return false;
}

void GmAI_RequestSupportAttack(int wingman) {
    AI_DATA &ai = gm_WzAIData[wingman];
    const AI_SUPPORT_ANSWER said = answer(ai);
    GmAI_IndicatorStatus[wingman - kFirstWingmanSlot].spt = said;
    if (said == SPT_ATTACKS) {
        give_order(ai, AI_SUPPORTING, called_on(ai));
        support_wait[wingman] = kSupportEvery;
    }
}

void GmAI_Assult(int slot, int target) {
    give_order(gm_WzAIData[slot], AI_ASSAULTS, {target});
}

void GmAI_SetupTVY(int first, int second, int third) {
    file = {{first, second, third}, 0, false};
}

void GmAI_TriVolleyAttack(int target) {
    for (const int slot : file.slot)
        give_order(gm_WzAIData[slot], AI_IN_FILE, {target});
}
