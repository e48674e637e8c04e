// Screens made of sprites: the way through their tree, names, and what sprites do over time.
#include "prg/cmn/cik_screen.h"
#include "prg/cmn/csystem.h"
#include "prg/xb/xik_sprite.h"
#include "tests/frame.h"
#include <gtest/gtest.h>

static const IK_TextureINFO_tag kPictures[] = {{"one", 10, 20, 0, 256, 64}, {"two", 0, 0, 0, 64, 64}};

class Screen : public testing::Test {
protected:
    static void SetUpTestSuite() {
        start_frames();
        tik_initSprite3D(kPictures);
    }
    void SetUp() override { tik_allReleaseSprite3D(); }

    static int alpha(const IK_Sprite3D_tag *spr) { return spr->prim->c3.a; }
    static void frame() {
        CmnVSyncCnt += 2;
        draw_frame(tik_sprite3DExecute);
    }
    // Frames until it is true.
    template <class F> static int frames(F until) {
        int n = 0;
        for (; !until() && n < 200; n++)
            frame();
        return n;
    }
};

TEST_F(Screen, ways_through_the_tree) {
    static int result;
    const auto screen = [](IK_TitleSEQUENCE_tag *) { return result; };
    IK_TitleSEQUENCE_tag root, child[2];
    IK_TitleSEQUENCE_tag *const children[] = {&child[0], &child[1]};
    root.menuFunc = child[0].menuFunc = child[1].menuFunc = screen;
    root.maxChildNumber = 1;
    root.childMenuTable = children;
    child[0].parentMenu = child[1].parentMenu = &root;

    const struct {
        IK_TitleSEQUENCE_tag *from;
        int result;
        IK_TitleSEQUENCE_tag *to;
    } ways[] = {
        {&root, SEQ_STAY, &root},     {&root, SEQ_BACK, &root}, {&root, 2, &root},
        {&root, -3, &root},           {&root, 1, &child[1]},    {&child[1], 0, &child[1]},
        {&child[1], SEQ_BACK, &root},
    };
    CmnVSyncCnt = 77;
    root.localStep = child[1].localStep = root.selectChildNumber = child[1].selectLocalNumber = 5;
    for (const auto &way : ways) {
        result = way.result;
        EXPECT_EQ(tik_runSequence(way.from), way.to) << way.result;
    }
    EXPECT_EQ(child[1].localStep + child[1].selectLocalNumber, 0) << "a child starts anew";
    EXPECT_EQ(root.localStep + root.selectChildNumber, 10) << "a parent goes on as it was";
    EXPECT_EQ(child[1].startTime + root.localTime, 2 * 77u);
}

TEST_F(Screen, sprites_have_names) {
    IK_Sprite3D_tag *first = tik_setTextureSprite3D("twin", 0), *second = tik_setTextureSprite3D("twin", 1);
    EXPECT_EQ(first->prim->v3.x, 10 + 256);
    tik_releaseSprite3D("twin");
    EXPECT_EQ(tik_searchSprite3D("twin"), second);
    tik_setTextureSprite3D("twin", 0);
    tik_releaseSprite3Ds("twin");
    tik_releaseSprite3D("nobody");
    EXPECT_EQ(tik_searchSprite3D("twin"), nullptr);

    for (int i = 0; i < kSprites; i++)
        ASSERT_TRUE(tik_setTextureSprite3D("many", 0));
    EXPECT_EQ(tik_setTextureSprite3D("more", 0), nullptr);
    EXPECT_EQ(tik_setFadingSprite3D("more", 0, 0, 0x80, 1), nullptr);
}

TEST_F(Screen, a_fade_ends_once) {
    IK_Sprite3D_tag *spr = tik_setFadingSprite3D("fade", 0, 0, 0xFF, 50);
    EXPECT_EQ(frames([&] { return spr->nextStep == EFFECT_ENDED; }), 6);
    EXPECT_EQ(alpha(spr), 0xFF);
    frame();
    EXPECT_EQ(alpha(spr), 0xFF);
}

