// Textures in the synthesizer's memory. Programs set ranges of it aside as areas; texture sets are loaded
// into an area, and their images are then found by name.
//
// Images fill an area from its top, colour tables from its bottom. An area can also own a high range, where
// the frame buffers leave the top byte of every word free: 8- and 4-bit images go there first.
#pragma once
#include <cstdint>

struct IMAGE_INFO {
    char key_name[32], use_clut_name[32];
    uint32_t fb_addr;
    uint8_t pmode, pad[3];
    uint16_t width, height;
    uint16_t tbw_width; // what the buffer's width is computed from
};

struct CLUT_INFO {
    char key_name[32];
    uint32_t fb_addr;
    uint8_t pmode, pad[3];
    uint16_t width, height;
};

// Addresses are bytes of the synthesizer's memory, multiples of 256.
struct AREA_INFO {
    uint32_t flg;       // 0x80000000 while the area is entered
    uint32_t tex_limit; // how many images, and how many colour tables, it can record
    uint32_t normal_top, normal_bottom;
    uint32_t high_top, high_bottom;
    uint32_t image_cur;  // next free address, upward
    uint32_t clut_cur;   // lowest address in use, downward
    uint32_t image8_cur; // the high range: whole bytes upward, both halves of a byte downward
    uint32_t image4_high_cur, image4_low_cur;
    uint32_t image_info_total;
    IMAGE_INFO *image_info;
    uint32_t clut_info_total;
    CLUT_INFO *clut_info;
};
extern uint32_t areaTotal, curAreaNo;
extern AREA_INFO *areaInfo;

void CmnInitFbMan(uint32_t area_total);
void CmnCloseFbMan();

// Calls for an area that doesn't exist, or isn't entered, do nothing.
void CmnEntryFbArea(uint32_t area_no, uint32_t tex_limit, uint32_t nml_top, uint32_t nml_bottom,
                    uint32_t hi_top, uint32_t hi_bottom);
void CmnResetFbArea(uint32_t area_no); // Forgets what was loaded into the area.
void CmnCutFbArea(uint32_t area_no);
uint32_t CmnSetCurrentFbArea(uint32_t area_no); // returns the area that was current

// Loads a texture set into the current area, or into the one named. With use_pax 0 it is there on return, and
// the file may be freed. With use_pax 1 it is transferred with the frame's packets, and the file must stay
// until then.
void CmnFbLoadXts(uintptr_t xts_addr, int use_pax);
void CmnFbAreaLoadXts(uint32_t area_no, uintptr_t xts_addr, int use_pax);

// Returns the TEX0 value for a texture, or 0 when no area holds it.
uint64_t CmnGetXtsTex0(const char *key_name, uint32_t tcc, uint32_t tfx);

// These look into a texture set that lies in main memory.
uint32_t CmnGetXtsImageTotal(uintptr_t xts_addr);
const char *CmnGetXtsImageKeyName(uintptr_t xts_addr, uint32_t ofs); // null beyond the last image
uint32_t CmnGetXtsImageWidth(uintptr_t xts_addr, uint32_t ofs);
uint32_t CmnGetXtsImageHeight(uintptr_t xts_addr, uint32_t ofs);
