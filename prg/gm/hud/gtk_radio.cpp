// The radio's rules. In each frame the checks write how things stand as flags; a line is spoken in the frame
// in which its flag rises. A flag that is never cleared therefore speaks once in a stage.
#include "prg/gm/hud/gtk_radio.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/ai_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/stages/voices.h"
#include "prg/gm/unit_work.h"
#include <algorithm>
#include <cstdlib>

int sien_hatudou[2];

namespace {

using namespace voices;

enum _TK_COMM_TERMS_FROM { FROM_OWN, FROM_ZUD, FROM_WOX, FROM_UNIT, FROM_VK, FROM_SYSTEM, kSpeakers };

enum _TK_COMM_TERMS_ITEM {
    CHECK_LIFE_50,
    CHECK_LIFE_25,
    CHECK_LIFE_0,
    CHECK_MEET_ENEMY,
    CHECK_NEAR_ENEMY,
    CHECK_LOCKOFF_TIME,
    CHECK_LOCKON_TIME,
    CHECK_CHARGE,
    CHECK_OVERHEAT,
    CHECK_ALONE_TIME,
    CHECK_NO_BULLET, // Nothing raises it: field units never run out.
    CHECK_DAMAGE,
    CHECK_TIME_60,
    CHECK_TIME_30,
    CHECK_DEFEAT_ENEMY,
    CHECK_HIT_AS_EASY_MARK,
    kSituations
};

// One voice, or one for each level of skill.
struct SPOKEN {
    Voice by_level[3];
    constexpr SPOKEN(Voice novice, Voice skilled = {}, Voice master = {})
        : by_level{novice, skilled, master} {}
};

// The three lines follow one another.
constexpr SPOKEN by_skill(Voice first) {
    return {first, {first.stream + 1}, {first.stream + 2}};
}

constexpr uint32_t kWatched = 0; // Whoever is watched talks for himself.

struct _TK_COMM_TERMS {
    uint32_t stage_flag; // The stages whose RADIO::talkers have one of these.
    _TK_COMM_TERMS_FROM from;
    _TK_COMM_TERMS_ITEM item;
    SPOKEN voice_no;
    Voice instead[2] = {}; // Voices that are as likely to be heard in its place.
};

// Lines that fall into one frame are started in this order.
// clang-format off
constexpr _TK_COMM_TERMS terms[] = {
    {kWatched,             FROM_ZUD,    CHECK_LIFE_50,      by_skill(zud_says::kHalfLeft)},
    {kWatched,             FROM_ZUD,    CHECK_LIFE_25,      by_skill(zud_says::kQuarterLeft)},
    {kWatched,             FROM_ZUD,    CHECK_LIFE_0,       by_skill(zud_says::kLost)},
    {kWatched,             FROM_ZUD,    CHECK_MEET_ENEMY,   by_skill(zud_says::kContact)},
    {kWatched,             FROM_ZUD,    CHECK_LOCKOFF_TIME, by_skill(zud_says::kNobodyHere)},
    {TALKS_TIQ,            FROM_ZUD,    CHECK_LOCKON_TIME,  by_skill(zud_says::kStillOnHim), {tiq::kZudChases}},
    {TALKS_QIB,            FROM_ZUD,    CHECK_LOCKON_TIME,  by_skill(zud_says::kStillOnHim), {qib::kZudChases}},
    {kWatched,             FROM_ZUD,    CHECK_DEFEAT_ENEMY, by_skill(zud_says::kOneDown)},
    {kWatched,             FROM_WOX,    CHECK_LIFE_50,      by_skill(wox_says::kHalfLeft)},
    {kWatched,             FROM_WOX,    CHECK_LIFE_25,      by_skill(wox_says::kQuarterLeft)},
    {kWatched,             FROM_WOX,    CHECK_LIFE_0,       by_skill(wox_says::kLost)},
    {kWatched,             FROM_WOX,    CHECK_MEET_ENEMY,   by_skill(wox_says::kContact)},
    {kWatched,             FROM_WOX,    CHECK_LOCKOFF_TIME, by_skill(wox_says::kNobodyHere)},
    {TALKS_TIQ,            FROM_WOX,    CHECK_LOCKON_TIME,  by_skill(wox_says::kStillOnHim), {tiq::kWoxTakesTime}},
    {TALKS_QIB,            FROM_WOX,    CHECK_LOCKON_TIME,  by_skill(wox_says::kStillOnHim), {qib::kWoxTakesTime}},
    {kWatched,             FROM_WOX,    CHECK_DEFEAT_ENEMY, by_skill(wox_says::kOneDown)},
    {TALKS_BEK,            FROM_SYSTEM, CHECK_TIME_60,      bek::kSameMinute},
    {TALKS_BEK,            FROM_SYSTEM, CHECK_TIME_30,      bek::kAlreadyWarm},
    {TALKS_BEK,            FROM_OWN,    CHECK_OVERHEAT,     bek::kBoostersTooHot},
    {TALKS_BEK,            FROM_OWN,    CHECK_CHARGE,       bek::kGunCharges},
    {kWatched,             FROM_UNIT,   CHECK_NO_BULLET,    tiq_flying::kNoAmmunition},
    {kWatched,             FROM_UNIT,   CHECK_LIFE_50,      tiq_flying::kHalfLeft},
    {kWatched,             FROM_UNIT,   CHECK_LIFE_25,      tiq_flying::kQuarterLeft},
    {kWatched,             FROM_UNIT,   CHECK_LIFE_0,       tiq_flying::kLost},
    {kWatched,             FROM_UNIT,   CHECK_MEET_ENEMY,   tiq_flying::kContact},
    {kWatched,             FROM_UNIT,   CHECK_ALONE_TIME,   tiq_flying::kQuietHere, {tiq_flying::kAnybody, tiq_flying::kBeautifulAir}},
    {kWatched,             FROM_UNIT,   CHECK_DAMAGE,       tiq_flying::kUnderFire},
    {kWatched,             FROM_UNIT,   CHECK_DEFEAT_ENEMY, {tiq_flying::kWasThatMe, tiq_flying::kOneLess, tiq_flying::kOneLess}},
    {TALKS_TIQ,            FROM_VK,     CHECK_MEET_ENEMY,   tiq::kTheyCloseIn},
    {TALKS_TIQ,            FROM_VK,     CHECK_NEAR_ENEMY,   tiq::kRightAboveUs},
    {TALKS_TIQ,            FROM_OWN,    CHECK_ALONE_TIME,   tiq::kQuietAroundYou},
    {TALKS_TIQ,            FROM_OWN,    CHECK_DEFEAT_ENEMY, tiq::kOneDown},
    {TALKS_TIQ,            FROM_OWN,    CHECK_HIT_AS_EASY_MARK, tiq::kTheyReadYou},
    {TALKS_QIB_OF_CARRIER, FROM_VK,     CHECK_NEAR_ENEMY,   qib::kTooClose},
    {TALKS_QIB,            FROM_OWN,    CHECK_ALONE_TIME,   qib::kQuietAroundYou},
    {TALKS_QIB_OF_KILLS,   FROM_OWN,    CHECK_DEFEAT_ENEMY, qib::kOneDown},
    {TALKS_QIB,            FROM_OWN,    CHECK_HIT_AS_EASY_MARK, qib::kTheyReadYou},
};

// What Zud and Wox answer to a call for support: the first of three voices by skill, or what Tiq or Qib says
// for them. Where there are both, either is heard.
struct ANSWER {
    Voice own = {}, tiq = {}, qib = {};
};
constexpr ANSWER kAnswers[][2] = {
    {}, // There was no call.
    // He attacks.
    {{zud_says::kAttacks}, {wox_says::kAttacks}},
    // He is busy.
    {{zud_says::kBusy}, {wox_says::kBusy}},
    // The target is out of his reach, or there is none.
    {{zud_says::kSeesNothing, tiq::kZudSeesNothing, qib::kZudSeesNothing},
     {wox_says::kSeesNothing, tiq::kWoxSeesNothing, qib::kWoxSeesNothing}},
    // He is reloading.
    {{zud_says::kReloads}, {wox_says::kReloads}},
    // He is down.
    {{{}, tiq::kZudIsDown, qib::kZudIsDown}, {{}, tiq::kWoxIsDown, qib::kWoxIsDown}},
    // He knows of no enemy.
    {{zud_says::kNobodyHere}, {wox_says::kNobodyHere}},
};
// clang-format on

constexpr float kMeetRange = 5000, kNearRange = 2500;
constexpr int seconds(int s) {
    return s * int(kFramesPerSecond);
}

// The flags of this frame and of the one before, by speaker and situation.
using _TK_COMM_CIRCUMSTANCES = std::array<std::array<bool, kSituations>, kSpeakers>;
_TK_COMM_CIRCUMSTANCES master, previous;

// For how many frames something has been so, by speaker.
struct {
    int alone_counter, no_enemy_counter, lock_ON_counter, lock_OFF_counter, damage_wait;
    int easily_hit; // the force of such hits, all in all
} counters[kSpeakers];

// The machine or the field unit that has shot an enemy down in this frame.
const _CTRL_WZ *dead_wz;
const void *dead_un;

// The checks
// ----------

bool enemy_within(float range, const VECTOR &pos) {
    for (int i = 0; i < kEnemySlots; i++)
        if (InfoIndicator.flag & kInfoEnemy << i && GmLength(InfoIndicator.pos_enemy[i] - pos) <= range)
            return true;
    return false;
}

// Asked once a frame as `frames` grows, this is true at a random moment after `from` and before `until`.
// Every moment is as likely.
bool comes_between(int frames, int from, int until) {
    return frames > from && frames < until && std::rand() % (until - frames) == 0;
}

void check_life(int from, float life) {
    master[from][CHECK_LIFE_50] |= life < .5f;
    master[from][CHECK_LIFE_25] |= life < .25f;
    master[from][CHECK_LIFE_0] |= life <= 0;
}

void check_alone(int from, bool alone) {
    int &frames = counters[from].alone_counter;
    frames = alone ? frames + 1 : 0;
    master[from][CHECK_ALONE_TIME] = frames > seconds(120);
}

// Of two enemies that fall in one frame only the first counts.
void find_victor() {
    dead_wz = nullptr;
    dead_un = nullptr;
    for (int i = 0; i < kEnemySlots; i++) {
        const _CTRL_WZ *const wz = GmCtrlWzWork[kFirstEnemySlot + i];
        if (InfoIndicator.flag & kInfoEnemy << i && wz && wz->status & kWzHit && wz->life <= 0) {
            dead_wz = wz->attack_wz;
            dead_un = wz->attack_unit;
            return;
        }
    }
}

// By a pilot who has seen him stand, or run on evenly. Whoever fences is right to stand. The attacker may
// have left the field since he fired.
bool is_hit_as_easy_mark(const _CTRL_WZ &player) {
    constexpr float kFences = 1000;
    const auto attacker = std::ranges::find(GmCtrlWzWork, player.attack_wz);
    return player.status & kWzHit && player.attack_wz && attacker != std::end(GmCtrlWzWork) &&
           GmLength(player.worldpos - player.attack_wz->worldpos) > kFences &&
           gm_WzAIData[attacker - std::begin(GmCtrlWzWork)].battle.persists;
}

void TkCheckOwnCircumstances() {
    const _INFO_INDICATOR &info = InfoIndicator;
    auto &own = master[FROM_OWN];
    own[CHECK_CHARGE] |= info.far.bullet == 0 && info.far.pack > 0 && info.far.charge > 0;
    own[CHECK_OVERHEAT] |= info.vernier > 0 && info.vernier >= info.vernier_overheat;
    check_alone(FROM_OWN, !enemy_within(kMeetRange, info.pos_own));

    // Once it has cost him something he is told why he is hit.
    constexpr int kLesson = 400;
    int &easily_hit = counters[FROM_OWN].easily_hit;
    if (const _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot]; player && is_hit_as_easy_mark(*player))
        easily_hit += player->hit_pow;
    own[CHECK_HIT_AS_EASY_MARK] = easily_hit >= kLesson;

