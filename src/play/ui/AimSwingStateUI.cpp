#include "play/ui/AimSwingStateUI.h"

#include "core/events/Hear.h"
#include "engine/interface/LayoutGroup.h"
#include "features/progression/GolfFTUEManager.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/GearEvents.h"
#include "play/states/AimSwingState.h"
#include "play/ui/TutorialBox.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<AimSwingStateUI> aimSwingStateUIClass("AimSwingStateUI");

void AimSwingStateUI::describe(Fields<AimSwingStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("statusLabelText", &AimSwingStateUI::statusLabelText);
    f("statusPanel", &AimSwingStateUI::statusPanel);
    f("buttonUIRect", &AimSwingStateUI::buttonUIRect);
    f("ballAdjustButton", &AimSwingStateUI::ballAdjustButton);
    f("ballAdjustImage", &AimSwingStateUI::ballAdjustImage);
    f("strikeMark", &AimSwingStateUI::strikeMark);
    f("ballAdjustWindowView", &AimSwingStateUI::ballAdjustWindowView);
    f.method("onBallAdjustButtonPress", &AimSwingStateUI::onBallAdjustButtonPress);
}

void AimSwingStateUI::created() {
    BaseGameStateUI::created();
    if (GameModeManager::isReplayGameMode()) ballAdjustButton->node().setActive(false);
}

void AimSwingStateUI::onEnterState() {
    // The window covers the flag.
    node().setSiblingIndex(node().parent() ? node().parent()->children().size() - 1 : 0);
    isPulling = false;
    knowsBag = GolfFTUEManager::knowsAll();  // one lesson after the other
    auto* state = dynamic_cast<AimSwingState*>(gameState.get());
    if (!state || !state->getGolfer()) return;
    ballAdjustWindowView->ballSpinAdjustController->bounceSpinHandler = state;
    ballAdjustWindowView->ballSpinAdjustController->enter(*state->getGolfer(), spin);
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (event.inventoryBall)
            (void)GolfUIUtil::loadBallImageSetDefaultOnFail(event.inventoryBall->ballId, ballAdjustImage.get());
    });
}

void AimSwingStateUI::onExitState() {
    ballAdjustWindowView->ballSpinAdjustController->exit();
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
}

void AimSwingStateUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    handleBallAdjustPress(false);
    showButton(false);
    BaseGameStateUI::hide(hidePromise, reverseAnimation);
}

void AimSwingStateUI::handleBallAdjustPress(bool doShow) {
    if (doShow == ballAdjustWindowView->isShowing) return;
    if (doShow)
        ballAdjustWindowView->show(false);
    else
        ballAdjustWindowView->hide(false);
}

// The card also stays while the camera goes down to the ball. During the swing, the rule has its place at first.
void AimSwingStateUI::update() {
    const auto* state = dynamic_cast<AimSwingState*>(gameState.get());
    const bool isFree = isShowing && state && !isPulling &&
                        (state->getAimSwingSubState() != AimSwingSubState::SWING || isLearned(Gesture::Swing));
    showButton(isFree && knowsBag && !ballAdjustWindowView->isShowing);
    if (!isFree) return handleBallAdjustPress(false);
    constexpr float rim = 0.4f;  // of the picture's width, from its middle
    const Vec2 place = ballAdjustWindowView->ballSpinAdjustController->strikePlace();
    strikeMark->setAnchoredPosition(place * strikeMark->parent()->extent() * rim);
}

void AimSwingStateUI::showButton(bool isShown) {
    constexpr Seconds fadeTime{0.18};
    if (std::exchange(isButtonShown, isShown) == isShown) return;
    buttonUIRect->blocksRaycasts = buttonUIRect->interactable = isShown;
    buttonUIRect->fadeTo(isShown ? 1 : 0, fadeTime);
}

void AimSwingStateUI::showAimSwingStateStatusMessage(const std::string& message) {
    constexpr Seconds fadeTime{0.2}, stays{1.5};
    constexpr float widest = 860, longerLine = 0.6f;  // units; for a text that takes two lines
    statusLabelText->setText(message);
    const float width = statusLabelText->preferredWidth();
    statusLabelText->node().getOrAdd<LayoutElement>().setPreferredWidth(width > widest ? width * longerLine : -1);
    statusPanel->fadeTo(1, fadeTime);
    status.kill();
    status = callLater(this, stays, [this, fadeTime] { statusPanel->fadeTo(0, fadeTime); });
    status.onRealTime();
}

}
