// Pad input from a text file. A line gives a program, the vertical blank since its start, and what is held
// from then on: `OPENER 120 start lx=-1 2:cross`. A program starts with nothing held. A line holds for
// every start of its program, and one for `OPENER/2` only for the second. Text after # is for people.
//
//     up down left right triangle circle cross square l1 l2 r1 r2 l3 r3 start select
//                    buttons; r2=0.5 is half pressed
//     lx ly rx ry    sticks, with =-1 to =1; x to the right, y down
//     2:             before a word: the second pad
//
// `card` and a word change the memory card, which then stays as it is: `OPENER 300 card absent`, or
// unformatted, full, or swapped for another one that is neither; `usual` puts the first one back. The pads go
// on as before unless the line holds more.
#pragma once
#include "room/hand.h"
#include <cstdint>
#include <string>
#include <vector>

struct Moment {
    std::string program;
    uint32_t start = 0; // which of the program's starts, from 1; in a line, 0 stands for all
    uint32_t blank = 0;
};

struct PadLine : Moment {
    Hand hands[2];
};

struct CardLine : Moment {
    CardKind kind;
    bool other; // whether it is another card than the usual one
};

struct PadFile {
    std::vector<PadLine> lines;
    std::vector<CardLine> cards;
    bool second_pad = false; // some line uses it
};

// Reads a pad file. Returns the first thing that is wrong with it, as "FILE:LINE: ...", or nothing.
// `programs` is the folder of the programs that it may name.
std::string read_pad_file(const std::string &file, const std::string &programs, PadFile *to);

// Returns the line that holds this on the first pad. Read again, it gives the same report.
std::string pad_line(const Moment &from, const Hand &hand);

// Finds what is held at this vertical blank of the program; they count from 1.
void hands_at(const PadFile &file, const Moment &now, Hand (&hands)[2]);
// Does to the memory card what the file says for this very blank.
void change_card(const PadFile &file, const Moment &now, Panel &panel);
