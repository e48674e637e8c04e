/*
 * Draws the pause map in two layers: large named markers over the camera's picture, and above them
 * a small plan of the whole area. Initialising builds the shapes and then the area's lines, which
 * also fix the plan's scale. In a frame, the update places every marker, then looks for room for
 * the names, and adding hands the results over from back to front. Both steps do nothing until
 * init_line is set. World positions reach the screen by two routes: on_plan for the plan,
 * TkProject for the camera's picture.
 */
#include "prg/gm/hud/gtk_fullmap.h"
#include "prg/cmn/pax_cam.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>

_TK_FULLMAP FullMap;

namespace {

// Places in _TK_FULLMAP::caption. CAPTION_AREA is the one that moves: fit_area puts it at a corner
// of the area.
enum { CAPTION_PAUSE, CAPTION_AREA, CAPTION_MAP };
// The most marks for_each_mark can visit in one pass. The edges and the list of taken labels are
// sized by it, so a new group of marks must be counted here too.
constexpr int kMarks = 1 + kWingmanSlots + kEnemySlots + kTargets;
constexpr uint32_t kMarkAlpha = 0x60;
constexpr uint32_t kVeil = TkRgba(0x18, 0x18, 0x40, 0x38);
constexpr int kFlashFrames = 25;
constexpr float kBorder = 24;
// What the black frame leaves open. Names must fit into it completely.
constexpr TK_RECT kView = {kTkScreen.x + kBorder, kTkScreen.y + kBorder, kTkScreen.w - 2 * kBorder,
                           kTkScreen.h - 2 * kBorder};
constexpr int kClimbedEnough = 6; // Of the pause's counter: from below this on, the markers are shown.

VECTOR field_size() {
    return {float(GmStage->field.plates_x * kPlateSize), 0, float(GmStage->field.plates_z * kPlateSize), 0};
}

// The middle of the field is the middle of the screen, and north is up.
TK_POINT on_plan(const _TK_FULLMAP *fm, float x, float z) {
    // z grows northward but the screen's y grows downward, hence the swapped subtraction. In a
    // field 1000 deep at a reduction of 0.2, z = 900 gives y = -80, above the middle.
    const VECTOR size = field_size();
    return {(x - size.x / 2) * fm->reduction, (size.z / 2 - z) * fm->reduction};
}

// Falls and rises in a straight line over the 25 frames: 0x80 at counter 0, 0x20 at 12, and 0x80
// again at 24.
uint32_t pulse(const _TK_FULLMAP *fm) {
    return uint32_t(0x20 + 8 * std::abs(fm->flash_counter - kFlashFrames / 2));
}

// The area's lines
// ----------------

// The plan is as large as it can be with every corner of the area within the stage's radius.
void fit_area(_TK_FULLMAP *fm, std::span<const ISH_AREA_POINT> corners) {
    // Needs at least one corner, as the first one seeds both the limits and the search;
    // TkInitLineData sees to that.
    VECTOR low = corners[0].pos, high = low;
    const VECTOR *north_west = &corners[0].pos;
    for (const auto &[pos] : corners) {
        low = {std::min(low.x, pos.x), 0, std::min(low.z, pos.z), 0};
        high = {std::max(high.x, pos.x), 0, std::max(high.z, pos.z), 0};
        // The greatest z wins, and among equals the smallest x. The area's caption is anchored to
        // this corner.
        if (pos.z > north_west->z || (pos.z == north_west->z && pos.x < north_west->x))
            north_west = &pos;
    }
    fm->cam_limits[0] = low;
    fm->cam_limits[1] = high;

    const VECTOR size = field_size();
    // Measured from the field's middle, since that stays in the middle of the screen, and along
    // the axes, not diagonally. If a field 1000 wide has an area from x = 200 to 900, the sides
    // give 300 and 400; with 400 the farthest and a radius of 100, the reduction is 0.25.
    const float farthest =
        std::max({size.x / 2 - low.x, high.x - size.x / 2, size.z / 2 - low.z, high.z - size.z / 2});
    // Zero is left only when all corners lie in the very middle. The plan then shrinks to a point
    // instead of dividing by zero.
    fm->reduction = farthest > 0 ? GmStage->map.radius / farthest : 0;
    // on_plan reads the reduction, so this has to come after it is set.
    const TK_POINT corner = on_plan(fm, north_west->x, north_west->z);
    TkPlace(&fm->caption[CAPTION_AREA], tk::kAreaWord.at, {std::round(corner.x), std::round(corner.y)});
}

// Also run again by TkRenewalLine, so it must depend only on the point lists and the stage, not on
// what an earlier run left behind.
void TkInitLineData(_TK_FULLMAP *fm) {
    fm->init_line = TkMakeAreaLines(&fm->lines);
    if (!fm->init_line)
        return;
    // Goes before the outlines, which are drawn to the scale it sets. Without points the old scale
    // and camera limits stay.
    if (area_point_cnt > 0)
        fit_area(fm, {area_point_list, size_t(area_point_cnt)});
    const auto corner = [&](const ISH_AREA_POINT &point) { return on_plan(fm, point.pos.x, point.pos.z); };
    TkSetOutline(&fm->lines.boundary, [&](int i) { return corner(area_point_list[i]); });
    TkSetOutline(&fm->lines.warnline, [&](int i) { return corner(warn_point_list[i]); });
}

// The markers
// -----------

void init_mark(TK_MAP_MARK &mark, uint32_t colour) {
    // For targets these colours are only a start: TkUpdateFullMapForUnit sets them anew by kind.
    TkInitQuad(&mark.on_plan, TkAlpha(colour, kMarkAlpha));
    TkInitQuad(&mark.in_view, TkAlpha(colour, kMarkAlpha));
    TkInitPiece(&mark.plate, tk::kMapPlate, TkAlpha(kTkSolid, 0x60));
    TkInitPiece(&mark.name, tk::kMapName, kTkSolid);
}

struct MARK_LOOK {
    TK_CORNERS on_plan, in_view;
    float plate_x; // From the marker to its plate.
};
constexpr MARK_LOOK kPlayer = {TkTriangle(-3, 2.5f, 1), TkTriangle(-13, 12.5f, 11), 12.5f};
constexpr MARK_LOOK kMachine = {kPlayer.on_plan, kPlayer.in_view, 7.5f};
constexpr MARK_LOOK kFieldUnit = {TkSquare(1.5f), TkSquare(8.5f), 2.5f};
constexpr MARK_LOOK kObject = {TkDiamond(2.5f), TkDiamond(11.5f), -5};

// Gives where the camera shows the place. A marker counts as seen while it may reach into the screen.
TK_POINT place_mark(const _TK_FULLMAP *fm, TK_MAP_MARK &mark, const VECTOR &pos, const MARK_LOOK &look) {
    TkSetCorners(&mark.on_plan, look.on_plan, on_plan(fm, pos.x, pos.z));
    const TK_POINT at = TkProject(kPauseCamera, pos);
    mark.seen = at.x >= -306 && at.x <= 276 && std::abs(at.y) <= 254;
    TkSetCorners(&mark.in_view, look.in_view, at);
    // Only the label's anchor is rounded to whole pixels. The marker, and whatever the caller sets
    // at the returned point, keep the exact place.
    mark.at = {std::round(at.x), std::round(at.y)};
    mark.plate_x = look.plate_x;
    return at;
}

// Turns and enlarges the fan in one go, as c and s already contain the size. At angle 0 it opens
// upward, to the north; at a quarter turn and size 1 its tip (0, -40) lands on (40, 0), to the
// right.
void place_fan(TK_G4F *fan, TK_POINT at, float size) {
    const float c = size * std::cos(InfoIndicator.world_ang.y),
                s = size * std::sin(InfoIndicator.world_ang.y);
    TK_CORNERS corners = {{{-23, -35}, {0, 0}, {0, -40}, {23, -35}}};
    for (TK_POINT &p : corners)
        p = {p.x * c - p.y * s, p.x * s + p.y * c};
    TkSetCorners(fan, corners, at);
}

// Fills all slots, even those of machines that are not on the field. for_each_mark leaves those
// out by their flags.
void TkUpdateFullMapForWZ(_TK_FULLMAP *fm) {
    const _INFO_INDICATOR &info = InfoIndicator;
    place_fan(&fm->view_fan, place_mark(fm, fm->fellow[0], info.pos_own, kPlayer), 2);
    place_fan(&fm->view_fan_s, on_plan(fm, info.pos_own.x, info.pos_own.z), 1);
    TkSetNameST(&fm->fellow[0].name, info.own, kPlayerSlot);
    for (int i = 0; i < kWingmanSlots; i++) {
        place_mark(fm, fm->fellow[1 + i], info.pos_support[i], kMachine);
        TkSetNameST(&fm->fellow[1 + i].name, info.support[i], kFirstWingmanSlot + i);
    }
    for (int i = 0; i < kEnemySlots; i++) {
        place_mark(fm, fm->enemy[i], info.pos_enemy[i], kMachine);
        TkSetNameST(&fm->enemy[i].name, info.enemy[i], kFirstEnemySlot + i);
    }
}

// Packs the remaining targets to the front of unit[], so an entry may stand for another target in
// the next frame. That is why name, shape and colours are all set again here.
void TkUpdateFullMapForUnit(_TK_FULLMAP *fm) {
    fm->unit_num = 0;
    for (const _ISH_TARGET_INF *t = giGetTargetInf(nullptr); t && fm->unit_num < kTargets;
         t = giGetTargetInf(t)) {
        if (t->status & kTargetGone)
            continue;
        TK_MAP_MARK &mark = fm->unit[fm->unit_num];
        TK_G4F *const lamp = &fm->u_lamp[fm->unit_num++];
        const bool is_unit = TkIsUnit(t->kind);
        const TK_POINT at = place_mark(fm, mark, t->pos, is_unit ? kFieldUnit : kObject);
        TkSetUnitNameST(&mark.name, t->id);
        TkSetColor1G4F(&mark.on_plan, TkAlpha(TkTargetColour(t->kind), kMarkAlpha));
        TkSetColor1G4F(&mark.in_view, TkAlpha(TkTargetColour(t->kind), kMarkAlpha));
        // Field units get a lamp of size 0, so only objects are seen to pulse.
        TkSetCorners(lamp, TkDiamond(is_unit ? 0 : 7.5f), at);
        TkSetColor1G4F(lamp, TkAlpha(kTkWhite, pulse(fm)));
    }
}

// The marks of all who are on the field: the player's first, and the targets' last.
template <class F> void for_each_mark(_TK_FULLMAP *fm, F visit) {
    // The order matters to place_names, where whoever comes first has first choice of room. The
    // shift binds tighter than the &, so slot i tests the bit i places above the first.
    if (InfoIndicator.flag & kInfoPlayer)
        visit(fm->fellow[0]);
    for (int i = 0; i < kWingmanSlots; i++)
        if (InfoIndicator.flag & kInfoSupport << i)
            visit(fm->fellow[1 + i]);
    for (int i = 0; i < kEnemySlots; i++)
        if (InfoIndicator.flag & kInfoEnemy << i)
            visit(fm->enemy[i]);
    for (int i = 0; i < fm->unit_num; i++)
        visit(fm->unit[i]);
}

// A name stands wherever there is room for all of it: right of its marker or left of it, above or below.
// There the plate is mirrored.
void place_names(_TK_FULLMAP *fm) {
    constexpr TK_POINT kSides[] = {{1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    constexpr TK_RECT kLabel = tk::kMapLabel, kPlate = tk::kMapPlate.at, kName = tk::kMapName.at;
    const TK_GT4 &caption = fm->caption[CAPTION_AREA];
    // The area's caption takes the first place, so no name covers it. After that, at most one
    // label per mark is added, which is why 1 + kMarks is enough.
    TK_RECT taken[1 + kMarks] = {{caption.x, caption.y, caption.w, caption.h}}, *end = taken + 1;
    const auto is_free = [&](const TK_RECT &label) {
        return label.x >= kView.x && label.x + label.w <= kView.x + kView.w && label.y >= kView.y &&
               label.y + label.h <= kView.y + kView.h && std::none_of(taken, end, [&](const TK_RECT &other) {
                   // Strict comparisons: labels that merely touch do not overlap.
                   return label.x < other.x + other.w && other.x < label.x + label.w &&
                          label.y < other.y + other.h && other.y < label.y + label.h;
               });
    };
    for_each_mark(fm, [&](TK_MAP_MARK &mark) {
        // Cleared first, so a mark that finds no room, or has left the frame, doesn't keep last
        // frame's name.
        mark.named = false;
        if (std::abs(mark.at.x) > kView.w / 2 || std::abs(mark.at.y) > kView.h / 2)
            return;
        for (const TK_POINT side : kSides) {
            const TK_POINT anchor = {mark.at.x + side.x * mark.plate_x, mark.at.y};
            // Mirroring a span from x to x + w gives -x - w to -x: a label from 4 to 34 on the
            // right lies from -34 to -4 on the left.
            const TK_RECT label = {anchor.x + (side.x > 0 ? kLabel.x : -kLabel.x - kLabel.w),
                                   anchor.y + (side.y > 0 ? kLabel.y : -kLabel.y - kLabel.h), kLabel.w,
                                   kLabel.h};
            if (!is_free(label))
                continue;
            mark.named = true;
            *end++ = label;
            // Negative width and height flip the plate's picture. The name below is only moved
            // along with its label, so that it stays readable.
            TkPlace(&mark.plate, {side.x * kPlate.x, side.y * kPlate.y, side.x * kPlate.w, side.y * kPlate.h},
                    anchor);
            TkPlace(&mark.name, {kName.x - kLabel.x, kName.y - kLabel.y, kName.w, kName.h},
                    {label.x, label.y});
            return;
        }
    });
}

// The view's markers hide no name.
void add_view(_TK_FULLMAP *fm) {
    if (InfoIndicator.flag & kInfoPlayer && fm->fellow[0].seen)
        TkAddG4F(&fm->view_fan);
    for_each_mark(fm, [](TK_MAP_MARK &mark) {
        if (mark.seen)
            TkAddG4F(&mark.in_view);
    });
    // The lamps are not part of a mark, so they are paired with unit[] by index, after the markers
    // they lie on.
    for (int i = 0; i < fm->unit_num; i++)
        if (fm->unit[i].seen)
            TkAddG4F(&fm->u_lamp[i]);
    for_each_mark(fm, [](TK_MAP_MARK &mark) {
        if (mark.named) {
            TkAddGT4(&mark.plate);
            TkAddGT4(&mark.name);
        }
    });
}

// Its markers are small, so they stand out by a white edge.
void add_plan(_TK_FULLMAP *fm) {
    if (InfoIndicator.flag & kInfoPlayer)
        TkAddG4F(&fm->view_fan_s);
    int count = 0;
    for_each_mark(fm, [&](TK_MAP_MARK &mark) {
        // Each corner moves away from the mark's middle by this factor: one at 1.5 pixels goes to
        // 2.7, which leaves 1.2 pixels of white.
        constexpr float kGrown = 1.8f;
        const TK_QUAD_POS &p = mark.on_plan.pos;
        const TK_POINT middle = {(p.x1 + p.x2) / 2, (p.y0 + p.y3) / 2};
        const auto corner = [&](float x, float y) {
            return TkVertex({middle.x + kGrown * (x - middle.x), middle.y + kGrown * (y - middle.y)});
        };
        _paxPriG4 &edge = fm->edges[count++];
        edge.v0 = corner(p.x0, p.y0);
        edge.v1 = corner(p.x1, p.y1);
        edge.v2 = corner(p.x2, p.y2);
        edge.v3 = corner(p.x3, p.y3);
    });
    // All edges go in before any mark, so one mark's edge can't cover its neighbour. Only the
    // first `count` were set in this frame.
    if (count)
        paxPriAdd(fm->edges, count);
    for_each_mark(fm, [](TK_MAP_MARK &mark) { TkAddG4F(&mark.on_plan); });
    TkAddAreaLines(&fm->lines);
    TkAddLines(&fm->view_area);
}

// The frame
// ---------

bool init_frame(_TK_FULLMAP *fm) {
    constexpr uint32_t kOpaque = TkAlpha(kTkBlack, 0x80);
    TkInitRect(&fm->black_filter, kTkScreen, TkAlpha(kTkBlack, 0x40));
    TkInitRect(&fm->veil, kView, kVeil);
    constexpr float kRight = kView.x + kView.w, kBottom = kView.y + kView.h;
    TkInitRect(&fm->black_frame[0], {kTkScreen.x, kTkScreen.y, kTkScreen.w, kBorder}, kOpaque);
    TkInitRect(&fm->black_frame[1], {kTkScreen.x, kBottom, kTkScreen.w, kBorder}, kOpaque);
    // The side bands fill just the height between the upper and lower ones, so the corners aren't
    // covered twice.
    TkInitRect(&fm->black_frame[2], {kTkScreen.x, kView.y, kBorder, kView.h}, kOpaque);
    TkInitRect(&fm->black_frame[3], {kRight, kView.y, kBorder, kView.h}, kOpaque);
    TkInitPiece(&fm->flash, tk::kPauseFlash);
    TkInitPiece(&fm->caption[CAPTION_PAUSE], tk::kPauseWord, kTkSolid);
    TkInitPiece(&fm->caption[CAPTION_AREA], tk::kAreaWord, kTkSolid);
    TkInitPiece(&fm->caption[CAPTION_MAP], tk::kMapWord, TkRgba(0, 0x80, 0, 0x80));
    for (int i = 0; i < 4; i++)
        TkInitPiece(&fm->direc[i], tk::kMapDirections[i], kTkSolid);

    // A short line on either side of each direction's letter.
    if (!TkMakeLines(&fm->direc_line, 8, TkAlpha(kTkWhite, 0x80)))
        return false;
    int i = 0;
    // Two edges, two sides and two lines in each round make the 8 lines asked for above. The first
    // round draws from (-33, -206) to (-9, -206) and from (-238, -33) to (-238, -9).
    for (const float edge : {-1.f, 1.f})
        for (const float side : {-1.f, 1.f}) {
            TkSetLine(&fm->direc_line, i++, {33 * side, 206 * edge}, {9 * side, 206 * edge});
            TkSetLine(&fm->direc_line, i++, {238 * edge, 33 * side}, {238 * edge, 9 * side});
        }
    return true;
}

// The ground that the camera sees inside the frame, as a rectangle on the plan.
void update_view_area(_TK_FULLMAP *fm) {
    const VECTOR &at = Pause.pcam_pos;
    // Height is negative y, so the sign is turned to get a positive reach.
    const float reach = -at.y * std::tan(std::atan2(paxCam[kPauseCamera].prj, 320.f) / 2);
    const float dx = reach * kView.w / kTkScreen.w, dz = reach * .75f * kView.h / kTkScreen.h;
    // The corners go round from the north-west by way of the north-east, so that the sides don't
    // cross.
    TkSetOutline(&fm->view_area, [&](int i) {
        return on_plan(fm, at.x + (i == 1 || i == 2 ? dx : -dx), at.z + (i < 2 ? dz : -dz));
    });
}

} // namespace

// Wipes the whole struct, pointers included. A map that still holds lines or edges has to go
// through TkReleaseFullMap first.
void TkInitFullMap(_TK_FULLMAP *fm) {
    *fm = {};
    // The camera may roam the whole field until fit_area narrows this to the area.
    fm->cam_limits[1] = field_size();
    for (TK_MAP_MARK &mark : fm->fellow)
        init_mark(mark, &mark == fm->fellow ? kTkWhite : kTkFriend);
    for (TK_MAP_MARK &mark : fm->enemy)
        init_mark(mark, kTkFoe);
    for (int i = 0; i < kTargets; i++) {
        init_mark(fm->unit[i], kTkYellow);
        TkInitG4F(&fm->u_lamp[i], kTkDrawn);
    }
    for (TK_G4F *fan : {&fm->view_fan, &fm->view_fan_s}) {
        TkInitG4F(fan, kTkDrawn);
        TkSetColor4G4F(fan, std::array{kTkCyan, TkAlpha(kTkCyan, 0x40), kTkCyan, kTkCyan}.data());
    }
    fm->edges = _paxPriCreateG4(kMarks, kTkDrawn);
    for (int i = 0; fm->edges && i < kMarks; i++)
        fm->edges[i].c0 = fm->edges[i].c1 = fm->edges[i].c2 = fm->edges[i].c3 =
            TkVector(TkAlpha(kTkWhite, 0x80));
    // Stops at the first failure. init_line then stays 0 from the wipe above, and updating and
    // adding do nothing.
    fm->init_flag = fm->edges && init_frame(fm) && TkMakeLines(&fm->view_area, 4, TkAlpha(kTkCyan, 0x60));
    if (fm->init_flag)
        TkInitLineData(fm);
}

void TkUpdateFullMap(_TK_FULLMAP *fm) {
    if (!fm->init_line)
        return;
    update_view_area(fm);
    TkUpdateFullMapForWZ(fm);
    TkUpdateFullMapForUnit(fm);
    // Needs this frame's positions and unit_num, so it follows both updates.
    place_names(fm);
    TkSetColor1GT4(&fm->flash, TkRgba(0, 0, 0x80, pulse(fm)));
    // Moves on only after the lamps and the flash have used it, so both pulse in step.
    fm->flash_counter = (fm->flash_counter + 1) % kFlashFrames;
    // The view comes out of the dark as the camera climbs.
    TkSetColor1G4(&fm->black_filter, TkAlpha(kTkBlack, uint32_t(0x40 + 12 * Pause.pause_counter)));
}

void TkAddFullMap(_TK_FULLMAP *fm) {
    if (!fm->init_line)
        return;
    TkAddG4(&fm->black_filter);
    // During the climb only the filter, frame and captions are drawn. The markers join in when the
    // counter has come down to 5.
    if (Pause.pause_state && Pause.pause_counter < kClimbedEnough) {
        add_view(fm);
        TkAddG4(&fm->veil);
        add_plan(fm);
    }
    for (TK_G4 &band : fm->black_frame)
        TkAddG4(&band);
    TkAddGT4(&fm->flash);
    TkAddSprites(fm->caption);
    TkAddSprites(fm->direc);
    TkAddLines(&fm->direc_line);
}

void TkReleaseFullMap(_TK_FULLMAP *fm) {
    // Cleared first, so that later calls to update, add or renew leave the released map alone.
    fm->init_flag = fm->init_line = 0;
    TkReleaseAreaLines(&fm->lines);
    TkReleaseLines(&fm->direc_line);
    TkReleaseLines(&fm->view_area);
    TkReleasePackets(fm->edges);
}

// To be called once the area's point lists have changed. For the map this renews not only the
// lines but also the scale, the camera's limits and the caption's place.
void TkRenewalLine() {
    if (FullMap.init_flag)
        TkInitLineData(&FullMap);
    if (Indi.radar.init_flag)
        TkInitRadarLine(&Indi.radar);
}
