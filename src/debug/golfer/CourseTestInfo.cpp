/*
 * Settles the wind, pin and tee of a test and converts them from and to JSON. The requested pin
 * and tee are kept apart from those in use, so `handleInit` can draw again from the same request,
 * and only the request is written. Wind follows its own lock and changes in `getWind`, not in
 * `handleInit`.
 */
#include "debug/golfer/CourseTestInfo.h"

#include "debug/golfer/GameTestCreator.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace Game {

RandomWindParameters::RandomWindParameters(float minWind, float maxWind, bool isLocked)
    : isLocked(isLocked), minWind(minWind), maxWind(maxWind) {
    setNewWind();
}

void RandomWindParameters::describe(Fields<RandomWindParameters>& f) {
    f("locked", &RandomWindParameters::isLocked);
    f("minWind", &RandomWindParameters::minWind);
    f("maxWind", &RandomWindParameters::maxWind);
}

void RandomWindParameters::setNewWind() {
    constexpr float circle = 360;
    Random& luck = World::current().part<Random>();
    wind.setAngle(luck.between(0.0f, circle), engine::forward);
    wind.setSpeed(luck.between(minWind, maxWind));
}

Wind RandomWindParameters::getWind() {
    // An unlocked wind changes with every call, so a caller that needs one wind for a whole shot
    // must keep the result. A locked one stays as drawn at construction or after reading.
    if (!isLocked) setNewWind();
    return wind;
}

std::string RandomWindParameters::ToString() const {
    return formatted("(random wind=%.2f..%.2f (%s)", minWind, maxWind, isLocked ? "locked" : "unlocked");
}

std::shared_ptr<WindParameters> WindParameters::read(const Json& json) {
    static const KindsByMembers<WindParameters> kinds(
        "wind", {kindOf<WindParameters, FixedWindParameters>(), kindOf<WindParameters, RandomWindParameters>()});
    const auto wind = kinds.read(json);
    // A calm wind has the same members as a fixed one and is read as such. Comparing the written
    // forms restores the type, and also turns a fixed wind with default values into
    // `NoWindParameters`.
    const bool isCalm = wind->written() == NoWindParameters().written();
    return isCalm ? std::make_shared<NoWindParameters>() : wind;
}

CourseTestInfo::CourseTestInfo(std::string course, std::string asset, int hole, PinType requestedPinType,
                               DisplayTeeType requestedTeeType, int par, std::shared_ptr<WindParameters> windParameters,
                               bool isLocked)
    : ILockableTest{isLocked},
      course(std::move(course)),
      asset(std::move(asset)),
      hole(hole),
      par(par),
      requestedPinType(requestedPinType),
      requestedTeeType(requestedTeeType),
      windParameters(std::move(windParameters)) {
    // Needed for a locked test too, since `handleInit` will never choose a pin or tee for it.
    setNewPinType();
    setNewTeeType();
}

void CourseTestInfo::describe(Fields<CourseTestInfo>& f) {
    f("course", &CourseTestInfo::course);
    f("asset", &CourseTestInfo::asset);
    f("hole", &CourseTestInfo::hole);
    f("pinType", &CourseTestInfo::requestedPinType);
    f("teeType", &CourseTestInfo::requestedTeeType);
    f("par", &CourseTestInfo::par);
    f.property("windParameters", &CourseTestInfo::writtenWind, &CourseTestInfo::readWind);
    f("isLocked", &CourseTestInfo::isLocked);
}

std::optional<Json> CourseTestInfo::writtenWind() const {
    return windParameters ? std::optional(windParameters->written()) : std::nullopt;
}

void CourseTestInfo::setNewPinType() {
    currentPin = requestedPinType;
    // The upper bound is left out, so `random` itself is never drawn. This relies on `random`
    // standing behind all real pins in the enum.
    if (requestedPinType == PinType::random)
        currentPin = PinType(World::current().part<Random>().between(0, int(PinType::random)));
}

void CourseTestInfo::setNewTeeType() { currentTee = GameTestCreator::convertTeeType(requestedTeeType); }

void CourseTestInfo::handleInit() {
    if (!isLocked) setNewPinType(), setNewTeeType();
}

std::string CourseTestInfo::ToString() const {
    return "(CourseTestInfo:" + course + ",hole=" + std::to_string(hole) + ",pin=" + std::string(enumText(currentPin)) +
           ",tee=" + std::string(enumText(currentTee)) + ",par=" + std::to_string(par) +
           ")(wind=" + (windParameters ? windParameters->ToString() : "") + ")";
}

}
