// What a stage tells the effects and the automatic sounds.
#pragma once

struct EFFECTS {};
