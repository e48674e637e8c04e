// The pattern events that make effects and fire shots. Each family answers whether the event was its own.
#include "prg/gm/effect/gmkevents.h"
#include "console/machine.h"
#include "prg/gm/machines/machine.h"

namespace {

// The joints that events take for granted, each on the machine that the event is meant for.
constexpr int kTavsHand = 15, kTavsSensor = 32, kTavsBurner = 35, kYw2sHand = 48, kYw2sBurner = 70;
constexpr int kJowsHand = 34, kJowsFeet[] = {20, 13}, kBuqsHull = 4;

void set(VECTOR &to, const VECTOR &value) {
    sceVu0CopyVectorXYZ(to, value);
}

bool lives(int handle) {
    return mkEffFindObject2(handle);
}

// ---- the joint and the offset of the next effect ----

bool place_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    switch (e.type) { // clang-format off
    case PTN_EFF_TARGET_POS:       set(b.target_pos, e.x()); break;
    case PTN_EFF_SUPER:            b.gjoint = e.id; break;
    case PTN_EFF_ADJUST_TRANSLATE: b.param1.trans += e.x(); break;
    case PTN_EFF_ADJUST_ROTATE:    b.param1.rotate += e.x() * kMkRadians; break;
    case PTN_EFF_ADJUST_SCALE:     b.param1.scale += e.x(); break;
    case PTN_EFF_ADJUST_INIT:      b.param1 = kMkIdentity; break;
    default:                       return false;
    } // clang-format on
    return true;
}

// ---- burners ----

// A part that is no burner leaves the record as it was.
void prepare_burner(CR_EFFECT_BUF &b, int part) {
    if (mkPartEffect(part) == WZEFF_BURNER)
        GmkSetEffectBaseData(&b.burner, part);
}

int make_burner(const CR_EVENT &e, int joint, const COORDPARAM &prm) {
    e.buf.burner.skip_start = e.buf.cmn_skip_start;
    return mkEffHandle(GmkUserMakeWZEffect(e.joint(joint), &prm, &e.buf.burner, WZEFF_BURNER));
}

void step_flames(std::initializer_list<int> burners) {
    for (const int handle : burners)
        GmkEvent_BurnerNextStatus(mkEffFindObject2(handle));
}

// The second burner is on the next joint.
void cr_pattern_burner_open_core(CR_EFFECT_BUF &b, MK_PART part, int joint) {
    prepare_burner(b, part);
    b.bjoint1 = joint;
    b.bjoint2 = joint + 1;
}

void cr_Animation_pattern_burner_close(const CR_EVENT &e) {
    e.buf.burner1 = make_burner(e, e.buf.bjoint1, e.buf.param1);
    e.buf.burner2 = make_burner(e, e.buf.bjoint2, e.buf.param1);
}

void cr_Animation_pattern_burner_show(const CR_EVENT &e) {
    if (!lives(e.buf.burner1) || !lives(e.buf.burner2)) {
        cr_pattern_burner_open_core(e.buf, BURNER_TAV, kTavsBurner);
        cr_Animation_pattern_burner_close(e);
    }
    step_flames({e.buf.burner1, e.buf.burner2});
}

