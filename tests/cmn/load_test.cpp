// The loader and the load lists, with a disc whose every sector holds its own number.
#include "console/clock.h"
#include "console/disc.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/xmf.h"
#include "prg/ima/cra.h"
#include <cstdio>
#include <cstring>
#include <gtest/gtest.h>

class Load : public testing::Test {
protected:
    const std::string path = testing::TempDir() + "load_test.iso";
    const uintptr_t top = kLoadArea, bottom = kLoadArea + 0x10000;

    void SetUp() override {
        std::FILE *disc = std::fopen(path.c_str(), "wb");
        for (int sector = 0; sector < 100; sector++)
            for (uint32_t i = 0; i < kSector; i++)
                std::fputc(sector, disc);
        std::fclose(disc);
        disc_insert(path.c_str());
        for (uint32_t i = 0; i < 20; i++)
            fileDesc[i] = {i * 4, 3 * kSector + 1, "", {}};
        fileDesc[10].size = 1;
        fileDesc[11] = {0, 2000, "EMPTY.XTS", {}}; // sector 0 is all zeros: an empty set
        fileDesc[12] = {0, 0x10000 + 1, "BIG.PX3", {}};

        CmnSetVSyncCntCallback();
        _ik_initManageStream();
        pxMemInit(kHeap, kHeapSize);
        CmnCdFlg = 0;
        CmnInitMmAutoAllocLoad(top, bottom);
        CmnInitListLoad();
        std::memset(reinterpret_cast<void *>(top), 0xEE, bottom - top);
    }
    void TearDown() override { std::remove(path.c_str()); }

    static uint8_t byte(uintptr_t at) { return *reinterpret_cast<const uint8_t *>(at); }
    static void end_load() {
        while (CmnEndChkMmAutoAllocLoad() != 0)
            sceGsSyncV(0);
    }
};

TEST_F(Load, OneStepPerVerticalBlank) {
    ASSERT_EQ(CmnStartCdLoad(10, reinterpret_cast<void *>(top)), 0);
    EXPECT_EQ(CmnStartCdLoad(10, reinterpret_cast<void *>(top)), -1);
    int blanks = 0;
    for (int done = -1; done != 0; blanks += done != 0) {
        done = CmnEndChkCdLoad();
        for (int again = 0; again < 20; again++)
            ASSERT_EQ(CmnEndChkCdLoad(), done);
        sceGsSyncV(0);
    }
    EXPECT_GE(blanks, 4);
    EXPECT_LE(blanks, 8);
    EXPECT_EQ(CmnCdFlg, 0u);
    EXPECT_EQ(byte(top), 40);
    EXPECT_EQ(byte(top + kSector - 1), 40) << "whole sectors are read";
    EXPECT_EQ(byte(top + kSector), 0xEE);
    EXPECT_EQ(CmnGetCdFileAt(top), &fileDesc[10]);
}

TEST_F(Load, NotWhileAStreamPlays) {
    CmnCdFlg = kCdStream;
    EXPECT_EQ(CmnCdLoadB(10, reinterpret_cast<void *>(top)), -1);
    EXPECT_EQ(CmnStartMmAutoAllocLoad(1), nullptr);
    EXPECT_EQ(CmnCdFlg, kCdStream);
    CmnCdFlg = 0;
    EXPECT_EQ(CmnStartMmAutoAllocLoad(1), reinterpret_cast<void *>(top)) << "nothing has moved";
    end_load();
}

TEST_F(Load, BothEndsOfTheArea) {
    const auto load = [](uint32_t file) {
        const auto at = reinterpret_cast<uintptr_t>(CmnStartMmAutoAllocLoad(file));
        EXPECT_EQ(CmnStartMmAutoAllocLoad(file), nullptr) << "one at a time";
        end_load();
        EXPECT_EQ(byte(at), file * 4);
        EXPECT_EQ(byte(at + 3 * kSector), file * 4 + 3);
        return at;
    };
    constexpr uint32_t kSize = 4 * kSector;
    EXPECT_EQ(load(1), top);
    CmnSetAreaMmAutoAllocLoad(1);
    EXPECT_EQ(load(2), bottom - kSize);
    EXPECT_EQ(load(3), bottom - 2 * kSize);
    CmnSetAreaMmAutoAllocLoad(0);
    EXPECT_EQ(load(4), top + kSize);
    EXPECT_EQ(byte(top), 4);
    CmnFreeMmAutoAllocLoad(1);
    CmnSetAreaMmAutoAllocLoad(1);
    EXPECT_EQ(load(5), bottom - kSize);
    CmnAllFreeMmAutoAllocLoad();
    CmnSetAreaMmAutoAllocLoad(0);
    EXPECT_EQ(load(6), top);
}

