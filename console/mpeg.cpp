/*
 * Decodes MPEG-2 video with libavcodec and libswscale, and splits a program stream into packets
 * for two callbacks. Pictures are pulled: sceMpegGetPicture empties the decoder first, and when
 * that wants input, next_packet runs the parser over the queued blocks and asks `nodata` for more
 * once the queue is empty. Packets are pushed: the demultiplexer hands them to the stream
 * callbacks, and never queues video itself. Blocks aren't copied when they are sent, so their
 * memory must stay unchanged until the position has passed them.
 */
#include "console/mpeg.h"
#include <algorithm>
#include <cstdio>
#include <deque>
#include <utility>
extern "C" {
#include <libavcodec/avcodec.h>
#include <libswscale/swscale.h>
}

struct MpegDecoder {
    sceMpegCallbacks callbacks;
    struct {
        sceMpegStrCallback callback;
        void *data;
    } sound, video;

    struct Block {
        const uint8_t *data;
        size_t size;
    };
    std::deque<Block> blocks; // These have not been read yet.
    // With blocks queued, this is the first unread byte of the front one; with none left, it is
    // the end of the last.
    const uint8_t *position;
    bool over; // There won't be any more of them.

    AVCodecParserContext *parser; // It finds where pictures end.
    AVCodecContext *context;
    AVPacket *packet;
    AVFrame *frame;
    SwsContext *colours;
    // While this is 0, the film's picture size isn't settled yet.
    int delivered;
    bool lost; // The demultiplexer is looking for the next packet.
};

constexpr int kBlock = 16;

void sceMpegCreate(sceMpeg *mp, const sceMpegCallbacks *callbacks) {
    av_log_set_level(AV_LOG_QUIET);
    auto *d = new MpegDecoder{};
    d->callbacks = *callbacks;
    const AVCodec *codec = avcodec_find_decoder(AV_CODEC_ID_MPEG2VIDEO);
    d->parser = av_parser_init(AV_CODEC_ID_MPEG2VIDEO);
    d->context = avcodec_alloc_context3(codec);
    d->context->thread_count = 1;
    avcodec_open2(d->context, codec, nullptr);
    d->packet = av_packet_alloc();
    d->frame = av_frame_alloc();
    *mp = {0, 0, 0, -1, -1, d};
}

void sceMpegDelete(sceMpeg *mp) {
    MpegDecoder *d = mp->decoder;
    sws_freeContext(d->colours);
    av_frame_free(&d->frame);
    av_packet_free(&d->packet);
    avcodec_free_context(&d->context);
    av_parser_close(d->parser);
    delete d;
    mp->decoder = nullptr;
}

// ---- video ----

void sceMpegSend(sceMpeg *mp, const uint8_t *block, size_t size) {
    MpegDecoder &d = *mp->decoder;
    d.blocks.push_back({block, size});
    // This changes the position only if the queue was empty; otherwise the front block is still
    // the one being read.
    d.position = d.blocks.front().data;
}

const uint8_t *sceMpegPosition(const sceMpeg *mp) {
    return mp->decoder->position;
}

// This gives the next picture's bytes, or none at the end.
static AVPacket *next_packet(MpegDecoder &d) {
    int64_t pts = -1, dts = -1;
    bool begun = false;
    av_packet_unref(d.packet);
    while (!d.packet->size) {
        if (d.blocks.empty() && !d.over) {
            d.over = !d.callbacks.nodata(d.callbacks.data);
            continue;
        }
        // The time stamps are asked for once per packet, before the parser takes any byte for it,
        // while the position still tells where that reading starts.
        if (!begun)
            d.callbacks.timestamp(&pts, &dts, d.callbacks.data);
        begun = true;
        const bool last = d.blocks.empty();
        MpegDecoder::Block block = last ? MpegDecoder::Block{} : d.blocks.front();
        // An empty block tells the parser that the stream is over, so it gives out the picture it
        // was still collecting.
        const int used = av_parser_parse2(d.parser, d.context, &d.packet->data, &d.packet->size, block.data,
                                          int(block.size), AV_NOPTS_VALUE, AV_NOPTS_VALUE, 0);
        // The packet may be empty here, which sceMpegGetPicture takes for the end.
        if (last)
            break;
        // A picture can end inside a block, and the rest waits for the next call: of 1000 bytes
        // with 600 used, the front block keeps 400.
        d.position = block.data + used;
        d.blocks.front() = {d.position, block.size - size_t(used)};
        if (!d.blocks.front().size)
            d.blocks.pop_front();
        if (!d.blocks.empty())
            d.position = d.blocks.front().data;
    }
    d.packet->pts = pts;
    d.packet->dts = dts;
    return d.packet;
}

// A column of blocks lies in memory as a picture that is one block wide.
static void convert(MpegDecoder &d, const AVFrame &frame, uint32_t *to) {
    const int columns = (frame.width + kBlock - 1) / kBlock, rows = (frame.height + kBlock - 1) / kBlock;
    const int height = rows * kBlock, stride[] = {kBlock * 4};
    d.colours = sws_getCachedContext(d.colours, kBlock, height, AVPixelFormat(frame.format), kBlock, height,
                                     AV_PIX_FMT_RGB0, SWS_POINT, nullptr, nullptr, nullptr);
    for (int i = 0; i < columns; i++) {
        // The two colour planes have half the width, so a column advances 16 bytes in the first
        // plane but 8 in the others. This holds only for YUV420P, which the caller has checked.
        const uint8_t *const from[] = {frame.data[0] + i * kBlock, frame.data[1] + i * kBlock / 2,
                                       frame.data[2] + i * kBlock / 2};
        uint8_t *const column[] = {reinterpret_cast<uint8_t *>(to + i * kBlock * height)};
        sws_scale(d.colours, from, frame.linesize, 0, height, column, stride);
    }
}

