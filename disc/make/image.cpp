// Puts the disc's image together: `image CONTENTS IMAGE`. CONTENTS has a line for each file, in the order of
// the numbers: its path on the disc, =, and the file to take. To these comes FILES.TBL, the table by which
// the programs find the files, the sound driver's own, and the image's label.
#include "console/disclabel.h"
#include "console/soundfiles.h"
#include "prg/cmn/cdfile.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

[[noreturn]] static void stop(const char *what, const std::string &which) {
    std::fprintf(stderr, "image: %s %s\n", what, which.c_str());
    std::exit(1);
}

static void write_file(const std::string &path, const std::string &bytes) {
    std::ofstream file(path, std::ios::binary);
    if (!file.write(bytes.data(), std::streamsize(bytes.size())).flush())
        stop("can't write", path);
}

static void put(int image, const void *from, size_t size, off_t at) {
    if (pwrite(image, from, size, at) != ssize_t(size))
        stop("can't write into", "the image");
}

static void check_room(const std::set<std::string> &sources) {
    constexpr uintmax_t kMegabyte = 1'000'000;
    uintmax_t size = 0;
    std::error_code missing; // xorriso will say so
    for (const std::string &source : sources)
        if (const uintmax_t bytes = std::filesystem::file_size(source, missing); !missing)
            size += bytes;
    const uintmax_t room = std::filesystem::space(".").available;
    if (room < size)
        stop("the disk is full: the image needs",
             std::to_string(size / kMegabyte + 1) + " MB, and there are " + std::to_string(room / kMegabyte));
}

// Even when all goes well, xorriso has something to say. It is shown only when it fails.
static void write_image(const std::string &command) {
    std::FILE *xorriso = popen(command.c_str(), "r");
    std::string said;
    for (char line[512]; xorriso && std::fgets(line, sizeof line, xorriso);)
        said += line;
    if (!xorriso || pclose(xorriso) != 0)
        stop("xorriso can't write the image:\n", said);
}

namespace {
struct Place {
    uint32_t lsn, size;
};
} // namespace

// Finds where the image has its files, by their paths.
static std::map<std::string, Place> places(const std::string &image) {
    std::map<std::string, Place> found;
    std::FILE *report =
        popen(("xorriso -indev " + image + " -find / -type f -exec report_lba -- 2>/dev/null").c_str(), "r");
    char line[512], path[256];
    Place place;
    while (report && std::fgets(line, sizeof line, report))
        if (std::sscanf(line, "File data lba: %*u , %u , %*u , %u , '%255[^']'", &place.lsn, &place.size,
                        path) == 3)
            found[path] = place;
    if (!report || pclose(report) != 0)
        stop("xorriso can't read", image);
    return found;
}

// The sound driver's table: its numbers are part of the names, as in S0081.OPUS. In
// BANK14.IK, the first sector is file 15, the bank's header, and the rest is file 14.
static SoundFiles sounds(const std::map<std::string, Place> &found) {
    SoundFiles table = {};
    for (const auto &[path, place] : found) {
        int number;
        if (std::sscanf(path.c_str(), "/DATA/SOUND/S%4d.OPUS", &number) == 1 && number < SoundFiles::kStreams)
            table.stream[number] = {place.lsn, place.size};
        else if (std::sscanf(path.c_str(), "/DATA/SOUND/BANK%d.IK", &number) == 1 &&
                 number + 1 < SoundFiles::kFiles && place.size > sizeof(SoundBank)) {
            table.file[number + 1] = {place.lsn, sizeof(SoundBank)};
            table.file[number] = {place.lsn + 1, place.size - uint32_t(sizeof(SoundBank))};
        }
    }
    return table;
}

int main(int count, char **arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: %s CONTENTS IMAGE\n", arguments[0]);
        return 2;
    }
    const std::string contents = arguments[1], name = arguments[2], image = name + ".new",
                      table = "/" FILE_TABLE_NAME;
    std::vector<std::string> paths;
    std::set<std::string> sources;
    std::ifstream lines(contents);
    for (std::string line; std::getline(lines, line);) {
        const size_t sign = line.find('=');
        paths.push_back(line.substr(0, sign));
        sources.insert(line.substr(sign + 1));
    }
    if (paths.size() != kDiscFiles)
        stop("there isn't one line for each file in", contents);

    // Files made from the same source share their sectors. Most of those are `empty`.
    write_file("empty", std::string(kSector, '\0'));
    write_file(FILE_TABLE_NAME, std::string(kDiscFiles * sizeof(CDFILE), '\0'));
    std::remove(image.c_str());
    check_room(sources);
    write_image("SOURCE_DATE_EPOCH=0 xorriso -as mkisofs -quiet -V CAMPAIGN -o " + image +
                " -graft-points -path-list " + contents + " " + table + "=" FILE_TABLE_NAME " 2>&1");

    const std::map<std::string, Place> found = places(image);
    std::vector<CDFILE> files(kDiscFiles);
    for (size_t i = 0; i < files.size(); i++) {
        const auto place = found.find(paths[i]);
        const std::string file = paths[i].substr(paths[i].rfind('/') + 1);
        if (place == found.end() || file.size() >= sizeof files[i].name)
            stop("the image doesn't have", paths[i]);
        files[i] = {place->second.lsn, place->second.size, {}, {}};
        std::memcpy(files[i].name, file.data(), file.size());
    }

    const int out = open(image.c_str(), O_RDWR);
    struct stat status;
    if (out < 0 || fstat(out, &status) != 0 || !found.count(table))
        stop("can't open", image);
    put(out, files.data(), files.size() * sizeof(CDFILE), off_t(found.at(table).lsn) * kSector);
    const SoundFiles sound_files = sounds(found);
    put(out, &sound_files, sizeof sound_files, off_t(found.at("/DATA/SOUND/VCSCTR00.IK").lsn) * kSector);
    DiscLabel label = {};
    std::memcpy(label.id, DiscLabel::kId, sizeof label.id);
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    label.size = uint64_t(status.st_size);
    label.written = now.tv_sec;
    label.written_ns = now.tv_nsec;
    label.checksum = disc_checksum(out, label.size);
    put(out, &label, sizeof label, 0);
    const timespec times[2] = {now, now};
    if (futimens(out, times) != 0 || fsync(out) != 0 || close(out) != 0 ||
        std::rename(image.c_str(), name.c_str()) != 0)
        stop("can't finish", name);
    return 0;
}
