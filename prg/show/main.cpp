// SHOW's table of sheets, its frame loop, and the pictures that it takes of them.
#include "console/disc.h"
#include "console/graph.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/png.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_weff.h"
#include "prg/ima/wzptn.h"
#include "prg/show/footage.h"
#include "prg/show/show.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <unistd.h>
#include <vector>

// Sets up the machine, chooses one sheet from the environment and runs it as a process of the
// frame loop. The show process hands the sheet a frame number that starts at 0 and then raises it,
// so take_pictures finds the frame last shown at frame - 1. With a folder in SHEETS the wanted
// frames are written there as PNG, after which the program exits or starts itself again for the
// next sheet. The remaining functions load files of the disc and draw textures for the sheets.
const char *shown_file;
bool saves_footage;

namespace {

struct Sheet {
    const char *name;
    void (*show)(int frame);
    // A sheet may fill all eight places, as machines does, and then no 0 follows; frame 0 itself
    // can't be kept.
    int pictures[8]; // The frames whose pictures are kept. A 0 ends them.
};
// A run over all sheets passes the index of the next one on in SHEET, so the order here is the
// order of that run.
const Sheet kSheets[] = {
    {"title", show_title, {1}},
    {"primitives", show_primitives, {1}},
    {"counters", show_counters, {1}},
    {"machines", show_machines, {3, 4, 5, 6, 7, 8, 9, 10}},
    {"outlines", show_outlines, {3}},
    {"move-stand", show_pattern<WZ_STAND>, {3, 7}},
    {"move-walk", show_pattern<WZ_WALK>, {3, 7}},
    {"move-run", show_pattern<WZ_RUN>, {3, 7}},
    {"move-step-left", show_pattern<WZ_STEP_L>, {3, 7}},
    {"move-step-right", show_pattern<WZ_STEP_R>, {3, 7}},
    {"move-jump", show_pattern<WZ_JUMP>, {3, 7}},
    {"move-flight", show_pattern<WZ_FLIGHT>, {3, 7}},
    {"move-land", show_pattern<WZ_LAND>, {3, 7}},
    {"move-crouch", show_pattern<WZ_CROUCH>, {3, 7}},
    {"move-guard", show_pattern<WZ_GUARD>, {3, 7}},
    {"move-fire", show_pattern<WZ_FIRE>, {3, 7}},
    {"move-strike-1", show_pattern<kWeaponSetPatterns + WZ_STRIKE_1>, {3, 7}},
    {"move-strike-2", show_pattern<kWeaponSetPatterns + WZ_STRIKE_2>, {3, 7}},
    {"move-strike-3", show_pattern<kWeaponSetPatterns + WZ_STRIKE_3>, {3, 7}},
    {"move-fall", show_pattern<WZ_FALL>, {3, 7}},
    {"move-rise", show_pattern<WZ_RISE>, {3, 7}},
    {"move-die", show_pattern<WZ_DIE>, {3, 7}},
    {"move-hit-front", show_pattern<WZ_HIT_FRONT>, {3, 7}},
    {"move-hit-back", show_pattern<WZ_HIT_BACK>, {3, 7}},
    {"move-hit-left", show_pattern<WZ_HIT_LEFT>, {3, 7}},
    {"move-hit-right", show_pattern<WZ_HIT_RIGHT>, {3, 7}},
    {"feet", show_feet, {1}},
    {"sound-scene", show_sound_scene, {1}},
    {"card-save", show_card<CikMCARD_save>, {1}},
    {"card-load", show_card<CikMCARD_load>, {1}},
    {"card-autosave", show_card<CikMCARD_autosave>, {1, 35}},
    {"card-autoload", show_card<CikMCARD_autoload>, {2}},
    {"fade-colour", show_fade<kFadeColor>, {12, 22, 32}},
    {"fade-shrink", show_fade<kFadeSmall>, {12, 22, 32}},
    {"fade-shatter", show_fade<kFadeBomb>, {12, 22, 32}},
    {"fade-swirl", show_fade<kFadeKuru1>, {12, 22, 32}},
    {"fade-page", show_fade<kFadePage>, {12, 22, 32}},
    {"fade-raster", show_fade<kFadeRaster>, {12, 22, 32}},
    {"fade-shrink-over", show_fade<kFadeSmallOver>, {12, 22, 32}},
    {"fade-shatter-over", show_fade<kFadeBombOver>, {12, 22, 32}},
    {"fade-swirl-over", show_fade<kFadeKuru2>, {12, 22, 32}},
    {"fade-page-over", show_fade<kFadePageOver>, {12, 22, 32}},
    {"fade-raster-over", show_fade<kFadeRasterOver>, {12, 22, 32}},
    {"heat-wave", show_effect<kWEffHeatwave>, {10}},
    {"blur", show_effect<kWEffBlur>, {10}},
};
// They are outside kSheets, so a run over all sheets doesn't reach them. Their pictures are named
// file or take, whatever the disc's file is called.
const Sheet kTextures = {"file", show_textures, {1}}, kModel = {"file", show_model, {3}},
            kMotions = {"file", show_motions, {3}}, kStream = {"file", show_stream, {1}},
            kEffects = {"file", show_effects, {1}}, kFilm = {"file", show_film, {1}},
            kTake = {"take", show_take, {1}};

const Sheet *sheet;
int frame;

} // namespace

