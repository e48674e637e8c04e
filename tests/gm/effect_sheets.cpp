// Sheets for whoever makes effects: the shared models, and a strip in time of every particle list, kind and
// sequence, in the town and beside a machine. They go to $SHEETS, or to the working folder (tools/sheets).
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/png.h"
#include "disc/files.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_crt.h"
#include "tests/gm/effect_cases.h"
#include "tests/sheets.h"
#include <gtest/gtest.h>
#include <utility>

namespace {

constexpr int kColumns = 8;

// Pictures of half the screen's size, row by row.
class Sheet {
public:
    void add() {
        static gs::Picture shown;
        gs::show(machine::panel().gs_memory, machine::panel().display, shown);
        pixels.resize((count / kColumns + 1) * kColumns * kWidth * kHeight);
        uint32_t *const tile = &pixels[(count / kColumns * kHeight * kColumns + count % kColumns) * kWidth];
        for (int y = 0; y < kHeight - 1; y++)
            for (int x = 0; x < kWidth - 1; x++)
                tile[y * kColumns * kWidth + x] =
                    shown.pixel[y * shown.height / kHeight * shown.width + x * shown.width / kWidth];
        count++;
    }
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

VECTOR eye;

struct EffectSheets : testing::Test, Arena {
    Sheet sheet;
    const VECTOR start = {kStage01.missions[0].script.entries()[0]->root[0].points()[0].x, 0,
                          kStage01.missions[0].script.entries()[0]->root[0].points()[0].z, 1};

    EffectSheets() : Arena(kEffectCast, kStage01) {
        LOAD_ITEM portraits[] = {{LOAD_SET_FB, kLoadUnused, 1},
                                 {LOAD_TEXTURES, FILE_ST01SC01_XTS, 0},
                                 {LOAD_TEXTURES, FILE_ST07SC03_XTS, 0},
                                 {LOAD_END, 0, 0}};
        CmnListLoadB(portraits);
        watch();
        CmnAddProc(
            15, 1, "eye",
            [] {
                giSetCamera(paxWinGetCamera(paxWinGetPointer(0)), Cmn_Cam_Pos = eye,
                            Cmn_Cam_Ang = {-.1f, 0, 0, 0});
            },
            0);
    }
    ~EffectSheets() { CmnDelProc(0, 15, 1); }

    // One machine alone, seen from the south.
    _CTRL_WZ &stand(int slot, const VECTOR &where, float view) {
        for (_CTRL_WZ *wz : GmCtrlWzWork)
            if (wz)
                wz->status |= kWzStopped;
        for (const MK_KIND kind : {EFF_LENS_FLARE, EFF_SAND_SMOKE, EFF_TERMEK})
            for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
                if (obj->id == kind)
                    obj->flg |= EFFF_OF_SCENE;
        GmkResetEffect();
        _CTRL_WZ &wz = place(slot, where.x, where.z, 2.6f);
        eye = wz.worldpos + VECTOR{70, -70 - view * .25f, -view, 0};
        run(3);
        return wz;
    }
    // The early frames lie closer together.
    void strip(int frames) {
        for (int column = 1, now = 0; column <= kColumns; column++) {
            const int then = std::max(now + 1, frames * column * (column + 4) / (kColumns * (kColumns + 4)));
            run(then - std::exchange(now, then));
            sheet.add();
        }
    }
};

TEST_F(EffectSheets, Models) {
    const _CTRL_WZ &wz = stand(kFirstEnemySlot, start, 330);
    for (int model = 0; model < MODEL_COUNT; model++) {
        const float size = std::max(1.f, 12 / std::max(gmkPx3Obj[model].baseRad, 1.f));
        COORDPARAM prm = beside(wz, 80);
        prm.rotate = {.7f, .9f, 0, 0};
        _MK_EFF_OBJ *const shown = mkMakeRing(prm, {model, {size, size, size, 0}, {}, {1, 1, 1, 1}, {}});
        run(3);
        sheet.add();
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
        std::printf("sheet %d, row %d: list %d at scale %g\n", rows / 8 + 1, rows % 8 + 1, list, size);
        run();
        strip(40);
        if (++rows % 8 == 0)
            sheet.write("lists_" + std::to_string(rows / 8));
    }
    if (rows % 8)
        sheet.write("lists_" + std::to_string(rows / 8 + 1));
}

TEST_F(EffectSheets, Kinds) {
    for (int row = 0; const EffectCase &effect : kEffectCases) {
        if (effect.kind == EFF_EVENT)
            continue;
        effect.make(stand(effect.slot, start, effect.view));
        strip(effect.kind == EFF_PIECE ? effect.frames / 4 : effect.frames);
        if (++row % 8 == 0)
            sheet.write("kinds_" + std::to_string(row / 8));
    }
}

// From the explosion's first fire, and from its blast; the second time it is one of the great ones.
TEST_F(EffectSheets, Explosions) {
    for (const auto &[view, seed] : {std::pair{500.f, 1}, {1900.f, 1}, {1900.f, 4}}) {
        _CTRL_WZ &wz = stand(kFirstEnemySlot, start, view);
        kEffectCases[0].make(wz);
        until(
            300, [&] { return wz.effect_flag & kWzEffExplode; }, [seed] { std::srand(seed); });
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
        ISH_OBJECT *const own = object_that(MK_SEQUENCE(sequence)), &object = own ? *own : *house;
        const ISH_OBJECT whole = object;
        const std::vector<int32_t> all(table.size(), sequence);
        bfo = all;
        stand(kFirstEnemySlot, object.pos - VECTOR{260, 0, 0, 0},
              sequence == BREAK_TOWER || sequence == BREAK_SHIP ? 1600 : 800);
        eye.x += 200;
        run();
        giDeclineStatus(&object, -1);
        strip(90);
        GmkBreakFieldObject_ToNext(&object);
        object = whole;
        bfo = table;
    }
    sheet.write("sequences");
}

// The player runs, jumps and lands where each of these stages begins, seen by the game's own camera.
TEST(EffectSheet, Stages) {
    Sheet sheet;
    for (const STAGE *stage : {&kStage01, &kStage02, &kStage03, &kStage04, &kStage05, &kStage06}) {
        Arena arena({kWzTAVC1}, *stage);
        const auto start = stage->missions[0].script.entries()[0]->root[0].points()[0];
        arena.place(0, start.x, start.z, GmHeading(stage->effects.sun[0].camofs));
        arena.hold(0, 0, -1);
        arena.run(50);
        arena.watch();
        for (const uint32_t buttons : {0u, 0u, 0u + PAD_CROSS, 0u + PAD_CROSS, 0u, 0u, 0u, 0u}) {
            arena.hold(buttons, 0, -1);
            arena.run(13);
            sheet.add();
        }
    }
    sheet.write("stages");
}

} // namespace