TEST_F(Screen, a_pulse_holds_at_both_ends) {
    IK_Sprite3D_tag *spr = tik_setTextureSprite3D("pulse", 0, 1, 0, 0, tik_func_BtnSelectGT4);
    spr->prim->c0.a = spr->prim->c1.a = spr->prim->c2.a = spr->prim->c3.a = 0;
    spr->iw_b = 10, spr->iw_c = -10;
    spr->tc0.a = 0x80, spr->tc1.a = 0;
    std::vector<int> should, is;
    for (int to = 10; to < 0x80; to += 10)
        should.push_back(to);
    should.insert(should.end(), 12, 0x80); // ten, and a frame to turn round
    for (int to = 0x80 - 10; to > 0; to -= 10)
        should.push_back(to);
    should.insert(should.end(), 12, 0);
    should.push_back(10);
    for (size_t i = 0; i < should.size(); i++) {
        frame();
        is.push_back(alpha(spr));
    }
    EXPECT_EQ(is, should);
}

TEST_F(Screen, a_wipe_moves_and_then_fades) {
    IK_Sprite3D_tag *spr = tik_setTextureSprite3D("wipe", 0, 1, 0, 0, tik_func_RectGradeGT4);
    tik_setSTGT4(spr->prim, 0, .75f, 1, .75f, 0, .875f, 1, .875f);
    const float targets[4][2] = {{0, 0}, {1, 0}, {0, .125f}, {1, .125f}};
    float *const to[] = {spr->tst0, spr->tst1, spr->tst2, spr->tst3};
    for (int i = 0; i < 4; i++)
        std::copy_n(targets[i], 2, to[i]);
    spr->fw_a = -1 / 64.0f;
    spr->iw_a = -20;
    spr->tc0 = spr->tc1 = spr->tc2 = spr->tc3 = {};

    frame();
    EXPECT_EQ(spr->prim->v0.y, 20 + 64 * (.75f - 1 / 64.0f));
    EXPECT_EQ(spr->prim->v3.y - spr->prim->v0.y, 8);
    EXPECT_EQ(1 + frames([&] { return spr->func == tik_func_AlphaStepGT4; }), 48);
    EXPECT_EQ(spr->prim->t0, 0);
    EXPECT_EQ(spr->nextStep, EFFECT_RUNNING);
    EXPECT_EQ(frames([&] { return spr->nextStep == EFFECT_ENDED; }), 7); // 128 / 20
    EXPECT_EQ(alpha(spr), 0);
}

TEST_F(Screen, a_flip_book_stops_at_its_last_picture) {
    const IK_AnimationPARTS_tag parts[] = {{0, 0, 0, 0, 4}, {1, 5, 6, 0, 4}, {-1, 0, 0, 0, 0}};
    IK_AnimationCONTROL_tag book = {ANIME_RUNNING, tik_getSystemTime(), 0, 1, parts};
    IK_Sprite3D_tag *spr = tik_setTextureSprite3D("book", 0);
    spr->anime = &book;
    EXPECT_EQ(frames([&] { return book.partNumber == 1; }), 2);
    EXPECT_EQ(spr->prim->v0.x, 10 + 5);
    EXPECT_EQ(frames([&] { return book.flag == ANIME_ENDED; }), 2);
    EXPECT_EQ(book.partNumber, 1);
}

TEST_F(Screen, blinking_goes_round) {
    IK_Sprite3D_tag *spr = tik_setTextureSprite3D("flash", 0);
    xik_blink(spr, xik_func_BlinkDrawGT4, -12);
    for (const int wait : {0, 15}) {
        EXPECT_EQ(frames([&] { return alpha(spr) == 0xFF - 12; }), wait + 1);
        EXPECT_EQ(frames([&] { return alpha(spr) == 0; }), 21);
    }

    spr = tik_setTextureSprite3D("pulse", 0);
    xik_blink(spr, xik_func_BlinkDraw2GT4, 16);
    for (const int wait : {0, 15}) {
        EXPECT_EQ(frames([&] { return alpha(spr) == 16; }), wait + 1);
        EXPECT_EQ(frames([&] { return alpha(spr) == 0x80; }), 7);
        EXPECT_EQ(frames([&] { return alpha(spr) == 0; }), 15 + 8);
    }
}
