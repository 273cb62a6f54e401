#pragma once
#include "debug/golfer/GameTest.h"
#include "play/computer/CPUGolferController.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

// A mode in which the computer golfer plays with what lies in the player's selected bag. Which test he is at, and when
// he may change ball and pins, says whoever derives from it.
class AITestGameModeController : public HoleGameMode {
public:
    Ref<CPUGolferController> cpuGolfer;

    virtual std::shared_ptr<GameTest> getCurrentTest() const = 0;  // or none

    void reset() override;  // begins the current test: what it draws is drawn
    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;

protected:
    // True when the change was applied. Until then it is offered again in each frame, or a newer one in its place.
    virtual bool handleSelectedGamePlayBallEvent(const SelectedGamePlayBallEvent& event) = 0;
    virtual bool handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) = 0;

    void makeGolfers() override;
    void leave() override;  // ends whatever anybody searches or simulates

private:
    std::optional<SelectedGamePlayBallEvent> pendingBall;
    std::optional<SelectedGamePlayPinEvent> pendingPins;
};

}
