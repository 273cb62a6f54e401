/*
 * Runs the window in which spin, ball and pin are chosen, and the button, strike mark and status
 * line around it. Page changes in the window go through turnTo(), while show() and hide() publish
 * events, slide the window and tell the AimSwingState. The outer interface binds the spin page to
 * state and golfer on entry and releases it on exit. In between, its update() decides each frame
 * whether the button may be seen, and closes the window when the player is not free to use it.
 */
#include "play/ui/AimSwingStateUI.h"

#include "core/events/Hear.h"
#include "engine/blueprint/States.h"
#include "engine/interface/LayoutGroup.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/progression/GolfFTUEManager.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/GearInPlay.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameState.h"
#include "play/ui/TutorialBox.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UILayer.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<ShotAdjustWindowController> shotAdjustWindowControllerClass("ShotAdjustWindowController");
static const ComponentClass<AimSwingStateUI> aimSwingStateUIClass("AimSwingStateUI");

void ShotAdjustWindowController::describe(Fields<ShotAdjustWindowController>& f) {
    using C = ShotAdjustWindowController;
    f.inherit<UIView>();
    f("tabs", &C::tabs), f("changeBallButton", &C::changeBallButton), f("settledNote", &C::settledNote);
    f("ballSpinAdjustController", &C::ballSpinAdjustController);
    f("ballChangeController", &C::ballChangeController), f("pinChangeController", &C::pinChangeController);
    f.event("onSpinAdjust", &C::onSpinAdjust), f.event("onBallChange", &C::onBallChange);
    f.event("onPinChange", &C::onPinChange);
    f.method("close", &C::close);
}

void ShotAdjustWindowController::created() {
    UIView::created();
    input = node().getOrAdd<InputDrag>();
    input->blockingUI = false;
    input->conditionsDelegate = [this] { return pressCloses(); };
    input->onDragBeginEvent.subscribe(this, [this] {
        if (isShowing) hide(false);
    });
    tabs->onSelected.subscribe(this, [this](int index) {
        // The index is taken as the view itself, and turnTo() selects by the same number, so the
        // tabs must stand in the order of AimSwingStateView.
        switch (AimSwingStateView(index)) {
            case AimSwingStateView::spinAdjust: return onBallSpinButton();
            case AimSwingStateView::ballChange: return onBallChangeButton();
            case AimSwingStateView::pinChange: return onPinChangeButton();
        }
    });
}

void ShotAdjustWindowController::afterLoad() {
    UIView::afterLoad();
    onBallSpinButton();
    auto* mode = GolfGameModeBaseDriver::running();
    // Without gear to choose, the tabs and the arrows beside the ball go and only the spin page is
    // left. A replay counts as a choice, but without a running mode the answer is false even
    // there.
    const bool canChooseGear = mode && (mode->gear().isPlayersOwn() || GameModeManager::isReplayGameMode());
    tabs->node().setActive(canChooseGear);
    ballSpinAdjustController->setPrevNextActive(canChooseGear);
    if (canChooseGear) followGear();
}

// Once the ball is settled, the tab of the balls cannot be opened, and a line says why.
void ShotAdjustWindowController::followGear() {
    const bool isReplay = GameModeManager::isReplayGameMode();
    ballChangeController->setIsReplay(isReplay);
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        // The lock can be undone: an event that is not locked in clears the state, hides the line
        // and brings the arrows back.
        setState(changeBallButton->node(), event.lockedIn ? "locked" : "");
        settledNote->setActive(event.lockedIn);
        ballSpinAdjustController->setPrevNextActive(!event.lockedIn);
        // Does not ask for lockedIn, so any selection made while the page of the balls is open
        // leads back to the spin page.
        if (currentView == AimSwingStateView::ballChange && isShowing) onBallSpinButton();
    });
}

// --- its pages

void ShotAdjustWindowController::turnTo(AimSwingStateView view) {
    // Set before the tabs are told, so that whoever hears of the selection already reads the new
    // page.
    currentView = view;
    tabs->select(int(view));
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->previewBall("");
}

void ShotAdjustWindowController::onBallSpinButton() {
    turnTo(AimSwingStateView::spinAdjust);
    onSpinAdjust();
}

void ShotAdjustWindowController::onBallChangeButton() {
    eventBus().Publish(BallChangeBeginEvent());
    turnTo(AimSwingStateView::ballChange);
    onBallChange();
    ballChangeController->showController();
}

void ShotAdjustWindowController::onPinChangeButton() {
    eventBus().Publish(PinChangeBeginEvent());
    turnTo(AimSwingStateView::pinChange);
    onPinChange();
    pinChangeController->showController();
}

// --- comes and goes

// A press closes the window unless it is on the window itself, or on something above it. That is decided when the
// finger comes down: a popup that it touched may be gone a frame later.
bool ShotAdjustWindowController::pressCloses() {
    const auto frame = world().time.frame;
    // Calls in successive frames count as one press. If the last call was in frame 40, frame 100
    // decides anew; in 101 the last was 100, and the answer is kept. This works only if the
    // condition is asked in each frame of a press.
    if (std::exchange(lastPressFrame, frame) != frame - 1) {
        const auto* layer = node().findAbove<UILayer>();
        // Covered means that the finger is over some interface but did not come down on the layer
        // that holds this window. Without a layer nothing counts as covering it.
        const bool isCovered = layer && input->isOverUI() && !input->hasBegunOn(layer->node());
        isPressOutside = !isCovered && !input->hasBegunOn(node());
    }
    return isShowing && isPressOutside;
}

