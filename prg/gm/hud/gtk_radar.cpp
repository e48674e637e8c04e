// The radar: what lies round the player, turned so that the camera looks upwards. What is ahead also gets a
// marker on the compass tape. The altimeter and the figure of the interference belong to it.
#include "prg/cmn/pax_cam.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>

namespace {

// Builds, updates and draws the radar from InfoIndicator, which holds the player's place, the
// camera's angle, the range and the other machines. TkInitRadar makes the lasting packets, and
// TkInitRadarLine those that depend on the area, so that it can be run again alone. In each frame
// TkUpdateRadar places everything and TkAddRadar then queues it, in an order that the masks depend
// on. Both do nothing until init_line is set.
constexpr float kAspect = 7.f / 6; // Pixels are wider than high.
constexpr TK_POINT kCentre = {tk::kRadarX, tk::kRadarY};

// What the radar's range comes to in pixels: a little less for markers, so that they stay inside.
constexpr float kDiscRadius = 35.14f, kLineRadius = 35, kBlipRadius = 33.5f, kViewRadius = 34.65f;
constexpr int kDiscSectors = 30;
// This counts to either side. The tape has one unit of x for a degree, so a marker for something
// directly to the right stands at 90.
constexpr float kTapeDegrees = 106;

bool is_far() {
    return InfoIndicator.radar_mode != 0;
}

// From the player to a place, as the camera sees it: x to the right, y backwards.
TK_POINT offset_of(float x, float z) {
    const float c = std::cos(InfoIndicator.camang.y), s = std::sin(InfoIndicator.camang.y);
    const float dx = x - InfoIndicator.pos_own.x, dz = z - InfoIndicator.pos_own.z;
    // With the camera's angle at 0, a place 100 further in z gives {0, -100}, towards the top. At
    // a quarter turn, a place 100 further in x gives the same.
    return {c * dx - s * dz, -(s * dx + c * dz)};
}

TK_POINT on_disc(TK_POINT offset, float scale) {
    return {kCentre.x + scale * offset.x, kCentre.y + kAspect * scale * offset.y};
}

TK_POINT line_point(float x, float z) {
    const float range = InfoIndicator.radar_range;
    // Without a range all points fall on the centre, instead of a division by zero. Points beyond
    // the range aren't cut here; the masks in TkAddRadar hide them.
    return on_disc(offset_of(x, z), range ? kLineRadius / range : 0);
}

// A place on a circle round the centre, clockwise from the top.
TK_POINT on_circle(float angle, float radius) {
    return on_disc({std::sin(angle), -std::cos(angle)}, radius);
}

struct BLIP_LOOK {
    TK_CORNERS on_radar, on_tape;
    float tape_y;
    uint32_t colour; // With the alpha that it has on the radar.
};

void update_blip(TK_BLIP &blip, const VECTOR &pos, const BLIP_LOOK &look) {
    const float range = InfoIndicator.radar_range, dist = GmLengthXZ(pos - InfoIndicator.pos_own);
    // With a range of 0 nothing is in range, so the divisions below never meet a zero. Out of
    // range the quads keep their old corners, and add_blip skips them.
    blip.in_range = dist < range;
    if (!blip.in_range)
        return;
    const TK_POINT offset = offset_of(pos.x, pos.z);
    TkSetCorners(&blip.on_radar, look.on_radar, on_disc(offset, kBlipRadius / range));
    TkSetColor1G4F(&blip.on_radar, look.colour);

    // On the tape it fades with the distance.
    const float bearing = dist > 0 ? std::atan2(offset.x, -offset.y) / kOneDegree : 0;
    blip.ahead = std::abs(bearing) < kTapeDegrees;
    TkSetCorners(&blip.on_tape, look.on_tape, {bearing, look.tape_y});
    // As dist is below range, no more than 0x80 is taken off: at a quarter of the range 32 goes
    // and 96 is left.
    TkSetColor1G4F(&blip.on_tape, TkAlpha(look.colour, 0x80 - uint32_t(128 * dist / range)));
}

void add_blip(TK_BLIP &blip) {
    if (!blip.in_range)
        return;
    TkAddG4F(&blip.on_radar);
    if (blip.ahead)
        TkAddG4F(&blip.on_tape);
}

void TkUpdateRadarForWZ(_TK_RADAR *rd, float size) {
    const auto look = [&](uint32_t colour) {
        return BLIP_LOOK{TkTriangle(-3 * size, 2.5f * size, size), TkTriangle(-8, 3.5f, 0), -194,
                         TkAlpha(colour, is_far() ? 0x70 : 0x80)};
    };
    for (int i = 0; i < kWingmanSlots; i++)
        update_blip(rd->allies[i], InfoIndicator.pos_support[i], look(kTkFriend));
    for (int i = 0; i < kEnemySlots; i++)
        update_blip(rd->vorx[i], InfoIndicator.pos_enemy[i], look(kTkFoe));
}

void TkUpdateRadarForUnit(_TK_RADAR *rd, float size) {
    rd->unit_num = 0;
    for (const _ISH_TARGET_INF *t = giGetTargetInf(nullptr); t && rd->unit_num < kTargets;
         t = giGetTargetInf(t)) {
        // Targets that are gone take no slot, so a slot can pass to another target in the next
        // frame. Those out of range do take one.
        if (t->status & kTargetGone)
            continue;
        const uint32_t colour = TkAlpha(TkTargetColour(t->kind), is_far() ? 0x50 : 0x80);
        update_blip(rd->unit[rd->unit_num++], t->pos,
                    TkIsUnit(t->kind) ? BLIP_LOOK{TkSquare(1.5f * size), TkSquare(3), -197, colour}
                                      : BLIP_LOOK{TkDiamond(2.5f * size), TkDiamond(3.5f), -197.5f, colour});
    }
}

// The marker runs along the boost gauge, from the ground in its middle to the area's ceiling at its top.
void update_altimeter(_TK_RADAR *rd) {
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    const float highest = player && player->grav.cur_area ? player->grav.cur_area->limit_max : 0;
    const auto edge = [&](float reach) {
        const float y = highest > 0 ? InfoIndicator.pos_own.y * reach / highest : 0;
        // Up is negative. With a ceiling of 1000 and the player at -500, left is -31 and right
        // -30. Near an end the edge jumps: for a reach of 62, -58.5 becomes -62 and 59.5 becomes
        // 63.
        return y < 4 - reach ? -reach : y > reach - 3 ? reach + 1 : y;
    };
    const float left = edge(62), right = edge(60);
    TkSetCorners(&rd->altitudemeter,
                 {{{-224, left - 3}, {-214, right - 3}, {-224, left + 1}, {-214, right + 1}}});
}

void update_area(_TK_RADAR *rd) {
    const auto corner = [](const ISH_AREA_POINT &point) { return line_point(point.pos.x, point.pos.z); };
    TkSetOutline(&rd->lines.boundary, [&](int i) { return corner(area_point_list[i]); });
    TkSetOutline(&rd->lines.warnline, [&](int i) { return corner(warn_point_list[i]); });
    for (int i = 0; i < rd->square_num; i++) {
        // The boxes lie along the world's axes but turn with the radar, so each corner is worked
        // out by itself. square_num dates from TkInitRadarLine, which has to run again when
        // ish_area_work changes.
        const ISH_AREA &box = ish_area_work[size_t(i)];
        _paxPriG4 &mask = rd->z_square[i];
        mask.v0 = TkVertex(line_point(box.x_min, box.z_max), kMaskNear);
        mask.v1 = TkVertex(line_point(box.x_max, box.z_max), kMaskNear);
        mask.v2 = TkVertex(line_point(box.x_min, box.z_min), kMaskNear);
        mask.v3 = TkVertex(line_point(box.x_max, box.z_min), kMaskNear);
    }
}

void TkReleaseRadarLine(_TK_RADAR *rd) {
    rd->init_line = 0;
    TkReleaseAreaLines(&rd->lines);
    TkReleasePackets(rd->z_square);
}

} // namespace

