// Curves: from keys to a vector, and from vectors to joints.
#include "prg/ima/cr_core.h"

// ---- keys, whose four kinds differ in how they store a number ----

static float sTOf(int16_t stored) {
    // Works out an action's curves at a frame and writes the results to the joints of a model.
    // Keys come in 32-bit and 16-bit kinds, linear or cubic, and the small templates hide the
    // difference; a 16-bit number counts tenths, so 255 is 25.5. For each attribute, value_at
    // evaluates its curve and cr_Animation_fcurves_set_attr_params sets the scale, rotation or
    // translation, mixed beforehand with a second action or a pushed pose if there is one. The
    // motion file has to be made ready first, since its offsets are used here as addresses.
    return float(stored) * 0.1f;
}

template <class KEY> static float frame_of(const KEY &k) {
    if constexpr (sizeof k.frame == 2)
        return sTOf(k.frame);
    else
        return k.frame;
}

static VECTOR vector(float x, float y, float z) {
    return {x, y, z, 1};
}
static VECTOR vector(int16_t x, int16_t y, int16_t z) {
    return {sTOf(x), sTOf(y), sTOf(z), 1};
}
template <class KEY> static VECTOR value_of(const KEY &k) {
    return vector(k.value0, k.value1, k.value2);
}

// Returns the key that ends the frame's part of the curve: 0 before the first key, `num` after the last.
template <class KEY> static int BinarySearch(float frame, int num, const KEY *key) {
    if (num == 1 || frame <= frame_of(key[0]))
        return 0;
    if (!(frame < frame_of(key[num - 1])))
        return num;
    int low = 0, high = num - 1;
    // key[low] stays before the frame and key[high] at or after it. With keys at 0, 10, 20 and 30
    // and frame 20, middle 1 moves low to 1, middle 2 moves high to 2, and 2 is returned.
    while (low + 1 < high) {
        const int middle = (low + high) / 2;
        (frame_of(key[middle]) < frame ? low : high) = middle;
    }
    return high;
}

template <class KEY> static VECTOR linear(const KEY &a, const KEY &b, float frame) {
    // Frame 12 between keys at 10 and 20 gives t = 0.2, a fifth of the way to b. map_keys makes
    // sure that frames rise strictly, so the divisor isn't 0.
    const float from = frame_of(a), t = (frame - from) / (frame_of(b) - from);
    VECTOR value;
    sceVu0InterVectorXYZ(value, value_of(b), value_of(a), t);
    return value;
}

// A cubic between the two values, with the slopes that the keys give.
template <class KEY> static VECTOR bezier(const KEY &a, const KEY &b, float frame) {
    const float from = frame_of(a), t = frame - from, d = frame_of(b) - from, s = t / d;
    // The weight of b rises from 0 to 1 and is level at both ends: s = 0.25 gives 0.0625 * 2.5,
    // about 0.156.
    const float to_b = s * s * (3 - 2 * s);
    VECTOR value, term;
    sceVu0ScaleVector(value, value_of(a), 1 - to_b);
    // t is in frames, so a slope is a change of value per frame. This term and the next one vanish
    // at both keys, where the values alone count.
    sceVu0ScaleVector(term, vector(a.outtan0, a.outtan1, a.outtan2), t * (1 - s) * (1 - s));
    sceVu0AddVector(value, value, term);
    sceVu0ScaleVector(term, vector(b.intan0, b.intan1, b.intan2), t * s * (s - 1));
    sceVu0AddVector(value, value, term);
    sceVu0ScaleVector(term, value_of(b), to_b);
    sceVu0AddVector(value, value, term);
    // The sums above ran over w as well, so it has to be put back.
    value.w = 1;
    return value;
}

// Holds the first value before the first key and the last value after the last, so a curve never
// runs on past its keys.
template <class KEY>
static VECTOR interpolate(float frame, int num, const KEY *key,
                          VECTOR between(const KEY &a, const KEY &b, float frame)) {
    const int i = BinarySearch(frame, num, key);
    return i == 0 ? value_of(key[0]) : i == num ? value_of(key[num - 1]) : between(key[i - 1], key[i], frame);
}

void cr_Animation_fcurves_linear32_3_interp(VECTOR &value, float frame, int key_num,
                                            const DATA_LINEAR32_3 *key) {
    value = interpolate(frame, key_num, key, linear<DATA_LINEAR32_3>);
}

void cr_Animation_fcurves_get_values(VECTOR &value, float frame, const CR_FCURVE &curve) {
    const int num = curve.key_num;
    const uint32_t keys = curve.ptr_offset_data;
    switch (curve.inter) {
    case CR_LINEAR32:
        value = interpolate(frame, num, cr_table<DATA_LINEAR32_3>(keys), linear);
        break;
    case CR_BEZIER32:
        value = interpolate(frame, num, cr_table<DATA_BEZIER32_3>(keys), bezier);
        break;
    case CR_LINEAR16:
        value = interpolate(frame, num, cr_table<DATA_LINEAR16_3>(keys), linear);
        break;
    case CR_BEZIER16:
        value = interpolate(frame, num, cr_table<DATA_BEZIER16_3>(keys), bezier);
        break;
    }
}

// ---- attributes ----

static const CR_ATTR *attributes(const CR_ACTION &action) {
    return cr_table<CR_ATTR>(action.ptr_offset_attr_a);
}