void ShotAdjustWindowController::show(bool) {
    if (isShowing) return;
    eventBus().Publish(BallAdjustBeginEvent());
    UISounds::playSfx("GP_ShotShapingOpen");
    // Taken in a replay only, and held until hide() releases it.
    if (GameModeManager::isReplayGameMode()) replayLock = InputLock("LOAD_AIM_SWING_REPLAY_LOCK", false);
    // Opens on the spin page, whichever page was left last.
    onBallSpinButton();
    beginShow();
    slide(true);
    tellState(true);
}

void ShotAdjustWindowController::hide(bool) {
    if (!isShowing) return;
    eventBus().Publish(BallAdjustEndEvent());
    UISounds::playSfx("GP_ShotShapingClose");
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->previewBall("");
    replayLock.release();
    beginHide();
    slide(false);
    tellState(false);
}

void ShotAdjustWindowController::slide(bool isIn) {
    constexpr float way = 64;  // units
    sliding.kill();
    // Starts from the present share, so a window closed halfway does not jump: at 0.5 it stands 32
    // units below its place and goes on to 64.
    sliding = tween(this, shown, isIn ? 1.0f : 0.0f, isIn ? Seconds(0.22) : Seconds(0.16), [this](float share) {
        shown = share;
        setAlpha(share);
        Element::on(node()).setNudge({0, -way * (1 - share)});
    });
    sliding.ease(isIn ? Ease::outCubic : Ease::inCubic).onRealTime();
}

void ShotAdjustWindowController::tellState(bool isOpen) const {
    const auto* states = GameStateManager::instance();
    // In any other state the window still opens and closes, but nobody is told.
    if (auto* state = states ? dynamic_cast<AimSwingState*>(states->getCurrentState()) : nullptr)
        state->onTogglingBallAdjustWindow(isOpen);
}

// --- around the window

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
    // Read once per entry, so a lesson learned meanwhile brings the button only at the next entry.
    knowsBag = GolfFTUEManager::knowsAll();  // one lesson after the other
    auto* state = dynamic_cast<AimSwingState*>(gameState.get());
    if (!state || !state->getGolfer()) return;
    // Set before enter(), so the handler is in place when the page is given its golfer and spin.
    ballAdjustWindowView->ballSpinAdjustController->bounceSpinHandler = state;
    ballAdjustWindowView->ballSpinAdjustController->enter(*state->getGolfer(), spin);
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (event.inventoryBall)
            (void)GolfUIUtil::loadBallImageSetDefaultOnFail(event.inventoryBall->ballId, ballAdjustImage.get());
    });
}

void AimSwingStateUI::onExitState() {
    ballAdjustWindowView->ballSpinAdjustController->exit();
    // Each entry listens anew, so the old listener is dropped here. The hub is touched only while
    // it still exists.
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
}

void AimSwingStateUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    handleBallAdjustPress(false);
    showButton(false);
    BaseGameStateUI::hide(hidePromise, reverseAnimation);
}

void AimSwingStateUI::handleBallAdjustPress(bool doShow) {
    // Nothing happens if the window is already as wanted, which lets update() call this in each
    // frame.
    if (doShow == ballAdjustWindowView->isShowing) return;
    if (doShow)
        ballAdjustWindowView->show(false);
    else
        ballAdjustWindowView->hide(false);
}

// The card also stays while the camera goes down to the ball. During the swing, the rule has its place at first.
void AimSwingStateUI::update() {
    const auto* state = dynamic_cast<AimSwingState*>(gameState.get());
    // During SWING the player is free only once the swing gesture is learned. Until then the
    // button is hidden and an open window is closed.
    const bool isFree = isShowing && state && !isPulling &&
                        (state->getAimSwingSubState() != AimSwingSubState::SWING || isLearned(Gesture::Swing));
    showButton(isFree && knowsBag && !ballAdjustWindowView->isShowing);
    if (!isFree) return handleBallAdjustPress(false);
    constexpr float rim = 0.4f;  // of the picture's width, from its middle
    const Vec2 place = ballAdjustWindowView->ballSpinAdjustController->strikePlace();
    // A place of (1, 0) on a picture 100 units wide puts the mark 40 units right of the middle,
    // which is 10 short of the edge.
    strikeMark->setAnchoredPosition(place * strikeMark->parent()->extent() * rim);
}

void AimSwingStateUI::showButton(bool isShown) {
    constexpr Seconds fadeTime{0.18};
    // Called every frame, so a fade starts only on a change; otherwise it would begin again each
    // time.
    if (std::exchange(isButtonShown, isShown) == isShown) return;
    // Switched at once and not after the fade, so a button that is fading out takes no more
    // presses.
    buttonUIRect->blocksRaycasts = buttonUIRect->interactable = isShown;
    buttonUIRect->fadeTo(isShown ? 1 : 0, fadeTime);
}

void AimSwingStateUI::showAimSwingStateStatusMessage(const std::string& message) {
    constexpr Seconds fadeTime{0.2}, stays{1.5};
    constexpr float widest = 430, longerLine = 0.65f;  // units beside what ball and pins add; for a text in two lines
    statusLabelText->setText(message);
    const float width = statusLabelText->preferredWidth();
    // A text 600 units wide gets 390 and breaks into two lines, with some room for an uneven
    // break. One of 400 gets -1 and keeps its natural width.
    statusLabelText->node().getOrAdd<LayoutElement>().setPreferredWidth(width > widest ? width * longerLine : -1);
    statusPanel->fadeTo(1, fadeTime);
    // Without this, the timer of an earlier message would fade out the new one. A message that
    // follows after 1 s stays until 2.5 s, not 1.5 s.
    status.kill();
    status = callLater(this, stays, [this, fadeTime] { statusPanel->fadeTo(0, fadeTime); });
    status.onRealTime();
}

}
