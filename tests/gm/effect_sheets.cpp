// Sheets for whoever makes effects: the shared models, and a strip in time of every particle list, kind and
// sequence, in the town and beside a machine. They go to $SHEETS, or to the working folder (tools/sheets).
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/png.h"
#include "disc/files.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_crt.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/weapon_work.h"
#include "tests/gm/effect_cases.h"
#include "tests/sheets.h"
#include <gtest/gtest.h>
#include <utility>

namespace {

// Plays effects in running stages and puts what the screen shows into sheets of small pictures,
// one row for each effect and eight columns in time. Sheet gathers the pictures and writes them as
// a PNG, strip chooses the frames, and Lookout moves the camera to the shared eye before a frame
// is drawn. The eye must therefore be set before frames are run. A test clears the scene, starts
// an effect, runs its strip and writes the sheet at the end. People judge the pictures: the only
// thing checked is that the file could be written.
constexpr int kColumns = 8;

// Pictures of half the screen's size, row by row.
class Sheet {
public:
    void add() {
        static gs::Picture shown;
        gs::show(machine::panel().gs_memory, machine::panel().display, shown);
        // Grows by whole rows, so a row that isn't full ends in blank tiles. With 8 pictures
        // there, the ninth makes it two rows.
        pixels.resize((count / kColumns + 1) * kColumns * kWidth * kHeight);
        // Taken after the resize, which may move the pixels. Picture 10 is in row 1, column 2: (1
        // * 192 * 8 + 2) * 256 is 192 full lines of 2048 pixels and 512 more.
        uint32_t *const tile = &pixels[(count / kColumns * kHeight * kColumns + count % kColumns) * kWidth];
        // The last line and column of a tile stay blank and part it from its neighbours. The
        // source line is rounded down before it is multiplied by the width, as otherwise the
        // pixels would be taken from the middle of a line.
        for (int y = 0; y < kHeight - 1; y++)
            for (int x = 0; x < kWidth - 1; x++)
                tile[y * kColumns * kWidth + x] =
                    shown.pixel[y * shown.height / kHeight * shown.width + x * shown.width / kWidth];
        count++;
    }
    // Empties the sheet afterwards, so the same object can go on with the next file.
    void write(const std::string &name) {
        const std::string path = sheet_path("effects_" + name + ".png");
        EXPECT_TRUE(
            write_png(path, kColumns * kWidth, int(pixels.size()) / (kColumns * kWidth), pixels.data()));
        *this = {};
    }

private:
    static constexpr int kWidth = 256, kHeight = 192;
    std::vector<uint32_t> pixels;
    int count = 0;
};

// A row of pictures. The early frames lie closer together.
void strip(Arena &arena, Sheet &sheet, int frames) {
    for (int column = 1, now = 0; column <= kColumns; column++) {
        // The frame of each picture grows with column * (column + 4) / 96. For 96 frames these are
        // 5, 12, 21, 32, 45, 60, 77 and 96, so the last picture falls on the last frame. A short
        // effect would get the same frame twice, so each picture is at least one frame after the
        // one before: 8 frames give 1 to 8.
        const int then = std::max(now + 1, frames * column * (column + 4) / (kColumns * (kColumns + 4)));
        arena.run(then - std::exchange(now, then));
        sheet.add();
    }
}

// Shared by the tests and the camera's process, which reads it anew in each frame, so a test may
// move it while frames are running.
VECTOR eye;

// Frames are drawn from the eye, which looks north.
struct Lookout {
    Lookout() {
        CmnAddProc(
            15, 1, "eye",
            [] {
                // The assignments also store the view in the game's own camera variables, so that
                // code which reads those agrees with the picture.
                giSetCamera(paxWinGetCamera(paxWinGetPointer(0)), Cmn_Cam_Pos = eye,
                            Cmn_Cam_Ang = {-.1f, 0, 0, 0});
            },
            0);
    }
    ~Lookout() { CmnDelProc(0, 15, 1); }
};

struct EffectSheets : testing::Test, Arena {
    Sheet sheet;
    // Filled in the constructor's body, when the arena is already there, and destroyed before the
    // Arena base, so the process is removed while the arena still exists.
    std::optional<Lookout> lookout;
    // The first point of the first path in the stage's first mission. Its height isn't used, as a
    // machine is placed by x and z.
    const VECTOR start = {kStage01.missions[0].script.entries()[0]->root[0].points()[0].x, 0,
                          kStage01.missions[0].script.entries()[0]->root[0].points()[0].z, 1};

