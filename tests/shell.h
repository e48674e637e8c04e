// Commands for a shell.
#pragma once
#include <filesystem>
#include <string>

// A path as one word, whatever is in its name.
inline std::string shell_word(const std::filesystem::path &path) {
    std::string text = "'";
    for (const char c : path.string())
        text += c == '\'' ? std::string("'\\''") : std::string(1, c);
    return text + "'";
}
