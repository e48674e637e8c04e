// Arithmetic on points and directions. It takes x, y and z; a result has the w of the first vector, so a
// point that is moved stays a point.
#pragma once
#include "console/libvu0.h"
#include <algorithm>
#include <numbers>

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
inline VECTOR GmLevel(const VECTOR &v) {
    return {v.x, 0, v.z, 0};
}
// From `from` towards `to`, by `most` at most.
inline VECTOR GmApproach(const VECTOR &from, const VECTOR &to, float most) {
    const float way = GmLength(to - from);
    return way <= most ? to : from + (to - from) * (most / way);
}

// ---- headings ----

constexpr float kHalfTurn = std::numbers::pi_v<float>, kOneDegree = kHalfTurn / 180;

// The same angle, from -pi to pi.
inline float GmWrap(float angle) {
    return std::remainder(angle, 2 * kHalfTurn);
}
// The turn that leads from one heading towards another, `most` at most.
inline float GmTurnTo(float from, float to, float most = kHalfTurn) {
    return std::clamp(GmWrap(to - from), -most, most);
}
// The heading 0 faces +z, and grows to the right. A pitch above 0 is down.
inline float GmHeading(const VECTOR &way) {
    return std::atan2(way.x, way.z);
}
inline float GmPitch(const VECTOR &way) {
    return std::atan2(way.y, GmLengthXZ(way));
}
inline VECTOR GmFacing(float heading, float pitch = 0) {
    const float level = std::cos(pitch);
    return {std::sin(heading) * level, std::sin(pitch), std::cos(heading) * level, 0};
}
