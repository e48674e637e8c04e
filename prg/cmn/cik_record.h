// What the records screens of both menu programs show of a result: numbers, times and ranks, made of sprites.
#pragma once
#include "prg/cmn/csave.h"

// Where a program's picture table has them.
struct IK_RECORD_PICTURES {
    int digits, dash; // ten digits in a row
    int minutes, seconds, percent;
    struct {
        int grade[8]; // from the lowest to the highest
        int minus, plus;
    } rank[2]; // on a result's page, and in rankings
};

// Of the tables: the first row's top, from row to row, and from digit to digit.
constexpr int kRecordTop = 121, kRecordRows = 26, kRecordDigit = 13;
constexpr int kRecordLabels = 9; // rows of a result's page

// `digit` places from x on. More than they can hold is shown as all nines. `zero` 0 leaves leading zeros out;
// -1 shows dashes for a 0.
void ik_recordNumber(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t num, int digit,
                     int zero);
// In the page's first row. Dashes for 0 frames.
void ik_recordTime(const IK_RECORD_PICTURES &p, const char *name, float x, uint32_t frame_time);
// 0, and nothing shown, for rank 0.
int ik_recordRank(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t sense,
                  int ranking);

// A result's page, one column: the time at x, everything else flush right with it. `shown` says which of the
// three counters the mission has; `life` are percent. Times are sprites of their own name.
void ik_recordColumn(const IK_RECORD_PICTURES &p, const char *name, const char *time_name, float x,
                     const RECORD_DATA &record, const int (&shown)[3], uint32_t life);
