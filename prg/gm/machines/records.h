// The machines' records. Whoever makes a table from them includes this, and nobody else.
#pragma once
#include "prg/gm/machines/heb.h"
#include "prg/gm/machines/yaz.h"
#include "prg/gm/machines/yw2.h"

inline constexpr const MACHINE *kRecords[] = {&heb::kMachine, &yaz::kMachine, &yw2::kMachine};
