// How a mission is written. A script is a list of blocks, each `when(conditions).then(actions)`, and the
// compiler turns it into the commands of def/mission.h: it numbers entries, flags and timers, collects the
// floats and resolves the jumps. A jump to nowhere or a table that overflows doesn't build.
//
// In every frame the blocks are tried from the first. One that runs to its end is done for good, and ends the
// frame. So a script begins with what can happen at any time, lets `in_step` lead to the section of the
// running phase, and closes every section with `end_of_section`.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/stages/def/fieldunit.h"
#include "prg/gm/stages/def/mission.h"
#include "prg/gm/stages/pilots.h"
#include "prg/gm/stages/voices.h"
#include "prg/gm/tb_prm.h"
#include "prg/gm/unit_work.h"
#include <bit>
#include <numbers>
#include <stdexcept>

namespace script {
using namespace pilots;
using namespace voices;

// ---- The cast ----

struct Heading {
    float radians = 0;
    constexpr Heading operator-() const { return {-radians}; }
};
constexpr Heading operator""_deg(unsigned long long degrees) { // from north towards east
    return {float(double(degrees) * std::numbers::pi / 180)};
}

struct Pilot {
    int number;
};
constexpr Pilot kZud{kPilotZud}, kWox{kPilotWox}, kVorxCommander{4}, kVeqAce{5}, kQuirPilot{21},
    kVorxPilot{22};

struct Character : std::span<const WZCHAR> {
    constexpr Character(const WZCHAR &one) : span(&one, 1) {}
    constexpr Character(const std::array<WZCHAR, 3> &by_skill) : span(by_skill) {}
};

// An entry that has yet to be told where it starts and what it does there.
struct Orders {
    ENTRY entry;

    // With several routes, `enter` chooses. It starts again at the end, unless its preset says otherwise.
    constexpr ENTRY walks(ROUTE first, ROUTE second = {}, ROUTE third = {}, ROUTE fourth = {}) const {
        ENTRY e = entry;
        e.ai_type = AI_WALKS;
        for (const ROUTE &route : {first, second, third, fourth})
            if (route.num)
                e.root[e.rootnum++] = route;
        return e;
    }
    constexpr ENTRY defends(ROUTE post, float radius, Heading facing = {}) const {
        return standing(post, facing, AI_DEFENDS, {radius, 0});
    }
    constexpr ENTRY follows(const ENTRY &leader, POINT offset, ROUTE start) const {
        ENTRY e = standing(start, {}, AI_FOLLOWS, offset);
        e.leader = &leader;
        return e;
    }
    constexpr ENTRY escorts_first_target(POINT offset, ROUTE start) const {
        ENTRY e = standing(start, {}, AI_FOLLOWS_SLOT, offset);
        e.ai_prm = AI_FIRST_TARGET;
        return e;
    }
    constexpr ENTRY standing(ROUTE at, Heading facing, AI_TYPE type, POINT ai_fl) const {
        ENTRY e = entry;
        e.ang = facing.radians;
        e.root[e.rootnum++] = at;
        e.ai_type = type;
        e.ai_fl[0] = ai_fl.x, e.ai_fl[1] = ai_fl.z;
        return e;
    }
};
constexpr Orders machine(WZ_TYPE type, Pilot pilot, Character character, const AI_PRESET &preset) {
    return {{.type = type, .pilot = pilot.number, .wz_char = character, .ai_pat = &preset}};
}
// For `order`. KEPT: they name no pilot, so a wingman who gets them forgets its skill.
constexpr Orders orders(Character character, const AI_PRESET &preset) {
    return {{.wz_char = character, .ai_pat = &preset}};
}
// For whoever differs from the rest of his side. An ace is met alone, or leads the others.
constexpr STRENGTH kAce = {.lasts = 1.5f, .hurts = 2};
constexpr ENTRY with(STRENGTH strength, ENTRY entry) {
    entry.strength = strength;
    return entry;
}
// The player's start; or a place for `put`.
constexpr ENTRY place(ROUTE at, Heading facing = {}) {
    return Orders{}.standing(at, facing, AI_NONE, {});
}

constexpr SLOT with_foot_missiles(WZ_TYPE type) {
    return {type, true};
}
// The player's slot has the usual type here, and in the stage the one that was chosen.
constexpr CAST cast(WZ_TYPE player, std::initializer_list<SLOT> allies, std::initializer_list<SLOT> enemies) {
    if (enemies.size() > kEnemySlots)
        throw std::logic_error("the display shows no more enemies than that");
    CAST c;
    c.slot[0] = {player};
    std::ranges::copy(allies, &c.slot[1]);
    std::ranges::copy(enemies, &c.slot[4]);
    return c;
}
constexpr CAST with(STRENGTH of_enemies, CAST c) {
    c.enemies = of_enemies;
    return c;
}
constexpr CAST searched_downward(CAST c) {
    c.searched_downward = true;
    return c;
}

// ---- What blocks are made of ----

struct Flag;
struct Timer;

// A number; or what becomes one. Entries, flags and timers are numbered in the order in which the script
// names them, and floats become their place in its table.
struct Param {
    int number = 0;
    const ENTRY *entry = nullptr;
    const Flag *flag = nullptr;
    const Timer *timer = nullptr;
    std::array<float, 4> fl = {};
    size_t floats = 0;

