// BN_PLN as it is played: what the save opens, and what each choice leaves for the stage. The runs keep
// pictures of all its screens.
#include "prg/xb/xik_missions.h"
#include "prg/xb/xik_units.h"
#include "tests/player.h"
#include <algorithm>
#include <functional>
#include <set>

using Change = std::function<void(CMN_SAVE_DATA &)>;
// Bits 0 to 20, one for each extra unit: QUIR's are 0 to 7 and VORX's 8 to 20.
constexpr uint32_t kAllLicences = 0x1FFFFF;

// Leaves the save just as arrive_in hands it over, so its tests show what the default save opens.
static void new_player(CMN_SAVE_DATA &) {}

// A save with every extra unit licensed and QUIR's fourth and fifth missions open. The results
// differ from unit to unit, so that a picture shows whose they are.
static void veteran(CMN_SAVE_DATA &save) {
    EXTRA_GAME_DATA &extra = save.extra;
    save.system.wz_license_flg = kAllLicences;
    extra.flg = 0x2;
    extra.force_skill[0].rank = 4;
    extra.force_skill[1].rank = 8;
    for (uint32_t unit = 0; unit < kExtraUnits; unit++)
        for (uint32_t stage = 0; stage < kExtraStages; stage++) {
            // Totals of 0, 1 and 2 take turns, so that neighbouring units and stages differ.
            extra.stage_clear_total[unit][stage] = (unit + stage) % 3;
            extra.record[unit][stage][0] = {13867 + 100 * unit, 7, 0, 31, 640, 90, 1 + unit, 0};
            extra.record[unit][stage][1] = {9000 + 100 * unit, 12, 1, 250, 1000, 100, 24 - unit / 2, 0};
        }
    // Extra unit numbers, best first. QUIR fills its five places; VORX has three units, and -1
    // marks the two places that nobody holds.
    const int32_t ranking[2][kPlaces] = {{3, 4, 6, 5, 0}, {8, 17, 20, -1, -1}};
    for (int side = 0; side < 2; side++)
        for (auto &stage : extra.rankin_wzno[side])
            std::copy_n(ranking[side], kPlaces, stage);
}

class Extra : public Player {
protected:
    // The bit of movie_view_flg that keeps the opening film from playing when the program starts.
    static constexpr uint64_t kOpeningSeen = 0x4000;

    Extra() : Player("extra", {"BN_PLN"}) {}

    // In the top menu, after a stage. All of this program's flags are still set, and two of others.
    void begin(const Change &change, uint32_t seed = 1) {
        // The film bit is set before the test's own change, which can therefore take it away
        // again, as the_opening_film_plays_once does.
        arrive_in("BN_PLN", [&](CMN_SAVE_DATA &save, CMN_GLOBAL_DATA &global) {
            save.system.movie_view_flg |= kOpeningSeen;
            change(save);
            // The expected flags show what becomes of these: 0x10040 stays, while the 0x7F00 part
            // has to be cleared and set anew. If a choice merely added its bits, the old ones
            // would show in the result.
            global = {GLB_EXTRA | GLB_ALTERNATIVE | 0x7F00, 0x77, 7, seed, {}};
        });
        press("170");
    }

    // Each waits for the next screen.
    void open_side(int kind) { press(kind == KIND_QUIR ? "circle 40" : "down circle 40"); }
    // The shoulder buttons count together with circle, so they must be down at the same moment.
    // hold presses its buttons at once, where press would take them one after the other.
    void confirm(const std::string &held = "") {
        hold(held + " circle", 4);
        press("20");
    }
    // Circle ends the outline early; the long wait lets the units' screen come up, so that the
    // next press isn't lost.
    void skip_outline() { press("circle 130"); }

    void take(const std::string &buttons, const std::string &name) {
        press(buttons);
        picture(name);
    }

    // As expect_kept, for the top left corner: the machines beside it change with their models.
    void expect_corner_kept(const std::string &name, int wide, int high) {
        // Reads a picture that the run has written, so run or run_presses has to come first. The
        // corner must lie within the picture.
        int width = 0, height = 0;
        std::vector<uint32_t> pixels, corner;
        ASSERT_TRUE(read_png(pictures / (name + ".png"), width, height, pixels));
        // The rows are cut out one by one, because the picture's rows are longer than the
        // corner's: row y starts at y * width in the source, but at y * wide in the copy.
        for (int y = 0; y < high; y++)
            std::copy_n(pixels.begin() + y * width, wide, std::back_inserter(corner));
        expect_picture(sheet + "_" + name, wide, high, corner.data(), kDrawnWithDisc);
    }

