#include "prg/cmn/csave.h"

constexpr uint32_t kKeyConfigs = 6, kLoudest = 10, kStages = 9, kPilotLevels = 3, kBestSense = 24;
constexpr uint32_t kForceRanks[2] = {12, 10}; // by side

static bool check_pilot(const PILOT_SKILL &pilot) {
    return pilot.level < kPilotLevels;
}

static bool check_record(const RECORD_DATA &record) {
    return record.veltrix_sense_rank <= kBestSense && record.stage_clear_time != 0;
}

bool CmnCheckSaveData(const CMN_SAVE_DATA *sdp) {
    const auto &[system, story, extra, reserved, padding] = *sdp;
    bool sound = system.key_config_type < kKeyConfigs && system.se_volume <= kLoudest &&
                 story.current_stage < kStages && story.clear_stage >= -1 &&
                 story.clear_stage < int32_t{kStages} && check_pilot(story.zud_skill) &&
                 check_pilot(story.pelnor_skill);
    for (const auto &stage : story.record)
        for (const RECORD_DATA &record : stage)
            sound = sound && check_record(record);
    for (const uint32_t sense : story.total_veltrix_sense)
        sound = sound && sense <= kBestSense;
    for (const auto &unit : extra.record)
        for (const auto &stage : unit)
            for (const RECORD_DATA &record : stage)
                sound = sound && check_record(record);
    for (const auto &side : extra.rankin_wzno)
        for (const auto &stage : side)
            for (const int32_t unit : stage)
                sound = sound && unit >= -1 && unit < kSavedUnits;
    for (int side = 0; side < 2; side++)
        sound = sound && extra.force_skill[side].rank < kForceRanks[side];
    return sound;
}
