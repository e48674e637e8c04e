// The field's tables, queries and damage, on made-up fields.
#include "prg/gm/gmstage.h"
#include "prg/gm/weapon_work.h"
#include "tests/gm/made_field.h"
#include <functional>
#include <gtest/gtest.h>

namespace {

ISH_OBJECT &object(int number) {
    return giGetObjects()[number];
}

TEST(Ground, IsReadThroughThePlatesTurn) {
    MadeField made(4);
    FIELD_TILE tile = {};
    tile.vert[3 * 5 + 1] = -80; // at (160, 480)
    tile.pal[3 * 4 + 0] = 5;
    const int number = made.add_tile(tile);
    for (uint32_t turns = 0; turns < 4; turns++)
        made.plates[turns] = {turns, -60, number};
    made.plates[4] = {kPlateNoGround, -500, 77};
    made.start();

    // All of these are the tile's point (50, 540), in the first triangle of its cell.
    for (const auto &[x, z] :
         {std::pair{50.f, 540.f}, {640 + 100, 50}, {1280 + 590, 100}, {1920 + 540, 590}}) {
        EXPECT_FLOAT_EQ(giGetYGround(x, z), -60 - 80 * 50 / 160.f) << x;
        EXPECT_EQ(giGetGroundInfoXZ(x, z), 5) << x;
    }
    EXPECT_EQ(giGetGroundInfoXZ(2559.9f, 2559.9f), 0);
    for (const auto &[x, z] :
         {std::pair{2560.f, 10.f}, {10, 2560}, {-0.1f, 10}, {10, 700}, {NAN, 10}, {1e30f, 10}}) {
        EXPECT_EQ(giGetYGround(x, z), 0) << x;
        EXPECT_EQ(giGetGroundInfoXZ(x, z), kNoGround) << x;
    }
    EXPECT_TRUE(giIsOnMap({2560, 0, 2560, 1}));
    EXPECT_FALSE(giIsOnMap({2560.5f, 0, 10, 1}));
}

TEST(Ground, LaysThingsOnItsSlopeWithoutTurningThem) {
    MadeField made(2);
    made.shape([](int m, int n) { return 40 * m - 70 * n; });
    const int kind = made.box_kind({1, 1, 1});
    made.put(kind, {});
    made.start();
    giGetFootAngle(object(0).ang, 700, 300, 2);
    const MATRIX m = giGetWorldMatrix(&object(0));
    EXPECT_NEAR(GmHeading(m[2]), 2, 1e-4);
    for (const VECTOR &axis : {m[0], m[2]})
        EXPECT_NEAR(axis.y, (40 * axis.x - 70 * axis.z) / kCellSize, 1e-4);
}

// The plain way: every triangle of the file, in the world, in double precision.

struct Vec {
    double x, y, z;
    Vec operator+(Vec b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vec operator-(Vec b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vec operator*(double by) const { return {x * by, y * by, z * by}; }
    double dot(Vec b) const { return x * b.x + y * b.y + z * b.z; }
    Vec cross(Vec b) const { return {y * b.z - z * b.y, z * b.x - x * b.z, x * b.y - y * b.x}; }
    double length() const { return std::sqrt(dot(*this)); }
};
Vec vec(const VECTOR &v) {
    return {v.x, v.y, v.z};
}

struct Face {
    Vec corner[3];
    int object;

    Vec normal() const {
        const Vec n = (corner[1] - corner[0]).cross(corner[2] - corner[0]);
        return n * (1 / n.length());
    }
    bool holds(Vec p) const {
        for (int i = 0; i < 3; i++)
            if ((corner[(i + 1) % 3] - corner[i]).cross(p - corner[i]).dot(normal()) < 0)
                return false;
        return true;
    }
    double distance_along(Vec from, Vec to) const {
        const double a = (from - corner[0]).dot(normal()), b = (to - corner[0]).dot(normal());
        const Vec way = (to - from) * (a / (a - b));
        return a * b < 0 && holds(from + way) ? way.length() : kNoHit;
    }
    double distance(Vec p) const {
        const double above = (p - corner[0]).dot(normal());
        double least = holds(p - normal() * above) ? std::fabs(above) : kNoHit;
        for (int i = 0; i < 3; i++) {
            const Vec edge = corner[(i + 1) % 3] - corner[i];
            const double t = std::clamp((p - corner[i]).dot(edge) / edge.dot(edge), 0.0, 1.0);
            least = std::min(least, (corner[i] + edge * t - p).length());
        }
        return least;
    }
};

std::vector<Face> object_faces(const MadeField &made) {
    std::vector<Face> all;
    for (int number = 0; const FIELD_OBJECT &o : made.objects) {
        MATRIX m;
        sceVu0UnitMatrix(m);
        sceVu0RotMatrixZ(m, m, o.ang[2]);
        sceVu0RotMatrixX(m, m, o.ang[0]);
        sceVu0RotMatrixY(m, m, o.ang[1]);
        const FIELD_MESH &mesh = made.meshes[made.kinds[o.id].coll[0]];
        for (const FIELD_FACE &face : std::span(made.faces).subspan(mesh.face_list, mesh.face)) {
            Face &placed = all.emplace_back(Face{{}, number});
            for (int i = 0; i < 3; i++) {
                const FIELD_POINT &p = made.vertices[mesh.vert_list + face.corner[i]];
                placed.corner[i] = vec(GmTurn(m, {p.x, p.y, p.z, 0})) + Vec{o.pos[0], o.pos[1], o.pos[2]};
            }
        }
        number++;
    }
    return all;
}

std::vector<Face> ground_faces(const MadeField &made) {
    std::vector<Face> all;
    for (int i = 0; const FIELD_PLATE &plate : made.plates) {
        const auto corner = [&](int m, int n) {
            const int x[] = {m, 4 - n, 4 - m, n}, z[] = {n, m, 4 - n, 4 - m}, turns = plate.flg & kPlateTurns;
            return Vec{double(i % made.field.plates_x * kPlateSize + x[turns] * kCellSize),
                       double(plate.ypos + made.tiles[plate.ofs].vert[n * 5 + m]),
                       double(i / made.field.plates_x * kPlateSize + z[turns] * kCellSize)};
        };
        for (int m = 0; m < kPlateCells; m++)
            for (int n = 0; n < kPlateCells; n++) {
                all.push_back({{corner(m, n), corner(m + 1, n), corner(m, n + 1)}, -1});
                all.push_back({{corner(m + 1, n + 1), corner(m, n + 1), corner(m + 1, n)}, -1});
            }
        i++;
    }
    return all;
}

TEST(Segments, MeetWhatAPlainSearchMeets) {
    MadeField made(8, 320);
    made.make_country(90);
    const struct {
        bool (*query)(ISH_SENSOR *);
        std::vector<Face> faces;
    } cases[] = {{giGroundLineAtari, ground_faces(made)}, {giMapLineAtari, object_faces(made)}};
    for (const auto &[query, faces] : cases) {
        int hits = 0, grazes = 0;
        for (int i = 0; i < 2500; i++) {
            // Long and short ones, which may leave the map; some straight down, or along the lines of the
            // grids.
            VECTOR from = {made.between(1, 5119), 0, made.between(1, 5119), 1};
            const float reach = i % 2 ? 4000 : 400;
            VECTOR way = {made.between(-reach, reach), made.between(-200, 500), made.between(-reach, reach),
                          0};
            if (i % 10 == 0)
                way.x = way.z = 0;
            if (i % 10 == 1)
                from.x = std::floor(from.x / 320) * 320 + 0.01f, way.x = 0;
            from.y = giGetYGround(from.x, from.z) - made.between(1, 400);

            const Face *nearest = nullptr;
            double distance = kNoHit;
            for (const Face &face : faces)
                if (const double d = face.distance_along(vec(from), vec(from + way)); d < distance)
                    distance = d, nearest = &face;
            ISH_SENSOR sen = {.line = {from, from + way}};
            const bool hit = query(&sen);
            // Triangles overlap by a hair, so a segment that all but touches one may meet it.
            const auto is_at_hit = [&](const Face &face) { return face.distance(vec(sen.cp)) < 0.05; };
            if (sen.dis < distance - 0.25 && std::ranges::any_of(faces, is_at_hit) && ++grazes <= 2)
                continue;
            ASSERT_EQ(hit, nearest != nullptr) << i;
            ASSERT_NEAR(sen.dis, distance, 0.25) << i;
            if (!nearest)
                continue;
            hits++;
            EXPECT_LT(nearest->distance(vec(sen.cp)), 0.05) << i;
            EXPECT_NEAR(std::fabs(vec(sen.vh).dot(nearest->normal())), 1, 1e-3) << i;
            EXPECT_LT(sceVu0Dot(sen.vh, way), 0) << i;
            const auto is_struck = [&](const Face &face) {
                return is_at_hit(face) && sen.object == (face.object < 0 ? nullptr : &object(face.object));
            };
            EXPECT_TRUE(std::ranges::any_of(faces, is_struck)) << i;
        }
        EXPECT_GT(hits, 600);
        EXPECT_LT(hits, 1900);
    }
}

TEST(Blasts, ReachWhatAPlainSearchReaches) {
    constexpr int16_t kPoints = 30000;
    MadeField made(8, 320);
    made.make_country(90);
    for (FIELD_OBJECT &o : made.objects)
        o.attr = 0, o.arm[0] = kPoints;
    made.start();
    const std::vector<Face> faces = object_faces(made);
    std::vector<int> left(made.objects.size(), kPoints);
    _CTRL_WZ &attacker = made.machine(0, 0, {});
    for (int i = 0; i < 1500; i++) {
        const VECTOR at = {made.between(-300, 5400), made.between(-500, 200), made.between(-300, 5400), 1};
        const ISH_BLAST blast = {at, made.between(10, i % 8 ? 150 : 1000), 1, 0, 0, 1, &attacker, nullptr};
        std::vector<int> reached(left.size());
        for (const Face &face : faces)
            reached[face.object] |= face.distance(vec(at)) <= blast.rad;
        ASSERT_EQ(giMapSphereAtari(&blast), std::ranges::count(reached, 1) > 0) << i;
        for (size_t o = 0; o < left.size(); o++)
            ASSERT_EQ(object(o).arm[0], left[o] -= reached[o]) << i;
    }
    EXPECT_LT(std::ranges::count(left, kPoints), 5);
}

TEST(Machines, AreStruckOnTheNearestPartAndNeverByTheirOwnSide) {
    MadeField made(4);
    made.start();
    _CTRL_WZ &shooter = made.machine(0, 0, {1000, 0, 1000}), &wingman = made.machine(1, 0, {1000, 0, 1400});
    _CTRL_WZ &stopped = made.machine(4, 1, {1000, 0, 1200}), &enemy = made.machine(5, 1, {1000, 0, 1300});
    stopped.status = kWzStopped;
    for (_CTRL_WZ *wz : {&shooter, &wingman, &stopped, &enemy}) {
        wz->part_sphere[2] = {1000, -70, wz->wzparam.trans.z, 30};
        wz->part_sphere[7] = {1012, -70, wz->wzparam.trans.z - 40, 20};
    }
    ISH_SENSOR sen = {.line = {{1000, -70, 1000, 1}, {1000, -70, 2000, 1}}, .id = 0};
    ASSERT_TRUE(giWzLineAtari(&sen));
    EXPECT_EQ(sen.id, 5u);
    EXPECT_EQ(sen.user, 7u);
    EXPECT_NEAR(sen.dis, 244, 0.01);
    sen = {.line = {{1000, -70, 1000, 1}, {1000, -70, 1243, 1}}, .id = 0};
    EXPECT_FALSE(giWzLineAtari(&sen));

    bul_hit_array_tmp.num = 0;
    ISH_BLAST blast = {{1000, -70, 1400, 1}, 29, 60, 30, 103, 0, &shooter, nullptr};
    EXPECT_FALSE(giBombWzMapSphereAtari(&blast));
    blast.rad = 500;
    EXPECT_TRUE(giBombWzMapSphereAtari(&blast));
    ASSERT_EQ(bul_hit_array_tmp.num, 1);
    EXPECT_EQ(bul_hit_array_tmp.record[0].wz, &enemy);
    EXPECT_EQ(bul_hit_array_tmp.record[0].user_wz, &shooter);
    EXPECT_LT(bul_hit_array_tmp.record[0].dir.z, 0);
    blast.wz_id = nullptr;
    EXPECT_FALSE(giBombWzMapSphereAtari(&blast));
}

// Shoot straight down at (x, 1000); whether that met anything.
bool shoot(float x, int damage, int slot = 0) {
    ISH_SENSOR sen = {.line = {{x, -1000, 1000, 1}, {x, 100, 1000, 1}}, .own = slot, .wk1 = damage};
    const bool hit = giMapLineAtari(&sen);
    giUnitBreakRec(&sen);
    return hit;
}

TEST(Damage, TakesAHangarThroughItsStatesAndItsPartsWithIt) {
    static constexpr int kWatched[] = {4, 0};
    MadeField made(4);
    made.field.watched = kWatched;
    const int hangar = made.box_kind({200, 200, 200}, 3), mast = made.box_kind({20, 400, 20});
    made.put(hangar, {2000, 0, 1000}, kObjTemplate | kObjQuirTarget, 100);
    const int root = made.put(hangar, {1000, 0, 1000}, kObjQuirTarget, 100),
              part = made.put(mast, {1300, 0, 1000}, 0, 7, root);
    made.objects[root].arm[1] = 50;
    made.objects[root].effect = kObjEffTakesParts;
    made.start();
    made.machine(0, 0, {});
    made.machine(4, 1, {});
    const auto points = [&] {
        int all = -1;
        giGetObjectVitality(&object(root), &all);
        return all;
    };
    const auto status = [] { return giGetTargetInf(nullptr)->status; };

    EXPECT_FALSE(shoot(2000, 1)) << "a template isn't there";
    EXPECT_EQ(giGetTargetInf(giGetTargetInf(nullptr)), nullptr);
    EXPECT_EQ(giGetBuildInf(nullptr)->unit, &object(part));
    EXPECT_EQ(giGetBuildInf(giGetBuildInf(nullptr))->unit, &object(root));

    EXPECT_TRUE(shoot(1000, 30) && shoot(1300, 30));
    GmStageFlg = STG_MIDDLE_SCENE;
    shoot(1000, 30, 4);
    EXPECT_EQ(points(), 157) << "neither its own side nor a cut-scene harms it";
    GmStageFlg = STG_BATTLE;

    shoot(1000, 30, 4);
    EXPECT_EQ(points(), 127);
    shoot(1000, 500, 4);
    EXPECT_EQ(points(), 50) << "what is too much for one state is lost";
    EXPECT_EQ(giGetDispObject(&object(root)), 1);
    EXPECT_EQ(status(), 0u);
    EXPECT_TRUE(object(part).attr & kObjHidden);
    int all, broken;
    giSearchUnitBreak(0, &all, &broken);
    EXPECT_EQ(std::pair(all, broken), std::pair(1, 1));

    object(root).attr |= kObjSurvives;
    EXPECT_EQ(giDeclineStatus(&object(root), -1), 1);
    object(root).attr &= ~kObjSurvives;
    shoot(1000, 1, 4);
    EXPECT_EQ(status(), kTargetBroken | kTargetGone);
    EXPECT_FALSE(shoot(1000, 1, 4));
    EXPECT_EQ(giNextStatus(&object(root)), -1);
}

TEST(Damage, BuriesTheShipInAHangarOnlyWhenThatHasFallen) {
    MadeField made(4);
    const int hangar = made.put(made.box_kind({200, 200, 200}, 3), {1000, 0, 1000}, 0, 10),
              ship = made.put(made.box_kind({20, 20, 20}), {1300, -300, 1000}, kObjUnbreakable, 0, hangar);
    made.start();
    giNextStatus(&object(hangar));
    EXPECT_TRUE(shoot(1300, 1));
    giNextStatus(&object(hangar));
    EXPECT_FALSE(shoot(1300, 1));
    EXPECT_TRUE(object(ship).attr & kObjHidden);
}

TEST(Damage, BreaksAStateOnceHoweverLongItsEffectTakes) {
    static int breaks;
    MadeField made(4);
    made.put(made.box_kind({200, 200, 200}, 3), {1000, 0, 1000}, 0, 10);
    made.start();
    ish_hooks.object_broke = [](ISH_OBJECT *o, ISH_OBJECT *) { o->effect |= kObjEffBreaking, breaks++; };
    for (int i = 0; i < 3; i++)
        EXPECT_TRUE(shoot(1000, 10));
    EXPECT_EQ(breaks, 1);
    EXPECT_EQ(giGetDispObject(&object(0)), 0);
}

TEST(Water, StopsNeitherSightNorMachinesAndHoldsTheCameraUpWhereTheStageSays) {
    static constexpr ISH_WATER kWater[] = {{0, 0, 0}};
    MadeField made(4);
    made.field.water = kWater;
    made.put(made.box_kind({1000, 0, 1000}), {1000, -100, 1000}, 0, 1);
    made.put(made.box_kind({100, 300, 100}), {1000, 0, 1000});
    made.start();
    ISH_SENSOR sen = {.line = {{1000, -500, 1000, 1}, {1000, -1, 1000, 1}}};
    ASSERT_TRUE(giMapLineAtariWater(&sen));
    EXPECT_FLOAT_EQ(sen.cp.y, -100);
    EXPECT_TRUE(shoot(1200, 5));
    EXPECT_FALSE(object(0).attr & kObjBroken);
    EXPECT_TRUE(giIsLineFree({1200, -500, 1000, 1}, {1200, -1, 1000, 1}));
    EXPECT_EQ(giGetYFloor({1200, -500, 1000, 1}), 0);
    for (const bool over_water : {false, true}) {
        bool on_water;
        made.field.camera_over_water = over_water;
        EXPECT_NEAR(giGetCameraBase({1200, -50, 1000, 1}, &on_water), over_water ? -100 : 0, 0.01);
        EXPECT_EQ(on_water, over_water);
    }
}

using Outline = std::vector<std::pair<float, float>>;
Outline outline(const ISH_AREA_POINT *points, int count) {
    Outline all;
    for (const ISH_AREA_POINT &p : std::span(points, count))
        all.emplace_back(p.pos.x, p.pos.z);
    return all;
}

TEST(Area, IsOutlinedRoundAllItsBoxes) {
    // clang-format off
    const struct { const STAGE &stage; int set; Outline edge, warning; } cases[] = {
        {kStage01, 0, {{6000, 26000}, {6000, 6000}, {20500, 6000}, {20500, 26000}},
                      {{7000, 25000}, {7000, 7000}, {19500, 7000}, {19500, 25000}}},
        {kStage02, 0, {{5000, 55000}, {5000, 38000}, {8500, 38000}, {8500, 7000}, {20000, 7000}, {20000, 38000}, {25000, 38000}, {25000, 55000}},
                      {{6000, 54000}, {6000, 39000}, {9500, 39000}, {9500, 8000}, {19000, 8000}, {19000, 39000}, {24000, 39000}, {24000, 54000}}},
        {kStage08, 0, {{8000, 30000}, {8000, 8000}, {26000, 8000}, {26000, 21700}, {32600, 21700}, {32600, 30000}},
                      {{9000, 29000}, {9000, 9000}, {25000, 9000}, {25000, 22700}, {31600, 22700}, {31600, 29000}}},
        {kStage09, 2, {{41760, 57000}, {41760, 42300}, {42740, 42300}, {42740, 57000}}, {}},
        {kStage09, 4, {{10460, 15000}, {10460, 3700}, {13230, 3700}, {13230, 15000}}, {}}, // there is no such set
    };
    // clang-format on
    for (const auto &[stage, set, edge, warning] : cases) {
        MadeField made(2);
        made.field.ish_area_work_tbl = stage.field.ish_area_work_tbl;
        made.field.has_warning_zone = stage.field.has_warning_zone;
        made.start();
        giSetAreaPoint(set);
        EXPECT_EQ(outline(area_point_list, area_point_cnt), edge) << stage.number;
        EXPECT_EQ(outline(warn_point_list, warn_point_cnt), warning) << stage.number;
    }
}

TEST(FieldFile, ThatMakesNoSenseEndsTheProgramWithItsName) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    using Spoil = std::function<void(MadeField &)>;
    // clang-format off
    const std::pair<const char *, Spoil> cases[] = {
        {"plates aren't",        [](MadeField &m) { m.plates.pop_back(); }},
        {"plate 3 has no tile",  [](MadeField &m) { m.plates[3].ofs = 1; }},
        {"tile 0",               [](MadeField &m) { m.tiles[0].pal[5] = kGroundKinds; }},
        {"mesh 0 is out",        [](MadeField &m) { m.meshes[0].face_list = UINT32_MAX; }},
        {"mesh 0 has a corner",  [](MadeField &m) { m.faces[2].corner[1] = 8; }},
        {"mesh doesn't exist",   [](MadeField &m) { m.kinds[0].coll[1] = 96; }},
        {"object 1 has no kind", [](MadeField &m) { m.objects[1].id = 1; }},
        {"object 1 is linked",   [](MadeField &m) { m.objects[1].sibling = 2; }},
        {"object 0 is nowhere",  [](MadeField &m) { m.objects[0].pos[0] = NAN; }},
        {"circle",               [](MadeField &m) { m.objects[0].parent = 1; }},
        {"circle",               [](MadeField &m) { m.objects[1].sibling = 1; }},
        {"unit 7 has a route",   [](MadeField &m) { m.placements[0].loop = 1; }},
        {"unit 7 has a parent",  [](MadeField &m) { m.placements[0].parent = 7; }},
        {"placed twice",         [](MadeField &m) { m.placements.push_back(m.placements[0]); }},
        {"more than 256",        [](MadeField &m) { for (int i = 0; i <= kTargets; i++) m.put(0, {}, kObjVorxTarget); }},
    };
    // clang-format on
    const auto sound = [](MadeField &made) {
        made.put(0, {}, 0, 1, made.put(made.box_kind({1, 1, 1}), {}));
        made.add_placement({7, 0, -1, 0, 0, {}, 0, 0}, {{{0, 0, 0}}});
        made.start();
    };
    for (const auto &[complaint, spoil] : cases) {
        MadeField made(2);
        sound(made);
        spoil(made);
        EXPECT_DEATH(made.start(), std::string("MADE.UNT: .*") + complaint);
    }
    MadeField made(2);
    sound(made);
    EXPECT_DEATH(giInitField(made.field, "CUT.UNT", std::span(made.bytes).first(made.bytes.size() - 4)),
                 "CUT.UNT: .*outside");
    EXPECT_DEATH(giInitField(made.field, "CUT.UNT", std::span(made.bytes).first(8)), "CUT.UNT: .*no field");
}

} // namespace
