// What the briefings tell a player to go for.
#include "tests/pilot/pilot.h"
#include <cstring>

static const Orders kOrders[] = {
    {.mission = "1", .buildings = 0.15f, .marks = {77, 81}}, // The jammers are most of the rate.
    {.mission = "10v", .machines = 1.2f, .field_units = 1.5f, .buildings = 0.8f},
};

const Orders &orders_for(const char *mission) {
    static const Orders kUsual = {""};
    for (const Orders &orders : kOrders)
        if (std::strcmp(orders.mission, mission) == 0)
            return orders;
    return kUsual;
}
