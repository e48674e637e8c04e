/*
 * Looks up the name of a program's binary and puts that binary in place of the running process.
 * Code after execl therefore runs only when the start has failed.
 */
#include "console/exec.h"
#include "console/disc.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/sound.h"
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <string>
#include <unistd.h>

// On the disc a program is a line with its name; its binary lies in the panel's folder.
static std::string program_at(const char *path) {
    DiscFile file;
    if (!disc_find(path, &file))
        return {};
    char line[2048];
    disc_read(file.sector, 1, line);
    return std::string(line, strcspn(line, "\r\n"));
}

void LoadExecPS2(const char *path) {
    Panel &panel = machine::panel();
    if (!panel.programs[0])
        machine::stop("can't start %s without `play`", path);
    std::string name;
    // The first program started becomes the one to come back to, and the panel may name another
    // binary for it.
    if (panel.starts == 1) {
        std::snprintf(panel.home, sizeof panel.home, "%s", path);
        name = panel.first;
    }
    if (name.empty())
        name = program_at(path);
    if (name.empty()) {
        std::fprintf(stderr, "the disc has no program %s\n", path);
    } else {
        // Text still in the buffers would be lost with the process.
        std::fflush(nullptr);
        sound::leave();
        const std::string binary = std::string(panel.programs) + "/" + name;
        execl(binary.c_str(), name.c_str(), nullptr);
        std::fprintf(stderr, "program %s can't be started: %s\n", name.c_str(), std::strerror(errno));
    }
    // The comparison ends the recursion: when the home program itself fails, the run ends.
    if (panel.real_time && std::strcmp(path, panel.home) != 0)
        LoadExecPS2(panel.home);
    _exit(1);
}