bool burner_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    _MK_EFF_BURNER_SCLCTRL &life = b.burner.bd_sclctrl;
    switch (e.type) { // clang-format off
    case PTN_BURNER_OPEN:         cr_pattern_burner_open_core(b, BURNER_TAV, kTavsBurner); break;
    case PTN_BURNER_YW2_OPEN:     cr_pattern_burner_open_core(b, BURNER_YW2, kYw2sBurner); break;
    case PTN_BURNER_YUB_OPEN:     cr_pattern_burner_open_core(b, BURNER_YUB, kYw2sBurner); break;
    case PTN_BURNER_CLOSE:        cr_Animation_pattern_burner_close(e); break;
    case PTN_BURNER_HUV_SKIP_START:
    case PTN_BURNER_SKIP_START:   b.cmn_skip_start = e.id; break;
    case PTN_BURNER_COL_MZL:      set(b.burner.col_mzl, e.x()); break;
    case PTN_BURNER_COL_TAIL:     set(b.burner.col_tail, e.x()); break;
    case PTN_BURNER_SUPER:        b.bjoint1 = e.id; b.bjoint2 = e.end; break;
    case PTN_BURNER_HIDE:         step_flames({b.burner1, b.burner2}); break;
    case PTN_BURNER_NEXT:
    case PTN_BURNER_SHOW:         cr_Animation_pattern_burner_show(e); break;
    case PTN_BURNER_SCALE_BEGIN:  set(life.bgn, e.x()); break;
    case PTN_BURNER_SCALE_TAR1:   set(life.tar[0], e.x()); break;
    case PTN_BURNER_SCALE_TAR2:   set(life.tar[1], e.x()); break;
    case PTN_BURNER_SCALE_SPEED1: set(life.add_bgn[0], e.x()); break;
    case PTN_BURNER_SCALE_SPEED2: set(life.add_bgn[1], e.x()); break;
    case PTN_BURNER_SCALE_ACC1:   set(life.add_accl[0], e.x()); break;
    case PTN_BURNER_SCALE_ACC2:   set(life.add_accl[1], e.x()); break;
    case PTN_BURNER_SCALE_DIR1:   std::copy_n(e.i(), 3, life.scldir[0]); break;
    case PTN_BURNER_SCALE_DIR2:   std::copy_n(e.i(), 3, life.scldir[1]); break;
    case PTN_BURNER_SCALE_FINISH: life.fin = {float(e.i()[0]), float(e.i()[1]), float(e.i()[2]), 0}; break;
    default:                      return false;
    } // clang-format on
    return true;
}

// ---- numbered burners ----

bool is_burner_number(int64_t number) {
    return number >= 0 && number < CR_EFFECT_BUF::kBurners;
}

void cr_Animation_pattern_burner_single_start(const CR_EVENT &e, int number, int joint, int part) {
    if (!is_burner_number(number))
        return;
    prepare_burner(e.buf, part);
    e.buf.single_burner[number] = make_burner(e, joint, e.buf.cmn_param1);
}

// The two are mirror images on one joint, or alike on two.
void cr_pattern_burner_huv_start_core(const CR_EVENT &e, int64_t number, int joint, int part,
                                      std::optional<int> other_joint = {}) {
    if (!is_burner_number(number))
        return;
    prepare_burner(e.buf, part);
    COORDPARAM prm = e.buf.cmn_param1;
    e.buf.huv_burner[number][0] = make_burner(e, joint, prm);
    if (!other_joint)
        prm.trans.x = -prm.trans.x;
    e.buf.huv_burner[number][1] = make_burner(e, other_joint.value_or(joint), prm);
}

// Starts one pair at each place, with numbers from the event's on.
void start_pairs(const CR_EVENT &e, int joint, MK_PART part, std::initializer_list<VECTOR> places) {
    for (int64_t number = e.id; const VECTOR &place : places) {
        e.buf.cmn_param1.trans = place;
        cr_pattern_burner_huv_start_core(e, number++, joint, part);
    }
}

void step_pairs(const CR_EVENT &e, int count) {
    for (int64_t number = e.id; count; count--, number++)
        if (is_burner_number(number))
            step_flames({e.buf.huv_burner[number][0], e.buf.huv_burner[number][1]});
}

