#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/ReplayAction.h"
#include "play/input/Golfer.h"
#include "play/input/ShotInputApis.h"
#include "play/ui/PanelApis.h"
#include "ui/views/InputLockManager.h"

namespace Game {

// A slider's new value.
struct ForwardSpinUpdateEvent final : UserAction<ForwardSpinUpdateEvent, "ForwardSpinUpdate", Pace::Ongoing> {
    float amount = 0;
    static void describe(auto& f) { UserAction::describe(f), f("amount", &ForwardSpinUpdateEvent::amount); }
};
struct SideSpinUpdateEvent final : UserAction<SideSpinUpdateEvent, "SideSpinUpdate", Pace::Ongoing> {
    float amount = 0;
    static void describe(auto& f) { UserAction::describe(f), f("amount", &SideSpinUpdateEvent::amount); }
};

// Drawn along a slider: pale as far as the spin may go to each side, bright as far as it goes now.
class BallAdjustMeter : public Component {
public:
    void show(float least, float most, float now);  // -1 to 1
    static void describe(Fields<BallAdjustMeter>& f);

private:
    Ref<Element> potential, current;
    bool isUpright = false;
};

// The player gives the ball spin for its bounce, as much as club and ball allow: with two sliders, or with a finger on
// the ball. Each change goes to `bounceSpinHandler` at once, which keeps the shot.
class BallSpinAdjustController : public UIView {
public:
    IBounceSpin* bounceSpinHandler = nullptr;  // set by the state before it enters, and outlives this

    // Converts between a slider's value and the spin. Around the slider's middle there is no spin.
    static float scaleSpinVal(float value);
    static float unScaleSpinVal(float spin);

    enum class Keep { Nothing, Spin };  // Spin: keeps the spin, because the player comes back from the swing
    void enter(Golfer& golfer, Keep keep);
    void exit();
    void setReplayForwardSpin(float amount) { queuedForwardSpinUpdate = amount; }  // in the next frame
    void setReplaySideSpin(float amount) { queuedSideSpinUpdate = amount; }

    // Puts the player's next ball into the bag, or the one before; after the last comes the first. Does nothing once
    // the mode has settled the ball for this shot.
    void previousBall() { changeBall(-1); }
    void nextBall() { changeBall(1); }
    void setPrevNextActive(bool isActive) { otherBalls->setActive(isActive); }

    Vec2 strikePlace() const;  // where on the ball it is struck: from the middle, 1 being the rim

    void created() override;
    static void describe(Fields<BallSpinAdjustController>& f);

private:
    // One of the two spins, with its limits.
    struct Spin {
        float now = 0, least = -1, most = 1;
    };
    void update() override;
    template <class UpdateEvent>
    void handleSpinChange(Slider& slider, Spin& spin, float value);
    static void playSliderSound(const Spin& spin, float newSpin);
    void changeBall(int steps);
    void updateSliderExtents();
    void updateGear();
    void updateUI();
    void updateMeters();

    Ref<BallAdjustMeter> forwardSpinMeter, sideSpinMeter;
    Ref<Slider> forwardSpinSlider, sideSpinSlider;
    Ref<SpinBallApi> spinBall;
    Ref<WebImage> clubImage;
    Ref<Label> ballNameLabel, topSpinLabel, backSpinLabel;  // the last two: how far the club lets the spin go
    Ref<BallAttributesApi> ballAttributes;
    Ref<Node> otherBalls;  // the two buttons

    Ref<Golfer> golfer;
    Spin forward, side;
    std::optional<float> queuedForwardSpinUpdate, queuedSideSpinUpdate;
    SubscriptionToken clubChanged;
    bool isBallSettled = false;
    InputLock ballLock;  // while a new ball is on its way into the bag
};

}
