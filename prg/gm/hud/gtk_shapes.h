// What all parts of the display draw with: colours, pieces of the layout, markers and outlines.
#pragma once
#include "prg/cmn/ctk_prim.h"
#include "prg/gm/hud/gtk_layout.h"
#include <algorithm>
#include <bit>

constexpr uint32_t kHudPlane = 1 << kHudWindow;

// Everything is blended, and drawn in the order in which it is queued.
constexpr uint32_t kTkDrawn = kPriDrawn | kPriBlend | kPriUnsorted | kPriNearest;
constexpr float kTkDepth = 100;

// A mask writes only depth. What is queued later can't be seen where the last mask is near.
constexpr uint32_t kTkMask = kPriDrawn | kPriUnsorted | kPriDepthOnly;
constexpr float kMaskNear = 50, kMaskFar = 16319;

constexpr TK_RECT kTkScreen = {-256, -224, 512, 448};

// Colours. On a flat shape 0xFF is full; on a picture 0x80 leaves it as it is. An alpha of 0x80 is opaque.
constexpr uint32_t TkRgba(uint32_t r, uint32_t g, uint32_t b, uint32_t a = 0) {
    return r | g << 8 | b << 16 | a << 24;
}
constexpr uint32_t TkAlpha(uint32_t colour, uint32_t a) {
    return (colour & 0xFFFFFF) | a << 24;
}
// What gives a white picture the colour that a flat shape would have.
constexpr uint32_t TkTint(uint32_t colour) {
    return colour >> 1 & TkRgba(0x7F, 0x7F, 0x7F);
}
constexpr _paxCVECTOR TkVector(uint32_t colour) {
    return std::bit_cast<_paxCVECTOR>(colour);
}
constexpr uint32_t kTkBlack = 0, kTkWhite = TkRgba(0xFF, 0xFF, 0xFF), kTkRed = TkRgba(0xFF, 0, 0),
                   kTkGreen = TkRgba(0, 0xFF, 0), kTkYellow = TkRgba(0xFF, 0xFF, 0),
                   kTkCyan = TkRgba(0, 0xFF, 0xFF), kTkFriend = TkRgba(0, 0x80, 0xFF),
                   kTkFoe = TkRgba(0xFF, 0x80, 0);
// A picture as it is painted: opaque, strong, at half strength as frames are, and dimmed.
constexpr uint32_t kTkSolid = TkRgba(0x80, 0x80, 0x80, 0x80), kTkStrong = TkAlpha(kTkSolid, 0x70),
                   kTkHalf = TkAlpha(kTkSolid, 0x40), kTkDimmed = TkAlpha(kTkSolid, 0x10);

// What part of a whole something is; 0 where there is no whole.
constexpr float TkShare(int64_t part, int64_t whole) {
    return whole ? float(part) / float(whole) : 0;
}
// The same for a gauge, which is never less than empty nor more than full.
constexpr float TkFilled(int64_t part, int64_t whole) {
    return std::clamp(TkShare(part, whole), 0.f, 1.f);
}

// Green at 0, yellow at one half, red at 1.
uint32_t TkWarningColour(float ratio);
// By its kind an entry of the target list is a field unit or an object, and of the player's side or not.
bool TkIsUnit(int kind);
uint32_t TkTargetColour(int kind);

// The toolkit's fonts.
enum { kFontSmall, kFontLarge, kFontResult, kFontExtraResult };
constexpr int kNoLeadingZeros = 1; // TK_COUNTER::mode

struct TK_POINT {
    float x, y;
};
constexpr VECTOR TkVertex(TK_POINT p, float z = kTkDepth) {
    return {p.x, p.y, z, 1};
}

// Where a camera shows a point of the world. One that is far to the side or behind it lies well outside the
// screen, on the side to which the camera would have to turn.
TK_POINT TkProject(int camera, const VECTOR &world);

void TkInitPiece(TK_GT4 *sprite, const TK_PIECE &piece, uint32_t colour = kTkHalf);
void TkSetPieceST(TK_GT4 *sprite, const TK_PIECE &piece);
void TkPlace(TK_GT4 *sprite, const TK_RECT &rect, TK_POINT origin = {});
void TkAddSprites(std::span<TK_GT4> sprites);
void TkInitNumber(TK_COUNTER *counter, int max, int font, const TK_RECT &cell);
void TkInitRect(TK_G4 *quad, const TK_RECT &rect, uint32_t colour);
void TkInitQuad(TK_G4F *quad, uint32_t colour);
void TkInitMask(TK_G4F *quad, float depth);

// Corners in the order top left, top right, bottom left, bottom right, counted from `origin`.
using TK_CORNERS = std::array<TK_POINT, 4>;
void TkSetCorners(TK_G4F *quad, const TK_CORNERS &corners, TK_POINT origin = {});
constexpr TK_CORNERS TkRectangle(const TK_RECT &r) {
    return {{{r.x, r.y}, {r.x + r.w, r.y}, {r.x, r.y + r.h}, {r.x + r.w, r.y + r.h}}};
}
// The markers of machines, of field units and of objects.
constexpr TK_CORNERS TkTriangle(float top, float half_base, float bottom) {
    return {{{0, top}, {-half_base, bottom}, {half_base, bottom}, {half_base, bottom}}};
}
constexpr TK_CORNERS TkSquare(float half) {
    return TkRectangle({-half, -half, 2 * half, 2 * half});
}
constexpr TK_CORNERS TkDiamond(float half) {
    return {{{0, -half}, {-half, 0}, {half, 0}, {0, half}}};
}
// The thin slanted bar of a weapon or a wingman, filled from 0 to 1.
constexpr TK_CORNERS TkBar(float filled) {
    constexpr float kLength = 48;
    return {{{0, 0}, {kLength * filled, 0}, {1, 3}, {kLength * filled + 1, 3}}};
}

// Frees a run of packets, if there is one, after this frame.
template <class P> void TkReleasePackets(P *&packets) {
    if (packets)
        paxPriRelease(packets);
    packets = nullptr;
}

// Lines of one colour.
struct TK_LINES {
    _paxPriLINE_G2 *line;
    int num;
};
// Releases those that are there and makes new ones. False if there is no memory.
bool TkMakeLines(TK_LINES *lines, int num, uint32_t colour);
void TkSetLine(TK_LINES *lines, int i, TK_POINT from, TK_POINT to);
// Makes them a closed polygon through `corner(0)` to `corner(num - 1)`.
template <class F> void TkSetOutline(TK_LINES *lines, F corner) {
    for (int i = 0; i < lines->num; i++)
        lines->line[i].v0 = lines->line[(i + lines->num - 1) % lines->num].v1 = TkVertex(corner(i));
}
void TkAddLines(const TK_LINES *lines);
void TkReleaseLines(TK_LINES *lines);

// The edge of the play area and the warning line inside it, as the radar and the map both show them.
struct TK_AREA_LINES {
    TK_LINES boundary, warnline;
};
bool TkMakeAreaLines(TK_AREA_LINES *lines);
void TkAddAreaLines(const TK_AREA_LINES *lines);
void TkReleaseAreaLines(TK_AREA_LINES *lines);

// Show a name: a cell of the sheet, a type of machine in a slot, or a target by its display number.
void TkSetNameSTinXTS(TK_GT4 *name, NAME cell);
void TkSetNameST(TK_GT4 *name, int type, int work_no);
void TkSetUnitNameST(TK_GT4 *name, int id);
