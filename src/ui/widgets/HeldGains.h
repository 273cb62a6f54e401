#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// For windows that show what was won: as long as one of these exists, no pill tells what the player has got. They do
// when the last one ends.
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
