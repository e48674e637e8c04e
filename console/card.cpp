#include "console/card.h"
#include "console/machine.h"
#include "console/panel.h"
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fnmatch.h>
#include <string>
#include <sys/file.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

namespace {

constexpr int kMemoryCard = 2, kClusters = 8000, kCluster = 1024;

struct State {
    McCommand command = kMcNone; // sceMcSync() will tell about this request.
    int result = 0;
    uint32_t seen = 0; // This was the panel's card at the last look, or is 0 before the first.
    fs::path directory = "/";
    std::vector<McEntry> list; // These entries have not been asked for yet.
};
State state;

struct OpenFile {
    int mode; // It is 0 while no file is open.
    std::FILE *reading;
    fs::path path;
    std::string written;
    bool spoilt;   // A write has failed, so the old file stays.
    uint32_t card; // It was opened on this one of the panel's cards.
};
OpenFile file;
std::string format_removes;
int reason; // why the request fails, as `errno` has it

// A card answers at once: the request is done when it is taken, though the game has yet to wait for its end.
template <class F> int request(McCommand command, F work) {
    if (state.command != kMcNone)
        return 1;
    state.command = command;
    reason = 0;
    state.result = work();
    machine::panel().card_fault = uint32_t(reason);
    return 0;
}

CardKind card(int port, int slot) {
    const Panel &panel = machine::panel();
    return port == 0 && slot == 0 && panel.card[0] ? card_kind(panel) : kNoCard;
}

// A card that was put in after the last look may be anybody's.
bool is_unseen() {
    return machine::panel().card_in_slot != state.seen;
}

// This is 0 when there are files to work with.
int fault(int port, int slot) {
    const CardKind kind = card(port, slot);
    return kind == kNoCard || is_unseen() ? kMcFailed : kind == kUnformattedCard ? kMcUnformatted : 0;
}

// The dialogs look at the card in every frame, so a fault that stands is told once.
int give_up(const char *verb, int why) {
    const Panel &panel = machine::panel();
    reason = why;
    if (panel.card_fault != uint32_t(reason))
        std::fprintf(stderr, "the memory card %s can't be %s: %s\n", card_folder(panel).c_str(), verb,
                     std::strerror(reason));
    return reason == ENOSPC || reason == EDQUOT ? kMcFull : kMcFailed;
}

// What isn't there is no fault of the card.
bool is_fault(const std::error_code &error) {
    return error && error != std::errc::no_such_file_or_directory && error != std::errc::not_a_directory;
}

// A name on the card leads into the folder, and never out of it.
fs::path place(const char *name) {
    return card_folder(machine::panel()) / (state.directory / name).lexically_normal().relative_path();
}

uintmax_t size_of(const fs::path &path) {
    std::error_code error;
    const uintmax_t size = fs::file_size(path, error);
    return error ? 0 : size;
}

int open_directory(const fs::path &path) {
    return open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

// Tells whether the folder, and the game's directory in it, can be looked into. They may have yet to be made.
bool readable() {
    const fs::path folder = card_folder(machine::panel());
    std::error_code error;
    for (const fs::path &path : {folder, folder / format_removes})
        if (fs::directory_iterator(path, error); is_fault(error)) {
            give_up("read", error.value());
            return false;
        }
    return true;
}

// A card never has more room than the disk that its folder is on, or will be on.
int free_clusters() {
    std::error_code error;
    fs::path folder = card_folder(machine::panel());
    while (!fs::exists(folder, error) && folder.has_relative_path())
        folder = folder.parent_path();
    const fs::space_info space = fs::space(folder, error);
    return error ? kClusters : int(std::min<uintmax_t>(kClusters, space.available / kCluster));
}

// Bring names in a directory to the disk, where its file system can.
bool flush(int directory) {
    return fsync(directory) == 0 || errno == EINVAL;
}

bool write_all(int to, const std::string &bytes) {
    for (size_t at = 0; at < bytes.size();) {
        const ssize_t count = write(to, bytes.data() + at, bytes.size() - at);
        if (count <= 0)
            return false;
        at += size_t(count);
    }
    return fsync(to) == 0;
}

// Another console may have the same card, and is done with it in a moment. Whoever holds the lock for longer
// doesn't save. A disk without locks is no fault.
bool lock(int directory) {
    for (int tries = 0; flock(directory, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++tries) {
        if (tries == 100) {
            errno = EBUSY;
            return false;
        }
        usleep(10'000);
    }
    return true;
}

// A player may keep a save elsewhere and have a link to it on the card. The link stays, even while it leads
// nowhere.
fs::path follow_links(fs::path path) {
    std::error_code error;
    for (int links = 0; links < 8 && fs::is_symlink(path, error); ++links)
        path = path.parent_path() / fs::read_symlink(path, error);
    return path;
}

// The new file is written beside the old one, brought to the disk, and then takes its place: whatever happens
// on the way, one of the two is there. What a killed program leaves behind isn't listed, and is overwritten
// the next time.
int replace_file(const fs::path &named, const std::string &bytes) {
    const fs::path path = follow_links(named);
    const std::string name = path.filename(), beside = "." + name + ".new";
    const int directory = open_directory(path.parent_path());
    if (directory < 0)
        return give_up("written", errno);
    const int to = lock(directory)
                       ? openat(directory, beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)
                       : -1;
    const bool written = to >= 0 && write_all(to, bytes);
    int result = 0;
    if ((to >= 0 && close(to) != 0) || !written ||
        renameat(directory, beside.c_str(), directory, name.c_str()) != 0 || !flush(directory)) {
        result = give_up("written", errno);
        if (to >= 0)
            unlinkat(directory, beside.c_str(), 0);
    }
    close(directory);
    return result;
}

std::vector<McEntry> files(const fs::path &pattern, std::error_code &error) {
    std::vector<McEntry> list;
    for (fs::directory_iterator at(pattern.parent_path(), error), end; !error && at != end;
         at.increment(error)) {
        McEntry entry = {};
        const std::string name = at->path().filename();
        std::error_code gone;
        if (!at->is_regular_file(gone) || name.size() >= sizeof entry.EntryName ||
            fnmatch(pattern.filename().c_str(), name.c_str(), FNM_PERIOD) != 0)
            continue;
        std::strcpy(entry.EntryName, name.c_str());
        entry.FileSizeByte = uint32_t(std::min<uintmax_t>(size_of(at->path()), UINT32_MAX));
        list.push_back(entry);
    }
    std::sort(list.begin(), list.end(),
              [](const McEntry &a, const McEntry &b) { return std::strcmp(a.EntryName, b.EntryName) < 0; });
    return list;
}

int open_file(const fs::path &path, int mode) {
    std::error_code error;
    if (mode & kMcCreate) // A card has its root from the start.
        fs::create_directories(card_folder(machine::panel()), error);
    if (!fs::exists(mode & kMcCreate ? path.parent_path() : path, error))
        return is_fault(error) ? give_up("read", error.value()) : kMcNoEntry;
    if (file.mode)
        return kMcFailed;
    std::FILE *reading = nullptr;
    if (!(mode & kMcForWriting) && !(reading = std::fopen(path.c_str(), "rbe")))
        return give_up("read", errno);
    file = {mode, reading, path, {}, false, state.seen};
    return 0;
}

int close_file(bool keep) {
    const OpenFile closed = std::exchange(file, {});
    if (closed.reading)
        std::fclose(closed.reading);
    else if (keep)
        return replace_file(closed.path, closed.written);
    return keep ? 0 : kMcFailed;
}

} // namespace

int sceMcInit() {
    close_file(false);
    state = {};
    return 0;
}

int sceMcSync(int, int *command, int *result) {
    if (state.command == kMcNone)
        return -1;
    *command = std::exchange(state.command, kMcNone);
    *result = state.result;
    return 1;
}

int sceMcGetInfo(int port, int slot, int *type, int *free, int *format) {
    return request(kMcGetInfo, [=]() -> int {
        const uint32_t now = machine::panel().card_in_slot, before = std::exchange(state.seen, now);
        // A folder that can't be read is tried again at every look, so the card is there once it can be.
        const CardKind slotted = card(port, slot),
                       kind = slotted != kNoCard && readable() ? slotted : kNoCard;
        *type = kind == kNoCard ? 0 : kMemoryCard;
        *free = kind == kGoodCard ? free_clusters() : 0;
        *format = kind == kGoodCard || kind == kFullCard;
        if (kind == kNoCard || now == before || before == 0)
            return 0;
        return *format ? kMcSwapped : kMcUnformatted;
    });
}

int sceMcFormat(int port, int slot) {
    return request(kMcFormat, [=]() -> int {
        const fs::path folder = card_folder(machine::panel());
        if (card(port, slot) == kNoCard || is_unseen())
            return kMcFailed;
        std::error_code error;
        if (!format_removes.empty())
            fs::remove_all(folder / format_removes, error);
        if (!error)
            fs::create_directories(folder, error);
        if (error)
            return give_up("formatted", error.value());
        machine::panel().card_formatted = state.seen;
        return 0;
    });
}

int sceMcChdir(int port, int slot, const char *name, char *old) {
    return request(kMcChdir, [=]() -> int {
        if (const int wrong = fault(port, slot))
            return wrong;
        std::error_code error;
        if (!fs::is_directory(place(name), error))
            return is_fault(error) ? give_up("read", error.value()) : kMcNoEntry;
        if (old)
            std::snprintf(old, kMcPath, "%s", state.directory.c_str());
        state.directory = (state.directory / name).lexically_normal();
        return 0;
    });
}

int sceMcMkdir(int port, int slot, const char *name) {
    return request(kMcMkdir, [=]() -> int {
        if (const int wrong = fault(port, slot))
            return wrong;
        if (card(port, slot) == kFullCard)
            return kMcFull;
        std::error_code error;
        fs::create_directories(place(name), error);
        const int above = open_directory(place(name).parent_path());
        const bool done = !error && above >= 0 && flush(above);
        const int why = error ? error.value() : errno;
        close(above);
        return done ? 0 : give_up("written", why);
    });
}

int sceMcOpen(int port, int slot, const char *name, int mode) {
    return request(kMcOpen, [=] {
        const int wrong = fault(port, slot);
        return wrong ? wrong : open_file(place(name), mode);
    });
}

int sceMcClose(int fd) {
    return request(kMcClose, [=]() -> int {
        if (fd != 0 || !file.mode)
            return kMcFailed;
        return close_file(!file.spoilt && !fault(0, 0) && file.card == machine::panel().card_in_slot);
    });
}

int sceMcRead(int fd, void *buffer, int size) {
    return request(kMcRead, [=]() -> int {
        if (fd != 0 || !file.reading || fault(0, 0))
            return kMcFailed;
        const size_t count = std::fread(buffer, 1, size_t(size), file.reading);
        return std::ferror(file.reading) ? kMcFailed : int(count);
    });
}

int sceMcWrite(int fd, const void *buffer, int size) {
    return request(kMcWrite, [=]() -> int {
        if (fd != 0 || !(file.mode & kMcForWriting))
            return kMcFailed;
        const auto clusters = [](uintmax_t bytes) { return (bytes + kCluster - 1) / kCluster; };
        const bool full =
            card(0, 0) == kFullCard && clusters(file.written.size() + size) > clusters(size_of(file.path));
        file.spoilt = file.spoilt || full || fault(0, 0);
        if (file.spoilt)
            return full ? kMcFull : kMcFailed;
        file.written.append(static_cast<const char *>(buffer), size_t(size));
        return size;
    });
}

int sceMcGetDir(int port, int slot, const char *name, unsigned mode, int max, McEntry *table) {
    return request(kMcGetDir, [=] {
        if (const int wrong = fault(port, slot))
            return wrong;
        std::error_code error;
        if (mode == 0)
            state.list = files(place(name), error);
        if (is_fault(error))
            return give_up("read", error.value());
        const int count = std::min(max, int(state.list.size()));
        std::copy_n(state.list.begin(), count, table);
        state.list.erase(state.list.begin(), state.list.begin() + count);
        return count;
    });
}

void card_format_removes(const char *directory) {
    format_removes = directory;
}
