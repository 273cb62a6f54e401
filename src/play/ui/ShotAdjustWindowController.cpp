#include "play/ui/ShotAdjustWindowController.h"

#include "play/modes/GameModeManager.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameStateManager.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<ShotAdjustWindowController> shotAdjustWindowControllerClass("ShotAdjustWindowController");

void ShotAdjustWindowController::describe(Fields<ShotAdjustWindowController>& f) {
    f.inherit<UIView>();
    f("ballSpinAdjustController", &ShotAdjustWindowController::ballSpinAdjustController);
    f.method("close", &ShotAdjustWindowController::close);
}

void ShotAdjustWindowController::created() {
    UIView::created();
    input = node().getOrAdd<InputDrag>();
    input->blockingUI = false;
    input->conditionsDelegate = [this] { return isShowing && !input->hasBegunOn(node()); };
    input->onDragBeginEvent.subscribe(this, [this] {
        if (isShowing) hide(false);
    });
}

void ShotAdjustWindowController::show(bool) {
    if (isShowing) return;
    eventBus().Publish(BallAdjustBeginEvent());
    UISounds::playSfx("GP_ShotShapingOpen");
    if (GameModeManager::isReplayGameMode()) replayLock = InputLock("LOAD_AIM_SWING_REPLAY_LOCK", false);
    beginShow();
    slide(true);
    tellState(true);
}

void ShotAdjustWindowController::hide(bool) {
    if (!isShowing) return;
    eventBus().Publish(BallAdjustEndEvent());
    UISounds::playSfx("GP_ShotShapingClose");
    replayLock.release();
    beginHide();
    slide(false);
    tellState(false);
}

void ShotAdjustWindowController::slide(bool isIn) {
    constexpr float way = 64;  // units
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
    if (auto* state = states ? dynamic_cast<AimSwingState*>(states->getCurrentState()) : nullptr)
        state->onTogglingBallAdjustWindow(isOpen);
}

}
