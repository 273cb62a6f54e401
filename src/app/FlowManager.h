#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// The way between the screens and the holes that are played. Every feature asks here for where the player goes next,
// and knows nobody else's screens. There is one from the moment that the game's scene has loaded.
class FlowManager : public SceneBehaviourSingleton<FlowManager> {
public:
    // How far the start has come since the managers are ready: what its bar shows.
    virtual bool downloadingAssets() const = 0;
    virtual float loadingPercent() const = 0;  // 100 when there is something to see

    // Brings the balls to the device that did not come with the game, while the player does something else. Resolves
    // when they are there. When they cannot be had the player is told, the game starts anew, and this stays pending.
    virtual Promise<> downloadInitialAssets() = 0;
};
}
