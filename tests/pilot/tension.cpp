#include "tests/pilot/tension.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/gm/hud/gtk_score.h"
#include "prg/gm/weapon_work.h"
#include <algorithm>
#include <cstdio>
#include <string>
#include <utility>
#include <vector>

namespace {

constexpr float kClose = 3000, kInReach = 5000;
constexpr float kUnitInReach = 2500; // of a field unit

// From the calmest to the tensest; the characters that stand for them.
enum Tension { kNobody, kFarAway, kReaches, kNear, kFight };
constexpr char kMarks[] = " .-+#";

struct Slice { // of ten seconds
    Tension tension = kNobody;
    int foes = 0;
    float hurt = 0, allies = 0;
    float hull = 0; // of what has to be guarded, as a share, at the end
};

constexpr uint32_t kSlice = 10 * kFramesPerSecond;
std::vector<Slice> slices;
uint32_t quiet, longest_quiet, quiet_until;

const _CTRL_WZ &player() {
    return *GmCtrlWzWork[kPlayerSlot];
}

Tension nearest_foe() {
    Tension tension = kNobody;
    for (const _CTRL_WZ *wz : GmCtrlWzWork)
        if (GmWzIsAlive(wz) && wz->belong != player().belong) {
            const float distance = GmLength(wz->worldpos - player().worldpos);
            tension = std::max(tension, distance < kClose     ? kNear
                                        : distance < kInReach ? kReaches
                                                              : kFarAway);
        }
    for (const _ISH_TARGET_INF *target = giGetTargetInfAll(nullptr); target; target = target->next)
        if ((target->kind == kVorxUnit) == (player().belong == kSideQuir) && target->think &&
            giIsResident(*target->think) && !(target->think->status & kThinkLost) &&
            GmLength(target->unit->pos - player().worldpos) < kUnitInReach)
            tension = kNear;
    return tension;
}

bool strikes() {
    return std::ranges::any_of(bul_hit_array, [](const _MK_BUL_HIT_STATUS &hit) {
        return hit.user_wz == &player() && (hit.wz || hit.unit);
    });
}

// What the orders name, where the HUD shows no carrier.
const _ISH_THINKOBJ *ward_unit;

bool has_ward() {
    return GmStage->radio.carrier.kind != CARRIER::NONE || ward_unit;
}

float ward_hull() {
    if (GmStage->radio.carrier.kind != CARRIER::NONE)
        return TkCarrierHull();
    int left = 0;
    giGetUnitVitalityBody(ward_unit, &left);
    return TkFilled(left, ward_unit->vitality_max_body);
}

// Without anything whose hull is shown, the shots at its side's field units count.
float harm_to_allies() {
    static float before[kWzSlots], hull_before = 0;
    constexpr float kWholeHull = 1000;
    float harm = 0;
    for (int slot = kPlayerSlot + 1; slot < kWzSlots; slot++) {
        const _CTRL_WZ *const wz = GmCtrlWzWork[slot];
        const float life = GmWzIsAlive(wz) && wz->belong == player().belong ? float(wz->life) : 0;
        harm += std::max(before[slot] - life, 0.f);
        before[slot] = life;
    }
    if (has_ward()) {
        const float hull = ward_hull();
        harm += std::max(hull_before - hull, 0.f) * kWholeHull;
        hull_before = hull;
    } else {
        for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array)
            if (hit.unit && hit.unit->side == (player().belong == kSideQuir ? kQuirUnit : kVorxUnit))
                harm += float(hit.pow);
    }
    return harm;
}

char digit(float lost) {
    constexpr float kStep = 50;
    return lost <= 0 ? '.' : char('1' + std::min(int(lost / kStep), 8));
}

// Weapons and blades have the numbers of weapon_id.h, and every factor that isn't 1 has a reason.
void print_hits() {
    constexpr std::pair<const char *, float WZ_HARM::*> kFactors[] = {
        {"armour", &WZ_HARM::armour},   {"endurance", &WZ_HARM::endurance}, {"part", &WZ_HARM::part},
        {"reeling", &WZ_HARM::reeling}, {"opening", &WZ_HARM::opening},     {"force", &WZ_HARM::force}};
    for (const _CTRL_WZ *wz : GmCtrlWzWork) {
        if (!wz || !(wz->status & kWzHit) || (wz != &player() && wz->attack_wz != &player()))
            continue;
        const auto named = [](const _CTRL_WZ *machine) {
            return GmWzInfo[machine->wztype].name + (" in slot " + std::to_string(machine->workno));
        };
        std::printf("pilot sees %s hit by %s with %s %d: %d", named(wz).c_str(),
                    wz->attack_wz ? named(wz->attack_wz).c_str() : "the field",
                    wz->status & kWzHitByBlow ? "blade" : "weapon", wz->hit_bul_kind, wz->hit_pow);
        for (const auto &[name, factor] : kFactors)
            if (wz->harm.*factor != 1)
                std::printf(" x %s %.2f", name, double(wz->harm.*factor));
        std::printf(" = %d%s, loses %d\n", wz->harm.dealt, wz->harm.guarded ? " on its guard" : "",
                    wz->harm.lost);
    }
}

template <class Mark> void print_row(const char *name, Mark mark) {
    std::string row;
    for (const Slice &slice : slices)
        row += mark(slice);
    std::printf("pilot's %-6s |%s|\n", name, row.c_str());
}

} // namespace

void feel_tension(int ward) {
    static int64_t life_before = 0;
    print_hits();
    ward_unit = giGetSerialUnitAdd(ward);
    slices.resize(GmBattleTimeCnt / kSlice + 1);
    Slice &slice = slices.back();
    const float hurt = float(std::max<int64_t>(life_before - player().life, 0)), allies = harm_to_allies();
    life_before = player().life;
    const Tension tension = hurt > 0 || strikes() ? kFight : nearest_foe();
    slice.tension = std::max(slice.tension, tension);
    slice.hurt += hurt;
    slice.allies += allies;
    if (has_ward())
        slice.hull = ward_hull();
    slice.foes = int(std::ranges::count_if(
        GmCtrlWzWork, [](const _CTRL_WZ *wz) { return GmWzIsAlive(wz) && wz->belong != player().belong; }));

    quiet = tension > kFarAway || allies > 0 ? 0 : quiet + 1;
    if (quiet > longest_quiet) {
        longest_quiet = quiet;
        quiet_until = GmBattleTimeCnt;
    }
}

void print_tension(bool won) {
    print_row("fight", [](const Slice &slice) { return kMarks[slice.tension]; });
    print_row("foes", [](const Slice &slice) { return char('0' + std::min(slice.foes, 9)); });
    print_row("hurt", [](const Slice &slice) { return digit(slice.hurt); });
    print_row("allies", [](const Slice &slice) { return digit(slice.allies); });
    if (has_ward())
        print_row("ward",
                  [](const Slice &slice) { return char('0' + std::clamp(int(slice.hull * 10), 0, 9)); });
    std::printf("pilot's longest quiet: %u s until %02u:%02u\n", longest_quiet / kFramesPerSecond,
                quiet_until / kFramesPerSecond / 60, quiet_until / kFramesPerSecond % 60);
    if (!won)
        return;
    const TK_RESULT_SCORE &result = score[GmStage->number - 1];
    std::printf("pilot's points: time %.0f, life %.0f, mission %.0f, machines %.0f, others %.0f\n",
                result.time_point, result.durab_point, result.accomp_point, result.wz_break_point,
                result.ship_break_point + result.other_break_point);
}
