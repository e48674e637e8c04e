// STAGEnn.EVP: how map objects break. All stages have the same sequences, in the order of MK_SEQUENCE.
#include "disc/effect/kit.h"
#include "prg/cmn/cik_number.h"

namespace {

// An object that moves has no frame in which it breaks: it passes to its next state when the sequence is
// over, back where it stood. Nothing waits for the particles then, so that the wreck is there while dust
// hides it.
class Sequence {
public:
    // For an object of this radius. Its particles grow and shrink with the object that it is played on.
    explicit Sequence(float size) : radius(size) {}
    Sequence &at(int frame) {
        now = frame;
        return *this;
    }
    // In the object's own frame.
    Sequence &show(MK_PARTICLES list, float scale, Vec place = {}, uint32_t link = LINK_START_CARRIED,
                   uint32_t flg = 0) {
        _MKEVEEFF_TBLUN &entry = add(EVE_PARTICLE);
        entry.base.prm = {{float(place.x), float(place.y), float(place.z), 1}, {}, {scale, scale, scale, 1}};
        entry.wrk.ptcl = {uint32_t(list + 1), flg, link, {}, {}};
        return *this;
    }
    // On the side of the object that is seen, from `place` in it towards the camera.
    Sequence &show_outside(MK_PARTICLES list, float scale, Vec place) {
        return show(list, scale, place, LINK_OBJECT_CARRIED, EVEP_ON_SURFACE);
    }
    Sequence &sound(SE_NUMBER number) {
        add(EVE_SOUND).wrk.se.se_id = number;
        return *this;
    }
    Sequence &breaks() {
        add(EVE_BREAK);
        return *this;
    }
    // For so many frames, ever faster, by `way` in all: units for a place, degrees for an angle.
    Sequence &falls(int member, float way, int frames) {
        constexpr int kSteps = 6;
        const int each = frames / kSteps;
        const uint8_t operation = member >= CH_ROTATE ? CH_ANGLE : CH_ADD;
        for (int i = 0; i < kSteps; i++)
            changes.push_back({now + i * each,
                               each,
                               member,
                               0,
                               0,
                               way * float(2 * i + 1) / float(kSteps * kSteps * each),
                               {operation, CH_FLOAT},
                               {}});
        return *this;
    }
    void end(Bytes &file) {
        add(EVE_END);
        at(-1).add(EVE_END);
        changes.push_back(kNoMoreChanges);
        const size_t size = 16 + changes.size() * sizeof(_MKCHDAT) + entries.size() * sizeof(_MKEVEEFF_TBLUN);
        append(file, _MKEVEEFF_HEADER{{}, uint32_t(size), 0, radius, 0, 0, uint32_t(changes.size())});
        for (const _MKCHDAT &change : changes)
            append(file, change);
        for (const _MKEVEEFF_TBLUN &entry : entries)
            append(file, entry);
    }

private:
    _MKEVEEFF_TBLUN &add(uint32_t id) {
        return entries.emplace_back(_MKEVEEFF_TBLUN{{id, 0, now, {}, {}}, {}});
    }

    float radius;
    int now = 0;
    std::vector<_MKCHDAT> changes;
    std::vector<_MKEVEEFF_TBLUN> entries;
};

constexpr int kDown = CH_TRANS + 1, kPitch = CH_ROTATE, kRoll = CH_ROTATE + 2;

// They run over all of a great thing, one in so many frames.
void blasts(Sequence &sequence, int apart) {
    for (int frame = 0; const Vec place : {Vec{60, -120, 380},
                                           {-90, -100, -420},
                                           {40, -260, 120},
                                           {-170, -110, 560},
                                           {200, -200, -200},
                                           {-40, -300, -60}}) {
        sequence.at(frame).sound(SE_BLAST).show_outside(PTCL_EXPLOSION, 2.6f, place);
        frame += apart;
    }
}

} // namespace

