// Load lists: what a program loads, as an array of small commands that is worked off one step per call, so
// that frames can go on being drawn. A list remembers where its files went.
#pragma once
#include <cstdint>

// The values of LOAD_ITEM::cmd.
enum : uint32_t {
    LOAD_FILE = 0,      // into the load area
    LOAD_TEXTURES = 1,  // a texture set, into the current texture area
    LOAD_XMF = 2,       // an XMF model, into the load area, mapped there
    LOAD_MOTION = 4,    // a motion, into the load area, made ready there
    LOAD_SET_AREA = 5,  // the load area's end for the following loads
    LOAD_FREE_AREA = 6, // free one end
    LOAD_FREE_ALL = 7,  // free both
    LOAD_SET_FB = 8,    // make a texture area current
    LOAD_RESET_FB = 9,  // empty a texture area
    LOAD_END = 10,
};
constexpr uint32_t kLoadUnused = 0x77777777;

struct LOAD_ITEM {
    uint32_t cmd;
    uint32_t file_no;
    uint32_t arg1; // the area's number; for files the address, written by the list
};

void CmnInitListLoad();
// Starts a list, takes its first step and returns 0. Returns -1 while another list runs.
int CmnStartListLoad(LOAD_ITEM *list);
// Takes one step. Returns 0 at the list's end, else -1.
int CmnEndChkListLoad();
// Take all the steps that can be taken before the next vertical blank, or, for a caller that draws a frame
// every second blank, before two. Return 0 at the list's end, else -1. A file takes five blanks at least.
int CmnBlankListLoad();
int CmnFrameListLoad();
// The number of files that the running list has yet to load.
int CmnListLoadLeft();
// Runs a list to its end, waiting for a vertical blank between its steps. Returns -1 while another list runs.
int CmnListLoadB(LOAD_ITEM *list);
// The same for a player who waits: it takes all the steps that a blank allows.
int CmnQuickListLoadB(LOAD_ITEM *list);

// Returns where the list put the file, or kNotLoaded if it did not load it.
constexpr uint32_t kNotLoaded = 0x87654321;
uintptr_t CmnGetListLoadDataAddr(const LOAD_ITEM *list_top, uint32_t file_no);

// Let the list load another file in place of one.
void CmnChangeLoadListFileNo(LOAD_ITEM *list_top, uint32_t befor_fno, uint32_t after_fno);
