/*
 * Inverts a turn with a move, and adds axis turns by multiplying from the left, so the translation
 * of `m` turns too.
 */
#include "console/libvu0.h"

void sceVu0InversMatrix(MATRIX &to, const MATRIX &m) {
    // A copy, because the transpose overwrites `m` when `to` is the same matrix.
    const VECTOR move = m[3];
    MATRIX turn = m;
    turn[0].w = turn[1].w = turn[2].w = 0;
    turn[3] = {0, 0, 0, 1};
    sceVu0TransposeMatrix(to, turn);
    // Needs the transposed turn in `to`: a quarter turn about z with move (5, 0, 0) gives (0, 5,
    // 0).
    sceVu0ApplyMatrix(to[3], to, {-move.x, -move.y, -move.z, 1});
}

void sceVu0RotMatrixX(MATRIX &to, const MATRIX &m, float angle) {
    const float s = std::sin(angle), c = std::cos(angle);
    sceVu0MulMatrix(to, {{{1, 0, 0, 0}, {0, c, s, 0}, {0, -s, c, 0}, {0, 0, 0, 1}}}, m);
}
void sceVu0RotMatrixY(MATRIX &to, const MATRIX &m, float angle) {
    const float s = std::sin(angle), c = std::cos(angle);
    // A quarter turn takes z to x and x to -z.
    sceVu0MulMatrix(to, {{{c, 0, -s, 0}, {0, 1, 0, 0}, {s, 0, c, 0}, {0, 0, 0, 1}}}, m);
}
void sceVu0RotMatrixZ(MATRIX &to, const MATRIX &m, float angle) {
    const float s = std::sin(angle), c = std::cos(angle);
    sceVu0MulMatrix(to, {{{c, s, 0, 0}, {-s, c, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}}, m);
}

void sceVu0RotMatrix(MATRIX &to, const MATRIX &m, const VECTOR &angles) {
    const VECTOR a = angles; // They may lie in `to`.
    sceVu0RotMatrixZ(to, m, a.z);
    sceVu0RotMatrixY(to, to, a.y);
    sceVu0RotMatrixX(to, to, a.x);
}
