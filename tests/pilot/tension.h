// How tense a battle is, second by second: what a mission's designer wants to see of a flight.
#pragma once

// Once in each frame of the battle. `ward` is the field unit that the orders say to guard.
void feel_tension(int ward);
// A row of characters for each matter, one for ten seconds; and the longest quiet stretch. The player's
// points are added if the battle has been won.
void print_tension(bool won);
