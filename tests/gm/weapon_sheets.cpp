// Pictures for tools/sheets: every weapon from its muzzle to its hit. A sheet is one type of machine, a row
// one of its weapons, and the columns are moments in time.
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/png.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/field/field.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "tests/gm/arena.h"
#include "tests/sheets.h"
#include <cstring>
#include <gtest/gtest.h>

namespace {

constexpr int kWide = 256, kHigh = 224, kColumns = 7, kRows = 4;
constexpr int kShots[kColumns] = {1, 2, 4, 7, 12, 19, 30}, kBlows[kColumns] = {10, 13, 15, 17, 19, 22, 26};

struct Sheet {
    std::vector<uint32_t> pixel = std::vector<uint32_t>(kColumns * kWide * kRows * kHigh);
    int row = 0;

    // A row of what the screen shows at these frames from now, at half its size.
    void film(Arena &arena, std::span<const int> moments, const std::function<void()> &pilot = {}) {
        static gs::Picture shown;
        arena.watch();
        for (int frame = 0, column = 0; const int moment : moments) {
            arena.run(moment + 1 - std::exchange(frame, moment + 1), pilot);
            gs::show(machine::panel().gs_memory, machine::panel().display, shown);
            for (int y = 0; y < kHigh; y++)
                for (int x = 0; x < kWide; x++)
                    pixel[((row * kHigh + y) * kColumns + column) * kWide + x] =
                        shown.pixel[y * shown.height / kHigh * shown.width + x * shown.width / kWide];
            column++;
        }
        row++;
    }
    void keep(const std::string &name) const {
        EXPECT_TRUE(
            write_png(sheet_path("weapons-" + name + ".png"), kColumns * kWide, kRows * kHigh, pixel.data()));
    }
};

// A meadow before the first stage's town, but with all weapons allowed. It is seen from the shooter's right.
const STAGE kMeadow = {kStage01.number, kStage01.flow,        kStage01.missions, {},
                       kStage01.field,  kStage01.field_units, kStage01.effects,  kStage02.ai,
                       kStage01.radio,  kStage01.map};
const auto &kStart = kStage01.missions[0].script.entries()[0] -> root[0].points()[0];
const float kX = kStart.x, kZ = kStart.z;
VECTOR eye, sight;

bool from_the_side;

void look_on() {
    if (!from_the_side)
        return;
    const VECTOR way = sight - eye;
    Cmn_Cam_Pos = eye;
    Cmn_Cam_Ang = {std::atan2(-way.y, GmLengthXZ(way)), GmHeading(way), 0, 0};
    giSetCamera(GmCtrlCameraWork->paxcam_no, Cmn_Cam_Pos, Cmn_Cam_Ang);
}

void clear_around(VECTOR point) {
    for (ISH_OBJECT &object : giGetObjects())
        if (GmLengthXZ(giGetTopObject(&object)->pos - point) < 1300)
            object.attr |= kObjHidden | kObjNoHit;
}

struct Duel : Arena {
    explicit Duel(int type)
        : Arena({type, kNoMachine, kNoMachine, kNoMachine, GmWzInfo[type].belong ? kWzTAVC1 : kWzYW2B1},
                kMeadow) {
        clear_around(at(kX, kZ + 500));
        from_the_side = true;
        CmnAddProc(kLayer, kId, "look_on", look_on, 0);
    }
    ~Duel() { CmnDelProc(0, kLayer, kId); }

