#include "room/window.h"
#include "console/png.h"
#include "room/hand.h"
#include "room/mains.h"
#include "room/options.h"
#include "room/speakers.h"
#include <SDL.h>
#include <algorithm>
#include <atomic>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <string>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

constexpr char kTitle[] = "Campaign    Space: go on, attack    Esc: back, jump    W A S D: move    Q E: turn "
                          "   U: lock on    Enter: skip, pause";

// What a key does: press a button, or push a stick.
struct Key {
    SDL_Scancode code;
    int button, stick; // one of them, the other is -1
    float value;
};
constexpr Key press(SDL_Scancode code, Button button) {
    return {code, button, -1, 1};
}
constexpr Key push(SDL_Scancode code, Stick stick, float value) {
    return {code, -1, stick, value};
}
constexpr Key kKeys[] = {
    press(SDL_SCANCODE_UP, kUp),        press(SDL_SCANCODE_DOWN, kDown),
    press(SDL_SCANCODE_LEFT, kLeft),    press(SDL_SCANCODE_RIGHT, kRight),
    press(SDL_SCANCODE_I, kTriangle),   press(SDL_SCANCODE_J, kSquare),
    press(SDL_SCANCODE_K, kCross),      press(SDL_SCANCODE_L, kCircle),
    press(SDL_SCANCODE_Q, kL1),         press(SDL_SCANCODE_E, kR1),
    press(SDL_SCANCODE_U, kL2),         press(SDL_SCANCODE_O, kR2),
    press(SDL_SCANCODE_C, kL3),         press(SDL_SCANCODE_M, kR3),
    press(SDL_SCANCODE_RETURN, kStart), press(SDL_SCANCODE_BACKSPACE, kSelect),
    press(SDL_SCANCODE_ESCAPE, kCross), press(SDL_SCANCODE_SPACE, kCircle),
    push(SDL_SCANCODE_W, kLeftY, -1),   push(SDL_SCANCODE_S, kLeftY, 1),
    push(SDL_SCANCODE_A, kLeftX, -1),   push(SDL_SCANCODE_D, kLeftX, 1),
    push(SDL_SCANCODE_T, kRightY, -1),  push(SDL_SCANCODE_G, kRightY, 1),
    push(SDL_SCANCODE_F, kRightX, -1),  push(SDL_SCANCODE_H, kRightX, 1),
};

// The game looks at the pad in every second field, and would miss a key that is only tapped.
constexpr uint32_t kShortestPress = 3;

constexpr struct {
    SDL_GameControllerButton from;
    Button to;
} kControllerButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, kCross},         {SDL_CONTROLLER_BUTTON_B, kCircle},
    {SDL_CONTROLLER_BUTTON_X, kSquare},        {SDL_CONTROLLER_BUTTON_Y, kTriangle},
    {SDL_CONTROLLER_BUTTON_BACK, kSelect},     {SDL_CONTROLLER_BUTTON_START, kStart},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, kL3},    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, kR3},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, kL1}, {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, kR1},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, kUp},      {SDL_CONTROLLER_BUTTON_DPAD_DOWN, kDown},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, kLeft},  {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, kRight},
};

// With Shift, since F9 alone loads a game elsewhere, and whoever presses it out of habit would go on with an
// empty card.
constexpr struct {
    SDL_Scancode code;
    CardKind card;
    const char *title; // of the window, while it is in
} kCardKeys[] = {
    {SDL_SCANCODE_F6, kNoCard, "Campaign (no memory card)"},
    {SDL_SCANCODE_F7, kUnformattedCard, "Campaign (the memory card isn't formatted)"},
    {SDL_SCANCODE_F8, kFullCard, "Campaign (the memory card is full)"},
    {SDL_SCANCODE_F9, kGoodCard, "Campaign (another memory card)"},
};

struct Controller {
    SDL_GameController *device;
    uint32_t motors;
    Uint64 motors_since; // in milliseconds
};

Panel *panel;
bool something_else_moves_the_pads;
std::vector<Controller> controllers;
// The vertical blanks up to which a key, or a controller's button, that was pressed counts as held.
uint32_t held_until[SDL_NUM_SCANCODES], button_until[SDL_CONTROLLER_BUTTON_MAX];
Uint32 wake_event; // a new picture, or time to leave
std::atomic<bool> leaving;

