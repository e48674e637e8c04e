// The vector units' interfaces: codes that unpack data into vector memory, load and start microprograms, and
// hand packets on to the GIF.
#pragma once
#include <cstddef>
#include <cstdint>

// A code has its command in bits 24 to 31, a count in 16 to 23, and an immediate value in 0 to 15.
enum VifCode : uint32_t {
    kVifNOP = 0,
    kVifSTCYCL = 0x01000000,
    kVifOFFSET = 0x02000000,
    kVifBASE = 0x03000000,
    kVifITOP = 0x04000000,
    kVifSTMOD = 0x05000000,
    kVifMSKPATH3 = 0x06000000,
    kVifMARK = 0x07000000,
    kVifFLUSHE = 0x10000000,
    kVifFLUSH = 0x11000000,
    kVifFLUSHA = 0x13000000,
    kVifMSCAL = 0x14000000,
    kVifMSCALF = 0x15000000,
    kVifMSCNT = 0x17000000,
    kVifSTMASK = 0x20000000,
    kVifSTROW = 0x30000000,
    kVifSTCOL = 0x31000000,
    kVifMPG = 0x4a000000,
    kVifDIRECT = 0x50000000,
    kVifDIRECTHL = 0x51000000,
    kVifUNPACK = 0x60000000, // This and the formats below are or'ed with count << 16 | address.
    kVifS_8 = 0x62000000,
    kVifV2_32 = 0x64000000,
    kVifV2_16 = 0x65000000,
    kVifV3_32 = 0x68000000,
    kVifV3_16 = 0x69000000,
    kVifV4_32 = 0x6c000000,
    kVifV4_8 = 0x6e000000,
    kVifUnsigned = 0x4000
};

// This counts the words of data behind a code, which depend on the last STCYCL. An unknown code has none.
uint32_t vif_data_words(uint32_t code, uint32_t cl, uint32_t wl);

// The DMA controller hands unit 0 or 1 its next words, and tells it of the end of a chain.
// Until that has returned, the words have to stay where they are.
void vif_take(int unit, const void *words, size_t count);
void vif_end(int unit);
// While it is blind, unit 1 runs no programs and the synthesizer draws nothing. Images are still transferred.
void vif_blind(bool blind);
