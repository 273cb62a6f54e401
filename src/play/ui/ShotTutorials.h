#pragma once
#include "play/input/PuttPreviewLineController.h"
#include "play/ui/TutorialBox.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

// What the tutorials of swing and putt share: a hand that shows how to pull the ball, a sign where to let go, and a box
// with the next step. Later on, the hand also helps players who hesitate.
class ShotTutorial : public Component {
public:
    float currentPower = 0;  // as the interface had it at the last step
    int numTries = 1;

    // Sets how the ball is to be pulled: the hand moves that way, and the sign stands at its end.
    void showWay(const Vec2& way);
    void setBallHeld(bool isHeld);  // while the player holds the ball, the hand would be in the way

    static void describe(Fields<ShotTutorial>& f);

protected:
    static constexpr Seconds fadeInTime{0.3};

    void appear(const Ref<CanvasGroup>& sign);
    void disappear(const Ref<CanvasGroup>& sign, Seconds duration);
    void showBox(const Ref<TutorialBox>& box);
    void hideBox();
    void report(const char* what, float how);  // a failed try

    // The hand is part of its group, at the ball, and repeats its move.
    Ref<CanvasGroup> handAnimationGroup, releaseHereGroup;
    Ref<Element> hand;
    Vec2 handWay{0, -500};
    Ref<TutorialBox> currentTutorialBox;

private:
    void moveHand();
    bool isBallHeld = false;
    Tween handTween;
};

enum class SwingTutorialState { NONE, DRAG_BALL, CENTER_BALL, RELEASE_BALL, RELEASE_FAIL };

// Guides a new player through the first full swing. The swing's interface tells it how far the player has come.
class SwingTutorialController : public ShotTutorial, public IUIStateTransition<SwingTutorialState> {
public:
    float currentAccuracy = 0;

    void setState(SwingTutorialState state) { statManager.setState(state); }
    void toggleDragHint(bool isOn);  // shows the hand alone
    void turnOffReleaseBall();

    void exitState(SwingTutorialState currentState, SwingTutorialState nextState, Promise<> exitPromise) override;
    void enterState(SwingTutorialState newState) override;
    void cleanupStateTransition() override {}
    static void describe(Fields<SwingTutorialController>& f);

private:
    void mark(bool isNormal, bool isFailed);

    Ref<Node> releaseHereRect, releaseHereFailedRect;  // the two looks of the sign
    Ref<TutorialBox> dragBallBox, centerBallBox, releaseBallBox, lastTutorialBox;
    bool isHintOnly = false;
    UIStateTransition<SwingTutorialState> statManager{*this};
};

enum class PuttingTutorialState { NONE, DRAG_BALL_START, DRAG_BALL, RELEASE_BALL, TOO_MUCH_POWER, TRY_AGAIN };

// Guides a new player through the first putt. The putt's interface tells it how far the player has come.
class PuttingTutorialController : public ShotTutorial, public IUIStateTransition<PuttingTutorialState> {
public:
    using Preview = PuttPreviewLineController::PuttPreviewSimResults;

    bool isTutorialMode = false;  // without it, it says nothing

    void setState(PuttingTutorialState state) { statManager.setState(state); }

    // --- the steps of a putt
    void waitForFinger(const Vec2& way);  // that the ball should be pulled
    void pullBegan(float power);
    void pulled(float power, Preview preview, bool isStraight);  // in each frame
    void startOver();                                            // after a pull that was too short

    // --- later on, for players who hesitate
    void showPull(const Vec2& way);  // by the hand and the ring alone
    void hidePull();

    void exitState(PuttingTutorialState currentState, PuttingTutorialState nextState, Promise<> exitPromise) override;
    void enterState(PuttingTutorialState newState) override;
    void cleanupStateTransition() override {}
    static void describe(Fields<PuttingTutorialController>& f);

private:
    void showMoment(bool isNow);  // the ring, too, says when to let go

    Ref<Node> ring;
    Ref<TutorialBox> tryAgainBox, dragBallBox, releaseBallBox, tooMuchPowerBox;
    Tween tryAgainDelay;
    Preview lastPreview = Preview::MISS;
    UIStateTransition<PuttingTutorialState> statManager{*this};
};

}