    find_victor();
    own[CHECK_DEFEAT_ENEMY] = dead_wz && dead_wz->wztype <= kWzTAVG1 && std::rand() % 2 &&
                              !(GmStageFlg & GmStage->radio.kills_silent_after);
}

// A state that lasts is remarked on once, and again only after it has been broken.
void check_lasting(bool &flag, int &frames, bool lasts, int from, int until) {
    if (!lasts) {
        flag = false;
        frames = 0;
    } else if (!flag) {
        flag = comes_between(frames++, from, until);
    }
}

void check_wingman(int from, int place) {
    if (const int64_t most = InfoIndicator.support_life_max[place]; most > 0)
        check_life(from, float(InfoIndicator.support_life[place]) / float(most));

    const _CTRL_WZ *const wz = GmCtrlWzWork[kFirstWingmanSlot + place];
    if (!wz || wz->status & kWzDead)
        return;
    auto &flags = master[from];
    auto &count = counters[from];
    const bool searched = GmAI_IndicatorStatus[place].searched;
    flags[CHECK_MEET_ENEMY] |= searched && count.no_enemy_counter > seconds(10);
    count.no_enemy_counter = searched ? 0 : count.no_enemy_counter + 1;

    const bool locked = wz->bns.flag & kLockedOn;
    check_lasting(flags[CHECK_LOCKON_TIME], count.lock_ON_counter, locked, seconds(45), seconds(75));
    check_lasting(flags[CHECK_LOCKOFF_TIME], count.lock_OFF_counter, !locked, seconds(150), seconds(210));
}

