// Pictures and sound saved to files.
#pragma once
#include "console/gs/gs.h"
#include <cstdint>
#include <cstdio>
#include <string>

// A screen that shows nothing makes a black picture.
void save_picture(const gs::Picture &picture, const std::string &file);

// A WAV file, 48,000 stereo frames a second.
class SoundFile {
public:
    void open(const std::string &file);
    void write(const int16_t (*frames)[2], size_t count);
    void close();

private:
    std::FILE *out = nullptr;
    std::string name;
    uint32_t bytes = 0;
    void write_header(uint32_t size);
};
