#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Keeps back the gains on the currency pills while a window shows what the player has won. As long as one of these
// objects exists, no pill shows a gain. They do when the last one ends.
class HeldGains {
public:
    HeldGains() { ++held(); }
    HeldGains(const HeldGains&) = delete;
    ~HeldGains() { --held(); }
    static bool areThere() { return held() > 0; }

private:
    struct Count {
        int windows = 0;
    };
    static int& held() { return World::current().part<Count>().windows; }
};

}
