#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "physics/ground/Wind.h"

namespace Game {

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
