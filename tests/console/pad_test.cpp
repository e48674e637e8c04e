// The pads, as their library shows them; the test's hands are on the panel.
#include "console/clock.h"
#include "console/machine.h"
#include "console/pad.h"
#include "console/panel.h"
#include <cstring>
#include <gtest/gtest.h>

// Plugs a new pad into port 0 through the panel before each test and unplugs it afterwards.
// Requests made through the library take effect at the next blank, so a sceGsSyncV follows them.
class Pads : public testing::Test {
protected:
    PadReport &hand = machine::panel().pad[0];
    uint8_t report[kPadReport];

    void SetUp() override {
        static uint8_t pads;
        // Zero means no pad, and another number means another pad. Counting up keeps a mode or
        // lock from one test out of the next.
        hand.connected = ++pads;
        // From byte 4 on, the value tells the position: byte 7 holds 107.
        for (int i = 0; i < 20; ++i)
            hand.data[i] = uint8_t(i < 4 ? 0xff : 100 + i);
        scePadPortOpen(0, 0);
        scePadGetState(0, 0);
        sceGsSyncV(0);
        ASSERT_EQ(scePadGetState(0, 0), kPadStable);
    }
    void TearDown() override { hand.connected = 0; }

    // Asks for mode 1, the analogue one. A lock of 3 shuts out the player's switch, and 1 leaves
    // it working.
    void be_analogue(int lock) {
        ASSERT_EQ(scePadSetMainMode(0, 0, 1, lock), 1);
        sceGsSyncV(0);
    }
};

TEST_F(Pads, BecomeWhatTheyAreAskedToBe) {
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 4);
    EXPECT_EQ(scePadRead(0, 0, report), 4);
    EXPECT_EQ(scePadInfoPressMode(0, 0), 0);
    EXPECT_EQ(scePadEnterPressMode(0, 0), 0);

    // Index -1 asks for the number of modes. The search runs down from the last one to the mode
    // with id 7.
    int analogue = scePadInfoMode(0, 0, kPadIdTable, -1) - 1;
    while (analogue > 0 && scePadInfoMode(0, 0, kPadIdTable, analogue) != 7)
        --analogue;
    ASSERT_EQ(scePadSetMainMode(0, 0, analogue, 1), 1);
    // Until the blank the request is pending, and a second one is refused with 0.
    EXPECT_EQ(scePadGetState(0, 0), kPadExecuting);
    EXPECT_EQ(scePadGetReqState(0, 0), kPadBusy);
    EXPECT_EQ(scePadEnterPressMode(0, 0), 0) << "one request at a time";
    sceGsSyncV(0);
    EXPECT_EQ(scePadGetReqState(0, 0), kPadDone);
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 7);
    EXPECT_EQ(scePadRead(0, 0, report), 8);
    EXPECT_EQ(report[7], 107);
    // The hand holds 108 here, but pressures stay out of the report until press mode is on.
    EXPECT_EQ(report[8], 0);

    ASSERT_EQ(scePadEnterPressMode(0, 0), 1);
    sceGsSyncV(0);
    EXPECT_EQ(scePadRead(0, 0, report), 20);
    for (int i = 2; i < 20; ++i)
        EXPECT_EQ(report[i], hand.data[i]) << i;
}

TEST_F(Pads, FollowTheirPlayersSwitchUnlessLocked) {
    // The button is a count of presses, and a press shows at once, without a blank.
    ++hand.analogue_button;
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 7);
    be_analogue(3);
    ++hand.analogue_button;
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 7);
    be_analogue(1);
    ++hand.analogue_button;
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 4);
}

TEST_F(Pads, AnotherPadStartsAnew) {
    be_analogue(3);
    hand.connected = 0;
    EXPECT_EQ(scePadGetState(0, 0), kPadDisconnected);
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 0);
    EXPECT_EQ(scePadRead(0, 0, report), 0);
    // A number the fixture hasn't used makes this another pad, which starts with id 4 although the
    // last was locked at 7.
    hand.connected = 200;
    EXPECT_EQ(scePadInfoMode(0, 0, kPadId, 0), 4);
    EXPECT_EQ(scePadGetState(1, 0), kPadDisconnected);
}

TEST_F(Pads, RunTheMotorsThatTheyWereToldTo) {
    const auto &motors = machine::panel().motors[0];
    const uint8_t values[6] = {200, 3}, off[6] = {};
    // Nothing has been aligned yet, so these values reach no motor.
    scePadSetActDirect(0, 0, values);
    EXPECT_EQ(motors, 0u);

    uint8_t actuators[6];
    std::memset(actuators, 0xff, sizeof actuators);
    ASSERT_EQ(scePadInfoAct(0, 0, -1, 0), 2);
    ASSERT_EQ(scePadInfoComb(0, 0, -1, 0), 1);
    // Index -1 gives the number of motors in the combination. Slots beyond it keep 0xff and drive
    // nothing.
    for (int i = 0; i < scePadInfoComb(0, 0, 0, -1); ++i)
        actuators[i] = uint8_t(scePadInfoComb(0, 0, 0, i));
    ASSERT_EQ(scePadSetActAlign(0, 0, actuators), 1);
    scePadSetActDirect(0, 0, values);
    // The small motor is the low byte and the large one the high byte. 200 is even and leaves the
    // small one off, while 3 goes to the large one as it is. Below, 1 turns the small one fully
    // on, as 0xff.
    EXPECT_EQ(motors, 3u << 8) << "the small one runs with an odd number only";
    const uint8_t both[6] = {1, 255};
    scePadSetActDirect(0, 0, both);
    EXPECT_EQ(motors, 0xffffu);
    scePadSetActDirect(0, 0, off);
    EXPECT_EQ(motors, 0u);
}
