/*
 * Writes each frame's DMA chain into one half of a work area while the other half can still be
 * sent. Packets go to info.pCurrent; a tag opened with paxVif1Dma gets its length when the next
 * tag is written or paxVif1CloseDma is called. Lists are built interleaved in the same memory, and
 * open jumps, patched later, tie the pieces of a list together. Ordering tables use the same jumps
 * to sort packets by depth. The rest uploads images, vector unit programs and data, and steps
 * through finished VIF codes.
 */
#include "prg/cmn/pax_dma.h"
#include "console/graph.h"
#include "console/machine.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <cstring>
#include <iterator>

_paxVif1Info paxVif1Info;
_paxVif1List paxVif1Super, paxVif1Plane[10];
int paxVu1MpgAddr, paxVu0MpgAddr;
const void *paxVu0MpgOld;

// The work area is a multiple of 32 quadwords and has two halves. Its last 20 quadwords belong to neither.
constexpr uint32_t kWorkArea = 8'288'576;
// 8288576 bytes are 518036 quadwords, rounded down to 518016, so each half has 259008.
constexpr uint32_t kHalf = kWorkArea / 16 / 32 * 32 / 2;

static _paxVif1Info &info = paxVif1Info;

static uint32_t *put_tag(uint32_t *at, uint32_t tag, const void *address, uint32_t first, uint32_t second) {
    *at++ = tag;
    *at++ = address32(address);
    *at++ = first;
    *at++ = second;
    return at;
}

// The work area.

static void _paxVif0Init() {
    paxVu0MpgAddr = 0;
    paxVu0MpgOld = nullptr;
}

static void _paxVif1Init() {
    sceGsSyncPath(0, 0);
    auto *work = static_cast<uint32_t *>(_pxMalloc(kWorkArea));
    if (!work)
        machine::stop("no memory for the frames' packets");
    info = {};
    info.wsize = kHalf;
    info.pWork[0] = info.pCurrent = work;
    info.pWork[1] = work + 4 * kHalf;
    paxVu1MpgAddr = 0;
}

void paxDmaInit() {
    _paxVif0Init();
    _paxVif1Init();
}

void paxDmaRelease() {
    // The transfer has to end before the memory it reads from is freed.
    sceGsSyncPath(0, 0);
    _pxFree(info.pWork[0]);
    info.pWork[0] = nullptr;
}

void paxDmaGetWorkAddress(void **address, uint32_t *size) {
    if (address)
        *address = info.pWork[0];
    if (size)
        *size = info.wsize * 32;
}

bool paxVif1HasRoom(size_t quadwords) {
    const uint32_t *const end = info.pWork[info.dbf] + 4 * info.wsize;
    // The first test matters because a caller may already have written past the end. The negative
    // difference would turn into a huge size_t and look like plenty of room.
    return info.pCurrent <= end && size_t(end - info.pCurrent) >= 4 * quadwords;
}

void paxVif1Room(size_t quadwords) {
    if (!paxVif1HasRoom(quadwords))
        machine::stop("a frame's packets need more than %u quadwords", info.wsize);
}

void *paxVif1ReserveBuffer(size_t quadwords) {
    paxVif1Room(quadwords);
    uint32_t *const at = info.pCurrent;
    info.pCurrent += 4 * quadwords;
    return at;
}

// Tags.

void paxVif1CloseDma() {
    if (!info.pDma)
        return;
    // The tag's own quadword is not counted. The result is ORed in, so the tag must have been
    // written with a count of 0, as paxVif1Dma does.
    const size_t quadwords = (info.pCurrent - info.pDma) / 4 - 1;
    if (quadwords > 0xffff)
        machine::stop("a packet of %zu quadwords is longer than its tag can say", quadwords);
    *info.pDma |= quadwords;
    info.pDma = nullptr;
}

// Writes just the first half of the tag's quadword. The caller has to add two VIF codes, or the
// data after it is misaligned.
void paxVif1DmaN(uint32_t tag, const void *address, uint32_t qwc) {
    paxVif1CloseDma();
    paxVif1Room(kPacketRoom);
    paxVif1Codes(tag | qwc, address32(address));
}

void paxVif1Dma(uint32_t tag, const void *address) {
    paxVif1DmaN(tag, address, 0);
    info.pDma = info.pCurrent - 2;
}

