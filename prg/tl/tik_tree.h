// The tree of the title program's screens. Each has a source file with its function:
//
//     tik_title.cpp      the title, and the films while nobody plays
//     tik_topmenu.cpp    the top menu
//     tik_stage.cpp      stage select
//     tik_option.cpp     options, and the memory card's dialogs
//     tik_keyconfig.cpp  key sets
//     tik_record.cpp     records
//     tik_movie.cpp      the gallery: films,
//     tik_wz.cpp         models,
//     tik_bgm.cpp        and music
#pragma once
#include "prg/cmn/cik_screen.h"

using SEQ_FUNC = int(IK_TitleSEQUENCE_tag *seq);
SEQ_FUNC tik_titleScreen, tik_topMenu;
SEQ_FUNC tik_T_storyMode, tik_T_stageSelect, tik_T_tacticsBattle, tik_T_option;
SEQ_FUNC tik_T_record, tik_T_movieViewer, tik_T_wzViewer, tik_T_bgmPlayer;
SEQ_FUNC tik_TO_keyConfig, tik_TO_saveMemoryCard, tik_TO_loadMemoryCard;

extern IK_TitleSEQUENCE_tag ikgSEQ_titleScreen, ikgSEQ_topMenu;
extern IK_TitleSEQUENCE_tag ikgSEQ_T_storyMode, ikgSEQ_T_stageSelect, ikgSEQ_T_tacticsBattle, ikgSEQ_T_record,
    ikgSEQ_T_movieViewer, ikgSEQ_T_wzViewer, ikgSEQ_T_bgmPlayer, ikgSEQ_T_option;
extern IK_TitleSEQUENCE_tag ikgSEQ_TO_keyConfig, ikgSEQ_TO_saveMemoryCard, ikgSEQ_TO_loadMemoryCard;
