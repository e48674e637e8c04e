#include "console/soundinput.h"
#include "console/machine.h"
#include "console/soundmix.h"
#include <cstring>
#include <mutex>

namespace {

constexpr uint32_t kBlocks = kSdBufferSize / kSdBlock, kBlockFrames = kSdBlock / 4;

std::mutex lock; // The clock may have a thread of its own.

int16_t buffer[kBlocks][2][kBlockFrames];

// Volumes go by core and side. The mix goes from one to the other in the course of a vertical blank.
float master[2][2] = {{1, 1}, {1, 1}}, wanted_master[2][2] = {{1, 1}, {1, 1}};
float input[2], wanted_input[2];

enum { OFF, ENDING, ON } state; // A transfer that was stopped fades out in one more vertical blank.
uint32_t first_block;
uint64_t start, now; // It began to be heard at the first frame; the second is the last blank's.

uint32_t next_block() {
    return (first_block + uint32_t((now - start) / kBlockFrames) + 1) % kBlocks;
}

void set(uint32_t which, uint32_t value) {
    const auto volume = [=](uint32_t all) { return float(int16_t(value)) / float(all); };
    switch (which) {
    case kSdMasterLeft:
    case kSdMasterLeft + 1:
        wanted_master[which & 1][0] = volume(kSdMaster);
        break;
    case kSdMasterRight:
    case kSdMasterRight + 1:
        wanted_master[which & 1][1] = volume(kSdMaster);
        break;
    case kSdInputLeft:
        wanted_input[0] = volume(kSdInput);
        break;
    case kSdInputRight:
        wanted_input[1] = volume(kSdInput);
        break;
    default:
        machine::stop("the sound processor has no parameter %04x", which);
    }
}

} // namespace

uint32_t sceSdRemote(SdCommand command, uint32_t what, uint32_t value) {
    const std::lock_guard held(lock);
    if (command == kSdSetParam) {
        set(what, value);
        return 0;
    }
    const uint32_t next = next_block();
    if (command == kSdBlockTrans && what == kSdLoop) {
        state = ON;
        first_block = (value - kSdBuffer) / kSdBlock % kBlocks;
        start = now;
    } else if (command == kSdBlockTrans && state == ON) {
        state = ENDING;
    }
    return kSdBuffer + next * kSdBlock;
}

void sd_write(uint32_t to, const void *from, uint32_t size) {
    const std::lock_guard held(lock);
    if (to < kSdBuffer || to - kSdBuffer > kSdBufferSize || size > kSdBufferSize - (to - kSdBuffer))
        machine::stop("%u bytes for the sound processor's buffer at %08x", size, to);
    std::memcpy(reinterpret_cast<uint8_t *>(buffer) + (to - kSdBuffer), from, size);
}

void sound::process(Frame *frames, uint64_t at, uint32_t tick) {
    const std::lock_guard held(lock);
    now = uint64_t{tick} * kFrames;
    for (int side = 0; side < 2; ++side) {
        const float step = (wanted_master[1][side] - master[1][side]) / kFrames;
        for (int i = 0; i < kFrames; ++i)
            frames[i][side] *= master[1][side] + step * float(i);
        const float film = input[side] * master[0][side],
                    film_wanted = state == ON ? wanted_input[side] * wanted_master[0][side] : 0,
                    film_step = (film_wanted - film) / kFrames;
        for (int i = 0; i < kFrames && state != OFF; ++i) {
            const uint64_t frame = at - start + uint64_t(i);
            const int16_t *block = buffer[(first_block + frame / kBlockFrames) % kBlocks][side];
            frames[i][side] += block[frame % kBlockFrames] * (film + film_step * float(i));
        }
        master[0][side] = wanted_master[0][side];
        master[1][side] = wanted_master[1][side];
        input[side] = wanted_input[side];
    }
    if (state == ENDING)
        state = OFF;
}
