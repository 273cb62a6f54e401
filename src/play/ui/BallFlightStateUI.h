#pragma once
#include "play/input/SwingEvents.h"
#include "play/modes/ShotResults.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/MessagePlate.h"

namespace Game {

class Golfer;

// Shown while the ball flies: how well it was struck, a note while the game waits for the server, and the result of the
// shot. The state can end when `uiCanExitPromise` is settled, some seconds after the mode has reported the result.
class BallFlightStateUI : public BaseGameStateUI {
public:
    SwingShotType shotQuality = SwingShotType::NORMAL;  // of the last swing

    void showWaitingForServerText();
    void hideWaitingForServerText(Seconds delay);
    bool showsInfo() const;  // a line for developers; off in the blueprint
    void setInfoText(const std::string& info);
    void setCameraTip(bool isTappable);  // a tap switches the view

    using BaseGameStateUI::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void created() override;
    static void describe(Fields<BallFlightStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override { cleanup(); }

private:
    struct Messages {
        std::string result, distance, topShot;
    };
    void onSwing(SwingShotType shotType);
    void onShotResultsComplete(Ball& ball, HoleResult holeResult, const ShotResultEvents::Data& data, int shotNumber);
    Messages determineShotResultMessages(const Ball& ball, HoleResult holeResult, const ShotResultData* data,
                                         int shotNumber);
    Messages ofTieBreaker(const Ball& ball, HoleResult holeResult, int shotNumber) const;
    Messages ofApproachShot(const Ball& ball, const ApproachShotData& data) const;
    Messages ofSunkBall(HoleResult holeResult, const ShotResultData* data) const;
    Messages ofPlace(const Ball& ball, HoleResult holeResult, const ShotResultData* data, int shotNumber);
    void showSwingQuality();
    void cleanup();

    Ref<Label> infoField, shotResultMessage, swingQualityMessage, waitingForServerMessage, shotDistance, topShotMessage,
        toggleCameraTip;
    bool ignoreOnTheGreen = false;  // it was already said on this hole
    bool isLuckyShot = false, isMiniGolf = false;
    std::string swingQualityText;
    Ref<Golfer> golfer;  // whose shot it is
    Sequence swingQualityTween, waitingForServerTween, ballFlightTween, resultTween;
};

}
