#include "prg/mf/defaults.h"
#include <cstring>

void setDefaultSaveData(CMN_SAVE_DATA *sdp) {
    std::memset(sdp, 0, sizeof *sdp);
    sdp->system.se_volume = 5;
    sdp->system.movie_view_flg = 0x3;
    sdp->system.wz_view_flg = 0x207;
    sdp->system.wz_license_flg = 0x109;
    sdp->story.clear_stage = -1;
    for (auto &stage : sdp->story.record)
        for (RECORD_DATA &record : stage)
            record.stage_clear_time = 0xFFFFFFFF;
    for (auto &unit : sdp->extra.record)
        for (auto &stage : unit)
            for (RECORD_DATA &record : stage)
                record.stage_clear_time = 0xFFFFFFFF;
    std::memset(sdp->extra.rankin_wzno, 0xFF, sizeof sdp->extra.rankin_wzno); // -1
}

void setDefaultGlobalData(CMN_GLOBAL_DATA *gdp) {
    *gdp = {};
    gdp->flg = GLB_FIRST_START;
    gdp->random_seed = 0x61BC;
    std::strcpy(gdp->olm_filename, "cdrom0:\\OLM\\OPENER.OLM;1");
}

void CmnSetDefaultSaveData() {
    setDefaultSaveData(CmnSaveData);
}
void CmnSetDefaultGlobalData() {
    setDefaultGlobalData(CmnGlobalData);
}
