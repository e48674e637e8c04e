// Which enemies a pilot knows of, which of them is its target, and how hard it goes for that.
#include "prg/gm/ai/ai_core.h"
#include "prg/gm/field/field.h"

constexpr float kAlwaysNear = 1000;
constexpr int kHitHard = 50;       // life that is lost in one frame
constexpr int kGrudgeFrames = 150; // for so long a hit counts, or a guard could be shot from afar at leisure

float GmAI_StageDepth;

// ---- Targets ----

bool GmAI_IsThere(const AI_TARGET &target) {
    if (target.field)
        return GmWzTargetIsThere(target.field);
    return target.slot >= 0 && GmWzIsAlive(GmCtrlWzWork[target.slot]);
}

VECTOR GmAI_TargetPos(const AI_TARGET &target) {
    return target.field ? giGetObjectCenterPos(target.field->unit) : GmWzCentre(GmCtrlWzWork[target.slot]);
}

// A large thing begins well before its middle.
float GmAI_Distance(const _CTRL_WZ *wz, const AI_TARGET &target) {
    const float bulk = target.field ? giGetObjectRadius(target.field->unit) * 0.7f : 0;
    return std::max(GmLength(GmAI_TargetPos(target) - GmWzCentre(wz)) - bulk, 0.f);
}

bool GmAI_Sees(const _CTRL_WZ *wz, const AI_TARGET &target) {
    return GmWzSees(wz, target.field ? nullptr : GmCtrlWzWork[target.slot], target.field);
}

// ---- Who is known ----

static bool is_known(uint32_t state) {
    return state & AI_DETECTED;
}

bool GmAI_KnowsEnemy(const AI_DATA &ai) {
    return std::ranges::any_of(ai.search.defID, is_known) ||
           (ai.combo.conduct != AI_AT_EASE && ai.combo.target.field);
}

static bool notices(const AI_DATA &ai, int slot, float distance, bool known) {
    const _CTRL_WZ *wz = ai.wz;
    const AI_SEARCH &eyes = ai.type.search;
    if ((wz->status & kWzHit && wz->attack_wz == GmCtrlWzWork[slot]) ||
        (wz->bns.lockno_wz == slot && wz->bns.unseen == 0))
        return true;
    const bool looks = (ai.frames % eyes.near_radar == 0 && distance <= wz->radar_near) ||
                       (ai.frames % eyes.far_radar == 0 && distance <= GmAI_StageDepth);
    return looks && (known || GmAI_Chance(eyes.level)) && GmAI_Sees(wz, {slot});
}

// It is told of what its friends have seen more recently than it has.
static void listen_to_friends(AI_DATA &ai) {
    for (const AI_DATA &other : gm_WzAIData) {
        if (&other == &ai || !GmWzIsAlive(other.wz) || other.wz->belong != ai.wz->belong)
            continue;
        for (int slot = 0; slot < kWzSlots; ++slot)
            if (is_known(other.search.defID[slot]) && !(ai.search.defID[slot] & (AI_FRIEND | AI_ABSENT)) &&
                (!is_known(ai.search.defID[slot]) || other.search.unseen[slot] < ai.search.unseen[slot])) {
                ai.search.defID[slot] |= AI_DETECTED;
                ai.search.unseen[slot] = other.search.unseen[slot];
            }
    }
}

void GmAI_Search(AI_DATA &ai) {
    const _CTRL_WZ *wz = ai.wz;
    for (int slot = 0; slot < kWzSlots; ++slot) {
        uint32_t &state = ai.search.defID[slot];
        const _CTRL_WZ *other = GmCtrlWzWork[slot];
        if (!GmWzIsAlive(other) || other->belong == wz->belong) {
            state = GmWzIsAlive(other) ? AI_FRIEND : AI_ABSENT;
            continue;
        }
        const float distance = GmAI_Distance(wz, {slot});
        int &unseen = ai.search.unseen[slot];
        const bool seen = notices(ai, slot, distance, is_known(state));
        unseen = seen ? 0 : unseen + 1;
        const bool known = seen || (is_known(state) && unseen < ai.type.search.stop_search);
        // Whom it chases stays in front of its mind, also while the way there leads round a corner.
        const bool in_front =
            std::fabs(GmAI_Bearing(wz, GmAI_WayTo(wz, other->wzparam.trans))) < kHalfTurn / 2 ||
            (ai.combo.target.slot == slot && ai.combo.conduct >= AI_SALLIES);
        const bool near = distance <= kAlwaysNear || (distance <= wz->radar_near && in_front);
        state = known * AI_DETECTED | (wz->bns.flag >> slot & 1) * AI_IN_SIGHTS | near * AI_NEAR;
        if (seen)
            ai.battle.threat = other->wzparam.trans;
    }
    if (ai.frames % ai.type.search.friend_data == 0)
        listen_to_friends(ai);
}

