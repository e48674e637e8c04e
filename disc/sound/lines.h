// What is said, by stream number.
#pragma once

// Bek is the player's pilot, Zud and Wox fly with him. Tiq speaks from the carrier, in the later stages Qib;
// Yov speaks for QUIR and Yig for VORX in the extra mode, where Dui and Zif ask for duels.
enum Speaker {
    CONTROL,
    BEK,
    ZUD,
    WOX,
    TIQ,
    QIB,
    YOV,
    YIG,
    DUI,
    ZIF,
    CREW,
    ENEMY,
    DIVER, // from the river
    ACE,
    MACHINE,
    TELLER,
    SPEAKERS
};

struct Line {
    int stream;
    Speaker speaker;
    const char *text;
    int priority = 10, wait = 30; // voices.inc explains them
};
extern const Line kLines[]; // in battles and menus
extern const int kLineCount;
