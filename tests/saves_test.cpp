// Whatever save the dialogs let in, the screens that read it work. The saves here have every value that has a
// range at one end of it, and the same bits in all others.
#include "tests/player.h"
#include <cstring>

static void fill(CMN_SAVE_DATA &save, uint8_t bits, bool highest) {
    std::memset(&save, bits, sizeof save);
    const auto end = [=](int low, int high) { return highest ? high : low; };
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
            record.veltrix_sense_rank = end(0, 24);
    for (auto &unit : extra.record)
        for (auto &stage : unit)
            for (RECORD_DATA &record : stage)
                record.veltrix_sense_rank = end(0, 24);
    for (auto &side : extra.rankin_wzno)
        for (auto &stage : side)
            std::fill_n(stage, std::size(stage), end(-1, 20));
    extra.force_skill[0].rank = end(0, 11);
    extra.force_skill[1].rank = end(0, 9);
}

class Saves : public Player, public testing::WithParamInterface<std::pair<int, bool>> {
protected:
    Saves() : Player("saves", {"OPENER"}) {}
};

TEST_P(Saves, at_the_ends_of_their_ranges_can_be_shown) {
    const auto [bits, highest] = GetParam();
    have_save([&](CMN_SAVE_DATA &save) { fill(save, uint8_t(bits), highest); });
    switch_on("OPENER");
    to_top_menu();
    press("60 up circle 60");
    picture("options_" + std::to_string(bits));
    press("circle 60 cross 60 cross 60 up up circle 60 circle");
    picture("record_" + std::to_string(bits));
    press("right right right right right right right right right");
    picture("ranks_" + std::to_string(bits));
    press("cross cross 60 up up up circle right circle");
    run();
    expect_next(highest ? "PLANS9" : "PLANS1", highest ? "keys 5, volume 10" : "keys 0, volume 0");
}

INSTANTIATE_TEST_SUITE_P(, Saves,
                         testing::Values(std::pair{0xFF, true}, std::pair{0x80, false},
                                         std::pair{0x00, true}));