SDL_Window *window;
SDL_Renderer *renderer;
SDL_Texture *texture;
bool follows_screen;
std::atomic<int64_t> shown_time;

// Three pictures: one being made, one waiting, one on its way to the screen.
gs::Picture pictures[3];
constexpr int kNew = 4;
std::atomic<int> waiting_picture = 1;
int made_picture = 0, screen_picture = 2;

// ---- names ----

// Keys go by place, so `text` names them as on an American keyboard. This gives each letter that stands alone
// the name that its key has on the player's.
std::string name_keys(const std::string &text) {
    std::string named;
    const auto in_word = [&](size_t at) { return at < text.size() && std::isalnum(uint8_t(text[at])); };
    for (size_t i = 0; i < text.size(); ++i) {
        const bool key = std::isupper(uint8_t(text[i])) && !in_word(i + 1) && (i == 0 || !in_word(i - 1));
        const char *name =
            key ? SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_Scancode(SDL_SCANCODE_A + text[i] - 'A'))) : "";
        named += *name ? name : std::string(1, text[i]);
    }
    return named;
}

// The memory card's icon is the game's emblem too.
void show_emblem() {
    int width, height;
    std::vector<uint32_t> pixel;
    const auto file = std::filesystem::path(panel->disc).parent_path() / "files" / "TYVO_DEF.ICO";
    if (!read_png(file, width, height, pixel))
        return;
    SDL_Surface *icon = SDL_CreateRGBSurfaceWithFormatFrom(pixel.data(), width, height, 32, width * 4,
                                                           SDL_PIXELFORMAT_BGR888);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

// ---- picture ----

void draw() {
    const gs::Picture &picture = pictures[screen_picture];
    SDL_RenderClear(renderer);
    if (picture.width) {
        int width = 0, height = 0;
        if (texture)
            SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
        if (width != picture.width || height != picture.height) {
            SDL_DestroyTexture(texture);
            texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_BGR888, SDL_TEXTUREACCESS_STREAMING,
                                        picture.width, picture.height);
        }
        SDL_UpdateTexture(texture, nullptr, picture.pixel, picture.width * 4);
        SDL_GetRendererOutputSize(renderer, &width, &height);
        const int w = std::min(width, height * 4 / 3), h = w * 3 / 4;
        const SDL_Rect screen = {(width - w) / 2, (height - h) / 2, w, h};
        SDL_RenderCopy(renderer, texture, nullptr, &screen);
    }
    const Uint64 before = SDL_GetTicks64();
    SDL_RenderPresent(renderer);
    // It waited for the screen, so this is when the screen began to show a picture.
    if (follows_screen && SDL_GetTicks64() - before > 1)
        shown_time = Mains::now();
}

void whole_screen() {
    const bool was = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window, was ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    SDL_ShowCursor(was);
}

// ---- pads ----

// No program reads the second pad, so every controller is the first one, as the keyboard is.
void plug_in(int index) {
    if (SDL_GameController *device = SDL_GameControllerOpen(index))
        controllers.push_back({device, 0, 0});
}

void pull_out(SDL_JoystickID id) {
    std::erase_if(controllers, [=](const Controller &controller) {
        const bool out = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller.device)) == id;
        if (out)
            SDL_GameControllerClose(controller.device);
        return out;
    });
}

void take_keyboard(Hand &hand) {
    const Uint8 *held = SDL_GetKeyboardState(nullptr);
    for (const Key &key : kKeys)
        if (!held[key.code] && panel->tick >= held_until[key.code])
            continue;
        else if (key.button >= 0)
            hand.button[key.button] = key.value;
        else
            hand.stick[key.stick] += key.value;
}

void take_controller(SDL_GameController *device, Hand &hand) {
    for (const auto &button : kControllerButtons)
        if (SDL_GameControllerGetButton(device, button.from) || panel->tick < button_until[button.from])
            hand.button[button.to] = 1;
    const auto axis = [=](SDL_GameControllerAxis which) {
        return SDL_GameControllerGetAxis(device, which) / 32768.0f;
    };
    constexpr float kTouched = 0.1f;
    const float left = axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT), right = axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
    if (left > kTouched)
        hand.button[kL2] = std::max(hand.button[kL2], left);
    if (right > kTouched)
        hand.button[kR2] = std::max(hand.button[kR2], right);
    hand.stick[kLeftX] += axis(SDL_CONTROLLER_AXIS_LEFTX);
    hand.stick[kLeftY] += axis(SDL_CONTROLLER_AXIS_LEFTY);
    hand.stick[kRightX] += axis(SDL_CONTROLLER_AXIS_RIGHTX);
    hand.stick[kRightY] += axis(SDL_CONTROLLER_AXIS_RIGHTY);
}

