// STnnsscc.CUT: where a cut-in stands, how long it stays, and when its face talks and blinks.
#include "disc/effect/kit.h"
#include <cstring>

namespace {

using Commands = std::vector<_MK_EFF_CUT_IN_BUN>;

constexpr uint32_t kFrames = 120; // that it stays

_MK_EFF_CUT_IN_BUN command(uint32_t id, uint32_t value = 0) {
    return {0, id, 0, 0, {value}};
}

// A moving part goes round three pictures: none, which leaves the face's own, then half way, then all the
// way.
void go_round(Commands &part, uint32_t half, uint32_t whole, uint32_t none) {
    for (const uint32_t frames : {half, whole, none})
        part.push_back(command(CUT_NEXT, frames));
}

Commands talking() {
    Commands mouth;
    go_round(mouth, 0, 0, 8);
    mouth.push_back(command(CUT_LOOP));
    go_round(mouth, 2, 3, 2);
    go_round(mouth, 3, 0, 2);
    go_round(mouth, 2, 4, 4);
    mouth.push_back(command(CUT_LOOP_END, 4));
    return mouth;
}

Commands blinking(uint32_t first) {
    Commands eye;
    go_round(eye, 0, 0, first);
    go_round(eye, 1, 2, 55);
    go_round(eye, 1, 2, 1);
    return eye;
}

} // namespace

Bytes make(const std::string &name) {
    _MK_EFF_CUT_IN_BIN_HEADER header{};
    if (std::sscanf(name.c_str(), "ST%2d%2d%2d", &header.stage, &header.scene, &header.cutnum) != 3)
        refuse("%s names no cut-in", name.c_str());
    header.nobj = CUT_PARTS;
    header.dispx = header.cutnum % 2 ? -276 : 110; // speakers take turns at the two sides
    header.dispy = -196;
    header.scale = {.65f, .65f, 0, 0};
    std::ranges::copy(std::array{.01f, .01f, .99f, .01f, .01f, .99f, .99f, .99f}, header.texpos);

    Bytes file(sizeof header);
    const Commands eye = blinking(20 + 7 * uint32_t(header.scene));
    for (Commands part : {Commands{command(CUT_NEXT, kFrames)}, talking(), eye, eye}) {
        part.push_back(command(CUT_END));
        append(file, _MK_BLOCK_HEADER{uint32_t(sizeof(_MK_BLOCK_HEADER) + part.size() * sizeof part[0]), {}});
        for (const _MK_EFF_CUT_IN_BUN &record : part)
            append(file, record);
    }
    header.filesize = uint32_t(file.size());
    std::memcpy(file.data(), &header, sizeof header);
    return file;
}
