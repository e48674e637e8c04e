#include "console/sound.h"
#include "console/disc.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/soundinput.h"
#include "console/soundmix.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <mutex>
#include <utility>

namespace sound {
namespace {

// With a clock in real time, samples are made so many vertical blanks before they are heard.
constexpr uint32_t kAhead = 3;

// To the game, the driver's memory is message areas of two halves each, then the banks' headers.
constexpr uint32_t kMessageArea = 0x1000, kHeaders = 0x10000;
constexpr int kMaxHeaders = 8;

constexpr int kPorts = 3, kWorks = 32;
constexpr uint8_t kOther = 128; // A sound of port 0 has this and its number for an id.
constexpr int kNormalPitch = 0x4000;

struct Descriptor {
    // The first is an address in the driver's memory, the second in the sound memory.
    uint32_t header, samples;
    uint32_t size, file;
    char name[48];
};

struct Port {
    const SoundBank *bank;
    const int16_t *samples;
    float volume;
    uint8_t take[128]; // These were played last, by key. It is 0 before.
};

struct Channel {
    uint8_t volume, pan;
    uint16_t pitch;
};

std::mutex lock; // The clock may have a thread of its own.

SoundFiles files;
SoundBank headers[kMaxHeaders];
bool header_used[kMaxHeaders];
alignas(64) uint8_t memory[16 << 20]; // The banks' samples lie here.

Port ports[kPorts];
Channel channels[kWorks];
Voice voices[64];
Stream streams[16];
int last_stream;
Duck ducking;
uint32_t random_state;
bool mono;

// Every key-on is answered as sounding at least once, however short its sound is or if it has none.
bool struck[kWorks];

// ---- voices ----

float volume_of(uint8_t volume) {
    const float part = std::min(volume / 96.0f, 1.0f);
    return part * part;
}

// 0 is left, 48 to 64 the middle, and 96 right.
float pan_of(uint8_t pan) {
    return pan < 48 ? pan / 48.0f - 1 : pan > 64 ? std::min((pan - 64) / 32.0f, 1.0f) : 0;
}

// The whole way up or down is two octaves.
float pitch_of(int pitch) {
    return std::exp2(float(pitch - kNormalPitch) / 0x2000);
}

float chance() {
    random_state = random_state * 1664525 + 1013904223;
    return float(random_state >> 8) * 0x1p-24f;
}

// A sound that has takes goes on to the next of them or the one after, so it is never the same twice running.
const SoundBank::Sound &next_take(Port &port, uint8_t key) {
    uint8_t &take = port.take[key];
    if (!take)
        take = key;
    for (int further = chance() < 0.5f ? 1 : 2; further && port.bank->sound[take].next; --further)
        take = port.bank->sound[take].next;
    return port.bank->sound[take];
}

Voice *key_on(uint8_t port, uint8_t key, uint8_t id) {
    Port &p = ports[port];
    if (!p.bank || key >= 128 || !p.bank->sound[key].length)
        return nullptr;
    const SoundBank::Sound &sound = next_take(p, key);
    // There are more voices than all ports together have notes, for those that still fade out.
    Voice *voice = std::find_if(voices, std::end(voices), [](Voice &v) { return !v.samples; });
    if (voice == std::end(voices))
        voice = std::min_element(voices, std::end(voices),
                                 [](Voice &a, Voice &b) { return a.left + a.right < b.left + b.right; });
    *voice = {};
    voice->samples = p.samples + sound.start;
    voice->length = sound.length;
    voice->loop = sound.loop;
    voice->fade = 1;
    voice->fade_step = float(kFrames) / (kRate / 1000.0f * std::max<uint16_t>(sound.release, 1));
    voice->tune = std::exp2((2 * chance() - 1) * sound.vary / 1200);
    voice->port = port;
    voice->key = key;
    voice->id = id;
    return voice;
}

Voice *sounding(uint8_t key, uint8_t id) {
    for (Voice &voice : voices)
        if (voice.samples && voice.id == id && voice.key == key)
            return &voice;
    return nullptr;
}

void strike(uint8_t port, uint8_t channel, uint8_t key, uint8_t id) {
    struck[id] = true;
    for (Voice &voice : voices) // What had the id before fades out on its own.
        if (voice.samples && voice.id == id) {
            voice.released = true;
            voice.id = kNobody;
        }
    if (Voice *voice = key_on(port, key, id)) {
        voice->volume = volume_of(channels[channel].volume);
        voice->pan = pan_of(channels[channel].pan);
        voice->pitch = pitch_of(channels[channel].pitch);
    }
}

// ---- messages ----

// A message has seven bytes. F9 sets volume, pan or pitch for the next key of a channel, and FD 0x for a key
// that sounds. FD 10 gives a key's velocity, of which 0 lets it go.
void obey(const uint8_t *m, int buffer) {
    const uint8_t what = m[1], channel = uint8_t(m[2] & 15) + buffer * 16;
    if (m[0] == 0xF9) {
        Channel &c = channels[channel];
        if (what == 0)
            c.volume = m[3];
        else if (what == 1)
            c.pan = m[3];
        else if (what == 2)
            c.pitch = uint16_t(m[3] | m[4] << 8);
        return;
    }
    const uint8_t key = m[3], id = m[4];
    if (m[0] != 0xFD || id >= kWorks)
        machine::stop("the sound driver doesn't know the message %02x %02x for voice %d", m[0], what, id);
    if (what == 0x10 && m[5]) {
        strike(uint8_t(buffer + 1), channel, key, id);
        return;
    }
    Voice *voice = sounding(key, id);
    if (!voice)
        return;
    if (what == 0x10)
        voice->released = true;
    else if (what == 0)
        voice->volume = volume_of(m[5]);
    else if (what == 1)
        voice->pan = pan_of(m[5]);
    else if (what == 2)
        voice->pitch = pitch_of(m[5] | m[6] << 8);
}

// ---- banks ----

constexpr uint32_t kSector = 2048;

// No size means a disc without sounds.
void load_table(uint32_t sector, uint32_t size) {
    static uint8_t sectors[(sizeof files + kSector - 1) / kSector * kSector];
    std::memset(sectors, 0, sizeof sectors);
    if (size)
        disc_read(sector, std::min(size, uint32_t(sizeof sectors / kSector)), sectors);
    std::memcpy(&files, sectors, sizeof files);
}

// What the disc doesn't have is empty.
SoundFiles::Place find(const SoundFiles::Place *places, int count, uint32_t number) {
    return number < uint32_t(count) ? places[number] : SoundFiles::Place{};
}

uint32_t load_header(uint32_t number) {
    const SoundFiles::Place place = find(files.file, SoundFiles::kFiles, number);
    const int i = int(std::find(header_used, std::end(header_used), false) - header_used);
    if (place.size != sizeof(SoundBank) || i == kMaxHeaders)
        return 0;
    disc_read(place.sector, 1, &headers[i]);
    header_used[i] = true;
    return kHeaders + uint32_t(i * sizeof(SoundBank));
}

SoundBank *header_at(uint32_t address) {
    const uint32_t i = (address - kHeaders) / sizeof(SoundBank);
    return i < kMaxHeaders && header_used[i] ? &headers[i] : nullptr;
}

uint32_t load_samples(const Descriptor &d) {
    const SoundFiles::Place place = find(files.file, SoundFiles::kFiles, d.file);
    const uint32_t sectors = (place.size + kSector - 1) / kSector;
    if (!sectors)
        return 0;
    if (d.samples > sizeof memory || sectors > (sizeof memory - d.samples) / kSector)
        machine::stop("the sound memory has no room for bank %u", d.file);
    disc_read(place.sector, sectors, memory + d.samples);
    return place.size;
}

void set_port(Port &port, const Descriptor &d) {
    port.bank = header_at(d.header);
    port.samples = reinterpret_cast<const int16_t *>(memory + d.samples);
    std::memset(port.take, 0, sizeof port.take);
    if (!port.bank)
        return;
    // A sound has a sample before it and two after it, which the mixer looks at.
    const uint64_t samples = std::min<uint64_t>(d.size, sizeof memory - d.samples) / 2;
    for (const SoundBank::Sound &s : port.bank->sound)
        if (s.length && (!s.start || uint64_t{s.start} + s.length + 2 > samples || s.loop > s.length ||
                         s.next >= 128 || (s.next && !port.bank->sound[s.next].length)))
            machine::stop("bank %u doesn't fit its header", d.file);
}

void free_header(SoundBank *bank) {
    for (Port &port : ports)
        if (port.bank == bank)
            port.bank = nullptr;
    header_used[bank - headers] = false;
}

// ---- the other sounds ----

// A background is heard all round: once at each side, half a round apart.
void play_other(uint8_t number) {
    const uint8_t id = kOther + number;
    for (Voice &voice : voices)
        if (voice.samples && voice.id == id) {
            if (!voice.released)
                return;
            voice.id = kNobody; // It fades out on its own.
        }
    Voice *voice = key_on(0, number, id);
    if (!voice)
        return;
    voice->volume = voice->pitch = 1;
    if (voice->loop == voice->length)
        return;
    voice->pan = -1;
    if (Voice *other = key_on(0, number, id)) {
        other->volume = other->pitch = 1;
        other->pan = 1;
        other->position = uint64_t{(other->loop + other->length) / 2} << 32;
    }
}

// ---- streams ----

// A stream fades out: a voice at once, and music within a second or, with the flag, a third of one. The game
// need not wait for that: to it, the stream has ended.
void stop_stream(Stream &stream, bool soon = false) {
    constexpr int kVoice = 2, kSoon = 20, kMusic = 60; // blanks
    stream.status = Stream::ENDED;
    stream.stopped = true;
    stream.gain_step = -1.0f / float(stream.speech ? kVoice : soon ? kSoon : kMusic);
}

// This answers with the stream's id. One that the disc doesn't have has ended at once.
uint32_t start_stream(uint32_t number) {
    const SoundFiles::Place place = find(files.stream, SoundFiles::kStreams, number);
    for (Stream &stream : streams)
        if (go_round(stream, place.sector))
            return uint32_t(&stream - streams);
    int id = last_stream;
    for (int tried = 0; tried < 16; ++tried) {
        id = (id + 1) % 16;
        if (!streams[id].file)
            break;
    }
    last_stream = id;
    open_stream(streams[id], place.sector, place.size);
    if (!streams[id].speech) // New music doesn't wait for the ending of the last piece.
        for (Stream &other : streams)
            if (&other != &streams[id] && other.file && !other.speech && other.status == Stream::ENDED &&
                !other.stopped)
                stop_stream(other);
    return uint32_t(id);
}

void pause_stream(Stream &stream, bool pause) {
    if (stream.status == Stream::ENDED)
        return;
    stream.status = pause ? Stream::PAUSED : Stream::SOUNDING;
    stream.gain_step = pause ? -1 : 1;
}

// ---- once in every vertical blank ----

// Mixes all that sounds, and writes it into the panel's ring from frame `at` on.
void play(uint64_t at, uint32_t now) {
    static Frame frames[kFrames];
    std::memset(frames, 0, sizeof frames);
    for (Voice &voice : voices)
        if (voice.samples)
            mix(voice, ports[voice.port].volume, frames);
    bool speaking = false;
    for (Stream &stream : streams) {
        if (stream.file && stream.speech)
            speaking = true;
        else if (stream.file)
            mix(stream, frames);
    }
    duck(ducking, frames, speaking);
    for (Stream &stream : streams)
        if (stream.file && stream.speech)
            mix(stream, frames);
    process(frames, at, now);
    if (mono) // Films, too, are for whoever has one speaker.
        for (Frame &frame : frames)
            frame[0] = frame[1] = (frame[0] + frame[1]) / 2;
    deliver(frames, at);
}

void tick(uint32_t now) {
    const std::lock_guard held(lock);
    Panel &panel = machine::panel();
    const uint32_t until = panel.real_time ? now + kAhead : now;
    for (; panel.sound_written < uint64_t{until} * kFrames; panel.sound_written += kFrames)
        play(panel.sound_written, now);
}

void reset() {
    for (Stream &stream : streams)
        if (stream.file)
            stop_stream(stream);
    std::memset(voices, 0, sizeof voices);
    std::memset(struck, 0, sizeof struck);
    std::memset(header_used, 0, sizeof header_used);
    std::fill(channels, std::end(channels), Channel{96, 64, kNormalPitch});
    // A pause leaves port 0 at half its volume, so it starts there.
    ports[0] = {nullptr, nullptr, 0.5f, {}};
    ports[1] = ports[2] = {nullptr, nullptr, 1, {}};
    ducking = {};
    random_state = 1;
    mono = false;
}

} // namespace

void start() {
    const std::lock_guard held(lock);
    begin_at(machine::panel().sound_written);
    static bool ticking;
    if (!ticking)
        machine::at_tick(tick);
    ticking = true;
}

void leave() {
    constexpr int kBlanks = 60;
    const std::lock_guard held(lock);
    for (Voice &voice : voices)
        if (!std::exchange(voice.released, true))
            voice.fade_step = 1.0f / kBlanks;
    for (Stream &stream : streams)
        if (stream.file)
            stop_stream(stream);
    Panel &panel = machine::panel();
    const uint64_t written = panel.sound_written, end = written + kBlanks * kFrames;
    for (uint64_t at = written; at < end; at += kFrames)
        play(at, panel.tick);
    panel.sound_left = end;
    begin_at(written);
}

void call(uint32_t code, const void *data, int size, uint8_t (&reply)[64]) {
    const std::lock_guard held(lock);
    Descriptor block = {};
    std::memcpy(&block, data, size_t(std::min(size, int(sizeof block))));
    const uint32_t value = block.header; // A value is the block's first word.
    uint32_t answer[16] = {};
    switch (code) {
    case 0x0210: // A stage's banks are being changed (0), or are set (1).
        if (value == 0)
            std::memset(voices, 0, sizeof voices);
        break;
    case 0x8010:
        reset();
        break;

    case 0x8020:
        answer[0] = load_header(value);
        break;
    case 0x8030:
        answer[0] = load_samples(block);
        break;
    case 0x8040:
        if (SoundBank *bank = header_at(value))
            free_header(bank);
        else
            answer[0] = 1;
        break;
    case 0x50:
    case 0x51:
    case 0x52:
        set_port(ports[code & 15], block);
        break;
    case 0x60: // This would limit a port's notes, but there are voices for all.
    case 0x61:
    case 0x62:
        break;
    case 0xA0:
    case 0xA1:
    case 0xA2:
        ports[code & 15].volume = float(value) / 256;
        break;

    // Tell which of 16 works sound, with a byte for each. One that has been let go is free at once: its
    // object may want the same loop again before that has faded out.
    case 0x80B1:
    case 0x80B2: {
        const int first = int(code - 0x80B1) * 16;
        auto *sounds = reinterpret_cast<uint8_t *>(answer);
        for (int i = 0; i < 16; ++i)
            sounds[i] = std::exchange(struck[first + i], false);
        for (const Voice &voice : voices)
            if (voice.samples && !voice.released && voice.id >= first && voice.id < first + 16)
                sounds[voice.id - first] = 1;
        break;
    }
    case 0x80C1: // Switch all of a group off.
    case 0x80C2:
        for (Voice &voice : voices)
            if (voice.port == code - 0x80C0)
                voice.released = true;
        break;
    case 0x80D0:
        answer[0] = kMessageArea;
        break;
    case 0x80E0:
        mono = value == 1;
        break;

    case 0x8110:
        play_other(uint8_t(value));
        break;
    case 0x8120:
        for (Voice &voice : voices)
            if (voice.id == kOther + value)
                voice.released = true;
        break;

    case 0x8510: // These would set the streams' mode and buffers, but streams have their own.
    case 0x8540:
        break;
    case 0x8520:
        answer[0] = start_stream(value);
        break;
    case 0x8550:
        for (int i = 0; i < 16; ++i)
            answer[i] = streams[i].status;
        break;
    case 0x8560:
    case 0x8570:
        pause_stream(streams[value & 15], code == 0x8560);
        break;
    case 0x8580: // This tells where the table of the driver's files lies, and its sectors.
        load_table(value, block.samples);
        break;

    default:
        if (code >> 4 != 0x853)
            machine::stop("the sound driver has no function %04x", code);
        stop_stream(streams[value & 15], code & 15);
    }
    if (code & 0x8000)
        std::memcpy(reply, answer, sizeof answer);
}

void transfer(uint32_t to, const void *from, int size) {
    const std::lock_guard held(lock);
    const uint32_t buffer = (to - kMessageArea) / 0x400;
    if (buffer > 1 || size != sizeof(MSInBuffer))
        machine::stop("the sound driver has no message buffer at %08x", to);
    const auto *messages = static_cast<const MSInBuffer *>(from);
    for (uint32_t i = 0; i + 7 <= messages->written; i += 7)
        obey(messages->messages + i, int(buffer));
}

} // namespace sound

bool sceMSIn_PutHsMsg(MSInBuffer *buffer, const uint8_t (&message)[7]) {
    if (buffer->written + sizeof message > sizeof buffer->messages)
        return false;
    std::memcpy(buffer->messages + buffer->written, message, sizeof message);
    buffer->written += sizeof message;
    return true;
}
