// The vector library: vectors and matrices of 32-bit floats.
//
// A matrix is four rows: the images of the x, y and z axes, and the translation. A point p goes to
// p.x * m[0] + p.y * m[1] + p.z * m[2] + p.w * m[3]. Angles are radians, turns are right-handed. Every result
// may be written over an argument.
//
// The vector units know no infinity and no NaN: what would be one is the largest number here (vu0Div,
// vu0Sqrt), and a zero vector normalises to zero.
#pragma once
#include <cfloat>
#include <cmath>
#include <immintrin.h>

struct alignas(16) VECTOR {
    float x, y, z, w;
    float &operator[](int i) { return reinterpret_cast<float *>(this)[i]; }
    const float &operator[](int i) const { return reinterpret_cast<const float *>(this)[i]; }
};

struct MATRIX {
    VECTOR row[4];
    VECTOR &operator[](int i) { return row[i]; }
    const VECTOR &operator[](int i) const { return row[i]; }
};

inline float vu0Div(float a, float b) {
    const float q = a / b;
    return std::fabs(q) <= FLT_MAX ? q : std::signbit(a) == std::signbit(b) ? FLT_MAX : -FLT_MAX;
}
inline float vu0Sqrt(float a) {
    return std::sqrt(std::fabs(a));
}

inline __m128 vu0Load(const VECTOR &v) {
    return _mm_load_ps(&v.x);
}
inline void vu0Store(VECTOR &to, __m128 v) {
    _mm_store_ps(&to.x, v);
}

inline void sceVu0AddVector(VECTOR &to, const VECTOR &a, const VECTOR &b) {
    vu0Store(to, _mm_add_ps(vu0Load(a), vu0Load(b)));
}
inline void sceVu0SubVector(VECTOR &to, const VECTOR &a, const VECTOR &b) {
    vu0Store(to, _mm_sub_ps(vu0Load(a), vu0Load(b)));
}
inline void sceVu0ScaleVector(VECTOR &to, const VECTOR &v, float by) {
    vu0Store(to, _mm_mul_ps(vu0Load(v), _mm_set1_ps(by)));
}
inline void sceVu0CopyVectorXYZ(VECTOR &to, const VECTOR &v) {
    to.x = v.x;
    to.y = v.y;
    to.z = v.z;
}
// The result is a * t + b * (1 - t), with the w of `a`.
inline void sceVu0InterVectorXYZ(VECTOR &to, const VECTOR &a, const VECTOR &b, float t) {
    const float w = a.w;
    vu0Store(to,
             _mm_add_ps(_mm_mul_ps(vu0Load(a), _mm_set1_ps(t)), _mm_mul_ps(vu0Load(b), _mm_set1_ps(1 - t))));
    to.w = w;
}

// Only x, y and z count.
inline float sceVu0Dot(const VECTOR &a, const VECTOR &b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// w becomes 0.
inline void sceVu0Cross(VECTOR &to, const VECTOR &a, const VECTOR &b) {
    to = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x, 0};
}
// x, y and z get the length 1, and w becomes 0.
inline void sceVu0Normalize(VECTOR &to, const VECTOR &v) {
    const float length = std::sqrt(sceVu0Dot(v, v));
    const float by = length > 0 ? 1 / length : 0;
    to = {v.x * by, v.y * by, v.z * by, 0};
}

inline __m128 vu0Apply(const MATRIX &m, __m128 v) {
    const __m128 x = _mm_mul_ps(vu0Load(m[0]), _mm_shuffle_ps(v, v, 0x00));
    const __m128 y = _mm_mul_ps(vu0Load(m[1]), _mm_shuffle_ps(v, v, 0x55));
    const __m128 z = _mm_mul_ps(vu0Load(m[2]), _mm_shuffle_ps(v, v, 0xAA));
    const __m128 w = _mm_mul_ps(vu0Load(m[3]), _mm_shuffle_ps(v, v, 0xFF));
    return _mm_add_ps(_mm_add_ps(x, y), _mm_add_ps(z, w));
}
inline void sceVu0ApplyMatrix(VECTOR &to, const MATRIX &m, const VECTOR &v) {
    vu0Store(to, vu0Apply(m, vu0Load(v)));
}
// The product applies `b` first, and then `a`.
inline void sceVu0MulMatrix(MATRIX &to, const MATRIX &a, const MATRIX &b) {
    const __m128 r0 = vu0Apply(a, vu0Load(b[0])), r1 = vu0Apply(a, vu0Load(b[1]));
    const __m128 r2 = vu0Apply(a, vu0Load(b[2])), r3 = vu0Apply(a, vu0Load(b[3]));
    vu0Store(to[0], r0);
    vu0Store(to[1], r1);
    vu0Store(to[2], r2);
    vu0Store(to[3], r3);
}

inline void sceVu0UnitMatrix(MATRIX &to) {
    to = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
}
inline void sceVu0TransposeMatrix(MATRIX &to, const MATRIX &m) {
    __m128 r0 = vu0Load(m[0]), r1 = vu0Load(m[1]), r2 = vu0Load(m[2]), r3 = vu0Load(m[3]);
    _MM_TRANSPOSE4_PS(r0, r1, r2, r3);
    vu0Store(to[0], r0);
    vu0Store(to[1], r1);
    vu0Store(to[2], r2);
    vu0Store(to[3], r3);
}
// This inverts a matrix that only turns and moves. KEPT: with scale or shear it isn't the inverse.
void sceVu0InversMatrix(MATRIX &to, const MATRIX &m);

// The result applies `m`, and then turns about an axis through the origin.
void sceVu0RotMatrixX(MATRIX &to, const MATRIX &m, float angle);
void sceVu0RotMatrixY(MATRIX &to, const MATRIX &m, float angle);
void sceVu0RotMatrixZ(MATRIX &to, const MATRIX &m, float angle);
// It turns about z, then y, then x.
void sceVu0RotMatrix(MATRIX &to, const MATRIX &m, const VECTOR &angles);