static void show() {
    sheet->show(frame);
    frame++;
    // START ends the run only if CikMCARD_check agrees, the same test that ends show_card.
    if (paxPad[0].trig & PAD_START && CikMCARD_check())
        _exit(0);
}

std::vector<uint32_t> drawn_picture() {
    // Drawing that is still on its way through VIF1 must be finished, or the picture would lack
    // it.
    paxVif1Wait();
    const _paxCrtSYS &crt = paxCrtSys;
    GsImage image;
    // The frame pointer counts pages of 2048 words and the transfer wants blocks of 64, so page 10
    // is block 320.
    sceGsSetDefStoreImage(&image, crt.fbp[crt.iFbpDisp] * 32, crt.fbw, gs::PSMCT32, 0, 0, crt.w, crt.h);
    std::vector<uint32_t> pixels(size_t(crt.w * crt.h));
    sceGsExecStoreImage(&image, pixels.data());
    return pixels;
}

static void save_picture(const std::string &path) {
    if (!write_png(path, paxCrtSys.w, paxCrtSys.h, drawn_picture().data()))
        machine::stop("can't write %s", path.c_str());
}

// With a folder for pictures, the sheet that SHOW names ends the run; without a name, all of them follow one
// another, each in a program of its own.
static void take_pictures() {
    const char *folder = std::getenv("SHEETS");
    if (!folder)
        return;
    // A second picture puts the frame into the name: fade-colour-12.png, but title.png.
    bool more = false, several = sheet->pictures[1];
    for (const int at : sheet->pictures) {
        if (at == frame - 1 && at)
            save_picture(std::string(folder) + "/" + sheet->name + (several ? "-" + std::to_string(at) : "") +
                         ".png");
        // By now frame is the next one to show. For a sheet with 3 and 7, frame is 4 when 3 is
        // saved and 7 is still to come; when 7 is saved it is 8 and nothing is left.
        more = more || at >= frame;
    }
    if (more)
        return;
    if (std::getenv("SHOW") || sheet + 1 == std::end(kSheets))
        _exit(0);
    // execl keeps the environment, so SHEETS and the new SHEET reach the next program, whose
    // static variables all start afresh.
    setenv("SHEET", std::to_string(sheet + 1 - kSheets).c_str(), 1);
    execl("/proc/self/exe", "SHOW", nullptr);
}

uint32_t file_number(const char *name) {
    for (uint32_t no = 0; no < kDiscFiles; no++)
        if (std::strcmp(fileDesc[no].name, name) == 0)
            return no;
    machine::stop("the disc has no file %s", name);
}

uintptr_t load_file(uint32_t file_no, uint32_t command) {
    // A list of one item and its end mark; the address is then looked up in the same list by the
    // file's number.
    LOAD_ITEM list[] = {{command, file_no, 0}, {LOAD_END, kLoadUnused, kLoadUnused}};
    CmnListLoadB(list);
    return CmnGetListLoadDataAddr(list, file_no);
}

