// Pictures as files. Pixels lie row by row, red, green and blue in the low three bytes.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

bool write_png(const std::string &path, int width, int height, const uint32_t *pixel);

// The file may be an icon that holds a picture. This is false, and changes nothing, when there is none.
bool read_png(const std::string &path, int &width, int &height, std::vector<uint32_t> &pixel);
