/*
 * Holds the wind of a shot and turns it into five values shared by the shaders. setWind hands the
 * direction and the speed to three setters, each of which writes its own values to the world's
 * Scenery; setEditorWind overwrites all five with constants. WindManager adds no fields of its
 * own, so whatever was written last stands.
 */
#include "physics/ground/Wind.h"

#include "engine/math/Functions.h"
#include "engine/picture/Scenery.h"
#include "engine/text/PlainText.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"

namespace Game {

static const ComponentClass<WindManager> windManager("WindManager");

Wind Wind::forNextShot() const {
    Wind next = *this;
    next.mult = DEFAULT_MULT;
    return next;
}

// The height of `north` goes before the length is made 1; the other way round a sloping `north`
// would give a `dir` shorter than 1.
void Wind::setAngle(float newAngle, const Vec3& north) {
    angle = newAngle;
    dir = rotation(angle, up) * normalized(Vec3(north.x, 0, north.z));
}

// The multiplier is not compared: winds that differ only in `mult` are equal.
bool Wind::isEquals(const Wind& other) const {
    return isNear(dir, other.dir) && areNear(*this, other, &Wind::angle, &Wind::speed);
}

std::string Wind::ToString() const {
    return "Wind: dir=[" + GolfPhysicsUtils::vec3Str(dir) + "] mult=[" + numberText(mult) + "] angle=[" +
           numberText(angle) + "] speed=[" + numberText(speed) + "]";
}

bool WindIndicatorParameters::isEquals(const WindIndicatorParameters& other) const {
    return areNear(*this, other, &WindIndicatorParameters::angleJitter, &WindIndicatorParameters::magnitudeJitter) &&
           jitterSeed == other.jitterSeed;
}

// Part of a full wind, from 0 to 1: a speed of 10 gives 0.5, and 30 still gives 1.
static float strengthOf(float windSpeed) { return glm::clamp(windSpeed / WindManager::cMAX_WIND_SPEED, 0.0f, 1.0f); }

// Without a wind the values of the last one stay.
void WindManager::setWind(const std::optional<Wind>& wind) {
    if (!wind) return;
    setWindDirection(wind->dir);
    setWindIntensity(wind->speed);
    setWindFrequency(wind->speed);
}

void WindManager::setWindDirection(const Vec3& windDir) {
    Vec3 direction(windDir.x, 0, windDir.z);
    // Compares the squared length, so anything shorter than 0.01 across the ground counts as no
    // direction.
    if (glm::dot(direction, direction) < 0.0001f) direction = right;
    world().part<Scenery>().shared.set("_GlobalWindDir", Vec4(normalized(direction), 0));
}

// Exponents below 1 lift light winds: a speed of 10 gives about 0.55 and 0.57 instead of 0.5.
void WindManager::setWindIntensity(float windSpeed) {
    auto& shared = world().part<Scenery>().shared;
    shared.set("_GlobalWindStrength", power(strengthOf(windSpeed), 0.85f));
    shared.set("_GlobalRandomWindIntensity", power(strengthOf(windSpeed), 0.8f));
}

// A calm keeps 0.7 and 0.325; a full wind brings both to 1.
void WindManager::setWindFrequency(float windSpeed) {
    auto& shared = world().part<Scenery>().shared;
    shared.set("_GlobalWindFreqMult", 0.7f + 0.3f * strengthOf(windSpeed));
    shared.set("_GlobalRandomWindFreqMult", 0.325f + 0.675f * power(strengthOf(windSpeed), 0.3f));
}

void WindManager::setEditorWind() {
    auto& shared = world().part<Scenery>().shared;
    shared.set("_GlobalWindDir", Vec4(0, 0, 1, 0));
    shared.set("_GlobalWindStrength", 0.3f);
    shared.set("_GlobalRandomWindIntensity", 0.3f);
    shared.set("_GlobalWindFreqMult", 0.85f);
    shared.set("_GlobalRandomWindFreqMult", 0.6f);
}

}
