#pragma once
#include "engine/interface/Button.h"
#include "play/input/InputDrag.h"
#include "play/ui/BallSpinAdjustController.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/PanelApis.h"
#include "ui/views/InputLockManager.h"

namespace Game {

struct BallAdjustBeginEvent final : UserAction<BallAdjustBeginEvent, "BallAdjustBegin"> {};
struct BallAdjustEndEvent final : UserAction<BallAdjustEndEvent, "BallAdjustEnd"> {};

// The window in which the player prepares the coming shot, with a tab each for the ball's spin, another ball and other
// pins. The cross closes it, and so does a drag that begins beside it. If the mode lends the player its own gear, it
// shows the spin alone.
class ShotAdjustWindowController : public UIView {
public:
    enum class AimSwingStateView { spinAdjust, ballChange, pinChange };

    Ref<BallSpinAdjustController> ballSpinAdjustController;
    Event<> onSpinAdjust, onBallChange, onPinChange;

    void onBallSpinButton();
    void onBallChangeButton();
    void onPinChangeButton();
    AimSwingStateView getCurrentView() const { return currentView; }
    BallChangeApi* getBallChangeController() const { return ballChangeController.get(); }
    PinChangeApi* getPinChangeController() const { return pinChangeController.get(); }

    void show(bool reverseAnimation) override;
    void hide(bool reverseAnimation) override;
    void close() { hide(false); }  // called by the blueprint
    using UIView::hide;
    using UIView::show;

    void created() override;
    void afterLoad() override;
    void disabled() override { replayLock.release(); }  // also when something else switches it off
    static void describe(Fields<ShotAdjustWindowController>& f);

private:
    void turnTo(AimSwingStateView view);
    void followGear();
    void tellState(bool isOpen) const;
    void slide(bool isIn);
    bool pressCloses();  // call it in each frame in which a finger is down
    Ref<ToggleGroup> tabs;
    Ref<Toggle> changeBallButton;
    Ref<Node> settledNote;
    Ref<BallChangeApi> ballChangeController;
    Ref<PinChangeApi> pinChangeController;
    Ref<InputDrag> input;
    AimSwingStateView currentView = AimSwingStateView::spinAdjust;
    InputLock replayLock;  // a replay opens the window for the player, who must not touch anything meanwhile
    std::int64_t lastPressFrame = -1;
    bool isPressOutside = false;
    Tween sliding;
    float shown = 0;  // 0 to 1
};

// Shown during the whole of a full shot: until the ball is pulled, a card that opens the window for its spin, and short
// messages of the mode.
class AimSwingStateUI : public BaseGameStateUI {
public:
    Ref<Label> statusLabelText;
    Ref<CanvasGroup> statusPanel;
    Ref<CanvasGroup> buttonUIRect;
    Ref<Button> ballAdjustButton;
    Ref<WebImage> ballAdjustImage;  // the ball in use
    Ref<Element> strikeMark;        // on the card's ball: where it will be struck
    Ref<ShotAdjustWindowController> ballAdjustWindowView;

    BallSpinAdjustController::Keep spin{};  // set it before this is entered

    void onShotStart() { isPulling = true; }
    void onShotEnd() { isPulling = false; }
    void showAimSwingStateStatusMessage(const std::string& message);
    void onBallAdjustButtonPress() { handleBallAdjustPress(!ballAdjustWindowView->isShowing); }
    void handleBallAdjustPress(bool doShow);
    ShotAdjustWindowController* getShotAdjustWindow() const { return ballAdjustWindowView.get(); }

    void created() override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    using BaseGameStateUI::hide;
    static void describe(Fields<AimSwingStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    void update() override;
    void showButton(bool isShown);

    Tween status;
    bool isButtonShown = false, isPulling = false, knowsBag = true;
};

}
