// Motion files (.CRA): all motions of one skeleton. disc/ writes them, cr_motion.cpp makes them ready.
//
// A motion is an action. Its attribute records bind curves to the joints of a model, by number, and its
// expression records are controllers that run after the curves: aims, legs that reach for a point, claws.
// Together they pose the joints; a joint that an action doesn't name stays as it is.
//
//     CR_MOTION_HEADER
//     CR_ACTION[num_action]     an action's number is its place here
//     for each action
//         CR_ATTR[num_attr_a]
//         CR_EXPRESSION[num_exp], one every data_size_exp bytes
//     CR_FCURVE, each with its keys; several attribute records may share one
//
// The parts may lie in any order. Every offset counts bytes from the start of the file and is a multiple of
// 4, that of a DATA_BEZIER32_3 one of 16; cr_Animation_initialize turns it into an address, once, in place. A
// table without entries has any offset in the file.
//
// The order of attribute records counts:
//   - Actions that are blended with one another pair them by place. They list the same joints and channels in
//     the same order.
//   - Record 0 is the root's translation and record 1 its rotation, both of joint 0. What they move in
//     a frame is what the game moves the whole machine by; an expression CR_EXP_ROOT then puts joint 0 back.
//
// Units play two actions at a time: for the motion n of their patterns action 2 n poses the lower body and
// 2 n + 1 the upper one, each with the joints of its half. The lower one has the root and gives the length.
#pragma once
#include <cstddef>
#include <cstdint>

constexpr uint8_t kCraNew = 1; // the MAGIC of a file, and of each curve, before it is made ready

struct CR_MOTION_HEADER {
    uint8_t MAGIC;
    uint8_t id;
    uint16_t version_major, version_minar;
    uint16_t num_action;
    uint32_t ptr_offset_action;
    uint16_t max_num_attr_s;
    uint16_t max_num_attr_a; // the most of any action
    uint16_t max_num_exp;
};

struct CR_ACTION {
    uint8_t MAGIC;
    uint8_t id;
    float frame_start, frame_end;
    uint16_t num_attr_s; // a second kind of attributes, which nothing reads
    uint32_t ptr_offset_attr_s;
    uint16_t num_attr_a;
    uint32_t ptr_offset_attr_a;
    uint16_t num_exp;
    uint16_t data_size_exp; // a multiple of 4
    uint32_t ptr_offset_exp;
};

// The values of CR_BIND::attr.
enum : uint8_t {
    CR_ATTR_SCALE,     // kept, but joints have no scale
    CR_ATTR_ROTATE,    // in degrees, turning in the order rOrder
    CR_ATTR_TRANSLATE, //
    CR_ATTR_ROTATE_XZY // the joint turns only when it is next moved or looked at
};

// Orders of rotation: the axis named first turns first.
enum CR_RORDER : uint8_t { kXYZ, kYZX, kZXY, kXZY, kYXZ, kZYX, kAUTO, kLAST_RORDER };

struct CR_BIND {
    uint8_t valid;  // 0: not applied, but the record keeps its place and names a joint and a curve
    int16_t crd_no; // joint
    uint8_t attr;
    uint8_t rOrder;
};

struct CR_ATTR {
    CR_BIND bind;
    uint8_t precision;
    uint32_t ptr_offset_fcurve;
};

// The values of CR_FCURVE::inter. Each has a record for its keys below.
enum : uint8_t { CR_LINEAR32, CR_BEZIER32, CR_LINEAR16, CR_BEZIER16 };

struct CR_FCURVE {
    uint8_t MAGIC;
    uint8_t inter;
    uint16_t key_num; // at least 1; their frames ascend
    uint32_t ptr_offset_data;
};

struct DATA_LINEAR32_3 {
    float value0, value1, value2;
    float frame;
};

struct alignas(16) DATA_BEZIER32_3 {
    float value0, value1, value2;
    float frame;
    float intan0, intan1, intan2; // the slopes, per frame, on arriving here
    float dummy0;
    float outtan0, outtan1, outtan2; // the slopes on leaving
    float dummy1;
};

// The 16-bit keys count everything in tenths, frames and slopes too.
struct DATA_LINEAR16_3 {
    int16_t value0, value1, value2;
    int16_t frame;
};

struct DATA_BEZIER16_3 {
    int16_t value0, value1, value2;
    int16_t frame;
    int16_t intan0, intan1, intan2;
    int16_t outtan0, outtan1, outtan2;
};

static_assert(sizeof(CR_MOTION_HEADER) == 20 && sizeof(CR_ACTION) == 36 && sizeof(CR_BIND) == 6 &&
              sizeof(CR_ATTR) == 12 && sizeof(CR_FCURVE) == 8);
static_assert(sizeof(DATA_LINEAR32_3) == 16 && sizeof(DATA_BEZIER32_3) == 48 &&
              sizeof(DATA_LINEAR16_3) == 8 && sizeof(DATA_BEZIER16_3) == 20);

