#include "prg/cmn/csystem.h"
#include "console/clock.h"
#include "console/exec.h"
#include "console/graph.h"
#include "console/gs/registers.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_pad.h"

CMN_SAVE_DATA *CmnSaveData;
CMN_GLOBAL_DATA *CmnGlobalData;
CMN_SAVE_DATA *CmnCardData;
uint32_t CmnVSyncCnt;

void CmnInit(int code) {
    // The block is parked where textures will lie, so it has to be fetched before anything draws.
    if (code != 1)
        CmnSaveAndGlobalDataFromFb();
    sceGsResetGraph(0, 0, 2, 1);
    CmnVSyncCnt = 0;
    CmnSetVSyncCntCallback();
    CmnInitCdLoad();
    paxPadStart();
    CikLoadSoundModule();
    CikInitSoundModule();
    CmnCdFlg = 0;
    CmnInitSaveData();
    CmnInitGlobalData();
    CmnInitCardData();
}

void CmnSetVSyncCntCallback() {
    sceGsSyncVCallback(cbVSyncCnt);
}

int cbVSyncCnt() {
    if (CmnVSyncCnt != 0xFFFFFFFF)
        CmnVSyncCnt++;
    return 0;
}

void CmnInitSaveData() {
    CmnSaveData = reinterpret_cast<CMN_SAVE_DATA *>(kSharedBlock);
}
void CmnInitGlobalData() {
    CmnGlobalData = reinterpret_cast<CMN_GLOBAL_DATA *>(kSharedBlock + 0x2000);
}
void CmnInitCardData() {
    constexpr size_t kAt = 0x2800;
    static_assert(kAt >= 0x2000 + sizeof *CmnGlobalData && kAt + sizeof *CmnCardData <= kSharedBlockSize);
    CmnCardData = reinterpret_cast<CMN_SAVE_DATA *>(kSharedBlock + kAt);
}

// The parking place is the last 16 KB of GS memory, taken as a picture of 64 x 64 pixels.
constexpr int kParkedAt = 0x3FC0, kParkedSide = 64;
static_assert(kParkedSide * kParkedSide * 4 == kSharedBlockSize);

void CmnSaveAndGlobalDataToFb() {
    GsImage image;
    sceGsSetDefLoadImage(&image, kParkedAt, 1, gs::PSMCT32, 0, 0, kParkedSide, kParkedSide);
    sceGsExecLoadImage(&image, reinterpret_cast<const void *>(kSharedBlock));
}

void CmnSaveAndGlobalDataFromFb() {
    GsImage image;
    sceGsSetDefStoreImage(&image, kParkedAt, 1, gs::PSMCT32, 0, 0, kParkedSide, kParkedSide);
    sceGsExecStoreImage(&image, reinterpret_cast<void *>(kSharedBlock));
}

void CmnExecElf(const char *fn) {
    sceGsSyncPath(0, 0);
    sceGsResetGraph(0, 0, 2, 1);
    CmnSaveAndGlobalDataToFb();
    LoadExecPS2(fn);
}

void CmnCheckSoundStream() {
    if (CikSDStream_check(-1))
        CmnCdFlg |= kCdStream;
    else
        CmnCdFlg &= ~kCdStream;
}

uint8_t *CmnGetMovieBufAddr() {
    void *work;
    paxDmaGetWorkAddress(&work, nullptr);
    return reinterpret_cast<uint8_t *>((reinterpret_cast<uintptr_t>(work) + 63) & ~uintptr_t{63});
}
