#include "console/png.h"
#include <fstream>
#include <iterator>
#include <png.h>

bool write_png(const std::string &path, int width, int height, const uint32_t *pixel) {
    std::vector<uint8_t> rgb(size_t(width) * height * 3);
    for (size_t i = 0; i < rgb.size(); i++)
        rgb[i] = uint8_t(pixel[i / 3] >> i % 3 * 8);
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = width, image.height = height;
    image.format = PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, path.c_str(), 0, rgb.data(), 0, nullptr);
}

bool read_png(const std::string &path, int &width, int &height, std::vector<uint32_t> &pixel) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(file)), {});
    const size_t start = bytes.find("\x89PNG"); // behind the head, if it is an icon
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    if (start == bytes.npos || !png_image_begin_read_from_memory(&image, &bytes[start], bytes.size() - start))
        return false;
    image.format = PNG_FORMAT_RGB;
    std::vector<uint8_t> rgb(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, rgb.data(), 0, nullptr))
        return false;
    width = image.width, height = image.height;
    pixel.resize(size_t(width) * height);
    for (size_t i = 0; i < pixel.size(); i++)
        pixel[i] = rgb[i * 3] | rgb[i * 3 + 1] << 8 | rgb[i * 3 + 2] << 16;
    return true;
}
