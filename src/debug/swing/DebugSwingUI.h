#pragma once
#include "engine/interface/Button.h"
#include "play/input/ShotInputApis.h"
#include "play/ui/BaseGameStateUI.h"
#include "ui/widgets/SliderWithInput.h"

namespace Game {

// Lets a tester enter a swing as numbers: power from 0 to 1, accuracy and curl from -1 to 1. The launcher of the
// entered state takes the same values.
class DebugSwingUI final : public BaseGameStateUI {
public:
    void setInfoText(const std::string& info) { infoField->setText(info); }

    void handlePowerChange(float power);
    void handleAccuracyChange(float accuracy);
    void handleDrawFadeChange(float curl);
    void handleShootButton();
    void handleAimButton();

    using BaseGameStateUI::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void afterLoad() override;
    static void describe(Fields<DebugSwingUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override {}

private:
    Ref<SliderWithInput> powerInput, accuracyInput, drawFadeInput;
    Ref<Label> infoField;
    IBallLauncher* launcher = nullptr;  // the entered state, while it exists
    IAimer* aimer = nullptr;
};

}
