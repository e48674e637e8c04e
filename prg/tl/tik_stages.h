// The pictures of stage select: for its screen, for the table, and for the recipe that paints them.
#pragma once
#include "prg/cmn/cik_texinfo.h"

constexpr int kStageTiles = 9;
constexpr Pieces kStageGround{706, 715};
constexpr int kStageHints = 717;
// What the band says of a stage.
constexpr Pieces kStageSentence[kStageTiles] = {{718, 720}, {721, 722}, {723, 724}, {725, 727}, {728, 729},
                                                {730, 732}, {733, 734}, {735, 737}, {738, 740}};
// Its tile, in four pieces; and as the chosen one.
constexpr Pieces stage_tile(int stage) {
    return {749 + 4 * stage, 752 + 4 * stage};
}
constexpr Pieces kChosenTiles{785, 793};
