// Checks that texture sets which a program holds at the same time fit the part of the synthesizer's memory
// that it has set aside for them: `areas FOLDER` loads them from the folder as the program does, and the
// game's own loader refuses what doesn't fit. Sets that have no recipe yet take no room.
#include "console/machine.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>

struct Area {
    uint32_t limit, top, bottom; // records; the range, from the frame buffers' end if top is 0
    bool high;                   // and the frame buffers' free bytes
};
constexpr Area kOpener0 = {300, 0x310000, 0x374000, false}, kOpener1 = {300, 0x374000, 0x3F1000, false};
constexpr Area kExtra0 = {200, 0x310000, 0x374000, false}, kExtra1 = {200, 0x374000, 0x3F1000, false};
constexpr Area kBriefing = {1000, 0, 0x400000, false};
constexpr Area kStage0 = {2000, 0x310000, 0x3C0000, true}, kStage1 = {100, 0x3C0000, 0x400000, false};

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
    {kStage1, "JSUBTTL1 NL"},
    {kStage1, "JSUBTTL2 NL"},
    {kStage1, "JSUBTTL3 NL"},
    {kStage1, "JSUBTTL4 NL"},
    {kStage1, "JSUBTTL5 NL"},
    {kStage1, "JSUBTTL6 NL"},
    {kStage1, "JSUBTTL7 NL"},
    {kStage1, "JSUBTTL8 NL"},
    {kStage1, "JSUBTTL9 NL"},
    {kStage1, "JSUBTTLA NL"},
    {kStage1, "JSUBTTLB NL"},
    {kStage1, "JSUBTTLC NL"},
    {kStage1, "JSUBTTLD NL"},
    {kStage1, "JSUBTTLE NL"},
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

static Textures load(const std::string &folder, const Area &area, const std::string &sets) {
    const _paxCrtFINFO &frame = *paxCrtGetFrameInfo();
    CmnInitFbMan(1);
    CmnEntryFbArea(0, area.limit, area.top ? area.top : frame.user_top, area.bottom,
                   area.high ? frame.user_s256 : 0, area.high ? frame.user_e256 : 0);
    Textures textures;
    std::istringstream words(sets);
    for (std::string name; words >> name;) {
        name += ".XTS";
        std::ifstream file(folder + "/" + name, std::ios::binary);
        if (!file)
            continue;
        file.read(reinterpret_cast<char *>(kLoadArea), kLoadAreaEnd - kLoadArea);
        CDFILE record = {0, uint32_t(file.gcount()), {}, {}};
        name.copy(record.name, sizeof record.name - 1);
        CmnNoteCdFile(&record, kLoadArea);
        CmnFbLoadXts(kLoadArea, 0);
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
}
