#pragma once
#include <stop_token>

#include "play/input/Golfer.h"

namespace Game {

// Shows the way of the shot that is being aimed, and keeps the power for it up to date. The power is estimated beside
// the game; once it is there, the line waits for the end of that frame.
class AimedShotLine : public Object {
public:
    void reset();                                // before an aim
    void renderShotPreviewLine(Golfer& golfer);  // if the set-up has changed
    void drawWaiting(const Ball& ball);
    void stopRenderStepper();  // drops the estimate and the line that waits

    // If the player shoots at once, the estimate for this aim is not there yet: the power is computed now, so that the
    // last aim's is not used.
    void settlePower(Golfer& golfer) const;

private:
    bool hasShotSetupDataChanged(const ShotSetupDataModel& now) const;

    std::shared_ptr<ShotSetupDataModel> renderLineShotSetupData;  // as the line has shown it last
    std::shared_ptr<ShotSetupDataModel> waiting;
    std::optional<std::stop_source> estimate;  // of the power, while it runs
};

}
