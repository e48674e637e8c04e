#include "prg/cmn/ccdload.h"
#include "console/clock.h"
#include "console/disc.h"
#include "console/machine.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/csystem.h"

CDFILE fileDesc[kDiscFiles + 24]; // The table is read in whole sectors, hence the spare rows.
static_assert(sizeof fileDesc % kSector == 0);
uint32_t CmnCdFlg;

enum { IDLE, READY, SEEK, SEEK_WAIT, READ, READ_WAIT, DONE };
static int loadStep;
static uint32_t fileNo;
static void *loadAddr;
static uint32_t stepTime; // the vertical blank of the last step

static struct {
    uintptr_t top, bottom;
    uintptr_t cursor[2]; // Loaded files lie from the top to cursor 0, and from cursor 1 to the bottom.
    uint32_t area;
    bool busy;
} load;

CDFILE *CmnGetCdlFile(uint32_t no) {
    if (no >= kDiscFiles)
        machine::stop("there is no file %u on the disc", no);
    return &fileDesc[no];
}

uint32_t CmnGetCdFileRealSize(uint32_t no) {
    return CmnGetCdlFile(no)->size;
}

uint32_t CmnGetCdFileSize(uint32_t no) {
    return (CmnGetCdlFile(no)->size + kSector - 1) / kSector * kSector;
}

void CmnInitCdLoad() {
    DiscFile table;
    if (!disc_find(FILE_TABLE_NAME, &table) || table.size != kDiscFiles * sizeof(CDFILE))
        machine::stop("the disc has no table of files that this program knows");
    disc_read(table.sector, sizeof fileDesc / kSector, fileDesc);
    loadStep = IDLE;
}

int CmnStartCdLoad(uint32_t file_no, void *dst_addr) {
    if (CmnCdFlg & kCdBusy)
        return -1;
    CmnCdFlg |= kCdLoading;
    fileNo = file_no;
    loadAddr = dst_addr;
    loadStep = READY;
    return 0;
}

// Goes on to the step `next` once the drive's last command is over. If that has failed, the file starts
// again.
static void next_when_done(int next) {
    if (sceCdSync(1) == 0)
        loadStep = next;
    else if (sceCdGetError() > 0)
        loadStep = READY;
}

static void step() {
    const CDFILE *const file = CmnGetCdlFile(fileNo);
    switch (loadStep) {
    case READY:
        if (sceCdDiskReady(1) == 2)
            loadStep = SEEK;
        break;
    case SEEK:
        if (sceCdSeek(file->lsn))
            loadStep = SEEK_WAIT;
        break;
    case SEEK_WAIT:
        next_when_done(READ);
        break;
    case READ:
        if (sceCdRead(file->lsn, CmnGetCdFileSize(fileNo) / kSector, loadAddr))
            loadStep = READ_WAIT;
        break;
    case READ_WAIT:
        next_when_done(DONE);
        if (loadStep == DONE)
            CmnNoteCdFile(file, reinterpret_cast<uintptr_t>(loadAddr));
        break;
    }
}

int CmnEndChkCdLoad() {
    if (stepTime != CmnVSyncCnt) {
        stepTime = CmnVSyncCnt;
        step();
    }
    if (loadStep != DONE)
        return -1;
    CmnCdFlg &= ~kCdLoading;
    return 0;
}

void load_wait() {
    sceGsSyncV(0);
    CikSoundMain();
    CmnCheckSoundStream();
}

int CmnCdLoadB(uint32_t file_no, void *dst_addr) {
    if (CmnStartCdLoad(file_no, dst_addr) != 0)
        return -1;
    while (CmnEndChkCdLoad() != 0)
        load_wait();
    return 0;
}

void CmnInitMmAutoAllocLoad(uintptr_t top, uintptr_t bottom) {
    load = {top, bottom, {top, bottom}, 0, false};
}

void CmnSetAreaMmAutoAllocLoad(uint32_t area) {
    load.area = area;
}

void *CmnStartMmAutoAllocLoad(uint32_t file_no) {
    if (load.busy)
        return nullptr;
    const uint32_t size = CmnGetCdFileSize(file_no);
    if (size > load.cursor[1] - load.cursor[0])
        machine::stop("no room to load %.16s: it has %u bytes, and %zu are left", fileDesc[file_no].name,
                      size, load.cursor[1] - load.cursor[0]);
    const uintptr_t at = load.area == 0 ? load.cursor[0] : load.cursor[1] - size;
    void *const to = reinterpret_cast<void *>(at);
    if (CmnStartCdLoad(file_no, to) != 0)
        return nullptr;
    load.cursor[load.area] = load.area == 0 ? at + size : at;
    load.busy = true;
    return to;
}

int CmnEndChkMmAutoAllocLoad() {
    if (CmnEndChkCdLoad() != 0)
        return -1;
    load.busy = false;
    return 0;
}

void CmnFreeMmAutoAllocLoad(uint32_t area) {
    load.cursor[area] = area == 0 ? load.top : load.bottom;
}

void CmnAllFreeMmAutoAllocLoad() {
    CmnFreeMmAutoAllocLoad(0);
    CmnFreeMmAutoAllocLoad(1);
}
