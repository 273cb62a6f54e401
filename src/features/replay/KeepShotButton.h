#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "features/replay/ReplayServiceApi.h"
#include "physics/ground/Wind.h"

namespace Game {

// The button with which the player keeps the shot that is flying (Components/KeepShot). It comes and goes with the
// ball. The shot is saved when it is over, and the player is told if that fails.
class KeepShotButton final : public Component {
public:
    void created() override;
    void showDuringFlight(bool isFlying);
    void shotIsOver(const ShotOfRound& shot);  // keeps or drops its record

    void keep();  // bound by the blueprint

    static void describe(auto& f) {
        f("keepButton", &KeepShotButton::keepButton);
        f("quantity", &KeepShotButton::quantity), f("message", &KeepShotButton::message);
        f("messagePanel", &KeepShotButton::messagePanel);
        f.method("keep", &KeepShotButton::keep);
    }

private:
    void come(int kept, int most);
    void slide(bool isIn);
    void save(std::shared_ptr<ReplayShotData> shot);

    Ref<Button> keepButton;
    Ref<Label> quantity, message;
    Ref<CanvasGroup> messagePanel;

    bool isFlying = false;
    bool isWanted = false;     // the shot that flies, or has just flown
    std::optional<Wind> wind;  // of the last shot, before the ball's resistance counted
    int kept = 0, most = 0;
    float shown = 0;  // 0 to 1
    Tween sliding, leaving;
};

}
