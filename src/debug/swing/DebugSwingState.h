#pragma once
#include "engine/interface/Button.h"
#include "play/input/ShotInputApis.h"
#include "play/states/AimSwingState.h"
#include "play/states/SwingState.h"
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

// Says whether swings in the next practice round are entered as numbers. It is a part of the world, and testers switch
// it.
struct DebugSwing {
    bool isWanted = false;
};

// A swing that is entered in DebugSwingUI instead of pulling the ball.
class DebugSwingState final : public SwingState {
protected:
    void makeInterface(Node& container) override;
};

class DebugAimSwingState final : public AimSwingState {
protected:
    void createGameStates(AimSwingSubStateLoadData& data) override;
};

}
