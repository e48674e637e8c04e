#include "disc/film/reel.h"
#include "console/filmfile.h"
#include <algorithm>
#include <cmath>
#include <cstring>
extern "C" {
#include <libavcodec/avcodec.h>
#include <libswscale/swscale.h>
}

// ---- pictures ----

Reel::Reel(int width, int height, Encoding encoding) {
    av_log_set_level(AV_LOG_ERROR);
    encoder = avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_MPEG2VIDEO));
    encoder->width = width;
    encoder->height = height;
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->time_base = {1, kFilmRate};
    encoder->gop_size = encoding.group;
    encoder->max_b_frames = 2;
    encoder->flags = AV_CODEC_FLAG_QSCALE;
    encoder->qmin = encoding.quantiser; // Pictures ask for no quality of their own, so they all get this.
    encoder->intra_dc_precision = 2;
    encoder->thread_count = 1; // More threads would change the file.
    if (avcodec_open2(encoder, nullptr, nullptr) < 0)
        refuse("no encoder for films");
    colours = sws_getContext(width, height, AV_PIX_FMT_BGRA, width, height, AV_PIX_FMT_YUV420P,
                             SWS_AREA | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INP, nullptr, nullptr, nullptr);
    frame = av_frame_alloc();
    frame->width = width;
    frame->height = height;
    frame->format = AV_PIX_FMT_YUV420P;
    av_frame_get_buffer(frame, 0);
    frame->pts = 0;
}

Reel::~Reel() {
    av_frame_free(&frame);
    sws_freeContext(colours);
    avcodec_free_context(&encoder);
}

void Reel::encode(AVFrame *next) {
    AVPacket *packet = av_packet_alloc();
    if (avcodec_send_frame(encoder, next) < 0)
        refuse("picture %zu can't be encoded", pictures.size());
    while (avcodec_receive_packet(encoder, packet) == 0) {
        pictures.push_back({Bytes(packet->data, packet->data + packet->size), packet->pts, packet->dts});
        av_packet_unref(packet);
    }
    av_packet_free(&packet);
}

void Reel::add(const Painting &picture) {
    if (picture.width != encoder->width || picture.height != encoder->height)
        refuse("a picture of %d x %d", picture.width, picture.height);
    av_frame_make_writable(frame);
    const uint8_t *const from[] = {cairo_image_surface_get_data(picture.surface.get())};
    const int stride[] = {cairo_image_surface_get_stride(picture.surface.get())};
    sws_scale(colours, from, stride, 0, picture.height, frame->data, frame->linesize);
    encode(frame);
    frame->pts++;
}

std::vector<EncodedPicture> Reel::finish() {
    encode(frame); // The last comes twice, because the player shows a picture when the next one arrives.
    encode(nullptr);
    return std::move(pictures);
}

// ---- sound ----

Bytes film_sound(const std::vector<float> &frames, size_t pictures) {
    // The first picture shows four fields after the sound has started; and what the sound processor plays
    // over and over at the end has to be silence.
    constexpr size_t kBefore = 3200, kAfter = 6144, kPicture = 48000 / kFilmRate;
    constexpr size_t kBlock = 256; // So many samples of one side are followed by as many of the other.
    const size_t blocks = (kBefore + pictures * kPicture + kAfter) / kBlock;
    const auto size = uint32_t(blocks * kBlock * 4);
    const FilmSound head = {{'S', 'S', 'h', 'd'}, sizeof head - 8, 1, 48000, 2, 2 * kBlock, ~0u, ~0u};
    const FilmSoundBody body = {{'S', 'S', 'b', 'd'}, size};
    Bytes bytes(sizeof head + sizeof body + size);
    std::memcpy(&bytes[0], &head, sizeof head);
    std::memcpy(&bytes[sizeof head], &body, sizeof body);
    auto *samples = reinterpret_cast<int16_t *>(&bytes[sizeof head + sizeof body]);
    for (size_t i = 0; i < std::min(frames.size() / 2, pictures * kPicture); i++)
        for (size_t side = 0; side < 2; side++) {
            const size_t at = kBefore + i;
            samples[(at / kBlock * 2 + side) * kBlock + at % kBlock] =
                int16_t(std::lround(std::clamp(frames[2 * i + side], -1.f, 1.f) * 32767));
        }
    return bytes;
}

// ---- the file ----

namespace {

constexpr size_t kSector = 2048, kLeastRoom = 64;

// Each of the disc's sectors is one pack, which is filled with packets.
class Packets {
public:
    Bytes file;

