#pragma once
#include "../physics/course/Links.h"  // by its place: benchmarks use it too
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "models/GlobalGameData.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

// A hole with a player on it who has a beginner's clubs and ball, all from the game's own data.
struct PlayedHole : Links {
    PlayedHole();

    static const GlobalGameData& data();
    static Inventory beginnersBag();

    // Puts the ball on a tee, with the first aim of the hole.
    void teeUp(int tee = 0, int pin = 0);
    // Puts the ball there, with a new first aim, since no two lies are alike.
    void putBall(const Vec3& place);
    void aimAt(const Vec3& place);

    Ref<ShotSetupManager> setups;
    Ref<Golfer> player;
};

}
