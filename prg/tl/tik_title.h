// The pictures of the title: for its screen, for the table, and for the recipe that paints them.
#pragma once
#include "prg/cmn/cik_texinfo.h"

// The ground, from the top down.
constexpr Pieces kTitleTop{0, 3}, kTitleMiddle{6, 6}, kTitleFoot{25, 28};
constexpr Pieces kTitleMark{11, 12};
// The prompt, and the light that passes through it.
constexpr Pieces kTitlePrompt{15, 16}, kTitleLight{17, 18};
// On black: the notice line, the word mark, and its flash.
constexpr Pieces kTitleNotice{29, 32};
constexpr int kMarkOnBlack = 33;
constexpr Pieces kMarkFlash{34, 35};
