// What is said, by stream number.
#pragma once
#include <span>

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
    int priority, wait; // as in the stream table
    const char *text;
};
extern const Line kLines[];
extern const int kLineCount;
// A scene's stream may have several, which are a dialogue. All others have one.
std::span<const Line> lines_of(int stream);
