// What game code sees of the pads, by way of the console's pad library; the test's hands are on the panel.
#include "console/clock.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_pad.h"
#include <gtest/gtest.h>

constexpr float kPi = 3.14159274f;

class Input : public testing::Test {
protected:
    PadReport &hand = machine::panel().pad[0];
    _paxPAD &pad = paxPad[0];

    void SetUp() override {
        paxCrtSys.lastVCnt = 2;
        plug_in();
        paxPadStart();
        paxPadInit();
        for (int i = 0; i < 12 && pad.mode != PAD_PRESSURE; i++)
            frame();
        for (int i = 0; i < 4; i++)
            frame(); // the actuators
        ASSERT_EQ(pad.mode, PAD_PRESSURE);
    }
    void TearDown() override { hand.connected = 0; }

    void plug_in() {
        static uint8_t pads;
        for (int i = 0; i < 20; i++)
            hand.data[i] = i < 4 ? 0xFF : i < 8 ? 128 : 0;
        hand.connected = ++pads;
    }
    void hold(uint32_t buttons) {
        hand.data[2] = static_cast<uint8_t>(~buttons >> 8);
        hand.data[3] = static_cast<uint8_t>(~buttons);
    }
    void frame() {
        sceGsSyncV(0);
        sceGsSyncV(0);
        paxPadRead();
    }
};

TEST_F(Input, Buttons) {
    hold(PAD_CROSS | PAD_START);
    frame();
    EXPECT_EQ(pad.data, PAD_CROSS | PAD_START);
    EXPECT_EQ(pad.trig, PAD_CROSS | PAD_START);
    EXPECT_EQ(pad.rep, PAD_CROSS | PAD_START);
    hold(PAD_CROSS | PAD_L2);
    frame();
    EXPECT_EQ(pad.trig, PAD_L2);
    EXPECT_EQ(pad.unpu, PAD_START);
    EXPECT_EQ(pad.rep, PAD_L2);
}

TEST_F(Input, Sticks) {
    const struct {
        uint8_t x, y;
        float dx, dy, rot, pow;
    } cases[] = {
        {128, 128, 0, 0, 2 * kPi, 0},
        {128 - 47, 128 + 47, 0, 0, 2 * kPi, 0},
        {128 + 48, 128, 0.375f, 0, 0, 0.375f},
        {128, 0, 0, -1, -kPi / 2, 1},
        {0, 128, -1, 0, kPi, 1},
        {128, 255, 0, 0.9921875f, kPi / 2, 0.9921875f},
        {192, 192, 0.5f, 0.5f, kPi / 4, 0.70710678f},
    };
    for (auto &test : cases) {
        hand.data[4] = 128;
        hand.data[5] = 0;
        hand.data[6] = test.x;
        hand.data[7] = test.y;
        frame();
        EXPECT_EQ(pad.dxL, test.dx);
        EXPECT_EQ(pad.dyL, test.dy);
        EXPECT_NEAR(pad.rotL, test.rot, 1e-6);
        EXPECT_NEAR(pad.powL, test.pow, 1e-6);
        EXPECT_EQ(pad.dyR, -1);
        EXPECT_EQ(pad.powR, 1);
    }
}

TEST_F(Input, SticksAsButtons) {
    paxPadCompStick(0, 1, 1);
    hand.data[6] = 128 - 77;
    hand.data[5] = 128 + 64;
    frame();
    EXPECT_EQ(pad.trig, PAD_LEFT) << "half way is not enough";
    hand.data[5] = 128 + 65;
    frame();
    EXPECT_EQ(pad.data, PAD_LEFT | PAD_CROSS);
    EXPECT_EQ(pad.trig, PAD_CROSS);
}

TEST_F(Input, Pressure) {
    float _paxPAD::*const fields[] = {
        &_paxPAD::powLright, &_paxPAD::powLleft,  &_paxPAD::powLup,   &_paxPAD::powLdown,
        &_paxPAD::powRup,    &_paxPAD::powRright, &_paxPAD::powRdown, &_paxPAD::powRleft,
        &_paxPAD::powL1,     &_paxPAD::powR1,     &_paxPAD::powL2,    &_paxPAD::powR2,
    };
    for (int i = 0; i < 12; i++)
        hand.data[8 + i] = static_cast<uint8_t>(20 * i);
    paxPadAdjPressPow(0, 2, PAD_R2 | PAD_CROSS);
    frame();
    for (int i = 0; i < 12; i++)
        EXPECT_FLOAT_EQ(pad.*fields[i], i == 11 ? 1 : 20 * i * (i == 6 ? 2 : 1) / 255.0f) << i;

    paxPadSetMode(0, PAD_ANALOGUE, 0);
    hold(PAD_CROSS);
    for (int i = 0; i < 6; i++)
        frame();
    EXPECT_EQ(pad.mode, PAD_ANALOGUE);
    EXPECT_EQ(pad.powRdown, 0.5f);
    EXPECT_EQ(pad.powR2, 0);
}

