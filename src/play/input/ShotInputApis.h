#pragma once
#include "engine/math/Vector.h"

// How the interfaces of a shot speak to the state that plays it. Each interface finds its own API by casting the
// state that was entered.
namespace Game {

using namespace engine;

class Ball;
class Golfer;

class IBallLauncher {
public:
    virtual ~IBallLauncher() = default;
    virtual void handlePowerChange(float power) = 0;
    // -1 to 1, 0 being straight.
    virtual void handleAccuracyChange(float accuracy, float minAccuracyDeadZone, float maxAccuracyDeadZone) = 0;
    virtual void handleCurlChange(float curl) = 0;  // up to getMaxCurl
    virtual void onShotStart() = 0;                 // the ball is being pulled
    virtual void onShotEnd() = 0;                   // let go, cancelled or left
    virtual Ball* getBall() const = 0;
    virtual Golfer* getGolfer() const = 0;
    virtual void launchBall(float power, float accuracy, float curl) = 0;  // the shot is on its way
    // The values of the set-up when the state was entered.
    virtual float getInitialPower() const = 0;
    virtual float getInitialAccuracy() const = 0;
    virtual float getInitialCurl() const = 0;
    virtual float getMaxCurl() const = 0;
    virtual float getNeedleSpeed() const = 0;                  // seconds for there and back; smaller is faster
    virtual float getOverPowerNeedleSpeedPercent() const = 0;  // faster beyond full power
};

class IAimer {
public:
    virtual ~IAimer() = default;
    virtual void gotoAim() = 0;  // leaves the swing and aims again
};

class IPutting {
public:
    virtual ~IPutting() = default;
    virtual void handlePuttingDirectionChange(const Vec3& angle) = 0;
};

// Spin from -1 to 1, forward and to the right.
class IBounceSpin {
public:
    virtual ~IBounceSpin() = default;
    virtual void getInitialBounceSpinParams(float& initialForwardAngle, float& initialSideAngle) const = 0;
    virtual void handleBounceParamsSet(float forwardAngle, float sideAngle) = 0;
};

class ITakeShot {
public:
    virtual ~ITakeShot() = default;
    virtual void takeShot() = 0;  // the aim is right
};

}
