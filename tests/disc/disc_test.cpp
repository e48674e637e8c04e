// The disc's image: its table of files tells the truth, and damage to it is noticed.
#include "console/disclabel.h"
#include "prg/cmn/cdfile.h"
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <string>
#include <unistd.h>

namespace fs = std::filesystem;
static const fs::path kFolder = DISC_FOLDER, kImage = kFolder / "campaign.iso";

static std::string contents(const fs::path &path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct Scratch {
    fs::path folder = fs::temp_directory_path() / ("disc_test" + std::to_string(getpid()));
    Scratch() { fs::create_directory(folder); }
    ~Scratch() { fs::remove_all(folder); }
};

TEST(disc, table_finds_every_file) {
    Scratch scratch;
    const fs::path extracted = scratch.folder / FILE_TABLE_NAME;
    const std::string command = "xorriso -osirrox on -indev " + kImage.string() +
                                " -extract /" FILE_TABLE_NAME " " + extracted.string() + " 2>/dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
    const std::string table = contents(extracted), image = contents(kImage);
    ASSERT_EQ(table.size(), kDiscFiles * sizeof(CDFILE));

    std::ifstream lines(kFolder / "contents.txt");
    for (uint32_t no = 0; no < kDiscFiles; no++) {
        std::string line;
        ASSERT_TRUE(std::getline(lines, line));
        const fs::path path = line.substr(0, line.find('='));
        CDFILE file;
        std::memcpy(&file, &table[no * sizeof file], sizeof file);
        EXPECT_EQ(path.filename(), file.name);
        ASSERT_LE(size_t{file.lsn} * kSector + file.size, image.size()) << line;
        if (path.filename() == "VCSCTR00.IK") // `image` fills it in
            continue;
        EXPECT_TRUE(image.compare(size_t{file.lsn} * kSector, file.size,
                                  contents(line.substr(line.find('=') + 1))) == 0)
            << line;
    }
}

TEST(disc, damage_is_noticed) {
    Scratch scratch;
    const fs::path copy = scratch.folder / "copy.iso";
    EXPECT_EQ(disc_fault(kImage.c_str()), nullptr);
    EXPECT_STREQ(disc_fault(copy.c_str()), "it can't be read");
    fs::copy_file(kImage, copy);
    EXPECT_EQ(disc_fault(copy.c_str()), nullptr);

    const auto change = [&](std::streamoff at) {
        std::fstream file(copy, std::ios::in | std::ios::out | std::ios::binary);
        file.seekg(at);
        const char byte = char(file.get() ^ 1);
        file.seekp(at);
        file.put(byte);
    };
    const auto size = std::streamoff(fs::file_size(copy));
    change(size / 2);
    EXPECT_STREQ(disc_fault(copy.c_str()), "it is damaged: its checksum is wrong");
    change(size / 2);
    EXPECT_EQ(disc_fault(copy.c_str()), nullptr);
    fs::resize_file(copy, uintmax_t(size) - 1);
    EXPECT_STREQ(disc_fault(copy.c_str()), "it is damaged: it has the wrong length");
    change(0);
    EXPECT_STREQ(disc_fault(copy.c_str()), "it is no disc image of this game");
}