bool numbered_burner_event(const CR_EVENT &e) {
    constexpr VECTOR kDownwards{kMkPi / 2, 0, 0, 0};
    COORDPARAM &prm = e.buf.cmn_param1;
    switch (e.type) { // clang-format off
    case PTN_BURNER_INIT:      case PTN_BURNER_HUV_INIT:      prm = kMkIdentity; break;
    case PTN_BURNER_TRANSLATE: case PTN_BURNER_HUV_TRANSLATE: set(prm.trans, e.x()); break;
    case PTN_BURNER_ROTATE:    case PTN_BURNER_HUV_ROTATE:    set(prm.rotate, e.x() * kMkRadians); break;
    case PTN_BURNER_SCALE:     case PTN_BURNER_HUV_SCALE:     set(prm.scale, e.x()); break;
    case PTN_BURNER_SINGLE_START: cr_Animation_pattern_burner_single_start(e, e.i()[0], e.i()[1], e.i()[2]); break;
    case PTN_BURNER_DOUBLE_START: cr_pattern_burner_huv_start_core(e, e.i()[0], e.i()[1], e.i()[2]); break;
    case PTN_BURNER_FOD_START:    cr_pattern_burner_huv_start_core(e, e.id, e.end, PART_FOD_BURNER); break;
    case PTN_BURNER_HUV_START:    start_pairs(e, e.end, PART_HUV_BURNER, {{-8.45f, -11.5f, -30, 1}}); break;
    case PTN_BURNER_RUX_START:
        start_pairs(e, e.end, PART_RUX_BURNER, {{886.5f, 100, -580, 1}, {1480, 144.5f, -580, 1}});
        break;
    case PTN_BURNER_QUAD_BUQ_START:
        prm.rotate = kDownwards;
        start_pairs(e, kBuqsHull, BURNER_BUQ_2, {{19.1f, 59.3f, 30, 1}, {19.1f, 59.3f, -10.3f, 1}});
        break;
    case PTN_BURNER_DOUBLE_JOW_START:
        prm = {{0, 22.9996f, -7.50176f, 1}, kDownwards, prm.scale};
        cr_pattern_burner_huv_start_core(e, e.id, kJowsFeet[0], BURNER_JOW, kJowsFeet[1]);
        break;
    case PTN_BURNER_SINGLE_SHOW: case PTN_BURNER_SINGLE_HIDE: case PTN_BURNER_SINGLE_NEXT:
        if (is_burner_number(e.id))
            step_flames({e.buf.single_burner[e.id]});
        break;
    case PTN_BURNER_DOUBLE_SHOW: case PTN_BURNER_DOUBLE_HIDE: case PTN_BURNER_DOUBLE_NEXT:
    case PTN_BURNER_HUV_SHOW:    case PTN_BURNER_HUV_HIDE:    step_pairs(e, 1); break;
    case PTN_BURNER_RUX_SHOW:    case PTN_BURNER_RUX_HIDE:    step_pairs(e, 2); break;
    default:                                                  return false;
    } // clang-format on
    return true;
}

// ---- the sensor lamp, and blades ----

// False for an event that opens no lamp. An event that brings no lamp of its own opens the one that was
// prepared before: that of one machine, and events 4 and 5, which are no machine's.
bool cr_pattern_eff_vislent_open_core(CR_EFFECT_BUF &b, int type) {
    const int event = type == PTN_VISLENT_OPEN ? 0 : type - PTN_VISLENT_MACHINE_OPEN;
    int joint = event == 4 ? 51 : event == 5 ? 34 : -1;
    for (const WZ_RECORD *machine : kWzRecords)
        if (machine->lamp_event.event == event) {
            joint = machine->lamp_event.joint;
            if (machine->lamp.joint >= 0)
                GmkSetEffectBaseData(&b.eye, machine->lamp.part);
        }
    if (joint < 0)
        return false;
    b.param1 = b.eye.prm;
    b.gjoint = joint;
    return true;
}

void cr_Animation_pattern_eff_vislent_close(const CR_EVENT &e) {
    e.buf.vislent =
        mkEffHandle(GmkUserMakeWZEffect(e.joint(e.buf.gjoint), &e.buf.param1, &e.buf.eye, WZEFF_VISLENT));
}

void cr_Animation_pattern_eff_vislent_show(const CR_EVENT &e) {
    if (lives(e.buf.vislent))
        return mkEffShow(e.buf.vislent, true);
    cr_pattern_eff_vislent_open_core(e.buf, PTN_VISLENT_OPEN);
    cr_Animation_pattern_eff_vislent_close(e);
}

int make_blade(const CR_EVENT &e, MELEE_ID kind, bool skip_start) {
    if (!gmkHooks.make_blade)
        return -1;
    return mkEffHandle(gmkHooks.make_blade(e.joint(e.buf.gjoint), &e.buf.param1, kind, skip_start));
}

void cr_Animation_pattern_eff_beamsaber_open(CR_EFFECT_BUF &b) {
    constexpr VECTOR kHilt{2.3f, 3.4f, -.3f, 1};
    b.saber = {};
    b.param1 = mkPlace(kHilt);
    b.gjoint = kTavsHand;
}

void cr_Animation_pattern_eff_beamsaber_close(const CR_EVENT &e) {
    e.buf.beamsaber = make_blade(e, ML_TAV_SABER, e.buf.saber.skip_start == 1);
}

