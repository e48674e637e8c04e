// What the command line asks for.
#pragma once
#include <cstdint>
#include <map>
#include <string>

struct Options {
    bool headless = false, log = false, blind = false;
    std::string program; // empty: what the disc starts
    uint32_t until = 0;  // 0: until the window is closed or the program ends
    std::string pad, sound, card;
    std::multimap<uint32_t, std::string> pictures; // the file for each vertical blank
    uint32_t capture_at = 0;                       // 0: no frame is captured
    std::string capture;
    // Times given as PROGRAM+N wait here, and join `until` and `pictures` when their program starts.
    struct Later {
        uint32_t blank;
        std::string picture; // empty: the run ends
    };
    std::multimap<std::string, Later> later;
};

// On a mistake, or after --help, this ends `play`.
Options read_options(int count, char **arguments);

// It says which key is which button, with the letters of an American keyboard.
extern const char kKeyTable[];

// End `play` with one line.
[[noreturn]] void fail(const char *format, ...) __attribute__((format(printf, 1, 2)));
