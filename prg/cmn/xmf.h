// The second format of models. Load lists make it ready; nothing draws it.
//
// Offsets count bytes from the start of the file and become addresses when it is mapped.
#pragma once
#include <cstdint>

constexpr uint32_t kXmfId = 0x39464D58; // "XMF9"

struct XMF_HEADER {
    uint32_t id;
    uint32_t flg; // 1: mapped
    uint32_t crd_tbl_top, crd_total;
    uint32_t obj_tbl_top, obj_total;
    uint32_t pad[2];
};

struct XMF_OBJECT_TABLE {
    uint32_t cmd_tbl_top, cmd_total;
    uint32_t bind_crd_no;
    uint16_t type, mpg_no;
};

// Data of kind 4 are a GIF tag and its A+D quadwords. Two of them can name a texture in place of a register:
// up to 31 characters and a 0, and 0xFF as the last byte.
struct XMF_COMMAND_TABLE {
    uint32_t id;
    uint32_t data_addr, data_size;
    uint32_t param;
};
static_assert(sizeof(XMF_HEADER) == 32 && sizeof(XMF_OBJECT_TABLE) == 16 && sizeof(XMF_COMMAND_TABLE) == 16);

// Maps the file in place. Returns 0 when it is mapped, now or before, and -1 when it isn't such a file. An
// offset outside the file ends the program.
int XsMapXmf(uint32_t addr);
