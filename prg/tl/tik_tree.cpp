/*
 * Builds the title program's menu tree out of statically initialised nodes. Each node names the
 * function that runs its screen; below the title each also has a parent, and those with screens
 * beneath them have a table of children. Nodes and tables point at one another in circles, which
 * works because the header declares the nodes before they are defined here.
 */
#include "prg/tl/tik_tree.h"

static IK_TitleSEQUENCE_tag *const ikgTBL_titleTable[] = {&ikgSEQ_topMenu};
// Eight entries, at places 0 to 7. Adding or removing one means changing the top menu's
// maxChildNumber too.
static IK_TitleSEQUENCE_tag *const ikgTBL_topMenuTable[] = {
    &ikgSEQ_T_storyMode, // the top menu sees to these two itself
    &ikgSEQ_T_stageSelect,
    &ikgSEQ_T_tacticsBattle, //
    &ikgSEQ_T_record,        &ikgSEQ_T_movieViewer, &ikgSEQ_T_wzViewer, &ikgSEQ_T_bgmPlayer, &ikgSEQ_T_option,
};
static IK_TitleSEQUENCE_tag *const ikgTBL_optionTable[] = {
    &ikgSEQ_TO_keyConfig,
    &ikgSEQ_TO_saveMemoryCard,
    &ikgSEQ_TO_loadMemoryCard,
};

static IK_TitleSEQUENCE_tag *const kTitle = &ikgSEQ_titleScreen, *const kMenu = &ikgSEQ_topMenu,
                                   *const kOptions = &ikgSEQ_T_option;

IK_TitleSEQUENCE_tag ikgSEQ_titleScreen = {
    .menuFunc = tik_titleScreen, .maxChildNumber = 0, .childMenuTable = ikgTBL_titleTable};
// maxChildNumber is the last place in the table and not the count: eight children give 7, and the
// title's single child gives 0.
IK_TitleSEQUENCE_tag ikgSEQ_topMenu = {.menuFunc = tik_topMenu,
                                       .parentMenu = kTitle,
                                       .maxChildNumber = 7,
                                       .childMenuTable = ikgTBL_topMenuTable};
IK_TitleSEQUENCE_tag ikgSEQ_T_storyMode = {.menuFunc = tik_T_storyMode, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_stageSelect = {.menuFunc = tik_T_stageSelect, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_tacticsBattle = {.menuFunc = tik_T_tacticsBattle, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_record = {.menuFunc = tik_T_record, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_movieViewer = {.menuFunc = tik_T_movieViewer, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_wzViewer = {.menuFunc = tik_T_wzViewer, .parentMenu = kMenu};
IK_TitleSEQUENCE_tag ikgSEQ_T_bgmPlayer = {.menuFunc = tik_T_bgmPlayer, .parentMenu = kMenu};
// Three children, at places 0 to 2.
IK_TitleSEQUENCE_tag ikgSEQ_T_option = {
    .menuFunc = tik_T_option, .parentMenu = kMenu, .maxChildNumber = 2, .childMenuTable = ikgTBL_optionTable};
IK_TitleSEQUENCE_tag ikgSEQ_TO_keyConfig = {.menuFunc = tik_TO_keyConfig, .parentMenu = kOptions};
IK_TitleSEQUENCE_tag ikgSEQ_TO_saveMemoryCard = {.menuFunc = tik_TO_saveMemoryCard, .parentMenu = kOptions};
IK_TitleSEQUENCE_tag ikgSEQ_TO_loadMemoryCard = {.menuFunc = tik_TO_loadMemoryCard, .parentMenu = kOptions};