TEST_F(Load, NoRoomNamesTheFile) {
    EXPECT_EXIT(CmnStartMmAutoAllocLoad(12), testing::ExitedWithCode(1), "BIG.PX3");
    EXPECT_EXIT(CmnGetCdFileSize(1640), testing::ExitedWithCode(1), "1640");
}

TEST_F(Load, ListsDoOneStepPerCall) {
    LOAD_ITEM empty[] = {{LOAD_END, 0, 0}};
    EXPECT_EQ(CmnStartListLoad(empty), 0);
    EXPECT_EQ(CmnStartListLoad(empty), 0) << "it ended at once";

    LOAD_ITEM list[] = {{LOAD_SET_AREA, kLoadUnused, 1}, {LOAD_END, 0, 0}};
    EXPECT_EQ(CmnStartListLoad(list), 0);
    EXPECT_EQ(CmnStartListLoad(list), -1);
    EXPECT_EQ(CmnListLoadB(list), -1);
    EXPECT_EQ(CmnEndChkListLoad(), 0);
}

TEST_F(Load, ListsWaitOnlyForTheDisc) {
    LOAD_ITEM list[] = {{LOAD_SET_AREA, kLoadUnused, 1},
                        {LOAD_FILE, 1, 0},
                        {LOAD_FILE, 2, 0},
                        {LOAD_SET_AREA, kLoadUnused, 0},
                        {LOAD_END, 0, 0}};
    const uint32_t began = CmnVSyncCnt;
    EXPECT_EQ(CmnQuickListLoadB(list), 0);
    EXPECT_LE(CmnVSyncCnt - began, 2 * 5u);
    EXPECT_EQ(byte(list[2].arg1), 8);
}

TEST_F(Load, ListsRememberWhereFilesWent) {
    LOAD_ITEM list[] = {
        {LOAD_FREE_AREA, 1, 1}, {LOAD_SET_AREA, 1, 1}, {LOAD_FILE, 1, 0}, {LOAD_FILE, 2, 0},
        {LOAD_TEXTURES, 11, 0}, {LOAD_FILE, 1, 0},     {LOAD_END, 3, 0},
    };
    const LOAD_ITEM *const files = list + 2;
    CmnChangeLoadListFileNo(list, 1, 4);
    EXPECT_EQ(list[0].file_no, 1u) << "not a file";
    EXPECT_EQ(list[5].file_no, 4u);

    CmnCdFlg = kCdStream; // of a stream that is over: the wait has to notice
    EXPECT_EQ(CmnListLoadB(list), 0);
    EXPECT_EQ(CmnGetListLoadDataAddr(list, 4), bottom - 4 * kSector);
    EXPECT_EQ(CmnGetListLoadDataAddr(files, 2), bottom - 8 * kSector);
    EXPECT_EQ(byte(bottom - 8 * kSector), 8);
    EXPECT_EQ(CmnGetListLoadDataAddr(list, 1), kNotLoaded) << "the first item with this number is no file";
    EXPECT_EQ(CmnGetListLoadDataAddr(list, 3), kNotLoaded);
    EXPECT_NE(_pxMalloc(kHeapSize - 80 - 48), nullptr) << "the texture set's memory is free again";
}

TEST_F(Load, ListsMakeFilesReady) {
    XMF_HEADER model = {kXmfId, 0, 0, 0, 0, 0, {}};
    std::FILE *disc = std::fopen(path.c_str(), "r+b");
    std::fseek(disc, 50 * kSector, SEEK_SET);
    std::fwrite(&model, sizeof model, 1, disc);
    const CR_MOTION_HEADER motion = {kCraNew, 0, 0, 0, 0, sizeof motion, 0, 0, 0};
    std::fseek(disc, 54 * kSector, SEEK_SET);
    std::fwrite(&motion, sizeof motion, 1, disc);
    std::fclose(disc);
    fileDesc[13] = {50, kSector, "MODEL.XMF", {}};
    fileDesc[14] = {54, kSector, "MOTION.CRA", {}};
    LOAD_ITEM list[] = {
        {LOAD_XMF, 13, 0}, {LOAD_XMF, 1, 0}, {LOAD_MOTION, 14, 0}, {LOAD_END, 0, 0}}; // file 1 is no model
    EXPECT_EQ(CmnListLoadB(list), 0);
    const uintptr_t at = CmnGetListLoadDataAddr(list, 13);
    std::memcpy(&model, reinterpret_cast<const void *>(at), sizeof model);
    EXPECT_EQ(model.flg, 1u);
    EXPECT_EQ(model.obj_tbl_top, at);
    EXPECT_EQ(byte(CmnGetListLoadDataAddr(list, 1) + 4), 4);
    const auto *ready = reinterpret_cast<const CR_MOTION_HEADER *>(CmnGetListLoadDataAddr(list, 14));
    EXPECT_EQ(ready->MAGIC, 0);
    EXPECT_EQ(ready->ptr_offset_action, uint32_t(reinterpret_cast<uintptr_t>(ready + 1)));
}
