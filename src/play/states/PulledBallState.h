#pragma once
#include "models/Pins.h"
#include "play/input/ShotInputApis.h"
#include "play/states/GolfGameState.h"

namespace Game {

// Base of the shots for which a ball is pulled back. The interface reads the gestures; the state knows what they mean
// for this shot, and writes it into the golfer's set-up.
class PulledBallState : public GolfGameState, public IBallLauncher {
public:
    void onShotStart() override;
    void onShotEnd() override;
    Ball* getBall() const override { return GolfGameState::getBall(); }
    Golfer* getGolfer() const override { return GolfGameState::getGolfer(); }
    float getInitialPower() const override { return aimed.power; }
    float getInitialAccuracy() const override { return aimed.pushPull; }
    float getInitialCurl() const override { return aimed.curl; }
    float getMaxCurl() const override { return 1; }
    float getOverPowerNeedleSpeedPercent() const override;

    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;  // its camera always films on
    // Seconds that the meter's needle takes for there and back. `ballStat` is the stat of the ball that changes its
    // speed; a mode may add to it.
    float needleRoundTrip(BallStatType ballStat, const Object* mode) const;

    PlayerParameters aimed;  // as the player had them when the state was entered
};

}
