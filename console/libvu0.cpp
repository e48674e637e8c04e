#include "console/libvu0.h"

void sceVu0InversMatrix(MATRIX &to, const MATRIX &m) {
    const VECTOR move = m[3];
    MATRIX turn = m;
    turn[0].w = turn[1].w = turn[2].w = 0;
    turn[3] = {0, 0, 0, 1};
    sceVu0TransposeMatrix(to, turn);
    sceVu0ApplyMatrix(to[3], to, {-move.x, -move.y, -move.z, 1});
}

// Every row of `m`, the translation's too, has its components a and b turned from a towards b.
static void turn(MATRIX &to, const MATRIX &m, int a, int b, float angle) {
    const float s = std::sin(angle), c = std::cos(angle);
    for (int i = 0; i < 4; i++) {
        VECTOR row = m[i];
        const float va = row[a], vb = row[b];
        row[a] = va * c - vb * s;
        row[b] = va * s + vb * c;
        to[i] = row;
    }
}

void sceVu0RotMatrixX(MATRIX &to, const MATRIX &m, float angle) {
    turn(to, m, 1, 2, angle);
}
void sceVu0RotMatrixY(MATRIX &to, const MATRIX &m, float angle) {
    turn(to, m, 2, 0, angle);
}
void sceVu0RotMatrixZ(MATRIX &to, const MATRIX &m, float angle) {
    turn(to, m, 0, 1, angle);
}

void sceVu0RotMatrix(MATRIX &to, const MATRIX &m, const VECTOR &angles) {
    const VECTOR a = angles; // may lie in `to`
    sceVu0RotMatrixZ(to, m, a.z);
    sceVu0RotMatrixY(to, to, a.y);
    sceVu0RotMatrixX(to, to, a.x);
}
