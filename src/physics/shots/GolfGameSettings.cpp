/*
 * Receives the physics tuning with the global game data and keeps it both raw and as lookup
 * tables, replaced together.
 */
#include "physics/shots/GolfGameSettings.h"

#include "core/events/EventHub.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

static const ComponentClass<GolfGameSettings> golfGameSettings("GolfGameSettings");

// The tables are built first: if they throw for a type that comes twice, the old tuning and its
// tables both stay. Null clears both.
void GolfGameSettings::setPhysicsTuningData(std::shared_ptr<const PhysicsTuningData> data) {
    tables = data ? std::make_shared<PhysicsTuning>(*data) : nullptr;
    tuning = std::move(data);
}

Routine GolfGameSettings::startupInitializer() {
    // Subscribes before waiting, because it is this handler that brings the tuning the wait below
    // looks for.
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { handleGlobalGameDataUpdatedEvent(event); });
    co_await until([this] { return tuning != nullptr; });
}

// An event without tuning leaves the present one in use.
void GolfGameSettings::handleGlobalGameDataUpdatedEvent(const GlobalGameDataEvent& event) {
    auto& data = event.globalGameData;  // none before the first login
    if (data && data->physicsTuningsData) setPhysicsTuningData(data->physicsTuningsData);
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
