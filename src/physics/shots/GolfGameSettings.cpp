#include "physics/shots/GolfGameSettings.h"

namespace Game {

namespace {

const ComponentClass<GolfGameSettings> golfGameSettings("GolfGameSettings");

}

void GolfGameSettings::setPhysicsTuningData(std::shared_ptr<const PhysicsTuningData> data) {
    tables = data ? std::make_shared<PhysicsTuning>(*data) : nullptr;
    tuning = std::move(data);
}

std::string GolfGameSettings::getCurrentCourseHoleInfoString() {
    if (!instance()) return {};
    auto& settings = *instance();
    auto& course = settings.currentCourseAssetName;
    return "[" + (course.empty() ? "<null-course>" : course) + "-h" + std::to_string(settings.currentHoleNumber) +
           "-par" + std::to_string(settings.currentHolePar) + "-t" + std::to_string(settings.startingTee) + "-pin" +
           std::to_string(settings.startingPin) + "]";
}

}
