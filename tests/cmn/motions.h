// Small motion and pattern files, and models that they move, for tests and benchmarks.
#pragma once
#include "disc/motion/crafile.h"
#include "prg/ima/cr_core.h"
#include "tests/cmn/models.h"

template <class T> T &in(Bytes &file, uint32_t at, int i = 0) {
    return reinterpret_cast<T *>(&file[at])[i];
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
