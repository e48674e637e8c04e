// The only file that is compiled for each of the nine programs.
#include "prg/bf/bfbuild.h"

const BF_BUILD *BfBuild = &kBfBuilds[STORY_STAGE - 1];
