// What the program of every recipe does: `recipe PATH` makes the file PATH.
#include "disc/recipe.h"
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>

static std::string name;

void refuse(const char *format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::fprintf(stderr, "%s: ", name.c_str());
    std::vfprintf(stderr, format, arguments);
    std::fputc('\n', stderr);
    va_end(arguments);
    std::exit(1);
}

int main(int count, char **arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: %s PATH\n", arguments[0]);
        return 2;
    }
    const std::string path = arguments[1];
    name = path.substr(path.rfind('/') + 1);
    const Bytes bytes = make(name);

    // A file that comes out as before is left alone, so that nothing behind it is made again; and a new one
    // takes its place whole.
    std::ifstream old(path, std::ios::binary);
    if (old && Bytes(std::istreambuf_iterator<char>(old), {}) == bytes)
        return 0;
    const std::string part = path + ".part";
    std::ofstream file(part, std::ios::binary);
    file.write(reinterpret_cast<const char *>(bytes.data()), std::streamsize(bytes.size()));
    file.close();
    if (!file || std::rename(part.c_str(), path.c_str()) != 0)
        refuse("can't write %s", path.c_str());
    return 0;
}
