// What a film's picture should look like on the screen, and how near it comes.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

constexpr int kScreenWidth = 640, kScreenHeight = 448, kFilmLines = 446;

// `pixel`: 640 x 480. A field has 223 rows of the picture's 240, and the screen 224.
inline std::vector<uint32_t> on_screen(const uint32_t *pixel) {
    std::vector<uint32_t> screen(kScreenWidth * kScreenHeight);
    for (int y = 0; y < kFilmLines; y++)
        for (int x = 0; x < kScreenWidth; x++) {
            const double row = y / 2 * (240 / 223.);
            const int above = int(row) * 2 + y % 2, below = std::min(above + 2, 478 + y % 2);
            for (int shift = 0; shift < 24; shift += 8) {
                const double value =
                    std::lerp(pixel[above * kScreenWidth + x] >> shift & 255,
                              pixel[below * kScreenWidth + x] >> shift & 255, row - int(row));
                screen[size_t(y * kScreenWidth + x)] |= uint32_t(std::lround(value)) << shift;
            }
        }
    return screen;
}

inline double decibels(const std::vector<uint32_t> &is, const std::vector<uint32_t> &should) {
    double sum = 1e-9;
    for (size_t i = 0; i < kScreenWidth * kFilmLines; i++)
        for (int shift = 0; shift < 24; shift += 8)
            sum += std::pow(int(is[i] >> shift & 255) - int(should[i] >> shift & 255), 2);
    return 10 * std::log10(255 * 255 / (sum / (3 * kScreenWidth * kFilmLines)));
}
