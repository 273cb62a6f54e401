#pragma once
#include "physics/shots/ShotResultsDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "physics/simulation/BallSimData.h"

namespace Game {

class Ball;

// The events of all balls of a game. A listener that follows one ball compares the argument. A part of the world.
struct BallEvents {
    Event<const BallSimConfig&, const ShotSetupDataModel&, const Vec3&> onShotLocked;
    Event<Ball&> onSimLaunched, onBallLaunch;
    Event<Ball&, const BounceData&> onBallBounce;            // harder than Ball::MIN_BOUNCE_COLLIDE_MAGNITUDE
    Event<Ball&, const BounceData&, float> onBallCollision;  // every recorded one, after onBallBounce
    Event<Ball&> onBallHitWater;
    Event<TerrainType> onTerrainChanged;
    Event<Ball&, bool> onBallTogglePaused;
    Event<Ball&> onBallStopped;
    Event<Ball&> onBallUpdated;  // every frame
};

}
