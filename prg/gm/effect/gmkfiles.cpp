// Reads the effects' files, and checks every count, size, number and loop in them.
#include "prg/gm/effect/gmkfiles.h"
#include "console/machine.h"
#include "disc/files.h"
#include "prg/cmn/cdwhere.h"
#include "prg/gm/gmstate.h"
#include <algorithm>

std::vector<_PARTICLE_LIST> gmk_particle_list;
std::vector<_MK_SEQUENCE> eve_array;
std::span<const int32_t> bfo;
std::vector<_MK_CUT_IN_FILE> gmk_cut_ins;

namespace {

// Takes records from the front of a file, or of a part of it.
struct Reader {
    const char *name;
    std::span<const uint8_t> left;

    void require(bool holds, const char *otherwise) const {
        if (!holds)
            machine::stop("%.16s: %s", name, otherwise);
    }
    Reader part(uint64_t size, const char *what) {
        if (size > left.size())
            machine::stop("%.16s: it ends within %s", name, what);
        const Reader front{name, left.first(size)};
        left = left.subspan(size);
        return front;
    }
    template <class T> std::span<const T> take(uint64_t count, const char *what) {
        require(reinterpret_cast<uintptr_t>(left.data()) % alignof(T) == 0, "a size is no multiple of 16");
        return {reinterpret_cast<const T *>(part(count * sizeof(T), what).left.data()), count};
    }
    template <class T> const T &take(const char *what) { return take<T>(1, what)[0]; }
};

// Up to the record that ends them. Members before `first` can't be changed.
void check_changes(Reader &in, int first, int members) {
    for (;;) {
        const auto &change = in.take<_MKCHDAT>("a list of changes");
        if (change.frame == -1)
            return;
        in.require(!change.next, "a change leads to an address");
        in.require(change.chenum >= first && change.chenum < members, "a change is of no member");
    }
}

const _MKPTCLGRP01_PACK *read_pack(Reader &file) {
    Reader in = file.part(file.take<_MK_BLOCK_HEADER>("a pack").size, "a pack");
    const auto &pack = in.take<_MKPTCLGRP01_PACK>("a pack");
    in.require(pack.grp.nptcl > 0 && pack.grp.nptcl <= kMkParticlesOfPack, "a pack's number of particles");
    in.require(pack.grp.init_func <= PTCL_BORN_AGAIN_TOO && pack.grp.main_func <= PTCL_GROUP_COLOUR,
               "a pack asks for a birth or a step that there isn't");
    in.require(pack.xt, "a pack has no texture");
    check_changes(in, CH_NPTCL + 1, CH_GROUP_MEMBERS);
    return &pack;
}

_MK_SEQUENCE read_sequence(Reader &file) {
    constexpr uint32_t kCounted = sizeof(_MKEVEEFF_HEADER) - offsetof(_MKEVEEFF_HEADER, radius);
    const auto &header = file.take<_MKEVEEFF_HEADER>("a sequence");
    file.require(header.size >= kCounted && header.odd == header.size % 16, "a sequence's size");
    file.require(header.radius > 0, "a sequence is written for nothing");
    file.require(header.ntbl <= kMkListsOfSequence, "a sequence keeps too many particle lists");
    Reader in = file.part(header.size - kCounted, "a sequence");
    file.part(std::min<size_t>((16 - header.odd) % 16, file.left.size()), "a sequence");

    Reader changes = in.part(uint64_t{header.changes} * sizeof(_MKCHDAT), "a sequence's changes");
    const auto *chprm = reinterpret_cast<const _MKCHDAT *>(changes.left.data());
    check_changes(changes, 0, CH_COORDPARAM_MEMBERS);

    const auto *first = reinterpret_cast<const _MKEVEEFF_TBLUN *>(in.left.data());
    size_t entries = 0;
    for (; in.take<_MKEVEEFF_TBLUN>("a sequence's entries").base.actfrm != -1; entries++)
        in.require(!first[entries].base.next, "an entry leads to an address");
    return {chprm, {first, entries}, header.ntbl, header.radius};
}

// Up to their end, or to a loop that has none.
const _MK_EFF_CUT_IN_BUN *read_commands(Reader in) {
    const auto *first = reinterpret_cast<const _MK_EFF_CUT_IN_BUN *>(in.left.data());
    for (bool in_loop = false;;) {
        const auto &command = in.take<_MK_EFF_CUT_IN_BUN>("a part's commands");
        in.require(!command.next && command.id <= CUT_LOOP_END, "a command that there isn't");
        in.require(command.id != CUT_LOOP_END || in_loop, "a loop ends that hasn't begun");
        in_loop |= command.id == CUT_LOOP;
        if (command.id == CUT_END || (command.id == CUT_LOOP_END && !command.data[0]))
            return first;
    }
}

} // namespace

