#pragma once
#include "features/equipment/CourseMasteryEvents.h"
#include "features/equipment/PropPinResult.h"
#include "models/Pins.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/Window.h"

namespace Game {

// What a prop pin has brought, or that mastery pins were used.
struct PinPropConclusionLoadData : NotificationLoadData {
    std::shared_ptr<PropPinProgressionItem> propPin;
    PropPinResult completeData;
    std::optional<MasteryPinConsumeNotificationEntry> masteryPinConsumed;  // instead of a prop pin
};
inline constexpr Window<PinPropConclusionLoadData> pinPropConclusionNotificationModal{
    "Blueprints/Screens/PinsMastery/CourseMasteryNotificiationModal", LayerType::Notification};

}