    // Adds as much as the sector has room for, and returns how much that was. With `shown` below 0 the packet
    // has no time stamps.
    size_t add(FilmStream stream, const uint8_t *data, size_t size, int64_t shown = -1,
               int64_t decoded = -1) {
        const size_t end = (file.size() / kSector + 1) * kSector;
        clock = std::max(clock, decoded);
        if (file.size() % kSector == 0)
            pack(clock);
        put({0, 0, 1, stream});
        const size_t length = file.size();
        put({0, 0, 0x81, uint8_t(shown < 0 ? 0 : 0xC0), uint8_t(shown < 0 ? 0 : 10)});
        if (shown >= 0) {
            time(3, shown);
            time(1, decoded);
        }
        if (stream == kFilmSound)
            put({0xA0, 0, 0, 0});
        const size_t taken = std::min(size, end - file.size());
        file.insert(file.end(), data, data + taken);
        // What is too small for another packet is padded; where there is no room for the padding's head, the
        // data go on in the next sector.
        size_t rest = end - file.size();
        size_t given_back = 0;
        if (rest && rest < 6) {
            given_back = std::min(taken, 6 - rest);
            file.resize(file.size() - given_back);
            rest += given_back;
        }
        set_length(length);
        if (rest && rest < kLeastRoom) {
            put({0, 0, 1, kFilmPadding, 0, 0});
            file.resize(end, 0xFF);
            set_length(end - rest + 4);
        }
        return taken - given_back;
    }

    void end() {
        if (file.size() % kSector == 0)
            pack(clock);
        put({0, 0, 1, kFilmPadding, 0, 0});
        const size_t length = file.size() - 2;
        file.resize((file.size() / kSector + 1) * kSector - 4, 0xFF);
        set_length(length);
        put({0, 0, 1, kFilmEnd});
    }

private:
    int64_t clock = 0;

    void put(std::initializer_list<uint8_t> bytes) { file.insert(file.end(), bytes); }
    void set_length(size_t at) {
        const size_t length = file.size() - at - 2;
        file[at] = uint8_t(length >> 8);
        file[at + 1] = uint8_t(length);
    }
    void time(int mark, int64_t t) { // Its 33 bits stand in three parts, with a 1 behind each.
        put({uint8_t(mark << 4 | (t >> 30 & 7) << 1 | 1), uint8_t(t >> 22), uint8_t(t >> 14 | 1),
             uint8_t(t >> 7), uint8_t(t << 1 | 1)});
    }
    void pack(int64_t t) {
        constexpr uint32_t kRate = 2'000'000 / 50; // The format counts in units of 50 bytes a second.
        const uint64_t scr = 1ull << 46 | uint64_t(t >> 30 & 7) << 43 | 1ull << 42 |
                             uint64_t(t >> 15 & 0x7fff) << 27 | 1ull << 26 | uint64_t(t & 0x7fff) << 11 |
                             1ull << 10 | 1;
        put({0, 0, 1, kFilmPack, uint8_t(scr >> 40), uint8_t(scr >> 32), uint8_t(scr >> 24),
             uint8_t(scr >> 16), uint8_t(scr >> 8), uint8_t(scr), uint8_t(kRate >> 14), uint8_t(kRate >> 6),
             uint8_t(kRate << 2 | 3), 0xF8});
    }
};

} // namespace

Bytes film_file(const std::vector<EncodedPicture> &pictures, const Bytes &sound) {
    constexpr int64_t kTick = kFilmClock / kFilmRate;
    constexpr size_t kPictureSound = 48000 / kFilmRate * 4,
                     kAhead = 4; // The sound comes so many pictures earlier.
    Packets packets;
    size_t heard = 0;
    const auto sound_until = [&](size_t end) {
        while (heard < std::min(end, sound.size()))
            heard += packets.add(kFilmSound, &sound[heard], std::min(end, sound.size()) - heard);
    };
    for (size_t i = 0; i < pictures.size(); i++) {
        sound_until((i + kAhead) * kPictureSound);
        const Bytes &data = pictures[i].data;
        // Decoding begins a picture before the film does.
        const int64_t shown = (pictures[i].shown + 1) * kTick, decoded = (pictures[i].decoded + 1) * kTick;
        for (size_t at = 0; at < data.size();)
            at += packets.add(kFilmVideo, &data[at], data.size() - at, at ? -1 : shown, decoded);
    }
    sound_until(sound.size());
    packets.end();
    return std::move(packets.file);
}
