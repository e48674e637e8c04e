// Checks that texture sets which a program holds at the same time fit the part of the synthesizer's memory
// that it has set aside for them: `areas FOLDER` loads them from the folder as the program does, and the
// game's own loader refuses what doesn't fit. The stages' load lists have to fit the load area, too.
#include "console/machine.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include "prg/gm/flow/gmload.h"
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

namespace {
struct Area {
    uint32_t limit, top, bottom; // records; the range, from the frame buffers' end if top is 0
    bool high;                   // and the frame buffers' free bytes
};
} // namespace
constexpr Area kOpener0 = {300, kFrontAreas[0], kFrontAreas[1], false},
               kOpener1 = {300, kFrontAreas[1], kFrontAreas[2], false};
constexpr Area kExtra0 = {200, kFrontAreas[0], kFrontAreas[1], false},
               kExtra1 = {200, kFrontAreas[1], kFrontAreas[2], false};
constexpr Area kBriefing = {1000, 0, 0x400000, false};
constexpr Area kStage0 = {2000, kStageTextures, kSceneTextures, true};

static const struct {
    Area area;
    const char *sets;
} kTogether[] = {
    {kOpener0, "SA_MC15"},
    {kOpener0, "SA_TOP01"},
    {kOpener0, "SA_SS01"},
    {kOpener0, "SA_OP01"},
    {kOpener0, "SA_REC"},
    {kOpener0, "SA_MV115"},
    {kOpener0, "SA_WZV"},
    {kOpener0, "SA_BGM"},
    {kOpener1, "SALOGO15"},
    {kOpener1, "SA_TOP02"},
    {kOpener1, "SA_SS02"},
    {kOpener1, "SA_OP02"},
    {kOpener1, "SA_OPKC"},
    {kOpener1, "SA_MC15"},
    {kOpener1, "SA_MV215"},
    // The model viewer: a unit and its pages.
    {kOpener1, "TAVC1 SA_WZR04"},
    {kOpener1, "TAVE1 SA_WZR04"},
    {kOpener1, "TAVF1 SA_WZR04"},
    {kOpener1, "TAVG1 SA_WZR04"},
    {kOpener1, "BUQB1 SA_WZR02"},
    {kOpener1, "JOWB1 SA_WZR03"},
    {kOpener1, "ZN_A1 SA_WZR01"},
    {kOpener1, "ZN_B1 SA_WZR01"},
    {kOpener1, "JE2A1 SA_WZR05"},
    {kOpener1, "HUWA1 SA_WZR06"},
    {kOpener1, "XO1A1 SA_WZR07"},
    {kOpener1, "QU1A1 SA_WZR08"},
    {kOpener1, "YW1A1 SA_WZZ07"},
    {kOpener1, "YW2A1 SA_WZZ01"},
    {kOpener1, "YW2B1 SA_WZZ01"},
    {kOpener1, "YW2C1 SA_WZZ01"},
    {kOpener1, "YW2D1 SA_WZZ01"},
    {kOpener1, "YUBA2 SA_WZZ08"},
    {kOpener1, "PUXA1 SA_WZZ10"},
    {kOpener1, "VEQA1 SA_WZZ02"},
    {kOpener1, "VEQC1 SA_WZZ02"},
    {kOpener1, "KUXA1 SA_WZZ03"},
    {kOpener1, "FIKA1 SA_WZZ04"},
    {kOpener1, "WUFA1 SA_WZZ05"},
    {kOpener1, "JIPA1 SA_WZZ09"},
    {kOpener1, "QOVA1 SA_WZZ06"},
    {kOpener1, "HEBA1 SA_WZZ12"},
    {kOpener1, "DWIA1 SA_WZZ11"},
    {kOpener1, "YAZA1 SA_WZZ13"},
    {kExtra0, "SA_TBM01"},
    {kExtra0, "SS_QUIR0"},
    {kExtra0, "SS_QUIR1"},
    {kExtra0, "SS_QUIR2"},
    {kExtra0, "SS_WZ"},
    {kExtra0, "SS_VORX0"},
    {kExtra0, "SS_VORX1"},
    {kExtra0, "SS_VORX2"},
    {kExtra0, "TBR_MENU"},
    {kExtra0, "TBR_MISN"},
    {kExtra1, "SA_TBM02"},
    {kExtra1, "SA_QUIR"},
    {kExtra1, "SA_VORX"},
    {kExtra1, "TBR_RANK"},
    {kBriefing, "BRF00 BRF01"},
    {kBriefing, "BRF00 BRF02"},
    {kBriefing, "BRF00 BRF03"},
    {kBriefing, "BRF00 BRF04"},
    {kBriefing, "BRF00 BRF05"},
    {kBriefing, "BRF00 BRF06"},
    {kBriefing, "BRF00 BRF07"},
    {kBriefing, "BRF00 BRF08"},
    {kBriefing, "BRF00 BRF09"},
    {kStage0, "AFTER_RS SA_MC15"},
};

// BN_PLN puts a unit's set in the place of its side's common one, under sprites that stay: each picture of
// the common set has to be found as before.
static const struct {
    const char *common, *units;
} kExchanged[] = {
    {"TBWZ_E01", "TBWZ_ZN TBWZ_BUQ TBWZ_JOW TBWZ_TAV TBWZ_JE2 TBWZ_HUW TBWZ_XO1 TBWZ_QU1"},
    {"TBWZ_Z01", "TBWZ_YW2 TBWZ_VEQ TBWZ_KUX TBWZ_FIK TBWZ_VYB TBWZ_WEJ TBWZ_YW1 TBWZ_YUB TBWZ_JIP TBWZ_PUX "
                 "TBWZ_DWI TBWZ_HEB TBWZ_YAZ"},
};

