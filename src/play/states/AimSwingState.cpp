/*
 * Leads a full shot from the aim to the swing, each a sub-state on the same node.
 * subStateTransitionMgr drives the change: exitState leaves the old half and resolves a promise,
 * for the swing only when the camera has arrived, and enterState then starts the new half. In
 * between there is no current sub-state. launchBall and gotoAim both end the whole state with the
 * done event, and goBackToAimRequested tells them apart. Interfaces and other listeners follow
 * through two lists of subscribers.
 */
#include "play/states/AimSwingState.h"

#include "camera/sequences/SwingCameraSequence.h"
#include "core/AnalyticsServiceApi.h"
#include "play/states/AimState.h"
#include "play/states/SwingState.h"
#include "play/ui/AimSwingStateUI.h"

namespace Game {

static const ComponentClass<AimSwingState> aimSwingStateClass("AimSwingState");

// Degrees by which full spin turns a bounce.
static constexpr float mostTopSpin = 9.8f, mostBackSpin = 10.5f, mostSideSpin = 8;

std::string AimSwingState::text() const {
    return GolfGameState::text() + "::" + (currentSubState ? currentSubState->text() : "<null>");
}

void AimSwingState::load() {
    // An entry point that the mode wants has to be set after loading, or it is lost here.
    defaultState = AimSwingSubState::AIM;
    aimingSwingStateUI = makeUI<AimSwingStateUI>("AimSwingStateUI");
    loadData.golferContainer = dynamic_cast<IContainsGolfer*>(objectData.get());
    loadData.uiContainer = ownerNode();
    loadData.aimSwingState = this;
    // Comes last, because the sub-states are set up inside this call and get loadData as it is
    // then.
    createGameStates(loadData);
}

void AimSwingState::createGameStates(AimSwingSubStateLoadData& data) {
    aimState = createSubState<AimState>(data);
    swingState = createSubState<SwingState>(data);
}

void AimSwingState::setGolfer(Golfer& newGolfer) {
    GolfGameState::setGolfer(newGolfer);
    // The sub-states are made in load, so a golfer that is set earlier finds none here.
    if (aimState) aimState->setGolfer(newGolfer);
    if (swingState) swingState->setGolfer(newGolfer);
}

void AimSwingState::setTutorialMode() {
    if (swingState) swingState->setTutorialMode(true);
}

void AimSwingState::onEnterState() {
    GolfGameState::onEnterState();
    // Read and cleared together, so the spin is kept for just the one entry that follows a wish to
    // aim again.
    const bool isBack = std::exchange(goBackToAimRequested, false);
    // Setting the sub-state runs other code, which may leave this state or even enter it anew. The
    // number of the entry shows whether this call still speaks for the present one.
    const std::uint32_t present = entry();
    subStateTransitionMgr.setState(defaultState);
    if (!isCurrentEntry(present)) return;  // the entry has ended already
    if (aimingSwingStateUI) {
        using Keep = BallSpinAdjustController::Keep;
        aimingSwingStateUI->spin = isBack ? Keep::Spin : Keep::Nothing;
        aimingSwingStateUI->enterState(*this);
    }
    switch (getAimSwingSubState()) {
        case AimSwingSubState::AIM: return eventBus().Publish(GoToAimEvent());
        case AimSwingSubState::SWING: return eventBus().Publish(GoToSwingEvent());
        case AimSwingSubState::NONE: return;  // the camera is on its way
    }
}

void AimSwingState::shutDown(Leaving how) {
    cancelCamera();
    // A change to the swing that is still under way has to end first, or leaving would not count as a change. The swing
    // is not entered any more, since this state is complete.
    if (auto arrived = std::exchange(exitAimStatePromise, {})) arrived->resolve();
    // Goes through exitState, so a half that is still running is left before the base class shuts
    // down.
    subStateTransitionMgr.setState(AimSwingSubState::NONE);
    GolfGameState::shutDown(how);
    AnalyticsUtils::flushAnalytics();  // the ball is on its way: nobody minds a longer frame
}

void AimSwingState::unload() {
    // The halves go before the base class does, and one that was never made is skipped.
    for (GameState* state : {static_cast<GameState*>(aimState.get()), static_cast<GameState*>(swingState.get())}) {
        if (!state) continue;
        state->unload();
        state->destroy();
    }
    GolfGameState::unload();
}

GameState* AimSwingState::subState(AimSwingSubState state) const {
    switch (state) {
        case AimSwingSubState::AIM: return aimState.get();
        case AimSwingSubState::SWING: return swingState.get();
        case AimSwingSubState::NONE: break;
    }
    return nullptr;
}

AimSwingSubState AimSwingState::getAimSwingSubState() const {
    // Null between the halves, so a camera flight reads as NONE although the swing has been asked
    // for.
    if (!currentSubState) return AimSwingSubState::NONE;
    return currentSubState == swingState.get() ? AimSwingSubState::SWING : AimSwingSubState::AIM;
}

void AimSwingState::exitState(AimSwingSubState, AimSwingSubState nextState, Promise<> exitPromise) {
    if (currentSubState) {
        // Has to be read before onExitState, because the aim gives up its camera when it is left.
        // Leaving the swing keeps the value from the last aim.
        if (currentSubState == aimState.get()) aimingCameraInfo = aimState->getAimingCameraInfo();
        currentSubState->onExitState();
        // Cleared so that a later exit, such as the one from shutDown during the flight, does not
        // leave the same half twice.
        currentSubState = nullptr;
    }
    // Holds without a previous half too: an entry that begins with the swing also starts with the
    // camera's flight.
    if (nextState == AimSwingSubState::SWING)
        flyToSwing(exitPromise);
    else
        exitPromise.resolve();
}

void AimSwingState::flyToSwing(const Promise<>& arrived) {
    // Kept as a member so that shutDown can resolve it if the state is left before the camera
    // arrives.
    exitAimStatePromise = arrived;
    auto* sequence = cameraMgr ? cameraMgr->CreateSequence<SwingCameraSequence>("PreSwingCamera") : nullptr;
    if (sequence) {
        sequence->enableQuickTransition = useFadeIn;
        sequence->transitionType = useFadeIn ? CamTransitionType::FADEIN : CamTransitionType::EASE;
    }
    startCamera(sequence, [this] {
        // Whoever comes first takes the promise out, this callback or shutDown, so it is resolved
        // only once.
        if (auto kept = std::exchange(exitAimStatePromise, {})) kept->resolve();
    });
}

void AimSwingState::enterState(AimSwingSubState newState) {
    // NONE has to pass even then, since shutDown uses it to clear the sub-state and to tell
    // subscribers.
    if (isComplete() && newState != AimSwingSubState::NONE) return;  // left while the camera was moving
    // The value is copied into the notice, so AIM followed by SWING is heard as these two, unlike
    // in setSwingSubState.
    aimSwingSubStateChangeSubscribers.notifySubscribers(
        [newState](auto& subscription) { subscription.stateChangeHandler(newState); });
    currentSubState = subState(newState);
    if (currentSubState) currentSubState->onEnterState();
}

void AimSwingState::takeShot() { subStateTransitionMgr.setState(AimSwingSubState::SWING); }

void AimSwingState::gotoAim() {
    // Set before the done event, so that whoever handles the event can already read it.
    goBackToAimRequested = true;
    raiseDoneEvent();
}

void AimSwingState::forceIntoAimState() {
    // Takes the way through the swing's own gotoAim. During the camera's flight there is no
    // current half, and nothing happens.
    if (swingState && currentSubState == swingState.get()) swingState->gotoAim();
}

// Leaves goBackToAimRequested as it is; the entry has cleared it, so the end counts as a shot.
void AimSwingState::launchBall() { raiseDoneEvent(); }

void AimSwingState::onShotStart() {
    setSwingSubState(SwingSubState::SWING_START);
    if (aimingSwingStateUI) aimingSwingStateUI->onShotStart();
}
void AimSwingState::onShotEnd() {
    setSwingSubState(SwingSubState::SWING_END);
    if (aimingSwingStateUI) aimingSwingStateUI->onShotEnd();
}

void AimSwingState::onTogglingBallAdjustWindow(bool isOpen) {
    if (aimState) aimState->onTogglingBallAdjustWindow(isOpen);
}
void AimSwingState::showAimSwingStateStatusMessage(const std::string& message) {
    if (aimingSwingStateUI) aimingSwingStateUI->showAimSwingStateStatusMessage(message);
}

// Subscribers are told the latest value: after two changes in one frame they hear the second one twice.
void AimSwingState::setSwingSubState(SwingSubState state) {
    currentSwingSubState = state;
    // The notice may run after this state is gone, so it holds a Ref and checks it.
    swingSubStateChangeSubscribers.notifySubscribers([self = Ref<AimSwingState>(this)](auto& subscription) {
        if (self) subscription.stateChangeHandler(self->currentSwingSubState);
    });
}

void AimSwingState::registerSubscription(std::shared_ptr<AimSwingSubStateChangeSubscription> subscription) {
    aimSwingSubStateChangeSubscribers.add(subscription);
    // In the state NONE there is nothing to tell, and the handler first runs at the next change.
    if (const AimSwingSubState now = subStateTransitionMgr.currentState; now != AimSwingSubState::NONE)
        aimSwingSubStateChangeSubscribers.notifySubscriber(subscription,
                                                           [now](auto& each) { each.stateChangeHandler(now); });
}
void AimSwingState::unregisterSubscription(const std::shared_ptr<AimSwingSubStateChangeSubscription>& subscription) {
    aimSwingSubStateChangeSubscribers.remove(subscription);
}
void AimSwingState::registerSubscription(std::shared_ptr<SwingSubStateChangeSubscription> subscription) {
    swingSubStateChangeSubscribers.add(subscription);
    if (const SwingSubState now = currentSwingSubState; now != SwingSubState::NONE)
        swingSubStateChangeSubscribers.notifySubscriber(subscription,
                                                        [now](auto& each) { each.stateChangeHandler(now); });
}
void AimSwingState::unregisterSubscription(const std::shared_ptr<SwingSubStateChangeSubscription>& subscription) {
    swingSubStateChangeSubscribers.remove(subscription);
}

void AimSwingState::getInitialBounceSpinParams(float& initialForwardAngle, float& initialSideAngle) const {
    initialForwardAngle = initialSideAngle = 0;
}

void AimSwingState::handleBounceParamsSet(float forwardAngle, float sideAngle) {
    if (!golfer) return;
    auto& bounce = golfer->shotSetupData->spinnaBounceParameters;
    // Both inputs are shares of full spin, and the sign picks the limit: 0.5 gives 4.9 degrees of
    // top spin, -0.5 gives -5.25 of back spin. A side value of 0.5 gives 4 either way.
    bounce.forwardAngle = forwardAngle * (forwardAngle > 0 ? mostTopSpin : mostBackSpin);
    bounce.sideAngle = sideAngle * mostSideSpin;
    // Only the aim shows a line that depends on the spin; during the swing the values are just
    // stored.
    if (getAimSwingSubState() == AimSwingSubState::AIM) aimState->renderShotPreviewLine();
}

}
