/*
 * Draws the random winds of tests and builds a test's wind from JSON, where the members alone
 * decide the kind.
 */
#include "debug/golfer/WindParameters.h"

#include "debug/golfer/KindsByMembers.h"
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
    // A locked wind keeps the draw made on construction or in afterRead, so repeated calls agree.
    // An unlocked one draws again, even on the first call.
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
    // NoWindParameters adds no members and is written just like a fixed wind, so a calm wind can
    // only be told by comparing its JSON with that of a default one.
    const bool isCalm = wind->written() == NoWindParameters().written();
    return isCalm ? std::make_shared<NoWindParameters>() : wind;
}

}