void load_textures(uint32_t file_no) {
    load_file(file_no, LOAD_TEXTURES);
}

void draw_picture(const char *key, float x, float y, float w, float h, uint32_t flags) {
    _paxPriGT4 *quad = _paxPriCreateGT4(1, kPriDrawn | kPriOffset | kPriNearest | flags);
    // This takes off half of 512 by 448, so x and y count from the top left corner of such a
    // picture.
    quad->pos = {-256, -224, 1000, 0};
    quad->v0 = {x, y, 0, 0};
    quad->v1 = {x + w, y, 0, 0};
    quad->v2 = {x, y + h, 0, 0};
    quad->v3 = {x + w, y + h, 0, 0};
    // The corners go left to right, then top to bottom, and the whole texture is spread over them.
    quad->s0 = quad->t0 = quad->t1 = quad->s2 = 0;
    quad->s1 = quad->t2 = quad->s3 = quad->t3 = 1;
    // 0x80 is the GS's factor of one, so the texture keeps its own colours.
    quad->c0 = quad->c1 = quad->c2 = quad->c3 = {0x80, 0x80, 0x80, 0x80};
    quad->tex = CmnGetXtsTex0(key, 1, 0);
    paxPriAdd(quad, 1);
    paxPriRelease(quad);
}

static void choose_sheet() {
    const char *name = std::getenv("SHOW"), *next = std::getenv("SHEET");
    // Without SHEET a run begins at the first sheet; take_pictures sets it for the following ones.
    sheet = kSheets + (next ? std::atoi(next) : 0);
    if (!name)
        return;
    for (const Sheet &s : kSheets)
        if (std::strcmp(s.name, name) == 0) {
            sheet = &s;
            return;
        }
    shown_file = name;
    // The first match wins, and the ending may stand anywhere in the name. What matches nothing is
    // taken for textures.
    sheet = is_a_take(name)              ? &kTake
            : std::strstr(name, ".PX3")  ? &kModel
            : std::strstr(name, ".PTN")  ? &kMotions
            : std::strstr(name, ".OPUS") ? &kStream
            : std::strstr(name, ".PSS")  ? &kFilm
            : std::strstr(name, "STGSE") ? &kEffects
                                         : &kTextures;
}

int main(int count, char **arguments) {
    // One argument, the disc to insert, turns footage on; take_pictures starts its programs
    // without one.
    saves_footage = count == 2;
    if (saves_footage)
        disc_insert(arguments[1]);
    pxMemInit(kHeap, kHeapSize);
    CmnInit(0);
    CmnInitProcMan();
    paxInit();
    CmnInitMmAutoAllocLoad(kLoadArea, kLoadAreaEnd);
    CmnInitListLoad();

    // Footage needs the width of Exposure's pixels; everything else is shown 512 wide.
    paxCrtDispMode(saves_footage ? Exposure::kWidth : 512, 448, 30, kFrameMode);
    _paxCrtWIN *win = paxWinGetPointer(0);
    win->flg = kWinOn;
    paxWinBackColor(win, 96, 96, 96);

    // One area of textures, as large as the stage programs' two.
    const _paxCrtFINFO &info = *paxCrtGetFrameInfo();
    CmnInitFbMan(1);
    CmnEntryFbArea(0, 2000, info.user_top, 0x400000, info.user_s256, info.user_e256);

    // It must come before the processes are added, as sheet->name is read there.
    choose_sheet();
    CmnAddProc(1, 1, "paxMainBegin", paxMainBegin, 0);
    CmnAddProc(1, 2, "paxPadRead", paxPadRead, 0);
    CmnAddProc(10, 3, sheet->name, show, 0);
    CmnAddProc(20, 4, "paxCamCalc", paxCamCalc, 0);
    CmnAddProc(39, 5, "paxMainDraw", paxMainDraw, 0);
    CmnAddProc(39, 6, "pictures", take_pictures, 0);
    paxMainInit();
    paxMainBegin();
    paxMainDraw();
    while (CmnProcMan())
        ;
}