void move_pads() {
    Hand hand;
    take_keyboard(hand);
    for (const Controller &controller : controllers)
        take_controller(controller.device, hand);
    write_report(hand, panel->pad[0]);
}

// The key that put another card in takes it out again.
void change_card(SDL_Scancode code) {
    static SDL_Scancode last;
    for (const auto &key : kCardKeys)
        if (key.code == code) {
            const bool other = !(is_other_card(*panel) && last == code);
            put_in_card(*panel, other ? key.card : kGoodCard, other);
            last = code;
        }
}

void show_title() {
    static std::string shown;
    const CardKind kind = card_kind(*panel);
    std::string title = name_keys(kTitle);
    if (const uint32_t fault = panel->card_fault)
        title = std::string("Campaign (the memory card: ") + std::strerror(int(fault)) + ")";
    else
        for (const auto &key : kCardKeys)
            if (key.card == kind && (kind != kGoodCard || is_other_card(*panel)))
                title = key.title;
    if (title != shown)
        SDL_SetWindowTitle(window, (shown = title).c_str());
}

void run_motors() {
    constexpr Uint32 kAtOnce = 1000; // for so long a controller runs its motors by itself
    const Uint64 now = SDL_GetTicks64();
    const uint32_t motors = panel->motors[0];
    for (Controller &controller : controllers) {
        if (motors == controller.motors && (!motors || now < controller.motors_since + kAtOnce / 2))
            continue;
        controller.motors = motors;
        controller.motors_since = now;
        SDL_GameControllerRumble(controller.device, Uint16((motors >> 8 & 0xff) * 257),
                                 Uint16((motors & 0xff) * 257), kAtOnce);
    }
}