    // Lets it run to its end, and confirms the first unit.
    void watch_outline(int kind, int mission) {
        // Missions count from 0 in the code and from 1 in the names of the pictures.
        const std::string name = (kind == KIND_QUIR ? "quir_" : "vorx_") + std::to_string(mission + 1);
        begin(veteran);
        open_side(kind);
        for (int i = 0; i < mission; i++)
            press("down");
        take("30", name);
        // Taken before the confirming press, since the times of the outline's entries are reckoned
        // from there.
        const int start = now;
        confirm("l1");
        for (int i = 0; const OUTLINE_ENTRY &entry : kMissions[kind][size_t(mission)].outline) {
            // Entry times are in frames, and the script counts vertical blanks, two to a frame: an
            // entry at 100 is pictured at start + 230. The maximum keeps the script from going
            // back when the confirming press has already taken it past an early entry.
            now = std::max(now, start + 2 * entry.time + 30); // when it has faded in
            if (entry.blinks)
                picture(name + "_outline_" + std::to_string(++i));
        }
        // No button here: the outline has to end by itself and bring up the units, or the
        // confirmation that follows would fall into the outline.
        press("130");
        confirm();
        run();
    }
};

// Each row is a whole game from the top menu to the stage. An up from the first entry wraps to the
// last, so the same press reaches a different mission or unit depending on what the save opens.
TEST_F(Extra, licences_and_locks_decide_what_a_choice_leaves) {
    // Bits 0, 3 and 8: two units for QUIR and a single one for VORX, where up and down then stay
    // on extra unit 8.
    constexpr uint32_t kNew = 0x109;
    const struct {
        // With locks of 0, 1 and 2 QUIR has three, four and five missions. The last three all
        // start BONUS3, and flag 0x400 tells the fourth from the third, 0x800 the fifth. VORX has
        // three missions whatever the locks are.
        uint32_t licences, locks;
        int kind;
        // Held with the mission, l1 leaves 0x1000, r1 0x2000 and both 0x4000. What is held with
        // the unit goes into the upper half of its number: l1 l2 makes 50000 of extra unit 3, but
        // extra unit 5 stays a plain 11.
        const char *to_mission, *weather, *to_unit, *paint;
        // The first row's 14940 is the 10040 that stays, 4000 for the weather, 800 for the fifth
        // mission and 100 for QUIR; VORX has 200 in its place.
        const char *program, *left;
    } choices[] = {
        // clang-format off
        {kNew, 0x2, KIND_QUIR, "up", "l1 r1", "down", "l1 l2", "BONUS3", "flg 14940, stage 0, unit 50000, extra unit 3"},
        {kNew, 0x2, KIND_QUIR, "up up", "l1", "up", "r1 r2", "BONUS3", "flg 11540, stage 0, unit 40000, extra unit 3"},
        {kNew, 0x1, KIND_QUIR, "up", "r1", "", "l2 r2", "BONUS3", "flg 12540, stage 0, unit 1000f, extra unit 0"},
        {kNew, 0x0, KIND_QUIR, "up", "r1", "", "l1 l2 r1 r2", "BONUS3", "flg 12140, stage 0, unit f, extra unit 0"},
        {0x0A2, 0x0, KIND_QUIR, "down", "l1", "down", "l1 l2", "BONUS2", "flg 11140, stage 0, unit 11, extra unit 5"},
        {kAllLicences, 0x0, KIND_QUIR, "up down", "l1", "up", "", "BONUS1", "flg 11140, stage 0, unit 10, extra unit 7"},

        {kNew, 0x2, KIND_VORX, "", "l1", "down", "l2 r2", "BONUS1", "flg 11240, stage 0, unit 30003, extra unit 8"},
        {kNew, 0x2, KIND_VORX, "down", "r1", "up", "r1 r2", "BONUS2", "flg 12240, stage 0, unit 10003, extra unit 8"},
        {kAllLicences, 0x2, KIND_VORX, "up", "l1 r1", "down", "l1 l2", "BONUS3", "flg 14240, stage 0, unit 20007, extra unit 9"},
        {kAllLicences, 0x2, KIND_VORX, "", "r1", "up", "", "BONUS1", "flg 12240, stage 0, unit 14, extra unit 20"},
        {0x8100, 0x0, KIND_VORX, "down", "l1 r1", "down", "r1", "BONUS2", "flg 14240, stage 0, unit 104, extra unit 15"},
        // clang-format on
    };
    for (const auto &choice : choices) {
        begin([&](CMN_SAVE_DATA &save) {
            save.system.wz_license_flg = choice.licences;
            save.extra.flg = choice.locks;
        });
        open_side(choice.kind);
        press(choice.to_mission);
        confirm(choice.weather);
        skip_outline();
        press(choice.to_unit);
        confirm(choice.paint);
        run();
        expect_next(choice.program, choice.left);
    }
}

