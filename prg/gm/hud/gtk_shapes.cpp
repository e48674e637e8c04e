#include "prg/gm/hud/gtk_shapes.h"
#include "prg/cmn/csave.h"
#include "prg/cmn/pax_cam.h"
#include "prg/gm/field_work.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit_work.h"
#include <algorithm>

uint32_t TkWarningColour(float ratio) {
    const auto level = uint32_t(511 * std::clamp(ratio, 0.f, 1.f));
    return level < 256 ? TkRgba(level, 0xFF, 0) : TkRgba(0xFF, 511 - level, 0);
}

bool TkIsUnit(int kind) {
    return kind == kQuirUnit || kind == kVorxUnit;
}

uint32_t TkTargetColour(int kind) {
    const bool of_quir = kind == kQuirUnit || kind == kQuirObject;
    const bool own = of_quir == (InfoIndicator.belong == kSideQuir);
    if (TkIsUnit(kind))
        return own ? kTkGreen : kTkYellow;
    return own ? kTkFriend : kTkRed;
}

TK_POINT TkProject(int camera, const VECTOR &world) {
    constexpr float kScreenMiddle = 2048, kFarOut = 1000;
    const VECTOR p = GmPlace(*paxCam[camera].pCurrentWsMtx, world);
    const float x = p.x - kScreenMiddle * p.w, y = p.y - kScreenMiddle * p.w;
    if (p.w > 0 && std::hypot(x, y) <= kFarOut * p.w)
        return {x / p.w, y / p.w};
    if (p.w <= 0)
        return {std::copysign(kFarOut, x), 0};
    return {kFarOut * x / std::hypot(x, y), kFarOut * y / std::hypot(x, y)};
}

// Sprites and quads
// -----------------

void TkInitPiece(TK_GT4 *sprite, const TK_PIECE &piece, uint32_t colour) {
    TkInitGT4(sprite, kTkDrawn, piece.sheet->key);
    TkPlace(sprite, piece.at);
    TkSetPieceST(sprite, piece);
    TkSetColor1GT4(sprite, colour);
}

void TkSetPieceST(TK_GT4 *sprite, const TK_PIECE &piece) {
    const TK_RECT &cut = piece.cut;
    const float w = float(piece.sheet->w), h = float(piece.sheet->h);
    float s0 = cut.x / w, s1 = (cut.x + cut.w) / w, t0 = cut.y / h, t1 = (cut.y + cut.h) / h;
    if (piece.turn == TK_PIECE::TOP_RIGHT)
        std::swap(s0, s1);
    if (piece.turn == TK_PIECE::TOP_LEFT)
        std::swap(t0, t1);
    TkSetSTGT4(sprite, s0, s1, t0, t1);
    // Exchanging two opposite corners makes s run downwards, and t to the right.
    if (_paxPriGT4 *const grf = sprite->grf; grf && piece.turn != TK_PIECE::UPRIGHT) {
        std::swap(grf->s1, grf->s2);
        std::swap(grf->t1, grf->t2);
    }
}

void TkPlace(TK_GT4 *sprite, const TK_RECT &rect, TK_POINT origin) {
    TkSetPosSizeGT4(sprite, origin.x + rect.x, origin.y + rect.y, rect.w, rect.h);
}

void TkAddSprites(std::span<TK_GT4> sprites) {
    for (TK_GT4 &sprite : sprites)
        TkAddGT4(&sprite);
}

void TkInitNumber(TK_COUNTER *counter, int max, int font, const TK_RECT &cell) {
    TkInitCounter(counter, 0, max, font, kTkDrawn);
    TkSetPosSizeCounter(counter, cell.x, cell.y, cell.w, cell.h);
    TkSetCounter(counter, 0);
}

void TkInitRect(TK_G4 *quad, const TK_RECT &rect, uint32_t colour) {
    TkInitG4(quad, kTkDrawn);
    TkSetPosSizeG4(quad, rect.x, rect.y, rect.w, rect.h);
    TkSetColor1G4(quad, colour);
}

void TkInitQuad(TK_G4F *quad, uint32_t colour) {
    TkInitG4F(quad, kTkDrawn);
    TkSetColor1G4F(quad, colour);
}

