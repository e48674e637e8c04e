// The people of the story, in flat facets with two tones a side: for the radio's faces and the scenes'
// cut-ins.
#pragma once
#include "disc/paint/look.h"

namespace people {

enum Hair { kFringe, kBob, kCropped, kKnot, kSwept, kBald };
enum : unsigned {
    kHeadset = 0x1,
    kHelmet = 0x2,
    kCap = 0x4,
    kMoustache = 0x8,
    kBeard = 0x10,
    kGlasses = 0x20,
    kLined = 0x40, // By age.
};

struct Person {
    const char *name;
    Side side;
    Colour skin, hair, suit;
    Hair cut;
    double jaw; // Half the width of the chin's corners.
    unsigned wears;
};

// clang-format off
constexpr Person kZud       = {"ZUD",     kQuir, {0xC48E6E}, {0x23283A}, kQuirLight, kFringe,  9,  kHeadset};
constexpr Person kWox       = {"WOX",     kQuir, {0xE2B594}, {0x9C6B3C}, kQuirLight, kCropped, 11, kHeadset | kBeard};
constexpr Person kBek       = {"BEK",     kQuir, {0xDDAA88}, {0x4A3628}, kQuirLight, kFringe,  8,  kHelmet};
constexpr Person kBekOnFoot  = {"BEK",     kQuir, {0xDDAA88}, {0x4A3628}, kQuirDark,  kFringe,  8,  0};
constexpr Person kTiqFlying = {"TIQ",     kQuir, {0xEBC2A4}, {0x3B2630}, kQuirLight, kBob,     6,  kHelmet};
constexpr Person kTiq       = {"TIQ",     kQuir, {0xEBC2A4}, {0x3B2630}, kQuirDark,  kBob,     6,  kHeadset};
constexpr Person kQib       = {"QIB",     kQuir, {0xC99F82}, {0xD0D2D4}, kQuirJoint, kCropped, 11, kCap | kMoustache | kLined};
constexpr Person kYov       = {"YOV",     kQuir, {0x9A6A4C}, {0x1E1E28}, kQuirJoint, kKnot,    7,  kGlasses};
constexpr Person kYig       = {"YIG",     kVorx, {0xD8A27C}, {0x5C5450}, kVorxLight, kBald,    12, kBeard | kMoustache | kLined};
constexpr Person kDui       = {"DUI",     kQuir, {0xE6C0A0}, {0xE0D29A}, kQuirLight, kSwept,   8,  kHeadset};
constexpr Person kZif       = {"ZIF",     kQuir, {0x7E563E}, {0x1E1E28}, kQuirDark,  kCropped, 10, kGlasses | kMoustache};
constexpr Person kControl   = {"CONTROL", kQuir, {0xD4A888}, {0x6B4A36}, kQuirDark,  kKnot,    7,  kHeadset};
constexpr Person kAce       = {"ACE",     kVorx, {0xC8926C}, {0x2A2024}, kVorxDark,  kSwept,   9,  kMoustache | kLined};
constexpr Person kRaider    = {"RAIDER",  kVorx, {0xE0AE88}, {0x8A4428}, kVorxLight, kCropped, 12, kBeard};
constexpr Person kDiver      = {"DIVER",   kVorx, {0xB07C5C}, {0x8C2F22}, kVorxJoint, kBob,     7,  kHeadset};
// clang-format on

// All of these paint in a square of 64, with the face in its middle. The ground reaches far beyond it.
void ground(cairo_t *c, const Person &p);
void bust(cairo_t *c, const Person &p, bool tense);
void name_plate(cairo_t *c, const Person &p); // over the foot of a bust
// These paint over a bust: the eyelid on the picture's left or right side, which is shut at 1, and the mouth,
// which is wide open at 1.
void eyelid(cairo_t *c, const Person &p, bool right, double closed);
void open_mouth(cairo_t *c, double open);

} // namespace people