// Types of expressions, each with the member of CR_EXPRESSION that it reads. They run in the order of the
// file, and each sees what the earlier ones did.
enum : uint8_t {
    CR_EXP_LOCK_SCALE,        // LOCK: the joint has these numbers
    CR_EXP_LOCK_ROTATE,       // LOCK
    CR_EXP_LOCK_TRANSLATE,    // LOCK
    CR_EXP_CNS_SCALE,         // CNS: the joint has another's
    CR_EXP_CNS_ROTATE,        // CNS
    CR_EXP_CNS_TRANSLATE,     // CNS
    CR_EXP_SKELETON,          // SIK: two bones reach for a joint
    CR_EXP_SKELETON_VARIABLE, // SIK_variable: bones times minus the dial's y translation
    CR_EXP_AIM,               // AIM: the joint points at another
    CR_EXP_ROOT = 11,         // joint 0 goes where the instance has it (CR_ANIMATION::variable)
    CR_EXP_WZ_HEADON,         // LOCKON: a head looks at the enemy
    CR_EXP_WZ_SHOOT,          // LOCKON: a joint points where the machine shoots
    CR_EXP_WZ_STEP,           // WZ_STEP: feet tilt with the ground, and the body leans with them
    CR_EXP_WZ_ARM01 = 17,     // WZ_ARM01: a plate lifts before the knee
    CR_EXP_WZ_SHOULDER,       // WZ_SHOULDER: a shoulder plate gives way to the arm
    CR_EXP_YW2_PIPE,          // YW2_pipe: a hose of five parts between two joints
    CR_EXP_WUF_CLAW,          // WUF_claw: fingers close as the dial turns about y; so do all claws
    CR_EXP_WUF_ARM,           // WUF_arm
    CR_EXP_WUF_LEG,           // WUF_leg: parts along a curve; so are the arms and legs of FIK and DWI
    CR_EXP_WUF_EYE,           // WUF_eye: an eye slides along its track as the dial turns about y; so do all
    CR_EXP_BUQ_TIRE,          // BUQ_tire: wheels turn by the dial's turn about x, in every frame
    CR_EXP_BUQ_CATERPILLAR,   // BUQ_caterpillar: which of several tracks shows, and how far it has run
    CR_EXP_BUQ_STEP,          // BUQ_STEP: the body tilts with the ground
    CR_EXP_FIK_CLAW,          // FIK_claw
    CR_EXP_FIK_ARM,           // FIK_arm
    CR_EXP_FIK_EYE,           // FIK_eye
    CR_EXP_KUX_EYE,           // AIM: an eye looks at the enemy; only crd_no_model and aim_axis count
    CR_EXP_SKELETON_SIMILAR,  // SIK_similar: bones times the dial's turn about y, by -4.5 degrees
    CR_EXP_QOV_CLAW,          // QOV_claw
    CR_EXP_QOV_ARM,           // QOV_arm: two bones of several parts, which the dial pushes out
    CR_EXP_QOV_EYE,           // QOV_eye
    CR_EXP_WZ_WAIST,          // LOCKON: as WZ_SHOOT, seen from joint 0
    CR_EXP_HEB_SHOULDER,      // HEB_shoulder
    CR_EXP_HEB_EYE,           // HEB_eye
    CR_EXP_QU1_GAT,           // QU1_gat: the dial turns a barrel, then pushes it out
    CR_EXP_DWI_CLAW,          // DWI_claw
    CR_EXP_DWI_ARM,           // DWI_arm
    CR_EXP_DWI_LEG,           // DWI_leg
    CR_EXP_DWI_EYE,           // DWI_eye
    CR_EXP_AIM_LIMITED,       // AIM_limited
    CR_EXP_TYPES
};

// Which end of a joint points at its target.
enum CR_AXIS : uint8_t { kX, kY, kZ, kNX, kNY, kNZ, kLAST_AXIS };

constexpr int16_t kNoJoint = 0x7FFF; // a crd_no_base: model and target have the same parent

struct CR_LIMIT { // radians from straight ahead, as a machine that looks along -z (kNZ) has them
    float up, down, left, right;
};

