// The DMA controller: packet chains from memory to the vector units and the synthesizer.
//
// The two vector units' channels also hand over the two VIF codes in each tag. A chain for unit 0 has been
// executed when the call returns; the others run on a thread of their own while the game goes on, one after
// the other, and end when all that they draw is drawn.
#pragma once
#include <cstdint>

enum DmaChannel { kDmaVif0, kDmaVif1, kDmaGif, kDmaChannels };

// Bits 28 to 30 of a tag; the quadword count is in bits 0 to 15, the address in the word that follows.
enum DmaTag : uint32_t {
    kDmaCNT = 0x10000000,  // data follow, then the next tag
    kDmaNEXT = 0x20000000, // data follow, the next tag is at the address
    kDmaREF = 0x30000000,  // data are at the address, the next tag follows
    kDmaCALL = 0x50000000, // as NEXT; RET comes back to behind the data
    kDmaRET = 0x60000000,
    kDmaEND = 0x70000000
};

// Execute the chain that starts at `tag`. Waits first while the channel is busy.
void sceDmaSend(DmaChannel channel, const void *tag);

// Wait until the channel is idle.
void sceDmaSync(DmaChannel channel);
bool dma_busy(DmaChannel channel);

// An interrupt handler for the end of this channel's transfers; null for none.
void dma_at_end(DmaChannel channel, void (*handler)(void *argument), void *argument);