// For callers that write through their own pointer. kPacketRoom is checked beforehand;
// paxVif1CloseUserDma takes over the end pointer and checks again.
void *paxVif1OpenUserDma() {
    paxVif1CloseDma();
    paxVif1Room(kPacketRoom);
    return info.pCurrent;
}

void paxVif1CloseUserDma(void *end) {
    info.pCurrent = static_cast<uint32_t *>(end);
    paxVif1Room(0);
}

// Leaves a jump without a target at the list's end. Anything may be written after it, until
// paxVif1DmaEndJmp points the jump at the current position and the list goes on there.
void paxVif1DmaBeginJmp(_paxVif1List *list) {
    paxVif1DmaN(kDmaNEXT, nullptr, 0);
    list->pLastDma = info.pCurrent - 2;
    paxVif1Codes(kVifNOP, kVifNOP);
}

void paxVif1DmaEndJmp(_paxVif1List *list) {
    list->pLastDma[1] = address32(info.pCurrent);
    list->pLastDma = nullptr;
}

// Lists.

static void use_list(_paxVif1List *list) {
    info.pCurrentList = list;
    info.pCurrentOt = list->pOt;
    info.ot_sft = list->ot_sft;
    info.pWin = list->pWin;
}

// The list begins with an open jump at pBase and holds nothing more until paxVif1StartList or
// paxVif1CurrentList continues it.
void paxVif1ResetList(_paxVif1List *list, int window) {
    list->pBase = info.pCurrent;
    paxVif1DmaBeginJmp(list);
    list->pDma = list->pVif = nullptr;
    list->pGif = nullptr;
    list->pVu1_PRG = nullptr; // The list of a hidden window is never sent, and its program never arrives.
    list->pWin = &paxCrtWin[window];
}

void paxVif1StartList(_paxVif1List *list) {
    paxVif1DmaEndJmp(list);
    use_list(list);
}

void paxVif1CurrentList(_paxVif1List *list) {
    if (list == info.pCurrentList)
        return;
    paxVif1DmaBeginJmp(info.pCurrentList);
    paxVif1DmaEndJmp(list);
    use_list(list);
    // When sent, this list's pieces follow one another, so the program loaded last is the one this
    // list itself loaded, not the one of the list just left.
    info.pVu1_PRG = list->pVu1_PRG;
}

void paxVif1DrawPlane(int window) {
    paxVif1CurrentList(&paxVif1Plane[window]);
}

// Plays the whole of `list` at this point of the chain and returns here, because its open jump is
// pointed at the quadword after this one. The list must therefore have been left with its jump
// open.
void _paxVif1JmpListTop(_paxVif1List *list) {
    paxVif1DmaN(kDmaNEXT, list->pBase, 0);
    paxVif1Codes(kVifNOP, kVifNOP);
    paxVif1DmaEndJmp(list);
}

void paxVif1EndList() {
    paxVif1DmaN(kDmaEND, nullptr, 0);
    paxVif1Codes(kVifNOP, kVifNOP);
}

void paxVif1Wait() {
    sceDmaSync(kDmaVif1);
}

void paxVif1Go() {
    // A frozen display keeps its last picture, which would flicker if it were drawn once more.
    if (paxCrtSys.stat != kDispFrozen)
        sceDmaSend(kDmaVif1, info.pWork[info.dbf]);
}

// A freeze request still flips once and then becomes kDispFrozen. From then on the same half is
// rebuilt each time, and paxVif1Go doesn't send it.
void _paxVif1ChgBuf() {
    if (paxCrtSys.stat != kDispFrozen)
        info.dbf ^= 1;
    if (paxCrtSys.stat == kDispFreeze)
        paxCrtSys.stat = kDispFrozen;
    info.pCurrent = info.pWork[info.dbf];
    info.pDma = info.pVif = nullptr;
    info.pGif = nullptr;
    info.pCurrentList = nullptr;
}

// Ordering tables: bucket k leads to bucket k - 1, and bucket 0 to a spare quadword before it, which leads
// back to the list.

void _paxVif1ClearOT(int ot_bit) {
    _paxVif1List *const list = info.pCurrentList;
    const int buckets = 1 << ot_bit;
    paxVif1DmaBeginJmp(list);
    auto *const spare = static_cast<_paxVif1OT *>(paxVif1ReserveBuffer(buckets + 1));
    for (int k = 1; k <= buckets; ++k)
        spare[k] = {kDmaNEXT, address32(&spare[k - 1]), 0};
    list->pOt = spare + 1;
    list->ot_bit = ot_bit;
    // Depths have 14 bits. With ot_bit = 4 there are 16 buckets and a shift of 10, so z = 5000
    // falls into bucket 4.
    list->ot_sft = 14 - ot_bit;
    info.pCurrentOt = list->pOt;
    info.ot_sft = list->ot_sft;
    paxVif1DmaEndJmp(list);
}

