// The radio's rules: who says what, and when.
#pragma once

// How many support attacks each wingman has flown in this stage.
extern int sien_hatudou[2];

// Forgets all that has happened, for a new stage.
void TkResetRadio();
// One frame of the battle: it looks at how things stand, and starts the lines for what has just happened.
void TkCommunicationBase();