// Nine games, three missions by three weathers. Nothing is held with the unit, so its number stays
// a plain 3.
TEST_F(Extra, vorx_has_each_mission_in_each_weather) {
    for (const auto &[to_mission, program] : {std::pair{"", "BONUS1"}, {"down", "BONUS2"}, {"up", "BONUS3"}})
        for (const auto &[held, flg] :
             {std::pair{"l1", "flg 11240"}, {"r1", "flg 12240"}, {"l1 r1", "flg 14240"}}) {
            begin([](CMN_SAVE_DATA &save) { save.extra.flg = 0x2; }); // which opens nothing on this side
            open_side(KIND_VORX);
            press(to_mission);
            confirm(held);
            skip_outline();
            confirm();
            run();
            expect_next(program, flg, "unit 3, extra unit 8");
        }
}

TEST_F(Extra, a_side_without_a_licence_lets_nothing_be_confirmed) {
    // Bit 8 belongs to VORX, so QUIR's list of units has nothing to choose.
    begin([](CMN_SAVE_DATA &save) { save.system.wz_license_flg = 0x100; });
    open_side(KIND_QUIR);
    confirm();
    skip_outline();
    take("down up circle 60", "no_licence");
    // Had the circle before been accepted, a BONUS program would start instead of OPENER.
    press("cross 40 cross 80 cross"); // all the way back
    run();
    expect_next("OPENER", "unit 0, extra unit 0");
}

// The seed picks the weather, and six seeds are enough to meet all three. Comparing whole sets
// also shows that neither side's bit, 0x100 or 0x200, is left.
TEST_F(Extra, the_way_back_leaves_no_side_and_some_weather) {
    std::set<unsigned long> left;
    for (uint32_t seed = 1; seed <= 6; seed++) {
        begin(new_player, seed);
        confirm("cross"); // which counts, of the two
        run();
        expect_next("OPENER", "unit 0, extra unit 0");
        // The last flags in the output are the ones handed on; stoul reads them as hexadecimal and
        // stops at the comma.
        left.insert(std::stoul(out.substr(out.rfind("flg ") + 4), nullptr, 16));
    }
    EXPECT_EQ(left, (std::set<unsigned long>{0x11040, 0x12040, 0x14040}));
}

// A single press wraps around, but a held one must not, or the cursor would end up somewhere by
// chance. The result is the fifth mission (0x800) and QUIR's last unit, 7. The weather is that of
// the second confirmation, 0x2000, with nothing left of the 0x1000 from the first.
TEST_F(Extra, a_held_direction_stops_at_the_end_of_a_list) {
    begin(veteran);
    open_side(KIND_QUIR);
    hold("down", 120);
    confirm("l1");
    press("cross"); // back from the outline, to the same mission
    confirm("r1");
    skip_outline();
    hold("down", 120);
    confirm();
    run();
    expect_next("BONUS3", "flg 12940, stage 0, unit 10, extra unit 7");
}

TEST_F(Extra, the_opening_film_plays_once) {
    // Clears the bit that begin has just set, so the film plays.
    begin([](CMN_SAVE_DATA &save) { save.system.movie_view_flg = 0; });
    press("cross 60 circle 100"); // only the second ends it
    // Goes to the records and back to the top menu, which must not start the film again. If it
    // did, these presses would fall into the film and BONUS1 wouldn't be reached.
    press("up circle 80 cross 80 down circle 40");
    confirm("l1");
    skip_outline();
    confirm();
    run();
    expect_next("BONUS1", "flg 11140");
}

// Nobody skips the outline here, so reaching the stage proves that its end brings up the units by
// itself.
TEST_F(Extra, an_outline_leads_on_to_the_units) {
    watch_outline(KIND_VORX, 0);
    expect_next("BONUS1", "flg 11240");
}

