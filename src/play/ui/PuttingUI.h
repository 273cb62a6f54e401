#pragma once
#include "play/input/PuttPreviewLineController.h"
#include "play/ui/SlingshotUI.h"

namespace Game {

class PuttingState;
class PuttingTutorialController;

// The interface of a putt. The arrow on the green has the needle for the accuracy.
//
// Power goes from -1 to 0; -1 is no putt.
class PuttingUI : public SlingshotUI {
public:
    static constexpr float minPowerInput = -1;
    static constexpr float MIN_PULLBACK_MAGNITUDE = 120;  // units; from here on there is power

    using Preview = PuttPreviewLineController::PuttPreviewSimResults;
    Preview puttPreviewSimResults = Preview::MISS;  // written by the state

    PuttingUI() : SlingshotUI(minPowerInput, BallDragController::On::Ground) {}
    void setTutorialMode(bool isTutorial);

    void created() override;
    static void describe(Fields<PuttingUI>& f) { f.inherit<SlingshotUI>(); }

protected:
    void onEnterState() override;
    void onExitState() override;
    void pullBegan() override;
    void pull(const Vec2& start, const Vec2& now) override;
    float powerOf(float strength) const override;
    void pulled(float strength, float angle) override;
    void follow(const Pull& next) override;
    void launch(const Pull& last) override;
    void letGo() override;
    void waitForFinger() override;
    void stopTimers() override;

private:
    void handleAccuracyChange(float accuracy);
    Vec2 wayIntoCup() const;

    Ref<PuttingState> puttingHandler;  // the entered state
    Ref<PuttingTutorialController> puttingTutorialController;
    float accuracy = 0;
    Tween dragHintTween;
};

}
