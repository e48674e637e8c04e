#include "disc/motion/crafile.h"
#include <algorithm>
#include <cstring>

namespace {

// What lies between a record's members is written as zeros, so that a file always comes out the same.
template <class T> void put(Bytes &file, size_t at, const T *data, size_t count) {
    for (; count; count--, at += sizeof(T)) {
        T record = *data++;
        __builtin_clear_padding(&record);
        std::memcpy(&file[at], &record, sizeof(T));
    }
}

template <class T> uint32_t append(Bytes &file, const T *data, size_t count, size_t align = 4) {
    const size_t at = (file.size() + align - 1) / align * align;
    file.resize(at + count * sizeof(T));
    put(file, at, data, count);
    return uint32_t(at);
}

// Curves that are alike are written once.
struct Curves {
    Bytes &file;
    std::vector<std::pair<Bytes, uint32_t>> written = {};

    template <class KEY> uint32_t add(const std::vector<KEY> &keys, uint8_t inter) {
        const auto *data = reinterpret_cast<const uint8_t *>(keys.data());
        Bytes bytes(data, data + keys.size() * sizeof(KEY));
        bytes.push_back(inter);
        for (const auto &[other, at] : written)
            if (other == bytes)
                return at;
        const CR_FCURVE curve = {kCraNew, inter, uint16_t(keys.size()),
                                 append(file, keys.data(), keys.size(), sizeof(KEY) % 16 ? 4 : 16)};
        written.emplace_back(std::move(bytes), append(file, &curve, 1));
        return written.back().second;
    }
};

} // namespace

Bytes cra_file(const std::vector<Action> &actions) {
    CR_MOTION_HEADER header = {};
    header.MAGIC = kCraNew;
    header.num_action = uint16_t(actions.size());
    Bytes file;
    append(file, &header, 1);
    std::vector<CR_ACTION> records(actions.size());
    header.ptr_offset_action = append(file, records.data(), records.size());
    Curves curves{file};
    for (size_t i = 0; i < actions.size(); i++) {
        const Action &a = actions[i];
        std::vector<CR_ATTR> attrs;
        for (const KeyCurve &c : a.curves)
            attrs.push_back(
                {{c.valid, int16_t(c.joint), c.attr, c.order},
                 0,
                 c.smooth.empty() ? curves.add(c.keys, CR_LINEAR32) : curves.add(c.smooth, CR_BEZIER32)});
        CR_ACTION &action = records[i];
        action.frame_start = a.start;
        action.frame_end = a.end;
        action.num_attr_a = uint16_t(attrs.size());
        action.ptr_offset_attr_a = append(file, attrs.data(), attrs.size());
        action.num_exp = uint16_t(a.expressions.size());
        action.data_size_exp = sizeof(CR_EXPRESSION);
        action.ptr_offset_exp = append(file, a.expressions.data(), a.expressions.size());
        header.max_num_attr_a = std::max(header.max_num_attr_a, action.num_attr_a);
    }
    put(file, 0, &header, 1);
    put(file, header.ptr_offset_action, records.data(), records.size());
    return file;
}

Bytes ptn_file(const std::vector<Timeline> &patterns) {
    std::vector<uint32_t> table(patterns.size() + 2);
    table[0] = uint32_t(patterns.size());
    Bytes file;
    append(file, table.data(), table.size());
    for (size_t i = 0; i < patterns.size(); i++)
        table[i + 1] = append(file, patterns[i].data(), patterns[i].size());
    const CR_PTN_EXTRA head = {};
    table.back() = append(file, &head, 1);
    put(file, 0, table.data(), table.size());
    return file;
}
