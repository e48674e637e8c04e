// Effects that belong to an object for as long as it exists, and sound only while the listener is near it.
#include "prg/cmn/cik_sdcore.h"
#include <cmath>

IK_SEAUTOMATIC_tag ikgSEAutomatic[128];

enum { AUTO_USED = 4, AUTO_FREE = 8 };
enum { WITHIN = 2, OUTSIDE = 8 };

int CikAutoSE_regist(int number, int objAddrID, const float *objPos, float radius, const float *vector) {
    for (IK_SEAUTOMATIC_tag &slot : ikgSEAutomatic)
        if (slot.flag == AUTO_FREE) {
            slot = {AUTO_USED, OUTSIDE, OUTSIDE, number, objAddrID, objPos, radius, vector};
            return 1;
        }
    return 0;
}

static void free_slot(IK_SEAUTOMATIC_tag &slot) {
    slot = {AUTO_FREE, OUTSIDE, OUTSIDE, -1, -1, nullptr, 0, nullptr};
}

int CikAutoSE_release(int number, int objAddrID) {
    int released = 0;
    for (IK_SEAUTOMATIC_tag &slot : ikgSEAutomatic)
        if (slot.flag == AUTO_USED && slot.objAddrID == objAddrID &&
            (number == -1 || slot.call_num == number)) {
            CikSE_off(slot.call_num, objAddrID);
            free_slot(slot);
            ++released;
        }
    return released;
}

int CikAutoSE_allRelease() {
    int released = 0;
    for (IK_SEAUTOMATIC_tag &slot : ikgSEAutomatic)
        if (slot.flag == AUTO_USED) {
            free_slot(slot);
            ++released;
        }
    CikSE_alloff();
    return released;
}

void _ik_initAutomaticSE() {
    for (IK_SEAUTOMATIC_tag &slot : ikgSEAutomatic)
        free_slot(slot);
}

void _ik_automaticSEServer() {
    for (IK_SEAUTOMATIC_tag &slot : ikgSEAutomatic) {
        if (slot.flag != AUTO_USED)
            continue;
        const float *ear = ikgSDListeningPoint.position, *at = slot.objPos;
        const float distance = std::hypot(at[0] - ear[0], at[1] - ear[1], at[2] - ear[2]);
        slot.old_status = slot.status;
        slot.status = distance > slot.radius ? OUTSIDE : WITHIN;
        if (slot.status == slot.old_status)
            continue;
        const IK_SEDATAINFO_tag *info = _ik_getSEInfo(slot.call_num);
        if (slot.status == WITHIN)
            CikSE_on2(slot.call_num, slot.objAddrID, slot.objPos, slot.moveVec);
        else if (info && info->loopFlag) // a one-shot plays to its end
            CikSE_off(slot.call_num, slot.objAddrID);
    }
}