    constexpr Param(int n = 0) : number(n) {}
    constexpr Param(const ENTRY &e) : entry(&e) {}
    constexpr Param(const Flag &f);
    constexpr Param(const Timer &t) : timer(&t) {}
    static constexpr Param of(std::initializer_list<float> values) {
        Param p;
        for (const float value : values)
            p.fl[p.floats++] = value;
        return p;
    }
};

struct Word {
    uint8_t cmd = EVE_CMD_DUMMY; // as in EVE_CMD
    Param prm[3] = {};
    const Timer *timer = nullptr; // its number is added to the code
};

// One or more commands. `Kind` only keeps conditions, actions and whole blocks apart.
template <class Kind, size_t kCapacity> struct Words {
    std::array<Word, kCapacity> word = {};
    size_t count = 0;

    constexpr Words() = default;
    constexpr Words(uint8_t cmd, Param p1 = {}, Param p2 = {}, Param p3 = {}) {
        word[count++] = {cmd, {p1, p2, p3}};
    }
    template <class Other, size_t n> constexpr void add(const Words<Other, n> &more) {
        for (size_t i = 0; i < more.count; ++i)
            word.at(count++) = more.word[i];
    }
    friend constexpr Words operator+(Words first, const Words &second) {
        first.add(second);
        return first;
    }
};
using Condition = Words<struct Tests, 2>;
using Action = Words<struct Acts, 1>;
using Blocks = Words<struct Runs, 24>;

// A section, and the step in which the script is led there.
struct Label {
    int tag, step = tag;
};
constexpr Label kOpening{100, 0}, kWon{200}, kLost{250}, kEndOfScript{255};

struct Opening {
    Blocks block;
    constexpr Blocks then(const std::same_as<Action> auto &...actions) const {
        Blocks whole = block;
        (whole.add(actions), ...);
        return whole;
    }
};
constexpr Opening section(Label label) {
    return {{EVE_CMD_TAG, label.tag}};
}
constexpr Opening when(const std::convertible_to<Condition> auto &...conditions) {
    Opening opening = {{EVE_CMD_TAG}};
    (opening.block.add(Condition(conditions)), ...);
    return opening;
}
constexpr Blocks once(const auto &...actions) {
    return when().then(actions...);
}

// Something that is measured: comparing it makes a condition.
template <class Test> struct Quantity {
    Test test;
    constexpr Condition operator>=(auto n) const { return test(EVE_AT_LEAST, n); }
    constexpr Condition operator<=(auto n) const { return test(EVE_AT_MOST, n); }
    constexpr Condition operator==(auto n) const { return test(EVE_EQUAL, n); }
};
constexpr int bound(EVE_RELATION relation) {
    return relation != EVE_EQUAL ? relation : throw std::logic_error("this is compared by >= or <=");
}
constexpr auto exactly(auto test) {
    return Quantity{[=](EVE_RELATION relation, int n) {
        return relation == EVE_EQUAL ? test(n) : throw std::logic_error("this is compared by ==");
    }};
}

// ---- Time ----

struct Time {
    int seconds;
    constexpr Time operator+(Time more) const { return {seconds + more.seconds}; }
};
constexpr Time operator""_s(unsigned long long n) {
    return {int(n)};
}
constexpr Time operator""_min(unsigned long long n) {
    return {int(n) * 60};
}

struct Clock {
    EVE_CHECK code;
    constexpr Condition operator>=(Time t) const { return {code, t.seconds / 60, t.seconds % 60, 1}; }
};
constexpr Clock battle_time{EVE_CHK_TIME}, since_last_scene{EVE_CHK_LCTIME}; // or since the battle began

// A clock that the script may set back. It has room for four.
struct Timer {
    constexpr Condition operator>=(Time t) const {
        Condition condition = Clock{EVE_CHK_WKTIME} >= t;
        condition.word[0].timer = this;
        return condition;
    }
};
constexpr Action restart(const Timer &timer) {
    return {EVE_CLEAR_WKTIMER, timer};
}

// ---- Flags ----

// One without a bit is the script's own.
struct Flag {
    int bit = -1;
    EVE_FLAGS word = EVE_WORK_FLAGS;
    constexpr operator Condition() const { return {EVE_CHK_FLAG, *this, 0, word}; }
    constexpr Condition operator!() const { return {EVE_CHK_FLAG, *this, 1, word}; }
};
constexpr Param::Param(const Flag &f) : number(f.bit), flag(f.bit < 0 ? &f : nullptr) {}
constexpr Action set(const Flag &flag) {
    return {EVE_SET_FLAGSET, flag, 0, flag.word};
}
constexpr Flag story_flag(uint32_t bit) { // It is read from the save, and set for the result.
    return {std::countr_zero(bit), EVE_STORY_FLAGS};
}
constexpr Flag licensed(EXTRA_UNIT unit) {
    return {unit, EVE_LICENCE_FLAGS};
}
constexpr Flag alternative_mission{EVE_ALTERNATIVE}, story_completed = story_flag(STORY_COMPLETED);
constexpr Flag zud_lost{std::countr_zero(uint32_t{RESULT_ZUD_LOST}), EVE_RESULT_FLAGS},
    wox_lost{std::countr_zero(uint32_t{RESULT_WOX_LOST}), EVE_RESULT_FLAGS};
constexpr Flag charge_thrown{std::countr_zero(uint32_t{kChargeThrown}), EVE_FIELD_FLAGS}; // in this frame

// In the extra mode, the best machines have to do more for a win.
constexpr Condition best_machine{EVE_CHK_RANK, 0, EVE_EQUAL}, lesser_machine{EVE_CHK_RANK, 1, EVE_EQUAL};

// Commands name a bit of a record's word by its number.
constexpr int bit(uint64_t flag) {
    return std::has_single_bit(flag) ? std::countr_zero(flag) : throw std::logic_error("this isn't one bit");
}

// ---- Machines: conditions. All but `destroyed` are false of one that isn't on the field. ----

constexpr auto life(const ENTRY &who) { // per cent; 0 only when nothing is left
    return Quantity{[e = &who](EVE_RELATION r, int n) {
        return Condition{EVE_CHK_WZ_LIFE, *e, n, bound(r)};
    }};
}
constexpr auto machines(WZ_SIDE side) { // on the field, wrecks that stay among them
    return Quantity{[=](EVE_RELATION r, int n) { return Condition{EVE_CHK_WZ_NUM, n, r, side}; }};
}
constexpr auto machines(WZ_TYPE type) {
    return Quantity{[=](EVE_RELATION r, int n) { return Condition{EVE_CHK_WZ_TYPE_NUM, type, n, r}; }};
}
constexpr Condition on_field(const ENTRY &who) {
    return {EVE_CHK_WZ_DOA, who, 1};
}
constexpr Condition destroyed(const ENTRY &who) { // or withdrawn
    return {EVE_CHK_WZ_DOA, who, 0};
}
constexpr Condition room_for(const ENTRY &who) {
    return {EVE_CHK_WZ_ENTRY2, who, GmWzSide(who.type)};
}
constexpr Condition flies(const ENTRY &who, WZ_TYPE type) {
    return {EVE_CHK_WZ_TYPE, who, type};
}
constexpr Condition on_the_ground(const ENTRY &who) {
    return {EVE_CHK_WZ_STATUS, who, bit(kWzOnGround)};
}
constexpr Condition locks(const ENTRY &who, const ENTRY &target) {
    return {EVE_CHK_WZ_LOCK_WZ, who, target};
}
constexpr Condition stands_on(const ENTRY &who, const ENTRY &below) {
    return {EVE_CHK_WZ_RIDE_WZ, who, below};
}
constexpr Condition within(float distance, const ENTRY &who, const ENTRY &other) {
    return {EVE_CHK_RNG_WZ_WZ, who, other, Param::of({distance})};
}
constexpr Condition within(float distance, const ENTRY &who, POINT centre) {
    return {EVE_CHK_WZ_AREA, who, Param::of({centre.x, 0, centre.z, distance})};
}

constexpr auto coordinate(EVE_CHECK code, Param who, int axis) {
    return Quantity{[=](EVE_RELATION r, int line) {
        return Condition{code, who, Param::of({float(line)}), axis + 10 * bound(r)};
    }};
}
constexpr auto x_of(const ENTRY &who) {
    return coordinate(EVE_CHK_WZ_LINE, who, 0);
}
constexpr auto z_of(const ENTRY &who) {
    return coordinate(EVE_CHK_WZ_LINE, who, 2);
}

// Hits of this frame.
struct Hit {
    int kind;
};
constexpr Hit kAnyhow{EVE_ANY_HIT}, kOnBody{EVE_ON_BODY}, kOnShield{EVE_ON_SHIELD}, kByShot{EVE_SHOT},
    kByBlow{EVE_BLOW}, kShotOnBody{EVE_SHOT + EVE_ON_BODY}, kBlowOnBody{EVE_BLOW + EVE_ON_BODY};
constexpr Condition is_hit(const ENTRY &victim, Hit how = kAnyhow) {
    return {EVE_CHK_WZ_HIT, victim, how.kind};
}
constexpr Condition hits(const ENTRY &attacker, const ENTRY &victim, Hit how = kAnyhow) {
    return {EVE_CHK_WZ_HIT_WZ, victim, how.kind, attacker};
}
constexpr Condition hit_by_other_type(const ENTRY &victim) { // than the player's
    return {EVE_CHK_WZ_ATC_WZTYPE, victim, EVE_PLAYERS_TYPE, 1};
}
constexpr Condition hit_by_field_unit(const ENTRY &victim, int type) {
    return {EVE_CHK_WZ_ATC_UNITTYPE, victim, type};
}
constexpr Condition hit_by_tav_vulcan(const ENTRY &victim) {
    return {EVE_CHK_WZ_ATC_BULTYPE, victim, WP_TAV_VALCAN / 256, WP_TAV_VALCAN % 256};
}
// How a fight with an undying machine is won.
constexpr Condition beats(const ENTRY &winner, const ENTRY &ace) {
    return (life(ace) <= 1) + hits(winner, ace, kOnBody);
}

// ---- Machines: actions ----

// Which route an entry takes: the second if the player is west or south of the line.
struct RouteChoice {
    EVE_ROUTE mode = EVE_FIRST_ROUTE;
    Param line = {};
};
constexpr RouteChoice by_x(float x) {
    return {EVE_BY_X, Param::of({x})};
}
constexpr RouteChoice by_z(float z) {
    return {EVE_BY_Z, Param::of({z})};
}
constexpr RouteChoice
by_quarter(POINT centre) { // the player is north-west, north-east, south-west, south-east
    return {EVE_BY_QUARTER, Param::of({centre.x, centre.z})};
}
constexpr RouteChoice kFromAbove = {EVE_DROPS_IN};

// KEPT: without a free slot the entry silently stays out.
constexpr Action enter(const ENTRY &who, RouteChoice route = {}) {
    return {EVE_SET_WZSET, who, route.mode, route.line};
}
constexpr Action withdraw(const ENTRY &who) {
    return {EVE_SET_WZDEL, who};
}
constexpr Action withdraw(WZ_SIDE side) {
    return {EVE_SET_WZDEL_ALL, side};
}
constexpr Action limit(WZ_SIDE side, int count) { // for `room_for`
    return {EVE_SET_WZENTRY, count, side};
}
constexpr Action put(const ENTRY &who, const ENTRY &where) {
    return {EVE_SET_WZPOS, who, where};
}
constexpr Action order(const ENTRY &who, const ENTRY &what) {
    return {EVE_SET_WZAI, who, what};
}
constexpr Action wreck_stays(const ENTRY &who) {
    return {EVE_SET_WZFLAG, who, bit(kWzWreckStays), 0};
}
constexpr Action wreck_explodes(const ENTRY &who) {
    return {EVE_SET_WZFLAG, who, bit(kWzWreckStays), 1};
}
constexpr Action undying(const ENTRY &who) {
    return {EVE_SET_WZFLAG, who, bit(kWzUndying), 0};
}
constexpr Action mortal(const ENTRY &who) {
    return {EVE_SET_WZFLAG, who, bit(kWzUndying), 1};
}
// It stays down there, but counts as destroyed, and is nobody's target any more.
constexpr Action gives_up(const ENTRY &who) {
    return {EVE_SET_WZSTFLAG, who, bit(kWzDestroyed), 0};
}
constexpr Action fights_for(const ENTRY &who, WZ_SIDE side) {
    return {EVE_SET_WZBEL, who, side};
}
constexpr Action reserve_on(const ENTRY &who) {
    return {EVE_SET_VYRE, who, 1};
}
constexpr Action collapse(const ENTRY &who) {
    return {EVE_SET_WZDEAD, who};
}
constexpr Action assault(const ENTRY &who, const ENTRY &target) {
    return {EVE_SET_ASSULT, who, target};
}
constexpr Action form_file(const ENTRY &first, const ENTRY &second, const ENTRY &third) {
    return {EVE_SET_TVY, first, second, third};
}
constexpr Action file_attacks(const ENTRY &target) {
    return {EVE_SET_TVY_TRG, target};
}

// ---- Field units ----

// A run of serials. Not all of them need exist.
struct FieldUnits {
    int serial, count;
};
struct FieldUnit : FieldUnits {
    constexpr explicit FieldUnit(int number) : FieldUnits{number, 1} {}
};

constexpr auto life(FieldUnit unit) {
    return Quantity{[=](EVE_RELATION r, int n) {
        return Condition{EVE_CHK_UNIT_LIFE, unit.serial, n, bound(r)};
    }};
}
constexpr auto alive(FieldUnits units) { // and active
    return Quantity{[=](EVE_RELATION r, int n) {
        constexpr EVE_CHECK kCodes[] = {EVE_CHK_UNIT_LIVE_NUM_OVER, EVE_CHK_UNIT_LIVE_NUM_UNDER,
                                        EVE_CHK_UNIT_LIVE_NUM};
        return Condition{kCodes[r], units.serial, units.count, n};
    }};
}
constexpr auto x_of(FieldUnit unit) {
    return coordinate(EVE_CHK_UNIT_LINE, unit.serial, 0);
}
constexpr auto z_of(FieldUnit unit) {
    return coordinate(EVE_CHK_UNIT_LINE, unit.serial, 2);
}
constexpr Condition whole(FieldUnit unit) {
    return {EVE_CHK_UNIT_DOA, unit.serial, 1};
}
constexpr Condition destroyed(FieldUnit unit) {
    return {EVE_CHK_UNIT_DOA, unit.serial, 0};
}
constexpr Condition hits(FieldUnit attacker, const ENTRY &victim) {
    return {EVE_CHK_WZ_HIT_UNIT, victim, EVE_ANY_HIT, attacker.serial};
}
constexpr Condition fire_at_flying_player(FieldUnits units) {
    return {EVE_CHK_STG02_00, units.serial, units.count};
}
constexpr auto fighters_shot_down = exactly([](int n) { return Condition{EVE_CHK_UNIT_HUVKILL, n}; });

constexpr Action start(FieldUnits units) {
    return {EVE_SET_UNITSET, units.serial, units.count, 0};
}
constexpr Action halt(FieldUnits units) { // they are there, and do nothing
    return {EVE_SET_UNITSET, units.serial, units.count, 1};
}
constexpr Action withdraw(FieldUnits units) {
    return {EVE_SET_UNITDEL, units.serial, units.count};
}
constexpr Action chase_player(FieldUnit unit) {
    return {EVE_SET_UNIT_STATUS, unit.serial, bit(kThinkChases)};
}
constexpr Action show(FieldUnit unit) { // The player's camera turns to it.
    return {EVE_SET_UNIT_STATUS, unit.serial, bit(kThinkShown)};
}
constexpr Action undying(FieldUnit unit) {
    return {EVE_SET_UNIT_ATTR, unit.serial, bit(kObjSurvives)};
}
constexpr Action mortal(FieldUnit unit) { // again
    return {EVE_SET_UNIT_ATTR, unit.serial, bit(kObjSurvives), 1};
}
constexpr Action wreck(FieldUnit unit) { // by one damage state
    return {EVE_SET_UNIT_BREAK, unit.serial};
}

// ---- Buildings and the area ----

// One of the field's watched buildings. Its life is that of all its parts, or of its body alone.
struct Building {
    int display_number;
    bool body_alone = false;
    int slot = 0;
};
constexpr Action watch(Building b) { // its life now is 100 per cent
    return {EVE_SET_BUIL, b.slot, b.display_number, b.body_alone};
}
constexpr auto life(Building b) {
    return Quantity{[=](EVE_RELATION r, int n) { return Condition{EVE_CHK_BUIL_HP, b.slot, n, bound(r)}; }};
}
constexpr auto damage_state(Building b) {
    return exactly([=](int n) { return Condition{EVE_CHK_BUIL_BREAK, b.slot, n}; });
}
constexpr Condition within(float distance, const ENTRY &who, Building b) {
    return {EVE_CHK_RNG_WZ_BUIL, who, b.slot, Param::of({distance})};
}
constexpr auto buildings(WZ_SIDE side) { // that are targets, and stand
    return exactly([=](int n) { return Condition{EVE_CHK_TARGET_LEFT, n, side == kSideQuir}; });
}
constexpr Action area(int set) {
    return {EVE_SET_AREA, set};
}

// ---- Sound ----

constexpr Action say(Voice voice) {
    return {EVE_SET_VOICESET, voice.stream / 256, voice.stream % 256};
}
constexpr Action music(Music piece) {
    return {EVE_SET_BGMSET, piece.stream / 256, piece.stream % 256, 0};
}
constexpr Action music_once(Music piece) {
    return {EVE_SET_BGMSET, piece.stream / 256, piece.stream % 256, 1};
}
constexpr Action music_next(Music piece) {
    return {EVE_SET_BGMNEXT, piece.stream / 256, piece.stream % 256};
}
constexpr Action stop_music{EVE_SET_BGMSTOP};
constexpr Action sound(SE_NUMBER effect) {
    return {EVE_SE_SET, 0, effect, EVE_NOWHERE};
}
constexpr Action stop_sound{EVE_SE_CUT, 0};

// While it is held, the HUD's radio starts no talk of its own.
constexpr Action hold_radio = set({EVE_HOLDS_RADIO, EVE_STATE_FLAGS});
constexpr Action free_radio{EVE_SET_FLAGSET, EVE_HOLDS_RADIO, 1, EVE_STATE_FLAGS};
constexpr Condition radio_quiet{EVE_CHK_VOICE, 1};

// ---- The way through the script ----

constexpr Action go(Label label) { // forward only
    return {EVE_CMD_JMP_DONE, label.tag};
}
constexpr Action step(Label label) {
    return {EVE_SET_STEP, label.step};
}
constexpr Action end(END_CODE code) {
    return {EVE_SET_PROC, code};
}
constexpr Blocks in_step(Label label) {
    return when(Condition{EVE_CHK_STEP, label.step}).then(Action{EVE_CMD_JMP, label.tag});
}
constexpr Blocks end_of_section = once(Action{EVE_CMD_JMP, kEndOfScript.tag});

// Whole sections, which let the last words be spoken before they hand the battle to the manager. With
// `undying(player)` among them, no late shot takes a victory back. Whatever else can be lost is undying then
// too, or is asked for only after `in_step(kWon)`.
constexpr Blocks scene(Label label, END_CODE code, Label afterwards, const auto &...last_words) {
    return section(label).then(last_words..., hold_radio, step(label)) +
           when(radio_quiet).then(end(code), stop_music, step(afterwards)) + end_of_section;
}
constexpr Blocks ending(Label label, END_CODE code, const auto &...last_words) {
    return section(label).then(last_words..., hold_radio, step(label)) +
           when(radio_quiet).then(end(code), stop_music) + end_of_section;
}

// Once a wave's first machine is there, and whoever announced it has finished, the radio says from which side
// it comes. The condition says that `enter` took the first of its routes.
constexpr Blocks tell_side(const ENTRY &first, const Flag &told, Condition by_first_route, Voice from_there,
                           Voice otherwise) {
    return when(on_field(first), !told, radio_quiet, by_first_route).then(say(from_there), set(told)) +
           when(on_field(first), !told, radio_quiet).then(say(otherwise), set(told));
}

// Whoever is the last of its side on the field gets these orders.
constexpr Blocks when_alone(WZ_SIDE side, const ENTRY &orders, const std::same_as<ENTRY> auto &...each) {
    return (when(machines(side) == 1, on_field(each)).then(order(each, orders)) + ...);
}

// The XO1 switches its reserve system on when its life is low.
constexpr Flag reserve_announced;
constexpr Timer since_announced;
constexpr Blocks reserve_system(const ENTRY &player, int percent) {
    return when(flies(player, kWzXO1A1), life(player) <= percent)
               .then(set(reserve_announced), restart(since_announced), say(on_board::kReserveOn)) +
           when(reserve_announced, since_announced >= 4_s).then(reserve_on(player));
}

// ---- The compiler ----

// Give each tag its number and length, and each jump the distance from its block's tag to its label.
constexpr void gmev_tbl_decode(std::span<EVE_CMD> tbl) {
    size_t tag = 0;
    int blocks = 0;
    for (size_t at = 0; at < tbl.size(); ++at) {
        EVE_CMD &command = tbl[at];
        if (command.cmd == EVE_CMD_TAG || command.cmd == EVE_CMD_END) {
            tbl[tag].prm[2] = uint8_t(at - tag);
            tag = at;
        }
        if (command.cmd == EVE_CMD_TAG) {
            if (blocks == kEveBlocks)
                throw std::logic_error("too many blocks");
            command.prm[1] = uint8_t(blocks++);
        } else if (command.cmd == EVE_CMD_JMP || command.cmd == EVE_CMD_JMP_DONE) {
            size_t to = at;
            while (tbl[to].cmd != EVE_CMD_TAG || tbl[to].prm[0] != command.prm[0])
                if (++to == tbl.size())
                    throw std::logic_error("no such section after this jump");
            command.prm[1] = uint8_t((to - tag) / 256);
            command.prm[2] = uint8_t((to - tag) % 256);
        }
    }
}

// The first entry that the blocks name has to be the player's.
consteval SCRIPT compile(std::initializer_list<Blocks> blocks) {
    SCRIPT s;
    size_t length = 0, floats = 0;
    const Flag *flags[32] = {&alternative_mission}; // which has the first bit
    const Timer *timers[kEveTimers] = {};
    const auto number = [](auto &list, auto *one) {
        const auto at = std::ranges::find_if(list, [&](auto *other) { return !other || other == one; });
        if (at == std::end(list))
            throw std::logic_error("too many of these");
        *at = one;
        return at - list;
    };
    const auto place_of = [&](const Param &p) -> ptrdiff_t {
        if (p.entry) {
            const ptrdiff_t at = number(s.wzentry, p.entry);
            s.wzentry_num = std::max(s.wzentry_num, int(at) + 1);
            return at;
        }
        if (p.flag)
            return number(flags, p.flag);
        if (p.timer)
            return number(timers, p.timer);
        if (p.floats) {
            const auto at = std::search(s.fltbl, s.fltbl + floats, p.fl.begin(), p.fl.begin() + p.floats);
            if (at == s.fltbl + floats)
                for (size_t i = 0; i < p.floats; ++i)
                    s.fltbl[floats++] = p.fl[i];
            return at - s.fltbl;
        }
        return p.number >= 0 && p.number < 256 ? p.number : throw std::logic_error("this isn't a byte");
    };
    const auto add = [&](const Blocks &more) {
        for (const Word &word : std::span(more.word).first(more.count))
            s.tbl[length++] = {uint8_t(word.cmd + (word.timer ? number(timers, word.timer) : 0)),
                               {uint8_t(place_of(word.prm[0])), uint8_t(place_of(word.prm[1])),
                                uint8_t(place_of(word.prm[2]))}};
    };
    std::ranges::for_each(blocks, add);
    add(section(kEndOfScript).then(Action{EVE_CMD_END}));
    gmev_tbl_decode({s.tbl, length});
    return s;
}

} // namespace script
