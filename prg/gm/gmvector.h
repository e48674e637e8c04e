// Arithmetic on points and directions. It takes x, y and z; a result has the w of the first vector, so a
// point that is moved stays a point.
#pragma once
#include "console/libvu0.h"

inline VECTOR operator+(const VECTOR &a, const VECTOR &b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w};
}
inline VECTOR operator-(const VECTOR &a, const VECTOR &b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w};
}
inline VECTOR operator*(const VECTOR &v, float by) {
    return {v.x * by, v.y * by, v.z * by, v.w};
}
inline VECTOR &operator+=(VECTOR &a, const VECTOR &b) {
    return a = a + b;
}

inline float GmLength(const VECTOR &v) {
    return std::sqrt(sceVu0Dot(v, v));
}
inline float GmLengthXZ(const VECTOR &v) {
    return std::sqrt(v.x * v.x + v.z * v.z);
}
// Of length 1 with w 0; no direction stays none.
inline VECTOR GmUnit(VECTOR v) {
    sceVu0Normalize(v, v);
    return v;
}
inline VECTOR GmCross(const VECTOR &a, const VECTOR &b) {
    VECTOR cross;
    sceVu0Cross(cross, a, b);
    return cross;
}
// A point through a matrix, whatever its w; and a direction, which the matrix only turns.
inline VECTOR GmPlace(const MATRIX &m, const VECTOR &point) {
    VECTOR placed;
    sceVu0ApplyMatrix(placed, m, {point.x, point.y, point.z, 1});
    return placed;
}
inline VECTOR GmTurn(const MATRIX &m, const VECTOR &direction) {
    VECTOR turned;
    sceVu0ApplyMatrix(turned, m, {direction.x, direction.y, direction.z, 0});
    return turned;
}
