// Saves at the ends of their ranges.
#pragma once
#include "prg/cmn/csave.h"
#include <algorithm>
#include <cstring>
#include <iterator>

// Every value that has a range is at one end of it, and all others have the same `bits` in each byte.
inline void fill_to_ends(CMN_SAVE_DATA &save, uint8_t bits, bool highest) {
    std::memset(&save, bits, sizeof save);
    const auto end = [=](int low, int high) { return highest ? high : low; };
    const auto fill_record = [=](RECORD_DATA &record) {
        record.stage_clear_time = std::max(record.stage_clear_time, 1u);
        record.veltrix_sense_rank = end(0, 24);
    };
    auto &[system, story, extra, reserved, padding] = save;
    system.key_config_type = end(0, 5);
    system.se_volume = end(0, 10);
    story.flg |= 1; // the campaign has been cleared, so everything is shown
    story.current_stage = uint16_t(end(0, 8));
    story.clear_stage = int16_t(end(-1, 8));
    story.zud_skill.level = story.pelnor_skill.level = end(0, 2);
    story.total_veltrix_sense[0] = story.total_veltrix_sense[1] = end(0, 24);
    for (auto &stage : story.record)
        for (RECORD_DATA &record : stage)
            fill_record(record);
    for (auto &unit : extra.record)
        for (auto &stage : unit)
            for (RECORD_DATA &record : stage)
                fill_record(record);
    for (auto &side : extra.rankin_wzno)
        for (auto &stage : side)
            std::ranges::fill(stage, end(-1, 20));
    extra.force_skill[0].rank = end(0, 11);
    extra.force_skill[1].rank = end(0, 9);
}
