// Models from their files to the picture.
#include "console/memory.h"
#include "console/vif.h"
#include "disc/paint/texture.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_px3_vu1.h"
#include "prg/cmn/px3.h"
#include "prg/cmn/xmf.h"
#include "tests/cmn/models.h"
#include "tests/frame.h"
#include "tests/picture.h"
#include <bit>
#include <gtest/gtest.h>
#include <span>

namespace {

template <class T> T *record(uint32_t address) {
    return reinterpret_cast<T *>(uintptr_t{address});
}

// A wall that faces the camera.
std::vector<Px3Triangle> wall(float half = 100, float z = 0) {
    // u and v are stretched from 0..1 to -half..half. As v grows with y, the normal comes out as
    // (0, 0, -1), towards the camera.
    return surface(1, 1, [=](float u, float v) {
        return VECTOR{(2 * u - 1) * half, (2 * v - 1) * half, z, 1};
    });
}
// Sets the colour of all corners. An alpha of 128 covers fully and 64 covers half, as the blended
// results in Passes show.
void paint_over(std::vector<Px3Triangle> &triangles, uint8_t r, uint8_t g, uint8_t b, uint8_t a = 128) {
    for (Px3Triangle &t : triangles)
        for (Px3Corner &c : t.corner)
            std::ranges::copy(std::initializer_list<uint8_t>{r, g, b, a}, c.rgba);
}
// The texture name is looked up when the model is mapped, so a test that wants the pattern must
// call load_check before it loads the model.
Px3Model single(std::vector<Px3Triangle> opaque, std::vector<Px3Triangle> translucent = {}) {
    return {"single", {"check"}, {{"base", -1, moved(0, 0, 0)}}, {{"part", 0, opaque, translucent}}};
}

// The camera looks along z from 512 before the origin.
struct Models : testing::Test {
    // Window 0, in which show draws.
    _paxCrtWIN *win = nullptr;

    void SetUp() override {
        // Lights calls SetUp again for each of its cases. The three directional lights and the
        // ambient light start out black, so a test sees just the light it sets itself.
        start_frames();
        win = paxWinGetPointer(0);
        win->flg |= kWinOn;
        for (int i = 0; i < 3; i++)
            paxLgtSetColDLGT(pWinDLGT, i, 0, 0, 0);
        paxLgtSetColAMBI(pWinAMBI, 0, 0, 0, 0);
    }

    // Has to run before a model that names "check" is loaded. The area for textures is entered
    // first, then the set is copied to the load area and read from there.
    void load_check() {
        const Painting check = paint(64, 64, [](cairo_t *c) {
            cairo_identity_matrix(c);
            // i counts 64 squares of 8 by 8 pixels, with the column in i % 8 and the row in i / 8.
            // The colour follows the parity of both: square 1 is white, square 9 (column 1, row 1)
            // is dark again.
            for (int i = 0; i < 64; i++)
                box(c, i % 8 * 8, i / 8 * 8, 8, 8, (i ^ i / 8) & 1 ? kWhite : kQuirDark);
        });
        const Bytes set = texture_set({{"check", 8, check}});
        CmnInitFbMan(1);
        CmnEntryFbArea(0, 10, paxCrtGetFrameInfo()->user_top, 0x400000, 0, 0);
        std::memcpy(reinterpret_cast<void *>(kLoadArea), set.data(), set.size());
        CmnFbLoadXts(kLoadArea, 0);
    }

    // Loads a fresh copy of the model on each call, so objects made from the same Px3Model share
    // no memory. The flags are added to kPx3Shown.
    static _paxPx3OBJ *object(const Px3Model &model, uint32_t flg) {
        _paxPx3OBJ *obj = paxPx3CreateObjs(load_model(px3_file(model)), 1, 1);
        paxPx3InitObj(obj, 0, kPx3Shown | flg);
        return obj;
    }

