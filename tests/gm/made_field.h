// A made-up field for tests and benchmarks: level until it is given hills, and empty until things are put on
// it.
#pragma once
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_mem.h"
#include "prg/gm/field/field.h"
#include "prg/gm/field/field_writer.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit_work.h"
#include <deque>
#include <random>

struct MadeField : FieldWriter {
    FIELD field = {};
    ISH_AREA box;
    ISH_AREA_SET set = {&box, 1};
    std::vector<uint8_t> bytes;
    std::deque<_CTRL_WZ> machines;
    std::mt19937 dice{1};

    // So many plates along each side. Of eight or more, the play area leaves out the outermost.
    explicit MadeField(int size, int area_cell = kPlateSize) {
        field.plates_x = field.plates_z = size;
        field.area_cell = area_cell;
        field.areas_x = field.areas_z = size * kPlateSize / area_cell;
        const float end = float(std::max(size - 1, 7)) * kPlateSize;
        box = {3000, kPlateSize, end, kPlateSize, end};
        field.ish_area_work_tbl = {&set, 1};
        plates.assign(size * size, {0, 0, add_tile({})});
    }
    ~MadeField() { std::ranges::fill(GmCtrlWzWork, nullptr); }

    float between(float low, float high) { return std::uniform_real_distribution(low, high)(dice); }

    // Give every plate a tile of its own, turned at random, so that lattice point (m, n) has this y.
    template <class F> void shape(F y) {
        for (int i = 0; FIELD_PLATE & plate : plates) {
            const int m0 = i % field.plates_x * kPlateCells, n0 = i / field.plates_x * kPlateCells;
            plate = {uint32_t(dice() % 4), int(y(m0, n0)), 0};
            FIELD_TILE tile = {};
            for (int m = 0; m <= kPlateCells; m++)
                for (int n = 0; n <= kPlateCells; n++) {
                    const int turned[] = {n * 5 + m, (4 - m) * 5 + n, (4 - n) * 5 + 4 - m, m * 5 + 4 - n};
                    tile.vert[turned[plate.flg]] = int(y(m0 + m, n0 + n)) - plate.ypos;
                }
            plate.ofs = add_tile(tile);
            i++;
        }
    }

    // A kind whose first `states - 1` states are a box that stands on its origin; its top is `taper` as wide.
    // The last is a wreck without a mesh. Kind n shows the display numbers from 4 n on.
    int box_kind(FIELD_POINT size, int states = 2, float taper = 1, const char *name = "BOX") {
        static constexpr FIELD_FACE kFaces[] = {{0, 1, 4}, {1, 5, 4}, {1, 3, 5}, {3, 7, 5},
                                                {3, 2, 7}, {2, 6, 7}, {2, 0, 6}, {0, 4, 6},
                                                {4, 5, 6}, {5, 7, 6}, {0, 2, 1}, {1, 2, 3}};
        std::vector<FIELD_POINT> corners;
        for (int i = 0; i < 8; i++) {
            const float half = i & 4 ? taper / 2 : 0.5f;
            corners.push_back(
                {size.x * (i & 1 ? half : -half), i & 4 ? -size.y : 0, size.z * (i & 2 ? half : -half)});
        }
        FIELD_KIND kind = {{name[0], name[1], name[2]}, {-1, -1, -1, -1}, {-1, -1, -1, -1}};
        for (int state = 0, mesh = add_mesh(corners, kFaces); state < states; state++) {
            kind.disp[state] = int(kinds.size()) * kDamageStates + state;
            kind.coll[state] = state + 1 < states ? mesh : -1;
        }
        kinds.push_back(kind);
        return int(kinds.size()) - 1;
    }

    int put(int kind, FIELD_POINT at, uint32_t attr = kObjUnbreakable, int16_t points = 0, int parent = -1,
            FIELD_POINT ang = {}) {
        return add_object(
            {attr, 0, 0, uint16_t(kind), -1, -1, -1, {points}, {ang.x, ang.y, ang.z}, {at.x, at.y, at.z}},
            parent);
    }

    // Make it the running field, in battle. It can be started again after changes.
    void start() {
        pxMemInit(kHeap, kHeapSize);
        CmnInitProcMan();
        ish_hooks = {};
        bytes = file();
        giInitField(field, "MADE.UNT", bytes);
        GmStageFlg = STG_BATTLE;
    }

    // A machine 140 high, as the field sees it.
    _CTRL_WZ &machine(int slot, int belong, FIELD_POINT at) {
        _CTRL_WZ &wz = machines.emplace_back();
        GmCtrlWzWork[slot] = &wz;
        wz.workno = slot;
        wz.belong = belong;
        wz.coll_height = 70;
        wz.coll_radius = kBodyRadius;
        wz.wzparam.trans = {at.x, at.y, at.z, 1};
        giPlaceWz(&wz);
        return wz;
    }

    // Hills, some too steep to climb, and on them houses with roofs, sheds on their sides, and tilted rocks.
    void make_country(int houses) {
        shape([](int m, int n) {
            return 130 * std::sin(m * 0.5) * std::cos(n * 0.37) + 90 * std::sin(m * n * 0.02 + n);
        });
        start();
        const int walls = box_kind({200, 180, 300}), roof = box_kind({240, 90, 340}, 2, 0.1f);
        const int shed = box_kind({120, 35, 120}), rock = box_kind({260, 330, 200}, 2, 0.4f);
        for (int i = 0; i < houses; i++) {
            const float end = float(field.plates_x * kPlateSize);
            const float x = between(-100, end + 100), z = between(-100, end + 100),
                        y = giGetYGround(x, z) + 40;
            const float heading = between(-3, 3);
            if (i % 3 == 0) {
                put(rock, {x, y + 60, z}, kObjUnbreakable, 0, -1,
                    {between(-0.6f, 0.6f), heading, between(-0.6f, 0.6f)});
                continue;
            }
            const int house = put(walls, {x, y, z}, kObjUnbreakable, 0, -1, {0, heading, 0});
            put(roof, {x, y - 180, z}, kObjUnbreakable, 0, house, {0, heading, 0});
            put(shed, {x + 230, y - 40, z}, kObjUnbreakable, 0, house, {0.1f, 0, -0.1f});
        }
        start();
    }
};
