// The room with a player in it: window, speakers, controllers and keyboard.
#pragma once
#include "console/panel.h"

// Open everything. What isn't there, a sound device or a controller, can come later or never.
void open_window(Panel *panel, bool hands_free); // hands free: something else moves the pads
// Prints which key is which button, as the player's keyboard has them.
void print_keys();

// The clock's thread calls these. The first hands over the next picture. The second returns when the screen
// last began to show one, or 0 if it hasn't since the last call.
void show_picture(const gs::Picture &picture);
int64_t take_shown_time();

// Until the window is closed or the room is left.
void live_in_window();
void leave_room(); // from any thread