// crd_no... are joints and obj_no... objects; one that isn't needed is 0.
union CR_EXPRESSION {
    uint8_t bytes[72]; // first, so that {} clears all of it
    struct {
        uint8_t type;
        uint8_t valid; // 0: switched off
    };
    struct {
        uint8_t type, valid;
        int16_t crd_no_model;
        uint8_t type_coord;
        float value0, value1, value2; // rotations in radians
    } LOCK;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model, crd_no_target;
        uint8_t type_coord; // for translations; 1: the same place in the world, otherwise the same numbers
    } CNS;
    struct {
        // The bones lie along y and bend about x. They don't turn to the goal: an aim of jnt1's parent,
        // placed before, has to do that.
        uint8_t type, valid;
        int16_t crd_no_jroot;
        int16_t crd_no_jnt1, crd_no_jnt2, crd_no_jnt3; // start, middle and end of the two bones
        int16_t crd_no_handle;                         // where jnt3 is to be
        float init_j2, init_j3;                        // the bones' lengths
        float side;                                    // 1 or -1: to which side the middle bends
        int16_t crd_no_w;                              // a dial for the bones' lengths; not for SIK
    } SIK, SIK_variable, SIK_similar;
    struct {
        uint8_t type, valid;
        int16_t crd_no_base, crd_no_model, crd_no_target;
        uint8_t aim_axis;
        CR_LIMIT limit; // AIM_limited. KEPT: for kNZ `up` limits the way down, and `down` the way up
    } AIM, AIM_limited;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model;
        uint8_t aim_axis;
        CR_LIMIT limit;
        float velocity;
        float offset_x, offset_y, offset_z;
        float left_weight, right_weight; // both or neither
        int16_t crd_no_mune, crd_no_koshi;
    } LOCKON;
    struct {
        // crd_no_root moves on from where it is: it needs a curve that puts it there. KEPT: nothing reads the
        // second limits and side_root.
        uint8_t type, valid;
        int16_t crd_no_feet_prg, crd_no_feet_prg_r, crd_no_feet_prg_l, crd_no_root;
        float front_limit0, front_limit1, front_root_x, front_root_y, front_root_z;
        float rear_limit0, rear_limit1, rear_root_x, rear_root_y, rear_root_z;
        float side_limit0, side_limit1, side_root_x, side_root_y, side_root_z;
    } WZ_STEP;
    struct {
        uint8_t type, valid;
        int16_t crd_no_koshi, crd_no_arm01, crd_no_ashi, crd_no_hiza;
    } WZ_ARM01;
    struct {
        uint8_t type, valid;
        int16_t crd_no_kata, crd_no_sld, crd_no_ude, crd_no_hizi;
        float wise; // 1 or -1: the side
    } WZ_SHOULDER, HEB_shoulder;
    struct {
        uint8_t type, valid;
        int16_t crd_no_base, crd_no_pipe[5], crd_no_target;
        float wise;
    } YW2_pipe;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[3], crd_no_target;
    } WUF_claw;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[3], crd_no_target[3];
    } WUF_arm;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[4], crd_no_target[2];
    } WUF_leg;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model, crd_no_target;
    } WUF_eye, FIK_eye, QOV_eye, HEB_eye, DWI_eye;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[7], crd_no_target;
    } BUQ_tire;
    struct {
        uint8_t type, valid;
        int16_t obj_num, obj_no[9];
        int16_t crd_no_target, crd_no_tire;
        float tex_offset;
    } BUQ_caterpillar;
    struct {
        uint8_t type, valid;
        int16_t crd_no_feet_prg;
        float front_limit0, rear_limit0, side_limit0;
        float velocity;
    } BUQ_STEP;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[5], crd_no_target;
    } FIK_claw;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[4], crd_no_target[3];
    } FIK_arm;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[6], crd_no_target;
    } QOV_claw;
    struct { // starts as SIK_variable
        uint8_t type, valid;
        int16_t crd_no_jroot, crd_no_jnt1, crd_no_jnt2, crd_no_jnt3, crd_no_handle;
        float init_j2, init_j3, side;
        int16_t crd_no_w;
        int16_t crd_no_model[5];
    } QOV_arm;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[4], crd_no_target;
    } QU1_gat, DWI_claw;
    struct {
        uint8_t type, valid;
        int16_t crd_no_model[8], crd_no_target[3];
    } DWI_arm;
    struct {
        uint8_t type, valid;
        int16_t crd_no_jroot, crd_no_model[4], crd_no_target[3];
        float wise;
    } DWI_leg;
};
static_assert(sizeof(CR_EXPRESSION) == 72);
static_assert(offsetof(CR_EXPRESSION, LOCK.value0) == 8 && offsetof(CR_EXPRESSION, CNS.type_coord) == 6 &&
              offsetof(CR_EXPRESSION, SIK.init_j2) == 12 && offsetof(CR_EXPRESSION, SIK.crd_no_w) == 24 &&
              offsetof(CR_EXPRESSION, AIM.limit) == 12 && offsetof(CR_EXPRESSION, LOCKON.limit) == 8 &&
              offsetof(CR_EXPRESSION, LOCKON.crd_no_koshi) == 50 &&
              offsetof(CR_EXPRESSION, WZ_STEP.side_root_z) == 68 &&
              offsetof(CR_EXPRESSION, WZ_SHOULDER.wise) == 12 &&
              offsetof(CR_EXPRESSION, YW2_pipe.wise) == 16 &&
              offsetof(CR_EXPRESSION, BUQ_caterpillar.tex_offset) == 28 &&
              offsetof(CR_EXPRESSION, BUQ_STEP.velocity) == 16 &&
              offsetof(CR_EXPRESSION, QOV_arm.crd_no_model[4]) == 34 &&
              offsetof(CR_EXPRESSION, DWI_leg.wise) == 20);
