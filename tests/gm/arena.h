// A battle for tests and benchmarks: the disc's machines, effects and weapons on a field, with a made-up
// cast. There is no mission, HUD or sound, and nothing is drawn unless a picture is asked for. One at a time.
//
//     Arena arena({kWzTAVC1, kNoMachine, kNoMachine, kNoMachine, kWzYW2A1});
//     _CTRL_WZ &player = arena.place(0, 0, 0), &enemy = arena.place(4, 0, 1500, kHalfTurn);
//     arena.tap(PAD_L2);
//     arena.run(60, [&] { enemy.req |= kReqGuard; });
#pragma once
#include "prg/cmn/pax_pad.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit/unit.h"
#include <functional>
#include <optional>
#include <string>

class Arena {
public:
    // The made-up field is level ground at y 0, kReach to each side of its middle.
    static constexpr float kReach = 9600;
    // An unbreakable box on it, from that middle.
    struct House {
        float x, z;
        float half_x = 150, half_z = 150, height = 200;
    };

    // `types` are the units by slot, or kNoMachine. All are stopped until they are placed.
    explicit Arena(const std::vector<int> &types, const std::vector<House> &houses = {});
    // On a stage's own field, with its rules for the player's machine; its field units sleep.
    Arena(const std::vector<int> &types, const STAGE &stage);
    ~Arena();

    // A point of the ground: from the middle of the made-up field, or in a stage's own coordinates.
    VECTOR at(float x, float z) const;
    // The unit enters there, as good as new. Slot 0 is flown by the pad; set its `paxpad` to null for the AI.
    _CTRL_WZ &place(int slot, float x, float z, float heading = 0);

    // What the pad holds from now on. Sticks go from -1 to 1, and y is down.
    void hold(uint32_t buttons, float lx = 0, float ly = 0, float rx = 0, float ry = 0);
    // These buttons as well for one frame, and a frame without them.
    void tap(uint32_t buttons);

    // Frames of all processes, the test's own included. `pilot` is called before each.
    void run(int frames = 1, const std::function<void()> &pilot = {});
    // The number of frames after which `done` holds, or -1 when it doesn't within `most`.
    int until(int most, const std::function<bool()> &done, const std::function<void()> &pilot = {});
    double busy = 0; // seconds that the processes have taken, all in all

    // Frames are drawn from now on, or no longer. A picture shows the last frame but one.
    void watch(bool on = true);
    void picture(const std::string &png) const;

private:
    void start(const std::vector<int> &types, const STAGE &like);
    void enter();

    CAST cast_;
    std::optional<MISSION> mission_;
    std::optional<STAGE> stage_;
    FIELD field_ = {};
    LOAD_LIST list_;
    std::vector<uint8_t> tables_; // of the made-up field
    float middle_ = 0;
    _paxPAD input_ = {};
};
