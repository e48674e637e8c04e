// duel MANNER [ROUNDS [ENEMY...]]: every enemy's own pilot fights one manner of play on open ground, alone
// and in pairs, from three distances. A cell has the rounds that the player has won, the life that he keeps,
// and the seconds. Below it stands what has hit him: the share of his losses, and the most that it took at
// once.
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/stages/pilots.h"
#include "tests/gm/arena.h"
#include "tests/pilot/pilot.h"
#include <cstdio>
#include <cstdlib>
#include <map>
#include <unistd.h>
#include <utility>

namespace {

constexpr int kLongest = 150 * 30; // frames
constexpr float kApart = 1000;     // the two of a pair
const Orders kNoOrders = {""};

const struct {
    const char *name;
    int type;
    const WZCHAR &character;
    bool foot_missiles = false;
} kEnemies[] = {
    {"recruit", kWzYW2B1, pilots::kRecruit},
    {"soldier", kWzYW2A1, pilots::kSoldier},
    {"guard", kWzYW2D1, pilots::kGuard},
    {"gunner", kWzYW2D2, pilots::kGunner, true},
    {"flanker", kWzYW2C3, pilots::kFlanker},
    {"diver", kWzFIKA1, pilots::kDiver},
    {"leaper", kWzWUFA1, pilots::kLeaper},
    {"hall", kWzQOVA1, pilots::kHallDiver},
    {"desert", kWzPUXA1, pilots::kDesertAce},
    {"commander", kWzYUBA1, pilots::kCommander},
    {"at-night", kWzYUBA2, pilots::kCommanderAtNight},
    {"shore", kWzVEQB1, pilots::kShoreAce},
    {"brother", kWzKUXA1, pilots::kEldestBrother},
    {"at-bay", kWzJIPA1, pilots::kCommanderAtBay},
    {"trooper", kWzZN_A1, pilots::kAlertQuirTrooper},
    {"long-gun", kWzJOWB1, pilots::kLongGun},
    {"old-hand", kWzXO1A1, pilots::kOldHand},
    {"fencer", kWzQU1A1, pilots::kFencer},
    {"sleeper", kWzHEBA1, pilots::kSleeper},
};

void enter(Arena &arena, int slot, float x, float z, const WZCHAR &character, bool foot_missiles) {
    _CTRL_WZ &wz = arena.place(slot, x, z, kHalfTurn);
    wz.paxpad = nullptr;
    wz.belong = kSideVorx;
    GmWzFootMissileDispOnOff(&wz, foot_missiles);
    GmAI_SetPattern(slot);
    GmAI_SetTypeParam(slot, &character);
    GmAI_SetDeffenceBattle(slot, 0);
    GmAI_SetStageWZPattern(slot, &pilots::kHuntsPlayer);
}

void hold(Arena &arena, const Hand &hand) {
    uint32_t buttons = 0; // Hand has them in the order of the pad's bits.
    for (int button = 0; button < kButtons; button++)
        buttons |= uint32_t(hand.button[button] > 0) << button;
    arena.hold(buttons, hand.stick[kLeftX], hand.stick[kLeftY], hand.stick[kRightX], hand.stick[kRightY]);
}

// By the weapon's id, or by the blow's place in WZ_BLOW.
struct Losses {
    struct Loss {
        int64_t all = 0, most = 0;
    };
    std::map<int, Loss> shots, blows;

    void note(const _CTRL_WZ &player, int64_t lost) {
        if (lost <= 0)
            return;
        const bool blow = player.status & kWzHitByBlow && player.attack_wz;
        Loss &loss = blow ? blows[player.attack_wz->act.blow] : shots[player.hit_bul_kind];
        loss.all += lost;
        loss.most = std::max(loss.most, lost);
    }
    void print(int64_t lives) const {
        for (const auto &[kind, losses] : {std::pair{"weapon", &shots}, {"blow", &blows}})
            for (const auto &[id, loss] : *losses)
                std::printf("  %s %d: %d%%, %d at once", kind, id, int(loss.all * 100 / lives),
                            int(loss.most));
        std::puts("");
    }
};

} // namespace

int main(int count, char **arguments) {
    const std::string_view name = count > 1 ? arguments[1] : "";
    const int manner = int(std::ranges::find(kMannerNames, name) - kMannerNames);
    const int rounds = count > 2 ? std::atoi(arguments[2]) : 4;
    if (manner == kManners || rounds <= 0) {
        std::fputs("duel MANNER [ROUNDS [ENEMY...]]; `tools/pilot --help` names the manners\n", stderr);
        return 2;
    }
    const std::vector<std::string_view> wanted(arguments + std::min(count, 3), arguments + count);
    for (const auto &enemy : kEnemies) {
        if (!wanted.empty() && std::ranges::find(wanted, enemy.name) == wanted.end())
            continue;
        Arena arena({kWzTAVC1, kNoMachine, kNoMachine, kNoMachine, enemy.type, enemy.type});
        GmAI_Init();
        std::printf("%-10s", enemy.name);
        Losses losses;
        int64_t lives = 0;
        for (const int enemies : {1, 2})
            for (const float distance : {1000.f, 2500.f, 6000.f}) {
                int won = 0, frames = 0;
                int64_t life = 0;
                for (int round = 0; round < rounds; round++) {
                    const _CTRL_WZ &player = arena.place(kPlayerSlot, 0, 0);
                    GmCtrlWzWork[kFirstEnemySlot + 1]->status |= kWzStopped | kWzDestroyed;
                    for (int i = 0; i < enemies; i++)
                        enter(arena, kFirstEnemySlot + i, enemies == 1 ? 0 : (float(i) - 0.5f) * kApart,
                              distance, enemy.character, enemy.foot_missiles);
                    begin_battle(Manner(manner), unsigned(round + 1), kNoOrders);
                    const auto beaten = [] {
                        return !GmWzIsAlive(GmCtrlWzWork[kFirstEnemySlot]) &&
                               !GmWzIsAlive(GmCtrlWzWork[kFirstEnemySlot + 1]);
                    };
                    int64_t left = player.life;
                    lives += left;
                    const int took = arena.until(
                        kLongest,
                        [&] {
                            losses.note(player, std::exchange(left, player.life) - player.life);
                            return beaten() || !GmWzIsAlive(&player);
                        },
                        [&] { hold(arena, fly_frame()); });
                    won += beaten();
                    frames += took < 0 ? kLongest : took;
                    life += player.life;
                }
                std::printf(" | %d/%d %3d%% %3ds", won, rounds,
                            int(life * 100 / GmCtrlWzWork[kPlayerSlot]->life_max / rounds),
                            frames / 30 / rounds);
                std::fflush(stdout);
            }
        std::puts("");
        losses.print(lives);
        GmAI_Close();
    }
    std::fflush(nullptr);
    _exit(0); // The arena's threads have nothing to save.
}
