// The interference: a haze over parts of the field, which blanks the radar and tears the radio's pictures.
// Its process only holds the work area. The level is worked out when it is asked for.
#include "prg/cmn/cprocman.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>
#include <cstdlib>

namespace {

constexpr uint32_t kLayer = 16, kId = 0x031A0000;
constexpr float kFullPower = 100;

struct ANTI_RADAR {
    float nowPow;
    int dbf;    // The display's buffer when the level was last worked out.
    bool reset; // The level is to jump to the power, instead of following it.
};

ANTI_RADAR *work() {
    const _PROC_HEADER *const proc = CmnSearchProc(kLayer, kId);
    return proc ? static_cast<ANTI_RADAR *>(proc->wk_adr) : nullptr;
}

void etc_pax_main() {}

struct HAZE {
    float power, speed;
};

bool is_silenced(const INTERFERENCE &source) {
    int all, broken = 0;
    if (source.jammer >= 0)
        giSearchUnitBreak(source.jammer, &all, &broken);
    return broken;
}

// The mean of the sources that cover the place, each weighed by how far inside its rim the place is.
HAZE _ar_getPower(float x, float z) {
    float weights = 0, power = 0, speed = 0, offset = 0;
    for (const INTERFERENCE &source : GmStage->radio.lvNormal) {
        const float dx = x - source.x, dz = z - source.z;
        const float out = (dx * dx + dz * dz) / (source.rad * source.rad), weight = 1 - out;
        if (weight <= 0)
            continue;
        weights += weight;
        if (!is_silenced(source))
            power += weight * (source.centerPow * weight + source.outPow * out);
        speed += weight * source.chgSpd;
        offset += weight * source.powOffset;
    }
    if (weights <= 0)
        return {0, 1};
    const int span = int(2 * offset / weights), jitter = span ? std::rand() % span - span / 2 : 0;
    return {std::clamp(power / weights + float(jitter), 0.f, kFullPower), .05f + speed / weights};
}

} // namespace

void GmPaxInitProcess() {
    CmnAddProc(kLayer, kId, "etc_pax_main", etc_pax_main, sizeof(ANTI_RADAR));
    if (ANTI_RADAR *const w = work())
        w->dbf = -1;
}

void GmPaxCloseProcess() {
    CmnDelProc(0, kLayer, kId);
}

void GmPaxResetQorel() {
    if (ANTI_RADAR *const w = work())
        *w = {w->nowPow, -1, true};
}

int GmPaxGetQorel(float x, float z) {
    ANTI_RADAR *const w = work();
    if (!w)
        return 0;
    if (w->dbf != paxCrtSys.dbf) {
        constexpr float kFollows = .16f / 50; // Of the difference in a frame, at speed 1.
        const HAZE haze = _ar_getPower(x, z);
        const float level =
            w->reset ? haze.power : w->nowPow + kFollows * haze.speed * (haze.power - w->nowPow);
        *w = {level, paxCrtSys.dbf, false};
    }
    return int(w->nowPow);
}

// The markers are gone for the first frames of every two seconds: 5 at level 20, 30 at 50, and 51 at 100.
int GmPaxIsDispQorel() {
    constexpr int kCycle = 60;
    const ANTI_RADAR *const w = work();
    if (!w)
        return 1;
    const float angle = kHalfTurn / 2 * w->nowPow / 1.8f / kCycle;
    return GmModeFrameCnt % kCycle >= int(kCycle * std::sin(angle * angle));
}
