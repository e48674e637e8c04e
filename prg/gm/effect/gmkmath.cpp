// Directions and angles, splines, and timed changes of a structure's members.
#include "prg/gm/effect/gmkkinds.h"
#include <utility>

VECTOR gmkCamDir = {0, 0, 1, 0};

float mkGetDistanceXZ(const VECTOR &from, const VECTOR &at) {
    return GmLengthXZ(at - from);
}

float mkGetDistance(const VECTOR &from, const VECTOR &at) {
    return GmLength(at - from);
}

float mkCalcAngleXY(const VECTOR &from, const VECTOR &at) {
    return std::atan2(at.y - from.y, at.x - from.x);
}

void mkCalcAng2VecYXZ(VECTOR &vec, const VECTOR &ang) {
    const float level = std::cos(ang.x);
    vec = {level * std::sin(ang.y), -std::sin(ang.x), level * std::cos(ang.y), 0};
}

void mkCalcVec2Ang(VECTOR &ang, const VECTOR &vec) {
    ang = {std::atan2(-vec.y, GmLengthXZ(vec)), std::atan2(vec.x, vec.z), 0, 0};
}

void mkCalcMat2AngYXZ(VECTOR &ang, const MATRIX &m) {
    ang = {-std::asin(std::clamp(m[2].y, -1.f, 1.f)), std::atan2(m[2].x, m[2].z), std::atan2(m[0].y, m[1].y),
           0};
}

void mkSetRandamFVector(VECTOR &dst, const _MKRANDFVECTOR *param) {
    for (int c = 0; c < 4; c++) {
        const int mask = param->rdlv[c];
        dst[c] = param->min[c] + (mask ? param->rdmul[c] * float(mask / 2 - (std::rand() & mask)) : 0);
    }
}

void mkEtcMain() {
    mkCalcAng2VecYXZ(gmkCamDir, Cmn_Cam_Ang);
}

int mkCheckCamArea(const VECTOR &cpos, const VECTOR &target) {
    return sceVu0Dot(gmkCamDir, target - cpos) >= 0;
}

// ---- splines ----

// A cubic spline with free ends, whose parameter is the length along the chords.
int mkCalcSpline(const VECTOR *points, VECTOR *buffer, int count, int lagstep) {
    if (count < 3 || count > kMkSplineBase || lagstep < 3 * count || lagstep + count - 1 > kMkSplinePoints)
        return -1;
    const int last = count - 1;

    // Points that coincide get a chord too short to see, along which the curve doesn't move.
    constexpr float kShortest = 1e-3f;
    float length[kMkSplineBase];
    __m128 slope[kMkSplineBase];
    for (int i = 0; i < last; i++) {
        length[i] = std::max(mkGetDistance(points[i], points[i + 1]), kShortest);
        slope[i] = (vu0Load(points[i + 1]) - vu0Load(points[i])) / length[i];
    }

    // Each tangent depends on its neighbours. Going forward leaves tangent[i] + above[i] * tangent[i + 1]
    // known.
    float above[kMkSplineBase];
    __m128 tangent[kMkSplineBase];
    above[0] = .5f;
    tangent[0] = slope[0] * 1.5f;
    for (int i = 1; i < last; i++) {
        const float before = length[i - 1], after = length[i];
        const float diagonal = 2 * (before + after) - after * above[i - 1];
        above[i] = before / diagonal;
        tangent[i] = (3 * (before * slope[i] + after * slope[i - 1]) - after * tangent[i - 1]) / diagonal;
    }
    tangent[last] = (3 * slope[last - 1] - tangent[last - 1]) / (2 - above[last - 1]);
    for (int i = last - 1; i >= 0; i--)
        tangent[i] -= above[i] * tangent[i + 1];

    const int samples = (lagstep - 1) / last + 1;
    VECTOR *out = buffer;
    for (int i = 0; i < last; i++) {
        const __m128 square = 3 * slope[i] - 2 * tangent[i] - tangent[i + 1];
        const __m128 cube = tangent[i] + tangent[i + 1] - 2 * slope[i];
        for (int k = 0; k < samples; k++, out++) {
            const float t = float(k) / float(samples);
            vu0Store(*out, vu0Load(points[i]) + length[i] * t * (tangent[i] + t * (square + t * cube)));
            out->w = 1;
        }
    }
    *out = {points[last].x, points[last].y, points[last].z, 1};
    return last * samples + 1;
}

