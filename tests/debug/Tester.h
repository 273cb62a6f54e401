#pragma once
#include "Phone.h"
#include "debug/DebugButtons.h"

namespace Game {

// Begins as `./play --tester` does.
inline void beginAsTester(Phone& phone) {
    phone.world.part<DebugButtons>().areOn = true;
    phone.startAnew();
}

// Presses a button of the testers' menu, which is open. Returns what it has answered.
inline std::string press(Phone& phone, const std::string& heading, const std::string& button) {
    if (!phone.canTap(button)) phone.tap(heading);
    phone.tap(button, 2);
    return phone.textOf("answer");
}

}
