#include "prg/ima/mmr/mmr.h"
#include <cstdio>
#include <cstring>
#include <string>

static char ProductName[256];
constexpr int kFiles = 16;
static McEntry FileList[kFiles];

static void rapMMR_FileListInit(McEntry *list, int count) {
    std::memset(list, 0, size_t(count) * sizeof *list);
}

static int clusters(int size) {
    return (size + 1023) / 1024;
}

int mmrInitializeRapper(const char *product) {
    std::snprintf(ProductName, sizeof ProductName, "%s", product);
    card_format_removes(ProductName);
    mmrInitialize();
    return 1;
}

int mmrCardCheck(int port, int slot, int *Insert, int *Formatted) {
    if (port < 0 || port > 2 || slot < 0 || slot > 4 || !Insert || !Formatted)
        return 0;
    const int first = mmrGetCardType(port, slot);
    const bool swapped = first == MMR_SWAPPED || first == MMR_UNFORMATTED;
    if ((swapped ? mmrGetCardType(port, slot) : first) != 2) {
        *Insert = 0;
        *Formatted = first == MMR_SWAPPED;
        return first;
    }
    *Insert = 1;
    int format = 0;
    for (int i = 0; i < 4 && format != 4 && format != MMR_SWAPPED; i++)
        format = mmrGetCardFormat(port, slot);
    *Formatted = format == 4 || format == MMR_SWAPPED;
    return 1;
}

// Returns 1 when the file is listed with this size, and also when there is no name to look for.
static int FilePropertyCheck(const char *name, int size) {
    if (!*name)
        return 1;
    for (const McEntry &file : FileList)
        if (std::strcmp(file.EntryName, name) == 0 && file.FileSizeByte == uint32_t(size))
            return 1;
    return 0;
}

// Lists the files that match. Returns 1 when there are any.
static int list_save(int port, int slot, const char *match) {
    rapMMR_FileListInit(FileList, kFiles);
    const int count = mmrGetEntryList(port, slot, match, 0, kFiles, FileList);
    return count > 0 ? 1 : count < 0 ? count : MMR_NO_ENTRY;
}

int mmrFileExist(int port, int slot, int size) {
    if (const int code = mmrChangeDirectory(port, slot, ("/" + std::string(ProductName) + "/").c_str()))
        return code;
    const int code = list_save(port, slot, ProductName);
    return code != 1 ? code : FilePropertyCheck(ProductName, size) ? 1 : MMR_DAMAGED;
}

int mmrFreeArea(int port, int slot, const MMR_SAVE_INFO *info, int DataSize) {
    const auto &icons = info->SaveIcons;
    int need = 1 + clusters(icons.Browse.Size) + clusters(DataSize), files = 2;
    for (const MMR_ICON_FILE *icon : {&icons.Copy, &icons.Delete})
        if (icon->Size > 0) {
            need += clusters(icon->Size);
            files++;
        }
    need += (files + 2) / 2;
    return mmrGetCardFree(port, slot) >= need + 2;
}

int mmrCardFormat(int port, int slot) {
    const int code = mmrFormat(port, slot);
    return code ? code : 1;
}

// Returns 1 when the save's description is complete enough to be written. Every icon then has a name in it.
static int SystemPropertyCheck(MMR_SAVE_INFO *info) {
    const auto missing = [](const MMR_ICON_FILE &icon) {
        return !icon.Data || icon.Size <= 0 || !icon.Filename[0];
    };
    if (!info || !info->IconSys || missing(info->SaveIcons.Browse))
        return 0;
    auto &[Browse, Copy, Delete] = info->SaveIcons;
    std::memcpy(info->IconSys->FnameView, Browse.Filename, sizeof Browse.Filename);
    if (missing(Copy)) {
        Copy.Filename[0] = 0;
        std::memcpy(info->IconSys->FnameCopy, Browse.Filename, sizeof Browse.Filename);
    }
    if (missing(Delete)) {
        Delete.Filename[0] = 0;
        std::memcpy(info->IconSys->FnameDel, Browse.Filename, sizeof Browse.Filename);
    }
    return 1;
}

static int CreateNewFile(int port, int slot, const char *name, const void *data, int size) {
    const int fd = mmrOpenFile(port, slot, name, MMR_CREATE);
    if (fd < 0)
        return fd;
    int written = size;
    const int code = mmrWriteFile(fd, data, &written);
    const int closed = mmrCloseFile(fd);
    return code ? code : written < size ? MMR_DAMAGED : closed ? closed : 1;
}

// Creates a file, unless it is already listed with this size.
static int CreateMissingFile(int port, int slot, const char *name, const void *data, int size) {
    return FilePropertyCheck(name, size) ? 1 : CreateNewFile(port, slot, name, data, size);
}

static int enter_save(int port, int slot) {
    const std::string directory = "/" + std::string(ProductName);
    int code = mmrChangeDirectory(port, slot, directory.c_str());
    if (code == MMR_NO_ENTRY) {
        code = mmrMakeDirectory(port, slot, directory.c_str());
        if (!code)
            code = mmrChangeDirectory(port, slot, directory.c_str());
    }
    return code;
}

int mmrSaveData(int port, int slot, MMR_SAVE_INFO *info, const void *data, int size) {
    if (!SystemPropertyCheck(info))
        return 0;
    if (const int code = enter_save(port, slot))
        return code;

    rapMMR_FileListInit(FileList, kFiles);
    for (int count = 0;;) {
        count = mmrGetEntryList(port, slot, "*", count, kFiles, FileList);
        if (count < 0)
            return count;
        if (count < kFiles)
            break;
    }

    const MMR_ICON_SYS &names = *info->IconSys;
    const auto &[Browse, Copy, Delete] = info->SaveIcons;
    const auto differ = [](const char *a, const char *b) { return std::strcmp(a, b) != 0; };
    int code = CreateMissingFile(port, slot, "icon.sys", &names, sizeof names);
    if (code == 1)
        code = CreateNewFile(port, slot, ProductName, data, size);
    if (code != 1)
        return code;
    // The save is safe now, whatever becomes of its icons. The next one writes those that are missing.
    CreateMissingFile(port, slot, names.FnameView, Browse.Data, Browse.Size);
    if (differ(names.FnameCopy, names.FnameView))
        CreateMissingFile(port, slot, names.FnameCopy, Copy.Data, Copy.Size);
    if (differ(names.FnameDel, names.FnameView) && differ(names.FnameDel, names.FnameCopy))
        CreateMissingFile(port, slot, names.FnameDel, Delete.Data, Delete.Size);
    return 1;
}

int mmrLoadData(int port, int slot, void *data, int size) {
    const std::string path = "/" + std::string(ProductName) + "/" + ProductName;
    const int found = list_save(port, slot, path.c_str());
    if (found != 1)
        return found;
    if (!FilePropertyCheck(ProductName, size))
        return MMR_DAMAGED;
    const int fd = mmrOpenFile(port, slot, path.c_str(), MMR_READ);
    if (fd < 0)
        return fd;
    int read = size;
    const int code = mmrReadFile(fd, data, &read);
    const int closed = mmrCloseFile(fd);
    return code ? code : read < size ? MMR_DAMAGED : closed ? closed : 1;
}
