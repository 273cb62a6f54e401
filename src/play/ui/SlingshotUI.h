#pragma once
#include "engine/interface/Canvas.h"
#include "play/ui/BallPullUI.h"

namespace Game {

class AimingArrow;
class PuttPullBackLine;

// Finds the place on the course for a ball that a finger pulls over the interface.
class BallDragController {
public:
    explicit BallDragController(Ball& realBall);

    // `Ground`: the ball lies on the ground there. `Level`: it is as high as the real ball. It stays where it is if the
    // finger points at nothing.
    enum class On { Ground, Level };
    void updateGrabBallPosition(const Canvas& canvas, const Vec2& canvasPoint, On on);

    Vec3 getRealBallPosition() const;
    Vec3 getGrabBallPosition() const { return grabBall; }

private:
    Ref<Ball> realBall;
    Vec3 grabBall;
};

// A ball on the ground that is pulled as with a slingshot: away from where it should go, and further for more power.
// Once the pull is long enough, an arrow on the course shows the way.
class SlingshotUI : public BallPullUI {
public:
    static constexpr float MAX_PULLBACK_MAGNITUDE = 470;  // units; all the power
    static constexpr float PULLBACK_ANGLE_LIMIT = 70;     // degrees away from straight down

    void updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) override;
    void updateNeedlePosition(const NeedlePositionUpdateEvent& event) override;
    static void describe(Fields<SlingshotUI>& f) { f.inherit<BallPullUI>(); }

protected:
    struct Pull {
        float power = noPower;
        Vec3 direction{0};  // of the course, as long as the ball is pulled
    };

    SlingshotUI(float leastPower, BallDragController::On surface) : leastPower(leastPower), surface(surface) {}

    virtual float powerOf(float strength) const = 0;       // of a pull of that many units
    virtual void pulled(float strength, float angle) = 0;  // after each frame of a pull; degrees, to the right above 0
    virtual void follow(const Pull& next) = 0;             // called when the pull has changed
    virtual void launch(const Pull& last) = 0;

    void onEnterState() override;
    void pullBegan() override;
    void pull(const Vec2& start, const Vec2& now) override;
    void pullEnded() override;
    void letGo() override;
    void cancelPull() override;
    bool isNeedleActive() const override;

    Ref<AimingArrow> aimingArrow;  // the golfer's
    Pull currentPull;

private:
    struct Way {
        Vec2 place;  // of the ball
        float strength, angle;
    };
    Way wayOf(const Vec2& start, const Vec2& now) const;
    std::optional<Pull> pullOf(const Way& way);  // none without a canvas
    void showAim(bool isShown, double secondsAgo = 0);
    void launchBall(const Pull& last);

    const float leastPower;  // up to this power there is no shot
    const BallDragController::On surface;
    Ref<PuttPullBackLine> pullBackLine;
    std::optional<BallDragController> ballDragController;  // while the ball is pulled
};

}
