// The ceiling of clouds, which no stage of the disc has, drawn from tiles that tell their place by their
// colour. SHEETS=FOLDER keeps the pictures.
#include "console/png.h"
#include "disc/field/files.h"
#include "prg/cmn/ccdload.h"
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/gmstage.h"
#include "tests/frame.h"
#include "tests/gm/made_field.h"
#include <gtest/gtest.h>

namespace {

// A made field with hidden plates gets a sky whose tiles carry their column as red, their row as
// green, and full blue as the mark of sky. The tests turn the camera, draw a frame and translate
// its middle pixel back into a tile, so the expected pairs say which part of the ceiling is in
// view. The fixture sets up drawing and field for each test and closes the field after it.
constexpr int kAcross = 6, kTint = 40; // tiles; red counts them from the west, and green from the south
constexpr float kHeight = 2500, kDip = 12;

// The model's file is written to the address itself, which is returned so that it can go straight
// into the arguments of GmIshInit(). The caller keeps the areas apart.
uint32_t load(const Px3Model &model, uint32_t at) {
    const Bytes file = px3_file(model);
    std::ranges::copy(file, reinterpret_cast<uint8_t *>(uintptr_t{at}));
    return at;
}

Px3Model squares(int count) {
    constexpr double kHalf = kSkyTileSize / 2;
    Px3Model model = kit::flat_model("SKY", {});
    for (int i = 0; i < count; i++) {
        // Tile 15 is in column 3 and row 2, which gives red 120, green 80 and blue 255.
        const Colour colour = {uint32_t(i % kAcross * kTint << 16 | i / kAcross * kTint << 8 | 0xFF)};
        const auto at = [&](double x, double z) {
            return kit::corner({x * kHalf, 0, z * kHalf}, {}, colour, 255);
        };
        model.objects.push_back(
            {"",
             0,
             {{{at(-1, -1), at(1, -1), at(1, 1)}, 0, true}, {{at(-1, -1), at(1, 1), at(-1, 1)}, 0, true}},
             {}});
    }
    return model;
}

struct Ceiling : testing::Test {
    static constexpr std::pair kNoSky = {-1, -1};

    MadeField made{8};
    // A copy, so that height and dip can be changed without touching the stage. The field points
    // at this member, which is still there during GmIshClose() because members go after the
    // destructor's body.
    ISH_ENV env = kStage09.field.ish_stage_env[0];

    Ceiling() {
        env.sky.height = kHeight, env.sky.deg = kDip;
        made.field.ish_stage_env = {&env, 1};
        for (FIELD_PLATE &plate : made.plates)
            plate.flg = kPlateHidden;
        made.bytes = made.file();
        start_frames();
        CmnInitProcMan();
        GmStage = &kStage09;
        GmInitDraw();
        paxCrtDispMode(512, 448, 60, kProgressive);
        paxWinCamera(paxWinGetPointer(kWorldWindow), 0);
        constexpr uint32_t kRoom = 0x10000;
        GmIshInit(made.field,
                  {"MADE.UNT", made.bytes, load(squares(1), kLoadArea), load(squares(1), kLoadArea + kRoom),
                   load(squares(kSkyObjects), kLoadArea + 2 * kRoom)});
    }
    ~Ceiling() override { GmIshClose(); }

    // The tile in the middle of the picture; the angles are degrees.
    static std::pair<int, int> seen(const VECTOR &from, float heading, float up) {
        giSetCamera(0, from, {up * kOneDegree, heading * kOneDegree, 0, 0});
        const gs::Picture &picture = show_frame(CmnProcMan);
        if (const char *folder = std::getenv("SHEETS"))
            write_png(folder + ("/ceiling-" + std::to_string(int(heading)) + "-" + std::to_string(int(up)) +
                                ".png"),
                      picture.width, picture.height, picture.pixel);
        const uint32_t pixel = picture.pixel[picture.height / 2 * picture.width + picture.width / 2];
        // Half a tint is added to round to the nearest tile, so a red of 110 or 130 still counts
        // as 3.
        const auto count = [](uint32_t channel) { return int((channel & 0xFF) + kTint / 2) / kTint; };
        return (pixel >> 16 & 0xFF) < 0xF0 ? kNoSky : std::pair(count(pixel), count(pixel >> 8));
    }
};

TEST_F(Ceiling, GoesWithTheCameraKeepsItsBearingsAndDipsToTheHorizon) {
    // Both eyes must see the same tiles though they are far apart, as they do if the ceiling moves
    // along.
    for (const VECTOR &eye : {VECTOR{1000, -200, 1000, 1}, VECTOR{30000, -3000, 9000, 1}}) {
        EXPECT_EQ(seen(eye, 45, 60), std::pair(3, 3));
        EXPECT_EQ(seen(eye, 135, 60), std::pair(3, 2));
        EXPECT_EQ(seen(eye, -80, 12), std::pair(1, 3));
        EXPECT_EQ(seen(eye, 10, 2), std::pair(3, 5)) << "a level one would end 12 degrees up";
        EXPECT_EQ(seen(eye, 10, -3), kNoSky);
    }
}

TEST_F(Ceiling, IsRaisedByAPatternUntilTheEnvironmentIsSetAgain) {
    const VECTOR eye = {1000, -200, 1000, 1};
    giChangeSkyHeight(7000);
    // The raised ceiling is met farther out: its edge now lies above 12 degrees, and at 35 the
    // next row shows.
    EXPECT_EQ(seen(eye, 10, 12), kNoSky);
    EXPECT_EQ(seen(eye, 10, 35), std::pair(3, 4));
    giSetEnvironment();
    EXPECT_EQ(seen(eye, 10, 35), std::pair(3, 3));
}

} // namespace
