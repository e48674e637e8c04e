#include "room/record.h"
#include "console/png.h"
#include "room/options.h"
#include <cerrno>
#include <cstring>

void save_picture(const gs::Picture &picture, const std::string &file) {
    constexpr int kDarkWidth = 640, kDarkHeight = 480;
    static const uint32_t dark[kDarkWidth * kDarkHeight] = {};
    const bool written = picture.width ? write_png(file, picture.width, picture.height, picture.pixel)
                                       : write_png(file, kDarkWidth, kDarkHeight, dark);
    if (!written)
        fail("%s can't be written: %s", file.c_str(), std::strerror(errno));
}

void SoundFile::open(const std::string &file) {
    name = file;
    out = std::fopen(file.c_str(), "wb");
    if (!out)
        fail("%s: %s", file.c_str(), std::strerror(errno));
    write_header(0xffffffff - 36); // the length of a file that is cut off: all there is
}

void SoundFile::write_header(uint32_t size) {
    const struct {
        char riff[4];
        uint32_t rest;
        char wave[8];
        uint32_t format_size;
        uint16_t pcm, channels;
        uint32_t rate, bytes_a_second;
        uint16_t frame, bits;
        char data[4];
        uint32_t size;
    } header = {{'R', 'I', 'F', 'F'},
                size + 36,
                {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '},
                16,
                1,
                2,
                48000,
                192000,
                4,
                16,
                {'d', 'a', 't', 'a'},
                size};
    static_assert(sizeof header == 44);
    std::fwrite(&header, sizeof header, 1, out);
}

void SoundFile::write(const int16_t (*frames)[2], size_t count) {
    if (out)
        bytes += uint32_t(4 * std::fwrite(frames, 4, count, out));
}

void SoundFile::close() {
    if (!out)
        return;
    const bool full = std::ferror(out);
    std::rewind(out);
    write_header(bytes);
    if (std::fclose(out) != 0 || full)
        fail("%s can't be written: %s", name.c_str(), std::strerror(errno));
    out = nullptr;
}
