// The recipes of the machines, one file each in quir/ and vorx/.
#pragma once
#include "disc/motion/walker.h"

// A type's letter says which make of the machine it is, and its digit which weapon it has.
struct Variant {
    char letter, digit;
};
namespace quir {
Walker tav(Variant), jow(Variant), buq(Variant), zn(Variant), je2(Variant), huw(Variant), xo1(Variant),
    qu1(Variant);
}
namespace vorx {
Walker yw1(Variant), yw2(Variant), yub(Variant), pux(Variant), veq(Variant), kux(Variant), fik(Variant),
    wuf(Variant), jip(Variant), qov(Variant), heb(Variant), dwi(Variant), yaz(Variant);
}