static VECTOR value_at(const CR_ATTR &attr, float frame) {
    VECTOR value;
    cr_Animation_fcurves_get_values(value, frame, *cr_table<CR_FCURVE>(attr.ptr_offset_fcurve));
    return value;
}

static void cr_Animation_fcurves_set_attr_params(_paxPx3MDL *model, const CR_BIND &bind, VECTOR value) {
    switch (bind.attr) {
    case CR_ATTR_SCALE:
        cr_set_scale(model, bind.crd_no, value);
        break;
    case CR_ATTR_ROTATE:
        // Curves hold degrees and joints take radians. Each angle is brought into the range above
        // -pi and up to pi.
        value = {normalize_angle(value.x * kRadians), normalize_angle(value.y * kRadians),
                 normalize_angle(value.z * kRadians), 1};
        cr_set_rotate_rorder(model, bind.crd_no, value, bind.rOrder);
        break;
    case CR_ATTR_TRANSLATE:
        cr_set_translate(model, bind.crd_no, value);
        break;
    case CR_ATTR_ROTATE_XZY:
        cr_set_rotate(model, bind.crd_no, {value.x * kRadians, value.y * kRadians, value.z * kRadians, 1});
        break;
    }
}

void cr_Animation_transact_fcurves(_paxPx3MDL *model, const CR_ACTION &action, float frame) {
    const CR_ATTR *attr = attributes(action);
    for (int i = 0; i < action.num_attr_a; i++)
        if (attr[i].bind.valid)
            cr_Animation_fcurves_set_attr_params(model, attr[i].bind, value_at(attr[i], frame));
}

// KEPT: angles are blended as numbers. Half way from 170 to -170 degrees is 0.
void cr_Animation_transact_fcurves_blend(_paxPx3MDL *model, const CR_ACTION &action0, float frame0,
                                         const CR_ACTION &action1, float frame1, float ratio) {
    const CR_ATTR *attr0 = attributes(action0), *attr1 = attributes(action1);
    for (int i = 0; i < action0.num_attr_a; i++) {
        if (!attr0[i].bind.valid)
            continue;
        VECTOR value = value_at(attr0[i], frame0);
        // Attributes are paired by their place in the list, and the first action's binding says
        // where the result goes. Past the end of the second list, the first action's value stands
        // unmixed.
        if (i < action1.num_attr_a)
            sceVu0InterVectorXYZ(value, value_at(attr1[i], frame1), value, ratio);
        cr_Animation_fcurves_set_attr_params(model, attr0[i].bind, value);
    }
}

// Ratio 0 gives the pushed pose and 1 the curve. pushed[i] is used for attribute i of this action,
// so the pose must have been pushed with its attributes in the same order.
void cr_Animation_transact_fcurves_blend2(_paxPx3MDL *model, const VECTOR *pushed, const CR_ACTION &action,
                                          float frame, float ratio) {
    const CR_ATTR *attr = attributes(action);
    for (int i = 0; i < action.num_attr_a; i++) {
        if (!attr[i].bind.valid)
            continue;
        VECTOR value;
        sceVu0InterVectorXYZ(value, value_at(attr[i], frame), pushed[i], ratio);
        cr_Animation_fcurves_set_attr_params(model, attr[i].bind, value);
    }
}

void cr_Animation_attr_push_params(_paxPx3MDL *model, const CR_ACTION &action, VECTOR *pushed) {
    const CR_ATTR *attr = attributes(action);
    for (int i = 0; i < action.num_attr_a; i++) {
        const int joint = attr[i].bind.crd_no;
        // Switched-off attributes are stored too, so that i means the same here as in the blend.
        // `pushed` needs room for num_attr_a vectors.
        switch (attr[i].bind.attr) {
        case CR_ATTR_SCALE:
            pushed[i] = cr_get_scale(model, joint);
            break;
        case CR_ATTR_ROTATE:
        case CR_ATTR_ROTATE_XZY:
            // The angles go back to degrees, the unit of the curves that they will be mixed with.
            sceVu0ScaleVector(pushed[i], cr_get_rotate(model, joint), kDegrees);
            break;
        case CR_ATTR_TRANSLATE:
            pushed[i] = cr_get_translate(model, joint);
            break;
        }
    }
}

void cr_Animation_attr_get_value3(VECTOR &value, const CR_ACTION &action, int attr, float frame) {
    value = value_at(attributes(action)[attr], frame);
}

// ---- angles ----

float normalize_angle(float v) {
    if (std::fabs(v) > 50 * kPi) { // A large angle is reduced in one step.
        // An angle of 60.5 pi gives 30.75 turns, so part is 0.75 and the result 0.5 pi. A part of
        // 0 would give -pi, which is outside the range, so pi is returned.
        const float turns = (kPi + v) / (2 * kPi), part = turns - std::floor(turns);
        return part == 0 ? kPi : 2 * kPi * part - kPi;
    }
    while (v > kPi)
        v -= 2 * kPi;
    while (v <= -kPi)
        v += 2 * kPi;
    return v;
}

void normalize3(VECTOR &v) {
    // w is kept as it was. A vector too short to have a direction becomes (0, -1, 0), which avoids
    // dividing by nearly 0.
    const float length = norm3(v), w = v.w;
    if (length <= 0.0001f)
        v = {0, -1, 0, w};
    else
        v = {v.x / length, v.y / length, v.z / length, w};
}