void cr_Animation_pattern_eff_beamsaber_show(const CR_EVENT &e) {
    if (lives(e.buf.beamsaber))
        return mkEffShow(e.buf.beamsaber, true);
    cr_Animation_pattern_eff_beamsaber_open(e.buf);
    cr_Animation_pattern_eff_beamsaber_close(e);
}

void cr_Animation_pattern_eff_pyrehook_open(CR_EFFECT_BUF &b) {
    b.param1 = kMkIdentity;
    b.gjoint = kYw2sHand;
}

void cr_Animation_pattern_eff_pyrehook_close(const CR_EVENT &e) {
    e.buf.pyrehook = make_blade(e, ML_YW2_HEAT, false);
}

void cr_Animation_pattern_eff_pyrehook_show(const CR_EVENT &e) {
    if (lives(e.buf.pyrehook))
        return mkEffShow(e.buf.pyrehook, true);
    cr_Animation_pattern_eff_pyrehook_open(e.buf);
    cr_Animation_pattern_eff_pyrehook_close(e);
}

bool fitting_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    switch (e.type) { // clang-format off
    case PTN_VISLENT_CLOSE:        cr_Animation_pattern_eff_vislent_close(e); break;
    case PTN_VISLENT_SKIP_START:   b.eye.skip_start = e.id; break;
    case PTN_VISLENT_HIDE:         mkEffShow(b.vislent, false); break;
    case PTN_VISLENT_SHOW:         cr_Animation_pattern_eff_vislent_show(e); break;
    case PTN_VISLENT_PAUSE_BLUR:   GmkEvent_VisLent_PauseBlar(mkEffFindObject2(b.vislent), e.id); break;
    case PTN_BEAMSABER_OPEN:       cr_Animation_pattern_eff_beamsaber_open(b); break;
    case PTN_BEAMSABER_CLOSE:      cr_Animation_pattern_eff_beamsaber_close(e); break;
    case PTN_BEAMSABER_SKIP_START: b.saber.skip_start = e.id; break;
    case PTN_BEAMSABER_HIDE:       mkEffShow(b.beamsaber, false); break;
    case PTN_BEAMSABER_SHOW:       cr_Animation_pattern_eff_beamsaber_show(e); break;
    case PTN_BEAMSABER_COL_GRIP:   set(b.saber.col_grip, e.x()); break;
    case PTN_BEAMSABER_COL_TOP:    set(b.saber.col_top, e.x()); break;
    case PTN_PYREHOOK_OPEN:        cr_Animation_pattern_eff_pyrehook_open(b); break;
    case PTN_PYREHOOK_CLOSE:       cr_Animation_pattern_eff_pyrehook_close(e); break;
    case PTN_PYREHOOK_HIDE:        mkEffShow(b.pyrehook, false); break;
    case PTN_PYREHOOK_SHOW:        cr_Animation_pattern_eff_pyrehook_show(e); break;
    default:                       return cr_pattern_eff_vislent_open_core(b, e.type);
    } // clang-format on
    return true;
}

// ---- shots ----

bool load(CR_EFFECT_BUF &b, int weapon) {
    return gmkHooks.bullet_data && gmkHooks.bullet_data(&b.data_bul, weapon) >= 0;
}

void fire(const CR_EVENT &e, int joint) {
    gmkHooks.make_bullet(e.joint(joint), &e.buf.param1, e.buf.target_pos, e.buf.data_bul, nullptr);
}

void open_beam(CR_EFFECT_BUF &b, WEAPON_ID weapon, int joint) {
    b.rfjoint = load(b, weapon) ? joint : -1;
}

void cr_Animation_pattern_bul_beamrifle_close(const CR_EVENT &e) {
    if (e.buf.rfjoint != -1)
        fire(e, e.buf.rfjoint);
}

void start_beam(const CR_EVENT &e, WEAPON_ID weapon, int joint) {
    open_beam(e.buf, weapon, joint);
    cr_Animation_pattern_bul_beamrifle_close(e);
}

// The five events for this are alike, because a weapon knows its own sort of bullet.
void fire_weapon(const CR_EVENT &e) {
    if (!load(e.buf, e.id))
        return;
    e.buf.param1 = e.buf.data_bul.prm;
    fire(e, e.end);
}

