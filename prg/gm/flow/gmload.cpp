#include "prg/gm/flow/gmload.h"
#include "console/memory.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_crt.h"
#include "prg/gm/tb_prm.h"
#include "prg/gm/unit_types.h"
#include <algorithm>
#include <bit>

// Of several bits the lowest stays, and of none there comes the usual one.
static uint32_t one_of(uint32_t flg, uint32_t bits, uint32_t usual) {
    return flg & bits ? uint32_t{1} << std::countr_zero(flg & bits) : usual;
}

void GmChooseMission(const STAGE &stage, CMN_GLOBAL_DATA *shared) {
    constexpr uint32_t kModes = GLB_STORY | GLB_SINGLE_STAGE, kSides = GLB_QUIR | GLB_VORX;
    uint32_t offered = 0;
    for (const MISSION &mission : stage.missions)
        offered |= mission.chosen_by;
    const uint32_t given = shared->flg;
    uint32_t flg = given & ~(kModes | GLB_EXTRA | kSides | GLB_SHAM | GLB_WEATHER | GLB_ALTERNATIVE);
    if (stage.is_extra()) {
        const uint32_t duel = one_of(given & offered, GLB_SHAM, 0);
        flg |= GLB_EXTRA | duel | (duel ? GLB_QUIR : one_of(given, kSides, GLB_QUIR)) |
               one_of(given, GLB_WEATHER, GLB_FIRST_WEATHER);
    } else {
        flg |= one_of(given, kModes, GLB_SINGLE_STAGE) | (given & offered & GLB_ALTERNATIVE);
    }
    shared->flg = flg;

    GmStage = &stage;
    GmWeather = stage.is_extra() ? std::countr_zero((flg & GLB_WEATHER) / GLB_FIRST_WEATHER) : 0;
    for (const MISSION &mission : stage.missions)
        if ((flg & mission.chosen_by) == mission.chosen_by)
            GmMission = &mission;

    if (stage.flow.fixed_unit >= 0)
        shared->player_wzid = GmWzInfo[stage.flow.fixed_unit].wzid;
    if (GmGetWzTypeFromWzID(shared->player_wzid) < 0 || shared->extra_player_wzno >= kExtraUnits) {
        shared->player_wzid = GmWzInfo[kWzTAVC1].wzid;
        shared->extra_player_wzno = EX_TAV;
    }
}

const SCENE *GmFindScene(int row) {
    const auto scene = std::ranges::find(GmStage->scenes, row, &SCENE::row);
    return scene == GmStage->scenes.end() ? nullptr : &*scene;
}

void GmEntryTextureAreas() {
    const _paxCrtFINFO &frame = *paxCrtGetFrameInfo();
    CmnInitFbMan(2);
    CmnEntryFbArea(kStageArea, 2000, kStageTextures, kSceneTextures, frame.user_s256, frame.user_e256);
    CmnEntryFbArea(kSceneArea, 100, kSceneTextures, kTexturesEnd, 0, 0);
    CmnSetCurrentFbArea(kStageArea);
}

namespace {

struct List {
    LOAD_LIST items;

    // Several slots may hold the same type, and several scenes the same cut-in.
    void load(uint32_t cmd, uint32_t file) {
        if (std::ranges::find(items, file, &LOAD_ITEM::file_no) == items.end())
            items.push_back({cmd, file, 0});
    }
    void file(uint32_t no) { load(LOAD_FILE, no); }
    void textures(uint32_t no) { load(LOAD_TEXTURES, no); }
    void motion_and_patterns(uint32_t no) {
        load(LOAD_MOTION, no);
        file(no + 1);
    }
    void unit(int type) {
        const auto &files = GmWzInfo[type].fileno;
        file(files[kWzFilePx3]);
        textures(files[kWzFileXts]);
        motion_and_patterns(files[kWzFileCra]);
    }
    void command(uint32_t cmd, uint32_t area) { items.push_back({cmd, kLoadUnused, area}); }
    LOAD_LIST end() {
        command(LOAD_END, kLoadUnused);
        return std::move(items);
    }
};

} // namespace

