#include "prg/gm/flow/gmevent.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud_work.h"
#include "prg/gm/tb_prm.h"
#include "prg/gm/unit/unit.h"
#include <algorithm>
#include <bitset>
#include <cstdio>
#include <cstdlib>
#include <utility>

// A condition or an action that has no case here would never come true, and its battle never end.
#pragma GCC diagnostic error "-Wswitch"

namespace {

constexpr uint32_t kEventLayer = 15, kEventProc = 0x09180001;
constexpr int kNone = -1;
constexpr int kVoiceChannel = 1;
constexpr float kDropHeight = -100;                         // the y at which a machine drops in
constexpr float kOverHills = 1000;                          // and how high over ground that reaches up there
constexpr int kStrongEnemyLife = 800, kWeakEnemyLife = 500; // in the extra mode, by the player's rank

const TB_PRM &extra_strength(int wztype) {
    return tb_prm[GmWzInfo[wztype].machine->extra];
}

enum ENTRY_STATE : uint8_t { kNotYet, kOnField, kGone };

// All of it begins anew with GmInitGameEvent.
struct GM_EVENT_WORK {
    const SCRIPT *script = nullptr; // null: no mission runs
    std::bitset<kEveBlocks> endeve; // the blocks that are done
    uint32_t stflag = 0, wkflag = 0;
    int step = 0;
    int evestatus = END_NONE;

    // Seconds.
    uint32_t timer = 0, lctimer = 0, wktimer[kEveTimers] = {};
    uint32_t tmptimer = 0; // the battle's frame in which they were last advanced
    uint32_t burnt = 0;    // the one in which the player's machine last burnt

    ENTRY_STATE st[std::extent_v<decltype(SCRIPT::wzentry)>] = {};
    int wzentryid[kWzSlots] = {}; // the entry that holds the slot, or kNone
    int wzlive[2] = {}, wzlim[2] = {4, 3};
    int player_type = 0, pl_rank = 0;

    struct {
        const ISH_OBJECT *object;
        int hp; // when it was bound
        bool body_alone;
    } buil[kEveBuildings] = {};

