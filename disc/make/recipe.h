// A recipe is a source file with one function, which makes the disc's files that name it in files.txt.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

using Bytes = std::vector<uint8_t>;

// Returns the contents of the file `name`, such as "SYSTEM.CNF".
Bytes make(const std::string &name);

// End with one line that says what is wrong with the recipe.
[[noreturn]] void refuse(const char *format, ...) __attribute__((format(printf, 1, 2)));
