// Sheets of the machines, into the folder SHEETS: all of them in a row, and each one's sides and moves.
// tools/sheets runs it; --gtest_filter='*/BUQB1' takes one machine.
#include "disc/units/equipment.h"
#include "disc/units/machines.h"
#include "disc/units/roster.h"
#include "prg/gm/unit_types.h"
#include "tests/disc/parade.h"
#include "tests/sheets.h"
#include <cstdlib>
#include <sstream>

namespace {

constexpr Colour kGround{0xB9C3C4}, kBlack{0x000000};
constexpr Light kFlat{{}, {}, {}};
constexpr double kSaber = 14.4; // metres

void keep(const std::string &name, int width, int height, const Draw &draw) {
    const Painting sheet = paint(width, height, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        box(c, 0, 0, width, height, kGround);
        draw(c);
    });
    const std::string path = sheet_path("" + name + ".png");
    ASSERT_EQ(cairo_surface_write_to_png(sheet.surface.get(), path.c_str()), CAIRO_STATUS_SUCCESS) << path;
}

// A square of the sheet, with the solid standing near its lower edge.
void cell(cairo_t *c, double x, double y, double size, const Solid &solid, double metres, double yaw,
          double pitch, const Light &light = kStudio) {
    cairo_save(c);
    cairo_rectangle(c, x, y, size, size);
    cairo_clip(c);
    line(c, {{x + 2, y + .92 * size}, {x + size - 2, y + .92 * size}}, kLockedOnLight, 1);
    // The solid is turned, and not the eye, so that its back is lit as its front is.
    portrait(c, solid.turn('y', -yaw), x + size / 2, y + .92 * size, size / metres, 0, pitch, light);
    cairo_restore(c);
}

TEST(Sheets, AllMachines) {
    std::vector<Solid> all;
    for (const RosterUnit &unit : kRoster)
        all.push_back(machine_standing(unit.name));
    keep("machines", 7 * 280, 3 * 280, [&](cairo_t *c) {
        for (size_t i = 0; i < all.size(); i++) {
            const double x = 280. * double(i % 7), y = 280. * double(i / 7);
            cell(c, x, y, 280, all[i], 27, -28, 6);
            text(c, x + 8, y + 20, kRoster[i].name, kHint, kNight);
        }
    });
    keep("machines_backs", 7 * 280, 3 * 280, [&](cairo_t *c) {
        for (size_t i = 0; i < all.size(); i++)
            cell(c, 280. * double(i % 7), 280. * double(i / 7), 280, all[i], 24, 172, 10);
    });
    // A machine of 20 m is 40 pixels high.
    keep("machines_outlines", 21 * 60, 180, [&](cairo_t *c) {
        for (size_t i = 0; i < all.size(); i++) {
            Solid dark = all[i];
            for (Face &face : dark.faces)
                face.colour = kBlack;
            cell(c, 60. * double(i), 0, 60, all[i], 30, -28, 6);
            for (const int side : {0, 1})
                cell(c, 60. * double(i), 60 + 60 * side, 60, dark, 30, 90 * side, 0, kFlat);
        }
    });
}

TEST(Sheets, AllTypes) {
    keep("machines_types", 11 * 180, 4 * 180, [&](cairo_t *c) {
        for (int i = 0; i < kWzTypes; i++) {
            const double x = 180 * (i % 11), y = 180 * (i / 11);
            cell(c, x, y, 180, machine_standing(GmWzInfo[i].name), 27, -32, 6);
            text(c, x + 4, y + 14, GmWzInfo[i].name, kHint, kNight);
        }
    });
}

struct Sheet : Parade {
    Solid solid() {
        Solid all;
        for (const Part &part : shown())
            all.faces.insert(all.faces.end(), part.solid.faces.begin(), part.solid.faces.end());
        for (const auto &[part, place] : places())
            if (part->name == "hilt") { // The game draws a saber's light by itself.
                const Vec hilt = part->solid.faces[0].corners[0];
                all.add(limb(place * hilt, place * (hilt + Vec{0, 0, kSaber}), .25, .1, kQuirBeam).lamp());
            }
        return all;
    }
    double metres() const { return machine.model == WZM_HEB ? 34 : 25; }

