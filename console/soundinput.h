// The sound processor past its driver: the master volumes, and an input that plays a buffer over and over.
// The sound of films comes in there.
//
// The buffer lies in the second processor's memory and has blocks of 1 KB: 256 samples for the left, then 256
// for the right, 48,000 a second.
#pragma once
#include <cstdint>

constexpr uint32_t kSdBuffer = 0x20000, kSdBufferSize = 24 << 10, kSdBlock = 1024;

enum SdCommand : uint16_t {
    kSdSetParam = 0x8010,        // It takes an SdParam and a value.
    kSdBlockTrans = 0x80e0,      // It takes an SdTransfer, and the address of the first block.
    kSdBlockTransStatus = 0x8100 //
};
enum SdParam : uint16_t { // These are core 0's. The driver's voices and streams are on core 1, at one more.
    kSdMasterLeft = 0x0980,
    kSdMasterRight = 0x0a80,
    kSdInputLeft = 0x0f80, // Only core 0 has an input.
    kSdInputRight = 0x1080
};
constexpr uint32_t kSdMaster = 0x3fff, kSdInput = 0x7fff; // These are the full volumes.
enum SdTransfer : uint8_t { kSdStop = 2, kSdLoop = 0x13 };

// The last two answer with the address of the block that will be read next: those before it may be written.
uint32_t sceSdRemote(SdCommand command, uint32_t first = 0, uint32_t second = 0);

void sd_write(uint32_t to, const void *from, uint32_t size);

namespace sound {
// In every vertical blank the mixer passes its samples, from the frame `at` on, through the processor. Frame
// 0 was heard at vertical blank 0.
void process(float (*frames)[2], uint64_t at, uint32_t tick);
} // namespace sound
