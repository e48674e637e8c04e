// Controllers that come and go while the window is open; they are virtual ones.
#include "room/window.h"
#include <SDL.h>
#include <atomic>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <thread>

// Newer versions of SDL keep a virtual controller's description.
extern "C" const char *__lsan_default_suppressions() {
    return "leak:libSDL";
}

static std::atomic<uint32_t> rumble[2];

static int attach(int number) {
    SDL_VirtualJoystickDesc description = {};
    description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    description.naxes = SDL_CONTROLLER_AXIS_MAX;
    description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    description.userdata = &rumble[number];
    description.Rumble = [](void *motors, Uint16 low, Uint16 high) {
        *static_cast<std::atomic<uint32_t> *>(motors) = uint32_t{low} << 16 | high;
        return 0;
    };
    return SDL_JoystickAttachVirtualEx(&description);
}

static void expect(const char *what, const std::function<bool()> &true_soon) {
    for (int i = 0; i < 5000; ++i) {
        if (true_soon())
            return;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    ADD_FAILURE() << what;
}

static void play(Panel &panel) {
    const auto &first = panel.pad[0].data;
    const int index = attach(0);
    ASSERT_GE(index, 0) << SDL_GetError();
    SDL_Joystick *pad = SDL_JoystickOpen(index);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_B, 1);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, -32768);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_RIGHTY, 16384);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 0); // half pressed
    expect("circle and half of R2",
           [&] { return first[3] == uint8_t(~0x22) && first[13] == 255 && first[19] == 128; });
    expect("the sticks",
           [&] { return first[6] == 0 && first[5] == 192 && first[4] == 128 && first[7] == 128; });
    EXPECT_EQ(panel.pad[1].connected, 0);

    panel.motors[0] = 0xff | 0x80 << 8;
    expect("both motors", [] { return rumble[0] == (0x8080u << 16 | 0xffff); });
    panel.motors[0] = 0;
    expect("no motor", [] { return rumble[0] == 0; });

    SDL_Joystick *other = SDL_JoystickOpen(attach(1));
    SDL_JoystickSetVirtualButton(other, SDL_CONTROLLER_BUTTON_START, 1);
    expect("both controllers", [&] { return first[2] == uint8_t(~0x08) && first[3] == uint8_t(~0x22); });
    SDL_JoystickClose(pad);
    SDL_JoystickDetachVirtual(index);
    expect("the second alone", [&] {
        panel.tick += 3; // A press lasts for so long, even if it is over sooner.
        return first[2] == uint8_t(~0x08) && first[3] == 0xff && first[6] == 128;
    });

    SDL_Event press = {}; // The button is up again before anybody looks at it.
    press.type = SDL_CONTROLLERBUTTONDOWN;
    press.cbutton.which = SDL_JoystickInstanceID(other);
    press.cbutton.button = SDL_CONTROLLER_BUTTON_Y;
    SDL_PushEvent(&press);
    expect("a tapped button", [&] { return first[3] == uint8_t(~0x10); });
    panel.tick += 3;
    expect("its end", [&] { return first[3] == 0xff; });
    SDL_JoystickClose(other);
    SDL_JoystickDetachVirtual(index); // It has moved up.
    expect("nothing held", [&] { return first[2] == 0xff; });
    EXPECT_EQ(panel.pad[1].connected, 0);

    SDL_Event tap = {}; // over before anybody looks at the keyboard
    tap.type = SDL_KEYDOWN;
    tap.key.keysym.scancode = SDL_SCANCODE_RETURN;
    SDL_PushEvent(&tap);
    expect("a tapped key", [&] { return first[2] == uint8_t(~0x08); });
    panel.tick += 3;
    expect("its end", [&] { return first[2] == 0xff; });
}

TEST(Controllers, ComeAndGo) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("SDL_JOYSTICK_ALLOW_BACKGROUND_EVENTS", "1", 1); // nobody looks at this window
    const auto panel = std::make_unique<Panel>();
    open_window(panel.get(), false);
    std::atomic<bool> over = false;
    std::thread player([&] {
        play(*panel);
        over = true;
    });
    // Every picture is a moment to look at the pads, as in a room.
    std::thread screen([&] {
        static gs::Picture picture;
        while (!over) {
            show_picture(picture);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        leave_room();
    });
    live_in_window();
    player.join();
    screen.join();
    SDL_Quit(); // the speakers read the panel to the last
}
