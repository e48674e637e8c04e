// Sheets whose pieces are painted where the program shows them (prg/gm/hud/gtk_layout.h).
#pragma once
#include "disc/paint/texture.h"
#include "prg/gm/hud/gtk_layout.h"

// What the program tints or shades has to be painted in this.
constexpr Colour kPure{0xFFFFFF};

// A pixel, counted from the middle of the screen, in the units that shapes are painted in.
constexpr Point at(double x, double y) {
    return {x, y / kPixelsPerUnit};
}

Texture sheet(const TK_SHEET &sheet, int bits, const Draw &draw);

// Paints a piece onto its sheet. `draw` paints it at its place on the screen, and is cut off at its edges.
// A piece that stays empty stops the build.
void piece(cairo_t *c, const TK_PIECE &piece, const Draw &draw);

// Words within a rectangle of the screen, on a base line `foot` pixels above its lower edge. They are set
// narrower if they wouldn't fit.
void label(cairo_t *c, const TK_RECT &within, double foot, std::string_view words, Type type, Colour colour,
           Align align = kLeft);
// A piece that holds nothing but such words, in pure white.
void words(cairo_t *c, const TK_PIECE &piece, double foot, std::string_view words, Type type,
           Align align = kLeft);

// A rectangle of the screen in one colour.
void plate(cairo_t *c, const TK_RECT &rect, Colour colour);

// What the sheet of names calls a machine or a target.
const char *name_of(NAME name);

// The icons of all machines' weapons.
std::vector<Texture> weapon_icons();
