#include "prg/gm/gmstage.h"

const STAGE *const GmStages[kStageCount] = {&kStage01, &kStage02, &kStage03, &kStage04, &kStage05, &kStage06,
                                            &kStage07, &kStage08, &kStage09, &kStage10, &kStage11, &kStage12};
