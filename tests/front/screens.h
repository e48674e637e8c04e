// A menu program's screens from within, frame by frame and with the disc's own files: the test holds the pad,
// and listens.
#pragma once
#include "console/disc.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_screen.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/mf/defaults.h"
#include <gtest/gtest.h>

using Numbers = std::vector<int>;

class Screens : public testing::Test {
protected:
    static inline Numbers sounds; // since the last press

    // Once for all tests. `init` sets the program's screens up.
    static void switch_on(uint32_t pictures, void (*init)()) {
        disc_insert(DISC_FOLDER "/campaign.iso");
        machine::panel().pad[0].connected = 1;
        set_held(0);
        front_start(0);
        front_display();
        front_texture_areas(pictures);
        front_first_frame();
        entryInitSysProc();
        init();
        CikSetTimeCounter(&CmnVSyncCnt);
        CmnAddProc(30, 0, "listen", listen, 0);
    }
    void SetUp() override {
        CmnSetDefaultSaveData();
        CikSE_volume(1);
    }

    // A picture that no uploaded set has would be drawn as rubbish.
    static void frames(int count) {
        for (int i = 0; i < count; i++) {
            CmnProcMan();
            for (const IK_Sprite3D_tag &spr : ikstSprite3D)
                if (spr.flag && !spr.prim->tex)
                    FAIL() << spr.id << " at " << spr.x << ", " << spr.y << " has no picture";
        }
    }
    template <class F> static int frames_until(F done, int most) {
        int count = 0;
        for (; !done() && count < most; count++)
            frames(1);
        EXPECT_TRUE(done()) << "after " << most << " frames";
        return count;
    }

    static void set_held(uint32_t buttons) {
        PadReport &pad = machine::panel().pad[0];
        pad.data[2] = uint8_t(~buttons >> 8);
        pad.data[3] = uint8_t(~buttons);
    }
    // Gives the sounds that answer.
    static Numbers press(uint32_t buttons, int held = 1) {
        sounds.clear();
        set_held(buttons);
        frames(held);
        set_held(0);
        frames(3);
        return sounds;
    }

    // One press after the other: where the cursor is then, and what is heard.
    struct Press {
        uint32_t buttons;
        int cursor;
        Numbers heard;
        int held = 1; // frames
    };
    static void expect_way(const int &cursor, const std::vector<Press> &way) {
        for (size_t i = 0; i < way.size(); i++) {
            EXPECT_EQ(press(way[i].buttons, way[i].held), way[i].heard) << "press " << i;
            ASSERT_EQ(cursor, way[i].cursor) << "press " << i;
        }
    }

    static int music() { return CikVOICE_getplay(2); }
    static int voice() { return CikVOICE_getplay(1); }

private:
    static void listen() {
        for (const IK_SEREQUE_tag *r = ikgSEQuePrologue.next; r != &ikgSEQueEpilogue; r = r->next)
            sounds.push_back(r->call_num);
    }
};
