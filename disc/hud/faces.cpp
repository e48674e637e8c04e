// The radio's faces. The extra stages' set also has the plates that
// name the player's machine on the result page.
#include "disc/hud/sheet.h"
#include "disc/paint/people.h"
#include <iterator>
#include <utility>

namespace {

// In the order of tk::kFaces. Tiq is there twice: in her aircraft, and on the carrier's bridge.
using namespace people;
constexpr Person kPeople[] = {kZud, kWox, kBek, kTiqFlying, kTiq, kQib, kYov, kYig, kDui, kZif};
static_assert(2 * std::size(kPeople) == std::size(tk::kFaces));

// 64 pixels each way, which the program shows 73 high. The name lies within the lowest of the six strips that
// it cuts from the picture.
Painting portrait(const Person &speaker, bool tense) {
    return paint(64, 64, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        people::ground(c, speaker);
        bust(c, speaker, tense);
        name_plate(c, speaker);
    });
}

Texture name_plates(const _WZ_INFO &type) {
    const WZ_SHOWN &machine = type.machine->shown;
    constexpr Type kName{Type::kBold, 14, .8};
    Texture plates = sheet(tk::kNamePlates, 4, [&](cairo_t *c) {
        words(c, tk::name_plate(0), 2, "FLOWN IN", kName, kRight);
        piece(c, tk::name_plate(1), [&](cairo_t *c) {
            label(c, tk::name_plate(1).shifted(7, 0).at, 2, name_of(machine.name), kName, kPure);
        });
        words(c, tk::name_plate(2), 2, type.belong == kSideQuir ? "QUIR" : "VORX", kName, kRight);
    });
    plates.key = machine.plate;
    plates.table = "name_plates";
    return plates;
}

} // namespace

Bytes make(const std::string &name) {
    std::vector<Texture> set;
    for (size_t i = 0; i < std::size(tk::kFaces); i++)
        set.push_back(
            {tk::kFaces[i], 8, portrait(kPeople[i / 2], i % 2), std::string(tk::kFaces[i], 5), true});
    if (name == "COM10.XTS")
        for (const WZ_MACHINE *last = nullptr; const _WZ_INFO &type : GmWzInfo)
            if (type.machine != std::exchange(last, type.machine))
                set.push_back(name_plates(type));
    return texture_set(set);
}
