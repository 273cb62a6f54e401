#include "physics/ground/Wind.h"

#include "engine/text/PlainText.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"

namespace Game {

Wind Wind::forNextShot() const {
    Wind next = *this;
    next.mult = DEFAULT_MULT;
    return next;
}

void Wind::setAngle(float newAngle, const Vec3& north) {
    angle = newAngle;
    dir = rotation(angle, up) * normalized(Vec3(north.x, 0, north.z));
}

bool Wind::isEquals(const Wind& other) const {
    return isNear(dir, other.dir) && areNear(*this, other, &Wind::angle, &Wind::speed);
}

std::string Wind::ToString() const {
    return "Wind: dir=[" + GolfPhysicsUtils::vec3Str(dir) + "] mult=[" + numberText(mult) + "] angle=[" +
           numberText(angle) + "] speed=[" + numberText(speed) + "]";
}

void Wind::describe(Fields<Wind>& f) {
    f("dir", &Wind::dir);
    f("mult", &Wind::mult);
    f("angle", &Wind::angle);
    f("speed", &Wind::speed);
}

bool WindIndicatorParameters::isEquals(const WindIndicatorParameters& other) const {
    return areNear(*this, other, &WindIndicatorParameters::angleJitter, &WindIndicatorParameters::magnitudeJitter) &&
           jitterSeed == other.jitterSeed;
}

void WindIndicatorParameters::describe(Fields<WindIndicatorParameters>& f) {
    f("angleJitter", &WindIndicatorParameters::angleJitter);
    f("magnitudeJitter", &WindIndicatorParameters::magnitudeJitter);
    f("jitterSeed", &WindIndicatorParameters::jitterSeed);
}

}
