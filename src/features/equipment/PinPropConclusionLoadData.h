#pragma once
#include "engine/async/Promise.h"
#include "features/equipment/CourseMasteryEvents.h"
#include "features/equipment/PropPinResult.h"
#include "models/Pins.h"

namespace Game {

using namespace engine;

// What the notice at BlueprintPaths::PinPropConclusionNotificationModal opens with: what a prop pin has brought, or
// that mastery pins were used.
struct PinPropConclusionLoadData {
    std::shared_ptr<PropPinProgressionItem> propPin;
    PropPinResult completeData;
    std::optional<MasteryPinConsumeNotificationEntry> masteryPinConsumed;  // instead of a prop pin
    std::optional<Promise<>> dismissPromise;                               // resolves when it has closed
};

}
