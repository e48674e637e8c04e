// The sound driver: a program of its own on the second processor, which plays the effect banks and the
// streams. The game calls its functions by their codes and sends it messages; the codes stand in sound.cpp,
// in the order of their numbers.
#pragma once
#include <cstdint>

namespace sound {

// Load the driver. Nothing answers before.
void start();

// Call function `code` with `size` bytes. Functions from 0x8000 up answer with 64 bytes.
void call(uint32_t code, const void *data, int size, uint8_t (&reply)[64]);

// Write into the driver's memory: buffers of messages go to the message area whose address it tells.
void transfer(uint32_t to, const void *from, int size);

// The program ends. All that sounds fades out within a second, over the beginning of the next one.
void leave();

} // namespace sound

// This buffer holds messages for the banks' voices, of 7 bytes each.
struct MSInBuffer {
    // The first counts the bytes of the whole record, the second those of the messages.
    uint32_t size, written;
    uint8_t messages[504];
};
static_assert(sizeof(MSInBuffer) == 512);

// Append a message. This is false, and does nothing, when the buffer is full.
bool sceMSIn_PutHsMsg(MSInBuffer *buffer, const uint8_t (&message)[7]);
