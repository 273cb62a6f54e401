#pragma once
#include "Phone.h"

namespace Game {

// The name of what the lessons at home point at, or nothing.
inline const char* pointedAt(Phone& phone) {
    for (const char* shown : {"tapBag", "flagButton", "priceButton", "next"})
        if (phone.canTap(shown)) return shown;
    return nullptr;
}
inline bool followsTheHand(Phone& phone) {
    const char* next = pointedAt(phone);
    if (next) phone.tap(next, 2);
    return next;
}

}
