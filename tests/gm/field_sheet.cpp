// A field from a pilot's eye, drawn by the game: `field_sheet FOLDER STAGE WEATHER PICTURE.png [VIEW...]`.
// FOLDER has the disc's files. A view is "x z height heading pitch", with the height over the ground and the
// angles in degrees. Without any there are six: from the player's start, high over it, and at the greatest
// targets and field units. All field units are there, at their starts. BROKEN=1 shows everything in its next
// state.
#include "console/png.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "tests/frame.h"
#include <fstream>
#include <list>
#include <map>
#include <sstream>

namespace {

constexpr int kWide = 512, kHigh = 448, kColumns = 3;
// Also the default height for a VIEW that gives only x and z.
constexpr float kEye = 220;

struct View {
    VECTOR pos;
    float heading, pitch; // downwards
};

// Reads the file straight to a fixed address and returns its bytes there. The static next moves on
// with each call, so files lie one after another and stay valid until the program ends. The list
// keeps every record at its address while more are added. A missing or empty file leaves size 0
// and stops the program.
std::span<uint8_t> load(const std::string &folder, const std::string &name) {
    static uint32_t next = kLoadArea;
    std::ifstream file(folder + "/" + name, std::ios::binary);
    file.read(reinterpret_cast<char *>(uintptr_t{next}), kLoadAreaEnd - next);
    static std::list<CDFILE> records;
    CDFILE &record = records.emplace_back(CDFILE{0, uint32_t(file.gcount()), {}, {}});
    if (!record.size)
        machine::stop("there is no %s in %s", name.c_str(), folder.c_str());
    // copy writes no terminator. The record starts zeroed and its last byte is left alone, so a
    // name that fills it still ends.
    name.copy(record.name, sizeof record.name - 1);
    CmnNoteCdFile(&record, next);
    if (name.ends_with(".XTS"))
        CmnFbLoadXts(next, 0);
    const std::span bytes(reinterpret_cast<uint8_t *>(uintptr_t{next}), record.size);
    // The next file starts at a multiple of 2048: 5000 bytes move it on by 6144.
    next += (record.size + 2047) / 2048 * 2048;
    return bytes;
}

// GmStage and GmWeather must be set before this, because the file names are built from them: stage
// 7 asks for STG07_0.UNT, and an extra stage adds the weather to the name of its sky.
void set_up(const std::string &folder) {
    const std::string stage = (GmStage->number < 10 ? "0" : "") + std::to_string(GmStage->number);
    const std::string sky = "SKY" + stage + (GmStage->is_extra() ? "_" + std::to_string(GmWeather) : "");
    const auto model = [&](const std::string &name) { return address32(load(folder, name + ".PX3").data()); };
    start_frames();
    CmnInitProcMan();
    GmInitDraw();
    GmEntryTextureAreas();
    paxCrtDispMode(kWide, kHigh, 60, kProgressive);
    paxWinCamera(paxWinGetPointer(kWorldWindow), 0);
    load(folder, "BMAP01.XTS");
    if (GmStage->field.has_sky)
        load(folder, sky + ".XTS");
    GmIshInit(GmStage->field, {"the field", load(folder, "STG" + stage + "_0.UNT"), model("GMAP" + stage),
                               model("BMAP" + stage), GmStage->field.has_sky ? model(sky) : 0});
    giLoadUnit(GmStage->field_units);
    // Serials without a unit give null. The others are stopped, or they would move on while the
    // views are drawn one after another.
    for (int serial = 0; serial < kSerials; serial++)
        if (_ISH_THINKOBJ *const think = giGetSerialUnitAdd(serial))
            think->step = kThinkStopped;
    // Only the variable's presence counts, so BROKEN=0 breaks things too.
    if (std::getenv("BROKEN")) {
        for (ISH_OBJECT &object : ish_map.build_unit_list)
            giNextStatus(&object);
        for (const _ISH_THINKOBJ &think : ish_map.units)
            giNextStatus(think.unit);
    }
}

// Up is negative y, hence the subtraction.
VECTOR over_ground(float x, float z, float height) {
    return {x, giGetYGround(x, z) - height, z, 1};
}

// Needs set_up first, for the ground's height and the targets. Two views come from the start, up
// to three from targets, and the rest from the middle of the first area.
std::vector<View> six_views() {
    const POINT start = GmStage->missions[0].script.entries()[0]->root[0].pos[0];
    const ISH_AREA &area = GmStage->field.ish_area_work_tbl[0][0];
    const VECTOR eye = over_ground(start.x, start.z, kEye);
    const VECTOR middle = over_ground((area.x_min + area.x_max) / 2, (area.z_min + area.z_max) / 2, kEye);
    const float inwards = GmHeading(middle - eye);
    std::vector<View> views = {{eye, inwards, .05f}, {over_ground(start.x, start.z, 1800), inwards, .3f}};

    // Sorted with the greatest first. Of several targets of one size only the first found is kept,
    // so the pictures differ more.
    std::map<float, const ISH_OBJECT *, std::greater<>> by_size;
    for (const _ISH_TARGET_INF *target = nullptr; (target = giGetTargetInfAll(target));)
        by_size.emplace(target->unit->size, target->unit);
    for (const auto &[size, object] : by_size) {
        if (views.size() == 5)
            break;
        // The eye stands back from the object along a heading turned 0.4 radians from the line out
        // of the start. An object of size 400 is seen from 1440 away.
        const float heading = GmHeading(object->pos - eye) + .4f;
        const VECTOR at = object->pos - GmFacing(heading) * (400 + 2.6f * size);
        VECTOR from = over_ground(at.x, at.z, kEye);
        // With y downwards, min picks the higher point: where the ground drops away, the eye stays
        // at most one size below the object's position.
        from.y = std::min(from.y, object->pos.y + size);
        // Aims a quarter of the size above the object's position. With size 400, object at y 0 and
        // eye at -220, that is atan2(120, 1440), about 0.08 downwards.
        views.push_back({from, heading, std::atan2(object->pos.y - size / 4 - from.y, 400 + 2.6f * size)});
    }
    // Each filler looks another 2 radians round, as the heading comes from the count so far.
    while (views.size() < 6)
        views.push_back({middle, float(views.size()) * 2, .05f});
    return views;
}

} // namespace

