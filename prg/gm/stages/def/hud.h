// What a stage tells the radio and the pause map, and how a mission is scored.
#pragma once

struct RADIO {};

struct PAUSE_MAP {};

struct SCORING {};
