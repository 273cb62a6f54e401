#pragma once
#include <string>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// The wind of one shot.
struct Wind {
    static constexpr float DEFAULT_MULT = 0.5f;

    Vec3 dir;                   // horizontal, of length 1: where it blows to
    float mult = DEFAULT_MULT;  // scale that the flight applies to the speed
    float angle = 0;            // degrees from north that gave `dir`
    float speed = 0;            // 20 is a full wind

    // The same wind for another shot. The multiplier is not taken over: that one has its own.
    Wind forNextShot() const;
    // Degrees to the right of `north`, whose height does not count.
    void setAngle(float angle, const Vec3& north);
    void setSpeed(float newSpeed) { speed = newSpeed; }
    float getSpeed() const { return speed; }
    bool isEquals(const Wind& other) const;
    std::string ToString() const;

    static void describe(auto& f) {
        f("dir", &Wind::dir);
        f("mult", &Wind::mult);
        f("angle", &Wind::angle);
        f("speed", &Wind::speed);
    }
};

// By how much the wind indicator errs on purpose.
struct WindIndicatorParameters {
    float angleJitter = 0, magnitudeJitter = 0;
    std::int32_t jitterSeed = 0;

    void reset() { *this = {}; }
    bool isEquals(const WindIndicatorParameters& other) const;

    static void describe(auto& f) {
        f("angleJitter", &WindIndicatorParameters::angleJitter);
        f("magnitudeJitter", &WindIndicatorParameters::magnitudeJitter);
        f("jitterSeed", &WindIndicatorParameters::jitterSeed);
    }
};

// Lets leaves, grass and flags move with the wind of the shot: five values that every shader may read.
class WindManager : public SceneBehaviourSingleton<WindManager> {
public:
    static constexpr float cMAX_WIND_SPEED = 20;  // moves them fully

    void setWind(const std::optional<Wind>& wind);
    void setWindDirection(const Vec3& windDir);  // without a direction, to the right
    void setWindIntensity(float windSpeed);
    void setWindFrequency(float windSpeed);
    void setEditorWind();  // for a hole that is only looked at
};

}
