#pragma once
#include "play/ui/SlingshotUI.h"

namespace Game {

class MiniGolfState;

// A shot of mini golf. The player does not have to hit an accuracy. Pulling the ball further to the side than can be
// aimed, or swiping beside it, turns the view around it.
//
// Power goes from 0 to 1.
class MiniGolfUI final : public SlingshotUI {
public:
    static constexpr float MIN_PULLBACK_MAGNITUDE = 20;  // units; from here on there is power

    MiniGolfUI() : SlingshotUI(0, BallDragController::On::Level) {}

    void update() override;
    static void describe(Fields<MiniGolfUI>& f) { f.inherit<SlingshotUI>(); }

protected:
    void onEnterState() override;
    float powerOf(float strength) const override;
    void pulled(float strength, float angle) override;
    void follow(const Pull& next) override { launcher->handlePowerChange(next.power); }
    void launch(const Pull& last) override;
    void waitForFinger() override {}
    void stopTimers() override {}
    bool isNeedleActive() const override { return true; }  // a replay does not wait for a needle here

private:
    MiniGolfState& state() const;

    std::optional<Vec2> lastSwipe;  // the place of a finger beside the ball, one frame ago
};

}