    // Its address owns the effect.
    struct Channel {
        int effect = kNone;
        VECTOR pos = {};
    } se[kEveChannels];
    int selbgm = kNone, nextbgm = kNone;
    bool env_se = false; // the background sounds in place of the music
} gmeve;

// A command's parameters.
struct Prm {
    int p1, p2, p3;
};

// ---- Entries and slots ----

const ENTRY &entry(int id) {
    return *gmeve.script->wzentry[id];
}

int type_of(int id) {
    return id == 0 ? gmeve.player_type : entry(id).type;
}

int gmev_entryid2wkno(int id) {
    const auto at = std::ranges::find(gmeve.wzentryid, id);
    return at == std::end(gmeve.wzentryid) ? kNone : int(at - gmeve.wzentryid);
}

bool is_there(const _CTRL_WZ *wz) {
    return wz && !(wz->status & kWzDestroyed);
}

// Null unless the entry is on the field. A machine that is dying still is.
_CTRL_WZ *gmev_entryid2wzwk(int id) {
    const int slot = gmev_entryid2wkno(id);
    return slot != kNone && is_there(GmCtrlWzWork[slot]) ? GmCtrlWzWork[slot] : nullptr;
}

// A free slot of this type, or kNone.
int gmev_get_wzwork(int wztype) {
    constexpr uint64_t kWaiting = kWzStopped | kWzDestroyed;
    for (int i = 0; i < kWzSlots; ++i) {
        const int slot = GmMission->cast.searched_downward ? kWzSlots - 1 - i : i;
        const _CTRL_WZ *wz = GmCtrlWzWork[slot];
        if (wz && wz->wztype == wztype && (wz->status & kWaiting) == kWaiting)
            return slot;
    }
    return kNone;
}

// Count the machines on the field, let them run (a cut-scene has stopped them), and free the others' slots.
void gmev_wzstatus_update() {
    gmeve.wzlive[kSideQuir] = gmeve.wzlive[kSideVorx] = 0;
    for (int slot = 0; slot < kWzSlots; ++slot) {
        int &id = gmeve.wzentryid[slot];
        if (is_there(GmCtrlWzWork[slot])) {
            ++gmeve.wzlive[GmCtrlWzWork[slot]->belong];
            GmEnableWzProcess(slot);
        } else if (id != kNone) {
            gmeve.st[id] = kGone;
            id = kNone;
        }
    }
}

const VECTOR &position(const _CTRL_WZ *wz) {
    return wz->wzparam.trans;
}

// ---- Conditions ----

bool compare(int64_t value, int relation, int64_t with) {
    return relation == EVE_AT_LEAST ? value >= with : relation == EVE_AT_MOST ? value <= with : value == with;
}

// What has anything left has at least 1 per cent.
bool compare_percent(int64_t left, int64_t whole, Prm c) {
    return whole > 0 && compare(left > 0 ? std::max<int64_t>(left * 100 / whole, 1) : 0, c.p3, c.p2);
}

bool bit_is(uint64_t word, int bit, int off) {
    return (word >> bit & 1) != bool(off);
}

bool gmev_chk_time(uint32_t seconds, Prm c) {
    return (seconds >= uint32_t(c.p1 * 60 + c.p2)) == bool(c.p3);
}

bool gmev_chk_wz_life(Prm c) {
    // The player may die and explode while the script rests or is busy with other blocks.
    if (c.p1 == 0 && gmeve.st[0] == kGone)
        return compare(0, c.p3, c.p2);
    const _CTRL_WZ *wz = gmev_entryid2wzwk(c.p1);
    return wz && compare_percent(wz->life, wz->life_max, c);
}

bool gmev_chk_wz_type_num(Prm c) {
    const auto is_one = [&](const _CTRL_WZ *wz) { return is_there(wz) && wz->wztype == c.p1; };
    return compare(std::ranges::count_if(GmCtrlWzWork, is_one), c.p3, c.p2);
}

bool gmev_chk_wz_hit(const _CTRL_WZ *wz, int kind) {
    if (!(wz->status & kWzHit))
        return false;
    const int by = wz->status & kWzHitByBlow ? EVE_BLOW : EVE_SHOT;
    const int on = wz->status & kWzHitOnGuard ? EVE_ON_SHIELD : EVE_ON_BODY;
    return kind == EVE_ANY_HIT || kind == by || kind == on || kind == by + on;
}

bool beyond_line(const VECTOR &at, Prm c) {
    const float value = at[c.p3 % 10], line = gmeve.script->fltbl[c.p2];
    return c.p3 / 10 == EVE_AT_LEAST ? value >= line : value <= line;
}

bool in_area(const VECTOR &at, Prm c) {
    const float *sphere = &gmeve.script->fltbl[c.p2];
    const float distance = GmLength(at - VECTOR{sphere[0], sphere[1], sphere[2], 1});
    return c.p3 ? distance >= sphere[3] : distance <= sphere[3];
}

const _ISH_THINKOBJ *active_unit(int serial) {
    const _ISH_THINKOBJ *think = giGetSerialUnitAdd(serial);
    return think && think->step == kThinkActive ? think : nullptr;
}

bool gmev_chk_unit_life(Prm c) {
    const _ISH_THINKOBJ *think = active_unit(c.p1);
    if (!think)
        return false;
    // The carrier lives by its hull alone.
    const bool body_alone = think->num == kTypeFod;
    int left = 0;
    (body_alone ? giGetUnitVitalityBody : giGetUnitVitality)(think, &left);
    return compare_percent(left, body_alone ? think->vitality_max_body : think->vitality_max, c);
}

bool gmev_chk_unit_doa(Prm c) {
    const _ISH_THINKOBJ *think = giGetSerialUnitAdd(c.p1);
    return think && giIsResident(*think) && bool(think->status & kThinkLost) != bool(c.p2);
}

// Among the active field units of p2 serials from p1 on.
int count_units(Prm c, auto test) {
    int count = 0;
    for (int serial = c.p1; serial < c.p1 + c.p2; ++serial)
        if (const _ISH_THINKOBJ *think = active_unit(serial))
            count += test(*think);
    return count;
}

bool gmev_chk_unit_live_num(Prm c, EVE_RELATION relation) {
    return compare(count_units(c, [](const _ISH_THINKOBJ &unit) { return !(unit.status & kThinkDestroyed); }),
                   relation, c.p3);
}

bool gmev_chk_stg02_00(Prm c) {
    constexpr float kHigh = 1000;
    const _CTRL_WZ *player = gmev_entryid2wzwk(0);
    if (!player || !(player->status & kWzJumping))
        return false;
    const VECTOR top = GmWzCentre(player);
    return giGetYGround(top.x, top.z) - top.y > kHigh && count_units(c, [&](const _ISH_THINKOBJ &unit) {
               return unit.status & kThinkFiring && unit.lock_target.wz == player;
           });
}

int building_life(const ISH_OBJECT *object, bool body_alone) {
    int left = 0;
    (body_alone ? giGetObjectVitalityBody : giGetObjectVitality)(object, &left);
    return left;
}

bool gmev_chk_buil_doa(Prm c) {
    const auto &building = gmeve.buil[c.p1];
    return building.object && (building_life(building.object, building.body_alone) > 0) == bool(c.p2);
}

bool gmev_chk_buil_hp(Prm c) {
    const auto &building = gmeve.buil[c.p1];
    return building.object &&
           compare_percent(building_life(building.object, building.body_alone), building.hp, c);
}

bool gmev_chk_target_left(Prm c) {
    int left = 0;
    for (const _ISH_TARGET_INF *target = giGetTargetInf(nullptr); target; target = giGetTargetInf(target))
        left += target->kind == (c.p2 ? kQuirObject : kVorxObject) && !(target->status & kTargetGone);
    return left == c.p1;
}

bool gmev_chk_flag(Prm c) {
    const uint32_t words[] = {gmeve.wkflag,
                              gmeve.stflag,
                              CmnSaveData->story.flg,
                              GmResultData.flg,
                              CmnSaveData->system.wz_license_flg,
                              ish_global_event};
    return bit_is(words[c.p3], c.p1, c.p2);
}

// This asks the players, not for a voice by its number: one that couldn't start is over.
bool voice_is_busy() {
    return CikVOICE_getplay(kVoiceChannel) >= 0 || CikSDStream_waitnumber() > 0;
}

// Whoever loses his machine sees and hears it burst before the battle ends.
bool player_bursts() {
    constexpr uint32_t kRings = 40; // frames
    if (GmCtrlWzWork[kPlayerSlot]->effect_flag & kWzEffExplode)
        gmeve.burnt = GmBattleTimeCnt;
    return gmeve.burnt && GmBattleTimeCnt - gmeve.burnt < kRings;
}

bool check(EVE_CHECK code, Prm c) {
    if (code >= EVE_CHK_WKTIME && code < EVE_CHK_WKTIME + kEveTimers)
        return gmev_chk_time(gmeve.wktimer[code - EVE_CHK_WKTIME], c);

    // Most conditions on a machine need one: without, they don't hold.
    const _CTRL_WZ *const wz = gmev_entryid2wzwk(c.p1);
    const bool hit = wz && wz->status & kWzHit;
    const auto *const field_unit = hit ? static_cast<const _ISH_THINKOBJ *>(wz->attack_unit) : nullptr;
    const auto *const locked_unit = wz && wz->bns.target ? wz->bns.target->think : nullptr;
    const auto near = [&](const VECTOR &at, const VECTOR &to) {
        return GmLength(at - to) <= gmeve.script->fltbl[c.p3];
    };
    switch (code) {
    case EVE_CHK_TIME:
        return gmev_chk_time(gmeve.timer, c);
    case EVE_CHK_LCTIME:
        return gmev_chk_time(gmeve.lctimer, c);
    case EVE_CHK_WKTIME:
        break;
    case EVE_CHK_WZ_NUM:
        return compare(gmeve.wzlive[c.p3], c.p2, c.p1);
    case EVE_CHK_WZ_LIFE:
        return gmev_chk_wz_life(c);
    case EVE_CHK_WZ_ENTRY2:
        return gmeve.wzlive[c.p2] < gmeve.wzlim[c.p2] && gmev_get_wzwork(type_of(c.p1)) != kNone;
    case EVE_CHK_WZ_DOA:
        return gmeve.st[c.p1] == (c.p2 ? kOnField : kGone);
    case EVE_CHK_WZ_TYPE_NUM:
        return gmev_chk_wz_type_num(c);
    case EVE_CHK_WZ_TYPE:
        return wz && (wz->wztype == c.p2) != bool(c.p3);
    case EVE_CHK_WZ_LOCK_WZ:
        return wz && wz->bns.lockno_wz >= 0 && wz->bns.lockno_wz == gmev_entryid2wkno(c.p2);
    case EVE_CHK_WZ_LOCK_UNIT:
        return locked_unit && locked_unit == active_unit(c.p2);
    case EVE_CHK_WZ_LOCK_UNITTYPE:
        return locked_unit && (locked_unit->num == c.p2) != bool(c.p3);
    case EVE_CHK_WZ_RIDE_WZ:
        return wz && wz->grav.flg & kGravOnMachine && wz->coll_wz && wz->coll_wz == gmev_entryid2wzwk(c.p2);
    case EVE_CHK_WZ_STATUS:
        return wz && bit_is(wz->status, c.p2, c.p3);
    case EVE_CHK_UNIT_LIFE:
        return gmev_chk_unit_life(c);
    case EVE_CHK_UNIT_DOA:
        return gmev_chk_unit_doa(c);
    case EVE_CHK_UNIT_HUVKILL:
        return GmEveHuvCount == c.p1;
    case EVE_CHK_UNIT_LIVE_NUM:
        return gmev_chk_unit_live_num(c, EVE_EQUAL);
    case EVE_CHK_UNIT_LIVE_NUM_OVER:
        return gmev_chk_unit_live_num(c, EVE_AT_LEAST);
    case EVE_CHK_UNIT_LIVE_NUM_UNDER:
        return gmev_chk_unit_live_num(c, EVE_AT_MOST);
    case EVE_CHK_WZ_HIT:
        return hit && gmev_chk_wz_hit(wz, c.p2);
    case EVE_CHK_WZ_HIT_WZ:
        return hit && gmev_chk_wz_hit(wz, c.p2) && wz->attack_wz && wz->attack_wz == gmev_entryid2wzwk(c.p3);
    case EVE_CHK_WZ_HIT_UNIT:
        return hit && gmev_chk_wz_hit(wz, c.p2) && field_unit && field_unit == active_unit(c.p3);
    case EVE_CHK_WZ_ATC_WZTYPE:
        return hit && wz->attack_wz &&
               (wz->attack_wz->wztype == (c.p2 == EVE_PLAYERS_TYPE ? gmeve.player_type : c.p2)) != bool(c.p3);
    case EVE_CHK_WZ_ATC_UNITTYPE:
        return field_unit && (field_unit->num == c.p2) != bool(c.p3);
    case EVE_CHK_WZ_ATC_BULTYPE:
        return hit && gmev_chk_wz_hit(wz, EVE_SHOT) && wz->hit_bul_kind == c.p2 * 256 + c.p3;
    case EVE_CHK_RNG_WZ_WZ:
        return wz && gmev_entryid2wzwk(c.p2) && near(position(wz), position(gmev_entryid2wzwk(c.p2)));
    case EVE_CHK_RNG_WZ_UNIT:
        return wz && active_unit(c.p2) && near(position(wz), active_unit(c.p2)->unit->pos);
    case EVE_CHK_RNG_UNIT_UNIT:
        return active_unit(c.p1) && active_unit(c.p2) &&
               near(active_unit(c.p1)->unit->pos, active_unit(c.p2)->unit->pos);
    case EVE_CHK_RNG_WZ_BUIL:
        return wz && gmeve.buil[c.p2].object && near(position(wz), gmeve.buil[c.p2].object->pos);
    case EVE_CHK_WZ_AREA:
        return wz && in_area(position(wz), c);
    case EVE_CHK_UNIT_AREA:
        return active_unit(c.p1) && in_area(active_unit(c.p1)->unit->pos, c);
    case EVE_CHK_WZ_LINE:
        return wz && beyond_line(position(wz), c);
    case EVE_CHK_UNIT_LINE:
        return active_unit(c.p1) && beyond_line(active_unit(c.p1)->unit->pos, c);
    case EVE_CHK_STG02_00:
        return gmev_chk_stg02_00(c);
    case EVE_CHK_BUIL_DOA:
        return gmev_chk_buil_doa(c);
    case EVE_CHK_BUIL_BREAK:
        return gmeve.buil[c.p1].object && int(gmeve.buil[c.p1].object->attr & kObjState) == c.p2;
    case EVE_CHK_BUIL_HP:
        return gmev_chk_buil_hp(c);
    case EVE_CHK_TARGET_LEFT:
        return gmev_chk_target_left(c);
    case EVE_CHK_FLAG:
        return gmev_chk_flag(c);
    case EVE_CHK_STEP:
        return gmeve.step == c.p1;
    case EVE_CHK_RANK:
        return compare(gmeve.pl_rank, c.p2, c.p1);
    case EVE_CHK_VOICE:
        return (player_bursts() || voice_is_busy()) != bool(c.p1);
    }
    return false;
}

// ---- Actions on machines ----

template <class T> void set_bits(T &word, T bits, int off) {
    word = off ? word & ~bits : word | bits;
}
template <class T> void set_bit(T &word, int bit, int off) {
    set_bits(word, T{1} << bit, off);
}

const ROUTE &gmev_root_select(const ENTRY &e, const float *fl, int mode) {
    const VECTOR &player = position(GmCtrlWzWork[kPlayerSlot]);
    int index = 0;
    if (mode == EVE_BY_QUARTER)
        index = (player.x > fl[0]) + 2 * (player.z < fl[1]);
    else if (mode == EVE_BY_X)
        index = player.x <= fl[0];
    else if (mode == EVE_BY_Z)
        index = player.z <= fl[0];
    return e.root[std::min(index, e.rootnum - 1)];
}

VECTOR start_of(const ROUTE &route, bool air) {
    const POINT &at = route.pos[0];
    const float ground = giGetYGround(at.x, at.z);
    const float sky = ground > kDropHeight ? kDropHeight : ground - kOverHills;
    return {at.x, air ? sky : ground, at.z, 1};
}

void put(_CTRL_WZ *wz, const VECTOR &at, float heading) {
    GmWzUnlock(wz); // Its target is somewhere else now.
    GmSetWzTrans(wz, at);
    GmSetWzRotate(wz, {0, heading, 0, 0});
}

const WZCHAR &character_of(const ENTRY &e) {
    const STORY_GAME_DATA &story = CmnSaveData->story;
    const size_t skill = e.pilot == kPilotZud   ? story.zud_skill.level
                         : e.pilot == kPilotWox ? story.pelnor_skill.level
                                                : 0;
    return e.wz_char[std::min(skill, e.wz_char.size() - 1)];
}

void gmev_set_aiinit(const ENTRY &e, const ROUTE &route, int slot, bool air) {
    GmAI_SetPattern(slot);
    if (!e.wz_char.empty())
        GmAI_SetTypeParam(slot, &character_of(e));
    const POINT offset = {e.ai_fl[0], e.ai_fl[1]};
    switch (e.ai_type) {
    case AI_NONE:
        break;
    case AI_DEFENDS:
        GmAI_SetDeffenceBattle(slot, e.ai_fl[0]);
        break;
    case AI_FOLLOWS:
        for (int leader = 0; leader < kWzSlots; ++leader)
            if (gmeve.wzentryid[leader] != kNone && &entry(gmeve.wzentryid[leader]) == e.leader)
                GmAI_SetFormation(slot, leader, offset);
        break;
    case AI_FOLLOWS_SLOT:
        GmAI_SetFormation(slot, e.ai_prm, offset);
        break;
    case AI_WALKS: {
        const POINT *at = route.pos;
        const float heading = route.num > 1 ? std::atan2(at[1].x - at[0].x, at[1].z - at[0].z) : e.ang;
        put(GmCtrlWzWork[slot], start_of(route, air), heading);
        GmAI_SetRouteMove(slot, route.points().subspan(1));
        break;
    }
    }
    if (e.ai_pat)
        GmAI_SetStageWZPattern(slot, e.ai_pat);
}

// The extra mode evens the player's machines out, and the enemies' life follows the player's rank.
void set_extra_strength(_CTRL_WZ *wz) {
    if (wz->workno == kPlayerSlot) {
        const TB_PRM &row = extra_strength(wz->wztype);
        wz->life = wz->life_max = wz->life_max * row.liferate / 10;
        for (size_t piece = 0; piece < std::size(row.hprate); ++piece)
            wz->durability[piece] = wz->durability_max[piece] =
                wz->durability_max[piece] * row.hprate[piece] / 10;
    } else if (wz->workno >= kFirstEnemySlot) {
        wz->life = wz->life_max = gmeve.pl_rank == 0 ? kStrongEnemyLife : kWeakEnemyLife;
    }
}

void gmev_set_wzset(Prm c) {
    const ENTRY &e = entry(c.p1);
    const int type = type_of(c.p1);
    const int slot = gmev_get_wzwork(type);
    if (slot == kNone)
        return;
    const ROUTE &route = gmev_root_select(e, &gmeve.script->fltbl[c.p3], c.p2);
    const bool air = c.p2 == EVE_DROPS_IN;
    _CTRL_WZ *wz = GmCtrlWzWork[slot];
    GmInitWzWorkParam(slot, type, e.pilot, start_of(route, air));
    wz->status &= ~kWzDestroyed;
    wz->strength = slot == kPlayerSlot       ? e.strength
                   : slot >= kFirstEnemySlot ? e.strength * GmMission->cast.enemies * kUsual
                                             : e.strength * kUsual;
    GmSetWzRotate(wz, {0, e.ang, 0, 0});
    if (slot == kPlayerSlot ? GmWzHasFootMissiles(type) : GmMission->cast.slot[size_t(slot)].foot_missiles)
        GmWzFootMissileDispOnOff(wz, 1);
    if (GmStage->is_extra() && !(GmMission->chosen_by & (GLB_SHAM_XO1 | GLB_SHAM_QU1)))
        set_extra_strength(wz);
    gmev_set_aiinit(e, route, slot, air);
    gmeve.wzentryid[slot] = c.p1;
    gmeve.st[c.p1] = kOnField;
    gmev_wzstatus_update();
}

void gmev_set_wzdel(_CTRL_WZ *wz) {
    GmDisableWzProcess(wz->workno);
    wz->status |= kWzDestroyed;
    gmev_wzstatus_update();
}

// New orders may move a machine to the start of a route, and a wreck stays where it lies.
void gmev_set_wzai(_CTRL_WZ *wz, const ENTRY &orders) {
    if (!(wz->status & kWzDead))
        gmev_set_aiinit(orders, orders.root[0], wz->workno, false);
}

void gmev_set_wzpos(_CTRL_WZ *wz, const ENTRY &at) {
    if (wz->status & kWzDead)
        return;
    put(wz, start_of(at.root[0], false), at.ang);
    GmSetWzNeutral(wz);
}

// ---- Actions on the field and the sound ----

void for_units(int first, int count, auto action) {
    for (int serial = first; serial < first + count; ++serial)
        if (_ISH_THINKOBJ *think = giGetSerialUnitAdd(serial))
            action(think);
}

void gmev_set_buil(Prm c) {
    for (const _ISH_UNIT_LIST *node = giGetBuildInf(nullptr); node; node = giGetBuildInf(node))
        if (node->id == c.p2) {
            gmeve.buil[c.p1] = {node->unit, building_life(node->unit, c.p3), bool(c.p3)};
            return;
        }
}

int owner(const GM_EVENT_WORK::Channel &channel) {
    return int(reinterpret_cast<uintptr_t>(&channel));
}

void gmev_se_cut(GM_EVENT_WORK::Channel &channel) {
    if (channel.effect != kNone)
        CikSE_off(channel.effect, owner(channel));
    channel.effect = kNone;
}

void gmev_se_kill() {
    std::ranges::for_each(gmeve.se, gmev_se_cut);
}

void gmev_se_set(Prm c) {
    GM_EVENT_WORK::Channel &channel = gmeve.se[c.p1];
    gmev_se_cut(channel);
    channel.effect = c.p2;
    if (c.p3 != EVE_NOWHERE)
        std::copy_n(&gmeve.script->fltbl[c.p3], 3, &channel.pos[0]);
    CikSE_on2(c.p2, owner(channel), c.p3 != EVE_NOWHERE ? &channel.pos.x : nullptr, nullptr);
}

void gmev_set_bgmstop() {
    if (gmeve.selbgm != kNone)
        CikSDStream_end(gmeve.selbgm, 0);
    if (gmeve.env_se)
        CikNatureBGM_stop();
    gmeve.selbgm = gmeve.nextbgm = kNone;
    gmeve.env_se = false;
}

void gmev_set_bgmset(int stream, bool loop) {
    gmev_set_bgmstop();
    if (CmnSaveData->system.bgm_off) {
        CikMUSIC_volume(0.5f);
        CikNatureBGM_play();
        gmeve.env_se = true;
    } else {
        CikSDStream_start(gmeve.selbgm = stream, loop);
    }
}

void gmev_set_proc(int code) {
    gmeve.lctimer = 0;
    gmeve.evestatus = code;
    gmev_se_kill();
    gmev_set_bgmstop();
    CikAllSoundStop();
}

void gmev_set_flagset(uint32_t bits, Prm c) {
    uint32_t *const words[] = {&gmeve.wkflag, &gmeve.stflag, &GmResultData.story_flg, &GmResultData.flg};
    set_bits(*words[c.p3], bits, c.p2);
    GmEventWait = bit_is(gmeve.stflag, EVE_HOLDS_RADIO, 0);
}

void act(EVE_ACTION code, Prm c) {
    const int stream = c.p1 * 256 + c.p2;
    // An action on a machine is left out while that isn't on the field.
    const auto machine = [&](auto action) {
        if (_CTRL_WZ *wz = gmev_entryid2wzwk(c.p1))
            action(wz);
    };
    switch (code) {
    case EVE_SET_PROC:
        return gmev_set_proc(c.p1);
    case EVE_SET_WZSET:
        return gmev_set_wzset(c);
    case EVE_SET_WZDEL_ALL:
        for (_CTRL_WZ *wz : GmCtrlWzWork)
            if (is_there(wz) && wz->belong == c.p1)
                gmev_set_wzdel(wz);
        break;
    case EVE_SET_WZENTRY:
        gmeve.wzlim[c.p2] = c.p1;
        break;
    case EVE_SET_UNITSET:
        return for_units(c.p1, c.p2, c.p3 ? giStopFlgOn : giActFlgOn);
    case EVE_SET_UNITDEL:
        return for_units(c.p1, c.p2, giSleepFlgOn);
    case EVE_SET_UNIT_STATUS:
        return for_units(c.p1, 1, [&](_ISH_THINKOBJ *think) { set_bit(think->status, c.p2, c.p3); });
    case EVE_SET_UNIT_ATTR:
        return for_units(c.p1, 1, [&](_ISH_THINKOBJ *think) { set_bit(think->unit->attr, c.p2, c.p3); });
    case EVE_SET_UNIT_BREAK:
        return for_units(c.p1, 1, [](_ISH_THINKOBJ *think) {
            giDeclineStatus(think->unit, -1);
            if (GmModeFrameCnt <= 1) // The scene before has shown its end.
                GmkBreakFieldObject_ToNext(think->unit);
        });
    case EVE_SET_BGMNEXT:
        if (!CmnSaveData->system.bgm_off)
            gmeve.nextbgm = stream;
        break;
    case EVE_SET_BGMSET:
        return gmev_set_bgmset(stream, !c.p3);
    case EVE_SET_BGMSTOP:
        return gmev_set_bgmstop();
    case EVE_SET_VOICESET:
        CikSDStream_reqclear(stream);
        CikVOICE_start(stream, 0);
        break;
    case EVE_SET_FLAGSET:
        return gmev_set_flagset(1u << c.p1, c);
    case EVE_SET_MASK:
        return gmev_set_flagset(uint32_t(c.p1), c);
    case EVE_SET_STEP:
        gmeve.step = c.p1;
        break;
    case EVE_CLEAR_WKTIMER:
        gmeve.wktimer[c.p1] = 0;
        break;
    case EVE_SET_BUIL:
        return gmev_set_buil(c);
    case EVE_SE_SET:
        return gmev_se_set(c);
    case EVE_SE_CUT:
        return gmev_se_cut(gmeve.se[c.p1]);
    case EVE_SET_AREA:
        return giSetAreaPoint(c.p1);
    case EVE_CMD_DUMMY:
        break;
    case EVE_SET_WZDEL:
        return machine(gmev_set_wzdel);
    case EVE_SET_WZPOS:
        return machine([&](_CTRL_WZ *wz) { gmev_set_wzpos(wz, entry(c.p2)); });
    case EVE_SET_WZAI:
        return machine([&](_CTRL_WZ *wz) { gmev_set_wzai(wz, entry(c.p2)); });
    case EVE_SET_WZFLAG:
        return machine([&](_CTRL_WZ *wz) { set_bit(wz->flag, c.p2, c.p3); });
    case EVE_SET_WZSTFLAG:
        return machine([&](_CTRL_WZ *wz) { set_bit(wz->status, c.p2, c.p3); });
    case EVE_SET_WZBEL:
        return machine([&](_CTRL_WZ *wz) { wz->belong = c.p2 ? kSideVorx : kSideQuir; });
    case EVE_SET_VYRE:
        return machine([&](_CTRL_WZ *wz) { GmWzVyreSystemOnOff(wz, c.p2); });
    case EVE_SET_WZDEAD:
        return machine(GmCallWzDeadMotion);
    case EVE_SET_TVY:
        return machine([&](_CTRL_WZ *wz) {
            if (gmev_entryid2wzwk(c.p2) && gmev_entryid2wzwk(c.p3))
                GmAI_SetupTVY(wz->workno, gmev_entryid2wkno(c.p2), gmev_entryid2wkno(c.p3));
        });
    case EVE_SET_TVY_TRG:
        return machine([](_CTRL_WZ *wz) { GmAI_TriVolleyAttack(wz->workno); });
    case EVE_SET_ASSULT:
        return machine([&](_CTRL_WZ *wz) {
            if (gmev_entryid2wzwk(c.p2))
                GmAI_Assult(wz->workno, gmev_entryid2wkno(c.p2));
        });
    }
}

// ---- The walk ----

// The tag at which the walk goes on, or null when this frame's walk is over.
const EVE_CMD *run_block(const EVE_CMD *tag) {
    const size_t block = tag->prm[1];
    const EVE_CMD *const next = tag + tag->prm[2];
    if (gmeve.endeve[block])
        return next;
    for (const EVE_CMD *command = tag + 1; command != next; ++command) {
        const uint8_t code = command->cmd;
        const Prm c = {command->prm[0], command->prm[1], command->prm[2]};
        if (code == EVE_CMD_JMP || code == EVE_CMD_JMP_DONE) {
            gmeve.endeve[block] = code == EVE_CMD_JMP_DONE;
            return tag + c.p2 * 256 + c.p3;
        }
        if (code >= EVE_SET_PROC)
            act(EVE_ACTION(code), c);
        else if (!check(EVE_CHECK(code), c))
            return next;
    }
    // A block without commands only marks a place.
    if (next == tag + 1)
        return next;
    gmeve.endeve[block] = true;
    return nullptr;
}

void advance_timers() {
    const uint32_t seconds = GmBattleTimeCnt / kFramesPerSecond - gmeve.tmptimer / kFramesPerSecond;
    gmeve.tmptimer = GmBattleTimeCnt;
    gmeve.timer += seconds;
    gmeve.lctimer += seconds;
    for (uint32_t &timer : gmeve.wktimer)
        timer += seconds;
}

} // namespace

