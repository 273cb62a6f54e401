#pragma once
#include "engine/interface/Button.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/ShotAdjustWindowController.h"

namespace Game {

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