// Bit 32 of the register masks depth writes, hence the inverted flag.
static void write_depth(bool on) {
    uint64_t *at = paxVif1OpenUserGifAD();
    *at++ = paxCrtSys.zbp | uint64_t(paxCrtSys.zpsm) << 24 | uint64_t{!on} << 32;
    *at++ = gs::ZBUF_1;
    paxVif1CloseUserGifAD(at);
}

void _paxVif1DrawOT() {
    const _paxVif1List *const list = info.pCurrentList;
    write_depth(false);
    // The chain enters at the highest bucket, so large z is drawn first and small z over it.
    paxVif1DmaN(kDmaNEXT, &list->pOt[(1 << list->ot_bit) - 1], 0);
    paxVif1Codes(kVifNOP, kVifNOP);
    // Must follow the jump above: pCurrent is now the quadword after it, where the spare tag has
    // to lead back.
    list->pOt[-1] = {kDmaNEXT, address32(info.pCurrent), 0};
    write_depth(true);
}

static int bucket(int z) {
    return std::clamp(z, 0, 0x3fff) >> info.ot_sft;
}

// Puts a single packet at the head of a bucket. If bucket 4 leads to 3, adding A and then B gives
// 4, B, A, 3, so within a bucket the packet added last is drawn first. The NEXT tag sends its own
// data before it jumps.
void paxVif1DmaBeginAddOT(int z) {
    paxVif1DmaBeginJmp(info.pCurrentList);
    uint32_t &link = info.pCurrentOt[bucket(z)].next;
    uint32_t *const tag = info.pCurrent;
    paxVif1Dma(kDmaNEXT, reinterpret_cast<void *>(uintptr_t{link}));
    link = address32(tag);
}

void paxVif1DmaEndAddOT() {
    paxVif1CloseDma();
    paxVif1DmaEndJmp(info.pCurrentList);
}

// The caller may write several tags here, unlike in paxVif1DmaBeginAddOT. The old link waits in
// info.pNextOt, which holds just one, so such chains can't be nested.
static void begin_chain(int bucket) {
    paxVif1DmaBeginJmp(info.pCurrentList);
    uint32_t &link = info.pCurrentOt[bucket].next;
    info.pNextOt = reinterpret_cast<void *>(uintptr_t{link});
    link = address32(info.pCurrent);
}

void paxVif1DmaBeginAddOT2(int z) {
    // Bucket 0 is played last and is left to paxVif1DmaBeginAddOT2forFront.
    begin_chain(std::max(bucket(z), 1));
}

void paxVif1DmaBeginAddOT2forFront() {
    begin_chain(0);
}

void paxVif1DmaEndAddOT2() {
    paxVif1DmaN(kDmaNEXT, info.pNextOt, 0);
    paxVif1Codes(kVifNOP, kVifNOP);
    paxVif1DmaEndJmp(info.pCurrentList);
}

// Packets for the synthesizer.

void paxVif1VifBeginDirectHL() {
    // The code should be the last word of its quadword, so that the data after it starts on a
    // quadword boundary. The division at the end drops the odd word of the code itself.
    info.pVif = info.pCurrent;
    *info.pCurrent++ = kVifDIRECTHL;
}

void paxVif1VifEndDirectHL() {
    *info.pVif |= (info.pCurrent - info.pVif) / 4;
    info.pVif = nullptr;
}

// The tag starts with a count of 0; paxVif1GifEndAD ORs in the number of register writes, one per
// quadword.
void paxVif1GifBeginAD(int eop) {
    info.pGif = reinterpret_cast<uint64_t *>(info.pCurrent);
    paxVif1GifAD(gs::AD, gs::gif_tag(0, eop, gs::kPacked, 1));
}

void paxVif1GifEndAD() {
    *info.pGif |= (info.pCurrent - reinterpret_cast<uint32_t *>(info.pGif)) / 4 - 1;
    info.pGif = nullptr;
}

void paxVif1GifImg(uint32_t size, uint32_t rest) {
    paxVif1GifAD(0, gs::gif_tag(size, size == rest, gs::kImage, 0));
}

