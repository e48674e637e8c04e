// The disc's image: its table of files tells the truth, nothing that a program asks for is empty, and damage
// to it is noticed.
#include "console/disclabel.h"
#include "prg/cmn/cdfile.h"
#include "prg/gm/flow/gmload.h"
#include "prg/xb/xik_missions.h"
#include "tests/shell.h"
#include <algorithm>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <set>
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
    const std::string command = "xorriso -osirrox on -indev " + shell_word(kImage) +
                                " -extract /" FILE_TABLE_NAME " " + shell_word(extracted) + " 2>/dev/null";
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

// The names of the files that hold more than zeros, by number; nothing for the others.
static std::vector<std::string> filled_files() {
    std::vector<std::string> names;
    std::ifstream lines(kFolder / "contents.txt");
    for (std::string line; std::getline(lines, line);) {
        const std::string name = fs::path(line.substr(0, line.find('='))).filename();
        std::ifstream file(line.substr(line.find('=') + 1), std::ios::binary);
        const bool filled = name == "VCSCTR00.IK" || std::any_of(std::istreambuf_iterator<char>(file), {},
                                                                 [](char byte) { return byte; });
        EXPECT_TRUE(filled || name == "FILE" + std::to_string(names.size()) + ".DAT") << name << " is empty";
        names.push_back(filled ? name : "");
    }
    return names;
}

// A program names a file, and every file with a name is filled. Only the stages work numbers out, and only
// streams are asked for by bare numbers.
TEST(disc, nothing_that_is_asked_for_is_empty) {
    const std::vector<std::string> files = filled_files();
    std::set<uint32_t> loaded;
    std::set<int> played;
    const auto load = [&](const LOAD_LIST &list) {
        for (const LOAD_ITEM &item : list)
            if (item.file_no != kLoadUnused)
                loaded.insert(item.file_no);
    };
    for (const STAGE *stage : GmStages) {
        for (const voices::Voice voice : stage->ai.warning_voice)
            played.insert(voice.stream);
        for (const SCENE &scene : stage->scenes)
            played.insert(scene.stream);
        for (const MISSION &mission : stage->missions) {
            if (&mission.scoring != &kNoScoring)
                played.insert(mission.scoring.voices.begin(), mission.scoring.voices.end());
            for (const EVE_CMD &c : mission.script.tbl)
                if (c.cmd == EVE_SET_BGMNEXT || c.cmd == EVE_SET_BGMSET || c.cmd == EVE_SET_VOICESET)
                    played.insert(c.prm[0] << 8 | c.prm[1]);
            for (const _WZ_INFO &machine : GmWzInfo)
                for (const int weather : {0, 1, 2}) {
                    CMN_GLOBAL_DATA shared = {
                        mission.chosen_by | GLB_FIRST_WEATHER << weather, machine.wzid, 0, 0, {}};
                    GmChooseMission(*stage, &shared);
                    ASSERT_EQ(GmMission, &mission);
                    load(GmLoadingList());
                    load(GmStageList(shared.player_wzid));
                    for (const SCENE &scene : stage->scenes) {
                        load(GmSceneList(scene, shared.player_wzid));
                        load(GmSceneTextureList(scene));
                    }
                }
        }
    }
    for (const GALLERY_TRACK &track : ikgBGMPlay)
        played.insert(track.stream);
    for (const std::span<const EXTRA_MISSION> side : kMissions)
        for (const EXTRA_MISSION &mission : side)
            played.insert(mission.voice);

    for (const uint32_t number : loaded)
        EXPECT_NE(files.at(number), "") << "file " << number;
    for (const int stream : played) {
        char name[16];
        std::snprintf(name, sizeof name, "S%04d.OPUS", stream);
        EXPECT_EQ(std::ranges::count(files, name), 1) << name;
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
