// The player's unit, and what it knows of the others, as the HUD reads them.
#include "prg/gm/ai_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"

static int support_status(const _CTRL_WZ *wingman, int index) {
    if (!GmWzIsAlive(wingman))
        return kSupportDown;
    const int status = wingman->life * 10 <= wingman->life_max * 4 ? kSupportHurt
                       : wingman->bns.flag & kLockedOn             ? kSupportLockedOn
                       : GmAI_IndicatorStatus[index].searched      ? kSupportFoundEnemy
                                                                   : kSupportCalm;
    return status + (gm_WzAIData[wingman->workno].flag & AI_SUPPORTING ? 1 : 0);
}

static const _CTRL_WZ *on_field(int slot) {
    const _CTRL_WZ *wz = GmCtrlWzWork[slot];
    return wz && !(wz->status & (kWzStopped | kWzDestroyed)) ? wz : nullptr;
}

static void copy_others(_INFO_INDICATOR &info) {
    for (int i = 0; i < kWingmanSlots; i++) {
        const _CTRL_WZ *wingman = on_field(kFirstWingmanSlot + i);
        info.support_status[i] = support_status(wingman, i);
        // One who has left keeps his type and his last life: the score asks for them.
        if (!wingman)
            continue;
        info.flag |= kInfoSupport << i;
        info.pos_support[i] = wingman->worldpos;
        info.support[i] = wingman->wztype;
        info.support_life[i] = wingman->life;
        info.support_life_max[i] = wingman->life_max;
    }
    for (int i = 0; i < kEnemySlots; i++)
        if (const _CTRL_WZ *enemy = on_field(kFirstEnemySlot + i)) {
            info.flag |= kInfoEnemy << i;
            info.pos_enemy[i] = enemy->worldpos;
            info.enemy[i] = enemy->wztype;
        }
}

// What a round of the fixed gun would strike now: its target, where that will be by then, or whatever stands
// before it.
static VECTOR fixed_gun_hits(const _CTRL_WZ *wz) {
    const WEAPON *const gun = GmkWeapon(wz->fix.kind);
    const VECTOR from = GmWzCentre(wz), to = GmWzAimPoint(wz, gun ? gun->shot.spd : 0);
    if (wz->bns.flag & kLockInRange)
        return to;
    ISH_SENSOR sen = {{from, to}};
    if (giGroundLineAtari(&sen))
        sen.line[1] = sen.cp;
    return giMapLineAtariMain(&sen, kObjNoObstacle, true) ? sen.cp : sen.line[1];
}

void GmSetInfoIndicator(const _CTRL_WZ *wz) {
    static constexpr std::pair<uint64_t, uint32_t> kCopied[] = {
        {kWzWalkChosen, kInfoWalkChosen},     {kWzGuarding, kInfoGuarding},
        {kWzSensorBroken, kInfoSensorBroken}, {kWzArmsBroken, kInfoArmsBroken},
        {kWzLegsBroken, kInfoLegsBroken},     {kWzShieldBroken, kInfoShieldBroken},
    };
    _INFO_INDICATOR &info = InfoIndicator;
    info.flag = kInfoPlayer | (wz->status & kWzDead ? 0 : uint32_t{kInfoAlive});
    for (const auto &[status, flag] : kCopied)
        if (wz->status & status)
            info.flag |= flag;
    copy_others(info);

    info.belong = wz->belong;
    info.own = wz->wztype;
    info.life = wz->life;
    info.lifemax = wz->life_max;
    info.vernier = wz->vernier;
    info.vernier_max = wz->vernier_max;
    info.vernier_overheat = wz->vernier_overheat;
    info.pos_own = wz->worldpos;
    info.world_ang = wz->wzparam.rotate;
    info.weapon_type = wz->weapon_type;
    info.far = wz->far;
    info.fix = wz->fix;
    info.special = wz->special;
    info.radar_mode = wz->radar_mode;
    info.radar_range = wz->radar_mode ? wz->radar_far : wz->radar_near;
    info.lockon_wz = wz->bns.lockno_wz;
    info.lockon_unit = wz->bns.target ? wz->bns.target->id : -1;
    info.bns_pos = wz->bns.pos;
    info.bns_range = wz->bns_range;
    info.mainsight_worldpos = wz->mainsight_worldpos;
    info.subsight_worldpos = fixed_gun_hits(wz);
    if (const _CTRL_CAMERA *cam = GmCtrlCameraWork) {
        info.camang = cam->world_ang;
        info.cammove = cam->cammove;
        // The guns' sight as the view would have it, were the unit turned that way.
        const VECTOR guns = wz->mainsight_worldpos - GmWzCentre(wz);
        info.camtarget_worldpos = GmWzCentre(wz) + GmFacing(cam->world_ang.y, GmPitch(guns)) * wz->bns_range;
    }
}
