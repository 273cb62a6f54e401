#pragma once
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "engine/tween/Tween.h"
#include "play/input/InputDrag.h"
#include "play/input/ShotInputApis.h"
#include "play/input/SwingEvents.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

using namespace engine;

class Ball;

// A picture of the ball on the interface, where a finger can take it. It looks as the real ball does from here, and
// covers it. Without a graphics device it shows what its blueprint says.
class BallPicture : public Picture {
public:
    float least = 0;  // units across, however far away the ball is: the player must be able to see it

    void show(const Ball& ball, const Camera& camera);  // draws it now, once
    static void describe(Fields<BallPicture>& f) { f.inherit<Picture>(), f("least", &BallPicture::least); }
};

// Base of the interfaces in which a finger pulls the ball back and lets it go. A picture of the ball lies over the real
// one; each interface decides what the pull means. Positions are units of the canvas, measured from the ball, upwards.
class BallPullUI : public BaseGameStateUI {
public:
    // What the finger does. Replays call these too, with what was recorded.
    void handleBallDragStart(std::optional<Vec2> position = {});
    void setBallPosition(std::optional<Vec2> position);
    void handleBallDragEnd();
    void setIsDragging(bool isDragging);
    virtual void updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) = 0;
    virtual void updateNeedlePosition(const NeedlePositionUpdateEvent& event) = 0;

    void created() override;
    void update() override;
    // A pull that the device interrupts is no shot: the ball goes back.
    void applicationFocused(bool hasFocus) override { hasFocus ? comeBack() : lookAway(); }
    void applicationPaused(bool isPaused) override { isPaused ? lookAway() : comeBack(); }
    static void describe(Fields<BallPullUI>& f);

protected:
    enum class Phase {
        Closed,     // not entered, or the ball is on its way
        Away,       // the game has lost the focus
        Ready,      // a finger may take the ball
        Pulled,     // a finger has taken it
        Returning,  // the ball goes back to its place
    };
    static constexpr Seconds hintTime{10};  // until a player who hesitates is shown what to do
    static constexpr float noPower = -2;    // before there is any

    void onEnterState() override;  // before all else
    void onExitState() override;   // after all else

    virtual void pullBegan() = 0;
    // Is called in each frame.
    virtual void pull(const Vec2& start, const Vec2& now) = 0;
    virtual void pullEnded() {}     // called however the pull ended
    virtual void letGo() = 0;       // a shot, or not enough for one
    virtual void cancelPull() = 0;  // brings the ball back
    virtual void waitForFinger() = 0;
    virtual void stopTimers() = 0;
    virtual bool isNeedleActive() const = 0;

    bool isPulled() const { return phase == Phase::Pulled; }
    bool isReady() const { return phase == Phase::Ready; }
    std::optional<Vec2> finger() const { return onMeter(ballInputManager->getMousePosition()); }  // that is down
    void pullOnce();  // with the last position
    // Where the finger was that many seconds before it let go, even between two frames: a finger jerks a little when it
    // lifts. None before it had the ball.
    std::optional<Vec2> heldBefore(double seconds) const {
        return held.at(world().time.real - secondsSinceEnd() - seconds);
    }
    // For how long `isSo` has been true for the finger's position.
    template <class Test>
    double secondsSince(Test isSo) const {
        return world().time.real - held.since(isSo).value_or(world().time.real);
    }
    // Since it let go, and since what the player saw then.
    double secondsSinceEnd() const { return inReplayMode ? 0 : ballInputManager->secondsSinceLast(); }
    double secondsSinceSeen() const;
    std::optional<Vec2> pullStart() const { return startDragPosition; }
    void endPull();
    void close();  // after the last pull: the ball is on its way
    enum class Meanwhile { Wait, TakeAgain };
    void bringBallBack(Meanwhile meanwhile, std::function<void(Vec2)> onWay = {});

    IBallLauncher* launcher = nullptr;  // the entered state
    Ref<Element> meter;                 // its middle is the place of the ball
    Ref<BallPicture> ball;
    bool inReplayMode = false;

private:
    std::optional<Vec2> onMeter(std::optional<Vec2> pixels) const;
    bool hasComeEarly() const;
    void placeOverBall();
    void lookAway();
    void comeBack();

    Phase phase = Phase::Closed;
    Ref<InputDrag> ballInputManager;
    bool mayHaveComeEarly = false;  // the finger that is down may have come before the entry
    // Both are the finger's.
    std::optional<Vec2> startDragPosition, currentBallPosition;
    HeldInput<Vec2> held;  // by real time
    BallDragUpdateEvent ballDragUpdate;
    Tween ballTween;
};

}
