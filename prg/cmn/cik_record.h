// What the records screens of both menu programs show of a result: numbers, times and ranks, made of sprites.
#pragma once
#include "prg/cmn/csave.h"

// The numbers of these pictures in a program's picture table.
struct IK_RECORD_PICTURES {
    int digits, dash; // ten digits in a row
    int minutes, seconds, percent;
    struct {
        int grade[8]; // from the lowest to the highest
        int minus, plus;
    } rank[2]; // on a result's page, and in rankings
};

// In the tables of records: the top of the first row, the distance between rows, and that between digits.
constexpr int kRecordTop = 121, kRecordRows = 26, kRecordDigit = 13;
constexpr int kRecordLabels = 9; // rows of a result's page

// Shows a number in `digit` places from x on. A number too large for them is shown as all nines. With `zero`
// 0 leading zeros are left out; with -1 a 0 is shown as dashes.
void ik_recordNumber(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t num, int digit,
                     int zero);
// Shows a time in the page's first row, or dashes for 0 frames.
void ik_recordTime(const IK_RECORD_PICTURES &p, const char *name, float x, uint32_t frame_time);
// Shows a rank. For rank 0 it shows nothing and returns 0.
int ik_recordRank(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t sense,
                  int ranking);

// Shows one column of a result's page: the time at x, and everything else flush right with it. `shown` says
// which of the three counters the mission has, and `life` is in percent. The time's sprites have a name of
// their own.
void ik_recordColumn(const IK_RECORD_PICTURES &p, const char *name, const char *time_name, float x,
                     const RECORD_DATA &record, const int (&shown)[3], uint32_t life);
