// The machines' records. Whoever makes a table from them while it is compiled includes this, and nobody else.
#pragma once

// They name only what differs from zero.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include "prg/gm/machines/buq.h"
#include "prg/gm/machines/dwi.h"
#include "prg/gm/machines/fik.h"
#include "prg/gm/machines/heb.h"
#include "prg/gm/machines/huw.h"
#include "prg/gm/machines/je2.h"
#include "prg/gm/machines/jip.h"
#include "prg/gm/machines/jow.h"
#include "prg/gm/machines/kux.h"
#include "prg/gm/machines/pux.h"
#include "prg/gm/machines/qov.h"
#include "prg/gm/machines/qu1.h"
#include "prg/gm/machines/tav.h"
#include "prg/gm/machines/veq.h"
#include "prg/gm/machines/wuf.h"
#include "prg/gm/machines/xo1.h"
#include "prg/gm/machines/yaz.h"
#include "prg/gm/machines/yub.h"
#include "prg/gm/machines/yw1.h"
#include "prg/gm/machines/yw2.h"
#include "prg/gm/machines/zn.h"
#pragma GCC diagnostic pop

inline constexpr std::array kRecords = {
    &tav::kMachine, &jow::kMachine, &buq::kMachine, &zn::kMachine,  &je2::kMachine, &huw::kMachine,
    &xo1::kMachine, &qu1::kMachine, &yw1::kMachine, &yub::kMachine, &pux::kMachine, &veq::kMachine,
    &kux::kMachine, &fik::kMachine, &wuf::kMachine, &jip::kMachine, &qov::kMachine, &dwi::kMachine,
    &heb::kMachine, &yaz::kMachine, &yw2::kMachine,
};
static_assert(kRecords.size() == kMachines, "a machine has no record");
