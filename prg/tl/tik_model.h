// The title program's one place for a moving model of a unit.
#pragma once
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/pax_px3.h"
#include <span>

struct IK_WZModel_tag {
    int8_t flag; // 1 in use
    char id[8];
    int status; // the same bits as a sprite's status
    float rotate[4];
    _paxPx3MDL *px3model;
    uint32_t cra_addr, ptn_addr, px3_addr; // its files
    COORDINATE wzcoord;                    // the model, which the viewer turns and moves
    COORDPARAM wzparam;
    COORDINATE abscrd; // where it stands on the screen
    COORDPARAM absprm;
    void (*func)(IK_WZModel_tag *model);
};
using WZ_MODEL_FUNC = void(IK_WZModel_tag *model);
extern IK_WZModel_tag ikstWZModel;

// A unit's disc files: model, textures, motions, patterns, and the pictures of its name.
using WZ_FILES = uint32_t[5];

// Sets up the model of these files, which the list has loaded. Returns null while another model exists.
IK_WZModel_tag *tikInitWZModel(const char *id, const LOAD_ITEM *list, const WZ_FILES &files,
                               WZ_MODEL_FUNC *func);
WZ_MODEL_FUNC tik_func_NormalDrawPX3;
// Numbers that the model has no object for are passed over, and so are those below 0.
void tik_hideObjects(_paxPx3MDL *model, std::span<const int8_t> objects);

void tik_wzModelExecute();
IK_WZModel_tag *tik_searchWZModel(const char *id);
void tik_allReleaseWZModel();
