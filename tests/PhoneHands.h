#pragma once
#include "Phone.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"

namespace Game {

// Taps so fast that the first touch has led nowhere yet.
inline void tapTwice(Phone& phone, const std::string& name) {
    World::Scope inHand(phone.world);
    const auto place = placeToTap(phone.world, name);
    ASSERT_TRUE(place) << phone.whatIsThere();
    for (InputKind kind :
         {InputKind::PointerDown, InputKind::PointerUp, InputKind::PointerDown, InputKind::PointerUp}) {
        phone.world.part<Input>().push({.kind = kind, .pointer = 1, .position = *place});
        phone.frame();
    }
    phone.rest();
}

// Presses the back key until this is there to tap. With the usual name, that is at home.
inline void goBackTo(Phone& phone, const std::string& name = "playButton") {
    constexpr int mostViews = 8;  // that may lie above it
    for (int presses = 0; presses < mostViews && !phone.canTap(name); ++presses) {
        phone.press(Key::Back);
        if (!phone.canTap(name)) phone.rest();  // the next one may still be on its way
    }
}

}