void TkInitRadar(_TK_RADAR *rd) {
    TkInitPiece(&rd->waku, tk::kRadarFrame, kTkStrong);
    TkInitPiece(&rd->back, tk::kRadarBack);
    TkInitPiece(&rd->zq_waku, tk::kJammingFrame, kTkStrong);
    TkInitPiece(&rd->zq_back, tk::kJammingBack);
    TkInitNumber(&rd->qorel, 99, kFontLarge, {-184, 187, 12, 14});
    TkInitQuad(&rd->altitudemeter, TkAlpha(kTkRed, 0x40));
    for (const std::span<TK_BLIP> blips : {std::span<TK_BLIP>(rd->allies), {rd->vorx}, {rd->unit}})
        for (TK_BLIP &blip : blips) {
            TkInitG4F(&blip.on_radar, kTkDrawn);
            TkInitG4F(&blip.on_tape, kTkDrawn);
        }
    TkInitRect(&rd->area_screen, tk::kRadarFrame.at, TkAlpha(kTkRed, 0x18));
    TkInitMask(&rd->z_screen[0], kMaskNear);
    TkInitMask(&rd->z_screen[1], kMaskFar);
    for (TK_G4F &mask : rd->z_screen)
        TkSetCorners(&mask, TkRectangle(kTkScreen));

    rd->view = _paxPriCreateLINE_G3(1, kTkDrawn);
    rd->z_circle = _paxPriCreateG3(kDiscSectors, kTkMask);
    if (!rd->view || !rd->z_circle)
        return;
    rd->view->v1 = TkVertex(kCentre);
    rd->view->c0 = rd->view->c2 = TkVector(TkAlpha(kTkGreen, 0x40));
    rd->view->c1 = TkVector(TkAlpha(kTkGreen, 0x80));
    for (int i = 0; i < kDiscSectors; i++) {
        // Neighbouring sectors share a rim point, one every 12 degrees. The modulo makes the first
        // point also the end of sector 29, which closes the disc.
        _paxPriG3 &sector = rd->z_circle[i], &before = rd->z_circle[(i + kDiscSectors - 1) % kDiscSectors];
        sector.v0 = TkVertex(kCentre, kMaskFar);
        sector.v1 = before.v2 =
            TkVertex(on_circle(2 * kHalfTurn * float(i) / kDiscSectors, kDiscRadius), kMaskFar);
    }
    rd->init_flag = 1;
    TkInitRadarLine(rd);
}