LOAD_LIST GmLoadingList() {
    List list;
    list.command(LOAD_FREE_AREA, kSceneArea);
    list.command(LOAD_SET_AREA, kSceneArea);
    list.file(GmMission->flow.title);
    list.file(FILE_NL_XTS);
    list.command(LOAD_SET_AREA, kStageArea);
    return list.end();
}

static uint32_t sky_file() {
    constexpr uint32_t kWeathers = 3;
    const uint32_t index = uint32_t(GmStage->number - 1);
    return GmStage->is_extra()
               ? FILE_SKY10_0_PX3 + 2 * (kWeathers * (index - kLastStoryStage) + uint32_t(GmWeather))
               : FILE_SKY01_PX3 + 2 * index;
}

LOAD_LIST GmStageList(uint32_t wzid) {
    const uint32_t index = uint32_t(GmStage->number - 1);
    List list;
    list.unit(GmGetWzTypeFromWzID(wzid));
    for (const SLOT &slot : std::span(GmMission->cast.slot).subspan(1))
        if (slot.type != kNoMachine)
            list.unit(slot.type);

    // A model's texture set is the next file.
    list.textures(FILE_BMAP01_XTS + 2 * index);
    list.file(FILE_BMAP01_PX3 + 2 * index);
    list.file(FILE_GMAP01_PX3 + index);
    if (GmStage->field.has_sky) {
        list.textures(sky_file() + 1);
        list.file(sky_file());
    }
    list.file(FILE_STG01_0_UNT + index);

    list.textures(FILE_EFFECT00_XTS);
    list.file(FILE_EFFOBJ_PX3);
    list.file(FILE_PTCLPACK_DAT);
    list.file(FILE_STAGE01_EVP + index);
    list.file(FILE_EVP_ST01_DAT + index);
    for (const SCENE &scene : GmStage->scenes)
        for (uint32_t i = 0; i < scene.cut_ins; i++)
            list.file(scene.first_cut_in + i);

    list.textures(FILE_IND_ST_XTS);
    for (uint32_t model = FILE_CNTNO00_PX3; model <= FILE_GAMEOVER_PX3; model++)
        list.file(model);
    list.textures(FILE_COM01_XTS + index);
    return list.end();
}

ISH_FILES GmFieldFiles() {
    const uint32_t index = uint32_t(GmStage->number - 1), tables = FILE_STG01_0_UNT + index;
    const auto model = [](uint32_t file) { return address32(GmStageFile(file)); };
    const CDFILE &file = *CmnGetCdlFile(tables);
    return {file.name,
            {static_cast<const uint8_t *>(GmStageFile(tables)), file.size},
            model(FILE_GMAP01_PX3 + index),
            model(FILE_BMAP01_PX3 + 2 * index),
            GmStage->field.has_sky ? model(sky_file()) : 0};
}

LOAD_LIST GmSceneList(const SCENE &scene, uint32_t wzid) {
    List list;
    list.command(LOAD_FREE_AREA, kSceneArea);
    list.command(LOAD_SET_AREA, kSceneArea);
    list.file(scene.dummy + kDummyPx3);
    list.motion_and_patterns(scene.dummy + kDummyCra);
    for (const SCENE_ACTOR &actor : scene.actors)
        list.motion_and_patterns(actor.motion(weapon_set_of(wzid)));
    list.command(LOAD_SET_AREA, kStageArea);
    return list.end();
}

LOAD_LIST GmSceneTextureList(const SCENE &scene) {
    List list;
    list.command(LOAD_RESET_FB, kSceneArea);
    list.command(LOAD_SET_FB, kSceneArea);
    list.textures(scene.dummy + kDummyXts);
    if (scene.portraits)
        list.textures(scene.portraits);
    list.command(LOAD_SET_FB, kStageArea);
    return list.end();
}
