// The film's bytes come from the disc in parts of 64 KB. The demultiplexer offers each packet to one of the
// callbacks, and a callback without room for it refuses it: that is all that holds back the disc, the decoder
// and the sound from one another.
#include "console/disc.h"
#include "console/soundinput.h"
#include "prg/ima/moo_tgs/moo_work.h"
#include <algorithm>
#include <cstring>

// ---- the disc ----

// The disc finds names whatever their case and slashes are.
static bool find_on_disc(_StrFile *file, const char *name) {
    DiscFile place;
    if (!disc_find(name, &place))
        return false;
    file->fp = {place.sector, place.size, {}, {}};
    return true;
}

static bool open_on_host(_StrFile *file, const char *name) {
    file->fd = std::fopen(name, "rb");
    if (!file->fd)
        return false;
    long size = -1;
    if (std::fseek(file->fd, 0, SEEK_END) == 0)
        size = std::ftell(file->fd);
    if (size < 0 || std::fseek(file->fd, 0, SEEK_SET) != 0) {
        std::fclose(file->fd);
        return false;
    }
    file->size = uint32_t(size);
    return true;
}

bool strFileOpen(_StrFile *file, MOVIE_PARAM *mp) {
    *file = {};
    if (!mp->FP) {
        if (!mp->File[0])
            return false;
        const char *const colon = std::strchr(mp->File, ':');
        if (!colon || std::strncmp(mp->File, "cdrom0:", 7) != 0)
            return open_on_host(file, colon ? colon + 1 : mp->File);
        if (!find_on_disc(file, mp->File))
            return false;
    } else {
        file->fp = *mp->FP;
    }
    file->isOnCD = true;
    file->size = file->fp.size;
    return true;
}

uint32_t strFileRead(_StrFile *file, uint8_t *buffer, uint32_t size) {
    uint32_t n = std::min(size, file->size - file->pos);
    if (file->isOnCD) { // whole sectors; what lies behind the file's end isn't counted
        sceCdDiskReady(0);
        if (!sceCdRead(file->fp.lsn + file->pos / kSector, (n + kSector - 1) / kSector, buffer) ||
            sceCdSync(0))
            return 0; // it is tried again
    } else {
        n = uint32_t(std::fread(buffer, 1, n, file->fd));
        if (!n)
            file->size = file->pos; // it has become shorter
    }
    file->pos += n;
    return n;
}

void strFileClose(_StrFile *file) {
    if (!file->isOnCD)
        std::fclose(file->fd);
}

// ---- the read ring ----

void readBufCreate(_ReadBuf *b) {
    b->put = b->count = 0;
}

uint32_t readBufBeginPut(_ReadBuf *b, uint8_t **ptr) {
    *ptr = b->data + b->put;
    return b->size - b->count;
}

void readBufEndPut(_ReadBuf *b, uint32_t n) {
    b->put = (b->put + n) % b->size;
    b->count += n;
}

uint32_t readBufBeginGet(_ReadBuf *b, uint8_t **ptr) {
    *ptr = b->data + (b->put - b->count + b->size) % b->size;
    return b->count;
}

void readBufEndGet(_ReadBuf *b, uint32_t n) {
    b->count -= n;
}

// ---- packets ----

_Area ringArea(uint8_t *data, uint32_t size, uint32_t pos, uint32_t len) {
    const uint32_t first = std::min(len, size - pos);
    return {{data + pos, data}, {first, len - first}};
}

uint32_t copy2area(const _Area &to, const _Area &from) {
    const uint32_t all = from.len[0] + from.len[1];
    if (all > to.len[0] + to.len[1])
        return 0;
    for (uint32_t done = 0; done < all;) {
        const bool t = done >= to.len[0], f = done >= from.len[0];
        const uint32_t t_at = done - (t ? to.len[0] : 0), f_at = done - (f ? from.len[0] : 0);
        const uint32_t n = std::min(to.len[t] - t_at, from.len[f] - f_at);
        std::memcpy(to.ptr[t] + t_at, from.ptr[f] + f_at, n);
        done += n;
    }
    return all;
}

static _Area packetArea(const sceMpegPacket *packet, void *ring, uint32_t skip) {
    auto *const buffer = static_cast<_ReadBuf *>(ring);
    const uint32_t pos = uint32_t(packet->data - buffer->data) + skip;
    return ringArea(buffer->data, buffer->size, pos % buffer->size, packet->len - skip);
}

int videoCallback(const sceMpegPacket *packet, void *ring) {
    const _Area to = viBufBeginPut(&videoDec.vibuf);
    const uint32_t n = copy2area(to, packetArea(packet, ring, 0));
    if (n)
        viBufPutTs(&videoDec.vibuf, {packet->pts, packet->dts, uint32_t(to.ptr[0] - videoDec.vibuf.data), n});
    viBufEndPut(&videoDec.vibuf, n);
    return n > 0;
}

int pcmCallback(const sceMpegPacket *packet, void *ring) {
    constexpr uint32_t kOwnHeader = 4;
    if (packet->len <= kOwnHeader)
        return 1;                                                // nothing in it
    if (packet->len - kOwnHeader > _AudioDec::size - kSdBlock) { // less than a block can stay there for ever
        std::fprintf(stderr, "film: a packet of %u bytes of sound is left out\n", packet->len);
        return 1;
    }
    const uint32_t n = copy2area(audioDecBeginPut(&audioDec), packetArea(packet, ring, kOwnHeader));
    audioDecEndPut(&audioDec, n);
    return n > 0;
}
