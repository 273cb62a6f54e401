/*
 * Lets a swing be set with numeric inputs in place of a gesture. DebugAimSwingState pairs the
 * usual aiming state with DebugSwingState, which differs from SwingState in the interface it
 * makes. On entering a state, DebugSwingUI fills its inputs from the launcher, and from then on
 * passes each change of an input back to it.
 */
#include "debug/swing/DebugSwingState.h"

#include "engine/text/PlainText.h"
#include "play/states/AimState.h"

namespace Game {

static const ComponentClass<DebugSwingUI> debugSwingUIClass("DebugSwingUI");

static constexpr float minAccuracyDeadZone = 0.02f, maxAccuracyDeadZone = 0.24f;

void DebugSwingUI::describe(Fields<DebugSwingUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("powerInput", &DebugSwingUI::powerInput);
    f("accuracyInput", &DebugSwingUI::accuracyInput);
    f("drawFadeInput", &DebugSwingUI::drawFadeInput);
    f("infoField", &DebugSwingUI::infoField);
    f.method("handleShootButton", &DebugSwingUI::handleShootButton);
    f.method("handleAimButton", &DebugSwingUI::handleAimButton);
}

void DebugSwingUI::afterLoad() {
    // Sets the limits before subscribing, so that a value moved by the new limits is not reported
    // as a tester's change. Power starts at 0, the two others at -1, and each ends at 1.
    const auto prepare = [this](SliderWithInput& input, float least, void (DebugSwingUI::*handle)(float)) {
        input.setMinValue(least);
        input.setMaxValue(1);
        input.onValueChanged().subscribe(this, [this, handle](float value) { (this->*handle)(value); });
    };
    prepare(*powerInput, 0, &DebugSwingUI::handlePowerChange);
    prepare(*accuracyInput, -1, &DebugSwingUI::handleAccuracyChange);
    prepare(*drawFadeInput, -1, &DebugSwingUI::handleDrawFadeChange);
    BaseGameStateUI::afterLoad();
}

// The state may be an aimer, a launcher, both or neither; a failed cast gives null, and the
// handlers that need that pointer then do nothing.
void DebugSwingUI::onEnterState() {
    aimer = dynamic_cast<IAimer*>(gameState.get());
    launcher = nullptr;  // setting the inputs must not change the swing
    if (auto* entered = dynamic_cast<IBallLauncher*>(gameState.get())) {
        powerInput->setValue(entered->getInitialPower());
        accuracyInput->setValue(entered->getInitialAccuracy());
        drawFadeInput->setValue(entered->getInitialCurl());
        // The power is a fraction: 0.75 is shown as 75%, without decimals.
        setInfoText(formatted("Aimed with %.0f%% of the club's power", double(entered->getInitialPower() * 100)));
        // Connected last, once the inputs hold the launcher's own values.
        launcher = entered;
    }
}

void DebugSwingUI::show(const ViewPromise& showPromise, bool reverseAnimation) {
    // The sequence has no steps, so the base class's show follows without an animation before it.
    // The promise is copied into the callback.
    Sequence().onComplete(
        this, [this, showPromise, reverseAnimation] { BaseGameStateUI::show(showPromise, reverseAnimation); });
}

void DebugSwingUI::handlePowerChange(float power) {
    if (launcher) launcher->handlePowerChange(power);
}
void DebugSwingUI::handleAccuracyChange(float accuracy) {
    // The limits of the dead zone go along with each change, as the launcher takes them together
    // with the accuracy.
    if (launcher) launcher->handleAccuracyChange(accuracy, minAccuracyDeadZone, maxAccuracyDeadZone);
}
void DebugSwingUI::handleDrawFadeChange(float curl) {
    if (launcher) launcher->handleCurlChange(curl);
}
void DebugSwingUI::handleShootButton() {
    if (launcher) launcher->launchBall(powerInput->value(), accuracyInput->value(), 0);
}
void DebugSwingUI::handleAimButton() {
    if (aimer) aimer->gotoAim();
}

static const ComponentClass<DebugSwingState> debugSwingStateClass("DebugSwingState");
static const ComponentClass<DebugAimSwingState> debugAimSwingStateClass("DebugAimSwingState");

void DebugSwingState::makeInterface(Node& container) { makeUI<DebugSwingUI>("DebugSwingUI", &container); }

// Both states are built from the same data; just the one for the swing is exchanged.
void DebugAimSwingState::createGameStates(AimSwingSubStateLoadData& data) {
    aimState = createSubState<AimState>(data);
    swingState = createSubState<DebugSwingState>(data);
}

}
