// The speakers' faces.
#pragma once
#include "disc/paint/people.h"
#include "disc/sound/lines.h"

// Null for those who have none.
constexpr const people::Person *face_of(Speaker speaker) {
    using namespace people;
    switch (speaker) {
    case CONTROL:
        return &kControl;
    case BEK:
        return &kBek;
    case ZUD:
        return &kZud;
    case WOX:
        return &kWox;
    case TIQ:
        return &kTiq;
    case QIB:
        return &kQib;
    case YOV:
        return &kYov;
    case YIG:
        return &kYig;
    case DUI:
        return &kDui;
    case ZIF:
        return &kZif;
    case ACE:
        return &kAce;
    case ENEMY:
        return &kRaider;
    case DIVER:
        return &kDiver;
    default:
        return nullptr;
    }
}
