// The sound layer's tables on the disc, which the recipes write.
#pragma once
#include <cstdint>

struct IK_SEDATAINFO_tag {
    int32_t key;      // note in the bank; 0: the effect doesn't exist
    int32_t loopFlag; // 1: sounds until it is stopped
    int32_t baseVol;  // added to the volume that the distance gives
    int32_t clip;     // heard up to this distance
    int32_t priority;
};

struct IK_SEDATAFORMAT_tag {
    int32_t data_num;
    IK_SEDATAINFO_tag data[128];
    uint8_t pad[2048]; // whole sectors are read
};

struct IK_STREAM_DATA_tag {
    int32_t priority; // smaller is more important
    int32_t waitTime; // how long a request may wait, in tenths of a second; 0: not behind a busy player
    int32_t channel;  // 1 mono, 2 stereo, 0 not playable
    char id[12];
};

struct IK_STREAM_EEFILE_tag {
    int32_t streamNum;
    IK_STREAM_DATA_tag streamData[1024];
    uint8_t pad[2048];
};