void TkInitRadarLine(_TK_RADAR *rd) {
    TkReleaseRadarLine(rd);
    rd->square_num = int(ish_area_work.size());
    if (rd->square_num)
        rd->z_square = _paxPriCreateG4(rd->square_num, kTkMask);
    // An area may have no boxes, so a null z_square is a failure only when there should be some.
    rd->init_line = TkMakeAreaLines(&rd->lines) && (rd->z_square || !rd->square_num);
}

void TkUpdateRadar(_TK_RADAR *rd) {
    if (!rd->init_line)
        return;
    // This call also moves the level on for the frame, and GmPaxIsDispQorel in TkAddRadar goes by
    // the result.
    TkSetCounter(&rd->qorel, GmPaxGetQorel(InfoIndicator.pos_own.x, InfoIndicator.pos_own.z));
    TkSetColor1GT4(&rd->back, is_far() ? TkRgba(0xA0, 0xA0, 0xA0, 0x30) : kTkHalf);
    update_altimeter(rd);

    const float size = is_far() ? 1 : 1.5f;
    TkUpdateRadarForWZ(rd, size);
    TkUpdateRadarForUnit(rd, size);

    // Half the angle of view: with prj at 320 it is 45 degrees. The disc turns with the camera, so
    // both edges lie evenly about its top.
    const float half_view = std::atan2(320.f, paxCam[Indi.cam_no].prj);
    rd->view->v0 = TkVertex(on_circle(half_view, kViewRadius));
    rd->view->v2 = TkVertex(on_circle(-half_view, kViewRadius));
    update_area(rd);
}

void TkAddRadar(_TK_RADAR *rd) {
    if (!rd->init_line)
        return;
    for (TK_GT4 *sprite : {&rd->back, &rd->zq_back, &rd->waku, &rd->zq_waku})
        TkAddGT4(sprite);
    TkAddCounter(&rd->qorel);
    TkAddG4F(&rd->altitudemeter);
    paxPriAdd(rd->view, 1);

    // The tint shows on the disc but for the area's boxes, and the lines on all of the disc.
    TkAddG4F(&rd->z_screen[0]);
    // The near mask has shut the whole screen. The far disc opens its part, and the near boxes
    // shut theirs before the tint is added. The second disc opens the boxes again for the lines.
    // The last mask frees the whole screen, since the tape's markers lie outside the disc.
    paxPriAdd(rd->z_circle, kDiscSectors);
    if (rd->square_num)
        paxPriAdd(rd->z_square, rd->square_num);
    TkAddG4(&rd->area_screen);
    paxPriAdd(rd->z_circle, kDiscSectors);
    TkAddAreaLines(&rd->lines);
    TkAddG4F(&rd->z_screen[1]);

    if (!GmPaxIsDispQorel())
        return;
    for (int i = 0; i < kWingmanSlots; i++)
        if (InfoIndicator.flag & kInfoSupport << i)
            add_blip(rd->allies[i]);
    for (int i = 0; i < kEnemySlots; i++)
        if (InfoIndicator.flag & kInfoEnemy << i)
            add_blip(rd->vorx[i]);
    for (int i = 0; i < rd->unit_num; i++)
        add_blip(rd->unit[i]);
}

void TkReleaseRadar(_TK_RADAR *rd) {
    rd->init_flag = 0;
    // This clears init_line, so TkUpdateRadar and TkAddRadar no longer touch the packets released
    // below.
    TkReleaseRadarLine(rd);
    TkReleasePackets(rd->view);
    TkReleasePackets(rd->z_circle);
}