bool shot_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    switch (e.type) { // clang-format off
    case PTN_EFF_BEAMRIFLE_OPEN:         open_beam(b, WP_TAV_RIFLE, kTavsHand); break;
    case PTN_BEAMRIFLE_COL_BODY_BASE:    set(b.beam.col_body_base, e.x()); break;
    case PTN_BEAMRIFLE_COL_BODY_INSIDE:  set(b.beam.col_body_inside, e.x()); break;
    case PTN_BEAMRIFLE_COL_BODY_OUTSIDE: set(b.beam.col_body_outside, e.x()); break;
    case PTN_BEAMRIFLE_COL_MZL_INSIDE:   set(b.beam.col_mzl_inside, e.x()); break;
    case PTN_BEAMRIFLE_COL_MZL_OUTSIDE:  set(b.beam.col_mzl_outside, e.x()); break;
    case PTN_BEAMRIFLE_COL_PTCL:         set(b.beam.col_ptcl, e.x()); break;
    case PTN_EFF_BEAMRIFLE_CLOSE:
    case PTN_BUL_BEAMRIFLE_OPEN:         break; // they only bracket the others
    case PTN_BUL_BEAMRIFLE_SPD:          b.data_bul.spd = e.x().x; break;
    case PTN_BUL_BEAMRIFLE_LENGTH:       b.data_bul.length = e.x().x; break;
    case PTN_BUL_BEAMRIFLE_CLOSE:        cr_Animation_pattern_bul_beamrifle_close(e); break;
    case PTN_BEAMRIFLE_START:            start_beam(e, WP_TAV_RIFLE, kTavsHand); break;
    case PTN_BEAMRIFLE_JOW_START:        start_beam(e, WP_JOW_RIFLE, kJowsHand); break;
    case PTN_BEAMRIFLE_FOD_START:        start_beam(e, WP_FOD_MEGA_BEAM, e.id); break;
    case PTN_BEAMRIFLE_FIRE:
    case PTN_VALCAN_FIRE:
    case PTN_MISSILE_FIRE:
    case PTN_BAZOOKA_FIRE:
    case PTN_MACHINE_GUN_FIRE:           fire_weapon(e); break;
    default:                             return false;
    } // clang-format on
    return true;
}

// ---- explosions, smoke and particles ----

using ParticleMaker = _MK_EFF_OBJ *(COORDINATE *, const COORDPARAM *, const _MK_EFF_PARTICLE *);

void open_particles(CR_EFFECT_BUF &b, int num = 0, int joint = 0) {
    b.particles = {};
    b.particles.num = num;
    b.param1 = kMkIdentity;
    b.gjoint = joint;
}

void close_particles(const CR_EVENT &e, ParticleMaker make) {
    make(e.joint(e.buf.gjoint), &e.buf.param1, &e.buf.particles);
}

// The three families have the same six events, from their `open` on.
bool family_event(const CR_EVENT &e, PTN_GAME_EVENT open, ParticleMaker make) {
    _MK_EFF_PARTICLE &data = e.buf.particles;
    switch (e.type - open + PTN_PARTICLE_OPEN) { // clang-format off
    case PTN_PARTICLE_OPEN:   open_particles(e.buf); break;
    case PTN_PARTICLE_CLOSE:  close_particles(e, make); break;
    case PTN_PARTICLE_ID:     data.num = e.id; break;
    case PTN_PARTICLE_START:  open_particles(e.buf, e.id, e.end); close_particles(e, make); break;
    case PTN_PARTICLE_OFFCOL: data.bOffsetColor = 1; data.ofscol = e.x(); break;
    case PTN_PARTICLE_CHGCOL: data.bChangeColor = 1; data.chgcol = e.x(); break;
    default:                  return false;
    } // clang-format on
    return true;
}

// KEPT: the foot's scale is added to the offset's, so a scale of 1 makes smoke of twice the size.
void smoke_at_foot(const CR_EVENT &e, const COORDPARAM &foot) {
    open_particles(e.buf, e.id, e.end);
    e.buf.param1 = {foot.trans, foot.rotate, foot.scale + kMkIdentity.scale};
    close_particles(e, GmkMakeSmoke);
}

