// Small motion and pattern files, and models that they move, for tests and benchmarks.
#pragma once
#include "prg/ima/cr_core.h"
#include "tests/models.h"

struct Curve {
    int joint;
    uint8_t attr;
    std::vector<DATA_LINEAR32_3> keys; // the same in several places: one curve
    uint8_t order = kXYZ;
    uint8_t valid = 1;
};
struct Action {
    float start, end;
    std::vector<Curve> curves;
    std::vector<CR_EXPRESSION> expressions;
};

template <class T> uint32_t append(Bytes &file, const T *data, size_t count) {
    const size_t at = file.size();
    file.resize(at + count * sizeof(T));
    if (count)
        std::memcpy(&file[at], data, count * sizeof(T));
    return uint32_t(at);
}
template <class T> T &in(Bytes &file, uint32_t at, int i = 0) {
    return reinterpret_cast<T *>(&file[at])[i];
}

inline Bytes cra_file(const std::vector<Action> &actions) {
    CR_MOTION_HEADER header = {};
    header.MAGIC = kCraNew;
    header.num_action = uint16_t(actions.size());
    header.ptr_offset_action = sizeof header;
    Bytes file;
    append(file, &header, 1);
    append(file, std::vector<CR_ACTION>(actions.size()).data(), actions.size());
    std::vector<std::pair<std::vector<DATA_LINEAR32_3>, uint32_t>> curves;
    const auto curve = [&](const std::vector<DATA_LINEAR32_3> &keys) {
        for (const auto &[k, at] : curves)
            if (k.size() == keys.size() && !std::memcmp(k.data(), keys.data(), k.size() * sizeof k[0]))
                return at;
        const CR_FCURVE c = {kCraNew, CR_LINEAR32, uint16_t(keys.size()),
                             append(file, keys.data(), keys.size())};
        curves.emplace_back(keys, append(file, &c, 1));
        return curves.back().second;
    };
    for (size_t i = 0; i < actions.size(); i++) {
        const Action &a = actions[i];
        CR_ACTION action = {};
        action.frame_start = a.start;
        action.frame_end = a.end;
        std::vector<CR_ATTR> attrs;
        for (const Curve &c : a.curves)
            attrs.push_back({{c.valid, int16_t(c.joint), c.attr, c.order}, 0, curve(c.keys)});
        action.num_attr_a = uint16_t(attrs.size());
        action.ptr_offset_attr_a = append(file, attrs.data(), attrs.size());
        action.num_exp = uint16_t(a.expressions.size());
        action.data_size_exp = sizeof(CR_EXPRESSION);
        action.ptr_offset_exp = append(file, a.expressions.data(), a.expressions.size());
        in<CR_ACTION>(file, sizeof header, int(i)) = action;
        auto &most = in<CR_MOTION_HEADER>(file, 0).max_num_attr_a;
        most = std::max(most, action.num_attr_a);
    }
    return file;
}

using Timeline = std::vector<CR_PTN_EVENT>;

inline Bytes ptn_file(const std::vector<Timeline> &patterns) {
    Bytes file(4 * (patterns.size() + 2));
    in<int32_t>(file, 0) = int32_t(patterns.size());
    for (size_t i = 0; i < patterns.size(); i++) {
        const uint32_t at = append(file, patterns[i].data(), patterns[i].size());
        in<uint32_t>(file, 4, int(i)) = at;
    }
    in<uint32_t>(file, 4, int(patterns.size())) = uint32_t(file.size());
    return file;
}

inline uint32_t to_heap(const Bytes &file) {
    void *at = _pxMalloc(uint32_t(file.size()));
    std::memcpy(at, file.data(), file.size());
    return uint32_t(reinterpret_cast<uintptr_t>(at));
}

// With its motions, ready to play. `type` 1: whole bodies.
inline _paxPx3MDL *animated(uint32_t image, uint32_t cra, uint32_t ptn, int type = 1) {
    _paxPx3MDL *model = paxPx3CreateModel(image, kPx3Shown);
    cr_Animation_initialize(cra);
    model->cr_animation.ptr_motion_data = cr_table<CR_MOTION_HEADER>(cra);
    model->cr_pattern.ptr_pattern = cr_table<int32_t>(ptn);
    type ? cr_Animation_pattern_initialize_instance2(model) : cr_Animation_pattern_initialize_instance(model);
    return model;
}