void TkCheckSupportCircumstances() {
    const RADIO &radio = GmStage->radio;
    if (GmStageFlg & radio.wingmen_silent_after)
        return;
    check_wingman(radio.pilots_swapped ? FROM_WOX : FROM_ZUD, 0);
    if (!radio.second_wingman_after || GmStageFlg & radio.second_wingman_after)
        check_wingman(radio.pilots_swapped ? FROM_ZUD : FROM_WOX, 1);

    // The wingmen's speakers have the numbers of their pilots.
    const bool by_wingman = dead_wz && dead_wz->wztype >= kWzJOWB1 && dead_wz->wztype <= kWzBUQC1;
    for (const int from : {FROM_ZUD, FROM_WOX})
        master[from][CHECK_DEFEAT_ENEMY] = by_wingman && dead_wz->pilot == from;
}

void TkCheckUnitCircumstances() {
    _ISH_THINKOBJ *const unit = giGetSerialUnitAdd(CmnGlobalData->flg & GLB_ALTERNATIVE ? 1 : 0);
    if (!unit || !(unit->status & kThinkTimed) || unit->status & kThinkLost)
        return;
    auto &flags = master[FROM_UNIT];
    auto &count = counters[FROM_UNIT];
    int vitality = 0;
    giGetUnitVitality(unit, &vitality);
    check_life(FROM_UNIT, unit->vitality_max ? float(vitality) / float(unit->vitality_max) : 0);

    // Hits that follow one another within ten seconds are one event.
    if (count.damage_wait >= 0) {
        count.damage_wait--;
    } else {
        flags[CHECK_DAMAGE] = unit->status & kThinkStruck;
        unit->status &= ~kThinkStruck;
        if (flags[CHECK_DAMAGE])
            count.damage_wait = seconds(10);
    }

    const bool alone = !enemy_within(kMeetRange, unit->unit->pos);
    flags[CHECK_MEET_ENEMY] = !alone && (flags[CHECK_MEET_ENEMY] || count.alone_counter > seconds(30));
    check_alone(FROM_UNIT, alone);
    flags[CHECK_DEFEAT_ENEMY] = dead_un == unit;
}

