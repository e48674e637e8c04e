// What a stage tells its vehicles, aircraft and batteries.
#pragma once

struct FIELD_UNITS {};
