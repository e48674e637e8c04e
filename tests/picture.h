// Pictures in tests are compared with the stored ones in tests/pictures. On a difference both stay in the
// build folder, beside the test; ./test --accept stores the new one.
#pragma once
#include "console/png.h"
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

// The disc's textures come out a little differently with each version of the libraries that paint them: along
// letters and signs, but hardly on the average. So a picture that shows them is kDrawnWithDisc.
enum PictureKind { kDrawnByTest, kDrawnWithDisc };
constexpr int kMostAlongEdges = 64;
constexpr double kMostOnAverage = .25;

inline void expect_picture(const std::string &name, int width, int height, const uint32_t *pixel,
                           PictureKind kind = kDrawnByTest) {
    const std::string stored = TEST_DATA "/pictures/" + name + ".png", is = name + ".is.png",
                      should = name + ".should.png";
    int w = 0, h = 0;
    std::vector<uint32_t> old;
    const bool found = read_png(stored, w, h, old);
    size_t different = 0, first = 0;
    int most = 0;
    double all = 0;
    if (w == width && h == height)
        for (size_t i = old.size(); i--;) {
            if ((pixel[i] ^ old[i]) & 0xffffff)
                different++, first = i;
            for (int shift = 0; shift < 24; shift += 8) {
                const int by = std::abs(int(pixel[i] >> shift & 255) - int(old[i] >> shift & 255));
                most = std::max(most, by);
                all += by;
            }
        }
    const bool near =
        kind == kDrawnWithDisc && most <= kMostAlongEdges && all <= kMostOnAverage * 3 * double(old.size());
    if (found && w == width && h == height && (!different || near))
        return;
    if (std::getenv("ACCEPT")) {
        std::filesystem::create_directories(TEST_DATA "/pictures");
        EXPECT_TRUE(write_png(stored, width, height, pixel)) << stored;
        return;
    }
    write_png(is, width, height, pixel);
    const std::string now = std::filesystem::absolute(is);
    if (!found) {
        ADD_FAILURE() << "no stored picture " << name << "; this one is " << now;
        return;
    }
    std::filesystem::copy_file(stored, should, std::filesystem::copy_options::overwrite_existing);
    if (!different)
        ADD_FAILURE() << name << " is " << width << " x " << height << ", should be " << w << " x " << h
                      << ": " << now;
    else
        ADD_FAILURE() << name << ": " << different << " pixels differ, the first at " << first % w << ", "
                      << first / w << ": " << std::hex << (pixel[first] & 0xffffff) << ", should be "
                      << old[first] << "; " << now << " and .should.png beside it";
}
