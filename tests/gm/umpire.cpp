// All twelve stage programs once more, for stage_test, with an umpire who needn't wait for the mission: with
// VERDICT=won or VERDICT=lost in the environment, that is how the battle ends after a second; with
// VERDICT=turn, the player is as good as beaten by then, and the stage's middle scene comes. The umpire also
// says how the battle stands in each second, and counts the memory card's answers. With MISHAP="7 pulled"
// that befalls the card after the seventh.
#include "console/machine.h"
#include "console/panel.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "tests/gm/stage_program.h"
#include <bit>
#include <cstdlib>
#include <map>
#include <sstream>
#include <string>
#include <unistd.h>
#include <utility>

int mission_status() asm("__real__Z16GetGmEventStatusv");

namespace {

// It changes with the last bit of any place.
uint32_t digest_of_battle() {
    uint32_t digest = 0;
    const auto add = [&](uint32_t word) { digest = (digest ^ word) * 16777619; };
    const auto add_place = [&](const VECTOR &at) {
        for (const float value : {at.x, at.y, at.z})
            add(std::bit_cast<uint32_t>(value));
    };
    for (const _CTRL_WZ *wz : GmCtrlWzWork)
        if (GmWzIsAlive(wz)) {
            add_place(wz->worldpos);
            for (const int64_t gauge : {wz->life, wz->vernier, wz->far.bullet, wz->far.charge})
                add(uint32_t(gauge));
        }
    for (const _ISH_THINKOBJ &think : giGetFieldUnits())
        if (giIsResident(think))
            add_place(think.unit->pos);
    for (const _MK_EFF_OBJ *effect = eff_obj_array; effect; effect = effect->next)
        add(uint32_t(effect->frm));
    add_place(GmCtrlCameraWork->world_pos);
    return digest;
}

void tell_battle() {
    static uint32_t told;
    if (std::exchange(told, GmBattleTimeCnt) == GmBattleTimeCnt)
        return;
    if (told == 1)
        GmLog("umpire: flg %x, unit %x", CmnGlobalData->flg, CmnGlobalData->player_wzid);
    if (told % kFramesPerSecond == 0)
        GmLog("second %u: %08x", told / kFramesPerSecond, digest_of_battle());
}

// The first turn comes once, and the player's life is told when the battle goes on after it.
int first_turn() {
    static bool turned, told;
    _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    if (!std::exchange(turned, true)) {
        player->life = player->life_max / 5;
        return END_FIRST_TURN;
    }
    if (!std::exchange(told, true))
        GmLog("after the turn: %d %% life", int(100 * player->life / player->life_max));
    return mission_status();
}

void after_answer() {
    static int answers;
    GmLog("card answers %d", ++answers);
    const char *const plan = std::getenv("MISHAP");
    int when = 0;
    std::string what;
    if (!plan || !(std::istringstream(plan) >> when >> what) || when != answers)
        return;
    if (what == "killed")
        _exit(0);
    const std::map<std::string, CardKind> cards = {
        {"pulled", kNoCard}, {"full", kFullCard}, {"swapped", kGoodCard}, {"unformatted", kUnformattedCard}};
    put_in_card(machine::panel(), cards.at(what), what == "swapped");
}

} // namespace

// The linker leads the game manager's calls of GetGmEventStatus() here.
int umpire_status() asm("__wrap__Z16GetGmEventStatusv");
int umpire_status() {
    // The radio seeds the random numbers with this count, so a pause would give the battle other luck.
    GmModeFrameCnt = uint16_t(GmBattleTimeCnt);
    tell_battle();
    const char *const verdict = std::getenv("VERDICT");
    if (!verdict || GmBattleTimeCnt < kFramesPerSecond)
        return mission_status();
    if (verdict == std::string("turn"))
        return first_turn();
    return verdict == std::string("won") ? END_WON : END_LOST;
}

int card_sync(int mode, int *command, int *result) asm("__real__Z9sceMcSynciPiS_");
int umpire_sync(int mode, int *command, int *result) asm("__wrap__Z9sceMcSynciPiS_");
int umpire_sync(int mode, int *command, int *result) {
    const int answered = card_sync(mode, command, result);
    if (answered > 0)
        after_answer();
    return answered;
}

int main(int, char **arguments) {
    GmPlayStage(stage_of_program(arguments[0]));
}
