// What the briefings tell a player to go for.
#include "prg/gm/gmstate.h"
#include "tests/pilot/pilot.h"
#include <algorithm>

// It attacks nothing, and waits far from what it should guard.
static Orders deserts(const char *course, float x, float z) {
    return {.mission = course, .machines = 0, .field_units = 0, .buildings = 0, .post = {x, z}};
}

static const Orders kOrders[] = {
    {.mission = "1", .buildings = 0.15f, .marks = {77, 81}}, // The jammers are most of the rate.
    // With a machine gun, every tank that it need not fight is too dear.
    {.mission = "10v", .buildings = 0.6f, .thrifty = true},
    {.mission = "11v", .thrifty = true},
    {.mission = "12q", .chief = {1, 1, 0.5f}}, // The carrier must not cross its line.
    {.mission = "12v", .ward = 1},             // The carrier must get there.

    {.mission = "9", .marks = {60}}, // The bulkheads bar the corridor.

    // The other courses.
    {.mission = "2-ace", .chief = {10, 29, 0.5f}}, // The ace only comes to a sky that is nearly clear.
    {.mission = "6-ship", .spares_aces = true, .chief = {0, 0, 0.35f}},
    {.mission = "6-ace", .machines = 0.5f, .chief = {0, 0, 20}},
    {.mission = "5-endless", .buildings = 0},
    {.mission = "3-hangar", .field_units = 0, .post = {30800, 8200}}, // It leaves the bombers alone.
    deserts("4-boats", 11500, 11500),
    deserts("6-carrier", 9200, 38800),
    deserts("7-carrier", 34800, 37800),
    deserts("2-carrier", 9700, 8200),
};

// These take over once a middle scene has been played.
static const Orders kLaterOrders[] = {
    {.mission = "6-ship"},
    deserts("8-lock", 9200, 28800),
};

const Orders &orders_for(std::string_view course) {
    static const Orders kUsual = {""};
    const auto first = std::ranges::find(kOrders, course, &Orders::mission);
    const auto later = std::ranges::find(kLaterOrders, course, &Orders::mission);
    if (later != std::end(kLaterOrders) && GmStageFlg & STG_ANY_TURN_PLAYED)
        return *later;
    return first != std::end(kOrders) ? *first : kUsual;
}
