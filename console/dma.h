// The DMA controller: packet chains from memory to the vector units and the synthesizer.
//
// The two vector units' channels also hand over the two VIF codes in each tag. A chain for unit 0 has been
// executed when the call returns; the others run on a thread of their own while the game goes on, one after
// the other, and end when all that they draw is drawn.
#pragma once
#include <cstdint>

enum DmaChannel { kDmaVif0, kDmaVif1, kDmaGif, kDmaChannels };

// These are bits 28 to 30 of a tag. Bits 0 to 15 count its quadwords, and the next word is its address.
enum DmaTag : uint32_t {
    kDmaCNT = 0x10000000,  // The data follow, and then the next tag.
    kDmaNEXT = 0x20000000, // The data follow, and the next tag is at the address.
    kDmaREF = 0x30000000,  // The data are at the address, and the next tag follows.
    kDmaCALL = 0x50000000, // This is like NEXT, but RET comes back to behind the data.
    kDmaRET = 0x60000000,
    kDmaEND = 0x70000000
};

// Execute the chain that starts at `tag`, once the channel is idle.
void sceDmaSend(DmaChannel channel, const void *tag);

// Wait until the channel is idle.
void sceDmaSync(DmaChannel channel);
bool dma_busy(DmaChannel channel);

// Set an interrupt handler for the end of this channel's transfers, or none with null.
void dma_at_end(DmaChannel channel, void (*handler)(void *argument), void *argument);