TEST_F(Extra, every_screen) {
    // The same walk with both saves; the prefix keeps their pictures apart.
    for (const auto &[save, change] :
         {std::pair<std::string, Change>{"empty_", new_player}, {"rich_", veteran}}) {
        begin(change);
        picture(save + "top");
        take("circle 70", save + "quir");
        confirm();
        skip_outline();
        take("down", save + "quir_units");
        take("cross 40 cross 90 down", save + "top_vorx");
        take("circle 60", save + "vorx");
        confirm();
        skip_outline();
        take("up", save + "vorx_units");
        take("cross 40 cross 90 down circle 60 up", save + "records");
        take("circle down", save + "ranking");
        take("right", save + "ranking_vorx");
        take("left circle", save + "results"); // of nobody, in the empty save
        run_presses();
    }
    // Four of the veteran's pictures are compared with kept ones; the rest are just taken. This
    // has to follow run_presses, which writes them.
    expect_corner_kept("rich_quir", 512, 224);
    expect_corner_kept("rich_vorx_units", 256, 448);
    expect_corner_kept("rich_ranking_vorx", 512, 280);
    expect_kept("rich_results");
}

TEST_F(Extra, results_turn_to_the_next_place_that_is_taken) {
    begin([](CMN_SAVE_DATA &save) {
        veteran(save);
        // Unit 20 holds the third place in veteran's ranking for VORX, and one press down in the
        // records leads to stage 1.
        save.extra.record[20][1][0] = {}; // dashes for its time, and one per cent
        save.extra.record[20][1][1] = {0xFFFFFFFF, 100, 5, 5, 0xFFFFFFFF, 100, 23, 0};
    });
    press("up circle 60 down circle right up circle"); // the fifth place is empty
    // In the results the cursor doesn't wrap: up stays on the first place, two presses down reach
    // the third, unit 20, and the others find no further place that is taken.
    take("down circle up down down down down", "results_limits");
    run_presses();
    expect_kept("results_limits");
}

class ExtraAndTitle : public Player {
protected:
    ExtraAndTitle() : Player("extra", {"OPENER", "BN_PLN"}) {}
};

// Both programs run twice, with the same presses. They lead elsewhere the second time, since the save then
// says that the opening film has been seen.
TEST_F(ExtraAndTitle, the_way_leads_there_and_back_and_there_again) {
    have_save([](CMN_SAVE_DATA &save) {
        save.story.flg = 1;
        // Bit 3 alone, so QUIR's list has one unit and the last circle must leave extra unit 3.
        save.system.wz_license_flg = 0x8;
    });
    switch_on("OPENER");
    to_top_menu();
    press("100 down down circle");
    play("BN_PLN");
    press("170 circle 100"); // ends the film; the second time it opens QUIR's missions
    press("cross 100");      // back to the title; the second time only to the top menu
    // From here on the presses matter just for the second visit, as the first has already gone
    // back to the title.
    press("circle 40");
    hold("r1 circle", 4);
    press("20 circle 130 circle");
    run("--log");
    std::string started;
    std::istringstream lines(out);
    // A line of the log that starts with a digit names a program after its first space. The space
    // is kept and separates the names in the joined text.
    for (std::string line; std::getline(lines, line);)
        if (std::isdigit(line[0]))
            started += line.substr(line.find(' '));
    EXPECT_EQ(started, " RODA_482.17 OPENER BN_PLN OPENER BN_PLN BONUS1");
    // Without the 0x10000 of the other tests, because this run comes through the title and not
    // through begin.
    expect_next("BONUS1", "flg 2140", "unit 20000, extra unit 3");
}

// For tools/sheets, since it takes long and only shows.
TEST_F(Extra, DISABLED_every_outline_and_unit) {
    for (const int kind : {KIND_QUIR, KIND_VORX}) {
        for (int mission = 0; mission < int(kMissions[kind].size()); mission++)
            watch_outline(kind, mission);
        begin(veteran);
        open_side(kind);
        confirm();
        skip_outline();
        // The cursor starts on the first unit, so the first picture needs no press. The names fit
        // because veteran licenses each unit and down skips none.
        for (int i = 0; i < kForces[kind].count; i++)
            take(i ? "down" : "", "unit_" + std::to_string(kForces[kind].first + i));
        run_presses();
    }
}
