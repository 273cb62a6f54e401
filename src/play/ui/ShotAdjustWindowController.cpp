/*
 * Runs a window with pages for spin, ball and pin. A tab leads to one of the button methods, which
 * turns the page through turnTo and then fires the blueprint's event for it. show and hide do
 * nothing if the window is already in that state; otherwise they publish an event, play a sound,
 * slide the window and tell the AimSwingState. All pages share currentView, and each opening
 * starts with the spin page.
 */
#include "play/ui/ShotAdjustWindowController.h"

#include "core/events/Hear.h"
#include "engine/blueprint/States.h"
#include "features/equipment/GearChangeEvents.h"
#include "play/modes/GearEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameState.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UILayer.h"

namespace Game {

static const ComponentClass<ShotAdjustWindowController> shotAdjustWindowControllerClass("ShotAdjustWindowController");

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
    // The delegate has to be asked in every frame of a press, because pressCloses recognises a new
    // press by a gap in the frames.
    input->conditionsDelegate = [this] { return pressCloses(); };
    input->onDragBeginEvent.subscribe(this, [this] {
        if (isShowing) hide(false);
    });
    // The index of a tab is cast straight to AimSwingStateView, so the order of the tabs in the
    // blueprint must match the values of that enum.
    tabs->onSelected.subscribe(this, [this](int index) {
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
    // Gear can be chosen if it is the player's own, or in a replay. Otherwise the tabs are hidden,
    // which leaves the spin page alone, and the event about the ball is not heard at all.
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
        setState(changeBallButton->node(), event.lockedIn ? "locked" : "");
        settledNote->setActive(event.lockedIn);
        ballSpinAdjustController->setPrevNextActive(!event.lockedIn);
        // Any such event, locked in or not, takes the player from an open ball page back to the
        // spin page. While the window is hidden the page is left alone.
        if (currentView == AimSwingStateView::ballChange && isShowing) onBallSpinButton();
    });
}

// --- its pages

void ShotAdjustWindowController::turnTo(AimSwingStateView view) {
    currentView = view;
    tabs->select(int(view));
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->previewBall("");
}

void ShotAdjustWindowController::onBallSpinButton() {
    turnTo(AimSwingStateView::spinAdjust);
    onSpinAdjust();
}

void ShotAdjustWindowController::onBallChangeButton() {
    // The event goes out before the page turns, and the controller is shown only after the
    // blueprint has had its own event. The pin page keeps the same order.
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
    // A call without one in the frame before counts as a new press, and only then is the outcome
    // decided. With calls in frames 10, 11 and 12, frame 10 decides and the other two reuse
    // isPressOutside.
    if (std::exchange(lastPressFrame, frame) != frame - 1) {
        const auto* layer = node().findAbove<UILayer>();
        // The press is covered if it is over some interface but did not begin within this window's
        // layer.
        const bool isCovered = layer && input->isOverUI() && !input->hasBegunOn(layer->node());
        isPressOutside = !isCovered && !input->hasBegunOn(node());
    }
    return isShowing && isPressOutside;
}

void ShotAdjustWindowController::show(bool) {
    if (isShowing) return;
    eventBus().Publish(BallAdjustBeginEvent());
    UISounds::playSfx("GP_ShotShapingOpen");
    if (GameModeManager::isReplayGameMode()) replayLock = InputLock("LOAD_AIM_SWING_REPLAY_LOCK", false);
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

// Starts from the share reached so far, so a window closed halfway in turns back without a jump.
// At a share of 0.5 it is half transparent and 32 units below its place.
void ShotAdjustWindowController::slide(bool isIn) {
    constexpr float way = 64;  // units
    // Two slides at once would both write shown, the alpha and the nudge.
    sliding.kill();
    sliding = tween(this, shown, isIn ? 1.0f : 0.0f, isIn ? Seconds(0.22) : Seconds(0.16), [this](float share) {
        shown = share;
        setAlpha(share);
        Element::on(node()).setNudge({0, -way * (1 - share)});
    });
    sliding.ease(isIn ? Ease::outCubic : Ease::inCubic).onRealTime();
}

void ShotAdjustWindowController::tellState(bool isOpen) const {
    const auto* states = GameStateManager::instance();
    // Without a state manager, or in any other state, nobody is told.
    if (auto* state = states ? dynamic_cast<AimSwingState*>(states->getCurrentState()) : nullptr)
        state->onTogglingBallAdjustWindow(isOpen);
}

}
