// What pictures and the gallery's voice say about the units.
#pragma once
#include <vector>

struct RosterUnit {
    const char *name, *role;
    const char *said; // in the gallery
    const char *about;
};
// What it is armed with, in words, as its record has it. Some machines carry one gun of several: `lent`
// leaves only that of the machine which the extra mode lends.
std::vector<const char *> arms_of(const RosterUnit &unit, bool lent = false);

// In the order of the model viewer's grid: QUIR's eight first.
constexpr RosterUnit kRoster[] = {
    {"TAV", "flown by Bek", "TAV. Nothing else of QUIR does so many things so well.",
     "The machine that you fly through the campaign. Its boosters carry it over a house, and its rifle "
     "brings one down. Nothing else of QUIR does so many things so well."},
    {"BUQ", "flown by Wox", "BUQ. Half a machine, half a tank, and a gun as long as both.",
     "Half a machine and half a tank: it rolls on tracks, under a gun as long as itself. Give it a free "
     "field, and keep the others off its back."},
    {"JOW", "flown by Zud", "JOW. Artillery on legs. It shoots over the first row.",
     "Artillery on legs. It stands in the second row and shoots over the first. Whoever comes too close "
     "meets its fist, and then its shoulder."},
    {"ZN", "one of many", "ZN. Light, cheap, and never alone.",
     "Built in great numbers, once there was a plan that worked. It is light and cheap, and it never comes "
     "alone. Under the mountain, it comes when you need it."},
    {"JE2", "carried by six thrusters, and rarely seen on the ground",
     "JE two. Six thrusters carry it. You will rarely see it on the ground.",
     "Six thrusters carry it, two on its back and two on each leg. From up there, its beam reaches "
     "everybody. QUIR lends it only to pilots who have proved themselves."},
    {"HUW", "with the longest reach of all", "HUW. A gun, with a machine around it.",
     "A gun with a machine around it. Its shells are the fastest on the field, and they fly straight. It "
     "has two small guns besides, for what gets through."},
    {"XO1", "an experiment that got away, and came back",
     "XO one. An experiment that got away, and came back.",
     "A trial machine, with a system of its own called VYRE. While that is on, each cut of its saber counts "
     "twice. You have to beat it before you may fly it."},
    {"QU1", "with a gun that unfolds on its arm", "QU one. Its gun unfolds on its arm. Do not wait for that.",
     "The other trial machine. On its arm sits a gun with turning barrels, which slide out before they "
     "fire. You have to beat it before you may fly it."},
    {"YW1", "where it all began", "YW one. Where it all began. A few of them still run.",
     "The first model of VORX's standard machine. Newer ones have taken its place, and still a few of them "
     "run: there is little in them that can break."},
    {"YW2", "one of many", "YW two. You will meet it often. Respect it every time.",
     "VORX's standard machine. You meet it in the town, on the road, at the base and under the mountain, "
     "each time with another weapon in its hand."},
    {"YUB", "flown by commanders who lead from the front",
     "YUB. When this one walks, the others keep in step.",
     "When this one walks, the others keep in step. It waits at the end of the desert road, and it comes "
     "back for the base at night."},
    {"PUX", "flown by an ace, out of the sun", "PUX. An ace's machine. It comes out of the sun.",
     "An ace's machine, with a gun that little armour withstands. On the desert road it lets nobody pass, "
     "and "
     "it leaves only when it wants to."},
    {"VEQ", "made for the sand", "VEQ. Made for the sand, with a whip that glows.",
     "Made for the desert, where wheels and tracks get stuck. It guards the fort, and beside VORX's "
     "landship an ace flies one."},
    {"KUX", "one of three", "KUX. Slow to turn, slow to fall. And there are three of them.",
     "Heavy, slow, and very hard to stop. Three brothers fly one each, and they come together, for the "
     "carrier in the forest."},
    {"FIK", "from the river", "FIK. A boat on legs. Mind its arms.",
     "A boat on legs, which wades up to the lock. Its arms nearly drag on the ground, and they reach far."},
    {"WUF", "from the river", "WUF. It walks along the bottom of the river, and comes up at the lock.",
     "It walks along the bottom of the river, and comes up at the lock. Six tubes on its back fire while it "
     "is still wet."},
    {"JIP", "an ace's own, built on a WUF", "JIP. A WUF, rebuilt for one pilot. He is glad that it is you.",
     "A WUF that was rebuilt for one pilot. You know him by then. He waits under the mountain, and he is "
     "glad that it is you."},
    {"QOV", "from flooded tunnels", "QOV. It drops from the roof, and reaches twice as far as you think.",
     "It drops from the roof of flooded tunnels. Its arms slide out to twice their length, and there is a "
     "claw at the end of each."},
    {"HEB", "what the hall hides", "HEB. Not a machine. A building, and it floats.",
     "It has slept in the last hall under the mountain. It fires to the front and to the back at the same "
     "time, and upward when it is angry."},
    {"DWI", "with arms like ropes", "DWI. Eight joints in each arm. It reaches around corners.",
     "Each of its arms has eight joints, and goes around corners. Its legs bend where they like. VORX tells "
     "nobody who has drawn it."},
    {"YAZ", "armed like its enemies", "YAZ. VORX with a beam saber. Somebody has learned from QUIR.",
     "The only machine of VORX with a beam saber: somebody has learned from QUIR. It throws mines on a "
     "chain, which go off one after the other."},
};