// The TEX0 values of the sets' pictures, by key.
using Textures = std::map<std::string, uint64_t>;

// Reads a texture set into memory, and returns its address.
static uintptr_t read_set(const std::filesystem::path &path) {
    std::ifstream file(path, std::ios::binary);
    std::memset(reinterpret_cast<char *>(kLoadArea), 0, kSector);
    file.read(reinterpret_cast<char *>(kLoadArea), kLoadAreaEnd - kLoadArea);
    CDFILE record = {0, std::max(uint32_t(file.gcount()), kSector), {}, {}};
    path.filename().string().copy(record.name, sizeof record.name - 1);
    CmnNoteCdFile(&record, kLoadArea);
    return kLoadArea;
}

static Textures load(const std::string &folder, const Area &area, const std::string &sets) {
    const _paxCrtFINFO &frame = *paxCrtGetFrameInfo();
    CmnInitFbMan(1);
    CmnEntryFbArea(0, area.limit, area.top ? area.top : frame.user_top, area.bottom,
                   area.high ? frame.user_s256 : 0, area.high ? frame.user_e256 : 0);
    Textures textures;
    std::istringstream words(sets);
    for (std::string name; words >> name;) {
        CmnFbLoadXts(read_set(folder + "/" + name + ".XTS"), 0);
        for (uint32_t i = 0; const char *key = CmnGetXtsImageKeyName(kLoadArea, i); i++)
            textures[key] = CmnGetXtsTex0(key, 1, 0);
    }
    CmnCloseFbMan();
    return textures;
}

static void check_exchange(const std::string &folder, const char *common, const char *units) {
    const Textures before = load(folder, kExtra0, common);
    std::istringstream words(units);
    for (std::string unit; words >> unit;) {
        Textures after = load(folder, kExtra0, unit);
        for (const auto &[key, tex0] : before)
            if (after[key] != tex0)
                machine::stop("%s doesn't have %s where %s has it", unit.c_str(), key.c_str(), common);
    }
}

static std::string source_of(const std::string &folder, uint32_t number) {
    static std::vector<std::string> sources; // The disc's contents have a line for each file.
    if (std::ifstream contents(folder + "/../contents.txt"); sources.empty())
        for (std::string line; std::getline(contents, line);)
            sources.push_back(line.substr(line.find('=') + 1));
    return sources.at(number);
}

// Loads the list's texture sets, and gives the room that its other files take in the load area.
static uintmax_t load(const std::string &folder, const LOAD_LIST &list) {
    uintmax_t size = 0;
    for (const LOAD_ITEM &item : list)
        if (item.cmd == LOAD_SET_FB)
            CmnSetCurrentFbArea(item.arg1);
        else if (item.cmd == LOAD_RESET_FB)
            CmnResetFbArea(item.arg1);
        else if (item.cmd == LOAD_TEXTURES)
            CmnFbLoadXts(read_set(source_of(folder, item.file_no)), 0);
        else if (item.cmd == LOAD_FILE || item.cmd == LOAD_MOTION)
            size += (std::filesystem::file_size(source_of(folder, item.file_no)) + kSector - 1) / kSector *
                    kSector;
    return size;
}

// A mission's files have to fit beside those of its loading screen, and of each of its scenes.
static void check_mission(const std::string &folder, const STAGE &stage, CMN_GLOBAL_DATA shared) {
    GmChooseMission(stage, &shared);
    GmEntryTextureAreas();
    CmnFbAreaLoadXts(kSceneArea, read_set(source_of(folder, GmMission->flow.title)), 0);
    CmnFbAreaLoadXts(kSceneArea, read_set(source_of(folder, FILE_NL_XTS)), 0);
    uintmax_t passing = load(folder, GmLoadingList());
    const uintmax_t staying = load(folder, GmStageList(shared.player_wzid));
    for (const SCENE &scene : stage.scenes) {
        passing = std::max(passing, load(folder, GmSceneList(scene, shared.player_wzid)));
        load(folder, GmSceneTextureList(scene));
    }
    if (staying + passing > kLoadAreaEnd - kLoadArea)
        machine::stop("stage %d with unit %x needs %ju bytes more than the load area has", stage.number,
                      shared.player_wzid, staying + passing - (kLoadAreaEnd - kLoadArea));
    CmnCloseFbMan();
}

// In the story the player has a TAV. The extra stages are tried with every machine, in one weather after
// another.
static void check_stage(const std::string &folder, const STAGE &stage) {
    for (const MISSION &mission : stage.missions)
        for (int type = 0; type <= (stage.is_extra() ? kWzTypes - 1 : kWzTAVC3); type++)
            check_mission(folder, stage,
                          {mission.chosen_by | GLB_FIRST_WEATHER << type % 3, GmWzInfo[type].wzid, 0, 0, {}});
}

int main(int count, char **arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: %s FOLDER\n", arguments[0]);
        return 2;
    }
    pxMemInit(kHeap, kHeapSize);
    paxInit();
    for (const auto &[area, sets] : kTogether)
        load(arguments[1], area, sets);
    for (const auto &[common, units] : kExchanged)
        check_exchange(arguments[1], common, units);
    for (const STAGE *stage : GmStages)
        check_stage(arguments[1], *stage);
}
