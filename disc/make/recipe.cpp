// What the program of every recipe does: `recipe PATH` makes the file PATH, which lies in a folder of the
// build's `disc`. It runs in `disc`, so that a recipe finds there what others have made, and is the same in
// every work tree.
#include "disc/make/recipe.h"
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

int main(int count, char **arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: %s PATH\n", arguments[0]);
        return 2;
    }
    const std::filesystem::path path = std::filesystem::absolute(arguments[1]);
    std::filesystem::current_path(path.parent_path().parent_path());
    std::string name = path.filename();
    program_invocation_short_name = name.data(); // what messages begin with
    const Bytes bytes = make(name);

    // A file that comes out as before is left alone, so that nothing behind it is made again; and a new one
    // takes its place whole.
    std::ifstream old(path, std::ios::binary);
    if (old && Bytes(std::istreambuf_iterator<char>(old), {}) == bytes)
        return 0;
    const std::string part = path.string() + ".part";
    std::ofstream file(part, std::ios::binary);
    file.write(reinterpret_cast<const char *>(bytes.data()), std::streamsize(bytes.size()));
    file.close();
    if (!file || std::rename(part.c_str(), path.c_str()) != 0)
        refuse("can't write %s", path.c_str());
    return 0;
}
