#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_mem.h"
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <string>

// Each process notes its name, and then does what its test wants.
static std::string ran;
static std::map<std::string, std::function<void()>> does;

static void body() {
    const std::string name = CmnCurProc->name;
    ran += name;
    if (does.count(name))
        does[name]();
}

struct Processes : testing::Test {
    Processes() {
        pxMemInit(kHeap, kHeapSize);
        CmnInitProcMan();
        CmnSysFlg = 0;
        does.clear();
    }
    static _PROC_HEADER *add(const char *name, uint32_t layer, uint32_t id) {
        return CmnAddProc(layer, id, name, body, 0);
    }
    // What ran in one pass, and how many records it came by.
    static std::string pass() {
        ran.clear();
        const uint32_t count = CmnProcMan();
        return ran + std::to_string(count);
    }
};

TEST_F(Processes, LayersThenRegistration) {
    EXPECT_EQ(pass(), "0");
    add("c", 39, 1);
    add("a", 0, 1);
    add("b", 0, 2);
    EXPECT_EQ(pass(), "abc3");
    EXPECT_EQ(CmnAddProc(40, 1, "d", body, 0), nullptr);
    EXPECT_EQ(CmnAddProc(1, 1, "d", body, 64 << 20), nullptr);
    EXPECT_EQ(pass(), "abc3");
}

TEST_F(Processes, RecordAndWorkArea) {
    void *dirty = _pxMalloc(4096);
    memset(dirty, 0xFF, 4096);
    _pxFree(dirty);
    const _PROC_HEADER *proc = CmnAddProc(3, 7, "a name of thirty-one characters", body, 1000);
    EXPECT_STREQ(proc->name, "a name of thirty-one characters");
    for (int i = 0; i < 1000; i++)
        ASSERT_EQ(static_cast<uint8_t *>(proc->wk_adr)[i], 0);
    EXPECT_STREQ(add("a name of more than thirty-one characters", 3, 8)->name,
                 "a name of more than thirty-one ");
}

TEST_F(Processes, Paused) {
    add("a", 1, 1);
    add("b", 1, 0x10000001);
    add("c", 1, 0x20000001);
    add("d", 1, 0x30000001);
    EXPECT_EQ(pass(), "ab4");
    CmnSysFlg = kSysPaused;
    EXPECT_EQ(pass(), "bcd4");
}

TEST_F(Processes, DeletedAtTheNextVisit) {
    add("a", 1, 1);
    add("b", 1, 2);
    add("c", 1, 3);
    does["b"] = [] {
        CmnDelCurProc(1);    // passed: still counted in the next pass
        CmnDelProc(1, 1, 3); // yet to come: gone in this one
    };
    EXPECT_EQ(pass(), "ab3");
    EXPECT_EQ(pass(), "a2");
    EXPECT_EQ(pass(), "a1");
    EXPECT_EQ(CmnDelProc(1, 1, 2), -1);
}

// However a body changes its layer, every other process runs once.
TEST_F(Processes, DeletedAtOnce) {
    const struct {
        const char *who;
        std::vector<uint32_t> deletes;
        const char *first, *then;
    } cases[] = {
        {"a", {1}, "abcd4", "bcd3"},   {"b", {1}, "abcd4", "bcd3"},       {"b", {2, 1}, "abcd4", "cd2"},
        {"b", {1, 2}, "abcd4", "cd2"}, {"b", {2, 3}, "abd3", "ad2"},      {"b", {3, 2, 4}, "ab2", "a1"},
        {"d", {4}, "abcd4", "abc3"},   {"d", {1, 2, 3, 4}, "abcd4", "0"},
    };
    for (auto &test : cases) {
        CmnInitProcMan();
        for (uint32_t i = 1; i <= 4; i++)
            add(std::string(1, char('`' + i)).c_str(), 5, i);
        does = {{test.who, [&] {
                     for (uint32_t id : test.deletes)
                         CmnDelProc(0, 5, id);
                 }}};
        EXPECT_EQ(pass(), test.first);
        does.clear();
        EXPECT_EQ(pass(), test.then);
    }
}

TEST_F(Processes, AddedWhileRunning) {
    add("a", 5, 1);
    does["a"] = [] {
        CmnDelCurProc(0);
        add("b", 5, 2);
        add("c", 6, 2);
        add("d", 4, 2);
    };
    EXPECT_EQ(pass(), "abc3");
    EXPECT_EQ(pass(), "dbc3");
}

TEST_F(Processes, FirstOfTwoWithTheSameId) {
    const _PROC_HEADER *first = add("a", 5, 1);
    add("b", 5, 1);
    EXPECT_EQ(CmnSearchProc(5, 1), first);
    CmnDelProc(0, 5, 1);
    EXPECT_EQ(pass(), "b1");
}
