#pragma once
#include "engine/interface/Button.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/ShotAdjustWindowController.h"

namespace Game {

// Shown during the whole of a full shot: a card that opens the window for the ball's spin, and short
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

    void onShotStart() { showButton(false); }
    void onShotEnd() {}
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
    bool isButtonShown = false, knowsBag = true;
};

}
