// Pad input from a text file. A line gives a program, the vertical blank since its start, and what is held
// from then on: `OPENER 120 start lx=-1 2:cross`. A program starts with nothing held. Text after # is for
// people.
//
//     buttons   up down left right triangle circle cross square l1 l2 r1 r2 l3 r3 start select; r2=0.5 is
//     half pressed sticks    lx ly rx ry, with =-1 to =1; x to the right, y down 2:        before a word: the
//     second pad
#pragma once
#include "room/hand.h"
#include <cstdint>
#include <string>
#include <vector>

struct PadLine {
    std::string program;
    uint32_t blank;
    Hand hands[2];
};

struct PadFile {
    std::vector<PadLine> lines;
    bool second_pad = false; // some line uses it
};

// The first thing that is wrong with the file, as "FILE:LINE: ...", or nothing. `programs` is the folder that
// has them.
std::string read_pad_file(const std::string &file, const std::string &programs, PadFile *to);

// What is held at this vertical blank of the program.
void hands_at(const PadFile &file, const std::string &program, uint32_t blank, Hand (&hands)[2]);