    // A row for each pattern, seen in turn from half in front and from half behind.
    void strips(const char *name, const std::vector<int> &patterns) {
        constexpr int kCells = 10, kSize = 190;
        keep(std::string("machine_") + GetParam() + "_" + name, kCells * kSize, int(patterns.size()) * kSize,
             [&](cairo_t *c) {
                 for (size_t row = 0; row < patterns.size(); row++) {
                     start(patterns[row]);
                     cr_Animation_pattern_exit_loop(model);
                     for (int i = 0, frame = 0; i < kCells; i++) {
                         for (; frame < length(patterns[row]) * i / kCells; frame++)
                             advance();
                         cell(c, i * kSize, double(row) * kSize, kSize, solid(), metres() + 2,
                              row % 2 ? 118 : 62, 6);
                         text(c, i * kSize + 4, double(row) * kSize + 14,
                              std::to_string(patterns[row]) + ": " + std::to_string(frame), kHint, kNight);
                     }
                 }
             });
    }
};

// From three sides, with the second weapon, guarding, and with all that can break broken.
TEST_P(Sheet, Sides) {
    constexpr int kSize = 330;
    keep(std::string("machine_") + GetParam(), 6 * kSize, kSize, [&](cairo_t *c) {
        int at = 0;
        const auto view = [&](int pattern, int frames, double yaw) {
            for (start(pattern); frames > 0; frames--)
                advance();
            cell(c, kSize * at++, 0, kSize, solid(), metres(), yaw, 7);
        };
        view(WZ_STAND, 0, 0);
        view(WZ_FIRE, kAimFrames, 80);
        view(WZ_STAND, 0, 205);
        view(kWeaponSetPatterns + WZ_STAND, 0, 40);
        view(WZ_GUARD, 8, -20);
        for (int i = 0; i < kWzPieces; i++) {
            cr_hide_shape(model, kWzPiece[i].object);
            if (machine.broken[i] >= 0)
                cr_show_shape(model, machine.broken[i]);
        }
        view(WZ_STAND, 0, -35);
    });
}

TEST_P(Sheet, Moves) {
    strips("gaits", {WZ_WALK, WZ_RUN, WZ_BACK, WZ_STEP_L, WZ_STEP_B, WZ_JUMP, WZ_THROW});
    std::vector<int> blows;
    for (int blow = 0; blow < kWzBlows; blow++)
        if (const int pattern = kWeaponSetPatterns + WzBlowPattern(blow); exists(pattern))
            blows.push_back(pattern);
    strips("blows", blows);
    strips("falls", {WZ_LAND, WZ_HIT_FRONT, WZ_FALL, WZ_RISE, WZ_DIE, WZ_YIELD, WZ_SHOW});
}

// POSES="2:14 127:8" shows these frames of these patterns from four sides.
TEST_P(Sheet, Poses) {
    constexpr int kSize = 390;
    std::vector<std::pair<int, int>> poses;
    std::istringstream list(std::getenv("POSES") ? std::getenv("POSES") : "");
    for (int pattern, frame; (list >> pattern).ignore() >> frame;)
        poses.push_back({pattern, frame});
    if (poses.empty())
        return;
    keep(std::string("machine_") + GetParam() + "_poses", 4 * kSize, int(poses.size()) * kSize,
         [&](cairo_t *c) {
             for (int row = 0; auto [pattern, frame] : poses) {
                 start(pattern);
                 for (cr_Animation_pattern_exit_loop(model); frame > 0; frame--)
                     advance();
                 for (int side = 0; side < 4; side++)
                     cell(c, side * kSize, row * kSize, kSize, solid(), metres() - 3, 90 * side, 5);
                 row++;
             }
         });
}

FOR_ALL_MACHINES(Sheet);

} // namespace