void TkInitMask(TK_G4F *quad, float depth) {
    TkInitG4F(quad, kTkMask);
    quad->z = depth;
}

void TkSetCorners(TK_G4F *quad, const TK_CORNERS &c, TK_POINT o) {
    TkSetPosSizeG4F(quad, {o.x + c[0].x, o.x + c[1].x, o.x + c[2].x, o.x + c[3].x, //
                           o.y + c[0].y, o.y + c[1].y, o.y + c[2].y, o.y + c[3].y});
}

// Lines
// -----

bool TkMakeLines(TK_LINES *lines, int num, uint32_t colour) {
    TkReleaseLines(lines);
    if (num == 0)
        return true;
    lines->line = _paxPriCreateLINE_G2(num, kTkDrawn);
    if (!lines->line)
        return false;
    lines->num = num;
    for (_paxPriLINE_G2 &line : std::span(lines->line, size_t(num)))
        line.c0 = line.c1 = TkVector(colour);
    return true;
}

void TkSetLine(TK_LINES *lines, int i, TK_POINT from, TK_POINT to) {
    lines->line[i].v0 = TkVertex(from);
    lines->line[i].v1 = TkVertex(to);
}

void TkAddLines(const TK_LINES *lines) {
    if (lines->num)
        paxPriAdd(lines->line, lines->num);
}

void TkReleaseLines(TK_LINES *lines) {
    TkReleasePackets(lines->line);
    lines->num = 0;
}

bool TkMakeAreaLines(TK_AREA_LINES *lines) {
    return TkMakeLines(&lines->boundary, area_point_cnt, TkAlpha(kTkWhite, 0x60)) &&
           TkMakeLines(&lines->warnline, warn_point_cnt, TkAlpha(kTkYellow, 0x60));
}

void TkAddAreaLines(const TK_AREA_LINES *lines) {
    TkAddLines(&lines->boundary);
    TkAddLines(&lines->warnline);
}

void TkReleaseAreaLines(TK_AREA_LINES *lines) {
    TkReleaseLines(&lines->boundary);
    TkReleaseLines(&lines->warnline);
}

// Names
// -----

static NAME once_completed(NAME name) {
    return CmnSaveData->story.flg & STORY_COMPLETED ? name : NAME::unknown;
}

static NAME machine_name(int type, int work_no) {
    if (type < 0 || type >= kWzTypes)
        return NAME::unknown;
    const WZ_SHOWN &machine = tk::machine(type);
    const PAUSE_MAP &map = GmStage->map;
    if (machine.name == NAME::veq_st && map.veq_known_as != NAME::unknown)
        return map.veq_known_as;
    if (machine.name == NAME::jow_st && map.jow_by_slot)
        return work_no == kFirstWingmanSlot ? NAME::c108_st : NAME::c109_st;
    return machine.secret ? once_completed(machine.name) : machine.name;
}

static NAME target_name(int id) {
    const std::span<const TARGET_NAME> targets = GmStage->map.targets;
    const auto row = std::ranges::find(targets, id, &TARGET_NAME::id);
    if (row == targets.end())
        return NAME::unknown;
    const bool for_quir = InfoIndicator.belong == kSideQuir;
    switch (row->name) {
    case NAME::vure:
        return for_quir ? NAME::friendry : NAME::enemy;
    case NAME::vorx:
        return for_quir ? NAME::enemy : NAME::friendry;
    case NAME::vure_def:
        return for_quir ? NAME::defend : NAME::target;
    case NAME::vorx_def:
        return for_quir ? NAME::target : NAME::defend;
    case NAME::pelvoro:
        return for_quir ? NAME::sov_st : NAME::friendry;
    case NAME::kib_st:
        return once_completed(NAME::kib_st);
    default:
        return row->name;
    }
}

void TkSetNameSTinXTS(TK_GT4 *name, NAME cell) {
    TkSetPieceST(name, tk::name_cell(cell));
}

void TkSetNameST(TK_GT4 *name, int type, int work_no) {
    TkSetNameSTinXTS(name, machine_name(type, work_no));
}

void TkSetUnitNameST(TK_GT4 *name, int id) {
    TkSetNameSTinXTS(name, target_name(id));
}
