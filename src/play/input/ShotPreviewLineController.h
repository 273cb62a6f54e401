#pragma once
#include <stop_token>

#include "engine/world/World.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "physics/simulation/ShotRecorder.h"
#include "play/input/Golfer.h"

namespace Game {

// Shows the way that the aimed shot would take without wind: up to the first bounce, and as much of the rest as the
// club's stats allow. The line turns brass where a trunk or leaves stand in the way.
class ShotPreviewLineController : public Component {
public:
    static ShotPreviewLineController* current();  // the one on the course; none before the first hole

    // Simulates the shot before it returns (0.1 ms), unless a recorded one is given.
    void renderShotPreviewLine(const Vec3& startingPos, const Vec3& holePos, const ShotSetupDataModel& shotSetupData,
                               std::shared_ptr<ShotRecorder> recorder = nullptr);
    void setAmountToRenderAfterFirstBounce(float share) { renderPercentageAfterFirstBounce = share; }  // 0 to 1
    void reset();

    bool isVisible() const { return visible; }
    bool arcHasCollision() const { return isObstructed; }
    const std::vector<Vec3>& linePositions() const { return line; }

private:
    void lateUpdate() override;
    void disabled() override { reset(); }

    float renderPercentageAfterFirstBounce = 1;
    bool visible = false, isObstructed = false, isNew = false;
    std::vector<Vec3> line;
};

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
