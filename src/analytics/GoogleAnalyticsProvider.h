#pragma once
#include "engine/world/World.h"

namespace Game {

// Whether what players do may be told to the analytics of the device's maker, too. The player decides it in the
// settings, for as long as the game runs; whoever tells something there asks first.
class GoogleAnalyticsProvider {
public:
    static bool isGoogleAnalyticsEnabled() { return engine::World::current().part<Consent>().isGiven; }
    static void setGoogleAnalyticsEnabled(bool isEnabled) {
        engine::World::current().part<Consent>().isGiven = isEnabled;
    }

private:
    struct Consent { bool isGiven = true; };
};

}