bool particle_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    switch (e.type) { // clang-format off
    case PTN_PARTICLE_AXIS:     b.particles.bFrontAxis = e.id; break;
    case PTN_PARTICLE_RESET:    GmkEvent_ResetParticle(); break;
    case PTN_SMOKE_L_TRANSLATE: set(b.foot_l.trans, e.x()); break;
    case PTN_SMOKE_R_TRANSLATE: set(b.foot_r.trans, e.x()); break;
    case PTN_SMOKE_L_ROTATE:    set(b.foot_l.rotate, e.x() * kMkRadians); break;
    case PTN_SMOKE_R_ROTATE:    set(b.foot_r.rotate, e.x() * kMkRadians); break;
    case PTN_SMOKE_L_SCALE:     set(b.foot_l.scale, e.x()); break;
    case PTN_SMOKE_R_SCALE:     set(b.foot_r.scale, e.x()); break;
    case PTN_SMOKE_L_START:     smoke_at_foot(e, b.foot_l); break;
    case PTN_SMOKE_R_START:     smoke_at_foot(e, b.foot_r); break;
    default:
        return family_event(e, PTN_EXPLOSION_OPEN, GmkMakeExplosion) || family_event(e, PTN_SMOKE_OPEN, GmkMakeSmoke) ||
               family_event(e, PTN_PARTICLE_OPEN, GmkEvent_Particle);
    } // clang-format on
    return true;
}

// ---- a glint, and a shared model ----

void cr_Animation_pattern_taveyes_open(CR_EFFECT_BUF &b) {
    b.glint = {.alphadd = .1f, .alphmax = 2, .maxfrm = 0, .alphsub = .1f, .alphmin = 1, .minfrm = 150};
    b.param1 = kMkIdentity;
    b.gjoint = kTavsSensor;
}

// KEPT: the model doesn't fade, and so doesn't end, until it is given a `subcol` below 0.
void cr_Animation_pattern_eventobj_open(CR_EFFECT_BUF &b) {
    b.object = {.pxh = MODEL_SHOCK_RING,
                .sclinit = {4, 4, 4, 0},
                .sclspd = {.4f, .4f, .4f, 0},
                .col = {1, 1, 1, 1},
                .subcol = {.05f, .05f, .05f, 0},
                .dloop = 2,
                .slctcol = 0,
                .bFront = 0};
    b.param1 = kMkIdentity;
    b.gjoint = -1;
}

bool model_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    switch (e.type) { // clang-format off
    case PTN_TAVEYES_OPEN:      cr_Animation_pattern_taveyes_open(b); break;
    case PTN_TAVEYES_CLOSE:     GmkEvent_MakeHalvekEye(e.joint(b.gjoint), &b.param1, &b.glint); break;
    case PTN_TAVEYES_ADD:       b.glint.alphadd = e.x().x; break;
    case PTN_TAVEYES_ADD_WHOLE: b.glint.alphadd = float(e.id); break;
    case PTN_TAVEYES_MAX:       b.glint.alphmax = e.x().x; break;
    case PTN_TAVEYES_SUB:       b.glint.alphsub = e.x().x; break;
    case PTN_TAVEYES_MIN:       b.glint.alphmin = e.x().x; break;
    case PTN_TAVEYES_MINFRM:    b.glint.minfrm = e.id; break;

    case PTN_EVENTOBJ_OPEN:     cr_Animation_pattern_eventobj_open(b); break;
    case PTN_EVENTOBJ_CLOSE:    GmkEvent_MakePX3Object(e.joint(b.gjoint), &b.param1, &b.object); break;
    case PTN_EVENTOBJ_ID:       b.object.pxh = e.id; break;
    case PTN_EVENTOBJ_SCLINIT:  set(b.object.sclinit, e.x()); break;
    case PTN_EVENTOBJ_SCLSPD:   set(b.object.sclspd, e.x()); break;
    case PTN_EVENTOBJ_COL:      b.object.col = e.x(); break;
    case PTN_EVENTOBJ_SUBCOL:   b.object.subcol = e.x(); break;
    case PTN_EVENTOBJ_LOOP:     b.object.dloop = e.id; break;
    case PTN_EVENTOBJ_END:      b.object.slctcol = e.id; break;
    case PTN_EVENTOBJ_BFRONT:   b.object.bFront = e.id; break;
    default:                    return false;
    } // clang-format on
    return true;
}

// ---- what lies over the picture ----

void cr_Animation_pattern_lensflare_start(CR_EFFECT_BUF &b) {
    auto &[handle, pos, scale, bright, level] = b.lensflare;
    if (_MK_EFF_OBJ *const flare = mkEffFindObject2(handle))
        GmkEvent_ChangeLensFlareParam(flare, pos, scale, bright, level);
    else
        handle = mkEffHandle(GmkEvent_MakeLensFlare(pos, scale, bright, level));
}

