// A mission's script, and the machines that play in it.
#pragma once

struct SCRIPT {};

struct CAST {};
