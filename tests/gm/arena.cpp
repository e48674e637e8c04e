#include "tests/gm/arena.h"
#include "console/disc.h"
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/memory.h"
#include "console/panel.h"
#include "console/png.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_main.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/field/field.h"
#include "prg/gm/field/field_writer.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "prg/mf/defaults.h"
#include <chrono>
#include <cstdlib>
#include <utility>

constexpr int kPlates = 32;
constexpr float kMiddle = kPlates * kPlateSize / 2;

static std::vector<uint8_t> made_up_tables(const std::vector<Arena::House> &houses) {
    static constexpr FIELD_FACE kBox[] = {{0, 1, 4}, {1, 5, 4}, {1, 3, 5}, {3, 7, 5}, {3, 2, 7},
                                          {2, 6, 7}, {2, 0, 6}, {0, 4, 6}, {4, 5, 6}, {5, 7, 6}};
    FieldWriter writer;
    writer.plates.assign(kPlates * kPlates, {0, 0, writer.add_tile({})});
    for (const Arena::House &house : houses) {
        std::vector<FIELD_POINT> corners;
        for (int i = 0; i < 8; i++)
            corners.push_back({i & 1 ? house.half_x : -house.half_x, i & 4 ? -house.height : 0,
                               i & 2 ? house.half_z : -house.half_z});
        writer.kinds.push_back({"BOX", {0, -1, -1, -1}, {writer.add_mesh(corners, kBox), -1, -1, -1}});
        FIELD_OBJECT object = {};
        object.attr = kObjUnbreakable | kObjBearsLanding | kObjBearsContact;
        object.id = uint16_t(writer.kinds.size() - 1);
        object.pos[0] = kMiddle + house.x;
        object.pos[2] = kMiddle + house.z;
        writer.add_object(object);
    }
    return writer.file();
}

Arena::Arena(const std::vector<int> &types, const std::vector<House> &houses) : middle_(kMiddle) {
    static constexpr ISH_AREA kArea[] = {
        {5000, kMiddle - kReach, kMiddle + kReach, kMiddle - kReach, kMiddle + kReach}};
    static constexpr ISH_AREA_SET kAreas[] = {kArea};
    field_ = kStage02.field;
    field_.plates_x = field_.plates_z = kPlates;
    field_.areas_x = field_.areas_z = kPlates * kPlateSize / field_.area_cell + 1;
    field_.ish_area_work_tbl = kAreas;
    field_.water = {};
    field_.watched = {};
    tables_ = made_up_tables(houses);
    start(types, kStage02);
    giInitField(field_, "the arena", tables_);
    enter();
}

Arena::Arena(const std::vector<int> &types, const STAGE &stage) : field_(stage.field) {
    start(types, stage);
    GmIshInit(field_, GmFieldFiles());
    giLoadUnit(stage.field_units);
    enter();
}

// What a stage program does up to the field's set-up.
void Arena::start(const std::vector<int> &types, const STAGE &like) {
    static bool switched_on;
    if (!std::exchange(switched_on, true)) {
        disc_insert(DISC_FOLDER "/campaign.iso");
        front_start(like.number + 1);
    }
    machine::panel().blind = true;
    CmnSetDefaultSaveData();
    CmnSetDefaultGlobalData();
    std::srand(1);

    for (size_t slot = 0; slot < types.size(); slot++)
        cast_.slot[slot].type = types[slot];
    const MISSION &first = like.missions[0];
    mission_.emplace(0u, first.script, cast_, first.scoring, first.flow);
    stage_.emplace(like.number, like.flow, std::span(&*mission_, 1), std::span<const SCENE>(), field_,
                   like.field_units, like.effects, like.ai, like.radio, like.map);
    GmStage = &*stage_;
    GmMission = &*mission_;
    GmStageFlg = GmBattleTimeCnt = 0;

    GmInitDraw();
    GmEntryTextureAreas();
    paxMainInit();
    list_ = GmStageList(GmWzInfo[std::max(types[0], 0)].wzid);
    list_.insert(list_.begin(), {LOAD_FREE_ALL, kLoadUnused, kLoadUnused});
    for (const _MK_EFF_CUT_IN &cut : cut_in) // which a stage loads for its scenes
        if (cut.stage == stage_->number)
            list_.insert(list_.begin() + 1, {LOAD_FILE, cut.load_item, 0});
    GmLoadList_StageMain = list_.data();
    CmnListLoadB(GmLoadList_StageMain);
    GmkLinkWeapons();
    GmInitMuku();
}

void Arena::enter() {
    GmInitWz();
    GmInitCamera();
    for (int slot = 0; slot < kWzSlots; slot++)
        if (const int type = cast_.slot[size_t(slot)].type; type != kNoMachine) {
            GmInitWzWork(slot, type, 0, at(0, 0));
            GmCtrlWzWork[slot]->status |= kWzStopped | kWzDestroyed;
        }
    if (GmCtrlWzWork[kPlayerSlot])
        GmSetCamUseWz(GmCtrlWzWork[kPlayerSlot]);
    GmStageFlg = STG_BATTLE;
}

Arena::~Arena() {
    CikAllSoundStop(); // They follow places that are freed below.
    GmCloseCamera();
    GmCloseWz();
    giDelObjectAll();
    GmIshClose();
    GmCloseMuku();
    run(3); // for what is freed late
    CmnCloseFbMan();
    GmStageFlg = 0;
    GmLoadList_StageMain = nullptr;
}

VECTOR Arena::at(float x, float z) const {
    return {middle_ + x, giGetYGround(middle_ + x, middle_ + z), middle_ + z, 1};
}

_CTRL_WZ &Arena::place(int slot, float x, float z, float heading) {
    _CTRL_WZ *const wz = GmCtrlWzWork[slot];
    GmInitWzWorkParam(slot, wz->wztype, 0, at(x, z));
    GmSetWzRotate(wz, {0, heading, 0, 0});
    GmEnableWzProcess(slot);
    return *wz;
}

void Arena::hold(uint32_t buttons, float lx, float ly, float rx, float ry) {
    input_.data = buttons;
    input_.dxL = lx;
    input_.dyL = ly;
    input_.dxR = rx;
    input_.dyR = ry;
}

void Arena::tap(uint32_t buttons) {
    const uint32_t held = std::exchange(input_.data, input_.data | buttons);
    run();
    input_.data = held;
    run();
}

void Arena::run(int frames, const std::function<void()> &pilot) {
    for (int frame = 0; frame < frames; frame++) {
        if (pilot)
            pilot();
        _paxPAD &pad = paxPad[0];
        pad.trig = input_.data & ~pad.data;
        pad.data = input_.data;
        pad.dxL = input_.dxL;
        pad.dyL = input_.dyL;
        pad.dxR = input_.dxR;
        pad.dyR = input_.dyR;

        paxMainBegin();
        const auto began = std::chrono::steady_clock::now();
        CmnProcMan();
        busy += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
        GmBattleTimeCnt++;
        GmModeFrameCnt++;
        paxCamCalc();
        paxMainDraw();
    }
}

int Arena::until(int most, const std::function<bool()> &done, const std::function<void()> &pilot) {
    for (int frames = 0; frames <= most; frames++, run(1, pilot))
        if (done())
            return frames;
    return -1;
}

void Arena::watch(bool on) {
    machine::panel().blind = !on;
}

void Arena::picture(const std::string &png) const {
    static gs::Picture shown;
    gs::show(machine::panel().gs_memory, machine::panel().display, shown);
    write_png(png, shown.width, shown.height, shown.pixel);
}