void cr_Animation_pattern_sorenna_open(CR_EFFECT_BUF &b) {
    b.overlay = {.scr_wout_spd = 4,
                 .scr_fadein_spd = 4,
                 .base_wout_spd = 4,
                 .base_fadein_spd = 2,
                 .base_wait_frm = 60,
                 .base_mov_prm = {},
                 .ofs_hat = {-130, -130, 0, 0},
                 .scl_hat = .8f};
}

bool picture_event(const CR_EVENT &e) {
    CR_EFFECT_BUF &b = e.buf;
    _MK_EFF_SORENNA &overlay = b.overlay;
    const auto xy = [&] { return VECTOR{e.x().x, e.x().y, 0, 0}; };
    switch (e.type) { // clang-format off
    case PTN_CUTIN_START:        b.pcutin = mkEffHandle(GmkMakeCutIn(e.i()[0], e.i()[1], e.i()[2])); break;
    case PTN_CUTIN_SCALE:        GmkEvent_SetCutInScale(mkEffFindObject2(b.pcutin), xy()); break;
    case PTN_CUTIN_POS:          GmkEvent_SetCutInPos(mkEffFindObject2(b.pcutin), xy()); break;
    case PTN_CUTIN_OFFSET:       GmkEvent_SetCutInOffset(mkEffFindObject2(b.pcutin), xy()); break;

    case PTN_LENSFLARE_START:    cr_Animation_pattern_lensflare_start(b); break;
    case PTN_LENSFLARE_POS:      set(b.lensflare.pos, e.x()); break;
    case PTN_LENSFLARE_SCALE:    set(b.lensflare.scale, e.x()); break;
    case PTN_LENSFLARE_BRIGHT:   b.lensflare.bright = e.x().x; break;
    case PTN_LENSFLARE_LEVEL:    b.lensflare.level = e.id; break;

    case PTN_SORENNA_OPEN:       cr_Animation_pattern_sorenna_open(b); break;
    case PTN_SORENNA_CLOSE:      GmkEvent_MakeSorennaProc(&overlay); break;
    case PTN_SORENNA_SCR_WOUT:   overlay.scr_wout_spd = e.x().x; break;
    case PTN_SORENNA_SCR_FI:     overlay.scr_fadein_spd = e.x().x; break;
    case PTN_SORENNA_BASE_WOUT:  overlay.base_wout_spd = e.x().x; break;
    case PTN_SORENNA_BASE_FI:    overlay.base_fadein_spd = e.x().x; break;
    case PTN_SORENNA_WAIT:       overlay.base_wait_frm = e.id; break;
    case PTN_SORENNA_MOV_TRANS:  overlay.base_mov_prm.trans = xy(); break;
    case PTN_SORENNA_MOV_ROTATE: overlay.base_mov_prm.rotate.z = e.x().x * kMkRadians; break;
    case PTN_SORENNA_MOV_SCALE:  overlay.base_mov_prm.scale = xy(); break;
    case PTN_SORENNA_HAT_OFFSET: overlay.ofs_hat = xy(); break;
    case PTN_SORENNA_HAT_SCALE:  overlay.scl_hat = e.x().x; break;
    default:                     return false;
    } // clang-format on
    return true;
}

CR_EFFECT_BUF *cr_alloc_buf_effect() {
    void *const block = mkMalloc(sizeof(CR_EFFECT_BUF));
    return block ? new (block) CR_EFFECT_BUF{} : nullptr;
}

void happen(_paxPx3MDL *model, const CR_PTN_EVENT &record) {
    const CR_EVENT event{model, record, *model->cr_pattern.buf_effect};
    for (const auto family : {place_event, burner_event, numbered_burner_event, fitting_event, shot_event,
                              particle_event, model_event, picture_event, mkSceneEvent})
        if (family(event))
            return;
    machine::stop("nothing answers the pattern event %#x", record.type);
}

} // namespace

void mkRegisterPatternEvents(bool on) {
    cr_game_events =
        on ? CR_GAME_EVENTS{cr_alloc_buf_effect, happen, mkSceneUpdate, mkSceneClean} : CR_GAME_EVENTS{};
}
