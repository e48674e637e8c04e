// Queries of the field cost by what is near: the town of stage 1, and the same town repeated until it has
// 12,000 objects, answer about equally fast.
#include "prg/gm/gmstage.h"
#include "tests/gm/made_field.h"
#include <chrono>
#include <cstdio>
#include <fstream>

// Loads the stage's field file, rebuilds it as a made field and measures four kinds of query on
// it, once as it is and once repeated along x. make_towns() fills the tables, and measure() then
// draws random lines over them and hands the same lines to each query in turn. Similar rates for
// both sizes show that the cost doesn't grow with the number of objects.
constexpr int kQueries = 200000;
constexpr size_t kManyObjects = 12000;

template <class T> static std::vector<T> rows(const std::vector<uint8_t> &file, FIELD_TABLE table) {
    const T *first = reinterpret_cast<const T *>(file.data() + table.offset);
    return {first, first + table.count};
}

// The town so many times, side by side along x.
static void make_towns(MadeField &made, const std::vector<uint8_t> &file, int times) {
    // The tables are read at the offsets in this header, so the file must be at least as large as
    // it; main() checks that.
    const auto &header = *reinterpret_cast<const FIELD_HEADER *>(file.data());
    const FIELD &town = made.field = kStage01.field;
    // Kept as a copy because town is a reference to made.field, whose plates_x is multiplied
    // further down.
    const int width = town.plates_x;
    made.tiles = rows<FIELD_TILE>(file, header.tiles);
    made.kinds = rows<FIELD_KIND>(file, header.kinds);
    made.meshes = rows<FIELD_MESH>(file, header.meshes);
    made.vertices = rows<FIELD_POINT>(file, header.vertices);
    made.faces = rows<FIELD_FACE>(file, header.faces);
    const auto plates = rows<FIELD_PLATE>(file, header.plates);
    made.plates.clear();
    // Plates lie row by row, so each source row is repeated before the next one begins: with three
    // towns, rows 0 to 2 all come from source row 0.
    for (int row = 0; row < town.plates_z * times; row++)
        made.plates.insert(made.plates.end(), plates.begin() + row / times * width,
                           plates.begin() + (row / times + 1) * width);
    for (int copy = 0; copy < times; copy++)
        for (FIELD_OBJECT object : rows<FIELD_OBJECT>(file, header.objects)) {
            // A negative link means none and stays as it is. Others move to their own copy: with
            // 100 objects a town, link 5 becomes 205 in copy 2.
            for (int32_t *link : {&object.parent, &object.child, &object.sibling})
                *link += *link < 0 ? 0 : copy * int(header.objects.count);
            object.pos[0] += float(copy * width * kPlateSize);
            made.objects.push_back(object);
        }
    made.field.plates_x *= times;
    made.field.areas_x *= times;
    made.start();
}

static void measure(const std::vector<uint8_t> &file, int times) {
    MadeField made(8);
    make_towns(made, file, times);
    // Shots of one frame and lines of sight, at a machine's height, anywhere in the play areas.
    const ISH_AREA &area = kStage01.field.ish_area_work_tbl[0][0];
    std::vector<ISH_SENSOR> lines(kQueries);
    for (int i = 0; ISH_SENSOR & sen : lines) {
        const float x =
            made.between(area.x_min, area.x_max) + float(i % times * kStage01.field.plates_x * kPlateSize);
        const float z = made.between(area.z_min, area.z_max);
        sen.line[0] = {x, giGetYGround(x, z) - 100, z, 1};
        // Every fourth line is 5000 long and the rest 300. i is raised here, after x has used it
        // to choose the town.
        sen.line[1] = sen.line[0] + GmFacing(made.between(-3.2f, 3.2f), made.between(-0.05f, 0.05f)) *
                                        (i++ % 4 ? 300 : 5000);
    }
    _CTRL_WZ &wz = made.machine(0, 0, {});
    GmStageFlg = 0; // nothing breaks
    const auto report = [&](const char *what, auto query) {
        const auto start = std::chrono::steady_clock::now();
        for (ISH_SENSOR &sen : lines)
            query(sen);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        char name[64];
        std::snprintf(name, sizeof name, "%s, %zu objects", what, made.objects.size());
        std::printf("%-28s %8.2f million/s\n", name, kQueries / time.count() / 1e6);
    };
    report("map lines", [](ISH_SENSOR &sen) { giMapLineAtari(&sen); });
    report("ground lines", [](ISH_SENSOR &sen) { giGroundLineAtari(&sen); });
    report("heights", [](ISH_SENSOR &sen) { sen.dis = giGetYGround(sen.line[0].x, sen.line[0].z); });
    report("steps", [&](ISH_SENSOR &sen) {
        // Adding 100 takes back the height given to the line's start, which puts the machine on
        // the ground. Gravity is reset too, so that no step inherits from the one before.
        wz.wzparam.trans = sen.line[0] + VECTOR{0, 100, 0, 0};
        wz.grav = {};
        wz.grav.flg = kGravStands;
        giMoveWz(&wz, {11, 0, 0, 0}, 0);
    });
}

int main() {
    std::ifstream in(DISC_FOLDER "/files/STG01_0.UNT", std::ios::binary);
    const std::vector<uint8_t> file(std::istreambuf_iterator<char>(in), {});
    // A file that couldn't be opened gives an empty vector and ends here as well.
    if (file.size() < sizeof(FIELD_HEADER))
        return std::puts("the town isn't on the disc"), 1;
    const size_t objects = reinterpret_cast<const FIELD_HEADER *>(file.data())->objects.count;
    measure(file, 1);
    // Rounded up, to reach at least 12,000: with 700 objects, 12,699 / 700 gives 18 towns.
    measure(file, int((kManyObjects + objects - 1) / objects));
    return 0;
}
