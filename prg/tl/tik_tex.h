// The pictures of OPENER's screens. The program and the disc's recipes share this table, so a picture is
// painted for its place.
#pragma once
#include "prg/cmn/cik_texinfo.h"
#include <array>

constexpr int kTitleTextures = 914;
extern const std::array<IK_TextureINFO_tag, kTitleTextures> ikstTexInfo;

// Tops of the first row's bar, and from row to row.
constexpr int kMenuTop = 98, kMenuRows = 42, kOptionTop = 66, kOptionRows = 48;