    EffectSheets() : Arena(kEffectCast, kStage01) {
        LOAD_ITEM portraits[] = {{LOAD_SET_FB, kLoadUnused, 1},
                                 {LOAD_TEXTURES, FILE_ST01SC01_XTS, 0},
                                 {LOAD_TEXTURES, FILE_ST07SC03_XTS, 0},
                                 {LOAD_END, 0, 0}};
        CmnListLoadB(portraits);
        watch();
        lookout.emplace();
    }

    // One machine alone, seen from the south.
    _CTRL_WZ &stand(int slot, const VECTOR &where, float view) {
        // All machines are stopped first, so that those of earlier rows don't act in this one.
        for (_CTRL_WZ *wz : GmCtrlWzWork)
            if (wz)
                wz->status |= kWzStopped;
        // What is left of the row before mustn't show in this one. These kinds get the flag of the
        // scene before the reset, so the order of the two steps matters.
        for (const MK_KIND kind : {EFF_LENS_FLARE, EFF_SAND_SMOKE, EFF_TERMEK})
            for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
                if (obj->id == kind)
                    obj->flg |= EFFF_OF_SCENE;
        GmkResetEffect();
        _CTRL_WZ &wz = place(slot, where.x, where.z, 2.6f);
        // The eye rises with the distance: for a view of 450 it is 182.5 above the machine, 450
        // south of it and 70 to the side.
        eye = wz.worldpos + VECTOR{70, -70 - view * .25f, -view, 0};
        run(3);
        return wz;
    }
    // Hides the free function of the same name, which is why that one is called with the leading
    // colons.
    void strip(int frames) { ::strip(*this, sheet, frames); }
};

TEST_F(EffectSheets, Models) {
    const _CTRL_WZ &wz = stand(kFirstEnemySlot, start, 330);
    for (int model = 0; model < MODEL_COUNT; model++) {
        // Enlarges small models until their radius is about 12: a radius of 3 gives a scale of 4,
        // and one of 20 stays at 1. The inner limit keeps a radius of 0 from dividing by zero, and
        // no scale goes beyond 12.
        const float size = std::max(1.f, 12 / std::max(gmkPx3Obj[model].baseRad, 1.f));
        COORDPARAM prm = beside(wz, 80);
        prm.rotate = {.7f, .9f, 0, 0};
        _MK_EFF_OBJ *const shown = mkMakeRing(prm, {model, {size, size, size, 0}, {}, {1, 1, 1, 1}, {}});
        run(3);
        sheet.add();
        // Removed before the next one is made at the same place, so each picture shows a single
        // model.
        mkEffDeleteObject2(shown);
    }
    sheet.write("models");
}

TEST_F(EffectSheets, Lists) {
    int rows = 0;
    for (int list = 0; list < PTCL_COUNT; list++) {
        if (gmk_particle_list[list].empty())
            continue;
        const _CTRL_WZ &wz = stand(kFirstEnemySlot, start, 450);
        float largest = 0;
        for (const _MKPTCLGRP01_PACK *pack : gmk_particle_list[list])
            largest = std::max(largest, pack->grp.ptcl_scl.min.x);
        const float size = largest < 34 ? 3 : 1; // small ones are used at greater scales
        const COORDPARAM prm = mkPlace(beside(wz, 30).trans, {size, size, size, 1});
        mkMakeParticle(nullptr, &prm, {}, list, PTCLF_BURST);
        // Empty lists take no row, so a row's number doesn't tell the list. This line does: the
        // tenth list that is drawn is in sheet 2, row 2.
        std::printf("sheet %d, row %d: list %d at scale %g\n", rows / 8 + 1, rows % 8 + 1, list, size);
        run();
        strip(40);
        if (++rows % 8 == 0)
            sheet.write("lists_" + std::to_string(rows / 8));
    }
    // Writes the rows that are left over when their number isn't a multiple of eight.
    if (rows % 8)
        sheet.write("lists_" + std::to_string(rows / 8 + 1));
}

TEST_F(EffectSheets, Kinds) {
    for (int row = 0; const EffectCase &effect : kEffectCases) {
        // The breaking house is left to the sequences, which show every way in which an object
        // breaks.
        if (effect.kind == EFF_EVENT)
            continue;
        effect.make(stand(effect.slot, start, effect.view));
        // Pieces are followed for a quarter of their time only, 65 frames of 260 for the
        // explosion, so that the pictures lie closer together.
        strip(effect.kind == EFF_PIECE ? effect.frames / 4 : effect.frames);
        // Without the house the table has 16 cases, which fill two sheets. A sheet is written with
        // its eighth row only, so the number of cases matters here.
        if (++row % 8 == 0)
            sheet.write("kinds_" + std::to_string(row / 8));
    }
}

// Each pattern's tiles have to join. They are never shown this large.
TEST_F(EffectSheets, Lightning) {
    for (int pattern = 0; pattern < kLightningPatterns; pattern++) {
        const COORDPARAM prm = beside(stand(kFirstEnemySlot, start, 450), 120);
        // The same seed for each pattern, so the rows differ by the pattern and not by chance.
        std::srand(1);
        const _MK_EFF_LIGHTNING bolt{pattern, 0, 40, 40, {128, 128, 128, 128}};
        GmkMakeEffect(EFF_LIGHTNING, &prm, nullptr, &bolt, nullptr);
        for (int frame = 0; frame < kColumns; frame++) {
            run();
            sheet.add();
        }
    }
    sheet.write("lightning");
}

// From the explosion's first fire, and from its blast; the second time it is one of the great ones.
TEST_F(EffectSheets, Explosions) {
    for (const auto &[view, seed] : {std::pair{500.f, 1}, {1900.f, 1}, {1900.f, 4}}) {
        _CTRL_WZ &wz = stand(kFirstEnemySlot, start, view);
        // Relies on the explosion being the first entry of the table.
        kEffectCases[0].make(wz);
        // The seed is set again before every frame until the blast begins, so the blast draws the
        // same random numbers however many frames the machine takes to get there.
        until(
            300, [&] { return wz.effect_flag & kWzEffExplode; }, [seed] { std::srand(seed); });
        // The near view shows the first fire after 32 frames. With its strip of 30 and the 18 that
        // follow it also comes to 80, so the last strip begins at the same moment in all three
        // rounds.
        run(view < 1000 ? 32 : 80);
        if (view < 1000) {
            strip(30);
            run(18);
        }
        strip(64);
    }
    sheet.write("explosions");
}

TEST_F(EffectSheets, Sequences) {
    ISH_OBJECT *const house = object_that(BREAK_HOUSE);
    const std::span<const int32_t> table = bfo;
    for (int sequence = 0; sequence < BREAK_SEQUENCES; sequence++) {
        // A sequence that no object of this stage uses is shown on the house.
        ISH_OBJECT *const own = object_that(MK_SEQUENCE(sequence)), &object = own ? *own : *house;
        const ISH_OBJECT whole = object;
        // Makes every object break by this sequence. bfo only refers to this vector, which ends
        // with the round, so the game's table has to be put back before that.
        const std::vector<int32_t> all(table.size(), sequence);
        bfo = all;
        stand(kFirstEnemySlot, object.pos - VECTOR{260, 0, 0, 0},
              sequence == BREAK_TOWER || sequence == BREAK_FORTRESS || sequence == BREAK_SHIP ? 1600 : 800);
        // The machine stands 260 to the west of the object and stand() puts the eye 70 east of the
        // machine, so this brings it to 10 east of the object's middle.
        eye.x += 200;
        run();
        giDeclineStatus(&object, -1);
        strip(90);
        // The breaking is carried to its next state first, and only then is the saved copy written
        // back. The other way round, the object wouldn't be whole for the next sequence.
        GmkBreakFieldObject_ToNext(&object);
        object = whole;
        bfo = table;
    }
    sheet.write("sequences");
}

// What is larger than any house, each in its own stage.
TEST(EffectSheet, GreatThings) {
    constexpr float kGreat = 300;
    Sheet sheet;
    for (const STAGE *stage : {&kStage03, &kStage04, &kStage05, &kStage06, &kStage08, &kStage09}) {
        Arena arena({kWzTAVC1}, *stage);
        arena.watch();
        const Lookout lookout;
        std::vector<ISH_OBJECT *> things;
        for (ISH_OBJECT &object : giGetObjects())
            if (!object.parent && !(object.attr & (kObjTemplate | kObjUnbreakable)))
                things.push_back(&object);
        for (_ISH_THINKOBJ &think : giGetFieldUnits())
            things.push_back(think.unit);
        // Display numbers are remembered for one stage only, so each look is shown once in a
        // stage.
        std::vector<int> shown;
        for (ISH_OBJECT *object : things) {
            const float radius = giGetObjectRadius(object);
            if (radius < kGreat || std::ranges::count(shown, giGetDispObject(object)))
                continue;
            shown.push_back(giGetDispObject(object));
            if (object->think)
                giActFlgOn(object->think);
            // The distance follows the object's radius, so things of very different size fill
            // about the same part of a picture.
            eye = giGetObjectCenterPos(object) - VECTOR{0, 0.4f * radius, 2.6f * radius, 0};
            arena.run(3);
            giDeclineStatus(object, -1);
            strip(arena, sheet, 100);
        }
    }
    sheet.write("great");
}

// Each type of field unit fires at a machine that stands north of it.
TEST(EffectSheet, Guns) {
    constexpr int kPatience = 900, kMostRows = 14;
    Sheet sheet;
    // Kept across the stages. A type is entered only once it has fired, so one whose unit stayed
    // silent for 900 frames gets another chance with the next unit of its kind.
    std::vector<int> shown;
    for (const STAGE *stage : {&kStage01, &kStage02, &kStage04, &kStage05, &kStage06, &kStage10}) {
        Arena arena({kWzTAVC1, kNoMachine, kNoMachine, kNoMachine, kWzYW2A1}, *stage);
        const Lookout lookout;
        for (_ISH_THINKOBJ &think : giGetFieldUnits()) {
            if (think.side == kCivilian || int(shown.size()) == kMostRows ||
                std::ranges::count(shown, think.num))
                continue;
            giActFlgOn(&think);
            const ISH_OBJECT &unit = *think.unit;
            const float radius = std::max(giGetObjectRadius(&unit), 60.f);
            // Called before each frame, as the unit may move and the eye has to go with it. The
            // player's life is filled up so that the fight doesn't end before the shot.
            const auto follow = [&] {
                eye = unit.pos + VECTOR{-1.2f * radius, -1.1f * radius, -3 * radius, 0};
                GmCtrlWzWork[0]->life = GmCtrlWzWork[0]->life_max;
            };
            const int foe = think.side == kQuirUnit ? kFirstEnemySlot : 0;
            // Outlasts the longest wait of 900 frames and the pictures after it.
            arena.place(foe, unit.pos.x + 100, unit.pos.z + 1400 + radius, kHalfTurn).damage_wait = 10000;
            if (arena.until(
                    kPatience, [&] { return think.shots > 0; }, follow) >= 0) {
                shown.push_back(think.num);
                // Called only after the first shot, as nothing of the long wait before it is put
                // on the sheet.
                arena.watch();
                arena.run(1, follow);
                // Eight steps for the eight columns, 103 frames together: the first ones follow
                // the shot closely, the last two show what remains of it.
                for (const int frames : {1, 1, 1, 2, 3, 5, 60, 30}) {
                    arena.run(frames, follow);
                    sheet.add();
                }
                arena.watch(false);
            }
            giSleepFlgOn(&think);
            GmCtrlWzWork[foe]->status |= kWzStopped;
        }
    }
    sheet.write("guns");
}

// The player runs, jumps and lands where each of these stages begins, seen by the game's own camera.
TEST(EffectSheet, Stages) {
    Sheet sheet;
    for (const STAGE *stage : {&kStage01, &kStage02, &kStage03, &kStage04, &kStage05, &kStage06}) {
        Arena arena({kWzTAVC1}, *stage);
        const auto start = stage->missions[0].script.entries()[0]->root[0].points()[0];
        arena.place(0, start.x, start.z, GmHeading(stage->effects.sun[0].camofs));
        arena.hold(0, 0, -1);
        // Gives the machine time to get into its run, and the camera time to follow, before the
        // first picture.
        arena.run(50);
        arena.watch();
        // The jump key is down for the third and fourth picture, 26 frames in all, and the rest
        // shows the flight and the landing. Adding 0u gives all entries one type, which a braced
        // list in a loop needs.
        for (const uint32_t buttons : {0u, 0u, 0u + PAD_CROSS, 0u + PAD_CROSS, 0u, 0u, 0u, 0u}) {
            arena.hold(buttons, 0, -1);
            arena.run(13);
            sheet.add();
        }
    }
    sheet.write("stages");
}

} // namespace
