#pragma once
#include "features/equipment/mastery/PinPropConclusionLoadData.h"
#include "ui/modals/WaitingNotices.h"

namespace Game {

// Tells what the player's pins have brought.
class PinNotices : public WaitingNotices<PinNotices, PinPropConclusionLoadData> {
public:
    static constexpr auto& window = pinPropConclusionNotificationModal;
    void created() override;
};

}