// clang-format off
Bytes make(const std::string &) {
    Bytes file;
    append(file, _MK_FILE_HEADER{0, BREAK_SEQUENCES, {}});

    Sequence(200) // BREAK_HOUSE
        .at(0).sound(SE_SLAM).show(PTCL_RUBBLE, 1, {0, -50, 0}).show(PTCL_DUST_CLOUD, 1)
              .falls(kDown, 200, 30).falls(kRoll, 14, 30)
        .at(18).sound(SE_FALL).show(PTCL_DUST_CLOUD, 1.1f).show(PTCL_RUBBLE, .7f)
        .at(30).end(file);

    Sequence(300) // BREAK_TOWER
        .at(0).sound(SE_BLAST).show_outside(PTCL_EXPLOSION, 1.1f, {0, -90, 0}).show(PTCL_GLASS, 2, {0, -260, 0})
              .falls(kDown, 900, 66).falls(kRoll, 7, 66)
        .at(10).show(PTCL_DUST_CLOUD, 1.6f)
        .at(30).sound(SE_SLAM).show(PTCL_RUBBLE, 1.6f, {0, -80, 0}).show(PTCL_DUST_CLOUD, 2)
        .at(54).sound(SE_FALL).show(PTCL_RUBBLE, 1.4f).show(PTCL_DUST_CLOUD, 2.6f)
        .at(66).end(file);

    Sequence fortress(1100); // BREAK_FORTRESS
    blasts(fortress, 8);
    fortress.at(20).show(PTCL_DUST_CLOUD, 4.5f).falls(kDown, 800, 60).falls(kRoll, 3, 60)
        .at(36).sound(SE_SLAM).show(PTCL_DUST_CLOUD, 5.5f).show(PTCL_RUBBLE, 3, {0, -300, 0})
        .at(56).sound(SE_BLAST_LAST).show(PTCL_DUST_CLOUD, 6).show(PTCL_RUBBLE, 4, {0, -100, 0})
        .at(72).sound(SE_FALL).show(PTCL_DUST_CLOUD, 6.5f).show(PTCL_SMOKE_COLUMN, 4, {0, -100, 0})
        .at(80).end(file);

    Sequence(450) // BREAK_MAST
        .at(0).sound(SE_BLAST).show_outside(PTCL_EXPLOSION, 1.6f, {0, -60, 0}).show(PTCL_DUST_CLOUD, 1.6f)
              .falls(kPitch, -88, 66)
        .at(30).sound(SE_TOPPLE)
        .at(62).sound(SE_SLAM).show(PTCL_DUST_CLOUD, 2, {0, 0, 180}).show(PTCL_DUST_CLOUD, 2, {0, 0, 440})
              .show(PTCL_DUST_CLOUD, 2, {0, 0, 700}).show(PTCL_RUBBLE, 1.6f, {0, -20, 440})
        .at(64).sound(SE_FALL)
        .at(66).end(file);

    Sequence(110) // BREAK_TOPPLE
        .at(0).sound(SE_TOPPLE).show(PTCL_TREE_DUST, .6f).falls(kPitch, -86, 12)
        .at(11).show(PTCL_TREE_DUST, 1.2f, {0, 0, 60}).show(PTCL_LEAVES, 1, {0, -10, 70})
        .at(12).end(file);

    Sequence(180) // BREAK_BURST
        .at(0).sound(SE_BLAST_LAST).show(PTCL_EXPLOSION, 1.8f, {0, -70, 0}).show(PTCL_DUST_RING, 3)
        .at(3).breaks()
        .at(6).show(PTCL_BILLOW, 14, {0, -260, 0}).show(PTCL_EMBERS, 1.6f, {0, -60, 0})
        .at(14).show(PTCL_FIRE, 1.8f, {0, -30, 0})
        .at(24).show(PTCL_SMOKE_COLUMN, 2.2f, {0, -90, 0})
        .at(25).end(file);

    Sequence(75) // BREAK_VEHICLE
        .at(0).breaks().sound(SE_BLAST).show(PTCL_SMALL_EXPLOSION, 2.8f, {0, -50, 0})
        .at(10).show(PTCL_SMOKE_COLUMN, 1.3f, {0, -20, 0})
        .at(11).end(file);

    Sequence(90) // BREAK_AIRCRAFT
        .at(0).breaks().sound(SE_BLAST).show(PTCL_SMALL_EXPLOSION, 3.4f).show(PTCL_BURNING_TRAIL, 1.4f, {}, LINK_OBJECT)
        .at(60).end(file);

    Sequence ship(1000); // BREAK_SHIP
    blasts(ship, 9);
    ship.at(56).sound(SE_BLAST_LAST).show_outside(PTCL_HULL_BLAST, 36, {0, -200, 0}).show_outside(PTCL_SCRAP, 3, {0, -200, 0})
        .at(59).breaks()
        .at(75).show(PTCL_SMOKE_COLUMN, 4, {0, -250, 0}, LINK_OBJECT_CARRIED)
        .at(76).end(file);
    return file;
}
// clang-format on
