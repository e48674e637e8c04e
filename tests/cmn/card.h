// A memory card of the test's own: a folder in memory, since saves wait for the disk, with something of the
// player's in it.
#pragma once
#include "console/machine.h"
#include "console/panel.h"
#include "prg/ima/mmr/mmr.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <string>
#include <unistd.h>

class CardTest : public testing::Test {
protected:
    static constexpr char kProduct[] = "BISLPS-48217";
    const std::filesystem::path folder = "/dev/shm/campaign_card_test" + std::to_string(getpid());
    const std::filesystem::path save = folder / kProduct / kProduct;

    void SetUp() override {
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "letter.txt") << "dear diary";
        std::snprintf(machine::panel().card, sizeof machine::panel().card, "%s", folder.c_str());
        std::snprintf(machine::panel().other_cards, sizeof machine::panel().other_cards, "%s/others",
                      folder.c_str());
        put_in_card(machine::panel(), kGoodCard);
        mmrInitializeRapper(kProduct);
    }
    void TearDown() override {
        EXPECT_EQ(read(folder / "letter.txt"), "dear diary");
        std::filesystem::remove_all(folder);
    }

    static std::string read(const std::filesystem::path &path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // Puts this on the card as the save file.
    void write(const std::string &bytes) const {
        std::filesystem::create_directory(folder / kProduct);
        std::ofstream(save, std::ios::binary) << bytes;
    }
    // Makes the card another one, which the game has seen.
    static void have_card(CardKind kind) {
        put_in_card(machine::panel(), kind);
        mmrGetCardType(0, 0);
    }
};