// ---- The target ----

static bool takes_slot(uint64_t mask, int slot) {
    if (mask & AI_TARGET_WINGMEN)
        return slot == 1 || slot == 2;
    const bool marked = mask & AI_TARGET_SLOT(slot);
    return mask & AI_TARGET_OTHER_SLOTS ? !marked : mask & AI_TARGET_EVERY_SLOT || marked;
}

static bool takes(const AI_DATA &ai, const _ISH_TARGET_INF &entry) {
    const uint64_t mask = ai.type.target;
    if (entry.think && mask & AI_TARGET_UNIT_TYPE(entry.think->num))
        return true;
    if (mask & AI_TARGET_OPPOSING)
        return (entry.kind == kVorxUnit || entry.kind == kVorxObject) == (ai.wz->belong == kSideQuir);
    return mask & AI_TARGET_KIND(entry.kind);
}

// It looks at one entry in a frame.
static AI_TARGET nearest_of_the_field(AI_DATA &ai) {
    AI_SEARCH_WORK &search = ai.search;
    if (!GmAI_IsThere({.field = search.nearest}))
        search.nearest = nullptr;
    search.cursor = giGetTargetInf(search.cursor);
    const AI_TARGET next = {.field = search.cursor}, nearest = {.field = search.nearest};
    if (GmAI_IsThere(next) && takes(ai, *next.field) &&
        (!nearest || GmAI_Distance(ai.wz, next) < GmAI_Distance(ai.wz, nearest)))
        search.nearest = next.field;
    return {.field = search.nearest};
}

static AI_TARGET choose_target(AI_DATA &ai) {
    const _CTRL_WZ *wz = ai.wz;
    const uint32_t *state = ai.search.defID;
    if (const int first = ai.combo.priotgt;
        first >= 0 && is_known(state[first]) && state[first] & (AI_IN_SIGHTS | AI_NEAR))
        return {first};

    AI_TARGET machine;
    for (int slot = 0; slot < kWzSlots; ++slot)
        if (is_known(state[slot]) && takes_slot(ai.type.target, slot) &&
            (!machine || GmAI_Distance(wz, {slot}) <= GmAI_Distance(wz, machine)))
            machine = {slot};
    const AI_TARGET field = nearest_of_the_field(ai);
    if (!machine || !field)
        return machine ? machine : field;
    // A machine that is near is the greater danger.
    return GmAI_Distance(wz, machine) <= std::max(wz->radar_near, GmAI_Distance(wz, field)) ? machine : field;
}

void GmAI_SearchTarget(AI_DATA &ai) {
    if (ai.combo.attacktrig[AI_WHEN_HURT] == AI_CARRIES_ON && ai.wz->life < ai.battle.oldlife - kHitHard)
        ai.type.target |= AI_TARGET_EVERY_SLOT;
    // It finishes an attack on the target that it began with.
    if (ai.battle.attack != AI_NO_ATTACK && GmAI_IsThere(ai.combo.target))
        return;
    ai.battle.attack = AI_NO_ATTACK;
    ai.combo.target = choose_target(ai);
}

// ---- The battle type ----

void GmAI_BaseActInBattle(AI_DATA &ai) {
    AI_COMBO_WORK &combo = ai.combo;
    const _CTRL_WZ *wz = ai.wz;
    int &grudge = ai.battle.grudge;
    if (wz->life < ai.battle.oldlife)
        grudge = combo.attacktrig[AI_WHEN_HURT] == AI_CARRIES_ON ? 1 : kGrudgeFrames;
    else if (grudge > 0)
        --grudge;

    bool holds[kAiTriggers] = {};
    if (combo.target) {
        const float distance = GmAI_Distance(wz, combo.target);
        holds[AI_WHEN_IN_RANGE] = distance < combo.trig_range;
        if (combo.target.field) {
            holds[AI_WHEN_CLOSE] = distance <= wz->radar_near;
            holds[AI_WHEN_FAR] = distance <= wz->radar_far;
        } else {
            const uint32_t state = ai.search.defID[combo.target.slot];
            holds[AI_WHEN_CLOSE] = state & (AI_IN_SIGHTS | AI_NEAR);
            holds[AI_WHEN_FAR] = !(state & AI_NEAR);
            holds[AI_WHEN_HURT] = grudge > 0;
        }
    }
    combo.battletype = AI_AT_EASE;
    for (size_t trigger = 0; trigger < kAiTriggers; ++trigger)
        if (holds[trigger])
            combo.battletype = std::max(combo.battletype, combo.attacktrig[trigger]);
    if (combo.battletype != AI_CARRIES_ON)
        combo.conduct = combo.battletype;
}