void GmGameEventMain() {
    if (!gmeve.script || TkPauseState() || gmeve.evestatus != END_NONE)
        return;
    if (GmStageFlg & STG_SCENE) {
        for (int slot = 0; slot < kWzSlots; ++slot)
            GmDisableWzProcess(slot);
        return;
    }
    if (!(GmStageFlg & STG_BATTLE))
        return;
    gmev_wzstatus_update();
    if (gmeve.nextbgm != kNone && !CikSDStream_check(gmeve.selbgm))
        gmev_set_bgmset(gmeve.nextbgm, true);
    advance_timers();
    if (bit_is(gmeve.stflag, EVE_WAITS_FOR_VOICES, 0) && voice_is_busy())
        return;
    set_bit(gmeve.stflag, EVE_WAITS_FOR_VOICES, 1);
    const EVE_CMD *tag = gmeve.script->tbl;
    while (tag && tag->cmd != EVE_CMD_END)
        tag = run_block(tag);
    // After a block that has run to its end, the others see the frame's events in the next one.
    if (tag || gmeve.evestatus != END_NONE)
        ish_global_event = 0;
}

void GmInitGameEvent() {
    gmeve = {};
    gmeve.player_type = GmGetWzTypeFromWzID(CmnGlobalData->player_wzid);
    if (gmeve.player_type < 0) {
        std::fprintf(stderr, "The player's unit 0x%X is of no known type\n", CmnGlobalData->player_wzid);
        std::exit(-1);
    }
    if (!CmnAddProc(kEventLayer, kEventProc, "GmGameEventMain", GmGameEventMain, 0)) {
        std::puts("ERROR:: GmInitGameEvent : CmnAddProc()");
        std::exit(-1);
    }
    GmAI_Init();
    gmeve.script = &GmMission->script;
    gmeve.tmptimer = GmBattleTimeCnt;
    gmeve.pl_rank = extra_strength(gmeve.player_type).rank;
    set_bit(gmeve.wkflag, EVE_ALTERNATIVE, !(GmMission->chosen_by & GLB_ALTERNATIVE));
    std::ranges::fill(gmeve.wzentryid, kNone);
    GmEveHuvCount = 0;
    GmEventWait = false;

    for (int slot = 0; slot < kWzSlots; ++slot) {
        const int type = slot == kPlayerSlot ? gmeve.player_type : GmMission->cast.slot[size_t(slot)].type;
        if (type == kNoMachine)
            continue;
        GmInitWzWork(slot, type, 0, {0, 0, 0, 1});
        GmCtrlWzWork[slot]->status |= kWzStopped | kWzDestroyed;
    }
    run_block(gmeve.script->tbl);
    GmSetCamUseWz(GmCtrlWzWork[kPlayerSlot]);
}

void GmCloseGameEvent() {
    gmev_se_kill();
    gmev_set_bgmstop();
    gmeve.script = nullptr;
    GmAI_Close();
    CmnDelProc(0, kEventLayer, kEventProc);
}

int GetGmEventStatus() {
    return std::exchange(gmeve.evestatus, END_NONE);
}
