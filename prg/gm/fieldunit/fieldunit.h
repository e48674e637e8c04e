// Field units: the vehicles, aircraft, ships, batteries and people that follow their routes and fight by
// themselves. Their record is in field_work.h; field/field.h finds them, strikes them and draws them.
#pragma once
#include "prg/gm/field_work.h"

// After GmIshInit: makes every unit of the field's placement, asleep, enters them in the target list, and
// starts the process that moves them while the battle runs.
void giLoadUnit(const FIELD_UNITS &units);
void giDelObjectAll(); // before GmIshClose

// The mission's orders; riders follow their parent's. A unit that has been destroyed doesn't come back.
void giActFlgOn(_ISH_THINKOBJ *think);
void giStopFlgOn(_ISH_THINKOBJ *think);  // it is there, and does nothing
void giSleepFlgOn(_ISH_THINKOBJ *think); // it isn't there

void giExecPreProc(); // the process: one frame of all active units
