#pragma once
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "models/Pins.h"
#include "ui/modals/NotificationController.h"
#include "ui/modals/WaitingNotices.h"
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

// Tells what the player's pins have brought.
class PinNotices : public WaitingNotices<PinNotices, PinPropConclusionLoadData> {
public:
    static constexpr auto& window = pinPropConclusionNotificationModal;
    void created() override;
};

}