    _CTRL_WZ &face(float distance) {
        watch(false);
        hold(0);
        run(60);
        _CTRL_WZ &shooter = place(kPlayerSlot, kX, kZ);
        GmWzFootMissileDispOnOff(&shooter, true);
        place(kFirstEnemySlot, kX, kZ + distance, kHalfTurn).flag |= kWzUndying;
        eye = at(kX, kZ) + VECTOR{300, -170, 40 - distance / 4};
        sight = at(kX, kZ) + VECTOR{0, -90, 40 + distance / 6};
        run(10);
        tap(PAD_L2);
        run(10);
        return shooter;
    }

private:
    static constexpr uint32_t kLayer = 15, kId = 0x0F000000;
};

TEST(WeaponSheets, DISABLED_Machines) {
    const char *only = std::getenv("MACHINE");
    for (int type = 0; type < kWzTypes; type++) {
        const _WZ_INFO &info = GmWzInfo[type];
        const bool seen = std::any_of(GmWzInfo.data(), &info,
                                      [&](const _WZ_INFO &other) { return other.far.kind == info.far.kind; });
        if (only ? !std::strstr(only, info.name) : seen)
            continue;
        Duel duel(type);
        Sheet sheet;
        for (const auto slot : {&_CTRL_WZ::far, &_CTRL_WZ::fix, &_CTRL_WZ::special}) {
            const _WEAPON &weapon = duel.face(1000).*slot;
            duel.hold(slot == &_CTRL_WZ::fix ? PAD_R2 : PAD_CIRCLE);
            duel.run(slot == &_CTRL_WZ::special ? 75 : 1);
            duel.hold(slot == &_CTRL_WZ::fix ? uint32_t{PAD_R2} : 0);
            duel.watch();
            duel.until(30, [&] { return weapon.wait == 1 || weapon.contcnt; });
            sheet.film(duel, kShots);
        }
        duel.face(140);
        duel.tap(PAD_TRIANGLE);
        duel.run(50);
        duel.tap(PAD_CIRCLE);
        sheet.film(duel, kBlows);
        sheet.keep(info.name);
    }
}

TEST(WeaponSheets, DISABLED_FieldUnits) {
    Duel duel(kWzYW2B1);
    Sheet sheet;
    _ISH_THINKOBJ aircraft = {};
    aircraft.side = kVorxUnit;
    const auto fire = [&](int kind, float z) {
        _MK_BUL_DATA data;
        GmkSetBulletBaseData(&data, kind);
        data.prm.trans = duel.at(kX, kZ + z) + VECTOR{0, -300, 0};
        GmkUserMakeBullet(nullptr, &data.prm, duel.at(kX, kZ + 1000), data, &aircraft);
    };
    duel.face(1000);
    fire(WP_RUX_MEGA_BEAM, 200);
    sheet.film(duel, std::array{20, 50, 80, 85, 87, 90, 96});
    duel.face(1000);
    fire(WP_RUX_BOMB, 600);
    sheet.film(duel, std::array{2, 12, 20, 26, 30, 36, 50});
    duel.face(1000);
    fire(WP_VOK_SHELL, -200);
    fire(WP_UNIT_MISSILE, 200);
    sheet.film(duel, std::array{2, 5, 8, 14, 30, 50, 60});

    duel.face(1000);
    COORDPARAM above = {duel.at(kX, kZ + 1000) + VECTOR{0, -450, 0}, {}, {1, 1, 1, 1}};
    COORDINATE belly;
    paxCrdInit(nullptr, &belly, &above);
    GmkMakeBorvuSpark(&belly, &aircraft);
    sheet.film(duel, std::array{10, 28, 32, 36, 60, 135, 155});
    sheet.keep("field-units");
}

// Two shots at a time: one at a house that stands up to it, and one at the ground before that.
TEST(WeaponSheets, DISABLED_Marks) {
    Duel duel(kWzTAVC1);
    Sheet sheet;
    _CTRL_WZ &shooter = duel.face(1000);
    ISH_OBJECT &house = *std::ranges::min_element(giGetObjects(), {}, [&](const ISH_OBJECT &object) {
        return giGetObjectRadius(&object) > 100 ? GmLengthXZ(object.pos - shooter.worldpos) : INFINITY;
    });
    clear_around(house.pos);
    house.attr = (house.attr & ~(kObjHidden | kObjNoHit)) | kObjUnbreakable;
    sight = house.pos + VECTOR{0, -50, 0};
    eye = sight + VECTOR{60, -60, -480};
    duel.place(kPlayerSlot, eye.x - 300, eye.z);
    duel.run(30);
    for (float aside = -45; const int kind : {WP_YW2_GUN, WP_TAV_VALCAN, WP_TAV_RIFLE, WP_TAV_BAZOOKA}) {
        _MK_BUL_DATA data;
        GmkSetBulletBaseData(&data, kind);
        data.prm.trans = eye + VECTOR{-160, 0, 0};
        duel.run(2);
        for (const VECTOR &aim : {VECTOR{aside += 20, 0, 0}, VECTOR{170, 50, -120}})
            GmkUserMakeBullet(nullptr, &data.prm, sight + aim, data, &shooter);
        sheet.film(duel, std::array{3, 4, 5, 7, 10, 16, 60});
    }
    sheet.keep("marks");
}

// What the player sees of a shot that comes at him.
TEST(WeaponSheets, DISABLED_Incoming) {
    Duel duel(kWzTAVC1);
    from_the_side = false;
    Sheet sheet;
    for (const int kind : {WP_YW2_BAZOOKA, WP_YW1_MISSILE, WP_YW2_GUN, WP_FIK_BEAM}) {
        duel.face(2000);
        _CTRL_WZ *enemy = GmCtrlWzWork[kFirstEnemySlot];
        _MK_BUL_DATA data;
        GmkSetBulletBaseData(&data, kind);
        data.prm.trans = GmWzCentre(enemy) + VECTOR{40, 0, -100};
        const int frames = int(2000 / data.spd);
        duel.watch();
        duel.run(2);
        GmkUserMakeBullet(nullptr, &data.prm, GmWzCentre(GmCtrlWzWork[kPlayerSlot]), data, enemy);
        sheet.film(duel, std::array{2, frames * 3 / 8, frames / 2, frames * 3 / 4, frames - 1, frames + 2,
                                    frames + 8});
    }
    sheet.keep("incoming");
}

} // namespace