// The libraries below complain at length about every device that isn't there. As long as there is one of
// these, the standard error leads nowhere.
class Silence {
public:
    Silence() {
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~Silence() {
        dup2(errors, STDERR_FILENO);
        close(errors);
    }

private:
    const int errors = dup(STDERR_FILENO);
};

// ---- sound ----

struct {
    std::atomic<SDL_AudioDeviceID> device; // 0 while there is none
    Uint64 next_try;                       // in milliseconds
    std::atomic<bool> trying;
    std::optional<Silence> silence; // during a try
    int frames = 512;               // The device asks for so many at once.
    Speakers ring;
    int64_t last_call;
    std::atomic<int> late_calls;
} speakers;

// A device that asks for its next part much later than the last one was played has been silent.
void play_sound(void *, Uint8 *out, int size) {
    const int count = size / 4;
    const int64_t now = Mains::now(), part = int64_t{count} * 1'000'000'000 / 48000;
    if (now - std::exchange(speakers.last_call, now) > part * 3 / 2)
        ++speakers.late_calls;
    speakers.ring.play(*panel, reinterpret_cast<int16_t(*)[2]>(out), count);
}

void close_speakers() {
    SDL_CloseAudioDevice(speakers.device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO); // It doesn't notice when a sound server comes back.
    speakers.device = 0;
}

void open_speakers() {
    SDL_AudioSpec wanted = {};
    wanted.freq = 48000;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = Uint16(speakers.frames);
    wanted.callback = play_sound;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
        return;
    speakers.last_call = Mains::now();
    speakers.late_calls = 0;
    speakers.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (speakers.device)
        SDL_PauseAudioDevice(speakers.device, 0);
    else
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// A sound server may take its time, or never answer, so a thread of its own asks it.
void try_to_open_speakers() {
    speakers.silence.emplace();
    speakers.trying = true;
    std::thread([] {
        open_speakers();
        SDL_TLSCleanup(); // No thread of the library's own does it here.
        speakers.trying = false;
    }).detach();
}

// The sound server may start later than the game, or again. On a busy machine without real-time rights the
// device runs dry now and then, and much less often when it takes more at once. The game's first program
// inherits the standard error, so all this begins when it runs.
void keep_speakers() {
    constexpr Uint64 kRetry = 3000;
    constexpr int kTooOften = 4, kMostFrames = 1024;
    if (panel->starts == 0 || speakers.trying)
        return;
    speakers.silence.reset();
    if (speakers.device && speakers.late_calls >= kTooOften && speakers.frames < kMostFrames) {
        speakers.frames *= 2;
        close_speakers();
        speakers.next_try = 0;
    }
    const Uint64 now = SDL_GetTicks64();
    if (!speakers.device && now >= speakers.next_try) {
        try_to_open_speakers();
        speakers.next_try = now + kRetry;
    }
}

// ---- what the player does ----

// Handles an event. Returns false when the room is to be left.
bool handle(const SDL_Event &event) {
    switch (event.type) {
    case SDL_QUIT:
        return false;
    case SDL_KEYDOWN:
        if (event.key.repeat)
            break;
        held_until[event.key.keysym.scancode] = panel->tick + kShortestPress;
        if (event.key.keysym.scancode == SDL_SCANCODE_F11)
            whole_screen();
        if (event.key.keysym.scancode == SDL_SCANCODE_F10)
            ++panel->pad[0].analogue_button;
        if (event.key.keysym.mod & KMOD_SHIFT)
            change_card(event.key.keysym.scancode);
        break;
    case SDL_CONTROLLERDEVICEADDED:
        plug_in(event.cdevice.which);
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        pull_out(event.cdevice.which);
        break;
    case SDL_CONTROLLERBUTTONDOWN:
        button_until[event.cbutton.button] = panel->tick + kShortestPress;
        if (event.cbutton.button == SDL_CONTROLLER_BUTTON_GUIDE)
            ++panel->pad[0].analogue_button;
        break;
    case SDL_AUDIODEVICEREMOVED:
        if (!event.adevice.iscapture && event.adevice.which == speakers.device)
            close_speakers();
        break;
    }
    return !leaving;
}

void wake() {
    SDL_Event event = {};
    event.type = wake_event;
    SDL_PushEvent(&event);
}

} // namespace

void open_window(Panel *the_panel, bool hands_free) {
    panel = the_panel;
    something_else_moves_the_pads = hands_free;
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0"); // Buttons go by place, like keys.
    SDL_SetHint(SDL_HINT_APP_NAME, "Campaign");
    SDL_SetHint(SDL_HINT_AUDIO_DEVICE_STREAM_NAME, "Campaign");
    setenv("SDL_VIDEO_X11_WMCLASS", "Campaign", 0); // On Wayland it is the application's name.
    int wrong;
    {
        const Silence silence;
        wrong = SDL_Init(SDL_INIT_VIDEO);
    }
    if (wrong)
        fail("no window: %s; --headless runs without one", SDL_GetError());
    // Without a display, the library falls back on one that nobody sees.
    if (!std::getenv("SDL_VIDEODRIVER") && std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0)
        fail("no window: there is no display; --headless runs without one");
    window = SDL_CreateWindow(kTitle, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 960, 720,
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    renderer = window ? SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC) : nullptr;
    if (!renderer)
        fail("no window: %s; --headless runs without one", SDL_GetError());
    SDL_StopTextInput(); // An input method would keep the letters for itself.
    show_emblem();
    SDL_DisplayMode mode;
    follows_screen =
        SDL_GetWindowDisplayMode(window, &mode) == 0 && (mode.refresh_rate == 59 || mode.refresh_rate == 60);
    wake_event = SDL_RegisterEvents(1);
    if (!hands_free)
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void print_keys() {
    std::fputs(name_keys(kKeyTable).c_str(), stdout);
    std::fflush(stdout);
}

void show_picture(const gs::Picture &picture) {
    pictures[made_picture] = picture;
    made_picture = waiting_picture.exchange(made_picture | kNew) & ~kNew;
    wake();
}

int64_t take_shown_time() {
    return shown_time.exchange(0);
}

void live_in_window() {
    SDL_Event event;
    while (SDL_WaitEvent(&event)) {
        do
            if (!handle(event)) {
                speakers.silence.reset(); // `play` may have to say why the game has ended.
                return;
            }
        while (SDL_PollEvent(&event));
        if (!something_else_moves_the_pads)
            move_pads();
        run_motors();
        show_title();
        keep_speakers();
        if (waiting_picture & kNew) {
            screen_picture = waiting_picture.exchange(screen_picture) & ~kNew;
            draw();
        }
    }
}

void leave_room() {
    leaving = true;
    wake();
}