int mkCreateSpline(_MK_SPLINE *spline) {
    if (spline->nbase < 3 || spline->ndiv < 3)
        return -1;
    spline->pos_base = static_cast<VECTOR *>(mkMalloc(size_t(spline->nbase) * sizeof(VECTOR)));
    spline->pos_buf = static_cast<VECTOR *>(mkMalloc(kMkSplinePoints * sizeof(VECTOR)));
    if (spline->pos_base && spline->pos_buf)
        return 0;
    mkReleaseSpline(spline);
    return -1;
}

int mkReleaseSpline(_MK_SPLINE *spline) {
    mkFree(std::exchange(spline->pos_base, nullptr));
    mkFree(std::exchange(spline->pos_buf, nullptr));
    return 0;
}

// ---- timed changes ----

constexpr std::array<int, CH_COORDPARAM_MEMBERS> mkStructOfs_COORDPARAM = [] {
    std::array<int, CH_COORDPARAM_MEMBERS> at{};
    for (int i = 0; i < CH_COORDPARAM_MEMBERS; i++)
        at[i] = i * int(sizeof(float));
    return at;
}();

constexpr std::array<int, CH_GROUP_MEMBERS> mkStructOfs_MKPTCLGRP01 = [] {
    std::array<int, CH_GROUP_MEMBERS> at{};
    const auto members = [&](int first, int count, size_t offset, size_t size) {
        for (int i = 0; i < count; i++)
            at[first + i] = int(offset + i * size);
    };
    members(CH_NPTCL, 4, offsetof(_MKPTCLGRP01, nptcl), 4);
    size_t range = offsetof(_MKPTCLGRP01, ptcl_col);
    for (int first = CH_PTCL_COL; first < CH_POS; first += 12, range += sizeof(_MKRANDFVECTOR)) {
        members(first, 8, range, 4);
        members(first + 8, 4, range + offsetof(_MKRANDFVECTOR, rdlv), 2);
    }
    members(CH_POS, CH_GROUP_MEMBERS - CH_POS, offsetof(_MKPTCLGRP01, pos), 4);
    return at;
}();

namespace {

// Whole numbers of either sign wrap alike, so all are worked on as unsigned ones of their width.
template <class T> void change_integer(uint8_t *member, const _MKCHDAT &change, bool is_signed) {
    T value;
    std::memcpy(&value, member, sizeof value);
    const uint32_t operand = is_signed ? uint32_t(change.dat_int32) : change.dat_uint32;
    const int64_t shift = std::make_signed_t<T>(operand);
    switch (change.actid[0]) {
    case CH_ADD:
        value = T(value + operand);
        break;
    case CH_EQU:
        value = T(operand);
        break;
    case CH_MUL:
        value = T(value * operand);
        break;
    case CH_SHFT:
        if (is_signed)
            value = T(shift > 0 ? uint32_t{value} << shift % 32 : uint32_t{value} >> -shift % 32);
        break;
    }
    std::memcpy(member, &value, sizeof value);
}

void change_float(uint8_t *member, const _MKCHDAT &change) {
    float value;
    std::memcpy(&value, member, sizeof value);
    switch (change.actid[0]) {
    case CH_ADD:
        value += change.dat_float;
        break;
    case CH_EQU:
        value = change.dat_float;
        break;
    case CH_MUL:
        value *= change.dat_float;
        break;
    case CH_ANGLE:
        value = mkWrapAngle(value + change.dat_float * kMkRadians);
        break;
    }
    std::memcpy(member, &value, sizeof value);
}

void mkChangeStructParamCALC(uint8_t *member, const _MKCHDAT &change) {
    const uint8_t type = change.actid[1];
    if (type == CH_S8 || type == CH_U8)
        change_integer<uint8_t>(member, change, type == CH_S8);
    else if (type == CH_S16 || type == CH_U16)
        change_integer<uint16_t>(member, change, type == CH_S16);
    else if (type == CH_S32 || type == CH_U32)
        change_integer<uint32_t>(member, change, type == CH_S32);
    else if (type == CH_FLOAT)
        change_float(member, change);
}

} // namespace

void mkChangeStructParam(void *str, const _MKCHDAT *dat, const int *ofsenum, int frame) {
    for (; dat->frame != -1; dat = dat->next ? static_cast<const _MKCHDAT *>(dat->next) : dat + 1)
        if (dat->frame <= frame && int64_t{frame} - dat->frame < dat->nloop)
            mkChangeStructParamCALC(static_cast<uint8_t *>(str) + ofsenum[dat->chenum], *dat);
}
