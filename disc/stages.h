// The nine stages of the story, for all pictures that name them.
#pragma once

struct Stage {
    const char *name, *aim;
};
constexpr Stage kStages[] = {
    {"The town", "Two machines are walking into the town. Stop them."},
    {"Desert road", "Bring the carrier through the sand."},
    {"Base at night", "They come from two sides. The base has to stand."},
    {"The landing", "Cover the boats until they reach the shore."},
    {"The works", "Break in alone, and shut their line down."},
    {"Two landships", "Beat their ship and their ace. Ours has to live."},
    {"Relay station", "Keep the station standing until morning."},
    {"River lock", "They come up the river. Hold the gate."},
    {"The mountain", "This is where the road ends. Go in."},
};
