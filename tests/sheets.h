// Where tests leave the pictures that are meant for people.
#pragma once
#include <cstdlib>
#include <filesystem>

// The path of such a picture: in $SHEETS, or else in the build's own folder `sheets`.
inline std::string sheet_path(const std::string &name) {
    const char *const wanted = std::getenv("SHEETS");
    const std::filesystem::path folder = wanted ? wanted : BIN "/../sheets";
    std::filesystem::create_directories(folder);
    return folder / name;
}
