// The packet chains of a frame. All that a frame draws is one DMA chain for VIF1, written in place in one
// half of a work area while the chain in the other half is executed.
//
// A frame has a main list and one list for each window; writers switch between them, and each list is a
// series of segments linked by NEXT tags. A list has an ordering table: packets put into it at a depth are
// drawn far to near. What a chain refers to, rather than holds, must stay unchanged until the frame after.
#pragma once
#include "console/dma.h"
#include "console/gs/registers.h"
#include "console/memory.h"
#include "console/vif.h"
#include "console/vu.h"
#include <cstddef>
#include <cstdint>

struct _paxCrtWIN;

// One bucket of an ordering table: a NEXT tag without data.
struct alignas(16) _paxVif1OT {
    uint32_t tag, next;
    uint64_t codes;
};

struct _paxVif1List {
    uint32_t *pBase;    // the first tag in this frame
    uint32_t *pLastDma; // the NEXT tag whose address is filled in when the list goes on; null for none
    _paxVif1OT *pOt;
    int ot_bit; // 2^ot_bit buckets
    int ot_sft;
    const void *pVu1_PRG; // what vector unit 1 holds while this list runs
    uint32_t *pDma, *pVif;
    uint64_t *pGif;
    _paxCrtWIN *pWin; // the drawn window
};

struct _paxVif1Info {
    uint32_t dbf;   // the half being filled
    uint32_t wsize; // quadwords of a half
    uint32_t *pWork[2];
    uint32_t *pCurrent; // the write position
    uint32_t *pDma;     // the open tag, whose count is filled in when it is closed
    uint32_t *pVif;
    uint64_t *pGif;
    _paxCrtWIN *pWin; // This and all that follows belong to the current list.
    _paxVif1List *pCurrentList;
    _paxVif1OT *pCurrentOt;
    void *pNextOt; // the rest of the bucket, while a chain goes into it
    const void *pVu1_PRG;
    int ot_sft;
};
extern _paxVif1Info paxVif1Info;
extern _paxVif1List paxVif1Super;     // the frame's main list, bound to window 9
extern _paxVif1List paxVif1Plane[10]; // the windows'

// Next free addresses of micro memory, in units of 8 bytes, and the program last loaded into vector unit 0.
extern int paxVu1MpgAddr, paxVu0MpgAddr;
extern const void *paxVu0MpgOld;

void paxDmaInit();
void paxDmaRelease();
void paxDmaGetWorkAddress(void **address, uint32_t *size); // of both halves; either may be null

// A frame calls these in order: reset every list, start the main one, write, end it, wait for the frame
// before, and go.
void paxVif1ResetList(_paxVif1List *list, int window);
void paxVif1StartList(_paxVif1List *list);
void paxVif1CurrentList(_paxVif1List *list); // go on with this list
void paxVif1DrawPlane(int window);           // go on with this window's list
void _paxVif1ClearOT(int ot_bit);            // an empty ordering table for the current list
void _paxVif1DrawOT();                       // the current list runs its ordering table here
void _paxVif1JmpListTop(_paxVif1List *list); // the current list runs the other here
void paxVif1EndList();
void paxVif1Wait();
void paxVif1Go();
void _paxVif1ChgBuf();

// Stops the program when the half being filled has no room for so many more quadwords. Opening a tag leaves
// room for kPacketRoom; whoever writes a longer packet asks for it.
constexpr size_t kPacketRoom = 256;
void paxVif1Room(size_t quadwords);
// What doesn't fit into a frame isn't drawn. Models are left out first, so that primitives, and with them the
// HUD, still have room. Primitives in turn leave enough to compose the windows and run their effects.
constexpr size_t kRoomAfterModels = 48 * 1024, kRoomAfterPrimitives = 24 * 1024;
bool paxVif1HasRoom(size_t quadwords);

// Sets quadwords of the chain aside for the caller's own use.
void *paxVif1ReserveBuffer(size_t quadwords);

