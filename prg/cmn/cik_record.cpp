#include "prg/cmn/cik_record.h"
#include "prg/cmn/cik_screen.h"
#include "prg/cmn/ctk_prim.h"
#include <algorithm>

static float row_y(int row) {
    return float(kRecordTop + kRecordRows * row);
}

void ik_recordNumber(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t num, int digit,
                     int zero) {
    uint64_t end = 1;
    for (int i = 0; i < digit; i++)
        end *= 10;
    num = uint32_t(std::min<uint64_t>(num, end - 1));
    bool begun = zero != 0;
    for (int i = 0; i < digit; i++) {
        end /= 10;
        const int value = int(num / end % 10);
        begun = begun || value || i == digit - 1;
        if (begun)
            tik_placeSprite3D(name, num == 0 && zero == -1 ? p.dash : p.digits + value,
                              x + float(kRecordDigit * i), y);
    }
}

void ik_recordTime(const IK_RECORD_PICTURES &p, const char *name, float x, uint32_t frame_time) {
    tik_placeSprite3D(name, p.minutes, x + 28, kRecordTop + 3);
    tik_placeSprite3D(name, p.seconds, x + 62, kRecordTop + 3);
    int field[3];
    TkFrameToTime(frame_time, &field[0], &field[1], &field[2]);
    for (int i = 0; i < 3; i++)
        ik_recordNumber(p, name, x + 34 * float(i), kRecordTop, uint32_t(field[i]), 2, frame_time ? 1 : -1);
}

int ik_recordRank(const IK_RECORD_PICTURES &p, const char *name, float x, float y, uint32_t sense,
                  int ranking) {
    if (sense == 0)
        return 0;
    const auto &look = p.rank[ranking ? 1 : 0];
    const uint32_t step = std::min<uint32_t>(sense, 24) - 1;
    tik_placeSprite3D(name, look.grade[step / 3], x, y);
    if (step % 3 != 1)
        tik_placeSprite3D(name, step % 3 ? look.plus : look.minus, x + 21, y + 2);
    return 1;
}

void ik_recordColumn(const IK_RECORD_PICTURES &p, const char *name, const char *time_name, float x,
                     const RECORD_DATA &record, const int (&shown)[3], uint32_t life) {
    const float right = x + 94;
    ik_recordTime(p, time_name, x, record.stage_clear_time);
    const uint32_t counters[] = {record.wz_destroy_cnt, record.battleship_destroy_cnt,
                                 record.komono_destroy_cnt};
    for (int i = 0; i < 3; i++)
        ik_recordNumber(p, name, right - 2 * kRecordDigit, row_y(2 + i), shown[i] ? counters[i] : 0, 2,
                        shown[i] ? 0 : -1);
    const uint32_t percents[] = {std::max<uint32_t>(life, 1), record.mission_achieve_rate};
    for (int i = 0; i < 2; i++) {
        const float y = row_y(6 + i);
        ik_recordNumber(p, name, right - 3 * kRecordDigit, y, percents[i], 3, 0);
        tik_placeSprite3D(name, p.percent, right, y);
    }
    ik_recordRank(p, name, x + 69, 365, record.veltrix_sense_rank, 0);
}