// The caller writes pairs of value and register number from the pointer returned. After
// paxVif1CloseUserGifAD the DMA tag is still open and is closed by the next one.
uint64_t *paxVif1OpenUserGifAD() {
    paxVif1Dma(kDmaCNT, nullptr);
    *info.pCurrent++ = kVifNOP;
    paxVif1VifBeginDirectHL();
    paxVif1GifBeginAD(1);
    return reinterpret_cast<uint64_t *>(info.pCurrent);
}

void paxVif1CloseUserGifAD(void *end) {
    info.pCurrent = static_cast<uint32_t *>(end);
    paxVif1GifEndAD();
    paxVif1VifEndDirectHL();
}

// KEPT: an incomplete last quadword doesn't count, and a pixel of an unknown mode counts as a quadword.
int get_dma_size_from_wh(int psm, int w, int h) {
    const int bits = gs::pixel_bits(psm);
    return bits ? w * h * bits / 128 : w * h;
}

void paxVif1LoadImage(uint16_t dbp, uint8_t dpsm, uint16_t dbw, const void *image, int dx, int dy, int w,
                      int h) {
    GsImage to;
    sceGsSetDefLoadImage(&to, dbp, dbw, dpsm, dx, dy, w, h);
    // TRXDIR has to come last, since writing it starts the transfer that the other three describe.
    const uint64_t set_up[][2] = {
        {to.bitbltbuf, gs::BITBLTBUF}, {to.trxpos, gs::TRXPOS}, {to.trxreg, gs::TRXREG}, {0, gs::TRXDIR}};
    uint64_t *at = paxVif1OpenUserGifAD();
    memcpy(at, set_up, sizeof set_up);
    paxVif1CloseUserGifAD(at + 2 * std::size(set_up));

    uint32_t rest = get_dma_size_from_wh(dpsm, w, h);
    // An 8-bit image of 20 x 10 has 200 bytes: the function above gives 12 quadwords, and this
    // makes it 13.
    rest += w * h * gs::pixel_bits(dpsm) % 128 != 0; // the last pixels count here
    auto *from = static_cast<const uint8_t *>(image);
    for (uint32_t part; rest; rest -= part, from += 16 * part) {
        // A GIF tag counts at most 0x7fff quadwords. A 32-bit image of 640 x 448 has 71680, sent
        // as 32767, 32767 and 6146, and the last piece alone ends the packet. The pixels are
        // referenced, not copied, so they must stay in place until they are sent.
        part = std::min(rest, 0x7fffu);
        paxVif1Dma(kDmaCNT, nullptr);
        paxVif1Codes(kVifNOP, kVifDIRECTHL | 1);
        paxVif1GifImg(part, rest);
        paxVif1DmaN(kDmaREF, from, part);
        paxVif1Codes(kVifNOP, kVifDIRECTHL | part);
    }
}

// Vector units.

// Writes tags that upload the instructions from `start` to `end`, 256 with each tag. An odd count is rounded
// up.
static uint32_t *put_program(uint32_t *at, const void *start, const void *end, int *address) {
    for (auto *from = static_cast<const uint8_t *>(start); from < end;) {
        const uint32_t quadwords =
            std::min<size_t>((static_cast<const uint8_t *>(end) - from + 15) / 16, 128);
        // The count field has 8 bits, and 256 instructions are written as 0. A program of 300 goes
        // out as 256 and 44.
        at = put_tag(at, kDmaREF | quadwords, from, kVifNOP,
                     kVifMPG | (2 * quadwords & 0xff) << 16 | *address);
        from += 16 * quadwords;
        *address += 2 * quadwords;
    }
    return at;
}

// A negative address places the program behind the one loaded before. An explicit address moves
// that position too.
int paxVif1LoadMpg(const void *start, const void *end, int address) {
    if (address < 0)
        address = paxVu1MpgAddr;
    paxVu1MpgAddr = address;
    paxVif1CloseUserDma(
        put_program(static_cast<uint32_t *>(paxVif1OpenUserDma()), start, end, &paxVu1MpgAddr));
    return address;
}

// Returns 1 when the caller has to load the program. It is noted as loaded at once, so the upload
// must follow in the same list.
int paxVu1Chk(const void *program) {
    if (program == info.pVu1_PRG)
        return 0;
    info.pVu1_PRG = info.pCurrentList->pVu1_PRG = program;
    return 1;
}

