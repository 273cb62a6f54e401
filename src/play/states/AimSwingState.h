#pragma once
#include "core/collections/Pair.h"
#include "core/events/SubscriptionList.h"
#include "play/input/ShotInputApis.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeApis.h"
#include "play/states/GolfGameState.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

class AimState;
class AimSwingState;
class AimSwingStateUI;
class SwingState;

struct AimSwingSubStateChangeSubscription : Subscription {
    std::function<void(AimSwingSubState)> stateChangeHandler;
};
struct SwingSubStateChangeSubscription : Subscription {
    std::function<void(SwingSubState)> stateChangeHandler;
};

// What both sub-states get when they are made.
struct AimSwingSubStateLoadData : Object, IContainsGolfer {
    IContainsGolfer* golferContainer = nullptr;  // the game mode
    Ref<Node> uiContainer;                       // below which their interfaces are made
    Ref<AimSwingState> aimSwingState;

    Golfer* getGolfer() const override { return golferContainer ? golferContainer->getGolfer() : nullptr; }
};

// A full shot: the player aims, then swings. Each half is a state of its own, and this state leads from one to the
// other. It is done when the ball is on its way, or when the player wants to aim again: then
// `goBackToAimRequested` tells the mode so.
class AimSwingState : public GolfGameState,
                      public ITakeShot,
                      public IAimer,
                      public IBounceSpin,
                      public IUIStateTransition<AimSwingSubState>,
                      public Publisher<AimSwingSubStateChangeSubscription>,
                      public Publisher<SwingSubStateChangeSubscription> {
public:
    // --- set by the mode
    AimSwingSubState defaultState = AimSwingSubState::AIM;  // where an entry begins; load sets it back
    bool useFadeIn = false;                                 // instead of the camera's flight from the aim to the ball

    bool goBackToAimRequested = false;
    // Where the camera stood and looked when the aim was left, so that it can go back there.
    std::optional<Pair<Vec3, Vec3>> aimingCameraInfo;

    void setGolfer(Golfer& newGolfer) override;
    void setTutorialMode();
    void takeShot() override;  // the aim is right
    void gotoAim() override;   // the player wants to aim again
    void forceIntoAimState();  // the same from outside; does nothing while the player aims
    void launchBall();         // the ball is on its way
    void onShotStart();        // it is being pulled
    void onShotEnd();
    void onTogglingBallAdjustWindow(bool isOpen);
    void showAimSwingStateStatusMessage(const std::string& message);

    GameState* getCurrentSubState() const { return currentSubState.get(); }
    AimSwingSubState getAimSwingSubState() const;  // NONE while the camera is still on its way to the swing

    // Subscribers hear of a change in the notifier's next turn. A new subscriber hears the present state.
    void registerSubscription(std::shared_ptr<AimSwingSubStateChangeSubscription> subscription) override;
    void unregisterSubscription(const std::shared_ptr<AimSwingSubStateChangeSubscription>& subscription) override;
    void registerSubscription(std::shared_ptr<SwingSubStateChangeSubscription> subscription) override;
    void unregisterSubscription(const std::shared_ptr<SwingSubStateChangeSubscription>& subscription) override;

    void getInitialBounceSpinParams(float& initialForwardAngle, float& initialSideAngle) const override;
    void handleBounceParamsSet(float forwardAngle, float sideAngle) override;

    std::string text() const override;
    void onEnterState() override;
    void unload() override;

protected:
    void load() override;
    void shutDown(Leaving how) override;
    virtual void createGameStates(AimSwingSubStateLoadData& data);  // replays make their own
    template <class T>
    T& createSubState(AimSwingSubStateLoadData& data) {
        T& state = node().add<T>();
        state.objectData = data;
        state.setup();
        return state;
    }

    void exitState(AimSwingSubState currentState, AimSwingSubState nextState, Promise<> exitPromise) override;
    void enterState(AimSwingSubState newState) override;
    void cleanupStateTransition() override {}

    Ref<AimState> aimState;
    Ref<SwingState> swingState;

private:
    GameState* subState(AimSwingSubState state) const;
    void flyToSwing(const Promise<>& arrived);
    void setSwingSubState(SwingSubState state);

    AimSwingSubStateLoadData loadData;
    UIStateTransition<AimSwingSubState> subStateTransitionMgr{*this};
    std::optional<Promise<>> exitAimStatePromise;  // while the camera moves from the aim to the swing
    Ref<GameState> currentSubState;
    Ref<AimSwingStateUI> aimingSwingStateUI;
    SwingSubState currentSwingSubState = SwingSubState::NONE;
    SubscriptionList<AimSwingSubStateChangeSubscription> aimSwingSubStateChangeSubscribers;
    SubscriptionList<SwingSubStateChangeSubscription> swingSubStateChangeSubscribers;
};

}