// At most one tag is open. Beginning another closes it, so that it covers all that was written since. After a
// tag the caller writes its two VIF codes.
void paxVif1CloseDma();
void paxVif1Dma(uint32_t tag, const void *address);
void paxVif1DmaN(uint32_t tag, const void *address, uint32_t qwc);
inline void paxVif1Codes(uint32_t first, uint32_t second) {
    *paxVif1Info.pCurrent++ = first;
    *paxVif1Info.pCurrent++ = second;
}
// The list jumps over what is written between these two calls. The jump's tag is written whole, with its VIF
// codes.
void paxVif1DmaBeginJmp(_paxVif1List *list);
void paxVif1DmaEndJmp(_paxVif1List *list);

// Puts one packet into the ordering table, behind an open tag. `z` is a depth from 0 to 16383.
void paxVif1DmaBeginAddOT(int z);
void paxVif1DmaEndAddOT();
// Puts a chain of complete tags into the ordering table, at any z. Bucket 0 is for what lies in front of
// everything.
void paxVif1DmaBeginAddOT2(int z);
void paxVif1DmaBeginAddOT2forFront();
void paxVif1DmaEndAddOT2();

// For writing raw tags: the first returns the position to write to, the second takes the position behind what
// was written.
void *paxVif1OpenUserDma();
void paxVif1CloseUserDma(void *end);
// These do the same for A+D quadwords {data, register}, which get a packet of their own.
uint64_t *paxVif1OpenUserGifAD();
void paxVif1CloseUserGifAD(void *end);

// These write the pieces of a packet into an open tag.
void paxVif1VifBeginDirectHL();
void paxVif1VifEndDirectHL();
void paxVif1GifBeginAD(int eop);
inline void paxVif1GifAD(uint64_t reg, uint64_t data) {
    auto *at = reinterpret_cast<uint64_t *>(paxVif1Info.pCurrent);
    at[0] = data;
    at[1] = reg;
    paxVif1Info.pCurrent += 4;
}
void paxVif1GifEndAD();
void paxVif1GifImg(uint32_t size, uint32_t rest); // quadwords: of this part, and still to come with it

// Sends an image to the synthesizer's memory. The chain refers to it and doesn't copy it.
void paxVif1LoadImage(uint16_t dbp, uint8_t dpsm, uint16_t dbw, const void *image, int dx, int dy, int w,
                      int h);
int get_dma_size_from_wh(int psm, int w, int h); // in quadwords

// These upload a vector unit's program and return where it lies. A negative address continues behind the last
// one.
int paxVif1LoadMpg(const void *start, const void *end, int address);
// Returns 1 if vector unit 1 holds another program. The caller then has to upload this one.
int paxVu1Chk(const void *program);
int paxVu0LoadMpg(const void *start, const void *end, int address);
// Runs the program at an address of vector unit 0. `unpack` is null, or a chain of uploads that ends with RET
// and runs first.
void paxVu0RunMpg(int address, const void *unpack);

// Build a chain of uploads to be called.
struct _paxUpkPACKET {
    uint32_t *pDma; // where the next tag goes
    int vu_addr;
};
enum { // bytes of an element, and its VIF command
    kUpkV4_32 = 16 << 8 | 0x6c,
    kUpkV2_32 = 8 << 8 | 0x64,
    kUpkV4_8 = 4 << 8 | 0x6e
};
void paxUpkBegin(_paxUpkPACKET *packet, void *tags, int vu_addr);
void paxUpkCode(_paxUpkPACKET *packet, const void *from, int format, int num, int sign);
void paxUpkEnd(_paxUpkPACKET *packet);

// These send at most 255 quadwords to vector unit 1, copied into the list or referred to, or one pair of
// 16-bit integers.
void paxVif1CpyUnpackV4_32(int vu_addr, const void *from, int qwc);
void paxVif1RefUnpackV4_32(int vu_addr, const void *from, int qwc);
void paxVif1CpyUnpackV2_16(int vu_addr, const void *from);

// Walk the VIF codes of a packet.
struct _paxVifSEEK {
    uint32_t *pUnpack, *pVCode; // the code found
    uint32_t *pDat;             // what follows it
    uint32_t *curAddr, *startAddr, *endAddr;
    uint32_t wl, cl; // the last STCYCL
};
void paxVifSetSeek(_paxVifSEEK *seek, void *top, uint32_t size);
int paxVifSeek(_paxVifSEEK *seek); // 1 while another code follows
