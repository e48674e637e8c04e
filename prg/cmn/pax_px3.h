// Models.
#pragma once
#include "prg/cmn/pax_crd.h"

// The transform node of any record of the graphics library: a node itself. Null for null or any other kind.
COORDINATE *paxPx3GetCoord(void *record);