TEST_F(Input, Repeat) {
    const struct {
        float first, next;
        std::vector<int> pulses;
    } cases[] = {
        {-1, 0, {0, 12, 17, 22, 26, 30, 34, 37, 40, 43, 45, 47, 49, 51}},
        {15, 3, {0, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30, 32, 34, 36, 38, 40, 42, 44, 46, 48, 50}},
    };
    for (auto &test : cases) {
        paxPadSetRepeat(0, test.first, test.next);
        for (int turn = 0; turn < 2; turn++) { // letting go starts the timer again
            hold(PAD_DOWN | PAD_CROSS);
            std::vector<int> pulses;
            for (int i = 0; i < 52; i++) {
                frame();
                if (pad.rep & PAD_DOWN)
                    pulses.push_back(i);
                EXPECT_EQ(pad.rep & PAD_CROSS, i ? 0 : int(PAD_CROSS));
            }
            EXPECT_EQ(pulses, test.pulses);
            hold(0);
            frame();
        }
    }
}

TEST_F(Input, Vibration) {
    const auto &motors = machine::panel().motors[0];
    paxPadActDualShock(0, 0, 200, 10);
    for (int i = 1; i <= 12; i++) {
        frame();
        EXPECT_EQ(motors, i <= 10 ? 200u << 8 : 0) << "read " << i;
    }
    paxPadActDualShock(0, 1, 100, -1);
    for (int i = 0; i < 100; i++)
        frame();
    EXPECT_EQ(motors, 100u << 8 | 0xFF);

    paxPadActOn(0, 0);
    for (int i = 0; i < 8; i++)
        frame();
    EXPECT_EQ(motors, 0u);
    EXPECT_EQ(pad.mode, PAD_PRESSURE);
    paxPadActDualShock(0, 1, 100, -1);
    frame();
    EXPECT_EQ(motors, 0u) << "not while it is off";
    paxPadActOn(0, 1);
    frame();
    EXPECT_NE(motors, 0u);
    paxPadActDualShock(0, 1, 100, 0);
    frame();
    EXPECT_EQ(motors, 0u);
}

TEST_F(Input, PulledOutAndPluggedIn) {
    hold(PAD_CROSS);
    hand.data[6] = 0;
    frame();
    hand.connected = 0;
    frame();
    EXPECT_EQ(pad.mode, PAD_NONE);
    EXPECT_EQ(pad.data | pad.trig | pad.unpu | pad.rep, 0u);
    EXPECT_EQ(pad.dxL, 0);
    plug_in();
    for (int i = 0; i < 8; i++)
        frame();
    EXPECT_EQ(pad.mode, PAD_PRESSURE) << "it is asked for all that it can do";
}

// The player's own switch: a digital pad is asked to go back, but only so many times.
TEST_F(Input, FollowsTheSwitch) {
    hold(PAD_CROSS);
    frame();
    for (int i = 0; i < 40; i++) {
        hand.analogue_button++;
        int pressed = 0;
        for (int k = 0; k < 10; k++) {
            frame();
            pressed += pad.trig != 0;
        }
        EXPECT_LE(pressed, 2) << "a button that is held isn't pressed again and again";
    }
    EXPECT_EQ(pad.retryCnt, 0);
    EXPECT_EQ(pad.data, PAD_CROSS);

    paxPadSetMode(0, PAD_ANALOGUE, 1);
    for (int i = 0; i < 6; i++)
        frame();
    int mode, lock;
    paxPadGetMode(0, &mode, &lock);
    EXPECT_EQ(mode, PAD_ANALOGUE);
    EXPECT_EQ(lock, 1);
    hand.analogue_button++;
    frame();
    EXPECT_EQ(pad.mode, PAD_ANALOGUE);
    EXPECT_EQ(pad.data, PAD_CROSS);
}
