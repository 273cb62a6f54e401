#pragma once
#include "Phone.h"
#include "server/GameServer.h"

namespace Game {

// The window is minimised for so many seconds. As its loop does it: no frames, and then a long one. The server goes on.
inline void lookAway(Phone& phone, float length) {
    constexpr float each = 0.25f, patience = 8;  // seconds: between two steps of the server; with a silent socket
    const Instant begin = phone.world.clock().utc();
    phone.world.pause(true);
    for (float passed = 0; passed < length; passed += each) {
        phone.server.step(begin + seconds(passed));
        if (passed == patience) phone.link->cutSockets();
    }
    phone.world.pause(false);
    phone.world.focus(true);
    phone.world.frame(length);
}

}