void TkCheckVKCircumstances() {
    const _ISH_TARGET_INF *carrier = giGetTargetInf(nullptr);
    while (carrier && carrier->id != GmStage->radio.carrier_target)
        carrier = giGetTargetInf(carrier);
    // Whoever fights at the edge of a range isn't announced each time that he steps over it.
    constexpr float kGone = 1.4f;
    const auto follow = [&](bool &flag, float range) {
        flag = carrier && enemy_within(flag ? range * kGone : range, carrier->pos);
    };
    follow(master[FROM_VK][CHECK_MEET_ENEMY], kMeetRange);
    follow(master[FROM_VK][CHECK_NEAR_ENEMY], kNearRange);
}

void TkCheckSystemCircumstances() {
    auto &flags = master[FROM_SYSTEM];
    const int time = int(GmBattleTimeCnt);
    flags[CHECK_TIME_30] = flags[CHECK_TIME_30] || comes_between(time, seconds(25), seconds(35));
    flags[CHECK_TIME_60] = flags[CHECK_TIME_60] || comes_between(time, seconds(50), seconds(70));
}

// The player's own check comes first, since it finds who has shot an enemy down.
void TkCheckCircumstances() {
    const uint32_t checks = GmStage->radio.checks;
    if (checks & RADIO_OWN)
        TkCheckOwnCircumstances();
    if (checks & RADIO_WINGMEN)
        TkCheckSupportCircumstances();
    if (checks & RADIO_UNIT)
        TkCheckUnitCircumstances();
    if (checks & RADIO_CARRIER)
        TkCheckVKCircumstances();
    if (checks & RADIO_CLOCK)
        TkCheckSystemCircumstances();
}