std::vector<_PARTICLE_LIST> mkReadParticles(const _MK_FILE &file) {
    Reader in{file.name, file.bytes};
    std::vector<_PARTICLE_LIST> lists;
    for (uint32_t left = in.take<_MK_FILE_HEADER>("its header").count; left; left--) {
        const uint32_t packs = in.take<_MK_BLOCK_HEADER>("a list").size;
        in.require(packs <= kMkPacksOfList, "a list has too many packs");
        std::ranges::generate(lists.emplace_back(packs), [&] { return read_pack(in); });
    }
    return lists;
}

std::vector<_MK_SEQUENCE> mkReadSequences(const _MK_FILE &file) {
    Reader in{file.name, file.bytes};
    std::vector<_MK_SEQUENCE> sequences;
    for (uint32_t left = in.take<_MK_FILE_HEADER>("its header").count; left; left--)
        sequences.push_back(read_sequence(in));
    return sequences;
}

std::span<const int32_t> mkReadBreakTable(const _MK_FILE &file, size_t sequences) {
    Reader in{file.name, file.bytes};
    const auto table = in.take<int32_t>(in.take<_MK_BFO_HEADER>("its header").count, "its table");
    for (const int32_t sequence : table)
        in.require(sequence == -1 || size_t(sequence) < sequences, "it names a sequence that there isn't");
    return table;
}

_MK_CUT_IN_FILE mkReadCutIn(const _MK_FILE &file, const _MK_EFF_CUT_IN &cut) {
    Reader in{file.name, file.bytes};
    const auto &header = in.take<_MK_EFF_CUT_IN_BIN_HEADER>("its header");
    in.require(header.stage == cut.stage && header.scene == cut.scene && header.cutnum == cut.cutnum,
               "it is another cut-in's");
    in.require(header.filesize >= sizeof header, "its size");
    in = in.part(header.filesize - sizeof header, "its size");
    _MK_CUT_IN_FILE found{&cut, &header, {}};
    for (auto &commands : found.bintbl) {
        const uint32_t size = in.take<_MK_BLOCK_HEADER>("a part").size;
        in.require(size >= sizeof(_MK_BLOCK_HEADER), "a part's size");
        commands = read_commands(in.part(size - sizeof(_MK_BLOCK_HEADER), "a part"));
    }
    return found;
}

uint32_t mkReadEffectFiles(int stage) {
    const uint32_t sequences = FILE_STAGE01_EVP + stage - 1, break_table = FILE_EVP_ST01_DAT + stage - 1;
    const auto file = [&](uint32_t number) -> _MK_FILE {
        const auto *at = static_cast<const uint8_t *>(GmStageFile(number));
        const CDFILE *from = CmnGetCdFileAt(address32(at));
        return {from->name, {at, from->size}};
    };
    gmk_particle_list = mkReadParticles(file(FILE_PTCLPACK_DAT));
    eve_array = mkReadSequences(file(sequences));
    bfo = mkReadBreakTable(file(break_table), eve_array.size());
    for (const _MK_EFF_CUT_IN &cut : cut_in)
        if (cut.stage == stage && CmnGetListLoadDataAddr(GmLoadList_StageMain, cut.load_item) != kNotLoaded)
            gmk_cut_ins.push_back(mkReadCutIn(file(cut.load_item), cut));
    return address32(file(FILE_EFFOBJ_PX3).bytes.data());
}

void mkForgetEffectFiles() {
    gmk_particle_list.clear();
    eve_array.clear();
    bfo = {};
    gmk_cut_ins.clear();
}
