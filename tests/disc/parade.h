// A machine from its recipe, played by the game's own animation: for the tests of machines, and their sheets.
#pragma once
#include "console/memory.h"
#include "disc/motion/body.h"
#include "disc/units/machines.h"
#include "prg/gm/machines/machine.h"
#include "prg/ima/wzptn.h"
#include "tests/cmn/motions.h"
#include "tests/disc/overlap.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <vector>

// Every machine as the gallery shows it first, and the types whose weapons make them move in another way.
inline std::vector<const char *> parade() {
    std::vector<const char *> types = {"TAVC3", "YW2C3"};
    for (const WZ_RECORD *machine : kWzRecords)
        types.push_back(GmWzInfo[size_t(machine->paints[0])].name);
    return types;
}

inline const WZ_MACHINE &row_of(std::string_view type) {
    return *std::ranges::find_if(kWzMachines, [&](const WZ_MACHINE &m) { return type.starts_with(m.name); });
}

struct Parade : testing::TestWithParam<const char *> {
    struct Files {
        Walker walker;
        Px3Model game;
        Animation animation;
    };
    const Files &files = made(GetParam());
    const Model &recipe = files.walker.model;
    const Px3Model &game = files.game;
    const WZ_MACHINE &machine = row_of(GetParam());
    _paxPx3MDL *model;
    std::map<size_t, const Part *> parts; // By the numbers of their objects.
    VECTOR enemy = {0, -100, -9000, 1};
    VECTOR way, step; // how far it has come, and will come until the next frame

    static const Files &made(const char *type) {
        static std::map<std::string, Files> all;
        if (!all.contains(type)) {
            const Walker walker = machine_type(type);
            const Px3Model game = game_model(walker.model, walker.numbers);
            all.emplace(type, Files{walker, game, animate(walker, game)});
        }
        return all.at(type);
    }

    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        model = animated(load_model(px3_file(game)), to_heap(files.animation.motions),
                         to_heap(files.animation.patterns), 0);
        for (const Part &part : recipe.parts) {
            const auto object =
                size_t(std::ranges::find(game.objects, part.name, &Px3Object::name) - game.objects.begin());
            parts[object] = &part;
            if (part.broken())
                cr_hide_shape(model, int(object));
        }
    }

    int joint(const std::string &name) const {
        return int(std::ranges::find(game.joints, name, &Px3Joint::name) - game.joints.begin());
    }
    bool exists(int pattern) const { return cr_get_pat_ptr(model->cr_pattern, pattern)->type != PTN_END; }
    // Frames of a pattern whose loops are passed once.
    int length(int pattern) const {
        const CR_PTN_EVENT *event = cr_get_pat_ptr(model->cr_pattern, pattern);
        while (event->type != PTN_END)
            event++;
        return event->frame;
    }

    void start(int pattern) {
        way = step = {};
        ASSERT_EQ(cr_Animation_pattern_start(model, pattern, 1), 1);
        advance();
    }
    // The game moves a machine by what its root does until the next frame.
    void advance() {
        sceVu0AddVector(way, way, step);
        cr_Animation_set_shoot_target_position(model, enemy);
        cr_Animation_set_headOn_target_position(model, enemy);
        cr_Animation_pattern_get_root_diff_current(step, model);
        cr_Animation_pattern_update_frame(model, 1);
    }
    // Calls `each` with the frame's number in every frame of every pattern.
    template <class F> void play_all(F each) {
        for (int pattern = 0; pattern < cr_Animation_pattern_total(model) && !HasFatalFailure(); pattern++) {
            if (!exists(pattern))
                continue;
            start(pattern);
            cr_Animation_pattern_exit_loop(model);
            for (int frame = 0; frame < length(pattern) && !HasFatalFailure(); frame++, advance())
                each(pattern, frame);
        }
    }
    bool flag(int number) {
        uint32_t flags[4];
        cr_Animation_pattern_getflag_int4(model, flags);
        return flags[number / 32] >> number % 32 & 1;
    }

    // A point on a joint, in the recipes' metres as seen from the machine.
    Vec on(int number, Vec at) {
        VECTOR v;
        sceVu0ApplyMatrix(v, cr_get_matrix_LW(model, number),
                          {float(10 * at.x), float(-10 * at.y), float(-10 * at.z), 1});
        return {v.x / 10, -v.y / 10, -v.z / 10};
    }
    Placement placement(int number) {
        const Vec origin = on(number, {});
        return {
            {on(number, {1, 0, 0}) - origin, on(number, {0, 1, 0}) - origin, on(number, {0, 0, 1}) - origin},
            origin};
    }
    // The parts that are shown, and where they are now.
    Places places() {
        Places all;
        for (const auto &[object, part] : parts)
            if (model->pObj[object].flg & kPx3Shown)
                all[part] = placement(game.objects[object].joint);
        return all;
    }
    // The same, put there.
    std::vector<Part> shown() {
        std::vector<Part> all;
        for (const auto &[part, place] : places())
            for (Face &face : all.emplace_back(*part).solid.faces)
                for (Vec &v : face.corners)
                    v = place * v;
        return all;
    }
};

#define FOR_ALL_MACHINES(suite)                                                                              \
    INSTANTIATE_TEST_SUITE_P(Disc, suite, testing::ValuesIn(parade()),                                       \
                             [](const auto &info) { return std::string(info.param); })
