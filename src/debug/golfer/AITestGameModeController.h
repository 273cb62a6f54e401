#pragma once
#include "debug/golfer/GameTest.h"
#include "play/computer/CPUGolferController.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

// A mode in which the computer golfer plays with the player's selected bag. The derived class decides which test comes
// next, and when the ball and the pins may change.
class AITestGameModeController : public HoleGameMode {
public:
    Ref<CPUGolferController> cpuGolfer;

    virtual std::shared_ptr<GameTest> getCurrentTest() const = 0;  // or none

    void reset() override;  // begins the current test, with new random values
    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;

protected:
    // True if the change was applied. Until then it is offered again in each frame, or a newer one instead.
    virtual bool handleSelectedGamePlayBallEvent(const SelectedGamePlayBallEvent& event) = 0;
    virtual bool handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) = 0;

    void makeGolfers() override;
    void leave() override;  // ends all running searches and simulations

private:
    std::optional<SelectedGamePlayBallEvent> pendingBall;
    std::optional<SelectedGamePlayPinEvent> pendingPins;
};

}