// The lines
// ---------

bool rises(int from, int item) {
    return master[from][item] && !previous[from][item];
}

// Whoever isn't a wingman grows with the better of the two.
uint32_t skill(int from) {
    const uint32_t zud = CmnSaveData->story.zud_skill.level, wox = CmnSaveData->story.pelnor_skill.level;
    return from == FROM_ZUD ? zud : from == FROM_WOX ? wox : std::max(zud, wox);
}

int choose_voice(const _TK_COMM_TERMS &term) {
    const int others = (term.instead[0].stream != 0) + (term.instead[1].stream != 0);
    if (const int choice = others ? std::rand() % (others + 1) : 0; choice < others)
        return term.instead[choice].stream;
    const auto &voices = term.voice_no.by_level;
    return voices[voices[1].stream ? skill(term.from) : 0].stream;
}

// The answers go by the pilot who flies in the slot that was called.
void TkCommJudgmentSupportAttack() {
    for (int place = 0; place < 2; place++) {
        const int pilot = GmStage->radio.pilots_swapped ? 1 - place : place;
        const auto spt = size_t(GmAI_IndicatorStatus[place].spt);
        if (spt >= std::size(kAnswers))
            continue;
        if (spt == SPT_ATTACKS)
            sien_hatudou[pilot]++;
        const ANSWER &answer = kAnswers[spt][pilot];
        const int for_him = (GmStage->radio.talkers & TALKS_TIQ ? answer.tiq : answer.qib).stream;
        if (answer.own.stream && (!for_him || std::rand() % 2))
            CikSDStream_start(answer.own.stream + int(skill(FROM_ZUD + pilot)), 0);
        else if (for_him)
            CikSDStream_start(for_him, 0);
    }
}

void TkCommJudgment() {
    const RADIO &radio = GmStage->radio;
    for (const _TK_COMM_TERMS &term : terms) {
        // An enemy who is near at once isn't announced as coming first.
        const bool outdone = term.item == CHECK_MEET_ENEMY && rises(term.from, CHECK_NEAR_ENEMY);
        const bool talks = term.stage_flag == kWatched || term.stage_flag & radio.talkers;
        if (talks && rises(term.from, term.item) && !outdone)
            CikSDStream_start(choose_voice(term), 0);
    }
    if (radio.checks & RADIO_WINGMEN)
        TkCommJudgmentSupportAttack();
}

// KEPT: the whole game's random numbers start anew here in every frame, from how the battle stands.
void reseed() {
    const _INFO_INDICATOR &info = InfoIndicator;
    const int64_t parts[] = {GmModeFrameCnt, GmBattleTimeCnt,         info.life,
                             info.vernier,   int64_t(info.pos_own.x), int64_t(info.pos_own.z)};
    int64_t seed = GmStage->number - 1;
    for (const int64_t part : parts)
        seed = (seed + part) % INT32_MAX;
    std::srand(uint32_t(seed));
}

} // namespace

void TkResetRadio() {
    master = previous = {};
    std::ranges::fill(sien_hatudou, 0);
    for (auto &count : counters)
        count = {};
}

void TkCommunicationBase() {
    reseed();
    if (!GetGmEventWait()) {
        TkCheckCircumstances();
        TkCommJudgment();
    }
    previous = master;
}
