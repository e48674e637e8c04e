// The tables that the game reads of the sounds, and the one that it hands to the driver.
#include "console/soundfiles.h"
#include "disc/make/recipe.h"
#include "disc/sound/effects.h"
#include "disc/sound/lines.h"
#include "prg/cmn/cik_sdfile.h"
#include <algorithm>
#include <cstdio>
#include <cstring>

// Whole sectors, without the room that the game's records have at their end.
template <class T> static Bytes bytes_of(const T &record) {
    Bytes bytes(sizeof record / 2048 * 2048);
    std::memcpy(bytes.data(), &record, bytes.size());
    return bytes;
}

// The table of effects is the same for every stage; only the banks differ.
static Bytes effects() {
    static IK_SEDATAFORMAT_tag table;
    for (int i = 0; i < kEffectCount; ++i) {
        const Effect &e = kEffects[i];
        table.data_num = std::max(table.data_num, e.number + 1);
        const int most = loudest(e);
        table.data[e.number] = {e.number + 1, e.loop, e.volume + most - kFullVolume,
                                e.clip * kFullVolume / most, e.priority};
    }
    return bytes_of(table);
}

static Bytes streams() {
    constexpr int kFirstMusic = 78, kLastMusic = 107, kFirstScene = 495, kLastScene = 530;
    static IK_STREAM_EEFILE_tag table;
    table.streamNum = SoundFiles::kStreams;
    const auto set = [](int stream, int priority, int wait, int channel) {
        IK_STREAM_DATA_tag &data = table.streamData[stream];
        data = {priority, wait, channel, {}};
        std::snprintf(data.id, sizeof data.id, "S%04d", stream);
    };
    for (int i = 0; i < kLineCount; ++i)
        set(kLines[i].stream, kLines[i].priority, kLines[i].wait, 1);
    for (int stream = kFirstScene; stream <= kLastScene; ++stream)
        set(stream, 2, 60, 1);
    for (int stream = kFirstMusic; stream <= kLastMusic; ++stream)
        set(stream, 50, 30, 2);
    return bytes_of(table);
}

Bytes make(const std::string &name) {
    if (name == "VCINFO00.IK")
        return streams();
    if (name == "VCSCTR00.IK") // `image` knows where everything is, and fills it in
        return Bytes(sizeof(SoundFiles));
    return effects();
}