    // Queues the records in the given order and draws one frame. The picture returned is the same
    // one each time: whoever wants to compare two frames must copy the first, as NoPieceIsMissing
    // does.
    const gs::Picture &show(std::initializer_list<void *> records) {
        return show_frame([&] {
            paxPx3Plane(1);
            for (void *record : records)
                paxPx3Add(record, 1);
        });
    }
    // x and y count from the middle of the 512 by 448 picture, which is column 256, row 224. Red
    // is in the lowest byte.
    static VECTOR pixel(const gs::Picture &picture, int x = 0, int y = 0) {
        const uint32_t rgb = picture.pixel[(224 + y) * picture.width + 256 + x];
        return {float(rgb & 255), float(rgb >> 8 & 255), float(rgb >> 16 & 255), 0};
    }
};

// The argument usually draws a whole frame, so it is evaluated once and kept. Each channel may be
// off by 1 for rounding.
#define EXPECT_COLOUR(is, r, g, b)                                                                           \
    do {                                                                                                     \
        const VECTOR colour = is;                                                                            \
        EXPECT_NEAR(colour.x, r, 1);                                                                         \
        EXPECT_NEAR(colour.y, g, 1);                                                                         \
        EXPECT_NEAR(colour.z, b, 1);                                                                         \
    } while (false)

// Two joints, a texture, and a translucent part.
TEST_F(Models, Picture) {
    load_check();
    Px3Model m = {
        "cube", {"check", "none"}, {{"base", -1, moved(0, 0, 0)}, {"lid", 0, moved(0, -100, 0)}}, {}};
    m.objects.push_back({"body", 0, box(60, 60, 60), {}});
    m.objects.push_back({"lid", 1, box(40, 20, 40), box(70, 10, 70)});
    // Both parts of the lid use the second texture, "none", which load_check doesn't provide;
    // their look comes from the corner colours.
    for (Px3Triangle &t : m.objects[1].opaque)
        t.image = 1;
    for (Px3Triangle &t : m.objects[1].translucent)
        t.image = 1;
    paint_over(m.objects[1].opaque, 217, 152, 46);
    paint_over(m.objects[1].translucent, 128, 128, 128, 64);

    paxWinBackColor(win, 60, 80, 120);
    paxLgtSetDirDLGT(pWinDLGT, 0, 1, 1, 1);
    paxLgtSetColDLGT(pWinDLGT, 0, 1, 1, 1);
    paxLgtSetColAMBI(pWinAMBI, 0, .2f, .2f, .3f);
    paxWinAddDLight(win, 0);
    _paxPx3MDL *model = paxPx3CreateModel(load_model(px3_file(m)), kPx3Override | kPx3Shown | 7);
    model->baseParam.trans = {0, 40, 0, 1};
    model->baseParam.rotate = {.5f, .6f, 0, 0};
    // Parameters have no effect on the matrix until this rebuilds it.
    paxCrdUpdate(&model->baseCoord);
    const gs::Picture &p = show({model});
    expect_picture("models", p.width, p.height, p.pixel);
}

TEST_F(Models, Lights) {
    // Changes the colour and direction of a light of the window. It shines only if it is also in
    // the window's list, which the loop below fills with lights 0 and 1.
    const auto light = [&](int i, float dx, float dy, float dz, float r, float g, float b) {
        paxLgtSetDirDLGT(pWinDLGT, i, dx, dy, dz);
        paxLgtSetColDLGT(pWinDLGT, i, r, g, b);
    };
    // A red light straight before the middle of the wall. With z = -100 and range 100 a corner is
    // 173.2 away: the angle gives 0.577, the falloff 100 / 173.2 another 0.577, together 1/3 of
    // 128, or 42.7.
    const auto point = [&](float z, float range, int ns) {
        paxWinPLightPos(win, 1, nullptr, 0, 0, z);
        paxWinPLightCol(win, 1, 1, 0, 0);
        paxWinPLightDist(win, 1, range, ns);
    };
    // A parent that makes half a turn about y and stands at z = -200. Its records are static
    // because the frame is drawn after the set-up function has returned; each call resets them.
    const auto turned = [] {
        static COORDPARAM param;
        static COORDINATE crd;
        paxCrdParamInit(&param);
        param.rotate.y = float(M_PI);
        param.trans = {0, 0, -200, 1};
        paxCrdInit(nullptr, &crd, &param);
        return &crd;
    };
    // Gives the object a set whose lights 0, 1 and 2 are red, green and blue, so the channels of
    // the result tell which of them shone.
    const auto own = [&](_paxPx3OBJ &o, uint32_t flg) {
        _paxPx3DLGT *set = paxPx3CreateDLgt(flg);
        for (int i = 0; i < 3; i++)
            paxPx3LightCol(set, i, i == 0, i == 1, i == 2);
        paxPx3AsignLight(&o, set);
        return set;
    };
    // Here the range of 1000 exceeds the distance to the corners, and the falloff is held at 1.
    // What remains is the angle: 0.577 * 128 = 73.9 at z = -100.
    const auto own_point = [&](_paxPx3OBJ &o, float z) {
        _paxPx3PLGT *lights = paxPx3CreatePLgt(kPx3LightOwn);
        paxPx3LightPos(lights, 0, 0, 0, z, 1000, 0);
        paxPx3LightCol(lights, 0, 1, 0, 0);
        paxPx3AsignLight(&o, lights);
        return lights;
    };
    // As seen from a corner of the wall, straight ahead at distance d: d / sqrt(d^2 + 100^2 + 100^2).
    const auto group = [&](std::initializer_list<VECTOR> rgbz) {
        // w carries the z of the light, the other three its colour. Every light gets a record of
        // its own and uses slot 0 of it.
        _paxPx3PLGT *lights = paxPx3CreateMultiPLgt(int(rgbz.size())), *l = lights;
        for (const VECTOR &v : rgbz) {
            paxPx3LightPos(l, 0, 0, 0, v.w, 1000, 0);
            paxPx3LightCol(l++, 0, v.x, v.y, v.z);
        }
        return lights;
    };
    const struct {
        const char *what;
        uint32_t flg;
        // Runs after the object was created and before the frame is drawn. Whatever it leaves in
        // the object has to live until then.
        std::function<void(_paxPx3OBJ &)> set_up;
        // The expected colour in the middle of the wall. Light is worked out at the corners and
        // interpolated, so the sums use the distance and angle of a corner.
        float r, g, b;
    } cases[] = {
        {"none", 0, [](auto &) {}, 128, 128, 128},
        {"colour", 0,
         [](auto &o) {
             // Factors on the corner colour 128: 64, 192, and 384, which is clamped to 255.
             o.color = {.5f, 1.5f, 3, 1};
         },
         64, 192, 255},
        {"straight", kPx3DLight,
         [&](auto &) {
             // The light meets the wall head-on at full strength, and the ambient light adds to
             // it: (0.5 + 0.25) * 128 = 96 in red.
             light(0, 0, 0, 1, .5f, 1, .25f);
             paxLgtSetColAMBI(pWinAMBI, 0, .25f, 0, 0);
         },
         96, 128, 32},
        {"from behind", kPx3DLight, [&](auto &) { light(0, 0, 0, -1, 1, 1, 1); }, 0, 0, 0},
        {"two, slanted", kPx3DLight,
         [&](auto &) { light(0, 0, 1, 1, 1, 0, 0), light(1, 1, 0, 1.7320508f, 0, 1, 0); }, 90.5f, 110.9f, 0},
        {"sharp", kPx3DLight,
         [&](auto &o) {
             // The slant of 45 degrees gives 0.707. dlgt_ns counts squarings: two of them make 0.5
             // and then 0.25, so 32 is left of 128.
             light(0, 0, 1, 1, 1, 0, 0);
             o.dlgt_ns = 2;
         },
         32, 0, 0},
        {"dazzling", kPx3DLight, [&](auto &) { light(0, 0, 0, 1, 3, 1.5f, 0); }, 255, 192, 0},

        {"own set: each light's source", kPx3DLight,
         [&](auto &o) {
             // Light 0 shines in the set's red, light 1 takes the window's half green instead of
             // the set's full green, and the set's blue light 2 stays dark.
             light(1, 0, 0, 1, 0, .5f, 0);
             _paxPx3DLGT *set = own(o, kPx3LightOwn | kPx3LightWindow | kPx3LightWindow << 1);
             paxPx3LightDir(set, 0, 0, float(M_PI)); // towards the camera
         },
         128, 64, 0},
        {"own set: hidden", kPx3DLight,
         [&](auto &o) {
             // Multiplying the flag by 7 sets it for all three lights. They all face the wall, so
             // direction can't be what keeps red and blue out.
             _paxPx3DLGT *set = own(o, kPx3LightOwn * 7);
             for (int i = 0; i < 3; i++)
                 paxPx3LightDir(set, i, 0, float(M_PI));
             // Index -1 addresses all lights of the set. Hiding them must come first, or it would
             // hide light 1 again.
             paxPx3LightDisp(set, -1, 0);
             paxPx3LightDisp(set, 1, 1);
         },
         0, 128, 0},
        {"own set: turns with its parent", kPx3DLight,
         [&](auto &o) { paxPx3Bind(turned(), own(o, kPx3LightOwn)); }, 128, 0, 0},
        {"own ambient", kPx3DLight,
         [&](auto &o) {
             // Static, since the object refers to it when the frame is drawn, after this function
             // has returned.
             static _paxPx3AMBI ambient = {kPx3Ambi, 0, {}, {}};
             paxPx3LightCol(&ambient, 0, .5f, .25f, 0);
             paxPx3AsignLight(&o, &ambient);
         },
         64, 32, 0},

        {"point: 1/3 strong at the corners", kPx3PLight, [&](auto &) { point(-100, 100, 0); }, 42.7f, 0, 0},
        {"point: sharp", kPx3PLight, [&](auto &) { point(-100, 100, 1); }, 14.2f, 0, 0},
        {"point: just in reach", kPx3PLight, [&](auto &) { point(-810, 100, 0); }, 15.3f, 0, 0},
        {"point: out of reach", kPx3PLight, [&](auto &) { point(-820, 100, 0); }, 0, 0, 0},
        {"point: switched off", kPx3PLight,
         [&](auto &) {
             // Without the switch this light would give 42.7, so black shows that the switch
             // works.
             point(-100, 100, 0);
             paxPx3PlgtUse(0);
         },
         0, 0, 0},
        {"own point", kPx3PLight, [&](auto &o) { own_point(o, -100); }, 73.9f, 0, 0},
        {"own point: moves with its parent", kPx3PLight,
         [&](auto &o) { paxPx3Bind(turned(), own_point(o, -100)); }, 73.9f, 0, 0}, // 200 - 100 before it
        {"group: the three nearest", kPx3PLight,
         [&](auto &o) {
             // The black light at -50 is the nearest, yet takes none of the three places: red from
             // -100 and green and blue from -150 all arrive. The white one at -200 is left out, or
             // every channel would be brighter.
             paxPx3AsignLight(
                 &o,
                 group({{1, 1, 1, -200}, {0, 1, 0, -150}, {0, 0, 0, -50}, {0, 0, 1, -150}, {1, 0, 0, -100}}));
         },
         73.9f, 93.1f, 93.1f},
        {"group beside a light of its own", kPx3PLight,
         [&](auto &o) {
             // The object's own light takes one of the three places, which leaves two for the
             // group. White at -160 is 10 farther than green and blue and drops out.
             paxPx3Bind(own_point(o, -100), group({{0, 1, 0, -150}, {0, 0, 1, -150}, {1, 1, 1, -160}}));
         },
         73.9f, 93.1f, 93.1f},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        // Blackens what the previous case lit. The window's list of lights is rebuilt separately
        // in the next lines.
        SetUp();
        paxWinClearDLight(win);
        paxWinAddDLight(win, 0);
        paxWinAddDLight(win, 1);
        _paxPx3OBJ *o = object(single(wall()), c.flg);
        c.set_up(*o);
        EXPECT_COLOUR(pixel(show({o})), c.r, c.g, c.b);
    }
}

// The plain clamp turns whatever is near a blast white.
TEST_F(Models, PointLightsLeaveASurfaceItsHue) {
    std::vector<Px3Triangle> face = wall();
    paint_over(face, 200, 100, 50);
    paxLgtSetColAMBI(pWinAMBI, 0, .6f, .6f, .6f);
    // The light is so far off that it meets all corners almost head-on, and its range equals its
    // distance, so it adds nearly its full strength to the ambient light.
    const auto lit = [&](uint32_t flg, float white) {
        paxWinPLightPos(win, 1, nullptr, 0, 0, -5000);
        paxWinPLightCol(win, 1, white, white, white);
        paxWinPLightDist(win, 1, 5000, 0);
        return pixel(show({object(single(face), kPx3DLight | kPx3PLight | flg)}));
    };
    // 0.6 + 9 = 9.6 times (200, 100, 50) exceeds 255 in all channels, and clamping each by itself
    // gives white.
    EXPECT_COLOUR(lit(0, 9), 255, 255, 255);
    EXPECT_COLOUR(lit(kPx3KeepHue, 0), 120, 60, 30);
    EXPECT_COLOUR(lit(kPx3KeepHue, .3f), 180, 90, 45);
    // The same 1920, 960, 480 is scaled as a whole until the largest channel is 255, which keeps
    // the ratio 4 : 2 : 1.
    EXPECT_COLOUR(lit(kPx3KeepHue, 9), 255, 127.5f, 63.75f);

    // Under coloured light they bring it nearer to its own hue.
    paint_over(face, 100, 100, 100);
    paxLgtSetColAMBI(pWinAMBI, 0, .9f, .6f, .3f);
    EXPECT_COLOUR(lit(kPx3KeepHue, 0), 90, 60, 30);
    // The white light adds 0.4 * 100 = 40 to each channel of (90, 60, 30). Nothing passes 255, so
    // nothing is scaled.
    EXPECT_COLOUR(lit(kPx3KeepHue, .4f), 130, 100, 70);
}

TEST_F(Models, Fog) {
    paxWinFogColor(win, 200, 0, 0);
    // Fog grows evenly from 500 to 1012. The wall at 512 has 12 / 512 of it, hardly visible; moved
    // back by 256 it has 268 / 512, and red is 128 + 0.52 * 72 = 166.
    paxWinFogDist(win, 500, 1012);
    _paxPx3OBJ *o = object(single(wall()), kPx3Fog);
    EXPECT_COLOUR(pixel(show({o})), 130, 125, 125);
    o->pPrm->trans.z = 256;
    paxCrdUpdate(o->pCrd);
    EXPECT_COLOUR(pixel(show({o})), 166, 61, 61);
}

// Batches, lists, buffers in turn, two regions, changes of texture: 20,000 triangles leave no gap.
TEST_F(Models, NoPieceIsMissing) {
    // 100 by 100 cells of two triangles each, covering exactly the same square as the plain wall.
    Px3Model fine = single(surface(100, 100, [](float u, float v) {
        return VECTOR{200 * u - 100, 200 * v - 100, 0, 1};
    }));
    fine.images.push_back("other");
    // Every third triangle takes the other texture, which forces changes in the middle of the
    // surface. Neither texture is loaded, so the colour stays that of the plain wall.
    for (size_t i = 0; i < fine.objects[0].opaque.size(); i += 3)
        fine.objects[0].opaque[i].image = 1;
    fine.objects[0].translucent = fine.objects[0].opaque;
    _paxPx3OBJ *whole = object(single(wall()), 0), *pieces = object(fine, 0);
    // Makes sure the model really is split into several regions; otherwise the test would pass
    // without trying the seams.
    EXPECT_GT(pieces->nRef, 1);
    const gs::Picture &p = show({whole});
    // A copy, because p refers to the picture that the next frames overwrite.
    const std::vector<uint32_t> expected(p.pixel, p.pixel + p.width * p.height);
    // Read before the loop changes the counts. The first round draws just the opaque regions, the
    // second just the translucent ones.
    const int halves[2][2] = {{pieces->nRef, 0}, {0, pieces->nRefA}};
    for (const auto &[opaque, translucent] : halves) {
        pieces->nRef = opaque;
        pieces->nRefA = translucent;
        show({pieces});
        EXPECT_TRUE(std::ranges::equal(expected, std::span(p.pixel, expected.size()))) << opaque;
    }
}

// A floor from behind the camera to far ahead, in two triangles.
TEST_F(Models, NearPlane) {
    load_check();
    // The floor lies 120 below the camera's axis and runs from z = 3000 to -800, which is 288
    // behind the camera at -512. Both triangles therefore have corners on either side of it.
    const auto floor = surface(1, 1, [](float u, float v) {
        return VECTOR{600 * u - 300, 120, 3000 - 3800 * v, 1};
    });
    _paxPx3OBJ *o = object(single(floor), 0);
    // Without kPx3Clip a triangle that reaches behind the camera is dropped whole, so the lower
    // part of the picture stays black.
    EXPECT_COLOUR(pixel(show({o}), 0, 200), 0, 0, 0);
    // With the flag the triangles are cut, and the part before the camera has to appear.
    o->flg |= kPx3Clip;
    const gs::Picture &p = show({o});
    expect_picture("models_near", p.width, p.height, p.pixel);
}

TEST_F(Models, Passes) {
    auto far = wall(), near = wall(100, -50);
    // Red stands at z = 0 and green 50 nearer to the camera. Green's alpha of 64 counts only when
    // it is blended: the opaque case shows its full 100.
    paint_over(far, 200, 0, 0);
    paint_over(near, 0, 100, 0, 64);
    const struct {
        const char *what;
        std::vector<Px3Triangle> near_opaque, near_translucent;
        uint32_t flg;
        float r, g, b;
    } cases[] = {
        {"opaque", near, {}, 0, 0, 100, 0},
        {"translucent part", {}, near, 0, 100, 50, 0},
        {"translucent object", near, {}, kPx3Translucent, 100, 50, 0},
        {"both", near, near, kPx3Translucent, 50, 75, 0},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        _paxPx3OBJ *behind = object(single(far), 0);
        _paxPx3OBJ *before = object(single(c.near_opaque, c.near_translucent), c.flg);
        // The nearer object is queued first on purpose. It must still be blended over the red one,
        // not over the empty background.
        EXPECT_COLOUR(pixel(show({before, behind})), c.r, c.g, c.b);
        before->flg &= ~kPx3Shown;
        EXPECT_COLOUR(pixel(show({before, behind})), 200, 0, 0);
    }
    // Translucent parts are drawn far to near, whatever the order of the queue, and hidden by what is nearer.
    const auto colour = [](uint8_t r, uint8_t g, uint8_t b) {
        auto triangles = wall();
        paint_over(triangles, r, g, b, 64);
        return triangles;
    };
    const auto place = [](_paxPx3OBJ *o, float z) {
        o->pPrm->trans.z = z;
        paxCrdUpdate(o->pCrd);
        return o;
    };
    // Translucency comes from the object's flag here and from the translucent part in the next, so
    // the sorting has to cover both kinds together.
    _paxPx3OBJ *nearest = place(object(single(colour(0, 0, 200)), kPx3Translucent), -100);
    _paxPx3OBJ *second = place(object(single({}, colour(0, 100, 0)), 0), -50);
    _paxPx3OBJ *solid = object(single(far), 0);
    _paxPx3OBJ *hidden = place(object(single({}, colour(0, 200, 0)), 0), 50);
    // Red 200 under green 100 gives (100, 50, 0), and blue 200 over that gives (50, 25, 100). The
    // fourth wall, at z = 50, is behind the solid one.
    EXPECT_COLOUR(pixel(show({nearest, second, solid, hidden})), 50, 25, 100);
    EXPECT_COLOUR(pixel(show({hidden, solid, second, nearest})), 50, 25, 100);
    // This flag puts the hindmost wall over everything: half of (50, 25, 100) plus half of its
    // green 200 is (25, 112.5, 50).
    hidden->flg |= kPx3Front;
    EXPECT_COLOUR(pixel(show({hidden, nearest, second, solid})), 25, 112, 50);
}

// Of a hollow building that fades, only the near walls are seen, and what is solid through them.
TEST_F(Models, WhatFadesHidesItsFarSide) {
    auto ground = wall(), near = wall(100, -50), far = wall(100, -20);
    paint_over(ground, 200, 0, 0);
    paint_over(near, 0, 100, 0, 64);
    paint_over(far, 0, 0, 200, 64);
    // Both walls belong to one object, so sorting objects can't separate them. Any blue in the
    // result would mean that the far wall shows through the near one.
    near.insert(near.end(), far.begin(), far.end());
    _paxPx3OBJ *hollow = object(single(near), kPx3Fades), *solid = object(single(ground), 0);
    // The hollow object gets the index after the solid one's; the red has to be in the picture
    // before the fading wall is blended over it.
    hollow->addIndex = solid->addIndex + 1;
    EXPECT_COLOUR(pixel(show({solid, hollow})), 100, 50, 0);
}

TEST_F(Models, Culling) {
    // The camera is at z = -512 and the radius 100. The limits are tried from both sides: 150
    // behind the camera is still drawn, 250 is not; 420 to the side is drawn, 450 is not.
    const struct {
        uint32_t flg;
        float x, z; // of the object, whose wall stands in view
        bool drawn;
    } cases[] = {
        {0, 0, -512 - 150, true},    {0, 0, -512 - 250, false}, {kPx3NoCull, 0, -512 - 250, true},
        {0, -320 - 100, 0, true},    {0, -320 - 130, 0, false}, {0, 320 + 130, 0, false},
        {kPx3NoCull, -450, 0, true},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(testing::Message() << c.x << ", " << c.z);
        auto triangles = wall();
        // Shifts the wall back by the object's position, so it stands in the middle of the view in
        // every case. A black pixel can then only come from culling, which goes by position and
        // radius, not by the corners.
        for (Px3Triangle &t : triangles)
            for (Px3Corner &corner : t.corner)
                corner.x -= c.x, corner.z -= c.z;
        _paxPx3OBJ *o = object(single(triangles), c.flg);
        o->baseRad = 100;
        // The matrix is passed along with the object and takes the place of its own coordinate.
        MATRIX lw = moved(c.x, 0, c.z);
        const gs::Picture &p = show_frame([&] {
            paxPx3Plane(1);
            paxPx3AddLw(o, &lw);
        });
        EXPECT_COLOUR(pixel(p), c.drawn ? 128 : 0, c.drawn ? 128 : 0, c.drawn ? 128 : 0);
    }
}

// What a model says holds for all its objects; a blend of its own ends with it.
TEST_F(Models, ColourAndBlendOfAModel) {
    auto red = wall(), grey = wall(50, -50), green = wall(20, -60);
    paint_over(red, 200, 0, 0);
    paint_over(green, 0, 100, 0, 64);
    _paxPx3OBJ *behind = object(single(red), 0), *before = object(single(green), kPx3Translucent | kPx3Front);
    _paxPx3MDL *model = paxPx3CreateModel(load_model(px3_file(single({}, grey))), kPx3Override | kPx3Shown);
    // Black, and it must have no effect: the model's colour replaces that of the object.
    model->pObj->color = {0, 0, 0, 0};
    model->color = {0, .5f, 1, 1};
    model->abr = 0x48; // added
    const gs::Picture &p = show({behind, model, before});
    // At 30 to the right, outside the green square, the grey is multiplied by the model's colour
    // to (0, 64, 128) and added to red 200.
    EXPECT_COLOUR(pixel(p, 30), 200, 64, 128);
    // In the middle, half of (200, 64, 128) and half of green 100 make (100, 82, 64). Had the
    // model's added blend lasted, red would still be 200.
    EXPECT_COLOUR(pixel(p), 100, 82, 64);
}

// The chain is sent long after it was built: by then the game may have changed or freed these.
TEST_F(Models, MatricesAndLightsAreCopied) {
    auto aside = wall();
    // The wall stands 900 to the side, out of view. Only the adjusting matrix, which moves it back
    // by 900, brings it before the camera and the light.
    for (Px3Triangle &t : aside)
        for (Px3Corner &corner : t.corner)
            corner.x += 900;
    _paxPx3OBJ *o = paxPx3CreateObjsADJ(load_model(px3_file(single(aside))), 1, 1);
    paxPx3InitObj(o, 0, kPx3Shown | kPx3Adjust | kPx3PLight | kPx3Translucent);
    _paxPx3PLGT *light = paxPx3CreatePLgt(kPx3LightOwn);
    paxPx3AsignLight(o, light);
    paxPx3LightPos(light, 0, 0, 0, -100, 1000, 0);
    paxPx3LightCol(light, 0, 1, 0, 0);
    const gs::Picture &p = show_frame([&] {
        *o->pAdjm = moved(-900, 0, 0);
        paxPx3Plane(1);
        paxPx3Add(o, 1);
        // Builds the chain now, while the matrix and the light still hold their values. The lines
        // after it then wipe both before anything is sent.
        _paxPx3Add2Draw();
        // With no window selected the queue isn't drawn a second time at the end of the frame,
        // when the values are gone.
        paxPx3Info.usePlane = 0; // drawn already
        *o->pAdjm = {};
        light->refPos[0] = light->refCol[0] = {};
    });
    // The strength of a red light at z = -100 before a wall in the middle, so both the matrix and
    // the light were taken over when the chain was built.
    EXPECT_COLOUR(pixel(p), 73.9f, 0, 0);
}

// Corners run clockwise when seen from behind.
TEST_F(Models, Backs) {
    auto triangles = wall();
    for (const bool both : {false, true}) {
        triangles[0].both_sides = triangles[1].both_sides = both;
        for (const uint32_t flg : {0u, uint32_t{kPx3Translucent}}) {
            _paxPx3OBJ *o = object(single(triangles), flg);
            // Half a turn about y shows the camera the back of the wall.
            o->pPrm->rotate.y = float(M_PI);
            paxCrdUpdate(o->pCrd);
            // Opaque backs are left out unless the triangles are marked for both sides; a
            // translucent object shows them either way.
            const float seen = both || flg ? 128 : 0;
            EXPECT_COLOUR(pixel(show({o})), seen, seen, seen);
        }
    }
}

TEST_F(Models, Queue) {
    // A second window is switched on, so an object added for both takes two places in the queue.
    paxWinGetPointer(1)->flg |= kWinOn | kWinDirect;
    const uint32_t image = load_model(px3_file(single(wall())));
    _paxPx3MDL *model = paxPx3CreateModel(image, kPx3Shown);
    draw_frame([&] {
        paxPx3Add(model, 1); // no window yet
        // The argument is a mask of windows. 0xfc leaves out windows 0 and 1, the two that this
        // test uses.
        paxPx3Plane(0xfc);   // none that is on
        paxPx3Add(model, 1);
        EXPECT_EQ(paxPx3Info.nEntryObj, 0);
        paxPx3Plane(3);
        paxPx3Add(model, 1);
        EXPECT_EQ(paxPx3Info.nEntryObj, 2);
        // A model that isn't shown takes no place in the queue.
        model->flg = 0;
        paxPx3Add(model, 1);
        EXPECT_EQ(paxPx3Info.nEntryObj, 2);
        model->flg = kPx3Shown;
        // Far more than fits. Each call asks for two places, so the count stops at 2998: one place
        // is left of 2999, too few for a pair.
        for (int i = 0; i < 4000; i++) {
            paxPx3Add(model, 1);
            paxPx3AddLw(model->pObj, &model->baseCoord.coord);
        }
        EXPECT_EQ(paxPx3Info.nEntryObj, 2998);
        // With a single window the last place can be filled. The second call finds the queue full
        // and changes nothing.
        paxPx3Plane(1);
        paxPx3Add(model, 1);
        paxPx3Add(model, 1);
        EXPECT_EQ(paxPx3Info.nEntryObj, 2999);
    });
    draw_frame([&] { EXPECT_EQ(paxPx3Info.nEntryObj, 0); });
}

TEST_F(Models, ReleasedLaterThanTheFrame) {
    const uint32_t image = load_model(px3_file(single(wall())));
    // Tells where the first large free space begins. Small leftover blocks push this address up,
    // so comparing it shows whether all the records were given back.
    const auto first_free = [] {
        void *at = _pxMalloc(0x10000); // too large for any gap
        _pxFree(at);
        return at;
    };
    // Taken after the image was loaded, so the image itself, which stays, doesn't count.
    void *const before = first_free();
    // Releasing nothing is allowed.
    paxPx3Release(nullptr);
    for (int i = 0; i < 200; i++) {
        void *const records[] = {paxPx3CreateModel(image, kPx3Shown | kPx3Adjust),
                                 paxPx3CreateObjs(image, 3, 1), paxPx3CreateDLgt(1),
                                 paxPx3CreateMultiPLgt(5)};
        // The records are released first and one is queued afterwards, in the same frame. Their
        // memory must survive until that frame is drawn.
        draw_frame([&] {
            for (void *record : records)
                paxPx3Release(record);
            paxPx3Plane(1);
            paxPx3Add(records[0], 1);
            EXPECT_NE(first_free(), before) << "they stay until the frame is drawn";
        });
    }
    // The last round's records are still waiting; an empty frame and the explicit call let them go
    // before the final comparison.
    draw_frame([] {});
    _pxFreeDelayMain(0);
    EXPECT_EQ(first_free(), before);
    EXPECT_EQ(paxPx3Info.userLgtLast, 0); // the system's group
}

TEST_F(Models, Joints) {
    Px3Model m = single(wall());
    // The file lists a child before its parent: tip hangs on middle, middle on root. The world
    // matrices must follow the parents, not the order in the file.
    m.joints = {{"tip", 2, moved(1, 0, 0)}, {"root", -1, moved(0, 10, 0)}, {"middle", 1, moved(0, 0, 100)}};
    _paxPx3MDL *model = paxPx3CreateModel(load_model(px3_file(m)), kPx3Shown);
    model->baseParam.trans.x = 1000;
    paxCrdUpdate(&model->baseCoord);
    const auto expect = [&](const VECTOR &v, float x, float y, float z) {
        EXPECT_FLOAT_EQ(v.x, x);
        EXPECT_FLOAT_EQ(v.y, y);
        EXPECT_FLOAT_EQ(v.z, z);
    };
    // Base 1000 plus the tip's 1 in x, 10 from the root, 100 from the middle joint.
    expect((*paxPx3ModelGetLw(model, 0))[3], 1001, 10, 100);
    // This is the joint's place relative to its parent, unlike the world position above.
    expect(*paxPx3ModelGetTranslate(model, 2), 0, 0, 100);

    // A quarter turn, z to x; the place stays the image's until it is set.
    const VECTOR quarter = {0, float(M_PI / 2), 0, 0}, place = {0, 0, 50, 1};
    paxPx3ModelSetRotate(model, 1, &quarter, ROT_XYZ);
    // The result isn't used. The call comes after each change of a joint and before the world
    // matrix is read again.
    paxPx3ModelGetLp(model, 1);
    // The root's turn carries the middle's 100 from z to x, giving 1000 + 100, and the tip's 1
    // from x to -z.
    EXPECT_NEAR((*paxPx3ModelGetLw(model, 0))[3].x, 1100, .01f);
    EXPECT_NEAR((*paxPx3ModelGetLw(model, 0))[3].z, -1, .01f);
    expect(*paxPx3ModelGetTranslate(model, 1), 0, 10, 0);
    // Halves the middle joint's offset. The root is still turned, so the change shows in x: 1000 +
    // 50.
    paxPx3ModelSetTranslate(model, 2, &place);
    expect(*paxPx3ModelGetTranslate(model, 2), 0, 0, 50);
    paxPx3ModelGetLp(model, 2);
    EXPECT_NEAR((*paxPx3ModelGetLw(model, 0))[3].x, 1050, .01f);

    // Drops the rotation and the place that were set; the joints stand as in the image again.
    paxPx3ModelInitMotion(model);
    expect((*paxPx3ModelGetLw(model, 0))[3], 1001, 10, 100);

    COORDINATE elsewhere;
    COORDPARAM param;
    paxCrdParamInit(&param);
    param.trans.y = -500;
    paxCrdInit(nullptr, &elsewhere, &param);
    // The whole model moves with its new parent: 10 - 500 = -490.
    paxPx3Bind(&elsewhere, model);
    expect((*paxPx3ModelGetLw(model, 0))[3], 1001, -490, 100);
    // Undone before the local coordinate goes out of scope, and the base is rebuilt without a
    // parent.
    paxPx3Bind(nullptr, model);
    paxCrdUpdate(&model->baseCoord);
    expect((*paxPx3ModelGetLw(model, 0))[3], 1001, 10, 100);
}

// What a region's codes become.
TEST_F(Models, Mapping) {
    load_check();
    const uint64_t check = CmnGetXtsTex0("check", 1, 0);
    const uint32_t low = uint32_t(check), high = uint32_t(check >> 32);
    // The bits from 16 up hold a count: one unit of image data, two quadwords of list. The first
    // word of the command table also stands for a list entry of 0.
    const uint32_t image = kVifUNPACK | 1 << 16, list = kVifV4_32 | 2 << 16, xgkick = _mpg_addr_tbl[0];
    const struct {
        // One word of the region before and after mapping. The two quadwords behind the list code
        // are eight words: a first one that stays, then commands that become entries of
        // _mpg_addr_tbl.
        uint32_t from, to;
    } words[] = {
        {image | 5, kVifV2_32 | 1 << 16 | 5},
        {1, low},
        {0xbad, high},
        {0x80000000 | image, 0x80000000 | kVifV2_32 | 1 << 16},
        {0, 0},
        {0, 0}, // no set has this one
        {kVifUNPACK | 2 << 16, kVifUNPACK | 2 << 16},
        {7, 7},
        {8, 8}, // two words: no texture
        {kVifMSCAL | 0xff, kVifMSCAL | kObjectInitialize},
        {kVifMSCAL, kVifMSCAL},
        {list, list},
        {115, 115},
        {PX3_TEX0, _mpg_addr_tbl[PX3_TEX0]},
        {PX3_DRAW_PRIM, _mpg_addr_tbl[PX3_DRAW_PRIM]},
        {PX3_DRAW_SCIS, _mpg_addr_tbl[PX3_DRAW_SCIS]},
        {PX3_DRAW_PRIM_DBL, _mpg_addr_tbl[PX3_DRAW_PRIM_DBL]},
        {0, xgkick},
        {0, xgkick},
        {0, xgkick},
        {0, 0},
        {0, 0},
        {0, 0},
        {kVifMSCAL | 0xff, kVifMSCAL | 0xff}, // the last code
    };
    // A whole model file with one object, built by hand, so that every word of its region is
    // known. Places are offsets from the start of the file until it is mapped.
    struct File {
        PX3_HEADER header = {};
        PX3_OBJECT object = {};
        // The first name is in no texture set. The second differs from the loaded "check" in case
        // and must still be found.
        PX3_IMAGE images[2] = {{"nowhere"}, {"CHECK"}};
        PX3_JOINT joint = {};
        uint32_t list[2];
        // Regions have to start at a quadword; BadFiles has a case for one that doesn't.
        alignas(16) uint32_t region[std::size(words)];
    };
    auto *file = new (_pxMalloc(sizeof(File))) File;
    file->header.block_size = sizeof *file;
    file->header.nObj = file->header.nJoint = 1;
    file->header.nImage = 2;
    file->header.pObjTop = offsetof(File, object);
    file->header.pImageTop = offsetof(File, images);
    file->header.pJointTop = offsetof(File, joint);
    file->joint.super = -1;
    file->object.nRef = 1;
    file->object.pRefList = offsetof(File, list);
    file->list[0] = offsetof(File, region);
    // The end of the last region, marked by the top bit. Mapping must turn the offset into an
    // address and keep the bit.
    file->list[1] = sizeof(File) | 0x80000000;
    for (size_t i = 0; i < std::size(words); i++)
        file->region[i] = words[i].from;
    const uint32_t address = address32(file);
    // The second round must change nothing. A file mapped twice would otherwise have its address
    // added twice.
    for (int again = 0; again < 2; again++) {
        paxPx3MappingModel(address, nullptr);
        for (size_t i = 0; i < std::size(words); i++)
            EXPECT_EQ(file->region[i], words[i].to) << i;
        EXPECT_EQ(file->list[0], address32(file->region));
        EXPECT_EQ(file->list[1], (address + sizeof(File)) | 0x80000000);
        EXPECT_EQ(file->object.iSwapTex, 1);
    }
}

TEST_F(Models, BadFiles) {
    // Has opaque and translucent parts and two joints, so that each kind of list and parent can be
    // spoiled.
    Px3Model m = single(wall(), wall());
    m.joints.push_back({"second", 0, moved(0, 0, 0)});
    const Bytes good = px3_file(m);
    struct File {
        PX3_HEADER *header;
        PX3_OBJECT *object;
        PX3_JOINT *joints;
        uint32_t *list, *region;
        // The word behind the first code of this kind.
        uint32_t &after(uint32_t code) {
            // Compares the top byte alone and has no limit, so the region must hold such a code.
            uint32_t *at = region;
            while ((*at & 0xff000000) != code)
                at++;
            return at[1];
        }
    };
    // Each case changes one thing in a file that is otherwise good, and names a piece of the
    // message expected for it.
    const struct {
        const char *message;
        void (*spoil)(File &);
    } cases[] = {
        {"objects at 0x100000", [](File &f) { f.header->pObjTop = 0x100000; }},
        {"objects at 0xfffffffc", [](File &f) { f.header->pObjTop = 0xfffffffc; }},
        {"textures at", [](File &f) { f.header->pImageTop++; }},
        {"marked as mapped", [](File &f) { f.header->flg |= kPx3Mapped; }},
        {"no place for 2 joints", [](File &f) { f.header->pJointTop = 0; }},
        {"-1 objects", [](File &f) { f.header->nObj = -1; }},
        {"objects at", [](File &f) { f.header->nObj = 0x7fffffff; }},
        {"joint 1 has the parent 2", [](File &f) { f.joints[1].super = 2; }},
        {"joint 0 has the parent -2", [](File &f) { f.joints[0].super = -2; }},
        {"joint 0 is its own ancestor", [](File &f) { f.joints[0].super = 1; }},
        {"part hangs on joint 2", [](File &f) { f.object->iJoint = 2; }},
        {"part hangs on joint -1", [](File &f) { f.object->iJoint = -1; }},
        {"a list of regions", [](File &f) { f.object->pRefList = 0x100000; }},
        {"a list of regions", [](File &f) { f.object->nRef = 0xffffffff; }},
        {"no place for 1 regions", [](File &f) { f.object->pRefListA = 0; }},
        {"a region at", [](File &f) { f.list[1] += 0x100000; }},
        {"doesn't start at a quadword", [](File &f) { f.list[0] += 4; }},
        {"a region from", [](File &f) { f.list[1] = f.list[0]; }},
        {"there is no texture 1", [](File &f) { f.after(kVifUNPACK) = 1; }},
        {"has the command 11", [](File &f) { (&f.after(kVifV4_32))[1] = 11; }},
        {"a list is too long", [](File &f) { f.after(kVifV4_32) = 120; }},
        {"a list is too long", [](File &f) { f.after(kVifV4_32) = 0xffffffff; }},
        {"a list has no end", [](File &f) { std::fill_n(&f.after(kVifV4_32) + 1, 7, PX3_DRAW_SCIS); }},
    };
    for (const auto &c : cases) {
        void *const at = _pxMalloc(uint32_t(good.size()));
        std::memcpy(at, good.data(), good.size());
        // Turns an offset in the unmapped file into a typed pointer into this copy.
        const auto in = [&]<class T>(uint32_t offset, T *&to) {
            to = reinterpret_cast<T *>(static_cast<uint8_t *>(at) + offset);
        };
        File f;
        // The order matters: the header gives the places of the object and the joints, the object
        // that of the list, and the list that of the region.
        in(0, f.header);
        in(f.header->pObjTop, f.object);
        in(f.header->pJointTop, f.joints);
        in(f.object->pRefList, f.list);
        in(f.list[0], f.region);
        c.spoil(f);
        // The mapping runs in a child process that has to exit with code 1. The copy in this
        // process stays unmapped and can be freed.
        EXPECT_EXIT(paxPx3MappingModel(address32(at), nullptr), testing::ExitedWithCode(1),
                    std::string("model single: .*") + c.message)
            << c.message;
        _pxFree(at);
    }
}

// A file that the disc doesn't hold yet is a sector of zeros.
TEST_F(Models, EmptyFile) {
    void *const at = std::memset(_pxMalloc(2048), 0, 2048);
    paxPx3MappingModel(address32(at), nullptr);
    // The count asks for 44 objects although the file has none. Setting up, queuing and drawing
    // the last one must do nothing rather than read past the file.
    _paxPx3OBJ *objects = paxPx3CreateObjs(address32(at), 44, 1);
    paxPx3InitObj(&objects[43], 43, kPx3Shown | kPx3Clip);
    _paxPx3MDL *const model = paxPx3CreateModel(address32(at), kPx3Shown);
    ASSERT_NE(model, nullptr);
    EXPECT_EQ(model->nObj, 0);
    const gs::Picture &picture = show({model, &objects[43]});
    EXPECT_TRUE(
        std::all_of(picture.pixel, picture.pixel + 512 * 448, [](uint32_t p) { return !(p & 0xffffff); }));
}

TEST_F(Models, AWindowThatWasHiddenAtFirst) {
    _paxPx3OBJ *const seen = object(single(wall()), 0);
    // Entries without a program. Loading them replaces the drawing program, so this test can't
    // succeed by what an earlier one left.
    static const VuEntry kNone[4] = {{nullptr, {}}, {nullptr, {}}, {nullptr, {}}, {nullptr, {}}};
    draw_frame(
        [] { paxVif1LoadMpg(kNone, std::end(kNone), 0); }); // Earlier tests have left the program there.
    win->flg |= kWinHidden;
    // This frame draws nothing. The program must not count as loaded because of it, or the wall
    // would be missing when the window appears.
    show({seen});
    win->flg &= ~kWinHidden;
    EXPECT_GT(pixel(show({seen})).x, 0);
}

// Within the queues' limits, but far more than a frame's packets hold.
TEST_F(Models, WhatDoesNotFitIsLeftOut) {
    // The walls reach just 4 units from the middle, which keeps them away from the pixel tested at
    // the end.
    _paxPx3OBJ *const objects = paxPx3CreateObjs(load_model(px3_file(single(wall(4)))), 8, 1);
    _paxPx3DLGT *const light = paxPx3CreateDLgt(kPx3LightOwn);
    for (int i = 0; i < 8; i++) {
        paxPx3InitObj(&objects[i], 0, kPx3Shown | kPx3DLight);
        paxPx3AsignLight(&objects[i], light);
    }
    _paxPriGT4 *const quads = _paxPriCreateGT4(3999, kPriDrawn | kPriBlend);
    const uint64_t texture = plain_texture();
    for (_paxPriGT4 &quad : std::span(quads, 3999)) {
        // All quads are the same small square from 50 to 54 in both directions, so it doesn't
        // matter which of them still fit.
        quad.v0 = quad.v1 = quad.v2 = quad.v3 = {50, 50, 0, 1};
        quad.v1.x = quad.v3.x = quad.v2.y = quad.v3.y = 54;
        quad.tex = texture;
    }
    paxWinSetFlg(paxWinGetPointer(1), kWinOn | kWinDirect);
    const gs::Picture &picture = show_frame([&] {
        paxPx3Plane(1);
        // Eight objects with their own light, queued 2999 times, use up the packets long before
        // the queue's limit.
        for (int i = 0; i < 2999; i++)
            paxPx3Add(objects, 8);
        paxPriPlane(3);
        paxPriAdd(quads, 3999);
    });
    // Inside the small squares and outside the walls: something that was added after the flood of
    // objects still got drawn.
    EXPECT_GT(pixel(picture, 52, 52).x, 0);
}

TEST_F(Models, Xmf) {
    load_check();
    const uint64_t check = CmnGetXtsTex0("check", 1, 0);
    // A small file with one object and two commands: one refers to the tag, the other to a texture
    // name of 32 bytes. The name directly follows the tag.
    struct File {
        XMF_HEADER header;
        XMF_OBJECT_TABLE object;
        XMF_COMMAND_TABLE commands[2];
        uint64_t tag[2];
        char name[32];
        uint64_t data[2];
    };
    const File from = {{kXmfId, 0, 0, 0, offsetof(File, object), 1, {}},
                       {offsetof(File, commands), 2, 0, 0, 0},
                       {{4, offsetof(File, tag), 0, 0}, {5, offsetof(File, name), 0, 0}},
                       {3, 0xe},
                       "check",
                       {77, 0x42}};
    auto *file = new (_pxMalloc(sizeof(File))) File(from);
    // The name ends at its first zero byte, so a stray byte at the end of the field must not spoil
    // the search.
    file->name[31] = char(0xff);
    const uint32_t address = address32(file);
    // A wrong id must be refused before anything is changed; the offset checked below is still an
    // offset.
    file->header.id++;
    EXPECT_EQ(XsMapXmf(address), -1);
    EXPECT_EQ(file->header.obj_tbl_top, offsetof(File, object));
    file->header.id--;
    // As with models, mapping the file again must leave the addresses and the texture as they are.
    for (int again = 0; again < 2; again++) {
        EXPECT_EQ(XsMapXmf(address), 0);
        EXPECT_EQ(file->header.crd_tbl_top, address);
        EXPECT_EQ(file->object.cmd_tbl_top, address32(file->commands));
        EXPECT_EQ(file->commands[0].data_addr, address32(file->tag));
        EXPECT_EQ(file->commands[1].data_addr, address32(file->name));
        // Two quadwords past the tag's start would be too far: the pairs begin right behind it,
        // where the name was. Its 32 bytes now hold the texture's value twice, each with its
        // register.
        const uint64_t *const pair = &file->tag[2];
        for (int i = 0; i < 2; i++) {
            EXPECT_EQ(pair[2 * i], check);
            EXPECT_EQ(uint32_t(pair[2 * i + 1]), 6u);
        }
        // The data behind the name must not be overwritten.
        EXPECT_EQ(file->data[0], 77u);
    }
    *file = from;
    // The file was just restored to its unmapped state. A count this large has to end the process
    // with a message instead of being walked through.
    file->object.cmd_total = 0x10000000;
    EXPECT_EXIT(XsMapXmf(address), testing::ExitedWithCode(1), "past the end of the file");
}

} // namespace