int paxVu0LoadMpg(const void *start, const void *end, int address) {
    alignas(16) static uint32_t chain[16][4];
    if (address < 0)
        address = paxVu0MpgAddr;
    paxVu0MpgAddr = address;
    paxVu0MpgOld = start;
    put_tag(put_program(chain[0], start, end, &paxVu0MpgAddr), kDmaEND, nullptr, kVifNOP, kVifNOP);
    sceDmaSend(kDmaVif0, chain);
    return address;
}

// `unpack` must end with a RET tag, as paxUpkEnd writes it, to come back to the second tag, which
// starts the program. With null the chain begins at that second tag.
void paxVu0RunMpg(int address, const void *unpack) {
    alignas(16) static uint32_t chain[2][4];
    put_tag(chain[0], kDmaCALL, unpack, kVifNOP, kVifNOP);
    put_tag(chain[1], kDmaEND, nullptr, kVifITOP, kVifMSCAL | address);
    sceDmaSend(kDmaVif0, chain[unpack ? 0 : 1]);
}

static uint32_t unpack_code(uint32_t format, int vu_addr, int num) {
    return format | (num & 0xff) << 16 | vu_addr;
}

void paxUpkBegin(_paxUpkPACKET *packet, void *tags, int vu_addr) {
    packet->pDma = static_cast<uint32_t *>(tags);
    packet->vu_addr = vu_addr;
}

// `format` holds the VIF command in its low byte and the bytes per element above it. Five elements
// of 6 bytes make 30, rounded to 32, or 2 quadwords. Each call goes on at the VU address where the
// last one ended.
void paxUpkCode(_paxUpkPACKET *packet, const void *from, int format, int num, int sign) {
    const uint32_t bytes = ((format >> 8) * num + 3) & ~3;
    const uint32_t code = unpack_code((format & 0xff) << 24, packet->vu_addr, num);
    packet->pDma =
        put_tag(packet->pDma, kDmaREF | (bytes + 15) / 16, from, kVifNOP, sign ? code : code | kVifUnsigned);
    packet->vu_addr += num;
}

void paxUpkEnd(_paxUpkPACKET *packet) {
    put_tag(packet->pDma, kDmaRET, nullptr, kVifNOP, kVifNOP);
}

// The data is copied into the chain, so the caller may change it afterwards. With
// paxVif1RefUnpackV4_32 it has to stay until it is sent.
void paxVif1CpyUnpackV4_32(int vu_addr, const void *from, int qwc) {
    paxVif1DmaN(kDmaCNT, nullptr, qwc);
    paxVif1Codes(kVifNOP, unpack_code(kVifV4_32, vu_addr, qwc));
    memcpy(paxVif1ReserveBuffer(qwc), from, 16 * qwc);
}

void paxVif1RefUnpackV4_32(int vu_addr, const void *from, int qwc) {
    paxVif1DmaN(kDmaREF, from, qwc);
    paxVif1Codes(kVifNOP, unpack_code(kVifV4_32, vu_addr, qwc));
}

void paxVif1CpyUnpackV2_16(int vu_addr, const void *from) {
    uint32_t element;
    memcpy(&element, from, sizeof element);
    paxVif1DmaN(kDmaCNT, nullptr, 0);
    // The four bytes of data take the place of the tag's second VIF code, so the whole upload fits
    // into one quadword.
    paxVif1Codes(unpack_code(kVifV2_16, vu_addr, 1), element);
}

void paxVifSetSeek(_paxVifSEEK *seek, void *top, uint32_t size) {
    seek->startAddr = seek->curAddr = static_cast<uint32_t *>(top);
    seek->endAddr = seek->curAddr + size / 4;
    seek->wl = seek->cl = 0;
}

// Points the fields at the current code, then steps over it and its data. It returns 0 when
// nothing follows; the fields then still describe that last code, so a caller should use them
// before testing the result. At least one word must be there, as it is read first.
int paxVifSeek(_paxVifSEEK *seek) {
    const uint32_t code = *seek->curAddr;
    seek->pUnpack = seek->pVCode = seek->curAddr;
    seek->pDat = seek->curAddr + 1;
    // Kept from one call to the next, because the length of a later unpack depends on these two
    // values.
    if ((code & 0x7f000000) == kVifSTCYCL) {
        seek->cl = code & 0xff;
        seek->wl = code >> 8 & 0xff;
    }
    const uint32_t words = 1 + vif_data_words(code, seek->cl, seek->wl);
    if (words >= size_t(seek->endAddr - seek->curAddr))
        return 0;
    seek->curAddr += words;
    return 1;
}
