// For a program that stands for all twelve stage programs, and is started under the name of one of them.
#pragma once
#include "prg/gm/gmstage.h"
#include <string_view>

inline const STAGE &stage_of_program(std::string_view name) {
    return *GmStages[name.back() - '1' + (name.starts_with("BONUS") ? kLastStoryStage : 0)];
}
