#include "prg/tl/tik_tex.h"

const IK_TextureINFO_tag ikstTexInfo[kTitleTextures] = {
    // The title's ground, from the top down: 0 to 3, 6, 25 to 28.
    {"sa_title29", 0, 0, 0, 128, 64},
    {"sa_title29b", 128, 0, 0, 128, 64},
    {"sa_title29c", 256, 0, 0, 128, 64},
    {"sa_title29d", 384, 0, 0, 128, 64},
    {},
    {},
    {"sa_title30", 0, 64, 0, 512, 256},
    {},
    {},
    {},
    {},
    // 11, 12: the word mark.
    {"sa_title32", 0, 32, -50, 256, 128},
    {"sa_title32b", 256, 32, -50, 256, 128},
    {},
    {},
    // 15, 16: the prompt.
    {"sa_title34", 128, 384, -50, 128, 32},
    {"sa_title34b", 256, 384, -50, 128, 32},
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    {"sa_title40", 0, 320, 0, 128, 128},
    {"sa_title40b", 128, 320, 0, 128, 128},
    {"sa_title40c", 256, 320, 0, 128, 128},
    {"sa_title40d", 384, 320, 0, 128, 128},
    // 29 to 32: the notice line on black, while only the word mark stands there.
    {"sa_title42", 0, 416, 0, 128, 32},
    {"sa_title42b", 128, 416, 0, 128, 32},
    {"sa_title42c", 256, 416, 0, 128, 32},
    {"sa_title42d", 384, 416, 0, 128, 32},
    // 33: the word mark on black.
    {"sa_title44", 0, 32, 50, 512, 256},
    {},
    {},
};
