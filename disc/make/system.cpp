// The boot description, and the programs: the binaries run from the build folder, so on the disc a program is
// one line with its name.
#include "disc/make/recipe.h"

Bytes make(const std::string &name) {
    std::string text = "BOOT = cdrom0:\\RODA_482.17;1\n";
    if (name != "SYSTEM.CNF")
        text = name.substr(0, name.find(".ELF")) + "\n";
    return Bytes(text.begin(), text.end());
}