bool sceMpegGetPicture(sceMpeg *mp, uint32_t *to, int width, int height) {
    MpegDecoder &d = *mp->decoder;
    const auto error = [&](const char *what) {
        char message[80];
        std::snprintf(message, sizeof message, "film: %s after picture %d", what, d.delivered);
        d.callbacks.error(message, d.callbacks.data);
    };
    for (;;) {
        const int result = avcodec_receive_frame(d.context, d.frame);
        // The decoder wants input. An empty packet is sent as null, which makes it give out the
        // frames it still holds and then report AVERROR_EOF.
        if (result == AVERROR(EAGAIN)) {
            const AVPacket *packet = next_packet(d);
            if (avcodec_send_packet(d.context, packet->size ? packet : nullptr) < 0)
                error("damaged");
            continue;
        }
        if (result == AVERROR_EOF)
            return false;
        if (result < 0) {
            error("damaged");
            continue;
        }
        const AVFrame &frame = *d.frame;
        // Only the first picture is measured against `width` and `height`. Later ones must equal
        // its size, so the caller has to offer as much room every time.
        if (!d.delivered) {
            if (frame.width > width || frame.height > height) {
                error("too large a picture");
                return false;
            }
            mp->width = frame.width;
            mp->height = frame.height;
        }
        if (frame.width != mp->width || frame.height != mp->height || frame.format != AV_PIX_FMT_YUV420P) {
            error("another kind of picture");
            continue;
        }
        // A frame with decoding errors is reported but still delivered, unlike one of another size
        // or format, which is skipped.
        if (frame.decode_error_flags)
            error("damaged");
        convert(d, frame, to);
        mp->pts = frame.pts;
        mp->dts = frame.pkt_dts;
        mp->frameCount = d.delivered++;
        return true;
    }
}

// ---- the program stream ----

void sceMpegAddStrCallback(sceMpeg *mp, FilmStream stream, sceMpegStrCallback callback, void *data) {
    (stream == kFilmSound ? mp->decoder->sound : mp->decoder->video) = {callback, data};
}

// `at` counts the bytes done with and never exceeds `size`, since a packet is passed over only
// when it is there completely. A stream's callback must be set before its packets turn up.
uint32_t sceMpegDemuxPssRing(sceMpeg *mp, const uint8_t *from, uint32_t size, const uint8_t *ring,
                             uint32_t ring_size) {
    MpegDecoder &d = *mp->decoder;
    const uint32_t start = uint32_t(from - ring);
    uint32_t at = 0;
    // Indexes wrap, so a header may straddle the ring's end: with a ring of 1000 bytes and a start
    // of 990, byte 15 is ring[5].
    const auto byte = [&](uint32_t i) { return ring[(start + at + i) % ring_size]; };
    // The five bytes of a time stamp hold 33 bits.
    const auto time = [&](uint32_t i) {
        // The lowest bit of bytes 0, 2 and 4 is a marker and is shifted out. For example, 21 00 05
        // bf 21 in hexadecimal gives 65536 + 24448 + 16 = 90000.
        return int64_t(byte(i) >> 1 & 7) << 30 | int64_t(byte(i + 1)) << 22 |
               int64_t(byte(i + 2) >> 1) << 15 | int64_t(byte(i + 3)) << 7 | int64_t(byte(i + 4) >> 1);
    };
    while (size - at >= 4) {
        const uint8_t stream = byte(3);
        if (byte(0) || byte(1) || byte(2) != 1 || stream < kFilmEnd) { // Look for a start code.
            // `lost` stays set until the next packet, even across calls, so a run of stray bytes
            // is reported once.
            if (byte(0) && !std::exchange(d.lost, true))               // Zeros are only filling.
                d.callbacks.error("film: bytes that belong to no packet", d.callbacks.data);
            at++;
            continue;
        }
        d.lost = false;
        uint32_t length = 4;
        if (stream == kFilmPack) {
            if (size - at < 14)
                break;
            // The low three bits of byte 13 count the filling after the pack header, so its length
            // is 14 to 21.
            length = 14 + (byte(13) & 7);
        } else if (stream != kFilmEnd) {
            if (size - at < 6)
                break;
            length = 6 + (byte(4) << 8 | byte(5));
        }
        if (size - at < length)
            break;
        const auto &to = stream == kFilmSound ? d.sound : d.video;
        // Byte 8 is the length of the optional header fields, and the data begins after them. A
        // packet without any data is passed over and no callback sees it.
        if ((stream == kFilmSound || stream == kFilmVideo) && length > 9 && 9u + byte(8) < length) {
            const uint32_t head = 9 + byte(8);
            sceMpegPacket packet = {ring + (start + at + head) % ring_size, length - head, -1, -1};
            if (byte(7) & 0x80 && byte(8) >= 5)
                packet.pts = packet.dts = time(9);
            if (byte(7) & 0x40 && byte(8) >= 10)
                packet.dts = time(14);
            // Leaving before `at` moves on makes the same packet come first in the next call.
            if (!to.callback(&packet, to.data))
                break;
        }
        at += length;
    }
    return at;
}