int main(int count, char **arguments) {
    // Too few arguments and a STAGE that is no number both become 0, which ends in the usage text.
    const int number = count < 5 ? 0 : std::atoi(arguments[2]);
    if (number < 1 || number > kStageCount) {
        std::fprintf(stderr, "usage: %s FOLDER STAGE WEATHER PICTURE.png [\"x z height heading pitch\"...]\n",
                     arguments[0]);
        return 2;
    }
    GmStage = GmStages[number - 1];
    GmWeather = std::atoi(arguments[3]);
    set_up(arguments[1]);

    std::vector<View> views;
    for (int i = 5; i < count; i++) {
        float x = 0, z = 0, height = kEye, heading = 0, pitch = 0;
        // Values left out at the end keep their defaults, since a read at the end of the text
        // changes nothing.
        std::istringstream(arguments[i]) >> x >> z >> height >> heading >> pitch;
        views.push_back({over_ground(x, z, height), heading * kOneDegree, pitch * kOneDegree});
    }
    if (views.empty())
        views = six_views();

    // Pixels are wider than high: every seventh row is left out.
    constexpr int kRows = kHigh * 6 / 7, kAcross = kColumns * kWide;
    // Rounds up to whole rows of pictures: 7 views need 3 rows of 384 lines. Unused places stay 0.
    const int rows = (int(views.size()) + kColumns - 1) / kColumns * kRows;
    std::vector<uint32_t> sheet(size_t(kAcross * rows));
    for (int i = 0; const View &view : views) {
        // The camera counts pitch upwards, a View downwards.
        giSetCamera(0, view.pos, {-view.pitch, view.heading, 0, 0});
        const gs::Picture &picture = show_frame(CmnProcMan);
        for (int y = 0; y < kRows; y++)
            std::copy_n(picture.pixel + y * 7 / 6 * picture.width, kWide,
                        &sheet[size_t((i / kColumns * kRows + y) * kAcross + i % kColumns * kWide)]);
        i++;
    }
    return write_png(arguments[4], kAcross, rows, sheet.data()) ? 0 : 1;
}
