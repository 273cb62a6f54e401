#pragma once
#include "features/equipment/pins/PinSelectController.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// The bag's page of pins: the player's mastery pin, the places on the bag, and the player's pins.
class BagInventoryPinController : public UIView {
public:
    // Where the pins are for: prop pins that pay nothing there are left out.
    PinSelectController::GameModeRequired gameMode{};

    void onMasteryPinButton();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BagInventoryPinController>& f);

private:
    void showMasteryPin();

    Ref<PinSelectController> pinSelectController;
    Ref<WebImage> masteryPinImage, masteryPinBackground;
    Ref<RadialProgressBar> masteryProgressBar;
    Ref<Label> masteryProgressBarLabel;
    Ref<Node> masteryPinGrowl;  // there is something new, or to claim
};

}
