/*
 * Walks chains of tags in memory and hands their data to the GIF or to a vector unit's VIF. A send
 * to VIF0 does this on the calling thread. For the other channels sceDmaSend waits until the
 * channel is idle, marks it busy and queues a job, which one thread takes in turn. That thread
 * clears the mark only after gs::finish, so whoever waits in sceDmaSync finds the drawing done as
 * well.
 */
#include "console/dma.h"
#include "console/capture.h"
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/memory.h"
#include "console/panel.h"
#include "console/vif.h"
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

extern "C" char __executable_start, _end; // The program lies between these in memory.

namespace {

// A tag fills one quadword. So its data begin at `tag + 1`, and adding a count of quadwords to a
// Tag pointer skips just so much data.
struct Tag {
    uint32_t word, address;
    uint32_t codes[2];
};

struct Channel {
    const char *name;
    std::atomic<bool> busy = false;
    void (*handler)(void *) = nullptr;
    void *argument = nullptr;
};
Channel channels[kDmaChannels] = {{"VIF0"}, {"VIF1"}, {"GIF"}};

// The block must begin on a quadword and lie wholly within one of the three ranges; one that
// reaches from one range into another doesn't count.
bool in_memory(const void *data, size_t size) {
    const auto at = reinterpret_cast<uintptr_t>(data);
    const auto within = [=](uintptr_t from, uintptr_t to) { return at >= from && at + size <= to; };
    return at % 16 == 0 &&
           (within(kMainMemory, kMainMemoryEnd) || within(kScratchpad, kScratchpad + kScratchpadSize) ||
            within(reinterpret_cast<uintptr_t>(&__executable_start), reinterpret_cast<uintptr_t>(&_end)));
}

struct Position {
    const Tag *tag, *back[2];
    int depth;
    bool operator==(const Position &) const = default;
};

void execute(DmaChannel channel, const Tag *first) {
    const char *const name = channels[channel].name;
    const auto nonsense = [name](const Tag *tag, const char *what) {
        machine::stop("DMA to %s: the tag at %p (%08x %08x) %s", name, static_cast<const void *>(tag),
                      tag->word, tag->address, what);
    };
    if (!in_memory(first, sizeof *first))
        machine::stop("DMA to %s: a chain at %p, which isn't memory", name, static_cast<const void *>(first));
    // A position that comes back does so for ever. Comparing each with one that is renewed ever more rarely
    // finds it, wherever the circle begins.
    Position now{first, {}, 0}, before{};
    for (uint64_t tags = 1;; ++tags) {
        const Tag *const tag = now.tag, *data = tag + 1;
        const uint32_t quadwords = tag->word & 0xffff;
        const uint32_t kind = tag->word & 0x70000000;
        auto *const target = reinterpret_cast<const Tag *>(uintptr_t{tag->address});
        switch (kind) {
        case kDmaCNT:
            now.tag = data + quadwords;
            break;
        case kDmaNEXT:
            now.tag = target;
            break;
        case kDmaREF:
            now.tag = data;
            data = target;
            break;
        case kDmaCALL:
            // `back` has room for two return addresses, so a third call must stop here before it
            // writes behind them.
            if (now.depth == 2)
                nonsense(tag, "calls from within two calls");
            now.back[now.depth++] = data + quadwords;
            now.tag = target;
            break;
        case kDmaRET:
            if (now.depth == 0)
                nonsense(tag, "returns from no call");
            now.tag = now.back[--now.depth];
            // Unused places stay null because positions are compared whole; an old address left
            // here could make the same place look like a new one.
            now.back[now.depth] = nullptr;
            break;
        case kDmaEND:
            break;
        default:
            nonsense(tag, "is of no known kind");
        }
        // With a count of 0 the address isn't looked at, so an empty REF may point anywhere.
        if (quadwords && !in_memory(data, 16 * quadwords))
            nonsense(tag, "sends what isn't memory");
        if (channel == kDmaGif) {
            gs::gif(data, quadwords);
        } else {
            // The tag's own two codes go ahead of its data. The VIF counts words, four to a
            // quadword.
            vif_take(channel, tag->codes, 2);
            vif_take(channel, data, 4 * quadwords);
        }
        if (kind == kDmaEND)
            break;
        if (!in_memory(now.tag, sizeof *now.tag))
            nonsense(tag, "leads out of memory");
        if (now == before)
            nonsense(tag, "is in a chain that never ends");
        // This holds after tags 1, 2, 4, 8 and so on. In a circle of three tags the position kept
        // after tag 4 comes back after tag 7, and the chain is stopped there.
        if ((tags & (tags - 1)) == 0)
            before = now;
    }
    if (channel != kDmaGif)
        vif_end(channel);
    if (channel != kDmaVif0 && gs::inside_packet())
        machine::stop("DMA to %s: the chain at %p ends inside a packet for the GIF", name,
                      static_cast<const void *>(first));
}

// Chains wait in the order in which they were sent. The queue is never destroyed, since its thread has no
// end.
struct Job {
    DmaChannel channel;
    const Tag *first;
    void (*handler)(void *);
    void *argument;
    bool captured, blind;
};
struct Queue {
    std::mutex lock;
    std::condition_variable sent;
    std::deque<Job> jobs;
};
Queue &queue = *new Queue;

void run_chains() {
    pthread_setname_np(pthread_self(), "chains");
    for (;;) {
        std::unique_lock held(queue.lock);
        queue.sent.wait(held, [] { return !queue.jobs.empty(); });
        const Job job = queue.jobs.front();
        queue.jobs.pop_front();
        // The lock is let go before the chain is executed, so the game can queue another one
        // meanwhile.
        held.unlock();
        if (job.captured)
            capture_start();
        vif_blind(job.blind);
        execute(job.channel, job.first);
        vif_blind(false);
        gs::finish();
        if (job.captured)
            capture_end();
        // The channel is idle before its handler is raised, so a handler that sends on it again
        // needn't wait for the chain that has just ended.
        channels[job.channel].busy = false;
        if (job.handler)
            machine::interrupt(job.handler, job.argument);
        machine::idle();
    }
}

} // namespace

void sceDmaSend(DmaChannel channel, const void *tag) {
    auto *const first = static_cast<const Tag *>(tag);
    Channel &c = channels[channel];
    // This channel is never marked busy, and a handler set for it isn't called.
    if (channel == kDmaVif0) {
        execute(channel, first);
        return;
    }
    sceDmaSync(channel);
    static std::once_flag started;
    std::call_once(started, [] { std::thread(run_chains).detach(); });
    // The mark must come before the job is queued. Otherwise the thread could finish the chain and
    // clear the mark first, and the channel would then stay busy for good.
    c.busy = true;
    machine::busy();
    std::lock_guard held(queue.lock);
    // The handler and the two panel choices are settled now, not when the chain's turn comes.
    queue.jobs.push_back({channel, first, c.handler, c.argument, channel == kDmaVif1 && capture_begins(),
                          channel == kDmaVif1 && machine::panel().blind});
    queue.sent.notify_one();
}

bool dma_busy(DmaChannel channel) {
    return channels[channel].busy;
}

void sceDmaSync(DmaChannel channel) {
    if (dma_busy(channel))
        machine::wait([channel] { return !dma_busy(channel); });
}

// This counts from the next send on; a chain already queued keeps the handler that it was sent
// with.
void dma_at_end(DmaChannel channel, void (*handler)(void *), void *argument) {
    channels[channel].handler = handler;
    channels[channel].argument = argument;
}
