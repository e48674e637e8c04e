// The pictures of the memory-card dialogs: how the texture set calls them, and where they stand. The dialogs
// and the disc's recipe share this table. A message lies in up to three pieces beside one another.
#pragma once

struct IK_MCTextureINFO_tag {
    char bmpName[12];
    float x, y, z, w, h; // pixels from the top left corner
};

// A message is named by its first piece. The other pieces follow it in the table, and their names begin with
// its name.
enum MC_MESSAGE {
    MSG_SHEET = 0,
    MSG_FORMATTING = 3,
    MSG_LOAD_IT = 6,
    MSG_IS_DAMAGED = 8,
    MSG_NO_SAVE = 10,
    MSG_NOT_LOADED = 12,
    MSG_LOADING = 14,
    MSG_LOADED = 16,
    MSG_SAVE_IT = 18,
    MSG_FORMAT_IT = 20,
    MSG_NOT_SAVED = 23,
    MSG_REPLACE_IT = 25,
    MSG_SAVING = 27,
    MSG_SAVED = 29,
    MSG_NO_CARD = 31,
    MSG_PLAIN_YES = 34,
    MSG_PLAIN_NO = 35,
    MSG_CHOSEN_YES = 36,
    MSG_CHOSEN_NO = 37,
    MSG_NO_ROOM = 38,
    MSG_CHECKING = 41,
    MSG_AUTO_LOADED = 44,
    MSG_LEAVE_IT_IN = 46,
    MSG_NOT_FORMATTED = 52,
    MSG_NEXT = 56,
    MSG_GO_WITHOUT = 58,
    MSG_WITHOUT_SAVING = 61,
    MSG_TO_OPTIONS = 63,
    MSG_WITHOUT_LOADING = 65,
    MSG_AUTO_SAVED = 67,
    MSG_NO_ROOM_LATER = 69,
};

constexpr int kMCTextures = 72;
extern const IK_MCTextureINFO_tag ikstMCTexInfo[kMCTextures];
int mc_pieces(MC_MESSAGE message);
